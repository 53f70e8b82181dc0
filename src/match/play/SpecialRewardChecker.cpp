/*
 * Counts progress towards a stadium's special reward and tells whether it has been earned. The
 * count starts from what the stage entity holds, and the handlers for scores, used moves and wins
 * raise a temporary copy. DetermineSpecialReawerdCount writes that copy back, and
 * IsGetSpecialReward reads the stage's count, so it has to be asked after the write. Without a
 * reward record, or without a condition in it, the handlers do nothing and no reward is given.
 */
#include "match/play/SpecialRewardChecker.h"

#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "match/play/Character.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"

namespace Orvane {

using Condition = Define::SpecialRewardCondition;

namespace {

bool IsMine(const Character* character) { return character != nullptr && character->GetTeam() == WorkArea::GetMyTeam(); }

template <class F>
int32_t CountMembers(const TeamParam& team, F counts) {
  int32_t num = 0;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    const CharacterInfo* member = Data::GetCharacterInfo(team.teamEntity->memberIDs[i]);
    // The null test comes first, so the predicate never sees a place whose ID has no record.
    num += member != nullptr && counts(*member);
  }
  return num;
}

/// Which of a condition's numbers says how often.
size_t NeededAt(Condition condition) {
  // The group conditions keep the group at 0, the members needed at 1 and the wins needed at 2.
  // With {7, 3, 5}, five wins are needed, each with at least three members of group 7. A named
  // character has its ID at 0 and the wins at 1.
  switch (condition) {
    case Condition::WinOfSpecifiedCharacter: return 1;
    case Condition::WinOfSpecifiedAffiliationCharacter:
    case Condition::WinOfSpecifiedSeriesCharacter: return 2;
    default: return 0;
  }
}

}  // namespace

std::shared_ptr<SpecialRewardChecker> SpecialRewardChecker::Create(const StageInfo& stageInfo) {
  if (stageInfo.category != StageCategory::Stadium) return nullptr;
  auto stage = StageEntity::Find(stageInfo);
  return stage == nullptr ? nullptr : std::make_shared<SpecialRewardChecker>(std::move(stage));
}

// The later initialisers read f_stageEntity, so it must stay the first of these members in the
// class, and the stage must not be null. The count is a copy: a match that is broken off leaves
// the stage's own count alone.
SpecialRewardChecker::SpecialRewardChecker(std::shared_ptr<StageEntity> stageEntity)
    : f_stageEntity(std::move(stageEntity)), f_specialRewardInfo(Data::GetSpecialRewardInfo(f_stageEntity->specialRewardID)),
      f_tempSpecialRewardCount(f_stageEntity->specialRewardCount) {
  // A reward without a condition is treated as no reward, so the other methods test one pointer
  // and then read conditionInfo freely.
  if (f_specialRewardInfo != nullptr && f_specialRewardInfo->conditionInfo == nullptr) f_specialRewardInfo = nullptr;
}

void SpecialRewardChecker::ProcessScoreUpdated(const Character* shootedCharacter) {
  if (f_specialRewardInfo != nullptr && f_specialRewardInfo->conditionInfo->type == Condition::NumTotalScores)
    f_tempSpecialRewardCount += IsMine(shootedCharacter);
}

void SpecialRewardChecker::ProcessSpecialMoveUsed(const Character& usedCharacter, const SpecialMoveInfo& specialMoveInfo,
                                                  SpecialMoveUseTiming specialMoveUseTiming) {
  if (f_specialRewardInfo == nullptr || !IsMine(&usedCharacter)) return;
  const Condition condition = f_specialRewardInfo->conditionInfo->type;
  // The condition has a single type, so one move adds 1 at most, even a chained shot that is also
  // an override.
  f_tempSpecialRewardCount +=
      condition == Condition::NumUsedSpecialMoves ||
      (condition == Condition::NumShootChains && specialMoveUseTiming == SpecialMoveUseTiming::ShootChain) ||
      (condition == Condition::NumOverrides && specialMoveInfo.category == Define::SpecialMoveCategory::Override);
}

void SpecialRewardChecker::ProcessGameClear(const TeamParam& myTeamParam) {
  if (f_specialRewardInfo == nullptr) return;
  const auto& param = f_specialRewardInfo->conditionInfo->typeParams;
  const auto count = [&](auto counts) { return CountMembers(myTeamParam, counts); };
  switch (f_specialRewardInfo->conditionInfo->type) {
    case Condition::NumWins: f_tempSpecialRewardCount += 1; return;
    case Condition::WinOfSpecifiedCharacter:
      // The comparison adds 0 or 1, so a win counts once however many members fit. Either of the
      // character's two IDs will do.
      f_tempSpecialRewardCount +=
          count([&](const CharacterInfo& member) { return member.ID == param[0] || member.shortID == param[0]; }) > 0;
      return;
    case Condition::WinOfSpecifiedAffiliationCharacter:
      // With {7, 3, 5}, a team with four members of affiliation 7 adds 1 and a team with two adds
      // nothing.
      f_tempSpecialRewardCount +=
          count([&](const CharacterInfo& member) { return member.affiliationNo == param[0]; }) >= param[1];
      return;
    case Condition::WinOfSpecifiedSeriesCharacter:
      f_tempSpecialRewardCount += count([&](const CharacterInfo& member) { return +member.series == param[0]; }) >= param[1];
      return;
    default: return;
  }
}

// Const covers the pointer and not the stage behind it. The count is assigned, not added, so a
// second call changes nothing.
void SpecialRewardChecker::DetermineSpecialReawerdCount() const { f_stageEntity->specialRewardCount = f_tempSpecialRewardCount; }

bool SpecialRewardChecker::IsGetSpecialReward() const {
  if (f_specialRewardInfo == nullptr) return false;
  const SpecialRewardConditionInfo& condition = *f_specialRewardInfo->conditionInfo;
  return f_stageEntity->specialRewardCount >= condition.typeParams[NeededAt(condition.type)];
}

}  // namespace Orvane
