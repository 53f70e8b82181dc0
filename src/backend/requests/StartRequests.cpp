/*
 * Brings the game from launch to home through chains of backend calls, where each step starts the
 * next from its reply and a chain ends in SetSuccess or SetError. Connecting asks for the status,
 * creates the player and, if needed, activates the device. InitSetting fetches the asset address,
 * the backend's tables and the player's data, then sets up a new player or raises the save
 * version. The shared maintenanceEnabled carries maintenance from one request to the next, so that
 * a later one notices when it is over. CommonReadyUp then runs one of two separate chains. Results
 * land mostly in the shared save data and network manager.
 */
#include "backend/requests/StartRequests.h"

#include "assets/AssetListSaveData.h"
#include "backend/data/Operations.h"
#include "backend/data/ServerTime.h"
#include "backend/data/TransactionManager.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/InformationRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/RankingRequests.h"
#include "backend/sdk/TalliskManager.h"
#include "engine/Text.h"
#include "framework/BannedWord.h"
#include "framework/GameTime.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Friends.h"
#include "masterdata/Items.h"
#include "masterdata/Shops.h"
#include "match/play/PositionInfoData.h"
#include "partner/AssetBackend.h"
#include "partner/FutureCompletionSource.h"
#include "player/AccountSaveData.h"
#include "player/BattleRecords.h"
#include "player/CharacterEntity.h"
#include "player/FriendEntities.h"
#include "player/ItemEntities.h"
#include "player/LocalSaveData.h"
#include "player/Mail.h"
#include "player/NewPlayer.h"
#include "player/ProfileEntities.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "repository/MasterData.h"
#include "repository/MasterTables.h"
#include "repository/PlayerData.h"
#include "repository/PlayerDataRegularlyUpdate.h"

