/*
 * Checks the ranking lists: where they open, which value each type shows, and the medals, rules
 * and end of the weekly one. A test sets the server's reply with answer(), opens a page of some
 * type and reads the visible rows back by rank. Replies carry two lists, "near" for the tab around
 * the player and "top" for the best. The reply must be set before a page is opened or a tab asks
 * again, since that is when it is fetched.
 */
#include "features/ranking/rank_list.h"

#include "core/utils.h"
#include "game/ranking/ranking_fixture.h"

using namespace velmora;

namespace {

struct RankLists : RankingPage {
  std::string asked;  // the last request

  // The one with this rank is the player.
  Json rows(int count, int own) const {
    // Each kind of score starts from another number, so a list that reads the wrong field shows a
    // wrong value. Rank 2 has 69998 points but 39998 trophies.
    Json all = Json::array();
    for (int rank = 1; rank <= count; ++rank)
      all.add(Json::object({{"id", rank == own ? playerId : int64_t{1000} + rank},
                            {"name", "Player " + std::to_string(rank)},
                            {"level", 3},
                            {"score", 70000 - rank},
                            {"rank", rank},
                            {"weekly_score", 60000 - rank},
                            {"writing_score", 50000 - rank},
                            {"trophies", 40000 - rank},
                            {"avatar", avatar(rank)}}));
    return all;
  }
  void answer(Json data) {
    // The same data answers each request until answer() is called again. A request without a type
    // leaves just the path and a space in asked.
    server().answer([this, data = std::move(data)](const HttpsServer::Request& request) {
      asked = request.path + " " + request["type"];
      return success(data);
    });
  }
  RankListController& open(const char* type) {
    auto& page = openPage<RankListController>("rank_list");
    page.Setup(type);
    player.settle();
    return page;
  }
  // Gives null for a rank that is scrolled out of view, so ask for rows that are on the screen.
  RankCell* row(int rank) const { return rowOf<RankCell>(rank); }
};

}  // namespace

TEST_F(RankLists, OpenWhereThePlayerStandsHoweverLongTheyAre) {
  // Both ends of the list, ranks close to them and the middle: near an end the player's row can't
  // stand in the centre.
  for (const int own : {1, 3, 5000, 9999, 10000}) {
    answer(Json::object({{"near", rows(10000, own)}, {"top", rows(100, own)}}));
    open(RankListType::SCORE);
    ASSERT_TRUE(player.sees("Player " + std::to_string(own))) << own;
    // Hidden cells count too, so ten thousand entries have to share a handful of cells.
    EXPECT_LT(stage.root().allInChildren<RankCell>(true).size(), 20u);
    EXPECT_FALSE(row(own)->rowButton->works()) << "there is nothing to be asked of oneself";

    tap("Top_Players");
    EXPECT_TRUE(player.sees("Player 1") && player.sees("Player 5"));
    tap("Around_Me");
    EXPECT_TRUE(player.sees("Player " + std::to_string(own))) << own;
  }
  picture("last");
  // Dragging down moves the list away from its end. The tab tapped next is the one already open.
  player.drag({540, 900}, {540, 1500});
  tap("Around_Me");
  EXPECT_TRUE(player.sees("Player 10000")) << "again from wherever one has scrolled";
  tap("Top_Players");
  player.drag({540, 1500}, {540, 300});
  player.settle();
  // Going back and forth must leave the top list where the drag left it, with its first row out of
  // sight.
  for (const char* tab : {"Top_Players", "Around_Me", "Top_Players"}) tap(tab);
  EXPECT_FALSE(player.sees("Player 1")) << "the best stay where they were scrolled";
}

TEST_F(RankLists, EachCountsSomethingElse) {
  for (const auto& [type, request, value] :
       {std::tuple(RankListType::SCORE, "/player/rank/players SCORE", "69998"),
        std::tuple(RankListType::LEVEL, "/player/rank/players LEVEL", "3"),
        std::tuple(RankListType::TROPHY, "/player/rank/players TROPHY", "39998"),
        std::tuple(RankListType::WRITERS, "/player/rank/writers ", "49998")}) {
    // Nine rows around the player and nobody at the top, so that the other tab has its message to
    // show.
    answer(Json::object({{"near", rows(9, 4)}, {"top", Json::array()}}));
    auto& page = open(type);
    EXPECT_EQ(asked.substr(asked.find("/player")), request);
    // Row 2 belongs to somebody else; its values follow from rows(), such as 70000 - 2 = 69998.
    EXPECT_EQ(row(2)->score->text(), value);
    // Medals and the countdown belong to the weekly list.
    EXPECT_FALSE(row(1)->rankHolderImage->node().active() || page.timerObject->active()) << type;
    tap("Top_Players");
    EXPECT_TRUE(player.sees("No_Ranking"));
  }
}

