/*
 * Lets the player change sound, shaking, messages and the inbox. Preferences hold the truth: each
 * handler writes the new value there and then calls Refresh, which reads everything back into the
 * labels. Only music and sounds act on something at once, through SoundManager.
 */
#include "features/settings/game_settings.h"

#include "analytics/analytics_manager.h"
#include "core/localization.h"
#include "engine/describe.h"
#include "engine/image.h"
#include "engine/preferences.h"
#include "model/local_player.h"
#include "ui/sound_manager.h"
#include "ui/theme_colors.h"

namespace velmora {
namespace {

const Registered<GameSettingController> type("GameSettingController");

using Localization::GetText;

// The keys under which the choices are stored; renaming one would lose what players have chosen.
constexpr auto kMusic = "musicStatus", kSounds = "audioStatus", kShake = "shakeStatus",
               kMessages = "receiveChatMessagesOption", kInbox = "minimalNotife";

// A switch never touched counts as on.
bool isOn(const std::string& key) { return Preferences::getText(key, "on") == "on"; }

// Returns the new state, read back after storing.
bool toggle(const std::string& key) {
  Preferences::setText(key, isOn(key) ? "off" : "on");
  return isOn(key);
}

// The colour goes to the parent of the label, which therefore needs an Image.
void show(Label& value, const char* key, Color ground) {
  value.setText(GetText(key));
  value.node().parent()->need<Image>().setColor(ground);
}

void showSwitch(Label& value, const char* key) {
  isOn(key) ? show(value, "on", ThemeColors::GetGreen(1)) : show(value, "off", ThemeColors::GetGray(2));
}

}  // namespace

void GameSettingController::Refresh() {
  showSwitch(*musicStatus, kMusic);
  showSwitch(*audioStatus, kSounds);
  showSwitch(*shakeActivationStatus, kShake);
  const bool friends = Preferences::getText(kMessages) == "friends";
  show(*recieveMessageFrom, friends ? "FromFriends" : "FromAll", ThemeColors::GetBlue(6));
  messagesNote->setText(GetText(friends ? "FromFriends_Note" : "FromAll_Note"));
  // Kept as a number, unlike the others: 0 means aggregated, anything else separated.
  const bool separated = Preferences::getInt(kInbox) != 0;
  show(*minimalNotification, separated ? "separated" : "aggregated", ThemeColors::GetBlue(6));
  inboxNote->setText(GetText(separated ? "separated_Note" : "aggregated_Note"));
}

// The key comes from the caller and decides what is switched: the music key starts or stops the
// music and is logged, while every other key is stored and then enables or disables audioSrc.
void GameSettingController::PlayPauseAudioMusic(const std::string& key) {
  const bool on = toggle(key);
  SoundManager& sound = SoundManager::Instance();
  if (key == kMusic) {
    AnalyticsManager::LogParamedEvent("SoundSettingChanged", {{"PlayerID", LocalPlayer::GetInstance().id},
                                                              {"ChangedTo", on ? "On" : "Off"}});
    on ? sound.musicSrc.play() : sound.musicSrc.stop();
  } else {
    sound.audioSrc.setEnabled(on);
  }
  Refresh();
}

void GameSettingController::ChangeRecieveChatMessagesOption() {
  const bool everyone = Preferences::getText(kMessages) == "everyone";
  Preferences::setText(kMessages, everyone ? "friends" : "everyone");
  Refresh();
}

void GameSettingController::ChangeMinimalNotificationStatus() {
  // The comparison stores 1 for 0 and 0 for everything else.
  Preferences::setInt(kInbox, Preferences::getInt(kInbox) == 0);
  Refresh();
}

void GameSettingController::ChangeShakeActivationStatus() {
  // Only the stored value changes here.
  toggle(kShake);
  Refresh();
}

void GameSettingController::describe(Describe& t) {
  using G = GameSettingController;
  t.members<&G::musicStatus, &G::audioStatus, &G::recieveMessageFrom, &G::minimalNotification,
            &G::shakeActivationStatus, &G::messagesNote, &G::inboxNote>()
      .handlers<&G::PlayPauseAudioMusic, &G::ChangeRecieveChatMessagesOption,
                &G::ChangeMinimalNotificationStatus, &G::ChangeShakeActivationStatus>();
}

}  // namespace velmora
