#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "model/game_chat_message.h"
#include "model/request.h"

// The chat between two who play each other. What the opponent writes comes as the event NEW_MESSAGE.
namespace velmora::PlayerChatService {

using Conversation = std::vector<GameChatMessage>;  // the oldest first

inline constexpr int kPageLength = 20;
// The latest messages of both.
void FetchMessages(int64_t opponentId, Callback<const Conversation&> onSuccess, Reply onFailure);
void DeleteMessages(int64_t opponentId, Reply onSuccess, Reply onFailure);      // for the player alone
void ReportOpponentChat(int64_t opponentId, Reply onSuccess, Reply onFailure);  // gets the reply's "data"
void BlockOpponent(int64_t opponentId, Reply onSuccess, Reply onFailure);
void UnBlockOpponent(int64_t opponentId, Reply onSuccess, Reply onFailure);

// Nobody tells whether it has arrived.
void SendChatMessage(const std::string& text, int64_t recipientId);

}  // namespace velmora::PlayerChatService
