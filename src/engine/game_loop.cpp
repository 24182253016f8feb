/*
 * Runs the game in its window: waits for SDL events, passes them on to Input and Stage, and moves
 * the stage by one tick when a frame is due. A tick paints only when something changed, and after
 * a stretch without drawing or events the frames become longer to save work. Other threads don't
 * touch the window; they push an SDL event, which also ends the wait. FrameTime turns the measured
 * time between ticks into the time that the game sees.
 */
#include "engine/game_loop.h"

#include <SDL.h>

#include <algorithm>
#include <csignal>
#include <utility>

#include "core/clock.h"
#include "core/main_thread.h"
#include "engine/controls/input.h"
#include "engine/graphic.h"
#include "engine/mixer.h"
#include "engine/stage.h"

namespace velmora {
namespace {

constexpr double kFrame = 1.0 / 60;
constexpr double kQuietFrame = 0.05;  // while nothing moves; a touch or a reply ends it at once
constexpr int kQuietAfter = 30;       // frames in which nothing was drawn
constexpr Sint32 kRaise = 1;          // an event's code
GameLoop* running = nullptr;
// Outside the object, so that the static quit() can set it; the constructor clears it for a new
// loop.
bool quitting = false;

// Stage and sound stop together, and tick() does no more than count quiet frames until the stage
// goes on.
void pause(bool paused) {
  Stage::get().pause(paused);
  Mixer::setPaused(paused);
}

constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
    {SDLK_ESCAPE, Key::Back},     {SDLK_AC_BACK, Key::Back},    {SDLK_RETURN, Key::Return},
    {SDLK_KP_ENTER, Key::Return}, {SDLK_BACKSPACE, Key::Erase}, {SDLK_DELETE, Key::Delete},
    {SDLK_LEFT, Key::Left},       {SDLK_RIGHT, Key::Right},     {SDLK_UP, Key::Up},
    {SDLK_DOWN, Key::Down},       {SDLK_HOME, Key::Home},       {SDLK_END, Key::End},
    {SDLK_TAB, Key::Next},        {SDLK_F2, Key::Shake}};

// An Arabic or Persian keyboard has a letter of its own there.
bool isLetter(const SDL_Keysym& pressed, SDL_Keycode letter, SDL_Scancode place) {
  // On a Dvorak keyboard the key in the place of C types j, which is below 0x80, so only the
  // symbol counts. An Arabic letter lies above 0x7f, and there the place decides.
  return pressed.sym == letter || (pressed.sym > 0x7f && pressed.scancode == place);
}

// Such a keyboard types its letter all the same. With Alt, Ctrl is how some reach more letters.
bool isShortcut() { return SDL_GetModState() & KMOD_CTRL && !(SDL_GetModState() & KMOD_ALT); }

void keyDown(const SDL_Keysym& pressed) {
#ifndef NDEBUG
  if (pressed.sym == SDLK_F3) return pause(!Stage::get().paused());
#endif
  // A combination that isn't one of these three goes on to the table below, so Ctrl with an arrow
  // still counts as the arrow.
  if (isShortcut()) {
    if (isLetter(pressed, SDLK_c, SDL_SCANCODE_C)) return Input::key(Key::Copy);
    if (isLetter(pressed, SDLK_v, SDL_SCANCODE_V)) return Input::key(Key::Paste);
    if (isLetter(pressed, SDLK_a, SDL_SCANCODE_A)) return Input::key(Key::Select);
  }
  for (const auto& [code, key] : kKeys)
    if (code == pressed.sym) return Input::key(key);
}

// SDL doesn't hear of a pointer that comes back from a web page over the window until it moves again.
SDL_Point pointer(const SDL_MouseButtonEvent& event, SDL_Window* window) {
  SDL_Point place{event.x, event.y};
  // With a motion still in the queue, or on another platform, the event's own place is used.
  // Otherwise the screen is asked, and the window's corner taken off: 900 on the screen with the
  // corner at 700 is 200.
  if (SDL_HasEvent(SDL_MOUSEMOTION) || std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return place;
  SDL_Point corner{};
  SDL_GetWindowPosition(window, &corner.x, &corner.y);
  SDL_GetGlobalMouseState(&place.x, &place.y);
  return {place.x - corner.x, place.y - corner.y};
}

void bringForward(SDL_Window* window) {
  SDL_ShowWindow(window);
  // Only a minimised window is restored, because SDL would also bring a maximised one back to its
  // smaller size.
  if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
  SDL_RaiseWindow(window);
}

}  // namespace

double FrameTime::count(double passed, double length) {
  passed = std::min(passed, 0.1);
  // Lateness of the frame before raises the limit. After a punctual frame, 0.1 s at a length of
  // 1/60 counts as 0.033 and 0.067 is owed; a second such frame may count its full 0.1.
  const double most = length + std::max(kFrame, std::exchange(late_, passed - length));
  const double now = std::min(passed, most), back = owed_ / 8;
  // What is counted and what is owed add up to the time passed, apart from anything above 0.1 s,
  // which is dropped. An owed 0.067 gives back 0.008 in the next frame.
  owed_ += passed - now - back;
  return now + back;
}

GameLoop::GameLoop(std::unique_ptr<Window> window) : window_(std::move(window)) {
  running = this;
  quitting = false;
  // The empty event has code 0, so it raises nothing; it only ends the wait in events(). The
  // signal set up below stays ignored if it was so before, as under nohup.
  MainThread::onPost([] {
    SDL_Event event{};
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
  });
  // A terminal that is closed ends the game as SIGTERM does, which SDL takes for the closed window.
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

GameLoop::~GameLoop() {
  MainThread::onPost(nullptr);
  running = nullptr;
}
GameLoop* GameLoop::current() { return running; }
void GameLoop::quit() { quitting = true; }

// SDL lets any thread push events, while the window itself is handled in events(), on the loop's
// own thread.
void GameLoop::raise() {
  SDL_Event event{};
  event.type = SDL_USEREVENT;
  event.user.code = kRaise;
  SDL_PushEvent(&event);
}

void GameLoop::events(int waitMilliseconds) {
  SDL_Event event;
  // Waits for the first event at most; the rest of the queue is emptied without waiting.
  bool any = waitMilliseconds > 0 ? SDL_WaitEventTimeout(&event, waitMilliseconds) : SDL_PollEvent(&event);
  // Any event, even one that only wakes the loop, brings back the short frames.
  if (any) quietFrames_ = 0;
  for (; any; any = SDL_PollEvent(&event)) {
    auto at = [&](int x, int y) { return window_->toUnits(static_cast<float>(x), static_cast<float>(y)); };
    switch (event.type) {
      case SDL_QUIT:
        quitting = true;
        break;
      case SDL_USEREVENT:
        if (event.user.code == kRaise) bringForward(window_->handle());
        break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) {
          const SDL_Point place = pointer(event.button, window_->handle());
          Input::press(at(place.x, place.y));
        }
        break;
      case SDL_MOUSEMOTION:
        Input::move(at(event.motion.x, event.motion.y));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
          const SDL_Point place = pointer(event.button, window_->handle());
          Input::release(at(place.x, place.y));
        }
        break;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        Input::wheel(at(x, y), event.wheel.preciseY);
        break;
      }
      case SDL_TEXTINPUT:
        // The same test as in keyDown(), so that a letter used as a shortcut isn't typed as well.
        if (!isShortcut()) Input::type(event.text.text);
        break;
      case SDL_KEYDOWN:
        keyDown(event.key.keysym);
        break;
      case SDL_WINDOWEVENT:
        switch (event.window.event) {
          case SDL_WINDOWEVENT_MINIMIZED:
          case SDL_WINDOWEVENT_HIDDEN:
            pause(true);
            break;
          case SDL_WINDOWEVENT_RESTORED:
          case SDL_WINDOWEVENT_SHOWN:
            pause(false);
            break;
          case SDL_WINDOWEVENT_FOCUS_LOST:
            Stage::get().focus(false);
            break;
          case SDL_WINDOWEVENT_FOCUS_GAINED:
            Stage::get().focus(true);
            break;
          case SDL_WINDOWEVENT_EXPOSED:
            // A quiet stage paints nothing, so an uncovered window is presented here without a
            // tick.
            window_->present();
            break;
          default:
            break;
        }
        break;
      default:
        break;
    }
  }
}

