/*
 * Counts one shared wait down by the frame time and reports what is left to its listener.
 */
#include "ui/phone_number_timer.h"

#include "core/clock.h"
#include "engine/stage.h"

namespace velmora {

PhoneNumberTimer& PhoneNumberTimer::GetInstance() {
  static Ref<PhoneNumberTimer> instance;
  if (!instance) instance = Stage::get().single<PhoneNumberTimer>("Phone number timer");
  return *instance;
}

void PhoneNumberTimer::StartTimer(int seconds) {
  remaining_ = start_ = static_cast<float>(seconds);
  canCount = true;
}

void PhoneNumberTimer::ResetTimer() {
  remaining_ = start_;
  canCount = true;
}

void PhoneNumberTimer::update() {
  if (!canCount) return;
  remaining_ -= static_cast<float>(Clock::frame());
  // Set before the call: in the last one, with -0.01 say, remaining() already gives 0, and the
  // listener may start the timer anew.
  canCount = remaining_ >= 0;
  onTick_(remaining_);
}

}  // namespace velmora
