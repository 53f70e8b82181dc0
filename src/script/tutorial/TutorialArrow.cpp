/*
 * Loads the arrow's prefab, sets it up hidden on the script layer, and shows or hides it as the
 * menu opens and closes.
 */
#include "script/tutorial/TutorialArrow.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view LAYOUT = "MenuPrefabs/Effects/effect_tutorial_arrow";
}

void TutorialArrow::OnAwake() {
  Menu::OnAwake();
  SetName("TutorialArrow");
  // Keeps the arrow going while a story has paused the other tasks.
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
}

void TutorialArrow::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUT, this); }

void TutorialArrow::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT);
  f_sprite->SetName("TutorialArrow");
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_sprite->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_ARROW);
  f_sprite->Hide();
}

void TutorialArrow::OnOpen(int32_t groupNo) {
  f_sprite->Show();
  Menu::OnOpen(groupNo);
}

void TutorialArrow::OnClose(int32_t groupNo) {
  f_sprite->Hide();
  Menu::OnClose(groupNo);
}

void TutorialArrow::SetPosition(const engine::Vector3& position) {
  // The sprite exists only from OnMenuSpriteSet on; a position given earlier is dropped, not kept
  // for later.
  if (f_sprite != nullptr) f_sprite->SetPosition(position);
}

void TutorialArrow::SetRotation(const engine::Vector3& rotation) {
  if (f_sprite != nullptr) f_sprite->SetRotation(rotation);
}

}  // namespace Orvane
