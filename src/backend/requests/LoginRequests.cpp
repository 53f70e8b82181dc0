/*
 * Runs the daily login and hands out the rewards that come with it. Login waits for the backend's
 * time, then changes stamps, account ranks and the login date in the player data, while gifts for
 * the backend gather in f_achievementList for a single AchievementReceive. ReceiveLoginBonuses
 * must run before UpdateLoginDate, because it reads the date of the previous login. Finish removes
 * the leaving characters, sets the next change of day and starts PreregisterRewardGet, which a
 * flag in the title data keeps from giving twice.
 */
#include "backend/requests/LoginRequests.h"

#include "backend/data/ServerTime.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "masterdata/Missions.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/ProfileEntities.h"
#include "player/ProvisionalContracts.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "rules/Flags.h"
#include "rules/TrainingProgress.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using Define::LoginBonusType;

namespace {
/// Whoever was away for so many days by the game's clock has come back, and so has whoever the backend says.
constexpr int64_t COMEBACK_DAYS = 30;

/// Days begin at midnight in the game's calendar.
int64_t DayOf(int64_t unixTime) { return (unixTime + 9 * 3600) / 86400; }
/// What lies ahead counts as today: a clock that was set back gives nothing twice.
bool IsToday(int64_t unixTime, int64_t now) { return unixTime >= now || DayOf(unixTime) == DayOf(now); }

// The log may reach back over earlier laps, so only the newest entity.num dates are kept: with 10
// dates and num at 3, the oldest 7 go. A log with fewer dates than stamps stays as it is.
Login::Response::LoginBonus SheetOf(const LoginBonusInfo& info, const LoginBonusEntity& entity) {
  Login::Response::LoginBonus sheet{&info, entity.num, {}};
  if (const auto* days = Work().serverSaveData->loginBonusLogDictionary.Find(info.ID))
    for (const auto& day : *days) sheet.historyList.push_back(day->createDate);
  // The erase below takes dates from the front, so the oldest have to stand there.
  std::ranges::sort(sheet.historyList);
  // Older ones belong to the lap before.
  if (const auto older = std::ssize(sheet.historyList) - sheet.day; older > 0)
    sheet.historyList.erase(sheet.historyList.begin(), sheet.historyList.begin() + older);
  return sheet;
}
}  // namespace

ErrorInfo::Table Login::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::Login, .internalRetry = true});
  return ROWS;
}

void Login::OnStartConnect() {
  StartChild<ServerDateTimeGet>([this](ServerDateTimeGet& time) {
    if (IsRevisionUpdateExist() || IsDateChanged()) return;
    // Read anew once the backend has answered, since the days and stamps below are measured by it.
    startConnectTime = Work().GetUnixTime();
    if (KvSystem::ServerTime::Instance().IsServiceEnded(startConnectTime))
      return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_CHANGED_DATE));
    response = {};
    f_achievementList.clear();
    ReceiveLoginBonuses(time.returnDate);
    response.q7iDRewardList = UpdateQ7iDStatusPoint(f_achievementList);
    UpdateLoginDate();
    // Provisional contracts are looked at only on the first login of a day, so UpdateLoginDate has
    // to set loginDateUpdated before this.
    f_leaving = response.loginDateUpdated ? CheckProvisionalContracts() : std::vector<int32_t>();
    RecallFarewell();
    // A leaving character alone is enough to start AchievementReceive, even when f_achievementList
    // is empty.
    if (response.loginBonusList.empty() && f_leaving.empty() && response.q7iDRewardList.empty()) return Finish();
    StartChild<AchievementReceive>([this](AchievementReceive&) { Finish(); }, AchievementReceive::Type::Repeat, f_achievementList,
                                   false);
  });
}

