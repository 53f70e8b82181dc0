#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/Encoding.h"

namespace Orvane {

/// Bytes of files and downloads as numbers, texts and digests. Callable from any thread; what does not fit throws
/// `std::out_of_range` or, for a malformed text, `std::invalid_argument`.
struct Convert {
  using Bytes = engine::Bytes;
  using ByteView = std::span<const uint8_t>;

  /// Little-endian, from the first four of `num` bytes.
  static int32_t ByteToInt(ByteView data, int32_t index, int32_t num);
  static std::string ByteToString(ByteView data, int32_t index, int32_t num);
  /// Upper case.
  static std::string ByteToHex(ByteView data);
  static Bytes HexToByte(std::string_view hex);
  /// 32 lower-case digits.
  static std::string StringToMD5(std::string_view s) { return BytesToMD5(engine::AsBytes(s)); }
  static std::string BytesToMD5(ByteView bytes, int32_t offset, int32_t count);
  static std::string BytesToMD5(ByteView bytes);
};

/// Texts under a key of the caller's: none is kept here. The padding is zeros, so a decrypted text loses its control
/// characters, tabs and line breaks among them. The 256 modes use blocks of 256 bits.
struct CryptAES {
  enum class Mode : int32_t { ECB_128, ECB_256, CBC_128, CBC_256 };
  enum class CipherMode : int32_t { ECB, CBC };
  struct ModeInfo {
    int32_t keySize, blockSize;  // bits
    CipherMode cipherMode;
  };
  static constexpr ModeInfo ModeInfos[] = {
      {128, 128, CipherMode::ECB}, {256, 256, CipherMode::ECB}, {128, 128, CipherMode::CBC}, {256, 256, CipherMode::CBC}};

  /// Base64 text. Throws `std::invalid_argument` when the key or the vector has not the mode's length in bytes.
  static std::string Encrypt(std::string_view baseString, Mode mode, std::string_view key, std::string_view iv);
  static std::string Decrypt(std::string_view encryptString, Mode mode, std::string_view key, std::string_view iv);
};

}  // namespace Orvane
