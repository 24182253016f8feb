#pragma once
#include <memory>

#include "engine/window.h"

namespace velmora {

// How long each frame counts in the game. After a hitch or a pause the game goes on where it was, not seconds
// later. A single one counts as a frame more, or what moves would leap, and the rest comes back little by
// little. Where each frame comes as late as the one before, all count in full.
class FrameTime {
 public:
  double count(double passed, double length);  // in seconds, and how many it was meant to last

 private:
  double late_ = 0;  // by how much the frame before was
  double owed_ = 0;  // what hasn't counted yet
};

// Moves the stage in a real window: events in, frames out, until the player closes it or quit() is called. A
// frame in which nothing changed draws nothing. Minimised or hidden counts as paused.
class GameLoop {
 public:
  explicit GameLoop(std::unique_ptr<Window> window);
  ~GameLoop();

  void run();
  static void quit();
  static void raise();  // from any thread: brings the window forward, also a minimised one
  static GameLoop* current();  // none while tests move the stage
  Window& window() { return *window_; }
  long framesDrawn() const { return drawn_; }
  void tick(double seconds);  // one frame, drawn when something changed

 private:
  void events(int waitMilliseconds);

  std::unique_ptr<Window> window_;
  long drawn_ = 0;
  int quietFrames_ = 0;
};

}  // namespace velmora
