/*
 * Shows the time left for a play in three ways: a number placed over the pitch, a ring at the
 * selected character, and a digit for the last seconds. PlayTimer reads its side's clock on every
 * update and, in the PlayTime mode, calls the last seconds through the CountDownEffect that
 * Playing() knows. PlayTimerGauge does not depend on it: Follow() reads the clock of a side and
 * sets place, filling and colour of the ring in one go. Each loads its layout before it can show
 * anything.
 */
#include "match/hud/PlayTimer.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::array<std::string_view, 2> TIMER_LAYOUTS{"MenuPrefabs/Subs/sub_game_timer_left",
                                                        "MenuPrefabs/Subs/sub_game_timer_right"};
constexpr std::string_view GAUGE_LAYOUT = "MenuPrefabs/Effects/effect_game_time_circle", GAUGE = "gauge";
constexpr std::string_view COUNTDOWN_LAYOUT = "SpritePrefabs/Effects/Games/effect_game_countdown";
/// From the centre spot, in units of the pitch.
constexpr float TIMER_X = 23;
constexpr int32_t LAST_SECONDS = 3;
constexpr int64_t SECOND = 1'000'000;
/// Left of a play when the ring shows, and when it blinks.
constexpr int64_t CAUTION_TIME = 5 * SECOND, WARNING_TIME = 3 * SECOND;
/// Ticks in which it fills up again for the extra time.
constexpr int32_t REFILL_TIME = 20, TICKS_PER_SECOND = 30;
const engine::EnumArray<PlayTimerGauge::ColorType, Color, 3> GAUGE_COLORS{Color(80, 80, 255), Color(80, 255, 80),
                                                                          Color(255, 80, 80)};

}  // namespace

void PlayTimer::OnAwake() {
  Menu::OnAwake();
  SetName("PlayTimer");
}

void PlayTimer::OnLoad() { resourceLoader()->LoadRsPrefab(TIMER_LAYOUTS[static_cast<size_t>(+f_team)], this); }

void PlayTimer::OnMenuSpriteSet() {
  f_menuSprite = SetData(TIMER_LAYOUTS[static_cast<size_t>(+f_team)], 0, 1);
  f_menuSprite->Hide("timer");
}

int32_t PlayTimer::GetRemainingTime() const {
  // Rounded up, so 2'000'001 microseconds read as 3 and 2'000'000 as 2. The number is 0 only when
  // no time is left.
  const int64_t remaining = GetRemainingTimeToMicroseconds();
  return static_cast<int32_t>(remaining / SECOND + (remaining % SECOND > 0 ? 1 : 0));
}

void PlayTimer::ResetTime() {
  // The step goes back together with the clock, otherwise the last seconds of the next play would
  // stay silent.
  f_alertStep = 0;
  Clocks::SetTime(clock(), 0);
}

void PlayTimer::SetTimerMode(TimerMode mode) {
  // Here too the last seconds are to be called afresh.
  f_alertStep = 0;
  Clocks::SetMode(clock(), mode);
}

void PlayTimer::UpdateNumber() {
  // The sprite is written only when the whole second changes. The alert below does not depend on
  // this and goes on even if the number is not to be updated.
  if (f_numberUpdateEnabled && f_menuSprite != nullptr && f_shownNumber != GetRemainingTime()) {
    f_shownNumber = GetRemainingTime();
    f_menuSprite->SetNumberVolume(f_shownNumber, "number_timer");
  }
  if (GetTimerMode() == TimerMode::PlayTime) UpdateAlert();
}

// Each of the last seconds is called once, all that a jump has passed as well.
void PlayTimer::UpdateAlert() {
  CountDownEffect* countDown = Playing().countDownEffect;
  if (!f_alertEnabled) {
    if (countDown != nullptr) countDown->Hide();
    return;
  }
  // The opponent's clock has stopped when it tells that its time is over. Else only one that runs is called: none does in
  // stories, nor where a match goes on in the midst of a contest.
  if (clock().timeMicroseconds == 0 || (!clock().started && !IsTimeLimit())) return;
  const int32_t remaining = GetRemainingTime();
  // Steps 0 to 3 stand for the seconds 3, 2, 1 and 0. At 3 left, step 0 is called and step 1 waits
  // for 2. After a jump from 4 to 1, steps 0, 1 and 2 follow in one update: three sounds, with the
  // digit 1 each time. At step 4 all is said until the step is reset.
  for (; f_alertStep <= LAST_SECONDS && remaining <= LAST_SECONDS - f_alertStep; ++f_alertStep) {
    SOUND::SE().PLAY(remaining > 0 ? Define::SE::EmotionInspiration : Define::SE::Expiration);
    if (countDown == nullptr) continue;
    countDown->SetNumber(std::max(remaining, 0));
    countDown->Show();
  }
}

void PlayTimer::OnOpen(int32_t groupNo) {
  Show();
  // Differs from any time still left, so the number is written at once and not only at the next
  // change.
  f_shownNumber = -1;
  UpdateNumber();
}

// Before the side acts: when its time is over it stops the clock, or goes on in the extra time.
void PlayTimer::OnUpdate() {
  Menu::OnUpdate();
  UpdateNumber();
}

