/*
 * Tests the clans and players that the server runs by itself, in a test world whose clock can be
 * moved. Each test acts as amal or badr through requests, lets time pass with letPass and then
 * reads the tables, the answers or the published events. What the bots do in between is planned
 * work, so a test sees it only after the clock has passed the time it was due.
 */
#include "server/clans/own_clans.h"

#include "clan_fixture.h"
#include "server/chat.h"
#include "server/clan_games/clan_games.h"
#include "server/client_config.h"
#include "server/days.h"
#include "server/due.h"
#include "server/players/people.h"

using namespace velmora;
using namespace velmora::server;

namespace {

// People are settled before clans, because a clan takes its owner and members from the players.
// Both steps are done before the body of a test begins.
struct OwnClans : ClanTest {
  OwnClans() {
    world.work([&] { settlePeople(world); });
    world.work([&] { settleClans(world); });
  }
  Json row(const std::string& statement, const std::vector<Json>& values = {}) {
    return world.row(statement, values);
  }
  // All that falls due until then.
  void letPass(int seconds) {
    // The clock moves in one jump. Then doWhatIsDue is called until it reports nothing more, so
    // that work planned by other work is done as well if it is already due.
    Clock::advance(seconds);
    while (doWhatIsDue(world)) continue;
  }
};

}  // namespace

TEST_F(OwnClans, AreThereFromTheStartInEachEdition) {
  const auto before = row("SELECT COUNT(*) AS clans FROM clans")["clans"];
  // The fixture has settled the clans already, so this second call must leave their number as it
  // was.
  world.work([&] { settleClans(world); });
  EXPECT_EQ(row("SELECT COUNT(*) AS clans FROM clans")["clans"], before) << "they are founded once";
  for (int edition : {0, 1, 2}) {
    EXPECT_EQ(row("SELECT COUNT(*) AS clans FROM clans WHERE edition = ?", {edition})["clans"], 10);
    EXPECT_GE(row("SELECT COUNT(*) AS clans FROM clans WHERE edition = ? AND size >= 10", {edition})["clans"]
                  .toInt(),
              3);
  }
  // Finds a clan that breaks one of the rules: its owner has role 2 and belongs to it, its stored
  // size is the number of its members, its minimum level is no higher than that of its weakest
  // member, and its title has at most 16 characters. No row means that all of them hold.
  constexpr const char* kWrong =
      "SELECT title FROM clans JOIN players AS owners ON owners.id = owner WHERE clan_role != 2 OR clan != "
      "clans.id OR size != (SELECT COUNT(*) FROM players WHERE clan = clans.id) OR min_level > (SELECT "
      "MIN(level) FROM players WHERE clan = clans.id) OR length(title) > 16";
  EXPECT_TRUE(row(kWrong).isNull()) << row(kWrong).dump();
}

TEST_F(OwnClans, FillTheRankLists) {
  const auto mine = found(amal);
  const auto ranks = post("/clan/ranking", Json::object(), amal)["data"];
  EXPECT_GE(ranks["top"].size(), 3u);
  EXPECT_EQ(ranks["top"][0]["rank"], 1);
  // A clan that was only just founded comes last among those near it.
  EXPECT_EQ(ranks["near"][ranks["near"].size() - 1]["id"], mine);
  const auto phone = world.tokens.access(Tokens::newSession(world.player(amal)));
  const auto elsewhere = requests.answer({"/clan/ranking", Json::object(), phone, "fa"}).body["data"];
  EXPECT_EQ(elsewhere["near"].size(), 0u) << "of another language";
  for (const auto& [type, key] : {std::pair("show_clans_daily_record", "clan_daily_rank"),
                                  std::pair("show_clans_weekly_record", "clan_weekly_rank"),
                                  std::pair("show_clans_all_time_record", "clan_best_rank")}) {
    const auto data =
        post("/player/rank/record", Json::object({{"category_id", -1}, {"list_type", type}}), amal)["data"];
    // Must stop here when the list is short, since the next line compares its first two entries.
    ASSERT_GE(data[key].size(), 3u) << type;
    EXPECT_GE(data[key][0]["clan_score"].toInt(), data[key][1]["clan_score"].toInt());
  }
}

