/*
 * Compares the cache folder with the asset list and carries files over from the old cache folder,
 * both on worker threads while the game goes on. Each task puts its data into a shared job, starts
 * workers on it and looks at the job's count of running workers in OnUpdate. The checker first
 * lists the cache with one worker, then examines the listed files with several, and sorts the
 * outcome into the caller's lists on the updating thread. The mover needs a single pass.
 */
#include "assets/AssetChecker.h"

#include "assets/AssetFile.h"
#include "assets/PublishedPictures.h"
#include "engine/Executor.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "framework/Convert.h"
#include "partner/StoredFiles.h"

#include <cstdio>
#include <unordered_set>

namespace Files = engine::Files;

namespace Orvane {

namespace {

std::string PathInside(std::string_view folder, const AssetInfo& info) {
  return KvSystem::StoredFiles::PathInside(folder, info.fileName);
}

/// The loading screen's pictures lie here, too. They are nobody's orphans, though no list names them.
bool IsPicture(std::string_view name) {
  return name.ends_with(".dat") && (name.starts_with(PublishedPictures::FLYER_TEXTURE_SUB_URL) ||
                                    name.starts_with(PublishedPictures::MANGA_TEXTURE_SUB_URL));
}

void CarryOver(const std::string& from, const std::string& to) {
  Files::CreateFolder(to.substr(0, to.rfind('/')));
  if (std::rename(from.c_str(), to.c_str()) == 0) return;
  // Another disk: the file appears whole there as well.
  if (const auto data = Files::Read(from)) Files::Replace(to, *data);
}

}  // namespace

// 50 of 200 files give 25; without a job or with an empty list it is 0, which also avoids dividing
// by zero.
float AssetFileTask::GetProgress() const {
  return GetMaxOfFiles() < 1 ? 0 : static_cast<float>(GetNumOfFiles()) / static_cast<float>(GetMaxOfFiles()) * 100;
}

void AssetFileTask::StartWork(int32_t numWorkers, std::function<void()> work) {
  // Set in full before the first worker starts. Counting up in the loop could let a quick worker
  // bring it back to zero while others are still to come.
  f_job->running = numWorkers;
  // Each worker shares ownership of the job, so the plain job pointers inside the work stay valid
  // even if the task is gone.
  for (int32_t i = 0; i < numWorkers; ++i)
    engine::World::Current().executor().Run([job = f_job, work] {
      // Whoever waits for the end must see it, whatever happened.
      const std::unique_ptr<Job, void (*)(Job*)> end(job.get(), [](Job* ended) { --ended->running; });
      work();
    });
}

struct AssetChecker::Check : Job {
  enum class State : uint8_t { Missing, Damaged, Sound };

  const std::string root = AssetFile::GetTemporaryCacheDirectoryName(true);
  /// What lies in the cache, relative to its root.
  std::vector<std::string> found;
  std::atomic<size_t> queue = 0;
  /// One for each file of the list, written by whichever worker took it.
  std::vector<State> states;

  void ListFiles() {
    // The root ends in "/", so what remains has the form of the list's file names and can be
    // compared with them.
    for (const std::string& path : Files::List(root)) found.push_back(path.substr(root.size()));
    std::erase_if(found, IsPicture);
  }

  void CheckFiles() {
    // The atomic increment gives each index to exactly one worker, so the states need no lock. A
    // file counts as handled only after its examination.
    for (size_t index; (index = queue++) < files->size(); ++handled) states[index] = Examine((*files)[index]);
  }

