/*
 * Stages the two teams' figures on a model, films each side with its own camera and shows the
 * pictures in the halves of a panel, together with team names, power, class, stickers and staff
 * portraits. Load takes the figures, OnUpdate requests the files and builds the hidden scene, and
 * Play hooks the figures and starts the animations. Leave, Stop and Exit undo what Play changed
 * outside this task: the pitch camera is switched back on, and Leave and Exit also return borrowed
 * figures to their characters. The team cards are kept apart from the panel, so they can be set
 * before it exists.
 */
#include "match/show/MatchTalkFigure.h"

#include "assets/ResourceLoader.h"
#include "engine/Camera.h"
#include "engine/Numbers.h"
#include "engine/Texture.h"
#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Quality.h"
#include "masterdata/Data.h"
#include "masterdata/Staff.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/Reward.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::ToText;

namespace {

constexpr std::string_view PANELS = "MenuPrefabs/Effects/effect_game_vs_talk",
                           STAGE = "SpritePrefabs/Effects/Games/effect_game_vs_talk_model";
constexpr int32_t TEXTURE_SIZE = 1024;
constexpr float LIGHT_INTENSITY = 1.1f, LIGHT_ANGLE_X = 78, LIGHT_ANGLE_Y = -104;

/// One for each side: what stands on the stage, and what the panels call it.
constexpr std::string_view TEAMS[] = {"player", "enemy"}, CAMERAS[] = {"camera_player", "camera_enemy"}, MASKS[] = {"mask_b", "mask_t"},
                           PICTURES[] = {"b", "t"}, BALLOONS[] = {"null_balloon_b", "null_balloon_t"};

const TeamParam* TeamParamOf(MatchTalkFigure::Team team) {
  const Game* game = Playing().game;
  return game == nullptr ? nullptr
                         : game->GetTeamParam(team == MatchTalkFigure::Player ? WorkArea::GetMyTeam() : WorkArea::GetEnemyTeam());
}

// False for each format as long as there is no game info, so callers need no test of their own.
bool IsFormat(Define::FormMatchType type) { return Work().gameInfo != nullptr && Work().gameInfo->formMatchInfo.type == type; }

/// Those of ordinary matches; empty for a team without one.
std::array<std::string, 2> PortraitsOf(const TeamParam* team) {
  if (team == nullptr || !IsFormat(Define::FormMatchType::Match)) return {};
  const ManagerInfo* manager = Data::GetManagerInfo(team->teamEntity->managerID);
  const CoachInfo* coach = Data::GetCoachInfo(team->teamEntity->coachID);
  // Slot 0 is the manager and slot 1 the coach. A missing record and the one that stands for
  // nobody both give an empty name, which callers take as nothing to load or show.
  return {manager == nullptr || manager->ID == Define::NO_MANAGER_ID ? "" : "Textures/Managers/" + manager->textureName + "_full",
          coach == nullptr || coach->ID == Define::NO_COACH_ID ? "" : "Textures/Coaches/" + coach->textureName + "_full"};
}

std::string StickerOf(const TeamParam& team) { return IconOf(team.stickerID); }

}  // namespace

// A copied side gets new figures owned by this task, which can differ from what their source does
// meanwhile. The other side uses the given figures themselves.
void MatchTalkFigure::Load(std::array<Figures, Num> figures, const std::array<bool, Num>& copied) {
  f_figures = std::move(figures);
  f_copied = copied;
  for (const Team team : {Player, Enemy}) {
    if (!copied[team]) continue;
    for (engine::Ref<CharacterFigure>& figure : f_figures[team]) {
      // Taken before the slot is overwritten by the new figure, which copies its data and pose
      // from it.
      const CharacterFigure* source = figure;
      figure = AddTask(MakeTask<CharacterFigure>());
      if (source != nullptr) figure->SetDataLike(*source, source->GetPoseCategory(), source->GetPoseNo());
      figure->HidePedestal(false);
      // Stays hidden until HookFigures has put it in its place.
      figure->Hide();
    }
  }
  SetPhase(PHASE_LOAD);
}

