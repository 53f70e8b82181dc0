#include "backend/service/Backend.h"
#include "engine/Numbers.h"
#include "relay/LoginToken.h"

#include <openssl/rand.h>

#include <ctime>

namespace KvSystem {

using engine::Json;

namespace {

/// Of passphrases, in seconds.
constexpr int64_t LIFETIME = 7 * 86400;

Json NewPlayerReply(int64_t player) {
  Json reply;
  reply.Set("player_id", player);
  reply.Set("player_account_status", 0);
  return reply;
}

/// When the player came back from a long absence, by the service's clock; 0 for never. Every day begins with this question. The
/// service's own clock cannot tell, since it never leaps that far; and one that was behind for a while, or is set back and on
/// again, makes nobody come back twice.
int64_t ReturnDate(Backend& backend, int64_t player) {
  Database& database = backend.database;
  const int64_t time = backend.deviceTime;
  if (const int64_t seen = database.Number("SELECT seen_at FROM player WHERE id = ?", player); seen < time) {
    if (seen != 0 && time - seen >= Backend::LONG_ABSENCE)
      database.Run("UPDATE player SET returned_at = ? WHERE id = ?", backend.now, player);
    database.Run("UPDATE player SET seen_at = ? WHERE id = ?", time, player);
  }
  return database.Number("SELECT returned_at FROM player WHERE id = ?", player);
}

Json GetPlayerStatus(Backend& backend, const Json&) {
  const bool created = backend.FindPlayer().has_value();
  Json reply = created ? NewPlayerReply(backend.Player()) : Json::Object();
  reply.Set("is_created", created ? 1 : 0);
  if (created) reply.Set("returned_at", ReturnDate(backend, backend.Player()));
  if (std::exchange(backend.restored, false)) reply.Set("is_restored", 1);
  return reply;
}

Json CreatePlayer(Backend& backend, const Json&) {
  if (backend.FindPlayer()) throw Refusal{TalliskErrorId::PLAYER_ALREADY_CREATED};
  return NewPlayerReply(backend.CreatePlayer());
}

Json ActivateDevice(Backend& backend, const Json&) {
  if (const auto player = backend.FindPlayer()) backend.SwitchPlayer(*player);
  return NewPlayerReply(backend.Player());
}

Json ClearDeviceLoginData(Backend& backend, const Json&) {
  backend.ForgetDevice();
  return Json::Object();
}

/// The account service hands both keys to whoever owns the account, so the pair names its player.
Json LinkWithVintPlayerKeys(Backend& backend, const Json& parameters) {
  const std::string &udkey = parameters["udkey"].AsText(), &zqkey = parameters["zqkey"].AsText();
  if (udkey.empty()) throw Refusal{TalliskErrorId::INVALID_UDKEY};
  if (!IsKeyPair(backend, parameters["udkey"], parameters["zqkey"])) throw Refusal{TalliskErrorId::INVALID_ZQKEY};
  const int64_t player = backend.Player();
  const int64_t owner = backend.database.Number("SELECT player FROM player_key WHERE udkey = ? AND zqkey = ?", udkey, zqkey);
  if (owner != 0 && owner != player) throw Refusal{TalliskErrorId::VINT_PLAYER_KEYS_ALREADY_EXISTS};
  backend.database.Run("DELETE FROM player_key WHERE player = ?", player);
  backend.database.Run("INSERT INTO player_key VALUES(?, ?, ?)", udkey, zqkey, player);
  return Json::Object();
}

/// This device plays that player from now on. The others may come back to him only if they are to be kept.
Json TakeOver(Backend& backend, int64_t player, const Json& parameters) {
  if (!parameters["keepOtherPlayerDevices"].AsBool()) backend.database.Run("DELETE FROM device WHERE player = ?", player);
  backend.SwitchPlayer(player);
  return NewPlayerReply(player);
}

Json CreatePlayerFromVintPlayerKeys(Backend& backend, const Json& parameters) {
  const int64_t player = backend.database.Number("SELECT player FROM player_key WHERE udkey = ? AND zqkey = ?",
                                                 parameters["udkey"].AsText(), parameters["zqkey"].AsText());
  if (player == 0 || !IsKeyPair(backend, parameters["udkey"], parameters["zqkey"])) throw Refusal{TalliskErrorId::KEYS_NOT_FOUND};
  return TakeOver(backend, player, parameters);
}

/// People copy it by hand: no letter looks like another.
std::string NewPassphrase() {
  constexpr std::string_view LETTERS = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
  uint8_t bytes[16];
  if (RAND_bytes(bytes, sizeof(bytes)) != 1) throw std::runtime_error("no random numbers");
  std::string text;
  for (uint8_t byte : bytes) text += LETTERS[byte % LETTERS.size()];
  return text;
}

/// The player's only one: an older one is worth nothing any more.
Json GetPassphrase(Backend& backend, const Json&) {
  const std::string passphrase = NewPassphrase();
  backend.database.Run("INSERT OR REPLACE INTO passphrase VALUES(?, ?, ?)", Digest(passphrase), backend.Player(),
                       backend.now + LIFETIME);
  Json reply;
  reply.Set("passphrase", passphrase);
  reply.Set("expired_at", backend.now + LIFETIME);
  return reply;
}

/// Good for one device.
Json CreatePlayerFromPassphrase(Backend& backend, const Json& parameters) {
  const int64_t player = parameters["originalPlayerId"].AsInteger();
  const int64_t expiredAt = backend.database.Number("SELECT expired_at FROM passphrase WHERE digest = ? AND player = ?",
                                                    Digest(parameters["passphrase"].AsText()), player);
  if (expiredAt == 0) throw Refusal{TalliskErrorId::INVALID_PASSPHRASE};
  if (expiredAt <= backend.now) throw Refusal{TalliskErrorId::EXPIRED_PASSPHRASE};
  backend.database.Run("DELETE FROM passphrase WHERE player = ?", player);
  return TakeOver(backend, player, parameters);
}

/// Months since the year 0, where the game is at home.
int64_t ThisMonth(Backend& backend) {
  return backend.database.Number(
      "SELECT strftime('%Y', ?1 + 32400, 'unixepoch') * 12 + strftime('%m', ?1 + 32400, 'unixepoch') - 1", backend.now);
}

Json SetBirthday(Backend& backend, const Json& parameters) {
  const int64_t year = parameters["year"].AsInteger(), month = parameters["month"].AsInteger();
  if (year < 1900 || year > 9999 || month < 1 || month > 12 || year * 12 + month - 1 > ThisMonth(backend))
    throw Refusal{TalliskErrorId::INVALID_BIRTHDAY};
  backend.database.Run("UPDATE player SET birth_month = ? WHERE id = ?", year * 12 + month - 1, backend.Player());
  return Json::Object();
}

/// Null for a player who has not told his birthday.
const Json& ZoneOf(Backend& backend, int64_t player) {
  static const Json NONE;
  const int64_t born = backend.database.Number("SELECT COALESCE(birth_month, 0) FROM player WHERE id = ?", player);
  const int64_t age = (ThisMonth(backend) - born) / 12;
  if (born != 0)
    for (const Json& zone : backend.catalogue.json["ageZones"].Items())
      if (age >= zone["from"].AsInteger() && age <= zone["to"].AsInteger(INT64_MAX)) return zone;
  return NONE;
}

const Json& OwnZone(Backend& backend) {
  const Json& zone = ZoneOf(backend, backend.Player());
  if (zone.IsNull()) throw Refusal{TalliskErrorId::BIRTHDAY_NOT_REGISTERED};
  return zone;
}

Json GetAgeZone(Backend& backend, const Json&) {
  const Json& zone = OwnZone(backend);
  Json reply;
  reply.Set("age_ge", zone["from"]);
  reply.Set("age_le", zone["to"]);
  reply.Set("zone_name", zone["name"]);
  return reply;
}

/// Who of these players is in the same zone.
Json JudgeAgeMatching(Backend& backend, const Json& parameters) {
  const Json& own = OwnZone(backend);
  Json matched = Json::List(), reply;
  for (const Json& player : parameters["player_ids"].Items())
    if (&ZoneOf(backend, player.AsInteger()) == &own) matched.Append(player);
  reply.Set("matched_player_ids", std::move(matched));
  return reply;
}

/// With it the player can prove at a relay who he is. That goes by the machine's own clock. No two of them are the same.
Json GetLinkagePlayerToken(Backend& backend, const Json&) {
  const int64_t player = backend.Player();
  int64_t& end = backend.logins[player];
  end = std::max(std::time(nullptr) + backend.loginLifetime, end + 1);
  Json reply;
  reply.Set("tallisk_player_game_linkage_token", Kelo::LoginToken::Make(backend.signingKey(), engine::ToText(player), end));
  reply.Set("expired_at", backend.now + backend.loginLifetime);
  return reply;
}

}  // namespace

std::span<const HandlerEntry> AccountHandlers() {
  static constexpr HandlerEntry HANDLERS[] = {
      {"TalliskUserTokenGetPlayerStatus", GetPlayerStatus},
      {"TalliskUserTokenCreatePlayer", CreatePlayer},
      {"TalliskUserTokenActivateDevice", ActivateDevice},
      {"TalliskUserTokenClearDeviceLoginData", ClearDeviceLoginData},
      {"TalliskVintLinkWithVintPlayerKeys", LinkWithVintPlayerKeys},
      {"TalliskVintCreatePlayerFromVintPlayerKeys", CreatePlayerFromVintPlayerKeys},
      {"TalliskGameServerLinkageGetLinkagePlayerToken", GetLinkagePlayerToken},
      {"TalliskPassphraseGetPassphrase", GetPassphrase},
      {"TalliskUserTokenCreatePlayerFromPassphraseWithPlayerId", CreatePlayerFromPassphrase},
      {"TalliskBirthdaySetBirthday", SetBirthday},
      {"TalliskBirthdayGetAgeZone", GetAgeZone},
      {"TalliskBirthdayJudgeAgeMatching", JudgeAgeMatching},
  };
  return HANDLERS;
}

}  // namespace KvSystem
