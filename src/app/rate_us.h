#pragma once
#include <string>

#include "engine/image.h"

namespace velmora {

// Asks players now and then whether they like the game: who does is sent to the store to rate it, who doesn't
// to the support. Nobody is asked again within 60 days, or after having gone to rate.
class RateUsPopup : public Component {
 public:
  Picture contentSprite;  // above the request for stars

  static void ParseRateUsPopupData();  // what earlier runs have stored
  void ShowRateUsPopup();              // when it is time

  void OnPositive();
  void OnNegative();
  void OnContactSupport();
  void OpenRating();

  static void describe(Describe& t);

 private:
  void askForOpinion();
  void askForStarsAtOnce();
};

}  // namespace velmora
