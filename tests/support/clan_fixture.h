#pragma once
#include "model/clan/clan_model.h"
#include "model/games/current_game_holder.h"
#include "support/game_fixture.h"

namespace velmora {

// The player before the screen has come far enough for clans and has coins. Layla leads the clan "Stars" on
// another device.
struct Clans : Game {
  PlayerClient layla{server.settings()};
  int64_t clan = 0;

  explicit Clans(const std::string& language = "ar") : Game(language), layla(server.settings(), language) {}

  void SetUp() override {
    server.opponents(false);
    signUp();
    knowTheGame();
    enable(me().id);
    enroll(layla, "Layla");
    clan = layla.foundClan("Stars");
  }
  void enable(int64_t player) {
    server.setPlayer(player, "level", 8);
    server.setPlayer(player, "coins", 3000);
  }
  void enroll(PlayerClient& other, const std::string& name) {
    other.signUp(name);
    enable(other.id);
    other.load();
  }
  void comeBackAs(const std::string& role) {
    server.joinClan(me().id, clan, role);
    comeBack();
  }
  const ClanModel& held() const { return *CurrentGameHolder::CurrentClan; }
};

}  // namespace velmora
