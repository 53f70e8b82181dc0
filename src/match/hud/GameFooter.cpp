/*
 * Runs the bar of buttons and cards below the pitch. Its sprites come in three groups: the base
 * with the commands, the faces, and the moves of one character, where the last two hang on the
 * base. Until OnMenuSpriteSet has filled the groups SpriteOf gives null, and many methods return
 * early on that. A press arrives in OnButtonDecided, which switches the menu, changes the play
 * mode or display, pauses, or leaves a flag to be read later. Lasting button locks are kept in
 * f_buttonEnables, so that a passing lock of the whole bar can be undone without losing them.
 */
#include "match/hud/GameFooter.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/StampMenu.h"
#include "match/play/Game.h"
#include "match/play/GameControl.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "rules/GameInfo.h"
#include "screens/stage/StageDetail.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

using ButtonType = GameFooter::ButtonType;
using ControlMode = GameFooter::ControlMode;

constexpr int32_t RENDER_LAYER = 8, PAUSE_FADE_PRIORITY = 700;
/// The colour of what stands on a button that this match does not have.
const Color UNUSED{110, 122, 150};
constexpr std::string_view BASE = "MenuPrefabs/Subs/sub_game_footer", FACE_ICON = "MenuPrefabs/Subs/sub_game_card_player_team";
constexpr std::string_view SPECIAL_MOVE[] = {"MenuPrefabs/Subs/sub_game_footer_detail",
                                             "MenuPrefabs/Subs/sub_game_card_character_detail"};
// The names stand in the order of ButtonType, and OnButtonDecided turns a name's position back
// into the enum. Pause is button_1, GiveUp is button_menu_1 and Team is button_menu_3; a new type
// must be put at the same place in both.
constexpr engine::EnumArray<ButtonType, std::string_view> BUTTON_NAMES{"button_1", "button_2", "button_3", "button_4",
                                                                       "button_menu_1", "button_menu_2", "button_menu_3", "button_menu_4"};
/// Two hints take turns, in ticks.
constexpr int32_t GUIDE_TIME = 90;

/// The buttons that a mode takes away, and whether the cards rest with them.
struct ButtonLock {
  bool cards = false;
  // SetControlMode invalidates and disables the greyed ones, but only disables the further ones,
  // which therefore keep their usual look.
  std::vector<ButtonType> greyed, further;
};

ButtonLock LockOf(ControlMode mode) {
  using enum ButtonType;
  switch (mode) {
    case ControlMode::Normal:
    case ControlMode::NormalFirstPlay:
    case ControlMode::Stadium: return {};
    case ControlMode::Tutorial12_1: return {true, {Auto, Pause, InfoSwitch}, {}};
    case ControlMode::Tutorial12_2: return {true, {Auto, Pause, SubMenu, InfoSwitch, GiveUp, EnemyTeam}, {}};
    // The finger of the tutorial points at a button that looks alive.
    case ControlMode::Tutorial12_3: return {true, {Pause, SubMenu, InfoSwitch}, {Auto}};
    case ControlMode::DisableAll: return {true, {Pause, SubMenu, Auto, InfoSwitch}, {}};
    case ControlMode::DisableAuto: return {false, {Auto}, {}};
    case ControlMode::WHF: return {true, {Pause, Team, EnemyTeam}, {}};
    // Modes not named above end here, for example Tutorial1 to Tutorial11, Tutorial13 and
    // Playable.
    default: return {true, {Auto, Pause, InfoSwitch, Team, EnemyTeam}, {}};
  }
}

void CloseStamps() {
  if (StampMenu* stamps = Playing().stampMenu; stamps != nullptr && stamps->IsShown()) stamps->Close();
}

}  // namespace

void GameFooter::OnAwake() {
  Menu::OnAwake();
  SetName("GameMenu");
  DisableButtonAtOpened();
  // Set before there is a sprite: a whole-bar EnableButton enables only what is true here.
  f_buttonEnables.values.fill(true);
  CreateCards();
}

