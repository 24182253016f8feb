#pragma once
#include <cstdint>

namespace velmora {

// More experience for a while.
class Booster {
 public:
  int ID = 0;  // 0: none
  bool IsActive = false;
  int64_t BoosterExpireAt = 0;  // Unix seconds

  // With 0 or a time that has come it ends.
  void UpdateStatus(int64_t expireAt);
};

}  // namespace velmora
