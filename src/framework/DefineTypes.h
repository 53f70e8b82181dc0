/*
 * Gives names to the numbers that data from outside the program carries, in scoped enums that all
 * rest on int32_t. A name without a value is one more than the name before it, so inserting,
 * removing or moving one renumbers what follows up to the next explicit value. None is usually -1
 * and must not be used as an index; Num comes after the entries and equals their count only where
 * these run from 0 without gaps. The using-declaration lets argument-dependent lookup find the
 * global operator+ for these enums. Several enums share names but not numbers, so convert between
 * them by name.
 */
#pragma once

#include <cstdint>

#include "engine/Enum.h"

namespace Orvane {

/// The kinds that master data, player data, server replies and layouts exchange as numbers: every value is fixed.
/// A header that only names one declares it: `namespace Define { enum class Attribute : int32_t; }`.
namespace Define {

using ::operator+;

// Parameters that master data defines

enum class ParamType : int32_t {
  // Numbers are grouped with gaps between the groups: this run goes from 100 to 105 and the next
  // starts at 110. A new name fits at the end of a run while the next number is still free.
  PlayTime = 100, SpecialMoveSelectTime, PullExtraTime, StoryModeMaxAdvancePlayingTime, SemiAutoManualControlTime,
  SemiAutoSpecialMoveSelectTime, TurnContinueCountMax = 110, COMStampUseProbability = 150,
  MedalTouchableAreaSize = 160, BattleSpeedFast1 = 170, BattleSpeedFast2, ArrowShotDistanceMin = 200,
  ArrowPassDistanceMin, ArrowDistanceMax = 210, ArrowDistanceMaxGPZero, ArrowDistanceGKRate = 215,
  ArrowPullForceRate = 220, FrictionCorrectionRate = 225, PassPowerPercentage = 230, PassAfterMoveRate = 232,
  // These continue from PassAfterMoveRate, so PassCatchRange is 233 and PassCutRate is 237.
  PassCatchRange, PassCatchableSpeed, PassCatchOutRangeRate, PassCatchOutRangeRate_MF, PassCutRate,
  DribbleShotVelocityPercentage = 240, DribbleBallCatchRangeRate, GKFrictionRate = 250, GKRestitutionRate,
  // The run that began at 250 ends here at 255, with the two OfOhajikiMode names at 254 and 255.
  // They lie four above GKFrictionRate and GKRestitutionRate.
  GKThrowRangeBase, GKMoveRateAfterThrow, GKFrictionRateOfOhajikiMode, GKRestitutionRateOfOhajikiMode,
  NormalShotUseGP = 260, NormalShotBlockByGKUsableGP, JumpDistanceMin = 270, JumpDistanceMax, CrowdedDistance,
  ThrowInVelocity, JumpNearestDistance, SelectedCharacterHeavyRate, BallHeavyRate, FlyBallSuitableRate,
  // The run from 270 passes 280 without a new start: FlyBallOverRate is 279,
  // DribbleCancelPowerRate 280 and CollisionEndurePowerRate 281.
  FlyBallSuitableRate_MF, FlyBallOverRate, DribbleCancelPowerRate, CollisionEndurePowerRate,
  SpecialMoveRangeBaseShoot = 300, SpecialMoveRangeBaseDribble, SpecialMoveRangeBaseBlock, SpecialMoveRangeBaseKeeper,
  SpecialMoveRangeUsableDribbleAndBlock = 305, SpecialMoveAttributeMatchRate = 310, SpecialMoveAttributeComparisonRate,
  SpecialMoveCharacterAttributeComparisonRate, SpecialMoveKizunaRate, SpecialMoveLimitBreakRateOfPoewr,
  SpecialMoveLimitBreakRateOfCost, SpecialMoveShootChainPowerRate = 318, DribbleShootPowerRate = 320,
  BlowOffRangeDribble = 330, BlowOffRangeShoot, SpecialMoveDribbleDamageRate = 335, SpecialMoveDribbleDamageMinValue,
  OverrideSpecialMoveActivateRange = 340, OverrideSpecialMoveCorrectionRate1 = 345, OverrideSpecialMoveCorrectionRate2,
  OverrideSpecialMoveCorrectionRate3, OverrideSpecialMoveCorrectionRate4, AttenuationRateOfSpecialMoveShoot = 350,
  AttenuationRateOfSpecialMoveShootLongMine, AttenuationRateOfSpecialMoveShootLongEnemy,
  CounterShootBasePowerRateMin = 355, CounterShootBasePowerRateMax, SpecialMoveConsumeGPRate = 360,
  // The four results follow the order of SpecialMoveProbabilityType, so the parameter is 370 plus
  // that type: SuperSuccess, 2, gives 372, and Failure, 3, gives 373.
  SpecialMovePowerRateSuccess = 370, SpecialMovePowerRateGreatSuccess, SpecialMovePowerRateSuperSuccess,
  // The names ending in _GK repeat the four results in the same order, four numbers later: success
  // is 370 and 374, failure 373 and 377.
  SpecialMovePowerRateFailure, SpecialMovePowerRateSuccess_GK, SpecialMovePowerRateGreatSuccess_GK,
  SpecialMovePowerRateSuperSuccess_GK, SpecialMovePowerRateFailure_GK, SpecialMoveNoFailureGPRate,
  SpecialMoveRouletteRateMin = 380, SpecialMoveRouletteRateMax, SpecialMoveRouletteBecomeLimitBreakRate,
  SpecialMoveRouletteRateLimitBreak, SpecialMoveRouletteDefaultBonusType, TTPMax = 400,
  ContinuousPlayerLevelRate = 410, ChangedPlayerLevelRate, BenchPlayerLevelRate, FirstTP = 420, FirstTP_GK,
  // In the recovery rates a _GK name comes directly after its plain partner, one number later and
  // not four: 430 and 431, then 432 and 433.
  TPRecoveryRateOfBallHitFirst = 430, TPRecoveryRateOfBallHitFirst_GK, TPRecoveryRateOfBallHitSecondAndLater,
  TPRecoveryRateOfBallHitSecondAndLater_GK, TPRecoveryRateOfShotMine = 435, TPRecoveryRateOfShotMine_GK,
  TPRecoveryRateOfShotOther, TPRecoveryRateOfShotOther_GK, TPRecoveryRateOfDribbleMyTeamCharacter = 440,
  // TPRecoveryRateOfGKThrow has no partner of that kind, and the 446 after it belongs to
  // TPRecoveryTurnStart.
  TPRecoveryRateOfDribbleMyTeamCharacter_GK, TPRecoveryRateOfGKThrow = 445, TPRecoveryTurnStart,
  TTPRecoveryValueOfShotCharacterHitEnemy = 450, TTPRecoveryValueOfBallHitEnemy,
  TTPRecoveryValueOfBallOnMyCoaAtTurnEnd, TTPRecoveryValueOfGoal, TTPRecoveryValueOfSpecialMoveUsed,
  OKPRecoveryValueOfHitEnemy = 460, OKPRecoveryValueOfHitEnemyBall, OKPRecoveryValueOfShotBlock,
  OKPRecoveryValueOfSpecialMoveBattleLose, DropCorrectionRate = 470, ReduceHitDamage_GK = 480,
  ReduceSpecialMoveConsumeGP_GK, ReduceSpecialMoveLoseDamage_GK, ReduceShotGPConsume_GK, PowerSyncLimitMagnifying,
  FrostWallStackCount, StepPointEqualityGP = 500, StepPointEqualityTP, FieldPositionCorrectionGP = 510,
  FieldPositionCorrectionTP, ImproperFieldPositionCorrectionMainParam, CaptainCorrectionGP = 515, CaptainCorrectionTP,
  // From GP to Catch these follow CharacterParameterType, so 550 plus that type gives the
  // parameter: Kick, 4, gives 554. The match ends at Catch, 557, because 558 is
  // PreferentialDropRateUp while type 8 is Exp.
  RankingTicketCorrectionGP = 550, RankingTicketCorrectionTP, RankingTicketCorrectionKP, RankingTicketCorrectionSP,
  RankingTicketCorrectionKick, RankingTicketCorrectionDribble, RankingTicketCorrectionBlock,
  RankingTicketCorrectionCatch, PreferentialDropRateUp, MaxGetExperience, MaxGetExperienceInStadiumCampaign,
  // The six differences run from 700 to 705, one less than 700 plus the digit in the name.
  WinRatePowerDifference1 = 700, WinRatePowerDifference2, WinRatePowerDifference3, WinRatePowerDifference4,
  WinRatePowerDifference5, WinRatePowerDifference6, LimitBreakEXPOfManager = 800, LimitBreakEXPOfCoach,
  DeliveryTimeOfNormal = 810, DeliveryTimeOfRare, TrainingGroundChallengeMaxPurchases = 820, AudienceNumLevel1 = 900,
  AudienceNumLevel2, AudienceNumLevel3, AudienceNumLevel4, AudienceNumLevel5, StaminaRecoveryTime = 910,
  EnableDifficultySelectStageID = 920, RankingCloselyLeftDate = 930, RankingCloselyLeftMinute, FanReduceBorder = 940,
  RankingPointRate = 950, RankingPointRateScore, RankingPointRateDefeat, RankingDefeatGP = 960,
  // The three levels are 970 to 972 and the boss is 973. A fourth level put after the third would
  // move both the boss and ResultAutoSendingTime.
  RankingSpecialMoveTotalPowerBonusLv1 = 970, RankingSpecialMoveTotalPowerBonusLv2,
  RankingSpecialMoveTotalPowerBonusLv3, RankingSpecialMoveTotalPowerBonusBoss, ResultAutoSendingTime,
};

// Settings, texts and periods

enum class FunctionType : int32_t { ItemExchange = 100, RealMoneyShop };
// Left is 0 and Right is 1, the reverse of DominantFoot.
enum class TeamMenuDirection : int32_t { Left, Right, Num };
// Text is 0 and PowerupBoardName is 15. There is no Num, so a loop over the kinds has to name its
// last one.
enum class ReplaceType : int32_t {
  None = -1, Text, CharacterName, CharacterNickName, CharacterFormalName, TeamName, SpecialMoveName, TacticsName,
  ItemName, CharacterPhonetic, CoachName, ManagerName, AreaName, StageName, AffiliationName, FormationName,
  PowerupBoardName,
};
// Has neither None nor Num. Zero is a real period, Series, so a field left at zero can't be told
// from one that was set.
enum class PeriodType : int32_t {
  Series, Area, ChanceGame, Gacha, LoginBonus, Mission, BeginnersGuide, StadiumBattle, NewsBanner, PowerUpBoard, Shop,
  ShopItem, PreregisterReward, Item, EventMissionSchedule, Event,
};
enum class RenderQuality : int32_t { Unset = -1, Low, Middle, High, Num };
// The values are positions and not frames per second: _60 is 0 and _15 is 3. A larger value means
// a lower rate.
enum class FrameRate : int32_t { _60, _30, _20, _15, Num };
enum class MessageSpeed : int32_t { Normal, Fast, All };
// These are plain numbers and not flags. All is 5, not a combination of the others, so a bit test
// against it gives wrong answers: Expansion, 3, shares only one bit with it.
enum class AssetGroup : int32_t { Unknown, Necessary, General, Expansion, Prioritize, All };
// The order differs from EquipmentType, where Shoes is 0 and not 3. Only Misanga has the same
// number, 1, in both, so a cast from one to the other mixes up the rest.
enum class EquipmentCategory : int32_t { None = -1, Necklace, Misanga, Glove, Shoes, Num };
// Goes from the longest period to the shortest, so a larger number means a more frequent reset.
// PurchaseLimitType has no Year and numbers Month, Week and Day one lower.
enum class ResetTiming : int32_t { None = -1, Year, Month, Week, Day, Hour };

// Stages and areas

enum class ReleaseCondition : int32_t { None = -1, AreaClear, StageClear, SeriesOfAchievement, AreaOfAchievement };
// The four training grounds close the list as 9 to 12, so they can be tested as a range as long as
// nothing is put between them.
enum class StageType : int32_t {
  None = -1, Match, Item, AreaMovementNext, AreaMovementBack, Boss, Start, SecretEntrance, SecretExit, Secret,
  TrainingGroundOffense, TrainingGroundDefense, TrainingGroundPhysical, TrainingGroundSpecialMove,
};
// The values run from 0 to 39 and Num is 40. Related names are not always neighbours:
// EarnScoresBySpecifiedTimeRemaining is 1, but its partner for turns is 37.
enum class Achievement : int32_t {
  ClearBySpecifiedTimeRemaining, EarnScoresBySpecifiedTimeRemaining, ClearBySpecifiedTurnRemaining, ScorePoints,
  SucceedTheSpecialMove, NotUseSpecialMove, SucceedPass, SucceedFlyPass, EarnScoresNormallyWithShots,
  ClearWithoutTakingPoints, GetScoreOfPassCombo, GetScoreOfShootChain, ClearWithShootSkill, EnemyGPToZero,
  ActivateTacticsOfOffenseOfDefense, ActivateTacticsFixedID, ClearWithoutUsingTacticsOfOffenseOfDiffense,
  ClearByIncludingCharactersInTeam, EarnScoresWithCharacters, ObtainItems, ClearWithoutObtainItems,
  NumberOfTimesToSkip, ClearByFormation, ClearByCoach, ClearbyManager, ClearByGreaterThanOrEqualToRankCharactersInTeam,
  ClearByEqualToRankCharactersInTeam, ClearByLessThanOrEqualToRankCharactersInTeam, SucceedTheAllSpecialMove,
  ClearByIncludingCharactersOfAffiliation, PerformComboShoot, PerformShootChain, SucceedShootBlock,
  PerformOverrideSpecialMove, ClearWithoutUsingSpecialMove, CharacterChange,
  CleaerByGreaterThanOfEqualToLimitBreakCharacterInTeam, EarnScoresBySpecifiedTurnRemaining, GetScoreInHalfFirst,
  GetScoreInHalfSecond, Num,
};
// There are 37 kinds, 0 to 36, so a mask with one bit for each needs more than 32 bits.
// SpecialMoveAll is a kind of its own with the value 0 and doesn't cover the others by number.
enum class Prohibition : int32_t {
  SpecialMoveAll, SpecialMove, LongShoot, Incarnation, Aura, Armed, Tactics, Pass, PassCombo, Kizuna, UseItem,
  CharacterChange, Position, CharacterAttribute, SpecialMoveAttribute, Equipment, Coach, Manager, CharacterOnly,
  OnlySeries, FormationChange, Sex, Affiliation, BendOrbit, CharactersOverTheRarityOfNumberOfPeople,
  CharactersBelowTheRarity, BodyType, OnlyAffiliation, Penguin, FlyPass, KeeperBallSlowDown, Dribble,
  CharacterParamIncOrDec, CharacterCollisionEndurePower, OhajikiMode, SpecialMoveSuccess, PullModeChange, Num,
};
enum class Theme : int32_t { None = -1, UseOfSpecialMove, ScoreGoal };
enum class VictoryCondition : int32_t {
  None = -1, PreemptScore, ScoreDifference, PreemptScoreInTurn, ManyScoresAtEnd, NotScored,
};
enum class FormMatchType : int32_t { None = -1, Match, SoccerBattle, Training, ItemCollect };
enum class CreaseType : int32_t { None = -1, Normal };
// Zero is Normal, so a value-initialised field means an ordinary area.
enum class AreaType : int32_t { Normal, Secret };
enum class UnlockCondition : int32_t {
  None = -1, ConsumePoint, HaveFigure, NumOfFan, NumOfVelquin, GetHelpedAliance, GameMoney,
};
enum class CostType : int32_t { None = -1, Point, Stamina, RankingStamina, TrainingGroundStamina };
enum class CorrectionDropRateType : int32_t { None = -1, Attribute, Position, Num };
// StoryMap is 0 here but 2 in SpecialSkillActivateCondition, and StadiumBattle is 1 here but 3
// there. Translate by name between the two.
enum class BattleAreaType : int32_t {
  None = -1, StoryMap, StadiumBattle, RankingBattle, TeamStory, FriendBattle, Tutorial,
};
// Numbers rise with progress from None to Completed, so a comparison such as "at least Cleared"
// works while the order is kept.
enum class MapProgress : int32_t { None = -1, Playing, Cleared, Completed };
enum class KeeperSpecialMoveBattleType : int32_t { None = -1, Roulette, PowerCompare };

// Characters and their special moves

enum class Attribute : int32_t { None = -1, Wind, Forest, Fire, Mountain, Naught, Num };
// Shares the names Fire and Wind with Attribute, but with their numbers swapped: Fire is 0 here
// and 2 there, Wind is 2 here and 0 there. A cast between the two compiles and gives the wrong
// element.
enum class AttributeEffect : int32_t { None = -1, Fire, Water, Wind, Soil, Thunder, Ice, Light, Dark };
enum class InvocationCondition : int32_t {
  None = -1, ExistsBallInOwnCoat, ExistsBallInEnemyCoat, OwnTeamHasBall, EnemyTeamHasBall,
};
enum class ActorType : int32_t { None = -1, Main, Sub };
enum class Sex : int32_t { None = -1, Male, Female, Secret };
// First is 0, so the school year is one more than the value, and that holds only up to Third.
// There is no None; Unknown is 5, and a zeroed field means First.
enum class SchoolYear : int32_t { First, Second, Third, Child, Adult, Unknown, OB };
enum class FieldPosition : int32_t { None = -1, FW, MF, DF, GK, Num };
// Rises from E, 0, to SSS, 7, so the ranks can be compared by number. ItemRarity starts at C,
// where S is 3 and not 5 as here.
enum class Rarity : int32_t { None = -1, E, D, C, B, A, S, SS, SSS, Num };
// Equals Rarity from None to SSS and then adds Item as 8, which makes Num 9. Casting a Rarity to
// this is right except for its Num, which would turn into Item.
enum class Category : int32_t { None = -1, E, D, C, B, A, S, SS, SSS, Item, Num };
enum class RarityEffectType : int32_t { None = -1, Shine, Attribute, Special, Num };
// Left and right lie at fixed distances. In the arms the right side is three more than the left,
// elbow 5 and 8; in the legs it is two more, foot 11 and 13. Other is set at 20, which leaves 14
// to 19 free.
enum class BodyPartsType : int32_t {
  None = -1, Head, Neck, Breast, Back, ShoulderLeft, ElbowLeft, HandLeft, ShoulderR, ElbowRight, HandRight, KneeLeft,
  FootLeft, KneeRight, FootRight, Other = 20,
};
// Aura also has Incarnation and Soul, as 0 and 3, where they are 1 and 2 here.
enum class SpecialMoveCategory : int32_t { None = -1, Normal, Incarnation, Soul, Override, Num };
enum class SpecialMoveType : int32_t { None = -1, Shoot, Dribble, Block, Keeper, Num };
// Finer than SpecialMoveType and numbered independently: Dribble is 2 here but 1 there. The three
// names ending in All are entries 7 to 9 and are counted in Num, so a loop up to Num meets them
// too.
enum class SpecialMoveDetailType : int32_t {
  None = -1, Shoot, LongShoot, Dribble, DribbleBlock, ShootBlock, Catch, Punch, ShootAll, BlockAll, CatchAll, Num,
};
// Type is an ordinary last entry, 3 here and 7 in SpecialMoveHighgradeLine. It equals the number
// of entries before it, as a Num would.
enum class SpecialMoveHighgrade : int32_t { None = -1, Ultimate, V, G, Type };
enum class SpecialMoveHighgradeLine : int32_t { None = -1, Chou, Zetsu, Goku, A, S, Z, GX, Type };
// The effects have one enum for each SpecialMoveType, and each starts again at 0. A stored 0 is
// BlowOff for shoot and dribble, TakeBall for block and Catch for keeper, so the number has no
// meaning without the type.
enum class SpecialMoveShootEffect : int32_t { None = -1, BlowOff };
enum class SpecialMoveDribbleEffect : int32_t { None = -1, BlowOff, Through };
enum class SpecialMoveBlockEffect : int32_t { None = -1, TakeBall, BounceOff, CounterShoot };
enum class SpecialMoveKeeperEffect : int32_t { None = -1, Catch, Repel };
// The value is one less than the level in the name: Level1 is 0 and Level5 is 4. That suits an
// index into five entries, but printing needs one added.
enum class BlowOffLevel : int32_t { None = -1, Level1, Level2, Level3, Level4, Level5, Num };
enum class ClipBranchType : int32_t {
  None = -1, DominantFoot, ShootedDirectionLeftAndRightAndFront, ShootedDirectionLeftAndRight,
};
// Left is 0 and Right is 1, opposite to DominantFoot. A foot must not be cast to a direction.
enum class ClipBranchDirection : int32_t { None = -1, Left, Right, Front };
enum class ActorConditionType : int32_t {
  None = -1, SelectedPlayer, HasBalls, ClosestToBall, ClosestToPlayer, KeeperPlayer, GotGoalPlayer,
  // Wind to Mountain are 9 to 12, which is 9 plus the Attribute. Naught doesn't follow on: 13 is
  // FieldPlayer, and AttributeNaughtPlayer stands near the end as 53.
  ClosestToGotGoalPlayer, DribbledPlayer, BlockedPlayer, AttributeWindPlayer, AttributeForestPlayer,
  AttributeFirePlayer, AttributeMountainPlayer, FieldPlayer, BenchPlayer, CaptainPlayer, ForwardPlayer,
  // ActorNo1Player is 20, so actor number n has the value 19 + n, up to 27 for the eighth.
  MidfielderPlayer, DefenderPlayer, HasSpecialMoves, ActorNo1Player, ActorNo2Player, ActorNo3Player, ActorNo4Player,
  // From here three runs of eight compare body sizes with a numbered actor. For actor n, "more
  // than" is 27 + n, "same" is 35 + n and "smaller than" is 43 + n: for actor 3 that makes 30, 38
  // and 46. A ninth actor would break these sums for every run after it.
  ActorNo5Player, ActorNo6Player, ActorNo7Player, ActorNo8Player, PlayerBodySizeMoreThanActorNo1,
  PlayerBodySizeMoreThanActorNo2, PlayerBodySizeMoreThanActorNo3, PlayerBodySizeMoreThanActorNo4,
  PlayerBodySizeMoreThanActorNo5, PlayerBodySizeMoreThanActorNo6, PlayerBodySizeMoreThanActorNo7,
  PlayerBodySizeMoreThanActorNo8, PlayerBodySizeSameActorNo1, PlayerBodySizeSameActorNo2, PlayerBodySizeSameActorNo3,
  PlayerBodySizeSameActorNo4, PlayerBodySizeSameActorNo5, PlayerBodySizeSameActorNo6, PlayerBodySizeSameActorNo7,
  PlayerBodySizeSameActorNo8, PlayerBodySizeSmallerThanActorNo1, PlayerBodySizeSmallerThanActorNo2,
  PlayerBodySizeSmallerThanActorNo3, PlayerBodySizeSmallerThanActorNo4, PlayerBodySizeSmallerThanActorNo5,
  PlayerBodySizeSmallerThanActorNo6, PlayerBodySizeSmallerThanActorNo7, PlayerBodySizeSmallerThanActorNo8,
  // Names added after the numbered runs, so that none of those moved: 52 to 55.
  ClosestToPositionInfoPlayer, AttributeNaughtPlayer, ShootedPlayer, Partner,
};
// The attributes are one higher than in Attribute, since RemoveKeeper takes 0: Wind is 1 and
// Naught is 5. Adding 1 to Attribute::None would give RemoveKeeper, so None needs its own case.
enum class ActorSubConditionType : int32_t {
  None = -1, RemoveKeeper, AttributeWindPlayer, AttributeForestPlayer, AttributeFirePlayer, AttributeMountainPlayer,
  AttributeNaughtPlayer,
};
// All is the value 2 and not Ally and Enemy joined as bits.
enum class EnemyAllyType : int32_t { None = -1, Ally, Enemy, All };
// GP to SP come first as 0 to 3, then Kick to Catch as 4 to 7. StrengtheningItemType has them the
// other way round, with Kick at 1 and GP at 5.
enum class CharacterParameterType : int32_t { None = -1, GP, TP, KP, SP, Kick, Dribble, Block, Catch, Exp, AllStatus };
enum class GoalTimeStatus : int32_t { None = -1, GotGoal, AllowGoal, OwnGoal, GoalMoment };
enum class GrowthSpeed : int32_t { Early, Normal, Slow, Num };
// The letters in front don't mark ranges. FW is found at 0, 1 and 8, and DF at 5, 6 and 9, so the
// position can't be worked out by comparing numbers.
enum class GrowthType : int32_t {
  FWNormal, FWDribble, MFNormal, MFKick, MFBlock, DFNormal, DFDribble, GKNormal, FWBlock, DFKick, Num,
};
// Starts with Incarnation at 0, while SpecialMoveCategory has Normal there and Incarnation at 1.
enum class Aura : int32_t { None = -1, Incarnation, Armed, Blendor, Soul };
// Right comes first, as 0. TeamMenuDirection and ClipBranchDirection both have Left there.
enum class DominantFoot : int32_t { Right, Left };

// Skills, bonds and coaches

enum class SkillEffectType : int32_t {
  // A Rate is usually followed by its Fixed partner one number later, as with 100 and 101 or 200
  // and 201. This isn't a rule for the whole list: 250, 260 and others stand alone.
  None = -1, ParameterRate = 100, ParameterFixed, SpecialMovePowerRate = 200, SpecialMovePowerFixed,
  // These two repeat Rate and Fixed, as 202 and 203, and SpecialMoveTotalPowerRate is 204. The
  // next line starts at 206 and jumps to 208, so 205 and 207 stand for nothing.
  SpecialMovePowerRateMultiPliedByScore, SpecialMovePowerFixedMultiPliedByScore, SpecialMoveTotalPowerRate,
  SpecialMovePowerRateMultiPliedByShotCount = 206, SpecialMovePowerRateMultiPliedByPointCount = 208,
  ShootBlockPowerRate = 210, ShootBlockPowerFixed, ShootChainPowerRate = 220, ShootChainPowerFixed,
  FreeBallShootPowerRate, FreeBallShootPowerFixed, ShootSpeedDownerRate = 230, AttributeBonusRate = 250,
  // From FixSuccess on, four results have three entries each, in the order Fix, Rate, No. They
  // start at 266 for success, 269 for failure, 272 for great and 275 for super success. Failure
  // comes second here but last in SpecialMoveProbabilityType, so 266 plus three times that type is
  // right for plain success only.
  TPCostRate = 260, FixSuccess = 266, SuccessRate, NoSuccess, FixFailure, FailureRate, NoFailure, FixGreatSuccess,
  GreatSuccessRate, NoGreatSuccess, FixSuperSuccess, SuperSuccessRate, NoSuperSuccess, GPRecovery = 280,
  TPRecovery = 282, ItemEffectRate = 290, EXPGetRate = 300, MoneyGetRate = 310, CharacterGatRate = 320,
  VictoryItemGetRate = 330, DropItemGetRate = 340, DropItemGetFixed = 350, FirstTurnRate = 400, SecondTurnRate = 410,
  FieldPositionBonusActivate = 420, FieldPositionBonusUp, TacticsReducedTTP = 430, StatusConditionResist = 440,
  // The rates multiplied by the score start at 470 with failure, followed by great at 471 and
  // super success at 472. Plain success has no such entry.
  StatusConditionGrant, MoveFrictionRate = 450, HitDamageRate = 460, FailureRateMultiPliedByScore = 470,
  GreatSuccessRateMultiPliedByScore, SuperSuccessRateMultiPliedByScore, RouletteSuccessRate = 700,
  RouletteSuccessFixed, RankingPointRate = 800, RankingBossBattleItemGetRate = 802, ScoreAttackPointRate = 810,
  ScoreAttackPointFixed, Random = 900, RemainingGPRate = 910,
};
// Zero is not a member here, and None is -1, so a zeroed field names no condition at all. A switch
// over the names should be ready for such a value.
enum class SkillActivateCondition : int32_t {
  // SpecialMoveUsedCharacterOfMale is 200 and the female one 201, which equals 200 plus Sex for
  // those two. Sex::Secret would give 202, which has no name.
  None = -1, ScoreDifferenceOfWinner = 100, ScoreDifferenceOfLoser, SpecialMoveUsedCharacterOfMale = 200,
  SpecialMoveUsedCharacterOfFemale, AttributeAdvantage = 210, AttributeDisadvantage, FreeBall = 220, MyTeamKeptBall,
  EnemyTeamKeptBall, AllCharactersOnOneSideCoat = 230, MyCharactersOnOneSideCoat, EnemeyCharactersOnOneSideCoat,
  FailureCount = 240, Affiliation = 300, CharacterSize = 310, CornerPenguin = 320, AffiliationMatchTeam = 330,
  AffiliationMatchMainMember, SecondAttackSpecialMove = 340, SpecialMoveDetailType = 350, AddPoint = 360, LostPoint,
  EnemyLongShoot = 370, TeamPowerDifference = 380, TeamPowerDifferenceWinning, TeamPowerDifferenceLosing,
  SkillCharacterPassRecieved = 390, KavirMode = 400,
};
// Here Enemy is 2, and in EnemyAllyType it is 1; that number means MyTeam in this enum.
enum class SkillTarget : int32_t { None = -1, Mine, MyTeam, Enemy, EnemyTeam, MyAlly };
// Similar places are also listed in BattleAreaType and SpecialMoveSuccessTable, with other
// numbers: StrongEnemy is 7 here and 8 in the table.
enum class SpecialSkillActivateCondition : int32_t {
  None = -1, RankingRandomMatch, RankingBossBattle, StoryMap, StadiumBattle, RankingBattle, TeamStory, TrainingGround,
  StrongEnemy, EventNoDifficulty,
};
enum class SpecialSkillRange : int32_t { None = -1, Value, ItemID };
// Has no None, and its first value is 100. Neither 0 nor -1 names an effect, so an absent effect
// has to be expressed outside this type.
enum class KizunaEffectType : int32_t {
  ParameterRate = 100, ParameterFixed, FirstTPRate = 150, AttributeBonusRate = 200,
  SpecialMoveAttributePowerRate = 210, DisadvantageAttributeToleranceRate = 220, FirstTTPRate = 300,
};
// ParameterRate and ParameterFixed are 200 and 201 here, while skills, bonds and the power-up
// board have them at 100 and 101. There 100 is a parameter rate; here it is StartTTPRate.
enum class CoachEffectType : int32_t {
  None = -1, StartTTPRate = 100, TTPChargeRate = 110, ParameterRate = 200, ParameterFixed,
};
enum class CoachEffectCondition : int32_t {
  None = -1, ProperFormation = 101, FieldPosition = 110, Sex = 200, Attribute = 210, Affiliation = 220,
};

// Special moves in play

enum class SpecialMoveRarity : int32_t { E, D, C, B, A, S, SS, SSS, Num };
// The order is Success, GreatSuccess, SuperSuccess, Failure. Failure has the highest number, so a
// larger value doesn't mean a better result.
enum class SpecialMoveProbabilityType : int32_t { None = -1, Success, GreatSuccess, SuperSuccess, Failure, Num };

// Looks of a character

enum class CharacterSizeType : int32_t { Small, Midium, Large, ExtraLarge };
// Attribute is 0 and FieldPosition 6, whereas CharacterFeatureType puts FieldPosition at 0 and
// Attribute at 6. The shared names can't be cast across.
enum class SpecialMovePartnerCondition : int32_t {
  None = -1, Attribute, CharacterSize, HaveSpecialMove, BodyHeight, BodyShape, Sex, FieldPosition,
};
// Only says which feature is meant. The value of that feature comes from another enum, such as
// HairStyle for 10 or Accessory for 15.
enum class CharacterFeatureType : int32_t {
  None = -1, FieldPosition, Sex, Series, Affiliation, School, UniFormNumber, Attribute, SchoolYear, BodyHeight,
  BodyType, HairStyle, HairColor, Uniform, SkinColor, EyeColor, Accessory,
};
enum class HairStyle : int32_t {
  Special, Short, Midium, Long, Straight, Wave, Dread, Mohawk, RegentStyle, BuzzCut, Afro, Ponytail, AllBack,
  TwinTails, Braid, BluntCut, Thorn, Bun,
};
// Agrees with EyeColor only from Black to White, 0 to 3. Gold and Silver follow here, so from Pink
// on a hair colour is two higher than the same eye colour: Blue is 14 and 12.
enum class HairColor : int32_t {
  Black, Brown, Gray, White, Gold, Silver, Pink, Red, Orange, Yellow, YellowGreen, Green, BlueGreen, LightBlue, Blue,
  DeepBlue, Purple, Cream, Beige, Colorful,
};
enum class Uniform : int32_t {
  LongSleeve, ShortSleeve, ThreeQuarterSleeve, ShortPants, HalfPants, ThreeQuarterPants, LongPants, Skirt, LongSkirt,
  StandingCollar, SleeveRolling,
};
enum class SkinColor : int32_t { Normal, Fair, Dark };
enum class EyeColor : int32_t {
  Black, Brown, Gray, White, Pink, Red, Orange, Yellow, YellowGreen, Green, BlueGreen, LightBlue, Blue, DeepBlue,
  Purple, Cream, Beige, Colorful,
};
// Sixteen kinds, 0 to 15, without None or Num. Zero is HairBuns, so a character without
// accessories can't be shown by a zero.
enum class Accessory : int32_t {
  HairBuns, Cloak, Muffler, Scarf, Goggles, Glasses, Mask, Bandana, Hat, Helmet, Headphone, Eyepatch, Hood, FacePaint,
  Earmuffs, OddEye,
};
// Zero is Unknown here and in BodyShape, so an unset field is recognisable. Normal is 2 in this
// enum but 1 in BodyShape.
enum class BodyHeight : int32_t { Unknown, Short, Normal, Tall, Special };
enum class BodyShape : int32_t { Unknown, Normal, Small, Slender, Thick, Muscle, Special };

// The pitch and what happens on it

enum class StatusCondition : int32_t {
  // Seven of the values continue from Paralysis to Stun, 1 to 7, but Kavir is set at 100. Num is
  // therefore 101 and not the count of nine; a loop up to it passes 92 numbers without a name.
  None = -1, Paralysis, Burn, Freeze, Slow, Fear, Confusion, Darkness, Stun, Kavir = 100, Num,
};
// From Paralysis to Darkness the id is 2051000 plus 10000 times the StatusCondition: Freeze, 2,
// gives 2071000. Stun and Kavir break the pattern. Stun is 7 there, which would give 2121000
// instead of 2041000, so those two must be looked up by name.
enum class StatusConditionImageID : int32_t {
  None = -1, Stun = 2041000, Paralysis = 2051000, Burn = 2061000, Freeze = 2071000, Slow = 2081000, Fear = 2091000,
  Confusion = 2101000, Darkness = 2111000, Kavir = 2112000,
};
// Default is 0 and Num is 10, with no gaps, so the values from 0 up can index a list of ten
// tables. None, -1, has to be handled before that.
enum class SpecialMoveSuccessTable : int32_t {
  None = -1, Default, Stadium, StoryMode, Ranking, RankingBoss, Pickup, ScoreAttack, TrainingGround, StrongEnemy,
  EventNoDifficulty, Num,
};
enum class Weather : int32_t { None = -1, Sunny, Rain, Snow };
// None is the only state, so there is no value for an abnormal one.
enum class AbnormalState : int32_t { None = -1 };
// The five recoveries are 0 to 4, just as in GameItem. After them the two part: Damage takes 5
// here, so FlickShotGageUp is 6 and OnceAgainMyTurn 7, one more than in GameItem.
enum class GimmickSkill : int32_t {
  None = -1, RecoveryGP, RecoveryTP, RecoveryTTP, RecoveryKP, RecoverySP, Damage, FlickShotGageUp, OnceAgainMyTurn,
  AddPenguinGuard, PointGet, AddDropItem, Num,
};
enum class CollisionShape : int32_t { None = -1, Box, Sphere, Capsule };
enum class GimmickDataType : int32_t { None = -1, Model, Sprite };
enum class GimmickType : int32_t { None = -1, Item, Bumper, Flipper, Hole, Guard, Point, FixedItem };
enum class ItemBonusType : int32_t { None = -1, RankingPoint };

// Gacha

enum class GachaType : int32_t { None = -1, Normal, Event, StepUp, StepUpDetail, Ticket, Tutorial, Weekly, Num };
enum class GachaOptionType : int32_t { None = -1, RarityConfirmed, RarityConfirmedByDrawCount };
// Balloon_1 is 0, so the number in the name is one more than the value.
enum class GachaGuideType : int32_t { None = -1, Balloon_1, Balloon_2, Balloon_3 };
// Tells single from multiple draws and is no number of draws: Single is 0 and Multiple is 1.
enum class GachaDrawCount : int32_t { Single, Multiple, Num };
// Num stands in the middle and equals 3, so it covers Normal, Power and Fire only. Ice is 4 and
// Thunder 5; a list sized by Num has no place for them, and new names after them don't change it.
enum class GachaShootBallType : int32_t { Normal, Power, Fire, Num, Ice, Thunder };
enum class GachaStepUpType : int32_t { Loop, Repeat };

// Items and equipment

enum class ItemRarity : int32_t { C, B, A, S, Num };
// Starts with Shoes, while EquipmentCategory ends its four with them. Num is 4 in both, so a size
// check won't show that the orders differ.
enum class EquipmentType : int32_t { Shoes, Misanga, Pendant, Grove, Num };
enum class EquipmentEffectType : int32_t {
  // Many neighbours here are two apart, as 110, 112 and 114, so there is no rate and fixed pair to
  // count on. ParameterFixed is 101, with nothing at 100.
  None = -1, ParameterFixed = 101, SpecialMoveRangeRate = 110, BallThrowRangeRate = 112, PassPowerRate = 114,
  MedalFrictionRate = 120, GKShotSpeedDownRate = 122, DamageGivenRate = 130, DamageTakenRate = 132,
  DribleSpeedRate = 140, FirstTPRate = 150, TPChargeRate = 152, NotMoveAfterPass = 160, FlyPassSuccessRate = 162,
  // The results of a special move run from 220 to 223 in the order success, great, super, failure.
  // That matches SpecialMoveProbabilityType, so 220 plus the type is the effect.
  EXPGetRate = 200, FanGetRate = 210, SpecialMoveSuccessRate = 220, SpecialMoveGreatSuccessRate,
  SpecialMoveSuperSuccessRate, SpecialMoveFailerRate, RouletteSuccessRate = 230, StatusConditionResist = 240,
  // Num follows 250 and is 251. It bounds the values from above and is far larger than the number
  // of effects.
  SpecialMoveStatusConditionRate = 250, Num,
};
// Affiliation and CharacterID are 3 and 4 here, but 0 and 1 in EquipmentConditionOhterType.
enum class EquipmentEffectSpecialCondition : int32_t {
  None = -1, Attribute, ScoreDifferenceOfWinner, ScoreDifferenceOfLoser, Affiliation, CharacterID, CharacterSubtitle,
};
enum class ItemEffectType : int32_t {
  None = -1, RarityUp = 100, SkillGet, LevelCapRelease, SecretBook, BoostEXPGetRate = 200, BoostMoneyGetRate = 202,
  BoostParamBasicRate = 210, BoostParamBasicFixed, BoostParamTechnicalRate = 220, BoostParamTechnicalFixed,
  // From StrengtheningOfCharacterEXP to StrengtheningOfSP the effects are 300 to 308, in the order
  // of StrengtheningItemType, so 300 plus that type fits: GP, 5, gives 305. The three experience
  // effects after SP, 309 to 311, have no partner there.
  BoostRankingPointRate = 250, BoostRankingBossBattleItemGetRate = 252, StrengtheningOfCharacterEXP = 300,
  StrengtheningOfKick, StrengtheningOfDribble, StrengtheningOfBlock, StrengtheningOfCatch, StrengtheningOfGP,
  StrengtheningOfTP, StrengtheningOfKP, StrengtheningOfSP, StrengtheningOfSpecialMoveEXP, StrengtheningOfLimitBreakEXP,
  StrengtheningOfEquipmentEXP, RankingMoney = 400, RankingCollection, RankingStamina, RankingTorphy,
  // Num is 431, one more than RecycleCoin, because the values are spread over groups from 100 to
  // 430. Use it as an upper bound and not as a count.
  TrainingGroundStamina = 410, TrainingGroundCoin, StrongEnemyCoin = 420, RecycleCoin = 430, Num,
};
enum class StickerType : int32_t { Emblem, Character, Num };
// Sixteen kinds from 0 to 15 without gaps, so here Num really is the count. A new kind belongs
// directly before Num, where it moves no existing number.
enum class ItemType : int32_t {
  None = -1, Equipment, SecretBook, Other, EvolutionMaterial, StrengtheningMaterial, GachaTicket, Boost,
  EquipmentMaterial, SkillReleaseMaterial, System, Ranking, Trophy, TrainingGround, StrongEnemy, Recycle, EventMap,
  Num,
};
// Runs from GreetStart, 0, to Enthusiasm, 25. Without a Num the last name has to be used as the
// limit.
enum class StampAttribute : int32_t {
  None = -1, GreetStart, GreetEnd, Grad, Sad, Shock, Anger, Surprise, Admire, Cheer, Acknowledgment, Deny, Apology,
  Thank, Celebration, Positive, Negative, Worry, Proud, Regret, Blame, Rush, StirUp, Dumbfounded, Doubt, Encouragement,
  Enthusiasm,
};
// Part1 is 0, so the values serve as an index into two parts.
enum class EquipmentPart : int32_t { Part1, Part2, Num };
enum class EquipmentConditionOhterType : int32_t { None = -1, Affiliation, CharacterID };

// Mail, missions and login bonuses

enum class LoginBonusType : int32_t { None = -1, Normal, Loop, Comeback, Beginner, Num };
enum class MailType : int32_t {
  None = -1, Debug, StageFirstClear, StageAchievementComplete, StageAchievement, LoginBonus, ChanceGame, ClubGift,
  Q7iD, RankingScoreReward, BeginnersGuideReward, BeginnersGuideSheetReward, PowerUpBoard,
  // The three stage rewards return here with a difficulty level, each 12 above its plain form: 1
  // and 13, 2 and 14, 3 and 15. The Exceeded pairs are different: there the form with the level
  // comes first, 17 before 18 and 20 before 21.
  CharacterLimitBreakMaxConvertedItem, StageFirstClearAndDifficultyLevel, StageAchievementCompleteAndDifficultyLevel,
  StageAchievementAndDifficultyLevel, PreregisterReward, ExceededDropItemAndDifficultyLevel, ExceededDropItem,
  ApologyOfRanking, ExceededStageTypeIsItemAndDifficultyLevel, ExceededStageTypeIsItem, ApologyOfTeamStory,
  ExceededShopItem, DuplicateSecretBookByCharacterRarityUp, LeagueSupportReward, GachaItem, EventCardMissionReward,
  EventCardMissionSheetReward, ApologyOfStoryMap, FriendSupportReward, Num,
};
// Up to AccessoryNG, 33, each rule is followed by its NG form, so an even value is the plain rule
// and the next odd one its NG form: Sex is 8 and SexNG 9. The four power limits, 34 to 37, pair
// Under with Over instead, and from Rank, 38, the NG pairs go on up to 49. A single name put in
// between would turn even and odd round for the rest.
enum class MiniConventionType : int32_t {
  None = -1, PositionId, PositionIdNG, School, SchoolNG, Attrib, AttribNG, Position, PositionNG, Sex, SexNG, Series,
  SeriesNG, SchoolYear, SchoolYearNG, UniformNumber, UniformNumberNG, Affiliation, AffiliationNG, BodyHeight,
  BodyHeightNG, BodyShape, BodyShapeNG, HairStyle, HairStyleNG, HairColor, HairColorNG, Uniform, UniformNG, SkinColor,
  SkinColorNG, EyeColor, EyeColorNG, Accessory, AccessoryNG, TeamPowerUnder, TeamPowerOver, MainPowerUnder,
  MainPowerOver, Rank, RankNG, Subtitle, SubtitleNG, Coach, CoachNG, Manager, ManagerNG, Formation, FormationNG,
  Tactics, TacticsNG, Num,
};
// Every kind has an explicit value, so the order of lines is free and adding one moves nothing.
// The numbers mostly go in tens, which left room for 11215 and 13165 between their neighbours.
// There is no None and no Num.
enum class MissionType : int32_t {
  NumScores = 11000, NumUsedSpecialMoves = 11010, NumUsedSpcialMovesOfIncarnation = 11020,
  NumUsedSpcialMovesOfSoul = 11030, NumUsedTactics = 11040, NumUsedRecoveryItems = 11050, NumComboShoots = 11060,
  NumShootChains = 11070, NumOverrides = 11080, NumScoresOfNormalShoot = 11090, NumScoresOfSpecialMoveShoot = 11100,
  NumBattlesOfSoccerBattle = 11110, NumWinsOfSoccerBatltle = 11120, NumBattlesOfMatch = 11130, NumWinsOfMatch = 11140,
  NunmBattles = 11150, AchievementAllCleared = 11160, NumTotalAchievementClears = 11170, NumPlayedRanking = 11180,
  NumWinsOfRanking = 11190, HighestRankOfRanking = 11200, NumTotalPointOfRanking = 11210,
  NumHighPointOfRanking = 11215, NumExchangeAtRankingShop = 11220, NumPlayedStadium = 11230, NumWinsOfStadium = 11240,
  NumPlayedDayOfWeekTraining = 11250, NumWinsDayOfWeekTraining = 11260, BestScores = 11270, TotalWins = 11280,
  NumPlayedTrainingGround = 11290, PlayedWithCharacter = 11300, AreaCleared = 12000, SecretStageOpened = 12010,
  NumAcquiredCharactersInTrekkal = 12020, NumClearedAreas = 12030, NumClearedStages = 12040,
  NumAchievementClearsByArea = 12050, StageCleared = 12060, NumCaptures = 13000, NumAcquiredGifts = 13010,
  MaxTeamPower = 13100, NumTactics = 13110, NumFormations = 13120, NumCoaches = 13130, NumManagers = 13140,
  NumFansOfTeamMember = 13150, CoachLevel = 13160, CoachUsedCount = 13165, ManagerLevel = 13170,
  ManagerUsedCount = 13175, StrengtheningItemUseCount = 13300, MaxCharacterParam = 13310, MaxSpecialMoveLevel = 13320,
  NumSpecialMoveLimitBreaks = 13325, NumMasterCharacterSkills = 13330, NumCharacterRankUps = 13340,
  NumCharacterLimitBreaks = 13350, NumCharacterLevelCapBreaks = 13360, MaxCharacterLevel = 13370,
  NumCharacters = 13380, CharacterLevel = 13390, CharacterRarity = 13400, NumCharacterInArea = 13410,
  NumCharacterOfAffiliation = 13420, CharacterGet = 13430, NumSecretBookTypes = 13500, NumAcquiredItems = 13510,
  NumAcquiredEquipmentTypes = 13520, MaxEquipmentStrengthen = 13530, FilledPowerUpBoard = 14000,
  NumFriendSentBalls = 14100, NumFriendBattles = 14110, NumExchangeAtEventShop = 15000, NumStrengthenInPeriod = 15010,
  NumSkillReleaseInPeriod = 15020, NumSpecialMoveStrengthenInPeriod = 15030, NumLimitBreakInPeriod = 15040,
  NumLoginInPeriod = 16000, NumLogins = 19000, ConsecutiveLogin = 19010, NumTeamEmblems = 19020, NumStickers = 19030,
  ChanceGamePlayCount = 19040, DailyMissionAllCleared = 19050, NumEventMissionCleared = 19100,
  AllSpecifiedMissionCleared = 19110, NumSpecifiedMissionCleared = 19120, NumTrophy = 19130, LimitedTimeRecord = 19900,
  // These values from 21000 also occur in LimitedTimeRecordType with another meaning: 21000 is
  // CharacterChangedInGame here and NumUsedSpecialMoves there. A number alone doesn't say which
  // enum it belongs to.
  CharacterChangedInGame = 21000, PositionChangedInGame = 21010, FormationChangedInGame = 21020,
  WinOfManualControl = 21030, WinOfAutoControl = 21040, EnemyTeamInfoConfirmed = 21050, CleanSheetWinInMatch = 21060,
  WinOfScoreDifferenceInMatch = 21070, WinOfSameAttributeCharacterOnly = 21080,
  WinOfSameAffiliationCharacterOnly = 21090, WinOfSpecifiedCoach = 21100, WinOfSpecifiedManager = 21110,
  KizunaLinkOccurred = 21120, StampSend = 21130, HomeCharacterPositionChanged = 23000, SecondTeamCreated = 23010,
  TacticsChanged = 23020, CaptainChanged = 23030, FormationChanged = 23040, CoachChanged = 23050,
  ManagerChanged = 23060, RecommendedSelectionOfPositionChange = 23070, DioramaChanged = 23080, HomeBGChanged = 23090,
  CharacterStrengthenOnce = 23100, CharacterRankUpOnce = 23110, ItemEquipped = 23200, FilledBoardGear = 24000,
  LinkedBoard = 24020, FullLinkedBoard = 24030, PlayerNameChanged = 29000, SORELLIDLinked = 29010,
  TeamEmblemChanged = 29020, StickerChanged = 29030,
};
enum class MissionCategory : int32_t { None = -1, Game, Team, Figure, Other };
// System is 0 and Rankup is 10, with no Num to mark the end.
enum class MissionFlagCategory : int32_t {
  None = -1, System, Battle, TeamEdit, Profile, Coach, Manager, Item, Home, Board, Friend, Rankup,
};
// All values are 30000 or more, above the highest MissionType, 29030, so the two can't be confused
// by number. The same name still has two numbers: NumScores is 31000 here and 11000 there.
enum class DailyMissionType : int32_t {
  MissionAllClear = 30000, NumScores = 31000, NumUsedSpecialMoves = 31010, NumUsedTactics = 31020, NumWins = 31100,
  NumLeagueBattles = 31200, NumStadiumBattles = 31300, NumPlayTrainingGround = 31400, NumPresentBall = 31500,
  NumPlayedChanceGame = 31600, NumShopPurchased = 31700, NumWinsOfDailyStage = 39000, LoginTimeElapsed = 39010,
};
// Temporary, 0, is the only mission, and Num is 1.
enum class DailyMission : int32_t { None = -1, Temporary, Num };
enum class MissionOpenCondition : int32_t {
  None = -1, MissionClear, OwnCharacter, FullLinkedBoard, ClearedArea, ClearedBeginnerGuide, SendByFriend,
  SendByFriendNew, SendByFriendOld, Num,
};

// Motions

enum class MotionCategory : int32_t { None = -1, Ball, Character, Camera };
// The three motion enums that follow MotionCategory each start at 0: StraightToGoal, BlowOff and
// Shake. The category has to be known before a motion number can be read.
enum class BallMotionType : int32_t { StraightToGoal, CurveToGoal, WaveToGoal, BindEffect };
enum class CharacterMotionType : int32_t { BlowOff, HookBall, MoveStraight };
enum class CameraMotionType : int32_t { Shake };

// Battles, rankings and boards

enum class SpecialRewardCondition : int32_t {
  // The first five are 0 to 4, and NumUsedSpecialMoves goes on with 5. Without None, a zeroed
  // condition reads as NumWins.
  NumWins, NumTotalScores, WinOfSpecifiedCharacter, WinOfSpecifiedAffiliationCharacter, WinOfSpecifiedSeriesCharacter,
  NumUsedSpecialMoves, NumShootChains, NumOverrides,
};
enum class Participation : int32_t {
  AvaliableRarity, AvailableRarityRange, IncludeSpecifiedRarity, RestrictSpecifiedRarity, AvaliableAttribute,
  AvaliableTeamPowerRange,
};
// Default is 1 here but 0 in FriendBattleRule. A zeroed category therefore means PowerAdjustment,
// while a zeroed rule means Default.
enum class FriendBattleRuleCategory : int32_t { PowerAdjustment, Default };
enum class FriendBattleRule : int32_t { Default, LevelForce, PowerSync };
enum class PurchaseAgeType : int32_t { None = -1, Under16, Under20, Over20 };
enum class ExternalDefineParamType : int32_t {
  SearchVersionFriendText = 1000, SearchVersionPlayerID = 1010, SearchVersionBattle = 1020,
};
enum class BattleMatchedType : int32_t { Reality, Data };
enum class FriendInvitationMessageType : int32_t { None = -1, Send, Accept, Refuse, MissionComplete };
// Names shared with the other effect enums have their own numbers here: AttributeBonusRate is 210,
// against 200 for bonds and 250 for skills. DamageGivenRate is 110, against 130 for equipment.
enum class PowerUpBoardEffectType : int32_t {
  None = -1, ParameterRate = 100, ParameterFixed, DamageGivenRate = 110, DamageTakenRate = 112,
  SpecialMovePowerRate = 200, AttributeBonusRate = 210, FirstTTPRate = 300, ItemGet = 900,
};
enum class PowerUpBoardEffectActivateCondition : int32_t {
  None = -1, CharacterAttribute = 100, Sex = 110, FieldPosition = 120, School = 130,
};
// Lv1 is 0, so the shown level is one more than the value. DifficultyLevel and
// ScoreAttackDifficultyLevel count in the same way, but of the three only DifficultyLevel has a
// None.
enum class RankingDifficultyLevel : int32_t { Lv1, Lv2, Lv3, Num };
enum class RankingTurn : int32_t { None = -1, First, Middle, Latter };
enum class RankingType : int32_t { None = -1, Normal, ScoreAttack, Rivalcrest, Mini };
// On is 0 and Off is 1, so the number must not be used as a truth value.
enum class RankingVersusType : int32_t { None = -1, VsHumanOn, VsHumanOff, VsHumanSelect };
enum class ScoreAttackDifficultyLevel : int32_t { Lv1, Lv2, Lv3, Num };
enum class LeagueMatchType : int32_t { FirstRound, SecondRound };
enum class GoalType : int32_t { Normal, SpecialMove, OwnGoal, Counter, Num };
// Used without None, so zero is RecoveryGP. FrostWall, 7, has no partner in GimmickSkill, where 7
// is OnceAgainMyTurn.
enum class GameItem : int32_t {
  RecoveryGP, RecoveryTP, RecoveryTTP, RecoveryKP, RecoverySP, FlickShotGageUp, OnceAgainMyTurn, FrostWall, Num,
};
enum class TotalPowerType : int32_t { Team, Individual, Num };
// Values are fixed one by one from 10000 to 40100. They overlap with those of MissionType and
// DailyMissionType: 30000 is NumTimesCharacterUses here and MissionAllClear there.
enum class LimitedTimeRecordType : int32_t {
  NumStoryPlays = 10000, NumTrainingGroundPlays = 10100, NumAreaPlays = 10200, NumTeamStoryPlays = 10300,
  NumStadiumBattlePlays = 10400, NumScores = 20000, NumUsedSpecialMoves = 21000, NumUsedTactics = 21100,
  NumPassCombos = 21200, NumShootChains = 21300, NumTimesCharacterUses = 30000, NumTimesCharacterWins = 30010,
  NumTimesCharacterScores = 30100, NumTimesCharacterUsedSpecialMoves = 30200, NumLogins = 40000, NumBuyOnShop = 40100,
};
enum class ScorePointType : int32_t {
  None = -1, StageLevel, GameResult, Score, Hattrick, TeamPower, SpecialMoveCount, ShootChainCount, ShootBlock,
  SuperSuccessCount, TeamTotalSpPower, AttributeBonus, TotalGPDamage, NormalShootCount, DribbleMoveCount, PassCount,
  PassCutCount, TacticsCount, OhajikiCount, ItemCount, ControlTime, BallPossession, EnemyScore, LeadingScore,
  // The remaining amounts come as two pairs, first the rates for GP and TP, 27 and 28, then the
  // values, 29 and 30. The value is thus two above its rate.
  TotalPower, ShootCount, OhajikiPointCount, OhajikiShootCount, RemainingRateGP, RemainingRateTP, RemainingValueGP,
  RemainingValueTP, FlyPass, Offensive, Defensive, Skill, SpecialMoveDribbleCount, SpecialMoveBlockCount,
  ComboShootCount, TeamTotalPower, Num,
};
// The two Hunderedth forms directly follow their plain ones, 1 after 0 and 3 after 2.
// AddAndCountMul, 4, has no such form.
enum class ScoreCalcType : int32_t { Add, AddHunderedth, Rate, RateHunderedth, AddAndCountMul };

// Shops and money

enum class Platform : int32_t { None = -1, iOS, Android };
// Charged and free game money are separate kinds, 1 and 2, so code that means game money in
// general has to test both.
enum class MoneyType : int32_t { None = -1, Point, ChargedGameMoney, FreeGameMoney, Item, RealMoney, EventMoney };
// Month, Week and Day are 0, 1 and 2, one less than in ResetTiming, and Limited follows as 3. That
// number means Day in ResetTiming.
enum class PurchaseLimitType : int32_t { None = -1, Month, Week, Day, Limited };
enum class ShopType : int32_t { Normal, RealMoney, Other, Event, Num };
enum class ShopItemCategory : int32_t {
  // SecretBookOfShoot is 7 and the other three follow as 8, 9 and 10, which is 7 plus the
  // SpecialMoveType, with Catch in the place of Keeper. The plain SecretBook is a category of its
  // own, 3.
  None = -1, Other, Limited, Strengthen, SecretBook, Equipment, Recovery, FriendLimitRelease, SecretBookOfShoot,
  // Exchange1 is 14, but Exchange2 to Exchange5 are 17 to 20, since two other categories lie
  // between. Adding the digit to a base works from the second on only.
  SecretBookOfDribble, SecretBookOfBlock, SecretBookOfCatch, ExpressOfNoraml, ExpressOfRare, RealMoney, Exchange1,
  RankingBossCall, COMDifficultyLevel, Exchange2, Exchange3, Exchange4, Exchange5, TrainingGroundStageUnlock,
  TrainingGround, TrainingGroundChallengeAdd, LimitOver, Figure, HomeCharacterVoiceUnlock, Num,
};
// StageClear is 0 and AreaClear 1, the reverse of ReleaseCondition, where AreaClear comes first.
enum class ArrivalCondition : int32_t { None = -1, StageClear, AreaClear, ItemPurchase, CharacterPossessed };
// ItemPurchase is 1 here and 2 in ArrivalCondition.
enum class PurchaseCondition : int32_t { None = -1, BossWonCount, ItemPurchase };
enum class SoldOutIconType : int32_t { None = -1, SoldOut, ArrivalUndecided };

// Sounds: the values are the ids of their records

enum class BGM : int32_t {
  // Explicit values start new runs: Tutorial and HalfTime end in 2 and 3, and Tournament goes on
  // at 5. Trekkal goes back to 0, so the names after it count 1, 2, 3 up to RankingRivalBattle, 8,
  // far from the ids above. Moving a name across that point changes its range.
  Title = 461000001, Tutorial, HalfTime, Tournament = 461000005, Gacha = 461000010, Trekkal = 0, MatchFirstHalf,
  MatchSecondHalf, Battle, Win, Lose, RankingTop, RankingRival, RankingRivalBattle,
};
enum class Jingle : int32_t {
  // The twelve Eyecatch names are 462000021 to 462000032, so the id is 462000020 plus the number
  // in the name.
  LostPoint = 462000001, Encount01 = 462000011, Encount02, Eyecatch01 = 462000021, Eyecatch02, Eyecatch03, Eyecatch04,
  Eyecatch05, Eyecatch06, Eyecatch07, Eyecatch08, Eyecatch09, Eyecatch10, Eyecatch11, Eyecatch12,
  JingleClearMap = 462000039, JingleOpenMap = 462000046, JingleRankUp, JingleVictory, Topic01 = 462000061, Topic02,
  // StoryMapClear starts again at 0, and VSTelop ends the run with 4. BGM uses the same small
  // numbers, so an id like 3 is ambiguous without its enum.
  Topic03, StoryMapClear = 0, Goal, MiniBattleLose, MiniBattleWin, VSTelop,
};
enum class SE : int32_t {
  None = -1, Cancel = 463100100, Decide = 463100200, Error = 463100300, Alarm = 463100400, TitleDecide = 463100500,
  // Most ids end in 00 and are set by hand. AreaOpenThunder2 has no value and so takes the next
  // one, 463100601; StampGame gets 463101901 in the same way.
  AreaOpenThunder = 463100600, AreaOpenThunder2, CardDesignGet02 = 463100700, CardTurn = 463100800, Dialog = 463100900,
  Information = 463101000, Learning = 463101100, Levelup = 463101200, Matching = 463101300,
  MatchingComplete = 463101400, PageTurn = 463101500, PlaceChange = 463101600, Roulette = 463101700,
  ScreenCapture = 463101800, Stamp = 463101900, StampGame, TreasureBoxOpen = 463102000, Wipe = 463102100,
  WipeComical = 463102200, WipeTimeChange = 463102300, CarDrive = 463102400, CarHorm = 463102500, OpenDoor = 463102600,
  OpenLock = 463102700, AreaOpenGate = 463102800, AreaUnlockGate = 463102900, AreaOpenBoard = 463103000,
  AreaOpenTelop = 463103100, AreaOpenCut = 463103200, AreaOpenFigure = 463103300, Select = 463103400, Set = 463105000,
  PointConsume = 463105100, CoinConsume = 463105200, CoinGet = 463105300, BuildUp = 463105400,
  LearningEffect = 463105500, BookEffect = 463105600, LevelcapUnlock = 463105700, LimitBreak = 463105800,
  LimitBreakEffect = 463105900, RankUp = 463106000, RankUpEffect = 463106100, Scratch = 463106200,
  BuildupSingle = 463106300, BallIsKicked01 = 463200100, BallIsKicked02 = 463200200, BallIsKicked03 = 463200300,
  BallCatch = 463200400, BallAdsorb = 463200500, BallRolling = 463200600, BlowOff = 463200700,
  CharacterHit01 = 463200900, CharacterHit02 = 463201000, Cheer = 463201100, CheerHigh = 463201200,
  CheerLow = 463201300, CheerMatch = 463201400, Command = 463201500, DecideSpecialMove = 463201600,
  EmotionEscape = 463201700, EndOfFirstHalf = 463201800, EndOfSecondHalf = 463201900, Expiration = 463202000,
  Falls = 463202100, FiguresHitWall = 463202200, FlyingBall = 463202300, Footstep = 463202400, Foul = 463202500,
  GimmickBumperHit = 463202600, GimmickBumperMove = 463202700, GimmickBumperPenguin = 463202800, Goal = 463202900,
  GoalNet = 463203000, HighScore = 463203100, HighScoreCheer = 463203200, Impact = 463203300, Itempop = 463203400,
  LoginBonus = 463203500, MedalPull = 463203600, MinigameBonusA = 463203700, MinigameBonusB = 463203800,
  MinigameBonusC = 463203900, MomentMovement = 463204000, Nice = 463204100, PointOut = 463204200,
  ResultGaugeup = 463204300, Rivalry = 463204400, Run = 463204500, Specialmove = 463204600,
  SpecialmoveFailure = 463204700, SpecialmoveSuccess = 463204800, StatusUp = 463204900, Throw = 463205000,
  TimeChange = 463205100, TireCatch = 463205200, Touches = 463205300, Turn = 463205400, Whistle = 463205500,
  TtpMax = 463205600, GameCommonTelop = 463205700, CircleOverride = 463205800, SpecialmoveOverride = 463205900,
  TelopOverride = 463206000, ButtonOhajiki = 463206100, TelopOhajiki = 463206200, BallIsKickedOhajiki01 = 463206300,
  BallIsKickedOhajiki02 = 463206400, TelopCountershoot = 463206500, EmotionHappy = 463300100,
  EmotionHappyGlitter = 463300200, EmotionInspiration = 463300300, EmotionQuestionMark = 463300400,
  EmotionSad = 463300500, EmotionSadTohoho = 463300600, EmotionShock = 463300700, EmotionShockPiano = 463300800,
  EmotionSurprise = 463300900, EmotionSweat = 463301000, EmotionExclamationMark = 463301100,
  EmotionEscapeComical = 463301200, EmotionImpact = 463301300, EmotionNoteMark = 463301400, EmotionUpset = 463301500,
  EmotionWorry = 463301600, EmotionAngry = 463301700, EmotionAngrier = 463301800, EmotionAngriest = 463301900,
  // The five message sounds follow the order of TalkSoundType but in two blocks. Boy, Man and
  // Dandy are 463305000 plus the type; Girl and Woman start again at 463305100, so type 4 gives
  // 463305101 and not 463305004.
  MessageBoy = 463305000, MessageMan, MessageManDandy, MessageGirl = 463305100, MessageWoman, FigureFall = 463401600,
  FigureShake = 463401700, FiguregetDoneA = 463405000, FiguregetDoneS = 463405100, FiguregetNewC = 463406200,
  FiguregetNewA = 463406400, FiguregetNewS = 463406500, FiguregetNewSs = 463406600, FiguregetNewSss = 463406700,
  FiguregetChance = 463406800,
};
enum class CommonVoice : int32_t { Config = 900000001 };
enum class CharacterVoice : int32_t {
  TitileCall, TutorialStart = 100, TutorialRetry01 = 110, TutorialRetry02, TutorialFinish01 = 120, TutorialFinish02,
  // SpecialMove01 is 200 and SpecialMove15 is 214, so the value is 199 plus the number in the
  // name. The block has room up to 299 before CharacterGet.
  SpecialMove01 = 200, SpecialMove02, SpecialMove03, SpecialMove04, SpecialMove05, SpecialMove06, SpecialMove07,
  SpecialMove08, SpecialMove09, SpecialMove10, SpecialMove11, SpecialMove12, SpecialMove13, SpecialMove14,
  SpecialMove15, CharacterGet = 300, Home01 = 400, Home02, Home03, GameShot01 = 500, GameShot02, GameShot03,
  GameSpecialMoveActivate01 = 510, GameSpecialMoveActivate02, GameSpecialMoveActivate03, StoryJoy = 600,
  StoryAnger = 610, StorySorrow = 620, StoryFun = 630, StorySurprise = 640, StoryTrouble = 650, StoryRegrets = 660,
  StoryCall01 = 700, StoryCall02, StoryCall03, Detail01 = 800, Detail02, Detail03, Detail04, Detail05,
};
// Numbered from 0 without a gap up to LoseBlockMoveVoice, 42. Numbered variants such as
// AfterKickOff1 to AfterKickOff3 lie side by side, 29 to 31, so a variant can be picked by adding
// to the first.
enum class AnnouncerVoice : int32_t {
  FirstTurn, FirstHalfSession, LateHalfStart, GameOver, ResultGeneralPurpose1, ResultGeneralPurpose2, ResultVictory,
  ResultTying, ResultDefeated, ResultEnd, SubstitutionOfPlayer, NormalShootGoal, SpecialMoveShootGoal, TieGoal,
  ReversalGoal, FirstGoal, ShootChainGoal, OwnGoal, SpecialMoveShootCatchSuccess1, SpecialMoveShootCatchSuccess2,
  SpecialMoveShootBlockSuccess, Foul, RivalryDribbleWin, RivalryBlockWin, RivalryBlockLose, DribbleTakeOverBall,
  KnockedDownPower, FailedNormalShoot, RivalyOccured, AfterKickOff1, AfterKickOff2, AfterKickOff3, NoUseSpecialMove1,
  NoUseSpecialMove2, NoUseSpecialMove3, NoUseSpecialMove4, NoUseSpecialMove5, AnnouncerName, ContinuousGoal,
  GreatDifference, Override, NoShoot, LoseBlockMoveVoice,
};

// Puppets and series

enum class Clothes : int32_t {
  // The kinds of clothes lie in blocks: uniforms 0 to 5, training 6 to 9, then pairs from 10 to
  // 15. A seventh uniform placed after the sixth would move all the others.
  None = -1, Uniform1, Uniform2, Uniform3, Uniform4, Uniform5, Uniform6, Training1, Training2, Training3, Training4,
  Scool1, Scool2, Casual1, Casual2, Special1, Special2, Num,
};
// Sizes are grouped by the letters in front: XS 0 to 1, S 2 to 3, M 4 to 6, L 7 to 13 and XL 14 to
// 16. Numbers compare sizes between groups, but inside a group they only tell builds apart.
enum class BodySize : int32_t {
  None = -1, XS_Normal, XS_Fat, S_Normal, S_Fat, M_Normal, M_Fat, M_Slim, L_Normal, L_Fat, L_BigBoned, L_Muscular,
  L_SuperMuscular, L_Slim, L_Unique, XL_Fat, XL_Muscular, XL_Unique,
};
// From Normal on, each motion is followed by its Loop form, so adding 1 gives the loop: Kick is 11
// and KickLoop 12. Stop, 0, has none, and adding 1 to it would give Normal.
enum class PuppetMotions : int32_t {
  None = -1, Stop, Normal, NormalLoop, Fast, FastLoop, Sway, SwayLoop, Shake, ShakeLoop, Side, SideLoop, Kick,
  KickLoop,
};
enum class TalkSoundType : int32_t { None = -1, Boy, Man, Dandy, Girl, Woman };
// None is -2 here because Test takes -1, so the usual test for -1 would catch Test and miss None.
// Series1 is 0 and Series9 is 8; Num, 15, leaves Test out of its count.
enum class Series : int32_t {
  None = -2, Test, Series1, Series2, Series3, Series4, Series5, Series6, Series7, Series8, Series9, PickUp, Collabo,
  Tutorial, TrainingGround, StrongEnemy, EventNoDifficulty, Num,
};
// EpisodeVaro is 1 here because Common comes first, while Varo is 0 in CharacterBookSeries.
enum class MainSeries : int32_t { None = -1, Common, EpisodeVaro, EpisodeTovik, EpisodeRenwal, Num };
enum class CharacterBookSeries : int32_t { None = -1, Varo, Selik, Drovan, Event };

// Events, transitions and the rest

enum class DayOfWeek : int32_t { None = -1, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Num };
// Increase is 0 and Decrease 1, so neither can be used as a sign or a factor.
enum class IncreaseDecrease : int32_t { None = -1, Increase, Decrease };
enum class Direction : int32_t { None = -1, BottomToTop, TopToBottom };
// CharacterExp takes 0, Kick to Catch are 1 to 4 and GP to SP 5 to 8. Besides the order, this
// differs from CharacterParameterType in the place of experience, which is 8 there.
enum class StrengtheningItemType : int32_t { CharacterExp, Kick, Dribble, Block, Catch, GP, TP, KP, SP, Num };
// Lose, Defeat and Giveup are three separate results, 2 to 4, so a test for Lose alone doesn't
// match the other two.
enum class GameResult : int32_t { None = -1, Win, Draw, Lose, Defeat, Giveup };
enum class DifficultyLevel : int32_t { None = -1, Lv1, Lv2, Lv3, Num };
// The value is the size itself, so it can be used as a number without a table. Zero is not a
// member, and there is no None.
enum class TextureSize : int32_t { X128 = 128, X256 = 256, X512 = 512 };
enum class TextureType : int32_t { Main, Normal, Mask, Specular };
enum class EventType : int32_t { None = -1, Ranking, PickUp, StrongEnemy };
// Besides Ranking, 0, it shares no name with EventType, and its numbers stand for other things: 1
// is Interval here and PickUp there.
enum class EventTypeSort : int32_t { None = -1, Ranking, Interval, CoinCollecttion, TeamStory, ScoreAttack };
enum class EventDateTimeType : int32_t { None = -1, StoryVaroLabeling };
enum class RankingPowerCorrectionType : int32_t { Default, Full };
enum class BannerClickAction : int32_t { ExternalBrowser, InnerBrowser, Transition };
// Gacha is 0 and EventNoDifficulty 25. Monetize and Monetize_Limit are separate destinations, 2
// and 22, and since there is no Num a new one can simply be added at the end.
enum class TransitionDestination : int32_t {
  None = -1, Gacha, Shop, Monetize, Stadium, League, Story, DayOfWeek, Pickup, Friend, Strengthen, Profile, Title,
  TeamEdit, Rankup, Mission, DioramaArrange, Formation, LeaguePrize, Skill, SpecialMove, LimitBreak, TrainingGround,
  Monetize_Limit, StrongEnemy, ChanceGame, EventNoDifficulty,
};
enum class InformationType : int32_t {
  Information, Important, Gacha, Event, Update, Campaign, Maintenance, Obstacle, Bug,
};
enum class URLType : int32_t {
  // The guide pages run without a break from PlayGuide, 4, to PlayGuide_StrongEnemy, 36. Two more
  // come later, at 40 and 41, so a range test for guide pages has to include them separately.
  Help, TermOfService, MoneySettlement, SpecifiedCommercialTransaction, PlayGuide, PlayGuide_Ranking,
  PlayGuide_TeamStory, PlayGuide_Mission, PlayGuide_Mail, PlayGuide_Profile, PlayGuide_Record, PlayGuide_Belonging,
  PlayGuide_Config, PlayGuide_LoginBonus, PlayGuide_ChanceGame, PlayGuide_Diorama, PlayGuide_Shop, PlayGuide_Gacha,
  PlayGuide_Friend, PlayGuide_StoryMap, PlayGuide_TeamTop, PlayGuide_TeamFormationEdit,
  PlayGuide_TeamCharacterTraining, PlayGuide_TeamFigureDetail, PlayGuide_TeamStrengthen, PlayGuide_TeamSkill,
  PlayGuide_TeamSpecialMove, PlayGuide_TeamLimitBreak, PlayGuide_TeamRankUp, PlayGuide_TeamKizuna,
  PlayGuide_TeamEquipment, PlayGuide_TeamPowerUpBoard, PlayGuide_Stadium, PlayGuide_TrainingGround,
  PlayGuide_CharacterBook, PlayGuide_TimeAttack, PlayGuide_StrongEnemy, Comic, ScoutCoin_A, ScoutCoin_B,
  PlayGuide_KizunaVoice, PlayGuide_FriendInvitation, Refude_Guide, Num,
};
enum class URLGetType : int32_t { OriginalTemplate, InformationDetail, Num };
enum class BugInvestigateType : int32_t { CharacterLevelDown };
enum class EquipmentEffect : int32_t { None = -1, EasilyIncreaseTP };
// Multiple, 2, and All, 3, are entries in their own right. All happens to equal Offense and
// Defense only if these were flags 1 and 2, but they are 0 and 1.
enum class FightType : int32_t { None = -1, Offense, Defense, Multiple, All };
enum class TacticsOverallEffect : int32_t { None = -1, OnceAgainMyTurn, Num };
// BlowOff is 0, and the numbers 1 to 9 stay empty. With n turns, BlowOffAndStun is 9 + n and Stun
// alone is 19 + n: three turns give 12 and 22. Num is 30, although only 21 effects have names.
enum class TacticsEffect : int32_t {
  None = -1, BlowOff, BlowOffAndStun1Turn = 10, BlowOffAndStun2Turn, BlowOffAndStun3Turn, BlowOffAndStun4Turn,
  BlowOffAndStun5Turn, BlowOffAndStun6Turn, BlowOffAndStun7Turn, BlowOffAndStun8Turn, BlowOffAndStun9Turn,
  BlowOffAndStun10Turn, Stun1Turn, Stun2Turn, Stun3Turn, Stun4Turn, Stun5Turn, Stun6Turn, Stun7Turn, Stun8Turn,
  Stun9Turn, Stun10Turn, Num,
};
enum class ManagerAdditionalEffect : int32_t {
  None = -1, ItemEffectRate, ItemEntryRate, ItemEntryCountUp, ItemLotteryRate,
};
// HalfTime comes first, as 0, before the first and second halves, 1 and 2. The order is not that
// of a match, so timings can't be sorted or compared by number.
enum class ManagerEffectTiming : int32_t { None = -1, HalfTime, FirstHelf, SecondHalf, All };

}  // namespace Define

}  // namespace Orvane
