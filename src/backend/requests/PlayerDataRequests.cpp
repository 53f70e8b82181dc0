/*
 * Saves the player's changes, claims achievement prizes, loads the player's tables and asks for
 * currency balances. Larger requests run simpler ones as children: achievements go out as an extra
 * action on a save, and the refund preparation begins with a full load. The child's success
 * callback carries the work on, so later steps see what it brought. Balances from a save or from
 * GameMoneyGet's own call go to the network manager, while RefundReadyUp keeps its one number to
 * itself.
 */
#include "backend/requests/PlayerDataRequests.h"

#include "analytics/TeamChanges.h"
#include "backend/data/Operations.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "repository/PlayerData.h"
#include "screens/home/Badge.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using KvSystem::Domain::TalliskGetRemainingForCurrency;
using KvSystem::Response::BalanceEntryContainer;
using KvSystem::SaveResult;
using KvSystem::StorableDaoTransaction;
using Id = TalliskErrorId;

ErrorInfo::Table PlayerDataUpdate::CustomErrorInfos() {
  // Whatever asked for the save, the player can only try again.
  static constexpr auto row = [](Id id) {
    return ErrorInfo{.apiType = ApiType::PlayerDataUpdate, .code = id, .errorType = ErrorType::Restart, .retry = true,
                     .overWriteEnabled = false, .textID = "NETWORK_ERROR_RETRY_ONRY"};
  };
  static const ErrorInfo ROWS[] = {row(Id::INTERNAL_SERVER_ERROR), row(Id::NETWORK_ERROR), row(Id::INTERNAL_CLIENT_ERROR),
                                   row(Id::SESSION_NOT_FOUND)};
  return ROWS;
}

/// What the player has changed is saved even when the game is about to begin anew, for a new day or newer data.
PlayerDataUpdate::PlayerDataUpdate(Action action)
    : ServerConnector("PlayerDataUpdate", ApiType::PlayerDataUpdate, RevisionCheckType::None), f_action(std::move(action)) {}

// Each start builds a new transaction and keeps it, because OnSaved needs the same one again. If
// UpdateRegistar refuses, the request fails before anything is sent.
void PlayerDataUpdate::OnStartConnect() {
  PlayerData& playerData = Work().network->playerData();
  AddTeamChanges();
  f_transaction = std::make_shared<StorableDaoTransaction>(false, f_action);
  if (!playerData.UpdateRegistar(*f_transaction)) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_INVALID_DATA_EXIST));
  // Without an action or changes of high priority nothing is sent: the request succeeds, OnSaved
  // does not run and result stays untouched.
  if (!f_action && !playerData.highSavePriorityUpdated) return SetSuccess();
  // A retry sends the same save once more, letter by letter: the backend knows it again.
  Await([transaction = f_transaction] { return transaction->Commit(); }, &PlayerDataUpdate::OnSaved);
}

void PlayerDataUpdate::OnSaved(const SaveResult& saved) {
  result = saved;
  if (result.Balances) Work().network->SetBalances(*result.Balances);
  PlayerData& playerData = Work().network->playerData();
  // Taken before playerData.OnSaved deals with the transaction, so that the list tells what this
  // save has changed.
  const std::vector<PlayerDataClient*> changed = playerData.GetUpdatedRegisterList();
  playerData.OnSaved(*f_transaction);
  SetSuccess(changed);
}

AchievementReceive::AchievementReceive(Type type, std::vector<AchievementClaim> achievementList, bool received)
    : ServerConnector(type == Type::Normal ? "AchievementReceive" : "AchievementRepeatedReceive", ApiType::AchievementReceive),
      f_type(type), f_achievementList(std::move(achievementList)), f_received(received) {}

namespace {

using MailTexts = std::vector<std::shared_ptr<MailTextEntity>>;

/// A prize that was given before comes no second time, and the present box must not wait for it.
void RemoveUnanswered(MailTexts waiting, const std::vector<KvSystem::ClaimedAchievementPrize>& prizes) {
  // Strikes one mail off its own copy of the list for each prize with the same key; what is left
  // got no prize. With three mails and prizes for two of them, one is erased and the badge falls
  // by one.
  for (const auto& prize : prizes) {
    const auto text = std::ranges::find(waiting, prize.Key, [](const auto& each) { return each->achievementKey.value(); });
    if (text != waiting.end()) waiting.erase(text);
  }
  if (waiting.empty()) return;
  auto& texts = Work().serverSaveData->mailTextList;
  // Compares pointers, not keys, so an older mail with the same key stays.
  std::erase_if(texts, [&](const auto& text) { return std::ranges::find(waiting, text) != waiting.end(); });
  if (Work().badge) Work().badge->AddNumUnreadMails(-static_cast<int32_t>(waiting.size()));
}

}  // namespace

