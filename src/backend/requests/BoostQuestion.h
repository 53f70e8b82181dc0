#pragma once

#include "backend/requests/ErrorInfo.h"

#include <optional>
#include <vector>

namespace Orvane::Network {

/// A boost works from the moment it is taken, so whoever has one of the kind already is asked first.
struct BoostQuestion {
  /// What speaks against taking this item, if anything does.
  static std::optional<ErrorCode> Find(int32_t itemID, int64_t unixTime);
  /// The rows that ask. A yes comes to the request as `handlingNo`.
  static void AddRows(std::vector<ErrorInfo>& rows, ApiType apiType, int32_t handlingNo);
};

}  // namespace Orvane::Network
