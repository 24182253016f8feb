/*
 * Derives the state of a game from its phase and the answers given so far, and turns its rounds
 * into JSON text and back. Turn, round number and scores are worked out anew on each call:
 * openingRound() tells whether the last round is complete, toMove() builds on it, and state() on
 * both.
 */
#include "server/matches/game.h"

#include <algorithm>

namespace velmora::server {

int Round::correct(int side) const {
  const auto& given = answers[static_cast<size_t>(side)];
  return static_cast<int>(
      std::count_if(given.begin(), given.end(), [](const Answer& answer) { return answer.right; }));
}

bool Game::openingRound() const { return rounds.empty() || rounds.back().complete(); }

// The side that begins alternates with the round's index. With opener 0, side 0 begins round 0 and
// side 1 answers it, then side 1 begins round 1. While an opponent is still sought, the opener can
// play already. Once kRounds are complete it is nobody's turn.
std::optional<int> Game::toMove() const {
  if (phase != Phase::Playing && phase != Phase::Searching) return {};
  size_t round = openingRound() ? rounds.size() : rounds.size() - 1;
  if (round == kRounds) return {};
  int first = (opener + static_cast<int>(round)) % 2;
  return !openingRound() && rounds.back().playedBy(first) ? 1 - first : first;
}

GameState Game::state(int side) const {
  switch (phase) {
    case Phase::Invited:
      return GameState::WAITING_FOR_ACCEPTION;
    case Phase::Finished:
      return GameState::FINISHED;
    case Phase::GivenUp:
      return side == quitter ? GameState::GIVE_UP : GameState::STATE_OPPONENT_GIVEUP;
    case Phase::Expired:
      return side == quitter ? GameState::I_EXPIRED : GameState::OPPONENT_EXPIRED;
    case Phase::Refused:
      return GameState::REJECTED;
    default:
      break;
  }
  // An empty toMove() equals neither side, so both are then told to wait.
  if (toMove() != side) return GameState::WAITING_FOR_OPPONENT_PLAYER;
  bool second = !openingRound() && rounds.back().playedBy(1 - side);
  return second ? GameState::CAN_PLAY_SECOND : GameState::CAN_PLAY_FIRST;
}

int Game::roundNumber() const {
  // After the last round is complete the sum would be kRounds + 1, hence the upper bound.
  return std::clamp(static_cast<int>(rounds.size()) + (openingRound() ? 1 : 0), 1, kRounds);
}

int Game::score(int side) const {
  int sum = 0;
  for (const auto& round : rounds) sum += round.correct(side);
  return sum;
}

// While the game runs, 3 right answers in a round that this side has yet to play add 0, or the
// score would give them away. Once it has ended, all rounds count.
int Game::opponentScore(int side) const {
  int sum = 0;
  for (const auto& round : rounds)
    if (!running() || round.playedBy(side)) sum += round.correct(1 - side);
  return sum;
}

// Each answer becomes a pair such as [2, true], grouped by side; fromColumn relies on these names
// and this order.
Json toColumn(const std::vector<Round>& rounds) {
  Json all = Json::array();
  for (const auto& round : rounds) {
    Json questions = Json::array(), sides = Json::array();
    for (auto question : round.questions) questions.add(question);
    for (const auto& side : round.answers) {
      Json answers = Json::array();
      for (const auto& answer : side) answers.add(Json::array({answer.choice, answer.right}));
      sides.add(std::move(answers));
    }
    all.add(Json::object({{"category", round.category}, {"questions", questions}, {"answers", sides}}));
  }
  return all.dump();
}

void fromColumn(const Json& column, std::vector<Round>& rounds) {
  rounds.clear();
  auto all = Json::parse(column.toText("[]"));
  // Text that cannot be parsed leaves the game without rounds.
  if (!all) return;
  for (const auto& saved : all->items()) {
    Round round;
    round.category = saved["category"].toInt(0);
    // Goes by kQuestions, not by what was saved: a missing answer becomes -1, not played yet, and
    // surplus ones are dropped.
    for (size_t i = 0; i < kQuestions; ++i) {
      round.questions[i] = saved["questions"][i].toInt64(0);
      for (size_t side = 0; side < 2; ++side) {
        const auto& answer = saved["answers"][side][i];
        round.answers[side][i] = {answer[0].toInt(-1), answer[1].toBool(false)};
      }
    }
    rounds.push_back(round);
  }
}

}  // namespace velmora::server
