/*
 * Fills in the form for founding or editing a clan and checks the outcome on the screen, in the
 * held clan and on the server. Founding costs 1000 coins, so the balance tells how often it was
 * paid. Replies are lost on purpose, since the server has then acted without the phone knowing.
 */
#include "support/clan_fixture.h"

using namespace velmora;

namespace {

// A name with a half-space, brackets and Latin letters.
constexpr const char* kName = "نجوم‌الليل [A]";

struct ClanFounding : Clans {
  void openForm() {
    comeBack();
    press("Clan");
    press("Create_Clan");
  }
  void fill(const std::string& name, const std::string& description, const std::string& level) {
    player.type("Clan Name", name);
    player.type("Clan Description", description);
    player.type("Minimum Level", level);
  }
  // Also closes the message, so that the form can be used again afterwards.
  void read(const std::string& text) {
    EXPECT_TRUE(player.sees(text)) << text;
    press("OK");
  }
};

}  // namespace

TEST_F(ClanFounding, IsPaidOnceAlsoWhenTheAnswerGetsLost) {
  openForm();
  press("Found Clan");
  read("Fill_All_Field");
  // Level 5 is one below the lowest allowed, 6. The Arabic digit eight typed afterwards has to be
  // understood as a number.
  fill(kName, "نلعب كل يوم\nونضحك كثيرا", "5");
  press("Found Clan");
  read("يجب أن يكون أدنى مستوى 6 أو أكثر.");
  player.type("Minimum Level", "٨");
  press("Found Clan");
  picture("clan/founding");
  press("Dont_Want");
  refuse("/clan/new", [&] {
    press("Found Clan");
    press("1000 عملة");
  });
  // The clan now exists and is paid for, though the phone shows an error. Trying again must lead
  // to that same clan: 2000 coins are left, not 1000, and the search finds it once.
  server.loseReply("/clan/new");
  press("Found Clan");
  press("1000 عملة");
  EXPECT_FALSE(me().HasClan());
  read("network error");
  press("Found Clan");
  press("1000 عملة");
  EXPECT_TRUE(player.sees(kName));
  EXPECT_EQ(me().clanRole, ClanRole::OWNER);
  EXPECT_EQ(me().coin->amount, 2000);
  EXPECT_EQ(layla.data("/clan/search", {{"query", kName}})["clans"].size(), 1u);
  comeBack();
  EXPECT_EQ(me().coin->amount, 2000);
  EXPECT_TRUE(player.sees(kName));
}

TEST_F(ClanFounding, IsDoneAlsoWhenTheGameEndsBeforeTheAnswer) {
  openForm();
  fill(kName, "a", "6");
  server.loseReply("/clan/new");
  press("Found Clan");
  press("1000 عملة");
  comeBack();
  EXPECT_TRUE(player.sees(kName));
  EXPECT_EQ(me().coin->amount, 2000);
}

TEST_F(ClanFounding, LeadsToTheShopWithoutEnoughCoins) {
  // One coin less than the price.
  server.setPlayer(me().id, "coins", 999);
  openForm();
  fill("Owls", "We play at night.", "6");
  press("Found Clan");
  EXPECT_TRUE(player.sees("You_Dont_Have_Enough_Coin"));
  press("Yes");
  EXPECT_TRUE(player.sees("NavBarShop"));
  picture("clan/founding_shop");
  leave();
  EXPECT_TRUE(player.sees("We play at night.")) << "what has been typed is still there";
}

TEST_F(ClanFounding, TheOwnerChangesWhatEverybodySees) {
  comeBackAs("OWNER");
  press("Clan");
  press("Clan Profile");
  press("Edit Clan");
  // The counter beside the name: "Stars" has 5 letters of the 16 allowed.
  EXPECT_TRUE(player.sees("5/16"));
  player.type("Clan Name", "");
  press("Save Clan");
  read("Fill_All_Field");
  fill(kName, "A quiet clan", "300");
  press("Clan Type");
  picture("clan/edit");
  // The form stays open after the refusal, so the same input can be saved again without retyping.
  refuse("/clan/edit", [&] { press("Save Clan"); });
  press("Save Clan");
  EXPECT_FALSE(player.sees("Save Clan"));
  EXPECT_EQ(held().minLevel, 300);
  EXPECT_FALSE(held().IsPublic());
  EXPECT_EQ(held().members.size(), 2u) << "not listed twice";
  EXPECT_TRUE(player.sees(kName)) << "on its profile";
  leave();
  EXPECT_TRUE(player.sees(kName)) << "on its page";
  press("Home");
  EXPECT_TRUE(player.sees(kName)) << "on the main screen";
  EXPECT_EQ(layla.load()["player"]["clan"]["title"], kName);
}