void AchievementReceive::OnStartConnect() {
  // With nothing to claim, this is a plain save.
  if (f_achievementList.empty()) return StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
  std::vector<std::string> keys;
  MailTexts added;
  for (const AchievementClaim& claim : f_achievementList) {
    keys.push_back(claim.achievementKey);
    // When f_received is set only the keys are sent. No mail is made, so the callback has none to
    // take back.
    if (f_received) continue;
    const auto text = std::make_shared<MailTextEntity>(-1);
    text->achievementKey = claim.achievementKey;
    text->route = +claim.route;
    text->mailType = +claim.mailType;
    for (size_t i = 0; i < claim.textParams.size(); ++i) text->textParams[i] = claim.textParams[i];
    added.push_back(text);
  }
  // The mails are in the list before the child builds its transaction, and the badge counts them
  // at once. Three claims raise it by 3; if prizes come for two, RemoveUnanswered lowers it by 1.
  if (!f_received) {
    auto& texts = Work().serverSaveData->mailTextList;
    texts.insert(texts.end(), added.begin(), added.end());
    if (Work().badge) Work().badge->AddNumUnreadMails(static_cast<int32_t>(f_achievementList.size()));
  }
  const auto saved = [this, added](PlayerDataUpdate& update) {
    // An answer without any prize list leaves the new mails in place, whereas an empty list takes
    // all of them back.
    if (update.result.AchievementPrizes) RemoveUnanswered(added, *update.result.AchievementPrizes);
    SetSuccess();
  };
  StartChild<PlayerDataUpdate>(saved, StorableDaoTransaction::Achievements(std::move(keys), f_received, f_type == Type::Repeat));
}

PlayerDataSync::PlayerDataSync() : ServerConnector("PlayerDataSync", ApiType::PlayerDataSync) {}

void PlayerDataSync::OnStartConnect() {
  // Each try fills tables of its own: what a failed one has left behind is nobody's.
  Await([] {
    using T3K::Repository::RepositoryContext;
    // The new context takes its place before it is filled, so its tables are ready to be read only
    // once this request has succeeded.
    const auto context = std::make_shared<RepositoryContext>(RepositoryContext::Group::Default);
    Work().network->playerData().context = context;
    return context->LoadAll();
  }, [this](const KvSystem::Empty&) { SetSuccess(); });
}

ErrorInfo::Table GameMoneyGet::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::GameMoneyGet, .dialogType = DialogType::YesNo});
  return ROWS;
}

void GameMoneyGet::OnStartConnect() {
  std::vector<int32_t> currencies;
  // An item with -1 has no currency at the backend and is left out.
  for (const ItemInfo* item : Data::GetItemInfoList())
    if (item->serverUniqueID != -1) currencies.push_back(item->serverUniqueID);
  Await(TalliskGetRemainingForCurrency(currencies), [this](const BalanceEntryContainer& reply) {
    Work().network->SetBalances(reply.EntryList);
    SetSuccess();
  });
}

void GameMoneyGet::Take(const engine::Json& balances) {
  using KvSystem::ReplyInteger;
  // An entry without an id falls back to -1, the number CurrencyOf gives where there is no
  // currency.
  for (const engine::Json& balance : balances.Items())
    Work().serverSaveData->SetServerGameMoney(ReplyInteger(balance["id"], -1), ReplyInteger(balance["total"]));
}

int32_t GameMoneyGet::CurrencyOf(int32_t itemID) {
  const ItemInfo* item = Data::GetItemInfo(itemID);
  return item != nullptr ? item->serverUniqueID : -1;
}

ErrorInfo::Table RefundReadyUp::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::RefundReadyUp});
  return ROWS;
}

void RefundReadyUp::OnStartConnect() {
  StartChild<PlayerDataSync>([this](PlayerDataSync&) {
    // The order matters: SyncData works on the context just loaded, and the name is read from the
    // save data only afterwards, or it could be the one from before.
    Work().network->playerData().SyncData(SyncDataType::Important);
    name = Work().serverSaveData->profile->name;
    GetBalance();
  });
}

void RefundReadyUp::GetBalance() {
  // The title knows no items yet, so the number stands here.
  static constexpr int32_t CHARGED_MONEY = 1;
  Await(TalliskGetRemainingForCurrency(std::vector{CHARGED_MONEY}), [this](const BalanceEntryContainer& reply) {
    // If the answer lacks this currency, numChargedMoneies keeps the value it had.
    for (const KvSystem::Balance& balance : reply.EntryList)
      if (balance.CurrencyId == CHARGED_MONEY) numChargedMoneies = balance.Total;
    SetSuccess();
  });
}

}  // namespace Orvane::Network::Connector
