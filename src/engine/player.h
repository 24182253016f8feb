#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/window.h"

namespace velmora {

// Plays the game like a person, without a display: looks for controls by name or by the text they show, taps,
// types, drags, presses back, takes pictures. The clock is held and moves only with the frames that it steps;
// it stands still while a request, a download or a worker is on its way, so what it sees doesn't depend on
// the machine. What a person couldn't do throws, with the reason.
class Player {
 public:
  explicit Player(float pixelsPerUnit = 0.5f);
  ~Player();

  // Frames for so many seconds, whatever is under way.
  void step(double seconds = 1.0 / 60);
  // Frames until it holds. Gives up, and throws, after so many seconds of game time.
  void stepUntil(const std::function<bool()>& holds, const std::string& what, double most = 60);
  // For what comes from outside, such as another player's move: the clock stands.
  void waitFor(const std::function<bool()>& holds, const std::string& what, double mostRealSeconds = 20);
  // Until nothing moves any more and nothing is under way.
  void settle();

  // The shown node with that name, or the one whose text (or the text of whose key) it is; the topmost when
  // there are several. None when nobody could see it.
  Node* look(std::string_view what) const;
  Node& find(std::string_view what) const;  // throws instead
  bool sees(std::string_view what) const { return look(what) != nullptr; }
  void see(std::string_view what, double most = 60);  // steps until it is there

  // A real press and release at its middle. Throws when something else would be hit; a disabled control
  // swallows it.
  void tap(std::string_view what);
  void tap(Node& node);
  void tapAt(Vec2 at);                                       // from the screen's top left
  void type(std::string_view field, std::string_view text);  // taps the field first; what was in it goes
  void enter();                                              // the keyboard's "done"
  void drag(Vec2 from, Vec2 to, double seconds = 0.3);
  void scrollTo(std::string_view what);  // drags the list that holds it
  void back();

  void picture(const std::filesystem::path& png);
  // What went wrong inside callbacks since the last call; a good run has none.
  std::vector<std::string> errors();

 private:
  void frame(double seconds);
  void waitForErrands();

  std::unique_ptr<Window> window_;
  std::shared_ptr<std::vector<std::string>> errors_;
};

}  // namespace velmora
