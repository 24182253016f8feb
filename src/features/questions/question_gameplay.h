#pragma once
#include <string>
#include <vector>

#include "features/questions/question_card.h"
#include "features/questions/question_choices_panel.h"
#include "features/questions/time_over.h"
#include "net/form.h"

namespace velmora {

// A screen of a tournament or of a game between clans, which asks one question after the other. Each has its
// answers, its hints and a moment afterwards to rate, share and report it. Who derives from it says what is
// asked and what becomes of the answers.
//
// Matches have RoundController and record mode RecordGameplay: their cards move and wait in other ways, and a
// match shows the opponent's answers. All of them share the parts below, and their look.
class QuestionGameplay : public Component {
 public:
  Ref<QuestionCard> questionCard;
  Ref<QuestionChoicesPanel> choicePanel;
  Ref<TimeOver> timeOverPanel;
  Ref<Node> head;        // the state of the game, above the card
  Ref<Node> invitation;  // below the first card until it is turned

  void ShowQuestion();  // the next one; after the last one the game is sent
  void ShareScreenshot();

  static void describe(Describe& t);

 protected:
  enum class Phase { Ready, Moving, Asked, Answered, Sent };

  struct Question {
    std::string id;
    int categoryId = 0;
    QuestionTexts texts;  // the category's title is looked up
    std::vector<std::string> choices;
    int answer = 0;  // the right one, from 1
    std::vector<int> percentages;
  };

  void Begin(const std::string& gameMode, int64_t gameId);  // reports say so: "Clan", 31
  void Judge(int choice);                                   // ends the question; -1: none in time
  void End();                                               // sends the game
  // Back to that entry of the navigator, which has the last word.
  void LeaveFor(const std::string& page, Action then);
  Phase phase() const { return phase_; }

 private:
  virtual bool HasNextQuestion() const = 0;
  virtual Question NextQuestion() = 0;  // is on the screen from now on
  virtual void StartClock() = 0;
  virtual std::optional<int> HintCost(HintType hint) const = 0;  // none: it isn't offered
  virtual int UsedCoins() const = 0;
  virtual void UseHint(HintType hint) = 0;
  virtual void TakeAnswer(int choice) = 0;  // from 0; -1: none in time
  virtual void TakeRating(int rate) = 0;    // 1: liked, -1: disliked
  virtual void TakeReport(int reasonId) = 0;
  virtual void Submit() = 0;

  void showQuestion();
  void onHint(HintType hint);
  void onChoice(int choice);
  std::vector<int> twoWrongChoices() const;
  void showTimeOverPanel();
  void onReport(int position);
  void logHint(int choice) const;
  Form aboutQuestion(const char* player) const;

  std::string gameMode_;
  int64_t gameId_ = 0;
  Phase phase_ = Phase::Ready;
  Question question_;
  HintType hint_ = HintType::none;
  bool answerTwiceActive_ = false;  // a wrong answer may still be made good
};

}  // namespace velmora
