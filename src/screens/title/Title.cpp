/*
 * Carries the player from the first picture into the game. Opening the base group starts a first
 * chain of requests (instance, then account service), while OnWait polls by timer until that chain
 * sets f_networkInstanceCreated and then shows the touch prompt. A tap or the account button
 * starts a second chain through BeginGame: maintenance check, terms if not yet accepted, initial
 * settings, account setup. A finished setup closes both groups, and the closed base group exits
 * with a code that tells the caller where to go. f_preparationStarted and f_networkReadyUp keep
 * the two chains and the player's touches apart.
 */
#include "screens/title/Title.h"

#include "assets/AssetBundleManager.h"
#include "assets/AssetListSaveData.h"
#include "assets/PublishedPictures.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/AccountRequests.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/StartRequests.h"
#include "engine/ContentFolder.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "framework/BannedWord.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "masterdata/Texts.h"
#include "match/play/PositionInfoData.h"
#include "player/LocalSaveData.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/account/Q7iDDialogs.h"
#include "screens/account/Q7iDSetup.h"
#include "screens/title/TermsOfService.h"
#include "screens/title/TitleMenu.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"

#include <charconv>

namespace Orvane {

using Network::ErrorType;

namespace {

constexpr std::string_view BASE_LAYOUT = "MenuPrefabs/Subs/sub_title", FOOTER_LAYOUT = "MenuPrefabs/Subs/sub_title_footer";
constexpr std::string_view DEFAULT_SOUND_SHEET = "Sounds/BGM_000";
constexpr std::string_view LINK_LAYOUT = "MenuPrefabs/Subs/sub_title_header_left_interlock",
                           STATUS_LAYOUT = "MenuPrefabs/Subs/sub_title_header_left";
constexpr std::string_view MENU_LAYOUT = "MenuPrefabs/Subs/sub_title_header_right",
                           VERSION_LAYOUT = "MenuPrefabs/Subs/sub_title_footer_left";
constexpr std::string_view LOGO_LAYOUT = "MenuPrefabs/Subs/sub_title_footer_right";
/// One for each character whom the player can choose for the middle.
constexpr std::array<std::string_view, 3> OPEN_ANIMATIONS = {"layout_varo", "layout_selik", "layout_drovan"};
constexpr int32_t TERMS_FLAG = 1;
constexpr float CONNECTING_ICON_POSITION = -500;

// Words come one by one, permitted characters as ranges whose two ends are written as hexadecimal
// text.
std::shared_ptr<BannedWord> MakeBannedWords() {
  const auto filter = std::make_shared<BannedWord>();
  for (const BannedWordInfo* info : Data::GetBannedWordInfoList()) filter->AddBannedWord({.word = info->word});
  const auto code = [](std::string_view text) {
    if (text.starts_with("\\u")) text.remove_prefix(2);
    uint32_t value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value, 16);
    return value;
  };
  for (const AvaliableWordInfo* info : Data::GetAvaliableWordInfoList())
    filter->AddAvailableCharacters(code(info->startWord), code(info->endWord));
  return filter;
}

}  // namespace

// Life

void Title::OnAwake() {
  SubScreen::OnAwake();
  SetName("Title");
  HideBaseAll();
  DisableBase();
  f_buttonEnabledAtOpened = false;
  f_buttonEnabledAtClose = true;
  Work().positionInfoData = AddTask(MakeTask<PositionInfoData>(), Work().main);
  Work().positionInfoData->Load();
  Work().bannedWord = MakeBannedWords();
}

