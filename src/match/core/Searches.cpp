/*
 * Decides which special moves a character may play, and draws the receiver of a fly pass. The
 * checks build on each other: `IsSpecialMoveUsable` asks about the character and the moment,
 * `IsMoveUsable` about a single move, its price and its partners, and `GetNumUsableSpecialMove`
 * counts the moves that pass both. `SearchCharacterFlyPass` uses that count to prefer receivers
 * who can shoot. It alone changes the state, by drawing from its random numbers.
 */
#include "match/core/Searches.h"

#include "framework/Mathf.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Conditions.h"
#include "match/core/PitchAreas.h"
#include "match/core/Turns.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using Define::ParamType;
using Define::SpecialMoveType;

namespace {

/// Everybody else who forms the move stands ready near the ball.
bool AreOverridePartnersReady(const MatchState& state, CharacterNo no, const UsableMove& move) {
  // The one who plays the move is skipped, so a move that names nobody else passes.
  for (CharacterNo partner = 0; partner < CHARACTER_NUM; ++partner) {
    if (partner != no && move.overrideCharacters.Has(partner) && !Rules::IsReadyToOverride(state, partner)) return false;
  }
  return true;
}

}  // namespace

bool Rules::IsReadyToOverride(const MatchState& state, CharacterNo no) {
  const CharacterState& character = state.character(no);
  const RigidBody *body = state.BodyOf(no), *ball = state.BodyOf(BALL_NO);
  if (character.ID == -1 || body == nullptr || ball == nullptr) return false;
  // `overrideEnabled` lets a character that has already played join in, but does not help one that
  // is unable to act.
  if ((character.playEnded && !character.overrideEnabled) || IsUnableActionState(character)) return false;
  const float range = state.defines->ToHundredth(ParamType::OverrideSpecialMoveActivateRange) + state.ball.radius;
  const float x = body->position.x - ball->position.x, z = body->position.z - ball->position.z;
  // Squares are compared, which spares the root. Height is left out, and a distance equal to the
  // range is too far.
  return x * x + z * z < range * range;
}

// The answer points into the character's own conditions, so it holds only while that entry stays
// where it is. Entries from `conditionNum` on are not looked at.
const AppliedCondition* Rules::FindCondition(const CharacterState& character, Define::StatusCondition type) {
  for (int32_t i = 0; i < character.conditionNum; ++i) {
    if (character.conditions[i].effectType == type) return &character.conditions[i];
  }
  return nullptr;
}

bool Rules::IsUnableActionState(const CharacterState& character) {
  return character.restCount >= 1 || FindCondition(character, Define::StatusCondition::Freeze) != nullptr;
}

bool Rules::IsUnableActionStateNextTurn(const CharacterState& character) {
  // A freeze with a turn count of 1 no longer matters here, one of 2 does. `restCount` is tested
  // just as for the present turn.
  return character.restCount >= 1 || Conditions::GetTurn(character, Define::StatusCondition::Freeze) > 1;
}

bool Rules::IsSpecialMoveUsable(const MatchState& state, CharacterNo no, SpecialMoveType type) {
  // The last comparison works both ways: a keeper gets keeper moves alone, and everybody else gets
  // all kinds but those.
  const CharacterState& character = state.character(no);
  // The first play after a kick-off goes without special moves.
  return !character.specialMoveSelecteds[type] && !IsUnableActionState(character) && state.turn.playCount >= 2 &&
         !character.playEnded && !character.blowOff && IsKeeper(character) == (type == SpecialMoveType::Keeper);
}

// The cost in GP follows from the move's TP cost. At a rate of 0.5, a keeper move of 40 TP costs
// 20; a reduction of 10 percent makes it 18, and a `Kavir` parameter of 50 raises that to 27. The
// surcharge works on the rounded number, so changing the order can change the result.
int32_t Rules::GetGPCost(const MatchState& state, const CharacterState& character, const UsableMove& move) {
  float cost = state.defines->ToHundredth(ParamType::SpecialMoveConsumeGPRate) * static_cast<float>(move.TPCost);
  if (move.info->type == SpecialMoveType::Keeper) {
    cost *= static_cast<float>(100 - (*state.defines)[ParamType::ReduceSpecialMoveConsumeGP_GK]) / 100.0f;
  }
  int32_t result = Mathf::RoundToInt(cost);
  const AppliedCondition* kavir = FindCondition(character, Define::StatusCondition::Kavir);
  if (result > 0 && kavir != nullptr && kavir->info != nullptr && kavir->info->typeParams[1] != 0) {
    result = Mathf::RoundToInt(static_cast<float>(kavir->info->typeParams[1] + 100) / 100.0f * static_cast<float>(result));
  }
  // No move is free of GP, even where the rate or the reduction brings the cost to 0.
  return std::max(result, 1);
}

