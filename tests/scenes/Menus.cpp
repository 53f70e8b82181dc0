/*
 * Starts the system with a main task, starts both again when that task has ended, and supplies the
 * screens used for trying out menus. TrialStart watches the task; TrialMain::OnAwake renews the
 * shared Work(), fills it with cameras, covers, sound and footer, and then calls Begin, where a
 * derived trial puts in its own first screen. TrialScreen loads one layout and answers the
 * footer's Back button by its depth. HallScreen opens a child for each button and writes down what
 * came of it when the child exits.
 */
#include "scenes/Menus.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Camera.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "scenes/Training.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "ui/BlurBase.h"
#include "ui/CounterDialogs.h"
#include "ui/FadeBase.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/TapEffect.h"

using namespace Orvane;

namespace {

constexpr std::string_view RAYCAST = "MenuPrefabs/Subs/sub_common_raycast", CURTAIN = "MenuPrefabs/Effects/effect_pinholemask_0";

class TrialStart final : public StartingObject {
 public:
  DECLARE_CLASS()

  engine::Own<Task> (*makeMain)() = nullptr;

  // Does nothing yet, since StartTrial sets makeMain only after the component has been added.
  void OnAwake() override {}
  // While f_main lives, f_started stays true and the method returns. When the task is gone, that
  // frame sets f_started to false and still returns; the frame after finds it false, sets it to
  // true and starts the system anew. The new value is worked out before the exchange, so both
  // sides see the old f_started.
  void OnUpdate() override {
    if (!f_started && !engine::World::Current().splashFinished) return;
    // The next game waits for a frame: at the end of this one goes what the last has left.
    if (std::exchange(f_started, !f_started || f_main != nullptr)) return;
    InitSystem();
    f_main = taskManager()->Add(makeMain());
  }

 private:
  bool f_started = false;
  engine::Ref<Task> f_main;
};
DEFINE_CLASS(TrialStart, StartingObject, "TrialStart")

std::string AnswerOf(const Menu& menu) {
  // Counting dialogs are asked first, because one that is a Dialog too would otherwise be answered
  // by its button.
  if (const auto* number = dynamic_cast<const NumericInputDialog*>(&menu))
    return "So many: " + std::to_string(number->GetCount());
  if (const auto* part = dynamic_cast<const CounterDialog*>(&menu)) return "So many: " + std::to_string(part->GetCounterNum());
  const auto* dialog = dynamic_cast<const Dialog*>(&menu);
  // A child without dialog buttons, such as a further hall, has only come back.
  if (dialog == nullptr) return "Back again.";
  switch (dialog->GetSelectedButton()) {
    case Dialog::Button::Yes: return "Yes!";
    case Dialog::Button::No: return "No!";
    default: return "Thank you.";
  }
}

}  // namespace

void StartTrial(engine::Scene& scene, engine::Own<Task> (*makeMain)()) {
  scene.Create("camera(menu)")->AddComponent<engine::Camera>();
  engine::SceneObject* start = engine::Resources::Get().Load<engine::Template>("Scenes/start")->Instantiate();
  auto* trial = start->AddComponent<TrialStart>();
  trial->makeMain = makeMain;
  // Called by hand so that the main task can start while the scene is being built. If the splash
  // is still running this call does nothing, and later updates try again.
  trial->OnUpdate();
}

void TrialMain::OnAwake() {
  // First of all, because the lines below write into Work(), and a game started anew must not find
  // what the last one left there.
  RenewWork();
  Data::DeleteInstance();
  SetName("Main");
  SetPauseMask(PAUSE_MASK_SYSTEM);
  Work().main = this;

  Camera* screens =
      AddCamera(Define::CAMERA_DEPTH_SUBSCREEN, {Define::RENDER_LAYER_UI}, graphic()->GetMenuCamera()->sceneObject());
  screens->SetClearFlag(Camera::ClearFlags::SolidColor);
  screens->SetBackGroundColor({38, 84, 124});
  for (const auto& panel : input()->touchPanels) panel->SetTargetCamera(screens->GetEngineCamera());
  AddCamera(Define::CAMERA_DEPTH_FRONT_SUBSCREEN, {Define::RENDER_LAYER_FRONT_SUBSCREEN, Define::RENDER_LAYER_LETTER_BOX});

  for (const std::string_view layout : {RAYCAST, CURTAIN}) resource()->LoadRsPrefab(layout, this);
  // A cover is transparent and hidden at first; it lies ready in Work() until somebody shows it.
  // Its layout is loaded just above, before SetData asks for it.
  const auto addCover = [this](int32_t renderLayer, int32_t drawPriority) {
    MenuSprite* cover = graphic()->AddMenuSprite(this);
    cover->SetData(RAYCAST);
    cover->SetAlpha(0);
    cover->SetRenderLayer(renderLayer);
    cover->SetDrawPriority(drawPriority);
    cover->Hide();
    return cover;
  };
  Work().baseMenuSprite = addCover(Define::RENDER_LAYER_UI, 0);
  Work().overMenuSprite = addCover(Define::RENDER_LAYER_NETWORK, MenuSprite::DRAW_PRIORITY_MAX);
  Work().overMenuSprite->SetExisted(false);
  SOUND::Init(AddTask(MakeTask<SoundManager>()));
  for (const std::string_view sheet : {"Sounds/SE_000", "Sounds/SE_001", "Sounds/SE_002"})
    resourceLoader()->LoadRsSound(sheet, this);

  Work().fadeBase = AddTask(MakeTask<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, 0, false));
  Work().tapEffect = AddTask(MakeTask<TapEffect>());
  Work().tapEffect->Show();
  Work().footer = AddTask(MakeTask<Footer>());
  // Comes last, so that an override finds cameras, covers, sound and footer in place. Blur, bars
  // and world camera are missing still: whoever needs them adds them there.
  Begin();
}

