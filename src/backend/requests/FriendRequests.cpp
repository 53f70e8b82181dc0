/*
 * Handles friends, friend requests, the black list, player searches and stamina presents. Replies
 * to list calls may be kept in ReplyCache, so whatever changes a list has to forget it, or the
 * screens go on showing the old state. Actions on one player run through FriendAction and removals
 * of several through FriendRequestRemoval; both ask SecondTry whether an error merely shows that
 * an earlier, unheard call did its work. The lists gather player IDs first and let a child request
 * fetch the players. FriendReadyUp chains several of these requests and then collects presents,
 * whose dates it shares with FriendStaminaPresent through friendPresentDictionary.
 */
#include "backend/requests/FriendRequests.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NameRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ReplyCache.h"
#include "backend/sdk/Services.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "online/KeloManager.h"
#include "player/FriendEntities.h"
#include "player/Mail.h"
#include "player/MultiBattleEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/records/RecordManager.h"
#include "repository/MasterData.h"
#include "screens/home/Badge.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Orvane::Network::Connector {

using KvSystem::StorableDaoTransaction;
using KvSystem::TalliskFriend;
using KvSystem::TalliskPlayerBlacklist;
using LogType = HadoopLogType;

namespace {

// The names by which ReplyCache is told what to drop. They have to match those under which the
// replies are kept, or Forget would have no effect.
constexpr std::string_view FRIENDS = "TalliskFriendGetFriends", SENT_REQUESTS = "TalliskFriendGetSentRequests",
                           RECEIVED_REQUESTS = "TalliskFriendGetReceivedRequests",
                           BLACK_LIST = "TalliskPlayerBlacklistGetBlacklist";
// In seconds, like startConnectTime with which they are compared: a request lives 2592000, the
// memory of a present 259200.
constexpr int64_t DAY = 86400, REQUEST_LIFE = 30 * DAY, PRESENT_MEMORY = 3 * DAY;

void Forget(std::string_view list) { ReplyCache::Current().Clear(list); }
/// Whoever has been asked can become a friend at any moment, and nothing that was kept would show it.
void ForgetIfSomebodyIsAsked(bool asked) {
  if (asked) Forget(SENT_REQUESTS), Forget(FRIENDS);
}

/// `Return` for lists, without which the screen has nothing to show.
std::vector<ErrorInfo> Errors(ApiType apiType, ErrorType errorType, std::initializer_list<ErrorInfo> more = {},
                              bool sessionRetriedSilently = true) {
  auto rows = RoadErrors({.apiType = apiType, .errorType = errorType, .dialogType = DialogType::YesNo}, sessionRetriedSilently);
  // These rows come after the general ones and get the API type here, so callers leave it out.
  // Their error type stays their own; `errorType` goes to the general rows alone.
  for (ErrorInfo row : more) {
    row.apiType = apiType;
    rows.push_back(row);
  }
  return rows;
}

void ChangeReceivedRequests(int32_t change) {
  const auto& badge = Work().badge;
  // Counted locally, without asking the backend, so it may be off and must not fall below zero: 0
  // and a change of -1 give 0. FriendReceivedRequestGet::OnPageRead later puts in the true number.
  if (badge != nullptr) badge->SetNumReceivedFriendRequests(std::max(0, badge->GetNumReceivedFriendRequests() + change));
}

// Slot 0 of the text takes the version, slot 1 the name. The name goes in last, so nothing inside
// it is taken for a slot.
std::string SearchText(std::string_view define, std::string_view name) {
  const int32_t version = Work().network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionFriendText);
  return Data::ReplaceText(Data::ReplaceText(Data::GetText(define, true), 0, std::to_string(version)), 1, name);
}

// For entries of friends and of friend requests, which hold the ID inside "player". Those of the
// black list have "player_id" instead.
int32_t IDOf(const engine::Json& entry) { return static_cast<int32_t>(entry["player"]["id"].AsInteger()); }

// Adds an entry for a player who has none, so it is for writing. CanSendTo only asks and adds
// nobody.
FriendPresentEntity& PresentOf(int32_t playerID) {
  auto& present = Work().serverSaveData->friendPresentDictionary[playerID];
  if (present == nullptr) present = std::make_shared<FriendPresentEntity>(playerID);
  return *present;
}
// Nobody has sent anything to a player without an entry, so he can be sent to.
bool CanSendTo(int32_t playerID) {
  const auto* present = Work().serverSaveData->friendPresentDictionary.Find(playerID);
  return present == nullptr || (*present)->CanSend();
}
// `open` tells whether a present is still possible, and the entries where it is not are counted.
// Of three entries with CanSend false for two, the result is 2 sent.
int32_t CountPresents(bool (FriendPresentEntity::*open)() const) {
  return static_cast<int32_t>(std::ranges::count_if(Work().serverSaveData->friendPresentDictionary,
                                                    [open](const auto& entry) { return !((*entry.second).*open)(); }));
}

}  // namespace

