/*
 * Holds the steps that begin a match between friends and the dialogs that explain its rules, ask
 * for one and show what a power limit does to a team. Each dialog takes its look from the
 * constants at the top, fills its sprites in `OnMenuSpriteSet` and opens itself there.
 * `PowerSyncDialog` also switches the limit on for its own `TeamParam` and keeps it on for as long
 * as it lives, so that the figures and the detail page are drawn from limited players.
 */
#include "screens/online/FriendBattle.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Friends.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "screens/home/Home.h"
#include "screens/team/CharacterDetail.h"
#include "script/tutorial/Tutorials.h"
#include "ui/DialogLooks.h"
#include "ui/Footer.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <algorithm>
#include <array>

namespace Orvane {

using SE = Define::SE;

namespace {

/// Ticks of the curtain.
constexpr int32_t TIME_GAME_START = 60;

constinit const DialogLook RULES{.name = "FriendBattleRuleDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Subs/sub_vs_friends_setting", .title = {}, .message = {}};
// Ties each answer to the part of the layout that gives it. The same answers have their sounds in
// `CHOICE`.
constexpr Dialog::ButtonInfo CHOICES[] = {{Dialog::Button::Close, "button_close"},
                                          {FriendBattleSyncRuleDialog::NORMAL, "button_item_a"},
                                          {FriendBattleSyncRuleDialog::LEVEL_SYNC, "button_item_b"}};
const DialogLook CHOICE{.name = "FriendBattleSyncRuleDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_battle_friend_sync_confirm", .openSound = SE::Information,
                        .buttonSounds = {{{Dialog::Button::Close, SE::Cancel}, {FriendBattleSyncRuleDialog::NORMAL, SE::Decide}, {FriendBattleSyncRuleDialog::LEVEL_SYNC, SE::Decide}}},
                        .buttons = CHOICES};
constexpr std::string_view RULE_TEXTS[][2] = {{"text_menu_1", "FRIEND_VS_RULE_DIALOG_STADIUM_NAME"}, {"text_menu_2", "FRIEND_VS_RULE_DIALOG_BATTLE_TYPE"},
                                              {"text_rule_1", "FRIEND_VS_RULE_DIALOG_RULE_1"}, {"text_rule_2", "FRIEND_VS_RULE_DIALOG_RULE_2"},
                                              {"text_rule_3", "FRIEND_VS_RULE_DIALOG_RULE_3"}};

// The place in this array is also the place in `f_members`: button 2 shows and opens member 2.
// Drawing and touch both count on that.
constexpr std::array<std::string_view, 5> ButtonCharacterIcons{"button_character_0", "button_character_1", "button_character_2",
                                                               "button_character_3", "button_character_4"};
constinit const DialogLook POWER_SYNC{.name = "PowerSyncDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_multi_power_sync", .openSound = SE::Information,
                                      .buttonSounds = {{{Dialog::Button::Yes, SE::Decide}, {Dialog::Button::No, SE::Cancel}}}};
const DialogLook POWER_LACK{.name = "PowerSyncErrorDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_multi_power_sync_lack", .title = {}, .openSound = SE::Alarm};

}  // namespace

void FriendBattle::PrepareAutoPlay() {
  LocalSaveData& settings = *Work().localSaveData;
  GamePlayMode& playMode = settings.systemSetting.playMode;
  // The player's general wish for auto play lifts Off to On. This change alone is not saved.
  if (settings.config.gameAutoPlayEnabled && playMode == GamePlayMode::AutoPlayOff) playMode = GamePlayMode::AutoPlayOn;
  // Relies on the faster modes coming after `AutoPlayOn` in the enum. They are brought down to it,
  // and that is saved at once.
  if (playMode > GamePlayMode::AutoPlayOn) {
    playMode = GamePlayMode::AutoPlayOn;
    settings.Save(true);
  }
}

bool FriendBattle::IsTeamComplete() {
  const ServerSaveData& player = *Work().serverSaveData;
  // A number without a team counts as incomplete. Otherwise main and bench members are added up,
  // so it does not matter here which of the two is short.
  const auto* team = player.teamDictionary.Find(player.GetSelectedTeamNo());
  return team != nullptr && (*team)->GetNumMainMember() + (*team)->GetNumBenchMember() == Define::TEAM_MEMBER_NUM;
}

void FriendBattle::Start(Menu& screen) {
  // It belongs to no event, whatever was chosen before: skills would act on one device alone.
  Choices().selectedEventID = -1;
  SOUND::BGM().STOP();
  Work().wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::GameStart);
  // The match is recorded and home ended only when the curtain has had its 60 ticks. Home is
  // looked up at that moment and not before, because it may be gone by then.
  screen.EntryTimerEvent([] {
    RecordManager::RecordBattleWithFriend();
    if (Screens().home) Screens().home->End(Home::EXIT_CODE_GAME_VS_FRIEND);
  }, TIME_GAME_START);
}

FriendBattleRuleDialog::FriendBattleRuleDialog() : Dialog(RULES) {}

void FriendBattleRuleDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  for (const auto& [part, textID] : RULE_TEXTS) f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText(textID, false), part);
  Open();
}

void FriendBattleRuleDialog::OnOpen(int32_t groupNo) {
  Dialog::OnOpen(groupNo);
  InformationBar& bar = *Work().informationBar;
  // The reset comes first, or it would undo the layer and the message set after it. The layer is
  // that of the dialogs, so that the bar is not left behind this one.
  bar.Reset();
  bar.SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  bar.SetMessage(Data::GetText("FRIEND_VS_RULE_DIALOG_INFORMATION_TEXT", false));
  bar.Open();
}

