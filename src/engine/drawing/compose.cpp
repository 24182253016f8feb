/*
 * Builds pictures in the size they are shown and measures which part of a picture is seen or
 * solid. compose cuts source and target into three by three pieces, scales each piece on its own
 * and tints the result. Scaling adds up source rows into one line and then mixes that line's
 * columns, with weights worked out beforehand. sector keeps a slice around a centre, with smooth
 * edges. The bitmaps passed in as pictures are left as they are, and results are new ones.
 */
#include "engine/drawing/compose.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <numbers>
#include <vector>

namespace velmora {
namespace {

// The four parts of a pixel, for which the processor counts at once.
using Parts = float __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(4)));

Parts partsOf(uint32_t pixel) { return __builtin_convertvector(std::bit_cast<Bytes>(pixel), Parts); }

// Caps the parts at 255 because rounding may carry a sum just past it. The conversion cuts off
// fractions, so the caller adds a half first.
uint32_t pixelOf(Parts parts) {
  const Parts most = {255, 255, 255, 255};
  return std::bit_cast<uint32_t>(__builtin_convertvector(parts < most ? parts : most, Bytes));
}

// Which pixels of a line make up one pixel of the scaled line, and how much each counts.
struct Tap {
  int first = 0;
  std::vector<float> weights;
};

// Smooth when enlarging, and every pixel counts when reducing.
std::vector<Tap> taps(int from, int to) {
  std::vector<Tap> result(to);
  const float step = static_cast<float>(from) / to;
  // At least one pixel, so that enlarging mixes neighbours; when reducing, the reach grows with
  // the step and no pixel is skipped.
  const float reach = std::max(step, 1.0f);
  for (int i = 0; i < to; ++i) {
    // Matches the pixels' centres, not their corners. From 4 to 2 pixels the first centre is 0.5
    // with a reach of 2: pixels 0, 1 and 2 weigh 0.75, 0.75 and 0.25 before they are divided by
    // their sum.
    const float centre = (i + 0.5f) * step - 0.5f;
    const int first = std::max(0, static_cast<int>(std::ceil(centre - reach)));
    const int last = std::min(from - 1, static_cast<int>(std::floor(centre + reach)));
    float sum = 0;
    result[i].first = first;
    for (int j = first; j <= last; ++j) {
      result[i].weights.push_back(std::max(0.0f, 1 - std::abs(j - centre) / reach));
      sum += result[i].weights.back();
    }
    // Makes the weights add up to 1. At the ends, where neighbours are missing, the picture would
    // otherwise fade.
    for (float& weight : result[i].weights) weight /= sum;
  }
  return result;
}

// The columns outside of which a line has only transparent pixels.
std::pair<int, int> seen(const uint32_t* pixels, int length) {
  // A line without any visible pixel gives first == end, which callers take as empty.
  int first = 0, end = length;
  while (first < end && !pixels[first]) ++first;
  while (first < end && !pixels[end - 1]) --end;
  return {first, end};
}

// The part must not be empty, as its first pixel is what all others are compared with. Most
// pictures fail early, at the first pixel that differs.
bool plain(const Bitmap& source, const PixelRect& part) {
  for (int y = part.y; y < part.bottom(); ++y)
    for (int x = part.x; x < part.right(); ++x)
      if (source.row(y)[x] != source.row(part.y)[part.x]) return false;
  return true;
}

