/*
 * Drives popups, the loading overlay and replies to requests as a player would, by taps, typed
 * keys, steps back and the passing of time. Actions handed to a popup write a word into a Screen,
 * so the order and number of calls can be read from its list afterwards. Time moves only through
 * player.step(), which is why steps stand between opening, tapping and checking. Several cases pin
 * down what happens when things overlap: a second tap, a popup opened during a close, or a reply
 * for a page that is gone.
 */
#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "platform/links.h"
#include "support/ui_fixture.h"
#include "ui/animation_lib.h"
#include "ui/back_button.h"
#include "ui/badge_view.h"
#include "ui/waiting.h"

namespace velmora {
namespace {

struct Screen : Component {
  std::vector<std::string> done;
  // The word is captured by value because the action runs long after the caller's string has gone.
  // The Screen is passed in when the action runs, so the lambda holds no pointer to it.
  Action note(const std::string& what) {
    return {this, [what](Screen& self) { self.done.push_back(what); }};
  }
};

struct Popups : UiTest {
  Screen& screen = scene.add<Screen>();
  // The scene itself takes one entry of the stack, so a popup or page is open only from the second
  // entry on.
  bool open() { return SceneNavigator::navigationStack.size() > 1; }
  // Buttons without a label are skipped, so the result lists captions in the order of the node
  // tree, which the expected lists must follow.
  std::vector<std::string> buttons() {
    std::vector<std::string> texts;
    for (auto* button : Stage::get().root().allInChildren<Button>(false))
      if (auto* label = button->node().inChildren<Label>(false)) texts.push_back(label->text());
    return texts;
  }
};

TEST_F(Popups, AButtonClosesFirstAndActsOnceHoweverOftenItIsTapped) {
  openPopup(screen.note("back"))
      ->Setup({.message = "Buy?", .buttons = {"Yes", "No"}, .actions = {screen.note("yes")}})
      .SetOnCloseCallback(screen.note("close"));
  player.step(0.2);
  Node& yes = player.find("Yes");
  // The place is kept because the button may be gone after the first tap, and the other four taps
  // must still land where it was.
  const Rect at = yes.screenRect();
  for (int i = 0; i < 5; ++i) player.tapAt({at.x + at.width / 2, at.y + at.height / 2});
  // One tap's worth of notes for five taps, and the button's own action comes last, after the
  // popup has closed. An action may therefore open something new without it being closed again.
  EXPECT_EQ(screen.done, (std::vector<std::string>{"close", "back", "yes"}));
  player.step(0.3);
  EXPECT_FALSE(open());

  // There are two buttons but one action, so "No" has none: it merely closes, and the list stays
  // at three entries.
  openPopup()->Setup({.buttons = {"Yes", "No"}, .actions = {screen.note("never")}});
  player.step(0.2);
  player.tap("No");
  EXPECT_FALSE(open());
  EXPECT_EQ(screen.done.size(), 3u);
}

TEST_F(Popups, TakeTheKeysFromAFieldBelow) {
  Node& place = instantiate("text_field", scene);
  auto& field = *place.inChildren<InputField>();
  field.Activate();
  Input::type("sec");
  openPopup()->Setup({.message = "An event", .buttons = {"OK"}});
  player.step(0.2);
  // The field was active when the popup opened, so these letters would make "secret" if it still
  // had the keys.
  Input::type("ret");
  EXPECT_EQ(field.text(), "sec");
}

TEST_F(Popups, AButtonMayOpenTheNextPopupAndReachesAScreenThatIsGone) {
  Node& page = fill(scene.add("Page"));
  auto& opener = page.add<Screen>();
  opener.done = {"kept"};
  // The lambda keeps the scene and not the page, since the page is destroyed before the button is
  // tapped.
  Node* parent = &scene;
  openPopup()->Setup({.title = "First",
                      .buttons = {"Next"},
                      .actions = {{&opener, [parent](Screen& self) {
                                     auto* next = SceneNavigator::OpenClonedPopup<PopupView>(
                                         SceneFile::shared("popup"), parent);
                                     next->Setup({.title = self.done.at(0), .buttons = {"End"}});
                                   }}}});
  // The receiver is gone before its action runs. The action must still get its Screen with the
  // data intact, which shows when "kept" becomes the title of the next popup.
  page.destroy();
  player.step(0.2);
  player.tap("Next");
  player.step(0.3);
  EXPECT_TRUE(player.sees("kept"));
  EXPECT_FALSE(player.sees("First"));
  player.tap("End");
  EXPECT_FALSE(open());
}

TEST_F(Popups, WhatIsOpenedWhileOneClosesStaysOpen) {
  PopupView* first = openPopup();
  first->Setup({.title = "First", .buttons = {"OK"}});
  Node* parent = &scene;
  // Runs in the middle of closing, so the new entry is pushed while the old popup is still being
  // taken away. Removing whatever is on top at the end would remove the offer.
  first->SetOnCloseCallback([parent] { SceneNavigator::OpenPopup(parent->add("Offer").add<Screen>()); });
  player.step(0.2);
  player.tap("OK");
  player.step(0.3);
  EXPECT_FALSE(player.sees("First"));
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Offer");
}

TEST_F(Popups, AClosedOneTakesNothingElseWithIt) {
  SceneNavigator::OpenSubState(scene.add("Page").add<Screen>());
  PopupView* popup = openPopup();
  popup->Setup({.title = "Saved"});
  player.step(0.2);
  SceneNavigator::Back();
  // The second close of the same popup, before any step has passed. It must not take the next
  // entry, "Page", off the stack.
  popup->ClosePopup();
  EXPECT_EQ(SceneNavigator::GetCurrentStateName(), "Page");
  player.step(0.3);
  EXPECT_FALSE(player.sees("Saved"));
}

TEST_F(Popups, AMenuFillsItsCellsAndWidensAnOddLastOne) {
  openPopup()->Setup("Title", "", {{"a", screen.note("a")}, {"b", {}}, {"c", screen.note("c")}});
  player.step(0.2);
  EXPECT_EQ(buttons(), (std::vector<std::string>{"a", "b", "c"}));
  // Cells run from right to left, so the first entry has the larger x.
  EXPECT_GT(player.find("a").screenRect().x, player.find("b").screenRect().x);
  // Three entries leave "c" alone in its row, where it grows to more than two cells' width.
  EXPECT_GT(player.find("c").width(), 2 * player.find("b").width());
  player.tap("c");
  EXPECT_EQ(screen.done, std::vector<std::string>{"c"});
}

TEST_F(Popups, AFailedRequestSaysWhyAndOffersAWayOn) {
  const std::string ok = Localization::GetText("OK"), retry = Localization::GetText("Retry"),
                    support = Localization::GetText("CallSupport"),
                    network = Localization::GetText("network error");
  struct Case {
    const char* reply;
    bool hasAction, retry, forceSupport;
    std::string message;
    std::vector<std::string> buttons;
  };
  // Without a usable message the network text is shown. An action with retry allowed leaves just
  // the retry button; otherwise OK comes last, with support or a link before it. A link without a
  // title gets no button, and an empty message counts as none. The last button listed is the one
  // tapped below, so the order within each row matters.
  const Case cases[] = {
      {"null", false, true, false, network, {ok}},
      {"null", true, true, false, network, {retry}},
      {R"({"message": "Late"})", false, true, false, "Late", {support, ok}},
      {R"({"status": false, "message": "No"})", true, true, false, "No", {retry}},
      {R"({"status": false, "message": "No"})", true, false, true, "No", {support, ok}},
      {R"({"status": false, "message": ""})", false, true, false, network, {ok}},
      {R"({"message": "Old", "link_url": "https://x.example", "link_title": "Update"})",
       false,
       true,
       false,
       "Old",
       {"Update", ok}},
      {R"({"status": false, "message": "Old", "link_url": "https://x.example"})",
       false,
       true,
       false,
       "Old",
       {ok}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.reply);
    Loading::SetActive(true);
    const Json reply = *Json::parse(one.reply);
    LinkPopup::Setup(reply, one.hasAction ? screen.note("again") : Action(), one.retry, one.forceSupport);
    // The check after the tap finds nothing open, so the second call must not have stacked another
    // popup on the first.
    LinkPopup::Setup(reply);  // the same fault twice
    player.step(0.3);
    EXPECT_FALSE(Loading::IsActive());
    EXPECT_TRUE(player.sees(one.message));
    EXPECT_EQ(buttons(), one.buttons);
    screen.done.clear();
    player.tap(one.buttons.back());
    // The bool compares as 0 or 1: a given action runs exactly once, even where retry is false and
    // the button is OK.
    EXPECT_EQ(screen.done.size(), one.hasAction);
    EXPECT_FALSE(open());
    player.step(0.3);
  }
}

TEST_F(Popups, ALinkOfTheServerOpensOnlyWhatIsOne) {
  static std::vector<std::string> opened;
  opened.clear();
  // The opener is shared by the whole program, so it is swapped for one that records, and put back
  // below before the result is checked.
  const auto opener = std::exchange(
      Links::opener, [](const std::string& address) { return opened.push_back(address), true; });
  // Both replies show the button, but only the web address may reach the opener; the file address
  // is dropped at the tap.
  for (const char* address : {"https://x.example/?a=b", "file:///etc/passwd"}) {
    LinkPopup::Setup(Json::object({{"message", "Old"}, {"link_url", address}, {"link_title", "Update"}}));
    player.step(0.3);
    player.tap("Update");
    player.step(0.3);
  }
  Links::opener = opener;
  EXPECT_EQ(opened, std::vector<std::string>{"https://x.example/?a=b"});
}

// Each way of closing gives one answer: the button gives "yes", while going back or closing from
// code gives "no".
TEST_F(Popups, OnlyWhoClosesOneWithoutAnAnswerDismissesIt) {
  const std::string yes = Localization::GetText("Yes");
  const std::pair<std::function<void()>, std::string> ways[] = {
      {[&] { player.tap(yes); }, "yes"},
      {[] { SceneNavigator::Back(); }, "no"},
      {[] { Stage::get().find<PopupView>()->ClosePopup(); }, "no"},
  };
  for (const auto& [close, outcome] : ways) {
    ask("Exit", "Sure?", screen.note("yes"), screen.note("no"));
    player.step(0.3);
    close();
    player.step(0.3);
    // The exchange also empties the list, so each way starts without the answer of the one before.
    EXPECT_EQ(std::exchange(screen.done, {}), std::vector<std::string>{outcome});
    EXPECT_FALSE(open());
  }
  tell("Error", "Read this", screen.note("read"));
  player.step(0.3);
  // A message with a single action has no refusal, so going back counts as having read it.
  SceneNavigator::Back();
  EXPECT_EQ(screen.done, std::vector<std::string>{"read"});
}

TEST_F(Popups, RulesOpenFromAPageHeader) {
  Node& header = instantiate("page_header", scene);
  Node& rules = scene.add("Rules");
  rules.add<Label>().setText("Play fair");
  // Hidden at first, so "Play fair" can be seen only through the popup that borrows it, and must
  // be hidden again after closing.
  rules.setActive(false);
  auto& back = *header.inChildren<BackButton>();
  back.infoPopUpContent = rules;
  back.showInfoButton();
  player.tap("Info Button");
  player.step(0.3);
  EXPECT_TRUE(player.sees("Game_Rules"));
  EXPECT_TRUE(player.sees("Play fair"));
  player.tap("Close");
  player.step(0.3);
  EXPECT_FALSE(player.sees("Play fair"));
}

TEST_F(Popups, TapsOnSeveralButtonsEndTogetherAndLeaveThemAsTheyWere) {
  Node &a = scene.add("a"), &b = scene.add("b");
  AnimationLib::TapAnimation(a, 0.1f, screen.note("a"));
  player.step(0.05);
  // Starts halfway through the first animation, when the node is not at its full size. Taking that
  // size as the one to return to would leave it smaller than 100 by 100. Both calls still report
  // their end.
  AnimationLib::TapAnimation(a, 0.1f, screen.note("a"));
  AnimationLib::TapAnimation(b, 0.1f, screen.note("b"));
  player.step(0.3);
  EXPECT_EQ(screen.done, (std::vector<std::string>{"a", "a", "b"}));
  EXPECT_EQ(a.size(), (Vec2{100, 100}));
  EXPECT_EQ(b.size(), (Vec2{100, 100}));
}

TEST_F(Popups, ABadgeCountsToItsLimit) {
  auto& badge = *instantiate("badge", scene.add("Tab")).get<BadgeView>();
  // The limit is 99: 99 is shown as it is, 100 becomes "+99". A negative count is shown as given,
  // and only zero hides the badge.
  for (const auto& [value, text] : {std::pair{-1, "-1"}, {99, "99"}, {100, "+99"}}) {
    badge.ShowBadge(value);
    EXPECT_TRUE(player.sees(text));
  }
  badge.ShowBadge(0);
  EXPECT_FALSE(badge.node().active());
}

struct LoadingOverlay : UiTest {
  // Asks what a touch at this point would hit, so it also counts an overlay that takes touches
  // before it can be seen.
  bool blocked() {
    Graphic* hit = Scenery::hit({540, 960});
    return hit && hit->node().inParents<Loading>();
  }
};

TEST_F(LoadingOverlay, TheLastCallHolds) {
  Loading::SetActive(true);
  Loading::SetActive(true);
  EXPECT_TRUE(blocked());
  // Calls are not counted: one hide ends any number of shows.
  Loading::SetActive(false);
  EXPECT_FALSE(blocked());
}

TEST_F(LoadingOverlay, ComesSoftlyAndStaysFromOneRequestToTheNext) {
  // Steps one frame before it looks, so each call also moves the fade on.
  auto isSeen = [&] {
    player.step();
    return Loading::Instance().node().inChildren<FadeGroup>()->alpha() > 0.05f;
  };
  Loading::SetActive(true);
  EXPECT_FALSE(isSeen());
  player.step(0.5);
  EXPECT_TRUE(isSeen());
  Loading::SetActive(false);
  // No frame passes between hiding and showing, so the overlay keeps its opacity and does not
  // flicker between two requests. Once a frame has passed, as below, it fades in from the start
  // again.
  Loading::SetActive(true);
  EXPECT_TRUE(isSeen());
  Loading::SetActive(false);
  player.step();
  Loading::SetActive(true);
  EXPECT_FALSE(isSeen());
}

TEST_F(LoadingOverlay, HidingCancelsAShowThatStillWaits) {
  // With a delay of 0.9 seconds the overlay takes touches at once but is not active until the
  // delay is over. That is why blocked() and IsActive() differ after 0.3 seconds.
  Loading::SetActive(true, 0.9f, true);
  player.step(0.3);
  EXPECT_TRUE(blocked());
  EXPECT_FALSE(Loading::IsActive());
  Loading::SetActive(false);
  // Well past the 0.9 seconds, so a show that had not been cancelled would have appeared by now.
  player.step(2);
  EXPECT_FALSE(blocked());
  EXPECT_FALSE(Loading::IsActive());
  Loading::SetActive(true, 0.9f, true);
  player.step(1);
  EXPECT_TRUE(Loading::IsActive());
}

struct WaitingScreen : LoadingOverlay {
  Node& page = fill(scene.add("Page"));
  Screen& screen = page.add<Screen>();
  const Json reply = Json::object({{"message", "Full"}, {"status", 409}});
};

TEST_F(WaitingScreen, IsCoveredUntilTheReplyWhichMayAskForMore) {
  const Waiting wait(screen);
  EXPECT_TRUE(blocked());
  // The cover is lifted before the receiver is called, as the check inside shows. Lifting it
  // afterwards would also remove the cover of a request that the receiver starts itself.
  Callback<const Json&>(wait.then([this](Screen& self, const Json& given) {
    EXPECT_FALSE(blocked());
    self.done.push_back(given["message"].toText());
    // Goes out of scope at once, yet the screen stays covered: the cover ends with a reply and not
    // with this object.
    Waiting next(self);
  }))(reply);
  EXPECT_EQ(screen.done, std::vector<std::string>{"Full"});
  EXPECT_TRUE(blocked());
  Action(wait.then())();
  EXPECT_FALSE(blocked());
}

TEST_F(WaitingScreen, HearsOfItsReplyThoughItIsClosed) {
  Ref<Screen> closed = screen;
  const Waiting wait(screen);
  auto note = [](Screen& self) { self.done.push_back("again"); };
  // Both callbacks are pinned while the page exists, and must reach its Screen after the page has
  // been destroyed.
  const Action done = Action(wait.then(note)).pinned();
  const auto failed = wait.failed(note).pinned();
  page.destroy();
  player.step(0.3);
  done();
  // Runs nothing by itself: it shows the message with a retry button, and the tap on that adds the
  // second "again".
  failed(reply);
  player.step(0.3);
  EXPECT_TRUE(player.sees("Full"));
  player.tap(Localization::GetText("Retry"));
  EXPECT_EQ(closed->done, (std::vector<std::string>{"again", "again"}));
}

// For its receiver: a wheel that spins at that moment still can't be left.
TEST_F(LoadingOverlay, AReplyThatFailsHalfWayLeavesTheWayOpen) {
  auto& search = scene.add("Search").add<Image>();
  auto& wheel = scene.add("Wheel").add<Image>();
  const Action reply{&search, [](Image&) { throw std::runtime_error("wrong type"); }};
  Loading::SetActive(true);
  // Two holders lock the way back. The failing reply belongs to "Search", so only that lock goes
  // with it.
  SceneNavigator::LockBack(search);
  SceneNavigator::LockBack(wheel);
  Wall::aroundReply("test", reply);
  EXPECT_FALSE(blocked());
  EXPECT_TRUE(SceneNavigator::IsBackLocked());
  // A lock lasts only while its holder is active, so hiding the wheel frees the way back.
  wheel.node().setActive(false);
  EXPECT_FALSE(SceneNavigator::IsBackLocked());
  EXPECT_EQ(player.errors().size(), 1u);
}

}  // namespace
}  // namespace velmora
