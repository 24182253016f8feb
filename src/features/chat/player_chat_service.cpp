/*
 * Turns what the chat needs into server requests, and sends the player's own messages through the
 * message pipe instead. The requests hand their outcome to the caller's callbacks and keep no
 * state here. Only fetching and reporting step in between: one parses and sorts the reply, the
 * other logs the report and unwraps the reply.
 */
#include "features/chat/player_chat_service.h"

#include <algorithm>
#include <tuple>

#include "analytics/analytics_manager.h"
#include "config/app_constants.h"
#include "config/request_names.h"
#include "config/server_paths.h"
#include "core/push_event_type.h"
#include "core/utils.h"
#include "model/chat_message.h"
#include "model/local_player.h"
#include "net/message_pipe.h"

namespace velmora::PlayerChatService {
namespace {

Conversation ParseMessages(const Json& list) {
  Conversation messages;
  for (const auto& message : list.items()) messages.emplace_back().ParseHistoryMessage(message);
  // The reply's order is not relied upon. Messages of the same second are ordered by id: 7 comes
  // before 8 if both have the time 100.
  std::ranges::sort(messages, {}, [](const auto& message) { return std::tuple(message.time, message.id); });
  return messages;
}

}  // namespace

void FetchMessages(int64_t opponentId, Callback<const Conversation&> onSuccess, Reply onFailure) {
  // Shared by two callbacks that run after this function has returned: the last one passed to
  // request fills it from the reply, and the success callback reads it. The parsing therefore has
  // to come first.
  auto messages = std::make_shared<Conversation>();
  request(
      ServerPaths::playerMessages, {{"start", 0}, {"length", kPageLength}, {"player_id", opponentId}},
      RequestNames::reportChat, [messages, onSuccess = onSuccess.pinned()] { onSuccess(*messages); },
      onFailure, [messages](const Json& reply) { *messages = ParseMessages(reply["data"]["messages"]); });
}

void DeleteMessages(int64_t opponentId, Reply onSuccess, Reply onFailure) {
  request(ServerPaths::playerMessagesDelete, {{"player_id", opponentId}}, RequestNames::deleteMessages,
          onSuccess, onFailure);
}

void ReportOpponentChat(int64_t opponentId, Reply onSuccess, Reply onFailure) {
  const int64_t me = LocalPlayer::GetInstance().id;
  // The report is logged only once the server has accepted it, with the player's id as it was when
  // the request was made.
  auto done = [me, opponentId, onSuccess = onSuccess.pinned()](const Json& reply) {
    AnalyticsManager::LogParamedEvent("ReportButtonInChat",
                                      {{"PlayerID", me}, {"OpponentPlayerID", opponentId}});
    onSuccess(reply["data"]);
  };
  request(ServerPaths::chatsReport, {{"reporter_user_id", me}, {"reported_user_id", opponentId}},
          RequestNames::reportChat, done, onFailure);
}

void BlockOpponent(int64_t opponentId, Reply onSuccess, Reply onFailure) {
  request(ServerPaths::playerBlock, {{"player_id", opponentId}}, RequestNames::blockUser, onSuccess,
          onFailure);
}

void UnBlockOpponent(int64_t opponentId, Reply onSuccess, Reply onFailure) {
  request(ServerPaths::playerUnblock, {{"player_id", opponentId}}, RequestNames::unblockUser, onSuccess,
          onFailure);
}

void SendChatMessage(const std::string& text, int64_t recipientId) {
  const Json message = makeChatMessage(PushEventType::NEW_MESSAGE, recipientId, text, Utils::Now());
  // Each player has a topic of their own, named by the prefix and their id, so the recipient's id
  // alone decides where the message goes.
  MessagePipe::PublishMessageToTopic(AppConstants::playerTopicPrefix + std::to_string(recipientId),
                                     message.dump(2));
}

}  // namespace velmora::PlayerChatService
