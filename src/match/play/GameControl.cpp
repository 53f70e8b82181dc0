// Who plays each side: a person or the computer.
#include "match/play/GameControl.h"

#include "assets/SoundPlayers.h"
#include "framework/Input.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Teams.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/play/COMPlayer.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/HumanPlayer.h"
#include "match/play/MatchDisplay.h"
#include "match/play/NetworkPlayer.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Dialog.h"
#include "ui/Screens.h"

namespace Orvane {

// Makes every player that may steer a side during the match, all in the Wait scene, and only then
// puts one in charge of each side. The network and computer players are built on the human
// player's parameters, so the human has to come first, and a change of control keeps one set of
// parameters.
void GameControl::CreatePlayer() {
  for (const Team team : {Team::Left, Team::Right}) {
    const size_t side = static_cast<size_t>(+team);
    HumanPlayer* human = f_game.AddTask(MakeTask<HumanPlayer>(team, static_cast<PlayTurn>(+team)));
    f_humanPlayers[side] = human;
    human->ChangeScene(PlayerScene::Wait, false);
    TeamParam& teamParam = *GetTeamParam(team);
    human->GetParam()->teamParam = &teamParam;
    // Only the opponent's side can be steered over the network.
    if (Playing().networkPlayed && team != WorkArea::GetMyTeam()) {
      f_networkPlayers[side] = f_game.AddTask(MakeTask<NetworkPlayer>(team, static_cast<PlayTurn>(+team), human->GetParam()));
      f_networkPlayers[side]->ChangeScene(PlayerScene::Wait, false);
    }
    // This side then has no computer or confusion player, and GetNextPlayerControlType takes the
    // empty slot as a reason to answer Human.
    if (IsTutorial() && !Playing().enemyCOMEnabled) continue;

    constexpr int32_t COM_ID_WEAKENED = 20000;
    if (f_game.IsWeakened() && team != WorkArea::GetMyTeam()) {
      teamParam.COMID = COM_ID_WEAKENED;
      Playing().gameWeakened = false;
    }
    // Both overrides for the player's own side write the same field, so the later one wins: with a
    // strong enemy and fixed items together, the item collector plays.
    if (team == WorkArea::GetMyTeam() && Work().gameInfo->stageInfo()->category == StageCategory::StrongEnemy) {
      teamParam.COMID = TeamParam::COM_ID_STRONG_ENEMY_IMPROVE;
    }
    if (team == WorkArea::GetMyTeam() && f_game.GetFixedItemGimmick()->IsFixedItemEnabled())
      teamParam.COMID = TeamParam::COM_ID_FIXED_ITEM_COLLECT;
    // Looked up after the overrides, since they decide which file and route search the computer
    // player gets.
    const COMInfo* info = Data::GetCOMInfo(teamParam.COMID);
    f_COMPlayers[side] = f_game.AddTask(MakeTask<COMPlayer>(human->GetParam(), info->fileName, info->routeSearchMode));
    f_confusionPlayers[side] =
        f_game.AddTask(MakeTask<COMPlayer>(human->GetParam(), COM_CONFUSION_FILE, RouteSearchMode::Simple));
    for (COMPlayer* player : {f_COMPlayers[side].get(), f_confusionPlayers[side].get()})
      player->ChangeScene(PlayerScene::Wait, false);
  }
  for (const Team team : {Team::Left, Team::Right}) SetPlayer(team, GetNextPlayerControlType(team));
}

// The type is not stored but found by comparing pointers. The null check must come first: a side
// without a network player has an empty slot, which a missing player would match.
PlayerControlType GameControl::GetPlayerControlType(Team team) const {
  const size_t side = static_cast<size_t>(+team);
  const Player* player = f_game.players[side].get();
  if (player == nullptr) return PlayerControlType::None;
  if (player == f_networkPlayers[side].get()) return PlayerControlType::Network;
  if (player == f_COMPlayers[side].get()) return PlayerControlType::COM;
  return player == f_confusionPlayers[side].get() ? PlayerControlType::Confusion : PlayerControlType::Human;
}

// The order is the priority: network, then Human where no computer player exists, then confusion,
// then auto mode. A confused side is thus played by its confusion player even with auto mode off.
// That player is made together with the computer one, so the check above covers both.
PlayerControlType GameControl::GetNextPlayerControlType(Team team) const {
  const size_t side = static_cast<size_t>(+team);
  if (Playing().networkPlayed && f_networkPlayers[side]) return PlayerControlType::Network;
  if (!f_COMPlayers[side]) return PlayerControlType::Human;
  if (f_humanPlayers[side]->GetParam()->confusion) return PlayerControlType::Confusion;
  // In auto mode a touch on the pitch takes over for a while.
  const bool computer = team == WorkArea::GetMyTeam()
                            ? Playing().autoModeEnabled && !f_COMPlayers[side]->IsStartedSemiAutoControl()
                            : Playing().enemyCOMEnabled;
  return computer ? PlayerControlType::COM : PlayerControlType::Human;
}

// A type other than Network, COM or Confusion puts the human player in charge. The casts give the
// branches of the conditional one common type.
void GameControl::SetPlayer(Team team, PlayerControlType type) {
  const size_t side = static_cast<size_t>(+team);
  Player* old = f_game.players[side].get();
  f_game.players[side] = type == PlayerControlType::Network     ? static_cast<Player*>(f_networkPlayers[side].get())
                    : type == PlayerControlType::COM       ? static_cast<Player*>(f_COMPlayers[side].get())
                    : type == PlayerControlType::Confusion ? static_cast<Player*>(f_confusionPlayers[side].get())
                                                           : static_cast<Player*>(f_humanPlayers[side].get());
  // The newcomer takes over from the one before it; when the side is first filled there is nobody
  // to take over from.
  if (old != nullptr) f_game.players[side]->SwitchPlayer(old);
}

void GameControl::UpdateControlPlayer() {
  // Computer players are updated even while someone else is in charge, and before control is
  // decided below.
  for (const engine::Ref<COMPlayer>& player : f_COMPlayers) {
    if (player) player->UpdateAlways();
  }
  for (const Team team : {Team::Left, Team::Right}) {
    const PlayerControlType next = GetNextPlayerControlType(team);
    if (next == GetPlayerControlType(team)) continue;
    // The player's own side finishes what it has begun, and plays what it has decided: the opponent's device has been told.
    const Player& current = *GetPlayer(team);
    // Skipping only delays the change: the next call finds the same difference and tries again.
    if (team == WorkArea::GetMyTeam() && (current.IsProcessing() || current.GetScene() == PlayerScene::OffenseAction)) continue;
    SetPlayer(team, next);
    // Who makes the move may change while it is awaited.
    if (team == WorkArea::GetMyTeam() && team == GetPlayingTeam() && GetPhase() == PHASE_PLAY && f_game.turnGuideEnabled)
      next == PlayerControlType::Human ? Hud().PlayTelop(TelopType::PlayerPlaying) : Hud().StopTelop();
    // Auto mode is still on, so the human holds the side only for the time being.
    if (next == PlayerControlType::Human && team == WorkArea::GetMyTeam() && Playing().autoModeEnabled) {
      f_humanPlayers[static_cast<size_t>(+team)]->SetupSemiAutoControl();
    }
  }
}

void GameControl::ResetSemiAuto() {
  for (const engine::Ref<COMPlayer>& player : f_COMPlayers) {
    if (player) player->ResetSemiAuto();
  }
}

void GameControl::EnablePlayerControl() {
  // Both sides must have been filled by CreatePlayer, as there is no null check here.
  for (const engine::Ref<Player>& player : f_game.players) player->EnableControl();
}

void GameControl::DisablePlayerControl() {
  for (const engine::Ref<Player>& player : f_game.players) player->DisableControl();
}

// Giving up

void GameControl::UpdateGameFooter() {
  Hud().SetGiveUpEnabled(IsEnabledEndConfirm());
  if (f_endAsked) UpdateEndConfirm();
  // One wish is handled per call, giving up first. The last branch notices by polling that an
  // opened screen has gone, however it was closed.
  if (Hud().IsWished(MatchWish::GiveUp)) GotoEndConfirm();
  else if (Hud().IsWished(MatchWish::Rivals)) OpenScreen(MatchWish::Rivals);
  else if (Hud().IsWished(MatchWish::Team) && f_game.characterChangeEnable) OpenScreen(MatchWish::Team);
  else if (f_footerScreenOpened && !Hud().IsOpened(MatchPage::Rivals) && !Hud().IsOpened(MatchPage::Team)) ExitedGameFooter();
}

bool GameControl::IsFooterOpenPhase() const {
  // The last test is a range, so it depends on the order of the phases: one inserted between the
  // turn change and the turn continuing counts as open too.
  const int32_t phase = GetPhase();
  return phase == PHASE_TELOP_BEFORE_PLAY || phase == PHASE_PLAY || phase == PHASE_TUTORIAL ||
         (phase >= PHASE_TURN_CHANGE && phase <= PHASE_TURN_CONTINUE);
}

void GameControl::OpenScreen(MatchWish wish) {
  // Takes the wish up, then keeps the player's side from acting until ExitedGameFooter gives
  // control back.
  Hud().TakeUp(wish);
  GetPlayer(WorkArea::GetMyTeam())->DisableControl();
  f_footerScreenOpened = true;
  const bool rivals = wish == MatchWish::Rivals;
  if (RecordManager* records = rivals ? GetRecords() : nullptr) records->RecordEnemyTeamInfoConfirmed();
  CoverLesson(true);
  Hud().Open(rivals ? MatchPage::Rivals : MatchPage::Team);
}

void GameControl::CloseFooterScreens() {
  // Only closes the pages. Control, bars and buttons come back when UpdateGameFooter next sees
  // that neither page is open.
  Hud().Close(MatchPage::Rivals);
  Hud().Close(MatchPage::Team);
}

void GameControl::CoverLesson(bool covered) {
  if (TutorialPlayer* tutorial = Screens().tutorialPlayer) covered ? tutorial->OnGameDialogOpen() : tutorial->OnGameDialogClose();
}

void GameControl::ExitedGameFooter() {
  // Cleared first, so one closing is handled once.
  f_footerScreenOpened = false;
  CoverLesson(false);
  Notes().Set(MatchNotes::VariableType::CharacterChangeMenuClosed);
  GetPlayer(WorkArea::GetMyTeam())->EnableControl();
  // Control is back by now in any case; the bars and buttons return only in phases where the
  // footer may be open.
  if (!IsFooterOpenPhase()) return;
  for (const MatchBar bar : {MatchBar::Score, MatchBar::Cards, MatchBar::Gauges}) Hud().Open(bar);
  Hud().SetButtonsEnabled(true);
  // Between two turns the next side has not begun, and the last one offers nothing any more.
  if (GetPhase() == PHASE_PLAY) GetActivePlayer()->EnableTacticsButton();
}

// Decides both whether the button is offered and whether GotoEndConfirm accepts the wish. It takes
// the player's own turn, played by hand, with no move under way and the question not yet open.
bool GameControl::IsEnabledEndConfirm() const {
  if (GetPhase() != PHASE_PLAY || Playing().autoModeEnabled || GetPlayingTeam() != WorkArea::GetMyTeam() || f_yesNoDialog)
    return false;
  const Player& player = *GetPlayer(WorkArea::GetMyTeam());
  // A lesson waits for an answer, and its dialog would cover this one.
  if (player.GetPhase() == Player::PHASE_PAUSE) return false;
  return !player.IsTouching() && !player.IsMoved() && !player.IsArrowShown() && Hud().IsOpened(MatchBar::Cards);
}

bool GameControl::IsShowEndConfirm() const { return f_yesNoDialog != nullptr; }

void GameControl::GotoEndConfirm() {
  // Taken up even if it is then refused, so that the same wish does not come back on the next
  // update.
  Hud().TakeUp(MatchWish::GiveUp);
  if (f_yesNoDialog) return;
  if (!IsEnabledEndConfirm()) {
    SOUND::SE().PLAY(Define::SE::Error);
    return;
  }
  Hud().SetButtonsEnabled(false);
  // Remembered because the next call disables both sides. If only the left side had control, only
  // the left side gets it back.
  for (const size_t side : {0, 1}) f_controlled[side] = f_game.players[side]->GetParam()->controlEnabled;
  DisablePlayerControl();
  f_yesNoDialog = f_game.AddTask(MakeTask<YesNoDialog>(
      Data::GetText(IsTutorial() ? "GAME_DIALOG_END_CONFIRM_TEXT_TUTORIAL" : "GAME_DIALOG_END_CONFIRM_TEXT", true)));
  f_yesNoDialog->SetButtonSound(Dialog::Button::Yes, Define::SE::TitleDecide);
  // UpdateEndConfirm closes the dialog itself once it has read the answer.
  f_yesNoDialog->DisableAutoClose();
  f_endAsked = true;
  CoverLesson(true);
}

/// Any other phase has taken the question back.
void GameControl::UpdateEndConfirm() {
  // A dialog that is gone counts as No, so the question cannot stay open without one.
  const Dialog::Button answer = f_yesNoDialog ? f_yesNoDialog->GetSelectedButton() : Dialog::Button::No;
  if (GetPhase() == PHASE_PLAY && answer == Dialog::Button::None) return;
  if (f_yesNoDialog && !f_yesNoDialog->IsClosing()) f_yesNoDialog->Close();
  // Until the question has gone, and the finger that was on it, a touch is not meant for the pitch below.
  const bool answering = (f_yesNoDialog && !f_yesNoDialog->IsExited()) || f_game.input()->touchPanel()->IsTouching();
  // Only a No waits for the dialog and the finger to go. A Yes, or a change of phase, goes
  // straight on to the cleanup.
  if (GetPhase() == PHASE_PLAY && answer == Dialog::Button::No && answering) return;
  f_yesNoDialog = nullptr;
  f_endAsked = false;
  CoverLesson(false);
  Hud().ResetButtons();
  for (const size_t side : {0, 1})
    if (f_controlled[side]) f_game.players[side]->EnableControl();
  // A Yes counts only while the phase is still PHASE_PLAY. If the phase has moved on, the question
  // is cleared away and the match continues.
  if (GetPhase() != PHASE_PLAY || answer != Dialog::Button::Yes) return;
  f_game.Retire();
}

/// The computer plays the player's side, and the player has asked not to be shown its choices.
bool GameControl::IsSpecialMoveMenuSkip(const Character* character) const {
  // The menu can be skipped only with both sides left to the computer, outside network matches and
  // the tutorial, and with the setting on.
  if (character == nullptr || Playing().networkPlayed || IsTutorial() || !Playing().autoModeEnabled ||
      !Playing().enemyCOMEnabled || !Work().localSaveData->config.gameSpecialMoveSelectSkip) {
    return false;
  }
  const auto side = static_cast<size_t>(+character->GetTeam());
  const Player* player = f_game.players[side];
  // Asks who is in charge at this moment: once a touch has handed the side to the human player,
  // the menu is shown again.
  return player != nullptr && (player == f_COMPlayers[side] || player == f_confusionPlayers[side]);
}

}  // namespace Orvane
