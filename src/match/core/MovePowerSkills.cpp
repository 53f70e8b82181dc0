/*
 * Adds up what skills do to the powers of both sides in a contest. `CalcCorrectionRateOfSkill`
 * goes through the skills found for one character: a skill must first pass as a whole, then each
 * effect by its own condition, and what passes is entered in the record of the side it is for. A
 * second pass serves a shot that has met its opponent and takes only what hangs on that one.
 * Entries are added up, so an effect let in twice counts twice. Chance is drawn from the state,
 * which makes the order of the checks part of the result.
 */
#include "framework/Mathf.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/MovePower.h"
#include "match/core/PitchAreas.h"
#include "match/core/Scores.h"
#include "match/core/Searches.h"
#include "match/core/Skills.h"
#include "match/core/Turns.h"

#include <cstdlib>

namespace Orvane {

using Define::SkillActivateCondition;
using Define::SkillEffectType;
using Define::SkillTarget;
using Define::SpecialMoveDetailType;
using Define::SpecialMoveType;
using CorrectionType = MovePower::CorrectionType;

namespace {

/// Everybody but the keepers stands in one half. `None` means both sides.
bool AreOnOneSideCoat(const MatchState& state, GameTeam characterTeam) {
  // Looks only for somebody outside: with no body on the pitch to look at, the answer is yes.
  const auto inCoat = [&](GameTeam coatTeam) {
    for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
      const CharacterState& character = state.character(no);
      if (character.ID == -1 || IsKeeper(character)) continue;
      if (characterTeam != GameTeam::None && character.team != characterTeam) continue;
      const RigidBody* body = state.BodyOf(no);
      if (body != nullptr && !Areas::IsInCoat(state, body->position, coatTeam)) return false;
    }
    return true;
  };
  return inCoat(GameTeam::Left) || inCoat(GameTeam::Right);
}

/// Whether an effect of a shot's skill depends on whom the shot meets.
bool DependsOnOpponent(const MoveParty& mine, const SkillInfo& skillInfo, const SkillInfo::Effect& effect) {
  if (mine.move == nullptr) return false;
  if (mine.moveType() != SpecialMoveType::Shoot) return true;
  if (effect.type == SkillEffectType::RouletteSuccessRate || effect.type == SkillEffectType::RouletteSuccessFixed) return true;
  if (skillInfo.target == SkillTarget::Enemy || skillInfo.target == SkillTarget::EnemyTeam) return true;
  using enum SkillActivateCondition;
  // For a shot, the conditions listed here keep their effects out of the second pass, because the
  // records are added to and not set. A condition that is not listed has its effect judged again,
  // now against the real opponent.
  switch (effect.activateCondition) {
    case None:
    case ScoreDifferenceOfWinner:
    case ScoreDifferenceOfLoser:
    case SpecialMoveUsedCharacterOfMale:
    case SpecialMoveUsedCharacterOfFemale:
    case AllCharactersOnOneSideCoat:
    case MyCharactersOnOneSideCoat:
    case EnemeyCharactersOnOneSideCoat:
    case FailureCount:
    case CornerPenguin:
    case AffiliationMatchTeam:
    case AffiliationMatchMainMember:
    case SpecialMoveDetailType:
    case AddPoint:
    case LostPoint:
    case EnemyLongShoot:
    case TeamPowerDifference:
    case TeamPowerDifferenceWinning:
    case TeamPowerDifferenceLosing:
    case SkillCharacterPassRecieved:
    case KavirMode: return false;
    default: return true;
  }
}

/// Enters one effect on the side that the skill is for.
void AddSkillEffect(const SkillInfo& skillInfo, MovePower& mine, MovePower* enemy, int32_t value, bool addSkillRate) {
  // A value of 0, or one that is no percentage of power, changes no rate but still goes into the
  // list of skills.
  const bool counts = value != 0 && addSkillRate;
  switch (skillInfo.target) {
    case SkillTarget::Mine:
    case SkillTarget::MyTeam:
    case SkillTarget::MyAlly:
      if (counts) mine.correctionRates[CorrectionType::Skill] += value;
      mine.skillDetailList.push_back({skillInfo.ID, value, false});
      break;
    case SkillTarget::Enemy:
    case SkillTarget::EnemyTeam:
      if (enemy == nullptr) return;
      if (counts) {
        // Percents of what the effects before have left.
        int32_t& rate = enemy->correctionRates[CorrectionType::EnemySkill];
        // With -20 entered before and a value of -50, 80 percent are left; half of that is 40, so
        // the rate becomes -60 and not -70. The direction comes from the value alone, as the
        // product changes its sign once the rate is below -100.
        const int32_t change = std::abs((rate + 100) * value / 100);
        rate = rate == 0 ? value : rate + (value < 0 ? -change : change);
      }
      enemy->skillDetailList.push_back({skillInfo.ID, value, true});
      break;
    default: break;
  }
}

}  // namespace

