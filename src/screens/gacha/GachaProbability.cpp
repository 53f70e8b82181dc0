/*
 * Shows the chances of a gacha in two views that take turns in one scroll list: an overview with a
 * line for each category, and the full list of rewards. Loading turns the lineup into rows and
 * sums up the weights that a guaranteed draw can choose from; both views read these results. The
 * overview is filled once, before the screen opens, while the rows of the list are filled by
 * OnScrolling as they come into view. f_details tells which view is up, and with it how scrolling,
 * blinking and button presses are to be read.
 */
#include "screens/gacha/GachaProbability.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/RectTransform.h"
#include "framework/Define.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Items.h"
#include "player/Reward.h"
#include "screens/gacha/GachaDialogs.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::Category;

namespace {
// SetData makes the sprites in this order, and SPRITE_BASE and SPRITE_OVERVIEW index the result.
constexpr std::string_view LAYOUTS[] = {"MenuPrefabs/Subs/sub_gacha_list", "MenuPrefabs/Systems/child_scroll_gacha_list_0"};
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_gacha_list_1", LIST = "scroll_view";
constexpr std::string_view BACK = "button_back", MORE = "button_showmore", CLOSE = "button_close";
// Counted in updates: a mark is visible for 30 and gone for 30.
constexpr int32_t BLINK_SWITCH_TIME = 60;

/// "rank_ss" as the name of its cell or of its button.
std::string PartOf(Category category, std::string_view kind) {
  // The leading "rank" is cut off and the kind put in its place, so "rank_ss" with "cell" gives
  // "cell_ss". Every name in the table needs at least those four letters.
  const std::string_view image = Data::CategoryImageNames[+category];
  return std::string(kind).append(image.substr(std::string_view("rank").size()));
}

/// The texts have the pattern of the number in braces.
std::string Rate(std::string_view text, float rate) {
  // What stands between the braces becomes the number format. A text "Rate {N2}%" formats the rate
  // with "{0:N2}" and puts it between "Rate " and "%".
  const std::string pattern = Data::GetText(text, false);
  const size_t open = pattern.find('{'), close = pattern.find('}', open);
  // This covers a missing opening brace too, since a search that starts at npos finds nothing.
  // Such a text is returned unchanged.
  if (close == std::string::npos) return pattern;
  return pattern.substr(0, open) + engine::FormatText("{0:" + pattern.substr(open + 1, close - open - 1) + "}", rate) +
         pattern.substr(close + 1);
}

// Whatever is not a known character counts as an item. The number of a rarity is taken over as the
// number of its category, so the two enumerations must agree.
Category CategoryOf(const GachaLineup::LineupInfo& info) {
  const CharacterInfo* character = Data::GetCharacterInfo(info.ID);
  return character != nullptr && info.type == GachaLineup::LineupInfo::Type::Character ? Category(character->rarity)
                                                                                       : Category::Item;
}

}  // namespace

void GachaProbability::OnAwake() {
  FrontSubScreen::OnAwake();
  SetName("GachaProbability");
}

void GachaProbability::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsPrefab(ROW, this);
  // Rows and weights have to be ready before OnMenuSpriteSet, because FillOverview works from
  // both.
  CreateRows();
  SetGuaranteed();
}

// A head is put in wherever the category changes, so S, S, A becomes five rows: head, S, S, head,
// A. The lineup has to come grouped by category, or a category would get a second head. Rows point
// at the entries of the lineup and hold no copies, so that list must not change while they exist.
void GachaProbability::CreateRows() {
  std::optional<Category> last;
  for (const LineupInfo& info : f_gachaLineup.GetLineupInfoList()) {
    const Category category = CategoryOf(info);
    if (last != category) f_scrollItems.push_back({&info, category, true});
    f_scrollItems.push_back({&info, category, false});
    last = category;
    if (const std::string icon = IconOf(info.ID); !icon.empty()) resourceLoader()->LoadRsTexture(icon, this);
  }
}

