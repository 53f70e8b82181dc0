/*
 * Models work in progress that is polled for its completion, success, error and result. A producer
 * ends an AsyncResult through Finalized, which sets everything under one lock, so a poller that
 * sees it done also finds the result and the error in place. MultiWaitObject stores no outcome of
 * its own but asks its pieces again at each call. WaitObjectException carries an error object to
 * code that deals in exceptions.
 */
#pragma once
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <vector>

namespace KvSystem {

class IErrorObject {
 public:
  virtual ~IErrorObject() = default;
  virtual std::string ErrorCode() const = 0;
  virtual std::string ErrorMessage() const = 0;
};

// The setters take no lock, so finish changing an object before passing it to Finalized, after
// which another thread may read it.
class SimpleErrorObject : public IErrorObject {
 public:
  SimpleErrorObject(std::string errorCode, std::string errorMessage)
      : f_errorCode(std::move(errorCode)), f_errorMessage(std::move(errorMessage)) {}
  std::string ErrorCode() const override { return f_errorCode; }
  std::string ErrorMessage() const override { return f_errorMessage; }
  void SetErrorCode(std::string errorCode) { f_errorCode = std::move(errorCode); }
  void SetErrorMessage(std::string errorMessage) { f_errorMessage = std::move(errorMessage); }

 private:
  std::string f_errorCode;
  std::string f_errorMessage;
};

/// The state of work in progress. Owners poll it once a frame; nobody blocks on it.
/// IWaitObject<> is work of any result, as with AsyncResult and MultiWaitObject below.
template <class T = void> class IWaitObject;

// Holds all that does not depend on the result type, so that one list can mix work with different
// results.
template <> class IWaitObject<void> {
 public:
  virtual ~IWaitObject() = default;
  virtual bool IsDone() const = 0;
  virtual bool IsSuccess() const = 0;
  virtual std::shared_ptr<IErrorObject> ErrorObj() const = 0;
};

template <class T> class IWaitObject : public IWaitObject<void> {
 public:
  virtual T Result() const = 0;
};

/// An outcome that any thread may set while the main thread polls for it.
class AsyncOutcome {
 protected:
  bool Read(bool AsyncOutcome::* field) const;
  std::shared_ptr<IErrorObject> Error() const;
  void End(std::shared_ptr<IErrorObject> error);

  // Guards the fields below and, in the typed AsyncResult, f_result as well. It is mutable because
  // the polling methods are const.
  mutable std::mutex f_lock;
  bool f_done = false;
  // False while the work runs and also after a failure; f_done tells the two apart.
  bool f_success = false;
  std::shared_ptr<IErrorObject> f_error;
};

template <class T = void> class AsyncResult;

template <> class AsyncResult<void> : public IWaitObject<>, protected AsyncOutcome {
 public:
  bool IsDone() const override { return Read(&AsyncResult::f_done); }
  bool IsSuccess() const override { return Read(&AsyncResult::f_success); }
  std::shared_ptr<IErrorObject> ErrorObj() const override { return Error(); }
  void Finalized(std::shared_ptr<IErrorObject> error) {
    std::lock_guard lock(f_lock);
    End(std::move(error));
  }
};

template <class T> class AsyncResult : public IWaitObject<T>, protected AsyncOutcome {
 public:
  // Returns a copy made under the lock. Before Finalized that is a value-initialized T, and after
  // a failure it is whatever was passed along with the error, so ask IsSuccess first.
  T Result() const override {
    std::lock_guard lock(f_lock);
    return f_result;
  }
  bool IsDone() const override { return Read(&AsyncResult::f_done); }
  bool IsSuccess() const override { return Read(&AsyncResult::f_success); }
  std::shared_ptr<IErrorObject> ErrorObj() const override { return Error(); }
  // Result and flags change under the same lock, so no poller can see the work done with an old
  // result. A further call replaces the earlier outcome.
  void Finalized(T result, std::shared_ptr<IErrorObject> error) {
    std::lock_guard lock(f_lock);
    f_result = std::move(result);
    End(std::move(error));
  }

 private:
  T f_result{};
};

/// Several pieces of work as one: done when all are, with the first error in list order.
template <class T = void> class MultiWaitObject;

// The pointers in the list must not be null, since the queries call through them unchecked.
template <> class MultiWaitObject<void> : public IWaitObject<> {
 public:
  explicit MultiWaitObject(std::vector<std::shared_ptr<IWaitObject<>>> waitObjects)
      : f_waitObjects(std::move(waitObjects)) {}
  bool IsDone() const override;
  bool IsSuccess() const override;
  std::shared_ptr<IErrorObject> ErrorObj() const override;

 private:
  std::vector<std::shared_ptr<IWaitObject<>>> f_waitObjects;
};

template <class T> class MultiWaitObject : public IWaitObject<std::vector<T>> {
 public:
  explicit MultiWaitObject(std::vector<std::shared_ptr<IWaitObject<T>>> waitObjects)
      : f_waitObjects(std::move(waitObjects)), f_all({f_waitObjects.begin(), f_waitObjects.end()}) {}
  bool IsDone() const override { return f_all.IsDone(); }
  bool IsSuccess() const override { return f_all.IsSuccess(); }
  std::shared_ptr<IErrorObject> ErrorObj() const override { return f_all.ErrorObj(); }
  // Gives the results in list order and does not wait: a piece that is still running contributes
  // whatever its Result returns at that moment.
  std::vector<T> Result() const override {
    std::vector<T> results;
    for (const auto& waitObject : f_waitObjects) results.push_back(waitObject->Result());
    return results;
  }

 private:
  std::vector<std::shared_ptr<IWaitObject<T>>> f_waitObjects;
  // Sees the same pieces through their untyped base and shares their ownership. It must stay
  // declared after f_waitObjects: members are initialized in that order, and the constructor fills
  // this one from the finished list, not from the parameter it has moved from.
  MultiWaitObject<> f_all;
};

// what() gives only the general message; the code and text of the failure are in ErrorObj.
class WaitObjectException : public std::runtime_error {
 public:
  explicit WaitObjectException(std::shared_ptr<IErrorObject> errorObj, const std::string& message = "The work has failed.")
      : runtime_error(message), ErrorObj(std::move(errorObj)) {}

  std::shared_ptr<IErrorObject> ErrorObj;
};

// Builds the exception without throwing it; that is left to the caller.
inline WaitObjectException ToException(std::shared_ptr<IErrorObject> errorObj) {
  return WaitObjectException(std::move(errorObj));
}

}  // namespace KvSystem
