/*
 * Loads the open rankings into the shared `Ranking::List`, asks for places in them, tells scores,
 * gives out rewards and moves the player between levels of a score attack. A request begins in
 * `OnStartConnect` and goes from step to step through reply callbacks and child requests, until
 * one of them calls `SetSuccess` or `SetError`. What has to last is changed in `serverSaveData`
 * first and then sent by a `PlayerDataUpdate` or `AchievementReceive` child. `RankingGet` has to
 * have filled the list before the others can find a ranking in it, and the backend's key for a
 * season, kept as `serverUniqueKey`, tells one season of an event from the next.
 */
#include "backend/requests/RankingRequests.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ItemEntities.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "screens/home/Badge.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using Id = KvSystem::TalliskErrorId;
using KvSystem::TalliskRanking;
using Flag = RankingEntity::FlagType;

namespace {

// The counter is raised before it is compared, so 3 allows two fresh starts: the third ranking
// found closed is reported as a failure.
constexpr int32_t ROUNDS_MAX = 3;

int32_t Integer(const engine::Json& value) { return static_cast<int32_t>(value.AsInteger()); }

/// How most of these answer a road that fails: ask, and else leave the event.
ErrorInfo Leaving(ApiType apiType, DialogType dialogType = DialogType::YesNo) {
  return {.apiType = apiType, .errorType = ErrorType::Return, .dialogType = dialogType};
}
ErrorInfo Notice(ApiType apiType, ErrorCode code, ErrorType errorType, std::string_view textID) {
  return {.apiType = apiType, .code = code, .errorType = errorType, .textID = textID};
}
// The rows are taken by value, so the list that a caller passes in stays as it was.
std::vector<ErrorInfo> With(std::vector<ErrorInfo> rows, std::initializer_list<ErrorInfo> more) {
  rows.insert(rows.end(), more);
  return rows;
}
/// A road that fails, and what a look at the ranks can find.
std::vector<ErrorInfo> RankErrors(const ErrorInfo& road, ErrorType errorType) {
  const auto notice = [&](Id code, std::string_view textID) { return Notice(road.apiType, code, errorType, textID); };
  return With(RoadErrors(road), {
      notice(Id::RANKING_CLOSED, "NETWORK_ERROR_RANKING_CLOSED"),
      notice(Id::RANKING_NOT_FOUND, "NETWORK_ERROR_RANKING_NO_EXIST"),
      notice(Id::RANKING_NOT_OPEN, "NETWORK_ERROR_RANKING_NOT_OPEN"),
      notice(Id::RANKING_NOT_GENERATED, "NETWORK_ERROR_RANKING_RANK_GENERATED"),
      notice(Id::RANKING_DROPPED_PLAYER, "NETWORK_ERROR_RANKING_DROPPED_PLAYER"),
  });
}

// Without a file the list is empty, and the ranking simply has no rewards for points. Else the
// vector gets its full size first, and row n of the sheet fills element n.
std::vector<RankingScoreRewardInfo> ReadScoreRewards(int32_t rankingID) {
  const auto file = engine::ReadContentFile("Excels/ranking_score_reward_info_" + engine::ToText(rankingID) + ".bytes");
  if (!file) return {};
  const SheetEx sheet(SheetEx::Bytes(file->begin(), file->end()));
  std::vector<RankingScoreRewardInfo> rewards(static_cast<size_t>(sheet.GetMaxRows()));
  for (Rows row(sheet, RankingScoreRewardInfo::Columns()); row.no < sheet.GetMaxRows(); ++row.no)
    rewards[static_cast<size_t>(row.no)].SetData(row);
  return rewards;
}

// Puts entries with the same `high_rank` together in one band. Two entries for ranks 1 to 1 with
// an item each become one band with two items; the low rank is that of the first entry.
std::vector<Ranking::RankReward> ReadRankRewards(const engine::Json& rewards) {
  std::vector<Ranking::RankReward> bands;
  for (const engine::Json& reward : rewards.Items()) {
    const int32_t highRank = Integer(reward["high_rank"]);
    auto band = std::ranges::find(bands, highRank, &Ranking::RankReward::highRank);
    // `insert` gives back the place of the new band, so `band` is valid for the items below even
    // when the vector has moved.
    if (band == bands.end()) band = bands.insert(band, {highRank, static_cast<int32_t>(reward["low_rank"].AsInteger(-1)), {}});
    for (const engine::Json& item : reward["items"].Items()) {
      // An item that the conversion does not know gives -1 and keeps the number that the backend
      // has sent.
      const int32_t ID = Work().serverSaveData->ConvertServerItemIDToGameItemID(Integer(item["item_value"]));
      band->itemList.push_back({ID == -1 ? Integer(item["item_value"]) : ID, Integer(item["item_count"])});
    }
  }
  std::ranges::sort(bands, {}, &Ranking::RankReward::highRank);
  return bands;
}

/// An event that comes again begins at nothing. Money, trophies and the stories that were seen stay.
void BeginSeason(RankingEntity& entity) {
  ServerSaveData& save = *Work().serverSaveData;
  // All of this is read before `Reset`; the two movie flags are set again after it, and `ended`
  // decides below which result is kept.
  const bool firstMovie = entity.IsFlagEnabled(Flag::FirstMoviePlayed),
             finishMovie = entity.IsFlagEnabled(Flag::FinishMoviePlayed), ended = entity.IsFlagEnabled(Flag::ResultSaved);
  const bool scoreAttack = entity.info() != nullptr && entity.info()->parent == RankingInfo::Parent::ScoreAttack;
  entity.Reset();
  if (firstMovie) entity.EnableFlag(Flag::FirstMoviePlayed);
  if (finishMovie) entity.EnableFlag(Flag::FinishMoviePlayed);
  if (const auto* found = save.rankingRecordDictionary.Find(entity.ID())) {
    RankingRecordEntity& record = **found;
    // `Keep` writes the result of an ordinary ranking to `numAcquiredPoints`, so after an end
    // these become the final points. With 1200 acquired and 900 final, an ended season leaves
    // 1200, and one whose result was not saved leaves the older 900.
    const int32_t rank = record.finalRank, points = ended && !scoreAttack ? record.numAcquiredPoints : record.numFinalPoints;
    record.Reset();
    for (auto* counts : {&record.numRandomMatchPlays, &record.numRandomMatchWins})
      for (TrackedInt& count : *counts) count = 0;
    // How it has ended is remembered until it ends again: of a score attack once, whichever level it was.
    if (ended || !scoreAttack) {
      // The levels of a score attack share the record under the parent's ID. An ordinary ranking
      // gets back here the rank and points that `Reset` has just taken from its own record.
      RankingRecordEntity& kept = scoreAttack ? RecordManager::GetRankingRecord(entity.info()->parentID) : record;
      kept.finalRank = rank;
      kept.numFinalPoints = points;
    }
  }
  if (const auto* watch = save.leagueWatchDictionary.Find(entity.ID())) {
    // -1 stands for nobody, and a date of 0 for a reward not yet received, which is how
    // `IsReceived` reads it.
    for (TrackedInt& ID : (*watch)->supportPlayerIDs) ID = -1;
    for (TrackedLong& date : (*watch)->supportRewardRecievedDates) date = 0;
  }
  if (!scoreAttack) return;
  // With -1 the player counts as not having entered a level, so the next `RankingParticipation`
  // enters one directly and has no points to move.
  if (const auto* joined = save.scoreAttackDictionary.Find(entity.info()->parentID)) (*joined)->participatedRankingID = -1;
}

// Another key under the same ID means a new season. From -1 to 77 the key is only stored, 77 again
// changes nothing, and from 77 to 81 the player's data begins anew. The key is written last, so it
// stands whatever `Reset` has done to the entity.
void SetServerKey(RankingEntity& entity, int32_t serverUniqueKey) {
  if (entity.serverUniqueKey != -1 && entity.serverUniqueKey != serverUniqueKey) BeginSeason(entity);
  entity.serverUniqueKey = serverUniqueKey;
}

}  // namespace

