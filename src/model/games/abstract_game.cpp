/*
 * Keeps a listed game in line with the server and turns it into the one on screen. A fetch builds
 * a new game from the reply and puts it into the shared CurrentGameHolder::Game. What the device
 * has stored is then loaded into it, and a suspended round is resumed with the caller's callback.
 */
#include "model/games/abstract_game.h"

#include <algorithm>

#include "config/request_names.h"
#include "config/server_paths.h"
#include "engine/preferences.h"
#include "model/enum_value.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "model/request.h"
#include "storage/game_db.h"

namespace velmora {

namespace {

constexpr std::pair<std::string_view, GameState> kStates[] = {
    {"WAITING_FOR_ACCEPTION", GameState::WAITING_FOR_ACCEPTION},
    {"CAN_PLAY_FIRST", GameState::CAN_PLAY_FIRST},
    {"CAN_PLAY_SECOND", GameState::CAN_PLAY_SECOND},
    {"WAITING_FOR_OPPONENT_PLAYER", GameState::WAITING_FOR_OPPONENT_PLAYER},
    {"GIVE_UP", GameState::GIVE_UP},
    {"STATE_OPPONENT_GIVEUP", GameState::STATE_OPPONENT_GIVEUP},
    {"FINISHED", GameState::FINISHED},
    {"I_EXPIRED", GameState::I_EXPIRED},
    {"OPPONENT_EXPIRED", GameState::OPPONENT_EXPIRED},
    {"REJECTED", GameState::REJECTED},
    {"TOTAL_FINISH", GameState::TOTAL_FINISH},
    {"SYNCHRONIZE", GameState::SYNCHRONIZE},
    {"NOT_SYNCHRONIZE", GameState::NOT_SYNCHRONIZE},
};

}  // namespace

void AbstractGame::ParseGame(const Json& json) {
  if (json.empty()) return;
  // The server counts rounds from 1 and the index from 0: 3 becomes 2, while 0 and 1 both become
  // 0.
  int round = std::max(0, json["current_round_number"].toInt() - 1);
  auto newState = enumValue(json["state"], kStates);
  int64_t newId = json["id"].toInt64();
  int64_t updated = json["updated_at"].toInt64();
  int score = json["my_score"].toInt();
  // All reads go into locals and the members are assigned at the end, because a read may throw
  // halfway.
  Opponent other;
  other.ParseOpponent(json["opponent"]);
  // The opponent's score is required only when there is an opponent.
  if (!json["opponent"].empty()) {
    other.CheckIsFriend();
    other.AddScore(json["opponent_score"].toInt());
  }

  serverRoundIndex = round;
  state = newState;
  id = newId;
  updatedAt = updated;
  myScore = score;
  opponent = std::move(other);
}

// A score that the event leaves out stays as it is.
void AbstractGame::UpdateScores(const Json& json) {
  opponent.score = json["opponent_score"].toInt(opponent.score);
  myScore = json["my_score"].toInt(myScore);
}

// The id, the round index and the count of unseen messages are not taken over.
void AbstractGame::UpdateFrom(const AbstractGame& other) {
  opponent = other.opponent;
  myScore = other.myScore;
  updatedAt = other.updatedAt;
  state = other.state;
}

void AbstractGame::GameFetch(Action onSuccess, Callback<const Json&> onFailure) {
  auto read = [listed = shared_from_this()](const Json& reply) {
    if (reply["data"]["game"].empty()) throw JsonError("no game");
    auto game = std::make_shared<PvpGame>(reply["data"]["game"]);
    // A newly read game starts at -1, not counted, so the number from the list is carried over.
    game->unseenMessages = listed->unseenMessages;
    CurrentGameHolder::Game = game;
    // The event that says so, with the reward, got lost.
    if (game->hasEnded() && !listed->hasEnded()) LocalPlayer::GetInstance().isOutdated = true;
  };
  auto done = [onSuccess = onSuccess.pinned()] {
    // Relies on the reader above having put the new game here first.
    auto game = CurrentGameHolder::Game;
    game->LoadFromGameDB();
    game->ResumeSuspendedRound(onSuccess);
  };
  request(ServerPaths::gameFetch, {{"game_id", id}}, RequestNames::getOneVori, done, onFailure, read);
}

void AbstractGame::DeleteLocalData() const {
  GameDB::GetInstance().DeleteDataById(id);
  Preferences::remove(suspensionMark());
}

}  // namespace velmora
