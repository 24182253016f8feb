#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/component.h"
#include "engine/drawing/transform.h"
#include "engine/ref.h"

namespace velmora {

struct Bound;

// One object of a scene: a place in a tree, a layout rectangle and the components that make it something. Its
// parent owns it; everybody else refers to it with a Ref.
//
// Placement follows the parent's rectangle: the anchors are two points of it as fractions (x from the left, y
// from the bottom), the size is added to the distance between them, and the pivot (a fraction of the own
// size) lies at `position` from the same point between the anchors. y points up, angles turn
// counter-clockwise.
class Node : public Object {
 public:
  explicit Node(std::string name = "Node") : name(std::move(name)) {}
  ~Node() override;

  std::string name;

  // The tree. Order is drawing order, the last on top.
  Node* parent() const { return parent_.kept(); }
  Node* root();  // topmost node of the scene it belongs to
  std::vector<Node*> children() const;
  // The same, for a look without a copy.
  const std::vector<std::unique_ptr<Node>>& owned() const { return children_; }
  size_t childCount() const { return children_.size(); }
  Node* child(size_t index) const;           // none when there are fewer
  Node* child(std::string_view name) const;  // direct children only
  Node& add(std::unique_ptr<Node> child);    // last; makes it live
  Node& add(std::string name);               // a new empty one
  // Moves to another parent as its last child, keeping local values or the place on the screen.
  void setParent(Node& parent, bool keepPlace = false);
  size_t index() const;
  void setIndex(size_t index);
  bool within(const Node& ancestor) const;  // itself included
  // Gone at once for everybody who looks; memory is freed after the frame, or when nobody pins it any more.
  void destroy();
  void destroyChildren();

  // A deep copy, not yet in any scene: references inside it point into the copy, names and values stay.
  std::unique_ptr<Node> clone() const;

  bool active() const { return active_; }  // its own switch
  void setActive(bool active);
  bool shown() const { return shown_; }  // active with all its parents, in a scene

  // Components.
  template <class T>
  T& add();
  Component& add(const TypeInfo& type);
  template <class T>
  T* get() const;  // the first of that type, or none
  template <class T>
  T& need() const;  // throws when there is none
  template <class T>
  T* inParents() const;  // itself first
  template <class T>
  T* inChildren(bool hidden = true) const;  // itself first, then depth first
  template <class T>
  std::vector<T*> allInChildren(bool hidden = true) const;
  void remove(Component& component);
  std::vector<Component*> components() const;
  const std::vector<std::unique_ptr<Component>>& ownedComponents() const { return components_; }

  // The layout rectangle.
  Vec2 anchorMin() const { return anchorMin_; }
  Vec2 anchorMax() const { return anchorMax_; }
  Vec2 pivot() const { return pivot_; }
  Vec2 position() const { return position_; }    // from the anchors
  Vec2 sizeDelta() const { return sizeDelta_; }  // beyond the anchors
  Vec2 scale() const { return scale_; }
  float turn() const { return turn_; }  // degrees
  void setAnchors(Vec2 min, Vec2 max);
  void setPivot(Vec2 pivot);
  void setPosition(Vec2 position);
  void setX(float x) { setPosition({x, position_.y}); }
  void setY(float y) { setPosition({position_.x, y}); }
  void setSizeDelta(Vec2 size);
  void setScale(Vec2 scale);
  void setTurn(float degrees);

  // Real sizes and places, layout groups included, valid at any moment.
  Vec2 size() const;
  float width() const { return size().x; }
  float height() const { return size().y; }
  void setSize(Vec2 size);  // whatever the anchors are
  void setWidth(float width) { setSize({width, size().y}); }
  void setHeight(float height) { setSize({size().x, height}); }
  Vec2 localPosition() const;  // of the pivot, from the parent's pivot
  void setLocalPosition(Vec2 position);
  Vec2 worldPosition() const;  // of the pivot, in screen units from the bottom left
  void setWorldPosition(Vec2 position);
  // From the node's own space (origin at its pivot, y down) to the screen's (origin at its top left).
  Transform2D toScreen() const;
  // The same and the size, for a parent whose own are known: what drawing needs of thousands of nodes.
  void placeIn(Vec2 parentSize, Vec2 parentPivot, const Transform2D& parentToScreen, Transform2D& toScreen,
               Vec2& size) const;
  Rect localRect() const;   // in the node's own space
  Rect screenRect() const;  // the smallest upright one around it

  void remember(std::shared_ptr<const Bound> bound) { bound_.push_back(std::move(bound)); }  // for its copies

  // For layout groups: sets what they decide without asking them again.
  void place(Vec2 position, Vec2 size);

 private:
  friend class Component;
  friend class Pin;
  friend class Stage;
  friend class Cloner;

  Vec2 rawSize() const;
  Vec2 offsetIn(Vec2 parentSize, Vec2 parentPivot) const;
  Transform2D ownTransform(Vec2 at) const;
  std::unique_ptr<Node> detach();
  void refresh();  // after a change of activity: runs created, enabled and disabled where due
  void markShown(bool shown, std::vector<Ref<Component>>& affected);
  static void tellEnd(Component& component);
  void die();
  bool pinnedInside() const;
  template <class Visit>
  bool visit(const Visit& visitor, bool hidden) const;

  Ref<Node> parent_;
  std::vector<std::unique_ptr<Node>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  std::vector<std::unique_ptr<Component>> removed_;  // freed with the node
  std::vector<std::shared_ptr<const Bound>> bound_;  // events that its scene file bound to handlers
  bool active_ = true;
  bool shown_ = false;
  bool dying_ = false;
  Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
  Vec2 position_, sizeDelta_{100, 100}, scale_{1, 1};
  float turn_ = 0;
};

template <class Visit>
bool Node::visit(const Visit& visitor, bool hidden) const {
  if (!hidden && !shown_) return false;
  if (visitor(*this)) return true;
  for (const auto& child : children_)
    if (child->visit(visitor, hidden)) return true;
  return false;
}

template <class T>
T& Node::add() {
  return static_cast<T&>(add(typeOf<T>()));
}

template <class T>
T* Node::get() const {
  for (const auto& component : components_)
    if (auto* found = dynamic_cast<T*>(component.get())) return found;
  return nullptr;
}

std::string nameOf(const Object& object);  // for the log: "Button 'play'", or a node's "'card'"
[[noreturn]] void missingComponent(const Node& node, const std::type_info& type);

template <class T>
T& Node::need() const {
  if (auto* found = get<T>()) return *found;
  missingComponent(*this, typeid(T));
}

template <class T>
T* Node::inParents() const {
  for (const Node* at = this; at; at = at->parent())
    if (auto* found = at->get<T>()) return found;
  return nullptr;
}

template <class T>
T* Node::inChildren(bool hidden) const {
  T* found = nullptr;
  visit([&](const Node& at) { return (found = at.get<T>()) != nullptr; }, hidden);
  return found;
}

template <class T>
std::vector<T*> Node::allInChildren(bool hidden) const {
  std::vector<T*> found;
  visit(
      [&](const Node& at) {
        for (const auto& component : at.components_)
          if (auto* one = dynamic_cast<T*>(component.get())) found.push_back(one);
        return false;
      },
      hidden);
  return found;
}

}  // namespace velmora
