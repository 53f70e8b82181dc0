/*
 * Enters the team of one stage into an empty match state and checks that its loaded numbers give a
 * playable side. The defines go into the state first, then EnterPitch places each member, and
 * UpdateContests follows before the special moves are counted.
 */
#include "match/play/CharacterEntry.h"

#include "match/core/Pools.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/play/SpecialMovePower.h"
#include "player/StarterPlayer.h"
#include "player/strength/TeamParam.h"

namespace Orvane {

using CharacterEntryTest = StarterPlayer;

/// Both sides' real numbers must let them play: pull an arrow, pay for a move, hurt each other.
TEST_F(CharacterEntryTest, TheTeamOfAStageCanPlay) {
  Data::LoadGroupOfTeam(StageCategory::Normal, 280000100);
  // The stage is looked up only after the load has finished.
  store.Wait();
  const StageInfo* stage = Data::GetStageInfo(290000101, Define::DifficultyLevel::Lv1);
  ASSERT_NE(stage, nullptr);
  DefineParams defines;
  for (int32_t type = 0; type < 1024; ++type) {
    const auto paramType = static_cast<Define::ParamType>(type);
    defines.Set(paramType, Data::GetDefineParam(paramType));
  }
  const auto state = std::make_unique<MatchState>();
  // The state keeps a pointer, so defines has to outlive its use.
  state->defines = &defines;
  state->turn.playCount = 2;
  const TeamParam team(TeamParam::Owner::Enemy, stage);
  state->side(GameTeam::Right).characterNum = SIDE_CHARACTER_NUM;
  for (CharacterNo no = SIDE_CHARACTER_NUM; no < CHARACTER_NUM; ++no) {
    // Pitch numbers of the right side start at SIDE_CHARACTER_NUM, the list of the team at 0.
    const CharacterEntity& member = *team.characterEntities[static_cast<size_t>(no - SIDE_CHARACTER_NUM)];
    EnterPitch(*state, no, member, false);
    const CharacterState& character = state->character(no);
    SCOPED_TRACE(character.ID);
    EXPECT_EQ(character.team, GameTeam::Right);
    EXPECT_GT(character.radius, 1);
    EXPECT_LT(character.radius, 6);
    EXPECT_GT(Reaches::GetArrowPullRange(character), Reaches::GetArrowPullRangeMin(*state, character));
    EXPECT_GT(Pools::CalcDamage(*state, no, no, 50, 0), 0);
    // One hit must cost something but not the whole pool.
    EXPECT_LT(Pools::CalcDamage(*state, no, no, 50, 0), character.maxGP);
  }
  UpdateContests(*state, team, stage);
  // Summed over the side, because one usable move of any member is enough.
  int32_t usableMoves = 0;
  for (CharacterNo no = SIDE_CHARACTER_NUM; no < CHARACTER_NUM; ++no) {
    for (int32_t type = 0; type < +Define::SpecialMoveType::Num; ++type)
      usableMoves +=
          Rules::GetNumUsableSpecialMove(*state, no, static_cast<Define::SpecialMoveType>(type), state->character(no).maxTP);
  }
  EXPECT_GT(usableMoves, 0);
}

}  // namespace Orvane
