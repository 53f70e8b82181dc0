/*
 * Hands out the roles of a clip to a list of characters, for one type of actor in each call. Three
 * passes go over the roles: the first asks for the role's whole condition, the second for its sub
 * condition alone, the last for anybody but a keeper. Whoever gets a role leaves the candidates,
 * so the order of roles and of candidates decides the result. Some conditions refer to another
 * role and can be met only once that one has been cast.
 */
#include "match/clips/OwnedCasting.h"

#include "masterdata/Characters.h"
#include "masterdata/Figures.h"
#include "masterdata/SpecialMoves.h"
#include "match/play/SpecialMove.h"
#include "player/CharacterEntity.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>

namespace Orvane {

using Define::ActorConditionType;
using Define::ActorSubConditionType;
using Define::Attribute;
using Define::FieldPosition;

namespace {

using Owned = std::shared_ptr<CharacterEntity>;

// The position in the line-up counts before the character's own one, which serves only when the
// character has not been placed.
FieldPosition PositionOf(const CharacterEntity& character) {
  const FieldPosition placed = character.placementFieldPosition();
  return placed != FieldPosition::None ? placed : character.info()->fieldPosition;
}
// Without figure data the size counts as 0, so such a character can still be compared.
int32_t SizeOf(const CharacterEntity& character) {
  const CharacterFigureInfo* figure = character.info()->figureInfo;
  return figure != nullptr ? +figure->sizeType : 0;
}

bool MeetsSubCondition(const CharacterEntity& character, ActorSubConditionType type) {
  if (type == ActorSubConditionType::None) return true;
  if (type == ActorSubConditionType::RemoveKeeper) return PositionOf(character) != FieldPosition::GK;
  // Attributes are matched by their distance from AttributeWindPlayer: the sub condition two
  // places after it asks for the attribute numbered 2. Both enums therefore have to keep the same
  // order.
  return +character.info()->attribute == +type - +ActorSubConditionType::AttributeWindPlayer;
}

class CastOfOwned {
 public:
  // f_candidates is declared before f_selected and so is filled first; the front is read from the
  // member, as the parameter has been moved from by then.
  CastOfOwned(OwnedCharacters candidates, const SpecialMovePartnerConditionInfo* partnerInfo)
      : f_candidates(std::move(candidates)), f_selected(f_candidates.empty() ? nullptr : f_candidates.front()),
        f_partnerInfo(partnerInfo) {}

  std::map<int32_t, Owned> Fill(const BaseClipDirector::ActorInfos& roles, Define::ActorType actorType) {
    const auto pass = [&](auto choose) {
      for (int32_t row = 0; row < std::ssize(roles); ++row) {
        const ClipActorInfo& role = *roles[static_cast<size_t>(row)];
        // The row counts through roles of all types, so the keys of the answer are places in the
        // whole list and not among the roles of this type.
        if (role.type != actorType || f_cast.contains(row)) continue;
        const Owned chosen = choose(role);
        if (chosen == nullptr) continue;
        f_cast[row] = chosen;
        // Nobody chosen from the candidates can be found there again for a later role.
        std::erase(f_candidates, chosen);
      }
    };
    const auto anybody = [](const CharacterEntity&) { return true; };
    // With a forward, a keeper and a defender, and roles for the selected player, a forward and a
    // keeper, this pass casts rows 0 and 2. Row 1 finds no second forward and gets the defender in
    // the next pass, if it has no sub condition.
    pass([this](const ClipActorInfo& role) { return Choose(role); });
    pass([&](const ClipActorInfo& role) { return First(role.subConditionType, anybody); });
    // Here even the role's own sub condition is dropped. If only keepers are left, the role stays
    // out of the answer.
    pass([&](const ClipActorInfo&) { return First(ActorSubConditionType::RemoveKeeper, anybody); });
    // Empties the member, so an object serves for one call of Fill.
    return std::move(f_cast);
  }

 private:
  template <class Test>
  Owned First(ActorSubConditionType subCondition, Test test) const {
    const auto found = std::ranges::find_if(
        f_candidates, [&](const Owned& character) { return MeetsSubCondition(*character, subCondition) && test(*character); });
    return found != f_candidates.end() ? *found : nullptr;
  }

