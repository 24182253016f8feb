/*
 * Plays the record mode through its requests, as a phone would: start() opens a game, answer()
 * carries it on, and wrong answers use up the rockets until it is over. request() keeps the data
 * of the latest reply in last, from which the other helpers take the open question, the score and
 * the rockets, so each answer depends on the reply before it. rightChoice() looks into the world
 * for the solution that the replies withhold. send() and ask() leave last as it is.
 */
#include "server/client_config.h"
#include "server/players/people.h"
#include "server/record/records.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct RecordMode : WorldTest {
  const Session session = *world.tokens.readAccess(signUp("a"));
  // Read from session, which therefore has to be declared before it.
  const int64_t me = session.player;
  Json last;  // "data" of the latest reply
  int taps = 0;

  // Below this level a game is refused, so each test begins with a player who has just reached it.
  RecordMode() {
    change([](Player& player) { player.level = kRecordLevel; });
  }
  template <class Change>
  void change(Change how) {
    world.work([&] { how(world.player(me)); });
  }
  // Gives a copy made inside world.work(), so that a test can hold it against the player's state
  // after a further request.
  Player player() {
    Player copy;
    world.work([&] { copy = world.player(me); });
    return copy;
  }

  Json ask(const std::string& path, const Json& form = Json::object()) {
    return post(path, form, world.tokens.access(session));  // an old token would have ended
  }
  Json send(const std::string& path, Json form) { return ask("/record/" + path, form.set("user_id", me)); }
  // Requires success and returns a reference to last, which the next request overwrites. Whoever
  // needs a reply for longer has to copy it.
  const Json& request(const std::string& path, const Json& form) {
    const auto reply = send(path, form);
    EXPECT_TRUE(reply["status"].toBool()) << path << reply.dump();
    return last = reply["data"];
  }
  // Each call makes a new number, "tap1", then "tap2". The server treats the same number as a
  // repeated request, so a test that wants a repeat sends one form twice.
  Json tapped(Json form = Json::object()) { return form.set("request_id", "tap" + std::to_string(++taps)); }

  const Json& start(int category = kAllCategories) {
    return request("game/submit", tapped(Json::object({{"category_id", category}})));
  }
  // The question's number arrives encrypted and goes back decrypted. It comes from last, so the
  // latest reply must contain a question.
  Json choosing(int choice) {
    const auto id = world.cipher.Decrypt(last["question"]["id_enc"].toText(), "");
    return Json::object({{"answered_choice", choice}, {"question_id", id}, {"type", 1}});
  }
  int rightChoice() {
    int choice = 0;
    world.work([&] { choice = world.question(world.recordGame(me).question).correct; });
    return choice;
  }
  // Gives another valid choice: 1 becomes 2, and 4 becomes 4 % 4 + 1 = 1.
  int wrongChoice() { return rightChoice() % 4 + 1; }
  const Json& answer(int choice) { return request("game/submit", choosing(choice)); }
  void getRight(int times) {
    while (times--) answer(rightChoice());
  }
  const Json& user() const { return last["user"]; }
  int rockets() const { return user()["current_rocket"].toInt(); }
  int score() const { return user()["current_score"].toInt(); }
  bool isOver() const { return !last.has("question"); }
  void loseAllRockets() {
    // One more than there are rockets: a wrong answer takes a rocket, and the one given without
    // any left ends the game. 0 is wrong for every question, as the choices begin with 1.
    for (int i = 0; i <= kRockets; ++i) answer(0);
  }

  Json list(const std::string& type, int category = kAllCategories) {
    return ask("/player/rank/record", Json::object({{"list_type", type}, {"category_id", category}}))["data"];
  }
  // From 1; 0 when the player isn't there.
  int placeIn(const Json& rows) const {
    for (size_t i = 0; i < rows.size(); ++i)
      if (rows[i]["user_info"]["id"].toInt64() == me) return static_cast<int>(i) + 1;
    return 0;
  }
};

}  // namespace

