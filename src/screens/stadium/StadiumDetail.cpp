#include "screens/stadium/StadiumDetail.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "match/play/TeamParam.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "screens/items/RewardDetail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::ToText;

namespace {

constexpr const char *LAYOUT_BATTLE = "MenuPrefabs/Subs/sub_multi_stadium_stage_detail_battle_", *LAYOUT_MATCH = "MenuPrefabs/Subs/sub_multi_stadium_stage_detail_match_";
constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_stage_detail_reward";
constexpr int32_t COLUMN_NUM = 5, REWARD_BUTTON_NUM = 4, VISIBLE_ROWS = 3, DRAW_PRIORITY_PANEL = 200;
/// As a share of the screen, from its middle.
constexpr float PANEL_HEIGHT = 0.09f;
constexpr std::string_view BUTTON_REWARD = "button_reward_", BUTTON_ITEM = "button_item_";

std::string Numbered(std::string_view stem, int32_t number) { return std::string(stem) + ToText(number); }
int32_t NumberAfter(std::string_view name, std::string_view stem) {
  return name.starts_with(stem) ? engine::ParseNumber<int32_t>(name.substr(stem.size())).value_or(-1) : -1;
}
std::string IconOf(int32_t itemID) { return Reward::GetIconTextureFullName(itemID, Define::TextureSize::X256); }

}  // namespace

StadiumDetail::StadiumDetail(const StadiumProgress::Info& info)
    : f_info(info), f_stage(*info.multiStageInfo) {}

// Life

void StadiumDetail::OnAwake() {
  SubScreen::OnAwake();
  SetName("StadiumDetail");
  using enum Footer::Button;
  SetFooterButtons({Play, Close, Team, Auto});
  LocalSaveData& settings = *Work().localSaveData;
  if (settings.config.gameAutoPlayEnabled && settings.systemSetting.playMode == GamePlayMode::AutoPlayOff)
    settings.systemSetting.playMode = GamePlayMode::AutoPlayOn;
  SelectStage();
  f_team.Prepare(*this, TeamChoice::Changed::Weak(this, [this] { ChangeTeam(); }));
}

void StadiumDetail::OnLoad() {
  resourceLoader()->LoadRsPrefab({StadiumProgress::IsSoccerBattle(f_stage) ? LAYOUT_BATTLE : LAYOUT_MATCH, ROW}, this);
}

void StadiumDetail::OnMenuSpriteSet() {
  f_panel = SetData(StadiumProgress::IsSoccerBattle(f_stage) ? LAYOUT_BATTLE : LAYOUT_MATCH, 0, 1);
  f_panel->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
  f_panel->SetButtonSound(+Define::SE::PageTurn, ButtonStatus::Decided, "button_turn");
  f_panel->SetDrawPriority(DRAW_PRIORITY_PANEL);
  f_panel->SetPosition({0, PANEL_HEIGHT * display()->GetRangeArea().y, 0});
  UpdateStageDetail();
  Open();
}

void StadiumDetail::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  Footer& footer = *Work().footer;
  footer.SetButtonLabel(Footer::Button::Play, ToText(f_stage.cost));
  footer.SetPlayButtonIcon(f_stage.costType);
  footer.HideButton(Footer::Button::Play, "message");
  footer.SetAutoMode(Work().localSaveData->systemSetting.playMode);
  f_team.Open();
}

void StadiumDetail::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo == 0) SetControl(true);
}

void StadiumDetail::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo == 0) f_team.Close();
}

void StadiumDetail::OnUpdate() {
  SubScreen::OnUpdate();
  if (f_panel != nullptr) UpdateBoost();
}

void StadiumDetail::OnDestroy() {
  SubScreen::OnDestroy();
  f_team.Close();
  if (Footer* footer = Work().footer) footer->HideButtonGuide(Footer::Button::Play);
}

// The panel

void StadiumDetail::SetPicture(const std::string& textureName, const PartAddress& part) {
  resourceLoader()->LoadRsTexture(textureName, this);
  f_panel->SetTexture(textureName, part);
}

