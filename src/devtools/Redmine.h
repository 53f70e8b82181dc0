#pragma once

#include "framework/Task.h"
#include "partner/Setting.h"

#include <cstdint>
#include <string>

namespace Orvane {

class HttpConnector;

/// The issue tracker of those who make the game. Without an address nothing is reported.
struct RedmineSetting : KvSystem::Setting<RedmineSetting> {
  static constexpr const char* NAME = "RedmineSetting";
  static std::span<const engine::Field> Fields();

  std::string url;
  int32_t projectID = -1;
};

/// Files a ticket at the issue tracker. Who has not done so yet on this device signs in first; of that only the tracker's own
/// key stays, sealed.
class Redmine final : public Task {
 public:
  enum class Status : int32_t { Idle, LoginInputOpen, LoginInput, PassInputOpen, PassInput, Connect, Connecting, Success, Error };

  static bool IsSetUp() { return !RedmineSetting::Instance().url.empty(); }

  /// One at a time, and nothing twice in a row.
  void CreateTicket(std::string subject, std::string description);
  bool IsConnecting() const { return f_status != Status::Idle && f_status < Status::Success; }
  bool IsSuccess() const { return f_status == Status::Success; }
  bool IsError() const { return f_status == Status::Error; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void OpenKeyboard(std::string_view text, bool hidden);
  /// False while somebody types.
  bool TakeTyped(std::string& text);
  void Connect();
  void OnConnected();
  void KeepAPIKey(std::string key);

  Status f_status = Status::Idle;
  std::string f_login, f_password, f_APIKey;
  std::string f_subject, f_description;
  engine::Ref<HttpConnector> f_httpConnecter;
};

}  // namespace Orvane
