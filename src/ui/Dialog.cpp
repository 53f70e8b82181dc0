/*
 * Carries a dialog through its life: loading a layout, building it, opening, taking an answer and
 * closing. OnLoad requests the prefab, SetUp builds the sprites from it, and Open replays the
 * button settings that were queued before there were sprites. A pressed button passes through
 * OnButtonDecided and then OnButtonDecidedEnd, which records the answer and, for a closing button,
 * may start the close; OnClosed then ends the task. The header is locked for as long as the dialog
 * lives, a parent dialog of the same type only while it is covered. The subclasses further down
 * vary the layer, the signals and the texts.
 */
#include "ui/Dialog.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "screens/home/Header.h"
#include "script/tutorial/Tutorials.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {
using Button = Dialog::Button;

// The entries follow the order of the Button enum, because ChangeButtonStatusToDecided uses the
// enum value as an index: Yes is 1 and finds "button_yes". A button added to one must go to the
// same place in the other.
constexpr Dialog::ButtonInfo BUTTON_INFOS[]{
    {Button::OK, "button_ok"},         {Button::Yes, "button_yes"},       {Button::No, "button_no"},
    {Button::Close, "button_close"},   {Button::Plus, "button_plus"},     {Button::Minus, "button_minus"},
    {Button::Item_0, "button_item_0"}, {Button::Item_1, "button_item_1"}, {Button::Item_2, "button_item_2"},
    {Button::Item_3, "button_item_3"}, {Button::Item_4, "button_item_4"}, {Button::Item_5, "button_item_5"},
    {Button::Item_6, "button_item_6"}, {Button::Item_7, "button_item_7"}, {Button::Item_8, "button_item_8"},
    {Button::Item_9, "button_item_9"}, {Button::Item_A, "button_item_a"}, {Button::Item_B, "button_item_b"},
    {Button::Item_C, "button_item_c"}, {Button::Item_D, "button_item_d"}, {Button::Item_E, "button_item_e"},
    {Button::Item_F, "button_item_f"}};

/// What stands between two tags, up to the end when the second is missing. False without the first.
bool TakeBetween(std::string_view text, std::string_view start, std::string_view end, std::string& result) {
  const size_t from = text.find(start);
  if (from == std::string_view::npos) return false;
  text.remove_prefix(from + start.size());
  result = text.substr(0, text.find(end));
  return true;
}

/// The look of a dialog whose class does all of it.
constexpr DialogLook PLAIN{.name = "Dialog"};

void PlaySound(Define::SE se) {
  if (se != Define::SE::None) SOUND::SE().PLAY(se);
}

/// Two of one type share the base that lies under both of them, so the lower one rests and turns dark by itself.
void Cover(Menu* lower, Dialog& upper, bool covered) {
  // A parent that is null or no dialog fails the cast and is left alone, as is one of another menu
  // type.
  if (dynamic_cast<Dialog*>(lower) == nullptr || lower->GetMenuType() != upper.GetMenuType()) return;
  covered ? lower->Lock(&upper) : lower->Unlock(&upper);
  // The menu itself is asked, not `covered`: if something else still locks it, it stays dark after
  // this unlock.
  lower->SetColorMode(lower->IsLocked() ? Menu::ColorMode::Invalid : Menu::ColorMode::Default);
}

/// So that a lesson can allow them.
void TagButtons(const Menu::MenuSprites& sprites) {
  using enum TUTORIAL::BUTTON;
  constexpr std::pair<TUTORIAL::BUTTON, std::string_view> TAGS[] = {
      {DIALOG_COMMON_OK, "button_ok"}, {DIALOG_COMMON_YES, "button_yes"}, {DIALOG_COMMON_NO, "button_no"}, {DIALOG_COMMON_CLOSE, "button_close"}};
  for (const auto& sprite : sprites)
    for (const auto& [button, name] : TAGS)
      if (sprite != nullptr && sprite->GetGameObject(name) != nullptr) TUTORIAL::BUTTON_SET(button, *sprite, name);
}

}  // namespace

const std::span<const Dialog::ButtonInfo> Dialog::DefaultButtonInfos = BUTTON_INFOS;

void Dialog::SplitText(std::string_view text, std::string& title, std::string& message) {
  TakeBetween(text, "<title>", "</title>", title);
  // The form with line breaks just inside the tags is tried first, so that "<message><br>Go
  // on?<br></message>" gives "Go on?" without them.
  if (!TakeBetween(text, "<message><br>", "<br></message>", message) &&
      !TakeBetween(text, "<message>", "</message>", message))
    message = text;
}

