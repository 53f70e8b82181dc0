/*
 * Runs the mailbox: it fetches the mails, shows the unread ones or the history, and takes one mail
 * or all of them. Fetch stores the server's answer in f_mailGet, and Update derives the visible
 * f_mailList from it for the current mode. Taking goes from a question through OnChildMenuExited
 * to Receive and ShowReceived, whose dialog ends in OnChildMenuExited again. Buttons come back at
 * the end of each such path, unless the screen is left. MailBoxSettingDialog switches what "take
 * all" includes.
 */
#include "screens/items/MailBox.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/Mail.h"
#include "screens/character/CharacterGet.h"
#include "screens/home/Badge.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Network::ErrorType;
using Network::Connector::MailGet;
using Network::Connector::MailReceive;
using FooterButton = Footer::Button;

namespace {

constexpr std::string_view LAYOUT = "MenuPrefabs/Subs/sub_mailbox", ROW = "MenuPrefabs/Systems/child_scroll_mailbox",
                           LIST = "scroll_view";
// The list has no more row sprites than this; OnScrolling fills them for whichever mails are in
// view.
constexpr int32_t ROWS_MAX = 8;
constexpr int64_t DAY = 86400, HOUR = 3600, MINUTE = 60, LONG = 30 * DAY;

std::string Text(std::string_view name) { return Data::GetText(name, false); }

// Gives the time left in its largest whole unit, rounded down: 90000 seconds are 1 day, 7199
// seconds are 1 hour. Exactly 30 days still show as days, and one second more gives the text for a
// long time. A date of 0 or less means that the mail has no limit.
std::string LimitOf(int64_t expirationDate) {
  if (expirationDate <= 0) return Text("MAIL_LIMIT_NONE");
  const int64_t left = expirationDate - Work().GetUnixTime();
  if (left > LONG) return Text("MAIL_LIMIT_LONG");
  if (left < 1) return Text("MAIL_LIMIT_OVER");
  const auto rest = [left](int64_t unit, std::string_view text) { return engine::FormatText(Text(text), left / unit); };
  return left >= DAY      ? rest(DAY, "MAIL_LIMIT_DAYS")
         : left >= HOUR   ? rest(HOUR, "MAIL_LIMIT_HOURS")
         : left >= MINUTE ? rest(MINUTE, "MAIL_LIMIT_MINUTES")
                          : rest(1, "MAIL_LIMIT_SECONDS");
}

}  // namespace

void MailBox::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("MailBox");
  SetPlayGuide(Define::URLType::PlayGuide_Mail);
  SetFooterButtons({FooterButton::Back, FooterButton::Center, FooterButton::History});
  TakeBars(Text("MAIL_MODE_TITLE_UNREAD"));
}

void MailBox::OnLoad() { resourceLoader()->LoadRsPrefab({LAYOUT, ROW}, this); }

void MailBox::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 1);
  f_sprite->SetText(Text("MAIL_SPRITE_TEXT_BASE"), "text_limit");
  f_sprite->SetText(Text("MAIL_SPRITE_TEXT_WARN"), "text_warn");
  f_sprite->Hide("table");
  Open();
}

void MailBox::OnOpen(int32_t groupNo) {
  HeaderSubScreen::OnOpen(groupNo);
  // Other groups open as well, and they must not start another fetch.
  if (groupNo != 0) return;
  Work().footer->SetButtonLabel(FooterButton::Center, Text("MAIL_FOOTER_BUTTON_ALL"));
  Fetch();
}

// The list

void MailBox::Fetch() {
  const auto request = Network::MakeRequest<MailGet>(MailGet::Type::MailListGet);
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, request](bool success, ErrorType errorType, int32_t) {
    // Without any list yet there is nothing to show, so a failed first fetch leaves the screen.
    // After a later failure the old list stays in use, as f_mailGet is replaced only on success.
    if (!success) return errorType == ErrorType::Return || f_mailGet == nullptr ? Leave(0) : EnableAllButton();
    f_mailGet = request;
    Update();
    EnableAllButton();
  }));
}

void MailBox::ChangeMode(Mode mode) {
  // Has to be read before f_mode changes, so that it is kept for the page being left.
  f_scrollValues[static_cast<size_t>(f_mode)] = f_sprite->GetScrollValue(LIST);
  f_mode = mode;
  const bool unread = mode == Mode::Unread;
  // The footer offers the page that is not shown: History while unread mails are listed, UnRead in
  // the history.
  Work().footer->Close(unread ? FooterButton::UnRead : FooterButton::History, 0, true);
  Work().footer->Open(unread ? FooterButton::History : FooterButton::UnRead, 0, true);
  Update();
  // Comes after Update, which puts back the scroll value of the page just left.
  f_sprite->SetScrollValue(f_scrollValues[static_cast<size_t>(mode)], LIST);
}

