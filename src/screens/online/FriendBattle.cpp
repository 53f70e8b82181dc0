#include "screens/online/FriendBattle.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/records/RecordManager.h"
#include "screens/home/Home.h"
#include "ui/DialogLooks.h"
#include "ui/Footer.h"
#include "ui/InformationBar.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

namespace Orvane {

using SE = Define::SE;

namespace {

/// Ticks of the curtain.
constexpr int32_t TIME_GAME_START = 60;

constinit const DialogLook RULES{.name = "FriendBattleRuleDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Subs/sub_vs_friends_setting", .title = {}, .message = {}};
constexpr Dialog::ButtonInfo CHOICES[] = {{Dialog::Button::Close, "button_close"}, {FriendBattleSyncRuleDialog::NORMAL, "button_item_a"}, {FriendBattleSyncRuleDialog::LEVEL_SYNC, "button_item_b"}};
const DialogLook CHOICE{.name = "FriendBattleSyncRuleDialog", .objectName = "Dialog", .layout = "MenuPrefabs/Dialogs/dialog_battle_friend_sync_confirm", .openSound = SE::Information,
                        .buttonSounds = {{{Dialog::Button::Close, SE::Cancel}, {FriendBattleSyncRuleDialog::NORMAL, SE::Decide}, {FriendBattleSyncRuleDialog::LEVEL_SYNC, SE::Decide}}},
                        .buttons = CHOICES};
constexpr std::string_view RULE_TEXTS[][2] = {{"text_menu_1", "FRIEND_VS_RULE_DIALOG_STADIUM_NAME"}, {"text_menu_2", "FRIEND_VS_RULE_DIALOG_BATTLE_TYPE"},
                                              {"text_rule_1", "FRIEND_VS_RULE_DIALOG_RULE_1"}, {"text_rule_2", "FRIEND_VS_RULE_DIALOG_RULE_2"},
                                              {"text_rule_3", "FRIEND_VS_RULE_DIALOG_RULE_3"}};

}  // namespace

void FriendBattle::PrepareAutoPlay() {
  LocalSaveData& settings = *Work().localSaveData;
  GamePlayMode& playMode = settings.systemSetting.playMode;
  if (settings.config.gameAutoPlayEnabled && playMode == GamePlayMode::AutoPlayOff) playMode = GamePlayMode::AutoPlayOn;
  if (playMode > GamePlayMode::AutoPlayOn) {
    playMode = GamePlayMode::AutoPlayOn;
    settings.Save(true);
  }
  Work().footer->SetAutoMode(playMode);
}

bool FriendBattle::IsTeamComplete() {
  const ServerSaveData& player = *Work().serverSaveData;
  const auto* team = player.teamDictionary.Find(player.GetSelectedTeamNo());
  return team != nullptr && (*team)->GetNumMainMember() + (*team)->GetNumBenchMember() == Define::TEAM_MEMBER_NUM;
}

void FriendBattle::Start(Menu& screen) {
  SOUND::BGM().STOP();
  Work().wipe->WipeOut(Wipe::PlayTime::Normal, Wipe::Type::GameStart);
  screen.EntryTimerEvent([] {
    RecordManager::RecordBattleWithFriend();
    if (Work().home) Work().home->End(Home::EXIT_CODE_GAME_VS_FRIEND);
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
  bar.Reset();
  bar.SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  bar.SetMessage(Data::GetText("FRIEND_VS_RULE_DIALOG_INFORMATION_TEXT", false));
  bar.Open();
}

void FriendBattleRuleDialog::OnClose(int32_t groupNo) {
  Dialog::OnClose(groupNo);
  Work().informationBar->Close();
}

FriendBattleSyncRuleDialog::FriendBattleSyncRuleDialog() : Dialog(CHOICE) {
  f_closeButtonList.insert(f_closeButtonList.end(), {NORMAL, LEVEL_SYNC});
  SplitText(Data::GetText("FRIEND_VS_RULE_DIALOG_LEVEL_FORCE", false), f_title, f_message);
}

void FriendBattleSyncRuleDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  Open();
}

}  // namespace Orvane
