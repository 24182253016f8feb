/*
 * Runs a countdown frame by frame: first the standing time is used up, be it a start delay or a
 * freeze, then the time left shrinks until the callback is told. Show sets the amounts, and Start
 * or GoOn sets it going with the callback. Coming back from the background or from another page
 * takes the same way, which charges the absence to a freeze first.
 */
#include "features/questions/question_timer.h"

#include <algorithm>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "ui/sound_manager.h"

namespace velmora {
namespace {

const Registered<QuestionTimer> type("QuestionTimer");

constexpr auto kFreezeTween = "FreezeTime";
constexpr float kFull = 0.99f, kEmpty = 0.001f;

int64_t now() { return Clock::millisecondsSinceBoot() / 1000; }

}  // namespace

void QuestionTimer::Show(float left, float whole) {
  left_ = left;
  // At least 1, since the bar divides by it.
  whole_ = std::max(whole, 1.0f);
  freezeRunning_ = false;
  timerFill->setColor(timerInitColor);
  showProgress();
}

void QuestionTimer::Start(float delay, Callback<bool> onTimeUp) {
  onTimeUp_ = std::move(onTimeUp);
  standing_ = delay;
  begin();
}

void QuestionTimer::GoOn(float away, Callback<bool> onTimeUp) {
  onTimeUp_ = std::move(onTimeUp);
  comeBack(away);
}

void QuestionTimer::begin() {
  Tweens::kill(kFreezeTween);
  isTimerBegan_ = true;
  runningOut_ = false;
  timerFill->setColor(timerInitColor);
  SoundManager::Instance().PlayPauseAudioOnLoop("timer", false);
}

void QuestionTimer::update() {
  if (!isTimerBegan_) return;
  standing_ -= static_cast<float>(Clock::frame());
  if (standing_ > 0) return;
  // Once nothing holds the clock, standing_ falls below 0 by the unused part of the frame: 0.01
  // left to stand and a frame of 0.03 take 0.02 off.
  left_ = std::max(0.0f, left_ + standing_);  // the rest of this frame counts
  standing_ = 0;
  if (std::exchange(freezeRunning_, false)) begin();
  showProgress();
  if (left_ <= 0) timeIsUp(false);
}

void QuestionTimer::showProgress() {
  timerFill->setFill(std::max(kEmpty, kFull * left_ / whole_));
  if (!isTimerBegan_ || runningOut_ || left_ > whole_ / 2) return;
  runningOut_ = true;
  timerFill->setColor(timerRunningOutColor);
  SoundManager::Instance().PlayPauseAudioOnLoop("timerRunningOut", false);
}

void QuestionTimer::timeIsUp(bool away) {
  // Stops before the call, so that a countdown the callback starts isn't stopped along with this
  // one.
  StopCountdown();
  onTimeUp_(away);
}

void QuestionTimer::StopCountdown() {
  if (!isTimerBegan_) return;
  isTimerBegan_ = false;
  Tweens::kill(kFreezeTween);
  SoundManager::Instance().PlayPauseAudioOnLoop("timer", true);
}

void QuestionTimer::FreezeTime() {
  if (!isTimerBegan_) return;
  standing_ += kFreezeSeconds;
  freezeRunning_ = true;
  showFreeze();
}

// The bar turns back to its colour in the second half.
void QuestionTimer::showFreeze() {
  SoundManager::Instance().PlayPauseAudioOnLoop("timer", true);
  timerFill->setColor(timerPausedColor);
  const Color to = left_ > whole_ / 2 ? timerInitColor : timerRunningOutColor;
  Tween::color(*timerFill, to, standing_ / 2).delay(standing_ / 2).named(kFreezeTween);
}

void QuestionTimer::appPaused(bool paused) {
  if (!isTimerBegan_) return;
  if (paused)
    pauseTime_ = now();
  else
    comeBack(static_cast<float>(now() - pauseTime_));
}

void QuestionTimer::comeBack(float away) {
  // With 4 seconds of freeze left, 7 away end it and take 3 off the time, while 3 away leave 1 of
  // it. A start delay isn't a freeze: it is dropped, and the whole absence counts.
  const float frozen = freezeRunning_ ? standing_ : 0;
  freezeRunning_ = frozen > away;
  standing_ = std::max(0.0f, frozen - away);
  left_ = std::max(0.0f, left_ - std::max(0.0f, away - frozen));
  begin();
  freezeRunning_ ? showFreeze() : showProgress();
  if (left_ <= 0) timeIsUp(true);
}

void QuestionTimer::describe(Describe& t) {
  using Q = QuestionTimer;
  t.members<&Q::timerFill, &Q::timerInitColor, &Q::timerRunningOutColor, &Q::timerPausedColor>();
}

}  // namespace velmora
