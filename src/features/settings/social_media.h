#pragma once
#include "engine/component.h"

namespace velmora {

// The game's channels.
class SocialMediaPage : public Component {
 public:
  void GoToTelegram();
  void GoToInstagram();
  void GoToFacebook();
  void GoToTwitter();

  static void describe(Describe& t);
};

// What the buttons do of a popup that invites to follow the game there.
class SocialPopup : public Component {
 public:
  void NotNow();
  void Never();
  void Follow();

  static void describe(Describe& t);
};

}  // namespace velmora
