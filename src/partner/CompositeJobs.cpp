/*
 * Steps a group of jobs, either one by one or all together, until each has ended or been dropped.
 * Step() starts members through Execute() and hands failed ones to Fail(), whose list decides
 * IsSuccess().
 */
#include "partner/CompositeJobs.h"

namespace KvSystem {

int32_t CompositeJob::Add(std::shared_ptr<IJob> job, bool isForcedJob) {
  if (IsBusy() || job->IsBusy()) return 0;
  f_jobQueue.push_back({std::move(job), isForcedJob, ++f_jobCount});
  return f_jobCount;
}

void CompositeJob::Execute(const std::shared_ptr<IJob>& job) {
  f_executedJobs.push_back(job);
  JobManager::Run(job);
}

void CompositeJob::Fail(const std::shared_ptr<IJob>& job) {
  if (!f_errorObj) f_errorObj = job->ErrorObj();
  f_errorJobs.push_back(job);
  JobFailed.Raise(shared_from_this(), {job});
}

bool SerializeJob::Step() {
  const auto current = f_current.Job;
  if (current && !current->IsDone()) return false;
  if (current && !current->IsSuccess()) {
    // Empty only at the first failure, as Fail() comes after this. With A, B and a forced C, a
    // failing A sends B to the unexecuted jobs and leaves C to run.
    if (ErrorJobArray().empty()) {
      std::erase_if(f_jobQueue, [this](const JobEntry& entry) {
        if (!entry.IsForcedJob) f_unexecutedJobs.push_back(entry.Job);
        return !entry.IsForcedJob;
      });
    }
    Fail(current);
  }
  if (f_jobQueue.empty()) return f_done = true;
  f_current = f_jobQueue.front();
  f_jobQueue.pop_front();
  Execute(f_current.Job);
  return false;
}

bool ParallelJob::Step() {
  for (; !f_jobQueue.empty(); f_jobQueue.pop_front()) {
    f_running.push_back(f_jobQueue.front().Job);
    Execute(f_running.back());
  }
  std::vector<std::shared_ptr<IJob>> ended;
  std::erase_if(f_running, [&](const auto& job) {
    // Asked once: a job on another thread may end between two questions.
    const bool done = job->IsDone();
    if (done) ended.push_back(job);
    return done;
  });
  for (const auto& job : ended) {
    f_endedJobs.push_back(job);
    if (!job->IsSuccess()) Fail(job);
  }
  // True in the very first step if no member was added or all ended while being started.
  return f_done = f_running.empty();
}

}  // namespace KvSystem
