// Which special moves a character can choose now, with whom, and for what.
#include "masterdata/SpecialMoves.h"
#include "match/core/MovePower.h"
#include "match/core/Searches.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Match.h"
#include "match/play/SpecialMove.h"

#include <algorithm>

namespace Orvane {

using Move = CharacterEntity::SpecialMove;

namespace {

// Gives the rules the move in their own form, with the cost as it is at this moment; the remaining
// fields keep their defaults.
UsableMove WithCost(const Move& specialMove) {
  UsableMove move;
  move.info = specialMove.info;
  move.TPCost = specialMove.CalcCost();
  return move;
}

/// Several of its owner's team-mates may bring the same override move: the strongest group stays, the dearest move first.
std::vector<std::shared_ptr<Move>> ChooseOverrideMoves(const std::vector<std::shared_ptr<Move>>& moves) {
  std::vector<std::shared_ptr<Move>> chosen;
  for (const std::shared_ptr<Move>& move : moves) {
    const auto same = std::ranges::find_if(chosen, [&](const auto& other) { return other->ID() == move->ID(); });
    // Only a strictly stronger group replaces the one held, and it takes over its place: of 300,
    // 450 and 450 the second stays.
    if (same == chosen.end()) chosen.push_back(move);
    else if (move->CalcTotalStepPointMainOfOverrideCharacter() > (*same)->CalcTotalStepPointMainOfOverrideCharacter())
      *same = move;
  }
  // Stable, so moves of equal cost keep the order in which their IDs first came up.
  std::ranges::stable_sort(chosen, std::greater(), [](const auto& move) { return move->CalcCost(); });
  return chosen;
}

bool IsGroupReady(const Move& specialMove) {
  return std::ranges::all_of(specialMove.overrideCharacterEntityList, [](const std::weak_ptr<CharacterEntity>& member) {
    // A member who is gone or sits on the bench has no character on the pitch, and that alone
    // makes the group unready.
    const Character* character = SearchCharacter(member.lock().get());
    return character != nullptr && Rules::IsReadyToOverride(Match(), character->no());
  });
}

/// Somebody else of the side is what the move asks for.
bool SatisfiesPartnerCondition(const Character& user, const SpecialMoveInfo& info) {
  const SpecialMovePartnerConditionInfo* condition = info.specialMovePartnerConditionInfo;
  // A move that asks for nothing passes before anybody is gathered.
  if (condition == nullptr || condition->conditionInfoList.empty()) return true;
  std::array<Character*, CHARACTER_NUM> characters{};
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) characters[static_cast<size_t>(no)] = ToCharacter(no);
  return SpecialMove::FindCharacterSatisfyPartnerCondition(&user, characters, condition, user.GetTeam()) != nullptr;
}

}  // namespace

int32_t Character::GetTPCostOfSpecialMove(const SpecialMove* specialMove) const {
  return specialMove == nullptr ? 0 : specialMove->CalcCost();
}
int32_t Character::GetGPCostOfSpecialMove(const SpecialMove* specialMove) const {
  // The GP cost goes through the rules with the character's state, whereas the TP cost above is
  // the move's own.
  return specialMove == nullptr ? 0 : Rules::GetGPCost(Match(), state(), WithCost(*specialMove));
}
bool Character::HasCostOfSpecialMove(const SpecialMove* specialMove) const {
  // No move costs 0 by the two getters above, yet it is refused here, so a missing move never
  // looks affordable.
  return specialMove != nullptr && Rules::HasCost(Match(), state(), WithCost(*specialMove));
}
bool Character::IsSpecialMoveSelected(SpecialMoveType type) const { return state().specialMoveSelecteds[type]; }

int32_t Character::GetMaxSpecialMovePower(SpecialMoveType type, Character* enemyCharacter) {
  return Powers::GetMaxSpecialMovePower(Match(), no(), type, ToNo(enemyCharacter));
}
float Character::GetSpecialMoveSuccessPowerRate(Define::SpecialMoveProbabilityType type) const {
  return Powers::GetSuccessPowerRate(Match(), state(), type);
}

