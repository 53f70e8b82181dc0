/*
 * Finds out which asset files the cache lacks compared with the server's list, and deletes cached
 * files. A list update fetches the reply, or takes the one the connector asked for ahead of time,
 * and AnalyzeAssetList decides whether there is anything to compare. If so, the phases run in the
 * order move, check, idle, and the lists in f_files are complete when the check ends. The
 * downloader then strikes out files through RemoveUpdatedAssetInfo as they are saved. Deletions
 * run as jobs on the executor, and their phases poll for the end.
 */
#include "assets/AssetBundleManager.h"

#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "engine/Wrap.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "partner/StoredFiles.h"
#include "ui/Loading.h"

namespace Orvane {

// Ahead of time

void AssetListAsyncConnector::UpdateByAsyncServerConnection() {
  const int64_t now = Work().GetUnixTime();
  // A time of 0 means that nothing has been asked yet or that the last attempt failed, and it lets
  // the call through at once.
  if (f_serverConnectTime != 0 && now - f_serverConnectTime <= SERVER_CONNECT_INTERVAL_TIME) return;
  f_serverConnectTime = now;
  f_tries = 0;
  UpdateAssetListGet();
}

void AssetListAsyncConnector::UpdateAssetListGet() {
  if (f_request) return;
  ++f_tries;
  f_request = KvSystem::AssetBackend::GetInstance().GetAssetList(AssetList::GetFileName(Work().assetVersion));
}

void AssetListAsyncConnector::OnUpdate() {
  if (!f_request || !f_request->IsCompleted()) return;
  // The member has to be empty before the retry below, since UpdateAssetListGet does nothing while
  // a request is set.
  const auto request = std::exchange(f_request, nullptr);
  if (request->IsRanToCompletion()) f_result = request->Result();
  else if (f_tries < MAX_TRIES) return UpdateAssetListGet();
  OnConnectEndedAssetListGet(request->IsRanToCompletion());
}

void AssetListAsyncConnector::OnConnectEndedAssetListGet(bool success) {
  if (success) return;
  // The next call asks at once.
  f_serverConnectTime = 0;
  // A reply from an earlier success is dropped as well, so a later update does not build on it.
  f_result.reset();
}

// The manager

const std::shared_ptr<AssetBundleManager::Files>& AssetBundleManager::Files::Get() {
  // Created on first use and kept in the program state, so whoever calls Get shares the same
  // lists.
  auto& files = ProgramState<std::shared_ptr<Files>>();
  if (!files) files = std::make_shared<Files>();
  return files;
}

void AssetBundleManager::OnAwake() {
  SetName("AssetBundleManager");
  f_asyncConnector = AddTask(MakeTask<AssetListAsyncConnector>(), this);
}

void AssetBundleManager::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_ASSET_LIST_UPDATE: return UpdateAssetList();
    case PHASE_ASSET_CHECK: return CheckAssets();
    case PHASE_ASSET_DELETE: return DeleteAssets();
    case PHASE_ASSET_MOVE: return MoveAssets();
    case PHASE_ASSET_DELETE_ALL: return DeleteAllAssets();
  }
}

void AssetBundleManager::AssetListUpdate(bool usedAsyncConnect) {
  f_usedAsyncConnect = usedAsyncConnect;
  SetPhase(PHASE_ASSET_LIST_UPDATE);
}

void AssetBundleManager::AssetBundleDeleteAll(ProcessCallback onAssetBundleDeletedCallback) {
  f_onAssetBundleDeletedCallback = std::move(onAssetBundleDeletedCallback);
  SetPhase(PHASE_ASSET_DELETE_ALL);
}

void AssetBundleManager::UpdateAssetList() {
  if (GetPhaseTime() == 0) {
    f_status = Status::AssetListUpdate;
    // Without a reply fetched ahead of time, or when the caller did not want one, the list is
    // requested in the foreground and the following ticks wait for it.
    if (const AssetListReply* fetched = f_usedAsyncConnect ? f_asyncConnector->GetResult() : nullptr)
      return AnalyzeAssetList(*fetched);
    using Manner = KvSystem::AssetBackend::Manner;
    f_request =
        KvSystem::AssetBackend::GetInstance().GetAssetList(AssetList::GetFileName(Work().assetVersion), Manner::Foreground);
  } else if (f_request->IsRanToCompletion()) {
    // A failed request is in the hands of its own error handling.
    AnalyzeAssetList(std::exchange(f_request, nullptr)->Result());
  }
}

