/*
 * Checks how text is broken into lines, placed and turned into a mesh. Most tests lay a string out
 * at a fixed letter size and compare the lines or pen positions. Others make sure that pictures of
 * letters do not overlap in the font's texture, and that a TextMesh rebuilds its corners when
 * something about its shape changes but otherwise keeps edits made to them.
 */
#include "engine/TextLayout.h"

#include "engine/Canvas.h"
#include "engine/Text.h"
#include "engine/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Joins the lines with a bar and drops the breaks themselves, so an empty line shows as two bars
// in a row. At size 10 a Japanese letter is 10 wide, so a width of 30 holds three. A width of 0
// means no limit.
std::string LinesOf(std::string_view text, float width, bool tags = true) {
  TextLayout layout;
  layout.Update(text, {.size = 10, .width = width, .tags = tags});
  std::string lines;
  for (const TextLayout::Line& line : layout.lines()) {
    if (&line != &layout.lines()[0]) lines += '|';
    for (size_t i = line.first; i < line.end; ++i)
      if (layout.letters()[i].character != '\n') AppendCharacter(lines, layout.letters()[i].character);
  }
  return lines;
}

}  // namespace

TEST(FontTest, NoLetterShowsTheEdgeOfItsNeighbour) {
  Font& font = *Font::BuiltIn();
  std::vector<const Font::Picture*> pictures;
  // The pointers are kept while more pictures are added, so earlier pictures must stay where they
  // are in memory.
  for (char32_t letter = U'A'; letter <= U'Z'; ++letter)
    for (const float size : {160.0f, 10.0f, 60.0f}) pictures.push_back(&font.GetPicture(letter, size));
  for (const Font::Picture* a : pictures)
    for (const Font::Picture* b : pictures) {
      // Two pictures are apart if they are on different textures or one ends before the other
      // begins on either axis. Touching edges are allowed.
      const bool apart =
          a->texture != b->texture || a->uv.z <= b->uv.x || b->uv.z <= a->uv.x || a->uv.w <= b->uv.y || b->uv.w <= a->uv.y;
      ASSERT_TRUE(a == b || apart);
    }
}

TEST(TextLayoutTest, LinesBreakWhereReadersExpectIt) {
  // In "試合「開始」" the second line has room for three letters, but then the closing bracket would
  // begin the third, so 始 moves down with it. A minus before a number is no place to break, while
  // the hyphen in a word is. Tags that are not understood stay as text.
  const struct {
    const char* text;
    float width;
    const char* lines;
  } cases[] = {
      {"a free kick", 0, "a free kick"},
      {"free kick", 25, "free |kick"},
      {"one\n\ntwo", 100, "one||two"},
      {"試合開始です", 30, "試合開|始です"},
      {"試合開。始", 30, "試合|開。始"},    // no line begins with a full stop
      {"試合「開始」", 30, "試合|「開|始」"},  // and none ends with an opening bracket
      {"won by -3 to-day", 40, "won by |-3 to-|day"},
      {"選手<voffset=1em><size=50%>せんしゅだ</size></voffset>。が", 56, "選手せんしゅだ。|が"},  // readings break no line
      {"goalkeeper", 20, "goa|lke|epe|r"},
      {"<b>two</b> <size=50%>x</size><none>", 0, "two x<none>"},
      {"2 < 3 <color=nothing>", 0, "2 < 3 <color=nothing>"},
      {"two<br>lines", 0, "two|lines"},
  };
  for (const auto& c : cases) EXPECT_EQ(LinesOf(c.text, c.width), c.lines);
  EXPECT_EQ(LinesOf("<b>plain</b>", 0, false), "<b>plain</b>");
}

TEST(TextLayoutTest, ReadingsStandAboveTheMiddleOfTheirWord) {
  TextLayout layout;
  // Two letters with a reading of three, each half as wide.
  layout.Update("選手<space=-1.75em><voffset=1em><size=50%><mspace=1em>せんし</size></voffset><space=0.25em><mspace=1em>A",
                {.size = 20});
  const auto& letters = layout.letters();
  ASSERT_EQ(letters.size(), 6u);
  // The word is 2 * 20 = 40 wide and the pen goes back 1.75 * 20 = 35, to 5. Three half-size
  // letters of 10 end at 35, which leaves 5 on either side, and the last space of 5 brings the pen
  // to 40, where the word ended.
  EXPECT_FLOAT_EQ(letters[2].pen.x, 5);
  EXPECT_FLOAT_EQ(letters[4].pen.x + letters[4].advance, 35);
  EXPECT_FLOAT_EQ(letters[2].pen.y - letters[0].pen.y, 20);
  EXPECT_FLOAT_EQ(letters[5].pen.x, 40);
  EXPECT_FLOAT_EQ(letters[5].advance, 20);
}

