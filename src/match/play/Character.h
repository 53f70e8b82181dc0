/*
 * Declares a player on the pitch as a thin layer over CharacterState: many of the short methods
 * only read or write that state, which is lent to the match while the character takes part. What
 * is drawn or touched stays in the object as handles that are filled during loading. Set-up calls
 * come first, then loading; joining the match may happen before or after loading. Methods that use
 * the figure, the medal or the body need a loaded character, whereas those that read the state
 * alone do not.
 */
#pragma once

#include "framework/Color.h"
#include "match/core/Ground.h"
#include "match/play/FieldObject.h"
#include "match/play/StatusCondition.h"
#include "player/CharacterEntity.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace Orvane {

// Declared by name only, which is enough for pointers and handles. Inline code here must therefore
// not use their members; such methods belong in the source file.
class AuraEffect;
class CharacterFigure;
class CharacterGauge;
class CharacterMedalDetail;
class EffectRange;
class KizunaSpurtCircleEffect;
class KizunaSpurtEffect;
class KizunaSpurtHeadEffect;
class KizunaSpurtLineEffect;
class Medal;
class MedalChoiceEffect;
class Model;
class Sprite;
class StatusEffect;
// Naming the underlying type makes these enums usable as parameters without their full
// definitions. It must match the type given there.
enum class MedalEffectType : int32_t;
enum class GaugeDisplayPosition : int32_t;

/// A member of a side on the pitch: its body, its figure and its medal, and what is drawn with them. What rules know of it
/// lies in the match's state.
class Character final : public FieldObject {
 public:
  using EffectType = CharacterEffectType;
  using ViewMode = CharacterViewMode;
  using DamageType = CharacterDamageType;
  using SpecialMove = CharacterEntity::SpecialMove;
  using SpecialMoveType = Define::SpecialMoveType;
  enum class VoiceType : int32_t { ComeHere, Pass, Now, LetsGo };

  // Task phases besides waiting and loading. OnUpdate compares the phase with these two to choose
  // UpdateDribble or UpdateFall.
  static constexpr int32_t PHASE_DRIBBLE = 50, PHASE_FALL = 90;
  static constexpr int32_t KAVIR_STATUS_CONDITION_ID = 29000;

  /// An entry of the special-move menu.
  struct UsableSpecialMove {
    // May be null, in which case the entry never counts as active.
    std::shared_ptr<SpecialMove> specialMove;
    // Together with a move that is present, this alone makes the entry active; the flags below do
    // not enter into IsActive.
    bool buttonEnabled = false;
    // Kept apart for GP and TP, so that a reader of the list can tell which of them is lacking.
    bool sufficientGP = false, sufficientTP = false;
    bool conditionEnabled = false;
    /// The condition is met, but too few partners are free.
    bool memberConditionDisabled = false;

    // An entry with buttonEnabled true but no move is inactive, and so is one with a move whose
    // button is off.
    bool IsActive() const { return specialMove != nullptr && buttonEnabled; }
  };
  using UsableSpecialMoves = std::vector<UsableSpecialMove>;

  // Constructor and destructor are defined in the source file, where the classes behind the
  // handles are complete.
  Character();
  ~Character() override;

  // Joining and leaving change where the state is kept, so fetch it anew through this method
  // rather than holding the reference across JoinMatch or LeaveMatch.
  CharacterState& state() { return *f_state; }
  const CharacterState& state() const { return *f_state; }
  /// With a character entity, which brings its numbers along: the side follows from the number. Before or after loading.
  void JoinMatch(ObjectNo no) override;
  // Harmless for a character that has no number: it returns at once. Otherwise it also clears the
  // character's slot in the match.
  void LeaveMatch() override;

  // Set-up, between creation and loading
  void SetData(int32_t characterID) override;
  // Colours may be set before the figure and the medal exist; they are stored and applied in
  // OnLoad.
  void SetTeamColor(const Color& color);
  void SetMedalColor(const Color& color);
  void SetCaptain(bool captain);
  void SetTeam(GameTeam team);
  // Required before JoinMatch, which lends the entity's parameters, and before loading ends, when
  // the medal's card is filled from it. Ownership is shared with whoever else holds the entity.
  void SetCharacterEntity(std::shared_ptr<CharacterEntity> characterEntity);
  // Only stores the channel. OnLoad assigns the character's voices to it, so a later call does not
  // move voices that are already assigned.
  void SetVoiceChannel(int32_t voiceChannel) { f_voiceChannel = voiceChannel; }
  /// One that was loaded before the match.
  void SetFigure(CharacterFigure* characterFigure);
  /// Its level and limit breaks stay unknown.
  void SetupStrongEnemyMedalDetail() { f_unknownDetail = true; }

