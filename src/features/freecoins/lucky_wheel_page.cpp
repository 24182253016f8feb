/*
 * Runs a wheel that starts to turn when its prize is already known. Loading fills the places and
 * starts a countdown, which decides each second whether a press is free, costs a video or is
 * barred. A press stores a name for the turn on the device, after the video if one is needed, and
 * asks for the prize under that name, which is removed when the prize comes. The wheel then turns
 * to the prize, and ViewPrize unlocks the page. The countdown has to stay stopped during the turn,
 * because it could free the button.
 */
#include "features/freecoins/lucky_wheel_page.h"

#include <algorithm>
#include <cmath>

#include "analytics/analytics_manager.h"
#include "config/ad_placement_ids.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/tween.h"
#include "features/freecoins/ads/rewarded_video.h"
#include "features/freecoins/lucky_wheel_prize.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"
#include "ui/pages.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {

namespace Wheel = LuckyWheelService;

namespace {

const Registered<LuckyWheelPage> type("LuckyWheelPage");
const Pages::Registered<LuckyWheelPage> page(Page::LuckyWheel, "lucky_wheel",
                                             [](LuckyWheelPage& wheel) { wheel.LoadWheel(); });

constexpr int kBaseAngle = 1055, kSegmentAngle = 45;  // degrees
constexpr int64_t kEarly = 6;                         // seconds before its time, the next turn is offered
constexpr float kAdIconRoom = 30;
constexpr std::string_view kForVideo = "video ";

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// Where the device keeps the name of a turn whose prize hasn't come. The server knows it by that, so that the
// next press brings its one prize, without another video, also when the game has been closed meanwhile.
std::string owedSpin() { return "owedLuckySpin" + std::to_string(me().id); }

void Log(const char* event) {
  AnalyticsManager::LogParamedEvent(
      event, {{"PlayerID", me().id}, {"PlayerLVL", me().level}, {"PlayerCoins", me().coin->amount}});
}

}  // namespace

void LuckyWheelPage::Open(Ref<Node> parent) {
  if (auto* opened =
          SceneNavigator::OpenClonedState(Pages::Original(Page::LuckyWheel), parent, {.bars = NoBars}))
    Pages::SetUp(Page::LuckyWheel, *opened);
}

// ---- The wheel and its clock

void LuckyWheelPage::LoadWheel() {
  const Waiting wait(*this);
  Wheel::GetLuckyWheelData(wait.then(&LuckyWheelPage::OnWheelDataLoaded), wait.failed());
}

void LuckyWheelPage::OnWheelDataLoaded() {
  FillWheel();
  StartCountdown();
}

void LuckyWheelPage::FillWheel() {
  const size_t places = std::min(Wheel::rewards.size(), luckyWheelRewardImages.size());
  for (size_t i = 0; i < places; ++i) {
    luckyWheelRewardImages[i]->node().setActive(true);
    ShowPicture(Wheel::rewards[i], *luckyWheelRewardImages[i]);
    luckyWheelRewardTexts[i]->setText(Wheel::rewards[i].description);
  }
}

// Back from a page that lay over this one, which has ended the countdown.
void LuckyWheelPage::enabled() {
  // Before the first data has come there is no countdown to resume; OnWheelDataLoaded will start
  // it.
  if (countdown_) ShowNextSpin();
}

void LuckyWheelPage::ShowNextSpin() {
  if (live() && !isSpinning_) StartCountdown();
}

void LuckyWheelPage::StartCountdown() {
  stop(countdown_);
  countdown_ = start(RunCountdown());
}

Routine LuckyWheelPage::RunCountdown() {
  for (;; co_await seconds(1)) {
    const int64_t left = std::max<int64_t>(0, Utils::SecondsUntil(Wheel::nextSpin));
    ShowCountdown(left);
    UpdateSpinState();
    if (left == 0) co_return;
  }
}

void LuckyWheelPage::ShowCountdown(int64_t seconds) {
  const std::string time = Utils::FormatCountdown(seconds, Utils::Hours::Wrapped);  // 23:59:59
  // Adding i / 2 skips the colons: digits 0 to 5 come from positions 0, 1, 3, 4, 6 and 7.
  for (size_t i = 0; i < timerDigits.size(); ++i) timerDigits[i]->setText(time.substr(i + i / 2, 1));
}

