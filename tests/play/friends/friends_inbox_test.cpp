/*
 * Checks when the inbox opens by itself, what it lists and what becomes of the answers. Layla and
 * others act as bare clients, and the player learns of their requests by an event or by a load.
 * The tests let both bring the same request, or let it come while the player is away, on another
 * page or waiting for a reply. A request should then be listed once, as long as it is unsettled,
 * and must not interrupt what the player is doing.
 */
#include "app/main_scene.h"
#include "engine/preferences.h"
#include "features/events/event_scene_view.h"
#include "support/friends_fixture.h"
#include "ui/app_link.h"
#include "ui/loading.h"
#include "ui/sound_manager.h"

using namespace velmora;

namespace {

constexpr const char *kWantsAGame = "Do_You_Want_To_Accept_Challenge",
                     *kWantsFriendship = "Do_You_Want_Accept_Friend_Request";

struct Inbox : Friends {
  void asks(PlayerClient& other) { other.data("/player/newfriend", toMe()); }
  // The id is known only when the server has answered, hence the wait; the new game is taken from
  // the end of the list.
  std::string invited() {  // the game to which the player has invited Layla
    me().GameInvite(layla.id, {}, {}, false);
    player.settle();
    return text(me().games.back()->id);
  }
  // What the player hears of before the answer to that tap comes.
  void askedDuring(const char* tapped, PlayerClient& other) {
    server.answerAfter(0.5);
    player.tap(tapped);
    asks(other);
    server.answerAfter(0);
  }
  // Asks the server in the other player's name, so that a friendship can be checked from both ends
  // and not just in me().
  size_t friendsOf(PlayerClient& other) { return other.post("/player/friends")["friends"].size(); }
};

}  // namespace

TEST_F(Inbox, OpensForEachRequestAndTakesTheAnswers) {
  press("Inbox");
  EXPECT_TRUE(player.sees("there_is_no_event"));
  picture("inbox/none");
  press("OK");

  asks(layla);
  hear(kWantsFriendship);
  invites(layla);
  hear(kWantsAGame);
  player.settle();
  picture("inbox/requests");
  // Two answers are given and the one for the game is refused. The friendship is settled by then,
  // while the challenge stays in the list for a third tap.
  refuse("/game/accept", [&] {
    press("Accept");
    press("Accept");
  });
  EXPECT_TRUE(player.sees(kWantsAGame));
  press("Accept");
  EXPECT_TRUE(player.sees("No_Requests"));
  picture("inbox/answered");
  EXPECT_TRUE(me().IsFriend(layla.id));
  EXPECT_EQ(friendsOf(layla), 1u);
  ASSERT_EQ(me().games.size(), 1u);
  EXPECT_EQ(me().games[0]->state, GameState::CAN_PLAY_FIRST);
  press("Close");
  EXPECT_TRUE(player.sees("Layla"));  // in the list of games
}

TEST_F(Inbox, HearsOfAFriendWhoHasLeftAndAsksAgain) {
  asks(layla);
  hear(kWantsFriendship);
  player.settle();
  press("Accept");
  press("Close");
  // The new request comes from someone whose earlier one was accepted, and must not be taken for
  // that one.
  layla.data("/player/unfriend_batch", {{"player_ids", "[" + text(myId) + "]"}});
  asks(layla);
  hear(kWantsFriendship);
}

TEST_F(Inbox, ListsAGameOnceThoughTheFirstAnswerWasLost) {
  invites(layla);
  hear(kWantsAGame);
  player.settle();
  // The server has accepted the game, but the player gets an error. The list must still show one
  // game, not none or two, and the inbox must not offer the challenge again.
  server.loseReply("/game/accept");
  press("Accept");
  press("OK");
  press("Close");
  EXPECT_EQ(me().games.size(), 1u);
  EXPECT_FALSE(player.sees("No_Games"));
  press("Inbox");
  EXPECT_TRUE(player.sees("there_is_no_event"));
}