void scale(const Bitmap& source, const PixelRect& from, Bitmap& target, const PixelRect& to) {
  if (from.empty() || to.empty()) return;
  // Equal sizes are copied bit by bit, so unscaled borders stay exact.
  if (from.width == to.width && from.height == to.height) {
    for (int y = 0; y < to.height; ++y)
      std::memcpy(target.row(to.y + y) + to.x, source.row(from.y + y) + from.x, sizeof(uint32_t) * to.width);
    return;
  }
  if (plain(source, from)) {
    for (int y = to.y; y < to.bottom(); ++y)
      std::fill_n(target.row(y) + to.x, to.width, source.row(from.y)[from.x]);
    return;
  }
  // The weights depend only on the sizes, so they are worked out once for all rows and columns.
  const std::vector<Tap> across = taps(from.width, to.width), down = taps(from.height, to.height);
  std::vector<std::pair<int, int>> filled(from.height);  // most of a picture may be empty
  for (int y = 0; y < from.height; ++y) filled[y] = seen(source.row(from.y + y) + from.x, from.width);
  std::vector<Parts> line(from.width);
  for (int y = 0; y < to.height; ++y) {
    // The line gathers one target row, so it has to start from zero each time. It stays in floats
    // until the columns are mixed, and rounding happens just once.
    std::ranges::fill(line, Parts{});
    for (size_t i = 0; i < down[y].weights.size(); ++i) {
      const int row = down[y].first + static_cast<int>(i);
      const uint32_t* pixels = source.row(from.y + row) + from.x;
      // Transparent pixels are zero in all parts and would add nothing, so the row's empty ends
      // are left out.
      for (int x = filled[row].first; x < filled[row].second; ++x)
        line[x] += partsOf(pixels[x]) * down[y].weights[i];
    }
    uint32_t* out = target.row(to.y + y) + to.x;
    for (int x = 0; x < to.width; ++x) {
      Parts sum{0.5f, 0.5f, 0.5f, 0.5f};  // rounds
      for (size_t i = 0; i < across[x].weights.size(); ++i)
        sum += line[across[x].first + i] * across[x].weights[i];
      out[x] = pixelOf(sum);
    }
  }
}

void tintWith(Bitmap& picture, const Color& tint) {
  const uint32_t red = tint.r.byte(), green = tint.g.byte(), blue = tint.b.byte();
  // No value exceeds 255, so the bits are all set only if each of the three is 255, which changes
  // nothing.
  if ((red & green & blue) == 255) return;
  // Alpha stays, and since no colour grows, none can exceed it, as multiplied colours require. The
  // tint's own alpha isn't used here.
  for (int y = 0; y < picture.height(); ++y)
    for (uint32_t* pixel = picture.row(y); pixel != picture.row(y) + picture.width(); ++pixel)
      *pixel = (*pixel & 0xff000000) | (*pixel >> 16 & 0xff) * red / 255 << 16 |
               (*pixel >> 8 & 0xff) * green / 255 << 8 | (*pixel & 0xff) * blue / 255;
}

// Where a line of `length` pixels is cut when its two borders are this wide. Borders that don't fit shrink
// alike.
std::array<int, 4> cuts(float first, float last, int length) {
  // Borders of 6 and 6 in 8 pixels shrink to 4 each and leave no middle. The 1 in max avoids
  // dividing by zero when there are no borders.
  const float fit = std::min(1.0f, length / std::max(first + last, 1.0f));
  const int begin = static_cast<int>(std::lround(first * fit));
  // Both borders may round up: 1 and 1 in a single pixel become 1 each. The max then keeps the
  // middle from getting a negative width, and the cuts are 0, 1, 1, 1.
  return {0, begin, std::max(begin, length - static_cast<int>(std::lround(last * fit))), length};
}

}  // namespace

Bitmap compose(const Bitmap& picture, const Borders& borders, float borderScale, int width, int height,
               const Color& tint) {
  Bitmap result(width, height);
  const auto fromX = cuts(borders.left, borders.right, picture.width());
  const auto fromY = cuts(borders.top, borders.bottom, picture.height());
  // Only the target's borders are scaled: one of 10 pixels at a scale of 2 fills 20. Corners thus
  // keep their shape while the middle pieces stretch.
  const auto toX = cuts(borders.left * borderScale, borders.right * borderScale, width);
  const auto toY = cuts(borders.top * borderScale, borders.bottom * borderScale, height);
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x)
      scale(picture, {fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]}, result,
            {toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]});
  tintWith(result, tint);
  return result;
}

