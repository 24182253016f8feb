#pragma once
#include <array>
#include <optional>

#include "features/clangame/clan_game_rewards.h"
#include "features/clangame/reward_row.h"

namespace velmora {

// How a clan game has ended, and what it has brought to the player. Whoever closes it without taking that is
// told again when the game is loaded next.
class ClanGameFinishedPopup : public Component {
 public:
  Ref<Label> myClanName, myClanScore, opponentClanName, opponentClanScore;
  Ref<Image> headerBannerImage;
  Ref<Label> headerBannerText;
  std::array<Ref<RewardView>, 3> rewards;  // in the order of those of the game
  Ref<Label> claimButtonText;
  Ref<Node> closeButton;  // hidden until a claim has failed

  void Setup(const ClanGameRewards& finished, Action onClaimed);
  void ClaimReward();
  void Share();
  void ClosePopup();

  static void describe(Describe& t);

 private:
  void OnClaimSucceeded();
  void OnClaimFailed(const Json& reply);

  std::optional<ClanGameRewards> model_;
  Action onClaimed_;
};

}  // namespace velmora
