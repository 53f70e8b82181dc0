#include "backend/service/RemoteService.h"

#include "backend/data/TransactionSetting.h"
#include "backend/service/DeviceSecret.h"
#include "backend/service/Sessions.h"
#include "engine/Files.h"
#include "engine/Keepsake.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "engine/World.h"

#include <algorithm>
#include <chrono>

namespace KvSystem {

namespace {

using engine::Json;
using engine::WebRequest;
namespace Header = ServerRoad::Header;
namespace Status = ServerRoad::Status;

/// Seconds without a sign from the server after which a new line is tried: an old one may stay silent long after it was cut.
constexpr double PATIENCE = 5;
constexpr double PAUSE = 0.5;
/// A call ends that much before the game itself gives it up, so that both agree on what became of it.
constexpr double HEAD_START = 1;
/// Home asks in four or five chains at once.
constexpr size_t MOST_FLIGHTS = 6;
/// Of "sha256//" and what follows it.
constexpr size_t KEY_LENGTH = 52;

std::optional<ServerAddress>& Chosen() {
  static std::optional<ServerAddress> address;
  return address;
}

std::string KeyFile() { return engine::Files::PersistentFolder() + "/server"; }

double Now() { return engine::World::Current().clock().realtimeSinceStartup(); }

}  // namespace

void RemoteService::SetServer(std::optional<ServerAddress> address) { Chosen() = std::move(address); }
const std::optional<ServerAddress>& RemoteService::Server() { return Chosen(); }

std::string RemoteService::GetRelayUrl() const {
  return "enet://" + f_relayHost + ":" + engine::ToText(Server()->port);
}

void RemoteService::Begin() {
  f_state.clear();
  f_session.clear();
}

int32_t RemoteService::Call(std::string_view entry, int32_t callbackId, const std::string& json) {
  const double lifetime = TransactionSetting::Instance().timeout - HEAD_START;
  f_waiting.push_back({std::string(entry), json, callbackId, ++f_lastCallId, Now() + lifetime, f_state});
  f_finishedInVain = false;
  Start();
  return f_lastCallId;
}

/// One that was sent is not stopped: its answer finds nobody.
void RemoteService::CancelAPICall(int32_t callId) {
  std::erase_if(f_waiting, [callId](const Request& each) { return each.callId == callId && !each.uncertain; });
}

// On the way

std::unique_ptr<WebRequest> RemoteService::Post(std::string_view entry, const std::string& body) const {
  const ServerAddress& server = *Server();
  auto request = WebRequest::Post("https://" + server.place() + "/" + server.word + "/" + std::string(entry), {body.begin(), body.end()},
                                  "application/json");
  request->Trust(f_serverKey);
  request->SetHeader(Header::VERSION, engine::ToText(ServerRoad::VERSION));
  // Only the server that is known hears it.
  if (!f_serverKey.empty()) request->SetHeader(Header::DEVICE, f_device);
  return request;
}

void RemoteService::Start() {
  while (!f_waiting.empty() && Now() >= f_pauseEnd) {
    if (f_session.empty()) {
      if (f_flights.empty()) Greet();
      return;
    }
    if (!SendNext()) return;
  }
}

void RemoteService::Greet() {
  if (f_device.empty()) f_device = DeviceSecret();
  if (f_serverKey.empty())
    if (const auto key = engine::Keepsake::Read(KeyFile(), KEY_LENGTH)) f_serverKey.assign(key->begin(), key->end());
  f_flights.push_back({Post(f_serverKey.empty() ? ServerRoad::KEY : ServerRoad::HELLO, ""), {}, Now()});
  f_flights.back().web->Send();
}

bool RemoteService::SendNext() {
  Request& next = f_waiting.front();
  const bool asks = IsQuestion(next.entry);
  const auto alsoAsks = [](const Flight& each) { return each.call && IsQuestion(each.call->entry); };
  if (!f_flights.empty() && (!asks || f_flights.size() >= MOST_FLIGHTS || !std::ranges::all_of(f_flights, alsoAsks))) return false;
  Request call = std::move(next);
  f_waiting.pop_front();
  if (call.uncertain && call.session != f_session) {
    // In the session of before it was done or not, and it never will be. The game asks what has become of it.
    Fail(call);
    return true;
  }
  if (call.state.empty()) call.state = f_state;
  if (!asks && call.session != f_session) call.number = ++f_lastNumber;
  call.session = f_session;
  auto web = Post(call.entry, call.json);
  web->SetHeader(Header::SESSION, call.session);
  web->SetHeader(Header::STATE, call.state);
  web->SetHeader(Header::NUMBER, engine::ToText(call.number));
  web->Send();
  f_flights.push_back({std::move(web), std::move(call), Now()});
  return true;
}

bool RemoteService::IsSilent(Flight& flight) const {
  const float progress = flight.web->progress() + flight.web->uploadProgress();
  if (std::exchange(flight.progress, progress) != progress) flight.movedAt = Now();
  return Now() >= flight.movedAt + PATIENCE;
}

void RemoteService::Advance() {
  for (size_t i = 0; i < f_flights.size();) {
    if (!f_flights[i].web->done() && IsSilent(f_flights[i])) f_flights[i].web->Dispose();
    if (!f_flights[i].web->done()) {
      ++i;
      continue;
    }
    Flight ended = std::move(f_flights[i]);
    f_flights.erase(f_flights.begin() + static_cast<ptrdiff_t>(i));
    Take(std::move(ended));
  }
  EndLateCalls();
  Start();
}

// What comes back

void RemoteService::Take(Flight flight) {
  const WebRequest& answer = *flight.web;
  if (answer.isStranger()) {
    if (flight.call) PutBack(std::move(*flight.call));
    return FailAll("other");
  }
  if (answer.isTransportError()) {
    f_pauseEnd = Now() + PAUSE;
    if (!flight.call) return;
    flight.call->uncertain = flight.call->number != 0;
    return PutBack(std::move(*flight.call));
  }
  // It may have moved since the last greeting.
  f_relayHost = answer.address();
  if (answer.responseCode() == Status::UNKNOWN_WORD || answer.responseCode() == Status::OTHER_VERSION) {
    if (flight.call) PutBack(std::move(*flight.call));
    if (answer.responseCode() == Status::UNKNOWN_WORD) return FailAll("word");
    const auto told = Json::Parse(answer.text()).value_or(nullptr);
    return FailAll(told["version"].AsInteger() < ServerRoad::VERSION ? "older" : "newer");
  }
  if (flight.call) TakeAnswer(answer, std::move(*flight.call));
  else TakeGreeting(answer);
}

void RemoteService::TakeGreeting(const WebRequest& answer) {
  const Json told = Json::Parse(answer.text()).value_or(nullptr);
  if (f_serverKey.empty()) {
    f_serverKey = told["key"].AsText();
    // Something else may answer there.
    if (f_serverKey.empty()) f_pauseEnd = Now() + PAUSE;
    return;
  }
  const std::string& session = told["session"].AsText();
  if (answer.responseCode() != Status::OK || session.empty()) {
    f_pauseEnd = Now() + PAUSE;
    return;
  }
  // It has proved to have that key.
  if (!engine::Files::Exists(KeyFile())) engine::Keepsake::Write(KeyFile(), {reinterpret_cast<const uint8_t*>(f_serverKey.data()), f_serverKey.size()});
  RememberWord(*Server());
  f_session = session;
  f_lastNumber = 0;
  // A game that goes on is still the one of before.
  if (f_state.empty()) f_state = told["state"].AsText();
  f_gameKey = told["gameKey"].AsText();
}

void RemoteService::TakeAnswer(const WebRequest& answer, Request call) {
  const std::string text(answer.text());
  switch (answer.responseCode()) {
    case Status::OK: return Answer(call, true, text);
    case Status::TOO_LATE:
      // Another session of this device has begun, and nothing was done now.
      if (call.session == f_session) f_session.clear();
      return PutBack(std::move(call));
    // What the game would save does not fit what its player owns.
    case Status::OUT_OF_DATE: return Answer(call, false, ErrorReply(Status::OUT_OF_DATE, TalliskErrorId::BAD_REQUEST));
    case Status::ERROR: return Answer(call, false, text);
    default: return Answer(call, false, ErrorReply(answer.responseCode(), TalliskErrorId::INTERNAL_SERVER_ERROR));
  }
}

void RemoteService::PutBack(Request call) {
  f_waiting.insert(std::ranges::find_if(f_waiting, [&](const Request& each) { return each.callId > call.callId; }), std::move(call));
}

void RemoteService::EndLateCalls() {
  const auto isLate = [now = Now()](const Request& each) { return each.deadline <= now; };
  for (size_t i = 0; i < f_flights.size();) {
    if (!f_flights[i].call || !isLate(*f_flights[i].call)) {
      ++i;
      continue;
    }
    Request late = std::move(*f_flights[i].call);
    f_flights.erase(f_flights.begin() + static_cast<ptrdiff_t>(i));
    late.uncertain = late.number != 0;
    PutBack(std::move(late));
  }
  for (auto late = f_waiting.begin(); (late = std::ranges::find_if(late, f_waiting.end(), isLate)) != f_waiting.end();) {
    const Request ended = std::move(*late);
    late = f_waiting.erase(late);
    // From the next greeting on the server takes it no more.
    if (ended.uncertain && ended.session == f_session) f_session.clear();
    Fail(ended);
  }
}

void RemoteService::Answer(const Request& call, bool success, const std::string& json) {
  if (call.callbackId != 0)
    engine::World::Current().scene().SendText(f_receiver, success ? "NotifyOnSuccess" : "NotifyOnError",
                                              std::to_string(call.callbackId) + ":" + json);
}

void RemoteService::Fail(const Request& call) {
  Answer(call, false, ErrorReply(TalliskError::UNREADABLE_REPLY, TalliskErrorId::NETWORK_ERROR));
}

void RemoteService::FailAll(std::string_view reason) {
  f_session.clear();
  Json detail;
  detail.Set("server", reason);
  const std::string error = ErrorReply(TalliskError::UNREADABLE_REPLY, TalliskErrorId::BAD_REQUEST, detail);
  for (const Request& each : std::exchange(f_waiting, {})) Answer(each, false, error);
}

/// What was saved last goes out first.
void RemoteService::Finish() {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::seconds LONGEST{3};
  // A game that ends rests first.
  if (f_finishedInVain) return;
  for (const auto end = Clock::now() + LONGEST; !(f_waiting.empty() && f_flights.empty()) && Clock::now() < end; Advance())
    WebRequest::Advance(0.05);
  f_finishedInVain = !(f_waiting.empty() && f_flights.empty());
}

}  // namespace KvSystem
