#include "main_fixture.h"

namespace velmora {
namespace {

TEST_F(MainScreen, ListsGamesByWhoseTurnItIs) {
  add(GameState::CAN_PLAY_FIRST, "أحمد", 3, 5, 500);
  add(GameState::CAN_PLAY_SECOND, "Layla", 9, 7, 90000);
  add(GameState::WAITING_FOR_OPPONENT_PLAYER, "عبد الرحمن", 12, 10, 3661);
  add(GameState::WAITING_FOR_ACCEPTION, "محمد", 0, 0, 59);
  add(GameState::FINISHED, "نور الهدى", 14, 9, 200000);
  add(GameState::OPPONENT_EXPIRED, "يوسف", 2, 9, 200000);
  add(GameState::GIVE_UP, "Sara", 2, 9, 200000);
  add(GameState::FINISHED, "مريم", 10, 10, 200000);
  add(GameState::FINISHED, "هند", 3, 10, 200000);
  add(GameState::FINISHED, "خالد", 3, 10, 200000);
  open();
  picture("games");
  player.scrollTo("More Games");
  picture("games-finished");
}

TEST_F(MainScreen, ShowsANewPlayerWhatToDo) {
  me.guest = true;
  open();
  picture("new");
}

TEST_F(MainScreen, CelebratesANewLevel) {
  MainScene& scene = open();
  MessagePipe::ChangeLevelHandler(Json::object({{"change_level", true}, {"level", 13}, {"max_xp", 500}, {"reward_coin", 50}}));
  player.step(0.5);
  picture("level-up");
  player.back();
  player.step(0.5);
  EXPECT_FALSE(player.sees("Level Up"));
  scene.rateUsPopup->ParseRateUsPopupData();
  scene.rateUsPopup->ShowRateUsPopup();
  player.step(0.5);
  picture("rate-1");
  player.tap("RateUp_ItsGood");
  player.step(0.5);
  picture("rate-2");
}

}  // namespace
}  // namespace velmora
