#pragma once

#include <cstdint>
#include <map>
#include <vector>

namespace Orvane {

struct HomeCharacterInfo;
struct HomeCharacterVoiceInfo;
struct ProvisionalContractInfo;
struct RankingInfo;
struct ScoreAttackInfo;
struct TipsInfo;

/// What the player has chosen, and where screens return to.
struct PlayerChoices {
  const RankingInfo* rankingInfo = nullptr;
  bool rankingScoreAscendingOrder = true;
  std::vector<int32_t> rankingBattleBoostItemIDLists;
  const ScoreAttackInfo* scoreAttackInfo = nullptr;
  int32_t scoreAttackLevel = 0;
  int32_t selectedStadiumIndex = 0;
  int32_t selectedTrekkalStageID = 0, selectedTrainingGroundStageID = 0;
  /// Its condition has just been met.
  int32_t unlockConditionSatisfiedStageID = 0;
  int32_t selectedEventID = -1;
  /// The last match has done that for the first time.
  bool stageFirstCleared = false, areaFirstCleared = false;
  int32_t interruptedStageID = -1, interruptedAreaID = -1;
  /// The event that home opens with a mode.
  int32_t homeSelectRankingID = -1, homeSelectScoreAttackID = -1, homeSelectMiniConventionID = -1, homeSelectLeagueID = -1;
  int32_t rankingSelectbattle = -1;
  /// Before the last match.
  int32_t oldRankingPoint = -1, oldTrophyNumber = -1, oldTrophyHighScore = -1, oldTrophyRank = -1;
  int32_t areaIDInMap = -1, areaIDInTrainingGround = -1, changeAreaID = 0;
  int32_t gachaID = -1;
  int32_t powerUpBoardInfoIndex = 0, belongingsPageNo = 0, configPage = 0;
  /// The last page of each shop.
  std::map<int32_t, int32_t> shopPageNo;
  int32_t trekkalBGMNo = -1, lastHomePlayedBGM = -1;
  int32_t dioramaBootCount = 0;
  bool profileFromTeamCard = false;
  int32_t stadiumBattleAutoPlayCount = 0, rankingBattleAutoPlayCount = 0;
  int64_t rankingGameStartTime = 0;
  int32_t rankingGameBoostItemRate = 0;
  bool equipmentStrengthenEnabled = false, supporterStrengthenEnabled = false;

  const ProvisionalContractInfo* provisionalContractInfo = nullptr;
  int32_t provisionalContractEffectType = -1;
  const HomeCharacterInfo* homeCharacterInfo = nullptr;
  const HomeCharacterVoiceInfo* homeCharacterVoiceInfo = nullptr;
  /// What there was to read while the game loaded last, and for how many ticks.
  const TipsInfo* tip = nullptr;
  int32_t tipTime = 0;
};

PlayerChoices& Choices();

}  // namespace Orvane