// Friends

FriendGet::FriendGet(bool forcedUpdate, bool playerDataRead, Type type)
    : ServerConnector("FriendGet", ApiType::FriendGet), f_playerDataRead(playerDataRead), f_type(type) {
  // Done on construction, so the first page already comes from the backend.
  if (forcedUpdate) ClearCache();
}
void FriendGet::ClearCache() { Forget(FRIENDS); }
// Answers from the IDs of the last run, so the request has to be through before anybody asks.
bool FriendGet::IsFriend(int32_t playerID) const { return std::ranges::count(f_friendIDList, playerID) > 0; }

ErrorInfo::Table FriendGet::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::FriendGet, ErrorType::Return);
  return ROWS;
}

void FriendGet::OnStartConnect() {
  friendLimitInfo = Data::GetFriendLimitInfo(Work().serverSaveData->friend_->limitLevel);
  // Reset here and not in Restart, which the second attempt goes through as well; otherwise an ID
  // that stays unknown would make it repeat without end.
  f_repeated = false;
  Restart();
}

void FriendGet::Restart() {
  // Drops what an earlier attempt gathered, else its players would be in the list twice.
  f_friendIDList.clear();
  GetPage(1);
}

void FriendGet::GetPage(int32_t pageNo) {
  Call(TalliskFriend::GetFriends(pageNo, PAGE_ITEM_NUM), [this](const engine::Json& reply) {
    for (const engine::Json& entry : reply["friends"].Items()) f_friendIDList.push_back(IDOf(entry));
    const auto next = static_cast<int32_t>(reply["next_page"].AsInteger());
    // Each reply names the page after it; zero or less means that this was the last. Only then is
    // the number of friends complete and can be logged.
    if (next > 0) return GetPage(next);
    HadoopLog::Add(LogType::FriendList, {static_cast<int32_t>(f_friendIDList.size())});
    // Without friends there is nobody to fetch, and the request ends with an empty list.
    if (f_playerDataRead && !f_friendIDList.empty()) return GetPlayerData();
    SetSuccess();
  }, Cache::Used);
}

void FriendGet::GetPlayerData() {
  const auto take = [this](PlayerDataGet& got) {
    friendList = std::move(got.playerList);
    SetSuccess();
  };
  const auto refuse = [this](Failure& failure) {
    // A list that was kept may name somebody who has gone.
    if (f_repeated || failure.info.code != KvSystem::TalliskErrorId::PLAYER_ID_NOT_FOUND) return SetError(std::move(failure));
    // One second attempt, with a fresh list. If an ID is unknown even then, or the failure is
    // another one, it is reported.
    f_repeated = true;
    ClearCache();
    Restart();
  };
  TryChild<PlayerDataGet>(take, refuse, f_type, Define::PRIMARY_KEY_LATEST, f_friendIDList);
}

// What is done with another player

bool SecondTry::FindsItDone(const ErrorCode& code) {
  using Id = KvSystem::TalliskErrorId;
  // Each of these errors can also mean that the wish is fulfilled: a friend to be deleted is no
  // longer there, a request to be sent has been sent.
  constexpr std::array DONE{Id::FRIEND_NOT_FOUND, Id::FRIEND_REQUEST_NOT_FOUND, Id::ALREADY_SENT_FRIEND_REQUEST, Id::ALREADY_BECOME_FRIEND};
  const bool done = std::ranges::any_of(DONE, [&code](Id id) { return code == id; });
  // The exchange stands first so that it runs whatever `done` is. Say a deletion gets no answer:
  // the flag becomes true, the result is false. The next attempt meets FRIEND_NOT_FOUND; the old
  // flag was true, so the deletion counts as done. Had that error come at the first attempt, it
  // would be a real one.
  return std::exchange(f_unheard, IsUncertain(code)) && done;
}

void FriendAction::OnStartConnect() {
  const auto forget = [this] {
    for (const std::string_view list : f_staleLists) Forget(list);
  };
  // The lists are forgotten and OnDone has run before SetSuccess, so whoever waits for the success
  // finds the new state.
  const auto finish = [this, forget] {
    forget();
    HadoopLog::Add(f_logType, f_told);
    OnDone();
    SetSuccess();
  };
  Call(f_call, [finish](const engine::Json&) { finish(); }, [this, forget, finish](Failure& failure) {
    // Takes the same way as a success, with log entry and OnDone, because the first attempt could
    // do neither.
    if (f_secondTry.FindsItDone(failure.info.code)) return finish();
    // The other player was faster, and what was kept does not show it.
    forget();
    SetError(std::move(failure));
  });
}

