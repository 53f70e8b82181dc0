/*
 * Leads the player through linking the game on this device to an account, as a chain in which each
 * answered request or closed dialog starts the next step. OnStart sends the stored keys; from
 * there the way goes through login, the search for games, the choice of one and the storing of its
 * keys, until End reports a Result. Ask keeps the latest dialog in f_dialog, and OnChildMenuExited
 * reads its answer, so one dialog must be closed before the next is asked. Whether the end is
 * Success or Restart hangs on f_takeover, which OnPlayersFound sets.
 */
#include "screens/account/Q7iDSetup.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/AccountSaveData.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/account/Q7iDDialogs.h"

#include <algorithm>

namespace Orvane {

using Button = Dialog::Button;
using Network::ErrorType;
using Network::MakeRequest;
using Network::Q7iDConnector;
using namespace Network::Connector;

// Hands out a reference into the local save data, so that assignments change the data itself.
// SaveAccountKeys follows each change made here.
static LocalSettings::Cooperation& Keys() { return Work().localSaveData->cooperation; }

void Q7iDSetup::OnAwake() {
  Menu::OnAwake();
  SetName("Q7iDSetup");
  DisableBase();
  // The title has no fanfares of its own.
  resourceLoader()->LoadRsSound("Sounds/SE_001", this);
}

/// Errors have been told by then; without `failed` they lead back to the title.
template <class X>
void Q7iDSetup::Connect(engine::Own<X> request, void (Q7iDSetup::*succeeded)(X&), void (Q7iDSetup::*failed)()) {
  // The answer comes after Connect has returned, so the callback holds copies of the request and
  // of both method pointers.
  ConnectServer(request, CallbackMethodConnectEnded::Once(this, [=, this](bool success, ErrorType, int32_t) {
    if (success) (this->*succeeded)(*request);
    else if (failed != nullptr) (this->*failed)();
    else Cancel();
  }), -1, Network::IconType::Small, false);
}

template <class X, class... Args>
void Q7iDSetup::Ask(int32_t childMenuNo, Args&&... args) {
  // The dialog is kept under its base class; the child number is what tells OnChildMenuExited
  // which one it was.
  f_dialog = CreateChildMenu(AddTask(MakeTask<X>(std::forward<Args>(args)...)), childMenuNo);
}

// Where the player stands

void Q7iDSetup::OnStart() {
  Menu::OnStart();
  // Without a connection the game goes on as if all were done, and no dialog appears.
  if (Q7iDConnector::Current().offline) Finish();
  else Connect(MakeRequest<VintPlayerKeyLink>(Keys().udKey, Keys().zqKey), &Q7iDSetup::OnKeysLinked, &Q7iDSetup::OnKeysRefused);
}

void Q7iDSetup::OnKeysRefused() {
  // An account already linked needs no login even if the stored keys are refused; the keys are
  // then taken from one of its games.
  if (Q7iDConnector::Current().linked) SearchPlayers();
  else AskForLogin();
}

void Q7iDSetup::OnKeysLinked(VintPlayerKeyLink&) {
  const Q7iDConnector& account = Q7iDConnector::Current();
  if (Flags().storeReviewed) {
    ConfirmLink();
    return Finish();
  }
  // A linked account with one key that has not changed only gets its status updated. A changed
  // key, or two keys and more, means that the game to go on with has to be settled again.
  if (account.linked)
    return Keys().keyChanged || account.CountNumOfZqKeys() >= 2 ? SearchPlayers() : UpdateStatus(&Q7iDSetup::Finish);
  // New means neither asked before nor named. In Auto mode anybody else passes without a dialog:
  // the link counts as confirmed and the game starts.
  const bool isNew = !Keys().linkConfirmed && !Work().serverSaveData->profile->nameInisialized;
  if (f_mode == Mode::Manual || isNew)
    return Ask<LargeOKDialog>(CHILD_MENU_Q7ID_DETAIL, Data::GetText("TITLE_DIALOG_MESSAGE_SORELLID", true));
  ConfirmLink();
  UpdateStatus(&Q7iDSetup::Finish);
}

/// The offer is made once.
void Q7iDSetup::ConfirmLink() {
  // The exchange sets the flag and returns its old value in one step, so the keys are saved the
  // first time only.
  if (std::exchange(Keys().linkConfirmed, true)) return;
  SaveAccountKeys();
}

void Q7iDSetup::AskForLogin() {
  if (f_mode == Mode::Manual) Ask<Q7iDLoginConfirmDialog>(CHILD_MENU_Q7ID_CONFIRM_LOGIN);
  else Ask<Q7iDLinkConfirmDialog>(CHILD_MENU_Q7ID_CONFIRM_MIGRATION);
}

void Q7iDSetup::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  // Read before the switch, because the next Ask replaces f_dialog.
  const Button answer = f_dialog->GetSelectedButton();
  constexpr bool SIGN_UP = true;
  switch (childMenuNo) {
    case CHILD_MENU_Q7ID_DETAIL: return AskForLogin();
    case CHILD_MENU_Q7ID_CONFIRM_MIGRATION:
      if (answer == Button::Yes) return Ask<Q7iDLoginConfirmDialog>(CHILD_MENU_Q7ID_CONFIRM_LOGIN);
      // Declining counts as an answer too. With the flag set, isNew is false from then on, and
      // Auto mode does not offer the link again.
      ConfirmLink();
      return Cancel();
    case CHILD_MENU_Q7ID_CONFIRM_LOGIN:
      // No is a real answer here and leads to signing up, so only Close, or no button at all,
      // cancels.
      if (answer != Button::Yes && answer != Button::No) return Cancel();
      return Ask<Q7iDLoginDialog>(CHILD_MENU_LOGIN, answer == Button::No ? SIGN_UP : !SIGN_UP);
    case CHILD_MENU_LOGIN:
      if (answer != Button::Yes)
        return Ask<OKDialog>(CHILD_MENU_LINK_CANCELED, Data::GetText("NETWORK_Q7ID_LINKED_CANCEL", true));
      ConfirmLink();
      return SearchPlayers();
    case CHILD_MENU_LINK_CANCELED: return f_mode == Mode::Manual ? AskForLogin() : Cancel();
    case CHILD_MENU_PLAYER_SELECT:
      if (answer != Button::Yes) return Cancel();
      // The cast holds because only SelectPlayers uses this child number, and the index fits
      // because the dialog was given this same list in the same order.
      f_selectedQ7iDPlayerInfo =
          f_q7iDPlayerInfoList[static_cast<size_t>(static_cast<Q7iDDataSelectDialog&>(*f_dialog).GetSelectedSaveDataIndex())];
      return Ask<Q7iDDataConfirmDialog>(CHILD_MENU_PLAYER_SELECT_CONFIRM, f_selectedQ7iDPlayerInfo, false);
    case CHILD_MENU_PLAYER_SELECT_CONFIRM: return answer == Button::Yes ? TakeSelected() : SelectPlayers();
    case CHILD_MENU_PLAYER_SELECT_DECIDE: return TellSuccess();
    // What remains is CHILD_MENU_LINK_SUCCESS, the last dialog of the chain.
    default: return End(f_takeover ? Result::Restart : Result::Success);
  }
}

