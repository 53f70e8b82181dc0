/*
 * Fills the tables of one data group from its sheets and notes which asset files would not load.
 * `Read` picks the reader for the group, and the readers pass fields of the pass's own `tables` to
 * the `Create` functions of the record types or to the small loaders for texts and parameters.
 * Trouble is gathered in `load` and `f_brokenOff`: a file without a keeper counts as unreadable,
 * while an exception that gets as far as `Read` puts all files of the pass under suspicion.
 * `RememberUnreadable` runs on a finished pass and turns those file names into sums for the save
 * data.
 */
#include "masterdata/DataLoad.h"

#include "assets/AssetFile.h"
#include "assets/AssetListSaveData.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"

#include <algorithm>

namespace Orvane {

void DataPass::Read() {
  // Declared outside the try block, so it lasts until the function returns, the handler included.
  // The loaders take no load as an argument; `LoadListText`, for one, asks `TableLoad::Current()`
  // for it.
  const TableLoad::Use use(load);
  try {
    switch (group) {
      case DataGroup::Important: return ReadImportant();
      case DataGroup::Common: return ReadCommon();
      case DataGroup::Common2: return ReadCommon2();
      case DataGroup::EventMission:
        // `at` throws when the option is missing. The handler below catches that too, so a pass
        // started with too few options ends as broken off instead of reading past the vector.
        return MissionInfo::CreateEvent(options.at(0), tables.f_missionInfoLists[DataMissionType::Event]);
      case DataGroup::ProvisionalMission:
        return MissionInfo::CreateProvisionalContract(options.at(0),
                                                      tables.f_missionInfoLists[DataMissionType::Provisional]);
      case DataGroup::ShopItem:
        return ShopItemInfo::Create(options.at(0), shopType, tables.f_shopItemInfoDictionary,
                                    tables.f_shopItemInfoList);
      case DataGroup::TeamRankingBoss: return ReadRankingBoss();
      // Groups that have no case of their own are taken for teams, and `ReadTeams` hands the group
      // on to tell them apart. A new group with other sheets needs its own case above.
      default: return ReadTeams();
    }
  } catch (const std::exception& error) {
    // Tables filled before the throw keep their content, so a broken-off pass may hold half of its
    // records. The flag is what lets `IsDamaged` tell it from a complete one.
    load.Report(error.what());
    f_brokenOff = true;
  }
}

// Without a break-off these are just the unreadable files. After one, the names of all files in
// `load` are returned, including those that were read well.
std::vector<std::string> DataPass::DamagedFiles() const {
  if (!f_brokenOff) return UnreadableFiles();
  std::vector<std::string> names;
  for (const auto& [name, file] : load.files) names.push_back(name);
  return names;
}

// A file gets in here by having no keeper. `LoadListText` makes use of that when it empties the
// entry of a file whose content it had to reject.
std::vector<std::string> DataPass::UnreadableFiles() const {
  std::vector<std::string> names;
  for (const auto& [name, file] : load.files)
    if (file.keeper == nullptr) names.push_back(name);
  return names;
}

void RememberUnreadable(const DataPass& pass) {
  AssetListSaveData& known = *Work().assetListSaveData;
  std::vector<std::string> sums = AssetFile::GetSumsOfAssetFiles(pass.UnreadableFiles());
  // Files that are known to be unreadable settle the matter: their sums are stored without a mark,
  // and the others of the pass are not suspected, even if it broke off as well.
  if (!sums.empty()) return known.AddUnreadable(sums);
  // Any file of a pass that broke off may be to blame, also one that was damaged on this phone alone: all are fetched once
  // more. If the very same ones break it off again, they rest together until others are published.
  constexpr std::string_view SUSPECT = "?";
  sums = AssetFile::GetSumsOfAssetFiles(pass.DamagedFiles());
  // One file that was not yet a suspect is enough to make this false, and then all of them are
  // marked as suspects again.
  const bool again = std::ranges::all_of(sums, [&](const std::string& sum) { return known.IsUnreadable(std::string(SUSPECT) + sum); });
  // With revision "7", a sum "ab" is stored as "?ab@7" the first time and as "ab@7" when the same
  // set has failed again.
  for (std::string& sum : sums) sum = std::string(again ? "" : SUSPECT) + sum + "@" + known.assetData.assetRevision;
  known.AddUnreadable(sums);
}

// Texts and parameters

namespace {
/// Texts by list and number lie in a file of their own form.
void LoadListText(ImportantTables& tables) {
  const std::string_view name = GetSheetName(DataType::ListText);
  auto file = TableLoad::Current().CopyFile(name);
  // Without the file the dictionary stays as it is, and nothing is reported from here.
  if (!file) return;
  try {
    int32_t cursor = 0;
    // Has to come before the first `ReadInt`, since the counts and sizes are themselves part of
    // the decrypted bytes.
    SheetEx::DecryptBuffer(*file);
    // The file holds a count of lists, then for each list its type and a count of entries, then
    // for each entry its number, the size of its text and the text. The numbers 1, 5, 2 at the
    // start thus announce one list of type 5 with two entries. The cursor runs through all loops,
    // so a read that is added or left out shifts everything after it. A count of zero or less
    // skips its loop.
    for (int32_t lists = SheetEx::ReadInt(*file, cursor); lists > 0; --lists) {
      const int32_t type = SheetEx::ReadInt(*file, cursor);
      auto [list, isNew] = tables.f_listTextDictionary.try_emplace(type);
      if (!isNew) throw SheetError(engine::FormatText("list {0} occurs twice", type));
      for (int32_t entries = SheetEx::ReadInt(*file, cursor); entries > 0; --entries) {
        // Declarators of one declaration are evaluated from left to right, so the number is read
        // before the size. As arguments of a single call the two reads would have no fixed order.
        const int32_t no = SheetEx::ReadInt(*file, cursor), size = SheetEx::ReadInt(*file, cursor);
        // `emplace` leaves the first text in place and returns false for a second one with the
        // same number. That counts as a damaged file, not as a replacement.
        if (!list->second.emplace(no, SheetEx::ReadString(*file, size, cursor)).second)
          throw SheetError(engine::FormatText("entry {0} of list {1} occurs twice", no, type));
      }
    }
  } catch (const SheetError& error) {
    // Handled here and not in `Read`, so the damage stays with this one file and `ReadImportant`
    // goes on to the other tables. Lists read before the error remain in the dictionary.
    // Exceptions of another type still break off the pass.
    TableLoad& load = TableLoad::Current();
    load.Report(std::string(name) + ": " + error.what());
    // An empty entry has no keeper, which puts the file among `UnreadableFiles`.
    load.files[std::string(name)] = {};
  }
}

// Shared by sheets that pair an `ID` with one `PARAM` cell; `valueOf` decides what the cell means.
// A repeated ID fails its row, and the value of the earlier row is kept.
template <class T>
void LoadParameters(DataType dataType, std::unordered_map<int32_t, T>& dictionary, T (*valueOf)(const SheetEx::Cell&)) {
  ReadTable(GetSheetName(dataType), ParameterRow::Columns(), [&](Rows& row) {
    if (!dictionary.emplace(row.Integer("ID"), valueOf(row.Cell("PARAM"))).second)
      row.Fail("ID", "another row has the same key");
  });
}

void LoadDefineParamInfo(ImportantTables& tables) {
  // The value type is spelled out because it cannot be deduced from a lambda. Once it is given,
  // the lambda converts to the function pointer.
  LoadParameters<int32_t>(DataType::DefineParamInfo, tables.f_defineParamDictionary,
                          [](const SheetEx::Cell& cell) { return cell.ToInteger(); });
}
/// Whatever the cell holds switches the function on.
void LoadFunctionInfo(ImportantTables& tables) {
  // An empty cell still makes an entry, with false. That an ID is in the dictionary does not mean
  // that its function is on.
  LoadParameters<bool>(DataType::FunctionInfo, tables.f_functionEnableDictionary,
                       [](const SheetEx::Cell& cell) { return !cell.IsEmpty(); });
}

void LoadReplaceText(ImportantTables& tables) {
  ReadTable(GetSheetName(DataType::ReplaceText), ReplaceTextInfo::Columns(), [&](Rows& row) {
    auto* record = MakeRecord<ReplaceTextInfo>();
    record->SetData(row);
    // Keyed by the hash of the category. Unlike in `LoadParameters`, a later row with the same
    // category replaces the earlier one without an error.
    tables.f_replaceTextDictionary[HashCode::Make(record->category)] = record;
  });
}

void LoadText(DataType dataType, ImportantTables& tables) {
  ReadTable(GetSheetName(dataType), ScreenTextRow::Columns(), [&](Rows& row) {
    // All text sheets share this dictionary, so a text that is defined twice takes the value that
    // was read last, also across sheets.
    tables.f_textDictionary[HashCode::Make(row.Cell("DEFINE").View())] = row.Text("TEXT");
  });
}
}  // namespace

void DataPass::ReadImportant() {
  ImportantTables& t = tables;
  t.Read();
  LoadListText(t);
  LoadDefineParamInfo(t);
  LoadFunctionInfo(t);
  StickerInfo::Create(t.f_stickerInfoDictionary, t.f_stickerInfoListDictionary);
  LoadReplaceText(t);
  // Runs through every `DataType` between the two ends, so the order of the enumeration matters: a
  // new text sheet must be declared within this range, and anything else declared there would be
  // read as texts.
  for (int32_t type = +DataType::GameText; type <= +DataType::ProvisionalContractText; ++type)
    LoadText(static_cast<DataType>(type), t);
  TipsInfo::Create(t.f_tipsNormalInfoList, DataType::TipsNormalInfo, TipsType::Normal);
  TipsInfo::Create(t.f_tipsProverbInfoList, DataType::TipsProverbInfo, TipsType::Proverb);
  TipsInfo::Create(t.f_tipsVictoryInfoList, DataType::TipsVictoryInfo, TipsType::Victory);
  TipsInfo::Create(t.f_tipsWorldViewInfoList, DataType::TipsWorldViewInfo, TipsType::WorldView);
}

// The common tables, in two passes of about the same length

void DataPass::ReadCommon() {
  CommonTables& t = tables;
  t.Read();
  AreaInfo::CreateCommon(t.f_areaInfoList, t.f_areaInfoDictionary);

  StageInfo::CreateTutorial(t.f_tutorialStageInfoList);
  // Several kinds of stages put their settings into this one family, from which
  // `GetStageSettingInfo` picks by stage category. Pickup and normal stages have tables of their
  // own because theirs also differ by difficulty.
  StageSettingInfo::CreateTutorial(t.f_stageSettingInfoDictionaries);
  StageInfo::CreatePickup(t.f_pickupStageInfoLists, t.f_pickupStageInfoDictionaries);
  StageSettingInfo::CreatePickup(t.f_pickupStageSettingInfoDictionaries);
  StageInfo::CreateEventNoDifficulty(t.f_eventNoDifficultyStageInfoList);
  StageSettingInfo::CreateEventNoDifficulty(t.f_stageSettingInfoDictionaries);
  AreaInfo::CreateDayOfWeek(t.f_dayOfWeekAreaInfoDictionary);
  StageInfo::CreateDayOfWeek(t.f_dayOfWeekStageInfoList, t.f_dayOfWeekStageInfoDictionary);
  StageSettingInfo::CreateDayOfWeek(t.f_stageSettingInfoDictionaries);
  StageInfo::CreateCommon(t.f_normalStageInfoLists, t.f_normalStageInfoDictionaries);
  StageSettingInfo::CreateCommon(t.f_normalStageSettingInfoDictionaries);
  StageInfo::CreateTrainingGround(t.f_trainingGroundStageInfoList);
  StageSettingInfo::CreateTrainingGround(t.f_stageSettingInfoDictionaries);
  StageInfo::CreateStrongEnemy(t.f_strongEnemyStageInfoList);
  StageSettingInfo::CreateStrongEnemy(t.f_stageSettingInfoDictionaries);

  StageInfo::CreateRanking(t.f_rankingStageInfoList, t.f_rankingStageInfoDictionary);
  StageSettingInfo::CreateRanking(t.f_stageSettingInfoDictionaries);
  DummyTeamInfo::Create(t.f_rankingDummyTeamInfoList, DataType::RankingDummyTeamInfo);
  TeamPowerGroupInfo::Create(t.f_rankingTeamPowerGroupInfoDictionary);
  ScoreAttackInfo::Create(t.f_scoreAttackInfoList, t.f_scoreAttackInfoDictionary,
                          t.f_scoreAttackConvertRankingIDDictionary);

  GachaInfo::Create(t.f_gachaInfoLists, t.f_gachaInfoDictionary);
  GachaEffectInfo::Create(t.f_gachaEffectInfoLists, t.f_gachaEffectInfoListDictionary);
  BelongingsInfo::Create(t.f_belongingsInfo);
  // Equipment and secret books lead the list of items.
  EquipmentInfo::CreateEquipment(t.f_equipmentInfoList, t.f_equipmentInfoDictionary, t.f_itemInfoList,
                                 t.f_itemInfoDictionary);
  SecretBookInfo::CreateSecretBook(t.f_secretBookInfoList, t.f_secretBookInfoDictionary, t.f_itemInfoList,
                                   t.f_itemInfoDictionary);
  ItemInfo::Create(t.f_itemInfoLists, t.f_itemInfoList, t.f_itemInfoDictionary);

  // Each kind of mission has its own slot. The slots for event and provisional missions are left
  // out here, because `Read` fills them in passes of their own.
  MissionInfo::CreateNormal(t.f_missionInfoLists[DataMissionType::Normal]);
  MissionInfo::CreateNormalCharacterLevel(t.f_missionInfoLists[DataMissionType::NormalCharacterLevel]);
  MissionInfo::CreateNormalCharacterRarity(t.f_missionInfoLists[DataMissionType::NormalCharacterRarity]);
  MissionInfo::CreateNormalCharacterBook(t.f_missionInfoLists[DataMissionType::NormalCharacterBook]);
  MissionInfo::CreateDaily(t.f_missionInfoLists[DataMissionType::Daily]);
  MissionInfo::CreateBeginnersGuide(t.f_missionInfoLists[DataMissionType::BeginnersGuide]);
  MissionInfo::CreateEventCard(t.f_missionInfoLists[DataMissionType::EventCard]);

  // Stadium and friend stages go into the same list and dictionary, and `GetStageInfo` searches
  // that dictionary for both, so their IDs must not overlap.
  StageInfo::CreateStadium(t.f_multiStageInfoList, t.f_multiStageInfoDictionary);
  StageSettingInfo::CreateStadium(t.f_stageSettingInfoDictionaries);
  StageInfo::CreateFriend(t.f_multiStageInfoList, t.f_multiStageInfoDictionary);
  StageSettingInfo::CreateFriend(t.f_stageSettingInfoDictionaries);
  DummyTeamInfo::Create(t.f_multiDummyTeamInfoList, DataType::MultiDummyTeamInfo);
  TeamPowerGroupInfo::Create(t.f_multiTeamPowerGroupInfoList, DataType::MultiTeamPowerGroupInfo, 0);
  BannerInfo::Create(BannerInfo::LocationType::News, t.f_newsBannerInfoList);
  BannerInfo::Create(BannerInfo::LocationType::Footer, t.f_footerBannerInfoList);
  // No call above fills the contracts or the events, so both have to come from `t.Read()` at the
  // top.
  ProvisionalContractInfo::SetEventInfoTime(t.f_provisionalContractInfoList, t.f_eventInfoDictionary);
}

void DataPass::ReadCommon2() {
  Common2Tables& t = tables;
  t.Read();
  CharacterInfo::CreateBase(t.f_characterBaseInfoList, t.f_characterBaseInfoDictionary);
  CharacterInfo::CreateCommon(t.f_characterInfoList, t.f_characterInfoDictionary);
  LevelUpInfo::Create(t.f_levelUpInfoDictionary);
  LimitBreakUpInfo::Create(t.f_limitBreakUpInfoList, t.f_limitBreakUpInfoDictionary);

  // The list comes from `t.Read()`, as nothing else here fills it; this loop adds the access by
  // character ID.
  for (CharacterFeatureInfo* feature : t.f_characterFeatureInfoList)
    t.f_characterFeatureInfoDictionary.Add(feature->characterID, feature);
  FixedCharacterDifficultyParamInfo::Create(t.f_fixedCharacterDifficultyParamInfoList);

  // Base and fixed coaches go to a list of their own and to a joint one, with the base coaches
  // handed over first. `GetCoachInfoList` returns the joint list for the type `None`. Managers
  // work the same way.
  CoachInfo::CreateBase(t.f_baseCoachInfoList, t.f_coachInfoList);
  CoachInfo::CreateFixed(t.f_fixedCoachInfoList, t.f_coachInfoList);
  ManagerInfo::CreateBase(t.f_baseManagerInfoList, t.f_managerInfoList);
  ManagerInfo::CreateFixed(t.f_fixedManagerInfoList, t.f_managerInfoList);
  t.f_rangeInfo = RangeInfo::Create();
  constexpr DataType CUES[] = {DataType::BGMCueInfo,       DataType::CommonSECueInfo, DataType::SpecialMoveSECueInfo,
                               DataType::TacticsSECueInfo, DataType::JingleCueInfo,   DataType::VoiceCueInfo};
  // The position in `CUES` is the slot: `BGMCueInfo` fills slot 0 and `VoiceCueInfo` slot 5. The
  // getters reach the same slots by `SoundCueType`, so a change of order here would file cues
  // under another type.
  for (size_t n = 0; n < std::size(CUES); ++n) SoundCueInfo::Create(CUES[n], t.f_soundCueInfoLists.values[n]);
}

// Teams of the computer

void DataPass::ReadTeams() {
  TeamTables& t = tables;
  // Characters come first, because `TeamInfo::Create` is given their dictionaries to build the
  // teams from.
  CharacterInfo::CreateFixed(group, t.f_fixedCharacterInfoList, t.f_fixedCharacterInfoDictionary,
                             t.f_fixedCharacterInfoLists, t.f_fixedCharacterInfoDictionaries);
  TeamInfo::Create(group, t.f_teamInfoList, t.f_teamInfoDictionary, t.f_fixedCharacterInfoDictionaries);
}

/// The options are the ranking, the boss's level and its team.
void DataPass::ReadRankingBoss() {
  TeamTables& t = tables;
  // All three are read before any table is touched, so a missing option breaks off the pass with
  // the tables still empty of teams.
  const int32_t rankingID = options.at(0), bossLevel = options.at(1), rivalTeamID = options.at(2);
  CharacterInfo::CreateFixedRankingBoss(bossLevel, rivalTeamID, t.f_fixedCharacterInfoList,
                                        t.f_fixedCharacterInfoDictionary, t.f_fixedCharacterInfoLists,
                                        t.f_fixedCharacterInfoDictionaries);
  TeamInfo::Create(group, t.f_teamInfoList, t.f_teamInfoDictionary, t.f_fixedCharacterInfoDictionaries);
  FixedCharacterDifficultyParamInfo::CreateRankingBoss(rankingID, t.f_fixedCharacterRankingBossParamInfoList);
  // The sheet name carries a label in place of the ranking, so for ranking 12 the label gives way
  // to "12". Stages and stage settings are both read under the resulting name.
  const std::string stages = engine::Replace(GetSheetName(DataType::RankingBossStageInfo), REPLACE_LABEL_RANKING_ID,
                                             engine::ToText(rankingID));
  StageInfo::CreateRankingBoss(bossLevel, stages, t.f_rankingBossStageInfo, t.f_rankingBossStageInfoList);
  StageSettingInfo::CreateRankingBoss(bossLevel, stages, t.f_rankingBossStageSettingDictionary);
}

}  // namespace Orvane
