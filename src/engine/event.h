#pragma once
#include <vector>

#include "engine/action.h"

namespace velmora {

// Something that several may listen to, such as a button's click. Handlers run in the order in which they
// were added; those that are bound stay when code removes its own. Adding and removing inside a handler is
// safe: the change holds from the next call on.
template <class... Args>
class Event {
 public:
  using Handler = Callback<Args...>;

  int add(Handler handler) {
    handlers_.push_back({++last_, false, std::move(handler)});
    return last_;
  }
  // By a scene file, or for what belongs to the object whatever it does, such as a button's sound.
  void bind(Handler handler) { handlers_.push_back({++last_, true, std::move(handler)}); }
  void remove(int id) {
    std::erase_if(handlers_, [id](const Entry& e) { return e.id == id; });
  }
  void remove(const Object* owner) {
    std::erase_if(handlers_, [owner](const Entry& e) { return e.handler.belongsTo(owner); });
  }
  void removeAll() {
    std::erase_if(handlers_, [](const Entry& e) { return !e.bound; });
  }
  // The only handler that code has added.
  Event& operator=(Handler handler) {
    removeAll();
    if (handler) add(std::move(handler));
    return *this;
  }
  bool empty() const { return handlers_.empty(); }

  void operator()(Args... args) const {
    auto now = handlers_;
    for (const Entry& entry : now) Wall::around("event", [&] { entry.handler(args...); });
  }

 private:
  struct Entry {
    int id;
    bool bound;
    Handler handler;
  };
  std::vector<Entry> handlers_;
  int last_ = 0;
};

}  // namespace velmora
