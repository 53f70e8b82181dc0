#pragma once

#include "engine/WebRequest.h"

namespace Orvane {

/// Collects the body of one request in a buffer that its owner lends and uses again. A body too long for it gets a
/// larger buffer of its own, and the owner's stays as it was.
class CustomDownloadHandlerScript : public engine::DownloadHandler {
 public:
  using Buffer = std::shared_ptr<std::vector<uint8_t>>;
  static constexpr int32_t DEFAULT_TEMP_BUFFER_SIZE = 1048576;
  /// No file of the game is longer. The server's word for more is not worth the memory: such a body does not fit.
  static constexpr int32_t LENGTH_MAX = 268435456;

  CustomDownloadHandlerScript() = default;
  CustomDownloadHandlerScript(std::span<uint8_t> recievedBuffer, Buffer tempBuffer,
                              int32_t tempBufferSize = DEFAULT_TEMP_BUFFER_SIZE);

  void ReceiveContentLengthHeader(uint64_t contentLength) override;
  void ReceiveContentLength(int32_t contentLength) override;
  bool ReceiveData(const uint8_t* byteFromServer, int32_t dataLength) override;
  float GetProgress() const override;

  /// The whole buffer; the body is its first `GetLength()` bytes.
  const Buffer& GetData() const { return f_tempBuffer; }
  const Buffer& GetBytes() const { return f_tempBuffer; }
  int32_t GetLength() const { return f_length; }

 private:
  Buffer f_tempBuffer;
  int32_t f_length = 0;
  int32_t f_offset = 0;
  int32_t f_tempBufferSize = DEFAULT_TEMP_BUFFER_SIZE;
};

}  // namespace Orvane
