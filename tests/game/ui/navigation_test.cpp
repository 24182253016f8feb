/*
 * Drives SceneNavigator through pages, tabs, copies and popups, and checks that its stack and the
 * screen agree. Most moves are short words such as sub:A, which Navigation::move turns into calls;
 * stack() then reads the navigator's entries and seen() the active pages of the tree. One test
 * runs a table of ways at three paces, another runs random ways and takes the expected screen from
 * promised(). The rest look at single rules, such as the direction of slides, back actions, quick
 * taps and late replies. The navigator's stack is static.
 */
#include <algorithm>
#include <sstream>

#include "core/log.h"
#include "engine/controls/button.h"
#include "random_numbers.h"
#include "support/ui_fixture.h"

namespace velmora {
namespace {

// Marks a node as a page, so that the searches through the tree find it.
struct Page : Component {};

struct Way {
  // Words for Navigation::move, separated by spaces and carried out from left to right, starting
  // at Home.
  const char* moves;
  const char* stack;  // afterwards, the top first
  const char* seen;   // in the order of the tree
};

// Pages of every kind. A page named "Copy" has a first view of its own inside it.
struct Navigation : UiTest {
  std::vector<std::string> returned;  // pages whose back action ran

  Navigation() {
    // The order matters: seen() lists pages as they lie in the tree, so Home comes before Box and
    // copies added later come last.
    for (const char* name : {"Home", "A", "B", "Shop", "Clan", "Round", "Box", "View"})
      page(scene, name).node().setActive(false);
    // Never active, so the pages in here don't count as seen. They are only the models for copies.
    Node& templates = scene.add("Templates");
    templates.setActive(false);
    page(page(templates, "Copy").node(), "Inner").node().setActive(false);
    page(templates, "Ask");
    // The bottom of the stack, to which BackTo("main") returns. Its order 2 lies between the tabs,
    // which get 1 or 3.
    SceneNavigator::OpenSubState(
        named("Home"), {.isDefaultView = true, .jumpKey = "main", .onBackAction = note("Home"), .order = 2});
  }
  static Page& page(Node& parent, const char* name) { return fill(parent.add(name)).add<Page>(); }
  // The action runs when one comes back to the page, not when the page is left; a popup's action
  // runs as the popup closes.
  Action note(const std::string& name) {
    return [this, name] { returned.push_back(name); };
  }
  // Looks inside the top page first, which is how Inner is found in the open copy and not in the
  // template. Otherwise the whole scene is searched, and a page directly under Templates is taken
  // only if no other was found: Ask means the open copy if there is one. The stack must not be
  // empty, and a page of that name must exist.
  Page& named(const std::string& name) {
    const auto& top = SceneNavigator::navigationStack.front();
    if (Node* inner = top.component ? top.component->node().child(name) : nullptr) return inner->need<Page>();
    Page* found = nullptr;
    for (auto* page : scene.allInChildren<Page>())
      if (page->node().name == name && (!found || page->node().parent()->name != "Templates")) found = page;
    return *found;
  }
  // The template itself, even while a copy of the same name is open.
  Page& original(const std::string& name) { return scene.child("Templates")->child(name)->need<Page>(); }

