#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "random_numbers.h"

// For games in which anything may come in between at any moment. `Base` has a player, who taps whatever the
// screen offers.
namespace velmora {

template <class Base>
struct Disturbed : Base {
  std::mt19937 random = randomNumbers();
  std::string log;  // what has happened

  int any(int below) { return static_cast<int>(random() % static_cast<unsigned>(below)); }
  // The next request to one of these paths gets lost, or only its reply.
  void loseOneOf(const std::vector<std::string>& paths) {
    const std::string& path = paths[static_cast<size_t>(any(static_cast<int>(paths.size())))];
    const bool counted = any(2);
    log += (counted ? "no reply from " : "no way to ") + path + "\n";
    counted ? this->server.loseReply(path) : this->server.loseRequest(path);
  }
  bool tap(std::string_view what) {
    if (!this->player.sees(what)) return false;
    try {
      this->player.tap(what);
    } catch (const std::runtime_error&) {
      return false;  // something lies over it
    }
    log += "tap on " + std::string(what) + "\n";
    return true;
  }
};

}  // namespace velmora
