/*
 * Keeps one round of a clan game: its questions, the answers of both sides and how far each side
 * is. Server data comes in through ParseRound or the Take methods, which protect what the local
 * player has done on this device. The status methods derive the state from the players, the
 * results and the saved copy instead of storing it. While playing, each step that changes the
 * round saves a copy at its end, so that the copy holds the whole step.
 */
#include "model/clan/clan_round_model.h"

#include <algorithm>

#include "core/utils.h"
#include "model/games/hint_cost.h"
#include "model/local_player.h"

namespace velmora {
namespace {

using enum ClanRoundStatus;

template <class T>
std::vector<T> read(const Json& list) {
  return {list.items().begin(), list.items().end()};
}

// Stands in for an answer that isn't there yet, so that a list of results can show that someone
// has begun.
Answer stillPlaying() {
  Answer answer;
  answer.choice = ClanRoundModel::PLAYING_CHOICE;
  return answer;
}

int countCorrect(const std::vector<Answer>& results) {
  return static_cast<int>(std::ranges::count(results, AnswerStatus::correctAnswer, &Answer::status));
}

// An empty list gives 0 instead of a division by zero; 3 correct out of 4 give 0.75. Unanswered
// questions count in the total.
float correctRate(const std::vector<Answer>& results) {
  return results.empty() ? 0 : static_cast<float>(countCorrect(results)) / static_cast<float>(results.size());
}

}  // namespace

// ---- Questions

ClanQuestion::ClanQuestion(const Json& json)
    : AbstractQuestion(json),
      time(json["time"].toInt(0)),
      usedHintByUser(static_cast<HintType>(json["used_hint"].toInt(0))) {
  for (const auto& share : json["answer_percentage"].items()) answerPercentage.push_back(share.toInt(0));
}

// Writes time, percentages and hint under the keys that the constructor reads, with the hint as
// its number, so the enum's values must stay the same for copies already kept.
Json ClanQuestion::ToJson() const {
  auto json =
      Json::object({{"id", id},
                    {"question", question},
                    {"created_by", createdBy},
                    {"category_id", categoryId},
                    {"type", type},
                    {"choices", Json::array({answers.begin(), answers.end()})},
                    {"answer", correctAnswer},
                    {"time", time},
                    {"answer_percentage", Json::array({answerPercentage.begin(), answerPercentage.end()})},
                    {"used_hint", static_cast<int>(usedHintByUser)}});
  if (image) json.set("image", Json::object({{"url", image->imageUrl}, {"checksum", image->checkSum}}));
  return json;
}

// ---- What the server sends

ClanRoundModel::ClanRoundModel(const Json& round, bool isGameFinished) : isGameFinished(isGameFinished) {
  ParseRound(round);
}

void ClanRoundModel::ParseRound(const Json& round) {
  const int64_t newId = round["id"].toInt64();
  const int newNumber = round["number"].toInt(), newCategory = round["category_id"].toInt();
  auto dealt = read<ClanQuestion>(round["questions"]);
  auto results = read<Answer>(round["my_results"]);
  // The player known so far stays when the reply names none.
  auto player = ourPlayer;
  if (!round["our_player"].empty()) player = AbstractPlayer(round["our_player"]);
  // The last step that can throw, and it reads all of its data before it assigns any. A bad reply
  // therefore leaves both sides of the round as they were.
  takeOpponentSide(round);

  id = newId;
  number = newNumber;
  categoryId = newCategory;
  questions = std::move(dealt);
  myResults = std::move(results);
  ourPlayer = std::move(player);
}

void ClanRoundModel::takeOpponentSide(const Json& round) {
  auto results = read<Answer>(round["opponent_results"]);
  if (!round["opponent_player"].empty()) opponentPlayer = AbstractPlayer(round["opponent_player"]);
  opponentResults = std::move(results);
}

void ClanRoundModel::TakeOurPlayer(const Json& player) {
  // News that someone plays our side must not wipe out the local player's answers or results that
  // are already in.
  if (IsOurPlayerLocal() || HasOurPlayerAnswered()) return;
  ourPlayer = AbstractPlayer(player);
  myResults = {stillPlaying()};
}

void ClanRoundModel::TakeOpponentPlayer(const Json& player) {
  if (HasOpponentAnswered()) return;
  opponentPlayer = AbstractPlayer(player);
  opponentResults = {stillPlaying()};
}

void ClanRoundModel::TakePlayedRound(const Json& round) {
  // For the local player's own round only the other side is taken, since the answers on this
  // device may be ahead of the server's.
  IsOurPlayerLocal() ? takeOpponentSide(round) : ParseRound(round);
}

// ---- How far both sides are

bool ClanRoundModel::IsOurPlayerLocal() const {
  return ourPlayer && ourPlayer->id == LocalPlayer::GetInstance().id;
}

// The order of the checks decides. A finished game outranks a saved copy, and a saved copy
// outranks results: with all questions answered but not sent, it is SYNC_REQUIRED even if
// myResults is filled.
ClanRoundStatus ClanRoundModel::GetOurStatus() const {
  if (!ourPlayer) return isGameFinished ? FINISHED_NOT_STARTED : NOT_STARTED;
  if (isGameFinished) return FINISHED_PLAYED;
  if (HasSavedCopy()) return isNeedSubmition ? SYNC_REQUIRED : HALF_DONE;
  if (HasOurPlayerAnswered()) return PLAYED;
  return IsOurPlayerLocal() ? HALF_DONE : PLAYING;  // begun on another device, or the reply got lost
}

ClanRoundStatus ClanRoundModel::GetOpponentStatus() const {
  if (!opponentPlayer) return isGameFinished ? FINISHED_NOT_STARTED : NOT_STARTED;
  if (isGameFinished) return FINISHED_PLAYED;
  return HasOpponentAnswered() ? PLAYED : PLAYING;
}

// Only the first result is looked at: it tells a placeholder from real answers.
bool ClanRoundModel::HasOurPlayerAnswered() const { return !myResults.empty() && myResults[0].isPlayed(); }
bool ClanRoundModel::HasOpponentAnswered() const {
  return !opponentResults.empty() && opponentResults[0].isPlayed();
}

int ClanRoundModel::CountMyCorrectAnswers() const { return countCorrect(myResults); }
int ClanRoundModel::CountOpponentCorrectAnswers() const { return countCorrect(opponentResults); }
float ClanRoundModel::GetMyCorrectRate() const { return correctRate(myResults); }
float ClanRoundModel::GetOpponentCorrectRate() const { return correctRate(opponentResults); }

// ---- Playing

void ClanRoundModel::AdvanceQuestion() {
  // Counted up before HasNextQuestion is asked and saved last, so that the copy holds the new
  // number together with the flag.
  ++currentQuestionNumber;
  isNeedSubmition = !HasNextQuestion();
  SaveCopy();
}

void ClanRoundModel::RecordAnswer(int choiceIndex) {
  Answer& answer = GetLastAnswer();
  // Choices are kept from 1 on: index 2 is stored as 3, and -1, for no choice, as 0.
  answer.choice = choiceIndex + 1;
  answer.time = static_cast<int>(Utils::LocalNowSeconds());
  // The negative index is tested first, so that a missing choice is never compared with the
  // correct answer.
  answer.status = choiceIndex < 0                                       ? AnswerStatus::unanswered
                  : GetCurrentQuestion().IsCorrectAnswer(answer.choice) ? AnswerStatus::correctAnswer
                                                                        : AnswerStatus::wrongAnswer;
  SaveCopy();
}

int ClanRoundModel::HintCost(HintType hint) const {
  return hintCost(hint, questions, &ClanQuestion::usedHintByUser);
}

void ClanRoundModel::UseHint(HintType hint) {
  // Priced before the question is marked, because the cost is worked out from the hints already
  // noted in the questions.
  usedCoins += HintCost(hint);
  GetCurrentQuestion().usedHintByUser = hint;
  SaveCopy();
}

// An answer for each question: where the player hasn't given one, it says so.
void ClanRoundModel::completeAnswers() {
  // With 5 questions and 3 answers, two placeholders are added; answers beyond the number of
  // questions would be cut off.
  myResults.resize(questions.size(), stillPlaying());
  for (size_t i = 0; i < questions.size(); ++i) {
    // Set for given answers too, so that each one matches the question at its position; the
    // numbers begin at 1.
    myResults[i].questionId = questions[i].id;
    myResults[i].questionNumber = static_cast<int>(i) + 1;
  }
}

}  // namespace velmora
