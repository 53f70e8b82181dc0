#pragma once

#include "framework/Task.h"
#include "graphics/Camera.h"
#include "graphics/Model.h"

namespace Orvane {

/// A 3D figure on its pedestal, placed, turned and scaled as one, however it is put together. Subclasses make both models
/// as they awake.
class BaseFigure : public Task {
 public:
  using Vector3 = engine::Vector3;

  /// Parts of the root model: where the figure stands, and its pedestal.
  static constexpr const char* FIGURE_HOOK_PREFAB_NAME = "null_figure";
  static constexpr const char* PEDESTAL_HOOK_PREFAB_NAME = "null_pedestal";

  Model* GetRootModel() const { return f_rootModel; }

  void ShowPedestal();
  /// The figure comes down to the ground, unless `correctPosition` is off.
  void HidePedestal(bool correctPosition = true);
  void SetPedestalColor(const Color& color);
  const Vector3& GetHookPositionOfFigure() const { return f_figureHookPosition; }

  virtual void SetPosition(const Vector3& position) { f_rootModel->SetPosition(position); }
  const Vector3& GetPosition() const { return f_rootModel->GetPosition(); }
  void MovePosition(const Vector3& position, const MoveTiming& timing) { f_rootModel->MovePosition(position, timing); }
  bool IsPositionMoving() const { return f_rootModel->IsPositionMoving(); }
  void CancelMovePosition() { f_rootModel->CancelMovePosition(); }
  void SetPositionOffset(const Vector3& offset) { f_rootModel->SetPositionOffset(offset); }
  const Vector3& GetPositionOffset() const { return f_rootModel->GetPositionOffset(); }

  /// Euler angles in degrees.
  void SetRotation(const Vector3& rotation) { f_rootModel->SetRotation(rotation); }
  void SetRotation(const Vector3& rotation, const PartAddress& address) { f_rootModel->SetRotation(rotation, address); }
  void SetRotationByAxis(float angle, const Vector3& axis, const PartAddress& address = {}) {
    f_rootModel->SetRotationByAxis(angle, axis, address);
  }
  const Vector3& GetRotation() const { return f_rootModel->GetRotation(); }
  void MoveRotation(const Vector3& rotation, const MoveTiming& timing) { f_rootModel->MoveRotation(rotation, timing); }
  bool IsRotationMoving() const { return f_rootModel->IsRotationMoving(); }
  void CancelMoveRotation() { f_rootModel->CancelMoveRotation(); }
  void SetRotationOffset(const Vector3& offset) { f_rootModel->SetRotationOffset(offset); }
  const Vector3& GetRotationOffset() const { return f_rootModel->GetRotationOffset(); }

  void SetScale(const Vector3& scale) { f_rootModel->SetScale(scale); }
  const Vector3& GetScale() const { return f_rootModel->GetScale(); }
  void MoveScale(const Vector3& scale, const MoveTiming& timing) { f_rootModel->MoveScale(scale, timing); }
  bool IsScaleMoving() const { return f_rootModel->IsScaleMoving(); }
  void CancelMoveScale() { f_rootModel->CancelMoveScale(); }

  void SetBillBoardCamera(Camera* camera) { f_rootModel->SetBillBoardTarget(camera); }
  void SetBillBoardType(BillBoardType type) { f_rootModel->SetBillBoardType(type); }
  void EnableBillBoard() { f_rootModel->EnableBillBoard(); }
  void DisableBillBoard() { f_rootModel->DisableBillBoard(); }

  void OnAwake() override { SetName("BaseFigure"); }

 protected:
  engine::Ref<Model> f_rootModel, f_pedestalModel;
  bool f_shownPedestal = true;
  /// Where the figure stands on its pedestal.
  Vector3 f_figureHookPosition;
};

}  // namespace Orvane
