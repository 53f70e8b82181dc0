/*
 * Logs the device in to an account service and tells the game's backend which keys belong to its
 * player. Requests to the service go through `Ask`, which adds the stored device key, gives
 * failures a code that also says whether the game has a key, and lets `UpdateKeys` take over the
 * keys of an answer before the caller's callback runs. That callback ends the request or asks
 * further. They share the one `Q7iDConnector` and the locally saved `cooperation` keys. The error
 * tables hold what the player is told for those codes and whether a retry is offered.
 */
#include "backend/requests/AccountRequests.h"

#include "analytics/HadoopLog.h"
#include "backend/data/Reply.h"
#include "backend/data/TransactionManager.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/sdk/Services.h"
#include "engine/EnumArray.h"
#include "engine/Version.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "player/AccountSaveData.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"

#include <algorithm>

namespace Orvane::Network {

using engine::Json;
using Id = TalliskErrorId;

// What is known of the account

Q7iDConnector& Q7iDConnector::Current() { return ProgramState<Q7iDConnector>(); }

// Replaces the keys known so far with those of the reply. They come as pairs, and neighbours with
// the same `udkey` become one `KeyInfo`: A/z1, A/z2, B/empty gives A with two keys and B with
// none. Pairs of one device have to stand together, or it gets two entries.
void Q7iDConnector::UpdateKeys(const Json& reply) {
  linked = reply["linked"].AsBool();
  currentUDKey = reply["udkey"].AsText();
  currentZqKey.clear();
  keyInfoList.clear();
  for (const Json& key : reply["keys"].Items()) {
    const std::string &udKey = key["udkey"].AsText(), &zqKey = key["zqkey"].AsText();
    if (keyInfoList.empty() || keyInfoList.back().udKey != udKey) keyInfoList.push_back({udKey, {}});
    if (zqKey.empty()) continue;
    keyInfoList.back().zqKeys.push_back(zqKey);
    if (udKey == currentUDKey && currentZqKey.empty()) currentZqKey = zqKey;
  }
  // A current device without a game key takes the first key found on another: if A is current and
  // empty, and B holds z1, `currentZqKey` becomes z1. It stays empty only when no device has a
  // key.
  const auto other = std::ranges::find_if(keyInfoList, [](const KeyInfo& key) { return !key.zqKeys.empty(); });
  if (currentZqKey.empty() && other != keyInfoList.end()) currentZqKey = other->zqKeys.front();
}

// Devices without a key add nothing: lists of 2, 0 and 1 keys give 3.
int32_t Q7iDConnector::CountNumOfZqKeys() const {
  size_t num = 0;
  for (const KeyInfo& key : keyInfoList) num += key.zqKeys.size();
  return static_cast<int32_t>(num);
}

// Null when no device holds the key. The result points into `keyInfoList`, so it must not be kept
// beyond the next `UpdateKeys`.
const Q7iDConnector::KeyInfo* Q7iDConnector::FindKeyInfoByZqKey(std::string_view zqKey) const {
  const auto found = std::ranges::find_if(
      keyInfoList, [&](const KeyInfo& key) { return std::ranges::find(key.zqKeys, zqKey) != key.zqKeys.end(); });
  return found != keyInfoList.end() ? &*found : nullptr;
}

namespace Connector {

using Q7iDApi = Q7iDConnector::Q7iDApi;

namespace {

// Indexed by `Q7iDApi`, so the names have to stand in the order of that enum.
constexpr engine::EnumArray<Q7iDApi, std::string_view> ENTRIES{{"Q7iDLogin", "Q7iDLinkDevice", "Q7iDCreateZqkey",
                                                                "Q7iDDeleteZqkey", "Q7iDStatus", "Q7iDUploadCloudSave",
                                                                "Q7iDDownloadCloudSave", "Q7iDSelectUdkey"}};

LocalSettings::Cooperation& Keys() { return Work().localSaveData->cooperation; }

// Both error tables are made by walking this list; a code left out here gets no row in either.
constexpr Q7iDConnector::ErrorCode FAILURES[] = {
    Q7iDConnector::ServerError, Q7iDConnector::SystemError, Q7iDConnector::LoginFailure, Q7iDConnector::MigrationAlready, Q7iDConnector::NotFoundServer,
    Q7iDConnector::InternalServerError, Q7iDConnector::BadGateway, Q7iDConnector::ServiceUnavailable, Q7iDConnector::Maintenance, Q7iDConnector::DatebaseError,
    Q7iDConnector::ConnectFailure, Q7iDConnector::ReturnParamShortage, Q7iDConnector::JsonParse, Q7iDConnector::MissingParam, Q7iDConnector::Other,
    Q7iDConnector::MissingRequiredParameters, Q7iDConnector::SpecifyEitherUDKeyOrZqKey, Q7iDConnector::AuthenticationFailed, Q7iDConnector::SignExpired,
    Q7iDConnector::TooManyZqKey, Q7iDConnector::ApiServerError, Q7iDConnector::UnknownAPKey, Q7iDConnector::SignatureKeyNotFound,
    Q7iDConnector::SignatureKeyIsNotSet};

bool IsServerDown(int32_t code) {
  return code == Q7iDConnector::NotFoundServer || code == Q7iDConnector::InternalServerError ||
         code == Q7iDConnector::BadGateway || code == Q7iDConnector::ServiceUnavailable;
}

// The rows that the backend requests further down start from; those for a single request are added
// behind them.
std::vector<ErrorInfo> KeyErrors(ApiType apiType) { return RoadErrors({.apiType = apiType}); }

}  // namespace

// The account service

/// A device whose game has a key can play on, and only the link has failed. Without one there is nothing to go on with.
ErrorInfo::Table Q7iDRequest::CreateCustomErrorInfos() {
  // Two rows for each code, one for a player with a key and one without. By default the first may
  // only restart, while the second may also retry.
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows;
    for (const bool keyExists : {true, false})
      for (const int32_t code : FAILURES) {
        ErrorInfo row{.apiType = ApiType::Q7iDCreate, .code = ErrorCode::Q7iD(code, keyExists), .retry = !keyExists, .restart = true,
                      .textID = IsServerDown(code) ? "NETWORK_ERROR_Q7ID_FAILED_SAVEDATA_CREATE" : "NETWORK_ERROR_Q7ID_TIMEOUT_RESTART"};
        // Tested before the key, so that maintenance takes the retry away from a player without
        // one too; `restart` stays set.
        if (code == Q7iDConnector::Maintenance) {
          row.retry = false;
          row.textID = "NETWORK_ERROR_Q7ID_MAINTENANCE";
        } else if (keyExists && (code == Q7iDConnector::LoginFailure || code == Q7iDConnector::MigrationAlready)) {
          // With a key these two codes leave neither retry nor restart, only the text.
          row.restart = false;
          row.textID = code == Q7iDConnector::LoginFailure ? "NETWORK_Q7ID_LINKED_CANCEL" : "NETWORK_ERROR_PERMANENT_NONE";
        }
        rows.push_back(row);
      }
    return rows;
  }();
  return ROWS;
}

/// After the third failure in a row the game goes on without the service, if it can.
ErrorInfo::Table Q7iDRequest::UpdateCustomErrorInfos() {
  // Maintenance gives one row for each key state. Other codes give two with the same `code`: first
  // the one with counted retries, then the one for when they are used up.
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows;
    for (const bool keyExists : {true, false})
      for (const int32_t code : FAILURES) {
        // `Update` is the type on which `NoteEnd` marks the service as offline, so only a player
        // who has a key goes on without it.
        ErrorInfo row{.apiType = ApiType::Q7iDUpdate,
                      .code = ErrorCode::Q7iD(code, keyExists),
                      .errorType = keyExists ? ErrorType::Update : ErrorType::None};
        if (code == Q7iDConnector::Maintenance) {
          row.textID = keyExists ? "NETWORK_ERROR_Q7ID_MAINTENANCE_EXIST_ZQKEY" : "NETWORK_ERROR_Q7ID_MAINTENANCE";
          rows.push_back(row);
          continue;
        }
        rows.push_back({.apiType = row.apiType, .code = row.code, .retry = true, .retryCount = RetryCount::Three,
                        .textID = IsServerDown(code) ? "NETWORK_ERROR_Q7ID_PLAYER_RETRY_EXIST_ZQKEY" : "NETWORK_ERROR_Q7ID_TIMEOUT"});
        // Once the counted retries are over, only a player without a key is offered another.
        row.retry = !keyExists;
        row.textID =
            keyExists ? "NETWORK_ERROR_Q7ID_PLAYER_STATUS_RETRY_EXIST_ZQKEY" : "NETWORK_ERROR_Q7ID_PLAYER_RETRY_EXIST_ZQKEY";
        rows.push_back(row);
      }
    return rows;
  }();
  return ROWS;
}

