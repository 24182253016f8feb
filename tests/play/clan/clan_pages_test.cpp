/*
 * Leads a player through the clan screens in three languages and takes a picture at each stop,
 * with checks in between. One long test moves through the player's states in order: a level too
 * low, no clan yet, then a clan in which the player is an admin. Data changed on the server is
 * followed by a comeBack before the app is looked at again, while a changed flag needs no restart.
 */
#include "features/clan/clan_members.h"

#include "config/server_flags.h"
#include "core/settings.h"
#include "platform/links.h"
#include "support/clan_fixture.h"

using namespace velmora;

namespace {

struct ClanPages : Clans, testing::WithParamInterface<const char*> {
  ClanPages() : Clans(GetParam()) {}
  void look(const std::string& name) { picture(std::string("clan/") + GetParam() + "_" + name); }
  // In builds that have one.
  void useGiftShop() {
    Node& button = *Stage::get().find<ClanMemberTabController>()->giveAwayButton;
    EXPECT_FALSE(button.active()) << "the switch for it is off";
    button.setActive(true);
    player.settle();
    look("gift_shop");
    std::string opened;
    // The replacement notes the address and answers true. It holds a reference to the local
    // opened, so the old opener has to be back before this method ends.
    const auto opener =
        std::exchange(Links::opener, [&](const std::string& address) { return opened = address, true; });
    press("Clan Gift Shop");
    Links::opener = opener;
    EXPECT_TRUE(opened.starts_with(Settings::link("giftShop") + "?utm_medium=gameclan")) << opened;
    press("OK");
    button.setActive(false);
  }
};

}  // namespace

TEST_P(ClanPages, ShowWhatThereIsForEverybody) {
  server.setPlayer(me().id, "level", 5);
  comeBack();
  ServerFlags::clanActive = false;
  press("Clan");
  EXPECT_TRUE(player.sees("Clan_Comming_Soon"));
  look("soon");
  ServerFlags::clanActive = true;
  player.settle();
  EXPECT_FALSE(player.sees("Clan_Comming_Soon"));
  EXPECT_TRUE(player.sees(Localization::GetText("Clan_Unreached_Level", {{"$$value", "6"}})));
  look("unreached");

  server.setPlayer(me().id, "level", 6);
  comeBack();
  press("Clan");
  look("without");

  server.fillClan(clan, 12);
  server.setPlayer(me().id, "points", 9000);
  server.setPlayer(layla.id, "points", 8000);
  comeBackAs("ADMIN");
  press("Clan");
  EXPECT_TRUE(player.sees("Stars"));
  look("own");
  press("Clan Rules");
  look("rules");
  leave();
  press("Donate");
  look("donation");
  press("Less");  // is off
  press("More");
  press("Give Coins");
  // Less does nothing at the smallest gift, and one press of More is enough for two games.
  EXPECT_EQ(held().Me()->allowedPlayTimes, 2);
  leave();
  EXPECT_TRUE(player.sees("New Game"));
  // The tip shows while its step counts as not done, so this is reset before the tab is opened.
  TutorialProgressFile::Set("21", false);
  press("Clan");
  EXPECT_TRUE(player.sees("Tutorial21_Text"));
  look("first_step");
  press("Sit Out Next Clan Game");
  EXPECT_FALSE(player.sees("Tutorial21_Text"));
  press("Clan_Members");
  look("members");
  useGiftShop();
  press(me().username);
  look("myself");
  leave();
  press("Layla");
  look("member");
  leave();
  press("Invite Friends");
  look("invitation");
}
INSTANTIATE_TEST_SUITE_P(Languages, ClanPages, testing::Values("ar", "fa", "en"),
                         [](auto& info) { return std::string(info.param); });
