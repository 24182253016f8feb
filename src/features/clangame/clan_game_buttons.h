#pragma once
#include "engine/image.h"
#include "features/clan/donation.h"
#include "model/clan/clan_model.h"
#include "ui/badge_view.h"

namespace velmora {

// What the clan does together: its members buy tickets with their donations, and with these they play against
// other clans.
class ClanMainPageButtonsController : public Component {
 public:
  Ref<Node> donatePopupButton;  // beats while the member has no tickets
  Ref<DonateController> donateController;

  // Starts a game, shows the one that runs, or says that an opponent is looked for.
  Ref<Image> gameButton;
  Ref<Label> gameText, timerText;
  Ref<BadgeView> canPlayRoundsBadge;
  Ref<Node> waitingForOpponentAnimation;
  Ref<FadeGroup> syncBubble;  // for a moment: answers haven't been sent

  // `onChanged` runs when the clan has other tickets, or another game.
  void Setup(std::shared_ptr<ClanModel> clan, Action onChanged);
  void ShowDonatePopup();
  void GameButtonOnClick();

  void update() override;
  void disabled() override;
  static void describe(Describe& t);

 private:
  void UpdateGameButton();
  void showGame(const char* key, const char* picture, int roundsLeft = 0);
  void AskToStartGame();
  void StartNewGame();
  void OnStartRefused(const Json& reply);
  void TellWhoStarted();
  Routine beat();
  Routine remindOfUnsentRound();

  std::shared_ptr<ClanModel> clan_;
  std::shared_ptr<ClanMemberModel> member_;  // the player, or none while the list lacks them
  Action onChanged_;
  Routine beating_;
  bool hasReminded_ = false;
};

}  // namespace velmora
