/*
 * Runs a guidance bar and the page sign hooked to it. OnLoad requests both prefabs,
 * OnMenuSpriteSet takes their sprites and hides the menu, and OnOpen sets layer and type before it
 * shows the bar. Setters called before the sprites exist leave them alone, but SetType still keeps
 * its value, which OnOpen applies later.
 */
#include "ui/InformationBar.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/TaskManager.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
// The order matters: OnMenuSpriteSet takes the first as the bar and the second as the sign.
constexpr std::string_view MenuSpritePrefabs[]{"MenuPrefabs/Systems/guide_information_bar",
                                               "MenuPrefabs/Effects/effect_common_feedpage_0"};
}

void InformationBar::OnAwake() {
  Menu::OnAwake();
  SetName("InformationBar");
  SetPauseMask(Define::PAUSE_MASK_NETWORK);
}

void InformationBar::OnLoad() {
  for (const std::string_view name : MenuSpritePrefabs) resourceLoader()->LoadRsPrefab(name, this);
}

void InformationBar::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(MenuSpritePrefabs, 0, Define::CONTROL_MASK_DEFAULT);
  f_bar = sprites[0];
  f_cursor = sprites[1];
  Hide();
}

void InformationBar::OnOpen(int32_t groupNo) {
  // The task that is current while the menu opens counts as its user, and the type of its menu
  // decides the layer.
  user = taskManager()->GetCurrentTask();
  SetRenderLayer(GetDefaultRenderLayer(GetMenuTypeOfCurrentTask()));
  // Applies the kept type again, since it may have been chosen while there was no bar to change.
  SetType(f_type);
  f_bar->Show();
  HideCursor();
}

// The type splits into two independent choices, width and brightness. WideDark shows "wide" and
// "dark" and hides "normal" and "bright".
void InformationBar::SetType(Type type) {
  f_type = type;
  if (f_bar == nullptr) return;
  const auto show = [this](std::string_view part, bool shown) { shown ? f_bar->Show(part) : f_bar->Hide(part); };
  const bool wide = type == Type::WideBright || type == Type::WideDark;
  const bool dark = type == Type::Dark || type == Type::WideDark;
  show("normal", !wide);
  show("wide", wide);
  show("bright", !dark);
  show("dark", dark);
  if (engine::SceneObject* place = f_bar->GetGameObject("null_feedpage")) f_cursor->Hook(place);
}

void InformationBar::SetMessage(std::string_view message) {
  if (f_bar != nullptr) f_bar->SetText(message, "text_guide");
}

void InformationBar::ShowCursor(bool openAnimationPlayed) {
  if (f_cursor == nullptr) return;
  static const std::string NAMES[]{std::string(ANIMATION_NAME_OPEN), std::string(ANIMATION_NAME_WAIT)};
  if (openAnimationPlayed) f_cursor->PlayAnimation(NAMES);
  f_cursor->Show();
}

void InformationBar::HideCursor(bool closeAnimationPlayed) {
  if (f_cursor == nullptr) return;
  if (closeAnimationPlayed) f_cursor->PlayAnimation(ANIMATION_NAME_CLOSE);
  f_cursor->Hide();
}

void InformationBar::SetRenderLayer(int32_t renderLayer) {
  if (f_bar == nullptr) return;
  f_bar->SetRenderLayer(renderLayer);
  f_cursor->SetRenderLayer(renderLayer);
}

// The sign goes one step above the bar: a priority of 100 gives it 101.
void InformationBar::SetDrawPriority(int32_t drawPriority) {
  if (f_bar == nullptr) return;
  f_bar->SetDrawPriority(drawPriority);
  f_cursor->SetDrawPriority(drawPriority + 1);
}

// The attach mode is set first, then the position that goes with it.
void InformationBar::SetPosition(float y, AttachMode attachMode) {
  if (f_bar == nullptr) return;
  f_bar->SetAttachMode(attachMode);
  f_bar->SetPosition({0, y, 0});
}

void InformationBar::SetPositionByRatio(float y, AttachMode attachMode) {
  if (f_bar == nullptr) return;
  f_bar->SetAttachMode(attachMode);
  f_bar->SetPositionByRatio({0, y});
}

// Needs no open menu, but without the sprites only the type is reset.
void InformationBar::Reset() {
  SetType(Type::Bright);
  SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
  SetDrawPriority(100);
  SetDefaultPosition();
}

}  // namespace Orvane
