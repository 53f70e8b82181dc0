/*
 * Draws the bar above the pitch from the numbers of `Match()` and answers taps on it. The sprites
 * are loaded and arranged once; from then on `OnUpdate` compares the live values with the last
 * drawn ones and redraws only what differs. Those drawn values start at -1, so the first update
 * fills in everything. Setters such as `SetMode` or `SetScore` therefore write only to the match,
 * and the picture follows in a later update. Whatever needs a sprite has to wait for
 * `OnMenuSpriteSet`.
 */
#include "match/hud/ScoreBoard.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "match/hud/GameCountEffect.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "rules/GameInfo.h"
#include "screens/online/FriendBattleRequestNotify.h"
#include "ui/MenuSprite.h"
#include "ui/Screens.h"

namespace Orvane {

namespace {

using Group = ScoreBoard::MenuGroup;

constexpr int32_t RENDER_LAYER = 8;
constexpr float BATTLE_TIME_OFFSET = -46;
constexpr std::string_view TACTICS_HOOK = "null_tactics", TACTICS_LAYOUT = "MenuPrefabs/Effects/effect_game_tactics_condition";

struct Look {
  std::string_view layout;
  AttachMode edge;
  int32_t drawPriority;
};
// Indexed by `MenuGroup`, so the rows must keep the order of that enum. Both tactics banners share
// one layout and have no edge of their own, because they are hooked to the headers of the teams.
constexpr std::array<Look, ScoreBoard::MENU_GROUP_NUM> LOOKS{{
    {"MenuPrefabs/Subs/sub_game_header", AttachMode::Top, 500},
    {"MenuPrefabs/Subs/sub_game_header_left", AttachMode::LeftTop, 501},
    {"MenuPrefabs/Subs/sub_game_header_right", AttachMode::RightTop, 501},
    {TACTICS_LAYOUT, AttachMode::None, 503},
    {TACTICS_LAYOUT, AttachMode::None, 503},
    {"MenuPrefabs/Effects/effect_game_guide_auto", AttachMode::Top, 504},
}};

}  // namespace

void ScoreBoard::OnAwake() {
  Menu::OnAwake();
  SetName("ScoreBoard");
  HideBaseAtClose();
}

void ScoreBoard::OnLoad() {
  for (const Look& look : LOOKS) resourceLoader()->LoadRsPrefab(look.layout, this);
}

// The order matters: every group gets its sprite first, since the banners hang on the headers, and
// `HeaderOf`, `ResetMaxTTP` and `ShowMode` read `f_menuSprites`.
void ScoreBoard::OnMenuSpriteSet() {
  for (int32_t group = 0; group < MENU_GROUP_NUM; ++group) {
    const Look& look = LOOKS[static_cast<size_t>(group)];
    MenuSprite* sprite = SetData(look.layout, group, 1);
    sprite->SetRenderLayer(RENDER_LAYER);
    sprite->SetDrawPriority(look.drawPriority);
    if (look.edge != AttachMode::None) sprite->SetAttachMode(look.edge);
    f_menuSprites[static_cast<size_t>(group)] = sprite;
  }
  f_menuSprites[MENU_GROUP_AUTO_MODE]->SetPositionOffset({0, -60, 0});
  for (const auto& [banner, header] :
       {std::pair{MENU_GROUP_LEFT_TACTICS, MENU_GROUP_LEFT_TEAM}, {MENU_GROUP_RIGHT_TACTICS, MENU_GROUP_RIGHT_TEAM}}) {
    f_menuSprites[banner]->Hook(f_menuSprites[header]->GetGameObject(TACTICS_HOOK));
    // `OnTacticsButtonDecided` plays the sound that fits the outcome of the tap, so these groups
    // get -1 instead of one fixed sound.
    for (const int32_t group : {banner, header}) f_menuSprites[group]->SetButtonSound(-1, ButtonStatus::Decided);
    f_menuSprites[header]->Hide("text_team_power");
  }
  f_menuSprites[MENU_GROUP_SCORE_BOARD]->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
  f_itemStackedPosition = f_menuSprites[MENU_GROUP_SCORE_BOARD]->GetPositionByAbsolute() + engine::Vector3(0, 240, 0);
  Hide();
  ShowMode();
  DisableSlider();
  // `ResetMaxTTP` does nothing for a side without a tactic; such a side loses its button instead.
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    ResetMaxTTP(team);
    if (!IsEnableTactics(team)) DisableTacticsButton(team);
  }
  ChangeTTPViewMode(TTPViewMode::Gauge);
  using Notify = FriendBattleRequestNotify;
  // `Screens()` holds a single notification, so an existing one is kept and not replaced.
  if (Screens().friendBattleRequestNotify == nullptr)
    Screens().friendBattleRequestNotify = AddTask(
        MakeTask<Notify>(Notify::Direction::Down, f_menuSprites[MENU_GROUP_LEFT_TEAM]->GetGameObject("null_notify"), this));
}