TEST_F(RecordMode, PlaysThroughThreeZonesWithAllHintsAndASecondChance) {
  start();
  EXPECT_TRUE(last["zone"]["has_zone_changed"].toBool());
  int coins = player().coins, won = 0;
  for (int zone = 1; zone <= 3; ++zone) {
    // A copy, because the answers below replace last while the figures of this zone are still
    // needed.
    const Json entered = last["zone"];
    ASSERT_EQ(entered["zone_number"].toInt(), zone);
    // All but the last question of the zone leave it unchanged; the one after that must lead into
    // the next zone.
    getRight(entered["questions_count"].toInt() - 1);
    EXPECT_FALSE(last["zone"]["has_zone_changed"].toBool());
    getRight(1);
    EXPECT_TRUE(last["zone"]["has_zone_changed"].toBool());
    EXPECT_EQ(score(), entered["end_zone_question"].toInt());
    won += entered["end_zone_reward"].toInt();
    // The reply gives the sum of all zones so far, not just the latest reward.
    EXPECT_EQ(last["game"]["game_awards"]["added_coins"].toInt(), won);
    EXPECT_EQ(user()["coin_amount"].toInt(), coins + won);
  }
  // Many answers, but one game, so a single heart is gone.
  EXPECT_EQ(player().hearts, kMaxHearts - 1);

  const Json prices = last["zone"]["hint_config"];
  coins += won;
  // Takes the price off the expected coins and returns the rest, so it must be called once for
  // each hint and in the order of their use. Further down it is called for this effect alone.
  auto paid = [&](size_t hint) { return coins -= prices[hint]["price"].toInt(); };
  const int right = rightChoice();
  const Json removed = send("hint/delete_wrong", {})["data"];
  EXPECT_EQ(removed["new_coins"].toInt(), paid(0));
  ASSERT_EQ(removed["wrong_choices"].size(), 2u);
  for (const auto& choice : removed["wrong_choices"].items()) EXPECT_NE(choice.toInt(), right);
  answer(right);

  EXPECT_EQ(send("hint/answer_again", {})["data"]["new_coins"].toInt(), paid(1));
  const Json question = last["question"]["id_enc"];
  // After this hint a wrong answer keeps the same question open and costs no rocket; the full
  // number of rockets is checked after the next hints.
  answer(wrongChoice());
  EXPECT_TRUE(last["answer_again"].toBool());
  EXPECT_EQ(world.cipher.Decrypt(last["question"]["id_enc"].toText(), ""),
            world.cipher.Decrypt(question.toText(), ""));
  getRight(1);
  EXPECT_FALSE(last.has("answer_again"));

  const Json shares = send("hint/answer_percentage", {})["data"]["choice_answer_stats"];
  paid(2);
  ASSERT_EQ(shares.size(), 4u);
  EXPECT_EQ(shares[0].toInt() + shares[1].toInt() + shares[2].toInt() + shares[3].toInt(), 100);

  const int before = score(), skipped = rightChoice();
  // Skipping reveals the right answer, but brings no point and takes no rocket.
  request("hint/answer_skip", tapped());
  EXPECT_EQ(user()["coin_amount"].toInt(), paid(3));
  EXPECT_EQ(last["prev_question_correct_answer"].toInt(), skipped);
  EXPECT_EQ(score(), before);
  EXPECT_EQ(rockets(), kRockets);

  answer(wrongChoice());
  EXPECT_EQ(rockets(), kRockets - 1);
  answer(0);
  answer(0);
  answer(0);
  EXPECT_TRUE(isOver());
  ASSERT_TRUE(user()["can_survive"].toBool());
  coins -= user()["survive_cost"].toInt();
  // The game goes on with a single rocket, which is why two wrong answers end it further down.
  request("game/survive", tapped(Json::object({{"state", "True"}})));
  EXPECT_EQ(user()["coin_amount"].toInt(), coins);
  EXPECT_FALSE(isOver());
  getRight(1);
  answer(0);
  answer(0);
  EXPECT_TRUE(isOver());
  EXPECT_FALSE(user()["can_survive"].toBool()) << "there is one second chance";

  const Json loaded = ask("/player/load")["data"]["player"];
  // The three zones end at question 20. One right answer each after removing wrong choices, after
  // answering again and after surviving makes 23; the skipped question adds nothing.
  for (const char* record : {"daily_record", "weekly_record", "all_time_record", "last_score_record"})
    EXPECT_EQ(loaded[record].toInt(), 23) << record;
  const Json profile = ask("/player/statistics", Json::object({{"user_id", me}}))["data"];
  EXPECT_EQ(profile["record"]["best_record"].toInt(), 23);
}

