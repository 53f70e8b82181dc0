// What a match in the stadium gives beside items: trophies, fans and their gifts, and a chain of victories.
#include "framework/Lottery.h"
#include "framework/Mathf.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "masterdata/Missions.h"
#include "masterdata/Rankings.h"
#include "match/play/Playing.h"
#include "match/play/SpecialRewardChecker.h"
#include "player/MissionEntities.h"
#include "player/NetworkPlayer.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/TeamPossessions.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"

#include <algorithm>

namespace Orvane {

using ParamType = Define::ParamType;
using Route = RewardRoute;

namespace {

// A slot index, not a number of members: the five on the pitch have 0 to 4.
constexpr int32_t BENCH = 5;

/// For players who have just begun, and for the others.
int32_t CampaignRate(const StageInfo& stage) {
  const int32_t rate =
      Work().WithinDayFromGameStart(stage.expRateAddEffectiveDays) ? stage.expRateAddBeginner : stage.expRateAddAdvanced;
  // A table rate below 100, such as a 0, leaves the reward as it is instead of cutting it.
  return std::max(rate, 100);
}

int32_t AddRate(int32_t num, int32_t rate) {
  // Multiplies in 64 bits and stops at INT32_MAX, so a large reward can't overflow. Fractions are
  // dropped: 15 at 150 percent gives 22.
  return static_cast<int32_t>(std::min<int64_t>(int64_t{num} * rate / 100, INT32_MAX));
}

}  // namespace

int32_t MatchRewards::AddStadiumExperience(int32_t gain) const {
  const int32_t raised = AddRate(gain, CampaignRate(f_match.stage)),
                most = Data::GetDefineParam(ParamType::MaxGetExperienceInStadiumCampaign);
  return f_match.stage.expRateAddBeginner > 100 && raised > most
             ? most
             : std::min(raised, Data::GetDefineParam(ParamType::MaxGetExperience));
}

/// A kick-about that is won can begin a chain; each further victory makes it longer.
void MatchRewards::SaveWinChain(int64_t now) {
  constexpr int32_t CHANCE = 25;
  // A match that was not won breaks the chain, whatever its kind. A win outside a kick-about
  // neither lengthens the chain nor ends it.
  if (!f_match.cleared) {
    f_stageEntity->boostDate = f_stageEntity->numWins = 0;
  } else if (f_match.soccerBattle && (f_stageEntity->numWins != 0 || Random::NextInt(100, 0) < CHANCE)) {
    // The date moves with each victory that counts, so BOOST_TIME starts afresh. A running chain
    // goes on without a draw; CHANCE matters just for its first link.
    f_stageEntity->boostDate = now;
    f_stageEntity->numWins += 1;
  }
}

/// The higher the opponent's class, the more there is to win, and the less to lose.
void MatchRewards::SaveTrophies() {
  constexpr int32_t MORE_RANKS_HIGHER = 4, STEP = 5, USUAL = 20, CLASS_DOWN = 60, CLASS_UP = 51;
  const bool ranking = f_match.stage.category == Category::Ranking;
  const int32_t ladder = ranking ? Work().gameInfo->rankingID : TrophyEntity::STADIUM_COMMON_ID;
  const RankingInfo* info = ranking ? Data::GetRankingInfo(ladder) : nullptr;
  const auto* found = Work().serverSaveData->trophyDictionary.Find(ladder);
  // Without a record for that ladder nothing is won or lost.
  if (found == nullptr || (ranking && info == nullptr)) return;
  TrophyEntity& trophy = **found;
  const int32_t itemID = ranking ? info->trophyID : Define::ITEM_ID_STADIUM_TROPHY;
  // With no opponent at hand the player's own number stands in for theirs.
  const int32_t difference =
      +trophy.GetOpponentDifferenceStatus(Playing().opponent != nullptr ? Playing().opponent->numTrophies : trophy.num.value());
  if (f_match.cleared) {
    // A victory that leads to the next class lifts the player past the present one: at 380 with a
    // maximum of 400 it gives 400 - 380 + 51 = 71, which makes 451. Otherwise a difference of 2
    // gives 20 + 5 * 2 = 30.
    const ClassInfo* present = trophy.CheckNextClassUp() ? Data::GetClassInfoByNumTrophy(trophy.num) : nullptr;
    Reward::Add(Route::GameResult, itemID,
                present != nullptr ? present->trophyNumMax - trophy.num + CLASS_UP : USUAL + STEP * difference);
    trophy.numConsecutiveLosses = 0;
    trophy.numLastWonTrophies = trophy.num.value();
  } else {
    trophy.numConsecutiveLosses += 1;
    // A difference of 2 costs 20 - 5 * 2 = 10, one of -2 costs 30, and CLASS_DOWN applies whoever
    // the opponent was. A draw also comes this way and adds to the consecutive losses, but costs
    // no trophies.
    const int32_t lost = trophy.CheckNextClassDown()       ? CLASS_DOWN
                         : difference == MORE_RANKS_HIGHER ? 0
                                                           : USUAL - STEP * difference;
    if (!f_match.draw && lost > 0) Reward::Consume(Route::GameResult, itemID, lost);
  }
}

// Fans come for goals, more of them against a weaker team

void MatchRewards::AdjustNumOfFans() {
  oldFanNum = newFanNum = WorkArea::GetTotalFanNum();
  if (!f_match.cleared) return;
  const TeamParam& team = f_match.myTeam;
  for (int32_t slot = 0; slot < Define::TEAM_MEMBER_NUM; ++slot) {
    const auto& member = team.characterEntities[static_cast<size_t>(slot)];
    // The member in slot 5 gains fans only if memberChanged is set.
    if (member == nullptr || (slot == BENCH && !member->memberChanged)) continue;
    const ClubFanAddInfo* info = Data::GetClubFanAddInfo(member->rarity());
    if (info == nullptr) continue;
    // Three goals with addOver 4 give 3 * 4 + 3 = 15; a FanGetRate of 20 then makes it 18. Equal
    // power takes addOver, and without goals nobody gains.
    const int32_t gain = f_match.score * (f_match.enemyPower < f_match.myPower ? info->addUnder : info->addOver) + f_match.score;
    const int32_t rate = 100 + member->status().param()[CharacterParam::ValueType::FanGetRate];
    member->numFans += Mathf::RoundToInt(static_cast<float>(rate) / 100 * static_cast<float>(gain));
  }
  newFanNum = WorkArea::GetTotalFanNum();
}

void MatchRewards::GrantUnearnedWin() {
  constexpr int32_t FANS = 8, TROPHIES = 30;
  oldFanNum = WorkArea::GetTotalFanNum();
  // The same number for each member, slot 5 included, without regard to goals, rarity or
  // FanGetRate.
  for (const auto& member : f_match.myTeam.characterEntities)
    if (member != nullptr) member->numFans += FANS;
  newFanNum = WorkArea::GetTotalFanNum();
  // What the day's victory leads to there can be played today.
  if (f_match.stage.category == Category::TrainingGround) ReleaseStages(Work().GetUnixTime());
  const auto* found = Work().serverSaveData->trophyDictionary.Find(TrophyEntity::STADIUM_COMMON_ID);
  if (f_match.stage.category != Category::Stadium || found == nullptr) return;
  Reward::Add(Route::GameResult, Define::ITEM_ID_STADIUM_TROPHY, TROPHIES);
  (*found)->numConsecutiveLosses = 0;
  (*found)->numLastWonTrophies = (*found)->num.value();
}

/// A parcel from the fans, if there is still a place for it.
void MatchRewards::EntryGift() {
  const auto& levels = Data::GetClubFanInfoList();
  const int32_t fans = TeamParam(Work().serverSaveData->GetSelectedTeamNo()).GetTotalFan();
  // Searching from the back finds the highest level reached, provided the table rises: with levels
  // at 100, 500 and 1000, 700 fans get the one at 500.
  const auto level =
      std::ranges::find_if(levels.rbegin(), levels.rend(), [fans](const ClubFanInfo* info) { return info->numFans <= fans; });
  ClubEntity& club = *Work().serverSaveData->club;
  const auto place = std::ranges::find(club.gifts, -1, &ClubEntity::Gift::ID);
  // An ID of -1 marks a free place. With none free, or fewer fans than the lowest level asks for,
  // no gift comes.
  if (level == levels.rend() || place == club.gifts.end()) return;
  Lottery lottery;
  for (const ClubFanInfo::Gift& gift : (*level)->giftList)
    if (gift.weight > 0) lottery.Add(gift.ID, gift.weight);
  const ClubGiftInfo* gift = Data::GetClubGiftInfo(lottery.Choice());
  if (gift == nullptr) return;
  // The place is filled and the flags are set after the gift's record has been found, so a draw
  // without a result leaves them untouched.
  place->SetID(gift->ID);
  place->postDate = Work().GetUnixTime();
  presentGet = true;
  rareGift = gift->rareItem;
}

void MatchRewards::GetSpecialReward() {
  // The one of the last match is still there.
  const SpecialRewardChecker* checker = f_match.skipped ? nullptr : Playing().specialRewardChecker.get();
  if (checker == nullptr || f_stageEntity->specialRewardReceiveDate > 0 || !checker->IsGetSpecialReward()) return;
  // Compares the records themselves: a checker that holds another reward than the one this stage
  // offers now is ignored.
  if (checker->info() != Data::GetCanUsedSpecialRewardInfo(f_match.stage.ID)) return;
  const DataInfo::Item& item = checker->info()->item;
  AddDropItem(Route::StageSpecial, {.itemID = item.ID, .numItems = item.num});
  f_stageEntity->specialRewardReceiveDate = Work().GetUnixTime();
}

void MatchRewards::GetStadiumItems() {
  GetSpecialReward();
  const StageInfo& stage = f_match.stage;
  for (const StageInfo::VictoryItem& item : stage.victoryRewardInfos) {
    if (item.ID < 1) continue;
    const bool money = item.ID == Define::ITEM_ID_POINT;
    const bool boosted = f_stageEntity->boostDate > 0 && (money || item.ID == Define::ITEM_ID_STAMINA);
    // Expects SaveWinChain to have counted this victory, hence the 1 taken off: numWins 1, 2 and 3
    // give 1, 2 and 4 times. The lower limit prevents a negative shift.
    const int32_t times = boosted ? 1 << std::clamp<int32_t>(f_stageEntity->numWins - 1, 0, 2) : 1;
    // The campaign rate raises money alone, and not in a kick-about.
    const int32_t num = money && !f_match.soccerBattle ? AddRate(item.num, CampaignRate(stage)) : item.num;
    for (int32_t i = 0; i < times; ++i) AddDropItem(Route::StageVictiory, {.itemID = item.ID, .numItems = num});
  }
  // Drawn once each; neither the chain nor the campaign rate touches these.
  for (const StageInfo::DropItem& item : stage.dropItems)
    if (item.ID > 0 && item.CanUse(Work().GetUnixTime()) && DrawDrop(item.ID, item.probability)) AddDrop(item.ID, item.num);
}

}  // namespace Orvane
