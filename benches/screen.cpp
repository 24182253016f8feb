// What a busy screen costs: drawing it, leaving it alone, scrolling it, making it, holding it.
#include <SDL.h>

#include <cstring>
#include <thread>

#include "core/main_thread.h"
#include "draw_all.h"
#include "engine/controls/recycling_list.h"
#include "engine/game_loop.h"
#include "engine/graphic.h"
#include "engine/resources.h"
#include "engine/stage.h"
#include "full_copy.h"
#include "measure.h"

using namespace velmora;

namespace {

// Loads the scene "busy" and, by the first word given, measures drawing, idling or holding it;
// without a word, or with an unknown one, it draws. Each kind runs in a process of its own, so the
// peak memory of holding isn't raised by the others. The resource folders have to be set before
// the scene is loaded.
Stage& stage = Stage::get();

void frame(float seconds = 1.0f / 60) {
  stage.frame(seconds);
  stage.endFrame();
}

void drawing() {
  auto window = Window::offScreen(1);
  bench::FullCopy copy;
  auto draw = [&] { bench::drawAll(*window); };
  frame();
  draw();
  bench::print("frame.full", bench::ratio(60, draw, [&] { copy.draw(); }), "ratio");

  auto* list = stage.root().inChildren<RecyclingList>();
  // Returns the median time of 60 frames, each 37 further down a list of that many rows.
  auto scrolled = [&](int rows) {
    list->totalCount = rows;
    list->RefillCells();
    std::vector<double> all;
    for (int i = 0; i < 60; ++i) {
      const double start = bench::ownSeconds();
      list->setOffset(static_cast<float>(i * 37));
      frame();
      draw();
      all.push_back(bench::ownSeconds() - start);
    }
    return bench::median(all);
  };
  // Its result is dropped: what is only done the first time would otherwise burden the first
  // comparison.
  scrolled(100);
  std::vector<double> growth;
  // Near 1 if a frame costs the same however long the list is.
  for (int i = 0; i < 5; ++i) growth.push_back(scrolled(10000) / scrolled(100));
  bench::print("list.growth", bench::median(growth), "ratio");

  std::vector<double> loads;
  for (int i = 0; i < 21; ++i) {
    const double start = bench::now();
    stage.load("busy");
    frame();
    loads.push_back((bench::now() - start) * 1000);
  }
  bench::print("scene.load", bench::median(loads), "ms");
}

// The real loop in a real window; without a display in one of a driver that shows nothing.
void idling() {
  if (!SDL_getenv("DISPLAY") && !SDL_getenv("WAYLAND_DISPLAY")) SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
  GameLoop loop(std::make_unique<Window>("bench"));
  loop.tick(0.016);
  // The first frames are drawn before the counting starts, so they don't pass for idle ones.
  loop.tick(0.016);
  const long drawn = loop.framesDrawn();
  const double used = bench::cpuSeconds();
  std::thread clock([] {
    std::this_thread::sleep_for(std::chrono::seconds(5));
    // Posted to the main thread, where the loop runs, and not called from this one.
    MainThread::post(&GameLoop::quit);
  });
  loop.run();
  clock.join();
  bench::print("frame.idle", static_cast<double>(loop.framesDrawn() - drawn), "frames");
  bench::print("idle.cpu", (bench::cpuSeconds() - used) * 1000, "ms");
}

void holding() {
  auto window = Window::offScreen(1);
  frame();
  Scenery::paint(window->beginFrame());
  window->present();
  bench::print("memory.idle", bench::peakMegabytes(), "MB");
}

}  // namespace

int main(int count, char** words) {
  Resources::setFolders({SOURCE_DIR "/assets", BUILD_DIR "/assets", SOURCE_DIR "/benches"});
  stage.load("busy");
  const char* what = count > 1 ? words[1] : "drawing";
  if (!std::strcmp(what, "idling"))
    idling();
  else if (!std::strcmp(what, "holding"))
    holding();
  else
    drawing();
}
