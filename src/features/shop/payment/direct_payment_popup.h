#pragma once
#include "engine/image.h"
#include "engine/label.h"
#include "model/shop_package_row.h"

namespace velmora {

// What is paid for on a web page, and the ways to pay there.
class DirectPaymentPopup : public Component {
 public:
  Ref<Node> zarinPalButton, kippoButton, emtiaazButton;
  Ref<Label> popupTitle;
  Ref<Image> itemImage;
  Ref<Label> ItemPrice;

  // For the callbacks see DirectPaymentPage. None runs when the player closes the popup, who hasn't paid.
  static void Open(const ShopPackageRow& package, const std::string& paymentUrl, Callback<const Json&> paid,
                   Callback<const std::string&> failed);
  void Setup(const ShopPackageRow& package);

  void Pay_OnClick(const std::string& gateway);
  void Close_OnClick();
  static void describe(Describe& t);

 private:
  std::string paymentUrl_;
  Callback<const Json&> paid_;
  Callback<const std::string&> failed_;
};

}  // namespace velmora
