#pragma once

#include "match/core/MatchState.h"

namespace Orvane {

/// Which skills act on a character in the match, and whose they are.
struct ActiveSkillList {
  struct Entry {
    CharacterNo skillCharacter = NO_OBJECT;
    const SkillInfo* skillInfo = nullptr;
  };

  const Entry* begin() const { return entries.data(); }
  const Entry* end() const { return entries.data() + count; }
  void Add(CharacterNo skillCharacter, const SkillInfo* skillInfo) { entries[count++] = {skillCharacter, skillInfo}; }

  /// Its own, and those of the whole side.
  std::array<Entry, (SIDE_CHARACTER_NUM + 1) * ContestTraits::SKILL_MAX> entries;
  size_t count = 0;
};

namespace Skills {

/// Its effects hold at every moment, so they are part of the character's worth. The rest acts in play.
bool IsAlwaysEnabled(const SkillInfo& skillInfo);
bool Has(const CharacterState& character, int32_t skillID);
/// Its own for itself or against the opponent, then those of its side for the team.
void Search(const MatchState& state, CharacterNo no, ActiveSkillList& list);

}  // namespace Skills

}  // namespace Orvane
