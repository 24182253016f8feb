/*
 * Plays at random and checks that the game never ends up with an error, an endless loading screen
 * or nothing to tap. A round is one rush: trouble is set off behind the screen, 25 random acts
 * follow, and then the game must settle with a button in reach. The fixture keeps the acts in
 * `done`, whose last entries go into the failure messages. rushThrough prepares a player of a
 * given level and leads back to the same mode before each rush; the first test goes without it and
 * stays with a new player.
 */
#include <algorithm>

#include "engine/controls/button.h"
#include "engine/controls/input_field.h"
#include "engine/graphic.h"
#include "platform/links.h"
#include "platform/system_window.h"
#include "random_numbers.h"
#include "support/game_fixture.h"
#include "ui/loading.h"
#include "ui/tutorial_progress_file.h"

namespace velmora {
namespace {

// Somebody who touches whatever there is, without looking and without waiting.
struct RestlessPlayer : Game {
  std::mt19937 random = randomNumbers();
  std::vector<std::string> done;
  int64_t id = 0;    // also while the game starts anew
  double pause = 0;  // in seconds, after each rush
  // Links report success without opening anything while the test runs. The former opener is kept
  // here for the destructor to put back.
  std::function<bool(const std::string&)> opener =
      std::exchange(Links::opener, [](const std::string&) { return true; });

  ~RestlessPlayer() override { Links::opener = opener; }

  // The limit must be at least 1, since 0 - 1 would wrap around to the largest size_t.
  size_t below(size_t limit) { return std::uniform_int_distribution<size_t>(0, limit - 1)(random); }
  Vec2 anywhere() { return {static_cast<float>(below(1080)), static_cast<float>(below(1920))}; }

  std::vector<Node*> buttons() {
    std::vector<Node*> all;
    for (auto* button : Stage::get().root().allInChildren<Button>(false)) {
      const Rect place = button->node().screenRect();
      const Vec2 middle{place.x + place.width / 2, place.y + place.height / 2};
      Graphic* hit = Scenery::hit(middle);
      // Only what a finger could reach counts: a button is left out when something outside it
      // covers its middle, such as a window on top.
      if (hit && hit->node().within(button->node())) all.push_back(&button->node());
    }
    return all;
  }
  void act() {
    // Out of 20 draws, 0 goes back, 1 drags, 2 to 16 tap a button and 17 to 19 tap anywhere. That
    // makes three taps in four aim at a button; without any button in reach those also go
    // anywhere.
    const size_t way = below(20);
    if (way == 0) {
      done.push_back("back");
      player.back();
    } else if (way == 1) {
      done.push_back("drag");
      player.drag(anywhere(), anywhere());
    } else if (const auto all = buttons(); way < 17 && !all.empty()) {
      Node& button = *all[below(all.size())];
      // Name and page are noted before the tap, which may change the page or remove the button.
      done.push_back(button.name + " on " + SceneNavigator::GetCurrentStateName());
      player.tap(button);
    } else {
      done.push_back("tap");
      player.tapAt(anywhere());
      // A blind tap may have landed in an input field, which then gets letters, a space and a
      // digit.
      if (dynamic_cast<InputField*>(Input::focused())) Input::type("سلمى 1");
    }
    if (below(40) == 0) {  // long enough for a new start, whatever is under way
      done.push_back("absence");
      leaveFor(95);
    }
    // Zero stands twice, so two acts in five are followed by the next one without any time in
    // between.
    const double pauses[] = {0, 0, 0.05, 0.3, 2};
    player.step(pauses[below(std::size(pauses))]);
  }
  std::string history() {
    std::string all;
    // Starts at the last 25 entries. The minimum keeps a shorter history from wrapping below zero:
    // with 7 entries it starts at 7 - 7 = 0.
    for (size_t i = done.size() - std::min<size_t>(done.size(), 25); i < done.size(); ++i)
      all += done[i] + "\n";
    return all;
  }

  // What may go wrong behind the screen.
  void trouble() {
    // Built anew at each call because two paths contain the id, which therefore has to be set
    // before the first rush.
    const std::string paths[] = {"/game/fetch",
                                 "/game/random",
                                 "/question/submit",
                                 "/question/report",
                                 "/game/setcategory",
                                 "/player/load",
                                 "/player/search",
                                 "/game/invite",
                                 "/game/giveup",
                                 "/player/newfriend",
                                 "/player/statistics",
                                 "/player/profile/edit",
                                 "/tournament/attend",
                                 "/tournament/fetch",
                                 "/tournament/play",
                                 "/tournament/submit",
                                 "/tournament/giveup",
                                 "/record/game/submit",
                                 "/record/game/survive",
                                 "/record/hint/answer_skip",
                                 "/record/hint/delete_wrong",
                                 "/record/category_game/list",
                                 "/player/rank/record",
                                 "/player/rank/players",
                                 "/friends/stats",
                                 "/v2/payments/get_store",
                                 "/v2/payments/init",
                                 "/v2/payments/verify",
                                 "/store/gift/use",
                                 "/store/buy/game/unlimited",
                                 "/avatar/buy",
                                 "/player/avatar",
                                 "/advertise/coin",
                                 "/advertise/video",
                                 "/users/" + std::to_string(id) + "/lucky_spin",
                                 "/users/" + std::to_string(id) + "/lucky_spin/prize",
                                 "/clan/load",
                                 "/clan/fetch",
                                 "/clan/statistics",
                                 "/clan/join/request",
                                 "/clan/leave",
                                 "/clan/new",
                                 "/clan/edit",
                                 "/clan/donate",
                                 "/clan/game/random",
                                 "/clan/game/fetch",
                                 "/clan/game/play",
                                 "/clan/game/submit",
                                 "/clan/game/claim"};
    const std::string path = paths[below(std::size(paths))];
    server.refuse("");
    const char* what[] = {"refused", "lost request", "lost reply", "tokens", "level", "expired"};
    const size_t way = below(std::size(what));
    // The path is noted for all six kinds, but only the first three make use of it.
    done.push_back(std::string("-- ") + what[way] + " " + path);
    if (way == 0) server.refuse(path);
    if (way == 1) server.loseRequest(path);
    if (way == 2) server.loseReply(path);
    if (way == 3) server.endTokens();
    if (way == 4) server.almostNextLevel(id);
    // Without a game there is nothing to expire, and below(0) must not be called.
    if (way == 5 && !me().games.empty()) server.expireGame(me().games[below(me().games.size())]->id);
  }

