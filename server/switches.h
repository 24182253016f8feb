#pragma once
#include <string>

#include "core/json.h"

namespace velmora::server {

// What tests can change while the server runs.
struct Switches {
  bool opponents = true;     // the server's own opponents join games
  int opponentDelay = -1;    // milliseconds before each of their moves; -1: as people take them
  int opponentCorrect = -1;  // how many answers of each round they get right; -1: as their skill goes

  bool sales = true;    // of avatar parts, packages and unlimited games, by the calendar
  bool news = true;     // what the game's makers tell, by the calendar
  bool adverts = true;  // that fill the screen between rounds, from the next sign-in on

  int wheelPrize = -1;  // place at which the lucky wheel stops; -1: by chance

  bool newUpdate = false, forceUpdate = false;
  Json newCatalogues;  // what a client gets that asks for newer ones

  // Each names a path, such as "/question/submit". The first two hold for one request.
  std::string loseRequestTo;  // the connection ends before anything is done
  std::string loseReplyTo;    // it ends once all is done
  std::string refuse;         // refused with the message, until told otherwise
  std::string refuseMessage = "Refused by a test.";
  bool trouble = false;      // every request fails on the server's side
  bool unreachable = false;  // no request arrives
  double slowness = 0;       // seconds before each answer
};

}  // namespace velmora::server