// Buttons

const Dialog::ButtonInfo* Dialog::GetButtonInfo(Button button) const {
  const auto found = std::ranges::find(f_buttonInfos, button, &ButtonInfo::button);
  return found != f_buttonInfos.end() ? &*found : nullptr;
}

std::string_view Dialog::GetButtonName(Button button) const {
  const ButtonInfo* info = GetButtonInfo(button);
  return info != nullptr ? info->buttonName : std::string_view();
}

Button Dialog::FindButton(std::string_view buttonName) const {
  const auto found = std::ranges::find(f_buttonInfos, buttonName, &ButtonInfo::buttonName);
  return found != f_buttonInfos.end() ? found->button : Button::None;
}

// Runs f on the sprite that holds the button, or keeps it for later. All the button setters below
// go through here, so they can be called at any time after construction.
template <class F>
void Dialog::ForButton(Button button, F f) {
  // No sprites means that the layout is not built yet. The queued call comes back through this
  // method when Open replays it, and the button is looked up only then.
  if (f_menuSprites.empty()) {
    f_buttonSettings.push_back([this, button, f] { ForButton(button, f); });
    return;
  }
  const ButtonInfo* info = GetButtonInfo(button);
  // A negative index turns into a huge size_t, so this one comparison rejects both ends of the
  // range.
  if (info == nullptr || static_cast<size_t>(info->spriteIndex) >= f_menuSprites.size()) return;
  if (MenuSprite* sprite = f_menuSprites[static_cast<size_t>(info->spriteIndex)]) f(*sprite, info->buttonName);
}

void Dialog::SetButtonLabel(Button button, std::string_view label) {
  // The label is copied into the closure, because a queued call runs only at Open, when the text
  // behind the view may be gone.
  ForButton(button, [label = std::string(label)](MenuSprite& sprite, std::string_view name) {
    sprite.SetText(label, {"text_label", name});
  });
}

void Dialog::SetButtonSound(Button button, Define::SE se) {
  ForButton(button, [se](MenuSprite& sprite, std::string_view name) { sprite.SetButtonSound(+se, ButtonStatus::Decided, name); });
}

void Dialog::ShowButton(Button button) {
  ForButton(button, [](MenuSprite& sprite, std::string_view name) { sprite.Show(name); });
}

void Dialog::HideButton(Button button) {
  ForButton(button, [](MenuSprite& sprite, std::string_view name) { sprite.Hide(name); });
}

void Dialog::EnableButton(Button button) {
  ForButton(button, [](MenuSprite& sprite, std::string_view name) { sprite.EnableButton(name); });
}

void Dialog::DisableButton(Button button) {
  ForButton(button, [](MenuSprite& sprite, std::string_view name) { sprite.DisableButton(name); });
}

void Dialog::InvalidateButton(Button button, bool invalidated) {
  ForButton(button, [invalidated](MenuSprite& sprite, std::string_view name) { sprite.InvalidateButton(invalidated, name); });
  // Greying and enabling are set separately on the sprite, so both have to change. Without a
  // layout the two calls are queued and replayed in this order.
  invalidated ? DisableButton(button) : EnableButton(button);
}

// Callers may list names that a layout lacks: missing, greyed and disabled buttons are passed
// over.
void Dialog::Decide(std::initializer_list<std::string_view> buttonNames) {
  for (const auto& sprite : f_menuSprites)
    for (const std::string_view name : buttonNames)
      if (sprite != nullptr && sprite->GetGameObject(name) != nullptr && !sprite->IsButtonInvalidated(name) &&
          sprite->IsButtonEnabled(name))
        sprite->SetButtonStatus(ButtonStatus::Decided, name);
}

void Dialog::ChangeButtonStatusToDecided(Button button) {
  // The check keeps None, which is -1, and Num from being used as an index. The name comes from
  // the default table, whatever buttons the look brings.
  if (button > Button::None && button < Button::Num) Decide({DefaultButtonInfos[static_cast<size_t>(button)].buttonName});
}

void Dialog::OnBackKey() {
  // What it has opened goes first. A card is no dialog, and locks nothing below.
  if (CanMenuTouch() && !IsLocked() && GetNumChildMenus() == 0) Decide({"button_close", "button_no", "button_ok"});
}

