/*
 * Shows three figures at night, each with its own lamp, ring and shirt, and lets the buttons act
 * on the one touched last. The tables at the top say where the figures stand and what they wear;
 * AddPlayer turns a row into a model, a lamp and an entry in f_players. The index of that row also
 * gives the figure's layer and is what f_chosen holds. OnLoad fetches the models, textures and sky
 * before OnMenuSpriteSet builds the scene from them.
 */
#include "assets/ResourceLoader.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "graphics/Camera.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Model.h"
#include "graphics/PrimitiveShape.h"
#include "scenes/Menus.h"

using namespace Orvane;
using engine::Vector3;

namespace {

constexpr std::string_view FIGURE = "ModelPrefabs/Trials/figure", GROUND = "ModelPrefabs/Trials/ground",
                           NIGHT = "ModelPrefabs/Trials/night";
constexpr std::string_view NUMBERS[] = {"Textures/Trials/number_10", "Textures/Trials/number_7"};
// Figures take the layers from 11 on, one each: 11, 12 and 13 for three stands. That is what lets
// a lamp shine on one of them alone.
constexpr int32_t SCREEN_LAYER = 8, GROUND_LAYER = 0, FIRST_FIGURE_LAYER = 11;

/// Where a figure stands, and the lamp that shines on nobody else.
struct Stand {
  Vector3 position;
  Color lamp, shirt;
};
const Stand STANDS[] = {{{0, 0, 1.8f}, {255, 238, 205}, {28, 134, 255}},
                        {{-1.75f, 0, -1.6f}, {226, 238, 255}, {255, 90, 95}},
                        {{1.75f, 0, -1.6f}, {255, 226, 236}, {18, 191, 107}}};
// The first three are the shirts of STANDS in the same order. AddPlayer relies on this when it
// stores the index of the stand as that of the shirt.
const Color SHIRTS[] = {{28, 134, 255}, {255, 90, 95}, {18, 191, 107}, {255, 184, 0}, {245, 247, 255}};

/// Three players at night. Whoever is touched last does what the buttons say.
class ModelsScreen final : public TrialScreen {
 public:
  ModelsScreen() : TrialScreen("MenuPrefabs/Trials/models", 0) {}

  void OnLoad() override {
    TrialScreen::OnLoad();
    for (const std::string_view model : {FIGURE, GROUND}) resourceLoader()->LoadRsPrefab(model, this);
    for (const std::string_view number : NUMBERS) resourceLoader()->LoadRsTexture(number, this);
    resourceLoader()->LoadRsMaterial(NIGHT, this);
  }

  // The order matters: the base class sets f_sprite, the camera must exist before the players,
  // whose markers turn towards it, and Choose needs the players.
  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    AddCamera();
    Model* ground = graphic()->AddModel();
    ground->SetRenderLayer(GROUND_LAYER);
    ground->SetData(GROUND);
    for (size_t i = 0; i < std::size(STANDS); ++i) AddPlayer(i);
    AddLines();
    Choose(0);
  }

  void OnUpdate() override {
    TrialScreen::OnUpdate();
    const TouchPanel* panel = input()->touchPanel();
    // Only the frame in which a touch begins counts, so holding a finger down does not choose
    // again.
    if (panel->GetTouchStatus() != TouchPanel::TouchStatus::Began) return;
    const Vector3 touched = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
    // The first figure hit in the order of STANDS is taken. A touch beside them all leaves the
    // choice as it was.
    for (size_t i = 0; i < f_players.size(); ++i)
      if (f_players[i].model->HitTest(touched, f_camera, "touch")) return Choose(i);
  }

