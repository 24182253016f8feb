#pragma once
#include <vector>

#include "engine/component.h"
#include "engine/node.h"

namespace velmora {

// Keeps the rows of lists that are filled often: take one, put it below the list and fill it; hand it back to
// clear the list.
class SimpleObjectPool : public Component {
 public:
  Ref<Node> templateObject;

  Node& GetObject();                // active, on the stage itself
  void ReturnObject(Node& object);  // one that this pool didn't make is destroyed

  static void describe(Describe& t);

 private:
  std::vector<Ref<Node>> idleObjects_;
};

// Marks what a pool has made.
class PooledObject : public Component {
 public:
  Ref<SimpleObjectPool> pool;
};

}  // namespace velmora