namespace Orvane::Network::Connector {

using namespace KvSystem;
using engine::Json;
using Id = TalliskErrorId;

namespace {

// Error rows carry an API type, so a type for each mode lets the same error code be answered
// differently while connecting, checking and loading.
ApiType ApiTypeOf(NetworkReadyUp::Mode mode) {
  using enum NetworkReadyUp::Mode;
  if (mode == CreateInstance) return ApiType::NetworkReadyUpCreateInstance;
  return mode == MaintenanceCheck ? ApiType::NetworkReadyUpMaintenanceCheck : ApiType::NetworkReadyUpInitSetting;
}

/// "\u30e1" is one character; everything else stands for itself.
std::string DecodeEscapes(std::string_view text) {
  // Collected as UTF-16, so that a character written as two escapes, a surrogate pair, is whole
  // again before the conversion to UTF-8.
  std::u16string units;
  const std::u16string escaped = engine::ToUtf16(text);
  for (size_t i = 0; i < escaped.size(); i++) {
    int32_t code = 0, digits = 0;
    while (escaped[i] == u'\\' && i + 5 < escaped.size() && escaped[i + 1] == u'u' && digits < 4) {
      const char16_t c = escaped[i + 2 + static_cast<size_t>(digits)];
      // Setting bit 32 turns A-F into a-f, so both cases count: 'E' gives 14. Any other character
      // gives -1 and leaves the loop with fewer than four digits.
      const int32_t value = c >= u'0' && c <= u'9' ? c - u'0' : (c | 32) >= u'a' && (c | 32) <= u'f' ? (c | 32) - u'a' + 10 : -1;
      if (value < 0) break;
      code = code * 16 + value;
      digits++;
    }
    // Without four good digits the backslash itself is kept, and what follows it is read as
    // ordinary text. With four, i jumps five characters and the loop's own step takes the sixth.
    units += digits == 4 ? char16_t(code) : escaped[i];
    if (digits == 4) i += 5;
  }
  return engine::ToUtf8(units);
}

// A reply without a player_id changes nothing. Otherwise the ID is in place before the saves are
// taken over for it.
void SetPlayerID(const Json& reply) {
  const auto ID = ReplyNumber(reply["player_id"]);
  if (!ID) return;
  Work().serverSaveData->playerID = static_cast<int32_t>(*ID);
  TakeSavesOver(static_cast<int32_t>(*ID));
}

using AssetListReply = AssetBackend::AssetListReply;

AssetListReply ToAssetListReply(const IFuture<Response::AssetList>& reply) {
  const Response::AssetList& told = reply->Result();
  AssetListReply list{told.BaseUrl, {}, told.AssetVersion, told.MasterVersion, told.ServerTimestamp};
  // The backend may name no files at all; the list then stays empty, while the address and the
  // versions still carry over.
  if (told.Files)
    for (const Response::AssetFile& file : *told.Files) list.Files.push_back({file.File, file.HashValue, file.LastUpdatedAt});
  return list;
}

/// Asks through the queue, where the player sees what goes wrong.
IFuture<AssetListReply> AskAssetListInFront() {
  // Turns the queue's callback into a future: the caller has it at once, and it completes when the
  // queue reports back. The callback holds the request as well, because the answer is read from
  // the request's fields.
  const FutureCompletionSource<AssetListReply> listed;
  const auto request = MakeRequest<AssetListGet>(AssetListGet::Mode::DifferenceListGet);
  Work().network->RequestToServer([listed, request](bool success, ErrorType, int32_t) {
    // A failure has to complete the future too, or whoever waits for it would never hear anything.
    if (!success) return void(listed.TrySetException(std::make_exception_ptr(std::runtime_error("no list of assets"))));
    AssetListReply list{request->baseURL, {}, request->assetVersion, request->masterVersion, request->serverTimeStamp};
    for (const AssetListGet::File& file : request->assetInfoList)
      list.Files.push_back({file.file, file.hashValue, file.lastUpdatedAt});
    listed.TrySetResult(std::move(list));
  }, -1, request, IconType::Small, false);
  return listed.Future;
}

/// From now on downloads know whom to ask.
void ConnectAssets() {
  // Only functions are stored here; no call goes out until one of them is used. The foreground
  // manner goes through the request queue, any other asks the backend directly by name.
  AssetBackend& assets = AssetBackend::GetInstance();
  assets.AskAssetBaseUrl = [] {
    return Futures::Select(Domain::TalliskGetAssetBaseUrl().Start(), [](const IFuture<Response::AssetList>& reply) {
      return AssetBackend::BaseUrlReply{reply->Result().BaseUrl, reply->Result().AssetVersion};
    });
  };
  assets.AskAssetList = [](const std::string& name, AssetBackend::Manner manner) {
    if (manner == AssetBackend::Manner::Foreground) return AskAssetListInFront();
    return Futures::Select(Domain::TalliskGetAssetList(name).Start(), ToAssetListReply);
  };
}

constexpr int32_t EXCHANGE_SHOP_ID = 40020000;

/// Once for each player: rewards of the first ranking's bosses that never came are sent, and what the shop of that time
/// exchanges can be had again. New players have missed nothing.
void CorrectRankingRewards(bool played) {
  ServerSaveData& player = *Work().serverSaveData;
  if (player.title->IsFlagEnabled(TitleEntity::FlagType::Apology_1_0_6)) return;
  // Raised before anything is decided, so a second run returns at once and a player who had not
  // played yet is marked as done too. Correct sends the player's data right afterwards, which is
  // what takes the flag along.
  player.title->EnableFlag(TitleEntity::FlagType::Apology_1_0_6);
  if (!played) return;

  constexpr int32_t RANKING = 501002000, BOUGHT_INSTEAD = 40023050;
  struct Missed {
    int32_t bossesWon, characterID;
    bool sold;  // in a shop as well
  };
  // Each row is one reward: the bosses it took, the character it gave. With a bossWonCount of 12
  // the rows for 4, 8 and 12 are considered, and those for 16 and 20 are skipped.
  constexpr Missed MISSED[] = {
      {4, 100118601, false}, {8, 100118501, false}, {12, 100118401, false}, {16, 100118202, true}, {20, 100118302, false}};
  const auto* ranking = player.rankingDictionary.Find(RANKING);
  if (ranking != nullptr && player.rankingRecordDictionary.Contains(RANKING)) {
    const auto* article = player.shopDictionary.Find(BOUGHT_INSTEAD);
    for (const Missed& missed : MISSED) {
      // Ownership is looked up by baseID, not by the ID of the reward. A character that the master
      // data does not know has no baseID to look up and is passed over.
      const CharacterInfo* character = Data::GetCharacterInfo(missed.characterID);
      if ((*ranking)->bossWonCount < missed.bossesWon || character == nullptr ||
          player.characterDictionary.Contains(character->baseID))
        continue;
      // A total above 0 means that the player bought the article, so a mail would give the same
      // thing a second time.
      if (missed.sold && article != nullptr && (*article)->total > 0) continue;
      Mail::CreateApology({}, missed.characterID, 1, RANKING);
    }
  }
  // Works only if the shop's goods are loaded; without the list this half is silently skipped.
  // LoadCorrection therefore loads them before it calls Correct.
  if (const auto* goods = Data::GetShopItemInfoList(EXCHANGE_SHOP_ID)) {
    for (const ShopItemInfo* info : *goods) {
      // Goods of other categories keep their counts, and goods without an entry in the player's
      // shop data have nothing to reset.
      const auto* article =
          info->category == Define::ShopItemCategory::Exchange1 ? player.shopDictionary.Find(info->ID) : nullptr;
      if (article == nullptr) continue;
      (*article)->num = (*article)->total = 0;
      (*article)->resetEnabled = true;
      (*article)->brandNew = true;
    }
  }
}

}  // namespace

// The start of the connection

NetworkReadyUp::NetworkReadyUp(Mode mode)
    : ServerConnector("NetworkReadyUp", ApiTypeOf(mode), RevisionCheckType::None), f_mode(mode) {}

ErrorInfo::Table NetworkReadyUp::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    constexpr ApiType CREATE = ApiType::NetworkReadyUpCreateInstance, INIT = ApiType::NetworkReadyUpInitSetting;
    std::vector<ErrorInfo> rows;
    for (const Id id :
         {Id::INTERNAL_SERVER_ERROR, Id::NETWORK_ERROR, Id::INTERNAL_CLIENT_ERROR, Id::ONDRIX_ERROR_SET_INAPPUSERID})
      rows.push_back({.apiType = CREATE, .code = id, .retry = true, .textID = "NETWORK_ERROR_RETRY_ONRY"});
    rows.push_back({.apiType = CREATE, .code = Id::PLAYER_ALREADY_CREATED, .errorType = ErrorType::Return, .restart = true, .textID = "NETWORK_ERROR_PERMANENT_TITLE"});
    rows.push_back({.apiType = CREATE, .code = Id::ACTIVATE_DEVICE_REACHED_TO_UPDATE_LIMIT, .restart = true,
                    .textID = "NETWORK_ERROR_ACTIVATE_DEVICE_REACHED_TO_UPDATE_LIMIT"});
    for (const ErrorInfo& row : RoadErrors({.apiType = INIT, .dialogType = DialogType::YesNo})) rows.push_back(row);
    rows.push_back({.apiType = INIT, .code = Id::PLAYER_ACCOUNT_STATUS_IS_SERVER_ACCESS_DENY,
                    .textID = "NETWORK_ERROR_PLAYER_ACCOUNT_STATUS_IS_SERVER_ACCESS_DENY"});
    // CreateInstance has no rows for these two codes: in that mode maintenance ends in success,
    // and the network manager's flags carry the news.
    for (const ApiType apiType : {INIT, ApiType::NetworkReadyUpMaintenanceCheck}) {
      rows.push_back({.apiType = apiType, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_MAINTENANCE)});
      rows.push_back({.apiType = apiType, .code = ErrorCode::Custom(CUSTOM_ERROR_ID_MAINTENANCE_FINISHED), .errorType = ErrorType::Restart,
                      .restart = true, .textID = "NETWORK_ERROR_MAINTENANCE_FINISHED"});
    }
    return rows;
  }();
  return ROWS;
}

