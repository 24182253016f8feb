#pragma once
#include "app/match_player.h"
#include "core/localization.h"
#include "engine/label.h"
#include "model/games/current_game_holder.h"
#include "support/game_fixture.h"
#include "support/second_phone.h"

namespace velmora {

inline constexpr auto kName = "Samira", kPassword = "secret7";
// What friends write to each other, in whichever language.
inline constexpr auto kGreeting = "سلام Noor! :)", kAnswer = "می‌خواهی دوباره؟ Again?";

// Somebody's first week with the game, in one of its languages, from its first start to a new phone. Each
// chapter begins and ends on the main screen.
struct PlayerWeek : Game, testing::WithParamInterface<const char*> {
  MatchPlayer match{player};
  std::unique_ptr<SecondPhone> noor;  // a friend's

  PlayerWeek();

  // The chapters.
  void playFirstMatches();
  void chooseName();
  void findFriend();
  void takeWhatIsFree();
  void reachRecordMode();
  void shop();
  void foundClan();
  void playForClan();
  void winTournament();
  void writeQuestion();
  void seeWeekEnd();
  void changePhone();

  // Between them.
  enum class Night { Closed, PutAway };  // the game, until the next morning
  void sleep(Night how);
  void restart() override;
  // Past all that waits for the player on the main screen, except for a clan game's prize.
  void goHome();

  // What every screen says about the player is what the server knows.
  void compare();
  void compareMainScreen(const Json& truth);
  void compareProfile();
  void compareRankings(const Json& truth);

  Json onServer(const std::string& path, const PlayerClient::Form& form = {});
  void reachLevel(int level);   // with the next match
  void playMatch(int correct);  // the one whose page is open, to its end
  std::string text(std::string_view node) const { return player.find(node).need<Label>().text(); }
  void look(const std::string& what);
  void enterChapter(const std::string& title);

 private:
  void wake();

  std::string chapter_;
  TemporaryFolder newPhone_;
  int chapters_ = 0, pictures_ = 0;
};

}  // namespace velmora
