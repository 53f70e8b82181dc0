/*
 * Builds teams from stage data and from the player's own characters and checks the values they
 * bring to a match. `BuildTeam` registers team 0, from which `TeamParam` is then made. Its members
 * are the player's own character objects and not copies, so a lent level, a power limit or a pair
 * of shoes acts on them until it is taken back. Several tests therefore note values first and
 * compare them again at the end. The last two tests do without a team and check the arithmetic of
 * corrections and the bounds of points.
 */
#include "player/strength/TeamParam.h"

#include "masterdata/Stages.h"
#include "player/StarterPlayer.h"
#include "player/TeamPossessions.h"

using namespace Orvane;
using Category = TeamParam::MemberCategory;
using ValueType = CharacterParam::ValueType;
using CorrectionType = CharacterStatus::CorrectionType;

namespace {
class TeamParamTest : public StarterPlayer {
 protected:
  /// The player's team 0: five on the pitch, one on the bench, the first as captain.
  void BuildTeam() {
    auto team = std::make_shared<TeamEntity>(0);
    for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) {
      const CharacterInfo* person = (*Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None))[i];
      // Experience rises by 2000 from member to member, from 0 for the first to 10000 for the
      // sixth, so the members differ in strength. The first stays a beginner, which the equipment
      // test relies on.
      Own(person->ID, {.rarity = 3, .exp = 2000 * i, .levelCap = 1});
      team->memberIDs[i] = person->ID;
    }
    team->captainID = team->memberIDs[0];
    player.teamDictionary.Add(0, team);
  }
};
}  // namespace

TEST_F(TeamParamTest, BothTeamsOfAStageComeToTheMatchComplete) {
  Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
  store.Wait();
  const StageInfo* stage = Data::GetStageInfo(290000101, Define::DifficultyLevel::Lv1);
  ASSERT_NE(stage, nullptr);
  // Not initialised here. The loop fills both places, using the owner's number as index, before
  // they are compared.
  std::array<int32_t, 2> powers;
  for (const auto owner : {TeamParam::Owner::Myself, TeamParam::Owner::Enemy}) {
    const TeamParam team(owner, stage);
    SCOPED_TRACE(team.playerName);
    int32_t captains = 0;
    for (const auto& member : team.characterEntities) {
      ASSERT_NE(member, nullptr);
      EXPECT_EQ(member->level(), member->info()->level);
      EXPECT_GT(member->CalcSpecialMovePower(), 0);
      // Adds 1 for a captain and 0 for others, so the sum below is the number of captains.
      captains += member->status().becameCaptain();
    }
    EXPECT_EQ(captains, 1);
    EXPECT_EQ(team.characterEntities[0]->placementFieldPosition(), Define::FieldPosition::GK);
    // Places 0 to 4 are on the pitch; 5 is the bench and has no position.
    EXPECT_EQ(team.characterEntities[5]->placementFieldPosition(), Define::FieldPosition::None);
    powers[static_cast<size_t>(owner)] = team.CalcTeamPower(Category::All, true);
    EXPECT_EQ(powers[static_cast<size_t>(owner)],
              team.CalcTeamPower(Category::Main, true) + team.CalcTeamPower(Category::Bench, true));
    EXPECT_NE(TeamParam::FindTeamClassInfo(powers[static_cast<size_t>(owner)]), nullptr);
  }
  // Neither team may be twice as strong as the other. The halves are rounded down: 501 against
  // 1000 passes because 501 > 500, while 500 fails.
  EXPECT_GT(powers[0], powers[1] / 2);
  EXPECT_GT(powers[1], powers[0] / 2);
}

