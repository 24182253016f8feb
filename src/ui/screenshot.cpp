/*
 * Paints the scenery into an off-screen picture and saves it as PNG, after a wait that the host
 * component keeps.
 */
#include "ui/screenshot.h"

#include <ctime>

#include "content/picture_files.h"
#include "core/files.h"
#include "core/utils.h"
#include "engine/graphic.h"
#include "engine/window.h"

namespace velmora::Screenshot {
namespace {

// Drawn once more: the window itself may be small.
bool SaveScreenToFile(const std::string& path) {
  // Comes before the saving, so it happens also when that fails.
  Utils::UpdateCachedUrl(path, "screenSharePath", true);
  const auto screen = Window::offScreen();
  Scenery::paint(screen->beginFrame());
  return screen->savePng(path);
}

}  // namespace

std::string NewFile() {
  // The seconds are already local time, so gmtime only splits them; localtime would add the zone
  // twice.
  const std::time_t now = Utils::LocalNowSeconds();
  char name[40] = "";
  std::strftime(name, sizeof name, "/velmora %d.%m.%Y %H-%M-%S.png", std::gmtime(&now));
  return Files::dataFolder() + name;
}

void CaptureScreenshot(Component& host, float waitSeconds, const std::string& path, Callback<bool> done) {
  host.later(waitSeconds, {&host, [path, done](Component&) { done(SaveScreenToFile(path)); }});
}

}  // namespace velmora::Screenshot
