#pragma once
#include <algorithm>
#include <cmath>
#include <numbers>

// Places and shapes on the screen: x to the right, y down, in units.
namespace velmora {

struct Vec2 {
  float x = 0;
  float y = 0;
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  friend constexpr bool operator==(Vec2, Vec2) = default;
};

struct Rect {
  float x = 0;
  float y = 0;
  float width = 0;
  float height = 0;
  constexpr float right() const { return x + width; }
  constexpr float bottom() const { return y + height; }
  constexpr bool contains(Vec2 p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
  constexpr bool overlaps(const Rect& o) const {
    return x < o.right() && o.x < right() && y < o.bottom() && o.y < bottom();
  }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// An affine map: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform2D {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  static constexpr Transform2D translation(float x, float y) { return {1, 0, 0, 1, x, y}; }
  static constexpr Transform2D scaling(float x, float y) { return {x, 0, 0, y, 0, 0}; }
  // Clockwise as seen on the screen, since y runs down.
  static Transform2D rotation(float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {cosine, sine, -sine, cosine, 0, 0};
  }

  constexpr Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // The smallest upright rectangle around what becomes of this one.
  constexpr Rect around(const Rect& r) const {
    Vec2 low = apply({r.x, r.y}), high = low;
    for (const Vec2 corner : {Vec2{r.right(), r.y}, Vec2{r.x, r.bottom()}, Vec2{r.right(), r.bottom()}}) {
      const Vec2 p = apply(corner);
      low = {std::min(low.x, p.x), std::min(low.y, p.y)};
      high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  constexpr bool invertible() const { return a * d - b * c != 0; }
  // Of a map that flattens everything (a scale of 0) there is none: it answers with the identity.
  constexpr Transform2D inverse() const {
    const float det = a * d - b * c;
    if (det == 0) return {};
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
  }
  // First `inner`, then `outer`.
  friend constexpr Transform2D operator*(const Transform2D& outer, const Transform2D& inner) {
    const Vec2 move = outer.apply({inner.tx, inner.ty});
    return {outer.a * inner.a + outer.c * inner.b,
            outer.b * inner.a + outer.d * inner.b,
            outer.a * inner.c + outer.c * inner.d,
            outer.b * inner.c + outer.d * inner.d,
            move.x,
            move.y};
  }
  friend constexpr bool operator==(const Transform2D&, const Transform2D&) = default;
};

}  // namespace velmora
