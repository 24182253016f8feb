#pragma once
#include <cstdint>

#include "engine/image.h"

namespace velmora {

// The time for a question, as a bar that shrinks. It runs on while the game is in the background: what passes
// there is taken off when the player is back.
class QuestionTimer : public Component {
 public:
  static constexpr int kFreezeSeconds = 10;

  Ref<Image> timerFill;
  Color timerInitColor, timerRunningOutColor, timerPausedColor;

  // With so many seconds left of those for the whole question. `onTimeUp` hears whether they have run out in
  // the background.
  void Start(int left, int whole, float delay, Callback<bool> onTimeUp);
  void ShowFull();    // before that
  void FreezeTime();  // stands still for a while
  void StopCountdown();
  bool isTimerBegan() const { return isTimerBegan_; }

  void appPaused(bool paused) override;
  void disabled() override { StopCountdown(); }
  static void describe(Describe& t);

 private:
  void InitTimerAnimation(float seconds, float delay = 0);
  void CountPausedTimer(int seconds, Action onFinish);
  void showProgress();
  void goOn() { InitTimerAnimation(secondsLeft()); }
  float secondsLeft() const;
  void timeIsUp(bool away);

  int time_ = 1;  // for the whole question, in seconds
  bool isTimerBegan_ = false, runningOut_ = false, freezeRunning_ = false;
  int64_t freezeStartTime_ = 0, pauseTime_ = 0;  // whole seconds of real time
  Callback<bool> onTimeUp_;
};

}  // namespace velmora
