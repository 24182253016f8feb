/*
 * Plays matches between phones against a real local server and checks turns, scores, coins and the
 * events that each side hears. PlayerClient stands for one phone: data() expects a request to
 * succeed, refusal() expects it to fail, and event() waits for a message of a given type. A match
 * has six rounds, and whoever answers a round second opens the next, so the order of playRound
 * calls has to follow that. LocalServer can lose requests or replies, stop the broker, move time
 * and set a player's coins. The last test plays the server's own opponents.
 */
#include <gtest/gtest.h>

#include "core/ad_check.h"
#include "support/local_server.h"
#include "support/player_client.h"

using namespace velmora;

namespace {

// Numbers that the server sends as the type of an event, so they can't be renumbered here alone.
enum Event {
  Accepted = 1,
  Expired = 2,
  FinishFirst = 3,
  FinishSecond = 4,
  GaveUp = 5,
  Rejected = 6,
  Finished = 9,
  Found = 10
};
// The state is told from the side of the player who asks. One game can be CanPlayFirst for one and
// Waiting for the other, or IGaveUp and OpponentGaveUp.
enum State {
  CanPlayFirst = 2,
  CanPlaySecond = 3,
  Waiting = 4,
  IGaveUp = 5,
  OpponentGaveUp = 6,
  Over = 7,
  IExpired = 8,
  Refused = 10
};

struct Match : testing::Test {
  LocalServer server;
  // Declared after the server, as they are made from its settings and have to be gone before it
  // is.
  PlayerClient amal{server.settings()}, badr{server.settings()};

  void SetUp() override {
    // Without this, the server's own opponents could join Amal's game before Badr does.
    server.opponents(false);
    for (auto* player : {&amal, &badr}) {
      player->signUp();
      player->load();
    }
  }
  // The form for a game paid with a video. Its key is worked out from the player's experience
  // points, so it fits as long as the server knows that number.
  static PlayerClient::Form byVideo(int xp) {
    return {{"view_ad", "1"}, {"extra_game", "1"}, {"ad_key", std::to_string(adCheckValue(xp))}};
  }
  // Leaves a game where Amal is to open the first round. She asks first and waits without an
  // opponent, then Badr's request joins the same game. Her Found event is taken here, so tests
  // needn't expect it.
  int64_t start() {
    auto game = amal.data("/game/random")["game"];
    EXPECT_EQ(game["state"].toInt(), CanPlayFirst);
    EXPECT_FALSE(game.has("opponent"));
    auto joined = badr.data("/game/random")["game"];
    EXPECT_EQ(joined["id"], game["id"]);
    EXPECT_EQ(joined["opponent"]["name"].toText(), amal.name);
    EXPECT_EQ(amal.event(Found)["game"]["opponent"]["name"].toText(), badr.name);
    return game["id"].toInt64();
  }
};

}  // namespace

TEST_F(Match, IsPlayedOnPhonesInTwoLanguages) {
  const auto id = start();
  PlayerClient other(server.settings(), "en");
  // A second phone on Amal's account, set to English.
  other.signIn(amal);
  other.load();
  amal.playRound(id, 3);  // in a category of the first phone's language
  other.load();
  badr.playRound(id, 2);
  for (auto* phone : {&amal, &other}) EXPECT_EQ(phone->event(FinishSecond)["my_score"].toInt(), 3);
}

