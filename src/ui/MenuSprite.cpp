/*
 * Gives each menu sprite its depth on the screen and moves it out of view while a screen covers
 * it. SetRenderLayer turns a render layer into a camera layer and a band by way of the LAYERS
 * table; the band is added to the sprite's own draw priority, and GetRenderLayer reads the table
 * backwards to recover the layer. UpdateCover asks ScreenStack and lets UpdatePosition apply the
 * shift. The lists of all, front and temporarily hidden sprites are shared through Work().
 */
#include "ui/MenuSprite.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "ui/ScreenStack.h"

namespace Orvane {

DEFINE_CLASS(MenuSprite, BaseMenuSprite, "MenuSprite")

namespace {

constexpr int32_t SCREEN_CAMERA = 8, FRONT_CAMERA = 24;
// A covered sprite is shifted by this much instead of being hidden, so its shown state stays
// untouched.
constexpr engine::Vector3 OUT_OF_SIGHT{0, 10000, 0};

// Each pair of engineLayer and band may occur once only, as GetRenderLayer finds the layer by it.
// The band alone isn't enough: 6 occurs under both cameras.
struct UILayer {
  int32_t layer, engineLayer, band;
};

/// From back to front. The saved layers are where the sprites of covered screens wait.
constexpr UILayer LAYERS[] = {
    {Define::RENDER_LAYER_UI_SAVED, SCREEN_CAMERA, 0},
    {Define::RENDER_LAYER_SUBSCREEN_SAVED, SCREEN_CAMERA, 1},
    {Define::RENDER_LAYER_FOOTER_SAVED, SCREEN_CAMERA, 2},
    {Define::RENDER_LAYER_HEADER_SAVED, SCREEN_CAMERA, 3},
    {Define::RENDER_LAYER_HEADER_MOVED_SAVED, SCREEN_CAMERA, 4},
    {Define::RENDER_LAYER_FRONT_SUBSCREEN_SAVED, SCREEN_CAMERA, 5},
    {Define::RENDER_LAYER_DIALOG_SAVED, SCREEN_CAMERA, 6},
    {Define::RENDER_LAYER_DIALOG_ON_DIALOG_SAVED, SCREEN_CAMERA, 7},
    {Define::RENDER_LAYER_SCRIPT_SAVED, SCREEN_CAMERA, 8},
    {Define::RENDER_LAYER_UI, SCREEN_CAMERA, 9},
    {Define::RENDER_LAYER_SUBSCREEN, SCREEN_CAMERA, 10},
    {Define::RENDER_LAYER_FOOTER, SCREEN_CAMERA, 11},
    {Define::RENDER_LAYER_HEADER_MOVED, SCREEN_CAMERA, 12},
    {Define::RENDER_LAYER_HEADER, FRONT_CAMERA, 6},
    {Define::RENDER_LAYER_FRONT_SUBSCREEN, FRONT_CAMERA, 7},
    {Define::RENDER_LAYER_DIALOG, FRONT_CAMERA, 8},
    {Define::RENDER_LAYER_DIALOG_ON_DIALOG, FRONT_CAMERA, 9},
    {Define::RENDER_LAYER_SCRIPT, FRONT_CAMERA, 10},
    {Define::RENDER_LAYER_LETTER_BOX, FRONT_CAMERA, 11},
    {Define::RENDER_LAYER_TRANSITION, FRONT_CAMERA, 12},
    {Define::RENDER_LAYER_NETWORK, FRONT_CAMERA, 13},
    {Define::RENDER_LAYER_DEBUG, FRONT_CAMERA, 14},
    {Define::RENDER_LAYER_DEBUG_WINDOW, FRONT_CAMERA, 15}};

// Null for a layer outside the table. The result points into LAYERS, and GetDrawPriorityOrder
// depends on that.
const UILayer* FindLayer(int32_t renderLayer) {
  const auto* found =
      std::ranges::find_if(LAYERS, [&](const UILayer& l) { return l.layer == renderLayer; });
  return found != std::end(LAYERS) ? found : nullptr;
}

}  // namespace

std::vector<engine::Ref<MenuSprite>>& MenuSprite::GetMenuSpriteList() { return Work().menuSpriteList; }
std::vector<engine::Ref<MenuSprite>>& MenuSprite::GetFrontMenuSpriteList() { return Work().frontMenuSpriteList; }

void MenuSprite::OnAwake() {
  BaseMenuSprite::OnAwake();
  auto& list = GetMenuSpriteList();
  // Those that are gone make room before the list grows.
  if (list.size() == list.capacity()) std::erase_if(list, [](const auto& sprite) { return !sprite; });
  // Entries can turn empty between two cleanings, so whoever walks the list must test them.
  list.emplace_back(this);
}

void MenuSprite::UpdateCover() {
  const bool covered = ScreenStack::Hides(*this);
  if (std::exchange(f_covered, covered) != covered) UpdatePosition();
}

void MenuSprite::UpdatePosition() {
  BaseMenuSprite::UpdatePosition();
  // Relies on the base call placing the sprite afresh; otherwise repeated updates would add up the
  // shift.
  if (f_covered) sceneObject()->SetLocalPosition(sceneObject()->localPosition() + OUT_OF_SIGHT);
}

void MenuSprite::Hook(engine::SceneObject* targetGameObject, Switch changedScale) {
  // Its place in the scene becomes its own.
  const bool covered = std::exchange(f_covered, false);
  // Without this step a covered sprite at y 50 would be taken over at 10050.
  if (covered) UpdatePosition();
  BaseMenuSprite::Hook(targetGameObject, changedScale);
  f_covered = covered;
  if (covered) UpdatePosition();
}

int32_t MenuSprite::GetDrawPriorityOffset(int32_t renderLayer) {
  const UILayer* layer = FindLayer(renderLayer);
  return layer != nullptr ? layer->band * DRAW_PRIORITY_RANGE : 0;
}

void MenuSprite::SetRenderLayer(int32_t renderLayer, Switch inChild, const PartAddress& address) {
  // Must come before SetDrawPriority below, which takes the band from f_originalRenderLayer.
  f_lastRenderLayer = std::exchange(f_originalRenderLayer, renderLayer);
  const UILayer* layer = FindLayer(renderLayer);
  auto& front = GetFrontMenuSpriteList();
  const auto listed = std::find(front.begin(), front.end(), this);
  if (layer != nullptr && layer->engineLayer == FRONT_CAMERA) {
    if (listed == front.end()) {
      // Slots emptied earlier are used again before the list grows.
      const auto gap = std::ranges::find(front, nullptr);
      if (gap != front.end()) *gap = this;
      else front.emplace_back(this);
    }
  } else if (listed != front.end() && (renderLayer == Define::RENDER_LAYER_UI || renderLayer == Define::RENDER_LAYER_SUBSCREEN ||
                                       renderLayer == Define::RENDER_LAYER_FOOTER)) {
    // A front sprite that is only moved aside stays listed, so that it is found and brought back.
    *listed = nullptr;
  }
  BaseMenuSprite::SetRenderLayer(layer != nullptr ? layer->engineLayer : renderLayer, inChild, address);
  // The stored priority still holds the old band; masking drops it and the new one is added.
  // Priority 5 moving from band 9 to band 8 stays 5 within its band.
  SetDrawPriority(f_drawPriority);
  UpdateCover();
}

int32_t MenuSprite::GetRenderLayer(const PartAddress& address) const {
  const int32_t engineLayer = BaseMenuSprite::GetRenderLayer(address);
  // Splitting by mask and division needs a range that is a power of two and a maximum one below
  // it. Band 8 gives the dialog layer under the front camera, the saved script layer under the
  // other.
  const int32_t band = (f_drawPriority & ~DRAW_PRIORITY_MAX) / DRAW_PRIORITY_RANGE;
  for (const UILayer& layer : LAYERS)
    if (layer.engineLayer == engineLayer && layer.band == band) return layer.layer;
  return engineLayer;
}

// The mask keeps a priority that is too large from reaching into the next band.
void MenuSprite::SetDrawPriority(int32_t drawPriority, const PartAddress& address) {
  if (address.all())
    return BaseMenuSprite::SetDrawPriority(GetDrawPriorityOffset(f_originalRenderLayer) + (drawPriority & DRAW_PRIORITY_MAX),
                                           address);
  const auto list = GetRendererList(address);
  for (const auto& record : *list) SetDrawPriority(drawPriority, *record);
}
void MenuSprite::SetDrawPriority(int32_t drawPriority, Record& record) {
  // A trail sorts among the canvases of all sprites, any other part among its siblings.
  const int32_t band = record.trailRenderer ? GetDrawPriorityOffset(f_originalRenderLayer) : 0;
  BaseMenuSprite::SetDrawPriority(band + (drawPriority & DRAW_PRIORITY_MAX), record);
}
int32_t MenuSprite::GetDrawPriority(const PartAddress& address) const {
  return BaseMenuSprite::GetDrawPriority(address) & DRAW_PRIORITY_MAX;
}
int32_t MenuSprite::GetDrawPriority(const Record& record) const {
  return BaseMenuSprite::GetDrawPriority(record) & DRAW_PRIORITY_MAX;
}

// Uses the place in the table, as bands of the two cameras overlap: the header has band 6 but
// place 13, ahead of the plain UI layer with band 9 and place 9.
int32_t MenuSprite::GetDrawPriorityOrder() const {
  const UILayer* layer = FindLayer(GetRenderLayer());
  const int32_t order = layer != nullptr ? static_cast<int32_t>(layer - LAYERS) : 0;
  return GetDrawPriority() + DRAW_PRIORITY_RANGE * order;
}

void MenuSprite::HideInRenderLayer(int32_t renderLayer) {
  auto& hidden = Work().tempHideMenuSpriteList;
  for (const auto& sprite : GetMenuSpriteList()) {
    // Sprites already hidden are not recorded, so ShowInRenderLayer won't reveal them.
    if (!sprite || !sprite->IsShown() || sprite->GetRenderLayer() != renderLayer) continue;
    sprite->Hide();
    if (std::find(hidden.begin(), hidden.end(), sprite.get()) == hidden.end()) hidden.push_back(sprite);
  }
}
void MenuSprite::ShowInRenderLayer(int32_t) {
  // The list is emptied before the first Show runs; sprites come back whichever layer they were
  // hidden in.
  for (const auto& sprite : std::exchange(Work().tempHideMenuSpriteList, {}))
    if (sprite) sprite->Show();
}

}  // namespace Orvane
