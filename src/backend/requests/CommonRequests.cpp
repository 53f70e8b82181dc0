/*
 * Small requests, most of which make one backend call, store what the reply says and end with
 * SetSuccess() or SetError(). OnStartConnect() gives Call() a handler for the reply and, where
 * some failure counts as a good end, another for failures. Results go to public fields for the
 * caller or to shared state such as the game clock, the flags and the saved asset list. The error
 * tables are built on RoadErrors() and say how failures are answered.
 */
#include "backend/requests/CommonRequests.h"

#include "assets/AssetInfo.h"
#include "assets/AssetListSaveData.h"
#include "backend/data/Reply.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/sdk/Services.h"
#include "backend/sdk/TalliskManager.h"
#include "engine/Device.h"
#include "framework/GameTime.h"
#include "framework/WorkArea.h"
#include "repository/PlayerDataRegularlyUpdate.h"
#include "rules/Flags.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using namespace KvSystem;
using engine::Json;
using Id = TalliskErrorId;

/// A button that cannot ask is no reason to begin the game anew.
ErrorInfo::Table RevisionCheck::CustomErrorInfos() {
  // Static, since the table handed out is only a span over these rows.
  static const auto ROWS = RoadErrors({.apiType = ApiType::RevisionCheck, .dialogType = DialogType::YesNo});
  return ROWS;
}

void RevisionCheck::OnStartConnect() {
  Call(TalliskUserToken::GetPlayerStatus(), [this](const Json&) {
    if (!IsRevisionUpdateExist()) SetSuccess();
  }, Cache::Used);
}

ErrorInfo::Table ServerDateTimeGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows = RoadErrors({.apiType = ApiType::ServerDateTimeGet, .internalRetry = true}, false);
    // RoadErrors() puts SESSION_NOT_FOUND last, so this removes just that row. A change of order
    // there would drop a different one here.
    rows.pop_back();  // a lost session is the general table's
    // The general table restarts the game on these three codes. The rows here win because
    // Resolve() looks for the request's own type first, and their button merely ends the request.
    for (const Id id : {Id::UNSUPPORTED_API_CALLED, Id::ILLEGAL_ARGUMENT, Id::ACTIVE_GAME_NOT_FOUND})
      rows.push_back({.apiType = ApiType::ServerDateTimeGet, .code = id, .textID = "NETWORK_ERROR_PERMANENT_NONE"});
    return rows;
  }();
  return ROWS;
}

// The clock is set before the heartbeat, which may be absent, gets its update. Success during
// maintenance on the title screen skips all of this: the clock and returnDate keep their values.
void ServerDateTimeGet::OnStartConnect() {
  Call(TalliskUserToken::GetPlayerStatus(), [this](const Json& reply) {
    SetGameClock(ReplyNumber(reply["TALLISK_CURRENT_DATE_TIME"]));
    returnDate = ReplyNumber(reply["returned_at"]).value_or(0);
    Work().timeUpdateEnabled = true;
    if (const auto heartbeat = PlayerDataRegularlyUpdate::Current()) heartbeat->Update();
    SetSuccess();
  }, [this](Failure& failure) {
    // The title screen tells of maintenance in its own way.
    if (failure.info.code == Id::APPLICATION_UNDER_MAINTENANCE && Screens().title) SetSuccess();
    else SetError(std::move(failure));
  });
}

void SDKVersionNumberGet::OnStartConnect() {
  sdkVersionNumber = TalliskSystem::sdkVersionNumber;
  SetSuccess();
}

void UserDataClear::OnStartConnect() {
  Call(TalliskUserToken::ClearDeviceLoginData(), [this](const Json&) { SetSuccess(); });
}

URLGet::URLGet(Page page, std::string pageName, std::string_view name)
    : ServerConnector(name, page == Page::Template ? ApiType::URLGet : ApiType::InformationDetailURLGet), f_page(page),
      f_pageName(std::move(pageName)) {}

ErrorInfo::Table URLGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows;
    // Each type needs its own copy of the rows, as a lookup matches code and type together. The
    // constructor picks the type by page.
    for (const ApiType apiType : {ApiType::URLGet, ApiType::InformationDetailURLGet}) {
      for (const ErrorInfo& row : RoadErrors({.apiType = apiType, .dialogType = DialogType::YesNo})) rows.push_back(row);
    }
    return rows;
  }();
  return ROWS;
}

void URLGet::OnStartConnect() {
  Call(f_page == Page::Template ? TalliskSupportSite::GetOriginalTemplateURL(f_pageName)
                                : TalliskSupportSite::GetInformationDetailURL(f_pageName),
       [this](const Json& reply) {
         // Stored before OnFound(), which may be overridden and then has to see to it that the
         // request ends.
         URL = ReplyText(reply["url_with_token"]);
         OnFound();
       });
}

