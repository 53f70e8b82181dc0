#pragma once

#include "framework/DefineTypes.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Orvane {

namespace Network {
class Player;
}
class Character;
class GameInfo;
class TeamEntity;
enum class HadoopLogType : int32_t;
enum class SpecialMoveUseTiming : int32_t;

/// What there will be to tell of the match that runs, or has just ended.
struct GameLog {
  struct SpecialMove {
    int32_t characterID = -1, specialMoveID = -1, usedCount = 0;
  };
  /// What a match has brought in a ranking event.
  struct RankingScores {
    int32_t base = 0, bonus = 0, item = 0, total = 0;
  };
  /// An ID and how many.
  using Counts = std::vector<std::pair<int32_t, int32_t>>;

  /// The log of this world. A match begins a new one.
  static GameLog& Current();

  /// Counts those of the player's side.
  void AddLogSpecialMoveUsed(const Character& character, int32_t specialMoveID, SpecialMoveUseTiming useTiming);
  void AddLogStampSent(int32_t stampID);
  void AddLogGameFinished(const GameInfo& gameInfo, bool gameCleared, bool autoPlayed);

  Define::GameResult gameResult = Define::GameResult::Win;
  /// Seconds.
  int32_t usedTime = 0;
  int32_t myScore = 0, enemyScore = 0;
  int32_t numSuccessdPassCombos = 0;
  /// How often the stage has been played again before this match. The result counts it for the next one.
  int32_t continuedCount = 0;
  /// The one at the kick-off, and those after it.
  std::vector<int32_t> formationIDList;
  std::vector<SpecialMove> usedSpecialMoveInfoList;
  Counts gotItemInfoList, usedStampList;
  std::vector<int32_t> usedItemIDList;
  RankingScores rankingScores;
  int32_t resultRankingScore = 0, resultRankingRank = 0;
  bool autoModeEnabled = false, comWeakenEnabled = false, restartAutoEnabled = false;
};

/// A match as the log tells of it. What a record does not need stays empty:
///
///   HadoopLog::AddMatch(HadoopLog::LogType::StageStadiumMatched, {.opponent = player.get(), .matchingTime = 12});
struct MatchRecord {
  /// As others answered an invitation to a match.
  enum class Reply : int32_t { None = -1, Accept, Cancel, Expired };

  const GameInfo* gameInfo = nullptr;
  /// The player's own, with which the match begins.
  const TeamEntity* team = nullptr;
  /// What the start has cost: -1 is nothing.
  int32_t costItemID = -1;
  bool gameSkipped = false;
  const Network::Player* opponent = nullptr;
  /// For those of whom no more is known.
  int32_t opponentPlayerID = -1;
  int32_t matchingTime = 0;
  Reply reply = Reply::None;
  int64_t createDate = 0;

  /// What is logged for this kind of stage; nothing for kinds that nobody counts. The end's is the next one.
  static std::optional<HadoopLogType> StartTypeOf(const GameInfo& gameInfo);
  static std::optional<HadoopLogType> EndTypeOf(const GameInfo& gameInfo);
  /// Under which both sides tell of one match: the player's ID with the number of a new session.
  static std::string MakeRequestKey();
};

}  // namespace Orvane