TEST_F(RecordMode, HidesTheRightAnswerUntilItIsGiven) {
  start();
  const Json question = last["question"];
  EXPECT_TRUE(question["super_encryption"].toBool());
  const auto id = world.cipher.Decrypt(question["id_enc"].toText(), "");
  // The answer time is decrypted with the question's number, so a client has to decrypt that
  // number first.
  EXPECT_EQ(world.cipher.Decrypt(last["zone"]["answer_time"].toText(), id), "20");
  EXPECT_FALSE(question.has("answer") || question.has("answer_percentage"));
  EXPECT_EQ(question["choices"].size(), 4u);
  const int right = rightChoice();
  answer(right);
  EXPECT_EQ(last["prev_question_correct_answer"].toInt(), right);
}

// Each request comes twice, as when its reply got lost.
TEST_F(RecordMode, AnswersARepeatedRequestAsTheFirstTime) {
  // Sends the very same form again. The reply must be equal and the player unchanged, so nothing
  // is paid, spent or counted a second time.
  auto twice = [&](const std::string& path, const Json& form) {
    const Json first = request(path, form);
    const auto before = player();
    EXPECT_EQ(send(path, form)["data"], first) << path;
    EXPECT_EQ(player(), before) << path;
  };
  twice("game/submit", tapped(Json::object({{"category_id", kAllCategories}})));
  twice("game/submit", choosing(rightChoice()));
  twice("hint/answer_skip", tapped());
  const Json question = last;
  twice("hint/delete_wrong", Json::object());
  // The reply to this hint holds no question, so the former one is put back for choosing() to
  // read.
  last = question;
  twice("game/submit", choosing(0));
  // The wrong answer above took one rocket, so this many more end the game: the first ones use up
  // the rest and the last one finds none.
  for (int i = 0; i < kRockets; ++i) answer(0);
  twice("game/survive", tapped(Json::object({{"state", "True"}})));
  EXPECT_EQ(score(), 1);
  EXPECT_EQ(rockets(), 1);
  start();
  // A heart is spent with the first answer and not with the start, so the new game needs one
  // before the hearts are counted.
  answer(0);
  EXPECT_EQ(player().hearts, kMaxHearts - 2) << "another tap is another game";
}

TEST_F(RecordMode, RefusesWhatIsNotToBeHad) {
  // Checks that the request fails and leaves the player as they were, and returns the message for
  // tests that expect a certain one.
  auto refused = [&](const std::string& path, const Json& form) {
    const auto before = player();
    const auto reply = send(path, form);
    EXPECT_FALSE(reply["status"].toBool()) << path << form.dump();
    EXPECT_EQ(player(), before);
    return reply["message"].toText();
  };
  const auto general = Json::object({{"category_id", kAllCategories}});
  // No game is open yet, so answering, surviving and skipping have nothing to refer to.
  refused("game/submit", Json::object({{"answered_choice", 1}, {"question_id", 5}}));
  refused("game/survive", Json::object({{"state", "True"}}));
  refused("hint/answer_skip", {});
  refused("game/submit", Json::object({{"category_id", 161}}));  // an Arabic one
  change([](Player& player) { player.level = kRecordLevel - 1; });
  EXPECT_EQ(refused("game/submit", general), phrases::kLevelTooLow.en);
  // With heartsAt at this moment no heart can have grown back in the meantime.
  change([](Player& player) { player.level = kRecordLevel, player.hearts = 0, player.heartsAt = now(); });
  EXPECT_EQ(refused("game/submit", general), phrases::kNoHeart.en);
  EXPECT_FALSE(ask("/record/game/submit", Json::object({{"user_id", me + 1}}))["status"].toBool());

  change([](Player& player) { player.hearts = 1, player.coins = 10; });
  start();
  // A game is open now, yet an answer that names another question than the open one is still
  // refused.
  refused("game/submit", Json::object({{"answered_choice", 1}, {"question_id", 5}}));
  EXPECT_EQ(refused("hint/delete_wrong", {}), phrases::kTooFewCoins.en);
  // Without a point there would be no second chance anyway; this one leaves the lack of coins as
  // the only reason.
  answer(rightChoice());
  loseAllRockets();
  EXPECT_TRUE(isOver());
  EXPECT_FALSE(user()["can_survive"].toBool()) << "with too few coins";
}