TEST_F(TeamParamTest, TheOwnTeamPlaysWithTheOwnCharacters) {
  BuildTeam();
  // This index does not count like `characterEntities`: clearing entry 1 leaves place 4 empty, and
  // the bench at 5 stays filled.
  player.teamDictionary[0]->fieldPositionIndexs[1] = -1;  // an empty place
  TeamParam team(0);
  // Compares pointers, so it has to be the very same object.
  EXPECT_EQ(team.characterEntities[0], player.characterDictionary[team.teamEntity->memberIDs[0]]);
  EXPECT_EQ(team.characterEntities[4], nullptr);
  EXPECT_NE(team.characterEntities[5], nullptr);
  EXPECT_TRUE(team.characterEntities[0]->status().IsCaptainCorrected());

  // Play spends the live values, wherever they stand, and totals that are worked out anew leave them alone.
  CharacterStatus& status = team.characterEntities[0]->status();
  team.InitGPAndTP();
  // With syncing on, the total would replace the spent value, as happens to the 7 at the end of
  // this test once lock and syncing are set back.
  team.SyncTotalParam(false);
  team.LockTotalParam(true);
  CharacterParam place;
  // From here on `param()` works on `place`, which is why the 7 set next appears there. `place`
  // has to live until `TakeBackParam`, which brings the value home.
  status.LendParam(place);
  status.param().SetGP(7);
  status.CalcTotalParam();
  EXPECT_EQ(place.GP(), 7);
  status.TakeBackParam();
  EXPECT_EQ(status.param().GP(), 7);
  // Who has come on keeps the place, though the pause shows the team as it was chosen.
  team.characterEntities[5]->SetPlacementFieldPosition(Define::FieldPosition::FW);
  // A second `TeamParam` for team 0 works on the same characters, so making it must not undo the
  // position just given to the one from the bench.
  TeamParam(0).InitGPAndTP();
  EXPECT_EQ(team.characterEntities[5]->placementFieldPosition(), Define::FieldPosition::FW);
  team.LockTotalParam(false);
  team.SyncTotalParam(true);
  EXPECT_EQ(status.param().GP(), status.totalParam().GP());
}

TEST_F(TeamParamTest, ShoesActAsLongAsTheyAreWorn) {
  constexpr int32_t CREAKY_BOOTS = 360140031;
  BuildTeam();
  const auto character = player.characterDictionary[player.teamDictionary[0]->memberIDs[4]];
  // Copied as a number, because the total changes under the same status object when the boots are
  // put on. The test asks for no recalculation, so `SetEquipmentEntity` itself has to bring the
  // total up to date.
  const int32_t dribble = character->status().totalParam().stepPointDribble();
  character->SetEquipmentEntity(0, std::make_shared<EquipmentEntity>(CREAKY_BOOTS, 0, 1));
  EXPECT_GT(character->status().totalParam().stepPointDribble(), dribble);
  EXPECT_FALSE(character->status().movedAfterPass);
  character->SetEquipmentEntity(0, nullptr);
  EXPECT_TRUE(character->status().movedAfterPass);
}

TEST_F(TeamParamTest, EquipmentDoesNothingUntilItsWearerCanUseIt) {
  // One acts in contests, the other on values. They take levels 21 and 11.
  constexpr int32_t LUCKY_KNOT = 360130051, ANVIL_BOOTS = 360140041;
  BuildTeam();
  // The member without experience, who is below both of the levels named above.
  CharacterEntity& character = *player.characterDictionary[player.teamDictionary[0]->memberIDs[0]];
  // Reads both effects afresh at each call, so one comparison covers both pieces.
  const auto gains = [&] {
    return std::pair(character.GetEquipmentValue(Define::EquipmentEffectType::SpecialMoveSuccessRate, -1),
                     character.status().totalParam().damageGivenRatePercentage());
  };
  const auto before = gains();
  character.SetEquipmentEntity(0, std::make_shared<EquipmentEntity>(LUCKY_KNOT, 0, 1));
  character.SetEquipmentEntity(1, std::make_shared<EquipmentEntity>(ANVIL_BOOTS, 0, 2));
  EXPECT_EQ(gains(), before);
  // A match may lend him the level.
  character.EnableCharacterLevelForce({.Level = 30, .Rarity = Define::Rarity::A, .LimitBreak = 2, .SpecialMoveLevel = 1});
  EXPECT_GT(gains().first, before.first);
  EXPECT_GT(gains().second, before.second);
  character.DisableCharacterLevelForce();
  EXPECT_EQ(gains(), before);
}