std::vector<const Q7iDInfo*> Login::UpdateQ7iDStatusPoint(std::vector<AchievementClaim>& claims) {
  auto& rewarded = Work().serverSaveData->q7iDRewardDictionary;
  std::vector<const Q7iDInfo*> reached;
  for (const Q7iDInfo* info : Data::GetQ7iDInfoList()) {
    if (Flags().storeReviewed || Work().q7iDStatusPoint < info->statusPoint || rewarded.Find(info->statusPoint) != nullptr)
      continue;
    // The reward is marked under its statusPoint at once, so a second call does not return it
    // again, and of two infos with the same statusPoint only the first counts.
    rewarded[info->statusPoint] = std::make_shared<Q7iDRewardEntity>(info->statusPoint);
    if (const Mail::Claim claim = Mail::CreateQ7iD(info->item.achievementKey, info->item.ID, info->item.num, info->statusPoint))
      claims.push_back(*claim);
    // The rank is reported whether or not its gift needed a claim to the backend.
    reached.push_back(info);
  }
  return reached;
}

void Login::ReceiveLoginBonuses(int64_t returnDate) {
  const ServerSaveData& player = *Work().serverSaveData;
  LoginEntity& login = *player.login;
  if (login.firstLoginBonusGotDate == 0) login.firstLoginBonusGotDate = startConnectTime;
  const int64_t last = login.lastUpdateDate;
  // Whoever was last here on day 100 counts as back from day 130 on, and before that only if
  // returnDate is later than the last login. A very first login, with `last` at 0, is no comeback.
  const bool comeback = last != 0 && (DayOf(startConnectTime) >= DayOf(last) + COMEBACK_DAYS || returnDate > last);

  // When Stamp returns true it has made or updated the entity, so the Find after it has something
  // to follow.
  for (const LoginBonusInfo* info : Data::GetLoginBonusInfoList(false, startConnectTime))
    if (Stamp(*info, comeback)) response.loginBonusList.push_back(SheetOf(*info, **player.loginBonusDictionary.Find(info->ID)));
}

std::vector<Login::Response::LoginBonus> Login::GetLoginBonusesOfToday() {
  // After midnight, too: the new day begins with the next login.
  const int64_t login = Work().serverSaveData->login->lastUpdateDate;
  std::vector<Response::LoginBonus> today;
  for (const LoginBonusInfo* info : Data::GetLoginBonusInfoList(false, login)) {
    const auto* entity = Work().serverSaveData->loginBonusDictionary.Find(info->ID);
    if (entity != nullptr && IsToday((*entity)->lastUpdateDate, login)) today.push_back(SheetOf(*info, **entity));
  }
  return today;
}

bool Login::Stamp(const LoginBonusInfo& info, bool comeback) {
  const LoginBonusRewardTableInfo* rewards = info.rewardTableInfo;
  if (rewards == nullptr || rewards->maxDays < 1 || info.type <= LoginBonusType::None || info.type >= LoginBonusType::Num)
    return false;
  ServerSaveData& player = *Work().serverSaveData;
  const bool forReturners = info.type == LoginBonusType::Comeback;
  // A comeback opens the sheet by noting its ID. The ID keeps it open on the following days, when
  // `comeback` is false, until the last stamp takes it away.
  if (forReturners && comeback) player.login->AddCamebackLoginBonusID(info.ID);
  if (forReturners && !player.login->IsCamebackLoginBonusID(info.ID)) return false;

  auto& entity = player.loginBonusDictionary[info.ID];
  if (entity == nullptr) entity = std::make_shared<LoginBonusEntity>(info.ID);
  // One stamp a day: a second login finds the date of today here and stops before num is raised.
  if (IsToday(entity->lastUpdateDate, startConnectTime)) return false;
  // Normal and Beginner sheets end when they are full, while the other types go on to a new lap
  // below.
  const bool once = info.type == LoginBonusType::Normal || info.type == LoginBonusType::Beginner;
  if (once && entity->num >= rewards->maxDays) return false;
  entity->lastUpdateDate = startConnectTime;
  entity->num += 1;
  // With maxDays at 7, the stamp after the seventh raises num to 8, which becomes 1 with one more
  // lap. This keeps num from passing maxDays, as num - 1 is the index of the gift.
  if (entity->num > rewards->maxDays) {
    entity->num = 1;
    entity->numLaps += 1;
  }
  if (forReturners && entity->num == rewards->maxDays) player.login->RemoveCamebackLoginBonusID(info.ID);

  const auto log = std::make_shared<LoginBonusLogEntity>(-1);
  log->loginBonusID = info.ID;
  log->createDate = startConnectTime;
  player.loginBonusLogDictionary[info.ID].push_back(log);

  // Two laps in a row have keys of their own, since the backend gives nothing for the same one twice.
  const auto& gift = rewards->items[static_cast<size_t>(entity->num - 1)];
  // The lap's parity goes into the key of a Loop gift: laps 0, 1 and 2 fill in 0, 1 and 0.
  const std::string key =
      info.type == LoginBonusType::Loop ? engine::FormatText(gift.achievementKey, entity->numLaps % 2) : gift.achievementKey;
  if (const Mail::Claim claim = Mail::CreateLoginBonus(key, gift.ID, gift.num, info.ID, entity->num))
    f_achievementList.push_back(*claim);
  return true;
}

