/*
 * Ends the week: the player writes and judges questions, wins the weekly ranking overnight and
 * signs in on a new phone. The last chapter needs the account from chooseName() and the friend
 * from findFriend(), and checks that what was gathered comes back from the server.
 */
#include "features/ranking/rank_list.h"
#include "player_week.h"
#include "support/question_writer.h"

// What the end of the week brings, and what is still there on another phone.
namespace velmora {

void PlayerWeek::writeQuestion() {
  enterChapter("question");
  press("Settings");
  press("Question Factory");
  press("Agree");
  press("Confirm Rules");
  player.step(1);
  press("Write Question");
  press("Category");
  // Every language the suite runs in needs a draft, since the result is dereferenced at once.
  const Draft& draft = *std::ranges::find(kDrafts, std::string(GetParam()), &Draft::language);
  player.type("Question Text", draft.question);
  for (size_t i = 0; i < draft.answers.size(); ++i) player.type(kFields[i], draft.answers[i]);
  look("form");
  press("Send Question");
  press("OK");
  leave();
  leave();
  const int before = coins();
  press("Review Questions");
  press("All_Cats");
  for (int verdict = 0; verdict < 3; ++verdict) {
    match.tap("Choice 2");
    player.see("Accept");
    player.settle();
    press("Accept");
  }
  EXPECT_EQ(coins(), before + 3 * 5);
  look("judging");
  while (!SceneNavigator::IsAtMainScreen()) leave();
  compare();
}

void PlayerWeek::seeWeekEnd() {
  enterChapter("end");
  // Points enough to lead the week. They are set on the server, so the app has to restart to show
  // them, and the night then brings the 500 coins.
  server.setPlayer(me().id, "points", 9999);
  restart();
  compare();
  const int before = coins();
  sleep(Night::Closed);
  EXPECT_EQ(coins(), before + 500);
  press("Settings");
  press("Question Factory");
  press("My Questions");
  press("Accepted");
  look("own_question");
  EXPECT_TRUE(player.sees("Own Question")) << "others like it";
  goHome();
  press("Record");
  press("Record Ranking");
  press("This_Week");
  look("winners");
  leave();
  press("Home");
  compare();
}

void PlayerWeek::changePhone() {
  enterChapter("phone");
  // Noted while the old phone is still open, to be compared after the login.
  const int glasses = me().avatar->special;
  const size_t games = me().games.size();
  close();
  // The folder changes only while the app is closed; the next start then finds none of the old
  // phone's files.
  Files::setHome(newPhone_.path());
  open();
  player.see("Have_Account");
  player.settle();
  press("Have_Account");
  player.type("Username Field", kName);
  player.type("Password Field", kPassword);
  look("login");
  player.tap("Login Button");
  wake();
  compare();
  EXPECT_EQ(me().avatar->special, glasses);
  EXPECT_EQ(me().games.size(), games);
  press("Party");
  look("friends");
  EXPECT_TRUE(player.sees(noor->name));
  press("Clan");
  look("clan");
  press("Home");
}

}  // namespace velmora
