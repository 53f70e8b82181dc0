#include "screens/league/RankingStageDetail.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/GameStart.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Effect.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "match/play/CharacterStatus.h"
#include "match/play/GameInfo.h"
#include "match/play/TeamParam.h"
#include "player/LocalSaveData.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "screens/home/Home.h"
#include "screens/items/RewardDetail.h"
#include "screens/league/LeagueProgress.h"
#include "screens/stage/StageDetail.h"
#include "screens/team/CharacterDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using LeagueProgress::PlayError;

namespace {

constexpr const char* ROW = "MenuPrefabs/Systems/child_scroll_stage_detail_reward";
constexpr int32_t COLUMN_NUM = 5, VISIBLE_ROWS = 3, DRAW_PRIORITY_PANEL = 200;
/// As a share of the screen, from its middle.
constexpr float PANEL_HEIGHT = 0.09f;
constexpr std::string_view BUTTON_ITEM = "button_item_", BUTTON_ONE = "button_item_a", BUTTON_FULL = "button_item_b";

std::string IconOf(int32_t itemID) { return Reward::GetIconTextureFullName(itemID, Define::TextureSize::X256); }

constexpr Dialog::ButtonInfo TICKET_BUTTONS[] = {{RankingTicketDialog::ONE, BUTTON_ONE}, {RankingTicketDialog::FULL, BUTTON_FULL}, {Dialog::Button::No, "button_no"}};
const DialogLook TICKET_LOOK{.name = "RankingTicketDialog", .objectName = "RankingTicketDialog", .layout = "MenuPrefabs/Dialogs/dialog_ranking_battle_ticket",
                             .openSound = Define::SE::Dialog, .buttonSounds = {{{Dialog::Button::No, Define::SE::Cancel}}}, .buttons = TICKET_BUTTONS};

}  // namespace

// Tickets against the rivals

RankingTicketDialog::RankingTicketDialog(int32_t teamNo, int32_t staminaID, int32_t numTickets)
    : Dialog(TICKET_LOOK), f_teamNo(teamNo), f_staminaID(staminaID), f_numTickets(numTickets) {
  f_closeButtonList.insert(f_closeButtonList.end(), {ONE, FULL});
  f_title = Data::GetText("RANKING_BATTLE_TICKET_TITLE", true);
  f_message = Data::GetText("RANKING_BATTLE_TICKET_MESSAGE", true);
}

void RankingTicketDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsTexture(IconOf(f_staminaID), this);
}

void RankingTicketDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  TeamParam team(f_teamNo);
  for (const std::string_view button : {BUTTON_ONE, BUTTON_FULL}) {
    if (button == BUTTON_FULL) team.EnableRankingTicketCorrection();
    sprite.SetTexture(IconOf(f_staminaID), {"texture_item", button});
    sprite.SetText(FormatText("{0:#,0}", team.CalcTeamPower(TeamParam::MemberCategory::All, true)), {"text_value", button});
  }
  team.DisableRankingTicketCorrection();
  InvalidateButton(FULL, f_numTickets < LeagueProgress::FULLPOWER_TICKET_NUM);
  Open();
}

// Life

RankingStageDetail::RankingStageDetail(std::shared_ptr<Ranking> ranking, const StageInfo& stage, const engine::Vector3& ticketPosition)
    : MatchScreen(EXIT_CODE_GAME), f_ranking(std::move(ranking)), f_stageInfo(stage), f_ticketPosition(ticketPosition) {}

bool RankingStageDetail::IsBoss() const { return f_stageInfo.category == StageCategory::RankingBoss; }
const char* RankingStageDetail::Layout() const {
  return IsBoss() ? "MenuPrefabs/Subs/sub_multi_ranking_stage_detail_boss_ver2" : "MenuPrefabs/Subs/sub_multi_ranking_stage_detail_ver2";
}

void RankingStageDetail::OnAwake() {
  MatchScreen::OnAwake();
  SetName("RankingStageDetail");
  using enum Footer::Button;
  SetFooterButtons({Play, Close, Team, Auto});
  LocalSaveData& settings = *Work().localSaveData;
  if (settings.config.gameAutoPlayEnabled && settings.systemSetting.playMode == GamePlayMode::AutoPlayOff)
    settings.systemSetting.playMode = GamePlayMode::AutoPlayOn;
  Work().gameInfo = std::make_shared<GameInfo>(f_stageInfo.ID, Define::DifficultyLevel::Lv1);
  Work().gameInfo->rankingID = f_ranking->ID;
  f_team.Prepare(*this);
}

