/*
 * Runs the backend requests from a queue, one after the other, with the front entry as the one in
 * progress. OnUpdate drives a phase: waiting starts the front, connecting polls it, and a finished
 * request leaves the queue before its callback runs. A failure leads to a delayed internal retry,
 * to an asset list request placed before a new try, or to a dialog whose answer retries, gives up
 * or restarts the game. The same update saves stamina and rested team changes, and answers from
 * the backend raise the flags for new revisions and a new day.
 */
#include "backend/requests/NetworkManager.h"

#include "analytics/HadoopLog.h"
#include "analytics/TeamChanges.h"
#include "assets/AssetListSaveData.h"
#include "assets/Resource.h"
#include "assets/SoundPlayers.h"
#include "backend/data/SaveResult.h"
#include "backend/data/ServerTime.h"
#include "backend/requests/CommonRequests.h"
#include "backend/requests/RequestRunner.h"
#include "engine/Device.h"
#include "engine/Numbers.h"
#include "engine/Touch.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/GameTime.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "online/KeloManager.h"
#include "player/BoardEntity.h"
#include "player/HomeEntities.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/ServerSaveData.h"
#include "repository/MasterData.h"
#include "repository/PlayerData.h"
#include "repository/PlayerDataRegularlyUpdate.h"
#include "rules/Flags.h"
#include "ui/Dialog.h"
#include "ui/Loading.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <algorithm>

