/*
 * Fills a panel of buttons, marks and greys them, and ends with the number of the button that was
 * pressed. One table ties each button to its name on the sprite and to a function of home; marks,
 * greying, presses and exit codes are all looked up in it. A press on a released button sets the
 * exit code and closes the panel, and FunctionOf turns that code back into a function. A press on
 * a grey one only opens a child dialog, and the panel stays.
 */
#include "screens/home/OtherMenu.h"

#include "assets/Resource.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"
#include "player/records/MissionChecker.h"
#include "rules/Flags.h"
#include "screens/home/Badge.h"
#include "screens/home/HomeScreens.h"
#include "ui/DialogLooks.h"
#include "ui/Footer.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

using OtherButton = OtherMenu::OtherButton;

using Function = Home::Function;

constexpr std::string_view BUTTON_CLOSE = "button_close";

// Joins the three ways a button is known here: its number, which becomes the exit code, its name
// on the sprite, by which a press is reported, and the function of home behind it.
struct Row {
  OtherButton button;
  std::string_view name;
  /// `None`: nothing lies behind it yet.
  Function function = Function::None;
};
// Every button but `Num` needs a row. The rows are searched, not indexed, so their order is free.
constexpr Row ROWS[] = {
    {OtherButton::Close, BUTTON_CLOSE},
    {OtherButton::Information, "button_box_info", Function::Information},
    {OtherButton::Mission, "button_box_mission", Function::Mission},
    {OtherButton::MailBox, "button_box_mail", Function::Mail},
    {OtherButton::Profile, "button_box_profile", Function::Profile},
    {OtherButton::Record, "button_box_record", Function::Record},
    {OtherButton::Belongings, "button_box_belongings", Function::Belongings},
    {OtherButton::Config, "button_box_setting", Function::Config},
    {OtherButton::LoginBonus, "button_box_login", Function::LoginBonus},
    {OtherButton::ChanceGame, "button_box_chance", Function::ChanceGame},
    {OtherButton::PlayGuide, "button_box_howtoplay", Function::PlayGuide},
    {OtherButton::Help, "button_box_help", Function::Help},
    {OtherButton::Title, "button_box_title", Function::Quit},
    {OtherButton::StampEdit, "button_box_stamp_edit", Function::StampEdit},
    {OtherButton::LicenseCard, "button_box_license_card"},
    {OtherButton::Present, "button_box_present"},
    {OtherButton::CharacterBook, "button_box_character_book", Function::CharacterBook},
    {OtherButton::Comic, "button_box_comic", Function::Comic},
    {OtherButton::HomeCharacter, "button_box_character_voice", Function::HomeCharacter},
    {OtherButton::Diorama, "button_box_diorama", Function::DioramaArrange},
};
// Dereferences what it finds without a check, so it is meant for the named buttons. Numbers and
// names that may have no row are looked up by hand and compared with the end.
const Row& RowOf(OtherButton button) { return *std::ranges::find(ROWS, button, &Row::button); }

constexpr DialogLook LOOK{.name = "OtherMenu", .objectName = "OtherMenu", .layout = "MenuPrefabs/Dialogs/dialog_menu", .drawPriority = 50, .title = {}, .message = {}};

constexpr int32_t CHILD_MENU_UNRELEASED = 1;

/// Grey ones say so when they are pressed.
bool IsReleased(const Row& row) { return row.button == OtherButton::Close || Home::HasScreen(row.function); }

}  // namespace

// Code 3 is MailBox and gives Function::Mail. Code 0 finds the row of Close, which has no
// function, and a number without a row gives `None` as well.
Home::Function OtherMenu::FunctionOf(int32_t exitCode) {
  const auto row = std::ranges::find(ROWS, OtherButton(exitCode), &Row::button);
  return row == std::end(ROWS) ? Function::None : row->function;
}

OtherMenu::OtherMenu(OpenMode openMode) : Dialog(LOOK), f_openMode(openMode) {}

void OtherMenu::OnAwake() {
  Dialog::OnAwake();
  // Its plays are counted from the first look at it on.
  const RecordList<ChanceGameInfo>& games = Data::GetChanceGameInfoList(false, 0);
  auto& played = Work().serverSaveData->chanceGameDictionary;
  // The list is asked for its first game only after it is known to have one. An entry that is
  // there already stays as it is, so opening the panel again does not start its count afresh.
  if (games.empty() || played.Contains(games.front()->ID)) return;
  played.Add(games.front()->ID, std::make_shared<ChanceGameEntity>(games.front()->ID));
}

