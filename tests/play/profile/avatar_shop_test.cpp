/*
 * Plays the avatar tab of the shop through its buttons, with a test server that can delay, refuse
 * or lose replies. The usual path is to choose a part in the popup of its kind, buy it in two
 * presses, and compare the coins with a price read from the part's model beforehand. Restarting
 * opens the tab again, so a test can go on in a new session without finding its way back. The
 * pictures of the parameterised test carry the language in their names.
 */
#include <algorithm>

#include "content/asset_update_manager.h"
#include "features/profile/avatar_parts.h"
#include "features/profile/profile_stats.h"
#include "features/profile/select_avatar.h"
#include "support/customer.h"

using namespace velmora;

namespace {

// In the shop's tab of avatars.
struct AvatarsOnSale : Customer {
  using Customer::Customer;
  void restart() override {
    Customer::restart();
    openTab();
  }
  void openTab() {
    press("Shop");
    press("Second Tab");
  }
  // Looked up anew on each call, so that a price, percentage or purchase read after a restart
  // comes from the data held at that moment.
  std::shared_ptr<AvatarComponentModel> part(int id) {
    return AssetUpdateManager::Instance().AvatarData()->GetAvatarComponent(id);
  }
  // In the list that a tap on the kind opens, as far down as it may be.
  void choose(const char* kind, int id) {
    press(kind);
    auto& popup = *Stage::get().find<SelectAvatarPopup>();
    // The position in the popup's list, divided by 3, is the row from which the cells are
    // refilled: position 7 gives row 2. A part that isn't in the list would give the list's size
    // as its position.
    const auto at = std::ranges::find(popup.avatarEntities, part(id)) - popup.avatarEntities.begin();
    popup.avatarInitOnStart->RefillCells(static_cast<int>(at / 3));
    player.settle();
    // A cell is recognised by its picture, whose name equals the part's url. If none matches,
    // nothing is tapped and "Take" confirms the selection as it was.
    for (auto* cell : popup.node().allInChildren<AvatarItemCellScript>(false))
      if (cell->avatar->picture().name == part(id)->url) player.tap(cell->node());
    player.settle();
    press("Take");
  }
  void buy() {
    press("Buy");
    press("Yes");
  }
};

struct AvatarsInEveryLanguage : AvatarsOnSale, testing::WithParamInterface<const char*> {
  AvatarsInEveryLanguage() : AvatarsOnSale(GetParam()) {}
  void picture(const std::string& name) { Game::picture("avatars/" + name + "-" + GetParam()); }
};

}  // namespace

TEST_F(AvatarsOnSale, ArriveAlsoWhenTheGameHasBegunAnewMeanwhile) {
  for (const char* refused : {"/avatar/buy", ""}) {
    choose("Hair Parts", 110);
    press("Buy");
    server.refuse(refused);
    // The reply needs 0.3 seconds and the player is gone after 0.1, so the purchase is still under
    // way when the absence begins.
    server.answerAfter(0.3);
    player.tap("Yes");
    player.step(0.1);
    leaveFor(95);
    server.answerAfter(0);
    player.settle();
    server.refuse("");
    seeMainScreen();
    openTab();
  }
  EXPECT_TRUE(part(110)->isPurchased);
}

TEST_P(AvatarsInEveryLanguage, HairAndGlassesAreTriedOnBoughtAtOnceAndSeenByTheOpponent) {
  // Both parts are tried on first and paid with one purchase, so the page, the bill and the loss
  // of coins all concern this sum.
  const int before = coins(), price = part(110)->price + part(201)->price;
  picture("tab");
  choose("Hair Parts", 110);
  press("Special Parts");
  picture("specials");
  press("Close");
  choose("Special Parts", 201);
  EXPECT_TRUE(player.sees(std::to_string(price)));
  picture("chosen");
  press("Buy");
  picture("bill");
  press("Yes");
  EXPECT_EQ(coins(), before - price);
  picture("bought");

  PlayerClient rival(server.settings());
  rival.signUp();
  // The rival's view of the game has the player as opponent. Reading the avatar there proves that
  // the server knows the new look, not just the player's own client.
  const Json game = rival.data("/game/invite", {{"player_id", std::to_string(me().id)}})["game"];
  const Json& seen = game["opponent"]["avatar"];
  EXPECT_EQ(seen["hair_id"].toInt(), 110) << game.dump();
  EXPECT_EQ(seen["special_id"].toInt(), 201);
}