void StadiumDetail::UpdateStageDetail() {
  const StageSettingInfo* setting = Data::GetStageSettingInfo(f_stage.ID, Define::DifficultyLevel::Lv1);
  f_panel->SetText(f_stage.name, "text_stage_detail");
  f_panel->SetText(StadiumProgress::IsSoccerBattle(f_stage) ? "サッカーバトル" : "試合", {"text_message", "reward_main"});
  f_panel->SetText(setting == nullptr ? "" : Data::ReplaceText(setting->GetVictoryConditionText(), "<br>", ""), "text_conditions_detail");
  if (setting != nullptr) SetPicture(Numbered("Textures/Fields/field_", setting->fieldID), "texture_field");
  SetEntryCondition();
  SetRewards();
  SetDrops();
  SetRules();
  SetSpecialReward();
  ChangeTeam();
}

void StadiumDetail::SetEntryCondition() {
  const std::string power = StadiumProgress::GetPowerText(f_stage);
  f_panel->SetText(power.empty() ? "制限なし" : power, {"text_message", "condition_entry"});
  f_panel->SetShown(f_stage.minTeamPowers > 0, {"number", "condition_entry"});
  f_panel->SetNumberValue(TeamParam::FindTeamClassNumber(f_stage.minTeamPowers), AlignmentType::Center, false, {"number", "condition_entry"});
}

/// A chain of victories brings the first reward several times.
void StadiumDetail::SetRewards() {
  f_victoryIDList.clear();
  const int32_t times = StadiumProgress::GetMagnification(*f_info.stageEntity);
  for (int32_t i = 0; i < REWARD_BUTTON_NUM; ++i) f_panel->Hide(Numbered(BUTTON_REWARD, i));
  if (times > 1) {
    for (int32_t i = 0; i < std::min(times, REWARD_BUTTON_NUM); ++i) SetReward(i, f_stage.victoryRewardInfos[0].ID, f_stage.victoryRewardInfos[0].num);
  } else {
    for (const StageInfo::VictoryItem& item : f_stage.victoryRewardInfos) {
      const bool shown = std::ranges::find(f_victoryIDList, item.ID) != f_victoryIDList.end();
      if (item.ID > 0 && !shown && std::ssize(f_victoryIDList) < REWARD_BUTTON_NUM) SetReward(static_cast<int32_t>(f_victoryIDList.size()), item.ID, item.num);
    }
  }
  const bool boosted = times > 1 && f_stage.costType != Define::CostType::Stamina;
  f_panel->SetShown(boosted, "guide");
  if (boosted) f_panel->SetText(FormatText("獲得pt\n{0}倍!!", times), {"text_message", "guide"});
}

void StadiumDetail::SetReward(int32_t button, int32_t itemID, int32_t num) {
  if (itemID < 1) return;
  const std::string part = Numbered(BUTTON_REWARD, button);
  f_victoryIDList.push_back(itemID);
  SetPicture(IconOf(itemID), {"texture_item", part});
  f_panel->SetShown(num > 1, {"text_value", part});
  f_panel->SetText(FormatText("×{0}", num), {"text_value", part});
  f_panel->Show(part);
}

void StadiumDetail::SetDrops() {
  f_dropIDList.clear();
  for (const StageInfo::DropItem& item : f_stage.dropItems) {
    if (item.ID < 1 || !item.CanUse(Work().GetUnixTime())) continue;
    const auto known = std::ranges::find(f_dropIDList, item.ID, &DropItem::ID);
    if (known == f_dropIDList.end()) {
      f_dropIDList.push_back({item.ID, item.num, item.magnitude});
    } else {
      known->num += item.num;
      known->mag = std::max(known->mag, item.magnitude);
    }
  }
  SetList(*f_panel, ROW, VISIBLE_ROWS, (static_cast<int32_t>(f_dropIDList.size()) + COLUMN_NUM - 1) / COLUMN_NUM);
}

