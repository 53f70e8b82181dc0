#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// The security library of the partner framework: digests as values, and messages enciphered under a key and a time.
namespace Zelkor {

/// An MD5 digest. Each word holds eight digest bytes, the first one most significant.
struct MD5Hash {
  uint64_t High = 0;
  uint64_t Low = 0;

  static const MD5Hash Null;

  MD5Hash() = default;
  MD5Hash(uint64_t high, uint64_t low) : High(high), Low(low) {}
  /// Reads the first 16 bytes; throws std::out_of_range when there are fewer.
  explicit MD5Hash(std::span<const uint8_t> value);
  /// Reads 32 hexadecimal digits; throws std::out_of_range or std::invalid_argument.
  explicit MD5Hash(std::string_view hexValue);

  std::string ToString() const;
  int32_t GetHashCode() const;
  bool operator==(const MD5Hash&) const = default;
};

/// A SHA-256 digest in four words, in the byte order of MD5Hash.
struct SHA256Hash {
  uint64_t Part1 = 0;
  uint64_t Part2 = 0;
  uint64_t Part3 = 0;
  uint64_t Part4 = 0;

  static const SHA256Hash Null;

  SHA256Hash() = default;
  SHA256Hash(uint64_t part1, uint64_t part2, uint64_t part3, uint64_t part4)
      : Part1(part1), Part2(part2), Part3(part3), Part4(part4) {}
  explicit SHA256Hash(std::span<const uint8_t> value);
  explicit SHA256Hash(std::string_view hexValue);

  std::string ToString() const;
  int32_t GetHashCode() const;
  bool operator==(const SHA256Hash&) const = default;
};

class VIVA {
 public:
  static constexpr size_t KEY_SIZE = 16;
  static constexpr size_t VECTOR_SIZE = 16;

  static SHA256Hash ComputeSha256(std::span<const uint8_t> source);
  static MD5Hash ComputeMD5(std::span<const uint8_t> source);

  /// Both derive the vector from the time and leave it in `iv`, whatever the caller had put there.
  /// They throw std::runtime_error when the cipher refuses the key or the text.
  static std::vector<uint8_t> EncryptMessage(std::span<const uint8_t> source, std::span<const uint8_t> key,
                                             uint64_t unixtime, std::vector<uint8_t>* iv = nullptr);
  static std::vector<uint8_t> DecryptMessage(std::span<const uint8_t> source, std::span<const uint8_t> key,
                                             uint64_t unixtime, std::vector<uint8_t>* iv = nullptr);

  // The five entry points of the library. The ciphers answer how many bytes of `output` they filled, or -1.
  static void viva_gmivtb(uint64_t unix_time, std::span<uint8_t> buffer);
  static SHA256Hash viva_cs2(std::span<const uint8_t> src);
  static MD5Hash viva_cm5(std::span<const uint8_t> src);
  static int32_t viva_em(std::span<const uint8_t> text, std::span<const uint8_t> key, std::span<const uint8_t> iv,
                         std::span<uint8_t> output);
  static int32_t viva_dm(std::span<const uint8_t> text, std::span<const uint8_t> key, std::span<const uint8_t> iv,
                         std::span<uint8_t> output);
};

}  // namespace Zelkor
