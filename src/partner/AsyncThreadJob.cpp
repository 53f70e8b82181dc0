/*
 * Carries out an executer's work on a worker thread, once for each processor, and turns whatever
 * it throws into the executer's error object.
 */
#include "partner/AsyncThreadJob.h"

#include "partner/TypeName.h"

namespace KvSystem {

void InnerAsyncThreadExecuter::Execute() {
  const auto fail = [this](const std::string& type, const std::string& message) {
    Finalized(std::make_shared<SimpleErrorObject>(message, type + ": " + message));
  };
  try {
    ExecuteInternal();
  } catch (const std::exception& e) {
    fail(TypeName(typeid(e)), e.what());
  } catch (...) {
    fail("error", "unknown");
  }
}

void AsyncThreadPoolProcessor::Run() {
  if (std::exchange(f_busy, true)) return;
  // The task shares the executer and the flag, so it can outlive the processor.
  engine::World::Current().executor().Run([executer = AsyncExecuter, done = f_done] {
    executer->Execute();
    *done = true;
  });
}

}  // namespace KvSystem
