/*
 * Follows queued items from waiting to their end, with an executer whose work runs when the test
 * calls Turn. The queue under test opens one operation for each item it starts and leaves it to
 * the test to finish it, so that the moment between starting and ending can be examined. Worker
 * counts are recorded as they change, which shows when workers come and go.
 */
#include "partner/FutureQueue.h"

#include <gmock/gmock.h>

#include "ManualExecuter.h"

using namespace KvSystem;
using testing::ElementsAre;

namespace {

/// Makes one open future for each text, which the test then ends.
class TextQueue : public FutureQueueBase2<std::string, int> {
 public:
  using FutureQueueBase2::FutureQueueBase2;
  IFuture<int> Process(const std::string& text) override {
    // Thrown before anything is recorded, so a broken item appears in neither list and the indexes
    // of started and operations stay in step.
    if (text == "broken") throw std::runtime_error("broken");
    started.push_back(text);
    operations.push_back(std::make_shared<Future<int>>());
    return operations.back();
  }
  std::string Description(const std::string& text, const Future<int>&) override { return "queued " + text; }

  std::vector<std::string> started;
  std::vector<IFuture<int>> operations;
};

struct FutureQueueTest : testing::Test {
  std::shared_ptr<TextQueue> Make(int workerCount) {
    auto queue = std::make_shared<TextQueue>(executer, workerCount);
    queue->WorkerCountChanged.Add([this](int count) { counts.push_back(count); });
    return queue;
  }

  std::vector<int> counts;
  ManualExecuter executer;
};

}  // namespace

TEST_F(FutureQueueTest, OneWorkerTakesItemsOneAfterTheOther) {
  const auto queue = Make(1);
  const auto parent = std::make_shared<Future<int>>();
  const auto a = queue->Enqueue("a", parent), b = queue->Enqueue("b"), broken = queue->Enqueue("broken"), c = queue->Enqueue("c");
  EXPECT_EQ(a->ToString(), "queued a");
  executer.Turn();
  // While an item runs, the chain leads from its future to the operation and on to the parent
  // given to Enqueue.
  EXPECT_EQ(a->Parent(), queue->operations[0]);
  EXPECT_EQ(queue->operations[0]->Parent(), parent);
  b->Cancel();
  queue->operations[0]->SetResult(1);
  EXPECT_EQ(a->Result(), 1);
  EXPECT_EQ(a->Parent(), nullptr) << "whoever holds the item must not hold what was read for it";
  // Finishing a frees the worker, but the next item is not taken before the executer's next turn.
  EXPECT_THAT(queue->started, ElementsAre("a"));
  for (int i = 0; i < 3; ++i) executer.Turn();  // the canceled and the broken item cost a turn each
  EXPECT_TRUE(broken->IsFaulted());
  EXPECT_THAT(queue->started, ElementsAre("a", "c"));
  // This operation belongs to c, because b was canceled before its start and the broken item made
  // none.
  queue->operations[1]->SetException(std::make_exception_ptr(std::runtime_error("lost")));
  EXPECT_TRUE(c->IsFaulted());
  // One more turn lets the worker find the queue empty and leave, which brings the count back to
  // 0.
  executer.Turn();
  EXPECT_THAT(counts, ElementsAre(1, 0));
}

TEST_F(FutureQueueTest, WorkersStartWhileMoreItemsWait) {
  const auto queue = Make(2);
  queue->Enqueue("a");
  executer.Turn();
  queue->Enqueue("b");
  // A single waiting item does not bring a second worker. With c there are two waiting, so another
  // worker starts and takes b.
  EXPECT_EQ(executer.Turn(), 0u);
  queue->Enqueue("c");
  executer.Turn();
  EXPECT_THAT(queue->started, ElementsAre("a", "b"));
  EXPECT_THAT(counts, ElementsAre(1, 2));
  queue->Dispose();
}

TEST_F(FutureQueueTest, WhateverIsDroppedIsCanceled) {
  const auto parent = std::make_shared<Future<int>>();
  auto queue = Make(1);
  auto running = queue->Enqueue("running", parent), waiting = queue->Enqueue("waiting");
  executer.Turn();
  // A reset cancels what waits and spares what runs; Dispose ends both, and the parent of the
  // running item too.
  queue->ResetQueue();
  EXPECT_TRUE(waiting->IsCanceled() && !running->IsCompleted());
  waiting = queue->Enqueue("waiting");
  queue->Dispose();
  EXPECT_TRUE(waiting->IsCanceled() && running->IsCanceled() && parent->IsCanceled());
  EXPECT_THROW(queue->Enqueue("late"), InvalidOperationException);

  queue = Make(1);
  waiting = queue->Enqueue("waiting");
  // The work is thrown away before its first turn, so no worker will ever come for the item; it
  // must be canceled and the count return to 0.
  executer.Drop();
  EXPECT_TRUE(waiting->IsCanceled());
  // The list also holds the counts of the first queue, so just the last one is compared.
  EXPECT_EQ(counts.back(), 0);
}
