#include "match/gimmicks/Gimmick.h"

#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/core/GridLottery.h"
#include "match/gimmicks/ItemGimmick.h"

#include <algorithm>

namespace Orvane {

namespace {

/// Null for kinds that no match has yet.
engine::Own<GimmickObject> Make(const GimmickInfo& info) {
  switch (info.type) {
    case Define::GimmickType::Item:
    case Define::GimmickType::FixedItem: return MakeTask<ItemGimmick>(info);
    default: return nullptr;
  }
}

}  // namespace

GimmickObject* Gimmick::Entry(int32_t gimmickID, int32_t gridNo) {
  const GimmickInfo* info = Data::GetGimmickInfo(gimmickID);
  const auto place = std::ranges::find(f_gimmickObjects, nullptr, &engine::Ref<GimmickObject>::get);
  if (info == nullptr || place == f_gimmickObjects.end()) return nullptr;
  GimmickObject* object = AddTask(Make(*info));
  if (object == nullptr) return nullptr;
  *place = object;
  object->JoinMatch(static_cast<ObjectNo>(FIRST_GIMMICK_NO + (place - f_gimmickObjects.begin())));
  object->state().gridNo = gridNo;
  object->SetPosition(Grid::ToPosition(gridNo));
  object->SetData(gimmickID);
  return object;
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