TEST_F(OwnClans, LetInWhoeverIsNoWeakerThanTheirWeakest) {
  // Takes the closed clan whose weakest member is the strongest. If that one has level 9, amal
  // asks with 9 and badr with 8.
  constexpr const char* kClosed =
      "SELECT clans.id, MIN(level) AS weakest FROM clans JOIN players ON clan = clans.id "
      "WHERE clans.edition = 2 AND NOT open GROUP BY clans.id ORDER BY weakest DESC";
  const auto clan = row(kClosed);
  change(amal, [&](Player& player) { player.level = clan["weakest"].toInt(); });
  change(badr, [&](Player& player) { player.level = clan["weakest"].toInt() - 1; });
  // Lowered so that the stored minimum doesn't decide; what remains is the comparison with the
  // weakest member. Both requests are then left waiting, and the answer comes as planned work.
  world.work([&] { world.clan(clan["id"].toInt64()).minLevel = kClanLevel; });
  for (const auto& who : {amal, badr}) EXPECT_TRUE(join(who, clan["id"].toInt64())["data"].empty());
  letPass(300);
  EXPECT_EQ(playerOf(amal).clan, clan["id"].toInt64());
  EXPECT_EQ(playerOf(badr).clan, 0);
  EXPECT_TRUE(told(topic("player", amal), Event::ACCEPTED_TO_CLAN)["data"].has("clan"));
}

TEST_F(OwnClans, PlayersWithoutOneAskToJoinThoseOfPeople) {
  const auto clan = found(amal, false);
  letPass(600);
  const auto asked = told(topic("clan", clan), Event::PENDING_JOIN_REQUEST)["data"]["player"];
  ASSERT_FALSE(asked.empty());
  // Accepts one request only, so the size of 2 below is amal and this player.
  post("/clan/join/accept", Json::object({{"player_id", asked["id"]}}), amal);
  for (int day = 0; day < 20; ++day) letPass(86400);
  const auto mine = clanOf(amal);
  EXPECT_EQ(mine["clan"]["size"], 2) << "the others wait for an answer";
  int asking = 0, given = 0;
  for (const auto& event : mine["new_events"].items()) {
    asking += event["type"] == static_cast<int>(Event::PENDING_JOIN_REQUEST);
    given += event["type"] == static_cast<int>(Event::CLAN_USER_DONATE);
  }
  EXPECT_EQ(asking, 2);
  EXPECT_GE(given, 1);
}

// In the first evening, whether or not its founder decides who joins.
TEST_F(OwnClans, PlayersWithoutOneMakeANewClanLargeEnoughToPlay) {
  constexpr const char* kAsking =
      "SELECT entry ->> 'player' AS player FROM clan_feed WHERE type = 18 AND clan = ?";
  // Anybody may join amal's clan at once, while badr has to answer each request. The loop below
  // does so for clans[1], so the order of the two matters.
  const std::pair<int64_t, int64_t> clans[] = {{amal, found(amal, true)}, {badr, found(badr, false)}};
  std::map<int64_t, std::string> said;
  // Lives outside the loop over the minutes, so that each published message is looked at once.
  size_t heard = 0;
  for (int minute = 0; minute < 120; ++minute) {
    letPass(60);
    for (; heard < published.size(); ++heard) {
      // A copy, which stays valid when published grows while the message is being kept.
      const auto [topic, message] = published[heard];
      if (message["type"] != static_cast<int>(Event::CLAN_MESSAGE) || message.has("id")) continue;
      const auto text = message["message"]["text"].toText();
      // Puts the new text in place of the last one for the same recipient and compares the two,
      // whoever sent them.
      EXPECT_NE(std::exchange(said[message["recipient"].toInt64()], text), text) << "by the next one, too";
      world.work([&] { keepMessage(world, topic, message); });
    }
    // Answers at most one request a minute: those found in minutes 0, 10, 20 and so on are
    // rejected, the others accepted.
    if (const auto asks = row(kAsking, {clans[1].second}); !asks.isNull())
      about(badr, minute % 10 ? "/clan/join/accept" : "/clan/join/reject", asks["player"].toInt64());
  }
  for (const auto& [founder, clan] : clans) {
    EXPECT_GE(clanOf(founder)["clan"]["size"].toInt(), kClanGameMembers);
    // A null pointer means that nothing stands in the way of a game.
    world.work([&] { EXPECT_EQ(whyNoGame(world, world.clan(clan)), nullptr); });
  }
}

