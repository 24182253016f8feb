/*
 * Walks through the menu of rankings by tapping what a player would tap, with the Record tab
 * switched to statistics. A test sets the flags and the level, calls open(), goes to the tab and
 * then compares what is seen; onMenu() is the common check that the menu and its tab bar are back.
 */
#include "features/ranking/statistics.h"

#include "config/server_flags.h"
#include "support/main_fixture.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

// The menu of rankings behind its tab, in editions without record mode. No server answers.
struct StatisticsTab : MainScreen {
  // Runs while the fixture is built, so the switch is on before a test calls open(), and the
  // former value waits here for the destructor.
  const bool before = std::exchange(AppConstants::recordTabShowsStatistics, true);

  ~StatisticsTab() override {
    AppConstants::recordTabShowsStatistics = before;
    ServerFlags::clanActive = true;
  }
  void tap(const char* what) {
    player.tap(what);
    player.settle();
  }
  bool onMenu() const {
    return player.sees("Level Ranking") && player.sees("Home") && !player.sees("NavBarCanvas") &&
           TabBar::Find()->GetCurrentType() == MainTab::Record;
  }
  // True needs both the message with this level and a return to the menu after OK. A ranking that
  // opens gives false and is left open.
  bool refuses(const char* ranking, int level) {
    tap(ranking);
    const bool told =
        player.sees(Localization::GetText("Need_Level_For_Join", {{"$$level", std::to_string(level)}}));
    if (told) tap("OK");
    return told && onMenu();
  }
};

}  // namespace

TEST_F(StatisticsTab, KeepsItsTabsOnTheWayBackFromARanking) {
  open();
  tap("Record");
  EXPECT_TRUE(onMenu() && !player.sees("Back Button"));
  for (int i = 0; i < 2; ++i) {
    tap("Level Ranking");
    EXPECT_FALSE(player.sees("Home"));
    tap("OK");
    // The level changes while the ranking covers the menu, to 13 and then 14, so a menu that kept
    // its old text would fail below.
    me.level = 13 + i;
    player.back();
    player.settle();
    EXPECT_TRUE(onMenu() && player.sees(std::to_string(me.level)));
  }
  tap("Home");
  EXPECT_TRUE(player.sees("New Game"));
}

TEST_F(StatisticsTab, OpensSomeRankingsAtALevel) {
  ServerFlags::tournamentRequiredLevel = 8;
  ServerFlags::clanRequiredLevel = 6;
  ServerFlags::clanActive = false;
  me.level = 5;
  open();
  tap("Record");
  EXPECT_FALSE(player.sees("Clan Ranking")) << "while there are no clans";
  EXPECT_TRUE(refuses("Tournament Ranking", 8));

  ServerFlags::clanActive = true;
  open();
  tap("Record");
  EXPECT_TRUE(refuses("Clan Ranking", 6));
  // The required level itself is enough: 5 is refused where 6 is asked, 6 is not.
  me.level = 6;
  EXPECT_FALSE(refuses("Clan Ranking", 6));
}
