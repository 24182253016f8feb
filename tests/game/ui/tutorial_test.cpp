/*
 * Plays tutorial steps as a player meets them: candidates go to the manager, a little time passes,
 * and the tests look for the bubble's text and count the taps that reach the buttons. A step
 * points at a button by its node name and is passed once the player has tapped. Progress lies in a
 * file under a temporary home, so the home is set before the progress is cleared. The lock on
 * going back and on shaking is shared through the navigator, so a forced step has to release it
 * however it ends.
 */
#include "core/files.h"
#include "core/json.h"
#include "engine/controls/button.h"
#include "support/ui_fixture.h"
#include "temporary_folder.h"
#include "ui/guide_view.h"
#include "ui/tutorial_manager.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {
namespace {

// A page with two buttons and three steps: the second waits for the first, the third locks everything else.
struct Tutorials : UiTest {
  TemporaryFolder folder;
  Node& page = fill(scene.add("Page"));
  TutorialManager& manager = page.add<TutorialManager>();
  int taps = 0;

  Tutorials() {
    Files::setHome(folder.path());
    TutorialProgressFile::SetAll(false);
    page.add<Image>();
    manager.guideView = SceneFile::shared("guide");
    button("Play", {0, 300});
    button("Back Button", {300, -300});
    step("0", "Play");
    step("1", "Play").dependentToId = "0";
    step("2", "Play").isForce = true;
    step("17", "Back Button");
  }
  // The home is static but the folder belongs to the fixture, so it is reset here, before the
  // members are destroyed.
  ~Tutorials() override { Files::setHome(""); }

