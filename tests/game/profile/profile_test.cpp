/*
 * Opens the profile page and the results against friends with made-up statistics, takes their
 * pictures in three languages and checks the numbers on them. The picture tests hand their data
 * straight to the page, through ShownProfile::statistics or by filling the list. The request tests
 * go through a local HTTPS server instead and check what is asked and what becomes of the reply.
 * Flags, constants and the local player are static and outlast a test, so changes to them have to
 * be undone.
 */
#include "config/server_flags.h"
#include "core/utils.h"
#include "engine/controls/scroll_view.h"
#include "features/profile/profile_stats.h"
#include "features/profile/shown_profile.h"
#include "features/ranking/friends_stats.h"
#include "model/local_player.h"
#include "net/https_server.h"
#include "net/signed_in_player.h"
#include "support/template_pictures.h"
#include "ui/hierarchy_utils.h"

using namespace velmora;

namespace {

// Gives a profile with something in every section. The three shares add up to 100 (50 + 33.5 +
// 16.5), as the wedges of the chart need, and rank 250 of 1000 makes a plain quarter.
std::shared_ptr<PlayerStatistics> statisticsOf(int64_t id, const std::string& name) {
  AbstractPlayer player;
  player.id = id;
  player.username = name;
  player.level = 27;
  *player.avatar = {.face = 63, .special = 1, .mouth = 70, .eye = 12, .hair = 120};
  player.clan = std::make_shared<AbstractClanModel>();
  player.clan->id = 3;
  player.clan->title = "فرسان الليل والنهار";
  auto made = std::make_shared<PlayerStatistics>(player);
  made->gamesPlayed = 1240;
  made->wonPercent = 50;
  made->lostPercent = 33.5;
  made->tiedPercent = 16.5;
  made->rank = 250;
  made->totalPlayers = 1000;
  made->rankPoint = 148200;
  made->averageScore = 11;
  made->perfectGames = 73;
  made->trophies = 2;
  for (const auto& [award, count] : std::initializer_list<std::pair<int, int>>{{1, 7}, {4, 12}, {8, 100}})
    made->honors.emplace_back(Json::object({{"id", award}, {"has_counter", true}, {"number", count}}));
  // The fractions are there to test rounding: 87.9 and 12.99 must not be rounded up, while 0.29 *
  // 100, which comes out a hair below 29 as a double, must still read 29.
  made->categoryPercentages = {{{1, text("Statistics")}, 100}, {{2, text("Correct_By_Category")}, 87.9},
                               {{3, text("Awards")}, 13},      {{4, text("Trophies")}, 12.99},
                               {{5, text("Games_Played")}, 0}, {{6, text("Rank")}, 0.29 * 100}};
  return made;
}

// The page as each of the three languages shows it.
struct ProfilePictures : TemplatePictures {
  // Runs after each picture test, so neither the flag nor the clan and id given to the local
  // player reach the next one.
  ~ProfilePictures() override {
    ServerFlags::hasVsFriends = false;
    LocalPlayer::ResetInstance();
  }
  ProfileStats& open(std::shared_ptr<PlayerStatistics> statistics) {
    // Setup() takes no arguments, so the statistics must be in place before it runs.
    ShownProfile::statistics = std::move(statistics);
    auto& profile = instantiate("profile", page).need<ProfileStats>();
    profile.Setup();
    return profile;
  }
};

}  // namespace

TEST_P(ProfilePictures, OfSomebodyElse) {
  auto& profile = open(statisticsOf(7, "MohammedAlMutawa"));
  picture("profile-other");
  // Arabic and Persian have their own decimal and percent signs, though the digits stay the same.
  EXPECT_EQ(profile.results->shares[1]->text(), GetParam() == Language::Eng ? "33.5%" : "33٫5٪");
  // Rank 250 of 1000 puts the arrow at minus a quarter of the bar's width.
  EXPECT_FLOAT_EQ(profile.rankArrow->position().x, -profile.rankBarTransform->width() / 4);
  std::string shares, expected;
  for (auto* row : profile.node().allInChildren<CategoryPercentage>(false))
    shares += row->percentageText->text();
  // The expected shares are the whole numbers in the order of the rows, written by the same
  // formatter the languages use.
  for (const int share : {100, 87, 13, 12, 0, 29}) expected += Utils::FormatPercent(share);
  EXPECT_EQ(shares, expected);
  const auto wedges = profile.results->chartCycle->allInChildren<Image>();
  ASSERT_EQ(wedges.size(), 3u);
  EXPECT_NEAR(wedges[2]->fill(), 0.165, 1e-4);
  // The third wedge begins where the others end: (50 + 33.5) % of 360 degrees is 300.6, negative
  // because of the direction of the turn.
  EXPECT_NEAR(wedges[2]->node().turn(), -300.6, 1e-2);  // after the other two
  profile.node().inChildren<ScrollView>()->setPosition(0);
  picture("profile-other-below");
}

TEST_P(ProfilePictures, OfThePlayer) {
  ServerFlags::hasVsFriends = true;
  // The same id as in the statistics makes this the player's own page.
  LocalPlayer::GetInstance().id = 7;
  auto mine = statisticsOf(7, "سلمى");
  *mine = PlayerStatistics(mine->player);  // nothing played yet
  open(mine);
  picture("profile-own-new");
}

