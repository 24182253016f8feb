/*
 * Follows a game between two clans from the search for an opponent to the claimed reward. A
 * leader's seek makes the clan wait, an opponent turns up at once or after some time, members
 * begin rounds and submit answers, and the game ends by the order clan_end or by the clock.
 * Replies are compared with the events told to the clan and player topics, since other members
 * learn of each step only there. The last two tests leave the fixture: one calls outcomeOf
 * directly, the other runs a whole server with two connected players.
 */
#include "clan_game_fixture.h"
#include "server/clan_games/clan_game_result.h"
#include "support/local_server.h"
#include "support/player_client.h"

using namespace velmora;
using namespace velmora::server;

TEST_F(ClanGames, AskForALeaderTenMembersTicketsAndCoins) {
  auto changeClan = [&](auto change) { world.work([&] { change(world.clan(clan)); }); };
  auto setTickets = [&](int tickets) {
    world.work([&] { world.run("UPDATE players SET tickets = ? WHERE clan = ?", {tickets, clan}); });
  };
  EXPECT_FALSE(seek(badr)["status"].toBool()) << "a member";
  // Only the stored size changes and nobody leaves, so the refusal shows that seek goes by this
  // number. It is put back right after, or the later refusals would prove nothing.
  changeClan([](Clan& clan) { --clan.size; });
  EXPECT_FALSE(seek(amal)["status"].toBool()) << "nine";
  changeClan([](Clan& clan) { ++clan.size; });
  setTickets(0);
  EXPECT_FALSE(seek(amal)["status"].toBool()) << "nobody could play";
  setTickets(1);
  // Everybody has a ticket again, but badr opts out, so nine of the ten are paid for. That is why
  // the price is 9 * kClanGameEntry and one coin less is refused.
  change(badr, [](Player& player) { player.playsForClan = false; });
  changeClan([](Clan& clan) { clan.coins = 9 * kClanGameEntry - 1; });
  EXPECT_FALSE(seek(amal)["status"].toBool()) << "one coin is missing";
  changeClan([](Clan& clan) { clan.coins = 1000; });

  // The second pass sends the same request id, as a client does when an answer got lost. It gets
  // the same balance, so the entry is paid once.
  for (int repeated = 0; repeated < 2; ++repeated) {
    const auto reply = seek(amal, "tap");
    EXPECT_EQ(reply["data"]["clan_coins"], 1000 - 9 * kClanGameEntry);
    EXPECT_FALSE(reply["data"].has("game"));
  }
  // A new request id is no repeat, so it is refused while the clan is still waiting.
  EXPECT_FALSE(seek(amal, "another")["status"].toBool());
  const auto started = told(topic("clan", clan), Event::Clan_GAME_STARTED)["data"];
  EXPECT_EQ(started["clan_member"]["player"]["id"], amal);
  EXPECT_EQ(started["coins"], 1000 - 9 * kClanGameEntry);
  EXPECT_TRUE(clanOf(badr)["clan"]["waiting_for_opponent"].toBool());

  letPass(60);
  EXPECT_GT(told(topic("clan", clan), Event::Clan_GAME_FOUND)["data"]["game_id"].toInt64(), 0);
  const auto now = clanOf(amal);
  EXPECT_FALSE(now["clan"]["waiting_for_opponent"].toBool());
  EXPECT_TRUE(now["can_play"].toBool());
  ASSERT_EQ(now["games"].size(), 1u);
  EXPECT_EQ(now["games"][0]["state"], "PLAYING");
  EXPECT_EQ(game(amal, now["games"][0]["id"].toInt64())["rounds"].size(), 19u);
  EXPECT_FALSE(seek(amal)["status"].toBool()) << "already playing";
  EXPECT_TRUE(post("/clan/game/status", Json::object(), badr)["data"]["play_flag"].toBool());

  order("clan_end", Json::object({{"id", clan}, {"result", 1}}));
  // The id was used for the game that has just ended. It now starts a new search instead of
  // bringing back the old answer.
  EXPECT_TRUE(seek(amal, "tap")["status"].toBool());
  EXPECT_TRUE(clanOf(amal)["clan"]["waiting_for_opponent"].toBool()) << "the first game is over";
}

