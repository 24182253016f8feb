/*
 * Checks that a gift code pays each player once, whatever way it is typed, and that a repeated tap
 * gets its first reply again. The reply is compared with what the player loads afterwards.
 */
#include "world_fixture.h"

using namespace velmora;
using namespace velmora::server;

namespace {

struct Gifts : WorldTest {
  Json use(const std::string& player, const char* code, const char* tap) {
    return post("/store/gift/use", Json::object({{"code", code}, {"request_id", tap}}), player);
  }
  Json load(const std::string& player) { return post("/player/load", {}, player)["data"]; }
};

}  // namespace

TEST_F(Gifts, EveryPlayerGetsWhatACodeBringsOnce) {
  for (const std::string& player : {signUp("one"), signUp("two")}) {
    const int before = load(player)["player"]["coin"].toInt();
    const Json first = use(player, " Friends", "tap")["data"];
    EXPECT_EQ(first["new_coin"].toInt(), before + 250);
    EXPECT_EQ(first["unlimited_games_until"].toInt64(), now() + 86400);
    EXPECT_EQ(use(player, " Friends", "tap")["data"].dump(), first.dump()) << "its reply got lost";
    // Another spelling of the used code, an unknown code and an empty one, all under a new tap.
    for (const char* refused : {"friends", "FRIEND", ""})
      EXPECT_FALSE(use(player, refused, "another tap")["status"].toBool()) << refused;
    EXPECT_EQ(load(player)["player"]["coin"].toInt(), before + 250);
    EXPECT_EQ(load(player)["purchased_items"]["avatars"]["specials"], first["avatars"]);
  }
}
