/*
 * Shows the player's card with name, ID and sticker, and lets him change the name and the sticker.
 * A sticker picked from the list changes only f_stickerID and the display; it reaches the backend
 * through Register, when the list is closed, the page is left by the back button or a name is
 * entered. Register takes the step to follow as a method and runs it once the data is accepted or
 * if nothing has changed. In Mode::First the card is only presented, and the centre button leads
 * on.
 */
#include "screens/profile/Profile.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NameRequests.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/Device.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ProfileEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "screens/home/Badge.h"
#include "screens/startup/InitialSetup.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Define::StickerType;
using Network::Connector::ProfileRegister;

namespace {

constexpr std::string_view CARD = "MenuPrefabs/Subs/sub_profile_card", FIRST_CARD = "MenuPrefabs/Subs/sub_signup",
                           LIST = "MenuPrefabs/Subs/sub_profile_sticker_list", ROW = "MenuPrefabs/Systems/child_scroll_profile_0",
                           CUSTOM_BUTTONS = "MenuPrefabs/Systems/buttons_footer_profile";
constexpr std::string_view LIST_BUTTONS[] = {"button_0", "button_1", "button_2", "button_3"};
/// One for each type of sticker.
constexpr std::string_view TABS[] = {"button_tab_emblem", "button_tab_character"};
constexpr int32_t COLUMNS = static_cast<int32_t>(std::size(LIST_BUTTONS)), ROW_NUM = 6;
constexpr std::string_view FOOTER_BUTTON_STICKER = "button_1";
constexpr int32_t FOOTER_INDEX_STICKER = 0, SLIDE_TIME = 8;
const engine::Vector3 CARD_POSITION{0, 60, 0}, CARD_POSITION_OVER_LIST{0, 260, 0};

}  // namespace

// Life

void Profile::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("Profile");
  SetPlayGuide(Define::URLType::PlayGuide_Profile);
  if (f_mode == Mode::First) {
    SetFooterButtons({Footer::Button::Center});
  } else {
    SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
    TakeBars(Data::GetText("HOME_PROFILE_HEADER_SUB_LABEL", true));
  }
  f_stickerID = Work().serverSaveData->profile->selectedStickerID;
  // Stickers without info are left out here, which is why the rest of the page can use info()
  // unchecked. The type serves as index into f_stickers and TABS alike, so both must keep the same
  // order.
  for (const auto& [ID, sticker] : Work().serverSaveData->stickerDictionary)
    if (sticker->info() != nullptr) f_stickers[static_cast<size_t>(sticker->info()->type)].push_back(sticker);
  for (size_t type = 0; type < f_stickers.size(); ++type) {
    std::ranges::stable_sort(f_stickers[type], {}, [](const auto& sticker) { return sticker->info()->sort; });
    // The list will open at the tab that holds the chosen sticker. If none holds it, f_stickerType
    // stays as it was.
    if (std::ranges::any_of(f_stickers[type], [this](const auto& sticker) { return sticker->ID() == f_stickerID; }))
      f_stickerType = static_cast<StickerType>(type);
  }
}

void Profile::OnLoad() { resourceLoader()->LoadRsPrefab({CARD, FIRST_CARD, LIST, ROW, CUSTOM_BUTTONS}, this); }

void Profile::OnMenuSpriteSet() {
  // The sprites come back in the order of the names, so whichever card the mode asks for is the
  // first and the list the second.
  const MenuSprites sprites = SetData({f_mode == Mode::First ? FIRST_CARD : CARD, LIST});
  f_card = sprites[0];
  f_list = sprites[1];
  f_card->SetPosition(CARD_POSITION);
  f_list->Hide();
  if (Work().footer && f_mode == Mode::Normal) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTONS);
  ShowCard();
  Open();
}

void Profile::OnOpen(int32_t groupNo) {
  HeaderSubScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  if (f_mode == Mode::First) return Present();
  UpdateNotifyMark();
}