void AssetBundleManager::AnalyzeAssetList(const AssetListReply& reply) {
  baseURL = reply.BaseUrl;
  assetRevision = reply.AssetVersion;
  const bool hasRevisionRow = !reply.Files.empty() && reply.Files[0].File == "revision";
  if (hasRevisionRow) updateTime = reply.Files[0].LastUpdatedAt;
  // The lists in f_files already belong to this revision, so they are kept as they are.
  if (f_files->checkRevision == assetRevision) return SetPhase(PHASE_IDLE);
  if (Work().assetListSaveData->assetData.downloadAssetRevision == assetRevision) {
    // The lists belong to another revision, if to any. Without the clearing they could pass as
    // checked should that revision come up again.
    f_files->checkRevision.clear();
    return SetPhase(PHASE_IDLE);
  }
  auto master = std::make_shared<AssetInfoList>();
  // The flag serves as the first index: 1 skips the revision row, 0 starts with the first file.
  for (size_t i = hasRevisionRow; i < reply.Files.size(); ++i) {
    const auto& row = reply.Files[i];
    AssetInfo info{row.File, row.HashValue, row.LastUpdatedAt, 0, AssetInfo::GroupOf(row.File)};
    // The size stands before the digest.
    if (const size_t end = row.HashValue.find('_'); end != row.HashValue.npos) {
      info.fileSize = engine::ParseNumber<int64_t>(row.HashValue.substr(0, end)).value_or(0);
      info.hashValue.erase(0, end + 1);
    }
    master->push_back(std::move(info));
  }
  *f_files = {.master = std::move(master)};
  // The assignment above has reset the other members of f_files too. CheckAssets appends to
  // missingOfAllGroups, so old entries would otherwise remain beside the new ones.
  SetPhase(PHASE_ASSET_MOVE);
}

void AssetBundleManager::MoveAssets() {
  if (GetPhaseTime() == 0) {
    f_status = Status::AssetMove;
    f_mover = AddTask(MakeTask<AssetMover>(), this);
    f_mover->Run(f_files->master);
  } else if (!f_mover->IsRunning()) {
    f_mover->Exit();
    f_mover = nullptr;
    SetPhase(PHASE_ASSET_CHECK);
  }
}

void AssetBundleManager::CheckAssets() {
  if (GetPhaseTime() == 0) {
    f_status = Status::AssetCheck;
    f_checker = AddTask(MakeTask<AssetChecker>(), this);
    f_checker->Run(f_files->master, f_files->missing, f_files->removeList);
  } else if (!f_checker->IsRunning()) {
    for (auto& [group, list] : f_files->missing) {
      // Goes by digest, not by name: a file marked unreadable is not offered for download, but the
      // same name with a new digest is.
      std::erase_if(list, [](const AssetInfo& info) { return Work().assetListSaveData->IsUnreadable(info.hashValue); });
      f_files->missingOfAllGroups.insert(f_files->missingOfAllGroups.end(), list.begin(), list.end());
    }
    // Set only when the check has finished. A check that was broken off leaves it empty, and the
    // next list update starts over.
    f_files->checkRevision = assetRevision;
    f_checker->Exit();
    f_checker = nullptr;
    SetPhase(PHASE_IDLE);
  }
}

void AssetBundleManager::StartJob(std::function<bool()> job) {
  // -1 stands until the job stores its result, 0 for false or 1 for true. The job shares ownership
  // of the value, so it can still write after f_job has been replaced or the manager is gone.
  f_job = std::make_shared<std::atomic<int32_t>>(-1);
  engine::World::Current().executor().Run([state = f_job, job = std::move(job)] { *state = job(); });
}

void AssetBundleManager::DeleteAssets() {
  if (GetPhaseTime() == 0)
    StartJob([names = f_files->removeList, root = AssetFile::GetTemporaryCacheDirectoryName(true)] {
      for (const std::string& name : names) engine::Files::Delete(root + name);
      return true;
    });
  else if (!IsJobRunning()) SetPhase(PHASE_IDLE);
}

