/*
 * Runs the countdown of the offer and makes sure one decision is reported. The popup and the
 * callback for its closing share one pointer to the decision; whichever comes first takes the
 * callback out and leaves it empty. A tap, the end of the time and any other closing thus meet in
 * the same place.
 */
#include "features/record/record_survive_popup.h"

#include <algorithm>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<RecordSurvivePopup> type("RecordSurvivePopup");

void RecordSurvivePopup::Open(int cost, int milliseconds, const Callback<bool>& onDecision) {
  auto decision = std::make_shared<Callback<bool>>(onDecision.pinned());
  auto& original = SceneFile::shared("record_survive").need<RecordSurvivePopup>();
  auto* popup =
      SceneNavigator::OpenClonedPopup(original, nullptr, [decision] { std::exchange(*decision, {})(false); });
  if (!popup) return;
  // From here on the clock runs: until then the popup holds an empty callback of its own, and
  // update does nothing.
  popup->onDecision_ = decision;
  popup->surviveCost->setText(std::to_string(cost));
  popup->surviveTime_ = popup->remainingTime_ = static_cast<float>(milliseconds) / 1000;
}

void RecordSurvivePopup::update() {
  if (!*onDecision_) return;
  remainingTime_ -= static_cast<float>(Clock::frame());
  // With 5000 milliseconds, 2 seconds gone leave the bar at 3 / 5 = 0.6. The last frame may
  // overshoot, hence the lower bound of 0.
  timerBar->setFill(std::max(0.0f, remainingTime_ / surviveTime_));
  if (remainingTime_ <= 0) Cansel();
}

void RecordSurvivePopup::decide(bool survive) {
  // Taken out before BackFrom, because closing runs the other holder of the callback, which would
  // otherwise report a refusal first. The local copy also spares the last call any use of the
  // popup.
  const auto onDecision = std::exchange(*onDecision_, {});
  if (!onDecision) return;
  SceneNavigator::BackFrom(*this);
  onDecision(survive);
}

void RecordSurvivePopup::describe(Describe& t) {
  using R = RecordSurvivePopup;
  t.members<&R::surviveCost, &R::timerBar>().handlers<&R::Survive, &R::Cansel>();
}

}  // namespace velmora
