#pragma once

#include "backend/sdk/TalliskError.h"

#include <functional>
#include <string>
#include <string_view>

namespace KvSystem {

/// Names a call that is on its way.
struct TalliskAPICallContext {
  bool IsCancellable() const { return CallId > 0; }
  /// No handler will run any more; the backend may still do what it was asked. False when there is nothing to cancel.
  bool CancelAPICall() const;

  int32_t CallId = 0;
};

/// One operation of the backend with its parameters, not yet sent. The service classes of Services.h make them.
struct TalliskCall {
  /// Handlers run on the main thread, one a frame, in the order of the replies. `data` is the reply's JSON.
  using OnSuccess = std::function<void(const std::string& data)>;
  using OnError = std::function<void(const TalliskError& error)>;

  TalliskAPICallContext Send(OnSuccess onSuccess, OnError onError) const;
  /// Nobody waits for an answer.
  void Send() const;

  std::string_view entry;
  /// Empty for an operation without parameters.
  std::string json;
};

}  // namespace KvSystem
