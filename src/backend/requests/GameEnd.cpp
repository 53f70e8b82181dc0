/*
 * Settles a match however it ends: played out, skipped with a ticket, given up or called off. The
 * player's data is changed in memory first and then saved by a child request, so what is to be
 * kept must be in place before that child starts. A finished match books its rewards and records,
 * saves, and in a ranking reports its score afterwards. A skipped one runs a whole start and then
 * that same end. On all these paths the stored battle is marked as over by a game ID of -1. The
 * cost helpers at the end name the item that a stage takes and give it back.
 */
#include "backend/requests/GameEnd.h"

#include "analytics/AdjustHelper.h"
#include "analytics/GameLog.h"
#include "analytics/HadoopLog.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/GameCost.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/RankingRequests.h"
#include "backend/sdk/Services.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "masterdata/Items.h"
#include "masterdata/Rankings.h"
#include "match/play/Playing.h"
#include "player/FriendEntities.h"
#include "player/GameSaveData.h"
#include "player/MissionEntities.h"
#include "player/NetworkPlayer.h"
#include "player/ProfileEntities.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/StaminaRecovery.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "repository/PublishedTeams.h"
#include "rules/GameInfo.h"
#include "rules/TrainingProgress.h"
#include "screens/home/Header.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using Id = TalliskErrorId;
using Category = StageInfo::Category;
using Route = RewardRoute;

namespace {

/// No match runs that could be resumed.
void CloseBattle() {
  Work().serverSaveData->battle->gameID = -1;
}

// The entry is made on first use, so a caller may write to it at once. The dictionary keeps
// ownership; the reference is good only while the entry stays in it.
template <class T>
T& FindOrAdd(ServerSaveData::Dictionary<T>& dictionary, int32_t ID) {
  std::shared_ptr<T>& entity = dictionary[ID];
  if (entity == nullptr) entity = std::make_shared<T>(ID);
  return *entity;
}

}  // namespace

// The end

ErrorInfo::Table GameEnd::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::GameEnd, .errorType = ErrorType::Return});
  return ROWS;
}

GameEnd::GameEnd(std::shared_ptr<GameInfo> gameInfo, Earned earned)
    : ServerConnector("GameEnd", ApiType::GameEnd, RevisionCheckType::None), f_gameInfo(std::move(gameInfo)),
      f_earned(std::move(earned)) {}

bool GameEnd::CanMailReceive(int32_t itemID) {
  // Only an item of the ranking kind can be refused, and then only if its effect is
  // RankingCollection. An item without master data counts as receivable, so gaps in the data do
  // not swallow a drop.
  if (Reward::GetType(itemID) != RewardType::Item || Reward::GetItemType(itemID) != RewardItemType::Ranking) return true;
  const ItemInfo* item = Data::GetItemInfo(itemID);
  return item == nullptr || item->itemEffectType != Define::ItemEffectType::RankingCollection;
}

namespace {

// Boss rankings count as well. GameEnd asks this to decide whether a score is counted before the
// save and reported after it.
bool IsRanking(const GameInfo& gameInfo) {
  const Category category = gameInfo.stageInfo()->category;
  return category == Category::Ranking || category == Category::RankingBoss;
}
void TellOfEnd(const GameInfo& match) {
  if (const auto logType = MatchRecord::EndTypeOf(match))
    HadoopLog::AddMatch(*logType,
                        {.gameInfo = &match, .opponentPlayerID = Playing().opponent ? Playing().opponent->playerID : -1});
}
// A ranking without master data is no score attack, so its points are added up like those of an
// ordinary one.
bool IsScoreAttack(const GameInfo& match) {
  const RankingInfo* ranking = Data::GetRankingInfo(match.rankingID);
  return ranking != nullptr && ranking->type == Define::RankingType::ScoreAttack;
}

}  // namespace

