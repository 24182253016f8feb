#pragma once
#include <array>
#include <memory>
#include <string>

#include "engine/controls/button.h"
#include "engine/label.h"
#include "features/profile/avatar_parts.h"
#include "features/profile/avatar_preview.h"
#include "features/profile/avatar_sales.h"
#include "features/profile/avatar_selection_popup_model.h"

namespace velmora {

// Asks what is to become of parts that were tried on and not bought. It stays open until they are bought, or
// until it is closed: then they are taken off.
class AvatarPurchaseConfirmation : public Component {
 public:
  Ref<PreviewAvatar> avatar;
  Ref<Label> totalPriceText;

  void Setup(int total, const PreviewAvatar& shown, Action onConfirm);
  void OnConfirmAvatarPurchaseClick() { confirmAction_(); }
  void ClosePopup();
  static void describe(Describe& t);

 private:
  Action confirmAction_;
};

// The shop's tab of avatars: players try on one part of each kind, see what that costs, and buy it in one
// step. Whoever wants to leave with parts that aren't bought yet is asked first.
class AvatarTabController : public Component {
 public:
  Ref<PreviewAvatar> avatar;
  Ref<AvatarSalesManager> avatarSalesManager;
  Ref<Label> coin, totalPrice;
  std::array<Ref<Button>, 2> submitAndDiscardButtons;

  void CreateAvatarSelectionPopup(const std::string& tabName);  // "Face", "Mouth", "Eye", "Hair" or "Special"
  void ChangeAvatar(const AvatarSelectionPopupModel& list,
                    const std::shared_ptr<AvatarComponentModel>& entry);
  void OpenAvatarConfirmationPopup();
  void PurchaseAvatar();
  void CancelAvatarSelection();

  void enabled() override;
  void lateUpdate() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void ShowPicks();
  bool IsTouchOutsideTab() const;
  Routine BlockInputForOneSecond();

  void SubmitPicks();
  void DidSubmitAvatarItems(const PickedParts& bought, int price);
  void FailedToSubmitAvatarItems(const Json& reply);

  PickedParts pickedParts_;
  bool leaveGuard_ = false;
  Ref<AvatarPurchaseConfirmation> confirmation_;
};

}  // namespace velmora