TEST_F(RecordMode, CountsAGameThatBreaksOff) {
  start();
  getRight(3);
  // Starting anew closes the unfinished game, and its three points count as the last and the best
  // record.
  start();
  EXPECT_EQ(last["record"]["last_game_record"].toInt(), 3);
  EXPECT_EQ(last["record"]["best_record"].toInt(), 3);
  EXPECT_EQ(score(), 0);
  loseAllRockets();
  EXPECT_TRUE(isOver());
  EXPECT_FALSE(user()["can_survive"].toBool()) << "there is nothing to save";
  const Json loaded = ask("/player/load")["data"]["player"];
  // The second game ended without a point and replaces the last record, but not the best one.
  EXPECT_EQ(loaded["last_score_record"].toInt(), 0);
  EXPECT_EQ(loaded["all_time_record"].toInt(), 3);
}

TEST_F(RecordMode, TakesNothingForAGameThatNobodySaw) {
  change([](Player& player) { player.hearts = 1, player.lastRecord = 7; });
  start();  // its reply gets lost, and the phone is switched off
  // Neither the heart nor the last record is touched by a start that no answer followed.
  EXPECT_EQ(ask("/player/load")["data"]["player"]["hearts"].toInt(), 1);
  EXPECT_EQ(player().lastRecord, 7);
  start();
  answer(0);
  answer(0);
  // Two answers take one heart together, as only the first answer of a game spends it.
  EXPECT_EQ(player().hearts, 0);
  EXPECT_EQ(player().lastRecord, 0);
}

TEST_F(RecordMode, GoesOnWhenTheLastHeartWasSpentElsewhere) {
  change([](Player& player) { player.hearts = 1; });
  start();
  // Falls between the start and the first answer, which would normally spend the heart. The game
  // must go on, and the hearts must stay at 0 instead of falling below it.
  change([](Player& player) { player.hearts = 0; });  // on another phone
  send("hint/delete_wrong", {});
  answer(rightChoice());
  EXPECT_EQ(score(), 1);
  EXPECT_EQ(player().hearts, 0);
}

TEST_F(RecordMode, KeepsAPlayersOwnRecordsInAllLanguages) {
  start();
  getRight(2);
  language = "fa";
  const Json loaded = ask("/player/load")["data"]["player"];
  for (const char* record : {"daily_record", "weekly_record", "all_time_record"})
    EXPECT_EQ(loaded[record].toInt(), 2) << record;
  EXPECT_EQ(ask("/player/statistics", Json::object({{"user_id", me}}))["data"]["record"]["best_record"], 2);
  start();
  EXPECT_EQ(last["record"]["weekly_record"].toInt(), 2);
  // One point in the second language is less than the record of 2. Were the languages counted
  // apart it would show 1, and were they added up, 3.
  getRight(1);
  EXPECT_EQ(ask("/player/load")["data"]["player"]["all_time_record"].toInt(), 2);
}

TEST_F(RecordMode, CountsForTheClanOfItsStartAlone) {
  std::array<int64_t, 2> clans{};
  world.work([&] {
    for (auto& clan : clans) clan = world.add(Clan{.edition = Edition::English}).id;
  });
  auto enter = [&](int64_t clan) { change([clan](Player& player) { player.clan = clan; }); };
  enter(clans[0]);
  start();
  getRight(2);
  enter(clans[1]);
  // This third point counts for neither clan: the first keeps 2 although the game goes on, and the
  // second gets nothing from a game begun elsewhere.
  getRight(1);
  auto record = [&](int64_t clan) { return recordOf(world, {clanRecordBoard(Edition::English)}, clan); };
  EXPECT_EQ(record(clans[0]), 2);
  EXPECT_EQ(record(clans[1]), 0);
}

