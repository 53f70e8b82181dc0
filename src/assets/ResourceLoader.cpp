/*
 * Puts requests for resources in a line and loads them through the store, a limited number at a
 * time. A tick starts the routine when requests wait and none is running; the routine then frees
 * finished slots and fills them by priority, frame after frame, until line and slots are empty.
 * The same tick drives the progress display with two counters, one towards opening and one towards
 * closing, for which -1 means off. Names that have loaded already skip the line if their owner is
 * alive.
 */
#include "assets/ResourceLoader.h"

#include "assets/AssetBundleLoader.h"
#include "assets/Resource.h"
#include "framework/BuildTime.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"

namespace Orvane {

DEFINE_CLASS(ResourceLoader, Object, "ResourceLoader")

namespace {

// Default settings serve when there is no system config.
SystemConfig::ResourceLoader Config() {
  const SystemConfig* config = Object::systemConfig();
  return config != nullptr ? config->resourceLoader : SystemConfig::ResourceLoader();
}

}  // namespace

void ResourceLoader::OnAwake() {
  SetName("ResourceLoader");
  sceneObject()->AddComponent<AssetBundle::AssetBundleLoader>();
  SetNumParallelLoadingFiles(Config().numParallelLoadingFiles);
  f_rsObjects.resize(static_cast<size_t>(f_numParallelLoadingFilesNext));
  // Takes away only what still waits in the line; what the task holds in the store has a releaser
  // of its own.
  TaskManager::GetInstance()->SetReleaser(TaskManager::Owned::Loads, [](Task* owner) { GetInstance()->RemoveTaskOwned(owner); });
}

// The line

void ResourceLoader::AddRsInfo(RsType rsType, const NameList& fileNames, Task* owner, int32_t priority) {
  owner = TaskManager::OwnerOr(owner);
  Resource* store = Resource::GetInstance();
  for (const std::string_view fileName : fileNames) {
    if (fileName.empty()) continue;
    // A record that still loads is not found here and so goes into the line, where it can be
    // waited for.
    const auto known = store->GetRsObject(fileName);
    if (known == nullptr || owner == nullptr || owner->IsExited()) {
      // A new request wipes out the old failure, so that HasFailed speaks of this attempt.
      store->ForgetFailure(fileName);
      f_rsInfoList.push_back({rsType, std::string(fileName), owner, priority});
      continue;
    }
    Resource::Attach(*known, owner);
    for (const std::string& name : known->GetDependencyFileNames())
      if (const auto dependency = store->GetRsObject(name)) Resource::Attach(*dependency, owner);
  }
}

void ResourceLoader::RemoveRsInfo(RsType rsType, const NameList& fileNames, Task* owner, int32_t priority, bool unloaded) {
  owner = TaskManager::OwnerOr(owner);
  for (const std::string_view fileName : fileNames) {
    // Searches from the back, so that of equal requests the latest goes, and one for each name.
    // Type, owner, priority and name all have to match.
    const auto found = std::find_if(f_rsInfoList.rbegin(), f_rsInfoList.rend(), [&](const RsInfo& info) {
      return info.type == rsType && info.owner == owner && info.priority == priority && info.fileName == fileName;
    });
    // The base of a reverse iterator lies one element further on; stepping once before converting
    // hits the element found.
    if (found != f_rsInfoList.rend()) f_rsInfoList.erase(std::next(found).base());
    // Done whether or not the request still waited, since it may have moved on to the store.
    if (unloaded) Resource::GetInstance()->UnloadRsObject(fileName, owner);
  }
}

void ResourceLoader::RemoveTaskOwned(Task* owner) {
  owner = TaskManager::OwnerOr(owner);
  // These requests will never fill a slot, so the total behind the percentage shrinks with them.
  f_numLoadResources -=
      static_cast<int32_t>(std::erase_if(f_rsInfoList, [&](const RsInfo& info) { return info.owner == owner; }));
}

void ResourceLoader::SetNumParallelLoadingFiles(int32_t numParallelLoadingFiles) {
  // At least one, for without a slot the routine would never empty the line and never end. The
  // number takes effect in a tick that finds no routine running.
  f_numParallelLoadingFilesNext = std::max(numParallelLoadingFiles, 1);
}

/// Whoever waits builds out of what has loaded, so that everybody waits on once a frame has built enough.
bool ResourceLoader::IsLoading(const Task* owner) const {
  return SearchNumResourcesOfNotLoaded(owner) > 0 || !BuildTime::IsLeft();
}

// A null owner counts everybody's. A load that has finished counts until FreeSlots clears its
// slot.
int32_t ResourceLoader::SearchNumResourcesOfNotLoaded(const Task* owner) const {
  const auto waiting = std::ranges::count_if(f_rsInfoList,
                                     [&](const RsInfo& info) { return owner == nullptr || info.owner == owner; });
  const auto loading = std::ranges::count_if(f_rsObjects, [&](const auto& slot) {
    return slot != nullptr && (owner == nullptr || slot->ExistsOwner(owner));
  });
  return static_cast<int32_t>(waiting + loading);
}

bool ResourceLoader::IsQueueFreeAll() const {
  return std::ranges::all_of(f_rsObjects, [](const auto& slot) { return slot == nullptr; });
}

int32_t ResourceLoader::GetQueueIndexOfFree() const {
  const auto free = std::ranges::find(f_rsObjects, nullptr);
  return free != f_rsObjects.end() ? static_cast<int32_t>(free - f_rsObjects.begin()) : -1;
}

// Loading

void ResourceLoader::HandleTick() {
  // Set for as long as Run is at work. It keeps a second routine from starting, and the slots from
  // being resized while loads are in them.
  if (!f_loaded) {
    f_rsObjects.resize(static_cast<size_t>(f_numParallelLoadingFilesNext));
    const bool automatic = f_progressMode == ProgressMode::Auto;
    if (!f_rsInfoList.empty()) {
      StartRoutine(Run());
      if (automatic) {
        // New requests call off a pending close, and a count towards opening that is already
        // running goes on.
        f_delayTime = -1;
        if (f_displayedTime == -1) {
          f_progressOpened = true;
          f_displayedTime = 0;
        }
      }
    } else if (automatic && f_progressOpened) {
      f_displayedTime = -1;
      // Starts the count towards closing once. With a progressDelayHideTime of 3, three calls of
      // UpdateProgress raise it from 0 to 3, and the fourth closes.
      if (f_delayTime == -1) {
        f_progressOpened = false;
        f_delayTime = 0;
      }
    }
  }
  UpdateProgress();
}

void ResourceLoader::FreeSlots() {
  for (auto& slot : f_rsObjects) {
    if (slot == nullptr || slot->IsLoading()) continue;
    slot = nullptr;
    // Failed loads count too, as they no longer load either.
    ++f_numLoadedResources;
  }
}

engine::Routine ResourceLoader::Run() {
  f_numLoadResources = static_cast<int32_t>(f_rsInfoList.size());
  f_numLoadedResources = 0;
  f_loaded = true;
  for (;;) {
    // Freed before filling, so that a slot can be used again in the same frame.
    FreeSlots();
    // Stops for this frame when the build time is used up or the line has nothing to start.
    // Requests that are left keep the routine alive for the next frame.
    for (auto& slot : f_rsObjects)
      if (slot == nullptr && (!BuildTime::IsLeft() || !StartNext(slot))) break;
    if (f_rsInfoList.empty() && IsQueueFreeAll()) break;
    co_yield engine::Wait::Frame();
  }
  f_loaded = false;
}

// Passes over requests until one fills the slot, and answers false once the line is empty. A
// request made without an owner is still loaded; one whose owner has gone is discarded.
bool ResourceLoader::StartNext(std::shared_ptr<RsObject>& slot) {
  Resource* store = Resource::GetInstance();
  while (!f_rsInfoList.empty()) {
    // The highest priority, and of equal ones the first that came.
    const auto next = std::ranges::max_element(f_rsInfoList,
                                       [](const RsInfo& a, const RsInfo& b) { return a.priority < b.priority; });
    // Moved out before the erase, which makes `next` invalid.
    const RsInfo info = std::move(*next);
    f_rsInfoList.erase(next);
    // Whoever has exited since would never let go of it.
    if (info.owner.assigned() && (info.owner == nullptr || info.owner->IsExited())) continue;
    // Looked up before the load is started, since that lists the name and every request would then
    // seem known.
    const auto known = store->GetRsObject(info.fileName, true);
    const RsType type = info.type == RsType::DependencyData ? Resource::ConvertFileNameToRsType(info.fileName) : info.type;
    // Called for known records too, because this is how the new owner gets attached.
    const auto rsObject = store->LoadRsObjectAsync(Resource::MakeRsObject(type), info.fileName, {info.owner});
    // No slot for what is there, nor a second one. What loads for others, and not through here, is waited for as well.
    if (known != nullptr && (!known->IsLoading() || std::ranges::find(f_rsObjects, known) != f_rsObjects.end())) continue;
    // Null if the load has failed already; the slot then simply stays free.
    slot = rsObject;
    return true;
  }
  return false;
}

// Progress

void ResourceLoader::UpdateProgress() {
  const SystemConfig::ResourceLoader config = Config();
  if (f_displayedTime >= 0) {
    // Equality makes it open once. With a progressDisplayedTime of 30, the counts 0 to 29 show
    // nothing, 30 opens, and from 31 on the percentage is reported. The type is remembered, so
    // that updates and closing reach the display that was opened even if the current type changes.
    if (f_displayedTime == config.progressDisplayedTime && f_onProgressOpen) {
      f_onProgressOpen(f_progressType);
      f_openProgressType = f_progressType;
    } else if (f_displayedTime > config.progressDisplayedTime && f_onProgressUpdate) {
      // Whole percent, rounded down: 3 of 8 gives 37. An empty total gives 0 instead of dividing
      // by it.
      f_onProgressUpdate(f_openProgressType, f_numLoadResources == 0 ? 0 : f_numLoadedResources * 100 / f_numLoadResources);
    }
    ++f_displayedTime;
  }
  if (f_delayTime < 0) return;
  if (f_delayTime < config.progressDelayHideTime) {
    ++f_delayTime;
    return;
  }
  if (f_onProgressClose) f_onProgressClose(f_openProgressType);
  f_displayedTime = f_delayTime = -1;
}

// Replaces all six callbacks; one that is empty is skipped when its turn comes.
void ResourceLoader::SetEvent(ProgressOpenCallback onProgressOpen, ProgressUpdateCallback onProgressUpdate,
                              ProgressCloseCallback onProgressClose, ProgressShowCallback onProgressShow,
                              ProgressHideCallback onProgressHide, ProgressPositionSetCallback onProgressPositionSet) {
  f_onProgressOpen = std::move(onProgressOpen);
  f_onProgressUpdate = std::move(onProgressUpdate);
  f_onProgressClose = std::move(onProgressClose);
  f_onProgressShow = std::move(onProgressShow);
  f_onProgressHide = std::move(onProgressHide);
  f_onProgressPositionSet = std::move(onProgressPositionSet);
}

void ResourceLoader::SetProgressMode(ProgressMode progressMode) {
  f_progressMode = progressMode;
  // Switching to manual stops both counts without calling the close callback. From then on
  // OpenProgress and CloseProgress set them.
  if (progressMode == ProgressMode::Manual) f_displayedTime = f_delayTime = -1;
}

// Jumps straight to the threshold, so that the next UpdateProgress opens without the usual wait;
// CloseProgress does the same for closing.
void ResourceLoader::OpenProgress() { f_displayedTime = Config().progressDisplayedTime; }
void ResourceLoader::CloseProgress() { f_delayTime = Config().progressDelayHideTime; }

void ResourceLoader::SetProgressShown(bool shown) {
  f_progressShowed = shown;
  // Takes effect at once and leaves the counters alone.
  if (const ProgressCallback& callback = shown ? f_onProgressShow : f_onProgressHide) callback(f_progressType);
}

void ResourceLoader::SetPositionOfProgress(const engine::Vector3& position) {
  f_progressPosition = position;
  if (f_onProgressPositionSet) f_onProgressPositionSet(f_progressType, position);
}

}  // namespace Orvane
