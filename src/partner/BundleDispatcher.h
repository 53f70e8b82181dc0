#pragma once
#include <cstdint>
#include <span>

/// The dispatcher of native plug-ins, as the phone's library of that name exports it. This one runs the tasks of
/// a frame on the main thread in the next.
namespace BundleDispatcher {

using PluginMain = int32_t (*)(const void* pluginData, int32_t pluginDataSize);
using Reporter = int32_t (*)(PluginMain pluginMain, const void* resultDataPtr, int32_t dataSize);

void initialized();
int32_t started(Reporter reporter);
int32_t terminated();
/// Takes a copy of the task records. -1, and none taken, when the buffer is damaged.
int32_t dispatch(const uint8_t* jobData, int32_t jobDataSize);
/// Calls the entry function of each task, then hands the results that have come in to the reporter.
void pull_results();
void change_application_running(int32_t suspended);

/// For plug-ins: a result for those who listen to this entry function. From any thread.
void Report(PluginMain pluginMain, std::span<const uint8_t> result);
/// For plug-ins that hear from others: called once a frame, with nothing.
void CallEachFrame(PluginMain pluginEvent);
bool IsSuspended();

}  // namespace BundleDispatcher
