/*
 * Runs one web request as a task with two phases. Connect only stores the request and changes the
 * phase; the next update builds and sends it, and later updates poll it until it is done or has
 * waited too long. A finished request is kept, so the getters read straight from it until Cancel
 * or another Connect drops it.
 */
#include "framework/HttpConnector.h"

#include "engine/Text.h"
#include "engine/WebRequest.h"
#include "framework/SystemConfig.h"

#include <algorithm>

namespace Orvane {

HttpConnector::HttpConnector() = default;
HttpConnector::~HttpConnector() = default;

void HttpConnector::OnAwake() {
  SetName("HttpConnecter");
  SetPauseMask(PAUSE_MASK_SYSTEM);
}

void HttpConnector::Connect(std::string_view method, std::string url, Bytes sendData, Headers headers) {
  Cancel();
  f_method = method;
  f_url = std::move(url);
  f_sendData = std::move(sendData);
  f_headers = std::move(headers);
  f_status = Status::Connecting;
  SetPhase(PHASE_CONNECT);
}

void HttpConnector::Cancel() {
  f_www = nullptr;
  f_status = Status::Idle;
  SetPhase(PHASE_IDLE);
}

void HttpConnector::OnUpdate() {
  if (GetPhase() != PHASE_CONNECT) return;
  if (f_www == nullptr) {
    f_timeOutCount = 0;
    // The body is moved out, so it can be sent only once; each Connect brings its own.
    f_www = engine::WebRequest::Make(f_method, f_url, std::move(f_sendData));
    const bool typed =
        std::ranges::any_of(f_headers, [](const auto& header) { return engine::ToLower(header.first) == "content-type"; });
    // A type given by the caller, in whatever case it is spelled, keeps this default from being
    // set.
    if (!typed && (f_method == "POST" || f_method == "PUT")) f_www->SetHeader("Content-Type", "application/octet-stream");
    for (const auto& [name, value] : f_headers) f_www->SetHeader(name, value);
    return f_www->Send();
  }
  if (f_www->done()) {
    f_status = f_www->error().empty() ? Status::Success : Status::Error;
    return SetPhase(PHASE_IDLE);
  }
  // Counts updates, not seconds, and leaves out the one that sent the request. With a limit of 3,
  // three polls see 0, 1 and 2 and go on waiting; the fourth gives up.
  if (f_timeOutCount++ < systemConfig()->networkTimeOut) return;
  Cancel();
  // Must follow Cancel, which sets the status to Idle.
  f_status = Status::TimeOut;
}

int64_t HttpConnector::GetResponseCode() const { return f_www ? f_www->responseCode() : -1; }
std::string HttpConnector::GetErrorMessage() const { return f_www ? f_www->error() : std::string(); }
std::span<const uint8_t> HttpConnector::GetData() const {
  return f_www ? std::span<const uint8_t>(f_www->data()) : std::span<const uint8_t>();
}
std::string_view HttpConnector::GetDataToText() const { return f_www ? f_www->text() : std::string_view(); }
int32_t HttpConnector::GetDownloadProgress() const { return f_www ? static_cast<int32_t>(f_www->progress() * 100) : 0; }
int32_t HttpConnector::GetUploadProgress() const { return f_www ? static_cast<int32_t>(f_www->uploadProgress() * 100) : 0; }

std::string HttpConnector::EncodeURL(std::string_view text) {
  constexpr std::string_view PLAIN = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~",
                             DIGITS = "0123456789ABCDEF";
  std::string url;
  for (const char c : text) {
    // Unsigned, since a negative char would give a negative index into DIGITS. A space, 0x20,
    // becomes %20; a slash is escaped too, so a whole address must not go through here.
    const auto byte = static_cast<uint8_t>(c);
    if (PLAIN.find(c) != PLAIN.npos) url += c;
    else url.append({'%', DIGITS[byte >> 4], DIGITS[byte & 15]});
  }
  return url;
}

}  // namespace Orvane
