/*
 * Works out which stadiums the player can see, open and enter, from the stage tables and the save
 * data. CreateList builds the listing, FindUnlocked goes over the same listing again once more
 * fans have come, and Unlock writes the opening date. The listing shares its StageEntity objects
 * with the save, so a date written here counts there at once. CheckTeam and GetMatchingRange hold
 * a team against the stage's rules and find the power of its opponents.
 */
#include "rules/StadiumProgress.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"

#include <algorithm>

namespace Orvane::StadiumProgress {

namespace {

std::shared_ptr<StageEntity> EntityOf(const StageInfo& stage) {
  // The reference points into the save's dictionary, so a missing record is created there and the
  // result is never null.
  auto& entity = Work().serverSaveData->stageDictionary[stage.ID][Define::DifficultyLevel::Lv1];
  if (entity == nullptr) entity = std::make_shared<StageEntity>(stage.ID, Define::DifficultyLevel::Lv1);
  return entity;
}

bool IsReleased(const StageInfo& stage) {
  // A condition with a stage ID below 1 asks for nothing, and an empty list passes. A stage
  // without a record counts as not won.
  return std::ranges::all_of(stage.releaseConditionInfos, [](const StageReleaseConditionInfo& condition) {
    const auto before = StageEntity::Find(condition.releaseStageID);
    return condition.releaseStageID < 1 || (before != nullptr && before->firstClearDate > 0);
  });
}

/// True when the fans have opened it now.
bool CheckUnlock(const StageInfo& stage, StageEntity& entity, int32_t fans) {
  if (entity.unlockDate > 0) return false;
  const StageUnlockConditionInfo& condition = stage.unlockConditionInfos.front();
  // Dated at once, but the next line still returns false for this type, so such a stadium is not
  // reported as newly opened here.
  if (condition.type == Define::UnlockCondition::None) entity.unlockDate = Work().GetUnixTime();
  if (condition.type != Define::UnlockCondition::NumOfFan || fans < condition.param[0] || !IsReleased(stage)) return false;
  // A stadium whose parent is already open has nothing to announce; ReplaceParent hands it the
  // parent's date instead.
  const auto parent = stage.parentStageID > 0 ? StageEntity::Find(stage.parentStageID) : nullptr;
  return parent == nullptr || parent->unlockDate < 1;
}

bool IsOpen(const StageInfo& stage, int64_t now) {
  const EventInfo* event = stage.eventID > 0 ? Data::GetEventInfo(stage.eventID) : nullptr;
  return stage.CanUse(now) && (stage.eventID < 1 || (event != nullptr && event->IsOpening(now)));
}

/// For a while an event's stadium stands where its parent does.
void ReplaceParent(Listing& list, Info& child) {
  const int32_t parentID = child.multiStageInfo->parentStageID;
  // Searches what has been listed so far, so the parent has to come before its child in the table.
  const auto parent = std::ranges::find(list.infoList, parentID, [](const Info& info) { return info.multiStageInfo->ID; });
  if (parentID < 1 || parent == list.infoList.end()) return;
  // What is needed from the parent is copied before the erase, which invalidates the iterator. Its
  // waiting ID goes too; CreateList then adds the child's, as `unlocked` has been carried over.
  child.stageEntity->unlockDate = parent->stageEntity->unlockDate.value();
  child.unlocked |= parent->unlocked;
  list.infoList.erase(parent);
  std::erase(list.unlockStageIDs, parentID);
}

template <class F>
int32_t CountMembers(const TeamEntity& team, F counts) {
  int32_t num = 0;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    const auto member = Work().serverSaveData->GetCharacterEntity(team.memberIDs[i]);
    num += member != nullptr && counts(*member);
  }
  return num;
}

TeamError CheckParticipation(const ParticipationInfo& rule, const TeamEntity& team, int32_t teamPower) {
  using enum Define::Participation;
  const auto& param = rule.typeParams;
  const auto count = [&](auto fits) {
    return CountMembers(team, [&](const CharacterEntity& member) { return fits(+member.rarity()); });
  };
  const auto refuse = [](bool refused) { return refused ? TeamError::Prohibition : TeamError::None; };
  const auto isFirst = [&](int32_t rarity) { return rarity == param[0]; };
  // With params {5, 2}, IncludeSpecifiedRarity refuses a team with one member of rarity 5 and
  // accepts two, while RestrictSpecifiedRarity accepts one and refuses two. A type without a case
  // lets the team through.
  switch (rule.type) {
    case AvaliableRarity:
      return refuse(count([&](int32_t rarity) { return std::ranges::find(param, rarity) == param.end(); }) > 0);
    case AvailableRarityRange: return refuse(count([&](int32_t rarity) { return rarity < param[0] || rarity > param[1]; }) > 0);
    case IncludeSpecifiedRarity: return refuse(count(isFirst) < param[1]);
    case RestrictSpecifiedRarity: return refuse(count(isFirst) >= param[1]);
    case AvaliableAttribute:
      return refuse(CountMembers(team, [&](const CharacterEntity& member) { return +member.info()->attribute != param[0]; }) > 0);
    case AvaliableTeamPowerRange:
      return teamPower < param[0] || teamPower > param[1] ? TeamError::ShortageTeamPower : TeamError::None;
  }
  return TeamError::None;
}

}  // namespace

