/*
 * Leads the player through three child menus in turn: the name, the profile and the render
 * quality. The screen itself adds only the background and the footer, and OnChildMenuExited starts
 * each next step when the one before has gone. The name dialog closes once the server has accepted
 * the name sent by Register, or when Back is pressed in the footer. f_end keeps the exit code from
 * the moment the way out is settled until OnClosed passes it to Exit.
 */
#include "screens/startup/InitialSetup.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NameRequests.h"
#include "engine/Text.h"
#include "framework/BlankText.h"
#include "framework/Input.h"
#include "framework/SwKeyboard.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "screens/profile/Profile.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <cmath>

namespace Orvane {

namespace {

constexpr std::string_view BACKGROUND_LAYOUT = "MenuPrefabs/Subs/sub_common_background_0";
const DialogLook NAME_LOOK{
    .name = "UserNameInput", .objectName = "UserNameInput", .layout = "MenuPrefabs/Dialogs/dialog_signup_username"};
constexpr std::string_view PART_NAME = "text_user_name", BUTTON_OK = "button_ok", BUTTON_CANCEL = "button_no", BUTTON_NAME = "button_user_name";
// What the keyboard takes, not how long a name may be: Fit does the cutting.
constexpr int32_t KEYBOARD_LENGTH = 100;
constinit const DialogLook QUALITY_LOOK{.name = "SetupRenderQualityDialog",
                                        .objectName = "SetupRenderQualityDialog",
                                        .layout = "MenuPrefabs/Dialogs/dialog_image_quality",
                                        .buttonSounds = {{{Dialog::Button::OK, Define::SE::Decide}}}};
constexpr std::string_view SLIDER_RENDER_QUALITY = "slider_render_quality";

/// Cut first: characters that are dropped still take their place.
std::string Fit(std::string_view name) {
  // With a limit of 8, ten characters of which the third is not permitted would leave seven, not
  // eight. Blanks are trimmed last, so those that the other two steps bring to the ends go as
  // well.
  return std::string(TrimBlanks(WorkArea::StringPermission(engine::CutUnits(name, 0, size_t{ProfileEntity::NAME_LENGTH_MAX}))));
}

}  // namespace

// The name

UserNameInputDialog::UserNameInputDialog(std::string_view userName, std::string_view message, std::string_view remarks,
                                         std::string_view title)
    : Dialog(NAME_LOOK), f_userName(userName) {
  // An empty text is replaced by the usual one, so a caller can change one of the three and leave
  // the others.
  const auto choose = [](std::string_view text, std::string_view usual) {
    return text.empty() ? Data::GetText(usual, true) : std::string(text);
  };
  f_message = choose(message, "TITLE_DIALOG_INFORMATION_USERNAME");
  f_remarks = choose(remarks, "TITLE_DIALOG_GUIDE_USERNAME");
  f_title = choose(title, "TITLE_DIALOG_TITLE_USERNAME");
}

void UserNameInputDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(f_remarks, "text_message_supplement");
  // With No gone, OK moves to the middle: x becomes 0 and the height stays.
  if (!f_cancelAllowed) {
    HideButton(Button::No);
    engine::SceneObject& ok = *sprite.GetGameObject(BUTTON_OK);
    ok.SetLocalPosition({0, ok.localPosition().y, 0});
  }
  Open();
}

// The back key counts as a press of No, and does nothing where No is not offered.
void UserNameInputDialog::OnBackKey() {
  if (f_cancelAllowed && CanMenuTouch()) ChangeButtonStatusToDecided(Button::No);
}

void UserNameInputDialog::ShowName(std::string_view name) { f_menuSprites[SPRITE_DIALOG]->SetNameText(name, PART_NAME); }

// Has to follow each change of f_userName, so that a blank name cannot be confirmed.
void UserNameInputDialog::UpdateOKButton() {
  const bool empty = IsBlankText(f_userName);
  InvalidateButton(Button::OK, empty);
  if (empty) DisableButton(Button::OK);
  else EnableButton(Button::OK);
}

void UserNameInputDialog::OnOpen(int32_t groupNo) {
  Dialog::OnOpen(groupNo);
  ShowName(f_userName);
}

void UserNameInputDialog::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  UpdateOKButton();
}

void UserNameInputDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // This button leads to the keyboard and is kept from the base class, which would take it for an
  // answer to the dialog.
  if (buttonName == BUTTON_NAME) return SetPhase(PHASE_SW_KEYBOARD);
  // A press may come before the button rests.
  if (buttonName == BUTTON_CANCEL || !IsBlankText(f_userName)) Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

// The dialog's own update rests while the keyboard is in use, so UpdateKeyboard has to set the
// phase back itself.
void UserNameInputDialog::OnUpdate() {
  if (GetPhase() == PHASE_SW_KEYBOARD) UpdateKeyboard();
  else Dialog::OnUpdate();
}

// f_userName changes only after the keyboard has closed. Until then just the shown name follows
// the typing, put through the same Fit, so the player sees what would be kept.
void UserNameInputDialog::UpdateKeyboard() {
  SwKeyboard& keyboard = *input()->swKeyboard;
  if (GetPhaseTime() == 0) {
    // The footer and the buttons are held back from here until the keyboard has closed; each of
    // these steps has its counterpart below.
    if (Work().footer) Work().footer->Lock(this);
    Menu::DisableButton();
    InvalidateButton(Button::OK, true);
    keyboard.Open(f_userName, KEYBOARD_LENGTH);
    return;
  }
  if (keyboard.IsOpen()) return ShowName(Fit(keyboard.GetText()));
  if (Work().footer) Work().footer->Unlock(this);
  Menu::EnableButton();
  f_userName = Fit(keyboard.GetText());
  ShowName(f_userName);
  // Comes after Menu::EnableButton, so that a blank name has the last word on OK.
  UpdateOKButton();
  SetPhase(PHASE_MENU_DEFAULT);
}

