/*
 * Lets players create, enter, reserve, leave, configure and list stages. RunStages turns creating,
 * entering, moving and reserving into an EnterStageT, which Admit checks and for which it may
 * create the room; Enter or Reserve then ties the player to it. A room in f_rooms is kept while
 * some player of its app stands in it or has it reserved, and head counts are taken afresh from
 * f_players. Leave therefore has to clear player.stage before DropIfEmpty counts.
 */
#include "relay/server/Service.h"

namespace Kelo::Relay {

using namespace kelo::protocol;

namespace {

/// Kept for one player, beside the stage in which he stands.
constexpr size_t MOST_PLACES = 16;

/// Only what is set in the wish.
void Change(StageOptionT& option, StageOptionT wish) {
  const auto change = [](auto& old, auto& value) {
    // A missing option leaves the old value standing; one that is present replaces it even with 0
    // or false, since the pointer is tested and not the value.
    if (value) old = std::move(value);
  };
  change(option.notify_player_leave, wish.notify_player_leave);
  change(option.locked, wish.locked);
  change(option.capacity, wish.capacity);
  change(option.avatar_event_publish_cycle, wish.avatar_event_publish_cycle);
  change(option.findable_in_world, wish.findable_in_world);
  // An empty passphrase counts as not set, so this can replace a passphrase but not remove it.
  if (!wish.passphrase.empty()) option.passphrase = wish.passphrase;
}
// An option absent from the wish fits anything, and one the stage never set counts as 0 or false:
// asking for locked = false finds stages without that option. Values must be equal, so capacity 4
// does not find capacity 8.
bool Fits(const StageOptionT& option, const StageOption* wish) {
  const auto same = [](const auto& value, const auto* wanted) {
    return !wanted || wanted->value() == (value ? value->value : 0);
  };
  return !wish || (same(option.notify_player_leave, wish->notify_player_leave()) && same(option.locked, wish->locked()) &&
                   same(option.capacity, wish->capacity()) && same(option.findable_in_world, wish->findable_in_world()));
}

}  // namespace

StatusCode Service::RunStages(Player& player, const RpcRequest& request, Result& result) {
  switch (request.op_type()) {
    // Their tables are alike. There is one relay, so each stage is unique.
    case Operation::EnterStage:
    case Operation::EnterUniqueStage: return Enter(player, Copy(static_cast<const EnterStage*>(request.op())), result);
    case Operation::ReserveStage: return Reserve(player, Copy(static_cast<const EnterStage*>(request.op())), result);
    case Operation::NewStage: {
      auto wish = Copy(request.op_as_NewStage());
      if (f_rooms.contains({player.app, wish.stage_id})) return StatusCode::AlreadyExists;
      EnterStageT place;
      place.stage_id = wish.stage_id;
      place.stage_option = std::move(wish.stage_option);
      // The maker only gets a reserved place and still has to enter.
      return Reserve(player, place, result);
    }
    case Operation::MoveStage: {
      auto wish = Copy(request.op_as_MoveStage());
      if (player.stage.empty()) return StatusCode::NotFound;
      EnterStageT place;
      place.stage_id = wish.stage_id;
      place.create = wish.create;
      place.passphrase = wish.passphrase;
      place.stage_option = std::move(wish.stage_option);
      return Enter(player, place, result);
    }
    case Operation::LeaveStage: return Leave(player) ? StatusCode::Success : StatusCode::NotFound;
    case Operation::SetStageOption: {
      auto wish = Copy(request.op_as_SetStageOption()).stage_option;
      if (player.stage.empty()) return StatusCode::NotFound;
      Room& room = f_rooms.at({player.app, player.stage});
      // The maker is known by ID, so he keeps this right after leaving and returning, as long as
      // the room lives on.
      if (room.maker != player.id) return StatusCode::NotAllowed;
      if (wish) Change(room.option, std::move(*wish));
      return StatusCode::Success;
    }
    case Operation::GetStages: return ListStages(player, *request.op_as_GetStages(), result);
    case Operation::GetStageOption: {
      if (player.stage.empty()) return StatusCode::NotFound;
      // Taken from Describe rather than from the room, because Describe blanks the passphrase.
      result.Set(StageOptionT(*Describe(player.app, player.stage)->stage_option));
      return StatusCode::Success;
    }
    case Operation::GetStagesInWorld: return FindStages(player, *request.op_as_GetStagesInWorld(), result);
    default: return StatusCode::NotAllowed;
  }
}

// On Success the room exists, perhaps newly made and still without anyone in it. The caller must
// then give the player his place at once, or the room would stay behind with nobody to count for
// it.
StatusCode Service::Admit(const Player& player, const EnterStageT& wish) {
  if (wish.stage_id.empty() || wish.stage_id.size() > LONGEST_NAME) return StatusCode::InvalidMessage;
  // Whoever already holds a place skips passphrase, lock and capacity; his place is in the count
  // already.
  if (player.stage == wish.stage_id || player.reserved.contains(wish.stage_id)) return StatusCode::Success;
  const RoomKey key(player.app, wish.stage_id);
  if (const auto room = f_rooms.find(key); room != f_rooms.end()) {
    const auto& option = room->second.option;
    if (!option.passphrase.empty() && option.passphrase != wish.passphrase) return StatusCode::Unauthorized;
    // Reserved places count as taken: with capacity 4, three inside and one reserved make the
    // stage full. Without the option there is no limit.
    const bool full = option.capacity && CountPlayers(key, true) >= option.capacity->value;
    if (full || (option.locked && option.locked->value)) return StatusCode::NotAllowed;
    return StatusCode::Success;
  }
  if (!wish.create) return StatusCode::NotFound;
  Room& room = f_rooms[key];
  if (wish.stage_option) room.option = *wish.stage_option;
  room.maker = player.id;
  room.number = ++f_lastNumber;
  room.createdAt = static_cast<int32_t>(std::time(nullptr));
  return StatusCode::Success;
}

StatusCode Service::Enter(Player& player, const EnterStageT& wish, Result& result) {
  // Admission comes before Leave, so a refused player stays where he was.
  const StatusCode status = Admit(player, wish);
  if (status != StatusCode::Success) return status;
  if (player.stage != wish.stage_id) {
    Leave(player);
    player.stage = wish.stage_id;
    player.reserved.erase(wish.stage_id);
    for (const Player* other : Others(player)) TellHouse(RelayHouse::News::Met, player.id, other->id);
    auto avatars = f_rooms.at({player.app, player.stage}).avatars.Told();
    if (!avatars.array.empty()) Notify(player, std::move(avatars));
  }
  result.Set(std::move(*Describe(player.app, player.stage)));
  return StatusCode::Success;
}

StatusCode Service::Reserve(Player& player, const EnterStageT& wish, Result& result) {
  // Checked before Admit, which might otherwise create a room that nobody holds. At 16 places even
  // a stage already reserved is refused.
  if (player.reserved.size() >= MOST_PLACES) return StatusCode::NotAllowed;
  const StatusCode status = Admit(player, wish);
  if (status != StatusCode::Success) return status;
  if (player.stage != wish.stage_id) player.reserved.insert(wish.stage_id);
  result.Set(std::move(*Describe(player.app, wish.stage_id)));
  return StatusCode::Success;
}

bool Service::Leave(Player& player) {
  if (player.stage.empty()) return false;
  // Gathered while player.stage still names the old stage; the next line empties it, and later
  // steps take the ID from the room's key.
  const auto stayed = Others(player);
  const auto room = f_rooms.find({player.app, std::exchange(player.stage, {})});
  room->second.avatars.RemoveAllOf(player.number);
  const auto& notify = room->second.option.notify_player_leave;
  if (notify && notify->value) {
    for (const Player* each : stayed) {
      PlayerLeftStageT notice;
      notice.player_id = player.id;
      notice.stage_id = room->first.second;
      Notify(*each, std::move(notice));
    }
  }
  DropIfEmpty(room->first);
  return true;
}

void Service::DropIfEmpty(const RoomKey& key) {
  // The key may be the one inside the map, as in Leave, so erase gets a copy that outlives the
  // node.
  if (CountPlayers(key, true) == 0) f_rooms.erase(RoomKey(key));
}

StatusCode Service::FindStages(const Player& player, const GetStagesInWorld& wish, Result& result) const {
  StageWithServerArrayT found;
  // Only a path of one stage can be found. Anything else, or a limit of 0, gives an empty list
  // with Success.
  if (wish.stage_path() && wish.stage_path()->size() == 1 && wish.limit() > 0) {
    const auto room = f_rooms.find({player.app, wish.stage_path()->Get(0)->str()});
    const auto* findable = room == f_rooms.end() ? nullptr : room->second.option.findable_in_world.get();
    if (findable && findable->value && Fits(room->second.option, wish.stage_option())) {
      auto entry = std::make_unique<StageWithServerT>();
      entry->stage = Describe(player.app, room->first.second);
      entry->server = std::make_unique<ServerT>();
      entry->server->host = player.address.substr(0, player.address.rfind(':'));
      entry->server->port = f_host->address.port;
      entry->server->max_connections = MOST_PLAYERS;
      entry->server->num_connections = f_players.size();
      entry->server->status = ServerStatus::InService;
      found.array.push_back(std::move(entry));
    }
  }
  result.Set(std::move(found));
  return StatusCode::Success;
}

StatusCode Service::ListStages(const Player& player, const GetStages& wish, Result& result) const {
  const std::string place = wish.stage_id() ? wish.stage_id()->str() : player.stage;
  StageSetT set;
  for (const auto& [key, room] : f_rooms) {
    if (key.first != player.app || !IsIn(static_cast<uint32_t>(wish.area_type()), place, key.second)) continue;
    if (!Fits(room.option, wish.stage_option())) continue;
    // The total goes on counting past the limit: with limit 2 and five matches, two stages are
    // described and num_total_stages is 5.
    if (set.num_total_stages++ < wish.limit()) set.stages.push_back(Describe(key.first, key.second));
  }
  result.Set(std::move(set));
  return StatusCode::Success;
}

// The room must exist, as at() throws otherwise.
std::unique_ptr<StageT> Service::Describe(const std::string& app, const std::string& id) const {
  const RoomKey key(app, id);
  const Room& room = f_rooms.at(key);
  auto stage = std::make_unique<StageT>();
  stage->stage_id = id;
  stage->stage_option = std::make_unique<StageOptionT>(room.option);
  stage->stage_option->passphrase.clear();
  stage->handle = Name(ObjectType::Stage, room.number);
  stage->num_players = stage->num_players_in_tree = CountPlayers(key);
  stage->stage_path = {id};
  stage->created_at = room.createdAt;
  return stage;
}

uint32_t Service::CountPlayers(const RoomKey& room, bool withReserved) const {
  return std::ranges::count_if(f_players, [&](const auto& entry) {
    const Player& each = entry.second;
    return each.app == room.first && (each.stage == room.second || (withReserved && each.reserved.contains(room.second)));
  });
}

}  // namespace Kelo::Relay