void GameFooter::OnLoad() { resourceLoader()->LoadRsPrefab({BASE, FACE_ICON, SPECIAL_MOVE[0], SPECIAL_MOVE[1]}, this); }

void GameFooter::OnMenuSpriteSet() {
  // The groups must stand in the order of MenuGroup, since SpriteOf uses it as an index. The group
  // of moves holds two sprites, the frame at 0 and the detail with its text and back button at 1.
  f_menuSprites = {SetData(NameList{BASE}, MENU_GROUP_BASE, 1), SetData(NameList{FACE_ICON}, MENU_GROUP_FACE_ICON, 1),
                   SetData(NameList{SPECIAL_MOVE[0], SPECIAL_MOVE[1]}, MENU_GROUP_SPECIAL_MOVE, 1)};
  MenuSprite &base = *SpriteOf(MENU_GROUP_BASE), &faces = *SpriteOf(MENU_GROUP_FACE_ICON);
  MenuSprite &frame = *SpriteOf(MENU_GROUP_SPECIAL_MOVE), &detail = *SpriteOf(MENU_GROUP_SPECIAL_MOVE, 1);
  for (const auto& group : f_menuSprites)
    for (const auto& sprite : group) sprite->SetRenderLayer(RENDER_LAYER);
  base.DisableRaycastTarget("footer_front");
  base.SetAttachMode(AttachMode::Bottom);
  base.SetDrawPriority(240);
  base.SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
  base.Hide("material_rule");
  faces.Hook(base.GetGameObject("null_team"));
  faces.DisableCanvasOverrideSorting();
  faces.SetDrawPriority(501);
  frame.Hook(base.GetGameObject("null_special"));
  frame.EnableCanvasOverrideSorting();
  frame.SetDrawPriority(502);
  frame.Hide("transform");
  // The detail hangs on the frame, which itself hangs on the base.
  detail.Hook(frame.GetGameObject("null_special"));
  detail.DisableCanvasOverrideSorting();
  detail.SetText("", "text_message");
  // Needs the groups filled above, because it sets the picture of the Auto button and the locks of
  // the control mode.
  SetUpPlayMode();
  DisableSlider();
  Hide();
  if (Work().gameInfo->stageInfo()->IsNetworkBattle()) {
    // The button remains ButtonType::Pause and only looks different; OpenPause decides what a
    // press means.
    base.SetImage("button_talk", {"base", BUTTON_NAMES[ButtonType::Pause]});
    base.SetText(Data::GetText("GAME_FOOTER_STAMP", true), {"text_label", BUTTON_NAMES[ButtonType::Pause]});
  }
  SetUpCards();
  // Whoever locks the screen leaves the player these two.
  for (const ButtonType button : {ButtonType::SubMenu, ButtonType::GiveUp}) base.SetButtonControlMask(0, BUTTON_NAMES[button]);
}

void GameFooter::SetUpPlayMode() {
  f_gameFastMode3Enabled = Playing().gameFastModeEnabled;
  // A reference into the settings: assigning to it below changes the player's stored choice and
  // not just this match.
  GamePlayMode& playMode = Work().localSaveData->systemSetting.playMode;
  ControlMode controlMode = ControlMode::Normal;
  const StageInfo& stageInfo = *Work().gameInfo->stageInfo();
  if (stageInfo.category == StageCategory::Tutorial || stageInfo.category == StageCategory::Training) {
    controlMode = ControlMode::NormalFirstPlay;
    // Only a tutorial that is a whole match gets the fast mode, and it starts with AutoPlayOff. In
    // training and in other lessons the flag is false and the play mode is left as it was.
    f_gameFastModeEnabled =
        stageInfo.category == StageCategory::Tutorial && Work().gameInfo->formMatchInfo.type == Define::FormMatchType::Match;
    if (f_gameFastModeEnabled) UpdatePlayMode(playMode = GamePlayMode::AutoPlayOff, false);
  } else {
    // Two people play at one speed.
    f_gameFastModeEnabled = !stageInfo.IsNetworkBattle() || Playing().game->IsCOMOnlyNetworkBattle();
    // Modes that stand above AutoPlayOn in the enum are lowered to it; AutoPlayOn and those below
    // stay.
    if (!f_gameFastModeEnabled) playMode = std::min(playMode, GamePlayMode::AutoPlayOn);
    UpdatePlayMode(playMode, false);
  }
  SetControlMode(controlMode);
}

