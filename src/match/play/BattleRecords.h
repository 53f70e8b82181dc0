#pragma once

#include "framework/WorkArea.h"
#include "match/play/Playing.h"
#include "online/KeloManager.h"

#include <algorithm>

/// What the two devices of a match tell each other. Each plays its own side and mirrors the other; the records are the same
/// in every version of the game.
namespace Orvane::BattleRecords {

using Network::KeloManager;
constexpr auto RELIABLE = KeloManager::ConnectionMode::TransmissionControl;

/// Null unless another person plays, and is still there.
inline KeloManager* Line() {
  if (!Playing().networkPlayed || !Work().network || !Work().network->kelo) return nullptr;
  KeloManager& line = *Work().network->kelo;
  return line.CanPlay() ? &line : nullptr;
}

template <class... Values>
void Send(int32_t type, const Values&... values) {
  KeloManager* line = Line();
  if (line == nullptr) return;
  engine::ByteWriter record;
  (record.Write(values), ...);
  line->Send(record.bytes(), type, RELIABLE);
}

/// Microseconds of a match's clock. What another device sends is taken for a day at most.
inline int64_t ReadTime(engine::ByteReader& record) { return std::clamp<int64_t>(record.Read<int64_t>(), 0, 86'400'000'000); }

/// What the side at this device does. Nothing for the other one, which tells it itself.
template <class... Values>
void Tell(GameTeam team, int32_t type, const Values&... values) {
  if (team == WorkArea::GetMyTeam()) Send(type, values...);
}

}  // namespace Orvane::BattleRecords
