/*
 * Gives the engine a table of the backend's settings, built on the first call; a new setting has
 * to be added here to appear in it.
 */
#include "backend/data/TransactionSetting.h"

namespace KvSystem {

std::span<const engine::Field> TransactionSetting::Fields() {
  using T = TransactionSetting;
  static const engine::Field FIELDS[] = {
      FIELD(T, timeout),          FIELD(T, useTallisk), FIELD(T, folderName),         FIELD(T, masterDataFolder),
      FIELD(T, playerDataFolder), FIELD(T, daoFileExt), FIELD(T, playerDaoSchemaKey), FIELD(T, playerDaoSchemaValue),
  };
  return FIELDS;
}

}  // namespace KvSystem