void LuckyWheelPage::UpdateSpinState() {
  const bool owed = Preferences::has(owedSpin());
  const bool due = Utils::SecondsUntil(Wheel::nextSpin) <= kEarly;
  const bool free = owed || (due && Wheel::isNextSpinFree);
  // With the next free turn an hour away, `due` and `free` are false, and a video is offered if
  // `canWatchAdToSpin` allows it. With 5 seconds left the turn is free. When the next turn isn't a
  // free one, a video is offered from 6 seconds before its time. An owed turn goes before all of
  // these.
  spinsByAd_ = !free && (Wheel::isNextSpinFree ? Wheel::canWatchAdToSpin : due);
  spinBtn->setInteractable(free || spinsByAd_);
  spinBtnAdIcon->setActive(spinsByAd_);
  const float aside = spinsByAd_ ? kAdIconRoom : 0;
  spinBtnText->node().setX(Localization::IsLeftToRight() ? aside : -aside);
}

// ---- A turn

void LuckyWheelPage::SpinLuckyWheel() {
  UiAnimations::KillAllTweens();
  Log("SpinButtonClick");
  if (spinsByAd_) {
    const Waiting wait(*this);
    return Wheel::GetLuckyWheelData(wait.then(&LuckyWheelPage::WatchVideo), wait.failed());
  }
  // A name that is still there is kept, so that asking again means the same turn and not a new
  // one.
  if (!Preferences::has(owedSpin()))
    Preferences::setText(owedSpin(), "free " + std::to_string(Wheel::nextSpin));
  AskForPrize();
}

// Another phone may have used the day's last one.
void LuckyWheelPage::WatchVideo() {
  if (!live()) return;
  StartCountdown();
  if (!spinBtn->interactable()) return tell("Attention", Localization::GetText("No_Ad_To_Play"));
  // When the new data has made the turn free, no video starts, and the next press takes the free
  // turn.
  if (spinsByAd_)
    RewardedVideo::Watch(AdPlacementIds::WheelOfFortuneUnitId(), "Lucky Spin", "Lucky Spin",
                         {this, &LuckyWheelPage::OnAdWatched});
}

void LuckyWheelPage::OnAdWatched() {
  Preferences::setText(owedSpin(), std::string(kForVideo) + std::to_string(Utils::Now()));
  // The name just stored counts as owed, which clears `spinsByAd_`; a press after a failure then
  // asks for the prize and not for another video.
  UpdateSpinState();
  AskForPrize();
}

void LuckyWheelPage::AskForPrize() {
  const std::string spin = Preferences::getText(owedSpin());
  if (!spin.starts_with(kForVideo)) return AskOnceVerified();
  const Waiting wait(*this);
  // For "video 1700000000" this passes on 1700000000, while the request for the prize uses the
  // whole name.
  Wheel::VerifyWatchAd(spin.substr(kForVideo.size()), wait.then([](LuckyWheelPage& wheel) {
    Log("SpinSuccessfull");
    wheel.AskOnceVerified();
  }),
                       wait.failed());
}

void LuckyWheelPage::AskOnceVerified() {
  const Waiting wait(*this);
  Wheel::GetLuckyWheelPrize(Preferences::getText(owedSpin()),
                            wait.then(&LuckyWheelPage::LuckyWheelPrizeSuccess),
                            wait.then(&LuckyWheelPage::OnPrizeFailed));
}

// A free turn that the server refuses is as free as before. A watched video stays owed, unless others have
// used up the day's turns meanwhile.
void LuckyWheelPage::OnPrizeFailed(const Json& reply) {
  // A failure that is no refusal keeps either kind of name, so the next press asks for the same
  // turn.
  const bool refused = Network::isRefusal(reply);
  if (refused && !Preferences::getText(owedSpin()).starts_with(kForVideo)) Preferences::remove(owedSpin());
  LinkPopup::Setup(reply);
  // The player may have turned the wheel on another device.
  if (refused)
    Wheel::GetLuckyWheelData({this,
                              [](LuckyWheelPage& wheel) {
                                if (!Wheel::canWatchAdToSpin) Preferences::remove(owedSpin());
                                wheel.ShowNextSpin();
                              }},
                             {});
}