  void rush() {
    trouble();
    for (int i = 0; i < 25; ++i) {
      act();
      const auto errors = player.errors();
      // Checked after each act, so the last line of the history is the act that brought the error.
      ASSERT_TRUE(errors.empty()) << errors[0] << "\nafter\n" << history();
    }
    player.settle();
    if (Stage::get().find<SystemWindow>()) return;  // an advert, for instance, takes its time
    ASSERT_FALSE(Loading::IsActive()) << history();
    // This is the middle of the 1080 by 1920 screen.
    if (buttons().empty()) player.tapAt({540, 960});  // what explains a first step goes at any touch
    player.settle();
    if (buttons().empty()) {  // a clock has just run out, and its result is on the way
      player.step(2);
      player.settle();
    }
    // By now the explanation has been touched away and a late result has had two more seconds, so
    // a screen without buttons means the player is stuck.
    ASSERT_FALSE(buttons().empty()) << history();
  }
  bool offers(const char* way) {  // by a button's name, or its text
    const Node* shown = player.look(way);
    // What was found may be a label inside a button, so it is enough that it lies within one that
    // can be reached.
    return shown &&
           std::ranges::any_of(buttons(), [&](const Node* button) { return shown->within(*button); });
  }
  // A mode that opens at that level, led back to by those buttons.
  void rushThrough(
      int level, std::initializer_list<const char*> ways, const std::function<void()>& prepare = [] {}) {
    signUp();
    // Kept before `prepare` runs, since the preparation for clan games needs the id.
    id = me().id;
    // Level and coins change on the server behind the running game, which is closed and opened
    // again below to start from them.
    server.setPlayer(id, "level", level);
    server.setPlayer(id, "coins", 5000);
    prepare();
    TutorialProgressFile::SetAll(true);
    close();
    open();
    seeMainScreen();
    // From here on replies take a moment, so that acts can fall between a request and its answer.
    server.answerAfter(0.01);
    for (int round = 0; round < 24 && !HasFatalFailure(); ++round) {
      server.setPlayer(id, "hearts", 5);
      // Buttons that aren't offered are skipped, so one list serves wherever the last rush has
      // ended: it can first close a window and then go on to the page.
      for (const char* way : ways)
        if (offers(way)) press(way);
      rush();
      if (pause > 0) pass(pause);
    }
  }
};

TEST_F(RestlessPlayer, NeverGetsStuck) {
  signUp();
  id = me().id;
  // The tutorial isn't marked as done here, so the first steps themselves are under test.
  server.answerAfter(0.01);
  for (int round = 0; round < 24 && !HasFatalFailure(); ++round) rush();
}

TEST_F(RestlessPlayer, NeverGetsStuckInRecordMode) { rushThrough(5, {"Record", "Start Record"}); }

TEST_F(RestlessPlayer, NeverGetsStuckInTournaments) {
  rushThrough(8, {"Tournament Game", "Star League", "Join", "Play"});
}

TEST_F(RestlessPlayer, NeverGetsStuckInTheShop) { rushThrough(8, {"Shop", "Second Tab"}); }

TEST_F(RestlessPlayer, NeverGetsStuckAmongFreeCoins) {
  rushThrough(8, {"Free Coins", "Lucky Wheel", "Spin"});
}

TEST_F(RestlessPlayer, NeverGetsStuckInRankings) { rushThrough(8, {"Statistics", "Level Ranking"}); }

// Through riddle nights, their cards and a quiz week, from before they begin until they are over.
TEST_F(RestlessPlayer, NeverGetsStuckInNews) {
  waitForNews();
  // Over 24 rounds this makes 192 hours, or eight days.
  pause = 8 * 3600;
  rushThrough(8, {"Inbox", "Follow Card", "OK", "Special Event", "OK", "Quiz Pass", "OK"});
}

TEST_F(RestlessPlayer, NeverGetsStuckInClans) { rushThrough(8, {"Clan", "Clan Profile", "Join Clan"}); }

// Several of them, with their ends and prizes.
TEST_F(RestlessPlayer, NeverGetsStuckInGamesOfClans) {
  // Over 24 rounds this makes 120 hours, or five days.
  pause = 5 * 3600;
  rushThrough(8, {"Home", "Claim", "Clan", "Clan Game", "Yes", "Play Round"},
              [this] { server.readyClan(id); });
}

}  // namespace
}  // namespace velmora
