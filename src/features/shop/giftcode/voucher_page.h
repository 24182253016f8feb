#pragma once
#include "engine/controls/input_field.h"
#include "engine/image.h"
#include "features/shop/giftcode/gift_voucher_service.h"

namespace velmora {

// Where a gift code is typed in. Nothing is sent before its button is pressed, also when a link has brought
// the code.
class VoucherPage : public Component {
 public:
  Ref<InputField> _codeField;
  Ref<Image> voucherGiftImage;

  // Over the pages that lie in `parent`. One that is open already keeps what is typed in it.
  static void Open(Ref<Node> parent, const std::string& code = "");

  void Setup(const std::string& code);
  void CallAPI();

  static void describe(Describe& t);

 private:
  void OnRewardsReceived(const GiftRewards& rewards);
};

}  // namespace velmora