namespace {
// ChanceGamePlay has a code 0 as well; the API type in the row keeps the two apart.
constexpr int32_t CUSTOM_ERROR_ID_DIFFERENCE_LIST = 0;
}

AssetListGet::AssetListGet(Mode mode, bool asyncConnected_)
    : ServerConnector("AssetListGet", ApiType::AssetListGet, RevisionCheckType::None), f_mode(mode) {
  asyncConnected = asyncConnected_;
}

ErrorInfo::Table AssetListGet::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    std::vector<ErrorInfo> rows = RoadErrors({.apiType = ApiType::AssetListGet}, false);
    ErrorInfo restart{.apiType = ApiType::AssetListGet, .errorType = ErrorType::Restart, .restart = true, .textID = "NETWORK_ERROR_PERMANENT_TITLE"};
    for (const Id id : {Id::ILLEGAL_ARGUMENT, Id::LIST_FILE_NOT_FOUND, Id::ASSET_NOT_FOUND}) {
      restart.code = id;
      rows.push_back(restart);
    }
    restart.code = ErrorCode::Custom(CUSTOM_ERROR_ID_DIFFERENCE_LIST);
    restart.textID = "NETWORK_ASSETBUNDLE_UPDATE_NEW_RIVISION";
    rows.push_back(restart);
    return rows;
  }();
  return ROWS;
}

void AssetListGet::OnStartConnect() {
  Call(TalliskAsset::GetAssetList(AssetList::GetFileName(Work().assetVersion)), &AssetListGet::OnListed);
}

void AssetListGet::OnListed(const Json& reply) {
  baseURL = ReplyText(reply["base_url"]);
  assetVersion = ReplyText(reply["TALLISK_CURRENT_ASSET_REVISION"]);
  masterVersion = ReplyText(reply["TALLISK_CURRENT_MASTER_REVISION"]);
  serverTimeStamp = ReplyNumber(reply["TALLISK_CURRENT_DATE_TIME"]).value_or(0);
  // A further reply replaces the list instead of adding to it.
  assetInfoList.clear();
  for (const Json& file : reply["files"].Items())
    assetInfoList.push_back(
        {ReplyText(file["file"]), ReplyText(file["hash_value"]), ReplyNumber(file["last_updated_at"]).value_or(0)});

  AssetListSaveData::AssetData& known = Work().assetListSaveData->assetData;
  const bool compared = f_mode == Mode::ComparisionOnly && known.assetRevision != assetVersion && !assetInfoList.empty();
  // Only the time of the revision file decides. If it is 100 both here and in the saved data, the
  // new revision is adopted, so the next comparison with it is skipped. With 200 against 100 the
  // request fails and the saved revision stays as it was.
  if (compared && assetInfoList[0].file == "revision") {
    if (assetInfoList[0].lastUpdatedAt != known.updateTime) return SetError(ErrorCode::Custom(CUSTOM_ERROR_ID_DIFFERENCE_LIST));
    known.assetRevision = assetVersion;
  }
  SetSuccess();
}

ErrorInfo::Table PushNotificationSetting::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::PushNotificationSetting}, false);
  return ROWS;
}

void PushNotificationSetting::OnStartConnect() {
  const std::string token = engine::Device::Current().pushToken;
  const bool accepted = f_type == Type::Accept;
  // Captures by value, as the handlers may run after this method has returned. The flag changes
  // only here, once the backend has accepted the change or answered that it was already so.
  const auto finish = [=, this] {
    Flags().pushNotificationEnabled = accepted;
    SetSuccess();
  };
  Call(accepted ? TalliskFCMPushNotification::AcceptPushNotification(token) : TalliskFCMPushNotification::BlockPushNotification(token),
       [=](const Json&) { finish(); }, [=, this](Failure& failure) {
         // It is as the player wants it already.
         if (failure.info.code == (accepted ? Id::ALREADY_REGISTERED_TOKEN : Id::TOKEN_NOT_FOUND)) finish();
         else SetError(std::move(failure));
       });
}

ErrorInfo::Table PushNotificationStatusGet::CustomErrorInfos() {
  static const auto ROWS = RoadErrors({.apiType = ApiType::PushNotificationStatusGet}, false);
  return ROWS;
}

void PushNotificationStatusGet::OnStartConnect() {
  // A reply without this device's token turns the flag off, even if other tokens are listed.
  Call(TalliskFCMPushNotification::GetFCMTokens(), [this](const Json& reply) {
    // The player's other devices have tokens of their own.
    Flags().pushNotificationEnabled =
        std::ranges::count(reply["fcm_tokens"].Items(), Json(engine::Device::Current().pushToken)) > 0;
    SetSuccess();
  });
}

}  // namespace Orvane::Network::Connector
