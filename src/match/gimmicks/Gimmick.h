#pragma once

#include "match/gimmicks/GimmickObject.h"

#include <array>

namespace Orvane {

/// The gimmicks of the pitch, in fifty places.
class Gimmick final : public Task {
 public:
  using GimmickObjects = std::array<engine::Ref<GimmickObject>, GIMMICK_NUM>;

  /// In a cell. Null when there is no such gimmick, or no place.
  GimmickObject* Entry(int32_t gimmickID, int32_t gridNo);

  void Show();
  void Hide();
  void ChangeTurn();
  bool IsAllTurnChangeEnd();

  const GimmickObjects& GetGimmickObjects() const { return f_gimmickObjects; }

  void OnAwake() override { SetName("Gimmick"); }

 private:
  GimmickObjects f_gimmickObjects;
};

}  // namespace Orvane