TEST_F(TeamParamTest, FriendBattleRulesGiveBackWhatTheyTook) {
  BuildTeam();
  TeamParam team(0);
  // Lists seven values for each member in a fixed order, so two snapshots can be compared as plain
  // vectors.
  const auto saved = [&] {
    std::vector<int32_t> values;
    for (const auto& member : team.characterEntities)
      for (const int32_t value : {+member->rarity(), member->exp(), member->level(), member->limitBreakExp(), member->levelCap(),
                                  member->GetStrengtheningExps(StrengtheningEXPType::Kick), member->status().totalParam().GP()})
        values.push_back(value);
    return values;
  };
  for (const auto& member : team.characterEntities) member->SetStrengtheningExps(StrengtheningEXPType::GP, 200);
  // Makes one member stand out, so that the limit has something to cut. The snapshot is taken
  // after this, as these points belong to the state that has to come back.
  team.characterEntities[3]->SetStrengtheningExps(StrengtheningEXPType::GP, 5000);
  const auto before = saved();

  const auto weakest = team.FindMinPowerCharacter(Category::All);
  for (const auto& member : team.characterEntities) {
    // Both numbers are read before the limit is applied, since it changes the power they are
    // worked out from.
    const int32_t over = member->CalcPowerLimitReduceValue(weakest.get(), 1), power = CharacterEntity::CalcTotalPower(*member);
    member->CalcCharacterPowerLimit(weakest.get(), 1);
    // Everyone but the weakest is marked as limited, even a member from whom nothing had to be
    // taken. The next check allows for that: power must fall only where `over` is above 0.
    EXPECT_EQ(member->IsUsedCharacterPowerLimit(), member != weakest);
    EXPECT_TRUE(over <= 0 || CharacterEntity::CalcTotalPower(*member) < power);
  }
  team.DisableCharacterPowerSync();
  EXPECT_EQ(saved(), before);

  team.EnableCharacterLevelForce({.Level = 30, .Rarity = Define::Rarity::A, .LimitBreak = 2, .SpecialMoveLevel = 1});
  for (const auto& member : team.characterEntities) {
    EXPECT_EQ(member->level(), 30);
    EXPECT_EQ(member->limitBreakCount(), 2);
  }
  team.DisableCharacterLevelForce();
  EXPECT_EQ(saved(), before);
}

TEST_F(TeamParamTest, RatesAreSharesOfWhatFixedCorrectionsHaveMade) {
  CharacterEntity character(490000100);
  CharacterStatus& status = character.status();
  for (int32_t type = 0; type < +CorrectionType::Num; ++type) status.InitParamCorrection(static_cast<CorrectionType>(type));
  const int32_t info = status.infoParam().GP();
  // Recalculates first, then leaves out the share that comes from step points, so the numbers
  // below consist of base value and corrections alone.
  const auto total = [&] {
    status.CalcTotalParam();
    return status.totalParam().GP() - status.stepPointEqualityParam().GP();
  };
  // Fills the base value up to exactly 200, whatever the master data says, so that the percentages
  // are easy to follow.
  status.AddParamCorrectionFixed(CorrectionType::Level, ValueType::GP, 200 - info);
  EXPECT_EQ(total(), 200);
  status.AddParamCorrectionRate(CorrectionType::Coach, ValueType::GP, 10);
  // The last argument is an upper bound for the gain: 50% of 200 would be 100, but 30 is added. It
  // does not hold back a loss: -5% with bound 1 still takes 10. Each rate is a share of 200 and
  // not of what the rate before it has made, so the order does not matter.
  status.AddParamCorrectionRate(CorrectionType::Kizuna, ValueType::GP, 50, 30);
  status.AddParamCorrectionRate(CorrectionType::Skill, ValueType::GP, -5, 1);
  EXPECT_EQ(total(), 200 + 20 + 30 - 10);
  // Sets the coach's 20 aside, so 240 falls to 220 until it is restored.
  status.StoreParamCorrection(CorrectionType::Coach, true);
  EXPECT_EQ(total(), 220);
  status.RestoreParamCorrection(CorrectionType::Coach);
  EXPECT_EQ(total(), 240);

  // Who has no such aura has no such pool.
  status.AddParamCorrectionFixed(CorrectionType::Level, ValueType::KP, 50);
  // Called for the recalculation; the result is not needed.
  total();
  EXPECT_EQ(status.totalParam().KP(), 0);
  // What a skill gives to the team reaches the others through the team's sums.
  status.AddParamCorrectionFixed(CorrectionType::TeamSkill, ValueType::ResistBurn, 8);
  total();
  EXPECT_EQ(status.teamParam()[ValueType::ResistBurn], 8);
  EXPECT_EQ(status.totalParam()[ValueType::ResistBurn], 8);
}

TEST_F(TeamParamTest, PointsStayWithinTheirBounds) {
  TeamPoints points;
  points.SetScore(120);
  EXPECT_EQ(points.score(), 99);
  points.maxTTP = 100;
  points.SetTTP(130);
  points.SetAddTTP(-3);
  EXPECT_EQ(points.TTP(), 100);
  EXPECT_EQ(points.addTTP(), 0);
  // The lower bound goes before the upper one: 5 is cut to -2 by the maximum, and 0 is what
  // remains.
  points.maxTTP = -2;  // tactics that cost nothing
  points.SetTTP(5);
  EXPECT_EQ(points.TTP(), 0);
}
