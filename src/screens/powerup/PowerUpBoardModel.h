#pragma once

#include "screens/map/Board.h"

#include <array>
#include <optional>
#include <vector>

namespace engine {
class SceneObject;
}

namespace Orvane {

class Light;
class PowerUpBoard;
class PowerUpBoardMenu;
class Sprite;
struct PowerUpBoardInfo;

/// A power-up board in the world: four gears, who stands on them, and what shines where they belong together. A tap brings
/// the camera to a gear, or chooses a hole, into which the next tap on the shelf puts somebody.
class PowerUpBoardModel final : public Board {
 public:
  enum : int32_t { PHASE_IDLE, PHASE_SHELF, PHASE_LOAD, PHASE_CREATE };

  PowerUpBoardModel(PowerUpBoard& board, PowerUpBoardMenu& boardMenu) : f_board(board), f_boardMenu(boardMenu) {}

  /// Shows another board as soon as it is there.
  void RefreshModelDatas(const PowerUpBoardInfo& powerUpBoardInfo);
  void RecommendFigures();
  /// Everybody leaves the board.
  void ResetFigures();

  /// The board's middle, or a gear from 1 to 4.
  void SetCameraTarget(int32_t index);
  int32_t GetCameraTarget() const { return f_cameraTarget; }
  /// From far away all of them lie close to the middle.
  void SetCenterScale(float scale);

  /// The next hole, or the one before, over all gears.
  void FigureHoleSelectStep(int32_t step);
  void CloseShelf();

  Vector3 ClampPosition(const Vector3& position) const override;
  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  void OnTouchBegan() override;
  void OnTouchEnded() override;

 private:
  static constexpr size_t GEAR_NUM = 4, HOLE_NUM = 20;
  template <size_t num>
  using Sprites = std::array<engine::Ref<Sprite>, num>;

  // Building
  void LoadFiles();
  void _Load();
  void _Create();
  void CreateBoardModel();
  void CreateGear(int32_t gearNo);
  /// On a part of another drawable, on which it stays.
  Sprite* Place(std::string_view fileName, engine::SceneObject* node, int32_t priority);
  void SetFigures();
  void AnimateFigures();
  void ShowEmptied();

  // What the characters bring about
  void CheckBoardLink();
  void ShowLines();
  void ShowLinkCount();
  void TurnGear(int32_t gearNo, int32_t time);
  void CheckEffectType(int32_t gearNo);
  void ShowItem(int32_t gearNo);

  // Touch
  void _Idle();
  void _Shelf();
  /// Where a finger has tapped the board, beside all buttons.
  std::optional<Vector3> GetTap() const;
  /// Over all gears, or -1.
  int32_t FindHole(const engine::SceneObject* touched) const;
  void FigureHoleSelect(int32_t hole);
  void ShowCursor();
  void PutCharacter(int32_t characterID);
  void MoveCamera(const Vector3& target);

  PowerUpBoard& f_board;
  PowerUpBoardMenu& f_boardMenu;
  const PowerUpBoardInfo* f_boardInfo = nullptr;
  /// The drawables are those of this board.
  bool f_created = false;

  engine::Ref<Light> f_light;
  engine::Ref<Sprite> f_bg, f_cursor, f_effectLinkCount;
  Sprites<GEAR_NUM> f_gears, f_gearMonitors, f_effectFullHoleLoops, f_effectFullHoleSingles, f_effectLinkLines;
  /// Around the first and the last hole of each gear, where lines end.
  Sprites<GEAR_NUM> f_effectSecretHoles2, f_effectSecretHoles;
  Sprites<HOLE_NUM> f_figures;
  /// Ticks of a quarter turn; 0 while a gear stands still.
  std::array<int32_t, GEAR_NUM> f_turnTimes{};

  /// Holes that have just been filled, and the ticks until each figure comes down.
  std::vector<int32_t> f_newFigureNos;
  std::array<int32_t, HOLE_NUM> f_animFiguresAppearTimer{};
  int32_t f_animTime = 0;

  int32_t f_cameraTarget = 0;
  /// Since a finger came down: one that rests while the other zooms taps nothing.
  bool f_pinched = false;
  /// The hole that waits for somebody.
  int32_t f_selectHole = 0;
  bool f_fromShelf = false;
  /// Coming here, and taking somebody away, brings no sound of gears.
  bool f_silent = true;
};

}  // namespace Orvane