  void button(const char* name, Vec2 at) {
    Node& made = page.add(name);
    made.setPosition(at);
    made.setSizeDelta({300, 120});
    made.add<Image>();
    // Both buttons raise the same counter, so a tap that reaches the wrong one shows as well.
    made.add<Button>().click.add([count = &taps] { ++*count; });
    manager.sceneTutorialObjects.push_back(made);
  }
  // The step is a component of the page itself, and the caller can still change it through the
  // reference. Its key, Tutorial0_Text for id 0, is the very text that explains() looks for.
  Tutorial& step(const char* id, const char* target) {
    auto& made = page.add<Tutorial>();
    made.id = id;
    made.tutorialObjectName = target;
    made.descriptionKey = std::string("Tutorial") + id + "_Text";
    return made;
  }
  void offer(std::initializer_list<const char*> ids) {
    TutorialManager::Candidates candidates;
    for (const char* id : ids) candidates.push_back({id, {}});
    manager.SelectTutorial(candidates);
    player.step(0.1);
  }
  bool explains(const char* id) { return player.sees(std::string("Tutorial") + id + "_Text"); }
};

// An id unknown to the page is passed over, so 5 gives way to 0. A known step that still waits for
// another ends the choice instead: with 1 in front, 0 is not shown either.
TEST_F(Tutorials, EachStepComesOnceAndInItsTurn) {
  offer({"1", "0"});
  EXPECT_FALSE(explains("1"));  // it waits for another, and nothing comes in its place
  EXPECT_FALSE(explains("0"));
  offer({"5", "0", "1"});  // of another page, and one too many
  EXPECT_TRUE(explains("0"));
  // Offered again while it is still open, the step must nevertheless close at a single tap.
  offer({"0"});
  player.tapAt({100, 1800});  // anywhere
  EXPECT_FALSE(explains("0"));
  EXPECT_TRUE(TutorialManager::PassedTut("0"));
  offer({"0", "1"});
  EXPECT_TRUE(explains("1"));
  player.tap("Play");
  EXPECT_FALSE(explains("1"));
  EXPECT_EQ(taps, 1);
  offer({"0", "1"});
  EXPECT_FALSE(explains("1"));
  TutorialManager::ResetTutorial("1");
  offer({"0", "1"});
  EXPECT_TRUE(explains("1"));
}

TEST_F(Tutorials, AForcedStepLocksAllButItsTarget) {
  SceneNavigator::OpenSubState(manager);
  EXPECT_TRUE(SceneNavigator::IsShakeAllowed());
  offer({"2"});
  EXPECT_FALSE(SceneNavigator::IsShakeAllowed());
  // The middle of the Back Button: 540 + 300 across and 960 + 300 down, as y grows downwards on
  // the screen but upwards in node positions.
  player.tapAt({840, 1260});
  SceneNavigator::Back();
  EXPECT_TRUE(explains("2"));
  EXPECT_EQ(taps, 0);
  player.tap("Play");
  EXPECT_FALSE(explains("2"));
  EXPECT_EQ(taps, 1);
  EXPECT_FALSE(SceneNavigator::IsBackLocked());
  EXPECT_TRUE(SceneNavigator::IsShakeAllowed());
}

TEST_F(Tutorials, AStepLeavesTheLockOfASearchInPlace) {
  // This lock belongs to the page's image. Neither an ordinary step nor a forced one may release
  // it when it ends.
  SceneNavigator::LockBack(page.need<Image>());
  for (const char* id : {"0", "2"}) {
    offer({id});
    EXPECT_TRUE(explains(id));
    player.tap("Play");
    EXPECT_TRUE(SceneNavigator::IsBackLocked());
  }
}

// News may come at any time: a popup over a forced step can always be answered, and the step goes on.
TEST_F(Tutorials, APopupOverAForcedStepCloses) {
  SceneNavigator::OpenSubState(manager);
  offer({"2"});
  openPopup()->Setup({.title = "News", .buttons = {"OK"}});
  player.step(0.2);
  player.tap("OK");
  player.step(0.2);
  EXPECT_FALSE(player.sees("News"));
  // The popup's closing must not take the step's lock with it, or Back would leave the page here.
  SceneNavigator::Back();
  EXPECT_TRUE(explains("2"));
  player.tap("Play");
  EXPECT_EQ(taps, 1);
}

TEST_F(Tutorials, TheLockGoesWithThePage) {
  offer({"2"});
  EXPECT_TRUE(SceneNavigator::IsBackLocked());
  page.setActive(false);
  EXPECT_FALSE(SceneNavigator::IsBackLocked());
  page.setActive(true);
  // Hiding the page ended the step, so it takes a new offer to bring it and its lock back.
  EXPECT_FALSE(explains("2"));
  offer({"2"});
  EXPECT_TRUE(SceneNavigator::IsBackLocked());
  page.destroy();
  EXPECT_FALSE(SceneNavigator::IsBackLocked());
}

TEST_F(Tutorials, AStepWaitsForItsTarget) {
  // A step with a hidden target stays chosen: it appears once the button does, without a second
  // offer.
  page.child("Play")->setActive(false);
  offer({"0"});
  EXPECT_FALSE(explains("0"));
  page.child("Play")->setActive(true);
  player.step(0.1);
  EXPECT_TRUE(explains("0"));
}

TEST_F(Tutorials, AStepOfAHiddenPageIsOfferedAgainWhenThatComes) {
  page.setActive(false);
  offer({"0"});
  page.setActive(true);
  offer({"0"});
  EXPECT_TRUE(explains("0"));
}

TEST_F(Tutorials, AStepThatComesWithItsPageIsSeenWhereThePageRests) {
  struct Greeter : Component {
    // Offers the step at the moment the page is shown, before the page has come to rest.
    void enabled() override { node().need<TutorialManager>().SelectTutorial({{"0", {}}}); }
  };
  auto bubble = [] { return Stage::get().find<GuideView>()->node().screenRect(); };
  offer({"0"});
  const Rect resting = bubble();
  player.tapAt({100, 1800});
  TutorialManager::ResetTutorial("0");

  SceneNavigator::OpenSubState(manager);
  SceneNavigator::OpenSubState(fill(scene.add("Other")).add<Image>());
  player.step(0.5);
  page.add<Greeter>();
  SceneNavigator::Back();
  player.step(0.5);
  // bubble() follows the pointer it finds, so the test has to stop here if no bubble is there.
  ASSERT_TRUE(explains("0"));
  EXPECT_EQ(bubble(), resting);
}

TEST_F(Tutorials, AStepGoesWithItsTargetAndComesAgain) {
  offer({"2"});
  // The step ends without being passed: its lock goes, the other button works, and a later offer
  // shows it again.
  page.child("Play")->setActive(false);
  player.step(0.1);
  EXPECT_FALSE(SceneNavigator::IsBackLocked());
  player.tap("Back Button");
  EXPECT_EQ(taps, 1);
  page.child("Play")->setActive(true);
  offer({"2"});
  EXPECT_TRUE(explains("2"));
}

TEST_F(Tutorials, TheBubbleOfALongListIsOnTheScreen) {
  // The target is now taller than the screen, so a bubble placed at its edge could lie outside.
  page.child("Play")->setHeight(3000);
  step("3", "Play").guideDirection = GuideDirection::Down;
  for (const char* id : {"0", "3"}) {
    offer({id});
    const Rect bubble = Stage::get().find<GuideView>()->guideBkg->screenRect();
    EXPECT_TRUE(bubble.y >= 0 && bubble.bottom() <= kScreen.y) << id << " " << bubble.y;
    player.tapAt({100, 1800});
  }
}

TEST_F(Tutorials, TwoStepsAtOnceLeaveNothingBehind) {
  const size_t parts = page.childCount();
  offer({"0"});
  offer({"17"});
  EXPECT_TRUE(explains("0") && explains("17"));
  // The second step is completed from the callback of the first, so the manager must bear being
  // called again from there.
  manager.TutorialCompleted("0", {&manager, [](TutorialManager& m) { m.TutorialCompleted("17"); }});
  player.step();
  EXPECT_FALSE(explains("0") || explains("17"));
  EXPECT_EQ(page.childCount(), parts);
  EXPECT_EQ(page.allInChildren<Canvas>().size(), 0u);
}

TEST_F(Tutorials, TheStepOfTheBackButtonGoesBackOnce) {
  Node& other = fill(scene.add("Other"));
  SceneNavigator::OpenSubState(other.add<Image>());
  SceneNavigator::OpenSubState(manager);
  player.step(0.5);
  // This replaces the counting handler. The tap ends the step and also runs Back, and the two
  // together may leave just one state, or Other would be passed by.
  page.child("Back Button")->get<Button>()->click = {SceneNavigator::Back};
  offer({"17"});
  player.tap("Back Button");
  player.step(0.5);
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Other");
}

TEST_F(Tutorials, ADamagedProgressFileStartsAnew) {
  // The text breaks off inside a value, so nothing of it counts, not even the entry for 0.
  Files::write(Files::dataFolder() + "/Tutorials.json", "{\"0\": tr");
  TutorialProgressFile::Set("3", true);
  EXPECT_TRUE(TutorialManager::PassedTut("3"));
  EXPECT_FALSE(TutorialManager::PassedTut("0"));
  // One step was set, yet the file holds 22 entries: it is written out whole and can be parsed
  // again.
  EXPECT_EQ(Json::parse(*Files::read(Files::dataFolder() + "/Tutorials.json"))->size(), 22u);
}

}  // namespace
}  // namespace velmora
