#pragma once
#include <concepts>

#include "engine/node.h"

// Emptying a list before it is filled anew, and copying an object. A copy has exactly its template's name.
namespace velmora::HierarchyUtils {

void DestroyChildren(Node& parent);

// Beside the template, or on the stage itself when that is in no scene.
Node& Duplicate(Node& original);
// Below another parent, in the same place there.
Node& Duplicate(Node& original, Node& parent, bool worldPositionStays = false);

// Of a component's object: in the parent's middle, at its full size. Gives the copy's component.
template <std::derived_from<Component> T>
T& Duplicate(T& original) {
  return Duplicate(original.node()).template need<T>();
}
template <std::derived_from<Component> T>
T& Duplicate(T& original, Node& parent, bool worldPositionStays = false) {
  Node& copy = Duplicate(original.node(), parent, worldPositionStays);
  copy.setLocalPosition({0, 0});
  copy.setScale({1, 1});
  return copy.need<T>();
}

// As large as the screen, over the page in which it lies, however small its parent is. It moves with that.
void CoverScreen(Node& node);

}  // namespace velmora::HierarchyUtils
