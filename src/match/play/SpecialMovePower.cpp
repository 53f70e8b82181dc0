/*
 * Bridges the running match and the numeric power rules: characters, entities and their moves
 * become plain values that Powers can work on. The contest functions convert both parties for the
 * length of one call and pass on the pointer to the power that each party brings. UpdateContests
 * refills the moves and traits that the match state holds for one side, drawing on the team's
 * entities through ToUsableMove and ToContestTraits. Store and Restore carry a power through a
 * snapshot, and the counter adds up the totals of the player's own side.
 */
#include "match/play/SpecialMovePower.h"

#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "masterdata/Stages.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Game.h"
#include "match/core/Turns.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "player/BoardEntity.h"
#include "player/TeamPossessions.h"
#include "player/strength/BasePower.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"

#include <algorithm>
#include <numeric>

namespace Orvane {

namespace {

/// A party in numbers, with the move that they point to.
struct PartyInNumbers {
  explicit PartyInNumbers(const SpecialMovePower::Party& party) {
    numbers = {nullptr, ToNo(party.character), party.power, party.type};
    // The numbers then keep their null move, which stands for a party that has no usable move.
    // Past this line the character must have an entity.
    if (party.specialMove == nullptr || party.specialMove->info == nullptr || party.character == nullptr) return;
    move = ToUsableMove(*party.specialMove, *party.character->GetCharacterEntity());
    numbers.move = &move;
  }
  // numbers.move points into this very object, so a copy would go on pointing at the move of its
  // source.
  PartyInNumbers(const PartyInNumbers&) = delete;

