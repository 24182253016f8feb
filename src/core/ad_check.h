#pragma once
#include <cstdint>

namespace velmora {

// What goes with a reward claimed for a watched advert. Client and game server derive it from the player's
// experience; it catches repeated claims and proves nothing else.
constexpr int32_t adCheckValue(int32_t currentXp) {
  return static_cast<int32_t>((static_cast<uint32_t>(currentXp) ^ 0x5bd1e995u) * 2654435761u);
}

}  // namespace velmora
