/*
 * Prepares a clan that the player leads, takes it into a clan game and reads from the screen how
 * that game stands. SetUp has to run first, since begin needs the clan it stores. What depends on
 * the server is awaited by stepping until the expected text appears.
 */
#pragma once
#include "features/clangame/clan_game_buttons.h"
#include "model/games/current_game_holder.h"
#include "support/clan_game_play.h"
#include "support/customer.h"

namespace velmora {

// The player leads a clan that can play. Others do what the test says.
struct ClanLeader : Customer {
  ClanGamePlay play{player};
  int64_t clan = 0;

  explicit ClanLeader(const std::string& language = "ar") : Customer(language) {}
  void SetUp() override {
    Customer::SetUp();
    server.opponents(false);
    clan = server.readyClan(me().id);
    enable(me().id);
    // Comes last, after the clan, the level and the coins have been set on the server.
    comeBack();
  }
  void enable(int64_t player) {
    server.setPlayer(player, "level", 8);
    server.setPlayer(player, "coins", 2000);
  }
  const ClanModel& held() const { return *CurrentGameHolder::CurrentClan; }
  std::string button() const { return Stage::get().find<ClanMainPageButtonsController>()->gameText->text(); }
  void hearOnButton(const char* key) {
    player.waitFor([&] { return button() == Localization::GetText(key); }, key);
    player.settle();
  }

  // From the main screen to a game that has begun.
  void begin() {
    press("Clan");
    press("Clan Game");
    press("Yes");
    // The opponent is found only after the player has confirmed, and then the button has to change
    // to "Play".
    server.findOpponent(clan);
    hearOnButton("Play");
  }
  // The own clan comes first: labels with 3 and 1 give "3:1".
  std::string scores() const {
    const auto& header = *play.page().header;
    return header.myClanScore->text() + ":" + header.opponentClanScore->text();
  }
  void hearScore(const std::string& expected) {
    player.waitFor([&] { return scores() == expected; }, expected);
    player.settle();
  }
  // The play button is asked first, so its text is returned whatever the finish label shows.
  std::string offer(int number) const {
    const auto& cell = play.cell(number);
    if (cell.playButton->node().active()) return cell.playButtonText->text();
    return cell.finishButtonText->active() ? "over" : "open";
  }
  std::string text(const char* key) const { return Localization::GetText(key); }
};

}  // namespace velmora
