/*
 * Aligns a written message by its script, not by the game's language, and tells whether a text has
 * anything visible.
 */
#include "features/chat/message_text.h"

#include "core/text/persian_text_rules.h"
#include "core/text/text.h"

namespace velmora {

void showMessage(Label& label, const std::string& text) {
  label.setText(text);
  using Side = TextStyle::Horizontal;
  const bool leftwards =
      PersianTextRules::IsArabicText(text) && !PersianTextRules::IsEnglishAroundArabic(text);
  label.changeStyle([&](TextStyle& style) { style.horizontal = leftwards ? Side::Right : Side::Left; });
}

bool isBlank(std::string text) {
  // Trimming alone may leave these, and a message of nothing else would pass as text.
  replaceAll(text, "\u200C", "");  // half-spaces
  return trimmed(text).empty();
}

}  // namespace velmora