// The parameter and f_isOver must be set before the loop, since GuaranteedRate reads them. The
// loop asks only whether there is a rate, not how high it is, so it works while f_total is still
// 0.
void GachaProbability::SetGuaranteed() {
  const GachaInfo* gacha = Data::GetGachaInfo(f_gachaLineup.GetID());
  // Leaving here keeps f_optionParam at -1, which hides the guaranteed rates in both views.
  if (gacha == nullptr || gacha->optionType == Define::GachaOptionType::None) return;
  f_optionParam = gacha->optionParams[0];
  f_isOver = gacha->guideType == Define::GachaGuideType::Balloon_2;
  for (const LineupInfo& info : f_gachaLineup.GetLineupInfoList())
    if (GuaranteedRate(info)) f_total += info.weight;
}

// The weight is taken as a share of the entries that can come at all: weights of 1 and 3 give 25
// and 75. With f_isOver categories above the certain one qualify as well, but items stay out. No
// value means the entry cannot come, which is different from a rate of 0.
std::optional<float> GachaProbability::GuaranteedRate(const LineupInfo& info) const {
  const int32_t category = +CategoryOf(info);
  const bool certain =
      f_optionParam >= 0 && category != +Category::Item && (category == f_optionParam || (f_isOver && category > f_optionParam));
  if (!certain) return std::nullopt;
  return f_total > 0 ? info.weight / f_total * 100 : 0;
}

void GachaProbability::OnMenuSpriteSet() {
  f_menuSprites = SetData(LAYOUTS);
  MenuSprite &base = *f_menuSprites[SPRITE_BASE], &overview = *f_menuSprites[SPRITE_OVERVIEW];
  base.SetAttachMode(AttachMode::Center);
  base.SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, CLOSE);
  base.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, MORE);
  base.SetText(Data::GetText("GACHA_PROBABILITY_HEADER_TITLE_TEXT", false), {"text_title", "header"});
  overview.SetText(Data::GetText("GACHA_PROBABILITY_RATE_TEXT_MESSAGE", false), {"text_message", "rate"});
  overview.SetText(Data::GetText("GACHA_PROBABILITY_LINK_TEXT_MESSAGE", false), {"text_message", "link"});
  if (const GachaInfo* gacha = Data::GetGachaInfo(f_gachaLineup.GetID())) {
    SetPicture(overview, "Textures/" + gacha->textureFolderID + "/gacha_banner", "texture_banner");
    overview.SetText(gacha->name, "text_gacha_name");
    overview.SetText(gacha->attention, {"text_message", "notes"});
  }
  overview.SetShown(f_optionParam >= 0, "guide_guaranteed");
  for (MenuSprite* page : {&base, &overview}) TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::GACHA_CONTENTS_MENU, *page);
  // The page gets its height here, before ShowOverview hands it to the scroll list.
  FillOverview();
  ShowOverview();
  Open();
}

void GachaProbability::OnOpen(int32_t groupNo) {
  FrontSubScreen::OnOpen(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_OPEN);
}

void GachaProbability::OnOpened(int32_t groupNo) {
  FrontSubScreen::OnOpened(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_OPENED);
}

void GachaProbability::OnClose(int32_t groupNo) {
  FrontSubScreen::OnClose(groupNo);
  if (groupNo == 0) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_CLOSED);
}

