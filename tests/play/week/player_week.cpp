/*
 * Holds what the chapters of the week share: letting time pass, playing matches, raising levels
 * and comparing the screens with the server. The app's state is never taken as proof of itself;
 * compare() fetches the player through a separate client and walks through the pages with that
 * answer. Chapter and picture counters give each picture its place in the story.
 */
#include "player_week.h"

#include "app/main_scene.h"
#include "features/profile/profile_stats.h"
#include "features/ranking/rank_list.h"

namespace velmora {
namespace {

constexpr double kHour = 3600, kDay = 24 * kHour;

// Goes through a whole number, so that the text has no decimals and can be compared with a label.
std::string number(const Json& value) { return std::to_string(value.toInt64()); }

}  // namespace

PlayerWeek::PlayerWeek() : Game(GetParam()) {
  // A quiz pass runs from Friday to Friday, every second week. It is Monday morning.
  waitUntil(14, 4 * 24 + 8);
  server.news(true);
  // Holds for the whole week, as no chapter changes it; winTournament() counts on it to win with
  // eleven right answers.
  server.opponentsAnswer(0, 1);
}

// ---- Time

void PlayerWeek::restart() {
  close();
  open();
  wake();
}

void PlayerWeek::wake() {
  seeMainScreen();
  goHome();
  getOnline();
}

void PlayerWeek::sleep(Night how) {
  // Before findFriend() there is no second phone. Afterwards it stays closed until a chapter opens
  // it again.
  if (noor) noor->close();
  if (how == Night::Closed) close();
  for (int part = 0; part < 3; ++part) server.letPass(kDay / 3);  // one thing leads to the next
  // The server's day is over by now, and the device has to catch up: either its clock moves while
  // the app is shut, or the app spends the day in the background.
  if (how == Night::Closed) {
    Clock::advance(kDay);
    open();
  } else {
    leaveFor(kDay);
  }
  wake();
}

void PlayerWeek::goHome() {
  while (true) {
    // Time for a popup that comes late, which would otherwise cover the next step.
    player.step(1.2);
    player.settle();
    // Claim ends the loop too, as leaving would pass over a prize that the chapter wants to take.
    if (SceneNavigator::IsAtMainScreen() || player.sees("Claim")) return;
    look("on_top");
    leave();
  }
}

// ---- Playing

void PlayerWeek::playMatch(int correct) {
  // waitForTurn() also returns when the match is over, which is how the loop ends after the
  // opponent's last move.
  for (match.waitForTurn(); CurrentGameHolder::Game->state != GameState::FINISHED; match.waitForTurn()) {
    if (player.sees("Invite")) leave();  // friends, as the game proposes now and then
    match.playRound(correct);
  }
}

void PlayerWeek::reachLevel(int level) {
  // For level 8 the server is told 7 and just short of the next. The restart loads that, and one
  // match tips it over, so the level is reached in play and Level_Up is shown.
  server.setPlayer(me().id, "level", level - 1);
  server.almostNextLevel(me().id);
  restart();
  press("New Game");
  press("Random Opponent");
  playMatch(2);
  look("level" + std::to_string(level));
  EXPECT_TRUE(player.sees("Level_Up")) << level;
  press("Continue");
  EXPECT_EQ(me().level, level);
  goHome();
}

// ---- What is seen, and what is true

Json PlayerWeek::onServer(const std::string& path, const PlayerClient::Form& form) {
  PlayerClient tablet(server.settings(), GetParam());
  // Signed in as the same player but apart from the app, so the answer can't come from what the
  // app remembers.
  tablet.accessToken = Network::accessToken();
  return tablet.data(path, form);
}

void PlayerWeek::compare() {
  SCOPED_TRACE(chapter_);
  // Fetched once for the whole walk, so nothing on the way may change the player. The main screen
  // is compared at both ends, to catch a page that spoils it.
  const Json truth = onServer("/player/load")["player"];
  look("main");
  compareMainScreen(truth);
  press("Profile");
  look("profile");
  compareProfile();
  leave();
  goHome();
  press("Statistics");
  compareRankings(truth);
  leave();
  press("Shop");
  EXPECT_EQ(text("Coin"), number(truth["coin"])) << "the shop";
  press("Home");
  compareMainScreen(truth);
}

void PlayerWeek::compareMainScreen(const Json& truth) {
  const auto& main = *Stage::get().find<MainScene>();
  EXPECT_EQ(text("Coin"), number(truth["coin"]));
  EXPECT_EQ(text("Level"), number(truth["level"]));
  EXPECT_EQ(text("Experience"), number(truth["current_xp"]) + "/" + number(truth["max_xp"]));
  EXPECT_EQ(main._Score->text(), number(truth["score"]));
  EXPECT_EQ(main._WeeklyScore->text(), number(truth["weekly_rank"])) << "the rank of the week";
  EXPECT_EQ(player.sees("Sign_Up"), truth["guest"].toBool());
  EXPECT_EQ(main._UserName->text(), truth["name"].toText());
  EXPECT_EQ(main.clanName->text(),
            truth["clan"]["title"].toText(Localization::GetText("dont_have_clan").c_str()));
}

void PlayerWeek::compareProfile() {
  // The second variable reads the first; declarators are initialised from left to right, so the
  // order must stay.
  const Json known = onServer("/player/statistics", {{"user_id", std::to_string(me().id)}}),
             all = known["statistic"];
  const auto& shown = *Stage::get().find<ProfileStats>();
  EXPECT_EQ(shown.username->text(), me().username);
  EXPECT_EQ(shown.score->text(), number(all["rank_point"]));
  EXPECT_EQ(shown.rank->text(), number(all["rank"]));
  EXPECT_EQ(shown.trophies->text(), number(all["trophies"]));
  EXPECT_EQ(shown.perfectGames->text(), number(all["perfect_games"]));
  EXPECT_EQ(shown.record->text(), number(known["record"]["best_record"]));
  EXPECT_EQ(shown.clan->active(), !known["clan_name"].empty());
}

void PlayerWeek::compareRankings(const Json& truth) {
  // Only the first entry spells out std::pair; the element type is deduced from it.
  for (const auto& [ranking, value] : {std::pair("Score Ranking", "score"),
                                       {"Weekly Ranking", "weekly_score"},
                                       {"Level Ranking", "level"}}) {
    press(ranking);
    const RankCell* own = nullptr;
    for (const auto* row : Stage::get().root().allInChildren<RankCell>(false))
      if (row->username->text() == me().username) own = row;
    // Ends this function if the player's row is missing, since own is used in the next line.
    ASSERT_TRUE(own) << ranking;
    EXPECT_EQ(own->score->text(), number(truth[value])) << ranking;
    leave();
  }
}

void PlayerWeek::enterChapter(const std::string& title) {
  // In the third chapter "friend" becomes 3_friend, and its first picture in English is
  // week/en/3_friend_1_found.
  chapter_ = std::to_string(++chapters_) + "_" + title;
  pictures_ = 0;
}

void PlayerWeek::look(const std::string& what) {
  picture(std::string("week/") + GetParam() + "/" + chapter_ + "_" + std::to_string(++pictures_) + "_" +
          what);
}

}  // namespace velmora
