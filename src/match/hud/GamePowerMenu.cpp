/*
 * Shows each side's special move power as a rolling number that settles on the stored total, with
 * a badge, a skill clip and an arrow around it. SetSpecialMovePower fills a side's Panel,
 * PlayDrumRoll sets it rolling, and StopDrumRoll, called directly or by a timer, writes the total,
 * colours the numbers and starts the extras. OnUpdate keeps the clips in step and frees the flags
 * that guard them. SetWinTeam has to come after the first two, since both mark their side as no
 * loser, and before the stop, which reads the marks.
 */
#include "match/hud/GamePowerMenu.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "match/show/BalloonEffects.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <numeric>

namespace Orvane {

namespace {

constexpr std::string_view NUMBER = "number_special", SKILL_PART = "number_animation";
constexpr std::string_view ROLLING = "animation_0";
constexpr engine::EnumArray<Define::SpecialMoveProbabilityType, std::string_view, 4> BADGES{"success_1", "success_2", "success_3",
                                                                                            "failed_1"};
constexpr PartAddress DIGITS{"*", NUMBER};
const Color WINNER = Color::white(), LOSER(128, 128, 128);

/// Twice as large for a moment, if so many digits do not leave the screen then.
float GetGrownScale(int32_t power) {
  // Three digits give 250 / 111, about 2.25, and are capped at 2; five digits give 250 / 185,
  // about 1.35.
  constexpr float TO_EDGE = 125, DIGIT_WIDTH = 37;
  return std::min(2.0f, 2 * TO_EDGE / (DIGIT_WIDTH * static_cast<float>(Mathf::GetDigitNumber(power))));
}

}  // namespace

// Panels are stored by their place on the screen, not by GameTeam, so the side is turned into a
// menu direction first. None falls to the left group: InfoOf(None) is the left panel, and callers
// that mean both have to go through ForPanels.
int32_t GamePowerMenu::ToGroupNo(GameTeam team) {
  return team == GameTeam::None || Work().ToTeamMenuDirection(team) == Define::TeamMenuDirection::Left ? GROUP_LEFT_TEAM
                                                                                                       : GROUP_RIGHT_TEAM;
}

// The side handed to f is Left or Right and never None, so f can call the helpers that work on one
// panel.
template <class F>
void GamePowerMenu::ForPanels(GameTeam team, F f) {
  for (const GameTeam side : {GameTeam::Left, GameTeam::Right})
    if (team == GameTeam::None || team == side) f(side, InfoOf(side));
}

void GamePowerMenu::OnAwake() {
  Menu::OnAwake();
  SetName("GamePowerMenu");
}

void GamePowerMenu::OnLoad() {
  for (const std::string_view name : MENU_NAMES) resourceLoader()->LoadRsPrefab(name, this);
}

void GamePowerMenu::OnMenuSpriteSet() {
  for (int32_t group = 0; group < GROUP_NUM; ++group) {
    Panel& panel = f_panels[static_cast<size_t>(group)];
    // One index picks the layout, the menu group and the Panel, so MENU_NAMES has to keep the
    // order of the GROUP constants.
    panel.sprite = SetData(MENU_NAMES[static_cast<size_t>(group)], group, 1);
    panel.sprite->SetAttachMode(group == GROUP_LEFT_TEAM ? AttachMode::LeftTop : AttachMode::RightTop);
    // Layer and priority may have been set before there was a sprite; the Panel has kept them for
    // this moment.
    panel.sprite->SetRenderLayer(panel.renderLayer);
    panel.sprite->SetDrawPriority(panel.drawPriority);
    panel.sprite->Hide();
    panel.showed = false;
  }
  HideProbabilityType();
}

void GamePowerMenu::OpenPanel(GameTeam team) {
  Panel& panel = InfoOf(team);
  if (panel.sprite == nullptr) return;
  // One that closes still is hidden first.
  Menu::Open(ToGroupNo(team));
  panel.sprite->Show();
  panel.showed = true;
  // The digits may still be grey from a lost roll.
  panel.sprite->SetColor(WINNER, DIGITS);
}

void GamePowerMenu::ClosePanel(GameTeam team) {
  ForPanels(team, [this](GameTeam side, Panel&) { Close(ToGroupNo(side), 0, false); });
}

void GamePowerMenu::Close(int32_t groupNo, int32_t delayTime, bool forced) {
  // StopEffect knows no side: closing one panel takes the arrows and correction rates of both.
  StopEffect();
  HideProbabilityType(groupNo);
  Menu::Close(groupNo, delayTime, forced);
}

void GamePowerMenu::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  Panel& panel = f_panels[static_cast<size_t>(groupNo)];
  // From here on PlayEffect refuses the panel, so an arrow timer that still runs adds nothing to
  // it.
  panel.showed = false;
  panel.sprite->Hide();
}

