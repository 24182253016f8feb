#pragma once
#include <string>

#include "engine/label.h"

namespace velmora {

// What players switch to their liking. Each option is a preference, and whoever it concerns reads it there.
class GameSettingController : public Component {
 public:
  Ref<Label> musicStatus, audioStatus, recieveMessageFrom, minimalNotification, shakeActivationStatus;
  Ref<Label> messagesNote, inboxNote;  // what the choice means

  void Setup() { Refresh(); }

  void PlayPauseAudioMusic(const std::string& key);  // "musicStatus" or "audioStatus"
  void ChangeRecieveChatMessagesOption();
  void ChangeMinimalNotificationStatus();
  void ChangeShakeActivationStatus();

  static void describe(Describe& t);

 private:
  void Refresh();
};

}  // namespace velmora
