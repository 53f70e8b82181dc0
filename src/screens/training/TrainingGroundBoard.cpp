/*
 * Supplies what the common stage board needs to know about a training ground. It names the
 * layouts, makes a square out of a stage, and tells which one is selected. The lines between
 * squares take their colour from the kind of training and their pace from the square they lead to.
 */
#include "screens/training/TrainingGroundBoard.h"

#include "framework/WorkArea.h"
#include "masterdata/Stages.h"
#include "rules/Choices.h"
#include "screens/map/StageSquareEffects.h"
#include "screens/training/MapBoardStageTrainingGround.h"

namespace Orvane {

using Define::StageType;

std::vector<std::string_view> TrainingGroundBoard::GetLayoutNames() const {
  std::vector<std::string_view> names(std::begin(MapBoardStageTrainingGround::PrefabNames),
                                      std::end(MapBoardStageTrainingGround::PrefabNames));
  names.insert(names.end(), {MapBoardLine::PREFAB_NAME_TRAINING_GROUND, OpenItemEffect::FILE_NAME});
  return names;
}

engine::Own<MapBoardStageBase> TrainingGroundBoard::CreateSquare(const StageInfo& stage) const {
  return engine::Own<MapBoardStageBase>(MakeTask<MapBoardStageTrainingGround>(stage));
}

/// The dots have the colour of what is trained. A box lies at the end of such a way.
MapBoardLine::Type TrainingGroundBoard::GetLineType(const StageInfo& from, const StageInfo& to) const {
  // The target decides the colour, unless it is an item: the way from a physical stage to a box
  // stays physical. Types without a case of their own, such as an item behind an item, get the
  // colour of offence.
  switch (to.type == StageType::Item ? from.type : to.type) {
    case StageType::TrainingGroundDefense: return MapBoardLine::Type::TrainingGround_defence;
    case StageType::TrainingGroundPhysical: return MapBoardLine::Type::TrainingGround_physical;
    case StageType::TrainingGroundSpecialMove: return MapBoardLine::Type::TrainingGround_specialMove;
    default: return MapBoardLine::Type::TrainingGround_offence;
  }
}

MapBoardLine::WaitTime TrainingGroundBoard::GetLineWaitTime(const MapBoardStageBase& target) const {
  // The downcast holds because CreateSquare makes no other kind of square for this board.
  const bool known = static_cast<const MapBoardStageTrainingGround&>(target).ReleasedStage();
  return known ? MapBoardLine::WaitTime::Fast : MapBoardLine::WaitTime::Normal;
}

int32_t TrainingGroundBoard::selectedStageID() const { return Choices().selectedTrainingGroundStageID; }

}  // namespace Orvane
