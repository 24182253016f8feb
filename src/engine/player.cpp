/*
 * Plays the stage by script: look() finds a node, the tap, type and drag methods feed presses and
 * keys to Input, and frame() lets the stage react between them. Game time passes through frame()
 * alone, which moves the held clock before it runs the stage. stepUntil() and settle() spend game
 * time, whereas waitFor() and waitForErrands() run frames of zero seconds and measure their
 * patience on the real clock. Exceptions that reach the log gather in a list shared with the log's
 * listener until errors() takes them out.
 */
#include "engine/player.h"

#include <chrono>
#include <mutex>
#include <stdexcept>

#include "core/clock.h"
#include "core/localization.h"
#include "core/log.h"
#include "core/main_thread.h"
#include "engine/controls/input.h"
#include "engine/controls/input_field.h"
#include "engine/controls/scroll_view.h"
#include "engine/graphic.h"
#include "engine/stage.h"
#include "engine/tween.h"

namespace velmora {
namespace {

constexpr double kFrame = 1.0 / 60;
// Guards the list behind errors_, which the log's listener fills and errors() empties.
std::mutex errorLock;

using Real = std::chrono::steady_clock;
// Measured on the real clock, because the held one stands still during frame(0) and a limit on it
// would never be reached.
double since(Real::time_point start) { return std::chrono::duration<double>(Real::now() - start).count(); }

// The middle decides, since that is where a tap goes: a node that shows only an edge, with its
// middle outside the screen, doesn't count.
bool onScreen(const Node& node) {
  const Rect place = node.screenRect();
  const Vec2 middle{place.x + place.width / 2, place.y + place.height / 2};
  return place.width > 0 && place.height > 0 && Rect{0, 0, kScreen.x, kScreen.y}.contains(middle);
}

Vec2 middleOf(const Node& node) {
  const Rect place = node.screenRect();
  return {place.x + place.width / 2, place.y + place.height / 2};
}

// The control that a touch on this node would reach.
Node* control(Node* at) {
  // The node itself comes first, then its parents, so a label inside a button leads to the button.
  for (; at; at = at->parent())
    if (at->get<Touchable>()) return at;
  return nullptr;
}

// Where a touch reaches it.
Vec2 reach(Node& node) {
  const Vec2 at = middleOf(node);
  Graphic* hit = Scenery::hit(at);
  Node* wanted = control(&node);
  if (!wanted) throw std::runtime_error("'" + node.name + "' is nothing to tap");
  // Controls are compared, not graphics: hitting the label or the picture of the wanted button is
  // as good as hitting the button's own node.
  if (!hit || control(&hit->node()) != wanted)
    throw std::runtime_error("a tap on '" + node.name + "' would hit " +
                             (hit ? "'" + hit->node().name + "'" : "nothing"));
  return at;
}

}  // namespace

Player::Player(float pixelsPerUnit)
    : window_(Window::offScreen(pixelsPerUnit)), errors_(std::make_shared<std::vector<std::string>>()) {
  // A clock that is already held keeps its time, so a caller can choose the moment before making a
  // player.
  if (!Clock::held()) Clock::hold(Clock::unixMilliseconds(), "Asia/Dubai");
  // The listener has its own share of the list, so the list lives as long as the listener does,
  // even beyond the player.
  Log::listen([errors = errors_](LogKind kind, const std::string& text) {
    std::lock_guard guard(errorLock);
    if (kind == LogKind::Exception) errors->push_back(text);
  });
  Stage::get().frame(1);  // whoever has tapped there before, it wasn't just now
}

Player::~Player() {
  Log::listen({});
  Clock::release();
}

std::vector<std::string> Player::errors() {
  std::lock_guard guard(errorLock);
  // Leaves an empty list behind, so each error is handed out once.
  return std::exchange(*errors_, {});
}

void Player::frame(double seconds) {
  Clock::advance(seconds);
  Stage::get().frame(static_cast<float>(seconds));
  Stage::get().endFrame();
  Input::endFrame();
}

void Player::step(double seconds) {
  // The last frame takes what remains: 0.04 seconds make two full frames and one of about 0.0067.
  // The tiny limit keeps a rounding remainder from becoming a frame of its own.
  for (double left = seconds; left > 1e-9; left -= kFrame) frame(std::min(left, kFrame));
}

void Player::waitForErrands() {
  const auto start = Real::now();
  while (!MainThread::idle()) {
    if (since(start) > 30) throw std::runtime_error("something under way doesn't come back");
    MainThread::wait(0.01);
    // Zero seconds let the stage run with what has arrived while game time stands still.
    frame(0);
  }
}

void Player::stepUntil(const std::function<bool()>& holds, const std::string& what, double most) {
  // The condition is tested before the first frame, so one that already holds costs no game time,
  // and only after errands are done. With a limit of 0 there is still one frame and a second test.
  for (double stepped = 0;; stepped += kFrame) {
    waitForErrands();
    if (holds()) return;
    if (stepped > most) throw std::runtime_error("waited in vain for " + what);
    frame(kFrame);
  }
}

void Player::waitFor(const std::function<bool()>& holds, const std::string& what, double mostRealSeconds) {
  for (const auto start = Real::now(); !holds();) {
    if (since(start) > mostRealSeconds) throw std::runtime_error("waited in vain for " + what);
    MainThread::wait(0.01);
    frame(0);
  }
}

void Player::settle() {
  // Three frames in a row must pass without a change; a single change starts the count again.
  // After 600 frames, 10 seconds of game time, it returns without throwing, so an endless
  // animation can't hold it up.
  for (int quiet = 0, frames = 0; quiet < 3 && frames < 600; ++frames) {
    waitForErrands();
    frame(kFrame);
    quiet = Stage::get().takeChange() ? 0 : quiet + 1;
  }
}

Node* Player::look(std::string_view what) const {
  // The argument may be a key or the text itself; labels are compared with both.
  const std::string text = Localization::HasText(what) ? Localization::GetText(what) : std::string(what);
  Node *named = nullptr, *showing = nullptr;
  for (auto* graphic : Stage::get().root().allInChildren<Graphic>(false)) {
    Node& node = graphic->node();
    if (!onScreen(node)) continue;
    if (auto* label = dynamic_cast<Label*>(graphic);
        label && (label->text() == what || label->text() == text))
      showing = &node;
  }
  // The lambda gets itself as an argument in order to recurse. A node that isn't shown ends the
  // search of its whole branch, and a later match replaces an earlier one.
  auto byName = [&](auto& self, Node& at) -> void {
    if (!at.shown()) return;
    if (at.name == what && onScreen(at)) named = &at;
    for (const auto& child : at.owned()) self(self, *child);
  };
  byName(byName, Stage::get().root());
  // A matching name wins over a matching text, wherever the two lie.
  return named ? named : showing;
}

Node& Player::find(std::string_view what) const {
  if (auto* found = look(what)) return *found;
  throw std::runtime_error("nobody sees '" + std::string(what) + "'");
}

void Player::see(std::string_view what, double most) {
  stepUntil([&] { return sees(what); }, "'" + std::string(what) + "'", most);
}

void Player::tapAt(Vec2 at) {
  // Press and release get a frame each, so the stage runs once while the finger is down.
  Input::press(at);
  frame(kFrame);
  Input::release(at);
  frame(kFrame);
}

void Player::tap(Node& node) {
  // The frames below may destroy the node; a Ref notices that, a plain reference would not.
  const Ref<Node> wanted = node;
  const Vec2 at = reach(node);
  Input::press(at);
  if (Input::touchedNow()) return tapAt(at);
  // A tap has just brought it there, and it takes no second one yet: a person looks first.
  Input::release(at);
  // The node can move or vanish in this half second, so its life is checked and its place worked
  // out again. The second tap goes ahead without asking touchedNow().
  step(0.5);
  if (!wanted) throw std::runtime_error("what should be tapped has gone");
  tapAt(reach(node));
}

void Player::tap(std::string_view what) { tap(find(what)); }

void Player::type(std::string_view field, std::string_view text) {
  tap(field);
  auto* typed = dynamic_cast<InputField*>(Input::focused());
  if (!typed) throw std::runtime_error("nothing can be typed into '" + std::string(field) + "'");
  // The loop runs until the field is empty, so it relies on each Erase taking something away; that
  // is why the cursor goes to the end first.
  Input::key(Key::End);
  while (!typed->text().empty()) Input::key(Key::Erase);
  Input::type(text);
  frame(kFrame);
}

void Player::enter() {
  Input::key(Key::Return);
  frame(kFrame);
}

void Player::back() {
  Input::key(Key::Back);
  frame(kFrame);
}

void Player::drag(Vec2 from, Vec2 to, double seconds) {
  Input::press(from);
  frame(kFrame);
  // 0.3 seconds give 18 moves, and even 0.01 seconds give 2. The share reaches exactly 1 in the
  // last move, so the finger is at its goal before it lets go.
  const int steps = std::max(2, static_cast<int>(seconds / kFrame));
  for (int i = 1; i <= steps; ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(steps);
    Input::move(from + (to - from) * share);
    frame(kFrame);
  }
  Input::release(to);
  frame(kFrame);
}

void Player::scrollTo(std::string_view what) {
  Node* wanted = nullptr;
  // Unlike look(), this accepts nodes outside the screen, and it compares labels with the argument
  // as given, without looking it up as a key.
  auto search = [&](auto& self, Node& at) -> void {
    auto* label = at.get<Label>();
    if (at.shown() && (at.name == what || (label && label->text() == what))) wanted = &at;
    for (const auto& child : at.owned()) self(self, *child);
  };
  search(search, Stage::get().root());
  if (!wanted) throw std::runtime_error("there is no '" + std::string(what) + "' in any list");
  auto* list = wanted->inParents<ScrollView>();
  // What lies in no scroll view can't be dragged into sight, so it is left where it is.
  if (!list) return;
  // Each round measures again where the node has come to. The bound ends the dragging when a list
  // can't bring it near the middle.
  for (int i = 0; i < 60; ++i) {
    const Rect view = list->node().screenRect();
    const float way = middleOf(*wanted).y - (view.y + view.height / 2);
    if (std::abs(way) < view.height / 3) return;
    const Vec2 middle{view.x + view.width / 2, view.y + view.height / 2};
    // The finger moves against the way: a node 500 below the middle of a view 300 high is clamped
    // to 100, so the finger goes 100 up and stays inside the view.
    drag(middle, {middle.x, middle.y - std::clamp(way, -view.height / 3, view.height / 3)}, 0.2);
    // Lets the list come to rest before the next measurement.
    step(0.3);
  }
}

void Player::picture(const std::filesystem::path& png) {
  std::filesystem::create_directories(png.parent_path());
  // Paints the scenery as the last frame left it; the clock doesn't move for a picture.
  Scenery::paint(window_->beginFrame());
  window_->present();
  if (!window_->savePng(png)) throw std::runtime_error("no picture at " + png.string());
}

}  // namespace velmora
