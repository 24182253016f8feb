#pragma once
#include "engine/controls/button.h"
#include "engine/image.h"
#include "engine/label.h"

namespace velmora {

// One reward, before turning rays.
class VoucherPopupScript : public Component {
 public:
  Ref<Node> _shine;
  Ref<Label> _voucherText;
  Ref<Image> _voucherImage;
  Ref<Button> _okButton;

  // Without a picture's name the popup keeps its own.
  void Setup(const std::string& text, const std::string& picture, Action onOk);

  void started() override;
  void update() override;
  static void describe(Describe& t);
};

}  // namespace velmora
