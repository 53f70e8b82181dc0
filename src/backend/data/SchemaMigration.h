#pragma once

#include "engine/Json.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace KvSystem {

/// One step of a stored dictionary to a newer form.
class ISchemaMigrater {
 public:
  virtual ~ISchemaMigrater() = default;
  virtual std::string SchemaName() const = 0;
  /// The version that it makes.
  virtual int32_t TargetVersion() const = 0;
  virtual engine::Json Up(engine::Json dict) const = 0;
};

/// Takes a stored dictionary through all steps that it lacks, each once, lowest first.
class SchemaMigrationRunner {
 public:
  SchemaMigrationRunner(int32_t latestVersion, std::vector<std::shared_ptr<const ISchemaMigrater>> migraters)
      : f_migraters(std::move(migraters)), f_latestVersion(latestVersion) {
    std::ranges::stable_sort(f_migraters, {}, [](const auto& each) { return each->TargetVersion(); });
  }

  engine::Json Up(std::string_view schemaName, int32_t savedVersion, engine::Json dict) {
    for (const auto& each : f_migraters) {
      if (each->SchemaName() != schemaName || each->TargetVersion() <= savedVersion || each->TargetVersion() > f_latestVersion)
        continue;
      dict = each->Up(std::move(dict));
      f_isMigrated = true;
    }
    return dict;
  }
  /// Whether there was anything to do so far.
  bool IsMigrated() const { return f_isMigrated; }

 private:
  std::vector<std::shared_ptr<const ISchemaMigrater>> f_migraters;
  const int32_t f_latestVersion;
  bool f_isMigrated = false;
};

}  // namespace KvSystem
