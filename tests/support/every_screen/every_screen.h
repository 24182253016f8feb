#pragma once
#include <functional>
#include <memory>

#include "app/match_player.h"
#include "support/customer.h"
#include "support/tournament_play.h"

namespace velmora {

// One road through the whole game: each page, tab and popup is opened once and closed again, by a player who
// is rich in everything and meets people with the widest names. It begins on a new phone.
//
//   walk([](const std::string& name) { ... });   for each screen, which lies open and still
//
// What can't be reached fails the test, which then names the last screen before it; the walk goes on with the
// next part of the game.
class EveryScreen : public Customer {
 public:
  using Seen = std::function<void(const std::string& name)>;

  explicit EveryScreen(const std::string& language);
  ~EveryScreen() override;
  void SetUp() override {}

  void walk(Seen seen);
  int count() const { return count_; }

 private:
  // The parts, in this order. Each begins on the main screen.
  void start();
  void newcomer();
  void withoutClan();
  void meetPeople();
  void mainScreen();
  void newGame();
  void match();
  void conversation();
  void tournament();
  void record();
  void friends();
  void clan();
  void clanGame();
  void rankings();
  void ownQuestions();
  void freeCoins();
  void shop();
  void profile();
  void settings_();
  void rewards();
  void updates();
  void contacts();
  void advert();
  void calendar();
  void anotherPhone();

  void part(void (EveryScreen::*walked)());
  void look(const std::string& name);
  void lookNow(const std::string& name);  // also while something moves, since that ends by itself
  void open(const std::string& button, const std::string& name);    // and look at what it leads to
  void glance(const std::string& button, const std::string& name);  // the same, and back
  void home();                                                      // starts the game anew
  void startUntil(std::string_view what);                           // the same, up to what stops it
  void become(const char* what, int value) { server.setPlayer(me().id, what, value); }

  std::string language_;
  Seen seen_;
  int count_ = 0;
  std::string last_ = "nothing yet";
  std::function<bool(const std::string&)> opener_;  // of links
  std::unique_ptr<PlayerClient> wide_, layla_;
  TemporaryFolder newPhone_;
  int64_t clan_ = 0;
};

}  // namespace velmora
