#pragma once

#include "player/Strengthening.h"
#include "screens/team/CharacterList.h"
#include "ui/SubScreen.h"

namespace Orvane {

class LevelCapReleaseDialog;
class YesNoDialog;

/// Materials make a character stronger. The player sees what the chosen ones will do before they are used up, and leafs
/// through the characters in the order of the shelf.
class CharacterStrengthening final : public HeaderSubScreen {
 public:
  explicit CharacterStrengthening(int32_t characterID);
  ~CharacterStrengthening() override;

  void EnableAllButton() override;
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t SCROLL_ITEM_MAX = 6, CHILD_MENU_DIALOG = 2, CHILD_MENU_REWARD_DIALOG = 3, CHILD_MENU_CONFIRM = 5, CHILD_MENU_LEVEL_CAP = 6;

  struct ScrollItemInfo {
    const ItemInfo* itemInfo = nullptr;
    StrengtheningType type = StrengtheningType::None;
    int64_t num = 0, numSelects = 0;
  };
  /// What the panel shows of a character.
  struct Figures {
    /// The level with the way to the next one as its fraction, then GP, TP and the step points.
    std::array<float, 7> values{};
    /// How much of what can be learnt is learnt.
    std::array<float, 7> shares{};
    float power = 0;
    std::string exp;

    Figures Between(const Figures& other, float rate) const;
  };

  CharacterEntity& character() const { return *f_characterList[f_pageNo]->characterSaveData; }
  ScrollItemInfo* FindItem(int32_t index);
  StrengtheningAmounts GetAdditions() const;
  static Figures Read(const CharacterEntity& character);

  /// Another character, or other materials in the bags: nothing is chosen.
  void Refresh();
  void ShowCharacter();
  void ShowList(StrengtheningType type);
  void ShowFigures(const Figures& before, const Figures& now);
  void UpdateSelection();
  void UpdateFooterButtons();
  void Turn(int32_t step);
  void Select(ScrollItemInfo& item);
  void ResetSelection();
  void ConfirmStrengthen();
  void Strengthen();
  void ConfirmLevelCapRelease();
  void ReleaseLevelCap();
  void Alert(std::string_view text);
  /// The panel shows what has become of the character.
  void Grow(engine::Own<Network::ServerConnector> request, Define::SE sound);

  CharacterSortInfoList f_characterList;
  size_t f_pageNo = 0;
  engine::Ref<MenuSprite> f_sprite;
  std::vector<ScrollItemInfo> f_items;
  StrengtheningType f_strengtheningItemType = StrengtheningType::All;
  engine::Own<Network::ServerConnector> f_serverConnector;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Ref<LevelCapReleaseDialog> f_levelCapReleaseDialog;
  // The panel counts from one to the other.
  Figures f_before, f_after;
  int32_t f_countTime = 0;
  int32_t f_disableScrollCount = 0;
};

}  // namespace Orvane
