/*
 * Makes and checks login tokens signed with Ed25519. A secret gives the public key that ends a
 * game's ID, and the same secret signs a player's ID together with a date; checking then takes
 * just the token, both IDs and the time. An ID with both parts ends like .1a2b3c4d@ and 64 digits,
 * the first part being the greeting. A token is the date, a point and 128 digits.
 */
#include "relay/LoginToken.h"

#include "engine/Encoding.h"
#include "engine/Numbers.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

#include <array>
#include <memory>
#include <stdexcept>

namespace Kelo::LoginToken {

namespace {

constexpr size_t KEY_SIZE = 32, SIGNATURE_SIZE = 64;
constexpr char BEFORE_GREETING = '.', BEFORE_KEY = '@', BEFORE_SIGNATURE = '.';

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Context = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

Key ReadSecret(const std::string& secret) {
  // Unreadable digits become no bytes at all, which OpenSSL refuses as a key, so both failures end
  // in the one exception below.
  const auto bytes = engine::FromHex(secret).value_or(engine::Bytes());
  Key key(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()), EVP_PKEY_free);
  if (!key) throw std::runtime_error("the service's key cannot be read");
  return key;
}

/// Empty where the ID ends with none.
engine::Bytes KeyOf(const std::string& appId) {
  // The last @ counts, so the part before may hold others. Exactly 64 characters must follow; with
  // any other length there is no key.
  const size_t start = appId.rfind(BEFORE_KEY);
  if (start == std::string::npos || appId.size() - start - 1 != KEY_SIZE * 2) return {};
  return engine::FromHex(appId.substr(start + 1)).value_or(engine::Bytes());
}

/// What is signed.
std::string Statement(const std::string& playerId, std::string_view expiredAt) { return playerId + " " + std::string(expiredAt); }

}  // namespace

std::string MakeSecret() {
  const Key key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free);
  std::array<uint8_t, KEY_SIZE> bytes;
  size_t size = bytes.size();
  if (!key || EVP_PKEY_get_raw_private_key(key.get(), bytes.data(), &size) != 1)
    throw std::runtime_error("no key for the service");
  return engine::ToHex(bytes);
}

std::string ToGameKey(const std::string& secret) {
  std::array<uint8_t, KEY_SIZE> bytes;
  size_t size = bytes.size();
  if (EVP_PKEY_get_raw_public_key(ReadSecret(secret).get(), bytes.data(), &size) != 1)
    throw std::runtime_error("the service's key has no other half");
  return BEFORE_KEY + engine::ToHex(bytes);
}

std::string Make(const std::string& secret, const std::string& playerId, int64_t expiredAt) {
  const Key key = ReadSecret(secret);
  const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  const std::string end = engine::ToText(expiredAt);
  const auto statement = Statement(playerId, end);
  std::array<uint8_t, SIGNATURE_SIZE> signature;
  size_t size = signature.size();
  // Ed25519 does its own hashing, so no digest is named, and it takes the whole statement in one
  // call.
  if (EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(context.get(), signature.data(), &size, engine::AsBytes(statement).data(), statement.size()) != 1) {
    throw std::runtime_error("the login could not be signed");
  }
  return end + BEFORE_SIGNATURE + engine::ToHex(signature);
}

std::string AddGreeting(const std::string& gameKey, const std::string& secret) {
  std::array<uint8_t, SHA256_DIGEST_LENGTH> digest;
  // The digits are hashed as text, not as the bytes they stand for. The first 4 bytes of the hash
  // give 8 digits.
  SHA256(engine::AsBytes(secret).data(), secret.size(), digest.data());
  return BEFORE_GREETING + engine::ToHex(std::span(digest).first(sizeof(uint32_t))) + gameKey;
}

uint32_t ToGreeting(const std::string& appId) {
  // The point is searched backwards from the @, so points earlier in the ID do not matter.
  const size_t key = appId.rfind(BEFORE_KEY), start = appId.rfind(BEFORE_GREETING, key);
  if (key == std::string::npos || start == std::string::npos) return 0;
  uint32_t greeting = 0;
  // Highest byte first: 0000010a gives 1 * 256 + 10, which is 266. Unreadable digits give 0, the
  // same as no greeting.
  for (const uint8_t byte : engine::FromHex(appId.substr(start + 1, key - start - 1)).value_or(engine::Bytes())) greeting = greeting << 8 | byte;
  return greeting;
}

bool HasEnded(const std::string& token, int64_t now) {
  const auto end = engine::ParseNumber<int64_t>(std::string_view(token).substr(0, token.find(BEFORE_SIGNATURE)));
  // A date that cannot be read does not count as ended, nor does one that is this very second.
  return end && *end < now;
}

bool IsNeeded(const std::string& appId) { return !KeyOf(appId).empty(); }

bool IsValid(const std::string& token, const std::string& appId, const std::string& playerId, int64_t now) {
  const size_t point = token.find(BEFORE_SIGNATURE);
  if (point == std::string::npos) return false;
  const std::string_view end = std::string_view(token).substr(0, point);
  // An unreadable date counts as 0 and so as long past.
  if (engine::ParseNumber<int64_t>(end).value_or(0) < now) return false;
  const auto signature = engine::FromHex(std::string_view(token).substr(point + 1));
  const engine::Bytes bytes = KeyOf(appId);
  const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()), EVP_PKEY_free);
  const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  const std::string statement = Statement(playerId, end);
  // The order matters: signature, key and context are tested before they are used. The key is null
  // when the ID ends with none, so no token passes for such an ID.
  return signature && key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(context.get(), signature->data(), signature->size(), engine::AsBytes(statement).data(),
                          statement.size()) == 1;
}

}  // namespace Kelo::LoginToken
