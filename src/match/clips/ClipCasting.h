#pragma once

#include "figures/CharacterFigure.h"
#include "masterdata/Clips.h"

#include <vector>

namespace Orvane {

/// Finds somebody for one role of a clip among the figures of a side. In menus, where nobody stands on a pitch, the first who
/// fits is as good as the closest. The names that only say "by" draw among all candidates, by the match's own chance.
class ClipCasting {
 public:
  using Figures = std::vector<engine::Ref<CharacterFigure>>;

  /// Refers to all of them.
  ClipCasting(const Figures& candidates, GameTeam team, const ClipActorInfo& role)
      : f_candidates(candidates), f_team(team), f_role(role) {}

  CharacterFigure* GetCharacteClosestToBall() const;
  CharacterFigure* GetCharacteClosestToCharacter(const CharacterFigure* target) const;
  /// `currentTeam` plays the clip: those of it who cannot act stay where they are.
  CharacterFigure* GetCharacteClosestToPositionInfo(const engine::Vector3& position, GameTeam currentTeam) const;
  CharacterFigure* GetChatacterByFieldPosition(Define::FieldPosition fieldPosition) const;
  CharacterFigure* GetChatacterByAttribute(Define::Attribute attribute) const;
  CharacterFigure* GetChatacterByFieldPlayer(bool subConditionCheck = true) const;
  CharacterFigure* GetChatacterByBenchPlayer() const;
  CharacterFigure* GetChatacterByCaptain() const;
  CharacterFigure* GetChatacterBySizeMore(const CharacterFigure& other) const;
  CharacterFigure* GetChatacterBySizeSame(const CharacterFigure& other) const;
  CharacterFigure* GetChatacterBySizeSmaller(const CharacterFigure& other) const;

  /// Several conditions stand in a row of eight, one for each role; `row` is that role's.
  static bool IsOneOf(Define::ActorConditionType type, Define::ActorConditionType first, int32_t& row);

  bool Fits(const CharacterFigure& figure) const;
  bool IsMatchSubConditionType(const CharacterFigure& figure) const;
  /// Whom the role costs GP must have some.
  bool IsMatchParamConditionType(const CharacterFigure& figure) const;

 private:
  template <class Test>
  CharacterFigure* First(Test test) const;
  template <class Distance>
  CharacterFigure* Closest(Distance distance) const;
  template <class Test>
  CharacterFigure* Draw(Test test) const;

  const Figures& f_candidates;
  const GameTeam f_team;
  const ClipActorInfo& f_role;
};

}  // namespace Orvane