FriendDelete::FriendDelete(int32_t playerID)
    : FriendAction("FriendDelete", ApiType::FriendDelete, TalliskFriend::DeleteFriend(playerID), {FRIENDS}, LogType::FriendDelete,
                   {playerID}),
      f_playerID(playerID) {}
/// What he has invited the player to is over as well.
void FriendDelete::OnDone() {
  // There may be no kelo, and then there are no messages to remove.
  if (Work().network->kelo) Work().network->kelo->RemoveBattleMessage(f_playerID);
}
ErrorInfo::Table FriendDelete::CustomErrorInfos() {
  // This row is met only when no unheard attempt went before; otherwise FriendAction has already
  // taken the error for a success.
  static const auto ROWS = Errors(ApiType::FriendDelete, ErrorType::None,
                                  {{.code = KvSystem::TalliskErrorId::FRIEND_NOT_FOUND, .errorType = ErrorType::Update, .textID = "NETWORK_ERROR_PLYER_NOT_FOUND_UPDATE"}});
  return ROWS;
}

FriendRequestSend::FriendRequestSend(int32_t playerID)
    : FriendAction("FriendRequestSend", ApiType::FriendRequestSend, TalliskFriend::SendFriendRequest(playerID, true), {SENT_REQUESTS, FRIENDS},
                   LogType::FriendRequestSent, {playerID}) {}
ErrorInfo::Table FriendRequestSend::CustomErrorInfos() {
  using Id = KvSystem::TalliskErrorId;
  // ALREADY_SENT_FRIEND_REQUEST and ALREADY_BECOME_FRIEND get here at a first attempt. After an
  // uncertain one they count as success and show no text.
  static const auto ROWS = Errors(ApiType::FriendRequestSend, ErrorType::None,
                                  {{.code = Id::PLAYER_ID_NOT_FOUND, .textID = "NETWORK_ERROR_NO_EXIST_PLAYER_ID"},
                                   {.code = Id::ALREADY_BECOME_FRIEND, .textID = "NETWORK_ERROR_ALREADY_BECOME_FRIEND"},
                                   {.code = Id::ALREADY_RECEIVED_FRIEND_REQUEST, .textID = "NETWORK_ERROR_ALREADY_RECEIVED_FRIEND_REQUEST"},
                                   {.code = Id::ALREADY_BLOCKED_FRIEND_REQUEST, .textID = "NETWORK_ERROR_ALREADY_BLOCKED_FRIEND_REQUEST"},
                                   {.code = Id::ALREADY_SENT_FRIEND_REQUEST, .textID = "NETWORK_ERROR_ALREADY_SENT_FRIEND_REQUEST"},
                                   {.code = Id::TARGET_PLAYER_FRIEND_LIMIT_EXCEEDED, .textID = "NETWORK_ERROR_EXCEEDED_REQUEST_FRIEND"},
                                   {.code = Id::FRIEND_LIMIT_EXCEEDED, .textID = "NETWORK_ERROR_EXCEEDED_FRIEND"},
                                   {.code = Id::FRIEND_REQUEST_FORBIDDEN, .textID = "NETWORK_ERROR_FORBIDDEN_FRIEND_REQUEST"}});
  return ROWS;
}

// An acceptance takes one entry from the requests and adds one to the friends, so both lists are
// stale.
FriendRequestAccept::FriendRequestAccept(int32_t playerID)
    : FriendAction("FriendRequestAccept", ApiType::FriendRequestAccept, TalliskFriend::AcceptFriendRequest(playerID), {RECEIVED_REQUESTS, FRIENDS},
                   LogType::FriendRequestAssept, {playerID}) {}
void FriendRequestAccept::OnDone() { ChangeReceivedRequests(-1); }
ErrorInfo::Table FriendRequestAccept::CustomErrorInfos() {
  using Id = KvSystem::TalliskErrorId;
  // A request that is gone makes the displayed list wrong, hence Update for that row; a limit that
  // was reached leaves it right.
  static const auto ROWS = Errors(ApiType::FriendRequestAccept, ErrorType::None,
                                  {{.code = Id::TARGET_PLAYER_FRIEND_LIMIT_EXCEEDED, .textID = "NETWORK_ERROR_EXCEEDED_REQUEST_FRIEND"},
                                   {.code = Id::FRIEND_REQUEST_NOT_FOUND, .errorType = ErrorType::Update, .textID = "NETWORK_ERROR_NO_EXIST_FRIEND_REQUEST"},
                                   {.code = Id::FRIEND_LIMIT_EXCEEDED, .textID = "NETWORK_ERROR_EXCEEDED_FRIEND"}});
  return ROWS;
}

// The log gets 2 for a removal, where BlackListRegister gives 1.
BlackListRemove::BlackListRemove(int32_t playerID)
    : FriendAction("BlackListRemove", ApiType::BlackListRemove, TalliskPlayerBlacklist::RemoveFromBlacklist(std::vector{playerID}), {FRIENDS, BLACK_LIST},
                   LogType::BlackListRemove, {2, playerID}) {}