void MatchTalkFigure::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) {
    // The request belongs to the first update alone; the loading test starts with the next one.
    if (GetPhaseTime() == 0) return RequestFiles();
    if (IsLoading()) return;
    CreateScene();
    f_ready = true;
    SetPhase(PHASE_IDLE);
  } else if (GetPhase() == PHASE_PLAY && !f_model->IsAnimating()) {
    // Comes here each time an animation of the stage ends. After "open" f_waited is still false,
    // so "wait" is played; after "wait" it is true, and the scene counts as finished.
    f_finished = f_waited;
    if (f_finished) return SetPhase(PHASE_IDLE);
    f_waited = true;
    f_model->PlayAnimation("wait");
  } else if (GetPhase() == PHASE_STOP && !f_model->IsAnimating()) {
    // Done after the closing animation, as panels and cameras are still seen during it. If the
    // task is to stay, the stage goes back to "idle" and Play can be called again.
    f_panels->Hide();
    for (const engine::Ref<Camera>& camera : f_cameras) camera->Hide();
    if (f_exitsWhenStopAnimation) return Exit();
    f_model->PlayAnimation("idle");
    SetPhase(PHASE_IDLE);
  }
}

void MatchTalkFigure::Stop(bool exitsWhenStopAnimation) {
  // The pitch has to be drawn again before the panels start to open up the view on it.
  ShowPitch();
  f_waited = f_finished = false;
  f_exitsWhenStopAnimation = exitsWhenStopAnimation;
  f_model->PlayAnimation("close");
  SetPhase(PHASE_STOP);
}

void MatchTalkFigure::RequestFiles() {
  resourceLoader()->LoadRsPrefab({PANELS, STAGE}, this);
  for (const Team team : {Player, Enemy}) {
    const TeamParam* teamParam = TeamParamOf(team);
    // A side without team data needs no portraits or sticker; its card can still be filled through
    // the setters.
    if (teamParam == nullptr) continue;
    for (const std::string& picture : PortraitsOf(teamParam))
      if (!picture.empty()) resourceLoader()->LoadRsTexture(picture, this);
    if (const std::string sticker = StickerOf(*teamParam); !sticker.empty()) resourceLoader()->LoadRsTexture(sticker, this);
  }
}

bool MatchTalkFigure::IsLoading() const {
  // Waits for the files and for each figure that is present. Empty slots are passed over, or they
  // would hold up the scene for ever.
  return resourceLoader()->IsLoading(this) || std::ranges::any_of(f_figures, [](const Figures& figures) {
    return std::ranges::any_of(figures, [](const engine::Ref<CharacterFigure>& figure) { return figure && !figure->IsReady(); });
  });
}

void MatchTalkFigure::CreateScene() {
  f_panels = graphic()->AddMenuSprite(this);
  f_panels->SetData(PANELS);
  f_panels->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_model = graphic()->AddModel(this);
  f_model->SetData(STAGE);
  for (const Team team : {Player, Enemy}) {
    // Attached to an object of the stage model, so the camera moves with the model's animation. It
    // stays hidden until Play gives it a texture to draw into.
    f_cameras[team] = graphic()->Add3DCamera(f_model->GetGameObject(CAMERAS[team]), false, this);
    f_cameras[team]->Hide();
    f_panels->SetImage(IsFormat(Define::FormMatchType::SoccerBattle) ? "telop_vs_teampower_regular" : "telop_vs_teampower_total",
                       PartAddress("label_teampower", MASKS[team]));
    // Team data replaces a card that was set before the scene was built; without it the card stays
    // as the setters left it. Either way ShowCard follows to put it on the panel.
    if (const TeamParam* teamParam = TeamParamOf(team)) TakeCard(team, *teamParam);
    ShowCard(team);
  }
  if (Playing().field) CreateLight();
  f_panels->Hide();
}

void MatchTalkFigure::ShowCard(Team team) {
  // Before the scene exists the card is just kept; CreateScene shows it later.
  if (f_panels == nullptr) return;
  const Card& card = f_cards[team];
  f_panels->SetNameText(card.name, PartAddress("text_teamname", MASKS[team]));
  f_panels->SetText(card.power, PartAddress("text_count", MASKS[team]));
  f_panels->SetNumberValue(card.teamClass, AlignmentType::Center, false, PartAddress("number", MASKS[team]));
}

