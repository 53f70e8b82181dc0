/*
 * Asks for confirmation of a rank-up and sets rarity, limit breaks and level before and after it
 * side by side. The constructor prepares title and message. Once the sprites are there, the
 * rank-up is carried out on a copy of the character, and one loop writes both of them into their
 * columns.
 */
#include "screens/character/EvolutionConfirmDialog.h"

#include "engine/Numbers.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "player/CharacterEntity.h"
#include "player/Rankup.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

namespace Orvane {

namespace {
constinit const DialogLook LOOK{.name = "EvolutionConfirmDialog",
                                .layout = "MenuPrefabs/Dialogs/dialog_character_evolution_confirm",
                                .title = {"text_subtitle"},
                                .openSound = Define::SE::Dialog,
                                .buttonSounds = {{{Dialog::Button::No, Define::SE::Cancel}}}};
}  // namespace

EvolutionConfirmDialog::EvolutionConfirmDialog(std::shared_ptr<CharacterEntity> character, Define::Rarity rarity)
    : Dialog(LOOK), f_character(std::move(character)), f_rarity(rarity) {
  f_title =
      engine::FormatText(Data::GetText("TEAM_RANKUP_DIALOG_TITLE", false), Data::GetListText(DataListType::Rarity, +rarity));
  f_message = Data::GetText("TEAM_RANKUP_DIALOG_TEXT_1", false);
}

void EvolutionConfirmDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  dialog.SetText(Data::GetText("TEAM_RANKUP_DIALOG_TEXT_2", false), "text_inheriting");
  SetPicture(dialog, f_character->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), "texture_seal");
  // Rankup works on the copy, so that looking at the result does not raise the character who was
  // passed in. The experience for limit breaks is still worked out from the original.
  const std::shared_ptr<CharacterEntity> risen = f_character->CreateCopy();
  Rankup(*risen, f_rarity, GetRankupLimitBreakExp(*f_character, f_rarity));
  for (const auto& [character, column] : {std::pair(f_character, "before"), std::pair(risen, "after")}) {
    SetSign(dialog, Data::RarityImageNames, character->rarity(), {"rarity", column});
    // The images count from one: no limit break gives number_limit_1, three give number_limit_4.
    dialog.SetImage("number_limit_" + engine::ToText(character->limitBreakCount() + 1), {"limit", column});
    dialog.SetText(engine::ToText(character->level()), {"text_level", column});
  }
  Open();
}

}  // namespace Orvane
