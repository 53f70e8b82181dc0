#pragma once

#include "backend/requests/ServerConnector.h"
#include "player/Mail.h"
#include "rules/MatchRewardsTypes.h"

#include <functional>
#include <memory>
#include <vector>

namespace Orvane {
class GameInfo;
class TeamEntity;
class TrophyEntity;
}

namespace Orvane::Network::Connector {

/// A match is over: saves all that it has changed, in one step with the rewards that the backend hands out itself. What is
/// to come by mail goes to the present box.
class GameEnd final : public ServerConnector {
 public:
  using Earned = MatchEarnings;

  GameEnd(std::shared_ptr<GameInfo> gameInfo, Earned earned);
  static ErrorInfo::Table CustomErrorInfos();
  /// What the player has no room for. Pieces of a ranking's collection do not keep.
  static bool CanMailReceive(int32_t itemID);

  // In a ranking: all points, the best match of a score attack, and the player's place. A closed one takes no more.
  int32_t rankingTotalScore = 0, rankingBestScore = 0, rankingRank = 0;
  bool rankingClosed = false;
  /// Midnight has passed during the match: the training ground has begun anew.
  bool trainingGroundInitialized = false;

 private:
  void OnStartConnect() override;
  void OnSaved();
  int32_t CountRankingScore() const;
  void UpdateRankingScore();
  void SetRankingData(int32_t score, int32_t rank);

  const std::shared_ptr<GameInfo> f_gameInfo;
  const Earned f_earned;
  /// What the ranking is told.
  int32_t f_score = 0;
};

/// A ticket wins the match without playing it: starts it, and ends it at once.
class GameSkip final : public ServerConnector {
 public:
  /// `win` gives the player what it brings, once the start has been granted.
  GameSkip(std::shared_ptr<GameInfo> gameInfo, std::shared_ptr<TeamEntity> teamEntity, std::function<GameEnd::Earned()> win)
      : ServerConnector("GameSkip", ApiType::GameSkip), f_gameInfo(std::move(gameInfo)), f_teamEntity(std::move(teamEntity)),
        f_win(std::move(win)) {}

 private:
  void OnStartConnect() override;
  template <class Start>
  void Skip();

  const std::shared_ptr<GameInfo> f_gameInfo;
  const std::shared_ptr<TeamEntity> f_teamEntity;
  const std::function<GameEnd::Earned()> f_win;
};

/// The player gives up, or does not go on with a match that was interrupted. Where trophies are played for, that costs some
/// while the player is behind.
class GameRetire final : public ServerConnector {
 public:
  GameRetire(bool losing, int32_t numOpponentTrophies)
      : ServerConnector("GameRetire", ApiType::GameRetire, RevisionCheckType::None), f_losing(losing),
        f_numOpponentTrophies(numOpponentTrophies) {}

 private:
  void OnStartConnect() override;
  void SetGameInterruption();
  int32_t GetConfiscateTrophy(const TrophyEntity& trophyEntity) const;

  const bool f_losing;
  const int32_t f_numOpponentTrophies;
};

/// A match that was paid for does not take place: gives back what it has cost.
class GameCancel final : public ServerConnector {
 public:
  explicit GameCancel(std::shared_ptr<GameInfo> gameInfo);
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnStartConnect() override;

  const std::shared_ptr<GameInfo> f_gameInfo;
};

}  // namespace Orvane::Network::Connector
