/*
 * Converts bytes to Base64 and back, three bytes to four digits, by collecting both in a 24-bit
 * group.
 */
#include "core/cipher/base64.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace velmora::Base64 {

namespace {

constexpr std::string_view kAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Computed at compile time; -1 marks what isn't in the alphabet.
constexpr auto kValues = [] {
  std::array<int8_t, 256> values{};
  values.fill(-1);
  for (size_t i = 0; i < kAlphabet.size(); ++i)
    values[static_cast<uint8_t>(kAlphabet[i])] = static_cast<int8_t>(i);
  return values;
}();

}  // namespace

std::string encode(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t at = 0; at < bytes.size(); at += 3) {
    size_t count = std::min<size_t>(3, bytes.size() - at);
    uint32_t group = 0;
    for (size_t i = 0; i < 3; ++i) group = group << 8 | (i < count ? static_cast<uint8_t>(bytes[at + i]) : 0);
    // One byte fills two digits and two bytes fill three; the rest is padding, so "M" becomes
    // "TQ==".
    for (size_t i = 0; i < 4; ++i) text += i <= count ? kAlphabet[group >> (18 - 6 * i) & 63] : '=';
  }
  return text;
}

std::optional<std::string> decode(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  uint32_t group = 0;
  int digits = 0, padding = 0;
  for (char c : text) {
    if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
    if (c == '=') {
      ++padding;
      continue;
    }
    int value = kValues[static_cast<uint8_t>(c)];
    // After the first '=' no digit may follow.
    if (value < 0 || padding) return {};
    group = group << 6 | static_cast<uint32_t>(value);
    // Older bits remain above the lowest 24, but the casts to char cut them off.
    if (++digits % 4 == 0) bytes.append({char(group >> 16), char(group >> 8), char(group)});
  }
  int rest = digits % 4;
  // A single digit left over has 6 bits, too few for a byte. Two need two '=', three need one,
  // none needs none.
  if (rest == 1 || padding != (4 - rest) % 4) return {};
  // Two digits hold 12 bits, of which the last 4 are dropped; three hold 18, and the last 2 go.
  if (rest > 1) bytes += char(group >> (rest == 2 ? 4 : 10));
  if (rest == 3) bytes += char(group >> 2);
  return bytes;
}

}  // namespace velmora::Base64
