#include "features/questions/question_timer.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/tween.h"
#include "ui/sound_manager.h"

namespace velmora {
namespace {

const Registered<QuestionTimer> type("QuestionTimer");

constexpr auto kTimerTween = "QuestionTimerFill", kFreezeTween = "FreezeTime";
constexpr float kFull = 0.99f, kEmpty = 0.001f, kRunningOut = 0.5f;

int64_t now() { return Clock::millisecondsSinceBoot() / 1000; }

}  // namespace

void QuestionTimer::Start(int left, int whole, float delay, Callback<bool> onTimeUp) {
  StopCountdown();
  time_ = std::max(whole, 1);
  onTimeUp_ = std::move(onTimeUp);
  isTimerBegan_ = true;
  freezeRunning_ = false;
  timerFill->setFill(kFull * static_cast<float>(left) / static_cast<float>(time_));
  InitTimerAnimation(static_cast<float>(left), delay);
}

void QuestionTimer::ShowFull() {
  timerFill->setFill(kFull);
  timerFill->setColor(timerInitColor);
}

void QuestionTimer::InitTimerAnimation(float seconds, float delay) {
  Tweens::kill(kTimerTween);
  Tweens::kill(kFreezeTween);
  runningOut_ = false;
  timerFill->setColor(timerInitColor);
  SoundManager::Instance().PlayPauseAudioOnLoop("timer", false);
  Tween::fill(*timerFill, kEmpty, seconds)
      .ease(Ease::Linear)
      .delay(delay)
      .named(kTimerTween)
      .onUpdate({this, &QuestionTimer::showProgress})
      .then({this, [](QuestionTimer& self) { self.timeIsUp(false); }});
}

void QuestionTimer::showProgress() {
  if (runningOut_ || timerFill->fill() > kRunningOut) return;
  runningOut_ = true;
  timerFill->setColor(timerRunningOutColor);
  SoundManager::Instance().PlayPauseAudioOnLoop("timerRunningOut", false);
}

void QuestionTimer::timeIsUp(bool away) {
  StopCountdown();
  onTimeUp_(away);
}

void QuestionTimer::StopCountdown() {
  if (!isTimerBegan_) return;
  isTimerBegan_ = freezeRunning_ = false;
  Tweens::kill(kTimerTween);
  Tweens::kill(kFreezeTween);
  SoundManager::Instance().PlayPauseAudioOnLoop("timer", true);
}

// ---- Standing still

void QuestionTimer::FreezeTime() {
  if (!isTimerBegan_) return;
  freezeStartTime_ = now();
  Tweens::pause(kTimerTween);
  CountPausedTimer(kFreezeSeconds, [] { Tweens::resume(kTimerTween); });
}

// The bar turns back to its colour in the second half.
void QuestionTimer::CountPausedTimer(int seconds, Action onFinish) {
  freezeRunning_ = true;
  timerFill->setColor(timerPausedColor);
  const auto half = static_cast<float>(seconds / 2);
  const Color to = timerFill->fill() <= kRunningOut ? timerRunningOutColor : timerInitColor;
  Tween::color(*timerFill, to, half)
      .delay(half)
      .named(kFreezeTween)
      .then({this, [onFinish](QuestionTimer& self) {
               onFinish();
               self.freezeRunning_ = false;
             }});
}

// ---- The background

float QuestionTimer::secondsLeft() const {
  return std::floor(timerFill->fill() * static_cast<float>(time_) + 0.01f);  // the bar isn't that exact
}

void QuestionTimer::appPaused(bool paused) {
  if (!isTimerBegan_) return;
  if (paused) {
    pauseTime_ = now();
    Tweens::kill(kTimerTween);
    Tweens::kill(kFreezeTween);
    return;
  }
  const auto frozenFor = now() - freezeStartTime_;
  if (freezeRunning_ && frozenFor < kFreezeSeconds)
    return CountPausedTimer(static_cast<int>(kFreezeSeconds - frozenFor), {this, &QuestionTimer::goOn});
  freezeRunning_ = false;
  const float passed = static_cast<float>(now() - pauseTime_) / static_cast<float>(time_);
  if (timerFill->fill() <= passed) return timeIsUp(true);
  timerFill->setFill(timerFill->fill() - passed);
  goOn();
}

void QuestionTimer::describe(Describe& t) {
  using Q = QuestionTimer;
  t.members<&Q::timerFill, &Q::timerInitColor, &Q::timerRunningOutColor, &Q::timerPausedColor>();
}

}  // namespace velmora
