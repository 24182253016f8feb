/*
 * Shows parts on an avatar by painting its layers directly, so trying something on leaves the
 * player's AvatarModel as it is.
 */
#include "features/profile/avatar_preview.h"

#include "content/asset_update_manager.h"
#include "engine/node.h"
#include "model/local_player.h"
#include "ui/avatar_controller.h"

namespace velmora {

static const Registered<PreviewAvatar> type("PreviewAvatar");

AvatarController& PreviewAvatar::view() const { return node().need<AvatarController>(); }

void PreviewAvatar::ResetToCurrentAvatar() { view().CreateAvatar(*LocalPlayer::GetInstance().avatar); }

void PreviewAvatar::ChangeAPart(std::string_view title, const AvatarComponentModel& entry) {
  // Layers are found by the names of their nodes, which must equal the kinds' titles.
  for (Image* layer : view().layers())
    if (layer->node().name == title && AssetUpdateManager::Instance().LoadAndSetRawTexture(entry.url, *layer))
      layer->setAlpha(1);
}

void PreviewAvatar::CloneAvatar(const PreviewAvatar& other) {
  const auto from = other.view().layers(), to = view().layers();
  // Layers are paired by position, so the other avatar needs at least as many.
  for (size_t i = 0; i < to.size(); ++i) {
    to[i]->setTexture(from[i]->texture());
    to[i]->setColor(from[i]->color());
  }
}

}  // namespace velmora
