/*
 * Stores the new amount before the navigation bar is redrawn, so that the bar shows it; adding
 * takes the same way.
 */
#include "model/currency_counter.h"

#include "ui/bars/navbar_events.h"

namespace velmora {

void CurrencyCounter::SetAmount(int total) {
  amount = total;
  NavbarEvents::OnUpdateView();
}

void CurrencyCounter::Add(int delta) { SetAmount(amount + delta); }

}  // namespace velmora
