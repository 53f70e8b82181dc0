/*
 * Shows login bonuses as pages of stamp sheets and, in RewardGet mode, presses the day's stamps
 * before the player may browse. Timers drive that sequence: PressStamp, OnStampPressed, the turn
 * of the page, and after the last page the dialog with the gifts. Skip cancels the timers and goes
 * straight to the last page and the dialog. Closing the dialog sets f_rewardGot, which turns the
 * centre button from skipping to leaving. SetStamps works out the look of a sheet from the mode,
 * these flags and stampShown, so it has to run again after a change that should be seen.
 */
#include "screens/login/LoginBonus.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Events.h"
#include "player/Reward.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/CharacterDetail.h"
#include "ui/MenuSprite.h"
#include "ui/Pager.h"

#include <algorithm>

namespace Orvane {

using Bonus = LoginBonus::Bonus;

namespace {

constexpr int32_t DRAW_PRIORITY_STAMP = 12;
constexpr int32_t SPRITE_STAMP_NUM = 20;
// Ticks: before a stamp is pressed, until it is heard, and from there to the next page or to what the stamps brought.
constexpr int32_t TIME_SPRITE_STAMP_PRESS = 20, TIME_SPRITE_STAMP_SOUND = 4, TIME_NEXT_PAGE = 10, TIME_REWARD_GET = 12;
constexpr std::string_view STAMP = "MenuPrefabs/Systems/child_login_stamp";
constexpr std::string_view BUTTON_NAME_SHEET = "button_sheet", BUTTON_NAME_STAMP = "button_stamp_";

std::string LayoutOf(const Bonus& bonus) { return "MenuPrefabs/" + bonus.info->fileName; }
// Days count from 0 with two digits, so day 3 is "button_stamp_03"; OnButtonDecidedEnd reads the
// number back from this name.
std::string FrameOf(int32_t day) { return engine::FormatText("button_stamp_{0:D2}", day); }
/// The days of a sheet that have a gift, and a frame.
int32_t DaysOf(const Bonus& bonus) { return std::min(bonus.info->rewardTableInfo->maxDays, SPRITE_STAMP_NUM); }
// The index counts from 0 and is not checked here. bonus.day counts from 1, so today's gift is at
// bonus.day - 1.
const DataInfo::Item& GiftOf(const Bonus& bonus, int32_t day) {
  return bonus.info->rewardTableInfo->items[static_cast<size_t>(day)];
}

}  // namespace

// Life

void LoginBonus::OnAwake() {
  SubScreen::OnAwake();
  SetName("LoginBonus");
  SetPlayGuide(Define::URLType::PlayGuide_LoginBonus);
  // While rewards are being given there is no back button; the centre one first skips and later
  // leaves.
  SetFooterButtons({f_mode == Mode::RewardGet ? Footer::Button::Center : Footer::Button::Back});
  DisableButtonAtOpened();
}

void LoginBonus::OnLoad() {
  resourceLoader()->LoadRsPrefab(STAMP, this);
  for (const Bonus& bonus : f_loginBonusList) {
    resourceLoader()->LoadRsPrefab(LayoutOf(bonus), this);
    for (int32_t day = 0; day < DaysOf(bonus); ++day) resourceLoader()->LoadRsTexture(IconOf(GiftOf(bonus, day).ID), this);
  }
}

void LoginBonus::OnMenuSpriteSet() {
  std::vector<MenuSprite*> pages;
  for (int32_t pageNo = 0; pageNo < std::ssize(f_loginBonusList); ++pageNo) {
    f_stampSheets.push_back(BuildSheet(pageNo));
    // SetStamps reads f_stampSheets, so the sheet has to be in the list before this call.
    SetStamps(pageNo);
    pages.push_back(f_stampSheets.back().sheetSprite);
  }
  f_pager = AddTask(MakeTask<Pager>(pages, 0.0f, 0.0f, engine::Vector2(), Pager::Mode::NotLoop));
  f_pager->SetButtonDecidedSE(Define::SE::PageTurn);
  f_pager->HideCursor();
  f_pager->DisableScroll();
  // The pager stays locked until EnableBrowsing, so that the player can't turn pages while the
  // timers do.
  f_pager->DisableButton();
  // All pages open at once. With two groups to a page, page 2 has its sheet in group 4 and its
  // stamps in group 5.
  for (int32_t pageNo = 0; pageNo <= lastPage(); ++pageNo) Open(pageNo * GROUP_NUM + GROUP_SHEET);
}

void LoginBonus::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  // Only the sheet of page 0 has this group number, so the sounds play once however many pages
  // open.
  if (groupNo != GROUP_SHEET) return;
  SOUND::SE().PLAY(Define::SE::PageTurn);
  if (f_mode == Mode::View) return;
  SOUND::SE().PLAY(Define::SE::LoginBonus);
  if (Footer* footer = Work().footer) footer->SetButtonLabel(Footer::Button::Center, Data::GetText("BUTTON_SKIP", true));
}

