/*
 * Plays special move and goal clips in an endless round, with two teams of five figures on a
 * field. ClipsScreen sets up the cameras and the wipe, and Enter adds the field, its shadow and
 * the figures once the master data is there. From then on OnUpdate starts the next clip whenever
 * the last director has exited.
 */
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/CaptureCameraEffect.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/SpecialMoves.h"
#include "match/clips/GoalClip.h"
#include "match/clips/SpecialMoveClip.h"
#include "match/play/Field.h"
#include "match/play/Playing.h"
#include "match/show/FieldShadow.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"
#include "ui/Wipe.h"

using namespace Orvane;

namespace {

constexpr int32_t FIELD_ID = 230000001;
// The first record of each team's five figures. Enter takes the four that follow it in the list as
// well.
constexpr std::array<int32_t, 2> FIRST_FIGURES{490000100, 490026000};
/// The last two have no film, but a banner that comes from the side of the team.
constexpr std::array<int32_t, 7> MOVES{170100300, 170200200, 170300400, 170400100, 170101100, 170200100, 170200100};
constexpr std::array<int32_t, 8> GOALS{101, 102, 201, 301, 302, 401, 402, 403};

/// A clip of each kind, one after the other: special moves, goals, and how they are taken.
class ClipsScreen final : public TrialScreen {
 public:
  ClipsScreen() : TrialScreen("MenuPrefabs/Trials/figures", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    for (size_t i = 0; i < 5; ++i) f_sprite->Hide("face_" + std::to_string(i));
    Camera* camera = graphic()->Add3DCamera();
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({127, 196, 236});
    Work().cameras[Define::CAMERA_OBJECT] = camera;
    Camera* screens = graphic()->GetCamera(Define::RENDER_LAYER_UI);
    // Clears only the depth, so that the picture of the 3D camera stays visible behind the
    // screens.
    screens->SetClearFlag(Camera::ClearFlags::Depth);
    screens->AddEffect<CaptureCameraEffect>()->SetEnabled(false);
    Work().cameras[Define::CAMERA_UI] = screens;
    Work().wipe = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
  }

  void OnUpdate() override {
    TrialScreen::OnUpdate();
    // The wipe is added in OnMenuSpriteSet, so while it is missing the cameras are not set up
    // either.
    if (Data::IsLoading() || Work().wipe == nullptr) return;
    if (f_field == nullptr) Enter();
    if (f_field->IsLoading() || Playing().fieldShadow->IsLoading()) return;
    // A clip gets all ten figures, so none may start while one of them is still loading.
    if (!std::ranges::all_of(f_figures, [](const CharacterFigure* figure) { return figure->IsReady(); })) return;
    if (f_director != nullptr && !f_director->IsExited()) return;
    // Clears away what the last clip left standing before the next one takes the stage.
    for (CharacterFigure* figure : f_figures) figure->Hide();
    PlayNext();
  }

 private:
  void Enter() {
    f_field = Playing().field = AddTask(MakeTask<Field>());
    f_field->SetData(FIELD_ID);
    const FieldInfo& field = *Data::GetFieldInfo(FIELD_ID);
    Playing().fieldShadow = AddTask(MakeTask<FieldShadow>());
    Playing().fieldShadow->SetData(field.fieldShadowInfos, field.shadowColor);
    const RecordList<CharacterFigureInfo>& list = Data::GetCharacterFigureInfoList();
    for (size_t i = 0; i < 10; ++i) {
      // Steps on from the found record by position, so the five of a team must stand next to each
      // other in the list.
      const auto first = std::ranges::find(list, FIRST_FIGURES[i / 5], &CharacterFigureInfo::ID);
      auto* figure = AddTask(MakeTask<CharacterFigure>());
      figure->SetData(*(first + static_cast<ptrdiff_t>(i % 5)), CharacterFigure::PoseTypeInGame::IdleFP,
                      CharacterFigure::PedestalType::GameTeamColor);
      figure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Game);
      figure->SetTeam(i < 5 ? GameTeam::Left : GameTeam::Right);
      figure->SetTeamColor(i < 5 ? Color(60, 140, 230) : Color(230, 80, 70));
      // Figures 0 and 5 keep the goals, and PlayNext counts on finding the left keeper at 0.
      figure->SetFieldPosition(i % 5 == 0 ? Define::FieldPosition::GK : Define::FieldPosition::FW);
      f_figures.emplace_back(figure);
    }
  }

  void PlayNext() {
    // There are 7 moves and 8 goals: counts 0 to 6 play moves, 7 to 14 play goals 0 to 7, and 15
    // begins again with the first move.
    const size_t clip = f_clip++ % (MOVES.size() + GOALS.size());
    if (clip >= MOVES.size()) {
      f_director = AddTask(MakeTask<GoalClipDirector>(GOALS[clip - MOVES.size()], GameTeam::Left, f_figures,
                                                      Define::Direction::BottomToTop, true, nullptr, nullptr));
      return;
    }
    const bool keeper = Data::GetSpecialMoveInfo(MOVES[clip])->type == Define::SpecialMoveType::Keeper,
               other = clip + 1 == MOVES.size();
    // A keeper's move goes to figure 0. The last move repeats the one before it, but by figure 6
    // of the right team, so that its banner comes from the other side. The rest go round figures 1
    // to 4: clip 5 is played by figure 2.
    CharacterFigure* user = f_figures[keeper ? 0 : other ? 6 : 1 + clip % 4];
    const SpecialMoveClipDirector::Staging staging{.team = user->GetTeam()};
    f_director = AddTask(MakeTask<SpecialMoveClipDirector>(MOVES[clip], user, f_figures, staging, nullptr, nullptr));
  }

  engine::Ref<Field> f_field;
  std::vector<engine::Ref<CharacterFigure>> f_figures;
  // Held as the common base, as both kinds of clip are awaited in the same way.
  engine::Ref<BaseClipDirector> f_director;
  size_t f_clip = 0;
};

// Adds the screen at once, without waiting for the data, as the screen's own OnUpdate does that.
class ClipsMain final : public TrialMain {
  void Begin() override {
    LoadMasterData(*this);
    AddTask(MakeTask<ClipsScreen>());
  }
};

}  // namespace

void BuildClips(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ClipsMain>(); });
}