// Stores what the stop of the roll will need and puts a first number on the panel. The two can
// differ: panel.power is the full total in any case, while the number shown now depends on
// displayedTotalPower and on a chained shot.
void GamePowerMenu::SetSpecialMovePower(GameTeam team, const SpecialMovePower& specialMovePower, bool displayedTotalPower) {
  Panel& panel = InfoOf(team);
  panel.power = specialMovePower.CalcTotalPower();
  panel.skillValue = specialMovePower.CalcTotalSkillValue();
  panel.shootChained = specialMovePower.shootChained;
  panel.probabilityType = specialMovePower.specialMoveProbabilityType;
  panel.result = true;
  // Rates of 20 and -5 add up to 15, for which PlayEffect passes true to its arrow; a sum of 0
  // gives no arrow.
  panel.correctionRate =
      std::accumulate(specialMovePower.correctionRates.values.begin(), specialMovePower.correctionRates.values.end(), 0);
  const int32_t shown = displayedTotalPower              ? panel.power
                        : specialMovePower.shootChained ? specialMovePower.CalcTotalPower(true, false)
                                                         : specialMovePower.CalcPowerOfSpecialMoveCard();
  if (panel.sprite != nullptr) panel.sprite->SetNumberVolume(shown, NUMBER);
}

// The roll

void GamePowerMenu::PlayDrumRoll(GameTeam team, int32_t digits, int32_t stopTime, int32_t delayTime) {
  // Only -1 asks for the default of 30 ticks; 0 is taken as it is.
  if (delayTime == -1) delayTime = DRUM_ROLL_DELAY_TIME;
  ForPanels(team, [&](GameTeam side, Panel& panel) {
    if (panel.sprite == nullptr) return;
    // How well the move before has gone says nothing about this one.
    HideProbabilityType(ToGroupNo(side));
    panel.sprite->PlayNumberDrumRoll(digits, delayTime, NUMBER);
    panel.sprite->PlayAnimation(ROLLING);
    panel.showed = panel.result = true;
    // One sound serves both panels: a callback that finds the channel taken starts no second one.
    f_drumrollSEEventID = EntryTimerEvent(CallbackMethodOpened::Weak(this, [this] {
      if (f_playDrumrollSEChannel == -1) f_playDrumrollSEChannel = SOUND::SE().PLAY(Define::SE::ResultGaugeup, -1);
    }), delayTime);
    if (stopTime <= 0) return;
    // The roll may have been stopped by hand by then; asking first keeps the number from bouncing
    // twice.
    EntryTimerEvent(CallbackMethodOpened::Weak(this, [this, side] {
      if (IsDrumRolling(side)) StopDrumRoll(side);
    }), stopTime);
  });
}

void GamePowerMenu::StopDrumRoll(GameTeam team) {
  ForPanels(team, [this](GameTeam side, Panel& panel) {
    if (panel.sprite == nullptr) return;
    // A roll or a running count could overwrite the number, so both end before the total is set.
    panel.sprite->StopNumberDrumRoll(NUMBER);
    panel.sprite->CancelMoveNumberVolume(NUMBER);
    panel.sprite->SetNumberVolume(panel.power, NUMBER);
    StopDrumRollSound();
    // With None this runs twice in a row; the taken channel keeps the sound from doubling until
    // OnUpdate frees it.
    if (f_stopDrumrollSEChannel == -1) {
      f_stopDrumrollSEChannel = SOUND::SE().PLAY(Define::SE::ButtonOhajiki);
      SOUND::SE().VOLUME_SET(f_stopDrumrollSEChannel, 0.5f);
    }
    UpdateColors();
    // OnUpdate turns this clip back into the rolling one while digits roll, so it has to follow
    // their stop.
    panel.sprite->PlayAnimation("wait");
    const float grown = GetGrownScale(panel.power);
    // Four digits start about 1.69 wide and 2.11 high, then bounce back to 1 within 12 ticks.
    panel.sprite->SetScale({grown, grown * 1.25f, 1}, NUMBER);
    panel.sprite->MoveScale({1, 1, 1}, {NUMBER_SCALE_TIME, Interpolation::Mode::OutBounce}, NUMBER);
    UpdateProbabilityType(side);
    PlaySkillPowerEffectAuto(side);
    // The arrow waits as long as the bounce lasts. PlayEffect checks again then, as the panel may
    // have closed or begun to roll.
    if (panel.correctionRate != 0)
      EntryTimerEvent(CallbackMethodOpened::Weak(this, [this, side] { PlayEffect(side); }), ARROW_DELAY_TIME);
  });
}

