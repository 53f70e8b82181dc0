/*
 * Checks the JSON value type by writing, parsing and comparing. It covers the exact text of
 * numbers and strings, the wording and place of parse errors, the line and column kept by each
 * parsed value, and the building of values with Set and Append.
 */
#include "engine/Json.h"

#include <gtest/gtest.h>

using engine::Json;
using engine::JsonError;

TEST(JsonTest, ValuesKeepTheirOrderKindAndPrecision) {
  const std::string text = R"({"z":1,"a":1.0,"n":[9223372036854775807,18446744073709551615,0.1,1e+300,-5],"t":"a\"\\\nß€😀","e":{},"l":[],"b":true,"x":null})";
  const Json json = Json::Parse(text).value();
  EXPECT_EQ(json.Write(), text);
  EXPECT_EQ(Json::Parse(json.Write(true)).value(), json);
  EXPECT_EQ(json["z"].kind(), Json::Kind::Integer);
  EXPECT_EQ(json["a"].kind(), Json::Kind::Number);
  EXPECT_NE(json["z"], json["a"]);
  // The largest unsigned number does not fit a signed integer, so its bits are kept and the cast
  // brings the value back.
  EXPECT_EQ(static_cast<uint64_t>(json["n"][1].AsInteger()), UINT64_MAX);
  EXPECT_EQ(json["n"][2].AsNumber(), 0.1);
  // Looking into something missing yields an empty value that can be asked further, and only the
  // last call falls back to 7.
  EXPECT_EQ(json["missing"]["deeper"][3].AsInteger(7), 7);
}

TEST(JsonTest, FloatsAreWrittenShortAndReadBackAlike) {
  // Among these are 2^24, the largest float and the smallest one above zero.
  for (float value : {0.1f, 1.f / 3, 16777216.f, 3.4028235e38f, 1e-45f, -0.7f, 100.f}) {
    const std::string text = Json(value).Write();
    EXPECT_LE(text.size(), 16u) << text;
    EXPECT_EQ(Json::Parse(text)->AsFloat(), value) << text;
  }
  EXPECT_EQ(Json(0.1f).Write(), "0.1");
  // JSON has no infinity, so null stands in for it.
  EXPECT_EQ(Json(std::numeric_limits<double>::infinity()).Write(), "null");
}

TEST(JsonTest, WhatIsWrittenCanBeReadBack) {
  Json json = Json::Object();
  // The length of 3 keeps the zero byte. ED A0 80 encodes half a surrogate pair, which UTF-8
  // forbids, so each of its three bytes becomes one replacement character.
  json.Set("a\xFF", Json::List()).Append(std::string("\0\n\x7F", 3) + "\xED\xA0\x80😀");
  json.Set("b", "決\xE6\xB1");
  const auto back = Json::Parse(json.Write());
  ASSERT_TRUE(back);
  EXPECT_EQ((*back)["b"].AsText(), "決\uFFFD\uFFFD");
  EXPECT_EQ((*back)["a\uFFFD"][static_cast<size_t>(0)].AsText(), std::string("\0\n\x7F", 3) + "\uFFFD\uFFFD\uFFFD😀");
}

TEST(JsonTest, ErrorsNameThePlaceAndWhatWasExpected) {
  const struct {
    const char* text;
    const char* message;
  } cases[] = {
      {"", "f:1:1: expected a value"},
      {"{\n  \"a\": 1\n  \"b\": 2}", "f:3:3: expected \",\" or \"}\" after a member"},
      {"{\"a\" 1}", "f:1:6: expected \":\" after the member's name"},
      {"[1] 2", "f:1:5: expected the end of the text"},
      {"{a: 1}", "f:1:2: expected a member name in double quotes"},
  };
  for (const auto& c : cases) {
    JsonError error;
    EXPECT_FALSE(Json::Parse(c.text, &error, "f").has_value()) << c.text;
    EXPECT_EQ(error.Message(), c.message);
  }
  // Invalid bytes are refused in reading, though writing replaces them.
  EXPECT_FALSE(Json::Parse("\"\xFF\"").has_value());
  EXPECT_FALSE(Json::Parse("\"open").has_value());
  // Deep nesting must end in an error before it exhausts the stack.
  EXPECT_FALSE(Json::Parse(std::string(100000, '[')).has_value());
}

TEST(JsonTest, ValuesKnowTheirPlaceInATextThatPeopleWrote) {
  const Json json = Json::Parse("// colours\n{\n  /* two\n lines */ \"a\" : [1,\n   \"x\", {}],\n  \"b\": 2, // last\n}").value();
  EXPECT_EQ(json.line(), 2);
  EXPECT_EQ(json["a"].line(), 4);
  EXPECT_EQ(json["a"][1].line(), 5);
  EXPECT_EQ(json["a"][1].column(), 4);
  EXPECT_EQ(json["a"][2].column(), 9);
  EXPECT_EQ(json["b"].line(), 6);

  const Json list = Json::Parse("[\n {\"a\": [[],\n [1]]},\n {},\n\n 3]").value();
  // A plain 0 could also be taken for a null pointer, and so for a member name; the cast picks the
  // index.
  EXPECT_EQ(list[static_cast<size_t>(0)].line(), 2);
  EXPECT_EQ(list[static_cast<size_t>(0)]["a"][1][static_cast<size_t>(0)].column(), 3);
  EXPECT_EQ(list[1].line(), 4);
  EXPECT_EQ(list[2].line(), 6);
}

TEST(JsonTest, MembersAreSetInPlaceOrAdded) {
  Json json;
  json.Set("b", 1);
  // Set and Append return the new value, so the last Set turns the appended "x" into an object.
  json.Set("a", Json::List()).Append("x").Set("y", true);
  // Setting a member again keeps its first place, so "b" stays before "a".
  json.Set("b", 2.5);
  EXPECT_EQ(json.Write(), R"({"b":2.5,"a":[{"y":true}]})");
}
