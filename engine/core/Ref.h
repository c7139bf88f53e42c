#pragma once

#include <concepts>
#include <cstddef>
#include <utility>

namespace Engine {

// A Ref is a handle that reads as empty once its target is destroyed. Whoever doesn't own an object, a component or
// a service holds a Ref to it, never a pointer: a screen can close at any moment.
//
//   Ref<Label> title = label;
//   if (title) title->SetText("Sold!");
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

  // From now on every Ref reads as empty, though the memory may stay a little longer.
  void Expire() { Watch()->alive = false; }

 private:
  template <class T>
  friend class Ref;

  struct Life {
    int refs = 1;
    bool alive = true;
  };

  Life* Watch() const {
    if (!life) life = new Life;
    return life;
  }

  mutable Life* life = nullptr;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U* to) : target(to), life(to ? to->Referable::Watch() : nullptr) {
    Hold();
  }

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U& to) : Ref(&to) {}

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) : target(other.target), life(other.life) {
    Hold();
  }

  Ref(const Ref& other) : target(other.target), life(other.life) { Hold(); }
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
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  bool HasExpired() const { return life && !life->alive; }  // there was a target, and it is gone

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  template <class U>
  friend class Ref;

  void Hold() {
    if (life) ++life->refs;
  }

  T* target = nullptr;
  Referable::Life* life = nullptr;
};

}  // namespace Engine