TEST_F(ClanGames, BringPeoplesClansTogetherAtOnce) {
  const auto other = found(dana);
  order("clan_ready", Json::object({{"player", dana}}));
  // The first clan to seek finds nobody waiting, so its reply has no game. The second one gets the
  // game in its reply without any time passing, and the first hears of it through Clan_GAME_FOUND.
  EXPECT_FALSE(seek(amal)["data"].has("game"));
  const auto met = seek(dana)["data"]["game"];
  EXPECT_EQ(met["opponent"]["id"], clan);
  EXPECT_EQ(clanOf(amal)["games"][0]["opponent"]["id"], other);
  EXPECT_EQ(clanOf(amal)["games"][0]["id"], met["id"]);
  EXPECT_FALSE(told(topic("clan", clan), Event::Clan_GAME_FOUND).isNull());

  const auto id = met["id"].toInt64(), round = game(amal, id)["rounds"][4]["id"].toInt64();
  play(round, 6, amal);
  // The other side hears of a finished round while its own member may still have to play it. Each
  // value is therefore sealed and opens with the text of its question id.
  const auto heard = told(topic("clan", other), Event::Clan_GAME_OPPONENT_PLAYED_ENCRYPTED)["data"];
  const auto& results = heard["clanRound"]["opponent_results"];
  ASSERT_EQ(results.size(), 10u);
  EXPECT_EQ(open(results[0]["status"], results[0]["question_id"].toText()), "1");
  EXPECT_EQ(open(results[6]["answer"], results[6]["question_id"].toText()), "0");
  EXPECT_FALSE(ask("/clan/game/round/fetch", round, dana)["status"].toBool()) << "it would tell the answers";
  // Both sides get the same questions in the same order, which is what makes their results
  // comparable.
  const auto same = ask("/clan/game/play", round, dana)["data"]["round"];
  EXPECT_EQ(told(topic("clan", clan), Event::Clan_GAME_OPPONENT_BUSY)["data"]["round_id"], round);
  EXPECT_EQ(same["opponent_results"][0]["question_id"], same["my_results"][0]["question_id"]);
  submit(round, answers(same, 10), dana);
  EXPECT_EQ(game(amal, id)["my_score"], 6);
  EXPECT_EQ(game(amal, id)["opponent_score"], 10);
  // Now that both sides have played, the round may be fetched, and the opponent's results are
  // plain numbers instead of sealed text.
  const auto review = ask("/clan/game/round/fetch", round, amal)["data"]["round"];
  EXPECT_EQ(review["questions"].size(), 10u);
  EXPECT_EQ(review["opponent_results"][9]["status"], 1);
  EXPECT_FALSE(post("/clan/game/fetch", Json::object({{"game_id", id}}), eyad)["status"].toBool());
}

