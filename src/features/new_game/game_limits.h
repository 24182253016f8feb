#pragma once
#include <string>

#include "engine/label.h"
#include "features/shop/unlimited_games.h"

namespace velmora {

// What the player is offered who has as many games running as the limit allows.
class UserGameLimitationPopup : public Component {
 public:
  Ref<Label> title, description;
  Ref<Label> playOneMoreCost, playUnlimitedCost;
  Ref<Node> background;  // the box that opens

  struct Actions {
    Action onPlayUnlimited, onPlayOneMoreTime, onPlayOneMoreTimeWithAd, onClose;
  };
  void Setup(const std::string& titleText, const std::string& descriptionText, int oneMoreGameCost,
             int unlimitedGamesCost, Actions actions);
  void SetActive(bool active);

  void PlayUnlimited_OnClick() { actions_.onPlayUnlimited(); }
  void PlayOneMoreTime_OnClick() { actions_.onPlayOneMoreTime(); }
  void PlayOneMoreTimeWithAd_OnClick() { actions_.onPlayOneMoreTimeWithAd(); }
  void Close_OnClick() { actions_.onClose(); }
  static void describe(Describe& t);

 private:
  void LogPopupShown();

  Actions actions_;
};

// Three ways past the limit: one more game for coins or for an advert, or a time of unlimited games. Each
// goes on with what the player wanted to start.
class GameLimitController : public Component {
 public:
  Ref<UserGameLimitationPopup> gameLimitPopup;

  void ShowPopup(Action onExtraGameBought, Action onUnlimitedBought, Action onAdWatched);
  static void describe(Describe& t);

 private:
  void BuyExtraGame();
  void WatchAdForExtraGame();
  void OnAdRewarded();
  void OfferUnlimitedGames();
  void OnUnlimitedGamesBought();
  void OpenShop();

  Action onExtraGameBought_, onUnlimitedBought_, onAdWatched_;
};

// What every way into a new game asks first. A false answer has told the player why not.
namespace GameLimits {

// Whether the player may have one more running game. Otherwise the ways past the limit are offered.
bool RoomForGame(Ref<Node> parent, Ref<Node> gameLimitPopup, Action onExtraGameBought,
                 Action onUnlimitedBought, Action onAdWatched);
// With unlimited games no more than six may wait for the player.
bool RoomForTurn(const char* title = "Attention");
void ShowTurnLimit(const char* title);

}  // namespace GameLimits
}  // namespace velmora