void NetworkReadyUp::OnStartConnect() {
  switch (f_mode) {
    case Mode::CreateInstance: return CreateInstance();
    case Mode::MaintenanceCheck: return CheckMaintenance();
    case Mode::InitSetting: return GetAssetBaseURL();
  }
}

void NetworkReadyUp::CreateInstance() {
  NetworkManager& network = *Work().network;
  // OnMaintenance only raises this flag, so it has to be lowered here, or an earlier maintenance
  // would keep the menu disabled.
  network.maintenanceMenuDisabled = false;
  TalliskManager::CreateInstance();
  network.UpdateCurrentMasterRevision("");
  network.UpdateNetxtDayDateTime(0);
  TransactionManager::Instance();
  ServerTime::Instance();
  ConnectAssets();
  GetPlayerStatus();
}

void NetworkReadyUp::GetPlayerStatus() {
  // -1 stands for no known player. CreatePlayer and OnError both test for it, so an ID from an
  // earlier connection must not survive this point.
  Work().serverSaveData->playerID = -1;
  Call(TalliskUserToken::GetPlayerStatus(), &NetworkReadyUp::OnPlayerStatus, &NetworkReadyUp::OnError);
}

void NetworkReadyUp::OnPlayerStatus(const Json& reply) {
  NetworkManager& network = *Work().network;
  // A status that arrives proves that the backend serves, so the flag falls here.
  network.maintenanceEnabled = false;
  network.serverTimeGetInisialized = true;
  SetGameClock(ReplyNumber(reply["TALLISK_CURRENT_DATE_TIME"]));
  Work().assetListSaveData->assetData.assetRevision = ReplyText(reply["TALLISK_CURRENT_ASSET_REVISION"]);
  if (ReplyNumber(reply["is_created"]) == 1) SetPlayerID(reply);
  // The status can be asked for more than once in one run, after an activation for example. Adding
  // to the flag keeps an earlier yes from being lost.
  playerRestored |= ReplyNumber(reply["is_restored"]) == 1;
  CreatePlayer();
}

