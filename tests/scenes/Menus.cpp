#include "scenes/Menus.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Camera.h"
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
#include "scenes/Training.h"
#include "ui/CounterDialogs.h"
#include "ui/FadeBase.h"
#include "ui/MenuSprite.h"
#include "ui/TapEffect.h"

using namespace Orvane;

namespace {
constexpr std::string_view RAYCAST = "MenuPrefabs/Subs/sub_common_raycast", CURTAIN = "MenuPrefabs/Effects/effect_pinholemask_0";
constexpr int32_t SCREEN_LAYER = 8, FRONT_LAYER = 24;
constexpr int32_t CHILD_OK = 0, CHILD_YES_NO = 1, CHILD_COUNT = 2, CHILD_ERROR = 3, CHILD_SCREEN = 4;
}  // namespace

void TrialMain::OnAwake() {
  SetName("Main");
  SetPauseMask(PAUSE_MASK_SYSTEM);
  Work().main = this;

  const engine::Vector2 resolution = systemConfig()->display.resolution;
  Camera* cameras[2];
  for (int i = 0; i < 2; ++i) {
    cameras[i] = graphic()->Add2DCamera();
    cameras[i]->ClearRenderLayer();
    cameras[i]->AddRenderLayer(i == 0 ? SCREEN_LAYER : FRONT_LAYER);
    cameras[i]->SetDepth(i == 0 ? Define::CAMERA_DEPTH_SUBSCREEN : Define::CAMERA_DEPTH_FRONT_SUBSCREEN);
    display()->Adjust(cameras[i], resolution.x, resolution.y);
  }
  cameras[0]->SetClearFlag(Camera::ClearFlags::SolidColor);
  cameras[0]->SetBackGroundColor({38, 84, 124});
  cameras[1]->AddRenderLayer(5);
  input()->touchPanel()->SetTargetCamera(cameras[0]->GetEngineCamera());

  for (const std::string_view layout : {RAYCAST, CURTAIN}) resource()->LoadRsPrefab(layout, this);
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
  for (const std::string_view sheet : {"Sounds/SE_000", "Sounds/SE_001", "Sounds/SE_002"}) resourceLoader()->LoadRsSound(sheet, this);

  Work().fadeBase = AddTask(MakeTask<FadeBase>(Define::RENDER_LAYER_SUBSCREEN, 0, false));
  Work().tapEffect = AddTask(MakeTask<TapEffect>());
  Work().tapEffect->Show();
  Work().footer = AddTask(MakeTask<Footer>());
  Begin();
}

void TrialMain::Begin() { hall = AddTask(MakeTask<HallScreen>()); }

void TrialScreen::OnLoad() { resourceLoader()->LoadRsPrefab(f_layout, this); }

void TrialScreen::OnMenuSpriteSet() {
  f_sprite = SetData(f_layout, 0, 1);
  f_sprite->SetAttachMode(AttachMode::Center);
  if (f_depth > 0) f_sprite->SetDrawPriority(f_depth);
  Open();
}

void TrialScreen::OnOpened(int32_t groupNo) {
  if (Footer* footer = Work().footer; footer != nullptr && f_depth > 0) footer->Open(Footer::Button::Back);
  SubScreen::OnOpened(groupNo);
}

void TrialScreen::OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (button != Footer::Button::Back || f_depth == 0) return;
  Work().footer->Close();
  Close();
}

void HallScreen::OnMenuSpriteSet() {
  TrialScreen::OnMenuSpriteSet();
  if (f_depth > 0) f_sprite->SetText("Showers", "text_title");
}

void HallScreen::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto open = [this](auto* menu, int32_t number) { f_child = engine::Own<Menu>(CreateChildMenu(menu, number)); };
  if (buttonName == "button_ok") open(AddTask(MakeTask<OKDialog>("<title>Half-time</title><message>Drink something.</message>")), CHILD_OK);
  if (buttonName == "button_yesno") open(AddTask(MakeTask<YesNoDialog>("<title>Captain</title><message>Shall we attack?</message>")), CHILD_YES_NO);
  if (buttonName == "button_count") open(AddTask(MakeTask<NumericInputDialog>(7, 50)), CHILD_COUNT);
  if (buttonName == "button_error") open(AddTask(MakeTask<SystemOKDialog>("<title>Referee</title><message>The whistle is lost.</message>")), CHILD_ERROR);
  if (buttonName == "button_child") open(AddTask(MakeTask<HallScreen>(f_depth + 1)), CHILD_SCREEN);
  if (buttonName == "button_training") open(AddTask(MakeTask<TrainingScreen>()), CHILD_SCREEN);
}

void HallScreen::OnChildMenuExited(int32_t childMenuNo) {
  const engine::Own<Menu> child = std::exchange(f_child, nullptr);
  f_answer = childMenuNo == CHILD_SCREEN ? "Back again." : "Thank you.";
  if (const auto* dialog = dynamic_cast<YesNoDialog*>(child.get()))
    f_answer = dialog->GetSelectedButton() == Dialog::Button::Yes ? "We attack!" : "We wait.";
  if (const auto* dialog = dynamic_cast<NumericInputDialog*>(child.get())) f_answer = "So many: " + std::to_string(dialog->GetCount());
  f_sprite->SetText(f_answer, "text_answer");
}

void BuildMenus(engine::Scene& scene) {
  engine::SceneObject* start = scene.Create("K4");
  start->AddComponent<SystemConfig>();
  start->AddComponent<StartingObject>();
  TaskManager::GetInstance()->Add(MakeTask<TrialMain>());
}
