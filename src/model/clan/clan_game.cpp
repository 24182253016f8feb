/*
 * Holds a game between clans with its rounds, recounts the scores from them and remembers in the
 * preferences how many rounds still have to be sent. The constructor reads the rounds, loads their
 * copies and then stores that count. HasUnsentRounds reads it back by the game's id alone, without
 * a loaded game.
 */
#include "model/clan/clan_game.h"

#include <algorithm>

#include "engine/preferences.h"

namespace velmora {
namespace {

// The id is part of the key, so each game has a count of its own.
std::string unsentRounds(int64_t gameId) { return "needSubmitClanRounds" + std::to_string(gameId); }

}  // namespace

ClanGame::ClanGame(const Json& data, AbstractClanModel clan)
    : AbstractClanGame(data["game"], std::move(clan)) {
  if (!data["game"]["rounds"].isArray()) throw JsonError("a game between clans without rounds");
  for (const auto& round : data["game"]["rounds"].items())
    rounds.push_back(std::make_shared<ClanRoundModel>(round, IsFinished()));
  for (const auto& round : rounds) round->LoadCopy();
  // Last, because it goes by the rounds' status, which needs the rounds and their copies in place.
  UpdateUnsentRoundCount();
}

// Null when no round has this id.
std::shared_ptr<ClanRoundModel> ClanGame::GetRoundById(int64_t id) const {
  const auto found = std::ranges::find(rounds, id, [](const auto& round) { return round->id; });
  return found == rounds.end() ? nullptr : *found;
}

bool ClanGame::HasFreeRounds() const {
  return std::ranges::any_of(
      rounds, [](const auto& round) { return round->GetOurStatus() == ClanRoundStatus::NOT_STARTED; });
}

void ClanGame::RecalculateMyScore() {
  // A finished game keeps the scores it has, and so its result.
  if (IsFinished()) return;
  myClanScore = 0;
  for (const auto& round : rounds)
    if (round->GetOurStatus() == ClanRoundStatus::PLAYED) myClanScore += round->CountMyCorrectAnswers();
}

// An opponent's round counts only if this clan has played it too: with three played by them and
// two of those by us, two are added up.
void ClanGame::RecalculateOpponentScore() {
  if (IsFinished()) return;
  opponentClanScore = 0;
  for (const auto& round : rounds)
    if (round->GetOurStatus() == ClanRoundStatus::PLAYED &&
        round->GetOpponentStatus() == ClanRoundStatus::PLAYED)
      opponentClanScore += round->CountOpponentCorrectAnswers();
}

bool ClanGame::HasUnsentRounds(int64_t gameId) { return Preferences::getInt(unsentRounds(gameId)) > 0; }

// Call it again whenever a round's status changes, or HasUnsentRounds answers from an old count.
// At zero the key is removed, so finished games leave nothing behind.
void ClanGame::UpdateUnsentRoundCount() const {
  const auto count = std::ranges::count(rounds, ClanRoundStatus::SYNC_REQUIRED,
                                        [](const auto& round) { return round->GetOurStatus(); });
  if (count)
    Preferences::setInt(unsentRounds(gameId), count);
  else
    Preferences::remove(unsentRounds(gameId));
}

}  // namespace velmora
