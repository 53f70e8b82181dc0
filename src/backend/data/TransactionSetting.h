#pragma once

#include "partner/Setting.h"

#include <string>

namespace KvSystem {

/// How the game talks to its backend. Main thread only.
struct TransactionSetting : Setting<TransactionSetting> {
  static constexpr const char* NAME = "TransactionSetting";
  static std::span<const engine::Field> Fields();

  /// Seconds after which an operation without an answer fails.
  float timeout = 15;
  /// Off: the tables lie in plain files below `folderName`.
  bool useTallisk = false;
  std::string folderName = "/Transaction/";
  std::string masterDataFolder = "MasterData/", playerDataFolder = "PlayerData/", daoFileExt = ".json";
  std::string playerDaoSchemaKey = "schemaVersion", playerDaoSchemaValue = "Initial Version";
};

}  // namespace KvSystem
