/*
 * Starts a match: checks whether it may be played, takes its cost, notes it as the running battle,
 * finds an opponent where one is needed, and saves. The checks run from the cheapest refusal to
 * the payment, so nothing is paid for a match that is refused. The shared base class holds this
 * sequence, while the ranking and training ground starts add their own costs and the ranking also
 * its event data. A skipped match takes the same way but is not saved here, as its end does that.
 * The battle noted here is what the end, the retreat and the cancellation later work on.
 */
#include "backend/requests/GameStart.h"

#include "analytics/AdjustHelper.h"
#include "analytics/GameLog.h"
#include "analytics/HadoopLog.h"
#include "backend/requests/GameCost.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/OtherPlayers.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "repository/PublishedTeams.h"
#include "rules/Choices.h"
#include "rules/EasierMatch.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using Define::CostType;
using Category = StageInfo::Category;

namespace {

// Both bounds are positive, so an ID can never be the -1 that marks a closed battle.
constexpr int32_t GAME_ID_MIN = 1000000000, GAME_ID_MAX = 2147483647;

// Names the reason under which the cost is booked. IsAdmitted also relies on it to recognise
// ranking stages, so a change in this mapping can change who needs a ticket.
RewardRoute RouteOf(Category category) {
  switch (category) {
    case Category::Normal:
    case Category::Tutorial: return RewardRoute::PlayStageOfTrekkal;
    case Category::Stadium: return RewardRoute::PlayStageOfStadium;
    case Category::Pickup: return RewardRoute::PlayStageOfPickUp;
    case Category::Ranking:
    case Category::RankingBoss: return RewardRoute::PlayStageOfRanking;
    case Category::DayOfWeek: return RewardRoute::PlayStageOfDayOfWeek;
    case Category::TrainingGround: return RewardRoute::PlayStageOfTrainingGround;
    default: return RewardRoute::Debug;
  }
}

/// Who counts for the power of a team.
TeamParam::MemberCategory CategoryOf(const GameInfo& gameInfo) {
  const bool battle = gameInfo.formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  return battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All;
}

/// Takes the played stage out of those that were unlocked for today.
void DeleteUnlockedStageID(TrainingGroundEntity& ground, int32_t stageID) {
  // Closes the gap so that free slots, marked 0, stay at the end. With four slots, taking 7 out of
  // 5, 7, 9, 0 leaves 5, 9, 0, 0. A stage that is not listed changes nothing.
  auto& slots = ground.unlockStageIDs;
  int32_t slot = 0;
  while (slot < TrainingGroundEntity::UNLOCK_STAGE_ID_MAX && slots[slot] != stageID) ++slot;
  if (slot == TrainingGroundEntity::UNLOCK_STAGE_ID_MAX) return;
  for (; slot + 1 < TrainingGroundEntity::UNLOCK_STAGE_ID_MAX; ++slot) slots[slot] = int32_t{slots[slot + 1]};
  slots[slot] = 0;
}

}  // namespace

// Gives the first fault found, or nothing for a complete team. An empty place is reported before a
// missing captain, and a captain counts only if he is one of the members. A captain ID of -1
// cannot slip through, because an empty place ends the loop first.
std::optional<ErrorCode> FindTeamFault(const TeamEntity& teamEntity) {
  bool captain = false;
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
    const int32_t member = teamEntity.memberIDs[i];
    if (member == -1) return ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_SHORTAGE_MEMBER);
    captain |= member == teamEntity.captainID;
  }
  if (!captain) return ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_NOT_SET_CAPTAIN);
  return std::nullopt;
}

ErrorInfo::Table GameStartBase::CustomErrorInfos() {
  static const ErrorInfo ROWS[] = {
      {.apiType = ApiType::GameStart, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_CLOSED), .errorType = ErrorType::Restart, .restart = true,
       .textID = "NETWORK_ERROR_STAGE_EXPIRED"},
      {.apiType = ApiType::GameStart, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_NOT_ADMISSION_TICKET), .textID = "NETWORK_ERROR_NOT_ADMISSION_TICKET"},
      {.apiType = ApiType::GameStart, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_STORAGE_FULL), .textID = "NETWORK_ERROR_STORAGE_FULL"},
      {.apiType = ApiType::GameStart, .code = TalliskErrorId::RANKING_CLOSED, .textID = "NETWORK_ERROR_RANKING_CLOSED"},
  };
  return ROWS;
}

