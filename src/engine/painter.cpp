#include "engine/painter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "engine/fonts.h"
#include "engine/lru_cache.h"
#include "engine/pixels.h"
#include "engine/text_layout.h"

namespace velmora {
namespace {

constexpr size_t kPreparedBytes = 192u << 20;
constexpr float kTurnedEdge = 0.001f;

// A picture, gradient or text at the size and in the colour in which it is drawn.
struct Key {
  enum class What { Picture, Gradient, Text } what;
  uint64_t id;  // of the texture or text, or the gradient's second colour
  int width, height;
  uint32_t color;
  Borders borders;
  friend bool operator==(const Key&, const Key&) = default;
};

struct HashKey {
  size_t operator()(const Key& key) const {
    size_t hash = static_cast<size_t>(key.what);
    for (size_t part :
         {static_cast<size_t>(key.id), static_cast<size_t>(key.width), static_cast<size_t>(key.height),
          static_cast<size_t>(key.color), static_cast<size_t>(key.borders.left + key.borders.top * 64)})
      hash = hash * 1099511628211u + part;
    return hash;
  }
};

struct DestroyTexture {
  void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
};

struct Prepared {
  std::unique_ptr<SDL_Texture, DestroyTexture> texture;  // none when there is nothing to see
  int width = 0, height = 0;
  int left = 0, top = 0;        // of a text, from its rectangle's corner
  SDL_Rect opaque{0, 0, 0, 0};  // drawn without blending, which is many times faster in software
};

uint32_t packed(const Color& color) {
  return static_cast<uint32_t>(color.a.byte()) << 24 | color.r.byte() << 16 | color.g.byte() << 8 |
         color.b.byte();
}

SDL_FRect boundsOf(const Transform2D& transform, const Rect& rect) {
  const std::array corners = {transform.apply({rect.x, rect.y}), transform.apply({rect.right(), rect.y}),
                              transform.apply({rect.right(), rect.bottom()}),
                              transform.apply({rect.x, rect.bottom()})};
  float left = corners[0].x, right = left, top = corners[0].y, bottom = top;
  for (const Vec2& corner : corners) {
    left = std::min(left, corner.x);
    right = std::max(right, corner.x);
    top = std::min(top, corner.y);
    bottom = std::max(bottom, corner.y);
  }
  return {left, top, right - left, bottom - top};
}

int rounded(float value) { return static_cast<int>(std::lround(value)); }

}  // namespace

struct Painter::Parts {
  SDL_Renderer* renderer;
  bool software;
  float scale = 1;  // pixels a unit
  Transform2D toPixels;
  std::vector<SDL_Rect> clips;
  std::vector<float> alphas;
  LruCache<Key, Prepared, HashKey> prepared{kPreparedBytes};

  float alpha() const { return alphas.empty() ? 1 : alphas.back(); }
  bool upright() const { return std::abs(toPixels.b) < kTurnedEdge && std::abs(toPixels.c) < kTurnedEdge; }
  // Nothing scales what is drawn but the window itself: pictures were prepared for exactly this.
  bool exact() const {
    return upright() && std::abs(toPixels.a - scale) < kTurnedEdge &&
           std::abs(toPixels.d - scale) < kTurnedEdge;
  }
  SDL_Rect pixelRect(const Rect& rect) const;
  void applyClip() const;

  Prepared& keep(const Key& key, SurfacePtr pixels, int left = 0, int top = 0);
  Prepared& picture(const Texture& texture, const Rect& rect, const Color& tint, const Borders& borders);
  Prepared& text(const TextLayout& text, const Color& color);

