/*
 * Drives the panel shown after a question, to rate, share and report it. FadeIn stores the
 * question's id and undoes what the last rating changed before it fades in; Rate logs with that
 * id, so it has to come after. FadeOut blocks taps at once and switches the panel off at the end.
 * The reason callback has to be set before the report popup is asked for.
 */
#include "features/questions/time_over.h"

#include "analytics/analytics_manager.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "features/questions/report_reasons.h"
#include "model/local_player.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {

static const Registered<TimeOver> type("TimeOver");

constexpr float kFadeTime = 0.3f;

void TimeOver::Setup() {
  thanksForRatingText->node().setActive(false);
  // The panel is used again for the next question, so what a rating hid, showed or coloured is put
  // back here.
  for (auto* part : {likeButton.get(), dislikeButton.get(), &rateText->node()}) part->setActive(true);
  shareButton->setColor(ThemeColors::GetBlue(2));
  SetActive(true);
}

void TimeOver::FadeIn(const std::string& questionId) {
  QuestionId = questionId;
  Setup();
  auto& group = node().need<FadeGroup>();
  group.setAlpha(0);
  group.interactable = true;
  Tween::fade(group, 1, kFadeTime);
}

// Whoever taps it meanwhile doesn't mean the next question.
void TimeOver::FadeOut() {
  auto& group = node().need<FadeGroup>();
  group.interactable = false;
  UiAnimations::EndsAnyway(
      Tween::fade(group, 0, kFadeTime).then({this, [](TimeOver& panel) { panel.SetActive(false); }}));
}

void TimeOver::SetReasonPopupCallback(Callback<int> onReason, int categoryId) {
  onReason_ = std::move(onReason);
  categoryId_ = categoryId;
}

void TimeOver::Rate(bool like) {
  // Both buttons go at once, so that a question gets one rating until Setup shows them again.
  for (auto* part : {likeButton.get(), dislikeButton.get(), &rateText->node()}) part->setActive(false);
  thanksForRatingText->node().setActive(true);
  if (like) shareButton->setColor(ThemeColors::GetOrange(2));  // who likes it may want to show it
  AnalyticsManager::LogParamedEvent(
      like ? "RateUpQuestion" : "RateDownQuestion",
      {{"PlayerID", LocalPlayer::GetInstance().id}, {"Scene", CurrentGameMode}, {"QuestionID", QuestionId}});
  onRate_(like);
}

void TimeOver::ShowReasonPopup() { QuestionReport::Ask(categoryId_, onReason_); }

void TimeOver::describe(Describe& t) {
  using T = TimeOver;
  t.members<&T::likeButton, &T::dislikeButton, &T::rateText, &T::thanksForRatingText, &T::shareButton>()
      .handlers<&T::Like, &T::Dislike, &T::OnClick, &T::ShowReasonPopup>();
}

}  // namespace velmora
