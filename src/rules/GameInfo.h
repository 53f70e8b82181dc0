#pragma once

#include "masterdata/Stages.h"

#include <array>
#include <cstdint>
#include <string>

namespace Orvane {

/// What a match is played for, where and by which rules. Format and victory condition are copies: a match may change them.
class GameInfo {
 public:
  GameInfo(int32_t stageID, Define::DifficultyLevel difficultyLevel) { ResetStage(stageID, difficultyLevel); }
  /// Keeps what does not belong to the stage.
  void ResetStage(int32_t stageID, Define::DifficultyLevel difficultyLevel);

  StageInfo* stageInfo() const { return f_stageInfo; }
  std::string GetVictoryConditionText() const {
    return StageSettingInfo::GetVictoryConditionText(&formMatchInfo, victoryConditionInfo);
  }
  /// Whatever else ends a match ends it in its only period.
  bool HasSecondHalf() const { return victoryConditionInfo.type == Define::VictoryCondition::None; }
  /// What a sheet promises the victory for, in one line.
  std::string GetAimText() const;
  static std::string GetRuleText(int32_t);
  bool IsPlayingStory() const;

  int32_t fieldID = -1;
  FormMatchInfo formMatchInfo;
  VictoryConditionInfo victoryConditionInfo;
  /// What the start takes, and what there was before: it is given back when the start is cancelled.
  int32_t cost = 0, valueBeforeConsumeCost = 0;
  int32_t autoRestartCount = 0;
  int32_t rankingID = 0, rankingAcquiredScore = 0;
  Define::RankingPowerCorrectionType rankingPowerCorrectionType{};
  /// The rules of friend battles; -1 is no rule.
  std::array<int32_t, Define::GAME_RULE_NUM> ruleIDs{-1, -1, -1};
  std::string requestKey;
  bool host = false;
  Define::BattleMatchedType battleMatchedType = Define::BattleMatchedType::Data;
  int64_t startUnixTime = 0;

 private:
  StageInfo* f_stageInfo = nullptr;
};

}  // namespace Orvane
