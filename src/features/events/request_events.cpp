/*
 * Turns two kinds of server event, a challenge to a game and an offer of friendship, into requests
 * that the player can accept or reject. ParseEvent has to come first, since the other methods read
 * what it stores. GetCell then returns the texts and the two actions, which are bound to a shared
 * pointer to the model. Each action sends its answer through sendAnswer, and LocalPlayer changes
 * only in the callback passed along. IsSettled asks the same LocalPlayer whether the request has
 * been met already.
 */
#include "features/events/request_events.h"

#include "analytics/analytics_manager.h"
#include "config/server_paths.h"
#include "core/localization.h"
#include "core/push_event_type.h"
#include "model/local_player.h"
#include "ui/app_link.h"

namespace velmora {
namespace {

using Localization::GetText;

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

// ---- A game

void GameRequestEventModel::ParseEvent(const Json& event) {
  const Json& game = unwrap(event)["game"];
  // An event without a game stops here, before a field is set, because the other methods use game_
  // without checking it.
  if (game.empty()) throw JsonError("a game request without a game");
  game_ = std::make_shared<AbstractGame>(game);
  eventType = PushEventType::NEW_GAME_REQUEST;
  // The game's own id, so two events about the same game carry the same eventId.
  eventId = game_->id;
}

// Accepted by asking for the same.
bool GameRequestEventModel::IsSettled() const { return me().GetGameById(game_->id) != nullptr; }

RequestCellContent GameRequestEventModel::GetCell() {
  const std::string& name = game_->opponent.username;
  // Inside this method `me` is the model and hides the function me() above. shared_from_this()
  // needs a model that a shared_ptr already owns.
  auto me = std::static_pointer_cast<GameRequestEventModel>(shared_from_this());
  return {.title = name,
          .description = GetText("Game_Request_From", {{"$$username", name}}),
          .note = GetText("Do_You_Want_To_Accept_Challenge"),
          .accept = {me, &GameRequestEventModel::AcceptGame},
          .reject = {me, &GameRequestEventModel::RejectGame}};
}

Form GameRequestEventModel::form() const { return {{"game_id", game_->id}, {"my_user_id", me().id}}; }

void GameRequestEventModel::AcceptGame() {
  auto accepted = [this](const Json& reply) {
    AnalyticsManager::LogMilestone("AcceptGame");
    // Runs before the coins are set below, so the event reports what the player had before
    // accepting.
    LogPvpAcceptGame();
    game_->state = GameState::CAN_PLAY_FIRST;
    if (!me().GetGameById(game_->id)) me().AddGame(game_);  // listed after an accept whose answer was lost
    // new_coin is the new balance and not a difference: with 120 coins, a reply of 90 leaves 90. A
    // reply without it leaves the coins as they are.
    if (!reply["new_coin"].empty()) me().coin->SetAmount(reply["new_coin"].toInt(me().coin->amount));
    appLink.listGames();
  };
  // form() builds a new Form at each call, so extra_game goes out with an accept and not with a
  // rejection.
  sendAnswer(ServerPaths::gameAccept, form().add("extra_game", me().ExtraGame()), "AcceptGame", accepted);
}

// Nothing changes in LocalPlayer: the game was never added there, so the success callback only
// logs.
void GameRequestEventModel::RejectGame() {
  auto rejected = [this](const Json&) {
    AnalyticsManager::LogMilestone("RejectGame");
    LogPvpRejectGame();
  };
  sendAnswer(ServerPaths::gameReject, form(), "RejectGame", rejected);
}

void GameRequestEventModel::LogPvpAcceptGame() const {
  const Opponent& challenger = game_->opponent;
  AnalyticsManager::LogParamedEvent("PVPAcceptGame", {{"GameID", game_->id},
                                                      {"Role", "Acceptor"},
                                                      {"Acceptor PlayerID", me().id},
                                                      {"Acceptor Player LVL", me().level},
                                                      {"Acceptor Player Coin", me().coin->amount},
                                                      {"Challenger PlayerID", challenger.id},
                                                      {"Challenger Player LVL", challenger.level},
                                                      {"Challenger Player Coin", challenger.coin->amount}});
}

// Carries no game id, and its keys differ from those of the accept event: "PlayerLVL" here is
// "Acceptor Player LVL" there.
void GameRequestEventModel::LogPvpRejectGame() const {
  const Opponent& requester = game_->opponent;
  AnalyticsManager::LogParamedEvent("PVPRejectGame", {{"PlayerID", me().id},
                                                      {"PlayerLVL", me().level},
                                                      {"PlayerCoins", me().coin->amount},
                                                      {"RequesterPlayerID", requester.id},
                                                      {"RequesterPlayerLVL", requester.level},
                                                      {"RequesterPlayerCoins", requester.coin->amount}});
}

// ---- A friendship

void PlayerRequestEventModel::ParseEvent(const Json& event) {
  // The whole player is parsed and not just the id, because AcceptFriendship puts this object into
  // the friend list.
  player_.ParseUser(unwrap(event)["player"]);
  eventType = PushEventType::FRIEND_REQUEST;
  eventId = player_.id;
}

// Holds however the two became friends, not only after an accept from this request.
bool PlayerRequestEventModel::IsSettled() const { return me().IsFriend(player_.id); }

RequestCellContent PlayerRequestEventModel::GetCell() {
  auto me = std::static_pointer_cast<PlayerRequestEventModel>(shared_from_this());
  return {.title = player_.username,
          .description = GetText("Friend_Request", {{"$$username", player_.username}}),
          .note = GetText("Do_You_Want_Accept_Friend_Request"),
          .accept = {me, &PlayerRequestEventModel::AcceptFriendship},
          .reject = {me, &PlayerRequestEventModel::RejectFriendship}};
}

// The new friend is listed only in the success callback, with the data that came with the event.
void PlayerRequestEventModel::AcceptFriendship() {
  sendAnswer(ServerPaths::playerNewfriend, {{"player_id", player_.id}}, "AcceptFriend",
             [this](const Json&) { me().AddToFriendList(player_); });
}

void PlayerRequestEventModel::RejectFriendship() {
  sendAnswer(ServerPaths::playerReject, {{"player_id", player_.id}}, "RejectFriend", [](const Json&) {});
}

}  // namespace velmora