TEST_F(Inbox, KeepsWhatComesWhileThePlayerIsAway) {
  close();
  asks(layla);
  invites(layla);
  open();
  seeMainScreen();
  player.step(0.5);
  getOnline();
  EXPECT_TRUE(player.sees(kWantsAGame) && player.sees(kWantsFriendship));
  // Two answers have to empty the list. Had the load and the events each added an entry, some
  // would be left over.
  press("Reject");
  press("Reject");
  EXPECT_TRUE(player.sees("No_Requests"));
  EXPECT_TRUE(layla.hears(6, 5));
  EXPECT_EQ(friendsOf(layla), 0u);
  press("Close");

  // On another page of the game, and by a load and an event at once.
  Node& main = *Stage::get().find("MainSceneController");
  main.setActive(false);
  invites(layla);
  layla.data("/player/newfriend", toMe());
  player.step();
  EXPECT_FALSE(player.sees(kWantsAGame));
  main.setActive(true);
  player.step(0.2);
  hear(kWantsAGame);
  hear(kWantsFriendship);
  // Loads requests that the events have already brought, so two answers have to be enough here as
  // well.
  Stage::get().find<MainScene>()->Refresh();
  player.settle();
  press("Reject");
  press("Reject");
  EXPECT_TRUE(player.sees("No_Requests"));
}

TEST_F(Inbox, TakesNoTapThatWasMeantForTheGames) {
  invites(layla);
  player.waitFor([&] { return player.sees(kWantsAGame); }, "her request");
  // Just after the inbox has opened, a tap was probably aimed at what lay there before. It goes to
  // the middle of the button by position, as a finger would, and has to be ignored.
  player.step(0.25);
  const Rect reject = player.find("Reject").screenRect();
  const Vec2 there{reject.x + reject.width / 2, reject.y + reject.height / 2};
  player.tapAt(there);
  player.settle();
  EXPECT_TRUE(player.sees(kWantsAGame));

  // Nor one for the request that another has just pushed down.
  player.step(1);
  asks(layla);
  player.waitFor([&] { return player.sees(kWantsFriendship); }, "another request");
  player.tapAt(there);
  player.settle();
  EXPECT_TRUE(player.sees(kWantsAGame) && player.sees(kWantsFriendship));
}

// The second tap of two comes when the reply has just brought the next request to that place.
TEST_F(Inbox, DeclinesOneOfTwoHoweverSlowTheReply) {
  invites(layla);
  asks(layla);
  hear(kWantsAGame);
  hear(kWantsFriendship);
  const auto& upper = *player.find(kWantsFriendship).inParents<RequestCellView>();
  // Measured before the first tap, since the cell goes away with the answer. The second tap hits
  // the same spot just as the challenge has moved up into it, and only the friendship may be
  // declined.
  const Rect reject = upper.noBtn->node().screenRect();
  const Vec2 there{reject.x + reject.width / 2, reject.y + reject.height / 2};
  server.answerAfter(0.5);
  player.tapAt(there);
  player.step(1);
  player.stepUntil([] { return !Loading::IsActive(); }, "the reply");
  player.tapAt(there);
  player.settle();
  EXPECT_TRUE(player.sees(kWantsAGame));
  EXPECT_FALSE(player.sees(kWantsFriendship));
}

TEST_F(Inbox, ForgetsWhatWasSettledElsewhere) {
  asks(layla);
  invites(layla);
  hear(kWantsFriendship);
  hear(kWantsAGame);
  press("Close");
  // Neither request is answered in the inbox itself: the two become friends and the player invites
  // Layla by other ways, and both entries have to be gone when it is opened.
  befriend(layla);
  invited();
  press("Inbox");
  EXPECT_TRUE(player.sees("there_is_no_event"));
  press("OK");

  // Before the inbox has heard of it.
  PlayerClient omar(server.settings()), dana(server.settings());
  join(omar, "Omar");
  join(dana, "Dana");
  press("Settings");
  asks(omar);
  getOnline();
  befriend(omar);
  leave();
  // Gives the inbox time to open wrongly, as the check after it would otherwise pass too early.
  player.step(1);
  EXPECT_FALSE(player.sees(kWantsFriendship));

  // By those who asked.
  const std::string game = text(invites(dana));
  hear(kWantsAGame);
  press("Close");
  dana.data("/game/giveup", {{"game_id", game}});
  player.step(AppConstants::requestTimeout + 1);
  Stage::get().find<MainScene>()->Refresh();
  player.settle();
  press("Inbox");
  EXPECT_TRUE(player.sees("there_is_no_event"));
}