TEST_F(Match, SixRoundsBetweenTwoPlayers) {
  auto id = start();
  constexpr int kAmal = 3, kBadr = 2;  // right answers in each round
  for (int round = 1; round <= 6; ++round) {
    // Whoever played second opens the next round.
    bool odd = round % 2;
    auto &first = odd ? amal : badr, &second = odd ? badr : amal;
    // The points go with the player and not with the turn, so after six rounds it stands 18 to 12.
    int firstPoints = odd ? kAmal : kBadr, secondPoints = odd ? kBadr : kAmal;
    EXPECT_EQ(first.game(id)["state"].toInt(), CanPlayFirst) << round;
    EXPECT_EQ(second.game(id)["state"].toInt(), Waiting) << round;
    first.playRound(id, firstPoints);

    // What the opponent got right stays hidden until the round is answered.
    auto asked = second.event(FinishFirst);
    // The round just played is left out. In round 3 Amal has 9 points, but Badr is told of 6 until
    // he has answered.
    EXPECT_EQ(asked["opponent_score"].toInt(), firstPoints * (round - 1)) << round;
    EXPECT_EQ(second.game(id)["state"].toInt(), CanPlaySecond) << round;
    auto reply = second.playRound(id, secondPoints);

    // The last round is announced by Finished in place of FinishSecond.
    auto answered = first.event(round < 6 ? FinishSecond : Finished);
    EXPECT_EQ(answered["my_score"].toInt(), firstPoints * round);
    EXPECT_EQ(answered["opponent_score"].toInt(), secondPoints * round);
    const auto& seen = answered["round"]["opponent_results"][0];
    // The result is enciphered with the id of its question, so the two have to be taken from the
    // same entry.
    EXPECT_EQ(first.decipher(seen["status"], seen["question_id"].toText()), "1");
    if (round < 6) continue;
    // Badr opens round 6 and Amal ends it, so the reply is the winner's and the event is the
    // loser's.
    EXPECT_GT(reply["new_coin"].toInt(), answered["new_coin"].toInt()) << "the winner earns more";
  }
  EXPECT_EQ(amal.game(id)["state"].toInt(), Over);
  EXPECT_EQ(badr.game(id)["opponent_score"].toInt(), 18);
}

TEST_F(Match, SixRoundsWithBrokenConnections) {
  auto id = start();
  for (int round = 1; round <= 6; ++round) {
    auto &first = round % 2 ? amal : badr, &second = round % 2 ? badr : amal;
    // Three kinds of trouble: a lost reply in round 2, no events in rounds 3 and 4, and new
    // connections from round 5 on.
    if (round == 2) server.loseReply("/question/submit");
    if (round == 3) server.broker(false);
    if (round == 5) {
      server.broker(true);
      amal.reconnect();
      badr.reconnect();
    }
    if (round != 2) {
      first.playRound(id, 2);
    } else {
      // playRound's steps are done one by one here, because the very same answers have to be sent
      // twice.
      auto chosen =
          first.data("/game/setcategory", {{"game_id", std::to_string(id)}, {"category_id", "170"}});
      auto answers = first.answersFor(chosen["round"], 2);
      // The reply is lost after the server has taken the round, so the repetition meets a round
      // that is already played.
      EXPECT_TRUE(first.post("/question/submit", answers).isNull());
      first.data("/question/submit", answers);
    }
    // Without events the players see the same game when they fetch it.
    if (round < 6) {
      second.playRound(id, 3);
    } else {
      // The sixth round has index 5. Badr has opened it, so its questions come with the game and
      // Amal needn't choose a category.
      auto answers = second.answersFor(second.game(id)["rounds"][5], 3);
      server.loseReply("/question/submit");
      EXPECT_TRUE(second.post("/question/submit", answers).isNull());
      EXPECT_GT(second.data("/question/submit", answers)["new_score"].toInt(0), 0)
          << "what the match has brought";
    }
  }
  // Each player opens three rounds with 2 right and closes three with 3 right: 6 + 9 = 15 on both
  // sides.
  EXPECT_EQ(badr.game(id)["my_score"].toInt(), 15);
  EXPECT_EQ(badr.game(id)["opponent_score"].toInt(), 15);
  EXPECT_EQ(badr.event(Finished)["game_id"].toInt64(), id);
}

