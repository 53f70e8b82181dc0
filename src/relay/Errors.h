#pragma once

#include "engine/Bytes.h"

#include <stdexcept>

namespace Kelo {

/// What goes wrong on the line without belonging to a request.
struct SocketTimeoutError : std::runtime_error {
  using runtime_error::runtime_error;
};
struct UvError : std::runtime_error {
  UvError(int32_t code, const std::string& what) : runtime_error(what), Code(code) {}
  int32_t Code;
};
struct TooLargeMessageError : std::runtime_error {
  TooLargeMessageError(int32_t length, const std::string& what) : runtime_error(what), Length(length) {}
  int32_t Length;
};
struct MessageContentVerifyError : std::runtime_error {
  MessageContentVerifyError(engine::Bytes data, const std::string& what) : runtime_error(what), Data(std::move(data)) {}
  engine::Bytes Data;
};

/// A call that cannot be made as things stand.
struct InvalidRpcCallException : std::logic_error {
  enum class Reasons : int32_t { NotConnected };

  explicit InvalidRpcCallException(Reasons reason) : logic_error("invalid call of the relay"), Reason(reason) {}
  Reasons Reason;
};

/// Told of errors on the line, of all clients alike. It must not unregister while it is told.
class IErrorHandler {
 public:
  virtual ~IErrorHandler() = default;
  virtual void OnError(const std::exception& error) = 0;
  virtual void OnError(const SocketTimeoutError& error) = 0;
  virtual void OnError(const UvError& error) = 0;
  virtual void OnError(const TooLargeMessageError& error) = 0;
  virtual void OnError(const MessageContentVerifyError& error) = 0;
};

}  // namespace Kelo
