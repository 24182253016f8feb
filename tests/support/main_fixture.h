/*
 * Puts up the main screen from fixed data, with no server behind it. The constructor points the
 * program at a temporary folder, holds the clock and fills the one LocalPlayer; a test then adds
 * games with add and shows the scene with open. Much of this state is global, so the destructor
 * has to clear it for the next test.
 */
#pragma once
#include <gtest/gtest.h>

#include "app/floors.h"
#include "app/main_scene.h"
#include "config/app_constants.h"
#include "core/clock.h"
#include "core/files.h"
#include "core/localization.h"
#include "core/settings.h"
#include "core/utils.h"
#include "engine/player.h"
#include "engine/preferences.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "engine/tween.h"
#include "model/local_player.h"
#include "net/message_pipe.h"
#include "storage/game_db.h"
#include "temporary_folder.h"
#include "ui/scene_navigator.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {

// The main screen of a player who is signed in, without a server.
struct MainScreen : testing::Test {
  // In seconds, as SetServerTime takes it; Clock::hold gets it times 1000, in milliseconds.
  static constexpr int64_t now = 1'700'000'000;
  TemporaryFolder home;
  Player player{0.5f};
  LocalPlayer& me = LocalPlayer::GetInstance();

  MainScreen() {
    Files::setHome(home.path());
    Settings::use(Settings::fresh());
    Clock::hold(now * 1000, "UTC");
    Utils::SetServerTime(now);
    connectFloors();
    // The tutorials, the referral popup and the rating request are settled beforehand, so that
    // none of them covers the screen.
    TutorialProgressFile::SetAll(true);
    Preferences::setInt("hasSeenReferralPopup", 1);
    AppConstants::rateUsDataPending = true;
    Preferences::setText("rateUsData", R"({"shouldShow": false})");
    me.id = 7;
    me.username = "سلمى";
    me.level = 12;
    me.score = 4250;
    me.weeklyRank = 87;
    me.currentXp = 120;
    me.maxXp = 300;
    me.coin->amount = 1250;
    wear(*me.avatar, 3);
  }
  // Errors are checked first, while the player still has its stage. Tweens end before the objects
  // they move, and the database is closed before the data folder is let go.
  ~MainScreen() override {
    EXPECT_EQ(player.errors(), std::vector<std::string>());
    Tweens::killAll();
    Stage::get().destroyEverything();
    player.step();
    SceneNavigator::ClearStack();
    MessagePipe::DestroyMessagePipe();
    GameDB::GetInstance().CloseDb();
    LocalPlayer::ResetInstance();
    Files::setHome("");
  }

  // Derives five parts from one number, so that people look different but the same in every run.
  // For 3 they are 64, 197, 70, 4 and 121. The second part is 1 unless the number divides by
  // three.
  static void wear(AvatarModel& avatar, int which) {
    avatar = {61 + which % 6, which % 3 ? 1 : 194 + which % 40, 67 + which % 32, 1 + which % 60,
              100 + which * 7 % 74};
  }

  AbstractGame& add(GameState state, const std::string& name, int mine = 0, int theirs = 0,
                    int64_t age = 600) {
    // Counted before the game is added, so the first one gets id 1001 and an opponent with id 101
    // and level 4. A greater age puts updatedAt further back.
    const auto number = static_cast<int>(me.games.size()) + 1;
    auto game = std::make_shared<AbstractGame>(Json());
    game->id = 1000 + number;
    game->state = state;
    game->updatedAt = now - age;
    game->myScore = mine;
    game->opponent.id = 100 + number;
    game->opponent.username = name;
    game->opponent.level = 3 + number;
    game->opponent.score = theirs;
    wear(*game->opponent.avatar, number);
    me.AddGame(game);
    return *game;
  }

  MainScene& open() {
    // The scene is loaded straight from the stage, so the navigator's stack is written by hand to
    // agree with it.
    SceneNavigator::navigationStack = {{.sceneName = SceneNavigator::MainSceneName}};
    Stage::get().load(SceneNavigator::MainSceneName);
    player.step(0.7);
    return *Stage::get().find<MainScene>();
  }
  void picture(const std::string& name) { player.picture(BUILD_DIR "/pictures/main/" + name + ".png"); }
};

}  // namespace velmora
