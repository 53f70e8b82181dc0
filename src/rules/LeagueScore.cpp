/*
 * Works out what a finished league match is worth and what it leaves of the rivals. Count fills a
 * LeagueScore part by part from the teams, the stage and the player's choices; bonuses are taken
 * from the match points before the stage multiplies those, so the order of its steps matters.
 * SaveBossDamage writes to the ranking entity: the GP left to the rivals and, in the current
 * season, the state of their battle. Both read the match from the shared work area, which must
 * still hold it.
 */
#include "rules/LeagueScore.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "match/gimmicks/ItemGimmick.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "player/GameSaveData.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"

#include <algorithm>
#include <numeric>

namespace Orvane {

using Define::ParamType;

namespace {
// The product is made in 64 bits, loses its fraction in the division and is clamped only then, so
// it cannot overflow the result. 150 percent of 33 gives 49, and a negative result becomes 0.
int32_t Percent(int64_t rate, int64_t value) {
  return static_cast<int32_t>(std::clamp<int64_t>(rate * value / 100, 0, Define::RANKING_MONEY_MAX));
}
}  // namespace

int32_t LeagueScore::total() const { return std::accumulate(members.begin(), members.end(), match() + items + time + pickedUp); }

bool LeagueScore::IsLeague() {
  const StageCategory category = Work().gameInfo->stageInfo()->category;
  return category == StageCategory::Ranking || category == StageCategory::RankingBoss;
}

namespace {
/// Counts by kinds: what comes up in a match has no two of one.
void CountPickedUp(const GameInfo& match, LeagueScore& score) {
  const EntryGimmickListInfo* entering = Data::GetEntryGimmickListInfo(match.formMatchInfo.gimmickListID);
  if (entering == nullptr) return;
  for (const int32_t ID : entering->gimmickIDs) {
    const GimmickInfo* item = Data::GetGimmickInfo(ID);
    if (item == nullptr || !ItemGimmick::IsAvailableEventBonus(*item, match.rankingID)) continue;
    // A negative count is taken as none used, so it cannot lower the score.
    const int32_t used = std::max(Game::GetUsedItemCount(ItemGimmick::ToGameItem(item->skill)), 0);
    score.pickedUp += used * ItemGimmick::GetEventBonusValue(*item, match.rankingID, Define::ItemBonusType::RankingPoint);
    // Later entries overwrite earlier ones, so this is the last used item in the order of the
    // list, not in the order of play.
    if (used > 0) score.pickedUpItemID = ID;
  }
}
}  // namespace

LeagueScore LeagueScore::Count(const Game& game) {
  const GameInfo& match = *Work().gameInfo;
  const StageInfo& stage = *match.stageInfo();
  const TeamParam &mine = *game.GetTeamParam(WorkArea::GetMyTeam()), &others = *game.GetTeamParam(WorkArea::GetEnemyTeam());
  const bool battle = match.formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  LeagueScore score;
  // In a SoccerBattle only the Main members of the others count towards their power.
  score.base = Percent(Data::GetDefineParam(ParamType::RankingPointRate),
                       others.CalcTeamPower(battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All, true));
  const bool rivals = stage.category == StageCategory::RankingBoss;
  if (rivals) score.base += stage.victoryRewardPoint;
  score.goals = mine.points().score() * Data::GetDefineParam(ParamType::RankingPointRateScore);
  score.specialMoves = game.contests->GetMySpecialMoveTotalPower(stage);
  // Without a win all three parts are cut by the same rate. The stage's victoryRewardPoint is
  // already in the base and is cut with it.
  if (!game.IsGameCleared())
    for (int32_t* part : {&score.base, &score.goals, &score.specialMoves})
      *part = Percent(Data::GetDefineParam(ParamType::RankingPointRateDefeat), *part);

  // All bonuses count from the points of the match, before the stage multiplies these.
  const int32_t plain = std::max(score.match(), 1);
  for (size_t i = 0; i < score.members.size(); ++i) {
    const auto& member = mine.characterEntities[i];
    if (member != nullptr) score.members[i] = Percent(member->status().param().rankingPointRatePercentage(), plain);
  }
  const RankingInfo* info = Data::GetRankingInfo(match.rankingID);
  score.time = info == nullptr ? 0 : Percent(LeagueProgress::GetPointUpRate(*info, Choices().rankingGameStartTime), plain);
  score.items = Percent(Choices().rankingGameBoostItemRate, plain);
  CountPickedUp(match, score);
  // The bonuses stay as they are: with a base of 200 alone, a member's 10 percent and a
  // magnification of 150, the member brings 20 and the match 300, so 320 in total.
  if (!rivals)
    for (int32_t* part : {&score.base, &score.goals, &score.specialMoves}) *part = Percent(stage.pointMagnification, *part);
  return score;
}

RivalPower LeagueScore::SaveBossDamage(const Game& game) {
  RivalPower power;
  const GameInfo& match = *Work().gameInfo;
  const auto* ranking = Work().serverSaveData->rankingDictionary.Find(match.rankingID);
  if (match.stageInfo()->category != StageCategory::RankingBoss || ranking == nullptr) return power;
  RankingEntity& entity = **ranking;
  const TeamParam& rivals = *game.GetTeamParam(WorkArea::GetEnemyTeam());
  // The parameter is the percentage taken off: if it is 30, a rival with 500 GP keeps 350.
  const int32_t left = 100 - Data::GetDefineParam(ParamType::RankingDefeatGP);
  for (size_t slot = 0; slot < rivals.characterEntities.size(); ++slot) {
    const auto& member = rivals.characterEntities[slot];
    const int32_t kept = member == nullptr ? 0 : Percent(left, member->status().param().GP());
    // Empty slots are written as 0 too, so no value from an earlier match lingers there.
    entity.bossCharacterGPs[static_cast<int32_t>(slot)] = kept;
    if (member == nullptr) continue;
    power.before += member->status().param().GP();
    power.max += member->status().totalParam().GP();
    power.left += kept;
  }
  const bool won = game.IsGameCleared();
  // This clears only the sum handed to the caller; the GP stored for each slot stay as written
  // above.
  if (won) power.left = 0;
  // By now a match of a past season has stored its GP, but it leaves the win count, the date and
  // the flag alone.
  if (Ranking::IsOfPastSeason(match.rankingID, match.startUnixTime)) return power;
  // In a score attack they are always there, and a victory makes the next ones stronger.
  if (!LeagueProgress::IsBossPresent(entity) && entity.info()->type != Define::RankingType::ScoreAttack) return power;
  if (won) {
    entity.bossBattleOccurredDate = 0;
    entity.bossWonCount += 1;
    entity.DisableFlag(RankingEntity::FlagType::BattleContinuing);
  } else {
    entity.EnableFlag(RankingEntity::FlagType::BattleContinuing);
  }
  return power;
}

}  // namespace Orvane
