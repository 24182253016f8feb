/*
 * Shows one shared overlay, with a visible cover and a transparent one that only takes touches
 * during a delay. SetActive drops any change still waiting, then applies the new one at once or
 * through applyLater. Apply switches the covers, and lateUpdate fades the visible one in by
 * isActive_.
 */
#include "ui/loading.h"

#include <algorithm>

#include "core/clock.h"
#include "engine/controls/input.h"
#include "engine/describe.h"
#include "engine/graphic.h"
#include "engine/scene_file.h"
#include "engine/stage.h"
#include "ui/scene_navigator.h"

namespace velmora {
namespace {

const Registered<Loading> type("Loading");
constexpr float kComing = 0.3f;  // seconds
Ref<Loading> instance;

// A reply that failed half-way must not leave the player before a covered screen, or one without a way back.
const bool watchesReplies = [] {
  // Set while the program's statics are initialised; the constant exists only to have this run.
  Wall::afterFailedReply = [](const Wall::Owners& owners) {
    Loading::SetActive(false);
    for (const auto& owner : owners)
      if (auto* screen = dynamic_cast<Component*>(owner.get())) SceneNavigator::LockBack(*screen, false);
  };
  return true;
}();

}  // namespace

Loading& Loading::Instance() {
  if (!instance) {
    Node& node = instantiate("Loading", Stage::get().root());
    Stage::get().keep(node);
    instance = node.need<Loading>();
  }
  return *instance;
}

void Loading::SetActive(bool active, float delay, bool transparent) {
  // Taking down an overlay that was never made shouldn't create it.
  if (!active && !instance) return;
  Loading& self = Instance();
  // Otherwise an older delayed call could still win: raised with a delay of 0.9 and taken down
  // after 0.4 seconds, the sign would come at 0.9.
  self.stopRoutines();
  if (delay <= 0) return self.Apply(active);
  if (transparent) self.transparent_->setActive(true);
  self.start(self.applyLater(active, delay));
}

bool Loading::IsActive() { return instance && instance->isActive_; }

Routine Loading::applyLater(bool active, float delay) {
  co_await seconds(delay);
  Apply(active);
}

void Loading::Apply(bool active) {
  // Has to be asked before the covers change, as it concerns what was covering until now.
  if (!active && (content_->active() || transparent_->active())) Input::tapDone();
  content_->setActive(active);
  transparent_->setActive(false);
  isActive_ = active;
}

// After everything that may uncover the screen only to cover it again.
void Loading::lateUpdate() {
  const auto frame = static_cast<float>(Clock::frame());
  // Halfway, after 0.15 seconds, seen_ is 0.5 and the alpha 0.25. Taken down, it falls to 0
  // without fading.
  seen_ = isActive_ ? std::min(1.0f, seen_ + frame / kComing) : 0;
  content_->need<FadeGroup>().setAlpha(seen_ * seen_);
  if (isActive_) sign_->setTurn(sign_->turn() - 300 * frame);
}

void Loading::describe(Describe& t) {
  t.members<&Loading::content_, &Loading::transparent_, &Loading::sign_>();
}

}  // namespace velmora
