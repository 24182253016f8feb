/*
 * Swaps left and right in everything below a node when the language reads from left to right.
 * turnContent handles the components of a node, then turns each child's place and goes down into
 * it. The node's own place stays, as its parent's mirroring is what turns that.
 */
#include "ui/mirroring.h"

#include <utility>

#include "core/localization.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layout.h"

namespace velmora {

static const Registered<MirrorForLtr> mirrorType("MirrorForLtr");

namespace {

void turnAnchors(Node& node) {
  // Setting anchors can move the node, so its position is put back for turnPosition to negate.
  // Anchors from 0.1 to 0.4 become 0.6 to 0.9.
  const Vec2 min = node.anchorMin(), max = node.anchorMax(), position = node.position();
  node.setAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
  node.setPosition(position);
}

void turnPosition(Node& node) { node.setX(-node.position().x); }

void turnText(Label& label) {
  using Side = TextStyle::Horizontal;
  label.changeStyle([](TextStyle& style) {
    if (style.horizontal != Side::Centre)
      style.horizontal = style.horizontal == Side::Left ? Side::Right : Side::Left;
  });
}

void turnImage(Image& image) {
  if (image.fillFrom() == Fill::Side::Left)
    image.setFillFrom(Fill::Side::Right);
  else if (image.fillFrom() == Fill::Side::Right)
    image.setFillFrom(Fill::Side::Left);
  // Arrows point to where the text leads.
  const std::string name = image.picture().name;
  if (name == "icons/arrowLeft")
    image.setPicture("icons/arrowRight");
  else if (name == "icons/arrowRight")
    image.setPicture("icons/arrowLeft");
}

void turnGroup(LayoutGroup& group) {
  std::swap(group.left, group.right);
  group.align.x = 1 - group.align.x;
  // A horizontal stack flips its order; a vertical one keeps it, since false != reversed is just
  // reversed.
  if (auto* stack = dynamic_cast<Stack*>(&group)) stack->reversed = stack->horizontal != stack->reversed;
  if (auto* grid = dynamic_cast<Grid*>(&group)) grid->rightToLeft = !grid->rightToLeft;
}

// Anchor 0, pivot 0 and x 10 become anchor 1, pivot 1 and x -10: the same gap, from the other
// edge.
void turnOver(Node& node) {
  turnAnchors(node);
  node.setPivot({1 - node.pivot().x, node.pivot().y});
  turnPosition(node);
  node.setTurn(-node.turn());
}

void turnContent(Node& node) {
  for (auto* component : node.components()) {
    if (auto* label = dynamic_cast<Label*>(component)) turnText(*label);
    if (auto* image = dynamic_cast<Image*>(component)) turnImage(*image);
    if (auto* group = dynamic_cast<LayoutGroup*>(component)) turnGroup(*group);
  }
  for (Node* child : node.children()) {
    turnOver(*child);
    if (!child->get<MirrorForLtr>()) turnContent(*child);  // otherwise it does that itself
  }
}

}  // namespace

void MirrorForLtr::created() {
  // The exchange marks the content as turned, because turning it twice would undo it. In
  // right-to-left languages the mark isn't touched.
  if (Localization::IsLeftToRight() && !std::exchange(keepSides_, true)) turnContent(node());
}

void MirrorForLtr::describe(Describe& t) {
  t.property<&MirrorForLtr::keepSides, &MirrorForLtr::setKeepSides>();
}

}  // namespace velmora
