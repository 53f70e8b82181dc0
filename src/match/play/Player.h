#pragma once

#include "framework/Task.h"
#include "framework/TouchPanel.h"
#include "framework/Tween.h"
#include "match/core/MatchState.h"
#include "player/CharacterEntity.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace Orvane {

class Ball;
class Character;
class PlayTimer;
class SideGauge;
class TeamParam;
struct PassReach;

/// Steers one side, scene by scene: a person, the computer, or the opponent on another device. The controllers of a side
/// share one record, so that any of them can go on where another has stopped.
class Player : public Task {
 public:
  using Vector2 = engine::Vector2;
  using Vector3 = engine::Vector3;
  using Scene = PlayerScene;
  using PullMode = Orvane::PullMode;
  enum class ControlMode : int32_t { Manual, Auto };

  /// Where arrows stand over the ground.
  static constexpr float POSITION_OFFSET_Y_SELECTED_GUIDE = 2.4f;
  /// Task phases are the scenes' numbers; a pause has none.
  static constexpr int32_t PHASE_PAUSE = 13;

  /// What is not in the match's state: whom the side selects, keeps and receives, and how often it may play, is there.
  struct Param {
    GameTeam team = GameTeam::Left;
    GamePlayTurn playTurn = GamePlayTurn::First;
    TeamParam* teamParam = nullptr;
    engine::Ref<PlayTimer> playTimer;
    engine::Ref<SideGauge> sideGauge;

    ControlMode controlMode = ControlMode::Manual;
    engine::Ref<TouchPanel> touchPanel;
    PullMode pullMode = PullMode::Cancel;
    engine::Ref<Character> lastPassSelectedCharacter, firstPassReceiveSelectedCharacter, onlyPlayCharacter;
    std::shared_ptr<CharacterEntity::SpecialMove> useSpecialMove;
    /// A shot or pass, or tactics, have been decided.
    bool moved = false, moveCanceled = false, tacticsUsed = false;
    /// Stands still at the selected character.
    bool ballKept = false;
    bool touching = false, controlEnabled = true, controlGuideShowed = false;
    /// A finger was down when the play began.
    bool touchedBefore = false;
    bool arrowPulling = false, arrowTailPositionHolding = false, arrowTailTouched = false, arrowPassPulling = false;
    Vector3 arrowTailTouchedPosition;
    bool playTimerOpenEnabled = true, timeLimited = false, pullExtraTimeEnded = false;
    /// The player has asked for the side's tactics.
    bool tacticsAsked = false;
    bool tacticsButtonEnabled = false;
    TacticsActivation tacticsActivationConditionResult = TacticsActivation::CanActivation;
    bool specialMoveSelected = false;
    bool passCharacterSearching = false;
    bool onlyPassControlled = false, firstPassEnabled = false, passFailed = false, offenceBegan = false;
    bool GKThrowingStart = false, GKThrowingMoved = false, GKThrowingStored = false;
    bool confusion = false;
  };

  /// Null: a controller with a record of its own.
  Player(GameTeam team, GamePlayTurn playTurn, std::shared_ptr<Param> param = nullptr);

  const std::shared_ptr<Param>& GetParam() const { return f_param; }
  /// The side's numbers in the running match.
  SideState& side() const;

  // Scenes
  virtual void Init() {}
  virtual void ApplyTeamCharacters() {}
  virtual void ChangeScene(Scene scene, bool forced);
  virtual void SwitchPlayer(Player* oldPlayer);
  virtual void EndTurn();
  virtual void EndTactics();
  Scene GetScene() const { return f_scene; }
  bool IsPlaying() const { return f_playing; }
  void Pause(bool paused);
  using Task::Pause;
  /// The computer still thinks.
  virtual bool IsProcessing() const { return false; }

  GameTeam GetTeam() const { return f_param->team; }
  GamePlayTurn GetPlayTurn() const { return f_param->playTurn; }
  Character* GetSelectedCharacter() const;
  void SelectCharacter(const Character* character);
  Character* GetPassReceivedCharacter() const;
  void SetPassReceivedCharacter(const Character* character);
  bool IsMoved() const { return f_param->moved; }
  bool IsTacticsUsed() const { return f_param->tacticsUsed; }
  bool IsPassModeEnabled() const { return side().passModeEnabled; }
  bool IsTimeLimit() const { return f_param->timeLimited; }
  bool IsTouching() const { return f_param->touching; }
  bool IsPassCharacterSearching() const { return f_param->passCharacterSearching; }
  virtual void EnableControl() { f_param->controlEnabled = true; }
  void DisableControl() { f_param->controlEnabled = false; }
  virtual bool IsOffenceControlEnabled() const { return f_param->controlEnabled; }
  virtual bool IsDefenseControlEnabled() const { return f_param->controlEnabled; }

