/*
 * Runs the real game loop and window on SDL's dummy display and checks how events from outside
 * reach the game. Most tests put SDL events into the queue or call Input directly, then let the
 * loop run until something ends it, and look at a field or at what Listener heard. As nothing is
 * handled before the loop runs, events can be queued in advance and keep their order. FrameTime is
 * tested alone, with made-up clocks.
 */
#include <SDL.h>

#include <csignal>

#include "engine/controls/input_field.h"
#include "engine/game_loop.h"
#include "stage_fixture.h"
#include "variable.h"

namespace velmora {
namespace {

// The game's own loop and window, on a display that shows nothing.
struct GameWindow : StageTest {
  // Declared before the loop, because SDL reads the variable when the window is opened.
  const Variable driver{"SDL_VIDEODRIVER", "dummy"};
  std::unique_ptr<GameLoop> loop = std::make_unique<GameLoop>(std::make_unique<Window>("Velmora"));

  ~GameWindow() override {
    // The window has to be closed before SDL's video part is shut down below.
    loop.reset();
    // The stage is shared by all tests, and a loop that ends leaves the game paused.
    stage.pause(false);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  SDL_Window* window() { return loop->window().handle(); }
  void tell(SDL_WindowEventID what) {
    SDL_Event event{SDL_WINDOWEVENT};
    event.window.windowID = SDL_GetWindowID(window());
    event.window.event = static_cast<uint8_t>(what);
    SDL_PushEvent(&event);
  }
  static void press(SDL_Keycode key, SDL_Scancode place = SDL_SCANCODE_UNKNOWN) {
    SDL_Event event{SDL_KEYDOWN};
    event.key.keysym.sym = key;
    event.key.keysym.scancode = place;
    SDL_PushEvent(&event);
  }
};

struct Listener : Component {
  std::string heard;
  void appPaused(bool paused) override { heard += paused ? "paused " : "resumed "; }
  void appFocused(bool focused) override { heard += focused ? "focus " : "no-focus "; }
  void appQuits() override { heard += "quits"; }
  void update() override {
    if (Input::wentDown(Key::Shake)) heard += "shake ";
    // Back ends the loop, so a test that queues it needs no quit event. Shake is looked at first,
    // so it is heard even in the same frame.
    if (!Input::wentDown(Key::Back)) return;
    heard += "back ";
    GameLoop::quit();
  }
};

TEST(FrameTime, KeepsUpWithTheClockAndNeverLeaps) {
  constexpr double kFrame = 1.0 / 60;
  using Pattern = std::vector<double>;
  // Steady, slow and uneven clocks; the pattern is repeated until 20 seconds have passed.
  for (const Pattern& pattern :
       {Pattern{kFrame}, {0.05}, {0.05, kFrame}, {0.1, kFrame}, {0.08, kFrame, kFrame}, {0.03, 0.05, 0.1}}) {
    FrameTime time;
    double passed = 0, counted = 0;
    for (size_t i = 0; passed < 20; ++i) {  // as long as a question
      const double frame = pattern[i % pattern.size()];
      passed += frame;
      counted += time.count(frame, kFrame);
    }
    // The counted time may fall behind the clock by 2 percent at most, and must not run ahead of
    // it.
    EXPECT_GT(counted, 0.98 * passed) << testing::PrintToString(pattern);
    EXPECT_LT(counted, passed + 0.001) << testing::PrintToString(pattern);
  }
  // Even after a hitch of 3 seconds a frame counts for about two display frames at most, 1/30 of a
  // second, and so do those that follow.
  for (const double hitch : {0.05, 0.1, 3.0}) {
    FrameTime time;
    for (const double frame : {hitch, kFrame, kFrame, kFrame})
      EXPECT_LT(time.count(frame, kFrame), 2.01 * kFrame) << hitch;
  }
}

TEST(Window, OpensOnlyWhereSomebodySeesIt) {
  const Variable driver("SDL_VIDEODRIVER"), display("DISPLAY"), wayland("WAYLAND_DISPLAY", "none");
  EXPECT_THROW(Window("Velmora"), std::runtime_error);
}

TEST_F(GameWindow, CtrlASelectsOnAnArabicKeyboardToo) {
  auto& field = root.add("field").add<InputField>();
  field.label = &root.add("label").add<Label>();
  field.setText("سلام");
  field.Activate();
  // press() leaves the modifiers out of its events, so Ctrl is set in SDL's own state. That is
  // global and is reset after the run.
  SDL_SetModState(KMOD_LCTRL);
  // The key in the place of A writes an Arabic letter here, so only the scancode tells that it is
  // Ctrl+A.
  press(0x0634, SDL_SCANCODE_A);
  // Empties the field only if everything was selected; otherwise it would take a single letter.
  press(SDLK_BACKSPACE);
  SDL_Event end{SDL_QUIT};
  // Queued last, so both keys are handled before the loop ends.
  SDL_PushEvent(&end);
  loop->run();
  SDL_SetModState(KMOD_NONE);
  EXPECT_EQ(field.text(), "");
}

TEST_F(GameWindow, KeysForTwoLettersWriteBoth) {
  auto& field = root.add("field").add<InputField>();
  field.label = &root.add("label").add<Label>();
  field.Activate();
  Input::type("س");
  // A single character that stands for lam and alef joined; the field must hold them as two
  // letters.
  Input::type("\uFEFB");  // as X11 tells the key where it doesn't compose
  Input::type("م");
  EXPECT_EQ(field.text(), "سلام");
}

TEST_F(GameWindow, WhatIsCopiedCanBePastedButNoPassword) {
  auto& field = root.add("field").add<InputField>();
  field.label = &root.add("label").add<Label>();
  SDL_SetClipboardText("before");
  // The password comes first, while the clipboard still holds 'before'. As copying it does
  // nothing, the paste replaces the selection with that old text.
  for (const auto& [content, pasted] :
       {std::pair(InputField::Content::Password, "before"), {InputField::Content::Any, "سلام"}}) {
    field.content = content;
    field.setText("سلام");
    field.Activate();
    for (const Key key : {Key::Select, Key::Copy, Key::Paste}) Input::key(key);
    EXPECT_EQ(field.text(), pasted);
  }
}

TEST_F(GameWindow, TellsTheGameWhatHappensToIt) {
  auto& listener = root.add("listener").add<Listener>();
  // Opening the window may have queued events of its own, which the listener would hear as well.
  SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
  for (auto event : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_HIDDEN,
                     SDL_WINDOWEVENT_SHOWN, SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED})
    tell(event);
  press(SDLK_F2);
  press(SDLK_ESCAPE);
  loop->run();
  // Being minimised or hidden both count as a pause. Everything from the second 'no-focus' on
  // comes from the loop's own ending after Back.
  EXPECT_EQ(listener.heard, "paused resumed paused resumed no-focus focus shake back no-focus paused quits");
}

TEST_F(GameWindow, EndsInOrderWithItsTerminal) {
  auto& listener = root.add("listener").add<Listener>();
  SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
  // Raised before the loop runs, so the signal has to be remembered until then.
  std::raise(SIGHUP);
  loop->run();
  EXPECT_EQ(listener.heard, "no-focus paused quits");
}

TEST_F(GameWindow, ComesForwardWhenItIsWanted) {
  struct Waiter : Component {
    void appPaused(bool paused) override {
      // Only coming back ends the loop, so run() returns only if the hidden window was shown
      // again.
      if (!paused) GameLoop::quit();
    }
  };
  root.add("waiter").add<Waiter>();
  SDL_HideWindow(window());
  GameLoop::raise();
  loop->run();
  EXPECT_TRUE(SDL_GetWindowFlags(window()) & SDL_WINDOW_SHOWN);
}

TEST_F(GameWindow, ShowsTheWholeScreenInItsShapeAtAnySize) {
  // The exact shape of 9 to 16, one too wide, one too high and one very small.
  constexpr SDL_Point kSizes[] = {{540, 960}, {1300, 700}, {400, 1100}, {97, 90}};
  for (const SDL_Point& size : kSizes) {
    SDL_SetWindowSize(window(), size.x, size.y);
    const long drawn = loop->framesDrawn();
    loop->tick(0.016);
    EXPECT_EQ(loop->framesDrawn(), drawn + 1);
    const auto [width, height, pixels] = loop->window().capture();
    EXPECT_TRUE(width == size.x || height == size.y) << width << " x " << height;
    EXPECT_LE(width, size.x);
    EXPECT_LE(height, size.y);
    // In the window of 1300 by 700 the height decides: 700 * 9 / 16 gives a width of about 394.
    // The tolerance allows for whole pixels.
    EXPECT_NEAR(width * 16.0 / 9, height, 1.5);

    // What is seen there is touched there.
    const int x = (size.x - width) / 2 + width / 20, y = (size.y - height) / 2 + height / 30;
    // The picture is centred, so half of the space left over comes first. A twentieth of 1080
    // units is 54 and a thirtieth of 1920 is 64; in the smallest window one pixel is about 21
    // units, hence the wide tolerance.
    const Vec2 touched = loop->window().toUnits(static_cast<float>(x), static_cast<float>(y));
    EXPECT_NEAR(touched.x, 54, 12);
    EXPECT_NEAR(touched.y, 64, 24);
  }
}

}  // namespace
}  // namespace velmora