// Whether they turn everybody away, or send them off again.
TEST_F(OwnClans, PlayersWithoutOneLeaveThoseAloneWhoWantNobody) {
  // Joins two kinds of arrivals: bots that are members already, with their clan, and those that
  // only ask, with 0. That second column decides below between a kick and a rejection. Both halves
  // use the same bound value.
  constexpr const char* kComing =
      "SELECT id AS player, clan FROM players WHERE bot AND clan = ?1 UNION ALL "
      "SELECT entry ->> 'player', 0 FROM clan_feed WHERE type = 18 AND clan = ?1";
  for (const auto& [founder, open] : {std::pair(amal, true), {badr, false}}) {
    const auto clan = found(founder, open);
    int came = 0;
    // Ten hours in 120 steps of five minutes, with everyone who came sent away after each step.
    // The bots must try at least 3 times, but give up after 10 at most.
    for (int minute = 0; minute < 600; minute += 5) {
      letPass(300);
      for (const auto& one : world.rows(kComing, {clan})) {
        about(founder, one["clan"].toInt64() ? "/clan/kick" : "/clan/join/reject", one["player"].toInt64());
        ++came;
      }
    }
    EXPECT_GE(came, 3) << open;
    EXPECT_LE(came, 10) << open;
  }
}

TEST_F(OwnClans, AreFilledWithPlayersWhoHaveComeFarEnough) {
  const auto clan = found(amal);
  world.work([&] { fillClan(world, world.clan(clan), 10); });
  const auto members =
      row("SELECT COUNT(*) AS all_of_them, MIN(level) AS weakest FROM players WHERE clan = ?", {clan});
  // The ten include amal, so fillClan takes the size to reach, not the number to add.
  EXPECT_EQ(members["all_of_them"], 10);
  EXPECT_GE(members["weakest"].toInt(), kClanLevel);
}

TEST_F(OwnClans, PlayersWithoutOneFollowWhoeverHasComeAsFar) {
  const auto clan = found(amal, false);
  change(amal, [](Player& player) { player.level = 12; });
  constexpr const char* kFree =
      "SELECT id FROM players WHERE bot AND NOT clan AND edition = 2 AND level BETWEEN ? AND ?";
  // With amal at level 12, the first is at most as strong as she is and the second stronger. Both
  // get the same invitation, so only the level can explain why one follows and the other doesn't.
  const auto follower = row(kFree, {6, 12})["id"].toInt64(), better = row(kFree, {13, 99})["id"].toInt64();
  for (auto id : {follower, better})
    post("/clan/invitation", Json::object({{"invitee_ids", "[" + std::to_string(id) + "]"}}), amal);
  letPass(150);
  EXPECT_EQ(playerOf(follower).clan, clan);
  EXPECT_EQ(playerOf(better).clan, 0);
}

TEST_F(OwnClans, LookForMembersEveryDay) {
  auto adverts = [&] {
    return post("/clan/fetch_advertises_for_user", Json::object(), amal)["data"]["advertise"];
  };
  planNextDay(world);
  // Read before the day passes, so the first round sees the board before any time has gone by.
  for (int day = 0; day < 3; ++day) {
    const auto board = adverts();
    EXPECT_GE(board.size(), 1u) << "day " << day;
    EXPECT_LE(board.size(), 10u) << "day " << day;
    for (const auto& advert : board.items()) EXPECT_GT(advert["expires_at"].toInt64(), now());
    letPass(86400);
  }
}

TEST_F(OwnClans, AnswerThoseWhoAskedAPersonThatHasLeft) {
  const auto clan = found(amal, false);
  const auto heir = row("SELECT id FROM players WHERE bot AND NOT clan AND level = 6 AND edition = 2")["id"];
  post("/clan/invitation", Json::object({{"invitee_ids", "[" + heir.toText() + "]"}}), amal);
  // The bot has to be a member before amal leaves, so that somebody remains who can answer badr's
  // request.
  letPass(150);
  join(badr, clan);
  post("/clan/leave", Json::object(), amal);
  letPass(150);
  EXPECT_EQ(playerOf(badr).clan, clan);
}
