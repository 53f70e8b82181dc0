/*
 * Shows a match of a ranking before it is played and starts it in exchange for tickets. `Play`
 * first asks `CheckError`; an ordinary match then starts with one ticket, while one against the
 * boss opens `RankingTicketDialog` to choose between one ticket and full power. The answers to the
 * dialogs come back in `OnChildMenuExited`, which checks once more and then starts the match,
 * refuses it, or leads to the shop. The ticket dialog keeps no count of its own but asks for the
 * owner of the tickets whenever it draws them.
 */
#include "screens/league/RankingStageDetail.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/ServerConnector.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Rankings.h"
#include "masterdata/Stages.h"
#include "masterdata/Teams.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"
#include "screens/home/Home.h"
#include "screens/league/BoostGuides.h"
#include "screens/league/EventBoard.h"
#include "screens/shop/Shop.h"
#include "screens/stage/Opponents.h"
#include "screens/stage/StageDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

#include <algorithm>

namespace Orvane {

using engine::FormatText;
using engine::ToText;
using LeagueProgress::PlayError;

namespace {

constexpr const char *LAYOUT = "MenuPrefabs/Subs/sub_multi_ranking_stage_detail_ver2",
                     *LAYOUT_BOSS = "MenuPrefabs/Subs/sub_multi_ranking_stage_detail_boss_ver2";
// The size comes from `TICKET_DISPLAY_NUM`, so raising that needs more names here, or the added
// places stay empty.
constexpr std::string_view TICKETS[RankingInfo::TICKET_DISPLAY_NUM] = {"texture_ticket_0", "texture_ticket_1", "texture_ticket_2",
                                                                       "texture_ticket_3", "texture_ticket_4"};
constexpr std::string_view BUTTON_ONE = "button_item_a", BUTTON_FULL = "button_item_b";

constexpr Dialog::ButtonInfo TICKET_BUTTONS[] = {
    {RankingTicketDialog::ONE, BUTTON_ONE}, {RankingTicketDialog::FULL, BUTTON_FULL}, {Dialog::Button::No, "button_no"}};
const DialogLook TICKET_LOOK{.name = "RankingTicketDialog", .objectName = "RankingTicketDialog", .layout = "MenuPrefabs/Dialogs/dialog_ranking_battle_ticket",
                             .openSound = Define::SE::Dialog, .buttonSounds = {{{Dialog::Button::No, Define::SE::Cancel}}}, .buttons = TICKET_BUTTONS};

}  // namespace

// Tickets against the rivals

RankingTicketDialog::RankingTicketDialog(int32_t rankingID, int32_t teamNo, std::function<RankingEntity*()> tickets,
                                         int32_t staminaID, int32_t rivalPower, bool liftsClass)
    : Dialog(TICKET_LOOK), f_rankingID(rankingID), f_teamNo(teamNo), f_staminaID(staminaID), f_rivalPower(rivalPower),
      f_liftsClass(liftsClass), f_tickets(std::move(tickets)) {
  // Both choices close the dialog, and `OnChildMenuExited` of the screen then reads which one it
  // was.
  f_closeButtonList.insert(f_closeButtonList.end(), {ONE, FULL});
  f_title = Data::GetText("RANKING_BATTLE_TICKET_TITLE", true);
  f_message = Data::GetText("RANKING_BATTLE_TICKET_MESSAGE", true);
}

void RankingTicketDialog::OnLoad() {
  Dialog::OnLoad();
  // Loaded ahead because `OnMenuSpriteSet` puts this icon on both buttons and on the row of
  // tickets.
  resourceLoader()->LoadRsTexture(IconOf(f_staminaID), this);
}

void RankingTicketDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  ShowPower("rivals", f_rivalPower, TeamParam::FindTeamClassNumber(f_rivalPower));
  TeamParam team(f_teamNo);
  // Items that help for an hour do so in this match, too.
  team.EnableBoostItem(f_rankingID);
  // Holds the team by reference, so a later call includes the corrections switched on in between.
  const auto power = [&team] { return team.CalcTeamPower(TeamParam::MemberCategory::All, true); };
  // Taken before the correction for the tickets, as the class the team has without them. Both
  // buttons show it unless `f_liftsClass` is set. If full power would lead from class 3 to 4, the
  // second button then shows 4, and otherwise stays at 3 beside the higher power.
  const int32_t classNumber = TeamParam::FindTeamClassNumber(power());
  for (const std::string_view button : {BUTTON_ONE, BUTTON_FULL}) {
    // The correction stays on once enabled, so the button for one ticket has to be handled first.
    if (button == BUTTON_FULL) team.EnableRankingTicketCorrection();
    f_menuSprites[SPRITE_DIALOG]->SetTexture(IconOf(f_staminaID), {"texture_item", button});
    ShowPower(button, power(), f_liftsClass ? TeamParam::FindTeamClassNumber(power()) : classNumber);
  }
  team.DisableRankingTicketCorrection();
  team.DisableBoostItem();
  for (const std::string_view ticket : TICKETS) f_menuSprites[SPRITE_DIALOG]->SetTexture(IconOf(f_staminaID), ticket);
  ShowTickets();
  Open();
}

