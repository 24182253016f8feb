/*
 * Small helpers for byte strings; replaceAll changes its argument, the others return a new string.
 */
#include "core/text/text.h"

#include <algorithm>
#include <cctype>

namespace velmora {

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
  // The search goes on behind the inserted text, so a `to` that contains `from` is not replaced
  // again.
  for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size())) {
    text.replace(at, from.size(), to);
  }
}

std::string trimmed(std::string_view text) {
  constexpr std::string_view kSpaces = " \t\r\n";
  const size_t begin = std::min(text.find_first_not_of(kSpaces), text.size());
  // For nothing but spaces, begin is the size, and substr returns an empty string whatever the
  // count.
  return std::string(text.substr(begin, text.find_last_not_of(kSpaces) + 1 - begin));
}

std::string percentEncoded(std::string_view text) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string encoded;
  for (char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    // Bytes of longer UTF-8 characters are encoded one by one; a space becomes %20.
    if (byte < 128 && (std::isalnum(byte) || std::string_view("-_.~").find(c) != std::string_view::npos))
      encoded += c;
    else
      encoded.append({'%', kDigits[byte >> 4], kDigits[byte & 15]});
  }
  return encoded;
}

std::string lowerCase(std::string_view text) {
  std::string made(text);
  std::ranges::transform(made, made.begin(), [](unsigned char c) { return std::tolower(c); });
  return made;
}

}  // namespace velmora
