#pragma once
#include "relay/Messages.h"

#include <map>

/// What players keep at a relay.
namespace Kelo::Relay {

/// Holds for whatever players may name.
constexpr size_t LONGEST_NAME = 200;

using Keys = flatbuffers::Vector<flatbuffers::Offset<flatbuffers::String>>;

/// Locks that games share by name, until nobody of them is left. Nobody waits for one: who comes too late is told to try again.
class Locks {
 public:
  static constexpr size_t MOST_LOCKS = 1000;

  kelo::protocol::StatusCode Run(uint64_t player, const kelo::protocol::RpcRequest& request);
  /// Unlocks what a player who has gone still holds.
  void Release(uint64_t player);

 private:
  std::map<std::string, uint64_t> f_mutexes;  ///< who holds each, or 0
  std::map<std::string, uint32_t> f_semaphores;
};

/// What is noted on an object, by key. Without a list of keys all of them are meant.
using Metadata = std::map<std::string, engine::Bytes>;

/// All or nothing. Without `create` only what is there can change.
kelo::protocol::StatusCode Set(Metadata& metadata, const kelo::protocol::SetObjectMetadata& wish);
void Delete(Metadata& metadata, const Keys* keys);
std::vector<std::unique_ptr<kelo::protocol::MetadataPairT>> Get(const Metadata& metadata, const Keys* keys);

struct Avatar {
  struct State {
    int32_t x = 0, y = 0;
    Metadata metadata;
    bool operator==(const State&) const = default;
  };

  uint64_t number = 0, owner = 0;
  State state;
  /// As the others know it. Nothing while they have not heard of it.
  std::optional<State> told;
};

/// The avatars in one stage. What happens to them is told to all who stand there, now and then.
class Avatars {
 public:
  using Map = std::map<std::string, Avatar>;

  Map all;

  Map::iterator Find(uint64_t number);
  void Remove(Map::iterator avatar);
  void RemoveAllOf(uint64_t owner);

  /// As the others know them; whoever enters begins with that.
  kelo::protocol::AvatarArrayT Told() const;
  /// What is to be told next.
  kelo::protocol::AvatarEventsT TakeChanges();

 private:
  std::vector<std::string> f_removed;
};

}  // namespace Kelo::Relay