TEST_F(ClanGames, GiveARoundToOneMemberWhoMayGoOnWithIt) {
  const auto id = begun();
  const auto rounds = game(amal, id)["rounds"];
  const auto first = rounds[0]["id"].toInt64();
  const auto begun = ask("/clan/game/play", first, amal)["data"]["round"];
  EXPECT_EQ(begun["our_player"]["id"], amal);
  ASSERT_EQ(begun["my_results"].size(), 10u);
  // An answer of -1 stands for a question that hasn't been answered yet.
  EXPECT_EQ(begun["my_results"][9]["answer"], -1);
  EXPECT_EQ(told(topic("clan", clan), Event::Clan_GAME_PLAYER_BUSY)["data"]["clan_member"]["player"]["id"],
            amal);
  EXPECT_FALSE(ask("/clan/game/play", first, badr)["message"].toText("").empty());
  // Whoever holds the round may ask for it again and gets the same questions in the same order, so
  // a broken connection doesn't cost the round. It takes no second ticket either.
  const auto again = ask("/clan/game/play", first, amal)["data"]["round"];
  for (size_t i = 0; i < 10; ++i)
    EXPECT_EQ(again["my_results"][i]["question_id"], begun["my_results"][i]["question_id"]);
  EXPECT_EQ(member(amal)["allowed_play_times"], 4);
  EXPECT_FALSE(submit(first, answers(begun, 10), badr)["status"].toBool()) << "it isn't his";

  auto sent = answers(begun, 7);
  // Two hints cost 90 coins in all, which leaves 1910. The repeated submission below returns the
  // same balance, so they are paid for once.
  for (size_t i : {0u, 1u}) sent.at(i).set("hint", sealed(world, "1", sent[i]["question_id"].toText()));
  for (int repeated = 0; repeated < 2; ++repeated) {
    const auto reply = submit(first, sent, amal)["data"];
    EXPECT_EQ(reply["player_coins"], 2000 - 30 - 60);
    EXPECT_EQ(reply["new_score"], 0) << "without this round";
    EXPECT_TRUE(reply["can_play"].toBool());
  }
  EXPECT_EQ(told(topic("clan", clan),
                 Event::Clan_GAME_PLAYER_PLAYED)["data"]["clanRound"]["my_results"][0]["status"],
            1);

  play(rounds[1]["id"].toInt64(), 2, amal);
  const auto me = member(amal);
  EXPECT_EQ(me["allowed_play_times"], 4) << "one ticket for the whole game";
  EXPECT_EQ(me["current_played_rounds_count"], 2);
  EXPECT_FALSE(clanOf(amal)["can_play"].toBool());
  // Two rounds are all that amal may play in this game, so a third is refused although she has
  // tickets left. The same round is then refused to badr for want of a ticket.
  EXPECT_FALSE(ask("/clan/game/play", rounds[2]["id"].toInt64(), amal)["status"].toBool());
  change(badr, [](Player& player) { player.tickets = 0; });
  EXPECT_FALSE(ask("/clan/game/play", rounds[2]["id"].toInt64(), badr)["status"].toBool());
  // Seven right answers in the first round and two in the second make nine. The repeated
  // submission hasn't counted twice.
  EXPECT_EQ(game(badr, id)["my_score"], 9);
}

TEST_F(ClanGames, BringPointsToTheClanAndARewardToWhoeverPlayed) {
  int score = 0;
  for (int result : {1, 0, -1}) {
    const auto id = begun();
    play(game(amal, id)["rounds"][0]["id"].toInt64(), 4, amal);
    const int coins = playerOf(amal).coins, xp = playerOf(amal).xp;
    order("clan_end", Json::object({{"id", clan}, {"result", result}}));
    // Only a win or a tie brings points: 1 adds kWonClanPoints, 0 adds kTiedClanPoints and -1 adds
    // nothing. The sum runs on over the three games, as the clan's score does.
    score += result > 0 ? kWonClanPoints : result ? 0 : kTiedClanPoints;
    EXPECT_EQ(clanWith(clan).score, score);
    EXPECT_FALSE(told(topic("clan", clan), Event::Clan_GAME_FINISHED).isNull());
    const auto live = told(topic("player", amal), Event::Player_Clan_Reward)["data"];
    EXPECT_EQ(live["game_id"], id);
    // Loading the rewards doesn't use them up. The same one comes back, equal to the live event,
    // until it is claimed.
    for (int load = 0; load < 2; ++load) {
      ASSERT_EQ(rewards(amal).size(), 1u) << "told until it is claimed";
      EXPECT_EQ(rewards(amal)[0], live);
    }
    EXPECT_EQ(live["my_score"].toInt() > live["opponent_clan_score"].toInt(), result > 0);
    // The end of the game pays nothing by itself; the coins come with the claim.
    EXPECT_EQ(playerOf(amal).coins, coins);
    const int added = result > 0 ? kWonClanCoins : result ? kLostClanCoins : kTiedClanCoins;
    EXPECT_EQ(live["added_coins"], added);
    // The second claim returns the first one's answer and adds nothing, so a claim may be sent
    // again.
    const auto first = claim(amal, id), again = claim(amal, id);
    EXPECT_EQ(first["new_coin"], coins + added);
    EXPECT_EQ(again, first);
    EXPECT_EQ(playerOf(amal).coins, coins + added);
    EXPECT_EQ(playerOf(amal).xp, xp + (result > 0 ? 6 : result ? 2 : 4));
    EXPECT_EQ(rewards(amal).size(), 0u);
    EXPECT_EQ(rewards(badr)[0]["added_coins"], 0) << "he hasn't played";
    claim(badr, id);
    EXPECT_FALSE(submit(id * 100 + 2, Json::array(), amal)["status"].toBool());
  }
  const auto mine = clanOf(amal);
  ASSERT_EQ(mine["games"].size(), 3u);
  EXPECT_FALSE(mine["can_play"].toBool());
  const auto reply = post("/clan/statistics", Json::object({{"clan_id", clan}}), amal)["data"]["statistic"];
  for (const char* count : {"won_count", "tied_count", "lost_count"}) EXPECT_EQ(reply[count], 1);
  EXPECT_GT(reply["weekly_max_correct_answers"].toInt(), 0);
  // All three games fall within the same week, so the weekly total equals the overall one. The
  // average is taken per game, hence the division by three.
  EXPECT_EQ(reply["total_correct_answers"], reply["weekly_total_correct_answers"]);
  EXPECT_DOUBLE_EQ(reply["average_score"].toDouble(), reply["total_correct_answers"].toDouble() / 3);
  const auto honours =
      post("/player/statistics", Json::object({{"user_id", amal}}), amal)["data"]["statistic"]["honors"];
  ASSERT_EQ(honours.size(), 1u);
  EXPECT_EQ(honours[0]["id"], 8);
}

