#include "backend/service/Backend.h"

#include "backend/sdk/TalliskLibrary.h"
#include "engine/Encoding.h"
#include "engine/OrderedMap.h"
#include "engine/World.h"
#include "relay/LoginToken.h"

#include <openssl/sha.h>

#include <algorithm>

namespace KvSystem {

using engine::Json;

namespace {

/// A change of the tables gets a line of its own here; files of older versions run through those they lack.
constexpr const char* SCHEMA[] = {
    "CREATE TABLE meta(name TEXT PRIMARY KEY, value INTEGER) WITHOUT ROWID",
    "CREATE TABLE player(id INTEGER PRIMARY KEY AUTOINCREMENT, created_at INTEGER, updated_at INTEGER, friend_limit INTEGER DEFAULT 0)",
    "CREATE TABLE device(secret TEXT PRIMARY KEY, player INTEGER REFERENCES player) WITHOUT ROWID",
    "CREATE TABLE player_key(udkey TEXT, zqkey TEXT, player INTEGER REFERENCES player, PRIMARY KEY(udkey, zqkey)) WITHOUT ROWID",
    "CREATE TABLE player_row(player INTEGER REFERENCES player, name TEXT, id INTEGER, json TEXT, PRIMARY KEY(player, name, id)) WITHOUT ROWID",
    "CREATE TABLE schema_marker(player INTEGER REFERENCES player, name TEXT, value TEXT, PRIMARY KEY(player, name)) WITHOUT ROWID",
    "CREATE TABLE balance(player INTEGER REFERENCES player, currency INTEGER, free INTEGER, paid INTEGER, PRIMARY KEY(player, currency),"
    " CHECK(free >= 0 AND paid >= 0)) WITHOUT ROWID",
    "CREATE TABLE inventory(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER REFERENCES player, message TEXT, item_name TEXT,"
    " item_value INTEGER, item_type INTEGER, item_count INTEGER, type INTEGER, item_set_name TEXT, created_at INTEGER, received_at INTEGER)",
    "CREATE TABLE payment(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER REFERENCES player, product INTEGER, currency INTEGER,"
    " quantity INTEGER, price INTEGER, created_at INTEGER)",
    "CREATE TABLE achievement(player INTEGER REFERENCES player, key TEXT, received_at INTEGER, PRIMARY KEY(player, key)) WITHOUT ROWID",
    "CREATE TABLE last_action(player INTEGER PRIMARY KEY REFERENCES player, request TEXT, reply TEXT)",
    "CREATE TABLE friend(player INTEGER REFERENCES player, friend INTEGER REFERENCES player, created_at INTEGER, PRIMARY KEY(player, friend))"
    " WITHOUT ROWID",
    "CREATE TABLE friend_request(sender INTEGER REFERENCES player, receiver INTEGER REFERENCES player, created_at INTEGER,"
    " PRIMARY KEY(sender, receiver)) WITHOUT ROWID",
    "CREATE TABLE blacklist(player INTEGER REFERENCES player, blocked INTEGER, created_at INTEGER, PRIMARY KEY(player, blocked)) WITHOUT ROWID",
    "CREATE TABLE message(id INTEGER PRIMARY KEY AUTOINCREMENT, receiver INTEGER REFERENCES player, sender INTEGER, message TEXT, label INTEGER,"
    " server_delete INTEGER, created_at INTEGER)",
    "CREATE TABLE ranking_score(ranking INTEGER, player INTEGER REFERENCES player, score REAL, extra TEXT, updated_at INTEGER,"
    " rewarded INTEGER DEFAULT 0, PRIMARY KEY(ranking, player)) WITHOUT ROWID",
    "CREATE TABLE push_token(player INTEGER REFERENCES player, token TEXT, PRIMARY KEY(player, token)) WITHOUT ROWID",
    "CREATE INDEX inventory_of_player ON inventory(player, received_at)",
    "CREATE INDEX payment_of_player ON payment(player, product)",
    "CREATE TABLE store_payment(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER REFERENCES player, product INTEGER, price INTEGER,"
    " created_at INTEGER, delivered_at INTEGER)",
    "CREATE TABLE event_log(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, event TEXT, json TEXT)",
    "CREATE TABLE account(id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT UNIQUE COLLATE NOCASE, salt TEXT, hash TEXT)",
    "CREATE TABLE device_key(id INTEGER PRIMARY KEY AUTOINCREMENT, udkey TEXT UNIQUE, account INTEGER REFERENCES account, successor TEXT)",
    "CREATE TABLE game_key(id INTEGER PRIMARY KEY AUTOINCREMENT, zqkey TEXT UNIQUE, udkey TEXT REFERENCES device_key(udkey))",
    "CREATE TABLE shared_resource(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER REFERENCES player, type INTEGER, value TEXT,"
    " created_at INTEGER, updated_at INTEGER, expired_at INTEGER, unique_key TEXT, UNIQUE(type, unique_key))",
    "CREATE TABLE shared_resource_message(id INTEGER PRIMARY KEY AUTOINCREMENT, resource INTEGER REFERENCES shared_resource ON DELETE CASCADE,"
    " player INTEGER, value TEXT, created_at INTEGER)",
    "CREATE TABLE signing_key(secret TEXT)",
    "CREATE TABLE passphrase(digest TEXT PRIMARY KEY, player INTEGER UNIQUE REFERENCES player, expired_at INTEGER) WITHOUT ROWID",
    // Months since the year 0.
    "ALTER TABLE player ADD COLUMN birth_month INTEGER",
    "CREATE TABLE login_bonus(player INTEGER REFERENCES player, bonus INTEGER, count INTEGER, received_at INTEGER, PRIMARY KEY(player, bonus))"
    " WITHOUT ROWID",
    "CREATE TABLE step_up_lot(player INTEGER REFERENCES player, key TEXT, total INTEGER, PRIMARY KEY(player, key)) WITHOUT ROWID",
    "CREATE TABLE cloud_save(zqkey TEXT PRIMARY KEY, data TEXT, modified INTEGER) WITHOUT ROWID",
    "ALTER TABLE device ADD COLUMN active INTEGER DEFAULT 0",
    // By the device's clock, and by the service's own.
    "ALTER TABLE player ADD COLUMN seen_at INTEGER",
    "ALTER TABLE player ADD COLUMN returned_at INTEGER DEFAULT 0",
    // Whoever has not played since these columns came was there last when he saved.
    "UPDATE player SET seen_at = updated_at - (SELECT value FROM meta WHERE name = 'clock_offset') WHERE seen_at IS NULL",
};

/// What calls look for beside the rows' own keys. Without these each of them reads a whole table, and the more players there are
/// the longer everybody waits. Older versions keep them up to date as well.
constexpr const char* INDEXES[] = {
    "device_of_player ON device(player)",
    "key_of_player ON player_key(player)",
    "account_of_name ON account(plain_name(name))",
    "key_of_account ON device_key(account)",
    "key_of_device ON game_key(udkey)",
    "request_to_player ON friend_request(receiver)",
    "message_to_player ON message(receiver)",
    "message_of_player ON message(sender, receiver, created_at)",
    "store_payment_of_player ON store_payment(player)",
    "player_by_date ON player(updated_at)",
    "score_of_ranking ON ranking_score(ranking, score)",
};

/// By which texts teams are found, in their plain form. Whoever writes a team writes them anew.
constexpr const char* TEAM_TEXTS[] = {
    "CREATE TABLE IF NOT EXISTS team_text(player INTEGER, id INTEGER, key TEXT, text TEXT, PRIMARY KEY(player, id, key)) WITHOUT ROWID",
    "CREATE INDEX IF NOT EXISTS player_of_team_text ON team_text(key, text, player)",
    "CREATE TRIGGER IF NOT EXISTS team_is_gone AFTER DELETE ON player_row WHEN OLD.name = 'MultiBattle' BEGIN"
    " DELETE FROM team_text WHERE player = OLD.player AND id = OLD.id; END",
    "CREATE TRIGGER IF NOT EXISTS team_is_written AFTER INSERT ON player_row WHEN NEW.name = 'MultiBattle' BEGIN"
    " DELETE FROM team_text WHERE player = NEW.player AND id = NEW.id;"
    " INSERT INTO team_text SELECT NEW.player, NEW.id, key, plain_name(value) FROM json_each(NEW.json)"
    " WHERE key IN ('groupValue', 'friendSearchName', 'friendSearchRecommendation') AND value <> ''; END",
};

const Handler* FindHandler(std::string_view entry) {
  static const auto HANDLERS = [] {
    engine::OrderedMap<std::string, Handler> handlers;
    for (const auto& topic : {AccountHandlers(), PlayerDataHandlers(), ShopHandlers(), GiftHandlers(), StoreHandlers(),
                              SocialHandlers(), RankingHandlers(), SiteHandlers(), Q7iDHandlers()})
      for (const HandlerEntry& each : topic) handlers.Add(each.name, each.handler);
    return handlers;
  }();
  return HANDLERS.Find(entry);
}

bool IsWithin(const Json& json, size_t levels) {
  const auto within = [levels](const Json& each) { return levels > 0 && IsWithin(each, levels - 1); };
  return std::ranges::all_of(json.Items(), within) && std::ranges::all_of(json.Members(), within, &engine::JsonMember::value);
}

/// The first moment from `start` on at which the service shows the hour and the day of the week of the player's own clock.
/// Otherwise each new day would come just when he plays.
int64_t FindMoment(int64_t start, int64_t unixTime) {
  constexpr int64_t WEEK = 7 * 86400, SERVICE_ZONE = 9 * 3600;
  const int64_t zone = engine::World::exists() ? engine::World::Current().clock().source().UtcOffsetSeconds() : SERVICE_ZONE;
  const int64_t ahead = (unixTime + zone - SERVICE_ZONE - start) % WEEK;
  return start + (ahead < 0 ? ahead + WEEK : ahead);
}

/// Comes beside all other saves, also between one whose answer got lost and its second try.
bool IsHeartbeat(const Json& parameters) {
  const Json& names = parameters["names"];
  return names.Size() == 1 && names[size_t{0}].AsText() == "RegularlyUpdate";
}

}  // namespace

std::string Digest(std::string_view text) {
  uint8_t digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest);
  return engine::ToHex(digest);
}

