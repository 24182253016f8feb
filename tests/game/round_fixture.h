/*
 * Gives tests of a round a signed-up player, a started game and short names for what a player does
 * in it. The constructor ends on a plain page that stands in for the game's own; from there a test
 * opens the categories, picks one, turns the card and answers. The round comes back to that page,
 * whose count of returns tells that it is over. minimise() and restart() interrupt this path, and
 * restart() finishes on a new plain page.
 */
#pragma once
#include "core/clock.h"
#include "engine/preferences.h"
#include "engine/scene_file.h"
#include "features/match/category_choice.h"
#include "features/match/round_screen.h"
#include "model/current_game_holder.h"
#include "support/game_fixture.h"
#include "ui/bars/navbar.h"
#include "ui/bars/tab_bar.h"
#include "ui/loading.h"
#include "ui/scene_navigator.h"
#include "ui/theme_colors.h"

namespace velmora {

// In the place of the game's own page, from which rounds are opened and to which they return.
struct PlainGamePage : Component {
  int returns = 0;
  void opened() {
    // The jumpKey is the one that openCategories() gives to BackTo(), so leaving the categories
    // ends on this page too.
    SceneNavigator::OpenSubState(this, {.jumpKey = "GameSceneController",
                                        .onBackAction = {this, [](PlainGamePage& p) { ++p.returns; }}});
  }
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
  // The index is read anew at each call, so this follows the game from one round to the next. at()
  // throws if there is no such round.
  RoundModel& round() const { return *game().rounds.at(game().currentRoundIndex); }
  RoundQuestion& question(size_t index) const { return round().questions.at(index); }

  void openGamePage() {
    Node& pages = *Stage::get().find("Pages");
    Node& made = pages.add("Plain Game Page");
    made.setAnchors({0, 0}, {1, 1});
    made.setSizeDelta({0, 0});
    page = &made.add<PlainGamePage>();
    page->opened();
    // These bars belong to the main screen and would otherwise remain visible over the page.
    Stage::get().find<Navbar>(true)->HideBothNavbars();
    Stage::get().find<TabBar>(true)->HideTabBar();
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
  Page& openPage(const std::string& name) {
    auto made = SceneFile::make(name);
    // The page joins the tree while it is inactive and is then given to OpenFrozenState(). It has
    // no content yet: the caller must call Setup() on what is returned.
    made->setActive(false);
    return *SceneNavigator::OpenFrozenState(
        Stage::get().find("Pages")->add(std::move(made)).template need<Page>());
  }

  void openCategories() {
    openPage<CategorySceneController>("category_choice")
        .Setup([this] { openRound(); }, [] { SceneNavigator::BackTo("GameSceneController"); });
    player.settle();
  }
  void openRound() { openPage<RoundController>("round").Setup(); }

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

  QuestionChoicesPanel& panel() const { return *Stage::get().find<QuestionChoicesPanel>(); }
  // The clock shows only a share of the time, so a bar filled by half in a question of 20 seconds
  // means 10 seconds.
  float timeLeft(size_t index) const {
    return panel().timer->timerFill->fill() * static_cast<float>(question(index).time);
  }
  std::string choice(int number) const { return "Choice " + std::to_string(number); }
  int right(size_t index) const { return question(index).correctAnswer; }
  // Goes on from the right choice and wraps after 4: if 3 is right, 1 to 3 for which give 4, 1 and
  // 2. A value of 4 would lead back to the right one.
  int wrong(size_t index, int which = 1) const { return (right(index) - 1 + which) % 4 + 1; }
  void answer(int number) { player.tap(choice(number)); }
  void goOn() {
    player.see("Continue");
    player.step(0.5);
    player.tap("Continue");
  }
  // The round's last question is answered; it is sent, or was to be.
  void finishRound() {
    goOn();
    // Needs a page to which nothing has returned yet; the count starts at 0 with each
    // openGamePage().
    player.stepUntil([&] { return page->returns > 0; }, "the page of the game");
    player.settle();
  }

  void minimise(double seconds) {
    Stage::get().pause(true);
    // The clock moves while the stage is paused and no step is made, so the game learns of the
    // lost time only when it resumes.
    Clock::advance(seconds);
    Stage::get().pause(false);
    player.step();
  }
  // The program ends, and the player opens the game again.
  void restart(bool crash = false) {
    // Only the id is carried over the restart; it names the stored mark and finds the game again
    // for the new session.
    const int64_t id = game().id;
    close();
    // Has to happen between close() and open(), after the mark was written and before the new
    // session can read it.
    if (crash) Preferences::remove("isRoundSuspended" + std::to_string(id));  // only a proper end writes it
    open();
    seeMainScreen();
    bool fetched = false;
    me().GetGameById(id)->GameFetch([&fetched] { fetched = true; }, {});
    player.stepUntil([&] { return fetched; }, "the game");
    openGamePage();
  }
};

}  // namespace velmora