bool Powers::IsCheckSpecialMoveDetailType(SpecialMoveDetailType detailType, const MoveParty& party, Situation situation) {
  if (detailType == SpecialMoveDetailType::ShootBlock && situation != Situation::ShootBlock) return false;
  if (detailType == SpecialMoveDetailType::DribbleBlock && situation == Situation::ShootBlock) return false;
  // Without a move the type of the action decides. A move without its `info` fits nothing.
  if (party.move == nullptr) return SpecialMoveInfo::IsSpecialMoveDetailType(party.type, detailType);
  return party.move->info != nullptr && party.move->info->IsSpecialMoveDetailType(detailType);
}

bool Powers::CheckSkillConditionCleard(MatchState& state, const SkillInfo& skillInfo, CharacterNo mine, CharacterNo enemy,
                                       bool randomSkillEnabled) {
  // Skills that are always enabled are refused here, so the loops for power and for success both
  // pass over them.
  if (Skills::IsAlwaysEnabled(skillInfo)) return false;
  if (enemy >= 0) {
    if (skillInfo.cancelSkillID != -1 && Skills::Has(state.character(enemy), skillInfo.cancelSkillID)) return false;
  } else if (skillInfo.target == SkillTarget::Enemy) {
    return false;
  }
  const CharacterState& character = state.character(mine);
  // These two kinds of effect are conditions for the whole skill, wherever they stand among its
  // effects. They are tested in order, so a GP condition that fails before a `Random` one also
  // saves the draw.
  for (const SkillInfo::Effect& effect : skillInfo.effects) {
    if (effect.type == SkillEffectType::RemainingGPRate) {
      // With a value of 30 and a maximum of 200, 50 GP pass (0.25) and 80 do not (0.4). No GP at
      // all fails too, although the share would be the lowest.
      const int32_t GP = character.param.GP();
      if (GP == 0 || static_cast<float>(GP) / static_cast<float>(character.maxGP) > static_cast<float>(effect.value) * 0.01f)
        return false;
    } else if (effect.type == SkillEffectType::Random) {
      // The flag comes first, so that a calculation without chance leaves the generator untouched.
      // A draw equal to the value still passes.
      if (!randomSkillEnabled || effect.value < state.random.NextInt(100, 0)) return false;
    }
  }
  return true;
}

