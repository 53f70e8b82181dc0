/*
 * Keeps the owned items in display order, swaps the shown model for the chosen one over several
 * ticks, and lays the items out on pages of buttons. Change picks an item and starts loading its
 * prefab; Update, polled once a tick, puts the loaded prefab into the model and lets go of the
 * former one. The pages read the same selection but never alter it, so ShowPage has to run again
 * before its marks follow a Change.
 */
#include "screens/diorama/DioramaScenery.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

constinit const DioramaScenery::Kind DioramaScenery::STAND{"ModelPrefabs/Homes/Dioramas/", "Textures/Homes/Dioramas/", "ジオラマ："};
constinit const DioramaScenery::Kind DioramaScenery::BACKGROUND{"ModelPrefabs/Homes/Backgrounds/", "Textures/Homes/Backgrounds/",
                                                                "背景："};

void DioramaScenery::SetItems(std::vector<Item> items) {
  // The selection is an index and the new list may be ordered differently, so the ID is read
  // before the old items are replaced.
  const int32_t ID = selected() != nullptr ? selected()->ID : -1;
  f_items = std::move(items);
  std::ranges::stable_sort(f_items, {}, &Item::sort);
  const auto found = std::ranges::find(f_items, ID, &Item::ID);
  // An item that is no longer owned leaves nothing selected until the next Change; the model
  // itself is not touched here.
  f_selected = found != f_items.end() ? static_cast<int32_t>(found - f_items.begin()) : -1;
}

// The model

void DioramaScenery::CreateModel() {
  f_model = graphic()->AddModel(&f_owner);
  f_model->SetRenderLayer(Define::RENDER_LAYER_BG);
}

void DioramaScenery::SetShown(bool shown) { shown ? f_model->Show() : f_model->Hide(); }

const DioramaScenery::Item* DioramaScenery::Change(int32_t ID) {
  // There is room for one former prefab name, so a second change during the first would lose the
  // name that still has to be unloaded.
  if (f_changing || f_items.empty()) return nullptr;
  const auto found = std::ranges::find(f_items, ID, &Item::ID);
  f_selected = found != f_items.end() ? static_cast<int32_t>(found - f_items.begin()) : 0;
  f_lastPrefabName = std::exchange(f_prefabName, std::string(f_kind.modelFolder) + selected()->fileName);
  resourceLoader()->LoadRsPrefab(f_prefabName, &f_owner);
  f_changing = true;
  return selected();
}

bool DioramaScenery::Update() {
  if (!f_changing || resourceLoader()->IsLoading(&f_owner)) return false;
  f_changing = false;
  f_model->SetData(f_prefabName);
  f_model->SetRenderLayer(Define::RENDER_LAYER_BG);
  // The former prefab goes once the new one is in the model. Choosing the same item again gives
  // equal names, and unloading then would take away what is being shown.
  if (!f_lastPrefabName.empty() && f_lastPrefabName != f_prefabName) resource()->UnloadRsPrefab(f_lastPrefabName, &f_owner);
  f_lastPrefabName.clear();
  return true;
}

// The pages

void DioramaScenery::SetList(MenuSprite* list, MenuSprite* guide) {
  f_list = list;
  f_guide = guide;
}

bool DioramaScenery::IsOnList(const engine::Vector2& screenPosition) const { return f_list->HitTest(screenPosition); }

int32_t DioramaScenery::LastPage() const {
  // 6 items give (6 - 1) / 6 = page 0, 7 give page 1. An empty list is handled apart because
  // size() - 1 would wrap around.
  return f_items.empty() ? 0 : static_cast<int32_t>((f_items.size() - 1) / LIST_ITEM_NUM);
}

const DioramaScenery::Item* DioramaScenery::ItemAt(size_t place) const {
  // On page 2, place 3 is item 2 * 6 + 3 = 15.
  const size_t index = static_cast<size_t>(f_pageNo) * LIST_ITEM_NUM + place;
  return index < f_items.size() ? &f_items[index] : nullptr;
}

const DioramaScenery::Item* DioramaScenery::FindOnPage(std::string_view buttonName) const {
  const auto button = std::ranges::find(ListButtonNames, buttonName);
  return button == ListButtonNames.end() ? nullptr : ItemAt(static_cast<size_t>(button - ListButtonNames.begin()));
}

void DioramaScenery::ShowPage(int32_t pageNo, bool soundEnabled) {
  // TurnPage relies on this at both ends: it passes on -1 or one page too many without checking.
  if (pageNo < 0 || pageNo > LastPage()) return;
  f_pageNo = pageNo;
  f_list->SetShown(pageNo != 0, "button_arrow_left");
  f_list->SetShown(pageNo != LastPage(), "button_arrow_right");
  for (size_t place = 0; place < LIST_ITEM_NUM; ++place) {
    const std::string_view button = ListButtonNames[place];
    const Item* item = ItemAt(place);
    f_list->SetShown(item != nullptr, button);
    if (item == nullptr) continue;
    const bool chosen = item == selected();
    f_list->SetShown(chosen, {"selected", button});
    f_list->SetShown(chosen, {"anim_cursor", button});
    chosen ? f_list->DisableButton(button) : f_list->EnableButton(button);
    const std::string picture = std::string(f_kind.pictureFolder) + item->fileName;
    resourceLoader()->LoadRsTexture(picture, &f_owner);
    f_list->SetTexture(picture, {"texture_home", button});
  }
  if (selected() != nullptr) f_guide->SetText(engine::Replace(selected()->text, f_kind.prefix, ""), "text_guide");
  if (soundEnabled) SOUND::SE().PLAY(Define::SE::PageTurn);
}

}  // namespace Orvane