/// One may come back meanwhile.
void RankingTicketDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (IsOpened()) ShowTickets();
}

void RankingTicketDialog::ShowTickets() {
  // Asked anew on each call, as the owner may be missing or change while the dialog is open.
  // Without one the display stays as it is.
  RankingEntity* tickets = f_tickets();
  if (tickets == nullptr) return;
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  const int32_t count = tickets->GetStamina(true);
  // With three tickets the first three are opaque and the other two faint. More tickets than
  // places light the whole row.
  for (int32_t i = 0; i < std::ssize(TICKETS); ++i) sprite.SetAlpha(i < count ? 1.0f : 0.25f, TICKETS[i]);
  // The time to the next ticket is shown just as long as a place is free.
  sprite.SetText(count < RankingInfo::TICKET_DISPLAY_NUM ? LeagueProgress::GetTicketTimeText(*tickets) : "MAX", "text_time");
}

// `part` names the parent under which the text and the number are found, so the rivals and both
// buttons share this code.
void RankingTicketDialog::ShowPower(std::string_view part, int32_t power, int32_t classNumber) {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(FormatText("{0:#,0}", power), {"text_value", part});
  sprite.SetNumberValue(classNumber, AlignmentType::Center, false, {"number", part});
}

// Life

RankingStageDetail::RankingStageDetail(std::shared_ptr<Ranking> ranking, const StageInfo& stage,
                                       const engine::Vector3& ticketPosition)
    : RankingStageDetail(std::move(ranking), stage, ticketPosition,
                         stage.category == StageCategory::RankingBoss ? LAYOUT_BOSS : LAYOUT) {}
RankingStageDetail::RankingStageDetail(std::shared_ptr<Ranking> ranking, const StageInfo& stage,
                                       const engine::Vector3& ticketPosition, std::string_view layout)
    : MatchDetail(stage, layout, EXIT_CODE_GAME), f_ranking(std::move(ranking)), f_ticketPosition(ticketPosition) {}

bool RankingStageDetail::IsBoss() const { return f_stage.category == StageCategory::RankingBoss; }

void RankingStageDetail::OnAwake() {
  MatchDetail::OnAwake();
  SetName("RankingStageDetail");
}

void RankingStageDetail::OnOpen(int32_t groupNo) {
  MatchDetail::OnOpen(groupNo);
  // More of them are offered later.
  if (groupNo == 0) Work().footer->SetButtonLabel(Footer::Button::Play, "1");
}

void RankingStageDetail::SelectStage() {
  MatchDetail::SelectStage();
  Work().gameInfo->rankingID = f_ranking->ID;
  Choices().rankingInfo = f_ranking->info;
}

// The panel

