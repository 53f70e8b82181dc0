/*
 * Shows how long a boost item still works, at one side of the screen. Each update asks for the
 * working boost again and touches the sprite only when the remaining time has changed. Switch may
 * change the item at any time; it resets the remembered time, and the next update draws the new
 * state.
 */
#include "screens/training/BoostTimer.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "player/Item.h"
#include "player/ItemEntities.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"

#include <utility>

namespace Orvane {

namespace {
constexpr const char *LAYOUT_LEFT = "MenuPrefabs/Systems/guide_count_boost_left",
                     *LAYOUT_RIGHT = "MenuPrefabs/Systems/guide_count_boost_right";
constexpr int32_t DRAW_PRIORITY = 50;
}

void BoostTimer::OnAwake() {
  Menu::OnAwake();
  SetName("BoostTimer");
  ChangeMenuType(MenuType::SubScreen);
  DisableBase();
}

const char* BoostTimer::GetLayout() const { return f_side == AttachMode::Right ? LAYOUT_RIGHT : LAYOUT_LEFT; }

void BoostTimer::OnLoad() { resourceLoader()->LoadRsPrefab(GetLayout(), this); }

void BoostTimer::OnMenuSpriteSet() {
  f_sprite = SetData(GetLayout(), 0, 1);
  f_sprite->SetDrawPriority(DRAW_PRIORITY);
  f_sprite->SetAttachMode(f_side);
  UpdateTimer();
  Open();
}

void BoostTimer::OnUpdate() {
  Menu::OnUpdate();
  // Updates may come before the layout is loaded.
  if (f_sprite != nullptr) UpdateTimer();
}

void BoostTimer::Switch(int32_t itemID) {
  // With -1, the new item is drawn even if it has exactly as much time left as the old one.
  if (std::exchange(f_itemID, itemID) != itemID) f_shownTime = -1;
}

void BoostTimer::UpdateTimer() {
  const BoostItemEntity* boost = Item::FindWorking(f_itemID);
  // No working boost counts as 0 seconds, which hides the timer.
  const int32_t left = boost != nullptr ? boost->GetRemainingEffectTime() : 0;
  if (std::exchange(f_shownTime, left) == left) return;
  f_sprite->SetShown(left > 0);
  if (left <= 0) return;
  // Past the check above, boost cannot be null. The picture is set only when the item differs from
  // the last one shown.
  if (std::exchange(f_shownItemID, boost->itemID()) != boost->itemID()) {
    SetPicture(*f_sprite, IconOf(boost->itemID()), "texture_item");
  }
  const auto two = [](int32_t value) { return engine::FormatText("{0:D2}", value); };
  // 3725 seconds give "01", "02" and "05".
  f_sprite->SetText(
      engine::FormatText(Data::GetText("BOOST_REMAINING_TIME", true), two(left / 3600), two(left / 60 % 60), two(left % 60)),
      "text_message");
}

}  // namespace Orvane
