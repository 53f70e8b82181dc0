#pragma once

#include "assets/AssetInfo.h"
#include "engine/OrderedMap.h"
#include "framework/Task.h"

#include <atomic>
#include <memory>

namespace Orvane {

using AssetGroupLists = engine::OrderedMap<AssetGroup, AssetInfoList>;

/// File work beside the game. The job holds all it needs, so that its task may end first.
class AssetFileTask : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0;
  static constexpr int32_t PHASE_RUN = 1;

  bool IsRunning() const { return GetPhase() == PHASE_RUN; }
  /// Percent.
  float GetProgress() const;
  int32_t GetMaxOfFiles() const { return f_job ? static_cast<int32_t>(f_job->files->size()) : 0; }
  int32_t GetNumOfFiles() const { return f_job ? f_job->handled.load() : 0; }

 protected:
  struct Job {
    virtual ~Job() = default;
    std::shared_ptr<const AssetInfoList> files;
    std::atomic<int32_t> handled = 0;
    /// Workers that have not ended yet.
    std::atomic<int32_t> running = 0;
  };
  /// Runs the work on so many workers at once.
  void StartWork(int32_t numWorkers, std::function<void()> work);
  bool IsWorking() const { return f_job && f_job->running > 0; }

  std::shared_ptr<Job> f_job;
};

/// Compares the cache with the asset list: which files are missing or damaged, and which does the list not name?
class AssetChecker : public AssetFileTask {
 public:
  static constexpr AssetGroup Groups[] = {AssetGroup::Necessary, AssetGroup::General, AssetGroup::Expansion,
                                          AssetGroup::Prioritize};

  /// Both results must outlive this task. The first gets a list for each of the groups at once.
  void Run(std::shared_ptr<const AssetInfoList> comparisonAssetInfoList, AssetGroupLists& missingAssetInfoLists,
           std::vector<std::string>& removeFileNameList);
  void OnUpdate() override;

 private:
  static constexpr int32_t NUM_WORKERS = 4;

  struct Check;
  void TakeResults();

  AssetGroupLists* f_missingAssetInfoLists = nullptr;
  std::vector<std::string>* f_removeFileNameList = nullptr;
};

/// Carries what an earlier version kept elsewhere over into the cache, and removes the old folder.
class AssetMover : public AssetFileTask {
 public:
  /// Stays idle when there is nothing to carry over.
  void Run(std::shared_ptr<const AssetInfoList> comparisonAssetInfoList);
  void OnUpdate() override;
};

}  // namespace Orvane
