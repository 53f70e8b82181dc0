/*
 * Checks the conversions that stored and sent data pass through: integers and hex from bytes, MD5,
 * Base64, AES, dates, and the string builder with its lent buffers. Most tests pair known results
 * with malformed input, which must be refused by an exception or an empty result.
 */
#include "framework/Convert.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

#include "engine/DateTime.h"
#include "framework/OptimizedStringOperation.h"

using namespace Orvane;

using namespace engine;

TEST(ConvertTest, BytesAndDigests) {
  const Bytes bytes{1, 0, 0, 0, 2, 0, 0, 0x80};
  // Little-endian: 02 00 00 80 is 0x80000002, which as a signed number is INT32_MIN + 2.
  EXPECT_EQ(INT32_MIN + 2, Convert::ByteToInt(bytes, 4, 4));
  EXPECT_THROW(Convert::ByteToInt(bytes, 4, 3), std::out_of_range);
  EXPECT_THROW(Convert::ByteToInt(bytes, 5, 4), std::out_of_range);
  // Offset and length together overflow 32 bits, so the range check must not rely on their plain
  // sum.
  EXPECT_THROW(Convert::ByteToString(bytes, INT32_MAX, INT32_MAX), std::out_of_range);
  EXPECT_EQ("0AFF", Convert::ByteToHex(Bytes{0x0A, 0xFF}));
  // Either case is read, and the odd digit at the end is dropped.
  EXPECT_EQ((Bytes{0x0A, 0xFF}), Convert::HexToByte("0aFF7"));
  EXPECT_THROW(Convert::HexToByte("0x"), std::invalid_argument);
  EXPECT_EQ("900150983cd24fb0d6963f7d28e17f72", Convert::StringToMD5("abc"));
  // Start 1 and length 3 cut "abc" out of the longer text.
  EXPECT_EQ(Convert::StringToMD5("abc"), Convert::BytesToMD5(AsBytes("xabcx"), 1, 3));
}

TEST(ConvertTest, Base64) {
  for (auto [text, encoded] : std::initializer_list<std::pair<const char*, const char*>>{
           {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}}) {
    EXPECT_EQ(encoded, ToBase64(AsBytes(text)));
    EXPECT_EQ(Bytes(text, text + strlen(text)), FromBase64(encoded));
  }
  // Blanks and line breaks are skipped wherever they stand. The bad texts below lack padding, or
  // have it too early, too long or in the middle.
  EXPECT_EQ((Bytes{'a', 'b', 'c'}), FromBase64(" YW\r\nJj "));
  for (const char* bad : {"YQ", "YQ=a", "Y===", "YW#j", "====", "YQ==YQ=="}) EXPECT_FALSE(FromBase64(bad)) << bad;
}

TEST(CryptAESTest, KnownTexts) {
  using Mode = CryptAES::Mode;
  // The text has 22 bytes in UTF-8, so 10 zeros fill it up to two blocks of 16.
  const std::string key(16, 'k'), wide(32, 'k'), iv = "0123456789abcdef", text = "two blocks of\ttext \u3042";
  // What `openssl enc -aes-128-...` answers over the same bytes with zeros behind them.
  EXPECT_EQ("pm65h5aKwZyaLrAxcNb4sa6MGgz6lnuRRhVF6uY1u2g=", CryptAES::Encrypt(text, Mode::ECB_128, key, ""));
  EXPECT_EQ("GhYarU1ScK60bDPVBzyXUmGlqYHS4PV8XZ0XLLIZhNs=", CryptAES::Encrypt(text, Mode::CBC_128, key, iv));
  EXPECT_EQ("o2w07KBds84fyuNSxJOcRAm58YLy6c2+fAeBkgKV/cc=", CryptAES::Encrypt(text, Mode::ECB_256, wide, ""));
  for (Mode mode : {Mode::ECB_128, Mode::ECB_256, Mode::CBC_128, Mode::CBC_256}) {
    const bool isWide = mode == Mode::ECB_256 || mode == Mode::CBC_256;
    const std::string& fitting = isWide ? wide : key;
    // The 256-bit modes want a vector of 32 bytes here; one of 16 is refused below for CBC_256.
    const std::string vector = isWide ? iv + iv : iv;
    // Decrypting drops the tab along with the zeros used as filling, so the text does not come
    // back unchanged.
    EXPECT_EQ("two blocks oftext \u3042",
              CryptAES::Decrypt(CryptAES::Encrypt(text, mode, fitting, vector), mode, fitting, vector));
    EXPECT_THROW(CryptAES::Encrypt(text, mode, "short", vector), std::invalid_argument);
    // Valid Base64, but its 3 bytes are no whole block.
    EXPECT_THROW(CryptAES::Decrypt("YWJj", mode, fitting, vector), std::invalid_argument);
  }
  EXPECT_THROW(CryptAES::Encrypt(text, Mode::CBC_256, wide, iv), std::invalid_argument);
}

TEST(DateTimeTest, ReadsAndWrites) {
  EXPECT_EQ(637423776000000000, DateTime(2020, 12, 1).ticks());
  EXPECT_EQ("2020/02/29 23:59:58", DateTime(2020, 2, 29, 23, 59, 58).ToText("yyyy/MM/dd HH:mm:ss"));
  EXPECT_EQ("9:05 3/7 21", DateTime(2021, 3, 7, 9, 5).ToText("H:mm M/d yy"));
  EXPECT_EQ(2, DateTime(2020, 12, 1).dayOfWeek());
  // The constructor carries over: month 13 is January 2021, and its day 32 is February 1. Parse is
  // stricter and refuses such dates.
  EXPECT_EQ(DateTime(2021, 2, 1), DateTime(2020, 13, 32));
  // A sum beyond the last date stops there instead of overflowing.
  EXPECT_EQ("9999/12/31", (DateTime(9999, 1, 1) + TimeSpan::FromDays(9999)).ToText("yyyy/MM/dd"));
  for (const char* text : {"2020/12/01 09:30:00", "2020-12-1 9:30", " 2020/12/01T09:30:00 "}) {
    EXPECT_EQ(DateTime(2020, 12, 1, 9, 30), DateTime::Parse(text)) << text;
  }
  // Among these are a leap day in a common year, mixed separators, hour 24, and numbers with too
  // many digits.
  for (const char* bad : {"", "2020", "2020/12", "2020/13/01", "2021/02/29", "2020/12-01", "2020/12/01 24:00:00",
                          "2020/12/01 09", "2020/12/01 09:30:", "2020/12/01 09:30:00x", "20201/1/1", "2020/1/001"}) {
    EXPECT_FALSE(DateTime::Parse(bad)) << bad;
  }
}

TEST(OptimizedStringOperationTest, LendsOneBuffer) {
  using Text = OptimizedStringOperation;
  // Copied into a string at once, since the next text may use the same buffer.
  const std::string first = Text::i() + "a" + 1 + 'b' + 0.5f;
  EXPECT_EQ("a1b0.5", first);
  EXPECT_EQ("c", (Text::i() + "c").ToString());
  std::thread([] {
    // The second text is begun while the first is still held, so it must not write over it. A new
    // thread starts without the buffers used above.
    auto one = Text::i(), two = Text::i();
    one + "one";
    two + "two" + one;
    EXPECT_EQ("twoone", two.ToString());
  }).join();
}
