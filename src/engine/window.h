#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/painter.h"
#include "engine/drawing/transform.h"

struct SDL_Window;

namespace velmora {

// The screen: 1080 × 1920 units, whatever the window's size. The picture keeps its shape; bars fill the rest.
class Window {
 public:
  static constexpr float width = 1080;
  static constexpr float height = 1920;

  static bool hasDisplay();                   // one that somebody sees, and that answers
  explicit Window(const std::string& title);  // throws std::runtime_error when there is no display
  // Without a display: the same pictures, in memory only.
  static std::unique_ptr<Window> offScreen(float pixelsPerUnit = 1);
  ~Window();

  // True when the last frame no longer fits the window, so that one is due although nothing else changed.
  bool outdated() const;
  // A frame: draw with the painter, then present. It stays on the screen until the next one is presented.
  // Presenting may wait for the screen to be ready for it.
  Painter& beginFrame();
  void present();  // also shows the last frame again when the window was covered

  // Pixels of the last frame, also before it is presented.
  struct Capture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgb;
  };
  Capture capture() const;
  bool savePng(const std::filesystem::path& file) const;  // a failure is also named in the log

  // From a place in the window, as the mouse reports it, to units. Places on the bars lie outside the screen.
  Vec2 toUnits(float x, float y) const;
  SDL_Window* handle() const;  // none when off-screen

 private:
  Window();
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace velmora
