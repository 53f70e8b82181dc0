/*
 * Runs jobs step by step on the engine's routines. JobManager wraps a job in a routine that calls
 * MoveNext once a frame until it returns false. MoveNext raises Start before the first Step and
 * End after the last, and a Job's Step advances its inner routine by the frame's delta time.
 */
#include "partner/Job.h"

#include "partner/Exceptions.h"

namespace KvSystem {

namespace {

int64_t Now() { return static_cast<int64_t>(engine::World::Current().clock().realtimeSinceStartup() * 1000); }

engine::Routine StepToEnd(std::shared_ptr<IJob> job) {
  while (job->MoveNext()) co_yield engine::Wait::Frame();
}

}  // namespace

bool AbstractJob::MoveNext() {
  if (!f_busy) {
    StartTime = Now();
    Start.Raise(shared_from_this(), {StartTime});
  }
  // Set after Start was raised, so its handlers still see IsBusy() as false.
  f_busy = true;
  if (!Step()) return true;
  EndTime = Now();
  End.Raise(shared_from_this(), {EndTime});
  return false;
}

void AbstractJob::Reset() { throw InvalidOperationException("This Operation Is Not Supported."); }

bool Job::Step() {
  f_iterator.Advance(engine::World::Current().clock().deltaTime());
  return f_done = f_iterator.done();
}

engine::Routine Job::OneAction(std::function<void()> action) {
  action();
  co_yield engine::Wait::Frame();
}

DEFINE_CLASS(JobManager, GameBehaviour, "JobManager")

engine::RoutineHandle JobManager::Run(const std::shared_ptr<IJob>& job) {
  return job->IsBusy() ? engine::RoutineHandle() : Instance().StartRoutine(StepToEnd(job));
}

std::shared_ptr<IWaitObject<>> JobManager::PrepareDestroy(bool isReboot) {
  // On a reboot the running jobs go on.
  if (!isReboot) StopRoutines();
  auto request = std::make_shared<PrepareDestroyRequest>();
  request->Finalized(nullptr);
  return request;
}

}  // namespace KvSystem