namespace Orvane {

using namespace Network;
using engine::Json;

namespace {

constexpr std::string_view RAYCAST_LAYOUT = "MenuPrefabs/Subs/sub_common_raycast";
constexpr uint32_t PAUSE_MASK = 64;

/// Text `number` of a frame of error texts, with its place filled.
std::string Fill(std::string_view text, int32_t number, std::string_view value) { return Data::ReplaceText(text, number, value); }

void AskTime(NetworkManager& network) {
  network.RequestToServer(MakeRequest<Connector::ServerDateTimeGet>(), IconType::Small, true);
}

}  // namespace

NetworkManager::NetworkManager() : f_playerData(std::make_unique<PlayerData>()), f_masterData(std::make_unique<MasterData>()) {
  SetName("Network");
  SetPauseMask(PAUSE_MASK);
  SetPriority(Define::PRIORITY_NETWORK);
}
NetworkManager::~NetworkManager() = default;

void NetworkManager::OnAwake() {
  resource()->LoadRsPrefab(RAYCAST_LAYOUT, this);
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(RAYCAST_LAYOUT);
  f_menuSprite->SetRenderLayer(19);
  f_menuSprite->SetDrawPriority(MenuSprite::DRAW_PRIORITY_MAX);
  // The sprite stays invisible even when shown. KeepsTouchesAway asks whether it is shown, and
  // that is what blocks input during a request.
  f_menuSprite->SetAlpha(0);
  f_menuSprite->Hide();
  engine::World::Current().touches().isBusy = engine::Delegate<bool()>::Weak(this, [this] { return KeepsTouchesAway(); });

  f_wipe = AddTask(MakeTask<Wipe>(28, 2010, true), this);
  f_wipe->SetPauseMask(PAUSE_MASK);
  AddTask(MakeTask<HadoopLog>(), this);
  kelo = AddTask(MakeTask<KeloManager>(), this);
  CreateGameObject("RequestRunner", this)->AddComponent<RequestRunner>();
  AddTask(MakeTask<PlayerDataRegularlyUpdate>(), this);
}

// The queue

void NetworkManager::Queue(ServerConnectorInfo info) {
  // The default stands for no wish of the caller and is replaced here, so OpenIcon can use the
  // stored position as it is. Icon types other than Normal take the position of the small one.
  if (info.iconPositonByRatioY == DEFAULT_ICON_POSITION) {
    const auto size = info.iconType == IconType::Normal ? Loading::Size::Large : Loading::Size::Small;
    info.iconPositonByRatioY = Loading::GetDefaultPositionByRatio(Loading::Type::Network, size).y;
  }
  f_serverConnectorInfos.push_back(std::move(info));
}

/// Stamina that was spent has to be saved, or a restart would give it back. What has grown again goes along.
void NetworkManager::UpdateStamina() {
  const auto& home = Work().serverSaveData->home;
  if (!staminaUpdate || !home) return;
  const int64_t now = Work().GetUnixTime();
  for (const auto& ranking : Ranking::List()) {
    RankingEntity* entity = ranking->rankingEntity.get();
    if (entity == nullptr || ranking->info->type == Define::RankingType::Mini) continue;
    // Recovery runs in each update, but the dictionary is handed on for saving just when a value
    // really moved.
    const int32_t before = entity->GetStamina(true);
    entity->UpdateStaminaRecovery(now);
    if (entity->GetStamina(true) != before) f_playerData->Update(Work().serverSaveData->rankingDictionary);
  }
  home->UpdateStaminaRecovery(now);
  // The exchange keeps the new value and compares the old one. If 5 was kept and the stamina is
  // now 4, this update saves it. The next one compares 4 with 4 and does nothing.
  if (std::exchange(f_lastStamina, home->stamina()) != home->stamina()) f_playerData->Update(home);
}

/// Who arranges a team stays on its screen for long, and it is saved when he leaves: whatever ends the game before must not
/// cost him that.
void NetworkManager::SaveArrangement() {
  constexpr int32_t REST = 30;
  const ServerSaveData& player = *Work().serverSaveData;
  const auto hasChanged = [](const auto& dictionary) {
    return std::ranges::any_of(dictionary, [](const auto& entry) { return entry.second->GetNumDiffrences() > 0; });
  };
  const bool rests = CanSendAtOnce() && Flags().tutorialFinished &&
                     input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::None &&
                     (hasChanged(player.teamDictionary) || hasChanged(*player.boardDictionary));
  // Counts updates in a row without a touch, with an empty queue and with unsaved changes. A
  // single update that misses one of these starts again at 0. With REST at 30, the 31st in a row
  // sends.
  f_arrangementTime = rests ? f_arrangementTime + 1 : 0;
  if (f_arrangementTime <= REST) return;
  f_arrangementTime = 0;
  AddTeamChanges();
  f_playerData->SendAtOnce({&player.teamDictionary, &player.boardDictionary});
}

void NetworkManager::OnUpdate() {
  UpdateStamina();
  SaveArrangement();
  switch (GetPhase()) {
    case PHASE_WAIT:
      // While f_connectEnabled is false the requests stay queued and are started once it is set
      // again.
      if (!f_serverConnectorInfos.empty() && f_connectEnabled) {
        StartHead();
      } else if (GetPhaseTime() == 0) {
        // Reached in the first update of the phase when nothing can start. If another request
        // follows at once, StartHead runs instead and the icon does not flicker between the two.
        if (f_menuSprite) f_menuSprite->Hide();
        if (f_iconType != IconType::None) CloseIcon();
      }
      break;
    case PHASE_CONNECT: UpdateConnect(); break;
    case PHASE_RETRY_WAIT: {
      const engine::Own<ServerConnector> head = f_serverConnectorInfos.front().serverConnector;
      const Failure* failure = head->GetFailure();
      // The failure may come from a child request that counts its own tries, so the higher count
      // decides. With 0 for the head and 2 for the child, the wait is twice RETRY_INTERVAL_TIME.
      const int32_t tries =
          std::max(head->f_internalRetryCounter, failure && failure->connector ? failure->connector->f_internalRetryCounter : 0);
      if (GetPhaseTime() < tries * RETRY_INTERVAL_TIME) break;
      SetPhase(PHASE_CONNECT);
      head->RetryOfInternal();
      break;
    }
    case PHASE_RESTART: UpdateRestart(); break;
    case PHASE_OK_DIALOG:
    case PHASE_YES_NO_DIALOG: UpdateDialog(); break;
    default: break;
  }
}

void NetworkManager::StartHead() {
  // A copy, because StartConnect may leave the queue empty, as the check below allows for, and a
  // reference into it would then dangle.
  const ServerConnectorInfo head = f_serverConnectorInfos.front();
  if (f_menuSprite) {
    if (head.pause) f_menuSprite->Show();
    else f_menuSprite->Hide();
  }
  // Set before the request starts. Should it be cancelled while starting, LetGoOfHead goes back to
  // PHASE_WAIT, and setting the phase afterwards would undo that.
  SetPhase(PHASE_CONNECT);
  ServerConnector& request = *head.serverConnector;
  request.StartConnect(Work().GetUnixTime(), f_playerDataUpdateSkipped);
  // No icon for a request that is already gone or that succeeded without waiting. One that failed
  // at once still gets its icon, and UpdateConnect decides what follows.
  if (f_serverConnectorInfos.empty() || (!request.f_running && request.IsSuccess())) return;
  OpenIcon();
}

void NetworkManager::OpenIcon() {
  const ServerConnectorInfo& head = f_serverConnectorInfos.front();
  // Remembered even when there is no loading display, since OnUpdate reads it to decide whether an
  // icon has to be closed.
  f_iconType = head.iconType;
  if (!Work().loading) return;
  if (f_iconType == IconType::None) Work().loading->Close();
  else
    Work().loading->Open(Loading::Type::Network, f_iconType == IconType::Normal ? Loading::Size::Large : Loading::Size::Small,
                         head.iconPositonByRatioY);
}

void NetworkManager::CloseIcon() {
  f_iconType = IconType::None;
  if (Work().loading) Work().loading->Close();
}

void NetworkManager::UpdateConnect() {
  // Holds the request itself, which has to outlive its queue entry when EndConnect erases that.
  const engine::Own<ServerConnector> head = f_serverConnectorInfos.front().serverConnector;
  if (head->f_running) return;
  if (head->IsSuccess()) {
    // Has to happen before EndConnect, so that the callback already finds the new revision.
    if (head->apiType == ApiType::AssetListGet) UpdateCurrenAssetRevision();
    return EndConnect(false);
  }
  // The flag is used up here. A later failure has to set it again, or it goes on to the cases
  // below.
  if (std::exchange(head->f_internalRetry, false)) return SetPhase(PHASE_RETRY_WAIT);
  // Nobody reads of it in the midst of a match: it is asked again once the queue goes on.
  if (!f_connectEnabled) return SetPhase(PHASE_WAIT);

  const ErrorInfo& info = head->GetFailure()->info;
  // Outdated assets are no matter for the player: the list is fetched and the request tried again,
  // without a dialog.
  if (info.code == ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_UPDATE_ASSET_DATA)) return InsertAssetListUpdate();
  // The flag is raised in addition to the dialog, which still appears.
  if (info.code == TalliskErrorId::APPLICATION_UNDER_MAINTENANCE) maintenanceEnabled = true;
  CloseIcon();
  SetPhase(info.dialogType == DialogType::YesNo ? PHASE_YES_NO_DIALOG : PHASE_OK_DIALOG);
}