TEST(TextLayoutTest, NoLineTearsAWordWithAReading) {
  const std::string player = "選手<space=-1.75em><voffset=1em><size=50%><mspace=1em>せんし</size></voffset><space=0.25em><mspace=1em>";
  // The first three letters take 30 and the word 20 more, which is over 40, so the word moves down
  // whole and takes its reading along.
  EXPECT_EQ(LinesOf("あいう" + player + "が", 40), "あいう|選手せんしが");
  EXPECT_EQ(LinesOf(player + player + player, 30), "選手せんし|選手せんし|選手せんし");
  EXPECT_EQ(LinesOf(player, 10), "選|手せんし") << "it does not fit any line";
}

TEST(TextLayoutTest, AMeshHasFourCornersForEachLetterAndKeepsEditsUntilItChanges) {
  World world;
  SceneObject* object = world.scene().Create("text");
  object->AddComponent<RectTransform>()->SetSize({200, 100});
  auto* mesh = object->AddComponent<TextMesh>();
  mesh->alignment = TextAlignment::Center;
  mesh->SetText("A b");
  EXPECT_TRUE(mesh->havePropertiesChanged());
  mesh->ForceMeshUpdate();
  EXPECT_FALSE(mesh->havePropertiesChanged());
  ASSERT_EQ(mesh->characters().size(), 3u);
  // The blank has an entry among the characters but no corners, so b starts at corner 4.
  ASSERT_EQ(mesh->vertices().size(), 8u);
  EXPECT_FALSE(mesh->characters()[1].visible);
  EXPECT_EQ(mesh->characters()[2].vertexIndex, 4);
  const auto& v = mesh->vertices();
  // The corners of a letter run from bottom left to top left, top right and bottom right.
  EXPECT_TRUE(v[0].x == v[1].x && v[0].y < v[1].y && v[2].x > v[1].x && v[3].y == v[0].y);
  EXPECT_NEAR(mesh->textBounds().center().x, 0, 3);

  mesh->vertices()[0].x = 7;
  mesh->UpdateVertices();
  // A frame without changes must not build the mesh again, or the edited corner would be lost.
  world.Step(0, 1);
  EXPECT_EQ(mesh->vertices()[0].x, 7);
  mesh->SetColor({1, 0, 0, 0.5f});
  EXPECT_FALSE(mesh->havePropertiesChanged()) << "fading leaves the edits alone";
  // Plain fields, setters and the size of the rectangle must all be noticed. The update after each
  // change clears the mark, so the next one is tested on its own.
  const std::function<void()> changes[] = {[&] { mesh->fontSize = 20; }, [&] { mesh->alignment = TextAlignment::Left; },
                                           [&] { mesh->useCornerColors = true; }, [&] { mesh->autoSize = true; }, [&] { mesh->SetText("Ab\n\t　c"); },
                                           [&] { object->rectTransform()->SetSize({100, 100}); }};
  for (const auto& change : changes) {
    change();
    EXPECT_TRUE(mesh->havePropertiesChanged());
    mesh->ForceMeshUpdate();
    EXPECT_FALSE(mesh->havePropertiesChanged());
  }
  EXPECT_EQ(mesh->characters().size(), 6u);
  // Of the six characters only A, b and c are drawn, with four corners each.
  EXPECT_EQ(mesh->vertices().size(), 12u) << "breaks and blanks have no ink";

  // Without wrapping the text cannot go on in another line, so only smaller letters can make it
  // narrower.
  mesh->autoSize = true, mesh->wrap = false;
  mesh->SetText("a very long text that does not fit");
  mesh->ForceMeshUpdate();
  EXPECT_LE(mesh->textBounds().width, 202);
}
