/*
 * Turns an avatar over endlessly by squeezing its width to nothing and back, and swaps the
 * pictures while it is flat. Becoming enabled picks a first look before the turning starts.
 */
#include "features/profile/avatar_animation.h"

#include <random>

#include "core/localization.h"
#include "engine/describe.h"
#include "engine/tween.h"

namespace velmora {

static const Registered<AvatarAnimationController> type("AvatarAnimationController");

namespace {

// Pictures that go with any face, by layer.
struct Pictures {
  // Both ends of a range count. The entries stand in the order of the layers, and faces need no
  // range because the random choice begins at layer 1.
  const char* folder;
  int first = 0, last = 0;
};
constexpr std::array<Pictures, 5> kPictures{
    {{"faces"}, {"eyes", 1, 39}, {"mouths", 67, 98}, {"hairs", 100, 139}, {"specials", 194, 233}}};

}  // namespace

void AvatarAnimationController::enabled() {
  ChangeAvatar();
  start(Play());
}

Routine AvatarAnimationController::Play() {
  constexpr float kHalfTurn = 0.12f;
  // The change is the loop's step, so it falls where the width is 0. The tweens run beside the
  // waits: a look lasts 2 + 0.12 seconds.
  for (;; ChangeAvatar()) {
    Tween::scale(node(), {1, 1}, kHalfTurn);
    co_await seconds(2);
    Tween::scale(node(), {0, 1}, kHalfTurn);
    co_await seconds(kHalfTurn);
  }
}

void AvatarAnimationController::ChangeAvatar() {
  if (Localization::currentLanguage != Language::Ar) {
    std::random_device chance;
    for (size_t i = 1; i < layers.size(); ++i)
      show(i, std::uniform_int_distribution(kPictures[i].first, kPictures[i].last)(chance));
    return;
  }
  // With ten numbers the index goes 0, 5, 0. The list must hold a multiple of five and can't be
  // empty, or this would read past its end or divide by zero.
  for (size_t i = 0; i < layers.size(); ++i) show(i, menaAvatarDataList[presetIndex_ + i]);
  presetIndex_ = (presetIndex_ + layers.size()) % menaAvatarDataList.size();
}

void AvatarAnimationController::show(size_t layer, int picture) {
  layers[layer]->setPicture(std::string("Images/") + kPictures[layer].folder + "/" + std::to_string(picture));
}

void AvatarAnimationController::describe(Describe& t) {
  t.members<&AvatarAnimationController::layers, &AvatarAnimationController::menaAvatarDataList>();
}

}  // namespace velmora