  Owned Choose(const ClipActorInfo& role) const {
    const auto first = [&](auto test) { return First(role.subConditionType, test); };
    // The order of positions outweighs that of the candidates: for FW, MF, DF a forward is taken
    // even if a midfielder stands before it in the list.
    const auto byPositions = [&](std::initializer_list<FieldPosition> positions) -> Owned {
      for (const FieldPosition position : positions)
        if (Owned character = first([=](const CharacterEntity& candidate) { return PositionOf(candidate) == position; }))
          return character;
      return nullptr;
    };
    const auto byAttribute = [&](Attribute attribute) {
      return first([=](const CharacterEntity& candidate) { return candidate.info()->attribute == attribute; });
    };
    using enum ActorConditionType;
    constexpr FieldPosition GK = FieldPosition::GK, DF = FieldPosition::DF, MF = FieldPosition::MF, FW = FieldPosition::FW;
    switch (role.conditionType) {
      // Given without a look at the sub condition or at the remaining candidates, so it holds even
      // if this character already has a role.
      case SelectedPlayer: return f_selected;
      // These conditions depend on the course of a match, which a list of characters cannot tell,
      // so the first with the right sub condition will do.
      case HasBalls:
      case ClosestToBall:
      case GotGoalPlayer:
      case ClosestToGotGoalPlayer:
      case FieldPlayer: return first([](const CharacterEntity&) { return true; });
      // No distances are known here; it is enough not to be the selected one.
      case ClosestToPlayer: return first([this](const CharacterEntity& candidate) { return &candidate != f_selected.get(); });
      case KeeperPlayer: return byPositions({GK});
      case ForwardPlayer:
      case ShootedPlayer: return byPositions({FW});
      case MidfielderPlayer: return byPositions({MF});
      case DefenderPlayer: return byPositions({DF});
      case DribbledPlayer: return byPositions({FW, MF, DF});
      case BlockedPlayer: return byPositions({DF, MF, FW});
      case AttributeWindPlayer: return byAttribute(Attribute::Wind);
      case AttributeForestPlayer: return byAttribute(Attribute::Forest);
      case AttributeFirePlayer: return byAttribute(Attribute::Fire);
      case AttributeMountainPlayer: return byAttribute(Attribute::Mountain);
      case AttributeNaughtPlayer: return byAttribute(Attribute::Naught);
      case BenchPlayer:
        // Asks for the placement itself, as PositionOf would fall back on the character's own
        // position and hide that it has not been placed.
        return first([](const CharacterEntity& candidate) { return candidate.placementFieldPosition() == FieldPosition::None; });
      case CaptainPlayer: return first([](const CharacterEntity& candidate) { return candidate.status().IsCaptainCorrected(); });
      case Partner:
        return first([this](const CharacterEntity& candidate) {
          return &candidate != f_selected.get() && SpecialMove::IsCharacterSatisfyPartnerCondition(&candidate, f_partnerInfo);
        });
      default: return ChooseByRole(role);
    }
  }

  /// Conditions that look at another role stand in rows of eight.
  Owned ChooseByRole(const ClipActorInfo& role) const {
    // The distance from the first condition of a row of enum values is the number of the role
    // meant: two places after ActorNo1Player stands for role 2. Null if the condition belongs to
    // another row or that role has nobody yet.
    const auto inRole = [&](ActorConditionType firstOfRow) -> Owned {
      const int32_t row = +role.conditionType - +firstOfRow;
      const auto found = row >= 0 && row < SpecialMoveClipInfo::ACTOR_NUM ? f_cast.find(row) : f_cast.end();
      return found != f_cast.end() ? found->second : nullptr;
    };
    // The candidate's size comes first in the comparison: against a size of 2, greater_equal lets
    // 2 and 3 pass, and less_equal lets 1 and 2 pass.
    const auto bySize = [&](const CharacterEntity& other, auto compare) {
      return First(role.subConditionType,
                   [&](const CharacterEntity& candidate) { return compare(SizeOf(candidate), SizeOf(other)); });
    };
    // Gives the very character of the other role, who then acts in both.
    if (const Owned same = inRole(ActorConditionType::ActorNo1Player)) return same;
    if (const Owned other = inRole(ActorConditionType::PlayerBodySizeMoreThanActorNo1))
      return bySize(*other, std::greater_equal());
    if (const Owned other = inRole(ActorConditionType::PlayerBodySizeSameActorNo1)) return bySize(*other, std::equal_to());
    if (const Owned other = inRole(ActorConditionType::PlayerBodySizeSmallerThanActorNo1))
      return bySize(*other, std::less_equal());
    return nullptr;
  }

  OwnedCharacters f_candidates;
  const Owned f_selected;
  const SpecialMovePartnerConditionInfo* const f_partnerInfo;
  std::map<int32_t, Owned> f_cast;
};

}  // namespace

std::map<int32_t, Owned> CastOwnedCharacters(const BaseClipDirector::ActorInfos& roles, OwnedCharacters candidates,
                                             const SpecialMovePartnerConditionInfo* partnerInfo, Define::ActorType actorType) {
  return CastOfOwned(std::move(candidates), partnerInfo).Fill(roles, actorType);
}

}  // namespace Orvane
