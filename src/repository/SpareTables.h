#pragma once

#include "repository/PlayerTables.h"

/// Tables of a player that the game can read and write, and neither asks for nor saves: what they would tell stands in
/// others, or nowhere. A line in Tables.inc is all that one of them needs to come along with the player.
namespace T3K::PlayerData {

/// A row for each stage, whatever its level.
struct StageWithoutLevelEntry : KvSystem::Record<StageWithoutLevelEntry> {
  static std::span<const engine::Field> Fields();

  int64_t firstClearDate = 0;
  OptionalText firstClearDateText;
  int64_t releaseDate = 0;
  OptionalText releaseDateText;
  int64_t unlockDate = 0;
  OptionalText unlockDateText;
  int32_t numGetCharacters = 0;
  OptionalList<OptionalText> characterGetDateTexts;
  OptionalList<int64_t> clearAchievementDates;
  OptionalList<OptionalText> clearAchievementDateTexts;
  int32_t specialRewardID = 0, specialRewardCount = 0;
  int64_t specialRewardReceiveDate = 0;
  OptionalText specialRewardReceiveDateText;
};
using StageVQ01 = PlayerTable<"StageVQ01", StageWithoutLevelEntry>;
using StageVQ02 = PlayerTable<"StageVQ02", StageWithoutLevelEntry>;
using StageVQ03 = PlayerTable<"StageVQ03", StageWithoutLevelEntry>;
using StageVQ04 = PlayerTable<"StageVQ04", StageWithoutLevelEntry>;
using StageVQ05 = PlayerTable<"StageVQ05", StageWithoutLevelEntry>;
using StageVQ06 = PlayerTable<"StageVQ06", StageWithoutLevelEntry>;
using StageVQ07 = PlayerTable<"StageVQ07", StageWithoutLevelEntry>;
using StageVQ08 = PlayerTable<"StageVQ08", StageWithoutLevelEntry>;
using StageVQ09 = PlayerTable<"StageVQ09", StageWithoutLevelEntry>;
using StageEvent = PlayerTable<"StageEvent", StageWithoutLevelEntry>;
using StageTraining = PlayerTable<"StageTraining", StageWithoutLevelEntry>;
using StagePickup = PlayerTable<"StagePickup", StageEntry>;

/// A row a match.
struct BattleLogEntry : KvSystem::Record<BattleLogEntry> {
  static std::span<const engine::Field> Fields();

  int32_t stageID = 0, result = 0, opponentPlayerID = 0, score = 0, opponentScore = 0;
  OptionalList<int32_t> dropItemIDs;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using BattleLog = PlayerTable<"BattleLog", BattleLogEntry>;

/// A row a play.
struct ChanceGameLogEntry : KvSystem::Record<ChanceGameLogEntry> {
  static std::span<const engine::Field> Fields();

  int32_t chanceGameID = 0;
  int64_t createDate = 0;
  OptionalText createDateText;
};
using ChanceGameLog = PlayerTable<"ChanceGameLog", ChanceGameLogEntry>;

/// Emblems that a player owns are stickers.
struct EmblemEntry : KvSystem::Record<EmblemEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText createDateText;
};
using Emblem = PlayerTable<"Emblem", EmblemEntry>;

struct EquipmentDeckEntry : KvSystem::Record<EquipmentDeckEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText name;
  bool locked = false;
  OptionalList<int64_t> upperEquipments, lowerEquipments;
  OptionalText lastUpdateDateText;
};
using EquipmentDeck = PlayerTable<"EquipmentDeck", EquipmentDeckEntry>;

struct ItemLogEntry : KvSystem::Record<ItemLogEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText text;
};
using ItemLog = PlayerTable<"ItemLog", ItemLogEntry>;

/// What a player has reached in leagues.
struct LeagueRecordEntry : KvSystem::Record<LeagueRecordEntry> {
  static std::span<const engine::Field> Fields();

  int32_t numAcquiredPoints = 0, maxAcquiredPoints = 0, maxConsecutiveWins = 0, numConsumePoints = 0;
  int32_t numPointExchanges = 0, finalRank = 0, bestRank = 0;
};
using LeagueRecord = PlayerTable<"LeagueRecord", LeagueRecordEntry>;

struct LoginLogEntry : KvSystem::Record<LoginLogEntry> {
  static std::span<const engine::Field> Fields();

  int64_t createDate = 0;
  OptionalText createDateText;
};
using LoginLog = PlayerTable<"LoginLog", LoginLogEntry>;

/// The keys of a linked account; they stay on the device.
struct VintPlayerKeyEntry : KvSystem::Record<VintPlayerKeyEntry> {
  static std::span<const engine::Field> Fields();

  OptionalText udkey, zqkey;
};
using VintPlayerKey = PlayerTable<"VintPlayerKey", VintPlayerKeyEntry>;

}  // namespace T3K::PlayerData
