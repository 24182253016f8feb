/*
 * Keeps the scene tree and tells components what its changes mean for them. Adding, switching and
 * destroying go through refresh, which works out whether a subtree is shown and then runs the
 * created, enabled and disabled calls that are due. A node ends in steps: it is hidden, its
 * components hear their end, its life ends, and its memory goes to Stage. Sizes and places are
 * computed on demand from the anchors up the parents; stored values have y up, transforms have y
 * down.
 */
#include "engine/node.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>

#include "engine/describe.h"
#include "engine/layout.h"
#include "engine/routines.h"
#include "engine/stage.h"
#include "engine/wall.h"

namespace velmora {

Node::~Node() = default;

namespace {
// The class name without its namespaces: "velmora::Image" gives "Image". Without a colon rfind
// gives npos, and npos + 1 wraps to 0, so the whole name stays. The demangler's buffer comes from
// malloc, hence free as its deleter; when it gives null, the raw name is used.
std::string typeName(const std::type_info& type) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> whole(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
  const std::string_view name = whole ? whole.get() : type.name();
  return std::string(name.substr(name.rfind(':') + 1));
}
}  // namespace

std::string nameOf(const Object& object) {
  if (auto* component = dynamic_cast<const Component*>(&object))
    return typeName(typeid(object)) + " '" + component->node().name + "'";
  auto* node = dynamic_cast<const Node*>(&object);
  return node ? "'" + node->name + "'" : typeName(typeid(object));
}

void missingComponent(const Node& node, const std::type_info& type) {
  throw std::runtime_error("'" + node.name + "' has no component " + typeName(type));
}

// ---- The tree

Node* Node::root() {
  // Stage's own root lies above the scenes, so the climb stops one step below it.
  Node* at = this;
  while (at->parent() && at->parent() != &Stage::get().root()) at = at->parent();
  return at;
}

std::vector<Node*> Node::children() const {
  std::vector<Node*> all;
  all.reserve(children_.size());
  for (const auto& child : children_) all.push_back(child.get());
  return all;
}

Node* Node::child(size_t index) const { return index < children_.size() ? children_[index].get() : nullptr; }

Node* Node::child(std::string_view name) const {
  for (const auto& child : children_)
    if (child->name == name) return child.get();
  return nullptr;
}

Node& Node::add(std::unique_ptr<Node> child) {
  Node& added = *children_.emplace_back(std::move(child));
  added.parent_ = this;
  // Under a node whose life is over, the newcomer's life ends too, before refresh looks at it.
  if (!alive()) added.die();
  // Needs parent_ set, because the parent's shown_ decides whether the newcomer is shown.
  added.refresh();
  Layout::changed(*this);
  Stage::changed();
  return added;
}

Node& Node::add(std::string name) { return add(std::make_unique<Node>(std::move(name))); }

// Hands the node to the caller, or null when no parent owns it. parent_ and shown_ keep their old
// values until add sets them anew.
std::unique_ptr<Node> Node::detach() {
  Node* from = parent();
  if (!from) return nullptr;
  auto at = std::find_if(from->children_.begin(), from->children_.end(),
                         [this](auto& c) { return c.get() == this; });
  if (at == from->children_.end()) return nullptr;
  auto self = std::move(*at);
  from->children_.erase(at);
  Layout::changed(*from);
  Stage::changed();
  return self;
}

void Node::setParent(Node& parent, bool keepPlace) {
  // Checked before anything moves: a node below its own descendant would own itself and hang from
  // no tree. within counts the node itself, so that case throws too.
  if (parent.within(*this)) throw std::logic_error("'" + name + "' can't move into itself");
  // Read while the node still hangs from its old parent, whose transform is part of the answer.
  const Vec2 place = keepPlace ? worldPosition() : Vec2{};
  if (auto self = detach()) parent.add(std::move(self));
  if (keepPlace) setWorldPosition(place);
}

size_t Node::index() const {
  if (!parent()) return 0;
  const auto& all = parent()->children_;
  return static_cast<size_t>(
      std::find_if(all.begin(), all.end(), [this](auto& c) { return c.get() == this; }) - all.begin());
}

void Node::setIndex(size_t index) {
  Node* above = parent();
  if (!above) return;
  auto& all = above->children_;
  size_t from = this->index(), to = std::min(index, all.size() - 1);
  if (from == to || from >= all.size()) return;
  // The others keep their order. In A B C D, moving 1 to 3 gives A C D B, and moving 3 to 1 gives
  // A D B C.
  if (from < to)
    std::rotate(all.begin() + from, all.begin() + from + 1, all.begin() + to + 1);
  else
    std::rotate(all.begin() + to, all.begin() + from, all.begin() + from + 1);
  Layout::changed(*above);
  Stage::changed();
}

bool Node::within(const Node& ancestor) const {
  for (const Node* at = this; at; at = at->parent())
    if (at == &ancestor) return true;
  return false;
}

// ---- Life

void Node::setActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  refresh();
  if (parent()) Layout::changed(*parent());
  Stage::changed();
}

