#pragma once

#include "backend/requests/ServerConnector.h"
#include "engine/OrderedMap.h"

#include <functional>
#include <string>
#include <vector>

namespace Orvane {

/// One of the games that belong to an account.
struct Q7iDPlayerInfo {
  int32_t playerID = 0;
  std::string playerName;
  /// Unix seconds.
  int64_t loginDate = 0;
  std::string udkey, zqkey;
  /// The player has chosen a name.
  bool playerNameInisialized = false;
};

}  // namespace Orvane

namespace Orvane::Network {

/// What the account service has told of this device. It knows each device by a key, and each game on it by another.
class Q7iDConnector {
 public:
  enum ErrorCode : int32_t {
    ServerError = 2, SystemError = 3, LoginFailure = 10, MigrationAlready = 302, NotFoundServer = 404, InternalServerError = 500,
    BadGateway = 502, ServiceUnavailable = 503, Maintenance = 507, ConnectFailure = 1000, ReturnParamShortage = 1001,
    JsonParse = 1002, MissingParam = 1003, DatebaseError = 1005, Other = 1999, MissingRequiredParameters = 2003,
    SpecifyEitherUDKeyOrZqKey = 2004, AuthenticationFailed = 3001, SignExpired = 3002, TooManyZqKey = 3008,
    ApiServerError = 4006, UnknownAPKey = 4007, SignatureKeyNotFound = 4008, SignatureKeyIsNotSet = 4009,
  };
  /// What the service can be asked for.
  enum class Q7iDApi : int32_t {
    Login, AutoLinkDevice, ZqKeyAdded, ZqKeyRemoved, StatusUpdate, CloudSaveUpload, CloudSaveDownload, UDKeySelect, Num
  };
  struct KeyInfo {
    std::string udKey;
    std::vector<std::string> zqKeys;
  };

  static Q7iDConnector& Current();

  void UpdateKeys(const engine::Json& reply);
  /// Called for a request whose failure has been told: the service may have to be left alone.
  void NoteEnd(bool success, ErrorType errorType) { offline |= !success && errorType == ErrorType::Update; }
  /// Over all devices of the account.
  int32_t CountNumOfZqKeys() const;
  const KeyInfo* FindKeyInfoByZqKey(std::string_view zqKey) const;

  /// The device belongs to an account.
  bool linked = false;
  /// The service did not answer, and is left alone until the next title.
  bool offline = false;
  std::string currentUDKey, currentZqKey;
  std::vector<KeyInfo> keyInfoList;
  /// For trials: what is asked for fails like this, and the service hears nothing of it.
  engine::OrderedMap<Q7iDApi, ErrorCode> testErrorCodes;
};

namespace Connector {

/// To the account service, whose failures have numbers of their own.
class Q7iDRequest : public ServerConnector {
 public:
  /// First the errors of the requests that link the device, then those of the ones that only ask.
  static ErrorInfo::Table CreateCustomErrorInfos();
  static ErrorInfo::Table UpdateCustomErrorInfos();

 protected:
  Q7iDRequest(std::string_view name, ApiType apiType) : ServerConnector(name, apiType, RevisionCheckType::None) {}
  using Succeeded = std::function<void(const engine::Json&)>;
  using Failed = std::function<void(Failure&)>;
  /// The keys in the answer are known before `succeeded` gets it. Without `failed` the request ends with a failure.
  void Ask(Q7iDConnector::Q7iDApi api, engine::Json parameters, Succeeded succeeded, Failed failed = {});
  /// One of those failures, for the first time: with a new login the request may try again.
  bool HasLoginExpired(const Failure& failure, std::initializer_list<Q7iDConnector::ErrorCode> codes);

 private:
  bool f_expired = false;
};

/// Logs the device in. Each game gets a key here, also that of a player without an account.
class Q7iDReadyUp final : public Q7iDRequest {
 public:
  Q7iDReadyUp();

 private:
  void OnStartConnect() override;
  void OnLogin(const engine::Json& reply);
};

/// The rank of the account. `statusUpdateChacked`: a new one is saved with the player, who has to be loaded.
class Q7iDStatusUpdate final : public Q7iDRequest {
 public:
  explicit Q7iDStatusUpdate(bool statusUpdateChacked)
      : Q7iDRequest("Q7iDStatusUpdate", ApiType::Q7iDUpdate), f_statusUpdateChacked(statusUpdateChacked) {}