  // Both draw the part of the picture between two corners (as shares of it) into that part of the rectangle.
  void draw(const Prepared& picture, const Rect& rect, float alpha, Vec2 from = {0, 0}, Vec2 to = {1, 1});
  void copyExactly(const Prepared& picture, SDL_Point at, float alpha, const SDL_Rect& part);
  void drawFan(const Prepared* picture, const Rect& rect, const Color& color,
               const std::vector<Vec2>& shares);
};

// Edges are rounded, not sizes: neighbours touch without gap or overlap.
SDL_Rect Painter::Parts::pixelRect(const Rect& rect) const {
  const SDL_FRect bounds = boundsOf(toPixels, rect);
  const int left = rounded(bounds.x), top = rounded(bounds.y);
  return {left, top, rounded(bounds.x + bounds.w) - left, rounded(bounds.y + bounds.h) - top};
}

void Painter::Parts::applyClip() const {
  SDL_RenderSetClipRect(renderer, clips.empty() ? nullptr : &clips.back());
}

Prepared& Painter::Parts::keep(const Key& key, SurfacePtr pixels, int left, int top) {
  Prepared made;
  made.left = left;
  made.top = top;
  if (pixels) {
    made.width = pixels->w;
    made.height = pixels->h;
    made.texture.reset(SDL_CreateTextureFromSurface(renderer, pixels.get()));
    SDL_SetTextureScaleMode(made.texture.get(), SDL_ScaleModeLinear);
    if (software && key.what != Key::What::Text) made.opaque = opaquePart(*pixels);
  }
  return prepared.put(key, std::move(made), sizeof(uint32_t) * made.width * made.height + sizeof(Prepared));
}

Prepared& Painter::Parts::picture(const Texture& texture, const Rect& rect, const Color& tint,
                                  const Borders& borders) {
  const int width = std::max(1, rounded(rect.width * scale)),
            height = std::max(1, rounded(rect.height * scale));
  const Key key{Key::What::Picture, texture.id(), width, height, packed(tint.withAlpha(1)), borders};
  if (Prepared* found = prepared.find(key)) return *found;
  return keep(key, compose(*texture.pixels(), borders, scale, width, height, tint));
}

Prepared& Painter::Parts::text(const TextLayout& text, const Color& color) {
  const Key key{Key::What::Text, text.id(), 0, 0, packed(color.withAlpha(1)), {}};
  if (Prepared* found = prepared.find(key)) return *found;
  std::vector<Fonts::Line> lines;
  for (const TextLayout::Line& line : text.lines()) lines.push_back({line.shown, line.position * scale});
  Fonts::Drawn drawn = Fonts::draw(lines, text.size() * scale, text.bold(), color);
  return keep(key, std::move(drawn.pixels), drawn.left, drawn.top);
}

void Painter::Parts::draw(const Prepared& picture, const Rect& rect, float alpha, Vec2 from, Vec2 to) {
  const SDL_Rect part{rounded(from.x * picture.width), rounded(from.y * picture.height),
                      rounded(to.x * picture.width) - rounded(from.x * picture.width),
                      rounded(to.y * picture.height) - rounded(from.y * picture.height)};
  if (part.w <= 0 || part.h <= 0) return;
  if (exact()) {
    const Vec2 corner = toPixels.apply({rect.x, rect.y});
    copyExactly(picture, {rounded(corner.x), rounded(corner.y)}, alpha, part);
  } else if (upright() && toPixels.a > 0 && toPixels.d > 0) {
    const SDL_FRect target =
        boundsOf(toPixels, {rect.x + from.x * rect.width, rect.y + from.y * rect.height,
                            (to.x - from.x) * rect.width, (to.y - from.y) * rect.height});
    SDL_SetTextureBlendMode(picture.texture.get(), SDL_BLENDMODE_BLEND);
    SDL_SetTextureAlphaMod(picture.texture.get(), Channel(alpha).byte());
    SDL_RenderCopyF(renderer, picture.texture.get(), &part, &target);
  } else {
    drawFan(&picture, rect, Color{1, 1, 1, alpha}, {from, {to.x, from.y}, to, {from.x, to.y}});
  }
}

void Painter::Parts::copyExactly(const Prepared& picture, SDL_Point at, float alpha, const SDL_Rect& part) {
  SDL_Texture* texture = picture.texture.get();
  SDL_SetTextureAlphaMod(texture, Channel(alpha).byte());
  const auto copy = [&](int left, int top, int right, int bottom, SDL_BlendMode mode) {
    const SDL_Rect wanted{left, top, right - left, bottom - top};
    SDL_Rect from;
    if (!SDL_IntersectRect(&wanted, &part, &from)) return;
    const SDL_Rect to{at.x + from.x, at.y + from.y, from.w, from.h};
    SDL_SetTextureBlendMode(texture, mode);
    SDL_RenderCopy(renderer, texture, &from, &to);
  };
  const SDL_Rect& solid = picture.opaque;
  if (solid.w == 0 || Channel(alpha).byte() < 255) {
    copy(0, 0, picture.width, picture.height, SDL_BLENDMODE_BLEND);
    return;
  }
  const int right = solid.x + solid.w, bottom = solid.y + solid.h;
  copy(solid.x, solid.y, right, bottom, SDL_BLENDMODE_NONE);
  copy(0, 0, picture.width, solid.y, SDL_BLENDMODE_BLEND);
  copy(0, solid.y, solid.x, bottom, SDL_BLENDMODE_BLEND);
  copy(right, solid.y, picture.width, bottom, SDL_BLENDMODE_BLEND);
  copy(0, bottom, picture.width, picture.height, SDL_BLENDMODE_BLEND);
}

// A polygon, as triangles around its first corner. Corners are given as shares of the rectangle.
void Painter::Parts::drawFan(const Prepared* picture, const Rect& rect, const Color& color,
                             const std::vector<Vec2>& shares) {
  std::vector<SDL_Vertex> corners;
  for (const Vec2& share : shares) {
    const Vec2 place = toPixels.apply({rect.x + share.x * rect.width, rect.y + share.y * rect.height});
    corners.push_back({{place.x, place.y},
                       {color.r.byte(), color.g.byte(), color.b.byte(), color.a.byte()},
                       {share.x, share.y}});
  }
  std::vector<int> order;
  for (int i = 2; i < static_cast<int>(corners.size()); ++i) order.insert(order.end(), {0, i - 1, i});
  SDL_Texture* texture = picture ? picture->texture.get() : nullptr;
  if (texture) {
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureAlphaMod(texture, 255);
  }
  SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_BLEND);
  SDL_RenderGeometry(renderer, texture, corners.data(), static_cast<int>(corners.size()), order.data(),
                     static_cast<int>(order.size()));
}

