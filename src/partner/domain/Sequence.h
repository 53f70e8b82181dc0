/*
 * Builds lazy lists out of coroutines. A sequence holds only f_start, a function that starts a new
 * Walk. Each operation wraps a copy of its source in another such function, and the coroutine
 * behind it pulls from that source element by element. begin() starts the walk and takes its first
 * step, so errors and work inside a coroutine show up there and not where the chain is built.
 * MaxBy, MinBy, Sample, ToList and IsEmpty walk at once.
 */
#pragma once

#include "partner/domain/Chance.h"

#include <cmath>
#include <concepts>
#include <coroutine>
#include <deque>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>
#include <ranges>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace T3K::Domain {

/// A list that is worked out while it is walked. Nothing is read before, and each walk begins anew:
///
///   for (const Character* each : Sequence(bench).SkipLast(2).Where(isRested)) …
///
/// It refers to a list that has a name, and keeps one that has none.
template <class T>
class Sequence {
 public:
  /// One walk, written as a coroutine that yields the elements. Its parameters are copies: it may outlive the sequence.
  class Walk {
   public:
    struct promise_type {
      Walk get_return_object() { return Walk(std::coroutine_handle<promise_type>::from_promise(*this)); }
      std::suspend_always initial_suspend() noexcept { return {}; }
      // Stopping at the end keeps the frame alive, so that Next can ask done() and ~Walk can
      // destroy it.
      std::suspend_always final_suspend() noexcept { return {}; }
      // Keeps the address without a copy. Even a temporary, such as the result that Pairs yields,
      // lives in the frame until the coroutine is resumed.
      std::suspend_always yield_value(const T& value) {
        current = &value;
        return {};
      }
      void return_void() {}
      // The exception leaves through resume() to whoever took the step. After that the walk counts
      // as done.
      void unhandled_exception() { throw; }

      const T* current = nullptr;
    };

    Walk(Walk&& other) noexcept : f_steps(std::exchange(other.f_steps, nullptr)) {}
    // The old frame goes to the other walk, whose destructor frees it.
    Walk& operator=(Walk&& other) noexcept {
      std::swap(f_steps, other.f_steps);
      return *this;
    }
    ~Walk() {
      if (f_steps) f_steps.destroy();
    }

    /// False at the end.
    bool Next() {
      // Must not be called again after it returned false: resuming a finished coroutine is
      // undefined.
      f_steps.resume();
      return !f_steps.done();
    }
    /// Good until the next step.
    const T& Current() const { return *f_steps.promise().current; }

   private:
    explicit Walk(std::coroutine_handle<promise_type> steps) : f_steps(steps) {}

    std::coroutine_handle<promise_type> f_steps;
  };

  class Iterator {
   public:
    using value_type = T;
    using difference_type = ptrdiff_t;

    explicit Iterator(Walk walk) : f_walk(std::move(walk)), f_any(f_walk.Next()) {}
    const T& operator*() const { return f_walk.Current(); }
    Iterator& operator++() {
      f_any = f_walk.Next();
      return *this;
    }
    void operator++(int) { ++*this; }
    friend bool operator==(const Iterator& at, std::default_sentinel_t) { return !at.f_any; }

   private:
    // Stands before f_any, whose initializer already takes a step of this walk.
    Walk f_walk;
    bool f_any;
  };

  explicit Sequence(std::function<Walk()> start) : f_start(std::move(start)) {}
  // Leaves out Sequence itself, so that copying one does not end up here and wrap it as a list.
  template <class List>
    requires(!std::same_as<std::remove_cvref_t<List>, Sequence> && std::ranges::input_range<List>)
  Sequence(List&& list) {
    if constexpr (std::is_lvalue_reference_v<List>) {
      // Only the address is kept: the list must outlive this sequence, those made from it and
      // their walks.
      f_start = [list = &list] { return Each(list); };
    } else {
      // Shared, because std::function needs a closure that can be copied. Copies of the sequence
      // and running walks hold the same list.
      f_start = [list = std::make_shared<const List>(std::move(list))] { return Each(list); };
    }
  }

  Iterator begin() const { return Iterator(f_start()); }
  std::default_sentinel_t end() const { return {}; }
  std::vector<T> ToList() const {
    std::vector<T> list;
    for (const T& each : *this) list.push_back(each);
    return list;
  }
  // Takes one step of a new walk. After Where this reads the source up to the first match.
  bool IsEmpty() const { return begin() == end(); }

  // The closure owns a copy of this sequence, so the links of a chain may be temporaries.
  Sequence Where(std::function<bool(const T&)> match) const {
    return Made([=, source = *this] { return Matching(source, match); });
  }
  /// Over and over, without an end unless there is nothing to repeat.
  Sequence Repeat() const {
    return Made([source = *this] { return Endless(source); });
  }
  Sequence Repeat(int32_t count) const {
    return Made([=, source = *this] { return Repeated(source, count); });
  }
  Sequence SkipLast(int32_t count) const {
    return Made([=, source = *this] { return AllButLast(source, count); });
  }
  Sequence TakeLast(int32_t count) const {
    return Made([=, source = *this] { return Last(source, count); });
  }
  /// These, then what `selector` finds below each of them, level by level.
  Sequence Expand(std::function<Sequence(const T&)> selector) const {
    return Made([=, source = *this] { return Levels(source, selector); });
  }
  /// Some of them in an order of chance, none twice.
  Sequence Samples(int32_t samplingElementCount) const {
    return Made([=, source = *this] { return Drawn(source, samplingElementCount); });
  }
  /// Throws when there is none.
  T Sample() const {
    for (const T& each : Samples(1)) return each;
    throw std::out_of_range("nothing to choose from");
  }

