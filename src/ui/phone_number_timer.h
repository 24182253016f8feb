#pragma once
#include "engine/component.h"
#include "engine/event.h"

namespace velmora {

// Tells how many seconds are left.
using TimerEvent = Event<float>;

// After a code was sent to a phone the player has to wait before asking for another one. All screens share
// this one wait; it goes on when they are closed.
class PhoneNumberTimer : public Component {
 public:
  static PhoneNumberTimer& GetInstance();

  void StartTimer(int seconds);
  void ResetTimer();                                             // the same wait from its beginning
  float remaining() const { return canCount ? remaining_ : 0; }  // seconds; 0: nobody has to wait

  bool canCount = false;  // switched off, the wait is over

  // Told the seconds that are left, every frame; a negative number, once, ends the wait. There is one
  // listener.
  void StartListening(Callback<float> listener) { onTick_ = std::move(listener); }
  void StopListening(const Object* listener) { onTick_.remove(listener); }

  void update() override;

 private:
  float remaining_ = 0, start_ = 0;
  TimerEvent onTick_;
};

}  // namespace velmora