// Gives null for an index past the end, and so for any index while a group is still empty. Callers
// use this to learn whether the layout is there.
MenuSprite* GameFooter::SpriteOf(int32_t groupNo, size_t index) const {
  const auto& sprites = f_menuSprites[static_cast<size_t>(groupNo)];
  return index < sprites.size() ? sprites[index].get() : nullptr;
}

void GameFooter::OnUpdate() {
  Menu::OnUpdate();
  if (SpriteOf(MENU_GROUP_BASE) == nullptr) return;
  // The pause ends here, by watching the dialog, whether the player left it or TakeBackPause made
  // it exit.
  if (f_paused && (f_stageDetailDialog == nullptr || f_stageDetailDialog->IsExited())) ClosePause();
  UpdateDamageEffects();
  UpdateDecidedCard();
  UpdateControlGuide();
  UpdateTurnSign();
}

void GameFooter::OnLateUpdate() {
  Menu::OnLateUpdate();
  // Cleared late in the same tick, so that updates before this can see the press. f_teamDecided
  // stays until it is reset or the base has closed.
  f_teamButtonDecided = false;
}

// Opening

void GameFooter::Open(MenuType menuType, int32_t delayTime, bool forced) {
  MenuSprite* base = SpriteOf(MENU_GROUP_BASE);
  if (Playing().characterChange != nullptr || base == nullptr) return;
  const bool faces = menuType == MenuType::Face;
  Menu::Open(MENU_GROUP_BASE, delayTime, forced);
  f_openMenuType = menuType;
  // The commands stand on the base itself.
  if (menuType == MenuType::Menu) return;
  Wait(faces ? MENU_GROUP_FACE_ICON : MENU_GROUP_SPECIAL_MOVE, delayTime);
  Show(faces ? MENU_GROUP_FACE_ICON : MENU_GROUP_SPECIAL_MOVE);
  // Picture 0 of the button belongs to the cards and 1 to the moves; OnOpen sets 0 as well when
  // the faces come by way of SwitchMenu.
  base->SetSwitchImageNo(faces ? 0 : 1, BUTTON_NAMES[ButtonType::SubMenu]);
  if (faces) {
    // Back at the team no character is selected, and the moves must leave, as both groups would
    // otherwise be open at once.
    f_selectedCharacter = nullptr;
    Show(MENU_GROUP_BASE);
    Menu::Close(MENU_GROUP_SPECIAL_MOVE);
    for (const auto& card : OwnCards()) card->Show();
    ShowTurnEffect();
  }
}

void GameFooter::SwitchMenu() {
  // The moves of a character would lie over whatever comes.
  if (f_openMenuType == MenuType::SpecialMove) return Open(MenuType::Face, 0, true);
  // Between cards and commands only the group of faces closes or opens. The base stays open
  // throughout, because the commands are part of it.
  if (f_openMenuType == MenuType::Face) {
    f_openMenuType = MenuType::Menu;
    Menu::Close(MENU_GROUP_FACE_ICON);
  } else {
    f_openMenuType = MenuType::Face;
    Menu::Open(MENU_GROUP_FACE_ICON);
    Show(MENU_GROUP_FACE_ICON);
  }
}

