/*
 * Draws a player's face by asking the asset manager for one picture per layer. Face, eyes and
 * mouth fall back to a plain picture, while hair and special turn transparent instead. ShowPlayer
 * goes through CreateAvatar and then settles whether the outline for an unset player is seen.
 */
#include "ui/avatar_controller.h"

#include "content/asset_update_manager.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<AvatarController> type("AvatarController");

namespace {

constexpr int kNone = 1;  // the id of a part that wasn't chosen
constexpr int kPlainFace = 62, kPlainEyes = 1, kPlainMouth = 67;

void showPart(int id, int plain, Image& image) {
  auto& pictures = AssetUpdateManager::Instance();
  // For the eyes kNone and the plain picture are both 1, so that id goes straight to the second
  // request.
  if (id == kNone || !pictures.GetAvatarTextureById(id, image)) pictures.GetAvatarTextureById(plain, image);
}

void showExtra(int id, Image& image) {
  const bool shown = id != kNone && AssetUpdateManager::Instance().GetAvatarTextureById(id, image);
  // The node stays active and merely turns transparent, so a later call that finds a picture
  // brings it back with alpha 1.
  image.setColor(Color().withAlpha(shown ? 1 : 0));
}

}  // namespace

void AvatarController::ShowPlayer(const AbstractPlayer& player) {
  CreateAvatar(*player.avatar);
  // Has to follow CreateAvatar, which switches the outline off.
  unknown->setActive(player.IsUnset());
}

void AvatarController::CreateAvatar(const AvatarModel& avatar) {
  unknown->setActive(false);
  showPart(avatar.face, kPlainFace, *faceImage);
  showPart(avatar.eye, kPlainEyes, *eyeImage);
  showPart(avatar.mouth, kPlainMouth, *mouthImage);
  showExtra(avatar.hair, *hairImage);
  showExtra(avatar.special, *specialImage);
}

std::array<Image*, 5> AvatarController::layers() const {
  return {faceImage.get(), eyeImage.get(), mouthImage.get(), hairImage.get(), specialImage.get()};
}

void AvatarController::DeleteBkg() {
  outlineBackground->setActive(false);
  inlineBackground->setActive(false);
}

void AvatarController::describe(Describe& t) {
  using A = AvatarController;
  t.members<&A::faceImage, &A::eyeImage, &A::mouthImage, &A::hairImage, &A::specialImage,
            &A::outlineBackground, &A::inlineBackground, &A::unknown>();
}

}  // namespace velmora
