/*
 * Checks the rank lists, the weekly prizes, the results among friends and the category statistics.
 * Tests change the world inside world.work() and then look at it either through a player's
 * requests or directly through functions such as leaders() and awards(). Where days matter, a test
 * advances Clock and then calls doWhatIsDue() until nothing is left, because moving the clock
 * alone pays no prizes and begins no day.
 */
#include "server/days.h"
#include "server/due.h"
#include "server/players/awards.h"
#include "server/players/people.h"
#include "server/questions/asking.h"
#include "server/record/record_people.h"
#include "server/rewards.h"
#include "server/scores.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct RankLists : WorldTest {
  const std::string token = signUp("a");
  // Members are initialised in the order of their declaration, so token has to stand before this
  // one.
  const int64_t me = idOf(token);

  // The token must be valid, as the result is dereferenced unchecked.
  int64_t idOf(const std::string& who) { return world.tokens.readAccess(who)->player; }

  Json list(const std::string& type) {
    return post("/player/rank/players", Json::object({{"type", type}}), token)["data"];
  }
  static int64_t idIn(const Json& rows, size_t place) { return rows[place]["id"].toInt64(); }
  // Counts from 0 and gives rows.size() for somebody who isn't listed, so callers compare with the
  // size to check for absence.
  static size_t placeOf(int64_t id, const Json& rows) {
    size_t place = 0;
    while (place < rows.size() && idIn(rows, place) != id) ++place;
    return place;
  }
  void setScore(int64_t id, int score) {
    world.work([&] { world.player(id).score = score; });
  }
};

}  // namespace

TEST_F(RankLists, ShowThePlayerAmongTheirNeighbours) {
  world.run(
      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1000) "
      "INSERT INTO players (name, edition, score) SELECT 'Player' || i, 2, i FROM n");
  struct Case {
    int score, rank;
    size_t place, rows;  // in "near"
  };
  // Up to 50 rows stand on either side of the player. With 500 points, 500 others are better,
  // hence rank 501 and 50 + 1 + 50 rows. With 999, only Player1000 is better, hence rank 2, but
  // Player999 with the same points is listed first, hence place 2 and 2 + 1 + 50 rows.
  for (auto [score, rank, place, rows] :
       {Case{0, 1001, 50, 51}, Case{1, 1000, 50, 51}, Case{500, 501, 50, 101}, Case{999, 2, 2, 53},
        Case{2000, 1, 0, 51}}) {
    setScore(me, score);
    const auto near = list("SCORE")["near"];
    EXPECT_EQ(near.size(), rows) << score;
    ASSERT_EQ(placeOf(me, near), place) << score;
    EXPECT_EQ(near[place]["rank"].toInt(), rank) << score;
  }
}

