// What the matches of a league drop: among other things the pieces that call the rivals.
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/Stages.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"
#include "rules/MatchRewards.h"

namespace Orvane {

/// One piece that is still missing always drops, others may. There are none while the rivals are in town.
void MatchRewards::GetLeagueItems() {
  const StageInfo& stage = f_match.stage;
  // A draw is looked at only when the match was not cleared, so exactly one of the three lists
  // applies.
  const std::vector<StageInfo::DropItem>& dropItems = f_match.cleared ? stage.dropItems
                                                      : f_match.draw  ? stage.drawDropItems
                                                                      : stage.loseDropItems;
  const auto* ranking = Work().serverSaveData->rankingDictionary.Find(Work().gameInfo->rankingID);
  const auto isPiece = [](int32_t itemID) {
    const ItemInfo* item = Data::GetItemInfo(itemID);
    return item != nullptr && item->itemEffectType == Define::ItemEffectType::RankingCollection;
  };
  constexpr int32_t EXCHANGED = 51;
  // Without a ranking entity, or with the rivals present, this is false and the loop below skips
  // every piece.
  const bool calling = ranking != nullptr && !LeagueProgress::IsBossPresent(**ranking);
  std::vector<const StageInfo::DropItem*> candidates;
  const StageInfo::DropItem* sure = nullptr;
  for (const StageInfo::DropItem& item : dropItems) {
    if (item.ID < 1) continue;
    if (isPiece(item.ID)) {
      if (!calling || !Reward::CanAdd(item.ID, 1)) continue;
      // The first piece found becomes the sure one, and a later piece replaces it when the draw is
      // below 51. If draws were spread evenly over 0 to 99, three pieces would end up sure in
      // about 24, 25 and 51 percent of cases.
      if (sure == nullptr || Random::NextInt(100, 0) < EXCHANGED) sure = &item;
    }
    candidates.push_back(&item);
  }
  // Pieces have a rate of their own; DrawDrop would add the team's VictoryItemGetRate instead.
  const int32_t pieceRate =
      f_match.myTeam.CalcCaracterTotalParamValueTotal(CharacterParam::ValueType::RankingBossBattleItemGetRate) +
      TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostRankingBossBattleItemGetRate,
                                               Choices().selectedEventID);
  const auto drawPiece = [&](const StageInfo::DropItem& piece) {
    return pieceRate + f_match.myTeam.CalcCharacterTotalItemGetRate(piece.ID) + piece.probability >= Random::NextInt(100, 0);
  };
  // This takes a second pass because the sure piece may change until the last item has been seen.
  for (const StageInfo::DropItem* item : candidates) {
    // Entries are compared by address, so another one with the same ID is still drawn. The sure
    // piece comes in its plain number, while AddDrop adds what the team's skills grant on top.
    if (item == sure) AddDropItem(RewardRoute::StageDrop, {.itemID = item->ID, .numItems = item->num});
    else if (isPiece(item->ID) ? drawPiece(*item) : DrawDrop(item->ID, item->probability)) AddDrop(item->ID, item->num);
  }
}

}  // namespace Orvane