TEST_F(RecordMode, TakesAsLongAsThePlayerRests) {
  start();
  // A rest of 23 hours is accepted, and surviving still works 25 hours after the start. The rest
  // of 25 hours at the end is too long, and the answer is refused.
  Clock::advance(23 * 3600);
  answer(rightChoice());
  EXPECT_EQ(score(), 1);
  loseAllRockets();
  Clock::advance(7200);
  request("game/survive", tapped(Json::object({{"state", "True"}})));
  EXPECT_FALSE(isOver());
  Clock::advance(25 * 3600);
  EXPECT_FALSE(send("game/submit", choosing(rightChoice()))["status"].toBool());
}

TEST_F(RecordMode, GrowsHeartsFromTheFirstThatWasSpent) {
  // By this old time the next heart would be due in ten seconds. While the hearts are full it
  // means nothing, so spending one must set it to the present, or the heart would come back almost
  // at once.
  change([](Player& player) { player.heartsAt = now() - kHeartSeconds + 10; });
  start();
  answer(0);
  EXPECT_EQ(user()["heart_amount"].toInt(), kMaxHearts - 1);
  EXPECT_EQ(user()["last_heart_revived_at"].toInt64(), now());
}

TEST_F(RecordMode, KeepsRecordsByCategory) {
  constexpr int kCategory = 147;
  start(kCategory);
  EXPECT_EQ(last["question"]["category_id"].toInt(), kCategory);
  getRight(2);
  const Json categories = send("category_game/list", {})["data"]["category_list"];
  int played = 0;
  for (const auto& category : categories.items()) {
    const bool own = category["category_id"].toInt() == kCategory;
    // Only the category that was played may show the 2 points; every other one has to stay at 0.
    EXPECT_EQ(category["my_best_record"].toInt(), own ? 2 : 0);
    EXPECT_GE(category["best_record"].toInt(), category["my_best_record"].toInt());
    played += own;
  }
  EXPECT_EQ(played, 1);
  // A game in one category doesn't count for the list of all categories, where the player is
  // therefore missing.
  EXPECT_EQ(placeIn(list("show_users_daily_record")["daily_rank"]), 0);
  EXPECT_EQ(placeIn(list("show_category_users_daily_record", kCategory)["daily_rank"]), 1);
}

TEST_F(RecordMode, ListsThePlayerWhereverTheyStand) {
  world.run(
      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200) "
      "INSERT INTO players (name, edition) SELECT 'Player' || i, 2 FROM n");
  world.work([&] {
    for (const auto& row :
         world.rows("SELECT id FROM players WHERE name GLOB 'Player[1-9]*' AND id != ?", {me}))
      if (const auto id = row["id"].toInt64(); id <= me + 200)
        reach(world, recordBoard(Edition::English), id, static_cast<int>(id - me) * 2);
  });
  const RecordList today{recordBoard(Edition::English), Period::Day};
  struct Case {
    int score, place, row;  // in the list
  };
  // A list shows the first 30 and then the player with up to 10 above them. With 201 points, the
  // 100 players from 202 to 400 are better, so the place is 101 but the row 30 + 10 + 1 = 41. With
  // 331, only 35 are better, so place and row are both 36. The scores rise because all cases share
  // one day.
  for (auto [score, place, row] : {Case{0, 0, 0}, Case{1, 201, 41}, Case{201, 101, 41}, Case{331, 36, 36},
                                   Case{343, 30, 30}, Case{999, 1, 1}}) {
    if (score) world.work([&] { reach(world, today.board, me, score); });
    const auto rows = list("show_users_daily_record")["daily_rank"];
    ASSERT_EQ(placeIn(rows), row) << score;
    const auto ever = list("show_users_all_time_record");
    // The list of all time comes in two parts, and the player is in one of them at most, so the
    // sum is the row in that part: row 41 becomes 11 in the second, while row 30 stays in the
    // first.
    EXPECT_EQ(placeIn(ever["best_rank"]) + placeIn(ever["near_my_best_rank"]), row > 30 ? row - 30 : row);
    // Without a score there is no row to look at, and row - 1 would be no valid index.
    if (!row) continue;
    EXPECT_EQ(rows[row - 1]["record_rank"].toInt(), place);
  }
}