// Tries the stamps first, then the moves or the commands. False means that nothing here took the
// key and the caller may use it.
bool GameFooter::StepBack() {
  if (!IsOpened()) return false;
  if (StampMenu* stamps = Playing().stampMenu; stamps != nullptr && stamps->IsShown()) return stamps->Close(), true;
  // A lesson may have locked all that can be pressed.
  if (f_openMenuType == MenuType::Face || !graphic()->IsButtonEnabled()) return false;
  const bool moves = f_openMenuType == MenuType::SpecialMove;
  MenuSprite& sprite = moves ? *SpriteOf(MENU_GROUP_SPECIAL_MOVE, 1) : *SpriteOf(MENU_GROUP_BASE);
  const std::string_view button = moves ? "button_back" : BUTTON_NAMES[ButtonType::SubMenu];
  // A button that a finger could not press is not pressed by the back key either.
  if (!sprite.IsButtonEnabled(button) || sprite.IsButtonInvalidated(button)) return false;
  // Only marks the button as decided. The work is left to the handling of decided buttons, so key
  // and finger take the same path.
  sprite.SetButtonStatus(ButtonStatus::Decided, button);
  return true;
}

void GameFooter::OnOpen(int32_t groupNo) {
  Show(groupNo);
  CloseStamps();
  if (groupNo == MENU_GROUP_FACE_ICON) SpriteOf(MENU_GROUP_BASE)->SetSwitchImageNo(0, BUTTON_NAMES[ButtonType::SubMenu]);
}

void GameFooter::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  CloseStamps();
  if (groupNo == MENU_GROUP_SPECIAL_MOVE) HookCharacterCards();
}

void GameFooter::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  Hide(groupNo);
  // Requests that nobody took before the bar had closed are dropped. f_gameEnded is not among them
  // and lasts until ResetGameEnded.
  if (groupNo == MENU_GROUP_BASE) f_teamDecided = f_enemyInfoDecided = false;
}

// Buttons

void GameFooter::SetButtonEnabled(ButtonType buttonType, bool enabled) {
  // Recorded even without a sprite, so that the whole-bar EnableButton can respect it later.
  f_buttonEnables[buttonType] = enabled;
  MenuSprite* base = SpriteOf(MENU_GROUP_BASE);
  if (base != nullptr) enabled ? base->EnableButton(BUTTON_NAMES[buttonType]) : base->DisableButton(BUTTON_NAMES[buttonType]);
}

void GameFooter::EnableButton(int32_t groupNo) {
  MenuSprite* base = SpriteOf(MENU_GROUP_BASE);
  if (base == nullptr) return;
  // Enables only what the record allows: if a mode has locked Auto, Auto stays locked when the
  // rest comes back after a pause.
  for (int32_t i = 0; i < +ButtonType::Num; ++i)
    if (f_buttonEnables[static_cast<ButtonType>(i)]) base->EnableButton(BUTTON_NAMES[static_cast<ButtonType>(i)]);
}

void GameFooter::DisableButton(int32_t groupNo) {
  MenuSprite* base = SpriteOf(MENU_GROUP_BASE);
  // The commands stand on the base: cards that close for them take none along.
  if (base == nullptr || groupNo > MENU_GROUP_BASE) return;
  // Leaves f_buttonEnables untouched, which is what lets EnableButton restore the former state.
  for (const std::string_view name : BUTTON_NAMES.values) base->DisableButton(name);
}

void GameFooter::InvalidateButton(ButtonType buttonType, bool invalidated) {
  if (MenuSprite* base = SpriteOf(MENU_GROUP_BASE)) base->InvalidateButton(invalidated, BUTTON_NAMES[buttonType]);
}