/// A season has its own picture, band and music: all of it, or nothing.
void Title::ChooseSkin() {
  // The usual set goes in first, so that each early return below leaves a complete one behind.
  f_baseLayout = BASE_LAYOUT;
  f_footerLayout = FOOTER_LAYOUT;
  f_bgmSheet = DEFAULT_SOUND_SHEET;
  f_bgm = +Define::BGM::Title;
  const TitleInfo* skin = Data::GetTitleInfo(Work().localSaveData->title.titleInfoID);
  if (skin == nullptr) return;
  // An empty name keeps the usual path; otherwise "Sounds/" and "BGM_123" give "Sounds/BGM_123".
  // The result is a copy, so the members can be overwritten afterwards.
  const auto choose = [this](std::string_view folder, const std::string& name, std::string_view usual) {
    return name.empty() ? std::string(usual) : std::string(folder) + name;
  };
  const std::string base = choose("MenuPrefabs/Subs/", skin->prefabName, f_baseLayout);
  const std::string footer = choose("MenuPrefabs/Subs/", skin->footerPrefabName, f_footerLayout);
  const std::string sheet = choose("Sounds/", skin->sheetName, f_bgmSheet);
  // It comes with the game, or later.
  const auto exists = [this](const std::string& name, std::string_view ending) {
    // A content file is looked for with its ending, an asset bundle by the bare name.
    return engine::ExistsContentFile(name + std::string(ending)) || resource()->ExistsAssetBundleFile(name);
  };
  // All three are checked before the first assignment, so that a half-delivered season never mixes
  // with the usual set.
  if (!exists(base, ".json") || !exists(footer, ".json") || !exists(sheet, ".acb")) return;
  f_baseLayout = base;
  f_footerLayout = footer;
  f_bgmSheet = sheet;
  // A soundID of -1 keeps the usual track number, even with a season's sheet.
  if (skin->soundID != -1) f_bgm = skin->soundID;
}

void Title::OnLoad() {
  // Must come first: the list below and the music take their paths from it.
  ChooseSkin();
  resourceLoader()->LoadRsPrefab(
      {f_baseLayout, LINK_LAYOUT, STATUS_LAYOUT, MENU_LAYOUT, VERSION_LAYOUT, LOGO_LAYOUT, f_footerLayout}, this);
  // The music plays on when the title has gone.
  if (f_bgmSheet != DEFAULT_SOUND_SHEET) resourceLoader()->LoadRsSound(f_bgmSheet, Work().main);
  Work().footer = AddTask(MakeTask<Footer>(), Work().main);
}

void Title::OnMenuSpriteSet() {
  f_base = SetData({f_baseLayout}, GROUP_BASE).front();
  // The order is that of the Deco enum, because f_deco is indexed with it everywhere: LINK_LAYOUT
  // is 0, the footer is 5. A new layout needs its place here, in the enum and in PLACES.
  f_deco = SetData({LINK_LAYOUT, STATUS_LAYOUT, MENU_LAYOUT, VERSION_LAYOUT, LOGO_LAYOUT, f_footerLayout}, GROUP_DECO);
  f_base->SetDrawPriority(0);
  constexpr std::array<AttachMode, SPRITE_DECO_NUM> PLACES = {AttachMode::LeftTop,     AttachMode::LeftTop,
                                                              AttachMode::RightTop,    AttachMode::LeftBottom,
                                                              AttachMode::RightBottom, AttachMode::Bottom};
  for (size_t i = 0; i < f_deco.size(); i++) {
    f_deco[i]->SetDrawPriority(1);
    f_deco[i]->SetAttachMode(PLACES[i]);
  }
  // These stay hidden until OnWait knows the state of the account and of the service.
  for (const Deco button : {SPRITE_DECO_SX7_ID_UNLINK, SPRITE_DECO_SX7_ID_LINKED, SPRITE_DECO_MENU}) f_deco[button]->Hide();

  // Skips the first two characters and shows at most eight of the rest: "r-1234567890" becomes
  // "12345678". Fewer than three characters leave nothing to show and become "0".
  const std::string& revision = Work().assetListSaveData->assetData.assetRevision;
  const std::string shown = revision.size() < 3 ? "0" : revision.substr(2, 8);
  f_deco[SPRITE_DECO_VERSION]->SetText(Work().versionName + "(" + shown + ")", "text_version");
  UpdatePlayerID();
  const int32_t center = Work().localSaveData->title.centerCharacterNo;
  // A saved number outside the table falls back to the first animation: -1 and 3 both play
  // "layout_varo", 2 plays "layout_drovan".
  f_base->PlayAnimation(OPEN_ANIMATIONS[center < 0 || center >= std::ssize(OPEN_ANIMATIONS) ? 0 : static_cast<size_t>(center)]);
  // Until this timer fires, f_titleDemoStarted keeps CanScreenTouch false.
  EntryTimerEvent([this] {
    f_titleDemoStarted = true;
    Open(GROUP_BASE);
  }, 2);
}