  // Aiming and playing
  void PrepareCharacterControl(Character* selectedCharacter, bool eventSent, bool pullExtraTimeCanceled);
  Character* SearchBallKeptCharacter(bool nextTurnCheck) const;
  void ChangeSelectedCharacter(Character* character, bool eventSent);
  void UpdateArrowShotPositionCenter(const Vector2& touchPoint);
  void UpdateArrowShotPositionCenterByGroundTouchPosition(const Vector3& ground);
  /// Every tick while an arrow is pulled.
  void UpdateArrowShotStatus(bool eventSent);
  void UpdateArrowPassStatus(Character* touchedCharacter, bool eventSent);
  void EnablePassMode(Character* selectedCharacter, bool eventSent);
  void DisablePassMode(bool ballPositionReseted);
  Vector3 GetKeeperThrowingPosition(const Character& selectedCharacter) const;
  /// On its way to the ball.
  bool IsGKThrowMoving() const;
  virtual void ShowRangeOfKeeperThrow(Character* character);
  virtual void HideRangeOfKeeperThrow();
  virtual void SetPullMode(PullMode pullMode) { f_param->pullMode = pullMode; }
  void Shot(Character* selectedCharacter, bool eventSent);
  void Pass(Character* selectedCharacter, Character* passReceivedCharacter);
  void PlayAction();
  void StartTactics();
  struct Cancel {
    /// The side sees again what it can do.
    bool effectShowed = true;
    bool eventSent = false;
    /// Whoever keeps the ball is selected next.
    bool passModeReturned = true;
    bool resetGkThrowing = true;
    /// In its extra time a pull that is given up ends the turn.
    bool pullExtraTimeCanceled = true;
  };
  void CancelControl(const Cancel& cancel);
  void ResetArrow();
  void HideArrow(bool arrowCircleHiddon);
  bool IsArrowShown() const;
  void ResetBallPosition();
  bool IsObjectMoving() const;
  Character* SearchPassCaughtCharacter(const Character& passedCharacter, const Vector3& ballPosition, float ballRadius) const;

  // Who can be passed to, measured beside the main thread
  void SearchPassRange(bool nextTurnCheck);
  void PrepareTurnStart();
  void PrepareAddTurnPassState();
  void SearchCharacterInPassRange();

  // Time, turns and stock
  void SetPlayTimer(PlayTimer* playTimer);
  PlayTimer* GetPlayTimer() const;
  void SetSideGauge(SideGauge* sideGauge);
  SideGauge* GetSideGauge() const;
  void OpenPlayTimer();
  void ClosePlayTimer();
  void StartPlayTimer();
  void StopPlayTimer();
  void ResetPlayTimer();
  void ApplyPlayTimeLimit();
  void UpdateElapsedPlayTime();
  void ResetTurnContinueCount() { side().turnContinueCount = 0; }
  void AddTurnContinueCount(int32_t count) { side().turnContinueCount += count; }
  int32_t GetRemainingTurnContinueCount() const { return side().turnContinueCountMax - side().turnContinueCount; }
  void SetRemainingPlayCount(int32_t count) { side().remainingPlayCount = std::max(count, 0); }
  int32_t GetRemainingPlayCount() const { return side().remainingPlayCount; }
  void AddRemainingPlayCount(int32_t count) { SetRemainingPlayCount(GetRemainingPlayCount() + count); }
  void AddPenguinGuardCount();
  void SubPenguinGuardCount();
  bool IsPenguinGuardEnabled() const { return side().penguinGuard > 0; }
  void PlayOhajikiMode();
  /// All that they cost has been saved up, and the turn is not one for bare fingers.
  bool CanUseTactics() const;
  /// Shows whether the side's tactics can be used in this offence.
  void EnableTacticsButton();

