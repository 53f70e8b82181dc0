/*
 * Hands out the device's secret as hexadecimal text, read from the save folder or, where none is
 * found, made from 32 random bytes.
 */
#include "backend/service/DeviceSecret.h"

#include "engine/Encoding.h"
#include "engine/Files.h"
#include "engine/Keepsake.h"

#include <openssl/rand.h>

#include <stdexcept>

namespace KvSystem {

std::string DeviceSecret() {
  const std::string path = engine::Files::PersistentFolder() + "/device";
  uint8_t bytes[32];
  if (const auto known = engine::Keepsake::Read(path, 2 * sizeof(bytes))) return {known->begin(), known->end()};
  if (RAND_bytes(bytes, sizeof(bytes)) != 1) throw std::runtime_error("no random numbers for the device");
  std::string secret = engine::ToHex(bytes);
  // Kept before it is returned: a secret that was not written would be a different one at the next
  // call.
  if (!engine::Keepsake::Write(path, {reinterpret_cast<const uint8_t*>(secret.data()), secret.size()}))
    throw std::runtime_error("the save folder cannot be written");
  return secret;
}

}  // namespace KvSystem
