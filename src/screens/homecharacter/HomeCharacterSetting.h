#pragma once

#include "player/ShopListing.h"
#include "ui/SubScreen.h"

namespace Orvane {

class CoinSelectDialog;
class Puppet;
class YesNoDialog;
struct HomeCharacterInfo;
struct HomeCharacterVoiceInfo;

/// Who greets the player at home. Each character has lines, which come day by day or for coins, and can be heard here.
class HomeCharacterSetting final : public HeaderSubScreen {
 public:
  HomeCharacterSetting();
  ~HomeCharacterSetting() override;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t {
    CHILD_MENU_CHANGE_DIALOG = 100, CHILD_MENU_COIN_SELECT_DIALOG = 120, CHILD_MENU_FIRST_COIN_DIALOG = 140,
    CHILD_MENU_FIRST_HOME_DIALOG = 150
  };
  enum : int32_t { GROUP_CHARACTERS = GROUP_LIST, GROUP_VOICES };

  /// 0 for nobody.
  static int32_t GetChosenID();
  void Choose(int32_t characterID);
  void ShowPuppet();

  /// Null: all characters.
  void ChangePage(const HomeCharacterInfo* character);
  void UpdateFooter();
  void ShowCharacter(MenuSprite& row, int32_t index);
  void ShowVoice(MenuSprite& row, const HomeCharacterVoiceInfo& voice);
  void Refresh();

  void Play(const HomeCharacterVoiceInfo& voice);
  void AskToUnlock(const HomeCharacterVoiceInfo& voice);
  void OfferUnlock();
  void Buy(Define::MoneyType moneyType);
  /// Of the line that was bought.
  void PlayUnlock();

  engine::Ref<MenuSprite> f_stage, f_characters, f_voices;
  engine::Ref<Puppet> f_puppet;
  /// Whose lines are shown.
  const HomeCharacterInfo* f_character = nullptr;
  int32_t f_selectVoiceID = -1;
  bool f_voicePlayed = false;
  std::shared_ptr<ShopListing::ShopItem> f_shopItem;
  engine::Own<CoinSelectDialog> f_coinSelectDialog;
  engine::Own<YesNoDialog> f_yesNoDialog;
};

}  // namespace Orvane