TEST_F(Inbox, LeavesOtherPagesAlone) {
  press("Settings");
  invites(layla);
  appLink.loadPlayer();  // as pages do when something has been paid for
  player.settle();
  picture("inbox/elsewhere");
  leave();
  EXPECT_TRUE(player.sees(kWantsAGame));

  auto& sounds = SoundManager::Instance();
  // The loop serves as a witness: a challenge taken for a new one would play its own sound from
  // the same source and end it.
  sounds.PlayPauseAudioOnLoop("timer", false);  // the next challenge would end it
  appLink.loadPlayer();
  player.settle();
  EXPECT_TRUE(sounds.audioSrc.playing()) << "the same challenge sounds again";
}

TEST_F(Inbox, WaitsForThePlayerWhoWaitsForSomethingElse) {
  press("Sign_Up");
  fillInAccount("Samira");
  // The request arrives while the account is being saved. The result of the saving has to be shown
  // first, and the inbox follows when that message is closed.
  askedDuring("Save", layla);
  hear("Edit_User_Profile_Success");
  press("OK");
  EXPECT_FALSE(player.sees("Fast Registration"));
  EXPECT_TRUE(player.sees(kWantsFriendship));
  press("Accept");
  press("Close");

  invited();
  Stage::get().find<MainScene>()->UpdateGameList();
  PlayerClient omar(server.settings());
  join(omar, "Omar");
  askedDuring("Layla", omar);
  player.see("Board");
  player.settle();
  leave();
  EXPECT_TRUE(player.sees(kWantsFriendship));
}

TEST_F(Inbox, StaysClosedWhenWhatItWaitedForIsSettled) {
  layla.data("/game/reject", {{"game_id", invited()}});
  hear("Opponent_Rejected");
  press("Close");
  invited();
  Stage::get().find<MainScene>()->UpdateGameList();
  PlayerClient omar(server.settings());
  join(omar, "Omar");
  askedDuring("Layla", omar);
  player.see("Board");
  // The request is settled while the board hides the main screen, so leaving must not open an
  // inbox with nothing in it.
  befriend(omar);
  leave();
  EXPECT_TRUE(SceneNavigator::IsAtMainScreen());
}

TEST_F(Inbox, MayOnlyLightItsBadge) {
  Preferences::setInt("minimalNotife", 0);
  invites(layla);
  hear("Unread");
  EXPECT_FALSE(player.sees(kWantsAGame));
  picture("inbox/badge");
  press("Inbox");
  EXPECT_TRUE(player.sees(kWantsAGame));
  PlayerClient omar(server.settings());
  join(omar, "Omar");
  // What arrives in the open inbox counts as seen, so no badge remains after closing. The friend
  // request after it lights the badge again, and a look is enough to put it out, without an
  // answer.
  invites(omar);  // before the player's eyes
  hear("Omar");
  press("Close");
  EXPECT_FALSE(player.sees("Unread"));
  layla.data("/player/newfriend", toMe());
  hear("Unread");
  press("Inbox");
  leave();
  EXPECT_FALSE(player.sees("Unread"));
}

