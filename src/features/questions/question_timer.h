#pragma once
#include <cstdint>

#include "engine/image.h"

namespace velmora {

// The time to answer, as a bar that shrinks: for one question, or for a whole game whose clock stands between
// its questions. It runs on while the game is in the background: the whole seconds that pass there are taken
// off when the player is back.
class QuestionTimer : public Component {
 public:
  static constexpr int kFreezeSeconds = 10;

  Ref<Image> timerFill;
  Color timerInitColor, timerRunningOutColor, timerPausedColor;

  void Show(float left, float whole);  // in seconds, before it runs
  // Goes on with what is left. `onTimeUp` hears whether that has run out while the player was away.
  void Start(float delay, Callback<bool> onTimeUp);
  // The same after so many seconds on another page. They count, as in the background.
  void GoOn(float away, Callback<bool> onTimeUp);
  void FreezeTime();  // stands still for a while
  void StopCountdown();
  bool isTimerBegan() const { return isTimerBegan_; }
  float secondsLeft() const { return left_; }

  void update() override;
  void appPaused(bool paused) override;
  void disabled() override { StopCountdown(); }
  static void describe(Describe& t);

 private:
  void begin();
  void comeBack(float away);
  void showProgress();
  void showFreeze();
  void timeIsUp(bool away);

  float left_ = 0, whole_ = 1;
  float standing_ = 0;  // seconds until it runs
  bool isTimerBegan_ = false, runningOut_ = false, freezeRunning_ = false;
  int64_t pauseTime_ = 0;  // whole seconds of real time
  Callback<bool> onTimeUp_;
};

}  // namespace velmora