  // A word is a verb, or a verb and a name with a colon between them. Without a colon, and also
  // for "to:", the name is empty. An unknown verb does nothing.
  void move(const std::string& word) {
    const auto colon = word.find(':');
    const std::string verb = word.substr(0, colon), name = colon == word.npos ? "" : word.substr(colon + 1);
    if (verb == "sub")
      SceneNavigator::OpenSubState(named(name), {.jumpKey = name, .onBackAction = note(name)});
    if (verb == "main")
      SceneNavigator::OpenMainState(named(name), {.jumpKey = name, .onBackAction = note(name)});
    // All tabs share the key of Home, so they count as its neighbours, and opening one replaces
    // another: tab:Shop tab:Clan leaves Clan Home.
    if (verb == "tab")
      SceneNavigator::OpenJumpedState(named(name), {.jumpKey = "main", .order = name == "Shop" ? 3 : 1});
    if (verb == "frozen") SceneNavigator::OpenFrozenState(named(name));
    if (verb == "copy") SceneNavigator::OpenClonedState(original(name), scene, {.onBackAction = note(name)});
    // Skipped where a default view is already on top, so that none is laid over another.
    if (verb == "first" && !SceneNavigator::navigationStack[0].isDefaultView)
      SceneNavigator::OpenSubState(named(name), {.isDefaultView = true});
    if (verb == "popup") SceneNavigator::OpenPopup(named(name));
    if (verb == "ask") SceneNavigator::OpenClonedPopup(original("Ask"), scene);
    if (verb == "back") SceneNavigator::Back();
    if (verb == "to") SceneNavigator::BackTo(name);
    if (verb == "still") UiAnimations::KillAllTweens();
    if (verb == "lock") SceneNavigator::LockBack(*SceneNavigator::navigationStack[0].component);
    if (verb == "wait") player.step(0.3);
  }
  std::string stack() {
    std::string all;
    // Entries whose component no longer exists are left out.
    for (const auto& entry : SceneNavigator::navigationStack)
      if (entry.component) all += (all.empty() ? "" : " ") + entry.component->node().name;
    return all;
  }
  // What a person sees, all in its place and at its full size.
  std::string seen() {
    std::string all;
    // Besides listing the active pages this checks that each fills the screen and takes input, so
    // it fails during a slide. Call it only once the animations are over.
    for (auto* page : scene.allInChildren<Page>(false)) {
      all += (all.empty() ? "" : " ") + page->node().name;
      EXPECT_EQ(page->node().screenRect(), (Rect{0, 0, 1080, 1920})) << page->node().name;
      EXPECT_TRUE(Scenery::interactable(page->node())) << page->node().name;
    }
    return all;
  }
};

TEST_F(Navigation, TheStackAndTheScreenAgreeHoweverFastOneMoves) {
  // A default view belongs to the page beneath it: with Inner on Copy, one back leaves both and
  // ends at Home. A new page closes the popups over the old one, while a popup that is opened
  // again moves to the top: popup:Box ask popup:Box gives Box Ask Home. Back does not leave a
  // frozen or locked page, though it closes popups over it. BackTo with an unknown key closes the
  // popup but keeps the page.
  const Way ways[] = {
      {"back", "Home", "Home"},
      {"sub:A back", "Home", "Home"},
      {"sub:A sub:B back", "A Home", "A"},
      {"sub:A sub:A", "A Home", "A"},
      {"main:A main:B back back", "Home", "Home"},
      {"sub:A main:B back", "A Home", "A"},
      {"main:A sub:B back", "A Home", "A"},  // the page goes, though no default view lies below it
      {"copy:Copy", "Copy Home", "Copy"},
      {"copy:Copy back", "Home", "Home"},
      {"copy:Copy first:Inner", "Inner Copy Home", "Copy Inner"},
      {"copy:Copy first:Inner back", "Home", "Home"},
      {"copy:Copy first:Inner sub:A back", "Inner Copy Home", "Copy Inner"},
      {"copy:Copy first:Inner main:A back", "Inner Copy Home", "Copy Inner"},
      {"main:A first:B", "B A Home", "A B"},
      {"main:A first:B sub:Round", "Round B A Home", "Round"},
      {"main:A first:B sub:Round back", "B A Home", "A B"},
      {"main:A first:B sub:Round back back", "Home", "Home"},
      {"tab:Shop first:B copy:Copy wait to:main", "Home", "Home"},
      {"tab:Shop", "Shop Home", "Shop"},
      {"tab:Shop tab:Clan tab:Shop", "Shop Home", "Shop"},
      {"tab:Shop tab:Clan back", "Home", "Home"},
      {"tab:Shop sub:A tab:Shop", "Shop Home", "Shop"},
      {"tab:Shop copy:Copy first:Inner tab:Shop back", "Home", "Home"},
      {"copy:Copy tab:Shop", "Shop Home", "Shop"},
      {"copy:Copy first:Inner tab:Shop back", "Home", "Home"},
      {"tab:Shop sub:A back", "Shop Home", "Shop"},
      {"frozen:Round back", "Round Home", "Round"},
      {"frozen:Round ask back back", "Round Home", "Round"},
      {"frozen:Round wait to:main", "Home", "Home"},
      {"ask", "Ask Home", "Home Ask"},
      {"ask ask", "Ask Home", "Home Ask"},
      {"ask popup:Box back", "Ask Home", "Home Ask"},
      {"popup:Box ask back back", "Home", "Home"},
      {"popup:Box back popup:Box", "Box Home", "Home Box"},
      {"ask back ask", "Ask Home", "Home Ask"},
      {"popup:Box ask sub:A", "A Home", "A"},
      {"popup:Box ask popup:Box", "Box Ask Home", "Home Box Ask"},
      {"popup:Box ask popup:Box back", "Ask Home", "Home Ask"},
      {"sub:A ask back back", "Home", "Home"},
      {"sub:A copy:Copy sub:B wait to:A", "A Home", "A"},
      {"sub:A copy:Copy wait ask to:main", "Home", "Home"},
      {"tab:Shop wait to:main", "Home", "Home"},
      {"copy:Copy first:Inner ask wait to:", "Inner Copy Home", "Copy Inner"},
      {"wait to:main", "Home", "Home"},
      {"sub:A wait ask to:nowhere", "A Home", "A"},
      {"sub:A lock back", "A Home", "A"},
      {"sub:A lock ask back back", "A Home", "A"},  // only what lies over it can be left
      {"popup:Box lock ask back back", "Box Home", "Home Box"},
      {"sub:A lock sub:B back", "A Home", "A"},  // it counts only while it is seen
  };
  // With a pause of 0 s no animation gets on between two moves, 0.05 s catches a slide on its way,
  // and 0.3 s gives it more time. The result must be the same each time.
  for (const Way& way : ways)
    for (const double pause : {0.0, 0.05, 0.3}) {
      SCOPED_TRACE(std::string(way.moves) + ", every " + std::to_string(pause) + " s");
      std::istringstream words(way.moves);
      for (std::string word; words >> word;) {
        move(word);
        player.step(pause);
      }
      // Lets the last animation end, as seen() needs it.
      player.step(0.5);
      EXPECT_EQ(stack(), way.stack);
      EXPECT_EQ(seen(), way.seen);
      // A copy that was closed has to be gone, not just hidden. The template isn't found here,
      // because it is no direct child of the scene.
      EXPECT_EQ(scene.child("Copy") != nullptr, std::string(way.stack).find("Copy") != std::string::npos);
      // A lock stays with its page, so one left on A would hold up the next way that goes back
      // from there.
      for (auto* page : scene.allInChildren<Page>()) SceneNavigator::LockBack(*page, false);
      SceneNavigator::BackTo("main");
      player.step(0.5);
      // The next way relies on this start, so going on would only produce further failures.
      ASSERT_EQ(stack(), "Home");
    }
}

// The stack lists the top first and the screen follows the tree, so both are sorted before they
// are compared.
std::string sorted(std::vector<std::string> names) {
  std::ranges::sort(names);
  std::string all;
  for (const auto& name : names) all += (all.empty() ? "" : " ") + name;
  return all;
}

// What the stack says that a person should see: the top page, those over which it lies, and the popups on it.
std::string promised() {
  std::vector<std::string> names;
  // Goes down from the top and stops after the first page that is neither a popup nor a default
  // view, since it hides what lies below. Ask Inner Copy Home thus gives Ask, Inner and Copy, but
  // not Home.
  for (const auto& entry : SceneNavigator::navigationStack) {
    if (!entry.component) break;
    names.push_back(entry.component->node().name);
    const bool popup =
        entry.type == NavigationEntryType::Popup || entry.type == NavigationEntryType::ClonedPopup;
    if (!popup && !entry.isDefaultView) break;
  }
  return sorted(names);
}

TEST_F(Navigation, NoHurryBringsThemOutOfStep) {
  auto random = randomNumbers();
  // A number from 0 to limit - 1; the limit must not be 0.
  auto below = [&](size_t limit) { return std::uniform_int_distribution<size_t>(0, limit - 1)(random); };
  // A word that stands here several times is drawn more often: back has 4 chances in 18. A plus
  // joins two moves without a pause, since Inner can only be opened while its copy is on top.
  std::istringstream words(
      "back back back back sub:A sub:B main:A tab:Shop tab:Clan copy:Copy popup:Box ask frozen:Round to:main "
      "to:A "
      "main:A+first:View copy:Copy+first:Inner still");
  const std::vector<std::string> ways{std::istream_iterator<std::string>(words), {}};
  for (int game = 0; game < 2000; ++game) {
    std::string all;
    // 3 to 12 moves, each followed by a pause of 0 to 0.25 s.
    for (size_t i = 3 + below(10); i > 0; --i) {
      const std::string& way = ways[below(ways.size())];
      all += way + " ";
      const size_t plus = way.find('+');
      move(way.substr(0, plus));
      if (plus != way.npos) move(way.substr(plus + 1));
      player.step(0.05 * static_cast<double>(below(6)));
    }
    // Names the moves made, so that a failure can be repeated as a row of the table above.
    SCOPED_TRACE(all);
    player.step(0.5);
    std::istringstream shown(seen());
    ASSERT_EQ(sorted({std::istream_iterator<std::string>(shown), {}}), promised()) << stack();
    SceneNavigator::BackTo("main");
    player.step(0.5);
    ASSERT_EQ(stack(), "Home");
  }
}

TEST_F(Navigation, TabsSlideTheWayTheyLie) {
  // Reads the place shortly after the move, while the page still slides; the sign of x tells the
  // side it comes from. Then the slide may end, so that the next one starts from rest.
  auto placeOf = [&](const char* name) {
    player.step(0.05);
    const float x = named(name).node().localPosition().x;
    player.step(0.3);
    return x;
  };
  move("tab:Shop");
  EXPECT_GT(placeOf("Shop"), 0);
  // The default view gets order 0, the tab Shop beneath it has 3 and Clan has 1. Measured from
  // Shop, Clan comes from the left; measured from this view it would come from the right.
  SceneNavigator::OpenSubState(named("View"), {.isDefaultView = true, .order = 0});
  move("tab:Clan");
  EXPECT_LT(placeOf("Clan"), 0) << "not from the place of what the tab shows";
  move("back");
  EXPECT_GT(placeOf("Home"), 0);
}

TEST_F(Navigation, APageHearsEachReturnAndAPopupItsEnd) {
  move("sub:A");
  move("copy:Copy");
  move("back");
  SceneNavigator::OpenPopup(named("Box"), note("Box"));
  move("back");
  move("back");
  // Leaving the copy returns to A, closing the popup runs only the popup's own action, and leaving
  // A returns to Home.
  EXPECT_EQ(returned, (std::vector<std::string>{"A", "Box", "Home"}));
}

TEST_F(Navigation, ABackActionMayGoOnFromThere) {
  // What the action opens has to survive the closing that is still going on.
  SceneNavigator::OpenPopup(named("Box"), [this] { move("ask"); });
  move("back");
  player.step(0.5);
  EXPECT_EQ(stack(), "Ask Home");
  EXPECT_EQ(seen(), "Home Ask");
  move("back");
  move("sub:A");
  // Here one move leaves two things: the popup, and through its action also page A.
  SceneNavigator::OpenPopup(named("Box"), [] { SceneNavigator::Back(); });
  move("back");
  player.step(0.5);
  EXPECT_EQ(stack(), "Home");
  EXPECT_EQ(seen(), "Home");
}

TEST_F(Navigation, ASecondTapWhileSomethingLeavesDoesNothing) {
  auto addButton = [&](Node& to, const char* name) {
    Node& button = to.add(name);
    button.setSizeDelta({900, 900});
    button.add<Image>();
    button.add<Button>().click.add([] { SceneNavigator::Back(); });
  };
  // The buttons cover the middle of the pages, so a tap meant for the popup would hit the one on A
  // if the popup no longer caught it.
  for (const char* name : {"A", "B"}) addButton(named(name).node(), "Leave");
  move("sub:A");
  player.step(0.5);
  move("ask");
  // Added after the copy was opened, because named() now finds that copy; before, it would have
  // given the template.
  addButton(named("Ask").node(), "Close");
  player.step(0.5);
  // The first tap closes the popup. If one of the others counted too, A would be left as well.
  for (int i = 0; i < 4; ++i) player.tapAt({540, 960});
  player.step(0.5);
  EXPECT_EQ(stack(), "A Home");
  move("sub:B");
  player.step(0.5);
  player.tapAt({540, 960});
  player.tapAt({540, 960});
  player.step(0.5);
  EXPECT_EQ(stack(), "A Home");
}

TEST_F(Navigation, StoppingAllTweensStrandsNothing) {
  move("sub:A");
  move("ask");
  player.step(0.05);
  // Stopped shortly after the start, the page must still be at its final place, and later the
  // closing popup must be gone.
  UiAnimations::KillAllTweens();
  player.step();
  EXPECT_EQ(named("A").node().localPosition(), Vec2{});
  move("back");
  player.step(0.05);
  UiAnimations::KillAllTweens();
  player.step();
  EXPECT_EQ(seen(), "A");
}

TEST_F(Navigation, PopupsLieOverEverythingWhereverTheyHang) {
  // A tiny node away from the middle: a popup hung on it must fill the screen all the same and lie
  // above the canvas of order 8.
  Node& corner = named("Home").node().add("Corner");
  corner.setSizeDelta({10, 10});
  corner.setPosition({300, 300});
  scene.add("Bars").add<Canvas>().setOrder(8);
  auto* first = SceneNavigator::OpenClonedPopup(named("Ask"), nullptr);
  auto* second = SceneNavigator::OpenClonedPopup<PopupView>(SceneFile::shared("popup"), corner);
  second->Setup({.title = "?", .buttons = {"OK"}});
  player.step(0.5);
  EXPECT_EQ(first->node().parent(), &Stage::get().root());
  EXPECT_EQ(second->node().screenRect(), (Rect{0, 0, 1080, 1920}));
  player.tap("OK");
  EXPECT_EQ(stack(), "Ask Home");
}

TEST_F(Navigation, NothingNewGrowsOnAClosingPopup) {
  auto* first = SceneNavigator::OpenClonedPopup(named("Ask"), scene);
  Node& closing = first->node();
  move("back");
  // The closing popup is given as the parent, but a copy placed in it would vanish with it. Box is
  // inactive in the scene and so is its copy, which is why it is activated here.
  SceneNavigator::OpenClonedPopup(named("Box"), closing)->node().setActive(true);
  player.step(0.5);
  EXPECT_EQ(stack(), "Box Home");
  EXPECT_EQ(seen(), "Home Box");
}

TEST_F(Navigation, ALateReplyOpensNothingWithinAPageThatWasLeft) {
  // Lies within Shop, so it can't be opened once Clan has taken Shop's place, neither during the
  // slide nor after it.
  Page& late = page(named("Shop").node(), "Late");
  late.node().setActive(false);
  move("tab:Shop");
  player.step(0.3);
  move("tab:Clan");
  EXPECT_EQ(SceneNavigator::OpenSubState(late), nullptr) << "it still slides";
  player.step(0.3);
  EXPECT_EQ(SceneNavigator::OpenSubState(late), nullptr);
  EXPECT_EQ(SceneNavigator::OpenClonedState(original("Copy"), Ref<Node>(named("Shop").node())), nullptr);
  EXPECT_EQ(stack(), "Clan Home");
  EXPECT_EQ(seen(), "Clan");
}

TEST_F(Navigation, TwoPagesOfOneNameAreAMistakeAndTwoTapsAreNone) {
  // A component of another type on a second node called A. Opening the same page twice is ignored
  // silently; a different page with that name is refused with a warning.
  struct Other : Component {};
  std::vector<std::string> warnings;
  Log::listen([&](LogKind, const std::string& text) { warnings.push_back(text); }, "navigation");
  move("sub:A");
  move("sub:A");
  move("ask");
  move("ask");
  move("back");
  EXPECT_EQ(warnings, std::vector<std::string>());
  EXPECT_EQ(SceneNavigator::OpenSubState(scene.add("A").add<Other>()), nullptr);
  EXPECT_EQ(warnings, std::vector<std::string>{"'A' stays closed: another page of that name is open"});
  // The listener refers to warnings, which ends with this test.
  Log::listen({}, "navigation");
}

TEST_F(Navigation, AShakeCountsOnlyOnOpenGround) {
  // Each case goes on from where the one before ended: both backs lead to Home, the only place
  // here where a shake counts.
  const std::pair<const char*, bool> cases[] = {{"wait", true},      {"ask", false}, {"back", true},
                                                {"tab:Shop", false}, {"back", true}, {"frozen:Round", false}};
  for (const auto& [word, allowed] : cases) {
    move(word);
    player.step(0.5);
    EXPECT_EQ(SceneNavigator::IsShakeAllowed(), allowed) << word;
  }
}

}  // namespace
}  // namespace velmora
