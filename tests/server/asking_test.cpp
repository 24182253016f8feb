/*
 * Checks the choice of questions: within one game by the list of those already asked, and across
 * games by the answers noted for a player.
 */
#include "server/questions/asking.h"

#include <algorithm>
#include <set>

#include "world_fixture.h"

using namespace velmora::server;

namespace {
struct Asking : WorldTest {};
}  // namespace

TEST_F(Asking, TakesEachQuestionOnceAndNoneWithAPicture) {
  constexpr int kMaths = 174;  // some of its questions show a picture
  const auto all = leastSeen(world, kMaths, 0);
  std::vector<int64_t> inWords, asked;
  for (const auto& one : all)
    if (world.question(one["id"].toInt64()).picture.empty()) inWords.push_back(one["id"].toInt64());
  // Without a picture among them the comparison at the end would prove nothing.
  ASSERT_LT(inWords.size(), all.size());
  while (const auto id = pickQuestion(world, kMaths, 2, asked, 0)) asked.push_back(*id);
  std::ranges::sort(inWords);
  std::ranges::sort(asked);
  // Equal after sorting, so nothing was left out and nothing came twice.
  EXPECT_EQ(asked, inWords);
}

TEST_F(Asking, RepeatsNothingAsLongAsThereIsMuchThatThePlayerHasNotMet) {
  constexpr int kEnglish = 10, kPlayer = 7;
  std::set<int64_t> met;
  for (int i = 1; i <= 25; ++i) {
    // The list of asked questions stays empty, so only the noted answers prevent a repetition.
    const auto id = pickQuestion(world, kEnglish, 1 + i % 3, {}, kPlayer).value();
    EXPECT_TRUE(met.insert(id).second) << i;
    noteAnswer(world, kPlayer, kEnglish, id, true);
  }
}