PixelRect seenPart(const Bitmap& picture) {
  const int width = picture.width(), height = picture.height();
  // Starts inside out, so that the first row with something in it sets every side.
  int left = width, top = height, right = 0, bottom = 0;
  for (int y = 0; y < height; ++y) {
    const auto [first, end] = seen(picture.row(y), width);
    if (first == end) continue;
    left = std::min(left, first);
    right = std::max(right, end);
    top = std::min(top, y);
    bottom = y + 1;
  }
  if (!bottom) return {};
  // One more pixel on each side, if the picture has it: columns 3 to 7 become 2 to 8.
  return PixelRect{left - 1, top - 1, right - left + 2, bottom - top + 2}.intersect(picture.area());
}

// Finds an opaque rectangle around the middle column, not necessarily the largest in the picture.
// It is empty when there is nothing opaque at the middle.
PixelRect solidPart(const Bitmap& picture) {
  const int width = picture.width(), middle = width / 2;
  const auto solid = [&](int x, int y) { return picture.row(y)[x] >> 24 == 255; };
  int top = picture.height() / 2, bottom = top;
  while (top > 0 && solid(middle, top - 1)) --top;
  while (bottom < picture.height() && solid(middle, bottom)) ++bottom;

  // Row by row from the middle of these, as far as the rectangle grows.
  PixelRect best;
  // These only ever move inwards, so the columns between them are opaque in all rows visited so
  // far.
  int left = 0, right = width;
  const auto narrow = [&](int y) {
    int first = middle, end = middle;
    while (first > left && solid(first - 1, y)) --first;
    while (end < right && solid(end, y)) ++end;
    left = first;
    right = end;
  };
  // An odd number of rows starts with the same row twice, an even one with the two middle rows:
  // rows 2 to 5 begin with 3 and 4.
  for (int above = (top + bottom - 1) / 2, below = (top + bottom) / 2; above >= top && below < bottom;
       --above, ++below) {
    narrow(above);
    narrow(below);
    const PixelRect found{left, above, right - left, below + 1 - above};
    // Each step adds height but may lose width, so the area can shrink again and the best one is
    // kept.
    if (found.width * found.height > best.width * best.height) best = found;
  }
  return best;
}

Bitmap sector(const Bitmap& picture, Vec2 centre, const Fill& fill) {
  constexpr float kTurn = 2 * std::numbers::pi_v<float>;
  constexpr std::array kBegins = {0.5f, 0.75f, 0.0f,
                                  0.25f};  // of each Side, in turns clockwise from the right
  // Angles grow clockwise because y points down. Going the other way swaps the ends, so that the
  // slice always runs clockwise from begin to end: 0.5 with a share of 0.25 covers 0.25 to 0.5.
  float begin = kBegins[static_cast<size_t>(fill.from)], end = begin + fill.share;
  if (!fill.clockwise) {
    end = begin;
    begin -= fill.share;
  }
  const Vec2 first{std::cos(begin * kTurn), std::sin(begin * kTurn)},
      last{std::cos(end * kTurn), std::sin(end * kTurn)};

  Bitmap result(picture.width(), picture.height());
  for (int y = 0; y < picture.height(); ++y)
    for (int x = 0; x < picture.width(); ++x) {
      const Vec2 way = Vec2{x + 0.5f, y + 0.5f} - centre;
      // Cross products with directions of length 1, hence true distances; both are positive on the
      // slice's side of their edge.
      const float behindFirst = first.x * way.y - first.y * way.x;  // distances from the edges, in pixels
      const float beforeLast = way.x * last.y - way.y * last.x;
      // Up to half a turn a pixel must be on the right side of both edges, beyond that one is
      // enough.
      const float inside =
          fill.share > 0.5f ? std::max(behindFirst, beforeLast) : std::min(behindFirst, beforeLast);
      // The edge fades over one pixel: a centre right on it keeps half, one 0.25 inside keeps
      // 0.75, a factor of 192.
      result.row(y)[x] =
          times(picture.row(y)[x], static_cast<uint32_t>(std::clamp(inside + 0.5f, 0.0f, 1.0f) * 256));
    }
  return result;
}

}  // namespace velmora
