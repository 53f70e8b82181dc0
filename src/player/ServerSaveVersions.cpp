/*
 * Raises the player's loaded data to the current version, separately for the important and the
 * common part. Each part has its own number in server->versions, which selects the steps to run
 * and is written after them, so that a step is not repeated at the next call. The steps work on
 * the dictionaries of the save and send mails for missed rewards, so the data of the part has to
 * be in place before UpdateServerVersion is called.
 */
#include "framework/WorkArea.h"
#include "player/BattleRecords.h"
#include "player/ItemEntities.h"
#include "player/Mail.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "script/tutorial/Tutorials.h"

#include <algorithm>

namespace Orvane {

namespace {

using Difficulty = Define::DifficultyLevel;

bool IsComplete(const StageEntity& stage) {
  // A date of 0 marks an achievement not yet reached; only the first row of dates counts.
  return std::ranges::none_of(stage.clearAchievementDates[0], [](int64_t date) { return date == 0; });
}

/// Rewards of a team's story that some players had missed.
void SendTeamStoryRewards(const ServerSaveData& player) {
  constexpr int32_t AREA = 282040100, FIRST_STAGE = 292040101, LAST_STAGE = 292040106;
  struct Missed {
    Difficulty difficulty;
    bool complete;  // for all achievements, not for the first clear
    int32_t itemID, itemIDOfLastStage;
  };
  // Lv3 stands here twice, so one stage can bring two mails: stage 292040106 cleared on Lv3 with
  // all achievements gives 360500791 for the clear and 360240171 for the achievements.
  constexpr Missed MISSED[] = {{Difficulty::Lv2, false, 360500701, 360500781},
                               {Difficulty::Lv3, false, 360500711, 360500791},
                               {Difficulty::Lv3, true, 360500641, 360240171}};
  for (const Missed& missed : MISSED) {
    for (int32_t stageID = FIRST_STAGE; stageID <= LAST_STAGE; ++stageID) {
      const auto stage = StageEntity::Find(stageID, missed.difficulty);
      if (stage == nullptr || !(missed.complete ? IsComplete(*stage) : stage->firstClearDate != 0)) continue;
      Mail::CreateApologyOfTeamStory(stageID == LAST_STAGE ? missed.itemIDOfLastStage : missed.itemID, 1, AREA, stageID,
                                     missed.difficulty);
    }
  }
}

/// A ranking event whose state was once kept with its results.
void MoveRankingState(ServerSaveData& player) {
  constexpr int32_t RANKING = 501001000;
  const auto* ranking = player.rankingDictionary.Find(RANKING);
  if (ranking == nullptr) return;
  using enum RankingEntity::FlagType;
  (*ranking)->EnableFlag(FirstMoviePlayed);
  (*ranking)->EnableFlag(FinishMoviePlayed);
  // Without a record the two movie flags are all that is set; the win count and the result flags
  // need one.
  const auto* record = player.rankingRecordDictionary.Find(RANKING);
  if (record == nullptr) return;
  (*ranking)->bossWonCount = (*record)->numBossBattleWins;
  // A final rank of 0 leaves the reward and the result unmarked.
  if ((*record)->finalRank == 0) return;
  (*ranking)->EnableFlag(RankRewardSent);
  (*ranking)->EnableFlag(ResultSaved);
}

}  // namespace

void ServerSaveData::UpdateServerVersion(SyncDataType syncDataType) {
  syncDataType == SyncDataType::Important ? UpdateImportantVersion() : UpdateCommonVersion();
}

void ServerSaveData::UpdateImportantVersion() {
  const int32_t GACHA_3 = TUTORIAL::ID_GET(TUTORIAL::TYPE::GACHA_3), TEAM = TUTORIAL::ID_GET(TUTORIAL::TYPE::TEAM);
  // A reference to the stored number, so the assignment at the end changes the save itself.
  TrackedInt& version = server->versions[+SyncDataType::Important];
  // Who has built a team has passed the third gacha.
  if (version == 0 && tutorialDictionary.Contains(TEAM) && !tutorialDictionary.Contains(GACHA_3))
    tutorialDictionary.Add(GACHA_3, std::make_shared<TutorialEntity>(GACHA_3, Entity::SavePriority::High));
  if (version < SAVE_VERSION_IMPORTANT) version = SAVE_VERSION_IMPORTANT;
}

void ServerSaveData::UpdateCommonVersion() {
  TrackedInt& version = server->versions[+SyncDataType::Common];
  // Numbers below 6 count as 6, which runs every step. The steps are cumulative: data at 10 goes
  // through those for 10, 11 and 12 and ends at 13, while data at 13 or above passes them all and
  // keeps its number.
  const int32_t old = std::max(version.value(), 6);
  if (old <= 6) MoveRankingState(*this);
  if (old <= 7 && !trophyDictionary.Contains(TrophyEntity::STADIUM_COMMON_ID))
    trophyDictionary.Add(TrophyEntity::STADIUM_COMMON_ID, std::make_shared<TrophyEntity>(TrophyEntity::STADIUM_COMMON_ID));
  if (old <= 8) SendTeamStoryRewards(*this);
  if (old <= 9) {
    constexpr int32_t STAGE = 290011216, ITEM = 360210861;
    // Each difficulty is judged by itself, so up to three mails can go out.
    for (const Difficulty difficulty : {Difficulty::Lv1, Difficulty::Lv2, Difficulty::Lv3}) {
      const auto stage = StageEntity::Find(STAGE, difficulty);
      if (stage != nullptr && IsComplete(*stage)) Mail::CreateApologyOfStoryMap(ITEM, 1, STAGE, difficulty);
    }
  }
  if (old <= 10) {
    // Bought, but never delivered: it can be bought again.
    const auto* article = shopDictionary.Find(40231018);
    // Both counts go back to 0, because ShopListing holds num against the limit of a period and
    // total against the overall limit.
    if (article != nullptr && !characterDictionary.Contains(490220500)) {
      (*article)->num = (*article)->total = 0;
      (*article)->resetEnabled = true;
    }
  }
  if (old <= 11) {
    const auto* character = characterDictionary.Find(490221900);
    // Either the character or the move may be missing; then there is nothing to exchange.
    const auto move = character == nullptr ? nullptr : (*character)->GetSpecialMove(171105600);
    if (move != nullptr) move->SetID(171112100);
  }
  if (old <= 12)
    for (const auto& [ID, character] : characterDictionary) character->provisionalContractEventID = -1;
  if (version < SAVE_VERSION_COMMON) version = SAVE_VERSION_COMMON;
}

}  // namespace Orvane
