/*
 * Packs a picture into stretches of one colour and stretches of plain pixels, and draws it from
 * them without unpacking it first. The constructor has `add` append a row's stretches and removes
 * them again if they match the row before. Drawing walks through a row's stretches from the left,
 * as the place of each follows from the lengths before it.
 */
#include "engine/drawing/sprite.h"

#include "engine/drawing/rows.h"

namespace velmora {
namespace {

constexpr uint32_t kEven = 1u << 31;  // beside the length: one colour for all
constexpr int kWorthIt = 16;          // pixels: a shorter stretch of one colour costs more than it saves

}  // namespace

Sprite::Sprite(const Bitmap& picture) : width_(picture.width()) {
  rows_.reserve(picture.height());
  for (int y = 0; y < picture.height(); ++y) {
    const size_t begin = stretches_.size();
    add(picture.row(y));
    // Between these two places lies just one row, even after several repeats, because the
    // stretches of a repeated row are taken out again.
    const bool same = y && std::equal(stretches_.begin() + rows_.back(), stretches_.begin() + begin,
                                      stretches_.begin() + begin, stretches_.end());
    if (same) stretches_.resize(begin);
    rows_.push_back(same ? rows_.back() : static_cast<uint32_t>(begin));
  }
  stretches_.shrink_to_fit();
}

void Sprite::add(const uint32_t* row) {
  int begin = 0;  // of what isn't kept yet
  const auto keepPixels = [&](int end) {
    if (begin == end) return;
    stretches_.push_back(end - begin);
    stretches_.insert(stretches_.end(), row + begin, row + end);
  };
  // A short run stays open and joins its neighbours in one stretch of pixels. A row of 10 mixed
  // pixels, 20 alike and 10 mixed takes 11 + 2 + 11 = 24 numbers instead of 40.
  for (int x = 0; x < width_;) {
    int end = x + 1;
    while (end < width_ && row[end] == row[x]) ++end;
    if (end - x >= kWorthIt) {
      keepPixels(x);
      stretches_.push_back(kEven | (end - x));
      stretches_.push_back(row[x]);
      begin = end;
    }
    x = end;
  }
  keepPixels(width_);
}

void Sprite::draw(Bitmap& target, int x, int y, float alpha, const PixelRect& clip) const {
  const PixelRect seen = PixelRect{x, y, width_, area().height}.intersect(clip).intersect(target.area());
  const uint32_t share = factor(Channel(alpha).byte());
  if (seen.empty() || share == 0) return;
  for (int line = seen.y; line < seen.bottom(); ++line) {
    uint32_t* to = target.row(line);
    const uint32_t* stretch = &stretches_[rows_[line - y]];
    for (int at = x; at < seen.right();) {
      const bool even = *stretch & kEven;
      const int length = static_cast<int>(*stretch & ~kEven);
      const uint32_t* pixels = stretch + 1;
      // The count is zero or less for a stretch left of what is seen. With a stretch of 20 at 10
      // and columns 15 to 25 seen, 10 pixels are drawn from 15 on, starting with the stretch's
      // pixel 5.
      const int begin = std::max(at, seen.x), count = std::min(at + length, seen.right()) - begin;
      if (count > 0) {
        if (even)
          fillRow(to + begin, share < 256 ? times(*pixels, share) : *pixels, count);
        else if (share < 256)
          mixRow(to + begin, pixels + (begin - at), count, share);
        else
          mixRow(to + begin, pixels + (begin - at), count);
      }
      at += length;
      stretch = pixels + (even ? 1 : length);
    }
  }
}

}  // namespace velmora