void MatchTalkFigure::SetTeamName(std::string myTeamName, std::string enemyTeamName) {
  f_cards[Player].name = std::move(myTeamName);
  f_cards[Enemy].name = std::move(enemyTeamName);
  for (const Team team : {Player, Enemy}) ShowCard(team);
}
void MatchTalkFigure::SetTeamPowerText(std::string myTeamPower, std::string enemyTeamPower) {
  f_cards[Player].power = std::move(myTeamPower);
  f_cards[Enemy].power = std::move(enemyTeamPower);
  for (const Team team : {Player, Enemy}) ShowCard(team);
}
void MatchTalkFigure::SetTeamClass(int32_t myTeamClass, int32_t enemyTeamClass) {
  f_cards[Player].teamClass = myTeamClass;
  f_cards[Enemy].teamClass = enemyTeamClass;
  for (const Team team : {Player, Enemy}) ShowCard(team);
}

void MatchTalkFigure::TakeCard(Team team, const TeamParam& teamParam) {
  MenuSprite& panels = *f_panels;
  const auto part = [&](std::string_view name) { return PartAddress(name, MASKS[team]); };
  const bool battle = IsFormat(Define::FormMatchType::SoccerBattle);
  // A soccer battle counts the main members, other formats the whole team. The same number yields
  // both the text and the class.
  const int32_t power = teamParam.CalcTeamPower(battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All, true);
  // The pattern groups by thousands: 12345 becomes "12,345" and 0 stays "0".
  f_cards[team] = {teamParam.playerName, ToText(power, "#,##0"), TeamParam::FindTeamClassNumber(power)};
  if (const std::string sticker = StickerOf(teamParam); !sticker.empty()) panels.SetTexture(sticker, part("texture_sticker"));
  const std::array<std::string, 2> portraits = PortraitsOf(&teamParam);
  constexpr std::string_view PARTS[] = {"texture_manager", "texture_coach"};
  for (size_t i = 0; i < std::size(PARTS); ++i) {
    // Hides the part when there is no portrait, so the layout's own picture does not show in its
    // place.
    panels.SetShown(!portraits[i].empty(), part(PARTS[i]));
    if (!portraits[i].empty()) panels.SetTexture(portraits[i], part(PARTS[i]));
  }
}

void MatchTalkFigure::CreateLight() {
  Light* light = graphic()->AddLight(this);
  light->SetName("Light(MatchTalkFigure)");
  light->SetLightType(Light::LightType::Directional);
  // Cleared before the one layer is added, so that this light falls on the figures of the stage
  // and not on the rest of the match. HookFigures moves the figures to that layer.
  light->ClearRenderLayer();
  light->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  light->SetIntensity(LIGHT_INTENSITY);
  light->SetRotation({LIGHT_ANGLE_X, LIGHT_ANGLE_Y, 0});
  light->SetColor(Color::white());
}

void MatchTalkFigure::Play() {
  // Side length and sample count depend on the quality setting; the texture is square for both
  // teams.
  const auto [side, samples] = Quality::FinenessOfPicture(TEXTURE_SIZE);
  for (const Team team : {Player, Enemy}) {
    // The figures take their places before the camera is shown, so its first picture already has
    // them in it.
    HookFigures(team);
    Camera& camera = *f_cameras[team];
    camera.CreateRenderTexture(side, side, samples, 16, engine::RenderTextureFormat::ARGB32,
                               engine::RenderTextureReadWrite::Default);
    // Each camera draws into its own texture, and that becomes the picture in the half of the
    // panel that belongs to the team.
    f_panels->SetTexture(std::shared_ptr<engine::Texture>(camera.GetRenderTexture()), PartAddress(PICTURES[team], MASKS[team]));
    camera.Show();
  }
  // Cleared here as well, so a second Play does not count as finished from the first one.
  f_waited = f_finished = false;
  f_model->PlayAnimation("open");
  f_panels->Show();
  f_panels->PlayAnimation("open");
  // From their first picture on the panels cover the whole screen, and the pitch would be a fifth of what it costs.
  const Camera* camera = Work().cameras[Define::CAMERA_OBJECT];
  // A camera that is already off is not remembered: ShowPitch would otherwise switch on something
  // that another part of the game had switched off.
  if (engine::Camera* pitch = camera == nullptr ? nullptr : camera->GetEngineCamera(); pitch != nullptr && pitch->enabled()) {
    f_covered = pitch;
    pitch->SetEnabled(false);
  }
  SetPhase(PHASE_PLAY);
}

