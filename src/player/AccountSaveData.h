#pragma once

#include "player/SealedSaveData.h"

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
      : SealedRecord({.fileName = "udkeysavedata", .size = 512, .blockSize = 64, .swapCount = 128, .number = 2, .movedFromOldFolder = false}) {}
  bool Init() override {
    udKey.clear();
    return true;
  }
};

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
