#pragma once

#include "framework/Task.h"

#include <string>
#include <vector>

namespace Orvane {

/// Loads the small files that say where figures and gimmicks stand, and hands them to the master data.
class PositionInfoData final : public Task {
 public:
  static constexpr int32_t PHASE_IDLE = 0;
  static constexpr int32_t PHASE_LOAD = 1;

  /// Not while a load runs.
  void AddData(std::string dataPath) { dataList.push_back(std::move(dataPath)); }
  /// What was added, and what the master data has asked for.
  void Load();
  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  void OnUpdate() override;

 private:
  std::vector<std::string> dataList;
};

}  // namespace Orvane
