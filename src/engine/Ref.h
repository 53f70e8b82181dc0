#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

namespace engine {

/// Base of everything that a `Ref` may name and an `Own` may hold: tasks, scene objects, components. Main thread only.
class RefTarget {
 public:
  RefTarget(const RefTarget&) = delete;
  RefTarget& operator=(const RefTarget&) = delete;

  /// False once the target has ended, though its memory may still be there.
  bool alive() const { return f_life->generation == f_generation; }

 protected:
  RefTarget();
  virtual ~RefTarget();

  /// From here on every `Ref` to this target reads null.
  void EndRefs();

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class Own;

  /// Slots are used again, but never given back: a handle may outlive its target by any time.
  struct Life {
    uint32_t generation = 1;
    Life* next = nullptr;
  };
  static Life* TakeLife();

  static Life* f_freeLives;
  Life* f_life;
  uint32_t f_generation;
  int32_t f_owners = 0;
};

/// The one weak handle: valid from the target's construction on, null once it has ended. A task ends in the late pass after
/// its `Exit`, so whoever waits for it asks `task == nullptr || task->IsExited()`.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (target == nullptr || !target->alive()) return;
    f_target = target;
    f_life = target->f_life;
    f_generation = target->f_generation;
  }
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}

  T* get() const { return f_life != nullptr && f_life->generation == f_generation ? f_target : nullptr; }
  operator T*() const { return get(); }
  T* operator->() const { return get(); }
  T& operator*() const { return *get(); }
  explicit operator bool() const { return get() != nullptr; }
  /// True for a handle that was given a target, ended or not.
  bool assigned() const { return f_life != nullptr; }

 private:
  T* f_target = nullptr;
  const RefTarget::Life* f_life = nullptr;
  uint32_t f_generation = 0;
};

/// Keeps a target's memory by a plain counter: the task table and whoever reads an exit code hold tasks by it.
template <class T>
class Own {
 public:
  Own() = default;
  Own(std::nullptr_t) {}
  explicit Own(T* target) : f_target(target) { Keep(); }
  Own(const Own& other) : f_target(other.f_target) { Keep(); }
  Own(Own&& other) noexcept : f_target(std::exchange(other.f_target, nullptr)) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Own(const Own<U>& other) : Own(static_cast<T*>(other.get())) {}
  ~Own() { Release(); }
  Own& operator=(Own other) noexcept {
    std::swap(f_target, other.f_target);
    return *this;
  }

  T* get() const { return f_target; }
  operator T*() const { return f_target; }
  T* operator->() const { return f_target; }
  T& operator*() const { return *f_target; }
  explicit operator bool() const { return f_target != nullptr; }

 private:
  void Keep() {
    if (f_target != nullptr) ++static_cast<RefTarget*>(f_target)->f_owners;
  }
  void Release() {
    if (f_target == nullptr) return;
    RefTarget* target = f_target;
    f_target = nullptr;
    if (--target->f_owners == 0) delete target;
  }

  T* f_target = nullptr;
};

}  // namespace engine
