/*
 * Leads a game from question to question, with `phase_` deciding which taps count. ShowQuestion
 * sends the old card away, and showQuestion fills the new one once it has gone. A tap on an answer
 * goes through onChoice to Judge, which records it and lets the panel fade; then timeOverPanel
 * takes ratings and reports until ShowQuestion is called again. When no question is left, End
 * submits the game. `question_` and `hint_` stay until the next question, as reports and analytics
 * still need them.
 */
#include "features/questions/question_gameplay.h"

#include <algorithm>
#include <random>

#include "analytics/analytics_manager.h"
#include "core/clock.h"
#include "core/text/text.h"
#include "engine/describe.h"
#include "model/games/abstract_question.h"
#include "model/local_player.h"
#include "storage/category_table.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

constexpr float kResultTime = 1;        // the right answer is seen so long
constexpr float kFailedTryTime = 0.5f;  // and a wrong first one
constexpr float kTransition = 0.2f;

}  // namespace

void QuestionGameplay::Begin(const std::string& gameMode, int64_t gameId) {
  phase_ = Phase::Ready;
  gameMode_ = gameMode;
  gameId_ = gameId;
  timeOverPanel->CurrentGameMode = lowerCase(gameMode);
  timeOverPanel->SetOnClick({this, &QuestionGameplay::ShowQuestion});
  timeOverPanel->SetRatingCallback(
      {this, [](QuestionGameplay& screen, bool liked) { screen.TakeRating(liked ? 1 : -1); }});
  timeOverPanel->SetActive(false);
  choicePanel->SetActive(false);
  invitation->setActive(true);
  // The card shows its back at first; the first question is fetched only after a tap.
  questionCard->ShowQuestion(true, {this, &QuestionGameplay::ShowQuestion});
}

// ---- A question

void QuestionGameplay::ShowQuestion() {
  // Reached from the card, from timeOverPanel and from onReport. The phase turns to Moving at
  // once, so a second tap can't skip a question.
  if (phase_ != Phase::Ready && phase_ != Phase::Answered) return;
  if (!HasNextQuestion()) return End();
  phase_ = Phase::Moving;
  invitation->setActive(false);
  choicePanel->HideChoicePanel(0, {});
  timeOverPanel->FadeOut();
  questionCard->CompleteQuestionAnimation();
  questionCard->HideQuestionCard({this, &QuestionGameplay::showQuestion});
}

// Whoever leaves the game from here on has had the question.
void QuestionGameplay::showQuestion() {
  stopRoutines();  // whoever is quick leaves a choice that was still to go
  phase_ = Phase::Asked;
  hint_ = HintType::none;
  answerTwiceActive_ = false;
  question_ = NextQuestion();
  // If the category isn't in the table, the text that came with the question stays.
  if (const auto category = CategoryTable().GetDataById(question_.categoryId))
    question_.texts.category = category->title;
  SoundManager::Instance().PlayAudioOnce("questionAppearing");
  questionCard->Setup(question_.texts);
  questionCard->ShowQuestion(false, {this, &QuestionGameplay::ShowQuestion});
  // Answers count from 1 in the question and from 0 in the panel, so an answer of 0 becomes -1,
  // which means not known.
  choicePanel->Setup(question_.choices, question_.answer - 1, {this, &QuestionGameplay::onChoice});
  choicePanel->SetupHints([this](HintType hint) { return HintCost(hint); }, {this, &QuestionGameplay::onHint},
                          UsedCoins());
  choicePanel->ShowChoicePanel();
  StartClock();
}

void QuestionGameplay::onHint(HintType hint) {
  // One hint for each question, and only until it is answered.
  if (phase_ != Phase::Asked || hint_ != HintType::none) return;
  hint_ = hint;
  UseHint(hint);
  answerTwiceActive_ = hint == HintType::answerTwice;
  choicePanel->ShowHint(hint, hint == HintType::removeTwoWrong ? twoWrongChoices() : std::vector<int>(),
                        question_.percentages);
  if (hint == HintType::freezeTime) choicePanel->timer->FreezeTime();
}

std::vector<int> QuestionGameplay::twoWrongChoices() const {
  auto wrong = choicePanel->FromAbove();
  // With four choices and answer 3, index 2 is taken out, and two of 0, 1 and 3 are drawn.
  std::erase(wrong, question_.answer - 1);
  std::ranges::shuffle(wrong, std::minstd_rand(static_cast<unsigned>(Clock::unixMilliseconds())));
  // Never grows the list: a question with two answers has one wrong choice, and a padded 0 would
  // name choice 0.
  wrong.resize(std::min<size_t>(wrong.size(), 2));
  return wrong;
}