// The client can't tell a lost request from a lost reply, so it sends the round again either way.
TEST_F(Match, ARoundCountsOnceHoweverOftenItArrives) {
  auto id = start();
  auto round = amal.data("/game/setcategory", {{"game_id", std::to_string(id)},
                                               {"category_id", "161"},
                                               {"hint_used", amal.encipher("1", std::to_string(id))}});
  EXPECT_EQ(round["new_coin"].toInt(), 500 - 80) << "other categories cost coins";
  auto answers = amal.answersFor(round["round"], 3);

  // Here the round never arrives, and it is still Amal's turn. With the reply lost below, the
  // round has counted and she waits, though her phone sees the same null both times.
  server.loseRequest("/question/submit");
  EXPECT_TRUE(amal.post("/question/submit", answers).isNull());
  EXPECT_EQ(amal.game(id)["state"].toInt(), CanPlayFirst);
  server.loseReply("/question/submit");
  EXPECT_TRUE(amal.post("/question/submit", answers).isNull());
  EXPECT_EQ(amal.game(id)["state"].toInt(), Waiting);
  EXPECT_EQ(badr.event(FinishFirst)["opponent_score"].toInt(), 0);

  // The third sending gets a real reply, with the coins as they were after the first.
  EXPECT_EQ(amal.data("/question/submit", answers)["new_coin"].toInt(), 420);
  EXPECT_EQ(amal.game(id)["my_score"].toInt(), 3);
  // The repetition must not announce the round to Badr once more.
  EXPECT_FALSE(badr.hears(FinishFirst, 0.2));
  badr.playRound(id, 3);
  EXPECT_EQ(amal.event(FinishSecond)["opponent_score"].toInt(), 3);
  EXPECT_EQ(amal.data("/question/submit", answers)["new_coin"].toInt(), 420)
      << "also when the game has gone on";

  // Other answers to the same round, with one right in place of three. They are not refused, but
  // the first ones stand and the reply shows the game as it is.
  const auto game = amal.data("/question/submit", amal.answersFor(round["round"], 1))["game"];
  EXPECT_EQ(game["my_score"].toInt(), 3) << "another phone was first";
  EXPECT_EQ(game["state"].toInt(), Waiting);
}

TEST_F(Match, ARoundWithoutItsAnswersIsRefused) {
  auto id = start();
  auto round =
      amal.data("/game/setcategory", {{"game_id", std::to_string(id)}, {"category_id", "161"}})["round"];
  // A good submission, from which the broken ones are made by one change each.
  auto whole = *Json::parse(amal.answersFor(round, 3)["submittedAnswers"]);
  auto without = whole, ofOthers = whole;
  without.at(0).erase("answers");
  // Puts a question of another category among the answers.
  ofOthers.at(0).at("answers").at(1).set("question_id", 162001);
  // Apart from the two changed copies, this tries a single object where a list is expected, and a
  // plain string.
  for (const auto& broken : {without, ofOthers, whole[0], Json("[")})
    EXPECT_FALSE(amal.refusal("/question/submit", {{"submittedAnswers", broken.dump()}}).empty());
  EXPECT_EQ(amal.game(id)["state"].toInt(), CanPlayFirst);
  // The refusals left nothing behind, so the round can still be played and counts in full.
  amal.data("/question/submit", {{"submittedAnswers", whole.dump()}});
  EXPECT_EQ(amal.game(id)["my_score"].toInt(), 3);
}

TEST_F(Match, HintsArePaidWithTheRoundAsFarAsTheCoinsGo) {
  auto id = start();
  server.setPlayer(amal.id, "coins", 100);
  // Submits a round with three right answers, adds the hints to the first answers in their order,
  // and returns the coins that are left.
  auto submit = [&](PlayerClient& player, const Json& round, const std::vector<const char*>& hints) {
    auto form = player.answersFor(round, 3);
    auto submitted = *Json::parse(form["submittedAnswers"]);
    auto& answers = submitted.at(0).at("answers");
    for (size_t i = 0; i < hints.size(); ++i)
      answers.at(i).set("hint", player.encipher(hints[i], answers[i]["question_id"].toText()));
    return player.data("/question/submit", {{"submittedAnswers", submitted.dump()}})["new_coin"].toInt();
  };
  auto choose = [&](PlayerClient& player, const char* category) {
    return player.data("/game/setcategory",
                       {{"game_id", std::to_string(id)}, {"category_id", category}})["round"];
  };
  // Freezing the timer costs 30, and once more each time.
  EXPECT_EQ(submit(amal, choose(amal, "161"), {"1", "-1", "1"}), 100 - 30 - 60);
  // The first call closes round 1 and the second opens round 2, which makes Amal the one to answer
  // next.
  badr.playRound(id, 1);
  badr.playRound(id, 1);
  // The client would send a refused round again without end, so one that can't be paid takes what is there.
  EXPECT_EQ(submit(amal, amal.game(id)["rounds"][1], {"4", "2", "3"}), 0);
  // Both rounds count with 3 points each, also the second, whose hints cost more than the 10 coins
  // that were left.
  EXPECT_EQ(amal.game(id)["my_score"].toInt(), 6);
}

