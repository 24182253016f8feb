#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/action.h"
#include "model/shop_package_row.h"

namespace velmora {

// One shelf of the shop.
struct ShopPackageGroup {
  std::string groupType;  // "coins", "hearts", "boosters", "special_offers", or another of the server's
  std::string title;
  std::vector<ShopPackageRow> packages;

  bool IsHeartGroup() const { return groupType == "hearts"; }
};

// What the shop offers, in the order in which it is shown.
class ShopModel : public std::enable_shared_from_this<ShopModel> {
 public:
  std::vector<ShopPackageGroup> packageGroups;

  // Asks the server; without an answer the catalogues on this device serve, which know no special offers.
  // Then the store gets ready to sell all of it, and `done` runs in any case.
  void SetupShopPackages(Action done);

 private:
  void ParseShopPackages(const Json& reply);
  void LoadLocalPackages();
  void SetupStoreManager(const Action& done) const;
};

}  // namespace velmora