// Moves the failed request to the end of the queue, behind a fresh AssetListGet, so that the list
// is compared before it runs again. A failed request that stood alone leaves the list request in
// front and itself second. Whatever is then in front is started here and not through StartHead, so
// the menu sprite stays as it was.
void NetworkManager::InsertAssetListUpdate() {
  ServerConnectorInfo failed = std::move(f_serverConnectorInfos.front());
  f_serverConnectorInfos.erase(f_serverConnectorInfos.begin());
  RequestToServer(MakeRequest<Connector::AssetListGet>(Connector::AssetListGet::Mode::ComparisionOnly), IconType::Small, true);
  f_serverConnectorInfos.push_back(std::move(failed));
  const engine::Own<ServerConnector> head = f_serverConnectorInfos.front().serverConnector;
  SetPhase(PHASE_CONNECT, true);
  head->StartConnect(Work().GetUnixTime(), false);
}

void NetworkManager::EndConnect(bool removeAll) {
  // The entry is copied and erased before its callback runs, so that the callback can queue
  // further requests without disturbing it.
  const ServerConnectorInfo head = f_serverConnectorInfos.front();
  f_serverConnectorInfos.erase(f_serverConnectorInfos.begin());
  std::vector<ServerConnectorInfo> dropped;
  if (removeAll) {
    // Copied before DropQueue clears the list. DropQueue may queue a new request for the time, and
    // that one must not be told below that it was dropped.
    dropped = f_serverConnectorInfos;
    DropQueue();
    if (HadoopLog* log = HadoopLog::Current()) log->RemoveAllLog();
  }
  head.serverConnector->f_connecting = false;
  // Comes before the callbacks, which find the manager ready for the next request.
  SetPhase(PHASE_WAIT);
  const ErrorType errorType = head.serverConnector->GetErrorType();
  head.callabackMethod(head.serverConnector->IsSuccess(), errorType, head.connectionNumber);
  // Screens keep their buttons closed until they hear of their own request. When the game begins anew, all of them go.
  if (errorType == ErrorType::Restart) return;
  // Dropped requests hear of no success but also of no error, since the fault was not theirs.
  for (const ServerConnectorInfo& info : dropped) info.callabackMethod(false, ErrorType::None, info.connectionNumber);
}