Listing CreateList() {
  Listing list;
  const MultiModeInfo* mode = Data::GetMultiModeInfo(Define::STADIUM_SELECT_ID);
  if (mode == nullptr) return list;
  const int32_t fans = WorkArea::GetTotalFanNum();
  for (StageInfo* stage : mode->stageInfoList) {
    Info info{.stageEntity = EntityOf(*stage), .multiStageInfo = stage};
    // The boost and the unlock are checked before the period, so the records of closed stadiums
    // are kept up to date as well.
    UpdateBoost(*info.stageEntity);
    info.unlocked = CheckUnlock(*stage, *info.stageEntity, fans);
    if (!IsOpen(*stage, Work().GetUnixTime())) continue;
    ReplaceParent(list, info);
    if (info.unlocked) list.unlockStageIDs.push_back(stage->ID);
    list.infoList.push_back(std::move(info));
  }
  std::ranges::stable_sort(list.infoList, {}, [](const Info& info) { return info.multiStageInfo->sort; });
  return list;
}

void FindUnlocked(Listing& list) {
  const int32_t fans = WorkArea::GetTotalFanNum();
  for (Info& info : list.infoList) {
    // Skipping those already marked keeps an ID from entering the list twice when this is called
    // again.
    if (info.unlocked || !CheckUnlock(*info.multiStageInfo, *info.stageEntity, fans)) continue;
    info.unlocked = true;
    list.unlockStageIDs.push_back(info.multiStageInfo->ID);
  }
}

void Unlock(const Info& info) {
  info.stageEntity->unlockDate = Work().GetUnixTime();
  // The parent is opened along with it, so it is open too once the event's stadium no longer takes
  // its place.
  if (const auto parent = StageEntity::Find(info.multiStageInfo->parentStageID)) parent->unlockDate = Work().GetUnixTime();
}

void UpdateBoost(StageEntity& stage) {
  // A third victory brings numWins to 3, past the limit, so the chain ends even with time left.
  if (GetBoostTimeLeft(stage) < 1 || stage.numWins > POWER_UP_MAX_RATE) stage.boostDate = stage.numWins = 0;
}

// 0, 1 and 2 victories give 1, 2 and 4; the clamp keeps the shift within that range.
int32_t GetMagnification(const StageEntity& stage) { return 1 << std::clamp<int32_t>(stage.numWins, 0, POWER_UP_MAX_RATE); }

int32_t GetBoostTimeLeft(const StageEntity& stage) {
  // With boostDate 1000 there are 200 seconds left at 1100 and none from 1300 on. The upper limit
  // keeps a clock that was set back from showing more than BOOST_TIME.
  return stage.boostDate < 1
             ? 0
             : static_cast<int32_t>(std::clamp<int64_t>(stage.boostDate + BOOST_TIME - Work().GetUnixTime(), 0, BOOST_TIME));
}

bool IsSoccerBattle(const StageInfo& stage) {
  const StageSettingInfo* setting = Data::GetStageSettingInfo(stage.ID, Define::DifficultyLevel::Lv1);
  return setting != nullptr && setting->formMatchInfo != nullptr &&
         setting->formMatchInfo->type == Define::FormMatchType::SoccerBattle;
}

std::string GetPowerText(const StageInfo& stage) {
  if (stage.maxTeamPowers > 0) return engine::FormatText("{0:N0}–{1:N0}", std::max(stage.minTeamPowers, 0), stage.maxTeamPowers);
  return stage.minTeamPowers > 0 ? engine::FormatText("{0:N0}+", stage.minTeamPowers) : "";
}

int32_t CalcTeamPower(const StageInfo& stage, const TeamParam& team) {
  return team.CalcTeamPower(IsSoccerBattle(stage) ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All, true);
}

TeamError CheckTeam(const StageInfo& stage, const TeamEntity& team, int32_t teamPower) {
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i)
    if (team.memberIDs[i] == -1) return TeamError::ShortageMainTeam;
  for (const ParticipationInfo* rule : stage.participationInfos) {
    const TeamError error = rule == nullptr ? TeamError::None : CheckParticipation(*rule, team, teamPower);
    if (error != TeamError::None) return error;
  }
  return TeamError::None;
}

PowerRange GetMatchingRange(const StageInfo& stage, int32_t teamPower) {
  const auto* trophy = Work().serverSaveData->trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID);
  const auto& groups = Data::GetMultiTeamPowerGroupInfoList(teamPower, trophy != nullptr && (*trophy)->CanTeamPowerGroupDown());
  if (groups.empty()) return {0, -1};
  PowerRange range{groups.front()->minTeamPowers, groups.front()->maxTeamPowers};
  for (const TeamPowerGroupInfo* group : groups) {
    // Groups of 1000–2000 and 2000–3500 give 1000–3500; a stage minimum of 1500 then makes it
    // 1500–3500. A minimum above the maximum reads as nobody.
    range.min = std::min(range.min, group->minTeamPowers);
    range.max = std::max(range.max, group->maxTeamPowers);
  }
  range.min = std::max(range.min, stage.minTeamPowers);
  return range;
}

}  // namespace Orvane::StadiumProgress
