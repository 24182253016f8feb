/*
 * Decodes the three- and four-byte characters that the inline Utf8::next passes on, and turns what
 * is invalid into the replacement character.
 */
#include "core/text/utf8.h"

namespace velmora::Utf8 {
namespace {
constexpr char32_t kReplacement = 0xFFFD;
}

char32_t nextLong(std::string_view text, size_t& at) {
  auto first = static_cast<unsigned char>(text[at]);
  size_t length = first >= 0xF0 && first < 0xF5 ? 4 : first >= 0xE0 && first < 0xF0 ? 3 : 0;
  if (length == 0 || at + length > text.size()) return ++at, kReplacement;
  // Keeps the payload of the first byte: the mask is 0x0F for three bytes and 0x07 for four.
  char32_t character = first & (0x7F >> length);
  for (size_t i = 1; i < length; ++i) {
    auto byte = static_cast<unsigned char>(text[at + i]);
    if ((byte & 0xC0) != 0x80) return ++at, kReplacement;
    character = character << 6 | (byte & 0x3F);
  }
  bool tooLong = character < (length == 3 ? 0x800u : 0x10000u);
  bool surrogate = character >= 0xD800 && character < 0xE000;
  // `at` moves by one byte here, not by `length`, so decoding resumes at the very next byte.
  if (tooLong || surrogate || character > 0x10FFFF) return ++at, kReplacement;
  at += length;
  return character;
}

}  // namespace velmora::Utf8