Painter::Painter(SDL_Renderer* renderer) : parts_(std::make_unique<Parts>()) {
  parts_->renderer = renderer;
  SDL_RendererInfo info;
  parts_->software = SDL_GetRendererInfo(renderer, &info) == 0 && (info.flags & SDL_RENDERER_SOFTWARE);
}

Painter::~Painter() = default;

void Painter::begin(float pixelsPerUnit) {
  if (parts_->scale != pixelsPerUnit) parts_->prepared.clear();
  parts_->scale = pixelsPerUnit;
  parts_->clips.clear();
  parts_->alphas.clear();
  parts_->applyClip();
  setTransform({});
  SDL_SetRenderDrawColor(parts_->renderer, 0, 0, 0, 255);
  SDL_RenderClear(parts_->renderer);
}

void Painter::setTransform(const Transform2D& toScreen) {
  parts_->toPixels = Transform2D::scaling(parts_->scale, parts_->scale) * toScreen;
}

void Painter::pushClip(const Rect& rect) {
  SDL_Rect clip = parts_->pixelRect(rect);
  if (!parts_->clips.empty() && !SDL_IntersectRect(&parts_->clips.back(), &clip, &clip)) clip = {0, 0, 0, 0};
  parts_->clips.push_back(clip);
  parts_->applyClip();
}

void Painter::popClip() {
  parts_->clips.pop_back();
  parts_->applyClip();
}

void Painter::pushAlpha(float alpha) { parts_->alphas.push_back(parts_->alpha() * Channel(alpha)); }
void Painter::popAlpha() { parts_->alphas.pop_back(); }

bool Painter::visible(const Rect& rect) const {
  if (Channel(parts_->alpha()).byte() == 0) return false;
  const SDL_Rect pixels = parts_->pixelRect(rect);
  SDL_Rect screen{0, 0, 0, 0};
  SDL_GetRendererOutputSize(parts_->renderer, &screen.w, &screen.h);
  return SDL_HasIntersection(&pixels, parts_->clips.empty() ? &screen : &parts_->clips.back());
}

