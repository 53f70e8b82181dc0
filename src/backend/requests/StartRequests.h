#pragma once

#include "backend/requests/ServerConnector.h"

namespace Orvane::Network::Connector {

/// The first requests of every start: whether the backend serves, who the player is, and what is new.
class NetworkReadyUp final : public ServerConnector {
 public:
  enum class Mode {
    CreateInstance,    ///< connects; a device without a player gets one
    MaintenanceCheck,  ///< before the game begins
    InitSetting,       ///< loads what the title needs; a new player gets everything to begin with
  };

  explicit NetworkReadyUp(Mode mode);
  static ErrorInfo::Table CustomErrorInfos();

  /// After `InitSetting`: the player has chosen a name.
  bool nameInitialized = false;
  /// After `CreateInstance`: what the player owns was damaged, and is as it was a while ago.
  bool playerRestored = false;

 private:
  void OnStartConnect() override;
  void CreateInstance();
  void GetPlayerStatus();
  void OnPlayerStatus(const engine::Json& reply);
  void CreatePlayer();
  void ActivateDevice();
  void CheckMaintenance();
  void OnServing();
  void OnMaintenance(const Failure& failure);
  void GetAssetBaseURL();
  void LoadMasterData();
  void OnLoaded();
  void InitPlayer();
  void Save();
  void Finish();
  /// Maintenance and devices that have slept are answered here, the rest by the table.
  void OnError(Failure& failure);

  const Mode f_mode;
};

/// The backend's own small tables.
class MasterDataGet final : public ServerConnector {
 public:
  MasterDataGet() : ServerConnector("MasterData", ApiType::MasterData, RevisionCheckType::None) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
  void LoadParams();
  void Finish();
};

/// What comes between the title and home, in two halves: while the game loads, and once the player's data is there.
class CommonReadyUp final : public ServerConnector {
 public:
  enum class Mode { ParallelProcessing, SequentialProcessing };

  /// Before the lessons are over most of the game is not there yet.
  CommonReadyUp(Mode mode, bool tutorialFinished)
      : ServerConnector("CommonReadyUp", ApiType::CommonReadyUp), f_mode(mode), f_tutorialFinished(tutorialFinished) {}
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;
  void AcceptNotifications();
  void Save();
  void RaiseFriendLimit();
  void GetInformations();
  void LoadCorrection();
  void Correct();
  void GetBalances();
  void CountNotifications();
  void GetRankings();
  void Finish();

  const Mode f_mode;
  const bool f_tutorialFinished;
};

}  // namespace Orvane::Network::Connector
