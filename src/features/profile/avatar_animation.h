#pragma once
#include <array>
#include <vector>

#include "engine/image.h"

namespace velmora {

// An avatar that turns over now and then, and has become somebody else: in Arabic one of the looks that the
// scene names, in the other languages anybody with that face.
class AvatarAnimationController : public Component {
 public:
  std::array<Ref<Image>, 5> layers;     // face, eyes, mouth, hair, special thing
  std::vector<int> menaAvatarDataList;  // five numbers for each look, in the order of the layers

  void ChangeAvatar();

  void enabled() override;
  static void describe(Describe& t);

 private:
  Routine Play();
  void show(size_t layer, int picture);

  size_t presetIndex_ = 0;
};

}  // namespace velmora
