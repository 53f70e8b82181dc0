/*
 * Turns bytes into numbers, texts, hexadecimal and MD5 digests, and encrypts texts block by block
 * into Base64. The readers that take an index go through one bounds check first. For encryption,
 * Prepare checks the key and yields the chaining vector, whose size also sets the block size of
 * the loops. Rijndael then expands the key once and works on blocks in place, with substitution
 * tables that are built at compile time.
 */
#include "framework/Convert.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/Text.h"

namespace Orvane {

using namespace engine;

namespace {

// Negative numbers are refused first, so the two others add up in size_t without wrapping. A count
// of 0 at the very end of the data passes and gives an empty view.
std::span<const uint8_t> Cut(std::span<const uint8_t> data, int32_t index, int32_t num) {
  if (index < 0 || num < 0 || static_cast<size_t>(index) + static_cast<size_t>(num) > data.size()) {
    throw std::out_of_range("bytes " + std::to_string(index) + " + " + std::to_string(num) + " of " +
                            std::to_string(data.size()));
  }
  return data.subspan(index, num);
}

}  // namespace

int32_t Convert::ByteToInt(ByteView data, int32_t index, int32_t num) {
  const ByteView bytes = Cut(data, index, num);
  if (num < 4) throw std::out_of_range("an integer has four bytes");
  // The top byte is widened to unsigned before its shift, which makes the whole value unsigned
  // until the cast: 01 02 00 00 gives 513 and FF FF FF FF gives -1.
  return static_cast<int32_t>(bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t{bytes[3]} << 24);
}

std::string Convert::ByteToString(ByteView data, int32_t index, int32_t num) {
  const ByteView bytes = Cut(data, index, num);
  return std::string(bytes.begin(), bytes.end());
}

std::string Convert::ByteToHex(ByteView data) { return ToUpper(ToHex(data)); }

Convert::Bytes Convert::HexToByte(std::string_view hex) {
  auto bytes = FromHex(hex);
  if (!bytes) throw std::invalid_argument("not hexadecimal: " + std::string(hex));
  return *std::move(bytes);
}

std::string Convert::BytesToMD5(ByteView bytes, int32_t offset, int32_t count) { return BytesToMD5(Cut(bytes, offset, count)); }

std::string Convert::BytesToMD5(ByteView bytes) {
  std::array<uint8_t, EVP_MAX_MD_SIZE> digest;
  unsigned length = 0;
  // The buffer has room for the longest digest, so length must cut it to the bytes that MD5 wrote.
  EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, EVP_md5(), nullptr);
  return ToHex({digest.data(), length});
}

namespace {

// Multiplies by 2 in the byte field of AES. A bit pushed out at the top is folded back with 0x1B:
// 0x57 gives 0xAE, and 0x80 gives 0x1B.
constexpr uint8_t Double(uint8_t b) { return static_cast<uint8_t>(b << 1 ^ (b & 0x80 ? 0x1B : 0)); }

struct Box {
  std::array<uint8_t, 256> forward{}, backward{};
};
constexpr Box BOX = [] {
  Box box;
  // p runs through all bytes but 0 by steps of 3, and q through their inverses.
  uint8_t p = 1, q = 1;
  // The test must come last, since p starts at the very value that ends the loop. Zero has no
  // inverse and is never reached, so its entry is set afterwards.
  do {
    p = p ^ Double(p);
    q ^= q << 1;
    q ^= q << 2;
    q ^= q << 4;
    if (q & 0x80) q ^= 0x09;
    uint8_t s = 0x63;
    for (int turn = 0; turn < 5; ++turn) s ^= static_cast<uint8_t>(q << turn | q >> (8 - turn));
    box.forward[p] = s;
  } while (p != 1);
  box.forward[0] = 0x63;
  for (int i = 0; i < 256; ++i) box.backward[box.forward[i]] = static_cast<uint8_t>(i);
  return box;
}();

/// The cipher behind AES, also with blocks of 256 bits, for which no library of ours has it. A key is as long as a block.
class Rijndael {
 public:
  // 16 key bytes make 4 columns and 10 rounds, 32 make 8 columns and 14 rounds. Prepare checks the
  // length before a cipher is built.
  explicit Rijndael(std::span<const uint8_t> key) : f_columns(static_cast<int>(key.size()) / 4), f_rounds(f_columns + 6) {
    f_keys.assign(key.begin(), key.end());
    uint8_t constant = 1;
    for (int word = f_columns; word < f_columns * (f_rounds + 1); ++word) {
      std::array<uint8_t, 4> t;
      std::copy_n(f_keys.end() - 4, 4, t.begin());
      if (word % f_columns == 0) {
        std::rotate(t.begin(), t.begin() + 1, t.end());
        for (uint8_t& b : t) b = BOX.forward[b];
        t[0] ^= constant;
        constant = Double(constant);
      } else if (f_columns > 6 && word % f_columns == 4) {
        for (uint8_t& b : t) b = BOX.forward[b];
      }
      // Each push makes the list one byte longer, so the same distance from its end reads the next
      // byte of the word one key length back.
      for (uint8_t b : t) f_keys.push_back(f_keys[f_keys.size() - f_columns * 4] ^ b);
    }
  }

  int blockSize() const { return f_columns * 4; }

