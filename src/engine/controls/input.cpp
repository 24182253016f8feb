#include "engine/controls/input.h"

#include <cmath>
#include <set>

#include "engine/graphic.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/wall.h"

namespace velmora::Input {
namespace {

constexpr float kTremble = 16;       // units that a still finger may move
constexpr double kSecondTap = 0.45;  // seconds after a click in which a tap as near as that belongs to it
constexpr double kGlance = 0.3;      // in which nobody has seen yet what a click has brought
constexpr float kNear = 48;

bool on = true;
bool down = false, downNow = false, dragging = false, clickable = false;
Vec2 start, last;
Ref<Node> pressedNode, draggedNode, selectedNode;
Ref<Component> typing;
std::set<Key> keysNow;

// What was clicked last. Its times are the game's, which a slow page doesn't use up.
struct Click {
  Ref<Node> node;
  Vec2 at;
  double time = -1, done = -1;
} lastClick;

// The nearest node from `at` upwards with a component of that kind.
template <class Kind>
Node* owner(Node* at) {
  for (; at; at = at->parent())
    for (auto* component : at->components())
      if (component->live() && dynamic_cast<Kind*>(component)) return at;
  return nullptr;
}

template <class Kind, class What>
void tell(const Ref<Node>& node, void (Kind::*event)(What), const std::type_identity_t<What>& what) {
  if (!node) return;
  for (auto* component : node->components())
    if (auto* kind = dynamic_cast<Kind*>(component); kind && component->live())
      Wall::around("touch", component, [&] { (kind->*event)(what); });
}

Node* nodeAt(Vec2 at) {
  auto* graphic = Scenery::hit(at);
  return graphic ? &graphic->node() : nullptr;
}

// A tap right after another, at the same place, doesn't count when that has brought something else under the
// finger, now or with a later reply.
bool isMeantFor(const Node* control, Vec2 at) {
  if (std::hypot(at.x - lastClick.at.x, at.y - lastClick.at.y) >= kNear) return true;
  const double now = Stage::get().gameTime();
  if (now - lastClick.done < kGlance) return false;
  if (now - lastClick.time >= kSecondTap) return true;
  // The same control counts again, unless it may mean more by now.
  return control && lastClick.node == control && lastClick.done < lastClick.time;
}

}  // namespace

void press(Vec2 at) {
  if (!on || down || Stage::get().paused()) return;
  down = true;
  start = last = at;
  Node* hit = nodeAt(at);
  Node* control = owner<Touchable>(hit);
  draggedNode = owner<Draggable>(hit);
  auto* moving = draggedNode ? draggedNode->get<Draggable>() : nullptr;
  dragging = moving && moving->runs();
  if (moving) moving->stop();
  if (dragging) tell(draggedNode, &Draggable::dragBegan, {at});
  downNow = !dragging && isMeantFor(control, at);
  pressedNode = downNow ? control : nullptr;
  clickable = static_cast<bool>(pressedNode);
  if (!downNow) return;
  select(pressedNode.get());
  tell(pressedNode, &Touchable::pressed, {at});
}

void move(Vec2 at) {
  if (!down) return;
  if (!dragging) {
    const float way = std::hypot(at.x - start.x, at.y - start.y);
    if (way < kTremble) return;
    dragging = true;
    last = start + (at - start) * (kTremble / way);  // what moves follows from there on
    if (draggedNode && pressedNode && !(draggedNode == pressedNode)) {
      tell(pressedNode, &Touchable::released, {at});
      clickable = false;
    }
    tell(draggedNode, &Draggable::dragBegan, {at});
  }
  const Touch touch{at, at - last, true};
  last = at;
  tell(draggedNode, &Draggable::dragged, touch);
}

void release(Vec2 at) {
  if (!down) return;
  down = false;
  const Touch touch{at, at - last, dragging};
  if (dragging) tell(draggedNode, &Draggable::dragEnded, touch);
  if (!clickable) return;
  const bool over = pressedNode && owner<Touchable>(nodeAt(at)) == pressedNode.get();
  tell(pressedNode, &Touchable::released, touch);
  if (!over || !on) return;
  lastClick = {pressedNode, at, Stage::get().gameTime()};
  tell(pressedNode, &Touchable::clicked, touch);
}

void tapDone() { lastClick.done = Stage::get().gameTime(); }

void wheel(Vec2 at, float steps) {
  if (on) tell(owner<Draggable>(nodeAt(at)), &Draggable::wheeled, steps);
}

void key(Key key) {
  if (Stage::get().paused()) return;
  if (auto* typed = dynamic_cast<Typed*>(typing.get()); typed && typing->live()) {
    bool taken = false;
    Wall::around("key", typing.get(), [&] { taken = typed->key(key); });
    if (taken) return;
  }
  keysNow.insert(key);
}

void type(std::string_view text) {
  if (auto* typed = dynamic_cast<Typed*>(typing.get()); typed && typing->live())
    Wall::around("typing", typing.get(), [&] { typed->typed(text); });
}

void endFrame() {
  downNow = false;
  keysNow.clear();
}

bool touching() { return down; }
bool touchedNow() { return downNow; }
bool wentDown(Key key) { return keysNow.contains(key); }

Node* selected() { return selectedNode.get(); }
void select(Node* node) {
  selectedNode = node;
  if (typing && !(node && &typing->node() == node)) focus(nullptr);
}

void focus(Component* typed) {
  if (typing.get() == typed) return;
  Ref<Component> before = std::exchange(typing, typed);
  if (auto* field = dynamic_cast<Typed*>(before.get()))
    Wall::around("loss of focus", before.get(), [&] { field->focusLost(); });
}
Component* focused() { return typing.get(); }

void setEnabled(bool enabled) { on = enabled; }
bool enabled() { return on; }

}  // namespace velmora::Input
