/*
 * Tells the player that a stadium is locked, has opened, or that a higher class was reached. The
 * constructors pick a look and settle title and message. When the sprites are there,
 * OnMenuSpriteSet lets the base do its part first, adds what is special to the dialog, and opens
 * it, so the creator does not have to call Open.
 */
#include "screens/stadium/StadiumDialogs.h"

#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "script/tutorial/Tutorials.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

const DialogLook LOCKED{.name = "StadiumLockedDialog", .objectName = "StadiumLockedDialog", .layout = "MenuPrefabs/Dialogs/dialog_stadium_locked",
                        .drawPriority = 2000, .openSound = Define::SE::Dialog};
const DialogLook UNLOCKED{.name = "StadiumUnlockDialog", .objectName = "StadiumUnlockDialog", .layout = "MenuPrefabs/Dialogs/dialog_stadium_unlocked",
                          .drawPriority = 2000, .openSound = Define::SE::Dialog};
const DialogLook CLASS_UP{
    .name = "TrophyDIalog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_right_before_classup"};

}  // namespace

// Both notices carry the same title; only the look and the message tell them apart.
StadiumNoticeDialog::StadiumNoticeDialog(const DialogLook& look, std::string_view textID) : Dialog(look) {
  f_title = Data::GetText("MAP_STADIUM_UNLOCK_DIALOG_TITLE", true);
  f_message = Data::GetText(textID, true);
}

void StadiumNoticeDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  Open();
}

StadiumLockedDialog::StadiumLockedDialog() : StadiumNoticeDialog(LOCKED, "MAP_STADIUM_LOCKED_DIALOG") {}
StadiumUnlockDialog::StadiumUnlockDialog() : StadiumNoticeDialog(UNLOCKED, "MAP_STADIUM_UNLOCK_DIALOG") {}

// One text brings title and message together, and SplitText divides it. An empty texture name
// falls back to class_rookie, and this has to happen here because the member is const.
TrophyDIalog::TrophyDIalog(std::string_view text, std::string textureName)
    : Dialog(CLASS_UP), f_textureName(textureName.empty() ? "class_rookie" : std::move(textureName)) {
  SplitText(text, f_title, f_message);
}

void TrophyDIalog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  f_menuSprites[SPRITE_DIALOG]->SetImage(f_textureName, "class");
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::DIALOG_COMMON_OK, *f_menuSprites[SPRITE_DIALOG], "button_ok");
  // The look of this dialog names no opening sound, unlike the two notices, so one is played by
  // hand.
  SOUND::SE().PLAY(Define::SE::MinigameBonusC);
  Open();
}

}  // namespace Orvane
