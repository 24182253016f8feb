#pragma once
#include <array>
#include <memory>

#include "engine/controls/recycling_list.h"
#include "engine/image.h"
#include "engine/label.h"
#include "features/profile/avatar_preview.h"
#include "features/profile/avatar_selection_popup_model.h"

namespace velmora {

class SelectAvatarPopup;

// One part that can be tried on: its picture, price and level, and whether the player wears it.
class AvatarItemCellScript : public Component {
 public:
  Ref<Node> priceComponent;  // seen for what can be bought
  Ref<Label> price, discountedPrice;
  Ref<Node> priceDiscountLineRect;  // through the former price
  Ref<Image> avatar;                // the picture
  Ref<Node> minLevelBkg;            // seen while the player's level is too low
  Ref<Label> minLevel;
  Ref<Node> currentItem;  // seen on what the player wears
  Ref<Image> cellBackground, avatarCircleBackground;

  void Show(SelectAvatarPopup& popup, std::shared_ptr<AvatarComponentModel> entry);
  void HandleClick();

  static void describe(Describe& t);

 private:
  void ApplyDiscountLook();

  Ref<SelectAvatarPopup> selectionPopup_;
  std::shared_ptr<AvatarComponentModel> entry_;
};

// A row of the popup's list.
class AvatarItemRow : public Component, public ListCell {
 public:
  std::array<Ref<AvatarItemCellScript>, 3> cells;
  void ScrollCellIndex(int index) override;
  static void describe(Describe& t);
};

// All parts of one kind, such as hair, and the player's avatar to try them on. The way back without a choice
// is that of any popup.
//
//   if (auto* popup = SceneNavigator::OpenClonedPopup<SelectAvatarPopup>(template_, parent))
//     popup->OpenPopup(*preview).ChangeContent(hair, {this, &AvatarTab::ChangeAvatar});
class SelectAvatarPopup : public Component {
 public:
  using Entry = std::shared_ptr<AvatarComponentModel>;
  // The list from which was chosen, and the choice, which may be none.
  using OnChosen = Callback<const AvatarSelectionPopupModel&, const Entry&>;

  Ref<Label> title, coin;
  Ref<PreviewAvatar> userAvatar;
  Ref<RecyclingList> avatarInitOnStart;
  Ref<Node> buttons;  // to take or drop what is tried on
  std::vector<Entry> avatarEntities;

  SelectAvatarPopup& OpenPopup(PreviewAvatar& avatar);
  void ChangeContent(const AvatarSelectionPopupModel& shown, OnChosen onChosen);
  const std::string& GetTitle() const { return model_.Title; }
  void ChooseItem(const Entry& entry, bool isCurrent);

  void ConfirmBuy();
  void CancelBuy();
  void ClosePopup();

  void started() override;
  static void describe(Describe& t);

 private:
  AvatarSelectionPopupModel model_;
  OnChosen onChosen_;
  Ref<PreviewAvatar> startingAvatar_;
  Entry choice_;
};

}  // namespace velmora
