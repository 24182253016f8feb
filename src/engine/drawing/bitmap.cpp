/*
 * Fills rectangles and puts pictures on a target bitmap, either pixel by pixel or through a
 * transform. Each way first cuts the work down to what lies inside both the clip and the target.
 * The transformed way walks the target row by row, maps each pixel back into the source and mixes
 * the four source pixels around that place. It splits a row into an inner run, where all four can
 * be read directly, and its ends, where each is checked. Colours are multiplied by alpha
 * throughout, so one factor fades all four parts.
 */
#include "engine/drawing/bitmap.h"

#include <cmath>
#include <new>
#include <utility>

#include "engine/drawing/rows.h"
#ifdef __SSE2__
#include <emmintrin.h>
#endif

namespace velmora {
namespace {

// A point between two pixels of one row and the two below them.
uint32_t amongFour(const uint32_t* upper, const uint32_t* lower, uint32_t right, uint32_t down) {
#ifdef __SSE2__
  const __m128i zero = _mm_setzero_si128();
  const auto pair = [&](const uint32_t* pixels) {
    // Loads eight bytes, so the pixel to the right must be readable too. Each part is widened to
    // 16 bits to leave room for the products.
    return _mm_unpacklo_epi8(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(pixels)), zero);
  };
  const auto each = [](uint32_t factor) { return _mm_set1_epi16(static_cast<short>(factor)); };
  // The two factors add up to 256, so a sum is at most 255 * 256 = 65280 and fits 16 bits without
  // a sign. The shift must be the logical one, as sums from 32768 on would count as negative.
  const __m128i column = _mm_srli_epi16(
      _mm_add_epi16(_mm_mullo_epi16(pair(upper), each(256 - down)), _mm_mullo_epi16(pair(lower), each(down))),
      8);
  const __m128i weighted = _mm_mullo_epi16(column, _mm_unpacklo_epi64(each(256 - right), each(right)));
  // Moves the right pixel's products onto the left one's and adds them. The upper half is left
  // with useless values, which the 32-bit result drops.
  const __m128i sum = _mm_srli_epi16(_mm_add_epi16(weighted, _mm_srli_si128(weighted, 8)), 8);
  return static_cast<uint32_t>(_mm_cvtsi128_si32(_mm_packus_epi16(sum, zero)));
#else
  const auto towards = [](uint32_t from, uint32_t to, uint32_t share) {
    constexpr uint32_t kOdd = 0xff00ff;
    // Two parts are counted in one number, each with eight free bits above it. The other two are
    // shifted down before multiplying and then already stand in their place, so they need no shift
    // back.
    return (((from & kOdd) * (256 - share) + (to & kOdd) * share) >> 8 & kOdd) |
           (((from >> 8 & kOdd) * (256 - share) + (to >> 8 & kOdd) * share) & ~kOdd);
  };
  return towards(towards(upper[0], upper[1], right), towards(lower[0], lower[1], right), down);
#endif
}

// Places in a picture, in 2^-32 pixels.
constexpr float kFraction = 4294967296.0f;
// The upper eight bits of the fraction: 1.5 pixels give 128, half of 256.
uint32_t shareOf(int64_t place) { return static_cast<uint32_t>(place >> 24) & 0xff; }

// A point between four pixels of which some may lie outside the part: they count as transparent, so that
// edges come out smooth.
uint32_t atEdge(const Stamp& stamp, int64_t u, int64_t v) {
  // The shift rounds down, below zero too: -0.25 becomes pixel -1 with a share of 192, so pixel 0
  // counts three quarters.
  const int x = static_cast<int>(u >> 32), y = static_cast<int>(v >> 32);
  const auto at = [&](int px, int py) {
    const bool inside =
        px >= stamp.part.x && px < stamp.part.right() && py >= stamp.part.y && py < stamp.part.bottom();
    return inside ? stamp.source.row(py)[px] : 0;
  };
  const uint32_t upper[] = {at(x, y), at(x + 1, y)}, lower[] = {at(x, y + 1), at(x + 1, y + 1)};
  return amongFour(upper, lower, shareOf(u), shareOf(v));
}

// Narrows [begin, end) to where a value that grows by `step` a pixel lies between the limits.
void narrow(float start, float step, float low, float high, float& begin, float& end) {
  // The value hardly changes along the row, and dividing by the step would blow up. Either the
  // whole row stays or none of it.
  if (std::abs(step) < 1e-6f) {
    if (start <= low || start >= high) end = begin;
    return;
  }
  // With a negative step the high limit is reached first, hence min and max below. Start 0, step
  // 0.5 and limits -1 and 10 give -2 to 20.
  const float one = (low - start) / step, other = (high - start) / step;
  begin = std::max(begin, std::min(one, other));
  end = std::min(end, std::max(one, other));
}

}  // namespace

Bitmap::Bitmap(int width, int height)
    : width_(width),
      height_(height),
      pixels_(static_cast<uint32_t*>(std::calloc(static_cast<size_t>(width) * height, sizeof(uint32_t)))) {
  if (!pixels_) throw std::bad_alloc();
}

