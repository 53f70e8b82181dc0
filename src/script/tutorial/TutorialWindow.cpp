/*
 * Shows lesson messages on two alternating sprites, so that a new page can open in front while the
 * old one still closes behind. The phase decides what happens: layouts load first, `Open` then
 * builds both sprites in the idle phase, `Play` fills them page by page, and `Close` leads back to
 * idle. `OnUpdate` has to run for loading to end and for closed sprites to be hidden.
 */
#include "script/tutorial/TutorialWindow.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "graphics/Graphic.h"

namespace Orvane {

namespace {
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Dialogs/dialog_tutorial_1", "MenuPrefabs/Dialogs/dialog_tutorial_2"};
constexpr std::string_view TEXT = "text_message";
constexpr int32_t SOUND_OPEN = 463101500;
}  // namespace

void TutorialWindow::OnAwake() {
  PageWindow::OnAwake();
  SetName("TutorialWindow");
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
  SetPhase(PHASE_LOAD);
}

void TutorialWindow::Open(WindowType type) {
  if (GetPhase() != PHASE_IDLE || (type != WindowType::Normal && type != WindowType::Image)) return;
  f_frontIndex = 0;
  for (engine::Ref<MenuSprite>& sprite : f_sprites) {
    if (sprite != nullptr) graphic()->RemoveMenuSprite(sprite);
    sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(LAYOUTS[+type]);
    sprite->SetName("TutorialWindow");
    sprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
    sprite->SetText({}, TEXT);
    sprite->SetDrawPriority(0);
    sprite->Hide();
  }
  ShowFront();
  SOUND::SE().PLAY(SOUND_OPEN);
}

void TutorialWindow::Close() {
  if (GetPhase() == PHASE_PLAY) SetPhase(PHASE_CLOSE);
}

void TutorialWindow::ShowFront() {
  front()->Show();
  front()->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_DIALOG);
  front()->PlayAnimation(ANIMATION_NAME_OPEN);
}

bool TutorialWindow::IsAnimating() const {
  return front() != nullptr && front()->IsShown() && front()->IsAnimatingByName(ANIMATION_NAME_OPEN);
}

void TutorialWindow::Play(std::string_view message) {
  if (front() == nullptr) return;
  SetMessage(message);
  if (GetPhase() == PHASE_PLAY) {
    // The index flips between 0 and 1, so `front()` and `behind()` swap sprites. The first page
    // after `Open` needs no flip, because its sprite is already shown.
    f_frontIndex = 1 - f_frontIndex;
    ShowFront();
    behind()->SetDrawPriority(0);
    behind()->PlayAnimation(ANIMATION_NAME_CLOSE);
  }
  SetPhase(PHASE_PLAY);
  front()->SetText(f_message, TEXT);
}

bool TutorialWindow::Put(MenuSprite& sprite) {
  // The name tells a finished closing from any other animation that has stopped. Going to idle
  // afterwards keeps the next frame from taking it for a new closing.
  if (sprite.IsAnimating() || sprite.GetAnimationName() != ANIMATION_NAME_CLOSE) return false;
  sprite.PlayAnimation(ANIMATION_NAME_IDLE);
  sprite.Hide();
  return true;
}

void TutorialWindow::OnUpdate() {
  PageWindow::OnUpdate();
  switch (GetPhase()) {
    case PHASE_LOAD:
      if (GetPhaseTime() == 0) for (const std::string_view layout : LAYOUTS) resourceLoader()->LoadRsPrefab(layout, this);
      else if (!resourceLoader()->IsLoading(this)) SetPhase(PHASE_IDLE);
      break;
    case PHASE_PLAY: Put(*behind()); break;
    case PHASE_CLOSE:
      if (GetPhaseTime() == 0) front()->PlayAnimation(ANIMATION_NAME_CLOSE);
      else if (Put(*front())) SetPhase(PHASE_IDLE);
      break;
    default: break;
  }
}

}  // namespace Orvane
