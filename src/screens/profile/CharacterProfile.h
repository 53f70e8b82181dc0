#pragma once

#include "screens/character/DetailVoices.h"
#include "screens/character/FigurePager.h"
#include "ui/SubScreen.h"

namespace Orvane {

class CharacterDetail;
class CharacterTalk;
class FigureView;
class ItemGetConfirmDialog;
class SpecialMovePreview;
struct CharacterInfo;
struct MissionInfo;

namespace Network::Connector {
class MissionClear;
}

/// Who a character is: the figure, where he comes from, how he speaks, and how far he has come in everything that can grow,
/// with the ways there. His card lies behind a button.
class CharacterProfile final : public SubScreen {
 public:
  /// The player leafs through the list. In the book of all characters it tells of a reward in place of growth.
  CharacterProfile(CharacterSortInfoList characters, int32_t characterID, bool book = false);
  ~CharacterProfile() override;

  /// His card tells what this team gives him, too. Without one it tells of him alone.
  void SetTeamNo(int32_t teamNo) { f_teamNo = teamNo; }
  /// Whom the player has leafed to where characters are trained.
  void TurnTo(int32_t characterID) { f_pager.TurnTo(characterID); }
  const CharacterEntity& GetCharacterEntity() const { return *f_pager.character(); }

  void EnableAllButton() override;
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnScreenTouchBegan(const engine::Vector3& touchPosition) override;
  void OnScreenTouching(const engine::Vector3& touchPosition) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t {
    CHILD_MENU_CARD, CHILD_MENU_TALK, CHILD_MENU_FIGURE_VIEW, CHILD_MENU_ITEM_GET_CONFIRM = 101, CHILD_MENU_ITEM_GET_DIALOG
  };

  /// Nothing lies over it, and no function of home has put it to sleep. The talk leaves the figure free.
  bool IsIdle() const;
  void ShowCharacter();
  void ShowGauges();
  /// Those that can be watched.
  void ShowSpecialMoves();
  /// The title, and the buttons beside the way back.
  void OpenBars();
  void CloseSideButtons();
  void OpenCard();
  void OpenTalk();
  void OpenFigureView();
  void PlaySpecialMove(size_t slot);
  void OnSpecialMovie(bool playing);

  bool IsOwned() const;

  // In the book
  /// Null when nothing is given for the character.
  MissionInfo* FindBookMission() const;
  void ShowBookPage();
  void AskBookReward();
  void TakeBookReward();

  const bool f_book = false;
  FigurePager f_pager;
  int32_t f_teamNo = -1;
  engine::Ref<MenuSprite> f_display, f_gauges;
  engine::Ref<CharacterDetail> f_detail;
  engine::Ref<CharacterTalk> f_characterTalk;
  engine::Ref<FigureView> f_figureView;
  engine::Ref<SpecialMovePreview> f_specialMovePreview;
  engine::Ref<ItemGetConfirmDialog> f_rewardConfirm;
  engine::Own<Network::Connector::MissionClear> f_missionClear;
  DetailVoices f_voices;
  bool f_awake = true;
};

}  // namespace Orvane
