/*
 * Checks that a banned word is found in capitals, in full-width letters and with blanks or marks
 * between its letters.
 */
#include "framework/BannedWord.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(BannedWordTest, FindsAWordInAllItsLettersAndSeesThroughBlanks) {
  BannedWord filter;
  // Covers half-width letters up to kana; the second range adds the full-width forms.
  filter.AddAvailableCharacters(0x20, 0x30FF);
  filter.AddAvailableCharacters(0xFF00, 0xFF9F);
  filter.AddBannedWord({.word = "foul"});
  const struct {
    const char* name;
    BannedWord::Error error;
  } cases[] = {{"Varo", BannedWord::Error::None},           {"Foul", BannedWord::Error::BannedString}, {"ＦＯＵＬ", BannedWord::Error::BannedString},
               {"f.o_u l", BannedWord::Error::BannedString}, {"  ", BannedWord::Error::OnlySpace},      {"　　　", BannedWord::Error::OnlySpace},
               {"　Varo", BannedWord::Error::None}};
  for (const auto& c : cases) {
    // CheckWord answers true when something is wrong. Ideographic blanks alone count as an error,
    // but one before a name does not.
    EXPECT_EQ(filter.CheckWord(c.name), c.error != BannedWord::Error::None) << c.name;
    EXPECT_EQ(filter.GetErrorType(), c.error) << c.name;
  }
}
