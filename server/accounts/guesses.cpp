#include "server/accounts/guesses.h"

#include <algorithm>

#include "core/clock.h"

namespace velmora::server {

namespace {

struct Pace {
  int64_t free;     // wrong guesses at once
  int64_t seconds;  // that each of them costs
};
// Over minutes, and over days: some 140 guesses on the first and 100 on each other.
constexpr Pace kPaces[] = {{5, 20}, {40, 900}};

}  // namespace

bool Guesses::allowed(const std::string& whose) const {
  auto found = until_.find(whose);
  if (found == until_.end()) return true;
  for (size_t i = 0; i < std::size(kPaces); ++i)
    if (found->second[i] - Clock::unixSeconds() > (kPaces[i].free - 1) * kPaces[i].seconds) return false;
  return true;
}

void Guesses::wrong(const std::string& whose) {
  const auto now = Clock::unixSeconds();
  auto isOver = [&](const auto& entry) {
    return *std::max_element(entry.second.begin(), entry.second.end()) <= now;
  };
  std::erase_if(until_, isOver);
  auto& until = until_[whose];
  for (size_t i = 0; i < std::size(kPaces); ++i) until[i] = std::max(until[i], now) + kPaces[i].seconds;
}

}  // namespace velmora::server