void LuckyWheelPage::LuckyWheelPrizeSuccess(const LuckySpinPrize& prize, const Json& message) {
  Preferences::remove(owedSpin());
  GameAnalytics::LogFreeCoin("lucky spin", prize.description);
  if (!live()) return LuckyWheelPrizePopup::Open(prize, message);  // left before the reply came
  // From here to ViewPrize the page is locked. A running countdown could free the button again
  // through UpdateSpinState.
  stop(countdown_);
  spinBtn->setInteractable(false);
  backButton->setInteractable(false);
  SceneNavigator::LockBack(*this);
  // Has to be set before BlinkLights starts, whose loop runs only while it holds.
  isSpinning_ = true;
  // For id 2 this is -(1055 + 90) = -1145, three full rounds and 65 degrees. Each higher id stops
  // one segment of 45 degrees further on.
  const auto angle = static_cast<float>(-(kBaseAngle + kSegmentAngle * prize.id));
  Tween turn = Tween::turnPlain(*luckyWheelBody, angle, 5);
  turn.ease(Ease::OutQuint).onUpdate({this, &LuckyWheelPage::Tick}).then({this, [=](LuckyWheelPage& wheel) {
                                                                            wheel.ViewPrize(prize, message);
                                                                          }});
  UiAnimations::EndsAnyway(turn);
  start(BlinkLights());
}

Routine LuckyWheelPage::BlinkLights() {
  // The flag is tested after each wait and before the lights change, so they stay dark once
  // ResetWheel has put them out.
  for (bool first = true; isSpinning_; first = !first) {
    firstBlinkingLights->setAlpha(first ? 1 : 0);
    secondBlinkingLights->setAlpha(first ? 0 : 1);
    co_await seconds(0.3);
  }
}

// The pointer follows the wheel's angle alone, whatever time has passed since the last frame.
void LuckyWheelPage::Tick() {
  // Counted in segments: at -85.5 degrees `borders` is 1.9 and `beyond` 0.9, so `bend` is a half
  // and the pointer turns by 12 of its 24 degrees. It bends over the last fifth before a border
  // and falls back over the first tenth after it.
  const float borders = -luckyWheelBody->turn() / kSegmentAngle, beyond = borders - std::floor(borders);
  const float bend = beyond > 0.8f ? (beyond - 0.8f) / 0.2f : std::max(0.0f, 1 - beyond / 0.1f);
  if (borders > 0 && std::floor(borders) != passed_) SoundManager::Instance().AddAudio("click");
  passed_ = std::floor(borders);
  pointer->setTurn(24 * bend);
}

void LuckyWheelPage::ViewPrize(const LuckySpinPrize& prize, const Json& message) {
  SceneNavigator::LockBack(*this, false);
  isSpinning_ = false;
  LuckyWheelPrizePopup::Open(prize, message);
  ResetWheel();
  // The countdown also frees the spin button again, if another turn can be had.
  StartCountdown();
}

void LuckyWheelPage::ResetWheel() {
  backButton->setInteractable(true);
  // The remainder lies between -180 and 180, so the wheel goes home the short way: -1145 becomes
  // -65, and -1280 becomes 160.
  luckyWheelBody->setTurn(
      std::remainder(luckyWheelBody->turn(), 360.0f));  // as it stands, without its rounds
  Tween::turnPlain(*luckyWheelBody, 0, 1);
  pointer->setTurn(0);
  for (auto& lights : {firstBlinkingLights, secondBlinkingLights}) lights->setAlpha(0);
}

void LuckyWheelPage::describe(Describe& t) {
  using P = LuckyWheelPage;
  t.members<&P::luckyWheelBody, &P::pointer, &P::luckyWheelRewardImages, &P::luckyWheelRewardTexts,
            &P::firstBlinkingLights, &P::secondBlinkingLights, &P::spinBtn, &P::backButton, &P::spinBtnText,
            &P::spinBtnAdIcon, &P::timerDigits>()
      .handlers<&P::SpinLuckyWheel>();
}

}  // namespace velmora
