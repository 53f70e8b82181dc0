#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Takes the body of one request as it arrives. Everything is called on the main thread.
class DownloadHandler {
 public:
  DownloadHandler() = default;
  /// Chunks are handed over in `chunkBuffer`, which must outlive the request.
  explicit DownloadHandler(std::span<uint8_t> chunkBuffer) : f_chunkBuffer(chunkBuffer) {}
  virtual ~DownloadHandler() = default;

  /// The length as the server announces it, before the first byte of the body; never called when it announces none.
  virtual void ReceiveContentLengthHeader(uint64_t contentLength);
  virtual void ReceiveContentLength(int32_t contentLength) {}
  /// False ends the request with an error.
  virtual bool ReceiveData(const uint8_t* data, int32_t dataLength) = 0;
  virtual void CompleteContent() {}
  virtual float GetProgress() const { return 0; }

  std::span<uint8_t> chunkBuffer() const { return f_chunkBuffer; }

 private:
  std::span<uint8_t> f_chunkBuffer;
};

/// One request to an http, https or file address. It advances while the frames run and always becomes done: with a
/// body, with an error status, or with a transport error. It has no time-out, since callers count their own.
/// Main thread only. Destroying or disposing it ends it at any time.
class WebRequest {
 public:
  static std::unique_ptr<WebRequest> Get(std::string url, std::shared_ptr<DownloadHandler> handler = nullptr);
  static std::unique_ptr<WebRequest> Post(std::string url, std::vector<uint8_t> body,
                                          std::string contentType = "application/octet-stream");
  /// Any other method, with a body for those that take one.
  static std::unique_ptr<WebRequest> Make(std::string method, std::string url, std::vector<uint8_t> body = {});
  ~WebRequest();

  void SetHeader(std::string_view name, std::string_view value);
  /// Speaks only to a server that proves to have this key, "sha256//…", whatever its certificate says. An empty one takes any.
  void Trust(std::string key);
  void Send();
  /// Ends the request; what has arrived is released with it. A disposed request is done and has an error.
  void Dispose();

  bool done() const;
  /// 0 to 1; stays 0 while the length is unknown, and is 1 once the body is complete.
  float progress() const;
  /// 0 to 1 for the request's own body.
  float uploadProgress() const;
  /// The status the server answered, 0 while there is none; files answer 200 or 404.
  int32_t responseCode() const;
  /// Empty after a success; a text for transport errors and for every status from 400 on.
  const std::string& error() const;
  /// No answer arrived, or not all of it: unlike an error status, a later try may succeed.
  bool isTransportError() const;
  /// Another server answered than the one that it trusts. Nothing was told to it.
  bool isStranger() const;
  const std::string& url() const;
  /// Of the server that answered, in numbers.
  const std::string& address() const;

  /// The body, unless a handler took it.
  const std::vector<uint8_t>& data() const;
  std::string_view text() const;

  /// Moves every request on; the frame loop calls it once before the routines resume. With nothing to do it waits for
  /// the network up to `seconds`: a virtual clock passes its frame's length, lest it outrun the answers.
  static void Advance(double seconds = 0);

 private:
  struct Transfer;
  friend class WebClient;
  explicit WebRequest(std::string url);

  std::shared_ptr<Transfer> f_transfer;
};

}  // namespace engine
