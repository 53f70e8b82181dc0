/*
 * Adapts the common stage board to training grounds through private overrides, which are reached
 * by way of StageBoard; the class keeps no state of its own and hands its area and callback on to
 * the base.
 */
#pragma once

#include "screens/map/StageBoard.h"

namespace Orvane {

/// The board of a training ground.
class TrainingGroundBoard final : public StageBoard {
 public:
  TrainingGroundBoard(AreaInfo& areaInfo, CallbackCreatedBoard callback) : StageBoard(areaInfo, std::move(callback)) {}

 private:
  std::vector<std::string_view> GetLayoutNames() const override;
  engine::Own<MapBoardStageBase> CreateSquare(const StageInfo& stage) const override;
  MapBoardLine::Type GetLineType(const StageInfo& from, const StageInfo& to) const override;
  MapBoardLine::WaitTime GetLineWaitTime(const MapBoardStageBase& target) const override;
  int32_t selectedStageID() const override;
};

}  // namespace Orvane
