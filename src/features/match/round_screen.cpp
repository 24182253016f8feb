/*
 * Leads the player through one round: a card with its back up, then question after question, each
 * with its result, and at last the sending of the round. phase_ decides what a tap or an answer
 * may do: Ready until the card is turned, Asked until an answer is recorded, Answered while the
 * result is seen, Moving in between. Setup comes first, as it fetches the game and the round. Then
 * showQuestion, recordAnswer, showResult and ShowNextQuestion form a loop, which submitRound ends
 * when no question is left. round().currentQuestion moves on once an answer is recorded, while
 * shown_ stays with the card.
 */
#include "features/match/round_screen.h"

#include <algorithm>
#include <cmath>

#include "config/ad_placement_ids.h"
#include "config/local_prefs.h"
#include "core/clock.h"
#include "core/utils.h"
#include "engine/preferences.h"
#include "engine/tween.h"
#include "features/freecoins/ads/ads_manager.h"
#include "features/match/pvp_navigation.h"
#include "model/games/current_game_holder.h"
#include "model/local_player.h"
#include "ui/scene_navigator.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

const Registered<RoundController> type("RoundController");

constexpr float kCardTime = 0.4f, kTimerDelay = 0.5f;
// The right answer is seen so long, and after a tap on the card.
constexpr float kResultTime = 1, kCardTapDelay = 0.3f;
constexpr auto kCardTween = "questionAnimation";

constexpr auto kQuestionStart = "questionStart";  // which question has been shown last, and when

// Both tweens share one name, so that resetCard can kill them together, and one length, so that
// `done`, which hangs on the turn alone, comes when the move is over as well.
void fly(Node& card, Vec2 to, float turn, Action done = {}) {
  UiAnimations::EndsAnyway(Tween::move(card, to, kCardTime).named(kCardTween));
  UiAnimations::EndsAnyway(Tween::turn(card, turn, kCardTime).named(kCardTween).then(std::move(done)));
}

}  // namespace

// Home is read before any flight has moved the card. resetCard and the later flights rely on it,
// so this has to run before Setup.
void RoundController::created() {
  const Node& card = questionCard->node();
  cardHomePosition_ = card.position();
  cardHomeRotation_ = card.turn();
  questionCard->SetOnClick({this, &RoundController::OnCardTap});
  timeOverScript->CurrentGameMode = "pvp";
  timeOverScript->SetOnClick({this, &RoundController::ShowNextQuestion});
  timeOverScript->SetRatingCallback({this, &RoundController::SetRate});
}

void RoundController::Setup() {
  game_ = CurrentGameHolder::Game;
  round_ = game_->rounds.at(game_->currentRoundIndex);
  // 0 stands for a round without a category, both in the preference and for the reports.
  const int category = round().category ? round().category->id() : 0;
  Preferences::setInt("SelectedCategory", category);
  timeOverScript->SetReasonPopupCallback({this, &RoundController::reportQuestion}, category);

  const auto& me = LocalPlayer::GetInstance();
  ownName->setText(Utils::Truncate(me.username, 14));
  ownAvatar->CreateAvatar(*me.avatar);
  opponentName->setText(Utils::Truncate(game_->opponent.username, 14));
  opponentAvatar->ShowPlayer(game_->opponent);
  showScores();
  showStatusMarks();
  resetCard();
  ShowInitialQuestionCard();
}

void RoundController::showScores() {
  ownScoreText->setText(std::to_string(game_->myScore));
  opponentScoreText->setText(std::to_string(game_->opponent.score));
}

// With currentQuestion at 2, panels 0 and 1 show right or wrong and the others keep their first
// colour. A question whose time ran out counts as wrong here. The smaller of the two numbers keeps
// the index within the questions.
void RoundController::showStatusMarks() {
  for (size_t i = 0; i < answerStatusPanels.size(); ++i) {
    const bool answered = i < std::min(round().currentQuestion, round().questions.size());
    const bool right = answered && round().questions[i].myAnswer.status == AnswerStatus::correctAnswer;
    answerStatusPanels[i]->setColor(!answered ? answerStatusOriginColor
                                    : right   ? correctAnswerColor
                                              : wrongAnswerColor);
  }
}

// ---- The card

void RoundController::resetCard() {
  // A flight still under way would go on moving the card after it has been put home, so it is
  // stopped first.
  Tweens::kill(kCardTween);
  Node& card = questionCard->node();
  card.setPosition(cardHomePosition_);
  card.setTurn(cardHomeRotation_);
  card.setActive(true);
  opponentNameRect->setActive(false);
  choicesPanel->SetActive(false);
  timeOverScript->SetActive(false);
}

