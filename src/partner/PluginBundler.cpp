/*
 * Collects tasks for native plug-ins in a byte buffer and brings their results back to registered
 * callbacks. PushTask appends records to a shared job under its lock, and HandleLate sends that
 * job and clears it, while ImmediateDispatch sends a second job at once. Results come in through
 * NativeReporterFunction, which copies them into a locked queue that HandleFrame empties.
 * Dispatching and pulling reach the native dispatcher on Android and iOS only; elsewhere they do
 * nothing.
 */
#include "partner/PluginBundler.h"

#include "engine/Device.h"
#include "partner/Unhandled.h"

#include <mutex>

namespace KvSystem::Native {

void Job::Clear() {
  BytesWriter.Clear();
  // Four int32 fields make 16 bytes, so the records behind them start at a multiple of 16. The
  // first is a placeholder for the task count, which Finish() fills in.
  for (const int32_t field : {0, 0, static_cast<int32_t>(sizeof(void*) * 8), 0}) BytesWriter.Write(field);
  TaskCount = 0;
  f_isCleared = true;
}

void Job::WriteTask(PluginMainDelegate pluginMain, std::span<const uint8_t> pluginArgData) {
  const auto position = StartTask(pluginMain);
  BytesWriter.Write(pluginArgData);
  EndTask(position);
}

Job::TaskPosition Job::StartTask(PluginMainDelegate pluginMain) {
  // The first write to a fresh job has to lay down the buffer header before any record.
  PrepareHeader();
  const int64_t start = BytesWriter.BufferLength();
  // Eight zero bytes hold the place of the size, which EndTask fills in, and of the zero field
  // after it. With the address they make up TaskHeaderSize.
  BytesWriter.Write(int64_t{0});
  BytesWriter.Write(static_cast<int64_t>(reinterpret_cast<uintptr_t>(pluginMain)));
  return {start, BytesWriter.BufferLength()};
}

void Job::EndTask(TaskPosition taskOffset) {
  const auto length = static_cast<int32_t>(BytesWriter.BufferLength() - taskOffset.ArgPosition);
  // An argument of 20 bytes gets 12 bytes of padding, and the record's size becomes 16 + 20 + 12 =
  // 48. The outer remainder turns 16 into 0 when the length is a multiple of 16 already.
  const int32_t padding = (16 - length % 16) % 16;
  BytesWriter.Prep(padding);
  // Seek answers with the position it leaves, which is needed to go back to the end once the size
  // is written.
  const int64_t end = BytesWriter.Seek(taskOffset.HeaderPosition, SeekOrigin::Begin);
  BytesWriter.Write(TaskHeaderSize + length + padding);
  BytesWriter.Seek(end, SeekOrigin::Begin);
  ++TaskCount;
}

std::span<const uint8_t> Job::Finish() {
  PrepareHeader();
  const int64_t end = BytesWriter.Seek(0, SeekOrigin::Begin);
  BytesWriter.Write(TaskCount);
  BytesWriter.Seek(end, SeekOrigin::Begin);
  // The span is cut at the write position, because the buffer behind it may be longer than what
  // was written.
  return std::span(BytesWriter.GetBuffer()).first(end);
}

namespace {

struct TaskResult {
  PluginMainDelegate CallbackDictionaryKey;
  ArraySegment ResultData;
};

/// Results come from any thread, whatever the bundler does meanwhile. A callback may report again: the lock lets it.
struct {
  std::recursive_mutex resultLock;
  std::deque<TaskResult> taskResultQueue;
  BytesPool bytesPool;
} reported;

void DropResults() {
  std::lock_guard lock(reported.resultLock);
  reported.taskResultQueue.clear();
}

}  // namespace

// Its frame hooks come last, so that the tasks of all others go out in the frame that wrote them.
DEFINE_CLASS_ORDERED(PluginBundler, GameBehaviour, "PluginBundler", 1'000'000)

void PluginBundler::HandleAwake() {
  Singleton::HandleAwake();
  PluginBundlerDefinition::Started(NativeReporterFunction);
}

void PluginBundler::HandleDestroy() {
  Singleton::HandleDestroy();
  // The queue is global and outlives the bundler, so results left in it would reach the callbacks
  // of the next one.
  DropResults();
}

void PluginBundler::RegisterCallback(PluginMainDelegate pluginMain, PluginBundlerCallback callback) {
  Instance().f_callbackDictionary.emplace(pluginMain, std::move(callback));
}

void PluginBundler::PushTask(PluginMainDelegate pluginMain, std::span<const uint8_t> pluginArgData) {
  auto& job = Instance().Job;
  // Held for the whole record, so that no other thread writes between its header and its argument.
  std::lock_guard lock(job.Lock);
  job.WriteTask(pluginMain, pluginArgData);
}

void PluginBundler::ImmediateDispatch(PluginMainDelegate pluginMain, std::span<const uint8_t> pluginArgData) {
  auto& job = Instance().ImmidiateJob;
  // The buffer still holds the task of the previous call, which would go out again.
  job.Clear();
  job.WriteTask(pluginMain, pluginArgData);
  PluginBundlerDefinition::Dispatch(job.Finish());
}

Job::TaskPosition PluginBundler::StartTask(PluginMainDelegate pluginMain) { return Instance().Job.StartTask(pluginMain); }

int32_t PluginBundler::NativeReporterFunction(PluginMainDelegate pluginMain, const void* resultDataPtr, int32_t dataSize) {
  std::lock_guard lock(reported.resultLock);
  auto segment = reported.bytesPool.Alloc(dataSize);
  // Copied, so the queue does not depend on how long the caller keeps its memory.
  std::copy_n(static_cast<const uint8_t*>(resultDataPtr), dataSize, segment.array.begin());
  reported.taskResultQueue.push_back({pluginMain, std::move(segment)});
  return 0;
}

void PluginBundler::HandleFrame() {
  // Comes before the queue is emptied, so results reported during this call are delivered in the
  // same frame.
  PluginBundlerDefinition::PullResults();
  std::lock_guard lock(reported.resultLock);
  while (!reported.taskResultQueue.empty()) {
    // Taken off the queue before the callback runs, since a callback may report again and change
    // the queue. The loop then handles that result too.
    auto result = std::move(reported.taskResultQueue.front());
    reported.taskResultQueue.pop_front();
    const auto callback = f_callbackDictionary.find(result.CallbackDictionaryKey);
    if (callback != f_callbackDictionary.end()) RunGuarded([&] { callback->second(result.ResultData.bytes()); });
    // The memory goes back only after the callback has read it; a result without a callback is
    // dropped here.
    reported.bytesPool.Free(std::move(result.ResultData));
  }
}

void PluginBundler::HandleLate() {
  std::lock_guard lock(Job.Lock);
  if (Job.TaskCount == 0) return;
  PluginBundlerDefinition::Dispatch(Job.Finish());
  // Sending and clearing share one lock, so a task pushed meanwhile waits for the next frame and
  // is not wiped.
  Job.Clear();
}

void PluginBundler::HandlePause(bool paused) { PluginBundlerDefinition::ChangeApplicationRunning(paused); }

std::shared_ptr<IWaitObject<>> PluginBundler::PrepareDestroy(bool isReboot) {
  // On a reboot the dispatcher keeps running and queued results stay.
  if (!isReboot) {
    PluginBundlerDefinition::Terminated();
    DropResults();
  }
  auto request = std::make_shared<PrepareDestroyRequest>();
  request->Finalized(nullptr);
  return request;
}

namespace {

struct DispatcherState {
  // Unlike the calls below, this one does not depend on IsPhone().
  DispatcherState() { BundleDispatcher::initialized(); }
  bool loaded = true, isStarted = false, isTerminated = false;
  Event<> startedCallbacks;
};
DispatcherState& State() { return engine::World::Current().State<DispatcherState>(); }

bool IsPhone() {
  const auto& platform = engine::Device::Current().platform;
  return platform == "Android" || platform == "iOS";
}

}  // namespace

int32_t PluginBundlerDefinition::Started(NativeReporterDelegate func) {
  // A repeated start does nothing. The flag is set before the callbacks run, so a callback that
  // registers another finds the start already made.
  if (std::exchange(State().isStarted, true)) return 0;
  const int32_t result = IsPhone() ? BundleDispatcher::started(func) : 0;
  FireStartedCallbacks();
  return result;
}

int32_t PluginBundlerDefinition::Terminated() {
  if (std::exchange(State().isTerminated, true)) {
    engine::World::Current().reportError("BundleDispatcher has already terminated");
    return 0;
  }
  return IsPhone() ? BundleDispatcher::terminated() : 0;
}

int32_t PluginBundlerDefinition::Dispatch(std::span<const uint8_t> jobData) {
  return IsPhone() ? BundleDispatcher::dispatch(jobData.data(), static_cast<int32_t>(jobData.size())) : 0;
}

void PluginBundlerDefinition::PullResults() {
  if (IsPhone()) BundleDispatcher::pull_results();
}

void PluginBundlerDefinition::ChangeApplicationRunning(bool inSuspend) {
  if (IsPhone()) BundleDispatcher::change_application_running(inSuspend);
}

void PluginBundlerDefinition::RegisterStartedCallback(std::function<void()> callback) {
  State().startedCallbacks.Add(std::move(callback));
  if (State().isStarted) FireStartedCallbacks();
}

void PluginBundlerDefinition::FireStartedCallbacks() { State().startedCallbacks.RaiseOnce(); }

bool PluginBundlerDefinition::IsStarted() { return State().isStarted; }

bool PluginBundlerDefinition::Loaded() { return State().loaded; }

}  // namespace KvSystem::Native
