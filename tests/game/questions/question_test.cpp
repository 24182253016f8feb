/*
 * Runs the clock of a question in the foreground and in the background, and checks that a long
 * question leaves room for that clock. The clock is started with a listener that notes each end,
 * together with whether it came while the player was away. Time passes in two ways: player.step()
 * runs the game, while leaveFor() pauses it and moves the clock on.
 */
#include "core/clock.h"
#include "features/questions/question_card.h"
#include "features/questions/question_choices_panel.h"
#include "support/template_pictures.h"
#include "support/ui_fixture.h"

using namespace velmora;

namespace {

// A question as every kind of game shows it, without one behind it.
struct Questions : UiTest {
  Node& question = instantiate("question", scene);
  QuestionChoicesPanel& panel = *question.inChildren<QuestionChoicesPanel>();
  QuestionTimer& clock = *panel.timer;
  std::vector<bool> ends;  // whether the time has run out in the background

  // Adds a new listener on each call, but they all write to the same vector, so a second end
  // reported by an earlier listener would show up there too.
  void run() {
    struct Listener : Component {
      std::vector<bool>* ends;
    };
    auto& listener = scene.add<Listener>();
    listener.ends = &ends;
    clock.Start(0, {&listener, [](Listener& self, bool away) { self.ends->push_back(away); }});
  }
  // The time is moved on between pausing and resuming, so the timer has to catch up with it on
  // return.
  void leaveFor(double seconds) {
    Stage::get().pause(true);
    Clock::advance(seconds);
    Stage::get().pause(false);
  }
};

}  // namespace

TEST_F(Questions, OneClockCanRunOverAWholeGame) {
  clock.Show(90, 120);
  run();
  player.step(2.5);
  EXPECT_NEAR(clock.secondsLeft(), 87.5, 0.05);
  panel.HideChoicePanel(0, {});  // between two questions it stands
  player.step(10);
  EXPECT_NEAR(clock.secondsLeft(), 87.5, 0.05);

  panel.ShowChoicePanel();
  run();
  player.step(1);
  leaveFor(3);
  // 87.5 seconds were left when it stopped. One second played and three away make 83.5.
  EXPECT_NEAR(clock.secondsLeft(), 83.5, 0.05);
  player.step(83.4);
  EXPECT_TRUE(ends.empty());
  player.step(0.2);
  player.step(5);
  // After 83.4 seconds a tenth is left, and 0.2 more end it. The five seconds after that must not
  // report a second end.
  EXPECT_EQ(ends, std::vector{false});
}

TEST_F(Questions, TheClockRunsOutInTheBackgroundToo) {
  clock.Show(8, 15);
  run();
  player.step(1);
  leaveFor(20);
  EXPECT_EQ(ends, std::vector{true});
  // Seven seconds were left and twenty went by, but the clock stops at 0 and doesn't go below.
  EXPECT_EQ(clock.secondsLeft(), 0);
}

namespace {
struct QuestionPictures : TemplatePictures {};
}  // namespace

TEST_P(QuestionPictures, CardsComeInAboveTheClock) {
  Node& screen = instantiate("round", page);
  for (const char* other : {"Invitation", "Time Over"}) screen.child(other)->setActive(false);
  auto& card = *screen.inChildren<QuestionCard>();
  auto& panel = *screen.inChildren<QuestionChoicesPanel>();
  const std::string sentence = text("Tutorial0_Text") + " ";
  card.Setup(
      {.question = sentence + sentence + sentence, .writer = "MohammedAlMutawa", .category = sentence});
  // Three choices are given, so the fourth button has to be hidden.
  panel.Setup({sentence + sentence, "MohammedAlMutawa", "1789"}, 0, {});
  card.ShowQuestion(false, {});
  player.step(1);
  picture("question");
  EXPECT_FALSE(player.sees("Choice 4"));
  // Measured once the card has come in. Screen y grows downwards, so the card's bottom must not
  // lie below the top of the timer.
  const Rect shown = card.node().screenRect();
  EXPECT_GE(shown.y, 0);
  EXPECT_LE(shown.bottom(), panel.timer->node().screenRect().y);
}

IN_EVERY_LANGUAGE(QuestionPictures);
