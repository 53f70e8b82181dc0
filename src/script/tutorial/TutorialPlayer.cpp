/*
 * Takes one lesson at a time through loading, playing and saving, and locks or frees the controls
 * around it. Play checks the lesson and sets the controls; OnUpdate then lets Load make the
 * script's task, UpdatePlay wait for its end, UpdateNetwork record the lesson, and OnSaved unlock
 * the screen or start what follows. Events and buttons go to the running script, while an event
 * that finds none may start a lesson. f_info outlives its lesson, because later events are still
 * judged by it. The dark cover and the skip button have updates of their own, apart from the
 * phases.
 */
#include "script/tutorial/TutorialPlayer.h"

#include "analytics/AdjustHelper.h"
#include "analytics/HadoopLog.h"
#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "engine/ContentFolder.h"
#include "framework/Define.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Stages.h"
#include "player/NewPlayer.h"
#include "player/ProfileEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "rules/GameInfo.h"
#include "screens/home/Home.h"
#include "script/Script.h"
#include "script/ScriptPlayer.h"
#include "script/ScriptSprites.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

#include <utility>

namespace Orvane {

using TUTORIAL::BUTTON;
using TUTORIAL::EVENT;
using TUTORIAL::TYPE;

namespace {

constexpr int32_t MOVE_TIME_BACK_GROUND = 5;
constexpr float ALPHA_BACK_GROUND = 0.5f;

/// Whoever makes them true tells so in the same save: the end of the match, the new friends, the team.
bool IsClearedElsewhere(TYPE type) {
  return type == TYPE::PLAYABLE || type == TYPE::GACHA_1 || type == TYPE::GACHA_3 || type == TYPE::TEAM;
}

/// How far new players come: the numbers that the log has for it. Scripts tell of the steps between.
enum class LOG : int32_t { None = -1, OP_FINISHED = 0, PLAYABLE_FINISHED = 12, GACHA_1_FINISHED = 13, GACHA_2_FINISHED = 15, GACHA_3_FINISHED = 16, ED_FINISHED = 24 };

// Types without a number of their own give None, and ClearTutorial then adds nothing to the log.
LOG GetLog(TYPE type) {
  switch (type) {
    case TYPE::OPENING: return LOG::OP_FINISHED;
    case TYPE::PLAYABLE: return LOG::PLAYABLE_FINISHED;
    case TYPE::GACHA_1: return LOG::GACHA_1_FINISHED;
    case TYPE::GACHA_2: return LOG::GACHA_2_FINISHED;
    case TYPE::GACHA_3: return LOG::GACHA_3_FINISHED;
    case TYPE::ENDING: return LOG::ED_FINISHED;
    default: return LOG::None;
  }
}

/// Not every lesson is worth a save of its own. But the next one of any screen takes it along, or it would be given again.
void Remember(const TUTORIAL::INFO& info) {
  Work().serverSaveData->tutorialDictionary.Add(info.ID, std::make_shared<TutorialEntity>(info.ID, Entity::SavePriority::High));
}

}  // namespace

// Life

void TutorialPlayer::OnAwake() {
  SetName("TutorialPlayer");
  SetPriority(DEFAULT_PRIORITY - 1);
  SetPauseMask(PAUSE_MASK_SYSTEM);
}

void TutorialPlayer::OnStart() {
  f_backGround = AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_SCRIPT, 0, false));
  f_backGround->SetName("TutorialBackGround");
  f_backGround->SetPauseMask(PAUSE_MASK_SYSTEM);
  f_backGround->SetColor(Color::black(), Wipe::Type::Normal);
  f_backGround->SetFocusHoleShapeType(PinHoleShapeType::Circle);
  f_backGround->SetFocusPosition(engine::Vector2());
  // At size 0 the hole is shut, and the cover is whole until a size is set.
  f_backGround->SetFocusHoleSize(0);
  f_backGround->SetFocusHoleBlurThick(0);
  // The cover only darkens; touches reach what lies beneath.
  f_backGround->DisableRaycastTarget();
}