// Runs for players who exist as well. The backend then refuses with PLAYER_ALREADY_CREATED, which
// is their normal way through and not an error.
void NetworkReadyUp::CreatePlayer() {
  const auto connected = [this] {
    Work().network->gameID = TalliskSystem::GetConnectingGameId();
    SetSuccess();
  };
  Call(TalliskUserToken::CreatePlayer(), [=, this](const Json& reply) {
    SetPlayerID(reply);
    connected();
  }, [=, this](Failure& failure) {
    if (failure.info.code != Id::PLAYER_ALREADY_CREATED) OnError(failure);
    else if (Work().serverSaveData->playerID == -1) GetPlayerStatus();
    else connected();
  });
}

void NetworkReadyUp::ActivateDevice() {
  Call(TalliskUserToken::ActivateDevice(), [this](const Json&) { GetPlayerStatus(); }, [this](Failure& failure) {
    // Other failures go straight to SetError. OnError would start the activation again if the
    // device were still reported as inactive.
    if (failure.info.code != Id::APPLICATION_UNDER_MAINTENANCE) return SetError(std::move(failure));
    Work().network->maintenanceEnabled = true;
    SetSuccess();
  });
}

void NetworkReadyUp::OnError(Failure& failure) {
  // A device is activated only while connecting; in the other modes the same code is an ordinary
  // error.
  if (failure.info.code == Id::INACTIVE_PLAYER_DEVICE && f_mode == Mode::CreateInstance) return ActivateDevice();
  if (failure.info.code != Id::APPLICATION_UNDER_MAINTENANCE) return SetError(std::move(failure));
  // The title shows who was here last.
  ServerSaveData& player = *Work().serverSaveData;
  // An ID learnt during this run wins; only -1 is replaced by the one from the local save.
  if (player.playerID == -1) player.playerID = Work().localSaveData->systemSetting.playerID;
  // Raised before asking again, because OnServing uses it to tell a maintenance that has just
  // ended from none at all.
  Work().network->maintenanceEnabled = true;
  CheckMaintenance();
}

