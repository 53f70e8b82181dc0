/*
 * Fills the detail of one stadium and keeps it in step with the running boost and the chosen team.
 * SetPanel writes what depends on the stage and finishes with OnTeamChanged for what depends on
 * the team. After that each update looks at the boost, shows its time at the play button of the
 * footer, and has the rewards written again once it ends. The list of victory items links display
 * and touch: its order is that of the reward buttons, so a touched button finds its item by
 * number.
 */
#include "screens/stadium/StadiumDetail.h"

#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Missions.h"
#include "masterdata/Stages.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "screens/stage/SkipTicket.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::Numbered;

namespace {

constexpr const char *LAYOUT_BATTLE = "MenuPrefabs/Subs/sub_multi_stadium_stage_detail_battle_",
                     *LAYOUT_MATCH = "MenuPrefabs/Subs/sub_multi_stadium_stage_detail_match_";
constexpr int32_t REWARD_BUTTON_NUM = 4;
constexpr std::string_view BUTTON_REWARD = "button_reward_";

}  // namespace

// The kind of stadium picks the layout. The exit code given to the base is the one on which
// StadiumBattle leaves for the match.
StadiumDetail::StadiumDetail(const StadiumProgress::Info& info, int32_t numMatches, Won won)
    : MatchDetail(*info.multiStageInfo, StadiumProgress::IsSoccerBattle(*info.multiStageInfo) ? LAYOUT_BATTLE : LAYOUT_MATCH,
                  EXIT_CODE_GAME),
      f_info(info), f_numMatches(numMatches), f_won(std::move(won)) {}

void StadiumDetail::OnAwake() {
  MatchDetail::OnAwake();
  SetName("StadiumDetail");
  using enum Footer::Button;
  SetFooterButtons({Play, Close, Team, Auto, RepeatPlay});
}

void StadiumDetail::OnUpdate() {
  MatchDetail::OnUpdate();
  // Updates run before the panel is there, and the end of a boost writes into it.
  if (f_panel != nullptr) UpdateBoost();
}

void StadiumDetail::OnDestroy() {
  MatchDetail::OnDestroy();
  // The footer belongs to the work area, so the message of the boost would stay on its button
  // after this detail is gone.
  if (Footer* footer = Work().footer) footer->HideButton(Footer::Button::Play, "message");
}

// The panel

void StadiumDetail::SetPanel() {
  PrepareTurn();
  const StageSettingInfo* setting = Data::GetStageSettingInfo(f_stage.ID, Define::DifficultyLevel::Lv1);
  f_panel->SetText(f_stage.name, "text_stage_detail");
  f_panel->SetText(
      Data::GetText(StadiumProgress::IsSoccerBattle(f_stage) ? "STADIUM_REWARD_SOCCER_BATTLE" : "STADIUM_REWARD_MATCH", true),
      {"text_message", "reward_main"});
  // Without a setting the text is emptied and the picture of the field is left alone. Line breaks
  // are taken out, so the condition reads as one line.
  f_panel->SetText(setting == nullptr ? "" : Data::ReplaceText(setting->GetVictoryConditionText(), "<br>", ""),
                   "text_conditions_detail");
  if (setting != nullptr) SetPicture(*f_panel, Numbered("Textures/Fields/field_", setting->fieldID), "texture_field");
  SetEntryCondition();
  SetRewards();
  SetDropItems();
  SetRules();
  SetSpecialReward();
  SkipTicket::UpdateButton(*f_panel, true);
  // Nobody has changed the team yet: this call gives the parts that depend on it their first
  // values.
  OnTeamChanged();
}

void StadiumDetail::SetEntryCondition() {
  const std::string power = StadiumProgress::GetPowerText(f_stage);
  f_panel->SetText(power.empty() ? Data::GetText("STADIUM_NEED_NONE", true) : power, {"text_message", "condition_entry"});
  // Without a minimum power the class number is hidden, though its value is still set below.
  f_panel->SetShown(f_stage.minTeamPowers > 0, {"number", "condition_entry"});
  f_panel->SetNumberValue(TeamParam::FindTeamClassNumber(f_stage.minTeamPowers), AlignmentType::Center, false,
                          {"number", "condition_entry"});
}

