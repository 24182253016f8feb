/*
 * Plays purchases through from the order to the balance. A purchase in the phone store yields a
 * receipt, which verify turns into coins; a web payment begins with init, whose answer links to a
 * page where it is paid; boosters cost coins at once. Many tests repeat a step, since a repetition
 * must give the same answer without paying or charging again. The clock decides which sales,
 * offers and boosters are running.
 */
#include "core/cipher/base64.h"
#include "server/rewards.h"
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct Payments : WorldTest {
  // Signed up with the device that pay uses by default and open always asks for.
  const std::string player = signUp("phone");

  Json load(const std::string& who) { return post("/player/load", {}, who)["data"]; }
  int coins(const std::string& who) { return load(who)["player"]["coin"].toInt(); }
  std::string pay(const char* product, const char* device = "phone") {
    return post("/phone_store/pay", Json::object({{"UDID", device}, {"product", product}}))["data"]["token"]
        .toText("");
  }
  // The form names coins_200 whatever the receipt was bought for, so the balance shows which of
  // the two counts.
  Json verify(const std::string& receipt, const std::string& who, int gateway = 10) {
    return post(
        "/v2/payments/verify",
        Json::object({{"package_id", "coins_200"}, {"payment_gateway", gateway}, {"receipt", receipt}}), who);
  }
  // Two calls with the same tap are one purchase. Gateway 7 answers with a pay_url, while boosters
  // bought through the default one are taken from the coins.
  Json buy(const char* package, const char* tap, int gateway = 10) {
    return post("/v2/payments/init",
                Json::object({{"payment_gateway", gateway}, {"package_id", package}, {"request_id", tap}}),
                player);
  }
  size_t open() {
    return post("/phone_store/purchases", Json::object({{"UDID", "phone"}}))["data"]["purchases"].size();
  }
};

}  // namespace

TEST_F(Payments, AReceiptPaysWhoeverSendsItFirst) {
  const auto other = signUp("other");
  const int before = coins(player), theirs = coins(other);
  const auto receipt = pay("coins_1200");  // decides what is granted, whatever the form says
  EXPECT_EQ(verify(receipt, player)["data"]["coins"].toInt(), before + 1200);
  // The same receipt in Base64 and through another gateway is still the same receipt: the balance
  // stays at 1200 more, not 2400.
  EXPECT_EQ(verify(Base64::encode(receipt), player, 1)["data"]["coins"].toInt(), before + 1200);
  // Whoever comes second gets an answer with their own balance, unchanged.
  EXPECT_EQ(verify(receipt, other)["data"]["coins"].toInt(), theirs);
  EXPECT_EQ(coins(other), theirs);

  auto forged = receipt;
  // The receipt contains the name of its product, so this turns 1200 coins into 6000 without
  // touching the rest.
  forged.replace(forged.find("1200"), 4, "6000");
  for (const std::string& wrong : {forged, std::string("coins_1200"), std::string()})
    EXPECT_FALSE(verify(wrong, player)["status"].toBool()) << wrong;
  EXPECT_EQ(coins(player), before + 1200);
}

TEST_F(Payments, SalesAndExtraCoinsAreWhatTheyPromise) {
  // Looks through all groups on all shelves and gives a null Json if the package isn't there.
  const auto inShop = [&](const std::string& id) {
    const Json shelves = post("/v2/payments/get_store", {}, signUp("phone"))["data"]["result"];
    for (const Json& shelf : shelves.items())
      for (const auto& [type, group] : shelf.members())
        for (const Json& one : group["packages"].items())
          if (one["id"].toText() == id) return one;
    return Json();
  };
  const auto atStore = [&](const std::string& product, const char* what) {
    const Json products = post("/phone_store/products")["data"]["products"];
    for (const Json& one : products.items())
      if (one["id"].toText() == product) return one[what].toText();
    return std::string();
  };
  // The game's shop and the phone store must name the same price, on the day of the sale and on
  // the day after it.
  EXPECT_EQ(inShop("coins_500")["payable_price"].toInt(), 6);
  EXPECT_EQ(atStore("coins_500", "price"), "6 AED");
  Clock::advance(86400);
  EXPECT_EQ(inShop("coins_500")["payable_price"].toInt(), 8);
  EXPECT_EQ(atStore("coins_500", "price"), "8 AED");

  const std::string later = signUp("phone");
  const int before = coins(later);
  const Json many = inShop("coins_6000");
  EXPECT_EQ(many["title"].toText(), "6000 coins");
  // A tenth more than the title says: 6000 + 600 = 6600. The store's title and the coins paid out
  // must agree with this number.
  EXPECT_EQ(many["items"][0]["coin"]["final_value"].toInt(), 6600);
  EXPECT_EQ(atStore("coins_6000", "title"), "6600 coins");
  EXPECT_EQ(verify(pay("coins_6000"), later)["data"]["coins"].toInt(), before + 6600);
}

TEST_F(Payments, APurchaseStaysOpenUntilTheGameConfirmsIt) {
  const auto receipt = pay("coins_500");
  EXPECT_EQ(pay("coins_500"), receipt) << "nobody pays twice for what hasn't arrived";
  EXPECT_EQ(open(), 1u);
  // Confirming from another device must not close the purchase, or the player would lose what
  // hasn't arrived yet.
  const auto confirm = [&](const char* device) {
    post("/phone_store/confirm", Json::object({{"UDID", device}, {"token", receipt}}));
  };
  confirm("other");
  EXPECT_EQ(open(), 1u);
  confirm("phone");
  EXPECT_EQ(open(), 0u);
  EXPECT_NE(pay("coins_500"), receipt);
}

