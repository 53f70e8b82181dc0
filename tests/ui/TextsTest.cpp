// Texts by part address, readings, letters on curves, and messages that are typed out.
#include "LayoutFixture.h"
#include "MenuFixture.h"
#include "assets/Resource.h"
#include "engine/ContentFolder.h"
#include "framework/Mathf.h"
#include "ui/DisplayWidgets.h"
#include "ui/MessageWindow.h"
#include "ui/UIInputField.h"
#include "ui/UITextPro.h"

using engine::TextAlignment;
using engine::Vector2;

using TextsTest = LayoutTest;

TEST(RubyTest, ReadingsAreRewrittenOrDropped) {
  const std::string player = "<rb>選手<rt>せんし</rt></rb>", goal = "<rb>得点<rt>ゴ</rt></rb>";
  // A reading is centred over its word by stepping back, writing at half size and stepping forward
  // again. The word is 2em wide and the three letters 1.5em, so it goes back 1 + 0.75 = 1.75em and
  // on by 1 - 0.75 = 0.25em. The single letter of the other word gives 1.25em and 0.75em.
  const std::string playerCode =
      "選手<space=-1.75em><voffset=1em><size=50%><mspace=1em>せんし</size></voffset><space=0.25em><mspace=1em>";
  const std::string goalCode = "得点<space=-1.25em><voffset=1em><size=50%><mspace=1em>ゴ</size></voffset><space=0.75em><mspace=1em>";
  // Tags in the wrong order are left as they stand, while a complete reading before them is still
  // rewritten. A closing tag ahead of the first opening one leaves the whole text untouched.
  const struct {
    std::string text, plain, code;
  } cases[] = {
      {"", "", ""},
      {player + "と" + goal + "と" + player, "選手と得点と選手", playerCode + "と" + goalCode + "と" + playerCode},
      {player + "<rb>壊</rt>れ<rt></rb>", "選手<rb>壊</rt>れ<rt></rb>", playerCode + "<rb>壊</rt>れ<rt></rb>"},
      {"</rb>" + player, "</rb>" + player, "</rb>" + player},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(UITextPro::RemoveRubyCode(c.text), c.plain);
    EXPECT_EQ(UITextPro::ReplaceRubyCode(c.text), c.code);
  }
}

TEST_F(TextsTest, LineBreaksAndSpacesBecomeWhatTheLabelWants) {
  Show(R"({"label": {"UITextPro": {}}})");
  using Option = UITextPro::TextOption;
  // The text holds a narrow space and the wide one, U+3000. Options that remove or replace spaces
  // treat both alike, and those for line breaks leave both as they are.
  for (const auto& [option, text] : std::initializer_list<std::pair<Option, const char*>>{
           {Option::None, "a\nb c\u3000d"},
           {Option::RemoveLinefeedAndSpace, "abcd"},
           {Option::RemoveLinefeed, "ab c\u3000d"},
           {Option::RemoveSpace, "a\nbcd"},
           {Option::ReplaceSpaceToLinefeed, "a\nb\nc\nd"},
           {Option::ReplaceLinefeedToLowSpace, "a b c\u3000d"},
           {Option::ReplaceLinefeedToSpace, "a\u3000b c\u3000d"}}) {
    Find<UITextPro>("label")->textOption = option;
    SetText("a\nb c\u3000d", "label");
    EXPECT_EQ(GetText(), text);
  }
}

