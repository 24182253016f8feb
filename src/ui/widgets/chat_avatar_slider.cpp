/*
 * Moves the strip between the scrolled content and the content's parent, depending on how far the
 * chat is scrolled.
 */
#include "ui/widgets/chat_avatar_slider.h"

#include <cmath>

#include "engine/controls/toggle.h"
#include "engine/describe.h"

namespace velmora {

static const Registered<ChatAvatarSlider> sliderType("ChatAvatarSlider");

namespace {
constexpr float kPinnedY = -90;
constexpr float kLeastLeft = 120;  // with less of the run in view the strip scrolls away with it
}  // namespace

void ChatAvatarSlider::ShowSlideAvatar(Node& content, float homeY) {
  auto put = [&](Node& parent, float y) {
    if (node().parent() != &parent) node().setParent(parent);
    node().setY(y);
  };
  const float scrolled = content.position().y, start = std::abs(homeY);
  if (scrolled <= start) return put(content, homeY);
  // With homeY -500 and a height of 400 it is pinned above 500 and up to 780, then hangs in the
  // content again.
  const bool pinned = scrolled <= start + node().height() - kLeastLeft;
  node().need<Slider>().setValue(pinned ? 0 : 0.95f);
  if (pinned)
    put(*content.parent(), kPinnedY);
  else
    put(content, homeY);
}

}  // namespace velmora