ErrorInfo::Table BlackListRemove::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::BlackListRemove, ErrorType::None);
  return ROWS;
}

// Requests that end

void FriendRequestRemoval::OnStartConnect() {
  f_counter = 0;
  RemoveNext();
}

// One call per player, each started by the answer to the one before. With two IDs the counter goes
// 0, 1 and ends at 2; an empty list succeeds at once without a call.
void FriendRequestRemoval::RemoveNext() {
  if (f_counter >= f_playerIDList.size()) {
    Forget(f_list);
    return SetSuccess();
  }
  Call(f_makeCall(f_playerIDList[f_counter]), [this](const engine::Json&) { Go(); }, [this](Failure& failure) {
    // A missing request is no error in two cases: an unheard attempt has removed it, or it had
    // expired and was to vanish anyway.
    if (f_secondTry.FindsItDone(failure.info.code) || (f_expired && failure.info.code == KvSystem::TalliskErrorId::FRIEND_REQUEST_NOT_FOUND))
      return Go();
    // Perhaps it was answered, and the other player is a friend by now.
    for (const std::string_view list : {f_list, FRIENDS}) Forget(list);
    SetError(std::move(failure));
  });
}

void FriendRequestRemoval::Go() {
  // The log needs the ID at f_counter, so this comes before the counter moves on. The API type
  // tells which of the two derived requests is running.
  HadoopLog::Add(apiType == ApiType::FriendRequestRefuse ? LogType::FriendRequestRefuse : LogType::FriendRequestDelete,
                 {f_playerIDList[f_counter]});
  OnRemoved();
  f_counter++;
  RemoveNext();
}

namespace {
std::vector<ErrorInfo> RemovalErrors(ApiType apiType) {
  return Errors(apiType, ErrorType::None,
                {{.code = KvSystem::TalliskErrorId::FRIEND_REQUEST_NOT_FOUND, .errorType = ErrorType::Update, .textID = "NETWORK_ERROR_NO_EXIST_FRIEND_REQUEST"}});
}
}  // namespace

FriendRequestRefuse::FriendRequestRefuse(std::vector<int32_t> playerIDList, bool expired)
    : FriendRequestRemoval("FriendRequestRefuse", ApiType::FriendRequestRefuse, TalliskFriend::RefuseFriendRequest,
                           RECEIVED_REQUESTS, std::move(playerIDList), expired) {}
// Runs for each request that goes, so the badge is right even if a later one fails: two of three
// refused lower it by two.
void FriendRequestRefuse::OnRemoved() { ChangeReceivedRequests(-1); }
ErrorInfo::Table FriendRequestRefuse::CustomErrorInfos() {
  static const auto ROWS = RemovalErrors(ApiType::FriendRequestRefuse);
  return ROWS;
}
// Has no step of its own for a removed request, since the badge counts received ones.
FriendRequestDelete::FriendRequestDelete(std::vector<int32_t> playerIDList, bool expired)
    : FriendRequestRemoval("FriendRequestDelete", ApiType::FriendRequestDelete, TalliskFriend::DeleteFriendRequest, SENT_REQUESTS,
                           std::move(playerIDList), expired) {}
ErrorInfo::Table FriendRequestDelete::CustomErrorInfos() {
  static const auto ROWS = RemovalErrors(ApiType::FriendRequestDelete);
  return ROWS;
}

// Lists of requests

bool FriendRequestPage::isFriendExpired(int32_t playerID) const {
  return std::ranges::find(f_expiredPlayerIDList, playerID) != f_expiredPlayerIDList.end();
}

// Looks through all pages for expired requests, has these removed, and only then reads the page
// that was asked for. Removing them later would shift the entries between the pages.
void FriendRequestPage::OnStartConnect() {
  friendRequestList.clear();
  f_expiredPlayerIDList.clear();
  Check(1);
}

void FriendRequestPage::Check(int32_t pageNo) {
  Call(MakeCall(pageNo), [this](const engine::Json& reply) {
    // A request exactly 30 days old is still valid; one second later it has expired.
    for (const engine::Json& entry : reply["friend_requests"].Items())
      if (entry["created_at"].AsInteger() + REQUEST_LIFE < startConnectTime) f_expiredPlayerIDList.push_back(IDOf(entry));
    const auto next = static_cast<int32_t>(reply["next_page"].AsInteger());
    if (next > 0) return Check(next);
    if (f_expiredPlayerIDList.empty()) return ReadPage();
    // The removal forgets the list at its end, so ReadPage gets pages without the expired ones.
    // The IDs stay here for isFriendExpired.
    RemoveExpired(f_expiredPlayerIDList, [this] { ReadPage(); });
  }, Cache::Used);
}

