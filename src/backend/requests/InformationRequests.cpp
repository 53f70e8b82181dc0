/*
 * Fetches the game's news, finds the page of one piece of it and refreshes the counts on the
 * badge. InformationGet turns the reply into a list and hands the IDs to the badge. Finding the
 * page of an entry puts its ID into the saved dictionary, which a later listing looks up to mark
 * it as read. The count requests start the mail and news requests as children, one after the
 * other.
 */
#include "backend/requests/InformationRequests.h"

#include "analytics/HadoopLog.h"
#include "backend/data/Reply.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/MailRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "backend/requests/ReplyCache.h"
#include "backend/sdk/Services.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/WorkArea.h"
#include "player/MailEntities.h"
#include "player/ServerSaveData.h"
#include "screens/home/Badge.h"

#include <algorithm>

namespace Orvane::Network::Connector {

using namespace KvSystem;
using engine::Json;

namespace {

constexpr int32_t PER_PAGE = 30;
constexpr std::string_view INFORMATION_BASE_URL = "www/assets/images/information/{0}";
/// Pictures that came with the game.
constexpr std::string_view OWN_PICTURES = "Textures/";
/// Between a picture's name and the days of an event.
constexpr std::string_view EXTRA_MARK = "▲";

/// Null for an entry that lacks something.
std::shared_ptr<InformationGet::Information> ReadInformation(const Json& entry) {
  const auto ID = ReplyNumber(entry["id"]), kind = ReplyNumber(entry["kind"]), openTime = ReplyNumber(entry["opened_at"]);
  const std::string uniqueKey = ReplyText(entry["unique_key"]);
  if (!ID || !kind || !openTime || uniqueKey.empty()) return nullptr;
  const auto information = std::make_shared<InformationGet::Information>();
  information->ID = static_cast<int32_t>(*ID);
  // The range is tested on the number before the cast. A kind outside it keeps the default type,
  // and the entry stays in the list.
  if (*kind >= 0 && *kind <= +Define::InformationType::Bug) information->type = Define::InformationType(*kind);
  information->title = ReplyText(entry["title"]);
  information->openUnixTime = *openTime;
  information->uniqueKey = uniqueKey;
  if (ReplyText(entry["content_type"]) == "ORIGINAL_TEMPLATE_KEY_NAME")
    information->originalTemplateName = ReplyText(entry["original_template_key_name"]);

  const std::string extra = ReplyText(entry["extra"]);
  // The parts are views into `extra`, which has to outlive them. "a.png▲May 1-5" gives the picture
  // a.png and the date text "May 1-5"; without the mark the date text stays empty.
  std::vector<std::string_view> parts = engine::Split(extra, EXTRA_MARK);
  // For a part of nothing but line breaks the search gives npos, which min cuts to the size, so
  // the part becomes empty and remove_prefix stays within it.
  for (std::string_view& part : parts) part.remove_prefix(std::min(part.find_first_not_of("\r\n"), part.size()));
  if (parts.size() > 1) information->eventOpenDateText = parts[1];
  const std::string_view picture = parts.empty() ? std::string_view() : parts.front();
  // The inner call below puts the path into the base URL and leaves the path's own {0} for the
  // outer call to fill with the picture's name.
  if (picture.empty() || picture.starts_with(OWN_PICTURES)) information->textureURL = picture;
  else
    information->textureURL =
        engine::FormatText(engine::FormatText(Work().network->wwwAssetBaseURL, INFORMATION_BASE_URL), picture);
  return information;
}

}  // namespace

InformationGet::InformationGet(Type type, bool forceUpdated)
    : ServerConnector("InformationGet", ApiType::InformationGet), f_type(type) {
  // OnStartConnect asks with Cache::Used, so the kept list has to go first for a fresh one to be
  // fetched.
  if (forceUpdated) ReplyCache::Current().Clear("TalliskInformationGetInformation");
}

ErrorInfo::Table InformationGet::CustomErrorInfos() {
  static const auto ROWS =
      RoadErrors({.apiType = ApiType::InformationGet, .errorType = ErrorType::Return, .dialogType = DialogType::YesNo});
  return ROWS;
}

void InformationGet::OnStartConnect() {
  topURL.clear();
  informationList.clear();
  if (f_type == Type::Normal)
    return Call(TalliskInformation::GetInformation(1, PER_PAGE), &InformationGet::OnListed, Cache::Used);
  Call(TalliskSupportSite::GetInformationTopURL(), [this](const Json& reply) {
    topURL = ReplyText(reply["url_with_token"]);
    SetSuccess();
  });
}

void InformationGet::OnListed(const Json& reply) {
  std::vector<int32_t> IDs;
  for (const Json& entry : reply["information"].Items()) {
    const auto information = ReadInformation(entry);
    if (information == nullptr) continue;
    information->read = Work().serverSaveData->informationDictionary.Contains(information->ID);
    informationList.push_back(information);
    IDs.push_back(information->ID);
  }
  if (Work().badge) Work().badge->UpdateInformations(std::move(IDs));
  SetSuccess();
}

// Bases are initialised before members, so `information` is still whole in these expressions; the
// move into f_information follows.
InformationDetailURLGet::InformationDetailURLGet(std::shared_ptr<InformationGet::Information> information)
    : URLGet(information->originalTemplateName.empty() ? Page::Information : Page::Template,
             information->originalTemplateName.empty() ? information->uniqueKey : information->originalTemplateName,
             "InformationDetailURLGet"),
      f_information(std::move(information)) {}

void InformationDetailURLGet::OnFound() {
  // Null when the request was made from a key name alone; there is no entry to mark then.
  if (f_information == nullptr) return SetSuccess();
  HadoopLog::Add(HadoopLogType::InformationAccess, {f_information->ID});
  auto& known = Work().serverSaveData->informationDictionary;
  if (!known.Contains(f_information->ID)) known.Add(f_information->ID, std::make_shared<InformationEntity>(f_information->ID));
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) {
    f_information->read = true;
    SetSuccess();
  });
}

void NotificationFooterCountGet::OnStartConnect() {
  // Skipping the mails still goes through OnMailsCounted, so that the home request can go on to
  // the news.
  if (Work().badge == nullptr || !Work().badge->IsUpdaetUnreadMail(startConnectTime)) return OnMailsCounted();
  StartChild<MailGet>([this](MailGet&) { OnMailsCounted(); }, MailGet::Type::BadgeGet);
}

void NotificationHomeCountGet::OnMailsCounted() {
  if (f_connectType == ConnectType::MailGetOnly) return SetSuccess();
  StartChild<InformationGet>([this](InformationGet&) { SetSuccess(); });
}

}  // namespace Orvane::Network::Connector
