#pragma once
#include <cstdint>

namespace velmora {

// An amount that the navigation bar shows. Setting and adding redraws the bar. Subtracting doesn't: who
// spends coins redraws when the moment suits.
class CurrencyCounter {
 public:
  int amount = 0;

  void SetAmount(int total);
  void Add(int delta);
  void Subtract(int delta) { amount -= delta; }
  // What the server counts after a purchase or a round.
  void ReceiveServerAmount(int total) { SetAmount(total); }
};

class CoinCounter : public CurrencyCounter {};

// What record mode is played for. They grow back.
class HeartsCounter : public CurrencyCounter {
 public:
  int64_t lastHeartRevivedAt = 0;  // server time
};

}  // namespace velmora
