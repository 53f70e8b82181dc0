/*
 * Leads from a mission to the part of the game where it is done. The mission's action is looked up
 * in two tables, one for scenes and one for functions of home, with the shop handled apart. IsOpen
 * tells whether there is such a way at all, IsLocked whether the player has yet to unlock it, and
 * Go relies on IsOpen before it touches home. Where the mission names a character or story area
 * that the player lacks, a substitute is found.
 */
#include "screens/missions/MissionWays.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "rules/Flags.h"
#include "screens/home/Home.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using Define::TransitionDestination;
using Scene = Home::Scene;
using Function = Home::Function;

namespace {

/// Another part of the game.
struct SceneWay {
  TransitionDestination destination;
  Scene scene;
};
// TeamEdit and Formation share one scene. A destination must not stand both here and in FUNCTIONS,
// as Go searches this table first and would never reach the other entry.
constexpr SceneWay SCENES[] = {{TransitionDestination::Gacha, Scene::Gacha}, {TransitionDestination::Stadium, Scene::Multi}, {TransitionDestination::Story, Scene::Story},
                               {TransitionDestination::Friend, Scene::Friend}, {TransitionDestination::TeamEdit, Scene::Team},
                               {TransitionDestination::Formation, Scene::Team}, {TransitionDestination::TrainingGround, Scene::TrainingGround},
                               {TransitionDestination::Title, Scene::Title}};

/// A function of home; some need to know whose.
struct FunctionWay {
  TransitionDestination destination;
  Function function;
  // When set, Go passes a character's ID to the function; otherwise it passes 0.
  bool ofCharacter = false;
};
constexpr FunctionWay FUNCTIONS[] = {{TransitionDestination::Strengthen, Function::Strengthen, true}, {TransitionDestination::Rankup, Function::Rankup, true},
                                     {TransitionDestination::Skill, Function::Skill, true}, {TransitionDestination::SpecialMove, Function::SpecialMove, true},
                                     {TransitionDestination::LimitBreak, Function::LimitBreak, true}, {TransitionDestination::Profile, Function::Profile},
                                     {TransitionDestination::Mission, Function::Mission}, {TransitionDestination::DioramaArrange, Function::DioramaArrange},
                                     {TransitionDestination::ChanceGame, Function::ChanceGame}};

/// The one that the mission names, or whoever leads the team.
int32_t FindCharacter(int32_t characterID) {
  const ServerSaveData& player = *Work().serverSaveData;
  if (player.characterDictionary.Contains(characterID)) return characterID;
  const auto* team = player.teamDictionary.Find(0);
  // Team 0 may be missing, which gives -1 and so falls through to the check below.
  const int32_t first = team == nullptr ? -1 : (*team)->memberIDs[0];
  // The leader is used if the player owns him, and otherwise the first character owned. If there
  // are no characters at all, the leader's ID or -1 is returned as it is, so that begin() is not
  // read from an empty dictionary.
  return player.characterDictionary.Contains(first) || player.characterDictionary.empty()
             ? first
             : player.characterDictionary.begin()->first;
}

/// The place that the mission names, if the player has been there. Otherwise the newest one of its story, or of all. Whoever has only
/// seen the first steps goes on to where it counts what he does.
int32_t FindArea(int32_t areaID) {
  using enum Define::Series;
  const auto& known = Work().serverSaveData->areaDictionary;
  // The second tutorial area is let through even if the player has not been there.
  if (known.Contains(areaID) || areaID == Define::TUTORIAL_2_AREA_ID) return areaID;
  const AreaInfo* named = Data::GetAreaInfo(areaID);
  int32_t newest = Define::FIRST_STORY_MAP_AREA_ID;
  // Lies below any real date, so that even an area with the date 0 can be chosen.
  int64_t newestDate = -1;
  for (const AreaInfo* area : Data::GetAreaInfoList(false, 0)) {
    static constexpr Define::Series OTHERS[] = {PickUp, StrongEnemy, TrainingGround, EventNoDifficulty, Tutorial, Collabo};
    const auto* entity = known.Find(area->ID);
    // Left out are areas the player has not been to, series that are not part of a story, and, if
    // the named area exists in the master data, all other series. If nothing remains, the first
    // story area stands.
    if (entity == nullptr || std::ranges::find(OTHERS, area->series) != std::end(OTHERS) ||
        (named != nullptr && area->series != named->series))
      continue;
    // On equal dates the earlier one in the list stays: dates 100, 300 and 300 give the second
    // area.
    if ((*entity)->createDate <= newestDate) continue;
    newest = area->ID;
    newestDate = (*entity)->createDate;
  }
  return newest;
}

}  // namespace

bool MissionWays::IsOpen(const MissionInfo& mission) {
  // A locked mission is not open, so a caller that wants to offer both has to ask IsLocked as
  // well. Without home there is nowhere to go from.
  if (Screens().home == nullptr || IsLocked(mission)) return false;
  return mission.action == TransitionDestination::Shop ||
         std::ranges::find(SCENES, mission.action, &SceneWay::destination) != std::end(SCENES) ||
         std::ranges::find(FUNCTIONS, mission.action, &FunctionWay::destination) != std::end(FUNCTIONS);
}

bool MissionWays::IsLocked(const MissionInfo& mission) {
  // The stadium is the only destination with a lock; every other action gives false here.
  return mission.action == TransitionDestination::Stadium && !Flags().stadiumUnlocked;
}

void MissionWays::Go(const MissionInfo& mission) {
  // Guarantees what follows: home exists, and an action that is neither the shop nor a scene is
  // found among the functions.
  if (!IsOpen(mission)) return;
  Home& home = *Screens().home;
  if (mission.action == TransitionDestination::Shop) return home.CallInterruptShop(Define::SHOP_ID_VELQUINMART, -1);
  if (const auto* way = std::ranges::find(SCENES, mission.action, &SceneWay::destination); way != std::end(SCENES)) {
    // The mission's option goes to the scene as it is, except for the story, where it names an
    // area that the player may not have reached.
    return home.OpenScene(way->scene, way->scene == Scene::Story ? FindArea(mission.actionOption) : mission.actionOption, true,
                          true);
  }
  const auto* way = std::ranges::find(FUNCTIONS, mission.action, &FunctionWay::destination);
  // No check for the end of the table is needed, because IsOpen has already found the action in
  // one of the two.
  home.CloseAndCallFunction(way->function, way->ofCharacter ? FindCharacter(mission.actionOption) : 0);
}

}  // namespace Orvane
