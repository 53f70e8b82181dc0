#pragma once

#include "backend/requests/ServerConnector.h"
#include "online/KeloParts.h"

namespace Orvane::Network::Connector {

/// A request to the relay.
class KeloConnector : public ServerConnector {
 public:
  using Server = KeloParts::Server;

 protected:
  KeloConnector(std::string_view name, ApiType apiType, RevisionCheckType revisionCheckType = RevisionCheckType::None)
      : ServerConnector(name, apiType, revisionCheckType) {}
  static KeloParts& Parts();
  static bool Is(const Failure& failure, KeloParts::ErrorCode code);
  /// For steps that only a silent relay can spoil.
  void SetSuccessUnlessTimeOut(Failure& failure);
};

/// Sees to it that the game is logged in: at a certain server, or else at any.
class KeloLogin final : public KeloConnector {
 public:
  explicit KeloLogin(Server server = {})
      : KeloConnector("KeloLogin", ApiType::KeloLogin), f_server(std::move(server)), f_manual(!f_server.address.empty()) {}

 private:
  void OnStartConnect() override;
  void Connect_PingCheck();
  void Connect_StageServerSearch();
  void Connect_StageSetverLogin();
  void Connect_Login();
  void UpdateLogin(bool serverConnecting);

  Server f_server;
  const bool f_manual;
};

class KeloLogout final : public KeloConnector {
 public:
  KeloLogout() : KeloConnector("KeloLogout", ApiType::KeloLogout) {}

 private:
  void OnStartConnect() override;
};

/// Logs in, leaves the stage that the game is in, and enters another.
class KeloStageEnter final : public KeloConnector {
 public:
  KeloStageEnter(std::string stageKey, bool stageAutoCreate, Server server = {})
      : KeloConnector("KeloStageEnter", ApiType::KeloStageEnter), f_stageKey(std::move(stageKey)),
        f_stageAutoCreate(stageAutoCreate), f_server(std::move(server)) {}

 private:
  void OnStartConnect() override;
  void Connect_StageEnter();

  const std::string f_stageKey;
  const bool f_stageAutoCreate;
  const Server f_server;
};

class KeloStageLeave final : public KeloConnector {
 public:
  KeloStageLeave() : KeloConnector("KeloStageLeave", ApiType::KeloStageLeave) {}

 private:
  void OnStartConnect() override;
};

/// Ends a match whose stage one of the two has left.
class KeloStageMemberCheck final : public KeloConnector {
 public:
  KeloStageMemberCheck() : KeloConnector("KeloStageMemberCheck", ApiType::KeloStageMemberCheck) {}

 private:
  void OnStartConnect() override;
  void OnListed(const Kelo::StageWithServerSet& stages);
};

/// Builds a lost connection up again, with the stage in which a friend is awaited.
class KeloReturnProcessing final : public KeloConnector {
 public:
  KeloReturnProcessing() : KeloConnector("KeloConnectCheck", ApiType::KeloReturnProcessing) {}

 private:
  void OnStartConnect() override;
};

}  // namespace Orvane::Network::Connector
