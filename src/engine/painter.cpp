/*
 * Draws rectangles, gradients, pictures and text onto a bitmap, under a transform and stacks of
 * clips and alphas. begin sets the canvas, the scale and the bottom of both stacks, so it has to
 * come before any drawing. Pictures and texts are prepared once in pixels, kept in a cache, and
 * then stamped: simply placed when the transform only moves them, sent through the full transform
 * otherwise. Alpha is left out of what is prepared and applied at stamping, so that fading reuses
 * one entry.
 */
#include "engine/painter.h"

#include <array>
#include <cmath>

#include "engine/bitmap.h"
#include "engine/compose.h"
#include "engine/fonts.h"
#include "engine/lru_cache.h"
#include "engine/text_layout.h"

namespace velmora {
namespace {

// The cache's budget, 64 MiB; keep counts the key and the pixels of each entry.
constexpr size_t kPreparedBytes = 64u << 20;
// How far matrix entries may be off and still count as equal, since products of float transforms
// seldom come out exact.
constexpr float kExact = 0.001f;

// What can be drawn again by copying it: a picture or text at one size and in one colour.
struct Key {
  // Keeps a texture and a text with the same id apart. Texts leave size and borders empty, as
  // their id and colour are enough at one scale. The scale itself is not in the key, which is why
  // begin clears the cache when it changes.
  bool text;
  uint64_t id;  // of the texture or text
  int width, height;
  uint32_t color;
  Borders borders;
  friend bool operator==(const Key&, const Key&) = default;
};

struct HashKey {
  size_t operator()(const Key& key) const {
    // Borders are left out of the hash: keys that differ only there share a hash and are told
    // apart by ==.
    size_t hash = key.text;
    for (const size_t part : {size_t{key.id}, size_t(key.width), size_t(key.height), size_t{key.color}})
      hash = (hash ^ part) * 0x9E3779B97F4A7C15u;
    return hash;
  }
};

struct Prepared {
  std::shared_ptr<const Bitmap> pixels;  // none when there is nothing to see
  bool opaque = false;
  int left = 0, top = 0;  // of a text, from its rectangle's corner
};

int rounded(float value) { return static_cast<int>(std::lround(value)); }

// The smallest upright rectangle around what the transform makes of this one. Edges are rounded, not sizes,
// so that neighbours touch without gap or overlap.
PixelRect around(const Transform2D& transform, const Rect& rect) {
  // All four corners are needed, since under a turn any of them can be the outermost.
  const std::array corners = {transform.apply({rect.x, rect.y}), transform.apply({rect.right(), rect.y}),
                              transform.apply({rect.right(), rect.bottom()}),
                              transform.apply({rect.x, rect.bottom()})};
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
  const auto [top, bottom] = std::ranges::minmax(corners, {}, &Vec2::y);
  // Neighbours from 0 to 10.4 and from 10.4 to 20.8 become 0 to 10 and 10 to 21. Rounding the
  // second one's size to 10 would leave column 20 empty.
  return {rounded(left.x), rounded(top.y), rounded(right.x) - rounded(left.x),
          rounded(bottom.y) - rounded(top.y)};
}

}  // namespace

struct Painter::Parts {
  Bitmap* canvas = nullptr;
  float scale = 0;  // pixels a unit
  Transform2D toPixels;
  // Each entry of both stacks already includes those below it, so only the last one counts and a
  // pop brings back the outer one. Pops have to match pushes, or the bottom entry from begin is
  // lost.
  std::vector<PixelRect> clips;
  std::vector<float> alphas;
  LruCache<Key, Prepared, HashKey> prepared{kPreparedBytes};

  bool upright() const { return std::abs(toPixels.b) < kExact && std::abs(toPixels.c) < kExact; }
  // Nothing scales what is drawn but the window's size, for which it was prepared.
  bool exact() const {
    return upright() && std::abs(toPixels.a - scale) < kExact && std::abs(toPixels.d - scale) < kExact;
  }

