/*
 * Checks what members of a clan may do, and how the player's phone follows changes that others
 * make. Layla and further clients act directly on the server, and the tests wait until the held
 * clan or the screen shows the result. Lost, refused and delayed replies, and pauses of the
 * channel, bring phone and server apart. Both then have to agree again, without anything being
 * paid or listed twice.
 */
#include "app/main_scene.h"
#include "features/clan/clan_main_page.h"
#include "support/clan_fixture.h"
#include "support/second_phone.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

struct ClanMembers : Clans {
  // Built from the same localized text as the game's, so the comparison doesn't depend on the
  // language.
  static std::string removedByLayla() {
    return Localization::GetText("Clan_Kicked_By", {{"$$kicker", "Layla"}});
  }
  // What the open popup offers to do with a member.
  std::string offers(const std::string& member) {
    // The buttons are joined in the order of the list below, each followed by a comma and a space.
    // The expected strings have to keep that order and that ending.
    press(member);
    std::string found;
    for (const char* button : {"Challenge Member", "Befriend Member", "Donate to Clan", "Promote Member",
                               "Demote Member", "Remove Member", "Leave Clan"})
      if (player.sees(button)) found += std::string(button) + ", ";
    leave();
    return found;
  }
};

}  // namespace

TEST_F(ClanMembers, CanDoWhatTheirRolesAllow) {
  PlayerClient omar(server.settings()), salma(server.settings());
  enroll(omar, "Omar");
  enroll(salma, "Salma");
  server.joinClan(omar.id, clan, "ADMIN");
  server.joinClan(salma.id, clan);
  const std::string ask = "Challenge Member, Befriend Member, ";
  struct Case {
    const char *role, *toAdmin, *toMember;
  };
  // Each case gives what is offered beyond the two buttons for everybody. An owner who opens Omar,
  // an admin, gets "Challenge Member, Befriend Member, Demote Member, Remove Member, ", while an
  // admin gets only the first two.
  for (auto [role, toAdmin, toMember] :
       {Case{"MEMBER", "", ""}, Case{"ADMIN", "", "Remove Member, "},
        Case{"OWNER", "Demote Member, Remove Member, ", "Promote Member, Remove Member, "}}) {
    comeBackAs(role);
    press("Clan");
    press("Clan_Members");
    EXPECT_EQ(offers("Omar"), ask + toAdmin) << role;
    EXPECT_EQ(offers("Salma"), ask + toMember) << role;
    EXPECT_EQ(offers(me().username), "Donate to Clan, Leave Clan, ") << role;
  }

  press("Salma");
  refuse("/clan/membership/upgrade", [&] {
    press("Promote Member");
    press("Yes");
  });
  // The popup is still open after the refusal, so Salma needn't be chosen again. It closes only
  // when the promotion has succeeded.
  press("Promote Member");
  press("No");
  EXPECT_TRUE(held().GetMemberByPlayerId(salma.id)->IsMember());
  press("Promote Member");
  press("Yes");
  EXPECT_TRUE(held().GetMemberByPlayerId(salma.id)->IsAdmin());
  EXPECT_FALSE(player.sees("Challenge Member"));
  press("Omar");
  press("Remove Member");
  press("Yes");
  EXPECT_FALSE(player.sees("Omar"));
  EXPECT_EQ(omar.event(21)["clan_member"]["player"]["id"].toInt64(), omar.id);

  // Whoever leads next is told, and sees it.
  press(me().username);
  press("Leave Clan");
  press("Yes");
  EXPECT_TRUE(player.sees("Clan_Adverts"));
  EXPECT_FALSE(me().HasClan());
  press("Home");
  EXPECT_TRUE(player.sees("dont_have_clan"));
  EXPECT_NE(salma.load()["clan_member"]["role"].toText(), "MEMBER");
}

