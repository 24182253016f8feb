/*
 * Turns drawing calls into strokes for a canvas. A picture or text is first made into pixels at
 * its size and colour, or taken from a cache, and its stroke then adds place, clip and alpha.
 * Strokes at the exact scale land on whole pixels, others carry a transform. The calls share one
 * state: scale, transform, and stacks of clips and alphas whose last entries count. As `begin`
 * fills these stacks and sets the scale, it must come before any drawing, and `finish` after it.
 */
#include "engine/drawing/painter.h"

#include <array>
#include <cmath>

#include "engine/drawing/bitmap.h"
#include "engine/drawing/compose.h"
#include "engine/drawing/fonts.h"
#include "engine/drawing/lru_cache.h"
#include "engine/drawing/strokes.h"
#include "engine/drawing/text_layout.h"

namespace velmora {
namespace {

constexpr size_t kPreparedBytes = 32u << 20;
// Allows for float error in multiplied transforms. Over 1000 units, a scale that is off by less
// than this shifts an edge by less than one pixel.
constexpr float kExact = 0.001f;

// What can be drawn again by copying it: a picture or text at one size and in one colour.
struct Key {
  bool text;
  bool sprite;  // nothing scales, turns or cuts it
  uint64_t id;  // of the texture or text
  // In pixels. Both are 0 for text, whose size follows from its id and the scale.
  int width, height;
  // With alpha 1. The real alpha is applied when drawing, so that something fading in or out is
  // found again in each frame.
  uint32_t color;
  Borders borders;
  friend bool operator==(const Key&, const Key&) = default;
};

struct HashKey {
  size_t operator()(const Key& key) const {
    size_t hash = 2 * key.text + key.sprite;
    // Borders are left out. Keys that differ in these alone share a hash, and the comparison tells
    // them apart.
    for (const size_t part : {size_t{key.id}, size_t(key.width), size_t(key.height), size_t{key.color}})
      hash = (hash ^ part) * 0x9E3779B97F4A7C15u;
    return hash;
  }
};

// Either a sprite or pixels, or none when there is nothing to see.
struct Prepared {
  std::shared_ptr<const Bitmap> pixels;
  int left = 0, top = 0;  // of these, from its rectangle's corner
  std::shared_ptr<const Sprite> sprite = {};
  PixelRect solid = {};

  PixelRect area() const { return sprite ? sprite->area() : pixels ? pixels->area() : PixelRect{}; }
  size_t bytes() const { return sprite ? sprite->bytes() : pixels ? pixels->bytes() : 0; }
};

// Halves go up, also those that came out slightly less, or parts of what scrolls would tremble.
int rounded(float value) { return static_cast<int>(std::lround(value + 0.002f)); }

// Most of a picture may be empty, such as that of an avatar's eyes.
Prepared withoutMargins(Bitmap picture) {
  const PixelRect seen = seenPart(picture);
  // An empty result is kept too, so that an invisible picture isn't composed again each time.
  if (seen.empty()) return {};
  // Copying pays from half the area down: of 100 by 100 pixels, a seen part of 60 by 80 is cut out
  // (9600 against 10000), one of 80 by 80 is not (12800).
  if (2 * seen.width * seen.height > picture.width() * picture.height())
    return {std::make_shared<Bitmap>(std::move(picture))};
  auto part = std::make_shared<Bitmap>(seen.width, seen.height);
  for (int y = 0; y < seen.height; ++y)
    std::copy_n(picture.row(seen.y + y) + seen.x, seen.width, part->row(y));
  return {std::move(part), seen.x, seen.y};
}

// Between two edges. They are rounded, not the length, so that neighbours touch without gap or overlap; but a
// thin line is seen wherever it lies.
int span(float from, float to) {
  // From 10.6 to 11.4 both edges round to 11, and the length of 0.8 then gives one pixel. From
  // 10.1 to 10.4 it stays at none.
  const int edges = rounded(to) - rounded(from);
  return edges ? edges : rounded(to - from);
}

// The smallest upright rectangle around what the transform makes of this one.
PixelRect around(const Transform2D& transform, const Rect& rect) {
  const std::array corners = {transform.apply({rect.x, rect.y}), transform.apply({rect.right(), rect.y}),
                              transform.apply({rect.right(), rect.bottom()}),
                              transform.apply({rect.x, rect.bottom()})};
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
  const auto [top, bottom] = std::ranges::minmax(corners, {}, &Vec2::y);
  return {rounded(left.x), rounded(top.y), span(left.x, right.x), span(top.y, bottom.y)};
}

}  // namespace

struct Painter::Parts {
  Strokes strokes;
  float scale = 0;  // pixels a unit
  // Includes `scale`, so it leads from the caller's units straight to canvas pixels.
  Transform2D toPixels;
  // In canvas pixels. Each is already cut by the one below it, so the last alone is the whole
  // clip.
  std::vector<PixelRect> clips;
  // Running products, so that a pop brings back the earlier value without dividing.
  std::vector<float> alphas;
  LruCache<Key, Prepared, HashKey> prepared{kPreparedBytes};

