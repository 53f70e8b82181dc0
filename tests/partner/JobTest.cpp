/*
 * Runs jobs inside a simulated world and checks how they start, end, succeed or fail, and how
 * composite jobs sort their members. The fixture builds jobs that log their name when their action
 * runs and end after a chosen number of frames. Tests start them with JobManager::Run and then
 * move on with world.Step, so what needs a later frame shows up only after a step. The shared list
 * calls records the order in which actions and handlers ran.
 */
#include <gmock/gmock.h>

#include "partner/AsyncThreadJob.h"
#include "partner/CompositeJobs.h"

using namespace KvSystem;
using testing::ElementsAre;

namespace {

struct JobTest : testing::Test {
  /// Done after so many frames; with an error text it fails.
  std::shared_ptr<IJob> Make(const std::string& name, int frames, const std::string& error = "") {
    // Held by the action and by the closure that ends it, so it lives on after Make has returned.
    const auto result = std::make_shared<AsyncResult<>>();
    auto job = std::make_shared<AsyncJob<AsyncResult<>>>(
        [this, name, frames, error, result] {
          calls.push_back(name);
          const auto end = [result, error] {
            result->Finalized(error.empty() ? nullptr : std::make_shared<SimpleErrorObject>(error, error));
          };
          // With no frames the result is finished before the action returns it, so the job gets a
          // wait object that is already done. Otherwise a second job counts the frames and then
          // finishes it.
          if (frames == 0) end();
          else JobManager::Run(std::make_shared<Job>(EndLater(frames, end), "end " + name));
          return result;
        },
        name);
    return job;
  }
  // Both parameters are taken by value because the coroutine runs on after the call that made it.
  // With frames = 2 it yields twice and then calls end.
  static engine::Routine EndLater(int frames, std::function<void()> end) {
    while (frames-- > 0) co_yield engine::Wait::Frame();
    end();
  }
  static std::string Names(const std::vector<std::shared_ptr<IJob>>& jobs) {
    std::string names;
    for (const auto& job : jobs) names += job->Name;
    return names;
  }

  std::vector<std::string> calls;
  // Declared after calls, so it is destroyed first, while the list that the actions write to still
  // exists.
  engine::World world;
};

}  // namespace

TEST_F(JobTest, AnActionRunsAtOnceAndItsJobEndsAFrameLater) {
  const auto job = std::make_shared<Job>([this] { calls.push_back("action"); }, "job");
  job->Start.Add([this](const auto& sender, const auto& args) { calls.push_back("start " + sender->Name); });
  job->End.Add([this](const auto&, const auto& args) { calls.push_back(args.Notice > 0 ? "end" : "no time"); });
  world.Step(0, 1);
  EXPECT_TRUE(JobManager::Run(job).running());
  EXPECT_THAT(calls, ElementsAre("start job", "action"));
  // Running a job that is already under way starts nothing: the handle is not running, and the
  // list below still holds a single "action".
  EXPECT_FALSE(JobManager::Run(job).running());
  world.Step(0, 1);
  EXPECT_THAT(calls, ElementsAre("start job", "action", "end"));
  EXPECT_TRUE(job->IsSuccess());
  EXPECT_THROW(job->Reset(), std::runtime_error);
}

TEST_F(JobTest, AWaitJobTakesTheOutcomeOfAnother) {
  const auto source = Make("source", 2, "lost");
  const auto wait = std::make_shared<WaitJob>(source, "wait");
  JobManager::Run(wait);
  world.Step(0, 5);
  // Five steps would cover the two frames of source, but source has not been run yet, so the wait
  // job must still be open.
  EXPECT_FALSE(wait->IsDone());
  JobManager::Run(source);
  world.Step(0, 5);
  EXPECT_TRUE(wait->IsDone() && !wait->IsSuccess());
  EXPECT_EQ(wait->ErrorObj()->ErrorCode(), "lost");
}

