/*
 * Chooses records by rules instead of a plain key: opening times, ranges of power or trophies,
 * fallbacks, sort orders and chance. Several look-ups gather the matching pointers in a scratch
 * list inside the tables, one of the `f_temp` fields, and return a reference to it. Such a result
 * lasts until the next look-up that fills the same scratch list, so a caller who needs it longer
 * must copy it. Where `all` is set, `Open` returns the table itself. Some getters also sort a
 * table in place before they return it.
 */
#include "framework/Define.h"
#include "framework/Random.h"
#include "engine/Wrap.h"
#include "masterdata/Data.h"
#include "masterdata/DataTables.h"
#include "player/Reward.h"

/// Look-ups that choose by rules of their own.
namespace Orvane {

namespace {
/// The records of which `takes` holds, in a list that the look-up owns.
template <class T, class Takes>
RecordList<T>& Choose(const RecordList<T>& list, RecordList<T>& chosen, Takes&& takes) {
  // `chosen` must be another list than `list`, because clearing it would empty the source as well.
  // Pointers are copied and not records, so a change made through the result shows in the table
  // too.
  chosen.clear();
  std::ranges::copy_if(list, std::back_inserter(chosen), [&](const T* record) { return takes(*record); });
  return chosen;
}

template <class T>
const RecordList<T>& Open(const RecordList<T>& list, RecordList<T>& open, bool all, int64_t unixTime) {
  // With `all` nothing is copied and the scratch list keeps its earlier content. The result is
  // const because it may be the table itself.
  return all ? list : Choose(list, open, [&](const T& record) { return record.CanUse(unixTime); });
}
}  // namespace

const RecordList<AreaInfo>& Data::GetAreaInfoList(bool all, int64_t unixTime) {
  // This getter and the four after it have a scratch list each, so news and footer banners, say,
  // can be held side by side. A second call of the same getter without `all` still overwrites its
  // first result.
  return Open(tables().f_areaInfoList, tables().f_tempAreaInfoList, all, unixTime);
}
const RecordList<ChanceGameInfo>& Data::GetChanceGameInfoList(bool all, int64_t unixTime) {
  return Open(tables().f_chanceGameInfoList, tables().f_tempChanceGameInfoList, all, unixTime);
}
const RecordList<BannerInfo>& Data::GetNewsBannerInfoList(bool all, int64_t unixTime) {
  return Open(tables().f_newsBannerInfoList, tables().f_tempNewsBannerInfoList, all, unixTime);
}
const RecordList<BannerInfo>& Data::GetFooterBannerInfoList(bool all, int64_t unixTime) {
  return Open(tables().f_footerBannerInfoList, tables().f_tempFooterBannerInfoList, all, unixTime);
}
const RecordList<PowerUpBoardInfo>& Data::GetPowerUpBoardInfoList(bool all, int64_t unixTime) {
  return Open(tables().f_powerUpBoardInfoList, tables().f_tempPowerUpBoardInfoList, all, unixTime);
}

// Areas, series and missions

AreaInfo* Data::GetAreaInfoByStaminaItemID(int32_t staminaItemID, int64_t unixTime) {
  // Areas that are closed at the given time are passed over, so of several areas with the same
  // item the first open one is returned.
  return First(tables().f_areaInfoList,
               [&](const AreaInfo& area) { return area.staminaItemID == staminaItemID && area.CanUse(unixTime); });
}

const RecordList<SeriesInfo>& Data::GetSeriesInfoList(Define::Series series, bool all, int64_t unixTime) {
  DataTables& t = tables();
  // `None` stands for every series, which leaves the opening time as the one condition.
  if (series == Define::Series::None) return Open(t.f_seriesInfoList, t.f_tempSeriesInfoList, all, unixTime);
  // Even with `all` the series still has to match, so the table cannot be returned directly and
  // the scratch list is filled in both cases.
  return Choose(t.f_seriesInfoList, t.f_tempSeriesInfoList,
                [&](const SeriesInfo& info) { return info.series == series && (all || info.CanUse(unixTime)); });
}

std::string Data::GetSeriesTextureName(Define::Series series) {
  // Searches the table of character series, not the one that `GetSeriesInfoList` reads. A series
  // without a row there yields an empty string instead of a path.
  const auto* logo = First(tables().f_characterSeriesInfoList, [&](const auto& info) { return info.series == series; });
  return logo != nullptr ? "Textures/Series/Logos/" + logo->textureName : std::string();
}

const RecordList<MissionInfo>& Data::GetMissionInfoList(MissionType missionType, bool includedAll, int64_t unixTime) {
  DataTables& t = tables();
  // The scratch list is shared with the overload below, so a call of either one replaces what the
  // other returned.
  return Open(t.f_missionInfoLists[missionType], t.f_tempMissionInfoList, includedAll, unixTime);
}

const RecordList<MissionInfo>& Data::GetMissionInfoList(std::span<const Define::MissionType> missionTypes) {
  RecordList<MissionInfo>& open = tables().f_tempMissionInfoList;
  open.clear();
  // Goes by the type written in each mission, not by the slot it lies in. The result therefore
  // follows the order of the tables, and the order of `missionTypes` has no influence on it.
  for (const RecordList<MissionInfo>& missions : tables().f_missionInfoLists)
    for (MissionInfo* mission : missions)
      // A type that is named twice yields its missions twice.
      for (Define::MissionType type : missionTypes)
        if (mission->type == type && mission->CanUse(0)) open.push_back(mission);
  return open;
}

MissionInfo* Data::GetMissionInfo(int32_t missionID) {
  // The lists are searched in turn, so an ID that occurs in two of them yields the mission of the
  // earlier list.
  for (const RecordList<MissionInfo>& missions : tables().f_missionInfoLists)
    if (MissionInfo* mission = records::Find(missions, missionID)) return mission;
  return nullptr;
}

const EventMissionScheduleInfo* Data::GetEventMissionScheduleInfo(int32_t eventID, bool hide) {
  const auto& schedules = tables().f_eventMissionScheduleInfoList;
  const auto ofEvent = [&](const EventMissionScheduleInfo& schedule) { return schedule.eventID == eventID; };
  // A row with the wanted `hide` is preferred, but any row of the event will do if there is none.
  // Asked for a visible schedule, an event with just a hidden row returns the hidden one, so
  // callers who care must look at `hide` in the result.
  auto* schedule = First(schedules, [&](const auto& info) { return ofEvent(info) && info.hide == hide; });
  return schedule != nullptr ? schedule : First(schedules, ofEvent);
}

const RecordList<LimitedTimeRecordInfo>& Data::GetLimitedTimeRecordInfoList(
    Define::LimitedTimeRecordType limitedTimeRecordType, int64_t unixTime) {
  return Choose(tables().f_limitedTimeRecordInfoList, tables().f_tempLimitedTimeRecordInfoList,
                [&](const LimitedTimeRecordInfo& record) {
                  return record.limitedTimeRecordType == limitedTimeRecordType && record.CanUse(unixTime);
                });
}

// Puppets and growth

const PuppetInfo* Data::GetPuppetInfo(int32_t ID, Define::Clothes clothes) {
  // Takes either a puppet's base ID or a character's ID. The leading numbers 10, 13 and 49 are
  // those by which `GetCharacterInfo` recognises characters, and the two places have to agree. A
  // character is first replaced by its puppet base.
  const int32_t kind = ID / 10'000'000;
  if (kind == 10 || kind == 13 || kind == 49) {
    const CharacterInfo* character = GetCharacterInfo(ID);
    if (character == nullptr) return nullptr;
    ID = character->puppetBaseID;
  }
  // The puppets of a base follow it by clothes, starting one above it: base 2000 with clothes of
  // value 1 leads to ID 2002.
  return GetPuppetInfo(engine::Wrap::Add(ID, +clothes + 1));
}

RecordList<PuppetInfo> Data::GetPuppetInfoList(int32_t puppetBaseID) {
  RecordList<PuppetInfo> puppets;
  // `Choose` returns a reference to the local list, but the function returns by value, so the list
  // is copied before the local one ends. A caller owns the result, and later look-ups do not
  // disturb it.
  return Choose(tables().f_puppetInfoList, puppets,
                [&](const PuppetInfo& puppet) { return puppet.baseID == puppetBaseID; });
}

Define::BodySize Data::GetPuppetBodySize(int32_t puppetBaseID) {
  // The first puppet of the base answers for all its clothes.
  const auto* puppet = First(tables().f_puppetInfoList, [&](const auto& info) { return info.baseID == puppetBaseID; });
  return puppet != nullptr ? static_cast<Define::BodySize>(puppet->bodySize) : Define::BodySize::None;
}

const LevelUpInfo* Data::GetLevelUpInfo(Define::GrowthType growthType, Define::GrowthSpeed growthSpeed) {
  // The key puts the type in front of the speed: type 3 with speed 2 is 32. This is unambiguous as
  // long as speeds stay between 0 and 9.
  return records::Find(tables().f_levelUpInfoDictionary, engine::Wrap::Add(engine::Wrap::Mul(+growthType, 10), +growthSpeed));
}

const LevelUpParamInfo* Data::GetLevelUpParamInfo(Define::GrowthType growthType, Define::GrowthSpeed growthSpeed,
                                            int32_t level) {
  const LevelUpInfo* growth = GetLevelUpInfo(growthType, growthSpeed);
  // Null has two causes here: there is no growth for the type and speed, or the growth has no row
  // for the level.
  return growth != nullptr ? growth->paramInfoDictionary.Find(level) : nullptr;
}

// The match

const SpecialMoveSuccessProbabilityInfo* Data::GetSpecialMoveSuccessProbabilityInfo(Define::SpecialMoveSuccessTable type,
                                                                              int32_t typeArgument,
                                                                              Define::Rarity rarity) {
  // The last row that fits wins, so the order of the sheet decides between the usual chances and special ones.
  SpecialMoveSuccessProbabilityInfo* found = nullptr;
  for (auto* row : tables().f_specialMoveSuccessProbabilityInfoList) {
    // An argument of -1 in a row fits any argument of the caller.
    const bool any = row->tableTypeArgument == -1 || row->tableTypeArgument == typeArgument;
    // A default row fits whatever type is asked for, but its rarity must still match. Suppose a
    // default row is followed by one for the wanted type with argument 7: a call with 7 gets the
    // second row, a call with 8 the default one.
    const bool fits = row->tableType == Define::SpecialMoveSuccessTable::Default || (row->tableType == type && any);
    if (row->rarity == rarity && fits) found = row;
  }
  return found;
}

const StatusConditionInfo* Data::GetStatusConditionInfo(Define::StatusCondition type, int32_t index) {
  // `index` counts among the conditions of the given type: 0 is the first, 2 the third. It is
  // lowered after the type has matched, so the order of the two tests below matters; swapped,
  // conditions of other types would be counted too. A negative index finds nothing. The count
  // follows the order of the dictionary.
  for (const auto& [ID, condition] : tables().f_statusConditionInfoDictionary)
    if (condition->effectType == type && index-- == 0) return condition;
  return nullptr;
}

const RecordList<CoachInfo>* Data::GetCoachInfoList(CoachInfoType coachType) {
  switch (coachType) {
    // `None` means both kinds, in the joint list that `ReadCommon2` builds.
    case CoachInfoType::None: return &tables().f_coachInfoList;
    case CoachInfoType::Base: return &tables().f_baseCoachInfoList;
    case CoachInfoType::Fixation: return &tables().f_fixedCoachInfoList;
  }
  // Reached by a value outside the three types. With no default in the switch, a compiler can warn
  // when a type is added and not handled.
  return nullptr;
}
CoachInfo* Data::GetCoachInfo(int32_t coachID, CoachInfoType coachType) {
  const auto* coaches = GetCoachInfoList(coachType);
  // The type limits the search, so a fixed coach is not found under `Base`, though it is under
  // `None`.
  return coaches != nullptr ? records::Find(*coaches, coachID) : nullptr;
}

const RecordList<ManagerInfo>* Data::GetManagerInfoList(ManagerInfoType managerType) {
  switch (managerType) {
    case ManagerInfoType::None: return &tables().f_managerInfoList;
    case ManagerInfoType::Base: return &tables().f_baseManagerInfoList;
    case ManagerInfoType::Fixation: return &tables().f_fixedManagerInfoList;
  }
  return nullptr;
}
ManagerInfo* Data::GetManagerInfo(int32_t managerID, ManagerInfoType managerType) {
  const auto* managers = GetManagerInfoList(managerType);
  return managers != nullptr ? records::Find(*managers, managerID) : nullptr;
}

// Opponents

namespace {
DummyTeamInfo* OfStage(const RecordList<DummyTeamInfo>& teams, int32_t stageID) {
  return First(teams, [&](const DummyTeamInfo& team) { return team.stageID == stageID; });
}
// A team with this number in place of a stage stands in for stages that have no team of their own.
constexpr int32_t ANY_STAGE = -1;
}  // namespace

DummyTeamInfo* Data::GetRankingDummyTeamInfo(int32_t stageID) {
  const auto& teams = tables().f_rankingDummyTeamInfoList;
  DummyTeamInfo* team = OfStage(teams, stageID);
  // Null is left for the case that there is neither a team for the stage nor a general one.
  return team != nullptr ? team : OfStage(teams, ANY_STAGE);
}

DummyTeamInfo* Data::GetMultiDummyTeamInfo(int32_t stageID) {
  const auto& teams = tables().f_multiDummyTeamInfoList;
  DummyTeamInfo* team = OfStage(teams, stageID);
  // The stage is looked up just when it has no team of its own. Then its parent's team is tried,
  // and last the general one: a stage 512 with parent 500 tries 512, 500 and -1 in this order. A
  // parent ID of zero or less counts as no parent.
  const StageInfo* stage = team == nullptr ? GetStageInfo(stageID, Define::DifficultyLevel::Lv1) : nullptr;
  if (stage != nullptr && stage->parentStageID > 0) team = OfStage(teams, stage->parentStageID);
  return team != nullptr ? team : OfStage(teams, ANY_STAGE);
}

const RecordList<TeamPowerGroupInfo>& Data::GetTeamPowerGroupInfoList(
    const RecordList<TeamPowerGroupInfo>& teamPowerGroupInfoList, int32_t teamPower, bool rankDownEnabled) {
  const auto holds = [&](const TeamPowerGroupInfo& group) {
    // Both bounds are inclusive, and a maximum of -1 leaves the range open upwards.
    return group.minTeamPowers <= teamPower && (group.maxTeamPowers == -1 || teamPower <= group.maxTeamPowers);
  };
  // Ranking and multi look-ups share this scratch list, so the result of one is overwritten by the
  // other.
  RecordList<TeamPowerGroupInfo>& groups =
      Choose(teamPowerGroupInfoList, tables().f_tempTeamPowerGroupInfoList, holds);
  // With nothing chosen there is no lowest group to start from, and the dereferences below need at
  // least one element.
  if (rankDownEnabled && !groups.empty()) {
    // The weaker neighbour comes in for the strongest group.
    const auto lowest = *std::ranges::min_element(groups, {}, &TeamPowerGroupInfo::minTeamPowers);
    // Taken before the neighbour is added, so the group that will be dropped is one that fitted
    // the team power.
    const auto highest = *std::ranges::max_element(groups, {}, &TeamPowerGroupInfo::maxTeamPowers);
    const auto isBelow = [&](const TeamPowerGroupInfo& group) {
      return group.groupNumber == engine::Wrap::Sub(lowest->groupNumber, 1);
    };
    // The neighbour is searched in the full list, since its range does not hold the team power and
    // `Choose` has left it out. If group 3 alone fits, group 2 is added and group 3 then removed,
    // which leaves group 2.
    if (auto* below = First(teamPowerGroupInfoList, isBelow)) groups.push_back(below);
    // Without a weaker neighbour a single group is kept, so moving down a rank never empties the
    // list.
    if (groups.size() > 1) groups.erase(std::ranges::find(groups, highest));
  }
  // Needed after the step above, which appends the weakest group at the end.
  std::ranges::stable_sort(groups, {}, &TeamPowerGroupInfo::groupNumber);
  return groups;
}

const RecordList<TeamPowerGroupInfo>& Data::GetRankingTeamPowerGroupInfoList(
    int32_t teamPower, Define::RankingDifficultyLevel rankingDifficultyLevel, bool rankDownEnabled) {
  const auto* groups = tables().f_rankingTeamPowerGroupInfoDictionary.Find(rankingDifficultyLevel);
  // An unknown difficulty is treated as an empty list and gives an empty result. The temporary
  // list lives until the call is over, and the returned reference points to the scratch list, not
  // to it.
  return GetTeamPowerGroupInfoList(groups != nullptr ? *groups : RecordList<TeamPowerGroupInfo>(), teamPower,
                                   rankDownEnabled);
}
const RecordList<TeamPowerGroupInfo>& Data::GetMultiTeamPowerGroupInfoList(int32_t teamPower, bool rankDownEnabled) {
  return GetTeamPowerGroupInfoList(tables().f_multiTeamPowerGroupInfoList, teamPower, rankDownEnabled);
}

const ClassInfo* Data::GetClassInfoByClassNumber(int32_t classNumber) {
  return First(tables().f_classInfoList, [&](const ClassInfo& info) { return info.CanUseByClassNumber(classNumber); });
}

const ClassInfo* Data::GetClassInfoByNumTrophy(int32_t numTrophy) {
  constexpr int32_t LEAST = 50, MOST = 6999;
  const auto& classes = tables().f_classInfoList;
  // Counts outside the limits are treated as the nearest limit: 0 trophies are looked up as 50,
  // and 9000 as 6999.
  const int32_t trophies = std::clamp(numTrophy, LEAST, MOST);
  if (auto* info = First(classes, [&](const ClassInfo& info) { return info.CanUseByNumTrophy(trophies); })) return info;
  // If no class takes the count, the last one does, provided its maximum has been reached. This
  // relies on the highest class standing at the end of the list. A count in a gap further down
  // gives null.
  return !classes.empty() && trophies >= classes.back()->trophyNumMax ? classes.back() : nullptr;
}

// Gachas, shops and rewards

GachaInfo* Data::GetTutorialGachaInfo() {
  // Tutorial gachas have to be asked for here, because `GetGachaInfoList` does not include their
  // type.
  return records::Find(tables().f_gachaInfoLists[Define::GachaType::Tutorial], Define::GACHA_ID_TUTORIAL);
}

RecordList<GachaInfo> Data::GetGachaInfoList(bool possessionTicketOnly, bool all, int64_t unixTime) {
  using enum Define::GachaType;
  RecordList<GachaInfo> gachas;
  for (const Define::GachaType type : {Normal, Event, StepUp, StepUpDetail, Ticket, Weekly})
    std::ranges::copy_if(tables().f_gachaInfoLists[type], std::back_inserter(gachas), [=](const GachaInfo* gacha) {
      // The restriction concerns ticket gachas alone: those whose ticket the player does not have
      // are dropped, even with `all`. The other types pass unchanged.
      const bool playable = type != Ticket || !possessionTicketOnly || Reward::GetNumPossessions(gacha->costID) != 0;
      return playable && (all || gacha->CanUse(unixTime));
    });
  // Highest `sort` first. Because the sort is stable, gachas of equal value keep the order of the
  // types above.
  std::ranges::stable_sort(gachas, std::greater(), &GachaInfo::sort);
  return gachas;
}

const std::vector<int32_t>& Data::GetWeeklyRotationGachaIDList() {
  std::vector<int32_t>& IDs = tables().f_weeklyRotationGachaIDList;
  // Built anew on each call, so a reference from an earlier call shows the new content.
  IDs.clear();
  for (const GachaWeeklyRotationInfo* week : tables().f_gachaWeeklyRotationInfoList) IDs.push_back(week->gachaIDs[0]);
  return IDs;
}

const RecordList<ShopInfo>& Data::GetShopInfoList(bool all, int64_t unixTime) {
  DataTables& t = tables();
  // With `all` this is the table itself, which the sort below then reorders in place. Otherwise it
  // is the scratch list.
  RecordList<ShopInfo>& shops =
      all ? t.f_shopInfoList : Choose(t.f_shopInfoList, t.f_tempShopInfoList, [&](const ShopInfo& shop) {
        // Shops of these two types are left out even when they are open; with `all` they are
        // included.
        const bool hidden = shop.type == Define::ShopType::RealMoney || shop.type == Define::ShopType::Other;
        return !hidden && shop.CanUse(unixTime);
      });
  std::ranges::stable_sort(shops, {}, &ShopInfo::sort);
  return shops;
}

const SpecialRewardInfo* Data::GetSpecialRewardInfo(int32_t specialRewardUniqueID) {
  // The unique ID begins with the ID of its reward list: 120003 divided by 10000 gives list 12.
  // The whole ID is then compared within that list.
  const auto* rewards = GetSpecialRewardInfoList(specialRewardUniqueID / 10000);
  if (rewards == nullptr) return nullptr;
  return First(*rewards, [&](const SpecialRewardInfo& reward) { return reward.uniqueID == specialRewardUniqueID; });
}

const SpecialRewardInfo* Data::GetCanUsedSpecialRewardInfo(int32_t stageID) {
  // The level is fixed, so for a normal or pickup stage the reward is taken from its record at
  // `Lv1`.
  const StageInfo* stage = GetStageInfo(stageID, Define::DifficultyLevel::Lv1);
  const auto* rewards = stage != nullptr ? GetSpecialRewardInfoList(stage->specialRewardID) : nullptr;
  if (rewards == nullptr) return nullptr;
  return First(*rewards, [](const SpecialRewardInfo& reward) { return reward.CanUsed(); });
}

const RecordList<LoginBonusInfo>& Data::GetLoginBonusInfoList(bool all, int64_t unixTime) {
  DataTables& t = tables();
  // Sorts the table itself, highest `sort` first, before it is filtered. Filtering keeps the
  // order, so both kinds of result come out sorted.
  std::ranges::stable_sort(t.f_loginBonusInfoList, std::greater(), &LoginBonusInfo::sort);
  return Open(t.f_loginBonusInfoList, t.f_tempLoginBonusInfoList, all, unixTime);
}

// Home, boards and tips

const StampInfo* Data::GetStampInfoAtRandom(Define::StampAttribute stampAttribute) {
  const RecordList<StampInfo>& stamps =
      Choose(tables().f_stampInfoList, tables().f_tempStampInfoList, [&](const StampInfo& stamp) {
        return std::ranges::find(stamp.attributes, stampAttribute) != stamp.attributes.end();
      });
  // The empty list is handled first, because the bound below would become -1 for it. A single
  // stamp gives the bounds 0 and 0.
  return stamps.empty() ? nullptr : stamps[Random::NextInt(static_cast<int32_t>(stamps.size()) - 1, 0)];
}

int32_t Data::GetPowerUpBoardInfoIndex(int32_t powerUpBoardID) {
  const auto& boards = tables().f_powerUpBoardInfoList;
  const auto board = std::ranges::find(boards, powerUpBoardID, &PowerUpBoardInfo::ID);
  // The index refers to the full list of boards. It does not fit the filtered list that
  // `GetPowerUpBoardInfoList` returns without `all`.
  return board == boards.end() ? -1 : static_cast<int32_t>(board - boards.begin());
}

RecordList<TipsInfo> Data::GetTipsInfoList(TipsType tipsType, int32_t index) {
  DataTables& t = tables();
  // The lists are returned as copies. World view tips leave the switch to be filtered by `index`,
  // which has no effect on the other types, and an unknown type gives an empty list.
  switch (tipsType) {
    case TipsType::Normal: return t.f_tipsNormalInfoList;
    case TipsType::Proverb: return t.f_tipsProverbInfoList;
    case TipsType::Victory: return t.f_tipsVictoryInfoList;
    case TipsType::WorldView: break;
    default: return {};
  }
  RecordList<TipsInfo> tips;
  return Choose(t.f_tipsWorldViewInfoList, tips, [&](const TipsInfo& tip) { return tip.worldViewType == index; });
}

}  // namespace Orvane
