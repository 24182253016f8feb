#pragma once
#include "features/friends/friends_editor.h"
#include "ui/tutorial_manager.h"

namespace velmora {

// Where the player starts a game: against whoever the server finds, or against a friend from the list.
class SearchAndNewgameController : public FriendsEditor {
 public:
  Ref<TutorialManager> tutorialManager;
  Ref<Node> gameLimitController;  // template

  void Setup();
  void StartRandomGame();

  void enabled() override;
  static void describe(Describe& t);

 private:
  void StartGame();
  void StartGameAfterAd();
  void askForGame(bool watchedAd);
  void RandomGameSuccess(const Json& reply);
};

}  // namespace velmora