void FriendRequestPage::ReadPage() {
  Call(MakeCall(f_specifiedPageNo), [this](const engine::Json& reply) {
    // The count that the reply gives, not the number of entries on this page.
    num = static_cast<int32_t>(reply["count"].AsInteger());
    // With sent requests open, this drops even the page just read, so that the next look asks the
    // backend again.
    ForgetIfSomebodyIsAsked(apiType == ApiType::FriendSentRequestGet && num > 0);
    OnPageRead();
    std::vector<int32_t> playerIDList;
    for (const engine::Json& entry : reply["friend_requests"].Items()) playerIDList.push_back(IDOf(entry));
    // Whoever wants just the number is finished here, and so is a page without entries.
    if (!f_playerDataRequested || playerIDList.empty()) return SetSuccess();
    StartChild<PlayerDataGet>([this](PlayerDataGet& got) {
      friendRequestList = std::move(got.playerList);
      SetSuccess();
    }, BasePlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, std::move(playerIDList));
  }, Cache::Used);
}

/// Others may have asked since the last look, so nothing that was kept will do.
FriendReceivedRequestGet::FriendReceivedRequestGet(int32_t pageNo, bool playerDataRequested)
    : FriendRequestPage("FriendReceivedRequestGet", ApiType::FriendReceivedRequestGet, pageNo, playerDataRequested) {}
void FriendReceivedRequestGet::ClearCache() { Forget(RECEIVED_REQUESTS); }
KvSystem::TalliskCall FriendReceivedRequestGet::MakeCall(int32_t pageNo) const {
  // Runs before each call, so Cache::Used finds nothing old, whether the call comes from Check or
  // from ReadPage.
  ClearCache();
  return TalliskFriend::GetReceivedRequests(pageNo, PAGE_ITEM_NUM);
}
void FriendReceivedRequestGet::OnPageRead() {
  // Replaces the number that ChangeReceivedRequests has kept up by guesswork, also after expired
  // requests were refused.
  if (Work().badge != nullptr) Work().badge->SetNumReceivedFriendRequests(num);
}
// Received requests are ended by refusing them, sent ones by deleting them. `next` runs once the
// child has succeeded.
void FriendReceivedRequestGet::RemoveExpired(const std::vector<int32_t>& playerIDList, std::function<void()> next) {
  StartChild<FriendRequestRefuse>([next = std::move(next)](FriendRequestRefuse&) { next(); }, playerIDList);
}
ErrorInfo::Table FriendReceivedRequestGet::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::FriendReceivedRequestGet, ErrorType::Return);
  return ROWS;
}

FriendSentRequestGet::FriendSentRequestGet(int32_t pageNo)
    : FriendRequestPage("FriendSentRequestGet", ApiType::FriendSentRequestGet, pageNo, true) {}
void FriendSentRequestGet::ClearCache() { Forget(SENT_REQUESTS); }
// Unlike with received requests nothing is forgotten here, so ReadPage can use a page that Check
// has just fetched.
KvSystem::TalliskCall FriendSentRequestGet::MakeCall(int32_t pageNo) const {
  return TalliskFriend::GetSentRequests(pageNo, PAGE_ITEM_NUM);
}
void FriendSentRequestGet::RemoveExpired(const std::vector<int32_t>& playerIDList, std::function<void()> next) {
  StartChild<FriendRequestDelete>([next = std::move(next)](FriendRequestDelete&) { next(); }, playerIDList);
}
ErrorInfo::Table FriendSentRequestGet::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::FriendSentRequestGet, ErrorType::Return, {}, false);
  return ROWS;
}

// Searches

ErrorInfo::Table FriendSearch::CustomErrorInfos() {
  // FriendSearchID reports this code itself too, when it does not accept the player it found.
  static const auto ROWS = Errors(ApiType::FriendSearch, ErrorType::None,
                                  {{.code = KvSystem::TalliskErrorId::PLAYER_ID_NOT_FOUND, .textID = "NETWORK_ERROR_NO_EXIST_PLAYER_ID"}}, false);
  return ROWS;
}

// Takes the first page of results and asks for no other, so a search shows 100 players at most.
void FriendSearch::Search(std::string searchKeyName, std::string searchText) {
  constexpr int32_t PLAYERS_MAX = 100;
  StartChild<PlayerDataSearch>([this](PlayerDataSearch& search) {
    playerList = std::move(search.playerList);
    SetSuccess();
  }, std::move(searchKeyName), std::move(searchText), BasePlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, 1, PLAYERS_MAX);
}

