/*
 * Runs the life of the stage panel, from choosing the stage's data to giving back the match it had
 * stopped. OnAwake() settles `gameInfo`, category and team, on which the layouts in OnLoad()
 * depend; after loading, each update calls Wait() until bar and pictures are ready and the panel
 * can open. Over a running match the panel is the pause, and `f_matchStopped` sees to it that the
 * match is resumed once, whether the panel closes or is destroyed. The bar is shared through
 * `Work()`, so its buttons depend on whether this is a pause, a retry or a fresh visit.
 */
#include "screens/stage/StageDetail.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/hud/GameFooter.h"
#include "match/play/Game.h"
#include "match/play/GameControl.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "screens/home/Home.h"
#include "screens/stage/ProhibitionMenu.h"
#include "screens/stage/RepeatPlay.h"
#include "screens/stage/SkipTicket.h"
#include "screens/team/PlayerTeamCard.h"
#include "script/tutorial/Tutorials.h"
#include "ui/CounterDialogs.h"
#include "ui/Dialog.h"
#include "ui/FadeBase.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"
#include "ui/Tips.h"

namespace Orvane {

using enum StageCategory;
using Define::Series;

namespace {
// Positions in the lists of LayoutsOf(): each list has to name the panel first and the copy, if
// there is one, second.
constexpr int32_t SPRITE_DIALOG_BASE = 0, SPRITE_DIALOG_BASE_COPY = 1;
constexpr int32_t RENDER_LAYER_FADE = 21;
/// Everything but the dialog stands still while it lies over a match. A call to the backend that is under way goes on: it keeps
/// all buttons closed until its answer comes.
constexpr uint32_t PAUSE_MASKS_GOING_ON = Define::PAUSE_MASK_GAMEPAUSE | Define::PAUSE_MASK_DIALOG | Define::PAUSE_MASK_NETWORK;

/// The panel, and with it what lies over it.
std::vector<std::string_view> LayoutsOf(StageCategory category, Series series) {
  constexpr const char* COPY = "MenuPrefabs/Subs/sub_trekkal_stage_detail_copy";
  switch (category) {
    case Tutorial: return {"MenuPrefabs/Subs/sub_trekkal_tutorial_detail"};
    case DayOfWeek: return {"MenuPrefabs/Subs/sub_multi_weekly_stage_detail"};
    case TrainingGround: return {"MenuPrefabs/Subs/sub_multi_training_ground_stage_detail"};
    case StrongEnemy: return {"MenuPrefabs/Subs/sub_strong_enemy_stage_detail", COPY};
    case EventNoDifficulty: return {"MenuPrefabs/Subs/sub_special_map_stage_detail", COPY};
    case Pickup: return {series == Series::Collabo ? "MenuPrefabs/Subs/sub_special_story_stage_detail" : "MenuPrefabs/Subs/sub_team_story_stage_detail", COPY};
    default: return {"MenuPrefabs/Subs/sub_trekkal_stage_detail", COPY};
  }
}
}  // namespace

StageDetailDialog::StageDetailDialog(int32_t stageID, bool retry, CallbackMethodOpened callbackMethodOpened)
    : f_stageID(stageID), f_retry(retry), f_callbackMethodOpened(std::move(callbackMethodOpened)) {}
StageDetailDialog::~StageDetailDialog() = default;

// A retry is not a pause, even while a game still exists.
bool StageDetailDialog::IsPause() const { return Playing().game != nullptr && !f_retry; }
// GoToTeam() leaves the stage's ID here; Play and Leave() put back -1.
bool StageDetailDialog::IsReturned() { return Choices().interruptedStageID != -1; }
Footer* StageDetailDialog::GetFooter() { return Work().footer; }

void StageDetailDialog::OnAwake() {
  SubScreen::OnAwake();
  SetName("StageDetailDialog");
  SetPauseMask(Define::PAUSE_MASK_DIALOG);
  TakeBars();
  WorkArea& work = Work();
  LocalSaveData& settings = *work.localSaveData;
  // A match begins with it. Whoever only pauses plays on as he did.
  if (!IsPause() && settings.config.gameAutoPlayEnabled && settings.systemSetting.playMode == GamePlayMode::AutoPlayOff)
    settings.systemSetting.playMode = GamePlayMode::AutoPlayOn;

  // A `gameInfo` that already holds this stage is kept, and with it the difficulty and the repeats
  // chosen before a visit to the team screen. While a game exists it is never replaced here.
  if (!Playing().game &&
      (work.gameInfo == nullptr || work.gameInfo->stageInfo() == nullptr || work.gameInfo->stageInfo()->ID != f_stageID)) {
    // Not every stage has the difficulty that the player likes.
    const Define::DifficultyLevel level = work.GetDifficultyLevel(f_stageID);
    work.gameInfo = std::make_shared<GameInfo>(
        f_stageID, Data::GetStageInfo(f_stageID, level) != nullptr ? level : Define::DifficultyLevel::Lv1);
  }
  // Taken from `gameInfo` and not looked up by ID, because the difficulty decides which entry
  // counts. ChangeDifficulty() has to replace both together.
  f_stageInfo = work.gameInfo->stageInfo();
  f_category = f_stageInfo->category;
  f_areaInfo = Data::GetAreaInfo(f_stageInfo->areaID);
  if (f_category == Tutorial) f_mode = Mode::Reward;

  if (work.footer == nullptr) work.footer = AddTask(MakeTask<Footer>());
  if (IsPause()) {
    f_matchStopped = true;
    // The old value tells who stopped the clock. If it ran (false), `f_clockStopped` becomes true
    // and ResumeMatch() starts it again; if it stood already (true), it becomes false and the
    // clock is left alone.
    f_clockStopped = !std::exchange(Playing().gameTimerStopped, true);
    // The dialog's mask is among those that go on, so the bar still answers after Wait() has
    // paused the others.
    work.footer->SetPauseMask(Define::PAUSE_MASK_DIALOG);
  }
  f_selectedTeamNo = work.serverSaveData->GetSelectedTeamNo();
  SetTeam();
  PrepareTeamCard();
}

void StageDetailDialog::OnLoad() {
  std::vector<std::string_view> layouts = LayoutsOf(f_category, f_areaInfo == nullptr ? Series::None : f_areaInfo->series);
  // Rows of drops are loaded together with the panel, but SetUp() makes its sprites from
  // LayoutsOf() alone, so this entry does not disturb the positions there.
  if (!DropRowLayout().empty()) layouts.push_back(DropRowLayout());
  resourceLoader()->LoadRsPrefab(layouts, this);
}

void StageDetailDialog::OnLoaded() { SetPhase(PHASE_WAIT); }

void StageDetailDialog::OnUpdate() {
  SubScreen::OnUpdate();
  if (GetPhase() == PHASE_WAIT) Wait();
  // `assigned()` tells a menu that was opened and is gone from one that never was. Without it the
  // null test alone would hold in each update and enable the buttons over and over.
  if (f_prohibitionMenu.assigned() && (f_prohibitionMenu == nullptr || f_prohibitionMenu->IsExited())) {
    f_prohibitionMenu = nullptr;
    EnableButton();
    UpdatePlayButton();
  }
}

/// The panel asks for pictures while it is filled, and opens when they are there.
void StageDetailDialog::Wait() {
  // Each return below only puts things off: the phase stays PHASE_WAIT and the next update tries
  // again.
  const GameFooter* gameFooter = Playing().gameFooter;
  if ((gameFooter != nullptr && gameFooter->IsClosing()) || Work().footer->IsLoading()) return;
  // A null `f_base` marks the first pass, so the panel is filled once. Loading is asked about
  // afterwards because filling is what requests the pictures.
  if (f_base == nullptr) SetUp();
  if (resourceLoader()->IsLoading(this)) return;
  // The match has gone on meanwhile. A clip's cover that stood still with it would never let this panel open.
  const Wipe* wipe = Work().wipe;
  if (IsPause() && wipe != nullptr && (wipe->IsPlaying() || wipe->GetPlayMode() != Wipe::PlayMode::None)) return;
  SetPhase(PHASE_MAIN);
  if (IsReturned()) {
    ChangeOpenAnimationName("wait_front");
    if (Tips* tips = Work().tips) tips->Close();
  }
  Open();
  // The others are stopped only now; until the panel was ready they had to run on, or the waiting
  // above might not end.
  if (IsPause()) PauseOthers(PAUSE_MASKS_GOING_ON, true);
}

void StageDetailDialog::SetUp() {
  const MenuSprites sprites =
      SetData(LayoutsOf(f_category, f_areaInfo == nullptr ? Series::None : f_areaInfo->series), GROUP_DIALOG);
  f_base = sprites[SPRITE_DIALOG_BASE];
  // A list with the panel alone has size 1, which is not above index 1, so `f_copy` stays null.
  if (sprites.size() > SPRITE_DIALOG_BASE_COPY) f_copy = sprites[SPRITE_DIALOG_BASE_COPY];
  // Needs `f_base`, as it sets the sounds on it directly.
  SetButtonSounds();
  Init();
  if (f_category != Tutorial && f_category != TrainingGround) SelectRewardTab(f_category == RankingBoss ? 1 : 0);
}

// Opening

void StageDetailDialog::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::STAGE_DETAIL_OPEN);
  if (!IsReturned()) OpenTeamCard();
  OpenFooter();
  if (f_fadeBase != nullptr) f_fadeBase->Show(FadeBase::TIME_RUN, FadeBase::Depth::Normal);
}

