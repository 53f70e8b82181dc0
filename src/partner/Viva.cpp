/*
 * Computes MD5 and SHA-256 digests and runs AES-128 in CBC mode, all through OpenSSL. Digests are
 * held as 64-bit words that convert from and to text and fold into a hash code. EncryptMessage and
 * DecryptMessage derive the initialization vector from the time, so both sides need the same
 * unixtime as well as the same key. RunCipher reports a failure as -1, which those two turn into
 * an exception.
 */
#include "partner/Viva.h"

#include <openssl/evp.h>

namespace Zelkor {

namespace {

using Words = std::span<const uint64_t>;

// Reads the eight bytes from index * 8 on as a big-endian number: 01 02 03 04 05 06 07 08 gives
// 0x0102030405060708. Input beyond the word asked for is ignored, so a longer span is accepted.
uint64_t WordOfBytes(std::span<const uint8_t> bytes, size_t index) {
  if (bytes.size() < (index + 1) * 8) throw std::out_of_range("digest too short");
  uint64_t word = 0;
  for (uint8_t byte : bytes.subspan(index * 8, 8)) word = word << 8 | byte;
  return word;
}

uint64_t WordOfHex(std::string_view hex, size_t index) {
  if (hex.size() < (index + 1) * 16) throw std::out_of_range("digest text too short");
  const char* begin = hex.data() + index * 16;
  uint64_t word = 0;
  auto [end, error] = std::from_chars(begin, begin + 16, word, 16);
  // from_chars stops without an error at the first character that is no digit, once it has read at
  // least one. Comparing the end with all sixteen characters rejects such a half-read word.
  if (error != std::errc() || end != begin + 16) throw std::invalid_argument("digest text is not hexadecimal");
  return word;
}

std::string HexOfWords(Words words) {
  std::string text;
  text.reserve(words.size() * 16);
  // The shift starts at the top digit, so leading zeros are kept and each word fills exactly
  // sixteen digits, the width that WordOfHex reads back.
  for (uint64_t word : words)
    for (int shift = 60; shift >= 0; shift -= 4) text += "0123456789abcdef"[word >> shift & 15];
  return text;
}

// Folds each word by xor of its halves and adds the results: 0x0000000100000002 contributes 1 ^ 2
// = 3. The sum is unsigned because it may wrap around, which would be undefined for a signed type.
int32_t HashOfWords(Words words) {
  uint32_t sum = 0;
  for (uint64_t word : words) sum += static_cast<uint32_t>(word) ^ static_cast<uint32_t>(word >> 32);
  return static_cast<int32_t>(sum);
}

// Size must equal the length of the chosen digest, 16 for MD5 and 32 for SHA-256: EVP_Digest
// writes that many bytes and is not told how large the array is.
template <size_t Size>
std::array<uint8_t, Size> Digest(const EVP_MD* kind, std::span<const uint8_t> source) {
  std::array<uint8_t, Size> digest{};
  if (!EVP_Digest(source.data(), source.size(), digest.data(), nullptr, kind, nullptr))
    throw std::runtime_error("digest failed");
  return digest;
}

int32_t RunCipher(bool encrypt, std::span<const uint8_t> text, std::span<const uint8_t> key, std::span<const uint8_t> iv,
                  std::span<uint8_t> output) {
  // The cipher writes whole blocks, so it gets a buffer that always holds one more than the text.
  constexpr size_t BLOCK_SIZE = 16;
  // OpenSSL takes the key and the vector as bare pointers and reads sixteen bytes from each, so
  // their lengths must be checked here. The limit on the text keeps its size, and count + rest,
  // within an int.
  if (key.size() != VIVA::KEY_SIZE || iv.size() != VIVA::VECTOR_SIZE || text.size() > static_cast<size_t>(INT32_MAX) - BLOCK_SIZE)
    return -1;
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::vector<uint8_t> buffer(text.size() + BLOCK_SIZE);
  int count = 0, rest = 0;
  // Padding stays on, as is OpenSSL's default: 5 bytes encrypt to 16, and 16 bytes to 32. When
  // decrypting, the final step fails if the input is not made of whole blocks or its padding does
  // not fit, as usually happens with a wrong key.
  if (!context || !EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, key.data(), iv.data(), encrypt) ||
      !EVP_CipherUpdate(context.get(), buffer.data(), &count, text.data(), static_cast<int>(text.size())) ||
      !EVP_CipherFinal_ex(context.get(), buffer.data() + count, &rest) || static_cast<size_t>(count + rest) > output.size())
    return -1;
  // The output is written only after every step has succeeded and the size fits, so a failed call
  // leaves the caller's buffer as it was.
  std::copy_n(buffer.begin(), count + rest, output.begin());
  return count + rest;
}

std::vector<uint8_t> Vector(uint64_t unixtime, std::vector<uint8_t>* iv) {
  std::vector<uint8_t> vector(VIVA::VECTOR_SIZE);
  VIVA::viva_gmivtb(unixtime, vector);
  if (iv) *iv = vector;
  return vector;
}

}  // namespace

