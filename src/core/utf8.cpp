/*
 * Reads the three- and four-byte characters that next() passes on, and writes characters of any
 * length. Both directions turn surrogates and values above 0x10FFFF into U+FFFD.
 */
#include "core/utf8.h"

namespace velmora::Utf8 {
namespace {
constexpr char32_t kReplacement = 0xFFFD;
}

char32_t nextLong(std::string_view text, size_t& at) {
  auto first = static_cast<unsigned char>(text[at]);
  size_t length = first >= 0xF0 && first < 0xF5 ? 4 : first >= 0xE0 && first < 0xF0 ? 3 : 0;
  // A lead that next() turned down or a cut-off end skips one byte only, so a valid character
  // right behind it is still read.
  if (length == 0 || at + length > text.size()) return ++at, kReplacement;
  // The mask is 0x0F for three bytes and 0x07 for four: E2 82 AC gives 2, then 0x82, then 0x20AC.
  char32_t character = first & (0x7F >> length);
  for (size_t i = 1; i < length; ++i) {
    auto byte = static_cast<unsigned char>(text[at + i]);
    if ((byte & 0xC0) != 0x80) return ++at, kReplacement;
    character = character << 6 | (byte & 0x3F);
  }
  bool tooLong = character < (length == 3 ? 0x800u : 0x10000u);
  bool surrogate = character >= 0xD800 && character < 0xE000;
  if (tooLong || surrogate || character > 0x10FFFF) return ++at, kReplacement;
  at += length;
  return character;
}

void append(std::string& text, char32_t c) {
  if ((c >= 0xD800 && c < 0xE000) || c > 0x10FFFF) c = kReplacement;
  if (c < 0x80) {
    text += static_cast<char>(c);
    return;
  }
  if (c < 0x800) {
    text += static_cast<char>(0xC0 | c >> 6);
  } else {
    if (c < 0x10000) {
      text += static_cast<char>(0xE0 | c >> 12);
    } else {
      text += static_cast<char>(0xF0 | c >> 18);
      text += static_cast<char>(0x80 | (c >> 12 & 0x3F));
    }
    text += static_cast<char>(0x80 | (c >> 6 & 0x3F));
  }
  text += static_cast<char>(0x80 | (c & 0x3F));
}

}  // namespace velmora::Utf8
