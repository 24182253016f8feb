/*
 * Checks what a clan's popup and page offer to strangers, members and owners, and how a player
 * gets in, is refused, leaves or is removed. Layla acts through her own client straight on the
 * server, while the player goes through the app's screens, so the tests also show whether news
 * from the server reaches pages that are already open. Many of them start from Layla's profile
 * with the popup of her clan. The picture test repeats one long walk in three languages.
 */
#include "features/clan/clan_profile.h"
#include "config/server_flags.h"
#include "features/clan/clan_profile_popup.h"
#include "features/profile/profile_stats.h"
#include "features/profile/shown_profile.h"
#include "features/ranking/rank_list.h"
#include "features/ranking/record_rank_view.h"
#include "support/clan_fixture.h"

using namespace velmora;

namespace {

// Clans as everybody sees them, and the ways into one and out of it.
struct ClanProfile : Clans {
  using Clans::Clans;
  void SetUp() override {
    Clans::SetUp();
    comeBack();
  }
  // The player handed over has an id and a name but no clan, so the clan's name that is pressed
  // must come from what the profile loads itself. Ends with the clan's popup open, which the
  // callers build on.
  void openFromHerProfile() {
    AbstractPlayer her;
    her.id = layla.id;
    her.username = "Layla";
    ShownProfile::Open(her, Stage::get().find("MainSceneController")->parent());
    player.settle();
    press("Stars");
  }
  // The change is made as Layla, past the app's own screens. Title and description go along with
  // it each time, which keeps the name Stars that the tests press.
  void edit(const std::string& type, int level) {
    layla.data("/clan/edit", {{"ClanID", std::to_string(clan)},
                              {"title", "Stars"},
                              {"description", "We play"},
                              {"type", type},
                              {"min_level", std::to_string(level)}});
  }
};

struct ClanProfiles : ClanProfile, testing::WithParamInterface<const char*> {
  // GoogleTest sets the parameter before the fixture is constructed, so the language can go
  // straight to the base.
  ClanProfiles() : ClanProfile(GetParam()) {}
  void look(const std::string& name) { picture(std::string("clan_profile/") + GetParam() + "_" + name); }
};

}  // namespace

TEST_P(ClanProfiles, ShowHowAClanIsDoing) {
  press("Statistics");
  press("Clan Ranking");
  look("ranking");
  ASSERT_FALSE(player.sees("No_Ranking"));
  press("Around_Me");
  look("ranking_without_clan");
  EXPECT_TRUE(player.sees("Ranking_Clan_Tip"));
  press("Top_Players");
  const auto* best = Stage::get().root().allInChildren<RankCell>(false).front();
  // Copied, since the cell is not relied on once other pages have been opened over it.
  const std::string title = best->username->text();
  player.tap(best->rowButton->node());
  player.settle();
  look("popup");
  press("Clan Profile");
  // A stranger is offered the way in, but nothing that is meant for members or owners.
  EXPECT_TRUE(player.sees(title) && player.sees("Join Clan"));
  EXPECT_FALSE(player.sees("Leave Clan") || player.sees("Edit Clan"));
  look("page");
  player.scrollTo("Games");
  player.settle();
  look("page2");
  player.scrollTo("Categories");
  player.drag({540, 1500}, {540, 300});
  player.settle();
  look("page3");
  leave();
  EXPECT_TRUE(player.sees(title)) << "the ranking is still there";
  leave();
  leave();

  openFromHerProfile();  // a clan of one, which hasn't done anything yet
  press("Clan Profile");
  look("new");
  press("Join Clan");
  EXPECT_EQ(me().clan->id, clan);
  press("Clan Profile");
  look("own");
}
INSTANTIATE_TEST_SUITE_P(Languages, ClanProfiles, testing::Values("ar", "fa", "en"),
                         [](auto& info) { return std::string(info.param); });

