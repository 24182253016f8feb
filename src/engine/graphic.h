#pragma once
#include <vector>

#include "engine/component.h"
#include "engine/drawing/color.h"
#include "engine/drawing/transform.h"

namespace velmora {

class Painter;

// Something that is seen, and that a finger may hit.
class Graphic : public Component {
 public:
  bool touchable = true;  // takes touches; otherwise they go to what lies behind

  const Color& color() const { return color_; }
  void setColor(Color color);
  float alpha() const { return color_.a; }
  void setAlpha(float alpha) { setColor(color_.withAlpha(alpha)); }
  // What a control lays over the colour while it is pressed or disabled.
  void setTint(Color tint);
  const Color& tint() const { return tint_; }
  Color shownColor() const;

  virtual void paint(Painter& painter, const Rect& box) const = 0;
  static void describe(Describe& t);

 private:
  Color color_, tint_;
};

// One alpha for everything below, and whether it takes touches and its controls work.
class FadeGroup : public Component {
 public:
  bool touchable = true;
  bool interactable = true;

  float alpha() const { return alpha_; }
  void setAlpha(float alpha);
  static void describe(Describe& t);

 private:
  float alpha_ = 1;
};

// Draws what lies below it in an order of its own: above everything of a lower order, whatever the tree says.
// Switches the touches for all of it that has no nearer canvas.
class Canvas : public Component {
 public:
  bool touchable = true;

  bool sorted() const { return sorted_; }  // otherwise it follows the tree
  int order() const { return order_; }
  void setOrder(int order);  // sorts it
  void setSorted(bool sorted);
  static void describe(Describe& t);

 private:
  bool sorted_ = false;
  int order_ = 0;
};

// Only what lies inside the node's rectangle is seen and touched of what lies below it.
class Clip : public Component {};

namespace Scenery {
void paint(Painter& painter);         // the whole stage
Graphic* hit(Vec2 point);             // topmost touchable one there; none on empty ground
bool interactable(const Node& node);  // no fade group above it says otherwise
}  // namespace Scenery

}  // namespace velmora