// Only sets flags and collects; no component code runs while the walk is under way. When showing,
// children that are switched off are skipped with all below them, as they stay hidden. When
// hiding, the walk goes everywhere.
void Node::markShown(bool shown, std::vector<Ref<Component>>& affected) {
  shown_ = shown;
  for (auto& component : components_) affected.emplace_back(component.get());
  for (auto& child : children_)
    if (child->active_ || !shown) child->markShown(shown && child->active_, affected);
}

void Node::refresh() {
  // A node without a parent is shown only if it is Stage's root, so a tree still being built stays
  // quiet.
  const bool should = active_ && !dying_ && (parent() ? parent()->shown_ : this == &Stage::get().root());
  // Refs, because the calls below may end components that are still waiting in this list.
  std::vector<Ref<Component>> affected;
  if (should != shown_)
    markShown(should, affected);
  else
    for (auto& component : components_) affected.emplace_back(component.get());

  // Everything exists before anything runs: created for all, then enabled for all.
  for (auto& c : affected)
    if (c && c->node_->shown_ && !c->created_) {
      // Set before the call, so that a refresh started from inside created doesn't run it again.
      c->created_ = true;
      Wall::around("creation", c.get(), [&] { c->created(); });
    }
  for (auto& c : affected) {
    if (!c) continue;
    // Asked afresh for each component, since the calls before it may have switched nodes or
    // components. enabled_ changes before the call for the same reason as created_ above.
    const bool live = c->node_->shown_ && c->on_;
    if (live == c->enabled_) continue;
    c->enabled_ = live;
    if (live) {
      Stage::get().joined(*c);
      Wall::around("enabling", c.get(), [&] { c->enabled(); });
    } else {
      Routines::all().stopOf(*c);
      Wall::around("disabling", c.get(), [&] { c->disabled(); });
    }
  }
}

void Node::destroy() {
  if (dying_) return;
  dying_ = true;
  refresh();
  // Collected first, because end code may change the tree. The pointers hold meanwhile: a removed
  // component moves to removed_, and a destroyed child goes to Stage instead of being freed here.
  std::vector<Component*> all;
  visit(
      [&](const Node& at) {
        for (auto& c : at.components_) all.push_back(c.get());
        return false;
      },
      true);
  for (auto* c : all) tellEnd(*c);
  die();
  if (auto self = detach()) Stage::get().bury(std::move(self));
}

// Once: a parent's end may destroy its children by hand.
void Node::tellEnd(Component& component) {
  // A component that was never created hears no end. The mark is set before the call, so removing
  // the component from inside destroyed doesn't repeat it.
  if (!component.created_ || std::exchange(component.endTold_, true)) return;
  Wall::around("end", &component, [&] { component.destroyed(); });
}

void Node::die() {
  endLife();
  for (auto& c : components_) c->endLife();
  for (auto& child : children_) child->die();
}

void Node::destroyChildren() {
  // Walks the copy that children() makes, as each destroy takes its node out of children_.
  for (auto* child : children()) child->destroy();
}

bool Node::pinnedInside() const {
  // Hidden nodes are included, since a destroyed node is no longer shown and the walk would
  // otherwise stop at once.
  return visit(
      [](const Node& at) {
        return std::any_of(at.components_.begin(), at.components_.end(),
                           [](auto& c) { return c->pins_ > 0; }) ||
               std::any_of(at.removed_.begin(), at.removed_.end(), [](auto& c) { return c->pins_ > 0; });
      },
      true);
}

// ---- Components

Component& Node::add(const TypeInfo& type) {
  if (!type.make) throw std::logic_error("this component can't be made by itself");
  auto& component = *components_.emplace_back(type.make());
  // Node and type are set before refresh, which may run created and enabled before add returns.
  // Under a hidden node both wait until it is shown.
  component.node_ = this;
  component.type_ = &type;
  if (!alive()) component.endLife();
  refresh();
  return component;
}

void Node::remove(Component& component) {
  component.setOn(false);
  tellEnd(component);
  component.endLife();
  // Looked up only now, because its end code may already have removed it.
  auto at =
      std::find_if(components_.begin(), components_.end(), [&](auto& c) { return c.get() == &component; });
  if (at == components_.end()) return;
  removed_.push_back(std::move(*at));  // its own code may be running
  components_.erase(at);
}

std::vector<Component*> Node::components() const {
  std::vector<Component*> all;
  for (const auto& component : components_) all.push_back(component.get());
  return all;
}

// ---- The layout rectangle

void Node::setAnchors(Vec2 min, Vec2 max) {
  if (anchorMin_ == min && anchorMax_ == max) return;
  anchorMin_ = min;
  anchorMax_ = max;
  Layout::resized(*this);
  Stage::changed();
}