// An ID of -1 is shown as "ID:---". It runs once when the sprites are set and again after the
// instance request has succeeded, so that an ID received by then appears.
void Title::UpdatePlayerID() {
  const int32_t ID = Work().serverSaveData->playerID;
  f_deco[SPRITE_DECO_VERSION]->SetText("ID:" + (ID == -1 ? "---" : std::to_string(ID)), "text_user_id");
}

void Title::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  // The decoration group opens later and must not restart the music or send the first request
  // again.
  if (groupNo != GROUP_BASE) return;
  SOUND::BGM().PLAY(f_bgm, 2, true);
  SOUND::BGM().PLAY_HISTORY_CLEAR();
  Work().wipe->FadeIn(Wipe::PlayTime::Normal, f_appLaunched ? Color::white() : Color::black());
  // The prompt stays away until BlinkPrompt shows it, as a touch could not begin the game yet.
  f_base->Hide("touch");
  Connect(Network::MakeRequest<ReadyUp>(ReadyUp::Mode::CreateInstance), &Title::OnConnected_CreateInstance,
          CONNECTING_ICON_POSITION);
}

void Title::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  // The base group starts the polling; the decoration group only needs its buttons.
  if (groupNo == GROUP_BASE) EntryTimerEvent([this] { OnWait(); }, 1);
  else EnableAllButton();
}

void Title::OnUpdate() {
  // Both counters lose one per update, so the values set in the touch handlers are numbers of
  // updates.
  if (f_screenTouchBlankCount > 0) f_screenTouchBlankCount--;
  if (f_buttonTouchBlankCount > 0) f_buttonTouchBlankCount--;
  UpdateServiceStop();
  SubScreen::OnUpdate();
}

void Title::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  // Both groups are closed together at the end; one of them is enough to start the fade.
  if (groupNo == GROUP_BASE) Work().wipe->FadeOut(Wipe::PlayTime::LittleFast);
}

void Title::OnClosed(int32_t groupNo) {
  // A restart outranks the other two codes: with f_restart set, it does not matter whether the
  // player has a name.
  if (groupNo == GROUP_BASE) Exit(f_restart ? EXIT_CODE_RESTART : f_nameInitialized ? EXIT_CODE_HOME : EXIT_CODE_INITIAL);
}

// Requests

void Title::Connect(engine::Own<ReadyUp> request, Ended ended, float iconPositonByRatioY) {
  // While this is set, CanScreenTouch refuses taps. Every handler passed as `ended` therefore has
  // to clear it, on failure too, and can first read the results from it.
  f_networkReadyUp = request;
  ConnectServer(request,
                CallbackMethodConnectEnded::Weak(
                    this, [this, ended](bool success, ErrorType errorType, int32_t) { (this->*ended)(success, errorType); }),
                -1, Network::IconType::Small, false, iconPositonByRatioY);
}

void Title::OnConnected_CreateInstance(bool success, ErrorType) {
  // Read before the check for success, and joined with |= so that a notice already due is not
  // lost.
  f_playerRestored |= std::exchange(f_networkReadyUp, nullptr)->playerRestored;
  // A failure ends the chain here: f_networkInstanceCreated stays false and OnWait goes on
  // polling.
  if (!success) return;
  UpdatePlayerID();
  Work().assetBundle->AssetListUpdateAsync();
  ConnectQ7iD(Network::MakeRequest<Network::Connector::Q7iDReadyUp>(), &Title::ConnectQ7iDStatusUpdate);
}