void RankingStageDetail::SetPanel() {
  f_panel->SetText(Work().gameInfo->GetAimText(), "text_conditions_detail");
  SetMatch();
  std::vector<DropItem> drops;
  // Leaves out numbers below 1 and those already listed, and keeps the order of adding. Event
  // money that the stage drops anyway thus appears once, at its place among the drops.
  const auto add = [&drops](int32_t ID) {
    if (ID > 0 && std::ranges::find(drops, ID, &DropItem::ID) == drops.end()) drops.push_back({ID});
  };
  for (const StageInfo::DropItem& item : f_stage.dropItems) add(item.ID);
  if (IsBoss()) {
    add(f_ranking->info->moneyIDs[RankingInfo::MoneyType::Event]);
    add(f_stage.getCharacterID);
  }
  SetDrops(std::move(drops));

  // The bonus members must be found before `OnTeamChanged` shows them for the current team. Later
  // changes of the team need just the showing.
  f_bonusMembers.Find(f_ranking->ID);
  OnTeamChanged();
}

void RankingStageDetail::OnTeamChanged() { f_bonusMembers.Show(*this, *f_panel, f_team.teamNo()); }

void RankingStageDetail::OnUpdate() {
  MatchDetail::OnUpdate();
  // True once for each new second; the initial -1 makes the first pass count as well. The exchange
  // stands last so that no second is marked as shown while there is no panel.
  if (!IsExited() && f_panel != nullptr && std::exchange(f_shownTime, Work().GetUnixTime()) != Work().GetUnixTime()) UpdateTime();
}

void RankingStageDetail::UpdateTime() {
  // Comes before the early return because the boosts are kept up to date for ordinary matches and
  // score attacks too.
  BoostGuides::Show(*this, *f_panel, f_ranking->ID);
  // Those of a score attack do not leave.
  if (!IsBoss() || f_ranking->info->type != Define::RankingType::Normal) return;
  f_panel->SetText(LeagueProgress::GetBossTimeText(*f_ranking), "text_limit");
}

void RankingStageDetail::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A boost button takes precedence, then one of the bonus members, and what neither knows goes to
  // the base. While a child menu is open no bonus dialog is made.
  if (const int32_t boostID = BoostGuides::GetItemID(buttonName, f_ranking->ID); boostID != -1) return OpenReward(boostID);
  const engine::Own<Dialog> bonus = GetNumChildMenus() == 0 ? f_bonusMembers.MakeDialog(buttonName, f_team.teamNo()) : nullptr;
  if (bonus == nullptr) return MatchDetail::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  SetControl(false);
  CreateChildMenu(AddTask(bonus), CHILD_MENU_REWARD);
}

void RankingStageDetail::SetMatch() { IsBoss() ? SetBoss() : SetStage(); }

void RankingStageDetail::SetStage() {
  const Color colors[] = {{0, 170, 255}, {255, 158, 6}, {229, 33, 47}};
  // The clamp keeps the index inside the three colours: a level of 5 gets the third, a negative
  // one the first.
  f_panel->SetColor(colors[std::clamp(+f_stage.rankingDifficultyLevel, 0, 2)], "base_color");
  SetPicture(*f_panel, "Textures/Fields/field_" + ToText(Work().gameInfo->fieldID), "texture_field");
  f_panel->SetText(f_stage.name, "text_stage_detail");
  // The magnification is stored in hundredths, so 150 is shown as 1.5.
  f_panel->SetText(
      FormatText(Data::GetText("RANKING_BATTLE_MAGNIFICATION", true), static_cast<float>(f_stage.pointMagnification) / 100),
      "text_point");
  // `SetTeamPower` writes the text on the panel itself and returns it, so that the details repeat
  // the same words.
  f_panel->SetText(SetTeamPower(f_stage.minTeamPowers, f_stage.maxTeamPowers), {"text_message_1", "details"});
  PrepareTurn();
  std::string rules;
  // Gives one line for each rule. Numbers without data are passed over, and if none remains the
  // text for no rules is shown.
  for (const int32_t ID : f_stage.prohibitionIDs)
    if (const ProhibitionInfo* rule = Data::GetProhibitionInfo(ID)) rules += rule->GetReplacedText() + "\n";
  f_panel->SetText(rules.empty() ? Data::GetText("GAME_NO_RULES", true) : rules, {"text_message_2", "details"});
}

