/*
 * Checks the choice of a round's category: the offered set stays fixed however often the player
 * leaves, it can be exchanged once, and it is paid for with the choice. The tests compare the
 * offered ids before and after leaving the screen or reopening the match.
 */
#include "support/round_fixture.h"

using namespace velmora;

namespace {

struct CategoryChoice : RoundTest {
  std::vector<int> offered() const { return round().offeredCategoryIds; }
  Button& change() const { return player.find("Change Categories").need<Button>(); }
};

}  // namespace

TEST_F(CategoryChoice, LeavingDoesNotBringOthers) {
  openCategories();
  picture("round/categories");
  const auto first = offered();
  player.tap("Back");
  player.settle();
  EXPECT_TRUE(player.sees("Board"));
  openCategories();
  EXPECT_EQ(offered(), first);
  reopenMatch();
  openCategories();
  EXPECT_EQ(offered(), first);
}

TEST_F(CategoryChoice, OtherCategoriesAreChargedWithTheChoiceAndComeOnce) {
  const int coins = me().coin->amount;
  openCategories();
  const auto first = offered();
  player.tap("Change Categories");
  player.settle();
  const auto second = offered();
  for (int id : second) EXPECT_EQ(std::ranges::count(first, id), 0);
  EXPECT_EQ(me().coin->amount, coins);
  EXPECT_FALSE(change().interactable());
  reopenMatch();
  openCategories();
  EXPECT_EQ(offered(), second);
  EXPECT_FALSE(change().interactable());

  // A refused choice must cost nothing: the balance is compared only after the second try, where
  // two charges would give coins - 160.
  server.refuse("/game/setcategory", "غير متاح الآن.");
  player.tap("Category 2");
  player.see("غير متاح الآن.");
  player.settle();
  player.tap("OK");
  player.settle();
  server.refuse("");
  player.tap("Category 2");
  player.see("Tap_To_See_Question");
  EXPECT_EQ(me().coin->amount, coins - 80);
  // Category 2 is the second entry, so index 1.
  EXPECT_EQ(round().category->id(), second[1]);
}

TEST_F(CategoryChoice, OnlyWhoCanPayMayChange) {
  // One coin short of the price of 80.
  me().coin->SetAmount(79);
  openCategories();
  EXPECT_FALSE(change().interactable());
}
