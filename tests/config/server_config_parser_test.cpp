/*
 * Checks how a JSON configuration from the server is spread over the shared flags, prices, links
 * and ports. The tests parse literal documents and then read the variables; a setting that a later
 * document leaves out keeps its value. Unreadable documents must throw JsonError, and a long run
 * of random ones must cause no other exception.
 */
#include "config/server_config_parser.h"

#include "config/app_constants.h"
#include "config/market_links.h"
#include "config/server_flags.h"
#include "installation.h"
#include "random_numbers.h"

using namespace velmora;
using namespace ServerFlags;

namespace {

struct ServerConfig : Installation {
  // The Installation base is built first, so Initialize finds the test's settings in use.
  ServerConfig() { AppConstants::Initialize(); }
  // The text must be well-formed JSON, as the parse result is dereferenced directly.
  static void parse(const char* text) { ServerConfigParser::ParseConfigServerFlags(*Json::parse(text)); }
};

}  // namespace

TEST_F(ServerConfig, FillsEverySettingItNames) {
  // Values come in mixed types on purpose: the text "false" turns a flag off, the number 1 turns
  // one on, and the text "45" is read as 45.
  parse(R"({"have_invite_to_clan":"false","ad_reward":"45","has_vsfriends":1,"max_tie_xp":7,
    "lucky_spin":{"has_free_lucky_spin":true},"orbetta":{"hq_landing_url":"https://a"},
    "record":{"max_reward_hearts":9,"finished_at":1900000000},"tournament":{"required_level":3,"size":12,"stars":[3,2]},
    "clan":{"donation_xp_rule":{"base_xp":20},"is_active":0},
    "ads":{"pvp_interstitial_mode":"ALL_ROUNDS_AFTER_SET_CATEGORY","tournament_interstitial_mode":"1"},
    "currency_info":{"currency_symbol":"ر.س"},"download_link":"https://d","new_mqtt_domain":{"domain_port":8883},
    "tapsell_zone_config":{"tapsell_gamescene_enabled":true},"giveup_coins":"5",
    "community_notif":{"community_notif_date_time":1800000000,"community_url":"https://c"}})");
  EXPECT_FALSE(haveInviteToClan);
  EXPECT_EQ(adRewardCoins, 45);
  EXPECT_TRUE(hasVsFriends);
  // Both are texts: 7 is stored as "7", and the unnamed maxLostXp keeps "1-9", which together make
  // "71-9".
  EXPECT_EQ(maxTieXp + maxLostXp, "71-9");
  EXPECT_TRUE(hasFreeLuckySpin);
  EXPECT_EQ(hqLandingUrl, "https://a");
  EXPECT_EQ(maxHearts, 9);
  EXPECT_EQ(recordFinishedAt, 1900000000);
  EXPECT_EQ(tournamentRequiredLevel, 3);
  EXPECT_EQ(tournamentSize, 12);
  EXPECT_EQ(tournamentStars, (std::vector{3, 2}));
  EXPECT_EQ(donationBaseXp, 20);
  // The rule names only base_xp, so the amount keeps its default.
  EXPECT_EQ(donationBaseAmount, 50);
  EXPECT_FALSE(clanActive);
  EXPECT_EQ(pvpInterstitialMode, CategoryInterstitialMode::ALL_ROUNDS_AFTER_SET_CATEGORY);
  // A mode may be given by name, as above, or by number, as here.
  EXPECT_EQ(tournamentInterstitialMode, TournamentInterstitialMode::ACTIVE);
  EXPECT_EQ(currencyCode + currencySymbol, "AEDر.س");
  EXPECT_EQ(MarketLinks::DownloadLink, "https://d");
  EXPECT_EQ(AppConstants::mqttPort, 8883);
  EXPECT_TRUE(tapsellGameSceneEnabled);
  EXPECT_EQ(giveupCoins, "5");
  EXPECT_EQ(communityNotifDateTime, 1800000000);
  EXPECT_EQ(communityUrl, "https://c");
}

TEST_F(ServerConfig, MissingAndEmptyValuesChangeNothing) {
  parse(R"({"ad_reward":45,"tournament":{"stars":[1,1,1]}})");
  // An empty text, list or object and null all count as missing, even an empty list where an
  // object belongs.
  for (auto text : {"{}", "null", R"({"ad_reward":"","record":[],"clan":{},"tournament":null,"hint":[]})"})
    parse(text);
  EXPECT_EQ(adRewardCoins, 45);
  EXPECT_EQ(tournamentStars.size(), 3u);
  EXPECT_TRUE(hintPrices.empty());
}

TEST_F(ServerConfig, PricesStandInTheOrderOfTheHints) {
  // The entries carry no names, so the position decides: the first price belongs to freezeTime,
  // the last to popularAnswers.
  parse(R"({"hint":[{"price":31},{"price":"41"},{"price":42},{"price":61}]})");
  auto& table = AppConstants::hintPriceTable;
  EXPECT_EQ(table[HintType::freezeTime], 31);
  EXPECT_EQ(table[HintType::removeTwoWrong], 41);
  EXPECT_EQ(table[HintType::answerTwice], 42);
  EXPECT_EQ(table[HintType::popularAnswers], 61);
  EXPECT_EQ(hintPrices, (std::vector{31, 41, 42, 61}));
}