TEST_F(Match, EndsEarlyWhenOneGivesUpOrTheTimeIsOver) {
  auto id = start();
  amal.playRound(id, 2);
  badr.data("/game/giveup", {{"game_id", std::to_string(id)}});
  EXPECT_EQ(badr.game(id)["state"].toInt(), IGaveUp);
  auto event = amal.event(GaveUp);
  // Amal had played, so the win brings 20 coins on top of the first 500.
  EXPECT_EQ(event["new_coin"].toInt(), 520);
  EXPECT_EQ(amal.game(id)["state"].toInt(), OpponentGaveUp);

  id = start();
  auto round =
      amal.data("/game/setcategory", {{"game_id", std::to_string(id)}, {"category_id", "162"}})["round"];
  server.expireGame(id);
  EXPECT_EQ(badr.event(Expired)["new_coin"].toInt(), 500) << "who hasn't played either";
  // The questions were handed out in time, but answers after the end are refused and add no
  // points.
  EXPECT_FALSE(amal.refusal("/question/submit", amal.answersFor(round, 3)).empty());
  auto expired = amal.game(id);
  EXPECT_EQ(expired["state"].toInt(), IExpired);
  EXPECT_EQ(expired["my_score"].toInt(), 0);

  // Clears the ended games from Amal's list and leaves Badr's as it is, with both games in it.
  amal.data("/game/completed");
  EXPECT_EQ(amal.load()["games"].size(), 0u);
  EXPECT_EQ(badr.load()["games"].size(), 2u);
}

TEST_F(Match, GivenUpItPaysNobodyWhoHasntPlayed) {
  // Badr has played in neither case, so it makes no difference whether Amal answered before giving
  // up. His coins stay at 500 through both games.
  for (const bool played : {false, true}) {
    auto id = start();
    if (played)
      amal.playRound(id, 3);
    else
      amal.data("/game/setcategory", {{"game_id", std::to_string(id)}, {"category_id", "161"}});
    amal.data("/game/giveup", {{"game_id", std::to_string(id)}});
    auto told = badr.event(GaveUp);
    EXPECT_EQ(told["new_coin"].toInt(), 500);
    EXPECT_EQ(told["new_score"].toInt(), 0);
    EXPECT_EQ(badr.game(id)["state"].toInt(), OpponentGaveUp);
  }
}

TEST_F(Match, OnlyNewCategoriesOfTheOwnLanguageCanBeChosen) {
  constexpr const char *kPlayed = "161", *kEnglish = "147", *kUnknown = "9999";
  auto id = std::to_string(start());
  amal.playRound(std::stoll(id), 1);
  badr.playRound(std::stoll(id), 1);
  // Badr closed the first round and has to open the second, so it is his turn and the refusals are
  // due to the categories.
  for (const char* category : {kPlayed, kEnglish, kUnknown})
    EXPECT_FALSE(badr.refusal("/game/setcategory", {{"game_id", id}, {"category_id", category}}).empty())
        << category;

  // Others to choose from cost 80 coins, or what is left of them.
  PlayerClient::Form other{{"game_id", id}, {"category_id", "162"}, {"hint_used", badr.encipher("1", id)}};
  // One coin less than the price: he gets the new choice and ends at 0, not at -1.
  server.setPlayer(badr.id, "coins", 79);
  EXPECT_EQ(badr.data("/game/setcategory", other)["new_coin"].toInt(), 0);
}

