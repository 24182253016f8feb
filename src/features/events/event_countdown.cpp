/*
 * Drives the countdown of one event. The show method stores the times and draws at once, and the
 * routine that enabled starts redraws every second until UpdateCountdown reports the end. A tap
 * reads the clock anew, and subclasses learn of the end, the tap and the closed page through the
 * virtual methods.
 */
#include "features/events/event_countdown.h"

#include "core/localization.h"
#include "core/utils.h"
#include "ui/popup_view.h"
#include "ui/web_view.h"

namespace velmora {

void EventCountdown::show(const std::string& title, const std::string& webUrl, int64_t start, int64_t end) {
  title_ = title;
  webUrl_ = webUrl;
  startingTime_ = start;
  endingTime_ = end;
  eventTitle->setText(title);
  eventButton->click = {this, &EventCountdown::OnClick};
  // The times must be set by now, since a countdown that starts here reads them at once.
  node().setActive(true);
  UpdateCountdown();
}

Routine EventCountdown::countDown() {
  while (UpdateCountdown()) co_await seconds(1);
}

bool EventCountdown::UpdateCountdown() {
  const int64_t untilStart = Utils::SecondsUntil(startingTime_), untilEnd = Utils::SecondsUntil(endingTime_);
  if (untilEnd <= 0) {
    node().setActive(false);
    OnEnded();
    return false;
  }
  // With 90 seconds to the start and 3690 to the end, the 90 are shown; at 0 the event counts as
  // begun and the 3600 to its end take over.
  const bool waits = untilStart > 0;
  eventSubTitle->setText(Localization::GetText(waits ? "until_start_special_event" : "Till_End") + " " +
                         Utils::FormatRemainingTime(waits ? untilStart : untilEnd, 1));
  return true;
}

void EventCountdown::OnClick() {
  // Uses the same limit as UpdateCountdown, so the tap agrees with the text on the screen.
  const bool started = Utils::SecondsUntil(startingTime_) <= 0;
  started ? OpenEventPage() : ShowWaitPopup();
  LogClick(started);
}

void EventCountdown::OpenEventPage() {
  WebView::Open(webUrl_,
                {.clickedButton = eventButton, .OnBackCallback = {this, &EventCountdown::OnPageClosed}});
}

void EventCountdown::ShowWaitPopup() const {
  tell("Attention", Localization::GetText(
                        "Should_Wait_Til_Start_Event",
                        {{"$$event", title_},
                         {"$$time", Utils::FormatRemainingTime(Utils::SecondsUntil(startingTime_), 1)}}));
}

}  // namespace velmora
