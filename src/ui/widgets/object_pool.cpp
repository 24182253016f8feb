/*
 * Hands out clones of a template and takes them back, hidden below its own node, to use them
 * before cloning more.
 */
#include "ui/widgets/object_pool.h"

#include "core/log.h"
#include "engine/describe.h"
#include "engine/stage.h"

namespace velmora {

static const Registered<SimpleObjectPool> poolType("SimpleObjectPool");

Node& SimpleObjectPool::GetObject() {
  Node& stage = Stage::get().root();
  while (!idleObjects_.empty()) {
    const Ref<Node> idle = idleObjects_.back();
    idleObjects_.pop_back();
    // A node may have been destroyed while it lay idle; its reference is then empty and is
    // dropped.
    if (!idle) continue;
    idle->setParent(stage);
    idle->setActive(true);
    return *idle;
  }
  auto made = templateObject->clone();
  // ReturnObject knows by this marker which pool an object belongs to.
  made->add<PooledObject>().pool = this;
  Node& object = stage.add(std::move(made));
  object.setActive(true);
  return object;
}

void SimpleObjectPool::ReturnObject(Node& object) {
  auto* marker = object.get<PooledObject>();
  if (!marker || marker->pool != this) {
    Log::warning(object.name + " was returned to a pool it wasn't spawned from! Destroying.");
    return object.destroy();
  }
  // Being below the pool's node means being idle, so a second return can't list the object twice
  // and hand it to two users.
  if (object.parent() == &node()) return;  // it is here already
  object.setActive(false);
  object.setParent(node());
  idleObjects_.push_back(object);
}

void SimpleObjectPool::describe(Describe& t) { t.members<&SimpleObjectPool::templateObject>(); }

}  // namespace velmora
