/*
 * Shows a long list with a few items by moving the item at one end to the other as the content
 * scrolls. Each frame HandleFrame compares the content's offset with the number of the first
 * entry; Recycle then turns the item list by one place, and ShowEntry positions the moved item and
 * calls the screen back. ItemControllerLimited holds the entry count, derives the content's length
 * from it and switches off items whose entry lies outside it. Adding an item already runs the
 * callback, so a screen sets that first.
 */
#include "ui/InfiniteScroll.h"

#include "engine/Enum.h"
#include "framework/Mathf.h"
#include "framework/TaskManager.h"
#include "ui/MenuSprite.h"
#include "ui/UIScrollView.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector2;

std::span<const engine::EnumName> NamesOf(InfiniteScroll::Direction) {
  static constexpr engine::EnumName NAMES[] = {{"Vertical", 0}, {"Horizontal", 1}};
  return NAMES;
}

DEFINE_CLASS(ItemControllerLimited, Component, "ItemControllerLimited")
DEFINE_CLASS(InfiniteScroll, Component, "InfiniteScroll", FIELD(InfiniteScroll, direction), FIELD(InfiniteScroll, itemSize),
             FIELD(InfiniteScroll, reflectedItemSizeAutomatically))

// The number of entries

InfiniteScroll* ItemControllerLimited::list() const { return GetComponent<InfiniteScroll>(); }

// The list has to exist before SetSize, which reads its direction.
void ItemControllerLimited::HandleAwake() {
  if (list() == nullptr) sceneObject()->AddComponent<InfiniteScroll>();
  SetSize(0);
}

// Marking the items makes the next HandleFrame compare each of them with the new count, so an
// entry that is now past the end goes dark without any scrolling.
void ItemControllerLimited::SetItemMax(int32_t itemMax, bool sizeUpdated) {
  f_itemMax = itemMax;
  list()->TellItems();
  if (sizeUpdated) OnPostSetupItems();
}

void ItemControllerLimited::SetSize(float size) {
  engine::RectTransform* content = sceneObject()->rectTransform();
  const Vector2 now = content->sizeDelta();
  content->SetSizeDelta(list()->direction == InfiniteScroll::Direction::Horizontal ? Vector2{size, now.y} : Vector2{now.x, size});
}

// With 30 entries of size 10 the content becomes 300 long, plus the extra length of the scroll
// view. Without a scroll view above it the length stays as it was.
void ItemControllerLimited::OnPostSetupItems() {
  if (const auto* view = sceneObject()->GetComponentInParent<UIScrollView>())
    SetSize(list()->itemSize * static_cast<float>(f_itemMax) + view->scrollAreaOffsetSize);
}

void ItemControllerLimited::OnUpdateItem(int32_t itemCount, SceneObject& item) {
  item.SetActive(itemCount >= 0 && itemCount < f_itemMax);
}

// The items

void InfiniteScroll::HandleAwake() {
  f_uiScrollView = sceneObject()->GetComponentInParent<UIScrollView>();
  engine::RectTransform* content = sceneObject()->rectTransform();
  if (!f_uiScrollView || content == nullptr) return;
  const bool horizontal = direction == Direction::Horizontal;
  f_uiScrollView->horizontal = horizontal;
  f_uiScrollView->vertical = !horizontal;
  f_uiScrollView->content = content;
  // The content is stretched across the direction and fixed to the start edge along it, so its
  // size delta is the true length there and it grows towards later entries.
  content->SetAnchors(horizontal ? Vector2{0, 0} : Vector2{0, 1}, horizontal ? Vector2{0, 1} : Vector2{1, 1});
  content->SetPivot(horizontal ? Vector2{0, 1} : Vector2{0.5f, 1});
  f_contentFirstPosition = content->anchoredPosition();
}

