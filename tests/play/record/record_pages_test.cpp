/*
 * Plays the pages around a record game as a player would: the locked tab, records after a game,
 * categories, the way to the shop and the clan ranking. Most steps change something on the server,
 * let the client load it, and read the outcome from the screen or from the cells themselves. The
 * client keeps what it loaded last, so a change on the server shows only after a restart or a
 * reload. Each test starts with its own fixture and runs once per language.
 */
#include "features/profile/profile_stats.h"
#include "features/ranking/record_rank_view.h"
#include "features/record/record_category.h"
#include "features/record/record_main_page.h"
#include "support/customer.h"
#include "ui/deep_link_manager.h"

using namespace velmora;

namespace {

// Around the games of record mode: what a player sees before and after them.
struct RecordTab : Customer, testing::WithParamInterface<const char*> {
  RecordTab() : Customer(GetParam()) {}

  // The language is part of the name, as in "record/ar_tab", so the runs don't overwrite each
  // other's pictures.
  void look(const std::string& name) { picture(std::string("record/") + GetParam() + "_" + name); }
  // Restarts because the level is changed on the server alone. Whatever else a test sets there
  // beforehand, such as hearts or a clan, is loaded by the same restart.
  void reachLevel(int level) {
    server.setPlayer(me().id, "level", level);
    restart();
    press("Record");
  }
  RecordMainPage& mainPage() { return *Stage::get().find<RecordMainPage>(); }
  // Counts cells from 0 in the order they are found and checks no bounds, so the category page
  // must be open and hold that many. Tests ask again after each game instead of keeping a cell.
  RecordCategoryCell& category(int which) {
    return *Stage::get().find<RecordCategory>()->cellParent->allInChildren<RecordCategoryCell>(
        false)[static_cast<size_t>(which)];
  }
  void enterZone() {
    player.see("Enter Zone");
    player.step(0.3);
    player.tap("Enter Zone");
    player.see("Choice 1");
    player.step(0.5);
  }
  // Answers so many questions, then errs until the game is over.
  void play(int right) {
    enterZone();
    while (!player.sees("Try Again")) {
      const int correct = server.rightChoice(me().id);
      // Choices are numbered 1 to 4, and correct % 4 + 1 is the next one round, so never the right
      // one: 2 gives 3, and 4 gives 1. With play(3) the count passes the test at 3, 2 and 1, and
      // every later answer is wrong.
      player.tap("Choice " + std::to_string(right-- > 0 ? correct : correct % 4 + 1));
      player.stepUntil([&] { return player.sees("Go On") || player.sees("Decline"); }, "the result");
      // The offer to go on after the last mistake is turned down, so the score stays at what was
      // asked for.
      if (player.sees("Decline")) {
        player.step(0.6);
        player.tap("Decline");
        player.see("Go On");
        player.step(0.2);
      }
      player.tap("Go On");
      player.stepUntil([&] { return player.sees("Try Again") || player.sees("Choice 1"); },
                       "what comes next");
      player.step(0.5);
    }
    player.settle();
  }
};

}  // namespace

TEST_P(RecordTab, OpensToEverybodyAndItsGamesToThoseWhoHaveReachedALevel) {
  press("Record");
  look("tab_locked");
  EXPECT_TRUE(player.sees("Locked") && !player.sees("Start Record"));
  press("Help");
  const Rect title = player.find("Title").screenRect(), cross = player.find("Close").screenRect();
  // Compares the width of the laid-out text, not of its box, with the room up to the cross. With
  // centres 400 apart and a cross 80 wide, half the text must stay below 380. The absolute value
  // lets the cross be on either side, as the direction of the language decides.
  EXPECT_LT(player.find("Title").need<Label>().layout().width() / 2,
            std::abs(title.x + title.width / 2 - cross.x - cross.width / 2) - cross.width / 4)
      << "the title runs into the cross";
  leave();
  EXPECT_TRUE(player.sees("Locked"));
  leave();
  EXPECT_TRUE(player.sees("New Game")) << "no empty page below";

  reachLevel(4);
  look("tab");
  EXPECT_TRUE(player.sees("Start Record"));
  leave();
  EXPECT_TRUE(player.sees("New Game"));
}

TEST_P(RecordTab, ShowsTheNewRecordsAfterEachGameAndKeepsThemWhenNothingComes) {
  reachLevel(5);
  press("Start Record");
  play(3);
  press("Back");
  look("tab_after_game");
  EXPECT_EQ(mainPage().bestRecordText->text(), "3");
  EXPECT_EQ(mainPage().dailyRecordText->text(), "3");

  // The drag makes the page ask for /player/load, which is why refusing that path is enough to
  // test a failed reload.
  auto pull = [&] {
    player.drag({540, 400}, {540, 1100});
    player.settle();
  };
  // 41 is known to the server only, so the number on the page tells whether it comes from the last
  // load or from a new one.
  server.setPlayer(me().id, "record", 41);
  refuse("/player/load", pull);
  EXPECT_EQ(mainPage().bestRecordText->text(), "3");
  pull();
  EXPECT_EQ(mainPage().bestRecordText->text(), "41");

  press("Home");
  look("main_screen");
  press("Profile");
  player.scrollTo("Records");
  look("profile");
  EXPECT_EQ(Stage::get().find<ProfileStats>()->record->text(), "41");
}