/// A ranking adds up all matches, a score attack keeps the best one. The records know both, and others see the team that
/// has earned it.
int32_t GameEnd::CountRankingScore() const {
  constexpr int32_t RANKING_COUNTER_STOP = 999999999;
  ServerSaveData& save = *Work().serverSaveData;
  const auto ranking = Ranking::Find(f_gameInfo->rankingID);
  const int32_t acquired = f_gameInfo->rankingAcquiredScore;
  const bool scoreAttack = IsScoreAttack(*f_gameInfo);
  RankingRecordEntity& record = RecordManager::GetRankingRecord(f_gameInfo->rankingID);
  // After a restart nobody may have asked how the player stands, or the ranking has not heard of the last match.
  const int32_t recorded = scoreAttack ? record.numFinalPoints : record.numAcquiredPoints;
  // The higher of the two is the safer start, as either may lag behind. With 1200 from the ranking
  // and 1000 in the record, a match of 300 leads to 1500, not 1300.
  const int32_t before = std::max(ranking == nullptr ? 0 : ranking->score, recorded);
  const int32_t collected = scoreAttack ? record.numAcquiredPoints.value() : before;
  // The sum is made in 64 bits, since a large score could overflow 32 before it is capped. The
  // lower bound keeps a negative match score from taking points away, and its own cap keeps the
  // bounds in order, as std::clamp demands. With 999999990 collected, a match of 50 ends at
  // 999999999.
  const auto total = static_cast<int32_t>(
      std::clamp<int64_t>(int64_t{collected} + acquired, std::min(collected, RANKING_COUNTER_STOP), RANKING_COUNTER_STOP));
  // In a score attack with a best of 500 and 1200 points collected, a match of 300 brings the
  // total to 1500, but the score to report stays 500.
  const int32_t score = scoreAttack ? std::max(acquired, before) : total;
  GameLog::Current().rankingScores.total = total;
  // Records only ever rise here, so a lower value cannot undo an earlier one.
  record.numAcquiredPoints = std::max(record.numAcquiredPoints.value(), total);
  if (scoreAttack) record.numFinalPoints = std::max(record.numFinalPoints.value(), score);
  constexpr int32_t OF_RANKINGS[] = {9010};
  const auto* team = save.teamDictionary.Find(save.GetSelectedTeamNo());
  // In a score attack the team is published only if this match equals or beats the best, so that a
  // weaker team does not stand beside a score that it has not earned.
  if (team != nullptr && (!scoreAttack || acquired >= before)) UpdateMultiBattleDataAll(**team, OF_RANKINGS, false);
  return score;
}

void GameEnd::OnStartConnect() {
  // Only the game ID is reset. The start date of the battle stays and is still needed below to
  // tell whether the match belongs to a past season.
  CloseBattle();
  if (IsRanking(*f_gameInfo)) {
    const auto ranking = Ranking::Find(f_gameInfo->rankingID);
    rankingClosed = (ranking != nullptr && !ranking->IsOpening()) ||
                    Ranking::IsOfPastSeason(f_gameInfo->rankingID, Work().serverSaveData->battle->startDate);
    // Counted before the save, so that the changed records go out with it. A closed ranking leaves
    // records and published team untouched.
    if (!rankingClosed) f_score = CountRankingScore();
  }
  const StageInfo& stage = *f_gameInfo->stageInfo();
  std::vector<AchievementClaim> claims;
  // Not each reward becomes a claim: `create` may return nothing, and an item ID of -1 is an empty
  // entry. The claims are collected and handed over together with the save.
  const auto give = [&](const Earned::Rewards& rewards, auto create) {
    for (const DataInfo::Item& item : rewards) {
      if (item.ID == -1) continue;
      if (auto claim = create(item.achievementKey, item.ID, item.num, stage.ID, stage.difficultyLevel))
        claims.push_back(std::move(*claim));
    }
  };
  give(f_earned.firstClearItems, Mail::CreateStageFirstClearReward);
  give(f_earned.achievementCompleteItems, Mail::CreateStageAchievementCompleteReward);
  // Drops that did not fit become mail directly, without a claim. Those that CanMailReceive
  // refuses are dropped here for good.
  for (const Earned::Item& item : f_earned.exceededDropItemList) {
    if (item.ID != -1 && CanMailReceive(item.ID))
      Mail::CreateExceededDropItem(item.ID, item.num, stage.ID, stage.difficultyLevel);
  }
  // A ranking match is logged later, in SetRankingData, when its score and place are known.
  if (!IsRanking(*f_gameInfo)) TellOfEnd(*f_gameInfo);
  trainingGroundInitialized = TrainingProgress::InitTrainingGroundEntityEveryDay(startConnectTime);
  // This must stay last: everything above has to be in the player's data and in the claims before
  // the child is started. OnSaved goes on from there.
  StartChild<AchievementReceive>([this](AchievementReceive&) { OnSaved(); }, AchievementReceive::Type::Normal, std::move(claims),
                                 false);
}

