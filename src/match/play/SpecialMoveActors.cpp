// Who of the match takes the roles of a special move's clip.
#include "masterdata/SpecialMoves.h"
#include "match/clips/ClipCasting.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "match/play/SpecialMove.h"

#include <algorithm>

namespace Orvane {

using Define::ActorConditionType;
using Define::Attribute;
using Define::FieldPosition;

namespace {

using Figures = ClipCasting::Figures;

/// Unlike in the clip itself, nobody takes a role who is no candidate: the user would be a partner of its own.
class Casting {
 public:
  // The arguments are kept by reference, so an instance must not outlive them. It is built for one
  // role and asked once, because the candidates and the cast change between roles.
  Casting(const Figures& candidates, GameTeam team, const ClipActorInfo& role, const std::vector<Character*>& cast,
          Character* user, const SpecialMovePartnerConditionInfo* partnerInfo)
      : f_candidates(candidates), f_team(team), f_role(role), f_cast(cast), f_user(user), f_partnerInfo(partnerInfo),
        f_casting(candidates, team, role) {}

  // Maps the role's condition to one figure. Null means that the role stays unfilled, and the
  // caller then skips it. The closest-to-player and partner conditions need a user.
  CharacterFigure* Choose() const {
    const TurnState& turn = Match().turn;
    // Before a shot is recorded, the last player on the ball stands in for the scorer.
    // ShootedPlayer below has no such fallback and looks at turn.shooted alone.
    const Character* shooter = ToCharacter(turn.shooted != NO_OBJECT ? turn.shooted : turn.played);
    using enum ActorConditionType;
    switch (f_role.conditionType) {
      case SelectedPlayer: return IfCandidate(f_user);
      case HasBalls: {
        // Only the closest figure is tested for ball range. When it is too far away the role stays
        // empty, and the next closest is not tried.
        CharacterFigure* closest = f_casting.GetCharacteClosestToBall();
        return closest != nullptr && Reaches::IsInRangeOfBallKeep(Match(), ToNo(closest->GetCharacter())) ? closest : nullptr;
      }
      case ClosestToBall: return f_casting.GetCharacteClosestToBall();
      case ClosestToPlayer: return f_casting.GetCharacteClosestToCharacter(f_user->GetFigure());
      case KeeperPlayer: return ByPosition(FieldPosition::GK);
      case ForwardPlayer: return ByPosition(FieldPosition::FW);
      case MidfielderPlayer: return ByPosition(FieldPosition::MF);
      case DefenderPlayer: return ByPosition(FieldPosition::DF);
      case GotGoalPlayer: return IfCandidate(shooter);
      case ClosestToGotGoalPlayer:
        return shooter == nullptr ? nullptr : f_casting.GetCharacteClosestToCharacter(shooter->GetFigure());
      case DribbledPlayer: return IfCandidate(ToCharacter(turn.dribbled));
      case BlockedPlayer: return IfCandidate(ToCharacter(turn.blocked));
      case ShootedPlayer: return IfCandidate(ToCharacter(turn.shooted));
      case AttributeWindPlayer: return ByAttribute(Attribute::Wind);
      case AttributeForestPlayer: return ByAttribute(Attribute::Forest);
      case AttributeFirePlayer: return ByAttribute(Attribute::Fire);
      case AttributeMountainPlayer: return ByAttribute(Attribute::Mountain);
      case AttributeNaughtPlayer: return ByAttribute(Attribute::Naught);
      case FieldPlayer: return f_casting.GetChatacterByFieldPlayer();
      case BenchPlayer: return f_casting.GetChatacterByBenchPlayer();
      case CaptainPlayer: return f_casting.GetChatacterByCaptain();
      case Partner: return FindPartner();
      // The remaining conditions refer to somebody already cast, by a number contained in the
      // condition itself.
      default: return ChooseByOtherRole();
    }
  }

 private:
  bool IsCandidate(const CharacterFigure* figure) const {
    // Compares figure pointers. Null is no candidate, since the list is filled only with existing
    // figures, so callers may pass a failed lookup straight in.
    return std::ranges::find(f_candidates, figure, &engine::Ref<CharacterFigure>::get) != f_candidates.end();
  }
  CharacterFigure* IfCandidate(const Character* character) const {
    CharacterFigure* figure = character == nullptr ? nullptr : character->GetFigure();
    // A person named by the turn must still be free for casting and fit the role. There is no
    // substitute here, unlike in the choices by position or attribute.
    return figure != nullptr && IsCandidate(figure) && f_casting.Fits(*figure) ? figure : nullptr;
  }
  CharacterFigure* OrClosestToBall(CharacterFigure* chosen) const {
    return chosen != nullptr ? chosen : f_casting.GetCharacteClosestToBall();
  }
  CharacterFigure* ByPosition(FieldPosition fieldPosition) const {
    CharacterFigure* chosen = f_casting.GetChatacterByFieldPosition(fieldPosition);
    // The lookup by position may yield somebody outside the candidates, or nobody. Both cases fall
    // back to the figure closest to the ball.
    return OrClosestToBall(IsCandidate(chosen) ? chosen : nullptr);
  }
  CharacterFigure* ByAttribute(Attribute attribute) const {
    return OrClosestToBall(f_casting.GetChatacterByAttribute(attribute));
  }

