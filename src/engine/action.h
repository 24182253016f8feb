#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/ref.h"
#include "engine/wall.h"

namespace velmora {

class Component;

// Keeps a component's whole tree in memory, readable and writable, after it is destroyed.
class Pin {
 public:
  Pin() = default;
  explicit Pin(Component& component);
  Pin(const Pin& other);
  Pin(Pin&& other) noexcept : component_(std::exchange(other.component_, nullptr)) {}
  Pin& operator=(Pin other) noexcept {
    std::swap(component_, other.component_);
    return *this;
  }
  ~Pin();

 private:
  Component* component_ = nullptr;
};

// A callback: whose it is, and a function that receives the owner. It never keeps its owner alive, so screens
// and their buttons can't hold each other: when a component is gone the call does nothing. A model given as
// shared_ptr is kept.
//
//   button->click = {this, &Round::ShowQuestion};
//   Network::Post(form, {this, [](Round& round, const Json& reply) { ... }});
//
// Functions may take fewer arguments than the callback is given, and may capture values, never `this` or
// references.
template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class T, class F>
  requires std::derived_from<T, Object> Callback(T* owner, F function)
      : owner_(owner),
        component_(asComponent(owner)),
        call_([owner, function](Args... args) { apply(function, *owner, args...); }) {}

  template <class T, class F>
  Callback(std::shared_ptr<T> model, F function)
      : call_([model, function](Args... args) { apply(function, *model, args...); }) {}

  // A function that belongs to nobody, such as a static one. It must hold no references.
  template <class F>
  requires(!std::same_as<std::remove_cvref_t<F>, Callback> &&
           (std::invocable<F&, Args...> || std::invocable<F&>)) Callback(F function) {
    if constexpr (std::is_pointer_v<F>) {
      if (!function) return;
    }
    call_ = [function](Args... args) mutable {
      if constexpr (std::invocable<F&, Args...>)
        function(args...);
      else
        function();
    };
  }

  // False for an empty one, and once its owner is gone.
  explicit operator bool() const { return call_ && (owner_ == Ref<Object>() || pin_ || owner_); }
  bool belongsTo(const Object* owner) const { return owner && owner_ == owner; }

  // Errors pass through to the wall around whatever runs now.
  void operator()(Args... args) const {
    if (!*this) return;
    auto call = call_;  // the callback may replace itself
    try {
      call(args...);
    } catch (...) {
      Wall::leaves(owner_);
      throw;
    }
  }

  // For what is delivered later and must arrive even when its screen is closed by then: it keeps the owner's
  // tree in memory. Let go of it after the call. A reply to a closed screen may ask again in the same way.
  Callback pinned() const {
    Callback copy = *this;
    if (component_ && owner_.kept()) copy.pin_ = std::make_shared<Pin>(*component_);
    return copy;
  }

 private:
  template <class T>
  static Component* asComponent(T* owner) {
    if constexpr (std::derived_from<T, Component>) return owner;
    return nullptr;
  }

  template <class F, class T>
  static void apply(const F& function, T& owner, Args... args) {
    if constexpr (std::invocable<const F&, T&, Args...>)
      std::invoke(function, owner, args...);
    else
      std::invoke(function, owner);
  }

  Ref<Object> owner_;
  Component* component_ = nullptr;
  std::shared_ptr<Pin> pin_;
  std::function<void(Args...)> call_;
};

using Action = Callback<>;

}  // namespace velmora
