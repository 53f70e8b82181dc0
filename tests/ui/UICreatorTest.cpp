// Widgets that are built by code, and the registry that takes them in.
#include "engine/World.h"
#include "ui/DisplayWidgets.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIButton.h"
#include "ui/UICreator.h"
#include "ui/UIScrollView.h"
#include "ui/UISlider.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(UICreatorTest, WidgetsWearTheBuiltInSkinAndAreListed) {
  engine::World world;
  MenuSpriteInfo* info = MenuSpriteInfo::Create();
  // The unary plus turns the enum into its number, and the loop runs up to Num, so a sprite added
  // before Num is tested here as well.
  for (int32_t i = 0; i < +UICreator::BuiltinSpriteType::Num; ++i)
    EXPECT_NE(UICreator::GetBuiltinSprite(UICreator::BuiltinSpriteType(i)), nullptr) << i;

  UIButton* button = info->CreateButton();
  ASSERT_EQ(button->colorInfos.size(), 1u);
  // The cast is unchecked: it holds only as long as the button's one coloured graphic is a
  // UIImage.
  const auto* background = static_cast<UIImage*>(button->colorInfos[0].graphicObject.get());
  EXPECT_EQ(background->image, UICreator::GetBuiltinSprite(UICreator::BuiltinSpriteType::Sprite));
  EXPECT_EQ(background->rectTransform()->size(), engine::Vector2(160, 30));

  UIScrollView* view = info->CreateScroll();
  EXPECT_EQ(view->GetComponent<engine::RectTransform>()->size(), engine::Vector2(200, 200));
  EXPECT_EQ(view->content->size().y, 300);
  EXPECT_NE(view->GetItemControllerLimited(), nullptr);
  EXPECT_NE(view->horizontalScrollbar.get(), view->verticalScrollbar.get());

  UISlider* slider = info->CreateSlider();
  slider->SetValue(1);
  EXPECT_FLOAT_EQ(slider->handleRect->anchorMin().x, 1);
  info->CreateToggle(), info->CreateNumber(), info->CreateInputField(), info->CreatePieChart(), info->CreatePinHole();
  info->CreateText(), info->CreateTextPro();
  const auto count = [info](WidgetType type) { return info->GetList(type)->size(); };
  // One widget of each listed kind has been made above, so each list holds exactly one. The two
  // scrollbars of the view are expected in no list. A new WidgetType fails here until this test
  // makes one of it.
  for (int32_t type = 0; type < +WidgetType::Num; ++type)
    EXPECT_EQ(count(WidgetType(type)), WidgetType(type) == WidgetType::ScrollBar ? 0u : 1u) << type;
  world.Step(1, 1);
}

TEST(UICreatorTest, ANewObjectStaysAtTheOrigin) {
  engine::World world;
  engine::SceneObject* parent = world.scene().Create("parent");
  // Place and scale differ from the defaults so that a child with a local position of zero would
  // show up at 5, 6, 7 and twice as large. To come out unscaled in the world it needs a local
  // scale of 0.5.
  parent->SetPosition({5, 6, 7});
  parent->SetLocalScale({2, 2, 2});
  const engine::SceneObject* object = UICreator::CreateGameObject("child", parent);
  EXPECT_EQ(object->parent(), parent);
  EXPECT_EQ(object->position(), engine::Vector3());
  EXPECT_EQ(object->lossyScale(), engine::Vector3::One());
}