void NetworkManager::DropQueue() {
  // Has to be looked up while the entries are still there.
  const bool timeAsked = std::ranges::any_of(f_serverConnectorInfos, [](const ServerConnectorInfo& info) {
    return info.serverConnector->apiType == ApiType::ServerDateTimeGet;
  });
  // Who asks instead of being called back learns that it is over, without success.
  for (const ServerConnectorInfo& info : f_serverConnectorInfos) info.serverConnector->f_connecting = false;
  // Cleared before AskTime, whose new request would otherwise be swept away with the old ones.
  f_serverConnectorInfos.clear();
  // The clock stands since the game has rested. Nobody means that who gives up something else.
  if (timeAsked && serverTimeGetInisialized && !Work().timeUpdateEnabled) AskTime(*this);
}

// With a dialog open the touches have to come through, or it could not be answered.
bool NetworkManager::KeepsTouchesAway() const { return f_menuSprite && f_menuSprite->IsShown() && f_dialog == nullptr; }

bool NetworkManager::IsQueued(const ServerConnector& request) const {
  return std::ranges::any_of(f_serverConnectorInfos,
                             [&](const ServerConnectorInfo& info) { return info.serverConnector.get() == &request; });
}

// Gives up the whole queue. Unlike EndConnect it calls no callback, so whoever cancels has to deal
// with the waiting screens himself.
void NetworkManager::CancelConnect() {
  if (!f_serverConnectorInfos.empty()) f_serverConnectorInfos.front().serverConnector->Cancel();
  DropQueue();
  LetGoOfHead();
}

// Does nothing for a request that is not queued. One that still waits is just taken out, and the
// phase stays, because it belongs to the front entry. As above, no callback is called.
void NetworkManager::CancelConnect(ServerConnector& request) {
  const auto found = std::ranges::find(f_serverConnectorInfos, &request, [](const auto& info) { return info.serverConnector.get(); });
  if (found == f_serverConnectorInfos.end()) return;
  // Asked before the erase, which makes the iterator invalid.
  const bool head = found == f_serverConnectorInfos.begin();
  request.Cancel();
  request.f_connecting = false;
  f_serverConnectorInfos.erase(found);
  if (head) LetGoOfHead();
}

void NetworkManager::LetGoOfHead() {
  // The game begins anew, or has ended for good, whoever gives up what.
  if (GetPhase() == PHASE_RESTART || GetPhase() == PHASE_TERMINATED) return;
  // Its question has become pointless.
  if (const engine::Own<Dialog> dialog = std::exchange(f_dialog, nullptr)) {
    // UpdateDialog had switched the buttons on for the dialog. An answered dialog has already put
    // this back in OnDialogPressed, and doing it twice would disable them once too often.
    if (!f_dialogAnswered && !f_graphicButtonEnabled) graphic()->DisableButton(false);
    dialog->Close();
  }
  SetPhase(PHASE_WAIT);
}

// Error dialogs

void NetworkManager::UpdateDialog() {
  const engine::Own<ServerConnector> head = f_serverConnectorInfos.front().serverConnector;
  // A copy, since the calls below can start the request anew or end it while the failure is still
  // needed.
  const Failure failure = *head->GetFailure();
  const bool yesNo = GetPhase() == PHASE_YES_NO_DIALOG;
  if (GetPhaseTime() == 0 && !f_dialog) {
    // The state before the dialog is kept, so that closing it disables the buttons again just
    // where they were disabled.
    f_graphicButtonEnabled = graphic()->IsButtonEnabled();
    if (!f_graphicButtonEnabled) graphic()->EnableButton();
    const std::string text = GetErrorDialogText(failure);
    if (yesNo) f_dialog = MakeTask<NetworkYesNoDialog>(text);
    else f_dialog = MakeTask<NetworkOKDialog>(text, failure.info.code.kind != ErrorCode::Kind::CustomError);
    AddTask(f_dialog, this);
    f_dialog->DisableAutoClose();
    f_dialog->EnableBase();
    f_dialogAnswered = false;
    // Whoever has pressed something has not seen it yet.
    engine::World::Current().touches().CancelAll();
    return;
  }
  // An OK dialog has one answer, which counts as yes. The button is read again after the dialog
  // has closed, so press and close arrive at the same behavior.
  const bool yes = !yesNo || f_dialog->GetSelectedButton() == Dialog::Button::Yes;
  const Behavior behavior = yes ? failure.info.YesBehavior() : failure.info.NoBehavior();
  // An answer works in two steps: OnDialogPressed acts while the dialog is still open, and
  // OnDialogClosed once it has gone.
  if (f_dialog->IsExited()) {
    f_dialog = nullptr;
    OnDialogClosed(behavior);
  } else if (!f_dialogAnswered && f_dialog->GetSelectedButton() != Dialog::Button::None) {
    OnDialogPressed(behavior);
  }
}