// Vertical content rises as the list moves on, so y is negated to make both directions fall: a y
// of 25 gives -25.
float InfiniteScroll::GetAnchoredPosition() const {
  const Vector2 position = sceneObject()->rectTransform()->anchoredPosition();
  return direction == Direction::Horizontal ? position.x : -position.y;
}

bool InfiniteScroll::CanScrolling() const {
  if (!f_uiScrollView) return false;
  const float length = Mathf::Round(itemSize * static_cast<float>(f_itemList.size())) + f_uiScrollView->scrollAreaOffsetSize;
  return length != 0 && length > Along(f_uiScrollView->GetChildRectTransform()->size());
}

int32_t InfiniteScroll::GetIndexOfItem(const MenuSprite* menuSprite) const {
  for (const UIScrollItem& item : f_itemList)
    if (item.menuSprite == menuSprite) return item.index;
  return -1;
}

void InfiniteScroll::TellItems() {
  for (UIScrollItem& item : f_itemList) item.changed = true;
}

// Places the item before the callback runs. Neither the reference to the item nor its slot may be
// used after the callback.
void InfiniteScroll::ShowEntry(size_t at, int32_t index) {
  UIScrollItem& item = f_itemList[at];
  item.index = index;
  const float place = itemSize * static_cast<float>(index);
  if (item.rectTransform)
    item.rectTransform->SetAnchoredPosition(direction == Direction::Horizontal ? Vector2{place, 0} : Vector2{0, -place});
  // The screen may change the list at this.
  if (MenuSprite* menuSprite = item.menuSprite) {
    // The callback runs with the sprite's owner as the current task, not with whichever task
    // happens to be scrolling or adding.
    const CurrentTaskScope scope(menuSprite->GetOwner());
    f_onScrollItemCallBack(menuSprite, index);
  }
}

void InfiniteScroll::AddItemToScroll(MenuSprite* menuSprite) {
  SceneObject* root = menuSprite != nullptr ? menuSprite->GetGameObject() : nullptr;
  if (root == nullptr || root->rectTransform() == nullptr) return;
  // Some may have ended without a word to the list.
  std::erase_if(f_itemList, [](const UIScrollItem& item) { return !item.rectTransform; });
  // This comes before ShowEntry, which multiplies the entry number by the item size.
  if (reflectedItemSizeAutomatically) itemSize = Along(root->rectTransform()->sizeDelta());
  root->SetParent(sceneObject(), false);
  root->SetActive(true);
  const auto index = static_cast<int32_t>(f_itemList.size());
  f_itemList.push_back({root->rectTransform(), menuSprite});
  auto* controller = GetComponent<ItemControllerLimited>();
  // A new item starts with its changed flag unset, so HandleFrame would pass it over; the
  // controller hears of it here instead.
  if (controller != nullptr) controller->OnUpdateItem(index, *root);
  ShowEntry(f_itemList.size() - 1, index);
  if (controller != nullptr && reflectedItemSizeAutomatically) controller->OnPostSetupItems();
}

// Gives the layout back to its sprite's own object. If the sprite has ended there is nothing to
// return it to, and if only the layout has ended the sprite is still released from the scroll
// view.
void InfiniteScroll::Detach(const UIScrollItem& item) {
  if (!item.menuSprite) return;
  item.menuSprite->SetScrollViewToBelong(nullptr);
  if (!item.rectTransform) return;
  item.rectTransform->sceneObject()->SetParent(item.menuSprite->sceneObject(), false);
  item.rectTransform->sceneObject()->SetLocalPosition({});
}

void InfiniteScroll::ResetWindow() {
  f_currentItemNo = 0;
  sceneObject()->rectTransform()->SetAnchoredPosition(f_contentFirstPosition);
}

