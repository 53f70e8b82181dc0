/*
 * Keeps the normal and the secret feats of one stage and turns the events of the match into
 * cleared flags and counts. The constructor fills both rows and marks the feats that hold from the
 * start. Each Process method hands a function to Each, which runs it over the feats, and the kind
 * of a feat decides what its parameters mean. Most kinds are set with |= and stay cleared, while a
 * few can be lost again. Store and Restore carry flags and counts by position, so both need a
 * checker built from the same stage.
 */
#include "match/play/AchievementChecker.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Teams.h"
#include "match/core/Clocks.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "player/GameSaveData.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"

#include <algorithm>

namespace Orvane {

namespace {

using Kind = Define::Achievement;
using Achievement = AchievementChecker::Achievement;
using Params = std::array<int32_t, AchievementInfo::PARAM_NUM>;

// As the first parameter of a tactics feat, this value accepts tactics of any type.
constexpr int32_t ANY_TACTICS = 3;

bool IsMine(GameTeam team) { return team == WorkArea::GetMyTeam(); }
// Null belongs to nobody, so a goal without a known shooter fails this test.
bool IsMine(const Character* character) { return character != nullptr && IsMine(character->GetTeam()); }

/// How long the half is, without what is added to it.
int32_t GetRemainingSeconds() { return static_cast<int32_t>(Clocks::RemainingTime(Match().clock, false) / 1'000'000); }

// With 3 needed, the first two calls leave the flag alone and the third sets it. The value goes on
// growing afterwards, and the flag is not taken back here.
void Count(Achievement& achievement, int32_t needed, int32_t num = 1) {
  achievement.value += num;
  achievement.cleared |= achievement.value >= needed;
}

/// Feats may name any form of a character, by what all of them share.
bool IsNamed(int32_t characterID, int32_t named) {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  return characterID == named || (info != nullptr && info->shortID == named);
}

template <class F>
int32_t CountMembers(const TeamParam& team, F counts) {
  int32_t num = 0;
  // What stands in a place is handed on unchecked, so the function passed in has to cope with an
  // ID that leads to no data.
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) num += counts(team.teamEntity->memberIDs[i]);
  return num;
}
/// Those that the player has.
template <class F>
int32_t CountOwned(const TeamParam& team, F counts) {
  return CountMembers(team, [&](int32_t ID) {
    const auto character = Work().serverSaveData->GetCharacterEntity(ID);
    return character != nullptr && counts(*character);
  });
}

// These kinds start as cleared, and an event in one of the Process methods takes them away. A new
// kind of this sort needs an entry here, or it could never be cleared.
bool HoldsFromStart(Kind kind) {
  return kind == Kind::NotUseSpecialMove || kind == Kind::ClearWithoutTakingPoints ||
         kind == Kind::ClearWithoutUsingSpecialMove || kind == Kind::ClearWithoutUsingTacticsOfOffenseOfDiffense;
}

}  // namespace

AchievementChecker::AchievementChecker(const StageInfo& stageInfo) {
  auto& [normal, secret] = f_achievements;
  // Null entries are kept, so that an index in this row stays the index in the stage's own list.
  for (const AchievementInfo* info : stageInfo.achievementInfos[+Category::Normal]) normal.push_back({info});
  for (const StageInfo* opened : stageInfo.unlockStageInfoList) {
    for (const StageReleaseConditionInfo& condition : opened->releaseConditionInfos) {
      // Another stage's condition matters here when it names this stage and has a secret feat; -1
      // stands for none.
      if (condition.releaseStageID == stageInfo.ID && condition.secretAchievementID != -1)
        secret.push_back({condition.secretAchievementInfo, opened->ID});
    }
  }
  // Runs after both rows are filled, since it sets the starting flag of secret feats as well.
  Each([](Achievement& achievement, Kind kind, const Params&) { achievement.cleared = HoldsFromStart(kind); });
}