  bool upright() const { return std::abs(toPixels.b) < kExact && std::abs(toPixels.c) < kExact; }
  // Nothing scales what is drawn but the window's size, for which it was prepared.
  bool exact() const {
    return upright() && std::abs(toPixels.a - scale) < kExact && std::abs(toPixels.d - scale) < kExact;
  }

  // While a popup opens, all of it is drawn scaled. At its full size that serves again.
  const Prepared* find(const Key& key) {
    const Prepared* found = prepared.find(key);
    if (found || !key.sprite) return found;
    Key scaled = key;
    scaled.sprite = false;
    found = prepared.find(scaled);
    // `keep` takes its value as a copy, so `found` may be driven out of the cache while the sprite
    // is being stored.
    return found ? &keep(key, *found) : nullptr;
  }
  const Prepared& keep(const Key& key, Prepared made) {
    if (made.pixels && key.sprite) {
      // Must come before the pixels are let go, two lines below.
      made.solid = solidPart(*made.pixels);
      made.sprite = std::make_shared<Sprite>(*made.pixels);
      made.pixels = nullptr;
    }
    // Copied, not moved: `made.bytes()` is read in the same call, and the order of arguments is
    // open. Counting the key gives even empty results a cost. The reference holds until the next
    // put.
    return prepared.put(key, made, sizeof(Key) + made.bytes());
  }
  PixelRect sized(const Rect& rect) const {
    // Depends on the size alone, not on the position or the current transform, so what moves or is
    // zoomed keeps its key. `span` may give the same width one pixel more or less depending on
    // where it lies.
    return {0, 0, std::max(1, rounded(rect.width * scale)), std::max(1, rounded(rect.height * scale))};
  }
  const Prepared& picture(const Texture& texture, const PixelRect& whole, const Color& tint,
                          const Borders& borders, bool cut);
  const Prepared& text(const TextLayout& text, const Color& color);

