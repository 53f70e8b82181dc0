#pragma once

#include "engine/EnumArray.h"
#include "framework/Define.h"
#include "framework/Task.h"
#include "match/core/MatchState.h"
#include "match/core/Turns.h"
#include "match/play/Match.h"
#include "match/play/SpecialMovePower.h"
#include "player/CharacterEntity.h"

#include <array>
#include <functional>
#include <initializer_list>
#include <limits>
#include <memory>
#include <vector>

namespace Orvane {

namespace Network::Connector {
class GameRetire;
}

class Ball;
class COMPlayer;
class Character;
class CharacterChangeEffect;
class CharacterMotion;
class FieldObject;
class FormationGuide;
class GameFixedItemGimmick;
class GameGuardGimmick;
class GameInfo;
class GameItemGimmick;
class GameResult;
class GameSaveData;
class GameScoreAttack;
class GimmickObject;
class GoalMoment;
class GoalPerformance;
class HalfTime;
class HumanPlayer;
class KizunaSpurt;
class ManagerEffect;
class MatchTalk;
class NetworkInformation;
class NetworkPlayer;
class OKDialog;
class PlayTimer;
class Player;
class RecordManager;
class RivalryEffect;
class SideGauge;
class SpecialMove;
class Tactics;
class TeamParam;
class Telop;
class YesNoDialog;
class ZqRigidBody;
struct FieldInfo;
struct FormationPositionInfo;
struct GameSnapshot;
struct StageInfo;
struct TacticsInfo;
struct TrainingPositionInfo;
struct TutorialCharacterPositionInfo;
struct TutorialPositionInfo;

/// The match: builds it, leads it through its phases, and tells everybody what has happened. The numbers that rules work on
/// lie in `Match()`. Its sources are split by topic: `Game.cpp`, `GameBuild.cpp`, `GameTurns.cpp`, `GameGoals.cpp` ...
class Game final : public Task {
 public:
  using Vector3 = engine::Vector3;
  using Vector2 = engine::Vector2;
  using Team = GameTeam;
  using Half = GameHalf;
  using PlayTurn = GamePlayTurn;
  using Member = GameMember;
  using ViewMode = GameViewMode;
  using PlayMode = GamePlayMode;
  using ClipType = GameClipType;
  using BlockType = GameBlockType;
  using ShootType = GameShootType;
  using Move = CharacterEntity::SpecialMove;
  using MovePtr = std::shared_ptr<Move>;
  using SpecialMoveType = Define::SpecialMoveType;
  using Characters = std::vector<engine::Ref<Character>>;

  struct GoalHistory {
    /// The shooter's side, which has conceded an own goal.
    Team team = Team::Left;
    Half half = Half::First;
    int32_t characterID = -1;
    int32_t gameTime = -1;
    bool ownGoal = false;
  };

  static constexpr int32_t EXIT_CODE_PLAYEND = 0, EXIT_CODE_RETRY = 1, EXIT_CODE_PLAYEND_HOME = 2, EXIT_CODE_REPEAT = 3;
  static constexpr float BALL_MODEL_RADIUS = 1.65f;
  static constexpr int32_t SHOT_COUNT_ADD_DELAY_FRAME = 2, DEVICE_SLEEP_DISABLE_TIME_BY_RESULT = 900;
  static constexpr int32_t POSITION_CORRECT_LIMIT_TIME = 60, STATUS_CONDITION_SWITCH_TIME = 30, TACTICS_WAIT_TIME = 30;
  static constexpr std::string_view COM_CONFUSION_FILE = "com_confusion";

  /// Numbers are kept in snapshots.
  enum Phase : int32_t {
    PHASE_WAIT, PHASE_TIPS_OPEN, PHASE_FIRST_TURN_SELECT, PHASE_LOAD, PHASE_TIPS_CLOSE, PHASE_FADE_IN, PHASE_FADE_OUT,
    PHASE_KICKOFF, PHASE_TELOP_BEFORE_PLAY, PHASE_PLAY, PHASE_BALL_MOVE, PHASE_BALL_PASS, PHASE_BALL_SHOOT,
    PHASE_BALL_DRIBBLE, PHASE_BALL_BLOCK, PHASE_BALL_CATCH, PHASE_RIVALRY, PHASE_PASS, PHASE_PASS_COMBO, PHASE_PASS_CUT,
    PHASE_SHOOT_CHAIN, PHASE_BLOWOFF_END_WAIT, PHASE_POSITION_CORRECT, PHASE_PASS_COURSE_SEARCH, PHASE_EFFECT_END_WAIT,
    PHASE_TURN_END_WAIT, PHASE_TIME_OVER, PHASE_GOAL, PHASE_HALF_TIME, PHASE_RESULT, PHASE_VS, PHASE_MEDAL_IN,
    PHASE_MANAGER_EFFECT, PHASE_HALFTIME_RESULT_OPEN, PHASE_HALFTIME_RESULT_CLOSE, PHASE_FOUL, PHASE_TURN_CHANGE,
    PHASE_TURN_CHANGE_CLOSE, PHASE_TURN_CHANGE_SYNC, PHASE_TURN_CONTINUE, PHASE_END_CONNECT = 41, PHASE_GAME_SET,
    PHASE_THREE_FOUL, PHASE_CHARACTER_CHANGE, PHASE_GIMMICK_MOVE, PHASE_SPECIAL_MOVE_PLAY, PHASE_TACTICS_PLAY,
    PHASE_GOAL_PERFORMANCE_PLAY, PHASE_TUTORIAL_CHARACTER_RESET, PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE,
    PHASE_SWITCH_POSITION, PHASE_SPECIAL_MOVE_SELECT, PHASE_CHANGE_FORMATION, PHASE_MATCH_TALK,
    PHASE_ENEMY_CHARACTER_CHANGE, PHASE_ENEMY_SWITCH_POSITION, PHASE_FRIEND_BATTLE_END, PHASE_ENEMY_CHANGE_FORMATION,
    PHASE_NETWORK_BATTLE_DISCONNECTION, PHASE_TURN_SKIP, PHASE_TUTORIAL, PHASE_COUNTER_SHOOT
  };

