#pragma once

#include "player/AfterAcquisitionInfo.h"
#include "screens/gacha/AcquiredCharacterInfo.h"
#include "ui/SubScreen.h"

#include <vector>

namespace Orvane {

class CharacterGetDemo;
class FigureThumbnail;

/// What the player has just got, one to ten things: a figure on a pedestal for each character, a picture for each item.
class CharacterGetBase : public FrontSubScreen {
 public:
  using EndedCallbackMethod = engine::Delegate<void()>;
  using AcquiredItems = std::vector<AfterAcquisitionInfo::Item>;
  static constexpr int32_t ENTRIES_MAX = 10;

  /// It ends on the bar's "OK", or by a tap once all has been told.
  CharacterGetBase(std::vector<AcquiredCharacterInfo> acquiredCharacterInfoList, AcquiredItems acquiredItemInfoList,
                   EndedCallbackMethod endedCallbackMethod, bool endWithOKButton)
      : f_acquiredCharacterInfoList(std::move(acquiredCharacterInfoList)),
        f_acquiredItemInfoList(std::move(acquiredItemInfoList)), f_endWithOKButton(endWithOKButton),
        f_endedCallbackMethod(std::move(endedCallbackMethod)) {}

  void OnAwake() override;
  void OnBackKey() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 protected:
  static constexpr int32_t GROUP_LAYOUT = 0, CHILD_MENU_CHARACTER_DETAIL = 300, CHILD_MENU_ITEM_CHANGE_DIALOG = 400,
                           CHILD_MENU_ITEM_GET_DIALOG = 500, CHILD_MENU_REWARD_DETAIL_DIALOG = 600;

  size_t size() const { return f_acquiredCharacterInfoList.size(); }
  /// Where the layout has room for an entry.
  engine::SceneObject* GetPlace(size_t entry) const;
  /// Characters that the player had already show what another copy has brought them.
  void OnLimitBreakDemoStart();
  /// The last word about what was got, and the way out.
  virtual void OnLimitBreakDemoEnded();
  /// The player has seen all that it has brought.
  bool IsTold() const { return f_told; }
  void Leave();
  /// A tap tells more about each thing that is seen.
  void EnableEntries(bool enable);

  const std::vector<AcquiredCharacterInfo> f_acquiredCharacterInfoList;
  /// What characters turned into.
  const AcquiredItems f_acquiredItemInfoList;
  const bool f_endWithOKButton;
  engine::Ref<MenuSprite> f_baseSprite;
  // One for each entry; null for those of the other kind.
  std::vector<engine::Ref<FigureThumbnail>> f_figureThumbnails;
  MenuSprites f_itemMenuSprites;

 private:
  void OnFigureButtonDecided(const AcquiredCharacterInfo& character);
  void OnItemButtonDecided(const AcquiredCharacterInfo& item);
  void CreateItem(const AcquiredCharacterInfo& item);
  void CreateFigure(const AcquiredCharacterInfo& character);
  void OnGaugeUpdateEnded();
  /// First what characters turned into, then what lies in the present box. The last word follows.
  void ShowItems(int32_t childMenuNo);

  EndedCallbackMethod f_endedCallbackMethod;
  bool f_ending = false, f_told = false;
  int32_t f_runningDemos = 0;
};

/// One character, presented first.
class CharacterGet final : public CharacterGetBase {
 public:
  CharacterGet(const AfterAcquisitionInfo::Character& character, EndedCallbackMethod endedCallbackMethod, bool endWithOKButton);

  void OnAwake() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_CHARACTER_GET_DEMO = 999;

  void OnFigureAppear();

  engine::Ref<CharacterGetDemo> f_characterGetDemo;
};

}  // namespace Orvane