void StadiumDetail::OnScrolling(MenuSprite* row, int32_t index) {
  for (int32_t column = 0; column < COLUMN_NUM; ++column) {
    const std::string button = Numbered(BUTTON_ITEM, column);
    const auto entry = static_cast<size_t>(index * COLUMN_NUM + column);
    row->SetShown(entry < f_dropIDList.size(), button);
    if (entry >= f_dropIDList.size()) continue;
    const DropItem& item = f_dropIDList[entry];
    resourceLoader()->LoadRsTexture(IconOf(item.ID), this);
    row->SetTexture(IconOf(item.ID), {"texture_item", button});
    row->SetShown(item.mag > 1, {"text_value", button});
    row->SetText(FormatText("x{0}", item.mag), {"text_value", button});
  }
}

void StadiumDetail::SetRules() {
  const auto list = [this](const auto& rules, std::string_view text, std::string_view parent) {
    std::string lines;
    for (auto* rule : rules)
      if (rule != nullptr) lines += rule->GetReplacedText() + "\n";
    f_panel->SetText(lines.empty() ? "特になし" : lines, {text, parent});
  };
  std::array<const ProhibitionInfo*, StageInfo::PROHIBITION_NUM> prohibitions;
  std::ranges::transform(f_stage.prohibitionIDs, prohibitions.begin(), Data::GetProhibitionInfo);
  list(f_stage.participationInfos, "text_message_2", "detail_2");
  list(prohibitions, "text_message_3", "detail_3");
}

void StadiumDetail::SetSpecialReward() {
  const SpecialRewardInfo* reward = Data::GetCanUsedSpecialRewardInfo(f_stage.ID);
  const bool offered = reward != nullptr && reward->conditionInfo != nullptr;
  f_panel->SetShown(offered, "texture_special_reward");
  if (offered) SetPicture(IconOf(reward->item.ID), "texture_special_reward");
  f_panel->SetText(!offered ? "開催なし" : FormatText("{0}×{1}", Reward::GetName(reward->item.ID), reward->item.num), "text_special_reward");
  const bool received = f_info.stageEntity->specialRewardReceiveDate > 0;
  f_panel->SetText(!offered ? "なし" : received ? "獲得済み" : FormatText("{0} ({1})", reward->conditionInfo->GetReplacedText(), f_info.stageEntity->specialRewardCount.value()), "text_additional_condition");
}

void StadiumDetail::UpdateBoost() {
  StageEntity& stage = *f_info.stageEntity;
  Footer* footer = Work().footer;
  if (footer == nullptr || stage.boostDate < 1 || !IsOpened()) return;
  const int32_t left = StadiumProgress::GetBoostTimeLeft(stage);
  if (left > 0) return footer->ShowButtonGuide(Footer::Button::Play, FormatText("熱血ポイント {0}倍 {1}:{2:D2}", StadiumProgress::GetMagnification(stage), left / 60, left % 60));
  StadiumProgress::UpdateBoost(stage);
  footer->HideButtonGuide(Footer::Button::Play);
  SetRewards();
}

void StadiumDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  if (buttonName == "button_turn") {
    f_surface = !f_surface;
    return PlayAnimation(f_surface ? "turn_to_front" : "turn_to_back", 0);
  }
  const int32_t number = NumberAfter(buttonName, BUTTON_REWARD);
  if (number >= 0 && number < std::ssize(f_victoryIDList)) OpenReward(f_victoryIDList[static_cast<size_t>(number)]);
}

void StadiumDetail::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  const auto entry = static_cast<size_t>(itemIndex * COLUMN_NUM + NumberAfter(buttonName, BUTTON_ITEM));
  if (entry < f_dropIDList.size()) OpenReward(f_dropIDList[entry].ID);
}

void StadiumDetail::OpenReward(int32_t itemID) {
  if (GetNumChildMenus() > 0) return;
  SetControl(false);
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_MENU_REWARD);
}

// The team

/// Whom the player meets depends on the team.
void StadiumDetail::ChangeTeam() {
  const auto range = StadiumProgress::GetMatchingRange(f_stage, StadiumProgress::CalcTeamPower(f_stage, TeamParam(f_team.teamNo())));
  f_panel->SetText(range.max < range.min ? "" : FormatText(Data::GetText("STADIUM_MATCHING_TEXT", true), range.min, range.max), {"text_message_1", "detail_1"});
}

}  // namespace Orvane