void RankingStageDetail::OnLoad() { resourceLoader()->LoadRsPrefab({Layout(), ROW}, this); }

void RankingStageDetail::OnMenuSpriteSet() {
  f_panel = SetData(Layout(), 0, 1);
  f_panel->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided);
  f_panel->SetDrawPriority(DRAW_PRIORITY_PANEL);
  f_panel->SetPosition({0, PANEL_HEIGHT * display()->GetRangeArea().y, 0});
  IsBoss() ? SetBoss() : SetStage();
  const GameInfo& match = *Work().gameInfo;
  const bool whole = match.formMatchInfo.type == Define::FormMatchType::Match;
  f_panel->SetText(Data::ReplaceText(whole ? Data::GetText("MAP_BATTLE_CONDITION_MATCH", true) : match.GetVictoryConditionText(), "<br>", ""), "text_conditions_detail");
  SetDrops();
  Open();
}

void RankingStageDetail::OnOpen(int32_t groupNo) {
  MatchScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  Footer& footer = *Work().footer;
  footer.SetButtonLabel(Footer::Button::Play, "1");
  footer.SetPlayButtonIcon(f_stageInfo.costType);
  footer.HideButton(Footer::Button::Play, "message");
  footer.SetAutoMode(Work().localSaveData->systemSetting.playMode);
  f_team.Open();
}

void RankingStageDetail::OnOpened(int32_t groupNo) {
  MatchScreen::OnOpened(groupNo);
  if (groupNo == 0) SetControl(true);
}

void RankingStageDetail::OnClose(int32_t groupNo) {
  MatchScreen::OnClose(groupNo);
  if (groupNo == 0) f_team.Close();
}

void RankingStageDetail::OnDestroy() {
  MatchScreen::OnDestroy();
  f_team.Close();
}

// The panel

void RankingStageDetail::SetPicture(const std::string& textureName, const PartAddress& part) {
  resourceLoader()->LoadRsTexture(textureName, this);
  f_panel->SetTexture(textureName, part);
}

void RankingStageDetail::SetStage() {
  const Color colors[] = {{0, 170, 255}, {255, 158, 6}, {229, 33, 47}};
  f_panel->SetColor(colors[std::clamp(+f_stageInfo.rankingDifficultyLevel, 0, 2)], "base_color");
  SetPicture("Textures/Fields/field_" + ToText(Work().gameInfo->fieldID), "texture_field");
  f_panel->SetText(f_stageInfo.name, "text_stage_detail");
  f_panel->SetText(FormatText("{0:f1}倍", static_cast<float>(f_stageInfo.pointMagnification) / 100), "text_point");
  const char* power = f_stageInfo.maxTeamPowers > 0 ? "RANKING_BATTLE_TEAM_POWER_DETAIL_1" : f_stageInfo.minTeamPowers > 0 ? "RANKING_BATTLE_TEAM_POWER_DETAIL_2" : "RANKING_BATTLE_TEAM_POWER_ANY";
  f_panel->SetText(FormatText(Data::GetText(power, true), std::max(f_stageInfo.minTeamPowers, 0), f_stageInfo.maxTeamPowers), "text_team_power_max");
}

