#pragma once

#include "backend/requests/ErrorInfo.h"

#include <vector>

namespace Orvane::Network {

class ServerConnector;

/// All error tables together. A request class with a table of its own has a line in the list of ErrorTables.cpp.
class ErrorTables {
 public:
  /// The row that answers this failure of this request: its own, else the general one, else one that restarts the game. The
  /// failure is counted, so that the next one may meet another row, or nobody hears of this one yet.
  static ErrorInfo Resolve(ErrorCode code, ServerConnector& request);
};

/// A row for each way in which the road to the backend fails: the player can only try again. Without a text of its own it says
/// so as its dialog can.
std::vector<ErrorInfo> RoadErrors(ErrorInfo row, bool sessionRetriedSilently = true);
/// One of those: nobody knows whether the call has done its work.
bool IsUncertain(const ErrorCode& code);

}  // namespace Orvane::Network
