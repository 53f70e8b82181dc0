/*
 * Starts routines on a component of the current scene, and keeps backend answers so that equal
 * calls can share them. An answer is found by operation and exact JSON text, and old ones are
 * dropped during a lookup.
 */
#include "backend/requests/ReplyCache.h"

#include "backend/requests/NetworkManager.h"
#include "backend/requests/RequestRunner.h"
#include "engine/World.h"
#include "framework/GameState.h"
#include "framework/WorkArea.h"

namespace Orvane::Network {

DEFINE_CLASS(RequestRunner, engine::Component, "RequestRunner")

void RequestRunner::Run(engine::Routine routine) {
  engine::Scene& scene = engine::World::Current().scene();
  RequestRunner* runner = scene.FindComponent<RequestRunner>();
  if (runner == nullptr) runner = scene.Create("RequestRunner")->AddComponent<RequestRunner>();
  runner->StartRoutine(std::move(routine));
}

ReplyCache& ReplyCache::Current() { return GameState<ReplyCache>(); }

ReplyCache::Reply ReplyCache::Find(const KvSystem::TalliskCall& call, int64_t startTime) {
  // An answer from 1000 still serves a request started at 4600; one started at 4601 removes it.
  std::erase_if(f_replies, [&](const Kept& kept) { return kept.time + CACHE_TIME < startTime; });
  for (const Kept& kept : f_replies)
    if (kept.call.entry == call.entry && kept.call.json == call.json) return kept.reply;
  return nullptr;
}

void ReplyCache::Keep(const KvSystem::TalliskCall& call, int64_t startTime, Reply reply) {
  // Leaves at most one answer per call, so the first match in `Find` is the newest.
  std::erase_if(f_replies, [&](const Kept& kept) { return kept.call.entry == call.entry && kept.call.json == call.json; });
  f_replies.push_back({call, startTime, std::move(reply)});
}

void ReplyCache::Clear(std::string_view entry, std::optional<int32_t> label) {
  std::erase_if(f_replies, [&](const Kept& kept) {
    if (kept.call.entry != entry) return false;
    const auto parameters = label ? engine::Json::Parse(kept.call.json) : std::nullopt;
    // With a label given, answers whose parameters cannot be parsed stay.
    return !label || (parameters && (*parameters)["label"].AsInteger(-1) == *label);
  });
}

}  // namespace Orvane::Network
