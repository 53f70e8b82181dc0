/*
 * Empties the running match for a new start and turns object numbers into pointers and back.
 * `Begin` leaves the tables of bodies and objects alone, as their entries belong to owners that
 * may live on.
 */
#include "match/play/Match.h"

#include "masterdata/Data.h"
#include "match/play/Character.h"

namespace Orvane {

void RunningMatch::Begin() {
  // The defines come first, because the time limits below are read from them.
  for (int32_t type = 0; type < 1024; ++type) {
    const auto paramType = static_cast<Define::ParamType>(type);
    defines.Set(paramType, Data::GetDefineParam(paramType));
  }
  // Copied out before the assignment wipes the whole state.
  const MatchRules rules = state.rules;
  const PhysicsState physics = state.physics;
  state = MatchState();
  // Bodies come and go with their owners, some of which outlive a match.
  state.physics = physics;
  state.rules = rules;
  state.rules.prohibitions = {};
  state.rules.ohajikiMode = false;
  state.rules.foulEnabled = state.rules.turnChangeEnabled = true;
  // The reset has cleared this pointer too, so it must be set anew.
  state.defines = &defines;
  constexpr int64_t SECOND = 1'000'000;
  for (SideState& side : state.sides) {
    // Master data counts in seconds: 30 becomes 30,000,000.
    side.playClock.timeLimitMicroseconds[PlayTimerMode::PlayTime] = defines[Define::ParamType::PlayTime] * SECOND;
    side.playClock.timeLimitMicroseconds[PlayTimerMode::PullExtraTime] = defines[Define::ParamType::PullExtraTime] * SECOND;
  }
  notes = {};
}

// Negative numbers mean nobody; any other has to be below `OBJECT_NUM`.
FieldObject* ToFieldObject(ObjectNo no) {
  return no < 0 ? nullptr : RunningMatch::GetInstance().objects[static_cast<size_t>(no)];
}

Character* ToCharacter(CharacterNo no) {
  return IsCharacterNo(no) ? static_cast<Character*>(ToFieldObject(no)) : nullptr;
}

ObjectNo ToNo(const FieldObject* fieldObject) { return fieldObject == nullptr ? NO_OBJECT : fieldObject->no(); }

}  // namespace Orvane