// The count effect was entered into the shared `Effect`, not into this menu, so it has to be
// cancelled by hand here.
void ScoreBoard::OnDestroy() {
  if (Work().effect) Work().effect->Cancel<GameCountEffect>();
  Menu::OnDestroy();
}

void ScoreBoard::OnUpdate() {
  Menu::OnUpdate();
  if (!IsSpriteSet()) return;
  // `SetMode` only writes to the clock; the change is noticed here. `ShowMode` must come before
  // `ShowNumbers`, because it forgets the drawn time and turns, which are then redrawn in the same
  // update.
  if (f_shownMode != +GetMode()) ShowMode();
  ShowNumbers();
  UpdateTimeCountEffect();
  MoveTTP();
}

// Does nothing while the game timer is stopped, unlike `SetGameTime`, which sets the time in any
// case.
void ScoreBoard::AddGameTime(int32_t seconds) {
  if (!Playing().gameTimerStopped) SetGameTimeMicroseconds(GetGameTimeMicroseconds() + seconds * SECOND);
}

// Which of the clocks is seen. Where turns and time count together, the player chooses one of them by a tap.
void ScoreBoard::ShowMode() {
  const Mode mode = GetMode();
  const bool both = mode == Mode::TimerAndTurn;
  // With time and turns together, the saved setting decides: if `scoreBoardTurnView` is true,
  // "turn" is shown and "time" hidden. In the other modes the setting has no influence.
  const bool turns = mode == Mode::Turn || (both && Work().localSaveData->systemSetting.scoreBoardTurnView);
  MenuSprite& board = *f_menuSprites[MENU_GROUP_SCORE_BOARD];
  board.SetShown(mode == Mode::Timer || (both && !turns), "time");
  board.SetShown(mode == Mode::TimerSecond, "time_second");
  board.SetShown(turns, "turn");
  board.Hide("theme");
  // A battle is short, and has no halves: its clock stands alone in the middle.
  const GameInfo* info = Work().gameInfo.get();
  const bool battle = info != nullptr && info->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  if (mode == Mode::TimerSecond || mode == Mode::TimerHidden || battle) board.Hide("time_half");
  if (battle) board.SetPositionOffset({BATTLE_TIME_OFFSET, 0, 0}, "time");
  // A tap on the board has a meaning only where there are two views to choose from.
  both ? board.EnableRaycastTarget() : board.DisableRaycastTarget();
  f_shownMode = +mode;
  // Seconds and minutes share `f_shownTime`, so an equal number from the former mode must not keep
  // the new parts from being written.
  f_shownTime = f_shownTurn = -1;
}