  GameTeam GetTeam() const { return state().team; }
  bool IsCaptain() const { return state().captain; }
  // Null until SetData has run.
  CharacterInfo* GetCharacterInfo() const { return f_characterInfo; }
  const std::shared_ptr<CharacterEntity>& GetCharacterEntity() const { return f_characterEntity; }
  // This and the next three are defined in the source file because the classes are incomplete
  // here. Figure and medal may be null before loading, while gauge and card are created in
  // OnAwake.
  CharacterFigure* GetFigure() const;
  Medal* GetMedal() const;
  CharacterGauge* GetCharacterGuage() const;
  CharacterMedalDetail* GetMedalDetail() const;
  /// After a change of GP or TP: the card in the footer follows, and the gauge opens.
  void ShowPoints(int32_t beforeGP, int32_t beforeTP, GaugeDisplayPosition displayPosition, bool autoClose) const;
  int32_t GetVoiceChannel() const { return f_voiceChannel; }
  // Radius and medal scale come from the state and so need no body or figure, unlike
  // GetShadowSize, which asks the figure.
  float GetRadius() const { return state().radius; }
  float GetMedalScale() const { return state().medalScale; }
  float GetShadowSize() const;
  /// For touches: its own and the wider one.
  bool HaveCollider(const engine::Component* collider) const;

  // Look
  void SetColor(const Color& color);
  // Chooses between figure and medal. Setting it does not make a hidden character visible.
  void SetViewMode(ViewMode viewMode);
  ViewMode GetViewMode() const { return f_viewMode; }
  void Show() override;
  void Hide() override;
  // Figure and side sprite go together, as do medal and card in ShowMedal. These four do not
  // change the view mode, so the next Show decides afresh.
  void ShowFigure();
  void HideFigure();
  void ShowMedal();
  void HideMedal();
  void SetMedalDetailViewMode(MedalDetailViewMode viewMode);
  void SetPose(int32_t poseTypeInGame, bool force);

  // Play state
  void SetRestCount(int32_t count) { state().restCount = std::max(count, 0); }
  void AddRestCount(int32_t count) { SetRestCount(state().restCount + count); }
  int32_t GetRestCount() const { return state().restCount; }
  bool IsUnableActionState() const;
  bool IsUnableActionStateNextTurn() const;
  // Sets the two flags as opposites: ending the play bars the override, and reopening it allows
  // the override. Use SetEndPlayFlags when both must have the same value.
  void EndPlay(bool playEnded) { SetEndPlayFlags(playEnded, !playEnded); }
  void SetEndPlayFlags(bool playEnded, bool overrideEnabled);
  bool IsPlayEnded() const { return state().playEnded; }
  // Either reason is enough. Show asks this too, and does not bring back the choice effect of a
  // character that has ended its play or is blown off.
  bool IsActiveActionDisabled() const { return state().playEnded || state().blowOff; }
  void SetBlowOff(bool blowOff) { state().blowOff = blowOff; }
  bool IsBlowOff() const { return state().blowOff; }
  // Negative counts become 0, as with the rest count. AddShotCount just adds one.
  void SetShotCount(int32_t count) { state().shotCount = std::max(count, 0); }
  void AddShotCount() { ++state().shotCount; }
  void SetPositionFirst(const Vector3& position) { state().positionFirst = position; }
  const Vector3& GetPositionFirst() const { return state().positionFirst; }
  // Switches the flag in the state and nothing else; PrepareControl and CancelControl are separate
  // steps.
  void EnableControl() { state().controlEnabled = true; }
  void DisableControl() { state().controlEnabled = false; }
  bool CanControl() const { return state().controlEnabled; }
  void EnableHitEffect() { state().hitEffectEnabled = true; }
  void DisableHitEffect() { state().hitEffectEnabled = false; }
  // Ask within the frame of the contact, because OnLateUpdate clears the number behind it.
  Character* GetHitCharacter() const;
  // Belongs to the object and not to CharacterState, so emptying the match's slot in LeaveMatch
  // does not touch it.
  std::vector<int32_t> itemStack;

