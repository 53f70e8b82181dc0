#pragma once

#include "framework/Define.h"
#include "player/Entity.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

namespace Orvane {

class BoardEntity;
class CharacterEntity;

// A team as other players meet it: who leads it, its six members, and the boards that raise their power. The three parts
// share a key. 9000 is the player's own published team, 1000 the opponent of the match that runs.

class MultiBattleEntity final : public TrackedEntity<MultiBattleEntity> {
 public:
  explicit MultiBattleEntity(int32_t ID);
  TRACKED_FIELDS(ID, groupValue, playerIDSearchVersion, playerName, stickerID, totalFans, numTrophies, teamName, formationID,
                 tacticsID, captainID, coachID, managerID, fieldPositionIndexs, coachLimitBreakExp, managerLimitBreakExp)

  TrackedInt ID;
  /// The text by which other players find the team.
  TrackedString groupValue{this};
  TrackedInt playerIDSearchVersion{this};
  TrackedString playerName{this};
  TrackedInt stickerID{this, {.start = -1}};
  TrackedInt totalFans{this}, numTrophies{this};
  TrackedString teamName{this};
  TrackedInt formationID{this, {.start = -1}}, tacticsID{this, {.start = -1}}, captainID{this, {.start = -1}},
      coachID{this, {.start = -1}}, managerID{this, {.start = -1}};
  TrackedIntArray<Define::TEAM_MEMBER_NUM_MAIN> fieldPositionIndexs{this};
  TrackedInt coachLimitBreakExp{this}, managerLimitBreakExp{this};
};

/// Whoever replaces a member or a board raises the counter, so that the whole record is saved.
class MultiBattleCharacterEntity final : public TrackedEntity<MultiBattleCharacterEntity> {
 public:
  explicit MultiBattleCharacterEntity(int32_t primaryKey) : primaryKey(this, {.start = primaryKey}) {}
  TRACKED_FIELDS(primaryKey, counter)

  TrackedInt primaryKey;
  TrackedInt counter{this};
  std::array<std::shared_ptr<CharacterEntity>, Define::TEAM_MEMBER_NUM> characterEntities;
};

class MultiBattleBoardEntity final : public TrackedEntity<MultiBattleBoardEntity> {
 public:
  explicit MultiBattleBoardEntity(int32_t primaryKey) : primaryKey(this, {.start = primaryKey}) {}
  TRACKED_FIELDS(primaryKey, counter)

  TrackedInt primaryKey;
  TrackedInt counter{this};
  std::vector<std::shared_ptr<BoardEntity>> boardEntityList;
};

}  // namespace Orvane
