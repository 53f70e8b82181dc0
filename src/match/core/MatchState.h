#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"
#include "framework/XorShift.h"
#include "match/core/CharacterParam.h"
#include "match/core/CharacterSet.h"
#include "match/core/ContestTraits.h"
#include "match/core/RigidBody.h"
#include "match/core/TeamPoints.h"

#include <array>
#include <cstdint>
#include <type_traits>

namespace Orvane {

struct GimmickInfo;
struct SpecialMoveInfo;
struct StatusConditionInfo;

/// The numbers of master data that rules read, taken at the kick-off: look-ups off the main thread are not allowed.
class DefineParams {
 public:
  /// -1 for a missing one.
  int32_t operator[](Define::ParamType type) const { return f_values[static_cast<size_t>(+type)]; }
  float ToHundredth(Define::ParamType type) const { return static_cast<float>((*this)[type]) / 100.0f; }
  void Set(Define::ParamType type, int32_t value) { f_values[static_cast<size_t>(+type)] = value; }

 private:
  std::array<int32_t, 1024> f_values = [] {
    std::array<int32_t, 1024> values;
    values.fill(-1);
    return values;
  }();
};

/// Told by its centre and full size; `z` is the pitch's.
struct PitchRect {
  float x = 0, z = 0, width = 0, height = 0;
};

/// Where the lines run. Areas and centres are indexed by `Top` and `Bottom`.
struct Pitch {
  PitchRect rect;
  std::array<PitchRect, 2> penaltyAreas, goalAreas;
  std::array<engine::Vector3, 2> coatCenters, goalPositions;
  /// Half of a goal mouth.
  float goalWidth = 0;
  BodyNo ground = NO_BODY;
  /// The barriers across the goal mouths.
  std::array<BodyNo, 2> goals{NO_BODY, NO_BODY};
  /// Walls that count as lines, and the sensors of the penalty areas: a bit for each body.
  std::array<uint64_t, 2> lines{}, penaltySensors{};

  static bool Has(const std::array<uint64_t, 2>& bodies, BodyNo body) {
    return body >= 0 && (bodies[static_cast<size_t>(body) / 64] >> (body % 64) & 1u) != 0;
  }
  static void Add(std::array<uint64_t, 2>& bodies, BodyNo body) {
    if (body >= 0) bodies[static_cast<size_t>(body) / 64] |= uint64_t{1} << (body % 64);
  }
};

/// The bodies, and what holds for all of them.
struct PhysicsState {
  static constexpr int32_t RIGID_BODY_NUM = 78;

  /// A body keeps its place while it takes part; `order` lists the places in the order in which bodies came.
  std::array<RigidBody, RIGID_BODY_NUM> bodies;
  std::array<BodyNo, RIGID_BODY_NUM> order{};
  int32_t count = 0;

  /// Seconds of a sub-step.
  float deltaTime = 1.0f / 90.0f;
  int32_t numUpdatePerFrame = 3;
  /// A fifth of the ground's.
  float floorFriction = 0.2f;
  float ballPosY = 1.6f;
  /// The ball has jumped off a side line, and where it will come down.
  bool ballJumping = false;
  engine::Vector3 landingPoint;
  /// The present flight bounces on landing.
  bool bounds = false;
  /// Once asked for by a script, every fly pass succeeds.
  bool successOfFlyPass = false;
  float successUpRateOfFlyPass = 1;
  bool flyPassSucceeded = true;
  bool ohajikiMode = false;
  /// While a lesson is told, a new force does not wipe out what the last one has left on the bodies.
  bool marksKept = false;