  UsableMove move;
  MoveParty numbers;
};

// Turns the stage's category into a table and an argument that narrows it, then looks up the row
// for the rarity. A Ranking stage with eventID 12 asks for (Ranking, 12, rarity). Without a stage,
// or with a category not listed, the search stays at (Default, -1, rarity).
const SpecialMoveSuccessProbabilityInfo* FindSuccessProbabilityInfo(Define::Rarity rarity, const StageInfo* stageInfo) {
  using Table = Define::SpecialMoveSuccessTable;
  Table table = Table::Default;
  int32_t argument = -1;
  const auto choose = [&](Table chosen, int32_t chosenArgument) {
    table = chosen;
    argument = chosenArgument;
  };
  if (stageInfo != nullptr) {
    switch (stageInfo->category) {
      case StageCategory::Normal: {
        // Normal stages are told apart by the series of their area, not by an event. An unknown
        // area leaves the argument at -1.
        const AreaInfo* area = Data::GetAreaInfo(stageInfo->areaID);
        choose(Table::StoryMode, area == nullptr ? -1 : +area->series);
        break;
      }
      case StageCategory::Stadium: choose(Table::Stadium, -1); break;
      case StageCategory::Pickup: choose(Table::Pickup, stageInfo->eventID); break;
      case StageCategory::Ranking: choose(Table::Ranking, stageInfo->eventID); break;
      case StageCategory::RankingBoss: choose(Table::RankingBoss, stageInfo->eventID); break;
      case StageCategory::TrainingGround: choose(Table::TrainingGround, -1); break;
      case StageCategory::StrongEnemy: choose(Table::StrongEnemy, stageInfo->eventID); break;
      case StageCategory::EventNoDifficulty: choose(Table::EventNoDifficulty, stageInfo->eventID); break;
      default: break;
    }
  }
  return Data::GetSpecialMoveSuccessProbabilityInfo(table, argument, rarity);
}

// Adds the bonuses of the character's bonds to the traits. Bonuses of the same kind and attribute
// add up across partners and steps, so the traits must come in fresh: a second run on the same
// ones would count each bond twice.
void TakeBonds(ContestTraits& traits, const CharacterEntity& characterEntity) {
  using BondBonus = ContestTraits::BondBonus;
  const CharacterKizunaInfo* bonds = characterEntity.info()->kizunaInfo;
  if (bonds == nullptr) return;
  const KizunaRanks& ranks = characterEntity.kizunaRanks();
  for (size_t partner = 0; partner < ranks.size(); ++partner) {
    // Ranks and targets belong together by index, so both have to list the partners in the same
    // order.
    const KizunaTargetInfo& target = bonds->kizunaTarget[partner];
    // A rank includes its own step and those below it: rank 2 takes steps 0, 1 and 2, and rank 0
    // still takes step 0. EFFECT_NUM stops a higher rank from reading past the effects.
    for (int32_t step = 0; step <= ranks[partner] && step < KizunaTargetInfo::EFFECT_NUM; ++step) {
      const KizunaInfo* effect = Data::GetKizunaInfo(target.effectIDs[step]);
      if (effect == nullptr) continue;
      const auto add = [&](BondBonus type) {
        // The effect's argument names the attribute. Where At has no place for it, the effect is
        // dropped.
        if (int32_t* bonus = traits.bondBonuses[type].At(static_cast<Define::Attribute>(effect->effectArgument)))
          *bonus += target.effectParams[step];
      };
      switch (effect->effectType) {
        case Define::KizunaEffectType::AttributeBonusRate: add(BondBonus::Attribute); break;
        case Define::KizunaEffectType::SpecialMoveAttributePowerRate: add(BondBonus::SpecialMoveAttribute); break;
        case Define::KizunaEffectType::DisadvantageAttributeToleranceRate: add(BondBonus::Disadvantage); break;
        default: break;
      }
    }
  }
}

// Sums the attribute bonus of those gears that are enabled, depend on a condition and have it met
// right now. Gears that are always in force are skipped, so the result is not the full bonus of
// the boards. It goes stale as soon as a condition changes.
int32_t CalcBoardAttributeBonus(const CharacterEntity& characterEntity) {
  const auto boards = characterEntity.GetPowerUpBoardDictionary();
  if (boards == nullptr) return 0;
  int32_t bonus = 0;
  for (const auto& [boardID, board] : *boards) {
    for (const BoardEffect& gear : board->gearEffects()) {
      if (gear.info == nullptr || !gear.enabled || CharacterStatus::IsPowerUpBoardEffectAlwaysEnabled(gear) ||
          !characterEntity.status().IsBoardCorrectionConditionSatisfied(gear)) {
        continue;
      }
      // values[i] is the amount for info->effects[i], so the record needs at least as many effects
      // as there are values.
      for (size_t i = 0; i < gear.values.size(); ++i)
        if (gear.info->effects[i].type == Define::PowerUpBoardEffectType::AttributeBonusRate) bonus += gear.values[i];
    }
  }
  return bonus;
}

}  // namespace

int32_t SpecialMovePower::CalcTotalPower(bool successCorrectionEnabled, bool enemySkillEnabled, bool calcShootChain) const {
  return MovePower::CalcTotalPower(RunningMatch::GetInstance().defines, successCorrectionEnabled, enemySkillEnabled,
                                   calcShootChain);
}
// With two arguments the second is calcShootChain, but with three the second is enemySkillEnabled
// and the chain comes last. Adding or dropping an argument at a call therefore changes what the
// second one means, and it still compiles.
int32_t SpecialMovePower::CalcTotalPower(bool successCorrectionEnabled, bool calcShootChain) const {
  return MovePower::CalcTotalPower(RunningMatch::GetInstance().defines, successCorrectionEnabled, calcShootChain);
}

void SpecialMovePower::CalcPower(const Party& mine, const Party& enemy, Situation situation,
                                 const Powers::PowerOptions& options) {
  // The converted parties are temporaries that last until this statement ends. The move pointers
  // in their numbers hold during the call and must not be kept after it.
  const bool rolled =
      Powers::CalcPower(Match(), PartyInNumbers(mine).numbers, PartyInNumbers(enemy).numbers, situation, options);
  // mine.power has to be set here, since the listener gets the power itself and not a pointer.
  if (rolled && Playing().game != nullptr)
    Playing().game->OnSpecialMoveCalcSuccess(mine.character, mine.specialMove, *mine.power);
}
void SpecialMovePower::CalcNormalPower(const Party& mine, const Party& enemy, bool resetSuccessCount, Situation situation) {
  Powers::CalcNormalPower(Match(), PartyInNumbers(mine).numbers, PartyInNumbers(enemy).numbers, resetSuccessCount, situation);
}
void SpecialMovePower::CalcPowerComPreparation(const Party& mine, const Party& enemy, Situation situation) {
  Powers::CalcPowerComPreparation(Match(), PartyInNumbers(mine).numbers, PartyInNumbers(enemy).numbers, situation);
}
void SpecialMovePower::RecalculationVsSkill(const Party& mine, const Party& enemy, Situation situation) {
  Powers::RecalculationVsSkill(Match(), PartyInNumbers(mine).numbers, PartyInNumbers(enemy).numbers, situation);
}

// Needs a character, although the conversion of a party would accept null.
int32_t SpecialMovePower::CalcRouletteCorrection(const Party& party) {
  return Powers::CalcRouletteCorrection(party.character->state(), PartyInNumbers(party).numbers);
}

// Mirrors Restore field by field. A field that is added to one must be added to the other and to
// the snapshot, or a match that is resumed goes on with a different power.
void SpecialMovePower::Store(GameSnapshot::UsedSpecialMoveInfo& used) const {
  used.baseValue = baseValue;
  used.attenuationRate = attenuationRate;
  used.attenuationRateOfSkill = attenuationRateOfSkill;
  used.moveDistance = moveDistance;
  used.correctionRates = correctionRates.values;
  used.shootChained = shootChained;
  used.successPowerRate = successPowerRate;
  used.specialMoveProbabilityType = specialMoveProbabilityType;
  used.rouletteSuccessRate = rouletteSuccessRate;
  used.rouletteSuccessFixed = rouletteSuccessFixed;
  used.counterShootCount = counterShootCount;
}

// Overwrites what Store saved and leaves the other fields as they are, so they must be set by
// other means.
void SpecialMovePower::Restore(const GameSnapshot::UsedSpecialMoveInfo& used) {
  baseValue = used.baseValue;
  attenuationRate = used.attenuationRate;
  attenuationRateOfSkill = used.attenuationRateOfSkill;
  moveDistance = used.moveDistance;
  correctionRates.values = used.correctionRates;
  shootChained = used.shootChained;
  successPowerRate = used.successPowerRate;
  specialMoveProbabilityType = used.specialMoveProbabilityType;
  rouletteSuccessRate = used.rouletteSuccessRate;
  rouletteSuccessFixed = used.rouletteSuccessFixed;
  counterShootCount = used.counterShootCount;
}

// The outcome is seen from the player's side, hence the comparison of two truths. An own shot of
// 500 against 500 gives true != false, a success. An enemy shot of 300 against 400 gives false !=
// true, also a success, because the keeper held it. An enemy shot of 500 against 400 gives false
// != false, a failure.
SpecialMovePowerCompare::SpecialMovePowerCompare(int32_t shootPower, int32_t keeperPower, GameTeam shootedTeam)
    : f_successed((shootedTeam == Work().GetMyTeam()) != (shootPower < keeperPower)) {}

void SpecialMovePowerCompare::OnUpdate() {
  Task::OnUpdate();
  // The outcome is fixed in the constructor, so the first update ends the task. The base update
  // runs first and may have ended it already.
  if (!IsExited()) Exit();
}

void SpecialMoveTotalPowerCounter::OnSpecialMovePowerCalculated(const Character* character, const SpecialMoveInfo& specialMove,
                                                                const SpecialMovePower& power) {
  // This handler and the next test for opposite types, so a move that is reported to both is added
  // once.
  if (specialMove.type != Define::SpecialMoveType::Shoot) Add(character, power);
}
void SpecialMoveTotalPowerCounter::OnShootPowerRealculated(const Character* character, const SpecialMoveInfo& specialMove,
                                                           const SpecialMovePower& power) {
  if (specialMove.type == Define::SpecialMoveType::Shoot) Add(character, power);
}
void SpecialMoveTotalPowerCounter::Add(const Character* character, const SpecialMovePower& power) {
  // A character with the ID -1 is left out, as are the other side's moves.
  if (character != nullptr && character->GetID() != -1 && character->GetTeam() == Work().GetMyTeam())
    totalPower = engine::Wrap::Saturated(totalPower, power.CalcTotalPower());
}

UsableMove ToUsableMove(const CharacterEntity::SpecialMove& specialMove, const CharacterEntity& user) {
  UsableMove move;
  move.ID = specialMove.ID();
  move.info = specialMove.info;
  // The values below need the master record. A null info tells callers that nothing but the ID is
  // filled in.
  if (move.info == nullptr) return move;
  move.power = specialMove.CalcPower();
  move.TPCost = specialMove.CalcCost();
  // The rates add up and are not multiplied: 10 and 5 give 15, and an empty list gives 0.
  move.totalPowerRate = std::accumulate(specialMove.totalPowerRates.begin(), specialMove.totalPowerRates.end(), 0);
  // Depends on the user's present step points, so a move converted earlier does not follow when
  // they change.
  move.stepPower = CalcStepPowers(specialMove, user.status().param()).rate();
  move.limitBreakCount = specialMove.limitBreakCount();
  move.grade = specialMove.grade;
  return move;
}

ContestTraits ToContestTraits(const CharacterEntity& characterEntity, TeamMembers teamMembers, bool enemySide,
                              const StageInfo* stageInfo) {
  ContestTraits traits;
  const CharacterInfo* info = characterEntity.info();
  // Without a record there is nothing to draw on, and the traits keep their defaults.
  if (info == nullptr) return traits;
  traits.sex = info->sex;
  traits.bodyShape = info->bodyShape;
  traits.affiliationNo = info->affiliationNo;
  // Empty places and members without a record do not spoil the match. A character who is alone in
  // the team therefore counts as matching.
  traits.affiliationMatchesTeam = std::ranges::all_of(teamMembers, [&](const std::shared_ptr<CharacterEntity>& member) {
    return member == nullptr || member->info() == nullptr || member->info()->affiliationNo == info->affiliationNo;
  });

  if (info->skillInfo != nullptr) {
    for (const CharacterSkillInfo::Skill& slot : info->skillInfo->skillList) {
      // Disabled slots and unknown skills are skipped without leaving a gap. If slots 0 and 2 are
      // enabled, their skills land at 0 and 1 and skillNum is 2, so an index in the traits is not
      // a slot number.
      const SkillInfo* skill = characterEntity.IsSkllEnabled(slot.flagIndex) ? Data::GetSkillInfo(slot.effectID) : nullptr;
      if (skill != nullptr && traits.skillNum < CharacterSkillInfo::SKILL_NUM) traits.skills[traits.skillNum++] = skill;
    }
  }
  // The loop above stops at SKILL_NUM while the traits have a limit of their own. The two must
  // stay equal for that bound to hold.
  static_assert(ContestTraits::SKILL_MAX == CharacterSkillInfo::SKILL_NUM);

  traits.equipmentEffects = characterEntity.GetEquipmentEffects();

  const CharacterParam& param = characterEntity.status().param();
  // The same four step points give a power for each move type, so a contest can look it up by type
  // without the entity.
  for (int32_t i = 0; i < +Define::SpecialMoveType::Num; ++i) {
    const auto type = static_cast<Define::SpecialMoveType>(i);
    traits.stepPowers[type] =
        StepPointToPower(type, param.stepPointKick(), param.stepPointDribble(), param.stepPointBlock(), param.stepPointCatch())
            .rate();
  }
  TakeBonds(traits, characterEntity);
  traits.boardAttributeBonus = CalcBoardAttributeBonus(characterEntity);
  // Only the enemy side looks at the stage; the player's own characters get the default table.
  traits.successProbabilityInfo = FindSuccessProbabilityInfo(characterEntity.rarity(), enemySide ? stageInfo : nullptr);
  if (const StatusConditionInfo* kavir = Data::GetStatusConditionInfo(Define::StatusCondition::Kavir, 0))
    traits.kavirTotalPowerRate = kavir->typeParams[0];
  return traits;
}

// Handles one side for each call. Members are matched by ID with the characters that already stand
// in the state, so the side has to be seated before. A member who is not among them is passed
// over.
void UpdateContests(MatchState& state, const TeamParam& teamParam, const StageInfo* stageInfo) {
  state.myTeam = Work().GetMyTeam();
  const GameTeam team = teamParam.GetTeam();
  const auto side = Turns::Characters(state, team);
  state.side(team).teamPower = teamParam.CalcTeamPower(TeamParam::MemberCategory::All, true);
  // The position within the side, turned into a number for the whole match. NO_OBJECT means that
  // nobody on the side has this ID.
  const auto findNo = [&](int32_t characterID) {
    const auto found = std::ranges::find(side, characterID, &CharacterState::ID);
    return found == side.end() ? CharacterNo{NO_OBJECT} : Turns::ToNo(team, static_cast<int32_t>(found - side.begin()));
  };
  // Gathered once for the partner searches below. Places beyond the side's size stay null, which
  // the search skips.
  std::array<Character*, SIDE_CHARACTER_NUM> onPitch{};
  for (size_t i = 0; i < side.size(); ++i) onPitch[i] = ToCharacter(Turns::ToNo(team, static_cast<int32_t>(i)));

  for (const auto& member : teamParam.characterEntities) {
    const CharacterNo no = member == nullptr ? CharacterNo{NO_OBJECT} : findNo(member->ID());
    if (no == NO_OBJECT) continue;
    CharacterState& character = state.character(no);
    TakeStatus(character, *member);
    // In a networked match the other team is not treated as the enemy side, so the stage's success
    // tables do not apply to it.
    character.contest =
        ToContestTraits(*member, teamParam.characterEntities, team != state.myTeam && !Playing().networkPlayed, stageInfo);
    character.movedAfterPass = member->status().movedAfterPass;
    // The list is built anew, so an index into the moves from before this call may now name
    // another move.
    character.moves = {};
    character.moveNum = 0;
    const auto add = [&](const CharacterEntity::SpecialMove& specialMove) {
      // Moves beyond MOVE_MAX are dropped. As the member's own moves are added first, the override
      // moves are the first to go.
      if (character.moveNum == CharacterState::MOVE_MAX) return;
      // The place is taken before the record is checked, so a move without one still holds its
      // position in the list.
      UsableMove& move = character.moves[static_cast<size_t>(character.moveNum++)] = ToUsableMove(specialMove, *member);
      if (move.info == nullptr) return;
      const SpecialMovePartnerConditionInfo* partnerInfo = move.info->specialMovePartnerConditionInfo;
      // A move without conditions has to be caught first, because the search returns null for it
      // and that would read as not met. GameTeam::None is enough, as onPitch holds just this side.
      move.partnerConditionMet =
          partnerInfo == nullptr || partnerInfo->conditionInfoList.empty() ||
          SpecialMove::FindCharacterSatisfyPartnerCondition(ToCharacter(no), onPitch, partnerInfo, GameTeam::None) != nullptr;
      // One absent performer rules the move out, whatever the partner search found, and later
      // performers cannot undo that. An expired reference counts as absent too.
      for (const auto& reference : specialMove.overrideCharacterEntityList) {
        const auto performer = reference.lock();
        const CharacterNo performerNo = performer == nullptr ? CharacterNo{NO_OBJECT} : findNo(performer->ID());
        // Nobody forms the move with somebody on the bench.
        if (performerNo == NO_OBJECT) move.partnerConditionMet = false;
        else move.overrideCharacters.Add(performerNo);
      }
    };
    for (const auto& specialMove : member->specialMoves()) add(*specialMove);
    for (const auto& specialMove : member->usableOverrideSpecialMoveList()) add(*specialMove);
  }
}

}  // namespace Orvane
