#pragma once
#include "company.h"
#include "platform/links.h"
#include "restless_hands.h"
#include "support/game_fixture.h"

namespace velmora {

// Buttons that lead from the main screen to a page, by name or text. Those that aren't there are left out.
using Way = std::vector<const char*>;

// Somebody with restless hands, in a game in which anything may go wrong behind the screen, and among others
// who are no calmer. The variable RESTLESS_ROUNDS makes it go on for longer than a test has time for, and
// GTEST_RANDOM_SEED makes it go elsewhere.
struct RestlessPlayer : Game {
  RestlessHands hands{player};
  Company company{server.settings(), hands.random};
  std::vector<std::string> done;
  int64_t id = 0;  // also while the game starts anew
  std::function<bool(const std::string&)> opener =
      std::exchange(Links::opener, [](const std::string&) { return true; });

  ~RestlessPlayer() override;

  // A new guest, who is past the first steps above level 1. `prepare` runs while nothing of it is shown yet.
  void begin(int level, const std::function<void()>& prepare);
  static int rounds(int usual);

  // Some moments without a pause, after which there must be something to go on with.
  void rush(bool withTrouble = true);
  // Whoever has lost no reply knows what the server knows, without asking.
  void checkRecords();

  // False when the last button wasn't there.
  bool follow(const Way& way);
  // From wherever the player is, and whoever has signed them out.
  void goHome();

 private:
  void arrive(int level = 8);
  void restart();
  bool isStarting() const { return Stage::get().sceneName() != SceneNavigator::MainSceneName; }
  bool isSignedOut() const { return isStarting() && offers("Play_As_Guest"); }
  bool isHome() const;
  void signIn();
  std::string accountName() const { return "Salma" + std::to_string(id); }
  int64_t clan() const { return me().HasClan() ? me().clan->id : 0; }

  void act();
  void followLink();
  bool offers(const char* what) const;
  std::string history();

  void trouble();
  void endTrouble();
  std::string pathAskedBefore();
  void changePasswordElsewhere();
  void meetInClan();
  void playInAnotherLanguage();

  bool connected_ = true;
};

}  // namespace velmora