// Null when the stage brings its own team or the selected one does not exist. The steps that need
// a team skip a null one.
std::shared_ptr<TeamEntity> GameStartBase::TeamOf(const GameInfo& gameInfo) {
  const ServerSaveData& save = *Work().serverSaveData;
  const auto* team = gameInfo.stageInfo()->teamInfo != nullptr ? nullptr : save.teamDictionary.Find(save.GetSelectedTeamNo());
  return team == nullptr ? nullptr : *team;
}

void GameStartBase::OnStartConnect() {
  // CanPlay has already set the error when it says no. When it says yes, the cost is already
  // taken.
  if (!CanPlay()) return;
  if (f_teamEntity != nullptr) {
    f_teamEntity->selectedDate = startConnectTime;
    // Others see the team that played last.
    constexpr int32_t LATEST[] = {Define::PRIMARY_KEY_LATEST};
    UpdateMultiBattleDataAll(*f_teamEntity, LATEST, false);
  }
  // This has to come before OnBeforeConnect: it sets the event ID of the battle to -1, and a
  // ranking then puts its own ID there. The other way round the ID would be lost.
  if (f_gameInfo->stageInfo()->category != Category::Tutorial) OpenBattle();
  OnBeforeConnect();
  if (const auto logType = MatchRecord::StartTypeOf(*f_gameInfo))
    HadoopLog::AddMatch(*logType, {.gameInfo = f_gameInfo.get(), .team = f_teamEntity.get(), .costItemID = GetCostItemID(*f_gameInfo), .gameSkipped = f_gameSkipped});
  // The opponent is fetched before the save, so that his data is stored along with the start.
  if (IsEnemyGotten()) GetEnemy();
  else Save();
}

void GameStartBase::GetEnemy() {
  // The power is worked out for the team selected at the moment, and the search for an opponent is
  // given it.
  const int32_t teamPower = TeamParam(Work().serverSaveData->GetSelectedTeamNo()).CalcTeamPower(CategoryOf(*f_gameInfo), true);
  StartChild<EnemyGet>([this](EnemyGet& enemy) {
    Playing().opponent = enemy.player;
    UpdateEnemySaveData(*enemy.player);
    Save();
  }, f_gameInfo, teamPower);
}

void GameStartBase::Save() {
  // It is saved with its end.
  if (f_gameSkipped) return SetSuccess();
  // The events are sent only after the save has succeeded, and never for a skipped match, which
  // has left above.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    switch (f_gameInfo->stageInfo()->category) {
      case Category::Stadium: AdjustHelper::SendEvent(AdjustHelper::EventType::StadiumBattlePlay); break;
      case Category::Ranking:
      case Category::RankingBoss: AdjustHelper::SendEvent(AdjustHelper::EventType::RankingBattlePlay); break;
      default: break;
    }
    SetSuccess();
  });
}

void GameStartBase::UpdateMultiBattlePlayerData() {
  std::vector<int32_t> keys;
  // The first list is made with a power of 0, because only its keys are wanted. The real power is
  // known only after the team has been written under them.
  for (const SearchInfo& search : GetSearchInfoList(*f_gameInfo, 0, false)) keys.push_back(search.primaryKey);
  if (keys.empty() || f_teamEntity == nullptr) return;
  UpdateMultiBattleDataAll(*f_teamEntity, keys, true);
  std::vector<std::string> texts;
  // The team has to be written before this, as the power is taken from the player built for the
  // first key. The second list must come in the same order as the first, since texts and keys are
  // matched by position.
  const int32_t teamPower = TeamParam(*CreateNetworkPlayer(keys[0]), nullptr).CalcTeamPower(CategoryOf(*f_gameInfo), true);
  for (SearchInfo& search : GetSearchInfoList(*f_gameInfo, teamPower, false)) texts.push_back(std::move(search.searchText));
  UpdateMultiDataOfSearchText(keys, texts);
}

