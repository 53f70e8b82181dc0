#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "engine/Numbers.h"

namespace Orvane {

/// Joins texts in hot paths without garbage: `std::string path = OptimizedStringOperation::i() + root + '/' + name;`.
/// On the thread that asked first, `i` lends one buffer again and again: take the text before asking anew.
class OptimizedStringOperation {
 public:
  static OptimizedStringOperation i();
  static OptimizedStringOperation small() { return Create(64); }
  static OptimizedStringOperation medium() { return Create(256); }
  static OptimizedStringOperation large() { return Create(1024); }
  static OptimizedStringOperation Create(size_t capacity);

  OptimizedStringOperation(OptimizedStringOperation&&) = default;

  OptimizedStringOperation& operator+(const engine::FormatValue& value) {
    engine::AppendText(buffer(), value);
    return *this;
  }
  template <std::same_as<char> Character>
  OptimizedStringOperation& operator+(Character character) {
    buffer() += character;
    return *this;
  }
  OptimizedStringOperation& operator+(const OptimizedStringOperation& other) { return *this + other.ToString(); }

  const std::string& ToString() const { return f_shared != nullptr ? *f_shared : f_own; }
  operator const std::string&() const { return ToString(); }

 private:
  explicit OptimizedStringOperation(std::string* shared) : f_shared(shared) {}
  std::string& buffer() { return f_shared != nullptr ? *f_shared : f_own; }

  std::string* f_shared;
  std::string f_own;
};

}  // namespace Orvane
