/*
 * Takes pictures of the game's options before and after they are switched, and of two smaller
 * templates, in the suite's languages. There are no expectations here; the base fixture's check
 * for errors at the end is what can fail.
 */
#include "features/settings/game_settings.h"
#include "support/template_pictures.h"

namespace velmora {
namespace {

using SettingsPictures = TemplatePictures;

TEST_P(SettingsPictures, EveryChoiceFits) {
  auto& options = instantiate("game_settings", page).need<GameSettingController>();
  // The row two levels above the shake switch is turned on by hand, so that the pictures have it
  // too.
  options.shakeActivationStatus->node().parent()->parent()->setActive(true);
  options.Setup();
  picture("settings-options");
  options.ChangeRecieveChatMessagesOption();
  options.ChangeMinimalNotificationStatus();
  options.ChangeShakeActivationStatus();
  options.PlayPauseAudioMusic("musicStatus");
  picture("settings-options-changed");
  for (const char* name : {"social_media", "bug_report"}) {
    instantiate(name, page);
    picture(std::string("settings-") + name);
  }
}

IN_EVERY_LANGUAGE(SettingsPictures);

}  // namespace
}  // namespace velmora
