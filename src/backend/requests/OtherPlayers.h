#pragma once

#include "backend/requests/ServerConnector.h"
#include "player/NetworkPlayer.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {
class GameInfo;
class TrophyEntity;
}

namespace Orvane::Network::Connector {

/// Brings other players as they have published themselves, in the order of the answer.
class BasePlayerDataGet : public ServerConnector {
 public:
  /// What of them is needed: `PartialFriend` leaves out the team's members.
  enum class Type : int32_t { Friend, MultiBattle, PartialFriend };
  static ErrorInfo::Table CustomErrorInfos();

  std::vector<std::shared_ptr<Player>> playerList;

 protected:
  BasePlayerDataGet(std::string_view name, Type type, int32_t primaryKey)
      : ServerConnector(name, ApiType::PlayerDataGet, RevisionCheckType::None), f_type(type), f_primaryKey(primaryKey) {}

  const std::vector<std::string>& DataNames() const;
  void Read(const engine::Json& reply);

 private:
  const Type f_type;
  /// The key of the team to look at.
  const int32_t f_primaryKey;
};

class PlayerDataGet final : public BasePlayerDataGet {
 public:
  PlayerDataGet(Type type, int32_t primaryKey, std::vector<int32_t> playerIDList)
      : BasePlayerDataGet("PlayerDataGet", type, primaryKey), f_playerIDList(std::move(playerIDList)) {}

 private:
  void OnStartConnect() override;
  void GetNext();

  const std::vector<int32_t> f_playerIDList;
  size_t f_next = 0;
};

/// Those who have published that text, who played last first.
class PlayerDataSearch final : public BasePlayerDataGet {
 public:
  PlayerDataSearch(std::string searchKeyName, std::string searchText, Type type, int32_t primaryKey, int32_t pageNo,
                   int32_t numPageItems)
      : BasePlayerDataGet("PlayerDataSearch", type, primaryKey), f_searchKeyName(std::move(searchKeyName)),
        f_searchText(std::move(searchText)), f_pageNo(pageNo), f_numPageItems(numPageItems) {}

 private:
  void OnStartConnect() override;

  const std::string f_searchKeyName, f_searchText;
  const int32_t f_pageNo, f_numPageItems;
};

/// The ladder on which the player stands in this kind of match.
std::shared_ptr<TrophyEntity> TrophyOf(const GameInfo& gameInfo);

/// Under which text a team is published for a stage, and searched by others.
struct SearchInfo {
  int32_t primaryKey = 0;
  std::string searchText, searchKeyName;
};
/// One for each key of a stadium or ranking stage; none for other stages. `rankDown` looks for weaker teams as well.
std::vector<SearchInfo> GetSearchInfoList(const GameInfo& gameInfo, int32_t teamPower, bool rankDown);

/// Finds an opponent for a stadium or ranking stage: a team that somebody has published, or else one of the stage's own.
class EnemyGet final : public ServerConnector {
 public:
  EnemyGet(std::shared_ptr<const GameInfo> gameInfo, int32_t teamPower);
  static ErrorInfo::Table CustomErrorInfos();

  std::shared_ptr<Player> player;

 private:
  void OnStartConnect() override;
  std::shared_ptr<Player> ChooseDummyPlayer() const;
  void Choose(const std::vector<std::shared_ptr<Player>>& players);

  const std::shared_ptr<const GameInfo> f_gameInfo;
  const int32_t f_teamPower;
  const std::shared_ptr<TrophyEntity> f_trophy;
};

}  // namespace Orvane::Network::Connector