void GamePowerMenu::PlayEffect(GameTeam team) {
  Panel& panel = InfoOf(team);
  if (panel.arrow || !panel.showed || IsDrumRolling(team)) return;
  panel.arrow = AddTask(
      MakeTask<PowerFluctuationEffect>(panel.correctionRate > 0, panel.renderLayer, panel.sprite->GetGameObject("null_arrow")));
}

void GamePowerMenu::StopEffect() {
  for (Panel& panel : f_panels) {
    if (panel.arrow) panel.arrow->Close();
    panel.arrow = nullptr;
    // A rate left over would bring the arrow back at the next StopDrumRoll.
    panel.correctionRate = 0;
  }
}

// Covers both states of the sound, playing and still waiting for its delay. Each number goes back
// to -1 as it is used, so a second call in a row does nothing.
void GamePowerMenu::StopDrumRollSound() {
  if (f_playDrumrollSEChannel != -1) SOUND::SE().STOP(std::exchange(f_playDrumrollSEChannel, -1), 0);
  if (f_drumrollSEEventID != -1) CancelTimerEvent(std::exchange(f_drumrollSEEventID, -1));
}

bool GamePowerMenu::IsDrumRolling(GameTeam team) const {
  if (team == GameTeam::None) return IsDrumRolling(GameTeam::Left) || IsDrumRolling(GameTeam::Right);
  const Panel& panel = InfoOf(team);
  return panel.sprite != nullptr && panel.sprite->IsNumberDrumRolling(NUMBER);
}

bool GamePowerMenu::IsMovingVolume(GameTeam team) const {
  const Panel& panel = InfoOf(team);
  return panel.sprite != nullptr && panel.sprite->IsNumberVolumeMoving(NUMBER);
}

void GamePowerMenu::OnUpdate() {
  Menu::OnUpdate();
  ForPanels(GameTeam::None, [this](GameTeam side, Panel& panel) {
    if (panel.sprite == nullptr) return;
    if (IsDrumRolling(side) && panel.sprite->IsAnimatingByName("wait")) panel.sprite->PlayAnimation(ROLLING);
    // Clearing the flag lets PlaySkillPowerEffect start its next clip.
    if (panel.skillEffectPlaying && !panel.sprite->IsAnimating(SKILL_PART)) {
      panel.sprite->PlayAnimation("idle", SKILL_PART);
      panel.skillEffectPlaying = false;
    }
  });
  if (!SOUND::SE().IS_PLAYING(f_stopDrumrollSEChannel)) f_stopDrumrollSEChannel = -1;
}

// Who has won

void GamePowerMenu::SetWinTeam(GameTeam team) {
  // Only marks the panels; the colours follow with the next UpdateColors. With None no side
  // matches, so both count as losers.
  ForPanels(GameTeam::None, [team](GameTeam side, Panel& panel) { panel.result = side == team; });
}

void GamePowerMenu::ResetWinTeam() {
  ForPanels(GameTeam::None, [](GameTeam, Panel& panel) { panel.result = true; });
}

void GamePowerMenu::UpdateColors() {
  // The comparison needs two numbers, so no colour changes until both panels are open.
  if (!IsPanelOpened(GameTeam::Left) || !IsPanelOpened(GameTeam::Right)) return;
  for (const Panel& panel : f_panels) {
    // StopDrumRoll for both sides comes here twice; a fade already under way is not begun anew.
    if (panel.result) panel.sprite->SetColor(WINNER, DIGITS);
    else if (!panel.sprite->IsColorMoving(DIGITS)) panel.sprite->MoveColor(LOSER, {4}, DIGITS);
  }
}