TEST_F(TextsTest, AllKindsOfTextAreReachedByAddress) {
  // With no layout shown, setting does nothing, and the getters answer with an empty text and a
  // spacing of 1.
  SetText("no layout");
  EXPECT_EQ(GetText() + std::to_string(GetTextLineSpacing()), "1.000000");
  Show(R"({"a": {"parts": {"name": {"UIText": {}}}}, "b": {"parts": {"name": {"UITextPro": {}}}},
           "c": {"parts": {"name": {"UIInputField": {}}}}, "other": {"UIText": {"text": "other"}}})");
  auto* plain = Find<UIText>("a/name");
  auto* rich = Find<UITextPro>("b/name");
  SetText("Ken", "name");
  EXPECT_EQ(plain->text() + rich->text() + Find<UIInputField>("c/name")->text(), "KenKenKen");
  // An address names the part first and then an ancestor, so only the label under "a" is emptied.
  // GetText("name") therefore passes over it and answers with the one under "b".
  SetText("", {"name", "a"});
  SetText("typed", {"name", "c"});
  EXPECT_EQ(GetText("name"), "Ken") << "the first that is not empty";
  EXPECT_EQ(GetText(), "other");

  // UIText keeps whole sizes and drops the fraction, while UITextPro keeps 23.9.
  SetTextFontSize(23.9f);
  EXPECT_EQ(plain->fontSize, 23);
  EXPECT_EQ(rich->fontSize, 23.9f);
  SetTextLineSpacing(1);
  SetTextLineSpacing(1.5f, {"name", "b"});
  EXPECT_EQ(GetTextLineSpacing(), 1.5f);
  // The wrap mode acts on UIText alone, so the rich label goes on wrapping.
  SetTextHorizontalWrapMode(TextHorizontalWrapMode::Overflow);
  EXPECT_FALSE(plain->wrap);
  EXPECT_TRUE(rich->wrap);

  for (int32_t i = 0; i < 9; i++) {
    const auto alignment = static_cast<TextAlignmentType>(i);
    // Puts all labels back to the first value, so that the answer below can only come from the
    // label under "b".
    SetTextAlignment(TextAlignmentType::LeftTop);
    SetTextAlignment(alignment, {"name", "b"});
    EXPECT_EQ(GetTextAlignment(), alignment);
  }
  EXPECT_EQ(rich->alignment, TextAlignment::BottomRight);
  // The valid values end at 8. One beyond them is ignored, and the alignment set last in the loop
  // remains.
  SetTextAlignment(static_cast<TextAlignmentType>(9));
  EXPECT_EQ(GetTextAlignment("name"), TextAlignmentType::RightBottom);
}

TEST_F(TextsTest, ColoursOfTheCornersComeFromAFile) {
  const int layer = engine::AddContentLayer([](std::string_view name, std::string* content) {
    if (name != "MenuPrefabs/gold.gradient.json") return false;
    if (content != nullptr)
      *content = R"({"topLeft": "#FF0000", "topRight": "#00FF00", "bottomLeft": "#0000FF", "bottomRight": "#FFFFFF"})";
    return true;
  });
  std::string errors;
  world.reportError = [&](std::string_view error) { errors.append(error).append("\n"); };
  Show(R"({"label": {"UITextPro": {}}})");
  const UITextPro& label = *Find<UITextPro>("label");
  Resource* resource = Resource::GetInstance();
  // Each file is tried before and after it is loaded. The dialog gives a warning both times, first
  // as not loaded and then as no gradient, whereas the gradient file complains only the first time
  // and then colours the label.
  for (const char* file : {"MenuPrefabs/Dialogs/dialog_1_ok", "MenuPrefabs/gold"}) {
    SetTextGradientColor(file);
    resource->LoadRsPrefab(file);
    SetTextGradientColor(file, "label");
  }
  EXPECT_EQ(errors, "[WARNING] File is not loaded! <MenuPrefabs/Dialogs/dialog_1_ok>\n"
                    "[WARNING] File is not ColorGradientPreset! <MenuPrefabs/Dialogs/dialog_1_ok>\n"
                    "[WARNING] File is not loaded! <MenuPrefabs/gold>\n");
  EXPECT_TRUE(label.useCornerColors);
  // The corners are kept in the order top left, top right, bottom left, bottom right.
  const engine::Color expected[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 1}};
  EXPECT_TRUE(std::equal(std::begin(expected), std::end(expected), label.cornerColors.begin()));
  // Layers are registered outside the fixture, so this one would go on answering in later tests.
  engine::RemoveContentLayer(layer);
}

TEST_F(TextsTest, AreasTakeTheSizeOfTheirText) {
  Show(R"({"plain": {"size": [10, 10], "UIText": {}, "engine.ContentSizeFitter": {"horizontalFit": "preferredSize"}},
           "rich": {"size": [10, 10], "UITextPro": {}, "engine.ContentSizeFitter": {"horizontalFit": "preferredSize"}},
           "fixed": {"size": [10, 10], "UITextPro": {}}})");
  const auto width = [&](const char* part) { return layout->FindPath(part)->rectTransform()->size().x; };
  // With fitting off, the three areas keep their 10 each despite the long text.
  DisableTextAreaAutoFitting();
  SetText("Midfielder");
  EXPECT_EQ(width("plain") + width("rich") + width("fixed"), 30);
  // Takes effect at once on the text already there. Only areas with a ContentSizeFitter follow it,
  // so "fixed" stays at 10.
  EnableTextAreaAutoFitting();
  const float rich = width("rich");
  EXPECT_GT(width("plain"), 30);
  EXPECT_GT(rich, 100);
  EXPECT_EQ(width("fixed"), 10);
  SetTextFontSize(72, "rich");
  // Setting an unchanged text must not be skipped, because the area has to follow the new font
  // size.
  SetText("Midfielder", "rich");
  EXPECT_NEAR(width("rich"), rich * 2, 0.1f) << "the same text in another size";
}

