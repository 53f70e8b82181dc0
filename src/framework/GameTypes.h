#pragma once

#include "engine/Enum.h"

#include <cstdint>

/// The enumerations of a match that several headers name. Each stands here once; the class it belongs to calls it by its
/// short name: `Game::Team` is `GameTeam`.
namespace Orvane {

using ::operator+;

// Game

enum class GameTeam : int32_t { None = -1, Left, Right, Num };
enum class GameHalf : int32_t { First, Second, Num };
/// Two turns make a pair, one for each side.
enum class GamePlayTurn : int32_t { First, Second, Num };
enum class GameMember : int32_t { None = -1, Main, Sub, Num };
enum class GameViewMode : int32_t { Field, Medal, Figure };
enum class GameSpeed : int32_t { Normal, Fast, Fastest };
/// Who plays the player's side, and how fast.
enum class GamePlayMode : int32_t { AutoPlayOff, AutoPlayOn, DoubleSpeed, TripleSpeed, Num };
enum class PlayerControlType : int32_t { None = -1, Human, COM, Network, Confusion };
enum class GameClipType : int32_t { None, SpecialMove, Tactics, GoalMoment, GoalPerformance };
enum class GameBlockType : int32_t { Shoot, Catch, Dribble };
enum class CollisionEffectSize : int32_t { None = -1, Small, Medium, Large, OverLarge };
enum class GameShootType : int32_t { None = -1, Normal, SpecialMove, Counter };
enum class GameGuideType : int32_t { None = -1, Pull, PullOrPass, PlayShot, TacticsUse, Pass, Throw };
enum class GameGuidePosition : int32_t { None = -1, Top, Bottom };
enum class FieldResetType : int32_t { Default = -1, PassStart, NoFormation };
enum class GameEvent : int32_t { HitPenguin, AddPoint, LostPoint };

// The pitch. Top is +z.

enum class FieldGoal : int32_t { All = -1, Top, Bottom, Num };
enum class FieldPenaltyArea : int32_t { All = -1, Top, Bottom, Num };
enum class FieldGoalArea : int32_t { All = -1, Top, Bottom, Num };
/// A coat is one half of the pitch; the centre line belongs to the top one.
enum class FieldCoat : int32_t { All = -1, Top, Bottom, Num };

// Bodies

/// `Static` and `Kinematic2` bodies look for no contacts. Only `Dynamic` ones are pushed, and move by their velocity.
enum class RigidBodyType : int32_t { Dynamic, Static, Kinematic, Kinematic2 };
enum class RigidBodyGameType : int32_t { None, Ball, LeftTeamCharacter, RightTeamCharacter, Wall, Gimmick };
enum class ReduceMode : int32_t { Normal, Caught };
enum class FrictionCombine : int32_t { Average, Minimum, Maximum };
enum class CollisionShapeKind : int32_t { None, Box, Sphere, Capsule, Polygon };
/// What an object has run into. `Item` counts only where items are asked for.
enum class HitRigidBodyType : int32_t { None = -1, Character, Ball, Gimmick, Line, Item };

// Characters and the ball

enum class CharacterViewMode : int32_t { Figure, Medal, Num };
enum class CharacterEffectType : int32_t {
  KizunaSpurt, KizunaSpurtLoop, KizunaSpurtCircle, KizunaSpurtLine, KizunaSpurtHead, Nice, Miss, Lucky, PassCut, Sweat,
  Stun, Paralysis, Burn, Freeze, Slow, Fear, Confusion, Darkness, Kavir, Aura, Num
};
enum class DribbleType : int32_t { None = -1, Normal, SpecialMove };
enum class CharacterDamageType : int32_t { None = -1, HitCharacter, HitBall, HitLine };
enum class TPRecoveryType : int32_t { BallHitFirst, BallHitSecond, ShotMine, ShotOther, DribbleHit, GKThrow, TurnStart, Num };
enum class BallFrictionMode : int32_t { None = -1, Shot, Pass };
enum class BallMode : int32_t { Normal, Roll, SpecialShoot, Dribble };
enum class EffectRangeType : int32_t {
  None = -1, Shoot, Dribble, Block, Keeper, KeeperEmpty, Catch, CatchEffect, Keep, BallDribble, Override, Num
};
enum class MedalDetailViewMode : int32_t { None, Attribute, FieldPosition, Rarity, Level, LimitBreaks, All, Num };
enum class StatusEffectType : int32_t {
  SweatGPAndTP, SweatGP, SweatTP, Stun, Paralysis, Burn, Freeze, Slow, Fear, Confusion, Darkness, Kavir, Num
};

// The two sides' controllers

enum class PlayerScene : int32_t {
  None = -1, Wait, Offense, OffenseAction, Difense, Shoot, Dribble, Block, Catch, Pass, PassCombo, ShootChain, GameStart,
  GameResult, Num
};
enum class PullMode : int32_t { Dribble, Shot, Cancel, Num };

// Special moves and tactics

enum class SpecialMovePlayMode : int32_t {
  None, Movie, Cutin, ShootBlock, DribbleBlock, DribbleMovement, ShootCatch, CounterShoot
};
/// As the side sees it whose move is played.
enum class SpecialMoveResult : int32_t { None = -1, Success, Failed, PowerDown, CounterShoot };
enum class SpecialMoveUseTiming : int32_t { None = -1, Normal, PassCombo, ShootChain, ShootBlock, DribbleBlock };
/// The contact in which a power is computed.
enum class PowerSituation : int32_t { None = -1, ShootChain, ShootBlock, Num };
enum class TacticsActivation : int32_t { CanActivation, NotEnoughCharacter, NotMatchActivationCondition, ShortageGP };

// Displays

/// The banners across the screen.
enum class TelopType : int32_t {
  None = -1, VS, KickOff, FirstHalfEnd, SecondHalfEnd, Goal, Foul, OwnGoal, ShootBlock, ShootCatchSuccess,
  ShootCatchFailed, ShootCatchBreak, ShootCatch, DribbleBlock, PassCombo, ShootChain, MyTurn, EnemyTurn, ThreeFoul,
  TacticsOK, ShootSuccess, ShootPowerDown, ShootFailed, BlockSuccess, ShootPowerDownEnemy, BlockFailed, ThroughSuccess,
  ThroughFailed, DribbleBlockSuccess, DribbleBlockFailed, Win, Lose, Draw, VSTutorial, TutorialEnd, TrainingStart,
  TrainingEnd, MyTurnOneMore, EnemyTurnOneMore, Override, OhajikiMode, EnemyPlaying, PlayerPlaying, Counter, Num
};
enum class CameraViewPoint : int32_t {
  Top, BirdsEye, Place, Tracking, FocusVertical, FocusHorizontal, FocusPenaltyArea, Demo
};
enum class ScoreBoardMode : int32_t { Timer, TimerSecond, TimerHidden, Turn, TimerAndTurn };

}  // namespace Orvane
