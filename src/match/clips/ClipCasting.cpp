/*
 * Decides which figure plays which role of a clip. GetCharacterListThatMatchedCondition settles
 * the side and gives the roles to CastOfClip, which goes over them in four passes, from the exact
 * wish down to any field player. For each role a ClipCasting tests the remaining candidates and
 * takes the first, the closest or a drawn one. Chosen figures leave the candidates, so the order
 * of the roles affects both the cast and the draws from the match's random numbers. Roles bound to
 * a place need ReflectPositionDictionary to have stored the places before.
 */
#include "match/clips/ClipCasting.h"

#include "framework/DrawOrder.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"
#include "masterdata/Positions.h"
#include "masterdata/Teams.h"
#include "match/clips/BaseClipDirector.h"
#include "match/core/Reaches.h"
#include "match/core/Turns.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"

#include <algorithm>
#include <limits>

namespace Orvane {

using Define::ActorConditionType;
using Define::ActorSubConditionType;
using Define::ActorType;
using Define::Attribute;
using Define::FieldPosition;
using engine::Vector3;

namespace {

// Outside a match there are no distances to measure, so many choices below fall back on list order
// or field positions.
bool InMatch() { return Playing().game != nullptr; }
CharacterNo NoOf(const CharacterFigure& figure) { return ToNo(figure.GetCharacter()); }
// A figure without info counts as Small, so that sizes can be compared in any case.
Define::CharacterSizeType SizeOf(const CharacterFigure& figure) {
  const CharacterFigureInfo* info = figure.GetCharacterFigureInfo();
  return info != nullptr ? info->sizeType : Define::CharacterSizeType::Small;
}
CharacterFigure* FigureOf(const Character* character) { return character != nullptr ? character->GetFigure() : nullptr; }

/// Places of a tactic by the number of its actor.
struct PositionDictionary {
  // Reached through GameState and not through a director, so that the static
  // ReflectPositionDictionary can fill it and a later cast can read it.
  static std::map<int32_t, Vector3>& Get() { return GameState<PositionDictionary>().positions; }
  std::map<int32_t, Vector3> positions;
};

}  // namespace

// Who fits

bool ClipCasting::IsOneOf(ActorConditionType type, ActorConditionType first, int32_t& row) {
  // Relies on the conditions for the rows following each other without gaps: a type two above
  // first gives row 2. The row is written even if the answer is false, so it may be used only
  // after true.
  row = +type - +first;
  return row >= 0 && row < SpecialMoveClipInfo::ACTOR_NUM;
}

bool ClipCasting::Fits(const CharacterFigure& figure) const {
  return figure.GetTeam() == f_team && IsMatchSubConditionType(figure) && IsMatchParamConditionType(figure);
}

bool ClipCasting::IsMatchSubConditionType(const CharacterFigure& figure) const {
  const ActorSubConditionType type = f_role.subConditionType;
  if (type == ActorSubConditionType::None) return true;
  if (type == ActorSubConditionType::RemoveKeeper) return figure.GetFieldPosition() != FieldPosition::GK;
  // The attribute conditions have to stand in the order of Attribute, starting at its number 0:
  // the condition one above AttributeWindPlayer asks for attribute 1.
  return +figure.GetAttribute() == +type - +ActorSubConditionType::AttributeWindPlayer;
}

bool ClipCasting::IsMatchParamConditionType(const CharacterFigure& figure) const {
  // Actors of the other side and roles with a GP of 0 or less pass untested, and so does a figure
  // without a character or entity, which has no GP to read. Otherwise any GP but 0 is enough.
  if (f_role.type == ActorType::Sub || f_role.GP <= 0) return true;
  const Character* character = figure.GetCharacter();
  return character == nullptr || character->GetCharacterEntity() == nullptr || character->state().param.GP() != 0;
}

// In the order of the list

template <class Test>
CharacterFigure* ClipCasting::First(Test test) const {
  // Every candidate is dereferenced, so the list must not hold null; the constructor of CastOfClip
  // removes such entries.
  const auto found = std::ranges::find_if(f_candidates, [&](CharacterFigure* figure) { return Fits(*figure) && test(*figure); });
  return found == f_candidates.end() ? nullptr : found->get();
}

// Only a strictly smaller distance wins, so of the distances 5, 3 and 3 the second figure is
// taken. The greatest float can never win, and callers return it to rule a figure out. If nobody
// is left the answer is null.
template <class Distance>
CharacterFigure* ClipCasting::Closest(Distance distance) const {
  CharacterFigure* closest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (CharacterFigure* figure : f_candidates) {
    if (figure->GetCharacter() == nullptr || !Fits(*figure)) continue;
    const float own = distance(*figure);
    if (own < least) least = own, closest = figure;
  }
  return closest;
}

CharacterFigure* ClipCasting::GetCharacteClosestToBall() const {
  if (!InMatch()) return First([](const CharacterFigure&) { return true; });
  return Closest([](const CharacterFigure& figure) { return Reaches::GetDistance(Match(), NoOf(figure), BALL_NO); });
}
// The target never counts as closest to itself. In a match a missing target, or one without a
// number, gives nobody.
CharacterFigure* ClipCasting::GetCharacteClosestToCharacter(const CharacterFigure* target) const {
  if (!InMatch()) return First([=](const CharacterFigure& figure) { return &figure != target; });
  const CharacterNo no = target != nullptr ? NoOf(*target) : CharacterNo{NO_OBJECT};
  if (no == NO_OBJECT) return nullptr;
  return Closest([=](const CharacterFigure& figure) {
    return &figure == target ? std::numeric_limits<float>::max() : Reaches::GetDistance(Match(), NoOf(figure), no);
  });
}
CharacterFigure* ClipCasting::GetCharacteClosestToPositionInfo(const Vector3& position, GameTeam currentTeam) const {
  if (!InMatch()) return First([](const CharacterFigure&) { return true; });
  return Closest([&](const CharacterFigure& figure) {
    // On the side of currentTeam those who are unable to act are ruled out; on the other side they
    // may still be chosen. Closest has already passed over figures without a character.
    if (f_team == currentTeam && figure.GetCharacter()->IsUnableActionState()) return std::numeric_limits<float>::max();
    return Reaches::GetDistance(Match(), NoOf(figure), position);
  });
}
CharacterFigure* ClipCasting::GetChatacterByBenchPlayer() const {
  // FieldPosition::None marks the bench, which GetChatacterByFieldPlayer leaves out.
  return First([](const CharacterFigure& figure) { return figure.GetFieldPosition() == FieldPosition::None; });
}
CharacterFigure* ClipCasting::GetChatacterByCaptain() const {
  return First([](const CharacterFigure& figure) { return figure.IsCaptain(); });
}

// These choose by chance. So many candidates, so many draws, whoever fits.

template <class Test>
CharacterFigure* ClipCasting::Draw(Test test) const {
  // The whole list is put in order before anyone is tested: with the order 2, 0, 1 and an unfit
  // candidate 2, candidate 0 is taken. Tests belong inside, because removing the unfit beforehand
  // would change the number of draws and so shift later random choices.
  const std::vector<size_t> order = DrawOrder(Match().random, f_candidates.size());
  const auto found = std::ranges::find_if(order, [&](size_t i) { return test(*f_candidates[i]); });
  return found == order.end() ? nullptr : f_candidates[*found].get();
}

CharacterFigure* ClipCasting::GetChatacterByFieldPosition(FieldPosition fieldPosition) const {
  // In a match the keeper comes from the game: nothing is drawn, and he is found even if an
  // earlier role has taken him out of the candidates. His team needs no test, as the game is asked
  // for that of f_team.
  if (fieldPosition == FieldPosition::GK && InMatch()) {
    CharacterFigure* keeper = FigureOf(Playing().game->GetGoalKeeper(f_team));
    return keeper != nullptr && IsMatchSubConditionType(*keeper) && IsMatchParamConditionType(*keeper) ? keeper : nullptr;
  }
  return Draw([=, this](const CharacterFigure& figure) { return Fits(figure) && figure.GetFieldPosition() == fieldPosition; });
}
CharacterFigure* ClipCasting::GetChatacterByAttribute(Attribute attribute) const {
  return Draw([=, this](const CharacterFigure& figure) {
    const Character* character = figure.GetCharacter();
    // In a match the attribute in the character's state decides, while the subcondition inside
    // Fits still reads that of the figure.
    const Attribute own = !InMatch()             ? figure.GetAttribute()
                          : character != nullptr ? character->state().attribute
                                                 : Attribute::None;
    return Fits(figure) && own == attribute;
  });
}
// Without the check of the subcondition, team, a place on the field and GP still have to fit.
CharacterFigure* ClipCasting::GetChatacterByFieldPlayer(bool subConditionCheck) const {
  return Draw([=, this](const CharacterFigure& figure) {
    return figure.GetTeam() == f_team && figure.GetFieldPosition() != FieldPosition::None && IsMatchParamConditionType(figure) &&
           (!subConditionCheck || IsMatchSubConditionType(figure));
  });
}
// An equal size fits as well, here and in GetChatacterBySizeSmaller.
CharacterFigure* ClipCasting::GetChatacterBySizeMore(const CharacterFigure& other) const {
  return Draw([&](const CharacterFigure& figure) { return Fits(figure) && SizeOf(figure) >= SizeOf(other); });
}
CharacterFigure* ClipCasting::GetChatacterBySizeSame(const CharacterFigure& other) const {
  return Draw([&](const CharacterFigure& figure) { return Fits(figure) && SizeOf(figure) == SizeOf(other); });
}
CharacterFigure* ClipCasting::GetChatacterBySizeSmaller(const CharacterFigure& other) const {
  return Draw([&](const CharacterFigure& figure) { return Fits(figure) && SizeOf(figure) <= SizeOf(other); });
}

// The whole cast

namespace {

/// For one kind of actors. Roles that name a character in the match take it even if it acts already, or is on the other side.
class CastOfClip {
 public:
  using Figures = ClipCasting::Figures;