uint32_t pixelOf(const Color& color) {
  // Multiplied before rounding, so the part is rounded only once. Red at half alpha becomes
  // 0x80800000.
  const auto part = [&](float value) { return static_cast<uint32_t>(Channel(value * color.a).byte()); };
  return static_cast<uint32_t>(color.a.byte()) << 24 | part(color.r) << 16 | part(color.g) << 8 |
         part(color.b);
}

void fill(Bitmap& target, const PixelRect& area, uint32_t pixel, const PixelRect& clip) {
  const PixelRect seen = area.intersect(clip).intersect(target.area());
  if (seen.empty()) return;
  for (int y = seen.y; y < seen.bottom(); ++y) fillRow(target.row(y) + seen.x, pixel, seen.width);
}

void draw(Bitmap& target, const Stamp& stamp, int x, int y, const PixelRect& clip) {
  const PixelRect part = stamp.part.intersect(stamp.source.area());
  const PixelRect seen =
      PixelRect{x + part.x, y + part.y, part.width, part.height}.intersect(clip).intersect(target.area());
  // A full alpha of 255 becomes 256, for which the rows are mixed without a factor.
  const uint32_t alpha = factor(Channel(stamp.alpha).byte());
  if (seen.empty() || alpha == 0) return;
  for (int row = seen.y; row < seen.bottom(); ++row) {
    uint32_t* to = target.row(row) + seen.x;
    // Back to the source's own columns: with x = 10 and seen.x = 14 reading begins at column 4.
    const uint32_t* from = stamp.source.row(row - y) + (seen.x - x);
    if (alpha < 256)
      mixRow(to, from, seen.width, alpha);
    else
      mixRow(to, from, seen.width);
  }
}

void draw(Bitmap& target, const Stamp& stamp, const Transform2D& toTarget, const PixelRect& clip) {
  const uint32_t alpha = factor(Channel(stamp.alpha).byte());
  const Transform2D back = toTarget.inverse();
  // The limit also keeps the steps below within 64 bits: 1e6 * 2^32 is about 4.3e15.
  const bool tooSmall = !toTarget.invertible() || std::max(std::abs(back.a), std::abs(back.b)) > 1e6f;
  if (alpha == 0 || tooSmall) return;
  const PixelRect seen = clip.intersect(target.area());
  const PixelRect& part = stamp.part;
  const auto stepU = static_cast<int64_t>(back.a * kFraction),
             stepV = static_cast<int64_t>(back.b * kFraction);

  for (int y = seen.y; y < seen.bottom(); ++y) {
    // Pixels are known at their centres. All is counted from where the part begins, not the clip, so that a
    // pixel comes out the same whatever is drawn of its neighbours.
    const Vec2 first = back.apply({0.5f, y + 0.5f}) - Vec2{0.5f, 0.5f};
    float left = 0, right = static_cast<float>(target.width());
    // Beyond these limits all four pixels lie outside the part and nothing would show. The one
    // pixel more at the low side is where the edge fades in.
    narrow(first.x, back.a, part.x - 1.0f, static_cast<float>(part.right()), left, right);
    narrow(first.y, back.b, part.y - 1.0f, static_cast<float>(part.bottom()), left, right);
    if (left >= right) continue;
    const int start = static_cast<int>(std::ceil(left));
    const int begin = std::max(start, seen.x),
              end = std::min(static_cast<int>(std::ceil(right)), seen.right());
    const auto startU = static_cast<int64_t>((first.x + start * back.a) * kFraction);
    const auto startV = static_cast<int64_t>((first.y + start * back.b) * kFraction);

    // Between two places whose four pixels lie in the part, all others' do too.
    const auto inside = [&](int x) {
      const int64_t u = (startU + (x - start) * stepU) >> 32, v = (startV + (x - start) * stepV) >> 32;
      return u >= part.x && u + 1 < part.right() && v >= part.y && v + 1 < part.bottom();
    };
    // Found by testing the same whole numbers that the loop uses, so rounding can't let the quick
    // way read outside. For a part one pixel wide the run is empty and atEdge does it all.
    int innerBegin = begin, innerEnd = end;
    while (innerBegin < innerEnd && !inside(innerBegin)) ++innerBegin;
    while (innerBegin < innerEnd && !inside(innerEnd - 1)) --innerEnd;

    int64_t u = startU + (begin - start) * stepU, v = startV + (begin - start) * stepV;
    uint32_t* row = target.row(y);
    for (int x = begin; x < end; ++x, u += stepU, v += stepV) {
      uint32_t pixel;
      if (x >= innerBegin && x < innerEnd) {
        // Rows follow each other without gaps, so one width further on is the pixel below.
        const uint32_t* upper = stamp.source.row(static_cast<int>(v >> 32)) + (u >> 32);
        pixel = amongFour(upper, upper + stamp.source.width(), shareOf(u), shareOf(v));
      } else {
        pixel = atEdge(stamp, u, v);
      }
      if (alpha < 256) pixel = times(pixel, alpha);
      // Judged after the stamp's alpha is applied, since a faded pixel no longer covers what is
      // there.
      row[x] = pixel >> 24 == 255 ? pixel : mixed(row[x], pixel);
    }
  }
}

}  // namespace velmora
