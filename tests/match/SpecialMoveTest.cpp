/*
 * These tests check the rules of special moves without playing a match: how resource names are
 * made, who can be a partner, who wins a contest, and how the data of a player or a stage becomes
 * the state that a match works on. The first two build their records by hand, so their results
 * depend on the values written here. The last two read master data, and compare the converted
 * state with the powers that the team and its members report themselves.
 */
#include "framework/WorkArea.h"
#include "masterdata/Figures.h"
#include "masterdata/Stages.h"
#include "match/core/Turns.h"
#include "match/play/SpecialMovePower.h"
#include "player/StarterPlayer.h"
#include "player/strength/BasePower.h"
#include "player/strength/TeamParam.h"

using namespace Orvane;
using Define::ClipBranchDirection;

namespace {
// The empty class gives these tests a suite name of their own, while the store and the helpers
// come from its base.
class SpecialMoveTest : public StarterPlayer {};
}  // namespace

TEST_F(SpecialMoveTest, NamesFollowTheClip) {
  SpecialMoveClipInfo clip;
  // ID and file ID differ on purpose. The names below contain the file ID, so a mix-up of the two
  // would show.
  clip.ID = 110100102;
  clip.fileID = 110100101;
  clip.type = Define::SpecialMoveType::Shoot;
  clip.branchType = Define::ClipBranchType::ShootedDirectionLeftAndRightAndFront;
  clip.highgradeLine = Define::SpecialMoveHighgradeLine::A;
  // Just one series has a telop of its own. For the other one the expected name ends in 00 instead
  // of 01.
  clip.existsTelopResources[+Define::MainSeries::EpisodeVaro] = true;
  SpecialMoveGradeInfo grades;
  // Grade 1 leads to 7 and thus to the texture 07. Grade 0 holds -1 and grade 6 lies beyond the
  // two values, and both give an empty name.
  grades.stages = {-1, 7};
  clip.specialMoveGradeInfo = &grades;
  using S = SpecialMove;
  const std::pair<std::string, std::string> names[] = {
      {S::GetTelopEffectPrefabName(&clip, Define::MainSeries::EpisodeVaro), "MenuPrefabs/Telops/Specials/Shoots/001/effect_telop_110100101"},
      {S::GetTelopEffectPrefabName(&clip, Define::MainSeries::EpisodeTovik), "MenuPrefabs/Telops/Specials/Shoots/001/effect_telop_110100100"},
      {S::GetClipPrefabName(&clip), "SpritePrefabs/Effects/Specials/Shoots/001/effect_special_110100101"},
      {S::GetTimelineName(&clip, ClipBranchDirection::Front), "Timelines/Specials/Shoots/001/timeline_special_110100101_center"},
      {S::GetSoundSheetName(&clip), "Sounds/SE_SP_1001"},
      {S::GetTelopEffectHighgradeTextureName(&clip, 1), "Textures/Highgrades/texture_highgrade_07"},
      {S::GetTelopEffectHighgradeTextureName(&clip, 0), ""},
      {S::GetTelopEffectHighgradeTextureName(&clip, 6), ""},
      {S::GetTimelineName(nullptr, ClipBranchDirection::Front), ""}};
  for (const auto& [name, expected] : names) EXPECT_EQ(name, expected);
  EXPECT_EQ(S::GetSoundSheetNo(clip), 280100101);
  clip.branchType = Define::ClipBranchType::DominantFoot;
  EXPECT_TRUE(S::GetTimelineName(&clip, ClipBranchDirection::None).ends_with("_right"));
}

