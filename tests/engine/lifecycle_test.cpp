/*
 * Checks the order of a component's callbacks and how long a destroyed one can still be reached.
 * Teller writes its name and one letter per callback into the shared string told, which the tests
 * compare, so a missing, doubled or misplaced call shows. The tests on destruction hold a Ref or
 * an Action past destroy(): until a frame has passed, or while a pinned Action holds it, the
 * object still answers.
 */
#include <string>

#include "engine/describe.h"
#include "stage_fixture.h"

namespace velmora {
namespace {

std::string told;

struct Teller : Component {
  std::string as;
  Ref<Node> other;
  Event<> click;
  int presses = 0;
  void created() override { told += as + "c "; }
  void enabled() override { told += as + "e "; }
  void started() override { told += as + "s "; }
  void update() override { told += as + "u "; }
  void disabled() override { told += as + "d "; }
  void destroyed() override { told += as + "x "; }
  void press() { ++presses; }
  static void describe(Describe& t) {
    t.members<&Teller::as>().optional<&Teller::other>().handlers<&Teller::press>().events<&Teller::click>();
  }
};

struct Lifecycle : StageTest {
  Lifecycle() { told.clear(); }
  // The names are set while the tree is detached. Its callbacks run when root.add() takes it in,
  // so the letters carry them.
  std::unique_ptr<Node> pair() {
    auto parent = std::make_unique<Node>("parent");
    parent->add<Teller>().as = "p";
    parent->add("child").add<Teller>().as = "k";
    return parent;
  }
};

TEST_F(Lifecycle, CreatesAllThenEnablesAllThenStartsBeforeTheFirstFrame) {
  Node& parent = root.add(pair());
  EXPECT_EQ(told, "pc kc pe ke ");
  frame();
  EXPECT_EQ(told, "pc kc pe ke ps ks pu ku ");
  told.clear();
  parent.setActive(false);
  parent.setActive(true);
  EXPECT_EQ(told, "pd kd pe ke ");
  told.clear();
  parent.destroy();
  EXPECT_EQ(told, "pd kd px kx ");
}

TEST_F(Lifecycle, StartsWhatAFrameBringsToLifeBeforeItIsDrawn) {
  auto& first = root.add("first").add<Teller>();
  Tween::moveX(first.node(), 10, 0.05f).then({&first, [](Teller& t) {
                                                t.node().add("new").add<Teller>().as = "n";
                                              }});
  frame();
  told.clear();
  // The first Teller has no name, so its update is a bare "u ". The new one is named after add()
  // has already told "c " and "e ", so only its start reads "ns ". Its first update waits for a
  // later frame.
  stage.frame(0.1f);
  EXPECT_EQ(told, "u c e ns ");
}

TEST_F(Lifecycle, AnInactiveObjectHearsNothingUntilItIsShown) {
  auto tree = pair();
  tree->child(0)->setActive(false);
  Node& parent = root.add(std::move(tree));
  frame();
  EXPECT_EQ(told, "pc pe ps pu ");
  told.clear();
  parent.child(0)->setActive(true);
  EXPECT_EQ(told, "kc ke ");
}

TEST_F(Lifecycle, DestroyedChildrenCountForNothingAtOnce) {
  root.add("old");
  Ref<Node> old = root.child(0);
  root.destroyChildren();
  root.add("new");
  EXPECT_FALSE(old);
  EXPECT_EQ(root.childCount(), 1u);
  frame();
  EXPECT_THROW(old->name.size(), DeadReference);
}

TEST_F(Lifecycle, ADestroyedButtonFinishesItsOwnClick) {
  Node& cell = root.add("cell");
  auto& teller = cell.add<Teller>();
  teller.as = "b";
  // The handler destroys its own owner and runs on. Assigning to told overwrites what disabled()
  // and destroyed() wrote inside destroy().
  teller.click = {&teller, [](Teller& t) {
                    t.node().destroy();
                    t.press();
                    told = t.node().parent()->name;  // the link upwards stays
                  }};
  Ref<Teller> ref = &teller;
  teller.click();
  EXPECT_FALSE(ref);
  EXPECT_EQ(ref->presses, 1);
  EXPECT_EQ(told, "Test");
}

TEST_F(Lifecycle, APinnedReplyReachesAScreenThatIsGone) {
  auto& teller = root.add("screen").add<Teller>();
  Ref<Teller> ref = &teller;
  Action dropped = {&teller, &Teller::press};
  // Only the pinned action keeps the destroyed Teller alive over the three frames. Emptying it
  // lets go, and a frame later the Ref throws.
  Action reply = dropped.pinned();
  teller.node().destroy();
  frame(0.1f, 3);
  dropped();
  EXPECT_EQ(ref->presses, 0);
  reply();
  EXPECT_EQ(ref->presses, 1);
  reply = {};
  frame();
  EXPECT_THROW(ref->press(), DeadReference);
}

TEST_F(Lifecycle, AReplyToAScreenThatIsGoneMayAskAgain) {
  auto& teller = root.add("screen").add<Teller>();
  Ref<Teller> ref = &teller;
  Action second;
  // The second pin is taken when the first is all that holds the Teller, and must keep it alive
  // alone once first is emptied.
  Action first =
      Action(&teller, [next = &second](Teller& t) { *next = Action(&t, &Teller::press).pinned(); }).pinned();
  teller.node().destroy();
  first();
  first = {};
  frame(0.1f, 3);
  second();
  EXPECT_EQ(ref->presses, 1);
}

TEST_F(Lifecycle, ItsEndIsToldOnceAlsoWhenAParentsEndBringsIt) {
  struct Owner : Component {
    void destroyed() override { node().destroyChildren(); }
  };
  auto tree = pair();
  tree->add<Owner>();
  root.add(std::move(tree));
  told.clear();
  // Owner destroys the children from its own destroyed() while the parent's end already covers
  // them; "kx " must still come once.
  root.child(0)->destroy();
  EXPECT_EQ(told, "pd kd px kx ");
}

TEST_F(Lifecycle, ACopysInnerReferencesAndHandlersPointIntoTheCopy) {
  Node original("card");
  auto& teller = original.add<Teller>();
  Node& inner = original.add("inner");
  teller.other = inner;
  Node& copy = root.add(original.clone());
  EXPECT_EQ(copy.name, "card");
  EXPECT_EQ(copy.get<Teller>()->other.get(), copy.child(0));
  Node& outside = root.add("outside");
  teller.other = outside;
  EXPECT_EQ(root.add(original.clone()).get<Teller>()->other.get(), &outside);
}

TEST_F(Lifecycle, AnErrorEndsOneCallbackOnly) {
  struct Faulty : Component {
    Ref<Node> never;
    void enabled() override { never->setActive(false); }
  };
  root.add("faulty").add<Faulty>();
  // The name is set after add(), too late for the callbacks, so the search below is for a bare "e
  // ".
  root.add("well").add<Teller>().as = "w";
  EXPECT_NE(told.find("e "), std::string::npos);
}

TEST_F(Lifecycle, MirrorsTheScreenInPlaces) {
  Node& panel = root.add("panel");
  panel.setAnchors({0, 0}, {0, 0});
  panel.setPivot({0, 0});
  panel.setSizeDelta({200, 100});
  panel.setPosition({50, 20});
  Node& corner = panel.add("corner");
  corner.setAnchors({1, 1}, {1, 1});
  corner.setPivot({1, 1});
  corner.setSizeDelta({10, 10});
  root.setAnchors({0, 0}, {1, 1});
  root.setPivot({0, 0});
  root.setSizeDelta({0, 0});
  // The corner sits at 50 + 200 and 20 + 100. Screen rectangles count from the top, so its upper
  // edge is at 1920 - 120 = 1800 and its left one at 250 - 10 = 240.
  EXPECT_EQ(corner.worldPosition(), (Vec2{250, 120}));
  EXPECT_EQ(corner.screenRect(), (Rect{240, 1800, 10, 10}));
  corner.setWorldPosition({100, 100});
  EXPECT_EQ(corner.position(), (Vec2{-150, -20}));
}

}  // namespace
}  // namespace velmora
