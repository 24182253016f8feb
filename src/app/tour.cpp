/*
 * Plays the game as a person would, from the start through a whole match to the list of games, and
 * saves a numbered picture at each stop. The steps in take() have a fixed order, as each relies on
 * the screen that the one before has left. The result is true when the Player has gathered no
 * errors by the end.
 */
#include "app/tour.h"

#include <cstdio>

#include "app/match_player.h"
#include "app/start.h"
#include "engine/player.h"
#include "engine/stage.h"
#include "model/games/current_game_holder.h"
#include "ui/scene_navigator.h"

namespace velmora {

namespace {

class Tour {
 public:
  explicit Tour(std::filesystem::path folder) : folder_(std::move(folder)) {}

  bool take() {
    signUp();
    player_.tap("New Game");
    player_.see("Board");
    match_.waitForTurn();
    picture("match");
    playFirstRound();
    while (CurrentGameHolder::Game->state != GameState::FINISHED) {
      match_.waitForTurn();
      // The match may be over by the end of the wait, and then there is no round left to play.
      if (CurrentGameHolder::Game->state != GameState::FINISHED) match_.playRound(2);
    }
    picture("result");
    player_.back();
    player_.settle();
    picture("games");
    return player_.errors().empty();
  }

 private:
  void signUp() {
    startGame();
    player_.step(2);
    picture("loading");
    player_.see("Play_As_Guest");
    player_.settle();
    picture("registration");
    player_.tap("Play_As_Guest");
    player_.stepUntil([] { return Stage::get().sceneName() == SceneNavigator::MainSceneName; },
                      "the main screen");
    player_.settle();
    picture("greeting");
    player_.back();
    player_.settle();
    picture("main_screen");
  }
  void playFirstRound() {
    match_.openRound();
    match_.turnCard();
    picture("question");
    match_.answer(true);
    player_.step(1);
    picture("right_answer");
    match_.goOn();
    // With the right answer above, this makes three answers in the round, the second of them
    // wrong.
    for (bool correctly : {false, true}) {
      match_.answer(correctly);
      match_.goOn();
    }
    player_.see("Board");
    player_.settle();
    picture("round_played");
  }
  void picture(const char* name) {
    // Counted up before use, so the first file is 1_loading.png.
    const auto file = folder_ / (std::to_string(++pictures_) + "_" + name + ".png");
    player_.picture(file);
    std::printf("%s\n", file.c_str());
  }

  std::filesystem::path folder_;
  Player player_{0.5f};
  // Built from player_, which therefore has to be declared above it: members are initialised in
  // the order of their declaration.
  MatchPlayer match_{player_};
  int pictures_ = 0;
};

}  // namespace

bool takeTour(const std::filesystem::path& folder) { return Tour(folder).take(); }

}  // namespace velmora
