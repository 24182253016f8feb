/*
 * Brings the avatar catalogue's discounts up to date and shows a banner for each kind with
 * something off. Old percentages are cleared at once and the new ones are written when the reply
 * arrives, so prices read in between are the full ones.
 */
#include "features/profile/avatar_sales.h"

#include <algorithm>

#include "config/market_links.h"
#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "engine/label.h"
#include "model/local_player.h"
#include "ui/waiting.h"

namespace velmora {

static const Registered<AvatarSalesManager> type("AvatarSalesManager");

// As the server calls them, in the order of their banners.
constexpr std::array kKinds{"eyes", "hairs", "faces", "mouths", "specials"};

void AvatarSalesManager::LoadAvatarsData(Action done) {
  // Comes before the check, so that a sale that has ended is cleared even though nothing is
  // requested. `done` isn't called then, so callers have to show the full prices themselves.
  Forget();
  if (!LocalPlayer::GetInstance().isSale) return;
  const std::string& market = MarketLinks::MarketName;
  const Waiting wait(*this);
  request(ServerPaths::storePackages, {{"store_code", market == "bazar" ? "cafebazaar" : market}},
          "getShopPackagesOld", wait.then([done](AvatarSalesManager& self, const Json& reply) {
            self.OnAvatarSalesLoaded(reply["data"]["sales"]["avatars"]);
            done();
          }),
          wait.failed());
}

void AvatarSalesManager::Forget() {
  for (auto& banner : salesBanners) banner->setActive(false);
  // Without a loaded catalogue only the banners are reset.
  if (const auto parts = AssetUpdateManager::Instance().AvatarData())
    for (const auto& part : parts->GetAllComponents()) part->percentage = 0;
}

void AvatarSalesManager::OnAvatarSalesLoaded(const Json& sales) {
  const auto parts = AssetUpdateManager::Instance().AvatarData();
  for (size_t i = 0; i < kKinds.size(); ++i) {
    double most = 0;
    for (const Json& item : sales[kKinds[i]].items()) {
      const auto part = parts ? parts->GetAvatarComponent(item["id"].toInt(0)) : nullptr;
      // Parts that the catalogue lacks don't count towards the banner either.
      if (!part) continue;
      part->percentage = item["percentage"].toDouble(0);
      most = std::max(most, part->percentage);
    }
    // With 10 and 12.5 percent off in a kind, its banner says 12, as the fraction is cut. A kind
    // with nothing off hides its banner.
    salesBanners[i]->setActive(most > 0);
    salesBanners[i]->inChildren<Label>()->setText(Utils::FormatPercent(static_cast<int64_t>(most)));
  }
}

void AvatarSalesManager::describe(Describe& t) { t.members<&AvatarSalesManager::salesBanners>(); }

}  // namespace velmora
