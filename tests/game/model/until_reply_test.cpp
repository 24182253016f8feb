/*
 * Advances the stage one second per frame and notes the second of each question, which is answered
 * at once with whatever `reply` holds.
 */
#include "model/until_reply.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

using namespace velmora;

TEST(UntilReply, AsksAfterGrowingPausesUntilTheServerSaysSomething) {
  const Json lost = Json::object({{"statusCode", "0"}}), refused = Json::object({{"status", false}});
  const Json trouble = Json(refused).set("statusCode", "InternalServerError");
  int second = 0;
  std::vector<int> asked;
  auto pass = [&](int seconds) {
    for (const int end = second + seconds; second < end;) {
      ++second;
      Stage::get().frame(1);
    }
    return std::exchange(asked, {});
  };
  Json reply = lost;
  auto ask = [&](const Reply& again) {
    asked.push_back(second);
    again(reply);
  };
  Asking asking = untilReply(ask);
  // The first question comes at once; the pauses double from 1 to 16 seconds and then stay at 30.
  EXPECT_EQ(pass(100), (std::vector{0, 1, 3, 7, 15, 31, 61, 91}));
  reply = trouble;
  // A server error counts as no answer, so it asks at 121 and 151. The plain refusal at 181 ends
  // it.
  EXPECT_EQ(pass(60).size(), 2u);
  reply = refused;
  EXPECT_EQ(pass(60).size(), 1u);

  reply = lost;
  asking = untilReply(ask);
  asking = untilReply(ask);
  // Both ask at once, then the newer one again after 1 and 3 seconds.
  EXPECT_EQ(pass(6).size(), 4u) << "the newer one alone goes on";
  asking = nullptr;
  EXPECT_EQ(pass(60).size(), 0u);
  Stage::get().destroyEverything();
}