std::string WriteForOthers(const Json& json, size_t longest) {
  constexpr size_t MOST_LEVELS = 64;
  std::string text = IsWithin(json, MOST_LEVELS) ? json.Write() : "";
  if (text.empty() || text.size() > longest) throw Refusal{TalliskErrorId::ILLEGAL_ARGUMENT};
  return text;
}

const Json* Catalogue::Find(std::string_view list, std::string_view key, const Json& value) const {
  for (const Json& entry : json[list].Items())
    if (entry[key] == value) return &entry;
  return nullptr;
}

Backend::Backend(const std::string& file, const std::string& device, Catalogue catalogue)
    : database(file), catalogue(std::move(catalogue)) {
  SetDevice(device);
  Database::Transaction transaction(database);
  int64_t version = database.Number("PRAGMA user_version");
  if (version > std::ssize(SCHEMA)) throw DatabaseError("the file is of a newer version", DatabaseError::Kind::Newer);
  if (version < std::ssize(SCHEMA)) {
    for (; version < std::ssize(SCHEMA); version++) database.Run(SCHEMA[version]);
    database.Run("PRAGMA user_version = " + std::to_string(version));
  }
  for (const char* index : INDEXES) database.Run("CREATE INDEX IF NOT EXISTS " + std::string(index));
  for (const char* part : TEAM_TEXTS) database.Run(part);
  if (database.Number("SELECT MAX(player) FROM team_text") == 0)
    database.Run("INSERT OR REPLACE INTO player_row SELECT * FROM player_row WHERE name = 'MultiBattle' AND json_valid(json)");
  // Older versions kept the secret itself. A digest is none, whoever has read it in the file.
  if (!device.starts_with("sha256:"))
    database.Run("UPDATE OR REPLACE device SET secret = ? WHERE secret = ?", f_device, device);
  SettleNeighbours(*this);
  if (database.Number("SELECT COUNT(*) FROM signing_key") == 0)
    database.Run("INSERT INTO signing_key VALUES(?)", Kelo::LoginToken::MakeSecret());
  if (Database::Rows key = database.Ask("SELECT secret FROM signing_key"); key.Next()) f_signingKey = key.Text(0);
  transaction.Commit();
}