  Game();
  ~Game() override;

  void OnAwake() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnResume() override;
  void OnPause(bool paused) override;
  void OnBackKey() override;

  // Time
  int64_t GetReferenceTimeMicroseconds() const { return f_referenceTimeMicroseconds; }
  /// Since the last tick, times the whole part of the time scale.
  int64_t GetReferenceTimeDiffMicroseconds() const;
  void SetGameSpeed(GameSpeed gameSpeed);
  bool IsGameSpeedUpped() const;
  void ResetMovieGameSpeed();

  // Sides and turns
  TeamParam* GetTeamParam(Team team) const;
  Player* GetPlayer(Team team) const;
  Player* GetPlayer(PlayTurn playTurn) const;
  Player* GetActivePlayer() const;
  Team GetPlayingTeam() const { return Turns::PlayingTeam(Match().turn); }
  Team GetNotPlayingTeam() const { return Turns::NotPlayingTeam(Match().turn); }
  PlayTurn GetPlayTurn() const { return Match().turn.playTurn; }
  Half GetHalf() const { return Match().turn.half; }
  void ForceFirstTeam(Team team) { f_forcedFirstTeam = team; }
  PlayTurn GetPlayTurn(Team team) const { return team == Match().turn.firstPlayTeam ? PlayTurn::First : PlayTurn::Second; }
  void NextTurn(Team playedTeam);
  void ChangeTurn(Team team);
  void ResetOnceAgainMyTurn(Team team);
  void ResetRestCount(Team team) { Turns::ResetRestCounts(Match(), team); }
  /// Everything as it has to be when a side may act: at each turn, and when a side goes on.
  void ResetPlay();
  void EnablePlayerControl();
  void DisablePlayerControl();
  void ResetSemiAuto();
  static Define::Direction GetDirectionOfTeam(Half half, Team team);
  Define::Direction GetDirectionOfPlayingTeam() const;
  bool IsOffenceOnTop(Team team) const;
  bool ExistsBallInCoat(Team team) const;

  // Rules
  void EnableProhibition(Define::Prohibition prohibition) { Match().rules.prohibitions[prohibition] = true; }
  void DisableProhibition(Define::Prohibition prohibition) { Match().rules.prohibitions[prohibition] = false; }
  bool IsProhibition(Define::Prohibition prohibition) const { return Match().rules.IsProhibition(prohibition); }
  bool IsTutorial() const;
  bool IsFriendBattle() const;
  /// Records and missions count this match.
  bool IsMissionCheck() const;
  /// Null where nobody counts: in tutorials, among friends, and on trial.
  RecordManager* GetRecords() const;
  bool IsLevelForceRule() const;
  bool IsCOMOnlyNetworkBattle() const;
  bool IsFaul() const { return Match().rules.foulEnabled && Match().turn.playCount < 2; }
  /// Stages with places of their own for everybody start without a pass.
  bool IsPassStartRuleEnabled() const;
  bool IsOhajikiModeEnabled() const { return Match().rules.ohajikiMode; }
  /// For the turn that begins: a plain flick, without any special action.
  void EnableOhajikiMode();
  void DisableOhajikiMode();
  void AddOhajikiPoint(Team team, int32_t point);
  /// Of the sides that have just used them.
  void ResetOhajikiPoint();

