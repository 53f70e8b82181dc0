#pragma once

#include "player/Reward.h"
#include "screens/items/TacticsCost.h"
#include "ui/Dialog.h"

#include <memory>
#include <string>

namespace Orvane {

class TeamParam;
struct TacticsInfo;

/// The card of anything that a player can own, in front of everything else. Touching it away is all there is to do:
/// `CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_DETAIL)`.
class RewardDetailDialog : public TopDialog {
 public:
  static constexpr int32_t RANK_HIDDEN = 1;

  /// `option`: for a character, `RANK_HIDDEN` or 0; for equipment, how often it has gone beyond its limit.
  explicit RewardDetailDialog(int32_t rewardID, int32_t option = 0);
  ~RewardDetailDialog() override;

  /// Why a character is shown here.
  void SetNote(std::string_view note) { f_note = note; }
  // What makes a tactic cheaper: the members of a team, or a number of percent.
  void SetTeamParam(std::unique_ptr<TeamParam> teamParam);
  void SetTacticsReduceTTP(int32_t reduceTTP) { f_tacticsReducedTTP = reduceTTP; }

  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 private:
  using Type = RewardType;

  bool HasIcon() const;
  void ShowCharacter();
  void ShowStaff(bool coach);
  void ShowTactics();
  void ShowSpecialMove();
  int32_t CalcTTP(const TacticsInfo& tactics) const;

  const int32_t f_rewardID, f_option;
  const Type f_type;
  const bool f_secretBook;
  std::unique_ptr<TeamParam> f_teamParam;
  int32_t f_tacticsReducedTTP = 0;
  std::string f_note;
  TacticsCost f_tacticsCost;
};

}  // namespace Orvane
