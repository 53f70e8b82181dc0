/*
 * Puts one sprite on the left and one on the right edge of the screen and starts their waiting
 * animation. Only the left one gets the last-turns text, and only when the clock counts turns.
 */
#include "match/hud/GameCountEffect.h"

#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "match/core/Clocks.h"
#include "match/play/Match.h"
#include "ui/MenuSprite.h"

namespace Orvane {

void GameCountEffect::OnStart() {
  for (const AttachMode edge : {AttachMode::Left, AttachMode::Right}) {
    MenuSprite* sprite = graphic()->AddMenuSprite(this);
    sprite->SetData(FileNames[edge == AttachMode::Left ? 0 : 1]);
    sprite->SetRenderLayer(8);
    sprite->SetDrawPriority(10);
    sprite->SetAttachMode(edge);
    if (edge == AttachMode::Left && Clocks::CountsTurns(Match().clock))
      sprite->SetText(Data::GetText("GAME_LAST_TURNS", true), {"text", "word"});
    sprite->PlayAnimation("wait");
  }
}

}  // namespace Orvane