TEST_F(ClanProfile, LetsPlayersInThoughTheFirstAnswerWasLost) {
  openFromHerProfile();
  // The server takes the player in, but the app hears nothing and still believes there is no clan.
  // The second Join Clan must therefore work for somebody who is a member already, and the count
  // stays at two: Layla and the player.
  server.loseReply("/clan/join/request");
  press("Join Clan");
  press("OK");
  EXPECT_FALSE(me().HasClan());
  press("Join Clan");
  EXPECT_TRUE(player.sees("Clan_Members") && player.sees("Stars"));
  EXPECT_EQ(held().members.size(), 2u);
  EXPECT_EQ(me().clanRole, ClanRole::MEMBER);
  press("Home");
  EXPECT_TRUE(player.sees("Stars"));

  // Nobody joins a second one.
  press("Statistics");
  press("Clan Ranking");
  player.tap(Stage::get().root().allInChildren<RankCell>(false).front()->rowButton->node());
  player.settle();
  EXPECT_TRUE(player.sees("Clan Profile"));
  EXPECT_FALSE(player.sees("Join Clan"));
  press("Clan Profile");
  EXPECT_FALSE(player.sees("Join Clan") || player.sees("Leave Clan"));
}

TEST_F(ClanProfile, AsksTheLeadersOfAPrivateClan) {
  // Asking a private clan makes nobody a member yet. The request is sent twice, once from the
  // popup and once from the page, as each of them has to close by itself afterwards.
  edit("PRIVATE", 6);
  openFromHerProfile();
  press("Join Clan");
  EXPECT_TRUE(player.sees("Clan_Join_Request"));
  leave();
  EXPECT_FALSE(player.sees("Join Clan")) << "the clan's popup has closed as well";
  press("Stars");
  press("Clan Profile");
  press("Join Clan");
  press("OK");
  EXPECT_FALSE(player.sees("Join Clan")) << "and so has its page";
  EXPECT_FALSE(me().HasClan());
  layla.accept(me().id);
  // Nothing is pressed here: the acceptance has to reach the app by itself.
  player.waitFor([&] { return me().HasClan(); }, "the leader's answer");
  EXPECT_EQ(me().clan->title, "Stars");
}

TEST_F(ClanProfile, SaysWhyThereIsNoWayIn) {
  openFromHerProfile();
  // Needs the popup open and leaves it open, so that one refusal can follow another.
  const auto refused = [&](const std::string& reason) {
    press("Join Clan");
    EXPECT_TRUE(player.sees(reason));
    press("OK");
    EXPECT_FALSE(me().HasClan());
  };
  press("Report Name");
  press("Reporting");
  EXPECT_TRUE(player.sees("شكرا لك"));
  press("OK");

  edit("PUBLIC", 50);
  refused("مستواك لا يكفي لهذا بعد.");
  // The level is put right first, so that the full clan is the one reason left.
  edit("PUBLIC", 6);
  server.fillClan(clan, 38);
  refused("اكتمل عدد أعضاء هذه العشيرة.");
  leave();
  // Has to be set before the popup opens again, where the button is then expected to be hidden.
  ServerFlags::showReportUsernamePopup = false;
  press("Stars");  // as it is now, with a long list
  EXPECT_FALSE(Stage::get().find<ClanProfilePopup>()->reportButton->active());
  picture("clan_profile/full");
  player.tap(Stage::get().root().allInChildren<ClanPopupMemberCell>(false).front()->cellButton->node());
  player.settle();
  press("See_Profile");  // over the profile that led here
  EXPECT_TRUE(player.sees("Stars"));
  leave();
  EXPECT_TRUE(player.sees("Stars"));
}

TEST_F(ClanProfile, CannotBeEnteredOnceItIsGone) {
  openFromHerProfile();
  // She is the only member, so the clan ends with her while its popup is still open. Joining fails
  // first, and then so does opening the popup anew from the profile, which still names the clan.
  layla.data("/clan/leave");
  press("Join Clan");
  EXPECT_TRUE(player.sees("لم نعثر على هذه العشيرة."));
  press("OK");
  leave();
  press("Stars");
  EXPECT_TRUE(player.sees("لم نعثر على هذه العشيرة."));
}

