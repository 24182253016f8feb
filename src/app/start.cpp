#include "app/start.h"

#include <malloc.h>

#include "app/floors.h"
#include "config/app_constants.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

// Pictures come and go. Without this the allocator soon puts them between small things, where the room that
// they leave is never given back; and each thread that asks the server would keep some of its own.
void giveBackMemory() {
  mallopt(M_MMAP_THRESHOLD, 128 << 10);
  mallopt(M_ARENA_MAX, 2);
}

}  // namespace

void startGame(const std::string& settings) {
  giveBackMemory();
  Settings::load(settings);
  Localization::currentLanguage = AppConstants::editionLanguage();
  connectFloors();
  SceneNavigator::OpenScene("Loading Scene International");
}

}  // namespace velmora