void TutorialPlayer::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: Load(); break;
    case PHASE_PLAY: UpdatePlay(); break;
    case PHASE_NETWORK: UpdateNetwork(); break;
    default: break;
  }
  // Both run in any phase, since each has its own flag that stays set until its animation or fade
  // is over.
  if (f_updateSkipButton) UpdateSkipButton();
  if (f_updateBackGround) UpdateBackGround();
}

// A lesson

void TutorialPlayer::Play(const TUTORIAL::INFO* info) {
  // A lesson over a screen is given until it is remembered; one of a match can be given again.
  if (info == nullptr || (info->IsMenu() && PlayedTutorial(info->TYPE))) return;
  // Tested before Stop, so that a lesson without a script leaves the running one alone.
  if (!engine::ExistsContentFile(Script::GetFileName(info->ID, Script::FileType::Script) + ".bytes")) return;
  Stop(false);
  f_info = info;
  // For a new player the back key goes off here, and OnSaved puts it on again after ENDING.
  // Whoever has finished the tutorial keeps it.
  if (!Flags().tutorialFinished && info->IsMenu()) taskManager()->DisableBackKey();
  info->IsMenu() ? DisableControl(false) : EnableControl();
  SetPhase(PHASE_LOAD, true);
}

// Records nothing: a lesson stopped midway does not count as played unless it was cleared apart
// from this.
void TutorialPlayer::Stop(bool enabledControl) {
  EndScript();
  if (enabledControl) EnableControl();
  SetPhase(PHASE_IDLE);
}

void TutorialPlayer::EndScript() {
  // The member is emptied before Exit runs, so whatever Exit sets off finds no script here.
  if (ScriptPlayer* script = std::exchange(f_scriptPlayer, nullptr)) script->Exit();
  // The cover is null until OnStart, and the two sprites below are until Load has made them, but
  // Stop can come earlier.
  if (f_backGround != nullptr) {
    HideBackSprite();
    f_backGround->HideFocusHoleLine();
    f_backGround->SetFocusHoleSize(0);
  }
  for (MenuSprite* sprite : {f_letterBox.get(), f_skipButton.get()})
    if (sprite != nullptr) sprite->Hide();
}

bool TutorialPlayer::IsLoading() const {
  return GetPhase() == PHASE_LOAD || (f_scriptPlayer != nullptr && f_scriptPlayer->IsLoading());
}

void TutorialPlayer::Load() {
  // The sprites are kept, so only the first lesson waits for the prefabs; a later one makes its
  // script at once.
  if (f_letterBox == nullptr) {
    if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab({ScriptSprites::LETTER_BOX, ScriptSprites::SKIP}, this);
    if (resourceLoader()->IsLoading(this)) return;
    f_letterBox = ScriptSprites::AddLetterBox(*this, "TutorialLetterBox");
    f_skipButton = ScriptSprites::AddSkipButton(*this, "TutorialSkip");
    f_skipButton->PlayAnimation("idle");
  }
  f_scriptPlayer = AddTask(MakeTask<ScriptPlayer>(f_info->ID));
  f_scriptPlayer->SetPauseMask(PAUSE_MASK_SYSTEM);
  SetPhase(PHASE_PLAY);
}

void TutorialPlayer::UpdatePlay() {
  if (GetPhaseTime() == 0) {
    // Has to come after the DisableControl in Play, which empties the list of allowed buttons.
    if (f_info->IsMenu()) graphic()->AddButtonNotToDisable(f_skipButton);
    MenuSprite* cover = Work().overMenuSprite;
    // Noted only when the sprite was in sight, so that OnSaved does not bring up one that was
    // hidden already.
    f_hideOverMenuSprite = f_info->TYPE == TYPE::HOME && cover != nullptr && cover->IsShown();
    if (f_hideOverMenuSprite) cover->Hide();
    return;
  }
  // A script that is gone counts as finished too.
  if (f_scriptPlayer != nullptr && f_scriptPlayer->IsPlaying()) return;
  if (ScriptPlayer* script = std::exchange(f_scriptPlayer, nullptr)) script->Exit();
  SetPhase(PHASE_NETWORK);
}