  CastOfClip(const Figures& figures, CharacterFigure* selected, GameTeam activateTeam,
             const SpecialMovePartnerConditionInfo* partnerInfo, GameTeam team)
      : f_candidates(figures), f_selected(selected), f_activateTeam(activateTeam), f_partnerInfo(partnerInfo), f_team(team) {
    // The list is the object's own copy, so neither this nor the removals in Fill touch the
    // caller's figures.
    std::erase_if(f_candidates, [](const engine::Ref<CharacterFigure>& figure) { return figure == nullptr; });
  }

  // Good for one call per object, since the cast is moved out at the end. Keys count the roles of
  // both kinds: with Main, Sub, Main and actorType Main the rows are 0 and 2.
  BaseClipDirector::Cast Fill(const BaseClipDirector::ActorInfos& roles, ActorType actorType) {
    // A pass goes over all open rows before the next, looser one begins. Otherwise a row that
    // settles for any field player could take the figure that a later row asks for by its
    // condition.
    const auto pass = [&](auto choose) {
      for (size_t i = 0; i < roles.size(); ++i) {
        const auto row = static_cast<int32_t>(i);
        if (roles[i]->type != actorType || f_cast.contains(row)) continue;
        CharacterFigure* chosen = choose(*roles[i], row);
        if (chosen == nullptr) continue;
        f_cast[row] = chosen;
        // Later rows and passes cannot draw this figure again, and their draws become fewer by
        // one. Nothing happens if the figure was not among the candidates.
        std::erase_if(f_candidates, [=](const engine::Ref<CharacterFigure>& figure) { return figure.get() == chosen; });
      }
    };
    pass([this](const ClipActorInfo& role, int32_t row) { return Choose(role, row); });
    pass([this](const ClipActorInfo& role, int32_t) { return Casting(role).GetChatacterByFieldPlayer(); });
    // Takes the role by value because it changes the subcondition: whatever was asked for, anyone
    // but a keeper will now do.
    pass([this](ClipActorInfo role, int32_t) {
      role.subConditionType = ActorSubConditionType::RemoveKeeper;
      return Casting(role).GetChatacterByFieldPlayer();
    });
    // The last resort, where even a keeper may fill the row if team and GP fit.
    pass([this](const ClipActorInfo& role, int32_t) { return Casting(role).GetChatacterByFieldPlayer(false); });
    return std::move(f_cast);
  }

