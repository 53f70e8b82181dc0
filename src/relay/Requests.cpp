/*
 * Ends requests and keeps the pending ones by their number. RequestSet lets go of a request before
 * ending it, so a listener of Done no longer finds it there. Ending it twice changes nothing and
 * answers 0.
 */
#include "relay/Requests.h"

#include "engine/World.h"

namespace Kelo {
namespace {

int64_t Now() { return engine::World::Current().clock().source().UptimeMicroseconds(); }

}  // namespace

engine::Routine WaitForDone(std::shared_ptr<const IWaitObject> waitObject) {
  while (!waitObject->IsDone()) co_yield engine::Wait::Frame();
}

IRequest::IRequest(uint32_t xid) : Xid(xid), f_started(Now()) {}

double IRequest::BeDone(Status status) {
  if (f_isDone) return 0;
  StatusCode = status;
  f_isDone = true;
  Done.Raise(*this);
  return static_cast<double>(Now() - f_started) / 1000;
}

std::shared_ptr<IRequest> RequestSet::Get(uint32_t xid) const {
  const auto* request = f_requests.Find(xid);
  return request ? *request : nullptr;
}

double RequestSet::BeDone(IRequest& request, Status status) {
  // Holds the request alive until BeDone returns, as the set may have had the last pointer to it.
  const auto kept = Get(request.Xid);
  f_requests.Remove(request.Xid);
  return request.BeDone(status);
}

void RequestSet::Clear(Status status) {
  // Whoever is told may make new requests, which wait on, or drop the client and this set with it.
  for (const auto& [xid, request] : std::exchange(f_requests, {})) request->BeDone(status);
}

uint32_t RequestSet::NextXid() {
  const uint32_t xid = f_nextXid;
  // After 4294967294 comes 0, which skips the highest value.
  f_nextXid = (xid + 1) % std::numeric_limits<uint32_t>::max();
  return xid;
}

}  // namespace Kelo
