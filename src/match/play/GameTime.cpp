#include "match/play/Game.h"

#include "engine/World.h"
#include "framework/Device.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/core/Clocks.h"
#include "match/play/GameContests.h"
#include "match/play/GameView.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

void Game::UpdateReferenceTime() {
  // The device's date may jump, and would end the half.
  const int64_t now = engine::World::Current().clock().source().UptimeMicroseconds();
  // Time in the background or in a pause is not played.
  f_referenceTimeDiffMicroseconds = f_resumed ? 0 : now - f_referenceTimeMicroseconds;
  f_referenceTimeMicroseconds = now;
  f_resumed = false;
}

/// After everybody has acted: what a tick decides is decided by the time before it.
void Game::OnLateUpdate() { AdvanceClocks(); }

void Game::AdvanceClocks() {
  int64_t passed = GetReferenceTimeDiffMicroseconds();
  // A laptop that was closed has slept, and only another person has played on.
  if (passed > NetworkBattle::LONGEST_HITCH) passed = Playing().networkPlayed ? NetworkBattle::LONGEST_HITCH : 0;
  if (!Playing().gameTimerStopped) Clocks::Advance(Match().clock, passed, Device::GetTimeScale());
  const int64_t played = Playing().playTimerStopped ? 0 : passed;
  for (SideState& side : Match().sides) Clocks::Advance(side.playClock, played);
  contests->choice.Update(played);
}

int64_t Game::GetReferenceTimeDiffMicroseconds() const {
  return f_referenceTimeDiffMicroseconds * static_cast<int64_t>(Device::GetTimeScale());
}

void Game::SetGameSpeed(GameSpeed gameSpeed) {
  // Whatever is paused or chosen meanwhile, a clip keeps its own pace.
  if (view->clipPlaying && !Work().localSaveData->config.movieSpeedUpEnabled) gameSpeed = GameSpeed::Normal;
  const float timeScale = gameSpeed == GameSpeed::Normal    ? 1
                          : gameSpeed == GameSpeed::Fast    ? Data::GetDefineParamToHundredth(Define::ParamType::BattleSpeedFast1)
                          : gameSpeed == GameSpeed::Fastest ? Data::GetDefineParamToHundredth(Define::ParamType::BattleSpeedFast2)
                                                            : 0;
  Device::SetTimeScale(timeScale);
  // Menus keep their pace.
  for (const engine::Ref<MenuSprite>& sprite : Work().menuSpriteList) {
    if (sprite) sprite->SetAnimationSpeed(timeScale == 0 ? 0 : 1 / timeScale);
  }
}

bool Game::IsGameSpeedUpped() const { return Device::GetTimeScale() > 1; }

void Game::ResetMovieGameSpeed() {
  if (!Work().localSaveData->config.movieSpeedUpEnabled) SetGameSpeed(GameSpeed::Normal);
}

}  // namespace Orvane
