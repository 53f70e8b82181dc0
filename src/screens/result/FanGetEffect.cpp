/*
 * Shows the old number of fans, runs it up or down to the new one and plays sounds at marks of the
 * animation. Open picks the phase from the sign of the difference, and the updates then drive
 * Count and PlaySounds until Close is called. The owner polls CanClose, which turns true with the
 * last sound, or at once on a tie.
 */
#include "screens/result/FanGetEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <cstdlib>
#include <span>

namespace Orvane {

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Subs/sub_result_fan";
constexpr int32_t RENDER_LAYER = 21, DRAW_PRIORITY = -100;
/// Ticks before the number begins to run, and in which it does.
constexpr int32_t TIME_REST = 30, TIME_COUNT = 30;
// One for each mark in the animation.
using Define::SE;
// The index of a sound is the mark at which it plays, so the order here has to follow the
// animation.
constexpr SE SOUNDS_UP[] = {SE::EmotionHappyGlitter}, SOUNDS_DOWN[] = {SE::EmotionSad, SE::EmotionSadTohoho},
             SOUNDS_PRESENT[] = {SE::EmotionHappyGlitter, SE::CarDrive, SE::Stamp, SE::CarDrive};

std::string Number(int32_t num) { return engine::FormatText("{0:N0}", num); }

}  // namespace

void FanGetEffect::OnAwake() {
  SetName("FanGetEffect");
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
}

void FanGetEffect::Close() {
  // A second call must not restart the phase, or the closing animation would begin again.
  if (GetPhase() == PHASE_CLOSE) return;
  f_canClose = false;
  SetPhase(PHASE_CLOSE);
}

void FanGetEffect::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD:
      if (!resourceLoader()->IsLoading(this)) Open();
      return;
    case PHASE_INCREASE:
    case PHASE_DECREASE:
      PlaySounds();
      return Count();
    case PHASE_TIE: f_canClose = true; return;
    case PHASE_CLOSE:
      // Closed before the layout was loaded, there is no sprite to animate, so the effect ends at
      // once.
      if (f_menuSprite == nullptr) return Exit();
      if (GetPhaseTime() == 0) f_menuSprite->PlayAnimation("close");
      else if (!f_menuSprite->IsAnimatingByName("close")) Exit();
      return;
    default: return;
  }
}

void FanGetEffect::Open() {
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(LAYOUT);
  f_menuSprite->SetPositionByRatio({0, 24});
  f_menuSprite->SetRenderLayer(RENDER_LAYER);
  f_menuSprite->SetDrawPriority(DRAW_PRIORITY);
  f_menuSprite->SetText(Number(f_numOldFan), "text_count");
  f_menuSprite->SetImage(f_rare ? "car_1" : "car_0", {"car", "car_t"});
  f_menuSprite->SetImage(f_rare ? "box_1" : "box_0", "box");
  const int32_t more = f_numNewFan - f_numOldFan;
  // Hidden on a tie, for which the next line would write "-0". From 120 to 100 fans it reads
  // "-20".
  f_menuSprite->SetShown(more != 0, "text_plus");
  f_menuSprite->SetText((more > 0 ? "+" : "-") + Number(std::abs(more)), "text_plus");
  f_menuSprite->PlayAnimation(more == 0 ? "stay" : more < 0 ? "down" : f_present ? "up_present" : "up");
  SetPhase(more == 0 ? PHASE_TIE : more > 0 ? PHASE_INCREASE : PHASE_DECREASE);
}

void FanGetEffect::PlaySounds() {
  const std::span<const SE> sounds = GetPhase() == PHASE_DECREASE ? std::span<const SE>(SOUNDS_DOWN)
                                     : f_present                  ? std::span<const SE>(SOUNDS_PRESENT)
                                                                  : std::span<const SE>(SOUNDS_UP);
  // Sounds play strictly in turn, one a tick at most: the next one waits until the animation
  // reports exactly its index.
  if (f_seCounter == sounds.size() || f_menuSprite->GetAnimationReceiveParam() != static_cast<int32_t>(f_seCounter)) return;
  SOUND::SE().PLAY(sounds[f_seCounter++]);
  f_canClose = f_seCounter == sounds.size();
}

void FanGetEffect::Count() {
  if (GetPhaseTime() <= TIME_REST) return;
  // clamp needs the lower bound first, and after a loss the new number is the lower one.
  const auto [least, most] = std::minmax(f_numOldFan, f_numNewFan);
  // From 100 to 160 fans each tick adds 2, so the end is reached after 30 ticks. The clamp holds
  // it there while the phase goes on, and also catches rounding beyond the end.
  f_numTempFan += static_cast<float>(f_numNewFan - f_numOldFan) / TIME_COUNT;
  f_numTempFan = std::clamp(f_numTempFan, static_cast<float>(least), static_cast<float>(most));
  f_menuSprite->SetText(Number(static_cast<int32_t>(f_numTempFan)), "text_count");
}

}  // namespace Orvane
