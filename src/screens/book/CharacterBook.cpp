/*
 * Shows the characters of the book as cards, five to a shelf, with the number owned out of those
 * listed. UpdateList finds who belongs to the open page and sorts them by f_criteria into
 * f_characters, and OnScrolling fills the rows from there. Pictures take two steps: a card asks
 * for them and notes them in f_pictures, and OnUpdate puts them in when the loader is done. Names
 * of pictures whose rows have moved on wait in f_leftPictures until newer ones push them out and
 * they are unloaded.
 */
#include "screens/book/CharacterBook.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "player/CharacterEntity.h"
#include "player/MissionEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "screens/home/Header.h"
#include "screens/profile/CharacterProfile.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;

namespace {

constexpr std::string_view SHELF = "MenuPrefabs/Subs/sub_character_book_shelf",
                           FILTER = "MenuPrefabs/Systems/button_simple_filter",
                           ROW = "MenuPrefabs/Systems/child_scroll_shelf_character_book",
                           PAGE_BUTTONS = "MenuPrefabs/Systems/buttons_footer_character_book";
// The position in this list is the place on the shelf, for drawing as well as for presses.
constexpr std::array<std::string_view, CharacterBook::BOOK_SHELF_NUM> CARDS{"button_card_1", "button_card_2", "button_card_3",
                                                                            "button_card_4", "button_card_5"};
// The first button stands for page 1, the second for page 2 and so on.
constexpr std::array<std::string_view, 4> DownButtonNames{"button_1", "button_2", "button_3", "button_4"};

/// The book begins in the order of their numbers.
const CharacterSort FIRST_SORT{.order = SortOrder::Ascend, .sortType = static_cast<int32_t>(CharacterSortType::Index)};
/// Where the table says nothing.
constexpr float FIGURE_SCALE = 0.8f;
/// Of hundreds of characters only the cards' own pictures are held, and those of some dozen rows that were seen last: three a card.
constexpr std::ptrdiff_t MOST_LEFT_PICTURES = 12 * CharacterBook::BOOK_SHELF_NUM * 3;

// Whoever has no entry in the book is left out. ShowCard relies on that when it takes the entry
// without a check.
bool CanUse(const CharacterInfo* info) {
  const CharacterBookInfo* book = Data::GetCharacterBookInfo(info->ID);
  return book != nullptr && book->CanUse(0);
}

bool IsRewardWaiting(const CharacterBookInfo& book) {
  return std::ranges::any_of(book.missionInfos, [](const CharacterBookInfo::MissionInfo& mission) {
    const auto* progress = Work().serverSaveData->characterBookMissionDictionary.Find(mission.missionID);
    // A mission without a record is not waiting, and neither is one whose clearDate is 1 or more.
    return progress != nullptr && (*progress)->achieved && (*progress)->clearDate < 1;
  });
}

}  // namespace

// Life

void CharacterBook::OnAwake() {
  SubScreen::OnAwake();
  SetName("CharacterBook");
  SetPlayGuide(Define::URLType::PlayGuide_CharacterBook);
  SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
  Screens().characterBook = this;
  MissionChecker::CheckCharacterBookMission();
  // The criteria have to stand before UpdateList first sorts by them.
  ResetCriteria();
}

void CharacterBook::OnLoad() { resourceLoader()->LoadRsPrefab({SHELF, FILTER, ROW, PAGE_BUTTONS}, this); }

void CharacterBook::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData({SHELF, FILTER}, 0, 1);
  // In the order in which the layouts are named above.
  f_shelf = sprites[0];
  f_filterButton = sprites[1];
  if (Work().header) Work().header->SetRightButton(f_filterButton);
  else f_filterButton->Hide();
  if (Work().footer) Work().footer->SetCustomButtonPrefab(PAGE_BUTTONS);
  UpdateList();
  Open();
}

void CharacterBook::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo == 0) OpenBars();
}

void CharacterBook::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::CHARACTER_BOOK_OPENED);
}

void CharacterBook::OnDestroy() {
  SubScreen::OnDestroy();
  if (Work().header) Work().header->ResetRightButton();
}

