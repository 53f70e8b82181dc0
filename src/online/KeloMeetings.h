#pragma once

#include "online/KeloConnectors.h"
#include "online/KeloManager.h"

namespace Orvane {
class TeamEntity;
}

namespace Orvane::Network::Connector {

/// Looks for somebody who wants the same match, and meets that player in a stage. It never fails: where nobody is found,
/// or comes, there is no opponent.
class KeloRandomMatch final : public KeloConnector {
 public:
  /// Whether the search can be called off.
  using CallbackMethodCancelEnabled = engine::Delegate<void(bool enabled)>;

  KeloRandomMatch(std::shared_ptr<const GameInfo> gameInfo, int32_t teamPower,
                  CallbackMethodCancelEnabled callbackMethodCancelEnabled)
      : KeloConnector("KeloRandomMatch", ApiType::KeloRandomMatch), f_gameInfo(std::move(gameInfo)), f_teamPower(teamPower),
        f_callbackMethodCancelEnabled(std::move(callbackMethodCancelEnabled)) {}

  bool matched = false;
  int32_t opponentPlayerID = -1;

 private:
  void OnStartConnect() override;
  Kelo::MatchRequest MakeWish() const;
  void Connect_MatchMakeStart();
  void Connect_StageEnter(const KeloParts::Opponent& found);
  void Connect_StageLeave();

  const std::shared_ptr<const GameInfo> f_gameInfo;
  const int32_t f_teamPower;
  const CallbackMethodCancelEnabled f_callbackMethodCancelEnabled;
};

class KeloRandomMatchCancel final : public KeloConnector {
 public:
  KeloRandomMatchCancel() : KeloConnector("KeloRandomMatchCancel", ApiType::KeloRandomMatchCancel) {}

 private:
  void OnStartConnect() override;
};

/// What both sides of a friend battle begin with: the team is checked, and published for the other to see.
class FriendBattleConnector : public KeloConnector {
 protected:
  FriendBattleConnector(std::string_view name, ApiType apiType, RevisionCheckType revisionCheckType,
                        std::shared_ptr<TeamEntity> teamEntity)
      : KeloConnector(name, apiType, revisionCheckType), f_teamEntity(std::move(teamEntity)) {}

  virtual void OnTeamPublished() = 0;

 private:
  void OnStartConnect() final;

  const std::shared_ptr<TeamEntity> f_teamEntity;
};

/// Invites a friend to a match in a stage of their own. From then on the room tells `updated` when the friend has come.
class KeloApplyForMatch final : public FriendBattleConnector {
 public:
  using CallbackMethodStatusUpdated = KeloPrivateRoomAdmin::CallbackMethodStatusUpdated;

  KeloApplyForMatch(int32_t playerID, std::shared_ptr<GameInfo> gameInfo, std::shared_ptr<TeamEntity> teamEntity,
                    CallbackMethodStatusUpdated updated)
      : FriendBattleConnector("KeloApplyForMatch", ApiType::KeloApplyForMatch, RevisionCheckType::First, std::move(teamEntity)),
        f_playerID(playerID), f_gameInfo(std::move(gameInfo)), f_updated(std::move(updated)) {}

  static constexpr int32_t CUSTOM_ERROR_ID_NOT_THERE = 0;
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnTeamPublished() override;
  void Invite();

  const int32_t f_playerID;
  const std::shared_ptr<GameInfo> f_gameInfo;
  const CallbackMethodStatusUpdated f_updated;
};

/// Accepts a friend's invitation. It succeeds when the friend has begun the match; an invitation that led nowhere is gone.
class KeloPrivateStageEnter final : public FriendBattleConnector {
 public:
  KeloPrivateStageEnter(KeloManager::BattleMessage battleMessage, std::shared_ptr<TeamEntity> teamEntity)
      : FriendBattleConnector("KeloPrivateStageEnter", ApiType::KeloStageEnter, RevisionCheckType::None, std::move(teamEntity)),
        f_battleMessage(std::move(battleMessage)) {}

  static constexpr int32_t CUSTOM_ERROR_ID_STAGE_NOT_FOUND_UPDATE = 0;
  static ErrorInfo::Table CustomErrorInfos();

 private:
  void OnTeamPublished() override;
  void Connect_StageEnter();
  void Connect_MatchCheck();
  void SetErrorOfStageNotFound();

  const KeloManager::BattleMessage f_battleMessage;
};

}  // namespace Orvane::Network::Connector
