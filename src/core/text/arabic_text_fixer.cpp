/*
 * Splits a text at its line feeds and shapes the pieces one by one in UTF-16, converting from and
 * to UTF-8 once for the whole text.
 */
#include "core/text/arabic_text_fixer.h"

#include "core/text/arabic_letter_shaper.h"
#include "core/text/utf16.h"

namespace velmora::ArabicTextFixer {

std::string Fix(std::string_view text, bool showTashkeel, bool useHinduNumbers, bool fromTheLeft) {
  const std::u16string units = Utf16::from(text);
  const std::u16string_view all = units;
  std::u16string fixed;
  fixed.reserve(all.size());
  for (size_t start = 0;;) {
    const size_t end = std::min(all.find(u'\n', start), all.size());
    fixed += ArabicLetterShaper::ShapeLine(all.substr(start, end - start), showTashkeel, useHinduNumbers,
                                           fromTheLeft);
    // Leaving before the line feed is added keeps their number unchanged: "a\n" ends with an empty
    // second paragraph.
    if (end == all.size()) return Utf16::toUtf8(fixed);
    fixed += u'\n';
    start = end + 1;
  }
}

}  // namespace velmora::ArabicTextFixer
