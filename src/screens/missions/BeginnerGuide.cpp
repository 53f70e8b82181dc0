#include "screens/missions/BeginnerGuide.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/home/Home.h"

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
constexpr SceneWay SCENES[] = {{TransitionDestination::Stadium, Scene::Multi}, {TransitionDestination::Story, Scene::Story},
                               {TransitionDestination::Friend, Scene::Friend}, {TransitionDestination::TeamEdit, Scene::Team},
                               {TransitionDestination::Formation, Scene::Team}, {TransitionDestination::Title, Scene::Title}};

/// A function of home; some need to know whose.
struct FunctionWay {
  TransitionDestination destination;
  Function function;
  bool ofCharacter = false;
};
constexpr FunctionWay FUNCTIONS[] = {{TransitionDestination::Strengthen, Function::Strengthen, true}, {TransitionDestination::Rankup, Function::Rankup, true},
                                     {TransitionDestination::Skill, Function::Skill, true}, {TransitionDestination::SpecialMove, Function::SpecialMove, true},
                                     {TransitionDestination::LimitBreak, Function::LimitBreak, true}, {TransitionDestination::Profile, Function::Profile},
                                     {TransitionDestination::Mission, Function::Mission}, {TransitionDestination::DioramaArrange, Function::DioramaArrange}};

/// The one that the mission names, or whoever leads the team.
int32_t FindCharacter(int32_t characterID) {
  const ServerSaveData& player = *Work().serverSaveData;
  if (player.characterDictionary.Contains(characterID)) return characterID;
  const auto* team = player.teamDictionary.Find(0);
  const int32_t first = team == nullptr ? -1 : (*team)->memberIDs[0];
  return player.characterDictionary.Contains(first) || player.characterDictionary.empty() ? first : player.characterDictionary.begin()->first;
}

/// The place that the mission names, if the player has been there. Otherwise the newest one of its story, or of all; -1 is where
/// he was last.
int32_t FindArea(int32_t areaID) {
  using enum Define::Series;
  const auto& known = Work().serverSaveData->areaDictionary;
  if (known.Contains(areaID) || areaID == Define::TUTORIAL_2_AREA_ID) return areaID;
  const AreaInfo* named = Data::GetAreaInfo(areaID);
  int32_t newest = -1;
  int64_t newestDate = -1;
  for (const AreaInfo* area : Data::GetAreaInfoList(false, 0)) {
    static constexpr Define::Series OTHERS[] = {PickUp, StrongEnemy, TrainingGround, EventNoDifficulty, Tutorial, Collabo};
    const auto* entity = known.Find(area->ID);
    if (entity == nullptr || std::ranges::find(OTHERS, area->series) != std::end(OTHERS) || (named != nullptr && area->series != named->series)) continue;
    if ((*entity)->createDate <= newestDate) continue;
    newest = area->ID;
    newestDate = (*entity)->createDate;
  }
  return newest;
}

}  // namespace

void BeginnerGuide::OnAwake() {
  ScratchCards::OnAwake();
  SetName("BeginnerGuide");
  WorkArea::CheckStadiumUnlock();
}

std::vector<ScratchCards::Card> BeginnerGuide::FindCards() const {
  std::vector<Card> cards;
  for (const BeginnersGuideSheetInfo* sheet : Data::GetBeginnersGuideSheetInfoList()) {
    cards.push_back({.ID = sheet->ID, .name = sheet->name, .layout = "MenuPrefabs/Subs/sub_beginner_board", .item = &sheet->item, .missions = sheet->missionInfos,
                     .progress = Work().serverSaveData->beginnerGuideDictionary[sheet->ID]});
  }
  return cards;
}

engine::Own<Network::Connector::MissionSheetClear> BeginnerGuide::MakeRequest(Prizes prizes) const {
  return Network::MakeRequest<Network::Connector::MissionClearBeginnersGuid>(std::move(prizes));
}

std::string BeginnerGuide::GetHeaderText() const { return Data::GetText("SUBHEADER_BEGINNERS_GUIDE", true); }

void BeginnerGuide::OnMissionChosen(const MissionInfo* mission) {
  f_mission = mission;
  if (Work().footer == nullptr) return;
  if (mission == nullptr || mission->action == TransitionDestination::None) return Work().footer->Close(Footer::Button::Center, 0, true);
  OpenCenterButton(Data::GetText("BEGINNERS_GUIDE_FOOTER", true));
  if (mission->action == TransitionDestination::Stadium && !Work().stadiumUnlocked) InvalidateButtonOfFooter(true, Footer::Button::Center);
}

void BeginnerGuide::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (IsResting() && button == Footer::Button::Center && f_mission != nullptr) return Go(*f_mission);
  ScratchCards::OnButtonDecidedEndOfFooter(button, buttonIndex);
}

void BeginnerGuide::Go(const MissionInfo& mission) {
  if (Work().home == nullptr || (mission.action == TransitionDestination::Stadium && !Work().stadiumUnlocked)) return;
  Home& home = *Work().home;
  if (const auto* way = std::ranges::find(SCENES, mission.action, &SceneWay::destination); way != std::end(SCENES)) {
    return home.OpenScene(way->scene, way->scene == Scene::Story ? FindArea(mission.actionOption) : -1, true, true);
  }
  const auto* way = std::ranges::find(FUNCTIONS, mission.action, &FunctionWay::destination);
  if (way != std::end(FUNCTIONS)) home.CloseAndCallFunction(way->function, way->ofCharacter ? FindCharacter(mission.actionOption) : 0);
}

}  // namespace Orvane
