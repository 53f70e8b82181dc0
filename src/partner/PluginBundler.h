#pragma once
#include "partner/BundleDispatcher.h"
#include "partner/Bytes.h"
#include "partner/Singleton.h"

/// The road to native plug-ins: the tasks of a frame go out in one call, and the results come back on the main thread.
namespace KvSystem::Native {

using NativeReporterDelegate = BundleDispatcher::Reporter;
/// The entry function of a plug-in. Its address names the plug-in in tasks and results.
using PluginMainDelegate = BundleDispatcher::PluginMain;
/// The data is gone after the call.
using PluginBundlerCallback = std::function<void(std::span<const uint8_t> resultData)>;

/// The task records of one dispatch. Whoever writes or sends them holds `Lock`.
///
/// Buffer: int32 number of tasks, 0, int32 pointer width in bits, 0, then the records.
/// Record: int32 size with header and padding, 0, int64 entry address, the argument, zeros up to a multiple of 16.
class Job {
 public:
  static constexpr int32_t TaskHeaderSize = 16;
  struct TaskPosition {
    int64_t HeaderPosition, ArgPosition;
  };

  std::recursive_mutex Lock;
  int32_t TaskCount = 0;
  Native::BytesWriter BytesWriter;

  void Clear();
  void WriteTask(PluginMainDelegate pluginMain, std::span<const uint8_t> pluginArgData);
  /// The argument is written straight into `BytesWriter` between these two.
  TaskPosition StartTask(PluginMainDelegate pluginMain);
  void EndTask(TaskPosition taskOffset);
  /// Good until the next write.
  std::span<const uint8_t> Finish();

 private:
  void PrepareHeader() {
    if (!f_isCleared) Clear();
  }

  bool f_isCleared = false;
};

class PluginBundler : public Singleton<PluginBundler>, public IDestroyPrepareable {
 public:
  DECLARE_CLASS()

  /// The first callback of a plug-in stays.
  static void RegisterCallback(PluginMainDelegate pluginMain, PluginBundlerCallback callback);
  /// Goes out with the others at the end of the frame. From any thread once there is a bundler.
  static void PushTask(PluginMainDelegate pluginMain, std::span<const uint8_t> pluginArgData);
  /// Goes out at once. Not from two threads at the same time.
  static void ImmediateDispatch(PluginMainDelegate pluginMain, std::span<const uint8_t> pluginArgData);
  /// The caller holds the lock of `Job` until it has ended the task.
  static Native::Job::TaskPosition StartTask(PluginMainDelegate pluginMain);
  /// What the dispatcher calls with each result, from any thread.
  static int32_t NativeReporterFunction(PluginMainDelegate pluginMain, const void* resultDataPtr, int32_t dataSize);

  int32_t PrepareDestroyPriority() const override { return 100; }
  bool IsIgnoredReBootDestroy() const override { return true; }
  std::shared_ptr<IWaitObject<>> PrepareDestroy(bool isReboot) override;

  void HandleAwake() override;
  void HandleFrame() override;
  void HandleLate() override;
  void HandlePause(bool paused) override;
  void HandleDestroy() override;

  Native::Job Job, ImmidiateJob;

 private:
  std::map<PluginMainDelegate, PluginBundlerCallback> f_callbackDictionary;
};

/// The dispatcher's entry points, which exist on phones only, and those who wait for its start.
class PluginBundlerDefinition {
 public:
  static int32_t Started(NativeReporterDelegate func);
  static int32_t Terminated();
  static int32_t Dispatch(std::span<const uint8_t> jobData);
  static void PullResults();
  static void ChangeApplicationRunning(bool inSuspend);
  /// Called once: at the start, or at once when that has been.
  static void RegisterStartedCallback(std::function<void()> callback);
  static void FireStartedCallbacks();
  static bool IsStarted();
  static bool Loaded();
};

/// For plug-ins whose dispatcher the bundler drives already.
struct DummyPluginBundlerDefinition {
  static int32_t Started(NativeReporterDelegate) { return 0; }
  static int32_t Terminated() { return 0; }
  static int32_t Dispatch(std::span<const uint8_t>) { return 0; }
  static void PullResults() {}
  static void ChangeApplicationRunning(bool) {}
};

}  // namespace KvSystem::Native