void FriendSearchID::OnStartConnect() {
  StartChild<PlayerDataGet>([this](PlayerDataGet& got) {
    const int32_t version = Work().network->masterData().GetNumber(Define::ExternalDefineParamType::SearchVersionPlayerID);
    // The empty list is tested first, because front() needs an element. A player below the
    // required version is treated as unknown: if 3 is required, one with 2 is not found and one
    // with 3 is.
    if (got.playerList.empty() || got.playerList.front()->multiBattle->playerIDSearchVersion < version)
      return SetError(KvSystem::TalliskErrorId::PLAYER_ID_NOT_FOUND);
    playerList = std::move(got.playerList);
    SetSuccess();
  }, BasePlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, std::vector{f_playerID});
}

void FriendSearchName::OnStartConnect() {
  // The search starts only after the name has passed its check, as the name becomes part of the
  // search text.
  StartChild<FriendSearchNameCheck>([this](FriendSearchNameCheck&) {
    Search("Search_Friend_Name_ver1", SearchText("NETWORK_SEARCH_TEXT_FRIEMD_NAME", f_playerName));
  }, f_playerName);
}

void FriendSearchRecommendation::OnStartConnect() {
  // There is no name to look for, so slot 1 is filled with nothing.
  Search("Search_Friend_Recommendation_ver1", SearchText("NETWORK_SEARCH_TEXT_FRIEND_RECOMMENDATION", {}));
}

// The black list

void BlackListGet::ClearCache() { Forget(BLACK_LIST); }
ErrorInfo::Table BlackListGet::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::BlackListGet, ErrorType::Return);
  return ROWS;
}

void BlackListGet::OnStartConnect() {
  Call(TalliskPlayerBlacklist::GetBlacklist(f_pageNo, PAGE_ITEM_NUM), [this](const engine::Json& reply) {
    playerList.clear();
    num = static_cast<int32_t>(reply["count"].AsInteger());
    std::vector<int32_t> playerIDList;
    // For ListCountGet no IDs are gathered, so the request ends below with `num` set and an empty
    // player list.
    if (f_type == Type::Default)
      for (const engine::Json& entry : reply["player_blacklist"].Items())
        playerIDList.push_back(static_cast<int32_t>(entry["player_id"].AsInteger()));
    if (playerIDList.empty()) return SetSuccess();
    StartChild<PlayerDataGet>([this](PlayerDataGet& got) {
      playerList = std::move(got.playerList);
      SetSuccess();
    }, BasePlayerDataGet::Type::Friend, Define::PRIMARY_KEY_LATEST, std::move(playerIDList));
  }, Cache::Used);
}

ErrorInfo::Table BlackListRegister::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::BlackListRegister, ErrorType::None,
                                  {{.code = KvSystem::TalliskErrorId::BLACKLIST_LIMIT_EXCEEDED, .textID = "NETWORK_ERROR_EXCEEDED_BLACK_LIST"}});
  return ROWS;
}

void BlackListRegister::OnStartConnect() {
  // Asks for the number of entries first. It may come from a kept reply, which is why each change
  // of the black list has to forget that list.
  StartChild<BlackListGet>(
      [this](BlackListGet& list) {
        // A list with exactly BLACK_LIST_MAX entries is full. The code is the one in the table
        // above, so the player gets its text without a call to add anybody.
        if (list.num >= Define::BLACK_LIST_MAX) return SetError(KvSystem::TalliskErrorId::BLACKLIST_LIMIT_EXCEEDED);
        Call(TalliskPlayerBlacklist::AddToBlacklist(std::vector{f_playerID}), [this](const engine::Json&) {
          // The friend list is forgotten along with the black list, as BlackListRemove does too.
          FriendGet::ClearCache();
          BlackListGet::ClearCache();
          HadoopLog::Add(LogType::BlackListRegister, {1, f_playerID});
          SetSuccess();
        });
      },
      1, BlackListGet::Type::ListCountGet);
}

// Presents

ErrorInfo::Table FriendReadyUp::CustomErrorInfos() {
  static const auto ROWS = Errors(ApiType::FriendReadyUp, ErrorType::Return);
  return ROWS;
}

// The steps run one after the other, each started by the success of the one before: black list,
// received requests, friends, clearing of old entries, saving, presents.
void FriendReadyUp::OnStartConnect() {
  stamina = 0;
  friendList.clear();
  // The screens will ask for this page.
  StartChild<BlackListGet>([this](BlackListGet&) {
    // Without player data: it removes expired requests and sets the badge, and that is all that is
    // needed here.
    StartChild<FriendReceivedRequestGet>([this](FriendReceivedRequestGet&) {
      StartChild<FriendGet>([this](FriendGet& friends) {
        friendList = std::move(friends.friendList);
        // Needs friendList filled; with an empty one, everybody whose last present is old enough
        // would pass for a former friend.
        ForgetFormerFriends();
        StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { GetPresents(); });
      }, false, true, FriendGet::Type::PartialFriend);
    }, 1, false);
  }, 1, BlackListGet::Type::ListCountGet);
}

