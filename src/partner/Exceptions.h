#pragma once
#include <cstdint>
#include <exception>
#include <memory>
#include <stdexcept>
#include <string>

#include "partner/FutureTypes.h"

namespace KvSystem {

enum class KvSystemErrorType : int32_t {
  TimeoutError,
  AssetNullError,
  AssetBundleNullError,
  AssetBundleWWWError,
  AssetBundleVersionError,
  AssetRelativePathNullError,
  AssetDiskFullError,
  InvalidArgumentsError,
  LoadingContextDisposedError,
  RejectByClientError,
  InvalidDaoTransactionStatus,
  FutureCanceledError,
  FutureNotHandledError,
};

/// Errors travel as std::exception_ptr; inside it may be anything that derives from std::exception.
class KvSystemException : public std::runtime_error {
 public:
  explicit KvSystemException(KvSystemErrorType errorType);
  KvSystemException(const std::string& message, KvSystemErrorType errorType);
  KvSystemException(const std::string& message, std::exception_ptr innerException, KvSystemErrorType errorType);

  KvSystemErrorType ErrorType;
  std::exception_ptr InnerException;
};

class TimeoutException : public std::runtime_error {
 public:
  explicit TimeoutException(const std::string& message = "The operation has timed out.") : runtime_error(message) {}
};

class InvalidOperationException : public std::runtime_error {
 public:
  explicit InvalidOperationException(const std::string& message = "The object is in no state for this operation.")
      : runtime_error(message) {}
};

/// Reading the result of a canceled future.
class FutureCanceledException : public KvSystemException {
 public:
  explicit FutureCanceledException(const std::string& message, std::exception_ptr innerException = {});
  explicit FutureCanceledException(IFuture<> future);

  IFuture<> Future;
};

/// Reading the result of a faulted future. A future never stores this wrapper, only the error inside it.
class NotHandledException : public KvSystemException {
 public:
  NotHandledException(std::exception_ptr innerException, IFuture<> future);

  IFuture<> Future;
};

class FutureNotCompletedException : public std::runtime_error {
 public:
  explicit FutureNotCompletedException(const std::string& message = "The future has not completed.",
                                       std::exception_ptr innerException = {})
      : runtime_error(message), InnerException(std::move(innerException)) {}

  std::exception_ptr InnerException;
};

std::string ErrorText(const std::exception_ptr& error);

/// Calls `handler` when the error is a TException, and tells whether it was.
template <class TException, class F> bool HandleError(const std::exception_ptr& error, F&& handler) {
  try {
    std::rethrow_exception(error);
  } catch (const TException& e) {
    handler(e);
    return true;
  } catch (...) {
    return false;
  }
}

/// Runs every step although one of them throws; the first error leaves at the end.
class FirstError {
 public:
  template <class F> void Try(F&& step) {
    try {
      step();
    } catch (...) {
      if (!f_error) f_error = std::current_exception();
    }
  }
  void Raise() const {
    if (f_error) std::rethrow_exception(f_error);
  }

 private:
  std::exception_ptr f_error;
};

}  // namespace KvSystem
