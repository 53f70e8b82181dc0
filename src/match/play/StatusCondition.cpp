/*
 * Applies status conditions to a character of the match and shows what follows from them.
 * Conditions changes the list in the character's state and reports what recovered and what
 * started. Show turns that report into effects, and UpdateStatus then renews what depends on the
 * condition. Setting, turn changes and resets take this same path, while the queries read the
 * state directly, so no second copy can drift apart from it.
 */
#include "match/play/StatusCondition.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/core/Searches.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Character.h"
#include "match/play/CharacterEntry.h"
#include "match/play/Game.h"
#include "match/play/GamePools.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "player/strength/CharacterStatus.h"

#include <algorithm>
#include <utility>

namespace Orvane {

namespace {

using Kind = Define::StatusCondition;

constexpr float BURN_GAUGE_SCALE = 0.6f;

/// `Num` for a stun: the turns that the character rests show it.
CharacterEffectType ToEffect(Kind type) {
  if (type == Kind::Kavir) return CharacterEffectType::Kavir;
  if (type < Kind::Paralysis || type > Kind::Darkness) return CharacterEffectType::Num;
  // The kind's own value is the offset: a kind with the value 2 gives the effect two places after
  // Paralysis. Both enums must therefore keep these entries in the same order.
  return static_cast<CharacterEffectType>(+CharacterEffectType::Paralysis + +type);
}

}  // namespace

void StatusCondition::SetStatusCondition(int32_t ID, int32_t turnCount) {
  Show(Conditions::Set(f_character.state(), Data::GetStatusConditionInfo(ID), turnCount));
}

void StatusCondition::AddTurn() {
  const CharacterParam& param = f_character.state().param;
  // param refers to the live state, so the points are copied before the turn changes them.
  const int32_t GP = param.GP(), TP = param.TP();
  const ConditionChanges changes = Conditions::AddTurn(f_character.state());
  // Reports the loss as a positive number: from 100 to 90 gives 10. The call is made even when
  // nothing was lost.
  if (Game* game = Playing().game) game->OnDamagedGP(f_character, GP - param.GP());
  if (param.GP() != GP || param.TP() != TP) {
    f_character.ShowPoints(GP, TP, GaugeDisplayPosition::CharacterNearBottom, true);
    f_character.GetCharacterGuage()->SetScale(BURN_GAUGE_SCALE);
  }
  Show(changes);
}

void StatusCondition::UpdateFooter() const {
  Hud().OnGPChanged(f_character, false);
  Hud().OnTPChanged(f_character, false);
}

void StatusCondition::Reset() { Show(Conditions::Reset(f_character.state())); }

bool StatusCondition::IsAppliedCondition(Kind type) const { return Rules::FindCondition(f_character.state(), type) != nullptr; }
int32_t StatusCondition::GetAppliedConditionTurn(Kind type) const { return Conditions::GetTurn(f_character.state(), type); }
int32_t StatusCondition::GetAppliedConditionCount() const { return Conditions::GetCount(f_character.state()); }

void StatusCondition::Store(std::array<int32_t, 2>& IDs, std::array<uint8_t, 2>& turnCounts) const {
  const CharacterState& state = f_character.state();
  for (size_t i = 0; i < IDs.size(); ++i) {
    // Conditions fill the list from the front, so places from conditionNum on are empty and their
    // content is not read.
    const bool applied = static_cast<int32_t>(i) < state.conditionNum;
    IDs[i] = applied ? state.conditions[i].ID : -1;
    // A snapshot keeps turns in one byte, so they have to stay between 0 and 255.
    turnCounts[i] = applied ? static_cast<uint8_t>(state.conditions[i].turnCount) : uint8_t{0};
  }
}
void StatusCondition::Restore(const std::array<int32_t, 2>& IDs, const std::array<uint8_t, 2>& turnCounts) {
  // Goes in stored order, which keeps the oldest condition first. An empty place arrives as -1 and
  // takes the same path as an unknown record.
  for (size_t i = 0; i < IDs.size(); ++i) SetStatusCondition(IDs[i], turnCounts[i]);
}

void StatusCondition::Show(const ConditionChanges& changes) {
  for (const Kind type : changes.recovered) {
    // None marks an unused place in the list of recovered kinds.
    if (type == Kind::None) continue;
    // Num means that the kind has no effect of its own to stop.
    if (ToEffect(type) != CharacterEffectType::Num) f_character.StopEffect(ToEffect(type));
    if (type == Kind::Kavir) f_character.StopEffect(CharacterEffectType::Aura);
    UpdateStatus(type);
  }
  if (changes.started == Kind::None) return;
  f_character.PlayEffect(ToEffect(changes.started));
  if (changes.started == Kind::Kavir) f_character.PlayEffect(CharacterEffectType::Aura);
  UpdateStatus(changes.started);
}

void StatusCondition::UpdateStatus(Kind type) {
  Game* game = Playing().game;
  // Some skills of the whole side act only in the avatar state.
  if (type == Kind::Kavir && game != nullptr) game->pools->ResetCharacterCorrectionSkill(f_character.GetTeam());
  // The recalculation below is needed for Fear alone.
  if (type != Kind::Fear) return;
  CharacterStatus& status = f_character.GetCharacterEntity()->status();
  // The lock is lifted for this one calculation and then gets its former value back, so totals
  // that were locked before stay locked.
  const bool locked = std::exchange(status.totalParamLocked, false);
  status.CalcStatusCondition();
  status.totalParamLocked = locked;
  // Moves and traits are drawn from the status, so they are renewed after it.
  UpdateContestsOfMatch();
  UpdateFooter();
}

}  // namespace Orvane
