/*
 * Runs the screen on which record questions are asked, answered and rated. A question goes through
 * phases: Asked while the clock runs, Sent while a reply is awaited, Answered once the result is
 * shown, and Moving until the next one appears. Taps count only in the phase they belong to, so
 * late or double ones are dropped. Answers and hints leave through the callbacks given to Setup,
 * and the clock rests until the caller reports a result, a hint or its failure. Setup comes first,
 * then ShowZone, which sets the bounds of the progress bar.
 */
#include "features/record/record_gameplay.h"

#include <algorithm>
#include <cmath>

#include "core/clock.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/preferences.h"
#include "engine/tween.h"
#include "features/record/record_card.h"
#include "features/record/record_events.h"
#include "model/local_player.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"
#include "ui/ui_animations.h"

namespace velmora {
namespace {

const Registered<RecordGameplay> type("RecordGameplay");

constexpr float kResultTime = 1;  // then the player may rate the question
constexpr float kRemovalTime = 0.5f;
constexpr int kPressingSeconds = 5;

constexpr float kGlowTime = 0.8f;

// Zones count from 1, and those past the table keep its last colour: zone 3 takes the third, zone
// 9 the fifth, and zone 0 the first.
Color glowOf(int zone) {
  const Color glows[] = {ThemeColors::GetBlue(1).withAlpha(0), ThemeColors::GetGreen(5).withAlpha(0.45f),
                         ThemeColors::GetRed(2).withAlpha(0.35f), ThemeColors::GetRed(2).withAlpha(0.55f),
                         ThemeColors::GetRed(4).withAlpha(0.7f)};
  return glows[std::clamp<size_t>(static_cast<size_t>(zone), 1, std::size(glows)) - 1];
}

// When no preference is stored, "on" is assumed and the sound plays.
void playAnswerSound(const char* kind) {
  if (Preferences::getText("musicStatus", "on") == "on") SoundManager::Instance().PlayAudioOnce(kind);
}

}  // namespace

void RecordGameplay::Setup(Game game, Callback<int> onAnswer, Callback<HintType> onHint) {
  game_ = std::move(game);
  onAnswer_ = std::move(onAnswer);
  onHint_ = std::move(onHint);
  phrases_ = {};
  phase_ = Phase::Moving;
  justSkipped_ = false;
  // Starting from the present values keeps the first showCounters from animating a change that
  // never took place.
  shownRockets_ = game_->userData.rockets;
  shownScore_ = game_->userData.score;
  timeOverPanel->CurrentGameMode = "record";
  timeOverPanel->SetOnClick({this, &RecordGameplay::ShowNextQuestion});
  questionCard->SetOnClick({this, &RecordGameplay::ShowNextQuestion});
  for (Node* part : {&questionCard->node(), &choicePanel->node(), &timeOverPanel->node(), &*continueButton,
                     &*quoteBackground})
    part->setActive(false);
}

void RecordGameplay::ShowZone(Action next) {
  // The score on entry is where the bar begins, so it has to be stored before showCounters draws
  // it.
  zoneBegin_ = game_->userData.score;
  zoneEnd_ = game_->currentZone.endZoneQuestion;
  level->setText(Localization::GetText("level") + " " + std::to_string(game_->currentZone.zoneNumber));
  recordNeededForZone->setText(std::to_string(zoneEnd_));
  Tween::color(*glow, glowOf(game_->currentZone.zoneNumber), kGlowTime);
  showCounters();
  zonePopup->Setup(game_->currentZone, std::move(next));
}

void RecordGameplay::showCounters() {
  const auto& [rocketsLeft, score, canSurvive, cost, time] = game_->userData;
  CurrentRecord->setText(std::to_string(score));
  if (score > shownScore_) UiAnimations::Pop(CurrentRecord->node());
  shownScore_ = score;
  // For a zone entered at 10 and ending at 25, a score of 16 fills 6/15, or 0.4. The minimum of 1
  // prevents a division by zero when the end is not above the beginning.
  const int length = std::max(1, zoneEnd_ - zoneBegin_);
  zoneProgress->setFill(static_cast<float>(score - zoneBegin_) / static_cast<float>(length));
  for (int i = 0; i < static_cast<int>(rockets.size()); ++i) {
    Image& rocket = *rockets[static_cast<size_t>(i)];
    rocket.setPicture(i < rocketsLeft ? "Images/record/rocketOn" : "Images/record/rocketOff");
    // Pops only rockets lost since the last call: going from 3 to 2, that is the one at index 2.
    // Rockets won back light up without a pop.
    if (i >= rocketsLeft && i < shownRockets_) UiAnimations::Pop(rocket.node());
  }
  if (rocketsLeft < shownRockets_) flashAlarm(0.5f);
  shownRockets_ = rocketsLeft;
}

void RecordGameplay::flashAlarm(float strength) {
  alarm->setAlpha(strength);
  Tween::fade(*alarm, 0, 0.6f);
}

// ---- A question

void RecordGameplay::ShowQuestion() {
  stopRoutines();  // whoever is quick leaves a choice that was still to go
  questionCard->Setup(question(), question().categoryTitle);
  RecordCard::FlyIn(questionCard->node());
  SoundManager::Instance().PlayAudioOnce("questionAppearing");
  choicePanel->Setup(question().answers, -1, {this, &RecordGameplay::pick});
  choicePanel->hintRow->setActive(true);
  choicePanel->ShowChoicePanel();
  setupHints();
  absences_ = 0;
  absent_ = 0;
  const auto time = static_cast<float>(game_->currentZone.answerTime);
  choicePanel->timer->Show(time, time);
  // The clock stands full while the card flies in and counts only afterwards, but the phase is
  // Asked at once, so a quick player can already answer.
  startClock(RecordCard::kFlight);
}

void RecordGameplay::setupHints() {
  const auto costOf = [this](HintType hint) {
    // A hint that the server has not priced gives nullopt, which differs from a price of 0.
    const auto* offered = game_->GetHint(hint);
    return offered ? std::optional(offered->price) : std::nullopt;
  };
  choicePanel->SetupHints(costOf, {this, &RecordGameplay::UseHint});
  // Right after a skipped question the freezeTime hint is locked, so two cannot be skipped in a
  // row. SetResult lifts this for the question that follows.
  for (auto& hint : choicePanel->hints)
    if (justSkipped_ && hint->type == HintType::freezeTime) hint->SetHintInteractable(false);
}

void RecordGameplay::startClock(float delay) {
  phase_ = Phase::Asked;
  choicePanel->timer->Start(delay, {this, &RecordGameplay::timeIsUp});
}

void RecordGameplay::update() {
  // Rounded up, so 0.2 seconds left still reads 1, and 0 appears only when the time is over.
  const int left = static_cast<int>(std::ceil(choicePanel->timer->secondsLeft()));
  // Runs every frame, but goes on only when the shown number changes; otherwise the clock would
  // pop and the alarm flash without pause in the last seconds.
  if (left == shownSeconds_) return;
  shownSeconds_ = left;
  secondsLeft->setText(std::to_string(left));
  const bool presses = phase_ == Phase::Asked && left <= kPressingSeconds;
  clockFace->setColor(presses ? ThemeColors::GetRed(1) : ThemeColors::GetBlue(9));
  if (!presses) return;
  UiAnimations::Pop(*clock);
  flashAlarm(0.3f);
}

void RecordGameplay::pick(int choice) {
  if (phase_ != Phase::Asked) return;
  choicePanel->ChangeColor(choice, ThemeColors::GetGray(2));
  // The panel counts from 0 and the game from 1, so the third button is sent as 3. That leaves 0
  // to mean that no answer came in time.
  submit(choice + 1);
}

void RecordGameplay::submit(int choice) {
  // The phase must change before the callback runs, or a second tap could send another answer.
  waitForReply();
  onAnswer_(choice);
}

void RecordGameplay::waitForReply() {
  phase_ = Phase::Sent;
  choicePanel->timer->StopCountdown();
  choicePanel->SetHintsActive(false);
}

// ---- Hints

void RecordGameplay::UseHint(HintType hint) {
  if (phase_ != Phase::Asked) return;
  waitForReply();
  onHint_(hint);
}

void RecordGameplay::HintResponse(HintType hint, const HintResponseData& brought) {
  std::vector<int> removed = brought.wrong_choices;
  // The server's numbers start at 1 and the panel's at 0: choices 2 and 4 become 1 and 3.
  for (int& choice : removed) --choice;
  choicePanel->ShowHint(hint, removed, brought.choice_answer_stats);
  goOnCounting();
}

void RecordGameplay::GoOnWithoutHint() {
  // waitForReply has switched the hints off, so they are set up again for another attempt.
  setupHints();
  goOnCounting();
}

// SetResult has to come before this: it clears justSkipped_, and ShowNextQuestion does nothing
// unless the phase is Answered.
void RecordGameplay::QuestionSkipped() {
  justSkipped_ = true;
  ShowNextQuestion();
}

void RecordGameplay::goOnCounting() {
  auto& timer = *choicePanel->timer;
  // Time spent away while a reply was awaited is taken off once and then forgotten: with 12
  // seconds left, 5 away leave 7, and 20 away leave 0.
  const auto absent = static_cast<float>(std::exchange(absent_, 0));
  timer.Show(std::max(0.0f, timer.secondsLeft() - absent), static_cast<float>(game_->currentZone.answerTime));
  startClock(0);
}

// A hidden page and a paused app can overlap, so absences are counted and only the outermost is
// timed: away at 100, paused at 103, resumed at 110 and back at 115 adds 15, not 22. An end
// without a beginning is ignored.
void RecordGameplay::SetAbsent(bool absent) {
  if (absent && absences_++ == 0) absentSince_ = Clock::sinceStart();
  if (!absent && absences_ > 0 && --absences_ == 0) absent_ += Clock::sinceStart() - absentSince_;
}

// While it runs, the clock knows by itself how long the game was away.
void RecordGameplay::appPaused(bool paused) {
  if (phase_ == Phase::Sent) SetAbsent(paused);
}

// A link may lead to another page, which stops the clock until the player is back.
void RecordGameplay::enabled() {
  // Ends the absence first, so that goOnCounting can already subtract it. In the Sent phase it
  // stays stored until the reply restarts the clock.
  SetAbsent(false);
  if (phase_ == Phase::Asked) goOnCounting();
}

void RecordGameplay::disabled() { SetAbsent(true); }

// ---- The result

void RecordGameplay::GiveSecondChance() {
  // Needs a real choice: with answeredChoice 0 the index would be -1.
  const int wrong = question().answeredChoice - 1;
  choicePanel->ChangeColor(wrong, ThemeColors::GetRed(1));
  start(choicePanel->ExplodeChoice(wrong, kRemovalTime));
  // The second try gets what is left of the time, not a full clock.
  goOnCounting();
}

// The reply must be parsed before this, as the right answer, score and rockets are read from the
// game here. `next` is kept until the card has left the screen.
void RecordGameplay::SetResult(Action next) {
  phase_ = Phase::Answered;
  justSkipped_ = false;
  next_ = std::move(next);
  const int chosen = question().answeredChoice, right = question().correctAnswer;
  choicePanel->SetChoicesInteractable(false);
  choicePanel->SetHintsActive(false);
  // 0 means that the time ran out, so there is no choice to mark red and neither answer sound is
  // played.
  if (chosen && chosen != right) {
    choicePanel->ChangeColor(chosen - 1, ThemeColors::GetRed(1));
    playAnswerSound("wrongAnswer");
  }
  // A right answer of 0 is unknown, and then nothing is marked green.
  if (right) choicePanel->ChangeColor(right - 1, ThemeColors::GetGreen(1));
  showCounters();
  if (chosen && chosen == right) {
    playAnswerSound("correctAnswer");
    showPhrase();
  }
  choicePanel->hintRow->setActive(false);
  continueButton->setActive(true);
  // The rating panel follows after kResultTime; until then the continue button lets the player
  // move on without it.
  choicePanel->HideChoicePanel(kResultTime, {this, &RecordGameplay::showTimeOverPanel});
}

void RecordGameplay::showPhrase() {
  // Without known records the score is compared with zeros. An empty phrase means that there is
  // nothing to celebrate.
  const std::string phrase = phrases_.GetPhrase(game_->userData.score, game_->scores.value_or(RecordStats()));
  if (phrase.empty()) return;
  quoteText->setText(phrase);
  PopupAnimations::OpenPopup(*quoteBackground);
  confetti->Play();
}

void RecordGameplay::showTimeOverPanel() {
  // The player may have moved on during the wait, and then the panel must not open over the next
  // question.
  if (phase_ != Phase::Answered) return;
  quoteBackground->setActive(false);
  continueButton->setActive(false);
  timeOverPanel->SetReasonPopupCallback({this, &RecordGameplay::reportQuestion}, question().categoryId);
  timeOverPanel->FadeIn(std::to_string(question().id));
}

void RecordGameplay::ShowNextQuestion() {
  if (phase_ != Phase::Answered) return;
  // Set before anything moves, so a second tap cannot send the card off twice and run next_ again.
  phase_ = Phase::Moving;
  quoteBackground->setActive(false);
  continueButton->setActive(false);
  timeOverPanel->SetActive(false);
  choicePanel->HideChoicePanel(0, {});
  RecordCard::FlyOut(questionCard->node(), {this, [](RecordGameplay& screen) { screen.next_(); }});
}

void RecordGameplay::reportQuestion(int position) {
  // Reported before moving on, while question() is still the one the player means.
  RecordEvents::QuestionReported(question().id, reportReasonAt(position));
  ShowNextQuestion();
}

void RecordGameplay::ShareScreen() {
  if (phase_ != Phase::Answered) return;
  // The event is logged from the callback handed to ShareScreenShot, not at the tap itself.
  choicePanel->ShareScreenShot(
      {&timeOverPanel->node(), head},
      {this, [](RecordGameplay& screen) { RecordEvents::QuestionShared(screen.question().id); }});
}

void RecordGameplay::describe(Describe& t) {
  using R = RecordGameplay;
  t.members<&R::questionCard, &R::choicePanel, &R::timeOverPanel, &R::head, &R::continueButton, &R::level,
            &R::recordNeededForZone, &R::CurrentRecord, &R::zoneProgress, &R::glow, &R::rockets, &R::clock,
            &R::clockFace, &R::secondsLeft, &R::alarm, &R::quoteBackground, &R::quoteText, &R::confetti,
            &R::zonePopup>()
      .handlers<&R::ShowNextQuestion, &R::ShareScreen>();
}

}  // namespace velmora
