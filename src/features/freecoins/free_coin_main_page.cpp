/*
 * Shows what each way to free coins pays, and runs the one with the video. Whenever the page is
 * enabled, Setup applies the server's flags and starts the countdown to the next video. A tap
 * leads through the video to OnAdWatched, which notes its time on the device, and on to
 * AskForReward. The note goes when the reward arrives, or when a later countdown shows that it was
 * paid. The tap and the countdown both read the wait from the player's `nextFreeCoinAdAt`.
 */
#include "features/freecoins/free_coin_main_page.h"

#include "config/ad_placement_ids.h"
#include "config/server_flags.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "features/freecoins/ads/rewarded_video.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"
#include "ui/popup_view.h"
#include "ui/theme_colors.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<FreeCoinMainPage> type("FreeCoinMainPage");

// Counts inclusively: at 9 launches the button is still orange, at 10 it is left alone.
constexpr int kFirstLaunches = 9;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// Where the device keeps the end of a video that has been watched and not yet paid for. The server knows the
// video by that moment, so that it brings its coins once, also when the game has been closed meanwhile.
std::string unpaidVideo() { return "unpaidVideo" + std::to_string(me().id); }

}  // namespace

void FreeCoinMainPage::Setup() {
  // A way that pays 0 is hidden with the whole parent of its label; that is how a verified email
  // or a known phone number drops out.
  const std::pair<const Ref<Label>&, int> promised[] = {
      {watchAdCoinAmount, ServerFlags::adRewardCoins},
      {referralCoinAmount, ServerFlags::inviteRewardCoins},
      {inviteFrinedsCoinAmount, ServerFlags::inviteRewardCoins},
      {emailSubmitCoinAmount, me().isEmailVerified ? 0 : ServerFlags::emailVerificationRewardCoins},
      {phoneNumberSubmitCoinAmount, me().phoneNumber.empty() ? ServerFlags::phoneNumberRewardCoins : 0},
      {questionSubmiCoinAmount, ServerFlags::submitQuestionRewardCoins},
      {questionReviewCoinAmount, ServerFlags::reviewQuestionRewardCoins},
  };
  for (const auto& [label, coins] : promised) {
    label->setText(std::to_string(coins));
    label->node().parent()->setActive(coins > 0);
  }
  for (auto& entry : {questionSubmitBtn, questionReviewBtn})
    entry->setActive(ServerFlags::questionFactoryInFreeCoin != 0);
  watchAdBtn->node().setActive(ServerFlags::videoAdInFreeCoinScene);
  luckyWheelBtn->setActive(ServerFlags::luckySpinInFreeCoinScene);
  ShowReferral();
  start(AdCooldownCountdown());
}

// New players have most use for it.
void FreeCoinMainPage::ShowReferral() {
  referralBtn->node().setActive(ServerFlags::freeCoinReferralSection);
  if (Preferences::getInt("appLaunchedCounter") > kFirstLaunches) return;
  Button::Colors colors = referralBtn->colors();
  colors.normal = colors.selected = ThemeColors::GetOrange(5);
  colors.highlighted = colors.pressed = ThemeColors::GetOrange(7);
  referralBtn->setColors(colors);
}

// ---- The video

Routine FreeCoinMainPage::AdCooldownCountdown() {
  // Asked afresh on each round, so the countdown follows the clock and not the number of waits.
  // The check below compares the end of the wait with the end of the video: a video noted at 1000
  // is dropped for a wait until 4600, and kept for one until 900.
  const auto remaining = [] { return Utils::SecondsUntil(me().nextFreeCoinAdAt); };
  // The server makes nobody wait before it has paid, which may be long ago.
  if (me().nextFreeCoinAdAt > Preferences::getInt(unpaidVideo())) Preferences::remove(unpaidVideo());
  const bool waits = remaining() > 0;
  adBtnDisabledOverlay->setActive(waits);
  watchAdBtn->setInteractable(!waits);
  // Shows one second less than is left: with 1 left it reads zero, and the loop ends a second
  // later. Without a wait the loop is skipped and the button is freed at once.
  for (int64_t left; (left = remaining()) > 0; co_await seconds(1))
    adBtnDisabledOverlayTimer->setText(Utils::FormatCountdown(left - 1, Utils::Hours::Wrapped));
  me().nextFreeCoinAdAt = 0;
  adBtnDisabledOverlay->setActive(false);
  watchAdBtn->setInteractable(true);
}

void FreeCoinMainPage::AdButtonOnClick() {
  // The order matters: a reward still owed is asked for before another video can be watched.
  if (Utils::SecondsUntil(me().nextFreeCoinAdAt) > 0)
    tell("Attention", GetText("Cant_Watch_Ad_Immediately"));
  else if (Preferences::has(unpaidVideo()))
    AskForReward();
  else
    RewardedVideo::Watch(AdPlacementIds::FreeCoinUnitId(), "Free Coin Scene", "Free Coin Scene",
                         {this, &FreeCoinMainPage::OnAdWatched});
}

void FreeCoinMainPage::OnAdWatched() {
  // Noted before the request goes out, so that a failed or lost reply leaves something to ask
  // with.
  Preferences::setInt(unpaidVideo(), Utils::Now());
  AskForReward();
}

// When it fails, the next tap asks again.
void FreeCoinMainPage::AskForReward() {
  const Waiting wait(*this);
  const std::string video = "video " + std::to_string(Preferences::getInt(unpaidVideo()));
  // The balance is taken before the request because OnRewarded reports the difference: 120 before
  // and 145 after give 25.
  me().GetAdReward(wait.then([before = me().coin->amount](FreeCoinMainPage& page, const Json& reply) {
    page.OnRewarded(reply, before);
  }),
                   wait.failed(), ServerFlags::adRewardCoins, video);
}

void FreeCoinMainPage::OnRewarded(const Json& reply, int oldCoinAmount) {
  Preferences::remove(unpaidVideo());
  if (!reply["data"]["new_coin"].empty())
    GameAnalytics::LogFreeCoin("ad watch", me().coin->amount - oldCoinAmount);
  start(AdCooldownCountdown());
  tell("Congrats", GetText("Ad_Reward", {{"$$reward", std::to_string(ServerFlags::adRewardCoins)}}));
}

void FreeCoinMainPage::describe(Describe& t) {
  using P = FreeCoinMainPage;
  t.members<&P::watchAdBtn, &P::luckyWheelBtn, &P::referralBtn, &P::adBtnDisabledOverlay,
            &P::adBtnDisabledOverlayTimer, &P::questionSubmitBtn, &P::questionReviewBtn,
            &P::questionSubmiCoinAmount, &P::questionReviewCoinAmount, &P::watchAdCoinAmount,
            &P::inviteFrinedsCoinAmount, &P::referralCoinAmount, &P::emailSubmitCoinAmount,
            &P::phoneNumberSubmitCoinAmount>()
      .handlers<&P::AdButtonOnClick>();
}

}  // namespace velmora