 private:
  ClipCasting Casting(const ClipActorInfo& role) const { return {f_candidates, f_team, role}; }

  // Answers whom the condition of the role asks for. Null is no failure; it leaves the row to the
  // later passes of Fill.
  CharacterFigure* Choose(const ClipActorInfo& role, int32_t row) const {
    const ClipCasting casting = Casting(role);
    const TurnState& turn = Match().turn;
    // Tries the positions in the order given. With FW, MF, DF and no forward who fits, a
    // midfielder comes from a second draw, so the number of draws depends on who is found.
    const auto byPositions = [&](std::initializer_list<FieldPosition> positions) -> CharacterFigure* {
      for (const FieldPosition position : positions)
        if (CharacterFigure* figure = casting.GetChatacterByFieldPosition(position)) return figure;
      return nullptr;
    };
    // In a match a number that names nobody gives null, and the positions are not tried; they
    // serve only outside a match.
    const auto inMatch = [&](CharacterNo no, std::initializer_list<FieldPosition> otherwise) {
      if (const Character* character = ToCharacter(no)) return FigureOf(character);
      return InMatch() ? nullptr : byPositions(otherwise);
    };
    using enum ActorConditionType;
    constexpr FieldPosition GK = FieldPosition::GK, DF = FieldPosition::DF, MF = FieldPosition::MF, FW = FieldPosition::FW;
    switch (role.conditionType) {
      case SelectedPlayer: return f_selected;
      // Only the closest one is tested for range. If even that one is too far from the ball,
      // nobody has it.
      case HasBalls: {
        CharacterFigure* closest = casting.GetCharacteClosestToBall();
        return closest != nullptr && closest->GetCharacter() != nullptr && Reaches::IsInRangeOfBallKeep(Match(), NoOf(*closest))
                   ? closest
                   : nullptr;
      }
      case ClosestToBall: return casting.GetCharacteClosestToBall();
      case ClosestToPlayer: return casting.GetCharacteClosestToCharacter(f_selected);
      case KeeperPlayer: return byPositions({GK});
      case ForwardPlayer: return byPositions({FW});
      case MidfielderPlayer: return byPositions({MF});
      case DefenderPlayer: return byPositions({DF});
      case GotGoalPlayer:
      case ClosestToGotGoalPlayer: {
        CharacterFigure* scorer = FigureOf(BaseClipDirector::GetLastShootedCharacter());
        // Without a scorer a match leaves the row open, while outside one the first candidate who
        // fits is taken.
        if (scorer == nullptr) return InMatch() ? nullptr : casting.GetCharacteClosestToBall();
        return role.conditionType == GotGoalPlayer ? scorer : casting.GetCharacteClosestToCharacter(scorer);
      }
      case DribbledPlayer: return inMatch(turn.dribbled, {FW, MF, DF});
      case BlockedPlayer: return inMatch(turn.blocked, {DF, MF, FW});
      case ShootedPlayer: return inMatch(turn.shooted, {FW});
      case AttributeWindPlayer: return casting.GetChatacterByAttribute(Attribute::Wind);
      case AttributeForestPlayer: return casting.GetChatacterByAttribute(Attribute::Forest);
      case AttributeFirePlayer: return casting.GetChatacterByAttribute(Attribute::Fire);
      case AttributeMountainPlayer: return casting.GetChatacterByAttribute(Attribute::Mountain);
      case AttributeNaughtPlayer: return casting.GetChatacterByAttribute(Attribute::Naught);
      case FieldPlayer: return casting.GetChatacterByFieldPlayer();
      case BenchPlayer: return casting.GetChatacterByBenchPlayer();
      case CaptainPlayer: return casting.GetChatacterByCaptain();
      case ClosestToPositionInfoPlayer: {
        const auto& positions = PositionDictionary::Get();
        // The row of the role is the key, so it has to equal the ID of the place in the tactic.
        const auto position = positions.find(row);
        return position == positions.end() ? nullptr : casting.GetCharacteClosestToPositionInfo(position->second, f_activateTeam);
      }
      case Partner: return FindPartner();
      default: break;
    }
    // The remaining conditions come in runs, one condition for each row: ActorNo1Player points to
    // row 0, the next one to row 1. Only rows of the same kind that are already cast can be found,
    // so a role has to stand after the one it refers to.
    int32_t other = 0;
    if (ClipCasting::IsOneOf(role.conditionType, ActorNo1Player, other)) return InRole(other);
    if (ClipCasting::IsOneOf(role.conditionType, PlayerBodySizeMoreThanActorNo1, other))
      return InRole(other) ? casting.GetChatacterBySizeMore(*InRole(other)) : nullptr;
    if (ClipCasting::IsOneOf(role.conditionType, PlayerBodySizeSameActorNo1, other))
      return InRole(other) ? casting.GetChatacterBySizeSame(*InRole(other)) : nullptr;
    if (ClipCasting::IsOneOf(role.conditionType, PlayerBodySizeSmallerThanActorNo1, other))
      return InRole(other) ? casting.GetChatacterBySizeSmaller(*InRole(other)) : nullptr;
    return nullptr;
  }

