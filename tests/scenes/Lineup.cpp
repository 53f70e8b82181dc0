/*
 * Shows the character figures of the master data page by page, turning, with their names beneath a
 * shared layout. The main task starts loading the tables and adds the screen at once. The screen
 * sets up its camera, light and nine figures when its sprite is ready, and fills them when the
 * data has arrived. One button turns the page and the other changes the pose for all figures
 * together.
 */
#include "engine/Clock.h"
#include "engine/World.h"
#include "figures/CharacterFigure.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "masterdata/Data.h"
#include "scenes/MasterData.h"
#include "scenes/Menus.h"

using namespace Orvane;
using engine::Vector3;

namespace {

// Three columns and nine places make three rows. At 8 degrees per second, a full turn takes 45
// seconds.
constexpr int32_t COLUMN_NUM = 3, PAGE_NUM = 9;
constexpr float COLUMN_WIDTH = 11, ROW_HEIGHT = 13.5f, DEGREES_PER_SECOND = 8;

/// Nine figures a page, each of which turns about itself.
class LineupScreen final : public TrialScreen {
 public:
  LineupScreen() : TrialScreen("MenuPrefabs/Trials/lineup", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    Camera* camera = graphic()->Add3DCamera();
    camera->AddRenderLayer(Define::RENDER_LAYER_CHARACTER);
    camera->SetClearFlag(Camera::ClearFlags::SolidColor);
    camera->SetBackGroundColor({70, 110, 140});
    camera->SetFieldOfView(20);
    camera->sceneObject()->SetPosition({0, 18, -170});
    camera->sceneObject()->SetLocalEulerAngles({0, 0, 0});
    Work().cameras[Define::CAMERA_OBJECT] = camera;
    Light* light = graphic()->AddLight(this);
    // The light's layers are cleared first, so that it falls on the characters and nothing else.
    light->ClearRenderLayer();
    light->AddRenderLayer(Define::RENDER_LAYER_CHARACTER);
    light->SetLightType(Light::LightType::Directional);
    light->SetRotation({40, -20, 0});
    light->SetIntensity(0.6f);
    // The UI camera clears depth only, which leaves the figures of the 3D camera visible behind
    // the layout.
    graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
    for (CharacterFigure*& figure : f_figures) figure = AddTask(MakeTask<CharacterFigure>());
  }

  void OnUpdate() override {
    TrialScreen::OnUpdate();
    // The figures are all made in one loop, so the first one tells whether any of them exist yet.
    if (Data::IsLoading() || f_figures[0] == nullptr) return;
    // A page of -1 means that nothing has been shown, and the first page is filled as soon as the
    // data is there.
    if (f_page < 0) Turn(0);
    // Wrapped at 360, so the angle stays small however long the scene runs.
    f_angle = std::fmod(f_angle + DEGREES_PER_SECOND * engine::Clock::TICK_SECONDS, 360.0f);
    for (CharacterFigure* figure : f_figures) figure->SetRotation({0, 180 + f_angle, 0});
  }

  void OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) override {
    if (buttonName == "button_next") {
      Turn(f_page + 1);
    } else if (buttonName == "button_pose") {
      // There is one choice more than there are match poses, because 0 stands for the figure's own
      // pose.
      f_pose = (f_pose + 1) % (+CharacterFigure::PoseTypeInGame::Num + 1);
      for (CharacterFigure* figure : f_figures)
        if (figure->GetCharacterFigureInfo() != nullptr) Pose(*figure);
    }
  }

 private:
  /// First the figure's own pose, then those of a match.
  void Pose(CharacterFigure& figure) const {
    if (f_pose == 0) figure.SetPose(CharacterFigure::PoseCategory::Default, 0);
    else figure.SetPose(static_cast<CharacterFigure::PoseTypeInGame>(f_pose - 1));
  }

  void Turn(int32_t page) {
    const RecordList<CharacterFigureInfo>& list = Data::GetCharacterFigureInfoList();
    const auto count = static_cast<int32_t>(std::ranges::distance(list));
    // A page that starts past the end leads back to the first. With 20 figures, page 2 starts at
    // 18 and is shown, while page 3 would start at 27 and becomes 0.
    f_page = page * PAGE_NUM < count ? page : 0;
    for (int32_t i = 0; i < PAGE_NUM; ++i) {
      const int32_t place = f_page * PAGE_NUM + i;
      // Places after the last figure get null, which replaces what the page before had there. With
      // 20 figures, page 2 fills two places and empties seven.
      CharacterFigureInfo* info = place < count ? *(list.begin() + place) : nullptr;
      CharacterFigure& figure = *f_figures[static_cast<size_t>(i)];
      figure.SetData(info, CharacterFigure::PoseCategory::Default, 0);
      // SetData puts the figure in its default pose, so the chosen one is set again after it.
      if (info != nullptr) Pose(figure);
      // Columns lie at -11, 0 and 11, and rows at 27, 13.5 and 0 from the top down. Place 5, for
      // example, is at 11 and 13.5.
      figure.SetPosition(
          {COLUMN_WIDTH * static_cast<float>(i % COLUMN_NUM - 1), ROW_HEIGHT * static_cast<float>(2 - i / COLUMN_NUM), 0});
      f_sprite->SetText(info ? info->name : "", "name_" + std::to_string(i));
    }
  }

  std::array<CharacterFigure*, PAGE_NUM> f_figures{};
  int32_t f_page = -1, f_pose = 0;
  float f_angle = 0;
};

class LineupMain final : public TrialMain {
  void Begin() override {
    LoadMasterData(*this);
    AddTask(MakeTask<LineupScreen>());
  }
};

}  // namespace

void BuildLineup(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<LineupMain>(); });
}
