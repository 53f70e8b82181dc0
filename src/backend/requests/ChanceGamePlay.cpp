/*
 * Runs one turn of a chance game, from the checks to the sending of its prize. A paid turn first
 * gets the server's time through a child request, while a free one goes straight to Play(). Play()
 * refuses a turn before it changes anything, draws with the lottery of the shared work area, then
 * raises the counts in the player's save data and takes the cost. Success comes only when the last
 * child, AchievementReceive, calls back.
 */
#include "backend/requests/ChanceGamePlay.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "player/ItemEntities.h"
#include "player/Mail.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"

namespace Orvane::Network::Connector {

namespace {
/// From Sunday on, where the backend's days begin.
int64_t DayOfWeekAt(int64_t unixTime) {
  constexpr int64_t HOUR = 3600, DAY = 24 * HOUR, TIME_ZONE = 9 * HOUR, THURSDAY = 4;
  // Day 0 of Unix time was a Thursday, hence the 4 when Sunday is 0. At 54000 the nine hours added
  // make 86400, one whole day, so the result is 5, Friday, though it is still Thursday in UTC.
  return ((unixTime + TIME_ZONE) / DAY + THURSDAY) % 7;
}
}  // namespace

ErrorInfo::Table ChanceGamePlay::CustomErrorInfos() {
  static const ErrorInfo ROWS[] = {
      {.apiType = ApiType::ChanceGamePlay, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_PLAY_COUNT_OVER_FREE), .textID = "NETWORK_ERROR_CHANCE_GAME_PLAY_COUNT_OVER_FREE"},
      {.apiType = ApiType::ChanceGamePlay, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_PLAY_COUNT_OVER_PAY), .textID = "NETWORK_ERROR_CHANCE_GAME_PLAY_COUNT_OVER_PAY"},
  };
  return ROWS;
}

/// With a new day comes a free turn: until the next login nobody pays for one.
void ChanceGamePlay::OnStartConnect() {
  if (f_costID == -1) return Play();
  StartChild<ServerDateTimeGet>([this](ServerDateTimeGet&) {
    if (!IsRevisionUpdateExist() && !IsDateChanged()) Play();
  });
}

void ChanceGamePlay::Play() {
  ServerSaveData& player = *Work().serverSaveData;
  const ChanceGameInfo* info = Data::GetChanceGameInfo(f_chanceGameID);
  const auto* found = player.chanceGameDictionary.Find(f_chanceGameID);
  const bool free = f_costID == -1, ticket = f_costID == Define::ITEM_ID_CHANCE_GAME_TICKET;
  // Both lookups can come back null and are dereferenced below, so this has to stay ahead of the
  // cost and the limits.
  if (info == nullptr || found == nullptr || (!free && !ticket && f_costID != Define::ITEM_ID_POINT))
    return SetError(TalliskErrorId::ILLEGAL_ARGUMENT);
  ChanceGameEntity& game = **found;
  const int32_t cost = free ? 0 : ticket ? 1 : info->cost;
  if (!free && !Reward::CanConsume(f_costID, cost))
    return SetError(ErrorCode::Custom(ticket ? CUSTOM_ERROR_ID_SHORTAGE_ITEM : CUSTOM_ERROR_ID_SHORTAGE_POINT));
  // Free and paid turns have separate limits. With a limit of 3, counts 0 to 2 pass and 3 is
  // refused.
  if (free && game.freePlayCount >= info->freePlayCount) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_PLAY_COUNT_OVER_FREE));
  if (!free && game.payPlayCount >= info->payPlayCount) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_PLAY_COUNT_OVER_PAY));

  Lottery& lottery = Work().lottery;
  // The lottery is shared, so entries of an earlier draw could otherwise take part in this one.
  lottery.Clear();
  // The index goes in with each probability, so that the choice is a position among the items.
  for (int32_t i = 0; i < ChanceGameInfo::REWARD_NUM; ++i) lottery.Add(i, info->items[static_cast<size_t>(i)].probability);
  selectedItemIndex = lottery.Choice();
  const ChanceGameInfo::Item& prize = info->items[static_cast<size_t>(selectedItemIndex)];

  // Each turn of a week has a key of its own.
  const std::string key = prize.achievementKey.empty() ? std::string()
                                                       : engine::FormatText(prize.achievementKey, DayOfWeekAt(startConnectTime),
                                                                            game.freePlayCount + game.payPlayCount);
  std::vector<AchievementClaim> claims;
  if (const Mail::Claim claim = Mail::CreateChanceGame(key, prize.ID, prize.num)) {
    claims.push_back(*claim);
    HadoopLog::ServerGrants().Add(prize.ID, prize.num, Reward::Route::ChanceGame);
  }

  // Raised only after the key was built from them: with 1 free and 2 paid turns already played,
  // this turn has number 3 and the next one 4.
  if (free) game.freePlayCount += 1;
  else game.payPlayCount += 1;
  game.totalPlayCount += 1;
  if (!free) Reward::Consume(Reward::Route::ChanceGame, f_costID, cost);
  HadoopLog::Add(HadoopLogType::ChanceGamePlay, {f_chanceGameID, free ? 0 : f_costID, cost, HadoopLog::List(std::array{prize.ID}),
                                                 HadoopLog::List(std::array{prize.num})});
  RecordManager::RecordPlayedChanceGame();
  StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Repeat,
                                 std::move(claims), true);
}

}  // namespace Orvane::Network::Connector
