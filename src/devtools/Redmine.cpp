#include "devtools/Redmine.h"

#include "engine/Device.h"
#include "engine/Encoding.h"
#include "framework/HttpConnector.h"
#include "framework/Input.h"
#include "framework/JsonHelper.h"
#include "framework/SwKeyboard.h"
#include "player/SealedSaveData.h"

namespace Orvane {

namespace {

constexpr int32_t INPUT_MAX = 32;

struct APIKeyRecord {
  void Fields(SaveArchive& archive) { archive(APIKey).Reserve(64); }

  std::string APIKey;
};

class APIKeySaveData final : public SealedRecord<APIKeyRecord> {
 public:
  APIKeySaveData() : SealedRecord({.fileName = "redmine.txt", .size = 512, .blockSize = 64, .swapCount = 128, .number = 6, .movedFromOldFolder = false}) {}
  bool Init() override {
    APIKey.clear();
    return true;
  }
};

// As the tracker writes and reads them

struct User {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(User, api_key)};
    return FIELDS;
  }
  std::string api_key;
};
struct UserInfo {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(UserInfo, user)};
    return FIELDS;
  }
  User user;
};
struct Issue {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(Issue, project_id), FIELD(Issue, subject), FIELD(Issue, description),
                                           FIELD(Issue, tracker_id)};
    return FIELDS;
  }
  int32_t project_id = -1;
  std::string subject, description;
  int32_t tracker_id = 1;
};
struct IssueTicket {
  static std::span<const engine::Field> Fields() {
    static const engine::Field FIELDS[] = {FIELD(IssueTicket, issue)};
    return FIELDS;
  }
  Issue issue;
};

}  // namespace

std::span<const engine::Field> RedmineSetting::Fields() {
  static const engine::Field FIELDS[] = {FIELD(RedmineSetting, url), FIELD(RedmineSetting, projectID)};
  return FIELDS;
}

void Redmine::OnAwake() {
  SetName("Redmine");
  SetPauseMask(PAUSE_MASK_SYSTEM);
  f_httpConnecter = AddTask(MakeTask<HttpConnector>());
  if (APIKeySaveData kept; kept.Load()) f_APIKey = kept.APIKey;
}

void Redmine::CreateTicket(std::string subject, std::string description) {
  if (IsConnecting() || (IsSuccess() && description == f_description)) return;
  f_subject = std::move(subject);
  f_description = std::move(description);
  f_status = f_APIKey.empty() ? Status::LoginInputOpen : Status::Connect;
}

void Redmine::OnUpdate() {
  switch (f_status) {
    case Status::LoginInputOpen:
      OpenKeyboard("ログインID", false);
      f_status = Status::LoginInput;
      break;
    case Status::LoginInput:
      if (TakeTyped(f_login)) f_status = Status::PassInputOpen;
      break;
    case Status::PassInputOpen:
      OpenKeyboard("パスワード", true);
      f_status = Status::PassInput;
      break;
    case Status::PassInput:
      if (TakeTyped(f_password)) f_status = Status::Connect;
      break;
    case Status::Connect:
      Connect();
      f_status = Status::Connecting;
      break;
    case Status::Connecting:
      if (!f_httpConnecter->IsConnecting()) OnConnected();
      break;
    default: break;
  }
}

void Redmine::OpenKeyboard(std::string_view text, bool hidden) {
  input()->swKeyboard->Open({}, INPUT_MAX);
  if (const auto& keyboard = engine::Device::Current().keyboard()) {
    keyboard->asked = std::string(text) + ": ";
    keyboard->masked = hidden;
  }
}

bool Redmine::TakeTyped(std::string& text) {
  if (input()->swKeyboard->IsOpen()) return false;
  text = input()->swKeyboard->GetText();
  return true;
}

/// Without a key it asks for that.
void Redmine::Connect() {
  const RedmineSetting& tracker = RedmineSetting::Instance();
  const auto bytesOf = [](const std::string& text) { return HttpConnector::Bytes(text.begin(), text.end()); };
  if (f_APIKey.empty())
    return f_httpConnecter->GET(tracker.url + "/users/current.json",
                                {{"Authorization", "Basic " + engine::ToBase64(bytesOf(std::exchange(f_login, {}) + ":" + std::exchange(f_password, {})))}});
  IssueTicket ticket{{.project_id = tracker.projectID, .subject = f_subject, .description = f_description}};
  f_httpConnecter->POST(tracker.url + "/issues.json", bytesOf(JsonHelper::ToJson(ticket)),
                        {{"Content-Type", "application/json"}, {"X-Redmine-API-Key", f_APIKey}});
}

void Redmine::OnConnected() {
  f_status = f_httpConnecter->IsSuccess() ? Status::Success : Status::Error;
  if (!f_APIKey.empty()) {
    // One that the tracker no longer takes.
    if (f_httpConnecter->GetResponseCode() == 401) KeepAPIKey({});
    return;
  }
  if (const auto info = engine::FromJson<UserInfo>(f_httpConnecter->GetDataToText()); f_status == Status::Success && info)
    KeepAPIKey(info->user.api_key);
  f_status = f_APIKey.empty() ? Status::Error : Status::Connect;
}

void Redmine::KeepAPIKey(std::string key) {
  f_APIKey = std::move(key);
  APIKeySaveData kept;
  kept.APIKey = f_APIKey;
  kept.Save(true);
}

}  // namespace Orvane
