#pragma once
#include <memory>
#include <vector>

#include "engine/drawing/color.h"
#include "engine/drawing/textures.h"
#include "engine/drawing/transform.h"

namespace velmora {

class Bitmap;
class TextLayout;

// Widths of a picture's borders in its own pixels. Borders keep their size, what lies between them is
// stretched.
struct Borders {
  float left = 0, top = 0, right = 0, bottom = 0;
  friend bool operator==(const Borders&, const Borders&) = default;
};

// The part of a picture that shows, from 0 (nothing) to 1.
struct Fill {
  enum class Kind { Linear, Radial };
  enum class Side { Left, Top, Right, Bottom };
  Kind kind = Kind::Linear;
  Side from = Side::Left;  // where it begins; a radial one begins at the line from the centre to there
  float share = 1;
  bool clockwise = true;
  friend bool operator==(const Fill&, const Fill&) = default;
};

// What a frame is drawn with. Everything is given in units of the current transform: x to the right, y down.
// What is drawn again with the same size and colour costs no more than a copy.
class Painter {
 public:
  Painter();
  ~Painter();

  // Begins a frame on a canvas, which counts as black. No transform, clip or alpha is left from the frame
  // before.
  void begin(Bitmap& canvas, float pixelsPerUnit);
  // Only now the canvas changes, where the frame differs from the last one on it.
  void finish();
  void drawAnew();  // all of this frame, whatever the canvas shows

  // From the units that follow to the screen's; replaces the one before.
  void setTransform(const Transform2D& toScreen);
  // For what moves as a whole: the same with that point where a pixel begins, or each of its parts would be
  // rounded at another moment. What is scaled or turned moves smoothly.
  Transform2D onPixel(const Transform2D& toScreen, Vec2 point) const;
  // Only what lies in all the rectangles pushed is drawn. A turned rectangle counts as the upright one around
  // it.
  void pushClip(const Rect& rect);
  void popClip();
  // Multiplies the alpha of all that follows.
  void pushAlpha(float alpha);
  void popAlpha();
  // False when nothing drawn inside this rectangle could be seen, so that its contents can be left out.
  bool visible(const Rect& rect) const;

  void rectangle(const Rect& rect, const Color& color);
  void gradient(const Rect& rect, const Color& top, const Color& bottom);
  void picture(const TextureRef& texture, const Rect& rect, const Color& tint = {},
               const Borders& borders = {}, const Fill& fill = {});
  void text(const TextLayout& text, Vec2 topLeft, const Color& color);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace velmora
