/*
 * Builds the error types, giving each a message, a type number and, where there is one, the error
 * or future behind it, and turns a stored error into text.
 */
#include "partner/Exceptions.h"

namespace KvSystem {

// The text carries just the enum's number: a canceled future reads "KvSystem error 11".
KvSystemException::KvSystemException(KvSystemErrorType errorType)
    : KvSystemException("KvSystem error " + std::to_string(static_cast<int32_t>(errorType)), errorType) {}

KvSystemException::KvSystemException(const std::string& message, KvSystemErrorType errorType)
    : runtime_error(message), ErrorType(errorType) {}

KvSystemException::KvSystemException(const std::string& message, std::exception_ptr innerException,
                                     KvSystemErrorType errorType)
    : runtime_error(message), ErrorType(errorType), InnerException(std::move(innerException)) {}

FutureCanceledException::FutureCanceledException(const std::string& message, std::exception_ptr innerException)
    : KvSystemException(message, std::move(innerException), KvSystemErrorType::FutureCanceledError) {}

FutureCanceledException::FutureCanceledException(IFuture<> future)
    : KvSystemException(KvSystemErrorType::FutureCanceledError), Future(std::move(future)) {}

// The inner error is copied, not moved, because ErrorText reads it in the same argument list,
// whose evaluation order is not fixed.
NotHandledException::NotHandledException(std::exception_ptr innerException, IFuture<> future)
    : KvSystemException(ErrorText(innerException), innerException, KvSystemErrorType::FutureNotHandledError),
      Future(std::move(future)) {}

std::string ErrorText(const std::exception_ptr& error) {
  // Rethrowing a null pointer is undefined, so no error gives an empty text.
  if (!error) return {};
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown error";
  }
}

}  // namespace KvSystem
