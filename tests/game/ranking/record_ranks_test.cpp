/*
 * Checks the record rankings of players, friends and clans over today, this week and all time.
 * Pages are opened over a server that looks up its reply by the requested list and notes each
 * request, so tests can tell a fetched list from a kept one. They cover where the list opens, last
 * winners and the stopwatch, recovery after failures, and replies that come in when another tab is
 * open. A test fills replies before the tap that asks for the list.
 */
#include "core/utils.h"
#include "features/ranking/record_ranklist.h"
#include "game/ranking/ranking_fixture.h"
#include "storage/category_table.h"
#include "support/template_pictures.h"

using namespace velmora;

namespace {

// Ranks start at 1, so an own rank of 0 matches no row and leaves the player out.
constexpr int kNobody = 0;

struct RecordRanks : RankingPage {
  std::vector<std::string> asked;                     // lists and categories
  std::map<std::string, HttpsServer::Reply> replies;  // by list; others are empty

  RecordRanks() {
    // The reply is looked up when the request comes in, so a test can change it between two taps.
    // An unknown list gets a remaining time but no rows, which counts as an empty ranking and not
    // as a failure.
    server().answer([this](const HttpsServer::Request& request) {
      asked.push_back(request["list_type"] + " " + request["category_id"]);
      const auto reply = replies.find(request["list_type"]);
      return reply == replies.end() ? success(Json::object({{"remaining_daily_record_time", 3600}}))
                                    : reply->second;
    });
  }
  RanklistController& open(int categoryId = -1, bool withClans = false) {
    // Cleared before the page is opened, so that its first request is already counted.
    asked.clear();
    auto& page = openPage<RanklistController>("record_ranks");
    page.Setup(categoryId, withClans);
    player.settle();
    return page;
  }
  RanklistRow* row(int rank) const { return rowOf<RanklistRow>(rank); }
  // Makes the rows from first to last, both included. The row at own carries the player's id and a
  // name found nowhere else; the others share six names in two scripts.
  Json players(int first, int last, int own) const {
    constexpr const char* kNames[] = {"سارة", "عبد الرحمن الفيتوري", "Nora",
                                      "يوسف", "MohammedAlMutawa",    "ليلى"};
    Json rows = Json::array();
    for (int rank = first; rank <= last; ++rank) {
      Json info = avatar(rank);
      info.set("id", rank == own ? playerId : int64_t{1000} + rank).set("level", 3);
      info.set("username", rank == own ? "أنا" : kNames[rank % 6]);
      rows.add(Json::object({{"user_info", info}, {"record_score", 9000 - rank}, {"record_rank", rank}}));
    }
    return rows;
  }
  static Json clans(int count, int own) {
    Json rows = Json::array();
    // The own clan gets id 7, which must match the clan given to the local player. The score of 1
    // is there to be told apart from clan_score, the value the rows show.
    for (int rank = 1; rank <= count; ++rank)
      rows.add(Json::object({{"id", rank == own ? 7 : 70 + rank},
                             {"title", "عشيرة " + std::to_string(rank)},
                             {"score", 1},
                             {"clan_score", 900 - rank},
                             {"rank", rank}}));
    return rows;
  }
  void look(const std::string& name) {
    // Texts are checked before the picture is taken, and the language code in its name keeps one
    // language from overwriting another.
    TemplatePictures::expectThatTextsFit();
    picture("record_" + name + "_" + Localization::GetLanguageCode());
  }
};

}  // namespace

TEST_F(RecordRanks, AskForEachListOnce) {
  struct Case {
    const char *tab, *period, *list;
  };
  // Today's list of players is missing here because the page asks for it on opening.
  constexpr Case kCases[] = {{"Players", "This_Week", "users_weekly"},
                             {"Players", "All_Time", "users_all_time"},
                             {"Friends", "Today", "friends_daily"},
                             {"Friends", "This_Week", "friends_weekly"},
                             {"Friends", "All_Time", "friends_all_time"}};
  for (const int category : {-1, 7}) {
    // Together these make entries such as "show_category_friends_weekly_record 7", or
    // "show_friends_weekly_record -1" without a category.
    const std::string show = category == -1 ? "show_" : "show_category_", of = " " + std::to_string(category);
    open(category);
    std::vector<std::string> wanted = {show + "users_daily_record" + of};
    EXPECT_EQ(asked, wanted);
    for (const auto& [tab, period, list] : kCases) {
      // The tab alone must not add a request beyond the one wanted. Friends therefore opens on
      // Today, even though Players was left on All_Time just before.
      tap(tab);
      tap(period);
      wanted.push_back(show + list + "_record" + of);
      EXPECT_EQ(asked, wanted);
    }
    tap("Players");
    EXPECT_EQ(asked, wanted) << "kept, with the period that was looked at";
    tap("Today");
    EXPECT_EQ(asked, wanted);
    EXPECT_FALSE(player.sees("Clans"));
  }
}

