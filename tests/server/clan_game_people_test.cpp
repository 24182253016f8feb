/*
 * Checks that clans run by the server play rounds, take on opponents and start games of their own
 * accord. Each test sets up a clan, moves the clock with letPass or Clock::advance, and then reads
 * the state that a player is shown. Time has to pass between a step and its check, since opponents
 * are found and rounds are played only as the clock moves on.
 */
#include "clan_game_fixture.h"
#include "server/clans/clans.h"

using namespace velmora;
using namespace velmora::server;

// On both sides, and also while nobody watches.
TEST_F(ClanGames, ArePlayedByTheServersOwnMembersWithinADay) {
  const auto id = begun();
  letPass(1800);
  int begunSoon = 0;
  const auto soon = game(amal, id);
  for (const auto& round : soon["rounds"].items()) begunSoon += round.has("opponent_player");
  EXPECT_GE(begunSoon, 1);
  EXPECT_LE(begunSoon, 3);
  letPass(15 * 3600);
  int taken = 0;
  const auto later = game(amal, id);
  for (const auto& round : later["rounds"].items()) taken += round.has("our_player");
  EXPECT_EQ(taken, 15) << "four are left to the people";
  // One of the rounds left over goes to amal, so that a person has a share in the score as well.
  for (const auto& round : later["rounds"].items())
    if (!round.has("our_player")) {
      play(round["id"].toInt64(), 10, amal);
      break;
    }
  // Nothing is done while the clock jumps, so the loop has to work off the whole day's backlog and
  // stops once nothing is due.
  Clock::advance(86400);  // the server was off
  while (doWhatIsDue(world)) continue;

  const auto over = game(amal, id);
  EXPECT_EQ(over["state"], "FINISHED");
  EXPECT_GE(over["my_score"].toInt(), 70);
  std::map<int64_t, int> played;
  for (const auto& round : over["rounds"].items())
    for (const char* player : {"our_player", "opponent_player"}) ++played[round[player]["id"].toInt64()];
  for (const auto& [player, rounds] : played) EXPECT_LE(rounds, kClanRoundsEach);
  EXPECT_EQ(played.count(badr), 0u);
  EXPECT_EQ(rewards(amal).size(), 1u);
}

// Three clans of the server's own have enough members.
TEST_F(ClanGames, FindAnOpponentHoweverManyArePlaying) {
  auto opponentOfNext = [&](const std::string& device) {
    const auto who = newcomer(device);
    found(who);
    order("clan_ready", Json::object({{"player", who}}));
    seek(who);
    letPass(60);
    return clanOf(who)["games"][0]["opponent"]["id"].toInt64(0);
  };
  std::set<int64_t> large;
  for (const char* device : {"f", "g", "h"}) large.insert(opponentOfNext(device));
  EXPECT_EQ(large.size(), 3u);
  EXPECT_TRUE(large.contains(opponentOfNext("i"))) << "two games at a time";
  // Where people belong there is only one.
  for (const auto own : large) {
    const auto who = newcomer("of " + std::to_string(own));
    world.work([&] { enterClan(world, world.player(who), world.clan(own)); });
    EXPECT_EQ(clanOf(who)["games"].size(), 1u);
  }
  // With a person now in each of the three, none of them is chosen for the fifth seeker, who meets
  // a clan of exactly kClanGameMembers.
  const auto small = opponentOfNext("j");
  EXPECT_FALSE(large.contains(small));
  EXPECT_EQ(clanWith(small).size, kClanGameMembers);
}

// Whoever joins a clan that one of them leads wants to play too.
TEST_F(ClanGames, AreStartedByTheServersOwnLeadersWherePeopleBelong) {
  constexpr const char* kOwn = "SELECT id FROM clans WHERE edition = 2 AND size >= 10 AND id != ?";
  int64_t own = 0;
  world.work([&] {
    own = world.row(kOwn, {clan})["id"].toInt64();
    world.clan(own).coins = 5000;
    enterClan(world, world.player(dana), world.clan(own));
  });
  // Nobody calls seek here, so the game has to come from the clan's own leader.
  letPass(600);
  EXPECT_FALSE(told(topic("clan", own), Event::Clan_GAME_STARTED).isNull());
  letPass(60);
  EXPECT_EQ(clanOf(dana)["games"][0]["state"], "PLAYING");
}
