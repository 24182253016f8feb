/*
 * Fills a question card and divides its room between text and picture. Both forms of Setup end in
 * the one that takes QuestionTexts, which sets the texts, hides the holders of empty ones, lays
 * out the card and then starts loading the picture. Showing and hiding are left to
 * PopupAnimations, and a tap runs the action that was set last.
 */
#include "features/questions/question_card.h"

#include <algorithm>

#include "content/picture_loader.h"
#include "engine/describe.h"
#include "model/games/abstract_question.h"
#include "storage/category_model.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<QuestionCard> type("QuestionCard");

// Of the text's ground, whose lower edge stays where it is.
constexpr float kPadding = 48, kGap = 20, kTallestBelowPicture = 250;
constexpr float kShrunk = 0.5f;  // smaller letters leave more to the picture

}  // namespace

void QuestionCard::Setup(const AbstractQuestion& question, const std::string& categoryTitle) {
  Setup({.question = question.question,
         .writer = question.createdBy,
         .category = categoryTitle,
         .picture = question.image ? question.image->imageUrl : ""});
}

void QuestionCard::Setup(const QuestionTexts& texts) {
  questionText->setText(texts.question);
  writer->setText(texts.writer);
  writerHolder->setActive(!texts.writer.empty());
  category->setText(texts.category);
  categoryHolder->setActive(!texts.category.empty());
  // Has to follow setText, since the layout measures the question's text.
  placeText(!texts.picture.empty());
  if (!texts.picture.empty()) showPicture(texts.picture);
}

// Both share the room between category and writer.
void QuestionCard::placeText(bool belowPicture) {
  Node& holder = questionTextHolder->node();
  Node& picture = questionImage->node();
  const float room = picture.parent()->height();
  // Below a picture, a text of height 200 gets 200 * 0.5 + 48 = 148, which leaves 500 - 148 - 20 =
  // 332 of a room of 500 to the picture. One of height 600 would need 348 and is held at 250.
  const float text = std::min(questionText->preferredHeight() * kShrunk + kPadding, kTallestBelowPicture);
  // Without a picture the text has the whole room, its ground is transparent and its letters are
  // black.
  holder.setHeight(belowPicture ? text : room);
  picture.setHeight(room - text - kGap);
  picture.setActive(belowPicture);
  questionTextHolder->setAlpha(belowPicture ? 1 : 0);
  questionText->setColor(belowPicture ? ThemeColors::GetWhite(0) : ThemeColors::GetBlack(0));
}

void QuestionCard::showPicture(const std::string& url) {
  questionImage->setPicture("");
  Utils::LoadImage(url, questionImage.get(), false,
                   {this, [](QuestionCard& card, bool shown) {
                      // A picture that can't be loaded is replaced by the default one of the
                      // categories, so the room kept for it isn't left bare.
                      if (!shown) card.questionImage->setPicture(CategoryModel::defaultImage);
                    }});
}

void QuestionCard::ShowQuestion(bool withoutForeground, Action onClick) {
  SetOnClick(std::move(onClick));
  ShowFace(!withoutForeground);
  PopupAnimations::ShowQuestion(node());
}

void QuestionCard::HideQuestionCard(Action onComplete) {
  PopupAnimations::HideQuestion(node(), std::move(onComplete));
}
// Brings running animations to their end, so that hiding can start from a card at rest.
void QuestionCard::CompleteQuestionAnimation() { Tweens::completeOn(node()); }

void QuestionCard::describe(Describe& t) {
  using Q = QuestionCard;
  t.members<&Q::forground, &Q::questionText, &Q::writer, &Q::category, &Q::writerHolder, &Q::categoryHolder,
            &Q::questionTextHolder, &Q::questionImage, &Q::questionCardButton>()
      .handlers<&Q::QuestionCardOnClick>();
}

}  // namespace velmora
