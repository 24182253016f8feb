/*
 * Tests tournaments in two ways. Two clients on a running local server join, play, give up or run
 * out of time, and wait for the events it sends them. The second fixture posts directly to a world
 * and covers entry, payment, listing and the server's own people, moving the clock by hand and
 * then running the due work. The first fixture switches those people off at the start, so its
 * tests decide when the seats fill.
 */
#include "core/ad_check.h"
#include "server/client_config.h"
#include "server/due.h"
#include "server/players/people.h"
#include "server/tournaments/tournaments.h"
#include "support/local_server.h"
#include "support/player_client.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

// The server is declared before the clients, because they are built from its settings and must be
// gone before it is.
struct Tournaments : testing::Test {
  LocalServer server;
  PlayerClient amal{server.settings()}, badr{server.settings()};
  int64_t id = 0;

  void SetUp() override {
    // Without opponents the two clients stay the sole entrants until a test calls fillTournaments.
    server.opponents(false);
    for (auto* player : {&amal, &badr}) {
      player->signUp();
      player->load();
      // Entry is refused below this level, so it is set before either client attends.
      server.setPlayer(player->id, "level", kTournamentLevel);
    }
    // The tests need both clients in one tournament, so the second entry must land in the one the
    // first opened.
    id = amal.attend()["id"].toInt64();
    EXPECT_EQ(badr.attend()["id"].toInt64(), id);
  }
  static int coins(PlayerClient& player) { return player.load()["player"]["coin"].toInt(); }
  Json statistic(PlayerClient& player) {
    return player.data("/player/statistics", {{"user_id", std::to_string(player.id)}})["statistic"];
  }
  static constexpr int type(Event event) { return static_cast<int>(event); }
};

// The rules alone, with the server's own people as they are.
struct TournamentEntries : WorldTest {
  // Kept instead of a token: ask makes a new access token from it for each request, so the clock
  // may jump far between two requests.
  Session session;

  void SetUp() override {
    world.work([&] { settlePeople(world); });
    session = *world.tokens.readAccess(signUp("a"));
    world.work([&] { me().level = kTournamentLevel; });
  }
  Player& me() { return world.player(session.player); }
  Json ask(const std::string& path, const Json& form = Json::object()) {
    return post(path, form, world.tokens.access(session));
  }
  Json attend(const Json& form = Json::object()) { return ask("/tournament/attend", form); }
  static int64_t idIn(const Json& reply) { return reply["data"]["tournament"]["id"].toInt64(); }
  // The key is worked out from the player's present xp, so the form is built anew for each video.
  // An entry with a wrong key is refused.
  Json byVideo() {
    Json form;
    world.work([&] {
      form = Json::object({{"view_ad", "1"}, {"amount", "2"}, {"ad_key", adCheckValue(me().xp)}});
    });
    return attend(form);
  }
  Json listed() { return ask("/player/load")["data"]["tournaments"]; }
  void letPass(double seconds) {
    Clock::advance(seconds);
    while (doWhatIsDue(world)) continue;
  }
};

}  // namespace