void Profile::Present() {
  for (const std::string_view sign : {"icon", "copy"}) f_card->Hide(sign);
  SOUND::SE().PLAY(Define::SE::CardDesignGet02);
  // The sound of the card runs until the animation sends a parameter, whatever its value; then it
  // is stopped and the jingle takes over.
  f_card->SetAnimationParamReceivedCallback(engine::Delegate<void(int32_t)>::Weak(this, [](int32_t) {
    SOUND::SE().STOP(Define::SE::CardDesignGet02);
    SOUND::JINGLE().PLAY(Define::Jingle::Topic03);
  }));
  Work().footer->SetButtonLabel(Footer::Button::Center, Data::GetText("HOME_PROFILE_FOOTER_BUTTON_LABEL", true));
  Work().footer->SetButtonSound(Footer::Button::Center, Define::SE::TitleDecide);
  Work().informationBar->Reset();
  Work().informationBar->SetMessage(Data::GetText("HOME_PROFILE_FIRST_CARD", true));
  Work().informationBar->Open();
}

void Profile::OnOpened(int32_t groupNo) {
  HeaderSubScreen::OnOpened(groupNo);
  // This takes the name and ID buttons of the first card out of play.
  if (f_mode == Mode::First) f_card->DisableButton();
}

void Profile::OnClose(int32_t groupNo) {
  HeaderSubScreen::OnClose(groupNo);
  if (groupNo == 0 && f_mode == Mode::First) Work().informationBar->Close();
}

void Profile::ShowCard() {
  const std::string& name = Work().serverSaveData->profile->name;
  // A name of nothing but blanks counts as none and gives way to the prompt. Any other is shown
  // untrimmed.
  f_card->SetNameText(engine::Trim(name).empty() ? Data::GetText("HOME_PROFILE_UPDATE_CARD", true) : name, "text_user_name");
  f_card->SetText(engine::ToText(Work().serverSaveData->playerID), "text_user_id");
  const std::string texture = IconOf(f_stickerID);
  // Without an icon for the sticker the card keeps the picture it has.
  if (texture.empty()) return;
  SetPicture(*f_card, texture, "texture_sticker");
}

// Stickers

void Profile::OpenStickerList(bool opened) {
  f_stickerListOpened = opened;
  // The difference in height is added to the raised position: with 100 the card slides to 360
  // instead of 260.
  const engine::Vector3 overList = CARD_POSITION_OVER_LIST + engine::Vector3(0, GetResolutionDifference().y, 0);
  f_card->MovePosition(opened ? overList : CARD_POSITION, {SLIDE_TIME, Interpolation::Mode::OutQuad});
  f_list->Show();
  f_list->PlayAnimation(opened ? ANIMATION_NAME_OPEN : ANIMATION_NAME_CLOSE);
  if (Work().footer) Work().footer->SetCustomButtonImage(opened, FOOTER_BUTTON_STICKER);
  // Opening goes through ChangeStickerType even for the same type, because that is what fills the
  // list. Closing drops the marks of the stickers seen, and the footer is updated only after that.
  opened ? ChangeStickerType(f_stickerType) : RemoveNewMarks();
  UpdateNotifyMark();
}

void Profile::ChangeStickerType(StickerType stickerType) {
  // Marks go before the tabs are looked at, so the notices below count only what is still unseen.
  // If two of three new stickers were on show, the tab keeps its notice for the third.
  RemoveNewMarks();
  f_stickerType = stickerType;
  for (size_t type = 0; type < f_stickers.size(); ++type) {
    f_list->SetSwitchImageNo(static_cast<StickerType>(type) == stickerType, TABS[type]);
    f_list->SetShown(std::ranges::any_of(f_stickers[type], [](const auto& sticker) { return sticker->brandNew.value(); }),
                     {"notice", TABS[type]});
  }
  // Rounded up, so that a last row that is not full still shows: nine stickers in four columns
  // give (9 + 3) / 4 = 3 rows, and none give 0.
  SetList(*f_list, ROW, ROW_NUM, (static_cast<int32_t>(stickers().size()) + COLUMNS - 1) / COLUMNS);
}

