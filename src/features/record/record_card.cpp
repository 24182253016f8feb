/*
 * Moves a card from x = -1100 to its resting place at 0 and on to 1100, tilted one way as it comes
 * and the other way as it goes.
 */
#include "features/record/record_card.h"

#include "ui/ui_animations.h"

namespace velmora::RecordCard {
namespace {

constexpr Vec2 kComes{-1100, -505}, kRests{0, -465}, kGoes{1100, -505};
constexpr float kTilt = 10;

void fly(Node& card, Vec2 to, float turn, Action done = {}) {
  UiAnimations::EndsAnyway(Tween::move(card, to, kFlight).ease(Ease::OutQuad));
  // Both tweens last kFlight, so `done` has to hang on only one of them.
  UiAnimations::EndsAnyway(Tween::turn(card, turn, kFlight).then(std::move(done)));
}

}  // namespace

void Rest(Node& card) {
  card.setPosition(kRests);
  card.setTurn(0);
}

void FlyIn(Node& card) {
  // Placed and tilted before it is activated, or it could show at its former place first.
  card.setPosition(kComes);
  card.setTurn(kTilt);
  card.setActive(true);
  fly(card, kRests, 0);
}

void FlyOut(Node& card, Action done) { fly(card, kGoes, -kTilt, std::move(done)); }

}  // namespace velmora::RecordCard
