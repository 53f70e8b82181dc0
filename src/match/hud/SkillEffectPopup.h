#pragma once

#include "match/play/SpecialMovePower.h"
#include "ui/Menu.h"

namespace Orvane {

/// Which skills have changed the power of a special move: one list for each side of the screen, in front of the powers.
class SkillEffectPopup final : public Menu {
 public:
  using SpecialMove = CharacterEntity::SpecialMove;

  static constexpr int32_t SKILL_POP_MAX = 5, DEFAULT_DELAY = 4;
  static constexpr int32_t PHASE_IDLE = 0, PHASE_INIT = 1, PHASE_RUN = 2;

  /// What has come to the power since it was last added. Skills of the opponent stand in its list and act on the other side.
  void AddSkill(GameTeam team, const SpecialMove* specialMove, const MovePower& specialMovePower);
  void AddSkill(GameTeam team, int32_t skillID, bool enemySkill);
  void ResetSkill(GameTeam team);
  /// Not while it runs.
  void Run(int32_t delay);
  bool IsRunning() const { return GetPhase() != PHASE_IDLE; }
  using Menu::Close;
  void Close() override;
  /// A new play begins.
  void Reset();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;

 private:
  struct SkillData {
    int32_t skillID = -1, count = 0;
  };
  struct TeamData {
    std::vector<SkillData> skillList, enemySkillList;
    engine::Ref<MenuSprite> sprite;
    const SpecialMove* specialMove = nullptr;
    size_t popCursor = 0;
  };

  static size_t SideOf(GameTeam team);
  void ShowSkills(size_t side);
  void EndRun();
  void OnAnimationParamRecieve(int32_t param);

  std::array<TeamData, 2> f_teamData;
  int32_t f_delayTime = 0, f_playSkillCount = 0;
};

}  // namespace Orvane