void QuestionGameplay::onChoice(int choice) {
  if (phase_ != Phase::Asked) return;
  const int answer = question_.answer - 1;
  const bool right = choice == answer;
  choicePanel->ChangeColor(choice, right ? ThemeColors::GetGreen(1) : ThemeColors::GetRed(1));
  // The exchange uses up the second try: the first wrong answer leaves the phase at Asked, the
  // next one goes on to Judge. A right answer doesn't get this far.
  if (!right && std::exchange(answerTwiceActive_, false)) {
    SoundManager::Instance().AddAudio("wrongAnswer");  // the clock goes on ticking
    // Started on this screen and not on the panel, so that stopRoutines in showQuestion can end
    // it.
    return void(start(choicePanel->ExplodeChoice(choice, kFailedTryTime)));
  }
  SoundManager::Instance().PlayAudioOnce(right ? "correctAnswer" : "wrongAnswer");
  // If the right answer isn't known, only the tapped choice gets a colour.
  if (!right && answer >= 0 && static_cast<size_t>(answer) < choicePanel->choices.size())
    choicePanel->ChangeColor(answer, ThemeColors::GetGreen(1));
  Judge(choice);
}

void QuestionGameplay::Judge(int choice) {
  // Set first, so that onChoice and onHint ignore whatever is tapped from now on. A `choice` below
  // 0 means that none was made.
  phase_ = Phase::Answered;
  choicePanel->SetHintsActive(false);
  choicePanel->SetChoicesInteractable(false);
  TakeAnswer(choice);
  if (hint_ != HintType::none) logHint(choice);
  // The colours stay for 1 second and the fade takes 0.3, so timeOverPanel comes about 1.3 seconds
  // after the answer.
  choicePanel->HideChoicePanel(kResultTime, {this, &QuestionGameplay::showTimeOverPanel});
}

// ---- Between two questions

void QuestionGameplay::showTimeOverPanel() {
  // Whoever taps the card during that time is already on the way to the next question when the
  // fade ends.
  if (phase_ != Phase::Answered) return;
  timeOverPanel->SetReasonPopupCallback({this, &QuestionGameplay::onReport}, question_.categoryId);
  timeOverPanel->FadeIn(question_.id);
}

void QuestionGameplay::onReport(int position) {
  if (phase_ != Phase::Answered) return;
  const int reason = reportReasonAt(position);
  // The report and its event come before ShowQuestion, which goes on to replace `question_`.
  TakeReport(reason);
  AnalyticsManager::LogParamedEvent(
      "ReportQuestion", aboutQuestion("PlayerID").add("ReportReason", reason).add("ReportScene", gameMode_));
  ShowQuestion();
}

void QuestionGameplay::ShareScreenshot() {
  // Taking the picture leaves the panel hidden, which would take the answers away from a question
  // still being asked.
  if (phase_ == Phase::Answered)
    choicePanel->ShareScreenShot({&timeOverPanel->node(), head},
                                 {this, [](QuestionGameplay& screen) {
                                    AnalyticsManager::LogParamedEvent(
                                        "ShareQuestion",
                                        screen.aboutQuestion("PlayerId").add("ShareScene", screen.gameMode_));
                                  }});
}

// ---- What analytics hear

Form QuestionGameplay::aboutQuestion(const char* player) const {
  // The caller names the key of the player's id, because the events spell it differently.
  const auto& me = LocalPlayer::GetInstance();
  return {{player, me.id},
          {"PlayerLvl", me.level},
          {"PlayerCurrentCoin", me.coin->amount},
          {"QuestionID", question_.id}};
}

// Needs a hint that was used: value() throws if it has no cost. `choice` counts from 0 and the
// answer from 1, hence the + 1 in the comparison.
void QuestionGameplay::logHint(int choice) const {
  const char* result = choice < 0                       ? "unanswered"
                       : choice + 1 == question_.answer ? "correctAnswer"
                                                        : "wrongAnswer";
  AnalyticsManager::LogParamedEvent("AllHints",
                                    {{"PlayerId", LocalPlayer::GetInstance().id},
                                     {"GameID", gameId_},
                                     {"hintType", enumNames<HintType>[static_cast<size_t>(hint_)]},
                                     {"CurrencyType", "Coin"},
                                     {"HintCost", HintCost(hint_).value()},
                                     {"GameMode", gameMode_},
                                     {"QuestionID", question_.id},
                                     {"AnswerResults", result}});
}

// ---- The end

void QuestionGameplay::End() {
  // In this phase ShowQuestion returns at once, so a late tap can't submit the game again.
  phase_ = Phase::Sent;
  Submit();
}

// Nothing leads back while the screen itself is still coming.
void QuestionGameplay::LeaveFor(const std::string& page, Action then) {
  // Tries again every 0.2 seconds until the transition is over. The page and the action are
  // captured as copies, as the caller's own may be gone by then.
  if (UiAnimations::IsStateTransitioning())
    return later(kTransition, {this, [=](QuestionGameplay& screen) { screen.LeaveFor(page, then); }});
  SceneNavigator::BackTo(page);
  then();
}

void QuestionGameplay::describe(Describe& t) {
  using Q = QuestionGameplay;
  t.members<&Q::questionCard, &Q::choicePanel, &Q::timeOverPanel, &Q::head, &Q::invitation>()
      .handlers<&Q::ShareScreenshot>();
}

}  // namespace velmora