// A list of 30 and, for whoever is not among them, the rows around the player.
TEST_F(RecordRanks, ShowThePlayerWhereverTheyStand) {
  struct Case {
    int own;
    bool opensThere;
  };
  // Rank 30 is the last of the best and the page still opens at the top. Rank 31 is the first
  // outside, and there it opens at the player's row.
  for (const auto& [own, opensThere] : {Case{1, false}, {12, false}, {30, false}, {31, true}, {5000, true}}) {
    Json rows = players(1, 30, own);
    // The lower bound keeps rows from coming twice: for 31 the rows go from 31 to 41 and not from
    // 21, for 5000 from 4990 to 5010.
    const Json near = own > 30 ? players(std::max(own - 10, 31), own + 10, own) : Json();
    for (const Json& row : near.items()) rows.add(row);
    replies["show_users_daily_record"] =
        success(Json::object({{"daily_rank", rows}, {"remaining_daily_record_time", 60}}));
    open();
    EXPECT_EQ(row(1) != nullptr, !opensThere) << own;
    EXPECT_EQ(player.sees("To the Top"), opensThere) << own;
    // A page that opened at the top has to offer the way to the player's row, even when that row
    // is the first.
    if (!opensThere) tap("To My Row");
    ASSERT_TRUE(row(own)) << own;
    EXPECT_EQ(row(own)->username->text(), "أنا");
    EXPECT_FALSE(row(own)->rowButton->works()) << "there is nothing to be asked of oneself";
    // The row has to lie wholly within the list, give or take one unit.
    const Rect seen = row(own)->node().screenRect(), list = player.find("List").screenRect();
    EXPECT_TRUE(seen.y >= list.y - 1 && seen.bottom() <= list.bottom() + 1) << own;
    tap("To the Top");
    EXPECT_TRUE(row(1) && player.sees("To My Row")) << own;
  }
}

TEST_F(RecordRanks, DoWithoutThePlayerAndWithoutAnybody) {
  replies["show_users_daily_record"] =
      success(Json::object({{"daily_rank", players(1, 30, kNobody)}, {"remaining_daily_record_time", 60}}));
  open();
  EXPECT_TRUE(row(1) && player.sees("Ranking_Tip"));
  EXPECT_FALSE(player.sees("To My Row") || player.sees("To the Top") || player.sees("Last_Winners"));
  // A row of somebody else can be tapped and offers their profile.
  player.tap(row(2)->rowButton->node());
  player.settle();
  EXPECT_TRUE(player.sees("See_Profile"));
  SceneNavigator::Back();
  player.settle();

  // No reply was set for this list, so it comes back empty, and without a record holder.
  tap("All_Time");
  EXPECT_TRUE(player.sees("No_Ranking"));
  EXPECT_FALSE(player.sees("Record Holder") || player.sees("To My Row") || row(1));
}

TEST_F(RecordRanks, HonourTheWinners) {
  // The list starts at rank 4 and the winners of last week come in a field of their own, so 8999
  // and 8998 (9000 minus ranks 1 and 2) can only come from the winners' panel.
  replies["show_users_weekly_record"] = success(Json::object({{"weekly_rank", players(4, 9, 5)},
                                                              {"remaining_weekly_record_time", 90090},
                                                              {"last_weekly_rank", players(1, 2, kNobody)}}));
  // 90061 seconds are 25 hours, a minute and a second. The stopwatch counts on past 24 hours
  // instead of starting a day.
  replies["show_users_all_time_record"] = success(
      Json::object({{"best_rank", players(1, 3, 2)},
                    {"user_flag_hold_best_record", Json::object({{"flag_hold_time_seconds", 90061}})}}));
  open();
  tap("This_Week");
  std::string left;
  for (const auto& digit : Stage::get().find<TimerController>()->weeklyTimer) left += digit->text();
  EXPECT_EQ(left.substr(0, 6), "010101") << "a day, an hour and a minute";
  EXPECT_EQ(player.find("Last Winners").allInChildren<TopRankPanelRow>(false).size(), 2u);
  EXPECT_TRUE(player.sees("8999") && player.sees("8998"));

  tap("All_Time");
  EXPECT_FALSE(player.sees("Last Winners") || player.sees("Time_Left"));
  const auto& stopwatch = player.find("Stopwatch").need<Label>();
  // The seconds are left out of the comparison, since settling takes some time as well.
  const std::string before = stopwatch.text();
  EXPECT_EQ(before.substr(0, 6), "25:01:");
  tap("This_Week");
  // A minute on another tab must be there on return: 25:01 has become 25:02.
  player.step(60);
  tap("All_Time");
  EXPECT_EQ(stopwatch.text().substr(0, 6), "25:02:") << "also while it isn't seen";
}