void Backend::SetDevice(std::string_view secret) { f_device = "sha256:" + Digest(secret); }

void Backend::ForgetDevice() { database.Run("DELETE FROM device WHERE secret = ?", f_device); }

void Backend::AdoptOnlyDevice() {
  if (!FindPlayer()) database.Run("UPDATE device SET secret = ? WHERE (SELECT COUNT(*) FROM device) = 1", f_device);
}

/// The service's time goes on as the device's does, from the first day on, and never goes back. A device may start with a
/// wrong clock and find the right one later: then the time that held before goes on as if nothing had been. Only a clock that
/// was ahead leaves a trace, of eight days at most, until the player stays away for as long.
void Backend::UpdateClock(int64_t unixTime) {
  const auto kept = [this](std::string_view name) { return database.Number("SELECT value FROM meta WHERE name = ?", name); };
  const auto keep = [this](std::string_view name, int64_t value) {
    database.Run("INSERT OR REPLACE INTO meta VALUES(?, ?)", name, value);
  };
  const int64_t clock = kept("clock"), last = clock != 0 ? clock : FindMoment(FIRST_DAY, unixTime);
  const int64_t before = kept("clock_offset_before");
  // Older versions kept one without the time, for whoever had only seen the title.
  int64_t offset = clock != 0 ? kept("clock_offset") : 0;
  // Another game that shares the file was served first, and its call was made a little later: that is no other clock.
  constexpr int64_t LONGEST_WAIT = 60;
  if (offset != 0 && unixTime + offset < last && unixTime + offset >= last - LONGEST_WAIT) unixTime = last - offset;
  const auto fits = [&](int64_t each) { return each != 0 && unixTime + each >= last && unixTime + each <= last + LONGEST_LEAP; };
  // After some days behind both fit, and the wrong one leaps ahead by as many.
  if (!fits(offset) || (before < offset && fits(before))) {
    // Of a long absence whole weeks are left out, and a new day has come all the same.
    const bool isAhead = offset != 0 && unixTime + offset > last;
    const int64_t next = fits(before) ? before : (isAhead ? FindMoment(last + 86400, unixTime) : last) - unixTime;
    // A second here or there is no other clock.
    if (std::abs(next - offset) > 86400) keep("clock_offset_before", offset);
    keep("clock_offset", offset = next);
  }
  if (catalogue.json["serviceEnded"].AsBool()) {
    // Kept out of the file: the service may come back.
    now = SERVICE_END + 1;
    return;
  }
  now = unixTime + offset;
  if (now > clock) keep("clock", now);
}

