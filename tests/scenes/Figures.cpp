/*
 * Cycles through six views of two teams of five on a pitch, without a match being played.
 * FiguresScreen sets up the cameras, waits for the master data, then creates field, shadow and
 * figures in one step through Enter(). Once all of them are ready, OnUpdate() counts frames and at
 * each change of view calls Look(), which places and poses the figures through Stand() and moves
 * the camera.
 */
#include "assets/ResourceLoader.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/play/Field.h"
#include "match/show/FieldShadow.h"
#include "match/show/GameCamera.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"

using namespace Orvane;
using engine::Vector3;

namespace {

constexpr int32_t VIEW_TIME = 60, FIELD_ID = 230000001;
/// Where the side stands that plays up the screen; the other one stands face to face.
constexpr std::array<Vector3, 5> PLACES{{{0, 0, -35}, {-15, 0, -22}, {15, 0, -22}, {-9, 0, -9}, {9, 0, -9}}};
// Same order as PLACES, keeper first. Three stand in front; the other two fill the gaps, 6 behind
// them.
constexpr std::array<Vector3, 5> PICTURE{{{0, 0, 0}, {-7, 0, 0}, {7, 0, 0}, {-3.6f, 0, 6}, {3.6f, 0, 6}}};
constexpr std::array<int32_t, 2> FIRST_FIGURES{490000100, 490026000};

/// Two teams on the pitch, seen from all places that the camera of a match has, one after the other.
class FiguresScreen final : public TrialScreen {
 public:
  FiguresScreen() : TrialScreen("MenuPrefabs/Trials/figures", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    Camera* camera = graphic()->Add3DCamera();
    for (const int32_t layer :
         {Define::RENDER_LAYER_BG, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_GROUND, Define::RENDER_LAYER_CHARACTER})
      camera->AddRenderLayer(layer);
    Work().cameras[Define::CAMERA_OBJECT] = camera;
    f_camera = AddTask(MakeTask<GameCamera>());
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({127, 196, 236});
    graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
  }

  void OnUpdate() override {
    TrialScreen::OnUpdate();
    if (Data::IsLoading() || f_camera == nullptr) return;
    if (f_field == nullptr) Enter();
    // f_time stands still while anything loads, so the shadows below are added once, when the root
    // models they need are ready.
    if (f_field->IsLoading() || f_shadow->IsLoading() ||
        !std::ranges::all_of(f_figures, [](const CharacterFigure* figure) { return figure->IsReady(); }))
      return;
    if (f_time == 0)
      for (CharacterFigure* figure : f_figures)
        f_shadow->AddShadow(figure->GetRootModel(), FieldShadow::Type::Figure, Define::RENDER_LAYER_GROUND,
                            figure->GetShadowSize());
    // f_time is raised before the division: at 0 it gives 1 / 60 = view 0, at 60 it gives 61 / 60
    // = view 1, and at 360 it is back at view 0.
    if (f_time++ % VIEW_TIME == 0) Look(f_time / VIEW_TIME % 6);
  }

 private:
  void Enter() {
    f_field = AddTask(MakeTask<Field>());
    f_field->SetData(FIELD_ID);
    const FieldInfo& field = *Data::GetFieldInfo(FIELD_ID);
    f_shadow = AddTask(MakeTask<FieldShadow>());
    f_shadow->SetData(field.fieldShadowInfos, field.shadowColor);
    const RecordList<CharacterFigureInfo>& list = Data::GetCharacterFigureInfoList();
    for (size_t side = 0; side < FIRST_FIGURES.size(); ++side) {
      // The ID has to be in the list with at least four records after it: a side takes five in a
      // row from here.
      const auto first = std::ranges::find(list, FIRST_FIGURES[side], &CharacterFigureInfo::ID);
      for (size_t i = 0; i < PLACES.size(); ++i) {
        auto* figure = AddTask(MakeTask<CharacterFigure>());
        figure->SetData(*(first + static_cast<ptrdiff_t>(i)), CharacterFigure::PoseTypeInGame::IdleFP,
                        CharacterFigure::PedestalType::GameTeamColor);
        figure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Game);
        figure->SetTeamColor(side == 0 ? Color(60, 140, 230) : Color(230, 80, 70));
        figure->SetCaptain(i == 3);
        f_figures.push_back(figure);
        // Portrait() looks into f_figures, so the figure has to be added before. Asking for the
        // texture now lets it load ahead of Look().
        resourceLoader()->LoadRsTexture(Portrait(f_figures.size() - 1), this);
      }
    }
  }