void TutorialPlayer::UpdateNetwork() {
  if (GetPhaseTime() == 0) {
    if (!IsClearedElsewhere(f_info->TYPE)) ClearTutorial(f_info->TYPE, true);
    return;
  }
  // When nothing was requested there is no connector, and the lesson ends on this second pass.
  if (f_serverConnector && f_serverConnector->IsConnecting()) return;
  f_serverConnector = nullptr;
  SetPhase(PHASE_IDLE);
  OnSaved();
}

void TutorialPlayer::OnSaved() {
  // Cuts a running fade short. MENU_MOVED is not sent then, as UpdateBackGround sends it only at
  // the end of a fade.
  if (f_updateBackGround) HideBackSprite();
  if (std::exchange(f_hideOverMenuSprite, false)) Work().overMenuSprite->Show();
  if (Flags().tutorialFinished || !f_info->IsMenu()) return EnableControl();
  switch (f_info->TYPE) {
    case TYPE::ENDING:
      Flags().tutorialFinished = true;
      AdjustHelper::SendEvent(AdjustHelper::EventType::TutorialFinish);
      taskManager()->EnableBackKey();
      return EnableControl();
    // The draw goes on. Its end saves the new friends.
    case TYPE::GACHA_3: return PlayedTutorial(TYPE::GACHA_3) ? Play(TYPE::TEAM) : EnableControl();
    // Between required lessons the screen stays locked, with only the system button allowed.
    default: return DisableControl(!PlayedTutorial(TYPE::GACHA_1));
  }
}

// What the player has learned

bool TutorialPlayer::PlayedTutorial(TYPE type) {
  // Asks the data at hand, so a lesson counts as played from Remember on, before a save has gone
  // through.
  return Work().serverSaveData->tutorialDictionary.Contains(TUTORIAL::ID_GET(type));
}

void TutorialPlayer::ClearTutorial(TYPE type, bool saveData) {
  const TUTORIAL::INFO* info = TUTORIAL::INFO_GET(type);
  // Remember makes this test fail the next time, so the log entry, the first friends and the first
  // team are not given twice.
  if (info == nullptr || PlayedTutorial(type)) return;
  Remember(*info);
  if (const LOG log = GetLog(type); log != LOG::None) HadoopLog::Add(HadoopLog::LogType::TutorialClear, {+log});
  if (type == TYPE::GACHA_1) GiveFirstFriends();
  if (type == TYPE::TEAM) FormFirstTeam();
  // What is not requested here waits in the dictionary for a later save. Where a request is made,
  // Remember has already run, so the entry is there before it.
  if (!saveData || info->SAVE_PRIORITY != Entity::SavePriority::High) return;
  f_serverConnector = Work().network->RequestToServer(Network::MakeRequest<Network::Connector::PlayerDataUpdate>(),
                                                      Network::IconType::Normal, true);
}

void TutorialPlayer::ClearAll() {
  // Only remembers: there is no log entry, no friends or team, and no request of its own.
  for (const TUTORIAL::INFO* info : TUTORIAL::INFO_LIST_GET(TUTORIAL::GET_MODE::ALL))
    if (info->MODE != TUTORIAL::MODE::STAGE && !PlayedTutorial(info->TYPE)) Remember(*info);
  Flags().tutorialFinished = true;
}

// What happens around it

