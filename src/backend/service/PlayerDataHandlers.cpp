#include "backend/data/Dao.h"
#include "backend/service/Backend.h"
#include "engine/Numbers.h"
#include "repository/DaoFactory.h"

namespace KvSystem {

using engine::Json;

namespace {

// The mark of the schema stands among the rows, under a name that is no number.
constexpr std::string_view SCHEMA_KEY = "schemaVersion";

void WriteRow(Backend& backend, int64_t player, std::string_view table, int64_t id, const Json& row) {
  if (!row.IsObject()) throw Refusal{TalliskErrorId::PLAYER_DATA_JSON_PARSE_ERROR};
  backend.database.Run("INSERT OR REPLACE INTO player_row VALUES(?, ?, ?, ?)", player, table, id, WriteForOthers(row, 1 << 20));
}

/// One row, or the mark of the schema. "replace" brings rows that never arrived, and what is gone is gone already: a save
/// that failed, or arrives again, must end in the same rows.
void WriteMember(Backend& backend, int64_t player, std::string_view table, std::string_view key, const Json* value) {
  if (key == SCHEMA_KEY && value != nullptr && value->IsText()) {
    backend.database.Run("INSERT OR REPLACE INTO schema_marker VALUES(?, ?, ?)", player, table, value->AsText());
    return;
  }
  const auto id = engine::ParseNumber<uint32_t>(key);
  if (!id) throw Refusal{TalliskErrorId::INVALID_JSON_PATCH};
  if (value != nullptr) WriteRow(backend, player, table, *id, *value);
  else backend.database.Run("DELETE FROM player_row WHERE player = ? AND name = ? AND id = ?", player, table, *id);
}

void Patch(Backend& backend, int64_t player, std::string_view table, const Json& operations) {
  if (!operations.IsList()) throw Refusal{TalliskErrorId::INVALID_JSON_PATCH};
  for (const Json& operation : operations.Items()) {
    const std::string &op = operation["op"].AsText(), &path = operation["path"].AsText();
    const Json* value = operation.Find("value");
    const bool removed = op == "remove";
    if (!path.starts_with('/') || (!removed && ((op != "add" && op != "replace") || value == nullptr)))
      throw Refusal{TalliskErrorId::INVALID_JSON_PATCH};
    WriteMember(backend, player, table, std::string_view(path).substr(1), removed ? nullptr : value);
  }
}

/// `[]` for a table that was never saved.
Json ReadTable(Backend& backend, int64_t player, std::string_view table) {
  std::vector<engine::JsonMember> rows;
  auto stored = backend.database.Ask("SELECT id, json FROM player_row WHERE player = ? AND name = ? ORDER BY id", player, table);
  while (stored.Next()) rows.push_back({stored.Text(0), Json::Parse(stored.Text(1)).value_or(nullptr)});
  auto marker = backend.database.Ask("SELECT value FROM schema_marker WHERE player = ? AND name = ?", player, table);
  if (marker.Next()) rows.push_back({std::string(SCHEMA_KEY), marker.Text(0)});
  return rows.empty() ? Json::List() : Json(std::move(rows));
}

Json ReadTables(Backend& backend, int64_t player, const Json& names) {
  Json tables = Json::Object();
  for (const Json& name : names.Items()) tables.Set(name.AsText(), ReadTable(backend, player, name.AsText()));
  return tables;
}

Json LoadPlayerData(Backend& backend, const Json& parameters) {
  Json reply;
  reply.Set("player", ReadTables(backend, backend.Player(), parameters["names"]));
  reply.Set("data_status", 1);
  return reply;
}

Json SavePlayerData(Backend& backend, const Json& parameters) {
  SaveTables(backend, parameters["names"], parameters["playerData"].AsText(), parameters["replace"].AsBool());
  ReceiveInventories(backend, parameters["inventoryIds"]);
  Json reply = SaveReply(backend);
  if (parameters["inventoryIds"].Size() > 0) reply.Set("balances", Balances(backend));
  return reply;
}

/// All else is the player's alone.
Json OtherPlayer(Backend& backend, int64_t player, const Json& names) {
  constexpr std::string_view PUBLISHED[] = {"MultiBattle", "MultiBattleCharacter", "MultiBattleBoard", "RegularlyUpdate"};
  for (const Json& name : names.Items())
    if (player != backend.Player() && std::ranges::find(PUBLISHED, name.AsText()) == std::end(PUBLISHED))
      throw Refusal{TalliskErrorId::NOT_PERMITTED_NAMESPACES};
  Json other;
  other.Set("player_id", player);
  other.Set("is_friend",
            backend.database.Number("SELECT 1 FROM friend WHERE player = ? AND friend = ?", backend.Player(), player) != 0);
  other.Set("updated_at", backend.database.Number("SELECT updated_at FROM player WHERE id = ?", player));
  other.Set("player_data", ReadTables(backend, player, names));
  return other;
}

Json GetPlayerData(Backend& backend, const Json& parameters) {
  Json players = Json::List();
  for (const Json& id : parameters["ids"].Items()) {
    if (backend.database.Number("SELECT 1 FROM player WHERE id = ?", id.AsInteger()) == 0)
      throw Refusal{TalliskErrorId::PLAYER_ID_NOT_FOUND};
    players.Append(OtherPlayer(backend, id.AsInteger(), parameters["names"]));
  }
  Json reply;
  reply.Set("players", std::move(players));
  return reply;
}

/// In which text of their teams the game itself looks for others. Empty for whoever names a column of his own.
std::string_view SearchedText(std::string_view key) {
  if (!key.starts_with("Search_")) return "";
  return key.starts_with("Search_Friend_Name") ? "friendSearchName" : key.starts_with("Search_Friend_") ? "friendSearchRecommendation" : "groupValue";
}

/// Only those of the page are read.
Json PageOfPlayers(Backend& backend, const Json& parameters, Database::Rows& found) {
  std::vector<Json> ids;
  while (found.Next()) ids.emplace_back(found.Integer(0));
  Json reply = Page(parameters, "players", ids), players = Json::List();
  for (const Json& id : reply["players"].Items()) players.Append(OtherPlayer(backend, id.AsInteger(), parameters["names"]));
  reply.Set("players", std::move(players));
  return reply;
}

/// A published team carries the texts by which it may be found. Whole ones differ by kind, so the key's own name adds nothing;
/// for the beginning of a text and for numbers it names the column. A friend's name need not be typed to the letter.
Json SearchForPlayer(Backend& backend, const Json& parameters) {
  const int64_t self = backend.Player();
  if (const std::string_view key = SearchedText(parameters["key"].AsText()); !key.empty()) {
    const std::string teams = "SELECT player FROM team_text WHERE key = ?1 AND text = plain_name(?2)";
    const std::string& text = parameters["equalTo"].AsText();
    // Where many have the same, the latest players are asked for it in turn; few are found at once.
    constexpr int64_t MANY = 4000, BY_DATE = 4;
    const bool isFew = backend.database.Number("SELECT COUNT(*) FROM (" + teams + " LIMIT ?3)", key, text, MANY) < MANY;
    auto found = backend.database.Ask(
        "SELECT p.id FROM player AS p WHERE p.id <> ?3 AND p.id NOT IN (SELECT blocked FROM blacklist WHERE player = ?3)"
        " AND (?4 = 0 OR p.id IN (SELECT friend FROM friend WHERE player = ?3))"
        " AND " + (isFew ? "p.id IN (" + teams + ")" : "EXISTS (" + teams + " AND player = p.id)") +
        " ORDER BY p.updated_at " + (parameters["order"].AsInteger() == BY_DATE ? "" : "DESC") + ", p.id LIMIT 300",
        key, text, self, parameters["onlyFriends"].AsBool());
    return PageOfPlayers(backend, parameters, found);
  }
  const auto text = [&](const char* name) {
    return parameters[name].IsText() ? OptionalText(parameters[name].AsText()) : std::nullopt;
  };
  const auto number = [&](const char* name) {
    return parameters[name].IsNumber() ? std::optional(parameters[name].AsInteger()) : std::nullopt;
  };
  // Nothing leads to these texts, so only the latest players are asked for them.
  auto found = backend.database.Ask(
      "SELECT p.id FROM (SELECT id, updated_at FROM player WHERE ?2 = 0 OR id IN (SELECT friend FROM friend WHERE player = ?1)"
      " ORDER BY updated_at DESC LIMIT 5000) AS p"
      " JOIN player_row AS r ON r.player = p.id AND r.name = 'MultiBattle' JOIN json_each(r.json) AS v"
      " WHERE p.id <> ?1 AND p.id NOT IN (SELECT blocked FROM blacklist WHERE player = ?1)"
      " AND (?3 IS NULL OR v.value = ?3 OR v.key = 'friendSearchName' AND plain_name(v.value) = plain_name(?3))"
      " AND (?4 IS NULL OR v.key = ?7 AND v.type = 'integer' AND v.value >= ?4) AND (?5 IS NULL OR v.key = ?7 AND v.type = 'integer' AND v.value <= ?5)"
      " AND (?6 IS NULL OR v.key = ?7 AND substr(v.value, 1, length(?6)) = ?6) GROUP BY p.id"
      " ORDER BY CASE ?8 WHEN 1 THEN MIN(v.value) WHEN 4 THEN p.updated_at END,"
      " CASE ?8 WHEN 1 THEN 0 WHEN 2 THEN MAX(v.value) WHEN 4 THEN 0 ELSE p.updated_at END DESC, p.id LIMIT 300",
      self, parameters["onlyFriends"].AsBool(), text("equalTo"), number("numberFrom"), number("numberTo"), text("stringStartsWith"),
      parameters["key"].AsText(), parameters["order"].AsInteger());
  return PageOfPlayers(backend, parameters, found);
}

Json SearchLinkedPlayers(Backend& backend, const Json& parameters) {
  Json players = Json::List();
  auto found = backend.database.Ask("SELECT player, zqkey FROM player_key WHERE udkey = ?", parameters["udkey"].AsText());
  while (found.Next()) {
    Json player;
    player.Set("player_id", found.Integer(0));
    player.Set("udkey", parameters["udkey"]);
    player.Set("zqkey", found.Text(1));
    player.Set("player_data", ReadTables(backend, found.Integer(0), parameters["namespaces"]));
    players.Append(std::move(player));
  }
  Json reply;
  reply.Set("players", std::move(players));
  return reply;
}

}  // namespace

void SaveTables(Backend& backend, const Json& names, const std::string& text, bool replace) {
  const int64_t player = backend.Player();
  const std::optional<Json> tables = Json::Parse(text);
  if (!tables || !tables->IsObject()) throw Refusal{TalliskErrorId::PLAYER_DATA_JSON_PARSE_ERROR};
  for (const engine::JsonMember& table : tables->Members()) {
    const auto named = [&](const Json& name) { return name.AsText() == table.name; };
    // A table that the game does not know would fail every load from then on.
    if (!DaoFactory::IsPlayerTable(DataNamespace(table.name).basename) || std::ranges::none_of(names.Items(), named))
      throw Refusal{TalliskErrorId::NOT_PERMITTED_NAMESPACES};
    if (!replace) {
      Patch(backend, player, table.name, table.value);
      continue;
    }
    backend.database.Run("DELETE FROM player_row WHERE player = ? AND name = ?", player, table.name);
    if (!table.value.IsObject() && !table.value.IsList()) throw Refusal{TalliskErrorId::PLAYER_DATA_JSON_PARSE_ERROR};
    for (const engine::JsonMember& row : table.value.Members()) WriteMember(backend, player, table.name, row.name, &row.value);
    for (const Json& row : table.value.Items()) WriteMember(backend, player, table.name, row["ID"].Write(), &row);
  }
  // Who owns all that there is has a thirtieth of it. To add it up takes longer than most saves, so it waits until they are many.
  constexpr int64_t MOST_BYTES = 8 << 20, MOST_PUBLISHED = 256 << 10;
  int64_t& saved = backend.saved[player];
  if ((saved += std::ssize(text)) > MOST_PUBLISHED) {
    auto size = backend.database.Ask(
        "SELECT SUM(LENGTH(json) + 50), SUM((LENGTH(json) + 50) * (name LIKE 'MultiBattle%' OR name = 'RegularlyUpdate'))"
        " FROM player_row WHERE player = ?", player);
    if (size.Next() && (size.Integer(0) > MOST_BYTES || size.Integer(1) > MOST_PUBLISHED))
      throw Refusal{TalliskErrorId::ILLEGAL_ARGUMENT};
    saved = 0;
  }
  backend.database.Run("UPDATE player SET updated_at = ? WHERE id = ?", backend.now, player);
}

Json SaveReply(Backend& backend) {
  auto player = backend.database.Ask("SELECT created_at, updated_at FROM player WHERE id = ?", backend.Player());
  player.Next();
  Json reply;
  reply.Set("data_status", 1);
  reply.Set("created_at", player.Integer(0));
  reply.Set("updated_at", player.Integer(1));
  return reply;
}

std::span<const HandlerEntry> PlayerDataHandlers() {
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskPlayerDataLoadPlayerData", LoadPlayerData},   {"TalliskPlayerDataSavePlayerData", SavePlayerData},
      {"TalliskPlayerDataGetPlayerData", GetPlayerData},     {"TalliskPlayerDataSearchForPlayer", SearchForPlayer},
      {"TalliskVintSearchLinkedPlayers", SearchLinkedPlayers},
  };
  return HANDLERS;
}

}  // namespace KvSystem
