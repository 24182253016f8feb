#pragma once
#include <random>

#include "core/json.h"

namespace velmora::server {

// A number from 0 up to, but without, the limit. For the game's luck, not for secrets.
inline int chance(int limit) {
  thread_local std::mt19937 generator{std::random_device{}()};
  return std::uniform_int_distribution<int>(0, limit - 1)(generator);
}

// Follows from where it begins, so that every new world is like the others.
class Luck {
 public:
  explicit Luck(int64_t seed) : generator_(static_cast<uint32_t>(seed)) {}
  int below(int limit) { return static_cast<int>(generator_() % static_cast<uint32_t>(limit)); }
  bool inHundred(int percent) { return below(100) < percent; }
  int oneOf(const Json& items) { return items[below(static_cast<int>(items.size()))].toInt(); }

 private:
  std::mt19937 generator_;
};

// Puts the items into any order. `below` gives numbers such as those of `chance`.
template <class Items, class Below>
void mix(Items& items, Below below) {
  for (size_t i = items.size(); i > 1; --i)
    std::swap(items[i - 1], items[static_cast<size_t>(below(static_cast<int>(i)))]);
}

}  // namespace velmora::server