void PlayTimer::OnLateUpdate() {
  Menu::OnLateUpdate();
  if (f_menuSprite == nullptr) return;
  UpdateVisibility();
  if (!Playing().game) return;
  // The own half of the pitch, as the player sees it.
  const bool facing = Game::GetDirectionOfTeam(Match().turn.half, f_team) == Playing().cameraDirection;
  // Seen first from bottom to top, the half that faces the camera's way puts the timer at -23 and
  // the other at 23. With another first direction the signs change places.
  const bool turned = Playing().cameraFirstDirection != Define::Direction::BottomToTop;
  // Without a position the timer stays where it was.
  if (const auto position = ToMenuPosition({facing == turned ? TIMER_X : -TIMER_X, 0, 0})) {
    f_menuSprite->SetPositionByAbsolute(*position, "timer");
  }
}

void PlayTimer::UpdateVisibility() {
  // All three must hold, so the timer vanishes by itself when the clock stops or the mode changes.
  // The sprite is touched only when the result differs from the last one.
  const bool visible = f_shown && clock().started && GetTimerMode() == TimerMode::PlayTime;
  if (std::exchange(f_visible, visible) != visible) f_menuSprite->SetShown(visible, "timer");
}

void PlayTimer::SetColorType(ColorType colorType) {
  if (std::exchange(f_colorType, colorType) == colorType || f_menuSprite == nullptr) return;
  if (colorType == ColorType::Danger) {
    f_menuSprite->SetColor(Color(255, 68, 68), "icon");
    f_menuSprite->MoveColor(Color(232, 232, 9), {8, Interpolation::Mode::InOutSine, Interpolation::LoopType::PingPong}, "icon");
  } else if (colorType == ColorType::Normal) {
    // The colour swings to and fro without end, so it has to be cancelled before white is set, or
    // it would paint over it.
    f_menuSprite->CancelMoveColor("icon");
    f_menuSprite->SetColor(Color(255, 255, 255), "icon");
  }
}

void PlayTimerGauge::OnAwake() {
  SetName("PlayTimerGauge");
  f_menuSprite = graphic()->AddMenuSprite(this);
  resourceLoader()->LoadRsPrefab(GAUGE_LAYOUT, this);
  // The sprite exists from here on but has no data yet; this phase marks the time until the layout
  // is there.
  SetPhase(PHASE_LOAD);
}

void PlayTimerGauge::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) {
    if (resourceLoader()->IsLoading(this)) return;
    f_menuSprite->SetData(GAUGE_LAYOUT);
    f_menuSprite->SetRenderLayer(8);
    f_menuSprite->SetDrawPriority(280);
    f_menuSprite->Hide();
    SetPhase(PHASE_WAIT);
  } else if (GetPhase() != PHASE_WAIT && !f_menuSprite->IsAnimating()) {
    // The open and close phases last as long as their animation, and only its end settles whether
    // the ring counts as opened.
    f_opened = GetPhase() == PHASE_OPEN;
    SetPhase(PHASE_WAIT);
  }
  // Swings between 0.6 and 1. The count starts at 0, where the cosine is 1, so blinking begins
  // from full opacity without a jump.
  if (f_blinked) f_menuSprite->SetAlpha(Mathf::Cos(static_cast<float>(12 * f_blinkUpdateTime++)) * 0.2f + 0.8f);
}

void PlayTimerGauge::Follow(GameTeam team) {
  const SideState& side = Match().side(team);
  const Character* selected = ToCharacter(side.selectedCharacter);
  // Hidden at once, without the closing animation, and the opened state stays as it was.
  const PlayClock& clock = side.playClock;
  // In stories a play has no time of its own.
  if (selected == nullptr || !clock.started) return Hide();
  const int64_t remaining = Clocks::RemainingTime(clock), full = Clocks::TimeLimit(clock);
  const bool extraTime = clock.mode == PlayTimerMode::PullExtraTime;
  // With more than five seconds left nothing is changed, so a ring still open from before is not
  // closed here.
  if (!extraTime && remaining > CAUTION_TIME) return;
  // The whole extra time is left only at its very start, so the sound and the refilling belong to
  // that moment.
  if (extraTime && remaining == full) {
    SOUND::SE().PLAY(Define::SE::Wipe);
    MoveFillAmount(1, REFILL_TIME, Interpolation::Mode::Sub);
  }
  // Refilling takes 20 of 30 ticks a second, 666'666 microseconds, and these are taken off the
  // whole. Of 10 seconds 9'333'334 microseconds remain, so the ring stands at 1 just when the
  // refilling ends and sinks from there. The lower bound of 1 keeps a very short extra time from
  // dividing by zero. In normal time 2.5 of 5 seconds give 0.5.
  const int64_t whole = extraTime ? std::max(full - REFILL_TIME * SECOND / TICKS_PER_SECOND, int64_t{1}) : CAUTION_TIME;
  // While it refills, the filling belongs to that movement and must not be set from the clock.
  if (!extraTime || !IsFillAmountMoving()) SetFillAmount(static_cast<float>(remaining) / static_cast<float>(whole));
  SetPosition(*selected);
  Show();
  // This may run on every tick, and the sound and the animation are to come once.
  if (!IsOpened() && !IsOpening()) {
    SOUND::SE().PLAY(Define::SE::Itempop);
    Open();
  }
  const bool warned = remaining <= WARNING_TIME;
  Blink(warned);
  // The warning goes before the extra time: at three seconds or less both kinds of time show the
  // same colour.
  SetColorType(warned ? ColorType::Warning : extraTime ? ColorType::CautionExtra : ColorType::CautionNormal);
}

