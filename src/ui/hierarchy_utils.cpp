/*
 * Copies nodes by cloning them and adding the clone to a parent, and stretches a node over the
 * screen.
 */
#include "ui/hierarchy_utils.h"

#include "engine/stage.h"

namespace velmora::HierarchyUtils {

void DestroyChildren(Node& parent) { parent.destroyChildren(); }

Node& Duplicate(Node& original) {
  Node* parent = original.parent();
  return (parent ? *parent : Stage::get().root()).add(original.clone());
}

Node& Duplicate(Node& original, Node& parent, bool worldPositionStays) {
  Node& copy = parent.add(original.clone());
  // Only once the copy has its new parent, on which its world position depends.
  if (worldPositionStays) copy.setWorldPosition(original.worldPosition());
  return copy;
}

void CoverScreen(Node& node) {
  const Node* page = node.parent();
  while (page->parent() && page->size() != kScreen) page = page->parent();
  const Rect place = page->screenRect();
  node.setSize(kScreen);
  // screenRect counts y downwards and world positions count it upwards, hence the subtraction from
  // kScreen.y.
  node.setWorldPosition({place.x + place.width / 2, kScreen.y - place.y - place.height / 2});
}

}  // namespace velmora::HierarchyUtils
