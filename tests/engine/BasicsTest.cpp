/*
 * Pins down the edge behaviour of small value helpers: wrapping arithmetic, byte streams, two
 * containers, UTF-8 text measured in UTF-16 units, and number formatting and parsing. The tests
 * share no state and do not depend on their order. Expected values are written out as literals in
 * many places, so a change in rounding, padding or error handling shows up as a differing text or
 * number. Access outside a range is expected to end in an exception or a null pointer.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/Bytes.h"
#include "engine/EnumArray.h"
#include "engine/Numbers.h"
#include "engine/OrderedMap.h"
#include "engine/Text.h"
#include "engine/Wrap.h"

using namespace engine;

TEST(WrapTest, OverflowAndConversion) {
  constexpr int32_t most = std::numeric_limits<int32_t>::max(), least = std::numeric_limits<int32_t>::min();
  EXPECT_EQ(least, Wrap::Add(most, 1));
  EXPECT_EQ(most, Wrap::Sub(least, 1));
  EXPECT_EQ(-2, Wrap::Mul(most, 2));
  // 0x4000 * 6 is 0x18000; its low 16 bits, 0x8000, are -32768 as an int16_t.
  EXPECT_EQ(static_cast<int16_t>(0x4000 * 6), Wrap::Mul<int16_t>(0x4000, 6));
  // Shift counts are taken modulo 32: 33 acts as 1, and 34 below acts as 2, which turns -4 into -1
  // with the sign kept.
  EXPECT_EQ(2, Wrap::Shift(1, 33));
  EXPECT_EQ(-1, Wrap::ShiftRight(-4, 34));

  // Conversions saturate where the arithmetic above wraps. 2147483648.0f is one past the largest
  // int32_t and is clamped, while its negative fits exactly. Fractions are cut toward zero, and
  // NaN gives 0.
  EXPECT_EQ(most, Wrap::To(3e9f));
  EXPECT_EQ(most, Wrap::To(2147483648.0f));
  EXPECT_EQ(least, Wrap::To(-2147483648.0f));
  EXPECT_EQ(-2, Wrap::To(-2.9f));
  EXPECT_EQ(0, Wrap::To(std::numeric_limits<float>::quiet_NaN()));
  EXPECT_EQ(0u, Wrap::To<uint8_t>(-1.5));
  EXPECT_EQ(255u, Wrap::To<uint8_t>(255.9));
  EXPECT_EQ(std::numeric_limits<int64_t>::max(), Wrap::To<int64_t>(1e30));
}

TEST(BytesTest, BothOrdersReadBackAndStopAtTheEnd) {
  enum class Kind : int16_t { Goal = 0x0102 };
  for (const std::endian order : {std::endian::little, std::endian::big}) {
    ByteWriter writer(order);
    writer.Write(int32_t{0});  // the length, filled in below
    writer.Write(Kind::Goal);
    writer.Write(true);
    writer.Write(-2.5);
    writer.WriteText("あ");
    const int64_t end = writer.position();
    // Going back overwrites the placeholder in place; the bytes behind it must survive, because
    // the reader below takes them all.
    writer.Seek(0);
    writer.Write(static_cast<int32_t>(end));
    // Byte 4 is the first one after the length. Kind::Goal is 0x0102, so big endian puts 1 there
    // and little endian 2.
    EXPECT_EQ(writer.bytes()[4], order == std::endian::big ? 1 : 2);

    ByteReader reader(writer.bytes(), order);
    EXPECT_EQ(reader.Read<int32_t>(), end);
    EXPECT_EQ(reader.Read<Kind>(), Kind::Goal);
    EXPECT_TRUE(reader.Read<bool>());
    EXPECT_EQ(reader.Read<double>(), -2.5);
    EXPECT_EQ(reader.ReadText(), "あ");
    EXPECT_EQ(reader.remaining(), 0);
  }

  // Lengths out of damaged data.
  for (const int32_t length : {-1, 5, std::numeric_limits<int32_t>::max()}) {
    ByteWriter writer;
    writer.Write(length);
    writer.Write(int32_t{7});
    ByteReader reader(writer.bytes());
    // Four bytes follow the length, too few for 5 or the largest int32_t, and -1 is no length at
    // all. A failed read must leave the position alone: the length is read again right after, and
    // 7 still follows two more failures.
    EXPECT_THROW(reader.ReadText(), std::out_of_range);
    EXPECT_EQ(reader.Read<int32_t>(), length);
    EXPECT_THROW(reader.Read(length), std::out_of_range);
    EXPECT_THROW(reader.Read<int64_t>(), std::out_of_range);
    EXPECT_EQ(reader.Read<int32_t>(), 7);
    EXPECT_THROW(reader.Seek(9), std::out_of_range);
  }
}

TEST(BytesTest, AFixedBufferIsNeverLeft) {
  std::array<uint8_t, 8> buffer{};
  const auto part = std::span(buffer).first(6);
  // The writer sees six of the eight bytes and starts at 1. The int32_t fills bytes 1 to 4 and
  // leaves one, so the int16_t must fail without writing its first half: byte 5 is still 0 at the
  // end.
  ByteWriter writer(part, 1);
  writer.Write(int32_t{-1});
  EXPECT_THROW(writer.Write(int16_t{-1}), std::out_of_range);
  EXPECT_THROW(writer.WriteText("a"), std::out_of_range);
  EXPECT_THROW(writer.Seek(7), std::out_of_range);
  EXPECT_THROW(ByteWriter(buffer, -4).Write(int32_t{1}), std::out_of_range);
  EXPECT_EQ(buffer, (std::array<uint8_t, 8>{0, 255, 255, 255, 255, 0, 0, 0}));
}

TEST(EnumArrayTest, OutsideHasNoEntry) {
  enum class Side { None = -1, Left, Right, Num };
  EnumArray<Side, int> table{{3, 4}};
  EXPECT_EQ(4, table[Side::Right]);
  // None is -1 and Num is 2, on either side of the valid indexes 0 and 1.
  EXPECT_EQ(nullptr, table.At(Side::None));
  EXPECT_EQ(nullptr, table.At(Side::Num));
}

TEST(OrderedMapTest, KeepsOrderAndAddresses) {
  OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}};
  const int* first = map.Find("b");
  for (int i = 0; i < 100; ++i) map["a key long enough for the heap " + std::to_string(i)] = i;
  EXPECT_EQ(first, map.Find(std::string_view("b")));
  EXPECT_FALSE(map.Add("a", 5));
  EXPECT_EQ(2, *map.Find("a"));
  EXPECT_TRUE(map.Remove("b"));
  EXPECT_FALSE(map.Remove("b"));
  // A removed key that comes back goes to the end: "a", the 100 long keys, then "b" at index 101.
  map["b"] = 7;

  auto copy = map;
  map.clear();
  EXPECT_EQ(102u, copy.size());
  EXPECT_EQ("a", copy.begin()->first);
  EXPECT_EQ("b", std::next(copy.begin(), 101)->first);
  auto moved = std::move(copy);
  EXPECT_EQ(7, *moved.Find("b"));
  // Remove hands back the entry after the removed one, so the loop must not advance as well. The
  // odd values go, among them the 7 of "b"; 50 even numbers and the 2 of "a" remain.
  for (auto entry = moved.begin(); entry != moved.end();) entry = entry->second % 2 ? moved.Remove(entry) : std::next(entry);
  EXPECT_EQ(51u, moved.size());
}

TEST(TextTest, CountsAndCutsInUnits) {
  const std::string text = "aé\u3042\U0001F600z";  // 1 + 1 + 1 + 2 + 1 units
  EXPECT_EQ(6u, CountUnits(text));
  EXPECT_EQ("é\u3042", CutUnits(text, 1, 2));
  // The emoji takes units 3 and 4. Two units from 2 would end inside it and a cut from 4 begins
  // inside it; both drop it whole.
  EXPECT_EQ("\u3042", CutUnits(text, 2, 2)) << "half a character is left out";
  EXPECT_EQ("z", CutUnits(text, 4));
  EXPECT_EQ("", CutUnits(text, 6, 3));
  EXPECT_EQ("", CutUnits(text, 2, 0));
  EXPECT_EQ(text, ToUtf8(ToUtf16(text)));
  // U+1F600 begins with the unit 0xD83D, which is below 0xFF21 although the character itself is
  // higher.
  EXPECT_LT(CompareUnits("\U0001F600", "\uFF21"), 0) << "by units, not by characters";
  EXPECT_GT(CompareUnits("ab", "a"), 0);
  EXPECT_EQ(0, CompareUnits("ab", "ab"));
  // In turn: a lone continuation byte, an overlong form, a sequence cut short, an encoded
  // surrogate, and two bytes that UTF-8 does not use.
  for (std::string_view bad : {"\x80", "\xC0\x80", "\xE3\x81", "\xED\xA0\x80", "\xF5", "\xFF"}) {
    EXPECT_EQ(0xFFFD, ToUtf16(bad)[0]);
  }
}

TEST(TextTest, HashesTheLowBytes) {
  EXPECT_EQ(0x352441C2u, HashUnits("abc"));
  // U+3042 has the low byte 0x42, which is the code of B, so the two collide.
  EXPECT_EQ(HashUnits("B"), HashUnits("\u3042"));
  EXPECT_EQ(0u, HashUnits(""));
}

TEST(TextTest, Pieces) {
  EXPECT_EQ((std::vector<std::string_view>{"a", "", "b", ""}), Split("a,,b,", ","));
  EXPECT_EQ((std::vector<std::string_view>{""}), Split("", ","));
  EXPECT_EQ("1\n2\n", Replace("1<br>2<br>", "<br>", "\n"));
  EXPECT_EQ("a b", Trim("\t a b\r\n"));
  EXPECT_EQ("", Trim("  "));
}

TEST(TextTest, Patterns) {
  // A pattern has to cover the whole text, and a star may stand for nothing. In "aab" against
  // "*ab" a star that takes nothing fails at the second a, so the matcher must go back and let it
  // take one.
  for (auto [text, pattern, matches] : std::initializer_list<std::tuple<const char*, const char*, bool>>{
           {"button_ok", "button_*", true}, {"button_ok", "*ok", true},      {"button_ok", "b*t*_*k", true},
           {"button_ok", "button", false},  {"button_ok", "*o", false},      {"", "*", true},
           {"", "a", false},                {"aab", "*ab", true},            {"abab", "ab", false},
           {"button_ok", "button_ok**", true}}) {
    EXPECT_EQ(matches, MatchesPattern(text, pattern)) << text << " " << pattern;
  }
}

TEST(NumbersTest, Formats) {
  // Halves round away from zero, as 0.125 to 0.13. A float is rounded from its short decimal form:
  // 1.255f is stored slightly below 1.255 and still gives 1.26. D pads without counting the minus
  // sign and does not cut longer numbers, and a result that rounds to zero loses its sign.
  const std::tuple<FormatValue, const char*, const char*> cases[] = {
      {7, "D3", "007"}, {-7, "d3", "-007"}, {1234, "D2", "1234"}, {0, "D2", "00"},
      {1234567, "N0", "1,234,567"}, {-999, "N0", "-999"}, {0, "N0", "0"}, {999.5f, "N0", "1,000"}, {1234.5, "N", "1,234.50"},
      {0.125, "F2", "0.13"}, {2.5f, "F0", "3"}, {0.1f, "f1", "0.1"}, {-0.04f, "F1", "0.0"}, {9.999f, "F2", "10.00"}, {3, "F1", "3.0"},
      {255, "X", "FF"}, {10, "x2", "0a"}, {-1, "x0", "ffffffff"},
      {3.14159f, "000.00", "003.14"}, {1234567, "#,##0", "1,234,567"}, {0, "#,##0", "0"}, {12, "#,0", "12"}, {0, "#", ""},
      {5, "00", "05"}, {123, "00", "123"}, {0.5, "0.##", "0.5"}, {2.0, "0.##", "2"}, {1.255f, "0.00", "1.26"}, {-5, "00", "-05"},
      {50, "0pt", "50pt"}, {1234, "00:00", "12:34"},
      {0.1f, "", "0.1"}, {1.0f, "", "1"}, {16777216.0f, "", "1.677722E+07"}, {0.00001f, "", "1E-05"}, {0.0001f, "", "0.0001"},
      {1e15, "", "1E+15"}, {123456789012345.0, "", "123456789012345"}, {0.1, "", "0.1"}, {-0.0f, "", "0"}, {100.0, "", "100"},
      {std::numeric_limits<int64_t>::min(), "", "-9223372036854775808"}, {std::numeric_limits<uint64_t>::max(), "", "18446744073709551615"},
      {std::numeric_limits<float>::infinity(), "F1", "Infinity"}, {"text", "N0", "text"}, {true, "", "True"}};
  for (const auto& [value, format, text] : cases) EXPECT_EQ(text, ToText(value, format)) << format;
}

TEST(NumbersTest, Placeholders) {
  EXPECT_EQ("Ann has 1,234 of 05", FormatText("{0} has {1:N0} of {2:00}", "Ann", 1234, 5));
  EXPECT_EQ("|  7|7  |", FormatText("|{0,3}|{0,-3}|", 7));
  // There is one argument, so {1} has no value and is copied through like the malformed ones;
  // scanning goes on and still fills the last {0}.
  EXPECT_EQ("{1} {x} {0 {} } 7", FormatText("{1} {x} {0 {} } {0}", 7)) << "a bad placeholder stays";
  EXPECT_EQ("{7}", FormatText("{{{0}}}", 7));
}

TEST(NumbersTest, ParsingReportsFailure) {
  EXPECT_EQ(12, ParseNumber<int>(" +12 "));
  EXPECT_EQ(-1.5f, ParseNumber<float>("-1.5"));
  EXPECT_EQ(255u, ParseNumber<uint32_t>("fF", 16));
  // The whole text has to be one number in range; 2147483648 is one more than an int holds.
  for (std::string_view bad : {"", " ", "+", "+-1", "1a", "2147483648", "1.5"}) EXPECT_FALSE(ParseNumber<int>(bad)) << bad;
}
