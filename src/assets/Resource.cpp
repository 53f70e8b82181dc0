/*
 * Keeps one list of resource records, each with the tasks that hold it, and finds them by the hash
 * of their name. A load first looks for a known record and merely adds the owner to it; otherwise
 * it either loads at once, or lists the new record and watches it frame by frame in a routine.
 * Unloading goes the other way: the owner is taken off the record and off what it depends on, and
 * whatever has no owner left is released and dropped from the list. Names whose background load
 * failed are remembered until somebody asks for them again.
 */
#include "assets/Resource.h"

#include "engine/Numbers.h"
#include "engine/Resources.h"
#include "engine/ShaderWarmup.h"
#include "framework/GameState.h"
#include "framework/HashCode.h"
#include "framework/TaskManager.h"

#include <unordered_set>

namespace Orvane {

DEFINE_CLASS(Resource, Object, "Resource")

namespace {

/// Their order decides for names in which several occur.
constexpr std::pair<std::string_view, Resource::RsType> ROOT_DIRECTORIES[] = {
    {"Dependencies/", RsType::DependencyData},
    {"Excels/", RsType::Binary},
    {"SpritePrefabs/", RsType::Prefab},
    {"Postprocessings/", RsType::Prefab},
    {"Textures/", RsType::Texture},
    {"Spritecollections/", RsType::SpriteCollection},
    {"Binaries/", RsType::Binary},
    {"ModelPrefabs/", RsType::Prefab},
    {"Texts/", RsType::Text},
    {"MenuPrefabs/", RsType::Prefab},
    {"Materials/", RsType::Material},
    {"Mecanims/", RsType::AnimationController},
    {"Sounds/", RsType::Sound},
    {"Timelines/", RsType::TimelineClip},
    {"AssetLists/", RsType::AssetList}};

/// Whoever may hold a resource. Most tasks never do, and each one that ends asks.
struct ResourceOwners {
  // Only a quick answer to whether a search of the records is worthwhile. The pointers serve as
  // keys and are not followed here.
  std::unordered_set<const Task*> tasks;