void AssetBundleManager::DeleteAllAssets() {
  // The icon stays long enough to be seen.
  constexpr int32_t SHOWN_TIME = 16;
  // The icon opens in tick 0 and the job starts in tick 1. A job done by tick 5 still waits for
  // tick 16, and one that takes until tick 40 ends the phase then.
  if (GetPhaseTime() == 0) {
    if (Loading* icon = Work().loading) icon->Open(Loading::Type::Resource, Loading::Size::Large);
  } else if (GetPhaseTime() == 1) {
    StartJob([root = AssetFile::GetTemporaryCacheDirectoryName(true)] {
      return !engine::Files::ExistsFolder(root) || engine::Files::DeleteFolder(root);
    });
  } else if (GetPhaseTime() >= SHOWN_TIME && !IsJobRunning()) {
    if (Loading* icon = Work().loading) icon->Close();
    SetPhase(PHASE_IDLE);
    // The phase is idle and the stored callback is gone before the call, so the callback may start
    // another deletion. It gets true also when there was no folder to delete.
    if (const auto callback = std::exchange(f_onAssetBundleDeletedCallback, nullptr)) callback(*f_job != 0);
  }
}

int32_t AssetBundleManager::GetMaxOfUpdateFiles(const std::vector<AssetGroup>& groups) const {
  size_t count = 0;
  // A group without a list adds nothing, and a group named twice counts twice.
  for (AssetGroup group : groups)
    if (const AssetInfoList* list = f_files->missing.Find(group)) count += list->size();
  return static_cast<int32_t>(count);
}

int64_t AssetBundleManager::GetSizeOfUpdateFiles(const std::vector<AssetGroup>& groups) const {
  int64_t size = 0;
  for (AssetGroup group : groups)
    if (const AssetInfoList* list = f_files->missing.Find(group))
      for (const AssetInfo& info : *list) size = engine::Wrap::Add(size, info.fileSize);
  return size;
}

// Returns a reference into the shared lists, so later removals and list updates show through it.
// The overload for several groups returns a copy.
const AssetInfoList& AssetBundleManager::GetUpdatedAssetInfoList(AssetGroup group) const {
  static const AssetInfoList none;
  if (group == AssetGroup::All) return f_files->missingOfAllGroups;
  const AssetInfoList* list = f_files->missing.Find(group);
  return list ? *list : none;
}

AssetInfoList AssetBundleManager::GetUpdatedAssetInfoList(const std::vector<AssetGroup>& groups) const {
  AssetInfoList files;
  for (AssetGroup group : groups)
    if (const AssetInfoList* list = f_files->missing.Find(group)) files.insert(files.end(), list->begin(), list->end());
  return files;
}

void AssetBundleManager::RemoveUpdatedAssetInfoList(const std::vector<AssetGroup>& groups) {
  for (AssetGroup group : groups)
    if (AssetInfoList* list = f_files->missing.Find(group)) list->clear();
}

void AssetBundleManager::RemoveUpdatedAssetInfo(const std::string& fileName) {
  // The group is derived from the name just as AnalyzeAssetList did, so only that one list is
  // searched. A name that is not in it changes nothing.
  if (AssetInfoList* list = f_files->missing.Find(AssetInfo::GroupOf(fileName)))
    std::erase_if(*list, [&](const AssetInfo& info) { return info.fileName == fileName; });
}

bool AssetBundleManager::IsFileDownloaded(std::string_view fileName) const {
  const bool isSound = fileName.find("Sounds/") != fileName.npos;
  const std::string root = AssetFile::GetTemporaryCacheDirectoryName(true);
  // Files lie in the cache under a hashed name. The extension depends on whether "Sounds/" occurs
  // anywhere in the original name.
  const std::string name =
      AssetFile::MakeHashCodeFileName(fileName) + (isSound ? ".acb" : std::string(AssetFile::ASSET_ENCODE_FILE_EXTENSION));
  if (engine::Files::Exists(root + name)) return true;
  // No separator is added between the parts, so the root and the group directories have to bring
  // their own trailing slash.
  return std::ranges::any_of(AssetFile::GROUP_DIRECTORIES,
                     [&](std::string_view group) { return engine::Files::Exists(root + std::string(group) + name); });
}

bool AssetBundleManager::DeleteAssetFile(const std::string& fileName) {
  engine::Files::Delete(KvSystem::StoredFiles::PathInside(AssetFile::GetTemporaryCacheDirectoryName(true), fileName));
  // True even if there was no such file; the outcome of the deletion is not passed on.
  return true;
}

bool AssetBundleManager::DeleteAssetDirectory() {
  const std::string root = AssetFile::GetTemporaryCacheDirectoryName(true);
  // A missing folder counts as success, as in DeleteAllAssets, but here the deletion runs within
  // the call and the caller waits for it.
  return !engine::Files::ExistsFolder(root) || engine::Files::DeleteFolder(root);
}

}  // namespace Orvane
