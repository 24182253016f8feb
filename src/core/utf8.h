#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// UTF-8, character by character. What isn't valid reads as U+FFFD, one byte at a time, so every text can be
// walked.
namespace velmora::Utf8 {

char32_t nextLong(std::string_view text, size_t& at);

// The character that starts at `at`, which moves on behind it.
inline char32_t next(std::string_view text, size_t& at) {
  auto first = static_cast<unsigned char>(text[at]);
  if (first < 0x80) return ++at, first;
  if (first >= 0xC2 && first < 0xE0 && at + 1 < text.size()) {
    auto second = static_cast<unsigned char>(text[at + 1]);
    if ((second & 0xC0) == 0x80) return at += 2, (first & 0x1F) << 6 | (second & 0x3F);
  }
  return nextLong(text, at);
}

void append(std::string& text, char32_t character);

}  // namespace velmora::Utf8
