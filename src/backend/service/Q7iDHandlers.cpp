#include "backend/service/Backend.h"
#include "engine/Encoding.h"
#include "framework/BlankText.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

/// The publisher's account service. Each device that logs in has a key, and below it keys for the games played there. Whoever
/// signs in with an account finds those of all its devices. The keys are random and as good as a password: the service
/// tells them to their device and its account only.
namespace KvSystem {

using engine::Json;

namespace {

/// As the game counts the service's failures.
enum Status : int32_t { LOGIN_FAILURE = 10, MIGRATION_ALREADY = 302, AUTHENTICATION_FAILED = 3001 };

[[noreturn]] void Refuse(Status status) {
  Json detail;
  detail.Set("status", +status);
  throw Refusal{TalliskErrorId::VINT_SERVER_ERROR, std::move(detail)};
}

std::string RandomText() {
  uint8_t bytes[32];
  if (RAND_bytes(bytes, sizeof(bytes)) != 1) throw std::runtime_error("no random numbers");
  return engine::ToHex(bytes);
}

std::string Hash(const std::string& password, const std::string& salt) {
  constexpr uint64_t COST = 1 << 14, BLOCK_SIZE = 8, LANES = 1, MEMORY_MAX = 64 << 20;
  uint8_t hash[32];
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const uint8_t*>(salt.data()), salt.size(), COST,
                     BLOCK_SIZE, LANES, MEMORY_MAX, hash, sizeof(hash)) != 1)
    throw std::runtime_error("the password cannot be checked");
  return engine::ToHex(hash);
}

/// The device's key; of a device whose game was given up for another one, the key of that.
std::string FindKey(Backend& backend, const Json& parameters) {
  auto found =
      backend.database.Ask("SELECT COALESCE(successor, udkey) FROM device_key WHERE udkey = ?", parameters["udkey"].AsText());
  return found.Next() ? found.Text(0) : "";
}

std::string RequireKey(Backend& backend, const Json& parameters) {
  std::string key = FindKey(backend, parameters);
  if (key.empty()) Refuse(LOGIN_FAILURE);
  return key;
}

int64_t AccountOf(Backend& backend, const std::string& udkey) {
  return backend.database.Number("SELECT account FROM device_key WHERE udkey = ?", udkey);
}

/// A game is open to its device, and to the others of its account.
void RequireGame(Backend& backend, const std::string& udkey, const Json& parameters) {
  auto owner = backend.database.Ask("SELECT udkey FROM game_key WHERE zqkey = ?", parameters["zqkey"].AsText());
  const std::string other = owner.Next() ? owner.Text(0) : "";
  const int64_t account = AccountOf(backend, udkey);
  if (other.empty() || (other != udkey && (account == 0 || AccountOf(backend, other) != account))) Refuse(AUTHENTICATION_FAILED);
}

/// What every answer tells: the device's own key, and all that its account knows.
Json KeysReply(Backend& backend, const std::string& udkey) {
  const int64_t account = AccountOf(backend, udkey);
  Json keys = Json::List(), reply;
  auto devices = backend.database.Ask("SELECT udkey, zqkey FROM device_key LEFT JOIN game_key USING(udkey)"
                                      " WHERE successor IS NULL AND (udkey = ? OR account = ?) ORDER BY device_key.id, game_key.id", udkey, account);
  while (devices.Next()) {
    Json key;
    key.Set("udkey", devices.Text(0));
    key.Set("zqkey", devices.Text(1));
    keys.Append(std::move(key));
  }
  reply.Set("udkey", udkey);
  reply.Set("linked", account != 0);
  reply.Set("keys", std::move(keys));
  reply.Set("request_version", backend.catalogue.json["reviewedVersion"].AsText(""));
  return reply;
}

Json Login(Backend& backend, const Json& parameters) {
  std::string udkey = FindKey(backend, parameters);
  if (udkey.empty()) {
    udkey = RandomText();
    backend.database.Run("INSERT INTO device_key(udkey) VALUES(?)", udkey);
  }
  return KeysReply(backend, udkey);
}