void PlayTimerGauge::Open() {
  // The ring still counts as opened while it closes, so the phase is asked as well. That way a
  // closing ring can be opened again, and an opening one is not restarted.
  if ((f_opened && GetPhase() != PHASE_CLOSE) || GetPhase() == PHASE_OPEN || IsLoading()) return;
  f_menuSprite->PlayAnimation("open");
  SetPhase(PHASE_OPEN);
}

void PlayTimerGauge::Close() {
  // The mirror of Open(): a ring still opening may be closed, one already closing is left to
  // finish.
  if ((!f_opened && GetPhase() != PHASE_OPEN) || GetPhase() == PHASE_CLOSE || IsLoading()) return;
  f_menuSprite->PlayAnimation("close");
  SetPhase(PHASE_CLOSE);
}

void PlayTimerGauge::SetPosition(const engine::Vector3& position) { f_menuSprite->SetPosition(position); }

void PlayTimerGauge::SetPosition(const Character& character) {
  if (const auto position = ToMenuPosition(character.GetPosition())) f_menuSprite->SetPositionByAbsolute(*position);
}

engine::Vector3 PlayTimerGauge::GetPosition() const { return f_menuSprite->GetPosition(); }
void PlayTimerGauge::SetFillAmount(float fillAmount) { f_menuSprite->SetFillAmount(fillAmount, GAUGE); }
float PlayTimerGauge::GetFillAmount() const { return f_menuSprite->GetFillAmount(GAUGE); }
void PlayTimerGauge::MoveFillAmount(float fillAmount, int32_t time, Interpolation::Mode mode) {
  f_menuSprite->MoveFillAmount(fillAmount, {time, mode}, GAUGE);
}
bool PlayTimerGauge::IsFillAmountMoving() const { return f_menuSprite->IsFillAmountMoving(GAUGE); }
void PlayTimerGauge::Show() { f_menuSprite->Show(); }
void PlayTimerGauge::Hide() { f_menuSprite->Hide(); }

void PlayTimerGauge::SetColorType(ColorType colorType) {
  if (std::exchange(f_colorType, colorType) != colorType) f_menuSprite->SetColor(GAUGE_COLORS[colorType], GAUGE);
}

void PlayTimerGauge::Blink(bool blinked) {
  // An unchanged wish must not set the count back, or the ring would stay at the start of its
  // swing. On a change the opacity returns to 1, so it does not stay pale when the blinking ends.
  if (std::exchange(f_blinked, blinked) == blinked) return;
  f_blinkUpdateTime = 0;
  f_menuSprite->SetAlpha(1);
}

void CountDownEffect::OnAwake() {
  SetName("CountDownEffect");
  resourceLoader()->LoadRsPrefab(COUNTDOWN_LAYOUT, this);
  SetPhase(PHASE_LOAD);
}

void CountDownEffect::OnUpdate() {
  if (!IsLoading() || resourceLoader()->IsLoading(this)) return;
  f_sprite = graphic()->AddSprite(this);
  f_sprite->SetRenderLayer(12);
  f_sprite->SetData(COUNTDOWN_LAYOUT);
  // The setters have kept what they were told while there was no sprite; now the same values are
  // handed to it.
  SetPosition(f_position);
  SetRotation(f_rotation);
  SetNumber(f_number);
  SetShown(f_shown);
  SetPhase(PHASE_WAIT);
}

void CountDownEffect::SetPosition(const engine::Vector3& position) {
  f_position = position;
  if (f_sprite != nullptr) f_sprite->SetPosition(position);
}

void CountDownEffect::SetRotation(const engine::Vector3& rotation) {
  f_rotation = rotation;
  if (f_sprite != nullptr) f_sprite->SetRotation(rotation);
}

void CountDownEffect::MoveRotation(const engine::Vector3& rotation, const MoveTiming& timing) {
  // The goal is kept, not the way. If the sprite comes later, it starts with the final rotation
  // and does not turn.
  f_rotation = rotation;
  if (f_sprite != nullptr) f_sprite->MoveRotation(rotation, timing);
}

void CountDownEffect::SetNumber(int32_t number) {
  f_number = number;
  // Only the last digit has an image: 3 gives number_128px_3, and 12 would give number_128px_2. A
  // negative number would put a minus sign into the name, which is why UpdateAlert() stops at 0.
  if (f_sprite != nullptr) f_sprite->SetImage("number_128px_" + std::to_string(number % 10), "number");
}

void CountDownEffect::SetShown(bool shown) {
  f_shown = shown;
  if (f_sprite != nullptr) f_sprite->SetShown(shown);
}

}  // namespace Orvane
