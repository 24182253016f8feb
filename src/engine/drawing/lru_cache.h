#pragma once
#include <functional>
#include <list>
#include <unordered_map>
#include <utility>

namespace velmora {

// Keeps what was used last: when the costs of all values pass the budget, the ones unused for longest go
// first.
template <class Key, class Value, class Hash = std::hash<Key>>
class LruCache {
 public:
  explicit LruCache(size_t budget) : budget_(budget) {}

  // None when it isn't kept (any more). Valid until the next put.
  Value* find(const Key& key) {
    const auto found = places_.find(key);
    if (found == places_.end()) return nullptr;
    entries_.splice(entries_.begin(), entries_, found->second);
    return &found->second->value;
  }

  // Before something large is made, so that it and what it drives out aren't there at once.
  void makeRoom(size_t cost) {
    while (used_ + cost > budget_ && !entries_.empty()) erase(Key(entries_.back().key));
  }

  // The new value itself is never dropped by this call, however much it costs.
  Value& put(const Key& key, Value value, size_t cost) {
    erase(key);
    entries_.push_front({key, std::move(value), cost});
    places_[key] = entries_.begin();
    used_ += cost;
    while (used_ > budget_ && entries_.size() > 1) erase(Key(entries_.back().key));
    return entries_.front().value;
  }

  void erase(const Key& key) {
    const auto found = places_.find(key);
    if (found == places_.end()) return;
    used_ -= found->second->cost;
    entries_.erase(found->second);
    places_.erase(found);
  }

  void clear() {
    places_.clear();
    entries_.clear();
    used_ = 0;
  }

  size_t used() const { return used_; }

 private:
  struct Entry {
    Key key;
    Value value;
    size_t cost;
  };
  size_t budget_;
  size_t used_ = 0;
  std::list<Entry> entries_;
  std::unordered_map<Key, typename std::list<Entry>::iterator, Hash> places_;
};

}  // namespace velmora
