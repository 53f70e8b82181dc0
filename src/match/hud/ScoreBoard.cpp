#include "match/hud/ScoreBoard.h"

#include "framework/Device.h"
#include "framework/WorkArea.h"
#include "match/play/Game.h"

namespace Orvane {

void ScoreBoard::OnUpdate() {
  if (Work().gameTimerStopped || !Work().game) return;
  Clocks::Advance(clock(), Work().game->GetReferenceTimeDiffMicroseconds(), Device::GetTimeScale());
}

void ScoreBoard::AddGameTime(int32_t seconds) {
  if (!Work().gameTimerStopped) SetGameTimeMicroseconds(GetGameTimeMicroseconds() + seconds * SECOND);
}

}  // namespace Orvane