// Sends the parameters as text to the entry of `api`. A failure passes through `refused` first, so
// that `failed` or the error handling sees the number of the account service. The stored `udKey`
// is put in on each call, and so is up to date on a repeated one.
void Q7iDRequest::Ask(Q7iDApi api, Json parameters, Succeeded succeeded, Failed failed) {
  parameters.Set("udkey", Keys().udKey);
  const auto refused = [this, failed](Failure& failure) {
    // A failure without a `status` counts as `ConnectFailure`. The second argument tells whether a
    // game key is stored at this moment, which selects between the two kinds of rows in the tables
    // above.
    failure.info.code = ErrorCode::Q7iD(static_cast<int32_t>(failure.detail["status"].AsInteger(Q7iDConnector::ConnectFailure)),
                                        !Keys().zqKey.empty());
    if (failed) failed(failure);
    else SetError(std::move(failure));
  };
  // A code set for trials takes the place of the call. `retry` comes through `Ask` again, so it
  // fails anew while the code is set and reaches the service once it has been removed.
  if (const auto* code = Q7iDConnector::Current().testErrorCodes.Find(api)) {
    Failure failure;
    failure.detail.Set("status", +*code);
    failure.retry = [=, this] { Ask(api, parameters, succeeded, failed); };
    failure.connector = this;
    return refused(failure);
  }
  // The keys have to be updated first: callbacks such as the one in `OnLogin` read them from
  // `Current()` and not from the reply.
  Call({ENTRIES[api], parameters.Write()}, [succeeded](const Json& reply) {
    Q7iDConnector::Current().UpdateKeys(reply);
    succeeded(reply);
  }, refused);
}