void TutorialPlayer::OnEventRecieved(EVENT eventType) {
  // Whatever is locked, a dialog of the system can be answered.
  if (eventType == EVENT::SYSTEM_DIALOG_OPENED || eventType == EVENT::SYSTEM_DIALOG_CLOSED) {
    const bool opened = eventType == EVENT::SYSTEM_DIALOG_OPENED;
    // The list counts while buttons are off. A dialog's button is put on it for as long as the
    // dialog is open, and the script stands still meanwhile.
    if (!graphic()->IsButtonEnabled())
      opened ? graphic()->AddButtonNotToDisable(+BUTTON::SYSTEM) : graphic()->RemoveButtonNotToDisable(+BUTTON::SYSTEM);
    if (f_scriptPlayer != nullptr) opened ? f_scriptPlayer->DisableUpdate() : f_scriptPlayer->EnableUpdate();
    // Whoever has been answered locks what was locked before, and the lesson may have ended meanwhile. The first draw goes on after its own.
    else if (!opened && !IsPlaying() && (Flags().tutorialFinished || (f_info != nullptr && f_info->TYPE == TYPE::GACHA_3))) EnableControl();
    return;
  }
  // Nobody goes back from the first draw, but from the cards that it opens over itself. Its lesson may have been told by then.
  if (f_info != nullptr && f_info->TYPE == TYPE::GACHA_3 && !Flags().tutorialFinished) {
    if (eventType == EVENT::CHILD_MENU_CREATE) taskManager()->EnableBackKey();
    if (eventType == EVENT::CHILD_MENU_EXIT) taskManager()->DisableBackKey();
  }
  // A running script takes the event for itself, so no other lesson can start over it from here.
  if (f_scriptPlayer != nullptr) return f_scriptPlayer->RecievedEventTypes(eventType);
  // On the home screen of a new player events start no lesson; they only lock or free the
  // controls.
  if (!Flags().tutorialFinished && Screens().home != nullptr) return OnEventOfHome(eventType);
  if (eventType != EVENT::NONE) Play(TUTORIAL::INFO_GET(eventType));
}

/// Before the first match the map has one thing to touch: the square of that match.
void TutorialPlayer::OnEventOfHome(EVENT eventType) {
  if (Screens().home->GetCurrentScene() != Home::Scene::Story) return;
  const bool closes = eventType == EVENT::MAP_OPEN || eventType == EVENT::STAGE_DETAIL_CLOSE,
             opens = eventType == EVENT::STAGE_DETAIL_OPEN;
  if (!PlayedTutorial(TYPE::PLAYABLE) && (closes || opens)) {
    // Opening the details frees the buttons and the back key; closing them, or opening the map,
    // locks both again.
    opens ? EnableControl() : DisableControl(true);
    opens ? taskManager()->EnableBackKey() : taskManager()->DisableBackKey();
  } else if (eventType == EVENT::DIALOG_OPEN && PlayedTutorial(TYPE::PLAYABLE) && !PlayedTutorial(TYPE::GACHA_3)) {
    // Between the first match and GACHA_3 a dialog of the map has to be usable, so it frees both
    // as well.
    EnableControl();
    taskManager()->EnableBackKey();
  }
}

void TutorialPlayer::OnRecievedButtonStatus(const ButtonEventInfo& eventInfo, ButtonStatus buttonStatus) {
  if (buttonStatus != ButtonStatus::DecidedEnd) return;
  if (f_scriptPlayer == nullptr) return;
  f_scriptPlayer->RecievedDecidedButton(BUTTON(eventInfo.ID));
  if (eventInfo.ID == +BUTTON::BALLOON_SKIP) SkipMessage();
}

void TutorialPlayer::SkipMessage() {
  // Both callers have made sure that there is a script. The argument is true for lessons of a
  // match.
  if (f_scriptPlayer->IsWaiting()) f_scriptPlayer->SkipMessage(!f_info->IsMenu());
}

void TutorialPlayer::OnGameEndConnect() {
  const StageInfo* stage = Work().gameInfo->stageInfo();
  if (stage->category != StageCategory::Tutorial) return;
  // Stop does not pass through UpdateNetwork, so the lesson has to be recorded here. With false no
  // request is made.
  ClearTutorial(TUTORIAL::TYPE_GET(stage->tutorialIdOfGame), false);
  Stop(true);
}

void TutorialPlayer::OnGameDialogOpen() {
  if (f_scriptPlayer == nullptr) return;
  // The whole layer is hidden and the script paused, so the lesson neither covers the dialog nor
  // runs on behind it. OnGameDialogClose undoes both.
  MenuSprite::HideInRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_scriptPlayer->DisableUpdate(true);
  f_scriptPlayer->ForgetBackKey();
}

