/*
 * Puts single widgets on an empty screen, works them by touch, typing or direct calls, and checks
 * where things stand after a given time. Time passes only through the player's steps, so a test
 * can look into the middle of a slide or fade as well as at its end. Larger widgets have fixtures
 * that build them before the test begins. Static values such as the language or the keyboard's
 * height are set back, since they would reach into later tests.
 */
#include "core/clock.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/controls/toggle.h"
#include "engine/controls_fixture.h"
#include "engine/particles.h"
#include "engine/scene_file.h"
#include "ui/bars/tab_controller.h"
#include "ui/ui_animations.h"
#include "ui/widgets/chat_avatar_slider.h"
#include "ui/widgets/effects.h"
#include "ui/widgets/keyboard_screen_area.h"
#include "ui/widgets/object_pool.h"
#include "ui/widgets/object_slider.h"
#include "ui/widgets/text_widgets.h"
#include "ui/widgets/timer_controller.h"
#include "ui/widgets/toggle_switch.h"

namespace velmora {
namespace {

struct Widgets : Controls {
  // Runs at the end of each test built on this fixture, so an error reported along the way fails a
  // test whose own checks passed.
  ~Widgets() override { EXPECT_EQ(player.errors(), std::vector<std::string>()); }
};

TEST_F(Widgets, ASwitchPressedTwiceSlidesBackAndTellsBothSides) {
  auto& sides = instantiate("toggle_switch", root).need<ToggleSwitch>();
  // Shared with the handler, because the switch belongs to the fixture and outlives the locals of
  // the test.
  auto heard = std::make_shared<std::vector<bool>>();
  sides.valueChanged.add([heard](bool left) { heard->push_back(left); });
  const float leftX = sides.toggleIndicator->position().x;
  player.tap("Toggle Switch");
  player.step(0.3);
  EXPECT_FALSE(sides.IsLeftSideSelected());
  EXPECT_EQ(sides.toggleIndicator->screenRect().right(), sides.node().screenRect().right());
  EXPECT_EQ(sides.rightText->color(), sides.onTextColor);
  player.tap("Toggle Switch");
  player.step(0.05);
  // These two taps come in the middle of a slide. The indicator must still end exactly where it
  // began, without drifting, and each tap must be told.
  player.tap("Toggle Switch");
  player.tap("Toggle Switch");
  player.step(0.5);
  EXPECT_EQ(sides.toggleIndicator->position().x, leftX);
  EXPECT_EQ(*heard, (std::vector<bool>{false, true, false, true}));
  // The left side is chosen already, so nothing is told.
  sides.Toggle(true);
  EXPECT_EQ(heard->size(), 4u);
}

struct Clocks : Widgets {
  TimerController& timer = root.add<TimerController>();
  Clocks() {
    for (auto& digit : timer.weeklyTimer) digit = root.add("digit").add<Label>();
    // The clock is held first, so that the server's time set next lies 100 seconds behind it.
    Clock::hold(1'700'000'000'000, "Asia/Dubai");  // Wednesday 15 November 2023, 02:13:20 there
    Utils::SetServerTime(1'700'000'000 - 100);     // the device is ahead
    timer.SetActive(true);
  }
  std::string digits() {
    player.step();
    std::string all;
    for (auto& digit : timer.weeklyTimer) all += digit->text();
    return all;
  }
};

TEST_F(Clocks, CountToTheNextDayWeekAndServerTime) {
  EXPECT_EQ(digits(), "");
  timer.SetDaily();
  // The day counts down to its last second: 23:59:59 less 02:13:20 is 21:46:39. By the server's
  // clock it would be 100 seconds more.
  EXPECT_EQ(digits(), "00214639");  // whatever the server's clock says
  timer.SetWeekly();
  // Two whole days more than the daily count: from Wednesday the week runs to the end of Friday.
  EXPECT_EQ(digits(), "02214639");
  const int64_t server = 1'700'000'000 - 100;
  // 3661 seconds are 1 hour, 1 minute and 1 second. The days may grow to three digits, which makes
  // the text nine characters long.
  timer.SetTargetTime(server + 100 * 86400 + 3661);
  EXPECT_EQ(digits(), "100010101");
  // A target already past shows zeros, not a negative time.
  timer.SetTargetTime(server - 5);
  EXPECT_EQ(digits(), "00000000");
  // This one counts up from a moment in the past: 65 seconds ago gives 1 minute and 5 seconds.
  timer.SetTimerTime(server - 65);
  EXPECT_EQ(digits(), "00000105");
  timer.SetActive(false);
  // A timer that is not active leaves its digits as they were.
  timer.SetDaily();
  EXPECT_EQ(digits(), "00000105");
}

TEST_F(Widgets, CountsWhatIsTypedAgainstTheLimit) {
  auto& text = field(root, {});
  text.characterLimit = 12;
  auto& counter = root.add<TextCharacterCounter>();
  counter.inputField = text;
  counter.countText = root.add("count").add<Label>();
  text.setText("Hi");
  player.step();
  EXPECT_EQ(counter.countText->text(), "2/12");
  player.type("field", "مرحبا 😀");
  // Typing replaced the first text. Five letters, a space and two for the emoji make 8, so the
  // emoji counts as its two UTF-16 units.
  EXPECT_EQ(counter.countText->text(), "8/12");
}

TEST_F(Widgets, AnUnderlineIsAsWideAsItsText) {
  Node& node = box(root, "link", {}, {600, 100});
  node.remove(node.need<Image>());
  auto& label = node.add<Label>();
  node.add<UnderlineText>();
  label.setText("شروط الاستخدام");
  player.step(0.1);
  const Rect line = node.child("Underline")->screenRect();
  EXPECT_NEAR(line.width, label.layout().width(), 1);
  EXPECT_NEAR(line.x + line.width / 2, 540, 1);
  // The box is 100 high around the middle of the screen at 960, so the line lies in its lower
  // half, between 960 and 1010.
  EXPECT_GT(line.y, 960);
  EXPECT_LT(line.y, 1010);
}

struct Tabs : Widgets {
  Node& tabs = instantiate("tabs", root);
  TabController& control = tabs.need<TabController>();
  std::vector<Node*> pages;
  std::shared_ptr<int> slid = std::make_shared<int>(0);