  // Characters
  Characters& GetCharacters(Team team) const;
  Character* SearchCharacter(Team team, int32_t characterID) const;
  Character* SearchCharacter(const CharacterEntity* characterEntity) const;
  Team SearchCharacterTeam(const CharacterEntity* characterEntity) const;
  Character* GetGoalKeeper(Team team) const;
  Character* GetLastShootedCharacter() const;
  Character* GetSelectedCharacter() const { return ToCharacter(Match().turn.selected); }
  Character* GetPassedCharacter() const { return ToCharacter(Match().turn.passed); }
  Character* GetPassedSkillCharacter() const { return ToCharacter(Match().turn.previousPassed); }
  Character* GetItemGetCharacter() const { return ToCharacter(Match().turn.itemGet); }
  bool ExistsCharacterInMyTeam(const Character* character) const;
  int32_t GetNumTeamMembers(Team team, Member targetMember) const;
  std::shared_ptr<CharacterEntity> GetCharacterEntity(Team team, int32_t characterID) const;
  void AddUnusableCharacterIDList(int32_t characterID);
  const std::vector<int32_t>& GetUnusableCharacterIDList() const { return f_unchangeableCharacterIDs; }
  void SetEndPlayOfCharacter(Team team, bool ended, const Character* excludedCharacter);
  void EndPlayOverridePartnerCharacters(Character* character, const Move* specialMove);
  /// Of both sides for `None`.
  void ResetCharacterPose(Team team);
  void SetCharacterPose(int32_t poseType, Team team);
  void UpdateKizunaSpurt();
  void ShowCharacters();
  void HideCharacters();
  void ShowTrailEffects();
  void HideTrailEffects();
  void EnableHitEffectOfCharacters();
  void DisableHitEffectOfCharacters();
  /// Sweat and stars: only while a side may act.
  void ShowCharacterStatusEffects();
  void HideCharacterStatusEffects();
  void SetVisibleOfCharacterGuidEffect(Team team, bool visible, bool animationPlay);
  void SetCharacterViewMode(CharacterViewMode viewMode, bool forced);
  void ResetStatusCondition();
  /// The middle one of the side picks up what appears on the pitch.
  void ChangeItemGetCharacter(Team team);
  void ResetSpecialSelectedAll();
  void ResetCharacterFriction(Team team);
  void ResetInactiveCharacterFriction();

  // GP, TP and damage
  void AddTPOfCharacter(Character* character, int32_t TP, bool characterGaugeShowed, bool effectEnabled);
  void AddTPAtShot(Team team, Character* shotCharacter, bool effectEnabled);
  void AddTPAtTurnStart(Team team);
  void AddTurnStatusCondition();
  void SetTTP(Team team, int32_t TTP, bool gaugeMoving);
  void AddTTP(Team team, int32_t addTTP, bool gaugeMoving);
  /// Percent that the side's tactics cost less.
  int32_t GetReduceTTP(Team team) const;
  int32_t GetTacticsTTP(Team team) const;
  /// Tactics are paid with a full gauge.
  void ApplyMaxTTP(Team team);
  /// Skills that act on the team, anew. Both sides for `None`.
  void ResetCharacterCorrectionSkill(Team team);
  struct BlowOff {
    /// Pushed away from here, or along an angle.
    const Vector3* position = nullptr;
    float angle = 0;
    bool motionPlayed = true;
  };
  void StrikeBySpecialMove(Character& attacker, Character& target, const Move& specialMove, const BlowOff& blowOff, bool skillsIncluded = false);
  /// The burst of an element, or of a move's.
  void PlayAttributeEffect(Define::AttributeEffect attribute, const Vector3& position, CollisionEffectSize size);
  void PlayAttributeEffect(const Move& specialMove, const Character& user, const Vector3& position, CollisionEffectSize size);
  /// What was dealt.
  int32_t AddDamageOfCharacter(Character* attackCharacter, Character* targetCharacter, const Vector3& velocity,
                               CharacterDamageType damageType, Define::StatusCondition statusConditionIcon);
  void AddDamageGP(Character* targetCharacter, int32_t damageGP, bool shownShockEffect, Define::StatusCondition statusCondition);
  /// Falls where it stands.
  static constexpr float NO_BLOW_OFF_ANGLE = std::numeric_limits<float>::max();
  /// The angle points to the attacker.
  void BlowOffCharacter(Character* targetCharacter, float angle, Define::BlowOffLevel level, bool sePlayed, bool motionPlayed, float forceOffsetZ);
  /// Away from the line of a shot.
  float CalcShotBlowOffAngle(const Character& character) const;
  bool IsEmptyGPOrTP(Team team) const;
  void RecoveryGPAndTP(Team team);

  // Ball
  Ball* GetBall() const;
  bool IsBallKeptTeam(Team team) const { return Match().side(team).ballKept; }
  void SetBallKeptTeam(Team team, bool kept) { Match().side(team).ballKept = kept; }
  void ClearBallKeptTeam();
  bool IsBallKeptCharacter(const Character* character) const;
  bool IsFreeBall() const { return Match().turn.freeBall; }
  bool IsBallStoleByDribble() const { return f_ballStoleByDribble; }
  bool IsPassAllowed() const { return Match().ball.passed && !Match().ball.hitPenguin; }
  void StartDribble(Character* dribbleCharacter, DribbleType dribbleType);
  void CancelDribble(Ball* ball, bool cameraTracking, RigidBodyType rigidBodyType);
  void CancelDribble(Character* character, bool cameraTracking, RigidBodyType rigidBodyType);
  Vector3 GetAttackedGoalPosition() const;
  /// Lets bodies move.
  void EnableWorld(bool enabled);
  /// The camera keeps them in the picture.
  void Track(std::initializer_list<FieldObject*> targets);
  /// Nobody carries the ball any more.
  void ResetBallHook();
  void ResetFieldObject();
  void SyncRigidbodyToFieldObject(bool synced);
  void CopyFieldObjectPositionToRigidBodyPosition();
  void ResetVelocityOfFieldObject();
  void ResetVelocityOfOtherThanDynamicFieldObject();
  /// Only the goal that the playing side attacks lets the ball in.
  void ResetBallInGoal();
  bool IsVelocityUpdating() const;
  bool IsCharacterMoving() const;
  bool IsCharacterHitting() const;
  bool IsShiftPositionUpdating() const;
  void CorrectShootBallPosition(const Vector3& centerPosition, float maxDistance);
  void ResetCorrectShootBallPosition(bool returnPositionOfBall);

