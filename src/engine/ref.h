#pragma once
#include <concepts>
#include <memory>
#include <stdexcept>

namespace velmora {

class Object;

// What is left of an object for those who still refer to it.
struct Life {
  bool alive = true;         // false from the moment it is destroyed
  Object* object = nullptr;  // none once it is freed
};

struct DeadReference : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Everything that a Ref can point to: nodes and components.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  bool alive() const { return life_->alive; }

 protected:
  void endLife() { life_->alive = false; }

 private:
  template <class T>
  friend class Ref;

  std::shared_ptr<Life> life_ = std::make_shared<Life>();
};

// Refers to a node or component without owning it. True while the target lives. Reaching through it throws
// when it was never set or its target is freed; a destroyed target that somebody still pins stays readable
// and writable.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target), life_(target ? lifeOf(target) : nullptr) {}
  Ref(T& target) : Ref(&target) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other)
      : target_(other.target_), life_(other.life_) {}

  explicit operator bool() const { return life_ && life_->alive; }
  T* get() const { return *this ? target_ : nullptr; }
  // Destroyed ones too, while they are pinned.
  T* kept() const { return life_ && life_->object ? target_ : nullptr; }
  T& operator*() const {
    if (!life_) throw DeadReference("a reference that was never set");
    if (!life_->object) throw DeadReference("a reference to something that is gone");
    return *target_;
  }
  T* operator->() const { return &**this; }
  bool operator==(const Ref& other) const { return target_ == other.target_ && life_ == other.life_; }
  bool operator==(const T* other) const { return get() == other; }

 private:
  template <class U>
  friend class Ref;
  static std::shared_ptr<Life> lifeOf(Object* object) { return object->life_; }

  T* target_ = nullptr;
  std::shared_ptr<Life> life_;
};

}  // namespace velmora
