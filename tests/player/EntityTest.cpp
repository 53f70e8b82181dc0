/*
 * Exercises the player's records directly, without a backend. The first tests cover what the
 * records share: counting unsaved changes, taking them back, and holding values within their
 * limits. The later ones cover rules of single records: merging match results, recovering stamina
 * over time, and growing a character through experience, ranks, limit breaks and further copies.
 * Store marks the current values as saved, and the number of differences is measured against that
 * state, so where Store is called decides what a test counts.
 */
#include "player/Entity.h"

#include <gtest/gtest.h>

#include "player/BattleRecords.h"
#include "player/HomeEntities.h"
#include "player/ItemEntities.h"
#include "player/MissionEntities.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/StarterPlayer.h"
#include "player/TeamPossessions.h"

using namespace Orvane;

TEST(EntityTest, ChangesCountUntilTheyAreSavedOrTakenBack) {
  LoginEntity login;
  EXPECT_GT(login.GetNumDiffrences(), 0) << "a new record is not saved yet";
  login.Store();
  EXPECT_EQ(login.GetNumDiffrences(), 0);
  login.total = 5;
  login.total = 6;
  // Fields are counted, not writes: total was written twice and makes one difference.
  EXPECT_EQ(login.GetNumDiffrences(), 1);
  // What may wait does not hide what may not, in either order.
  login.lastUpdateDate = 100;
  login.lastUpdateDate = 0;
  EXPECT_EQ(login.GetNumDiffrences(Entity::SavePriority::High), 1);
  // Zero is the stored value, so total no longer differs. What remains is the date, which has low
  // priority.
  login.total = 0;
  login.lastUpdateDate = 100;
  EXPECT_EQ(login.GetNumDiffrences(Entity::SavePriority::High), 0);
  EXPECT_EQ(login.GetNumDiffrences(Entity::SavePriority::Low), 1);
  login.comebackLoginBonusIDs[3] = 7;
  login.Restore();
  EXPECT_EQ(login.comebackLoginBonusIDs[3], -1);
  EXPECT_EQ(login.lastUpdateDate, 0);
  EXPECT_EQ(login.GetNumDiffrences(), 0);
}

TEST(EntityTest, ValuesStayWithinTheirRange) {
  ProfileEntity profile;
  // Ten characters go in and eight stay. The limit counts characters, not bytes, so no character
  // is cut in half.
  profile.name = "あいうえおかきくけこ";
  EXPECT_EQ(profile.name.value(), "あいうえおかきく");
  TeamEntity team(3);
  EXPECT_EQ(team.teamName.value(), "チーム名");
  team.SetEquipmentUniqueID(77, 0, 1);
  team.SetEquipmentUniqueID(77, 5, 0);
  // The same piece sits on two members, and removing it by its unique ID empties both places.
  team.RemoveEquipment(77);
  EXPECT_EQ(team.GetEquipmentUniqueID(0, 1), -1);
  EXPECT_EQ(team.GetEquipmentUniqueID(5, 0), -1);
  TrophyEntity trophy(0);
  trophy.num += std::numeric_limits<int32_t>::max();
  EXPECT_EQ(trophy.num, 6999);
  OneTimeRecordEntity record(10000);
  // Flags are packed 32 to a number: 1023 / 32 is 31 and 1023 % 32 is 31, the sign bit of the last
  // number, hence the smallest int32_t below. 1024 and -1 lie outside and are ignored.
  record.SetFlag(1023);
  record.SetFlag(1024);
  record.SetFlag(-1);
  EXPECT_TRUE(record.IsFlagSet(1023));
  EXPECT_EQ(record.flags[31], std::numeric_limits<int32_t>::min());
  EXPECT_FALSE(record.IsFlagSet(-1));
}

TEST(EntityTest, TheBetterOfTwoMatchesIsKept) {
  BestBattleRecordEntity best(5), match(-1);
  best.maxTotalPowers[1] = match.maxTotalPowers[1] = 500;
  best.maxTotalPowersCharacterIDs[1] = 1;
  match.maxTotalPowersCharacterIDs[1] = 2;
  match.numScores = 3;
  best.Compare(match);
  EXPECT_EQ(best.numScores, 3);
  EXPECT_EQ(best.maxTotalPowersCharacterIDs[1], 1) << "of equals the earlier one stays";
  TotalBattleRecordEntity total(0), copy(1);
  total.numPasses = 60000;
  total.numScores[2] = 4;
  // CopyTo overwrites the ID too, so copy changes from 1 to 0. Add then doubles the 60000 passes
  // to 120000, which is held at 99999.
  total.CopyTo(copy);
  copy.Add(total);
  EXPECT_EQ(copy.ID, 0);
  EXPECT_EQ(copy.numPasses, 99999);
  EXPECT_EQ(copy.numScoresTotal(), 0) << "own goals do not count";
}

namespace {
class PlayerTest : public StarterPlayer {};
}  // namespace