void StageDetailDialog::OpenFooter() {
  using enum Footer::Button;
  Footer& footer = *Work().footer;
  // The result of the match runs it, but for what only this panel knows.
  if (f_retry) return f_category == TrainingGround ? UpdateFooterOfTrainingGround() : void();
  footer.Open(Footer::BaseType::Sub);
  // Its buttons wait for the panel: nobody would hear them before.
  const auto open = [&footer](Footer::Button button) { footer.Open(button, 0, true, false); };
  open(Close);
  if (f_category != Tutorial) open(Auto);
  // What follows prepares a new match. A pause has just Close and, outside a tutorial, Auto.
  if (IsPause()) return;
  // On the training ground this is a first value: UpdateFooterOfTrainingGround() below writes 0
  // over it when the stage costs no ticket.
  footer.SetButtonLabel(Play, std::to_string(f_stageInfo->cost));
  if (f_category == TrainingGround) footer.ChangePlayButtonIcon(Footer::PlayButtonIcon::TrainingGroundTicket);
  else footer.SetPlayButtonIcon(f_category == Tutorial ? Define::CostType::Stamina : f_stageInfo->costType);
  footer.HideButton(Play, "message");
  open(Play);
  if (CanRepeat()) {
    // A fresh visit starts without repeats, while the way back from the team screen keeps the
    // number chosen before.
    if (!IsReturned()) Work().gameInfo->autoRestartCount = 0;
    open(Footer::Button::RepeatPlay);
  }
  if (f_category != Tutorial && Screens().home != nullptr && Home::HasScreen(Home::Scene::Team)) open(Team);
  if (f_category == TrainingGround) UpdateFooterOfTrainingGround();
}

