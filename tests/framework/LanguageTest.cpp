// What players read where the game's own words are Japanese.
#include "engine/ContentFolder.h"
#include "engine/Files.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "framework/Language.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace Orvane;

// Translate always hands back a text: one it does not know comes out unchanged, and in a text of
// several lines the known lines change while "Kick 7" and the line breaks stay. Find tells the two
// apart by returning nothing.
TEST(LanguageTest, TextsAreFoundWholeByTheirPatternOrLineByLine) {
  engine::World world;
  // Any error the world reports while texts are looked up fails the test.
  world.reportError = [](std::string_view error) { ADD_FAILURE() << error; };
  const struct { const char *japanese, *english; } cases[] = {
      {"次へ", "Next"},
      {"あと1日", "1 day left"},
      {"あと12日", "12 days left"},
      {"2026/12/24まで", "Until 2026/12/24"},
      {"1位～3位", "Places 1 to 3"},
      {"500〜", "From 500"},
      {"ゆうびん（3通）", "ゆうびん (3)"},
      {"もちもの交換 - すべて", "Trade - Open all"},
      {"\nなし\nKick 7\n", "\nNone\nKick 7\n"},
      {"日本人", "日本人"},
      {"Kick 7", "Kick 7"},
  };
  for (const auto& c : cases) EXPECT_EQ(Language::Translate(c.japanese), c.english);
  EXPECT_EQ(Language::Find("Kick 7"), std::nullopt);
  // FindName refuses these although Translate knows two of them, so a name a player typed is not
  // mistaken for a word of the screens. A wide digit does not fit the team pattern either.
  for (const char* typed : {"なし", "チームなし", "次へ"}) EXPECT_EQ(Language::FindName(typed), std::nullopt) << typed;
  EXPECT_EQ(Language::FindName("チーム３"), std::nullopt);
  EXPECT_EQ(Language::FindName("チーム3"), "Team 3");
  EXPECT_EQ(Language::FindName("ベルクイン"), "Belquin");
}

namespace {

/// Keys of tables, beginnings that are cut off and letters with rules of their own: no player reads them.
constexpr std::string_view UNREAD[] = {"普通", "雲", "ギザギザ", "ジオラマ", "背景", "秘伝書", "ー", "ぁぃぅぇぉっゃゅょァィゥェォッャュョ"};

// Cuts a text into unbroken runs of kana and kanji; any other letter, a wide digit or a space
// among them, ends a run. "もちもの交換 - すべて" gives "もちもの交換" and "すべて". NextCharacter moves the
// position on, so the loop has no step of its own.
std::vector<std::string> JapanesePiecesOf(std::string_view text) {
  std::vector<std::string> pieces;
  bool inside = false;
  for (size_t position = 0; position < text.size();) {
    const char32_t letter = engine::NextCharacter(text, position);
    const bool japanese = (letter > 0x3040 && letter < 0x3100) || (letter >= 0x4E00 && letter < 0xA000);
    if (japanese && !inside) pieces.emplace_back();
    if (japanese) engine::AppendCharacter(pieces.back(), letter);
    inside = japanese;
  }
  return pieces;
}

}  // namespace

TEST(LanguageTest, EveryJapaneseWordThatScreensShowHasItsEnglish) {
  const std::string table = engine::ReadContentFile("Texts/English.txt").value_or("");
  std::string known;
  // Keeps what stands left of " = ", or the whole line where there is none. The line break between
  // entries stops a piece from matching across two of them.
  for (const std::string_view line : engine::Split(table, "\n")) known.append(line.substr(0, line.find(" = "))).append("\n");
  const std::filesystem::path content = engine::ContentFolder(), source = content / "../src";
  for (const auto& folder : {source / "match", source / "player", source / "repository", source / "rules", source / "screens", source / "script", source / "ui",
                             content / "Excels", content / "MenuPrefabs"})
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (!file.is_regular_file() || file.path().string().find("/Trials/") != std::string::npos) continue;
      if (file.path().filename() == "banned_word_info.csv") continue;  // what nobody may be called is shown nowhere
      // A piece counts as known when it occurs anywhere inside an entry, not just as a whole one.
      // A file that cannot be read yields no pieces and passes.
      for (const std::string& piece : JapanesePiecesOf(engine::Files::ReadText(file.path().string()).value_or("")))
        EXPECT_TRUE(std::ranges::find(UNREAD, piece) != std::end(UNREAD) || known.find(piece) != std::string::npos)
            << file.path().filename() << ": content/Texts/English.txt does not know " << piece;
    }
}