void RankingStageDetail::SetBoss() {
  const TeamInfo& rivals = *f_stageInfo.enemyTeamInfo;
  const TeamParam team(TeamParam::Owner::Enemy, &f_stageInfo);
  RankingEntity& ranking = *f_ranking->rankingEntity;
  f_panel->SetText(rivals.name, "text_stage_detail");
  f_panel->SetText(FormatText("{0:#,0}", team.CalcTeamPower(TeamParam::MemberCategory::Main, true)), "text_team_level");
  const int64_t left = std::max<int64_t>(LeagueProgress::GetBossTimeLeft(ranking), 0);
  f_panel->SetText(FormatText("{0:D2}:{1:D2}", left / 60, left % 60), "text_limit");
  if (rivals.captainInfo != nullptr && rivals.captainInfo->figureInfo != nullptr)
    SetPicture(rivals.captainInfo->figureInfo->GetThumbnailTextureName(Define::TextureSize::X512), "texture_boss");
  for (size_t slot = 0; slot < team.characterEntities.size(); ++slot) {
    const std::string_view button = StageDetailDialog::PartsNameMembers[slot];
    const auto& member = team.characterEntities[slot];
    const CharacterInfo* info = member == nullptr ? nullptr : member->info();
    f_panel->SetShown(info != nullptr && info->figureInfo != nullptr, button);
    if (info == nullptr || info->figureInfo == nullptr) continue;
    SetPicture(info->figureInfo->GetSealTextureName(Define::TextureSize::X256), {"texture", button});
    f_panel->SetImage(StageDetailDialog::ImageNameRaritys[static_cast<size_t>(std::clamp<int32_t>(+member->rarity(), 0, std::size(StageDetailDialog::ImageNameRaritys) - 1))],
                      {"rarity", button});
    f_panel->SetImage(Data::AttributeImageNames[static_cast<size_t>(+info->attribute)], {"attribute", button});
    f_panel->SetImage(Data::FieldPositionImageNames[static_cast<size_t>(+info->fieldPosition)], {"position", button});
    f_panel->SetShown(info->captain, {"captain_mark", button});
    const int32_t gp = ranking.bossCharacterGPs[static_cast<int32_t>(slot)], full = std::max(member->status().totalParam().GP(), gp);
    f_panel->SetText(ToText(gp), {"text_level", button});
    f_panel->SetSliderValue(full < 1 ? 0 : static_cast<float>(gp) / static_cast<float>(full), {"slider_gp", button});
  }
}

/// One of the rivals, among the others.
void RankingStageDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  const auto& buttons = StageDetailDialog::PartsNameMembers;
  const auto slot = static_cast<size_t>(std::ranges::find(buttons, buttonName) - buttons.begin());
  if (!IsBoss() || slot >= buttons.size() || GetNumChildMenus() > 0) return;
  const TeamParam team(TeamParam::Owner::Enemy, &f_stageInfo);
  CharacterDetail::CharacterEntities members;
  std::ranges::copy_if(team.characterEntities, std::back_inserter(members), [](const auto& member) { return member != nullptr; });
  const auto chosen = std::ranges::find(members, team.characterEntities[slot]);
  if (chosen == members.end()) return;
  const auto index = static_cast<size_t>(chosen - members.begin());
  SetControl(false);
  CreateChildMenu(AddTask(MakeTask<CharacterDetail>(std::move(members), index)), CHILD_MENU_CHARACTER_DETAIL);
}

void RankingStageDetail::SetDrops() {
  for (const StageInfo::DropItem& item : f_stageInfo.dropItems)
    if (item.ID > 0 && std::ranges::find(f_dropItems, item.ID) == f_dropItems.end()) f_dropItems.push_back(item.ID);
  SetList(*f_panel, ROW, VISIBLE_ROWS, (static_cast<int32_t>(f_dropItems.size()) + COLUMN_NUM - 1) / COLUMN_NUM);
}

void RankingStageDetail::OnScrolling(MenuSprite* row, int32_t index) {
  for (int32_t column = 0; column < COLUMN_NUM; ++column) {
    const std::string button = std::string(BUTTON_ITEM) + ToText(column);
    const auto entry = static_cast<size_t>(index * COLUMN_NUM + column);
    row->SetShown(entry < f_dropItems.size(), button);
    if (entry >= f_dropItems.size()) continue;
    resourceLoader()->LoadRsTexture(IconOf(f_dropItems[entry]), this);
    row->SetTexture(IconOf(f_dropItems[entry]), {"texture_item", button});
    row->SetText({}, {"text_value", button});
  }
}

void RankingStageDetail::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t, int32_t) {
  const int32_t column = buttonName.starts_with(BUTTON_ITEM) ? engine::ParseNumber<int32_t>(buttonName.substr(BUTTON_ITEM.size())).value_or(-1) : -1;
  const auto entry = static_cast<size_t>(itemIndex * COLUMN_NUM + column);
  if (column < 0 || entry >= f_dropItems.size() || GetNumChildMenus() > 0) return;
  SetControl(false);
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_dropItems[entry])), CHILD_MENU_REWARD);
}

