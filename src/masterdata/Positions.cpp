/*
 * Answers questions about loaded layouts: where a figure or the ball stands, who is in a layout
 * and how many are on each side. Whole-number coordinates become floats without any scaling. The
 * templates rely on equal field names, since the record types have no common base for them.
 */
#include "masterdata/Positions.h"

namespace Orvane {

namespace {
engine::Vector3 ToVector(int32_t x, int32_t y, int32_t z) {
  return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
}
template <class T>
engine::Vector3 PositionOf(const T& info) {
  return ToVector(info.positionX, info.positionY, info.positionZ);
}
template <class T>
engine::Vector3 BallOf(const T& info) {
  return ToVector(info.ballPositionX, info.ballPositionY, info.ballPositionZ);
}

/// Null when there is none.
template <class T>
T* FindByID(std::vector<T>& list, int32_t ID) {
  // Searches from the front, so the first of several equal IDs is found. The pointer leads into
  // the vector and is lost when the vector grows.
  const auto info = std::ranges::find(list, ID, &T::ID);
  return info == list.end() ? nullptr : &*info;
}

int32_t CountMembers(const TutorialPositionInfo& info, int32_t owner) {
  return static_cast<int32_t>(
      std::ranges::count(info.characterPositionInfoList, owner, &TutorialCharacterPositionInfo::owner));
}
}  // namespace

// at() throws for a bad index, and a negative one turns into a huge unsigned value and throws too.
// GetFieldPosition answers None instead.
engine::Vector3 FormationPositionInfo::GetPosition(int32_t index) const { return positions.at(index).GetPosition(); }
Define::FieldPosition FormationPositionInfo::GetFieldPosition(int32_t index) const {
  return index < 0 || index >= std::ssize(positions) ? Define::FieldPosition::None : positions[index].fieldPosition;
}

GimmickPositionInfo* StageGimmickPositionInfo::GetGimmickPositionInfo(int32_t gimmickID) {
  return FindByID(gimmickPositionInfoList, gimmickID);
}

engine::Vector3 TacticsCharacterPositionInfo::GetPosition() const { return PositionOf(*this); }
engine::Vector3 TacticsPositionInfo::GetPosition(int32_t index) const { return characterList.at(index).GetPosition(); }
engine::Vector3 TacticsPositionInfo::GetBallPosition() const { return BallOf(*this); }

engine::Vector3 TutorialCharacterPositionInfo::GetPosition() const { return PositionOf(*this); }
engine::Vector3 TutorialPositionInfo::GetBallPosition() const { return BallOf(*this); }
TutorialCharacterPositionInfo* TutorialPositionInfo::GetCharacterPositionInfo(int32_t characterID) {
  // Matches the ID exactly: an entry with -1 is not found under the ID of a particular character.
  return FindByID(characterPositionInfoList, characterID);
}
// Owner is read as 0 or 1 only, so for layouts from files this and the enemy count add up to the
// whole list.
int32_t TutorialPositionInfo::GetNumMyTeamMember() const { return CountMembers(*this, 0); }
int32_t TutorialPositionInfo::GetNumEnemyTeamMember() const { return CountMembers(*this, 1); }

}  // namespace Orvane