void Login::UpdateLoginDate() {
  LoginEntity& login = *Work().serverSaveData->login;
  const int64_t last = login.lastUpdateDate;
  if (last == 0 || !IsToday(last, startConnectTime)) {
    response.loginDateUpdated = true;
    login.total += 1;
    // A login on the day before makes the run longer, anything else starts it again: after a run
    // of 4, days 100 and 101 give 5, days 100 and 102 give 1.
    login.duration = DayOf(last) + 1 == DayOf(startConnectTime) ? login.duration + 1 : 1;
    login.maxDurations = std::max<int32_t>(login.maxDurations, login.duration);
    ResetPlayerDataEveryDay();
    RecordManager::RecordLogin();
  }
  // The stored date does not move back: if the clock is behind it, the later date stays.
  login.lastUpdateDate = std::max(last, startConnectTime);
}

// Called for the first login of a day only, since another call would set the play counts back to 0
// within the day.
void Login::ResetPlayerDataEveryDay() const {
  const ServerSaveData& player = *Work().serverSaveData;
  player.home->informationEnabled = true;
  for (const auto& [ID, game] : player.chanceGameDictionary) game->freePlayCount = game->payPlayCount = 0;
  TrainingProgress::InitTrainingGroundEntityEveryDay(startConnectTime);
  player.homeCharacter->numVoicesOfTodayPurchased = 0;
  player.homeCharacter->todayPurchaseResetDate = startConnectTime;
}

/// From the next midnight on, requests lead back to the title, and so to the next login.
void Login::Finish() {
  for (const int32_t characterID : f_leaving) Work().serverSaveData->characterDictionary.Remove(characterID);
  // Whoever stood on a board has left its gear, too.
  if (!f_leaving.empty()) Work().serverSaveData->UpdatePowerUpBoardCorrection();
  NetworkManager& network = *Work().network;
  // A later login on the same day leaves the next change of day alone, unless none has been set
  // yet.
  if (response.loginDateUpdated || network.GetNetxtDayDateTime() == 0)
    network.UpdateNetxtDayDateTime(WorkArea::GetUnixTimeOfNextDay(startConnectTime));
  StartChild<PreregisterRewardGet>([this](PreregisterRewardGet&) { SetSuccess(); });
}

ErrorInfo::Table PreregisterRewardGet::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::PreregisterRewardGet}, false);
  return ROWS;
}

void PreregisterRewardGet::OnStartConnect() {
  const std::shared_ptr<TitleEntity>& title = Work().serverSaveData->title;
  if (title->IsFlagEnabled(TitleEntity::FlagType::PreregisterRewardDistributed)) return SetSuccess();
  // Set before the claims are made, so that a later run stops at the check above. It is set even
  // if no reward can be distributed.
  title->EnableFlag(TitleEntity::FlagType::PreregisterRewardDistributed);
  std::vector<AchievementClaim> claims;
  for (const PreregisterRewardInfo* info : Data::GetPreregisterRewardInfoList()) {
    if (!info->CanDistribute(0)) continue;
    if (const Mail::Claim claim = Mail::CreatePreregisterReward(info->item.achievementKey, info->item.ID, info->item.num))
      claims.push_back(*claim);
  }
  // The child is started with an empty list, too, as its answer is what reports success.
  StartChild<AchievementReceive>([this](AchievementReceive&) { SetSuccess(); }, AchievementReceive::Type::Normal,
                                 std::move(claims), false);
}

}  // namespace Orvane::Network::Connector
