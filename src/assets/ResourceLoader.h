#pragma once

#include "assets/RsTypes.h"
#include "engine/Routine.h"
#include "engine/Vector.h"
#include "framework/NameList.h"
#include "framework/Object.h"

#include <functional>
#include <memory>
#include <vector>

namespace Orvane {

class RsObject;
class Task;

/// The usual way to load: requests wait in line by priority, a few load at a time, and a screen asks whether its own are
/// done. An exiting task's requests leave the line.
class ResourceLoader final : public Object {
 public:
  DECLARE_CLASS()
  using RsType = Orvane::RsType;

  static constexpr int32_t LOAD_PRIORITY_DEFAULT = 0;

  enum class ProgressMode : int32_t { Auto, Manual };

  struct RsInfo {
    RsType type = RsType::None;
    std::string fileName;
    engine::Ref<Task> owner;
    int32_t priority = LOAD_PRIORITY_DEFAULT;
  };

  static ResourceLoader* GetInstance() { return &Single<ResourceLoader>("ResourceLoader"); }

  // For each kind K: LoadRsK and UnloadRsK. An unload finds a waiting request only by the priority that it was made with.
#define RESOURCE_KIND(K)                                                                                                \
  void LoadRs##K(const NameList& fileNames, Task* owner = nullptr, int32_t priority = LOAD_PRIORITY_DEFAULT) {          \
    AddRsInfo(RsType::K, fileNames, owner, priority);                                                                   \
  }                                                                                                                     \
  void UnloadRs##K(const NameList& fileNames, Task* owner = nullptr, int32_t priority = LOAD_PRIORITY_DEFAULT) {        \
    RemoveRsInfo(RsType::K, fileNames, owner, priority, true);                                                          \
  }

  RESOURCE_KIND(Prefab)
  RESOURCE_KIND(Binary)
  RESOURCE_KIND(Sound)
  RESOURCE_KIND(Text)
  RESOURCE_KIND(Sheet)
  RESOURCE_KIND(Texture)
  RESOURCE_KIND(ExternalTexture)
  RESOURCE_KIND(Animation)
  RESOURCE_KIND(SpriteCollection)
  RESOURCE_KIND(Material)
  RESOURCE_KIND(AnimationController)
  RESOURCE_KIND(TimelineClip)
  RESOURCE_KIND(DependencyData)
  RESOURCE_KIND(AssetList)
#undef RESOURCE_KIND

  void AddRsInfo(RsType rsType, const NameList& fileNames, Task* owner = nullptr, int32_t priority = LOAD_PRIORITY_DEFAULT);
  /// What has loaded already stays, unless it is unloaded as well.
  void RemoveRsInfo(RsType rsType, const NameList& fileNames, Task* owner = nullptr, int32_t priority = LOAD_PRIORITY_DEFAULT,
                    bool unloaded = false);
  void RemoveTaskOwned(Task* owner);
  /// From the next tick on in which nothing loads.
  void SetNumParallelLoadingFiles(int32_t numParallelLoadingFiles);

  /// Without an owner: whether anything loads at all.
  bool IsLoading(const Task* owner = nullptr) const;
  bool IsQueueFreeAll() const;
  int32_t GetQueueIndexOfFree() const;
  int32_t SearchNumResourcesOfNotLoaded(const Task* owner = nullptr) const;

  // A display of the progress, for whoever wants to show one. It opens after a while, and stays a little longer.
  using ProgressCallback = std::function<void(int32_t progressType)>;
  using ProgressOpenCallback = ProgressCallback;
  using ProgressCloseCallback = ProgressCallback;
  using ProgressShowCallback = ProgressCallback;
  using ProgressHideCallback = ProgressCallback;
  using ProgressUpdateCallback = std::function<void(int32_t progressType, int32_t progress)>;
  using ProgressPositionSetCallback = std::function<void(int32_t progressType, const engine::Vector3& position)>;
  void SetEvent(ProgressOpenCallback onProgressOpen, ProgressUpdateCallback onProgressUpdate,
                ProgressCloseCallback onProgressClose, ProgressShowCallback onProgressShow,
                ProgressHideCallback onProgressHide, ProgressPositionSetCallback onProgressPositionSet);
  void SetProgressMode(ProgressMode progressMode);
  ProgressMode GetProgressMode() const { return f_progressMode; }
  void SetProgressType(int32_t progressType) { f_progressType = progressType; }
  int32_t GetProgressType() const { return f_progressType; }
  void OpenProgress();
  void CloseProgress();
  bool IsProgressOpened() const { return f_displayedTime >= 0; }
  void ShowProgress() { SetProgressShown(true); }
  void HideProgress() { SetProgressShown(false); }
  bool IsShownProgress() const { return f_progressShowed; }
  void SetPositionOfProgress(const engine::Vector3& position);
  const engine::Vector3& GetPositionOfProgress() const { return f_progressPosition; }

  void OnAwake() override;
  void HandleTick() override;

 private:
  engine::Routine Run();
  /// Takes the next request out of the line and starts it in a slot; false when none is left.
  bool StartNext(std::shared_ptr<RsObject>& slot);
  void FreeSlots();
  void SetProgressShown(bool shown);
  void UpdateProgress();

  ProgressCallback f_onProgressOpen, f_onProgressClose, f_onProgressShow, f_onProgressHide;
  ProgressUpdateCallback f_onProgressUpdate;
  ProgressPositionSetCallback f_onProgressPositionSet;
  std::vector<RsInfo> f_rsInfoList;
  /// The line is being worked off.
  bool f_loaded = false;
  bool f_progressShowed = true;
  engine::Vector3 f_progressPosition;
  bool f_progressOpened = false;
  // Ticks since the display began and since it began to close; -1 for neither.
  int32_t f_displayedTime = -1, f_delayTime = -1;
  ProgressMode f_progressMode = ProgressMode::Auto;
  int32_t f_progressType = -1, f_openProgressType = -1;
  int32_t f_numLoadResources = 0, f_numLoadedResources = 0;
  std::vector<std::shared_ptr<RsObject>> f_rsObjects;
  int32_t f_numParallelLoadingFilesNext = 3;
};

}  // namespace Orvane
