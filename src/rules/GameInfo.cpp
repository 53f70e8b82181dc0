/*
 * Fills a match's description from the master data of a stage and level, and derives texts and the
 * story flag from it. The texts read the match's own format and condition, so they follow later
 * changes to these.
 */
#include "rules/GameInfo.h"

#include "masterdata/Data.h"

namespace Orvane {

// Without a setting the old values are still overwritten, by field -1 and default rules, so
// nothing of the previous stage's rules remains.
void GameInfo::ResetStage(int32_t stageID, Define::DifficultyLevel difficultyLevel) {
  f_stageInfo = Data::GetStageInfo(stageID, difficultyLevel);
  const StageSettingInfo* setting = Data::GetStageSettingInfo(stageID, difficultyLevel);
  fieldID = setting == nullptr ? -1 : setting->fieldID;
  formMatchInfo =
      setting == nullptr || setting->formMatchInfo == nullptr ? FormMatchInfo() : FormMatchInfo(*setting->formMatchInfo);
  victoryConditionInfo = setting == nullptr ? VictoryConditionInfo() : setting->victoryConditionInfo;
  battleMatchedType = Define::BattleMatchedType::Data;
}

std::string GameInfo::GetAimText() const {
  const bool whole = formMatchInfo.type == Define::FormMatchType::Match && HasSecondHalf();
  return Data::ReplaceText(whole ? Data::GetText("MAP_BATTLE_CONDITION_MATCH", true) : GetVictoryConditionText(), "<br>", "");
}

std::string GameInfo::GetRuleText(int32_t) { return Data::GetText("GAME_NONE", true); }

bool GameInfo::IsPlayingStory() const {
  // A stage that was not found counts as no story.
  if (f_stageInfo == nullptr) return false;
  switch (f_stageInfo->category) {
    case StageCategory::Normal:
    case StageCategory::Tutorial:
    case StageCategory::Pickup:
    case StageCategory::EventNoDifficulty: return true;
    default: return false;
  }
}

}  // namespace Orvane