// Which game the account goes on with

void Q7iDSetup::SearchPlayers() { Connect(MakeRequest<VintPlayerSearch>(), &Q7iDSetup::OnPlayersFound); }

void Q7iDSetup::OnPlayersFound(VintPlayerSearch& request) {
  // Only games whose player has a name count as games of the account. The copy is appended to the
  // list, so the search must run just once in the life of this menu.
  std::ranges::copy_if(request.playerInfoList, std::back_inserter(f_q7iDPlayerInfoList), &Q7iDPlayerInfo::playerNameInisialized);
  f_takeover = !f_q7iDPlayerInfoList.empty();
  if (f_q7iDPlayerInfoList.size() > 1) return SelectPlayers();
  // Searched in the full answer, since the game on this device may still lack a name. With two
  // named games or more the player chooses, a single one is taken without asking, and with none
  // the account gets this device's own game, or the setup is canceled if the server does not list
  // it.
  const auto own = std::ranges::find(request.playerInfoList, Keys().udKey, &Q7iDPlayerInfo::udkey);
  if (!f_takeover && own == request.playerInfoList.end()) return Cancel();
  f_selectedQ7iDPlayerInfo = f_takeover ? f_q7iDPlayerInfoList.front() : *own;
  TakeSelected();
}

void Q7iDSetup::SelectPlayers() { Ask<Q7iDDataSelectDialog>(CHILD_MENU_PLAYER_SELECT, f_q7iDPlayerInfoList); }

// The server is told first, by two requests in turn, and the local keys are replaced only after
// both have succeeded. A failure in between leaves the device with its old keys.
void Q7iDSetup::TakeSelected() {
  Connect(MakeRequest<Q7iDUDKeySelect>(f_selectedQ7iDPlayerInfo.udkey), &Q7iDSetup::OnUDKeySelected);
}

void Q7iDSetup::OnUDKeySelected(Q7iDUDKeySelect&) {
  Connect(MakeRequest<VintPlayerKeyCreate>(f_selectedQ7iDPlayerInfo.udkey, f_selectedQ7iDPlayerInfo.zqkey),
          &Q7iDSetup::OnPlayerKeyCreated);
}

void Q7iDSetup::OnPlayerKeyCreated(VintPlayerKeyCreate&) {
  // Must come before the assignment below, so that the keys of the chosen game are the ones that
  // remain and get saved.
  if (f_takeover) ForgetPlayer();
  Keys() = {.udKey = f_selectedQ7iDPlayerInfo.udkey, .zqKey = f_selectedQ7iDPlayerInfo.zqkey, .linkConfirmed = true, .keyChanged = false};
  SaveAccountKeys();
  // Three endings: the device's own game gets its status updated first, a single game taken over
  // is announced since nobody asked about it, and one chosen from several was confirmed already.
  if (!f_takeover) UpdateStatus(&Q7iDSetup::TellSuccess);
  else if (f_q7iDPlayerInfoList.size() == 1)
    Ask<Q7iDDataConfirmDialog>(CHILD_MENU_PLAYER_SELECT_DECIDE, f_selectedQ7iDPlayerInfo, true);
  else TellSuccess();
}

void Q7iDSetup::TellSuccess() {
  for (const Define::SE sound : {Define::SE::HighScore, Define::SE::HighScoreCheer}) SOUND::SE().PLAY(+sound);
  Ask<OKDialog>(CHILD_MENU_LINK_SUCCESS,
                Data::GetText(f_takeover ? "NETWORK_Q7ID_LINKED_SUCCESS_RESTART" : "NETWORK_Q7ID_LINKED_SUCCESS", true));
}

void Q7iDSetup::UpdateStatus(void (Q7iDSetup::*next)()) {
  ConnectServer(MakeRequest<Q7iDStatusUpdate>(true), CallbackMethodConnectEnded::Once(this, [=, this](bool success, ErrorType errorType, int32_t) {
    // A failure is only noted in the connector; the next step follows either way.
    Q7iDConnector::Current().NoteEnd(success, errorType);
    (this->*next)();
  }), -1, Network::IconType::Small, false);
}

}  // namespace Orvane
