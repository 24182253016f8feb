/*
 * Checks what the popup over a player offers, and how the statistics of a player are read from a
 * reply. The popup tests change the player's clan, role, friends and invitations directly in the
 * model, then open the popup again to see which buttons follow from that. The statistics test
 * needs no game at all: it feeds hand-written JSON to the parser.
 */
#include "features/profile/player_popup.h"
#include "features/profile/player_statistics.h"
#include "support/friends_fixture.h"

using namespace velmora;

namespace {

// What a tap on a player offers.
struct PlayerPopup : Friends {
  UserPopup* popup = nullptr;
  AbstractPlayer her;

  void SetUp() override {
    Friends::SetUp();
    press("Party");
    popup = Stage::get().find<UserPopup>(true);
    her.id = layla.id;
    her.username = "Layla";
  }
  void tapHer() {
    popup->ShowPopup(her, nullptr, true, false);
    player.settle();
  }
  // Opens the popup, collects the visible buttons in the fixed order of the list, each followed by
  // a space, and closes it again so that the next call starts from the same page.
  std::string offers() {
    tapHer();
    std::string found;
    for (const char* button : {"See_Profile", "+Friend", "Game_Request", "CLAN_SEND_INVITATION"})
      if (player.sees(button)) found += std::string(button) + " ";
    leave();
    return found;
  }
};

}  // namespace

TEST_F(PlayerPopup, OffersWhatCanBeDoneWithThem) {
  EXPECT_EQ(offers(), "See_Profile +Friend Game_Request ");
  me().clan = std::make_shared<AbstractClanModel>();
  me().clan->id = 7;
  me().clanRole = ClanRole::OWNER;
  EXPECT_EQ(offers(), "See_Profile +Friend Game_Request CLAN_SEND_INVITATION ");
  tapHer();
  picture("player/four");
  leave();
  me().AddToFriendList(her);
  EXPECT_EQ(offers(), "See_Profile Game_Request CLAN_SEND_INVITATION ");
  // An invitation that is already pending takes the button away. The list is cleared afterwards,
  // so that the next check depends on the role alone.
  me().clanInvitedPlayerIds.push_back(her.id);
  EXPECT_EQ(offers(), "See_Profile Game_Request ");
  me().clanInvitedPlayerIds.clear();
  me().clanRole = ClanRole::MEMBER;
  EXPECT_EQ(offers(), "See_Profile Game_Request ");

  me().clanRole = ClanRole::OWNER;
  // She is made a friend again, now as a member of the same clan, and read back from the friend
  // list. An owner has no reason to invite her then.
  me().friends.clear();
  her.clan = me().clan;
  me().AddToFriendList(her);
  her = me().friends.back();
  EXPECT_EQ(offers(), "See_Profile Game_Request ");
}

TEST_F(PlayerPopup, AsksForOneGameAtATimeAndSaysWhatFailed) {
  // The refused request must leave no game behind, or the same tap right after it would meet the
  // message about an unfinished game.
  refuse("/game/invite", [&] {
    tapHer();
    press("Game_Request");
  });
  tapHer();
  press("Game_Request");
  EXPECT_TRUE(player.sees("New Game"));  // on the main screen, where the game stands
  EXPECT_TRUE(player.sees("Layla"));
  tapHer();
  press("Game_Request");
  EXPECT_TRUE(player.sees("have_unfinished_game"));
  press("OK");
  EXPECT_EQ(me().games.size(), 1u);
}

TEST(PlayerStatistics, AreReadWholeOrNotAtAll) {
  // `record` is inserted in front of "statistic", so it has to end with a comma. An empty one
  // still gives valid JSON, just without the records.
  const auto reply = [](const char* record) {
    return Json::parse(std::string(R"({"data": {"clan_id": 12, "clan_name": "Stars",)") + record + R"(
      "statistic": {"games_played": 9, "won_percent": 50.5, "tied_percent": 0, "lost_percent": 49.5, "trophies": 1,
        "perfect_games": 2, "rank_point": 3, "rank": 4, "total_players": 5, "average_score": 6, "honors": null,
        "categories": [{"category_id": 1, "name": "a", "correct_percent": 40},
                       {"category_id": 2, "name": "b", "correct_percent": 90},
                       {"category_id": 3, "name": "c", "correct_percent": 40}]}}})")
        .value();
  };
  AbstractPlayer player;
  player.clan = std::make_shared<AbstractClanModel>();
  player.clan->id = 12;
  player.clan->score = 99;
  PlayerStatistics statistics(player);
  EXPECT_THROW(statistics.ParseStatData(reply("")), JsonError);
  // The reply did contain 9 games. That the count is still 0 shows that nothing is taken over
  // before the whole reply has been read.
  EXPECT_EQ(statistics.gamesPlayed, 0);
  statistics.ParseStatData(
      reply(R"("record": {"best_record": 8}, "record_top_flag_hold": {"active_status": true},)"));
  EXPECT_EQ(statistics.gamesPlayed, 9);
  EXPECT_EQ(statistics.bestRecord, 8);
  EXPECT_FALSE(statistics.flagHoldActive);  // since it has no time
  std::string order;
  for (const auto& [category, percent] : statistics.categoryPercentages)
    order += std::to_string(category.id());
  // Sorted by percentage, highest first: category 2 has 90. Categories 1 and 3 tie at 40 and keep
  // the order of the reply.
  EXPECT_EQ(order, "231");
  EXPECT_EQ(statistics.player.clan->title, "Stars");
  EXPECT_EQ(statistics.player.clan->score, 99);  // still known
}
