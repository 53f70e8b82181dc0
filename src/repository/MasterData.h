#pragma once

#include "engine/OrderedMap.h"
#include "framework/DefineTypes.h"
#include "masterdata/Events.h"
#include "repository/RepositoryContext.h"

namespace Orvane {
struct EventTimeEntity;
}

namespace Orvane::Network {

/// What the backend's keepers can change without new content: periods of events, and a few numbers.
class MasterData {
 public:
  using Context = T3K::Repository::RepositoryContext;
  /// Each is filled by its load; a table that the backend lacks is not there.
  std::shared_ptr<Context> eventTime, externalDefineParam;

  /// Reads both, and lets the sheets that load from now on go by the periods.
  void SyncData();
  /// Reads `EventTime`, or `DebugEventTime` for those who try events before they are on.
  template <class Table>
  static std::vector<EventTimeEntity> ReadEventTimes(const Context& context);

  engine::OrderedMap<Define::ExternalDefineParamType, ExternalDefineParamEntity> externalDefineParamDictionary;
  /// 0 for what the backend does not say.
  int32_t GetNumber(Define::ExternalDefineParamType type) const;
};

}  // namespace Orvane::Network