// Open rankings

ErrorInfo::Table RankingGet::CustomErrorInfos() {
  static const auto ROWS = RoadErrors(Leaving(ApiType::RankingGet));
  return ROWS;
}

void RankingGet::OnStartConnect() {
  // `GetRewards` may come back here for another round; without this, each ranking would then be
  // listed twice. After a failed request the list stays empty.
  Ranking::List().clear();
  if (Data::GetRankingInfoList().empty()) return SetSuccess();
  Call(TalliskRanking::GetRankings(), &RankingGet::Take);
}

void RankingGet::Take(const engine::Json& reply) {
  auto& list = Ranking::List();
  // The whole reply is checked before an entry is used, so one with a missing number fails without
  // leaving half a list.
  const auto isComplete = [](const engine::Json& entry) {
    constexpr const char* NUMBERS[]{"id", "opened_at", "competition_closed_at", "reward_opened_at", "closed_at"};
    return std::ranges::all_of(NUMBERS, [&entry](const char* key) { return entry[key].IsNumber(); });
  };
  if (!reply["rankings"].IsList() || !std::ranges::all_of(reply["rankings"].Items(), isComplete))
    return SetError(Id::INTERNAL_CLIENT_ERROR);
  for (const engine::Json& entry : reply["rankings"].Items()) {
    // The backend's name for a ranking has to be the number of one in the master data. Other
    // entries are passed over and do not fail the request.
    const auto ID = engine::ParseNumber<int32_t>(entry["name_for_api"].AsText());
    const RankingInfo* info = ID ? Data::GetRankingInfo(*ID) : nullptr;
    if (info == nullptr) continue;
    const auto ranking = std::make_shared<Ranking>();
    ranking->ID = *ID;
    ranking->info = info;
    ranking->serverUniqueKey = Integer(entry["id"]);
    ranking->openDate = entry["opened_at"].AsInteger();
    // One is taken off to get the last moment that still counts. If the backend closes at 1000,
    // the value is 999, and a test such as `rewardReceiveCloseDate < startConnectTime` lets 999
    // pass and refuses 1000.
    ranking->closeDate = entry["competition_closed_at"].AsInteger() - 1;
    ranking->rewardReceiveOpenDate = entry["reward_opened_at"].AsInteger();
    ranking->rewardReceiveCloseDate = entry["closed_at"].AsInteger() - 1;
    list.push_back(ranking);
  }
  if (list.empty()) return SetSuccess();
  ServerSaveData& save = *Work().serverSaveData;
  for (const auto& ranking : list) {
    if (ranking->info->parent != RankingInfo::Parent::ScoreAttack) {
      CreateRankingPlayerData(*ranking);
      continue;
    }
    // A level that was entered before still needs the check for a new season. For others nothing
    // is created, and `rankingEntity` stays unset.
    if (const auto* entity = save.rankingDictionary.Find(ranking->ID)) {
      SetServerKey(**entity, ranking->serverUniqueKey);
      ranking->rankingEntity = *entity;
    }
    if (const auto* trophy = save.trophyDictionary.Find(ranking->ID)) ranking->trophyEntity = *trophy;
  }
  // New records and begun seasons are offered for saving before any rewards are loaded.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    if (f_type == Type::IncludingRewards) GetRewards(0);
    else SetSuccess();
  });
}

