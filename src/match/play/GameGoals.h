#pragma once

#include "engine/Ref.h"
#include "match/play/GameTopic.h"
#include "player/GameSaveData.h"

#include <vector>

namespace Orvane {

namespace Network::Connector {
class GameRetire;
}
class GameResult;
class GoalMoment;
class GoalPerformance;
struct GameSnapshot;

/// Goals, the two halves, and how a match ends.
class GameGoals final : public GameTopic {
 public:
  static constexpr int32_t DEVICE_SLEEP_DISABLE_TIME_BY_RESULT = 900;

  using GoalHistory = GameSnapshot::GoalHistory;

  explicit GameGoals(Game& game);
  ~GameGoals();

  void CreateClips();

  // A phase each, called once a tick.
  void Goal();
  void GoalPerformancePlay();
  void Foul();
  void EndFirstHalf();
  void HalfTimeResultOpen();
  void HalfTimeResultClose();
  void GameSet();
  void Result();
  void EndConnect();

  // Goals
  /// A goal that counts.
  void AddScore();
  const std::vector<GoalHistory>& GetGoalHistoryList() const { return f_goalHistoryList; }
  /// What somebody has scored for the own side.
  int32_t CountGoals(Team team, int32_t characterID) const;
  void SetGoalClipPlay(bool enabled, bool scoreAdditionEnabled);

  // The end
  /// The half is over.
  void FinishGame();
  /// After a goal: whether it decides the match.
  bool IsGameFinished();
  bool IsGameCleared() const { return f_gameCleared; }
  void TransitionToGameClear();

  // An interrupted match
  void Store(GameSnapshot& snapshot) const;
  void Restore(const GameSnapshot& snapshot);
  /// It was cut in its result.
  void RestoreResult();

 private:
  void StartGoal();
  void PlayGoalMoment();
  void CallGoal();
  void CallScore();

  std::vector<GoalHistory> f_goalHistoryList;
  Team f_leadTeam = Team::None;
  bool f_gameCleared = false;
  engine::Ref<GoalMoment> f_goalMoment;
  bool f_goalMomentClipPlayed = false;
  engine::Ref<GoalPerformance> f_goalPerformance;
  engine::Own<GameResult> f_result;
  engine::Own<Network::Connector::GameRetire> f_gameRetire;
};

}  // namespace Orvane