void Profile::OnScrolling(MenuSprite* row, int32_t index) {
  for (int32_t column = 0; column < COLUMNS; ++column) {
    const std::string_view button = LIST_BUTTONS[column];
    // Row 2, column 1 is place 2 * 4 + 1 = 9. A negative index would turn into a huge place, but
    // index is tested before place is used.
    const auto place = static_cast<size_t>(index * COLUMNS + column);
    const bool taken = index >= 0 && place < stickers().size();
    row->SetShown(taken, button);
    if (!taken) continue;
    const std::shared_ptr<StickerEntity>& sticker = stickers()[place];
    row->SetText(sticker->info()->name, {"text_name", button});
    SetPicture(*row, IconOf(sticker->ID()), {"texture_sticker", button});
    row->SetShown(sticker->ID() == f_stickerID, {"cursor", button});
    row->SetShown(sticker->brandNew.value(), {"notice", button});
    // Being drawn counts as being seen, but the mark stays until RemoveNewMarks, so the player can
    // still notice it. A row drawn twice adds its stickers twice, which does no harm, as the mark
    // is merely cleared again.
    if (sticker->brandNew) f_viewedStickers.push_back(sticker);
  }
}

void Profile::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto* button = std::ranges::find(LIST_BUTTONS, buttonName);
  // For an unknown button the place means nothing; the test for the end of the array below keeps
  // it from being used.
  const auto place = static_cast<size_t>(itemIndex * COLUMNS + (button - std::begin(LIST_BUTTONS)));
  if (!CanMenuTouch() || GetNumChildMenus() != 0 || itemIndex < 0 || button == std::end(LIST_BUTTONS) ||
      place >= stickers().size())
    return;
  SelectSticker(stickers()[place]->ID());
}

// Nothing is sent here. The rows at hand are filled again so that the cursor moves, without
// setting up the list anew.
void Profile::SelectSticker(int32_t stickerID) {
  f_stickerID = stickerID;
  ShowCard();
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_list->GetScrollIndexOfItem(row, "scroll_view"));
}

void Profile::RemoveNewMarks() {
  if (f_viewedStickers.empty()) return;
  // The exchange empties f_viewedStickers for the next round while the old list is worked through.
  for (const auto& sticker : std::exchange(f_viewedStickers, {})) sticker->brandNew = false;
}

void Profile::UpdateNotifyMark() {
  MenuSprite* buttons = Work().footer ? Work().footer->GetCustomMenuSprite() : nullptr;
  // With the list open the mark is 0, since the tabs and stickers carry their own notices there.
  if (buttons != nullptr && Work().badge != nullptr)
    Badge::SetMark(*buttons, FOOTER_BUTTON_STICKER, f_stickerListOpened ? 0 : Work().badge->GetNumNewStickers());
}

// Buttons

void Profile::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanMenuTouch() || GetNumChildMenus() != 0) return;
  if (buttonName == "button_name") return OpenNameInput();
  if (buttonName == "button_id") return CopyID();
  const auto* tab = std::ranges::find(TABS, buttonName);
  const auto stickerType = static_cast<StickerType>(tab - std::begin(TABS));
  // A press on the current tab does nothing; otherwise the list would be set up again and the
  // marks would vanish.
  if (tab != std::end(TABS) && stickerType != f_stickerType) ChangeStickerType(stickerType);
}

void Profile::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (!CanMenuTouch() || GetNumChildMenus() != 0) return;
  // The centre button leaves at once, without Register and without saving.
  if (button == Footer::Button::Center) return Leave(0);
  const std::string& name = Work().serverSaveData->profile->name;
  // The stored name is passed along, so only a changed sticker can cause a request here.
  if (button == Footer::Button::Back) return Register(name, &Profile::SaveAndLeave);
  if (button != Footer::Button::Custom) return;
  if (buttonIndex != FOOTER_INDEX_STICKER) return OpenNameInput();
  // The list closes only after the sticker is accepted or when it is unchanged. If the request
  // fails it stays open.
  f_stickerListOpened ? Register(name, &Profile::CloseList) : OpenStickerList(true);
}

