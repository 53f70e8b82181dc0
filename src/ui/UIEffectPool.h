#pragma once

#include "engine/World.h"

#include <functional>
#include <memory>
#include <vector>

namespace Orvane {

/// Things that are used again instead of made anew, for effects that rebuild what they draw in every frame.
template <class T>
class UIEffectObjectPool {
 public:
  using Action = std::function<void(T&)>;

  explicit UIEffectObjectPool(Action actionOnGet = {}, Action actionOnRelease = {})
      : f_actionOnGet(std::move(actionOnGet)), f_actionOnRelease(std::move(actionOnRelease)) {}

  /// Made so far.
  int32_t countAll = 0;
  int32_t countInactive() const { return static_cast<int32_t>(f_stack.size()); }
  int32_t countActive() const { return countAll - countInactive(); }

  std::shared_ptr<T> Get() {
    std::shared_ptr<T> element;
    if (f_stack.empty()) {
      element = std::make_shared<T>();
      ++countAll;
    } else {
      element = std::move(f_stack.back());
      f_stack.pop_back();
    }
    if (f_actionOnGet) f_actionOnGet(*element);
    return element;
  }

  /// One that is given back twice is told of, and lent twice from then on.
  void Release(std::shared_ptr<T> element) {
    if (!f_stack.empty() && f_stack.back() == element)
      engine::World::Current().reportError("Internal error. Trying to destroy object that is already released to pool.");
    if (f_actionOnRelease) f_actionOnRelease(*element);
    f_stack.push_back(std::move(element));
  }

 private:
  std::vector<std::shared_ptr<T>> f_stack;
  Action f_actionOnGet, f_actionOnRelease;
};

/// Lists that come empty and keep their room.
template <class T>
class UIEffectListPool {
 public:
  using List = std::vector<T>;

  static std::shared_ptr<List> Get() { return engine::World::Current().State<Pool>().Get(); }
  static void Release(std::shared_ptr<List> list) { engine::World::Current().State<Pool>().Release(std::move(list)); }

 private:
  struct Pool : UIEffectObjectPool<List> {
    Pool() : UIEffectObjectPool<List>({}, [](List& list) { list.clear(); }) {}
  };
};

}  // namespace Orvane