TEST_F(ClanGames, AreToldOneByOneOnlyToWhoeverPlayed) {
  int64_t latest = 0;
  for (int i = 0; i < 3; ++i) {
    latest = begun();
    play(game(amal, latest)["rounds"][0]["id"].toInt64(), 4, amal);
    order("clan_end", Json::object({{"id", clan}, {"result", 1}}));
  }
  EXPECT_EQ(rewards(amal).size(), 3u);
  // Having played in none of the three, badr hears of the latest game only, while amal keeps a
  // reward for each of hers.
  ASSERT_EQ(rewards(badr).size(), 1u);
  EXPECT_EQ(rewards(badr)[0]["game_id"], latest);
}

TEST_F(ClanGames, BringNothingToWhoeverPlayedForTheOthersOrOnlyBegan) {
  const auto other = found(dana);
  order("clan_ready", Json::object({{"player", dana}}));
  seek(amal);
  const auto id = seek(dana)["data"]["game"]["id"].toInt64();
  const auto rounds = game(amal, id)["rounds"];
  play(rounds[0]["id"].toInt64(), 9, badr);
  ask("/clan/game/play", rounds[1]["id"].toInt64(), dana);
  // He played for the clan that loses and now joins the one that wins, while dana only began a
  // round for the winners. Both are told of the clan's points, but neither gets coins or
  // experience.
  post("/clan/leave", Json::object(), badr);
  join(badr, other);
  order("clan_end", Json::object({{"id", other}, {"result", 1}}));
  for (const auto who : {badr, dana}) {
    const auto reward = rewards(who).at(0);
    EXPECT_EQ(reward["clan_added_score"], kWonClanPoints);
    EXPECT_EQ(reward["added_coins"], 0);
    EXPECT_EQ(reward["added_xp"], 0);
  }
}

TEST_F(ClanGames, WaitForARoundThatWasBegunInTimeButNotForEver) {
  // With this switch off, the scores below come from the answers given in the test alone.
  world.switches.opponents = false;
  const auto id = begun();
  const auto rounds = game(amal, id)["rounds"];
  ask("/clan/game/play", rounds[0]["id"].toInt64(), badr);
  letPass(kClanGameSeconds - 60);
  const auto late = ask("/clan/game/play", rounds[1]["id"].toInt64(), amal)["data"]["round"];
  // The game's time ran out 60 seconds ago. No round can be begun any more, but one begun before
  // the end may still be submitted.
  letPass(120);
  EXPECT_FALSE(ask("/clan/game/play", rounds[2]["id"].toInt64(), amal)["status"].toBool()) << "too late";
  EXPECT_TRUE(submit(rounds[1]["id"].toInt64(), answers(late, 3), amal)["status"].toBool());
  // By now the time of every round that was begun has run out as well, so the game expires. A
  // repeat of what was accepted still succeeds, while badr's round, never submitted, is refused.
  letPass(kClanRoundSeconds);
  EXPECT_EQ(game(amal, id)["state"], "EXPIRED");
  EXPECT_EQ(game(amal, id)["my_score"], 3);
  EXPECT_TRUE(submit(rounds[1]["id"].toInt64(), answers(late, 3), amal)["status"].toBool()) << "sent again";
  EXPECT_FALSE(submit(rounds[0]["id"].toInt64(), answers(late, 3), badr)["status"].toBool());
  EXPECT_EQ(rewards(amal)[0]["my_score"], 3);
}