// Asks for one ranking at a time: the reply to number `no` starts `no + 1`, and the end of the
// list ends the request.
void RankingGet::GetRewards(size_t no) {
  if (no >= Ranking::List().size()) return SetSuccess();
  // The callbacks hold this copy of the pointer, so the ranking lives on even if the list is
  // cleared in the meantime.
  const auto ranking = Ranking::List()[no];
  Call(TalliskRanking::GetRankingRecord(ranking->serverUniqueKey), [this, no, ranking](const engine::Json& reply) {
    ranking->rankRewardList = ReadRankRewards(reply["ranking"]["rewards"]);
    if (ranking->info->scoreRewardEnabled) ranking->scoreRewardInfoList = ReadScoreRewards(ranking->ID);
    GetRewards(no + 1);
  }, [this](Failure& failure) {
    const ErrorCode code = failure.info.code;
    const bool closed = code == Id::RANKING_CLOSED || code == Id::RANKING_NOT_FOUND || code == Id::RANKING_NOT_OPEN;
    // A ranking that has closed since the list was fetched makes the list stale, so all of it is
    // loaded again from the start.
    if (closed && ++f_rounds < ROUNDS_MAX) return OnStartConnect();
    SetError(std::move(failure));
  }, Cache::Used);
}

// Can be called again at no cost: what exists is kept, and only missing entries are made.
// `SetServerKey` may still begin a new season on an entity that was there before.
void RankingGet::CreateRankingPlayerData(Ranking& ranking) {
  ServerSaveData& save = *Work().serverSaveData;
  auto& entity = save.rankingDictionary[ranking.ID];
  if (entity == nullptr) entity = std::make_shared<RankingEntity>(ranking.ID);
  SetServerKey(*entity, ranking.serverUniqueKey);
  auto& trophy = save.trophyDictionary[ranking.ID];
  if (trophy == nullptr) trophy = std::make_shared<TrophyEntity>(ranking.ID);
  ranking.rankingEntity = entity;
  ranking.trophyEntity = trophy;
}

bool RankingGet::ParticipateRanking(int32_t rankingID) {
  const auto ranking = Ranking::Find(rankingID);
  if (ranking == nullptr) return false;
  CreateRankingPlayerData(*ranking);
  ServerSaveData& save = *Work().serverSaveData;
  auto& scoreAttack = save.scoreAttackDictionary[ranking->info->parentID];
  if (scoreAttack == nullptr) scoreAttack = std::make_shared<ScoreAttackEntity>(ranking->info->parentID);
  // This has to come after `CreateRankingPlayerData`: if that begins a new season, it sets the
  // joined level back to -1, and the choice made here would be lost.
  scoreAttack->participatedRankingID = rankingID;
  return true;
}

// Places

ErrorInfo::Table RankingRankGet::CustomErrorInfos() {
  // Having no place in a ranking is no reason to leave the event, so this row is of type `None`
  // where the other notices are `Return`.
  constexpr ApiType API = ApiType::RankingRankGet;
  static const auto ROWS =
      With(RankErrors(Leaving(API), ErrorType::Return),
           {Notice(API, Id::RANKING_PLAYER_NOT_FOUND, ErrorType::None, "NETWORK_ERROR_RANKING_RANK_NO_EXITS")});
  return ROWS;
}

// The player's own entity comes first, as it can still hold the key when the ranking is no longer
// in the list. -1 means that neither knows one.
int32_t RankingRankGet::ServerKey() const {
  const auto* entity = Work().serverSaveData->rankingDictionary.Find(f_rankingID);
  if (entity != nullptr && (*entity)->serverUniqueKey != -1) return (*entity)->serverUniqueKey;
  const auto ranking = Ranking::Find(f_rankingID);
  return ranking == nullptr ? -1 : ranking->serverUniqueKey;
}