  const Prepared& keep(const Key& key, Prepared made) {
    // Worked out here once for each entry, whatever the caller passed in.
    made.opaque = made.pixels && made.pixels->opaque();
    return prepared.put(key, made, sizeof(Key) + (made.pixels ? made.pixels->bytes() : 0));
  }
  const Prepared& picture(const Texture& texture, const Rect& rect, const Color& tint,
                          const Borders& borders);
  const Prepared& text(const TextLayout& text, const Color& color);

  // Draws the part of the bitmap, which as a whole fills the rectangle.
  void draw(const Bitmap& bitmap, bool opaque, const PixelRect& part, Vec2 corner, float alpha);
};

const Prepared& Painter::Parts::picture(const Texture& texture, const Rect& rect, const Color& tint,
                                        const Borders& borders) {
  // The size follows from the rectangle and the window's scale, not from the transform, so a
  // picture that turns or grows keeps using one entry. At least one pixel, so that a thin picture
  // doesn't vanish.
  const int width = std::max(1, rounded(rect.width * scale)),
            height = std::max(1, rounded(rect.height * scale));
  const Key key{false, texture.id(), width, height, pixelOf(tint.withAlpha(1)), borders};
  if (const Prepared* found = prepared.find(key)) return *found;
  const std::shared_ptr<const Bitmap> source = texture.pixels();
  // Untinted and at its own size the source itself serves, shared instead of copied.
  const bool asItIs = key.color == 0xffffffff && width == source->width() && height == source->height();
  return keep(
      key,
      {asItIs ? source : std::make_shared<Bitmap>(compose(*source, borders, scale, width, height, tint))});
}

const Prepared& Painter::Parts::text(const TextLayout& text, const Color& color) {
  const Key key{true, text.id(), 0, 0, pixelOf(color.withAlpha(1)), {}};
  if (const Prepared* found = prepared.find(key)) return *found;
  std::vector<Fonts::Line> lines;
  for (const TextLayout::Line& line : text.lines()) lines.push_back({line.shown, line.position * scale});
  Fonts::Drawn drawn = Fonts::draw(lines, text.size() * scale, text.bold(), color);
  // A text that leaves no pixels is kept as well, so it isn't drawn again just to find nothing.
  return keep(key, {std::move(drawn.pixels), false, drawn.left, drawn.top});
}

void Painter::Parts::draw(const Bitmap& bitmap, bool opaque, const PixelRect& part, Vec2 corner,
                          float alpha) {
  const Stamp stamp{bitmap, part, opaque, alpha * alphas.back()};
  if (exact()) {
    const Vec2 place = toPixels.apply(corner);
    velmora::draw(*canvas, stamp, rounded(place.x), rounded(place.y), clips.back());
  } else {
    // From the bitmap's pixels back to units: at scale 2 and a corner of 10, pixel 6 lies at 10 +
    // 6 / 2 = 13. The current transform then takes it to the canvas.
    const Transform2D toUnits =
        Transform2D::translation(corner.x, corner.y) * Transform2D::scaling(1 / scale, 1 / scale);
    velmora::draw(*canvas, stamp, toPixels * toUnits, clips.back());
  }
}

Painter::Painter() : parts_(std::make_unique<Parts>()) {}
Painter::~Painter() = default;

void Painter::begin(Bitmap& canvas, float pixelsPerUnit) {
  // Compared before the new scale is stored, as what was prepared fits only the old one.
  if (parts_->scale != pixelsPerUnit) parts_->prepared.clear();
  parts_->canvas = &canvas;
  parts_->scale = pixelsPerUnit;
  parts_->clips = {canvas.area()};
  parts_->alphas = {1};
  // Multiplies by the scale, so it has to follow the line that sets it.
  setTransform({});
  fill(canvas, canvas.area(), 0xff000000, canvas.area());
}

void Painter::setTransform(const Transform2D& toScreen) {
  parts_->toPixels = Transform2D::scaling(parts_->scale, parts_->scale) * toScreen;
}

void Painter::pushClip(const Rect& rect) {
  // Under a turn the clip is the upright rectangle around the turned one.
  parts_->clips.push_back(around(parts_->toPixels, rect).intersect(parts_->clips.back()));
}

void Painter::popClip() { parts_->clips.pop_back(); }
void Painter::pushAlpha(float alpha) { parts_->alphas.push_back(parts_->alphas.back() * Channel(alpha)); }
void Painter::popAlpha() { parts_->alphas.pop_back(); }

bool Painter::visible(const Rect& rect) const {
  return parts_->alphas.back() > 0 && !around(parts_->toPixels, rect).intersect(parts_->clips.back()).empty();
}

void Painter::rectangle(const Rect& rect, const Color& color) { gradient(rect, color, color); }

void Painter::gradient(const Rect& rect, const Color& top, const Color& bottom) {
  if (!visible(rect)) return;
  const auto at = [&](int y, int height) {
    // Taken at the middle of each row: four rows get 0.125, 0.375, 0.625 and 0.875.
    const float share = (y + 0.5f) / height;
    const auto mix = [&](float from, float to) { return from + (to - from) * share; };
    return Color{mix(top.r, bottom.r), mix(top.g, bottom.g), mix(top.b, bottom.b), mix(top.a, bottom.a)};
  };
  if (parts_->upright()) {
    const PixelRect area = around(parts_->toPixels, rect);
    const float alpha = parts_->alphas.back();
    if (top == bottom)
      return fill(*parts_->canvas, area, pixelOf(top.withAlpha(top.a * alpha)), parts_->clips.back());
    for (int y = 0; y < area.height; ++y) {
      const Color color = at(y, area.height);
      fill(*parts_->canvas, {area.x, area.y + y, area.width, 1}, pixelOf(color.withAlpha(color.a * alpha)),
           parts_->clips.back());
    }
    return;
  }
  // A turned gradient can't be filled row by row, so it is made upright in a bitmap of its own,
  // which is then drawn through the transform.
  Bitmap turned(std::max(1, rounded(rect.width * parts_->scale)),
                std::max(1, rounded(rect.height * parts_->scale)));
  for (int y = 0; y < turned.height(); ++y)
    std::fill_n(turned.row(y), turned.width(), pixelOf(at(y, turned.height())));
  // Alpha is 1 because the rows already carry their colours' alpha; draw adds that of the stack.
  parts_->draw(turned, false, turned.area(), {rect.x, rect.y}, 1);
}

void Painter::picture(const TextureRef& texture, const Rect& rect, const Color& tint, const Borders& borders,
                      const Fill& fill) {
  const float share = Channel(fill.share);
  if (!texture || share == 0 || tint.a == 0 || !visible(rect)) return;
  // A copy of the entry, whose shared pointer holds the pixels whatever the cache does with its
  // own.
  const auto [pixels, opaque, left, top] = parts_->picture(*texture, rect, tint, borders);
  if (fill.kind == Fill::Kind::Radial && share < 1) {
    // Cut anew at each drawing and not cached. A full share needs no cutting and goes the straight
    // way below.
    const Bitmap part = sector(*pixels, fill);
    parts_->draw(part, false, part.area(), {rect.x, rect.y}, tint.a);
    return;
  }
  PixelRect part = pixels->area();
  const bool across = fill.from == Fill::Side::Left || fill.from == Fill::Side::Right;
  // A reference into part, so the offsets must be worked out before it is overwritten. At a width
  // of 200 and a share of 0.25 from the right, 50 pixels show, starting at 150. The picture is
  // cut, not squeezed, and its corner stays the whole rectangle's.
  int& length = across ? part.width : part.height;
  const int shown = rounded(length * share);
  if (fill.from == Fill::Side::Right) part.x = length - shown;
  if (fill.from == Fill::Side::Bottom) part.y = length - shown;
  length = shown;
  parts_->draw(*pixels, opaque, part, {rect.x, rect.y}, tint.a);
}

void Painter::text(const TextLayout& text, Vec2 topLeft, const Color& color) {
  if (text.lines().empty() || color.a * parts_->alphas.back() == 0) return;
  const auto [pixels, opaque, left, top] = parts_->text(text, color);
  if (!pixels) return;
  // left and top are in pixels, while the corner is in units.
  const float unit = 1 / parts_->scale;
  parts_->draw(*pixels, opaque, pixels->area(), topLeft + Vec2{left * unit, top * unit}, color.a);
}

}  // namespace velmora
