/*
 * Keeps the places where the gimmicks of the pitch stand, and creates whatever enters them.
 * Layouts and restored matches both go through Entry, which finds a place, builds the object for
 * its type and ties it to the state slot of that place. An object that has gone gives way to the
 * next one. The remaining methods pass turn changes, showing and hiding on to the objects and
 * gather their answers.
 */
#include "match/gimmicks/Gimmick.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Positions.h"
#include "match/core/GridLottery.h"
#include "match/gimmicks/BoardGimmicks.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/gimmicks/PenguinGuards.h"
#include "match/play/Playing.h"

#include <algorithm>

namespace Orvane {

namespace {

engine::Own<GimmickObject> Make(const GimmickInfo& info) {
  // A type without a case gives null, and Entry then returns null too.
  switch (info.type) {
    case Define::GimmickType::Item:
    case Define::GimmickType::FixedItem: return MakeTask<ItemGimmick>(info);
    case Define::GimmickType::Point: return MakeTask<PointItemGimmick>(info);
    case Define::GimmickType::Bumper: return MakeTask<BumperGimmick>(info);
    case Define::GimmickType::Flipper: return MakeTask<FlipperGimmick>(info);
    case Define::GimmickType::Hole: return MakeTask<CornerHoleGimmick>(info);
    case Define::GimmickType::Guard: return MakeTask<GuardGimmick>(info);
    default: return nullptr;
  }
}

bool IsItem(Define::GimmickType type) {
  return type == Define::GimmickType::Item || type == Define::GimmickType::FixedItem || type == Define::GimmickType::Point;
}

}  // namespace

GimmickObject* Gimmick::Entry(int32_t gimmickID, const engine::Vector3& position, const engine::Vector3& rotation) {
  const GimmickInfo* info = Data::GetGimmickInfo(gimmickID);
  const auto place =
      std::ranges::find_if(f_gimmickObjects, [](const auto& object) { return object == nullptr || object->HasGone(); });
  if (info == nullptr || place == f_gimmickObjects.end()) return nullptr;
  // The old one may still be showing its end. LeaveMatch empties the state slot of its number, so
  // it has to happen before the newcomer takes that number; later it would wipe the new state.
  if (*place != nullptr) (*place)->LeaveMatch();
  GimmickObject* object = AddTask(Make(*info));
  if (object == nullptr) return nullptr;
  *place = object;
  // The number follows from the place: the fourth one gets FIRST_GIMMICK_NO + 3. Joining comes
  // before the lines that write to state(), which belongs to that number.
  object->JoinMatch(static_cast<ObjectNo>(FIRST_GIMMICK_NO + (place - f_gimmickObjects.begin())));
  object->SetPosition(position);
  object->SetRotation(rotation);
  // By it an interrupted match and the opponent's device find it again.
  object->state().gridNo = Grid::ToCell(position);
  object->SetData(gimmickID);
  return object;
}

GimmickObject* Gimmick::Entry(int32_t gimmickID, int32_t gridNo) {
  return Entry(gimmickID, Grid::ToPosition(gridNo));
}

void Gimmick::EnterLayout(int32_t layoutID) {
  StageGimmickPositionInfo* layout = Data::GetStageGimmickPositionInfo(layoutID);
  if (layout == nullptr) return;
  const auto toVector = [](int32_t x, int32_t y, int32_t z) {
    return engine::Vector3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z));
  };
  for (const GimmickPositionInfo& row : layout->GetGimmickPositionInfoList()) {
    const GimmickInfo* info = Data::GetGimmickInfo(row.ID);
    // Where an interrupted match goes on, what is left of these comes with it.
    if (info != nullptr && Playing().gameRestarted && IsItem(info->type)) continue;
    const engine::Vector3 position = toVector(row.positionX, row.positionY, row.positionZ);
    GimmickObject* object = Entry(row.ID, position, toVector(row.rotationX, row.rotationY, row.rotationZ));
    // With no place left the row is dropped, and the following ones are still tried.
    if (object != nullptr) object->state().pairingNo = row.pairingNo;
  }
}

void Gimmick::Store(std::span<GameSnapshot::ItemInfo> items, std::initializer_list<Define::GimmickType> types) const {
  std::ranges::fill(items, GameSnapshot::ItemInfo());
  auto place = items.begin();
  for (const auto& object : f_gimmickObjects) {
    // What has been picked up and is still vanishing is left out, so it does not come back on
    // Restore.
    if (object == nullptr || object->HasGone() || std::ranges::count(types, object->info().type) == 0) continue;
    // With more items than entries, those in the later places are not kept.
    if (place == items.end()) return;
    *place++ = {object->GetID(), object->state().gridNo};
  }
}

void Gimmick::Restore(std::span<const GameSnapshot::ItemInfo> items) {
  for (const GameSnapshot::ItemInfo& item : items) {
    if (item.gimmickID == -1) continue;
    // Just the cell was stored, so the item returns to the position of its cell, without rotation.
    // The sound is switched off before loading ends, when OnReady would play it.
    if (GimmickObject* object = Entry(item.gimmickID, item.gridNo)) object->DisableAppearanceSound();
  }
}

// Gone objects are asked as well; an item ignores the call once it is in PHASE_KILL.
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
  return std::ranges::count_if(f_gimmickObjects,
                               [](const auto& object) { return object != nullptr && !object->IsTurnChangeEnd(); }) == 0;
}
bool Gimmick::IsMoving() const {
  // The search may stop at the first one that moves, since IsMoving is const and keeps no count of
  // ticks.
  return std::ranges::any_of(f_gimmickObjects, [](const auto& object) { return object != nullptr && object->IsMoving(); });
}

}  // namespace Orvane