TEST_F(ServerConfig, ATournamentWithoutAwardsHasTheUsualOnes) {
  EXPECT_TRUE(tournamentAwards.empty());
  parse(R"({"tournament":{"awards":[{"reward_id":9,"coins":8,"experience":7,"title":"أول"},
                                    {"reward_id":6,"coins":5,"experience":4}]}})");
  ASSERT_EQ(tournamentAwards.size(), 2u);
  EXPECT_EQ(tournamentAwards[0].title, "أول");
  EXPECT_EQ(tournamentAwards[1].coins, 5);
  // The empty list replaces the two awards read before with the three usual ones.
  parse(R"({"tournament":{"size":12,"awards":[]}})");
  ASSERT_EQ(tournamentAwards.size(), 3u);
  EXPECT_EQ(tournamentAwards[0].coins, 60);
  EXPECT_EQ(tournamentAwards[2].title, Localization::GetText("Tournament_Rank3"));
}

TEST_F(ServerConfig, AFaultKeepsWhatStandsBeforeIt) {
  // Each entry is one unreadable section: a wrong type, an unknown word, a missing field or a
  // number too large. The wrong lists are not empty, since an empty one would pass as missing.
  const char* faults[] = {
      R"("record":5)",
      R"("record":{"min_level":"four"})",
      R"("clan":[1])",
      R"("clan":{"is_active":"maybe"})",
      R"("ads":{"pvp_interstitial_mode":"SOMETIMES"})",
      R"("tournament":{"stars":3})",
      R"("tournament":{"awards":[{"reward_id":1,"coins":2}]})",
      R"("tournament":{"total_time":99999999999})",
      R"("hint":[{"price":1},{"cost":2}])",
      R"("hint":{"price":1})",
  };
  int coins = 100;
  for (auto fault : faults) {
    // A new amount each round proves that it came from this document and not from the one before.
    ++coins;
    // The parser follows its own order, not the document's: max_won_xp stands first here but keeps
    // "1-27", because it is read after the faulty section, while ad_reward is read before it.
    auto text = "{\"max_won_xp\":\"after\",\"ad_reward\":" + std::to_string(coins) + "," + fault + "}";
    EXPECT_THROW(parse(text.c_str()), JsonError) << fault;
    EXPECT_EQ(adRewardCoins, coins) << fault;
    EXPECT_EQ(maxWonXp, "1-27") << fault;
  }
  // A list with one bad entry is dropped whole: the readable price 1 in front of it is not stored
  // either.
  EXPECT_TRUE(hintPrices.empty());
  EXPECT_EQ(AppConstants::hintPriceTable[HintType::freezeTime], 30);
}

TEST_F(ServerConfig, NoConfigurationBringsItDown) {
  const char* keys[] = {"record",
                        "tournament",
                        "clan",
                        "ads",
                        "hint",
                        "stars",
                        "awards",
                        "price",
                        "coins",
                        "min_level",
                        "title",
                        "donation_xp_rule",
                        "pvp_interstitial_mode",
                        "new_mqtt_domain",
                        "domain_port",
                        "reward_id",
                        "experience",
                        "ad_reward",
                        "max_won_xp"};
  std::mt19937 random = randomNumbers();
  std::function<Json(int)> any = [&](int depth) -> Json {
    // At depth 0 only the six plain kinds are drawn, so the nesting ends.
    switch (random() % (depth > 0 ? 8 : 6)) {
      case 0:
        return {};
      case 1:
        return random() % 2 == 0;
      // Shifting a 32-bit draw by 0 to 32 places gives integers of all sizes up to 64 bits,
      // negative ones among them.
      case 2:
        return static_cast<int64_t>(random()) << random() % 33;
      case 3:
        // Draws above about 180 million overflow to infinity, and infinity times 0 gives NaN, so
        // these are tried too.
        return static_cast<double>(random()) * 1e300 * (random() % 9);
      case 4:
        return "text";
      case 5:
        return std::to_string(random() % 20);
      case 6: {
        Json list = Json::array();
        for (size_t i = random() % 4; i > 0; --i) list.add(any(depth - 1));
        return list;
      }
      default: {
        Json object = Json::object();
        for (size_t i = random() % 8; i > 0; --i)
          object.set(keys[random() % std::size(keys)], any(depth - 1));
        return object;
      }
    }
  };
  int read = 0, refused = 0;
  for (int i = 0; i < 20'000; ++i) {
    try {
      ServerConfigParser::ParseConfigServerFlags(any(4));
      ++read;
    } catch (const JsonError&) {
      ++refused;
    }
  }
  // Both outcomes must occur, or the random documents would exercise only one path.
  EXPECT_GT(read, 0);
  EXPECT_GT(refused, 0);
}
