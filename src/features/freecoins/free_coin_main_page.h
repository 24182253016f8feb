#pragma once
#include "core/json.h"
#include "engine/controls/button.h"
#include "engine/label.h"

namespace velmora {

// What each way to free coins pays, and the one that needs no other page: a video, now and then.
class FreeCoinMainPage : public Component {
 public:
  Ref<Button> watchAdBtn, referralBtn;
  Ref<Node> adBtnDisabledOverlay;  // while the next video has to wait
  Ref<Label> adBtnDisabledOverlayTimer;
  Ref<Node> luckyWheelBtn;
  Ref<Node> questionSubmitBtn, questionReviewBtn;
  Ref<Label> watchAdCoinAmount, inviteFrinedsCoinAmount, referralCoinAmount, emailSubmitCoinAmount,
      phoneNumberSubmitCoinAmount, questionSubmiCoinAmount, questionReviewCoinAmount;

  void Setup();
  void AdButtonOnClick();

  void enabled() override { Setup(); }  // other pages change what is offered here
  static void describe(Describe& t);

 private:
  void ShowReferral();
  Routine AdCooldownCountdown();
  void OnAdWatched();
  void AskForReward();
  void OnRewarded(const Json& reply, int oldCoinAmount);
};

}  // namespace velmora
