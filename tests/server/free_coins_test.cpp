/*
 * Checks the coins that a player gets without paying, by videos and invitation codes, and what a
 * day of unlimited games costs. Requests go through the fixture's post under a player's token, and
 * the tests compare the replies with a freshly loaded profile. A request_id stands for one tap:
 * sent again, it has to bring the same reply and no second payment. Limits in time are crossed by
 * moving Clock, not by waiting.
 */
#include <algorithm>

#include "server/scores.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct FreeCoins : WorldTest {
  std::string me = signUp("mine"), other = signUp("other");

  Json load(const std::string& player) { return post("/player/load", {}, player)["data"]; }
  int coins(const std::string& player) { return load(player)["player"]["coin"].toInt(); }
  Json watch(const char* tap) {
    return post("/advertise/coin", Json::object({{"amount", "5000"}, {"request_id", tap}}), me);
  }
  Json enter(const std::string& player, const std::string& code, const char* tap) {
    return post("/player/invitation/accept", Json::object({{"invitation_code", code}, {"request_id", tap}}),
                player);
  }
};

}  // namespace

TEST_F(FreeCoins, AVideoPaysOnceAndTheNextOneHasToWait) {
  const int before = coins(me);
  const Json first = watch("video 1")["data"];
  EXPECT_EQ(first["new_coin"].toInt(), before + 30) << "whatever the form asks for";
  EXPECT_EQ(first["next_free_coin_ad_at"].toInt64(), now() + 600);
  EXPECT_FALSE(watch("video 2")["status"].toBool());
  Clock::advance(600);
  // The old tap is repeated after the wait, when a new video would be paid. Its reply still has to
  // be the first one, and the total of before + 60 below shows that it added nothing.
  EXPECT_EQ(watch("video 1")["data"].dump(), first.dump()) << "its reply got lost";
  EXPECT_EQ(watch("video 2")["data"]["new_coin"].toInt(), before + 60);
}

TEST_F(FreeCoins, AnInvitationCodePaysBothOnce) {
  auto code = [&](const std::string& player) { return load(player)["player"]["invitation_code"].toText(); };
  auto offered = [&] { return load(me)["config"]["free_coin_sense_invitation_section"].toBool(); };
  const int mine = coins(me), theirs = coins(other);
  // The player's own code, an unknown one and a blank one all fail, and the offer has to stay
  // afterwards.
  for (const std::string& wrong : {code(me), std::string("no such code"), std::string(" ")})
    EXPECT_FALSE(enter(me, wrong, "a")["status"].toBool()) << wrong;
  EXPECT_TRUE(offered());

  std::string typed;  // with the digits of a Persian keyboard
  // In UTF-8 the Persian digits are DB B0 to DB B9, so '7' becomes the bytes DB B7. Other
  // characters stay as they are.
  for (const char c : code(other))
    typed += c >= '0' && c <= '9' ? std::string{'\xDB', static_cast<char>('\xB0' + c - '0')} : std::string{c};
  const Json first = enter(me, " " + typed + " ", "b")["data"];
  EXPECT_EQ(first["added_coin"].toInt(), 100);
  EXPECT_EQ(first["new_coin"].toInt(), mine + 100);
  EXPECT_EQ(enter(me, code(other), "b")["data"].dump(), first.dump()) << "its reply got lost";
  // A new tap with a third player's code fails too: a player can enter one code in all.
  EXPECT_FALSE(enter(me, code(signUp("third")), "c")["status"].toBool());
  EXPECT_EQ(coins(me), mine + 100);
  EXPECT_EQ(coins(other), theirs + 100);
  EXPECT_FALSE(offered());

  auto told = [&] {  // until it has been read
    const Json loaded = load(other);
    for (const Json& event : loaded["events"].items())
      if (event["data"]["text"].toText("").find("100") != std::string::npos)
        return event["data"]["id"].toInt64();
    return int64_t{0};
  };
  const int64_t card = told();
  ASSERT_NE(card, 0);
  post("/news/seen", Json::object({{"event_id", std::to_string(card)}}), other);
  EXPECT_EQ(told(), 0);
}

TEST_F(FreeCoins, NobodyIsPaidForManyNewFriendsADay) {
  const std::string code = load(me)["player"]["invitation_code"].toText();
  const auto brought = [&](int day) {
    int count = 0;
    // Day 0 signs up "0" to "19" and day 1 "100" to "119", so no name comes twice.
    for (int i = 0; i < 20; ++i)
      count += enter(signUp(std::to_string(100 * day + i)), code, "tap")["status"].toBool();
    return count;
  };
  EXPECT_EQ(brought(0), 5);
  Clock::advance(static_cast<double>(endOf(Period::Day) - now()));
  EXPECT_EQ(brought(1), 5) << "as the others were told";
}

TEST_F(FreeCoins, UnlimitedGamesCostWhatTheirOfferSays) {
  std::vector<int> prices;
  for (int day = 0; day < 3; ++day, Clock::advance(86400)) {
    const std::string player = signUp("day " + std::to_string(day));
    const Json config = load(player)["config"];
    // With 25 percent off, 200 * 75 / 100 makes 150.
    prices.push_back(200 * (100 - config["unlimited_game_offer_percentage"].toInt()) / 100);
    const int before = coins(player);
    const Json bought = post("/store/buy/game/unlimited", Json::object({{"real_locale", "UTC"}}), player);
    EXPECT_EQ(bought["data"]["new_coin"].toInt(), before - prices.back());
  }
  // Among three days in a row one has the offer, but which of them comes first depends on the
  // date, so the order is dropped.
  std::ranges::sort(prices);
  EXPECT_EQ(prices, std::vector({150, 200, 200}));
}