void MailBox::Update() {
  const bool unread = f_mode == Mode::Unread;
  // The page is sorted out by receivedDate, so a mail that has been marked as received moves to
  // the history without another fetch.
  f_mailList.clear();
  for (const auto& mail : f_mailGet->mailList)
    if (unread == (mail->receivedDate == 0)) f_mailList.push_back(mail);
  // The badge is set from the unread page alone, since the list of the history says nothing about
  // waiting mails. The history also gets the mails that the server sent as already received.
  if (unread) Work().badge->SetNumUnreadMails(static_cast<int32_t>(f_mailList.size()));
  else std::ranges::copy(f_mailGet->receivedMailList, std::back_inserter(f_mailList));
  // Newest first, by the date that matters on the page. Mails of the same second are ordered by
  // uniqueNo, so they do not change places from one update to the next.
  std::ranges::sort(f_mailList, std::greater(), [unread](const auto& mail) {
    return std::pair(unread ? mail->createDate : mail->receivedDate, mail->uniqueNo);
  });
  // Cut only after sorting, so that the oldest entries are the ones that drop out.
  if (!unread && f_mailList.size() > MailGet::HISTORY_MAX) f_mailList.resize(MailGet::HISTORY_MAX);

  const auto size = static_cast<int32_t>(f_mailList.size());
  // Carried over SetList, so that the player stays at the same place after taking a mail or
  // changing the settings.
  const float scroll = f_sprite->GetScrollValue(LIST);
  SetList(*f_sprite, ROW, ROWS_MAX, size);
  f_sprite->SetScrollValue(scroll, LIST);
  f_sprite->SetShown(size == 0, "table");
  unread ? Work().footer->ShowButton(FooterButton::Center) : Work().footer->HideButton(FooterButton::Center);
  // "Take all" is hidden in the history, and on the unread page it answers only while there are
  // mails.
  AllowButtonOfFooter(size > 0, FooterButton::Center);
  const std::string title = Text(unread ? "MAIL_MODE_TITLE_UNREAD" : "MAIL_MODE_TITLE_READ");
  TakeBars(size > 0 ? engine::FormatText(Text("MAIL_MODE_TITLE_NUM"), title, size) : title);
}

void MailBox::OnUpdate() {
  HeaderSubScreen::OnUpdate();
  // Runs on once per second at most: std::exchange stores the current time and returns the one
  // shown last, and equal times end it. Rows of the history show a fixed date and need no refresh.
  if (f_mode != Mode::Unread || std::exchange(f_shownTime, Work().GetUnixTime()) == Work().GetUnixTime()) return;
  for (const auto& row : GetMenuSprites(GROUP_LIST)) {
    // Rows move from mail to mail while scrolling, so each has to be asked which mail it shows
    // now.
    const int32_t index = f_sprite->GetScrollIndexOfItem(row, LIST);
    if (index >= 0 && index < std::ssize(f_mailList))
      row->SetText(LimitOf(f_mailList[static_cast<size_t>(index)]->expirationDate), "text_limit_days");
  }
}

void MailBox::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_mailList)) return;
  const Mail& mail = *f_mailList[static_cast<size_t>(index)];
  const bool unread = f_mode == Mode::Unread;
  SetItemIcon(*row, mail.itemID, mail.numItems);
  row->SetText(mail.title, "text_title");
  row->SetText(mail.detail, "text_detail");
  row->SetText(Date::UnixTimeToString(mail.createDate, "yyyy.MM.dd"), "text_received_date");
  row->SetText(Date::UnixTimeToString(mail.createDate, "HH:mm:ss"), "text_get_time");
  // The same text field shows the time left for an unread mail and the time of receipt in the
  // history.
  row->SetText(unread ? LimitOf(mail.expirationDate) : Date::UnixTimeToString(mail.receivedDate, "yyyy.MM.dd HH:mm:ss"),
               "text_limit_days");
  row->SetShown(unread, "unread");
  row->SetShown(!unread, "read");
  ShowWhyLeft(*row, mail.itemID, mail.numItems, MultipleReceive::Type::Mail, unread);
}

