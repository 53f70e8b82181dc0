/*
 * Flies one trophy from place to place and lets it burst on landing. OnAwake asks for the layout,
 * and OnUpdate then takes one stage after another: waiting its turn, waiting for the layout,
 * flying, bursting, leaving. Whether the sprite exists and whether f_played is set tell it which
 * stage it is in. The callback comes at the very end, when the particles are gone.
 */
#include "screens/stadium/TrophyEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

using engine::Vector3;
using Mode = Interpolation::Mode;

namespace {

constexpr const char* LAYOUT = "MenuPrefabs/Effects/effect_multi_ranking_burst_class";
constexpr int32_t MOVE_POSITION_TIME = 20, SCALE_TIME = 13;
/// How far the bow swings out: a share of the way.
constexpr float CURVE_MAGNIFICATION = 8;
constexpr std::string_view BURST = "burst", ICON = "icon";

// Classes 1 to 3 are bronze, 4 to 6 silver, 7 to 9 gold. Any number outside, such as 0 or 10, gets
// platinum.
constexpr const char* AuraOf(int32_t classNumber) {
  if (classNumber < 1 || classNumber > 9) return "class_aura_platinum";
  return classNumber < 4 ? "class_aura_bronze" : classNumber < 7 ? "class_aura_silver" : "class_aura_gold";
}

}  // namespace

void TrophyEffect::OnAwake() {
  SetName("TrophyEffect");
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
}

void TrophyEffect::Start() {
  const Vector3 way = f_flight.to - f_flight.from;
  const float side = f_flight.direction ? 1 / CURVE_MAGNIFICATION : -1 / CURVE_MAGNIFICATION;
  f_particleMenuSprite = graphic()->AddMenuSprite<ParticleMenuSprite>(this);
  ParticleMenuSprite& sprite = *f_particleMenuSprite;
  sprite.SetName("TrophyEffect");
  sprite.SetData(LAYOUT);
  sprite.SetPosition(f_flight.from);
  sprite.SetScale({0, 0, 1});
  sprite.SetRenderLayer(f_flight.renderLayer);
  sprite.SetDrawPriority(1000);
  sprite.MovePosition(f_flight.to, {MOVE_POSITION_TIME, Mode::InBack});
  // A second move on an inner part makes the bow, at right angles to the way. For a way of (0,
  // 400) and a side of 1/8 it swings out to (50, 0). It takes 10 ticks out and 10 back, so it is
  // on the line again when the 20 ticks of flight end.
  sprite.MovePosition({way.y * side, -way.x * side, 0},
                      {MOVE_POSITION_TIME / 2, Mode::InQuad, Interpolation::LoopType::PingPongSingle}, "transform_0");
  sprite.MoveScale({1, 1, 1}, {SCALE_TIME, Mode::OutElastic});
  sprite.ClearTrail();
  sprite.SetImage(AuraOf(f_classNumber), "class");
  if (f_flight.seON) SOUND::SE().PLAY(Define::SE::Itempop);
  sprite.PlayAnimation("open");
}

void TrophyEffect::Arrive() {
  f_particleMenuSprite->Show(BURST);
  // It has run since the layout was set.
  f_particleMenuSprite->PlayTweenAnimation("flash");
  f_particleMenuSprite->Hide(ICON);
  if (f_flight.seON) SOUND::SE().PLAY(Define::SE::MinigameBonusB);
  f_played = true;
}

void TrophyEffect::OnUpdate() {
  if (f_flight.waitTime > 0) {
    --f_flight.waitTime;
  } else if (f_particleMenuSprite == nullptr) {
    // Loading goes on during the wait, so a trophy starts late only if the layout takes longer
    // than its turn.
    if (!resourceLoader()->IsLoading(this)) Start();
  } else if (!f_played) {
    if (!f_particleMenuSprite->IsPositionMoving()) Arrive();
  } else if (!f_particleMenuSprite->IsParticleEmitting()) {
    f_particleMenuSprite->Hide(BURST);
    // Emptied before it is called, so it cannot run twice; without a callback the effect just
    // ends.
    if (const CallbackMethodExit ended = std::exchange(f_callbackMethodExit, nullptr)) ended();
    Exit();
  }
}

}  // namespace Orvane
