#pragma once

#include "framework/Task.h"
#include "match/play/GameSituation.h"

#include <array>
#include <memory>
#include <vector>

namespace Orvane {

class GameBallPlay;
class GameChanges;
class GameContests;
class GameControl;
class GamePlaces;
class GameFixedItemGimmick;
class GameGoals;
class GameGuardGimmick;
class GameInfo;
class GameItemGimmick;
class GamePools;
class GameSavePoints;
class GameScoreAttack;
class GameView;
class GimmickObject;
class MatchDisplay;
class Player;
class SpecialMovePower;
class Tactics;
class TeamParam;
struct GimmickInfo;
struct MovePower;
struct SpecialMoveInfo;
struct TacticsInfo;

/// The match: builds it, leads it through its phases and turns, and tells everybody what has happened. The numbers that rules
/// work on lie in `Match()`. Each larger topic has a class of its own.
class Game final : public Task, public GameSituation {
 public:
  static constexpr int32_t EXIT_CODE_PLAYEND = 0, EXIT_CODE_RETRY = 1, EXIT_CODE_PLAYEND_HOME = 2, EXIT_CODE_REPEAT = 3;
  static constexpr int32_t TACTICS_WAIT_TIME = 30;

  explicit Game(std::unique_ptr<MatchDisplay> display);
  ~Game() override;
  MatchDisplay& GetDisplay() const { return *f_display; }

  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;
  void OnResume() override;
  void OnPause(bool paused) override;
  void OnBackKey() override;

  // Topics
  const std::unique_ptr<GameBallPlay> ballPlay;
  const std::unique_ptr<GameChanges> changes;
  const std::unique_ptr<GameContests> contests;
  const std::unique_ptr<GameControl> control;
  const std::unique_ptr<GamePlaces> places;
  const std::unique_ptr<GameGoals> goals;
  const std::unique_ptr<GamePools> pools;
  const std::unique_ptr<GameSavePoints> savePoints;
  const std::unique_ptr<GameView> view;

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
  /// Who steers each side at present.
  Pair<Player> players;
  void ForceFirstTeam(Team team) { f_forcedFirstTeam = team; }
  void NextTurn(Team playedTeam);
  void ChangeTurn(Team team);
  /// Everything as it has to be when a side may act: at each turn, and when a side goes on.
  void ResetPlay();
  void ResetSpecialSelectedAll();
  void ResetSpecialMoveMotion();
  /// The middle one of the side picks up what appears on the pitch.
  void ChangeItemGetCharacter(Team team);
  /// Tactics that the side in turn has used; -1 without any.
  int32_t tacticsID = -1;
  /// The coming turn follows a goal.
  bool goalKickOff = false;

  // Teams
  int32_t GetNumTeamMembers(Team team, Member targetMember) const;
  std::shared_ptr<CharacterEntity> GetCharacterEntity(Team team, int32_t characterID) const;
  void AddUnusableCharacterIDList(int32_t characterID);
  const std::vector<int32_t>& GetUnusableCharacterIDList() const { return f_unchangeableCharacterIDs; }
  void CreateTeamParam(Team team);
  void CreateCharacter(Team team);
  Character* AddCharacter(Team team, int32_t slot, const std::shared_ptr<CharacterEntity>& member, ObjectNo no);
  /// With its shadows.
  void EnterField(Character& character);
  void AssociateCharacterByKizunaSpurt(Team team);
  void UpdateContestsOfSides();
  void CopyProhibitions(const GameInfo& gameInfo);

  // Items and gimmicks
  float GiveItemFast(int32_t itemID, Character* character, Team team);
  bool IsTurnEndedByGoal(Team team) const;
  /// Counted for the player's side in this match; -1 for what is no item.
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
  GameGuardGimmick* GetGuardGimmick() const;
  /// Null but in score attacks and mini conventions.
  GameScoreAttack* GetScoreAttack() const { return f_gameScoreAttack.get(); }

