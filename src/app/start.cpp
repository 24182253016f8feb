#include "app/start.h"

#include "app/floors.h"
#include "config/app_constants.h"
#include "ui/scene_navigator.h"

namespace velmora {

void startGame(const std::string& settings) {
  Settings::load(settings);
  Localization::currentLanguage = AppConstants::editionLanguage();
  connectFloors();
  SceneNavigator::OpenScene("Loading Scene International");
}

}  // namespace velmora
