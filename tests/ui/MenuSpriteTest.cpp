// What a menu sprite keeps, and what it tells of its parts.
#include "MenuFixture.h"
#include "assets/Resource.h"
#include "engine/Canvas.h"
#include "engine/ContentFolder.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"

namespace {

// Both names lead to the same content, so a change from one to the other should show in nothing
// but the name.
constexpr std::string_view PANEL = "MenuPrefabs/Tests/panel", OTHER = "MenuPrefabs/Tests/other";

class MenuSpriteTest : public MenuTest {
 protected:
  // The content layer is a member with an initializer, so it is in place before this body runs and
  // the two prefabs can be found. They are loaded before SetData asks for one.
  MenuSpriteTest() {
    for (const std::string_view name : {PANEL, OTHER}) Resource::GetInstance()->LoadRsPrefab(name, main);
    sprite = Graphic::GetInstance()->AddMenuSprite(main);
    sprite->SetData(PANEL);
  }
  // The layer is registered outside the fixture and would otherwise still answer in later tests.
  ~MenuSpriteTest() override { engine::RemoveContentLayer(f_content); }

  MenuSprite* sprite;

 private:
  const int f_content = engine::AddContentLayer([](std::string_view name, std::string* content) {
    if (name != std::string(PANEL) + ".json" && name != std::string(OTHER) + ".json") return false;
    // A null `content` only asks whether the name exists, so nothing may be written then.
    if (content != nullptr) *content = R"({"size": [640, 1136], "engine.Canvas": {}, "MenuSpriteInfo": {},
      "engine.Animator": {"controller": {"states": {"open": {"length": 1}, "wait": {"length": 0.2}}, "first": "wait"}},
      "parts": {"a": {"UIImage": {}, "size": [10, 20]}, "sheet": {"anchor": "fill", "UIImage": {}}, "c": {"UIImage": {}}}})";
    return true;
  });
};

}  // namespace

TEST_F(MenuSpriteTest, AnotherLayoutChangesNothingElse) {
  const auto order = [this] { return sprite->GetGameObject()->GetComponent<engine::Canvas>()->sortingOrder; };
  struct Look {
    int32_t layer, priority, order, lastLayer;
    bool shown;
    Color color;
    engine::Vector3 place;
    // Compares member by member, so a property added to Look is checked without further code.
    bool operator==(const Look&) const = default;
  };
  const auto look = [&] {
    return Look{sprite->GetRenderLayer(), sprite->GetDrawPriority(), order(), sprite->GetLastRenderLayer(), sprite->IsShown(),
                sprite->GetColor("a"), sprite->GetPosition()};
  };
  sprite->SetColor({20, 30, 40});
  sprite->SetPosition({7, 8, 9});
  for (const int32_t layer : {Define::RENDER_LAYER_UI, Define::RENDER_LAYER_SUBSCREEN, Define::RENDER_LAYER_FOOTER,
                              Define::RENDER_LAYER_HEADER, Define::RENDER_LAYER_HEADER_MOVED, Define::RENDER_LAYER_DIALOG,
                              Define::RENDER_LAYER_DIALOG_SAVED, Define::RENDER_LAYER_TRANSITION, Define::RENDER_LAYER_NETWORK}) {
    SCOPED_TRACE(layer);
    sprite->SetRenderLayer(layer);
    // The priority follows the layer, so each round has values of its own and one left over from
    // the round before would be noticed.
    sprite->SetDrawPriority(layer + 5);
    // Even layers are tested shown and odd ones hidden, as a new layout must neither reveal nor
    // hide the sprite.
    layer % 2 == 0 ? sprite->Show() : sprite->Hide();
    const Look before = look();
    EXPECT_EQ(before.layer, layer);
    // Takes whichever layout is not in use, so a real change happens in each round.
    sprite->SetData(sprite->GetGameObject()->name() == PANEL ? OTHER : PANEL);
    EXPECT_TRUE(look() == before);
  }
}

TEST_F(MenuSpriteTest, PartsHaveTheirOwnOrder) {
  sprite->SetRenderLayer(Define::RENDER_LAYER_DIALOG);
  sprite->SetDrawPriority(40);
  sprite->SetDrawPriority(1, "c");
  EXPECT_EQ(sprite->GetDrawPriority(), 40);
  EXPECT_EQ(sprite->GetDrawPriority("c"), 1);
  // The parts start as a, sheet, c. Priority 1 moves c from the last place to the one between the
  // other two, while the sprite as a whole keeps its 40.
  EXPECT_EQ(sprite->GetGameObject("c")->siblingIndex(), 1);
  sprite->SetRenderLayer(Define::RENDER_LAYER_NETWORK);
  EXPECT_EQ(sprite->GetDrawPriority(), 40);
}

TEST_F(MenuSpriteTest, StretchedPartsHaveTheSizeThatIsSeen) {
  // The sheet has no size of its own; filling its parent makes it 640 by 1136.
  EXPECT_EQ(sprite->GetSize("sheet"), engine::Vector2(640, 1136));
  for (const std::string_view part : {"a", "sheet"}) {
    // Part a has a fixed size and the sheet hangs on its parent's edges, yet the size set must be
    // the size read for both, from the sprite and from the transform.
    sprite->SetSize({600, 900}, part);
    EXPECT_EQ(sprite->GetSize(part), engine::Vector2(600, 900)) << part;
    EXPECT_EQ(sprite->GetGameObject(part)->rectTransform()->size(), engine::Vector2(600, 900)) << part;
  }
}

TEST_F(MenuSpriteTest, AnimationsAnswerBeforeTheFirstFrame) {
  // Lengths are given in seconds and counted at 30 frames each: 0.2 makes 6, and 1 makes 30 below.
  EXPECT_EQ(sprite->GetAnimationFrameMax(), 6) << "the state that will play by itself";
  sprite->PlayAnimation("open");
  EXPECT_EQ(sprite->GetAnimationFrameMax(), 30) << "the one that was asked for";
  // Stopped before any step has run, so the play is still pending. Its name stays, but it must not
  // start later by itself.
  sprite->StopAnimation();
  world.Step(5, 5);
  EXPECT_EQ(sprite->GetAnimationName(), "open");
  EXPECT_EQ(sprite->GetAnimationFrame(), 0) << "a stop outlasts the wait of the play before it";
  sprite->PlayAnimation("open");
  world.Step(5, 5);
  EXPECT_GT(sprite->GetAnimationFrame(), 0);
  sprite->Hide();
  EXPECT_GT(sprite->GetAnimationFrameMax(), 0);
}

TEST_F(MenuSpriteTest, ThoseThatAreGoneMakeRoomForOthers) {
  const auto& list = MenuSprite::GetMenuSpriteList();
  const size_t before = list.capacity();
  // One sprite comes and goes per round. If places were not used again, the list would grow by 500
  // entries.
  for (int i = 0; i < 500; ++i) {
    Graphic::GetInstance()->AddMenuSprite(main)->Exit();
    world.Step(1, 1);
  }
  EXPECT_LE(list.capacity(), before * 2 + 8);
  // Making room must not push out the fixture's own sprite, which is still alive.
  EXPECT_NE(std::ranges::find(list, sprite, &engine::Ref<MenuSprite>::get), list.end());
}
