/*
 * Moves a coroutine on: Advance decides whether the present wait is over and then calls Resume,
 * which runs to the next yield and rethrows what escaped. Both reach down into a yielded inner
 * routine.
 */
#include "engine/Routine.h"

namespace engine {

void Routine::Resume() {
  auto& promise = f_handle.promise();
  promise.wait = Wait();
  f_handle.resume();
  if (promise.error) std::rethrow_exception(std::exchange(promise.error, nullptr));
  // A yielded routine takes its first step at once.
  if (!f_handle.done() && promise.wait.type == Wait::Type::Routine && !promise.inner->done()) promise.inner->Resume();
}

void Routine::Advance(float deltaTime) {
  if (done()) return;
  auto& promise = f_handle.promise();
  if (promise.wait.type == Wait::Type::Routine) {
    promise.inner->Advance(deltaTime);
    if (!promise.inner->done()) return;
    promise.inner = nullptr;
  } else if (promise.wait.type == Wait::Type::Seconds) {
    // Three steps of 0.2 end a wait of 0.5; the 0.1 beyond it is dropped.
    promise.wait.seconds -= deltaTime;
    if (promise.wait.seconds > 0) return;
  } else if (promise.wait.type == Wait::Type::Until && !promise.wait.done()) {
    return;
  }
  Resume();
}

}  // namespace engine
