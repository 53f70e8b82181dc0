/*
 * Implements the locked access to an asynchronous outcome and the merging of several pieces of
 * work into one answer.
 */
#include "partner/WaitObject.h"

namespace KvSystem {

bool AsyncOutcome::Read(bool AsyncOutcome::* field) const {
  std::lock_guard lock(f_lock);
  return this->*field;
}

std::shared_ptr<IErrorObject> AsyncOutcome::Error() const {
  std::lock_guard lock(f_lock);
  return f_error;
}

// The caller must hold f_lock already; locking the same std::mutex again here would be undefined
// behavior. A null error means success.
void AsyncOutcome::End(std::shared_ptr<IErrorObject> error) {
  f_error = std::move(error);
  f_success = !f_error;
  f_done = true;
}

// An empty list counts as done and successful at once.
bool MultiWaitObject<>::IsDone() const {
  return std::ranges::all_of(f_waitObjects, [](const auto& each) { return each->IsDone(); });
}

bool MultiWaitObject<>::IsSuccess() const {
  return std::ranges::all_of(f_waitObjects, [](const auto& each) { return each->IsSuccess(); });
}

// An error shows up here even while other pieces are still running.
std::shared_ptr<IErrorObject> MultiWaitObject<>::ErrorObj() const {
  for (const auto& waitObject : f_waitObjects) {
    if (auto error = waitObject->ErrorObj()) return error;
  }
  return nullptr;
}

}  // namespace KvSystem
