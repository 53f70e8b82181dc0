/*
 * Answers a player's requests about avatars and metadata, and passes avatar changes on to the
 * players of each stage. RunAvatars and TellOfAvatars share the avatars kept in f_rooms: the first
 * edits them on request, the second hands out the collected changes at each stage's own pace.
 * RunMetadata finds its target through the FindObject overloads, which end in one search by
 * predicate, and then works on the metadata in place through the pointer it gets.
 */
#include "relay/server/Service.h"

namespace Kelo::Relay {

using namespace kelo::protocol;

/// Where a stage does not say how often its players hear of avatars.
constexpr uint32_t AVATAR_CYCLE_MS = 1000;
/// All avatars of a stage have to fit into one message.
constexpr size_t MOST_AVATARS = 1000, LONGEST_AVATAR_ID = 100;

// The player must already stand in a stage, since at() throws for a key without a room.
StatusCode Service::RunAvatars(Player& player, const RpcRequest& request, Result& result) {
  Avatars& avatars = f_rooms.at({player.app, player.stage}).avatars;
  const auto describe = [](const auto& entry) {
    AvatarT avatar;
    avatar.id = entry.first;
    avatar.x = entry.second.state.x;
    avatar.y = entry.second.state.y;
    avatar.handle = Name(ObjectType::Avatar, entry.second.number);
    return avatar;
  };
  if (const auto* wish = request.op_as_NewAvatar()) {
    const std::string id = ToText(wish->avatar_id());
    if (id.empty() || id.size() > LONGEST_AVATAR_ID) return StatusCode::InvalidMessage;
    if (avatars.all.size() >= MOST_AVATARS) return StatusCode::NotAllowed;
    // try_emplace leaves an avatar that already has this ID untouched, so a duplicate is refused
    // without harm to its owner or position. Because the limit is checked first, a duplicate in a
    // full stage gets NotAllowed instead.
    const auto [avatar, isNew] = avatars.all.try_emplace(id);
    if (!isNew) return StatusCode::AlreadyExists;
    avatar->second.number = ++f_lastNumber;
    avatar->second.owner = player.number;
    avatar->second.state = {wish->x(), wish->y(), {}};
    result.Set(describe(*avatar));
    return StatusCode::Success;
  }
  if (const auto* wish = request.op_as_GetAvatars()) {
    AvatarArrayT array;
    for (const auto& entry : avatars.all) {
      if (array.array.size() < wish->limit()) array.array.push_back(std::make_unique<AvatarT>(describe(entry)));
    }
    result.Set(std::move(array));
    return StatusCode::Success;
  }
  if (const auto* wish = request.op_as_GetAvatar()) {
    const auto avatar = wish->ava_as_Handle()     ? avatars.Find(wish->ava_as_Handle()->uuid1())
                        : wish->ava_as_ObjectId() ? avatars.all.find(ToText(wish->ava_as_ObjectId()->id()))
                                                  : avatars.all.end();
    if (avatar == avatars.all.end()) return StatusCode::NotFound;
    result.Set(describe(*avatar));
    return StatusCode::Success;
  }
  const auto* move = request.op_as_MoveAvatar();
  // Whatever is not a move is taken for a DeleteAvatar here, so the caller must pass no other
  // operation.
  const auto* handle = move ? move->avatar() : request.op_as_DeleteAvatar()->avatar();
  const auto avatar = handle ? avatars.Find(handle->uuid1()) : avatars.all.end();
  if (avatar == avatars.all.end()) return StatusCode::NotFound;
  if (avatar->second.owner != player.number) return StatusCode::NotAllowed;
  if (move) std::tie(avatar->second.state.x, avatar->second.state.y) = std::pair(move->x(), move->y());
  else avatars.Remove(avatar);
  return StatusCode::Success;
}

void Service::TellOfAvatars() {
  for (auto& [key, room] : f_rooms) {
    const auto now = Clock::now();
    if (now < room.nextNews) continue;
    const auto& cycle = room.option.avatar_event_publish_cycle;
    // Counted from now and not from the missed moment, so a late call causes no burst of catching
    // up. With a cycle of 250, a look at 1000 ms sets the next to 1250 ms, even if nothing had
    // changed.
    room.nextNews = now + std::chrono::milliseconds(cycle ? cycle->value : AVATAR_CYCLE_MS);
    const AvatarEventsT events = room.avatars.TakeChanges();
    if (events.avatars.empty()) continue;
    for (const auto& [peer, player] : f_players) {
      // Each recipient gets a copy of his own, as events is needed again for the next one. Players
      // who only reserved a place hear nothing.
      if (player.app == key.first && player.stage == key.second) Notify(player, AvatarEventsT(events));
    }
  }
}

// Returns a pointer into f_players or f_rooms, which holds only until that player, room or avatar
// is removed. Players and stages are sought within the asker's app, avatars only in his current
// stage. Own means the player himself, the stage he stands in (not the one he made), or an avatar
// he created.
template <class Matches>
Service::Object Service::FindObject(const Player& player, ObjectType type, const Matches& matches) {
  if (type == ObjectType::Player) {
    for (auto& [peer, each] : f_players)
      if (each.app == player.app && matches(each.number, each.id)) return {&each.metadata, &each == &player};
  } else if (type == ObjectType::Stage) {
    for (auto& [key, room] : f_rooms)
      if (key.first == player.app && matches(room.number, key.second)) return {&room.metadata, key.second == player.stage};
  } else if (type == ObjectType::Avatar && !player.stage.empty()) {
    for (auto& [id, avatar] : f_rooms.at({player.app, player.stage}).avatars.all)
      if (matches(avatar.number, id)) return {&avatar.state.metadata, avatar.owner == player.number};
  }
  return {};
}

Service::Object Service::FindObject(const Player& player, ObjectType type, const std::string& id) {
  // An empty stage ID means the stage he stands in. If he stands in none, nothing matches, since
  // Admit refuses empty stage IDs.
  const std::string& name = type == ObjectType::Stage && id.empty() ? player.stage : id;
  return FindObject(player, type, [&](uint64_t, const std::string& each) { return each == name; });
}

template <class Wish>
Service::Object Service::FindObject(const Player& player, const Wish& wish) {
  if (const ObjectId* id = wish.obj_as_ObjectId()) return FindObject(player, id->type(), ToText(id->id()));
  const auto* handle = wish.obj_as_Handle();
  if (!handle) return {};
  return FindObject(player, handle->type(), [&](uint64_t number, const std::string&) { return number == handle->uuid1(); });
}

StatusCode Service::RunMetadata(const Player& player, const RpcRequest& request, Result& result) {
  if (const auto* wish = request.op_as_GetObjectMetadatas()) {
    // The set answers a repeated ID once and puts the answer in ID order; unknown IDs are left out
    // instead of failing the request.
    std::set<std::string> ids;
    for (uint32_t i = 0; wish->id_array() && i < wish->id_array()->size(); i++) ids.insert(wish->id_array()->Get(i)->str());
    ObjectMetadataArrayT found;
    size_t size = 0;
    for (const std::string& id : ids) {
      const Object object = FindObject(player, wish->type(), id);
      if (!object.metadata) continue;
      auto& entry = *found.array.emplace_back(std::make_unique<ObjectMetadataT>());
      entry.id = std::make_unique<ObjectIdT>();
      entry.id->type = wish->type();
      entry.id->id = id;
      entry.metadata = Relay::Get(*object.metadata, wish->key_array());
      for (const auto& pair : entry.metadata) size += pair->key.size() + pair->data.size();
      // No answer is that long.
      if (size > Packets::SIZE_MAX_BYTES) return StatusCode::NotAllowed;
    }
    result.Set(std::move(found));
    return StatusCode::Success;
  }
  if (const auto* wish = request.op_as_GetObjectMetadata()) {
    const Object object = FindObject(player, *wish);
    if (!object.metadata) return StatusCode::NotFound;
    MetadataPairArrayT pairs;
    pairs.array = Relay::Get(*object.metadata, wish->key_array());
    result.Set(std::move(pairs));
    return StatusCode::Success;
  }
  const auto* set = request.op_as_SetObjectMetadata();
  const Object object = set ? FindObject(player, *set) : FindObject(player, *request.op_as_DeleteObjectMetadata());
  if (!object.metadata) return StatusCode::NotFound;
  // Only writing asks for ownership; the two reads above serve any object that can be found.
  if (!object.isOwn) return StatusCode::NotAllowed;
  if (set) return Relay::Set(*object.metadata, *set);
  Relay::Delete(*object.metadata, request.op_as_DeleteObjectMetadata()->key_array());
  return StatusCode::Success;
}

}  // namespace Kelo::Relay
