#pragma once
#include "engine/image.h"
#include "features/events/event_countdown.h"

namespace velmora {

// The main screen's banner for the special event that the server has announced. Its pictures come when they
// come; nothing else waits for them.
class SpecialEventController : public EventCountdown {
 public:
  Ref<Image> backgroundImage, foregroundImage, backgroundIcon, foregroundIcon;

  void Setup();
  static void describe(Describe& t);

 protected:
  void OnEnded() override;
  void LogClick(bool pageOpened) const override;

 private:
  void LoadPictures();
  void PlayIntroAnimation();
  void AnimateTitleAndForeground();
  void AnimateIcons();
};

}  // namespace velmora