  // Contests of special moves
  SpecialMoveResult CalcSpecialMoveBattleResult(const MovePtr& specialMove);
  void SetSpecialMoveResult(SpecialMoveType type, SpecialMoveResult result) { f_specialMoveResults[type] = result; }
  SpecialMoveResult GetSpecialMoveResult(SpecialMoveType type) const { return f_specialMoveResults[type]; }
  void ResetSpecialMoveResults() { f_specialMoveResults.values.fill(SpecialMoveResult::None); }
  void SetSpecialMove(SpecialMoveType type, MovePtr specialMove) { f_specialMoves[type] = std::move(specialMove); }
  const MovePtr& GetSpecialMove(SpecialMoveType type) const { return f_specialMoves[type]; }
  const MovePtr& GetAttackSpecialMove() const { return f_attackSpecialMove; }
  const MovePtr& GetDefendSpecialMove() const { return f_defendSpecialMove; }
  /// `Shoot` to `Keeper`.
  SpecialMovePower& GetSpecialMovePower(SpecialMoveType type) { return f_specialMovePowers[type]; }
  MovePtr GetNomralSpecialMove(SpecialMoveType type, Character* parentCharacter);
  MovePtr GetCounterShootSpecialMove(const Move& counterSpecialMove, Character* character);
  void SetCounterBasePower(int32_t power) { f_counterBasePower = power; }
  float GetSpecialMoveShootPowerAfterBlock() const { return f_specialMoveShootPowerAfterBlock; }
  void SetLastPowerDownDistance(float distance) { f_lastPowerDownDistance = distance; }
  Character* GetCounterDamagedCharacter() const { return ToCharacter(f_counterDamagedCharacter); }
  void SetCounterDamagedCharacter(const Character* character);
  Team GetLastSpecialMoveBattleWinTeam() const { return f_lastSpecialMoveBattleWinTeam; }
  void SetLastSpecialMoveBattleWinTeam(Team team);
  Team GetSpecialMoveRouletteForcedWinTeam() const { return f_specialMoveRouletteForcedWinTeam; }
  void SetSpecialMoveRouletteForcedWinTeam(Team team) { f_specialMoveRouletteForcedWinTeam = team; }
  Define::KeeperSpecialMoveBattleType GetShootVsKeeperType() const;
  SpecialMoveType GetFirstAttackSpecialMoveType() const { return Match().turn.firstAttackType; }
  SpecialMoveUseTiming GetCharacterSpecialMoveUseTiming(const Character* character) const;
  void SetSpecialMoveUseTiming(Team team, SpecialMoveUseTiming useTiming) { f_specialMoveUseTimings[static_cast<size_t>(+team)] = useTiming; }
  void SetSpecialMoveSelected(Team team, SpecialMoveType type, bool selected);
  /// With what a ranking adds to it.
  int32_t GetMySpecialMoveTotalPower(const StageInfo& stageInfo) const;
  void PlayJudgeEffect(BlockType type, const Character& defender, SpecialMoveResult result);
  void PlaySpecialMoveClip(MovePtr playSpecialMove, SpecialMovePlayMode playMode);
  bool IsSpecialMoveMenuSkip(const Character* character) const;

  // Formations and places
  void SetFormation(Team team, Half half, bool passStart, int32_t formationID);
  void MoveFormation(Team team, Half half, bool kickoff, int32_t formationID);
  void ResetFirstPassCharacter(Team team, int32_t formationID);
  void SetBallPosition();
  void ResetField(FieldResetType fieldResetType);
  void ResetFieldGoalAfter();

  // Items and gimmicks
  float GiveItemFast(int32_t itemID, Character* character, Team team);
  /// By the player's side in this match; -1 for what is no item.
  static int32_t GetUsedItemCount(Define::GameItem gameItem);
  static int32_t GetUsedItemCount(int32_t gimmickID);
  /// Goals are not all that counts where a match is about these.
  void CollectPointItem(const GimmickInfo& item, Team team);
  void OnRecoveryItemGot(const Character* character, const GimmickInfo& item);
  void EventHitPenguin();
  void ResetItemGimmickPosition(GimmickObject& itemGimmick);
  void ResetGimmickEntryTurn();
  void SetTeamWhereSpecialItemAppeared(Team team);
  GameItemGimmick* GetItemGimmick() const;
  void DeleteTurnAdditionalItemGimmick();
  GameFixedItemGimmick* GetFixedItemGimmick() const;

