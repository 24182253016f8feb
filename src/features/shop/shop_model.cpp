/*
 * Gathers the packages for the shop's shelves and makes the store ready to sell them. The server's
 * reply is read into groups, and the catalogues on the device replace it when the request fails or
 * the reply can't be read. Both ways end in handing all packages to the store manager, which runs
 * the caller's callback, so the groups are complete by then.
 */
#include "features/shop/shop_model.h"

#include "config/request_names.h"
#include "config/server_paths.h"
#include "content/asset_update_manager.h"
#include "core/localization.h"
#include "features/shop/payment/store_manager.h"
#include "net/network.h"

namespace velmora {

namespace {

// Only \"COIN\" entries take their amount from the coins; every other type takes it from the
// hearts.
std::vector<ShopPackageRow> rows(const std::vector<ShopPackageComponentModel>& entries) {
  std::vector<ShopPackageRow> packages;
  for (const auto& entry : entries)
    packages.emplace_back(entry.id, entry.package_type, entry.description, entry.UID,
                          entry.package_type == "COIN" ? entry.coin : entry.heart,
                          static_cast<float>(entry.price), entry.sale_percentage, entry.image_url);
  return packages;
}

std::vector<ShopPackageRow> rows(const std::vector<BoosterComponentModel>& entries) {
  std::vector<ShopPackageRow> packages;
  for (const auto& entry : entries) {
    packages.emplace_back(entry.id, "BOOSTERS", entry.description, entry.uId, entry.duration,
                          static_cast<float>(entry.price), 0, entry.image_url);
    // The id doubles as the sequence number, with 0 as the fallback.
    packages.back().sequenceId = Json(entry.id).toInt(0);
  }
  return packages;
}

}  // namespace

void ShopModel::SetupShopPackages(Action done) {
  // Either handler may be the one that runs, so both hold the callback.
  const auto kept = done.pinned();
  auto fallBack = [kept](ShopModel& model) {
    model.LoadLocalPackages();
    model.SetupStoreManager(kept);
  };
  auto read = [kept](ShopModel& model, const Json& reply) {
    model.ParseShopPackages(reply);
    model.SetupStoreManager(kept);
  };
  // The model must already be owned by a shared pointer here, or shared_from_this throws.
  Network::Post(AppConstants::paymentBaseUrl + ServerPaths::paymentsGetStore, {}, RequestNames::shopPackages,
                {shared_from_this(), read}, {shared_from_this(), fallBack});
}

// A reply that can't be read counts as none.
void ShopModel::ParseShopPackages(const Json& reply) {
  packageGroups.clear();
  try {
    if (!reply["data"]["result"].isArray()) throw JsonError("no packages");
    // The result is a list of objects whose keys are the group types: [{\"coins\": ...},
    // {\"hearts\": ...}] becomes two groups.
    for (const Json& shelf : reply["data"]["result"].items())
      for (const auto& [groupType, group] : shelf.members()) {
        packageGroups.push_back({groupType, group["title"].toText(), {}});
        for (const Json& package : group["packages"].items())
          packageGroups.back().packages.emplace_back(package);
      }
  } catch (const JsonError&) {
    // This clears the groups first, so when a third shelf fails to read, the two before it don't
    // stay beside the local ones.
    LoadLocalPackages();
  }
}

void ShopModel::LoadLocalPackages() {
  packageGroups.clear();
  // An empty catalogue adds no group, so no shelf appears with a title and nothing on it.
  auto add = [this](const char* groupType, const char* title, const auto& entries) {
    if (!entries.empty()) packageGroups.push_back({groupType, Localization::GetText(title), rows(entries)});
  };
  auto& assets = AssetUpdateManager::Instance();
  add("coins", "Coin_Packets", assets.GetCoinData());
  add("hearts", "Heart_Packets", assets.GetHeartData());
  add("boosters", "Booster_Packets", assets.GetBoosterData());
}

void ShopModel::SetupStoreManager(const Action& done) const {
  std::vector<ShopPackageRow> all;
  // Copied into one flat list, since the groups themselves are still needed to build the shelves.
  for (const auto& group : packageGroups) all.insert(all.end(), group.packages.begin(), group.packages.end());
  StoreManager::Instance().InitStore(all, done);
}

}  // namespace velmora
