#pragma once

#include "framework/GameTypes.h"
#include "match/hud/SpecialMoveCard.h"
#include "match/hud/SpecialMoveCloseUp.h"
#include "match/play/Character.h"
#include "match/play/SpecialMovePower.h"

namespace Orvane {

class CharacterMedalDetail;
class FormationMedal;

/// A character meets the ball: its side chooses one of its special moves, or a plain action, before the time is over. A
/// side's controller opens it and asks for the answer; whatever decides, a finger, the computer or the other phone, presses
/// a card.
class SpecialMoveMenu final : public Menu {
 public:
  using SpecialMove = CharacterEntity::SpecialMove;
  using SpecialMovePtr = std::shared_ptr<SpecialMove>;
  /// Ours stands at the bottom of the screen, theirs at the top.
  enum class WindowType : int32_t { MyTeam, EnemyTeam, Num };

  static constexpr int32_t CARD_NUM = 7, USABLE_MAX = CARD_NUM - 1;
  static constexpr int32_t PHASE_IDLE = 0, PHASE_ANIMATION = 1, PHASE_FIGURE_ZOOM = 2;
  /// Ticks between a press and the answer, in which the card's cursor blinks.
  static constexpr int32_t ANIMATION_COUNT = 4, ANIMATION_END = 5 * ANIMATION_COUNT;

  /// What a match loads beforehand.
  static std::vector<std::string_view> GetResourceNames();

  // Set-up, in this order; then `Open()`
  void SetWindowType(WindowType windowType) { f_windowType = windowType; }
  /// Skipped: the choice is made without the player seeing it.
  void SetSpecialMove(Character* selectedCharacter, Character* enemyCharacter, PlayerScene scene, SpecialMovePtr enemySpecialMove, bool menuSkip);
  void EnableButtonControl() { f_buttonControlEnabled = true; }
  void DisableButtonControl() { f_buttonControlEnabled = false; }
  void EnableAutoUpdateTime() { f_autoUpdateTimeEnabled = true; }
  void DisableAutoUpdateTime() { f_autoUpdateTimeEnabled = false; }
  using Menu::Open;
  void Open() override { Open(+f_windowType); }
  using Menu::IsOpened;
  bool IsOpened() const override { return IsOpened(+f_windowType); }
  using Menu::Close;
  void Close() override { Close(+f_windowType); }

  // Choice. -1 is the plain action.
  void SelectSpecialMoveBySpecialMoveID(int32_t specialMoveID);
  void SelectSpecialMoveBySpecialMoveIndex(int32_t specialMoveIndex);
  void SelectSpecialMoveByRandom();
  /// At once, for a skipped menu.
  void DecideSpecialMoveBySpecialMoveID(int32_t specialMoveID);
  bool IsSelected() const { return f_selected; }
  bool IsButtonDecided() const { return f_buttonDecided; }
  const SpecialMovePtr& GetSelectedSpecialMove() const { return f_selectedSpecialMove; }
  int32_t GetSelectedSpecialMoveCardIndex() const { return f_selectedSpecialMoveCardIndex; }

  // Time
  void SetTimeLimit(int32_t seconds) { f_timeLimitMicroseconds = seconds * SECOND; }
  int64_t GetTimeLimitMicroseconds() const { return f_timeLimitMicroseconds; }
  void SetTimeMicroseconds(int64_t time);
  int64_t GetTimeMicroseconds() const { return f_timeMicroseconds; }
  int64_t GetRemainingTimeToMicroseconds() const { return f_timeLimitMicroseconds - f_timeMicroseconds; }
  int32_t GetRemainingTime() const { return static_cast<int32_t>(f_timeLimitMicroseconds / SECOND - f_timeMicroseconds / SECOND); }
  bool IsTimeLimit() const { return f_timeMicroseconds >= f_timeLimitMicroseconds; }
  void ResetTime();
  void StartTime() { f_started = true; }
  void StopTime() { f_started = false; }
  void ShowTime() { SetTimeShown(true); }
  void HideTime() { SetTimeShown(false); }