TEST_F(Tournaments, AreWonByTheBest) {
  const auto joined = amal.event(type(Event::TOURNAMENT_NEW_ATTENDANCE));
  EXPECT_EQ(joined["player"]["player"]["id"].toInt64(), badr.id);
  EXPECT_EQ(joined["joined"].toInt(), 2);
  EXPECT_EQ(amal.tournament(id)["status"].toText(), "WAITING_FOR_PLAYERS");
  EXPECT_FALSE(amal.refusal("/tournament/play", {{"tournament_id", std::to_string(id)}}).empty());

  server.fillTournaments();
  const auto started = badr.event(type(Event::TOURNAMENT_STARTED));
  EXPECT_EQ(started["status"].toText(), "PLAYING");
  EXPECT_EQ(amal.tournament(id)["players"].size(), kSeats);

  // Read after both have entered, so the later differences are prizes and not the cost of entry.
  const int before = coins(amal), beforeOfBadr = coins(badr);
  const auto game = amal.tournamentGame(id, 12, 100);
  // The reply is dropped but the result has been taken. Sending the same form again is answered
  // normally, with the coins unchanged.
  server.loseReply("/tournament/submit");
  EXPECT_TRUE(amal.post("/tournament/submit", game).isNull());
  EXPECT_EQ(amal.data("/tournament/submit", game)["new_coin"].toInt(), before);
  const auto result = badr.event(type(Event::TOURNAMENT_NEW_RESULT));
  EXPECT_EQ(result["player"]["score"].toInt(), 12);
  EXPECT_EQ(result["player"]["total_answer_time"].toInt(), 100);
  // This flag is about the player who hears the event, and badr hasn't played yet.
  EXPECT_FALSE(result["my_turn_played"].toBool());
  badr.playTournament(id, 7);
  EXPECT_EQ(badr.tournament(id)["status"].toText(), "WAITING_FOR_RESULT");

  // Set before the opponents are let loose, so that 12 and 7 remain the two best scores and the
  // first two prizes go to amal and badr.
  server.opponentsAnswer(0, 1);
  server.opponents(true);
  const auto end = amal.event(type(Event::TOURNAMENT_EVENT_FINISHED));
  EXPECT_EQ(end["status"].toText(), "FINISHED");
  EXPECT_EQ(end["new_coin"].toInt(), before + kTournamentPrizes[0].coins);
  EXPECT_EQ(coins(badr), beforeOfBadr + kTournamentPrizes[1].coins);
  EXPECT_EQ(statistic(amal)["trophies"].toInt(), kStars[0]);
  EXPECT_EQ(statistic(amal)["honors"][0]["id"].toInt(), 5);
  EXPECT_EQ(statistic(badr)["honors"][0]["id"].toInt(), 6);
  // Handing in the same game after the end returns the balance with the prize already in it and
  // adds no second one.
  EXPECT_EQ(amal.data("/tournament/submit", game)["new_coin"].toInt(), end["new_coin"].toInt())
      << "paid once";
  // The seats are in order of rank by now, so badr is at index 1.
  EXPECT_EQ(amal.tournament(id)["players"][1]["player"]["name"].toText(), badr.name);
}

TEST_F(Tournaments, SayWhoHasAClan) {
  const int64_t clan = server.readyClan(badr.id);
  const Json tournament = amal.tournament(id);
  // A seat without a clan reads as 0, which is what all seats but badr's have to give.
  for (const Json& seat : tournament["players"].items())
    EXPECT_EQ(seat["player"]["clan"]["id"].toInt64(0), seat["player"]["id"] == badr.id ? clan : 0);
}

TEST_F(Tournaments, GoOnWithoutWhoeverGivesUp) {
  server.fillTournaments();
  amal.giveUpTournament(id);
  // Giving up a second time must go through too.
  amal.giveUpTournament(id);
  EXPECT_EQ(amal.event(type(Event::TOURNAMENT_EVENT_GIVE_UP))["tournament_id"].toInt64(), id);
  // The others learn of it as a result marked gave_up. The event of giving up goes to amal alone.
  EXPECT_TRUE(badr.event(type(Event::TOURNAMENT_NEW_RESULT))["player"]["gave_up"].toBool());
  EXPECT_FALSE(badr.hears(type(Event::TOURNAMENT_EVENT_GIVE_UP), 0.2)) << "to clients it is the end";
  EXPECT_EQ(amal.tournament(id)["status"].toText(), "WAITING_FOR_RESULT");
  EXPECT_FALSE(amal.refusal("/tournament/play", {{"tournament_id", std::to_string(id)}}).empty());
  // Clears away what is over for the player: amal's tournament goes because she gave up, while
  // badr's stays because he is still in it.
  for (auto* player : {&amal, &badr}) player->data("/game/completed");
  EXPECT_EQ(amal.load()["tournaments"].size(), 0u);
  EXPECT_EQ(badr.load()["tournaments"].size(), 1u);

  // One right answer is enough for first place, since the opponents are off and amal has left.
  badr.playTournament(id, 1);
  server.letPass(kTournamentSeconds);
  badr.renew();
  EXPECT_EQ(badr.load()["tournaments"][0]["status"].toText(), "FINISHED");
  EXPECT_EQ(statistic(badr)["trophies"].toInt(), kStars[0]) << "nobody else has played";
  badr.data("/game/completed");
  EXPECT_EQ(badr.load()["tournaments"].size(), 0u);
}

TEST_F(Tournaments, WaitForWhoeverHasBegunInTime) {
  server.fillTournaments();
  // Stops 60 seconds before the end, and amal fetches her questions then. The 120 seconds that
  // follow put the clock 60 past the end: too late for badr to begin, but amal may still hand in.
  server.letPass(kTournamentSeconds - 60);
  for (auto* player : {&amal, &badr}) player->renew();
  const auto game = amal.tournamentGame(id, 5, 100);
  server.letPass(120);
  EXPECT_FALSE(badr.refusal("/tournament/play", {{"tournament_id", std::to_string(id)}}).empty());
  amal.data("/tournament/submit", game);
  // Leaves time for whoever has begun to run out, after which the tournament must be finished.
  server.letPass(2 * kTournamentClock);
  const auto over = badr.tournament(id);
  EXPECT_EQ(over["status"].toText(), "FINISHED");
  EXPECT_EQ(over["players"][0]["score"].toInt(), 5);
  // Badr never began, so even a complete set of answers isn't taken from him.
  EXPECT_FALSE(badr.refusal("/tournament/submit", game).empty());
}