Camera* TrialMain::AddCamera(int32_t depth, std::initializer_list<int32_t> renderLayers, engine::SceneObject* object) {
  Camera* camera = graphic()->AddUICamera(object);
  // Drops the layers the camera came with, so that it draws just those in the list. An empty list,
  // as AddBlur passes, leaves it none.
  camera->ClearRenderLayer();
  for (const int32_t layer : renderLayers) camera->AddRenderLayer(layer);
  camera->SetDepth(static_cast<float>(depth));
  const engine::Vector2 resolution = systemConfig()->display.resolution;
  display()->Adjust(camera, resolution.x, resolution.y);
  return camera;
}

void TrialMain::AddWorldCamera() {
  Camera* world = graphic()->Add3DCamera();
  for (const int32_t layer : {Define::RENDER_LAYER_OBJECT, Define::RENDER_LAYER_BG}) world->AddRenderLayer(layer);
  Work().cameras[Define::CAMERA_OBJECT] = world;
  // OnAwake gave this camera a solid colour, which would paint over the world behind it. Clearing
  // only the depth keeps that picture. The camera is found by its layer, so this has to run after
  // OnAwake has made it.
  graphic()->GetCamera(Define::RENDER_LAYER_UI)->SetClearFlag(Camera::ClearFlags::Depth);
}

void TrialMain::AddBlur() { Work().blurBase = AddTask(MakeTask<BlurBase>(AddCamera(Define::CAMERA_DEPTH_SUBSCREEN_BASE, {}))); }

// The trials that use the bars call this only when the master data is loaded and the player is
// ready, not from Begin. The button is selected last, as it needs the home footer.
void TrialMain::AddBars() {
  Work().badge = AddTask(MakeTask<Badge>());
  Work().header = AddTask(MakeTask<Header>());
  Work().homeFooter = AddTask(MakeTask<HomeFooter>());
  Work().informationBar = AddTask(MakeTask<InformationBar>());
  Work().homeFooter->SelectMainButton(HomeFooter::MainButton::Game);
}

void TrialMain::Begin() {
  AddBlur();
  hall = AddTask(MakeTask<HallScreen>());
}

void TrialScreen::OnLoad() { resourceLoader()->LoadRsPrefab(f_layout, this); }

// Sets f_sprite, so an override calls this before it touches the sprite. A deeper screen gets its
// depth as draw priority and so lies over the ones below.
void TrialScreen::OnMenuSpriteSet() {
  f_sprite = SetData(f_layout, 0, 1);
  f_sprite->SetAttachMode(AttachMode::Center);
  if (f_depth > 0) f_sprite->SetDrawPriority(f_depth);
  Open();
}

void TrialScreen::OnOpened(int32_t groupNo) {
  // The first screen has nothing to go back to and leaves the bar as it is.
  if (Footer* footer = Work().footer; footer != nullptr && f_depth > 0) footer->Open(Footer::Button::Back);
  SubScreen::OnOpened(groupNo);
}

void TrialScreen::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Every screen hears the bar; the button is that of the one in front.
  if (button != Footer::Button::Back || f_depth == 0 || GetNumChildMenus() > 0) return;
  // With halls of depth 0, 1 and 2 open, Back reaches all three: 0 stops at its depth, 1 at its
  // child, and 2 closes but leaves the bar to 1. At the next Back, 1 closes and takes the bar
  // along.
  if (f_depth == 1) Work().footer->Close();
  Close();
}

void HallScreen::OnMenuSpriteSet() {
  TrialScreen::OnMenuSpriteSet();
  if (f_depth > 0) f_sprite->SetText("Showers", "text_title");
}

// The names exclude one another, so one press opens one child at most, and a name not listed here
// does nothing. The child is added as a task first and then becomes f_child through Ask, which
// OnChildMenuExited reads.
void HallScreen::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_ok") Ask(AddTask(MakeTask<OKDialog>("<title>Half-time</title><message>Drink something.</message>")));
  if (buttonName == "button_yesno")
    Ask(AddTask(MakeTask<YesNoDialog>("<title>Captain</title><message>Shall we attack?</message>")));
  if (buttonName == "button_top_ok") Ask(AddTask(MakeTask<TopOKDialog>("<title>Coach</title><message>Listen to me.</message>")));
  if (buttonName == "button_top_yesno")
    Ask(AddTask(MakeTask<TopYesNoDialog>("<title>Coach</title><message>Are you sure?</message>")));
  if (buttonName == "button_error")
    Ask(AddTask(MakeTask<SystemOKDialog>("<title>Referee</title><message>The whistle is lost.</message>")));
  if (buttonName == "button_network")
    Ask(AddTask(MakeTask<NetworkYesNoDialog>("<title>Stadium</title><message>The others are late.\nTry again?</message>")));
  if (buttonName == "button_number") Ask(AddTask(MakeTask<NumericInputDialog>(7, 50)));
  if (buttonName == "button_part") Ask(AddTask(MakeTask<CounterDialog>("Oranges left", 12)));
  if (buttonName == "button_child") Ask(AddTask(MakeTask<HallScreen>(f_depth + 1)));
  if (buttonName == "button_training") Ask(AddTask(MakeTask<TrainingScreen>()));
}

void HallScreen::OnChildMenuExited(int32_t childMenuNo) {
  // Read at the exit, while f_child still leads to the child, and kept as text, so that the answer
  // outlasts it.
  f_answer = AnswerOf(*f_child);
  f_sprite->SetText(f_answer, "text_answer");
}

void BuildMenus(engine::Scene& scene) {
  StartTrial(scene, []() -> engine::Own<Task> { return MakeTask<TrialMain>(); });
}