void NetworkManager::OnDialogPressed(const Behavior& behavior) {
  if (behavior.type == BehaviorType::ApplicationForcedUpdate) {
    // The player may come back from the store and press again.
    engine::Device::Current().Do(engine::Device::Action::OpenAddress, "market://details?id=soccer");
    // Without this the button would still count as pressed, and the store would be opened again in
    // the next update. As f_dialogAnswered stays false, a new press is heard.
    f_dialog->ResetSelectedButton();
    return;
  }
  // Keeps the same press from being handled again in the updates during which the dialog closes.
  f_dialogAnswered = true;
  if (!f_graphicButtonEnabled) graphic()->DisableButton(false);
  switch (behavior.type) {
    case BehaviorType::Restert:
      // Set before EndConnect, which hands the type to the callback and leaves the dropped
      // requests uncalled when it is Restart.
      f_serverConnectorInfos.front().serverConnector->f_errorType = behavior.errorType;
      EndConnect(true);
      // Must follow EndConnect, which sets PHASE_WAIT. The dialog stays open until UpdateRestart
      // removes it after the fade.
      SetPhase(PHASE_RESTART);
      break;
    // The dialog stays: there is nothing left but to leave the game.
    case BehaviorType::ForcedTemination: SetPhase(PHASE_TERMINATED); break;
    default: f_dialog->Close(); break;
  }
}

void NetworkManager::OnDialogClosed(const Behavior& behavior) {
  const engine::Own<ServerConnector> head = f_serverConnectorInfos.front().serverConnector;
  switch (behavior.type) {
    case BehaviorType::None:
      // EndConnect reads the type for the callback, so it has to be set first. Giving up one
      // request this way drops those behind it too.
      head->f_errorType = behavior.errorType;
      return EndConnect(true);
    case BehaviorType::Retry:
      // The icon was closed for the dialog and comes back. The phase is set before the request
      // goes on, for the same reason as in StartHead.
      ReturnToConnect();
      return head->Retry();
    case BehaviorType::InterruptHandling:
      ReturnToConnect();
      return head->InterruptHandling(behavior.transitionDestination);
    default: break;
  }
}

void NetworkManager::ReturnToConnect() {
  OpenIcon();
  SetPhase(PHASE_CONNECT);
}

void NetworkManager::UpdateRestart() {
  // The first update starts the fade and the following ones wait for it, so the tasks are torn
  // down behind a covered screen.
  if (GetPhaseTime() == 0) return f_wipe->FadeOut(Wipe::PlayTime::Normal);
  if (f_wipe->IsPlaying()) return;
  if (f_dialog) f_dialog->Exit();
  f_dialog = nullptr;
  SOUND::SE().STOP_ALL();
  CloseIcon();
  // The game's wipe is blanked before the manager's own one is hidden, so the screen does not open
  // between the two.
  if (Work().wipe) Work().wipe->Blank();
  f_wipe->Hide(Wipe::Type::Normal);
  // The manager is put back to waiting before the tasks are made to exit, as the last step.
  SetPhase(PHASE_WAIT);
  taskManager()->ForceExitAll();
}

