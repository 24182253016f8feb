/*
 * Shows web pages through a helper program, to which it sends orders as JSON and from which it
 * hears events. Instance starts the helper when needed and gives null where it can't run. Events
 * are posted to the main thread, where hear turns them into callbacks. Orders given while no
 * helper runs are dropped, though margins and visibility are remembered.
 */
#include "platform/web_view.h"

#include <SDL.h>

#include <cmath>
#include <filesystem>

#include "core/localization.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "core/settings.h"
#include "engine/game_loop.h"
#include "engine/stage.h"
#include "platform/helper_process.h"

// After the game's own headers: X11 defines words such as None as macros.
#include <SDL_syswm.h>

namespace velmora {

namespace {

// Looked for beside the game's own program; an empty text means that it isn't there.
std::string helperProgram() {
  char* folder = SDL_GetBasePath();
  const std::string program = std::string(folder ? folder : "") + "velmora-web";
  SDL_free(folder);
  return std::filesystem::exists(program) ? program : "";
}

// Of the game's window on an X display; 0 when it has none.
int64_t xWindow() {
  SDL_SysWMinfo info;
  // SDL reads this version to know the layout of the struct, so it must be filled in before the
  // call below.
  SDL_VERSION(&info.version);
  SDL_Window* window = GameLoop::current() ? GameLoop::current()->window().handle() : nullptr;
  if (!window || !SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return 0;
  return static_cast<int64_t>(info.info.x11.window);
}

std::string errorPage() {
  return "<html><body style='margin:30% 10%;font:5vw sans-serif;color:#4c4c4c;text-align:center'><p "
         "dir=auto>" +
         Localization::GetText("network error") + "</p></body></html>";
}

}  // namespace

NativeWebView* NativeWebView::Instance() {
  static Ref<NativeWebView> instance;
  if (!instance) instance = Stage::get().single<NativeWebView>("WebView");
  // begin runs at each call, so a helper that has ended is started again here.
  return instance->begin() ? instance.get() : nullptr;
}

bool NativeWebView::begin() {
  if (process_) return true;
  const auto window = xWindow();
  const std::string program = helperProgram();
  if (!window || program.empty()) return false;
  process_ = std::make_shared<HelperProcess>(program, [self = Ref<NativeWebView>(this)](const Json& event) {
    MainThread::post([self, event] {
      // Tested only when the posted task runs, because the view may be gone by then.
      if (self) self->hear(event);
    });
  });
  process_->send(Json::object({{"do", "start"},
                               {"window", window},
                               {"linkScheme", linkScheme},
                               {"pageScript", pageScript},
                               {"errorPage", errorPage()},
                               {"authority", Settings::text("tls.authorityFile")}}));
  // A new helper has been told no place yet. Forgetting the last one makes the next place() send
  // it even if nothing has moved.
  placed_ = {};
  return true;
}

void NativeWebView::hear(const Json& event) {
  const std::string kind = event["event"].toText(""), text = event["text"].toText("");
  canGoBack_ = event["canGoBack"].toBool(false);
  if (kind == "started") onStarted(text);
  if (kind == "loaded") onLoaded(text);
  if (kind == "hooked") onHooked(text);
  if (kind == "error") onError(text);
  if (kind == "message") onMessage(text);
  if (kind == "back") onBack();
  // An event without a name means that the helper has ended. process_ is cleared before the
  // callbacks, so one that calls Instance gets a new helper. onBack follows the error as if the
  // player had pressed back.
  if (kind.empty()) {
    process_ = nullptr;  // the next page starts another one
    onError("velmora-web has ended");
    onBack();
  }
}

void NativeWebView::setMargins(float left, float top, float right, float bottom) {
  left_ = left, top_ = top, right_ = right, bottom_ = bottom;
  place();
}

// Follows the window's size.
void NativeWebView::update() {
  if (visible_) place();
}

void NativeWebView::place() {
  if (!process_ || !GameLoop::current()) return;
  const Window& window = GameLoop::current()->window();
  const Vec2 corner = window.toUnits(0, 0);
  // Measured over 100 pixels: if they span 50 units, this is 2. The window's corner needn't lie at
  // 0 units, so it is subtracted first: with corner.x at -10, a left margin of 30 gives (30 + 10)
  // * 2 = 80 pixels.
  const float pixels = 100 / (window.toUnits(100, 0).x - corner.x);  // for each unit
  auto pixel = [&](float units) { return static_cast<int>(std::lround(units * pixels)); };
  const Json place = Json::object({{"do", "place"},
                                   {"x", pixel(left_ - corner.x)},
                                   {"y", pixel(top_ - corner.y)},
                                   {"width", pixel(kScreen.x - left_ - right_)},
                                   {"height", pixel(kScreen.y - top_ - bottom_)}});
  // update comes here repeatedly while the view is visible, so only a place that differs from the
  // last one is sent.
  if (std::exchange(placed_, place) != place) process_->send(place);
}

void NativeWebView::setVisible(bool visible) {
  // Kept even without a helper, since update goes by it.
  visible_ = visible;
  send("show", {"visible", visible});
}

void NativeWebView::load(const std::string& address) { send("load", {"address", address}); }
void NativeWebView::run(const std::string& script) { send("run", {"script", script}); }
void NativeWebView::goBack() { send("back", {}); }

void NativeWebView::send(const char* what, Json::Member detail) {
  if (process_) process_->send(Json::object({{"do", what}, std::move(detail)}));
}

}  // namespace velmora