// Dresses the panel before it opens. f_sprite comes first, because the marks and guides are
// written to it, and Open comes last, when the name of the animation is set.
void OtherMenu::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_sprite = f_menuSprites[SPRITE_DIALOG];
  f_sprite->Hide("guide");
  f_sprite->Hide("guide_clear");
  if (Flags().homeCharacterReleased) f_sprite->Show(RowOf(OtherButton::HomeCharacter).name);
  f_sprite->Hide("notice");
  f_sprite->SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, BUTTON_CLOSE);
  UpdateNotifyMark();
  // No text means that the mission button shows `guide_clear`; otherwise the text stands in
  // `guide`. The two exclude each other, as SetGuideMessage hides `guide` for an empty text.
  const std::string missions = Badge::GetDailyMissionGuide();
  f_sprite->SetShown(missions.empty(), {"guide_clear", RowOf(OtherButton::Mission).name});
  SetGuideMessage(OtherButton::Mission, missions);
  SetGuideMessage(OtherButton::ChanceGame,
                  Data::GetText(WorkArea::GetPlayableCountOfChanceGame() > 0 ? "HOME_CHANCE_GAME_FREE" : "", true));
  ChangeOpenAnimationName(f_openMode == OpenMode::Fade ? "fadein" : ANIMATION_NAME_OPEN);
  Open();
}

void OtherMenu::UpdateNotifyMark() {
  const Badge& badge = *Work().badge;
  SetNotifyMark(OtherButton::Config, WorkArea::GetAddedItemsOfConfig());
  SetNotifyMark(OtherButton::ChanceGame, WorkArea::GetPlayableCountOfChanceGame());
  SetNotifyMark(OtherButton::Profile, badge.GetNumNewStickers());
  SetNotifyMark(OtherButton::Information, badge.GetNumNewInformations());
  SetNotifyMark(OtherButton::Mission, Work().missionChecker->GetClearedMissionNum());
  SetNotifyMark(OtherButton::MailBox, badge.GetNumUnreadMails());
  SetNotifyMark(OtherButton::CharacterBook, badge.GetNumNotReceivedCharacterBookRewards());
}

// A button whose function has no screen gets 0, whatever there is to count: 5 unread mails would
// not put a mark on a grey mail button.
void OtherMenu::SetNotifyMark(OtherButton otherButton, int32_t num) {
  const Row& row = RowOf(otherButton);
  Badge::SetMark(*f_sprite, row.name, Home::HasScreen(row.function) ? num : 0);
}

void OtherMenu::SetGuideMessage(OtherButton otherButton, std::string_view message) {
  const std::string_view button = RowOf(otherButton).name;
  f_sprite->SetShown(!message.empty(), {"guide", button});
  if (!message.empty()) f_sprite->SetText(message, {"text_message", button});
}

void OtherMenu::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  f_sprite->Show(BUTTON_CLOSE);
  // Close passes IsReleased although its function is `None`, or the way back would be grey too.
  for (const Row& row : ROWS)
    if (!IsReleased(row)) f_sprite->InvalidateButton(true, row.name);
  Resource::UnloadUnusedAssets();
}

void OtherMenu::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  f_sprite->Hide(BUTTON_CLOSE);
  Work().footer->Close();
}

// The flag changes before the base runs, so Dialog::OnClosed already finds the new value. On the
// way back the code is 0 and the flag is left alone.
void OtherMenu::OnClosed(int32_t groupNo) {
  // The cover stays for the screen that comes next.
  if (GetExitCode() != 0) f_allButtonDisableInTransition = false;
  Dialog::OnClosed(groupNo);
}

// Becomes a press of the close button, and so shares its sound, its exit code 0 and its closing
// animation. While the menu takes no touch, the key does nothing.
void OtherMenu::OnBackKey() {
  if (CanMenuTouch()) f_sprite->SetButtonStatus(ButtonStatus::Decided, BUTTON_CLOSE);
}

void OtherMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  const auto row = std::ranges::find(ROWS, buttonName, &Row::name);
  if (row == std::end(ROWS)) return;
  // Returns before the exit code is set, so the panel is still open behind the dialog.
  if (!IsReleased(*row)) {
    CreateChildMenu(AddTask(MakeTask<TopOKDialog>(Data::GetText("HOME_OTHERMENU_UNRELEASED", true))), CHILD_MENU_UNRELEASED);
    return;
  }
  // Animation and exit code are set before Close: OnClosed reads the code. Config, for example,
  // leaves with 7 and a fade, Close with 0 and the normal animation.
  ChangeCloseAnimationName(buttonName == BUTTON_CLOSE ? ANIMATION_NAME_CLOSE : "fadeout");
  SetExitCode(+row->button);
  Close(true);
}

}  // namespace Orvane