void FriendReadyUp::ForgetFormerFriends() {
  auto& presents = Work().serverSaveData->friendPresentDictionary;
  // Gathered first and removed afterwards, since removing during the loop could invalidate its
  // iterators.
  std::vector<int32_t> former;
  for (const auto& [playerID, present] : presents) {
    const bool friendStill =
        std::ranges::any_of(friendList, [playerID](const auto& player) { return player->playerID == playerID; });
    // The later of the two dates counts. Received four days ago and sent two days ago, the entry
    // stays; with both four days back it goes. A recent one is kept even for a former friend, so
    // that it still counts towards the presents of the day.
    const bool old = std::max(present->receivedDate.value(), present->sentDate.value()) + PRESENT_MEMORY < startConnectTime;
    if (!friendStill && old) former.push_back(playerID);
  }
  for (const int32_t playerID : former) presents.Remove(playerID);
}

namespace {
// Label 0 marks presents in the queue that they share with the invitations, which have label 1.
constexpr int32_t MESSAGES_PER_PAGE = 30, PRESENT_LABEL = 0, PRESENTS_PER_DAY = 100;
}

void FriendReadyUp::GetPresents() {
  Call(KvSystem::TalliskMessageQueue::GetMessageQueues({.Label = PRESENT_LABEL}, MESSAGES_PER_PAGE),
       &FriendReadyUp::TakePresents);
}

/// Each friend counts once a day. What does not count is deleted all the same; what is older than today stays. For what there is
/// no room, there is the present box.
void FriendReadyUp::TakePresents(const engine::Json& reply) {
  // The start of the current day: if the next one begins at 172800, this is 86400.
  const int64_t today = Work().GetUnixTimeOfNextDay(startConnectTime) - DAY;
  // Counted before the loop, which sets receivedDate and would otherwise count the same presents
  // twice. On a further page the count includes those of the page before.
  const int32_t receivedBefore = FriendStaminaPresent::GetReceivedPresentCount();
  int32_t count = 0;
  std::vector<int32_t> messageIDs;
  for (const engine::Json& message : reply["message_queues"].Items()) {
    if (message["created_at"].AsInteger() < today) continue;
    messageIDs.push_back(static_cast<int32_t>(message["id"].AsInteger()));
    const auto senderID = static_cast<int32_t>(message["from_player_id"].AsInteger());
    FriendPresentEntity& present = PresentOf(senderID);
    // With 98 received before and five new senders, two count and three do not. The test has to
    // come before receivedDate is set below, or the present would block itself.
    if (present.CanReceive() && receivedBefore + count < PRESENTS_PER_DAY) ++count;
    HadoopLog::Add(LogType::FriendStaminaPresent, {2, senderID});
    present.receivedDate = startConnectTime;
  }
  if (messageIDs.empty()) return SetSuccess();
  // Counts today's messages alone. 30 of them may have successors; if one of the 30 is older, the
  // rest are older still, as the latest come first, and the loop is over.
  const bool more = messageIDs.size() == size_t{MESSAGES_PER_PAGE};
  // With five presents and room for three, three are added at once, two go to the mail, and
  // `stamina` grows by three.
  const int32_t fitting = Reward::GetCanAddCount(Define::ITEM_ID_STAMINA, count);
  Reward::Add(RewardRoute::FriendStaminaPresent, Define::ITEM_ID_STAMINA, fitting);
  if (count > fitting) Mail::CreateExceededFriendPresent(Define::ITEM_ID_STAMINA, count - fitting);
  // Adds up over all pages; OnStartConnect sets it back to zero.
  stamina += fitting;
  // The next page waits for the deletion, else the same messages would come again.
  StartChild<PlayerDataUpdate>([this, more](PlayerDataUpdate&) {
    if (more) GetPresents();
    else SetSuccess();
  }, StorableDaoTransaction::DeleteMessages(std::move(messageIDs)));
}

// Takes the ID unchecked, so that OnStartConnect can tell the player when he has already sent one.
FriendStaminaPresent::FriendStaminaPresent(int32_t playerID)
    : ServerConnector("FriendStaminaPresentSingle", ApiType::FriendStaminaPresent), f_single(true), f_playerIDList{playerID} {}

FriendStaminaPresent::FriendStaminaPresent(std::vector<std::shared_ptr<Player>> friendList)
    : ServerConnector("FriendStaminaPresentMultiple", ApiType::FriendStaminaPresent), f_single(false) {
  // Leaves out who cannot be sent to, puts the latest logins first and cuts the list to what may
  // still be sent: of seven friends with five presents left, the two who have been away longest
  // get none.
  std::erase_if(friendList, [](const auto& player) { return !CanSendTo(player->playerID); });
  std::ranges::stable_sort(friendList, std::greater(), [](const auto& player) { return player->loginDate; });
  // The rest can be negative; without the max it would become a huge number when cast to size_t.
  const auto num = std::min(friendList.size(), static_cast<size_t>(std::max(0, GetSendPresentLimitCount())));
  for (size_t i = 0; i < num; ++i) f_playerIDList.push_back(friendList[i]->playerID);
}