// Picks the text by rank: a cleared account first, then trouble with the storage, then an unfit
// server, then the text of the error itself. What is left is put into a frame, with the body in
// place 0 and, for most kinds, a code in place 1.
std::string NetworkManager::GetErrorDialogText(const Failure& failure) const {
  using Kind = ErrorCode::Kind;
  const ErrorInfo& info = failure.info;
  if (info.apiType == ApiType::UserDataClear) return Data::GetText("NETWORK_ERROR_PLEASE_RESTART_TEXT", true);
  const bool starting =
      info.apiType == ApiType::NetworkReadyUpInitSetting || info.apiType == ApiType::NetworkReadyUpMaintenanceCheck;
  // May stay empty here. The general text is filled in further down, after the storage and server
  // cases have had their turn.
  std::string body = info.textID.empty() ? "" : Data::GetText(info.textID, true);
  if (starting && info.code == ErrorCode::Custom(ServerConnector::CUSTOM_ERROR_ID_MAINTENANCE))
    body = Fill(Data::GetText("NETWORK_ERROR_MAINTENANCE", true), 0, maintenanceText);
  // The embedded service answers, but cannot get at the saves: no fault of the connection.
  constexpr std::pair<std::string_view, std::string_view> STORAGE[] = {{"full", "NETWORK_ERROR_STORAGE_FULL"},
                                                                       {"unwritable", "NETWORK_ERROR_STORAGE_UNWRITABLE"},
                                                                       {"newer", "NETWORK_ERROR_STORAGE_NEWER"},
                                                                       {"damaged", "NETWORK_ERROR_STORAGE_DAMAGED"}};
  for (const auto& [kind, textID] : STORAGE)
    if (failure.detail["storage"].AsText() == kind) return Data::GetText(textID, true);
  // There is a server for many, but not for this game.
  constexpr std::pair<std::string_view, std::string_view> SERVER[] = {{"other", "NETWORK_ERROR_SERVER_OTHER"},
                                                                      {"word", "NETWORK_ERROR_SERVER_WORD"},
                                                                      {"newer", "NETWORK_ERROR_SERVER_NEWER"},
                                                                      {"older", "NETWORK_ERROR_SERVER_OLDER"}};
  for (const auto& [reason, textID] : SERVER)
    if (failure.detail["server"].AsText() == reason) return Data::GetText(textID, true);
  if (body.empty()) body = Data::GetText("NETWORK_ERROR_PERMANENT_NONE", true);

  if (info.code.kind == Kind::Q7iDError && Flags().storeReviewed && body.find("SORELL") != std::string::npos)
    body = Data::GetText("NETWORK_ERROR_Q7ID_PLAYER_RETRY_EXIST_ZQKEY", true);
  // What has a title of its own is no riddle that a number would help with.
  if (body.starts_with("<title>")) return body;
  // Custom errors have a frame of their own, but they are filled like the rest.
  const bool custom = info.code.kind == Kind::CustomError;
  const std::string text = Fill(Data::GetText(custom ? "NETWORK_ERROR_TEXT_CUSTOM" : "NETWORK_ERROR_TEXT", true), 0, body);
  // D5 pads the number to five digits, so 42 is shown as 00042. This kind shows no number for the
  // kind itself.
  if (info.code.kind == Kind::Q7iDError) return Fill(text, 1, engine::ToText(info.code.number, "D5"));
  const bool numbered = custom || info.code.kind == Kind::TalliskException;
  // The code has two parts, the number of the kind and the number of the error. A KeloError leaves
  // the first part empty.
  std::string code = Fill(Data::GetText("NETWORK_ERROR_TEXT_PARAM", true), 0,
                          info.code.kind == Kind::KeloError ? "" : engine::ToText(static_cast<int32_t>(info.code.kind)));
  // Kinds without a usable number of their own show the text that came with the failure.
  code = Fill(code, 1, numbered ? engine::ToText(info.code.number) : failure.viewErrorCodeText);
  return Fill(text, 1, code);
}

// What answers tell

void NetworkManager::AnalyzeRevision(const Json& reply) {
  // 0 is never.
  if (const auto end = KvSystem::ReplyNumber(reply["TALLISK_SERVICE_END"]))
    KvSystem::ServerTime::Instance().serviceEnd = *end == 0 ? std::numeric_limits<int64_t>::max() : *end;
  // Without a master revision the answer says nothing about revisions or the date. The end of
  // service above is taken all the same.
  if (reply["TALLISK_CURRENT_MASTER_REVISION"].IsNull()) return;
  SetLatestRevision(KvSystem::ReplyText(reply["TALLISK_CURRENT_MASTER_REVISION"]),
                    KvSystem::ReplyText(reply["TALLISK_CURRENT_ASSET_REVISION"]));
  // A missing date becomes 0, which SetLatestDate passes over.
  SetLatestDate(KvSystem::ReplyNumber(reply["TALLISK_CURRENT_DATE_TIME"]).value_or(0));
}

