/*
 * Keeps three loading signs, each in a sprite group of its own, and opens the one that fits a kind
 * and a size. OnLoad() asks for the prefabs, and OnMenuSpriteSet() turns them into hidden groups.
 * Open() then stores type and size, dresses the sprite and leaves the opening to Menu. Close(),
 * SetText() and the position methods find their sprite through the same two fields, so they act on
 * the sign that was asked for last.
 */
#include "ui/Loading.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "ui/MenuSprite.h"
#include "ui/Tips.h"

namespace Orvane {

namespace {
constexpr int32_t SMALL_SPRITE = 2;
// The place in this array is also the group number and the index in f_menuSprites, so
// GetSpriteIndex() depends on the order.
constexpr std::string_view MenuPrefabs[]{"MenuPrefabs/Effects/effect_loading_access", "MenuPrefabs/Effects/effect_loading_load",
                                         "MenuPrefabs/Effects/effect_common_icon_loading"};
}  // namespace

int32_t Loading::GetSpriteIndex() const {
  // Size goes first: a small Resource gives 2, not 1. A large Download shares 0 with Network.
  if (f_size == Size::Small) return SMALL_SPRITE;
  return f_type == Type::Resource ? 1 : 0;
}

engine::Vector2 Loading::GetDefaultPositionByRatio(Type type, Size size) {
  if (size != Size::Small) return {};
  return type == Type::Download ? engine::Vector2(-11, -21) : engine::Vector2(11, 25);
}

void Loading::OnAwake() {
  Menu::OnAwake();
  SetName("Loading");
  SetPauseMask(Define::PAUSE_MASK_NETWORK);
}

void Loading::OnLoad() {
  for (const std::string_view name : MenuPrefabs) resourceLoader()->LoadRsPrefab(name, this, 1);
}

void Loading::OnMenuSpriteSet() {
  for (size_t i = 0; i < f_menuSprites.size(); ++i) {
    MenuSprite* sprite = SetData(MenuPrefabs[i], static_cast<int32_t>(i), Define::CONTROL_MASK_ALWAYS_ENABLE);
    sprite->SetRenderLayer(Define::RENDER_LAYER_TRANSITION);
    sprite->SetDrawPriority(MenuSprite::DRAW_PRIORITY_MAX);
    sprite->SetExisted(false);
    f_menuSprites[i] = sprite;
  }
  Hide();
}

void Loading::Open(Type type, Size size, float positionByRatioY) {
  Open(type, size, engine::Vector2(GetDefaultPositionByRatio(type, size).x, positionByRatioY));
}

void Loading::Open(Type type, Size size, const engine::Vector2& positionByRatio) {
  // Tips say that the game loads, and are to be read.
  if (const Tips* tips = Work().tips; size == Size::Large && tips != nullptr && tips->IsOpened() && !tips->IsClosing()) return;
  // Has to run before the fields change, because Close() picks its group from them: going from a
  // large Network to a small Download closes group 0, then group 2 opens below.
  if (type != f_type || size != f_size) Close();
  f_type = type;
  f_size = size;
  MenuSprite* sprite = Sprite();
  if (sprite == nullptr) return;
  const auto show = [sprite](std::string_view part, bool shown) { sprite->SetShown(shown, part); };
  show("loading", type != Type::Network);
  show("access", type == Type::Network);
  show("text_percent", type == Type::Download);
  if (size == Size::Small) sprite->SetAttachMode(type == Type::Download ? AttachMode::RightTop : AttachMode::LeftBottom);
  sprite->SetPositionByRatio(positionByRatio);
  Open(GetSpriteIndex());
}

void Loading::Close() { Close(GetSpriteIndex()); }

void Loading::SetText(std::string_view text) {
  if (MenuSprite* sprite = Sprite()) sprite->SetText(text, "text_percent");
}

void Loading::SetPositionByRatio(const engine::Vector2& positionByRatio) {
  if (MenuSprite* sprite = Sprite()) sprite->SetPositionByRatio(positionByRatio);
}

engine::Vector3 Loading::GetPosition() const { return Sprite() != nullptr ? Sprite()->GetPosition() : engine::Vector3(); }

}  // namespace Orvane