TEST_F(RecordRanks, GoOnAfterFailures) {
  const HttpsServer::Reply refusal{200, R"({"status": false, "message": "ليس الآن"})"};
  const auto list = success(Json::object({{"daily_rank", players(1, 5, 2)}}));
  // A refusal with a message, a success without data and a body that breaks off. The first shows
  // the server's own words, the other two the general network error.
  for (const auto& reply : {refusal, success(Json()), HttpsServer::Reply{200, "{", false}}) {
    replies["show_users_daily_record"] = reply;
    open();
    EXPECT_TRUE(player.sees(reply.body == refusal.body ? "ليس الآن" : "network error")) << reply.body;
    SceneNavigator::Back();
    player.settle();
    EXPECT_FALSE(player.sees("No_Ranking")) << "nobody knows";
    replies["show_users_daily_record"] = list;
    // A failed list isn't kept, so tapping the period that is already open asks for it again.
    tap("Today");
    EXPECT_TRUE(row(1)) << reply.body;
  }
  // For friends, a success without data brings up no message. It isn't kept either: the second tap
  // on the tab asks again and meets the refusal.
  replies["show_friends_daily_record"] = success(Json());
  tap("Friends");
  EXPECT_FALSE(player.sees("OK") || row(1));
  replies["show_friends_daily_record"] = refusal;
  tap("Friends");
  EXPECT_TRUE(player.sees("ليس الآن"));
}

TEST_F(RecordRanks, KeepALateReplyForItsOwnList) {
  replies["show_users_weekly_record"] = success(Json::object({{"weekly_rank", players(11, 15, kNobody)}}));
  replies["show_friends_daily_record"] =
      success(Json::object({{"friends_daily_rank", players(21, 25, kNobody)}}));
  auto& page = open();
  // The tabs are clicked without settling in between, so the replies for players and friends come
  // in while the page has moved on. Ranks 11 to 15 and 21 to 25 tell whose rows are shown.
  page.periodTabs[1]->OnPointerClick();
  page.tabs[1]->OnPointerClick();
  page.tabs[0]->OnPointerClick();
  page.tabs[1]->OnPointerClick();
  player.settle();
  EXPECT_TRUE(row(21) && !row(11));
  tap("Players");
  EXPECT_TRUE(row(11) && !row(21));

  // The page is destroyed right after asking, and the reply must not touch it any more.
  openPage<RanklistController>("record_ranks").Setup(-1, false);
  stage.destroyEverything();
  player.settle();
  EXPECT_EQ(player.errors(), std::vector<std::string>()) << "nobody needs it any more";
}

TEST_F(RecordRanks, RankClansToo) {
  auto& me = LocalPlayer::GetInstance();
  me.clan = std::make_shared<AbstractClanModel>();
  // The same id that clans() gives to the own row.
  me.clan->id = 7;
  replies["show_clans_daily_record"] = success(Json::object({{"clan_daily_rank", clans(40, 35)},
                                                             {"last_clan_daily_rank", clans(3, kNobody)},
                                                             {"remaining_daily_record_time", 60}}));
  replies["show_clans_all_time_record"] = success(
      Json::object({{"clan_best_rank", clans(5, 2)}, {"clan_flag_hold_best_record", Json::object()}}));
  open(-1, true);
  tap("Clans");
  picture("record_clans");
  // Rank 35 is in view right away, so this list too opens where one's own clan stands.
  ASSERT_TRUE(row(35) && row(35)->clanIcon->active());
  EXPECT_EQ(row(35)->score->text(), "865");
  // Unlike the player's own row, the row of the own clan can be tapped.
  EXPECT_TRUE(row(35)->rowButton->works());
  EXPECT_TRUE(player.sees("Last_Winners") && player.sees("To the Top"));
  tap("All_Time");
  picture("record_clans_ever");
  // An empty record counts as zero seconds held, and the stopwatch shows one second more than
  // that.
  EXPECT_EQ(player.find("Stopwatch").need<Label>().text(), "00:00:01");
  tap("This_Week");
  EXPECT_TRUE(player.sees("No_Ranking"));
}

TEST_F(RecordRanks, LookGoodInEveryLanguage) {
  replies["show_users_daily_record"] = success(Json::object({{"daily_rank", players(1, 40, 12)},
                                                             {"remaining_daily_record_time", 30000},
                                                             {"last_daily_rank", players(1, 10, kNobody)}}));
  // The all-time reply brings the rows around the player in a separate field, here ranks 90 to 110
  // around 100, where today's list has the player among its own rows.
  replies["show_users_all_time_record"] = success(
      Json::object({{"best_rank", players(1, 30, kNobody)},
                    {"near_my_best_rank", players(90, 110, 100)},
                    {"user_flag_hold_best_record", Json::object({{"flag_hold_time_seconds", 90061}})}}));
  // The page of a category asks under another name and gets the same rows.
  replies["show_category_users_daily_record"] = replies["show_users_daily_record"];
  // The language is set before a page is opened, so its texts are built in it. Arabic comes last
  // and stays in use after the test.
  for (const auto language : {Language::Fa, Language::Eng, Language::Ar}) {
    TemplatePictures::use(language);
    open();
    look("today");
    tap("All_Time");
    look("ever");
    tap("Friends");
    look("friends");
    // The first category of the table will do, but the table must not be empty.
    open(CategoryTable().GetAllData(true).front().id);
    look("category");
  }
}
