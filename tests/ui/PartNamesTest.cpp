/*
 * Checks how calls take the names of a sprite's parts. A compile-time check guards the calls that
 * also have a switch, a list type is read back from several kinds of source, and the menu tests
 * then send lists, empty addresses and misspelt names through a real menu sprite. The last test
 * reads the shared record in MissingParts, which has to be enabled and emptied before the calls it
 * judges.
 */
#include "MenuFixture.h"
#include "assets/ResourceLoader.h"

namespace {

// A string literal converts to bool without a word, so a lone name could land in the parameter
// meant for a switch. The value is true as soon as one of these calls compiles with a name and no
// switch.
template <class T>
constexpr bool NamePassesForASwitch = requires(T& sprite) { sprite.InvalidateButton("button_yes"); } ||
                                      requires(T& sprite) { sprite.PauseAnimation("button_yes"); } ||
                                      requires(T& sprite) { sprite.SetRenderLayer(1, "button_yes"); }
|| requires(T& sprite) { sprite.SetAttachMode(AttachMode::Top, AttachScreenSize::Full, "button_yes"); };
static_assert(!NamePassesForASwitch<MenuSprite>);

std::vector<std::string> Read(const NameList& names) {
  std::vector<std::string> read;
  for (const std::string_view name : names) read.emplace_back(name);
  return read;
}

}  // namespace

TEST(NameListTest, EveryTableOfNamesServesEveryCall) {
  static constexpr std::string_view VIEWS[]{"a", "b"};
  static constexpr const char* LITERALS[]{"a", "b"};
  const std::vector<std::string> both{"a", "b"};
  EXPECT_EQ(Read({"a", "b"}), both);
  EXPECT_EQ(Read(VIEWS), both);
  EXPECT_EQ(Read(LITERALS), both);
  EXPECT_EQ(Read(both), both);
  // One string is one name, with or without braces, and is not split into its letters.
  EXPECT_EQ(Read("ab"), std::vector<std::string>{"ab"});
  EXPECT_EQ(Read(std::string("ab")), std::vector<std::string>{"ab"});
  EXPECT_EQ(Read({"ab"}), std::vector<std::string>{"ab"});
  EXPECT_TRUE(Read({}).empty());
}

TEST_F(MenuTest, AListOfTwoLayoutsMakesTwoSprites) {
  TestMenu* menu = AddOpenMenu();
  EXPECT_EQ(menu->SetData({TestMenu::LAYOUT, TestMenu::LAYOUT}, 1).size(), 2u);
  EXPECT_NE(menu->SetData("MenuPrefabs/Dialogs/dialog_1_yesno", 2), nullptr);
}

TEST_F(MenuTest, AnEmptyAddressMeansAllParts) {
  MenuSprite* sprite = AddOpenMenu()->sprite;
  sprite->SetAlpha(0.5f, {});
  sprite->SetScale({2, 2, 2}, {});
  sprite->EnableHitTest();
  for (const auto& part : *sprite->GetPartsList({})) {
    EXPECT_EQ(part->color.a(), 0.5f) << part->name();
    EXPECT_EQ(part->scale, engine::Vector3(2, 2, 2)) << part->name();
    EXPECT_TRUE(part->hitTestEnabled) << part->name();
  }
}

TEST_F(MenuTest, ARunCanListTheNamesThatFoundNothing) {
  MissingParts::Enable();
  MenuSprite* sprite = AddOpenMenu()->sprite;
  // Opening the menu may have recorded names of its own, and the exact comparison below allows
  // none of them.
  MissingParts::Get().clear();
  sprite->SetText("Quit?", "text_message");
  sprite->SetText("Quit?", "text_mesage");
  sprite->SetText("Quit?", "text_mesage");
  sprite->InvalidateButton(true, {"button_yes", "windov"});
  sprite->Hide("button_maybe");
  sprite->Hide("nothing_*");
  EXPECT_EQ(sprite->GetGameObject("button_maybe_not"), nullptr);
  const std::string layout = std::string(TestMenu::LAYOUT) + ": ";
  // A repeated miss is listed once. An address runs from the part to its ancestor but is written
  // from the outside in, so {"button_yes", "windov"} reads "windov/button_yes". The pattern
  // "nothing_*" and the plain query by GetGameObject leave no entry.
  EXPECT_EQ(MissingParts::Get(),
            (std::vector<std::string>{layout + "text_mesage", layout + "windov/button_yes", layout + "button_maybe"}));
}
