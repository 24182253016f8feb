/*
 * Three helpers around labels: a counter that follows its field's changes, a text looked up once
 * at the start, and an underline measured anew in each late update.
 */
#include "ui/widgets/text_widgets.h"

#include <cmath>

#include "core/localization.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<TextCharacterCounter> counterType("TextCharacterCounter");
static const Registered<TextLocaliserUI> localiserType("TextLocaliserUI");
static const Registered<UnderlineText> underlineType("UnderlineText");

void TextCharacterCounter::started() {
  if (!inputField) return;
  inputField->changed.add({this, &TextCharacterCounter::ShowCount});
  // Shown right away too, so the label doesn't wait for the first change.
  ShowCount();
}

void TextCharacterCounter::ShowCount() {
  countText->setText(std::to_string(inputField->length()) + "/" + std::to_string(inputField->characterLimit));
}

void TextCharacterCounter::describe(Describe& t) {
  t.optional<&TextCharacterCounter::inputField, &TextCharacterCounter::countText>();
}

void TextLocaliserUI::started() {
  const std::string value = Localization::GetText(localisedString);
  // With "Coins" and ":" before, a left-to-right language shows "Coins:", another one ":Coins" and
  // then the text after.
  node().need<Label>().setText(Localization::IsLeftToRight()
                                   ? value + textToAppendBefore
                                   : textToAppendBefore + value + textToAppendAfter);
}

void TextLocaliserUI::describe(Describe& t) {
  using T = TextLocaliserUI;
  t.members<&T::localisedString, &T::textToAppendBefore, &T::textToAppendAfter>();
}

void UnderlineText::started() {
  text_ = node().need<Label>();
  underline_ = node().add("Underline");
  auto& line = underline_->add<Image>();
  line.setColor(text_->color());
  // Otherwise the line could take touches meant for what it lies on.
  line.touchable = false;
  underline_->setAnchors(node().pivot(), node().pivot());
}

void UnderlineText::lateUpdate() {
  if (text_->text().empty()) return underline_->setSize({0, 0});
  const TextLayout& layout = text_->layout();
  // The cursor's places before the first and after the last character mark the ends of the text.
  const Rect first = layout.cursor(0), last = layout.cursor(static_cast<uint32_t>(text_->text().size()));
  const Rect box = node().localRect();  // its origin is the pivot, where the line is anchored
  underline_->setPosition({box.x + (first.x + last.x) / 2, -box.y - first.y - first.height});
  underline_->setSize({std::abs(first.x - last.x), first.height / 10});
}

}  // namespace velmora
