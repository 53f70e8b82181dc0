#pragma once

#include "framework/GameTypes.h"
#include "masterdata/Stages.h"

#include <array>
#include <cstdint>
#include <vector>

namespace Orvane {

class Character;
class TeamEntity;
class TeamParam;
struct GameSnapshot;
struct SpecialMoveInfo;
struct TacticsInfo;

/// Follows the feats that a stage asks for through one match, the secret ones that open a stage among them. Some hold from the
/// start and can only be lost: whether the match was won is for others to ask.
class AchievementChecker {
 public:
  using Category = StageInfo::AchievementCategory;
  struct Achievement {
    /// Null: an empty place.
    const AchievementInfo* achievementInfo = nullptr;
    /// What a secret feat opens.
    int32_t releaseStageID = -1;
    bool cleared = false;
    int32_t value = 0;
  };
  /// The stage's own, then the secret ones.
  using Achievements = std::array<std::vector<Achievement>, 2>;

  explicit AchievementChecker(const StageInfo& stageInfo);

  bool IsAchievementCleared(Category achievementCategory, int32_t index) const;
  std::vector<int32_t> GetSecretAchivementClearStageIDList() const;
  void Store(GameSnapshot& snapshot) const;
  void Restore(const GameSnapshot& snapshot);

  // What happens in the match, in that order.
  void ProcessGameStart(const TeamParam& myTeamParam);
  /// A goal for `scored`, when it stands on the board already.
  void ProcessScoreUpdated(GameTeam scored, const Character* shootedCharacter, GameShootType shootType,
                           SpecialMoveUseTiming specialMoveUseTiming, GameHalf gameHalf, bool passComboUsed);
  void ProcessSpecialMoveUsed(const Character& character, const SpecialMoveInfo& specialMoveInfo,
                              SpecialMoveUseTiming specialMoveUseTiming);
  void ProcessSpecialMoveSucceeded(const Character& character, const SpecialMoveInfo& specialMoveInfo,
                                   SpecialMoveUseTiming specialMoveUseTiming, bool counterShoot);
  void ProcessPassSucceeded(const Character& passedCharacter, bool flyPassSucceeded);
  void ProcessTacticsUsed(GameTeam team, const TacticsInfo& tacticsInfo);
  void ProcessFormationChanged(const TeamEntity& myTeamEntity);
  /// Once for each member that came on.
  void ProcessCharacterChanged();
  /// The match is won.
  void ProcessGameClear(const TeamParam& myTeamParam, const Character* shootedCharacter, GameShootType shootType);

 private:
  template <class F>
  void Each(F f);

  Achievements f_achievements;
};

}  // namespace Orvane