void Dialog::ShowBoxShadow() {
  // Does nothing before the layout is built; OnOpen applies f_boxShadowEnabled later.
  if (!f_menuSprites.empty()) f_menuSprites[SPRITE_DIALOG]->Show("shadow");
}

void Dialog::HideBoxShadow() {
  if (!f_menuSprites.empty()) f_menuSprites[SPRITE_DIALOG]->Hide("shadow");
}

// Life

Dialog::Dialog() : Dialog(PLAIN) {}
// The look is held by reference, so it must outlive the dialog, as PLAIN does with its static
// storage.
Dialog::Dialog(const DialogLook& look) : f_menuSpritePrefab(look.layout), f_look(look), f_seAtOpen(look.openSound) {}

void Dialog::OnAwake() {
  Menu::OnAwake();
  SetName(f_look.name);
  f_allButtonDisableInTransition = true;
  // This type is only a start: HeaderDialog, TopDialog and SystemDialog set theirs after this
  // method returns, and a look that names a type overrides them in OnAwaked.
  ChangeMenuType(MenuType::Dialog);
  SetPauseMask(Define::PAUSE_MASK_DIALOG);
  EnableBase();
  DisableWaitUntilAllResourcesLoaded();
  f_buttonInfos = f_look.buttons.empty() ? DefaultButtonInfos : f_look.buttons;
  f_closeButtonList.insert(f_closeButtonList.end(), {Button::OK, Button::Yes, Button::No, Button::Close});
}

void Dialog::OnAwaked() {
  // The base classes have given it their layer by now.
  if (f_look.menuType != MenuType::Num) ChangeMenuType(f_look.menuType);
  // The lock is given back in OnLateDestroy, so the header is held from before the dialog opens
  // until after it has closed.
  if (Header* header = Work().header) header->Lock(this);
  Menu::OnAwaked();
}

void Dialog::OnLateDestroy() {
  // Repeats what OnClose does, so that a dialog that ends without closing does not leave its
  // parent locked and dark.
  Cover(f_parent, *this, false);
  if (Header* header = Work().header) header->Unlock(this);
  Menu::OnLateDestroy();
}

void Dialog::OnLoad() {
  if (!f_menuSpritePrefab.empty()) resourceLoader()->LoadRsPrefab(f_menuSpritePrefab, this, f_look.loadPriority);
}

void Dialog::OnMenuSpriteSet() {
  // Without a prefab there is nothing to build here, and the subclass has to fill f_menuSprites
  // itself.
  if (!f_menuSpritePrefab.empty()) SetUp();
}

void Dialog::SetUp() {
  f_menuSprites = SetData({f_menuSpritePrefab});
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  if (!f_look.objectName.empty()) sprite.SetName(f_look.objectName);
  sprite.SetAttachMode(f_look.attachMode);
  // A default place counts as not set and leaves the sprite where the layout has it.
  if (f_look.place != engine::Vector2()) sprite.SetPositionByRatio(f_look.place);
  sprite.SetDrawPriority(f_look.drawPriority);
  if (!f_look.title.all()) sprite.SetText(f_title, f_look.title);
  if (!f_look.message.all()) sprite.SetText(f_message, f_look.message);
  // The sprites exist by now, so these sounds are set at once. Sounds that the owner queued
  // earlier are replayed in Open and therefore win over those of the look.
  for (const auto& [button, sound] : f_look.buttonSounds) SetButtonSound(button, sound);
}

void Dialog::Open() {
  // The list is emptied before it is run, so a second Open does not apply old settings again. The
  // sprites must exist by now, or each setting would only queue itself once more.
  for (const auto& set : std::exchange(f_buttonSettings, {})) set();
  TagButtons(f_menuSprites);
  Menu::Open();
  PlaySound(f_seAtOpen);
}

void Dialog::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  // Only group 0 stands for the dialog as a whole, here and in the three handlers that follow;
  // other groups leave the answer, the parent and the touches alone.
  if (groupNo != 0) return;
  // An answer from an earlier opening must not be taken for a new one.
  f_selectedButton = Button::None;
  f_buttonDecided = false;
  f_boxShadowEnabled ? ShowBoxShadow() : HideBoxShadow();
  Cover(f_parent, *this, true);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::DIALOG_OPEN);
}

void Dialog::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (groupNo != 0) return;
  // Touches are accepted from the end of opening until OnClose turns them off, so no second answer
  // comes in while the dialog closes.
  EnableMenuTouch();
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MENU_OPENED);
}

