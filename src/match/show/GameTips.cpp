/*
 * Builds the entrance as a lit scene and puts the figures of the player's own team into it, seen
 * from one of three angles. The angle is chosen when loading starts, since the camera, the shown
 * parts and the places of the figures are all looked up by it later. Once the model is there the
 * figures are made hidden, and each tick places and shows those that have become ready.
 */
#include "match/show/GameTips.h"

#include "assets/ResourceLoader.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Characters.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/Playing.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <array>

namespace Orvane {

namespace {

constexpr std::array<std::string_view, 3> ANGLES{"angle_1", "angle_2", "angle_3"};
constexpr std::array<const char*, Define::TEAM_MEMBER_NUM_MAIN> PLACES{"null_figure_1", "null_figure_2", "null_figure_3",
                                                                       "null_figure_4", "null_figure_5"};
/// Who stands further back stands in the shade.
constexpr std::array<float, Define::TEAM_MEMBER_NUM_MAIN> RIM_INTENSITIES{0.8f, 0.6f, 0.6f, 0.5f, 0.5f},
    AMBIENT_INTENSITIES{0, -0.2f, -0.2f, -0.25f, -0.3f};
const Color SHADOW_COLOR(0, 15, 30);

}  // namespace

void GameTips::OnLoad() {
  Tips::OnLoad();
  resourceLoader()->LoadRsPrefab(MODEL_ENTRANCE, this, LOAD_PRIORITY_HIGHEST);
  // A lesson keeps to angle_1. The chosen name is a view of a literal, so f_cameraAngle stays
  // valid without a copy.
  const bool lesson = Playing().game != nullptr && Playing().game->IsTutorial();
  f_cameraAngle = ANGLES[lesson ? 0 : static_cast<size_t>(Random::NextInt(2, 0))];
}

void GameTips::OnLoaded() {
  Tips::OnLoaded();
  f_entrance = graphic()->AddModel(this);
  f_entrance->SetData(MODEL_ENTRANCE);
  f_entrance->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  // The model has a part for each angle; the two that were not chosen are hidden.
  for (const std::string_view angle : ANGLES) f_entrance->SetShown(angle == f_cameraAngle, angle);
  InitCamera(f_entrance->GetGameObject({"camera", f_cameraAngle}), false);
  InitLight(f_entrance->GetGameObject("light"));
  AddFigures();
}

void GameTips::AddFigures() {
  const Game* game = Playing().game;
  const TeamParam* team = game == nullptr ? nullptr : game->GetTeamParam(WorkArea::GetMyTeam());
  // Without a game or a team f_figures stays empty, and OnUpdate has nothing to place.
  if (team == nullptr) return;
  // To the small matches of the first lesson one comes alone.
  const bool alone = game->IsTutorial() && Work().gameInfo->formMatchInfo.type != Define::FormMatchType::Match;
  for (int32_t slot = 0; slot < (alone ? 1 : Define::TEAM_MEMBER_NUM_MAIN); ++slot) {
    const auto member = game->GetCharacterEntity(WorkArea::GetMyTeam(), team->teamEntity->memberIDs[slot]);
    // A missing member leaves no gap: if slot 1 is empty, the member of slot 2 becomes
    // f_figures[1] and stands at null_figure_2, lit for that place.
    if (member == nullptr) continue;
    CharacterFigure* figure = AddTask(MakeTask<CharacterFigure>());
    figure->SetData(member->info()->figureInfo, CharacterFigure::PoseTypeInGame::IdleFP,
                    CharacterFigure::PedestalType::GameRarityColor);
    figure->SetKit(game->view->GetKit(WorkArea::GetMyTeam()));
    figure->SetRarity(member->rarity());
    figure->SetCaptain(member->ID() == team->teamEntity->captainID);
    // Out of sight until PlaceFigure has hooked it to its place.
    figure->Hide();
    f_figures.emplace_back(figure);
  }
  f_figureSets.assign(f_figures.size(), false);
}

void GameTips::OnUpdate() {
  Tips::OnUpdate();
  for (size_t i = 0; i < f_figures.size(); ++i) {
    if (f_figureSets[i] || !f_figures[i]->IsReady()) continue;
    PlaceFigure(*f_figures[i], i);
    f_figureSets[i] = true;
  }
}

// The place indexes tables of TEAM_MEMBER_NUM_MAIN entries; AddFigures makes no more figures than
// that.
void GameTips::PlaceFigure(CharacterFigure& figure, size_t place) const {
  figure.Hook(f_entrance->GetGameObject({PLACES[place], f_cameraAngle}), true);
  figure.SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  figure.SetRimLightParam({.color = Color::white(), .size = 0.45f, .intensity = RIM_INTENSITIES[place], .softness = 0.4f});
  figure.SetShadowIntensity(1);
  figure.SetShadowColor(SHADOW_COLOR);
  figure.SetAmbientIntensity(AMBIENT_INTENSITIES[place]);
  figure.SetAmbientIntensityOfPedestal(AMBIENT_INTENSITIES[place]);
  figure.Show();
}

}  // namespace Orvane
