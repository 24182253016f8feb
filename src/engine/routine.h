#pragma once
#include <coroutine>
#include <cstddef>
#include <cstring>
#include <exception>
#include <memory>
#include <type_traits>
#include <utility>

namespace velmora {

class Component;

// What a routine waits for.
struct Wait {
  enum class Kind { NextFrame, Seconds, EndOfFrame, Until } kind = Kind::NextFrame;
  double seconds = 0;
  bool (*holds)(const void*) = nullptr;
  alignas(std::max_align_t) std::byte condition[32] = {};
};

inline Wait nextFrame() { return {}; }
// Game time, which stands still while the game is paused. 0 goes on in the next frame.
inline Wait seconds(double s) { return {Wait::Kind::Seconds, s}; }
inline Wait endOfFrame() { return {Wait::Kind::EndOfFrame}; }  // after the frame is laid out and drawn

// Asked once a frame. The condition may capture `this` and plain values only: the compiler destroys other
// temporaries inside a co_await expression twice.
template <class Condition>
Wait until(Condition condition) {
  static_assert(std::is_trivially_copyable_v<Condition> && sizeof(Condition) <= sizeof(Wait::condition));
  Wait wait{Wait::Kind::Until};
  std::memcpy(wait.condition, &condition, sizeof condition);
  wait.holds = [](const void* stored) {
    return static_cast<bool>((*static_cast<const Condition*>(stored))());
  };
  return wait;
}

// A method of a component that runs over many frames:
//
//   Routine Page::countDown(int from) {
//     for (int i = from; i > 0; --i) { show(i); co_await seconds(1); }
//   }
//   ... start(countDown(3));
//
// Calling it runs nothing yet; Component::start does. Copies share the one run.
class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  struct promise_type {
    // Only methods of components, with arguments by value, can be routines.
    template <class Self, class... Args>
    explicit promise_type(Self& self, Args&&...) : self(&self) {
      static_assert(std::is_base_of_v<Component, std::remove_cvref_t<Self>>,
                    "a routine is a method of a component, never a lambda");
    }
    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct Suspended {
      bool await_ready() const noexcept { return false; }
      void await_suspend(std::coroutine_handle<>) const noexcept {}
      void await_resume() const noexcept {}
    };
    Suspended await_transform(const Wait& next) {
      wait = next;
      return {};
    }

    Component* self;
    Wait wait;
    std::exception_ptr error;
  };

  Routine() = default;
  explicit operator bool() const { return run_ != nullptr; }
  bool running() const;   // started, and neither stopped nor done
  bool finished() const;  // ran to its end
  bool operator==(const Routine&) const = default;

 private:
  friend class Routines;
  friend class Component;
  struct Run {
    Handle handle;
    explicit Run(Handle h) : handle(h) {}
    ~Run() { handle.destroy(); }
  };
  explicit Routine(Handle handle) : run_(std::make_shared<Run>(handle)) {}

  std::shared_ptr<Run> run_;
};

}  // namespace velmora

// Arguments live as long as the routine, so they are taken by value.
template <class Self, class... Args>
struct std::coroutine_traits<velmora::Routine, Self, Args...> {
  static_assert((!std::is_reference_v<Args> && ...), "a routine takes its arguments by value");
  using promise_type = velmora::Routine::promise_type;
};
