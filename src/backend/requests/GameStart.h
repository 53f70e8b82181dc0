#pragma once

#include "backend/requests/ServerConnector.h"

#include <memory>

namespace Orvane {
class GameInfo;
class TeamEntity;
enum class RewardRoute : int32_t;
}

namespace Orvane::Network::Connector {

/// Why a team cannot play: places are free, or nobody leads it.
std::optional<ErrorCode> FindTeamFault(const TeamEntity& teamEntity);

/// Every match begins with this: it looks whether the stage can be played with the team, takes what the match costs, and
/// saves both with the news that the match runs. When it succeeds, `Work().gameInfo` can be played:
///
///   ConnectServer(MakeRequest<GameStart>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo)), …)
///
/// What is short, the player is told and offered to buy; nothing has changed then.
class GameStartBase : public ServerConnector {
 public:
  GameStartBase(std::shared_ptr<GameInfo> gameInfo, std::shared_ptr<TeamEntity> teamEntity, bool gameSkipped = false)
      : ServerConnector("GameStart", ApiType::GameStart), f_gameInfo(std::move(gameInfo)), f_teamEntity(std::move(teamEntity)),
        f_gameSkipped(gameSkipped) {}

  static constexpr int32_t CUSTOM_ERROR_ID_CLOSED = 0, CUSTOM_ERROR_ID_NOT_ADMISSION_TICKET = 1,
                           CUSTOM_ERROR_ID_STORAGE_FULL = 2;
  static ErrorInfo::Table CustomErrorInfos();
  /// The player's selected team; null for a stage that brings its own.
  static std::shared_ptr<TeamEntity> TeamOf(const GameInfo& gameInfo);

 protected:
  using Route = RewardRoute;

  /// Takes a kind of cost that not every match knows. False when it cannot be paid, which has been reported.
  virtual bool OnCostConsume(Route route);
  void Consume(Route route, int32_t itemID);
  /// The match has been entered, and is about to be saved.
  virtual void OnBeforeConnect() {}
  /// Whether the opponent is another player's team.
  virtual bool IsEnemyGotten() const { return false; }
  /// Lets others find the team as an opponent on this stage.
  void UpdateMultiBattlePlayerData();

  const std::shared_ptr<GameInfo> f_gameInfo;

 private:
  void OnStartConnect() override;
  bool CanPlay();
  bool IsOpen() const;
  bool IsTeamComplete();
  bool IsAdmitted();
  bool ConsumeCost(Route route);
  void OpenBattle();
  void GetEnemy();
  void Save();

  const std::shared_ptr<TeamEntity> f_teamEntity;
  /// A ticket takes the match's place: the end saves all.
  const bool f_gameSkipped;
};

/// Starts a stage of the map or of a weekday. The caller has set `GameInfo::cost`.
class GameStart final : public GameStartBase {
 public:
  using GameStartBase::GameStartBase;
};

class GameStartStadium final : public GameStartBase {
 public:
  using GameStartBase::GameStartBase;

 private:
  void OnBeforeConnect() override { UpdateMultiBattlePlayerData(); }
  bool IsEnemyGotten() const override { return true; }
};

/// Starts a match of a ranking event, which `GameInfo::rankingID` names. Its boss stages bring their own teams.
class GameStartRanking final : public GameStartBase {
 public:
  using GameStartBase::GameStartBase;

 private:
  bool OnCostConsume(Route route) override;
  void OnBeforeConnect() override;
  bool IsEnemyGotten() const override;
};

/// Costs challenges, of which there are some each day.
class GameStartTrainingGround final : public GameStartBase {
 public:
  using GameStartBase::GameStartBase;

 private:
  bool OnCostConsume(Route route) override;
};

}  // namespace Orvane::Network::Connector