  State Examine(const AssetInfo& info) const {
    const std::string path = PathInside(root, info);
    if (!Files::Exists(path)) return State::Missing;
    const auto data = Files::Read(path);
    // A size of zero or less in the list means no size check. A wrong size settles the matter
    // before the digest is computed.
    const bool sound = data && (info.fileSize <= 0 || info.fileSize == static_cast<int64_t>(data->size())) &&
                       Convert::BytesToMD5(*data) == info.hashValue;
    return sound ? State::Sound : State::Damaged;
  }
};

void AssetChecker::Run(std::shared_ptr<const AssetInfoList> comparisonAssetInfoList, AssetGroupLists& missingAssetInfoLists,
                       std::vector<std::string>& removeFileNameList) {
  const auto check = std::make_shared<Check>();
  // Must come before the move below, which leaves the parameter null.
  check->states.resize(comparisonAssetInfoList->size());
  check->files = std::move(comparisonAssetInfoList);
  f_job = check;
  f_missingAssetInfoLists = &missingAssetInfoLists;
  f_removeFileNameList = &removeFileNameList;
  for (AssetGroup group : Groups) missingAssetInfoLists[group];
  SetPhase(PHASE_RUN);
}

void AssetChecker::OnUpdate() {
  if (!IsRunning()) return;
  Check* check = static_cast<Check*>(f_job.get());
  switch (GetPhaseTime()) {
    case 0: StartWork(1, [check] { check->ListFiles(); }); break;
    case 1:
      // Setting the phase time back holds the task here until the listing has ended.
      if (IsWorking()) SetPhaseTime(1);
      break;
    case 2: StartWork(NUM_WORKERS, [check] { check->CheckFiles(); }); break;
    default:
      // The results are touched only when the count is zero; the atomic count also makes the
      // workers' writes visible to this thread.
      if (IsWorking()) return SetPhaseTime(3);
      TakeResults();
      SetPhase(PHASE_IDLE);
  }
}

// Appends to both lists and clears neither. If A is sound, B damaged, C missing and D lies in the
// cache unlisted, B and C go to the missing files and D to the removals.
void AssetChecker::TakeResults() {
  Check& check = static_cast<Check&>(*f_job);
  // A damaged file is replaced by its download and must not be deleted meanwhile.
  std::unordered_set<std::string_view> listed;
  for (size_t i = 0; i < check.files->size(); ++i) {
    const AssetInfo& info = (*check.files)[i];
    if (check.states[i] != Check::State::Sound) (*f_missingAssetInfoLists)[info.group].push_back(info);
    if (check.states[i] != Check::State::Missing) listed.insert(info.fileName);
  }
  for (std::string& name : check.found)
    if (!listed.contains(name)) f_removeFileNameList->push_back(std::move(name));
}

void AssetMover::Run(std::shared_ptr<const AssetInfoList> comparisonAssetInfoList) {
  // An empty list must not start the work, which would delete the old folder without having
  // carried anything over.
  if (comparisonAssetInfoList->empty() || !Files::ExistsFolder(AssetFile::GetOldTemporaryCacheDirectoryName(true))) return;
  f_job = std::make_shared<Job>();
  f_job->files = std::move(comparisonAssetInfoList);
  SetPhase(PHASE_RUN);
}

void AssetMover::OnUpdate() {
  if (!IsRunning()) return;
  if (GetPhaseTime() > 0) {
    if (!IsWorking()) SetPhase(PHASE_IDLE);
    return;
  }
  StartWork(1, [job = f_job.get(), from = AssetFile::GetOldTemporaryCacheDirectoryName(true),
                to = AssetFile::GetTemporaryCacheDirectoryName(true)] {
    for (const AssetInfo& info : *job->files) {
      // A file already in the cache wins over the old one, which then goes with the old folder.
      const std::string old = PathInside(from, info), present = PathInside(to, info);
      // The sheets of an earlier version are of no use.
      if (Files::Exists(old) && !Files::Exists(present) && info.fileName.find(AssetFile::HASH_CODE_EXCELS) == info.fileName.npos)
        CarryOver(old, present);
      // Skipped files count as well, so the progress reaches 100.
      ++job->handled;
    }
    // With everything that was not carried over.
    Files::DeleteFolder(from);
  });
}

}  // namespace Orvane
