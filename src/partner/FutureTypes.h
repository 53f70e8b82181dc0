#pragma once
#include <cstdint>
#include <memory>

namespace KvSystem {

enum class FutureStatus : int32_t { Running, RanToCompletion, Canceled, Faulted };

/// The result of futures that carry no value.
struct Empty {
  static const Empty Default;
};
inline constexpr Empty Empty::Default{};

template <class T = void> class Future;

/// How a future is held and handed on. IFuture<> is a future of any result.
template <class T = void> using IFuture = std::shared_ptr<Future<T>>;

}  // namespace KvSystem
