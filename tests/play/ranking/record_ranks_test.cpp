/*
 * Goes through the rankings of the record mode, for all players and for friends, by day, week and
 * all time. The player's record is set on the server to place them nowhere, far down, in the
 * middle or first, and the same round through the lists is repeated with a different check. A
 * second test follows refusals, another player's profile and the ranking of a category. Layla is
 * there so that the friends' lists have somebody in them.
 */
#include "features/ranking/record_ranklist.h"
#include "support/customer.h"

using namespace velmora;

namespace {

// Who has played best against the clock, and where the player stands among them.
struct RecordRankings : Customer, testing::WithParamInterface<const char*> {
  // Built after the base class, whose server settings it needs.
  PlayerClient layla{server.settings(), GetParam()};

  RecordRankings() : Customer(GetParam()) {}
  void SetUp() override {
    Customer::SetUp();
    layla.signUp();
    befriend(layla);
    // She must have signed up by now, as her id is known only then. The restart below loads what
    // is set here.
    server.setPlayer(layla.id, "record", 12);
    server.setPlayer(me().id, "level", 5);
    restart();
    press("Record");
  }

  void look(const std::string& name) { picture(std::string("record_ranks/") + GetParam() + "_" + name); }
  // Fetches the list from the controller on each call, so that a check made after a change of tab
  // or period sees the new one.
  const IPlayerRankList& shown() const {
    return *std::get<0>(Stage::get().find<SubRanklistController>()->model());
  }
  const RanklistRow* ownRow() const {
    for (const auto* row : Stage::get().root().allInChildren<RanklistRow>(false))
      if (row->username->text() == me().username) return row;
    return nullptr;
  }
  // Looks at all lists and goes back. `check` is told which.
  template <class Check>
  void lookAround(const std::string& name, const Check& check) {
    // Six lists in all, two tabs with three periods. `check` gets a text such as "far, Players,
    // Today" and can pick out a list by its ending.
    press("Record Ranking");
    for (const char* tab : {"Players", "Friends"})
      for (const char* period : {"Today", "This_Week", "All_Time"}) {
        press(tab);
        press(period);
        look(name + "_" + tab + "_" + period);
        check(name + ", " + tab + ", " + period);
      }
    leave();
    EXPECT_TRUE(player.sees("Record Ranking")) << name;
  }
  void findMyself(const std::string& where) {
    // Position 0 means that the player isn't ranked. The button to the own row is pressed only if
    // it is offered; the row must then lie within the list, give or take 1 for rounding.
    const int position = shown().OwnRowPosition();
    ASSERT_GT(position, 0) << where;
    if (player.sees("To My Row")) press("To My Row");
    ASSERT_TRUE(ownRow()) << where << " at " << position;
    const Rect seen = ownRow()->node().screenRect(), list = player.find("List").screenRect();
    EXPECT_TRUE(seen.y >= list.y - 1 && seen.bottom() <= list.bottom() + 1) << where << " at " << position;
  }
};

}  // namespace

TEST_P(RecordRankings, ShowThePlayerWhereverTheyStand) {
  int middle = 0;
  lookAround("missing", [&](const std::string& where) {
    EXPECT_FALSE(shown().Rows().empty()) << where;
    EXPECT_FALSE(shown().OwnRowPosition() || player.sees("To My Row") || player.sees("To the Top")) << where;
    // Remembers the score in the fifteenth row, index 14. Given the same record later, the player
    // must come behind the 14 rows above it.
    if (where.ends_with("Players, All_Time")) middle = shown().Rows().at(14).recordScore;
  });
  server.setPlayer(me().id, "record", 1);
  lookAround("far", [&](const std::string& where) {
    findMyself(where);
    // Demands the scrolling only of the longest list, all players of all time. For the other five
    // the second half is true by itself.
    EXPECT_TRUE(shown().ScrollToOwnRow() || !where.ends_with("Players, All_Time"));
  });
  server.setPlayer(me().id, "record", middle);
  lookAround("middle", [&](const std::string& where) {
    findMyself(where);
    EXPECT_TRUE(shown().OwnRowPosition() > 14 || !where.ends_with("Players, All_Time"));
  });
  server.setPlayer(me().id, "record", 5000);
  lookAround("first", [&](const std::string& where) {
    findMyself(where);
    EXPECT_EQ(shown().OwnRowPosition(), 1) << where;
  });
}

TEST_P(RecordRankings, LeadToOtherPlayersAndSurviveRefusals) {
  // A refusal isn't an empty ranking, so the text for that must not appear. Another period can be
  // tried at once, and after a second refusal "All_Time" still loads.
  refuse("/player/rank/record", [&] { press("Record Ranking"); });
  EXPECT_FALSE(player.sees("No_Ranking"));
  refuse("/player/rank/record", [&] { press("This_Week"); });
  press("All_Time");
  const auto* second = Stage::get().root().allInChildren<RanklistRow>(false).at(1);
  // The name is copied before the profile opens, to recognise the ranking when it comes back.
  const std::string name = second->username->text();
  player.tap(second->rowButton->node());
  player.settle();
  look("popup");
  press("See_Profile");
  look("profile");
  EXPECT_FALSE(player.sees("All_Time"));
  leave();
  EXPECT_TRUE(player.sees("All_Time") && player.sees(name)) << "the ranking is still there";
  leave();

  press("Categories");
  press("Ranking");
  look("category");
  EXPECT_FALSE(player.sees("Ranking_Tip"));
  press("All_Time");
  look("category_ever");
  EXPECT_FALSE(shown().Rows().empty());
  leave();
  EXPECT_TRUE(player.sees("Play Category"));
}

INSTANTIATE_TEST_SUITE_P(Languages, RecordRankings, testing::Values("ar", "fa", "en"),
                         [](const auto& language) { return language.param; });
