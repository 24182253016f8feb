#pragma once
#include <vector>

#include "engine/graphic.h"
#include "engine/image.h"

namespace velmora {

// A burst of small pictures that fly from the node's middle and fall: confetti, fireworks, an answer that
// explodes. Like every picture it is drawn only where its node has a size.
class Particles : public Graphic {
 public:
  Picture picture;  // plain squares without one
  int count = 40;
  float speed = 900;  // units a second
  float gravity = 1400;
  float lifetime = 1.2f;  // seconds
  float size = 24;
  bool playOnEnable = true;

  Particles() { touchable = false; }
  void Play();
  bool stopped() const { return sparks_.empty(); }

  void enabled() override;
  void update() override;
  void paint(Painter& painter, const Rect& box) const override;
  static void describe(Describe& t);

 private:
  struct Spark {
    Vec2 at, speed;
    float age, size;
    Color color;
  };
  std::vector<Spark> sparks_;
  TextureRef texture_;
};

}  // namespace velmora
