/*
 * Puts on a show of visual effects beside a menu whose buttons drive it. EffectsTrial adds
 * EffectsScreen, which creates the 3D scene and shares the effect and letter box tasks through
 * Work(). Buttons set things off at once or only flip a state that OnUpdate() then follows: the
 * bars slide towards f_cinema, and the curtain opens again once it has closed.
 */
#include "assets/Resource.h"
#include "framework/Define.h"
#include "framework/SystemConfig.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Effect.h"
#include "graphics/Graphic.h"
#include "graphics/PlaneSprite.h"
#include "graphics/TextureScroller.h"
#include "scenes/Menus.h"
#include "ui/LetterBoxMask.h"
#include "ui/ParticleSprite.h"
#include "ui/PointConsumptionEffect.h"

#include <cmath>

using namespace Orvane;

namespace {

constexpr std::string_view COMET = "SpritePrefabs/Trials/comet", ROCKETS = "SpritePrefabs/Trials/fireworks";
constexpr std::string_view SPOTLIGHT = "Textures/Trials/spotlight", BOARDS = "Textures/Trials/boards";
constexpr uint32_t SHOW_PAUSE = 1u << 20;

/// A burning ball circles over a lit floor, between fountains and before running boards.
class Fireworks final : public Task {
 public:
  void OnAwake() override {
    SetName("Fireworks");
    // The freeze button passes the same bit to Pause(), so the two must stay equal for it to reach
    // this task.
    SetPauseMask(SHOW_PAUSE);
    for (const std::string_view layout : {COMET, ROCKETS}) resource()->LoadRsPrefab(layout, this);
    for (const std::string_view texture : {SPOTLIGHT, BOARDS}) resource()->LoadRsTexture(texture, this);
    Camera* camera = graphic()->Add3DCamera();
    camera->SetBackGroundColor({8, 16, 40});
    camera->SetFieldOfView(52);
    camera->SetPosition({0, 3.4f, -10});
    camera->SetRotation({15, 0, 0});
  }

  void OnStart() override {
    // Turned by 90 degrees around x, the upright plane lies flat as the floor, a hair below height
    // zero.
    AddPlane(SPOTLIGHT, {11, 11}, {0, -0.01f, 1})->SetRotation({90, 0, 0});
    PlaneSprite* boards = AddPlane(BOARDS, {16, 1}, {0, 0.5f, 6});
    // The texture coordinates run to 2 across a board 16 wide, so one pass of the texture takes 8
    // units.
    boards->SetUVPosition({0, 0}, {2, 1});
    auto* scroller = static_cast<TextureScroller*>(boards->AddComponent(TextureScroller::Class(), {}));
    scroller->scrollInfos = {{.direction = TextureScroller::DIRECTION::RIGHT, .speed = 0.12f}};
    f_comet = AddSprite(COMET);
    f_rockets = AddSprite(ROCKETS);
    f_comet->SetDrawPriority(10);
    Circle();
    // Only after Circle() has put the ball on its path: the trail would otherwise keep the jump
    // from where the sprite was created.
    f_comet->ClearTrail();
  }
  void OnUpdate() override { Circle(); }

  void SendRockets() { f_rockets->PlayParticle("rocket_*"); }

 private:
  PlaneSprite* AddPlane(std::string_view texture, engine::Vector2 size, engine::Vector3 place) {
    PlaneSprite* plane = graphic()->AddPlaneSprite(this);
    plane->DisableAutoAdjustSize();
    plane->SetSize(size);
    plane->SetTexture(texture);
    plane->SetPosition(place);
    plane->SetRenderLayer(Define::RENDER_LAYER_3D);
    return plane;
  }
  ParticleSprite* AddSprite(std::string_view layout) {
    auto* sprite = graphic()->AddSprite<ParticleSprite>(this);
    sprite->SetData(layout);
    sprite->SetRenderLayer(Define::RENDER_LAYER_3D);
    return sprite;
  }
  void Circle() {
    // At 0.075 radians a call, one round takes about 84 updates. The doubled angle lets the ball
    // rise and fall twice a round, between 1.2 and 2.6, while z stays between -1 and 3, before the
    // boards at 6.
    f_angle += 0.075f;
    f_comet->SetPosition({2.3f * std::cos(f_angle), 1.9f + 0.7f * std::sin(2 * f_angle), 1 + 2 * std::sin(f_angle)});
  }

  ParticleSprite* f_comet = nullptr;
  ParticleSprite* f_rockets = nullptr;
  float f_angle = 2;
};

class EffectsScreen final : public TrialScreen {
 public:
  EffectsScreen() : TrialScreen("MenuPrefabs/Trials/effects", 0) {}