bool Q7iDRequest::HasLoginExpired(const Failure& failure, std::initializer_list<Q7iDConnector::ErrorCode> codes) {
  const bool expired = std::ranges::any_of(codes, [&](int32_t code) { return failure.info.code == ErrorCode::Q7iD(code); });
  // `f_expired` is set only by a failure from `codes`, so another kind does not use up the one new
  // login. A second expiry gives false and is reported; otherwise login and request could follow
  // each other without end.
  return expired && !std::exchange(f_expired, true);
}

// The type is settled when the request is made, by whether a game key is stored: its failures then
// belong to the create rows or to the update rows.
Q7iDReadyUp::Q7iDReadyUp() : Q7iDRequest("Q7iDReadyUp", Keys().zqKey.empty() ? ApiType::Q7iDCreate : ApiType::Q7iDUpdate) {}

void Q7iDReadyUp::OnStartConnect() {
  Q7iDConnector::Current().offline = false;
  Ask(Q7iDApi::Login, {}, [this](const Json& reply) { OnLogin(reply); });
}

// Brings the stored keys in line with the account and saves them. `keyChanged` is only ever
// switched on here, so a change noted earlier is not lost.
void Q7iDReadyUp::OnLogin(const Json& reply) {
  const Q7iDConnector& account = Q7iDConnector::Current();
  LocalSettings::Cooperation& keys = Keys();
  Flags().storeReviewed = reply["request_version"].AsText() == engine::Version();
  // The comparison needs the old key and so comes before the assignment, which in turn has to come
  // before `Ask`, since that sends the stored `udKey`.
  keys.keyChanged |= keys.udKey != account.currentUDKey;
  keys.udKey = account.currentUDKey;
  // No device of the account has a game key, so one is made. `account` is held by reference and
  // already shows the new key when the callback runs.
  if (account.currentZqKey.empty()) {
    return Ask(Q7iDApi::ZqKeyAdded, {}, [this, &keys, &account](const Json&) {
      keys.zqKey = account.currentZqKey;
      keys.keyChanged = true;
      SaveAccountKeys();
      SetSuccess();
    }, [this](Failure& failure) {
      if (HasLoginExpired(failure, {Q7iDConnector::SignExpired})) OnStartConnect();
      else SetError(std::move(failure));
    });
  }
  // An empty stored key is filled in. One that differs from the account's is kept, and the
  // difference is only noted in `keyChanged`.
  if (keys.zqKey.empty()) keys.zqKey = account.currentZqKey;
  else keys.keyChanged |= keys.zqKey != account.currentZqKey;
  // The search cannot fail: `currentZqKey` is not empty here, and `UpdateKeys` takes it from
  // `keyInfoList`. It may belong to another device, whose `udKey` then replaces the one set above.
  keys.udKey = account.FindKeyInfoByZqKey(account.currentZqKey)->udKey;
  SaveAccountKeys();
  SetSuccess();
}

