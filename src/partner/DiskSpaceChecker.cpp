/*
 * Tells whether a number of bytes still fits on the disk, from an estimate kept in megabytes. The
 * estimate is measured when needed, lowered by the bytes reported as used and measured afresh by
 * Reset().
 */
#include "partner/DiskSpaceChecker.h"

#include "engine/Device.h"
#include "engine/Files.h"

namespace KvSystem::DiskSpaceChecker {

namespace {
constexpr double BYTES_PER_MB = 1024.0 * 1024.0;
}

float DiskSpaceChecker::GetFreeDiskSpace(const std::string& path) { return GetFreeDiskSpace(path, engine::Device::Current()); }

float DiskSpaceChecker::GetFreeDiskSpace(const std::string& path, const engine::Device& device) {
  // The folder of a first download is yet to be made.
  std::string existing = path;
  // Climbs to the nearest folder that exists: "/data/a/b" may end at "/data". When no parent is
  // left the text becomes empty, and the root is asked.
  while (!existing.empty() && !engine::Files::ExistsFolder(existing))
    existing.resize(existing.rfind('/') + 1 ? existing.rfind('/') : 0);
  return device.FreeStorage(existing.empty() ? "/" : existing);
}

DiskFullChecker::DiskFullChecker(std::string path, float marginRate, bool autoRefresh)
    : AutoRefresh(autoRefresh), f_path(std::move(path)), f_marginRate(marginRate), f_device(engine::Device::Current()) {}

// Needs f_lock held by the caller. A value below zero counts as not measured; without AutoRefresh
// it is answered as it stands.
double DiskFullChecker::Estimate() {
  if (f_freeDiskSpaceSizeAsMb < 0 && AutoRefresh) f_freeDiskSpaceSizeAsMb = Measure();
  return f_freeDiskSpaceSizeAsMb;
}

double DiskFullChecker::FreeDiskSpaceSizeAsMb() {
  std::lock_guard lock(f_lock);
  return Estimate();
}

void DiskFullChecker::Reset() {
  std::lock_guard lock(f_lock);
  f_freeDiskSpaceSizeAsMb = Measure();
}

void DiskFullChecker::DecrementFreeDiskSpaceSizeAsByte(int64_t decreaseSize) {
  std::lock_guard lock(f_lock);
  f_freeDiskSpaceSizeAsMb = Estimate() - static_cast<double>(decreaseSize) / BYTES_PER_MB;
}

bool DiskFullChecker::IsDiskFullFor(uint64_t length) {
  std::lock_guard lock(f_lock);
  // With a margin rate of 1.5, 100 MB need 150 MB free; exactly that much is enough.
  const double needed = static_cast<double>(length) / BYTES_PER_MB * f_marginRate;
  if (Estimate() >= needed) return false;
  // Room may have been made elsewhere.
  if (AutoRefresh) f_freeDiskSpaceSizeAsMb = Measure();
  return f_freeDiskSpaceSizeAsMb < needed;
}

}  // namespace KvSystem::DiskSpaceChecker