/// A chain of victories brings the first reward several times.
void StadiumDetail::SetRewards() {
  // Runs again when a boost ends. Old entries would shift the numbers of the buttons and lead a
  // touch to the wrong item.
  f_victoryIDList.clear();
  const int32_t times = StadiumProgress::GetMagnification(*f_info.stageEntity);
  // Hidden first, since SetReward only ever shows a button and fewer may be needed than before.
  for (int32_t i = 0; i < REWARD_BUTTON_NUM; ++i) f_panel->Hide(Numbered(BUTTON_REWARD, i));
  if (times > 1) {
    // The first reward is repeated, one button for each time: 3 fills three buttons, 6 only the
    // four there are, while the guide below still names 6. The stage needs at least one reward
    // here.
    for (int32_t i = 0; i < std::min(times, REWARD_BUTTON_NUM); ++i)
      SetReward(i, f_stage.victoryRewardInfos[0].ID, f_stage.victoryRewardInfos[0].num);
  } else {
    for (const StageInfo::VictoryItem& item : f_stage.victoryRewardInfos) {
      // Each item gets one button, with the number of its first entry. IDs 5, 5 and 8 fill button
      // 0 with 5 and button 1 with 8: the length of the list is the next free button, so skipped
      // entries leave no gap.
      const bool shown = std::ranges::find(f_victoryIDList, item.ID) != f_victoryIDList.end();
      if (item.ID > 0 && !shown && std::ssize(f_victoryIDList) < REWARD_BUTTON_NUM)
        SetReward(static_cast<int32_t>(f_victoryIDList.size()), item.ID, item.num);
    }
  }
  // A stadium that costs stamina gets no guide, even if its reward is multiplied.
  const bool boosted = times > 1 && f_stage.costType != Define::CostType::Stamina;
  f_panel->SetShown(boosted, "guide");
  if (boosted) f_panel->SetText(FormatText(Data::GetText("STADIUM_REWARD_BOOST", true), times), {"text_message", "guide"});
}

void StadiumDetail::SetReward(int32_t button, int32_t itemID, int32_t num) {
  if (itemID < 1) return;
  const std::string part = Numbered(BUTTON_REWARD, button);
  // Added on each call, even for an ID already listed, because the position in the list has to
  // equal the number of the button.
  f_victoryIDList.push_back(itemID);
  SetPicture(*f_panel, IconOf(itemID), {"texture_item", part});
  // A single item is shown without its number.
  f_panel->SetShown(num > 1, {"text_value", part});
  f_panel->SetText(FormatText("×{0:N0}", num), {"text_value", part});
  f_panel->Show(part);
}

void StadiumDetail::SetDropItems() {
  std::vector<DropItem> drops;
  for (const StageInfo::DropItem& item : f_stage.dropItems) {
    // Drops outside their time are left out, so the list holds what can be had at the moment the
    // panel is set.
    if (item.ID < 1 || !item.CanUse(Work().GetUnixTime())) continue;
    const auto known = std::ranges::find(drops, item.ID, &DropItem::ID);
    if (known == drops.end()) drops.push_back({item.ID, item.magnitude});
    else known->magnitude = std::max(known->magnitude, item.magnitude);
  }
  SetDrops(std::move(drops));
}

void StadiumDetail::SetRules() {
  // Serves both kinds of rules, as they share GetReplacedText. Null entries are passed over, and
  // if no line is left the text for "none" takes their place.
  const auto list = [this](const auto& rules, std::string_view none, std::string_view text, std::string_view parent) {
    std::string lines;
    for (auto* rule : rules)
      if (rule != nullptr) lines += rule->GetReplacedText() + "\n";
    f_panel->SetText(lines.empty() ? Data::GetText(none, true) : lines, {text, parent});
  };
  std::array<const ProhibitionInfo*, StageInfo::PROHIBITION_NUM> prohibitions;
  // Writes one entry per ID without checking for room, so the array must be at least as long as
  // the list of IDs. An ID without data gives null, which the list skips.
  std::ranges::transform(f_stage.prohibitionIDs, prohibitions.begin(), Data::GetProhibitionInfo);
  list(f_stage.participationInfos, "STADIUM_EVERYBODY", "text_message_2", "detail_2");
  list(prohibitions, "GAME_NO_RULES", "text_message_3", "detail_3");
}

