/*
 * Drives buttons, toggles, text fields, scroll views and stacks through simulated touches and
 * keys, and checks what their handlers hear and where nodes end up. A test builds its nodes under
 * the root, acts through the player or directly through Input, and steps time on so that frames,
 * throws and springs can run. Nodes made later lie on top of earlier ones, which decides what a
 * touch meets. Faults inside handlers are gathered in player.errors() rather than thrown at the
 * test.
 */
#include "controls_fixture.h"
#include "core/clock.h"
#include "engine/controls/pull_to_refresh.h"
#include "engine/controls/toggle.h"
#include "engine/scene_file.h"

namespace velmora {
namespace {

TEST_F(Controls, ADisabledButtonSwallowsTheTap) {
  button("behind", {});
  auto& front = button("front", {});
  player.tap("front");
  EXPECT_EQ(clicks, 1);
  // A disabled button still catches the touch, so the one behind it gets nothing.
  front.setInteractable(false);
  player.tap("front");
  EXPECT_EQ(clicks, 1);
  // Tapping by name throws when something else covers the node, so a test can't press what a
  // player couldn't.
  EXPECT_THROW(player.tap("behind"), std::runtime_error);
}

TEST_F(Controls, AClickRunsAllHandlersAndRemovesOnlyTheAdded) {
  auto& one = button("one", {});
  // The bound handler is kept apart from the added ones: a tap gives 1 + 10 = 11, and after
  // removeAll() just the bound 10, which makes 21.
  one.click.bind([count = &clicks] { *count += 10; });
  player.tap("one");
  EXPECT_EQ(clicks, 11);
  one.click.removeAll();
  player.tap("one");
  EXPECT_EQ(clicks, 21);
}

TEST_F(Controls, ASecondTapMissesWhatTheFirstHasBrought) {
  const Vec2 middle{540, 960};
  button("next", {});
  Node& cover = button("first", {}).node();
  cover.get<Button>()->click.add([&cover] { cover.destroy(); });
  // The first tap destroys the cover, and the next two, 0.1 and 0.2 seconds later, fall on the
  // button that it hid. They must not count.
  for (int taps = 0; taps < 3; ++taps) {
    player.tapAt(middle);
    player.step(0.1);
  }
  EXPECT_EQ(clicks, 1);
  // Half a second after the tap that counted, the button answers again. The missed taps didn't
  // prolong the wait, and two quick taps on a button that was already there both count.
  player.step(0.2);
  player.tapAt(middle);
  player.tapAt(middle);
  EXPECT_EQ(clicks, 3);
  button("beside", {0, -100});
  // The wait holds for the tapped place, not for the whole screen: 60 units lower, a button that
  // has just come counts at once.
  player.tapAt({540, 1020});
  EXPECT_EQ(clicks, 4);
}

// A reply may bring it much later than the tap, and the same button may mean something else by then.
TEST_F(Controls, ATapOnItsWayMissesWhatAReplyHasBrought) {
  const Vec2 middle{540, 960};
  button("first", {});
  button("beside", {0, -100});
  player.tapAt(middle);
  player.step(2);
  // The tap's own wait is long over after two seconds. This starts a new one at the tapped place,
  // so the same button misses the next tap while the one beside it works.
  Input::tapDone();
  player.step(0.1);
  player.tapAt(middle);
  EXPECT_EQ(clicks, 1);
  player.tapAt({540, 1060});
  EXPECT_EQ(clicks, 2);
  player.step(0.5);
  player.tapAt(middle);
  player.tapAt(middle);
  EXPECT_EQ(clicks, 4);
  Input::tapDone();  // at once, as when it leads out of the game
  player.step(0.35);
  player.tapAt(middle);
  EXPECT_EQ(clicks, 4);
}

// Most buttons close the page that they are on.
TEST_F(Controls, APageMayEndInAHandlerOfItsOwnControls) {
  // Each way builds a control on the page and makes its handler destroy that page, while the
  // control is still busy with the touch or key that called it.
  const std::vector<std::function<void(Node&, Action)>> ways = {
      [this](Node& page, Action end) {
        page.add<Button>().click = end;
        player.tap("page");
      },
      [this](Node& page, Action end) {
        page.add<Toggle>().changed.add([end](bool) { end(); });
        player.tap("page");
      },
      [this](Node& page, Action end) {
        field(page).changed = [end](const std::string&) { end(); };
        player.type("field", "a");
      },
      [this](Node& page, Action end) {
        field(page).ended = [end](const std::string&) { end(); };
        player.type("field", "a");
        player.enter();
      },
      [this](Node& page, Action end) {
        // The page stays off while its parts are connected, so that they come on with their fields
        // already set.
        page.setActive(false);
        auto& scroll = page.add<ScrollView>();
        scroll.content = page.add("content");
        auto& pull = page.add<PullToRefresh>();
        pull.view = scroll;
        pull.sign = page.add("sign");
        pull.refresh = end;
        page.setActive(true);
        player.drag({540, 700}, {540, 1240}, 0.5);
      },
  };
  for (size_t i = 0; i < ways.size(); ++i) {
    Ref<Node> page = box(root, "page", {}, {600, 600});
    ways[i](*page, [page] { page->destroy(); });
    player.step(1);
    // The reference turns false once its node is destroyed.
    EXPECT_FALSE(page) << "way " << i;
    EXPECT_EQ(root.childCount(), 0u);
  }
  EXPECT_EQ(player.errors(), std::vector<std::string>());
}

TEST_F(Controls, ACanvasWithItsTouchesOffLetsThoseAboveWork) {
  root.add<Canvas>().touchable = false;
  auto& one = button("one", {});
  player.tapAt({540, 960});
  EXPECT_EQ(clicks, 0);
  // A canvas of its own, above the untouchable one, frees the button from the root's setting.
  one.node().add<Canvas>().setOrder(9);
  player.tapAt({540, 960});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Controls, TypesAndLeavesAField) {
  auto& name = field(root);
  std::vector<std::string> heard;
  name.characterLimit = 4;
  name.changed = {[list = &heard](const std::string& text) { list->push_back(text); }};
  name.ended = {[list = &heard](const std::string& text) { list->push_back("ended " + text); }};
  // Five characters come in with room for four. The field cuts them and tells its handler once,
  // with the text as it was kept.
  player.type("field", "سلام!");
  EXPECT_EQ(name.text(), "سلام");
  player.enter();
  EXPECT_EQ(name.keyboard(), InputField::Keyboard::Done);
  EXPECT_EQ(heard, (std::vector<std::string>{"سلام", "ended سلام"}));
  player.tap("field");
  player.back();
  EXPECT_EQ(name.keyboard(), InputField::Keyboard::Canceled);
  // The field uses up the back key to end typing, so a page that listens for it won't close as
  // well.
  EXPECT_FALSE(Input::wentDown(Key::Back));
}

TEST_F(Controls, WhatIsTypedTakesThePlaceOfASelectedText) {
  auto& name = field(root);
  name.characterLimit = 5;
  name.cursor = &root.add("cursor");
  name.Activate();
  // A selection shows as a widened cursor, which is how the test sees it.
  const auto selected = [&] { return name.cursor->sizeDelta().x > 4; };
  const auto select = [&] {
    name.setText("Amina");
    Input::key(Key::Select);
    EXPECT_TRUE(selected());
  };
  select();
  // The old name fills the limit of five, so the selected text has to go before the room is
  // counted.
  Input::type("Badr");
  EXPECT_EQ(name.text(), "Badr") << "there is room for it";
  for (const Key key : {Key::Erase, Key::Delete}) {
    select();
    Input::key(key);
    EXPECT_EQ(name.text(), "");
  }
  select();
  // Home drops the selection, so Delete takes one letter after the cursor, not the whole name.
  Input::key(Key::Home);
  Input::key(Key::Delete);
  EXPECT_EQ(name.text(), "mina") << "nothing is selected any more";
  EXPECT_FALSE(selected());
  name.setText("");
  Input::key(Key::Select);
  EXPECT_FALSE(selected());
}

TEST_F(Controls, GoesOnToTheNextFieldThatCanBeReached) {
  auto &name = field(root, {0, 200}), &locked = field(root), &password = field(root, {0, -200});
  locked.interactable = false;
  name.Activate();
  player.step();
  // The locked field is passed over and typing goes to the third. From there Next goes round to
  // the first.
  Input::key(Key::Next);
  Input::type("secret");
  EXPECT_EQ(name.text(), "");
  EXPECT_EQ(password.text(), "secret");
  Input::key(Key::Next);
  EXPECT_TRUE(name.editing());
  // Now the third field is covered and the second still locked, so Next finds no other and stays.
  box(root, "cover", {0, -200}, {500, 200});
  player.step();
  Input::key(Key::Next);
  EXPECT_TRUE(name.editing());
}

TEST_F(Controls, AFieldForNumbersTakesAnyKeyboardsDigits) {
  auto& code = field(root);
  code.content = InputField::Content::Digits;
  // Arabic, Persian and Latin digits all become Latin; the space and the letter are dropped.
  player.type("field", "١۲3 x٤");
  EXPECT_EQ(code.text(), "1234");
}

TEST_F(Controls, AHandlerMayRewriteTheTextWhileItIsTyped) {
  auto& phone = field(root);
  phone.changed = {&phone, [](InputField& f, const std::string& text) {
                     std::string next;
                     for (char c : text)
                       if (c != ' ') next += c;
                     f.setText(next);
                   }};
  player.type("field", "09 12");
  EXPECT_EQ(phone.text(), "0912");
}

TEST_F(Controls, TheCursorStaysWhereAHandlerRewritesTheText) {
  auto& name = field(root);
  name.changed = {&name, [](InputField& f, const std::string& text) {
                    // The Arabic digit takes two bytes in UTF-8 and the Latin one a single byte,
                    // so the text shrinks before the cursor. A cursor left at byte 2 would put the
                    // x after the a: "3axbd".
                    if (const auto at = text.find("٣"); at != text.npos)
                      f.setText(std::string(text).replace(at, 2, "3"));
                  }};
  player.type("field", "abd");
  name.key(Key::Home);
  player.step();
  Input::type("٣");
  Input::type("x");
  EXPECT_EQ(name.text(), "3xabd");
}

TEST_F(Controls, TheKeysLeadThroughAWholeText) {
  auto& message = field(root);
  message.multiLine = true;
  // The first letter decides which arrow leads onwards: Left for Arabic, Right for Latin, and
  // Right when there are just digits. Words of the other direction inside the text must not turn
  // the cursor back or trap it.
  for (const auto& [text, onwards, back] : {std::tuple("كم 12 ب", Key::Left, Key::Right),
                                            {"فيلم Tom & Jerry 2", Key::Left, Key::Right},
                                            {"Omar 12", Key::Right, Key::Left},
                                            {"12", Key::Right, Key::Left}}) {
    const std::string typed = text;
    message.setText(typed);
    message.key(Key::Home);
    // The size counts bytes, so there are more presses than characters. Those past the end must do
    // nothing.
    for (size_t i = 0; i <= typed.size(); ++i) message.key(onwards);
    message.typed("0");
    EXPECT_EQ(message.text(), typed + "0");
    for (size_t i = 0; i <= typed.size(); ++i) message.key(back);
    message.typed("0");
    EXPECT_EQ(message.text(), "0" + typed + "0");
  }
  message.setText("سلام\nOmar");  // each line has a side of its own
  // The cursor stands at the end of the Latin line, where Left goes back over the r. Home then
  // leads to the start of the whole text, where Left goes onwards over the first Arabic letter.
  message.key(Key::Left);
  message.typed("-");
  message.key(Key::Home);
  message.key(Key::Left);
  message.typed("-");
  EXPECT_EQ(message.text(), "س-لام\nOma-r");
}

TEST_F(Controls, AnImageWithoutANameLosesItsDownloadedPicture) {
  auto& image = root.add<Image>();
  image.setTexture(std::make_shared<Texture>("", 1, 1));
  image.setPicture("");
  EXPECT_FALSE(image.texture());
}

TEST_F(Controls, PastedLinesKeepTheirWordsApart) {
  auto& one = field(root);
  // A run of breaks and blanks becomes one space, and the break at the end leaves nothing. A field
  // with several lines keeps the break, as a single \n.
  one.typed("first line\r\nsecond\tcolumn \nthird\n");
  EXPECT_EQ(one.text(), "first line second column third");
  auto& many = field(root);
  many.multiLine = true;
  many.typed("first\r\nsecond");
  EXPECT_EQ(many.text(), "first\nsecond");
}

TEST_F(Controls, ALongLineMovesAlongUnderTheCursor) {
  auto& message = field(root);
  Node& label = message.label->node();
  message.label->changeStyle([](TextStyle& style) { style.wrap = false; });
  message.cursor = root.add("cursor");
  // The cursor's picture must not take the touches meant for the field.
  message.cursor->add<Image>().touchable = false;
  label.setSizeDelta({360, 100});
  const float home = label.position().x;
  label.parent()->add<Clip>();
  // The field's own picture is made invisible, so that bright pixels can come just from the text.
  label.parent()->get<Image>()->setAlpha(0);
  const auto window = Window::offScreen(0.25f);
  auto seesText = [&] {
    // The cursor is hidden first, as it would count as text in the picture.
    message.cursor->setActive(false);
    Scenery::paint(window->beginFrame());
    return std::ranges::max(window->capture().rgb) > 100;
  };
  auto seesCursor = [&] {
    player.step();
    const Rect cursor = message.cursor->screenRect(), box = label.parent()->screenRect();
    return cursor.x >= box.x && cursor.x + cursor.width <= box.x + box.width;
  };
  // One text runs from the right and one from the left, so the label has to move both ways.
  for (const char* word : {"كلمة طويلة ", "a long word "}) {
    std::string text;
    for (int i = 0; i < 10; ++i) text += word;
    player.type("field", text);
    EXPECT_TRUE(seesCursor()) << word;
    EXPECT_TRUE(seesText()) << word;
    EXPECT_NE(label.position().x, home);
    message.key(Key::Home);
    EXPECT_TRUE(seesCursor()) << word;
    EXPECT_TRUE(seesText()) << word;
    player.enter();
    // Leaving the field puts the label back where it began.
    EXPECT_EQ(label.position().x, home);
  }
}

// A view 600 high in the middle of the stage, from 660 to 1260 on the screen, over content 2000
// high that hangs from its top edge. The offset is 0 at the start and 2000 - 600 = 1400 at the
// end.
struct Scrolling : Controls {
  Node& view = box(root, "view", {}, {600, 600});
  ScrollView& scroll = view.add<ScrollView>();
  Node& content = view.add("content");
  Scrolling() {
    view.add<Clip>();
    content.setAnchors({0, 1}, {1, 1});
    content.setPivot({0.5f, 1});
    content.setPosition({});
    content.setSizeDelta({0, 2000});
    scroll.content = content;
  }
};

TEST_F(Scrolling, ADragThatStartsOnAFieldScrollsAndDoesNotFocusIt) {
  // The content's middle lies 1000 below its top, so 900 above that is 100 below the view's edge:
  // 660 + 100 = 760, where the drag starts.
  auto& inner = field(content, {0, 900});
  inner.interactable = false;
  player.drag({540, 760}, {540, 560});
  EXPECT_GT(scroll.offset(), 100);
  EXPECT_FALSE(inner.editing());
}

TEST_F(Scrolling, ADragRightAfterATapScrollsWhatThatHasBrought) {
  Node& cover = button("cover", {}).node();
  cover.get<Button>()->click.add([&cover] { cover.destroy(); });
  player.tap("cover");
  // The wait after a tap holds back taps, not drags.
  player.drag({540, 960}, {540, 760});
  EXPECT_GT(scroll.offset(), 100);
}

TEST_F(Scrolling, RunsOnAsFastAsTheFingerWasHoweverOftenTheMouseTells) {
  content.setSizeDelta({0, 20000});
  // Drags at 4000 units a second for twelve frames, lets go, and returns how far the content still
  // runs in four seconds. The content is made long enough that its end doesn't cut the run short.
  auto thrown = [&](int movesAFrame, double restingFor, double lateBy = 0) {
    scroll.setPosition(1);
    Vec2 at{540, 1250};
    Input::press(at);
    for (int moves = 0; moves < 12 * movesAFrame; ++moves) {
      at.y -= 4000.0f / 60 / static_cast<float>(movesAFrame);
      Input::move(at);
      if (moves % movesAFrame == movesAFrame - 1) player.step();
    }
    Clock::advance(lateBy);  // the last frame lasts longer than it counts
    // The finger covers the whole late frame at the same speed. With 0.05 late that is about 267
    // units, which would seem four times as fast if the frame counted as 1/60 of a second.
    at.y -= 4000 * static_cast<float>(lateBy + 1.0 / 60);
    Input::move(at);
    player.step();
    player.step(restingFor);
    const float left = scroll.offset();
    Input::release(at);
    player.step(4);
    return scroll.offset() - left;
  };
  const float way = thrown(1, 0);
  EXPECT_GT(way, 1500);
  EXPECT_NEAR(thrown(16, 0), way, 10);
  // A finger that rests before it lifts throws nothing.
  EXPECT_LT(thrown(1, 0.3), 1);
  EXPECT_NEAR(thrown(1, 0, 0.05), way, 10);
}

TEST_F(Scrolling, ATouchStopsWhatRunsUnderItAndChoosesNothing) {
  Node& row = box(content, "row", {}, {600, 2000});
  row.add<Button>().click.add([count = &clicks] { ++*count; });
  for (const float way : {-200, 300}) {  // on and on, or back from beyond its start
    player.drag({540, 900}, {540, 900 + way}, 0.1);
    const float caughtAt = scroll.offset();
    Input::press({540, 960});
    player.step(1);
    // While held, the content stays even beyond its start, where it would otherwise spring back.
    EXPECT_EQ(scroll.offset(), caughtAt);
    Input::release({540, 960});
    // This touch was spent on stopping the content, so the row under it hears no click. Once the
    // content stands, a tap counts again.
    EXPECT_EQ(clicks, 0);
    player.step(1);
    player.tapAt({540, 960});
    EXPECT_EQ(std::exchange(clicks, 0), 1);
    scroll.setPosition(1);
  }
}

TEST_F(Scrolling, ATouchHoldsWhatSeemsToStandAndChooses) {
  Node& row = box(content, "row", {}, {600, 2000});
  row.add<Button>().click.add([count = &clicks] { ++*count; });
  player.drag({540, 900}, {540, 700}, 0.1);
  while (scroll.runs()) player.step();
  const float seenAt = scroll.offset();
  Input::press({540, 960});
  player.step(1);
  EXPECT_EQ(scroll.offset(), seenAt);
  Input::release({540, 960});
  EXPECT_EQ(clicks, 1);
}

TEST_F(Scrolling, SpringsBackFromItsEnds) {
  player.drag({540, 960}, {540, 1200});
  EXPECT_LT(scroll.offset(), 0);
  player.step(2);
  EXPECT_EQ(scroll.offset(), 0);
  scroll.setPosition(0);
  // Position 0 is the end of the content and 1 its start, the reverse of the offset.
  EXPECT_EQ(scroll.offset(), 1400);
}

TEST_F(Scrolling, SpringsBackAlsoWhenItWasHiddenUnderTheFinger) {
  Input::press({540, 960});
  Input::move({540, 1200});
  player.step();
  ASSERT_LT(scroll.offset(), 0);
  view.setActive(false);
  // The finger lifts while the view is off, so the spring can't depend on the view hearing of it.
  Input::release({540, 1200});
  view.setActive(true);
  player.step(2);
  EXPECT_EQ(scroll.offset(), 0);
}

TEST_F(Scrolling, AFaultUnderTheWheelEndsThere) {
  scroll.content = nullptr;
  // The missing content raises an error inside the wheel's handling; it is recorded once and
  // doesn't reach the caller.
  EXPECT_NO_THROW(Input::wheel({540, 960}, 1));
  EXPECT_EQ(player.errors().size(), 1u);
}

TEST_F(Scrolling, PullingDownAsksOnceAndWaitsForTheEnd) {
  auto& pull = view.add<PullToRefresh>();
  pull.view = &scroll;
  pull.sign = content.add("sign");
  pull.refresh.add([count = &clicks] { ++*count; });
  player.drag({540, 700}, {540, 1240}, 0.5);
  player.step(1);
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(pull.refreshing());
  // A second pull while the first is still refreshing asks for nothing. The state lasts until
  // EndRefreshing(), however long the work takes.
  player.drag({540, 700}, {540, 1240}, 0.5);
  EXPECT_EQ(clicks, 1);
  pull.EndRefreshing();
  EXPECT_FALSE(pull.refreshing());
}

TEST_F(Controls, OfAGroupOneToggleIsOn) {
  auto& group = root.add<ToggleGroup>();
  auto& a = box(root, "a", {0, 200}, {100, 100}).add<Toggle>();
  auto& b = box(root, "b", {0, 0}, {100, 100}).add<Toggle>();
  a.group = b.group = &group;
  a.set(true);
  player.tap("b");
  EXPECT_TRUE(b.isOn());
  EXPECT_FALSE(a.isOn());
  // A tap on the toggle that is on leaves it on, so the group isn't emptied by touch.
  player.tap("b");
  EXPECT_TRUE(b.isOn());
  // Without flips a tap no longer changes the toggle's state.
  a.flips = false;
  player.tap("a");
  EXPECT_FALSE(a.isOn());
}

TEST_F(Controls, AColumnPlacesItsRowsAndLetsCodeMoveThem) {
  Node& list = box(root, "list", {}, {600, 600});
  auto& stack = list.add<Stack>();
  stack.spacing = 10;
  Node &a = box(list, "a", {}, {100, 50}), &b = box(list, "b", {}, {100, 70});
  // The stack stretches its rows to its own width, 600 instead of 100, and puts b below a's 50 and
  // the spacing of 10.
  EXPECT_EQ(a.width(), 600);
  EXPECT_EQ(a.screenRect().y, list.screenRect().y);
  EXPECT_EQ(b.screenRect().y, list.screenRect().y + 60);
  const Vec2 place = a.worldPosition();
  a.setWorldPosition(b.worldPosition());
  b.setWorldPosition(place);
  // Positions are those of the middles: a's lay 25 below the list's top and b is 70 high, so b's
  // top comes to 25 - 35 = -10.
  EXPECT_EQ(b.screenRect().y, list.screenRect().y - 10);
  player.step();
  EXPECT_EQ(b.worldPosition(), place);  // they stay where code put them
  // Hiding a row makes the stack place the others anew, which also ends what code had moved.
  a.setActive(false);
  EXPECT_EQ(b.screenRect().y, list.screenRect().y);
}

}  // namespace
}  // namespace velmora