TEST_F(Match, AVideoPaysForAGameOnlyWithItsCheckValue) {
  auto id = start();
  amal.playRound(id, 2);
  badr.data("/game/giveup", {{"game_id", std::to_string(id)}});
  int xp = amal.event(GaveUp)["current_xp"].toInt();
  ASSERT_GT(xp, 0);
  // Uses up the games that can be started without paying, so the next one needs the video.
  for (int i = 0; i < 5; ++i) amal.data("/game/random");
  EXPECT_FALSE(amal.refusal("/game/random", byVideo(xp + 1)).empty());
  EXPECT_FALSE(amal.refusal("/game/random", {{"view_ad", "1"}, {"extra_game", "1"}}).empty());
  amal.data("/game/random", byVideo(xp));
  // 0 is the value from before the win. A phone that missed the event still works with it, so it
  // has to be taken as well.
  amal.data("/game/random", byVideo(0));  // the event with the reward may have got lost
  // The 500 at the start and 20 for the win: the games paid with videos took no coins.
  EXPECT_EQ(amal.load()["player"]["coin"].toInt(), 520);
}

TEST_F(Match, AnInvitationIsAcceptedOrRefused) {
  auto invite = [&] {
    return amal.data("/game/invite", {{"player_id", std::to_string(badr.id)}})["game"]["id"].toText();
  };
  auto first = invite();
  EXPECT_FALSE(amal.refusal("/game/invite", {{"player_id", std::to_string(badr.id)}}).empty())
      << "one game at a time";
  // An invitation arrives as type 0, for which Event has no name.
  EXPECT_EQ(badr.event(0)["game"]["opponent"]["name"].toText(), amal.name);
  auto inbox = badr.load();
  // Until it is answered, an invitation stands among the events and not among the games.
  EXPECT_EQ(inbox["games"].size(), 0u);
  EXPECT_EQ(inbox["events"][0]["data"]["game"]["id"].toText(), first);
  EXPECT_FALSE(amal.refusal("/game/accept", {{"game_id", first}}).empty())
      << "nobody accepts for somebody else";
  badr.data("/game/reject", {{"game_id", first}});
  EXPECT_EQ(amal.event(Rejected)["game_id"].toText(), first);
  EXPECT_EQ(amal.load()["games"].size(), 0u);

  // The refused invitation no longer blocks a new one to the same player.
  auto second = invite();
  badr.data("/game/accept", {{"game_id", second}});
  EXPECT_EQ(amal.event(Accepted)["game_id"].toText(), second);
  // The invited player opens the first round, unlike in start(), where it is the one who asked
  // first.
  EXPECT_EQ(badr.game(std::stoll(second))["state"].toInt(), CanPlayFirst);
  badr.playRound(std::stoll(second), 1);
  EXPECT_EQ(amal.event(FinishFirst)["game_id"].toText(), second);
}

TEST_F(Match, StartsWhenBothAskForIt) {
  const auto game = amal.data("/game/invite", {{"player_id", std::to_string(badr.id)}})["game"];
  // Badr's invitation finds Amal's and accepts it. No second game is made, and Badr can begin at
  // once.
  const auto same = badr.data("/game/invite", {{"player_id", std::to_string(amal.id)}})["game"];
  EXPECT_EQ(same["id"].toText(), game["id"].toText());
  EXPECT_EQ(same["state"].toInt(), CanPlayFirst);
  EXPECT_EQ(same["opponent"]["name"].toText(), amal.name);
  EXPECT_EQ(amal.event(Accepted)["game_id"].toText(), game["id"].toText());
}

TEST_F(Match, ARefusalWaitsForTheInviterUntilTheyAreTold) {
  const auto game =
      amal.data("/game/invite", {{"player_id", std::to_string(badr.id)}})["game"]["id"].toText();
  badr.data("/game/reject", {{"game_id", game}});
  // Refusing twice, as after a lost reply, must leave a single event for Amal.
  badr.data("/game/reject", {{"game_id", game}});
  // Loading alone doesn't remove the event. That takes a /news/seen from the player it is meant
  // for.
  for (int load = 0; load < 2; ++load) {  // the reply to the first was lost
    const auto events = amal.load()["events"];
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0]["type"].toInt(), Rejected);
    EXPECT_EQ(events[0]["data"]["opponent"]["name"].toText(), badr.name);
  }
  const auto event = amal.event(Rejected)["event_id"].toText();
  badr.data("/news/seen", {{"event_id", event}});
  EXPECT_EQ(amal.load()["events"].size(), 1u) << "it is Amal's to say";
  amal.data("/news/seen", {{"event_id", event}});
  EXPECT_EQ(amal.load()["events"].size(), 0u);
  EXPECT_EQ(amal.game(std::stoll(game))["state"].toInt(), Refused);
}

