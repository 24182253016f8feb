/*
 * Shows what is about to be paid for and lets the player choose a gateway. Open hands the address
 * and both callbacks to the popup, which only stores them; Pay_OnClick closes the popup and passes
 * them on to the payment page.
 */
#include "features/shop/payment/direct_payment_popup.h"

#include "config/server_flags.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/scene_file.h"
#include "features/shop/payment/direct_payment_page.h"
#include "ui/loading.h"
#include "ui/scene_navigator.h"

namespace velmora {

static const Registered<DirectPaymentPopup> type("DirectPaymentPopup");

void DirectPaymentPopup::Open(const ShopPackageRow& package, const std::string& paymentUrl,
                              Callback<const Json&> paid, Callback<const std::string&> failed) {
  Loading::SetActive(false);
  auto* popup =
      SceneNavigator::OpenClonedPopup<DirectPaymentPopup>(SceneFile::shared("direct_payment"), nullptr);
  if (!popup) return;
  // Set once the popup exists, as the navigator creates it, and before the player can press a
  // button: Pay_OnClick needs all three.
  popup->paymentUrl_ = paymentUrl;
  popup->paid_ = std::move(paid);
  popup->failed_ = std::move(failed);
  popup->Setup(package);
}

void DirectPaymentPopup::Setup(const ShopPackageRow& package) {
  popupTitle->setText(Localization::GetText("Purchase") + " " + package.AmountToGet());
  itemImage->setPicture(package.iconPath);
  ItemPrice->setText(package.PriceText(package.discountedPrice));
  // The server decides on these two ways to pay. The third button isn't touched and stays as the
  // scene has it.
  kippoButton->setActive(ServerFlags::showKipoPayment);
  emtiaazButton->setActive(ServerFlags::showEmtiaazPayment);
}

void DirectPaymentPopup::Pay_OnClick(const std::string& gateway) {
  SceneNavigator::BackFrom(*this);
  // The gateway is joined with an ampersand, so paymentUrl_ must have a query already. The whole
  // address also tells the payment page which site's result to believe.
  DirectPaymentPage::OpenPaymentUrl(paymentUrl_ + "&gateway=" + gateway, paid_, failed_);
}

void DirectPaymentPopup::Close_OnClick() { SceneNavigator::BackFrom(*this); }

void DirectPaymentPopup::describe(Describe& t) {
  using P = DirectPaymentPopup;
  t.members<&P::zarinPalButton, &P::kippoButton, &P::emtiaazButton, &P::popupTitle, &P::itemImage,
            &P::ItemPrice>()
      .handlers<&P::Pay_OnClick, &P::Close_OnClick>();
}

}  // namespace velmora
