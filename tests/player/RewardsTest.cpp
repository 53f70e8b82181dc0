/*
 * Covers what happens when the player is given or charged something: telling its kind from the ID,
 * checking whether it fits, storing, converting or mailing it, and paying with it. Adding and
 * consuming change the player's records in place, so the tests set a record close to its limit,
 * act, and read it again. Two helpers are tested along with it: one gives several rewards at once
 * and reports what they brought, the other reserves room for several things before they are given.
 */
#include "framework/Define.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "player/AfterAcquisitionInfo.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/Mail.h"
#include "player/MissionEntities.h"
#include "player/RewardHoldings.h"
#include "player/StageEntities.h"
#include "player/StarterPlayer.h"
#include "player/TeamPossessions.h"

using namespace Orvane;

using RewardsTest = StarterPlayer;

namespace {

/// Two ranks of one character.
struct Copies {
  int32_t lower = -1, higher = -1, baseID = -1;
};

// Looks for the first pair with the same base and different ranks. Without such a pair the fields
// stay at -1, which the caller has to check.
Copies FindCopies() {
  const auto& definitions = *Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None);
  for (const CharacterInfo* lower : definitions)
    for (const CharacterInfo* higher : definitions)
      if (lower->baseID == higher->baseID && lower->rarity < higher->rarity) return {lower->ID, higher->ID, lower->baseID};
  return {};
}

}  // namespace

TEST_F(RewardsTest, TheIDTellsTheKind) {
  // The numbers lie at the edges of the ranges: 109,999,999 is still a character and 110,000,000
  // already a coach. IDs between the ranges, and negative ones, are nothing.
  constexpr std::pair<int32_t, RewardType> CASES[] = {
      {99'999'999, RewardType::None},       {100'000'000, RewardType::Character}, {109'999'999, RewardType::Character},
      {110'000'000, RewardType::Coach},     {130'000'000, RewardType::None},      {389'999'999, RewardType::Coach},
      {399'999'999, RewardType::Manager},   {499'999'999, RewardType::CharacterBase}, {500'000'000, RewardType::None},
      {-1, RewardType::None},               {Define::ITEM_ID_POINT, RewardType::Item}};
  for (const auto& [ID, type] : CASES) EXPECT_EQ(Reward::GetType(ID), type) << ID;
  EXPECT_EQ(Reward::GetItemType(Define::ITEM_ID_POINT), RewardItemType::Point);
  EXPECT_EQ(Reward::GetItemType(110'000'000), RewardItemType::None);
}

TEST_F(RewardsTest, WhatDoesNotFitIsNotGiven) {
  player.home = std::make_shared<HomeEntity>();
  // This leaves room for 9. Of 20 points 9 could be added, so CanAdd refuses the whole amount,
  // while Add fills up to the limit and drops the rest.
  player.home->point = Define::HOME_POINT_MAX - 9;
  EXPECT_EQ(Reward::GetCanAddCount(Define::ITEM_ID_POINT, 20), 9);
  EXPECT_FALSE(Reward::CanAdd(Define::ITEM_ID_POINT, 20));
  Reward::Add(RewardRoute::Mail, Define::ITEM_ID_POINT, 20);
  EXPECT_EQ(player.home->point, Define::HOME_POINT_MAX);
  EXPECT_TRUE(Reward::Consume(RewardRoute::Shop, Define::ITEM_ID_POINT, 1000));
  // More than is left: the payment fails as a whole and takes nothing, so just the first 1000 are
  // gone.
  EXPECT_FALSE(Reward::Consume(RewardRoute::Shop, Define::ITEM_ID_POINT, Define::HOME_POINT_MAX));
  EXPECT_EQ(player.home->point, Define::HOME_POINT_MAX - 1000);
  // A negative price would otherwise hand out points.
  for (const int32_t num : {0, -5}) EXPECT_FALSE(Reward::Consume(RewardRoute::Shop, Define::ITEM_ID_POINT, num));
  // Coins are the backend's.
  EXPECT_FALSE(Reward::Consume(RewardRoute::Shop, Define::ITEM_ID_FREE_GAME_MONEY, 1));
}

