/*
 * Keeps the locks, metadata and avatars of a relay's players and works out what to tell about
 * them. Requests change the current state directly, while each avatar also remembers the state
 * last told. TakeChanges compares the two, returns the differences and moves the told state
 * forward, so each call reports only what is new since the one before.
 */
#include "relay/server/Objects.h"

#include "engine/Wrap.h"
#include "relay/server/Packets.h"

#include <set>

namespace Kelo::Relay {

using namespace kelo::protocol;

// Locks

StatusCode Locks::Run(uint64_t player, const RpcRequest& request) {
  // Their tables all begin with the name.
  const std::string name = ToText(static_cast<const MutexInit*>(request.op())->mutex_id());
  if (name.empty() || name.size() > LONGEST_NAME) return StatusCode::InvalidMessage;
  const bool makes = request.op_type() == Operation::MutexInit || request.op_type() == Operation::SemOpen;
  // Both kinds share one limit: 600 mutexes and 400 semaphores leave no room for another of
  // either.
  if (makes && f_mutexes.size() + f_semaphores.size() >= MOST_LOCKS) return StatusCode::NotAllowed;
  switch (request.op_type()) {
    case Operation::MutexInit: return f_mutexes.try_emplace(name).second ? StatusCode::Success : StatusCode::AlreadyExists;
    // Opening a semaphore that exists succeeds and keeps its count; the value of the request
    // matters only to the first. A second MutexInit, in contrast, is told AlreadyExists.
    case Operation::SemOpen: f_semaphores.try_emplace(name, request.op_as_SemOpen()->value()); return StatusCode::Success;
    case Operation::SemClose: return f_semaphores.erase(name) ? StatusCode::Success : StatusCode::NotFound;
    case Operation::SemPost:
    case Operation::SemTryWait: {
      const auto semaphore = f_semaphores.find(name);
      if (semaphore == f_semaphores.end()) return StatusCode::NotFound;
      const bool posts = request.op_type() == Operation::SemPost;
      if (semaphore->second == (posts ? std::numeric_limits<uint32_t>::max() : 0)) return StatusCode::Again;
      // The -1 becomes the largest uint32_t, and adding that wraps to one less: 3 becomes 2. The
      // check above keeps the count from passing either end.
      semaphore->second += posts ? 1 : -1;
      return StatusCode::Success;
    }
    default: break;
  }
  const auto mutex = f_mutexes.find(name);
  if (mutex == f_mutexes.end()) return StatusCode::NotFound;
  // Holder 0 means free, so no player may have the number 0. Locking is not recursive: the holder
  // too gets Again. Only the holder may unlock, while a free mutex may be removed by anyone and a
  // held one by its holder alone.
  if (request.op_type() == Operation::MutexTryLock) {
    if (mutex->second != 0) return StatusCode::Again;
    mutex->second = player;
  } else if (mutex->second != player && (mutex->second != 0 || request.op_type() == Operation::MutexUnlock)) {
    return StatusCode::NotAllowed;
  } else if (request.op_type() == Operation::MutexUnlock) {
    mutex->second = 0;
  } else {
    f_mutexes.erase(mutex);
  }
  return StatusCode::Success;
}

void Locks::Release(uint64_t player) {
  for (auto& [name, holder] : f_mutexes)
    if (holder == player) holder = 0;
}

// Metadata

StatusCode Set(Metadata& metadata, const SetObjectMetadata& wish) {
  // The work is done on a copy, so that each early return leaves the original as it was.
  Metadata result = metadata;
  size_t size = 0;
  for (const auto& [key, data] : result) size += key.size() + data.size();
  for (uint32_t i = 0; wish.pair_array() && i < wish.pair_array()->size(); i++) {
    const MetadataPair& pair = *wish.pair_array()->Get(i);
    const auto [entry, isNew] = result.try_emplace(ToText(pair.key()));
    if (isNew && !wish.create()) return StatusCode::NotFound;
    // A new key adds its own length, and a replaced value first gives back its old size. With 2
    // bytes of key and 4 of data, new data of 6 takes the total from 6 over 2 to 8.
    size += (isNew ? entry->first.size() : 0) - entry->second.size();
    entry->second = ToBytes(pair.data());
    size += entry->second.size();
    // Many pairs of a short message may share one long text. What is kept has to fit into an answer.
    if (size > Packets::SIZE_MAX_BYTES / 2) return StatusCode::NotAllowed;
  }
  metadata = std::move(result);
  return StatusCode::Success;
}

void Delete(Metadata& metadata, const Keys* keys) {
  // No list clears everything, whereas an empty list deletes nothing.
  if (!keys) return metadata.clear();
  for (const auto* key : *keys) metadata.erase(key->str());
}

std::vector<std::unique_ptr<MetadataPairT>> Get(const Metadata& metadata, const Keys* keys) {
  std::set<std::string_view> wanted;
  if (keys)
    for (const auto* key : *keys) wanted.insert(key->string_view());
  std::vector<std::unique_ptr<MetadataPairT>> found;
  for (const auto& [key, data] : metadata) {
    if (keys && !wanted.contains(key)) continue;
    auto& pair = *found.emplace_back(std::make_unique<MetadataPairT>());
    pair.key = key;
    pair.data = data;
  }
  return found;
}

// Avatars

Avatars::Map::iterator Avatars::Find(uint64_t number) {
  return std::ranges::find_if(all, [&](const auto& each) { return each.second.number == number; });
}

void Avatars::Remove(Map::iterator avatar) {
  // An avatar that came and went between two tellings was never heard of, so its end is not told
  // either.
  if (avatar->second.told) f_removed.push_back(avatar->first);
  all.erase(avatar);
}

void Avatars::RemoveAllOf(uint64_t owner) {
  for (auto avatar = all.begin(); avatar != all.end();) {
    // Remove invalidates the iterator it is given, so the next one is taken beforehand.
    const auto next = std::next(avatar);
    if (avatar->second.owner == owner) Remove(avatar);
    avatar = next;
  }
}

AvatarArrayT Avatars::Told() const {
  AvatarArrayT array;
  for (const auto& [id, avatar] : all) {
    // Newcomers get the told position, not the current one, because the next changes build on it:
    // told 10 and now 13 gives them 10, then a move of 3.
    if (!avatar.told) continue;
    auto& entry = *array.array.emplace_back(std::make_unique<AvatarT>());
    entry.id = id;
    entry.x = avatar.told->x;
    entry.y = avatar.told->y;
  }
  return array;
}

namespace {

/// Short moves travel in few bytes.
engine::Bytes WriteMove(int32_t x, int32_t y) {
  engine::ByteWriter writer;
  const auto write = [&]<class T>(T) {
    // Both numbers share one width: (100, -128) goes as int8_t, but (100, 128) needs int16_t for
    // both.
    const bool fits = std::in_range<T>(x) && std::in_range<T>(y);
    if (fits) writer.Write(static_cast<T>(x)), writer.Write(static_cast<T>(y));
    return fits;
  };
  // The first width that fits ends the chain, and no move at all leaves the bytes empty.
  if (x != 0 || y != 0) write(int8_t()) || write(int16_t()) || write(int32_t());
  return writer.Take();
}

}  // namespace

AvatarEventsT Avatars::TakeChanges() {
  AvatarEventsT events;
  const auto add = [&](const std::string& id, AvatarStatus status) -> AvatarChangeSetT& {
    auto& change = *events.avatars.emplace_back(std::make_unique<AvatarChangeSetT>());
    change.avatar_id = id;
    change.status = status;
    return change;
  };
  // Deletions go first. If a name was removed and used again since the last telling, the other
  // order would delete the new avatar.
  for (const std::string& id : std::exchange(f_removed, {})) add(id, AvatarStatus::Deleted);
  for (auto& [id, avatar] : all) {
    // An avatar not yet told differs from any state, so it passes even at (0, 0) without metadata.
    if (avatar.told == avatar.state) continue;
    AvatarChangeSetT& change = add(id, avatar.told ? AvatarStatus::NONE : AvatarStatus::Created);
    const auto& now = avatar.state;
    // The status above had to be read before this line fills `told`. A new avatar is compared with
    // an empty state at (0, 0), so its first move is its whole position.
    const auto before = std::exchange(avatar.told, now).value_or(Avatar::State());
    // The distance between two far points can exceed int32_t, where a plain signed minus would be
    // undefined.
    change.position_difference = WriteMove(engine::Wrap::Sub(now.x, before.x), engine::Wrap::Sub(now.y, before.y));
    for (const auto& [key, data] : now.metadata) {
      const auto old = before.metadata.find(key);
      if (old == before.metadata.end() || old->second != data) change.updated_metadata_keys.push_back(key);
    }
    for (const auto& [key, data] : before.metadata)
      if (!now.metadata.contains(key)) change.deleted_metadata_keys.push_back(key);
  }
  return events;
}

}  // namespace Kelo::Relay
