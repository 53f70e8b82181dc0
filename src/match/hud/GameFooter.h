#pragma once

#include "match/hud/CharacterCard.h"
#include "match/hud/SpecialMoveCard.h"
#include "match/play/Character.h"

namespace Orvane {

class StageDetailDialog;

/// The bar below the pitch: the own five as cards, the special moves of one of them, and the commands of a match. It never
/// changes the match: what the player asks for stays as a flag until `Game` has taken it up.
class GameFooter final : public Menu {
 public:
  enum MenuGroup : int32_t { MENU_GROUP_BASE, MENU_GROUP_FACE_ICON, MENU_GROUP_SPECIAL_MOVE, MENU_GROUP_NUM };
  enum class ButtonType : int32_t { Pause, SubMenu, Auto, InfoSwitch, GiveUp, EnemyTeam, Team, Other, Num };
  /// What it shows: the cards, the moves of one character, or further commands.
  enum class MenuType : int32_t { Face, SpecialMove, Menu };
  enum class Mode : int32_t { Gauge, Number };
  enum class ControlGuideType : int32_t { None = -1, Cancel, CancelAndCurve };
  /// Which buttons a tutorial leaves to the player.
  enum class ControlMode : int32_t {
    Normal, NormalFirstPlay, Stadium, Tutorial1, Tutorial2, Tutorial3, Tutorial4, Tutorial5, Tutorial6, Tutorial7, Tutorial8,
    Tutorial9, Tutorial10, Tutorial11, Tutorial12_1, Tutorial12_2, Tutorial12_3, Tutorial13, Playable, DisableAll, DisableAuto,
    WHF
  };
  enum class SpecialMoveUseErrorType : int32_t { None = -1, Unavailable, OutOfRange, ShortageGP, ShortageTP, ShortageGPAndTP };

  static constexpr int32_t CARD_NUM = 5, SPECIAL_MOVE_CARD_NUM = 2;
  static constexpr int32_t CHILD_MENU_CHARACTER_CARD_MINE_0 = 0, CHILD_MENU_CHARACTER_CARD_ENEMY_0 = 5,
                           CHILD_MENU_SPECIAL_MOVE_CARD_0 = 10;

  // Opening. Not while players are changed.
  using Menu::Open;
  void Open(MenuType menuType, int32_t delayTime, bool forced);
  using Menu::Close;
  void Close() override { Close(MENU_GROUP_BASE); }
  using Menu::IsOpened;
  bool IsOpened() const override { return IsOpened(MENU_GROUP_BASE); }
  /// Not on their way out either.
  bool AreCardsThere() const { return IsOpened() && !IsClosing(MENU_GROUP_BASE); }
  void SwitchMenu();
  /// The back key presses what puts away the stamps, the moves of a character or the commands. False when the team's cards are there.
  bool StepBack();
  MenuType GetMenuType() const { return f_openMenuType; }

  // Buttons. The forms of the menu lock all of them and give each back what it was.
  void EnableButton(int32_t groupNo = -1) override;
  void DisableButton(int32_t groupNo = -1) override;
  void EnableButton(ButtonType buttonType) { SetButtonEnabled(buttonType, true); }
  void DisableButton(ButtonType buttonType) { SetButtonEnabled(buttonType, false); }
  void InvalidateButton(ButtonType buttonType, bool invalidated);
  bool IsButtonEnabled(ButtonType buttonType) const;
  bool IsButtonDecided(ButtonType buttonType) const;
  /// Whether the player may give up at the moment.
  void ActiveGiveupButton();
  void DisableGiveupButton();
  engine::Vector3 GetButtonPosition(ButtonType buttonType) const;

  // What the player has asked for
  bool IsGameEnded() const { return f_gameEnded; }
  void SetGameEnded() { f_gameEnded = true; }
  void ResetGameEnded() { f_gameEnded = false; }
  // What was pressed while the cards were leaving, for the whistle or a goal, opens nothing over what comes after.
  bool IsTeamDecided() const { return f_teamDecided && !IsClosing(MENU_GROUP_BASE); }
  void ResetTeamDecided() { f_teamDecided = false; }
  bool IsEnemyInfoDecided() const { return f_enemyInfoDecided && !IsClosing(MENU_GROUP_BASE); }
  void ResetEnemyInfoDecided() { f_enemyInfoDecided = false; }
  /// In the tick of the press only.
  bool IsButtonDecidedOfTeam() const { return f_teamButtonDecided; }
  /// The match is paused.
  bool IsEnableStageDetailDialog() const { return f_paused; }
  /// It was asked for, and is not there yet.
  void TakeBackPause();

  void UpdatePlayMode(GamePlayMode playMode, bool gameSpeedChanged);
  void EnableGameFastMode() { f_gameFastModeEnabled = true; }
  void DisableGameFastMode() { f_gameFastModeEnabled = false; }
  void SetControlMode(ControlMode controlMode);
  void ResetControlMode() { SetControlMode(f_controlMode); }
  void SwitchInfomation();
  void SetInfomationEnable(bool infomationView, bool updateButtonToggle);
  void SetMode(Mode mode);
  Mode GetMode() const { return f_mode; }
  /// A hint while the player pulls an arrow.
  void ShowControlGuide(ControlGuideType controlGuideType);
  void HideControlGuide();
  void EnableControlGuide() { f_controlGuideEnabled = true; }
  void DisableControlGuide() { f_controlGuideEnabled = false; }
  bool IsTouching(const engine::Vector2& touchPosition) const;