void Profile::OnBackKey() {
  // The first card has no back button in its footer, so the back key presses the centre button
  // instead.
  if (f_mode == Mode::Normal) HeaderSubScreen::OnBackKey();
  else if (CanMenuTouch()) Work().footer->ChangeButtonStatusToDecided(Footer::Button::Center);
}

void Profile::CopyID() {
  const std::string ID = engine::ToText(Work().serverSaveData->playerID);
  Device::CopyClipboard(ID);
  CreateChildMenu(AddTask(MakeTask<OKDialog>(engine::FormatText(Data::GetText("HOME_PROFILE_USER_ID_COPY_DIALOG", true), ID))),
                  CHILD_MENU_USER_ID_COPY_DIALOG);
}

void Profile::OpenNameInput() {
  auto* dialog = AddTask(MakeTask<UserNameInputDialog>(Work().serverSaveData->profile->name.value()));
  // The dialog must outlast its OK button, because the name is sent while it is open and may be
  // refused. CloseNameInput closes it once the name is through or the player cancels.
  dialog->DisableAutoClose();
  dialog->AllowCancel();
  f_nameInputDialog = CreateChildMenu(dialog, CHILD_MENU_NAME_INPUT_DIALOG);
}

void Profile::OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                            int32_t childMenuNo) {
  if (childMenuNo != CHILD_MENU_NAME_INPUT_DIALOG) return;
  const Dialog::Button selected = f_nameInputDialog->GetSelectedButton();
  if (selected == Dialog::Button::No) return CloseNameInput();
  if (selected != Dialog::Button::OK) return;
  // The choice is cleared before the request, so that after a refused name the old OK is not read
  // again.
  f_nameInputDialog->ResetSelectedButton();
  Register(f_nameInputDialog->GetUserName(), &Profile::CloseNameInput);
}

void Profile::CloseNameInput() { f_nameInputDialog->Close(); }

void Profile::OnChildMenuExited(int32_t childMenuNo) {
  HeaderSubScreen::OnChildMenuExited(childMenuNo);
  // Register tells by this pointer whether the name dialog is open, so it must be null again once
  // the dialog is gone.
  if (childMenuNo == CHILD_MENU_NAME_INPUT_DIALOG) f_nameInputDialog = nullptr;
  EnableAllButton();
}

// The backend

void Profile::Register(const std::string& name, void (Profile::*next)()) {
  const ProfileEntity& profile = *Work().serverSaveData->profile;
  // With neither name nor sticker changed the next step runs at once and no request is made.
  // Leaving an untouched card thus goes straight to SaveAndLeave.
  if (name == profile.name.value() && f_stickerID == profile.selectedStickerID) return (this->*next)();
  DisableAllButton();
  // The buttons are off until the answer is in. On failure the next step does not run: with the
  // name dialog open the picked sticker is kept for another try, and without it the choice falls
  // back to the registered one.
  ConnectServer(Network::MakeRequest<ProfileRegister>(name, f_stickerID), CallbackMethodConnectEnded::Weak(this, [this, next](bool success, auto&&...) {
    // The player has read what is wrong, and may try again.
    EnableAllButton();
    // The name comes from the save data and the sticker from f_stickerID, so a refused name does
    // not appear on the card.
    ShowCard();
    // Whoever gives up his sticker gets out: without a connection he would be asked at each try to leave.
    if (!success) return f_nameInputDialog == nullptr ? SelectSticker(Work().serverSaveData->profile->selectedStickerID) : void();
    // Reached only after success, and before the next step, which may already leave the page.
    if (Work().missionChecker) Work().missionChecker->CheckMission();
    (this->*next)();
  }));
}

void Profile::SaveAndLeave() {
  RemoveNewMarks();
  DisableAllButton();
  // The callback ignores how the saving went, so the player gets out even if it failed.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](auto&&...) { Leave(0); }));
}

}  // namespace Orvane
