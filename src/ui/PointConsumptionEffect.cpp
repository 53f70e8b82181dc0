/*
 * Flies a sprite from one point to another, lets it burst there, then calls back and ends itself.
 * OnAwake requests the layout and, where one is wanted, a texture to replace its picture. OnUpdate
 * takes at most one stage in each call: it creates the sprite once loading is done, bursts it once
 * the flight is over, and finishes once the particles have stopped. Whether the sprite exists and
 * whether f_played is set tell the stages apart.
 */
#include "ui/PointConsumptionEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Rankings.h"
#include "player/Reward.h"
#include "rules/Choices.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

namespace {

// In the order of PointType. The last two share a layout and differ in the picture that ItemOf
// picks.
constexpr engine::EnumArray<PointConsumptionEffect::PointType, std::string_view, 4> LAYOUTS{
    PointConsumptionEffect::DIRECTORY_NAME_ICON_STAMINA, PointConsumptionEffect::DIRECTORY_NAME_ICON_MONEY,
    PointConsumptionEffect::DIRECTORY_NAME_ICON_TICKET, PointConsumptionEffect::DIRECTORY_NAME_ICON_TICKET};

/// The reward whose picture is shown; -1 for the layout's own.
int32_t ItemOf(PointConsumptionEffect::PointType type) {
  if (type == PointConsumptionEffect::PointType::TrainingGroundCost) return Define::ITEM_ID_TRAINING_GROUND_TICKET;
  const RankingInfo* ranking = Choices().rankingInfo;
  // Without a chosen ranking a ticket keeps the layout's picture, as Stamina and Money do.
  return type == PointConsumptionEffect::PointType::Ticket && ranking != nullptr ? ranking->staminaID : -1;
}

}  // namespace

PointConsumptionEffect::PointConsumptionEffect(PointType pointType, const engine::Vector3& startPosition,
                                               const engine::Vector3& endPosition, int32_t renderLayer,
                                               CallbackMethodExit callbackMethodExit)
    : f_prefabName(LAYOUTS[pointType]), f_position(startPosition), f_endPosition(endPosition), f_renderLayer(renderLayer),
      f_callbackMethodExit(std::move(callbackMethodExit)) {
  // Settled before OnAwake, which has to know whether there is a texture to load.
  f_replaceItemName = IconOf(ItemOf(pointType));
}

void PointConsumptionEffect::OnAwake() {
  SetName("PointConsumptionEffect");
  resourceLoader()->LoadRsPrefab(f_prefabName, this);
  if (!f_replaceItemName.empty()) resourceLoader()->LoadRsTexture(f_replaceItemName, this);
}

void PointConsumptionEffect::CreateSprite() {
  f_particleMenuSprite = graphic()->AddMenuSprite<ParticleMenuSprite>(this);
  f_particleMenuSprite->SetName("PointConsumpitonEffect");
  f_particleMenuSprite->SetData(f_prefabName);
  f_particleMenuSprite->SetPosition(f_position);
  f_particleMenuSprite->SetRenderLayer(f_renderLayer);
  f_particleMenuSprite->SetDrawPriority(1000);
  f_particleMenuSprite->MovePosition(f_endPosition, {MOVE_POSITION_TIME, Interpolation::Mode::Add});
  // Cleared after the sprite has been placed, so that the jump to its start leaves no streak
  // behind.
  f_particleMenuSprite->ClearTrail();
  if (!f_replaceItemName.empty()) f_particleMenuSprite->SetTexture(f_replaceItemName, "img");
}

void PointConsumptionEffect::Burst() {
  f_particleMenuSprite->Show("burst");
  // It has run since the layout was set.
  f_particleMenuSprite->PlayTweenAnimation("flash");
  f_particleMenuSprite->Hide("symbol");
  if (f_startSE != Define::SE::None) SOUND::SE().PLAY(f_startSE, 1, 1);
  f_played = true;
}

void PointConsumptionEffect::OnUpdate() {
  if (!f_particleMenuSprite) {
    if (!resourceLoader()->IsLoading(this)) CreateSprite();
  } else if (!f_played) {
    // The burst has to wait for a later update than CreateSprite, which only starts the flight.
    if (!f_particleMenuSprite->IsPositionMoving()) Burst();
  } else if (!f_particleMenuSprite->IsParticleEmitting()) {
    f_particleMenuSprite->Hide("burst");
    // Taken out of the field before the call, so that it can run only once. Exit comes last, after
    // the callback has returned.
    if (const CallbackMethodExit callback = std::exchange(f_callbackMethodExit, nullptr)) callback();
    Exit();
  }
}

}  // namespace Orvane
