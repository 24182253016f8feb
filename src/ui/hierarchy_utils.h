#pragma once
#include <concepts>
#include <ranges>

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

// Fills a short list, up to some 50 rows: one copy of the cell for each entry, in place of the rows before.
// Longer ones are a RecyclingList.
template <std::derived_from<Component> T, std::ranges::range Entries, class SetUp>
void FillList(Node& list, Node& cell, const Entries& entries, const SetUp& setUp) {
  DestroyChildren(list);
  for (const auto& entry : entries) setUp(Duplicate(cell, list).template need<T>(), entry);
}

// As large as the screen, over the page in which it lies, however small its parent is. It moves with that.
void CoverScreen(Node& node);

}  // namespace velmora::HierarchyUtils