  // Contacts
  int32_t CalcDamage(const Character& target, float speed, DamageType damageType) const;
  Vector3 CalcDribbleShootPower() const;
  Define::StatusCondition GiveStatusCondition(Character& hitCharacter);
  float GetTPRecoveryRate(TPRecoveryType type) const;

  // Dribble, fall, body
  void Dribble(Ball* ball, DribbleType dribbleType);
  void PauseDribble(bool paused);
  // Only raises a flag in the state. The dribble's phase is not changed by this call.
  void StopDribble() { state().stopedDribble = true; }
  void CancelDribble();
  void SetDribbleTime(int32_t time);
  // Reads the state's flag and not the task's phase, so it can be asked without regard to what
  // OnUpdate is doing.
  bool IsDribble() const { return state().dribbling; }
  DribbleType GetDribbleType() const { return state().dribbleType; }
  void HookBall(Ball* ball);
  Ball* GetHoldBall() const;
  bool IsHoldingBall() const { return state().holdsBall; }
  Vector3 GetPositionHookedBall() const;
  void Fall();
  bool IsFallen() const { return GetPhase() != PHASE_FALL; }
  void SetFieldPosition(Define::FieldPosition fieldPosition);
  Define::FieldPosition GetFieldPosition() const { return state().fieldPosition; }
  // BuildBody calls this with both arguments false, then sets the group and the type, once shape,
  // mass and position are in place.
  void UpdateaFrictionAndRestiution(bool ohajikiModeEnabled, bool controlCharacter);
  void UpdateRigidBodyGroup();
  void SetRigidBodyType(RigidBodyType type);
  void UpdateRigidBodyType();
  void PrepareControl();
  void CancelControl();

  // Reaches, in units of the pitch
  void UpdateParams();
  float GetSpecialMoveRange(SpecialMoveType type) const;
  float GetMoveDistanceCorrectionParam() const;
  float GetArrowPullRange() const;
  float GetArrowPullRangeMin() const;
  float GetArrowPullRangeGPZero() const;
  float GetBallThrowRange() const { return state().ballThrowRange; }
  // Three forms of one question: for a ball, for a character, or for a bare position with a radius
  // of its own.
  bool IsInRangeOfSpecialMove(SpecialMoveType type, const Ball* ball) const;
  bool IsInRangeOfSpecialMove(SpecialMoveType type, const Character* character) const;
  bool IsInRangeOfSpecialMove(SpecialMoveType type, const Vector3& position, float radius) const;
  bool IsInRangeOfUsableSpecialMoveDribbleOrBlock(const Ball* ball) const;
  bool IsInRangeOfBallSlowDown(const Ball* ball) const;
  bool IsInRangeOfBallKeep(const Ball* ball) const;
  bool IsInRangeOfFreeBall(const Ball* ball) const;
  bool IsInRangeOfBallHad(const Ball* ball) const;
  bool IsInRangeOfPassCatch(const Ball* ball) const;
  bool CanPassCatch(const Ball& ball) const;
  bool IsInRangeOfPassSucceeded(const Vector3& fieldPosition) const;
  bool IsInRangeOfPassSucceeded(const Character& receiver) const;
  bool IsInRangeOfPassAllowance(const Vector3& fieldPosition) const;
  bool IsInRangeOfPass(const Character* character) const;
  bool IsInRangeOfBallThrow(const engine::Vector2& touchPoint) const;
  bool IsInRangeOfBallThrowByWorldPosition(const Vector3& worldPosition) const;
  bool IsInRangeOfBlowOff(float range, const Ball* ball) const;
  bool IsInRangeOfBlowOff(float range, const Character* character) const;
  bool IsHitCharacter(const Character& character) const;
  bool IsHitBall(const Ball& ball) const;
  float GetDistanceToBall(const Ball& ball) const;
  float GetDistanceToCharacter(const Character* character) const;

