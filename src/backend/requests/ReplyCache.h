#pragma once

#include "backend/data/TalliskApi.h"

#include <optional>
#include <vector>

namespace Orvane::Network {

/// Answers that may serve for an hour: lists of friends, shops and rankings. The age of one counts from the start of the
/// request that brought it to the start of the one that asks.
class ReplyCache {
 public:
  using Reply = KvSystem::TalliskApiSteps::Reply;
  static constexpr int32_t CACHE_TIME = 3600;

  /// That of the running game.
  static ReplyCache& Current();

  Reply Find(const KvSystem::TalliskCall& call, int64_t startTime);
  void Keep(const KvSystem::TalliskCall& call, int64_t startTime, Reply reply);

  /// Every answer of the operation, or those to calls with that label: `Clear("TalliskPaymentGetProducts", shopID)`.
  void Clear(std::string_view entry, std::optional<int32_t> label = {});
  void Clear() { f_replies.clear(); }

 private:
  struct Kept {
    KvSystem::TalliskCall call;
    int64_t time;
    Reply reply;
  };
  std::vector<Kept> f_replies;
};

}  // namespace Orvane::Network