void RankingRankGet::Ask(KvSystem::TalliskCall call) {
  Call(std::move(call), [this](const engine::Json& reply) {
    SetRank(reply);
    GetPlayers();
  });
}

void RankingRankGet::SetRank(const engine::Json& reply) {
  ranks.clear();
  for (const engine::Json& entry : reply["ranks"].Items()) {
    Rank rank{.no = Integer(entry["rank"]), .playerID = Integer(entry["player_id"]), .score = Integer(entry["score"])};
    // When this field is absent, as for rows about others, `rankingExist` and `rankingJoined` keep
    // their false. The backend sends both answers as text, not as booleans.
    if (entry.Find("ranking_not_found") != nullptr) {
      rank.rankingExist = entry["ranking_not_found"].AsText() != "true";
      // No points counts as not having joined, which is also the state after `ResetScore` has sent
      // a 0. A row with rank 37 and score 0 ends with `rankingJoined` false and `no` 0.
      rank.rankingJoined = entry["ranking_player_not_found"].AsText() != "true" && rank.score != 0;
      if (rank.score == 0) rank.no = 0;
    }
    // The player's own row is copied to the shared ranking too, where `GiveScoreRewards` reads the
    // score later.
    const auto ranking = rank.playerID == Work().serverSaveData->playerID ? Ranking::Find(f_rankingID) : nullptr;
    if (ranking != nullptr) {
      ranking->rank = rank.no;
      ranking->score = rank.score;
    }
    ranks.push_back(std::move(rank));
  }
  // Stable, so players who share a rank stay in the order of the reply.
  std::ranges::stable_sort(ranks, {}, &Rank::no);
}

void RankingRankGet::GetPlayers() {
  if (ranks.empty()) return SetSuccess();
  constexpr int32_t PUBLISHED_FOR_RANKINGS = 9010;
  constexpr std::array LATEST_TEAM{501014000, 501015000, 501016000};
  const bool latest = std::ranges::find(LATEST_TEAM, f_rankingID) != LATEST_TEAM.end();
  std::vector<int32_t> playerIDList;
  for (const Rank& rank : ranks) playerIDList.push_back(rank.playerID);
  StartChild<PlayerDataGet>([this](PlayerDataGet& got) {
    const ServerSaveData& save = *Work().serverSaveData;
    for (const auto& player : got.playerList) {
      // Answers are matched by player ID and not by position. A player who is absent from the
      // answer leaves `player` null in that row.
      const auto rank = std::ranges::find(ranks, player->playerID, &Rank::playerID);
      if (rank == ranks.end()) continue;
      rank->player = player;
      // The player's own name and sticker come from the save, so a change shows here even if the
      // published data is older.
      if (player->playerID != save.playerID) continue;
      player->playerName = save.profile->name;
      player->stickerID = save.profile->selectedStickerID;
    }
    SetSuccess();
  }, BasePlayerDataGet::Type::Friend, latest ? int32_t{Define::PRIMARY_KEY_LATEST} : PUBLISHED_FOR_RANKINGS, std::move(playerIDList));
}

// This one asks by the game's own ID written as text, while the two below need the backend's key
// from `ServerKey`.
void RankingMyRankGet::OnStartConnect() { Ask(TalliskRanking::GetMyRanks(std::vector{engine::ToText(f_rankingID)})); }
void RankingTopRankGet::OnStartConnect() { Ask(TalliskRanking::GetTopRanks(ServerKey(), 0, f_pageNo, 50)); }
void RankingAroundSelfRankGet::OnStartConnect() { Ask(TalliskRanking::GetRanksAroundSelf(ServerKey(), 0, -50, 50)); }

// Builds the call but does not send it; that is up to the caller. The entity must have its
// `serverUniqueKey` by then. A score of 0 is how `ResetScore` takes the player's points away.
KvSystem::TalliskCall MakeRankingScoreUpdate(const RankingEntity& entity, int32_t score) {
  const ProfileEntity& profile = *Work().serverSaveData->profile;
  engine::Json extra;
  extra.Set("name", profile.name.value());
  extra.Set("stickerID", profile.selectedStickerID.value());
  return TalliskRanking::UpdateRankingScore(entity.serverUniqueKey, score, extra.Write());
}

// Before the event's screen

ErrorInfo::Table RankingReadyUp::CustomErrorInfos() {
  constexpr ApiType API = ApiType::RankingReadyUp;
  static const auto ROWS =
      With(RoadErrors(Leaving(API)), {Notice(API, ErrorCode::Custom(0), ErrorType::Return, "NETWORK_ERROR_RANKING_NO_EXIST")});
  return ROWS;
}