TEST_F(RecordMode, TellsWhoHasHeldTheRecordAndHowLong) {
  auto reachNow = [&](int64_t who, int score) {
    world.work([&] { reach(world, recordBoard(Edition::English), who, score); });
  };
  const auto other = world.tokens.readAccess(signUp("b"))->player;
  reachNow(me, 100);
  Clock::advance(500);
  // An equal score doesn't take the lead, so the time of the first player runs on through both
  // spans of 500 seconds.
  reachNow(other, 100);
  reachNow(me, 101);  // still the same lead
  Clock::advance(500);
  auto held = [&] { return list("show_users_all_time_record")["user_flag_hold_best_record"]; };
  EXPECT_EQ(held()["flag_hold_time_seconds"].toInt(), 1000);
  reachNow(other, 102);
  Clock::advance(30);
  EXPECT_EQ(held()["flag_hold_time_seconds"].toInt(), 30);
  const auto flag =
      ask("/player/statistics", Json::object({{"user_id", me}}))["data"]["record_top_flag_hold"];
  // The time stays as it was when the lead was lost; the 30 seconds since then aren't added.
  EXPECT_EQ(flag["flag_hold_time_seconds"].toInt(), 1000);
  EXPECT_FALSE(flag["active_status"].toBool());
}

TEST_F(RecordMode, HasFullListsFromTheFirstDay) {
  world.work([&] { settlePeople(world); });
  // At these moments a day has just begun, and on the Monday a week as well, so the current lists
  // have had no time to fill. The remaining time must be one whole day.
  for (int64_t midnight : {1'800'144'000LL, 1'800'230'400LL}) {  // a Sunday's and a Monday's
    Clock::hold(midnight * 1000, "UTC");
    for (int category : {kAllCategories, 147, 158}) {
      const auto one = std::string(category == kAllCategories ? "show_" : "show_category_");
      const auto today = list(one + "users_daily_record", category);
      EXPECT_GE(today["daily_rank"].size(), 1u) << category;
      EXPECT_GE(today["last_daily_rank"].size(), 3u) << category;
      EXPECT_EQ(today["remaining_daily_record_time"].toInt(), 86400);
      EXPECT_GE(list(one + "users_weekly_record", category)["weekly_rank"].size(), 1u) << category;
      EXPECT_GE(list(one + "users_weekly_record", category)["last_weekly_rank"].size(), 3u) << category;
      const auto ever = list(one + "users_all_time_record", category);
      EXPECT_GE(ever["best_rank"].size(), 20u) << category;
      EXPECT_GT(ever["user_flag_hold_best_record"]["flag_hold_time_seconds"].toInt(), 0) << category;
    }
  }
}

TEST_F(RecordMode, ComparesFriends) {
  const auto other = world.tokens.readAccess(signUp("b"))->player;
  world.work([&] {
    // A friendship is stored as two rows, one for each direction.
    world.run("INSERT INTO friends VALUES (?, ?, 0), (?, ?, 0)", {me, other, other, me});
    reach(world, recordBoard(Edition::English), other, 9);
  });
  auto friends = [&](const std::string& period) { return list("show_friends_" + period + "_record"); };
  // The player has no record yet and isn't listed, which leaves the friend alone. With 7 points
  // against 9 they come second in all three periods.
  EXPECT_EQ(friends("daily")["friends_daily_rank"].size(), 1u);
  world.work([&] { reach(world, recordBoard(Edition::English), me, 7); });
  EXPECT_EQ(placeIn(friends("daily")["friends_daily_rank"]), 2);
  EXPECT_EQ(placeIn(friends("weekly")["friends_weekly_rank"]), 2);
  EXPECT_EQ(placeIn(friends("all_time")["friends_best_rank"]), 2);
}