Json CreateZqkey(Backend& backend, const Json& parameters) {
  const std::string udkey = RequireKey(backend, parameters);
  if (backend.database.Number("SELECT COUNT(*) FROM game_key WHERE udkey = ?", udkey) == 0)
    backend.database.Run("INSERT INTO game_key(zqkey, udkey) VALUES(?, ?)", RandomText(), udkey);
  return KeysReply(backend, udkey);
}

/// Without the last one the device's game is a stranger to the account.
Json DeleteZqkey(Backend& backend, const Json& parameters) {
  const std::string udkey = RequireKey(backend, parameters);
  RequireGame(backend, udkey, parameters);
  backend.database.Run("DELETE FROM cloud_save WHERE zqkey = ?", parameters["zqkey"].AsText());
  backend.database.Run("DELETE FROM game_key WHERE zqkey = ?", parameters["zqkey"].AsText());
  return KeysReply(backend, udkey);
}

/// An empty text takes the last one away.
Json UploadCloudSave(Backend& backend, const Json& parameters) {
  const std::string udkey = RequireKey(backend, parameters);
  RequireGame(backend, udkey, parameters);
  backend.database.Run("DELETE FROM cloud_save WHERE zqkey = ?", parameters["zqkey"].AsText());
  if (const std::string& data = parameters["data"].AsText(); !data.empty())
    backend.database.Run("INSERT INTO cloud_save VALUES(?, ?, ?)", parameters["zqkey"].AsText(), data, backend.now);
  return KeysReply(backend, udkey);
}

Json DownloadCloudSave(Backend& backend, const Json& parameters) {
  const std::string udkey = RequireKey(backend, parameters);
  RequireGame(backend, udkey, parameters);
  Json reply = KeysReply(backend, udkey);
  auto found = backend.database.Ask("SELECT data, modified FROM cloud_save WHERE zqkey = ?", parameters["zqkey"].AsText());
  const bool saved = found.Next();
  reply.Set("data", saved ? found.Text(0) : "");
  reply.Set("last_modified", saved ? found.Integer(1) : 0);
  return reply;
}

constexpr size_t PASSWORD_MOST = 128;
constexpr int64_t TOO_MANY_TRIES = -1;

/// 0 when the name or the password is wrong. Names that were stored long ago may differ in nothing but blanks and capitals:
/// then the password tells whose account is meant, and of one player's own the name that he has typed exactly, or else the
/// nearest. In other alphabets than the English one only the number of blanks tells that.
int64_t FindAccount(Backend& backend, const std::string& name) {
  // Whoever guesses has so many tries, and gets one back every quarter of an hour.
  constexpr int64_t TRIES = 10, PAUSE = 900;
  int64_t nobody = 0;
  auto found = backend.database.Ask("SELECT salt, hash, id FROM account WHERE plain_name(name) = plain_name(?1)"
                                    " ORDER BY name = ?1 COLLATE BINARY DESC, name = ?1 DESC, ABS(LENGTH(name) - LENGTH(?1)), id",
                                    name);
  while (found.Next()) {
    // There is none for an account that has just been made.
    const std::string hash = found.Text(1), &given = backend.hashes[found.Text(0)];
    const bool right = !given.empty() && given.size() == hash.size() && CRYPTO_memcmp(given.data(), hash.data(), hash.size()) == 0;
    int64_t& forgiven = backend.guesses[found.Integer(2)];
    if (forgiven > backend.now + (TRIES - 1) * PAUSE) {
      nobody = TOO_MANY_TRIES;
      continue;
    }
    forgiven = right ? 0 : std::max(forgiven, backend.now) + PAUSE;
    if (right) return found.Integer(2);
  }
  return nobody;
}

