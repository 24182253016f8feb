/*
 * Stores the round in progress as an encrypted snapshot under the game's id and puts it back after
 * a restart. LoadFromGameDB makes sure that a round is open and then restores either its answers
 * or the categories on offer. ResumeSuspendedRound comes after that, since it works on the
 * restored current question. RecallRound reads the same snapshots, but only corrects the score and
 * state of a listed game.
 */
#include <algorithm>

#include "core/cipher/aes_cipher.h"
#include "core/log.h"
#include "core/settings.h"
#include "engine/preferences.h"
#include "model/games/pvp_game.h"
#include "model/games/unsent_round.h"
#include "model/local_player.h"
#include "storage/game_db.h"

// How a game goes on after the program has ended in the middle of a round. The category choice and the round
// screen hand over a snapshot after each step. A member "is_category_set" tells whether categories are still
// on offer.
namespace velmora {

namespace {

// A record that can't be decrypted or parsed gives empty JSON, which the callers treat like a
// missing snapshot.
Json decrypt(const std::string& record) {
  try {
    return Json::parse(AesCipher::Decrypt(record, Settings::text("storage.gameKey"))).value_or(Json());
  } catch (const CipherError& error) {
    Log::warning(std::string("a stored round can't be opened: ") + error.what());
    return {};
  }
}

// Both players may use the same phone, one after the other.
bool isOwn(const Json& snapshot) {
  const int64_t me = LocalPlayer::GetInstance().id;
  // A snapshot that names no player counts as the current player's.
  return snapshot["player_id"].toInt64(me) == me;
}

}  // namespace

// Expects the score as the server knows it, because the right answers from the snapshot are added
// on top.
void RecallRound(AbstractGame& listed) {
  const auto record = listed.isMyTurn() ? GameDB::GetInstance().GetDataById(listed.id) : std::nullopt;
  const Json snapshot = record ? decrypt(*record) : Json();
  const auto& answers = snapshot["answers"].items();
  // Of a round before this one only the reply was lost.
  if (answers.empty() || !isOwn(snapshot) || snapshot["round_number"].toInt(-1) != listed.serverRoundIndex)
    return;
  const auto count = [&](const char* member, int value) {
    return std::ranges::count_if(answers, [&](const Json& one) { return one[member].toInt(-1) == value; });
  };
  listed.myScore += static_cast<int>(count("status", static_cast<int>(AnswerStatus::correctAnswer)));
  // A choice of -1 marks a question not yet played, while one that was left counts as 0. Choices
  // 2, 0, 1 are thus a whole round still to be sent; 2, -1, -1 leave the state alone.
  if (!count("answer", -1)) listed.state = GameState::SYNCHRONIZE;
}

// The lambda holds its own copies of the text and the key, so it needs neither the game nor the
// round when it runs.
void PvpGame::AsyncSaveToGameDB(const Json& snapshot) const {
  GameDB::GetInstance().SaveData(id, [text = snapshot.dump(), key = Settings::text("storage.gameKey")] {
    return AesCipher::Encrypt(text, key);
  });
}

// The round has to be opened first: categories on offer belong to a round that the server hasn't
// described yet, and without a current round the snapshot is dropped.
void PvpGame::LoadFromGameDB() {
  CheckForNewRound();
  if (auto record = GameDB::GetInstance().GetDataById(id)) ApplyLocalData(decrypt(*record));
}

void PvpGame::ApplyLocalData(const Json& snapshot) {
  auto* round = CurrentRound();
  if (!round) return;
  if (!snapshot["answers"].empty()) return applyAnswers(*round, snapshot);
  // A missing member counts as true, so empty JSON from a failed decryption ends here.
  if (snapshot["is_category_set"].toBool(true) || round->hasServerData) return;
  // The player has gone on with the game on another device.
  const auto number = static_cast<int>(currentRoundIndex);
  if (snapshot["round_number"].toInt(number) != number) return;
  round->offeredCategoryIds.clear();
  for (const auto& category : snapshot["category"].items())
    round->offeredCategoryIds.push_back(category["id"].toInt(0));
  round->categoryChangeUsed = snapshot["category_hint"].toBool(false);
}

void PvpGame::applyAnswers(RoundModel& round, const Json& snapshot) {
  if (!isOwn(snapshot)) return;
  int64_t roundId = snapshot["round_id"].toInt64(0);
  // This comes before the check of the turn, because the turn may have passed once the server has
  // the round, and the stale snapshot must still be deleted.
  bool taken = std::any_of(rounds.begin(), rounds.end(),
                           [&](const auto& known) { return known->roundId == roundId && known->isPlayed(); });
  // The server has these answers; only its reply was lost.
  if (taken) return DeleteLocalData();
  if (!isMyTurn() || round.roundId != roundId) return;

  for (const auto& entry : snapshot["answers"].items()) {
    // Question numbers start at 1, so 3 gives place 2. A missing number gives 0 - 1, which wraps
    // to the largest size_t and ends the loop.
    auto place = static_cast<size_t>(entry["question_number"].toInt(0)) - 1;
    if (place >= round.questions.size()) break;
    auto& question = round.questions[place];
    auto& answer = question.myAnswer;
    answer.status = static_cast<AnswerStatus>(entry["status"].toInt(0));
    answer.choice = entry["answer"].toInt(-1);
    answer.hint = static_cast<HintType>(entry["hint"].toInt(0));
    answer.rate = entry["rate"].toInt(0);
    question.reasonId = entry["reason_id"].toInt(-1);
    if (answer.status == AnswerStatus::correctAnswer) ++myScore;
  }
  // A negative number would turn into a huge index in the cast.
  round.currentQuestion = static_cast<size_t>(std::max(0, snapshot["current_question_num"].toInt(0)));
  round.hintChoiceIndexes.clear();
  for (const auto& index : snapshot["hint_choice_indexes"].items())
    round.hintChoiceIndexes.push_back(index.toInt(0));
  // A whole round goes to SYNCHRONIZE, as after a failed submission.
  if (round.isPlayed()) ChangeState(true);
}

void PvpGame::ResumeSuspendedRound(Action onReady) {
  bool suspended = Preferences::getInt(suspensionMark()) == LocalPlayer::GetInstance().id;
  // The mark is removed whether or not it applies, so one interruption costs at most one question.
  Preferences::remove(suspensionMark());
  auto* round = CurrentRound();
  auto* question = round ? round->CurrentQuestion() : nullptr;
  if (!suspended || !isMyTurn() || !question) return onReady();

  question->myAnswer.status = AnswerStatus::unanswered;
  // Choice 0 instead of -1 lets RecallRound count the question as played.
  question->myAnswer.choice = 0;
  ++round->currentQuestion;
  // Saved before sending, so another restart finds the question closed. The empty list drops the
  // choices that a hint had taken from it.
  AsyncSaveToGameDB(round->BuildRoundState(RoundModel::Choices{}));
  // After the third of three questions the index is 3 and no question is left, so the round is
  // sent.
  if (round->CurrentQuestion()) return onReady();
  SubmitGameRound(onReady);
}

}  // namespace velmora
