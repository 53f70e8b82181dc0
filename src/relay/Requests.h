#pragma once

#include "engine/OrderedMap.h"
#include "engine/Routine.h"
#include "partner/Event.h"
#include "relay/Records.h"

namespace Kelo {

/// Something that will be done later, on the main thread. Whoever waits for it looks once a frame.
class IWaitObject {
 public:
  virtual ~IWaitObject() = default;
  bool IsDone() const { return f_isDone; }

 protected:
  bool f_isDone = false;
};

/// To be waited for, with something to show for it or without.
class WaitObject final : public IWaitObject {
 public:
  void Done() { f_isDone = true; }
};
template <class T>
class AsyncResult final : public IWaitObject {
 public:
  void Done(T result) {
    Result = std::move(result);
    f_isDone = true;
  }

  T Result{};
};

engine::Routine WaitForDone(std::shared_ptr<const IWaitObject> waitObject);

/// A question to the directory of servers. There is a result only when the status is 200.
template <class T>
class ServerDirectoryRequest : public IWaitObject {
 public:
  void Done(std::optional<T> result, int32_t statusCode) {
    Result = std::move(result);
    StatusCode = statusCode;
    f_isDone = true;
  }

  std::optional<T> Result;
  int32_t StatusCode = 0;
};

/// One call of the relay. The status of a pending one is `Success` already: look at `IsDone` first.
class IRequest : public IWaitObject {
 public:
  explicit IRequest(uint32_t xid);

  /// Answers the milliseconds since the request was made. One that is done already stays as it is.
  double BeDone(Status status);

  const uint32_t Xid;
  Status StatusCode = Status::Success;
  KvSystem::Event<IRequest&> Done;

 private:
  int64_t f_started;
};

template <class T>
class Request final : public IRequest {
 public:
  using IRequest::IRequest;
  std::optional<T> Response;
};

/// The requests of one client that wait for their answers.
class RequestSet {
 public:
  explicit RequestSet(uint32_t nextXid = 0) : f_nextXid(nextXid) {}

  template <class T>
  std::shared_ptr<Request<T>> Create() {
    auto request = std::make_shared<Request<T>>(NextXid());
    f_requests[request->Xid] = request;
    return request;
  }
  /// Null when it is done.
  std::shared_ptr<IRequest> Get(uint32_t xid) const;

  /// Ends a request and lets go of it.
  double BeDone(IRequest& request, Status status);
  /// Ends all that still wait, for nobody will answer them.
  void Clear(Status status);

 private:
  uint32_t NextXid();

  engine::OrderedMap<uint32_t, std::shared_ptr<IRequest>> f_requests;
  uint32_t f_nextXid;
};

}  // namespace Kelo