TEST_F(ClanMembers, FollowTheClanWhereverTheyAre) {
  comeBackAs("MEMBER");
  EXPECT_TRUE(player.sees("Stars"));  // on the main screen
  // As an admin the player is next in line, and takes over the lead when Layla leaves below.
  layla.promote(me().id);
  player.waitFor([&] { return me().IsClanAdmin(); }, "the promotion");
  press("Clan");
  press("Clan_Members");
  press("Layla");
  layla.data("/clan/leave");  // the popup stays until it is closed, and the list has changed below it
  player.waitFor([&] { return me().IsClanOwner(); }, "the lead");
  leave();
  EXPECT_FALSE(player.sees("Layla"));
  EXPECT_TRUE(player.sees("OWNER"));

  press("Home");
  const std::string before = me().username;
  // Changed away from the clan's page, the name must still be the new one in the list of members.
  me().EditUserProfile({.username = "Noor"}, {}, {});
  player.waitFor([&] { return me().username == "Noor"; }, "the new name");
  EXPECT_TRUE(layla.joinClan(clan));
  player.waitFor([&] { return TabBar::Find()->clanMessagesBadge->node().active(); },
                 "the counter on the tab");
  press("Clan");
  press("Clan_Members");
  EXPECT_TRUE(player.sees("Layla"));
  EXPECT_TRUE(player.sees("Noor") && !player.sees(before));
  press("Home");
  // Asking the server again must not bring back the counter for what has already been seen.
  Stage::get().find<MainScene>()->CatchUp();
  player.settle();
  EXPECT_FALSE(TabBar::Find()->clanMessagesBadge->node().active()) << "all of it has been seen";
}

TEST_F(ClanMembers, AreToldWhenTheyAreRemoved) {
  comeBackAs("MEMBER");
  press("Clan");
  press("Write");
  player.type("Write Message", "Hello");
  layla.remove(me().id);
  player.waitFor([&] { return !me().HasClan(); }, "the removal");
  // The clan is asked for just after it was lost. The failing load must not get in the way of the
  // notice about the removal.
  Stage::get().find<ClanMainPageController>(true)->LoadClan();  // a tap at that moment
  player.see(removedByLayla());
  player.settle();
  picture("clan/removed");
  press("Close");
  EXPECT_TRUE(player.sees("dont_have_clan"));

  // Let in while the tab is open, and removed in the middle of something else.
  layla.data("/clan/edit", {{"ClanID", std::to_string(clan)},
                            {"title", "Stars"},
                            {"description", "Quiet"},
                            {"type", "PRIVATE"},
                            {"min_level", "6"}});
  press("Clan");
  AbstractClanModel stars;
  stars.id = clan;
  // In a private clan this only leaves a request, so the player is without a clan until Layla
  // accepts.
  stars.Join(JoinRequestSource::SEARCH, "PRIVATE", {}, {});
  player.settle();
  EXPECT_FALSE(me().HasClan());
  layla.accept(me().id);
  hear("Clan_Members");
  EXPECT_EQ(held().members.size(), 2u);
  press("Home");
  press("New Game");
  layla.remove(me().id);
  player.waitFor([&] { return !me().HasClan(); }, "the removal");
  player.settle();
  // The notice doesn't interrupt what the player is doing, but waits until the way back is taken.
  EXPECT_FALSE(player.sees(removedByLayla()));
  player.back();
  player.see(removedByLayla());
}

TEST_F(ClanMembers, AreToldWhateverIsOpen) {
  AbstractClanModel stars;
  stars.id = clan;
  // Each row is a path of buttons from the clan's page to something that can be open when the
  // removal comes.
  const std::vector<std::vector<const char*>> ways = {{"Clan Rules"},
                                                      {"Donate"},
                                                      {"Clan Profile", "Leave Clan"},
                                                      {"Clan_Members", "Invite Friends"},
                                                      {"Clan_Members", "Layla", "Member's Face"},
                                                      {"Clan_Members", "Omar", "Remove Member"},
                                                      {"Look for Members", "New Advert", "Choose Category"}};
  PlayerClient omar(server.settings());
  enroll(omar, "Omar");
  omar.joinClan(clan);
  comeBack();
  for (const auto& way : ways) {
    stars.Join(JoinRequestSource::SEARCH, "PUBLIC", {}, {});
    player.waitFor([&] { return me().HasClan(); }, "the clan");
    press("Clan");
    // Some of the ways, such as "Remove Member" and "Look for Members", are offered only to
    // leaders. The player joins anew in every round and so has to be promoted each time.
    layla.promote(me().id);
    player.waitFor([&] { return me().IsClanAdmin(); }, "the promotion");
    player.settle();
    for (const char* step : way) press(step);
    layla.remove(me().id);
    player.waitFor([&] { return !me().HasClan(); }, "the removal");
    player.settle();
    // Whoever reads something over the clan's page leaves it first.
    for (int steps = 0; !player.sees(removedByLayla()) && steps < 3; ++steps) {
      leave();
    }
    // The last step of the way names the case that failed.
    EXPECT_TRUE(player.sees(removedByLayla())) << way.back();
    press("Close");
    EXPECT_TRUE(player.sees("dont_have_clan")) << way.back();
  }
}

