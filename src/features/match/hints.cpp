// The hints of a round. They cost coins at once; the server hears of them with the answers.
#include <algorithm>

#include "analytics/analytics_manager.h"
#include "features/match/round_screen.h"
#include "model/local_player.h"

namespace velmora {
namespace {

constexpr float kFailedTryTime = 0.2f;  // a wrong first answer is seen so long

}  // namespace

void RoundController::CalculateHintCost() {
  choicesPanel->SetupHints([this](HintType hint) { return round().HintCost(hint); },
                           {this, &RoundController::UseHint});
}

void RoundController::UseHint(HintType hint) {
  // One hint per question, and only while it waits for an answer. A second tap must not cost coins
  // again.
  if (phase_ != Phase::Asked || question().myAnswer.hint != HintType::none) return;
  // The clock may still be waiting for a hint tutorial, so using a hint starts it.
  StartQuestionTimerCount();
  LocalPlayer::GetInstance().coin->Subtract(round().UseHint(hint));
  // Empty for all hints but removeTwoWrong. The panel and the saved state get the same list, so
  // both agree on which choices are gone.
  const auto removed = hint == HintType::removeTwoWrong ? twoWrongChoices() : RoundModel::Choices{};
  choicesPanel->ShowHint(hint, removed, question().answerPercentages);
  if (hint == HintType::freezeTime) choicesPanel->timer->FreezeTime();
  // Assigned rather than just set, so any other hint clears a second chance left from before.
  answerTwiceActive_ = hint == HintType::answerTwice;
  round().SaveRoundState(removed);
}

// Those highest on the screen.
RoundModel::Choices RoundController::twoWrongChoices() const {
  auto wrong = choicesPanel->FromAbove();
  // correctAnswer counts from 1, the panel's indexes from 0. If FromAbove gives 2, 0, 3, 1 and
  // correctAnswer is 1, index 0 goes and 2, 3 remain after the cut.
  std::erase(wrong, question().correctAnswer - 1);
  // Without the minimum, resize would pad a shorter list with zeros, and 0 is the index of the
  // first choice.
  wrong.resize(std::min<size_t>(wrong.size(), 2));
  return wrong;
}

// With a second chance a wrong answer only costs that choice; the clock goes on.
bool RoundController::failsFirstTry(int choice) {
  // False means that the answer counts, be it right or without a second chance. The flag falls
  // before anything else happens, so the next wrong answer is final. The choice counts from 1
  // here, hence the subtractions for the panel.
  if (!answerTwiceActive_ || question().IsCorrectAnswer(choice)) return false;
  answerTwiceActive_ = false;
  choicesPanel->ChangeColor(choice - 1, wrongAnswerColor);
  start(choicesPanel->ExplodeChoice(choice - 1, kFailedTryTime));
  round().SaveRoundState(RoundModel::Choices{choice});
  return true;
}

// A question that comes back after a restart has its hint already.
void RoundController::reapplyHint() {
  const HintType hint = question().myAnswer.hint;
  if (hint == HintType::none) return;
  const auto stored = round().hintChoiceIndexes;
  choicesPanel->ShowHint(hint, stored, question().answerPercentages);
  answerTwiceActive_ = hint == HintType::answerTwice;
  // Plays the failed try again, which also uses up the second chance. The flag has to be set by
  // then, or failsFirstTry would return at once.
  if (answerTwiceActive_ && !stored.empty()) failsFirstTry(stored[0]);
}

// While one is explained, the clock waits.
bool RoundController::offerHintTutorials() {
  if (!TutorialManager::PassedTut("19")) return false;
  TutorialManager::Candidates steps;
  // The coins must exceed the price: with exactly 50 coins, a hint for 50 is not explained. Each
  // candidate carries the action that starts the clock.
  for (auto [id, hint] : {std::pair("8", HintType::popularAnswers), std::pair("9", HintType::removeTwoWrong),
                          std::pair("10", HintType::answerTwice)})
    if (LocalPlayer::GetInstance().coin->amount > AppConstants::hintPriceTable[hint])
      steps.emplace_back(id, Action(this, &RoundController::StartQuestionTimerCount));
  tutorialManager->SelectTutorial(steps);
  return tutorialManager->CurrTutorial() != nullptr;
}

// Call it only for a question on which a hint was used. Hint value 1 picks the first milestone and
// 4 the last, so the names must stay in the order of the enum, and 0 has no entry.
void RoundController::reportHintUse() const {
  static constexpr AnalyticsManager::Milestone milestones[] = {"GameFreezeTimeHint", "GameDeleteTowWrongHint",
                                                               "GameAnswerAgainHint", "GamePercentageHint"};
  const auto& answer = question().myAnswer;
  const auto hint = static_cast<size_t>(answer.hint);
  // Every status besides the two named ones is reported as unanswered.
  const char* result = answer.status == AnswerStatus::correctAnswer ? "correctAnswer"
                       : answer.status == AnswerStatus::wrongAnswer ? "wrongAnswer"
                                                                    : "unanswered";
  AnalyticsManager::LogParamedEvent("AllHints", {{"PlayerId", LocalPlayer::GetInstance().id},
                                                 {"GameID", game_->id},
                                                 {"hintType", enumNames<HintType>[hint]},
                                                 {"CurrencyType", "coin"},
                                                 {"HintCost", round().HintCost(answer.hint)},
                                                 {"GameMode", "PvP"},
                                                 {"QuestionID", question().id},
                                                 {"AnswerResults", result}});
  AnalyticsManager::LogMilestone(milestones[hint - 1]);
}

}  // namespace velmora