TEST_F(JobTest, ASerialJobDropsWhatFollowsAFailureUnlessForced) {
  const auto serial = std::make_shared<SerializeJob>("serial");
  int failures = 0;
  serial->JobFailed.Add([&](const auto&, const auto&) { ++failures; });
  EXPECT_EQ(serial->AddJob(Make("1", 1), false), 1);
  // AddJob returns the number of jobs queued so far. The flag says whether the job runs even after
  // an earlier one has failed.
  EXPECT_EQ(serial->AddJob(Make("2", 0, "first"), false), 2);
  serial->AddJob(Make("3", 0), false);
  serial->AddJob(Make("4", 1, "second"), true);
  serial->AddJob(Make("5", 0), false);
  JobManager::Run(serial);
  // Once the serial job runs it takes no more members: the answer is 0, and "6" turns up in none
  // of the lists below, although it was forced.
  EXPECT_EQ(serial->AddJob(Make("6", 0), true), 0);
  world.Step(0, 10);
  EXPECT_TRUE(serial->IsDone() && !serial->IsSuccess());
  // Job 1 succeeds and 2 fails, so 3 is skipped; 4 is forced and fails too, and 5 is skipped. The
  // error kept is that of the first failure, while JobFailed fires for both.
  EXPECT_EQ(Names(serial->ExecutedJobArray()), "124");
  EXPECT_EQ(Names(serial->UnExecutedJobArray()), "35");
  EXPECT_EQ(Names(serial->ErrorJobArray()), "24");
  EXPECT_EQ(serial->ErrorObj()->ErrorCode(), "first");
  EXPECT_EQ(failures, 2);
}

TEST_F(JobTest, AParallelJobEndsWithItsSlowestMember) {
  const auto parallel = std::make_shared<ParallelJob>("parallel");
  parallel->AddJob(Make("1", 6));
  parallel->AddJob(Make("2", 1, "lost"));
  parallel->AddJob(Make("3", 0));
  JobManager::Run(parallel);
  EXPECT_THAT(calls, ElementsAre("1", "2", "3"));
  world.Step(0, 4);
  EXPECT_FALSE(parallel->IsDone());
  world.Step(0, 6);
  EXPECT_TRUE(parallel->IsDone() && !parallel->IsSuccess());
  // Members are listed in the order they ended, with 0, 1 and 6 frames, not in the order they were
  // added.
  EXPECT_EQ(Names(parallel->EndedJobArray()), "321");
  EXPECT_EQ(Names(parallel->ErrorJobArray()), "2");

  const auto empty = std::make_shared<ParallelJob>("empty");
  JobManager::Run(empty);
  EXPECT_TRUE(empty->IsSuccess());
}

TEST_F(JobTest, AMemberThatFailsBetweenTwoQuestionsIsStillReported) {
  /// Its thread ends it right after the parallel job has asked.
  struct LateJob : Job {
    LateJob() : Job([] {}, "late") {}
    // Answers false to the first question and true from the second on. The counter is mutable
    // because the question is const.
    bool IsDone() const override { return ++asked > 1; }
    bool IsSuccess() const override { return false; }
    mutable int asked = 0;
  };
  const auto parallel = std::make_shared<ParallelJob>("parallel");
  parallel->AddJob(std::make_shared<LateJob>());
  JobManager::Run(parallel);
  world.Step(0, 3);
  EXPECT_TRUE(parallel->IsDone() && !parallel->IsSuccess());
  EXPECT_EQ(Names(parallel->ErrorJobArray()), "late");
}

TEST_F(JobTest, ThreadJobsTurnExceptionsIntoErrors) {
  bool onWorker = false;
  const auto good =
      std::make_shared<AsyncThreadSimpleJob>([&] { onWorker = AsyncThreadPoolProcessor::IsWorkerThread(); }, "good");
  const auto bad = std::make_shared<AsyncThreadSimpleJob>([] { throw std::runtime_error("lost"); }, "bad");
  JobManager::Run(good);
  JobManager::Run(bad);
  // The end of a thread job is taken over in a later step, so there is no ended executer right
  // after Run.
  EXPECT_EQ(good->EndedExecuter(), nullptr);
  world.Step(0, 2);
  EXPECT_TRUE(good->IsSuccess() && onWorker && good->EndedExecuter());
  EXPECT_TRUE(bad->IsDone() && !bad->IsSuccess());
  EXPECT_EQ(bad->ErrorObj()->ErrorCode(), "lost");
}

TEST_F(JobTest, AMultiWaitObjectJoinsItsMembers) {
  const auto failed = std::make_shared<AsyncResult<int>>(), pending = std::make_shared<AsyncResult<int>>();
  const MultiWaitObject<int> all({failed, pending});
  failed->Finalized(1, std::make_shared<SimpleErrorObject>("lost", ""));
  EXPECT_TRUE(!all.IsDone() && !all.IsSuccess());
  // The error of one member can be read while another is still pending, but the whole is done only
  // when both are. Values come in member order, including the 1 of the member that failed.
  EXPECT_EQ(all.ErrorObj()->ErrorCode(), "lost");
  pending->Finalized(2, nullptr);
  EXPECT_TRUE(all.IsDone() && !all.IsSuccess());
  EXPECT_THAT(all.Result(), ElementsAre(1, 2));
  EXPECT_TRUE(MultiWaitObject<>({}).IsSuccess());
}
