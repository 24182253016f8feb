/*
 * Decides from the script, the current language and the mix of words whether a text is shaped and
 * from which side it is read, and carries that out in FixForDisplay. Digits are localized after
 * shaping, and the helper characters are removed at the end.
 */
#include "core/text/persian_text_rules.h"

#include "core/localization.h"
#include "core/text/arabic_text_fixer.h"
#include "core/text/text.h"
#include "core/text/utf8.h"
#include "core/utils.h"

namespace velmora::PersianTextRules {
namespace {

bool isArabic(char32_t c) {
  return (c >= 0x600 && c <= 0x6FF) || (c >= 0x750 && c <= 0x77F) || (c >= 0xFB50 && c <= 0xFC3F) ||
         (c >= 0xFE70 && c <= 0xFEFC);
}
// Setting bit 0x20 turns a capital into its small letter: 'A', 0x41, becomes 0x61.
bool isLatin(char32_t c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }

}  // namespace

std::string FixForDisplay(std::string_view text, bool preserveNumbers) {
  const bool persian = Localization::currentLanguage == Language::Fa;
  const bool english = IsEnglishAroundArabic(text);
  std::string shown = IsShaped(text, preserveNumbers)
                          ? ArabicTextFixer::Fix(text, false, !preserveNumbers && !english, english)
                          : std::string(text);
  if (!preserveNumbers) shown = Utils::LocalizeDigits(shown, persian);
  if (persian) replaceAll(shown, "\uFE83", "\u0622");
  // Removed only after shaping, since until then it keeps the letters apart. As one repeated
  // character, it can still be found when its order is reversed.
  replaceAll(shown, marker, "");
  replaceAll(shown, leftToRight, "");
  return shown;
}

bool IsArabicText(std::string_view text) {
  for (size_t at = 0; at < text.size();)
    if (isArabic(Utf8::next(text, at))) return true;
  return false;
}

bool IsShaped(std::string_view text, bool preserveNumbers) {
  return IsArabicText(text) || (!preserveNumbers && !Localization::IsLeftToRight());
}

bool IsEnglishAroundArabic(std::string_view text) {
  if (!Localization::IsLeftToRight()) return false;
  if (text.starts_with(leftToRight)) return IsArabicText(text);
  int english = 0, arabic = 0;  // words
  bool inside = false;
  for (size_t at = 0; at < text.size();) {
    const char32_t c = Utf8::next(text, at);
    const bool letter = isArabic(c) || isLatin(c);
    if (letter && !inside) ++(isLatin(c) ? english : arabic);
    // A word runs on through digits and punctuation until a space or control character, and counts
    // for the script of its first letter. Two Latin words and one Arabic word make the text
    // English; so does a tie.
    inside = letter || (inside && c > ' ');
  }
  return arabic > 0 && english >= arabic;
}

}  // namespace velmora::PersianTextRules
