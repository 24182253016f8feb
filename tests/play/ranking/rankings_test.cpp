/*
 * Opens the rankings by score, level, week, writers and tournament from the main screen and from
 * their menu, and checks that the player's own row is in view without scrolling. Values such as
 * level and points are set on the server; a restart brings the level to the client. The tests
 * follow the way back step by step, because a ranking hides the navigation bar that the main
 * screen must show again. The last test lets a week end while its ranking is open.
 */
#include "core/utils.h"
#include "features/ranking/rank_list.h"
#include "support/customer.h"

using namespace velmora;

namespace {

// Where a player stands, and how to get there.
struct Rankings : Customer, testing::WithParamInterface<const char*> {
  Rankings() : Customer(GetParam()) {}

  void look(const std::string& name) { picture(std::string("rankings/") + GetParam() + "_" + name); }
  // Searches the rows that exist at this moment, by name. Null therefore also serves as the sign
  // that no ranking is on the screen.
  const RankCell* ownRow() const {
    for (const auto* row : Stage::get().root().allInChildren<RankCell>(false))
      if (row->username->text() == me().username) return row;
    return nullptr;
  }
  // The own row is on the screen, whole, without a touch.
  void findMyself(const std::string& where) {
    const auto* row = ownRow();
    // A failed ASSERT leaves this helper only; the test that called it goes on. `where` tells
    // which ranking it was.
    ASSERT_TRUE(row) << where;
    const Rect seen = row->node().screenRect();
    EXPECT_TRUE(seen.y >= 272 && seen.bottom() <= 1921) << where << " at " << seen.y;
  }
  bool onMainScreen() const {
    return player.sees("New Game") && player.sees("NavBarCanvas") && player.sees("Home");
  }
  bool onMenu() const {
    return player.sees("Level Ranking") && !player.sees("Home") && !player.sees("NavBarCanvas");
  }
};

}  // namespace

TEST_P(Rankings, ShowANewcomerWhereTheyStand) {
  press("Weekly Ranks");
  EXPECT_TRUE(onMenu()) << "with record mode all rankings lie behind it";
  press("Weekly Ranking");
  look("week");
  findMyself("this week");
  EXPECT_FALSE(player.sees("Home") || player.sees("NavBarCanvas"));
  press("Info Button");
  look("rules");
  leave();
  press("Top_Players");
  look("week_best");
  EXPECT_TRUE(player.sees("Medal"));
  leave();
  leave();
  EXPECT_TRUE(onMainScreen());

  // The refused list stays without rows. "Around_Me" asks the server again, so the row is there
  // without leaving the page.
  refuse("/player/rank/players", [&] { press("Score Ranks"); });
  EXPECT_FALSE(ownRow());
  press("Around_Me");
  findMyself("by score, once the server answers");
  leave();
  EXPECT_TRUE(onMainScreen());

  press("Statistics");
  look("menu");
  EXPECT_TRUE(onMenu());
  for (const char* ranking : {"Score Ranking", "Level Ranking", "Weekly Ranking", "Writers' Ranking"}) {
    press(ranking);
    findMyself(ranking);
    leave();
    EXPECT_TRUE(onMenu()) << ranking;
  }
  // For a newcomer this shows a message instead of a ranking, and "OK" leads back to the menu.
  press("Tournament Ranking");
  look("locked");
  EXPECT_FALSE(ownRow());
  press("OK");
  leave();
  EXPECT_TRUE(onMainScreen());
}

TEST_P(Rankings, ShowLeadersAndAllOthersWhereTheyStand) {
  for (const int level : {12, 500}) {
    server.setPlayer(me().id, "level", level);
    // The level was changed on the server alone, and the client learns of it by starting again.
    restart();
    press("Statistics");
    press("Level Ranking");
    findMyself("level " + std::to_string(level));
    EXPECT_EQ(ownRow()->score->text(), std::to_string(level));
    look("level_" + std::to_string(level));
    leave();
  }
  press("Tournament Ranking");
  findMyself("tournaments");
  leave();

  press("Writers' Ranking");
  press("Top_Players");
  look("writers");
  // The first row is kept and tapped again further down. That works because popup and profile lie
  // over the ranking and don't replace it.
  const auto* best = Stage::get().root().allInChildren<RankCell>(false).front();
  const std::string name = best->username->text();
  player.tap(best->rowButton->node());
  player.settle();
  look("popup");
  // Measured while the popup is open, since the taps below must hit this place after it has
  // closed. The first tap opens the popup again, and the second, 0.2 seconds later, lands where
  // its button appears. It must not send a challenge.
  const Rect challenge = player.find("Game_Request").screenRect();
  leave();
  for (int taps = 0; taps < 2; ++taps) {  // on the name that lies where that button comes
    player.tapAt({challenge.x + challenge.width / 2, challenge.y + challenge.height / 2});
    player.step(0.2);
  }
  player.settle();
  EXPECT_TRUE(player.sees("See_Profile")) << "nobody has been challenged";
  leave();
  player.tap(best->rowButton->node());
  player.settle();
  press("See_Profile");
  look("profile");
  EXPECT_TRUE(player.sees(name) && !ownRow());
  leave();
  EXPECT_TRUE(player.sees(name)) << "the ranking is still there";
  leave();
  press("Me");
  look("own_profile");
  EXPECT_FALSE(onMenu());
  leave();
  EXPECT_TRUE(onMenu());
  leave();
  EXPECT_TRUE(onMainScreen());
}

TEST_F(Customer, SeesTheWeekEndAndGetsItsCoins) {
  const int before = coins();
  server.setPlayer(me().id, "points", 9999);
  press("Statistics");
  press("Weekly Ranking");
  EXPECT_TRUE(player.sees("9999"));
  const auto left =
      static_cast<double>(Utils::SecondsUntil(Stage::get().find<RankListController>()->rankList().endTime));
  // The server goes 600 seconds further than the client: with 1000 seconds left, it moves by 1600
  // and the client's clock by 1000. When the client sees the end, the week is surely over for the
  // server too.
  server.letPass(left + 600);  // its clock has stood still while the player looked around
  Clock::advance(left);
  player.step(4);
  player.settle();
  EXPECT_FALSE(player.sees("9999"));
  leave();
  leave();
  EXPECT_EQ(coins(), before + 500);
}

INSTANTIATE_TEST_SUITE_P(Languages, Rankings, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });
