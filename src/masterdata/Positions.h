#pragma once

#include "masterdata/Characters.h"

namespace Orvane {

/// Layouts of figures, gimmicks and ball. They come from position files, and their coordinates are whole numbers.
struct FormationPositionInfo {
  engine::Vector3 GetPosition(int32_t index) const;
  /// `None` for a place that there is not.
  Define::FieldPosition GetFieldPosition(int32_t index) const;

  int32_t ID = 0;
  int32_t characterNum = 0;
  std::vector<CharacterPositionInfo> positions;
};

struct GimmickPositionInfo {
  int32_t ID = 0;
  std::string prefabName;
  int32_t positionX = 0;
  int32_t positionY = 0;
  int32_t positionZ = 0;
  int32_t rotationX = 0;
  int32_t rotationY = 0;
  int32_t rotationZ = 0;
  int32_t pairingNo = 0;
};

struct StageGimmickPositionInfo {
  /// Null when there is none.
  GimmickPositionInfo* GetGimmickPositionInfo(int32_t gimmickID);
  std::vector<GimmickPositionInfo>& GetGimmickPositionInfoList() { return gimmickPositionInfoList; }

  int32_t ID = 0;
  std::vector<GimmickPositionInfo> gimmickPositionInfoList;
};

/// Where an actor of a tactic's clip goes.
struct TacticsCharacterPositionInfo {
  engine::Vector3 GetPosition() const;

  int32_t ID = 0;  // the actor's number
  int32_t positionX = 0;
  int32_t positionY = 0;
  int32_t positionZ = 0;
  bool myTeam = false;
};

struct TacticsPositionInfo {
  engine::Vector3 GetPosition(int32_t index) const;
  engine::Vector3 GetBallPosition() const;
  const std::vector<TacticsCharacterPositionInfo>& GetCharacterPositionInfoList() const { return characterList; }

  int32_t ID = 0;
  int32_t characterNum = 0;
  std::vector<TacticsCharacterPositionInfo> characterList;
  int32_t ballPositionX = 0;
  int32_t ballPositionY = 0;
  int32_t ballPositionZ = 0;
};

struct TutorialCharacterPositionInfo {
  engine::Vector3 GetPosition() const;

  int32_t ID = 0;  // a character, or -1 for any of the player's
  Define::FieldPosition fieldPosition{};
  int32_t positionX = 0;
  int32_t positionY = 0;
  int32_t positionZ = 0;
  int32_t owner = 0;  // 0 the player's side, 1 the other
};

struct TutorialPositionInfo {
  engine::Vector3 GetBallPosition() const;
  TutorialCharacterPositionInfo* GetCharacterPositionInfo(int32_t characterID);
  int32_t GetNumMyTeamMember() const;
  int32_t GetNumEnemyTeamMember() const;

  int32_t ID = 0;
  std::vector<TutorialCharacterPositionInfo> characterPositionInfoList;
  int32_t ballPositionX = 0;
  int32_t ballPositionY = 0;
  int32_t ballPositionZ = 0;
};

struct TrainingPositionInfo : TutorialPositionInfo {
  std::vector<GimmickPositionInfo> gimmickPositionInfoList;
};

}  // namespace Orvane