TEST_F(RewardsTest, FurtherCopiesMakeACharacterStrongerOrWait) {
  const Copies copies = FindCopies();
  ASSERT_NE(copies.baseID, -1);
  AfterAcquisitionInfo first;
  // The same character stands in two entries, 3 copies and 1. Both report a first meeting and both
  // show the experience reached after all four.
  first.SetInfoAndRewardAdd(RewardRoute::Shop,
                            std::array<AfterAcquisitionInfo::Entry, 2>{{{copies.lower, 3}, {copies.lower, 1}}});
  const auto& character = player.characterDictionary[copies.baseID];
  ASSERT_NE(character, nullptr);
  ASSERT_EQ(first.characterList.size(), 2u);
  for (const auto& copy : first.characterList) {
    EXPECT_TRUE(copy.firstGet);
    EXPECT_EQ(copy.acquiredLimitBreakExp, character->limitBreakExp());
  }
  // The first of the four is he himself.
  const int32_t exp = character->limitBreakExp();
  EXPECT_EQ(exp, 3 * Data::GetLimitBreakExpTableInfo(0)->requiredExp[static_cast<Define::Rarity>(Data::GetCharacterInfo(copies.lower)->rarity)]);
  // A better one waits for the next rank, up to ten; then it turns into items, which come by mail.
  EXPECT_TRUE(Reward::Add(RewardRoute::Gacha, copies.higher, 10).empty());
  EXPECT_EQ(character->GetStock(static_cast<Define::Rarity>(Data::GetCharacterInfo(copies.higher)->rarity))->num, 10);
  const size_t mails = player.mailList.size();
  // The eleventh copy no longer fits. What it turns into comes by mail, one for each returned
  // entry, and his experience stays as it was.
  const auto converted = Reward::Add(RewardRoute::Gacha, copies.higher, 1);
  EXPECT_EQ(player.mailList.size() - mails, converted.size());
  EXPECT_EQ(character->limitBreakExp(), exp);
}

TEST_F(RewardsTest, PaidChallengesGoFirst) {
  const int32_t ticket = Define::ITEM_ID_TRAINING_GROUND_TICKET;
  ASSERT_EQ(Reward::GetItemType(ticket), RewardItemType::TrainingGround);
  Reward::Add(RewardRoute::TrainingGroundChallengeInit, ticket, 5);
  Reward::Add(RewardRoute::TrainingGroundChallengeAdd, ticket, 2);
  const auto& ground = *player.trainingGroundDictionary[ticket];
  EXPECT_EQ(Reward::GetNumPossessions(ticket), 7);
  // Three are spent: the 2 paid ones first, then 1 of the 5 free ones, which leaves 4.
  EXPECT_TRUE(Reward::Consume(RewardRoute::PlayStageOfTrainingGround, ticket, 3));
  EXPECT_EQ(ground.paidChallenges, 0);
  EXPECT_EQ(ground.freeChallenges, 4);
  // The next day fills up, and adds nothing to what is left.
  Reward::Add(RewardRoute::TrainingGroundChallengeInit, ticket, 5);
  EXPECT_EQ(ground.freeChallenges, 5);
}

TEST_F(RewardsTest, AMailTellsWhereItComesFromAndHowLongItWaits) {
  EXPECT_FALSE(Mail::CreateLoginBonus("", Define::ITEM_ID_POINT, 1000, 7, 3).has_value());
  ASSERT_EQ(player.mailList.size(), 1u);
  const MailEntity& mail = *player.mailList.front();
  EXPECT_EQ(mail.textParams[1], 3);
  EXPECT_TRUE(mail.expirationDateEnabled);
  Mail::CreateClubGift(110'000'000, 1);
  EXPECT_FALSE(player.mailList.back()->expirationDateEnabled);
  // The backend hands out what has a key.
  const auto claim = Mail::CreateLoginBonus("login.7", Define::ITEM_ID_POINT, 1000, 7, 3);
  ASSERT_TRUE(claim.has_value());
  EXPECT_EQ(claim->achievementKey, "login.7");
  EXPECT_EQ(player.mailList.size(), 2u);
}

TEST_F(RewardsTest, ThingsThatFitAloneNeedNotFitTogether) {
  std::vector<int32_t> kinds;
  for (const EquipmentInfo* info : Data::GetEquipmentInfoList()) kinds.push_back(info->ID);
  ASSERT_GE(kinds.size(), 2u);
  // One place is left in the list.
  for (int32_t i = 1; i < Define::EQUIPMENT_MAX; ++i)
    player.equipmentList.push_back(std::make_shared<EquipmentEntity>(kinds[0], 0, -1));
  RewardRoom room;
  EXPECT_TRUE(room.Take(kinds[0], 1));
  // The room remembers what it has promised; the player has received nothing yet. So CanAdd still
  // sees the free place, while the room has already given it away.
  EXPECT_TRUE(Reward::CanAdd(kinds[1], 1));
  EXPECT_FALSE(room.Take(kinds[1], 1));

  player.home = std::make_shared<HomeEntity>();
  player.home->point = Define::HOME_POINT_MAX - 9;
  // Cut down to 32 bits this amount would be 0 and seem to fit. The refusal also reserves nothing,
  // since the 9 that are free can still be taken afterwards.
  EXPECT_FALSE(room.Take(Define::ITEM_ID_POINT, static_cast<int64_t>(1) << 32));
  EXPECT_TRUE(room.Take(Define::ITEM_ID_POINT, 9));
  EXPECT_FALSE(room.Take(Define::ITEM_ID_POINT, 1));
}