TEST_F(ClanMembers, CatchUpAfterAPauseOfTheChannel) {
  comeBackAs("MEMBER");
  press("Clan");
  server.broker(false);
  player.waitFor([] { return !Stage::get().find<Mqtt>()->IsTunedIn(); }, "the end of the channel");
  // Donation and promotion happen while the channel is away, and the first load afterwards is lost
  // too. Only a repeated load can bring them.
  layla.donate(100);
  layla.promote(me().id);
  server.loseRequest("/clan/load");
  server.broker(true);
  player.waitFor([] { return Stage::get().find<Mqtt>()->IsTunedIn(); }, "the channel");
  player.stepUntil([&] { return me().IsClanAdmin(); }, "the clan as it is now");
  player.settle();
  // Every 50 coins give one ticket, so Layla's 100 make 2.
  EXPECT_EQ(held().GetMemberByPlayerId(layla.id)->allowedPlayTimes, 2);

  // A refused load says nothing about membership, so the clan must be kept. Only a real removal,
  // like the one below, may end it.
  server.refuse("/clan/load");
  ClanModel::CatchUp();
  player.settle();
  EXPECT_TRUE(me().HasClan()) << "nobody has removed the player";
  server.refuse("");

  server.broker(false);
  player.waitFor([] { return !Stage::get().find<Mqtt>()->IsTunedIn(); }, "the end of the channel");
  layla.remove(me().id);
  server.broker(true);
  hear("Clan_Adverts");
}

TEST_F(ClanMembers, AskAServerInTroubleLessAndLessOften) {
  comeBackAs("MEMBER");
  press("Clan");
  press("Home");
  server.trouble(true);
  // The log is searched from here on, so earlier requests don't count.
  const size_t before = server.log().size();
  ClanModel::CatchUp();
  Stage::get().find<MainScene>()->CatchUp();
  player.stepUntil([end = Clock::sinceStart() + 600] { return Clock::sinceStart() > end; }, "ten minutes",
                   601);
  const std::string log = server.log();
  int asked = 0;
  for (size_t at = before; (at = log.find("in trouble", at)) != log.npos; ++at) ++asked;
  // Between 50 and 150 requests in 600 seconds means one every 4 to 12 seconds on average: the
  // phone neither gives up nor floods the server.
  EXPECT_GT(asked, 50);
  EXPECT_LT(asked, 150);
  server.trouble(false);
}

TEST_F(ClanMembers, SeeEachOthersDonationsAndRoles) {
  SecondPhone other(server.settings());
  enable(other.id);
  server.joinClan(other.id, clan);
  comeBackAs("OWNER");
  server.broker(false);
  server.broker(true);  // both phones ask how things are
  other.see("Stars");
  other.press("Clan");
  other.press("Clan_Members");
  // "Advertise" is for leaders, so its appearance later shows that the promotion has reached the
  // other phone.
  EXPECT_FALSE(other.sees("Advertise"));

  press("Clan");
  press("Donate");
  // The amount begins at 50 and grows by 50 with each "More", so two of them make the 150 that the
  // other phone has to show.
  press("More");
  press("More");
  press("Give Coins");
  other.see("150");
  press("Clan_Members");
  press(other.name);
  press("Promote Member");
  press("Yes");
  other.see("Advertise");
  press(me().username);
  press("Leave Clan");
  press("Yes");
  other.press("First Tab");
  other.see(Localization::GetText("User_Left_Clan", {{"$$username", me().username}}));
  other.press("Clan_Members");
  other.see("OWNER");
  EXPECT_FALSE(other.sees(me().username));
}

