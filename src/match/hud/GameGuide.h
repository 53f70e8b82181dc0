#pragma once

#include "engine/Vector.h"
#include "framework/GameTypes.h"
#include "framework/Task.h"
#include "ui/Dialog.h"

#include <string>

namespace Orvane {

class MenuSprite;

/// A line of text in a bubble that opens where something has to be said, and goes by itself.
class GameGuide : public Task {
 public:
  static constexpr int32_t GUIDE_VISIBLE_TIME_DEFAULT = 15;
  static constexpr int32_t PHASE_WAIT = 0, PHASE_OPEN = 1, PHASE_CLOSE = 2;

  /// In ticks, after it has opened.
  void SetVisibleTime(int32_t visibleTime) { f_visibleTime = visibleTime; }
  /// One that is open opens anew.
  void Open(const engine::Vector3& position, std::string_view guideMessage, bool autoClosed);
  void Close() { SetPhase(PHASE_CLOSE); }

  void OnAwake() override;
  void OnUpdate() override;
  /// Makes the bubble, hidden, once the match has loaded its layout.
  virtual void OnMenuSpriteSet() {}

 protected:
  void AddMenuSprite(std::string_view layout);

  engine::Ref<MenuSprite> f_menuSprite;

 private:
  int32_t f_visibleTime = GUIDE_VISIBLE_TIME_DEFAULT;
  engine::Vector3 f_position;
  std::string f_guideMessage;
  bool f_autoClosed = false;
};

/// Tells why a button of the match cannot be used. Its layout has been loaded with the match.
class ButtonGuide final : public GameGuide {
 public:
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Effects/effect_game_guide_0";

  /// A sentence takes longer to read than a word.
  ButtonGuide() { SetVisibleTime(60); }

  void OnAwake() override;
  void OnMenuSpriteSet() override;
};

/// Over a side's half of the pitch: it takes up another formation.
class FormationGuide final : public GameGuide {
 public:
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Effects/effect_game_guide_change";

  explicit FormationGuide(GameTeam team) : f_team(team) { SetVisibleTime(30); }

  using GameGuide::Open;
  void Open();

  void OnAwake() override;
  void OnMenuSpriteSet() override;

 private:
  const GameTeam f_team;
};

/// Over an item on the pitch: what it gives.
class ItemGimmickGuide final : public Task {
 public:
  static constexpr std::string_view PREFAB_NAME_GUIDE = "MenuPrefabs/Effects/effect_game_gimmick_guide";

  explicit ItemGimmickGuide(Define::GimmickSkill gimmickSkill) : f_gimmickSkill(gimmickSkill) {}

  /// In the world.
  void SetPosition(const engine::Vector3& position) { f_position = position; }
  void Show();
  void Hide();
  bool IsShown() const { return f_shown; }

  void OnStart() override;
  void OnUpdate() override;
  void OnUpdateBeforeRender() override;

 private:
  bool IsBehindBalloon() const;

  const Define::GimmickSkill f_gimmickSkill;
  engine::Ref<MenuSprite> f_sprite;
  bool f_shown = false;
  engine::Vector3 f_position;
};

/// One tap or two: the tutorial lets the player choose. It stays until the script closes it.
class TouchModeSelectDialog final : public Dialog {
 public:
  static constexpr std::string_view LAYOUT = "MenuPrefabs/Dialogs/dialog_tutorial_touch";

  TouchModeSelectDialog();
  void OnMenuSpriteSet() override;
};

}  // namespace Orvane