  const std::string& Portrait(size_t figure) const {
    return f_figures[figure]->GetCharacterFigureInfo()->GetSealTextureName(Define::TextureSize::X256);
  }

  /// On the pitch, or together for a picture, in all poses of a match.
  void Stand(size_t side, bool together) {
    const bool enemy = side == 1;
    for (size_t i = 0; i < PLACES.size(); ++i) {
      CharacterFigure& figure = *f_figures[side * PLACES.size() + i];
      // Turned half around the centre for the enemy: (-15, 0, -22) becomes (15, 0, 22), with the
      // 180 degrees below to match.
      figure.SetPosition(together ? PICTURE[i] : enemy ? Vector3{-PLACES[i].x, 0, -PLACES[i].z} : PLACES[i]);
      figure.SetRotation({0, together || enemy ? 180.0f : 0.0f, 0});
      using enum CharacterFigure::PoseTypeInGame;
      // On the pitch, index 0 is the keeper. For the picture the enemy's five take consecutive
      // poses from BeforeShoot on, so the order of that enum matters here.
      if (!together) figure.SetPose(i == 0 ? IdleGK : IdleFP);
      else if (enemy) figure.SetPose(static_cast<CharacterFigure::PoseTypeInGame>(+BeforeShoot + static_cast<int32_t>(i)));
      else figure.SetPose(CharacterFigure::PoseCategory::Default, 0);
    }
  }

  void Look(int32_t view) {
    const bool portrayed = view == 2 || view == 3;
    for (size_t i = 0; i < PLACES.size(); ++i) {
      const std::string part = "face_" + std::to_string(i);
      f_sprite->SetShown(portrayed, part);
      if (portrayed) f_sprite->SetTexture(Portrait(static_cast<size_t>(view - 2) * PLACES.size() + i), part);
    }
    for (const size_t side : {0, 1}) Stand(side, view == 2 + static_cast<int32_t>(side));
    // Figures are stored side after side in fives, so index 7 gives 7 / 5 = side 1. View 2 hides
    // that side, view 3 hides side 0, and the other views show everybody.
    for (size_t i = 0; i < f_figures.size(); ++i)
      portrayed && i / PLACES.size() != static_cast<size_t>(view - 2) ? f_figures[i]->Hide() : f_figures[i]->Show();
    switch (view) {
      case 0: return f_camera->BirdsEye();
      case 1: return f_camera->ToTop({GameCamera::MOVE_TIME_BIRDS_EYE_TO_TOP, Interpolation::Mode::OutQuad});
      case 4: return f_camera->Opening(GameCamera::OpeningType::Angle2);
      case 5: return f_camera->Place();
      default: break;
    }
    FocusCamera& focus = *f_camera->GetFocusCamera();
    // Only the two team pictures get here. View 1 sent the camera on a timed move, so it is
    // stopped before the focus is set by hand.
    f_camera->Stop();
    focus.SetFocusPosition({0, 4, 0});
    focus.SetAngle(0);
    focus.SetDistance(-48);
    focus.SetHeight(15);
    focus.SetFieldOfView(44);
  }

  engine::Ref<GameCamera> f_camera;
  engine::Ref<Field> f_field;
  engine::Ref<FieldShadow> f_shadow;
  std::vector<CharacterFigure*> f_figures;
  int32_t f_time = 0;
};

class FiguresMain final : public TrialMain {
  void Begin() override {
    LoadMasterData(*this);
    AddTask(MakeTask<FiguresScreen>());
  }
};

}  // namespace

void BuildFigures(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<FiguresMain>(); });
}
