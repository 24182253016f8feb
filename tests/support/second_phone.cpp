/*
 * Runs a phone as a process of its own, steered through its standard streams. After signing up it
 * prints "ready", then reads one JSON array per line, carries it out and prints one JSON answer.
 * The end of the input closes the game, and the exit code tells whether the player met errors.
 */
#include <iostream>

#include "app/match_player.h"
#include "core/files.h"
#include "support/clan_game_play.h"
#include "support/phone.h"
#include "support/tournament_play.h"

// The game of a second person, who does what the lines of the input say: second_phone.h.
namespace {

using namespace velmora;

struct ObedientPhone : Phone {
  MatchPlayer match{player};
  TournamentPlay tournament{player};
  ClanGamePlay clanGame{player};

  void start() {
    signUp();
    knowTheGame();
    comeBack();
  }
  // The clock stands while it waits, but for what an event has set in motion.
  void see(const std::string& what) {
    const auto isSeen = [&] {
      // A change is settled before looking, so that the page is seen as it stands after the event.
      if (Stage::get().takeChange()) player.settle();
      return player.sees(what);
    };
    player.waitFor(isSeen, "'" + what + "'");
    player.settle();
  }
  void letPass() {
    player.step(0.6);  // a page listens from half a second on
    player.settle();
  }

  // The order's first item names the deed, the next two are its arguments, empty when left out.
  // The questions "who" and "sees" return at once, without letting time pass; everything else ends
  // with letPass.
  Json obey(const Json& order) {
    const std::string what = order[0].toText(), first = order[1].toText(""), second = order[2].toText("");
    Json answer = Json::object({{"ok", true}});
    if (what == "who") return answer.set("id", me().id).set("name", me().username);
    if (what == "sees") return answer.set("sees", player.sees(first));
    if (what == "see") see(first);
    if (what == "press") {
      see(first);
      player.tap(first);
    }
    if (what == "type") player.type(first, second);
    if (what == "back") player.back();
    if (what == "restart") comeBack();
    if (what == "close") close();
    if (what == "open") {
      open();
      seeMainScreen();
      getOnline();
    }
    if (what == "play") {
      match.waitForTurn();
      match.playRound(std::stoi(first));
    }
    if (what == "play tournament") {
      see("Play");
      tournament.start();
      tournament.playOn(std::stoi(first));
    }
    if (what == "play clan round") clanGame.playRound(std::stoi(first), std::stoi(second));
    if (what == "picture") player.picture(first);
    letPass();
    return answer;
  }
};

}  // namespace

int main(int, char** words) {
  // The home must be set before the game starts and keeps its files there.
  Files::setHome(words[2]);
  ObedientPhone phone;
  phone.settings = words[1];
  phone.start();
  // endl flushes, so whoever reads the other end isn't left waiting for buffered text.
  std::cout << "ready" << std::endl;
  for (std::string line; std::getline(std::cin, line);) {
    Json answer;
    try {
      answer = phone.obey(Json::parse(line).value());
    } catch (const std::exception& error) {
      answer = Json::object({{"error", error.what()}});
    }
    std::cout << answer.dump() << std::endl;
  }
  phone.close();
  const auto errors = phone.player.errors();
  for (const auto& error : errors) std::cerr << error << "\n";
  return errors.empty() ? 0 : 1;
}