void GachaProbability::FillOverview() {
  constexpr float TOP = 85, LINE = 58, BUTTONS = -200, NOTES = 40;
  // The list holds the page by its upper left corner.
  const engine::Vector3 middle(280, -415, 0);
  MenuSprite& overview = *f_menuSprites[SPRITE_OVERVIEW];
  const auto has = [this](Category category) {
    return std::ranges::find(f_scrollItems, category, &Row::category) != f_scrollItems.end();
  };
  // The page ends below its notes, so that nobody scrolls through nothing. Its parts hang from its upper edge.
  float notes = TOP;
  // The height is needed before the lines are placed, so their space is taken off in advance.
  // Three categories put the notes at 85 - 3 * 58 = -89, and the page becomes 40 + 415 + 89 = 544
  // high.
  for (int32_t i = 0; i < +Category::Num; ++i) notes -= has(Category(i)) ? LINE : 0;
  engine::RectTransform& page = *overview.GetGameObject()->rectTransform();
  page.SetSize({page.size().x, NOTES - middle.y - notes});
  float y = TOP;
  // Runs from the highest category down, so that the best one stands on top.
  for (int32_t i = +Category::Num; i-- > 0;) {
    const auto category = Category(i);
    const std::string cell = PartOf(category, "cell"), button = PartOf(category, "button");
    const bool any = has(category);
    float guaranteed = 0;
    bool certain = false;
    for (const Row& row : f_scrollItems) {
      // A head points at the first entry of its category, which would be counted twice without
      // this.
      if (row.category != category || row.head) continue;
      const auto rate = GuaranteedRate(*row.lineupInfo);
      // Kept apart from the sum, so that a category whose rates add up to 0 still shows a number
      // and only one that cannot come shows a dash.
      certain |= rate.has_value();
      guaranteed += rate.value_or(0);
    }
    overview.SetShown(any, cell);
    overview.SetShown(any, button);
    overview.SetPosition(middle + engine::Vector3(0, y, 0), cell);
    overview.SetPosition(middle + engine::Vector3(BUTTONS, y, 0), button);
    // A hidden category takes no line, and the next one moves up into its place.
    if (any) y -= LINE;
    if (category != Category::Item) overview.SetImage(Data::CategoryImageNames[i], {"rarity", button});
    overview.SetText(Rate("GACHA_PROBABILITY_OF_RANK", f_gachaLineup.GetProbability(category)), {"text_value", cell});
    overview.SetText(certain ? Rate("GACHA_PROBABILITY_OF_RANK", guaranteed) : "-", {"text_value_guaranteed", cell});
    overview.SetShown(f_optionParam >= 0, {"text_value_guaranteed", cell});
  }
  // By now y has reached the value worked out in advance as notes; a change to one of the loops
  // has to be made in the other.
  overview.SetPosition({0, y, 0}, {"text_message", "notes"});
}

// Pages

void GachaProbability::ShowOverview() {
  // From here on OnScrolling ignores calls meant for the rows of the list.
  f_details = false;
  MenuSprite& base = *f_menuSprites[SPRITE_BASE];
  // The rows do not exist until ShowDetails has run once.
  if (!f_rows.empty()) Hide(GROUP_LIST);
  // The whole overview goes into the list as its single item.
  base.SetScrollItems(std::span(&f_menuSprites[SPRITE_OVERVIEW], 1), 1, LIST);
  f_menuSprites[SPRITE_OVERVIEW]->Show();
  base.SetScrollValue(f_overviewScroll, LIST);
  base.Hide(BACK);
  base.Show(MORE);
}

void GachaProbability::ShowDetails(Category category) {
  MenuSprite& base = *f_menuSprites[SPRITE_BASE];
  // The scroll position is saved only when coming from the overview; otherwise a place in the long
  // list would overwrite it. The flag is up before SetList, since OnScrolling fills nothing
  // without it.
  if (!std::exchange(f_details, true)) f_overviewScroll = base.GetScrollValue(LIST);
  f_blinkTime = 0;
  f_menuSprites[SPRITE_OVERVIEW]->Hide();
  const auto rows = static_cast<int32_t>(f_scrollItems.size());
  // A small set of sprites, SCROLL_ITEM_NUM of them, serves all the rows; OnScrolling gives each
  // sprite its content.
  f_rows = SetList(base, ROW, SCROLL_ITEM_NUM, rows, LIST);
  base.Show(BACK);
  base.Hide(MORE);
  // The first row of a category is its head, so the list jumps to the heading. A category without
  // rows leaves the position alone.
  const auto head = std::ranges::find(f_scrollItems, category, &Row::category);
  if (head != f_scrollItems.end()) base.SetScrollValueByIndex(static_cast<int32_t>(head - f_scrollItems.begin()), LIST);
}

