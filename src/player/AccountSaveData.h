#pragma once

#include "player/LocalSaveData.h"

#include <cstdint>
#include <string>

namespace Orvane {

struct UdkeyRecord {
  void Fields(SaveArchive& archive) { archive(udKey).Reserve(255); }

  std::string udKey;
};

/// The key by which the account service knows the device. It lies alone, so that it outlives the settings.
class UdkeySaveData final : public SealedRecord<UdkeyRecord> {
 public:
  UdkeySaveData()
      : SealedRecord({.fileName = "udkeysavedata",
                      .size = 512,
                      .blockSize = 64,
                      .swapCount = 128,
                      .number = 2,
                      .movedFromOldFolder = false}) {}
  bool Init() override {
    udKey.clear();
    return true;
  }
};

struct Q7iDRecord {
  void Fields(SaveArchive& archive) {
    archive(cooperation.udKey, cooperation.zqKey, cooperation.linkConfirmed, cooperation.keyChanged).Reserve(255);
  }

  LocalSettings::Cooperation cooperation;
};

/// A second copy of the account's keys, for the day on which the settings are lost.
class Q7iDSaveData final : public SealedRecord<Q7iDRecord> {
 public:
  Q7iDSaveData()
      : SealedRecord({.fileName = "otm1kap4mmc8lyb0",
                      .size = 512,
                      .blockSize = 64,
                      .swapCount = 128,
                      .number = 5,
                      .movedFromOldFolder = false}) {}
  bool Init() override {
    cooperation = {};
    return true;
  }
};

/// Whoever changes the keys in the settings saves them here, so that no older copy comes back.
void SaveAccountKeys();
/// False when the settings begin anew. The account's keys outlive any lost file: they lie in three.
bool LoadSettings();

/// From now on the saves on this device are of that player. Of the one before him only what he has set for the device stays.
void TakeSavesOver(int32_t playerID);
/// Somebody else plays here from now on. The account's keys stay.
void ForgetPlayer();

struct LoginTimeRecord {
  void Fields(SaveArchive& archive) { archive(saveVersion, loginTime, lastUpdateTime).Reserve(92); }

  int32_t saveVersion = 0;
  /// Seconds played today.
  int32_t loginTime = 0;
  /// Unix time of the last count.
  int64_t lastUpdateTime = 0;
};

class LoginTimeSaveData final : public SealedRecord<LoginTimeRecord> {
 public:
  static constexpr int32_t SAVE_DATA_VERSION = 1;

  LoginTimeSaveData()
      : SealedRecord({.fileName = "xtalabkyypbt7csz", .size = 128, .blockSize = 32, .swapCount = 16, .number = 3}) {}
  bool Init() override {
    static_cast<LoginTimeRecord&>(*this) = {};
    return true;
  }

 protected:
  void Write(SaveArchive& archive) override {
    saveVersion = SAVE_DATA_VERSION;
    SealedRecord::Write(archive);
  }
  bool ConvertData() override { return saveVersion < SAVE_DATA_VERSION; }
};

}  // namespace Orvane