  // Passes. The plain forms are units, those of the state thousandths.
  void SetDistancePass(float distance);
  void SetDistancePassSuccess(float distance);
  void SetDistancePassAllowance(float distance);
  void SetDistanceAfterPass(float distance);
  // The state holds whole thousandths: 12500 stands for 12.5 units. Go through these getters and
  // their setters instead of mixing the two scales.
  float GetDistancePass() const { return Ground::FromThousandths(state().distancePass); }
  float GetDistancePassSuccess() const { return Ground::FromThousandths(state().distancePassSuccess); }
  float GetDistancePassAllowance() const { return Ground::FromThousandths(state().distancePassAllowance); }
  float GetDistanceAfterPass() const { return Ground::FromThousandths(state().distanceAfterPass); }
  // Stores the flag as given. IsBallKept adds a condition of its own, so it need not return what
  // was set here.
  void SetBallKept(bool ballKept) { state().ballKept = ballKept; }
  /// Never while passes are prohibited.
  bool IsBallKept() const;
  bool IsBallKeptByUsableSpecialMoveDribble() const;
  /// Near enough for a dribble move or, without one, to keep the ball.
  bool IsSpecialMoveDribbleUsableRange() const;
  void AddPassCharacter(const Character& character);
  // Empties the whole list that AddPassCharacter adds to.
  void ResetPassCharacterAll() { state().passCharacters = {}; }
  bool CanPass(const Character& receiver) const;
  Vector3 CalcVelocityAfterPass(const Vector3& force) const;
  Vector3 CalcVelocityAfterPassFromAngle(const Vector3& force, float angle) const;
  Vector3 CalcVelocityAfterThrow() const;

  // Special moves
  bool IsSpecialMoveUsable(SpecialMoveType type) const;
  int32_t GetNumUsableSpecialMove(SpecialMoveType type) const;
  // One usable move of the kind is enough. It counts them anew on each call, so keep the number if
  // you need both answers.
  bool CanUseSpecialMove(SpecialMoveType type) const { return GetNumUsableSpecialMove(type) > 0; }
  /// Somebody else with whom the move is performed.
  bool IsOverrideCharacter(const SpecialMove& specialMove, const Character& overrideCharacter) const;
  /// One of the combined moves of that kind could be performed with them, wherever the ball lies.
  bool IsContainOverrideSpecialMoveCharacter(SpecialMoveType type, const Character* character) const;
  /// Fills the list, and keeps its memory.
  void SearchUsableSpecialMoves(std::span<const SpecialMoveType> types, UsableSpecialMoves& list, bool overrideIncluded);
  /// For a move of several. False when too few are free; its partners then stay as they were.
  bool SearchUsableSpecialMovePertner(SpecialMove& specialMove);
  int32_t GetTPCostOfSpecialMove(const SpecialMove* specialMove) const;
  int32_t GetGPCostOfSpecialMove(const SpecialMove* specialMove) const;
  bool HasCostOfSpecialMove(const SpecialMove* specialMove) const;
  void ConsumeCostOfSpecialMove(const SpecialMove* specialMove, GaugeDisplayPosition displayPosition, bool gaugeAutoClose);
  // The result shares ownership of the move, so it stays valid while the caller holds it.
  std::shared_ptr<SpecialMove> SearchSpecialMove(int32_t specialMoveID) const;
  int32_t GetMaxSpecialMovePower(SpecialMoveType type, Character* enemyCharacter);
  void SetSpecialMoveSelected(SpecialMoveType type, bool selected);
  bool IsSpecialMoveSelected(SpecialMoveType type) const;
  // Clears the selection of all kinds at once; SetSpecialMoveSelected changes a single kind. The
  // used flag below is independent of both.
  void ResetSpecialMoveSelectedAll() { state().specialMoveSelecteds = {}; }
  void SetSpecialMoveUsed(bool used) { state().specialMoveUsed = used; }
  bool IsSpecialMoveUsed() const { return state().specialMoveUsed; }
  int32_t CalcDamageOfSpecialMove(const Character& target, const SpecialMove* specialMove) const;
  int32_t CalcSkillDamageRate(DamageType damageType) const;
  float GetSpecialMoveSuccessPowerRate(Define::SpecialMoveProbabilityType type) const;
  int32_t CalcBallInGoalProbability(const Character* enemyGK) const;
  float SearchBallSpeedDownRate() const;
  void CorrectDribbleSpeed();

