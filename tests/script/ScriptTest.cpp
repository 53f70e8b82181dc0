/*
 * Compiles short scripts from text and plays the result back command by command. CompileScript
 * appends the mistakes it finds to a list and returns the script as bytes together with a table of
 * texts. Script reads the bytes, and ReadCommand walks them with a cursor that the caller holds,
 * until it gives None.
 */
#include "script/Script.h"
#include "script/ScriptText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

using namespace Orvane;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Played {
  ScriptCommand command;
  std::array<int32_t, Script::ARGUMENT_MAX> arguments{};
};

// ReadCommand moves the cursor on, so calls with the same cursor give one command after another.
Played Next(Script& script, int32_t& cursor) {
  Played played{};
  played.command = script.ReadCommand(cursor, played.arguments);
  return played;
}

}  // namespace

TEST(ScriptTest, WhatPeopleWriteIsWhatPlays) {
  std::vector<std::string> wrong;
  const CompiledScript compiled = CompileScript("# counts to three\n"
                                                "@SET $count 0\n"
                                                "again:\n"
                                                "@ADD $count 1\n"
                                                "@GOTO again\n",
                                                wrong);
  EXPECT_THAT(wrong, ElementsAre());
  Script script;
  script.Read(compiled.script);
  ASSERT_EQ(script.GetNumCommands(), 3);

  int32_t cursor = 0;
  // Variables of one declaration are initialised from left to right, so the three reads follow the
  // order of the script.
  const Played set = Next(script, cursor), add = Next(script, cursor), jump = Next(script, cursor);
  EXPECT_EQ(set.command, ScriptCommand::SET);
  EXPECT_EQ(set.arguments[0], Script::TEXT_VARIABLE_START);
  EXPECT_EQ(add.command, ScriptCommand::ADD);
  EXPECT_EQ(add.arguments[1], 1);
  EXPECT_EQ(jump.command, ScriptCommand::GOTO);
  // Addresses count commands, not lines: SET is 0 and the label points at ADD, which is 1.
  EXPECT_EQ(script.GetLabelAddress(jump.arguments[0]), 1);
  EXPECT_EQ(Next(script, cursor).command, ScriptCommand::None);
  EXPECT_EQ(script.GetLabelAddress(7), -1);
}

TEST(ScriptTest, MistakesAreNamedByLine) {
  const struct {
    const char *text, *mistake;
  } cases[] = {{"\n@FLY 1\n", "2: expected a command"},
               {"@SET $count\n", "1: expected arguments"},
               {"@GOTO nowhere\n", "1: expected a line \"nowhere:\""},
               {"here:\nhere:\n", "2: expected each label once"}};
  // ElementsAre with one matcher wants exactly one message, so a mistake may not cause others
  // after it.
  for (const auto& c : cases) {
    std::vector<std::string> wrong;
    CompileScript(c.text, wrong);
    EXPECT_THAT(wrong, ElementsAre(HasSubstr(c.mistake))) << c.text;
  }
}

TEST(ScriptTest, ADamagedFileEndsWhereTheDamageBegins) {
  std::vector<std::string> wrong;
  const CompiledScript compiled = CompileScript("@SET $count 0\n@ADD $count 1\n", wrong);
  // The loop stops one byte short of the whole, so the second command is always cut off and may
  // never be counted.
  for (size_t length = 0; length < compiled.script.size(); ++length) {
    Script script;
    script.Read(std::span(compiled.script).first(length));
    int32_t cursor = 0;
    while (Next(script, cursor).command != ScriptCommand::None) {}
    EXPECT_LE(script.GetNumCommands(), length >= 12 ? 1 : 0) << length;
  }
}

TEST(ScriptTest, APageNamesWhoSpeaksAndHow) {
  std::vector<std::string> wrong;
  const CompiledScript compiled =
      CompileScript("@MESSAGE_WINDOW_PLAY text\n  140003101 MOTION_NORMAL evening: Hi\n  : Ho\n", wrong);
  EXPECT_THAT(wrong, ElementsAre());
  // The second line names no speaker, so its row has -1 where the first has 140003101, and an
  // empty text instead of "evening".
  EXPECT_THAT(compiled.texts, HasSubstr("\n1,1800000001,1,140003101,\"Hi\",1,\"evening\"\n2,1800000001,2,-1,\"Ho\",-1,\"\"\n"));
}