void LoginBonus::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo != GROUP_SHEET) return;
  if (f_mode == Mode::View) return EnableBrowsing();
  if (Footer* footer = Work().footer) footer->EnableButton(Footer::Button::Center);
  // Starts the chain of timers with the first page; each later step enters the next one.
  EntryTimerEvent([this] { PressStamp(0); }, TIME_SPRITE_STAMP_PRESS);
}

void LoginBonus::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo != GROUP_SHEET) return;
  f_pager->DisableButton();
  f_pager->HideCursor();
  SOUND::SE().PLAY(Define::SE::PageTurn);
}

void LoginBonus::OnClosed(int32_t groupNo) {
  // Each page has its own sheet group, but the base class hears of one only: that of the page in
  // view.
  if (groupNo == f_pager->GetCurrentPage() * GROUP_NUM + GROUP_SHEET) SubScreen::OnClosed(groupNo);
}

void LoginBonus::EnableBrowsing() {
  EnableAllButton();
  f_pager->EnableButton();
  f_pager->EnableScroll();
  if (lastPage() > 0) f_pager->ShowCursor();
}

// Sheets

LoginBonus::StampSheet LoginBonus::BuildSheet(int32_t pageNo) {
  const Bonus& bonus = f_loginBonusList[static_cast<size_t>(pageNo)];
  StampSheet page;
  page.sheetSprite = SetData(LayoutOf(bonus), pageNo * GROUP_NUM + GROUP_SHEET);
  MenuSprite& sheet = *page.sheetSprite;
  sheet.SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_stamp_*");
  sheet.SetButtonSound(+Define::SE::Select, ButtonStatus::Decided, BUTTON_NAME_SHEET);
  SetSheet(pageNo, sheet);

  std::vector<engine::SceneObject*> frames;
  // A layout may have fewer than 20 frames; missing ones are skipped. SetStamps and StampOf use
  // the position in this list as the day, so the frames of a layout must run from 00 without a
  // gap.
  for (int32_t day = 0; day < SPRITE_STAMP_NUM; ++day)
    if (engine::SceneObject* frame = sheet.GetGameObject({"null", FrameOf(day)})) frames.push_back(frame);
  page.stampSprites = SetData(std::vector<std::string_view>(frames.size(), STAMP), pageNo * GROUP_NUM + GROUP_STAMP);
  for (size_t i = 0; i < frames.size(); ++i) {
    page.stampSprites[i]->SetDrawPriority(DRAW_PRIORITY_STAMP);
    page.stampSprites[i]->Hook(frames[i]);
  }
  return page;
}

