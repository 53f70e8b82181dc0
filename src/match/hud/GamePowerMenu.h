#pragma once

#include "graphics/TransformableObject.h"
#include "match/play/SpecialMovePower.h"
#include "ui/Menu.h"

namespace Orvane {

class PowerFluctuationEffect;

/// The powers of both sides while their special moves meet: ours at the top left, theirs at the top right. The numbers roll
/// while the clip runs, and settle on the total; the loser's fades.
class GamePowerMenu final : public Menu {
 public:
  static constexpr int32_t GROUP_LEFT_TEAM = 0, GROUP_RIGHT_TEAM = 1, GROUP_NUM = 2;
  static constexpr int32_t DRUM_ROLL_DELAY_TIME = 30, NUMBER_SCALE_TIME = 12, ARROW_DELAY_TIME = 12;
  static constexpr int32_t RENDER_LAYER_DEFAULT = 21, DRAW_PRIORITY_DEFAULT = 275;
  static constexpr std::array<std::string_view, GROUP_NUM> MENU_NAMES{"MenuPrefabs/Effects/effect_game_special_count_left_0",
                                                                      "MenuPrefabs/Effects/effect_game_special_count_right_0"};

  // A side is `Game`'s; `None` means both.
  void OpenPanel(GameTeam team);
  void ClosePanel(GameTeam team);
  bool IsPanelOpened(GameTeam team) const { return IsOpened(ToGroupNo(team)); }

  /// `displayedTotalPower`: what it comes to; otherwise what its card has promised.
  void SetSpecialMovePower(GameTeam team, const SpecialMovePower& specialMovePower, bool displayedTotalPower);
  int32_t GetSpecialMovePower(GameTeam team) const { return InfoOf(team).power; }
  /// Times in ticks. A delay of -1 is the usual one, a stop time of -1 means until it is stopped.
  void PlayDrumRoll(GameTeam team, int32_t digits, int32_t stopTime, int32_t delayTime);
  void StopDrumRoll(GameTeam team);
  bool IsDrumRolling(GameTeam team) const;
  bool IsMovingVolume(GameTeam team) const;
  void SetWinTeam(GameTeam team);
  void ResetWinTeam();
  /// A skill has changed the power: the panel hops up or down. `Auto`: by what all skills have done together.
  void PlaySkillPowerEffect(GameTeam team, int32_t changePower);
  void PlaySkillPowerEffectAuto(GameTeam team);
  void UpdateProbabilityType(GameTeam team);
  void HideProbabilityType(int32_t groupNo = -1);

  void SetRenderLayer(int32_t renderLayer, GameTeam team = GameTeam::None);
  int32_t GetRenderLayer(GameTeam team) const { return InfoOf(team).renderLayer; }
  void SetDrawPriority(int32_t drawPriority, GameTeam team = GameTeam::None);
  engine::Vector3 GetHookPositionOfChild(GameTeam team) const;
  /// Where both panels stand: on which edges, how high in hundredths of the way from the middle, and how large.
  void SetLayout(AttachMode left, AttachMode right, float ratioY, float scale);
  void ResetLayout();

  using Menu::Close;
  void Close(int32_t groupNo, int32_t delayTime = 0, bool forced = true) override;
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnClosed(int32_t groupNo) override;
  using Menu::Exit;
  void Exit() override;

 private:
  struct Panel {
    engine::Ref<MenuSprite> sprite;
    int32_t power = 0, skillValue = 0;
    bool shootChained = false;
    Define::SpecialMoveProbabilityType probabilityType = Define::SpecialMoveProbabilityType::None;
    int32_t renderLayer = RENDER_LAYER_DEFAULT, drawPriority = DRAW_PRIORITY_DEFAULT;
    bool showed = false;
    /// Not the loser.
    bool result = true;
    bool skillEffectPlaying = false;
    /// Percent, of all corrections together.
    int32_t correctionRate = 0;
    engine::Ref<PowerFluctuationEffect> arrow;
  };

  static int32_t ToGroupNo(GameTeam team);
  Panel& InfoOf(GameTeam team) { return f_panels[static_cast<size_t>(ToGroupNo(team))]; }
  const Panel& InfoOf(GameTeam team) const { return f_panels[static_cast<size_t>(ToGroupNo(team))]; }
  template <class F>
  void ForPanels(GameTeam team, F f);
  void StopDrumRollSound();
  void UpdateColors();
  void PlayEffect(GameTeam team);
  void StopEffect();

  std::array<Panel, GROUP_NUM> f_panels;
  int32_t f_playDrumrollSEChannel = -1, f_stopDrumrollSEChannel = -1, f_drumrollSEEventID = -1;
};

}  // namespace Orvane