void GachaProbability::OnScrolling(MenuSprite* row, int32_t index) {
  if (!f_details || index < 0 || static_cast<size_t>(index) >= f_scrollItems.size()) return;
  const Row& item = f_scrollItems[static_cast<size_t>(index)];
  // A sprite may have shown another kind of row before, so both parts are switched each time.
  row->SetShown(item.head, "index");
  row->SetShown(!item.head, "cell");
  if (item.head) return row->SetImage(Data::CategoryImageNames[+item.category], {"rarity", "index"});
  const LineupInfo& info = *item.lineupInfo;
  row->SetTexture(IconOf(info.ID), "texture_seal");
  row->SetText(Rate("GACHA_PROBABILITY_OF_CHARACTER", info.probability), "text_value");
  // From here a null character means an item, which gets a count where a character gets its
  // subtitle, attribute and position.
  const CharacterInfo* character = info.type == LineupInfo::Type::Character ? Data::GetCharacterInfo(info.ID) : nullptr;
  row->SetText(character != nullptr ? character->fullName : Reward::GetName(info.ID), "text_name");
  row->SetText(character != nullptr ? character->subtitle : "", "text_name_type");
  row->SetText("×" + engine::ToText(info.num, "N0"), "text_item_count");
  row->SetShown(character == nullptr, "text_item_count");
  for (const std::string_view part : {"attribute", "position"}) row->SetShown(character != nullptr, part);
  // Pictures are looked up only from 0 on, since a negative number would fall outside the table.
  if (character != nullptr && +character->attribute >= 0)
    row->SetImage(Data::AttributeImageNames[+character->attribute], "attribute");
  if (character != nullptr && +character->fieldPosition >= 0)
    row->SetImage(Data::FieldPositionImageNames[+character->fieldPosition], "position");
  const auto guaranteed = GuaranteedRate(info);
  for (const std::string_view part : {"text_value_guaranteed", "guide_guaranteed"})
    row->SetShown(f_optionParam >= 0, {part, "cell"});
  row->SetText(guaranteed ? Rate("GACHA_PROBABILITY_OF_CHARACTER", *guaranteed) : "-", "text_value_guaranteed");
  row->SetShown(info.increase, {"increase", "cell"});
  row->SetShown(info.increase && character != nullptr, {"button_detail", "cell"});
  row->SetShown(info.increase && guaranteed.has_value(), {"increase_guaranteed", "cell"});
}

/// Marks of better chances are on for half a period.
void GachaProbability::OnUpdate() {
  FrontSubScreen::OnUpdate();
  if (!f_details) return;
  // Counts 0 to 29 give 1, 30 to 59 give 0, and 60 starts again. ShowDetails resets the count, so
  // the marks begin visible.
  const float alpha = f_blinkTime++ % BLINK_SWITCH_TIME < BLINK_SWITCH_TIME / 2 ? 1.0f : 0.0f;
  for (const auto& row : f_rows) {
    for (const std::string_view mark : {"increase", "increase_guaranteed"}) row->SetAlpha(alpha, {mark, "cell"});
    row->SetAlpha(alpha, {"text", "increase"});
  }
}

void GachaProbability::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == CLOSE) return Close(true);
  if (buttonName == BACK) return ShowOverview();
  if (buttonName == MORE) ShowDetails(Category::S);
}

/// The overview lies in the list too, so its ranks are heard here.
void GachaProbability::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                int32_t groupNo) {
  // Here the overview is the list's only item, so the name of the button and not the index tells
  // the category. The names are built as in FillOverview.
  if (!f_details) {
    if (buttonName == "button_banner") return ShowDetails(Category::S);
    for (int32_t i = 0; i < +Category::Num; ++i)
      if (buttonName == PartOf(Category(i), "button")) return ShowDetails(Category(i));
    return;
  }
  if (buttonName != "button_detail" || itemIndex < 0 || static_cast<size_t>(itemIndex) >= f_scrollItems.size()) return;
  CreateChildMenu(AddTask(MakeTask<RateUpCharacterDetail>(f_scrollItems[static_cast<size_t>(itemIndex)].lineupInfo->ID)),
                  CHILD_MENU_DETAIL);
}

void GachaProbability::OnBackKey() {
  // The back key decides the close button instead of calling Close itself, and it does so in the
  // detailed list as well, without going back to the overview first.
  if (CanMenuTouch()) f_menuSprites[SPRITE_BASE]->SetButtonStatus(ButtonStatus::Decided, CLOSE);
}

}  // namespace Orvane
