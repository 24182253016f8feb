/*
 * Plays the Party tab from an empty list through searching, choosing and removing friends to an
 * empty list again. Friends are separate PlayerClient accounts on the same test server, kept in
 * order in a vector so that a test can let one of them act later. What such an account does on its
 * own reaches the list after a press on Refresh, so those steps come in pairs.
 */
#include "support/friends_fixture.h"
#include "ui/bars/tab_bar.h"

using namespace velmora;

namespace {

// The Party tab.
struct FriendsList : Friends {
  // In the order of the names given to findFriends, and added to by later calls, so others[0] is
  // Omar in the long test.
  std::vector<std::unique_ptr<PlayerClient>> others;

  void findFriends(std::initializer_list<const char*> names) {
    for (const char* name : names) {
      auto& other = *others.emplace_back(std::make_unique<PlayerClient>(server.settings()));
      other.signUp(name);
      befriend(other);
    }
  }
  bool shows(const char* name) { return player.sees(name); }
};

}  // namespace

TEST_F(FriendsList, LeadsANewPlayerToOthers) {
  press("Party");
  picture("friends/none");
  EXPECT_TRUE(player.sees("No_Friends"));
  EXPECT_FALSE(player.sees("Edit Friends"));
  press("Search Player");
  EXPECT_FALSE(player.sees("Home"));  // no tabs there
  leave();
  EXPECT_TRUE(player.sees("Home"));
  // The way back has to end on the tab from which the search was opened.
  EXPECT_EQ(TabBar::Find()->GetCurrentType(), MainTab::Party);
  press("Home");
  EXPECT_TRUE(player.sees("New Game"));
}

TEST_F(FriendsList, CanBeSearchedAndShortened) {
  findFriends({"Omar", "سلمى", "Liam", "Mona7"});
  press("Party");
  press("Refresh");
  picture("friends/list");
  player.type("Friend's Name", "om");  // letters in any order
  player.settle();
  EXPECT_TRUE(shows("Omar") && shows("Mona7"));
  EXPECT_FALSE(shows("Liam") || shows("سلمى"));
  // The Arabic digit has to find the Latin 7 in "Mona7".
  player.type("Friend's Name", "٧");
  player.settle();
  EXPECT_TRUE(shows("Mona7"));
  EXPECT_FALSE(shows("Omar"));

  press("Edit Friends");
  picture("friends/nobody_chosen");
  // With no tick set, the button must not even ask.
  press("Remove Friends");
  EXPECT_FALSE(player.sees("Delete_Friends_Confirmation"));
  // The search for "٧" is still in force, so Mona7 is listed here. The next search hides her, and
  // her tick must not count any more.
  press("Select");
  picture("friends/edit");
  // Whoever has no tick stays, also when they had one before the list changed.
  player.type("Friend's Name", "liam");
  player.settle();
  press("Remove Friends");
  EXPECT_FALSE(player.sees("Delete_Friends_Confirmation"));

  press("Select");
  press("Remove Friends");
  picture("friends/remove");
  // A refused removal must keep the tick, because the next two presses repeat it without choosing
  // again.
  refuse("/player/unfriend_batch", [&] { press("Yes"); });
  press("Remove Friends");  // still chosen
  press("Yes");
  // Four friends less Liam.
  EXPECT_EQ(me().friends.size(), 3u);
  EXPECT_FALSE(shows("Liam"));
  player.type("Friend's Name", "");
  player.settle();
  EXPECT_TRUE(player.sees("Select"));  // more can go

  press("Cancel");
  EXPECT_FALSE(player.sees("Select"));
  // Omar ends the friendship from his side. The player's list learns of it by the Refresh that
  // follows.
  others[0]->data("/player/unfriend_batch", {{"player_ids", "[" + text(myId) + "]"}});
  press("Refresh");
  EXPECT_TRUE(shows("Mona7"));
  EXPECT_FALSE(shows("Omar"));  // no friend any more

  // This search hides سلمى. It must be forgotten once the tab has been left.
  player.type("Friend's Name", "mona");
  press("Home");
  press("Party");
  EXPECT_TRUE(shows("سلمى"));  // all of them again

  // The last ones go: one by herself, one on the player's wish.
  others[1]->data("/player/unfriend_batch", {{"player_ids", "[" + text(myId) + "]"}});
  press("Refresh");
  press("Edit Friends");
  // Liam, Omar and سلمى are gone by now, so Mona7 is the one left to choose.
  press("Select");
  press("Remove Friends");
  press("Yes");
  EXPECT_TRUE(player.sees("No_Friends"));
  EXPECT_TRUE(player.sees("Search Player"));
  // A list that had become empty has to fill again, and then empty once more without the player's
  // doing.
  findFriends({"Noor"});
  press("Home");
  press("Party");
  others.back()->data("/player/unfriend_batch", {{"player_ids", "[" + text(myId) + "]"}});
  press("Refresh");
  EXPECT_TRUE(player.sees("No_Friends"));
}

TEST_F(FriendsList, OffersToInviteOthers) {
  press("Party");
  picture("friends/invite");
  EXPECT_TRUE(player.sees("100"));
  press("Invite Friends");
  EXPECT_TRUE(player.sees(me().invitationCode));
  // The tab bar is hidden while the invitation page is open.
  EXPECT_FALSE(player.sees("Party"));
  leave();
  EXPECT_TRUE(player.sees("Search Player"));
}
