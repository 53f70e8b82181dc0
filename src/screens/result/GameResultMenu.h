#pragma once

#include "framework/Define.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class CharacterEntity;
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

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 private:
  void ShowStage();
  void ShowRewards();
  void ShowMembers();
  void ShowExperience(MenuSprite& card, const CharacterEntity& member) const;
  void MarkAchieved(int32_t index, std::string_view animation);

  const MatchRewards& f_rewards;
  std::array<engine::Ref<MenuSprite>, MENU_NUM> f_pages;
  std::array<engine::Ref<MenuSprite>, Define::TEAM_MEMBER_NUM> f_cardSprites;
  MenuSprites f_itemIconSprites;
  engine::Ref<MenuSprite> f_automationSprite;
  /// As the cards show them.
  std::array<int32_t, Define::TEAM_MEMBER_NUM> f_oldLevels;
  /// Several who rise together make one sound.
  int32_t f_levelupCount = 0;
};

}  // namespace Orvane
