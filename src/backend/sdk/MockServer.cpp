/*
 * Answers loads and saves of player tables, and loads of master tables, from JSON files in place
 * of the backend behind it. Call sorts by entry: Answer builds a file reply, which is sent after
 * the set latency; Fetch reads an address in a coroutine; an entry ending in AndSave is split by
 * CallAndSave between files and backend; other entries go straight through. Replies made here
 * reach the receiver object as text, so SetCallbackReceiverName has to run before the first Call.
 */
#include "backend/sdk/MockServer.h"

#include "backend/data/TransactionSetting.h"
#include "backend/sdk/TalliskCall.h"
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/WebRequest.h"
#include "framework/Services.h"
#include "framework/XorShift.h"
#include "partner/CoroutineExecuter.h"

namespace KvSystem {

using engine::Json;

namespace {

constexpr std::string_view GET_VERSION = "MockServerGetVersion", SERVER_API = "MockServerApi";

// File names are appended directly, so folderName has to end with its separator.
std::string SaveFolder() { return engine::Files::PersistentFolder() + TransactionSetting::Instance().folderName; }

/// What was saved, else what came with the game, else an empty table.
Json ReadTable(const std::string& name, const std::string& shippedFolder) {
  const std::string file = name + TransactionSetting::Instance().daoFileExt;
  // A saved file wraps its table in an object beside Type, whereas a shipped file is the bare
  // table; so only the saved one is unwrapped.
  if (const auto saved = Json::ReadFile(SaveFolder() + file)) return (*saved)["Dao"];
  const auto shipped = engine::ReadContentFile(shippedFolder + file);
  return shipped ? Json::Parse(*shipped).value_or(Json::List()) : Json::List();
}

void SaveTables(const std::string& text) {
  const auto tables = Json::Parse(text);
  if (!tables) throw std::invalid_argument("the save is no JSON");
  engine::Files::CreateFolder(SaveFolder());
  for (const engine::JsonMember& table : tables->Members()) {
    // A name must not lead out of the folder.
    if (table.name.find('/') != std::string::npos) throw std::invalid_argument("no table has such a name");
    Json file;
    file.Set("Type", table.name);
    file.Set("Dao", table.value);
    if (!engine::Files::Replace(SaveFolder() + table.name + TransactionSetting::Instance().daoFileExt, file.Write(true)))
      throw std::runtime_error("the save cannot be written");
  }
}

void Send(const std::string& receiver, const char* method, int32_t callbackId, const std::string& text) {
  // The number before the first colon tells the receiver which call is answered: the reply {} for
  // callback 7 travels as 7:{}.
  engine::World::Current().scene().SendText(receiver, method, std::to_string(callbackId) + ":" + text);
}

// The arguments are taken by value because the coroutine outlives the call that starts it;
// references would dangle after the first wait.
engine::Routine Fetch(std::string url, std::string receiver, int32_t callbackId) {
  const auto request = engine::WebRequest::Get(url);
  request->Send();
  while (!request->done()) co_yield engine::Wait::Frame();
  if (request->error().empty()) {
    const std::span<const uint8_t> body = request->data();
    Send(receiver, "NotifyOnSuccess", callbackId, {body.begin(), body.end()});
  } else {
    // Whatever made the request fail, the caller sees a 404, with the real cause only in the
    // message.
    Send(receiver, "NotifyOnError", callbackId,
         TalliskLibrary::ErrorReply(404, TalliskErrorId::RESOURCE_NOT_FOUND,
                                    "TalliskMockServer ServerApi Error!!ErrorDetail[" + request->error() + "] RequestUrl[" + url + "]"));
  }
}

Json Answer(std::string_view entry, const Json& parameters) {
  const auto& setting = TalliskMockSetting::Instance();
  Json reply, tables = Json::Object();
  if (entry == GET_VERSION) {
    reply.Set("AssetVersion", setting.debugAssetVersion);
    return reply;
  }
  if (entry == "TalliskPlayerDataLoadPlayerData") {
    for (const Json& name : parameters["names"].Items())
      tables.Set(name.AsText(), ReadTable(name.AsText(), TransactionSetting::Instance().playerDataFolder));
    reply.Set("player", std::move(tables));
  } else if (entry == "TalliskMasterGetMasters") {
    for (const Json& name : parameters["names"].Items()) {
      Json master;
      master.Set("data", ReadTable(name.AsText(), TransactionSetting::Instance().masterDataFolder));
      master.Set("label", "1");
      tables.Set(name.AsText(), std::move(master));
    }
    reply.Set("master", std::move(tables));
  } else {
    // Call sends only four entries here, so what is left is SavePlayerData. Each table in
    // playerData replaces its whole file.
    SaveTables(parameters["playerData"].AsText());
  }
  reply.Set("created_at", 0);
  reply.Set("updated_at", 0);
  reply.Set("data_status", 1);
  if (!setting.debugMasterVersion.empty()) reply.Set("TALLISK_CURRENT_MASTER_REVISION", setting.debugMasterVersion);
  if (!setting.debugAssetVersion.empty()) reply.Set("TALLISK_CURRENT_ASSET_REVISION", setting.debugAssetVersion);
  return reply;
}

}  // namespace

std::span<const engine::Field> TalliskMockSetting::Fields() {
  using T = TalliskMockSetting;
  static const engine::Field FIELDS[] = {FIELD(T, latency), FIELD(T, failRate), FIELD(T, debugMasterVersion),
                                         FIELD(T, debugAssetVersion)};
  return FIELDS;
}

void MockServer::SetCallbackReceiverName(std::string name) {
  f_receiver = name;
  f_backend->SetCallbackReceiverName(std::move(name));
}

int32_t MockServer::Call(std::string_view entry, int32_t callbackId, const std::string& json) {
  const bool known = entry == "TalliskPlayerDataLoadPlayerData" || entry == "TalliskPlayerDataSavePlayerData" ||
                     entry == "TalliskMasterGetMasters" || entry == GET_VERSION;
  if (entry == SERVER_API) {
    CoroutineExecuter::Instance().Post(Fetch(Json::Parse(json).value_or(Json())["url"].AsText(), f_receiver, callbackId), {}, {});
    return 0;
  }
  // While CallAndSave sends its reduced call, the same entry comes in again; f_passing lets it
  // through to the backend instead of splitting it once more.
  if (f_passing || (!known && !entry.ends_with("AndSave"))) return f_backend->Call(entry, callbackId, json);
  if (!known) return CallAndSave(entry, callbackId, json), 0;
  const auto answer = [entry, callbackId, json, receiver = f_receiver] {
    std::string method = "NotifyOnError", text;
    // The draw is out of ten thousand: at a failRate of 0.25, 2499 fails and 2500 goes on to the
    // answer, while a rate of 0 fails nothing.
    if (static_cast<float>(Orvane::Services::random().NextInt(9999, 0)) < TalliskMockSetting::Instance().failRate * 10000) {
      text = ErrorReply(TalliskError::UNREADABLE_REPLY, TalliskErrorId::NETWORK_ERROR);
    } else {
      text = Answer(entry, Json::Parse(json).value_or(Json())).Write();
      method = "NotifyOnSuccess";
    }
    Send(receiver, method.c_str(), callbackId, text);
  };
  CoroutineExecuter::Instance().Schedule(answer, engine::TimeSpan::FromSeconds(TalliskMockSetting::Instance().latency), {}, {});
  return 0;
}

void MockServer::CallAndSave(std::string_view entry, int32_t callbackId, const std::string& json) {
  Json parameters = Json::Parse(json).value_or(Json());
  // Operations name their tables differently: those of the message queue say playerSaveData, the
  // others playerData.
  const char* key = parameters["playerData"].IsNull() ? "playerSaveData" : "playerData";
  const std::string tables = parameters[key].AsText();
  // The backend gets no names and an empty object, so it does its own part of the step and is
  // given no table to save.
  parameters.Set("names", Json::List());
  parameters.Set(key, "{}");
  const auto answer = [callbackId, receiver = f_receiver](const char* method, const std::string& text) {
    Send(receiver, method, callbackId, text);
  };
  f_passing = true;
  TalliskCall{entry, parameters.Write()}.Send(
      [=](const std::string& reply) {
        // Saved before the answer goes out, so that whoever loads on success finds the new tables.
        // On an error nothing is written.
        SaveTables(tables);
        answer("NotifyOnSuccess", reply);
      },
      [=](const TalliskError& error) {
        Json failure;
        failure.Set("responseCode", error.ResponseCode);
        failure.Set("responseBodyJSON", error.ResponseBodyJSON);
        answer("NotifyOnError", failure.Write());
      });
  f_passing = false;
}

TalliskCall MockServer::GetVersion() { return {GET_VERSION, "{}"}; }

TalliskCall MockServer::ServerApi(const std::string& url) {
  Json parameters;
  parameters.Set("url", url);
  return {SERVER_API, parameters.Write()};
}

void MockServer::ClearSavedPlayerData() { engine::Files::DeleteFolder(SaveFolder()); }

}  // namespace KvSystem