  Tabs() {
    // The tabs stop touches on this canvas while pages slide, which the tests see as taps that
    // fail.
    root.add<Canvas>();
    for (const char* name : {"one", "two", "three"}) {
      pages.push_back(&box(root, name, {0, -100}, {1000, 1000}));
      control.objectsToSwap.push_back(pages.back());
      pages.back()->setActive(pages.size() == 1);
    }
    control.onSlideFinished.add([count = slid] { ++*count; });
    control.SelectTab(*control.tabButtons[0]);
    player.step();
  }
  // Names the active pages, marking those away from their resting place as aside. So "one " means
  // that the first page alone is shown and has arrived.
  std::string shown() {
    std::string all;
    for (Node* page : pages)
      if (page->active()) all += page->name + (page->position() == Vec2{0, -100} ? " " : " aside ");
    return all;
  }
};

TEST_F(Tabs, SlideToTheChosenPageAndBack) {
  EXPECT_EQ(shown(), "one ");
  EXPECT_FALSE(Tweens::running(TabController::kTransition));
  player.tap("Third Tab");
  player.step(0.1);
  EXPECT_TRUE(Tweens::running(TabController::kTransition));
  // In Arabic the row runs from right to left: a later page comes in from the left while the old
  // one leaves to the right.
  EXPECT_LT(pages[2]->position().x, 0);
  EXPECT_GT(pages[0]->position().x, 0);
  EXPECT_THROW(player.tap("First Tab"), std::runtime_error);  // not while pages slide
  player.step(0.5);
  EXPECT_EQ(shown(), "three ");
  EXPECT_EQ(*slid, 3);
  EXPECT_NEAR(control.tabControllerBar->worldPosition().x, control.tabButtons[2]->node().worldPosition().x,
              1);
  player.tap("First Tab");
  player.step(0.1);
  EXPECT_GT(pages[0]->position().x, 0);
  player.step(0.5);
  EXPECT_EQ(shown(), "one ");
  Localization::currentLanguage = Language::Eng;  // where the row is turned over
  player.tap("Second Tab");
  player.step(0.1);
  EXPECT_GT(pages[1]->position().x, 0);
  // The language is static and would otherwise stay English for the tests that follow.
  Localization::currentLanguage = Language::Ar;
}

TEST_F(Tabs, AChoiceInMidSlideOrAStoppedSlideStillEndsWithOnePage) {
  player.tap("Second Tab");
  // Called directly, because a tap is refused while pages slide.
  control.SelectTab(*control.tabButtons[0]);
  player.step(0.5);
  EXPECT_EQ(shown(), "one ");
  player.tap("Second Tab");
  // The slide is cut off before its end. The page must still come to rest and touches must be let
  // in again, or the next tap would throw.
  UiAnimations::KillAllTweens();
  player.step();
  EXPECT_EQ(shown(), "two ");
  player.tap("Third Tab");
  player.step(0.5);
  EXPECT_EQ(shown(), "three ");
}

TEST_F(Tabs, ALateReplyToAClosedPageTakesNoTouchesFromTheOthers) {
  const auto reply = Action(&control, [](TabController& tabs) { tabs.SelectTab(*tabs.tabButtons[1]); });
  const Action late = reply.pinned();
  tabs.destroy();
  // Choosing a tab shuts out touches until the slide ends. With the tabs destroyed no slide could
  // end, so the late call must not shut them out at all.
  late();
  player.step(0.5);
  EXPECT_TRUE(root.need<Canvas>().touchable);
}

TEST_F(Widgets, APoolGivesBackTheLatestRowAndRefusesStrangers) {
  Node row("row");
  auto &pool = root.add("pool").add<SimpleObjectPool>(), &other = root.add("other").add<SimpleObjectPool>();
  pool.templateObject = other.templateObject = row;
  Node* rows[] = {&pool.GetObject(), &pool.GetObject(), &pool.GetObject()};
  for (Node* each : rows) {
    each->setParent(root);
    pool.ReturnObject(*each);
    // Were the row kept twice, two calls of GetObject would hand out the same row.
    pool.ReturnObject(*each);  // once is enough
    EXPECT_FALSE(each->shown());
  }
  // The last row returned comes first, so the rows appear in the order 2, 1, 0.
  for (int i = 2; i >= 0; --i) EXPECT_EQ(&pool.GetObject(), rows[i]);
  EXPECT_TRUE(rows[0]->shown());
  // The row came from the other pool, so it is destroyed here instead of being kept for later use.
  other.ReturnObject(*rows[0]);
  EXPECT_FALSE(rows[0]->alive());
  EXPECT_NE(&other.GetObject(), rows[0]);
}

TEST_F(Widgets, PagesFlipOneAtATime) {
  Node& slider = box(root, "slider", {}, {320, 600});
  Node& row = slider.add("row");
  // Pages are 320 wide and 340 apart, so page n rests with the row at -340 * n.
  for (float i = 0; i < 3; ++i) box(row, "page", {i * 340, 0}, {320, 600});
  // An inactive child is no page: the row must end at the third one, at -680.
  box(row, "unused page", {}, {320, 600}).setActive(false);
  auto& pages = slider.add<ObjectSlider>();
  pages.sliderRect = row;
  pages.childObjectSize = row.child(0);
  pages.leftArrowBtn = box(root, "left", {-300, 0}, {50, 50}).get<Image>();
  pages.rightArrowBtn = box(root, "right", {300, 0}, {50, 50}).get<Image>();
  player.step();
  // Drags from the middle of the slider and waits a second, so the value returned is where the row
  // has come to rest.
  auto drag = [&](float way, float down = 0) {
    player.drag({540, 960}, {540 + way, 960 + down}, 0.1);
    player.step(1);
    return row.position().x;
  };
  EXPECT_EQ(drag(-60), -340);
  EXPECT_TRUE(pages.leftArrowBtn->node().active());
  EXPECT_EQ(drag(-60), -680);
  EXPECT_FALSE(pages.rightArrowBtn->node().active());
  EXPECT_EQ(drag(-60), -680);  // the last one springs back
  EXPECT_EQ(drag(60), -340);
  EXPECT_EQ(drag(0, 60), -340);
  // Mostly downwards, so it does not count as a flip although it also moves sideways.
  EXPECT_EQ(drag(-10, 60), -340);
  EXPECT_EQ(drag(60), 0);
  EXPECT_FALSE(pages.leftArrowBtn->node().active());
  EXPECT_EQ(drag(60), 0);

  // However short or slow: it never rests beside a page, nor beyond the last one.
  EXPECT_EQ(drag(20), 0);
  // Tries lengths from 0.1 to almost 1 second, one sixtieth apart, each from the middle page. A
  // fault that shows at one particular speed would slip past a single drag.
  for (double seconds = 0.1; seconds < 1; seconds += 1.0 / 60) {
    pages.ShowPage(1);
    player.drag({540, 960}, {340, 960}, seconds);
    player.step(1);
    EXPECT_EQ(row.position().x, -680) << seconds;
  }
}

struct Keyboard : Widgets {
  Node& panel = box(root, "panel", {30, 100}, {800, 800});
  KeyboardScreenArea& area = root.add<KeyboardScreenArea>();
  Keyboard() { area.content = panel; }
  // The height is static and has to be cleared for the tests that follow.
  ~Keyboard() override { KeyboardScreenArea::keyboardHeight = 0; }
};

TEST_F(Keyboard, ThePanelGlidesAboveItAndBack) {
  area.inputFields = {field(panel, {})};
  player.step();
  player.tap("field");
  player.step(6);
  EXPECT_NEAR(panel.localPosition().y, -910, 0.5);  // just above the screen's lower edge
  KeyboardScreenArea::keyboardHeight = 800;
  player.step(5);
  // The panel keeps 50 above the keyboard's upper edge: -960 + 800 + 50 is -110. Without a height
  // it was -960 + 50, or -910.
  EXPECT_NEAR(panel.localPosition().y, -110, 0.5);
  EXPECT_EQ(panel.localPosition().x, 30);
  player.enter();
  player.step(5);
  EXPECT_NEAR(panel.localPosition().y, 100, 0.5);
}

TEST_F(Keyboard, AScrollViewGoesToTheFieldAndJumpsBack) {
  panel.setY(0);
  auto& view = root.add<ScrollView>();
  view.content = panel;
  area.scrollRect = view;
  area.isScrollrectType = true;
  area.targetYPos = {400, 500};
  KeyboardScreenArea::keyboardHeight = 800;
  player.step(1);
  // The keyboard's height alone moves nothing here: the list waits to be told which field was
  // touched.
  EXPECT_EQ(panel.localPosition().y, 0);
  // The number is an index into targetYPos, so 1 takes the 500. The 7 used later is beyond its two
  // entries.
  area.Onclick(1);
  player.step(6);
  EXPECT_NEAR(panel.localPosition().y, 340, 0.5);
  area.Onclick(7);  // no such field: it stays
  player.step(1);
  EXPECT_NEAR(panel.localPosition().y, 340, 0.5);
  area.OnEditEnd();
  // No step lies between, so the way back is a jump and not a glide.
  EXPECT_EQ(panel.localPosition().y, 0);
  EXPECT_EQ(view.movement, ScrollView::Movement::Elastic);
}

TEST_F(Widgets, AFieldInAListScrollsItAndOpensAtATap) {
  Node& view = box(root, "view", {}, {600, 600});
  view.add<Clip>();
  auto& scroll = view.add<ScrollView>();
  Node& content = view.add("content");
  content.setAnchors({0, 1}, {1, 1});
  content.setPivot({0.5f, 1});
  content.setPosition({});
  content.setSizeDelta({0, 2000});
  scroll.content = content;
  // The field lies 300 below the content's top edge, 1000 - 700, which is the middle of the view.
  // The drag below therefore starts on the field and must scroll the list without opening it.
  auto& text = field(content, {0, 700});
  player.step();
  player.drag({540, 960}, {540, 860});
  EXPECT_GT(scroll.offset(), 50);
  EXPECT_FALSE(text.editing());
  player.step(1);
  player.tap("field");
  EXPECT_TRUE(text.editing());
}

TEST_F(Widgets, AChatAvatarStaysInViewBesideItsMessages) {
  Node &view = root.add("view"), &content = view.add("content"), &strip = content.add("strip");
  strip.setSizeDelta({80, 400});
  strip.setPosition({-25, -300});
  auto& value = strip.add<Slider>();
  auto& slider = strip.add<ChatAvatarSlider>();
  const struct {
    float scrolled;
    bool pinned;
    float value;
  } moves[] = {{300, false, 0},     {301, true, 0}, {580, true, 0},
               {581, false, 0.95f}, {400, true, 0}, {10, false, 0}};
  // The rows build on each other with the same strip, so they also cover the ways back: from 581
  // to 400 it is pinned again, and at 10 it returns to the content.
  for (const auto& move : moves) {
    content.setY(move.scrolled);
    // While pinned, the strip hangs on the view, where the scrolling content cannot carry it away.
    // Outside that range it goes back into the content at the given -300.
    slider.ShowSlideAvatar(content, -300);
    EXPECT_EQ(strip.parent(), move.pinned ? &view : &content) << move.scrolled;
    EXPECT_EQ(strip.position(), (Vec2{-25, move.pinned ? -90.0f : -300.0f})) << move.scrolled;
    EXPECT_EQ(value.value(), move.value) << move.scrolled;
  }
}

TEST_F(Widgets, ANoticeFadesAtATouchAnywhereAndCanComeAgain) {
  Node& notice = box(root, "notice", {}, {100, 100});
  auto& fade = notice.add<FadeOnClickScript>();
  fade.groupObject = notice.add<FadeGroup>();
  auto told = std::make_shared<int>(0);
  fade.onFadeFinished.add([told] { ++*told; });
  player.step(1);
  EXPECT_TRUE(notice.active());
  // Far from the notice, which is 100 wide in the middle of the screen: the touch need not hit it.
  player.tapAt({10, 10});
  player.step(0.15);
  EXPECT_LT(fade.groupObject->alpha(), 1);
  player.step(0.3);
  EXPECT_FALSE(notice.active());
  // The opacity is restored once the notice is hidden, or it would be invisible when shown again.
  EXPECT_EQ(fade.groupObject->alpha(), 1);
  EXPECT_EQ(*told, 1);
}

TEST_F(Widgets, FireworksGoOffAgainWithinTheirRectangle) {
  Node& node = root.add("fireworks");
  auto& particles = node.add<Particles>();
  particles.lifetime = 0.2f;
  particles.playOnEnable = false;
  auto& fireworks = node.add<FireworksPaticle>();
  fireworks.StartXPos = fireworks.EndXPos = 400;
  fireworks.StartYPos = 900;
  fireworks.EndYPos = 1000;
  player.step();
  // Playing on enable is switched off above, so it is the fireworks component that starts the
  // particles.
  EXPECT_FALSE(particles.stopped());
  // Moved out of the rectangle on purpose. A burst lives 0.2 seconds, so within the next second a
  // new one must go off and bring the node back inside.
  node.setWorldPosition({0, 0});
  player.step(1);
  EXPECT_NEAR(node.worldPosition().x, 400, 0.1);
  EXPECT_GE(node.worldPosition().y, 899);
  EXPECT_LE(node.worldPosition().y, 1001);
}

}  // namespace
}  // namespace velmora
