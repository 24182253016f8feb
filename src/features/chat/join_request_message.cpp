#include "features/chat/join_request_message.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "features/chat/clan_chat.h"
#include "model/local_player.h"
#include "ui/waiting.h"

namespace velmora {

using Localization::GetText;

namespace {

const Registered<JoinRequestMessage> messageType("JoinRequestMessage");

// Beside what ClanAnalytics says of the request: analytics know the tap by these names, and a refusal without
// who and where.
void logAnswer(const ClanJoinRequestEvent& request, bool accepted) {
  const auto& me = LocalPlayer::GetInstance();
  const auto source = nameOf(request.joinType);
  if (accepted)
    AnalyticsManager::LogParamedEvent("ClanJoin Accept", {{"PlayerID", request.player.id},
                                                          {"Acceptors ID", me.id},
                                                          {"ClanID", me.clan ? me.clan->id : 0},
                                                          {"Request Source", source}});
  else
    AnalyticsManager::LogParamedEvent(
        "ClanJoin Reject",
        {{"PlayerID", request.player.id}, {"RejectorsID", ""}, {"ClanID", ""}, {"Request Source", source}});
}

}  // namespace

void JoinRequestMessage::Setup(std::shared_ptr<const ClanJoinRequestEvent> request) {
  constexpr size_t kLongestName = 14;
  request_ = std::move(request);
  const auto name = Utils::Truncate(request_->player.username, kLongestName);
  requestMessage->setText(GetText("User_Wants_To_Join_Clan", {{"$$user", name}}));
  const bool isFound = request_->joinType != JoinRequestSource::NORMAL;
  joinType->node().setActive(isFound);
  if (isFound)
    joinType->setText(GetText("Join_Request_From", {{"$$type", GetText(nameOf(request_->joinType))}}));
  const auto& role = LocalPlayer::GetInstance().clanRole;
  answers->setActive(role && *role != ClanRole::MEMBER);
}

// This cell may show something else when the reply comes, so the chat hears of it. After a refusal the clan
// is asked for anew: the player may have found another one.
void JoinRequestMessage::answer(bool accepted) {
  const Waiting wait(*node().inParents<ClanChatController>());
  const auto answered = wait.then([request = request_, accepted](ClanChatController& chat) {
    chat.Refresh();
    logAnswer(*request, accepted);
  });
  const auto refused = wait.then([](const Json& reply) {
    LinkPopup::Setup(reply);
    ClanModel::CatchUp();
  });
  accepted ? request_->AcceptRequest(answered, refused) : request_->RejectRequest(answered, refused);
}

void JoinRequestMessage::ShowUserPopup() {
  node().inParents<ClanChatController>()->ShowPlayer(request_->player);
}

void JoinRequestMessage::describe(Describe& t) {
  using J = JoinRequestMessage;
  t.members<&J::requestMessage, &J::joinType, &J::answers>()
      .handlers<&J::AcceptOnClick, &J::RejectOnClick, &J::ShowUserPopup>();
}

}  // namespace velmora
