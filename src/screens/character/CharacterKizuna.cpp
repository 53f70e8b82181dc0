/*
 * Shows with whom one character has a bond and what those bonds do together, and opens a detail
 * dialog when a partner is tapped. The pager decides which character is current, and the callback
 * given to it is ShowCharacter, which fetches the partners again and redraws both layouts from
 * them. f_partners is shared by drawing and tapping: an index into it is also the number of the
 * button on the board. OnLoad requests the layouts, the figure and the gacha sheets;
 * OnMenuSpriteSet then builds the sprites, hangs the figure into one of them, and draws last.
 */
#include "screens/character/CharacterKizuna.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Gachas.h"
#include "masterdata/SheetEx.h"
#include "player/CharacterEntity.h"
#include "screens/character/GrowthTabs.h"
#include "screens/character/KizunaDetail.h"
#include "screens/gacha/GachaLineup.h"
#include "screens/team/FigureThumbnail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;
using engine::Vector3;

namespace {

constexpr std::string_view DISPLAY = "MenuPrefabs/Subs/sub_character_kizuna_display",
                           BOARD = "MenuPrefabs/Subs/sub_character_kizuna_board";
// The place in this array is the index into f_partners: ShowCharacter goes from index to name, and
// a tap goes back from name to index. The loop there doesn't check the end of this array, so there
// must be no more partners than names.
constexpr std::string_view PARTNERS[] = {"button_character_0", "button_character_1", "button_character_2", "button_character_3",
                                         "button_character_4"};
constexpr std::string_view EFFECTS[] = {"skill_1", "skill_2", "skill_3", "skill_4", "skill_5", "skill_6", "skill_7"};
constexpr float FIGURE_SCALE = 1.2f;

}  // namespace

// The callback draws into f_display and f_board, which are set only in OnMenuSpriteSet, so the
// pager must not call it before then.
CharacterKizuna::CharacterKizuna(CharacterSortInfoList characters, int32_t characterID)
    : f_pager(*this, std::move(characters), characterID, [this] { ShowCharacter(); }) {}

void CharacterKizuna::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("CharacterKizuna");
  SetPlayGuide(Define::URLType::PlayGuide_TeamKizuna);
  SetFooterButtons({Footer::Button::Back});
}

void CharacterKizuna::OnLoad() {
  resourceLoader()->LoadRsPrefab({DISPLAY, BOARD, FigureThumbnail::FigurePrefab}, this);
  // ExistInGacha opens these sheets by the same names when a partner is tapped, so they are loaded
  // together with the screen.
  for (const GachaInfo* gacha : Data::GetGachaInfoList(true, false, 0))
    resourceLoader()->LoadRsBinary(GachaLineup::GetSheetName(gacha->ID), this);
}

void CharacterKizuna::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData({DISPLAY, BOARD});
  f_display = sprites[0];
  f_board = sprites[1];
  f_pager.CreateFigure(*f_display, FIGURE_SCALE);
  f_pager.figure().HideParts(FigureThumbnail::Parts::Num);
  ShowGrowthTabs(*f_board, Home::Function::Kizuna);
  ShowCharacter();
  Open();
}

void CharacterKizuna::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::KIZUNA_OPENED);
}

// What it shows

void CharacterKizuna::ShowCharacter() {
  CharacterInfo& info = *character()->info();
  // Fetched before anything is drawn, since the slots and the effects below both read f_partners.
  f_partners = GetKizunaPartners(info);
  TakeBars(info.formalName());
  f_display->SetText(info.formalName(), "text_name");
  f_board->SetShown(character()->CanEvolution(), {"notice", "button_tab_4"});
  SetSeal(info, {"texture_character", "character"});
  f_board->SetShown(info.aura != Define::Aura::None, {"null_effect_kavir", "character"});
  for (size_t i = 0; i < f_partners.size(); ++i) ShowPartner(f_partners[i], PARTNERS[i]);
  ShowEffects();
}

