#pragma once

#include "framework/Task.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {
class WebRequest;
}

namespace Orvane {

/// One plain web request at a time. Its owner starts it, waits while `IsConnecting`, and then reads what has come. An answer
/// stays until the next request.
class HttpConnector final : public Task {
 public:
  enum : int32_t { PHASE_IDLE, PHASE_CONNECT };
  enum class Status : int32_t { Idle, Connecting, Success, Error, TimeOut };
  using Bytes = std::vector<uint8_t>;
  /// In the order in which they are sent.
  using Headers = std::vector<std::pair<std::string, std::string>>;

  HttpConnector();
  ~HttpConnector() override;

  // In the place of the one that runs; it leaves with the next tick.
  void GET(std::string url, Headers headers = {}) { Connect("GET", std::move(url), {}, std::move(headers)); }
  void DELETE(std::string url, Headers headers = {}) { Connect("DELETE", std::move(url), {}, std::move(headers)); }
  void POST(std::string url, Bytes sendData, Headers headers = {}) {
    Connect("POST", std::move(url), std::move(sendData), std::move(headers));
  }
  void PUT(std::string url, Bytes sendData, Headers headers = {}) {
    Connect("PUT", std::move(url), std::move(sendData), std::move(headers));
  }
  void Cancel();

  Status GetStatus() const { return f_status; }
  bool IsConnecting() const { return f_status == Status::Connecting; }
  bool IsSuccess() const { return f_status == Status::Success; }
  bool IsError() const { return f_status == Status::Error; }
  bool IsTimeOut() const { return f_status == Status::TimeOut; }

  // All of them empty, and the code -1, without a request and after a time-out.
  int64_t GetResponseCode() const;
  std::string GetErrorMessage() const;
  std::span<const uint8_t> GetData() const;
  std::string_view GetDataToText() const;
  /// In percent.
  int32_t GetDownloadProgress() const;
  int32_t GetUploadProgress() const;

  /// As a part of an address.
  static std::string EncodeURL(std::string_view text);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Connect(std::string_view method, std::string url, Bytes sendData, Headers headers);

  std::string f_method, f_url;
  Bytes f_sendData;
  Headers f_headers;
  Status f_status = Status::Idle;
  std::unique_ptr<engine::WebRequest> f_www;
  int32_t f_timeOutCount = 0;
};

}  // namespace Orvane