// The way to the match

void RankingStageDetail::SetControl(bool enabled) {
  enabled ? EnableAllButton() : DisableAllButton();
  f_team.SetControl(enabled);
}

void RankingStageDetail::OnButtonDecidedOfFooter(Footer::Button button, int32_t) {
  if (button == Footer::Button::Auto) return;
  f_team.TurnToFront();
  SetControl(false);
}

void RankingStageDetail::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (GetNumChildMenus() > 0) return;
  switch (button) {
    case Footer::Button::Play: return Play();
    case Footer::Button::Close: return SubScreen::Leave(EXIT_CODE_CLOSE);
    case Footer::Button::Auto: return WorkArea::ChangePlayMode(true);
    case Footer::Button::Team:
      // The player comes back to this match.
      Work().interruptedStageID = f_stageInfo.ID;
      return Work().home->OpenScene(Home::Scene::Team, -1, true, true);
    default: return;
  }
}

void RankingStageDetail::Play() {
  RankingEntity& ranking = *f_ranking->rankingEntity;
  const int32_t teamNo = f_team.teamNo();
  const PlayError error = LeagueProgress::CheckError(ranking, f_stageInfo, *Work().serverSaveData->teamDictionary[teamNo],
                                                     LeagueProgress::CalcTeamPower(f_ranking->ID, f_stageInfo, teamNo));
  if (error != PlayError::None) {
    const std::string text = error == PlayError::ShortageTicket
                                 ? FormatText(Data::GetText("RANKING_BATTLE_DIALOG_SHORTAGE_TICKET", true), LeagueProgress::GetTicketTimeText(ranking))
                                 : LeagueProgress::GetErrorText(error);
    CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_MENU_OK_DIALOG)->SetOpenSound(Define::SE::Alarm);
    return;
  }
  if (!IsBoss()) return ConnectRankingGameStart(1);
  f_ticketDialog = CreateChildMenu(AddTask(MakeTask<RankingTicketDialog>(teamNo, f_ranking->info->staminaID, ranking.GetStamina(true))), CHILD_MENU_TICKETS);
}

void RankingStageDetail::OnChildMenuExited(int32_t childMenuNo) {
  MatchScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_TICKETS) {
    const Dialog::Button button = f_ticketDialog->GetSelectedButton();
    if (button == RankingTicketDialog::ONE) return ConnectRankingGameStart(1);
    if (button == RankingTicketDialog::FULL) return ConnectRankingGameStart(LeagueProgress::FULLPOWER_TICKET_NUM);
  }
  SetControl(true);
}

/// What counts for the points of the match is what holds now.
void RankingStageDetail::ConnectRankingGameStart(int32_t numTickets) {
  WorkArea& work = Work();
  WorkArea::SelectTeam(f_team.teamNo());
  work.rankingGameStartTime = work.GetUnixTime();
  work.rankingGameBoostItemRate = TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostRankingPointRate, f_ranking->ID);
  work.gameInfo->cost = numTickets;
  using Correction = Define::RankingPowerCorrectionType;
  work.gameInfo->rankingPowerCorrectionType = numTickets > 1 ? Correction::Full : Correction::Default;
  using Network::Connector::GameStartRanking;
  ConnectGameStart(Network::MakeRequest<GameStartRanking>(work.gameInfo, GameStartRanking::TeamOf(*work.gameInfo)));
}

bool RankingStageDetail::ShowCost(PointConsumptionEffect::CallbackMethodExit ended) {
  Work().selectedEventID = f_ranking->ID;
  if (Work().effect == nullptr) return false;
  const auto tickets = MakeTask<PointConsumptionEffect>(PointConsumptionEffect::PointType::Ticket, f_ticketPosition, Work().footer->GetPositionOfPlayButtonIcon(),
                                                        Define::RENDER_LAYER_FRONT_SUBSCREEN, std::move(ended));
  tickets->SetStartSound(Define::SE::PointConsume);
  return Work().effect->Entry(tickets) != nullptr;
}

}  // namespace Orvane
