#pragma once

#include "ui/Menu.h"
#include "ui/Swipe.h"

namespace Orvane {

class TeamEntity;
struct SpecialMoveInfo;

/// A team of the player below the books. Whoever has the chosen book's move already is bright: the book makes it stronger.
/// Arrows and swipes lead to the other teams, a touch tells more about a member.
class SkillMasterCharacterGuide final : public Menu {
 public:
  /// Guides to those who can use the chosen book. Without one the guide is away.
  void SetSpecialMove(const SpecialMoveInfo* specialMove);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;

 private:
  enum : int32_t { CHILD_MENU_CHARACTER_DETAIL = 100 };

  bool CanTurn() const;
  TeamEntity& team() const;
  void UpdateTeamMember();
  /// To the next team on that side that has members: out of sight, and in again.
  void Turn(int32_t step);
  void OpenCharacterDetail(int32_t memberNo);

  engine::Ref<MenuSprite> f_sprite;
  const SpecialMoveInfo* f_specialMove = nullptr;
  int32_t f_teamNo = 0;
  bool f_moving = false;
  Swipe f_swipe;
};

}  // namespace Orvane