TEST_F(Match, NobodyWinsAnInvitationThatWasNotAnswered) {
  const auto game = amal.data("/game/invite", {{"player_id", std::to_string(badr.id)}})["game"]["id"];
  // An invitation lapses after twelve hours. It ends as Refused for Amal, and the event says that
  // nobody answered.
  server.letPass(12 * 3600);
  const auto event = amal.event(Rejected);
  EXPECT_EQ(event["game_id"], game);
  EXPECT_FALSE(event["answered"].toBool());
  // The session doesn't last that long, so it is renewed before the next request.
  amal.renew();
  EXPECT_EQ(amal.load()["games"].size(), 0u);
  EXPECT_EQ(amal.game(game.toInt64())["state"].toInt(), Refused);
}

TEST_F(Match, EndsForWhoeverLetsTheTimePass) {
  const auto id = start();
  amal.playRound(id, 3);
  // Badr can still answer after eleven hours, and the twelfth ends the game against him.
  server.letPass(11 * 3600);
  badr.renew();
  EXPECT_EQ(badr.game(id)["state"].toInt(), CanPlaySecond);
  server.letPass(3600);
  EXPECT_EQ(amal.event(Expired)["my_score"].toInt(), 3);
  badr.renew();
  EXPECT_EQ(badr.game(id)["state"].toInt(), IExpired);

  // Reads the points of the week and of all time together, with a new session since days may have
  // passed.
  const auto thisWeek = [&] {
    amal.renew();
    const auto player = amal.load()["player"];
    return std::pair(player["weekly_score"].toInt(), player["score"].toInt());
  };
  EXPECT_EQ(thisWeek(), std::pair(13, 13));
  // A week later the weekly points start from 0 again, while the total keeps its 13.
  server.letPass(7 * 86400);
  EXPECT_EQ(thisWeek(), std::pair(0, 13));
}

TEST_F(Match, TwoDevicesOfOnePlayerTakeTurns) {
  PlayerClient tablet(server.settings());
  tablet.signIn(amal);
  tablet.load();
  auto id = start();
  EXPECT_EQ(tablet.event(Found)["game_id"].toInt64(), id);
  // The tablet opens a round of a game that was started on the phone, and both devices then hear
  // how it went on.
  tablet.playRound(id, 3);
  badr.playRound(id, 0);
  EXPECT_EQ(amal.event(FinishSecond)["my_score"].toInt(), 3);
  EXPECT_EQ(tablet.event(FinishSecond)["my_score"].toInt(), 3);
}

TEST_F(Match, OnlyItsPlayersReachAGame) {
  auto id = std::to_string(start());
  PlayerClient third(server.settings());
  third.signUp();
  // The form claims Amal's id, but the server has to go by the session, which is the third
  // player's.
  for (const char* path : {"/game/fetch", "/game/giveup", "/game/setcategory", "/game/accept"})
    EXPECT_FALSE(third.refusal(path, {{"game_id", id}, {"my_user_id", std::to_string(amal.id)}}).empty())
        << path;
}

TEST_F(Match, PicturesOfQuestionsAreServed) {
  constexpr const char* kGeography = "162";
  std::string address;
  // Each turn starts a new game. byVideo(0) keeps this possible beyond the limit, and its key
  // stays right because no game is finished and Amal's points remain 0.
  while (address.empty()) {  // not every round has a question with a picture
    auto id = amal.data("/game/random", byVideo(0))["game"]["id"].toText();
    auto round = amal.data("/game/setcategory", {{"game_id", id}, {"category_id", kGeography}})["round"];
    for (const auto& question : round["questions"].items())
      if (question["type"].toText() == "image") address = question["image"]["url"].toText();
  }
  // The first four bytes of every PNG file.
  EXPECT_TRUE(amal.get(address).starts_with("\x89PNG")) << address;
  // A path that leads out of the pictures' folder has to be answered like a missing file.
  amal.get(address.substr(0, address.find("/pictures/")) + "/pictures/../../../docs/templates.png");
  EXPECT_EQ(amal.status(), 404);
}

