#pragma once
#include <functional>
#include <utility>
#include <vector>

namespace velmora {

namespace detail {
inline std::vector<std::function<void()>>& playersOwn() {
  static std::vector<std::function<void()>> all;
  return all;
}
}  // namespace detail

// A value of the signed-in player that lies outside LocalPlayer, since it outlasts a new start of the game.
// Whoever signs in next finds it as it was at first. For variables that live as long as the program.
template <class T>
class PlayersOwn {
 public:
  explicit PlayersOwn(T first = {}) : first_(first), value_(std::move(first)) {
    detail::playersOwn().push_back([this] { value_ = first_; });
  }
  PlayersOwn(const PlayersOwn&) = delete;

  PlayersOwn& operator=(T value) {
    value_ = std::move(value);
    return *this;
  }
  operator T&() { return value_; }
  T& operator*() { return value_; }
  T* operator->() { return &value_; }

 private:
  const T first_;
  T value_;
};

inline void forgetPlayer() {
  for (const auto& forget : detail::playersOwn()) forget();
}

}  // namespace velmora
