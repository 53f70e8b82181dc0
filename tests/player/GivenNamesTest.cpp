/*
 * Built-in names are read in English, while names a player may have typed come back unchanged,
 * even when they look much like built-in ones.
 */
#include "player/GivenNames.h"
#include "player/StarterPlayer.h"

using namespace Orvane;

using GivenNamesTest = StarterPlayer;

TEST_F(GivenNamesTest, AreReadInThePlayersLanguageAndTypedOnesAsTheyStand) {
  // Teams are numbered from zero, so TeamName(2) reads as the third.
  const std::pair<std::string, const char*> names[] = {{GivenNames::PLAYER, "Belquin"}, {GivenNames::FIRST_TEAM, "Team 1"}, {GivenNames::TeamName(2), "Team 3"},
                                                       {TeamEntity(0).teamName.value(), "Team"}};
  for (const auto& [name, read] : names) EXPECT_EQ(GivenNames::Read(name), read);
  for (const char* typed : {"", "なし", "チーム", "チームなし", "チーム３", "Kick 7"}) EXPECT_EQ(GivenNames::Read(typed), typed);
}
