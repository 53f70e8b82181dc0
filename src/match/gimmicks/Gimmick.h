#pragma once

#include "match/gimmicks/GimmickObject.h"
#include "player/GameSaveData.h"

#include <array>
#include <initializer_list>
#include <span>

namespace Orvane {

/// The gimmicks of the pitch, in fifty places.
class Gimmick final : public Task {
 public:
  using GimmickObjects = std::array<engine::Ref<GimmickObject>, GIMMICK_NUM>;

  /// Null when there is no such gimmick, or no place.
  GimmickObject* Entry(int32_t gimmickID, const engine::Vector3& position, const engine::Vector3& rotation = {});
  /// In a cell.
  GimmickObject* Entry(int32_t gimmickID, int32_t gridNo);
  /// All of a layout, if there is such a one.
  void EnterLayout(int32_t layoutID);

  /// What of these kinds lies there to be picked up.
  void Store(std::span<GameSnapshot::ItemInfo> items, std::initializer_list<Define::GimmickType> types) const;
  void Restore(std::span<const GameSnapshot::ItemInfo> items);

  void Show();
  void Hide();
  void ChangeTurn();
  bool IsAllTurnChangeEnd();
  bool IsMoving() const;

  const GimmickObjects& GetGimmickObjects() const { return f_gimmickObjects; }

  void OnAwake() override { SetName("Gimmick"); }

 private:
  GimmickObjects f_gimmickObjects;
};

}  // namespace Orvane
