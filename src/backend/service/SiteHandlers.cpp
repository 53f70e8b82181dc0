/*
 * Answers the calls about the game's data and its surroundings: masters, asset lists, news, web
 * pages, forbidden words, push tokens and logs. Most replies are built from the catalogue, with a
 * default wherever it has no entry; the database keeps only the push tokens and the logs, and
 * lends its pattern matching. News pass through ListInformation, which hides what is not out yet,
 * and WholeInformation, which fills in the missing fields. Services that are not offered here
 * still get a well-formed, empty reply. SiteHandlers ties the call names to the functions, several
 * names often sharing one.
 */
#include "backend/service/Backend.h"
#include "engine/Text.h"

#include <algorithm>

namespace KvSystem {

using engine::Json;

namespace {

// The label is the same for all masters and does not change with the rows.
Json Master(const Json& rows) {
  Json master;
  master.Set("label", "1");
  master.Set("data", rows);
  return master;
}

Json GetMasters(Backend& backend, const Json& parameters) {
  Json masters, reply;
  for (const Json& name : parameters["names"].Items()) {
    const Json* rows = backend.catalogue.json["masters"].Find(name.AsText());
    // One unknown name refuses the whole request, even if the others were found. The search by
    // pattern below just leaves out what does not fit.
    if (rows == nullptr) throw Refusal{TalliskErrorId::MASTER_DATA_NOT_FOUND};
    masters.Set(name.AsText(), Master(*rows));
  }
  reply.Set("master", std::move(masters));
  return reply;
}

/// All whose names fit: "Event*".
Json GetMastersWithGlob(Backend& backend, const Json& parameters) {
  // Made an object from the start, so that a pattern without a match is answered with an empty
  // object.
  Json masters = Json::Object(), reply;
  // The database does the matching, with the name and the pattern bound as plain values; no table
  // is read. GLOB heeds upper and lower case, so "event*" does not find "EventShop".
  for (const engine::JsonMember& rows : backend.catalogue.json["masters"].Members())
    if (backend.database.Number("SELECT ? GLOB ?", rows.name, parameters["query"].AsText()) != 0)
      masters.Set(rows.name, Master(rows.value));
  reply.Set("master", std::move(masters));
  return reply;
}

/// The game reads the last part of the address as a revision, and everything before it as the place of its files.
Json GetBaseUrl(Backend& backend, const Json&) {
  Json reply;
  reply.Set("base_url", backend.catalogue.json["assetUrl"].AsText("file:///assets/revision-1"));
  return reply;
}

/// A build for which nothing was published has come with all its assets: the list names their revision and nothing to load.
Json GetAssetList(Backend& backend, const Json& parameters) {
  // Starts from the common address, so base_url is present in both replies below, and a published
  // list replaces it only when it names one of its own.
  Json reply = GetBaseUrl(backend, parameters), revision;
  const Json& published = backend.catalogue.json["assetLists"][parameters["name"].AsText()];
  // A list of files decides it, even an empty one: that counts as published and is handed out as
  // it is.
  if (published["files"].IsList()) {
    if (!published["base_url"].AsText().empty()) reply.Set("base_url", published["base_url"]);
    reply.Set("files", published["files"]);
    return reply;
  }
  // The only entry of the list for a build without published files. Its date is a constant, so the
  // entry is the same on every call.
  revision.Set("file", "revision");
  revision.Set("hash_value", "0");
  revision.Set("last_updated_at", Backend::FIRST_DAY);
  reply.Set("files", Json::List()).Append(std::move(revision));
  return reply;
}

/// People write only what the game shows.
Json WholeInformation(const Json& written) {
  // Works on a copy, as the entry belongs to the catalogue. Only texts that are missing are
  // filled; the dates, the severity and the flag are set in any case, so created_at and updated_at
  // in the catalogue have no effect.
  Json information = written;
  for (const char* text : {"kind_name", "content_type", "description", "extra"})
    if (written[text].IsNull()) information.Set(text, "");
  for (const char* date : {"created_at", "updated_at"}) information.Set(date, written["opened_at"]);
  information.Set("severity", written["severity"].AsInteger());
  information.Set("new_flag", false);
  return information;
}

Json GetInformationRecord(Backend& backend, const Json& parameters) {
  // An entry that opens later is refused just like an unknown one, so the reply does not give away
  // that it exists. An entry opening at this very second is shown.
  const Json* information = backend.catalogue.Find("information", "id", parameters["id"].AsInteger());
  if (information == nullptr || (*information)["opened_at"].AsInteger() > backend.now)
    throw Refusal{TalliskErrorId::INFORMATION_NOT_FOUND};
  return WholeInformation(*information);
}

/// What is out by now, the newest first.
std::vector<Json> ListInformation(const Backend& backend) {
  const auto openedAt = [](const Json& information) { return information["opened_at"].AsInteger(); };
  // A copy, because entries are erased and reordered below while the catalogue has to stay as it
  // is.
  std::vector<Json> all = backend.catalogue.json["information"].Items();
  std::erase_if(all, [&](const Json& information) { return openedAt(information) > backend.now; });
  // The sort is stable: entries opened at the same time keep their order from the catalogue, so
  // pages cut from this list do not shift between calls.
  std::ranges::stable_sort(all, std::greater(), openedAt);
  return all;
}

Json GetInformation(Backend& backend, const Json& parameters) {
  std::vector<Json> all = ListInformation(backend);
  // Replaces each entry in place by its complete form before the page is cut.
  std::ranges::transform(all, all.begin(), WholeInformation);
  return Page(parameters, "information", all);
}

/// An address without a page shows nothing and fails nothing.
Json GetUrl(Backend& backend, std::string_view name) {
  // Tries the page of that name, then the default page, then a blank one, so the reply has an
  // address for any name.
  const Json& pages = backend.catalogue.json["pages"];
  Json reply;
  reply.Set("url_with_token", pages[name].AsText(pages["default"].AsText("about:blank")));
  return reply;
}
Json GetTemplateUrl(Backend& backend, const Json& parameters) { return GetUrl(backend, parameters["name"].AsText()); }
Json GetInformationUrl(Backend& backend, const Json& parameters) { return GetUrl(backend, parameters["keyName"].AsText()); }
/// A page of its own has the titles below its words.
Json GetInformationTopUrl(Backend& backend, const Json&) {
  Json reply = GetUrl(backend, "news");
  std::string page(reply["url_with_token"].AsText());
  // Only a data address carries its page within itself and can take more text at its end. Any
  // other address goes back unchanged, since added titles would spoil it.
  if (!page.starts_with("data:")) return reply;
  // Each title starts a new line, the newest first, and those not yet out are missing, as in the
  // list of news itself.
  for (const Json& information : ListInformation(backend)) page.append("\n").append(information["title"].AsText());
  reply.Set("url_with_token", page);
  return reply;
}
Json GetSupportUrl(Backend& backend, const Json&) { return GetUrl(backend, "contact"); }

Json GetNgWords(Backend& backend, const Json&) {
  Json reply;
  // A catalogue without such a list is answered with an empty one, so the type of the field stays
  // the same.
  reply.Set("ng_words", backend.catalogue.json["ngWords"].IsList() ? backend.catalogue.json["ngWords"] : Json::List());
  return reply;
}
Json ValidateNgWords(Backend& backend, const Json& parameters) {
  // Looks at the values of the targets, not at their names, and ignores upper and lower case. A
  // word counts wherever it stands, even inside a longer one: "cat" is found in "Concatenate". The
  // first hit refuses the request, and an empty object means that nothing was found.
  for (const engine::JsonMember& target : parameters["targets"].Members())
    for (const Json& word : backend.catalogue.json["ngWords"].Items())
      if (engine::ToLower(target.value.AsText()).find(engine::ToLower(word.AsText())) != std::string::npos)
        throw Refusal{TalliskErrorId::INCLUDED_NG_WORDS};
  return Json::Object();
}

Json GetFCMTokens(Backend& backend, const Json&) {
  Json tokens = Json::List(), reply;
  auto rows = backend.database.Ask("SELECT token FROM push_token WHERE player = ?", backend.Player());
  while (rows.Next()) tokens.Append(rows.Text(0));
  reply.Set("fcm_tokens", std::move(tokens));
  return reply;
}
Json AcceptPushNotification(Backend& backend, const Json& parameters) {
  // A game that reports its token again changes nothing, and that is no error.
  backend.database.Run("INSERT OR IGNORE INTO push_token VALUES(?, ?)", backend.Player(), parameters["fcm_token"].AsText());
  return Json::Object();
}
Json BlockPushNotification(Backend& backend, const Json& parameters) {
  // The player is part of the condition, so a token can only be removed by the player it is stored
  // for. A token that is not there is no error either.
  backend.database.Run("DELETE FROM push_token WHERE player = ? AND token = ?", backend.Player(),
                       parameters["fcmToken"].AsText());
  return Json::Object();
}

/// What the older push service and messages to other players' devices come down to: nothing carries them from here.
Json TakeInSilence(Backend& backend, const Json&) {
  // Called for its own effect alone; the result is not used.
  backend.Player();
  return Json::Object();
}

// Letters to the support go to its site, and its answers are read there.
Json GetInquiryResponses(Backend&, const Json& parameters) { return Page(parameters, "inquiry_responses", {}); }
// Fixed at zero, in step with the list of answers above, which is always empty.
Json GetInquiryResponsesNumber(Backend&, const Json&) {
  Json reply;
  reply.Set("num_replies", 0);
  return reply;
}

/// The latest are kept for whoever wants to know how the game is played.
Json TakeLogs(Backend& backend, const Json& parameters) {
  constexpr int64_t LOGS_MAX = 10'000;
  constexpr size_t LONGEST_LOG = 10'000;
  // The event is named by eventId if that is a text, else by the label. A log whose name and data
  // together exceed the limit is skipped without a word, and the rest of the batch is still taken.
  for (const Json& log : parameters["logData"].Items()) {
    const std::string& event = (log["eventId"].IsText() ? log["eventId"] : log["label"]).AsText();
    const std::string& json = log["jsonData"].AsText();
    if (event.size() + json.size() <= LONGEST_LOG)
      backend.database.Run("INSERT INTO event_log(player, event, json) VALUES(?, ?, ?)", backend.FindPlayer(), event, json);
  }
  // The limit is a distance between ids: after a log with the id 25,000 was written, those up to
  // 15,000 go, which leaves 10,000 at most. Once per request is enough, so this stands outside the
  // loop.
  backend.database.Run("DELETE FROM event_log WHERE id <= ?", backend.database.LastId() - LOGS_MAX);
  return Json::Object();
}

}  // namespace

std::span<const HandlerEntry> SiteHandlers() {
  // The older push calls all end in TakeInSilence, while the FCM ones work on stored tokens. Names
  // of the support site that differ only in their subject share one function. The table is static
  // since the span points at it.
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskMasterGetMasters", GetMasters},
      {"TalliskMasterGetMastersWithGlob", GetMastersWithGlob},
      {"TalliskAssetGetBaseUrl", GetBaseUrl},
      {"TalliskAssetGetAssetList", GetAssetList},
      {"TalliskInformationGetInformation", GetInformation},
      {"TalliskSupportSiteGetInformationTopURL", GetInformationTopUrl},
      {"TalliskSupportSiteGetInformationDetailURL", GetInformationUrl},
      {"TalliskSupportSiteGetOriginalTemplateURL", GetTemplateUrl},
      {"TalliskSupportSiteGetCommonTemplateURL", GetTemplateUrl},
      {"TalliskSupportSiteGetInquiryURL", GetSupportUrl},
      {"TalliskSupportSiteGetOpinionURL", GetSupportUrl},
      {"TalliskSupportSiteGetViolationReportURL", GetSupportUrl},
      {"TalliskInformationGetInformationRecord", GetInformationRecord},
      {"TalliskNgWordsGetNgWords", GetNgWords},
      {"TalliskNgWordsValidate", ValidateNgWords},
      {"TalliskInquiryGetInquiryResponses", GetInquiryResponses},
      {"TalliskInquiryGetInquiryResponsesNumber", GetInquiryResponsesNumber},
      {"TalliskPushNotificationAcceptPushNotifications", TakeInSilence},
      {"TalliskPushNotificationBlockPushNotifications", TakeInSilence},
      {"TalliskPushNotificationSendPushNotification", TakeInSilence},
      {"TalliskPushNotificationSendPushNotificationToFriends", TakeInSilence},
      {"TalliskPushNotificationSendPushNotificationToAllUsers", TakeInSilence},
      {"TalliskFCMPushNotificationGetFCMTokens", GetFCMTokens},
      {"TalliskFCMPushNotificationAcceptPushNotification", AcceptPushNotification},
      {"TalliskFCMPushNotificationBlockPushNotification", BlockPushNotification},
      {"TalliskHadoopLogSendLogToHadoop", TakeLogs},
      {"TalliskLogSendLogInternal", TakeLogs},
  };
  return HANDLERS;
}

}  // namespace KvSystem