// Hands the stored feat on by reference, so changes last. Places without a feat are skipped, which
// spares the callers a null check.
template <class F>
void AchievementChecker::Each(F f) {
  for (auto& row : f_achievements) {
    for (Achievement& achievement : row) {
      if (achievement.achievementInfo != nullptr)
        f(achievement, achievement.achievementInfo->type, achievement.achievementInfo->typeParams);
    }
  }
}

bool AchievementChecker::IsAchievementCleared(Category achievementCategory, int32_t index) const {
  const auto& row = f_achievements[static_cast<size_t>(+achievementCategory)];
  // An index outside the row reads as not cleared.
  return index >= 0 && index < std::ssize(row) && row[static_cast<size_t>(index)].cleared;
}

std::vector<int32_t> AchievementChecker::GetSecretAchivementClearStageIDList() const {
  std::vector<int32_t> stageIDs;
  // The last row holds the secret feats. A stage with two cleared conditions is listed twice.
  for (const Achievement& achievement : f_achievements.back()) {
    if (achievement.cleared) stageIDs.push_back(achievement.releaseStageID);
  }
  return stageIDs;
}

void AchievementChecker::Store(GameSnapshot& snapshot) const {
  snapshot.achievementInfos.clear();
  for (const auto& row : f_achievements) {
    auto& saved = snapshot.achievementInfos.emplace_back();
    // The feats themselves are not saved, just their progress, in the order of the row.
    for (const Achievement& achievement : row) saved.push_back({achievement.cleared, achievement.value});
  }
}

void AchievementChecker::Restore(const GameSnapshot& snapshot) {
  // Where the lengths differ, the shorter one sets the end, and feats beyond it keep what they
  // had.
  for (size_t i = 0; i < std::min(f_achievements.size(), snapshot.achievementInfos.size()); ++i) {
    const auto& saved = snapshot.achievementInfos[i];
    for (size_t slot = 0; slot < std::min(f_achievements[i].size(), saved.size()); ++slot) {
      f_achievements[i][slot].cleared = saved[slot].cleared;
      f_achievements[i][slot].value = saved[slot].value;
    }
  }
}

// The match

void AchievementChecker::ProcessGameStart(const TeamParam& myTeamParam) {
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    // The formation feat is gained here and can only be lost later, in ProcessFormationChanged.
    if (kind == Kind::ClearByFormation) achievement.cleared |= myTeamParam.teamEntity->formationID == p[0];
  });
}

void AchievementChecker::ProcessScoreUpdated(GameTeam scored, const Character* shootedCharacter, GameShootType shootType,
                                             SpecialMoveUseTiming specialMoveUseTiming, GameHalf gameHalf, bool passComboUsed) {
  const int32_t score = Match().side(WorkArea::GetMyTeam()).points.score();
  // Dropping the last two digits of the display time leaves the minutes: 2345 gives 23.
  const int32_t minutes = Clocks::DisplayTime(Match().clock) / 100;
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    // A goal for the other side can only take a feat away. The return leaves this function alone,
    // and Each goes on with the next feat.
    if (!IsMine(scored)) {
      if (kind == Kind::ClearWithoutTakingPoints) achievement.cleared = false;
      return;
    }
    // What the other side puts into its own net stands on the board, and is nobody's feat.
    const bool byBoard = kind == Kind::EarnScoresBySpecifiedTimeRemaining || kind == Kind::ScorePoints;
    // Past this line the shooter is not null for the kinds that look at him; the two that go by
    // the board must not touch him.
    if (!byBoard && !IsMine(shootedCharacter)) return;
    switch (kind) {
      case Kind::EarnScoresBySpecifiedTimeRemaining:
        // Both have to hold at the same goal. With 600 and 2, a second goal with 700 seconds left
        // clears the feat; with 500 left it does not.
        achievement.cleared |= GetRemainingSeconds() >= p[0] && score >= p[1];
        break;
      case Kind::ScorePoints: achievement.cleared |= score >= p[0]; break;
      case Kind::EarnScoresNormallyWithShots:
        if (shootType == GameShootType::Normal) Count(achievement, p[0]);
        break;
      case Kind::GetScoreOfPassCombo:
        // Either sign is enough, and a goal that shows both still counts once.
        if (specialMoveUseTiming == SpecialMoveUseTiming::PassCombo || passComboUsed) Count(achievement, p[0]);
        break;
      case Kind::GetScoreOfShootChain:
        if (specialMoveUseTiming == SpecialMoveUseTiming::ShootChain) Count(achievement, p[0]);
        break;
      case Kind::EarnScoresWithCharacters:
        if (IsNamed(shootedCharacter->GetID(), p[0])) Count(achievement, p[1]);
        break;
      case Kind::EarnScoresBySpecifiedTurnRemaining:
        if (Clocks::RemainingTurns(Match().clock) >= p[0]) Count(achievement, p[1]);
        break;
      case Kind::GetScoreInHalfFirst:
        // The minute itself is included: with 15, a goal at 1559 counts and one at 1600 does not.
        if (gameHalf == GameHalf::First && minutes <= p[0]) Count(achievement, p[1]);
        break;
      // The clock goes on from the first half: an early goal counts as well.
      case Kind::GetScoreInHalfSecond:
        if (minutes <= p[0]) Count(achievement, p[1]);
        break;
      default: break;
    }
  });
}

