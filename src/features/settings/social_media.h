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

}  // namespace velmora
