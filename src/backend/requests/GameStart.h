#pragma once

#include "backend/requests/ServerConnector.h"

#include <memory>

namespace Orvane {
class GameInfo;
class TeamEntity;
enum class RewardRoute : int32_t;
}

namespace Orvane::Network::Connector {

/// Every match begins with this: it looks whether the stage can be played with the team, takes what the match costs, and
/// saves both with the news that the match runs. When it succeeds, `Work().gameInfo` can be played:
///
///   ConnectServer(MakeRequest<GameStart>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo)), …)
///
/// What is short, the player is told and offered to buy; nothing has changed then.
class GameStartBase : public ServerConnector {
 public:
  static constexpr int32_t CUSTOM_ERROR_ID_CLOSED = 0, CUSTOM_ERROR_ID_NOT_ADMISSION_TICKET = 1;
  static ErrorInfo::Table CustomErrorInfos();
  /// The player's selected team; null for a stage that brings its own.
  static std::shared_ptr<TeamEntity> TeamOf(const GameInfo& gameInfo);

 protected:
  using Route = RewardRoute;
  GameStartBase(std::shared_ptr<GameInfo> gameInfo, std::shared_ptr<TeamEntity> teamEntity)
      : ServerConnector("GameStart", ApiType::GameStart), f_gameInfo(std::move(gameInfo)), f_teamEntity(std::move(teamEntity)) {}

  /// Takes a kind of cost that not every match knows. False when it cannot be paid, which has been reported.
  virtual bool OnCostConsume(Route route);
  void Consume(Route route, int32_t itemID);

  const std::shared_ptr<GameInfo> f_gameInfo;

 private:
  void OnStartConnect() override;
  bool CanPlay();
  bool IsOpen() const;
  bool IsTeamComplete();
  bool ConsumeCost(Route route);
  void OpenBattle();

  const std::shared_ptr<TeamEntity> f_teamEntity;
};

/// Of the map's stages and those of a weekday. The caller has set `GameInfo::cost`.
class GameStart final : public GameStartBase {
 public:
  GameStart(std::shared_ptr<GameInfo> gameInfo, std::shared_ptr<TeamEntity> teamEntity)
      : GameStartBase(std::move(gameInfo), std::move(teamEntity)) {}
};

/// Costs challenges, of which there are some each day.
class GameStartTrainingGround final : public GameStartBase {
 public:
  GameStartTrainingGround(std::shared_ptr<GameInfo> gameInfo, std::shared_ptr<TeamEntity> teamEntity)
      : GameStartBase(std::move(gameInfo), std::move(teamEntity)) {}

 private:
  bool OnCostConsume(Route route) override;
};

}  // namespace Orvane::Network::Connector
