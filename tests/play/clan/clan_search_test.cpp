/*
 * Covers the ways from having no clan to finding one: search by name, search by filter, and
 * adverts, which leaders place for a category. Layla's client prepares clans and adverts on the
 * server, and the player then meets them in the app. Lost and refused answers are put in between
 * to see that a second try works and that the app catches up with what the server has already
 * done. A separate walk takes pictures of the same screens in three languages.
 */
#include "features/clan/clan_search.h"
#include "storage/category_table.h"
#include "support/clan_fixture.h"

using namespace velmora;

namespace {

struct ClanSearch : Clans {
  using Clans::Clans;
  void openSearch() {
    comeBack();
    press("Clan");
    press("Search");
  }
  // Values are typed as text, so a case can also leave a field empty. The form has to be open
  // already, and whatever message or result follows is left for the caller.
  void filter(const char* level, const char* score, const char* least, const char* most) {
    player.type("Lowest Level", level);
    player.type("Lowest Score", score);
    player.type("Fewest Members", least);
    player.type("Most Members", most);
    press("Search by Filter");
  }
  // The first row of the table serves both for placing an advert and for finding it on the screen,
  // so the two agree whatever the table holds.
  static CategoryModel category() { return CategoryTable().GetAllData(true).front(); }
  void advertise() { layla.data("/clan/create_advertise", {{"category_id", std::to_string(category().id)}}); }
};

struct ClanWays : ClanSearch, testing::WithParamInterface<const char*> {
  ClanWays() : ClanSearch(GetParam()) {}
  void look(const std::string& name) { picture(std::string("clan/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_P(ClanWays, LookWellInEveryLanguage) {
  server.fillClan(clan, 8);
  advertise();
  comeBack();
  press("Clan");
  look("adverts");
  press("Clan Advert");
  look("popup");
  leave();
  press("Search");
  look("search");
  press("Filter Clans");
  look("filter");
  // Sent with nothing filled in, to get the messages about faults into the picture.
  press("Search by Filter");
  look("filter_faults");
  player.back();
  leave();
  player.type("Clan's Name", "(no such clan)");
  press("Search Clans");
  look("nothing_found");
  press("Create_Clan");
  press("Found Clan");
  press("OK");
  look("creation");

  comeBackAs("ADMIN");
  press("Clan");
  press("Clan_Members");
  press("Advertise");
  look("no_own_advert");
  press("New Advert");
  press("Choose Category");
  press(CategoryTable().GetAllData(true)[3].title);
  look("categories");
  press("Confirm Category");
  look("new_advert");
  press("Place Advert");
  look("own_advert");
}
INSTANTIATE_TEST_SUITE_P(Languages, ClanWays, testing::Values("ar", "fa", "en"),
                         [](auto& info) { return std::string(info.param); });

TEST_F(ClanSearch, FindsClansByNameAndLeadsIntoThem) {
  openSearch();
  EXPECT_TRUE(player.sees("Stars")) << "among those that would take the player";
  player.type("Clan's Name", "no such clan");
  player.enter();
  player.settle();
  EXPECT_FALSE(player.sees("Stars"));
  EXPECT_TRUE(player.sees("No_Clans_Found"));
  Stage::get().find<ClanSearchController>()->Setup(false);
  player.type("Clan's Name", "");
  press("Search Clans");
  EXPECT_TRUE(player.sees("Please_Write_Desired_Group"));
  press("OK");
  // Part of the name in small letters is enough to find Stars.
  player.type("Clan's Name", "star");
  press("Search Clans");
  // The first tap fails and must leave the list usable, as the next line taps the same clan again.
  refuse("/clan/fetch", [&] { press("Stars"); });
  press("Stars");
  press("Layla");
  press("See_Profile");
  EXPECT_TRUE(player.sees("Profile Page"));
  leave();
  press("Stars");
  press("Report Name");
  press("Reporting");
  press("OK");
  refuse("/clan/join/request", [&] { press("Join Clan"); });
  press("Join Clan");
  EXPECT_EQ(me().clan->id, clan);
  EXPECT_TRUE(player.sees("Clan_Members")) << "the clan's own page";
}

// The player doesn't try again, but looks elsewhere.
TEST_F(ClanSearch, LeadsIntoAClanAlsoWhenTheAnswerGetsLost) {
  openSearch();
  player.scrollTo("Stars");
  press("Stars");
  // The server has made the player a member although the app shows an error. Going to the main
  // screen is enough for the app to learn of it; Join Clan is not pressed again.
  server.loseReply("/clan/join/request");
  press("Join Clan");
  press("OK");
  EXPECT_FALSE(me().HasClan());
  leave();
  press("Home");
  EXPECT_TRUE(player.sees("Stars"));
  press("Clan");
  EXPECT_TRUE(player.sees("Clan_Members"));
  // The same the other way round: the player is out on the server, but still in a clan for the app
  // until the main screen comes up.
  server.loseReply("/clan/leave");
  press("Clan_Members");
  press(me().username);
  press("Leave Clan");
  press("Yes");
  press("OK");
  EXPECT_TRUE(me().HasClan());
  leave();
  press("Home");
  EXPECT_TRUE(player.sees("dont_have_clan"));
}

TEST_F(ClanSearch, AsksTheLeadersOfAPrivateClan) {
  layla.data("/clan/edit", {{"ClanID", std::to_string(clan)},
                            {"title", "Stars"},
                            {"description", "a"},
                            {"type", "PRIVATE"},
                            {"min_level", "6"}});
  openSearch();
  player.scrollTo("Stars");
  press("Stars");
  press("Join Clan");
  EXPECT_TRUE(player.sees("Clan_Join_Request"));
  leave();
  EXPECT_FALSE(player.sees("Join Clan"));
  EXPECT_FALSE(me().HasClan());
  press("Filter Clans");  // is open when the answer comes
  layla.accept(me().id);
  // The acceptance replaces the search with the clan's page, and the open filter form must not
  // stay behind on top of it.
  hear("Clan_Members");
  EXPECT_FALSE(player.sees("Search by Filter"));
  EXPECT_EQ(me().clan->id, clan);
}

TEST_F(ClanSearch, FiltersAreCheckedBeforeTheyAreSent) {
  openSearch();
  press("Filter Clans");
  // The faults are listed in the order in which the message shows them.
  struct Case {
    const char *least, *most;
    std::vector<const char*> faults;
  };
  const char *order = "MembersB_Should_Be_Larger_MembersA", *high = "Member_Is_Too_High";
  // The upper number must be larger than the lower one, so 10 to 10 fails, and 100 is too high for
  // either field. 100 to 50 breaks both rules and gets two lines, while 99 to 98 gets one, as 99
  // is still allowed. With the lower field empty, only that is reported, although 500 is too high
  // as well.
  for (const auto& [least, most, faults] :
       {Case{"10", "10", {order}}, Case{"5", "100", {high}}, Case{"100", "50", {order, high}},
        Case{"99", "98", {order}}, Case{"", "500", {"Min_Member_Empty"}}}) {
    filter("6", "0", least, most);
    std::string expected;
    for (const char* key : faults) expected += (expected.empty() ? "" : "\n") + Localization::GetText(key);
    EXPECT_TRUE(player.sees(expected)) << least << " to " << most;
    press("OK");
  }
  filter("6", "0", "1", "2");
  EXPECT_TRUE(player.sees("Stars"));
  press("Filter Clans");
  // The lowest level asked for is 9, and Stars, which starts at 6, lies below it and is left out.
  filter("9", "0", "1", "2");
  EXPECT_FALSE(player.sees("Stars")) << "it takes players from level 6 on";
}

TEST_F(ClanSearch, AdvertsLeadToTheirClanUntilTheyRunOut) {
  advertise();
  server.refuse("/clan/fetch_advertises_for_user", "ليس الآن");
  comeBack();
  press("Clan");
  EXPECT_TRUE(player.sees("ليس الآن"));
  player.back();  // the board asks again when it is next looked at
  player.settle();
  press("Search");
  press("Clan_Adverts");
  // The refusal has to be lifted before Retry, or the board would fail again.
  server.refuse("");
  press("Retry");
  EXPECT_TRUE(player.sees(category().title));
  press("Stars");
  EXPECT_TRUE(player.sees("Join Clan"));
  // 86400 seconds are one day, after which the advert is no longer shown.
  server.letPass(86400);
  comeBack();
  press("Clan");
  EXPECT_FALSE(player.sees("Stars"));
}

TEST_F(ClanSearch, LeadersAdvertiseOnceForEachCategory) {
  comeBackAs("ADMIN");
  press("Clan");
  press("Clan_Members");
  press("Advertise");
  EXPECT_TRUE(player.sees("No_Clan_Adverts"));
  picture("clan/no_adverts");
  // Tapping a category twice chooses it and drops it again, so Confirm Category has nothing to
  // confirm until the third tap. Starts and ends on the page of the clan's adverts.
  auto place = [&] {
    press("New Advert");
    player.tap("Place Advert");  // is off
    press("Choose Category");
    press(category().title);
    press(category().title);
    player.tap("Confirm Category");  // nothing is chosen any more
    press(category().title);
    press("Confirm Category");
    press("Place Advert");
  };
  // The first advert does reach the server, and only the answer is lost. Placing it again has to
  // go through without a second copy, hence the size of one below. The third try, after an answer
  // that arrived, is told that the category is taken.
  server.loseReply("/clan/create_advertise");
  place();
  press("OK");
  place();
  EXPECT_FALSE(player.sees("No_Clan_Adverts"));
  EXPECT_EQ(layla.data("/clan/fetch_advertises_for_admin")["advertise"].size(), 1u);
  place();
  EXPECT_TRUE(player.sees("لعشيرتك إعلان في هذه الفئة بالفعل."));
}
