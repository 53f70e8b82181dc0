// Who of the match takes the roles of a special move's clip.
#include "framework/DrawOrder.h"
#include "masterdata/Figures.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/SpecialMove.h"

#include <algorithm>
#include <limits>

namespace Orvane {

using Define::ActorConditionType;
using Define::Attribute;
using Define::FieldPosition;

namespace {

/// Several conditions stand in a row of eight, one for each role before.
constexpr int32_t ROLE_NUM = 8;
bool IsOneOf(ActorConditionType type, ActorConditionType first, size_t& role) {
  if (+type < +first || +type >= +first + ROLE_NUM) return false;
  role = static_cast<size_t>(+type - +first);
  return true;
}

Define::CharacterSizeType SizeOf(const Character& character) { return character.GetCharacterInfo()->figureInfo->sizeType; }

bool FitsSubCondition(const Character& character, Define::ActorSubConditionType type) {
  if (type == Define::ActorSubConditionType::None) return true;
  if (type == Define::ActorSubConditionType::RemoveKeeper) return character.GetFieldPosition() != FieldPosition::GK;
  return +character.state().attribute == +type - +Define::ActorSubConditionType::AttributeWindPlayer;
}

/// The candidates for a role.
class Casting {
 public:
  Casting(std::vector<Character*>& candidates, GameTeam team, Define::ActorSubConditionType subCondition)
      : f_candidates(candidates), f_team(team), f_subCondition(subCondition) {}

  bool Fits(const Character* character) const {
    return character != nullptr && character->GetTeam() == f_team && FitsSubCondition(*character, f_subCondition);
  }
  Character* IfCandidate(Character* character) const {
    return Fits(character) && std::ranges::count(f_candidates, character) != 0 ? character : nullptr;
  }
  Character* ClosestTo(ObjectNo target) const {
    Character* closest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (Character* candidate : f_candidates) {
      if (!Fits(candidate) || candidate->no() == target) continue;
      const float distance = Reaches::GetDistance(Match(), candidate->no(), target);
      if (distance < least) least = distance, closest = candidate;
    }
    return closest;
  }
  Character* ClosestToBall() const { return ClosestTo(BALL_NO); }
  Character* Captain() const {
    const auto found = std::ranges::find_if(f_candidates, [this](const Character* character) { return Fits(character) && character->IsCaptain(); });
    return found == f_candidates.end() ? nullptr : *found;
  }
  /// Anybody who will do, by the match's own chance.
  template <class Test>
  Character* Draw(Test test) const {
    const std::vector<size_t> order = DrawOrder(Match().random, f_candidates.size());
    const auto found = std::ranges::find_if(order, [&](size_t i) { return Fits(f_candidates[i]) && test(*f_candidates[i]); });
    return found == order.end() ? nullptr : f_candidates[*found];
  }
  Character* ByPosition(FieldPosition fieldPosition) const {
    if (fieldPosition != FieldPosition::GK) return Draw([=](const Character& character) { return character.GetFieldPosition() == fieldPosition; });
    for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
      Character* character = ToCharacter(no);
      if (Fits(character) && character->GetFieldPosition() == fieldPosition) return character;
    }
    return nullptr;
  }
  Character* ByAttribute(Attribute attribute) const {
    return Draw([=](const Character& character) { return character.state().attribute == attribute; });
  }

