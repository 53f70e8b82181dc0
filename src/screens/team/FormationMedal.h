#pragma once

#include "engine/EnumArray.h"
#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"

#include <array>

namespace engine {
class SceneObject;
}

namespace Orvane {

class MenuSprite;

/// A member on the pitch of the formation editor.
class FormationMedal final : public Task {
 public:
  using Vector3 = engine::Vector3;

  static constexpr std::string_view MEDAL_CHARACTER_SPRITE = "MenuPrefabs/Systems/medal_character";

  static constexpr engine::EnumArray<Define::FieldPosition, std::string_view, 4> POSITION_ICONS{"position_fw", "position_mf",
                                                                                                "position_df", "position_gk"};

  /// Down and up.
  static constexpr std::array<std::string_view, 2> PARAM_EFFECTS{"MenuPrefabs/Effects/effect_team_statusdown",
                                                                 "MenuPrefabs/Effects/effect_team_statusup"};

  /// Around those who can call up a spirit.
  static constexpr std::string_view AURA_EFFECT = "MenuPrefabs/Effects/effect_common_kavir_aura_circle";

  explicit FormationMedal(int32_t renderLayer) : f_renderLayer(renderLayer) {}

  /// Nobody for -1.
  void SetData(int32_t characterID);
  // Whether the member stands where it is at its best; with `effectPlay` an arrow says that this has changed.
  void SetMatch(Define::FieldPosition position, bool effectPlay) { PlayPosition(position, true, effectPlay); }
  void SetUnmatch(Define::FieldPosition position, bool effectPlay) { PlayPosition(position, false, effectPlay); }
  void SetWait();
  void SetOff();
  void SetCaptain(bool captain, bool animation = false);
  void SetTeamColor(const Color& teamColor);

  // Whether it is there, and whether a finger may take it.
  void Enable();
  void Disable();
  bool IsEnabled() const { return f_enable; }
  void SetTouchEnabled(bool enabled);
  bool IsEnableTouched() const { return f_touchEnable; }
  /// A point in the view.
  bool HitTest(const Vector3& touchPoint) const;

  void Hook(engine::SceneObject* target);
  void SetPosition(const Vector3& position);
  Vector3 GetPosition() const;
  Vector3 GetGlobalPosition() const;
  void MovePosition(const Vector3& position, int32_t time);
  bool IsPositionMoving() const;
  void SetDrawPriority(int32_t drawPriority);

  void OnAwake() override;

 private:
  void PlayPosition(Define::FieldPosition position, bool matches, bool effectPlay);

  const int32_t f_renderLayer;
  engine::Ref<MenuSprite> f_sprite;
  engine::Ref<MenuSprite> f_auraEffect;
  std::array<engine::Ref<MenuSprite>, PARAM_EFFECTS.size()> f_paramEffects;
  int32_t f_characterID = -1;
  int32_t f_drawPriority = 0;
  bool f_enable = false, f_touchEnable = true, f_isCaptain = false;
};

}  // namespace Orvane