void CharacterKizuna::ShowPartner(const KizunaPartner& partner, std::string_view button) {
  // A slot without info hides its button and stops there. With info but no entity the partner is
  // shown locked; with an entity the chain and the rank appear instead. The rank is read only in
  // that last case, because there is no entity to ask otherwise.
  f_board->SetShown(partner.info != nullptr, button);
  if (partner.info == nullptr) return;
  const bool owned = partner.entity != nullptr;
  SetSeal(*partner.info, {"texture_character", button});
  f_board->SetText(partner.info->fullName, {"text_name", button});
  f_board->SetShown(partner.info->aura != Define::Aura::None, {"null_effect_kavir", button});
  f_board->SetShown(!owned, {"lock", button});
  f_board->SetShown(owned, {"kizuna_chain", button});
  f_board->SetShown(owned, {"rarity", button});
  if (owned) SetSign(*f_board, Data::RarityImageNames, partner.entity->rarity(), {"rarity", button});
}

void CharacterKizuna::SetSeal(const CharacterInfo& info, const PartAddress& part) {
  SetPicture(*f_board, info.figureInfo->GetSealTextureName(Define::TextureSize::X256), part);
}

void CharacterKizuna::ShowEffects() {
  const KizunaEffects effects(f_partners);
  // All seven rows are visited, so that rows left from a character with more effects are hidden:
  // with 3 effects, skill_1 to skill_3 are filled and the other four disappear. An eighth effect
  // would get no row.
  for (size_t i = 0; i < std::size(EFFECTS); ++i) {
    f_display->SetShown(i < effects.list.size(), EFFECTS[i]);
    if (i < effects.list.size())
      f_display->SetText(GetKizunaDescription(*effects.list[i].kizunaInfo, effects.list[i].count), {"text_message", EFFECTS[i]});
  }
  f_display->SetText(ToText(effects.acting) + "/" + ToText(effects.all), {"text_value", "count"});
}

bool CharacterKizuna::ExistInGacha(const CharacterInfo& partner) const {
  // The search stops at the first gacha whose sheet has a match. A row counts when the base of its
  // character is the partner, so another form with the same baseID is enough.
  return std::ranges::any_of(Data::GetGachaInfoList(true, false, 0), [&](const GachaInfo* gacha) {
    try {
      constexpr SheetEx::ColumnInfo ID = "ID";
      const SheetEx sheet(GachaLineup::GetSheetName(gacha->ID), {ID.name});
      for (int32_t row = 0; row < sheet.GetMaxRows(); ++row)
        if (const CharacterInfo* character = Data::GetCharacterInfo(sheet.GetInteger(row, ID), CharacterInfo::Type::Definition);
            character != nullptr && character->baseID == partner.ID)
          return true;
    } catch (const SheetError& error) {
      // A sheet that can't be read is reported and counts as one without him, so the remaining
      // gachas are still searched.
      engine::World::Current().reportError(error.what());
    }
    return false;
  });
}

// Fingers

void CharacterKizuna::OnScreenTouchBegan(const Vector3& touchPosition) { f_pager.OnTouchBegan(touchPosition, IsIdle()); }
void CharacterKizuna::OnScreenTouching(const Vector3& touchPosition) { f_pager.OnTouching(touchPosition); }

void CharacterKizuna::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The pager and then the tabs get the button first; whichever takes it ends the matter, and only
  // what is left can be a partner.
  if (!IsIdle() || f_pager.OnButton(buttonName) || OnGrowthTab(buttonName, Home::Function::Kizuna, character()->ID())) return;
  // "button_character_2" gives 2. A name that isn't in the list gives 5, which the next line turns
  // away along with empty slots.
  const auto slot = static_cast<size_t>(std::ranges::find(PARTNERS, buttonName) - std::begin(PARTNERS));
  if (slot >= f_partners.size() || f_partners[slot].info == nullptr) return;
  CreateChildMenu(AddTask(MakeTask<KizunaDetail>(f_partners[slot], ExistInGacha(*f_partners[slot].info))), CHILD_MENU_DETAIL);
}

void CharacterKizuna::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (IsIdle() && button == Footer::Button::Back) Leave(0);
}

void CharacterKizuna::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  EnableAllButton();
}

}  // namespace Orvane
