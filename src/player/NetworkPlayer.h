#pragma once

#include "player/CharacterEntity.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>

namespace engine {
class Json;
}

namespace Orvane {
class CoachEntity;
class ManagerEntity;
class MultiBattleEntity;
class TeamEntity;
struct TeamInfo;
}

namespace Orvane::Network {

/// Another player as far as that player has published it: who it is, its team, and the boards behind the team. Friends,
/// rankings and opponents are lists of these.
class Player {
 public:
  /// The last one is the bench; free places are null.
  using Characters = std::array<std::shared_ptr<CharacterEntity>, Define::TEAM_MEMBER_NUM>;

  /// From "MultiBattle", "MultiBattleCharacter" and "MultiBattleBoard" as another game has saved them. What is missing or
  /// makes no sense is replaced, so that there always is a player to show.
  Player(int32_t playerID, int32_t primaryKey, int64_t loginDate, const engine::Json& playerData);
  /// From records that it shares.
  Player(std::shared_ptr<MultiBattleEntity> multiBattleEntity, const Characters& characterEntities,
         std::shared_ptr<BoardDictionary> boardEntityDictionary = nullptr);
  /// A team of the computer's in a player's place.
  explicit Player(const TeamInfo& teamInfo);

  /// Who leads a team of the computer's. Without anybody it goes by its own name.
  static const std::string& GetLeaderName(const TeamInfo& teamInfo);

  int32_t playerID = 0;
  std::string playerName;
  int32_t stickerID = 0, totalFans = 0, numTrophies = 0;
  /// Unix seconds.
  int64_t loginDate = 0;
  /// Somebody real, not the computer.
  bool realData = false;
  /// Something had to be replaced.
  bool falsified = false;

  std::shared_ptr<TeamEntity> team;
  Characters characters;
  std::shared_ptr<ManagerEntity> managerEntity;
  std::shared_ptr<CoachEntity> coachEntity;
  std::shared_ptr<BoardDictionary> boardDictionary;
  std::shared_ptr<MultiBattleEntity> multiBattle;

 private:
  void InitEntity();
};

/// What players send each other: an object that begins with the sender's "playerID".
struct MessageQueue {
  static std::string CreateMessage(int32_t playerID, const engine::Json& additionalInfo);
  /// Null when the text holds no message.
  static engine::Json ReadMessage(const std::string& message);
};

}  // namespace Orvane::Network
