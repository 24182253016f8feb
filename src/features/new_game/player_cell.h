#pragma once
#include "engine/controls/button.h"
#include "engine/label.h"
#include "engine/node.h"
#include "features/profile/player_popup.h"
#include "ui/avatar_controller.h"

namespace velmora {

// A player in a list, as the search finds them. A tap offers what can be done with them.
class PlayerCellScript : public Component {
 public:
  Ref<Label> username, level;
  Ref<AvatarController> avatar;
  Ref<UserPopup> userPopup;

  // `container`: the list; what the tap opens lies over its parent. Without one it lies over the whole scene.
  void Setup(const AbstractPlayer& player, Ref<Node> container = {});
  void HandleClick();
  static void describe(Describe& t);

 private:
  AbstractPlayer player_;
  Ref<Node> container_;
};

// A friend in a list. With its select button shown it can be ticked.
class FriendCellScript : public Component {
 public:
  Ref<Node> background;  // slides aside for the select button
  Ref<Node> selectButton, selectedState;
  Ref<Label> username, level;
  Ref<AvatarController> avatar;

  void Setup(const AbstractPlayer& player, Callback<const AbstractPlayer&> onClick,
             Callback<int64_t, bool> onSelectionChanged, bool animateBackground);
  void ShowSelectButton();
  void HideSelectButton();
  void Select();
  void OnClick() { onClick_(player_); }
  static void describe(Describe& t);

 private:
  void UpdateSelectedMark() { selectedState->setActive(isSelected_); }

  AbstractPlayer player_;
  Callback<const AbstractPlayer&> onClick_;
  Callback<int64_t, bool> onSelectionChanged_;
  bool isSelected_ = false, animateBackground_ = false;
};

// Whether each character of the text occurs somewhere in the name, whatever its case: how lists of friends
// are searched.
bool nameHasLetters(const std::string& name, const std::string& text);

}  // namespace velmora
