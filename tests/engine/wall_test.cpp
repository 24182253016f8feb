/*
 * Lets a component throw from a click, a tween, a routine and its update, and checks that the wall
 * catches each one and logs the path to the component at fault. The second test checks which
 * owners are told when a reply fails.
 */
#include "engine/wall.h"

#include <stdexcept>

#include "core/log.h"
#include "engine/controls/button.h"
#include "stage_fixture.h"

namespace velmora {
namespace {

struct Faulty : Component {
  // Static, so it outlives the test and has to be switched off in the destructor of Walls.
  static inline bool onUpdate;
  void update() override {
    if (onUpdate) fail();
  }
  void fail() { throw std::runtime_error("broken"); }
  Routine failLater() {
    // Puts the throw into a later frame, so that it comes out of the running routine and not out
    // of start().
    co_await nextFrame();
    fail();
  }
};

struct Walls : StageTest {
  std::vector<std::string> log;
  Faulty& faulty = root.add("page").add<Faulty>();

  Walls() {
    Log::listen([this](LogKind, const std::string& text) { log.push_back(text); }, "walls");
  }
  ~Walls() override {
    // The listener holds a pointer to this test, so it must go before the log does.
    Log::listen({}, "walls");
    Faulty::onUpdate = false;
  }
};

TEST_F(Walls, SayWhatRanInWhichComponentOfWhichNode) {
  Node& card = root.add("card");
  auto& button = card.add<Button>();
  button.click = {&faulty, &Faulty::fail};
  Wall::around("touch", &button, [&] { button.click(); });
  Tween::moveX(card, 10, 0.05f).then({&faulty, &Faulty::fail});
  faulty.start(faulty.failLater());
  frame(0.1f, 2);
  // Switched on for a single frame, so that the log gets exactly one line from update().
  Faulty::onUpdate = true;
  frame();
  EXPECT_EQ(log,
            (std::vector<std::string>{
                "touch of Button 'card' > event > Faulty 'page': broken", "routine of Faulty 'page': broken",
                "tween of 'card' > tween done > Faulty 'page': broken", "update of Faulty 'page': broken"}));
}

TEST_F(Walls, KnowWhoWaitedForAReplyThatFailedHalfWay) {
  static Wall::Owners told;
  Wall::afterFailedReply = [](const Wall::Owners& owners) { told = owners; };
  auto& other = root.add("other").add<Faulty>();
  const Action broken = {&other, &Faulty::fail};
  const Action caught = {&other, [broken](Faulty&) {
                           try {
                             broken();
                           } catch (const std::exception&) {
                           }
                         }};
  const Action reply = {&faulty, [](Faulty& page) { page.fail(); }};
  Wall::aroundReply("reply", [&] {
    // This failure is handled inside the action, so 'other' must not be among the owners told.
    caught();
    // The copy of the action is gone once the exception has left the lambda, yet its owner must
    // still be known.
    [reply] { reply(); }();
  });
  Wall::afterFailedReply = nullptr;
  EXPECT_EQ(told, Wall::Owners{&faulty});
  told.clear();
}

}  // namespace
}  // namespace velmora