// Marks a row whose item "take all" would leave. A full stock comes first and gets the red text;
// characters and kinds that CanReceived refuses get the blue one. Characters are not tested for
// room, so they cannot end up red. With `waiting` false, as in the history, the mark is hidden.
void ShowWhyLeft(MenuSprite& row, int32_t itemID, int32_t num, MultipleReceive::Type list, bool waiting) {
  const RewardType type = Reward::GetType(itemID);
  const bool character = type == RewardType::Character || type == RewardType::CharacterBase;
  const bool full = !character && !Reward::CanAdd(itemID, num);
  const bool shown = waiting && (full || character || !MultipleReceive::CanReceived(list, itemID));
  row.SetShown(shown, "guide");
  if (!shown) return;
  row.SetText(Text(full ? "SHOP_MISSION_MAX_ITEM_GUIDE" : "SHOP_MISSION_CHARACTER_ITEM_GUIDE"), "text_message");
  row.SetColor(full ? Color(255, 95, 95) : Color(0, 170, 255), "base_color");
}

// Buttons

void MailBox::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_setting" && GetNumChildMenus() == 0)
    CreateChildMenu(AddTask(MakeTask<MailBoxSettingDialog>()), CHILD_MENU_MAILBOX_SETTING_DIALOG);
}

void MailBox::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (GetNumChildMenus() > 0 || itemIndex < 0 || itemIndex >= std::ssize(f_mailList)) return;
  const auto& mail = f_mailList[static_cast<size_t>(itemIndex)];
  // In the history any button shows the detail, as there is nothing left to take.
  if (f_mode == Mode::Read || buttonName == "button_reward") {
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(mail->itemID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
    return;
  }
  // Kept until the question closes, because OnChildMenuExited learns only the number of the child
  // menu.
  f_selectedMail = mail;
  // While f_question is set, OnChildMenuExited treats the closing child as a question and reads
  // its answer.
  f_question = engine::Own<Dialog>(CreateChildMenu(
      AddTask(MakeTask<ItemGetConfirmDialog>(mail->itemID, mail->numItems, mail->detail, Text("MAIL_ITEM_GET_CONFIRM_DIALOG_1"),
                                             Text("MAIL_ITEM_GET_CONFIRM_DIALOG_0"))),
      CHILD_MENU_ITEM_GET_CONFIRM_DIALOG));
}

void MailBox::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // A child menu on top blocks the whole footer, Back included.
  if (GetNumChildMenus() > 0) return;
  if (button == FooterButton::Back) Leave(0);
  if (button == FooterButton::History) ChangeMode(Mode::Read);
  if (button == FooterButton::UnRead) ChangeMode(Mode::Unread);
  if (button == FooterButton::Center && f_mode == Mode::Unread) AskForAll();
}

void MailBox::AskForAll() {
  // The question names only what can be taken together, though the request gets the whole list:
  // with ten mails, three of them refused by CanReceived, it asks about seven.
  const auto num = std::ranges::count_if(
      f_mailList, [](const auto& mail) { return MultipleReceive::CanReceived(MultipleReceive::Type::Mail, mail->itemID); });
  // Says that they have to be taken one by one.
  if (num == 0) return Receive(Network::MakeRequest<MailReceive>(f_mailList), f_mailList);
  f_question = engine::Own<Dialog>(
      CreateChildMenu(AddTask(MakeTask<YesNoDialog>(engine::FormatText(Text("MAIL_ALL_ITEM_GET_DIALOG"), std::to_string(num)))),
                      CHILD_MENU_ALL_ITEM_GET_CONFIRM_DIALOG));
}

void MailBox::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  if (f_question != nullptr) {
    // Cleared while the answer is read; otherwise the dialog with the received items would be
    // taken for a question when it closes.
    const bool agreed = std::exchange(f_question, nullptr)->GetSelectedButton() == Dialog::Button::Yes;
    if (agreed && childMenuNo == CHILD_MENU_ITEM_GET_CONFIRM_DIALOG)
      return Receive(Network::MakeRequest<MailReceive>(f_selectedMail), {f_selectedMail});
    if (agreed) return Receive(Network::MakeRequest<MailReceive>(f_mailList), f_mailList);
  } else if (childMenuNo == CHILD_MENU_ITEM_GET_DIALOG || childMenuNo == CHILD_MENU_CHARACTER_GET) {
    // The received things may have changed the numbers that the header shows.
    Work().header->Update();
    // What somebody who cannot grow any more has turned into is a new mail.
    const auto& characters = f_mailReceive->afterAcquisitionInfo.characterList;
    if (!characters.empty() && !characters.front().itemList.empty()) return Fetch();
  } else if (childMenuNo == CHILD_MENU_MAILBOX_SETTING_DIALOG) {
    // The rows say what "take all" leaves.
    Update();
  }
  // Reached after a refusal, a detail or the settings. The early returns skip it because Receive
  // and Fetch enable the buttons when they are done.
  EnableAllButton();
}

