#pragma once

#include "match/RandomTeams.h"

/// A player with some of all characters, staff and equipment. A save gives each piece its number; then a team can wear them.
void DrawBelongings(Luck& luck);
/// His first team anew, by chance: its members have grown in every way, wear this and that, sit on boards and have bonds.
void DrawOwnTeam(Luck& luck);
