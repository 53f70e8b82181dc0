// Rewards by their numbers, and their icons on menus.
#include "MenuFixture.h"
#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "engine/ContentFolder.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "ui/UITextPro.h"

namespace {

constexpr std::string_view ICON = "MenuPrefabs/Trials/icon";
constexpr std::string_view LAYOUT = R"({"use": "layout", "parts": {"stamp": {}, "icon": {"use": "item_icon"}}})";

// Serves a made-up layout for as long as the object lives. The destructor takes the layer out
// again, so later tests do not see it. Declare it before any menu that loads ICON.
struct IconContent {
  ~IconContent() { engine::RemoveContentLayer(layer); }
  const int layer = engine::AddContentLayer([](std::string_view name, std::string* content) {
    if (name != std::string(ICON) + ".json") return false;
    // A null content only asks whether the file exists. Other names are answered with false above,
    // so they are left to the other layers.
    if (content != nullptr) *content = LAYOUT;
    return true;
  });
};

struct IconMenu : Menu {
  void OnLoad() override { resourceLoader()->LoadRsPrefab(ICON, this); }
  // Stays null until the prefab has loaded, which is what the tests wait for.
  void OnMenuSpriteSet() override { icon = SetData(ICON, 0, 1); }
  MenuSprite* icon = nullptr;
};

}  // namespace

TEST(RewardTest, TheFirstDigitsTellTheKind) {
  using Type = RewardType;
  // The pairs sit on the edges of the ranges. 99999999 is one short of the first kind and gives
  // None, while 100000000 and 109999999 are both Character. -100000000 gives None, so the sign is
  // not dropped.
  for (const auto& [ID, type] : std::initializer_list<std::pair<int32_t, Type>>{
           {99999999, Type::None},          {100000000, Type::Character},   {109999999, Type::Character},
           {110000000, Type::Coach},        {130000001, Type::None},        {190000000, Type::Tactics},
           {340000000, Type::HomeBackGround}, {360300011, Type::Item},      {389999999, Type::Coach},
           {399999999, Type::Manager},      {499999999, Type::CharacterBase}, {500000000, Type::None},
           {-100000000, Type::None},        {-1, Type::None}})
    EXPECT_EQ(Reward::GetType(ID), type) << ID;
}

TEST_F(MenuTest, RewardsShowTheirPictureKindAndNumber) {
  const IconContent content;
  Data::CreateInstance();
  Data::SetOwner(main);
  Data::LoadGroupOfImportant();
  Data::LoadGroupOfCommon({});
  // The wait is bounded, so data that fails to load ends in failed checks and not in a hang.
  for (int i = 0; i < 3000 && Data::IsLoading(); ++i) world.Step(1, 1);

  IconMenu* menu = Add<IconMenu>();
  ASSERT_TRUE(StepUntil([menu] { return menu->icon != nullptr; }));
  const auto shown = [menu](const char* part) { return menu->icon->GetGameObject(part)->activeSelf(); };
  const auto count = [menu] { return menu->icon->GetGameObject("text_item_count")->GetComponent<UITextPro>()->text(); };
  // Starts the record of parts that are asked for but absent from a layout. The check near the end
  // needs it to be empty after all these icons.
  MissingParts::Enable();
  menu->SetItemIcon(*menu->icon, Define::ITEM_ID_POINT, 1500);
  // Amounts get a sign and separators for thousands, while an amount of 1 shows no text.
  EXPECT_EQ(count(), "×1,500");
  EXPECT_TRUE(shown("item") && !shown("player") && shown("text_item_count"));
  menu->SetItemIcon(*menu->icon, Define::ITEM_ID_POINT, 1);
  EXPECT_EQ(count(), "");
  // Both kinds of character use the player picture and hide the item and its count.
  for (const int32_t character : {100000100, 490000100}) {
    menu->SetItemIcon(*menu->icon, character);
    EXPECT_TRUE(!shown("item") && shown("player") && !shown("text_item_count")) << character;
  }
  constexpr int32_t BOOK_OF_A_FREEZING_MOVE = 360210021;
  menu->SetItemIcon(*menu->icon, BOOK_OF_A_FREEZING_MOVE);
  EXPECT_TRUE(shown("item") && menu->icon->IsShown({"status_condition", "detail"}));
  EXPECT_TRUE(shown("stamp")) << "this one tells that the reward was taken";
  EXPECT_EQ(MissingParts::Get(), std::vector<std::string>());
  EXPECT_EQ(Reward::GetIconTextureFullName(Define::ITEM_ID_POINT, Define::TextureSize::X128), "Textures/Items/item_0300011");
  // An ID with the prefix of an item but no entry gives an empty name and not a path to a missing
  // file.
  EXPECT_EQ(Reward::GetIconTextureFullName(360999999, Define::TextureSize::X128), "");
}

TEST_F(MenuTest, APartDoesWithoutThePictureThatNeverComes) {
  const IconContent content;
  IconMenu* menu = Add<IconMenu>();
  ASSERT_TRUE(StepUntil([menu] { return menu->icon != nullptr; }));
  std::string told;
  // Keeps the latest error only, as each report replaces the one before.
  world.reportError = [&told](std::string_view text) { told = text; };
  constexpr std::string_view PART = "texture_item", BANNER = "http://127.0.0.1:1/banner.png";
  menu->icon->SetTexture(BANNER, PART);
  world.Step(2, 2);
  // Nobody has asked for the picture to be loaded yet, so the part waits and is kept transparent.
  EXPECT_FALSE(menu->icon->IsTextureSet(PART));
  EXPECT_EQ(menu->icon->GetAlpha(PART), 0);
  ResourceLoader::GetInstance()->LoadRsExternalTexture(BANNER, menu);
  // The part counts as set once the attempt has failed, and becomes visible again without the
  // picture.
  EXPECT_TRUE(StepUntil([&] { return menu->icon->IsTextureSet(PART); }));
  EXPECT_EQ(menu->icon->GetAlpha(PART), 1);

  EXPECT_TRUE(StepUntil([] { return Resource::GetInstance()->HasFailed(BANNER); }));
  EXPECT_NE(told.find(BANNER), std::string::npos);
  // The failure is remembered, so a part that asks later is settled without another request.
  menu->icon->SetTexture(BANNER, PART);
  EXPECT_TRUE(StepUntil([&] { return menu->icon->IsTextureSet(PART); })) << "it has failed before";
  // A new request clears the remembered failure at once, before its own result is known.
  ResourceLoader::GetInstance()->LoadRsExternalTexture(BANNER, menu);
  EXPECT_FALSE(Resource::GetInstance()->HasFailed(BANNER)) << "a new attempt is waited for";
}