// The pictures

SetupRenderQualityDialog::SetupRenderQualityDialog() : Dialog(QUALITY_LOOK) {
  f_title = Data::GetText("TITLE_SETUP_RENDER_QUALITY_TITLE", true);
  f_message = Data::GetText("TITLE_SETUP_RENDER_QUALITY_MESSAGE", true);
}

void SetupRenderQualityDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetSliderName(SLIDER_RENDER_QUALITY);
  // The slider runs from 0 to 1, so the level is divided by the highest one. The cast comes first,
  // as whole numbers would lose the fraction: if High were 2, level 1 would stand at 0.5.
  sprite.SetSliderValue(static_cast<float>(+Work().localSaveData->config.renderQuality) / +Define::RenderQuality::High);
  Open();
}

void SetupRenderQualityDialog::OnSliderValueChanged(std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) {
  const float value = f_menuSprites[SPRITE_DIALOG]->GetSliderValue();
  // Goes back to the nearest level: if High were 2, a value of 0.6 would give 1.2 and so level 1.
  const auto chosen = static_cast<Define::RenderQuality>(std::lround(value * +Define::RenderQuality::High));
  // The slider reports many values within one level; the sound is played only when the level
  // changes.
  if (std::exchange(Work().localSaveData->config.renderQuality, chosen) != chosen) SOUND::SE().PLAY(Define::SE::Set);
}

// The slider has changed the config in memory only. The choice is stored and put into effect here,
// however the dialog is closed.
void SetupRenderQualityDialog::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  Work().localSaveData->Save(true);
  Work().SetRenderQuality(Work().localSaveData->config.renderQuality);
}

// The screen around them

void InitialSetup::OnAwake() {
  SubScreen::OnAwake();
  SetName("InitialSetup");
  DisableBase();
}

void InitialSetup::OnLoad() {
  resourceLoader()->LoadRsPrefab(BACKGROUND_LAYOUT, this);
  // Placed in Work(), where UserNameInputDialog finds it and locks it during typing.
  Work().footer = AddTask(MakeTask<Footer>());
}

void InitialSetup::OnMenuSpriteSet() {
  SetData({BACKGROUND_LAYOUT});
  Open();
}

void InitialSetup::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  Work().wipe->FadeIn(Wipe::PlayTime::Normal);
  UserNameInputDialog* dialog = AddTask(MakeTask<UserNameInputDialog>(Work().serverSaveData->profile->name.value()));
  // OK must not close the dialog by itself: Register closes it after the server has agreed, and a
  // refused name can be altered in the same dialog.
  dialog->DisableAutoClose();
  // The bar below stays free: it leads back.
  dialog->HideBaseAtOpen();
  f_userNameInputDialog = CreateChildMenu(dialog, CHILD_MENU_NAME_INPUT_DIALOG);
  Work().footer->Open(Footer::Button::Back);
}

void InitialSetup::OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                                 int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_NAME_INPUT_DIALOG && f_userNameInputDialog->GetSelectedButton() == Dialog::Button::OK) Register();
}

// The footer is shut for as long as the request runs, so Back cannot set f_end while a name is on
// its way. After a success it stays shut, and OnChildMenuExited closes it.
void InitialSetup::Register() {
  Work().footer->InvalidateAllButton(true);
  Work().footer->DisableAllButton();
  // Forgets this OK, so that the next try needs a press of its own.
  f_userNameInputDialog->ResetSelectedButton();
  const int32_t stickerID = Work().serverSaveData->profile->selectedStickerID;
  ConnectServer(Network::MakeRequest<Network::Connector::ProfileRegister>(f_userNameInputDialog->GetUserName(), stickerID),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, auto...) {
                  if (success) return f_userNameInputDialog->Close();
                  // The player has read what is wrong with it, and tries another one.
                  Work().footer->InvalidateAllButton(false);
                  Work().footer->EnableAllButton();
                }), -1, Network::IconType::Normal, false);
}

void InitialSetup::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // There is no dialog to close before OnOpen, and once f_end is set, a second Back changes
  // nothing.
  if (button != Footer::Button::Back || !f_userNameInputDialog || f_end != EXIT_CODE_NONE) return;
  f_end = EXIT_CODE_TITLE_BACK;
  f_userNameInputDialog->Close();
}

// The last step is asked for first. The render quality ends the screen, and the profile leads to
// the render quality. What remains is the name dialog, closed by an accepted name or by Back, and
// f_end tells which.
void InitialSetup::OnChildMenuExited(int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_RENDER_QUALITY) return End(EXIT_CODE_PROFILE_ENTRY);
  if (childMenuNo == CHILD_MENU_PROFILE) {
    SetupRenderQualityDialog* dialog = AddTask(MakeTask<SetupRenderQualityDialog>());
    dialog->DisableBase();
    CreateChildMenu(dialog, CHILD_MENU_RENDER_QUALITY);
    return;
  }
  Work().footer->Close();
  if (f_end == EXIT_CODE_TITLE_BACK) return End(f_end);
  Profile* profile = AddTask(MakeTask<Profile>(Profile::Mode::First));
  profile->HideBaseAtOpen();
  CreateChildMenu(profile, CHILD_MENU_PROFILE);
}

// Only starts the closing; the code waits in f_end because Exit comes later, in OnClosed.
void InitialSetup::End(int32_t exitCode) {
  f_end = exitCode;
  Close();
}

void InitialSetup::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  Work().wipe->FadeOut(Wipe::PlayTime::Normal);
}

void InitialSetup::OnClosed(int32_t groupNo) { Exit(f_end); }

}  // namespace Orvane