void NetworkManager::AnalyzeRevision(const KvSystem::TalliskResponseBase& reply) {
  SetLatestRevision(reply.MasterVersion, reply.AssetVersion);
  SetLatestDate(reply.ServerTimestamp);
}

void NetworkManager::SetLatestRevision(const std::string& latestMasterRevision, const std::string& latestAssetRevision) {
  // An answer that was kept tells of a past that is over.
  const auto take = [](std::string& latest, const std::string& told) {
    const auto before = engine::ParseNumber<int64_t>(latest), now = engine::ParseNumber<int64_t>(told);
    // With 120 known, 118 is ignored and 121 is taken. If one of the two is not a number they
    // cannot be ordered, and the new text wins. An empty one leaves the known revision alone.
    if (!told.empty() && (!before || !now || *now >= *before)) latest = told;
  };
  take(f_latestMasterRevision, latestMasterRevision);
  take(f_latestAssetRevision, latestAssetRevision);
  // An empty side means not known yet, which must not count as an update.
  const auto differ = [](const std::string& current, const std::string& latest) {
    return !current.empty() && !latest.empty() && current != latest;
  };
  // The flags are raised here but not lowered: an answer without news must not hide an update that
  // is still to be made.
  f_masterRevisionUpdateExist |= differ(f_masterRevision, f_latestMasterRevision);
  f_assetRevisionUpdateExist |= differ(Work().assetListSaveData->assetData.assetRevision, f_latestAssetRevision);
}

void NetworkManager::SetLatestDate(int64_t latestUnixTime) {
  // 0 on either side means the time is not known. The flag then stays until UpdateNetxtDayDateTime
  // sets the next boundary.
  if (latestUnixTime != 0 && f_nextDayDateTime != 0 && latestUnixTime >= f_nextDayDateTime) f_dateChanged = true;
}

void NetworkManager::UpdateCurrentMasterRevision(const std::string& masterRevision) {
  f_masterRevision = masterRevision;
  // Holds until the next answer: if the latest known revision still differs from this one,
  // SetLatestRevision raises the flag again.
  f_masterRevisionUpdateExist = false;
}

void NetworkManager::UpdateNetxtDayDateTime(int64_t dateTime) {
  f_nextDayDateTime = dateTime;
  f_dateChanged = false;
}

void NetworkManager::SetBalances(const std::vector<KvSystem::Balance>& balances) {
  // The backend sends totals and not changes, so the same answer taken twice does no harm.
  for (const KvSystem::Balance& balance : balances) Work().serverSaveData->SetServerGameMoney(balance.CurrencyId, balance.Total);
}

/// While a request runs, its second try must stay the last one that the backend knows.
bool NetworkManager::CanSendAtOnce() const {
  return Screens().home && f_serverConnectorInfos.empty() && !f_playerDataUpdateSkipped;
}

/// The time away is the backend's to tell. Phones end games that rest without a word.
void NetworkManager::OnSuspend() {
  // Stands before the check below, because the clock has to stop even when nothing can be sent.
  // DropQueue looks at this to see whether the time must be asked again.
  if (serverTimeGetInisialized) Work().timeUpdateEnabled = false;
  if (!CanSendAtOnce()) return;
  AddTeamChanges();
  f_playerData->SendAtOnce();
}

void NetworkManager::OnResume() {
  if (serverTimeGetInisialized) {
    // Nobody is asked before the end of a match, and its prizes are dated: the phone has counted the time away.
    if (!f_connectEnabled) {
      // The time away is added before the clock runs on.
      AdvanceGameClock();
      Work().timeUpdateEnabled = true;
    }
    // Also asked during a match. The request then waits in the queue until connecting is enabled
    // again, and the phone's own count serves until the answer comes.
    AskTime(*this);
  }
  // Perhaps a match waits.
  if (Screens().home) kelo->ConnectReturnProcessing();
}

}  // namespace Orvane
