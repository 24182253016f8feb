/*
 * Converts between UTF-8 and UTF-16 and measures or cuts UTF-8 by UTF-16 units, reading it through
 * Utf8::next, so invalid bytes count as one unit each.
 */
#include "core/text/utf16.h"

#include "core/text/utf8.h"

namespace velmora::Utf16 {

std::u16string from(std::string_view utf8) {
  std::u16string text(utf8.size(), 0);  // never more units than bytes
  char16_t* end = text.data();
  for (size_t at = 0; at < utf8.size();) {
    char32_t c = Utf8::next(utf8, at);
    // 0xD7C0 is 0xD800 less 0x10000 >> 10. U+1F600 gives 0xD7C0 + 0x7D = 0xD83D, then 0xDE00.
    if (c >= 0x10000) {
      *end++ = static_cast<char16_t>(0xD7C0 + (c >> 10));
      c = 0xDC00 | (c & 0x3FF);
    }
    *end++ = static_cast<char16_t>(c);
  }
  text.resize(end - text.data());
  return text;
}

std::string toUtf8(std::u16string_view text) {
  // A unit needs at most three bytes, and a pair four for its two units.
  std::string utf8(text.size() * 3, 0);
  char* end = utf8.data();
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t c = text[i];
    bool pair = (c & 0xFC00) == 0xD800 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
    if (pair) c = 0x10000 + ((c & 0x3FF) << 10) + (text[++i] & 0x3FF);
    end = Utf8::put(end, c);
  }
  utf8.resize(end - utf8.data());
  return utf8;
}

size_t length(std::string_view utf8) {
  size_t units = 0;
  for (size_t at = 0; at < utf8.size();) units += Utf8::next(utf8, at) >= 0x10000 ? 2 : 1;
  return units;
}

std::string_view first(std::string_view utf8, size_t units) {
  size_t end = 0;
  // `end` moves only after a character has fitted, so the break leaves it before the one that
  // didn't.
  for (size_t at = 0; at < utf8.size(); end = at) {
    size_t needed = Utf8::next(utf8, at) >= 0x10000 ? 2 : 1;
    if (needed > units) break;
    units -= needed;
  }
  return utf8.substr(0, end);
}

}  // namespace velmora::Utf16