TEST_F(ClanGames, WaitForARoundThatWasGoneOnWithInTimeButNotForEver) {
  world.switches.opponents = false;
  const auto id = begun(), round = game(amal, id)["rounds"][0]["id"].toInt64();
  ask("/clan/game/play", round, amal);
  letPass(kClanGameSeconds - 60);
  // Going on with the round before the game's end starts its time anew, so it counts from here and
  // not from the first call.
  ask("/clan/game/play", round, amal);
  letPass(kClanRoundSeconds - 1);
  // This call comes one second before the round's time is up and doesn't renew it. The submission
  // one second later is therefore refused.
  const auto late = ask("/clan/game/play", round, amal)["data"]["round"];
  EXPECT_EQ(game(amal, id)["state"], "PLAYING");
  letPass(1);
  EXPECT_FALSE(submit(round, answers(late, 3), amal)["status"].toBool());
}

TEST(ClanGame, IsWonByBothWhenNobodyErrs) {
  ClanGame game{.rounds = std::vector<ClanRound>(kClanGameRounds)};
  for (auto& round : game.rounds)
    for (auto& side : round.sides) side.correct = kClanRoundQuestions;
  for (int side : {0, 1}) EXPECT_EQ(outcomeOf(game, side), Outcome::Won);
  // One wrong answer is enough to lose against a flawless side. Once both sides have one, their
  // scores are equal again, but without full marks that is a tie.
  game.rounds[0].sides[0].correct = 9;
  EXPECT_EQ(outcomeOf(game, 0), Outcome::Lost);
  game.rounds[0].sides[1].correct = 9;
  EXPECT_EQ(outcomeOf(game, 1), Outcome::Tied);
}

// With the real broker, and with what tests of the client use.
TEST(ClanGame, IsHeardByEveryMember) {
  LocalServer server;
  PlayerClient amal{server.settings()}, badr{server.settings()};
  server.opponents(false);
  for (auto* player : {&amal, &badr}) {
    player->signUp();
    player->load();
  }
  const auto clan = server.readyClan(amal.id);
  server.joinClan(badr.id, clan);
  // Without a ticket badr couldn't play his round further down.
  server.setPlayer(badr.id, "tickets", 1);
  // He has to listen before amal seeks, or he could miss the first event.
  ASSERT_TRUE(badr.subscribe(badr.clanTopic(clan)));
  const auto type = [](Event event) { return static_cast<int>(event); };

  amal.seekClanGame();
  EXPECT_EQ(badr.event(type(Event::Clan_GAME_STARTED))["clan_member"]["player"]["id"], amal.id);
  const auto game = server.findOpponent(clan);
  EXPECT_EQ(badr.event(type(Event::Clan_GAME_FOUND))["game_id"], game);
  // Numbers count from one, so round 3 is found at index 2. It is first only begun and then
  // finished by the next call, and each step has its own event.
  server.memberPlays(clan, {.other = true, .number = 3, .onlyBegins = true});
  EXPECT_EQ(badr.event(type(Event::Clan_GAME_OPPONENT_BUSY))["round_id"],
            badr.clanGame(game)["rounds"][2]["id"]);
  server.memberPlays(clan, {.other = true, .number = 3, .correct = 8});
  EXPECT_EQ(badr.event(type(Event::Clan_GAME_OPPONENT_PLAYED_ENCRYPTED))["clanRound"]["number"], 3);
  server.memberPlays(clan, {.correct = 7});
  // A member's 7 and badr's 10 make the 17 checked next.
  badr.playClanRound(badr.clanGame(game)["rounds"][2]["id"].toInt64(), 10);
  EXPECT_EQ(amal.clanGame(game)["my_score"], 17);
  EXPECT_EQ(amal.clanGame(game)["opponent_score"], 8);
  server.endClanGame(clan, -1);
  badr.event(type(Event::Clan_GAME_FINISHED));
  // The opponents stood at 8 against 17. Ending the game as a loss lifts them to 18, one more than
  // badr's clan has.
  EXPECT_EQ(badr.event(type(Event::Player_Clan_Reward))["opponent_clan_score"], 18);
}
