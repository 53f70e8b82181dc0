#pragma once
#include "partner/Executer.h"
#include "partner/Singleton.h"

namespace KvSystem {

/// Runs each piece of work on some worker thread of the engine, in no order.
class ThreadPoolExecuter final : public AssemblySingleton<ThreadPoolExecuter>, public IExecuter {
 public:
  void Post(std::function<void()> action) override;
  void Post(std::function<void()> action, ErrorHandler onError) override;
};

/// Runs work at once on the calling thread.
class ImmidiateExecuter final : public AssemblySingleton<ImmidiateExecuter>, public IExecuter {
 public:
  void Post(std::function<void()> action) override { action(); }
  void Post(std::function<void()> action, ErrorHandler onError) override;
};

}  // namespace KvSystem