  CharacterFigure* InRole(int32_t row) const {
    const auto found = f_cast.find(row);
    return found == f_cast.end() ? nullptr : found->second;
  }

  // Looks for a partner of the selected figure among those not yet cast. Outside a match the first
  // whose entity meets the condition is taken; in a match the characters of f_activateTeam are
  // collected and SpecialMove chooses.
  CharacterFigure* FindPartner() const {
    if (f_selected == nullptr) return nullptr;
    if (!InMatch()) {
      const auto found = std::ranges::find_if(f_candidates, [this](const CharacterFigure* figure) {
        return figure != f_selected && figure->GetTeam() == f_team &&
               SpecialMove::IsCharacterSatisfyPartnerCondition(figure->GetCharacterEntity().get(), f_partnerInfo);
      });
      return found == f_candidates.end() ? nullptr : found->get();
    }
    std::vector<Character*> characters;
    for (const CharacterFigure* figure : f_candidates) {
      Character* character = figure->GetCharacter();
      if (character != nullptr && character->GetTeam() == f_activateTeam) characters.push_back(character);
    }
    return FigureOf(
        SpecialMove::FindCharacterSatisfyPartnerCondition(f_selected->GetCharacter(), characters, f_partnerInfo, f_team));
  }

  Figures f_candidates;
  CharacterFigure* const f_selected;
  const GameTeam f_activateTeam;
  const SpecialMovePartnerConditionInfo* const f_partnerInfo;
  const GameTeam f_team;
  BaseClipDirector::Cast f_cast;
};

}  // namespace

BaseClipDirector::Cast BaseClipDirector::GetCharacterListThatMatchedCondition(
    const ActorInfos& clipActorInfos, const Figures& characterFigures, CharacterFigure* selectedCharacterFigure,
    GameTeam activateTeam, const SpecialMovePartnerConditionInfo* specialMovePartnerConditionInfo, ActorType actorType) {
  // Main actors come from the side that plays the clip, all others from its opponent.
  const GameTeam team = actorType == ActorType::Main ? activateTeam : Turns::Opponent(activateTeam);
  return CastOfClip(characterFigures, selectedCharacterFigure, activateTeam, specialMovePartnerConditionInfo, team)
      .Fill(clipActorInfos, actorType);
}

Character* BaseClipDirector::GetLastShootedCharacter() {
  const TurnState& turn = Match().turn;
  // turn.played counts only if turn.shooted names nobody.
  return ToCharacter(turn.shooted != NO_OBJECT ? turn.shooted : turn.played);
}

void BaseClipDirector::ReflectPositionDictionary(const TacticsInfo& tacticsInfo,
                                                 const std::vector<TacticsCharacterPositionInfo>& positions,
                                                 Define::Direction direction) {
  std::map<int32_t, Vector3>& dictionary = PositionDictionary::Get();
  // Places of an earlier tactic have to go first, since try_emplace below would not overwrite
  // them.
  dictionary.clear();
  // Playing from top to bottom turns x and z round and keeps the height: 3, 0, 5 becomes -3, 0,
  // -5.
  const float side = direction == Define::Direction::TopToBottom ? -1 : 1;
  for (const TacticsCharacterPositionInfo& info : positions) {
    // With three playing actors only the IDs 0 to 2 are kept. If an ID comes twice, its first
    // place stays.
    if (info.ID < 0 || info.ID >= tacticsInfo.numOfPlayingActors) continue;
    dictionary.try_emplace(info.ID, side * static_cast<float>(info.positionX), static_cast<float>(info.positionY),
                           side * static_cast<float>(info.positionZ));
  }
}

void BaseClipDirector::ClearPositionDictionary() { PositionDictionary::Get().clear(); }

}  // namespace Orvane