  void fill(const PixelRect& area, const Color& color) {
    strokes.add({area.intersect(clips.back()), pixelOf(color.withAlpha(color.a * alphas.back()))});
  }
  // Draws a part of its pixels, with the corner of its rectangle there.
  void draw(const Prepared& made, const PixelRect& part, Vec2 corner, float alpha, const Fill& sector = {},
            Vec2 centre = {});
};

const Prepared& Painter::Parts::picture(const Texture& texture, const PixelRect& whole, const Color& tint,
                                        const Borders& borders, bool cut) {
  // A cut picture is kept as pixels, not as a sprite, even at the exact scale.
  const Key key{false,  exact() && !cut, texture.id(), whole.width, whole.height, pixelOf(tint.withAlpha(1)),
                borders};
  if (const Prepared* found = find(key)) return *found;
  prepared.makeRoom(sizeof(uint32_t) * whole.width * whole.height);
  const std::shared_ptr<const Bitmap> source = texture.pixels();
  // Untinted and at its own size, the texture's bitmap is shared instead of composed, and its
  // margins stay.
  const bool asItIs = key.color == 0xffffffff && whole == source->area();
  return keep(key, asItIs
                       ? Prepared{source}
                       : withoutMargins(compose(*source, borders, scale, whole.width, whole.height, tint)));
}

const Prepared& Painter::Parts::text(const TextLayout& text, const Color& color) {
  const Key key{true, exact(), text.id(), 0, 0, pixelOf(color.withAlpha(1)), {}};
  if (const Prepared* found = find(key)) return *found;
  std::vector<Fonts::Line> lines;
  // Scaled by the window's scale alone. The current transform comes in when the stroke is made, so
  // the same glyphs serve while a text is zoomed or turned.
  for (const TextLayout::Line& line : text.lines()) lines.push_back({line.shown, line.position * scale});
  Fonts::Drawn drawn = Fonts::draw(lines, text.size() * scale, text.bold(), color);
  return keep(key, {std::move(drawn.pixels), drawn.left, drawn.top});
}

void Painter::Parts::draw(const Prepared& made, const PixelRect& part, Vec2 corner, float alpha,
                          const Fill& sector, Vec2 centre) {
  Stroke stroke{{}, 0, made.sprite, made.pixels, part, made.solid, alpha * alphas.back(), exact()};
  stroke.sector = sector;
  stroke.centre = centre;
  // Set from `exact()` above, so something straight but zoomed takes the other branch as well.
  if (stroke.upright) {
    const Vec2 place = toPixels.apply(corner);
    // The corner is rounded before the whole-pixel offset is added: a corner at 100.4 with `left`
    // 12 gives 112, and a part that begins at 3 reaches from 115.
    stroke.x = rounded(place.x) + made.left;
    stroke.y = rounded(place.y) + made.top;
    stroke.reach = {stroke.x + part.x, stroke.y + part.y, part.width, part.height};
  } else {
    // Read from the right: past the cut margin, from prepared pixels to units, to the corner, to
    // the canvas. At scale 2 with `left` 10, corner 50 and no other transform, the first pixel
    // goes to 10, 5, 55 and then 110.
    stroke.toCanvas = toPixels * Transform2D::translation(corner.x, corner.y) *
                      Transform2D::scaling(1 / scale, 1 / scale) *
                      Transform2D::translation(made.left, made.top);
    // Its smooth edges reach one of its own pixels further.
    stroke.reach =
        around(stroke.toCanvas, {part.x - 1.0f, part.y - 1.0f, part.width + 2.0f, part.height + 2.0f});
    // `around` rounds to the nearest pixel and may leave out one that is partly covered: an edge
    // at 10.6 becomes 11, though pixel 10 is touched.
    stroke.reach = {stroke.reach.x - 1, stroke.reach.y - 1, stroke.reach.width + 2, stroke.reach.height + 2};
  }
  stroke.reach = stroke.reach.intersect(clips.back());
  strokes.add(std::move(stroke));
}

Painter::Painter() : parts_(std::make_unique<Parts>()) {}
// Defined here because `unique_ptr` needs the complete `Parts` to delete it.
Painter::~Painter() = default;

void Painter::begin(Bitmap& canvas, float pixelsPerUnit) {
  // Keys don't hold the scale, though text size and border widths depend on it, so entries made
  // for another scale would be wrongly found.
  if (parts_->scale != pixelsPerUnit) parts_->prepared.clear();
  parts_->strokes.begin(canvas);
  parts_->scale = pixelsPerUnit;
  parts_->clips = {canvas.area()};
  parts_->alphas = {1};
  setTransform({});
}

void Painter::finish() { parts_->strokes.finish(); }
void Painter::drawAnew() { parts_->strokes.drawAnew(); }

void Painter::setTransform(const Transform2D& toScreen) {
  parts_->toPixels = Transform2D::scaling(parts_->scale, parts_->scale) * toScreen;
}

Transform2D Painter::onPixel(const Transform2D& toScreen, Vec2 point) const {
  if (toScreen != Transform2D::translation(toScreen.tx, toScreen.ty)) return toScreen;
  const float scale = parts_->scale;
  const Vec2 at = toScreen.apply(point) * scale;
  // At scale 1.5, a point that lands on pixel 10.4 is moved by -0.4 / 1.5 units to land on 10.
  return Transform2D::translation((rounded(at.x) - at.x) / scale, (rounded(at.y) - at.y) / scale) * toScreen;
}

void Painter::pushClip(const Rect& rect) {
  parts_->clips.push_back(around(parts_->toPixels, rect).intersect(parts_->clips.back()));
}

// Needs a matching push. Without the entry from `begin` there would be no last clip to read.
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
    // Taken at the middle of the row: four rows get 0.125, 0.375, 0.625 and 0.875, and a single
    // row the mean of both colours.
    const float share = (y + 0.5f) / height;
    const auto mix = [&](float from, float to) { return from + (to - from) * share; };
    return Color{mix(top.r, bottom.r), mix(top.g, bottom.g), mix(top.b, bottom.b), mix(top.a, bottom.a)};
  };
  if (parts_->upright()) {
    const PixelRect area = around(parts_->toPixels, rect);
    if (top == bottom) return parts_->fill(area, top);
    for (int y = 0; y < area.height; ++y)
      parts_->fill({area.x, area.y + y, area.width, 1}, at(y, area.height));
    return;
  }
  const PixelRect whole = parts_->sized(rect);
  const auto turned = std::make_shared<Bitmap>(whole.width, whole.height);
  for (int y = 0; y < whole.height; ++y)
    std::fill_n(turned->row(y), whole.width, pixelOf(at(y, whole.height)));
  // Alpha is 1 because the colours' own alpha is already in the pixels. This bitmap bypasses the
  // cache and is made anew on each call.
  parts_->draw({turned}, whole, {rect.x, rect.y}, 1);
}