TEST_F(TextsTest, ANameIsWrittenSmallerRatherThanBroken) {
  Show(R"({"line": {"size": [100, 60], "UITextPro": {"fontSize": 22, "wrap": false}}, "block": {"size": [100, 60], "UITextPro": {"fontSize": 22}}})");
  // Long and short names alternate on the same labels, so a short name also shows that the full
  // size of 22 returns after a longer one was shrunk.
  for (const auto& [name, shrinks] : std::initializer_list<std::pair<const char*, bool>>{
           {"WWWWWWWW", true}, {"漢字漢字漢字漢字", true}, {"Al", false}, {"😀😀😀😀😀😀😀😀", true}, {"Rovers", false}}) {
    SetNameText(name);
    for (const char* part : {"line", "block"}) {
      auto* label = Find<UITextPro>(part);
      // The characters and bounds read below belong to the mesh, which has to be rebuilt for the
      // new name first.
      label->ForceMeshUpdate();
      EXPECT_EQ(label->characters().back().line, 0) << name;
      // The area is 100 wide, and one unit is allowed for rounding.
      EXPECT_LE(label->textBounds().width, 101) << name;
      EXPECT_EQ(label->fontSize < 22, shrinks) << name;
    }
  }
  // "block" can break at the space and keeps 22, while "line" does not wrap and has to shrink.
  SetNameText("Harbour Lights");
  EXPECT_EQ(Find<UITextPro>("block")->fontSize, 22) << "between words there is room for a break";
  EXPECT_LT(Find<UITextPro>("line")->fontSize, 22);
}

// Effects

namespace {

struct Letter {
  Vector2 middle;
  /// How its line turns there, in degrees.
  float turn;
};

/// All letters are alike, so that their middles tell where the effect has put them.
std::vector<Letter> LettersOf(UITextPro& label) {
  label.ForceMeshUpdate();
  std::vector<Letter> letters;
  // Each letter has four vertices. The edge from v[0] to v[3] runs along its foot and gives the
  // turn, and the middle of the diagonal from v[0] to v[2] is the middle of the letter. An empty
  // text has no vertices and gives an empty list.
  for (size_t i = 0; i < label.vertices().size(); i += 4) {
    const engine::Vector3* v = &label.vertices()[i];
    const Vector2 line = Vector2(v[3]) - Vector2(v[0]);
    letters.push_back({(Vector2(v[0]) + Vector2(v[2])) * 0.5f, std::atan2(line.y, line.x) * Mathf::Rad2Deg});
  }
  return letters;
}

}  // namespace

TEST_F(TextsTest, LettersStandOnACurve) {
  Show(R"({"label": {"size": [600, 60], "UITextPro": {"text": "HHHHH", "wrap": false}}})");
  UITextPro& label = *Find<UITextPro>("label");
  const auto straight = LettersOf(label);
  label.effectType = UITextPro::EffectType::Curved;
  const auto curved = LettersOf(label);
  ASSERT_EQ(curved.size(), 5u);
  EXPECT_NEAR(curved[2].middle.y - straight[2].middle.y, 25, 0.1f) << "a quarter of the scale";
  EXPECT_NEAR(curved[2].turn, 0, 0.5f);
  // Left of the middle the line still climbs, which is a positive turn. The letter at the same
  // distance to the right mirrors it.
  EXPECT_GT(curved[1].turn, 10);
  EXPECT_NEAR(curved[3].turn, -curved[1].turn, 0.5f);

  // Switching the label off gives the straight letters back, and switching it on has to give
  // exactly the same curve, so shifts must not add up from one rebuild to the next.
  label.SetEnabled(false);
  EXPECT_EQ(LettersOf(label)[2].middle, straight[2].middle);
  label.SetEnabled(true);
  EXPECT_EQ(LettersOf(label)[2].middle, curved[2].middle);
  label.SetTextOverride("");
  EXPECT_TRUE(LettersOf(label).empty());
}

