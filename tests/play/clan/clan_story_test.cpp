/*
 * Plays the whole life of one clan on three phones that share a server: founding, joining,
 * renaming, donating, promoting, removing and the last member's leaving. What one phone does is
 * then looked for on the others, mostly without reloading them, so the order of the steps matters
 * throughout. Omar's phone is closed for a while and has to catch up when it opens.
 */
#include "support/clan_fixture.h"
#include "support/second_phone.h"

using namespace velmora;

namespace {

struct ClanStory : Clans {
  SecondPhone omar{server.settings()}, salma{server.settings()};

  void SetUp() override {
    Clans::SetUp();
    for (auto* other : {&omar, &salma}) {
      // The server's data is changed first, as the restart is what makes the phone load it.
      enable(other->id);
      other->restart();
    }
    comeBack();
    press("Clan");
  }
  static void ask(SecondPhone& other, const std::string& name) {
    other.press("Clan");
    other.press("Search");
    // Searches without the first letter, so Owls is looked for as "wls", and then presses the full
    // name among the results.
    other.type("Clan's Name", name.substr(1));
    other.press("Search Clans");
    other.press(name);
    other.press("Join Clan");
  }
  void promote(const std::string& member) {
    press("Clan_Members");
    press(member);
    press("Promote Member");
    press("Yes");
    // Returns to the clan's first tab, where the callers go on.
    press("First Tab");
  }
};

}  // namespace

// From its founding to its end, on three phones, of which one is away for a while.
TEST_F(ClanStory, IsTheSameOnEveryPhone) {
  press("Create_Clan");
  player.type("Clan Name", "Owls");
  player.type("Clan Description", "We play at night.");
  player.type("Minimum Level", "6");
  press("Found Clan");
  press("1000 عملة");
  ask(omar, "Owls");
  omar.see("Clan_Members");
  omar.press("Home");
  player.waitFor([&] { return held().members.size() == 2; }, "Omar");

  press("Clan Profile");
  press("Edit Clan");
  player.type("Clan Name", "Night Owls");
  press("Clan Type");  // to a private one
  press("Save Clan");
  leave();
  // The new name must arrive on the main screen as well as on the clan's page.
  omar.see("Night Owls");
  omar.press("Clan");
  omar.see("Night Owls");

  ask(salma, "Night Owls");
  salma.press("OK");
  hear("Accept");
  EXPECT_FALSE(omar.sees("Accept")) << "that is for leaders";
  press("Accept");
  salma.see("Clan_Members");
  omar.press("Clan_Members");
  omar.see(salma.name);

  salma.press("Donate");
  salma.press("More");
  salma.press("Give Coins");
  // One press of More makes the gift 100 coins, which also buys two games.
  player.waitFor([&] { return held().coins == 100; }, "Salma's coins");
  EXPECT_EQ(held().GetMemberByPlayerId(salma.id)->allowedPlayTimes, 2);
  EXPECT_TRUE(held().GetMemberByPlayerId(salma.id)->isActive);
  omar.press("First Tab");
  omar.press("Clan Profile");
  omar.see("100");
  promote(omar.name);

  // Closed right after the promotion, so this phone misses the second gift, the owner's leaving
  // and Salma's message.
  omar.close();
  press("Donate");
  // The smallest gift is 50 coins, which brings the 100 to the 150 that Omar sees later.
  press("Give Coins");
  press("Clan_Members");
  press(me().username);
  press("Leave Clan");
  press("Yes");
  EXPECT_FALSE(me().HasClan());
  salma.see(Localization::GetText("User_Left_Clan", {{"$$username", me().username}}));
  salma.press("Clan_Members");
  salma.see("OWNER");
  EXPECT_FALSE(salma.sees(me().username));
  salma.press("First Tab");
  salma.press("Write");
  salma.type("Write Message", "Omar?");
  salma.press("Send");

  // An admin leads now, who hears of it only later.
  omar.open();
  omar.press("Clan");
  omar.see("Omar?");
  omar.press("Clan Profile");
  omar.see("Edit Clan");
  omar.see("150");
  omar.back();
  salma.press("Write");
  salma.type("Write Message", "And I?");
  // Salma is still writing when she is removed, so the news has to get through to her over the
  // open message.
  omar.press("Clan_Members");
  omar.press(salma.name);
  omar.press("Remove Member");
  omar.press("Yes");
  salma.see(Localization::GetText("Clan_Kicked_By", {{"$$kicker", omar.name}}));
  salma.press("Close");
  salma.see("dont_have_clan");
  EXPECT_FALSE(omar.sees(salma.name));

  omar.press(omar.name);
  omar.press("Leave Clan");
  omar.press("Yes");
  omar.see("Clan_Adverts");
  // The last member has left, and the clan must be gone from the search too. The word Owls would
  // match its later name as well.
  press("Search");
  player.type("Clan's Name", "Owls");
  press("Search Clans");
  EXPECT_TRUE(player.sees("No_Clans_Found"));
}
