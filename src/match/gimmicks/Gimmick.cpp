#include "match/gimmicks/Gimmick.h"

#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Positions.h"
#include "match/core/GridLottery.h"
#include "match/gimmicks/BoardGimmicks.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/gimmicks/PenguinGuards.h"

#include <algorithm>

namespace Orvane {

namespace {

/// Null for kinds that no match has yet.
engine::Own<GimmickObject> Make(const GimmickInfo& info) {
  switch (info.type) {
    case Define::GimmickType::Item:
    case Define::GimmickType::FixedItem: return MakeTask<ItemGimmick>(info);
    case Define::GimmickType::Bumper: return MakeTask<BumperGimmick>(info);
    case Define::GimmickType::Hole: return MakeTask<CornerHoleGimmick>(info);
    case Define::GimmickType::Guard: return MakeTask<GuardGimmick>(info);
    default: return nullptr;
  }
}

}  // namespace

GimmickObject* Gimmick::Entry(int32_t gimmickID, const engine::Vector3& position, const engine::Vector3& rotation) {
  const GimmickInfo* info = Data::GetGimmickInfo(gimmickID);
  const auto place = std::ranges::find(f_gimmickObjects, nullptr, &engine::Ref<GimmickObject>::get);
  if (info == nullptr || place == f_gimmickObjects.end()) return nullptr;
  GimmickObject* object = AddTask(Make(*info));
  if (object == nullptr) return nullptr;
  *place = object;
  object->JoinMatch(static_cast<ObjectNo>(FIRST_GIMMICK_NO + (place - f_gimmickObjects.begin())));
  object->SetPosition(position);
  object->SetRotation(rotation);
  object->SetData(gimmickID);
  return object;
}

GimmickObject* Gimmick::Entry(int32_t gimmickID, int32_t gridNo) {
  GimmickObject* object = Entry(gimmickID, Grid::ToPosition(gridNo));
  if (object != nullptr) object->state().gridNo = gridNo;
  return object;
}

void Gimmick::EnterLayout(int32_t layoutID) {
  StageGimmickPositionInfo* layout = Data::GetStageGimmickPositionInfo(layoutID);
  if (layout == nullptr) return;
  const auto toVector = [](int32_t x, int32_t y, int32_t z) {
    return engine::Vector3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z));
  };
  for (const GimmickPositionInfo& row : layout->GetGimmickPositionInfoList()) {
    Entry(row.ID, toVector(row.positionX, row.positionY, row.positionZ), toVector(row.rotationX, row.rotationY, row.rotationZ));
  }
}

void Gimmick::Show() {
  for (const auto& object : f_gimmickObjects)
    if (object != nullptr) object->Show();
}
void Gimmick::Hide() {
  for (const auto& object : f_gimmickObjects)
    if (object != nullptr) object->Hide();
}
void Gimmick::ChangeTurn() {
  for (const auto& object : f_gimmickObjects)
    if (object != nullptr) object->OnChangeTurn();
}
/// Some count their ticks while they are asked, so all are.
bool Gimmick::IsAllTurnChangeEnd() {
  return std::ranges::count_if(f_gimmickObjects, [](const auto& object) { return object != nullptr && !object->IsTurnChangeEnd(); }) == 0;
}

}  // namespace Orvane