TEST_F(ClanProfile, IsNotOfferedWithWhoeverHasLeftTheClan) {
  befriend(layla);
  comeBack();
  const Friend* known = me().GetFriendWithId(layla.id);
  ASSERT_TRUE(known && known->HasClan());
  // The friends are not loaded again, so known still names the clan when the profile opens. The
  // profile has to go by fresher data than what it is given.
  layla.data("/clan/leave");
  ShownProfile::Open(*known, Stage::get().find("MainSceneController")->parent());
  player.settle();
  EXPECT_TRUE(player.sees("Layla"));
  EXPECT_FALSE(player.sees("Stars"));
}

TEST_F(ClanProfile, IsChangedByItsOwnerAndLeftByMembers) {
  comeBackAs("OWNER");
  openFromHerProfile();  // before the clan's tab has been opened
  press("Clan Profile");
  press("Edit Clan");
  player.type("Clan Name", "Moons");
  press("Save Clan");
  EXPECT_TRUE(player.sees("Moons") && player.sees("Leave Clan"));
  EXPECT_EQ(me().clan->title, "Moons");

  // Somebody else leads meanwhile.
  layla.data("/clan/leave");
  server.joinClan(layla.id, clan, "OWNER");
  // Her return as owner takes that role from the player, and the open page must lose its edit
  // button without being opened again.
  player.waitFor([&] { return !me().IsClanOwner(); }, "the other owner");
  player.settle();
  EXPECT_FALSE(player.sees("Edit Clan"));
  press("Leave Clan");
  press("No");
  // A refused leave has to keep the player in the clan, so that the same two presses can be
  // repeated below.
  refuse("/clan/leave", [&] {
    press("Leave Clan");
    press("Yes");
  });
  EXPECT_TRUE(me().HasClan());
  press("Leave Clan");
  press("Yes");
  EXPECT_FALSE(me().HasClan());
  EXPECT_TRUE(player.sees("Clan_Adverts"));
}

TEST_F(ClanProfile, OffersNothingToWhoeverIsRemovedMeanwhile) {
  comeBackAs("MEMBER");
  press("Clan");
  press("Clan Profile");
  EXPECT_TRUE(player.sees("Leave Clan"));
  // The open page stays, but loses its way out of the clan. Word of the removal itself is looked
  // for on the main screen.
  layla.remove(me().id);
  player.waitFor([&] { return !me().HasClan(); }, "the removal");
  player.settle();
  EXPECT_FALSE(player.sees("Leave Clan"));
  leave();
  EXPECT_TRUE(player.sees("Clan_Adverts"));
  press("Home");
  EXPECT_TRUE(player.sees("kick"));
}

TEST_F(ClanProfile, CanBeReachedFromRecordsAndFromMembers) {
  press("Record");
  press("Record Ranking");
  press("Clans");
  press("All_Time");
  player.tap(Stage::get().root().allInChildren<RanklistRow>(false).front()->rowButton->node());
  player.settle();
  press("Clan Profile");
  EXPECT_TRUE(player.sees("Join Clan"));
  leave();
  EXPECT_TRUE(player.sees("All_Time"));

  comeBackAs("MEMBER");
  press("Clan");
  press("Clan_Members");
  press("Layla");
  press("Member's Face");
  // A page that wasn't found counts as not covering. Both pages are opened from inside others here
  // and must still be at least 1920 high.
  const auto covers = [](const Component* page) { return page && page->node().screenRect().height >= 1920; };
  EXPECT_TRUE(covers(Stage::get().find<ProfileStats>()));
  press("Stars");
  press("Clan Profile");
  EXPECT_TRUE(covers(Stage::get().find<ClanProfileController>()));
  leave();
  leave();
  EXPECT_TRUE(player.sees("Clan_Members"));
}