// Like IsButtonDecided and GetButtonPosition, this uses the base sprite at once and may be asked
// only after the layout has been set.
bool GameFooter::IsButtonEnabled(ButtonType buttonType) const {
  return SpriteOf(MENU_GROUP_BASE)->IsButtonEnabled(BUTTON_NAMES[buttonType]);
}
bool GameFooter::IsButtonDecided(ButtonType buttonType) const {
  return SpriteOf(MENU_GROUP_BASE)->IsButtonDecided(BUTTON_NAMES[buttonType]);
}

void GameFooter::ActiveGiveupButton() {
  MenuSprite* base = SpriteOf(MENU_GROUP_BASE);
  // A mode that took GiveUp away wins: the button does not come back here.
  if (base == nullptr || !f_buttonEnables[ButtonType::GiveUp]) return;
  base->EnableButton(BUTTON_NAMES[ButtonType::GiveUp]);
  base->InvalidateButton(false, BUTTON_NAMES[ButtonType::GiveUp]);
}

void GameFooter::DisableGiveupButton() {
  MenuSprite* base = SpriteOf(MENU_GROUP_BASE);
  if (base == nullptr) return;
  // The record is not changed, so ActiveGiveupButton can undo this. A whole-bar EnableButton in
  // between enables the button but leaves it invalidated.
  base->DisableButton(BUTTON_NAMES[ButtonType::GiveUp]);
  base->InvalidateButton(true, BUTTON_NAMES[ButtonType::GiveUp]);
}

engine::Vector3 GameFooter::GetButtonPosition(ButtonType buttonType) const {
  return SpriteOf(MENU_GROUP_BASE)->GetPositionByAbsolute(PartAddress("button", BUTTON_NAMES[buttonType]));
}

bool GameFooter::AreCardsLocked() const { return LockOf(f_controlMode).cards; }

void GameFooter::SetControlMode(ControlMode controlMode) {
  f_controlMode = controlMode;
  if (SpriteOf(MENU_GROUP_BASE) == nullptr) return;
  // Starts from a clean bar, since locks would otherwise pile up: going from DisableAuto to WHF
  // must give Auto back. This also overwrites locks set one by one through
  // DisableButton(ButtonType).
  for (int32_t i = 0; i < +ButtonType::Num; ++i) {
    InvalidateButton(static_cast<ButtonType>(i), false);
    EnableButton(static_cast<ButtonType>(i));
  }
  const ButtonLock lock = LockOf(controlMode);
  AreCardsLocked() ? DisableCharacterCardButtonAll() : EnableCharacterCardButtonAll();
  for (const ButtonType button : lock.greyed) {
    InvalidateButton(button, true);
    DisableButton(button);
  }
  for (const ButtonType button : lock.further) DisableButton(button);
  // Nobody listens to stamps, and such a battle has no pause.
  if (!Work().gameInfo->stageInfo()->IsNetworkBattle() || !Playing().game->IsCOMOnlyNetworkBattle()) return;
  // Comes after the reset and the mode's own locks, so no mode can bring this button back.
  InvalidateButton(ButtonType::Pause, true);
  DisableButton(ButtonType::Pause);
  for (const std::string_view part : {"base", "text_label"})
    SpriteOf(MENU_GROUP_BASE)->SetColor(UNUSED, {part, BUTTON_NAMES[ButtonType::Pause]});
}

void GameFooter::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A press in the group of moves counts as going back, whatever the button's name; an arrow being
  // pulled is let go first.
  if (groupNo == MENU_GROUP_SPECIAL_MOVE) {
    CancelAiming();
    return Open(MenuType::Face, 0, true);
  }
  if (groupNo != MENU_GROUP_BASE) return;
  const auto found = std::ranges::find(BUTTON_NAMES.values, buttonName);
  // An unknown name gives position 8, which equals Num and falls to the default, as Other does.
  switch (static_cast<ButtonType>(found - BUTTON_NAMES.values.begin())) {
    case ButtonType::Pause: return OpenPause();
    case ButtonType::SubMenu: return SwitchMenu();
    case ButtonType::Auto: return NextPlayMode();
    case ButtonType::InfoSwitch: return SwitchInfomation();
    case ButtonType::GiveUp: f_gameEnded = true; break;
    case ButtonType::EnemyTeam: f_enemyInfoDecided = true; break;
    case ButtonType::Team: f_teamButtonDecided = f_teamDecided = true; break;
    default: break;
  }
}