TEST_P(ProfilePictures, OfWhoeverLeadsInRecordMode) {
  const bool before = std::exchange(AppConstants::recordTabShowsStatistics, false);
  auto leader = statisticsOf(7, "Omar");
  leader->bestRecord = 31;
  leader->flagHoldTimeSeconds = 59;
  leader->flagHoldActive = true;
  auto& me = LocalPlayer::GetInstance();
  std::swap(me.clan, leader->player.clan);  // the player leads one, this one is free
  me.clanRole = ClanRole::OWNER;
  auto& profile = open(leader);
  // 59 seconds of holding read as a full minute, one second ahead of the value. With
  // flagHoldActive set, the display goes on counting while the page is open.
  EXPECT_EQ(profile.recordHoldTime->text(), "00:01:00");
  player.step(1);
  EXPECT_EQ(profile.recordHoldTime->text(), "00:01:01");
  profile.node().inChildren<ScrollView>()->setOffset(700);
  picture("profile-record");

  // The fixture's destructor doesn't cover this constant, so it is put back here.
  AppConstants::recordTabShowsStatistics = before;
}

TEST_P(ProfilePictures, AgainstFriends) {
  auto& friends = instantiate("friends_stats", page).need<FriendsStats::FriendsStatsPresenter>();
  // The rows reach from a short name to sixteen of the widest letter, and from four-digit results
  // to none at all.
  const std::vector<FriendsStats::FriendsStatsDeserializeModel> results{
      {1, 12, 3, 0, "سلمى"}, {2, 1240, 988, 107, "MohammedAlMutawa"}, {3, 0, 0, 0, "WWWWWWWWWWWWWWWW"}};
  HierarchyUtils::FillList<FriendsStats::FriendsStatsCell>(
      *friends.friendListContainer, *friends.cellSample, results,
      [](auto& row, auto& entry) { row.Setup(entry, {}); });
  // The list is filled by hand rather than from a reply, so its titles are switched on by hand as
  // well.
  for (auto& part : friends.listTitlesContent) part->setActive(true);
  picture("profile-friends");
}

// The TEST_P bodies above take their language from this instantiation through GetParam().
IN_EVERY_LANGUAGE(ProfilePictures);

struct ProfileRequests : SignedInPlayer {
  Player player{0.25f};
  // Must stay above origin, which reads the port while the members are initialised in order.
  HttpsServer& server = *new HttpsServer(Keys::get().authority);
  std::string origin = "https://localhost:" + std::to_string(server.port());
};

// A reply that lacks something ends in a message, and nothing stays covered.
TEST_F(ProfileRequests, AProfileIsShownWholeOrNotAtAll) {
  AppConstants::baseUrl = origin + "/api/v1";
  Node& screen = stage.root().add("Screen").add("Page");
  const auto ask = [&](const std::string& record) {
    // The handler keeps its own copy of the record, because the server holds on to it after ask()
    // has returned. The text goes in right before "statistic", so it must be empty or end in a
    // comma.
    server.answer([record](const HttpsServer::Request& request) {
      EXPECT_EQ(request["user_id"], "7");
      return HttpsServer::Reply{200, R"({"data": {)" + record + R"("statistic": {"games_played": 9,
        "won_percent": 50.5, "tied_percent": 0, "lost_percent": 49.5, "trophies": 1, "perfect_games": 2,
        "rank_point": 3, "rank": 4, "total_players": 0, "average_score": 6, "categories": []}}})"};
    });
    ShownProfile::Open(statisticsOf(7, "Omar")->player, screen);
    player.settle();
  };
  // The statistics are complete here and just the record is lacking, yet the page must not open
  // with half its data.
  ask("");
  EXPECT_TRUE(player.sees("network error"));
  player.tap("OK");
  player.settle();
  // Now the reply is whole, although it has no categories and counts 0 players in total.
  ask(R"("record": {"best_record": 8},)");
  EXPECT_TRUE(player.sees("Omar"));
  SceneNavigator::ClearStack();
}

TEST_F(ProfileRequests, OneServerKeepsTheResultsAgainstFriendsForAllRegions) {
  Json settings = Keys::get().settings;
  // The base address isn't set in this test: the request has to find the local server through the
  // server.iran setting.
  Settings::use(settings.set("server.iran", origin));
  LocalPlayer::GetInstance().id = playerId;
  server.answer([](const HttpsServer::Request& request) {
    EXPECT_EQ(request.path, "/api/v1/friends/stats");
    EXPECT_EQ(request["user_id"], "42");
    // The id is too large for 32 bits, whose unsigned limit is 4294967295, so it gets through
    // unharmed only as a 64-bit number.
    return HttpsServer::Reply{200, R"({"data": [{"user_id": 5000000000, "win": 3}]})"};
  });
  // Shared with the callback, which fills it when the reply comes in.
  const auto friends = std::make_shared<FriendsStats::FriendsStatsDataModel>();
  FriendsStats::FriendsStatsService::FetchFriendsStats(
      [friends](const Json& reply) { *friends = FriendsStats::FriendsStatsDataModel(reply); }, {});
  player.settle();
  ASSERT_EQ(friends->data.size(), 1u);
  EXPECT_EQ(friends->data[0].user_id, 5000000000);
  EXPECT_EQ(friends->data[0].win, 3);
  LocalPlayer::ResetInstance();
}