  // Items, skills, conditions
  bool GiveItem(const GimmickInfo* itemInfo, float itemRate);
  float GetItemEffectRate();
  bool RecoverGP(int32_t rate);
  bool RecoverTP(int32_t rate);
  void PlayEvent(GameEvent gameEvent);
  // Hands out the member itself, so changes made through the reference act on this character.
  StatusCondition& GetStatusCondition() { return f_statusCondition; }
  int32_t GetStatusConditionResist(Define::StatusCondition type) const;
  bool GiveStatusCondition(int32_t statusConditionID, int32_t probability);
  bool GiveStatusCondition(int32_t statusConditionID);
  bool SetSpecialMoveStatusCondition(const SpecialMove* specialMove);
  // Freeze alone prevents the touch move here. Other conditions have to be asked for separately.
  bool IsTouchMoveEnabled() const { return !f_statusCondition.IsAppliedCondition(Define::StatusCondition::Freeze); }
  bool IsArrowGuideHidden() const { return f_statusCondition.IsArrowGuideHidden(); }
  void ChangeStatusCondition(bool visibled);
  void EnableStatusConditionEffect();
  void DisableStatusConditionEffect();

  // Bonds and effects
  void AddKizunaCharacter(const Character& character);
  // Answers from the list in the state without measuring distances, so it is as current as the
  // last change to that list.
  bool IsInRangeOfKizunaCharacter() const { return !state().nearKizunaCharacters.IsEmpty(); }
  void UpdateKizunaSpurt(bool effectPlayed);
  void UpdateSpecialMoveKizunaSpurt(Character* dribbledCharacter);
  void PlayEffect(EffectType effectType);
  /// `Num`: all.
  void StopEffect(EffectType effectType);
  bool IsEffectPlaying(EffectType effectType) const;
  /// Where marks over the head stand.
  Vector3 GetHeadTopPosition() const;
  void ShowEffectRange(EffectRangeType type);
  void HideEffectRange();
  bool IsEffectRangeShown(EffectRangeType type) const;
  bool IsEffectRangeBlinking(EffectRangeType type) const;
  void BlinkEffectRange(EffectRangeType type, bool blinked);
  void ShowEffectRangeOfBallKeep();
  void HideEffectRangeOfBallKeep();
  bool IsEffectRangeOfBallKeepShown() const;
  void ShowEffectRangeOfBallSlowDown();
  void FlashEffectRangeOfBallSlowDown();
  void ShowChoiceEffect(bool animationPlay);
  void HideChoiceEffect();
  void SetChoiceEffectType(MedalEffectType type);
  void ShowTrailSprite();
  void HideTrailSprite();

  // The hooks from here to OnRotateCamera are called from outside. OnAwake creates gauge and card,
  // OnLoad requests the rest, and OnLoading completes the character; the update hooks rely on what
  // these have made.
  void OnAwake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDestroy() override;
  void OnLoad() override;
  void OnLoading() override;
  void OnHitBall(Ball& ball, const Contact& collision) override;
  void OnHitBallAsync(Ball& ball, const Contact& collision) override;
  void OnHitCharacter(Character& character, const Contact& collision) override;
  void OnHitCharacterAsync(Character& character, const Contact& collision) override;
  void OnHitLine(ZqRigidBody& lineRigidBody, const Contact& collision) override;
  void OnEnterPenaltyArea(const Contact& collision) override;
  void OnEnterPenaltyAreaAsync(const Contact& collision) override;
  void OnUpdatePosition() override;
  void OnUpdatePositionPhysics() override;
  void OnUpdateRotation() override;
  void OnUpdateRotationPhysics() override;
  void OnRotateCamera(Define::Direction direction) override;

