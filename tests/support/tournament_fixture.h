#pragma once
#include "support/customer.h"
#include "support/tournament_play.h"

namespace velmora {

// A player who may join tournaments, and knows the right answers. The server's own people come and play when
// the test says so.
struct TournamentPlayer : Customer {
  TournamentPlay play{player};

  explicit TournamentPlayer(const std::string& language = "ar") : Customer(language) {}
  void SetUp() override {
    Customer::SetUp();
    server.opponents(false);
    server.setPlayer(me().id, "level", 8);
    server.setPlayer(me().id, "coins", 2000);
    comeBack();
  }

  TournamentController& page() const { return play.page(); }
  int64_t tournament() const { return page().gameSession->response.data.tournament.id; }

  // Until the page hears of what happens.
  void listen() {
    player.settle();
    player.step(1.1);
  }
  void join() {
    press("Star League");
    press("Join");
    listen();
  }
  // The page of one that has begun.
  void joinFull() {
    join();
    server.fillTournaments();
    hear("Play");
  }
};

}  // namespace velmora
