#pragma once
#include <memory>
#include <vector>

#include "engine/particles.h"
#include "features/questions/question_card.h"
#include "features/questions/question_choices_panel.h"
#include "features/questions/time_over.h"
#include "features/record/record_phrases.h"
#include "features/record/record_service.h"
#include "features/record/record_zone_popup.h"

namespace velmora {

// Shows a game in record mode: one question after the other, each against the clock. It decides nothing about
// the game; its controller says what comes next, and the state tells how things stand.
class RecordGameplay : public Component {
 public:
  Ref<QuestionCard> questionCard;
  Ref<QuestionChoicesPanel> choicePanel;
  Ref<TimeOver> timeOverPanel;
  Ref<Node> head;            // how the game stands
  Ref<Node> continueButton;  // for those who don't wait for that panel
  Ref<Label> level, recordNeededForZone, CurrentRecord;
  Ref<Image> zoneProgress, glow;  // the ground glows hotter from zone to zone
  std::vector<Ref<Image>> rockets;
  Ref<Node> clock;
  Ref<Image> clockFace;
  Ref<Label> secondsLeft;
  Ref<FadeGroup> alarm;  // at the edges: danger
  Ref<Node> quoteBackground;
  Ref<Label> quoteText;
  Ref<Particles> confetti;
  Ref<RecordZonePopup> zonePopup;

  using Game = std::shared_ptr<const RecordGameplayDeserialization>;
  // Answers are counted from 1; 0 when the time has run out.
  void Setup(Game game, Callback<int> onAnswer, Callback<HintType> onHint);
  void ShowZone(Action next);  // what awaits the player in it
  void ShowQuestion();
  // The answer, or the time that ran out, is judged. `next` runs when the player goes on.
  void SetResult(Action next);
  void GiveSecondChance();  // to the same question, without the choice that was wrong
  void ShowNextQuestion();

  // Since a hint was asked for, the clock stands.
  void HintResponse(HintType hint, const HintResponseData& brought);
  void GoOnWithoutHint();
  void QuestionSkipped();  // after its result

  // While the clock stands, the time of absence is taken off it.
  void SetAbsent(bool absent);
  bool IsQuestionOpen() const { return phase_ == Phase::Asked || phase_ == Phase::Sent; }

  void ShareScreen();

  void update() override;
  void enabled() override;
  void disabled() override;
  void appPaused(bool paused) override;
  static void describe(Describe& t);

 private:
  enum class Phase { Moving, Asked, Sent, Answered };

  const RecordQuestion& question() const { return *game_->currentQuestion; }
  void pick(int choice);
  void timeIsUp() { submit(0); }
  void submit(int choice);
  void waitForReply();
  void setupHints();
  void UseHint(HintType hint);
  void startClock(float delay);
  void goOnCounting();
  void showCounters();
  void showPhrase();
  void flashAlarm(float strength);
  void showTimeOverPanel();
  void reportQuestion(int position);

  Game game_;
  Callback<int> onAnswer_;
  Callback<HintType> onHint_;
  Action next_;
  RecordPhrases phrases_;
  Phase phase_ = Phase::Moving;
  bool justSkipped_ = false;  // never two questions in a row
  // Scores of the zone on the screen. With the answer that completes it the state already has the next one.
  int zoneBegin_ = 0, zoneEnd_ = 0;
  int shownSeconds_ = -1, shownRockets_ = 0, shownScore_ = 0;
  int absences_ = 0;
  double absentSince_ = 0, absent_ = 0;  // seconds
};

}  // namespace velmora