void Title::ConnectQ7iD(engine::Own<Network::ServerConnector> request, void (Title::*next)()) {
  // `next` runs whatever the result, so a failing account service does not hold up the title.
  // NoteEnd has to come before it, since ConnectQ7iDStatusUpdate reads the connector's state. The
  // request is not put into f_networkReadyUp; taps that come meanwhile are held off from starting
  // by f_networkInstanceCreated.
  ConnectServer(request, CallbackMethodConnectEnded::Weak(this, [this, next](bool success, ErrorType errorType, int32_t) {
    Network::Q7iDConnector::Current().NoteEnd(success, errorType);
    (this->*next)();
  }), -1, Network::IconType::Small, false, CONNECTING_ICON_POSITION);
}

void Title::ConnectQ7iDStatusUpdate() {
  // Offline, the second account request is skipped and the title counts as connected.
  if (Network::Q7iDConnector::Current().offline) OnInstanceCreated();
  else ConnectQ7iD(Network::MakeRequest<Network::Connector::Q7iDStatusUpdate>(false), &Title::OnInstanceCreated);
}

// Entered from a tap or from the account button, which sets f_q7iDButtonDecided beforehand.
// f_preparationStarted then blocks a second start, further button actions and the notice about the
// end of the service.
void Title::BeginGame() {
  SOUND::SE().PLAY(Define::SE::TitleDecide);
  DisableAllButton();
  f_base->MoveAlpha(0, {.time = 10}, "touch");
  f_preparationStarted = true;
  Connect(Network::MakeRequest<ReadyUp>(ReadyUp::Mode::MaintenanceCheck), &Title::OnConnected_MaintenaceCheck);
}

void Title::OnConnected_MaintenaceCheck(bool success, ErrorType errorType) {
  f_networkReadyUp = nullptr;
  if (!success) {
    // Only a failure without an error type leads back to the prompt from here.
    if (errorType == ErrorType::None) BackToTouchWait();
  } else if (Work().localSaveData->systemSetting.CheckSaveFlag(TERMS_FLAG)) {
    ConnectNetwork_InitSetting();
  } else {
    ConfirmTerms();
  }
}

// Also called after the full terms have been read, so the question returns until it is answered
// with Yes or No.
void Title::ConfirmTerms() {
  f_child = CreateChildMenu(AddTask(MakeTask<TermsOfServiceConfirmDialog>()), CHILD_MENU_TERMS_OF_SERVICE_CONFIRM);
}

void Title::ConnectNetwork_InitSetting() {
  Connect(Network::MakeRequest<ReadyUp>(ReadyUp::Mode::InitSetting), &Title::OnConnected_InitSetting);
}

void Title::OnConnected_InitSetting(bool success, ErrorType errorType) {
  // Taken out of the member, which must be empty again, but held locally because nameInitialized
  // is still needed.
  const engine::Own<ReadyUp> request = std::exchange(f_networkReadyUp, nullptr);
  if (!success) {
    if (errorType == ErrorType::None) BackToTouchWait();
    return;
  }
  // Decides in OnClosed between EXIT_CODE_HOME and EXIT_CODE_INITIAL.
  f_nameInitialized = request->nameInitialized;
  Work().mangaDownloader->Load();
  Work().flyerDownloader->Load();
  const auto mode = f_q7iDButtonDecided ? Q7iDSetup::Mode::Manual : Q7iDSetup::Mode::Auto;
  f_child = CreateChildMenu(AddTask(MakeTask<Q7iDSetup>(mode)), CHILD_MENU_Q7ID_SETUP);
}

// The player

