#pragma once

#include <cstdint>
#include <mutex>
#include <string>

namespace engine {
class Device;
}

namespace KvSystem::DiskSpaceChecker {

/// Asks the device how much room is left. Megabytes are 2^20 bytes.
class DiskSpaceChecker {
 public:
  /// What the path's storage has left; negative when it cannot be told. Main thread only, unless the device is given.
  static float GetFreeDiskSpace(const std::string& path);
  static float GetFreeDiskSpace(const std::string& path, const engine::Device& device);
};

/// An estimate of the free space of one folder, lowered by what is written there and measured again when asked. Made on the
/// main thread, used from any.
class DiskFullChecker {
 public:
  /// `marginRate` multiplies a requested size before it is compared. With `autoRefresh` a missing or too small estimate
  /// is measured on demand.
  DiskFullChecker(std::string path, float marginRate, bool autoRefresh);

  void Reset();
  void DecrementFreeDiskSpaceSizeAsByte(int64_t decreaseSize);
  bool IsDiskFullFor(uint64_t length);
  /// -1 before the first measurement.
  double FreeDiskSpaceSizeAsMb();

  bool AutoRefresh;

 private:
  double Estimate();
  double Measure() const { return DiskSpaceChecker::GetFreeDiskSpace(f_path, f_device); }

  const std::string f_path;
  const float f_marginRate;
  const engine::Device& f_device;
  std::mutex f_lock;
  double f_freeDiskSpaceSizeAsMb = -1;
};

}  // namespace KvSystem::DiskSpaceChecker