void MatchTalkFigure::ShowPitch() {
  // Empties f_covered while reading it, so a second call, as when Exit follows Leave, changes
  // nothing.
  if (engine::Camera* pitch = std::exchange(f_covered, {})) pitch->SetEnabled(true);
}

void MatchTalkFigure::HookFigures(Team team) {
  for (size_t i = 0; i < f_figures[team].size(); ++i) {
    CharacterFigure* figure = f_figures[team][i];
    // Figure 0 of the player's side goes to "null_figure_0" under "player", figure 1 to
    // "null_figure_1", and so on.
    engine::SceneObject* place =
        f_model->GetGameObject(PartAddress("null_figure_" + ToText(static_cast<int32_t>(i)), TEAMS[team]));
    // An empty slot, or a figure for which the stage has no place, is left as it was.
    if (figure == nullptr || place == nullptr) continue;
    figure->Show();
    figure->HidePedestal(false);
    figure->Hook(place);
    figure->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
    // Remembers the borrowed figures for ReturnFigures. Copies belong to this task and have no
    // character to go back to.
    if (!f_copied[team]) f_hooked.emplace_back(figure);
  }
}

/// Each is seen again as its character is by now.
void MatchTalkFigure::ReturnFigures() {
  // The list is emptied as it is taken, so the figures are handed back once even if both Leave and
  // Exit run.
  for (const engine::Ref<CharacterFigure>& figure : std::exchange(f_hooked, {})) {
    // A match that is cut off takes them down before its talk.
    if (figure == nullptr || figure->IsExited()) continue;
    figure->OffHook();
    figure->ShowPedestal();
    figure->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
    // Looks like a call without effect, but HookFigures showed the figure whatever its character's
    // state was. Repeating the character's own state brings the two back in line.
    if (Character* character = figure->GetCharacter()) character->IsShown() ? character->Show() : character->Hide();
  }
}

// Gives pitch and figures back before the panels begin to close, so they are in view behind them.
// The phase is left alone and the task does not end here.
void MatchTalkFigure::Leave() {
  ShowPitch();
  ReturnFigures();
  f_panels->PlayAnimation("close");
}

// Null until the scene has been built, so ask for it once the task is ready.
engine::SceneObject* MatchTalkFigure::GetBalloonHookObject(Team team) const {
  return f_panels ? f_panels->GetGameObject(BALLOONS[team]) : nullptr;
}

engine::Vector3 MatchTalkFigure::GetBalloonPosition(Team team) const {
  return f_panels ? f_panels->GetPositionByAbsolute(BALLOONS[team]) : engine::Vector3();
}

engine::Vector3 MatchTalkFigure::GetCharacterFigurePosition(Team team, int32_t index) const {
  const engine::SceneObject* place =
      f_model ? f_model->GetGameObject(PartAddress("null_figure_" + ToText(index), TEAMS[team])) : nullptr;
  const Camera* screen = Work().cameras[Define::CAMERA_UI];
  // Goes from the stage to the viewport of the team's camera and from there into the world of the
  // UI camera. A place in the middle of the first, (0.5, 0.5), lands in the middle of the second.
  // Without place or UI camera the result is the zero vector.
  return place == nullptr || screen == nullptr
             ? engine::Vector3()
             : screen->ViewportToWorldPosition(f_cameras[team]->WorldToViewportPosition(place->position()));
}

void MatchTalkFigure::Exit() {
  // The task can be ended in the middle of the scene, without Leave. Camera and figures belong to
  // the match and must be restored before this task goes.
  ShowPitch();
  ReturnFigures();
  Task::Exit();
}

}  // namespace Orvane