 private:
  std::vector<Character*>& f_candidates;
  const GameTeam f_team;
  const Define::ActorSubConditionType f_subCondition;
};

Character* OrClosestToBall(Character* chosen, const Casting& casting) { return chosen != nullptr ? chosen : casting.ClosestToBall(); }

Character* Choose(ActorConditionType type, const Casting& casting, const std::vector<Character*>& cast, Character* user) {
  const TurnState& turn = Match().turn;
  const CharacterNo shooter = turn.shooted != NO_OBJECT ? turn.shooted : turn.played;
  using enum ActorConditionType;
  switch (type) {
    case SelectedPlayer: return casting.IfCandidate(user);
    case HasBalls: {
      Character* closest = casting.ClosestToBall();
      return closest != nullptr && Reaches::IsInRangeOfBallKeep(Match(), closest->no()) ? closest : nullptr;
    }
    case ClosestToBall: return casting.ClosestToBall();
    case ClosestToPlayer: return casting.ClosestTo(user->no());
    case KeeperPlayer: return OrClosestToBall(casting.ByPosition(FieldPosition::GK), casting);
    case ForwardPlayer: return OrClosestToBall(casting.ByPosition(FieldPosition::FW), casting);
    case MidfielderPlayer: return OrClosestToBall(casting.ByPosition(FieldPosition::MF), casting);
    case DefenderPlayer: return OrClosestToBall(casting.ByPosition(FieldPosition::DF), casting);
    case GotGoalPlayer: return casting.IfCandidate(ToCharacter(shooter));
    case ClosestToGotGoalPlayer: return shooter == NO_OBJECT ? nullptr : casting.ClosestTo(shooter);
    case DribbledPlayer: return casting.IfCandidate(ToCharacter(turn.dribbled));
    case BlockedPlayer: return casting.IfCandidate(ToCharacter(turn.blocked));
    case ShootedPlayer: return casting.IfCandidate(ToCharacter(turn.shooted));
    case AttributeWindPlayer: return OrClosestToBall(casting.ByAttribute(Attribute::Wind), casting);
    case AttributeForestPlayer: return OrClosestToBall(casting.ByAttribute(Attribute::Forest), casting);
    case AttributeFirePlayer: return OrClosestToBall(casting.ByAttribute(Attribute::Fire), casting);
    case AttributeMountainPlayer: return OrClosestToBall(casting.ByAttribute(Attribute::Mountain), casting);
    case AttributeNaughtPlayer: return OrClosestToBall(casting.ByAttribute(Attribute::Naught), casting);
    case FieldPlayer: return casting.Draw([](const Character& character) { return character.GetFieldPosition() != FieldPosition::None; });
    case CaptainPlayer: return casting.Captain();
    default: break;
  }
  size_t role = 0;
  if (IsOneOf(type, ActorNo1Player, role)) return role < cast.size() && casting.Fits(cast[role]) ? cast[role] : nullptr;
  const auto bySize = [&](auto compare) {
    if (role >= cast.size()) return casting.ClosestToBall();
    return casting.Draw([&](const Character& character) { return compare(SizeOf(character), SizeOf(*cast[role])); });
  };
  if (IsOneOf(type, PlayerBodySizeMoreThanActorNo1, role)) return bySize(std::greater_equal());
  if (IsOneOf(type, PlayerBodySizeSameActorNo1, role)) return bySize(std::equal_to());
  if (IsOneOf(type, PlayerBodySizeSmallerThanActorNo1, role)) return bySize(std::less_equal());
  return nullptr;
}

}  // namespace

std::vector<Character*> SpecialMove::GetCharacterListThatMatchedCondition(Character* user, const Move& specialMove,
                                                                          const std::vector<Character*>& exclusionCharacterList,
                                                                          Define::ActorType actorType) {
  std::vector<Character*> cast, candidates;
  const SpecialMoveClipInfo* clip =
      specialMove.info == nullptr ? nullptr : specialMove.info->GetSpecialMoveClipInfo(user->GetCharacterInfo()->mainSeries);
  if (clip == nullptr) return cast;
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    Character* character = ToCharacter(no);
    if (character == nullptr || std::ranges::count(exclusionCharacterList, character) != 0) continue;
    const bool free = !character->IsUnableActionState() && (!character->IsSpecialMoveUsed() || character->state().overrideEnabled);
    if (character->GetTeam() != user->GetTeam() || free) candidates.push_back(character);
  }
  for (const ClipActorInfo* row : clip->clipActorInfoList) {
    if (row->type != actorType && actorType != Define::ActorType::None) continue;
    const GameTeam team = row->type == Define::ActorType::Main ? user->GetTeam() : Turns::Opponent(user->GetTeam());
    Character* chosen = row->conditionType == ActorConditionType::Partner
                            ? FindCharacterSatisfyPartnerCondition(user, candidates, specialMove.info->specialMovePartnerConditionInfo, team)
                            : Choose(row->conditionType, Casting(candidates, team, row->subConditionType), cast, user);
    if (chosen == nullptr) continue;
    cast.push_back(chosen);
    std::erase(candidates, chosen);
  }
  return cast;
}

}  // namespace Orvane
