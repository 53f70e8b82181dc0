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
#include "scenes/Menus.h"

using namespace Orvane;
using engine::Vector3;

namespace {

constexpr int32_t VIEW_TIME = 60, FIELD_ID = 230000001;
/// Of the side that plays up the screen; the other one stands face to face.
constexpr std::array<Vector3, 5> PLACES{{{0, 0, -35}, {-15, 0, -22}, {15, 0, -22}, {-9, 0, -9}, {9, 0, -9}}};
constexpr std::array<int32_t, 2> FIRST_FIGURES{490000100, 490026000};

/// Two teams on the pitch, seen from all places that the camera of a match has, one after the other.
class FiguresScreen final : public TrialScreen {
 public:
  FiguresScreen() : TrialScreen("MenuPrefabs/Trials/pitch", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    f_sprite->SetText("Two teams", "text_answer");
    Camera* camera = graphic()->Add3DCamera();
    for (const int32_t layer : {Define::RENDER_LAYER_BG, Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_GROUND, Define::RENDER_LAYER_CHARACTER})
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
    if (f_field->IsLoading() || f_shadow->IsLoading() || !std::ranges::all_of(f_figures, [](const CharacterFigure* figure) { return figure->IsReady(); })) return;
    if (f_time == 0)
      for (CharacterFigure* figure : f_figures)
        f_shadow->AddShadow(figure->GetRootModel(), FieldShadow::Type::Figure, Define::RENDER_LAYER_GROUND, figure->GetShadowSize());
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
      const auto first = std::ranges::find(list, FIRST_FIGURES[side], &CharacterFigureInfo::ID);
      for (size_t i = 0; i < PLACES.size(); ++i) {
        auto* figure = AddTask(MakeTask<CharacterFigure>());
        const bool keeper = i == 0;
        using enum CharacterFigure::PoseTypeInGame;
        figure->SetData(*(first + static_cast<ptrdiff_t>(i)), keeper ? IdleGK : IdleFP, CharacterFigure::PedestalType::GameTeamColor);
        figure->SetShaderParamGroup(CharacterFigure::ShaderParamGroup::Game);
        figure->SetTeamColor(side == 0 ? Color(60, 140, 230) : Color(230, 80, 70));
        figure->SetCaptain(i == 3);
        figure->SetPosition(side == 0 ? PLACES[i] : Vector3{-PLACES[i].x, 0, -PLACES[i].z});
        figure->SetRotation({0, side == 0 ? 0.0f : 180.0f, 0});
        f_figures.push_back(figure);
      }
    }
  }

  void Look(int32_t view) {
    FocusCamera& focus = *f_camera->GetFocusCamera();
    const auto lookClose = [&](float angle, const Vector3& position) {
      f_camera->Stop();
      focus.SetFocusPosition(position);
      focus.SetAngle(angle);
      focus.SetDistance(42);
      focus.SetHeight(17);
      focus.SetFieldOfView(44);
    };
    switch (view) {
      case 0: return f_camera->BirdsEye();
      case 1: return f_camera->ToTop({GameCamera::MOVE_TIME_BIRDS_EYE_TO_TOP, Interpolation::Mode::OutQuad});
      case 2: return lookClose(0, {0, 4, -16});
      case 3:
        for (size_t i = 0; i < f_figures.size(); ++i)
          f_figures[i]->SetPose(static_cast<CharacterFigure::PoseTypeInGame>(i % +CharacterFigure::PoseTypeInGame::Num));
        return lookClose(180, {0, 4, 16});
      case 4: return f_camera->Opening(GameCamera::OpeningType::Angle2);
      default: return f_camera->Place();
    }
  }

  engine::Ref<GameCamera> f_camera;
  engine::Ref<Field> f_field;
  engine::Ref<FieldShadow> f_shadow;
  std::vector<CharacterFigure*> f_figures;
  int32_t f_time = 0;
};

class FiguresMain final : public TrialMain {
  void Begin() override {
    Data::CreateInstance();
    Data::SetOwner(this);
    Data::LoadGroupOfImportant();
    Data::LoadGroupOfCommon({});
    AddTask(MakeTask<FiguresScreen>());
  }
};

}  // namespace

void BuildFigures(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<FiguresMain>(); });
}
