/*
 * Builds log records, holds most of them back until a request has saved what they tell of, and
 * sends them in batches. Add names the values, AddLoginfo completes the record and puts its text
 * into f_sendEnabled or f_waiting, and EntryConnectedApi moves waiting records across. OnUpdate
 * sends from the front of f_sendEnabled, one batch at a time, and OnSent chooses between a repeat,
 * a rest and removal. New records join at the back, so a batch under way keeps its place.
 */
#include "analytics/HadoopLog.h"

#include "analytics/LogEvents.h"
#include "backend/data/Operations.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "repository/PlayerData.h"
#include "ui/Menu.h"

#include <algorithm>

namespace Orvane {

using Network::ApiType;

namespace {

/// The service reads ASCII alone.
std::string ToAscii(std::string_view json) {
  constexpr std::string_view HEX = "0123456789abcdef";
  std::string text;
  text.reserve(json.size());
  bool escaped = false;
  int32_t digits = 0;
  engine::ForEachUnit(json, [&](char16_t unit) {
    if (unit < 0x20 || unit > 0x7E) {
      text += "\\u";
      for (int shift = 12; shift >= 0; shift -= 4) text += HEX[unit >> shift & 0xF];
      return;
    }
    const char character = static_cast<char>(unit);
    text += digits > 0 && character >= 'A' && character <= 'F' ? static_cast<char>(character - 'A' + 'a') : character;
    if (digits > 0) --digits;
    else if (escaped) digits = character == 'u' ? 4 : 0;
    escaped = digits == 0 && !escaped && character == '\\';
  });
  return text;
}

// Decides whether OnSent keeps the batch. Timeouts and the four errors listed count as passing;
// success, which has no exception, and other refusals do not.
bool IsTransient(const std::exception_ptr& error) {
  using Id = KvSystem::TalliskErrorId;
  bool transient = false;
  if (error == nullptr) return false;
  KvSystem::HandleError<KvSystem::OperationTimeoutException>(error, [&](const auto&) { transient = true; });
  KvSystem::HandleError<KvSystem::TalliskException>(error, [&](const KvSystem::TalliskException& refusal) {
    const Id id = refusal.ErrorId;
    transient = id == Id::INTERNAL_SERVER_ERROR || id == Id::NETWORK_ERROR || id == Id::INTERNAL_CLIENT_ERROR ||
                id == Id::SESSION_NOT_FOUND;
  });
  return transient;
}

/// The running one.
engine::Ref<HadoopLog>& Running() { return ProgramState<engine::Ref<HadoopLog>>(); }

}  // namespace

HadoopLog* HadoopLog::Current() { return Running().get(); }

void HadoopLog::OnAwake() {
  SetName("HadoopLog");
  SetPauseMask(64);
  // From here on Current() finds this log, and the static methods begin to record.
  Running() = this;
}

// Records

void HadoopLog::Add(LogType logType, std::vector<Json> values) {
  HadoopLog* log = Current();
  if (log == nullptr) return;
  Json record = Json::Object();
  auto value = values.begin();
  // The two members named below are filled in here and use up no value. With members "a
  // transaction_id b" and values 1 and 2, a gets 1 and b gets 2. Missing values become an empty
  // Json, and surplus ones are ignored.
  for (const std::string_view member : engine::Split(LogEvent::Of(logType).members, " ")) {
    if (member == "transaction_id") record.Set(member, log->GetUniqueKey());
    else if (member == "gacha_session_id") record.Set(member, log->GetSessionID(logType));
    else record.Set(member, value != values.end() ? std::move(*value++) : Json());
  }
  log->AddLoginfo(logType, std::move(record));
}

engine::Json HadoopLog::Coins(int32_t paid, int32_t free) {
  Json coins;
  coins.Set("vc_paid", paid);
  coins.Set("vc_free", free);
  return coins;
}

void HadoopLog::AddGameMoneyConsume(Define::MoneyType moneyType, int32_t num, int32_t numTotals, int32_t productID,
                                    int32_t numProducts, RewardRoute route) {
  const bool paid = moneyType == Define::MoneyType::ChargedGameMoney, free = moneyType == Define::MoneyType::FreeGameMoney;
  const ServerSaveData& player = *Work().serverSaveData;
  // The balance of the coin that was spent comes from the caller, that of the other from the save
  // data. Spending 50 free coins with numTotals 150 and 200 paid coins in the save gives 0 and 50,
  // then 200 and 150.
  Add(LogType::GameMoneyConsume, {Coins(paid ? num : 0, free ? num : 0),
                                  Coins(paid ? numTotals : player.chargedGameMoney, free ? numTotals : player.freeGameMoney),
                                  productID, numProducts, static_cast<int32_t>(route)});
}

void HadoopLog::AddBugInvestigate(Define::BugInvestigateType bugInvestigateType, size_t numSends) {
  HadoopLog* log = Current();
  if (log == nullptr ||
      std::ranges::find(log->f_bugInvestigateEntryList, bugInvestigateType) != log->f_bugInvestigateEntryList.end())
    return;
  // Stays listed until OnSent is done with a batch, so further calls with this type add nothing
  // before then.
  log->f_bugInvestigateEntryList.push_back(bugInvestigateType);
  const auto pressed = Menu::GetActionLogs();
  // The test comes before the decrement because size_t cannot go below zero. With 3 asked for and
  // 2 pressed, it takes index 1, then 0.
  for (size_t i = std::min(numSends, pressed.size()); i-- > 0;)
    Add(LogType::BugInvestigate,
        {static_cast<int32_t>(bugInvestigateType), pressed[i].buttonName, pressed[i].className, pressed[i].entryTime});
}

int32_t& HadoopLog::ServerGrants::CountOf(int32_t itemID) {
  // The possessions are looked up at the first use of an item alone; after that the count kept
  // here goes on.
  const auto [count, added] = f_counts.try_emplace(itemID);
  if (added) count->second = Reward::GetNumPossessions(itemID);
  return count->second;
}

void HadoopLog::ServerGrants::Add(int32_t itemID, int32_t numItems, RewardRoute route) {
  const bool free = itemID == Define::ITEM_ID_FREE_GAME_MONEY, paid = itemID == Define::ITEM_ID_CHAGED_GAME_MONEY;
  // Totals run on within one answer: a player with 10 who is granted 3 and then 2 gets records
  // with 13 and 15.
  const int32_t total = CountOf(itemID) += numItems;
  if (!free && !paid) return HadoopLog::Add(LogType::ItemGet, {itemID, numItems, total, static_cast<int32_t>(route)});
  HadoopLog::Add(LogType::GameMoneyGet,
                 {static_cast<int32_t>(route), Coins(paid ? numItems : 0, free ? numItems : 0),
                  Coins(CountOf(Define::ITEM_ID_CHAGED_GAME_MONEY), CountOf(Define::ITEM_ID_FREE_GAME_MONEY))});
}

// The counter tells apart keys made at the same time, as when one record takes both a
// transaction_id and a request_id.
std::string HadoopLog::GetUniqueKey() {
  return std::to_string(Work().serverSaveData->playerID) + std::to_string(Work().GetUnixTime()) +
         std::to_string(++f_uniqueKeyCounter);
}

int64_t HadoopLog::GetSessionID(LogType logType) {
  const LogEvent& event = LogEvent::Of(logType);
  const auto& counters = Work().serverSaveData->log;
  if (counters == nullptr) return 0;
  TrackedLong& counter = counters->sessionIDCounts[static_cast<size_t>(event.session)];
  // Counts up before reading, so the record that opens a session already bears its number: from 4,
  // the start gets 5, and later records of that session get 5 too.
  if (event.sessionBegins) counter += 1;
  return counter;
}

void HadoopLog::AddLoginfo(LogType logType, Json json) {
  const ServerSaveData& player = *Work().serverSaveData;
  // Time and coin balances are those of this moment, not of the sending, since the text is written
  // below and repeats send it unchanged.
  json.Set("client_time", Work().GetUnixTime());
  json.Set("request_id", GetUniqueKey());
  json.Set("free_stone_num", player.freeGameMoney);
  json.Set("paid_stone_num", player.chargedGameMoney);
  json.Set("player_name", player.profile ? player.profile->name.value() : "");
  json.Set("last_login_time", player.login ? player.login->lastUpdateDate.value() : 0);
  const LogEvent& event = LogEvent::Of(logType);
  (event.IsImmediate() ? f_sendEnabled : f_waiting[logType]).push_back({event.name, ToAscii(json.Write())});
}

// Sending

void HadoopLog::EntryConnectedApi(ApiType apiType, const std::vector<Network::PlayerDataClient*>& changed) {
  // Releases whole kinds: one match, by a saved table or by the request, moves all the records
  // waiting under that LogType. Kinds go in LogType order, and records within a kind keep theirs.
  std::erase_if(f_waiting, [&](auto& waiting) {
    const LogEvent& event = LogEvent::Of(waiting.first);
    const auto tables = engine::Split(event.tables, " ");
    const bool saved =
        std::ranges::any_of(changed, [&](const auto* client) { return std::ranges::find(tables, client->name) != tables.end(); });
    const bool requested = apiType != ApiType::None && std::ranges::find(event.requests, apiType) != event.requests.end();
    if (!saved && !requested) return false;
    std::ranges::move(waiting.second, std::back_inserter(f_sendEnabled));
    return true;
  });
}

void HadoopLog::OnUpdate() {
  // While a batch is out no other is begun, so f_numSending still fits it when OnSent runs.
  if (f_sent != nullptr) {
    if (f_sent->IsCompleted()) OnSent();
  } else if (f_restTime > 0) {
    --f_restTime;
  } else if (!f_sendEnabled.empty()) {
    f_numSending = std::min(f_sendEnabled.size(), BATCH_MAX);
    f_retryCounter = 0;
    Send();
  }
}

void HadoopLog::Send() {
  std::vector<KvSystem::TalliskHadoopLogData> records;
  for (size_t i = 0; i < f_numSending; ++i) records.push_back({std::string(f_sendEnabled[i].eventID), f_sendEnabled[i].json});
  f_sent = KvSystem::Domain::TalliskSendLogToHadoop(records).Start();
}

void HadoopLog::OnSent() {
  // Emptied first, because Send stores the next future in the same field.
  const auto sent = std::exchange(f_sent, nullptr);
  if (IsTransient(sent->Exception())) {
    // Given up, they go out again together with what has come meanwhile.
    if (f_retryCounter++ < INTERNAL_RETRY_COUNT) return Send();
    // Reached when the first send and three repeats have failed. Rests in a row last 60, 120, 240,
    // 480, 960 and then 1800 ticks.
    f_restTime = f_nextRest;
    f_nextRest = std::min(f_nextRest * 2, REST_MAX);
    return;
  }
  f_nextRest = REST_MIN;
  // Success and a lasting refusal both end here, so a batch that the service will not take cannot
  // hold up those behind it.
  f_sendEnabled.erase(f_sendEnabled.begin(), f_sendEnabled.begin() + static_cast<ptrdiff_t>(f_numSending));
  f_bugInvestigateEntryList.clear();
}

}  // namespace Orvane
