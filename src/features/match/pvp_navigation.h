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

  // From any page of the main scene: back to the main screen, and on to the game that CurrentGameHolder has.
  static void OpenFromMain();

  static void describe(Describe& t);
};

}  // namespace velmora