TEST_F(Match, SomebodyWhoWaitsInVainPlaysTheServer) {
  auto id = amal.data("/game/random")["game"]["id"].toInt64();
  amal.playRound(id, 1);
  // Switched on after Amal's round, so the opponent joins a game that already has one round and
  // then answers it.
  server.opponents(true);
  EXPECT_EQ(amal.event(Found)["game"]["rounds"].size(), 1u);
  EXPECT_EQ(amal.event(FinishSecond)["game_id"].toInt64(), id);
}

TEST_F(Match, GamesBeyondTheLimitCostCoins) {
  for (int i = 0; i < 5; ++i) amal.data("/game/random");
  // Five games can be started for nothing. The sixth is refused unless the form agrees to pay for
  // it.
  EXPECT_FALSE(amal.refusal("/game/random", {{"extra_game", "0"}}).empty());
  amal.data("/game/random", byVideo(0));
  EXPECT_EQ(amal.load()["player"]["coin"].toInt(), 500);
  amal.data("/game/random", {{"extra_game", "1"}});
  // An extra game costs 75 coins, and the one paid with a video before it cost none.
  EXPECT_EQ(amal.load()["player"]["coin"].toInt(), 425);
  // One coin short is refused here, unlike the price of hints, which takes what is there.
  server.setPlayer(amal.id, "coins", 74);
  EXPECT_FALSE(amal.refusal("/game/random", {{"extra_game", "1"}}).empty());
  server.setPlayer(amal.id, "coins", 200);
  EXPECT_EQ(amal.data("/store/buy/game/unlimited")["new_coin"].toInt(), 0);
  // With unlimited games bought, a game starts again without agreeing to pay, even with 0 coins.
  amal.data("/game/random", {{"extra_game", "0"}});
}

// The server's own opponents: how many of each round's questions they get right decides the game.
struct AgainstTheServer : testing::TestWithParam<std::pair<int, const char*>> {};

TEST_P(AgainstTheServer, AWholeMatch) {
  auto [correct, result] = GetParam();
  LocalServer server;
  server.opponentsAnswer(0, correct);
  PlayerClient player(server.settings());
  player.signUp();
  player.load();
  server.almostNextLevel(player.id);
  auto game = player.data("/game/random")["game"];
  EXPECT_FALSE(game["opponent"]["name"].toText("").empty());
  auto id = game["id"].toInt64();
  // The player opens the odd rounds and closes the even ones. After an even round the next is the
  // player's to open, so there is no event to wait for.
  for (int round = 1; round < 6; ++round) {
    player.playRound(id, 2);
    if (round % 2 == 0) continue;
    player.event(FinishSecond);
    player.event(FinishFirst);  // it has opened the next round at once
  }
  // The sixth round is closed by the player, so its reply already holds the result and the new
  // level.
  auto told = player.playRound(id, 2);
  EXPECT_TRUE(told["change_level"].toBool(false));
  EXPECT_EQ(told["level"].toInt(), 2);
  auto loaded = player.load();
  game = loaded["games"][0];
  EXPECT_EQ(game["state"].toInt(), Over);
  int mine = game["my_score"].toInt(), theirs = game["opponent_score"].toInt();
  // The player gets 2 right in each of six rounds, which is 12, against 0, 12 or 18 for the
  // server.
  EXPECT_STREQ(mine > theirs ? "won" : mine < theirs ? "lost" : "tied", result) << mine << ":" << theirs;
}
// Names each case after its result, so the results have to differ from each other.
INSTANTIATE_TEST_SUITE_P(, AgainstTheServer,
                         testing::Values(std::pair(0, "won"), std::pair(2, "tied"), std::pair(3, "lost")),
                         [](const auto& info) { return info.param.second; });
