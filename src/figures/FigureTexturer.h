#pragma once

#include "figures/CharacterFigure.h"

namespace engine {
class RenderTexture;
}

namespace Orvane {

class Camera;
struct CharacterInfo;

/// A living figure in a flat picture, for widgets. Each has a place of its own far from the pitch, with a camera that sees
/// nobody else.
class FigureTexturer final : public Task {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_LOAD = 0, PHASE_RUN = 1;
  /// Half the height that is seen.
  static constexpr float DRAWING_AREA_SIZE_DEFAULT = 6, ROTATION_SPEED_DEFAULT = 0.5f;

  explicit FigureTexturer(int32_t characterID, Define::Rarity rarity = Define::Rarity::None,
                          float drawingAreaSize = DRAWING_AREA_SIZE_DEFAULT);
  explicit FigureTexturer(const CharacterEntity& characterEntity, float drawingAreaSize = DRAWING_AREA_SIZE_DEFAULT);

  const std::shared_ptr<engine::RenderTexture>& GetTexture() const { return f_renderTexture; }
  int32_t GetIndex() const { return f_index; }
  /// Nothing happens for who stands there already.
  void ChangeFigure(int32_t characterID, Define::Rarity rarity);
  void ChangeFigure(const CharacterEntity& characterEntity);

  /// One of those in which figures are looked at.
  void SetPose(int32_t poseNo);
  /// Zero looks into the camera.
  void SetFigureRotation(const Vector3& rotation);
  const Vector3& GetFigureRotation() const { return f_figureRotation; }
  void LookAtFront() { SetFigureRotation({}); }
  void SetCameraRotation(const Vector3& rotation);
  const Vector3& GetCameraRotation() const { return f_cameraRotation; }
  void PlayRotation() { f_rotationEnabled = true; }
  void StopRotation() { f_rotationEnabled = false; }
  bool IsRotating() const { return f_rotationEnabled; }
  /// Degrees a tick.
  void SetRotationSpeed(float rotationSpeed) { f_rotationSpeed = rotationSpeed; }
  void ShowPedestal() { SetPedestalShown(true); }
  void HidePedestal() { SetPedestalShown(false); }
  void SetDrawingAreaSize(float drawingAreaSize);
  float GetDrawingAreaSize() const { return f_drawingAreaSize; }

  void OnAwake() override;
  void OnUpdate() override;
  using Task::Exit;
  void Exit() override;

 private:
  void SetCharacter(const CharacterInfo* characterInfo, Define::Rarity rarity);
  void Change(const CharacterInfo* characterInfo, Define::Rarity rarity);
  void Load();
  void AddCamera();
  void SetPedestalShown(bool shown);
  void PlaceFigure();
  void UpdateCameraPosition();

  int32_t f_index = 0;
  int32_t f_characterID = -1, f_poseNo = 0;
  Define::Rarity f_rarity = Define::Rarity::None;
  Define::FieldPosition f_fieldPosition = Define::FieldPosition::None;
  Define::Attribute f_attribute = Define::Attribute::None;
  bool f_captain = false;
  CharacterFigureInfo* f_figureInfo = nullptr;
  engine::Ref<CharacterFigure> f_characterFigure;
  bool f_pedestalShowned = false, f_rotationEnabled = false;
  float f_rotationSpeed = ROTATION_SPEED_DEFAULT;
  Vector3 f_figureRotation, f_cameraRotation;
  engine::Ref<Camera> f_camera;
  std::shared_ptr<engine::RenderTexture> f_renderTexture;
  float f_drawingAreaSize;
};

}  // namespace Orvane
