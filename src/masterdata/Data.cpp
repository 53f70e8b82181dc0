/*
 * Loads groups of master data tables in the background and keeps them for the whole program.
 * Callers queue requests; OnUpdate works on the front one, fetching its files, starting a DataPass
 * for each group or shop, and waiting until all have ended. TakeOver then moves what was read into
 * the shared tables, links it and keeps the pass, after which the files are released and the
 * request leaves the line. Requests for teams, missions and ranking bosses look into tables of
 * earlier requests, so the common groups have to be in place first.
 */
#include "masterdata/Data.h"

#include <map>

#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/ContentFolder.h"
#include "engine/Executor.h"
#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "framework/GameState.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/DataLoad.h"
#include "screens/startup/Main.h"

namespace Orvane {

using engine::Replace;
using engine::ToText;

DEFINE_CLASS(Data, Object, "Data")

/// A request in the line.
struct Data::LoadQueueInfo {
  static constexpr int32_t GROUP_MAIN = 0, GROUP_SUB = 1, GROUP_NUM = 2;

  /// The files of the first group are loaded. The second is another pass over them.
  std::array<Group, GROUP_NUM> groups{Group::None, Group::None};
  // Moves only forward, from STATUS_BINARY_LOAD to STATUS_BINARY_UNLOAD, by one step at most in an
  // update.
  int32_t loadStatus = STATUS_BINARY_LOAD;
  /// An area; an event; shops; or a ranking, the level of its boss and the boss's team.
  std::vector<int32_t> optionList;
  // Counted up as each pass ends. The tables are taken over once it has reached the number of
  // passes.
  int32_t numLoadedGroups = 0;
  /// Until the new start. Everybody would miss what could not be read, and the player's next save with it.
  bool isGivenUp = false;
  // The task on whose behalf the files are loaded and unloaded. Once it has exited, HasOwner is
  // false and the remaining steps leave the loader alone.
  engine::Ref<Task> ownerTask;
  CallbackMethodLoadEnded callbackMethodLoadEnded;
  std::vector<std::shared_ptr<DataPass>> passes;

