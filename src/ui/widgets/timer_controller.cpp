/*
 * Works out in each update the seconds that its mode asks for and spreads them over eight labels.
 * Setting a mode only stores it, with a time where one is needed; the digits follow at the next
 * update while the timer is active.
 */
#include "ui/widgets/timer_controller.h"

#include <algorithm>

#include "core/utils.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<TimerController> timerType("TimerController");

void TimerController::SetTargetTime(int64_t serverTime) {
  mode_ = Mode::Target;
  time_ = serverTime;
}

void TimerController::SetTimerTime(int64_t serverTime) {
  mode_ = Mode::Elapsed;
  time_ = serverTime;
}

int64_t TimerController::seconds() const {
  switch (mode_) {
    case Mode::Daily:
      return Utils::SecondsUntilLocal(Utils::EndOfDaySeconds());
    case Mode::Weekly:
      return Utils::SecondsUntilLocal(Utils::EndOfWeekSeconds());
    case Mode::Target:
      return Utils::SecondsUntil(time_);
    default:
      return Utils::SecondsSince(time_);
  }
}

void TimerController::update() {
  // Once a target has passed the difference is negative, and its digits would be too.
  if (isActive && mode_ != Mode::None) ShowSeconds(std::max<int64_t>(seconds(), 0));
}

void TimerController::ShowSeconds(int64_t seconds) {
  // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds, shown as 01 02 03 04.
  const int64_t parts[] = {seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60};
  for (size_t i = 0; i < std::size(parts); ++i) {
    weeklyTimer[2 * i]->setText(std::to_string(parts[i] / 10));
    weeklyTimer[2 * i + 1]->setText(std::to_string(parts[i] % 10));
  }
}

void TimerController::describe(Describe& t) {
  t.members<&TimerController::weeklyTimer, &TimerController::isActive>();
}

}  // namespace velmora
