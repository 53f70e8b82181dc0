/*
 * Makes the sprites that lie over a script, the letter box and the skip button, each for the task
 * that owns it. Both go through Add, which sets what they share, and then get their own places on
 * the screen.
 */
#include "script/ScriptSprites.h"

#include "framework/Define.h"
#include "framework/Services.h"
#include "graphics/Graphic.h"
#include "ui/MenuSprite.h"

namespace Orvane {

MenuSprite* ScriptSprites::Add(Task& owner, std::string_view layout, std::string_view name, int32_t drawPriority) {
  MenuSprite* sprite = Services::graphic()->AddMenuSprite(&owner);
  sprite->SetData(layout);
  sprite->SetName(name);
  sprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
  sprite->SetDrawPriority(drawPriority);
  // Hidden at first, so whoever adds a sprite has to show it.
  sprite->Hide();
  return sprite;
}

MenuSprite* ScriptSprites::AddLetterBox(Task& owner, std::string_view name) {
  MenuSprite* sprite = Add(owner, LETTER_BOX, name, Define::DRAW_PRIORITY_SCRIPT_LETTER_BOX);
  // The two parts are attached apart, t to the top and u to the bottom.
  sprite->SetAttachMode(AttachMode::Top, AttachScreenSize::Adjust, true, "t");
  sprite->SetAttachMode(AttachMode::Bottom, AttachScreenSize::Adjust, true, "u");
  return sprite;
}

MenuSprite* ScriptSprites::AddSkipButton(Task& owner, std::string_view name) {
  MenuSprite* sprite = Add(owner, SKIP, name, Define::DRAW_PRIORITY_SCRIPT_SKIP);
  sprite->SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided);
  sprite->SetAttachMode(AttachMode::RightTop);
  return sprite;
}

}  // namespace Orvane
