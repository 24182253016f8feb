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

enum class Edge { Left, Right, Neither };
Edge edgeOf(const Node& node) {
  const float left = node.anchorMin().x, right = node.anchorMax().x;
  return left == 1 && right == 1 ? Edge::Right : left == 0 && right == 0 ? Edge::Left : Edge::Neither;
}

void turnAnchors(Node& node) {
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
  if (auto* stack = dynamic_cast<Stack*>(&group)) stack->reversed = stack->horizontal != stack->reversed;
  if (auto* grid = dynamic_cast<Grid*>(&group)) grid->rightToLeft = !grid->rightToLeft;
}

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
  if (Localization::IsLeftToRight() && !std::exchange(keepSides_, true)) turnContent(node());
}

void MirrorForLtr::describe(Describe& t) {
  t.property<&MirrorForLtr::keepSides, &MirrorForLtr::setKeepSides>();
}

namespace Localization {

void MirrorLayoutForLtr(Node* root, const std::vector<Node*>& children, bool skip) {
  if (skip || !IsLeftToRight()) return;
  for (Node* child : children) {
    if (edgeOf(*child) != Edge::Neither) turnAnchors(*child);
    turnPosition(*child);
  }
  if (!root) return;
  if (edgeOf(*root) == Edge::Right) turnAnchors(*root);
  turnPosition(*root);
  MirrorTextAlignment(root);
  for (Node* child : children) MirrorTextAlignment(child);
}

void MirrorTextAlignment(Node* target) {
  auto* label = target ? target->get<Label>() : nullptr;
  if (!label) return;
  if (label->preferredWidth() > target->sizeDelta().x)
    label->changeStyle([](TextStyle& style) { style.truncate = false; });
  turnText(*label);
}

}  // namespace Localization
}  // namespace velmora
