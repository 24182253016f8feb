#pragma once
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <memory>

#include "engine/drawing/color.h"
#include "engine/drawing/transform.h"

// Pixels in memory and the few ways in which the painter puts them on the screen.
namespace velmora {

struct PixelRect {
  int x = 0, y = 0, width = 0, height = 0;
  int right() const { return x + width; }
  int bottom() const { return y + height; }
  bool empty() const { return width <= 0 || height <= 0; }
  PixelRect intersect(const PixelRect& other) const {
    const int left = std::max(x, other.x), top = std::max(y, other.y);
    return {left, top, std::min(right(), other.right()) - left, std::min(bottom(), other.bottom()) - top};
  }
  friend bool operator==(const PixelRect&, const PixelRect&) = default;
};

// 32 bits a pixel: alpha, red, green, blue, the colours multiplied by alpha. That blends fast, and invisible
// pixels lend no colour to their neighbours when scaled.
class Bitmap {
 public:
  Bitmap(int width, int height);  // transparent
  int width() const { return width_; }
  int height() const { return height_; }
  PixelRect area() const { return {0, 0, width_, height_}; }
  size_t bytes() const { return sizeof(uint32_t) * width_ * height_; }
  uint32_t* row(int y) { return pixels_.get() + static_cast<size_t>(y) * width_; }
  const uint32_t* row(int y) const { return pixels_.get() + static_cast<size_t>(y) * width_; }

 private:
  struct Free {
    void operator()(void* memory) const { std::free(memory); }
  };
  int width_, height_;
  std::unique_ptr<uint32_t[], Free> pixels_;
};

uint32_t pixelOf(const Color& color);
// An alpha of 0 to 255 as a factor of 256, so that dividing is a shift and both ends are exact.
constexpr uint32_t factor(uint32_t alpha) { return alpha + (alpha >> 7); }
// All four parts of a pixel times a factor of 256.
constexpr uint32_t times(uint32_t pixel, uint32_t factor) {
  return ((pixel & 0xff00ff) * factor >> 8 & 0xff00ff) | ((pixel >> 8 & 0xff00ff) * factor & 0xff00ff00);
}

// What is drawn covers or mixes with what is there, by its alpha. Only the target inside `clip` changes.
void fill(Bitmap& target, const PixelRect& area, uint32_t pixel, const PixelRect& clip);
struct Stamp {
  const Bitmap& source;
  PixelRect part;  // of the source
  float alpha;     // for all of it
};
// With the source's top left corner, not the part's, at that pixel.
void draw(Bitmap& target, const Stamp& stamp, int x, int y, const PixelRect& clip);
// Scaled, turned or slanted, from the source's pixels to the target's; edges are smooth.
void draw(Bitmap& target, const Stamp& stamp, const Transform2D& toTarget, const PixelRect& clip);

}  // namespace velmora
