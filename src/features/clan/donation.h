#pragma once
#include "engine/controls/button.h"
#include "engine/label.h"
#include "model/clan/clan_member_model.h"

namespace velmora {

// Asks how many coins a member gives to the clan.
class ClanDonatePopup : public Component {
 public:
  Ref<Label> title, description, amount;
  Ref<Button> rightButton, leftButton, donateButton;  // more, less

  void Setup(const std::string& titleText, const std::string& descriptionText, int donatedToday,
             Callback<int> onDone);
  void IncreaseAmount() { change(step_); }
  void DecreaseAmount() { change(-step_); }
  void OnClick();
  void OnClose();
  static void describe(Describe& t);

 private:
  void change(int by);

  int step_ = 0, donationAmount_ = 0, donatedToday_ = 0;
  Callback<int> onDone_;
};

// Coins for the clan, which bring tickets and experience to the one who gives them.
class DonateController : public Component {
 public:
  Ref<Node> donatePopup;  // template

  void ShowDonatePopup(std::shared_ptr<ClanMemberModel> player, Action onDone = {});
  static void describe(Describe& t);

 private:
  void OnDonateConfirmed(int amount);

  std::shared_ptr<ClanMemberModel> player_;
  Action onDone_;
};

}  // namespace velmora
