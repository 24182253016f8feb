/*
 * Lets a player enter a friend's invitation code, sends it and credits the coins. The page and the
 * popup share the whole flow; the popup also sets firstTimeRefer, which makes showing, skipping
 * and submitting report analytics events. A submitted code goes to the server, takeReward books
 * the coins from the reply, and the success or failure callback then informs the player.
 */
#include "features/freecoins/referral_page.h"

#include "analytics/analytics_manager.h"
#include "config/market_links.h"
#include "config/request_names.h"
#include "config/server_flags.h"
#include "config/server_paths.h"
#include "core/localization.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"
#include "net/game_link.h"
#include "ui/popup_view.h"
#include "ui/scene_navigator.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<ReferralPage> pageType("ReferralPage");
const Registered<ReferralPopup> popupType("ReferralPopup");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

// Coins come with the reply, whatever the player does with the screen meanwhile.
void takeReward(const Json& reply) {
  // Without new_coin the balance stays, and a value that is no number falls back to the present
  // amount. The section is switched off in either case, since the code has been accepted.
  const Json& coins = reply["data"]["new_coin"];
  if (!coins.empty()) me().coin->SetAmount(coins.toInt(me().coin->amount));
  ServerFlags::freeCoinReferralSection = false;
}

}  // namespace

void ReferralPage::Open(Ref<Node> parent) {
  if (auto* page = SceneNavigator::OpenClonedState<ReferralPage>(SceneFile::shared("referral"), parent,
                                                                 {.bars = NoBars}))
    page->Setup();
}

void ReferralPopup::Open(Action onClosed) {
  // The callback is made before the popup exists, so it looks the popup up on the stage when it
  // runs. A skip is reported while firstTimeRefer is still set, which means that no code was
  // accepted; onClosed runs regardless.
  const auto closed = [onClosed] {
    auto* popup = Stage::get().find<ReferralPopup>();
    if (popup && popup->firstTimeRefer) popup->LogFirstTime("Referee code popup Skip");
    onClosed();
  };
  auto* popup =
      SceneNavigator::OpenClonedPopup<ReferralPopup>(SceneFile::shared("referral_popup"), nullptr, closed);
  if (!popup) return;
  // Set before Setup hands the popup to the player, because both the submit callbacks and the
  // closing callback decide by it whether to report.
  popup->firstTimeRefer = true;
  popup->LogFirstTime("Referee code popup show");
  popup->Setup();
}

void ReferralPage::Setup() { rewardAmount->setText(std::to_string(ServerFlags::inviteRewardCoins)); }

// A link may have led elsewhere while the code was on its way.
void ReferralPage::CloseButtonFunction() {
  if (SceneNavigator::IsOnTop(*this)) SceneNavigator::Back();
}

void ReferralPage::SubmitCode() {
  const std::string& code = codeInputField->text();
  // An empty code is turned down here, before a request is made.
  if (code.empty()) return tell("Error", GetText("Fill_Invite_Code"));
  const Waiting wait(*this);
  // The balance is captured when the request is sent, because takeReward replaces it with the new
  // total. With 200 before and new_coin at 250, the success callback can still report a reward of
  // 50. The request id is made from the encoded code, which ties it to this invitation.
  request(ServerPaths::playerInvitationAccept,
          {{"invitation_code", code}, {"request_id", requestId("invitation " + percentEncoded(code))}},
          RequestNames::sendInviteCode,
          wait.then([before = me().coin->amount](ReferralPage& page, const Json& reply) {
            page.SubmitSuccsessCallback(reply, before);
          }),
          wait.then(&ReferralPage::SubmitFailureCallback), takeReward);
}

void ReferralPage::SubmitSuccsessCallback(const Json& reply, int oldCoinAmount) {
  const Json& data = reply["data"];
  // PlayerCoins is the balance from before the reward, not the one now on display.
  AnalyticsManager::LogParamedEvent(
      "InviteCodeAccepted",
      {{"PlayerID", me().id}, {"PlayerLVL", me().level}, {"PlayerCoins", oldCoinAmount}});
  // Without new_coin takeReward booked nothing, so no gain is reported either.
  if (!data["new_coin"].empty())
    GameAnalytics::LogFreeCoin("invite reward", me().coin->amount - oldCoinAmount);
  if (firstTimeRefer) LogFirstTime("Referee code popup Submit Click", "Success");
  // Cleared after the success event, so that closing the popup no longer counts as a skip. A
  // failure leaves it set, and a further attempt or a skip is still reported.
  firstTimeRefer = false;
  const std::string coins = data["added_coin"].toText("");
  // The server's own message takes precedence over the local text, which needs the number of added
  // coins. The page closes from the dialog's callback, after the player has seen the message.
  tell("Success",
       data["message"].empty() ? GetText("Confirm_Invitation_Code", {{"$$coins", coins}})
                               : data["message"].toText(""),
       {this, &ReferralPage::CloseButtonFunction});
}

void ReferralPage::SubmitFailureCallback(const Json& reply) {
  if (firstTimeRefer)
    LogFirstTime("Referee code popup Submit Click", "Failed",
                 reply["message"].toText("Couldn't catch the failure reason"));
  LinkPopup::Setup(reply);
}

void ReferralPage::LogFirstTime(const std::string& event, const std::string& result,
                                const std::string& failReason) const {
  Form parameters{{"PlayerID", me().id},
                  {"GoogleAdID", gameLink.advertisingId()},
                  {"DeviceIdentifier", MarketLinks::GetDeviceId()}};
  // The code is sent only along with a result, so the show and skip events carry just the
  // identifiers.
  if (!result.empty()) parameters.add("CodeEntered", codeInputField->text()).add("Result", result);
  if (!failReason.empty()) parameters.add("Fail Reason", failReason);
  AnalyticsManager::LogParamedEvent(event, parameters);
}

void ReferralPage::describe(Describe& t) {
  using P = ReferralPage;
  // ReferralPopup has no description of its own and relies on this one for its fields and
  // handlers.
  t.members<&P::rewardAmount, &P::codeInputField>().handlers<&P::SubmitCode, &P::CloseButtonFunction>();
}

}  // namespace velmora