TEST_F(Tournaments, CountWhatWasAnsweredAndTakeCoinsForHints) {
  server.fillTournaments();
  const int before = coins(amal);
  auto game = amal.tournamentGame(id, 12, 1000);
  auto answers = *Json::parse(game["answers"]);
  // Hints on the first three questions cost 40, 80 and 120, so 240 coins are missing afterwards.
  for (size_t i : {0u, 1u, 2u})
    answers.at(i).set("hint", amal.encipher("2", answers[i]["question_id"].toText()));
  // All twelve answers started out right. Taking away the last eight and the fourth leaves 0, 1
  // and 2, hence the score of 3.
  for (size_t i = 4; i < answers.size(); ++i) answers.at(i).set("status", 0);  // never reached
  answers.at(3).set("answer", 0);                                              // out of time
  auto ofOthers = answers;
  // One question that isn't in this game is enough to have the whole form refused. The refusal
  // must not use up the turn, as the proper answers are handed in next.
  ofOthers.at(5).set("question_id", 1);
  EXPECT_FALSE(amal.refusal("/tournament/submit",
                            {{"tournament_id", std::to_string(id)}, {"answers", ofOthers.dump()}})
                   .empty());
  game["answers"] = answers.dump();
  EXPECT_EQ(amal.data("/tournament/submit", game)["new_coin"].toInt(), before - 40 - 80 - 120);
  const auto shown = amal.tournament(id);
  EXPECT_EQ(shown["my_score"].toInt(), 3);
  EXPECT_EQ(shown["players"][0]["total_answer_time"].toInt(), kTournamentClock);
  const auto review = amal.data("/tournament/cache/update", {{"tournament_id", std::to_string(id)}});
  ASSERT_EQ(review["questions"].size(), 12u);
  EXPECT_EQ(review["my_answers"][0]["answer"].toInt(), answers[0]["answer"].toInt());
  // An answer handed in as 0 comes back as -1 in the review.
  EXPECT_EQ(review["my_answers"][3]["answer"].toInt(), -1);
}

TEST_F(TournamentEntries, AreNoneOfAnotherRequestWithTheSameId) {
  int64_t others = 0;
  // Makes two numbers collide: the full tournament of another player and the game started next
  // have the same id. If attending took the request id "one" for a repetition of that game, it
  // would return this tournament instead of a new one.
  world.work([&] {
    auto& running = server::attend(world, world.add(Player{.level = kTournamentLevel}));
    fill(world, running);
    others = running.id;
  });
  const auto form = Json::object({{"request_id", "one"}});
  EXPECT_EQ(ask("/game/random", form)["data"]["game"]["id"].toInt64(), others);
  EXPECT_GT(idIn(attend(form)), others);
}

TEST_F(TournamentEntries, ArePaidOnceHoweverOftenTheyAreAskedFor) {
  const auto form = Json::object({{"request_id", "one"}});
  const auto first = attend(form), again = attend(form);
  EXPECT_EQ(idIn(first), idIn(again));
  EXPECT_EQ(again["data"]["new_hearts"].toInt(), kMaxHearts - 1);
  EXPECT_EQ(listed().size(), 1u);
  // Without a request id an entry is no repetition, so it leads to another tournament.
  EXPECT_NE(idIn(attend()), idIn(first));
  // The form has to lead back to the same tournament after it has filled up and begun, too.
  world.work([&] { fill(world, world.tournament(idIn(first))); });
  EXPECT_EQ(idIn(attend(form)), idIn(first));
  ask("/tournament/giveup", Json::object({{"tournament_id", idIn(first)}}));
  const auto another = attend(form);
  EXPECT_NE(idIn(another), idIn(first)) << "whoever has been there wants another one";
  // The first minute fills the seats and starts the play; the full playing time is counted from
  // there.
  letPass(60);  // until all are there
  letPass(kTournamentSeconds);
  EXPECT_NE(idIn(attend(form)), idIn(another)) << "it is over";
}