void TutorialPlayer::OnGameDialogClose() {
  if (f_scriptPlayer == nullptr) return;
  MenuSprite::ShowInRenderLayer(Define::RENDER_LAYER_SCRIPT);
  f_scriptPlayer->EnableUpdate(true);
}

void TutorialPlayer::EnableControl() { graphic()->EnableWidget(); }

void TutorialPlayer::DisableControl(bool invalidate) {
  // Emptied first, or buttons allowed by an earlier lesson would still work in this one.
  graphic()->RemoveButtonNotToDisableAll();
  // One may have asked before.
  graphic()->AddButtonNotToDisable(+BUTTON::SYSTEM);
  graphic()->DisableWidget(invalidate);
}

// The cover and the frame

void TutorialPlayer::OpenBackSprite() {
  // A fade-out may still be running; with its flag left set, UpdateBackGround would hide the cover
  // once the new fade ends.
  f_updateBackGround = false;
  f_backGround->Show(Wipe::Type::Normal);
  f_backGround->SetAlpha(0, Wipe::Type::Normal);
  f_backGround->MoveAlpha(ALPHA_BACK_GROUND, MOVE_TIME_BACK_GROUND);
}

void TutorialPlayer::CloseBackSprite() {
  f_backGround->SetAlpha(ALPHA_BACK_GROUND, Wipe::Type::Normal);
  f_backGround->MoveAlpha(0, MOVE_TIME_BACK_GROUND);
  // From now on UpdateBackGround watches the fade, hides the cover at its end and tells of it.
  f_updateBackGround = true;
}

void TutorialPlayer::ShowBackSprite() {
  f_updateBackGround = false;
  f_backGround->SetAlpha(ALPHA_BACK_GROUND, Wipe::Type::Normal);
  f_backGround->Show(Wipe::Type::Normal);
}

// Works at once and sends no event, unlike CloseBackSprite.
void TutorialPlayer::HideBackSprite() {
  f_updateBackGround = false;
  f_backGround->SetAlpha(0, Wipe::Type::Normal);
  f_backGround->Hide(Wipe::Type::Normal);
}

void TutorialPlayer::UpdateBackGround() {
  if (f_backGround->IsAlphaMoving(Wipe::Type::Normal)) return;
  // Hidden before the event goes out: a script that answers by showing the cover again would
  // otherwise have it taken away.
  HideBackSprite();
  TUTORIAL::EVENT_SEND(EVENT::MENU_MOVED);
}

void TutorialPlayer::ShowLetterBox() { f_letterBox->Show(); }
void TutorialPlayer::HideLetterBox() { f_letterBox->Hide(); }

void TutorialPlayer::OpenSkipButton() {
  f_updateSkipButton = true;
  f_skipButton->Show();
  f_skipButton->PlayAnimation("open");
  f_skipButton->EnableButton();
}

void TutorialPlayer::CloseSkipButton() {
  // Presses stop at once, but the button is hidden only when UpdateSkipButton sees the closing
  // animation end.
  f_skipButton->DisableButton();
  f_skipButton->PlayAnimation("close");
}

void TutorialPlayer::UpdateSkipButton() {
  // EndScript hides the button without closing it, and this is where the update then ends.
  if (!f_skipButton->IsShown()) {
    f_updateSkipButton = false;
    return;
  }
  const std::string animation = f_skipButton->GetAnimationName();
  // A press counts only once the button has fully opened, and not while it closes.
  if (animation == "wait" && f_scriptPlayer != nullptr && f_skipButton->IsButtonDecided()) return SkipMessage();
  if (f_skipButton->IsAnimating()) return;
  // "open" leads to "wait", which stays until CloseSkipButton. Only the end of "close" goes on to
  // the lines below, which hide the button and end the update.
  if (animation == "open") f_skipButton->PlayAnimation("wait");
  if (animation != "close") return;
  f_skipButton->PlayAnimation("idle");
  f_skipButton->Hide();
  f_updateSkipButton = false;
}

}  // namespace Orvane