void InfiniteScroll::RemoveItemToScroll(MenuSprite* menuSprite) {
  const auto found =
      std::ranges::find_if(f_itemList, [&](const UIScrollItem& item) { return item.menuSprite == menuSprite; });
  if (menuSprite == nullptr || found == f_itemList.end()) return;
  // Copied because erasing invalidates the iterator, while the layout and the entry number are
  // still needed below.
  const UIScrollItem removed = *found;
  f_itemList.erase(found);
  Detach(removed);
  TellItems();
  // Entries behind the gap move up by one: after removing 4 from 3, 4, 5, 6 the rest show 3, 4, 5.
  // The size is read again on each pass because the callback may change the list.
  for (size_t i = 0; i < f_itemList.size(); i++)
    ShowEntry(i, f_itemList[i].index - (f_itemList[i].index >= removed.index ? 1 : 0));
  if (f_itemList.empty()) ResetWindow();
}

void InfiniteScroll::ClearItemsToScroll() {
  // The member is emptied first, so the loop runs over a list of its own.
  for (const UIScrollItem& item : std::exchange(f_itemList, {})) Detach(item);
  ResetWindow();
}

// Rotation keeps the list in entry order. Going forward, a, b, c becomes b, c, a; going back it
// becomes c, a, b. The moved item then lies at `to`. The caller adjusts the number of the first
// entry beforehand.
void InfiniteScroll::Recycle(size_t from, size_t to, int32_t index) {
  const auto first = f_itemList.begin();
  if (from < to) std::rotate(first, first + 1, f_itemList.end());
  else std::rotate(first, f_itemList.end() - 1, f_itemList.end());
  UIScrollItem& item = f_itemList[to];
  item.changed = true;
  if (item.rectTransform) item.rectTransform->sceneObject()->SetSiblingIndex(index);
  ShowEntry(to, index);
}

void InfiniteScroll::HandleFrame() {
  // With a size of zero, changing the first entry would not alter the distance, and the loops
  // below might not end.
  if (f_itemList.empty() || itemSize <= 0) return;
  // At position -50 with size 10 and first entry 2, the first item lies 30 before the view.
  const float position = GetAnchoredPosition();
  // How far the first item lies before the view.
  const auto passed = [&] { return -(position + itemSize * static_cast<float>(f_currentItemNo)); };
  const auto reserved = [&](int32_t items) { return Mathf::Round(itemSize * static_cast<float>(items)); };
  // With few items beyond those in view the first one moves on earlier: else the end of the view stands empty for a while.
  const engine::RectTransform* view = f_uiScrollView ? f_uiScrollView->GetChildRectTransform() : nullptr;
  // Six items with 4.5 in view leave 1.5, cut to 1, so a reserve of 2 is lowered to 1.
  const float inView = view != nullptr ? Along(view->size()) / itemSize : 0;
  const int32_t beyond = static_cast<int32_t>(std::max(static_cast<float>(f_itemList.size()) - inView, 1.0f));
  const int32_t waiting = std::min(f_numOfReservedItems, beyond);
  auto* controller = GetComponent<ItemControllerLimited>();
  // With size 10, six items and one waiting, position -25 moves entries 6 and 7 in and leaves a
  // distance of 5. The way back starts only below 0, one item later than the way forward, so an
  // item does not swing between the ends. Emptiness is tested on each pass because the callback
  // may clear the list.
  while (!f_itemList.empty() && passed() >= reserved(waiting)) {
    const int32_t next = f_currentItemNo + static_cast<int32_t>(f_itemList.size());
    if (controller != nullptr && next >= controller->GetItemMax()) break;
    f_currentItemNo++;
    Recycle(0, f_itemList.size() - 1, next);
  }
  while (!f_itemList.empty() && f_currentItemNo > 0 && passed() < reserved(waiting - 1))
    Recycle(f_itemList.size() - 1, 0, --f_currentItemNo);
  // Runs after all moves, so an item that moved several times in this frame is reported once, with
  // its final entry. The flag is cleared even without a controller.
  for (UIScrollItem& item : f_itemList)
    if (std::exchange(item.changed, false) && controller != nullptr && item.rectTransform)
      controller->OnUpdateItem(item.index, *item.rectTransform->sceneObject());
}

}  // namespace Orvane
