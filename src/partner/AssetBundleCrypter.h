#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace KvSystem::AssetBundle {

/// Turns stored bundles into loadable ones. Any thread may use it.
class IDecrypter {
 public:
  virtual ~IDecrypter() = default;
  /// In place.
  virtual void SimpleDecryption(std::span<uint8_t> data, uint8_t initializeVector) = 0;
  /// Throws when the key does not fit or the data is damaged.
  virtual std::vector<uint8_t> FullDecryption(std::span<const uint8_t> data, std::span<const uint8_t> key) = 0;
};

class Crypter : public IDecrypter {
 public:
  /// With the spans of the settings.
  Crypter();
  /// The first `simpleEncryptionInitialSpan` bytes are chained one by one, behind them one byte in every
  /// `simpleEncryptionSpan`, which must be at least 1.
  Crypter(int32_t simpleEncryptionInitialSpan, int32_t simpleEncryptionSpan);

  void SimpleDecryption(std::span<uint8_t> data, uint8_t initializeVector) override;
  /// The first 16 bytes are the vector; the rest is AES-128-CBC.
  std::vector<uint8_t> FullDecryption(std::span<const uint8_t> data, std::span<const uint8_t> key) override;

 private:
  size_t f_initialSimpleEncryptionSpan;
  size_t f_simpleEncryptionSpan;
};

}  // namespace KvSystem::AssetBundle