bool Powers::CheckSkillEffectConditionCleard(const MatchState& state, const SkillInfo& skillInfo, size_t effectIndex,
                                             const MoveParty& mine, const MoveParty& enemy, Situation situation,
                                             CharacterNo skillUser) {
  const CharacterState& character = state.character(mine.character);
  // Conditions that ask about the opponent's person fail when there is none; `EnemyTeamKeptBall`
  // then asks about the team alone.
  const CharacterState* opponent = enemy.character < 0 ? nullptr : &state.character(enemy.character);
  const GameTeam team = character.team, otherTeam = Turns::Opponent(team);
  const SkillInfo::Effect& effect = skillInfo.effects[effectIndex];
  const int32_t value = effect.activateConditionValue;
  const SpecialMoveType type = mine.moveType();
  const int32_t teamPower = state.side(team).teamPower, otherTeamPower = state.side(otherTeam).teamPower;
  const auto advantage = [&] {
    // Only the sign of the comparison is used, so a rate of 1 will do. 0 is neither advantage nor
    // disadvantage.
    return opponent == nullptr || enemy.power == nullptr ? 0 : CompareAttribute(1, character.attribute, opponent->attribute);
  };
  const auto teamPowersDiffer = [&] {
    // The gap may be just as large as the value: 1200 against 1100 meets 100. The stronger team
    // then passes as winning and the weaker as losing. Dribbles and blocks never pass.
    return type != SpecialMoveType::Dribble && type != SpecialMoveType::Block && std::abs(teamPower - otherTeamPower) >= value;
  };
  using enum SkillActivateCondition;
  switch (effect.activateCondition) {
    case ScoreDifferenceOfWinner: return Scores::GetLead(state, team) >= 1;
    case ScoreDifferenceOfLoser: return Scores::GetLead(state, team) < 0;
    case SpecialMoveUsedCharacterOfMale: return opponent != nullptr && opponent->contest.sex == Define::Sex::Male;
    case SpecialMoveUsedCharacterOfFemale: return opponent != nullptr && opponent->contest.sex == Define::Sex::Female;
    case AttributeAdvantage: return advantage() > 0;
    case AttributeDisadvantage: return advantage() < 0;
    case FreeBall: return state.turn.freeBall;
    case MyTeamKeptBall: return state.side(team).ballKept;
    case EnemyTeamKeptBall: return state.side(otherTeam).ballKept && (opponent == nullptr || opponent->ballPossession);
    case AllCharactersOnOneSideCoat: return AreOnOneSideCoat(state, GameTeam::None);
    case MyCharactersOnOneSideCoat: return AreOnOneSideCoat(state, team);
    case EnemeyCharactersOnOneSideCoat: return AreOnOneSideCoat(state, otherTeam);
    case FailureCount: return state.side(team).points.failureCount >= value;
    case Affiliation: return opponent != nullptr && opponent->contest.affiliationNo == value;
    case CharacterSize: return opponent != nullptr && +opponent->contest.bodyShape == value;
    case AffiliationMatchTeam: return character.contest.affiliationMatchesTeam;
    case SecondAttackSpecialMove:
      // A keeper's action, or one in the situation `ShootBlock`, is second by its nature; others
      // are when their type differs from the one that attacked first.
      return type != SpecialMoveType::Shoot &&
             (situation == Situation::ShootBlock || type == SpecialMoveType::Keeper || type != state.turn.firstAttackType);
    case SkillActivateCondition::SpecialMoveDetailType:
      return value == -1 || IsCheckSpecialMoveDetailType(static_cast<Define::SpecialMoveDetailType>(value), mine, situation);
    case CornerPenguin:
    case AddPoint:
    case LostPoint: return false;
    case EnemyLongShoot:
      return opponent != nullptr && enemy.power != nullptr && type != SpecialMoveType::Shoot &&
             type != SpecialMoveType::Dribble && (type != SpecialMoveType::Block || situation == Situation::ShootBlock) &&
             Areas::IsInCoat(state, state.ball.positionShoot, opponent->team);
    case TeamPowerDifference: return teamPowersDiffer();
    case TeamPowerDifferenceWinning: return teamPowersDiffer() && teamPower >= otherTeamPower;
    case TeamPowerDifferenceLosing: return teamPowersDiffer() && teamPower <= otherTeamPower;
    case SkillCharacterPassRecieved: return skillUser == state.turn.previousPassed;
    case KavirMode: {
      const AppliedCondition* kavir =
          skillUser < 0 ? nullptr : Rules::FindCondition(state.character(skillUser), Define::StatusCondition::Kavir);
      // Asked of the character whose skill it is, who need not be the one acting. Having the
      // condition is not enough: its turn count must have reached 1.
      return kavir != nullptr && kavir->turnCount >= 1;
    }
    default: return true;
  }
}