  bool HasOwner() const { return ownerTask != nullptr && !ownerTask->IsExited(); }
};

// State of the program rather than of the component. DeleteInstance resets all of it but
// eventTimeList, which a store created later goes on using.
struct Data::Shared {
  engine::Ref<Data> instance;
  std::unique_ptr<DataTables> tables = std::make_unique<DataTables>();
  /// Every load that has ended. Whoever has looked up a record may keep its address.
  std::vector<std::shared_ptr<DataPass>> passes;
  /// The teams of each group that has been read, without a ranking's boss: since records stay, nothing is read twice.
  std::map<Group, OpponentTables> opponents;
  // Gathered by TakeOver from the passes, and emptied when TakePositionFiles hands them out.
  std::vector<std::string> positionFiles;
  std::vector<EventTimeEntity> eventTimeList;
};

const std::array<std::string, 60> Data::TimeTexts = [] {
  std::array<std::string, 60> texts;
  for (int32_t n = 0; n < std::ssize(texts); ++n) texts[n] = ToText(n, "D2");
  return texts;
}();

Data::Data() = default;
Data::~Data() = default;

Data::Shared& Data::shared() { return ProgramState<Shared>(); }
DataTables& Data::tables() { return *shared().tables; }

// The store

Data* Data::CreateInstance() {
  Shared& store = shared();
  if (store.instance == nullptr) {
    store.instance = engine::World::Current().scene().Create("Data")->AddComponent<Data>();
    // Has to follow the assignment, since SetOwner finds the store through GetInstance and does
    // nothing without one. Later calls of CreateInstance leave the owner as it is.
    SetOwner(TaskManager::GetInstance()->GetCurrentTask());
  }
  return store.instance.get();
}

void Data::DeleteInstance() {
  Data* data = GetInstance();
  if (data == nullptr) return;
  // Goes before the rest, because Unload needs the owner and the file names of the request at
  // work.
  if (data->f_loadQueueInfo != nullptr) data->Unload();
  // A pass that still runs owns what it works with, and is dropped when it ends.
  data->f_loadQueueInfoList.clear();
  engine::World::Current().scene().Destroy(data->sceneObject());
  Shared& store = shared();
  store.instance = nullptr;
  store.tables = std::make_unique<DataTables>();
  // The passes kept the addresses of looked-up records good, so none of those may be used after
  // this.
  store.passes.clear();
  store.opponents.clear();
  TableLoad::ForgetRuntimeRecords();
  store.positionFiles.clear();
}

Data* Data::GetInstance() { return shared().instance.get(); }
Task* Data::GetOwner() {
  const Data* data = GetInstance();
  return data != nullptr ? data->f_owner.get() : nullptr;
}
// Does nothing without a store. Requests that are already in the line keep the owner they were
// queued with.
void Data::SetOwner(Task* owner) {
  if (Data* data = GetInstance()) data->f_owner = owner;
}

void Data::OnAwake() { SetName("Data"); }

void Data::SetEventTimeList(std::vector<EventTimeEntity> eventTimeList) {
  shared().eventTimeList = std::move(eventTimeList);
}
std::vector<std::string> Data::TakePositionFiles() { return std::exchange(shared().positionFiles, {}); }

// Requests

void Data::Queue(std::vector<Group> groups, std::vector<int32_t> optionList,
                 CallbackMethodLoadEnded callbackMethodLoadEnded) {
  Data* data = CreateInstance();
  auto info = std::make_shared<LoadQueueInfo>();
  // Takes two groups at most, as there is no room for more. A single group leaves the second at
  // None, which LoadData passes over.
  std::ranges::copy(groups, info->groups.begin());
  info->optionList = std::move(optionList);
  info->ownerTask = data->f_owner;
  info->callbackMethodLoadEnded = std::move(callbackMethodLoadEnded);
  data->f_loadQueueInfoList.push_back(std::move(info));
}

// Also finds the request being worked on, since that one stays at the front of the line until its
// files are unloaded.
bool Data::ExistsLoadQueueInfo(Group group) {
  const Data* data = GetInstance();
  return data != nullptr && std::ranges::any_of(data->f_loadQueueInfoList, [group](const auto& info) {
    return std::ranges::find(info->groups, group) != info->groups.end();
  });
}

// True from the queuing of a request until its unload step. A request that was given up is never
// popped, so this then stays true until the store is deleted.
bool Data::IsLoading() {
  const Data* data = GetInstance();
  return data != nullptr && !data->f_loadQueueInfoList.empty();
}

void Data::LoadGroupOfImportant() { Queue({Group::Important}); }

void Data::LoadGroupOfCommon(CallbackMethodLoadEnded callbackMethodLoadEnded) {
  // Being one request, both groups are taken over in the same update and the callback comes once,
  // after both.
  Queue({Group::Common, Group::Common2}, {}, std::move(callbackMethodLoadEnded));
}

namespace {
DataGroup GroupOfSeries(Define::Series series) {
  using enum Define::Series;
  if (series == Test) return DataGroup::TeamTest;
  // Relies on the order of the enum: Series6 still gives Team10, Series7 already Team20. What lies
  // outside both ranges, apart from Test, gives Team00.
  if (series >= Series4 && series <= Series6) return DataGroup::Team10;
  if (series >= Series7 && series <= Series9) return DataGroup::Team20;
  return DataGroup::Team00;
}

DataGroup GroupOfStages(StageCategory category) {
  switch (category) {
    case StageCategory::Tutorial: return DataGroup::TeamTutorial;
    case StageCategory::Stadium: return DataGroup::TeamMulti;
    case StageCategory::Pickup: return DataGroup::TeamPickup;
    case StageCategory::Ranking: return DataGroup::TeamRanking;
    case StageCategory::RankingBoss: return DataGroup::TeamRankingBoss;
    case StageCategory::DayOfWeek: return DataGroup::TeamDayOfWeek;
    case StageCategory::TrainingGround: return DataGroup::TeamTrainingGround;
    case StageCategory::StrongEnemy: return DataGroup::TeamStrongEnemy;
    case StageCategory::EventNoDifficulty: return DataGroup::TeamEventNoDifficulty;
    default: return DataGroup::Team00;
  }
}
}  // namespace

void Data::LoadGroupOfTeam(StageCategory stageCategory, int32_t areaID) {
  Data* data = CreateInstance();
  Group group = GroupOfStages(stageCategory);
  // The teams are there still. Those of a ranking come back without the boss that has joined them.
  if (stageCategory != StageCategory::Ranking && data->f_lastStageCategory == stageCategory && data->f_lastAreaID == areaID)
    return;
  // A normal stage gets its group from the series of its area, so the area table has to be loaded.
  // For an unknown area nothing is queued.
  if (stageCategory == StageCategory::Normal) {
    const AreaInfo* area = GetAreaInfo(areaID);
    if (area == nullptr) return;
    group = GroupOfSeries(area->series);
  }
  if (ExistsLoadQueueInfo(group)) return;
  // Only a ranking tells which boss it has.
  if (group == Group::TeamRankingBoss) return;
  Queue({group}, {areaID});
  // Remembered only when a request was really queued, so a call that returned early above can be
  // repeated with effect.
  data->f_lastStageCategory = stageCategory;
  data->f_lastAreaID = areaID;
}

// Makes LoadGroupOfTeam forget what it loaded last, so that asking for the same stages again is no
// longer taken as done.
void Data::ResetLoadGroupOfTeamCategoryAndAreaID() {
  Data* data = CreateInstance();
  data->f_lastStageCategory = StageCategory::None;
  data->f_lastAreaID = -1;
}

void Data::LoadGroupOfRankingBossTeam(int32_t rankingID, int32_t bossWonCount) {
  CreateInstance();
  const RankingInfo* ranking = GetRankingInfo(rankingID);
  if (ranking == nullptr || ExistsLoadQueueInfo(Group::TeamRankingBoss)) return;
  // Wins are capped before the one is added: with maxBossLevels at 5, 2 wins give level 3, and 5
  // wins or more give level 6.
  const int32_t bossLevel = engine::Wrap::Add(std::min(bossWonCount, ranking->maxBossLevels), 1);
  // The order matters: MakeFileNames takes the ranking from option 0 and the boss's team from
  // option 2.
  Queue({Group::TeamRankingBoss}, {rankingID, bossLevel, ranking->rivalTeamID});
}

void Data::LoadGroupOfMission(Group group, bool hide, std::span<const int32_t> eventIDList) {
  CreateInstance();
  // Asked once, ahead of the loops. Inside them the first request queued would keep out all the
  // others of the same group.
  if (ExistsLoadQueueInfo(group)) return;
  // Each event becomes a request of its own. A closing time of 0 means that the event has no end,
  // and one that closes this very second still counts.
  for (const EventMissionScheduleInfo* schedule : GetEventMissionScheduleInfoList())
    if (schedule->hide == hide &&
        (schedule->closeUnixTime() == 0 || schedule->closeUnixTime() >= Work().GetUnixTime()))
      Queue({group}, {schedule->eventID});
  // The caller's events are queued without a look at their schedule.
  for (int32_t eventID : eventIDList) Queue({group}, {eventID});
}

void Data::LoadGroupOfEventMission(std::span<const int32_t> eventIDList) {
  LoadGroupOfMission(Group::EventMission, false, eventIDList);
}
void Data::LoadGroupOfProvisionalMission(std::span<const int32_t> eventIDList) {
  LoadGroupOfMission(Group::ProvisionalMission, true, eventIDList);
}

void Data::LoadGroupOfShopItem(std::span<const int32_t> shopIDList, CallbackMethodLoadEnded callbackMethodLoadEnded) {
  Queue({Group::ShopItem}, {shopIDList.begin(), shopIDList.end()}, std::move(callbackMethodLoadEnded));
}

// TakeOver appends event missions to this list, so those of earlier requests stay in it until it
// is cleared here.
void Data::ClearEventMission() { tables().f_missionInfoLists[MissionType::Event].clear(); }
void Data::ClearProvisionalMission() { tables().f_missionInfoLists[MissionType::Provisional].clear(); }
void Data::ClearShopItemInfoList() { tables().f_shopItemInfoList.clear(); }

// The line is worked off, a step each rendered frame

void Data::OnUpdate() {
  if (f_loadQueueInfo == nullptr) {
    if (f_loadQueueInfoList.empty()) return;
    f_loadQueueInfo = f_loadQueueInfoList.front();
    MakeFileNames();
  }
  // A copy of the pointer, because Unload resets the member, and a callback that deletes the store
  // would otherwise destroy the request while it is still in use here.
  const std::shared_ptr<LoadQueueInfo> info = f_loadQueueInfo;
  ResourceLoader* loader = ResourceLoader::GetInstance();
  switch (info->loadStatus) {
    case STATUS_BINARY_LOAD:
      if (info->HasOwner()) loader->LoadRsBinary(f_loadQueueFileNameList, info->ownerTask.get());
      info->loadStatus = STATUS_BINARY_LOADING;
      return;
    case STATUS_BINARY_LOADING:
      // Without an owner there is nothing to wait for, and the request moves on.
      if (info->HasOwner() && loader->IsLoading(info->ownerTask.get())) return;
      info->loadStatus = STATUS_BINARY_LOAD_SLEEP;
      return;
    case STATUS_BINARY_LOAD_SLEEP: info->loadStatus = STATUS_BUFFER_LOAD; return;
    case STATUS_BUFFER_LOAD:
      info->loadStatus = STATUS_BUFFER_LOADING;
      // Without its owner the request has no files, and ends without reading anything.
      if (info->HasOwner())
        for (Group group : info->groups) LoadData(group);
      return;
    case STATUS_BUFFER_LOADING:
      // With no passes this is 0 < 0, so a request without an owner, or for teams that are already
      // known, goes straight on.
      if (info->numLoadedGroups < std::ssize(info->passes)) return;
      // A request that was given up stays at the front and holds up all those behind it.
      if (info->isGivenUp) return;
      // Damage is dealt with only while Main is there. Otherwise the tables are taken over as they
      // were read.
      if (auto* main = dynamic_cast<Main*>(Work().main.get()); main != nullptr && std::ranges::any_of(info->passes, &DataPass::IsDamaged)) {
        // The first tables are read before anything can be fetched: until then what is built in takes their place.
        for (const auto& pass : info->passes) {
          RememberUnreadable(*pass);
          AssetFile::DeleteAssetFiles(pass->DamagedFiles());
        }
        main->TellOfDamage();
        // Of the first texts some are better than none.
        info->isGivenUp = info->groups[LoadQueueInfo::GROUP_MAIN] != Group::Important;
        if (info->isGivenUp) {
          // The new start has to read what was repaired.
          info->passes.clear();
          // Comes after the passes have been dropped, since they still held the files that are
          // unloaded here.
          if (info->HasOwner()) loader->UnloadRsBinary(f_loadQueueFileNameList, info->ownerTask.get());
          return;
        }
      }
      // Runs in the order in which the passes were started, whichever of them ended first, so
      // Common is in place before Common2.
      for (const auto& pass : info->passes) TakeOver(pass);
      if (!info->passes.empty() && info->groups[LoadQueueInfo::GROUP_MAIN] == Group::Common) {
        // Linking waits for the loop above, so that the tables of both groups are there.
        const TableLoad::Use use(info->passes.front()->load);
        LinkCommon(tables());
        // The new stages know no teams yet, and characters of teams are made out of those that were just read.
        shared().opponents.clear();
        // Without this, LoadGroupOfTeam would take the last teams as still present, and the new
        // stages would stay without them.
        ResetLoadGroupOfTeamCategoryAndAreaID();
      }
      // Set before the callback runs. Requests queued by the callback go behind this one, which is
      // popped only in the next step.
      info->loadStatus = STATUS_BINARY_UNLOAD;
      info->callbackMethodLoadEnded();
      return;
    case STATUS_BINARY_UNLOAD:
      Unload();
      f_loadQueueInfoList.pop_front();
      return;
  }
}

void Data::MakeFileNames() {
  f_loadQueueFileNameList.clear();
  // Teams that are known need no files, as LoadData copies them. Both look into the same map, and
  // nothing changes it between them, because requests are worked off one at a time.
  if (shared().opponents.contains(f_loadQueueInfo->groups[LoadQueueInfo::GROUP_MAIN])) return;
  const auto add = [this](std::string name) {
    // Most tables of a series have no file of their own, and nobody misses them.
    if (engine::ExistsContentFile(name + ".bytes") || Resource::GetInstance()->ExistsAssetBundleFile(name))
      f_loadQueueFileNameList.push_back(std::move(name));
  };
  const std::vector<int32_t>& options = f_loadQueueInfo->optionList;
  // Only the main group names files. A second group reads the same ones in its own pass.
  for (DataType dataType : GetDataTypes(f_loadQueueInfo->groups[LoadQueueInfo::GROUP_MAIN])) {
    const std::string_view name = GetSheetName(dataType);
    const auto has = [name](std::string_view label) { return name.find(label) != name.npos; };
    // The first label found decides, and no other label in the name is replaced. A name with a
    // label that needs an option throws at options.at if the request has too few.
    if (has(REPLACE_LABEL_RANKING_ID)) {
      add(Replace(name, REPLACE_LABEL_RANKING_ID, ToText(options.at(0))));
    } else if (has(REPLACE_LABEL_SERIES_NAME)) {
      for (std::string_view series : SERIES_NAMES) add(Replace(name, REPLACE_LABEL_SERIES_NAME, series));
    } else if (has(REPLACE_LABEL_SHOP_ID)) {
      for (int32_t shopID : options) add(Replace(name, REPLACE_LABEL_SHOP_ID, ToText(shopID)));
    } else if (has(REPLACE_LABEL_ENEMY_ID)) {
      add(Replace(name, REPLACE_LABEL_ENEMY_ID, ToText(options.at(2))));
    } else {
      add(std::string(name));
    }
  }
}

void Data::LoadData(Group group) {
  if (group == Group::None) return;
  if (const auto known = shared().opponents.find(group); known != shared().opponents.end()) {
    // Copies only the opponents' part and leaves the other tables alone. The stages are then
    // linked anew, and no pass is started.
    static_cast<OpponentTables&>(tables()) = known->second;
    return LinkStagesOfTeams(tables(), group);
  }
  const auto start = [&](std::vector<int32_t> options, Define::ShopType shopType = {}) {
    auto pass = std::make_shared<DataPass>();
    pass->group = group;
    pass->options = std::move(options);
    pass->shopType = shopType;
    // A copy, so that a later SetEventTimeList does not touch a pass that is running.
    pass->load.eventTimes = shared().eventTimeList;
    for (const std::string& name : f_loadQueueFileNameList)
      if (const auto file = Resource::GetInstance()->GetRsBinary(name))
        pass->load.files.emplace(name, TableLoad::File(file->GetObject(), file->GetBuffer()));
    // A ranking boss joins the teams that are there.
    static_cast<TeamTables&>(pass->tables) = tables();
    f_loadQueueInfo->passes.push_back(pass);
    // Both functions own what they use and hold no pointer to the store, which may be deleted
    // before they run.
    engine::World::Current().executor().Run([pass] { pass->Read(); },
                                            [info = f_loadQueueInfo] { ++info->numLoadedGroups; });
  };
  if (group != Group::ShopItem) return start(f_loadQueueInfo->optionList);
  // One pass for each shop, because TakeOver files the items under option 0. Shops that are not in
  // the shop table are skipped.
  for (int32_t shopID : f_loadQueueInfo->optionList)
    if (const ShopInfo* shop = GetShopInfo(shopID)) start({shopID}, shop->type);
}

namespace {
template <class Part>
void Replace(DataTables& tables, DataTables& read) {
  // Moves one base part of the tables, so groups that were loaded into other parts keep their
  // data.
  static_cast<Part&>(tables) = std::move(static_cast<Part&>(read));
}
}  // namespace

/// What a pass has read takes its place. Lists that callers hold stay the same objects.
void Data::TakeOver(const std::shared_ptr<DataPass>& pass) {
  const TableLoad::Use use(pass->load);
  DataTables &now = tables(), &read = pass->tables;
  // New missions join those of earlier requests, and the event times are then set over the whole
  // list.
  const auto addMissions = [&](MissionType type) {
    RecordList<MissionInfo>& missions = now.f_missionInfoLists[type];
    missions.insert(missions.end(), read.f_missionInfoLists[type].begin(), read.f_missionInfoLists[type].end());
    MissionInfo::SetEventTime(missions);
  };
  switch (pass->group) {
    case Group::Important:
      // Texts that a new sheet has dropped stay.
      read.f_textDictionary.merge(now.f_textDictionary);
      // Has to follow the merge, as the old dictionary is overwritten here. Where both have a
      // text, the new one wins.
      Replace<ImportantTables>(now, read);
      break;
    case Group::Common:
      // These two lists come from requests of their own. Swapping them into the read tables first
      // brings them through the replacement that follows.
      for (MissionType type : {MissionType::Event, MissionType::Provisional})
        read.f_missionInfoLists[type].swap(now.f_missionInfoLists[type]);
      Replace<CommonTables>(now, read);
      break;
    case Group::Common2: Replace<Common2Tables>(now, read); break;
    case Group::EventMission: addMissions(MissionType::Event); break;
    case Group::ProvisionalMission: addMissions(MissionType::Provisional); break;
    case Group::ShopItem: {
      const int32_t shopID = pass->options[0];
      // Only this shop's entries are exchanged; those of other shops stay.
      now.f_shopItemInfoDictionary[shopID] = std::move(read.f_shopItemInfoDictionary[shopID]);
      RecordList<ShopItemInfo>& items = now.f_shopItemInfoList[shopID] = std::move(read.f_shopItemInfoList[shopID]);
      if (const ShopInfo* shop = GetShopInfo(shopID)) ShopItemInfo::SetReference(items, shop->eventID);
      ShopItemInfo::SetEventTime(items);
      break;
    }
    default:
      Replace<TeamTables>(now, read);
      LinkTeams(now, pass->group, pass->options);
      // Stored after linking, for LoadData to copy later. A result without fixed characters is not
      // stored, so the next request for that group reads the files again.
      if (pass->group != Group::TeamRankingBoss && !now.f_fixedCharacterInfoList.empty()) shared().opponents[pass->group] = now;
  }
  std::ranges::move(pass->load.positionFiles, std::back_inserter(shared().positionFiles));
  // The pass lives on for its records, but must let go of the files before the unload step gives
  // them back.
  pass->load.files.clear();
  shared().passes.push_back(pass);
}

// Needs a request at work, which both callers make sure of. Resetting the pointer lets OnUpdate
// start the next one, but taking the old one off the line is left to the caller.
void Data::Unload() {
  if (f_loadQueueInfo->HasOwner())
    ResourceLoader::GetInstance()->UnloadRsBinary(f_loadQueueFileNameList, f_loadQueueInfo->ownerTask.get());
  f_loadQueueInfo = nullptr;
}

}  // namespace Orvane
