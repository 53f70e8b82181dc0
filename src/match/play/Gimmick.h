/*
 * Holds the gimmicks of a pitch in an array of fixed length and declares what is done to them
 * together, from placing and removing to turns and searches. Callers are handed plain pointers,
 * while the references stay in the array. GameView hides the whole set when a clip begins and
 * shows it again at its end.
 */
#pragma once

#include "match/play/GimmickObject.h"

#include <array>
#include <span>

namespace Orvane {

/// The gimmicks of the pitch, in fifty places.
class Gimmick final : public Task {
 public:
  using ViewMode = GimmickObject::ViewMode;
  using GimmickObjects = std::array<engine::Ref<GimmickObject>, GIMMICK_NUM>;

  /// Null when there is no such gimmick, or no place.
  GimmickObject* Entry(int32_t gimmickID, const engine::Vector3& position, const engine::Vector3& rotation, int32_t pairingNo = -1);
  // Takes a grid number where the other form takes a position; the type of the second argument
  // decides between them.
  GimmickObject* Entry(int32_t gimmickID, int32_t gridNo, const engine::Vector3& rotation, int32_t pairingNo = -1);
  void Delete(GimmickObject* gimmickObject);
  void Delete(int32_t gimmickID);
  void DeleteAll();

  void SetViewMode(ViewMode viewMode);
  void OnRotateCamera(Define::Direction direction);
  void Show();
  void Hide();
  void SetRigidBodySimulated(bool simulated);
  void SyncToRigidBody(bool synced);
  void SetEffectIgnoreMode(bool ignore);

  void ChangeTurn();
  bool IsAllTurnChangeEnd();
  bool IsMoving() const;

  // The array itself, not a copy, so later changes show through it. Its length is fixed and does
  // not tell how many gimmicks stand on the pitch.
  const GimmickObjects& GetGimmickObjects() const { return f_gimmickObjects; }
  GimmickObject* FindGimmickObject(int32_t gimmickID) const;
  GimmickObject* FindRigidBody(const ZqRigidBody* rigidBody) const;
  std::vector<GimmickObject*> GetGimmickOfPairingNo(int32_t pairingNo) const;
  /// Items that the ball or the played character has touched first.
  std::vector<const GimmickInfo*> SearchHitItemGimmickInfo() const;
  void ResetFirstHitFieldObject();
  int32_t CountNumOfRecoverItemGimmickObjects() const;
  int32_t CountNumOfRecoverItemGimmickObjects(int32_t gimmickID) const;
  int32_t CountNumOfGimmickObjects(int32_t gimmickID) const;
  int32_t CountNumOfTurnAdditionalItemGimmickObjects() const;

  void OnAwake() override;
  void OnLateUpdate() override;

 private:
  GimmickObjects f_gimmickObjects;
  // Starts as medals, as each object's own mode does, so the two agree before the first
  // SetViewMode.
  ViewMode f_viewMode = ViewMode::Medal;
};

}  // namespace Orvane
