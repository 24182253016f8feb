#pragma once
#include "support/clan_leader.h"

namespace velmora {

// A leader whose clan plays against one of the server's own, before the page of that game. Others play when
// the test says so.
struct ClanRoundPlayer : ClanLeader {
  PlayerClient self{server.settings()};  // the same person, past the game

  using ClanLeader::ClanLeader;
  void SetUp() override {
    Customer::SetUp();
    server.opponents(false);
    clan = server.readyClan(me().id);
    enable(me().id);
    self.accessToken = Network::accessToken();
    self.seekClanGame();
    server.findOpponent(clan);
    Customer::restart();
    openGame();
    getOnline();
  }
  // The program ends, and the player comes back to the game.
  void restart() override {
    Customer::restart();
    if (clan) openGame();
  }
  void openGame() {
    press("Clan");
    press("Clan Game");
    player.see("Clan Game Page");
    player.settle();
  }

  ClanGamePlayController& screen() const { return play.screen(); }
  ClanRoundModel& round() const { return play.round(); }
  std::string score() const { return play.page().header->myClanScore->text(); }

  // What the first round offers: to play it, to go on with it or to send it.
  const ClanGameRoundController& cell() const { return play.cell(1); }
  bool offers(const char* key) const {
    return cell().playButton->node().shown() && cell().playButtonText->text() == Localization::GetText(key);
  }
  void tapRound() { player.tap(cell().playButton->node()); }
  void begin() { play.begin(1); }
  void start() { play.start(1); }
  void choose(bool correctly) { play.choose(correctly); }
  void playOn(int correct) { play.playOn(correct); }
};

}  // namespace velmora
