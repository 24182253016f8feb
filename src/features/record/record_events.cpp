/*
 * Turns moments of a record game into analytics events. Each function gathers a form from the
 * local player and the game as they stand at the call and hands it to AnalyticsManager; no state
 * is kept here, so the moment of the call decides what is reported. Events sent through log() have
 * a second name for games of one category, while hints, reports and shares go by one name in both
 * kinds of game.
 */
#include "features/record/record_events.h"

#include "analytics/analytics_manager.h"
#include "features/questions/choices.h"
#include "model/local_player.h"

namespace velmora::RecordEvents {
namespace {

using Game = RecordGameplayDeserialization;

// With kGeneralRecord, "RecordStart" stays as it is; with category 7 it becomes "CatRecordStart".
void log(int categoryId, const std::string& name, const Form& form) {
  AnalyticsManager::LogParamedEvent(categoryId == kGeneralRecord ? name : "Cat" + name, form);
}

Form player() {
  const auto& me = LocalPlayer::GetInstance();
  return {{"PlayerID", me.id}, {"PlayerCoins", me.coin->amount}, {"PlayerLVL", me.level}};
}

// Needs a current question, and one whose right answer has come with the server's reply: before
// Parse has stored it there is nothing to compare with.
const char* resultOf(const Game& game) {
  const auto& question = *game.currentQuestion;
  return question.IsCorrectAnswer(question.answeredChoice) ? "correctAnswer" : "wrongAnswer";
}

// Only the general record tells what a second chance costs.
Form& addCategory(Form& form, const Game& game, const char* cost) {
  // The form is changed in place, so a caller may use the returned reference or ignore it.
  form.add("Category", game.categoryId);
  return game.categoryId == kGeneralRecord ? form.add(cost, game.userData.surviveCost) : form;
}

}  // namespace

void StartClicked(int categoryId) {
  log(categoryId, "RecordStartButtonClick", player().add("Category", categoryId));
}

void Started(int categoryId) { log(categoryId, "RecordStart", player().add("Category", categoryId)); }

// The id and the result both come from currentQuestion, so this has to run before AdvanceQuestion
// replaces it.
void Answered(const Game& game) {
  log(game.categoryId, "RecordSubmitSingleAnswer",
      {{"PlayerID", LocalPlayer::GetInstance().id},
       {"CurrentRecord", game.userData.score},
       {"Category", game.categoryId},
       {"QuestionID", game.currentQuestion->id},
       {"Answer Result", resultOf(game)}});
}

// The type serves as an index into enumNames, whose order must therefore follow the enum's values.
void HintUsed(const Game& game, const HintPrice& hint) {
  AnalyticsManager::LogParamedEvent("AllHints",
                                    {{"PlayerId", LocalPlayer::GetInstance().id},
                                     {"hintType", enumNames<HintType>[static_cast<size_t>(hint.type)]},
                                     {"CurrencyType", hint.currency},
                                     {"HintCost", hint.price},
                                     {"QuestionID", game.currentQuestion->id},
                                     {"AnswerResult", resultOf(game)},
                                     {"GameMode", "Record"}});
}

std::function<void()> Survived(const Game& game, int surviveCount) {
  // Filled now rather than in the returned function: the reply to the payment changes coins, score
  // and cost, and the event is to tell the old ones.
  Form form = player().add("CurrentRecord", game.userData.score).add("SurviveCount", surviveCount);
  addCategory(form, game, "SurviveCost");
  // Chosen by hand because log() would make "CatSurvive" of the general name.
  const char* name = game.categoryId == kGeneralRecord ? "Survive" : "CatRecordSurvive";
  return [=] { AnalyticsManager::LogParamedEvent(name, form); };
}

void Finished(const Game& game, int surviveCount) {
  Form form = player()
                  .add("FinalRecord", game.userData.score)
                  .add("SurviveCount", surviveCount)
                  .add("Record Reward", game.addedCoins);
  // The cost is 0 when no further chance was offered, as RecordUserState then leaves it unset.
  log(game.categoryId, "RecordFinish", addCategory(form, game, "SurviveCost"));
}

// Reads the game that has ended, so it must be called before a new one takes its place. Its keys
// for count and cost differ from those in Finished.
void StartedAgain(const Game& game, int surviveCount) {
  Form form = player()
                  .add("FinalRecord", game.userData.score)
                  .add("CurrentSurviveCounts", surviveCount)
                  .add("Record Reward", game.addedCoins);
  log(game.categoryId, "RecordStartAgainButtonClick", addCategory(form, game, "CurrentSurviveCost"));
}

namespace {

// Kept apart from player() because the keys differ, such as "PlayerId" here and "PlayerID" there;
// merging the two would rename what is reported.
Form aboutQuestion(int64_t question) {
  const auto& me = LocalPlayer::GetInstance();
  return {{"PlayerId", me.id},
          {"PlayerLvl", me.level},
          {"PlayerCurrentCoin", me.coin->amount},
          {"QuestionID", question}};
}

}  // namespace

void QuestionReported(int64_t question, int reason) {
  AnalyticsManager::LogParamedEvent(
      "ReportQuestion", aboutQuestion(question).add("ReportReason", reason).add("ReportScene", "Record"));
}

void QuestionShared(int64_t question) {
  AnalyticsManager::LogParamedEvent("ShareQuestion", aboutQuestion(question).add("ShareScene", "Record"));
}

}  // namespace velmora::RecordEvents
