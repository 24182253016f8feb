#include "ui/screenshot.h"

#include "content/picture_files.h"
#include "engine/graphic.h"
#include "engine/window.h"

namespace velmora::Screenshot {
namespace {

// Drawn once more: the window itself may be small.
bool SaveScreenToFile(const std::string& path) {
  Utils::UpdateCachedUrl(path, "screenSharePath", true);
  const auto screen = Window::offScreen();
  Scenery::paint(screen->beginFrame());
  return screen->savePng(path);
}

}  // namespace

void CaptureScreenshot(Component& host, float waitSeconds, const std::string& path, Callback<bool> done) {
  host.later(waitSeconds, {&host, [path, done](Component&) { done(SaveScreenToFile(path)); }});
}

}  // namespace velmora::Screenshot
