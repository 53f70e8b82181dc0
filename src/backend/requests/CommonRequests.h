#pragma once

#include "backend/requests/ServerConnector.h"

namespace Orvane::Network::Connector {

/// Learns whether the backend has newer data. What it told within the last hour will do.
class RevisionCheck final : public ServerConnector {
 public:
  RevisionCheck() : ServerConnector("RevisionCheck", ApiType::RevisionCheck) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
};

/// Sets the game's clock by the backend's.
class ServerDateTimeGet final : public ServerConnector {
 public:
  ServerDateTimeGet() : ServerConnector("ServerDateTimeGet", ApiType::ServerDateTimeGet, RevisionCheckType::None) {}
  static ErrorInfo::Table CustomErrorInfos();

  /// When the player last came back from a long absence, 0 for never.
  int64_t returnDate = 0;

 private:
  void OnStartConnect() override;
};

/// The number of the library that speaks to the backend.
class SDKVersionNumberGet final : public ServerConnector {
 public:
  SDKVersionNumberGet() : ServerConnector("SDKVersionNumberGet", ApiType::None, RevisionCheckType::None) {}

  std::string sdkVersionNumber;

 private:
  void OnStartConnect() override;
};

/// Makes the backend forget this device: its next start begins as somebody new, or with an account.
class UserDataClear final : public ServerConnector {
 public:
  UserDataClear() : ServerConnector("UserDataClear", ApiType::UserDataClear, RevisionCheckType::None) {}

 private:
  void OnStartConnect() override;
};

/// The address of a page for the web view, with the player's ticket to it.
class URLGet : public ServerConnector {
 public:
  enum class Page { Template, Information };
  URLGet(Page page, std::string pageName, std::string_view name = "URLGet");
  static ErrorInfo::Table CustomErrorInfos();

  std::string URL;

 private:
  void OnStartConnect() override;
  /// The address is known.
  virtual void OnFound() { SetSuccess(); }

  const Page f_page;
  const std::string f_pageName;
};

/// What can be downloaded, and of which revision it is.
class AssetListGet final : public ServerConnector {
 public:
  enum class Mode {
    ComparisionOnly,  ///< fails when the list has changed: the game must start again
    DifferenceListGet,
  };
  struct File {
    std::string file, hashValue;
    int64_t lastUpdatedAt = 0;
  };

  explicit AssetListGet(Mode mode, bool asyncConnected = false);
  static ErrorInfo::Table CustomErrorInfos();

  std::string baseURL, assetVersion, masterVersion;
  int64_t serverTimeStamp = 0;
  std::vector<File> assetInfoList;

 private:
  void OnStartConnect() override;
  void OnListed(const engine::Json& reply);

  const Mode f_mode;
};

/// Lets the backend send notifications to this device, or no longer.
class PushNotificationSetting final : public ServerConnector {
 public:
  enum class Type { Accept, Block };
  explicit PushNotificationSetting(Type type)
      : ServerConnector("PushNotificationSetting", ApiType::PushNotificationSetting, RevisionCheckType::None), f_type(type) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;

  const Type f_type;
};

/// Tells the game whether notifications are on.
class PushNotificationStatusGet final : public ServerConnector {
 public:
  explicit PushNotificationStatusGet(bool asyncConnected_ = false)
      : ServerConnector("PushNotificationStatusGet", ApiType::PushNotificationStatusGet, RevisionCheckType::None) {
    asyncConnected = asyncConnected_;
  }
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
};

}  // namespace Orvane::Network::Connector
