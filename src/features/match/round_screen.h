#pragma once
#include <memory>
#include <string>
#include <vector>

#include "features/questions/question_card.h"
#include "features/questions/question_choices_panel.h"
#include "features/questions/time_over.h"
#include "model/games/pvp_game.h"
#include "ui/avatar_controller.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// Plays the current round of the game on screen: three questions against the clock, with hints, and then back
// to the page of the game, which is the entry "GameSceneController" of the navigator. The template "round"
// holds it. Tournaments and games between clans are played in a QuestionGameplay.
//
//   if (auto* page = SceneNavigator::OpenFrozenState(pvpRoundPage)) page->Setup();
//
// Each answer is stored when it is given. When the game ends in between, fetching it again goes on from
// there.
class RoundController : public Component {
 public:
  std::vector<Ref<Image>> answerStatusPanels;  // one for each question
  Ref<Label> ownScoreText, opponentScoreText;
  Ref<Label> ownName, opponentName;
  Ref<AvatarController> ownAvatar, opponentAvatar;
  Ref<QuestionCard> questionCard;
  Ref<QuestionChoicesPanel> choicesPanel;
  Ref<TimeOver> timeOverScript;
  Ref<Node> opponentNameRect;  // tells which answer the opponent took
  Ref<Label> opponentNameText;
  Ref<Node> questionBannerAdNative, invitation;  // below the first card until it is turned
  Ref<TutorialManager> tutorialManager;
  Color answerStatusOriginColor, correctAnswerColor, wrongAnswerColor;
  Vec2 cardShownPosition;

  void Setup();
  void OnCardTap();
  void ShowNextQuestion();  // or send the round, after its last one
  void UseHint(HintType hint);
  void ShareScreenShot();

  void created() override;
  void enabled() override;
  void disabled() override;
  void appPaused(bool paused) override;
  static void describe(Describe& t);

 private:
  enum class Phase { Ready, Asked, Answered, Moving };

  RoundModel& round() const { return *round_; }
  RoundQuestion& question() const { return round_->questions[shown_]; }

  // Questions.
  void resetCard();
  void ShowInitialQuestionCard();
  void turnCard();
  void showQuestion();
  void hideQuestion(Action then);
  void StartQuestionTimerCount();
  int secondsLeft() const;
  void pick(int choice) { CheckQuestionAnswer(choice + 1); }
  void timeIsUp(bool away);
  void CheckQuestionAnswer(int choice);
  void recordAnswer(int choice);
  void showResult(int choice);
  void showOpponentsPick();
  void showTimeOverPanel();
  void showScores();
  void showStatusMarks();

  // The end of the round.
  void submitRound();
  void roundSubmitted(bool choseCategory, int roundNumber);

  // Hints.
  void CalculateHintCost();
  RoundModel::Choices twoWrongChoices() const;
  bool offerHintTutorials();
  bool failsFirstTry(int choice);
  void reapplyHint();
  void reportHintUse() const;

  // Between two questions.
  void SetRate(bool liked);
  void reportQuestion(int position);
  void reportQuestionEvent(const char* event, const char* scene, std::optional<int> reason = {}) const;

  std::shared_ptr<PvpGame> game_;
  std::shared_ptr<RoundModel> round_;
  size_t shown_ = 0;  // the question on the card, also after it is answered
  Phase phase_ = Phase::Moving;
  int64_t leftAt_ = 0;  // for another page, in real time
  Vec2 cardHomePosition_;
  float cardHomeRotation_ = 0;
  bool cardTapConsumed_ = false;
  bool answerTwiceActive_ = false;  // a wrong answer may still be made good
};

}  // namespace velmora
