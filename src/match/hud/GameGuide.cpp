/*
 * Shows short guides during a match: text bubbles that open and close by phases, signs that hang
 * over items, and the tutorial's dialog for choosing the touch mode. A bubble takes its place and
 * text through Open, makes its sprite once loading has ended, and runs from opening to waiting to
 * closing. The item guide keeps the wish to be shown in f_shown, apart from the sprite's real
 * state, since it gives way to a menu or a balloon for a while.
 */
#include "match/hud/GameGuide.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/core/ItemKinds.h"
#include "match/hud/Balloons.h"
#include "match/hud/PitchProjection.h"
#include "match/hud/SpecialMoveMenu.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr int32_t RENDER_LAYER = 8;

// Filled in at compile time, so the dialog's constructor can rely on it whatever the order of
// static setup.
constinit const DialogLook TOUCH_MODE_SELECT{.name = "TouchModeSelectDialog",
                                             .layout = TouchModeSelectDialog::LAYOUT,
                                             .drawPriority = 10};

}  // namespace

void GameGuide::OnAwake() { SetName("GameGuide"); }

void GameGuide::AddMenuSprite(std::string_view layout) {
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(layout);
  f_menuSprite->SetDrawPriority(2000);
  f_menuSprite->SetRenderLayer(RENDER_LAYER);
  f_menuSprite->Hide();
}

// Only stores what is to be shown; OnUpdate hands it to the sprite on the first tick of the phase.
void GameGuide::Open(const engine::Vector3& position, std::string_view guideMessage, bool autoClosed) {
  f_position = position;
  f_guideMessage = guideMessage;
  f_autoClosed = autoClosed;
  SetPhase(PHASE_OPEN);
}

void GameGuide::OnUpdate() {
  if (f_menuSprite == nullptr) {
    if (resourceLoader()->IsLoading()) return;
    // Has to leave a sprite in f_menuSprite, as the code below uses it in this same tick.
    OnMenuSpriteSet();
  }
  const bool first = GetPhaseTime() == 0;
  if (GetPhase() == PHASE_WAIT) {
    if (f_autoClosed && GetPhaseTime() >= f_visibleTime) Close();
  } else if (GetPhase() == PHASE_OPEN) {
    if (first) {
      f_menuSprite->SetPosition(f_position);
      f_menuSprite->SetText(f_guideMessage, "text_message");
      f_menuSprite->Show();
      f_menuSprite->PlayAnimation("open");
    } else if (!f_menuSprite->IsAnimating()) {
      f_menuSprite->PlayAnimation("wait");
      SetPhase(PHASE_WAIT);
    }
  } else if (first) {
    // A closed bubble rests in PHASE_WAIT just like an open one. With the flag still set, it would
    // be closed again each time f_visibleTime had passed.
    f_autoClosed = false;
    f_menuSprite->PlayAnimation("close");
  } else if (!f_menuSprite->IsAnimating()) {
    f_menuSprite->PlayAnimation("idle");
    f_menuSprite->Hide();
    SetPhase(PHASE_WAIT);
  }
}

void ButtonGuide::OnAwake() {
  GameGuide::OnAwake();
  SetName("ButtonGuide");
}

void ButtonGuide::OnMenuSpriteSet() { AddMenuSprite(LAYOUT); }

void FormationGuide::OnAwake() {
  GameGuide::OnAwake();
  SetName("FormationGuide");
}

void FormationGuide::OnMenuSpriteSet() {
  AddMenuSprite(LAYOUT);
  const bool mine = f_team == WorkArea::GetMyTeam();
  f_menuSprite->SetShown(mine, "player");
  f_menuSprite->SetShown(!mine, "enemy");
}

void FormationGuide::Open() {
  // Opens nothing when the middle of that half has no menu position. The inner call goes to the
  // Open with three arguments.
  if (const auto position = ToMenuPosition(Playing().field->GetCoatCenterPosition(f_team)))
    Open(*position, Data::GetText("GAME_FORMATION_CHANGE", true), true);
}

void ItemGimmickGuide::OnStart() {
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(PREFAB_NAME_GUIDE);
  f_sprite->SetRenderLayer(RENDER_LAYER);
  f_sprite->SetDrawPriority(1);
  for (const ItemKind& kind : ITEM_KINDS)
    if (!kind.sign.empty()) f_sprite->SetShown(kind.skill == f_gimmickSkill, kind.sign);
  // Show or Hide may have been called before there was a sprite; f_shown kept the wish, and it is
  // carried out now.
  f_shown ? Show() : Hide();
}

void ItemGimmickGuide::OnUpdate() { f_sprite->SetAnimationFrame(Work().sharedAnimationFrame); }

void ItemGimmickGuide::OnUpdateBeforeRender() {
  if (f_sprite == nullptr) return;
  // The sprite moves before the balloon check, which reads the sign's place from it.
  if (const auto position = ToMenuPosition(f_position); position && f_shown) f_sprite->SetPositionByAbsolute(*position);
  // Whoever chooses a special move has other words to read.
  const SpecialMoveMenu* menu = Playing().specialMoveMenu;
  const bool shown = f_shown && (menu == nullptr || menu->IsClosed()) && !IsBehindBalloon();
  if (f_sprite->IsShown() != shown) f_sprite->SetShown(shown);
}

/// What a character can do comes before what lies beside him, and half a word says nothing.
bool ItemGimmickGuide::IsBehindBalloon() const {
  const ItemKind* kind = FindItemKind(f_gimmickSkill);
  if (kind == nullptr || kind->sign.empty()) return false;
  // Tests the place and size of the sign alone, not of the whole sprite, against the balloons of
  // both sides and then the ball's.
  const engine::Vector3 position = f_sprite->GetPositionByAbsolute(kind->sign);
  const engine::Vector2 size = f_sprite->GetSize(kind->sign);
  for (const auto& side : Playing().characters) {
    for (const Character* character : side) {
      const Medal* medal = character->GetMedal();
      if (medal != nullptr && medal->GetBalloon() != nullptr && medal->GetBalloon()->Covers(position, size)) return true;
    }
  }
  const Ball* ball = Playing().ball;
  return ball != nullptr && ball->GetBallBalloon() != nullptr && ball->GetBallBalloon()->Covers(position, size);
}

void ItemGimmickGuide::Show() {
  f_shown = true;
  if (f_sprite == nullptr) return;
  f_sprite->Show();
  // Joins at the shared frame, the same one OnUpdate sets, so that the guides over different items
  // move in step.
  f_sprite->PlayAnimation("animation_00", Work().sharedAnimationFrame, true);
}

void ItemGimmickGuide::Hide() {
  f_shown = false;
  if (f_sprite != nullptr) f_sprite->Hide();
}

TouchModeSelectDialog::TouchModeSelectDialog() : Dialog(TOUCH_MODE_SELECT) {}

void TouchModeSelectDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const auto set = [&sprite](std::string_view key, const PartAddress& address) {
    sprite.SetText(Data::GetText(key, false), address);
  };
  set("GAME_DIALOG_TOUCH_MODE_SELECT_TITLE", "text_title");
  set("GAME_DIALOG_TOUCH_MODE_SELECT_BUTTON_0_TEXT", {"text_message", "button_item_0"});
  set("GAME_DIALOG_TOUCH_MODE_SELECT_BUTTON_1_TEXT", {"text_message", "button_item_1"});
  set("GAME_DIALOG_TOUCH_MODE_SELECT_NOTE", {"text_message", "footer"});
  // Opens by itself, but only after the texts are in place.
  Open();
}

}  // namespace Orvane
