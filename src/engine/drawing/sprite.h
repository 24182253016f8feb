#pragma once
#include <cstdint>
#include <vector>

#include "engine/drawing/bitmap.h"

namespace velmora {

// A picture that is put on the screen as it is, frame after frame. Most rows of the game's pictures have few
// colours, so that they are kept as stretches of them: that takes a fraction of the memory, for which drawing
// would wait.
class Sprite {
 public:
  explicit Sprite(const Bitmap& picture);
  PixelRect area() const { return {0, 0, width_, static_cast<int>(rows_.size())}; }
  size_t bytes() const { return sizeof(uint32_t) * (rows_.size() + stretches_.size()); }
  // With its top left corner at that pixel. Only the target inside `clip` changes.
  void draw(Bitmap& target, int x, int y, float alpha, const PixelRect& clip) const;

 private:
  void add(const uint32_t* row);

  int width_;
  std::vector<uint32_t> rows_;  // where each begins; one that is like the row before shares its stretches
  std::vector<uint32_t> stretches_;  // each a length, and either its only colour or all its pixels
};

}  // namespace velmora