/// Signs in, or up. What a player can mend is no failure: `refusal` names it.
Json LinkDevice(Backend& backend, const Json& parameters) {
  constexpr size_t NAME_SIZE = 128, PASSWORD_LEAST = 8;
  const std::string udkey = RequireKey(backend, parameters);
  if (AccountOf(backend, udkey) != 0) Refuse(MIGRATION_ALREADY);
  const std::string &typed = parameters["name"].AsText(), &password = parameters["password"].AsText();
  const auto refuse = [&](std::string_view reason) {
    Json reply = KeysReply(backend, udkey);
    reply.Set("refusal", reason);
    return reply;
  };
  int64_t account = 0;
  if (parameters["sign_up"].AsBool()) {
    const std::string name(Orvane::TrimBlanks(typed));
    if (backend.database.Number("SELECT COUNT(*) FROM account WHERE plain_name(name) = plain_name(?)", name) != 0)
      return refuse("TAKEN");
    if (name.empty() || name.size() > NAME_SIZE || password.size() < PASSWORD_LEAST || password.size() > PASSWORD_MOST)
      return refuse("SHORT");
    const auto& [salt, hash] = *backend.hashes.begin();
    backend.database.Run("INSERT INTO account(name, salt, hash) VALUES(?, ?, ?)", name, salt, hash);
    account = backend.database.LastId();
  } else if (account = FindAccount(backend, typed); account <= 0) {
    return refuse(account == TOO_MANY_TRIES ? "LATER" : "WRONG");
  }
  backend.database.Run("UPDATE device_key SET account = ? WHERE udkey = ?", account, udkey);
  return KeysReply(backend, udkey);
}

/// The account goes on with one game. Its other devices follow when they log in next.
Json SelectUdkey(Backend& backend, const Json& parameters) {
  const int64_t account = AccountOf(backend, RequireKey(backend, parameters));
  const std::string& chosen = parameters["selected"].AsText();
  if (account == 0 || AccountOf(backend, chosen) != account) Refuse(AUTHENTICATION_FAILED);
  backend.database.Run("DELETE FROM game_key WHERE udkey <> ? AND udkey IN (SELECT udkey FROM device_key WHERE account = ?)",
                       chosen, account);
  backend.database.Run("UPDATE device_key SET successor = NULLIF(?1, udkey) WHERE account = ?2", chosen, account);
  return KeysReply(backend, chosen);
}

/// A point for each yen that the account's players have paid in the store.
Json GetStatus(Backend& backend, const Json& parameters) {
  const std::string udkey = RequireKey(backend, parameters);
  const int64_t account = AccountOf(backend, udkey);
  const int64_t points = backend.database.Number(
      "SELECT SUM(price) FROM store_payment WHERE player IN (SELECT player FROM player_key JOIN device_key USING(udkey) WHERE account = ?)", account);
  std::string_view name;
  for (const Json& status : backend.catalogue.json["accountStatuses"].Items())
    if (account != 0 && status["points"].AsInteger() <= points) name = status["name"].AsText();
  Json reply = KeysReply(backend, udkey);
  reply.Set("status_name", name);
  reply.Set("status_point", points);
  return reply;
}

}  // namespace

std::function<Backend::Hashes()> HashPassword(Backend& backend, const Json& parameters) {
  std::vector<std::string> salts;
  if (parameters["sign_up"].AsBool()) {
    salts.push_back(RandomText());
  } else {
    auto found = backend.database.Ask("SELECT salt FROM account WHERE plain_name(name) = plain_name(?)", parameters["name"].AsText());
    while (found.Next()) salts.push_back(found.Text(0));
    // An unknown name takes as long as a wrong password.
    if (salts.empty()) salts.emplace_back();
  }
  return [salts = std::move(salts), password = parameters["password"].AsText().substr(0, PASSWORD_MOST)] {
    Backend::Hashes hashes;
    for (const std::string& salt : salts) hashes[salt] = Hash(password, salt);
    return hashes;
  };
}

bool IsKeyPair(Backend& backend, const Json& udkey, const Json& zqkey) {
  return backend.database.Number("SELECT COUNT(*) FROM game_key WHERE udkey = ? AND zqkey = ?", udkey.AsText(), zqkey.AsText()) !=
         0;
}

std::span<const HandlerEntry> Q7iDHandlers() {
  static constexpr HandlerEntry HANDLERS[] = {
      {"Q7iDLogin", Login},           {"Q7iDCreateZqkey", CreateZqkey}, {"Q7iDLinkDevice", LinkDevice},
      {"Q7iDSelectUdkey", SelectUdkey}, {"Q7iDStatus", GetStatus},      {"Q7iDDeleteZqkey", DeleteZqkey},
      {"Q7iDUploadCloudSave", UploadCloudSave}, {"Q7iDDownloadCloudSave", DownloadCloudSave},
  };
  return HANDLERS;
}

}  // namespace KvSystem
