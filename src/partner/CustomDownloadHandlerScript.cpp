/*
 * Copies arriving chunks one behind the other into a buffer sized from the announced length. The
 * length has to come before data that outgrows the lent buffer, since ReceiveData() never enlarges
 * it; f_offset marks where the next chunk goes.
 */
#include "partner/CustomDownloadHandlerScript.h"

namespace Orvane {

CustomDownloadHandlerScript::CustomDownloadHandlerScript(std::span<uint8_t> recievedBuffer, Buffer tempBuffer,
                                                         int32_t tempBufferSize)
    : DownloadHandler(recievedBuffer), f_tempBuffer(std::move(tempBuffer)), f_tempBufferSize(tempBufferSize) {}

void CustomDownloadHandlerScript::ReceiveContentLengthHeader(uint64_t) {}

void CustomDownloadHandlerScript::ReceiveContentLength(int32_t contentLength) {
  f_length = contentLength;
  const int64_t held = f_tempBuffer ? static_cast<int64_t>(f_tempBuffer->size()) : 0;
  if (held >= contentLength || contentLength > LENGTH_MAX) return;
  const int64_t step = std::max(f_tempBufferSize, 1);
  // Rounds the missing part up to whole steps: with 1048576 bytes held and 1500000 announced, one
  // step of 1048576 is added, giving 2097152. A new vector leaves the lent one untouched.
  auto larger = std::make_shared<std::vector<uint8_t>>(held + (contentLength - held + step - 1) / step * step);
  if (f_offset > 0) std::copy_n(f_tempBuffer->begin(), f_offset, larger->begin());
  f_tempBuffer = std::move(larger);
}

bool CustomDownloadHandlerScript::ReceiveData(const uint8_t* byteFromServer, int32_t dataLength) {
  if (!byteFromServer || dataLength <= 0 || f_length > LENGTH_MAX) return false;
  if (f_tempBuffer) {
    // A chunk that does not fit is refused whole, and f_offset stays.
    if (static_cast<int64_t>(f_tempBuffer->size()) - f_offset < dataLength) return false;
    std::copy_n(byteFromServer, dataLength, f_tempBuffer->begin() + f_offset);
  }
  f_offset += dataLength;
  return true;
}

float CustomDownloadHandlerScript::GetProgress() const {
  return f_length > 0 ? static_cast<float>(f_offset) / static_cast<float>(f_length) : 0;
}

}  // namespace Orvane
