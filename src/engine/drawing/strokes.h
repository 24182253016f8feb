#pragma once
#include <memory>
#include <vector>

#include "engine/drawing/bitmap.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/sprite.h"

// A frame as the list of what it consists of, so that only what differs from the one before is drawn again.
namespace velmora {

// One thing that is put on the canvas: a sprite, pixels that are turned or cut into a sector, or a plain
// colour.
struct Stroke {
  PixelRect reach;  // outside of it nothing changes
  uint32_t color = 0;
  std::shared_ptr<const Sprite> sprite;
  std::shared_ptr<const Bitmap> pixels;
  PixelRect part = {};   // of the pixels
  PixelRect solid = {};  // of either: nothing shines through there
  float alpha = 1;
  bool upright = true;  // with their corner at (x, y); otherwise where the transform puts them
  int x = 0, y = 0;
  Transform2D toCanvas = {};
  Fill sector = {};  // a radial one, around that point of the pixels
  Vec2 centre = {};

  void draw(Bitmap& canvas, const PixelRect& clip) const;
  PixelRect hides() const;  // where nothing below it is seen
  friend bool operator==(const Stroke&, const Stroke&) = default;
};

class Strokes {
 public:
  void begin(Bitmap& canvas);
  void add(Stroke stroke);
  // Brings the canvas up to date. More may be added afterwards.
  void finish();
  void drawAnew() { shown_ = nullptr; }

 private:
  std::vector<PixelRect> changes() const;
  void draw(const PixelRect& area) const;

  Bitmap* canvas_ = nullptr;
  const Bitmap* shown_ = nullptr;  // the canvas on which the strokes before stand
  std::vector<Stroke> before_, now_;
};

}  // namespace velmora