/// From here on a match that is cut short can be found again.
void GameStartBase::OpenBattle() {
  GameSaveData& snapshot = *Work().gameSaveData;
  snapshot.Init();
  // The same ID goes into the snapshot and the player's battle, so the two belong together.
  snapshot.gameInfo.gameID = Random::NextInt(GAME_ID_MAX, GAME_ID_MIN);
  snapshot.gameInfo.playing = false;
  // A ticket in its place does not use up what was paid for.
  Playing().gameWeakened = snapshot.gameInfo.weakened = !f_gameSkipped && EasierMatch::Begin(*f_gameInfo->stageInfo());
  // What brings more points now does so as well when the match is cut short before its first save point.
  snapshot.gameInfo.rankingGameStartTime = Choices().rankingGameStartTime;
  snapshot.gameInfo.rankingGameBoostItemRate = Choices().rankingGameBoostItemRate;
  // The snapshot is written after its fields are set; what is set later would be missing from it
  // after a break.
  snapshot.Save(true);
  const StageInfo& stage = *f_gameInfo->stageInfo();
  BattleEntity& battle = *Work().serverSaveData->battle;
  // GameEnd and GameRetire compare this date with the season of a ranking, so it has to be the
  // start of the match.
  battle.startDate = startConnectTime;
  // Whatever is open now counts this match to its end.
  f_gameInfo->startUnixTime = startConnectTime;
  battle.gameID = snapshot.gameInfo.gameID;
  battle.eventID = -1;
  battle.stageID = stage.ID;
  battle.stageDifficultyLevel = +stage.difficultyLevel;
}

// May it be played?

bool GameStartBase::CanPlay() {
  if (!IsOpen()) {
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_CLOSED));
    return false;
  }
  // Without room no match begins, and what it costs would be gone.
  if (!f_gameSkipped && !SaveData::HasRoomToSave()) {
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_STORAGE_FULL));
    return false;
  }
  // The order counts: the cost comes last, because nothing after it may refuse the match. Each
  // step sets its own error, and the first that fails stops the rest.
  return IsTeamComplete() && IsAdmitted() && ConsumeCost(RouteOf(f_gameInfo->stageInfo()->category));
}

/// Some events want a ticket, which the player keeps.
bool GameStartBase::IsAdmitted() {
  const RankingInfo* ranking = RouteOf(f_gameInfo->stageInfo()->category) == Route::PlayStageOfRanking
                                   ? Data::GetRankingInfo(f_gameInfo->rankingID)
                                   : nullptr;
  // An ID of -1 means that no ticket is needed. One in possession is enough.
  if (ranking == nullptr || ranking->admissionTicketID == -1 || Reward::GetNumPossessions(ranking->admissionTicketID) > 0)
    return true;
  SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_NOT_ADMISSION_TICKET));
  return false;
}

// Stage, area and series must all be open at the time the request started. A missing one is no
// obstacle, nor is one with a closing time of 0, whose opening time is then not looked at.
bool GameStartBase::IsOpen() const {
  const auto open = [this](const Period* period) {
    return period == nullptr || period->closeUnixTime() == 0 || period->CanUse(startConnectTime);
  };
  const StageInfo& stage = *f_gameInfo->stageInfo();
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  return open(&stage) && open(area) && open(area == nullptr ? nullptr : Data::GetSeriesInfo(area->seriesID));
}

bool GameStartBase::IsTeamComplete() {
  // A null team passes, so a stage that brings its own is not held up here.
  const auto fault = f_teamEntity != nullptr ? FindTeamFault(*f_teamEntity) : std::nullopt;
  if (fault) SetError(*fault);
  return !fault;
}

// The cost

bool GameStartBase::ConsumeCost(Route route) {
  // Stamina and points are settled here; a free stage passes at once, and any other cost is left
  // to OnCostConsume. Exactly enough is enough: with 10 left, a cost of 10 is paid and leaves 0.
  const HomeEntity& home = *Work().serverSaveData->home;
  const CostType type = f_gameInfo->stageInfo()->costType;
  if (type == CostType::None) return true;
  if (type != CostType::Stamina && type != CostType::Point) return OnCostConsume(route);
  const bool stamina = type == CostType::Stamina;
  if ((stamina ? home.stamina() : home.point.value()) < f_gameInfo->cost) {
    SetError(ErrorCode::Custom(stamina ? CUSTOM_ERROR_ID_SHORTAGE_STAMINA : CUSTOM_ERROR_ID_SHORTAGE_POINT));
    return false;
  }
  Consume(route, stamina ? Define::ITEM_ID_STAMINA : Define::ITEM_ID_POINT);
  return true;
}