TEST_F(ClanMembers, GiveAgainOnTheNextDay) {
  comeBackAs("MEMBER");
  press("Clan");
  press("Donate");
  // Nine times 50 on top of the first 50 makes 500.
  for (int more = 0; more < 9; ++more) player.tap("More");
  press("Give Coins");
  EXPECT_EQ(held().Me()->playerTodayDonation, 500);
  waitUntil(1, 0.05);
  player.settle();
  press("Donate");
  press("Give Coins");
  // The sum of the day has begun anew: 50, not 550.
  EXPECT_EQ(held().Me()->playerTodayDonation, 50);
}

TEST_F(ClanMembers, CanGoOnAfterARefusalOrALostReply) {
  comeBackAs("MEMBER");
  server.refuse("/clan/load", "ليس الآن");
  press("Clan");
  EXPECT_TRUE(player.sees("ليس الآن"));
  server.refuse("");
  // The page can't be used without its clan, so going back leads to the main screen, from where
  // the next try succeeds.
  player.back();  // there is nothing to do without the clan
  player.settle();
  EXPECT_TRUE(player.sees("New Game"));
  press("Clan");

  refuse("/clan/change/state", [&] { press("Sit Out Next Clan Game"); });
  EXPECT_TRUE(held().Me()->isActive);
  // The second tap repeats the same wish and must not switch the member back to playing.
  for (int taps = 0; taps < 2; ++taps) {
    press("Sit Out Next Clan Game");
    EXPECT_FALSE(held().Me()->isActive);
  }
  server.loseReply("/clan/change/state");
  press("Play Next Clan Game");
  press("OK");
  EXPECT_TRUE(held().Me()->isActive) << "as the server has it";

  press("Donate");
  // The server has taken the 50 coins, leaving 2950 of 3000, while the phone still shows no
  // ticket. Giving once more is understood as the same donation: 1 ticket, and still 2950 coins.
  server.loseReply("/clan/donate");
  press("Give Coins");
  press("OK");
  EXPECT_EQ(held().Me()->allowedPlayTimes, 0);
  press("Home");
  EXPECT_EQ(me().coin->amount, 2950);
  press("Clan");
  press("Donate");
  press("Give Coins");
  EXPECT_EQ(held().Me()->allowedPlayTimes, 1) << "paid once";
  EXPECT_EQ(me().coin->amount, 2950);

  press("Donate");
  server.loseReply("/clan/donate");
  press("Give Coins");
  press("OK");
  // This time the refresh shows the second ticket before the player gives again. The next donation
  // is therefore a new one: 3 tickets, and two more payments bring 2950 down to 2850.
  press("Refresh Clan");
  EXPECT_EQ(held().Me()->allowedPlayTimes, 2);
  press("Donate");
  press("Give Coins");
  EXPECT_EQ(held().Me()->allowedPlayTimes, 3) << "whoever has seen what has become of it wants more";
  EXPECT_EQ(me().coin->amount, 2850);

  EXPECT_FALSE(player.sees("Look for Members"));
  layla.promote(me().id);
  player.waitFor([&] { return me().IsClanAdmin(); }, "the promotion");
  player.settle();
  press("Look for Members");
  EXPECT_TRUE(player.sees("New Advert"));
  leave();

  press("Clan_Members");
  press("Invite Friends");
  press("Share Invitation");
  player.see("ShareSheet");
  picture("clan/shared");
}

TEST_F(ClanMembers, KeepWhatTheyDoWhileTheClanIsOnItsWay) {
  comeBackAs("MEMBER");
  press("Clan");
  press("Donate");
  // The load is already under way when the coins are given, so its answer may not know of the
  // donation yet.
  askSlowly("/clan/load", &ClanModel::CatchUp);
  player.tap("Give Coins");
  player.waitFor([&] { return held().Me()->allowedPlayTimes == 1; }, "the ticket");
  player.settle();
  // The late answer must neither take the ticket back nor add the donation a second time.
  EXPECT_EQ(held().Me()->allowedPlayTimes, 1);
  EXPECT_EQ(held().coins, 50);
}