// Maintenance

/// Asks for something that only fails while nobody is served.
void NetworkReadyUp::CheckMaintenance() {
  Call(TalliskUserToken::CreatePlayer(), [this](const Json& reply) {
    SetGameClock(ReplyNumber(reply["TALLISK_CURRENT_DATE_TIME"]));
    Work().timeUpdateEnabled = true;
    if (f_mode == Mode::CreateInstance) SetSuccess();
    else OnServing();
  }, [this](Failure& failure) {
    if (failure.info.code == Id::APPLICATION_UNDER_MAINTENANCE) return OnMaintenance(failure);
    // Refusing to create a second player proves that requests are served, so this code counts as
    // good news. While connecting, the status still has to be read, since it carries the player's
    // ID.
    if (failure.info.code != Id::PLAYER_ALREADY_CREATED) return SetError(std::move(failure));
    if (f_mode == Mode::CreateInstance) return GetPlayerStatus();
    Work().timeUpdateEnabled = true;
    OnServing();
  });
}

void NetworkReadyUp::OnServing() {
  // The flag is what the game believed until now. If it is down, nothing has happened and the
  // request succeeds. If it is up, maintenance ended while the game was waiting, and the row for
  // this code restarts instead of going on with an old state.
  if (Work().network->maintenanceEnabled) SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_MAINTENANCE_FINISHED));
  else SetSuccess();
}

void NetworkReadyUp::OnMaintenance(const Failure& failure) {
  constexpr std::string_view HIDDEN_MENU = "MenuHide";
  NetworkManager& network = *Work().network;
  network.maintenanceEnabled = true;
  const std::string text = DecodeEscapes(failure.errorDescription);
  // The marker is an instruction and must not be shown: "MenuHideBack soon" becomes "Back soon".
  // That the two texts differ is how the marker is noticed below.
  network.maintenanceText = engine::Replace(text, HIDDEN_MENU, "");
  // While connecting, maintenance is a valid result, so the request succeeds and leaves the flags
  // and the text behind. In the other modes it stops the request.
  if (f_mode == Mode::CreateInstance) {
    if (network.maintenanceText != text) network.maintenanceMenuDisabled = true;
    SetSuccess();
  } else {
    SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_MAINTENANCE));
  }
}

// What the title needs

void NetworkReadyUp::GetAssetBaseURL() {
  Call(TalliskAsset::GetBaseUrl(), [this](const Json& reply) {
    NetworkManager& network = *Work().network;
    network.assetBaseURL = ReplyText(reply["base_url"]);
    // The last part is the revision; others put their own folder there.
    const std::string_view revision = std::string_view(network.assetBaseURL).substr(network.assetBaseURL.rfind('/') + 1);
    // "a/b/r12" becomes "a/b/{0}". An address that ends in a slash has no revision and is taken
    // unchanged; without any slash, npos + 1 wraps to 0 and the whole text counts as the revision.
    // The view points into assetBaseURL, which must not change before the replacement is done.
    network.wwwAssetBaseURL = revision.empty() ? network.assetBaseURL : engine::Replace(network.assetBaseURL, revision, "{0}");
    network.UpdateCurrentMasterRevision(ReplyText(reply["TALLISK_CURRENT_MASTER_REVISION"]));
    LoadMasterData();
  }, &NetworkReadyUp::OnError);
}

void NetworkReadyUp::LoadMasterData() {
  // The tables come first, the player's data second. Both go through TryChild, so that maintenance
  // beginning in between is answered by OnError here.
  TryChild<MasterDataGet>([this](MasterDataGet&) {
    TryChild<PlayerDataSync>([this](PlayerDataSync&) { OnLoaded(); }, &NetworkReadyUp::OnError);
  }, &NetworkReadyUp::OnError);
}

