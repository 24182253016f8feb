/*
 * Reads a clan's statistics from a reply in which much is absent, as for a new clan. Missing
 * numbers become 0 and missing or null players stay unset, but a reply without its data throws.
 */
#include "features/clan/clan_statistics.h"

#include "support/model_fixture.h"

using namespace velmora;

using ClanStatisticsReply = ModelTest;

TEST_F(ClanStatisticsReply, AreReadWhateverANewClanLacks) {
  const auto reply = Json::parse(R"({"data": {"clan_rank": 7,
    "category_stats": [{"id": 3, "correct_percent": 0.5}, {"id": 1, "correct_percent": 0.29},
                       {"id": 3, "correct_percent": 0.25}],
    "statistic": {"games_played": 4, "won_percent": 62.5, "best_scorer": {"id": 5, "name": "Layla"},
                  "best_donator": null}}})")
                         .value();
  const ClanStatistics statistics(reply);
  EXPECT_EQ(statistics.clanRank, 7);
  EXPECT_EQ(statistics.recordScore, 0);
  EXPECT_EQ(statistics.wonPercent, 62.5);
  EXPECT_EQ(statistics.bestScorer.username, "Layla");
  EXPECT_TRUE(statistics.bestDonator.IsUnset() && statistics.weeklyBestScorer.IsUnset());
  std::string shares;
  // Shares arrive as fractions and are kept as percentages, ordered by category. Category 3 comes
  // twice and the later 0.25 wins over 0.5.
  for (const auto& [category, percent] : statistics.categoryCorrectPercent)
    shares += std::to_string(category.id()) + ":" + std::to_string(percent).substr(0, 4) + " ";
  EXPECT_EQ(shares, "1:29.0 3:25.0 ");
  EXPECT_THROW(ClanStatistics(Json::object()), JsonError);
}
