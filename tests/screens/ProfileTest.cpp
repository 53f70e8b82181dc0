// How far characters have come, and who could show a special move.
#include "../repository/NewGame.h"
#include "masterdata/Clips.h"
#include "match/clips/OwnedCasting.h"
#include "player/NewPlayer.h"
#include "screens/profile/GrowthRates.h"

namespace Orvane {

// Checks the growth gauges and the casting of clip roles against the characters a new player owns.
// The constructor gives the first team and then gathers the characters from the player's
// dictionary, so the list keeps the dictionary's order. Both tests lean on that list: the gauges
// take its front, and the casting expects the earliest entries to be chosen first.
struct ProfileTest : NewGame {
  ProfileTest() {
    GiveFirstTeam();
    for (const auto& [ID, character] : session.player.characterDictionary) characters.push_back(character);
  }

  OwnedCharacters characters;
};

TEST_F(ProfileTest, GaugesAreFullForWhoCannotGetBetter) {
  // Two copies of one character go to opposite ends, so a difference between the gauges comes from
  // growth alone.
  const std::shared_ptr<CharacterEntity> beginner = characters.front()->CreateCopy(), best = characters.front()->CreateCopy();
  beginner->SetExp(0);
  for (const auto type : {StrengtheningEXPType::GP, StrengtheningEXPType::Kick}) beginner->SetStrengtheningExps(type, 0);
  best->SetMaxParameter();
  const GrowthRates first(*beginner), last(*best);
  EXPECT_EQ(first.power, 0);
  EXPECT_EQ(first.limitBreak, 0);
  EXPECT_GE(last.power, 1);
  EXPECT_EQ(last.limitBreak, 1);
  EXPECT_EQ(last.specialMove, 1);
  // Only the experience goes back to 0; the strengthening stays at its maximum.
  best->SetExp(0);
  EXPECT_LT(GrowthRates(*best).power, 1) << "levels count as well";
}

TEST_F(ProfileTest, RolesOfAClipGoToTheFirstWhoFits) {
  using enum Define::ActorConditionType;
  ASSERT_GE(characters.size(), 4u);
  const auto role = [](Define::ActorConditionType condition) {
    ClipActorInfo info;
    info.type = Define::ActorType::Main;
    info.conditionType = condition;
    return info;
  };
  ClipActorInfo selected = role(SelectedPlayer), other = role(ClosestToPlayer), same = role(ActorNo1Player),
                anybody = role(HasSpecialMoves), against = role(ClosestToBall);
  // This role is Sub while the cast asks for Main, so five roles give four entries.
  against.type = Define::ActorType::Sub;
  const BaseClipDirector::ActorInfos roles{&selected, &other, &same, &anybody, &against};
  const auto cast = CastOwnedCharacters(roles, characters, nullptr, Define::ActorType::Main);
  ASSERT_EQ(cast.size(), 4u) << "opponents are cast by themselves";
  EXPECT_EQ(cast.at(0), characters[0]);
  EXPECT_EQ(cast.at(1), characters[1]);
  // ActorNo1Player shares the character of SelectedPlayer, while the other two roles need somebody
  // not yet cast.
  EXPECT_EQ(cast.at(2), characters[0]);
  EXPECT_TRUE(cast.at(3) != characters[0] && cast.at(3) != characters[1]);
  EXPECT_EQ(CastOwnedCharacters(roles, {characters[0]}, nullptr, Define::ActorType::Main).size(), 2u)
      << "nobody is left for the others";
}

}  // namespace Orvane