/// The title, the filter, and the pages beside the way back.
void CharacterBook::OpenBars() {
  // The key ends in the number of the page: page 2 takes CHARACTER_BOOK_SUBHEADER_2.
  TakeBars(Data::GetText("CHARACTER_BOOK_SUBHEADER_" + engine::ToText(static_cast<int32_t>(f_page)), true));
  if (Header* header = Work().header) {
    header->ShowRightButton();
    header->EnableRightButton();
  }
  f_filterButton->SetSwitchImageNo(IsFiltering(), "button_filter");
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  // Set again each time, because this also runs after a child menu has gone.
  footer->SetCustomButtonPrefab(PAGE_BUTTONS);
  OpenFooterButtons();
  for (int32_t i = 0; i < std::ssize(DownButtonNames); ++i) {
    const auto page = static_cast<BookPage>(i + 1);
    // Only the button of the open page gets the other image. On BookPage::All none of them should
    // match.
    footer->SetCustomButtonImage(page == f_page, DownButtonNames[static_cast<size_t>(i)]);
    // Some parts of the world have sent nobody yet.
    InvalidateButtonOfFooter(FindCharacters(page).empty(), Footer::Button::Custom, i);
  }
}

// Who is in it

std::vector<CharacterInfo*> CharacterBook::FindCharacters(BookPage page) {
  // Builds the page group by group. The order of the groups stays, and only inside a group do the
  // book codes count.
  std::vector<CharacterInfo*> found;
  const auto* infos = Data::GetCharacterInfoList(CharacterInfoType::Base, Define::DifficultyLevel::None);
  if (infos == nullptr) return found;
  const auto add = [&](auto belongs) {
    // Only what this call adds is sorted. If the first club brought three characters, the second
    // is sorted from position 3 on, and the three stay in front.
    const auto first = std::ssize(found);
    std::ranges::copy_if(*infos, std::back_inserter(found),
                         [&](const CharacterInfo* info) { return belongs(*info) && CanUse(info); });
    std::ranges::stable_sort(found.begin() + first, found.end(), {}, &CharacterInfo::bookCode);
  };
  if (page == BookPage::All) {
    // All is a single group, so book codes alone decide, and characters of events are among the
    // others.
    add([](const CharacterInfo&) { return true; });
    return found;
  }
  // Pages count from one step higher than the series: page 1 shows series 0.
  const auto series = static_cast<Define::CharacterBookSeries>(static_cast<int32_t>(page) - 1);
  std::vector<const AffiliationCategorizeInfo*> clubs;
  std::ranges::copy_if(Data::GetAffiliationCategorizeInfoList(), std::back_inserter(clubs),
                       [series](const auto* club) { return club->series == series; });
  // The order of the clubs on the page comes from the table, not from their IDs.
  std::ranges::stable_sort(clubs, {}, &AffiliationCategorizeInfo::sort);
  for (const AffiliationCategorizeInfo* club : clubs) {
    add([&](const CharacterInfo& info) {
      // On the event page the affiliationID of a club is compared with the eventID of the
      // character. The other pages turn away everybody who has an eventID, so nobody from an event
      // stands there as well.
      if (page == BookPage::Event) return info.eventID > 0 && info.eventID == club->affiliationID;
      // Who plays for no club stands with the people of his story.
      return info.eventID < 1 && info.affiliationNo == club->affiliationID &&
             (info.affiliationNo != 0 || +info.mainSeries == static_cast<int32_t>(page));
    });
  }
  return found;
}

bool CharacterBook::IsFiltering() const {
  // Another sort type counts as filtering, even if nobody is left out. The direction is not
  // compared here.
  return f_criteria.sort.sortType != FIRST_SORT.sortType || IsFilterActive(f_criteria.sort, f_criteria.specialMoveSort);
}

// Sets back the special move filter too, as whatever is not named here takes its default.
void CharacterBook::ResetCriteria() { f_criteria = {.sort = FIRST_SORT}; }

void CharacterBook::ChangePage(BookPage page) {
  // Stored under the old page, before f_page changes. UpdateList then puts back the value of the
  // new one.
  f_scrollValues[static_cast<size_t>(f_page)] = f_shelf->GetScrollValue("scroll_view");
  f_page = page;
  UpdateList();
  OpenBars();
}

