#pragma once
#include <random>

namespace velmora::server {

// A number from 0 up to, but without, the limit. For the game's luck, not for secrets.
inline int chance(int limit) {
  thread_local std::mt19937 generator{std::random_device{}()};
  return std::uniform_int_distribution<int>(0, limit - 1)(generator);
}

}  // namespace velmora::server
