#pragma once
#include <string>
#include <utility>
#include <vector>

#include "ui/tutorial.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

// Explains a screen when the player first sees it, one step at a time: what the step points at is lifted over
// a cover and has a bubble beside it. The screen offers steps at its own moments; each is shown until the
// player has done it once.
//
//   tutorialManager->SelectTutorial({{"0", {}}, {"1", {}}});
class TutorialManager : public Component {
 public:
  std::vector<Ref<Node>> sceneTutorialObjects;  // what the steps point at, found by name
  Ref<Node> guideView;                          // template of the bubble

  // Shows the first of them that this screen has and the player has not done, unless that one waits for
  // another step. Its action runs when it is done.
  using Candidates = std::vector<std::pair<std::string, Action>>;
  void SelectTutorial(const Candidates& candidates, bool isAcceptor = false, const std::string& gameId = "");
  // Done, whether it was shown or not.
  void TutorialCompleted(const std::string& id, Action action = {});

  static bool PassedTut(const std::string& id);
  // Never, or once more, whatever the player has done.
  static void PassTutorial(const std::string& id) { TutorialProgressFile::Set(id, true); }
  static void ResetTutorial(const std::string& id) { TutorialProgressFile::Set(id, false); }
  // Takes a step away whose time is over before it was done. It can be offered again.
  void Postpone(const std::string& id);
  bool HasActiveTutorial() const { return hasActiveTutorial_; }  // has shown any since it was made
  // None while the step waits for what it points at.
  const Tutorial* CurrTutorial() const { return currTutorial_.get(); }

  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  // What is on the screen for one step.
  struct Shown {
    Ref<Tutorial> step;
    Action done;
    Ref<Node> target, guide, shine;
    Ref<Component> trigger, canvas;
    Ref<Component> page;  // that was open
  };

  std::vector<Tutorial*> sceneTutorials() const;
  Ref<Node> targetOf(const Tutorial& step) const;
  bool liesUnderPopup() const;
  Routine showTutorial(Ref<Tutorial> step, Action done, bool isAcceptor, std::string gameId);
  void coverScreen();
  void takeOff(const Shown& gone);
  void postpone(std::vector<Shown>::iterator step);
  void lift(Shown& shown);
  void report(const Tutorial& step, bool isAcceptor, const std::string& gameId) const;
  bool forced() const;

  std::vector<Shown> shown_;
  std::vector<std::string> waiting_;  // steps whose target isn't there yet
  Ref<Node> cover_;
  Ref<Tutorial> currTutorial_;
  bool hasActiveTutorial_ = false;
};

}  // namespace velmora