// Besides answering, it writes the partners into the move. They are replaced only when enough are
// found; on failure, or when the move needs none, the old list stays.
bool Character::SearchUsableSpecialMovePertner(SpecialMove& specialMove) {
  const SpecialMoveClipInfo* clip = specialMove.info->GetSpecialMoveClipInfo(f_characterInfo->mainSeries);
  // The user is one of the participants: 3 leave 2 partners. The max keeps a count of 0 from
  // becoming -1 and then a huge size_t.
  const size_t partnerNum = clip == nullptr ? 0 : static_cast<size_t>(std::max(clip->numOfParticipants - 1, 0));
  if (partnerNum == 0) return true;
  const std::vector<Character*> cast =
      Orvane::SpecialMove::GetCharacterListThatMatchedCondition(this, specialMove, {this}, Define::ActorType::Main);
  if (cast.size() < partnerNum) return false;
  specialMove.partnerCharacterEntityList.clear();
  // Taking the first partnerNum is allowed only because the size was checked above.
  for (const Character* partner : std::span(cast).first(partnerNum))
    specialMove.partnerCharacterEntityList.emplace_back(partner->GetCharacterEntity());
  return true;
}

bool Character::IsOverrideCharacter(const SpecialMove& specialMove, const Character& overrideCharacter) const {
  // The user may stand in the move's own list but does not count as its override character.
  return &overrideCharacter != this &&
         std::ranges::any_of(specialMove.overrideCharacterEntityList, [&](const std::weak_ptr<CharacterEntity>& member) {
           return SearchCharacter(member.lock().get()) == &overrideCharacter;
         });
}

bool Character::IsContainOverrideSpecialMoveCharacter(SpecialMoveType type, const Character* character) const {
  if (character == nullptr || !IsSpecialMoveUsable(type)) return false;
  // The user always passes. Another member has to be on the pitch and able to act, and must either
  // have a turn left or be allowed to override after it.
  const auto isFree = [this](const std::weak_ptr<CharacterEntity>& member) {
    const Character* performer = SearchCharacter(member.lock().get());
    return performer == this || (performer != nullptr && (!performer->state().playEnded || performer->state().overrideEnabled) &&
                                 !performer->IsUnableActionState());
  };
  return std::ranges::any_of(f_characterEntity->usableOverrideSpecialMoveList(), [&](const std::shared_ptr<SpecialMove>& specialMove) {
    // The null checks come first because the later ones read the move. One affordable move of this
    // type with a free group that includes the character is enough.
    return specialMove != nullptr && specialMove->info != nullptr && specialMove->info->type == type && HasCostOfSpecialMove(specialMove.get()) &&
           std::ranges::all_of(specialMove->overrideCharacterEntityList, isFree) && IsOverrideCharacter(*specialMove, *character);
  });
}

void Character::SearchUsableSpecialMoves(std::span<const SpecialMoveType> types, UsableSpecialMoves& list,
                                         bool overrideIncluded) {
  // The flags tell two refusals apart: with the condition met but partners missing,
  // memberConditionDisabled is set; with the condition unmet, neither it nor conditionEnabled is.
  // GP and TP are noted separately, so the list can show which pool falls short.
  const auto add = [&](const std::shared_ptr<SpecialMove>& specialMove, bool conditionMet, bool partnersFree) {
    UsableSpecialMove& entry = list.emplace_back();
    entry.specialMove = specialMove;
    entry.conditionEnabled = conditionMet && partnersFree;
    entry.memberConditionDisabled = conditionMet && !partnersFree;
    entry.sufficientGP = state().param.GP() >= GetGPCostOfSpecialMove(specialMove.get());
    entry.sufficientTP = state().param.TP() >= GetTPCostOfSpecialMove(specialMove.get());
    entry.buttonEnabled = entry.conditionEnabled && HasCostOfSpecialMove(specialMove.get());
  };
  const auto isWanted = [&](const SpecialMove& specialMove) {
    return specialMove.info != nullptr && std::ranges::find(types, specialMove.info->type) != types.end();
  };
  list.clear();
  for (const std::shared_ptr<SpecialMove>& specialMove : f_characterEntity->specialMoves()) {
    // Both arguments are worked out in any case, so the partner search refreshes the move's
    // partners even if the condition fails.
    if (isWanted(*specialMove))
      add(specialMove, SatisfiesPartnerCondition(*this, *specialMove->info), SearchUsableSpecialMovePertner(*specialMove));
  }
  if (!overrideIncluded) return;
  // A copy, so that the erasing below leaves the character's own list whole.
  std::vector<std::shared_ptr<SpecialMove>> overrides = f_characterEntity->usableOverrideSpecialMoveList();
  // Unready groups go before the choice; otherwise a strong group that cannot act would push out a
  // weaker one that can.
  std::erase_if(overrides, [&](const auto& specialMove) {
    return specialMove == nullptr || !isWanted(*specialMove) || !IsGroupReady(*specialMove);
  });
  // The group has been checked by now, so both conditions are given as true. A move that costs too
  // much is still listed, only with its button off.
  for (const std::shared_ptr<SpecialMove>& specialMove : ChooseOverrideMoves(overrides)) add(specialMove, true, true);
}

}  // namespace Orvane