  // Goals and the end
  const std::vector<GoalHistory>& GetGoalHistoryList() const { return f_goalHistoryList; }
  Team GetLastScoredTeam() const { return Match().turn.lastScoredTeam; }
  bool IsOwnGoal() const;
  /// Its side leads, or trails. Neither for somebody who is not on the pitch.
  bool IsWinTeamCharacter(const CharacterEntity* characterEntity) const { return CalcScoreLead(characterEntity) > 0; }
  bool IsLoseTeamCharacter(const CharacterEntity* characterEntity) const { return CalcScoreLead(characterEntity) < 0; }
  bool IsGameCleared() const { return f_gameCleared; }
  bool IsWeakened() const { return f_weakened; }
  /// Null but in score attacks and mini conventions.
  GameScoreAttack* GetScoreAttack() const { return f_gameScoreAttack.get(); }
  void FinishGame();
  /// A goal that counts.
  void AddScore();
  /// After a goal: whether it decides the match.
  bool IsGameFinished();

  // Scripts lead the match
  /// Everybody is there, and somebody steers each side.
  bool IsReady() const { return f_players[0] != nullptr; }
  /// Where all stand from the next restart on; the formations' own places when there is no such lesson.
  void SetTutorialPositionInfo(int32_t tutorialPositionID);
  void ToPlay();
  void ToTurnEnd() { SetPhase(PHASE_TURN_END_WAIT); }
  void ToTurnChange() { SetPhase(PHASE_TURN_CHANGE); }
  void TransitionToGameClear();
  /// For those who make the game: the same match from its start.
  void DebugResetGame();
  void ResetTutorialCharacter() { SetPhase(PHASE_TUTORIAL_CHARACTER_RESET); }
  void SetGoalClipPlay(bool enabled, bool scoreAdditionEnabled);
  bool goalClipPlayEnabled = true, goalScoreAdditionEnabled = true, formationResetAfterGoalEnabled = true;
  bool turnStartTelopPlayEnalbed = true, turnGuideEnabled = true;
  bool characterChangeEnable = false;

  // Snapshot
  /// A save point. Only a match that the server knows is written.
  void SaveGameData();
  void StoreGameSaveData(GameSaveData& saveData);
  void RestoreGameSaveData(const GameSaveData& saveData);
  void StoreUsedSpecialMove(GameSaveData& saveData);
  void RestoreUsedSpecialMove(const GameSaveData& saveData);
  /// Where the match would go on from now.
  void SaveGameRandomSeeds();
  void LoadGameRandomSeeds(const GameSaveData& saveData);
  /// An exchange of special moves: a match that was cut here begins it again.
  static constexpr bool IsSpecialMoveRestorePhase(int32_t phase) {
    return (phase >= PHASE_BALL_SHOOT && phase <= PHASE_RIVALRY) || phase == PHASE_PASS_COMBO || phase == PHASE_SHOOT_CHAIN;
  }
  void SetRestorePhase(int32_t phaseNo) { f_restorePhase = phaseNo; }

  // Events that others raise
  void OnGameStarted();
  /// The goal stands on the board.
  void OnScored();
  void OnGameFinished();
  void OnPassSucceeded();
  void OnTacticsUsed(Player* player, const TacticsInfo& tacticsInfo);
  void OnSpecialMoveUsed();
  void OnSpecialMoveSucceeded(Character* character, const SpecialMoveInfo* specialMoveInfo);
  void OnSpecialMovePowerCalculated(Character* character, const Move* specialMove, const SpecialMovePower& power);
  void OnSpecialMoveCalcSuccess(const Character* character, const Move* specialMove, const MovePower& power);
  void OnDamagedGP(const Character& character, int32_t damage);

  // View
  ViewMode GetViewMode() const { return f_viewMode; }
  void SetViewMode(ViewMode viewMode, bool forced);
  void RotateView();
  MedalDetailViewMode GetCharacterMedalDetailViewMode() const { return f_characterMedalDetailViewMode; }
  void HideUnnecessaryObjectsForClipPlayback(ClipType clipType);
  void ShowUnnecessaryObjectsForClipPlayback(ClipType clipType);
  /// Whoever stands between the camera and these two.
  void HideCharactersOfFront(const Character* mainTargetCharacter, const Character* subTargetCharacter);
  /// Which goal would hide what lies there; `None` while the camera is above the pitch.
  static Define::Direction GetDirectionOfEnabledGoalDitherMask(float positionZ);
  /// Both goals are seen, but for the one that would hide the character.
  static void DisableGoalDitherMask(const Character* mainCharacter);
  /// For an animation that keeps its pace whatever the speed of the match.
  static float ConvertFixedAnimationSpeed(float baseSpeed);
  void HideEffectRangeAll();
  void CancelEffectAll();
  void MoveToBirdsEye();
  void ShowStatusConditionIcon();
  void HideStatusConditionIcon();
  void PlayTelop(TelopType type);
  bool IsTelopPlaying() const;
  Telop* GetTelop() const;
  KizunaSpurt* GetKizunaSpurt() const;
  void OpenSideGauge();
  void CloseSideGauge();
  bool IsSideGaugeTouching(const Vector2& touchPoint) const;
  bool IsUIEffectPlayPhase() const { return GetPhase() != PHASE_GOAL; }
  bool IsShowEndConfirm() const;
  /// The player may be at the bar below the pitch.
  bool IsFooterOpenPhase() const;
  void GotoEndConfirm();