  /// In step with another list, as long as both last.
  template <class Second, class Result>
  auto Zip(const Sequence<Second>& second, Result resultSelector) const {
    using R = std::decay_t<std::invoke_result_t<Result&, const T&, const Second&>>;
    const std::function<typename Sequence<R>::Walk()> start = [=, first = *this] {
      return Pairs<R>(first, second, resultSelector);
    };
    return Sequence<R>(start);
  }

  /// The last one of equals; the default value when there is none.
  template <class Key>
  T MaxBy(Key maxFunc) const {
    return Best([&](const T& each) { return maxFunc(each); }, [](auto key, auto best) { return IsBelow(key, best); });
  }
  template <class Key>
  T HavingMaxBy(Key maxFunc) const {
    return MaxBy(maxFunc);
  }
  template <class Key>
  T MinBy(Key minFunc) const {
    return Best([&](const T& each) { return minFunc(each); }, [](auto key, auto best) { return IsBelow(best, key); });
  }

 private:
  // Pairs needs the f_start of a sequence with another element type.
  template <class>
  friend class Sequence;

  static Sequence Made(std::function<Walk()> start) { return Sequence(std::move(start)); }

  template <class List>
  static Walk Each(List list) {
    for (const T& each : *list) co_yield each;
  }
  static Walk Matching(Sequence source, std::function<bool(const T&)> match) {
    for (const T& each : source)
      if (match(each)) co_yield each;
  }
  static Walk Endless(Sequence source) {
    // A round that yields nothing ends the loop, which would otherwise spin forever without
    // reaching a co_yield.
    for (bool any = true; any;) {
      any = false;
      for (const T& each : source) {
        any = true;
        co_yield each;
      }
    }
  }
  static Walk Repeated(Sequence source, int32_t count) {
    for (; count > 0; count--)
      for (const T& each : source) co_yield each;
  }
  // An element is let go once `count` others have come after it: with 2 and the list 1, 2, 3, 4,
  // reading 3 releases 1 and reading 4 releases 2. A count of 0 or below skips nothing.
  static Walk AllButLast(Sequence source, int32_t count) {
    std::deque<T> held;
    for (const T& each : source) {
      held.push_back(each);
      if (static_cast<int64_t>(held.size()) <= count) continue;
      // Removed only after the walk resumes, since the caller still looks at the front element
      // until then.
      co_yield held.front();
      held.pop_front();
    }
  }
  static Walk Last(Sequence source, int32_t count) {
    // Thrown at the first step of the walk, not by TakeLast itself.
    if (count < 0) throw std::out_of_range("a list has no last " + std::to_string(count));
    std::deque<T> held;
    for (const T& each : source) {
      held.push_back(each);
      if (held.size() > static_cast<size_t>(count)) held.pop_front();
    }
    for (const T& each : held) co_yield each;
  }
  // The queue holds sequences, not elements. If a leads to b and c, and b to d, the order is a, b,
  // c, d. The selector is asked before its element is yielded. Nothing remembers what was seen, so
  // a cycle never ends.
  static Walk Levels(Sequence source, std::function<Sequence(const T&)> selector) {
    for (std::deque<Sequence> waiting{source}; !waiting.empty(); waiting.pop_front()) {
      const Sequence level = waiting.front();
      for (const T& each : level) {
        waiting.push_back(selector(each));
        co_yield each;
      }
    }
  }
  // The whole source is copied at the first step, so it must be finite. Each position is drawn at
  // most once, but equal elements may both come. A count above the size gives all of them.
  static Walk Drawn(Sequence source, int32_t count) {
    Chance chance;
    std::vector<T> left = source.ToList();
    for (; count > 0 && !left.empty(); count--) {
      const auto drawn = left.begin() + static_cast<ptrdiff_t>(chance.Below(left.size()));
      co_yield *drawn;
      left.erase(drawn);
    }
  }
  template <class R, class Second, class Result>
  static typename Sequence<R>::Walk Pairs(Sequence first, Sequence<Second> second, Result select) {
    // The first list is asked first. With 3 elements against 2, the third is read and dropped when
    // the second list ends.
    Walk one = first.f_start();
    typename Sequence<Second>::Walk other = second.f_start();
    while (one.Next() && other.Next()) co_yield select(one.Current(), other.Current());
  }

  // A key that is not worse replaces the best, which is why the last of equals wins in MaxBy and
  // MinBy alike. The element is copied, as the reference is good only until the next step.
  template <class Key, class Worse>
  T Best(Key keyOf, Worse isWorse) const {
    std::optional<std::pair<decltype(keyOf(std::declval<const T&>())), T>> best;
    for (const T& each : *this) {
      const auto key = keyOf(each);
      if (!best || !isWorse(key, best->first)) best.emplace(key, each);
    }
    return best ? best->second : T();
  }
  /// What is no number lies below all numbers.
  template <class K>
  static bool IsBelow(K a, K b) {
    // With NaN on either side, a is below only if b is a number. So MinBy prefers a NaN key, and
    // MaxBy returns one only when all keys are NaN. Two NaN count as equal.
    if constexpr (std::floating_point<K>)
      if (std::isnan(a) || std::isnan(b)) return !std::isnan(b);
    return a < b;
  }

  std::function<Walk()> f_start;
};

// Takes T from the elements of the list, as the constructor's own parameter does not reveal it.
template <std::ranges::input_range List>
Sequence(List&&) -> Sequence<std::ranges::range_value_t<List>>;

}  // namespace T3K::Domain