void AchievementChecker::ProcessSpecialMoveUsed(const Character& character, const SpecialMoveInfo& specialMoveInfo,
                                                SpecialMoveUseTiming specialMoveUseTiming) {
  if (!IsMine(&character)) return;
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    switch (kind) {
      // Loses the feat when the move has the type named by the parameter; moves of other types
      // leave it as it was.
      case Kind::NotUseSpecialMove: achievement.cleared &= +specialMoveInfo.type != p[0]; break;
      case Kind::ClearWithoutUsingSpecialMove: achievement.cleared = false; break;
      case Kind::PerformComboShoot:
        if (specialMoveUseTiming == SpecialMoveUseTiming::PassCombo) Count(achievement, p[0]);
        break;
      case Kind::PerformShootChain:
        if (specialMoveUseTiming == SpecialMoveUseTiming::ShootChain) Count(achievement, p[0]);
        break;
      case Kind::PerformOverrideSpecialMove:
        if (specialMoveInfo.category == Define::SpecialMoveCategory::Override) Count(achievement, p[0]);
        break;
      default: break;
    }
  });
}

void AchievementChecker::ProcessSpecialMoveSucceeded(const Character& character, const SpecialMoveInfo& specialMoveInfo,
                                                     SpecialMoveUseTiming specialMoveUseTiming, bool counterShoot) {
  if (!IsMine(&character)) return;
  // This bars counter shots and moves with the ID -1 from the first two kinds below. The shoot
  // block does not ask for it.
  const bool counted = specialMoveInfo.ID != -1 && !counterShoot;
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    switch (kind) {
      case Kind::SucceedTheSpecialMove:
        // Here the first parameter is the type and the second the number; the kinds without a type
        // have their number first.
        if (counted && +specialMoveInfo.type == p[0]) Count(achievement, p[1]);
        break;
      case Kind::SucceedTheAllSpecialMove:
        if (counted) Count(achievement, p[0]);
        break;
      case Kind::SucceedShootBlock:
        if (specialMoveUseTiming == SpecialMoveUseTiming::ShootBlock && specialMoveInfo.type == Define::SpecialMoveType::Block)
          Count(achievement, p[0]);
        break;
      default: break;
    }
  });
}

void AchievementChecker::ProcessPassSucceeded(const Character& passedCharacter, bool flyPassSucceeded) {
  if (!IsMine(&passedCharacter)) return;
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    // A fly pass counts for both kinds, any other pass for SucceedPass alone.
    if (kind == Kind::SucceedPass || (kind == Kind::SucceedFlyPass && flyPassSucceeded)) Count(achievement, p[0]);
  });
}

