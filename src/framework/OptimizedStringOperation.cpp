/*
 * Lends one thread a shared static buffer and gives other threads builders with their own.
 */
#include "framework/OptimizedStringOperation.h"

#include <thread>

namespace Orvane {

OptimizedStringOperation OptimizedStringOperation::i() {
  static const std::thread::id singletonThread = std::this_thread::get_id();
  if (std::this_thread::get_id() != singletonThread) return small();
  static std::string instance;
  instance.reserve(1024);
  // Wipes what an earlier builder wrote, since both point to the same string.
  instance.clear();
  return OptimizedStringOperation(&instance);
}

OptimizedStringOperation OptimizedStringOperation::Create(size_t capacity) {
  OptimizedStringOperation result(nullptr);
  result.f_own.reserve(capacity);
  return result;
}

}  // namespace Orvane