  RigidBody& operator[](BodyNo no) { return bodies[static_cast<size_t>(no)]; }
  const RigidBody& operator[](BodyNo no) const { return bodies[static_cast<size_t>(no)]; }
};

/// What everything on the pitch has: characters, ball and gimmicks.
struct PitchObject {
  BodyNo body = NO_BODY;
  /// Where it is shown. In a look-ahead only the bodies move.
  engine::Vector3 position, rotation;
  /// The object follows its body, and contacts are real. A look-ahead clears it.
  bool synced = true;
  int32_t reflectCount = 0;
  /// The last one that it met; none for a wall.
  ObjectNo hitObject = NO_OBJECT;
  HitRigidBodyType firstHit = HitRigidBodyType::None, firstHitAll = HitRigidBodyType::None;
};

struct AppliedCondition {
  int32_t ID = -1;
  int32_t turnCount = 0;
  Define::StatusCondition effectType = Define::StatusCondition::None;
  const StatusConditionInfo* info = nullptr;
};

/// A special move as a character can use it in this match. Costs and powers have all corrections but those of the moment.
struct UsableMove {
  /// -1: an empty slot.
  int32_t ID = -1;
  const SpecialMoveInfo* info = nullptr;
  int32_t power = 0, TPCost = 0, totalPowerRate = 0;
  /// What its user's step points make of it.
  float stepPower = 0;
  int32_t limitBreakCount = 0, grade = 0;
  /// Somebody of the present line-up fits as partner.
  bool partnerConditionMet = true;
  /// Who performs an override move together, the holder included.
  CharacterSet overrideCharacters;
};

/// A character as the rules see it. Its task keeps what is only shown.
struct CharacterState {
  static constexpr int32_t OWN_MOVE_NUM = 2, MOVE_MAX = 8;

  /// -1: nobody stands here.
  int32_t ID = -1;
  GameTeam team = GameTeam::Left;
  Define::FieldPosition fieldPosition = Define::FieldPosition::None;
  Define::Attribute attribute = Define::Attribute::None;
  bool captain = false;
  int32_t level = 1;
  float radius = 0, medalScale = 1, weight = 1;

  /// What is left of the pools, and all that bends them. `CharacterStatus` reads and writes it here.
  CharacterParam param;
  int32_t maxGP = 0, maxTP = 0;
  /// Its own, then override moves.
  std::array<UsableMove, MOVE_MAX> moves;
  int32_t moveNum = 0;

  float arrowPullRange = 0, ballThrowRange = 0, dribbleBallCatchRange = 0;
  float dribbleCancelPowerRate = 0, collisionEndurePowerRate = 0;
  /// What the shot at the end of a dribble has of its speed.
  float dribbleShootRate = 1;
  /// What a keeper leaves of a shot's speed in each sub-step of its reach, before what bends it at the moment.
  float ballSpeedDownRate = 1;
  engine::Vector3 positionFirst;

  // This turn
  bool playEnded = false, overrideEnabled = true, blowOff = false;
  bool specialMoveUsed = false;
  engine::EnumArray<Define::SpecialMoveType, bool> specialMoveSelecteds;
  int32_t restCount = 0, shotCount = 0, goalCount = 0;
  bool controlEnabled = true;
  /// Contacts count.
  bool hitEffectEnabled = false;
  /// Met in this tick.
  CharacterNo hitCharacter = NO_OBJECT;

  // With the ball
  bool dribbling = false;
  DribbleType dribbleType = DribbleType::None;
  int32_t dribbleTime = 0, dribbleTimeMax = 0;
  bool stopedDribble = false, pausedDribble = false;
  bool holdsBall = false;
  bool ballKept = false, ballPossession = false;
  /// As the offence began: the ball lay where this opponent could take it with a special move.
  bool ballInDribbleRanged = false;
  /// Has received the pass of a look-ahead.
  bool passSucceeded = false;
  /// Runs on once it has passed the ball.
  bool movedAfterPass = true;
  /// Thousandths, as peers exchange them.
  int32_t distancePass = 0, distancePassSuccess = 0, distancePassAllowance = 0, distanceAfterPass = 0;
  /// The team-mates that a pass reaches.
  CharacterSet passCharacters;

