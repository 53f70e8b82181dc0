#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <type_traits>

/// Integer arithmetic that is meant to wrap around. Hashes, random generators and everything that a peer replays
/// goes through here; any other overflow is a fault, and the tests stop at it.
namespace engine::Wrap {

template <std::integral T>
constexpr T Add(T a, std::type_identity_t<T> b) {
  using U = std::make_unsigned_t<T>;
  return static_cast<T>(static_cast<U>(static_cast<U>(a) + static_cast<U>(b)));
}

template <std::integral T>
constexpr T Sub(T a, std::type_identity_t<T> b) {
  using U = std::make_unsigned_t<T>;
  return static_cast<T>(static_cast<U>(static_cast<U>(a) - static_cast<U>(b)));
}

template <std::integral T>
constexpr T Mul(T a, std::type_identity_t<T> b) {
  // 16-bit operands would be promoted to int, whose product can overflow.
  using U = std::common_type_t<std::make_unsigned_t<T>, unsigned>;
  return static_cast<T>(static_cast<U>(a) * static_cast<U>(b));
}

/// The count is taken modulo the width: a 32-bit value shifted by 33 is shifted by 1.
template <std::integral T>
constexpr T Shift(T value, int count) {
  using U = std::make_unsigned_t<T>;
  return static_cast<T>(static_cast<U>(value) << (count & (std::numeric_limits<U>::digits - 1)));
}

/// Copies the sign bit in for a signed value, zeros for an unsigned one.
template <std::integral T>
constexpr T ShiftRight(T value, int count) {
  return static_cast<T>(value >> (count & (std::numeric_limits<std::make_unsigned_t<T>>::digits - 1)));
}

/// For sums that end at the borders of their type instead.
template <std::integral T>
constexpr T Saturated(T a, std::type_identity_t<T> b) {
  T sum;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

/// Truncates toward zero; what lies outside T becomes its nearest end, and not-a-number 0.
template <std::integral T = int32_t, std::floating_point F>
constexpr T To(F value) {
  // 2^digits is exact in every floating type, while max() itself may not be.
  constexpr F limit = static_cast<F>(uint64_t{1} << (std::numeric_limits<T>::digits - 1)) * 2;
  if (value != value) return 0;
  if (value >= limit) return std::numeric_limits<T>::max();
  if (value <= (std::is_signed_v<T> ? -limit : F{0})) return std::numeric_limits<T>::min();
  return static_cast<T>(value);
}

}  // namespace engine::Wrap

/// Sums that stop at the ends of their type: for spans of time, where a wrapped one would be wrong by ages.
namespace engine::Saturate {

template <std::signed_integral T>
constexpr T Add(T a, std::type_identity_t<T> b) {
  T sum;
  return !__builtin_add_overflow(a, b, &sum) ? sum : b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template <std::signed_integral T>
constexpr T Sub(T a, std::type_identity_t<T> b) {
  T difference;
  return !__builtin_sub_overflow(a, b, &difference) ? difference
         : b > 0                                    ? std::numeric_limits<T>::min()
                                                    : std::numeric_limits<T>::max();
}

template <std::signed_integral T>
constexpr T Mul(T a, std::type_identity_t<T> b) {
  T product;
  return !__builtin_mul_overflow(a, b, &product) ? product
         : (a < 0) != (b < 0) ? std::numeric_limits<T>::min()
                              : std::numeric_limits<T>::max();
}

}  // namespace engine::Saturate