// An expired login is renewed once and the status asked for again. The inner login has no
// `failed`, so its own failure ends the request.
void Q7iDStatusUpdate::OnStartConnect() {
  Ask(Q7iDApi::StatusUpdate, {}, [this](const Json& reply) { OnStatus(reply); }, [this](Failure& failure) {
    if (HasLoginExpired(failure, {Q7iDConnector::SignExpired, Q7iDConnector::LoginFailure})) Ask(Q7iDApi::Login, {}, [this](const Json&) { OnStartConnect(); });
    else SetError(std::move(failure));
  });
}

// The rank goes to the work area in any case. It is logged and saved only if the caller wants
// that, the device is linked and the name is new; `linked` already comes from this reply.
void Q7iDStatusUpdate::OnStatus(const Json& reply) {
  Work().q7iDStatusName = reply["status_name"].AsText();
  Work().q7iDStatusPoint = static_cast<int32_t>(reply["status_point"].AsInteger());
  const std::shared_ptr<Q7iDEntity>& status = Work().serverSaveData->q7iD;
  // The order of the tests matters: the saved name is read only when the caller has asked for the
  // update, for which the player has to be loaded.
  if (!f_statusUpdateChacked || !Q7iDConnector::Current().linked || status->statusName.value() == Work().q7iDStatusName)
    return SetSuccess();
  HadoopLog::Add(HadoopLogType::Q7iDStatusUpdated, {Work().q7iDStatusName});
  status->statusName = Work().q7iDStatusName;
  // The request succeeds only when the child reports back, not when the rank has arrived.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

void Q7iDAutoLinkDevice::OnStartConnect() {
  Json parameters;
  parameters.Set("name", f_name);
  parameters.Set("password", f_password);
  parameters.Set("sign_up", f_signUp);
  // A refusal comes in a successful reply, so the request succeeds with it as well. Callers have
  // to look at `refusal` before they take the device as linked.
  Ask(Q7iDApi::AutoLinkDevice, std::move(parameters), [this](const Json& reply) {
    refusal = reply["refusal"].AsText();
    SetSuccess();
  });
}

void Q7iDUDKeySelect::OnStartConnect() {
  Json parameters;
  parameters.Set("selected", f_udKey);
  Ask(Q7iDApi::UDKeySelect, std::move(parameters), [this](const Json&) { SetSuccess(); });
}

void Q7iDZqKeyGet::OnStartConnect() {
  // The reply needs no handling, as `Ask` has already put its keys into `Q7iDConnector`.
  Ask(Q7iDApi::Login, {}, [this](const Json&) { SetSuccess(); });
}

void Q7iDZqKeyRemove::OnStartConnect() {
  Json parameters;
  parameters.Set("zqkey", f_zqKey);
  Ask(Q7iDApi::ZqKeyRemoved, std::move(parameters), [this](const Json&) { SetSuccess(); });
}

// An upload sends `saveData` and leaves `lastModified` alone; a download overwrites both from the
// reply.
void Q7iDCloudSave::OnStartConnect() {
  Json parameters;
  parameters.Set("zqkey", f_zqKey);
  if (f_mode == Mode::Upload) parameters.Set("data", saveData);
  Ask(f_mode == Mode::Upload ? Q7iDApi::CloudSaveUpload : Q7iDApi::CloudSaveDownload, std::move(parameters), [this](const Json& reply) {
    if (f_mode == Mode::Download) saveData = reply["data"].AsText(), lastModified = reply["last_modified"].AsInteger();
    SetSuccess();
  });
}

// The backend

ErrorInfo::Table VintPlayerKeyLink::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = KeyErrors(ApiType::VintPlayerKeyLink);
    for (const Id id : {Id::ANOTHER_VINT_PLAYER_KEYS_ALREADY_EXISTS, Id::VINT_PLAYER_KEYS_ALREADY_EXISTS, Id::INVALID_ZQKEY})
      rows.push_back({.apiType = ApiType::VintPlayerKeyLink, .code = id, .errorType = ErrorType::Update, .textID = "NETWORK_ERROR_Q7ID_KEYS_ALREADY_EXISTS"});
    return rows;
  }();
  return ROWS;
}

