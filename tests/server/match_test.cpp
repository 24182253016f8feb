#include <gtest/gtest.h>

#include "player_client.h"
#include "support/local_server.h"

using namespace velmora;

namespace {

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
enum State {
  CanPlayFirst = 2,
  CanPlaySecond = 3,
  Waiting = 4,
  IGaveUp = 5,
  OpponentGaveUp = 6,
  Over = 7,
  IExpired = 8
};

struct Match : testing::Test {
  LocalServer server;
  PlayerClient amal{server.settings()}, badr{server.settings()};

  void SetUp() override {
    server.withoutOpponents();
    for (auto* player : {&amal, &badr}) {
      player->signUp();
      player->load();
    }
  }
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

TEST_F(Match, SixRoundsBetweenTwoPlayers) {
  auto id = start();
  constexpr int kAmal = 3, kBadr = 2;  // right answers in each round
  for (int round = 1; round <= 6; ++round) {
    // Whoever played second opens the next round.
    bool odd = round % 2;
    auto &first = odd ? amal : badr, &second = odd ? badr : amal;
    int firstPoints = odd ? kAmal : kBadr, secondPoints = odd ? kBadr : kAmal;
    EXPECT_EQ(first.game(id)["state"].toInt(), CanPlayFirst) << round;
    EXPECT_EQ(second.game(id)["state"].toInt(), Waiting) << round;
    first.playRound(id, firstPoints);

    // What the opponent got right stays hidden until the round is answered.
    auto asked = second.event(FinishFirst);
    EXPECT_EQ(asked["opponent_score"].toInt(), firstPoints * (round - 1)) << round;
    EXPECT_EQ(second.game(id)["state"].toInt(), CanPlaySecond) << round;
    auto reply = second.playRound(id, secondPoints);

    auto answered = first.event(round < 6 ? FinishSecond : Finished);
    EXPECT_EQ(answered["my_score"].toInt(), firstPoints * round);
    EXPECT_EQ(answered["opponent_score"].toInt(), secondPoints * round);
    const auto& seen = answered["round"]["opponent_results"][0];
    EXPECT_EQ(first.decipher(seen["status"], seen["question_id"].toText()), "1");
    if (round < 6) continue;
    EXPECT_GT(reply["new_coin"].toInt(), answered["new_coin"].toInt()) << "the winner earns more";
    EXPECT_EQ(answered["rank"].toInt() > 0, true);
  }
  EXPECT_EQ(amal.game(id)["state"].toInt(), Over);
  EXPECT_EQ(badr.game(id)["opponent_score"].toInt(), 18);
}