  void OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) override {
    Player& player = f_players[f_chosen];
    Model& model = *player.model;
    if (buttonName == "button_run") model.PlayAnimation(model.IsAnimatingByName("run") ? "idle" : "run");
    if (buttonName == "button_cheer") Cheer();
    // The goal is a full turn beyond the present angle: from 30 degrees the body moves to 390 and
    // ends up facing as before.
    if (buttonName == "button_turn")
      model.MoveRotation(model.GetRotation("body") + Vector3{0, 360, 0}, {40, Interpolation::Mode::InOutQuad}, "body");
    // The counter only grows, and the remainder picks the colour. The third player begins at 2, so
    // his first press gives 3, a shirt no one wears at the start; at 5 he is back at the first
    // colour.
    if (buttonName == "button_shirt") model.MoveColor(SHIRTS[++player.shirt % std::size(SHIRTS)], {12}, "shirt*");
    if (buttonName == "button_number") model.SetDecalTexture(NUMBERS[++player.number % std::size(NUMBERS)]);
    if (buttonName == "button_light") player.lamp->IsShown() ? player.lamp->Hide() : player.lamp->Show();
  }

 private:
  // Shirt and number are running counters, to be taken modulo the length of their table.
  struct Player {
    Model* model;
    Light* lamp;
    size_t shirt, number;
  };

  void AddCamera() {
    f_camera = graphic()->Add3DCamera();
    for (size_t i = 0; i < std::size(STANDS); ++i) f_camera->AddRenderLayer(LayerOf(i));
    f_camera->SetFieldOfView(33);
    f_camera->SetPosition({0, 4.4f, 16});
    f_camera->LookAt({0, 1.1f, 0});
    f_camera->SetClearFlag(Camera::ClearFlags::Skybox);
    graphic()->SetSkybox(NIGHT);
    graphic()->SetAmbientColor({74, 88, 130});
    // The sky is drawn by the new camera, so the one for the screen may clear only depth; a colour
    // would hide the night.
    graphic()->GetCamera(SCREEN_LAYER)->SetClearFlag(Camera::ClearFlags::Depth);
  }

  void AddPlayer(size_t i) {
    const Stand& stand = STANDS[i];
    Model* model = graphic()->AddModel();
    model->SetRenderLayer(LayerOf(i));
    model->SetPosition(stand.position);
    model->SetData(FIGURE);
    model->SetColor(stand.shirt, "shirt*");
    model->SetDecalTexture(NUMBERS[i % std::size(NUMBERS)]);
    model->SetBillBoardTarget(f_camera, "marker");
    model->EnableBillBoard("marker");
    model->EnableHitTest("touch");
    // Bound weakly to this screen, as the model may report after it has gone. The text goes to
    // f_sprite, which is set by then.
    model->SetAnimationParamReceivedCallback(engine::Delegate<void(int32_t)>::Weak(
        this, [this](int32_t height) { f_sprite->SetText(std::to_string(height) + " cm high!", "text_answer"); }));

    Light* lamp = graphic()->AddLight();
    lamp->SetLightType(Light::LightType::Spot);
    lamp->ClearRenderLayer();
    // The ground is lit by all three lamps, a figure only by its own.
    for (const int32_t layer : {LayerOf(i), GROUND_LAYER}) lamp->AddRenderLayer(layer);
    lamp->SetColor(stand.lamp);
    lamp->SetIntensity(2.2f);
    lamp->SetRange(24);
    // The lamp hangs above and in front, and further out the further out its figure stands. For
    // the second stand, x is -1.75 - 1.4 = -3.15, y is 8 and z is -1.6 + 6 = 4.4; the middle one
    // keeps x at 0.
    lamp->SetPosition(stand.position + Vector3{stand.position.x * 0.8f, 8, 6});
    lamp->LookAt(stand.position + Vector3{0, 1, 0});

    auto* ring = AddLine<PrimitiveCircle>(0.07f, stand.shirt);
    ring->SetVertexNum(48);
    // Slightly above the height of the feet, so that ring and ground do not fight for the same
    // depth.
    ring->Draw(stand.position + Vector3{0, 0.05f, 0}, 1.35f);
    // The number starts at the index too: the third player has 2, which picks texture 0, as
    // SetDecalTexture did above.
    f_players.push_back({model, lamp, i, i});
  }

  template <class T>
  T* AddLine(float width, const Color& color) {
    T* line = graphic()->AddPrimitiveShape<T>();
    line->SetWidth(width);
    line->SetColor(color);
    return line;
  }

  /// A pass, a way past everybody, the shot, and the moon.
  void AddLines() {
    const Color blue(110, 170, 255), gold(255, 184, 0), pale(170, 190, 255);
    constexpr float GRASS = 0.05f;
    AddLine<PrimitiveLine>(0.08f, blue)->Draw({1.13f, GRASS, -0.4f}, {0.62f, GRASS, 0.6f});
    AddLine<PrimitiveLine>(0.08f, blue)
        ->Draw({{1.6f, GRASS, 3.2f}, {1.2f, GRASS, 4.1f}, {0.7f, GRASS, 3.6f}, {0.3f, GRASS, 4.1f}});
    auto* shot = AddLine<PrimitiveArrow>(0.1f, gold);
    shot->SetHeadSize(0.45f);
    shot->SetHeadRotation(65);
    shot->Draw({0.1f, 0.3f, 4.1f}, {-1.7f, 0.3f, 3.5f});
    auto* moon = AddLine<PrimitiveCircle>(0.1f, pale);
    moon->SetVertexNum(40);
    moon->Draw2D({-3, 4.55f, -12}, 0.5f);
  }

  // Walks through all players, so that exactly one marker is left showing, whichever was chosen
  // before.
  void Choose(size_t player) {
    f_chosen = player;
    for (size_t i = 0; i < f_players.size(); ++i)
      i == player ? f_players[i].model->Show("marker") : f_players[i].model->Hide("marker");
  }

  void Cheer() {
    const std::string row[] = {"cheer", "idle"};
    f_players[f_chosen].model->PlayAnimation(row);
  }

  static int32_t LayerOf(size_t player) { return FIRST_FIGURE_LAYER + static_cast<int32_t>(player); }

  Camera* f_camera = nullptr;
  std::vector<Player> f_players;
  size_t f_chosen = 0;
};

class ModelsMain final : public TrialMain {
 protected:
  // Leaves out the hall and the blur of TrialMain; the screen brings its own camera for the world.
  void Begin() override { AddTask(MakeTask<ModelsScreen>()); }
};

}  // namespace

void BuildModels(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<ModelsMain>(); });
}