TEST_F(SpecialMoveTest, PartnersMeetEveryKindOfCondition) {
  SpecialMovePartnerConditionInfo partner;
  partner.conditionInfoList = {{Define::SpecialMovePartnerCondition::Attribute, {+Define::Attribute::Wind, +Define::Attribute::Fire}, 2},
                               {Define::SpecialMovePartnerCondition::Sex, {+Define::Sex::Female}, 1}};
  CharacterInfo user, forest, man, fits;
  // Everybody starts out fitting both conditions, and two of them are then spoiled in one point
  // each.
  for (CharacterInfo* info : {&user, &forest, &man, &fits}) {
    info->attribute = Define::Attribute::Fire;
    info->sex = Define::Sex::Female;
  }
  forest.attribute = Define::Attribute::Forest;
  man.sex = Define::Sex::Male;
  const std::array<CharacterInfo*, 5> team{&user, nullptr, &forest, &man, &fits};
  // The search has to skip the user, who would fit himself, and the empty place. The second
  // condition rules out the man and the first one the forest type, which leaves the last.
  EXPECT_EQ(SpecialMove::FindCharacterSatisfyPartnerCondition(&user, team, &partner), &fits);
  // A partner record without conditions finds nobody, rather than everybody.
  partner.conditionInfoList.clear();
  EXPECT_EQ(SpecialMove::FindCharacterSatisfyPartnerCondition(&user, team, &partner), nullptr);
}

TEST_F(SpecialMoveTest, ATieGoesToTheShot) {
  const GameTeam mine = Work().GetMyTeam(), other = Work().GetEnemyTeam();
  // The result is told from my side: at 10 against 10 my shot succeeds, and a shot of the others
  // means failure for me. With 9 against 10 both turn around.
  for (const auto& [shoot, keep, team, successed] :
       {std::tuple{10, 10, mine, true}, {10, 10, other, false}, {9, 10, mine, false}, {9, 10, other, true}}) {
    auto* contest = store.owner->AddTask(MakeTask<SpecialMovePowerCompare>(shoot, keep, team));
    EXPECT_EQ(contest->IsSuccessed(), successed);
    // The winner is known as soon as the task is added, while the task itself still has to run.
    EXPECT_FALSE(contest->IsFinished());
  }
}

TEST_F(SpecialMoveTest, AMemberBringsItsMovesAndTraitsToTheMatch) {
  const CharacterInfo* person = (*Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None))[0];
  const auto character = Own(person->ID, {.rarity = 3, .levelCap = 1});
  // He is the whole team, so his affiliation has to match.
  const std::array<std::shared_ptr<CharacterEntity>, 1> team{character};
  const ContestTraits traits = ToContestTraits(*character, team, false, nullptr);
  EXPECT_NE(traits.successProbabilityInfo, nullptr);
  EXPECT_TRUE(traits.affiliationMatchesTeam);
  EXPECT_GT(traits.stepPowers[Define::SpecialMoveType::Shoot], 0);
  const auto& specialMove = *character->specialMoves()[0];
  ASSERT_NE(specialMove.info, nullptr);
  const UsableMove move = ToUsableMove(specialMove, *character);
  CharacterState state;
  // Level and parameters are all that is copied into the state, and they have to be enough for the
  // match to reach the same base power as the player's own data.
  state.level = character->level();
  state.param = character->status().param();
  EXPECT_FLOAT_EQ(Powers::CalcBasePower(state, move), CalcBasePower(specialMove, *character, false));
}

TEST_F(SpecialMoveTest, ASideBringsAllThatContestsAskFor) {
  Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
  // The group is loaded in the background, and the stage can be looked up once that is done.
  store.Wait();
  const StageInfo* stage = Data::GetStageInfo(290000101, Define::DifficultyLevel::Lv1);
  ASSERT_NE(stage, nullptr);
  const TeamParam team(TeamParam::Owner::Enemy, stage);
  const auto state = std::make_unique<MatchState>();
  // The number comes first, because the list of the side's characters is taken after it. Their IDs
  // then follow the order of the team, before the contests are worked out.
  state->side(team.GetTeam()).characterNum = SIDE_CHARACTER_NUM;
  const auto side = Turns::Characters(*state, team.GetTeam());
  for (size_t i = 0; i < side.size(); ++i) side[i].ID = team.characterEntities[i]->ID();
  UpdateContests(*state, team, stage);
  EXPECT_EQ(state->side(team.GetTeam()).teamPower, team.CalcTeamPower(TeamParam::MemberCategory::All, true));
  for (const CharacterState& character : side) {
    EXPECT_NE(character.contest.successProbabilityInfo, nullptr);
    EXPECT_GE(character.moveNum, CharacterState::OWN_MOVE_NUM);
    EXPECT_GT(character.moves[0].power, 0);
    EXPECT_GT(character.moves[0].stepPower, 0);
  }
}