void GameLoop::tick(double seconds) {
  Stage& stage = Stage::get();
  // Counted before the pause is looked at, so a paused game also falls back to long frames.
  ++quietFrames_;
  if (stage.paused()) return;
  stage.frame(static_cast<float>(seconds));
  // takeChange() stands first so that it is asked in each frame, even when the window is outdated
  // anyway.
  if (stage.takeChange() || window_->outdated()) {
    Scenery::paint(window_->beginFrame());
    window_->present();
    ++drawn_;
    quietFrames_ = 0;
  }
  stage.endFrame();
  Input::endFrame();
}

void GameLoop::run() {
  FrameTime time;
  double last = Clock::sinceStart();
  while (!quitting) {
    const double length = quietFrames_ > kQuietAfter ? kQuietFrame : kFrame;
    // The wait is cut to whole milliseconds: 12.7 left becomes 12. A frame that is already late
    // doesn't wait.
    events(std::max(0, static_cast<int>((last + length - Clock::sinceStart()) * 1000)));
    const double now = Clock::sinceStart();
    // An event may end the wait early; `last` then stays, and the time goes on adding up. The
    // millisecond allows for the cut above.
    if (now - last < kFrame - 0.001) continue;
    tick(time.count(now - last, length));
    // Taken from the clock and not from the plan, so a late frame isn't followed by a burst of
    // short ones.
    last = now;
  }
  Stage::get().quit();
}

}  // namespace velmora