  static auto& Get() { return ProgramState<ResourceOwners>().tasks; }
};

/// To give back all that a screen was made of takes longer than a frame has time for.
engine::Routine UnloadUnused() {
  // Microseconds for each frame, so 2 ms. `end` is worked out anew in every round of the loop, and
  // the work goes on where a further frame is needed.
  constexpr int64_t SHARE = 2'000;
  const auto now = [] { return engine::World::Current().clock().source().UptimeMicroseconds(); };
  do {
    co_yield engine::Wait::Frame();
  } while (!engine::Resources::Get().UnloadUnused([&now, end = now() + SHARE] { return now() < end; }));
}

// Both entries belong together: UnloadTaskOwned turns away a task that is missing from the set,
// and a record that names such a task as owner would then stay.
void HoldFor(Task* owner, RsObject& rsObject) {
  rsObject.AddOwner(owner);
  ResourceOwners::Get().insert(owner);
}

}  // namespace

void Resource::OnAwake() {
  SetName("Resource");
  // The callback asks for the instance when it runs, and so captures nothing.
  TaskManager::GetInstance()->SetReleaser(TaskManager::Owned::Resources,
                                          [](Task* owner) { GetInstance()->UnloadTaskOwned(owner); });
}

Resource::RsType Resource::ConvertFileNameToRsType(std::string_view fileName) {
  // The folder may stand anywhere in the name, and the case of letters counts.
  // "Dependencies/Textures/a" gives DependencyData, as that entry comes before "Textures/".
  for (const auto& [directory, type] : ROOT_DIRECTORIES)
    if (fileName.find(directory) != std::string_view::npos) return type;
  return RsType::None;
}

// Makes a blank record only: it has no name and is in no list until one of the load methods takes
// it. Prefab and DependencyData both end in the default.
Resource::RsPointer Resource::MakeRsObject(RsType type) {
  switch (type) {
    case RsType::None: return nullptr;
    case RsType::Binary: return std::make_shared<RsBinary>();
    case RsType::Sound: return std::make_shared<RsSound>();
    case RsType::Text: return std::make_shared<RsText>();
    case RsType::Sheet: return std::make_shared<RsSheet>();
    case RsType::Texture: return std::make_shared<RsTexture>();
    case RsType::Animation: return std::make_shared<RsAnimation>();
    case RsType::SpriteCollection: return std::make_shared<RsSpriteCollection>();
    case RsType::Material: return std::make_shared<RsMaterial>();
    case RsType::AnimationController: return std::make_shared<RsAnimationController>();
    case RsType::TimelineClip: return std::make_shared<RsTimelineClip>();
    case RsType::ExternalTexture: return std::make_shared<RsExternalTexture>();
    case RsType::AssetList: return std::make_shared<RsAssetList>();
    // Bundles that others need hold whole objects.
    default: return std::make_shared<RsPrefab>();
  }
}

// Records

Resource::RsPointer Resource::GetRsObject(std::string_view fileName, bool loadingIncluded) const {
  // Names are compared as hashes. The first record that matches decides, so one that still loads
  // ends the search with null unless the caller includes it.
  const uint32_t hash = HashCode::Make(fileName);
  for (const RsPointer& rs : f_rsList)
    if (rs->GetFileNameHashCode() == hash) return loadingIncluded || !rs->IsLoading() ? rs : nullptr;
  return nullptr;
}

// Also withdraws an unload that was requested while the record was loading; otherwise Load would
// throw the record away at its end, although somebody wants it again. This happens for a null
// owner too, which is not entered.
void Resource::Attach(RsObject& rsObject, Task* owner) {
  if (owner != nullptr && !rsObject.ExistsOwner(owner)) HoldFor(owner, rsObject);
  rsObject.DisableUnloadRequest();
}

// Takes the record off the list and does no more. Releasing its content is up to the caller, and
// whoever still has a pointer keeps the record itself alive.
void Resource::Drop(const RsObject* rsObject) {
  std::erase_if(f_rsList, [&](const RsPointer& rs) { return rs.get() == rsObject; });
}

bool Resource::HasFailed(std::string_view fileName) const {
  return std::ranges::find(f_failures, HashCode::Make(fileName)) != f_failures.end();
}
void Resource::ForgetFailure(std::string_view fileName) { std::erase(f_failures, HashCode::Make(fileName)); }

void Resource::ReportMissing(std::string_view fileName, const Task* owner) const {
  engine::World::Current().reportError(engine::FormatText("[Warning] File dose not exist! <{0}> owner({1})", fileName,
                                                          owner != nullptr ? owner->GetName() : std::string("null")));
}

Resource::RsPointer Resource::LoadRsObject(RsPointer rsObject, std::string_view fileName, Task* owner) {
  if (rsObject == nullptr) return nullptr;
  owner = TaskManager::OwnerOr(owner);
  // The record passed in is used only for a name that is not listed yet. Otherwise the listed one
  // gains the owner and is the answer.
  if (const RsPointer known = GetRsObject(fileName, true)) {
    Attach(*known, owner);
    return known;
  }
  rsObject->Init(fileName);
  HoldFor(owner, *rsObject);
  // A record that fails here was never listed, so nothing has to be dropped. HasFailed does not
  // learn of it, as it tells about background loads only.
  if (!rsObject->Load()) {
    ReportMissing(fileName, owner);
    return nullptr;
  }
  f_rsList.push_back(rsObject);
  return rsObject;
}

Resource::RsPointer Resource::LoadRsObjectAsync(RsPointer rsObject, std::string_view fileName, const RsObject::Owners& owners) {
  if (rsObject == nullptr) return nullptr;
  // Shared with the routine, which outlives this call. The answer relies on StartRoutine running
  // Load as far as its first wait, by when the record has been put here.
  const auto first = std::make_shared<RsPointer>();
  StartRoutine(Load(std::move(rsObject), std::string(fileName), owners, first));
  return *first;
}

Resource::RsPointer Resource::LoadRsObjectAsync(RsType type, std::string_view fileName, Task* owner) {
  return LoadRsObjectAsync(MakeRsObject(type), fileName, {TaskManager::OwnerOr(owner)});
}

bool Resource::LoadRsObjects(RsType type, const NameList& fileNames, Task* owner) {
  bool loaded = true;
  // `&=` does not stop at a failure, so the names after it are still loaded. An empty list gives
  // true.
  for (const std::string_view fileName : fileNames) loaded &= LoadRsObject(MakeRsObject(type), fileName, owner) != nullptr;
  return loaded;
}

// The name and the owners are taken by value, because the routine goes on after its caller has
// returned.
engine::Routine Resource::Load(RsPointer rsObject, std::string fileName, RsObject::Owners owners,
                               std::shared_ptr<RsPointer> first) {
  if (const RsPointer known = GetRsObject(fileName, true)) {
    *first = known;
    // Done before the wait, so that the record has its new owners, and no pending unload, by the
    // time its loading ends.
    for (const auto& owner : owners) Attach(*known, owner);
    while (known->IsLoading()) co_yield engine::Wait::Frame();
    // The routine that began this load drops the record and notes the failure; doing it here too
    // would note it twice.
    if (known->IsError()) co_return;
    // Unload takes an owner off the dependencies as well, so an owner who joins later has to be
    // entered there too.
    for (const std::string& name : known->GetDependencyFileNames())
      if (const RsPointer dependency = GetRsObject(name, true))
        for (const auto& owner : owners) Attach(*dependency, owner);
    co_return;
  }
  ForgetFailure(fileName);
  rsObject->Init(fileName);
  for (const auto& owner : owners) HoldFor(owner, *rsObject);
  // Listed before it has loaded: others who want it, its own dependencies among them, find it.
  f_rsList.push_back(rsObject);
  *first = rsObject;
  StartRoutine(rsObject->LoadAsync(f_loadMode));
  while (rsObject->IsLoading()) co_yield engine::Wait::Frame();
  if (rsObject->IsError()) {
    // Dropped first, so that the next request for the name starts a new load instead of finding
    // the failed record.
    Drop(rsObject.get());
    f_failures.push_back(rsObject->GetFileNameHashCode());
    ReportMissing(fileName, owners.empty() ? nullptr : owners.front().get());
    *first = nullptr;
    co_return;
  }
  // Owners that ended meanwhile will never let go.
  rsObject->DropEndedOwners();
  // An unload that was asked for during the load is carried out here, as is that of a record whose
  // owners have all ended. A caller who kept the pointer sees an unloaded record.
  if (rsObject->IsUnloadRequest() || rsObject->GetNumOwners() == 0) {
    rsObject->Unload();
    Drop(rsObject.get());
    *first = nullptr;
  }
}

Resource::RsPointer Resource::LoadDependency(const std::string& fileName, const RsObject& dependent) {
  // A bundle that loads already, and needs the dependent in its turn, would wait for ever.
  const RsPointer known = GetRsObject(fileName, true);
  // Only a record that still loads can be waiting for something. Say A needs B and B needs A: A
  // loads and asks for B, then B asks for A. The walk starts at A, adds B from its names, meets B
  // as the dependent and answers null, so B does not wait for A.
  if (known != nullptr && known->IsLoading()) {
    std::vector<const RsObject*> chain{known.get()};
    // The list grows while it is walked, hence the index: an iterator would not survive push_back.
    // Each record enters once, which ends the walk even when the names form a ring.
    for (size_t i = 0; i < chain.size(); i++) {
      if (chain[i] == &dependent) return nullptr;
      for (const std::string& name : chain[i]->GetDependencyFileNames()) {
        const RsPointer next = GetRsObject(name, true);
        if (next != nullptr && std::ranges::find(chain, next.get()) == chain.end()) chain.push_back(next.get());
      }
    }
  }
  RsType type = ConvertFileNameToRsType(fileName);
  if (type == RsType::None) type = RsType::Prefab;
  // Every owner of the dependent comes to hold the dependency too, which is what Unload later
  // undoes.
  return LoadRsObjectAsync(MakeRsObject(type), fileName, dependent.GetOwners());
}

void Resource::UnloadRsObject(std::string_view fileName, Task* owner) {
  std::vector<const RsObject*> chain;
  Unload(fileName, TaskManager::OwnerOr(owner), chain);
}

void Resource::UnloadRsObjects(const NameList& fileNames, Task* owner) {
  for (const std::string_view fileName : fileNames) UnloadRsObject(fileName, owner);
}

// Takes the owner off the whole tree below the name, even where the record itself stays for
// others. If A needs B and tasks T and U hold both, unloading A for T leaves both to U; unloading
// it for U then releases B first and A after it.
void Resource::Unload(std::string_view fileName, Task* owner, std::vector<const RsObject*>& chain) {
  const RsPointer rsObject = GetRsObject(fileName, true);
  // Bundles that need each other are let go once.
  if (rsObject == nullptr || std::ranges::find(chain, rsObject.get()) != chain.end()) return;
  chain.push_back(rsObject.get());
  rsObject->RemoveOwner(owner);
  // A copy, so that the loop does not depend on the record's own list while the calls below change
  // the store.
  const std::vector<std::string> dependencies = rsObject->GetDependencyFileNames();
  for (const std::string& dependency : dependencies) Unload(dependency, owner, chain);
  if (rsObject->GetNumOwners() > 0) return;
  // When the request is not granted at once, the record stays listed, and Load looks at the
  // request after loading has ended.
  if (rsObject->IsLoading() && !rsObject->EnableUnloadRequest()) return;
  rsObject->Unload();
  Drop(rsObject.get());
}

void Resource::UnloadTaskOwned(Task* owner) {
  owner = TaskManager::OwnerOr(owner);
  // Erasing also answers whether the task ever held anything, and spares the search for those that
  // did not.
  if (ResourceOwners::Get().erase(owner) == 0) return;
  // Collected first, because unloading erases from the list that is searched here. One of them may
  // already be gone as a dependency of an earlier one; its name is then not found and nothing
  // happens.
  std::vector<RsPointer> owned;
  for (const RsPointer& rs : f_rsList)
    if (rs->ExistsOwner(owner)) owned.push_back(rs);
  for (const RsPointer& rs : owned) UnloadRsObject(rs->GetFileName(), owner);
}

bool Resource::ExistsAssetBundleFile(std::string_view fileName) const {
  // Sounds have a check of their own; the folder is looked for anywhere in the name.
  return fileName.find("Sounds/") != std::string_view::npos ? RsSound::ExistsSoundFile(fileName, f_loadMode)
                                                            : RsObject::ExistsAssetBundleFile(fileName, f_loadMode);
}

bool Resource::WarmupAllShaders() { return !ProgramState<engine::ShaderWarmup>().Next(); }

// Returns at once, while the routine frees a share in each of the following frames.
void Resource::UnloadUnusedAssets() { GetInstance()->StartRoutine(UnloadUnused()); }

void Resource::ClearTimeFinishedForLoading() {
  for (const RsPointer& rs : f_rsList) rs->ClearTimeFinishedForLoading();
}

std::string Resource::DumpRsObjectList(bool shownDetail) const {
  const auto list = [](std::string_view title, const std::vector<std::string>& names) {
    std::string text;
    if (!names.empty()) text.append("+<").append(title).append(">\n");
    for (const std::string& name : names) text.append("----").append(name).append("\n");
    return text;
  };
  // A sorted copy leaves the order of the store alone. The stable sort groups the classes and
  // keeps the listed order within each, so a heading is due only where the class changes.
  std::vector<RsPointer> sorted = f_rsList;
  std::ranges::stable_sort(sorted,
                   [](const auto& a, const auto& b) { return a->GetClassName() < b->GetClassName(); });
  std::string text;
  std::string_view lastClass;
  for (const RsPointer& rs : sorted) {
    if (rs->GetClassName() != lastClass) text.append("\n【").append(lastClass = rs->GetClassName()).append("】\n");
    // Times 1000 for milliseconds: 0.25 is shown as 250.
    text.append("[").append(engine::ToText(rs->GetTimeFinishedForLoading() * 1000, "000.00")).append("ms]").append(rs->GetFileName());
    if (!shownDetail) {
      text.append(" (").append(engine::ToText(rs->GetNumOwners())).append(")\n");
      continue;
    }
    std::vector<std::string> owners;
    for (const auto& owner : rs->GetOwners()) owners.push_back(owner ? owner->GetName() : "None");
    text.append("\n").append(list("Owner", owners)).append(list("Dependency", rs->GetDependencyFileNames())).append("\n");
  }
  text.append("\n【Dependency Files】===================\n");
  // The opposite view: for each record from "Dependencies/", the listed records that name it.
  // Every pair is compared, which is bearable for a developer's dump only.
  for (const RsPointer& rs : sorted) {
    if (rs->GetFileName().find("Dependencies/") == std::string::npos) continue;
    text.append("・").append(rs->GetFileName()).append("\n");
    bool needed = false;
    for (const RsPointer& other : sorted) {
      const auto& names = other->GetDependencyFileNames();
      if (std::ranges::find(names, rs->GetFileName()) == names.end()) continue;
      text.append("----").append(other->GetFileName()).append("\n");
      needed = true;
    }
    text.append(needed ? "\n" : "----None\n\n");
  }
  return text;
}

}  // namespace Orvane