TEST_F(PlayerTest, StaminaComesBackPointByPoint) {
  HomeEntity home;
  home.staminaRecoveryTime = 300;
  // A date and a stamina go in; the expected stamina and the date from which the next wait counts
  // come out. With 300 seconds a point, 1299 is one second short and 1300 gives a point. At 1450
  // one point is given and the 150 seconds left over still count, from 1300. From 4, stamina stops
  // at 5 although 700 seconds have passed. A clock that went back to 900 restarts the wait there.
  struct {
    int32_t stamina;
    int64_t at;
    int32_t expected;
    int64_t from;
  } const cases[] = {{3, 1299, 3, 1000}, {3, 1300, 4, 1300}, {2, 1599, 3, 1599},
                     {2, 1450, 3, 1300}, {4, 1700, 5, 1000}, {3, 900, 3, 900}};
  for (const auto& [stamina, at, expected, from] : cases) {
    home.SetStamina(stamina);
    // Set after the stamina, because SetStamina can itself write this date, as the check further
    // down shows.
    home.lastStaminaRecoveryDate = 1000;
    home.UpdateStaminaRecovery(at);
    EXPECT_EQ(home.stamina(), expected) << at;
    EXPECT_EQ(home.lastStaminaRecoveryDate, from) << at;
  }
  home.SetStamina(20);
  // With 20 there is nothing to recover, so no wait runs and the date is 0. Falling to 4 starts
  // one at the current time.
  home.UpdateStaminaRecovery(5000);
  EXPECT_EQ(home.lastStaminaRecoveryDate, 0);
  home.SetStamina(4);
  EXPECT_EQ(home.lastStaminaRecoveryDate, Work().GetUnixTime());
  home.staminaRecoveryTime = 0;
  home.UpdateStaminaRecovery(Work().GetUnixTime() + 1000);
  EXPECT_EQ(home.stamina(), 4) << "nothing comes back in no time";
  EXPECT_EQ(home.lastStaminaRecoveryDate, Work().GetUnixTime() + 1000);
}

TEST_F(PlayerTest, CharactersGrow) {
  auto character = Own(490000100, {.rarity = 2});
  character->Store();
  EXPECT_EQ(character->level(), 1);
  const int32_t GP = character->status().totalParam().GP();
  // Exactly the experience for level 10, so taking a single point away drops the character to
  // level 9.
  character->AddExp(CharacterEntity::ToExp(character->rarity(), 10), RewardRoute::GameResult, false);
  EXPECT_EQ(character->level(), 10);
  character->AddExp(-1, RewardRoute::GameResult, false);
  EXPECT_EQ(character->level(), 9);
  EXPECT_GT(character->status().totalParam().GP(), GP);
  // Added to experience that is already there, this exceeds 32 bits. The result must still be the
  // highest level, not a negative sum.
  character->AddExp(std::numeric_limits<int32_t>::max(), RewardRoute::GameResult, false);
  EXPECT_EQ(character->level(), character->maxLevel());
  character->IncreaseRarity(Define::Rarity::B, RewardRoute::CharacterRarityUp, false);
  EXPECT_EQ(character->level(), 1);
  // A rank below the current one is ignored, so the character stays at B.
  character->IncreaseRarity(Define::Rarity::D, RewardRoute::CharacterRarityUp, false);
  EXPECT_EQ(character->rarity(), Define::Rarity::B);

  // A limit break that is complete, of a character, of its move and of a coach.
  character->SetLimitBreakExp(character->maxLimitBreakExp());
  EXPECT_EQ(character->limitBreakCount(), 9);
  for (int32_t count = 0; count < 10; ++count) {
    SCOPED_TRACE(count);
    // Each count from 0 to 9 is turned into experience and back, and must come out the same.
    character->specialMoves()[0]->SetNumLimitBreaks(count);
    EXPECT_EQ(character->specialMoves()[0]->limitBreakCount(), count);
    EXPECT_EQ(CoachEntity(110010000, CoachEntity::CalcLimitBreakFromLimitBreakExp(count)).limitBreakCount(), count);
  }

  // Further copies: an emptied kind goes, and that counts.
  const CharacterInfo* copy = Data::GetCharacterInfoList(CharacterInfoType::Definition, Define::DifficultyLevel::None)->front();
  character->AddStock(copy->ID, 12);
  EXPECT_EQ(character->GetStock(static_cast<Define::Rarity>(copy->rarity))->num, 10);
  // Saved here so that the differences below come from emptying the stock alone.
  character->Store();
  character->ConsumeStock(copy->ID, 10);
  EXPECT_EQ(character->GetNumDiffrences(), 2);
  EXPECT_EQ(character->GetStock(static_cast<Define::Rarity>(copy->rarity)), nullptr);

  // A move outlives its character without reaching for it.
  const auto move = character->specialMoves()[0];
  // The dictionary and the local pointer both hold the character, so both must let go before the
  // move loses its parent. Setting experience afterwards has to cope with a null parent.
  player.characterDictionary.clear();
  character.reset();
  EXPECT_EQ(move->parentCharacter(), nullptr);
  move->SetLimitBreakExp(0);
}