std::optional<int64_t> Backend::FindPlayer() {
  Database::Rows rows = database.Ask("SELECT player FROM device WHERE secret = ?", f_device);
  return rows.Next() ? std::optional(rows.Integer(0)) : std::nullopt;
}

int64_t Backend::Player() {
  Database::Rows device = database.Ask("SELECT player, active FROM device WHERE secret = ?", f_device);
  if (!device.Next()) throw Refusal{TalliskErrorId::SESSION_NOT_FOUND};
  if (device.Integer(1) == 0) throw Refusal{TalliskErrorId::INACTIVE_PLAYER_DEVICE};
  return device.Integer(0);
}

int64_t Backend::CreatePlayer() {
  database.Run(
      "INSERT INTO player(id, created_at, updated_at) VALUES((SELECT COALESCE(MAX(id), 0) + 1 FROM player WHERE id < ?1), ?2, "
      "?2)",
      FIRST_NEIGHBOUR, now);
  const int64_t player = database.LastId();
  SwitchPlayer(player);
  for (const Json& currency : catalogue.json["currencies"].Items())
    database.Run("INSERT INTO balance VALUES(?, ?, ?, 0)", player, currency["id"].AsInteger(), currency["start"].AsInteger());
  return player;
}

/// A game that slept meanwhile would save what it remembers over what was done on the other device.
void Backend::SwitchPlayer(int64_t player) {
  database.Run("UPDATE device SET active = 0 WHERE player = ?", player);
  database.Run("INSERT OR REPLACE INTO device VALUES(?, ?, 1)", f_device, player);
}