// Taking

void MailBox::Receive(engine::Own<MailReceive> mailReceive, Mails mails) {
  // Kept as a member, since ShowReceived and later OnChildMenuExited read what was acquired from
  // it.
  f_mailReceive = std::move(mailReceive);
  ConnectServer(f_mailReceive, CallbackMethodConnectEnded::Weak(this, [this, mails = std::move(mails)](bool success, ErrorType errorType, int32_t) {
    if (success) return ShowReceived(mails);
    if (errorType == ErrorType::Return) return Leave(0);
    // On ErrorType::Update the list is fetched again; after other errors the present one stays and
    // the buttons answer again.
    errorType == ErrorType::Update ? Fetch() : EnableAllButton();
  }));
}

void MailBox::ShowReceived(const Mails& mails) {
  // Refills f_mailList, which is why the callback holds a list of its own for the loop below.
  Update();
  const auto& characters = f_mailReceive->afterAcquisitionInfo.characterList;
  // A character gets its own screen in place of the item dialog.
  if (!characters.empty()) {
    CreateChildMenu(AddTask(MakeTask<CharacterGet>(characters.front(), CharacterGet::EndedCallbackMethod(), false)),
                    CHILD_MENU_CHARACTER_GET);
    return;
  }
  // Holds just the mails that now have a date of receipt, so whatever "take all" left behind is
  // not shown as received.
  std::vector<ItemGetDialog::GotItemInfo> items;
  for (const auto& mail : mails)
    if (mail->receivedDate != 0) items.push_back({mail->itemID, mail->numItems});
  // Goes by how many mails were asked for. If two were asked for and one came, it is still a list
  // with the texts for all.
  const bool several = mails.size() > 1;
  CreateChildMenu(AddTask(MakeTask<ItemGetDialog>(
                      std::move(items), Text(several ? "MAIL_ALL_REWARD_GET_DIALOG_1" : "MAIL_REWARD_GET_DIALOG_1"),
                      Text(several ? "MAIL_ALL_REWARD_GET_DIALOG_0" : "MAIL_REWARD_GET_DIALOG_0"), several)),
                  CHILD_MENU_ITEM_GET_DIALOG);
}

// The settings

namespace {
constinit const DialogLook SETTING_LOOK{.name = "MailBoxSettingDialog", .layout = "MenuPrefabs/Subs/sub_mailbox_setting", .message = {}, .openSound = Define::SE::Information};

// Ties a button and its label to a flag of the local settings by a pointer to member, so the code
// below handles all switches in the same loops.
struct Setting {
  std::string_view button, text;
  bool LocalSettings::MailBox::*setting;
};
// A further switch needs an entry here and a button of that name in the layout.
constexpr Setting SETTINGS[] = {
    {"button_ranking_ticket_receive_enabled", "MAIL_CONFIG_RANKING_TICKET_RECEIVE", &LocalSettings::MailBox::rankingTicketReceiveEnabled},
    {"button_stamina_receive_enabled", "MAIL_CONFIG_STAMINA_RECEIVE", &LocalSettings::MailBox::staminaReceiveEnabled},
};
}  // namespace

MailBoxSettingDialog::MailBoxSettingDialog() : Dialog(SETTING_LOOK) { f_title = Text("MAIL_CONFIG_TITLE"); }

void MailBoxSettingDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  for (const Setting& each : SETTINGS) f_menuSprites[SPRITE_DIALOG]->SetText(Text(each.text), {"text_item", each.button});
  SetSwitches();
  Open();
}

void MailBoxSettingDialog::SetSwitches() {
  for (const Setting& each : SETTINGS)
    f_menuSprites[SPRITE_DIALOG]->SetSwitchImageNo(Work().localSaveData->mailBox.*each.setting ? 0 : 1, each.button);
}

void MailBoxSettingDialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  auto& settings = Work().localSaveData->mailBox;
  // Flips the flag in memory; OnClose writes it to the save data.
  for (const Setting& each : SETTINGS)
    if (each.button == buttonName) settings.*each.setting = !(settings.*each.setting);
  if (buttonName == "button_reset") {
    // Assigning {} brings back the defaults of the settings. This can change several switches at
    // once, so all of them are drawn again.
    settings = {};
    SetSwitches();
  }
  Dialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
}

void MailBoxSettingDialog::OnClose(int32_t groupNo) {
  // Saves once for all changes, however often a switch was pressed. When the dialog has gone,
  // MailBox::OnChildMenuExited updates the rows to match.
  Work().localSaveData->Save(true);
  Dialog::OnClose(groupNo);
}

}  // namespace Orvane