void LoginBonus::SetSheet(int32_t pageNo, MenuSprite& sheet) {
  const Bonus& bonus = f_loginBonusList[static_cast<size_t>(pageNo)];
  for (int32_t day = 0; day < DaysOf(bonus); ++day) {
    const DataInfo::Item& gift = GiftOf(bonus, day);
    const std::string frame = FrameOf(day);
    sheet.SetTexture(IconOf(gift.ID), {"texture_item", frame});
    // A single gift shows no number; an empty text also clears what the layout holds.
    sheet.SetText(gift.num > 1 ? engine::FormatText("×{0:N0}", gift.num) : "", {"text_value", frame});
  }
  const auto shortDate = [](int64_t unixTime, std::string_view format) {
    // A time of 0 or less means no date. Without a closing date the whole line stays empty, even
    // if there is an opening one.
    return unixTime > 0 ? Date::UnixTimeToString(unixTime, format) : std::string();
  };
  const std::string open = shortDate(bonus.info->openUnixTime(), "MM/dd"),
                    close = shortDate(bonus.info->closeUnixTime(), "MM/dd HH:mm");
  if (bonus.info->type == Define::LoginBonusType::Comeback)
    sheet.SetText(Data::GetText("LOGINBONUS_TYPE_COMEBACK_TEXT", false), "text_date_main");
  else sheet.SetText(close.empty() ? "" : open + " - " + close, "text_date_main");
}

void LoginBonus::SetStamps(int32_t pageNo) {
  const Bonus& bonus = f_loginBonusList[static_cast<size_t>(pageNo)];
  const StampSheet& page = f_stampSheets[static_cast<size_t>(pageNo)];
  // The log may have lost the oldest days.
  const int32_t forgotten = bonus.day - static_cast<int32_t>(bonus.historyList.size());
  for (int32_t i = 0; i < std::ssize(page.stampSprites); ++i) {
    MenuSprite& stamp = *page.stampSprites[static_cast<size_t>(i)];
    const bool known = i >= forgotten && i < bonus.day;
    stamp.SetText(known ? Date::UnixTimeToString(bonus.historyList[static_cast<size_t>(i - forgotten)], "MM.dd") : "",
                  "text_received_time");
    // Today's stamp stays unpressed until its turn in the sequence. On day 3, stamps 0 and 1 are
    // already there and stamp 2 waits. A skip or the closed reward dialog ends the waiting.
    const bool waiting = f_mode == Mode::RewardGet && !f_rewardGot && !f_skipped && i == bonus.day - 1;
    stamp.PlayAnimation(page.stampShown && i < bonus.day && !waiting ? ANIMATION_NAME_WAIT : ANIMATION_NAME_IDLE);
  }
}

MenuSprite* LoginBonus::StampOf(int32_t pageNo) const {
  const MenuSprites& stamps = f_stampSheets[static_cast<size_t>(pageNo)].stampSprites;
  // On day 0 the subtraction gives -1, which becomes a huge unsigned number, so the range check
  // below returns null, as it does for a day beyond the frames.
  const auto day = static_cast<size_t>(f_loginBonusList[static_cast<size_t>(pageNo)].day - 1);
  return day < stamps.size() ? stamps[day].get() : nullptr;
}

// Today's stamps

void LoginBonus::PressStamp(int32_t pageNo) {
  // Without a stamp for today the sheet still plays its animation and the sequence goes on.
  if (MenuSprite* stamp = StampOf(pageNo)) stamp->PlayAnimation(ANIMATION_NAME_OPEN);
  f_stampSheets[static_cast<size_t>(pageNo)].sheetSprite->PlayAnimation("stamp");
  EntryTimerEvent([this, pageNo] { OnStampPressed(pageNo); }, TIME_SPRITE_STAMP_SOUND);
}

// Timed from the opened sheet, with two pages: press at 20 ticks, sound at 24, page turn at 34,
// second press at 54, sound at 58, dialog at 70.
void LoginBonus::OnStampPressed(int32_t pageNo) {
  SOUND::SE().PLAY(Define::SE::Stamp);
  if (pageNo == lastPage()) {
    EntryTimerEvent([this] { OpenItemGetDialog(); }, TIME_REWARD_GET);
    return;
  }
  EntryTimerEvent([this, pageNo] {
    f_pager->MoveToNextPage(true, false);
    EntryTimerEvent([this, pageNo] { PressStamp(pageNo + 1); }, TIME_SPRITE_STAMP_PRESS);
  }, TIME_NEXT_PAGE);
}