void AchievementChecker::ProcessTacticsUsed(GameTeam team, const TacticsInfo& tacticsInfo) {
  if (!IsMine(team)) return;
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    // Worked out for each feat, but it has a meaning only where the first parameter is a type. For
    // ActivateTacticsFixedID that parameter is an ID, so its line does not use this.
    const bool meant = p[0] == ANY_TACTICS || +tacticsInfo.type == p[0];
    if (kind == Kind::ActivateTacticsOfOffenseOfDefense && meant) Count(achievement, p[1]);
    if (kind == Kind::ActivateTacticsFixedID && tacticsInfo.ID == p[0]) Count(achievement, p[1]);
    if (kind == Kind::ClearWithoutUsingTacticsOfOffenseOfDiffense && meant) achievement.cleared = false;
  });
}

void AchievementChecker::ProcessFormationChanged(const TeamEntity& myTeamEntity) {
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    // With formation 4 asked for, a change from 4 to 7 clears the flag, and going back to 4 does
    // not bring it back.
    if (kind == Kind::ClearByFormation) achievement.cleared &= myTeamEntity.formationID == p[0];
  });
}

void AchievementChecker::ProcessCharacterChanged() {
  Each([](Achievement& achievement, Kind kind, const Params& p) {
    if (kind == Kind::CharacterChange) Count(achievement, p[0]);
  });
}

// To be called once for a won match: the counting kinds add the team to their value, so a second
// call would count it twice.
void AchievementChecker::ProcessGameClear(const TeamParam& myTeamParam, const Character* shootedCharacter,
                                          GameShootType shootType) {
  const TeamEntity& team = *myTeamParam.teamEntity;
  Each([&](Achievement& achievement, Kind kind, const Params& p) {
    // The first parameter is the rarity, the second the number of members. With 4 and 3, a team of
    // rarities 5, 4, 4 and 3 passes "at least" with three members, but fails "equal" with two.
    const auto ofRarity = [&](auto compare) {
      Count(achievement, p[1],
            CountOwned(myTeamParam, [&](const CharacterEntity& member) { return compare(+member.rarity(), p[0]); }));
    };
    switch (kind) {
      case Kind::ClearBySpecifiedTimeRemaining: achievement.cleared |= GetRemainingSeconds() >= p[0]; break;
      case Kind::ClearBySpecifiedTurnRemaining: achievement.cleared |= Clocks::RemainingTurns(Match().clock) >= p[0]; break;
      case Kind::ClearWithShootSkill:
        achievement.cleared |= IsMine(shootedCharacter) && shootType == GameShootType::SpecialMove;
        break;
      case Kind::ClearByIncludingCharactersInTeam:
        achievement.cleared |=
            CountOwned(myTeamParam, [&](const CharacterEntity& member) { return IsNamed(member.ID(), p[0]); }) > 0;
        break;
      case Kind::ClearByCoach: achievement.cleared |= team.coachID == p[0]; break;
      case Kind::ClearbyManager: achievement.cleared |= team.managerID == p[0]; break;
      case Kind::ClearByGreaterThanOrEqualToRankCharactersInTeam: ofRarity(std::greater_equal<>()); break;
      case Kind::ClearByEqualToRankCharactersInTeam: ofRarity(std::equal_to<>()); break;
      case Kind::ClearByLessThanOrEqualToRankCharactersInTeam: ofRarity(std::less_equal<>()); break;
      case Kind::ClearByIncludingCharactersOfAffiliation:
        // Asks the master data by ID, so members count here even without an entity in the save
        // data, unlike those counted by rarity.
        Count(achievement, p[1], CountMembers(myTeamParam, [&](int32_t ID) {
                const CharacterInfo* info = Data::GetCharacterInfo(ID);
                return info != nullptr && info->affiliationNo == p[0];
              }));
        break;
      case Kind::CleaerByGreaterThanOfEqualToLimitBreakCharacterInTeam:
        Count(achievement, p[1],
              static_cast<int32_t>(std::ranges::count_if(myTeamParam.characterEntities, [&](const auto& member) {
                // The count is taken one higher: 1 is met without any limit break, and 3 needs two
                // of them.
                return member != nullptr && member->limitBreakCount() + 1 >= p[0];
              })));
        break;
      default: break;
    }
  });
}

}  // namespace Orvane
