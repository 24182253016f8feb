#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "random_numbers.h"
#include "ui/deep_link_manager.h"
#include "ui/loading.h"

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
  // What was to get lost and has not been asked for yet arrives.
  void loseNothingMore() {
    this->server.loseRequest("");
    this->server.loseReply("");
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

  // While questions are asked one after the other: anything may come in between, or one of these requests is
  // lost.
  void disturbQuestions(const std::vector<std::string>& paths) {
    switch (any(30)) {
      case 0:
        log += "away\n";
        return this->leaveFor(any(6) ? 4 : 300);
      case 1:
        log += "back\n";
        return this->player.back();
      case 2:
      case 3:
        log += "killed\n";
        return this->restart();
      case 4:
        return this->server.endTokens();
      case 5:
      case 6:
        return loseOneOf(paths);
      case 7:
        return followLink(any(2) ? "settings" : "shop");
      default:
        return;
    }
  }
  void followLink(const std::string& page) {
    log += "a link to " + page + "\n";
    DeepLinkManager::onDeepLinkActivated("xeldp://go?ui!" + page);
    this->player.step(0.5 + any(3));
    this->player.stepUntil([] { return !Loading::IsActive(); }, "the page");
    if (any(2) || !tap("Home")) this->player.back();
  }
  // Goes on with what the screen asks for. `ways` lead there from elsewhere.
  void actOnQuestions(const std::vector<std::string>& ways) {
    static const char* const extras[] = {"Remove Two Hint", "Popular Answers Hint", "Answer Twice Hint",
                                         "Like", "Question Card"};
    if (Loading::IsActive()) return this->player.stepUntil([] { return !Loading::IsActive(); }, "a reply");
    if (any(4) == 0 && tap(extras[any(5)])) return;
    for (const auto& what :
         {std::string("OK"), std::string("Synchronize"), "Choice " + std::to_string(any(4) + 1),
          std::string("Continue"), std::string("Play"), std::string("Question Card")})
      if (tap(what)) return;
    for (const auto& way : ways)
      if (tap(way)) return;
  }
};

}  // namespace velmora
