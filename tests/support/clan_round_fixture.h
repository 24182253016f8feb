#pragma once
#include "features/clangame/clan_game_page.h"
#include "model/clan_model.h"
#include "model/current_game_holder.h"
#include "support/customer.h"
#include "support/question_play.h"

namespace velmora {

// A leader whose clan plays against one of the server's own, before the page of that game. Others play when
// the test says so.
struct ClanRoundPlayer : Customer {
  QuestionPlay play{player};
  PlayerClient self{server.settings()};  // the same person, past the game
  int64_t clan = 0;

  explicit ClanRoundPlayer(const std::string& language = "ar") : Customer(language) {}
  void SetUp() override {
    Customer::SetUp();
    server.opponents(false);
    clan = server.readyClan(me().id);
    server.setPlayer(me().id, "level", 8);
    server.setPlayer(me().id, "coins", 2000);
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

  ClanGamePlayController& screen() const { return *Stage::get().find<ClanGamePlayController>(true); }
  ClanRoundModel& round() const { return *screen().round; }
  std::string score() const {
    return Stage::get().find<ClanGamePageController>()->header->myClanScore->text();
  }

  // What the first round offers: to play it, to go on with it or to send it.
  const ClanGameRoundController& cell() const { return *Stage::get().find<ClanGameRoundController>(); }
  bool offers(const char* key) const {
    return cell().playButton->node().shown() && cell().playButtonText->text() == Localization::GetText(key);
  }
  void tapRound() { player.tap(cell().playButton->node()); }
  void begin() {
    tapRound();
    player.see("Tap_To_See_Question");
    player.settle();
  }
  void start() {
    begin();
    player.tap("Question Card");
    play.seeQuestion();
  }
  void choose(bool correctly) { play.choose(round().GetCurrentQuestion().correctAnswer, correctly); }
  // What is left of the round, until it is sent.
  void playOn(int correct) {
    while (true) {
      const bool last = !round().HasNextQuestion();
      choose(correct-- > 0);
      play.goOn();
      if (last) break;
      play.seeQuestion();
    }
    player.stepUntil([this] { return !screen().node().shown(); }, "the end of the round");
    player.settle();
  }
};

}  // namespace velmora