  void Encrypt(uint8_t* block) const {
    AddKey(block, 0);
    for (int round = 1; round <= f_rounds; ++round) {
      for (int i = 0; i < blockSize(); ++i) block[i] = BOX.forward[block[i]];
      ShiftRows(block, 1);
      // The last round goes without mixing, and Decrypt skips the same round when it undoes the
      // mixing.
      if (round < f_rounds) MixColumns(block);
      AddKey(block, round);
    }
  }

  void Decrypt(uint8_t* block) const {
    for (int round = f_rounds; round > 0; --round) {
      AddKey(block, round);
      // Mixing four times changes nothing, so three times more undo it.
      for (int i = 0; i < 3 && round < f_rounds; ++i) MixColumns(block);
      ShiftRows(block, -1);
      for (int i = 0; i < blockSize(); ++i) block[i] = BOX.backward[block[i]];
    }
    AddKey(block, 0);
  }

 private:
  void AddKey(uint8_t* block, int round) const {
    for (int i = 0; i < blockSize(); ++i) block[i] ^= f_keys[round * blockSize() + i];
  }

  void ShiftRows(uint8_t* block, int direction) const {
    // Blocks of eight columns turn their last two rows by 3 and 4 instead of 2 and 3. Adding
    // f_columns below keeps the index from going negative when the direction is -1.
    constexpr int small[] = {0, 1, 2, 3}, large[] = {0, 1, 3, 4};
    std::array<uint8_t, 32> from;
    std::copy_n(block, blockSize(), from.begin());
    for (int row = 1; row < 4; ++row) {
      const int shift = (f_columns == 8 ? large : small)[row] * direction + f_columns;
      for (int column = 0; column < f_columns; ++column) block[column * 4 + row] = from[(column + shift) % f_columns * 4 + row];
    }
  }

  void MixColumns(uint8_t* block) const {
    for (uint8_t* c = block; c < block + blockSize(); c += 4) {
      // Both are taken before the loop overwrites the column: the last row needs the old first
      // byte, and the sum must cover the old four.
      const uint8_t first = c[0], all = c[0] ^ c[1] ^ c[2] ^ c[3];
      for (int row = 0; row < 4; ++row) c[row] ^= all ^ Double(c[row] ^ (row < 3 ? c[row + 1] : first));
    }
  }

  int f_columns;
  int f_rounds;
  Bytes f_keys;
};

/// Checks the key and the vector, and answers the vector: zeros when the mode needs none.
Bytes Prepare(CryptAES::Mode mode, std::string_view key, std::string_view iv) {
  const CryptAES::ModeInfo& info = CryptAES::ModeInfos[static_cast<int>(mode)];
  if (key.size() * 8 != static_cast<size_t>(info.keySize)) throw std::invalid_argument("the key has not the length of the mode");
  // XOR with zeros changes nothing, so ECB can run through the same loops as CBC. The vector that
  // was passed in is ignored.
  if (info.cipherMode == CryptAES::CipherMode::ECB) return Bytes(info.blockSize / 8);
  if (iv.size() * 8 != static_cast<size_t>(info.blockSize))
    throw std::invalid_argument("the vector has not the length of a block");
  return Bytes(iv.begin(), iv.end());
}

bool IsChained(CryptAES::Mode mode) {
  return CryptAES::ModeInfos[static_cast<int>(mode)].cipherMode == CryptAES::CipherMode::CBC;
}

void Mix(uint8_t* block, const Bytes& with) {
  for (size_t i = 0; i < with.size(); ++i) block[i] ^= with[i];
}

}  // namespace

std::string CryptAES::Encrypt(std::string_view baseString, Mode mode, std::string_view key, std::string_view iv) {
  Bytes chain = Prepare(mode, key, iv);
  const Rijndael cipher(AsBytes(key));
  const size_t size = chain.size();
  Bytes data(baseString.begin(), baseString.end());
  // Rounds up to whole blocks and fills with zeros. With blocks of 16, 17 bytes become 32, 16 stay
  // 16, and an empty text stays empty.
  data.resize((data.size() + size - 1) / size * size);
  for (uint8_t* block = data.data(); block != data.data() + data.size(); block += size) {
    Mix(block, chain);
    cipher.Encrypt(block);
    if (IsChained(mode)) chain.assign(block, block + size);
  }
  return ToBase64(data);
}

std::string CryptAES::Decrypt(std::string_view encryptString, Mode mode, std::string_view key, std::string_view iv) {
  Bytes chain = Prepare(mode, key, iv);
  const Rijndael cipher(AsBytes(key));
  const size_t size = chain.size();
  auto data = FromBase64(encryptString);
  if (!data || data->size() % size != 0) throw std::invalid_argument("not an encrypted text");
  for (uint8_t* block = data->data(); block != data->data() + data->size(); block += size) {
    // The next block is mixed with this one's encrypted bytes, which Decrypt overwrites in place,
    // so they are copied first.
    const Bytes next = IsChained(mode) ? Bytes(block, block + size) : chain;
    cipher.Decrypt(block);
    Mix(block, chain);
    chain = next;
  }
  std::string text;
  const std::string_view decrypted(reinterpret_cast<const char*>(data->data()), data->size());
  for (size_t position = 0; position < decrypted.size();) {
    const char32_t character = NextCharacter(decrypted, position);
    // No length of the padding is stored. It disappears here as character 0, along with the others
    // below 0x20 and those from 0x7F to 0x9F.
    if (character >= 0x20 && (character < 0x7F || character > 0x9F)) AppendCharacter(text, character);
  }
  return text;
}

}  // namespace Orvane