TEST_F(RankLists, OfTheWeekShowItsPointsAndPrizes) {
  world.work([&] { settlePeople(world); });
  auto week = list("WEEKLY");
  // Without points the player closes the list of neighbours and is missing from the top.
  EXPECT_EQ(placeOf(me, week["near"]) + 1, week["near"].size()) << "no points yet";
  EXPECT_EQ(placeOf(me, week["top"]), week["top"].size());
  // The week ends at midnight UTC: the number is 20836 whole days of 86400 seconds.
  EXPECT_EQ(week["end_time"].toInt64(), 1'800'230'400) << "Monday, 18 January 2027";
  EXPECT_EQ(week["first_reward_coins"].toInt(), 500);
  world.work([&] { addPoints(world, world.player(me), 5000); });
  week = list("WEEKLY");
  EXPECT_EQ(idIn(week["top"], 0), me);
  EXPECT_EQ(week["near"][0]["weekly_score"].toInt(), 5000);
}

TEST_F(RankLists, HavePeopleFromTheFirstDay) {
  world.work([&] { settlePeople(world); });
  for (const char* type : {"SCORE", "LEVEL", "WEEKLY", "TROPHY"}) {
    const auto top = list(type)["top"];
    EXPECT_GE(top.size(), 50u) << type;
    EXPECT_EQ(top[0]["rank"].toInt(), 1) << type;
  }
  EXPECT_GE(post("/player/rank/writers", {}, token)["data"]["top"].size(), 20u);
  for (auto edition : {Edition::Arabic, Edition::Persian, Edition::English}) {
    const auto now = leaders(world, pointsBoard(edition), Period::Week, 10);
    EXPECT_EQ(now.size(), 10u);
    // The last argument picks another week than the default. Two weeks with the same leaders and
    // points would look made up.
    EXPECT_NE(now, leaders(world, pointsBoard(edition), Period::Week, 10, 1));
  }
}

// As if each of them had played every game.
TEST_F(RankLists, ArePeoplesOwnDoing) {
  world.work([&] { settlePeople(world); });
  int beginners = 0, masters = 0;
  const auto people = world.rows("SELECT id FROM players WHERE bot");
  for (const auto& row : people) {
    const auto& one = world.player(row["id"].toInt64());
    const auto board = pointsBoard(one.edition);
    EXPECT_EQ(one.won + one.tied + one.lost, one.played) << one.name;
    // One point for a right answer, ten for a won game and five for a tie: 12 right answers, 2 won
    // games and 1 tie make 12 + 20 + 5 = 37.
    EXPECT_EQ(one.score, one.correct + 10 * one.won + 5 * one.tied) << one.name;
    EXPECT_LE(one.correct, one.played * kRounds * kQuestions) << one.name;
    EXPECT_LE(one.perfect, one.won) << one.name;
    EXPECT_LT(one.xp, maxXp(one.level)) << one.name;
    // The points of two weeks are a part of all points, so together they can't exceed them.
    EXPECT_LE(scoreIn(world, board, Period::Week, one.id) + scoreIn(world, board, Period::Week, one.id, 1),
              one.score);
    beginners += one.level < 8;
    masters += one.level > 30;
  }
  EXPECT_GE(people.size(), 500u);
  // More than four beginners to each master; the next line keeps this from holding merely because
  // there are hardly any masters.
  EXPECT_GT(beginners, 4 * masters);
  EXPECT_GT(masters, 10);
}

TEST_F(RankLists, TellHowFriendsHavePlayedAgainstEachOther) {
  const auto other = idOf(signUp("b"));
  const auto third = idOf(signUp("c"));
  Round round;
  for (auto& side : round.answers) side.fill({.choice = 1, .right = false});
  Round won = round;
  // Whoever stands first in players wins this round by one right answer; the plain round is a tie.
  won.answers[0][0].right = true;
  world.work([&] {
    for (auto id : {third, other}) world.run("INSERT INTO friends VALUES (?, ?, 0)", {me, id});
    using Phase = Game::Phase;
    // For the player these count, in order, as won, lost, won because the other one quit although
    // ahead, and tied. The game still being played and the one given up before any round count for
    // nothing, which leaves 2, 1 and 1.
    world.add(Game{.players = {me, other}, .phase = Phase::Finished, .rounds = {won}});
    world.add(Game{.players = {other, me}, .phase = Phase::Finished, .rounds = {won}});
    world.add(Game{.players = {other, me}, .phase = Phase::GivenUp, .quitter = 0, .rounds = {won}});
    world.add(Game{.players = {me, other}, .phase = Phase::Finished, .rounds = {round}});
    world.add(Game{.players = {me, other}, .phase = Phase::Playing, .rounds = {won}});
    world.add(Game{.players = {me, other}, .phase = Phase::GivenUp, .quitter = 1});
  });
  const auto form = [](int64_t id) { return Json::object({{"user_id", id}}); };
  const auto rows = post("/friends/stats", form(me), token)["data"];
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(rows[0]["user_id"].toInt64(), other);
  EXPECT_EQ(rows[0]["win"].toInt(), 2);
  EXPECT_EQ(rows[0]["loss"].toInt(), 1);
  EXPECT_EQ(rows[0]["tie"].toInt(), 1);
  EXPECT_EQ(rows[1]["win"].toInt(), 0);
  // A player may ask for their own friends only, so another's number with this token is refused.
  EXPECT_FALSE(post("/friends/stats", form(other), token)["status"].toBool());
}

// Each language has its own categories, and many of them the same questions.
TEST_F(RankLists, NameEachCategoryOfAProfileOnceAndAsTheReaderDoes) {
  constexpr int kArabicHistory = 161, kHistory = 147, kOnlyArabic = 175;
  world.work([&] {
    // The three answers for 147 are wrong and the others right. Both histories are one category to
    // the reader, so it has 1 right answer of 4, or 25 percent, under the number and name of the
    // reader's language.
    for (const int category : {kArabicHistory, kHistory, kHistory, kHistory, kOnlyArabic})
      noteAnswer(world, me, category, 161'001, category != kHistory);
  });
  const auto read = [&](const char* as) {
    language = as;
    std::string all;
    const Json profile = post("/player/statistics", Json::object({{"user_id", me}}), token)["data"];
    for (const Json& one : profile["statistic"]["categories"].items())
      all += one["category_id"].toText() + " " + one["name"].toText() + " " + one["correct_percent"].dump() +
             ", ";
    return all;
  };
  EXPECT_EQ(read("en"), "147 History 25.0, 175 Arabic 100.0, ");
  EXPECT_EQ(read("ar"), "161 تاريخ 25.0, 175 لغة عربية 100.0, ");
}

// Also when the server was off at that time, and however often it looks.
TEST_F(RankLists, OfTheWeekPayTheirWinnersOnce) {
  const auto second = idOf(signUp("b")), third = idOf(signUp("c")), fourth = idOf(signUp("d"));
  auto coins = [&](int64_t id) { return world.player(id).coins; };
  const int before = coins(me);
  world.work([&] {
    planNextDay(world);
    // The two with 50 points share the second place and its prize of 300 each. That puts the last
    // player fourth, who gets nothing.
    for (auto [id, points] :
         {std::pair(me, 90), std::pair(second, 50), std::pair(third, 50), std::pair(fourth, 40)})
      addPoints(world, world.player(id), points);
  });
  auto letPass = [&](int days) {
    // One call may leave more to do, so it is repeated until it reports that nothing was due.
    Clock::advance(days * kDay);
    while (doWhatIsDue(world)) continue;
  };
  letPass(1);  // Saturday
  EXPECT_EQ(coins(me), before);
  letPass(16);  // Monday of the week after next
  for (int again = 0; again < 2; ++again) {
    EXPECT_EQ(coins(me), before + 500);
    EXPECT_EQ(coins(second), before + 300);
    EXPECT_EQ(coins(third), before + 300) << "as good as the second";
    EXPECT_EQ(coins(fourth), before);
    // Begins a day of the past once more. The second pass and the single award below show that
    // nobody is paid or honoured twice.
    world.work([&] { beginDay(world, number(Period::Day) - 9); });
    letPass(1);
  }
  const auto honors = awards(world, world.player(me));
  ASSERT_EQ(honors.size(), 1u);
  EXPECT_EQ(honors[0]["id"].toInt(), 1);
  EXPECT_EQ(honors[0]["number"].toInt(), 1);
}

TEST_F(RankLists, OfTheWeekKeepALeaderWhoNowReadsAnotherLanguage) {
  const auto leader = idOf(signUp("b"));
  world.work([&] {
    addPoints(world, world.player(leader), 90);
    addPoints(world, world.player(me), 50);
    // The points were earned before the change, so they stay on the English list; only the message
    // about the prize follows the new language.
    world.player(leader).edition = Edition::Persian;
  });
  const auto top = list("WEEKLY")["top"];
  ASSERT_EQ(idIn(top, 0), leader);
  EXPECT_EQ(top[0]["weekly_score"].toInt(), 90);
  EXPECT_EQ(top[1]["weekly_score"].toInt(), 50);
  world.work([&] { payWeek(world, 0); });
  const auto card = world.row("SELECT data ->> 'text' AS text FROM inbox WHERE player = ?", {leader});
  EXPECT_TRUE(card["text"].toText().starts_with("رتبهٔ شما")) << card["text"].toText();
}

TEST_F(RankLists, OfTheWeekPayInEachLanguageButNoWeekOfTheFormerVersionAgain) {
  const auto other = idOf(signUp("b"));
  const int before = world.player(me).coins;
  world.work([&] {
    // addPoints goes by the edition of the moment, so the player leads two lists with 90 points
    // each and gets the first prize of 500 twice.
    for (const auto edition : {Edition::English, Edition::Persian}) {
      world.player(me).edition = edition;
      addPoints(world, world.player(me), 90);
    }
    world.player(other).edition = Edition::Arabic;
    addPoints(world, world.player(other), 90);
    // This row says that the week has been paid already, so the leader of the Arabic list gets no
    // coins.
    world.run("INSERT INTO awards VALUES (?, 1, 'week ' || ?)", {other, number(Period::Week)});
  });
  for (int again = 0; again < 2; ++again) world.work([&] { payWeek(world, 0); });
  EXPECT_EQ(world.player(other).coins, before);
  EXPECT_EQ(world.player(me).coins, before + 2 * 500);
}

// Newcomers find somebody of their own level for ever.
TEST_F(RankLists, RiseWithoutTheLevelsOfTheServersOwnPeople) {
  const auto people = [&](const char* what) {
    return world.rows("SELECT id, " + std::string(what) + " FROM players WHERE bot");
  };
  world.work([&] { settlePeople(world); });
  // Taken before the others play and compared as whole lists, so a single changed level is enough
  // to fail.
  const auto levels = people("level"), scores = people("score");
  world.work([&] { letPeoplePlay(world, 60); });
  EXPECT_EQ(people("level"), levels);
  EXPECT_NE(people("score"), scores);
}

TEST_F(RankLists, OfTheWeekAreNeverLeftEmpty) {
  world.work([&] {
    settlePeople(world);
    planNextDay(world);
  });
  for (int days : {3, 1, 30}) {  // Monday, Tuesday, and somebody who was away for a month
    Clock::advance(days * 86400);
    while (doWhatIsDue(world)) continue;
    // The jumps add up to 3, 4 and 34 days. Right after each, the new week must already have a
    // full list.
    EXPECT_EQ(leaders(world, pointsBoard(Edition::English), Period::Week, 50).size(), 50u) << days;
  }
}

// However long the server runs. What a week brings doesn't pile up.
TEST_F(RankLists, ForgetWhatNobodyAsksForAnyMore) {
  world.work([&] {
    settlePeople(world);
    planNextDay(world);
  });
  // Lets the given number of weeks pass one by one and counts what is stored afterwards. A second
  // call goes on from where the first ended.
  const auto rowsAfter = [&](int weeks) {
    for (int week = 0; week < weeks; ++week) {
      Clock::advance(7 * kDay);
      while (doWhatIsDue(world)) continue;
      world.work([&] { letPeopleSetRecords(world, Edition::English); });
    }
    return world.row("SELECT (SELECT COUNT(*) FROM scores) + (SELECT COUNT(*) FROM records) AS n")["n"]
        .toInt();
  };
  const int before = rowsAfter(3);
  // If each week left its rows behind, eight weeks would hold about 8/3 of what three hold. Less
  // than 3/2 is allowed, so 3000 rows may not become 4500.
  EXPECT_LT(rowsAfter(5), before * 3 / 2);
}