std::string RankingStageDetail::SetTeamPower(int32_t min, int32_t max, std::string_view event) {
  // The upper bound decides first. 0 and 50000 take `_TEAM_POWER_DETAIL_1`, 30000 and 0 take
  // `_TEAM_POWER_DETAIL_2`, and -1 and -1 take `_TEAM_POWER_ANY`. A negative minimum is passed to
  // the text as 0.
  const char* text = max > 0 ? "_TEAM_POWER_DETAIL_1" : min > 0 ? "_TEAM_POWER_DETAIL_2" : "_TEAM_POWER_ANY";
  std::string power = FormatText(Data::GetText(std::string(event) + text, true), std::max(min, 0), max);
  f_panel->SetText(power, "text_team_power_max");
  return power;
}

void RankingStageDetail::SetBoss() {
  PrepareTurn();
  // Has to run before `f_opponents` is read below. The stage must also have an enemy team, and the
  // ranking its entity.
  SetOpponents();
  const TeamInfo& rivals = *f_stage.enemyTeamInfo;
  Opponents::ShowTeam(*this, *f_panel, rivals, *f_opponents);
  RankingEntity& ranking = *f_ranking->rankingEntity;
  f_panel->SetText(rivals.name, "text_stage_detail");
  if (rivals.captainInfo != nullptr && rivals.captainInfo->figureInfo != nullptr)
    SetPicture(*f_panel, rivals.captainInfo->figureInfo->GetThumbnailTextureName(Define::TextureSize::X512), "texture_boss");
  // The slot is the common index of the members, their remaining GP and the button names. An empty
  // slot is therefore skipped but still counted.
  for (size_t slot = 0; slot < f_opponents->characterEntities.size(); ++slot) {
    const auto& member = f_opponents->characterEntities[slot];
    if (member == nullptr) continue;
    const std::string_view button = StageDetailDialog::PartsNameMembers[slot];
    // `full` is at least the current GP, so the slider does not exceed 1. A GP of 450 out of 1500
    // gives 0.3, and 1200 with a total of 1000 gives 1.
    const int32_t gp = ranking.bossCharacterGPs[static_cast<int32_t>(slot)],
                  full = std::max(member->status().totalParam().GP(), gp);
    f_panel->SetText(ToText(gp), {"text_gp", button});
    // A total below 1 would mean a division by zero, so the slider is set to 0.
    f_panel->SetSliderValue(full < 1 ? 0 : static_cast<float>(gp) / static_cast<float>(full), {"slider_gp", button});
  }
}

// The way to the match

PlayError RankingStageDetail::CheckError() const {
  // Runs on pressing play and again after the tickets are chosen, with the team selected at that
  // moment.
  const int32_t teamNo = f_team.teamNo();
  return LeagueProgress::CheckError(*f_ranking->rankingEntity, f_stage, *Work().serverSaveData->teamDictionary[teamNo],
                                    LeagueProgress::CalcTeamPower(f_ranking->ID, f_stage, teamNo));
}

void RankingStageDetail::Play() {
  if (const PlayError error = CheckError(); error != PlayError::None) return Refuse(error);
  IsBoss() ? ChooseTickets() : ConnectRankingGameStart(1);
}

// The pointer still belongs to the ranking's entity, so callers fetch it when needed instead of
// keeping it.
RankingEntity* RankingStageDetail::GetTicketOwner() const { return f_ranking->rankingEntity.get(); }