  void OnMenuSpriteSet() override {
    TrialScreen::OnMenuSpriteSet();
    f_show = AddTask(MakeTask<Fireworks>());
    Work().effect = AddTask(MakeTask<Effect>());
    // Its bars stand out of sight until the picture is made narrower.
    Work().letterBoxMask = AddTask(MakeTask<LetterBoxMask>());
    Work().letterBoxMask->SetRenderLayer(BARS_LAYER);
    Camera* camera = graphic()->Add2DCamera();
    camera->ClearRenderLayer();
    camera->AddRenderLayer(CURTAIN_LAYER);
    camera->SetDepth(20);
    f_curtain = AddTask(MakeTask<Transition>());
    f_curtain->SetRenderLayer(CURTAIN_LAYER);
    f_curtain->SetSize(2000, 2000);
    f_curtain->SetCamera(camera);
  }

  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override {
    if (buttonName == "button_play") Pay();
    if (buttonName == "button_rockets") f_show->SendRockets();
    if (buttonName == "button_bars") f_cinema = !f_cinema;
    if (buttonName == "button_curtain") f_curtain->FadeOut(Transition::WAIT_TIME_NORMAL, {20, 12, 40});
    if (buttonName == "button_freeze") {
      // The assignment flips the state and hands the new one to Pause(); the label then names what
      // the next press will do.
      Pause(SHOW_PAUSE, f_frozen = !f_frozen);
      f_sprite->SetText(f_frozen ? "Go on" : "Freeze", {"text_label", "button_freeze"});
    }
  }

  void OnUpdate() override {
    SubScreen::OnUpdate();
    // Null until the menu sprite is set. Blank and no longer playing means that the fade out has
    // ended, so the way back begins, in the same colour.
    if (f_curtain != nullptr && f_curtain->IsBlank() && !f_curtain->IsPlaying())
      f_curtain->FadeIn(Transition::WAIT_TIME_NORMAL, {20, 12, 40});
    MoveBars();
  }

 private:
  static constexpr int32_t BARS_LAYER = 6, CURTAIN_LAYER = 7;

  /// One thing after another.
  void Pay() {
    using PointType = PointConsumptionEffect::PointType;
    static constexpr std::pair<PointType, std::string_view> COSTS[] = {
        {PointType::Stamina, "stamina"}, {PointType::Money, "money"}, {PointType::Ticket, "ticket"}};
    const auto [type, purse] = COSTS[f_paid++ % std::size(COSTS)];
    const auto placeOf = [this](const PartAddress& part) { return f_sprite->GetGameObject(part)->position(); };
    // f_paid has already been raised here. Payments 1 to 3 give 12 - 1 = 11 for the three purses
    // in turn, payment 4 gives 12 - 6 / 3 = 10: a purse loses one each round. The number is fixed
    // at the press and shown on arrival.
    const auto arrived = [this, purse = purse, left = 12 - (f_paid + 2) / 3] {
      f_sprite->SetText(std::to_string(left), {"text_value", purse});
    };
    auto* effect = Work().effect->Entry(MakeTask<PointConsumptionEffect>(
        type, placeOf({"icon", purse}), placeOf("button_play"), Define::RENDER_LAYER_FRONT_SUBSCREEN,
        PointConsumptionEffect::CallbackMethodExit::Weak(this, arrived)));
    if (effect != nullptr) effect->SetStartSound(Define::SE::PointConsume);
  }

  /// The narrower the picture may be, the more of the screen the bars take.
  void MoveBars() {
    const float wanted = f_cinema ? 1.0f : 0.0f;
    if (f_narrow == wanted || !Work().letterBoxMask) return;
    // Steps are at most 0.1, and the last one covers just what is left. So f_narrow lands exactly
    // on 0 or 1, and the comparison above can end the movement after about ten updates.
    f_narrow += std::clamp(wanted - f_narrow, -0.1f, 0.1f);
    auto& display = systemConfig()->display;
    display.ratioViewportArea.max = 2.165f - 0.8f * f_narrow;
    Work().letterBoxMask->Adjust(display.resolution.x, display.resolution.y);
  }

  Fireworks* f_show = nullptr;
  Transition* f_curtain = nullptr;
  int f_paid = 0;
  bool f_cinema = false, f_frozen = false;
  float f_narrow = 0;
};

class EffectsTrial final : public TrialMain {
 protected:
  void Begin() override {
    // Clearing only depth keeps what the 3D camera drew visible under the menu.
    graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
    AddTask(MakeTask<EffectsScreen>());
  }
};

}  // namespace

void BuildEffects(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<EffectsTrial>(); });
}