void LoginBonus::Skip() {
  // A second skip would enter a second timer for the dialog. During a page turn the request is
  // dropped, not kept for later.
  if (f_skipped || f_pager->IsPageMoving()) return;
  f_skipped = true;
  AllowButtonOfFooter(false, Footer::Button::Center);
  // A press, page turn or dialog that is still due must not follow the skip, or the dialog would
  // open twice.
  CancelTimerEventAll();
  // f_skipped is already set, so today's stamps now appear pressed on all pages at once.
  for (int32_t pageNo = 0; pageNo <= lastPage(); ++pageNo) SetStamps(pageNo);
  f_pager->SetCurrentPage(lastPage());
  EntryTimerEvent([this] { OpenItemGetDialog(); }, TIME_REWARD_GET);
}

void LoginBonus::OpenItemGetDialog() {
  std::vector<ItemGetDialog::GotItemInfo> gifts;
  // One dialog names today's gift of each bonus, in the order of the pages.
  for (const Bonus& bonus : f_loginBonusList) {
    const DataInfo::Item& gift = GiftOf(bonus, bonus.day - 1);
    gifts.push_back({gift.ID, gift.num});
  }
  SOUND::SE().PLAY(Define::SE::Cheer);
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(std::move(gifts), Data::GetText("LOGINBONUS_ITEM_GET_DIALOG_MESSAGE", false),
                                                  Data::GetText("LOGINBONUS_ITEM_GET_DIALOG_TITLE", false))),
                  CHILD_MENU_REWARD_GET_DIALOG);
}

void LoginBonus::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo != CHILD_MENU_REWARD_GET_DIALOG) return;
  // From here on the centre button leaves, and SetStamps shows today's stamps as pressed when the
  // player toggles a sheet.
  f_rewardGot = true;
  EnableBrowsing();
  AllowButtonOfFooter(true, Footer::Button::Center);
  if (Footer* footer = Work().footer) footer->SetButtonLabel(Footer::Button::Center, "OK");
}

// Buttons

void LoginBonus::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (GetNumChildMenus() > 0) return;
  if (button == Footer::Button::Back || (button == Footer::Button::Center && f_rewardGot)) Leave(0);
  else if (button == Footer::Button::Center) Skip();
}

void LoginBonus::OnBackKey() {
  if (f_mode == Mode::View) return SubScreen::OnBackKey();
  // Outside View mode the back key presses the centre button, so it skips or leaves by the same
  // path as a touch, and does nothing while touches are refused or the footer isn't open.
  if (Footer* footer = Work().footer; CanMenuTouch() && footer != nullptr && footer->IsOpened())
    footer->ChangeButtonStatusToDecided(Footer::Button::Center);
}

void LoginBonus::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t groupNo) {
  if (GetNumChildMenus() > 0 || f_pager->IsPageMoving()) return;
  // Whole division finds the page from either of its groups: 4 and 5 both give page 2.
  const int32_t pageNo = groupNo / GROUP_NUM;
  if (buttonName == BUTTON_NAME_SHEET) {
    bool& shown = f_stampSheets[static_cast<size_t>(pageNo)].stampShown;
    // A touch on the sheet itself hides or shows its stamps; other pages keep their own state.
    shown = !shown;
    return SetStamps(pageNo);
  }
  if (!buttonName.starts_with(BUTTON_NAME_STAMP)) return;
  const Bonus& bonus = f_loginBonusList[static_cast<size_t>(pageNo)];
  const auto day = engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_NAME_STAMP.size()));
  // A name without a valid number and a frame beyond the gifts of the sheet are both ignored.
  if (!day || *day < 0 || *day >= DaysOf(bonus)) return;
  const int32_t giftID = GiftOf(bonus, *day).ID;
  const Reward::Type type = Reward::GetType(giftID);
  if (type == Reward::Type::Character || type == Reward::Type::CharacterBase)
    CreateChildMenu(AddTask(CharacterDetail::AtBest(giftID)), CHILD_MENU_CHARACTER_DETAIL);
  else CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(giftID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

}  // namespace Orvane