void Painter::rectangle(const Rect& rect, const Color& color) {
  const Color seen = color.withAlpha(color.a * parts_->alpha());
  if (seen.a.byte() == 0) return;
  if (!parts_->upright()) {
    parts_->drawFan(nullptr, rect, seen, {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    return;
  }
  const SDL_Rect pixels = parts_->pixelRect(rect);
  SDL_SetRenderDrawBlendMode(parts_->renderer,
                             seen.a.byte() == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
  SDL_SetRenderDrawColor(parts_->renderer, seen.r.byte(), seen.g.byte(), seen.b.byte(), seen.a.byte());
  SDL_RenderFillRect(parts_->renderer, &pixels);
}

void Painter::gradient(const Rect& rect, const Color& top, const Color& bottom) {
  if (!visible(rect)) return;
  const int width = std::max(1, rounded(rect.width * parts_->scale));
  const int height = std::max(1, rounded(rect.height * parts_->scale));
  const Key key{Key::What::Gradient, packed(bottom), width, height, packed(top), {}};
  Prepared* found = parts_->prepared.find(key);
  if (!found) found = &parts_->keep(key, verticalGradient(width, height, top, bottom));
  parts_->draw(*found, rect, parts_->alpha());
}

namespace {

// The corners of the part that a radial fill shows, the centre first. The way runs along the rectangle's
// edge.
std::vector<Vec2> sector(const Fill& fill) {
  constexpr std::array<Vec2, 4> sides = {Vec2{0, 0.5f}, Vec2{0.5f, 0}, Vec2{1, 0.5f},
                                         Vec2{0.5f, 1}};  // as in Side
  const auto onEdge =
      [&](float turn) {  // turns clockwise from the left side's middle, of the unit square's edge
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const Vec2 way{-std::cos(angle), -std::sin(angle)};
        const float reach = 0.5f / std::max(std::abs(way.x), std::abs(way.y));
        return Vec2{0.5f + way.x * reach, 0.5f + way.y * reach};
      };
  const float begin = static_cast<float>(fill.from) / 4;
  const float direction = fill.clockwise ? 1.0f : -1.0f;
  std::vector<Vec2> corners = {{0.5f, 0.5f}, sides[static_cast<int>(fill.from)]};
  for (float corner = 0.125f; corner < fill.share; corner += 0.25f)
    corners.push_back(onEdge(begin + direction * corner));
  corners.push_back(onEdge(begin + direction * fill.share));
  return corners;
}

}  // namespace

void Painter::picture(const TextureRef& texture, const Rect& rect, const Color& tint, const Borders& borders,
                      const Fill& fill) {
  const float share = Channel(fill.share);
  const float alpha = tint.a * parts_->alpha();
  if (!texture || share == 0 || Channel(alpha).byte() == 0 || !visible(rect)) return;
  const Prepared& picture = parts_->picture(*texture, rect, tint, borders);
  if (fill.kind == Fill::Kind::Radial && share < 1) {
    parts_->drawFan(&picture, rect, Color{1, 1, 1, alpha}, sector(fill));
    return;
  }
  Vec2 from{0, 0}, to{1, 1};
  switch (fill.from) {
    case Fill::Side::Left:
      to.x = share;
      break;
    case Fill::Side::Top:
      to.y = share;
      break;
    case Fill::Side::Right:
      from.x = 1 - share;
      break;
    case Fill::Side::Bottom:
      from.y = 1 - share;
      break;
  }
  parts_->draw(picture, rect, alpha, from, to);
}

void Painter::text(const TextLayout& text, Vec2 topLeft, const Color& color) {
  const float alpha = color.a * parts_->alpha();
  if (text.lines().empty() || Channel(alpha).byte() == 0) return;
  const Prepared& drawn = parts_->text(text, color);
  if (!drawn.texture) return;
  const float unit = 1 / parts_->scale;
  parts_->draw(
      drawn,
      {topLeft.x + drawn.left * unit, topLeft.y + drawn.top * unit, drawn.width * unit, drawn.height * unit},
      alpha);
}

}  // namespace velmora
