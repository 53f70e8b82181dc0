#pragma once

#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "match/core/RigidBody.h"

#include <array>
#include <initializer_list>
#include <memory>
#include <string_view>

namespace Orvane {

class Character;
class FieldObject;
class Game;
class KeeperWheel;
struct GimmickInfo;

/// What lies around the pitch: the score above it, the team's cards below, the flick points at its sides.
enum class MatchBar : int32_t { Score, Cards, Gauges };
/// What lies over it while the player reads.
enum class MatchPage : int32_t { Team, Rivals };
/// What the player asks for at the cards.
enum class MatchWish : int32_t { Team, Rivals, GiveUp };
/// What the announcer has words for, and not only a voice.
enum class AnnouncerType : int32_t {
  None = -1, KickOff, Goal, Special, Result, Foul, LeftTime, FirstTimeEnd, GameEnd, OwnGoal, ShootBlock, DribbleBlock, ThreeFoul,
  CharacterChange, CharacterChangeEnemy, Free, Win, Lose, Draw
};

/// A side in a contest of special moves.
struct PowerParty {
  CharacterNo no = NO_OBJECT;
  Define::SpecialMoveType type = Define::SpecialMoveType::None;
  /// Else its power is known already.
  bool rolls = false;
};
using PowerParties = std::array<PowerParty, 2>;

/// All that a match says to the outside, and the little that it asks there. This one shows nothing and keeps nobody waiting: with
/// it a match is played for its result alone. `MatchHud` is what a player sees.
///
/// No rule depends on an answer. Numbers lie in `Match()`, so most calls only say that something has happened. What is asked for
/// with "is shown" holds the match up until the player has seen it. Figures, ball and grass show themselves.
class MatchDisplay {
 public:
  MatchDisplay() = default;
  virtual ~MatchDisplay() = default;
  MatchDisplay(const MatchDisplay&) = delete;
  MatchDisplay& operator=(const MatchDisplay&) = delete;

  // Before the match
  virtual void Load(Game& game) {}
  virtual bool IsLoading() const { return false; }
  /// Both teams are there, and somebody steers each.
  virtual void OnBuilt(Game& game) {}

  // Its course
  /// A half begins.
  virtual void OnKickOff() {}
  /// A side is about to act: all is as it has to be then.
  virtual void OnTurnPrepared() {}
  /// Its turn, or one more play of it.
  virtual void OnTurnBegan(bool oneMore) {}
  virtual void OnTurnEnded() {}
  virtual void OnPlayBegan() {}
  /// In every tick of a play, and once after it.
  virtual void OnPlaying(bool plays) {}
  /// The side has acted.
  virtual void OnPlayEnded() {}
  virtual void OnGoal() {}
  /// Nobody acts any more.
  virtual void OnCleanUp() {}

  // Banners, and who comments on the match
  virtual void PlayTelop(TelopType type) {}
  virtual void StopTelop() {}
  /// Whoever plays has read it.
  virtual void DismissTelop() {}
  virtual bool IsTelopPlaying() const { return false; }
  /// The card before the kick-off leaves room for those who come in.
  virtual bool IsCardRead() const { return true; }
  virtual void Announce(AnnouncerType type) {}
  /// After what waits to be said, or in place of it.
  virtual void Say(Define::AnnouncerVoice voice, bool interrupting = false) {}

  // Scenes of their own
  /// Between the captains; -1 for nobody.
  virtual void PrepareTalk(int32_t ownCaptainID, int32_t otherCaptainID) {}
  virtual bool IsTalkShown() const { return false; }
  virtual void ShowManager() {}
  /// What has been cheered may take effect.
  virtual bool IsManagerHeard() const { return true; }
  virtual bool IsManagerShown() const { return false; }
  /// With the stadium behind it, seen from one of its angles.
  virtual void ShowHalfTime(int32_t angle) {}
  virtual bool IsHalfTimeShown() const { return false; }

  // Bars and screens
  virtual void Open(MatchBar bar) {}
  virtual void Close(MatchBar bar) {}
  virtual bool IsOpened(MatchBar bar) const { return false; }
  virtual void Open(MatchPage page) {}
  /// Also one that closes already, unless it is spared.
  virtual void Close(MatchPage page, bool closingSpared = false) {}
  virtual bool IsOpened(MatchPage page) const { return false; }
  /// Stays until it is taken up.
  virtual bool IsWished(MatchWish wish) const { return false; }
  virtual void TakeUp(MatchWish wish) {}
  virtual void SetButtonsEnabled(bool enabled) {}
  virtual void SetGiveUpEnabled(bool enabled) {}
  /// As a lesson has left them, after a question.
  virtual void ResetButtons() {}