 private:
  // Called from OnLoad only when SetFigure has not supplied a figure.
  void CreateFigure();
  void FillMedalDetail();
  // Needs the loaded figure and the parent object, because it attaches the colliders to the one
  // and the rigid body to the other.
  void BuildBody();
  int32_t CalcTPRecovery(TPRecoveryType type) const;
  /// The one that was flicked, or dribbles, has run into it.
  void OnHitByPlayed(Character& played, const Contact& collision);
  void CreateRanges();
  void UpdateDribble();
  void EndDribble();
  void UpdateFall();
  /// Shows the ball on its way around the character, and lays its body down in front.
  void UpdateHookBallTransform();
  void UpdateStatusEffectPosition(const Vector3& position);
  StatusEffect* AddStatusEffect(StatusEffectType type);
  void AddKizunaLines();
  void OpenRange(EffectRange& range, float size) const;
  void SearchSwitchSpecialMoveRange();

  // Where the state is found. JoinMatch lends it to the match's slot and LeaveMatch takes it back;
  // all access goes through state().
  Lent<CharacterState> f_state;
  // Points to the master data's record, which this class does not own.
  CharacterInfo* f_characterInfo = nullptr;
  // May be null while the character is being set up. CreateFigure allows for that, JoinMatch does
  // not.
  std::shared_ptr<CharacterEntity> f_characterEntity;
  // Constructed with a reference to this character, while the character itself is still under
  // construction; its constructor must not rely on the members declared further down.
  StatusCondition f_statusCondition{*this};
  // Stays -1 until SetVoiceChannel is called.
  int32_t f_voiceChannel = -1;
  // Read when the card is filled at the end of loading, so it has to be set before that.
  bool f_unknownDetail = false;
  // White until set. Team and medal colours are kept here so that they outlast the wait for figure
  // and medal.
  Color f_teamColor = Color::white(), f_medalColor = Color::white(), f_color = Color::white();
  ViewMode f_viewMode = ViewMode::Figure;
  int32_t f_poseType = 0;
  RigidBodyType f_rigidBodyType = RigidBodyType::Dynamic;
  float f_gravity = 0;
  bool f_bounced = false;
  int32_t f_showStatusConditionIndex = 0;
  bool f_statusConditionEffectShowed = true;
  // The wish to see the choice effect, apart from whether it is visible now. Hide leaves it alone
  // and Show consults it.
  bool f_medalChoiceEffectShowed = false;

  // The handles below start out null and are filled at different times: gauge and card in OnAwake,
  // the medal and its choice effect in OnLoad, ball and body in OnLoading. Test them in code that
  // can run earlier.
  engine::Ref<CharacterFigure> f_characterFigure;
  engine::Ref<Medal> f_medal;
  engine::Ref<CharacterGauge> f_characterGauge;
  engine::Ref<CharacterMedalDetail> f_characterMedalDetail;
  engine::Ref<MedalChoiceEffect> f_medalChoiceEffect;
  /// Blue below the own side's figures, red below the others': kits and pedestals may look alike.
  engine::Ref<Sprite> f_sideSprite;
  // OnRotateCamera turns every entry without a null test, so all ten must be filled once the
  // character is loaded.
  std::array<engine::Ref<EffectRange>, 10> f_effectRanges;
  engine::Ref<EffectRange> f_ballKeepEffectRange;
  engine::Ref<Model> f_dribbleBall;
  engine::Ref<engine::SceneObject> f_hookBallObject, f_hookHeadTopObject;
  // Both sit on the figure's root model and differ in size; the physics body has its own capsule.
  engine::Ref<engine::CapsuleCollider> f_collider, f_assistCollider;
  // Entries may be null, so loops over them test each one.
  std::array<engine::Ref<StatusEffect>, 12> f_statusEffects;
  engine::Ref<AuraEffect> f_auraEffect;
  engine::Ref<KizunaSpurtEffect> f_kizunaSpurtLoopEffect;
  engine::Ref<KizunaSpurtCircleEffect> f_kizunaCircleEffect;
  engine::Ref<KizunaSpurtHeadEffect> f_kizunaHeadEffect;
  // A list because there can be several lines at once. As with the status effects, an entry can be
  // null and must be tested.
  std::vector<engine::Ref<KizunaSpurtLineEffect>> f_kizunaLineEffects;
};

// Goes by the field position in the state, so the answer changes if SetFieldPosition gives the
// character another one.
inline bool IsKeeper(const Character& character) { return character.GetFieldPosition() == Define::FieldPosition::GK; }

}  // namespace Orvane
