#include "match/hud/PlayTimer.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/play/Game.h"

namespace Orvane {

void PlayTimer::OnAwake() {
  SetName("PlayTimer");
  auto& limits = clock().timeLimitMicroseconds;
  limits[TimerMode::PlayTime] = Data::GetDefineParam(Define::ParamType::PlayTime) * int64_t{1'000'000};
  limits[TimerMode::PullExtraTime] = Data::GetDefineParam(Define::ParamType::PullExtraTime) * int64_t{1'000'000};
}

void PlayTimer::OnUpdate() {
  if (Work().playTimerStopped || !Work().game) return;
  Clocks::Advance(clock(), Work().game->GetReferenceTimeDiffMicroseconds());
}

}  // namespace Orvane