void Painter::picture(const TextureRef& texture, const Rect& rect, const Color& tint, const Borders& borders,
                      const Fill& fill) {
  const float share = Channel(fill.share);
  if (!texture || share == 0 || tint.a == 0 || !visible(rect)) return;
  const PixelRect whole = parts_->sized(rect);
  // A full radial fill counts as uncut and goes through the linear branch, which then shows the
  // whole length.
  const bool cut = fill.kind == Fill::Kind::Radial && share < 1;
  // A copy, since the reference ends with the next put. It shares the pixels and keeps them alive.
  const Prepared made = parts_->picture(*texture, whole, tint, borders, cut);
  PixelRect part = whole;
  Fill sector;
  if (cut) {
    sector = fill;
  } else {
    const bool across = fill.from == Fill::Side::Left || fill.from == Fill::Side::Right;
    // A reference into `part`, so it must keep the full length until the start is set. With width
    // 200, a share of 0.25 from the right shows 50 and begins at 150.
    int& length = across ? part.width : part.height;
    const int shown = rounded(length * share);
    if (fill.from == Fill::Side::Right) part.x = length - shown;
    if (fill.from == Fill::Side::Bottom) part.y = length - shown;
    length = shown;
  }
  // From the rectangle's coordinates to those of the prepared pixels, which may lack margins. The
  // intersection then drops what lies in a removed margin.
  part.x -= made.left;
  part.y -= made.top;
  part = part.intersect(made.area());
  const Vec2 centre{whole.width / 2.0f - made.left, whole.height / 2.0f - made.top};
  if (!part.empty()) parts_->draw(made, part, {rect.x, rect.y}, tint.a, sector, centre);
}

void Painter::text(const TextLayout& text, Vec2 topLeft, const Color& color) {
  if (text.lines().empty() || color.a * parts_->alphas.back() == 0) return;
  const Prepared made = parts_->text(text, color);
  if (!made.area().empty()) parts_->draw(made, made.area(), topLeft, color.a);
}

}  // namespace velmora
