#pragma once

#include "framework/GameTypes.h"
#include "match/hud/SpecialMoveCard.h"
#include "match/hud/SpecialMoveCloseUp.h"
#include "match/play/MoveChoice.h"
#include "match/play/SpecialMovePower.h"

namespace Orvane {

class CharacterMedalDetail;
class FormationMedal;

/// A character meets the ball: its side chooses one of its special moves, or a plain action, before the time is over. Shows the
/// match's `MoveChoice`, a card for each place, and lets a finger or a script press one.
class SpecialMoveMenu final : public Menu {
 public:
  using SpecialMove = CharacterEntity::SpecialMove;
  using SpecialMovePtr = std::shared_ptr<SpecialMove>;
  /// Ours stands at the bottom of the screen, theirs at the top.
  enum class WindowType : int32_t { MyTeam, EnemyTeam, Num };

  static constexpr int32_t CARD_NUM = MoveChoice::PLACE_MAX, USABLE_MAX = MoveChoice::MOVE_MAX;
  static constexpr int32_t PHASE_IDLE = 0, PHASE_ANIMATION = 1, PHASE_FIGURE_ZOOM = 2;
  /// Ticks between a press and the answer, in which the card's cursor blinks.
  static constexpr int32_t ANIMATION_COUNT = 4, ANIMATION_END = 5 * ANIMATION_COUNT;

  /// What a match loads beforehand.
  static std::vector<std::string_view> GetResourceNames();

  /// What the match asks the side for. With buttons a finger may answer.
  void SetSpecialMove(bool buttonControlEnabled);
  void EnableButtonControl() { f_buttonControlEnabled = true; }
  void DisableButtonControl() { f_buttonControlEnabled = false; }
  using Menu::Open;
  void Open() override { Open(+f_windowType); }
  using Menu::IsOpened;
  bool IsOpened() const override { return IsOpened(+f_windowType); }
  using Menu::Close;
  void Close() override { Close(+f_windowType); }

  // Presses a card. -1 is the plain action.
  void SelectSpecialMoveBySpecialMoveID(int32_t specialMoveID);
  void SelectSpecialMoveBySpecialMoveIndex(int32_t specialMoveIndex);
  void SelectSpecialMoveByRandom();
  bool IsSelected() const { return choice().IsMade(); }
  bool IsButtonDecided() const { return choice().IsDecided(); }
  MoveChoice::MovePtr GetSelectedSpecialMove() const { return choice().GetMove(); }
  int32_t GetSelectedSpecialMoveCardIndex() const { return choice().GetPlace(); }

  // Time
  int64_t GetTimeMicroseconds() const { return choice().timeMicroseconds; }
  int64_t GetRemainingTimeToMicroseconds() const { return choice().GetRemainingTime(); }
  int32_t GetRemainingTime() const;
  bool IsTimeLimit() const { return choice().IsTimeLimit(); }
  void StopTime() { choice().started = false; }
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
  const Character::UsableSpecialMoves& GetUsableSpecialMoveList() const { return choice().moves; }
  int32_t GetNumUsableSpecialMoves() const { return choice().moveNum; }
  const SpecialMovePtr& GetEnemySpecialMove() const { return choice().question().answered; }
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
  void OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                  int32_t childMenuNo) override;

 private:
  static constexpr int64_t SECOND = 1'000'000;
  enum Sprite : size_t { SPRITE_HEADER, SPRITE_FOOTER, SPRITE_CUTIN, SPRITE_KIZUNA, SPRITE_GUIDE, SPRITE_NUM };

  static MoveChoice& choice();
  Character& character() const { return *choice().question().character; }
  Character* opponent() const { return choice().question().opponent; }
  MenuSprite* SpriteOf(Sprite sprite) const { return f_sprites[static_cast<size_t>(f_windowType)][sprite]; }
  bool IsEnemy() const { return f_windowType == WindowType::EnemyTeam; }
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
  void LockCard(int32_t index, bool locked);
  void ZoomInFigure();
  void SetTimeShown(bool shown);

  WindowType f_windowType = WindowType::MyTeam;
  std::array<std::array<engine::Ref<MenuSprite>, SPRITE_NUM>, 2> f_sprites;
  std::array<engine::Ref<GameSpecialMoveCard>, CARD_NUM> f_specialMoveCards;
  /// The decision has been shown.
  bool f_buttonDecided = false;
  bool f_buttonControlEnabled = true, f_cancelButtonEnabled = true, f_timeShowed = true;
  int32_t f_alertStep = 0;
  bool f_overrode = false, f_zoomed = false;
  /// Percent that friends nearby add.
  int32_t f_kizunaCorrectionRate = 0;
  engine::Ref<FormationMedal> f_enemyMedal;
  std::array<engine::Ref<FormationMedal>, 4> f_kizunaMedals;
  engine::Ref<CharacterMedalDetail> f_enemyDetail;
  SpecialMoveCloseUp f_closeUp;
};

}  // namespace Orvane
