// The first hour of a new player: each step has its place, and the next begins as soon as nothing is in its way. A game that
// was left goes on with the step that was not finished.
#include "backend/requests/NetworkManager.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "masterdata/Stages.h"
#include "rules/Flags.h"
#include "rules/StageProgress.h"
#include "screens/home/Home.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/SubScreen.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

using TUTORIAL::TYPE;

namespace {

struct FirstStep {
  TYPE type;
  Home::Place place;
};
constexpr FirstStep FIRST_STEPS[] = {
    {TYPE::OPENING, {Home::Scene::Diorama}},
    {TYPE::PLAYABLE, {Home::Scene::Story, Define::TUTORIAL_1_AREA_ID}},
    {TYPE::GACHA_1, {Home::Scene::Story, Define::TUTORIAL_1_AREA_ID}},
    {TYPE::GACHA_2, {Home::Scene::Story, Define::TUTORIAL_1_AREA_ID}},
    {TYPE::GACHA_3, {Home::Scene::Gacha, Define::GACHA_ID_TUTORIAL}},
    {TYPE::TEAM, {Home::Scene::Gacha, Define::GACHA_ID_TUTORIAL}},
    {TYPE::ENDING, {Home::Scene::Diorama}},
};

/// The match may have been won, and the game left before its lesson was saved.
bool IsFirstMatchWon() {
  const AreaInfo* area = Data::GetAreaInfo(Define::TUTORIAL_1_AREA_ID);
  return area != nullptr && std::ranges::any_of(StageProgress::GetStages(*area), [](const StageInfo* stage) {
           return stage->tutorialIdOfGame == TUTORIAL::ID_GET(TYPE::PLAYABLE) && StageProgress::IsCleared(*stage);
         });
}

/// Null after the last one.
const FirstStep* FindNextStep() {
  if (!TutorialPlayer::PlayedTutorial(TYPE::PLAYABLE) && IsFirstMatchWon())
    Screens().tutorialPlayer->ClearTutorial(TYPE::PLAYABLE, false);
  const auto* step = std::ranges::find_if_not(FIRST_STEPS, TutorialPlayer::PlayedTutorial, &FirstStep::type);
  return step == std::end(FIRST_STEPS) ? nullptr : step;
}

}  // namespace

Home::Place Home::GetPlaceOfBeginner() {
  const FirstStep* step = FindNextStep();
  return step == nullptr ? Place{Scene::Diorama} : step->place;
}

/// What waits to be saved may be the very step.
bool Home::CanLead() const {
  return f_mainMenu != nullptr && !f_covered && IsSceneOpened() && !f_mainMenu->IsBusy() && !Work().overMenuSprite->IsShown() &&
         f_subMenu == nullptr && f_subDialog == nullptr && f_otherMenu == nullptr && !Work().wipe->IsPlaying() &&
         !Work().homeWipe->IsPlaying() && !Work().tips && !Work().network->HasRequests() &&
         !Screens().tutorialPlayer->IsPlaying();
}

void Home::LeadBeginner() {
  if ((Flags().tutorialFinished && !f_beginnerLed) || !CanLead()) return;
  f_beginnerLed = !Flags().tutorialFinished;
  // Home is all the player's now, and shows itself anew.
  if (!f_beginnerLed) return OpenScene(Scene::Diorama, -1, true);
  const FirstStep* step = FindNextStep();
  if (step == nullptr) return;
  if (step->place.scene != f_current.scene) {
    // What waits there is for the lesson to allow.
    graphic()->DisableWidget(false);
    return OpenScene(step->place.scene, step->place.option);
  }
  // The match has a lesson of its own, and whoever draws again has heard it all.
  const bool told = step->type == TYPE::PLAYABLE || (step->type == TYPE::GACHA_3 && Flags().tutorialGachaRetry);
  if (!told) Screens().tutorialPlayer->Play(step->type);
}

}  // namespace Orvane
