/*
 * Turns the text of a failed call into an error with a code word, and translates between code
 * words and ids. FromReply opens the outer JSON and hands response code and body to the
 * constructor, which fills the fields; getErrorId looks up the stored word when asked. Both
 * translations expand TalliskErrors.inc, so an entry there reaches both.
 */
#include "backend/sdk/TalliskError.h"

#include "engine/OrderedMap.h"

namespace KvSystem {

using engine::Json;

TalliskError::TalliskError(int32_t responseCode, std::optional<std::string> responseBodyJSON) : ResponseCode(responseCode) {
  const std::optional<Json> parsed = responseBodyJSON ? Json::Parse(*responseBodyJSON) : std::nullopt;
  const Json& body = parsed ? *parsed : Json();
  const bool readable = body.IsObject();
  // The body's own word wins over the response code. Without one, 600 and 401 have words of their
  // own, and the rest, 603 included, become INTERNAL_SERVER_ERROR.
  if (readable && body["error_code"].IsText()) ErrorCode = body["error_code"].AsText();
  else if (responseCode == CLIENT_ERROR) ErrorCode = "INTERNAL_CLIENT_ERROR";
  else if (responseCode == NOT_LOGGED_IN) ErrorCode = "SESSION_NOT_FOUND";
  else ErrorCode = "INTERNAL_SERVER_ERROR";

  if (readable) {
    if (body["error_detail"].IsObject()) ErrorDetailJSON = body["error_detail"].Write();
    ResponseBodyJSON = *responseBodyJSON;
    return;
  }
  // The plain text `oops` becomes the detail {"message":"oops"}, written out before it is moved
  // into the whole.
  Json detail, whole;
  detail.Set("message", responseBodyJSON ? Json(*responseBodyJSON) : Json());
  ErrorDetailJSON = detail.Write();
  whole.Set("error_code", ErrorCode);
  whole.Set("error_detail", std::move(detail));
  ResponseBodyJSON = whole.Write();
}

TalliskError TalliskError::FromReply(const std::string& json) {
  const std::optional<Json> reply = Json::Parse(json);
  if (reply && (*reply)["responseCode"].IsNumber()) {
    const int32_t code = static_cast<int32_t>((*reply)["responseCode"].AsInteger());
    const Json& body = (*reply)["responseBodyJSON"];
    if (body.IsText()) return {code, body.AsText()};
    if (body.IsNull()) return {code, std::nullopt};
  }
  // A body that is neither text nor null ends here too, with the entire reply kept in the message.
  return {UNREADABLE_REPLY, "NETWORK_ERROR: Can't parse response JSON:  " + json};
}

TalliskErrorId TalliskError::getErrorId() const {
  static const engine::OrderedMap<std::string, TalliskErrorId> IDS{
#define TALLISK_ERROR(id, code) {#code, TalliskErrorId::code},
#include "backend/sdk/TalliskErrors.inc"
#undef TALLISK_ERROR
  };
  const TalliskErrorId* id = IDS.Find(ErrorCode);
  return id == nullptr ? TalliskErrorId::UNKNOWN : *id;
}

std::string_view TalliskErrorCode(TalliskErrorId id) {
  switch (id) {
#define TALLISK_ERROR(id, code) \
  case TalliskErrorId::code: return #code;
#include "backend/sdk/TalliskErrors.inc"
#undef TALLISK_ERROR
    case TalliskErrorId::UNKNOWN: break;
  }
  return "UNKNOWN";
}

}  // namespace KvSystem
