#pragma once
#include "engine/graphic.h"
#include "engine/node.h"

namespace velmora {

// The outermost canvas that a node lies on: it switches the touches of a whole screen or bar. None without
// any.
inline Canvas* rootCanvas(const Node& node) {
  Canvas* outermost = nullptr;
  for (const Node* at = &node; at; at = at->parent())
    if (auto* canvas = at->get<Canvas>()) outermost = canvas;
  return outermost;
}

}  // namespace velmora
