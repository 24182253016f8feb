/*
 * Draws a package in layers: Setup puts the card in its plain state, marks it when its booster is
 * the one running, and otherwise lays a discount over it. The cards of one shop share the page's
 * ActiveBoosterItem, which names the card that bears the mark. CheckAndUpdateBoosterItem moves the
 * mark, and update takes it back when the booster has ended. A tap goes to the page's Purchase, so
 * Setup has to come before it.
 */
#include "ui/cells/rounded_card.h"

#include <cmath>

#include "content/asset_update_manager.h"
#include "content/picture_files.h"
#include "core/localization.h"
#include "core/utils.h"
#include "engine/describe.h"
#include "model/local_player.h"
#include "ui/theme_colors.h"

namespace velmora {

static const Registered<RoundedCardScript> cardType("RoundedCardScript");

namespace {

// An ID of 0 means that no booster runs; without that test a booster package with sequenceId 0
// would count as in use.
bool isInUse(const ShopPackageRow& package) {
  const int booster = LocalPlayer::GetInstance().booster.ID;
  return package.IsBooster() && booster != 0 && booster == package.sequenceId;
}

}  // namespace

void RoundedCardScript::started() { _button->click.add({this, &RoundedCardScript::OnCardClick}); }

void RoundedCardScript::OnCardClick() {
  if (!isInUse(package_)) shop_->Purchase(package_, this);
}

void RoundedCardScript::Setup(const ShopPackageRow& package, ShopPage& shop) {
  package_ = package;
  shop_ = shop;
  _amount->setText(package_.title);
  // Comes first, because a card that is set up again may still show a discount or the mark, and
  // the next steps only change parts of the plain look.
  ShowPlain();
  CheckAndUpdateBoosterItem();
  _image->setPicture(package_.iconPath);
  if (!shop.picturesAreFresh) Utils::DeleteCachedFile(package_.imageUrl);
  AssetUpdateManager::Instance().LoadAndSetTexture(package_.imageUrl, _image.get());
  // A discount would paint over the colour of the booster in use, and a new price would hide
  // _priceBkg.
  if (package_.hasDiscount && !isInUse(package_)) ShowDiscount();
}

void RoundedCardScript::ShowPlain() {
  _price->setText(package_.PriceText(package_.price));
  _cardBackground->setColor(ThemeColors::GetBlue(4));
  _amount->node().setActive(true);
  _priceBkg->setActive(true);
  for (auto& hidden : {_saleTag, _discountedPriceBkg, _discountedAmountContainer}) hidden->setActive(false);
}

// One card at most says that the player has its booster.
void RoundedCardScript::CheckAndUpdateBoosterItem() {
  auto* before = shop_->ActiveBoosterItem.get();
  if (!isInUse(package_)) {
    if (before == this) ShowPlain();
    return;
  }
  // The card that had the mark loses it before this one takes it, or two cards would say "IN_USE".
  if (before && before != this) before->ShowPlain();
  shop_->ActiveBoosterItem = this;
  _price->setKey("IN_USE");
  _cardBackground->setColor(ThemeColors::GetRed(6));
}

// The booster may end while the shop is open.
void RoundedCardScript::update() {
  if (!shop_ || shop_->ActiveBoosterItem.get() != this || isInUse(package_)) return;
  shop_->ActiveBoosterItem = nullptr;
  ShowPlain();
}

// The meaning of percentage depends on discountType: 20 is twenty more units for NUMERICAL, a
// price of 20 for CASH and 20 percent otherwise. NUMERICAL alone leaves the price as it is.
void RoundedCardScript::ShowDiscount() {
  const std::string amount = AmountText(package_.percentage);
  _saleTag->setActive(package_.percentage > 0);
  _cardBackground->setColor(ThemeColors::GetOrange(2));
  if (package_.discountType == "NUMERICAL") {
    _saleAmountText->setText("+" + amount + " " + package_.Unit());
    return ShowMore();
  }
  if (package_.discountType == "CASH")
    _saleAmountText->setText(package_.PriceText(package_.percentage));
  else
    _saleAmountText->setText(Utils::FormatPercent(std::lround(package_.percentage)) + " " +
                             Localization::GetText("Discount"));
  _discountedPriceText->setText(AmountText(package_.price));
  _newPriceText->setText(package_.PriceText(package_.discountedPrice));
  _discountedPriceBkg->setActive(true);
  _priceBkg->setActive(false);
}

// More for the same price.
void RoundedCardScript::ShowMore() {
  // Without a final value the card keeps its single amount, while the tag and the colour stay.
  if (package_.finalValue <= 0) return;
  _discountedAmount->setText(package_.title);
  _newAmount->setText(package_.AmountToGet());
  _discountedAmountContainer->setActive(true);
  _amount->node().setActive(false);
}

void RoundedCardScript::describe(Describe& t) {
  using R = RoundedCardScript;
  t.members<&R::_cardBackground, &R::_button, &R::_image, &R::_amount, &R::_price,
            &R::_discountedAmountContainer, &R::_discountedAmount, &R::_newAmount, &R::_saleTag,
            &R::_saleAmountText, &R::_priceBkg, &R::_discountedPriceBkg, &R::_discountedPriceText,
            &R::_newPriceText>();
}

}  // namespace velmora
