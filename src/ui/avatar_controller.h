#pragma once
#include <array>

#include "engine/component.h"
#include "engine/image.h"
#include "model/abstract_player.h"

namespace velmora {

// A player's face, wherever one is shown: five pictures on top of one another. What isn't on the device yet
// is downloaded and seen the next time; until then the plain face, eyes and mouth stand in.
class AvatarController : public Component {
 public:
  Ref<Image> faceImage, eyeImage, mouthImage, hairImage, specialImage;
  Ref<Node> outlineBackground, inlineBackground;
  Ref<Node> unknown;  // a mere outline

  void ShowPlayer(const AbstractPlayer& player);  // who may still have to be found
  void CreateAvatar(const AvatarModel& avatar);
  void ResetToDefault() { CreateAvatar({}); }
  void DeleteBkg();  // for good, as beside chat messages

  // From the lowest to the topmost; their nodes are called "Face", "Eye", "Mouth", "Hair" and "Special".
  std::array<Image*, 5> layers() const;

  static void describe(Describe& t);
};

}  // namespace velmora