  // Scripts lead the match
  /// Everybody is there, and somebody steers each side.
  bool IsReady() const { return players[0] != nullptr; }
  void ToPlay();
  void ToTurnEnd() { SetPhase(PHASE_TURN_END_WAIT); }
  void ToTurnChange() { SetPhase(PHASE_TURN_CHANGE); }
  void TransitionToGameClear();
  /// For those who make the game: the same match from its start.
  void DebugResetGame();
  void ResetTutorialCharacter() { SetPhase(PHASE_TUTORIAL_CHARACTER_RESET); }
  bool goalClipPlayEnabled = true, goalScoreAdditionEnabled = true, formationResetAfterGoalEnabled = true;
  bool turnStartTelopPlayEnalbed = true, turnGuideEnabled = true;
  bool characterChangeEnable = false;

  // Halves and the end
  /// At the start of a half.
  void Reset();
  void ReverseEnds();
  /// Nobody acts and nothing moves any more.
  void CleanUp();
  /// The player has given up.
  void Retire();
  void EndResult(int32_t exitCode);
  bool IsGameCleared() const;
  bool IsWeakened() const { return f_weakened; }
  /// Decided or given up: whether the opponent is still there counts no more.
  bool gameFinished = false;
  /// As the player's settings say, and in a battle against a person: there nobody may touch the screen for a long time.
  void KeepScreenOn(bool on);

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

 private:
  void UpdateReferenceTime();
  void AdvanceClocks();
  void RunPhase();
  /// Phases 10 to 24, 45 to 50, 52, 54, 61 and 62.
  void RunContactPhase();

  // Building
  void KeepDamageOfBoss(TeamParam& teamParam);
  void SetFieldObjectScaleByStage(int32_t stageID);
  void CreateObjects();
  bool IsBuilding() const;
  void EndBuilding();
  void SetupScoreAttackModule();

  // A phase each, called once a tick.
  void TipsOpen();
  bool LeavesWithSaying() const;
  void Leave();
  void FirstTurnSelect();
  void Load();
  void TipsClose();
  void VS();
  void MedalIn();
  void Talk();
  void ManagerCheer();
  void Kickoff();
  void TurnChange();
  void TurnChangeClose();
  void TelopBeforePlay();
  void TeachAutoMode();
  void Play();
  void TacticsPlay();
  void TimeOver();
  void TurnEndWait();
  void TurnContinue();
  void FadeOut();

  void ResumeMatch();
  /// The match goes on within an exchange of special moves.
  bool IsSpecialMoveRestored() const;
  void RestoreExchange();
  void CreateMatchTalk();
  void PlayMusic();
  void StartPlay();
  void UpdatePlay();
  void EndPlay();
  void StartShot(Character* selected);
  void StartPass(Character& passer);

  const std::unique_ptr<MatchDisplay> f_display;
  std::array<std::unique_ptr<TeamParam>, 2> f_teamParams;
  std::vector<int32_t> f_unchangeableCharacterIDs;
  int64_t f_referenceTimeMicroseconds = 0, f_referenceTimeDiffMicroseconds = 0;
  bool f_resumed = false;
  /// After tips or a fade; -1 leaves the match.
  int32_t f_nextPhase = -1;
  int32_t f_randomSeed = 0;
  Team f_forcedFirstTeam = Team::None;
  bool f_weakened = false;
  int32_t f_telopBeforePlayIndex = 0;
  bool f_tacticsTelopPlayed = false, f_tacticsPlayed = false, f_managerCheered = false;
  FieldPenaltyArea f_enemyPenaltyArea = FieldPenaltyArea::All;

  engine::Ref<Tactics> f_tactics;
  engine::Ref<GameItemGimmick> f_gameItemGimmick;
  engine::Ref<GameGuardGimmick> f_gameGuardGimmick;
  engine::Ref<GameFixedItemGimmick> f_gameFixedItemGimmick;
  std::shared_ptr<GameScoreAttack> f_gameScoreAttack;
};

}  // namespace Orvane
