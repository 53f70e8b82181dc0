#include "backend/service/Backend.h"
#include "engine/Numbers.h"
#include "relay/LoginToken.h"

#include <ctime>

namespace KvSystem {

using engine::Json;

namespace {

Json NewPlayerReply(int64_t player) {
  Json reply;
  reply.Set("player_id", player);
  reply.Set("player_account_status", 0);
  return reply;
}

Json GetPlayerStatus(Backend& backend, const Json&) {
  const auto player = backend.FindPlayer();
  Json reply = player ? NewPlayerReply(*player) : Json::Object();
  reply.Set("is_created", player ? 1 : 0);
  return reply;
}

Json CreatePlayer(Backend& backend, const Json&) {
  if (backend.FindPlayer()) throw Refusal{TalliskErrorId::PLAYER_ALREADY_CREATED};
  return NewPlayerReply(backend.CreatePlayer());
}

Json ActivateDevice(Backend& backend, const Json&) { return NewPlayerReply(backend.Player()); }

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

Json CreatePlayerFromVintPlayerKeys(Backend& backend, const Json& parameters) {
  const int64_t player = backend.database.Number("SELECT player FROM player_key WHERE udkey = ? AND zqkey = ?",
                                                 parameters["udkey"].AsText(), parameters["zqkey"].AsText());
  if (player == 0 || !IsKeyPair(backend, parameters["udkey"], parameters["zqkey"])) throw Refusal{TalliskErrorId::KEYS_NOT_FOUND};
  if (!parameters["keepOtherPlayerDevices"].AsBool()) backend.database.Run("DELETE FROM device WHERE player = ?", player);
  backend.SwitchPlayer(player);
  return NewPlayerReply(player);
}

/// With it the player can prove at a relay who he is. That goes by the machine's own clock.
Json GetLinkagePlayerToken(Backend& backend, const Json&) {
  constexpr int64_t LIFETIME = 7 * 86400;
  Json reply;
  reply.Set("tallisk_player_game_linkage_token", Kelo::LoginToken::Make(backend.signingKey(), engine::ToText(backend.Player()), std::time(nullptr) + LIFETIME));
  reply.Set("expired_at", backend.now + LIFETIME);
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
  };
  return HANDLERS;
}

}  // namespace KvSystem