INSTANTIATE_TEST_SUITE_P(Languages, AvatarsInEveryLanguage, testing::Values("ar", "fa", "en"));

TEST_F(AvatarsOnSale, AreNotLeftBehindUnasked) {
  for (const char* way : {"Home", "First Tab", "Back Button", "the back key"}) {
    choose("Hair Parts", 110);
    // The first three ways are looked for on the screen. "the back key" isn't found there and so
    // falls through to the key itself.
    player.look(way) ? player.tap(way) : player.back();
    player.step(1.2);
    ASSERT_TRUE(player.sees("AvatarPurchaseConfirmation")) << way;
    press("Discard");
  }
  press("Home");
  EXPECT_TRUE(player.sees("New Game"));
}

TEST_F(AvatarsOnSale, ArePaidOnceWhateverGetsLost) {
  const int before = coins(), price = part(110)->price;
  choose("Hair Parts", 110);
  // The first purchase ends in an error message and is repeated in full. The coins may still fall
  // by one price only.
  server.loseReply("/avatar/buy");
  buy();
  press("OK");
  buy();
  EXPECT_EQ(coins(), before - price);
  EXPECT_EQ(me().avatar->hair, 110);

  // Bought, but not put on: it costs nothing more, and all coins are there for the next part.
  server.setPlayer(me().id, "coins", part(201)->price);
  // Client and server are given the same amount, exactly the price of part 201, so that a purchase
  // leaves 0 coins.
  me().coin->SetAmount(part(201)->price);
  choose("Special Parts", 201);
  refuse("/player/avatar", [&] { buy(); });
  EXPECT_EQ(coins(), 0);
  choose("Hair Parts", 100);
  EXPECT_FALSE(player.sees("Error"));
  press("Buy");
  // With nothing left to pay, the question is about changing the look. Confirming it puts on the
  // special part bought before together with hair 100.
  EXPECT_TRUE(player.sees("Do_You_Want_To_Change_Avatar"));
  press("Yes");
  EXPECT_EQ(me().avatar->special, 201);
  EXPECT_EQ(me().avatar->hair, 100);
}

TEST_F(AvatarsOnSale, CostLessUntilTheSaleEnds) {
  server.sales(true);
  const auto nextDay = [&] {
    server.letPass(86400);
    restart();
  };
  // Goes on day by day, at most 12 times, until there is a sale that includes part 110. The
  // restart lets the client load the new day's prices.
  for (int day = 0; day < 12 && !(me().isSale && part(110)->percentage > 0); ++day) nextDay();
  EXPECT_TRUE(player.sees("Cheaper"));
  picture("avatars/sale");
  const int before = coins(), full = part(110)->price, price = DiscountedPrice(*part(110));
  ASSERT_LT(price, full);
  press("Hair Parts");
  Stage::get().find<SelectAvatarPopup>()->avatarInitOnStart->RefillCells(3);
  picture("avatars/cheaper");
  press("Close");
  choose("Hair Parts", 110);
  buy();
  EXPECT_EQ(coins(), before - price);

  // The page stays open until the sale is over.
  const int later = part(112)->price;
  choose("Hair Parts", 112);
  // Time passes for the server while the client still shows the sale. The first attempt therefore
  // ends in a message and costs nothing, and the second charges the price in `later`.
  server.letPass(2 * 86400);
  press("Buy");
  press("Yes");
  press("OK");
  EXPECT_EQ(coins(), before - price);
  buy();
  EXPECT_EQ(coins(), before - price - later);

  me().isSale = false;
  press("First Tab");
  press("Second Tab");
  EXPECT_FALSE(player.sees("Cheaper"));
  EXPECT_EQ(part(112)->percentage, 0);
}

TEST_F(AvatarsOnSale, TheOwnProfileLeadsHereAndShowsTheNewLook) {
  press("Home");
  press("Profile");
  press("Edit Avatar");
  choose("Hair Parts", 110);
  buy();
  leave();
  const auto& profile = *Stage::get().find<ProfileStats>();
  EXPECT_TRUE(profile.live());
  EXPECT_EQ(profile.avatar->hairImage->picture().name, part(110)->url);
}