void StadiumDetail::SetSpecialReward() {
  const SpecialRewardInfo* reward = Data::GetCanUsedSpecialRewardInfo(f_stage.ID);
  // A reward without a condition counts as none. The lines below touch the reward only if this
  // holds, since it may be null.
  const bool offered = reward != nullptr && reward->conditionInfo != nullptr;
  f_panel->SetShown(offered, "texture_special_reward");
  if (offered) SetPicture(*f_panel, IconOf(reward->item.ID), "texture_special_reward");
  f_panel->SetText(!offered ? Data::GetText("STADIUM_SPECIAL_REWARD_NONE", true)
                            : FormatText("{0} ×{1:N0}", Reward::GetName(reward->item.ID), reward->item.num),
                   "text_special_reward");
  // Once received, the note about it replaces the condition and its count.
  const bool received = f_info.stageEntity->specialRewardReceiveDate > 0;
  f_panel->SetText(!offered   ? Data::GetText("GAME_NONE", true)
                   : received ? Data::GetText("STADIUM_SPECIAL_REWARD_RECEIVED", true)
                              : FormatText("{0} ({1})", reward->conditionInfo->GetReplacedText(),
                                           f_info.stageEntity->specialRewardCount.value()),
                   "text_additional_condition");
}

void StadiumDetail::UpdateBoost() {
  StageEntity& stage = *f_info.stageEntity;
  Footer* footer = Work().footer;
  // Returning before the exchange below keeps the remembered state, so an end of the boost is not
  // missed while the detail is not open.
  if (footer == nullptr || !IsOpened()) return;
  const int32_t left = StadiumProgress::GetBoostTimeLeft(stage);
  // The exchange stores the present state and returns the one before. This is true only in the
  // update in which the time falls from at least 1 to below 1, so the rewards are not rebuilt each
  // time.
  const bool ended = std::exchange(f_boosted, left > 0) && left < 1;
  if (left > 0) {
    // Minutes and the remaining seconds go in separately: 125 gives 2 and 5.
    const std::string text = FormatText(Data::GetText("STADIUM_BOOST_GUIDE", true), StadiumProgress::GetMagnification(stage),
                                        left / 60, left % 60);
    footer->SetButtonText(Footer::Button::Play, text, "text_message");
    return footer->ShowButton(Footer::Button::Play, "message");
  }
  if (!ended) return;
  // The stage has to be brought up to date first, because SetRewards reads the magnification from
  // it.
  StadiumProgress::UpdateBoost(stage);
  footer->HideButton(Footer::Button::Play, "message");
  SetRewards();
}

void StadiumDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == SkipTicket::BUTTON) return ConfirmSkip();
  // The number follows the prefix: "button_reward_2" gives 2. Other names, or an ending that is no
  // number, give -1 and go on to the base.
  const int32_t number = buttonName.starts_with(BUTTON_REWARD)
                             ? engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_REWARD.size())).value_or(-1)
                             : -1;
  if (number < 0) return MatchDetail::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  // A number without an entry in the list is dropped here and does not reach the base.
  if (number < std::ssize(f_victoryIDList)) OpenReward(f_victoryIDList[static_cast<size_t>(number)]);
}

/// Whom the player meets depends on the team.
void StadiumDetail::OnTeamChanged() {
  const auto range =
      StadiumProgress::GetMatchingRange(f_stage, StadiumProgress::CalcTeamPower(f_stage, TeamParam(f_team.teamNo())));
  // A maximum below the minimum means that there is no range to show: the text is emptied and both
  // parts are hidden.
  f_panel->SetText(range.max < range.min ? "" : FormatText(Data::GetText("STADIUM_MATCHING_TEXT", true), range.min, range.max),
                   {"text_message_1", "detail_1"});
  f_panel->SetShown(range.max >= range.min, "detail_1");
  f_panel->SetShown(range.max >= range.min, "team_info");
  // The class shown is that of the lower end of the range, not that of the team itself.
  f_panel->SetNumberValue(TeamParam::FindTeamClassNumber(range.min), AlignmentType::Center, false, {"number", "team_info"});
}

}  // namespace Orvane
