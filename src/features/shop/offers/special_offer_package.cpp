/*
 * Fills the card of one offer and keeps its countdown going. Setup copies the package and
 * remembers the shop page; the tap and the timer then work on that copy, so a changed offer needs
 * another Setup.
 */
#include "features/shop/offers/special_offer_package.h"

#include <algorithm>

#include "content/asset_update_manager.h"
#include "content/picture_files.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<SpecialOfferPackage> type("SpecialOfferPackage");

constexpr int kNone = -1;  // in place of a limit

// Added here and not in Setup, so that filling the card again doesn't make one tap buy twice.
void SpecialOfferPackage::started() { _button->click.add({this, &SpecialOfferPackage::OnClick}); }

void SpecialOfferPackage::OnClick() { shop_->Purchase(package_); }

void SpecialOfferPackage::Setup(const ShopPackageRow& package, ShopPage& shop) {
  package_ = package;
  shop_ = shop;
  _title->setText(package_.title);
  _image->setPicture(package_.iconPath);
  // The cached file has to go before the loading starts, or the old picture could be taken from
  // it. Until the new one is there, the icon set above is seen.
  if (!shop.picturesAreFresh) Utils::DeleteCachedFile(package_.imageUrl);
  AssetUpdateManager::Instance().LoadAndSetTexture(package_.imageUrl, _image.get());
  ShowStockAndTimer();
}

void SpecialOfferPackage::ShowStockAndTimer() {
  const int stock = package_.stockPerUser;
  // With a stock of 5 and 2 used it ends in "3/5". Without a limit the numbers mean nothing, but
  // the container is hidden below.
  _availableStockText->setText(Localization::GetText("Available_Stock") + " : " +
                               std::to_string(stock - package_.usageCount) + "/" + std::to_string(stock));
  _availableStockContainer->setActive(stock != kNone);
  _timerContainer->setActive(package_.endTimeTs != kNone);
}

void SpecialOfferPackage::update() {
  if (package_.endTimeTs == kNone) return;
  // One second less than is left, and never below zero: 61 gives 60, and both 1 and -5 give 0.
  const int64_t left = std::max<int64_t>(Utils::SecondsUntil(package_.endTimeTs) - 1, 0);
  _timerText->setText(Utils::FormatCountdown(left, Utils::Hours::AfterDays));
}

void SpecialOfferPackage::describe(Describe& t) {
  using S = SpecialOfferPackage;
  t.members<&S::_button, &S::_title, &S::_image, &S::_availableStockContainer, &S::_availableStockText,
            &S::_timerContainer, &S::_timerText>();
}

}  // namespace velmora