void GameEnd::UpdateRankingScore() {
  const ServerSaveData& save = *Work().serverSaveData;
  const auto* entity = save.rankingDictionary.Find(f_gameInfo->rankingID);
  // Without an entry for this ranking there is nothing to report to, and the match ends well all
  // the same.
  if (entity == nullptr) return SetSuccess();
  // Ends with the score and place last known, or 0 for both if the ranking is gone. It is used
  // when the closing was noticed before the match was counted and when the backend says so in its
  // answer.
  const auto close = [this] {
    rankingClosed = true;
    const auto ranking = Ranking::Find(f_gameInfo->rankingID);
    SetRankingData(ranking == nullptr ? 0 : ranking->score, ranking == nullptr ? 0 : ranking->rank);
    SetSuccess();
  };
  if (rankingClosed) return close();
  Call(MakeRankingScoreUpdate(**entity, f_score), [this](const engine::Json& reply) {
    SetRankingData(static_cast<int32_t>(reply["score"].AsInteger()), static_cast<int32_t>(reply["rank"].AsInteger()));
    SetSuccess();
  }, [this, close](Failure& failure) {
    // The ranking may close between the check in OnStartConnect and this call. The match is saved
    // by then, so that is no error for the player; any other failure is passed on.
    if (failure.info.code != Id::RANKING_SAVE_CLOSED && failure.info.code != Id::RANKING_CLOSED) return SetError(std::move(failure));
    close();
  });
}

void GameEnd::SetRankingData(int32_t score, int32_t rank) {
  rankingRank = rank;
  GameLog::Current().resultRankingScore = score;
  GameLog::Current().resultRankingRank = rank;
  TellOfEnd(*f_gameInfo);
  if (!IsScoreAttack(*f_gameInfo)) {
    rankingTotalScore = score;
    return;
  }
  // What came back is the best match here, not the sum, so the total has to be taken from the
  // player's own record.
  rankingBestScore = std::max(rankingBestScore, score);
  rankingTotalScore = RecordManager::GetRankingRecord(f_gameInfo->rankingID).numAcquiredPoints;
}

void GameEnd::OnSaved() {
  // The score is sent only after the save has gone through, so a ranking does not hear of a match
  // that was not kept.
  if (IsRanking(*f_gameInfo)) return UpdateRankingScore();
  const StageInfo& stage = *f_gameInfo->stageInfo();
  if (stage.category == Category::Normal && GameLog::Current().gameResult == Define::GameResult::Win)
    AdjustHelper::SendStoryMapClear(stage.areaID, stage.ID);
  ServerSaveData& save = *Work().serverSaveData;
  if (save.friend_ == nullptr || !save.friend_->update) return SetSuccess();
  // The victory lets the player have more friends.
  save.friend_->update = false;
  // The new limit needs a save of its own, as the first one is over. A level without master data
  // ends the request without it.
  const FriendLimitInfo* limit = Data::GetFriendLimitInfo(save.friend_->limitLevel);
  if (limit == nullptr) return SetSuccess();
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); },
                               KvSystem::StorableDaoTransaction::FriendsLimit(limit->num));
}

// A ticket in place of the match

void GameSkip::OnStartConnect() {
  // The ticket is only looked for here. It is taken in Skip, after the start has been granted, so
  // a refused start does not cost one.
  if (Reward::GetNumPossessions(Define::ITEM_ID_UNEARNED_WIN_TICKET) < 1)
    return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_ITEM));
  switch (f_gameInfo->stageInfo()->category) {
    case Category::Stadium: return Skip<GameStartStadium>();
    case Category::TrainingGround: return Skip<GameStartTrainingGround>();
    default: return Skip<GameStart>();
  }
}

// The order matters. The start checks the match and pays its cost but leaves the saving to the
// end. The ticket goes next, so that the save of GameEnd covers it too. The log is emptied before
// `f_win` runs, or the end would find values of an earlier match in it.
template <class Start>
void GameSkip::Skip() {
  StartChild<Start>([this](Start&) {
    Reward::Consume(Route::GameSkip, Define::ITEM_ID_UNEARNED_WIN_TICKET, 1);
    GameLog::Current() = {};
    if (f_teamEntity) GameLog::Current().formationIDList = {f_teamEntity->formationID};
    StartChild<GameEnd>([this](GameEnd&) { SetSuccess(); }, f_gameInfo, f_win());
  }, f_gameInfo, f_teamEntity, true);
}

// Giving up

