#pragma once

namespace Orvane {

/// A value that its owner keeps itself, and that stands in the state of a match while one runs: no number exists twice.
/// What it was lent to must outlive the loan.
template <class T>
class Lent {
 public:
  Lent() = default;
  Lent(const Lent&) = delete;
  Lent& operator=(const Lent&) = delete;

  T& operator*() { return *f_place; }
  const T& operator*() const { return *f_place; }
  T* operator->() { return f_place; }
  const T* operator->() const { return f_place; }

  void LendTo(T& place) {
    if (f_place == &place) return;
    place = *f_place;
    f_place = &place;
  }
  void TakeBack() { LendTo(f_own); }

 private:
  T f_own;
  T* f_place = &f_own;
};

}  // namespace Orvane
