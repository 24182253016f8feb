#pragma once
#include "features/match/category_choice.h"
#include "features/match/game_page.h"
#include "features/match/round_screen.h"

namespace velmora {

// The pages of a match: its board, the choice of a category and the round. Every way into a game ends here,
// once CurrentGameHolder has it.
class PVPController : public Component {
 public:
  static constexpr const char* GamePageName = "GameSceneController";  // jump key of the board

  Ref<GameSceneController> pvpMainPage;
  Ref<RoundController> pvpRoundPage;
  Ref<CategorySceneController> pvpCategoryPage;

  void Setup() { OpenGamePage(); }
  void OpenGamePage();
  void OnGamePageReturned();
  void OpenRoundPage();
  void OpenCategoryPage();

  // A game that has just begun becomes the one on screen, and is listed.
  static void TakeGame(const Json& game);

  static void describe(Describe& t);
};

}  // namespace velmora
