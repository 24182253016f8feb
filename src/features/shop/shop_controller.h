#pragma once
#include "features/shop/payment/purchase_result.h"
#include "features/shop/shop_model.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_controller.h"
#include "ui/shop_page.h"

namespace velmora {

// The shop: shelves with packages, and beside them what avatars wear.
class ShopController : public ShopPage {
 public:
  Ref<TabButton> tabButton, avatarTab;
  Ref<Node> avatarSaleTag;
  Ref<Node> scrollViewContent;  // of the shelves
  Ref<Node> noPackages;         // seen when there are none
  // Templates of a shelf and of what lies on it. Special offers have their own.
  Ref<Node> packageGroupTemplate, fixedColumnPackageGroup;
  Ref<PackageCard> packageCardTemplate, specialOfferPackage;

  void Setup(bool openAvatarTab) override;
  void Purchase(const ShopPackageRow& package, RoundedCardScript* card) override;

  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void load();
  void refresh();
  void BuildShop(const ShopModel& model);
  void CreatePackageGroup(const ShopPackageGroup& group, bool hasGround);
  void UpdateShopAssetsDownloadIntervalTimer();

  void PurchaseByCoin(const ShopPackageRow& package);
  void PurchaseByMoney(const ShopPackageRow& package, RoundedCardScript* card);
  void SetupItemAddedAnimation(const ShopPackageRow& package, const Ref<Node>& card);

  void OnAvatarTabClicked();
  void UpdateAvatarSaleTag(bool seen);

  bool openAvatarTab_ = false;
  int64_t offerEnds_ = 0;  // of those on the shelves the one that ends first; 0: none
  int64_t assetsIntervalStart_ = 0;
};

}  // namespace velmora