void RankingStageDetail::Refuse(PlayError error, std::string_view event) {
  const std::string text = LeagueProgress::GetErrorText(error, GetTicketOwner(), event);
  // A lack of tickets is the one error that asks a question; the others are just reported by the
  // base. The answer is read from `f_shortageDialog` in `OnChildMenuExited`.
  if (error != PlayError::ShortageTicket) return MatchDetail::Refuse(text, Define::SE::Alarm);
  f_shortageDialog = CreateChildMenu(AddTask(MakeTask<YesNoDialog>(text)), CHILD_MENU_SHORTAGE);
  f_shortageDialog->SetOpenSound(Define::SE::Alarm);
}

void RankingStageDetail::ChooseTickets() {
  const int32_t rivalPower = f_opponents->CalcTeamPower(TeamParam::MemberCategory::All, true);
  const bool scoreAttack = f_ranking->info->type == Define::RankingType::ScoreAttack;
  // The dialog gets a function instead of a pointer, so that it reaches the override of a derived
  // class and sees the current owner on each call.
  f_ticketDialog = CreateChildMenu(AddTask(MakeTask<RankingTicketDialog>(f_ranking->ID, f_team.teamNo(), [this] { return GetTicketOwner(); }, f_ranking->info->staminaID, rivalPower, scoreAttack)), CHILD_MENU_TICKETS);
}

void RankingStageDetail::OnChildMenuExited(int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_TICKETS) {
    const Dialog::Button button = f_ticketDialog->GetSelectedButton();
    // Leaving without a choice gives 0 and goes on to the base like other child menus.
    const int32_t num = button == RankingTicketDialog::ONE    ? 1
                        : button == RankingTicketDialog::FULL ? LeagueProgress::FULLPOWER_TICKET_NUM
                                                              : 0;
    if (num > 0) {
      // The rivals may have left over the question.
      PlayError error = CheckError();
      // With two tickets and a choice that needs three, `CheckError` may find nothing wrong, yet 2
      // is below 3. The flag remembers that fewer would do. The owner is asked only after
      // `CheckError` has found no error.
      f_choseTooMany = error == PlayError::None && GetTicketOwner()->GetStamina(true) < num;
      if (f_choseTooMany) error = PlayError::ShortageTicket;
      return error == PlayError::None ? ConnectRankingGameStart(num) : Refuse(error);
    }
  }
  // Whoever declines the shop after choosing too many returns to the choice of tickets. The
  // exchange in that test clears the flag on a purchase too, so it does not carry over to a later
  // shortage.
  const bool buys = childMenuNo == CHILD_MENU_SHORTAGE && f_shortageDialog->GetSelectedButton() == Dialog::Button::Yes;
  // One is enough for a match.
  if (childMenuNo == CHILD_MENU_SHORTAGE && std::exchange(f_choseTooMany, false) && !buys) return ChooseTickets();
  // The base finishes with the closed menu before the shop is opened. Without a home screen no
  // shop is called.
  MatchDetail::OnChildMenuExited(childMenuNo);
  if (buys && Screens().home != nullptr)
    EventBoard::CallShop(*this, CHILD_MENU_NO_SHOP, *f_ranking->info, {}, Shop::PageOf(Define::ShopItemCategory::Recovery));
}

void RankingStageDetail::ConnectRankingGameStart(int32_t numTickets) {
  ConnectGameStart(LeagueProgress::MakeGameStart(f_ranking->ID, f_team.teamNo(), numTickets));
}

bool RankingStageDetail::ShowCost(PointConsumptionEffect::CallbackMethodExit ended) {
  // Set before the early return, so the event is noted even when no effect can be shown.
  Choices().selectedEventID = f_ranking->ID;
  if (Work().effect == nullptr) return false;
  const auto tickets = MakeTask<PointConsumptionEffect>(PointConsumptionEffect::PointType::Ticket, f_ticketPosition,
                                                        Work().footer->GetPositionOfPlayButtonIcon(),
                                                        Define::RENDER_LAYER_FRONT_SUBSCREEN, std::move(ended));
  tickets->SetStartSound(Define::SE::PointConsume);
  // False means that no effect was entered, so the caller cannot count on `ended` being called by
  // one.
  return Work().effect->Entry(tickets) != nullptr;
}

}  // namespace Orvane