  // Cards and special moves
  CharacterCard* GetCharacterCard(const Character* character) const;
  void ChangeCharacterCard(GameTeam team, int32_t index, std::shared_ptr<CharacterEntity> characterEntity);
  void EnableCharacterCardButton(int32_t index);
  void DisableCharacterCardButton(int32_t index);
  void EnableCharacterCardButtonAll();
  void DisableCharacterCardButtonAll();
  engine::Vector3 GetCharacterCardPosition(int32_t index) const;
  engine::Vector3 GetSpcialMoveCardPosition(int32_t index) const;
  void OpenSpecialMoveMenu(Character* character);
  void OpenCharacterMenu();
  void EnableSpecialMoveMenuOpen(bool enabled) { f_specialMoveMenuOpenEnabled = enabled; }
  void SetSpecialMoveCards(Character* character);
  Character* GetSelectedCharacter() const { return f_selectedCharacter; }
  /// For scripts: the move that the player is to choose.
  void SetUseSpecialMoveID(int32_t ID) { f_useSpecialMoveID = ID; }
  int32_t GetUseSpecialMoveID() const { return f_useSpecialMoveID; }
  void SetColorMode(ColorMode colorMode) override;
  void SetColorModeOfSpecialMove(ColorMode colorMode, int32_t index);
  void SetColorModeOfCharacter(ColorMode colorMode, int32_t index);
  MenuSprite* GetFaceIconMenuSprite() const { return SpriteOf(MENU_GROUP_FACE_ICON); }
  void OpenButtonGuideOfSpecialMoveUseError(const engine::Vector3& position, SpecialMoveUseErrorType type);
  void OpenButtonGuide(const engine::Vector3& position, std::string_view text);
  /// The picture of an item that lies on the pitch.
  static std::string GetTextureFileName(int32_t itemID);

  // Status
  void UpdateCharacterGP(const Character* character, bool sliderMoved);
  void UpdateCharacterTP(const Character* character, bool sliderMoved);
  void UpdateCharacterStatus(bool sliderMoved);
  void UpdateCharacterAllStatus(bool sliderMoved);
  void ChangeStatusCondition();
  /// The face of somebody who was hit shakes.
  void PlayDamageEffect(const Character* character);
  void PlayDamageEffect(int32_t index);

  // Whose turn it is
  void TurnEffectPlayAnimation() { PlayTurnEffect(false); }
  void TurnOneMoreEffectPlayAnimation() { PlayTurnEffect(true); }
  void ShowTurnEffect();
  void HideTurnEffect();
  void ShowMaterialRule() { SetMaterialRuleShown(true); }
  void HideMaterialRule() { SetMaterialRuleShown(false); }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                  int32_t childMenuNo) override;

 private:
  static constexpr int32_t TURN_NUM = 4;

  MenuSprite* SpriteOf(int32_t groupNo, size_t index = 0) const;
  void SetButtonEnabled(ButtonType buttonType, bool enabled);
  bool AreCardsLocked() const;
  void SetUpPlayMode();
  void NextPlayMode();
  void CancelAiming();
  void OpenPause();
  void ClosePause();
  void UpdateControlGuide();

  void CreateCards();
  void SetUpCards();
  void HookCharacterCards();
  void ShowOnlyCardOf(const Character* character);
  void UpdateSpecialMove();
  void UpdateDecidedCard();
  void UpdateDamageEffects();
  void PlayTurnEffect(bool oneMore);
  void HideTurnSign();
  void UpdateTurnSign();
  void SetMaterialRuleShown(bool shown);
  /// The cards of the own side.
  std::vector<engine::Ref<CharacterCard>>& OwnCards();

  std::array<std::vector<engine::Ref<MenuSprite>>, MENU_GROUP_NUM> f_menuSprites;
  MenuType f_openMenuType = MenuType::Face;
  Mode f_mode = Mode::Gauge;
  bool f_gameEnded = false, f_teamDecided = false, f_teamButtonDecided = false, f_enemyInfoDecided = false;
  ControlMode f_controlMode = ControlMode::Normal;
  engine::EnumArray<ButtonType, bool> f_buttonEnables;
  bool f_controlGuideEnabled = true, f_controlGuideShowed = false;
  int32_t f_controlGuideUpdateTime = 0;
  ControlGuideType f_controlGuideType = ControlGuideType::None;
  bool f_specialMoveMenuOpenEnabled = true, f_gameFastModeEnabled = true, f_gameFastMode3Enabled = false;

  std::array<std::vector<engine::Ref<CharacterCard>>, 2> f_characterCards;
  std::array<engine::Ref<SpecialMoveCard>, SPECIAL_MOVE_CARD_NUM> f_specialMoveCards;
  engine::Ref<CharacterCard> f_decidedCharacterCard;
  int32_t f_decidedCharacterCardIndex = -1;
  engine::Ref<Character> f_selectedCharacter;
  Character::UsableSpecialMoves f_usableSpecialMoveList;
  int32_t f_useSpecialMoveID = -1;
  /// Ticks of each face's shake; -1 for none.
  std::array<int32_t, CARD_NUM> f_damageTimes{-1, -1, -1, -1, -1};
  std::array<engine::Ref<MenuSprite>, TURN_NUM> f_turnSprites;
  size_t f_turnSpriteNo = 0;
  /// The match rests while it is there.
  engine::Ref<StageDetailDialog> f_stageDetailDialog;
  bool f_paused = false;
  /// Its turn lasts.
  bool f_turnEffectShowed = false;
  /// The whole pitch is in view; if it was and is no more, the sign has made room.
  bool f_seenFromFar = false, f_turnEffectAway = false;
  bool f_materialRuleShowned = false;
};

}  // namespace Orvane
