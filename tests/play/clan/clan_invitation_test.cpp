/*
 * Follows an invitation from the inbox into the clan, to its refusal, or to a clan that no longer
 * exists. The invitations are sent by other clients, and comeBack() then brings the player to the
 * inbox that shows them. The first test runs once for each language, the others only in the
 * default one.
 */
#include "support/clan_fixture.h"

using namespace velmora;

namespace {

constexpr const char* kJoins = "do_you_want_join_clan";

// What the inbox tells of clans.
struct ClanInvitations : Clans, testing::WithParamInterface<const char*> {
  // The parameter is already set when the fixture is constructed, so it can choose the language in
  // the base.
  ClanInvitations() : Clans(GetParam()) {}
  void look(const std::string& name) { picture(std::string("clan_invitation/") + GetParam() + "_" + name); }
};
struct ClanInvitation : Clans {
  void SetUp() override {
    Clans::SetUp();
    layla.inviteToClan(me().id);
    comeBack();
  }
};

}  // namespace

TEST_P(ClanInvitations, LeadToTheClan) {
  layla.data("/clan/edit", {{"ClanID", std::to_string(clan)},
                            {"title", "Stars"},
                            {"description", "We play"},
                            {"type", "PRIVATE"},
                            {"min_level", "6"}});
  PlayerClient omar(server.settings(), GetParam());
  enroll(omar, "Omar");
  server.joinClan(omar.id, clan, "ADMIN");
  layla.inviteToClan(me().id);
  omar.inviteToClan(me().id);
  comeBack();
  EXPECT_TRUE(player.sees(kJoins));
  look("request");
  // The first "Accept" works on the server but looks failed on the phone. The second must open the
  // clan, with the player listed once: Layla, Omar and the player make 3.
  server.loseReply("/clan/join/request");
  press("Accept");
  press("OK");
  press("Accept");
  EXPECT_TRUE(player.sees("Clan_Members") && player.sees("Stars"));
  EXPECT_EQ(held().members.size(), 3u);
  press("Home");
  press("Inbox");
  EXPECT_TRUE(player.sees("there_is_no_event")) << "two members have sent one invitation";
  press("OK");

  // The id is noted while the game still runs. The removal then happens with the game closed, so
  // only the next start can tell of it, and the one after that must not repeat it.
  const int64_t removed = me().id;
  close();
  layla.remove(removed);
  comeBack();
  EXPECT_FALSE(me().HasClan());
  EXPECT_TRUE(player.sees("kick"));
  look("removal");
  comeBack();
  EXPECT_FALSE(player.sees("kick"));
}
INSTANTIATE_TEST_SUITE_P(Languages, ClanInvitations, testing::Values("ar", "fa", "en"),
                         [](auto& info) { return std::string(info.param); });

TEST_F(ClanInvitation, CanBeRefused) {
  refuse("/clan/reject", [&] { press("Reject"); });
  EXPECT_TRUE(player.sees(kJoins));
  press("Reject");
  EXPECT_TRUE(player.sees("No_Requests"));
  comeBack();
  EXPECT_FALSE(player.sees(kJoins) || me().HasClan());
}

TEST_F(ClanInvitation, EndsWithTheClan) {
  // Layla was the only member, so the clan ends with her leaving. Accepting fails, but the
  // invitation stays until it is rejected.
  layla.data("/clan/leave");
  press("Accept");
  EXPECT_FALSE(me().HasClan());
  press("OK");
  EXPECT_TRUE(player.sees(kJoins));
  press("Reject");
  EXPECT_TRUE(player.sees("No_Requests"));
}
