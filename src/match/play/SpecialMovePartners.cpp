/*
 * Searches a line-up for somebody who can join a special move, by the conditions that the move's
 * master data lists. The three lookups take match characters, team entities or bare character
 * records, and hand back the first fit in list order other than the user, or null. They share one
 * predicate, which wants each condition met; they differ in where the field position comes from
 * and in whether there is an entity whose moves can be read. A missing or empty condition list
 * finds nobody, so a caller that takes such a move as unconditional has to test for that itself.
 */
#include "masterdata/Figures.h"
#include "match/play/Character.h"
#include "match/play/SpecialMove.h"

#include <algorithm>

namespace Orvane {

namespace {

/// One value of every kind that the condition names must fit.
bool Satisfies(const CharacterInfo& info, const CharacterEntity* entity, Define::FieldPosition fieldPosition,
               const SpecialMovePartnerConditionInfo& partnerInfo) {
  // An empty list would pass here, so the callers rule it out with HasConditions first.
  return std::ranges::all_of(partnerInfo.conditionInfoList, [&](const SpecialMovePartnerConditionInfo::ConditionInfo& condition) {
    // Just the leading part of the array counts, so its unused tail must not match. With a count
    // of 2 and params {3, 5, 0, 0}, the value 5 fits and 0 does not. The count must lie between 0
    // and the array's size.
    const auto params = std::span(condition.specialMovePartnerConditionParams)
                            .first(static_cast<size_t>(condition.numSpecialMovePartnerConditionParams));
    const auto fits = [&](int32_t value) { return std::ranges::find(params, value) != params.end(); };
    switch (condition.specialMovePartnerCondition) {
      case Define::SpecialMovePartnerCondition::Attribute: return fits(+info.attribute);
      case Define::SpecialMovePartnerCondition::CharacterSize:
        return info.figureInfo != nullptr && fits(+info.figureInfo->sizeType);
      case Define::SpecialMovePartnerCondition::HaveSpecialMove:
        // One fitting move is enough. Without an entity, as in the lookup over character records,
        // this condition is never met.
        return entity != nullptr &&
               std::ranges::any_of(entity->specialMoves(), [&](const auto& move) { return fits(move->ID()); });
      case Define::SpecialMovePartnerCondition::BodyHeight: return fits(+info.bodyHeight);
      case Define::SpecialMovePartnerCondition::BodyShape: return fits(+info.bodyShape);
      case Define::SpecialMovePartnerCondition::Sex: return fits(+info.sex);
      case Define::SpecialMovePartnerCondition::FieldPosition: return fits(+fieldPosition);
      // A kind that is not handled above rules the character out instead of being ignored.
      default: return false;
    }
  });
}

bool HasConditions(const SpecialMovePartnerConditionInfo* partnerInfo) {
  return partnerInfo != nullptr && !partnerInfo->conditionInfoList.empty();
}

}  // namespace

Character* SpecialMove::FindCharacterSatisfyPartnerCondition(const Character* user, std::span<Character* const> characters,
                                                             const SpecialMovePartnerConditionInfo* partnerInfo, GameTeam team) {
  if (!HasConditions(partnerInfo)) return nullptr;
  const auto found = std::ranges::find_if(characters, [&](const Character* character) {
    // The user is told apart by pointer. A null user is accepted here and excludes nobody, while
    // the two lookups below give up on one. GameTeam::None lets both sides through.
    return character != nullptr && character != user && (team == GameTeam::None || character->GetTeam() == team) &&
           character->GetCharacterInfo() != nullptr &&
           Satisfies(*character->GetCharacterInfo(), character->GetCharacterEntity().get(),
                     character->GetCharacterInfo()->fieldPosition, *partnerInfo);
  });
  return found == characters.end() ? nullptr : *found;
}

CharacterEntity* SpecialMove::FindCharacterSatisfyPartnerCondition(const CharacterEntity* user, TeamMembers characterEntities,
                                                                   const SpecialMovePartnerConditionInfo* partnerInfo) {
  if (user == nullptr) return nullptr;
  const auto found = std::ranges::find_if(characterEntities, [&](const std::shared_ptr<CharacterEntity>& entity) {
    // Empty places in the team reach the check as null and fail there.
    return entity.get() != user && IsCharacterSatisfyPartnerCondition(entity.get(), partnerInfo);
  });
  return found == characterEntities.end() ? nullptr : found->get();
}

CharacterInfo* SpecialMove::FindCharacterSatisfyPartnerCondition(const CharacterInfo* user,
                                                                 std::span<CharacterInfo* const> characterInfos,
                                                                 const SpecialMovePartnerConditionInfo* partnerInfo) {
  if (user == nullptr || !HasConditions(partnerInfo)) return nullptr;
  const auto found = std::ranges::find_if(characterInfos, [&](const CharacterInfo* info) {
    return info != nullptr && info != user && Satisfies(*info, nullptr, info->fieldPosition, *partnerInfo);
  });
  return found == characterInfos.end() ? nullptr : *found;
}

bool SpecialMove::IsCharacterSatisfyPartnerCondition(const CharacterEntity* characterEntity,
                                                     const SpecialMovePartnerConditionInfo* partnerInfo) {
  // The position is where the entity is placed, not the fieldPosition of its record that the other
  // two lookups use.
  return characterEntity != nullptr && characterEntity->info() != nullptr && HasConditions(partnerInfo) &&
         Satisfies(*characterEntity->info(), characterEntity, characterEntity->placementFieldPosition(), *partnerInfo);
}

}  // namespace Orvane