const MD5Hash MD5Hash::Null;
const SHA256Hash SHA256Hash::Null;

MD5Hash::MD5Hash(std::span<const uint8_t> value) : High(WordOfBytes(value, 0)), Low(WordOfBytes(value, 1)) {}
MD5Hash::MD5Hash(std::string_view hexValue) : High(WordOfHex(hexValue, 0)), Low(WordOfHex(hexValue, 1)) {}
std::string MD5Hash::ToString() const { return HexOfWords(std::array{High, Low}); }
int32_t MD5Hash::GetHashCode() const { return HashOfWords(std::array{High, Low}); }

SHA256Hash::SHA256Hash(std::span<const uint8_t> value)
    : Part1(WordOfBytes(value, 0)), Part2(WordOfBytes(value, 1)), Part3(WordOfBytes(value, 2)), Part4(WordOfBytes(value, 3)) {}
SHA256Hash::SHA256Hash(std::string_view hexValue)
    : Part1(WordOfHex(hexValue, 0)), Part2(WordOfHex(hexValue, 1)), Part3(WordOfHex(hexValue, 2)), Part4(WordOfHex(hexValue, 3)) {
}
std::string SHA256Hash::ToString() const { return HexOfWords(std::array{Part1, Part2, Part3, Part4}); }
int32_t SHA256Hash::GetHashCode() const { return HashOfWords(std::array{Part1, Part2, Part3, Part4}); }

SHA256Hash VIVA::ComputeSha256(std::span<const uint8_t> source) { return viva_cs2(source); }
MD5Hash VIVA::ComputeMD5(std::span<const uint8_t> source) { return viva_cm5(source); }

std::vector<uint8_t> VIVA::EncryptMessage(std::span<const uint8_t> source, std::span<const uint8_t> key, uint64_t unixtime,
                                          std::vector<uint8_t>* iv) {
  // Padding adds 1 to 16 bytes, so this is always enough; the resize below cuts the surplus.
  std::vector<uint8_t> output(source.size() + 16);
  int32_t count = viva_em(source, key, Vector(unixtime, iv), output);
  if (count < 0) throw std::runtime_error("encrypt failed");
  output.resize(static_cast<size_t>(count));
  return output;
}

std::vector<uint8_t> VIVA::DecryptMessage(std::span<const uint8_t> source, std::span<const uint8_t> key, uint64_t unixtime,
                                          std::vector<uint8_t>* iv) {
  // Removing the padding only makes the text shorter, so the source's size is enough.
  std::vector<uint8_t> output(source.size());
  int32_t count = viva_dm(source, key, Vector(unixtime, iv), output);
  if (count < 0) throw std::runtime_error("decrypt failed");
  output.resize(static_cast<size_t>(count));
  return output;
}

void VIVA::viva_gmivtb(uint64_t unix_time, std::span<uint8_t> buffer) {
  // A digest of the time: the same sixteen bytes on every device, without a pattern that follows the clock.
  std::array<uint8_t, 8> time;
  // The lowest byte goes first whatever the byte order of the machine: 0x0102 is hashed as 02 01
  // followed by six zeros. Both ends must keep this layout or their vectors differ.
  for (size_t i = 0; i < time.size(); ++i) time[i] = static_cast<uint8_t>(unix_time >> 8 * i);
  auto digest = Digest<32>(EVP_sha256(), time);
  // A buffer of sixteen bytes takes the first half of the digest. One longer than 32 bytes keeps
  // its remaining bytes unchanged.
  std::copy_n(digest.begin(), std::min(buffer.size(), digest.size()), buffer.begin());
}

SHA256Hash VIVA::viva_cs2(std::span<const uint8_t> src) {
  return SHA256Hash(std::span<const uint8_t>(Digest<32>(EVP_sha256(), src)));
}
MD5Hash VIVA::viva_cm5(std::span<const uint8_t> src) { return MD5Hash(std::span<const uint8_t>(Digest<16>(EVP_md5(), src))); }

int32_t VIVA::viva_em(std::span<const uint8_t> text, std::span<const uint8_t> key, std::span<const uint8_t> iv,
                      std::span<uint8_t> output) {
  return RunCipher(true, text, key, iv, output);
}

int32_t VIVA::viva_dm(std::span<const uint8_t> text, std::span<const uint8_t> key, std::span<const uint8_t> iv,
                      std::span<uint8_t> output) {
  return RunCipher(false, text, key, iv, output);
}

}  // namespace Zelkor
