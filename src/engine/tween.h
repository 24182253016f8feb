#pragma once
#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/action.h"
#include "engine/node.h"

namespace velmora {

class FadeGroup;
class Graphic;
class Image;
struct Color;

enum class Ease { Linear, InQuad, OutQuad, InOutQuad, InCirc, OutCirc, OutQuint, OutBack };
enum class Loop { Restart, Yoyo, Add };  // from the start again, forth and back, or on from the end

// A value that changes over time. It runs from the moment it is made and reads as a sentence:
//
//   Tween::move(card, {0, -465}, 0.5f).ease(Ease::OutBack).named("ShowQuestion").then({this, &Round::Ready});
//
// It belongs to its target, also while that is inactive; when the target dies it ends silently. Of two on one
// property the later one wins. The start value is read when it begins, after its delay. 0 seconds write the
// value at once, and the end is told in the next frame.
class Tween {
 public:
  using Value = std::array<float, 4>;

  static Tween move(Node& node, Vec2 to, float seconds);  // position from the anchors
  static Tween moveX(Node& node, float to, float seconds);
  static Tween moveY(Node& node, float to, float seconds);
  static Tween moveLocal(Node& node, Vec2 to, float seconds);  // from the parent's pivot
  static Tween moveLocalX(Node& node, float to, float seconds);
  static Tween moveWorld(Node& node, Vec2 to, float seconds);
  static Tween scale(Node& node, Vec2 to, float seconds);
  static Tween turn(Node& node, float degrees, float seconds);  // the shortest way
  // As a number, through many turns if need be.
  static Tween turnPlain(Node& node, float degrees, float seconds);
  static Tween resize(Node& node, Vec2 to, float seconds);
  static Tween width(Node& node, float to, float seconds);
  static Tween fade(Graphic& graphic, float alpha, float seconds);
  static Tween fade(FadeGroup& group, float alpha, float seconds);
  static Tween color(Graphic& graphic, const Color& to, float seconds);
  static Tween tint(Graphic& graphic, const Color& to, float seconds);
  static Tween fill(Image& image, float share, float seconds);
  // Whatever else a component shows.
  static Tween change(Object& target, std::function<Value()> get, std::function<void(const Value&)> set,
                      Value to, float seconds);
  static Tween wait(Object& target, float seconds);
  static Tween inOrder(std::vector<Tween> steps);

  Tween& ease(Ease ease);
  Tween& delay(float seconds);
  Tween& named(std::string id);
  Tween& loop(int times, Loop kind = Loop::Restart);  // below 0: without end
  Tween& then(Action done);
  Tween& onUpdate(Action action);

  bool running() const;
  void complete(bool callback = true);  // jumps to its end; an endless one just ends
  void kill();                          // ends where it is, without a callback

  struct State;

 private:
  friend class Tweens;
  explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}
  Tween& shortestWay();  // for a turn
  std::shared_ptr<State> state_;
};

// The same by id, by target, or for all. What doesn't exist is no error.
class Tweens {
 public:
  static bool running(std::string_view id);
  static void complete(std::string_view id);
  static void kill(std::string_view id);

  static bool runningOn(const Object& target);
  static void completeOn(const Object& target);
  static void killOn(const Object& target);

  static std::vector<Tween> moving();  // all but waits
  static void completeAll(bool callbacks = true);
  static void killAll();

  static void frame(float seconds);

 private:
  template <class Match>
  static std::vector<Tween> matching(const Match& match);
};

}  // namespace velmora
