/*
 * Shows one page about a character at a time and decides, whenever a page has exited, whether
 * another follows or the whole menu ends. OpenPage creates the page as a child; ChangePage and
 * Close merely ask it to close and note what is wanted in f_nextMenu or f_leaving.
 * OnChildMenuExited reads those notes, so the next page never opens before the last one is gone.
 * The character carries over from page to page in f_characterID.
 */
#include "screens/diorama/DioramaTeamEditMenu.h"

#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "player/CharacterEntity.h"
#include "player/TeamEntity.h"
#include "screens/character/CharacterKizuna.h"
#include "screens/character/CharacterRankup.h"
#include "screens/growth/CharacterStrengthening.h"
#include "screens/profile/CharacterProfile.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

DioramaTeamEditMenu::DioramaTeamEditMenu(const TeamEntity* team, int32_t characterID, Menu menu)
    : f_characterID(characterID), f_menu(menu) {
  if (team == nullptr) return;
  f_teamNo = team->teamNo;
  f_characterSortInfoList = GetTeamMembers(*team);
  // For somebody outside the team, number and members are both taken back, which leaves the same
  // state as having no team.
  if (IsExistList(characterID)) return;
  f_teamNo = -1;
  f_characterSortInfoList.clear();
}

DioramaTeamEditMenu::Menu DioramaTeamEditMenu::MenuOf(Home::Function function) {
  switch (function) {
    case Home::Function::Strengthen: return Menu::Strengthening;
    case Home::Function::Skill: return Menu::Skill;
    case Home::Function::SpecialMove: return Menu::SpecialMove;
    case Home::Function::LimitBreak: return Menu::LimitBreak;
    case Home::Function::Rankup: return Menu::Evolution;
    case Home::Function::Kizuna: return Menu::Kizuna;
    default: return Menu::Profile;
  }
}

bool DioramaTeamEditMenu::IsExistList(int32_t characterID) const {
  return std::ranges::any_of(f_characterSortInfoList,
                             [characterID](const auto& entry) { return entry->characterInfo->ID == characterID; });
}

void DioramaTeamEditMenu::OnAwake() {
  // It has no layout that could open: its page stands for it.
  Orvane::Menu::OnAwake();
  SetName("DioramaTeamEditMenu");
  StandInFront();
  OpenPage(f_menu);
}

void DioramaTeamEditMenu::OpenPage(Menu menu) {
  // The page is stored in the given place and in f_page, through which this class closes and
  // questions it. The mode is passed on just where a page's constructor takes one.
  const auto open = [this]<class Page>(engine::Ref<Page>& place, int32_t childMenuNo, auto... mode) {
    place = CreateChildMenu(AddTask(MakeTask<Page>(f_characterSortInfoList, f_characterID, mode...)), childMenuNo);
    place->StandInFront();
    f_page = place;
  };
  const auto strengthen = [&](CharacterStrengthening::Mode mode) {
    open(Screens().characterStrengthening, CHILD_MENU_STRENGTHEN, mode);
  };
  switch (menu) {
    case Menu::Profile:
    case Menu::Parameter:
      open(Screens().characterProfile, CHILD_MENU_PROFILE);
      return Screens().characterProfile->SetTeamNo(f_teamNo);
    case Menu::Strengthening: return strengthen(CharacterStrengthening::Mode::Strengthen);
    case Menu::Skill: return strengthen(CharacterStrengthening::Mode::Skill);
    case Menu::SpecialMove: return strengthen(CharacterStrengthening::Mode::SpecialMove);
    case Menu::LimitBreak: return strengthen(CharacterStrengthening::Mode::LimitBreak);
    case Menu::Evolution: return open(Screens().characterRankup, CHILD_MENU_RANKUP);
    case Menu::Kizuna: {
      engine::Ref<CharacterKizuna> kizuna;
      return open(kizuna, CHILD_MENU_KIZUNA);
    }
  }
}

void DioramaTeamEditMenu::ChangePage(Menu menu, int32_t characterID) {
  // One change at a time: while a page is closing for another, further wishes are dropped, as they
  // are once the menu is leaving.
  if (f_leaving || f_nextMenu) return;
  f_characterID = characterID;
  f_nextMenu = menu;
  f_page->Close(true);
}

void DioramaTeamEditMenu::Close(int32_t, int32_t, bool) {
  if (std::exchange(f_leaving, true)) return;
  // With a page open, the exit happens in OnChildMenuExited, after the page has closed.
  f_page == nullptr ? Exit() : f_page->Close(true);
}

int32_t DioramaTeamEditMenu::GetCharacterIDOfPage(int32_t childMenuNo) const {
  // The casts below rest on the child menu number matching the page's type, and on f_page still
  // being set. OpenPage pairs the two.
  const SubScreen& page = *f_page;
  switch (childMenuNo) {
    case CHILD_MENU_STRENGTHEN: return static_cast<const CharacterStrengthening&>(page).character().ID();
    case CHILD_MENU_RANKUP: return static_cast<const CharacterRankup&>(page).character()->ID();
    case CHILD_MENU_KIZUNA: return static_cast<const CharacterKizuna&>(page).character()->ID();
    default: return static_cast<const CharacterProfile&>(page).GetCharacterEntity().ID();
  }
}

void DioramaTeamEditMenu::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // ChangePage has already named the next character; otherwise whoever the player has leafed to is
  // kept.
  if (!f_nextMenu) f_characterID = GetCharacterIDOfPage(childMenuNo);
  // Profile and Parameter come first in the enum, so the comparison covers both. Begun with
  // Profile, closing Kizuna leads back to Profile, while closing Profile itself leads out.
  const bool back = f_menu <= Menu::Parameter && childMenuNo != CHILD_MENU_PROFILE;
  const std::optional<Menu> next = f_nextMenu || !back ? std::exchange(f_nextMenu, std::nullopt) : f_menu;
  f_page = nullptr;
  // Leaving wins over a page that was already waiting to follow.
  f_leaving || !next ? Exit() : OpenPage(*next);
}

}  // namespace Orvane
