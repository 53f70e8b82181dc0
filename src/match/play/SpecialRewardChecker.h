#pragma once

#include "framework/GameTypes.h"

#include <cstdint>
#include <memory>

namespace Orvane {

class Character;
class StageEntity;
class TeamParam;
struct SpecialMoveInfo;
struct SpecialRewardInfo;
struct StageInfo;

/// Counts what a stadium rewards once, over as many matches as it takes. The stage keeps the count from one match to the next.
class SpecialRewardChecker {
 public:
  /// Null for a match that is not played in a stadium.
  static std::shared_ptr<SpecialRewardChecker> Create(const StageInfo& stageInfo);
  explicit SpecialRewardChecker(std::shared_ptr<StageEntity> stageEntity);

  // What happens in the match
  void ProcessScoreUpdated(const Character* shootedCharacter);
  void ProcessSpecialMoveUsed(const Character& usedCharacter, const SpecialMoveInfo& specialMoveInfo,
                              SpecialMoveUseTiming specialMoveUseTiming);
  /// The match is won.
  void ProcessGameClear(const TeamParam& myTeamParam);

  /// The match has ended: the stage keeps what was counted.
  void DetermineSpecialReawerdCount() const;
  bool IsGetSpecialReward() const;
  const SpecialRewardInfo* info() const { return f_specialRewardInfo; }

  // For a match that goes on after a restart
  int32_t GetTempSpecialRewardCount() const { return f_tempSpecialRewardCount; }
  void SetTempSpecialRewardCount(int32_t count) { f_tempSpecialRewardCount = count; }

 private:
  const std::shared_ptr<StageEntity> f_stageEntity;
  const SpecialRewardInfo* f_specialRewardInfo;
  int32_t f_tempSpecialRewardCount;
};

}  // namespace Orvane