void NetworkReadyUp::OnLoaded() {
  ServerSaveData& player = *Work().serverSaveData;
  Work().network->playerData().SyncData(SyncDataType::Important);
  // Without this mark the player is new and needs the common group of master data before anything
  // can be set up.
  if (!player.title->initializes[static_cast<size_t>(TitleEntity::FlagTypeOld::PlayerData)]) {
    const engine::Ref<ServerConnector> self(this);
    return Data::LoadGroupOfCommon([this, self] {
      // Loading may end after this request is gone or canceled, so both are tested before any
      // member is touched.
      if (self && !IsCanceled()) InitPlayer();
    });
  }
  // An equal version means that there is nothing to write. Otherwise the version is raised first
  // and the save takes it along.
  if (player.server->versions[static_cast<size_t>(SyncDataType::Important)] == ServerSaveData::SAVE_VERSION_IMPORTANT)
    return Finish();
  player.UpdateServerVersion(SyncDataType::Important);
  Save();
}

// Relies on the common group being loaded. The request succeeds only after the new player's data
// has been sent, so a failed save does not pass for a finished start.
void NetworkReadyUp::InitPlayer() {
  if (Work().positionInfoData) Work().positionInfoData->Load();
  Work().network->playerData().SyncData(SyncDataType::Common);
  CreateNewPlayer(startConnectTime);
  Save();
}

void NetworkReadyUp::Save() {
  TryChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { Finish(); }, &NetworkReadyUp::OnError);
}

void NetworkReadyUp::Finish() {
  // Read at the very end, because only then has the player's data been loaded or created,
  // whichever way led here.
  nameInitialized = Work().serverSaveData->profile->nameInisialized;
  SetSuccess();
}

// The backend's own tables

ErrorInfo::Table MasterDataGet::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::MasterData, .overWriteEnabled = false});
  return ROWS;
}

void MasterDataGet::OnStartConnect() {
  MasterData& masterData = Work().network->masterData();
  masterData.eventTime =
      std::make_shared<MasterData::Context>(std::vector<std::string>{std::string(T3K::MasterData::EventTime::NAME)});
  // The callback has its own share of the context, which keeps it alive while it loads, even if
  // masterData is given another one.
  Await([context = masterData.eventTime] { return context->LoadAll(); }, [this](const Empty&) { LoadParams(); }, [this](Failure& failure) {
    // A table that the backend does not have is no failure: the chain goes on without its rows.
    // Any other error ends the request.
    if (failure.info.code == Id::MASTER_DATA_NOT_FOUND) LoadParams();
    else SetError(std::move(failure));
  });
}

void MasterDataGet::LoadParams() {
  MasterData& masterData = Work().network->masterData();
  masterData.externalDefineParam =
      std::make_shared<MasterData::Context>(std::vector<std::string>{std::string(T3K::MasterData::ExternalDefineParam::NAME)});
  Await([context = masterData.externalDefineParam] { return context->LoadAll(); }, [this](const Empty&) { Finish(); }, [this](Failure& failure) {
    if (failure.info.code == Id::MASTER_DATA_NOT_FOUND) Finish();
    else SetError(std::move(failure));
  });
}

void MasterDataGet::Finish() {
  // Waits until both tables have been tried, so that one pass takes in whatever arrived of them.
  Work().network->masterData().SyncData();
  SetSuccess();
}

// Between title and home

ErrorInfo::Table CommonReadyUp::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::CommonReadyUp});
  return ROWS;
}

void CommonReadyUp::OnStartConnect() {
  Work().network->staminaUpdate = true;
  // The modes share nothing but the line above. The parallel chain fetches the linkage token,
  // settles notifications, saves and reads the informations; the sequential one corrects, then
  // reads balances, counts and rankings.
  if (f_mode == Mode::SequentialProcessing) return LoadCorrection();
  Call(TalliskGameServerLinkage::GetLinkagePlayerToken(), [this](const Json& reply) {
    Work().network->userToken = ReplyText(reply["tallisk_player_game_linkage_token"]);
    AcceptNotifications();
  });
}