TEST_P(RecordTab, LeadsThroughCategoriesAndBack) {
  reachLevel(5);
  // A refused list has to show its message and not look like a list without topics.
  refuse("/record/category_game/list", [&] { press("Categories"); });
  EXPECT_TRUE(player.sees("ليس الآن") && !player.sees("No_Topic"));
  leave();
  EXPECT_TRUE(player.sees("Start Record") && player.sees("Home"));

  press("Categories");
  look("categories");
  press("Ranking");
  look("category_ranking");
  leave();
  EXPECT_EQ(category(1).yourScore->text(), "0");
  const std::string name = category(1).title->text();
  // Goes through the cell's own button, as a name alone doesn't say which category is meant.
  player.tap(category(1).recordBtn->node());
  play(2);
  look("category_result");
  EXPECT_TRUE(player.sees("New Record") && player.sees(name));
  press("Try Again");
  play(1);
  EXPECT_FALSE(player.sees("New Record")) << "the game before was better";
  press("Back");
  // Title and score are compared as one text. The second game brought 1, so the 2 of the first
  // must still stand.
  EXPECT_EQ(category(1).title->text() + category(1).yourScore->text(), name + "2");

  refuse("/record/game/submit", [&] { press("Play Category"); });
  EXPECT_TRUE(player.sees("Play Category")) << "the page stays";
  leave();
  EXPECT_TRUE(player.sees("Start Record") && player.sees("Home"));
  EXPECT_EQ(mainPage().bestRecordText->text(), "0") << "a category has records of its own";
}

TEST_P(RecordTab, StaysAwayWhenALinkLeadsElsewhereBeforeTheReply) {
  reachLevel(8);
  // Holds each reply back long enough for the link to come between the tap and its answer.
  server.answerAfter(0.05);
  for (const char* button : {"Categories", "Start Record"}) {
    player.tap(button);
    DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!clan");
    // Ten times the delay, so the late reply has arrived by the time the page is checked.
    player.step(0.5);
    player.settle();
    EXPECT_TRUE(player.sees("Ways to a Clan")) << button;
    press("Record");
  }
  // Without a link in between the same button must still lead into a game; a request dropped
  // earlier may not block it.
  press("Start Record");
  enterZone();
}

TEST_P(RecordTab, WithoutHeartsLeadsToTheShopAndBack) {
  server.setPlayer(me().id, "hearts", 0);
  reachLevel(5);
  // Presses the button twice, once to dismiss the message and once to follow it to the shop. From
  // both starting points the way back ends at the record tab, even if it began among the
  // categories.
  auto visitShop = [&](const char* start) {
    press(start);
    EXPECT_TRUE(player.sees("Heart_Required_Error"));
    press("OK");
    EXPECT_TRUE(player.sees(start));
    press(start);
    press("Go_To_Shop");
    look(std::string("shop_from_") + start);
    EXPECT_TRUE(player.sees("Heart_Packets"));
    leave();
    look(std::string("back_at_") + start);
    EXPECT_TRUE(player.sees("Start Record") && player.sees("Home")) << "from " << start;
  };
  visitShop("Start Record");
  press("Categories");
  visitShop("Play Category");

  // A single heart pays for one game, so trying again must lead to the shop.
  server.setPlayer(me().id, "hearts", 1);
  reachLevel(5);
  press("Categories");
  player.tap(category(0).recordBtn->node());
  play(1);
  press("Try Again");
  press("Go_To_Shop");
  EXPECT_TRUE(player.sees("Heart_Packets"));
  leave();
  EXPECT_TRUE(player.sees("Play Category"));
  // Not ten but "1" and "0": one point in the category played, none in its neighbour.
  EXPECT_EQ(category(0).yourScore->text() + category(1).yourScore->text(), "10");
}

TEST_P(RecordTab, CountsForThePlayersClan) {
  PlayerClient layla(server.settings(), GetParam());
  layla.signUp();
  server.setPlayer(layla.id, "level", 8);
  server.setPlayer(layla.id, "coins", 1000);
  layla.load();
  // Joins on the server before reachLevel, whose restart then brings the clan to the client.
  server.joinClan(me().id, layla.foundClan("Stars"));
  reachLevel(8);
  press("Start Record");
  play(3);
  press("Back");
  press("Record Ranking");
  press("Clans");
  // The one game was played just now, so its 3 points belong to all three periods.
  for (const char* period : {"Today", "This_Week", "All_Time"}) {
    press(period);
    if (player.sees("To My Row")) press("To My Row");
    look(std::string("clans_") + period);
    const auto rows = Stage::get().root().allInChildren<RanklistRow>(false);
    const auto own = std::ranges::find(rows, "Stars", [](auto* row) { return row->username->text(); });
    // Has to stop the test here, because the next line dereferences the row.
    ASSERT_NE(own, rows.end()) << period;
    EXPECT_EQ((*own)->score->text(), "3") << period;
  }
}

INSTANTIATE_TEST_SUITE_P(Languages, RecordTab, testing::Values("ar", "fa", "en"),
                         [](auto& info) { return std::string(info.param); });
