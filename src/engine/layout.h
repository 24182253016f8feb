#pragma once
#include <string_view>

#include "engine/component.h"
#include "engine/drawing/transform.h"

namespace velmora {

// Something that knows how large it would like to be: texts, pictures, layout groups. Below 0: no opinion.
class Measures {
 public:
  virtual ~Measures() = default;
  virtual float preferredWidth() const { return -1; }
  virtual float preferredHeight() const { return -1; }  // at the node's present width
};

// What the node itself wants for its place in a group. It overrules what its other components would like.
class LayoutWish : public Component, public Measures {
 public:
  float width = -1, height = -1;  // preferred
  float grow = 0;                 // its part of the space that is left over along the group's direction
  bool ignored = false;           // the group leaves it where it is

  float preferredWidth() const override { return width; }
  float preferredHeight() const override { return height; }
  static void describe(Describe& t);
};

// Places the node's children. Once placed they stay until a child is added, removed, shown, hidden or
// resized, the own size changes, or Layout::again asks: code may move them in between.
class LayoutGroup : public Component, public Measures {
 public:
  float left = 0, top = 0, right = 0, bottom = 0;  // padding
  float spacing = 0;
  // Where the children stand in the space that they leave, as a pivot: (0.5, 1) is top middle.
  Vec2 align{0.5f, 1};

  void enabled() override;
  virtual void arrange(bool widths) = 0;  // widths first, then heights
  static void describe(Describe& t);

 protected:
  friend class Layout;
  std::vector<Node*> arranged() const;  // the children that count
  bool dirty_ = true;
  Vec2 lastSize_{-1, -1};
};

// One after the other, downwards or from the left (from the right when `reversed`).
class Stack : public LayoutGroup {
 public:
  bool horizontal = false;
  bool reversed = false;
  bool fillAcross = true;  // children are as wide as a column, as high as a row
  bool resize = true;      // children get their preferred size; without it they keep their own

  void arrange(bool widths) override;
  float preferredWidth() const override;
  float preferredHeight() const override;
  static void describe(Describe& t);

 private:
  float along(bool widths) const;
  float across(bool widths) const;
};

// Cells of one size in rows.
class Grid : public LayoutGroup {
 public:
  Vec2 cell{100, 100};
  float rowSpacing = 0;
  int columns = 0;  // 0: as many as fit
  bool rightToLeft = true;

  void arrange(bool widths) override;
  float preferredHeight() const override;
  static void describe(Describe& t);

 private:
  int columnCount() const;
};

// The node follows the size that its content prefers.
class FitContent : public Component {
 public:
  bool width = false;
  bool height = true;
  void enabled() override;
  static void describe(Describe& t);
};

class Layout {
 public:
  // The node's content, size, children or their activity changed.
  static void changed(Node& node);
  // Its size did, so groups below it may have to place their children anew.
  static void resized(Node& node);
  // Places the children of this node's group anew, now.
  static void again(Node& node);
  // Carries out what is due. Reading a size or place does this by itself.
  static void settle();

  static float preferredWidth(const Node& node);  // the node's own size when nothing in it has an opinion
  static float preferredHeight(const Node& node);

 private:
  static void pass(Node& node, bool widths);
  static void wait(Node& top);
};

}  // namespace velmora