void CommonReadyUp::AcceptNotifications() {
  // The flag goes up only after the setting went through, so a failed attempt is made again at the
  // next start. Players who have it already still pass through Save, where the chain continues.
  if (Work().serverSaveData->title->IsFlagEnabled(TitleEntity::FlagType::PushNotificationInitialized)) return Save();
  StartChild<PushNotificationSetting>([this](PushNotificationSetting&) {
    TitleEntity& title = *Work().serverSaveData->title;
    title.EnableFlag(TitleEntity::FlagType::PushNotificationInitialized);
    Save();
  }, PushNotificationSetting::Type::Accept);
}

void CommonReadyUp::Save() {
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { RaiseFriendLimit(); });
}

void CommonReadyUp::RaiseFriendLimit() {
  FriendEntity& friends = *Work().serverSaveData->friend_;
  // A level without a row leaves both the limit and the update mark as they are, and the chain
  // simply goes on.
  const FriendLimitInfo* limit = friends.update ? Data::GetFriendLimitInfo(friends.limitLevel) : nullptr;
  if (limit == nullptr) return GetInformations();
  friends.update = false;
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { GetInformations(); },
                               StorableDaoTransaction::FriendsLimit(limit->num));
}

/// Home marks what is new of them.
void CommonReadyUp::GetInformations() {
  StartChild<InformationGet>([this](InformationGet&) { SetSuccess(); });
}

/// What was put right once for everybody needs the list of the goods that it gives back.
void CommonReadyUp::LoadCorrection() {
  if (Work().serverSaveData->title->IsFlagEnabled(TitleEntity::FlagType::Apology_1_0_6)) return GetBalances();
  constexpr int32_t SHOP = EXCHANGE_SHOP_ID;
  // Only players past the tutorial need the goods: for the others CorrectRankingRewards returns
  // before it reads them, so nothing is loaded.
  if (!f_tutorialFinished || Data::GetShopItemInfoList(SHOP) != nullptr) return Correct();
  const engine::Ref<ServerConnector> self(this);
  Data::LoadGroupOfShopItem(std::span(&SHOP, 1), [this, self] {
    if (self && !IsCanceled()) Correct();
  });
}

void CommonReadyUp::Correct() {
  CorrectRankingRewards(f_tutorialFinished);
  // Sends the flag and the reset goods together. Balances are read only afterwards.
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { GetBalances(); });
}

void CommonReadyUp::GetBalances() {
  // Before the end of the tutorial the notification counts are left out and the rankings follow
  // directly.
  StartChild<GameMoneyGet>([this](GameMoneyGet&) { f_tutorialFinished ? CountNotifications() : GetRankings(); });
}

void CommonReadyUp::CountNotifications() {
  StartChild<NotificationHomeCountGet>([this](NotificationHomeCountGet&) {
    StartChild<NotificationFooterCountGet>([this](NotificationFooterCountGet&) { GetRankings(); });
  }, NotificationHomeCountGet::ConnectType::MailGetOnly);
}

void CommonReadyUp::GetRankings() {
  // The participation request starts only once the rankings are there, and Finish only after both.
  StartChild<RankingGet>([this](RankingGet&) {
    StartChild<RankingParticipation>([this](RankingParticipation&) { Finish(); }, -1, -1, RankingParticipation::Type::Recovery);
  }, RankingGet::Type::RankingOnly);
}

void CommonReadyUp::Finish() {
  // There may be no regular update at this point; if there is one, it is run before the request
  // reports success.
  if (const auto heartbeat = PlayerDataRegularlyUpdate::Current()) heartbeat->Run();
  SetSuccess();
}

}  // namespace Orvane::Network::Connector