  // Where touches come from
  Vector2 GetTouchPosition(int32_t fingerNo, TouchPanel::PositionType positionType) const;
  TouchPanel::TouchStatus GetTouchStatus(int32_t fingerNo) const;
  void SetTouchMode(ControlMode controlMode);
  void SetTouchPositionOfAutoControl(const Vector2& viewPosition);
  void MoveTouchPositionOfAutoControl(const Vector2& viewPosition, const MoveTiming& timing);
  void ResetTouchPositionOfAutoControl();
  bool IsTouchPositionMovingOfAutoControl() const;
  bool IsTouchingMenu(const Vector2& touchPoint, bool gaugesIncluded = true) const;

  // What the pitch shows for the side
  void ShowEffectGuides(bool forced);
  void RenewGuides();
  void HideGuideBalloon();
  void HideEffectRange();
  /// Whom the sign means that is seen over that place; null where none is.
  Character* FindOwnerOfSign(const Vector3& ground) const;

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  using Task::Exit;
  void Exit() override;

 protected:
  // The scenes' own hooks, once a tick with the ticks in the scene.
  virtual void OnOffenceControlBegan() {}
  virtual void OnOffenceControl(int32_t updateTime) {}
  virtual void OnOffenceAction(int32_t updateTime) {}
  virtual void OnTimeOver() {}
  virtual void OnDefenseControl(int32_t updateTime) {}
  virtual void OnShootControl(int32_t updateTime) {}
  virtual void OnDribbleControl(int32_t updateTime) {}
  virtual void OnBlockControl(int32_t updateTime) {}
  virtual void OnCatchControl(int32_t updateTime) {}
  virtual void OnPass() {}
  virtual void OnPassComboControl(int32_t updateTime) {}
  virtual void OnShootChainControl(int32_t updateTime) {}
  virtual void OnGameStart(int32_t updateTime) {}
  virtual void OnGameResult(int32_t updateTime) {}

  /// If the player has asked for them: true when they are on.
  bool UseTactics();
  void OpenSpecialMoveMenu(bool buttonEnabled, bool autoTimeUpdateEnabled, bool menuSkip);
  /// Takes up what has been chosen. When the time is over, that is the plain action.
  void TakeSpecialMove();
  PlayClock& playClock() const { return side().playClock; }
  void SetShotCancelEffect(const Vector3& position);
  /// Lays the ball back to where the turn has begun.
  void ReturnBall();
  void ReleaseBall();

  const std::shared_ptr<Param> f_param;
  Scene f_scene = Scene::None;
  int32_t f_controlTime = 0;
  bool f_playing = false;

 private:
  using Hook = void (Player::*)(int32_t);

  /// A scene of which nothing but its hook is asked.
  void Control(Hook hook) { (this->*hook)(f_controlTime++); }
  /// For who is selected; a confused one is played by somebody else.
  void Contest(Hook hook);
  void Offense();
  void BeginOffence();
  void StartPullExtraTime();
  void EndOffenceByTime();
  void ResetControlFlags();
  TouchPanel* GetTouchPanel(int32_t fingerNo) const;
  void OnPassRangeMeasured(CharacterNo no, const PassReach& reach);

  void ApplyBallKeptEffect(Character* selectedCharacter);
  void KeepBall();
  void PutBallMark();
  Vector3 MoveGoalKeeperNearBall();
  void BeginGKThrowing();
  void UpdateGKThrowing();
  void ResetGKThrowing(Character& keeper);
  void PlayActionShot(Character& selected);
  void PlayActionPass(Character& passer);

  void ShowGuideBalloonOfSpecialMove(bool forced);
  void ShowGuideBalloonOfPass(bool forced);
  void ShowGuideBalloonOfPassAndPassCombo(const Character& selected);
  void HideGuideBalloonOfPass();
  void ShowBallGuide(const Character& selected);
  void HideBallGuide();
  void ResetMedalBalloonAnimationTime();
  bool IsSpecialShotOffered(const Character& character) const;
  void ShowEffectRange(Character& character);
  void ShowEnemyEffectRangeSpecialMove();
  void HideEffectRangeOfBallKeep(const Character* excludeCharacter);
  void HideEnemyEffectRange();
  void HideSelectedCursor();
  void UpdateBallGuide();
};

}  // namespace Orvane