void FriendBattleRuleDialog::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  // The bar is shared by the screens and does not belong to the dialog, so what `OnOpen` put up
  // has to be taken down here.
  Work().informationBar->Close();
}

FriendBattleSyncRuleDialog::FriendBattleSyncRuleDialog() : Dialog(CHOICE) {
  // Both answers join the buttons that close the dialog; whoever opened it can then tell by the
  // button which rule was chosen.
  f_closeButtonList.insert(f_closeButtonList.end(), {NORMAL, LEVEL_SYNC});
  SplitText(Data::GetText("FRIEND_VS_RULE_DIALOG_LEVEL_FORCE", false), f_title, f_message);
}

void FriendBattleSyncRuleDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  Open();
}

// Who plays weaker

PowerSyncDialog::PowerSyncDialog()
    : Dialog(POWER_SYNC), f_team(std::make_unique<TeamParam>(Work().serverSaveData->GetSelectedTeamNo())) {
  // One text holds both title and message. It is split here, before `OnMenuSpriteSet` runs.
  SplitText(Data::GetText("FRIEND_VS_POWER_SYNC", false), f_title, f_message);
  // The limit has to be on before the members are asked whether it affects them. Empty places are
  // null and are left out, so `f_members` holds only players who will play weaker, in the order of
  // the team.
  f_team->EnableCharacterPowerSync(TeamParam::PowerSyncMode::All, TeamParam::MemberCategory::All);
  std::ranges::copy_if(f_team->characterEntities, std::back_inserter(f_members),
                       [](const auto& member) { return member != nullptr && member->IsUsedCharacterPowerLimit(); });
}
// Undoes what the constructor switched on. The members are held by shared pointers and can outlive
// this dialog.
PowerSyncDialog::~PowerSyncDialog() { f_team->DisableCharacterPowerSync(); }

// An unknown rule, or one that does not adjust power by sync, needs no dialog. Otherwise a
// `TeamParam` made just for the question is asked, with the same mode and members as in the
// constructor; the two must stay alike, or the dialog could open with nobody in it.
bool PowerSyncDialog::IsNeeded(int32_t ruleID) {
  const FriendBattleRuleInfo* rule = Data::GetFriendBattleRuleInfo(ruleID);
  if (rule == nullptr || rule->category != Define::FriendBattleRuleCategory::PowerAdjustment ||
      rule->rule != Define::FriendBattleRule::PowerSync)
    return false;
  return TeamParam(Work().serverSaveData->GetSelectedTeamNo())
      .IsAppliedCharacterPowerSync(TeamParam::PowerSyncMode::All, TeamParam::MemberCategory::All);
}

void PowerSyncDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  // With three members, buttons 0 to 2 are shown and 3 and 4 hidden. A hidden button has no
  // figure, and neither may a member, so the picture is skipped in both cases.
  for (size_t i = 0; i < ButtonCharacterIcons.size(); ++i) {
    dialog.SetShown(i < f_members.size(), ButtonCharacterIcons[i]);
    CharacterFigureInfo* figure = i < f_members.size() ? f_members[i]->info()->figureInfo : nullptr;
    if (figure == nullptr) continue;
    SetPicture(dialog, figure->GetSealTextureName(Define::TextureSize::X256), {"texture_character", ButtonCharacterIcons[i]});
  }
  Open();
}

void PowerSyncDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A name that is no character's gives the size of the array, 5. With three members that is past
  // the end, so Yes and No go on to the base class.
  const auto index = static_cast<size_t>(std::ranges::find(ButtonCharacterIcons, buttonName) - ButtonCharacterIcons.begin());
  if (index >= f_members.size()) return Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // Only one detail page at a time. It gets the whole list and the place of the player who was
  // touched.
  if (GetNumChildMenus() == 0) CreateChildMenu(AddTask(MakeTask<CharacterDetail>(f_members, index)), 0);
}

void PowerSyncDialog::OnChildMenuExited(int32_t childMenuNo) {
  Dialog::OnChildMenuExited(childMenuNo);
  EnableButton();
}

PowerSyncErrorDialog::PowerSyncErrorDialog(std::string_view message, int32_t beforePower, int32_t afterPower, int32_t stagePower,
                                           bool mainOnly)
    : Dialog(POWER_LACK), f_beforePower(beforePower), f_afterPower(afterPower), f_stagePower(stagePower), f_mainOnly(mainOnly) {
  // Set after the base class has taken its look, so the caller's message is the one that stays.
  f_message = message;
}

void PowerSyncErrorDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  for (const auto& [part, power] : {std::pair("text_number_before", f_beforePower), std::pair("text_number_after", f_afterPower),
                                    std::pair("text_value", f_stagePower)})
    dialog.SetText(engine::ToText(power, "N0"), part);
  // The label says whose power is meant, so `mainOnly` must match the way the caller worked out
  // the three numbers.
  dialog.SetText(Data::GetText(f_mainOnly ? "STADIUM_REQUEST_MAIN_POWER" : "STADIUM_REQUEST_TEAM_POWER", true), "text_category");
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::DIALOG_COMMON_OK, dialog, "button_ok");
  Open();
}

}  // namespace Orvane
