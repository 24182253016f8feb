/*
 * Holds what components decide about being seen and touched, and walks the node tree to paint it
 * or to find what a point hits. Walk hands a Place down from parent to child, with transform,
 * size, alpha, touches and clip, and shows each graphic to a callback in drawing order. Painting
 * and hit testing share this walk, so what is drawn last is also what a touch finds first. Setters
 * that alter the picture report to Stage::changed().
 */
#include "engine/graphic.h"

#include <algorithm>

#include "engine/describe.h"
#include "engine/drawing/painter.h"
#include "engine/layout.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/wall.h"

namespace velmora {

static const Registered<FadeGroup> fadeType("FadeGroup");
static const Registered<Canvas> canvasType("Canvas");
static const Registered<Clip> clipType("Clip");

void Graphic::setColor(Color color) {
  // Setting the same colour again must not count as a change, or an idle screen would be drawn
  // anew.
  if (color_ == color) return;
  color_ = color;
  Stage::changed();
}

void Graphic::setTint(Color tint) {
  if (tint_ == tint) return;
  tint_ = tint;
  Stage::changed();
}

Color Graphic::shownColor() const {
  // Channel by channel, so the colour itself survives the tint: 0.8 under a tint of 0.5 shows as
  // 0.4.
  return {color_.r * tint_.r, color_.g * tint_.g, color_.b * tint_.b, color_.a * tint_.a};
}

void Graphic::describe(Describe& t) {
  using G = Graphic;
  t.property<&G::color, &G::setColor>().property<&G::alpha, &G::setAlpha>().members<&G::touchable>();
}

void FadeGroup::setAlpha(float alpha) {
  // Limited before the comparison, so 1.5 on a group that is at 1 changes nothing.
  alpha = std::clamp(alpha, 0.0f, 1.0f);
  if (alpha_ == alpha) return;
  alpha_ = alpha;
  Stage::changed();
}

void FadeGroup::describe(Describe& t) {
  using F = FadeGroup;
  t.property<&F::alpha, &F::setAlpha>().members<&F::touchable, &F::interactable>();
}

void Canvas::setOrder(int order) {
  order_ = order;
  sorted_ = true;
  Stage::changed();
}

void Canvas::setSorted(bool sorted) {
  sorted_ = sorted;
  Stage::changed();
}

void Canvas::describe(Describe& t) {
  using C = Canvas;
  // setOrder() also turns sorting on; when these are applied in this order, a `sorted` of false
  // still holds.
  t.property<&C::order, &C::setOrder>().property<&C::sorted, &C::setSorted>().members<&C::touchable>();
}

namespace Scenery {
namespace {

// A node on the way down, with what its parents decided.
struct Place {
  // Passed on by value, so what one child changes doesn't reach its siblings. The clip starts as
  // the whole screen, since hit() tests it even where `clipped` is false; paint() pushes it only
  // where that is true.
  const Node* node;
  Transform2D toScreen;
  Vec2 size;
  float alpha = 1;
  bool touchable = true;
  bool clipped = false;
  Rect clip{0, 0, kScreen.x, kScreen.y};
};

Place below(const Place& parent, const Node& node) {
  Place place = parent;
  place.node = &node;
  node.placeIn(parent.size, parent.node->pivot(), parent.toScreen, place.toScreen, place.size);
  return place;
}

Rect box(const Place& place) {
  // The pivot is the origin, and its y counts from the bottom while y here runs down. A size of
  // 100 by 40 with pivot 0.5, 0.25 gives -50, -30, 100, 40: 30 above the pivot and 10 below.
  const Vec2 pivot = place.node->pivot();
  return {-pivot.x * place.size.x, -(1 - pivot.y) * place.size.y, place.size.x, place.size.y};
}

Rect common(const Rect& a, const Rect& b) {
  // Rectangles that lie apart would give a negative size: 0 to 50 and 80 to 120 make 50 - 80 =
  // -30, which becomes 0, and such a rectangle contains no point.
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.right(), b.right()) - x),
          std::max(0.0f, std::min(a.bottom(), b.bottom()) - y)};
}

// Visits what is shown in drawing order: the tree first, then the sorted canvases by their order.
template <class See>
class Walk {
 public:
  explicit Walk(const See& see, const Painter* painter = nullptr) : see_(see), painter_(painter) {}

