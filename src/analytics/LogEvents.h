#pragma once

#include "analytics/HadoopLog.h"
#include "backend/requests/ErrorInfo.h"

#include <array>

namespace Orvane {

/// One kind of record, as the log service knows it.
struct LogEvent {
  HadoopLogType type;
  std::string_view name;
  /// In their order, with a blank between them.
  std::string_view members;
  /// It waits for one of these requests, or for a save of one of these tables; without either it is told at once.
  std::array<Network::ApiType, 3> requests{};
  std::string_view tables;
  /// The kind of session whose number ties records together, and whether this record begins one.
  LogEntity::SessionType session = LogEntity::SessionType::Num;
  bool sessionBegins = false;

  static const LogEvent& Of(HadoopLogType type);
  bool IsImmediate() const { return requests[0] == Network::ApiType::None && tables.empty(); }
};

}  // namespace Orvane