bool Rules::IsProhibited(const MatchRules& rules, const SpecialMoveInfo& move) {
  using enum Define::Prohibition;
  // Bit n of the mask stands for kind n: a mask of 4 names kind 2 alone. A negative kind must be
  // sorted out first, as shifting by it is undefined.
  const auto names = [](uint32_t kinds, int32_t kind) { return kind >= 0 && (kinds >> kind & 1) != 0; };
  return rules.IsProhibition(SpecialMoveAll) || (rules.IsProhibition(LongShoot) && move.longShoot) ||
         (rules.IsProhibition(SpecialMove) && names(rules.prohibitedMoveTypes, +move.type)) ||
         (rules.IsProhibition(SpecialMoveAttribute) && names(rules.prohibitedMoveAttributes, +move.attribute));
}

bool Rules::HasCost(const MatchState& state, const CharacterState& character, const UsableMove& move, int32_t TP) {
  // Reads `move.info` without a test, as does `GetGPCost`, so the caller has to make sure that the
  // move has one. `IsMoveUsable` does so first.
  return !IsProhibited(state.rules, *move.info) && TP >= move.TPCost &&
         character.param.GP() >= GetGPCost(state, character, move);
}

bool Rules::IsMoveUsable(const MatchState& state, CharacterNo no, const UsableMove& move, SpecialMoveType type, int32_t TP) {
  return move.info != nullptr && move.info->type == type && move.partnerConditionMet &&
         HasCost(state, state.character(no), move, TP) && AreOverridePartnersReady(state, no, move);
}

int32_t Rules::GetNumUsableSpecialMove(const MatchState& state, CharacterNo no, SpecialMoveType type, int32_t TP) {
  // Covers what holds for all moves of the kind, so that the loop below only has to look at each
  // move.
  if (!IsSpecialMoveUsable(state, no, type)) return 0;
  const CharacterState& character = state.character(no);
  return static_cast<int32_t>(std::count_if(character.moves.begin(), character.moves.begin() + character.moveNum,
                                            [&](const UsableMove& move) { return IsMoveUsable(state, no, move, type, TP); }));
}

// Three rounds look for candidates, each with a weaker wish than the last, and the first that
// finds anybody ends the search. Who played last is never a candidate, and without such a
// character there is no receiver. Before the second play nobody counts as able to shoot, so only
// the round for those in front can succeed.
CharacterNo Rules::SearchCharacterFlyPass(MatchState& state) {
  const CharacterNo played = state.turn.played;
  if (played < 0) return NO_OBJECT;
  const GameTeam team = state.character(played).team;
  std::array<CharacterNo, SIDE_CHARACTER_NUM> found{};
  int32_t count = 0;
  // Best somebody in front who can shoot, then who can shoot at all, then who stands in front.
  for (const auto& [inFront, canShoot] : {std::pair{true, true}, {false, true}, {true, false}}) {
    for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
      const CharacterNo no = Turns::ToNo(team, i);
      if (no == played || (inFront && !Areas::IsInCoat(state, state.object(no).position, Turns::Opponent(team)))) continue;
      if (canShoot && GetNumUsableSpecialMove(state, no, SpecialMoveType::Shoot) == 0) continue;
      found[count++] = no;
    }
    if (count > 0) break;
  }
  // Nobody can shoot or stands in front, so the team-mate closest to the centre line gets the
  // pass. With z at -12 and 7, the second is taken; at equal distance the lower index stays.
  if (count == 0) {
    for (int32_t i = 0; i < state.side(team).characterNum; ++i) {
      const CharacterNo no = Turns::ToNo(team, i);
      const auto fromCentre = [&](CharacterNo n) { return std::fabs(state.object(n).position.z); };
      if (no != played && (count == 0 || fromCentre(no) < fromCentre(found[0]))) {
        found[0] = no;
        count = 1;
      }
    }
  }
  // The candidates of one round are equally good, so chance decides among them.
  return count == 0 ? NO_OBJECT : found[static_cast<size_t>(state.random.NextInt(count - 1, 0))];
}

}  // namespace Orvane
