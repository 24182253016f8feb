/*
 * Moves a match from round to round and keeps the player's listed entry for it in step. ParseGame
 * takes over what the server sends. SubmitGameRound sends the current round and, when the reply
 * brings no whole game, works out the next state itself through ChangeState and NextState. A
 * failed submission leads to SYNCHRONIZE, from which the same round can be sent again. The state
 * changes that follow the player's own moves go through enter, which also updates the listed game.
 */
#include "model/games/pvp_game.h"

#include <algorithm>

#include "config/server_paths.h"
#include "model/games/game_analytics.h"
#include "model/local_player.h"
#include "model/request.h"

namespace velmora {

// The rounds are read aside first, so one that can't be read leaves the game as it was. Rounds
// past the sixth are ignored, and empty JSON changes nothing.
void PvpGame::ParseGame(const Json& json) {
  if (json.empty()) return;
  std::vector<std::shared_ptr<RoundModel>> read;
  for (const auto& round : json["rounds"].items()) {
    if (read.size() == roundCount) break;
    read.push_back(std::make_shared<RoundModel>());
    read.back()->ParseRoundData(round);
  }
  AbstractGame::ParseGame(json);
  createdAt = json["created_at"].toInt64(createdAt);
  rounds = std::move(read);
  // The last round becomes the current one. Without rounds the index is 0, since 0 - 1 would wrap
  // to a huge size_t.
  currentRoundIndex = rounds.empty() ? 0 : rounds.size() - 1;
}

void PvpGame::AddRoundData(const Json& json) {
  if (auto* round = CurrentRound()) round->ParseRoundData(json);
}

RoundModel* PvpGame::CurrentRound() const {
  return currentRoundIndex < rounds.size() ? rounds[currentRoundIndex].get() : nullptr;
}

// If the opponent moved second, a last round with another id shows that the match has moved past
// that one. If the opponent was first, it is enough that the player has played that round.
bool PvpGame::HasGoneOnSince(const Json& event, bool opponentWasFirst) const {
  if (hasEnded()) return true;
  const int64_t roundId = event["round"]["id"].toInt64(0);
  if (!opponentWasFirst) return !rounds.empty() && rounds.back()->roundId != roundId;
  return std::ranges::any_of(rounds, [&](auto& r) { return r->roundId == roundId && r->isPlayed(); });
}

// Calling this again adds no further round, because the new one has no server data yet and so
// doesn't count as played.
void PvpGame::CheckForNewRound() {
  if (state != GameState::CAN_PLAY_FIRST || rounds.size() >= roundCount) return;
  const auto* round = CurrentRound();
  // A round whose category is chosen already is still to be played.
  if (!rounds.empty() && !(round && round->hasServerData && round->isPlayed())) return;
  rounds.push_back(std::make_shared<RoundModel>());
  currentRoundIndex = rounds.size() - 1;
}

GameState PvpGame::NextState() const {
  switch (state) {
    case GameState::CAN_PLAY_FIRST:
      return GameState::WAITING_FOR_OPPONENT_PLAYER;
    case GameState::CAN_PLAY_SECOND:
      return IsLastRound() ? GameState::FINISHED : GameState::CAN_PLAY_FIRST;
    case GameState::SYNCHRONIZE: {
      const auto* round = CurrentRound();
      // The state no longer tells who began the round, so the opponent's first answer does. If it
      // is there, the player was second and begins the next round, or the match is over after the
      // sixth.
      bool opponentHasPlayed = round && !round->questions.empty() && round->questions[0].opponentAnswer &&
                               round->questions[0].opponentAnswer->isPlayed();
      if (!opponentHasPlayed) return GameState::WAITING_FOR_OPPONENT_PLAYER;
      return IsLastRound() ? GameState::FINISHED : GameState::CAN_PLAY_FIRST;
    }
    default:
      return state;
  }
}

// The opponent's points are added on leaving CAN_PLAY_SECOND, even if sending failed. A later
// resend starts from SYNCHRONIZE and so doesn't add them twice.
void PvpGame::ChangeState(bool synchronize) {
  // Only now may the player know how the opponent did in this round.
  if (state == GameState::CAN_PLAY_SECOND) IncreaseOpponentScore();
  enter(synchronize ? GameState::SYNCHRONIZE : NextState());
}

// The state is set first, so that the listed game is updated from the new one.
void PvpGame::enter(GameState next) {
  state = next;
  UpdateListedGame();
  if (hasEnded()) LocalPlayer::GetInstance().isOutdated = true;
}

void PvpGame::IncreaseOpponentScore() {
  const auto* round = CurrentRound();
  if (!round) return;
  auto correct = std::count_if(round->questions.begin(), round->questions.end(), [](const auto& question) {
    return question.opponentAnswer && question.opponentAnswer->status == AnswerStatus::correctAnswer;
  });
  // The first round starts the score afresh: with two right answers it becomes 2, whatever it was
  // before.
  if (currentRoundIndex == 0) opponent.score = 0;
  opponent.AddScore(static_cast<int>(correct));
}

void PvpGame::UpdateListedGame() const {
  if (auto listed = LocalPlayer::GetInstance().GetGameById(id)) listed->UpdateFrom(*this);
}

void PvpGame::SubmitGameRound(Action onComplete) {
  auto* round = CurrentRound();
  if (!round) return onComplete();
  auto self = std::static_pointer_cast<PvpGame>(shared_from_this());
  // A reply with the whole game has moved it on already.
  auto finish = [self, onComplete = onComplete.pinned()](bool taken, const Json& game = {}) {
    if (game.empty()) {
      // This has to look at the state before ChangeState. A player who was second moves to
      // CAN_PLAY_FIRST there, and an index past the end would then keep CheckForNewRound from
      // opening the next round.
      if (taken &&
          (self->state == GameState::WAITING_FOR_OPPONENT_PLAYER || self->state == GameState::CAN_PLAY_FIRST))
        ++self->currentRoundIndex;
      self->ChangeState(!taken);
    }
    self->CheckForNewRound();
    onComplete();
  };
  round->Submit([finish](const Json& reply) { finish(true, reply["data"]["game"]); },
                [finish] { finish(false); });
}

GameRole PvpGame::GetMyRole() const {
  if (rounds.empty()) return opponent.IsUnset() ? GameRole::Challenger : GameRole::Acceptor;
  const auto* round = CurrentRound();
  if (!round) return GameRole::Acceptor;
  bool even = rounds.size() % 2 == 0;
  // Whoever answers second begins the next round, so the sides alternate. With one round, an
  // opponent's answer makes the player Acceptor and none makes Challenger; with two rounds it is
  // the other way round.
  return even == round->HasOpponentAnswered() ? GameRole::Challenger : GameRole::Acceptor;
}

// The state becomes GIVE_UP in the reply's callback, not on sending. The captured pointer keeps
// the game alive until then.
void PvpGame::GiveUp(Callback<const Json&> onSuccess, Callback<const Json&> onFailure) {
  GameAnalytics::LogGiveUp(*this);
  request(ServerPaths::gameGiveup, {{"game_id", id}}, "GiveUp", onSuccess, onFailure,
          [self = std::static_pointer_cast<PvpGame>(shared_from_this())](const Json&) {
            self->enter(GameState::GIVE_UP);
          });
}

FinishedGameData PvpGame::CreateFinishedGameData() const {
  const auto& me = LocalPlayer::GetInstance();
  FinishedGameData data;
  bool won = false;
  switch (state) {
    case GameState::GIVE_UP:
    case GameState::STATE_OPPONENT_GIVEUP:
      data.finishingState = "GiveUp";
      won = state == GameState::STATE_OPPONENT_GIVEUP;
      break;
    case GameState::I_EXPIRED:
    case GameState::OPPONENT_EXPIRED:
      data.finishingState = "Expire";
      won = state == GameState::OPPONENT_EXPIRED;
      break;
    case GameState::FINISHED:
      data.finishingState = IsTie() ? "Tie" : "Win or Lose";
      won = !IsLosing();
      break;
    default:
      data.finishingState = "Playing";
      return data;
  }
  auto write = [](const AbstractPlayer& player, int score, std::string& id, std::string& points,
                  std::string& level) {
    id = std::to_string(player.id);
    points = std::to_string(score);
    level = std::to_string(player.level);
  };
  // As a plain AbstractPlayer the opponent can share a conditional expression with the local
  // player.
  const AbstractPlayer& other = opponent;
  write(won ? me : other, won ? myScore : opponent.score, data.winnerId, data.winnerScore, data.winnerLevel);
  write(won ? other : me, won ? opponent.score : myScore, data.loserId, data.loserScore, data.loserLevel);
  return data;
}

}  // namespace velmora
