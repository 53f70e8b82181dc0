#pragma once

#include "framework/Define.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class CharacterEntity;
class Dialog;
class MatchRewards;

/// Draws the pages of a match's result, each a group. Which one is open, and when the player may go on, is its parent's matter.
class GameResultMenu final : public SubScreen {
 public:
  enum : int32_t { MENU_SCORE, MENU_REWARD, MENU_LEVELUP, MENU_MISSION, MENU_NUM };
  static constexpr int32_t ICONS_PER_ROW = 5;

  /// Its parent keeps the rewards for as long as the menu lives.
  explicit GameResultMenu(const MatchRewards& rewards) : f_rewards(rewards) {}

  void OpenMenu(int32_t groupNo) { Menu::Open(groupNo); }
  void CloseMenu(int32_t groupNo) { Menu::Close(groupNo); }

  // The stage's feats: done before, or just now.
  void SetAchieve(int32_t index);
  void SetLightningOn(int32_t index);
  /// In gold once all are done.
  void SetComplete();

  // The rewards come one after the other.
  void ShowItem(int32_t index);

  /// Level and experience of the members, as they are counted up.
  void UpdateCards();

  // The page goes on by itself after so many seconds.
  void ShowAutomationGuide(int32_t seconds);
  void HideAutomationGuide();

  /// A page of the main shop, over everything else. The bar is given back as it was.
  void CallShop(int32_t pageNo, CallbackMethodClosed ended = {});
  /// Something lies over the pages, and they wait.
  bool IsBusy() const override { return f_saving || GetNumChildMenus() > 0; }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { GROUP_REWARDS = MENU_NUM, GROUP_CARDS };
  enum : int32_t { CHILD_MENU_REWARD_DETAIL, CHILD_MENU_LEVELCAP_RELEASE, CHILD_MENU_SHORTAGE, CHILD_MENU_SHOP };

  void ShowStage();
  void ShowRewards();
  void ShowMembers();
  void ShowNewcomer();
  void ShowExperience(MenuSprite& card, const CharacterEntity& member) const;
  void MarkAchieved(int32_t index, std::string_view animation);

  // A member that has learnt everything can be allowed to learn more.
  void ConfirmLevelCapRelease();
  void ReleaseLevelCap();

  const MatchRewards& f_rewards;
  std::array<engine::Ref<MenuSprite>, MENU_NUM> f_pages;
  /// One for each place in the team.
  MenuSprites f_cardSprites;
  MenuSprites f_itemIconSprites;
  engine::Ref<MenuSprite> f_automationSprite;
  /// As the cards show them.
  std::array<int32_t, Define::TEAM_MEMBER_NUM> f_oldLevels;
  /// Several who rise together make one sound.
  int32_t f_levelupCount = 0;
  /// The card whose level cap is being raised.
  size_t f_levelCapReleaseIndex = 0;
  bool f_saving = false;
  engine::Ref<Dialog> f_question;
  CallbackMethodClosed f_shopEnded;
};

}  // namespace Orvane