void RankingReadyUp::OnStartConnect() {
  const auto ranking = Ranking::Find(f_rankingID);
  // The bands are filled by `RankingGet` when it includes rewards, so a list that has them is used
  // again without asking. A ranking without bands is loaded anew each time.
  if (ranking != nullptr && !ranking->rankRewardList.empty()) {
    if (ranking->rewardReceiveCloseDate < startConnectTime) return SetError(ErrorCode::Custom(0));
    return GetRank();
  }
  StartChild<RankingGet>([this](RankingGet&) {
    if (Ranking::Find(f_rankingID) != nullptr) return GetRank();
    // Nobody has to enter a level of a score attack before looking at it.
    const auto* scoreAttack = Work().serverSaveData->scoreAttackDictionary.Find(f_scoreAttackID);
    const bool entered = scoreAttack != nullptr && (*scoreAttack)->participatedRankingID != -1;
    // An ordinary ranking that is not open is an error, and so is a score attack whose entered
    // level has gone. If no level was entered, the request succeeds and `rank` stays empty.
    if (f_scoreAttackID == -1 || entered) return SetError(ErrorCode::Custom(0));
    SetSuccess();
  }, RankingGet::Type::IncludingRewards);
}

void RankingReadyUp::GetRank() {
  StartChild<RankingMyRankGet>([this](RankingMyRankGet& own) {
    // Missing places do not end the request: the rewards for points are still looked at.
    if (own.ranks.empty()) return GiveScoreRewards();
    rank = own.ranks.front();
    if (const auto* record = Work().serverSaveData->rankingRecordDictionary.Find(f_rankingID)) {
      totalScore = (*record)->numAcquiredPoints;
      TellScore(**record);
    } else {
      GiveScoreRewards();
    }
  }, f_rankingID);
}

/// When the game ends right after a match was saved, the ranking has not heard of it.
void RankingReadyUp::TellScore(const RankingRecordEntity& record) {
  const auto ranking = Ranking::Find(f_rankingID);
  // Outside the opening time, or without an entity to take the key from, no score is sent and the
  // rewards follow at once.
  if (ranking == nullptr || ranking->rankingEntity == nullptr || !ranking->IsOpening(startConnectTime)) return GiveScoreRewards();
  const bool scoreAttack = ranking->info->type == Define::RankingType::ScoreAttack;
  // A score attack is ranked by `numFinalPoints`, others by the points acquired in all. `Keep`
  // writes a result back by the same division.
  const int32_t score = scoreAttack ? record.numFinalPoints : record.numAcquiredPoints;
  // With 1500 in the record and 1200 on the backend the score is sent; at 1200 and 1200 it is not.
  // `GetRank` has set `rank` before it comes here.
  if (score <= rank->score) return GiveScoreRewards();
  // A failure is passed over so that the screen still opens. The record stays higher than the
  // backend's score, so the next visit tries again while the ranking is open.
  Call(MakeRankingScoreUpdate(*ranking->rankingEntity, score), [this, ranking](const engine::Json& reply) {
    // The shared ranking has to be up to date before `GiveScoreRewards`, which reads its score to
    // find the steps that were passed.
    ranking->rank = rank->no = Integer(reply["rank"]);
    ranking->score = rank->score = Integer(reply["score"]);
    GiveScoreRewards();
  }, [this](Failure&) { GiveScoreRewards(); });
}

/// Each step that has been passed since the last time, which the entity remembers in the same save.
void RankingReadyUp::GiveScoreRewards() {
  ServerSaveData& save = *Work().serverSaveData;
  const auto ranking = Ranking::Find(f_rankingID);
  const auto* entity = save.rankingDictionary.Find(f_rankingID);
  if (ranking == nullptr || !ranking->info->scoreRewardEnabled || entity == nullptr) return SetSuccess();
  const auto* record = save.rankingRecordDictionary.Find(f_rankingID);
  const bool scoreAttack = ranking->info->type == Define::RankingType::ScoreAttack;
  // For a score attack the steps count all points acquired and not the ranked score; without a
  // record that is 0, and nothing is given.
  const int32_t score = !scoreAttack ? ranking->score : record == nullptr ? 0 : (*record)->numAcquiredPoints.value();
  const int32_t last = (*entity)->lastUpdatedScore;
  if (score <= last) return SetSuccess();

  std::vector<AchievementClaim> claims;
  for (const RankingScoreRewardInfo& reward : ranking->scoreRewardInfoList) {
    // The last score is left out and the new one included. From 1000 to 2500, with steps at 1000,
    // 2000 and 3000, only 2000 is given. Steps of the mission system are not given here.
    if (reward.missionSystemEnabled || reward.score <= last || reward.score > score) continue;
    // The step is listed for the caller even if none of its items leads to a claim.
    scoreRewardList.push_back(reward);
    for (const auto& item : reward.items) {
      if (item.ID == -1) continue;
      if (auto claim = Mail::CreateRankingScoreReward(item.achievementKey, item.ID, item.num, f_rankingID, reward.score))
        claims.push_back(std::move(*claim));
    }
  }
  (*entity)->lastUpdatedScore = score;
  // Runs without claims too, because the raised `lastUpdatedScore` has to be saved or the same
  // span would be looked at again.
  StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                 std::move(claims), false);
}