/// What the stage asks for and what it gives can be read there. Two people who play each other have stamps in its place.
void GameFooter::OpenPause() {
  const StageInfo& stageInfo = *Work().gameInfo->stageInfo();
  if (StampMenu* stamps = Playing().stampMenu) stamps->IsShown() ? stamps->Close() : stamps->Offer(StampDecks::Scene::Game);
  // In a network battle the press ends with the stamps. Otherwise a second press during a pause is
  // ignored, so there is one dialog at a time.
  if (f_paused || stageInfo.IsNetworkBattle()) return;
  f_paused = true;
  Playing().game->control->CoverLesson(true);
  // Uses the whole-bar form, which keeps the record for ClosePause.
  DisableButton();
  Close();
  Hud().Close(MatchBar::Gauges);
  f_stageDetailDialog = AddTask(MakeTask<StageDetailDialog>(stageInfo.ID));
  f_stageDetailDialog->EnableBaseFade(PAUSE_FADE_PRIORITY);
}

void GameFooter::ClosePause() {
  f_paused = false;
  Playing().game->control->CoverLesson(false);
  // Brings the button and the score board in line with the stored mode; false leaves the game
  // speed unset.
  UpdatePlayMode(Work().localSaveData->systemSetting.playMode, false);
  // If the match has moved to a phase without the footer, the bar stays closed and its buttons
  // stay disabled.
  if (!Playing().game->control->IsFooterOpenPhase()) return;
  EnableButton();
  if (!IsOpening()) Open(MenuType::Face, 0, true);
  Hud().Open(MatchBar::Gauges);
}

/// Over the next page it would take that one's button along when it closes.
void GameFooter::TakeBackPause() {
  // Only asks the dialog to leave. f_paused stays true until OnUpdate sees the exit and calls
  // ClosePause.
  if (f_stageDetailDialog != nullptr) f_stageDetailDialog->Exit();
}

void GameFooter::CancelAiming() {
  // Cancels only while the own team's active player is in the offense scene, its first pass is not
  // yet enabled and auto mode is off. In other cases it returns and changes nothing.
  Player* player = Playing().game->GetActivePlayer();
  // What has been let go is played.
  if (Playing().autoModeEnabled || player == nullptr || player->GetScene() != PlayerScene::Offense ||
      player->GetParam()->firstPassEnabled || player->GetTeam() != Playing().myTeam)
    return;
  player->CancelControl({.eventSent = true});
}

// Playing by itself, and how fast

void GameFooter::NextPlayMode() {
  GamePlayMode& playMode = Work().localSaveData->systemSetting.playMode;
  // A match may be faster than can be chosen before it.
  if (f_gameFastModeEnabled && f_gameFastMode3Enabled && playMode == GamePlayMode::DoubleSpeed) {
    playMode = GamePlayMode::TripleSpeed;
    Work().localSaveData->Save(true);
  } else {
    WorkArea::ChangePlayMode(f_gameFastModeEnabled);
  }
  UpdatePlayMode(playMode, true);
}

void GameFooter::UpdatePlayMode(GamePlayMode playMode, bool gameSpeedChanged) {
  Work().SetGamePlayMode(playMode);
  if (gameSpeedChanged) Playing().game->SetGameSpeed(Playing().gameSpeed);
  // The value of the mode is the picture's number, so the pictures must keep the order of the
  // enum.
  if (MenuSprite* base = SpriteOf(MENU_GROUP_BASE)) base->SetSwitchImageNo(+playMode, BUTTON_NAMES[ButtonType::Auto]);
  ScoreBoard* board = Playing().scoreBoard;
  // A board that is missing or not open is left alone; only an open one shows or hides its auto
  // mode sign.
  if (board == nullptr || !board->IsOpened(ScoreBoard::MENU_GROUP_SCORE_BOARD)) return;
  playMode == GamePlayMode::AutoPlayOff ? board->CloseAutoMode() : board->OpenAutoMode();
}

