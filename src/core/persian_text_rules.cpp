/*
 * Prepares text for drawing by shaping Arabic script and localizing digits, and detects that
 * script by its code point ranges.
 */
#include "core/persian_text_rules.h"

#include "core/arabic_text_fixer.h"
#include "core/localization.h"
#include "core/text.h"
#include "core/utf8.h"
#include "core/utils.h"

namespace velmora::PersianTextRules {

std::string FixForDisplay(std::string_view text, bool preserveNumbers) {
  const bool persian = Localization::currentLanguage == Language::Fa;
  // In Persian every text goes through the fixer, even one without Arabic letters.
  std::string shown =
      persian || IsArabicText(text) ? ArabicTextFixer::Fix(text, false, !preserveNumbers) : std::string(text);
  if (!preserveNumbers) shown = Utils::LocalizeDigits(shown, persian);
  if (persian) replaceAll(shown, "\uFE83", "\u0622");
  // The marker goes last, because it has to keep its neighbours apart while the fixer shapes them.
  replaceAll(shown, marker, "");
  return shown;
}

bool IsArabicText(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    char32_t c = Utf8::next(text, at);
    if ((c >= 0x600 && c <= 0x6FF) || (c >= 0x750 && c <= 0x77F) || (c >= 0xFB50 && c <= 0xFC3F) ||
        (c >= 0xFE70 && c <= 0xFEFC)) {
      return true;
    }
  }
  return false;
}

}  // namespace velmora::PersianTextRules
