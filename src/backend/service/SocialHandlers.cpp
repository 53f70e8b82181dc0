/*
 * Answers the calls between players: friends and requests, blacklists, messages and shared
 * resources. All of it lives in the database; the caller is taken from Backend::Player, and the
 * others come as ids in the parameters. A friendship is stored as two rows, one for each side,
 * written together by BecomeFriends and deleted together by DeleteFriend, so every query can look
 * from one side only. Shared resources are read through FindResources alone, which hides those
 * that have expired. The calls that also save hand the tables to SaveTables before they act.
 */
#include "backend/service/Backend.h"

namespace KvSystem {

using engine::Json;

namespace {

// The first is the least that any player may have, whatever is stored for him; the second is the
// most that SetFriendsLimit accepts.
constexpr int64_t FRIEND_LIMIT = 30, MOST_FRIENDS = 1000;

// One side is enough to count, as each friendship has a row for both players.
int64_t FriendCount(Backend& backend, int64_t player) {
  return backend.database.Number("SELECT COUNT(*) FROM friend WHERE player = ?", player);
}
int64_t FriendLimit(Backend& backend, int64_t player) {
  // A stored limit only matters when it is above 30: with 20 stored the player still has 30, with
  // 50 he has 50.
  return std::max(FRIEND_LIMIT, backend.database.Number("SELECT friend_limit FROM player WHERE id = ?", player));
}

Json Counts(Backend& backend, int64_t player) {
  Json reply;
  reply.Set("friend_count", FriendCount(backend, player));
  // Counts requests received and still open. The reply of SendFriendRequest uses the same name for
  // requests that were sent.
  reply.Set("friend_request_count", backend.database.Number("SELECT COUNT(*) FROM friend_request WHERE receiver = ?", player));
  return reply;
}

/// Both forms in which the game's readers look for the other player.
Json Other(int64_t player, int64_t createdAt) {
  Json friend_, id, entry;
  // The id goes in twice, as target_player_id in the friend and as id in the player. Both dates
  // are the one creation time.
  friend_.Set("target_player_id", player);
  id.Set("id", player);
  for (const char* key : {"created_at", "updated_at"}) {
    friend_.Set(key, createdAt);
    entry.Set(key, createdAt);
  }
  entry.Set("friend", std::move(friend_));
  entry.Set("player", std::move(id));
  return entry;
}

// The query must select the other player first and the time second, as the loop reads the columns
// by position. The values are bound in the order given, and Page gets the complete list.
template <class... Values>
Json List(Backend& backend, const Json& parameters, std::string_view name, std::string_view sql, const Values&... values) {
  std::vector<Json> others;
  auto rows = backend.database.Ask(sql, values...);
  while (rows.Next()) others.push_back(Other(rows.Integer(0), rows.Integer(1)));
  return Page(parameters, name, others);
}

// The second sort key in this and the next two queries settles rows of the same second, so that
// the order, and with it each page, is the same on every call.
Json GetFriends(Backend& backend, const Json& parameters) {
  return List(backend, parameters, "friends",
              "SELECT friend, created_at FROM friend WHERE player = ? ORDER BY created_at, friend", backend.Player());
}
Json GetReceivedRequests(Backend& backend, const Json& parameters) {
  return List(backend, parameters, "friend_requests",
              "SELECT sender, created_at FROM friend_request WHERE receiver = ? ORDER BY created_at, sender", backend.Player());
}
Json GetSentRequests(Backend& backend, const Json& parameters) {
  return List(backend, parameters, "friend_requests",
              "SELECT receiver, created_at FROM friend_request WHERE sender = ? ORDER BY created_at, receiver", backend.Player());
}

// Expects that the two are not friends yet. SendFriendRequest checks it, and AcceptFriendRequest
// can rely on an open request, because requests between friends are refused and those of a new
// pair are deleted here.
void BecomeFriends(Backend& backend, int64_t player, int64_t other) {
  // Both sides must have room, and both are checked before the first write. The two errors tell
  // the caller whose list is full.
  if (FriendCount(backend, player) >= FriendLimit(backend, player)) throw Refusal{TalliskErrorId::FRIEND_LIMIT_EXCEEDED};
  if (FriendCount(backend, other) >= FriendLimit(backend, other))
    throw Refusal{TalliskErrorId::TARGET_PLAYER_FRIEND_LIMIT_EXCEEDED};
  // The numbered values are used twice: one statement writes the friendship as seen from each
  // side.
  backend.database.Run("INSERT INTO friend VALUES(?1, ?2, ?3), (?2, ?1, ?3)", player, other, backend.now);
  // Clears the requests in both directions, so a pair is not left both befriended and asking.
  backend.database.Run("DELETE FROM friend_request WHERE (sender = ?1 AND receiver = ?2) OR (sender = ?2 AND receiver = ?1)",
                       player, other);
}

Json SendFriendRequest(Backend& backend, const Json& parameters) {
  const int64_t player = backend.Player(), other = parameters["id"].AsInteger();
  // Binds the caller first and the other player second in every query below, so the place of each
  // question mark decides who is meant.
  const auto exists = [&](std::string_view sql) { return backend.database.Number(sql, player, other) != 0; };
  // Asking oneself is refused like asking a player who does not exist. The query needs only the
  // second id; its test of ?1 merely gives the first one a place.
  if (other == player || !exists("SELECT 1 FROM player WHERE ?1 <> 0 AND id = ?2"))
    throw Refusal{TalliskErrorId::PLAYER_NOT_FOUND};
  // The order of the checks from here on decides which error is told when several would apply.
  if (exists("SELECT 1 FROM friend WHERE player = ? AND friend = ?")) throw Refusal{TalliskErrorId::ALREADY_BECOME_FRIEND};
  if (exists("SELECT 1 FROM friend_request WHERE sender = ? AND receiver = ?"))
    throw Refusal{TalliskErrorId::ALREADY_SENT_FRIEND_REQUEST};
  // First the caller's own blacklist, then that of the other player with the roles exchanged. Each
  // has its own error.
  if (exists("SELECT 1 FROM blacklist WHERE player = ?1 AND blocked = ?2"))
    throw Refusal{TalliskErrorId::ALREADY_BLOCKED_FRIEND_REQUEST};
  if (exists("SELECT 1 FROM blacklist WHERE blocked = ?1 AND player = ?2"))
    throw Refusal{TalliskErrorId::FRIEND_REQUEST_FORBIDDEN};
  // The other player has asked already, so a second request would cross the first. With
  // autoAcception the two become friends at once, provided both have room; without it the caller
  // is told to look at what he received.
  if (exists("SELECT 1 FROM friend_request WHERE receiver = ?1 AND sender = ?2")) {
    if (!parameters["autoAcception"].AsBool()) throw Refusal{TalliskErrorId::ALREADY_RECEIVED_FRIEND_REQUEST};
    BecomeFriends(backend, player, other);
  } else {
    // Friend limits are not looked at for a plain request. They count when it is accepted.
    backend.database.Run("INSERT INTO friend_request VALUES(?, ?, ?)", player, other, backend.now);
  }
  Json reply;
  // After an automatic acceptance nothing was added to the requests sent, so this number does not
  // rise.
  reply.Set("friend_request_count", backend.database.Number("SELECT COUNT(*) FROM friend_request WHERE sender = ?", player));
  return reply;
}

Json AcceptFriendRequest(Backend& backend, const Json& parameters) {
  const int64_t player = backend.Player(), other = parameters["id"].AsInteger();
  // The other player must be the sender: a player cannot accept a request that he sent himself.
  if (backend.database.Number("SELECT 1 FROM friend_request WHERE sender = ? AND receiver = ?", other, player) == 0)
    throw Refusal{TalliskErrorId::FRIEND_REQUEST_NOT_FOUND};
  BecomeFriends(backend, player, other);
  return Counts(backend, player);
}

Json RefuseFriendRequest(Backend& backend, const Json& parameters) {
  // The number of deleted rows doubles as the check whether there was such a request, which saves
  // a query beforehand.
  if (backend.database.Run("DELETE FROM friend_request WHERE sender = ? AND receiver = ?", parameters["id"].AsInteger(),
                           backend.Player()) == 0)
    throw Refusal{TalliskErrorId::FRIEND_REQUEST_NOT_FOUND};
  return Counts(backend, backend.Player());
}

Json RefuseFriendsRequest(Backend& backend, const Json& parameters) {
  // Ids without an open request are passed over here, while the single call above refuses them.
  for (const Json& id : parameters["player_ids"].Items())
    backend.database.Run("DELETE FROM friend_request WHERE sender = ? AND receiver = ?", id.AsInteger(), backend.Player());
  return Counts(backend, backend.Player());
}

Json DeleteFriendRequest(Backend& backend, const Json& parameters) {
  // Withdraws a request that the caller sent, so the columns are the other way round than in
  // RefuseFriendRequest. The counts in the reply are those of received requests and do not change
  // by it.
  if (backend.database.Run("DELETE FROM friend_request WHERE sender = ? AND receiver = ?", backend.Player(),
                           parameters["id"].AsInteger()) == 0)
    throw Refusal{TalliskErrorId::FRIEND_REQUEST_NOT_FOUND};
  return Counts(backend, backend.Player());
}

Json DeleteFriend(Backend& backend, const Json& parameters) {
  const int64_t player = backend.Player();
  // Deletes both rows of the friendship at once. Deleting only one would leave a friend whom just
  // one of the two can see.
  if (backend.database.Run("DELETE FROM friend WHERE (player = ?1 AND friend = ?2) OR (player = ?2 AND friend = ?1)", player,
                           parameters["id"].AsInteger()) == 0)
    throw Refusal{TalliskErrorId::FRIEND_NOT_FOUND};
  return Counts(backend, player);
}

Json GetFriendsLimit(Backend& backend, const Json&) {
  Json reply;
  reply.Set("friend_limit", FriendLimit(backend, backend.Player()));
  // The time of this call; when the limit was really changed is not kept.
  reply.Set("updated_at", backend.now);
  return reply;
}

Json SetFriendsLimit(Backend& backend, int64_t limit) {
  const int64_t player = backend.Player();
  if (limit > MOST_FRIENDS) throw Refusal{TalliskErrorId::SYSTEM_FRIENDS_LIMIT_EXCEEDED};
  // A player with 40 friends may set 40 up to 1000, but not 39. Nobody loses a friend through a
  // new limit.
  if (limit < FriendCount(backend, player)) throw Refusal{TalliskErrorId::CANNOT_LOWER_FRIENDS_LIMIT};
  backend.database.Run("UPDATE player SET friend_limit = ? WHERE id = ?", limit, player);
  // Reads the limit back through FriendLimit, so the reply shows the value in force: storing 10 is
  // answered with 30.
  return GetFriendsLimit(backend, {});
}
// Shares its name with the function above; the type of the last argument picks the right one, and
// only this form fits the table of handlers.
Json SetFriendsLimit(Backend& backend, const Json& parameters) {
  return SetFriendsLimit(backend, parameters["friendLimit"].AsInteger());
}
// The limit has another parameter name here than in the plain call. The tables are handed over
// before the limit is checked, and the reply is that of the limit alone.
Json SetFriendsLimitAndSave(Backend& backend, const Json& parameters) {
  SaveTables(backend, parameters["names"], parameters["playerData"].AsText(), parameters["replace"].AsBool());
  return SetFriendsLimit(backend, parameters["limit"].AsInteger());
}

Json GetBlacklist(Backend& backend, const Json& parameters) {
  std::vector<Json> entries;
  auto rows = backend.database.Ask("SELECT blocked, created_at FROM blacklist WHERE player = ? ORDER BY created_at, blocked",
                                   backend.Player());
  while (rows.Next()) {
    Json entry;
    entry.Set("player_id", rows.Integer(0));
    entry.Set("created_at", rows.Integer(1));
    entry.Set("created_by", 0);
    entries.push_back(std::move(entry));
  }
  return Page(parameters, "player_blacklist", entries);
}

Json AddToBlacklist(Backend& backend, const Json& parameters) {
  // Blocking someone again changes nothing and keeps the first date. Only the blacklist is
  // touched: a friendship or an open request between the two stays.
  for (const Json& id : parameters["playerIds"].Items())
    backend.database.Run("INSERT OR IGNORE INTO blacklist VALUES(?, ?, ?)", backend.Player(), id.AsInteger(), backend.now);
  return Json::Object();
}

Json RemoveFromBlacklist(Backend& backend, const Json& parameters) {
  for (const Json& id : parameters["playerIds"].Items())
    backend.database.Run("DELETE FROM blacklist WHERE player = ? AND blocked = ?", backend.Player(), id.AsInteger());
  return Json::Object();
}

Json IsOnBlacklistOf(Backend& backend, const Json& parameters) {
  Json reply;
  // The question is about the caller: the list belongs to the player in the request, and the
  // caller is looked for among the blocked.
  reply.Set("blacklisted", backend.database.Number("SELECT 1 FROM blacklist WHERE player = ? AND blocked = ?",
                                                   parameters["playerId"].AsInteger(), backend.Player()) != 0);
  return reply;
}

Json GetMessageQueues(Backend& backend, const Json& parameters) {
  // Without a label in the request this is true and switches the label condition in the query off,
  // so one query serves both cases.
  const bool any = parameters["label"].IsNull();
  // The newest messages come first, 30 unless ipp asks for another number, and that is kept
  // between 1 and 1000.
  auto rows = backend.database.Ask(
      "SELECT id, sender, message, created_at, server_delete, label FROM message WHERE receiver = ?"
      " AND (? OR label = ?) ORDER BY id DESC LIMIT ?",
      backend.Player(), any, parameters["label"].AsInteger(), std::clamp<int64_t>(parameters["ipp"].AsInteger(30), 1, 1000));
  Json messages = Json::List(), reply;
  while (rows.Next()) {
    Json message;
    message.Set("id", rows.Integer(0));
    message.Set("from_player_id", rows.Integer(1));
    // The text is sent as a JSON value and not as a string. One that cannot be parsed becomes an
    // empty object, so it does not spoil the rest of the list.
    message.Set("message", Json::Parse(rows.Text(2)).value_or(Json::Object()));
    message.Set("created_at", rows.Integer(3));
    // The flag is only passed on. Reading deletes nothing; messages go when DeleteMessageQueues
    // names them.
    message.Set("server_delete_flag", rows.Integer(4) != 0);
    if (!rows.IsNull(5)) message.Set("label", rows.Integer(5));
    messages.Append(std::move(message));
  }
  reply.Set("message_queues", std::move(messages));
  return reply;
}

/// The sender is whoever is logged in, whatever the message says.
Json SendMessageQueues(Backend& backend, const Json& parameters) {
  const int64_t player = backend.Player();
  const auto message = Json::Parse(parameters["message"].AsText());
  if (!message || !message->IsObject()) throw Refusal{TalliskErrorId::MESSAGE_JSON_PARSE_ERROR};
  // Written once before the loop, so all receivers get the same text.
  const std::string text = WriteForOthers(*message, 10'000);
  // Stays empty when the request has no label, so that a message without one is not mistaken for
  // one with label 0.
  std::optional<int64_t> label;
  if (!parameters["label"].IsNull()) label = parameters["label"].AsInteger();
  for (const Json& id : parameters["playerIds"].Items()) {
    // The receivers are handled one after another. An id that is the caller's own or unknown
    // refuses the request, while the two cases below just skip that receiver and go on with the
    // next.
    if (id.AsInteger() == player) throw Refusal{TalliskErrorId::DONT_SEND_SELF_MESSAGE_QUEUE};
    if (backend.database.Number("SELECT 1 FROM player WHERE id = ?", id.AsInteger()) == 0)
      throw Refusal{TalliskErrorId::PLAYER_ID_NOT_FOUND};
    // Who has been blocked is not heard, and does not hear of it.
    if (backend.database.Number("SELECT 1 FROM blacklist WHERE player = ? AND blocked = ?", id.AsInteger(), player) != 0) continue;
    // Nobody has more than that to say to one player in a day.
    constexpr int64_t MOST_A_DAY = 30, DAY = 86400;
    // The day is the last 86,400 seconds, not a calendar day, and each pair of sender and receiver
    // has its own count. With 29 found the message goes out as the thirtieth; with 30 it is
    // dropped and the sender is not told.
    const int64_t said = backend.database.Number("SELECT COUNT(*) FROM message WHERE receiver = ? AND sender = ? AND created_at > ?",
                                                 id.AsInteger(), player, backend.now - DAY);
    if (said >= MOST_A_DAY) continue;
    backend.database.Run(
        "INSERT INTO message(receiver, sender, message, label, server_delete, created_at) VALUES(?, ?, ?, ?, ?, ?)",
        id.AsInteger(), player, text, label, parameters["serverDeleteFlag"].AsBool(), backend.now);
  }
  return Json::Object();
}

Json DeleteMessageQueues(Backend& backend, const Json& parameters) {
  const int64_t player = backend.Player();
  // The receiver in the condition limits this to the caller's own messages. Ids of others or of
  // messages long gone delete nothing and raise no error.
  for (const Json& id : parameters["ids"].Items())
    backend.database.Run("DELETE FROM message WHERE id = ? AND receiver = ?", id.AsInteger(), player);
  Json reply;
  reply.Set("message_queue_count", backend.database.Number("SELECT COUNT(*) FROM message WHERE receiver = ?", player));
  return reply;
}

// Wraps another handler into a save: the tables are handed over, then ACTION runs on the same
// parameters, and the SaveReply taken afterwards is laid over its reply. Where both have a member
// of one name, that of the SaveReply wins.
template <Handler ACTION>
Json AndSave(Backend& backend, const Json& parameters) {
  // These two have no switch: their tables come whole or as changes, and show which.
  const std::string& tables = parameters["playerSaveData"].AsText();
  const auto parsed = Json::Parse(tables);
  // One table given as an object is enough to replace: {"a": {}} does, {"a": []} does not. Text
  // that cannot be parsed counts as no replacement and is still passed to SaveTables.
  const bool replace = parsed && std::ranges::any_of(parsed->Members(), [](const auto& table) { return table.value.IsObject(); });
  SaveTables(backend, parameters["names"], tables, replace);
  Json reply = ACTION(backend, parameters);
  // Kept in a variable because the loop walks its members by reference; they have to live until it
  // ends.
  const Json saved = SaveReply(backend);
  for (const engine::JsonMember& member : saved.Members()) reply.Set(member.name, member.value);
  return reply;
}

// Resources that several players read and send messages to

/// Nobody sees one whose time is over.
template <class Value>
void FindResources(Backend& backend, Json& resources, std::string_view condition, const Value& value, int64_t type = 0) {
  // The condition becomes part of the query text, so it must be a constant from this code, with
  // anything from a request bound as ?2 or ?3. It follows an AND, so an OR in it would need
  // brackets. Three values are bound each time; a condition without a type therefore says "?3 =
  // 0", which is true for the default.
  auto rows = backend.database.Ask("SELECT id, player, type, value, created_at, updated_at, expired_at, unique_key FROM shared_resource"
                                   " WHERE expired_at > ?1 AND " + std::string(condition), backend.now, value, type);
  while (rows.Next()) {
    Json resource;
    // Runs through the columns in the order of the SELECT, three numbers, the value, three times
    // and then the unique key in column 7. A change to the query has to be made in these lists as
    // well.
    int column = 0;
    for (const char* key : {"id", "player_id", "type"}) resource.Set(key, rows.Integer(column++));
    resource.Set("value", rows.Text(column++));
    for (const char* key : {"created_at", "updated_at", "expired_at"}) resource.Set(key, rows.Integer(column++));
    if (!rows.IsNull(column)) resource.Set("unique_key", rows.Text(column));
    resources.Append(std::move(resource));
  }
}

// Also serves as the check that a resource exists: unknown and expired ones are refused alike.
Json OneResource(Backend& backend, int64_t id) {
  Json found = Json::List(), reply;
  FindResources(backend, found, "id = ?2 AND ?3 = 0", id);
  if (found.Size() == 0) throw Refusal{TalliskErrorId::SHARED_RESOURCE_NOT_FOUND};
  reply.Set("shared_resource", found.Items().front());
  return reply;
}

// Makes one query for each wanted entry, so the result follows the order of the request and an
// ORDER BY only sorts within one entry. Entries without a match are left out silently, and one
// named twice is told twice.
Json Resources(Backend& backend, const Json& wanted, std::string_view condition, int64_t type = 0) {
  Json found = Json::List(), reply;
  for (const Json& each : wanted.Items()) {
    // Text and numbers are bound as what they are, so a unique key is compared as text and an id
    // as a number.
    if (each.IsText()) FindResources(backend, found, condition, each.AsText(), type);
    else FindResources(backend, found, condition, each.AsInteger(), type);
  }
  reply.Set("shared_resources", std::move(found));
  return reply;
}

Json CreateResource(Backend& backend, const Json& parameters) {
  // At least one second, so that the new resource is not expired already when OneResource reads it
  // back below; the upper bound keeps the sum with the present time small.
  const int64_t type = parameters["type"].AsInteger(),
                seconds = std::clamp<int64_t>(parameters["effectiveSeconds"].AsInteger(), 1, INT32_MAX);
  std::optional<std::string> key;
  if (parameters["uniqueKey"].IsText()) {
    key = parameters["uniqueKey"].AsText();
    // An expired resource is hidden but its row remains and would keep the key taken. The
    // comparison is the exact opposite of the one in FindResources: what ends at this very second
    // is gone for readers and makes room here.
    backend.database.Run("DELETE FROM shared_resource WHERE type = ? AND unique_key = ? AND expired_at <= ?", type, *key,
                         backend.now);
    // Keys are unique within a type only; the same key may be used again under another type.
    if (backend.database.Number("SELECT 1 FROM shared_resource WHERE type = ? AND unique_key = ?", type, *key) != 0)
      throw Refusal{TalliskErrorId::ALREADY_CREATED_SHARED_RESOURCE};
  }
  // The fourth value fills both created_at and updated_at. Without a unique key an empty value is
  // bound for it.
  backend.database.Run(
      "INSERT INTO shared_resource(player, type, value, created_at, updated_at, expired_at, unique_key) VALUES(?1, ?2, ?3, ?4, "
      "?4, ?5, ?6)",
      backend.Player(), type, parameters["resourceValue"].AsText(), backend.now, backend.now + seconds, key);
  return OneResource(backend, backend.database.LastId());
}

Json GetResourcesByIds(Backend& backend, const Json& parameters) {
  return Resources(backend, parameters["resourceIds"], "id = ?2 AND ?3 = 0");
}
Json GetResourcesByPlayerIds(Backend& backend, const Json& parameters) {
  return Resources(backend, parameters["playerIds"], "player = ?2 AND ?3 = 0 ORDER BY id");
}
// The type comes from the request along with the keys, since a key alone may stand for several
// resources.
Json GetResourcesByUniqueKeys(Backend& backend, const Json& parameters) {
  return Resources(backend, parameters["uniqueKeys"], "unique_key = ?2 AND type = ?3", parameters["type"].AsInteger());
}

/// Finds resources by their value or its beginning, the latest first.
Json SearchResources(Backend& backend, const Json& parameters) {
  constexpr int64_t BEGINS_WITH = 1;
  // The beginning is compared with substr and not with a pattern, so % or _ in the wanted text are
  // plain characters. Every searchOp other than 1 asks for the whole value.
  const std::string_view condition = parameters["searchOp"].AsInteger() == BEGINS_WITH
                                         ? "substr(value, 1, length(?2)) = ?2 AND type = ?3 ORDER BY updated_at DESC, id DESC"
                                         : "value = ?2 AND type = ?3 ORDER BY updated_at DESC, id DESC";
  Json found = Json::List();
  FindResources(backend, found, condition, parameters["resourceValue"].AsText(), parameters["type"].AsInteger());
  return Page(parameters, "shared_resources", found.Items());
}

Json ResourceMessage(int64_t id, int64_t resource, int64_t player, const std::string& value, int64_t createdAt) {
  Json message;
  message.Set("id", id);
  message.Set("shared_resource_id", resource);
  message.Set("player_id", player);
  message.Set("value", value);
  message.Set("created_at", createdAt);
  return message;
}

Json SendResourceMessage(Backend& backend, const Json& parameters) {
  const int64_t id = parameters["resourceId"].AsInteger();
  // Called only for its refusal: nothing may be sent to a resource that is missing or expired. Who
  // created it is not asked, so any player with the id can write.
  OneResource(backend, id);
  const std::string value = parameters["messageValue"].AsText();
  backend.database.Run("INSERT INTO shared_resource_message(resource, player, value, created_at) VALUES(?, ?, ?, ?)", id,
                       backend.Player(), value, backend.now);
  // The id must be read before any other row is inserted, as LastId speaks of the latest
  // insertion.
  Json message = ResourceMessage(backend.database.LastId(), id, backend.Player(), value, backend.now);
  // A message counts as a change of the resource, which moves it to the front in SearchResources.
  // The resource is read again afterwards, so that the reply carries the new time.
  backend.database.Run("UPDATE shared_resource SET updated_at = ? WHERE id = ?", backend.now, id);
  Json reply = OneResource(backend, id);
  reply.Set("message", std::move(message));
  return reply;
}

Json SendResourceMessageAndSave(Backend& backend, const Json& parameters) {
  SaveTables(backend, parameters["names"], parameters["playerData"].AsText(), parameters["replace"].AsBool());
  Json reply = SaveReply(backend);
  // Takes only the resource over into the reply; the message that SendResourceMessage tells as
  // well is dropped. The SaveReply is made before the message is sent here, other than in AndSave.
  reply.Set("shared_resource", SendResourceMessage(backend, parameters)["shared_resource"]);
  return reply;
}

/// The latest first.
Json GetResourceMessages(Backend& backend, const Json& parameters) {
  const int64_t id = parameters["resourceId"].AsInteger();
  // Read first, so that the messages of an expired resource are refused although their rows may
  // still be there. The same copy goes into the reply.
  const Json resource = OneResource(backend, id);
  std::vector<Json> messages;
  auto rows = backend.database.Ask(
      "SELECT id, player, value, created_at FROM shared_resource_message WHERE resource = ? ORDER BY id DESC", id);
  while (rows.Next())
    messages.push_back(ResourceMessage(rows.Integer(0), id, rows.Integer(1), rows.Text(2), rows.Integer(3)));
  Json reply = Page(parameters, "messages", messages);
  reply.Set("shared_resource", resource["shared_resource"]);
  return reply;
}

}  // namespace

std::span<const HandlerEntry> SocialHandlers() {
  // The two calls that create a resource share one function, which goes by whether a unique key
  // was sent. The two AndSave entries are separate functions made from the template. The table is
  // static, as the span only points at it.
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskFriendGetFriends", GetFriends},
      {"TalliskFriendGetReceivedRequests", GetReceivedRequests},
      {"TalliskFriendGetSentRequests", GetSentRequests},
      {"TalliskFriendSendFriendRequest", SendFriendRequest},
      {"TalliskFriendAcceptFriendRequest", AcceptFriendRequest},
      {"TalliskFriendRefuseFriendRequest", RefuseFriendRequest},
      {"TalliskFriendRefuseFriendsRequest", RefuseFriendsRequest},
      {"TalliskFriendDeleteFriendRequest", DeleteFriendRequest},
      {"TalliskFriendDeleteFriend", DeleteFriend},
      {"TalliskFriendGetFriendsLimit", GetFriendsLimit},
      {"TalliskFriendSetFriendsLimit", SetFriendsLimit},
      {"TalliskFriendSetFriendsLimitAndSave", SetFriendsLimitAndSave},
      {"TalliskPlayerBlacklistGetBlacklist", GetBlacklist},
      {"TalliskPlayerBlacklistAddToBlacklist", AddToBlacklist},
      {"TalliskPlayerBlacklistRemoveFromBlacklist", RemoveFromBlacklist},
      {"TalliskPlayerBlacklistIsOnBlacklistOf", IsOnBlacklistOf},
      {"TalliskMessageQueueGetMessageQueues", GetMessageQueues},
      {"TalliskMessageQueueSendMessageQueues", SendMessageQueues},
      {"TalliskMessageQueueDeleteMessageQueues", DeleteMessageQueues},
      {"TalliskMessageQueueSendMessageQueuesAndSave", AndSave<SendMessageQueues>},
      {"TalliskMessageQueueDeleteMessageQueuesAndSave", AndSave<DeleteMessageQueues>},
      {"TalliskSharedResourceCreateResource", CreateResource},
      {"TalliskSharedResourceCreateResourceWithUniqueKey", CreateResource},
      {"TalliskSharedResourceGetResourcesByIds", GetResourcesByIds},
      {"TalliskSharedResourceGetResourcesByPlayerIds", GetResourcesByPlayerIds},
      {"TalliskSharedResourceGetResourcesByUniqueKeys", GetResourcesByUniqueKeys},
      {"TalliskSharedResourceSearchResources", SearchResources},
      {"TalliskSharedResourceGetMessages", GetResourceMessages},
      {"TalliskSharedResourceSendMessage", SendResourceMessage},
      {"TalliskSharedResourceSendMessageAndSave", SendResourceMessageAndSave},
  };
  return HANDLERS;
}

}  // namespace KvSystem
