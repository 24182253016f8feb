#pragma once
#include "core/localization.h"
#include "engine/label.h"
#include "engine/scene_file.h"
#include "features/match/category_choice.h"
#include "features/match/round_screen.h"
#include "model/current_game_holder.h"
#include "support/game_fixture.h"
#include "ui/scene_navigator.h"

namespace velmora {

// In the place of the game's own page, from which rounds are opened and to which they return.
struct PlainGamePage : Component {
  int returns = 0;
  void opened() { SceneNavigator::OpenSubState(this, {.jumpKey = "GameSceneController",
                                                      .onBackAction = {this, [](PlainGamePage& p) { ++p.returns; }}}); }
};

// A new player in a new game, whose first round is theirs to open.
struct RoundTest : Game {
  PlainGamePage* page = nullptr;

  RoundTest() {
    server.opponents(true);
    signUp();
    startGame();
  }

  PvpGame& game() const { return *CurrentGameHolder::Game; }
  RoundModel& round() const { return *game().rounds.at(game().currentRoundIndex); }
  RoundQuestion& question(size_t index) const { return round().questions.at(index); }

  void openGamePage() {
    Node& pages = *Stage::get().find("Pages");
    Node& made = pages.add("Plain Game Page");
    made.setAnchors({0, 0}, {1, 1});
    made.setSizeDelta({0, 0});
    page = &made.add<PlainGamePage>();
    page->opened();
    player.settle();
  }
  void startGame() {
    bool started = false;
    me().StartRandomGame(
        [&started](const Json& reply) {
          auto game = std::make_shared<PvpGame>(reply["data"]["game"]);
          LocalPlayer::GetInstance().AddGame(game);
          CurrentGameHolder::Game = game;
          game->LoadFromGameDB();
          started = true;
        },
        {}, false);
    player.stepUntil([&] { return started; }, "a new game");
    openGamePage();
  }
  template <class Page>
  Page& open(const std::string& name) {
    auto made = SceneFile::make(name);
    made->setActive(false);
    return *SceneNavigator::OpenFrozenState(made_(std::move(made)).template need<Page>());
  }
  Node& made_(std::unique_ptr<Node> made) { return Stage::get().find("Pages")->add(std::move(made)); }

  void openCategories() {
    open<CategorySceneController>("category_choice")
        .Setup([this] { openRound(); }, [] { SceneNavigator::BackTo("GameSceneController"); });
    player.settle();
  }
  void openRound() { open<RoundController>("round").Setup(); }

  // To the first question, with its clock running.
  void chooseAndTurnCard() {
    openCategories();
    player.tap("Category 1");
    player.see("Tap_To_See_Question");
    player.step(0.5);
    turnCard();
  }
  void turnCard() {
    player.tap("Question Card");
    player.see("Choice 1");
    player.step(0.5);
  }

  std::string choice(int number) const { return "Choice " + std::to_string(number); }
  int right(size_t index) const { return question(index).correctAnswer; }
  int wrong(size_t index) const { return right(index) % 4 + 1; }
  void answer(int number) { player.tap(choice(number)); }
  void goOn() {
    player.see("Continue");
    player.step(0.5);
    player.tap("Continue");
  }
  bool backOnGamePage() const { return page->returns > 0; }
};

}  // namespace velmora