// The reward for a rank

ErrorInfo::Table RankingRewardSend::CustomErrorInfos() {
  constexpr ApiType API = ApiType::RankingRewardSend;
  // The board stays, whatever the look at the ranks finds.
  static const auto ROWS = With(RankErrors({.apiType = API}, ErrorType::None), {
      Notice(API, Id::RANKING_PLAYER_NOT_FOUND, ErrorType::None, "NETWORK_ERROR_RANKING_REWARD_NO_EXIST"),
      Notice(API, Id::RANKING_NOT_REWARD_PERIOD, ErrorType::None, "NETWORK_ERROR_RANKING_REWARD_RECEIVE_PERIOD_OF_OUT"),
      Notice(API, Id::RANKING_REWARD_TAKEN, ErrorType::None, "NETWORK_ERROR_RANKING_ALREADY_REWARD_RECEIVED"),
      Notice(API, Id::RANKING_REWARD_NOT_FOUND, ErrorType::None, "NETWORK_ERROR_RANKING_REWARD_NO_EXIST"),
  });
  return ROWS;
}

// What the game can tell by itself is checked first, so a reward out of its period or already
// marked as sent costs no request. Only then is the player's place asked for, and after it the
// claim made.
void RankingRewardSend::OnStartConnect() {
  if (f_ranking == nullptr) return SetError(Id::RANKING_NOT_FOUND);
  const auto& entity = f_ranking->rankingEntity;
  if (entity == nullptr || entity->serverUniqueKey == -1) return SetError(Id::RANKING_PLAYER_NOT_FOUND);
  if (!f_ranking->IsRewardReceiveOpening(startConnectTime)) return SetError(Id::RANKING_NOT_REWARD_PERIOD);
  if (entity->IsFlagEnabled(Flag::RankRewardSent)) return SetError(Id::RANKING_REWARD_TAKEN);
  StartChild<RankingMyRankGet>([this](RankingMyRankGet& own) {
    if (own.ranks.empty() || !own.ranks.front().rankingExist) return SetError(Id::RANKING_NOT_FOUND);
    if (!own.ranks.front().rankingJoined) return SetError(Id::RANKING_PLAYER_NOT_FOUND);
    // The place is handed on by value, so the later callbacks do not depend on the child's list.
    Claim(own.ranks.front());
  }, f_ranking->ID);
}

void RankingRewardSend::Claim(RankingRankGet::Rank rank) {
  Call(TalliskRanking::ClaimRankingRewards(f_ranking->rankingEntity->serverUniqueKey), [this, rank](const engine::Json& reply) {
    // The backend puts the rewards into the inventory itself; the badge grows by their number, if
    // there is one at the moment.
    if (Work().badge != nullptr) Work().badge->AddNumUnreadMails(static_cast<int32_t>(reply["inventory_ids"].Size()));
    Keep(rank, false);
  }, [this, rank](Failure& failure) {
    // The backend has given the reward but the save does not show it, as when the game ended
    // between claim and save. `Keep` sets the flag, so the next attempt stops before any request.
    if (failure.info.code == Id::RANKING_REWARD_TAKEN) return Keep(rank, true);
    if (failure.info.code == Id::RANKING_REWARD_NOT_FOUND) return SetError(Id::RANKING_REWARD_TAKEN);
    SetError(std::move(failure));
  });
}

void RankingRewardSend::Keep(const RankingRankGet::Rank& rank, bool takenBefore) {
  RankingEntity& entity = *f_ranking->rankingEntity;
  entity.EnableFlag(Flag::RankRewardSent);
  // A result that was saved before is not overwritten. The flag also tells `BeginSeason` that this
  // season has ended.
  if (!entity.IsFlagEnabled(Flag::ResultSaved)) {
    entity.EnableFlag(Flag::ResultSaved);
    RankingRecordEntity& record = RecordManager::GetRankingRecord(f_ranking->ID);
    record.finalRank = rank.no;
    (f_ranking->info->parent == RankingInfo::Parent::ScoreAttack ? record.numFinalPoints : record.numAcquiredPoints) = rank.score;
  }
  StartChild<PlayerDataUpdate>([this, takenBefore](PlayerDataUpdate&) {
    // The save comes first and the notice after it, so the player learns that the reward was taken
    // before, and the flag is kept all the same.
    if (takenBefore) SetError(Id::RANKING_REWARD_TAKEN);
    else SetSuccess();
  });
}

// The reward for cheering

LeagueSupportRewardGet::LeagueSupportRewardGet(int32_t leagueID, std::vector<ExpectedResult> expectedResultList)
    : ServerConnector("LeagueSupportRewardGet", ApiType::LeagueSupportRewardGet), f_leagueID(leagueID),
      f_expectedResultList(std::move(expectedResultList)) {}

