#pragma once
#include <map>

#include "engine/controls/button.h"

namespace velmora {

// What a popup shows in which another category for a question is chosen.
class CategroyListPopupController : public Component {
 public:
  Ref<Node> categroyButton;  // template: a button, a picture and a text
  Ref<Node> list, buttons;   // what is seen of the buttons, and all of them
  Color selectedColor, deselectedColor;
  Ref<Button> acceptButton;
  Callback<int> onChosen;

  void CategroyButtonOnClicked(int categoryId);
  void ChangeCategory();

  void started() override;
  static void describe(Describe& t);

 private:
  void SetColor(Color color);

  int selectedCategoryId_ = -1;
  std::map<int, Ref<Node>> categoryButtons_;
};

}  // namespace velmora
