#pragma once
#include <deque>

#include "partner/Job.h"

namespace KvSystem {

/// What composites share. Members can be added until the first step.
class CompositeJob : public AbstractJob {
 public:
  bool IsDone() const override { return f_done; }
  bool IsSuccess() const override { return f_done && f_errorJobs.empty(); }
  /// The error of the first failed member that has one.
  std::shared_ptr<IErrorObject> ErrorObj() const override { return f_errorObj; }

  const std::vector<std::shared_ptr<IJob>>& ErrorJobArray() const { return f_errorJobs; }
  const std::vector<std::shared_ptr<IJob>>& ExecutedJobArray() const { return f_executedJobs; }

  /// Raised once for each failed member.
  NotifyEvent<std::shared_ptr<IJob>> JobFailed;

 protected:
  using AbstractJob::AbstractJob;
  struct JobEntry {
    std::shared_ptr<IJob> Job;
    bool IsForcedJob;
    int32_t JobNumber;
  };

  /// The member's number, from 1 on; 0 when it is refused because it or the composite is busy.
  int32_t Add(std::shared_ptr<IJob> job, bool isForcedJob);
  void Execute(const std::shared_ptr<IJob>& job);
  void Fail(const std::shared_ptr<IJob>& job);

  std::deque<JobEntry> f_jobQueue;
  bool f_done = false;

 private:
  std::shared_ptr<IErrorObject> f_errorObj;
  std::vector<std::shared_ptr<IJob>> f_errorJobs, f_executedJobs;
  int32_t f_jobCount = 0;
};

/// Runs its members one after the other. After the first failure only those added as forced still run.
class SerializeJob : public CompositeJob {
 public:
  explicit SerializeJob(std::string name) : CompositeJob(JobType::SerializeJob, std::move(name)) {}
  int32_t AddJob(std::shared_ptr<IJob> job, bool isForcedJob) { return Add(std::move(job), isForcedJob); }

  std::shared_ptr<IJob> CurrentJob() const { return f_current.Job; }
  int32_t CurrentJobNumber() const { return f_current.JobNumber; }
  const std::vector<std::shared_ptr<IJob>>& UnExecutedJobArray() const { return f_unexecutedJobs; }

 protected:
  bool Step() override;

 private:
  std::vector<std::shared_ptr<IJob>> f_unexecutedJobs;
  JobEntry f_current{};
};

/// Runs all its members at once and ends with the last of them.
class ParallelJob : public CompositeJob {
 public:
  explicit ParallelJob(std::string name) : CompositeJob(JobType::ParallelJob, std::move(name)) {}
  int32_t AddJob(std::shared_ptr<IJob> job) { return Add(std::move(job), false); }

  const std::vector<std::shared_ptr<IJob>>& EndedJobArray() const { return f_endedJobs; }

 protected:
  bool Step() override;

 private:
  std::vector<std::shared_ptr<IJob>> f_running, f_endedJobs;
};

}  // namespace KvSystem