ErrorInfo::Table LeagueSupportRewardGet::CustomErrorInfos() {
  constexpr ApiType API = ApiType::LeagueSupportRewardGet;
  static const auto ROWS =
      With(RoadErrors({.apiType = API}),
           {Notice(API, Id::RANKING_REWARD_TAKEN, ErrorType::None, "NETWORK_ERROR_RANKING_ALREADY_REWARD_RECEIVED")});
  return ROWS;
}

// The one date under `Many` stands for the whole league, whichever kinds of reward were given; 0
// means not received.
bool LeagueSupportRewardGet::IsReceived(int32_t leagueID) {
  const auto* watch = Work().serverSaveData->leagueWatchDictionary.Find(leagueID);
  return watch != nullptr && (*watch)->supportRewardRecievedDates[+LeagueSupportRewardInfo::ReawrdType::Many] != 0;
}

void LeagueSupportRewardGet::OnStartConnect() {
  if (IsReceived(f_leagueID)) return SetError(Id::RANKING_REWARD_TAKEN);
  // Set only after the refusal above. If the reward was received earlier, `TakeBack` then finds
  // false and leaves that receipt alone.
  f_begun = true;
  const RecordList<LeagueSupportRewardInfo>* rewards = Data::GetLeagueSupportRewardInfoList(f_leagueID);
  for (const ExpectedResult& result : f_expectedResultList) {
    // A league without rewards gives none, but the date below is written all the same.
    if (rewards == nullptr) break;
    // Both limits belong to the band, and the first that fits is taken: limits 1 and 3 accept rank
    // 3 and refuse 4. A rank of -1 needs a band that contains -1.
    const auto reward = std::ranges::find_if(
        *rewards, [&](const auto* info) { return info->rankLimitLower <= result.rank && result.rank <= info->rankLimitUpper; });
    if (reward != rewards->end()) CreateMail(**reward);
  }
  ServerSaveData& save = *Work().serverSaveData;
  auto& watch = save.leagueWatchDictionary[f_leagueID];
  if (watch == nullptr) watch = std::make_shared<LeagueWatchEntity>(f_leagueID);
  // Written before the child starts, so that the mark and the claims travel in the same step.
  watch->supportRewardRecievedDates[+LeagueSupportRewardInfo::ReawrdType::Many] = startConnectTime;
  StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                 f_achievementList, false);
}

void LeagueSupportRewardGet::CreateMail(const LeagueSupportRewardInfo& reward) {
  for (const auto& item : reward.rewardItems) {
    if (item.ID == -1) continue;
    // Without a claim the reward is taken to be the mail at the end of the save's list. It is
    // remembered at once, before another mail can follow it, so that `TakeBack` can withdraw it.
    if (auto claim = Mail::CreateLeagueSupportReward(item.achievementKey, item.ID, item.num, f_leagueID))
      f_achievementList.push_back(std::move(*claim));
    else f_mails.push_back(Work().serverSaveData->mailList.back());
  }
}

void LeagueSupportRewardGet::TakeBack() {
  // `exchange` lets the undoing happen once; a second call, or one for a request that was refused,
  // does nothing.
  if (!std::exchange(f_begun, false)) return;
  ServerSaveData& save = *Work().serverSaveData;
  // The save that failed may have given them rows, which the next one takes along.
  for (const auto& mail : std::exchange(f_mails, {})) mail->removedDate = startConnectTime;
  // With 0 `IsReceived` is false again, and the player can ask for the reward anew.
  if (const auto* watch = save.leagueWatchDictionary.Find(f_leagueID))
    (*watch)->supportRewardRecievedDates[+LeagueSupportRewardInfo::ReawrdType::Many] = 0;
}

ErrorInfo::Table RankingRewardCache::CustomErrorInfos() {
  static const auto ROWS = RoadErrors(Leaving(ApiType::RankingRewardCache));
  return ROWS;
}
void RankingRewardCache::OnStartConnect() {
  // The reply itself is not needed. `RankingGet::GetRewards` makes the same call with
  // `Cache::Used` and can then be answered from the cache.
  Call(TalliskRanking::GetRankingRecord(f_rankingUniqueKey), [this](const engine::Json&) { SetSuccess(); }, Cache::Used);
}

// Levels of a score attack

namespace {
constexpr int32_t RANKING_RESET = +TransactionEntity::Type::RankingReset;
// Places in the transaction's `intValues`. These are saved, so a new order would make `Recovery`
// read an earlier change wrongly.
enum Value : int32_t { SCORE_ATTACK, NEW_RANKING };
// The entry has to exist, for it is dereferenced unchecked: either `IsPending` has found it or
// `OnStartConnect` has added it.
TransactionEntity& Reset() { return *Work().serverSaveData->transactionDictionary[RANKING_RESET]; }
// -1 both for a score attack without an entry and for one in which no level is entered.
int32_t JoinedRanking(int32_t scoreAttackID) {
  const auto* scoreAttack = Work().serverSaveData->scoreAttackDictionary.Find(scoreAttackID);
  return scoreAttack == nullptr ? -1 : (*scoreAttack)->participatedRankingID.value();
}
}  // namespace