TEST_F(TournamentEntries, LeaveTheListWhenTheyAreLongOver) {
  std::vector<int64_t> ended;
  for (int i = 0; i < 5; ++i) {
    ended.push_back(idIn(attend()));
    letPass(60);
    letPass(kTournamentSeconds);
  }
  // The list holds the running tournament and the last three that ended, newest first: ended[4],
  // ended[3], ended[2]. The two oldest have dropped out.
  const auto running = idIn(attend());
  const auto shown = listed();
  ASSERT_EQ(shown.size(), 4u);
  EXPECT_EQ(shown[0]["id"].toInt64(), running);
  EXPECT_EQ(shown[3]["id"].toInt64(), ended[2]);
}

TEST_F(TournamentEntries, TakeAHeartOrAVideo) {
  for (int i = 0; i < kMaxHearts; ++i) EXPECT_TRUE(attend()["status"].toBool());
  EXPECT_FALSE(attend()["status"].toBool());
  EXPECT_FALSE(attend(Json::object({{"view_ad", "1"}, {"ad_key", 1}}))["status"].toBool());
  // Three videos are allowed, and the count in the reply already leaves out the one just used.
  for (int left : {2, 1, 0}) EXPECT_EQ(byVideo()["data"]["remaining_advertise_times"].toInt(), left);
  EXPECT_FALSE(byVideo()["status"].toBool());
  const auto told = ask("/player/load")["data"]["config"]["tournament"];
  EXPECT_EQ(told["remaining_advertise_times"].toInt(), 0);
  // Jumps to the moment the server itself named. All three are available again, so 2 remain after
  // the next.
  Clock::advance(static_cast<double>(told["next_advertise_at"].toInt64() - now()));
  EXPECT_EQ(byVideo()["data"]["remaining_advertise_times"].toInt(), 2);

  // Two videos are still left here, so the refusal can come from the level alone.
  world.work([&] { me().level = kTournamentLevel - 1; });
  EXPECT_FALSE(byVideo()["status"].toBool());
}

// Each tournament has one winner, whether or not anybody watches.
TEST_F(TournamentEntries, AreMadeByTheServersOwnPeopleEveryDay) {
  constexpr const char* kSum =
      "SELECT SUM(gold) AS gold, SUM(bronze) AS bronze, SUM(trophies) AS trophies, MAX(level) AS level FROM "
      "players WHERE bot";
  const auto before = world.row(kSum);
  EXPECT_GT(before["gold"].toInt(), 300);
  // Each finished tournament gives one gold and one bronze, so the sums over all bots must agree.
  EXPECT_EQ(before["gold"], before["bronze"]);
  EXPECT_TRUE(
      world.row("SELECT 1 FROM players WHERE level < ? AND trophies > 0", {kTournamentLevel / 2}).isNull());
  world.work([&] { letPeoplePlay(world, 1); });
  const auto after = world.row(kSum);
  EXPECT_GT(after["gold"].toInt(), before["gold"].toInt());
  // Trophies have to change but needn't grow, whereas the golds must increase.
  EXPECT_NE(after["trophies"], before["trophies"]);
}

// Some of the server's own are there at once, the others come one by one, and all play within the hour.
TEST_F(TournamentEntries, AreMetByTheServersOwnPeople) {
  attend();
  int joined = listed()[0]["joined"].toInt(), steps = 0;
  EXPECT_GE(joined, 3);
  for (int second = 0; second < 60; ++second) {
    letPass(1);
    // Keeps the old count and stores the new one in a single step. Seats may fill by one a second
    // at most, and at least five of them this way.
    const int before = std::exchange(joined, listed()[0]["joined"].toInt());
    EXPECT_LE(joined - before, 1);
    steps += joined - before;
  }
  EXPECT_EQ(joined, 10);
  EXPECT_GE(steps, 5);
  EXPECT_EQ(listed()[0]["status"].toText(), "PLAYING");

  letPass(20 * 60);
  int played = 0;
  const auto running = listed()[0];
  for (const auto& one : running["players"].items()) played += one["turn_played"].toBool();
  EXPECT_GE(played, 4);
  // A whole day passes at once, and the loop then catches up on all that fell due, so the
  // tournament still ends properly.
  Clock::advance(86400);  // the server was off
  while (doWhatIsDue(world)) continue;
  const auto over = listed()[0];
  EXPECT_EQ(over["status"].toText(), "FINISHED");
  // The player never played, so the turn is missing for that seat alone.
  for (const auto& one : over["players"].items())
    EXPECT_EQ(one["turn_played"].toBool(), one["player"]["id"].toInt64() != session.player);
  EXPECT_GE(over["players"][0]["score"].toInt(), 6);
}
