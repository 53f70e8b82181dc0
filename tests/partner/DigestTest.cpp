#include "engine/Encoding.h"
#include "engine/GZip.h"
#include "partner/AssetBundleCrypter.h"
#include "partner/Viva.h"

#include <gtest/gtest.h>

using namespace Zelkor;
using engine::AsBytes;
using engine::Bytes;

TEST(DigestTest, DigestsPrintAsPublished) {
  EXPECT_EQ(VIVA::ComputeMD5({}).ToString(), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(VIVA::ComputeMD5(AsBytes("jk8ssl")).ToString(), "0000000018e6137ac2caab16074784a6") << "leading zeros stay";
  EXPECT_EQ(VIVA::ComputeSha256(AsBytes("abc")).ToString(), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(MD5Hash::Null.ToString(), std::string(32, '0'));
  const auto hash = VIVA::ComputeSha256({});
  EXPECT_EQ(SHA256Hash(hash.ToString()), hash);
  EXPECT_EQ(MD5Hash("0123456789ABCDEFfedcba9876543210zz").ToString(), "0123456789abcdeffedcba9876543210");
  EXPECT_THROW(MD5Hash(std::string(31, '0')), std::out_of_range);
  EXPECT_THROW(MD5Hash(std::string(32, 'x')), std::invalid_argument);
}

TEST(DigestTest, MessagesComeBackUnderTheSameKeyAndTime) {
  const Bytes key(16, 7);
  for (size_t size : {0u, 1u, 15u, 16u, 1000u}) {
    const Bytes message(size, 42);
    Bytes iv(16, 1);
    const Bytes enciphered = VIVA::EncryptMessage(message, key, 1500000000, &iv);
    EXPECT_NE(iv, Bytes(16, 1));
    EXPECT_LE(enciphered.size(), size + 16);
    EXPECT_EQ(VIVA::DecryptMessage(enciphered, key, 1500000000), message);
  }
  EXPECT_THROW(VIVA::EncryptMessage({}, Bytes(5), 0), std::runtime_error);
  EXPECT_THROW(VIVA::DecryptMessage(Bytes(17), key, 0), std::runtime_error);
}

TEST(DigestTest, PackedDataIsUnpackedWithinItsLimit) {
  const Bytes plain(200000, 3);
  const Bytes packed = engine::GZip::Deflate(plain);
  EXPECT_EQ(engine::GZip::Inflate(packed), plain);
  EXPECT_THROW(engine::GZip::Inflate(packed, 100000), std::runtime_error);
  EXPECT_THROW(engine::GZip::Inflate(std::span(packed).first(packed.size() / 2)), std::runtime_error);
}

TEST(DigestTest, BundlesAreDecipheredByChainOrAsAWhole) {
  using KvSystem::AssetBundle::Crypter;
  // The producing side stores at each chained place the difference to the chained byte before it.
  const struct {
    int32_t initial, span;
    size_t size;
  } cases[] = {{0, 256, 600}, {10, 3, 100}, {50, 4, 20}, {0, 1, 0}};
  for (const auto& [initial, span, size] : cases) {
    Bytes plain(size);
    for (size_t i = 0; i < size; ++i) plain[i] = static_cast<uint8_t>(i * 31 + 5);
    Bytes stored = plain;
    uint8_t before = 99;
    for (size_t i = 0; i < size; i += i < std::min(static_cast<size_t>(initial), size) ? 1 : static_cast<size_t>(span))
      stored[i] = plain[i] ^ std::exchange(before, plain[i]);
    Crypter(initial, span).SimpleDecryption(stored, 99);
    EXPECT_EQ(stored, plain);
  }
  EXPECT_THROW(Crypter(0, 0), std::invalid_argument);

  const Bytes key(16, 1), iv(16, 2), plain(100, 3);
  Bytes file(16 + 112);
  std::ranges::copy(iv, file.begin());
  ASSERT_EQ(VIVA::viva_em(plain, key, iv, std::span(file).subspan(16)), 112);
  EXPECT_EQ(Crypter(0, 256).FullDecryption(file, key), plain);
  EXPECT_ANY_THROW(Crypter(0, 256).FullDecryption(Bytes(15), key));
}
