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

// Writes one character, of up to 4 bytes, and returns the place behind it.
inline char* put(char* to, char32_t character) {
  const char32_t c = character > 0x10FFFF || (character & 0xFFFFF800) == 0xD800 ? 0xFFFD : character;
  if (c < 0x80) {
    *to++ = static_cast<char>(c);
    return to;
  }
  if (c < 0x800) {
    *to++ = static_cast<char>(0xC0 | c >> 6);
  } else {
    if (c < 0x10000) {
      *to++ = static_cast<char>(0xE0 | c >> 12);
    } else {
      *to++ = static_cast<char>(0xF0 | c >> 18);
      *to++ = static_cast<char>(0x80 | (c >> 12 & 0x3F));
    }
    *to++ = static_cast<char>(0x80 | (c >> 6 & 0x3F));
  }
  *to++ = static_cast<char>(0x80 | (c & 0x3F));
  return to;
}

inline void append(std::string& text, char32_t character) {
  char bytes[4];
  text.append(bytes, put(bytes, character) - bytes);
}

}  // namespace velmora::Utf8
