#pragma once

#include "match/play/GameTopic.h"

#include <array>
#include <optional>
#include <vector>

namespace Orvane {

struct FormationPositionInfo;

/// What a side has decided and not done yet: who stands where, five on the pitch and one on the bench, before and after; a
/// formation and a captain, or -1.
struct TeamChange {
  std::optional<std::array<int32_t, 6>>&old, &changed;
  int32_t &formationID, &captainID;

  bool exists() const { return old && changed; }
  void Clear() {
    old.reset();
    changed.reset();
  }
  /// Everybody stays: a change was decided, and has been taken back.
  void ClearIfTakenBack() {
    if (exists() && *old == *changed) Clear();
  }
};
TeamChange ChangeOf(GameTeam team);

/// What the sides change of their teams during a match: formations, places, substitutes.
class GameChanges final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  /// The phase that plays out the next change; -1 when there is none.
  int32_t GetChangePhase();
  int32_t GetFormationChangePhase(Team from) const;
  void ResetPlacementFieldPosition(Team team);

  // A phase each, called once a tick.
  void FormationChange();
  void CharacterChange();
  void SwitchPosition();
  void TutorialCharacterReset();

 private:
  bool ChangeCaptain(Team team);
  void ExchangeCharacter(Team team, int32_t incomingID);
  void KeepPlaces(Team team);
  void PutInFieldPosition(Team team, const FormationPositionInfo* info, int32_t place);
  void EndChange(Team team);
  void RebuildTeam(Team team);

  bool f_formationChecked = false, f_characterChangeChecked = false;
  engine::Ref<Character> f_outgoingCharacter, f_incomingCharacter;
  Vector3 f_touchLine;
  std::vector<Vector3> f_tempPositions;
  std::vector<Define::FieldPosition> f_tempFieldPositions;
};

}  // namespace Orvane