bool Powers::CalcCorrectionRateOfSkill(MatchState& state, const MoveParty& mine, const MoveParty& enemy, Situation situation,
                                       bool vsRecalculation, bool randomSkillEnabled) {
  const CharacterState& character = state.character(mine.character);
  const SpecialMoveType type = mine.moveType();
  const int32_t scoreDifference = std::abs(Scores::GetLead(state, character.team));
  // In the second pass the acting side is the shot, so the keeper is looked for on the other side.
  const bool againstRoulette = (vsRecalculation ? enemy.type : type) == SpecialMoveType::Keeper;
  bool usedFailureCount = false;
  ActiveSkillList list;
  Skills::Search(state, mine.character, list);
  for (const auto& [skillUser, skill] : list) {
    if (!CheckSkillConditionCleard(state, *skill, mine.character, enemy.character, randomSkillEnabled)) continue;
    for (size_t i = 0; i < skill->effects.size(); ++i) {
      const SkillInfo::Effect& effect = skill->effects[i];
      if (vsRecalculation && !DependsOnOpponent(mine, *skill, effect)) continue;
      if (!CheckSkillEffectConditionCleard(state, *skill, i, mine, enemy, situation, skillUser)) continue;
      int32_t value = effect.value;
      bool addSkillRate = true;
      // Yes in the first pass and no in the second. A case that sets it anew can count in both;
      // one that only narrows it, or leaves it alone, counts in the first.
      bool admitted = !vsRecalculation;
      using enum SkillEffectType;
      switch (effect.type) {
        case SpecialMovePowerRate:
          admitted = effect.targetRange == -1 || (mine.move != nullptr && +mine.move->info->attribute == effect.targetRange);
          break;
        case SpecialMovePowerRateMultiPliedByScore: value *= scoreDifference; break;
        case SpecialMovePowerRateMultiPliedByShotCount: value *= character.shotCount; break;
        case SpecialMovePowerRateMultiPliedByPointCount: value *= character.goalCount; break;
        case ShootBlockPowerRate: admitted = admitted && situation == Situation::ShootBlock; break;
        case ShootChainPowerRate: admitted = admitted && situation == Situation::ShootChain; break;
        case FreeBallShootPowerRate: admitted = admitted && type == SpecialMoveType::Shoot && state.turn.freeBall; break;
        case ShootSpeedDownerRate:
          // Goes into the loss of power on the way and not into the rates: 25 adds 0.25. The value
          // is then cleared, so that `AddSkillEffect` only lists the skill.
          if (admitted) mine.power->attenuationRateOfSkill += static_cast<float>(value) * 0.01f;
          value = 0;
          break;
        case AttributeBonusRate: admitted = true; break;
        case RouletteSuccessRate:
        case RouletteSuccessFixed: {
          admitted = againstRoulette;
          addSkillRate = false;
          const bool forMine = skill->target == SkillTarget::Mine || skill->target == SkillTarget::MyTeam;
          const bool forEnemy = skill->target == SkillTarget::Enemy || skill->target == SkillTarget::EnemyTeam;
          // Roulette points stay in the acting side's record, whoever the skill is for: 10 aimed
          // at the opponent become -10 here. The list gets just the sign.
          value = forMine ? 1 : forEnemy ? -1 : 0;
          if (admitted)
            (effect.type == RouletteSuccessRate ? mine.power->rouletteSuccessRate : mine.power->rouletteSuccessFixed) +=
                value * effect.value;
          break;
        }
        // `Random` and `RemainingGPRate` end here as well: they have done their work as conditions
        // and add no power.
        default: admitted = false;
      }
      if (!admitted) continue;
      AddSkillEffect(*skill, *mine.power, enemy.power, value, addSkillRate);
      // Reached only by effects that were entered, so a failure count that was met without any
      // gain is not reported.
      usedFailureCount |= effect.activateCondition == SkillActivateCondition::FailureCount;
    }
  }
  return usedFailureCount;
}

}  // namespace Orvane
