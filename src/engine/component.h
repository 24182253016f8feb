#pragma once
#include <string>
#include <type_traits>
#include <vector>

#include "engine/action.h"
#include "engine/ref.h"
#include "engine/routine.h"

namespace velmora {

class Describe;
class Node;
class Painter;
struct TypeInfo;

// What a node does or shows. Callbacks come in this order: created and enabled inside the call that makes or
// activates the node (created for all its objects first), started before its first frame (after the opener's
// Setup), update every frame, disabled, destroyed. Enabled and disabled follow every change, also through a
// parent.
class Component : public Object {
 public:
  ~Component() override = default;

  Node& node() const { return *node_; }
  const TypeInfo& type() const { return *type_; }
  bool on() const { return on_; }  // its own switch
  void setOn(bool on);
  bool live() const { return enabled_; }  // switched on, and its node is active with all its parents

  virtual void created() {}
  virtual void enabled() {}
  virtual void started() {}
  virtual void update() {}      // every frame while live
  virtual void lateUpdate() {}  // after all updates
  virtual void disabled() {}
  virtual void destroyed() {}
  virtual void appPaused(bool /*paused*/) {}
  virtual void appFocused(bool /*focused*/) {}
  virtual void appQuits() {}

  // Runs the routine to its first wait at once. It ends when this component is disabled or destroyed. A
  // stopped one goes on from its last wait when it is started again. The dead and the disabled start nothing.
  Routine start(Routine routine);
  void stop(const Routine& routine);
  void stopRoutines();

  // A call after so many seconds, also when the node has been hidden meanwhile.
  void later(float seconds, Action action);

  static void describe(Describe&) {}

 private:
  friend class Cloner;
  friend class Node;
  friend class Pin;
  friend class Stage;

  Node* node_ = nullptr;
  const TypeInfo* type_ = nullptr;
  int pins_ = 0;
  bool on_ = true;
  bool created_ = false;
  bool endTold_ = false;  // destroyed() has run
  bool enabled_ = false;
  bool started_ = false;
  bool listed_ = false;  // among those that the stage updates
};

// What the engine knows about a component type. One exists for each type in use; Registered gives it the name
// by which scene files call it.
struct TypeInfo {
  std::string name;
  Component* (*make)() = nullptr;
  bool updates = false;
  bool updatesLate = false;
  const Describe* fields = nullptr;
};

const Describe* describeType(void (*describe)(Describe&));

template <class T>
TypeInfo& typeOf() {
  static TypeInfo info = [] {
    TypeInfo made;
    if constexpr (std::is_default_constructible_v<T>) made.make = []() -> Component* { return new T; };
    made.updates = !std::is_same_v<decltype(&T::update), void (Component::*)()>;
    made.updatesLate = !std::is_same_v<decltype(&T::lateUpdate), void (Component::*)()>;
    made.fields = describeType(&T::describe);
    return made;
  }();
  return info;
}

void registerType(const char* name, TypeInfo& info);

// One line in a component's source file makes it known to scene files:
//   static const Registered<PopupView> type("PopupView");
template <class T>
struct Registered {
  explicit Registered(const char* name) { registerType(name, typeOf<T>()); }
};

}  // namespace velmora
