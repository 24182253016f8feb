/*
 * Runs a burst of sparks in the node's own space, where y points down. Play adds sparks, update
 * ages, moves and drops them, and paint draws those left, fading with age.
 */
#include "engine/particles.h"

#include <cmath>
#include <numbers>
#include <random>

#include "core/clock.h"
#include "engine/describe.h"
#include "engine/drawing/painter.h"
#include "engine/stage.h"

namespace velmora {

static const Registered<Particles> particlesType("Particles");

void Particles::enabled() {
  if (playOnEnable) Play();
}

void Particles::Play() {
  // One generator with a fixed seed serves all instances, so a run's sequence of numbers is
  // repeatable.
  static std::minstd_rand random(7);
  static constexpr Color colors[] = {Color::fromBytes(93, 206, 16), Color::fromBytes(29, 164, 241),
                                     Color::fromBytes(255, 174, 0), Color::fromBytes(230, 71, 55),
                                     Color::fromBytes(236, 201, 64)};
  auto between = [&](float low, float high) {
    return std::uniform_real_distribution<float>(low, high)(random);
  };
  if (!picture.name.empty()) texture_ = Textures::find(picture.name);
  // Adds to sparks still flying from an earlier burst.
  for (int i = 0; i < count; ++i) {
    const float way = between(0, 2 * std::numbers::pi_v<float>), fast = speed * between(0.3f, 1);
    // At a speed of 900 a spark gets 270 to 900 units a second in some direction, plus 270
    // upwards. Starting ages of up to a quarter of the lifetime spread out their ends.
    sparks_.push_back({{},
                       {std::cos(way) * fast, std::sin(way) * fast - speed * 0.3f},
                       between(0, lifetime / 4),
                       size * between(0.5f, 1),
                       colors[random() % std::size(colors)]});
  }
}

void Particles::update() {
  if (sparks_.empty()) return;
  const float seconds = static_cast<float>(Clock::frame());
  for (auto& spark : sparks_) {
    spark.age += seconds;
    spark.speed.y += gravity * seconds;
    spark.at += spark.speed * seconds;
  }
  // Keeps each age below the lifetime, so the alpha in paint stays above zero: 0.25 at 0.9 of 1.2
  // seconds.
  std::erase_if(sparks_, [this](const Spark& s) { return s.age >= lifetime; });
  Stage::changed();
}

void Particles::paint(Painter& painter, const Rect&) const {
  for (const Spark& spark : sparks_) {
    const Rect where{spark.at.x - spark.size / 2, spark.at.y - spark.size / 2, spark.size, spark.size};
    const Color shown = spark.color.withAlpha(1 - spark.age / lifetime);
    if (texture_)
      painter.picture(texture_, where, shown);
    else
      painter.rectangle(where, shown);
  }
}

void Particles::describe(Describe& t) {
  using P = Particles;
  Graphic::describe(t);
  t.members<&P::picture, &P::count, &P::speed, &P::gravity, &P::lifetime, &P::size, &P::playOnEnable>();
}

}  // namespace velmora
