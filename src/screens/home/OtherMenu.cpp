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

constexpr std::string_view BUTTON_CLOSE = "button_close";
constexpr std::array<std::string_view, static_cast<size_t>(OtherButton::Num)> BUTTONS = {
    BUTTON_CLOSE, "button_box_info", "button_box_mission", "button_box_mail", "button_box_profile", "button_box_record",
    "button_box_belongings", "button_box_setting", "button_box_login", "button_box_chance", "button_box_howtoplay", "button_box_help",
    "button_box_title", "button_box_stamp_edit", "button_box_license_card", "button_box_present", "button_box_character_book",
    "button_box_comic", "button_box_character_voice", "button_box_diorama"};

constexpr DialogLook LOOK{.name = "OtherMenu", .objectName = "OtherMenu", .layout = "MenuPrefabs/Dialogs/dialog_menu", .drawPriority = 50, .title = {}, .message = {}};

constexpr int32_t CHILD_MENU_UNRELEASED = 1;

/// Grey ones say so when they are pressed.
bool IsReleased(size_t button) {
  return BUTTONS[button] == BUTTON_CLOSE || Home::HasScreen(Home::FunctionOfOtherMenu(static_cast<int32_t>(button)));
}

}  // namespace

OtherMenu::OtherMenu(OpenMode openMode) : Dialog(LOOK), f_openMode(openMode) {}

void OtherMenu::OnAwake() {
  Dialog::OnAwake();
  // Its plays are counted from the first look at it on.
  const RecordList<ChanceGameInfo>& games = Data::GetChanceGameInfoList(false, 0);
  auto& played = Work().serverSaveData->chanceGameDictionary;
  if (games.empty() || played.Contains(games.front()->ID)) return;
  played.Add(games.front()->ID, std::make_shared<ChanceGameEntity>(games.front()->ID));
}

void OtherMenu::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_sprite = f_menuSprites[SPRITE_DIALOG];
  f_sprite->Hide("guide");
  f_sprite->Hide("guide_clear");
  if (Flags().homeCharacterReleased) f_sprite->Show(BUTTONS[static_cast<size_t>(OtherButton::HomeCharacter)]);
  f_sprite->Hide("notice");
  f_sprite->SetButtonSound(+Define::SE::Cancel, ButtonStatus::Decided, BUTTON_CLOSE);
  UpdateNotifyMark();
  const std::string missions = Badge::GetDailyMissionGuide();
  f_sprite->SetShown(missions.empty(), {"guide_clear", BUTTONS[static_cast<size_t>(OtherButton::Mission)]});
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

void OtherMenu::SetNotifyMark(OtherButton otherButton, int32_t num) {
  const bool reachable = Home::HasScreen(Home::FunctionOfOtherMenu(+otherButton));
  Badge::SetMark(*f_sprite, BUTTONS[static_cast<size_t>(otherButton)], reachable ? num : 0);
}

void OtherMenu::SetGuideMessage(OtherButton otherButton, std::string_view message) {
  const std::string_view button = BUTTONS[static_cast<size_t>(otherButton)];
  f_sprite->SetShown(!message.empty(), {"guide", button});
  if (!message.empty()) f_sprite->SetText(message, {"text_message", button});
}

void OtherMenu::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  f_sprite->Show(BUTTON_CLOSE);
  for (size_t i = 0; i < BUTTONS.size(); ++i)
    if (!IsReleased(i)) f_sprite->InvalidateButton(true, BUTTONS[i]);
  Resource::UnloadUnusedAssets();
}

void OtherMenu::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  f_sprite->Hide(BUTTON_CLOSE);
  Work().footer->Close();
}

void OtherMenu::OnClosed(int32_t groupNo) {
  // The cover stays for the screen that comes next.
  if (GetExitCode() != 0) f_allButtonDisableInTransition = false;
  Dialog::OnClosed(groupNo);
}

void OtherMenu::OnBackKey() {
  if (CanMenuTouch()) f_sprite->SetButtonStatus(ButtonStatus::Decided, BUTTON_CLOSE);
}

void OtherMenu::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  const auto button = std::ranges::find(BUTTONS, buttonName);
  if (button == BUTTONS.end()) return;
  if (!IsReleased(static_cast<size_t>(button - BUTTONS.begin()))) {
    CreateChildMenu(AddTask(MakeTask<TopOKDialog>(Data::GetText("HOME_OTHERMENU_UNRELEASED", true))), CHILD_MENU_UNRELEASED);
    return;
  }
  ChangeCloseAnimationName(buttonName == BUTTON_CLOSE ? ANIMATION_NAME_CLOSE : "fadeout");
  SetExitCode(static_cast<int32_t>(button - BUTTONS.begin()));
  Close(true);
}

}  // namespace Orvane
