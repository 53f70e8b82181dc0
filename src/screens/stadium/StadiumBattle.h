#pragma once

#include "rules/StadiumProgress.h"
#include "ui/Dialog.h"
#include "ui/SubScreen.h"

#include <optional>

namespace Orvane {

class GiftBar;
class Pager;
class PlayStyleSelect;
class StadiumDetail;

/// The stadiums, side by side: the player's team meets those of other players there, for trophies. Fans open the greater ones.
class StadiumBattle final : public SubScreen {
 public:
  static constexpr int32_t EXIT_CODE_GAME = 3;

  const std::vector<StadiumProgress::Info>& infoList() const { return f_listing.infoList; }
  StadiumDetail* detail() const { return f_detail; }
  /// Something goes on that the player has to wait for, or lies in front of the stadiums.
  bool IsBusy() const override { return !IsOpened() || GetPhase() != PHASE_SELECT; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnDestroy() override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { GROUP_SELECT, GROUP_ITEMS };
  enum : int32_t { SPRITE_BACKGROUND, SPRITE_HEADER };
  enum : int32_t { PHASE_OPEN = 1, PHASE_SELECT, PHASE_STAGE_DETAIL, PHASE_TROPHY, PHASE_UNLOCK_EFFECT = 11 };
  enum : int32_t { CHILD_MENU_DETAIL = 100, CHILD_MENU_NOTICE, CHILD_MENU_TROPHY, CHILD_MENU_PLAY_SELECT = 140 };

  // The strip above
  void SetHeader();

  // The cards
  void SetItems();
  void SetItem(MenuSprite& item, const StadiumProgress::Info& info);
  void SetPopups(MenuSprite& item, const StadiumProgress::Info& info);
  void SetLock(MenuSprite& item, const StadiumProgress::Info& info);
  void UpdateRecommendMark();
  void UpdateItems();
  void CreatePager();

  // What the player does
  void SetControl(bool enabled);
  void Welcome();
  void Select();
  void Choose(int32_t index);
  void OpenLockedAlert(const StageInfo& stage);

  // What is shown first
  void ShowNext();
  void UnlockEffect();
  void ShowTrophies();
  void OnTrophyArrived();

  StadiumProgress::Listing f_listing;
  MenuSprites f_items;
  engine::Ref<Pager> f_pager;
  engine::Ref<PlayStyleSelect> f_playStyleSelect;
  engine::Ref<StadiumDetail> f_detail;
  engine::Ref<GiftBar> f_giftBar;
  engine::Vector3 f_touchStartPosition;
  int32_t f_unlockTargetIndex = -1;
  /// Still on their way.
  int32_t f_trophyCount = 0;
  /// The last match has led into a higher class.
  bool f_classUp = false;
};

}  // namespace Orvane
