/*
 * Counts allocations through a hook of the address sanitizer and asks it for the bytes in use; in
 * other builds both functions return 0.
 */
#include "Allocations.h"

#include <atomic>
#include <cstddef>
#include <cstdlib>

#ifdef __SANITIZE_ADDRESS__
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                                         void (*freed)(const volatile void*));
extern "C" size_t __sanitizer_get_current_allocated_bytes();

namespace {
std::atomic<int64_t> count = 0;
}

int64_t Allocations() {
  // Installed once, at the first call, and counting from there on: compare two results rather than
  // read one alone.
  static const int installed = __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++count; },
                                                                         [](const volatile void*) {});
  if (installed == 0) std::abort();
  return count;
}
int64_t AllocatedBytes() { return static_cast<int64_t>(__sanitizer_get_current_allocated_bytes()); }
#else
int64_t Allocations() { return 0; }
int64_t AllocatedBytes() { return 0; }
#endif