// Gauges or numbers

void GameFooter::SwitchInfomation() {
  Playing().enabledCharacterInfoView = !Playing().enabledCharacterInfoView;
  SetInfomationEnable(Playing().enabledCharacterInfoView, false);
  // Flipped on its own and not copied from the view above: if the two differ before the press,
  // they differ after it.
  Playing().enabledCharacterBalloon = !Playing().enabledCharacterBalloon;
}

void GameFooter::SetInfomationEnable(bool infomationView, bool updateButtonToggle) {
  SetMode(infomationView ? Mode::Number : Mode::Gauge);
  // SwitchInfomation passes false and leaves the button's picture alone; callers that change the
  // view without a press can pass true.
  if (updateButtonToggle)
    SpriteOf(MENU_GROUP_BASE)->SetSwitchImageNo(infomationView ? 1 : 0, BUTTON_NAMES[ButtonType::InfoSwitch]);
}

void GameFooter::SetMode(Mode mode) {
  f_mode = mode;
  // Covers the cards of both sides, and shows either the number or the gauge on each, never both.
  for (const auto& cards : f_characterCards) {
    for (const auto& card : cards) {
      mode == Mode::Number ? card->ShowParamNumber() : card->HideParamNumber();
      mode == Mode::Number ? card->HideParamGauge() : card->ShowParamGauge();
    }
  }
}

// Hints while the player aims

void GameFooter::ShowControlGuide(ControlGuideType controlGuideType) {
  if (!f_controlGuideEnabled) return;
  // May be called again and again while the same hint is shown: the count restarts only when the
  // hint appears or its type changes, otherwise the alternation would never get past its first
  // text.
  if (!f_controlGuideShowed || f_controlGuideType != controlGuideType) f_controlGuideUpdateTime = 0;
  f_controlGuideShowed = true;
  f_controlGuideType = controlGuideType;
}

void GameFooter::HideControlGuide() {
  // The text is cleared only if a hint was showing, so repeated calls do not touch the sprite.
  if (std::exchange(f_controlGuideShowed, false)) SpriteOf(MENU_GROUP_SPECIAL_MOVE, 1)->SetText("", "text_message");
}

void GameFooter::UpdateControlGuide() {
  if (!f_controlGuideShowed) return;
  const int32_t time = f_controlGuideUpdateTime++;
  const bool curve = f_controlGuideType == ControlGuideType::CancelAndCurve;
  // Text is set only at the ticks where it changes. With CancelAndCurve that is at 0 the curve
  // hint, at 90 the cancel hint, at 180 the curve again; with Cancel it is once, at 0.
  if (curve ? time % GUIDE_TIME != 0 : f_controlGuideType != ControlGuideType::Cancel || time != 0) return;
  const std::string_view key = curve && time % (2 * GUIDE_TIME) == 0 ? "GAME_CONTROL_GUIDE_CURVE" : "GAME_CONTROL_GUIDE_CANCEL";
  SpriteOf(MENU_GROUP_SPECIAL_MOVE, 1)->SetText(Data::GetText(key, false), "text_message");
}

bool GameFooter::IsTouching(const engine::Vector2& touchPosition) const {
  // Looks at the sprites of the three groups only, and gives false while these are still empty.
  return std::ranges::any_of(f_menuSprites, [&](const auto& group) {
    return std::ranges::any_of(group, [&](const auto& sprite) { return sprite != nullptr && sprite->HitTest(touchPosition); });
  });
}

}  // namespace Orvane
