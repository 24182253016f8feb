/*
 * Plays the chapters that open with higher levels, 4 for the record mode, 6 for the clan and 8 for
 * the tournament, with a visit to the shop besides. Where a level is needed, reachLevel() earns it
 * in a real match first. foundClan() needs the second phone from findFriend(), and playForClan()
 * needs the clan that foundClan() leaves behind. Each chapter ends with compare().
 */
#include "features/profile/select_avatar.h"
#include "model/clan/clan_model.h"
#include "player_week.h"
#include "support/clan_game_play.h"
#include "support/tournament_play.h"
#include "ui/bars/tab_bar.h"

// What opens from level to level.
namespace velmora {

void PlayerWeek::reachRecordMode() {
  enterChapter("record");
  press("Record");
  look("locked");
  press("Home");
  reachLevel(4);
  press("Record");
  look("page");
  player.tap("Start Record");
  // Seven right answers and then four wrong ones, which end the run with a record of 7.
  for (int question = 0; question < 7 + 4; ++question) {
    player.stepUntil([&] { return player.sees("Choice 1") || player.sees("Enter Zone"); }, "a question");
    player.step(0.6);
    // A question may stand behind the entrance to a zone, which has to be opened before the
    // choices appear.
    if (player.sees("Enter Zone")) player.tap("Enter Zone");
    player.see("Choice 1");
    player.step(0.6);
    const int right = server.rightChoice(me().id);
    // Gives a neighbour of the right choice, always from 1 to 4 and never the right one: 1 becomes
    // 2, and 4 becomes 1.
    player.tap("Choice " + std::to_string(question < 7 ? right : right % 4 + 1));
    player.see("Go On");
    player.step(0.2);
    player.tap("Go On");
  }
  player.settle();
  look("result");
  press("Back");
  EXPECT_EQ(me().allTimeRecord, 7);
  press("Record Ranking");
  look("ranking");
  leave();
  press("Home");
  compare();
}

void PlayerWeek::shop() {
  enterChapter("shop");
  const int before = coins();
  press("Coins");
  press("1200 " + Localization::GetText("Coin"));
  look("payment");
  press("Pay");
  press("OK");
  EXPECT_EQ(coins(), before + 1200);
  press("Second Tab");
  press("Special Parts");
  look("parts");
  // Looks for a part that has a price and no level lock, and takes the first one.
  for (const auto* part : Stage::get().root().allInChildren<AvatarItemCellScript>(false))
    if (part->priceComponent->active() && !part->minLevelBkg->active()) {
      player.tap(part->node());
      break;
    }
  player.settle();
  press("Take");
  press("Buy");
  look("bill");
  press("Yes");
  // The price depends on the part that was found, so only the fact of paying is checked.
  EXPECT_LT(coins(), before + 1200);
  look("avatar");
  press("Home");

  press("Settings");
  match.tap("Gift Code");
  player.settle();
  player.type("Gift Code", "friends");
  press("Use Code");
  look("gift");
  goHome();
  compare();
}

void PlayerWeek::foundClan() {
  enterChapter("clan");
  reachLevel(6);
  press("Clan");
  look("none");
  press("Create_Clan");
  player.type("Clan Name", "Owls");
  player.type("Clan Description", "We play at night.");
  player.type("Minimum Level", "6");
  look("form");
  press("Found Clan");
  press("1000 " + Localization::GetText("Coin"));
  look("founded");
  // The clan asks for level 6, so noor is raised before joining, and the phone is opened after
  // both changes.
  server.setPlayer(noor->id, "level", 6);
  server.joinClan(noor->id, me().clan->id);
  noor->open();
  noor->press("Clan");
  noor->press("Write");
  noor->type("Write Message", kGreeting);
  noor->press("Send");
  hear(kGreeting);
  press("Write");
  player.type("Write Message", kAnswer);
  player.enter();
  noor->see(kAnswer);
  server.readyClan(me().id);  // others join
  player.waitFor([] { return CurrentGameHolder::CurrentClan->members.size() == 10; }, "ten members");
  player.step(1.1);
  look("chat");
  restart();
  EXPECT_FALSE(TabBar::Find()->clanMessagesBadge->node().shown()) << "all of it has been seen";
  compare();
}

// It is over when the next day begins. The others keep away from it.
void PlayerWeek::playForClan() {
  enterChapter("clan_game");
  server.opponents(false);
  press("Clan");
  press("Clan Game");
  press("Yes");
  server.findOpponent(me().clan->id);
  hear("Play");
  press("Clan Game");
  ClanGamePlay{player}.playRound(1, 8);
  look("game");
  // The app stays open in the background. sleep() finishes with goHome(), which stops where it
  // sees Claim, so the prize is still there to be taken below.
  sleep(Night::PutAway);
  look("over");
  const int before = coins();
  press("Claim");
  EXPECT_EQ(coins(), before + 100);
  server.opponents(true);
  goHome();
  compare();
}

void PlayerWeek::winTournament() {
  enterChapter("tournament");
  reachLevel(8);
  // Held back until the waiting page has had its picture.
  server.opponents(false);
  press("Star League");
  press("Join");
  player.step(1.1);
  server.fillTournaments();
  hear("Play");
  TournamentPlay play{player};
  play.start();
  play.playOn(11);
  look("waiting");
  server.opponents(true);
  hear("Share");
  look("won");
  leave();
  compare();
}

}  // namespace velmora
