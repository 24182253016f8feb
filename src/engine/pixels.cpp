/*
 * Scales, tints and fills surfaces of 32-bit ARGB pixels and finds their opaque and visible parts.
 * compose cuts a picture into nine pieces along its borders and scales each by itself, so the
 * corners keep their proportions while the middle stretches, and then tints the result. Scaling
 * works on colour multiplied by alpha, first across and then down. Rows are read as ARGB words
 * throughout, so surfaces handed in must have that format.
 */
#include "engine/pixels.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <new>
#include <vector>

namespace velmora {
namespace {

// Colour multiplied by alpha, so that invisible pixels lend no colour to their neighbours.
using Pixel = std::array<float, 4>;

// Alpha stays on the scale of 0 to 255: 0x80ff0000 becomes alpha 128 and red 255 * 128 / 255 =
// 128.
Pixel load(uint32_t argb) {
  const float alpha = static_cast<float>(argb >> 24);
  const float share = alpha / 255;
  return {alpha, static_cast<float>(argb >> 16 & 0xff) * share, static_cast<float>(argb >> 8 & 0xff) * share,
          static_cast<float>(argb & 0xff) * share};
}

uint32_t store(const Pixel& pixel) {
  const float alpha = pixel[0];
  // Such an alpha would round to 0 anyway, and leaving here avoids dividing by zero below.
  if (alpha < 0.5f) return 0;
  const auto part = [&](int i) {
    // The limit keeps a rounding error from spilling into the next channel's bits.
    return static_cast<uint32_t>(std::min(pixel[i] * 255 / alpha, 255.0f) + 0.5f);
  };
  return static_cast<uint32_t>(std::min(alpha, 255.0f) + 0.5f) << 24 | part(1) << 16 | part(2) << 8 | part(3);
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
  // When reducing, the reach grows with the step so that no source pixel is passed over; when
  // enlarging, it takes in the nearest neighbours.
  const float reach = std::max(step, 1.0f);
  for (int i = 0; i < to; ++i) {
    // The halves line up pixel centres. From 2 to 4 pixels, result 1 is centred at 1.5 * 0.5 - 0.5
    // = 0.25 and takes 0.75 of pixel 0 and 0.25 of pixel 1.
    const float centre = (i + 0.5f) * step - 0.5f;
    const int first = std::max(0, static_cast<int>(std::ceil(centre - reach)));
    const int last = std::min(from - 1, static_cast<int>(std::floor(centre + reach)));
    float sum = 0;
    result[i].first = first;
    for (int j = first; j <= last; ++j) {
      result[i].weights.push_back(std::max(0.0f, 1 - std::abs(j - centre) / reach));
      sum += result[i].weights.back();
    }
    // At the ends part of the reach falls outside the line. In the same example result 0 finds
    // only pixel 0 with weight 0.75, which becomes 1 here; otherwise edges would fade.
    for (float& weight : result[i].weights) weight /= sum;
  }
  return result;
}

void scale(const SDL_Surface& source, const SDL_Rect& from, SDL_Surface& target, const SDL_Rect& to) {
  // Pieces without a border on their side are empty, and taps would divide by zero for them.
  if (from.w <= 0 || from.h <= 0 || to.w <= 0 || to.h <= 0) return;
  // Equal sizes are copied bit for bit, which spares them the way through floats and its rounding.
  if (from.w == to.w && from.h == to.h) {
    for (int y = 0; y < to.h; ++y)
      std::memcpy(pixelRow(target, to.y + y) + to.x, pixelRow(source, from.y + y) + from.x,
                  sizeof(uint32_t) * to.w);
    return;
  }
  const std::vector<Tap> across = taps(from.w, to.w), down = taps(from.h, to.h);
  // narrow has the target's width but still the source's height; the second pass brings the rows
  // together.
  std::vector<Pixel> line(from.w), narrow(static_cast<size_t>(to.w) * from.h);
  for (int y = 0; y < from.h; ++y) {
    const uint32_t* pixels = pixelRow(source, from.y + y) + from.x;
    for (int x = 0; x < from.w; ++x) line[x] = load(pixels[x]);
    Pixel* out = &narrow[static_cast<size_t>(y) * to.w];
    for (int x = 0; x < to.w; ++x) {
      Pixel sum{};
      for (size_t i = 0; i < across[x].weights.size(); ++i)
        for (int c = 0; c < 4; ++c) sum[c] += line[across[x].first + i][c] * across[x].weights[i];
      out[x] = sum;
    }
  }
  std::vector<Pixel> sums(to.w);
  for (int y = 0; y < to.h; ++y) {
    std::fill(sums.begin(), sums.end(), Pixel{});
    for (size_t i = 0; i < down[y].weights.size(); ++i) {
      const Pixel* in = &narrow[static_cast<size_t>(down[y].first + i) * to.w];
      const float weight = down[y].weights[i];
      for (int x = 0; x < to.w; ++x)
        for (int c = 0; c < 4; ++c) sums[x][c] += in[x][c] * weight;
    }
    uint32_t* out = pixelRow(target, to.y + y) + to.x;
    for (int x = 0; x < to.w; ++x) out[x] = store(sums[x]);
  }
}

void tintWith(SDL_Surface& surface, const Color& tint) {
  const uint32_t red = tint.r.byte(), green = tint.g.byte(), blue = tint.b.byte();
  // The three bytes have 255 in common only if each is 255, which is white and changes nothing.
  // The tint's alpha isn't used, and the surface keeps its own.
  if ((red & green & blue) == 255) return;
  for (int y = 0; y < surface.h; ++y) {
    uint32_t* pixels = pixelRow(surface, y);
    for (int x = 0; x < surface.w; ++x) {
      const uint32_t p = pixels[x];
      pixels[x] = (p & 0xff000000) | (p >> 16 & 0xff) * red / 255 << 16 | (p >> 8 & 0xff) * green / 255 << 8 |
                  (p & 0xff) * blue / 255;
    }
  }
}

// Where a line of `length` pixels is cut when its two borders are this wide. Borders that don't fit shrink
// alike.
std::array<int, 4> cuts(float first, float last, int length) {
  const float sum = first + last;
  const float fit = sum > length ? length / sum : 1;
  // Borders of 30 and 10 cut 100 pixels at 30 and 90. In 20 pixels they shrink by half, and both
  // cuts fall at 15.
  const int begin = static_cast<int>(std::lround(first * fit));
  // The maximum keeps the middle from a negative width when both borders round up: 1.5 and 1.5 in
  // 3 pixels give 2 and 2, not 2 and 1.
  return {0, begin, std::max(begin, length - static_cast<int>(std::lround(last * fit))), length};
}

}  // namespace

SurfacePtr newSurface(int width, int height) {
  SurfacePtr surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888));
  if (!surface) throw std::bad_alloc();
  return surface;
}