void Dialog::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  if (groupNo != 0) return;
  DisableMenuTouch();
  Cover(f_parent, *this, false);
  PlaySound(f_seAtClose);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::DIALOG_CLOSE);
}

void Dialog::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  if (groupNo == 0) Exit();
}

// The base is hidden at once only if auto close is off, the dialog is still open and another task
// is the current one. In other cases Menu::Exit does the rest alone.
void Dialog::Exit() {
  // Whoever closes a dialog by ending it finds its base gone in the same tick.
  if (!IsExited() && !f_autoCloseEnabled && IsOpened() && taskManager()->GetCurrentTask() != this) HideBase();
  Menu::Exit();
}

void Dialog::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  Menu::OnButtonDecided(buttonName, spriteIndex, groupNo);
  // The selection stays None from the press until OnButtonDecidedEnd, unless a subclass sets it
  // sooner as NumericInputDialog does.
  f_selectedButton = Button::None;
}

void Dialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  Menu::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // A name outside the button table gives None, which is not among the closing buttons that
  // OnAwake enters, so such a button does not end the dialog.
  f_selectedButton = FindButton(buttonName);
  if (std::ranges::find(f_closeButtonList, f_selectedButton) == f_closeButtonList.end()) return;
  if (f_autoCloseEnabled) Close();
  // Set with auto close off as well: this is how an owner that closes the dialog itself learns
  // that an answer has come.
  f_buttonDecided = true;
}

// Kinds

void HeaderDialog::OnAwake() {
  Dialog::OnAwake();
  ChangeMenuType(MenuType::HeaderDialog);
}

void TopDialog::OnAwake() {
  Dialog::OnAwake();
  ChangeMenuType(MenuType::TopDialog);
}

void SystemDialog::OnAwake() {
  Dialog::OnAwake();
  ChangeMenuType(MenuType::System);
}

void SystemDialog::OnOpen(int32_t groupNo) {
  Dialog::OnOpen(groupNo);
  // Without a main task neither the lesson nor the signal is served, and OnClose tests the same.
  if (groupNo != 0 || Work().main == nullptr) return;
  for (const auto& sprite : f_menuSprites) TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::SYSTEM, *sprite);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::SYSTEM_DIALOG_OPENED);
  // OnClose picks its signal by the same flag, so f_networkError must not change while the dialog
  // is open, or the two signals would not match.
  Work().main->Signal(f_networkError ? Define::SIGNAL_NETWORK_ERROR_DIALOG_OPEN : Define::SIGNAL_SYSTEM_DIALOG_OPEN);
}

void SystemDialog::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  if (groupNo != 0 || Work().main == nullptr) return;
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::SYSTEM_DIALOG_CLOSED);
  Work().main->Signal(f_networkError ? Define::SIGNAL_NETWORK_ERROR_DIALOG_CLOSE : Define::SIGNAL_SYSTEM_DIALOG_CLOSE);
}

// Texts

OKDialog::OKDialog(std::string_view text) : TextDialog(text, DialogLooks::OK) {}
YesNoDialog::YesNoDialog(std::string_view text) : TextDialog(text, DialogLooks::YES_NO) {}
TopOKDialog::TopOKDialog(std::string_view text) : TextDialog(text, DialogLooks::TOP_OK) {}
TopYesNoDialog::TopYesNoDialog(std::string_view text) : TextDialog(text, DialogLooks::TOP_YES_NO) {}
SystemOKDialog::SystemOKDialog(std::string_view text) : TextDialog(text, DialogLooks::SYSTEM_OK) {}

NetworkOKDialog::NetworkOKDialog(std::string_view text, bool networkError) : TextDialog({}, DialogLooks::NETWORK_OK) {
  f_networkError = networkError;
  // The default title goes in first, and SplitText replaces it only if the text brings a title of
  // its own. The base gets an empty text because its constructor runs before this line, which
  // would overwrite a title found there.
  f_title = Data::GetText("NETWORK_ERROR_TITLE", true);
  SplitText(text, f_title, f_message);
}

NetworkYesNoDialog::NetworkYesNoDialog(std::string_view text) : TextDialog({}, DialogLooks::NETWORK_YES_NO) {
  // The order is the same as in NetworkOKDialog. f_networkError stays false here, so the general
  // system signals are sent.
  f_title = Data::GetText("NETWORK_ERROR_TITLE", true);
  SplitText(text, f_title, f_message);
}

}  // namespace Orvane
