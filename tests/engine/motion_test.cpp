/*
 * Checks tweens, which move a node's properties over time, and routines, which are coroutines run
 * by a component. Both advance only with frame(), whose arguments are the seconds of a frame and
 * the number of frames. A tween spends its first frame on beginning, so the tests allow one more
 * than its length needs. Ends are counted in done, and Walker writes its progress into way.
 */
#include "stage_fixture.h"

namespace velmora {
namespace {

struct Motion : StageTest {
  Node& a = root.add("a");
  int done = 0;
  Action count() {
    return [this_ = &done] { ++*this_; };
  }
};

TEST_F(Motion, TheLaterOfTwoTweensOnOnePropertyWins) {
  Tween::moveY(a, -100, 0.5f);
  Tween::moveY(a, 100, 0.5f);
  frame();
  for (int i = 0; i < 5; ++i) {
    frame();
    EXPECT_GT(a.position().y, 0);
  }
  EXPECT_EQ(a.position().y, 100);
}

TEST_F(Motion, AnEndMayDestroyItsTargetAndKillItsOwnId) {
  // Both tweens carry the same id. The first one's end kills them both, itself included, while its
  // callback is still running, and the destroyed node must stay reachable for the line after. The
  // second never gets to count.
  Tween::moveY(a, 10, 0.1f).named("id").then([n = Ref<Node>(a)] {
    n->destroy();
    Tweens::kill("id");
    n->setActive(false);
  });
  Tween::moveX(a, 10, 5).named("id").then(count());
  frame(0.1f, 3);
  EXPECT_FALSE(Tweens::running("id"));
  EXPECT_EQ(done, 0);
}

TEST_F(Motion, AnIdIsFreeAtOnceWhenItsTargetDies) {
  Tween::scale(a, {2, 2}, 5).named("StateTransition").then(count());
  frame();
  EXPECT_TRUE(Tweens::running("StateTransition"));
  a.destroy();
  EXPECT_FALSE(Tweens::running("StateTransition"));
  frame(10);
  EXPECT_EQ(done, 0);
}

TEST_F(Motion, RunsWhileItsTargetIsHidden) {
  a.setActive(false);
  Tween::moveX(a, 40, 0.2f).then(count());
  frame(0.1f, 4);
  EXPECT_EQ(a.position().x, 40);
  EXPECT_EQ(done, 1);
}

TEST_F(Motion, ZeroSecondsWriteAtOnceAndEndInTheNextFrame) {
  Tween::scale(a, {0, 0}, 0).then(count());
  EXPECT_EQ(a.scale(), (Vec2{0, 0}));
  Tween::scale(a, {1, 1}, 0.2f).ease(Ease::Linear);
  EXPECT_EQ(done, 0);
  // The first frame tells the end of the zero-second tween, though a later one has taken over the
  // scale. That later one begins at 0 and has run 0.1 of its 0.2 seconds, hence 0.5.
  frame(0.1f, 2);
  EXPECT_EQ(done, 1);
  EXPECT_NEAR(a.scale().x, 0.5f, 1e-4);
}

TEST_F(Motion, CompletesInsideTheCallAndKillsWithoutAWord) {
  Tween::moveX(a, 40, 5).named("one").then(count());
  Tweens::complete("one");
  EXPECT_EQ(a.position().x, 40);
  EXPECT_EQ(done, 1);
  Tween::moveX(a, 80, 5).named("two").then(count());
  frame(0.1f, 2);
  Tweens::kill("two");
  EXPECT_LT(a.position().x, 80);
  EXPECT_EQ(done, 1);
  Tween::turnPlain(a, 360, 1).loop(-1, Loop::Add);
  Tweens::completeAll();  // an endless one must not hang
  EXPECT_FALSE(Tweens::runningOn(a));
}

TEST_F(Motion, PulsesForthAndBackThroughASequence) {
  Tween::inOrder({Tween::scale(a, {0.9f, 0.9f}, 1).ease(Ease::Linear),
                  Tween::scale(a, {1.1f, 1.1f}, 1).ease(Ease::Linear)})
      .loop(-1, Loop::Yoyo);
  // From 1 to 0.9 takes one second and on to 1.1 another. Yoyo then runs the whole sequence
  // backwards, to 0.9 and to 1.0, instead of jumping to the start.
  frame(0.5f, 3);  // one frame to begin
  EXPECT_NEAR(a.scale().x, 0.9f, 1e-4);
  frame(0.5f, 2);
  EXPECT_NEAR(a.scale().x, 1.1f, 1e-4);
  frame(0.5f, 2);
  EXPECT_NEAR(a.scale().x, 0.9f, 1e-4);
  frame(0.5f, 2);
  EXPECT_NEAR(a.scale().x, 1.0f, 1e-4);
}

struct Walker : Component {
  std::string way;
  bool open = false;
  Routine steps(int count) {
    for (int i = 0; i < count; ++i) {
      way += std::to_string(i);
      co_await seconds(1);
    }
    way += "!";
  }
  Routine gate() {
    co_await until([this] { return open; });
    way += "open";
  }
  // The name is taken by value because the coroutine reads it after the caller's temporary is
  // gone.
  Routine measure(std::string name) {
    co_await endOfFrame();
    way += name;
  }
  Routine fails() {
    co_await nextFrame();
    throw std::runtime_error("on purpose");
  }
};

struct Running : StageTest {
  Walker& walker = root.add("walker").add<Walker>();
};

TEST_F(Running, RunsToItsFirstWaitAtOnceAndStandsStillWhilePaused) {
  walker.start(walker.steps(2));
  EXPECT_EQ(walker.way, "0");
  stage.pause(true);
  frame(5);
  EXPECT_EQ(walker.way, "0");
  stage.pause(false);
  frame(0.5f, 2);
  EXPECT_EQ(walker.way, "01");
  frame(1);
  EXPECT_EQ(walker.way, "01!");
}

TEST_F(Running, AStoppedOneGoesOnWhereItWas) {
  auto routine = walker.start(walker.steps(3));
  walker.stopRoutines();
  frame(5, 2);
  EXPECT_EQ(walker.way, "0");
  // Going on skips the rest of the wait and keeps the loop's counter, so 1 follows within the
  // call, without a frame.
  walker.start(routine);
  EXPECT_EQ(walker.way, "01");
}

TEST_F(Running, EndsWithItsOwnersLife) {
  walker.start(walker.steps(9));
  walker.node().setActive(false);
  walker.node().setActive(true);
  frame(5, 3);
  EXPECT_EQ(walker.way, "0");
  walker.node().setActive(false);
  // An inactive owner runs nothing, not even up to the first wait, or way would read "00".
  walker.start(walker.steps(9));
  EXPECT_EQ(walker.way, "0");
}

TEST_F(Running, WaitsForConditionsAndForTheFramesEndInOrder) {
  walker.start(walker.gate());
  walker.start(walker.measure("a"));
  walker.start(walker.measure("b"));
  frame();
  EXPECT_EQ(walker.way, "ab");
  walker.open = true;
  frame();
  EXPECT_EQ(walker.way, "abopen");
}

TEST_F(Running, OneThatThrowsEndsAlone) {
  auto bad = walker.start(walker.fails());
  walker.start(walker.steps(1));
  frame(1, 2);
  EXPECT_FALSE(bad.running());
  EXPECT_EQ(walker.way, "0!");
}

}  // namespace
}  // namespace velmora
