/*
 * Fills the two cut scene records from sheet rows. Read takes the marked columns, then a fixed
 * number of actors is appended from the rule columns, the same list that CountActors later
 * searches by type.
 */
#include "masterdata/Clips.h"

namespace Orvane {

int32_t BaseClipInfo::CountActors(Define::ActorType type) const {
  return static_cast<int32_t>(std::ranges::count(clipActorInfoList, type, &ClipActorInfo::type));
}

namespace {
// Each row yields this many entries whatever their types are, so the list's length does not tell
// how many main or sub actors there are.
constexpr int32_t GOAL_ACTORS = 5;
constexpr int32_t LINEUP_ACTORS = 7;

/// Its last digits number its files.
int32_t GetFileID(int32_t clipID) { return clipID % 1000; }

template <class Actor>
Actor* AddActor(const Rows& row, int32_t n, std::vector<ClipActorInfo*>& list) {
  auto* actor = MakeRecord<Actor>();
  actor->type = static_cast<Define::ActorType>(row.Integer("ACTOR_TYPE", n));
  actor->conditionType = static_cast<Define::ActorConditionType>(row.Integer("ACTOR_CONDITION_TYPE", n));
  list.push_back(actor);
  return actor;
}
}  // namespace

void GoalClipInfo::SetData(Rows& row) {
  row.Read(this);
  // Clip 12034, for example, gets file 34.
  fileID = GetFileID(ID);
  for (int32_t n = 0; n < GOAL_ACTORS; ++n) AddActor<ClipActorInfo>(row, n, clipActorInfoList);
}

void LineupClipInfo::SetData(Rows& row) {
  row.Read(this);
  fileID = GetFileID(ID);
  for (int32_t n = 0; n < LINEUP_ACTORS; ++n) {
    auto* actor = AddActor<LineupClipActorInfo>(row, n, clipActorInfoList);
    actor->animationType = row.Integer("ACTOR_ANIMATION_TYPE", n);
    actor->animationNo = row.Integer("ACTOR_ANIMATION_NO", n);
  }
}

}  // namespace Orvane