SurfacePtr compose(SDL_Surface& picture, const Borders& borders, float borderScale, int width, int height,
                   const Color& tint) {
  SurfacePtr result = newSurface(width, height);
  // Borders are measured in the picture's pixels, so only the cuts of the result are multiplied by
  // borderScale.
  const auto fromX = cuts(borders.left, borders.right, picture.w);
  const auto fromY = cuts(borders.top, borders.bottom, picture.h);
  const auto toX = cuts(borders.left * borderScale, borders.right * borderScale, width);
  const auto toY = cuts(borders.top * borderScale, borders.bottom * borderScale, height);
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 3; ++x)
      scale(picture, {fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]}, *result,
            {toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]});
  tintWith(*result, tint);
  return result;
}

SurfacePtr verticalGradient(int width, int height, const Color& top, const Color& bottom) {
  SurfacePtr result = newSurface(width, height);
  for (int y = 0; y < height; ++y) {
    // The first row has exactly the top colour and the last the bottom one; a single row takes the
    // top.
    const float share = height > 1 ? static_cast<float>(y) / (height - 1) : 0;
    const auto mix = [&](float from, float to) { return Channel(from + (to - from) * share).byte(); };
    const uint32_t pixel = static_cast<uint32_t>(mix(top.a, bottom.a)) << 24 | mix(top.r, bottom.r) << 16 |
                           mix(top.g, bottom.g) << 8 | mix(top.b, bottom.b);
    std::fill_n(pixelRow(*result, y), width, pixel);
  }
  return result;
}

SDL_Rect opaquePart(const SDL_Surface& surface) {
  // For each row: how far every column is opaque upwards; the largest rectangle under that skyline.
  SDL_Rect best{0, 0, 0, 0};
  // The extra last column stays at height 0 and so closes whatever is still open at the end of a
  // row.
  std::vector<int> heights(surface.w + 1, 0);
  std::vector<int> open;  // columns where a rectangle began, their heights rising
  for (int y = 0; y < surface.h; ++y) {
    const uint32_t* pixels = pixelRow(surface, y);
    for (int x = 0; x < surface.w; ++x) heights[x] = pixels[x] >> 24 == 255 ? heights[x] + 1 : 0;
    open.clear();
    for (int x = 0; x <= surface.w; ++x) {
      // A column no higher than those open ends their rectangles. With heights 2 1 2, column 1
      // closes the first with area 2, and the extra column closes 2 by itself and then 1 across
      // all three columns, area 3, which wins.
      while (!open.empty() && heights[open.back()] >= heights[x]) {
        const int height = heights[open.back()];
        open.pop_back();
        // The rectangle reaches left to just after the next lower open column, since all columns
        // between were at least as high.
        const int left = open.empty() ? 0 : open.back() + 1;
        if (height * (x - left) > best.w * best.h) best = {left, y - height + 1, x - left, height};
      }
      open.push_back(x);
    }
  }
  return best;
}

SDL_Rect visiblePart(const SDL_Surface& surface) {
  int left = surface.w, right = 0, top = surface.h, bottom = 0;
  for (int y = 0; y < surface.h; ++y) {
    const uint32_t* pixels = pixelRow(surface, y);
    for (int x = 0; x < surface.w; ++x) {
      if (pixels[x] >> 24 == 0) continue;
      left = std::min(left, x);
      right = std::max(right, x + 1);
      top = std::min(top, y);
      // right and bottom lie one past the last visible pixel. Rows come in rising order, so bottom
      // needs no maximum.
      bottom = y + 1;
    }
  }
  // If nothing is visible, right is still 0 and the result is empty.
  return right > left ? SDL_Rect{left, top, right - left, bottom - top} : SDL_Rect{0, 0, 0, 0};
}

}  // namespace velmora
