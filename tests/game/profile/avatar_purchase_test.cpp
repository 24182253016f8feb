/*
 * Buys avatar parts through RequestBuyAvatar on a local server and compares coins, ownership and
 * the worn avatar before and after. Buying and putting on can fail separately, so the tests check
 * them separately.
 */
#include "content/asset_update_manager.h"
#include "features/profile/avatar_parts.h"
#include "support/model_client.h"

using namespace velmora;

namespace {

struct AvatarPurchases : testing::Test {
  TemporaryFolder home;
  LocalServer server;
  ModelClient client{home.path(), server.settings()};

  std::shared_ptr<AvatarComponentModel> part(int id) {
    return AssetUpdateManager::Instance().AvatarData()->GetAvatarComponent(id);
  }
  bool buy(const PickedParts& parts) {
    return client.answerTo([&](Reply ok, Reply no) { RequestBuyAvatar(parts, ok, no); }).has_value();
  }
};

}  // namespace

TEST_F(AvatarPurchases, ArePaidOnceAndWorn) {
  const int coins = client.me().coin->amount, price = part(120)->price;
  // With a price of 0 the checks on the coins would prove nothing.
  ASSERT_GT(price, 0);
  AvatarModel dressed = *client.me().avatar;  // eyes and mouth stay
  dressed.hair = 120;
  // Part -1 of the kind "Special" stands for wearing none, which the avatar stores as 1.
  dressed.special = 1;
  dressed.face = 64;
  server.setPlayer(client.me().id, "level", 50);
  ASSERT_TRUE(buy({{"Hair", part(120)}, {"Special", part(-1)}, {"Face", part(64)}}));
  EXPECT_EQ(client.me().coin->amount, coins - price);
  EXPECT_TRUE(part(120)->isPurchased);
  EXPECT_EQ(client.me().avatar->hair, 120);

  // Changes to other hair and back. Part 120 is already owned, so after the load the coins show a
  // single payment.
  ASSERT_TRUE(buy({{"Hair", part(100)}}));
  ASSERT_TRUE(buy({{"Hair", part(120)}}));
  client.load();
  EXPECT_EQ(client.me().coin->amount, coins - price);
  // The whole avatar is compared, so eyes and mouth, which were not among the picks, must have
  // kept their values on the server too.
  EXPECT_EQ(*client.me().avatar, dressed);
}

TEST_F(AvatarPurchases, ThatFailChangeNothing) {
  const AvatarModel before = *client.me().avatar;
  server.setPlayer(client.me().id, "level", 50);
  // Ten coins are too few, so the part is neither owned nor worn afterwards.
  server.setPlayer(client.me().id, "coins", 10);
  EXPECT_FALSE(buy({{"Hair", part(120)}}));
  EXPECT_FALSE(part(120)->isPurchased);
  EXPECT_EQ(*client.me().avatar, before);

  // Bought, but not put on: the part is owned, and the next try costs nothing.
  server.setPlayer(client.me().id, "coins", 1000);
  server.refuse("/player/avatar");
  EXPECT_FALSE(buy({{"Hair", part(120)}}));
  EXPECT_TRUE(part(120)->isPurchased);
  EXPECT_EQ(*client.me().avatar, before);
  server.refuse("");
  const int coins = client.me().coin->amount;
  EXPECT_TRUE(buy({{"Hair", part(120)}}));
  EXPECT_EQ(client.me().coin->amount, coins);
  EXPECT_EQ(client.me().avatar->hair, 120);
}