void GameRetire::OnStartConnect() {
  SetGameInterruption();
  GameLog::Current().gameResult = Define::GameResult::Giveup;
  // After a restart the match may not be in memory; giving it up then works without a log entry.
  if (Work().gameInfo && Work().gameInfo->stageInfo()) TellOfEnd(*Work().gameInfo);
  CloseBattle();
  TrainingProgress::InitTrainingGroundEntityEveryDay(startConnectTime);
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

// Works from the stored battle rather than from a running match, so it also serves one that was
// interrupted. Only Ranking and Stadium go on to the trophies; the other categories, boss rankings
// among them, leave at once.
void GameRetire::SetGameInterruption() {
  ServerSaveData& save = *Work().serverSaveData;
  const int32_t stageID = save.battle->stageID, rankingID = save.battle->eventID;
  int32_t trophyID = Define::ITEM_ID_STADIUM_TROPHY, ladder = TrophyEntity::STADIUM_COMMON_ID;
  switch (StageInfo::GetCategory(stageID)) {
    case Category::Ranking: {
      const StageInfo* stage = Data::GetStageInfo(stageID, Define::DifficultyLevel::Lv1);
      const RankingInfo* ranking = Data::GetRankingInfo(rankingID);
      // A battle from a past season must not break the winning streak of the current one. The
      // trophies below are handled either way.
      if (!Ranking::IsOfPastSeason(rankingID, save.battle->startDate)) {
        RankingRecordEntity& record = FindOrAdd(save.rankingRecordDictionary, rankingID);
        record.numConsecutiveWins = 0;
        // Giving up uses up a play of a Mini ranking, which is limited by number of plays and not
        // by stamina.
        if (stage != nullptr && ranking != nullptr && ranking->type == Define::RankingType::Mini)
          record.numRandomMatchPlays[+stage->rankingDifficultyLevel] += 1;
      }
      // Without master data no trophies are taken, but the loss is still counted under the
      // ranking's ID.
      trophyID = ranking == nullptr ? -1 : ranking->trophyID;
      ladder = rankingID;
      break;
    }
    case Category::Stadium: {
      const auto stage = StageEntity::Find(stageID);
      if (stage == nullptr) break;
      stage->numWins = 0;
      stage->boostDate = 0;
      break;
    }
    default: return;
  }
  TrophyEntity& trophies = FindOrAdd(save.trophyDictionary, ladder);
  if (trophyID != -1) Reward::Consume(Route::GameGiveUp, trophyID, GetConfiscateTrophy(trophies));
  trophies.numConsecutiveLosses += 1;
}

int32_t GameRetire::GetConfiscateTrophy(const TrophyEntity& trophyEntity) const {
  // Each step of the status makes it 5 cheaper: status 0 costs 20 trophies, status 2 costs 10. A
  // player who is not behind pays nothing, though the loss still counts.
  return f_losing ? 20 - 5 * +trophyEntity.GetOpponentDifferenceStatus(f_numOpponentTrophies) : 0;
}

// It does not take place

ErrorInfo::Table GameCancel::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::GameCancel}, false);
  return ROWS;
}

GameCancel::GameCancel(std::shared_ptr<GameInfo> gameInfo)
    : ServerConnector("GameCancel", ApiType::GameCancel, RevisionCheckType::None), f_gameInfo(std::move(gameInfo)) {}

void GameCancel::OnStartConnect() {
  // Given back before the save, so that the refund and the closed battle are stored together. The
  // local snapshot is deleted only after that save has succeeded.
  ReturnCost(*f_gameInfo);
  CloseBattle();
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    Work().gameSaveData->Delete();
    SetSuccess();
  });
}

int32_t GetCostItemID(const GameInfo& gameInfo) {
  const StageInfo& stage = *gameInfo.stageInfo();
  switch (stage.costType) {
    case Define::CostType::Point: return Define::ITEM_ID_POINT;
    case Define::CostType::Stamina: return Define::ITEM_ID_STAMINA;
    // The area names the item, but it counts only if the player has that training ground.
    // Otherwise the result is -1 and ReturnCost gives nothing.
    case Define::CostType::TrainingGroundStamina: {
      const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
      return area != nullptr && Work().serverSaveData->trainingGroundDictionary.Contains(area->staminaItemID)
                 ? area->staminaItemID
                 : -1;
    }
    case Define::CostType::RankingStamina: {
      const RankingInfo* ranking = Data::GetRankingInfo(gameInfo.rankingID);
      return ranking != nullptr ? ranking->staminaID : -1;
    }
    default: return -1;
  }
}

void ReturnCost(const GameInfo& gameInfo) {
  const StageInfo& stage = *gameInfo.stageInfo();
  const int32_t itemID = GetCostItemID(gameInfo);
  int32_t num = gameInfo.cost;
  if (itemID == -1) return;
  const bool recovers = stage.costType == Define::CostType::Stamina || stage.costType == Define::CostType::RankingStamina;
  constexpr int32_t MAX = StaminaRecovery::STAMINA_RECOVERY_MAX;
  // What recovers with time is filled up to the maximum at most, unless the player was above it
  // before paying. If the maximum were 100, someone who had 90, paid 20 and has 95 by now gets 5
  // back, not 20. Someone who had 130 gets all 20.
  if (recovers && gameInfo.valueBeforeConsumeCost <= MAX) num = std::clamp(MAX - Reward::GetNumPossessions(itemID), 0, num);
  Reward::Add(Route::GameCancel, itemID, num);
  if (Work().header) Work().header->UpdateStaminaBattleCancel();
}

}  // namespace Orvane::Network::Connector