ErrorInfo::Table FriendStaminaPresent::CustomErrorInfos() {
  static constexpr auto row = [](int32_t id, std::string_view text) {
    return ErrorInfo{
        .apiType = ApiType::FriendStaminaPresent, .code = ErrorCode::Custom(id), .errorType = ErrorType::Update, .textID = text};
  };
  static const ErrorInfo ROWS[] = {
      row(CUSTOM_ERROR_ID_EXCEEDED_SENT_COUNT, "NETWORK_ERROR_EXCEEDED_STAMINA_SENT_COUNT"),
      row(CUSTOM_ERROR_ID_NOT_EXITS, "NETWORK_ERROR_NO_EXIST_STAMINA_SEND_PLAYER"),
      row(CUSTOM_ERROR_ID_ALREADY_SENT, "NETWORK_ERROR_ALREADY_STAMINA_SENT"),
  };
  return ROWS;
}

int32_t FriendStaminaPresent::GetSentPresentCount() { return CountPresents(&FriendPresentEntity::CanSend); }
int32_t FriendStaminaPresent::GetReceivedPresentCount() { return CountPresents(&FriendPresentEntity::CanReceive); }
int32_t FriendStaminaPresent::GetSendPresentLimitCount() {
  const FriendLimitInfo* limit = Data::GetFriendLimitInfo(Work().serverSaveData->friend_->limitLevel);
  // Without limit data the allowance is zero, so the result is zero or less and OnStartConnect
  // refuses.
  return (limit == nullptr ? 0 : limit->numPresents) - GetSentPresentCount();
}

void FriendStaminaPresent::OnStartConnect() {
  ServerSaveData& save = *Work().serverSaveData;
  // Comes before the test for an empty list: with no presents left the constructor has chosen
  // nobody, and the player should hear the true reason.
  if (GetSendPresentLimitCount() <= 0) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_EXCEEDED_SENT_COUNT));
  if (f_playerIDList.empty()) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_NOT_EXITS));
  if (f_single && !CanSendTo(f_playerIDList[0])) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_ALREADY_SENT));
  for (const int32_t playerID : f_playerIDList) {
    // The dates are set before the update starts, so that the save and the messages go out with
    // the same request.
    PresentOf(playerID).sentDate = startConnectTime;
    HadoopLog::Add(LogType::FriendStaminaPresent, {1, playerID});
    RecordManager::RecordSendBallToFriend();
  }
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    // Set only after the update has succeeded, so it tells what was really sent.
    numSents = static_cast<int32_t>(f_playerIDList.size());
    SetSuccess();
  }, StorableDaoTransaction::SendMessage(f_playerIDList, MessageQueue::CreateMessage(save.playerID, {}), PRESENT_LABEL, {}, false));
}

// What is kept

FriendCache::FriendCache(List list)
    : ServerConnector(list == List::Friends ? "FriendCache" : list == List::SentRequests ? "FriendSentRequestCache" : "BlackListCache",
                      list == List::Friends ? ApiType::FriendCache : list == List::SentRequests ? ApiType::FriendSentRequestCache : ApiType::BlackListCache),
      f_list(list) {}

// Fetches the pages for the sake of keeping them; their content is hardly looked at. Of the black
// list it takes the one page asked for, of the other lists every page to the last.
void FriendCache::GetPage(int32_t pageNo) {
  if (f_list == List::BlackList)
    return Call(
        TalliskPlayerBlacklist::GetBlacklist(pageNo, BlackListGet::PAGE_ITEM_NUM), [this](const engine::Json&) { SetSuccess(); },
        Cache::Used);
  const bool friends = f_list == List::Friends;
  // The page sizes are those of the requests that show the lists; with another size their calls
  // would not match what is kept.
  Call(friends ? TalliskFriend::GetFriends(pageNo, FriendGet::PAGE_ITEM_NUM) : TalliskFriend::GetSentRequests(pageNo, FriendRequestPage::PAGE_ITEM_NUM),
       [this](const engine::Json& reply) {
         const auto next = static_cast<int32_t>(reply["next_page"].AsInteger());
         if (next > 0) return GetPage(next);
         // Looks at the last page of sent requests. If anybody is on it, both lists are dropped
         // again, so sent requests stay kept only when there are none.
         ForgetIfSomebodyIsAsked(!reply["friend_requests"].Items().empty());
         SetSuccess();
       }, Cache::Used);
}

}  // namespace Orvane::Network::Connector
