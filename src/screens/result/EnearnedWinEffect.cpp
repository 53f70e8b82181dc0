/*
 * Wins a stage by a request to the server instead of a match, and shows the rewards over the
 * screen that opened it. ItemCheck sends the request and Win works out what it earns; a refusal
 * goes straight to End, a success to ShowVictory, which hands over to the pages of ResultPages.
 * ClosePages ends the tour. OnAwake saves the state of the shared footer and End restores it, so
 * every way out has to pass through End.
 */
#include "screens/result/EnearnedWinEffect.h"

#include "backend/requests/GameStart.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/play/AchievementChecker.h"
#include "match/show/Telop.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "rules/TrainingProgress.h"
#include "screens/home/Header.h"
#include "screens/result/GameResultMenu.h"
#include "screens/team/PlayerTeamCard.h"
#include "ui/Screens.h"

namespace Orvane {

using Button = Footer::Button;

EnearnedWinEffect::EnearnedWinEffect() = default;
// The header only declares TeamParam and AchievementChecker, and unique_ptr needs the complete
// types to delete them, so the destructor is defined here.
EnearnedWinEffect::~EnearnedWinEffect() = default;

void EnearnedWinEffect::OnAwake() {
  ResultPages::OnAwake();
  SetName("UnearnedWinEffect");
  f_telop = AddTask(MakeTask<Telop>());
  Footer& footer = *Work().footer;
  // Layer and button are saved before Close(), while the footer is still as the screen below left
  // it.
  footer.SaveRenderLayer();
  footer.SaveOpenedButton();
  footer.Close();
}

void EnearnedWinEffect::RunPhase() {
  switch (GetPhase()) {
    case PHASE_ITEM_CHECK: return ItemCheck();
    case PHASE_TELOP: return ShowVictory();
    case PHASE_FADE_OUT: return ClosePages();
    default: return ResultPages::RunPhase();
  }
}

void EnearnedWinEffect::ItemCheck() {
  // The request goes out on the first tick only; afterwards the phase just waits for the answer.
  if (GetPhaseTime() > 0) return;
  using namespace Network::Connector;
  const std::shared_ptr<GameInfo>& game = Work().gameInfo;
  // The cost has to be in the game info before the request is made from it.
  game->cost = TrainingProgress::GetCost(*game->stageInfo());
  ConnectServer(Network::MakeRequest<GameSkip>(game, GameStart::TeamOf(*game), [this] { return Win(); }),
                CallbackMethodConnectEnded::Once(this, [this](bool success, Network::ErrorType errorType, int32_t) {
                  // Kept until LeadToShop(), which is called after this effect has ended.
                  f_forShop = Network::IsForShop(errorType);
                  success ? SetPhase(PHASE_TELOP) : End(EXIT_CODE_REFUSED);
                }));
}

Network::Connector::GameEnd::Earned EnearnedWinEffect::Win() {
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  const StageSettingInfo* setting = Data::GetStageSettingInfo(stage.ID, Define::DifficultyLevel::Lv1);
  const bool battle = setting != nullptr && setting->formMatchInfo != nullptr &&
                      setting->formMatchInfo->type == Define::FormMatchType::SoccerBattle;
  const auto members = battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All;
  // Team and achievements are members, as f_rewards is, so they outlive this call.
  f_team = std::make_unique<TeamParam>(Work().serverSaveData->GetSelectedTeamNo());
  f_achievements = std::make_unique<AchievementChecker>(stage);
  const int32_t power = f_team->CalcTeamPower(members, true);
  // In the stadium the others would have been as strong.
  const int32_t enemyPower =
      stage.category == StageCategory::Stadium ? power : TeamParam(TeamParam::Owner::Enemy, &stage).CalcTeamPower(members, true);
  f_rewards = std::make_unique<MatchRewards>(MatchRewards::Match{
      .stage = stage, .myTeam = *f_team, .enemyPower = enemyPower, .cleared = true, .achievements = *f_achievements, .myPower = power, .soccerBattle = battle, .skipped = true});
  f_rewards->GrantExperience();
  f_rewards->GrantUnearnedWin();
  f_rewards->GrantItems();
  // Read only after the three grants above, so that the request gets their results.
  return f_rewards->earned;
}

void EnearnedWinEffect::ShowVictory() {
  if (GetPhaseTime() == 0) {
    f_telop->Play(Telop::Type::Win, 1, Define::RENDER_LAYER_FRONT_SUBSCREEN);
    // What was won is shown in the place of the match and the team.
    f_parent->Hide(0);
    if (PlayerTeamCard* card = Screens().playerTeamCard) card->Hide();
    f_resultMenu = AddTask(MakeTask<GameResultMenu>(*f_rewards));
    f_resultMenu->ChangeMenuType(MenuType::FrontSubScreen);
    return;
  }
  // The telop and the loading of the menu run side by side, and the pages open when both are done.
  if (f_telop->IsPlaying() || f_resultMenu->IsLoading()) return;
  Work().header->Update();
  Footer& footer = *Work().footer;
  footer.SetButtonLabel(Button::Center, Data::GetText("BUTTON_NEXT", true));
  footer.Open();
  footer.Open(Button::Center, 0, true);
  f_resultMenu->OpenMenu(GameResultMenu::MENU_REWARD);
  SetPhase(PHASE_ITEM_GET);
}

void EnearnedWinEffect::ClosePages() {
  // The first tick starts the closing, and the later ones wait until the page is really closed.
  if (GetPhaseTime() == 0) f_resultMenu->CloseMenu(GameResultMenu::MENU_LEVELUP);
  else if (f_resultMenu->IsClosed(GameResultMenu::MENU_LEVELUP)) End(EXIT_CODE_WON);
}

void EnearnedWinEffect::LeadToShop() const {
  if (f_forShop) Work().main->Signal(Define::SIGNAL_SHORTAGE_POINT);
}

/// The screen below has its team and its buttons again.
void EnearnedWinEffect::End(int32_t exitCode) {
  // This also runs after a refusal, when ShowVictory has hidden nothing.
  f_parent->Show(0);
  if (PlayerTeamCard* card = Screens().playerTeamCard) card->Show();
  Footer& footer = *Work().footer;
  // The footer of the result pages is closed first, then the base, the saved button and the saved
  // layer come back.
  footer.Close();
  footer.Open(Footer::BaseType::Sub, 0, true);
  footer.OpenSavedButton();
  footer.RestoreRenderLayer();
  Exit(exitCode);
}

}  // namespace Orvane