void ScoreBoard::ShowNumbers() {
  MenuSprite& board = *f_menuSprites[MENU_GROUP_SCORE_BOARD];
  // Stores the new value in the given cache and passes it to `set`, but only if it differs from
  // what is already drawn.
  const auto show = [&board](int32_t& shown, int32_t value, auto set) {
    if (shown != value) set(shown = value);
  };
  if (GetMode() == Mode::TimerSecond) {
    show(f_shownTime, GetDisplayTimeByMilliSecond(), [&board](int32_t time) {
      board.SetNumberVolume(time / 100, "number_time_second");
      board.SetNumberVolume(time % 100, "number_time_subsecond");
    });
  } else if (GetMode() == Mode::Timer || GetMode() == Mode::TimerAndTurn) {
    // The display time packs two fields into one number: 4530 gives 45 for the minutes and 30 for
    // the seconds. The mode with seconds splits its own value in the same way.
    show(f_shownTime, GetDisplayTime(), [&board](int32_t time) {
      board.SetNumberVolume(time / 100, "number_time_minute");
      board.SetNumberVolume(time % 100, "number_time_scond");
    });
  }
  if (IsEnabledTurnCount()) {
    show(f_shownTurn, GetGameTurn(), [&board](int32_t turns) { board.SetNumberVolume(turns, "number_turn"); });
  }
  const TurnState& turn = Match().turn;
  show(f_shownHalf, +turn.half, [&](int32_t) { SetGameHalf(turn.half); });
  show(f_shownTeam, +Turns::PlayingTeam(turn), [&](int32_t) { ChangePlayTurn(Turns::PlayingTeam(turn)); });
  for (const GameTeam team : {GameTeam::Left, GameTeam::Right}) {
    show(f_shownGuards[static_cast<size_t>(+team)], Match().side(team).penguinGuard,
         [&](int32_t count) { ShowPenguinGuardIcon(team, count); });
    const bool own = Work().ToTeamMenuDirection(team) == Define::TeamMenuDirection::Left;
    // Scores are cached by screen side, 0 for the own one, while the guards above are cached by
    // team.
    show(f_shownScores[own ? 0 : 1], GetScore(team),
         [&](int32_t score) { board.SetNumberVolume(score, own ? "number_score_player" : "number_score_enemy"); });
  }
}

void ScoreBoard::UpdateTimeCountEffect() {
  Effect* effects = Work().effect;
  if (effects == nullptr) return;
  const bool playing = effects->IsPlaying<GameCountEffect>();
  if (!f_enabledTimeCountEffect) {
    if (playing) effects->Cancel<GameCountEffect>();
    return;
  }
  // Turns are closing from five left. Time is closing when less than ten seconds remain to the
  // limit without additional time: with a limit of 2700, second 2690 is not yet enough (2700 <
  // 2700), but 2691 is (2700 < 2701). It stays so past the limit. A hidden timer never starts the
  // effect.
  const bool closing = IsEnabledTurnCount() ? GetGameTurn() <= TURN_LIMIT_NUM
                       : GetMode() == Mode::TimerHidden
                           ? false
                           : GetTimeLimit(false) < ToSeconds(clock().gameTimeMicroseconds) + CLOSING_SECONDS;
  if (closing && !playing) effects->Entry(MakeTask<GameCountEffect>());
}

// Goes by the side of the screen and not by the team, so callers need not know which header
// belongs to whom.
MenuSprite* ScoreBoard::HeaderOf(GameTeam team) const {
  return f_menuSprites[static_cast<size_t>(ToMenuGroupNo(Work().ToTeamMenuDirection(team)))];
}

void ScoreBoard::SetTeamName(GameTeam team, std::string_view name) {
  if (MenuSprite* header = HeaderOf(team)) header->SetNameText(name, "text_name");
}

// Without a picture for the sticker, the header keeps the one it has.
void ScoreBoard::SetTeamSticker(GameTeam team, int32_t stickerID) {
  const std::string picture = IconOf(stickerID);
  if (MenuSprite* header = HeaderOf(team); header != nullptr && !picture.empty()) {
    SetPicture(*header, picture, "texture_sticker");
  }
}