ErrorInfo::Table RankingParticipation::CustomErrorInfos() {
  constexpr ApiType API = ApiType::RankingParticipation;
  static const auto ROWS = With(RoadErrors(Leaving(API, DialogType::OK)),
                                {Notice(API, ErrorCode::Custom(0), ErrorType::Update, "NETWORK_ERROR_RANKING_PARTICIPATION_NO_EXITS")});
  return ROWS;
}

bool RankingParticipation::IsPending() {
  const auto* reset = Work().serverSaveData->transactionDictionary.Find(RANKING_RESET);
  return reset != nullptr && (*reset)->processing;
}

void RankingParticipation::OnStartConnect() {
  // A recovery does not look at the IDs given to the constructor; the steps that follow read them
  // from the saved transaction.
  if (f_type == Type::Recovery) return IsPending() ? ResetScore() : SetSuccess();
  // A first entry has no old points to move, so it needs no transaction and a single save is
  // enough.
  if (JoinedRanking(f_scoreAttackID) == -1) {
    if (!RankingGet::ParticipateRanking(f_rankingID)) return SetError(ErrorCode::Custom(0));
    HadoopLog::Add(HadoopLogType::ScoreAttackDifficultySelect, {f_scoreAttackID, f_rankingID});
    return StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
  }
  auto& transactions = Work().serverSaveData->transactionDictionary;
  if (transactions.Find(RANKING_RESET) == nullptr)
    transactions.Add(RANKING_RESET, std::make_shared<TransactionEntity>(RANKING_RESET));
  Reset().processing = true;
  Reset().intValues[SCORE_ATTACK] = f_scoreAttackID;
  Reset().intValues[NEW_RANKING] = f_rankingID;
  // The old score is touched only once this save has gone through. If the game ends later,
  // `Recovery` finds the flag and both IDs.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { ResetScore(); });
}

// Can be repeated after an interruption, since sending 0 twice leaves the same score. Points are
// moved in the save only when the backend has accepted it.
void RankingParticipation::ResetScore() {
  const ServerSaveData& save = *Work().serverSaveData;
  const auto* old = save.rankingDictionary.Find(JoinedRanking(Reset().intValues[SCORE_ATTACK]));
  if (old == nullptr || Ranking::Find(Reset().intValues[NEW_RANKING]) == nullptr) return Finish(true);
  Call(MakeRankingScoreUpdate(**old, 0), [this](const engine::Json&) { Move(); }, [this](Failure& failure) {
    // On these codes the change is given up and nothing moves. After another failure `processing`
    // stays set, so the change can be taken up again by `Recovery`.
    for (const Id closed : {Id::RANKING_CLOSED, Id::RANKING_NOT_FOUND, Id::RANKING_NOT_OPEN, Id::RANKING_SAVE_CLOSED})
      if (failure.info.code == closed) return Finish(true);
    SetError(std::move(failure));
  });
}

void RankingParticipation::Move() {
  ServerSaveData& save = *Work().serverSaveData;
  // `from` has to be read before `ParticipateRanking`, which replaces the joined level by `to`.
  const int32_t from = JoinedRanking(Reset().intValues[SCORE_ATTACK]), to = Reset().intValues[NEW_RANKING];
  RankingGet::ParticipateRanking(to);
  HadoopLog::Add(HadoopLogType::ScoreAttackDifficultySelect, {Reset().intValues[SCORE_ATTACK].value(), to});
  // If the same level was chosen again, the resets below would wipe the very points that are to be
  // kept.
  if (from != to) {
    if (const auto* record = save.rankingRecordDictionary.Find(from)) {
      TrackedInt& points = RecordManager::GetRankingRecord(to).numAcquiredPoints;
      // The larger total wins and the two are not added: 300 in the new level and 800 in the old
      // one give 800.
      points = std::max(points.value(), (*record)->numAcquiredPoints.value());
      (*record)->Reset();
    }
    if (const auto* entity = save.rankingDictionary.Find(from)) {
      // Steps that were rewarded in the old level are not given again in the new one. It is copied
      // before the old entity is reset.
      save.rankingDictionary[to]->lastUpdatedScore = (*entity)->lastUpdatedScore.value();
      (*entity)->Reset();
    }
    // Its score on the backend is gone as well.
    if (const auto ranking = Ranking::Find(from)) ranking->score = ranking->rank = 0;
  }
  Finish(false);
}

void RankingParticipation::Finish(bool refused) {
  // The flag is cleared in the same save that carries the moved points. Until that save is stored,
  // the stored state is still the old level with the change pending, and `Recovery` can start over
  // from it.
  Reset().processing = false;
  StartChild<PlayerDataUpdate>([this, refused](PlayerDataUpdate&) {
    // A ranking that has closed must not keep the game from starting.
    if (refused && f_type == Type::Normal) SetError(ErrorCode::Custom(0));
    else SetSuccess();
  });
}

}  // namespace Orvane::Network::Connector
