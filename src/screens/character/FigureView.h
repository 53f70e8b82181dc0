#pragma once

#include "figures/CharacterFigure.h"
#include "ui/Menu.h"

#include <optional>

namespace Orvane {

class CharacterEntity;
class Model;

/// A figure, large and in a light of its own. One finger turns it, and it goes on for a moment; two make it larger or
/// smaller. It is made for the view, or borrowed from where it stands and given back by `RestoreFigure`. The view may also
/// begin empty and wait for `SetCharacter`.
class FigureView final : public Menu {
 public:
  using Vector3 = engine::Vector3;

  enum class RotateType : int32_t { Free, HorizonOnly, VerticalOnly, Fixed };

  static constexpr float START_SIZE = 1.1f, MIN_SIZE = 0.8f, MAX_SIZE = 1.1f;
  /// Ticks until a new figure has taken up its pose. Before them it cannot be borrowed.
  static constexpr int32_t POSE_TIME = 2;

  FigureView() = default;
  explicit FigureView(CharacterFigure& characterFigure);
  FigureView(int32_t characterID, Define::Rarity rarity);

  /// From the front again, and as large as at first.
  void Reset();
  void RestoreFigure();
  /// Another one, made for the view.
  void SetCharacter(int32_t characterID);
  void SetCharacter(const CharacterEntity& character);
  /// The figure and the pitch under it.
  void DeleteModel();
  /// Whoever has lent the figure takes it back, and lends another in its place.
  void StartChange() { f_figureModel = nullptr; }
  void ChangeFigure(CharacterFigure& characterFigure);
  /// `Fixed`: only about the axis on which it stands now, and without going on. `VerticalOnly`: fingers do not turn it.
  void SetRotateType(RotateType rotateType);
  /// A small pitch under it.
  void SetField(int32_t fieldID);

  // The figure, as long as there is one
  void SetPose(CharacterFigure::PoseCategory category, int32_t pose);
  void SetRenderLayer(int32_t renderLayer);
  void Show(int32_t groupNo = -1) override;
  void Hide(int32_t groupNo = -1) override;
  void ShowPedestal();
  void HidePedestal();

  // What it hangs on, and turns about
  void SetPosition(const Vector3& position) { f_figureObject->SetPosition(position); }
  void SetRotation(const Vector3& degrees) { f_figureObject->SetLocalEulerAngles(degrees); }
  void StopSpeed() { f_speedX = f_speedY = 0; }
  /// Fingers turn it through whatever lies over it.
  void IgnoreHitSprite() { f_ignoreHitSprite = true; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnBackKey() override;

 private:
  enum : int32_t { PHASE_LOAD = 1, PHASE_MAIN = 2 };
  struct Borrowed {
    int32_t renderLayer;
    Vector3 position, positionOffset, rotation, scale;
  };

  static Borrowed PlaceOf(const CharacterFigure& characterFigure);
  void CreateFigure();
  void TakeFigure();
  void HangFigure();
  void CreateField();
  float GetNeckHeight() const;
  void UpdateMain();
  void UpdateZoom();
  void Drag(const Vector3& moved);
  void Glide();
  void Turn();
  /// What is nearly upright stands upright.
  void Straighten();

  /// -1 for a borrowed one.
  int32_t f_characterID = -1;
  Define::Rarity f_rarity{};
  engine::Ref<CharacterFigure> f_figureModel;
  Borrowed f_borrowed{};
  engine::Ref<engine::SceneObject> f_figureObject;
  bool f_ignoreHitSprite = false;
  RotateType f_rotateType = RotateType::Free;
  Vector3 f_axis = Vector3::Up();
  std::string f_fieldModelName;
  engine::Ref<Model> f_fieldModel;

  Vector3 f_lastTouchPosition;
  /// Degrees a tick, to the side and over the head.
  float f_speedX = 0, f_speedY = 0;
  bool f_isHorizon = false, f_pinched = false;
  /// The finger came down where it turns the figure.
  bool f_held = false;
  float f_figureScale = START_SIZE, f_scaleAdd = 0;
  std::optional<float> f_lastPinchDistance;
};

}  // namespace Orvane