 private:
  template <class T>
  using Pair = std::array<engine::Ref<T>, 2>;

  void RunPhase();
  /// Phases 10 to 24, 45 to 50, 52, 54, 61 and 62.
  void RunContactPhase();
  void UpdateReferenceTime();
  /// At the start of a half.
  void Reset();
  int32_t CalcScoreLead(const CharacterEntity* characterEntity) const;

  template <class F>
  void EachCharacter(F f) const {
    for (const Team team : {Team::Left, Team::Right}) {
      for (const engine::Ref<Character>& character : GetCharacters(team)) f(*character);
    }
  }
  /// The ball last.
  void EachFieldObject(const std::function<void(FieldObject&)>& f) const;
  bool AnyFieldObject(const std::function<bool(const FieldObject&)>& f) const;

  // Building
  /// As the player's settings say, and in a battle against a person: there nobody may touch the screen for a long time.
  void KeepScreenOn(bool on);
  void CreateTeamParam(Team team);
  void SetupTeamParam(TeamParam& teamParam);
  void KeepDamageOfBoss(TeamParam& teamParam);
  void ReflectSpecialSkill(TeamParam& teamParam);
  void ReflectCoachSkill(TeamParam& teamParam);
  void ReflectFirstTTP(TeamParam& teamParam);
  void CopyProhibitions(const GameInfo& gameInfo);
  void SetFieldObjectScaleByStage(int32_t stageID);
  void CreateCharacter(Team team);
  Character* AddCharacter(Team team, int32_t slot, const std::shared_ptr<CharacterEntity>& member, ObjectNo no);
  void CreateObjects();
  /// With its shadows.
  void EnterField(Character& character);
  bool IsBuilding() const;
  void EndBuilding();
  void CreatePlayer();
  void SetupScoreAttackModule();
  void AssociateCharacterByKizunaSpurt(Team team);
  void UpdateContestsOfSides();

  // Who plays a side
  PlayerControlType GetPlayerControlType(Team team) const;
  PlayerControlType GetNextPlayerControlType(Team team) const;
  void SetPlayer(Team team, PlayerControlType type);
  void UpdateControlPlayer();
  void UpdateGameFooter();
  /// A screen covers the match until the player leaves it.
  void DecidedGameFooter();
  void CloseFooterScreens();
  void ExitedGameFooter();
  void UpdateEndConfirm();
  bool IsEnabledEndConfirm() const;

  // Formations
  int32_t GetPassStartPositionIndex(Team team, const FormationPositionInfo* info) const;
  /// Null where the stage has no place of its own for the character.
  const TutorialCharacterPositionInfo* GetFixedFormationPosition(Team team, int32_t index) const;
  Define::FieldPosition GetFieldPosition(Team team, const FormationPositionInfo* info, int32_t place) const;
  void SelectFirstPassCharacter(Team team, Character* character);

  // Changes of the team during the match
  void OpenCharacterChange();
  /// The phase that plays out the next one; -1 when there is none.
  int32_t GetChangePhase();
  int32_t GetFormationChangePhase(Team from) const;
  void ResetPlacementFieldPosition(Team team);
  void ExchangeCharacter(Team team, int32_t incomingID);
  void KeepPlaces(Team team);
  void PutInFieldPosition(Team team, const FormationPositionInfo* info, int32_t place);
  void EndChange(Team team);
  void RebuildTeam(Team team);

  // An interrupted match
  void StoreMatch(GameSaveData& saveData);
  void StoreSide(GameSnapshot& snapshot, Team team) const;
  /// Before anybody stands on the pitch.
  void RestoreTeams(const GameSnapshot& snapshot);
  void ResumeMatch();
  void RestoreMatch(const GameSaveData& saveData);
  void RestoreSide(const GameSnapshot& snapshot, Team team);
  int32_t GetRestoreStartPhase();

  // Flick points
  bool CanStartOhajikiMode() const;
  SideGauge& GetSideGauge(Team team) const;
  void ResetGoalOhajikiPoint();
  void ResetKeeperFriction();

  // A phase each, called once a tick.
  void TipsOpen();
  void Leave();
  void FirstTurnSelect();
  void Load();
  void TipsClose();
  /// The match goes on within an exchange of special moves.
  bool IsSpecialMoveRestored() const;
  void RestoreExchange();
  void PlayMusic();
  void MedalIn();
  void Kickoff();
  void TelopBeforePlay();
  void Play();
  void TurnEndWait();
  void TimeOver();
  void Goal();
  void EndFirstHalf();
  void Result();
  void EndResult(int32_t exitCode);
  void VS();
  void CreateMatchTalk();
  void Talk();
  void ManagerCheer();
  void HalfTimeResultOpen();
  void HalfTimeResultClose();
  void Foul();
  void TurnChange();
  void TurnChangeClose();
  void TurnContinue();
  void GameSet();
  void EndConnect();
  void FormationChange();
  void CharacterChange();
  void SwitchPosition();
  void TutorialCharacterReset();
  void TeachAutoMode();
  void FadeOut();

