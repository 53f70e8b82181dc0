#pragma once

#include "player/Rankup.h"
#include "screens/character/FigurePager.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

class EvolutionConfirmDialog;
class YesNoDialog;

namespace Network::Connector {
class CharacterRarityUp;
}

/// Raises characters in rank, for materials and points, or at once where the player has got somebody again with a better
/// rank. It shows what the character could become, and leafs through all of them in the order of the shelf.
class CharacterRankup final : public HeaderSubScreen {
 public:
  /// What is compared: the character at its first level, or as good as it can get.
  enum class ParamMode : int32_t { Min, Max };

  /// Without a list the player leafs through the shelf.
  CharacterRankup(CharacterSortInfoList characters, int32_t characterID);
  ~CharacterRankup() override;

  void EnableAllButton() override;
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpened(int32_t groupNo) override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

  const std::shared_ptr<CharacterEntity>& character() const { return f_pager.character(); }

 private:
  enum : int32_t { PHASE_IDLE, PHASE_GATHER, PHASE_BURST, PHASE_TELOP };
  enum : int32_t {
    CHILD_MENU_DIALOG, CHILD_MENU_REWARD_DETAIL, CHILD_MENU_CONFIRM, CHILD_MENU_OVER_RANK, CHILD_MENU_TO_TRAINING,
    CHILD_MENU_TO_SHOP
  };

  /// `None` when there is nothing to rise to.
  Define::Rarity GetTarget() const;
  bool CanRankup() const;
  bool IsIdle() const {
    return CanMenuTouch() && GetPhase() == PHASE_IDLE && !f_rising && GetNumChildMenus() == 0 && !f_pager.IsTurning();
  }

  /// Another character, another rank, or other things in the bags.
  void ShowCharacter();
  /// The same character once more, with what the player had chosen.
  void Restock();
  void ShowParameters();
  void ShowNeeds();
  /// What the player has chosen.
  void UpdateSelection();
  void UpdateFooterButtons();
  void SetParamMode(ParamMode paramMode);

  void Ask(std::string_view text, int32_t childMenuNo);
  void ExplainShortage();
  void Confirm();
  void Rise();
  void Burst();
  void EndRise();

  FigurePager f_pager;
  engine::Ref<MenuSprite> f_display, f_board, f_burst, f_telop;
  ParamMode f_paramMode = ParamMode::Max;
  std::optional<RankupPlan> f_plan;
  /// The ranks of the copies, and which of them is chosen: -1 for none yet.
  std::vector<Define::Rarity> f_copies;
  int32_t f_copyNo = -1;
  engine::Own<Network::Connector::CharacterRarityUp> f_request;
  engine::Ref<EvolutionConfirmDialog> f_confirmDialog;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  int32_t f_disableScrollCount = 0;
  /// The backend is asked.
  bool f_rising = false;
};

}  // namespace Orvane