void GamePowerMenu::UpdateProbabilityType(GameTeam team) {
  const Panel& panel = InfoOf(team);
  if (panel.sprite == nullptr) return;
  if (panel.shootChained) return HideProbabilityType(ToGroupNo(team));
  // None has to leave before BADGES is indexed. An older badge is not taken down here;
  // PlayDrumRoll does that when a roll begins.
  if (panel.probabilityType == Define::SpecialMoveProbabilityType::None) return;
  panel.sprite->Show(BADGES[panel.probabilityType]);
  panel.sprite->PlayAnimation("open", 0, true, BADGES[panel.probabilityType]);
}

void GamePowerMenu::HideProbabilityType(int32_t groupNo) {
  for (int32_t group = 0; group < GROUP_NUM; ++group) {
    MenuSprite* sprite = f_panels[static_cast<size_t>(group)].sprite;
    if (sprite == nullptr || (groupNo != -1 && groupNo != group)) continue;
    for (const std::string_view badge : BADGES.values) sprite->Hide(badge);
  }
}

void GamePowerMenu::PlaySkillPowerEffect(GameTeam team, int32_t changePower) {
  ForPanels(team, [changePower](GameTeam, Panel& panel) {
    // A clip that still runs is not interrupted: a change that comes meanwhile is dropped.
    if (changePower == 0 || panel.skillEffectPlaying || panel.sprite == nullptr) return;
    panel.sprite->PlayAnimation(changePower > 0 ? "up" : "down", SKILL_PART);
    panel.skillEffectPlaying = true;
  });
}

void GamePowerMenu::PlaySkillPowerEffectAuto(GameTeam team) {
  ForPanels(team, [this](GameTeam side, Panel& panel) { PlaySkillPowerEffect(side, panel.skillValue); });
}

// Place

void GamePowerMenu::SetRenderLayer(int32_t renderLayer, GameTeam team) {
  ForPanels(team, [renderLayer](GameTeam, Panel& panel) {
    panel.renderLayer = renderLayer;
    if (panel.sprite != nullptr) panel.sprite->SetRenderLayer(renderLayer);
  });
}

void GamePowerMenu::SetDrawPriority(int32_t drawPriority, GameTeam team) {
  ForPanels(team, [drawPriority](GameTeam, Panel& panel) {
    panel.drawPriority = drawPriority;
    if (panel.sprite != nullptr) panel.sprite->SetDrawPriority(drawPriority);
  });
}

engine::Vector3 GamePowerMenu::GetHookPositionOfChild(GameTeam team) const {
  const Panel& panel = InfoOf(team);
  return panel.sprite != nullptr ? panel.sprite->GetPositionByAbsolute("null_advantage") : engine::Vector3();
}

// Works on the groups, so left and right mean the screen here and not the teams. Without sprites
// nothing is remembered, unlike layer and priority, so a call takes effect only after loading.
void GamePowerMenu::SetLayout(AttachMode left, AttachMode right, float ratioY, float scale) {
  for (int32_t group = 0; group < GROUP_NUM; ++group) {
    MenuSprite* sprite = f_panels[static_cast<size_t>(group)].sprite;
    if (sprite == nullptr) continue;
    sprite->SetPositionOffset({0, 0, 0});
    sprite->SetAttachMode(group == GROUP_LEFT_TEAM ? left : right);
    sprite->SetScale({scale, scale, 1});
    sprite->SetPositionByRatio({0, ratioY});
  }
}

void GamePowerMenu::ResetLayout() { SetLayout(AttachMode::LeftTop, AttachMode::RightTop, -32, 1.25f); }

void GamePowerMenu::Exit() {
  // Timers go first: a callback still pending could start the roll sound or an arrow after the
  // sounds were stopped.
  CancelTimerEventAll();
  StopDrumRollSound();
  SOUND::SE().STOP(std::exchange(f_stopDrumrollSEChannel, -1), 0);
  Menu::Exit();
}

}  // namespace Orvane
