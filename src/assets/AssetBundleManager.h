#pragma once

#include "assets/AssetChecker.h"
#include "partner/AssetBackend.h"

#include <mutex>

namespace Orvane {

using AssetListReply = KvSystem::AssetBackend::AssetListReply;

/// Fetches the asset list ahead of time: at most once in ten minutes, without icon or dialog.
class AssetListAsyncConnector : public Task {
 public:
  static constexpr int64_t SERVER_CONNECT_INTERVAL_TIME = 600;  ///< seconds
  static constexpr int32_t MAX_TRIES = 4;

  void UpdateByAsyncServerConnection();
  /// Null before a list has arrived.
  const AssetListReply* GetResult() const { return f_result ? &*f_result : nullptr; }
  void OnUpdate() override;

 private:
  void UpdateAssetListGet();
  void OnConnectEndedAssetListGet(bool success);

  int64_t f_serverConnectTime = 0;
  int32_t f_tries = 0;
  KvSystem::IFuture<AssetListReply> f_request;
  std::optional<AssetListReply> f_result;
};

/// Knows which downloadable files the game needs and which of them are missing or damaged here.
class AssetBundleManager : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0;
  static constexpr int32_t PHASE_ASSET_LIST_UPDATE = 1;
  static constexpr int32_t PHASE_ASSET_CHECK = 2;
  static constexpr int32_t PHASE_ASSET_DELETE = 3;
  static constexpr int32_t PHASE_ASSET_MOVE = 4;
  static constexpr int32_t PHASE_ASSET_DELETE_ALL = 5;

  /// The stage last entered; it stays when the manager is done.
  enum class Status : int32_t { None, AssetListUpdate, AssetMove, AssetCheck };
  using ProcessCallback = std::function<void(bool success)>;

  void OnAwake() override;
  void OnUpdate() override;

  /// Fetches the list, or takes the one that was fetched ahead, and checks the files of a revision not checked yet.
  void AssetListUpdate(bool usedAsyncConnect);
  void AssetListUpdateAsync() { f_asyncConnector->UpdateByAsyncServerConnection(); }
  /// Deletes the files that the list does not name.
  void AssetFileDelete() { SetPhase(PHASE_ASSET_DELETE); }
  void AssetBundleDeleteAll(ProcessCallback onAssetBundleDeletedCallback);

  bool IsUpdating() const { return GetPhase() != PHASE_IDLE; }
  bool IsDeleting() const { return GetPhase() == PHASE_ASSET_DELETE && IsJobRunning(); }
  Status GetStatus() const { return f_status; }
  /// Percent.
  float GetMoveProgress() const { return f_mover ? f_mover->GetProgress() : 0; }
  float GetCheckProgress() const { return f_checker ? f_checker->GetProgress() : 0; }
  int32_t GetMaxOfMoveFiles() const { return f_mover ? f_mover->GetMaxOfFiles() : 0; }
  int32_t GetNumOfMoveFiles() const { return f_mover ? f_mover->GetNumOfFiles() : 0; }
  int32_t GetMaxOfCheckFiles() const { return f_checker ? f_checker->GetMaxOfFiles() : 0; }
  int32_t GetNumOfCheckFiles() const { return f_checker ? f_checker->GetNumOfFiles() : 0; }
  int32_t GetNumOfRemoveFiles() const { return static_cast<int32_t>(f_files->removeList.size()); }

  int32_t GetMaxOfUpdateFiles(const std::vector<AssetGroup>& groups) const;
  int64_t GetSizeOfUpdateFiles(const std::vector<AssetGroup>& groups) const;
  /// The files to download; `All` keeps those that have been downloaded since.
  const AssetInfoList& GetUpdatedAssetInfoList(AssetGroup group) const;
  AssetInfoList GetUpdatedAssetInfoList(const std::vector<AssetGroup>& groups) const;
  void RemoveUpdatedAssetInfoList(const std::vector<AssetGroup>& groups);
  /// The file has been downloaded.
  void RemoveUpdatedAssetInfo(const std::string& fileName);

  /// Whether the cache holds the file of a resource.
  bool IsFileDownloaded(std::string_view fileName) const;
  bool DeleteAssetFile(const std::string& fileName);
  bool DeleteAssetDirectory();
  bool DeleteAssetAllDirectory() { return DeleteAssetDirectory(); }

  /// The revision whose files were last checked in this run. Empty: the next update checks them all.
  static std::string& assetCheckRevision() { return Files::Get()->checkRevision; }

  std::string baseURL;
  std::string assetRevision;
  int64_t updateTime = 0;  ///< of the list, Unix seconds

 private:
  /// What was found out survives a soft restart, which makes a new manager.
  struct Files {
    std::string checkRevision;
    std::shared_ptr<const AssetInfoList> master = std::make_shared<AssetInfoList>();
    AssetGroupLists missing;
    AssetInfoList missingOfAllGroups;
    std::vector<std::string> removeList;

    static const std::shared_ptr<Files>& Get();
  };

  void UpdateAssetList();
  void AnalyzeAssetList(const AssetListReply& reply);
  void MoveAssets();
  void CheckAssets();
  void DeleteAssets();
  void DeleteAllAssets();
  void StartJob(std::function<bool()> job);
  bool IsJobRunning() const { return f_job && *f_job < 0; }

  const std::shared_ptr<Files> f_files = Files::Get();
  KvSystem::IFuture<AssetListReply> f_request;
  engine::Ref<AssetChecker> f_checker;
  engine::Ref<AssetMover> f_mover;
  engine::Ref<AssetListAsyncConnector> f_asyncConnector;
  Status f_status = Status::None;
  bool f_usedAsyncConnect = false;
  /// A deletion: -1 while it runs, then whether it succeeded.
  std::shared_ptr<std::atomic<int32_t>> f_job;
  ProcessCallback f_onAssetBundleDeletedCallback;
};

}  // namespace Orvane