Json Backend::Run(std::string_view entry, const Json& parameters, int64_t unixTime, const Witness& witness) {
  const Handler* handler = FindHandler(entry);
  if (handler == nullptr) throw Refusal{TalliskErrorId::UNSUPPORTED_API_CALLED, Json(entry)};
  Database::Transaction transaction(database);
  deviceTime = unixTime;
  UpdateClock(unixTime);
  // A save whose answer got lost arrives again, letter by letter. What it did beside saving must not happen twice.
  const bool saves = !IsHeartbeat(parameters) && (entry.ends_with("AndSave") || entry == "TalliskPlayerDataSavePlayerData");
  const std::string digest = saves ? Digest(std::string(entry) + parameters.Write()) : "";
  if (saves) {
    auto last = database.Ask("SELECT reply FROM last_action WHERE player = ? AND request = ?", Player(), digest);
    if (last.Next()) return Json::Parse(last.Text(0)).value_or(Json());
  }
  if (entry.starts_with("TalliskFriend") || entry.starts_with("TalliskMessageQueue")) LetNeighboursAct(*this);
  const int64_t changes = database.TotalChanges();
  Json reply = (*handler)(*this, parameters);
  // Any change of these would restart the game or load its assets anew.
  reply.Set("TALLISK_CURRENT_MASTER_REVISION", catalogue.json["masterRevision"].AsText("1"));
  reply.Set("TALLISK_CURRENT_ASSET_REVISION", catalogue.json["assetRevision"].AsText("202009010000"));
  reply.Set("TALLISK_CURRENT_DATE_TIME", now);
  if (!catalogue.json["serviceEnded"].AsBool()) reply.Set("TALLISK_SERVICE_END", 0);
  if (saves) database.Run("INSERT OR REPLACE INTO last_action VALUES(?, ?, ?)", Player(), digest, reply.Write());
  if (witness && database.TotalChanges() != changes) witness(entry, reply.Write());
  transaction.Commit();
  return reply;
}

std::function<Backend::Hashes()> Backend::Prepare(std::string_view entry, const std::string& json) {
  if (entry != SIGN_IN) return {};
  try {
    return [hash = HashPassword(*this, Json::Parse(json).value_or(nullptr))] {
      try {
        return hash();
      } catch (const std::exception&) {
        return Hashes();
      }
    };
  } catch (const std::exception&) {
    // The call itself will tell what is wrong.
    return {};
  }
}

Backend::Answer Backend::Call(std::string_view entry, const std::string& json, int64_t unixTime, Hashes prepared, const Witness& witness,
                              bool paid) {
  try {
    std::optional<Json> parameters = json.empty() ? Json::Object() : Json::Parse(json);
    if (!parameters || !parameters->IsObject()) throw Refusal{TalliskErrorId::REQUEST_BODY_JSON_PARSE_ERROR};
    hashes = entry == SIGN_IN && prepared.empty() ? HashPassword(*this, *parameters)() : std::move(prepared);
    // The store has been paid before the goods go out. Whatever breaks off in between is found again by a recovery.
    if (entry == "TalliskPlatformPaymentPurchase" && !paid) Run(STORE_PAY, *parameters, unixTime, witness);
    return {true, Run(entry, *parameters, unixTime, witness).Write()};
  } catch (const Refusal& refusal) {
    return {false, TalliskLibrary::ErrorReply(400, refusal.id, refusal.detail)};
  } catch (const std::exception& error) {
    return {false, TalliskLibrary::ErrorReply(400, TalliskErrorId::INTERNAL_SERVER_ERROR, FailureDetail(error))};
  }
}

Json FailureDetail(const std::exception& error) {
  Json detail;
  detail.Set("message", error.what());
  static constexpr const char* KINDS[] = {"", "damaged", "full", "unwritable", "newer"};
  if (const auto* database = dynamic_cast<const DatabaseError*>(&error))
    detail.Set("storage", KINDS[static_cast<size_t>(database->kind)]);
  return detail;
}

Json Page(const Json& parameters, std::string_view listName, const std::vector<Json>& all) {
  const int64_t size = std::clamp<int64_t>(parameters["ipp"].AsInteger(30), 1, 1000);
  const int64_t page = std::clamp<int64_t>(parameters["page"].AsInteger(1), 1, 1'000'000);
  const auto from = std::min<size_t>(static_cast<size_t>((page - 1) * size), all.size());
  const auto to = std::min<size_t>(from + static_cast<size_t>(size), all.size());
  Json reply;
  reply.Set("current_page", page);
  reply.Set("next_page", to < all.size() ? page + 1 : 0);
  reply.Set("previous_page", page - 1);
  reply.Set("count", all.size());
  reply.Set(listName, std::vector<Json>(all.begin() + static_cast<ptrdiff_t>(from), all.begin() + static_cast<ptrdiff_t>(to)));
  return reply;
}

}  // namespace KvSystem