void Title::OnWait() {
  // Sets its own timer again until the first chain is done and no start is under way.
  if (!f_networkInstanceCreated || f_preparationStarted) {
    EntryTimerEvent([this] { OnWait(); }, 1);
    return;
  }
  // Cleared as it is read, so the notice comes once. Closing it leads through BackToTouchWait to
  // this method again, which then passes on to the prompt.
  if (std::exchange(f_playerRestored, false)) {
    f_child = CreateChildMenu(AddTask(MakeTask<LargeOKDialog>(Data::GetText("TITLE_DIALOG_PLAYER_RESTORED", true))),
                              CHILD_MENU_PLAYER_RESTORED);
    return;
  }
  if (!f_serviceStop && !Work().network->maintenanceMenuDisabled) BlinkPrompt();
  OpenDeco();
  f_deco[SPRITE_DECO_MENU]->SetShown(!f_serviceStop);
  UpdateQ7iDButton();
  EnableAllButton();
}

void Title::OpenDeco() {
  // Taps and repeated calls of OnWait both come here; a group that is open or opening is left
  // alone.
  if (!IsOpened(GROUP_DECO) && !IsOpening(GROUP_DECO)) Open(GROUP_DECO);
}

/// Whoever has not been asked yet is asked on the way into the game.
void Title::UpdateQ7iDButton() {
  const bool shown =
      Work().localSaveData->cooperation.linkConfirmed && !Flags().storeReviewed && !Work().network->maintenanceMenuDisabled;
  const Network::Q7iDConnector& account = Network::Q7iDConnector::Current();
  // Settled means linked with exactly one key. Linked with two keys, the player sees neither
  // button while the service runs, and the unlinked one after its end. Without a link, the
  // unlinked one appears whenever `shown` holds.
  const bool settled = account.linked && account.CountNumOfZqKeys() == 1;
  // Whoever has several games chooses on the way into one of them, as long as there is such a way.
  f_deco[SPRITE_DECO_SX7_ID_UNLINK]->SetShown(shown && !settled && (!account.linked || f_serviceStop));
  f_deco[SPRITE_DECO_SX7_ID_LINKED]->SetShown(shown && settled);
  f_deco[SPRITE_DECO_SX7_ID_LINKED]->SetText(Work().q7iDStatusName, "text_label");
}

void Title::BlinkPrompt() {
  f_base->Show("touch");
  // Starts from invisible, so that the loop swings between 0 and 1 even if an earlier fade was cut
  // off.
  f_base->SetAlpha(0, "touch");
  f_base->MoveAlpha(1, {.time = 30, .loopType = Interpolation::LoopType::PingPong}, "touch");
}

void Title::BackToTouchWait() {
  // The account button's mark goes as well; otherwise the next plain tap would run the setup in
  // manual mode.
  f_preparationStarted = f_q7iDButtonDecided = false;
  f_networkReadyUp = nullptr;
  EntryTimerEvent([this] { OnWait(); }, 1);
}

bool Title::CanScreenTouch() const {
  // Any wipe, child menu or pending start request blocks a tap, as do the updates that follow a
  // button press.
  return Menu::CanMenuTouch() && f_titleDemoStarted && !Work().wipe->IsPlaying() && GetNumChildMenus() == 0 &&
         !f_networkReadyUp && f_screenTouchBlankCount < 1;
}

void Title::OnScreenTapped(const engine::Vector3& touchPosition) {
  if (!CanScreenTouch()) return;
  // For the next 20 updates OnButtonDecided ignores presses, so one touch cannot count both as a
  // tap and as a button.
  f_buttonTouchBlankCount = 20;
  // The first tap may only bring in the decorations; it takes another one to begin. Once the
  // service buttons are shown, a tap repeats the notice instead of starting.
  if (!IsOpened(GROUP_DECO) && !IsOpening(GROUP_DECO)) OpenDeco();
  else if (f_buttonDowned) return;
  else if (f_serviceButtonShown) OpenServiceStopDialog();
  else if (!f_preparationStarted && f_networkInstanceCreated) BeginGame();
}

void Title::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A press refused here leaves f_buttonDowned false, and OnButtonDecidedEnd then drops it too.
  if (f_buttonTouchBlankCount > 0) return;
  f_screenTouchBlankCount = 60;
  f_buttonDowned = true;
}