  CharacterFigure* ChooseByOtherRole() const {
    int32_t role = 0;
    // Each test also hands back, through role, the number within the matching group of conditions.
    // Therefore other() may be used only after a test has matched.
    const auto isOneOf = [&](ActorConditionType first) { return ClipCasting::IsOneOf(f_role.conditionType, first, role); };
    const auto other = [&] {
      // The number indexes the people cast so far. With one person cast, 0 finds that person and 1
      // gives null. A negative number turns into a huge index and gives null too.
      return static_cast<size_t>(role) < f_cast.size() ? f_cast[static_cast<size_t>(role)]->GetFigure() : nullptr;
    };
    using enum ActorConditionType;
    // The same person takes a further role here, so the returned cast can contain a character
    // twice. There is no candidate check, because that person left the candidates when first cast.
    // Only the team has to match.
    if (isOneOf(ActorNo1Player)) return other() != nullptr && other()->GetTeam() == f_team ? other() : nullptr;
    // Once "more" has matched, the "same" test is skipped, so that role keeps the number that
    // belongs to the match.
    const bool more = isOneOf(PlayerBodySizeMoreThanActorNo1), same = !more && isOneOf(PlayerBodySizeSameActorNo1);
    if (!more && !same && !isOneOf(PlayerBodySizeSmallerThanActorNo1)) return nullptr;
    // Without a person to compare sizes with, the role still gets filled, by whoever is closest to
    // the ball.
    if (other() == nullptr) return f_casting.GetCharacteClosestToBall();
    return more   ? f_casting.GetChatacterBySizeMore(*other())
           : same ? f_casting.GetChatacterBySizeSame(*other())
                  : f_casting.GetChatacterBySizeSmaller(*other());
  }

  // The partner search works on characters, so the figures are translated there and back. The
  // order of the candidates is kept.
  CharacterFigure* FindPartner() const {
    std::vector<Character*> characters;
    for (const CharacterFigure* figure : f_candidates) characters.push_back(figure->GetCharacter());
    const Character* partner = SpecialMove::FindCharacterSatisfyPartnerCondition(f_user, characters, f_partnerInfo, f_team);
    return partner == nullptr ? nullptr : partner->GetFigure();
  }

  const Figures& f_candidates;
  const GameTeam f_team;
  const ClipActorInfo& f_role;
  // Refers to the caller's growing list, so it shows the roles filled before this one.
  const std::vector<Character*>& f_cast;
  Character* const f_user;
  const SpecialMovePartnerConditionInfo* const f_partnerInfo;
  const ClipCasting f_casting;
};

}  // namespace

// Fills the clip's roles in their listed order and returns the people found. The list is empty
// when the move has no info or no clip for the user's series. ActorType::None asks for the roles
// of both sides.
std::vector<Character*> SpecialMove::GetCharacterListThatMatchedCondition(Character* user, const Move& specialMove,
                                                                          const std::vector<Character*>& exclusionCharacterList,
                                                                          Define::ActorType actorType) {
  std::vector<Character*> cast;
  const SpecialMoveClipInfo* clip =
      specialMove.info == nullptr ? nullptr : specialMove.info->GetSpecialMoveClipInfo(user->GetCharacterInfo()->mainSeries);
  if (clip == nullptr) return cast;
  Figures candidates;
  for (CharacterNo no = 0; no < CHARACTER_NUM; ++no) {
    const Character* character = ToCharacter(no);
    if (character == nullptr || character->GetFigure() == nullptr || std::ranges::count(exclusionCharacterList, character) != 0)
      continue;
    // A special move already used rules a teammate out, unless the override is enabled. Being
    // unable to act rules a teammate out in either case.
    const bool free =
        !character->IsUnableActionState() && (!character->IsSpecialMoveUsed() || character->state().overrideEnabled);
    // Opponents qualify whatever their state, as they only have to appear in the clip.
    if (character->GetTeam() != user->GetTeam() || free) candidates.emplace_back(character->GetFigure());
  }
  for (const ClipActorInfo* role : clip->clipActorInfoList) {
    if (role->type != actorType && actorType != Define::ActorType::None) continue;
    const GameTeam team = role->type == Define::ActorType::Main ? user->GetTeam() : Turns::Opponent(user->GetTeam());
    CharacterFigure* chosen =
        Casting(candidates, team, *role, cast, user, specialMove.info->specialMovePartnerConditionInfo).Choose();
    // An unfilled role leaves no gap, so positions in the result need not equal positions in the
    // clip's role list.
    if (chosen == nullptr) continue;
    cast.push_back(chosen->GetCharacter());
    // Whoever is cast leaves the candidates, so that later roles choose among the others.
    std::erase_if(candidates, [=](const engine::Ref<CharacterFigure>& figure) { return figure.get() == chosen; });
  }
  return cast;
}

}  // namespace Orvane