  // Cards. Scripts lock all but the one that the player is to press.
  void EnableButtonAll();
  void DisableButtonAll(bool forced);
  void SetButtonEnabledBySpecialMoveIndex(int32_t index, bool enabled);
  void EnableButtonCancel() { SetButtonCancelEnabled(true); }
  void DisableButtonCancel() { SetButtonCancelEnabled(false); }
  void InvalidateButtonAll(bool invalidated);
  void InvalidateButtonBySpecialMoveIndex(int32_t index, bool invalidated);
  void InvalidateButtonCancel(bool invalidated);

  /// That the choice may still stop.
  static bool IsShotInFlight();
  const Character::UsableSpecialMoves& GetUsableSpecialMoveList() const { return f_usableSpecialMoveList; }
  int32_t GetNumUsableSpecialMoves() const { return f_numUsableSpecialMoves; }
  const SpecialMovePtr& GetEnemySpecialMove() const { return f_enemySpecialMove; }
  engine::Vector3 GetSpcialMoveCardPosition(int32_t index) const;
  engine::Vector3 GetTutorialGuidePosition() const;
  /// Whoever has decided comes near, and the cards go; the menu is closed when the clip begins.
  void PlayAnimationZoomInFigure();
  /// How far the cards push their bar.
  float GetCorrectionValue() const;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t childMenuNo) override;

 private:
  static constexpr int64_t SECOND = 1'000'000;
  enum Sprite : size_t { SPRITE_HEADER, SPRITE_FOOTER, SPRITE_CUTIN, SPRITE_KIZUNA, SPRITE_GUIDE, SPRITE_NUM };

  MenuSprite* SpriteOf(Sprite sprite) const { return f_sprites[static_cast<size_t>(f_windowType)][sprite]; }
  bool IsEnemy() const { return f_windowType == WindowType::EnemyTeam; }
  void SearchMoves(PlayerScene scene);
  void ShowMove(int32_t index, const SpecialMovePower* enemyPower);
  void ShowCancelCard(PlayerScene scene);
  void ShowGuide(PlayerScene scene);
  float GetPowerHeight() const;
  /// The panels with both powers make room for the cards.
  void PlacePowerMenu();
  void CreateMedals();
  void ShowOpponent();
  void HideOpponent();
  void PlaceHeader(MenuSprite& header) const;
  void ShowKizuna();
  void HideKizuna();
  void UpdateTime();
  void UpdateAlert();
  void BlinkCursor();
  void SetButtonCancelEnabled(bool enabled);
  void ZoomInFigure();
  void SetTimeShown(bool shown);

  WindowType f_windowType = WindowType::MyTeam;
  std::array<std::array<engine::Ref<MenuSprite>, SPRITE_NUM>, 2> f_sprites;
  std::array<engine::Ref<GameSpecialMoveCard>, CARD_NUM> f_specialMoveCards;
  engine::Ref<Character> f_selectedCharacter, f_enemyCharacter;
  Character::UsableSpecialMoves f_usableSpecialMoveList;
  /// The card after the last move is the plain action.
  int32_t f_numUsableSpecialMoves = 0;
  SpecialMovePtr f_selectedSpecialMove, f_enemySpecialMove;
  int32_t f_selectedSpecialMoveCardIndex = -1;
  bool f_selected = false, f_buttonDecided = false, f_started = false, f_autoUpdateTimeEnabled = true;
  int64_t f_timeMicroseconds = 0, f_timeLimitMicroseconds = -1;
  bool f_buttonControlEnabled = true, f_cancelButtonEnabled = true, f_timeShowed = true;
  int32_t f_alertStep = 0;
  bool f_menuSkip = false, f_overrode = false, f_zoomed = false;
  /// Percent that friends nearby add.
  int32_t f_kizunaCorrectionRate = 0;
  engine::Ref<FormationMedal> f_enemyMedal;
  std::array<engine::Ref<FormationMedal>, 4> f_kizunaMedals;
  engine::Ref<CharacterMedalDetail> f_enemyDetail;
  SpecialMoveCloseUp f_closeUp;
};

}  // namespace Orvane
