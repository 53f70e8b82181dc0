/*
 * Collects what there is to tell of a match. Special moves and stamps are counted as they are
 * used, in lists ordered by first use. AddLogGameFinished then fills in time, scores and result.
 * It reads them from Match(), so it must run while the match still holds its final clock and
 * scores.
 */
#include "analytics/GameLog.h"

#include "framework/GameState.h"
#include "framework/GameTypes.h"
#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/play/Character.h"
#include "match/play/Match.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

GameLog& GameLog::Current() { return GameState<GameLog>(); }

void GameLog::AddLogSpecialMoveUsed(const Character& character, int32_t specialMoveID, SpecialMoveUseTiming useTiming) {
  if (character.GetTeam() != WorkArea::GetMyTeam()) return;
  const int32_t characterID = character.GetID();
  // Both IDs must agree, so one move used by two characters makes two entries.
  const auto used = std::ranges::find_if(usedSpecialMoveInfoList, [&](const SpecialMove& move) {
    return move.characterID == characterID && move.specialMoveID == specialMoveID;
  });
  if (used != usedSpecialMoveInfoList.end()) ++used->usedCount;
  else usedSpecialMoveInfoList.push_back({characterID, specialMoveID, 1});
  if (useTiming == SpecialMoveUseTiming::PassCombo) ++numSuccessdPassCombos;
}

void GameLog::AddLogStampSent(int32_t stampID) {
  const auto sent = std::ranges::find(usedStampList, stampID, &Counts::value_type::first);
  if (sent != usedStampList.end()) ++sent->second;
  else usedStampList.emplace_back(stampID, 1);
}

void GameLog::AddLogGameFinished(const GameInfo& gameInfo, bool gameCleared, bool autoPlayed) {
  using Result = Define::GameResult;
  const auto scoreOf = [](GameTeam team) { return Match().side(team).points.score(); };
  constexpr int64_t SECOND = 1'000'000;
  const MatchClock& clock = Match().clock;
  // SoccerBattle keeps this value, while other types add the limit below: 40 seconds on the clock
  // and a limit of 90 make 130.
  usedTime = static_cast<int32_t>(Clocks::GameTime(clock) / SECOND);
  myScore = scoreOf(WorkArea::GetMyTeam());
  enemyScore = scoreOf(WorkArea::GetEnemyTeam());
  autoModeEnabled = autoPlayed;
  if (gameInfo.formMatchInfo.type == Define::FormMatchType::SoccerBattle) {
    // The score does not decide here, and there is no draw.
    gameResult = gameCleared ? Result::Win : Result::Lose;
    return;
  }
  // The clock counts each half anew.
  usedTime += static_cast<int32_t>(Clocks::TimeLimit(clock, true) / SECOND);
  gameResult = myScore > enemyScore ? Result::Win : myScore == enemyScore ? Result::Draw : Result::Lose;
}

}  // namespace Orvane
