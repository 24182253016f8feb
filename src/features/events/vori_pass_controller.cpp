/*
 * Shows the pass that LocalPlayer holds, with its background picture, and reports clicks on it.
 * Setup needs a pass to be there, since it reads voriPass without asking.
 */
#include "features/events/vori_pass_controller.h"

#include "analytics/analytics_manager.h"
#include "content/asset_update_manager.h"
#include "content/picture_files.h"
#include "engine/describe.h"
#include "model/local_player.h"

namespace velmora {
namespace {

const Registered<VoriPassController> type("VoriPassController");

LocalPlayer& me() { return LocalPlayer::GetInstance(); }

}  // namespace

void VoriPassController::Setup(Action onClose) {
  onClose_ = std::move(onClose);
  const std::string& background = me().voriPass->backgroundUrl;
  Utils::UpdateCachedUrl(background, "VoriPassBG", false);
  AssetUpdateManager::Instance().LoadAndSetTexture(background, bkgImage.get());
  Show(*me().voriPass);
}

void VoriPassController::OnEnded() {
  // The pass goes first, so that onClose_ already finds LocalPlayer without one.
  me().voriPass.reset();
  onClose_();
}

// Every click counts here, whether or not the page opened, so the argument is ignored.
void VoriPassController::LogClick(bool) const {
  Form parameters{{"PlayerID", me().id},
                  {"UserLvl", me().level},
                  {"CurrentCoin", me().coin->amount},
                  {"VoriPassName", title_}};
  // A player without a clan sends no ClanID at all.
  if (me().HasClan()) parameters.add("ClanID", me().clan->id);
  AnalyticsManager::LogParamedEvent("VoriPassButton", parameters);
}

void VoriPassController::describe(Describe& t) {
  using V = VoriPassController;
  t.members<&V::eventButton, &V::eventTitle, &V::eventSubTitle, &V::bkgImage>();
}

}  // namespace velmora