// Pivot, position, scale and turn don't enter into the size, so unlike anchors and size delta they
// aren't reported to Layout.
void Node::setPivot(Vec2 pivot) {
  if (pivot_ == pivot) return;
  pivot_ = pivot;
  Stage::changed();
}

void Node::setPosition(Vec2 position) {
  if (position_ == position) return;
  position_ = position;
  Stage::changed();
}

void Node::setSizeDelta(Vec2 size) {
  if (sizeDelta_ == size) return;
  sizeDelta_ = size;
  Layout::resized(*this);
  Stage::changed();
}

void Node::place(Vec2 position, Vec2 size) {
  if (position_ == position && sizeDelta_ == size) return;
  position_ = position;
  sizeDelta_ = size;
  Stage::changed();
}

void Node::setScale(Vec2 scale) {
  if (scale_ == scale) return;
  scale_ = scale;
  Stage::changed();
}

void Node::setTurn(float degrees) {
  if (turn_ == degrees) return;
  turn_ = degrees;
  Stage::changed();
}

// The size from the values as they stand, without settling the layout. In a parent 800 wide,
// anchors at 0.25 and 0.75 with a delta of 20 give 400 + 20 = 420. With equal anchors the parent
// adds nothing, which saves the climb.
Vec2 Node::rawSize() const {
  const Node* above = parent();
  if (!above || anchorMin_ == anchorMax_) return sizeDelta_;
  const Vec2 outer = above->rawSize();
  return {outer.x * (anchorMax_.x - anchorMin_.x) + sizeDelta_.x,
          outer.y * (anchorMax_.y - anchorMin_.y) + sizeDelta_.y};
}

Vec2 Node::size() const {
  Layout::settle();
  return rawSize();
}

void Node::setSize(Vec2 size) {
  const Vec2 now = rawSize();
  // Shifts the delta by what is missing: from 420 with a delta of 20 to 500 makes it 100.
  setSizeDelta(sizeDelta_ + size - now);
}

// The pivot's place from the parent's pivot, y up. With both anchors at 1, a parent pivot of 0.5,
// a length of 800 and a position of -10, it is 0.5 * 800 - 10 = 390.
Vec2 Node::offsetIn(Vec2 parentSize, Vec2 parentPivot) const {
  auto along = [](float min, float max, float pivot, float length, float parentPivot) {
    return (min + (max - min) * pivot - parentPivot) * length;
  };
  return position_ + Vec2{along(anchorMin_.x, anchorMax_.x, pivot_.x, parentSize.x, parentPivot.x),
                          along(anchorMin_.y, anchorMax_.y, pivot_.y, parentSize.y, parentPivot.y)};
}

Vec2 Node::localPosition() const {
  Layout::settle();
  const Node* above = parent();
  return above ? offsetIn(above->rawSize(), above->pivot_) : position_;
}

void Node::setLocalPosition(Vec2 position) { setPosition(position_ + position - localPosition()); }

// Scales first, then turns, then moves, so both happen around the pivot. y and the angle change
// sign because the transform's y points down.
Transform2D Node::ownTransform(Vec2 at) const {
  Transform2D own = Transform2D::translation(at.x, -at.y);
  if (turn_ != 0) own = own * Transform2D::rotation(-turn_);
  if (scale_ != Vec2{1, 1}) own = own * Transform2D::scaling(scale_.x, scale_.y);
  return own;
}

Transform2D Node::toScreen() const {
  const Transform2D own = ownTransform(localPosition());
  return parent() ? parent()->toScreen() * own : own;
}

void Node::placeIn(Vec2 parentSize, Vec2 parentPivot, const Transform2D& parentToScreen,
                   Transform2D& toScreen, Vec2& size) const {
  // Neither climbs nor settles the layout, so the values passed in must come from a settled one.
  toScreen = parentToScreen * ownTransform(offsetIn(parentSize, parentPivot));
  size = {parentSize.x * (anchorMax_.x - anchorMin_.x) + sizeDelta_.x,
          parentSize.y * (anchorMax_.y - anchorMin_.y) + sizeDelta_.y};
}

Vec2 Node::worldPosition() const {
  const Transform2D t = toScreen();
  return {t.tx, kScreen.y - t.ty};
}

void Node::setWorldPosition(Vec2 position) {
  const Transform2D outer = parent() ? parent()->toScreen() : Transform2D{};
  // Flips y to point down as on the screen, goes back through the parent's transform, and flips
  // again below for the local value.
  const Vec2 local = outer.inverse().apply({position.x, kScreen.y - position.y});
  setLocalPosition({local.x, -local.y});
}

Rect Node::localRect() const {
  const Vec2 s = size();
  // For a size of 100 by 40 and a pivot of 0.5, 0.25 the rectangle starts at -50, -30 and reaches
  // 10 below the pivot.
  return {-pivot_.x * s.x, -(1 - pivot_.y) * s.y, s.x, s.y};
}

Rect Node::screenRect() const { return toScreen().around(localRect()); }

}  // namespace velmora
