#include "match/show/ItemGotEffect.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PitchProjection.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Character.h"
#include "ui/MenuSprite.h"

#include <utility>

namespace Orvane {

namespace {

constexpr const char* PREFAB_NAME_ITEM_ICON = "MenuPrefabs/Subs/sub_game_stack_1";
constexpr int32_t DRAW_PRIORITY = 601;
constexpr int32_t GROW_TIME = 10, SHOWN_TIME = 19, FALL_TIME = 15;

engine::Vector3 Uniform(float scale) { return {scale, scale, scale}; }

}  // namespace

ItemGotEffect::ItemGotEffect(int32_t itemID, const Vector3& position, Character* character, std::function<void()> onCompleted)
    : f_itemID(itemID), f_position(position), f_character(character), f_onCompleted(std::move(onCompleted)) {}

void ItemGotEffect::OnStart() {
  f_icon = graphic()->AddMenuSprite(this);
  f_icon->SetData(PREFAB_NAME_ITEM_ICON);
  f_icon->SetTexture("Textures/Gimmicks/gimmick_00" + engine::ToText(f_itemID / 100 % 100'000), "texture");
  f_icon->SetRenderLayer(Define::RENDER_LAYER_SUBSCREEN);
  f_icon->SetDrawPriority(DRAW_PRIORITY);
  f_icon->SetScale(Uniform(0));
}

void ItemGotEffect::OnUpdate() {
  const int32_t time = GetPhaseTime();
  if (GetPhase() == PHASE_GOT) {
    if (time == 0) f_icon->MoveScale(Uniform(2), {GROW_TIME, Interpolation::Mode::OutBack});
    const auto place = ToMenuPosition(f_position);
    if (time < GROW_TIME && place) f_icon->SetPositionByAbsolute(*place);
    if (time >= SHOWN_TIME) SetPhase(PHASE_FALL);
    return;
  }
  if (f_character == nullptr) return Exit();
  if (time == 0) {
    f_tween.Move(f_icon->GetPositionByAbsolute(), GetTargetPosition(), {FALL_TIME, Interpolation::Mode::Add});
    f_icon->MoveScale(Uniform(1), {FALL_TIME, Interpolation::Mode::Add});
    return;
  }
  f_tween.SetEnd(GetTargetPosition());
  f_tween.Update();
  f_icon->SetPositionByAbsolute(f_tween.GetProgress());
  if (f_tween.IsRunning()) return;
  if (f_character->GetTeam() == WorkArea::GetMyTeam()) f_onCompleted();
  Exit();
}

engine::Vector3 ItemGotEffect::GetTargetPosition() const {
  const bool mine = f_character->GetTeam() == WorkArea::GetMyTeam();
  const CharacterCard* card = mine ? Work().gameFooter->GetCharacterCard(f_character) : nullptr;
  return card != nullptr ? card->GetTransformPosition() : Work().scoreBoard->GetItemStackedPosition();
}

}  // namespace Orvane