  void StartPlay();
  void UpdatePlay();
  void EndPlay();
  void StartShot(Character* selected);
  void StartPass(Character& passer);
  void StartGoal();
  void PlayGoalMoment();
  void CallGoal();
  void CallScore();
  void RemindOfSpecialMoves();
  void CleanUp();
  void ReverseEnds();
  void ResetSpecialMoveMotion();

  /// Ailments take turns on the cards and over the figures.
  void UpdateStatusCondition();

  // Banners and camera
  void StopTelop();
  void CreateGameCamera();
  void InitGameCameraAngle();
  void MoveToTop();
  void UpdateTopView();
  /// What lies on the grass while a side may act.
  void UpdateGroundSigns(bool plays);
  void UpdateMedalDetail();
  void FocusOnBall();
  void ReflectCameraDirectionToFieldObject();

  void BallMove();
  void BallPass();
  void BallShoot();
  void BallDribble();
  void BallBlock();
  void BallCatch();
  void Rivalry();
  void Pass();
  void PassCombo();
  void PassCut();
  void ShootChain();
  void BlowoffEndWait();
  void PositionCorrect();
  void PassCourseSearch();
  void EffectEndWait();
  void SpecialMovePlay();
  void TacticsPlay();
  void GoalPerformancePlay();
  void SpecialMoveSelect();
  void CounterShoot();

  // The ball rolls
  void BeginBallMove();
  void BeginBallPass();
  bool MeetForSpecialMove();
  bool MeetPass();
  bool MeetSpecialShoot();
  void HoldBallAt(CharacterNo no);
  void BlowOffByDribble();
  void BlowOffByShoot();
  void UpdateBlowOffAnimation();
  void UpdateBallSrowing();
  void UpdateDecelerationByMovement();
  bool IsDribbleUsed() const;
  /// Bodies that touch are pushed apart gently.
  void SetCharacterShiftInterpolation(Team team, bool enabled);
  void CleanupMotionDirectorOfDribble(const CharacterMotion& characterMotion, bool cameraTracking, RigidBodyType rigidBodyType);
  void EnterGoal();
  void CheerAtPenaltyArea();
  void SettleBallMove();

  // Choices and contests
  void AskForSpecialMove(CharacterNo no, PlayerScene scene);
  void BeginSpecialMoveSelect(Character& character);
  void UseSpecialMove(Character& character, const MovePtr& specialMove);
  void DeclineSpecialMove(Character& character, bool wasEnded);
  void MarkSpecialMoveSelected(Team team, SpecialMoveType type);
  /// From now on the side's controller acts, with that character if there is one.
  Player& ActivatePlayer(Team team, const Character* selected = nullptr);
  void PlaySpecialMoveClip(const MovePtr& specialMove, const Character& user);
  void PlaySpecialShoot();
  void PlayDribbleBlock();
  void BeginCounterShoot(Character& blocker);
  void GoOnWithDribble();
  void CalcPartyPower(const SpecialMovePower::Party& mine, const SpecialMovePower::Party& enemy, PowerSituation situation,
                      bool successCorrectionEnabled);
  void CalcSpecialMovePowerOfShoot(const MovePtr& specialMove, Character& shooter);
  void CalcSpecialMovePowerOfShootDefence(const MovePtr& specialMove, Character& defender, SpecialMoveType type);
  void CalcSpecialMovePowerOfDribbleVSBlock();
  SpecialMoveResult JudgeShootBlock(const MovePtr& specialMove);
  SpecialMoveResult JudgeDribbleBlock(SpecialMoveType type);
  Team GetDribbleBlockWinner();
  void RecalculateShootPower();
  const MovePtr& MakePlaceholder(SpecialMoveType type, const Character& character);
  MovePtr RestoreMove(Team team, int32_t characterID, int32_t specialMoveID, SpecialMoveType type);
  void RestoreShot();

  // Of a play
  /// To `PHASE_BALL_MOVE`, whose first tick runs at once.
  void PrepareBallMove();
  void UpdateBallEnterEnemyGoal();
  void UpdateFreeBallStatus();
  /// Who cannot act has ended its play.
  void UpdateEndPlay(Team team);
  bool IsUnableActionTeam(Team team) const;
  void ConsumeNormalShotGP();

  // By side
  Pair<Player> f_players;
  Pair<COMPlayer> f_COMPlayers, f_confusionPlayers;
  Pair<HumanPlayer> f_humanPlayers;
  Pair<NetworkPlayer> f_networkPlayers;
  std::array<std::unique_ptr<TeamParam>, 2> f_teamParams;
  // By side of the screen
  Pair<PlayTimer> f_playTimers;
  Pair<SideGauge> f_sideGauges;
  Pair<FormationGuide> f_formationGuides;

