/*
 * Takes stock of one character: how far ball and items are, who stands close, and what its special
 * moves are worth. UpdateDistances and UpdateSpecialMoveResults overwrite their own fields from
 * the match and can be called again at any time after `character` is set. Item distances pass
 * through ApplyDistanceToItem, which keeps the smallest, and GetDistanceToItem reads them back.
 */
#include "match/com/Candidates.h"

#include "engine/Wrap.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/BallSearches.h"
#include "match/core/ItemKinds.h"
#include "match/core/Turns.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using Define::SpecialMoveType;

void COMCharacterInfo::UpdateDistances(const MatchState& state) {
  // Something without a body yet is placed by its object instead.
  const auto position = [&](ObjectNo no) {
    const RigidBody* body = state.BodyOf(no);
    return body == nullptr ? state.object(no).position : body->position;
  };
  // Distances are flat: height is ignored.
  const engine::Vector3 place = position(character);
  const auto distanceTo = [&](const engine::Vector3& other) {
    const float x = other.x - place.x, z = other.z - place.z;
    return std::sqrt(x * x + z * z);
  };
  // Hundredths, cut to a whole number: 2.5 becomes 250.
  distanceToBall = engine::Wrap::To(distanceTo(position(BALL_NO)) * 100);

  // Must come before the loop, since only smaller distances replace a stored one and old values
  // would otherwise stay.
  distanceToItems.fill(-1);
  for (size_t i = 0; i < state.gimmicks.size(); ++i) {
    const GimmickState& gimmick = state.gimmicks[i];
    if (gimmick.ID == -1 || gimmick.type != Define::GimmickType::Item) continue;
    ApplyDistanceToItem(gimmick.skill, engine::Wrap::To(distanceTo(position(static_cast<ObjectNo>(FIRST_GIMMICK_NO + i))) * 100));
  }

  numAroundCharacters = {};
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    const CharacterState& other = state.character(no);
    if (no == character || other.ID == -1) continue;
    // Close means that at most four ball radii lie between the two rims. With radii of 1 and 1 and
    // a ball of 0.5, centres up to 4 apart count.
    if (distanceTo(position(no)) <= state.character(character).radius + other.radius + 4 * state.ball.radius)
      ++numAroundCharacters[static_cast<size_t>(+other.team)];
  }
}

void COMCharacterInfo::UpdateSpecialMoveResults(MatchState& state, std::span<const UsableMove> moves, const MoveParty& enemy) {
  const DefineParams& defines = *state.defines;
  const GameTeam enemyTeam = Turns::Opponent(state.character(character).team);
  const CharacterNo keeper = Rules::GetGoalKeeper(state, enemyTeam);

  // Moves without info are skipped below, so an index here need not match the one in `moves`.
  specialMoveResults.clear();
  for (const UsableMove& move : moves) {
    if (move.info == nullptr) continue;
    SpecialMoveResult& result =
        specialMoveResults.emplace_back(SpecialMoveResult{.specialMoveInfo = move.info, .cost = move.TPCost});
    MovePower mine, theirs;
    if (move.info->type == SpecialMoveType::Shoot) {
      if (keeper != NO_OBJECT) {
        for (int32_t i = 0; i < CharacterState::OWN_MOVE_NUM; ++i) {
          const UsableMove& answer = state.character(keeper).moves[static_cast<size_t>(i)];
          if (answer.info == nullptr || answer.info->type != SpecialMoveType::Keeper) continue;
          // The same object serves for each answer, so it is reset before the next calculation.
          theirs.Init();
          Powers::CalcPowerComPreparation(state, {&answer, keeper, &theirs}, {nullptr, character}, PowerSituation::None);
          // The keeper's strongest answer counts: 300 and 450 give 450. Without a keeper or an
          // answer it stays 0.
          result.enemyPower = std::max(result.enemyPower, theirs.CalcTotalPower(defines));
        }
      }
      Powers::CalcPowerComPreparation(state, {&move, character, &mine}, {nullptr, keeper}, PowerSituation::None);
    } else {
      // Each move is worked out against its own copy of the enemy's power.
      if (enemy.power != nullptr) enemy.power->CopyTo(theirs);
      Powers::CalcPowerComPreparation(state, {&move, character, &mine}, {enemy.move, enemy.character, &theirs, enemy.type},
                                      PowerSituation::None);
      if (enemy.power != nullptr && enemy.character != NO_OBJECT) result.enemyPower = theirs.CalcTotalPower(defines);
      if (move.info->type == SpecialMoveType::Block) {
        const bool shot = enemy.move != nullptr && enemy.moveType() == SpecialMoveType::Shoot;
        // A block that faces no shoot counts as best.
        result.bestShootBlock =
            !shot || Rules::IsBestBlock(state, {&move, character, &mine}, {enemy.move, enemy.character, &theirs});
      }
    }
    result.myPower = mine.CalcTotalPower(defines);
  }
}

// Gives -1 for a type that is not listed as well as for an item that is not there, so test for
// that before comparing.
int32_t COMCharacterInfo::GetDistanceToItem(SearchNode::ItemType itemType) const {
  const auto found = std::ranges::find(SearchNode::ItemTypeIndexes, itemType);
  return found == SearchNode::ItemTypeIndexes.end()
             ? -1
             : distanceToItems[static_cast<size_t>(found - SearchNode::ItemTypeIndexes.begin())];
}

void COMCharacterInfo::ApplyDistanceToItem(Define::GimmickSkill gimmickSkill, int32_t distance) {
  using ItemType = SearchNode::ItemType;
  const auto& types = SearchNode::ItemTypeIndexes;
  const ItemKind* kind = FindItemKind(gimmickSkill);
  if (kind == nullptr || std::ranges::find(types, kind->graphItem) == types.end()) return;
  // A distance goes to the item's own type and to Any. After 400 for one type and 250 for another,
  // Any holds 250 and the two types keep their own.
  for (size_t i = 0; i < types.size(); ++i)
    if ((types[i] == ItemType::Any || types[i] == kind->graphItem) && (distanceToItems[i] < 0 || distance <= distanceToItems[i]))
      distanceToItems[i] = distance;
}

}  // namespace Orvane