TEST_F(Inbox, TellsARefusalOnceWheneverThePlayerComesBack) {
  const std::string game = invited();
  // The server's log tells whether the client has reported the news as seen. That may happen only
  // after the refusal was really in view, and from then on it is not told again.
  const auto isKnown = [this] { return server.log().find("/news/seen: ok") != std::string::npos; };
  close();
  layla.data("/game/reject", {{"game_id", game}});
  asks(layla);
  open();
  seeMainScreen();
  hear(kWantsFriendship);  // on another tab than the news
  getOnline();
  EXPECT_FALSE(isKnown());
  comeBack();
  EXPECT_TRUE(player.sees("Opponent_Rejected"));
  player.waitFor(isKnown, "the server to know it");
  press("Close");
  comeBack();
  player.step(0.5);
  EXPECT_FALSE(player.sees("Opponent_Rejected"));
}

TEST_F(Inbox, TellsOfARefusalThatComesWhileTheGameIsShown) {
  const std::string game = invited();
  Stage::get().find<MainScene>()->UpdateGameList();
  press("Layla");
  player.see("Board");
  player.settle();
  layla.data("/game/reject", {{"game_id", game}});
  // Nobody taps here: the page of a refused game has to close by itself and lead to the main
  // screen, where the news is shown.
  player.waitFor([] { return Stage::get().find<MainScene>(); }, "the main screen");
  player.settle();
  picture("inbox/refused");
  EXPECT_TRUE(player.sees("Opponent_Rejected"));
  EXPECT_TRUE(me().games.empty());
  press("Close");
  EXPECT_FALSE(player.sees("Board"));
}

TEST_F(Inbox, TellsOfARefusalWhoseEventGotLost) {
  const std::string game = invited();
  Stage::get().find<MainScene>()->UpdateGameList();
  // Without the broker no event can tell of the refusal, so the player has to learn of it from the
  // server's answer to the tap on the game.
  server.broker(false);
  layla.data("/game/reject", {{"game_id", game}});
  press("Layla");
  EXPECT_TRUE(player.sees("Opponent_Rejected"));
  EXPECT_TRUE(me().games.empty());
}

TEST_F(Inbox, TellsHowGamesEndedThatWereNeverPlayed) {
  layla.data("/game/reject", {{"game_id", invited()}});
  hear("Opponent_Rejected");
  EXPECT_TRUE(me().games.empty());
  server.expireGame(std::stoll(invited()));
  hear("Request_Unanswered");
  player.settle();
  picture("inbox/unanswered");
  EXPECT_TRUE(me().games.empty());
  const std::string second = invited();
  // A game that was accepted before it ended stays in the list as given up. The refused and the
  // expired one are gone, which is why this one is found at index 0.
  layla.data("/game/accept", {{"game_id", second}});
  layla.data("/game/giveup", {{"game_id", second}});
  hear("Opponent_Give_Up");
  player.settle();
  picture("inbox/news");
  EXPECT_EQ(me().games.at(0)->state, GameState::STATE_OPPONENT_GIVEUP);
}

TEST_F(Inbox, BelongsToOnePlayer) {
  invites(layla);
  hear(kWantsAGame);
  close();
  const TemporaryFolder otherDevice;  // keeps nobody signed in; the program is still the same
  Files::setHome(otherDevice.path());
  signUp();
  knowTheGame();
  comeBack();
  press("Inbox");
  EXPECT_TRUE(player.sees("there_is_no_event"));
  // The folder lives until the end of this body, which is before the fixture is torn down, so the
  // game has to be closed while its home still exists.
  close();
}

TEST_F(Inbox, TakesNothingFromOtherPlayersDirectly) {
  // These events come straight from another client under a false name, with the player wrapped in
  // data or placed at the top. The real request that follows shows that the topic is still heard,
  // and that the name comes from the server.
  const Json forged = Json::object({{"player", Json::object({{"id", layla.id}, {"name", "Forged"}})}});
  for (int type : {0, 5, 6, 8, 200})
    layla.publish(topicOf(me().id), Json::object({{"type", type}, {"data", forged}, {"sender", layla.id}}));
  layla.publish(topicOf(me().id), Json::object({{"type", 8}, {"player", forged["player"]}}));
  asks(layla);
  hear(kWantsFriendship);
  EXPECT_FALSE(player.sees("Forged"));
}
