#pragma once
#include <map>
#include <string>

#include "engine/controls/button.h"
#include "engine/label.h"

namespace velmora {

// What a popup shows in which another category for a question is chosen.
class CategroyListPopupController : public Component {
 public:
  Ref<Node> categroyButton;  // template: a button, a picture and a text
  Ref<Node> list, buttons;   // what is seen of the buttons, and all of them
  Color selectedColor, deselectedColor;
  Ref<Button> acceptButton;
  Ref<Label> categoryTitle;  // shows what has been chosen, and lies on the page below
  std::string sourceState;

  void CategroyButtonOnClicked(int categoryId);
  void ChangeCategory();
  // Keeps a category that this device or the server knows as the selected one, and names it in the label.
  static void ShowCategory(int id, Label& label);

  void started() override;
  static void describe(Describe& t);

 private:
  void SetColor(Color color);

  int selectedCategoryId_ = -1;
  std::map<int, Ref<Node>> categoryButtons_;
};

}  // namespace velmora