  /// Bond partners, and those of them that are near.
  CharacterSet kizunaCharacters, nearKizunaCharacters;
  std::array<AppliedCondition, 2> conditions;
  int32_t conditionNum = 0;
  ContestTraits contest;
};

inline bool IsKeeper(const CharacterState& character) { return character.fieldPosition == Define::FieldPosition::GK; }

struct BallState {
  float radius = 0;
  BallFrictionMode frictionMode = BallFrictionMode::None;
  CharacterNo lastHitCharacter = NO_OBJECT, holdingCharacter = NO_OBJECT;
  /// Has been touched by who plays it: others may receive it.
  bool passed = false;
  bool hitPenguin = false;
  engine::Vector3 positionTurnStart, positionShoot;
  engine::EnumArray<Define::SpecialMoveType, bool> specialMoveUsables;

  // Touched in this action: characters, lines, and gimmicks that are no items.
  CharacterSet hitCharacters;
  int32_t numHitLines = 0, numHitGimmicks = 0;
  bool goalLineHit = false;

  int32_t GetHitCount() const { return hitCharacters.Count() + numHitLines + numHitGimmicks; }
  bool ExistHitList(CharacterNo no) const { return hitCharacters.Has(no); }
  void AddHitList(CharacterNo no) { hitCharacters.Add(no); }
  void ResetHitInfo() {
    hitCharacters = {};
    numHitLines = numHitGimmicks = 0;
    goalLineHit = false;
  }
};

struct GimmickState {
  /// -1: an empty place.
  int32_t ID = -1;
  const GimmickInfo* info = nullptr;
  Define::GimmickType type = Define::GimmickType::None;
  Define::GimmickSkill skill = Define::GimmickSkill::None;
  int32_t gridNo = -1, pairingNo = -1;
  bool shown = false;
  /// The first ball or character that has touched an item.
  ObjectNo firstHitObject = NO_OBJECT;
};

/// The time to aim and, for an arrow that is still pulled then, a little more.
enum class PlayTimerMode : int32_t { PlayTime, PullExtraTime, Num };

/// The time of one play. It never outlasts the half: the offset, 0 or below, takes off what the half no longer has.
struct PlayClock {
  PlayTimerMode mode = PlayTimerMode::PlayTime;
  int64_t timeMicroseconds = 0;
  engine::EnumArray<PlayTimerMode, int64_t> timeLimitMicroseconds, offsetMicroseconds;
  bool started = false, autoUpdateEnabled = true;
};

/// What a side has and what it is about to do.
struct SideState {
  /// `TeamParam` reads and writes it here.
  TeamPoints points;
  int32_t characterNum = 0;
  bool ballKept = false;
  // What its controller knows
  CharacterNo selectedCharacter = NO_OBJECT, passReceivedCharacter = NO_OBJECT, ballKeptCharacter = NO_OBJECT;
  bool passModeEnabled = false;
  int32_t turnContinueCount = 0, turnContinueCountMax = 0, remainingPlayCount = 0;
  bool remainingPlayCountUpdated = false;
  int32_t penguinGuard = 0;
  PlayClock playClock;
  /// The time of all its plays.
  int64_t elapsedPlayTimeMicroseconds = 0;
  /// The power of all members, the bench included.
  int32_t teamPower = 0;
};

/// Whose turn it is, and who has done what in it.
struct TurnState {
  GameTeam firstPlayTeam = GameTeam::Left;
  GamePlayTurn playTurn = GamePlayTurn::First;
  GameHalf half = GameHalf::First;
  /// Since the field was reset.
  int32_t playCount = 0, turnChangeCount = 0;
  bool turnStarted = false, freeBall = false;
  /// Goals in a row that did not count, because they fell from the first play.
  int32_t foulCount = 0;
  /// The side loses the plays it still had.
  bool onceAgainReset = false;
  bool itemTurnContinue = false;
  bool ballInGoalEnabled = true;
  /// The side whose controller acts now.
  GameTeam activeTeam = GameTeam::None;

