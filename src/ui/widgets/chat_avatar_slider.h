#pragma once
#include "engine/component.h"

namespace velmora {

class Node;

// The strip beside a run of messages from one sender, with the sender's avatar on a slider. While the run is
// only partly seen the strip stays pinned at the top, so that the avatar stays in view.
class ChatAvatarSlider : public Component {
 public:
  // Each time that the chat is scrolled. `homeY` is the strip's own place in the content.
  void ShowSlideAvatar(Node& content, float homeY);
};

}  // namespace velmora
