#pragma once

#include <concepts>
#include <cstddef>
#include <string_view>
#include <utility>

#include "engine/data/TypeName.h"

namespace Engine {

// Ref<T> is a weak handle: it becomes empty when its target is destroyed. Code that doesn't own an object, a component
// or a service keeps a Ref to it, never a pointer, because a screen can close at any moment.
//
//   Ref<Label> title = label;
//   if (title) title->SetText("Done");
//
// Dereferencing an empty Ref throws std::logic_error with the name of T. Hooks, listeners and tasks log what they
// throw, so the mistake costs a log line and the game keeps running.

// The base class of everything that a Ref can point to.
class Referable {
 public:
  Referable(const Referable&) = delete;
  Referable& operator=(const Referable&) = delete;

  bool HasExpired() const { return life && !life->alive; }

 protected:
  Referable() = default;
  ~Referable() {
    if (!life) return;
    life->alive = false;
    if (--life->refs == 0) delete life;
  }

  // Empties every Ref to this object now, before its memory is freed.
  void Expire() { SharedLife()->alive = false; }

 private:
  template <class T>
  friend class Ref;

  struct Life {
    int refs = 1;
    bool alive = true;
  };

  Life* SharedLife() const {
    if (!life) life = new Life;
    return life;
  }

  mutable Life* life = nullptr;
};

namespace Detail {
[[noreturn]] void ThrowEmptyRef(std::string_view type);
}

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U* to) : target(to), life(to ? to->Referable::SharedLife() : nullptr) {
    Retain();
  }

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U& to) : Ref(&to) {}

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) : target(other.target), life(other.life) {
    Retain();
  }

  Ref(const Ref& other) : target(other.target), life(other.life) { Retain(); }
  Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr)) {}
  Ref& operator=(Ref other) noexcept {
    std::swap(target, other.target);
    std::swap(life, other.life);
    return *this;
  }
  ~Ref() {
    if (life && --life->refs == 0) delete life;
  }

  T* Get() const { return life && life->alive ? target : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    static constexpr std::string_view type = TypeName<T>();
    if (!*this) Detail::ThrowEmptyRef(type);
    return *target;
  }
  explicit operator bool() const { return Get() != nullptr; }
  bool HasExpired() const { return life && !life->alive; }  // it had a target, which has been destroyed

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  template <class U>
  friend class Ref;

  void Retain() {
    if (life) ++life->refs;
  }

  T* target = nullptr;
  Referable::Life* life = nullptr;
};

}  // namespace Engine
