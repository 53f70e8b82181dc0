/*
 * Checks that records described by a list of fields turn into JSON and back. Fields() decides what
 * is written and in which order, while the hooks run before writing and after reading. One test
 * compares the exact text and a second writing of what was read; the other feeds faulty input and
 * looks at which defaults survive.
 */
#include "engine/FieldJson.h"

#include <gtest/gtest.h>

namespace {

using engine::Field;
using engine::Json;

enum class Foot : int32_t { Left = 1, Right = 2 };
// The names let a text such as "left" be read, while writing gives the number.
std::span<const engine::EnumName> NamesOf(Foot) {
  static constexpr engine::EnumName NAMES[] = {{"left", 1}, {"right", 2}};
  return NAMES;
}

struct Goal {
  std::string scorer;
  int32_t minute = 0;

  static std::span<const Field> Fields() {
    static const std::vector<Field> fields{FIELD(Goal, scorer), FIELD(Goal, minute)};
    return fields;
  }
};

struct MatchRecord {
  int64_t id = -1;
  uint64_t seed = 0;
  bool won = true;
  float share = 0.5f;
  Foot foot = Foot::Right;
  engine::Vector3 ball{1, 2, 3};
  std::vector<Goal> goals{{"nobody", 1}};
  std::array<int32_t, 2> score{};
  // It is not among the Fields, so only OnAfterDeserialize can make it true.
  bool prepared = false;

  // This is 2^53 + 1, the first whole number a double cannot hold, so a detour through double
  // would show.
  void OnBeforeSerialize() { id = 9007199254740993; }
  void OnAfterDeserialize() { prepared = true; }
  static std::span<const Field> Fields() {
    static const std::vector<Field> fields{
        FIELD(MatchRecord, id),   FIELD(MatchRecord, seed), FIELD(MatchRecord, won),   FIELD(MatchRecord, share),
        FIELD(MatchRecord, foot), FIELD(MatchRecord, ball), FIELD(MatchRecord, goals), FIELD(MatchRecord, score)};
    return fields;
  }
};

TEST(FieldJsonTest, RecordsAreWrittenInOrderAndReadBackExactly) {
  MatchRecord record;
  record.seed = UINT64_MAX;
  record.share = 0.1f;
  record.foot = Foot::Left;
  record.goals = {{"Aya \"the cat\"", 12}, {"", 90}};
  record.score = {2, 1};
  const std::string text = engine::ToJson(record);
  EXPECT_EQ(text,
            R"({"id":9007199254740993,"seed":18446744073709551615,"won":true,"share":0.1,"foot":1,"ball":{"x":1.0,"y":2.0,"z":3.0},)"
            R"("goals":[{"scorer":"Aya \"the cat\"","minute":12},{"scorer":"","minute":90}],"score":[2,1]})");
  auto back = engine::FromJson<MatchRecord>(text);
  ASSERT_TRUE(back);
  EXPECT_TRUE(back->prepared);
  EXPECT_EQ(engine::ToJson(*back), text);
}

TEST(FieldJsonTest, WhatIsMissingUnknownOrWrongLeavesTheFieldAsItWas) {
  // Wrong kinds and null keep the default, a short list sets only the first parts of the vector,
  // and a third score is dropped.
  const auto record = engine::FromJson<MatchRecord>(
      R"({"new":[1],"won":"yes","foot":"left","ball":[7],"goals":[{"minute":3,"extra":{}},{"minute":4294967296}],"score":[1,2,3],"seed":null})");
  ASSERT_TRUE(record);
  EXPECT_EQ(record->id, -1);
  EXPECT_TRUE(record->won);
  EXPECT_EQ(record->foot, Foot::Left);
  EXPECT_EQ(record->ball, engine::Vector3(7, 2, 3));
  ASSERT_EQ(record->goals.size(), 2u);
  // The default goal "nobody" is replaced, not filled in, so its scorer does not shine through.
  EXPECT_EQ(record->goals[0].scorer, "");
  EXPECT_EQ(record->goals[0].minute, 3);
  EXPECT_EQ(record->goals[1].minute, 0) << "too large for the field";
  EXPECT_EQ(record->score[1], 2);

  // A wrong outer kind or a text cut short gives no record at all, rather than one of defaults.
  EXPECT_FALSE(engine::FromJson<MatchRecord>("[]"));
  EXPECT_FALSE(engine::FromJson<MatchRecord>("{\"id\":1"));
  EXPECT_EQ(engine::FromJson<std::vector<int32_t>>("[1, 2, 3]"), std::vector<int32_t>({1, 2, 3}));
}

}  // namespace
