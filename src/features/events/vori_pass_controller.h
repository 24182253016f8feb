#pragma once
#include "engine/image.h"
#include "features/events/event_countdown.h"

namespace velmora {

// The main screen's way to the quiz pass, for as long as the player has one.
class VoriPassController : public EventCountdown {
 public:
  Ref<Image> bkgImage;

  void Setup(Action onClose);  // which runs when the pass has ended, and when its page has been left
  static void describe(Describe& t);

 protected:
  void OnEnded() override;
  void OnPageClosed() override { onClose_(); }
  void LogClick(bool pageOpened) const override;

 private:
  Action onClose_;
};

}  // namespace velmora