void CharacterBook::UpdateList() {
  CharacterSortInfoList all;
  for (CharacterInfo* info : FindCharacters(f_page)) {
    // Everybody at his best, so that those who are missing can be compared.
    const auto character = std::make_shared<CharacterEntity>(info->ID);
    character->SetRarity(Define::Rarity::S);
    character->SetAllInMaxParameter();
    // The first number is the position before sorting: 0, 1, 2 and so on in the order of
    // FindCharacters.
    all.push_back(std::make_shared<CharacterSortInfo>(CharacterSortInfo{static_cast<int32_t>(all.size()), info, character}));
  }
  f_characters = GetListSort(f_criteria.sort, f_criteria.specialMoveSort, all, false);
  // Counted after the filter, so both numbers speak of the same characters: three owned of twelve
  // that match give 3/12.
  const auto owned = std::ranges::count_if(f_characters, [](const auto& entry) {
    return Work().serverSaveData->characterDictionary.Contains(entry->characterInfo->ID);
  });
  f_shelf->SetText(engine::FormatText("{0}/{1}", owned, f_characters.size()), "text_total");
  f_shelf->SetShown(f_characters.empty(), "guide_empty");
  f_shelf->SetText(Data::GetText("CHARACTER_BOOK_NOTHING", true), "text_empty");
  // Rounded up: eleven characters give (11 + 4) / 5 = 3 rows, the last with a single card.
  const auto rows = static_cast<int32_t>((f_characters.size() + BOOK_SHELF_NUM - 1) / BOOK_SHELF_NUM);
  SetList(*f_shelf, ROW, SCROLL_ITEM_MAX, rows);
  // Comes after SetList, so that the value is applied to the new rows.
  f_shelf->SetScrollValue(f_scrollValues[static_cast<size_t>(f_page)], "scroll_view");
}

// Cards

void CharacterBook::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0) return;
  // Pictures of other rows move to the front and stay. Those this row held go to the back, and so
  // do those that have no row any more.
  const auto others = std::ranges::stable_partition(
      f_pictures, [row](const Picture& picture) { return picture.row != nullptr && picture.row != row; });
  // Copied before the erase destroys them. They join the left ones only after the new cards have
  // asked for theirs.
  const std::vector<Picture> gone(others.begin(), others.end());
  f_pictures.erase(others.begin(), others.end());
  for (size_t i = 0; i < CARDS.size(); ++i) {
    const size_t place = static_cast<size_t>(index) * CARDS.size() + i;
    // The last row may have fewer characters than cards, and the rest are hidden.
    row->SetShown(place < f_characters.size(), CARDS[i]);
    if (place < f_characters.size()) ShowCard(*row, CARDS[i], *f_characters[place]->characterInfo);
  }
  for (const Picture& picture : gone) f_leftPictures.push_back(picture.texture);
  // The oldest names stand in front. With five cards a row the limit is 12 * 5 * 3 = 180, so of
  // 200 names the first 20 are forgotten, and below the limit none.
  const auto forgotten = f_leftPictures.begin() + std::max(std::ssize(f_leftPictures) - MOST_LEFT_PICTURES, std::ptrdiff_t{0});
  // The same name can stand here more than once, as clubs share their pictures. It is unloaded
  // only if no card uses it now and it does not come again among the newer names.
  for (auto texture = f_leftPictures.begin(); texture != forgotten; ++texture)
    if (std::ranges::find(f_pictures, *texture, &Picture::texture) == f_pictures.end() &&
        std::find(forgotten, f_leftPictures.end(), *texture) == f_leftPictures.end())
      resourceLoader()->UnloadRsTexture(*texture, this);
  f_leftPictures.erase(f_leftPictures.begin(), forgotten);
}

void CharacterBook::ShowCard(MenuSprite& row, std::string_view card, const CharacterInfo& info) {
  const auto character = Work().serverSaveData->GetCharacterEntity(info.ID);
  const CharacterBookInfo& book = *Data::GetCharacterBookInfo(info.ID);
  const bool owned = character != nullptr;
  // Owned and missing characters use two different parts of the card. Both are hidden first,
  // because the row may still show somebody else, and OnUpdate shows the right one when its
  // picture is there.
  const std::string_view figure = owned ? "figure" : "figure_saturation";
  row.Hide({"figure", card});
  row.Hide({"figure_saturation", card});
  LoadPicture(row, {figure, card}, info.figureInfo->GetThumbnailTextureName(Define::TextureSize::X256));
  // A scaling of 0 or less means that the table says nothing, and 0.8 is used.
  const float scale = book.scaling > 0 ? book.scaling : FIGURE_SCALE;
  row.SetScale({scale, scale, scale}, {figure, card});
  row.SetRotation({0, 0, book.angle}, {figure, card});
  row.SetPosition({book.coordinateX, book.coordinateY, 0}, {figure, card});
  row.SetShown(!owned && book.neverGet, {"yet_get_never", card});
  // Newness goes before a waiting reward, so a card never carries both marks.
  row.SetShown(owned && character->brandNew, {"new", card});
  row.SetShown(owned && !character->brandNew && IsRewardWaiting(book), {"notice", card});
  row.SetShown(owned, {"view", card});
  if (owned) {
    SetSign(row, Data::FieldPositionImageNames, info.fieldPosition, {"position", card});
    SetSign(row, Data::AttributeImageNames, info.attribute, {"attribute", card});
  }
  const AffiliationInfo* club = Data::GetAffiliationInfo(info.affiliationNo);
  // Hidden before the club is looked at, so that somebody without one does not keep the sticker of
  // the character before.
  for (const std::string_view part : {"texture_sticker", "texture_base"}) row.Hide({part, card});
  if (club == nullptr) return;
  LoadPicture(row, {"texture_sticker", card}, IconOf(club->stickerID));
  // The number is filled up to three digits: 7 becomes 007.
  LoadPicture(row, {"texture_base", card}, engine::FormatText("Textures/CharacterBook/character_book_card_{0:D3}", club->no));
}

