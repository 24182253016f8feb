#pragma once
#include "engine/component.h"

namespace velmora {

// The page with every way to earn coins without paying. It leads to the pages on which they are earned.
class FreeCoinSceneController : public Component {
 public:
  void ShowReferralPage();
  void ShowInviteFriendsPage();
  void ShowLuckyWheelPage();
  void ShowUserProfilePage();
  void ShowSubmitQuestion();
  void ShowReviewQuestion();

  static void describe(Describe& t);
};

}  // namespace velmora