  // Characters
  // Gauges move there, or jump.
  virtual void OnGPChanged(const Character& character, bool moving) {}
  virtual void OnTPChanged(const Character& character, bool moving) {}
  /// Everybody's, with the most that they can have.
  virtual void OnAllPointsChanged(bool moving) {}
  virtual void OnDamaged(const Character& character) {}
  /// Who has several ailments shows them in turn.
  virtual void OnAilmentsSwitched() {}
  /// What it gives has been given: so much more than usual, or -1 when it refreshes nobody.
  virtual void OnItemTaken(const GimmickInfo& item, const engine::Vector3& place, Character& character, float rate) {}
  virtual void OnMembersChanged(GameTeam team) {}
  virtual void OnFormationChanged(GameTeam team) {}

  // Sides
  virtual void OnTTPChanged(GameTeam team, int32_t before, int32_t after, bool moving) {}
  virtual void OnMaxTTPChanged(GameTeam team) {}
  virtual void OnFlickPointsChanged(GameTeam team, int32_t change, bool told) {}
  /// They are all there, and the turn is played with bare fingers.
  virtual void OnFlickTurnBegan(GameTeam team) {}
  /// The side has saved up for its tactic.
  virtual void ShowTactics(GameTeam team, int32_t tacticsID, bool usable) {}
  /// Why it cannot be used now.
  virtual void ExplainTactics(GameTeam team, int32_t tacticsID, TacticsActivation reason) {}

  // The time for a play
  virtual void ShowPlayTime(GameTeam team) {}
  virtual void HidePlayTime(GameTeam team) {}
  /// It begins anew, or it is the little more that an arrow gets.
  virtual void OnPlayTimeReset(GameTeam team, bool scarce) {}
  virtual void OnExtraTimeBegan(GameTeam team) {}
  /// Whoever aims has to hurry: in every tick of an aim.
  virtual void OnAiming(GameTeam team) {}
  virtual void OnAimed(bool tooLate) {}
  virtual void HideCountDown() {}

  // Contests of special moves
  /// What `GameContests::choice` asks the side for.
  virtual void ShowChoice(bool buttonsEnabled) {}
  /// The moves lie before the player: now the time runs.
  virtual bool IsChoiceShown() const { return true; }
  /// Whoever has decided may be shown from close by until his move begins.
  virtual void EndChoice(bool shownOff) {}
  virtual void CloseChoice() {}
  virtual void RollPowers(const PowerParties& parties) {}
  virtual void StopPowers() {}
  virtual bool ArePowersRolling() const { return false; }
  /// The power of a shot on its way. What it has gained or lost at once is told.
  virtual void OnShootPowerChanged(GameTeam team, bool told) {}
  /// Both sides' for `None`.
  virtual void ClosePowers(GameTeam team = GameTeam::None) {}
  /// In front of the still that ends a movie.
  virtual void RaisePowers(bool raised) {}
  virtual void ShowWheel(const std::shared_ptr<KeeperWheel>& wheel) {}
  virtual bool IsWheelShown() const { return false; }

  // From where it is seen
  /// One of the ways into a match; -1 for none.
  virtual void BeginView(int32_t opening) {}
  /// The whole pitch, between plays.
  virtual void MoveToBirdsEye(bool atOnce = false) {}
  /// Straight from above, for who aims.
  virtual void MoveToTop() {}
  virtual bool IsViewedFromAbove() const { return true; }
  /// After them, or after whom it had for none.
  virtual void Track(std::initializer_list<FieldObject*> targets = {}) {}
  virtual void AddCameraLookTarget(FieldObject& target) {}
  virtual void FocusVertical(FieldObject& target, float offsetY = 0, bool atOnce = false) {}
  virtual void FocusShoot() {}
  virtual void PlayShake(float intensity, int32_t time) {}
  virtual void StopShake() {}
  virtual bool IsViewMoving() const { return false; }
  /// To the other end, and what stands there with it.
  virtual void TurnView() {}
  virtual void OnViewTurned() {}
  virtual bool IsViewTurning() const { return false; }
  /// Room for a pull that leaves the pitch.
  virtual void WidenView(bool wide) {}
  virtual engine::Vector3 GetEye() const { return {}; }

  // Who aims by hand
  virtual bool IsTouched(MatchBar bar, const engine::Vector2& point) const { return false; }
  /// What lies under a finger that pulls goes away; it comes back for null.
  virtual void MakeRoom(GameTeam team, const engine::Vector2* finger) {}
  virtual void ShowMovesOf(Character& character) {}
  virtual void ShowTeam() {}
  /// How an arrow is given up and, if it can be, bent.
  virtual void ShowControlGuide(bool bendable) {}
  virtual void HideControlGuide() {}
  /// A kick-off is a pass: a hand shows how he gets the ball, until somebody has played.
  virtual void ShowFirstPass(const Character& receiver) {}

  // Another person
  /// Who passes for one has aimed at a special shot for so many ticks.
  virtual void TellShot(int32_t time) {}
  virtual bool IsSpeaking(GameTeam team) const { return false; }
  /// The player looks for words.
  virtual bool IsSpeechOffered() const { return false; }
  /// Why the match stands still; empty when it goes on.
  virtual void TellConnection(std::string_view textID) {}
};

/// That of the match that runs.
MatchDisplay& Hud();

}  // namespace Orvane