// Only asks for the picture and notes where it belongs. The part stays hidden until OnUpdate finds
// the loader idle.
void CharacterBook::LoadPicture(MenuSprite& row, const PartAddress& part, const std::string& texture) {
  resourceLoader()->LoadRsTexture(texture, this);
  f_pictures.push_back({&row, part, texture});
}

void CharacterBook::OnUpdate() {
  SubScreen::OnUpdate();
  // Waits for everything this screen has asked for, so one slow picture holds back the rest. With
  // nothing left to show it ends without asking the loader.
  if (std::ranges::all_of(f_pictures, &Picture::shown) || resourceLoader()->IsLoading(this)) return;
  for (Picture& picture : f_pictures) {
    // Marked as shown even if the row is gone, or it would be tried again on each update.
    if (std::exchange(picture.shown, true) || picture.row == nullptr) continue;
    picture.row->SetTexture(picture.texture, picture.part);
    picture.row->Show(picture.part);
  }
}

// Buttons

void CharacterBook::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                             int32_t groupNo) {
  // A name that is no card gives the size of the list, which the check below turns away before
  // place is used.
  const auto card = static_cast<size_t>(std::ranges::find(CARDS, buttonName) - CARDS.begin());
  const size_t place = static_cast<size_t>(itemIndex) * CARDS.size() + card;
  if (itemIndex < 0 || card == CARDS.size() || place >= f_characters.size() || GetNumChildMenus() > 0 || !CanMenuTouch()) return;
  // OnChildMenuExited turns the buttons on again, and OpenBars there brings back the filter button
  // that is hidden next.
  DisableAllButton();
  if (Work().header) Work().header->HideRightButton();
  CreateChildMenu(AddTask(MakeTask<CharacterProfile>(f_characters, f_characters[place]->characterInfo->ID, true)),
                  CHILD_MENU_PROFILE);
}

void CharacterBook::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_filter" && GetNumChildMenus() == 0)
    CreateChildMenu(AddTask(MakeTask<TeamSort>(f_criteria, FIRST_SORT)), CHILD_MENU_SORT);
}

void CharacterBook::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (GetNumChildMenus() > 0) return;
  // From a page Back leads to all characters first, and only from there out of the book.
  if (button == Footer::Button::Back) return f_page == BookPage::All ? Leave(0) : ChangePage(BookPage::All);
  if (button != Footer::Button::Custom || buttonIndex < 0 || buttonIndex >= std::ssize(DownButtonNames)) return;
  // A filter belongs to the page of all characters, so it does not follow onto another one.
  ResetCriteria();
  // The page that is open closes again.
  const auto page = static_cast<BookPage>(buttonIndex + 1);
  ChangePage(page == f_page ? BookPage::All : page);
}

void CharacterBook::OnBackKey() {
  // An open child menu keeps the key from closing the book beneath it.
  if (GetNumChildMenus() == 0) SubScreen::OnBackKey();
}

void CharacterBook::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_SORT) {
    // A filter searches the whole book: set on page 2, it leads to the page of all characters.
    // Without one the page stays and is only built again.
    ChangePage(IsFiltering() ? BookPage::All : f_page);
  } else {
    // What was new has been seen, and rewards were taken.
    for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_shelf->GetScrollIndexOfItem(row, "scroll_view"));
    OpenBars();
  }
  // Needed after the profile, which was opened with all buttons off. The filter dialog comes
  // through here too.
  EnableAllButton();
}

}  // namespace Orvane