TEST_F(TextsTest, AnArchKeepsDistancesAndItsAlignedEnd) {
  Show(R"({"label": {"size": [600, 60], "UITextPro": {"text": "HHHHH", "wrap": false}}})");
  UITextPro& label = *Find<UITextPro>("label");
  const auto straight = LettersOf(label);
  label.effectType = UITextPro::EffectType::Arched;
  using V = UITextPro::TextVAlignment;
  // Places on the line, for letters that are turned about it.
  const auto foot = [&](const Letter& letter) {
    const float half = straight[0].middle.y - label.characters()[0].baseline;
    return letter.middle + Vector2{Mathf::Sin(letter.turn), -Mathf::Cos(letter.turn)} * half;
  };
  for (const auto& [h, v] :
       {std::pair{AlignmentType::Left, V::Base}, {AlignmentType::Center, V::Bottom}, {AlignmentType::Right, V::Top}}) {
    label.hAlignment = h, label.vAlignment = v;
    const auto arched = LettersOf(label);
    float low = INFINITY, high = -INFINITY;
    for (size_t i = 0; i < 5; i++) {
      low = std::min(low, foot(arched[i]).y), high = std::max(high, foot(arched[i]).y);
      if (i > 0) {
        // Measured between the feet, neighbours stay as far apart as on the straight line. Their
        // middles would not, as the letters fan out on the arch.
        EXPECT_NEAR((foot(arched[i]) - foot(arched[i - 1])).Length(), (straight[i].middle - straight[i - 1].middle).Length(),
                    0.05f);
      }
    }
    const float baseline = label.characters()[0].baseline;
    // The vertical alignment picks what rests on the baseline: the first letter for Base, the
    // lowest foot for Bottom and the highest for Top.
    EXPECT_NEAR(v == V::Base ? foot(arched[0]).y : v == V::Bottom ? low : high, baseline, 0.05f);
    const float left = foot(arched[0]).x - straight[0].middle.x, right = foot(arched[4]).x - straight[4].middle.x;
    // The aligned end keeps its x. For Center both ends move in by the same amount in opposite
    // directions, so the two shifts add up to 0.
    EXPECT_NEAR(h == AlignmentType::Left ? left : h == AlignmentType::Right ? right : left + right, 0, 0.05f);
  }
}

TEST_F(TextsTest, VerticalLettersTurnInPlace) {
  Show(R"({"label": {"size": [600, 60], "UITextPro": {"text": "漢ー。", "fontSize": 20, "wrap": false}}})");
  UITextPro& label = *Find<UITextPro>("label");
  const auto straight = LettersOf(label);
  label.effectType = UITextPro::EffectType::Vertically;
  const auto vertical = LettersOf(label);
  // The kanji and the full stop turn by 90 degrees, and the long vowel mark stays as it is,
  // already lying along the line. The full stop also moves by 12 at this font size of 20.
  const float turns[] = {90, 0, 90}, shifts[] = {0, 0, 12};
  for (size_t i = 0; i < 3; i++) {
    EXPECT_NEAR(vertical[i].turn, turns[i], 0.01f);
    EXPECT_NEAR(vertical[i].middle.x, straight[i].middle.x, 0.01f);
    EXPECT_NEAR(vertical[i].middle.y, straight[i].middle.y + shifts[i], 0.01f);
  }
}

// Messages

using MessageWindowTest = MenuTest;

TEST_F(MessageWindowTest, TypesItsMessageWithWholeTags) {
  auto* window = Add<MessageWindow>();
  // Advances the message by one step first and then reads what is shown, so each call stands for
  // one update.
  const auto next = [window] { return window->UpdateOutputMessage(), window->GetOutputMessage(); };
  window->SetUserName("Ken");
  window->SetMessageSpeed(Define::MessageSpeed::Fast);
  window->SetMessage("ab<color=#FF0000>cd</color>ef");
  EXPECT_FALSE(window->OutPuttedMessage());
  // Four letters are out, and tags do not count as letters. The rest follows in a fully
  // transparent colour, which keeps the layout from jumping, and its own tags are left out so that
  // they cannot end that colour early.
  EXPECT_EQ(next(), "ab<color=#FF0000>cd<color=#00000000>ef") << "what is to come has its place, unseen";
  EXPECT_EQ(next(), "ab<color=#FF0000>cd</color>ef");
  EXPECT_TRUE(window->OutPuttedMessage());

  window->SetMessage("{userName}さん<br>は▽1 < 2");
  // The name is filled in, both <br> and ▽ become line breaks, and a "<" that opens no tag stays
  // as text.
  EXPECT_EQ(next(), "Kenさん\nは\n1 < 2") << "from where the last one stood";
  // Goes back to the beginning. Setting a new message alone does not do that, as the step above
  // shows.
  window->InitVariable();
  window->SetMessage("{userName}さん<br>は▽1 < 2");
  window->SetMessageSpeed(Define::MessageSpeed::Normal);
  EXPECT_EQ(next(), "K<color=#00000000>enさん\nは\n1 < 2");
  // At normal speed one letter comes with each step. One before the loop, eight in it and one
  // after make ten, counting line breaks and spaces, so the text stands just before the "<".
  for (int i = 0; i < 8; i++) next();
  EXPECT_EQ(next(), "Kenさん\nは\n1 <color=#00000000>< 2");

  window->InitVariable();
  window->SetMessage("one<br>two");
  window->SetMessageSpeed(Define::MessageSpeed::All);
  EXPECT_EQ(next(), "one\ntwo");
}
