/*
 * Implements what components share: their life mark, the pins that count who still needs them in
 * memory, their switch and their routines, which are handed on to Routines and Tween. It also
 * keeps the registry in which scene files' type names lead to a TypeInfo.
 */
#include "engine/component.h"

#include <map>
#include <memory>

#include "engine/describe.h"
#include "engine/node.h"
#include "engine/routines.h"
#include "engine/stage.h"
#include "engine/tween.h"

namespace velmora {

Object::Object() { life_->object = this; }

Object::~Object() {
  life_->alive = false;
  life_->object = nullptr;
}

Pin::Pin(Component& component) : component_(&component) { ++component.pins_; }
Pin::Pin(const Pin& other) : component_(other.component_) {
  if (component_) ++component_->pins_;
}
Pin::~Pin() {
  if (component_) --component_->pins_;
}

void Component::setOn(bool on) {
  if (on_ == on) return;
  on_ = on;
  Stage::changed();
  if (node_) node_->refresh();
}

Routine Component::start(Routine routine) {
  // The routine comes back unstarted in these cases, without an error.
  if (!alive() || !on_ || !node_->shown()) return routine;
  return Routines::all().start(*this, routine);
}

void Component::stop(const Routine& routine) { Routines::all().stop(routine); }
void Component::stopRoutines() { Routines::all().stopOf(*this); }

void Component::later(float seconds, Action action) { Tween::wait(*this, seconds).then(std::move(action)); }

const Describe* describeType(void (*describe)(Describe&)) {
  // Held by pointer, so that a growing vector doesn't move the objects that TypeInfo::fields
  // points to.
  static std::vector<std::unique_ptr<Describe>> all;
  describe(*all.emplace_back(std::make_unique<Describe>()));
  return all.back().get();
}

namespace {
std::map<std::string, TypeInfo*, std::less<>>& types() {
  // Registered objects in other source files run before main in no fixed order; a static inside
  // the function exists by the first call.
  static std::map<std::string, TypeInfo*, std::less<>> byName;
  return byName;
}
}  // namespace

void registerType(const char* name, TypeInfo& info) {
  info.name = name;
  types()[name] = &info;
}

const TypeInfo* findType(std::string_view name) {
  auto found = types().find(name);
  return found == types().end() ? nullptr : found->second;
}

}  // namespace velmora