// Changes the picture only. The half itself is kept in `Match().turn`, and `ShowNumbers` calls
// this when it changes there.
void ScoreBoard::SetGameHalf(GameHalf half) {
  if (!IsSpriteSet()) return;
  f_menuSprites[MENU_GROUP_SCORE_BOARD]->SetImage(half == GameHalf::First ? "game_time_1st" : "game_time_2nd", "time_half");
}

// The two bases always change as a pair: on the own turn the left one takes "_b" and the right one
// "_a", otherwise the reverse.
void ScoreBoard::ChangePlayTurn(GameTeam team) {
  if (!IsSpriteSet()) return;
  const bool own = team == Playing().myTeam;
  f_menuSprites[MENU_GROUP_LEFT_TEAM]->SetImage(own ? "gm_board_team_l_b" : "gm_board_team_l_a", "base_l");
  f_menuSprites[MENU_GROUP_RIGHT_TEAM]->SetImage(own ? "gm_board_team_r_a" : "gm_board_team_r_b", "base_r");
}

void ScoreBoard::ShowPenguinGuardIcon(GameTeam team, int32_t count) {
  constexpr std::string_view ICONS[] = {"medal_1", "medal_2", "medal_3"};
  MenuSprite* header = HeaderOf(team);
  if (header == nullptr) return;
  // A count of 2 shows the first two medals and hides the third; 0 hides all, and more than 3
  // still shows three.
  for (int32_t i = 0; i < 3; ++i) header->SetShown(i < count, ICONS[i]);
}

bool ScoreBoard::IsTouching(const engine::Vector2& point) const {
  return std::ranges::any_of(f_menuSprites, [&point](const auto& sprite) { return sprite != nullptr && sprite->HitTest(point); });
}

void ScoreBoard::SetRenderLayer(int32_t renderLayer) {
  for (const auto& sprite : f_menuSprites)
    if (sprite != nullptr) sprite->SetRenderLayer(renderLayer);
}

void ScoreBoard::Open(int32_t delayTime, bool forced) {
  // `forced` does not get past this check; it is only handed on to the menu.
  if (!f_openEnabled || Playing().characterChange != nullptr) return;
  for (const int32_t group : {MENU_GROUP_SCORE_BOARD, MENU_GROUP_LEFT_TEAM, MENU_GROUP_RIGHT_TEAM})
    Menu::Open(group, delayTime, forced);
}

// The groups are hidden after loading and again by `OnClosed`, so opening has to show them first.
void ScoreBoard::OnOpen(int32_t groupNo) { Show(groupNo); }

void ScoreBoard::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  // The auto mode sign waits until the left header has opened.
  if (groupNo == MENU_GROUP_LEFT_TEAM && Playing().autoModeEnabled) OpenAutoMode();
}

void ScoreBoard::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  Hide(groupNo);
}

void ScoreBoard::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == PARTS_NAME_TACTICS_BUTTON) {
    // The banner below a gauge asks for a tap, too.
    const bool banner = groupNo == MENU_GROUP_LEFT_TACTICS || groupNo == MENU_GROUP_RIGHT_TACTICS;
    // Turns a banner into the header of the same side, which is what the handler compares with:
    // the right banner, 4, becomes 4 - 3 + 1 = 2, the right team.
    return OnTacticsButtonDecided(banner ? groupNo - MENU_GROUP_LEFT_TACTICS + MENU_GROUP_LEFT_TEAM : groupNo);
  }
  if (buttonName != PARTS_NAME_SCORE_BUTTON || GetMode() != Mode::TimerAndTurn) return;
  // A reference into the save data, so the switch changes the setting itself; `ShowMode` reads it
  // back before it is saved.
  bool& turnView = Work().localSaveData->systemSetting.scoreBoardTurnView;
  turnView = !turnView;
  ShowMode();
  Work().localSaveData->Save(true);
}

}  // namespace Orvane
