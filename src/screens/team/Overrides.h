#pragma once

#include "ui/Dialog.h"

#include <string>
#include <vector>

namespace Orvane {

class TeamEntity;
class TeamParam;

// Some special moves take several members who know the right moves: override moves.

/// How many of them a team of the player can play.
int32_t GetPlayableOverrideCount(const TeamEntity& teamEntity);
/// All of them, those that the team can play first.
std::vector<int32_t> GetOverrideMoves(const TeamParam& teamParam);

/// One of them in a list, with the faces of those who can begin it.
void ShowOverride(MenuSprite& item, int32_t specialMoveID, const TeamParam& teamParam);

/// Tells what it takes to play one. There may be up to three ways.
class OverrideTriggerDialog final : public Dialog {
 public:
  explicit OverrideTriggerDialog(int32_t specialID);

  void OnMenuSpriteSet() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void ShowCondition(size_t index);

  const int32_t f_specialID;
  std::vector<std::string> f_conditionTexts;
  size_t f_pageNo = 0;
};

/// All of them for the side that plays, below its members and what else there is to know of it, since a match has no team card to
/// turn. The side's values outlive it.
class OverrideDetail final : public Dialog {
 public:
  /// As it stands on the pitch, unless it is about to stand otherwise.
  explicit OverrideDetail(const TeamParam& teamParam, std::shared_ptr<const TeamEntity> team = nullptr);

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using Dialog::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  void ShowTeam();
  void ShowMembers();
  void ShowStaff();
  void KeepName(const std::string& name);

  const TeamParam& f_teamParam;
  const std::shared_ptr<const TeamEntity> f_team;
  const std::vector<int32_t> f_specialMoveList;
  /// The phone's keyboard is open.
  bool f_typing = false;
};

}  // namespace Orvane
