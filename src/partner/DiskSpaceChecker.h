#pragma once

#include <cstdint>
#include <mutex>
#include <string>

namespace KvSystem::DiskSpaceChecker {

/// Asks the device how much room is left. Megabytes are 2^20 bytes.
class DiskSpaceChecker {
 public:
  /// Of the storage that holds the path; negative when it cannot be told.
  static float GetFreeDiskSpace(const std::string& path);
};

/// An estimate of the free space of one folder, lowered by what is written there and measured again when asked.
class DiskFullChecker {
 public:
  /// `marginRate` multiplies a requested size before it is compared. With `autoRefresh` a missing or too small estimate
  /// is measured on demand.
  DiskFullChecker(std::string path, float marginRate, bool autoRefresh)
      : AutoRefresh(autoRefresh), f_path(std::move(path)), f_marginRate(marginRate) {}

  void Reset();
  void DecrementFreeDiskSpaceSizeAsByte(int64_t decreaseSize);
  bool IsDiskFullFor(uint64_t length);
  /// -1 before the first measurement.
  double FreeDiskSpaceSizeAsMb();

  bool AutoRefresh;

 private:
  double Estimate();

  const std::string f_path;
  const float f_marginRate;
  std::mutex f_lock;
  double f_freeDiskSpaceSizeAsMb = -1;
};

}  // namespace KvSystem::DiskSpaceChecker
