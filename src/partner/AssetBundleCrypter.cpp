#include "partner/AssetBundleCrypter.h"

#include "partner/AssetBundleSetting.h"
#include "partner/Viva.h"

namespace KvSystem::AssetBundle {

Crypter::Crypter()
    : Crypter(AssetBundleSetting::Settings().simpleEncryptionInitialSpan, AssetBundleSetting::Settings().simpleEncryptionSpan) {}

Crypter::Crypter(int32_t simpleEncryptionInitialSpan, int32_t simpleEncryptionSpan)
    : f_initialSimpleEncryptionSpan(static_cast<size_t>(std::max(simpleEncryptionInitialSpan, 0))),
      f_simpleEncryptionSpan(static_cast<size_t>(simpleEncryptionSpan)) {
  if (simpleEncryptionSpan < 1) throw std::invalid_argument("the span of the simple bundle encryption must be at least 1");
}

void Crypter::SimpleDecryption(std::span<uint8_t> data, uint8_t initializeVector) {
  const size_t initial = std::min(f_initialSimpleEncryptionSpan, data.size());
  uint8_t value = initializeVector;
  for (size_t i = 0; i < data.size(); i += i < initial ? 1 : f_simpleEncryptionSpan) data[i] = value ^= data[i];
}

std::vector<uint8_t> Crypter::FullDecryption(std::span<const uint8_t> data, std::span<const uint8_t> key) {
  using Zelkor::VIVA;
  if (data.size() < VIVA::VECTOR_SIZE) throw std::invalid_argument("an encrypted bundle is shorter than its vector");
  std::vector<uint8_t> plain(data.size() - VIVA::VECTOR_SIZE);
  const int32_t count = VIVA::viva_dm(data.subspan(VIVA::VECTOR_SIZE), key, data.first(VIVA::VECTOR_SIZE), plain);
  if (count < 0) throw std::runtime_error("an encrypted bundle cannot be decrypted");
  plain.resize(static_cast<size_t>(count));
  return plain;
}

}  // namespace KvSystem::AssetBundle