TEST_F(RankLists, TheWeekHasMedalsAndAnEnd) {
  // 90090 seconds are a day, an hour, a minute and 30 seconds. The half minute to spare keeps the
  // first six digits steady while the test runs.
  Json week = Json::object({{"near", rows(9, 4)}, {"top", rows(9, 4)}, {"end_time", Utils::Now() + 90090}});
  answer(week);
  open(RankListType::WEEKLY);
  EXPECT_TRUE(player.sees("network error")) << "without the rewards";
  tap("OK");
  EXPECT_FALSE(player.sees("Player 1") || player.sees("Week") || player.sees("Info Button"));

  // The tiers hold 1, 2 and 3 places and pay 1000, 500 and 333 coins, the last from whole-number
  // division.
  int count = 0;
  for (const char* tier : {"first", "second", "third"}) {
    week.set(std::string(tier) + "_count", ++count);
    week.set(std::string(tier) + "_reward_coins", 1000 / count);
  }
  answer(week);
  // After the failed reply, tapping the tab asks the server again.
  tap("Around_Me");
  picture("medals");
  std::string left;
  for (const auto& digit : Stage::get().find<TimerController>()->weeklyTimer) left += digit->text();
  EXPECT_EQ(left.substr(0, 6), "010101") << "a day, an hour and a minute";
  std::string medals;
  for (int rank = 1; rank <= 7; ++rank) {
    const Image& medal = *row(rank)->rankHolderImage;
    medals += medal.node().active() ? medal.picture().name.substr(0, 1) : "-";
  }
  // Picture names begin with the tier's letter: one place for the first tier, ranks 2 and 3 for
  // the second, 4 to 6 for the third, and nothing for 7.
  EXPECT_EQ(medals, "gssbbb-");
  EXPECT_TRUE(player.sees("1000") && player.sees("500") && player.sees("333"));
  EXPECT_EQ(LocalPlayer::GetInstance().weeklyRank, 4) << "as the main screen shows it from now on";
  tap("Info Button");
  picture("rules");
  const std::string rules = player.find("Rules").need<Label>().text();
  EXPECT_TRUE(rules.find(" 1\n") < rules.find(" 2 - 3\n") && rules.ends_with(" 4 - 6")) << rules;
  player.back();
  player.settle();

  // The next one begins before the player's eyes.
  Clock::advance(90090);
  // Now() already includes the time moved on above, so the new end lies a full week ahead. Nothing
  // is tapped from here on: the page has to fetch the new week by itself.
  answer(week.set("near", rows(2, 1)).set("end_time", Utils::Now() + 7 * 86400));
  player.step(4);
  player.settle();
  EXPECT_TRUE(player.sees("Player 2") && !player.sees("Player 3"));
  EXPECT_EQ(LocalPlayer::GetInstance().weeklyRank, 1);
}

TEST_F(RankLists, ClansStandInOneToo) {
  Json clans = Json::array();
  // The titles contain line breaks, which the rows have to show as spaces: "Clan\nNo. 1" is looked
  // for as "Clan No. 1".
  for (int rank = 1; rank <= 3; ++rank)
    clans.add(Json::object(
        {{"id", 70 + rank},
         {"title", (rank == 3 ? "The Very Long Name of a\nClan" : "Clan\nNo. " + std::to_string(rank))},
         {"score", 900 - rank},
         {"rank", rank}}));
  answer(Json::object({{"near", clans}, {"top", clans}}));
  auto& me = LocalPlayer::GetInstance();
  me.clan = std::make_shared<AbstractClanModel>();
  me.clan->id = 72;
  open(RankListType::CLAN);
  picture("clans");
  EXPECT_EQ(asked.substr(asked.find("/clan")), "/clan/ranking ");
  EXPECT_TRUE(player.sees("Clan No. 1") && player.sees("898"));
  // Clan 72 is the player's own and stands at rank 2, so its row has a colour of its own.
  EXPECT_NE(row(2)->indicatePanel->color(), row(1)->indicatePanel->color());
  EXPECT_TRUE(row(1)->clanIcon->active() && !row(1)->avatar->node().active());
}
