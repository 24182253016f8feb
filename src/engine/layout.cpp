/*
 * Sizes and places nodes by their content. Layout::changed climbs from a node through the groups
 * and fitted nodes around it, marks the groups as dirty and queues the topmost node.
 * Layout::settle then passes twice over what is queued, first for widths and then for heights; at
 * each node it fits the size, arranges the group and goes on to the children. Preferred sizes come
 * from below by way of Measures, while places are handed down from above.
 */
#include "engine/layout.h"

#include <algorithm>
#include <cmath>

#include "engine/describe.h"
#include "engine/node.h"

namespace velmora {
namespace {

static const Registered<LayoutWish> wishType("LayoutWish");
static const Registered<Stack> stackType("Stack");
static const Registered<Grid> gridType("Grid");
static const Registered<FitContent> fitType("FitContent");

// Held as Ref, which settle tests before use, so a node that is gone by then is skipped.
std::vector<Ref<Node>> waiting;  // topmost nodes whose layout is due
// True while settle runs. Placing nodes and reading sizes can lead back into Layout, and this
// makes changed, resized and settle return at once instead of queueing or recursing.
bool settling = false;

// The part of a size that a component of the node asks for, its wish first.
float preferred(const Node& node, bool widths) {
  auto ask = [&](const Measures& m) { return widths ? m.preferredWidth() : m.preferredHeight(); };
  if (auto* wish = node.get<LayoutWish>())
    if (float size = ask(*wish); size >= 0) return size;
  // The largest answer among the components that are on counts. It stays at -1 when none has an
  // opinion, and callers then keep the present size.
  float most = -1;
  for (auto* component : node.components())
    if (auto* measures = dynamic_cast<Measures*>(component); measures && component->on())
      most = std::max(most, ask(*measures));
  return most;
}

float& part(Vec2& v, bool x) { return x ? v.x : v.y; }
float part(const Vec2& v, bool x) { return x ? v.x : v.y; }

// Moves one axis of the child so that its box starts at `start` from the parent's left or bottom edge.
void put(Node& child, bool x, float start, float length) {
  Vec2 min = child.anchorMin(), max = child.anchorMax();
  // Both anchors go to the parent's lower edge on this axis, so that sizeDelta is the length
  // itself. The other axis keeps its anchors.
  part(min, x) = part(max, x) = 0;
  if (min != child.anchorMin() || max != child.anchorMax()) child.setAnchors(min, max);
  Vec2 position = child.position(), size = child.sizeDelta();
  part(size, x) = length;
  // The position is that of the pivot: start 10, length 100 and pivot 0.5 give 60.
  part(position, x) = start + length * part(child.pivot(), x);
  child.place(position, size);
}

float own(const Node& node, bool widths) { return widths ? node.width() : node.height(); }

void fit(Node& node, bool widths) {
  auto* fit = node.get<FitContent>();
  if (!fit || !fit->on() || !(widths ? fit->width : fit->height)) return;
  float wanted = preferred(node, widths);
  // The tolerance keeps rounding errors from moving the node again and again.
  if (wanted < 0 || std::abs(wanted - own(node, widths)) < 0.01f) return;
  Vec2 size = node.sizeDelta();
  // Adds the difference rather than setting the size, since with stretched anchors sizeDelta isn't
  // the size: at 200 wide with a delta of -20, a wish for 250 makes the delta 30.
  part(size, widths) += wanted - own(node, widths);
  node.place(node.position(), size);
}

}  // namespace

void LayoutWish::describe(Describe& t) {
  using L = LayoutWish;
  t.members<&L::width, &L::height, &L::grow, &L::ignored>();
}

void LayoutGroup::describe(Describe& t) {
  using L = LayoutGroup;
  t.members<&L::left, &L::top, &L::right, &L::bottom, &L::spacing, &L::align>();
}

void LayoutGroup::enabled() {
  // Set here too, because Layout::changed returns before it marks anything while the node isn't
  // shown.
  dirty_ = true;
  Layout::changed(node());
}

std::vector<Node*> LayoutGroup::arranged() const {
  std::vector<Node*> all;
  for (auto* child : node().children()) {
    auto* wish = child->get<LayoutWish>();
    if (child->active() && !(wish && wish->ignored)) all.push_back(child);
  }
  return all;
}

void Stack::describe(Describe& t) {
  using S = Stack;
  LayoutGroup::describe(t);
  t.members<&S::horizontal, &S::reversed, &S::fillAcross, &S::resize>();
}

float Stack::along(bool widths) const {
  float sum = widths ? left + right : top + bottom;
  auto all = arranged();
  for (auto* child : all)
    sum += resize ? (widths ? Layout::preferredWidth(*child) : Layout::preferredHeight(*child))
                  : own(*child, widths);
  // Spacing stands between children only: three of 100 with spacing 10 and padding 5 on both sides
  // make 330. The test for empty keeps the unsigned size() - 1 from wrapping around.
  return sum + spacing * static_cast<float>(all.empty() ? 0 : all.size() - 1);
}

float Stack::across(bool widths) const {
  float most = 0;
  for (auto* child : arranged())
    most = std::max(most, resize ? (widths ? Layout::preferredWidth(*child) : Layout::preferredHeight(*child))
                                 : own(*child, widths));
  return most + (widths ? left + right : top + bottom);
}

float Stack::preferredWidth() const { return horizontal ? along(true) : across(true); }
float Stack::preferredHeight() const { return horizontal ? across(false) : along(false); }

void Stack::arrange(bool widths) {
  auto all = arranged();
  // Axes start at the left and at the bottom, hence bottom and not top.
  const float before = widths ? left : bottom;
  const float room = own(node(), widths) - (widths ? left + right : top + bottom);
  auto wanted = [&](Node& child) {
    if (!resize) return own(child, widths);
    return widths ? Layout::preferredWidth(child) : Layout::preferredHeight(child);
  };
  if (widths != horizontal) {  // across the direction
    for (auto* child : all) {
      // A child that fills the room leaves nothing over, so align then has no effect.
      float length = fillAcross ? room : wanted(*child);
      put(*child, widths, before + (room - length) * part(align, widths), length);
    }
    return;
  }
  float used = spacing * static_cast<float>(all.empty() ? 0 : all.size() - 1), growing = 0;
  std::vector<float> lengths;
  for (auto* child : all) {
    lengths.push_back(wanted(*child));
    used += lengths.back();
    if (auto* wish = child->get<LayoutWish>()) growing += wish->grow;
  }
  // What is left over is shared by grow: with room 300, used 200 and grows of 1 and 3, the
  // children gain 25 and 75. Nothing shrinks when the room is too small; the surplus then sticks
  // out according to align.
  if (growing > 0 && room > used) {
    for (size_t i = 0; i < all.size(); ++i)
      if (auto* wish = all[i]->get<LayoutWish>()) lengths[i] += (room - used) * wish->grow / growing;
    used = room;
  }
  // Downwards means from the far end of an axis that points up.
  const bool fromEnd = horizontal == reversed;
  // From the far end, `at` is the upper edge of the next child. In a column 300 high, aligned to
  // the top with no padding, heights 100 and 50 and spacing 10 use 160; `at` starts at 140 + 160 =
  // 300 and the children are put at 200 and 140.
  float at = before + (room - used) * part(align, widths) + (fromEnd ? used : 0);
  for (size_t i = 0; i < all.size(); ++i) {
    if (fromEnd) at -= lengths[i];
    put(*all[i], widths, at, lengths[i]);
    at += fromEnd ? -spacing : lengths[i] + spacing;
  }
}

void Grid::describe(Describe& t) {
  using G = Grid;
  LayoutGroup::describe(t);
  t.members<&G::cell, &G::rowSpacing, &G::columns, &G::rightToLeft>();
}

int Grid::columnCount() const {
  if (columns > 0) return columns;
  // The last column needs no spacing after it, so one spacing is added to the width: 320 with
  // cells of 100 and spacing 10 gives 330 / 110 = 3. The 0.01 saves a column from rounding, and
  // the minimum of 1 keeps later divisions by the count valid.
  return std::max(1,
                  static_cast<int>((node().width() - left - right + spacing + 0.01f) / (cell.x + spacing)));
}

float Grid::preferredHeight() const {
  // Rounds up: 7 children in 3 columns take (7 + 2) / 3 = 3 rows. The node's width has to be
  // settled before this is asked.
  int count = static_cast<int>(arranged().size()), rows = (count + columnCount() - 1) / columnCount();
  return top + bottom + static_cast<float>(rows) * (cell.y + rowSpacing) - (rows ? rowSpacing : 0);
}

void Grid::arrange(bool widths) {
  const int perRow = columnCount();
  // The width of a full row, even if there are fewer children, so that a last short row keeps to
  // the columns.
  const float wide = static_cast<float>(perRow) * (cell.x + spacing) - spacing;
  const float start = left + (node().width() - left - right - wide) * align.x;
  auto all = arranged();
  for (size_t i = 0; i < all.size(); ++i) {
    int row = static_cast<int>(i) / perRow, column = static_cast<int>(i) % perRow;
    if (rightToLeft) column = perRow - 1 - column;
    if (widths)
      put(*all[i], true, start + static_cast<float>(column) * (cell.x + spacing), cell.x);
    else
      put(*all[i], false, node().height() - top - cell.y - static_cast<float>(row) * (cell.y + rowSpacing),
          cell.y);
  }
}

void FitContent::describe(Describe& t) { t.members<&FitContent::width, &FitContent::height>(); }

void FitContent::enabled() { Layout::changed(node()); }

void Layout::changed(Node& node) {
  if (settling || !node.shown()) return;
  Node* top = nullptr;
  // Climbs as long as the ancestors are groups or fit their content, since a new size can spread
  // through those. The first plain ancestor ends it; the node itself may be plain. For a label in
  // a Stack inside a plain panel, the Stack's node is queued.
  for (Node* at = &node; at; at = at->parent()) {
    auto* group = at->get<LayoutGroup>();
    if (group) group->dirty_ = true;
    if (group || at->get<FitContent>())
      top = at;
    else if (at != &node)
      break;
  }
  if (top) wait(*top);
}

void Layout::again(Node& node) {
  // Marks the group as dirty, without which pass would leave children alone that code has moved
  // while the size stayed the same. settle then carries out everything else that waits, too.
  changed(node);
  settle();
}

// Sizes that follow their content first, then the children, from the top down.
void Layout::pass(Node& node, bool widths) {
  if (!node.active()) return;
  fit(node, widths);
  if (auto* group = node.get<LayoutGroup>(); group && group->on()) {
    float length = own(node, widths);
    float& last = widths ? group->lastSize_.x : group->lastSize_.y;
    // A clean group of unchanged length isn't arranged, which is what lets children stay where
    // code has moved them.
    if (group->dirty_ || length != last) {
      group->arrange(widths);
      last = length;
      group->dirty_ = widths;  // what moved sideways is placed anew in height as well
    }
  }
  for (auto* child : node.children()) pass(*child, widths);
}

void Layout::resized(Node& node) {
  if (settling || !node.shown()) return;
  changed(node);
  // Groups further down may hang below plain nodes, where the climb doesn't reach them. They are
  // queued without being marked, so pass arranges them if their length has really changed.
  for (auto* group : node.allInChildren<LayoutGroup>(false)) wait(group->node());
}

void Layout::wait(Node& top) {
  if (std::none_of(waiting.begin(), waiting.end(), [&](auto& w) { return w == &top; }))
    waiting.push_back(top);
}

void Layout::settle() {
  if (settling || waiting.empty()) return;
  settling = true;
  // Widths decide how texts wrap, so they are settled everywhere before any height.
  auto now = std::move(waiting);
  // A moved-from vector has no guaranteed content, so it is emptied explicitly.
  waiting.clear();
  for (bool widths : {true, false})
    for (auto& top : now)
      if (top) pass(*top, widths);
  settling = false;
}

float Layout::preferredWidth(const Node& node) {
  float size = preferred(node, true);
  return size < 0 ? node.width() : size;
}

float Layout::preferredHeight(const Node& node) {
  float size = preferred(node, false);
  return size < 0 ? node.height() : size;
}

}  // namespace velmora