  void all() {
    // Sizes and places are read on the way down, so the layout has to be settled first.
    Layout::settle();
    const Node& root = Stage::get().root();
    Place place{&root, root.toScreen(), kScreen};
    for (const auto& child : root.owned()) node(below(place, *child));
    while (!sorted_.empty()) {
      // Among equals the first is taken, so canvases of orders 5, 2, 5 come as 2, the first 5, the
      // second 5.
      auto next = std::min_element(sorted_.begin(), sorted_.end(),
                                   [](auto& a, auto& b) { return a.first < b.first; });
      // Copied and erased before the walk, because node() may add canvases found inside this one,
      // which would invalidate the iterator.
      const Place start = next->second;
      sorted_.erase(next);
      node(start, true);
    }
  }

 private:
  void node(Place place, bool sorted = false) {
    if (!place.node->shown()) return;
    bool clips = false;
    const Graphic* graphic = nullptr;
    for (const auto& component : place.node->ownedComponents()) {
      if (!component->live()) continue;
      if (auto* seen = dynamic_cast<const Graphic*>(component.get())) {  // most are
        // Only the first live graphic of a node is shown.
        if (!graphic) graphic = seen;
      } else if (auto* canvas = dynamic_cast<const Canvas*>(component.get())) {
        // Replaces what the parents decided, also a false from a fade group above.
        place.touchable = canvas->touchable;
        if (canvas->sorted() && !sorted) {
          // A sorted canvas leaves the clips above it behind but keeps its place on the screen.
          // The node waits in the list, its graphic and children too, until all() calls with
          // `sorted` set.
          place.clipped = false;
          place.clip = {0, 0, kScreen.x, kScreen.y};
          return sorted_.emplace_back(canvas->order(), place), void();
        }
      } else if (auto* fade = dynamic_cast<const FadeGroup*>(component.get())) {
        place.alpha *= fade->alpha();
        place.touchable = place.touchable && fade->touchable;
      } else if (dynamic_cast<const Clip*>(component.get())) {
        clips = true;
      }
    }
    // After the loop, so that components behind the graphic count for it, and before the clip,
    // which holds for the children only.
    if (graphic) see_(*graphic, place);
    if (clips) {
      place.clipped = true;
      // Upright even for a turned node: a square of 100 turned by 45 degrees clips to about 141 by
      // 141.
      place.clip = common(place.clip, place.toScreen.around(box(place)));
    }
    for (const auto& child : place.node->owned()) {
      Place inner = below(place, *child);
      // Only direct children are moved; deeper nodes follow through the transform. Hit testing has
      // no painter and uses the places as they are.
      if (clips && painter_)  // what scrolls must not tremble
        inner.toScreen = painter_->onPixel(inner.toScreen, {box(inner).x, box(inner).y});
      node(inner);
    }
  }

  const See& see_;
  const Painter* painter_;  // none when nothing is drawn
  std::vector<std::pair<int, Place>> sorted_;
};

}  // namespace

void paint(Painter& painter) {
  auto see = [&](const Graphic& graphic, const Place& place) {
    if (place.alpha <= 0 || graphic.alpha() <= 0 || place.size.x <= 0 || place.size.y <= 0) return;
    const Rect where = place.toScreen.around(box(place));
    if (place.clipped && !place.clip.overlaps(where)) return;
    // The clip is in screen units, so it is pushed under the identity, before the node's own
    // transform is set.
    painter.setTransform({});
    if (place.clipped) painter.pushClip(place.clip);
    if (place.alpha < 1) painter.pushAlpha(place.alpha);
    painter.setTransform(place.toScreen);
    Wall::around("painting", &graphic, [&] { graphic.paint(painter, box(place)); });
    if (place.alpha < 1) painter.popAlpha();
    if (place.clipped) painter.popClip();
  };
  Walk(see, &painter).all();
}

Graphic* hit(Vec2 point) {
  const Graphic* top = nullptr;
  auto see = [&](const Graphic& graphic, const Place& place) {
    // Alpha isn't asked, so a transparent graphic still takes touches. A flattened one must be
    // left out, since inverse() would answer with the identity and test the wrong place.
    if (!graphic.touchable || !place.touchable || !place.clip.contains(point) || !place.toScreen.invertible())
      return;
    // The point is taken back into the node's own units, which also fits turned boxes. Later ones
    // lie on top, so the last match stays.
    if (box(place).contains(place.toScreen.inverse().apply(point))) top = &graphic;
  };
  Walk(see).all();
  return const_cast<Graphic*>(top);
}

bool interactable(const Node& node) {
  // Starts at the node itself and goes up to the root; unlike touches, a canvas on the way doesn't
  // override a group.
  for (const Node* at = &node; at; at = at->parent())
    if (auto* fade = at->get<FadeGroup>(); fade && !fade->interactable) return false;
  return true;
}

}  // namespace Scenery
}  // namespace velmora