void StageDetailDialog::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::STAGE_DETAIL_OPENED);
  // The callback is taken out before it is called, so it runs once even if the panel should open
  // again.
  if (auto opened = std::exchange(f_callbackMethodOpened, {})) opened();
}

void StageDetailDialog::EnableAllButton() {
  SubScreen::EnableAllButton();
  EnableTeamCard();
  // Has to come last: the calls above enable buttons without regard to rules, tickets or purse,
  // and this one closes again those that must rest.
  UpdatePlayButton();
}

// The repeat button and, outside the training ground, the skip ticket both depend on this, so a
// condition added here shuts out both.
bool StageDetailDialog::CanRepeat() const {
  // On trial nothing is paid.
  return Work().network != nullptr && !f_retry && !IsPause() && f_category != Tutorial && f_category != TrainingGround &&
         f_stageInfo->teamInfo == nullptr && f_stageInfo->cost > 0;
}

bool StageDetailDialog::CanSkip() const {
  // Split off first, because CanRepeat() refuses the training ground altogether. Elsewhere a null
  // `f_stageEntity` means nothing was reached yet, so there is no win to repeat by ticket.
  if (f_category == TrainingGround) return CanSkipTraining();
  return CanRepeat() && !IsInProhibition() && f_stageEntity != nullptr && f_stageEntity->firstClearDate > 0;
}