  int64_t f_referenceTimeMicroseconds = 0, f_referenceTimeDiffMicroseconds = 0;
  bool f_resumed = false;
  int32_t f_nextPhase = -1, f_restorePhase = -1;
  int32_t f_randomSeed = 0;
  Team f_forcedFirstTeam = Team::None;
  engine::Own<GameResult> f_result;
  engine::Own<Network::Connector::GameRetire> f_gameRetire;
  bool f_gameFinished = false, f_gameCleared = false, f_weakened = false;
  bool f_footerScreenOpened = false;
  std::vector<GoalHistory> f_goalHistoryList;
  std::vector<int32_t> f_unchangeableCharacterIDs;
  Team f_leadTeam = Team::None;
  /// Of a tutorial or a training, where everybody has a place of its own.
  TutorialPositionInfo* f_fixedPositions = nullptr;
  /// The field has been reset once: nobody drops onto the pitch any more.
  bool f_fallen = false;
  /// The coming turn begins with a pass.
  bool f_restartField = false;
  /// It follows a goal.
  bool f_goalKickOff = false;
  int32_t f_telopBeforePlayIndex = 0;
  bool f_tacticsTelopPlayed = false;
  bool f_formationChecked = false, f_characterChangeChecked = false;
  engine::Ref<Character> f_outgoingCharacter, f_incomingCharacter;
  Vector3 f_touchLine;
  std::vector<Vector3> f_tempPositions;
  std::vector<Define::FieldPosition> f_tempFieldPositions;

  // Of the present play
  ShootType f_shootType = ShootType::None;
  /// The figure that the side has acted with; it pays for a plain shot.
  engine::Ref<Character> f_tempPlayerControlCharacter;
  int32_t f_shotCountAddDelay = 0;
  int32_t f_tacticsID = -1;
  bool f_tacticsPlayed = false, f_specialMovePlayed = false, f_specialMoveSucceeded = false;
  bool f_passComboPlayed = false, f_shootChained = false;
  float f_speedWhenBallEntersGoal = 0;
  /// Turn changes since the last special shot.
  int32_t f_freeCountOfSpecialMove = 0;
  FieldPenaltyArea f_enemyPenaltyArea = FieldPenaltyArea::All;

  // Ball, contacts and contests
  std::array<bool, 2> f_penaltyAreaInBalls{};
  bool f_penaltyAreaCheerPlayed = false;
  bool f_ballMoved = false, f_ballSlowingAnimationPlayed = false, f_ballStoleByDribble = false;
  int32_t f_positionCorrectStep = 0;
  bool f_correctedShootBallPosition = false;
  Vector3 f_lastCorrectShootBallPosition;
  bool f_specialMoveSynced = false, f_blockFirst = false, f_realculatedShootPower = false;
  PlayerScene f_playerScene = PlayerScene::Num;
  SpecialMovePlayMode f_specialMovePlayMode = SpecialMovePlayMode::Movie;

  MovePtr f_playSpecialMove, f_attackSpecialMove, f_defendSpecialMove;
  engine::EnumArray<SpecialMoveType, MovePtr> f_specialMoves, f_dummySpecialMoves;
  engine::EnumArray<SpecialMoveType, std::shared_ptr<SpecialMoveInfo>> f_dummySpecialMoveInfos;
  engine::EnumArray<SpecialMoveType, SpecialMoveResult> f_specialMoveResults;
  engine::EnumArray<SpecialMoveType, SpecialMovePower> f_specialMovePowers;
  std::array<SpecialMoveUseTiming, 2> f_specialMoveUseTimings{};
  SpecialMoveTotalPowerCounter f_specialMoveTotalPowerCounter;
  Team f_lastSpecialMoveBattleWinTeam = Team::None, f_specialMoveRouletteForcedWinTeam = Team::None;
  /// Of generators 1 and 3, as a contest began.
  XorShift::Seeds f_storeGameRandomSeeds{}, f_storeGimmickRandomSeeds{};
  int32_t f_counterBasePower = 0;
  float f_specialMoveShootPowerAfterBlock = 0, f_lastPowerDownDistance = 0;
  CharacterNo f_counterDamagedCharacter = NO_OBJECT;

  ViewMode f_viewMode = ViewMode::Medal;
  CharacterViewMode f_characterViewMode = CharacterViewMode::Figure;
  MedalDetailViewMode f_characterMedalDetailViewMode = MedalDetailViewMode::None;
  /// Since they have last changed.
  int32_t f_statusConditionEffectTime = 0;
  bool f_statusConditionEffectVisibled = false;
  engine::Ref<Telop> f_telop;
  engine::Ref<SpecialMove> f_specialMove;
  engine::Ref<Tactics> f_tactics;
  engine::Ref<HalfTime> f_halfTime;
  engine::Ref<MatchTalk> f_matchTalk;
  engine::Ref<ManagerEffect> f_managerEffect;
  engine::Ref<GoalMoment> f_goalMoment;
  bool f_goalMomentClipPlayed = false;
  engine::Ref<GoalPerformance> f_goalPerformance;
  engine::Ref<KizunaSpurt> f_kizunaSpurt;
  engine::Ref<YesNoDialog> f_yesNoDialog;
  engine::Ref<GameItemGimmick> f_gameItemGimmick;
  engine::Ref<GameGuardGimmick> f_gameGuardGimmick;
  engine::Ref<GameFixedItemGimmick> f_gameFixedItemGimmick;
  std::shared_ptr<GameScoreAttack> f_gameScoreAttack;
};

}  // namespace Orvane