TEST_F(Payments, AWebPaymentIsPaidOnce) {
  const int before = coins(player);
  const std::string page = buy("coins_200", "", 7)["data"]["pay_url"].toText();
  // The payment's number is whatever follows the last equals sign of the link.
  const auto form = Json::object({{"payment", page.substr(page.rfind('=') + 1)}});
  EXPECT_EQ(post("/v2/payments/page", form)["data"]["price"].toText(), "4 AED");
  // Paying the page again answers with the same balance, 200 more and not 400.
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(post("/v2/payments/page/pay", form)["data"]["coins"].toInt(), before + 200);
  EXPECT_FALSE(post("/v2/payments/page/pay", Json::object({{"payment", "1"}}))["status"].toBool());
}

TEST_F(Payments, ASpecialOfferArrivesAlsoWhenItEndsMeanwhile) {
  const int before = coins(player);
  // Offers are named after the day, counted from 1970 in UTC: at 1700000000 it is offer_19675.
  const std::string offer = "offer_" + std::to_string(now() / 86400);
  const std::string page = buy(offer.c_str(), "", 7)["data"]["pay_url"].toText();
  // The payment was begun while the offer ran, so it still brings its 1500 coins. Beginning a new
  // one is refused by now.
  Clock::advance(86400);
  const auto form = Json::object({{"payment", page.substr(page.rfind('=') + 1)}});
  EXPECT_EQ(post("/v2/payments/page/pay", form)["data"]["coins"].toInt(), before + 1500);
  EXPECT_FALSE(
      post("/v2/payments/init", Json::object({{"package_id", offer}}), signUp("other"))["status"].toBool());
}

TEST_F(Payments, WhoeverHesitatesOverMidnightStillGetsTheOffer) {
  // At 1700000000, 80000 seconds of the day are over and 6400 are left. Exactly at midnight the
  // result is a whole day, not 0.
  const auto untilMidnight = [] { return static_cast<double>(86400 - now() % 86400); };
  Clock::advance(untilMidnight());  // to a day with an offer for coins
  const std::string offer = "offer_" + std::to_string(now() / 86400);
  const auto sells = [&](const char* to) {
    return post("/v2/payments/init", Json::object({{"package_id", offer}}), signUp(to))["status"].toBool();
  };
  // The clock stands at midnight, so this goes through the whole day of the offer and 3599 seconds
  // into the next. One second later the hour of grace is over.
  Clock::advance(untilMidnight() + 3599);
  EXPECT_TRUE(sells("hesitant"));
  Clock::advance(1);
  EXPECT_FALSE(sells("late"));
}

TEST_F(Payments, ABoosterIsPaidOnceMultipliesExperienceAndComesBackWithThePlayer) {
  const int before = coins(player);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(buy("3", "one tap")["data"]["coins"].toInt(), before - 100);
  EXPECT_EQ(load(player)["booster"]["id"].toInt(), 3);
  const int64_t id = load(player)["player"]["id"].toInt64();
  // Starts from 0 each time, so the result is what one reward brings: 6 without a booster and 3 *
  // 6 = 18 with this one.
  auto experience = [&] {
    int xp = 0;
    world.work([&] {
      auto& me = world.player(id);
      me.xp = 0;
      reward(world, me, Outcome::Tied, 6);
      xp = me.xp;
    });
    return xp;
  };
  EXPECT_EQ(experience(), 18);
  Clock::advance(3600);
  EXPECT_EQ(experience(), 6);
  EXPECT_TRUE(load(player)["booster"].isNull());
  // One coin less than the booster costs.
  world.work([&] { world.player(id).coins = 99; });
  EXPECT_FALSE(buy("3", "another")["status"].toBool());
}

TEST_F(Payments, OfTwoBoostersTheStrongerOneRunsForWhatBothAreWorth) {
  constexpr const char *kDoubleHour = "1", *kTripleDay = "4";
  const int64_t id = load(player)["player"]["id"].toInt64();
  for (const auto& [first, second] :
       {std::pair(kTripleDay, kDoubleHour), std::pair(kDoubleHour, kTripleDay)}) {
    // Part of the request ids, so that the purchases of the second round aren't taken for
    // repetitions of the first.
    const std::string name = std::string(first) + " and " + second;
    world.work([&] {
      auto& me = world.player(id);
      me.coins = 560;
      me.boosterUntil = 0;
    });
    const std::string alone = buy(first, ("1 " + name).c_str())["data"]["message"]["message"].toText();
    // The second pass repeats the same tap and must neither charge again nor lengthen the booster.
    for (int i = 0; i < 2; ++i) {
      const Json bought = buy(second, ("2 " + name).c_str())["data"];
      EXPECT_NE(bought["message"]["message"].toText(), alone) << "the player reads what has become of them";
      EXPECT_EQ(bought["boosters"]["booster_id"].toInt(), 4) << name;
      EXPECT_EQ(bought["boosters"]["booster_power"].toInt(), 3) << name;
      // Doubling adds one share of experience for 3600 seconds, tripling adds two, so the hour is
      // worth 3600 * 1 / 2 = 1800 seconds of tripling. The order of buying makes no difference.
      EXPECT_EQ(bought["boosters"]["booster_expire_at"].toInt64(), now() + 86400 + 1800) << name;
    }
  }
}
