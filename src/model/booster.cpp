/*
 * Derives a booster's state from its end time, clears what has run out and notifies the navigation
 * bar.
 */
#include "model/booster.h"

#include "core/utils.h"
#include "ui/bars/navbar_events.h"

namespace velmora {

void Booster::UpdateStatus(int64_t expireAt) {
  IsActive = expireAt != 0 && Utils::SecondsUntil(expireAt) >= 1;
  BoosterExpireAt = IsActive ? expireAt : 0;
  if (!IsActive) ID = 0;
  NavbarEvents::OnUpdateView();
}

}  // namespace velmora
