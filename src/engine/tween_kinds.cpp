// What can change over time: the places and looks of nodes.
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/tween.h"

namespace velmora {

namespace {

// Carries a Vec2 in the first two of the tween's four floats; the others are 0 at both ends and
// stay so. Tweens of a single number are written from x alone. The start comes from get when the
// tween begins, and set writes each value on the way.
template <class Get, class Set>
Tween changeNode(Node& node, Get get, Set set, Vec2 to, float seconds) {
  Node* n = &node;  // the tween ends with it
  return Tween::change(
      node,
      [n, get] {
        Vec2 v = get(*n);
        return Tween::Value{v.x, v.y};
      },
      [n, set](const Tween::Value& v) {
        set(*n, Vec2{v[0], v[1]});
      },
      {to.x, to.y}, seconds);
}

}  // namespace

Tween Tween::move(Node& node, Vec2 to, float seconds) {
  return changeNode(
      node, [](Node& n) { return n.position(); }, [](Node& n, Vec2 v) { n.setPosition(v); }, to, seconds);
}
Tween Tween::moveX(Node& node, float to, float seconds) {
  // From (10, 40) to x = 30 the first slot runs from 10 to 30 and the second from 40 to 0, but
  // setX sees only the first. So a moveY can run beside this.
  return changeNode(
      node, [](Node& n) { return n.position(); }, [](Node& n, Vec2 v) { n.setX(v.x); }, {to, 0}, seconds);
}
Tween Tween::moveY(Node& node, float to, float seconds) {
  return changeNode(
      node,
      [](Node& n) {
        // y goes into the first slot, where its end stands as well; the setter therefore reads
        // v.x.
        return Vec2{n.position().y, 0};
      },
      [](Node& n, Vec2 v) { n.setY(v.x); }, {to, 0}, seconds);
}
Tween Tween::moveLocal(Node& node, Vec2 to, float seconds) {
  return changeNode(
      node, [](Node& n) { return n.localPosition(); }, [](Node& n, Vec2 v) { n.setLocalPosition(v); }, to,
      seconds);
}
Tween Tween::moveLocalX(Node& node, float to, float seconds) {
  return changeNode(
      node, [](Node& n) { return n.localPosition(); },
      [](Node& n, Vec2 v) {
        // y is read anew at each write, so that another tween may change it meanwhile.
        n.setLocalPosition({v.x, n.localPosition().y});
      },
      {to, 0}, seconds);
}
Tween Tween::moveWorld(Node& node, Vec2 to, float seconds) {
  return changeNode(
      node, [](Node& n) { return n.worldPosition(); }, [](Node& n, Vec2 v) { n.setWorldPosition(v); }, to,
      seconds);
}
Tween Tween::scale(Node& node, Vec2 to, float seconds) {
  return changeNode(
      node, [](Node& n) { return n.scale(); }, [](Node& n, Vec2 v) { n.setScale(v); }, to, seconds);
}
Tween Tween::turnPlain(Node& node, float degrees, float seconds) {
  // From 0 to 720 is two full turns.
  return changeNode(
      node,
      [](Node& n) {
        return Vec2{n.turn(), 0};
      },
      [](Node& n, Vec2 v) { n.setTurn(v.x); }, {degrees, 0}, seconds);
}
Tween Tween::turn(Node& node, float degrees, float seconds) {
  // The flag counts when the start is read. With 0 seconds change has already read it and written
  // degrees as given.
  return turnPlain(node, degrees, seconds).shortestWay();
}
Tween Tween::resize(Node& node, Vec2 to, float seconds) {
  return changeNode(
      node, [](Node& n) { return n.size(); }, [](Node& n, Vec2 v) { n.setSize(v); }, to, seconds);
}
Tween Tween::width(Node& node, float to, float seconds) {
  // The height is read but not written, so it stays free to change.
  return changeNode(
      node, [](Node& n) { return n.size(); }, [](Node& n, Vec2 v) { n.setWidth(v.x); }, {to, 0}, seconds);
}

// T must be an Object, as the tween is bound to it. The number fills the first slot. With OutBack
// the setter also gets numbers beyond the end: from 0 to 1, about 1.088 halfway.
template <auto Get, auto Set, class T>
static Tween changeNumber(T& target, float to, float seconds) {
  T* t = &target;
  return Tween::change(
      target, [t] { return Tween::Value{(t->*Get)()}; }, [t](const Tween::Value& v) { (t->*Set)(v[0]); },
      {to}, seconds);
}
Tween Tween::fade(Graphic& graphic, float alpha, float seconds) {
  return changeNumber<&Graphic::alpha, &Graphic::setAlpha>(graphic, alpha, seconds);
}
Tween Tween::fade(FadeGroup& group, float alpha, float seconds) {
  return changeNumber<&FadeGroup::alpha, &FadeGroup::setAlpha>(group, alpha, seconds);
}
Tween Tween::fill(Image& image, float share, float seconds) {
  return changeNumber<&Image::fill, &Image::setFill>(image, share, seconds);
}

// The four channels fill all four slots and are written together, so a tween can't change one
// channel and leave the rest to another.
template <auto Get, auto Set>
static Tween changeColor(Graphic& graphic, const Color& to, float seconds) {
  Graphic* g = &graphic;
  return Tween::change(
      graphic,
      [g] {
        const Color& now = (g->*Get)();
        return Tween::Value{now.r, now.g, now.b, now.a};
      },
      [g](const Tween::Value& v) {
        (g->*Set)({v[0], v[1], v[2], v[3]});
      },
      {to.r, to.g, to.b, to.a}, seconds);
}
Tween Tween::color(Graphic& graphic, const Color& to, float seconds) {
  return changeColor<&Graphic::color, &Graphic::setColor>(graphic, to, seconds);
}
Tween Tween::tint(Graphic& graphic, const Color& to, float seconds) {
  return changeColor<&Graphic::tint, &Graphic::setTint>(graphic, to, seconds);
}

}  // namespace velmora