void VintPlayerKeyLink::OnStartConnect() {
  Call(KvSystem::TalliskVint::LinkWithVintPlayerKeys(f_udkey, f_zqkey), [this](const Json&) { SetSuccess(); });
}

ErrorInfo::Table VintPlayerKeyCreate::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = KeyErrors(ApiType::VintPlayerKeyCreate);
    rows.push_back({.apiType = ApiType::VintPlayerKeyCreate, .code = Id::PLAYER_NOT_FOUND, .errorType = ErrorType::Update, .textID = "NETWORK_ERROR_PLAYER_NOT_FOUND"});
    return rows;
  }();
  return ROWS;
}

// The queued operation does nothing itself; only its turn in the queue counts, and `TakePlayer`
// waits for it.
void VintPlayerKeyCreate::OnStartConnect() {
  // What is still on its way to the player before would be saved with the new one.
  Await([] { return KvSystem::TransactionManager::Instance().Enqueue([] { return KvSystem::Futures::Return(KvSystem::Empty::Default); }); },
        [this](const KvSystem::Empty&) { TakePlayer(); });
}

void VintPlayerKeyCreate::TakePlayer() {
  constexpr bool KEEP_OTHER_DEVICES = true;
  Call(KvSystem::TalliskVint::CreatePlayerFromVintPlayerKeys(f_udkey, f_zqkey, KEEP_OTHER_DEVICES), [this](const Json& reply) {
    // Without a number in the reply the saved ID stays as it was.
    if (const auto ID = KvSystem::ReplyNumber(reply["player_id"])) Work().serverSaveData->playerID = static_cast<int32_t>(*ID);
    SetSuccess();
  });
}

ErrorInfo::Table VintPlayerSearch::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = KeyErrors(ApiType::VintPlayerSearch);
  return ROWS;
}

// The login brings a fresh list of devices, whose players are then asked for one device at a time.
// Both lists are emptied first, so that running this again does not add the same players twice.
void VintPlayerSearch::OnStartConnect() {
  playerInfoList.clear();
  f_udkeys.clear();
  Ask(Q7iDApi::Login, {}, [this](const Json&) {
    for (const auto& key : Q7iDConnector::Current().keyInfoList)
      if (!key.zqKeys.empty()) f_udkeys.push_back(key.udKey);
    Search(0);
  });
}

// `OnFound` calls this with the next index, which makes a chain: when two devices both answer, it
// runs for 0 and 1, and index 2 ends the request with success. An empty list does so at once.
void VintPlayerSearch::Search(size_t device) {
  if (device >= f_udkeys.size()) return SetSuccess();
  Call(KvSystem::TalliskVint::SearchLinkedPlayers(f_udkeys[device], std::vector<std::string>{"Profile", "RegularlyUpdate"}),
       [this, device](const Json& reply) { OnFound(reply, device); }, [this](Failure& failure) {
         if (failure.info.code == Id::PLAYER_NOT_FOUND) SetSuccess();
         else SetError(std::move(failure));
       });
}

void VintPlayerSearch::OnFound(const Json& reply, size_t device) {
  for (const Json& player : reply["players"].Items()) {
    const Json &profile = player["player_data"]["Profile"]["0"], &update = player["player_data"]["RegularlyUpdate"]["0"];
    // An `updateDate` of 0 means that there is none, and the creation date steps in: 0 and a
    // `createDate` of 1700000000 give a `loginDate` of 1700000000.
    const int64_t lastPlayed = update["updateDate"].AsInteger();
    playerInfoList.push_back({.playerID = KvSystem::ReplyInteger(player["player_id"]),
                              .playerName = profile["name"].AsText(),
                              .loginDate = lastPlayed != 0 ? lastPlayed : profile["createDate"].AsInteger(),
                              .udkey = player["udkey"].AsText(),
                              .zqkey = player["zqkey"].AsText(),
                              .playerNameInisialized = profile["nameInisialized"].AsBool()});
  }
  Search(device + 1);
}

}  // namespace Connector
}  // namespace Orvane::Network
