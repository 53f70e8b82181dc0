#pragma once

#include "match/play/GameTopic.h"

namespace Orvane {

class GameSaveData;
struct GameSnapshot;

/// The match as it is saved at its save points, and how one that was interrupted goes on.
class GameSavePoints final : public GameTopic {
 public:
  using GameTopic::GameTopic;

  /// A save point. Only a match that the server knows is written.
  void SaveGameData();
  void StoreGameSaveData(GameSaveData& saveData);
  /// Where the match would go on from now.
  void SaveGameRandomSeeds();

  /// Before anybody stands on the pitch.
  void RestoreTeams(const GameSnapshot& snapshot);
  void RestoreMatch(const GameSaveData& saveData);
  void RestoreGameSaveData(const GameSaveData& saveData);
  /// The phase in which it was cut; -1 for a match that was not.
  int32_t GetRestorePhase() const { return f_restorePhase; }
  /// The moment that was saved cannot go on. Its turn begins anew, with the things that lie on the pitch already.
  void BeginTurnAnew() { f_restorePhase = PHASE_TURN_CHANGE_CLOSE; }
  int32_t GetRestoreStartPhase();

 private:
  void StoreMatch(GameSaveData& saveData);
  void StoreSide(GameSnapshot& snapshot, Team team) const;
  void SetRestorePhase(int32_t phaseNo) { f_restorePhase = phaseNo; }
  void LoadGameRandomSeeds(const GameSaveData& saveData);
  void RestoreSide(const GameSnapshot& snapshot, Team team);

  int32_t f_restorePhase = -1;
  /// The seeds of generators 1 and 3, as a contest began.
  XorShift::Seeds f_storeGameRandomSeeds{}, f_storeGimmickRandomSeeds{};
};

}  // namespace Orvane
