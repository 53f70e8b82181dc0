/*
 * Carries calls to the current backend library and brings the answers back one a frame. Send
 * stores the handlers under a callback id and passes that id along; HandleText matches an answer
 * to it and queues the handlers, and HandleFrame runs the oldest in the queue. Send reaches the
 * library without a manager, but answers need CreateInstance first, which makes the scene object
 * that receives them.
 */
#include "backend/sdk/TalliskManager.h"

#include "backend/data/TransactionSetting.h"
#include "backend/sdk/MockServer.h"
#include "backend/service/LocalService.h"
#include "backend/service/RemoteService.h"
#include "engine/Numbers.h"
#include "engine/OrderedMap.h"
#include "framework/Define.h"
#include "framework/GameState.h"

namespace KvSystem {

DEFINE_CLASS(TalliskManager, engine::Component, "Tallisk.TalliskManager")

namespace {

// Names both the scene object and the receiver given to the library; the two must match for
// answers to arrive.
constexpr const char* OBJECT_NAME = "TalliskManager";

/// Calls on their way, by callback id.
struct Waiting {
  struct Caller {
    TalliskCall::OnSuccess onSuccess;
    TalliskCall::OnError onError;
    int32_t callId = 0;
  };
  int32_t lastCallbackId = 0;
  engine::OrderedMap<int32_t, Caller> callers;
};
Waiting& Calls() { return Orvane::ProgramState<Waiting>(); }

struct Connection {
  std::unique_ptr<TalliskLibrary> library;
  engine::Ref<TalliskManager> manager;
};
Connection& Connected() { return Orvane::ProgramState<Connection>(); }

}  // namespace

TalliskLibrary& TalliskLibrary::Current() {
  std::unique_ptr<TalliskLibrary>& library = Connected().library;
  if (library == nullptr) {
    // Built at first use, and again after SetCurrent was given null. With useTallisk off, the
    // MockServer takes ownership of the library made here.
    library = Make();
    if (!TransactionSetting::Instance().useTallisk) library = std::make_unique<MockServer>(std::move(library));
  }
  return *library;
}

std::unique_ptr<TalliskLibrary> TalliskLibrary::Make() {
  if (RemoteService::Server()) return std::make_unique<RemoteService>();
  return std::make_unique<LocalService>();
}

std::string TalliskLibrary::ErrorReply(int32_t responseCode, TalliskErrorId id, const engine::Json& detail) {
  engine::Json body, reply;
  body.Set("error_code", TalliskErrorCode(id));
  if (!detail.IsNull()) body.Set("error_detail", detail);
  reply.Set("responseCode", responseCode);
  // Nested as text, not as an object, because FromReply takes a body only as text or null.
  reply.Set("responseBodyJSON", body.Write());
  return reply.Write();
}

void TalliskLibrary::SetCurrent(std::unique_ptr<TalliskLibrary> library) { Connected().library = std::move(library); }

TalliskAPICallContext TalliskCall::Send(OnSuccess onSuccess, OnError onError) const {
  Waiting& calls = Calls();
  const int32_t callbackId = ++calls.lastCallbackId;
  // Stored before the call goes out, so that an answer arriving during Call finds its handlers.
  // Ids start at 1, as 0 marks a call without handlers.
  calls.callers[callbackId] = {std::move(onSuccess), std::move(onError)};
  const int32_t callId = TalliskLibrary::Current().Call(entry, callbackId, json);
  // Looked up afresh, since the entry is gone if the answer was already taken.
  if (auto* caller = calls.callers.Find(callbackId)) caller->callId = callId;
  return {callId};
}

void TalliskCall::Send() const { TalliskLibrary::Current().Call(entry, 0, json); }

bool TalliskAPICallContext::CancelAPICall() const {
  // Calls that cannot be cancelled share the id 0; without this check the loop below would drop
  // the handlers of the first of them.
  if (!IsCancellable()) return false;
  TalliskLibrary::Current().CancelAPICall(CallId);
  auto& callers = Calls().callers;
  for (const auto& [callbackId, caller] : callers) {
    if (caller.callId != CallId) continue;
    callers.Remove(callbackId);
    break;
  }
  return true;
}

std::span<const engine::Field> TalliskLoginSetting::Fields() {
  using T = TalliskLoginSetting;
  static const engine::Field FIELDS[] = {FIELD(T, serverMode), FIELD(T, talliskGameId), FIELD(T, talliskCommonKey),
                                         FIELD(T, paymentType), FIELD(T, playerId), FIELD(T, tokenFilePath), FIELD(T, token),
                                         FIELD(T, device), FIELD(T, deviceTokenPairList)};
  return FIELDS;
}
std::span<const engine::Field> DeviceTokenPair::Fields() {
  using T = DeviceTokenPair;
  static const engine::Field FIELDS[] = {FIELD(T, device), FIELD(T, token), FIELD(T, playerId)};
  return FIELDS;
}

void TalliskLoginSetting::RemoveDeviceTokenPair(const DeviceTokenPair& pair) {
  std::erase_if(deviceTokenPairList,
                [&](const DeviceTokenPair& each) { return each.device == pair.device && each.token == pair.token; });
}

bool TalliskLoginSetting::IsProductGameID() const {
  using namespace Orvane::Define;
  // Text that is no number yields an empty value, which equals none of the three ids.
  const auto ID = engine::ParseNumber<int32_t>(talliskGameId);
  return ID == GAME_ID_PRODUCTION || ID == GAME_ID_STAGING || ID == GAME_ID_REVIEW;
}

std::string TalliskSystem::GetConnectingGameId() { return TalliskLibrary::Current().GetConnectingGameId(); }
void TalliskSystem::SetActiveGameId(std::string gameId) { TalliskLibrary::Current().SetActiveGameId(std::move(gameId)); }

TalliskManager* TalliskManager::Instance() { return Connected().manager; }

void TalliskManager::CreateInstance() {
  // Runs each time, even when the manager exists; the steps after the next check run only while
  // there is none.
  TalliskLibrary::Current().Begin();
  if (Instance() != nullptr) return;
  engine::World& world = engine::World::Current();
  engine::SceneObject* object = world.scene().Create(OBJECT_NAME);
  object->survivesSceneChange = true;
  Connected().manager = object->AddComponent<TalliskManager>();
  TalliskLibrary& library = TalliskLibrary::Current();
  library.SetCallbackReceiverName(OBJECT_NAME);
  // One that could not start answers all the same: that it fails.
  if (!library.Initialize(TalliskLoginSetting::Instance())) world.reportError("the backend could not be started");
  library.Resume();
}

void TalliskManager::HandleText(std::string_view method, std::string_view text) {
  // The first colon ends the id, so those inside the JSON do no harm: "7:{"a":1}" gives 7 and
  // {"a":1}. Text without a colon, such as "7", still parses as an id but is dropped below.
  const size_t colon = text.find(':');
  const auto callbackId = engine::ParseNumber<int32_t>(text.substr(0, colon));
  Waiting& calls = Calls();
  // Only the first answer counts, and none after a call was cancelled.
  auto* caller = callbackId && colon != text.npos ? calls.callers.Find(*callbackId) : nullptr;
  if (caller == nullptr) return;
  // The handlers move into the queued reply and the text is copied, as it is only a view. The
  // emptied entry is then removed, so a second answer with this id finds nothing.
  f_replies.push_back([success = method == "NotifyOnSuccess", caller = std::move(*caller), json = std::string(text.substr(colon + 1))] {
    if (success && caller.onSuccess) caller.onSuccess(json);
    if (!success && caller.onError) caller.onError(TalliskError::FromReply(json));
  });
  calls.callers.Remove(*callbackId);
}

void TalliskManager::HandleFrame() {
  TalliskLibrary::Current().Advance();
  if (f_replies.empty()) return;
  // Taken off the queue before it runs, so a handler that leads to new replies finds the queue in
  // order. Three waiting replies take three frames.
  const std::function<void()> reply = std::move(f_replies.front());
  f_replies.pop_front();
  reply();
}

void TalliskManager::HandlePause(bool paused) {
  if (paused) TalliskLibrary::Current().Pause();
  else TalliskLibrary::Current().Resume();
}

void TalliskManager::HandleQuit() { TalliskLibrary::Current().Finish(); }

}  // namespace KvSystem
