#pragma once

#include "engine/Json.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace KvSystem {

enum class TalliskErrorId : int32_t {
  UNKNOWN = 0,
#define TALLISK_ERROR(id, code) code = id,
#include "backend/sdk/TalliskErrors.inc"
#undef TALLISK_ERROR
};

/// Why a call of the backend failed.
struct TalliskError {
  /// Response codes of our own side; the others come from the backend.
  static constexpr int32_t NOT_LOGGED_IN = 401, CLIENT_ERROR = 600, UNREADABLE_REPLY = 603;

  TalliskError() = default;
  /// A body that is no JSON object is wrapped into one.
  TalliskError(int32_t responseCode, std::optional<std::string> responseBodyJSON);
  /// Reads a failed call's payload. Never fails itself: what it cannot read becomes an error too.
  static TalliskError FromReply(const std::string& json);

  /// `UNKNOWN` for a code that this build does not know.
  TalliskErrorId getErrorId() const;

  int32_t ResponseCode = 0;
  /// The backend's own word: "PRODUCT_NOT_FOUND".
  std::string ErrorCode;
  std::optional<std::string> ErrorDetailJSON;
  std::string ResponseBodyJSON;
};

std::string_view TalliskErrorCode(TalliskErrorId id);

}  // namespace KvSystem