void Title::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // The exchange stands first so that the mark is cleared even when one of the other conditions
  // ends the call.
  if (!std::exchange(f_buttonDowned, false) || GetNumChildMenus() > 0 || f_preparationStarted) return;
  // Sprites 0 to 2 are told apart by index; buttons on later ones are told apart by name.
  if (spriteIndex > SPRITE_DECO_MENU) return OnServiceButtonDecided(buttonName);
  if (spriteIndex == SPRITE_DECO_SX7_ID_UNLINK) {
    f_q7iDButtonDecided = true;
    return BeginGame();
  }
  // Prompt and buttons come back through BackToTouchWait when the dialog or menu exits.
  f_base->MoveAlpha(0, {.time = 10}, "touch");
  DisableAllButton();
  if (spriteIndex == SPRITE_DECO_SX7_ID_LINKED) {
    const std::string text =
        engine::FormatText(Data::GetText("TITLE_DIALOG_SORELLID_STATUS", true), Work().q7iDStatusName, Work().q7iDStatusPoint);
    f_child = CreateChildMenu(AddTask(MakeTask<LargeOKDialog>(text)), CHILD_MENU_Q7ID_STATUS);
    return;
  }
  f_child = CreateChildMenu(AddTask(MakeTask<TitleMenu>()), CHILD_MENU_TITLE_MENU);
}

void Title::OnBackKey() {
  // With something else going on, the base class handles the key; only an idle title asks whether
  // to quit.
  if (!CanScreenTouch()) return SubScreen::OnBackKey();
  YesNoDialog* dialog = AddTask(MakeTask<YesNoDialog>(Data::GetText("HOME_CONFIRM_EXIT_APPLI", true)));
  f_child = CreateChildMenu(dialog, CHILD_MENU_EXIT_CONFIRM);
}

void Title::OnChildMenuExited(int32_t childMenuNo) {
  // Valid only for children that were stored in f_child and are dialogs. A new case that calls it
  // has to store its child there first.
  const auto answer = [this] { return static_cast<Dialog*>(f_child.get())->GetSelectedButton(); };
  switch (childMenuNo) {
    case CHILD_MENU_TERMS_OF_SERVICE_CONFIRM:
      if (answer() == Dialog::Button::Yes) {
        // Saved before the next request, so that an accepted player is not asked again even if
        // that request fails.
        Work().localSaveData->systemSetting.SetSaveFlag(TERMS_FLAG);
        Work().localSaveData->Save(true);
        ConnectNetwork_InitSetting();
      } else if (answer() == Dialog::Button::No) {
        BackToTouchWait();
      } else {
        // The third answer opens the full text, whose exit asks the question again.
        f_child = CreateChildMenu(AddTask(MakeTask<TermOfService>()), CHILD_MENU_TERMS_OF_SERVICE_DIALOG);
      }
      break;
    case CHILD_MENU_TERMS_OF_SERVICE_DIALOG: ConfirmTerms(); break;
    case CHILD_MENU_TITLE_MENU:
    case CHILD_MENU_Q7ID_STATUS:
    case CHILD_MENU_PLAYER_RESTORED: BackToTouchWait(); break;
    case CHILD_MENU_Q7ID_SETUP:
      f_restart = f_child->GetExitCode() == +Q7iDSetup::Result::Restart;
      // After the end of the service, a finished setup leads back to the title and not into the
      // game. A restart still goes through.
      if (f_child->GetExitCode() == +Q7iDSetup::Result::Cancel || (f_serviceStop && !f_restart)) return BackToTouchWait();
      Close(GROUP_BASE);
      Close(GROUP_DECO);
      break;
    case CHILD_MENU_EXIT_CONFIRM:
      if (answer() == Dialog::Button::Yes) engine::World::Current().Quit();
      break;
    case CHILD_MENU_REFUND_CONFIRM_DIALOG:
      if (answer() == Dialog::Button::Yes) OpenRefundForm();
      break;
    default: break;
  }
}

}  // namespace Orvane