// Its back first: the clock starts when the player is ready.
void RoundController::ShowInitialQuestionCard() {
  questionCard->ShowFace(false);
  questionBannerAdNative->setActive(true);
  invitation->setActive(true);
  phase_ = Phase::Ready;
  fly(questionCard->node(), cardShownPosition, 0,
      {this, [](RoundController& screen) {  // its bubble needs it at rest
         // The card can be tapped while it still flies in. Then the phase is no longer Ready when
         // this runs, and the bubble must not appear.
         if (screen.phase_ == Phase::Ready) screen.tutorialManager->SelectTutorial({{"7", {}}});
       }});
}

// The first tap turns the card; after an answer a tap skips the wait. While the choices are still
// up they leave first, and cardTapConsumed_ keeps more taps from starting that again. showQuestion
// clears it.
void RoundController::OnCardTap() {
  if (phase_ == Phase::Ready) return turnCard();
  if (phase_ != Phase::Answered || cardTapConsumed_) return;
  if (!choicesPanel->node().active()) return ShowNextQuestion();
  cardTapConsumed_ = true;
  choicesPanel->HideChoicePanel(kCardTapDelay, {this, &RoundController::ShowNextQuestion});
}

// The card flies home with its back up and shows its face only there; showQuestion then brings it
// in again with the question on it. Moving makes taps during the flight do nothing.
void RoundController::turnCard() {
  round().SaveRoundState(round().hintChoiceIndexes);  // the player may finish it on another device
  phase_ = Phase::Moving;
  questionBannerAdNative->setActive(false);
  invitation->setActive(false);
  fly(questionCard->node(), cardHomePosition_, cardHomeRotation_, {this, [](RoundController& screen) {
                                                                     screen.questionCard->ShowFace(true);
                                                                     screen.showQuestion();
                                                                   }});
}

// Both the card and the time over panel lead here, so Moving is set at once and a second call
// returns. recordAnswer has already stepped on, so CurrentQuestion() is the next question, or none
// after the last.
void RoundController::ShowNextQuestion() {
  if (phase_ != Phase::Answered) return;
  phase_ = Phase::Moving;
  hideQuestion(round().CurrentQuestion() ? Action(this, &RoundController::showQuestion)
                                         : Action(this, &RoundController::submitRound));
}

// Out on the side on which it didn't come in, and back home unseen.
void RoundController::hideQuestion(Action then) {
  opponentNameRect->setActive(false);
  choicesPanel->HideChoicePanel(0, {});
  timeOverScript->FadeOut();
  // From a home of (-500, 100) turned by 15, the card leaves to (500, 120) turned by -15. Only
  // then is it put back home, so that the next flight in starts there.
  fly(questionCard->node(), {std::abs(cardHomePosition_.x), cardHomePosition_.y + 20}, -cardHomeRotation_,
      {this, [then](RoundController& screen) {
         screen.questionCard->node().setPosition(screen.cardHomePosition_);
         screen.questionCard->node().setTurn(screen.cardHomeRotation_);
         then();
       }});
}

// ---- A question

void RoundController::showQuestion() {
  // A round taken up again may have all its questions answered already; then only the sending is
  // left.
  if (!round().CurrentQuestion()) return submitRound();
  shown_ = round().currentQuestion;
  cardTapConsumed_ = answerTwiceActive_ = false;
  questionCard->Setup(question(), round().category ? round().category->title() : "");
  SoundManager::Instance().PlayAudioOnce("questionAppearing");
  fly(questionCard->node(), cardShownPosition, 0);
  // The panel counts choices from 0, the question from 1. A correctAnswer of 3 goes in as 2, and a
  // tap on choice 2 comes back through pick as 3. That leaves 0 free to mean no answer.
  choicesPanel->Setup(question().answers, question().correctAnswer - 1, {this, &RoundController::pick});
  choicesPanel->timer->Show(question().time, question().time);
  choicesPanel->ShowChoicePanel();
  CalculateHintCost();
  // Set before the clock is started, because StartQuestionTimerCount does nothing in another
  // phase. When a tutorial is offered, the clock isn't started here.
  phase_ = Phase::Asked;
  if (!offerHintTutorials()) StartQuestionTimerCount();
  reapplyHint();
}

void RoundController::StartQuestionTimerCount() {
  // Can be called more than once for a question: a clock that has begun is left alone.
  if (phase_ != Phase::Asked || choicesPanel->timer->isTimerBegan()) return;
  choicesPanel->timer->Show(secondsLeft(), question().time);
  choicesPanel->timer->Start(kTimerDelay, {this, &RoundController::timeIsUp});
}

