#pragma once

#include "backend/requests/ServerConnector.h"

namespace Orvane::Network::Connector {

/// Keeps a name that other players see, if the filters of the game and of the backend let it pass.
class NameRegister : public ServerConnector {
 public:
  static ErrorInfo::Table CustomErrorInfos();

 protected:
  enum class Kind : int32_t { Player, Team, Search };

  NameRegister(std::string_view request, Kind kind, int32_t maxLength, std::string text)
      : ServerConnector(request, ApiType::NGWordCheck), f_text(std::move(text)), f_kind(kind), f_maxLength(maxLength) {}
  /// It has passed: writes it into the player's data.
  virtual void Store() = 0;

  const std::string f_text;

 private:
  enum Fault : int32_t { BannedWord, OnlySpaces, TooLong, FAULT_NUM };

  void OnStartConnect() override;
  void Save();
  void Refuse(Fault fault);
  void RefuseOrFail(Failure& failure);

  const Kind f_kind;
  const int32_t f_maxLength;
};

class ProfileRegister final : public NameRegister {
 public:
  ProfileRegister(std::string name, int32_t stickerID);

 private:
  void Store() override;

  const int32_t f_stickerID;
};

class TeamNameRegister final : public NameRegister {
 public:
  TeamNameRegister(std::string name, int32_t teamNo);

 private:
  void Store() override;

  const int32_t f_teamNo;
};

/// A name to search for is only looked at.
class FriendSearchNameCheck final : public NameRegister {
 public:
  explicit FriendSearchNameCheck(std::string searchName);

 private:
  void Store() override {}
};

}  // namespace Orvane::Network::Connector
