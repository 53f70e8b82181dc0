/*
 * Passes calls on to a LocalService and makes chosen ones fail with a network error. A test queues
 * its losses in lost; each call to the entry named at construction takes one from the front, and
 * once the queue is empty calls go through again. The error is sent to the scene under the
 * caller's callback id.
 */
#pragma once

#include "backend/service/LocalService.h"
#include "engine/Scene.h"
#include "engine/World.h"

#include <deque>

namespace Orvane {

/// Between the game and the backend. It loses calls of one kind, or just the answers to them.
class BadRoad final : public KvSystem::TalliskLibrary {
 public:
  enum class Lost { Call, Answer };

  explicit BadRoad(std::string_view entry) : f_entry(entry) {
    f_service.SetCallbackReceiverName("TalliskManager");
    f_service.Initialize({.talliskGameId = "1"});
  }
  bool Initialize(const KvSystem::TalliskLogin&) override { return true; }
  void SetCallbackReceiverName(std::string) override {}
  std::string GetConnectingGameId() const override { return "1"; }
  int32_t Call(std::string_view entry, int32_t callbackId, const std::string& json) override {
    if (entry != f_entry || lost.empty()) return f_service.Call(entry, callbackId, json);
    // The backend does get this call, but under callback id 0 instead of the caller's, so the work
    // is done while the caller hears just of an error.
    if (lost.front() == Lost::Answer) f_service.Call(entry, 0, json);
    lost.pop_front();
    engine::World::Current().scene().SendText(
        "TalliskManager", "NotifyOnError",
        std::to_string(callbackId) + R"(:{"responseCode":400,"responseBodyJSON":"{\"error_code\":\"NETWORK_ERROR\"}"})");
    return callbackId;
  }

  std::deque<Lost> lost;

 private:
  const std::string f_entry;
  KvSystem::LocalService f_service;
};

}  // namespace Orvane
