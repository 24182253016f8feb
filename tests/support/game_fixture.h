#pragma once
#include <gtest/gtest.h>

#include "app/start.h"
#include "engine/player.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "net/token_store.h"
#include "storage/game_db.h"
#include "support/local_server.h"
#include "support/player_client.h"
#include "ui/scene_navigator.h"

namespace velmora {

// The whole game on a device of its own, with somebody before it and the real server behind it. The clock is held, so
// that waiting costs nothing. Other people play by PlayerClient:
//
//   TEST_F(Game, ...) {
//     signUp();                           a new guest stands on the main screen
//     player.tap("Play");
//     PlayerClient friend_(server.settings());
//     friend_.signUp();
//   }
//
// A test fails when any callback of the game has failed meanwhile.
struct Game : testing::Test {
  LocalServer server;
  TemporaryFolder home;
  Player player{0.5f};

  explicit Game(const std::string& language = "ar") : server(language) { Files::setHome(home.path()); }
  ~Game() override {
    close();
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    Files::setHome("");
  }

  void open() { startGame(server.settings()); }
  // As when the player swipes the game away; what the device keeps stays.
  void close() {
    Stage::get().quit();
    MessagePipe::DestroyMessagePipe();
    Tweens::killAll();
    Stage::get().destroyEverything();
    Stage::get().pause(false);
    SceneNavigator::ClearStack();
    SceneNavigator::SetSearchingOpponent(false);
    LocalPlayer::ResetInstance();
    Network::SetJwtToken("", "");
    player.settle();
    GameDB::GetInstance().CloseDb();
  }

  void seeMainScreen() {
    player.stepUntil([] { return Stage::get().sceneName() == SceneNavigator::MainSceneName; }, "the main scene");
    player.settle();
  }
  void signUp() {
    open();
    player.see("Play_As_Guest");
    player.settle();
    player.tap("Play_As_Guest");
    seeMainScreen();
  }
  LocalPlayer& me() const { return LocalPlayer::GetInstance(); }
  void picture(const std::string& name) { player.picture(std::string(BUILD_DIR "/pictures/") + name + ".png"); }
};

}  // namespace velmora