  /// Moved by the arrow; shoots, dribbles, blocks; the subject of the present contact.
  CharacterNo played = NO_OBJECT, shooted = NO_OBJECT, dribbled = NO_OBJECT, blocked = NO_OBJECT, selected = NO_OBJECT;
  CharacterNo passed = NO_OBJECT, previousPassed = NO_OBJECT, tempHit = NO_OBJECT, itemGet = NO_OBJECT;
  int32_t previousPassedTurn = 0;
  /// Who can still act on a shot in flight, closest to the ball first.
  std::array<CharacterNo, CHARACTER_NUM> actables{};
  int32_t actableNum = 0;
  GameTeam lastScoredTeam = GameTeam::None;
  /// The type of the move that has opened the present contest.
  Define::SpecialMoveType firstAttackType = Define::SpecialMoveType::None;
};

/// Time of the half. Seconds on the board follow from it.
struct MatchClock {
  ScoreBoardMode mode = ScoreBoardMode::Timer;
  int64_t gameTimeMicroseconds = 0, startGameTimeMicroseconds = 0;
  int64_t timeLimitMicroseconds = 0, timeLimitMicrosecondsAdditional = 0;
  int32_t maxDisplayTime = 0, additionalTime = 0;
  /// Seconds that one turn may take from the clock; -1 for any.
  int32_t maxAdvancePlayingTime = -1;
  int32_t gameTurn = 0, maxGameTurn = 0;
  bool started = false, autoUpdateEnabled = true;
};

/// What is allowed, by stage, server and scripts.
struct MatchRules {
  engine::EnumArray<Define::Prohibition, bool> prohibitions;
  /// Which moves `SpecialMove` and `SpecialMoveAttribute` mean: a bit for each kind, and for each attribute.
  uint32_t prohibitedMoveTypes = 0, prohibitedMoveAttributes = 0;
  bool foulEnabled = true, turnChangeEnabled = true;
  bool ohajikiMode = false;
  float medalScale = 1, ballScale = 1;
  bool keeperThrowingMoveMode = true;
  std::array<bool, 9> gameImprovementActivates{};

  bool IsProhibition(Define::Prohibition prohibition) const { return prohibitions[prohibition]; }
};

/// A whole match as a value: one assignment copies it, and a copy can be played on, on any thread, without a trace in the
/// original. Tasks and named objects read and write their numbers here.
struct MatchState {
  PhysicsState physics;
  std::array<PitchObject, OBJECT_NUM> objects;
  std::array<CharacterState, CHARACTER_NUM> characters;
  BallState ball;
  std::array<GimmickState, GIMMICK_NUM> gimmicks;
  std::array<SideState, 2> sides;
  TurnState turn;
  MatchClock clock;
  MatchRules rules;
  Pitch pitch;
  const DefineParams* defines = nullptr;
  /// The side of the player at this device.
  GameTeam myTeam = GameTeam::Left;
  /// Generators 1 and 3: what both players of a network battle, and a resumed match, must draw alike.
  XorShift random, gimmickRandom;

  CharacterState& character(CharacterNo no) { return characters[static_cast<size_t>(no)]; }
  const CharacterState& character(CharacterNo no) const { return characters[static_cast<size_t>(no)]; }
  PitchObject& object(ObjectNo no) { return objects[static_cast<size_t>(no)]; }
  const PitchObject& object(ObjectNo no) const { return objects[static_cast<size_t>(no)]; }
  GimmickState& gimmick(ObjectNo no) { return gimmicks[static_cast<size_t>(no - FIRST_GIMMICK_NO)]; }
  const GimmickState& gimmick(ObjectNo no) const { return gimmicks[static_cast<size_t>(no - FIRST_GIMMICK_NO)]; }
  SideState& side(GameTeam team) { return sides[static_cast<size_t>(+team)]; }
  const SideState& side(GameTeam team) const { return sides[static_cast<size_t>(+team)]; }
  /// Null for an object without a body.
  RigidBody* BodyOf(ObjectNo no) { return no < 0 || object(no).body < 0 ? nullptr : &physics[object(no).body]; }
  const RigidBody* BodyOf(ObjectNo no) const { return const_cast<MatchState*>(this)->BodyOf(no); }
};
static_assert(std::is_trivially_copyable_v<MatchState>);

}  // namespace Orvane