// The clock goes on when the game ends without a chance to say so, as in a crash. Only the next question
// replaces the start of this one: an answer may be seen and yet be lost.
int RoundController::secondsLeft() const {
  // Text that can't be parsed gives an empty object, which counts as no record, so the question
  // starts with its full time.
  const Json seen = Json::parse(Preferences::getText(kQuestionStart)).value_or(Json());
  const int64_t me = LocalPlayer::GetInstance().id;  // the opponent may have used this phone before
  if (seen["game"].toInt64(0) == game_->id && seen["question"].toInt64(0) == question().id &&
      seen["player"].toInt64(me) == me) {
    // With 30 seconds for the question and a start 12 seconds ago, 18 are left; after 40 seconds
    // it is 0, not -10. If the phone's clock was set back, the passed time would be negative and
    // is taken as 0, so nobody gets more than the full time.
    const int64_t passed = std::max<int64_t>(0, Clock::unixSeconds() - seen["at"].toInt64(0));
    return static_cast<int>(std::max<int64_t>(0, question().time - passed));
  }
  const auto now = Json::object(
      {{"game", game_->id}, {"question", question().id}, {"player", me}, {"at", Clock::unixSeconds()}});
  // Written at the first call for a question, so the time counts from there. Later calls find the
  // record and leave it as it is.
  Preferences::setText(kQuestionStart, now.dump());
  return question().time;
}

// A link may lead to another page. The time goes on there, though the clock on the screen stands.
void RoundController::disabled() { leftAt_ = Clock::millisecondsSinceBoot(); }

void RoundController::enabled() {
  // Only an open question has a clock to take up again. The phase starts as Moving, so nothing
  // happens before the first question.
  if (phase_ != Phase::Asked) return;
  // Made a float before the division to keep the fraction: 12500 milliseconds are 12.5 seconds.
  const auto away = static_cast<float>(Clock::millisecondsSinceBoot() - leftAt_) / 1000;
  choicesPanel->timer->GoOn(away, {this, &RoundController::timeIsUp});
}

// Who leaves the game in the middle of a question and never comes back has not answered it.
void RoundController::appPaused(bool) {
  // The mark holds the player's id and stays until recordAnswer removes it, so coming back and
  // answering clears it.
  if (phase_ == Phase::Asked) Preferences::setInt(game_->suspensionMark(), LocalPlayer::GetInstance().id);
}

// Whichever sound is played, the outcome is the same: choice 0, which is stored as unanswered and
// brings no point.
void RoundController::timeIsUp(bool away) {
  SoundManager::Instance().PlayAudioOnce(away ? "wrongAnswer" : "outOfTime");
  recordAnswer(0);
}

void RoundController::CheckQuestionAnswer(int choice) {
  // A tap that comes after the time has run out, or a second one, finds another phase and can't
  // count twice.
  if (phase_ != Phase::Asked) return;
  choicesPanel->SetHintsActive(false);
  // When the first try is forgiven, nothing is recorded and the phase stays Asked, so the player
  // can choose again.
  if (failsFirstTry(choice)) return;
  SoundManager::Instance().PlayAudioOnce(question().IsCorrectAnswer(choice) ? "correctAnswer"
                                                                            : "wrongAnswer");
  recordAnswer(choice);
}

// Every outcome of a question ends here, with `choice` counted from 1, or 0 for none. The phase
// changes first, so that no other answer gets in.
void RoundController::recordAnswer(int choice) {
  phase_ = Phase::Answered;
  choicesPanel->timer->StopCountdown();
  auto& answer = question().myAnswer;
  answer.choice = choice;
  answer.status = choice == 0                          ? AnswerStatus::unanswered
                  : question().IsCorrectAnswer(choice) ? AnswerStatus::correctAnswer
                                                       : AnswerStatus::wrongAnswer;
  if (answer.status == AnswerStatus::correctAnswer) ++game_->myScore;
  if (answer.hint != HintType::none) reportHintUse();
  // question() goes by shown_ and still gives the answered question after this step. The step
  // comes before the saving, so that a round taken up again goes on with the next question.
  ++round().currentQuestion;
  // The choices of a hint belong to the answered question, so the next one is stored without them.
  round().SaveRoundState(RoundModel::Choices{});
  // The answer is stored by now, so leaving the game no longer leaves a question open.
  Preferences::remove(game_->suspensionMark());
  showResult(choice);
}

