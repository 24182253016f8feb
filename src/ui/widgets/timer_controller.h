#pragma once
#include <array>
#include <cstdint>

#include "core/clock.h"
#include "engine/label.h"

namespace velmora {

// A clock of eight digits: days, hours, minutes and seconds. It counts down to the next day, to the next
// week, which begins on Saturday, or to a time of the server's; or up from one. It stands still until it is
// set active, and stays at zero when its time is over.
class TimerController : public Component {
 public:
  bool isActive = false;
  std::array<Ref<Label>, 8> weeklyTimer;  // the tens of days first

  void SetDaily() { mode_ = Mode::Daily; }
  void SetWeekly() { mode_ = Mode::Weekly; }
  void SetTargetTime(int64_t serverTime);
  void SetTimerTime(int64_t serverTime);  // counts up from it
  void SetActive(bool active) { isActive = active; }
  static int64_t ElapsedTime() { return Clock::millisecondsSinceBoot(); }  // since the device started

  void update() override;
  static void describe(Describe& t);

 private:
  enum class Mode { None, Daily, Weekly, Target, Elapsed };
  int64_t seconds() const;
  void ShowSeconds(int64_t seconds);

  Mode mode_ = Mode::None;
  int64_t time_ = 0;
};

}  // namespace velmora
