#pragma once
#include <concepts>
#include <functional>
#include <utility>

#include "ui/link_popup.h"
#include "ui/loading.h"

namespace velmora {

// Covers everything while a request is on its way, and uncovers it with the reply:
//
//   const Waiting wait(*this);
//   me().AddFriend(player, wait.then(&FriendsPage::ShowFriends), wait.failed());
//
// What `then` is given gets the screen and the reply, or only what it needs of them, and may ask for the next
// thing at once. A screen that does something else about a failure says so in the same way:
// `wait.then(&FriendsPage::refused)`. Where there is no screen, `const Waiting wait;` does.
template <class Screen = Object>
class Waiting {
  struct Nothing {
    template <class... Reply>
    void operator()(const Reply&...) const {}
  };

 public:
  Waiting() { Loading::SetActive(true); }
  // `signAfter`: so many seconds the screen only takes no touches. Most replies have come by then.
  explicit Waiting(Screen& screen, float signAfter = 0) : screen_(&screen) {
    Loading::SetActive(true, signAfter, true);
  }

  // Fits every callback that a request takes.
  template <class F = Nothing>
  auto then(F function = {}) const {
    return Then<F>{screen_, {function}};
  }

  // Tells the player why it has failed. With a function of the screen the popup's button is called "Retry"
  // and does that.
  Callback<const Json&> failed() const { return telling({}); }
  template <class F>
  Callback<const Json&> failed(F retry) const {
    return telling(then(retry));
  }

 private:
  template <class F>
  struct Uncovering {
    F function;
    template <class... Given>
    requires std::invocable<const F&, Given...>
    void operator()(Given&&... given) const {
      Loading::SetActive(false);
      std::invoke(function, std::forward<Given>(given)...);
    }
  };

  template <class F>
  struct Then {
    Screen* screen;
    Uncovering<F> call;
    template <class... Reply>
    operator Callback<Reply...>() const {
      if constexpr (std::invocable<const F&, Reply...> || std::invocable<const F&>)
        return call;
      else
        return {screen, call};
    }
  };

  static Callback<const Json&> telling(const Action& retry) {
    return [retry = retry.pinned()](const Json& reply) { LinkPopup::Setup(reply, retry); };
  }

  Screen* screen_ = nullptr;
};

}  // namespace velmora