void RoundController::showResult(int choice) {
  choicesPanel->SetHintsActive(false);
  choicesPanel->SetChoicesInteractable(false);
  // With choice 3 and correct answer 1, choice 2 of the panel turns wrong and choice 0 right.
  // Without a choice only the right one is coloured.
  if (choice && !question().IsCorrectAnswer(choice)) choicesPanel->ChangeColor(choice - 1, wrongAnswerColor);
  choicesPanel->ChangeColor(question().correctAnswer - 1, correctAnswerColor);
  showOpponentsPick();
  showScores();
  showStatusMarks();
  // currentQuestion already points to the next question, or past the last one, so the panel is
  // found by shown_.
  UiAnimations::Pop(answerStatusPanels.at(shown_)->node());
  if (question().IsCorrectAnswer(choice)) UiAnimations::Pop(ownScoreText->node());
  choicesPanel->HideChoicePanel(kResultTime, {this, &RoundController::showTimeOverPanel});
}

void RoundController::showOpponentsPick() {
  const auto& theirs = question().opponentAnswer;
  // The tag appears only when there is a choice of the opponent to show, and not in a round that
  // the player opens.
  if (game_->state == GameState::CAN_PLAY_FIRST || !theirs || theirs->status == AnswerStatus::unanswered)
    return;
  // A choice of 0 becomes -1 and, as a size_t, a huge number, so the one comparison below catches
  // values on both sides of the range.
  const auto choice = static_cast<size_t>(theirs->choice - 1);
  if (choice >= choicesPanel->choices.size()) return;
  opponentNameText->setText(game_->opponent.username);
  const Node& chosen = choicesPanel->choices[choice]->node();
  Node& tag = *opponentNameRect;
  // A choice at height 100 that is 60 high puts the tag at 70; its x stays as it is.
  tag.setPosition({tag.position().x, chosen.position().y - chosen.height() / 2});
  tag.setScale({0.4f, 0.4f});
  tag.setActive(true);
  auto& content = tag.need<FadeGroup>();
  // The same tag serves each question, so scale and alpha are set anew before the animation fades
  // it away.
  content.setAlpha(1);
  PopupAnimations::ScaleUpAndFadeAway(
      tag, content, {this, [](RoundController& screen) { screen.opponentNameRect->setActive(false); }}, 0.5f,
      1);
}

void RoundController::showTimeOverPanel() {
  // A quick tap may have led on to the next question before the choices are gone; then the panel
  // must stay away.
  if (phase_ != Phase::Answered) return;
  timeOverScript->FadeIn(std::to_string(question().id));
}

// ---- The end of the round

void RoundController::submitRound() {
  const Waiting wait(*this);
  // Both values are taken before the sending, as roundSubmitted needs them as they were when the
  // round was played, while it reads the state of the game afresh.
  const bool choseCategory = game_->state == GameState::CAN_PLAY_FIRST;
  const int roundNumber = game_->serverRoundIndex;
  game_->SubmitGameRound(
      wait.then([=](RoundController& screen) { screen.roundSubmitted(choseCategory, roundNumber); }));
}

// When it could not be sent, the page of the game offers to send it again.
void RoundController::roundSubmitted(bool choseCategory, int roundNumber) {
  questionCard->node().setActive(false);
  LocalPrefs::IncrementPopupCounters();
  Tweens::complete("StateTransition");  // of a page that a link has opened: nothing leads back meanwhile
  // The page changes before the advert is asked for, so the player comes back from it to the game
  // and not to the finished round.
  SceneNavigator::BackTo(PVPController::GamePageName);
  if (game_->state != GameState::SYNCHRONIZE &&
      LocalPlayer::GetInstance().ShouldShowCategoryInterstitial(choseCategory, roundNumber))
    AdsManager::Instance().ShowInterstitial(AdPlacementIds::PvpInterstitialZone);
}

void RoundController::describe(Describe& t) {
  using R = RoundController;
  // Taps on the card and on the time over panel are connected in created(), so they are not among
  // the handlers here.
  t.members<&R::answerStatusPanels, &R::ownScoreText, &R::opponentScoreText, &R::ownName, &R::opponentName,
            &R::ownAvatar, &R::opponentAvatar, &R::questionCard, &R::choicesPanel, &R::timeOverScript,
            &R::opponentNameRect, &R::opponentNameText, &R::questionBannerAdNative, &R::invitation,
            &R::tutorialManager, &R::answerStatusOriginColor, &R::correctAnswerColor, &R::wrongAnswerColor,
            &R::cardShownPosition>()
      .handlers<&R::ShareScreenShot>();
}

}  // namespace velmora
