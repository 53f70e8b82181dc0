#pragma once

#include "engine/RectTransform.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

class InfiniteScroll;
class UIScrollView;

/// How many entries a list has, however few items show them. It stands beside the `InfiniteScroll` and gives the content
/// its length.
class ItemControllerLimited final : public engine::Component {
 public:
  DECLARE_CLASS()

  /// `sizeUpdated` gives the content its new length at once.
  void SetItemMax(int32_t itemMax, bool sizeUpdated);
  int32_t GetItemMax() const { return f_itemMax; }
  void SetSize(float size);

  // From the list: its items have been laid out; an item shows another entry.
  void OnPostSetupItems();
  void OnUpdateItem(int32_t itemCount, engine::SceneObject& item);

  void HandleAwake() override;

 private:
  InfiniteScroll* list() const;

  int32_t f_itemMax = 30;
};

/// On the content of a scroll view: shows a long list with a few items. The item that has left the view at one end moves
/// to the other, and the screen fills it with the entry that it shows now.
class InfiniteScroll final : public engine::Component {
 public:
  DECLARE_CLASS()

  enum class Direction : int32_t { Vertical, Horizontal };
  friend std::span<const engine::EnumName> NamesOf(Direction);

  Direction direction = Direction::Vertical;
  /// Along the direction.
  float itemSize = 10;
  /// Each added item gives its own size to all.
  bool reflectedItemSizeAutomatically = true;

  /// Items are added while the list is at its start. Its layout leaves the sprite and stands in the list until removed.
  void AddItemToScroll(MenuSprite* menuSprite);
  void RemoveItemToScroll(MenuSprite* menuSprite);
  void ClearItemsToScroll();
  void SetScrollItemCallBack(const OnScrollItemCallBack& callBack) { f_onScrollItemCallBack = callBack; }
  /// So many items stay before the first visible one.
  void SetScrollItemReservedCount(int32_t numOfReservedItems) { f_numOfReservedItems = numOfReservedItems; }

  /// The entry of the first item, seen or not.
  int32_t GetIndexOfFirstItem() const { return f_currentItemNo; }
  /// The entry that an item shows; -1 for a stranger.
  int32_t GetIndexOfItem(const MenuSprite* menuSprite) const;
  /// Falls while the list moves on to later entries.
  float GetAnchoredPosition() const;
  /// Whether the list is longer than what is seen of it.
  bool CanScrolling() const;

  float Along(const engine::Vector2& value) const { return direction == Direction::Horizontal ? value.x : value.y; }
  /// All items tell their entries anew in the next frame.
  void TellItems();

  void HandleAwake() override;
  void HandleFrame() override;

 private:
  struct UIScrollItem {
    engine::Ref<engine::RectTransform> rectTransform;
    engine::Ref<MenuSprite> menuSprite;
    int32_t index = -1;
    /// The item controller has not heard of its entry yet.
    bool changed = false;
  };

  void ShowEntry(size_t at, int32_t index);
  /// Moves the item from one end of the list to the other.
  void Recycle(size_t from, size_t to, int32_t index);
  void Detach(const UIScrollItem& item);
  void ResetWindow();

  /// In the order of their entries.
  std::vector<UIScrollItem> f_itemList;
  int32_t f_currentItemNo = 0;
  int32_t f_numOfReservedItems = 2;
  OnScrollItemCallBack f_onScrollItemCallBack;
  engine::Ref<UIScrollView> f_uiScrollView;
  engine::Vector2 f_contentFirstPosition;
};

}  // namespace Orvane