void StageDetailDialog::UpdatePlayButton() {
  const bool onMap = f_category == Normal || f_category == Pickup || f_category == EventNoDifficulty;
  // The null check covers a call that comes before SetUp().
  if ((onMap || f_category == TrainingGround) && f_base != nullptr) SkipTicket::UpdateButton(*f_base, CanSkip());
  // OpenFooter() opens neither Play nor RepeatPlay for a pause, so there is nothing more to
  // update.
  if (IsPause()) return;
  if (CanRepeat()) RepeatPlay::UpdateButton(*this);
  AllowButtonOfFooter(!IsInProhibition(), Footer::Button::Play);
  // Must follow the line above: kept rules turn Play on, and on the training ground a stage that
  // is locked or won today has to turn it off again.
  SetFooterControl();
}

// Closing

void StageDetailDialog::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::STAGE_DETAIL_CLOSE);
  GameFooter* gameFooter = Playing().gameFooter;
  // IsPause() has shown that `game` is not null, so it has to be tested before `control` is
  // reached. A bar that is opening already is not opened twice.
  if (IsPause() && gameFooter != nullptr && Playing().game->control->IsFooterOpenPhase() && !gameFooter->IsOpening())
    gameFooter->Open(GameFooter::MenuType::Face, 0, true);
  Work().footer->Close();
  if (f_fadeBase != nullptr) f_fadeBase->Hide(FadeBase::TIME_RUN);
}

void StageDetailDialog::OnClosed(int32_t groupNo) {
  ResumeMatch();
  SubScreen::OnClosed(groupNo);
}

void StageDetailDialog::OnDestroy() {
  ResumeMatch();
  // Its owner may have ended it while it was open.
  CloseTeamCard();
  Footer* footer = Work().footer;
  // The bar outlives the panel, so the notes that the training ground hung on Play are taken down
  // below. When the bar is already gone, so are they.
  if (footer == nullptr) return;
  footer->HideButton(Footer::Button::Play, "message");
  footer->HideButton(Footer::Button::Play, "icon_message");
  footer->HideButtonGuide(Footer::Button::Play);
}

void StageDetailDialog::ResumeMatch() {
  // Reads and clears the flag in one step. OnClosed() and OnDestroy() both come here, and the
  // second call returns at once, as does that of a panel which never stopped a match.
  if (!std::exchange(f_matchStopped, false)) return;
  PauseOthers(PAUSE_MASKS_GOING_ON, false);
  if (f_clockStopped) Playing().gameTimerStopped = false;
  if (Footer* footer = Work().footer) footer->SetPauseMask(Define::PAUSE_MASK_HOME_MENU);
  if (PlayerTeamCard* card = teamCard()) card->SetPauseMask(PAUSE_MASK_DEFAULT, true);
}

// Over a match

void StageDetailDialog::EnableBaseFade(int32_t drawPriority) {
  // A second call keeps the ground that is there, along with its first draw priority.
  if (f_fadeBase != nullptr) return;
  DisableBase();
  f_fadeBase = AddTask(MakeTask<FadeBase>(RENDER_LAYER_FADE, drawPriority, true));
}

void StageDetailDialog::DisableBaseFade() {
  RemoveTask(f_fadeBase);
  f_fadeBase = nullptr;
}

void StageDetailDialog::OnSignal(int32_t signalCode) {
  SubScreen::OnSignal(signalCode);
  // Something laid over the panel pushes it 10000 to the side instead of closing it, so its state
  // survives; an offset of 0 brings it back. The bar changes its layer along with it.
  const auto moveAside = [this](int32_t footerLayer, float x) {
    Work().footer->SetRenderLayer(footerLayer);
    for (const auto& sprite : GetMenuSprites(GROUP_DIALOG)) sprite->SetPositionOffset({x, 0, 0});
  };
  switch (signalCode) {
    case Define::SIGNAL_TEAMCARD_CHANGED: return ChangeTeam();
    case Define::SIGNAL_TEAMCARD_DETAIL_END:
    case Define::SIGNAL_OVERRIDE_END: return EnableButton();
    case Define::SIGNAL_OVERRIDE_CLOSE: return moveAside(23, 0);
    case Define::SIGNAL_OVERRIDE_OPEN: return moveAside(26, 10000);
    // The shop may have changed tickets or purse, on which the skip, repeat and Play buttons
    // depend.
    case Define::SIGNAL_SHOP_END: return f_base != nullptr ? UpdatePlayButton() : void();
    default: return;
  }
}

}  // namespace Orvane