 private:
  void OnStartConnect() override;
  void OnStatus(const engine::Json& reply);

  const bool f_statusUpdateChacked;
};

/// Signs in, or up, and links the device to that account.
class Q7iDAutoLinkDevice final : public Q7iDRequest {
 public:
  Q7iDAutoLinkDevice(std::string name, std::string password, bool signUp)
      : Q7iDRequest("Q7iDAutoLinkDevice", ApiType::Q7iDCreate), f_name(std::move(name)), f_password(std::move(password)),
        f_signUp(signUp) {}

  /// What the player has to mend: "WRONG", "TAKEN" or "SHORT". Empty once the device is linked.
  std::string refusal;

 private:
  void OnStartConnect() override;

  const std::string f_name, f_password;
  const bool f_signUp;
};

/// The account goes on with the game of that device, and gives up the others.
class Q7iDUDKeySelect final : public Q7iDRequest {
 public:
  explicit Q7iDUDKeySelect(std::string udKey) : Q7iDRequest("Q7iDUDKeySelect", ApiType::Q7iDCreate), f_udKey(std::move(udKey)) {}

 private:
  void OnStartConnect() override;

  const std::string f_udKey;
};

/// Learns the account's keys anew.
class Q7iDZqKeyGet final : public Q7iDRequest {
 public:
  Q7iDZqKeyGet() : Q7iDRequest("Q7iDZqKeyGet", ApiType::Q7iDUpdate) {}

 private:
  void OnStartConnect() override;
};

/// The account forgets one of its games.
class Q7iDZqKeyRemove final : public Q7iDRequest {
 public:
  explicit Q7iDZqKeyRemove(std::string zqKey) : Q7iDRequest("Q7iDZqKeyRemove", ApiType::Q7iDCreate), f_zqKey(std::move(zqKey)) {}

 private:
  void OnStartConnect() override;

  const std::string f_zqKey;
};

/// A text that the account keeps for a game, whatever device it is played on. To upload an empty one deletes it.
class Q7iDCloudSave final : public Q7iDRequest {
 public:
  enum class Mode { Upload, Download };
  Q7iDCloudSave(Mode mode, std::string zqKey, std::string data = {})
      : Q7iDRequest("Q7iDCloudSave", ApiType::Q7iDUpdate), saveData(std::move(data)), f_mode(mode), f_zqKey(std::move(zqKey)) {}

  std::string saveData;
  /// Unix seconds of the last upload; 0 when there was none.
  int64_t lastModified = 0;

 private:
  void OnStartConnect() override;

  const Mode f_mode;
  const std::string f_zqKey;
};

// The same keys at the game's backend

/// Tells it by which keys this player can be found again.
class VintPlayerKeyLink final : public ServerConnector {
 public:
  VintPlayerKeyLink(std::string udkey, std::string zqkey)
      : ServerConnector("VintPlayerKeyLink", ApiType::VintPlayerKeyLink), f_udkey(std::move(udkey)), f_zqkey(std::move(zqkey)) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;

  const std::string f_udkey, f_zqkey;
};

/// This device plays that player from now on. The player's other devices stay.
class VintPlayerKeyCreate final : public ServerConnector {
 public:
  VintPlayerKeyCreate(std::string udkey, std::string zqkey)
      : ServerConnector("VintPlayerKeyCreate", ApiType::VintPlayerKeyCreate), f_udkey(std::move(udkey)),
        f_zqkey(std::move(zqkey)) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
  void TakePlayer();

  const std::string f_udkey, f_zqkey;
};

/// The players of all devices of the account.
class VintPlayerSearch final : public Q7iDRequest {
 public:
  VintPlayerSearch() : Q7iDRequest("VintPlayerSearch", ApiType::VintPlayerSearch) {}
  static ErrorInfo::Table CustomErrorInfos();

  std::vector<Q7iDPlayerInfo> playerInfoList;

 private:
  void OnStartConnect() override;
  void Search(size_t device);
  void OnFound(const engine::Json& reply, size_t device);

  std::vector<std::string> f_udkeys;
};

}  // namespace Connector
}  // namespace Orvane::Network
