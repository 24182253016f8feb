// The real main screen of a player with 50 games: what drawing it costs, and what it holds.
#include <cstring>

#include "app/floors.h"
#include "app/main_scene.h"
#include "config/app_constants.h"
#include "core/files.h"
#include "core/settings.h"
#include "draw_all.h"
#include "engine/controls/scroll_view.h"
#include "engine/resources.h"
#include "engine/stage.h"
#include "full_copy.h"
#include "measure.h"
#include "model/local_player.h"
#include "ui/scene_navigator.h"
#include "ui/tutorial_progress_file.h"

using namespace velmora;

namespace {

// Gives the local player 50 games, opens the main scene on them and lets it run for 60 frames
// before the first draw. Then it prints either the cost of a full draw against one copy of a whole
// screen or, with the word "holding", the peak memory after the list has been scrolled with the
// finished games loaded. The games take the five states in turn, ten of each, and updatedAt falls
// by 5000 from one to the next, so they have an order in time.
void giveGames(LocalPlayer& player) {
  player.id = 1;
  player.username = "سلمى";
  player.level = 12;
  constexpr GameState kStates[] = {GameState::CAN_PLAY_FIRST, GameState::WAITING_FOR_OPPONENT_PLAYER,
                                   GameState::FINISHED, GameState::CAN_PLAY_SECOND,
                                   GameState::OPPONENT_EXPIRED};
  for (int i = 0; i < 50; ++i) {
    auto game = std::make_shared<AbstractGame>(Json());
    game->id = 1000 + i;
    game->state = kStates[i % 5];
    game->updatedAt = 1'700'000'000 - i * 5000;
    game->myScore = i % 19;
    game->opponent.id = 100 + i;
    game->opponent.username = "منافس " + std::to_string(i);
    game->opponent.level = i;
    *game->opponent.avatar = {61 + i % 6, i % 3 ? 1 : 194 + i % 40, 67 + i % 32, 1 + i, 100 + i};
    player.AddGame(game);
  }
}

void frame() {
  Stage::get().frame(1.0f / 60);
  Stage::get().endFrame();
}

}  // namespace

int main(int count, char** words) {
  const auto home = std::filesystem::temp_directory_path() / "velmora-bench";
  std::filesystem::remove_all(home);
  Files::setHome(home);
  Settings::use(Settings::fresh());
  connectFloors();
  TutorialProgressFile::SetAll(true);
  giveGames(LocalPlayer::GetInstance());

  auto window = Window::offScreen(1);
  auto draw = [&] { bench::drawAll(*window); };
  SceneNavigator::OpenScene(SceneNavigator::MainSceneName);
  for (int i = 0; i < 60; ++i) frame();
  draw();

  if (count > 1 && !std::strcmp(words[1], "holding")) {
    // With the finished ones, down to the last game.
    Stage::get().find<MainScene>()->LoadAllFinishedGames();
    for (int i = 0; i < 60; ++i) frame();
    auto* list = Stage::get().root().inChildren<ScrollView>();
    for (float at = 0; at < list->range(); at += 300) {
      list->setOffset(at);
      frame();
      draw();
    }
    // The peak never falls again, so what the scrolling needed on its way counts even if it has
    // been let go since.
    bench::print("memory.main", bench::peakMegabytes(), "MB");
  } else {
    // Made in this branch alone: its surfaces of 1080 x 1920 x 4 bytes, about 8 MB each, would
    // otherwise raise the memory figure.
    bench::FullCopy copy;
    bench::print("frame.main", bench::ratio(60, draw, [&] { copy.draw(); }), "ratio");
  }
  std::filesystem::remove_all(home);
  std::fflush(stdout);
  std::_Exit(0);  // the threads of requests need not end first
}