void GameStartBase::Consume(Route route, int32_t itemID) {
  // Must be read before paying. ReturnCost uses it to see whether the player was above the
  // recovery maximum: with 12 at hand and a cost of 5 it keeps 12, not 7.
  f_gameInfo->valueBeforeConsumeCost = Reward::GetNumPossessions(itemID);
  Reward::Consume(route, itemID, f_gameInfo->cost);
}

// Refuses what no start class has claimed. The overrides come back to it for costs that are not
// their own, so an unexpected cost type never passes as free.
bool GameStartBase::OnCostConsume(Route) {
  SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  return false;
}

bool GameStartRanking::OnCostConsume(Route route) {
  if (f_gameInfo->stageInfo()->costType != CostType::RankingStamina) return GameStartBase::OnCostConsume(route);
  const auto ranking = Ranking::Find(f_gameInfo->rankingID);
  const auto entity = ranking == nullptr ? nullptr : ranking->rankingEntity;
  // The season may end in front of a match.
  if (ranking != nullptr && !ranking->IsOpening(startConnectTime)) {
    SetError(TalliskErrorId::RANKING_CLOSED);
    return false;
  }
  // A Mini ranking takes no stamina, it only compares plays. With 3 plays allowed so far, a player
  // with 2 behind him may go on and one with 3 may not. Nothing is counted up here.
  if (entity != nullptr && ranking->info->type == Define::RankingType::Mini) {
    const auto* record = Work().serverSaveData->rankingRecordDictionary.Find(ranking->ID);
    const int32_t played = record == nullptr ? 0 : (*record)->numRandomMatchPlays[0].value();
    if (played < ranking->CalcTotalPlayCount(startConnectTime)) return true;
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_RANKING_MINI_PLAY_COUNT));
    return false;
  }
  // A missing entry is treated like too little stamina. Past this check the ranking is known to
  // exist, since the entry was reached through it.
  if (entity == nullptr || entity->GetStamina(true) < f_gameInfo->cost) {
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_RANKING_STAMINA));
    return false;
  }
  Consume(route, ranking->info->staminaID);
  return true;
}

// A boss ranking needs no opponent, so it goes straight to the save.
bool GameStartRanking::IsEnemyGotten() const { return f_gameInfo->stageInfo()->category == Category::Ranking; }

void GameStartRanking::OnBeforeConnect() {
  BattleEntity& battle = *Work().serverSaveData->battle;
  // Only a ranking with opponents publishes the team for others to find. The rest note their power
  // correction in the battle instead.
  if (IsEnemyGotten()) UpdateMultiBattlePlayerData();
  else battle.rankingPowerCorrectionType = +f_gameInfo->rankingPowerCorrectionType;
  // GameRetire reads this ID back to find the ranking and its trophies.
  battle.eventID = f_gameInfo->rankingID;
}

bool GameStartTrainingGround::OnCostConsume(Route route) {
  const StageInfo& stage = *f_gameInfo->stageInfo();
  if (stage.costType != CostType::TrainingGroundStamina) return GameStartBase::OnCostConsume(route);
  const AreaInfo* area = Data::GetAreaInfo(stage.areaID);
  const auto* ground = area == nullptr ? nullptr : Work().serverSaveData->trainingGroundDictionary.Find(area->staminaItemID);
  // Checked before anything is changed, so a refused match leaves the unlocked stages and the date
  // of the last challenge as they were.
  if (ground == nullptr || (*ground)->remainingChallenges() < f_gameInfo->cost) {
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_SHORTAGE_TRAINING_GROUND_STAMINA));
    return false;
  }
  DeleteUnlockedStageID(**ground, stage.ID);
  (*ground)->lastChallengeDate = Work().GetUnixTime();
  // The training ground's own ID is also the ID of its stamina item, the one under which it was
  // looked up above.
  Consume(route, (*ground)->ID);
  return true;
}

}  // namespace Orvane::Network::Connector
