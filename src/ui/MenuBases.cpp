/*
 * Keeps track of which menu types want something laid under them and gives the blur, the fade and
 * the base sprite the look of the highest such type. The state is one bit per type in
 * `Work().baseShownFlags`; showing sets a bit, hiding clears it and brings up the highest type
 * left. A menu whose screen lies behind another changes flags stored by `ScreenStack` instead,
 * which can come back through `ReturnBases`. The rest moves sprites between render layers: header
 * sprites step aside for menus in front, and the sprites of other tasks are parked on saved layers
 * until they are reverted.
 */
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "ui/BlurBase.h"
#include "ui/FadeBase.h"
#include "ui/InformationBar.h"
#include "ui/MenuHooks.h"
#include "ui/ScreenStack.h"

#include <algorithm>

namespace Orvane {

namespace {

using MenuType = Menu::MenuType;

/// On top of everything else on its layer.
constexpr int32_t BASE_PRIORITY = MenuSprite::DRAW_PRIORITY_MAX;

/// What lies under the menus of a type.
struct Base {
  int32_t blurDepth;
  // The fade uses it only when `faded` is set, the hit base for every type that has a base.
  int32_t renderLayer;
  bool faded = false;
  FadeBase::Depth darkness = FadeBase::Depth::Normal;
};

// Types without a case of their own, `Default` among them, get the last line and are not faded,
// which `HideBase` relies on when it asks for a menu of type `Default`.
Base BaseOf(MenuType menuType) {
  switch (menuType) {
    case MenuType::SubScreen: return {5, Define::RENDER_LAYER_UI};
    case MenuType::Footer: return {9, Define::RENDER_LAYER_SUBSCREEN};
    case MenuType::FrontSubScreen: return {9, Define::RENDER_LAYER_HEADER};
    case MenuType::Dialog:
    case MenuType::DemoScreen: return {9, Define::RENDER_LAYER_FRONT_SUBSCREEN, true};
    case MenuType::TopDialog: return {9, Define::RENDER_LAYER_DIALOG, true};
    case MenuType::System: return {9, Define::RENDER_LAYER_TRANSITION, true, FadeBase::Depth::Dark};
    default: return {9, Define::RENDER_LAYER_FOOTER};
  }
}

/// The layers of screens, and where their sprites are parked while another task has the screen for itself.
constexpr std::pair<int32_t, int32_t> PARKING_LAYERS[]{
    {Define::RENDER_LAYER_UI, Define::RENDER_LAYER_UI_SAVED},
    {Define::RENDER_LAYER_SUBSCREEN, Define::RENDER_LAYER_SUBSCREEN_SAVED},
    {Define::RENDER_LAYER_FOOTER, Define::RENDER_LAYER_FOOTER_SAVED},
    {Define::RENDER_LAYER_HEADER, Define::RENDER_LAYER_HEADER_SAVED},
    {Define::RENDER_LAYER_HEADER_MOVED, Define::RENDER_LAYER_HEADER_MOVED_SAVED},
    {Define::RENDER_LAYER_FRONT_SUBSCREEN, Define::RENDER_LAYER_FRONT_SUBSCREEN_SAVED},
    {Define::RENDER_LAYER_DIALOG, Define::RENDER_LAYER_DIALOG_SAVED},
    {Define::RENDER_LAYER_DIALOG_ON_DIALOG, Define::RENDER_LAYER_DIALOG_ON_DIALOG_SAVED},
    {Define::RENDER_LAYER_SCRIPT, Define::RENDER_LAYER_SCRIPT_SAVED}};

// The value of a type is its bit, so the order of the values is also the order of precedence:
// value 3 gives 8 and wins over value 2, which gives 4.
int32_t FlagOf(MenuType menuType) { return 1 << +menuType; }

/// `Default` when nobody wants a base.
MenuType HighestOf(int32_t flags) {
  // Searches downwards, so the first bit found is the highest: flags 0b0110 stop at 2. Bit 0 is
  // not tested; the loop ends there whether it is set or not.
  int32_t type = +MenuType::System;
  while (type > 0 && (flags & 1 << type) == 0) --type;
  return static_cast<MenuType>(type);
}

// Shifts out the bit of the type itself and all below it. Flags 0b1010 with type 1 leave 0b10, so
// there is a higher one; with type 3 nothing is left.
bool HasHigher(int32_t flags, MenuType menuType) { return flags >> (+menuType + 1) != 0; }

// Without a task nobody is left out. `f` runs while the list is being walked, so it must not add
// or remove sprites.
template <class F>
void ForOthers(const std::vector<engine::Ref<MenuSprite>>& sprites, const Task* task, bool existsOnly, F f) {
  for (const auto& sprite : sprites)
    if (sprite != nullptr && (task == nullptr || sprite->GetOwner() != task) && (!existsOnly || sprite->IsExisted()))
      f(*sprite);
}

/// Part of a menu in front of the header. The bar that tells what happens lies on the layer of whoever tells it, and stays there
/// for the next one.
bool IsInFront(const MenuSprite& sprite) {
  const int32_t layer = sprite.GetRenderLayer();
  return sprite.IsShown() && !sprite.IsCovered() && sprite.GetOwner() != Work().informationBar &&
         (layer == Define::RENDER_LAYER_DIALOG || layer == Define::RENDER_LAYER_FRONT_SUBSCREEN ||
          layer == Define::RENDER_LAYER_NETWORK || layer == Define::RENDER_LAYER_DIALOG_ON_DIALOG);
}

void SendHeaderAside(const Task* task, bool existsOnly) {
  ForOthers(Work().frontMenuSpriteList, task, existsOnly, [](MenuSprite& sprite) {
    // The layer itself records who was moved; `RestoreHeaderMenu` has no other list to go by.
    if (sprite.GetRenderLayer() == Define::RENDER_LAYER_HEADER) sprite.SetRenderLayer(Define::RENDER_LAYER_HEADER_MOVED);
  });
}

void MoveParkedSprites(const Task* task, float distance) {
  ForOthers(Work().menuSpriteList, task, true, [distance](MenuSprite& sprite) {
    const int32_t layer = sprite.GetRenderLayer();
    // Counts on the saved layers being numbered in one unbroken range from the first to the last.
    // Sprites on ordinary layers do not move.
    if (layer >= Define::RENDER_LAYER_UI_SAVED && layer <= Define::RENDER_LAYER_SCRIPT_SAVED)
      sprite.SetPosition(sprite.GetPosition() + engine::Vector3(0, distance, 0));
  });
}

}  // namespace

// Bases

void Menu::ShowBase(MenuType menuType, int32_t runTime, const BaseColor& baseColor) {
  if (menuType == MenuType::Default) return;
  WorkArea& work = Work();
  // The bit is set even if a higher type hides the effect, so that this base comes up once the
  // higher one is gone.
  work.baseShownFlags |= FlagOf(menuType);
  if (HasHigher(work.baseShownFlags, menuType)) return;
  const Base base = BaseOf(menuType);
  if (BlurBase* blur = work.blurBase) {
    // Has to come before colour and depth are changed below; `HideBase` calls the matching
    // `Restore`.
    if (menuType == MenuType::System) blur->Save();
    blur->SetColor(baseColor.r, baseColor.g, baseColor.b, baseColor.a);
    blur->SetDepth(base.blurDepth);
    // A blur already on screen just takes the new colour and depth, and `runTime` has no effect on
    // it.
    if (!blur->IsShown()) blur->Show(runTime);
  }
  if (FadeBase* fade = work.fadeBase) {
    if (base.faded) {
      fade->SetRenderLayer(base.renderLayer);
      fade->SetDrawPriority(BASE_PRIORITY);
      // One that was hidden in the same tick still counts as shown.
      if (!fade->IsShown() || fade->GetMode() == FadeBase::Mode::Out) fade->Show(0, base.darkness);
    } else {
      // A type without a fade may follow a faded one, as when a dialog closes over a footer, and
      // the old fade must not stay.
      fade->Hide(0);
    }
  }
  SetHitBase(menuType);
}

void Menu::HideBase(MenuType menuType, int32_t) {
  if (menuType == MenuType::Default) return;
  WorkArea& work = Work();
  if (menuType == MenuType::System && work.blurBase != nullptr) work.blurBase->Restore();
  work.baseShownFlags &= ~FlagOf(menuType);
  const MenuType next = HighestOf(work.baseShownFlags);
  if (next == MenuType::Default) {
    HideBaseAll();
  } else {
    // The bit of `next` is still set and none is higher, so its look is sure to be applied. Hiding
    // a dialog under a `TopDialog` also ends here and sets the `TopDialog` look once more.
    ShowBase(next);
  }
}

void Menu::ShowBase(int32_t runTime) { WantBase(runTime, f_baseColor); }

/// A menu behind another screen will have its base when it is in front again.
void Menu::WantBase(int32_t runTime, const BaseColor& baseColor) {
  f_baseWanted = true;
  // `Default` adds nothing, since its bit would make the flags non-zero with no base to show for
  // it.
  if (int32_t* stored = ScreenStack::FindStoredBases(this)) *stored |= f_menuType == MenuType::Default ? 0 : FlagOf(f_menuType);
  else ShowBase(f_menuType, runTime, baseColor);
}

/// A question over a dialog of its type leaves the base to that: nothing behind an open dialog can be touched.
void Menu::HideBase(int32_t runTime) {
  // Cleared before the search below, which also meets the sprites of this menu and would otherwise
  // take it for another one that shares the base.
  f_baseWanted = false;
  int32_t* stored = ScreenStack::FindStoredBases(this);
  const auto shares = [&](const engine::Ref<MenuSprite>& sprite) {
    const auto* other = sprite != nullptr ? dynamic_cast<const Menu*>(sprite->GetOwner()) : nullptr;
    // The other must hide the base when it closes, or the bit would be left to a menu that does
    // not clear it. Equal pointers mean the same stored flags, or that both are in front.
    return other != nullptr && other->f_baseWanted && other->f_baseHideAtClose && other->f_menuType == f_menuType &&
           !other->IsExited() && ScreenStack::FindStoredBases(other) == stored;
  };
  if (BaseOf(f_menuType).faded && std::ranges::any_of(Work().menuSpriteList, shares)) return;
  if (stored != nullptr) *stored &= ~FlagOf(f_menuType);
  else HideBase(f_menuType, runTime);
}

bool Menu::IsBaseWanted(MenuType menuType) {
  return std::ranges::any_of(Work().menuSpriteList, [menuType](const engine::Ref<MenuSprite>& sprite) {
    const auto* menu = sprite != nullptr ? dynamic_cast<const Menu*>(sprite->GetOwner()) : nullptr;
    // Menus with stored flags do not count, as their wish is not among the bases shown now.
    return menu != nullptr && menu->f_baseWanted && menu->f_menuType == menuType && !menu->IsExited() &&
           ScreenStack::FindStoredBases(menu) == nullptr;
  });
}

int32_t Menu::TakeBases() {
  // Notices of the system stay in front.
  int32_t& shown = Work().baseShownFlags;
  // With a dialog and a system notice shown, the dialog's bit is returned and the notice's bit
  // stays. The look need not change then, because `System` is the highest type.
  const int32_t taken = shown & ~FlagOf(MenuType::System);
  shown &= ~taken;
  if (shown == 0) HideBaseAll();
  return taken;
}

void Menu::ReturnBases(int32_t bases) {
  // Added to what is there, so a base shown in the meantime keeps its bit and the highest of both
  // sets decides.
  Work().baseShownFlags |= bases;
  if (Work().baseShownFlags != 0) ShowBase(HighestOf(Work().baseShownFlags));
}

void Menu::HideBaseAll() {
  WorkArea& work = Work();
  if (work.blurBase != nullptr) work.blurBase->Hide(0);
  if (work.fadeBase != nullptr) work.fadeBase->Hide(0);
  // Forgets every wish, so a caller that wants the bases back must copy the flags first, as
  // `EvacuateOtherMenuSprite` does.
  work.baseShownFlags = 0;
  ResetHitBase();
}

void Menu::SetHitBase(MenuType menuType) {
  MenuSprite* hitBase = Work().baseMenuSprite;
  if (hitBase == nullptr) return;
  if (menuType == MenuType::Default) {
    ResetHitBase();
    return;
  }
  // Same layer and priority as the fade of this type: for a dialog, the top of the front subscreen
  // layer.
  hitBase->SetRenderLayer(BaseOf(menuType).renderLayer);
  hitBase->SetDrawPriority(BASE_PRIORITY);
  hitBase->Show();
}

void Menu::ResetHitBase() {
  MenuSprite* hitBase = Work().baseMenuSprite;
  if (hitBase == nullptr) return;
  hitBase->Hide();
  hitBase->SetRenderLayer(Define::RENDER_LAYER_UI);
  hitBase->SetDrawPriority(0);
}

// Another menu of the same type does not count, as its bit is shifted out too.
bool Menu::ExistsBaseOverMySelf() const { return HasHigher(Work().baseShownFlags, f_menuType); }

bool Menu::ExistsMenuOnTop(MenuType menuType) {
  return Work().baseMenuSprite != nullptr && HasHigher(Work().baseShownFlags, menuType);
}

// The header

void Menu::EvacuateHeaderMenu(Menu* excludeMenu, bool existsOnly) { SendHeaderAside(excludeMenu, existsOnly); }

void Menu::RestoreHeaderMenu() {
  ForOthers(Work().frontMenuSpriteList, nullptr, false, [](MenuSprite& sprite) {
    if (sprite.GetRenderLayer() == Define::RENDER_LAYER_HEADER_MOVED) sprite.SetRenderLayer(Define::RENDER_LAYER_HEADER);
  });
}

bool Menu::ExistsFrontMenu(Menu* excludeMenu) {
  const auto& sprites = Work().frontMenuSpriteList;
  if (excludeMenu != nullptr && !f_childMenuDictionary.empty()) {
    // A screen that closes takes its own dialogs along; the marks stay until the next such question.
    for (const auto& sprite : sprites) {
      if (sprite == nullptr) continue;
      // Written for every sprite, so marks from an earlier question are cleared where they no
      // longer hold.
      sprite->SetMark(std::ranges::any_of(
          f_childMenuDictionary, [&sprite](const auto& child) { return child.second == sprite->GetOwner(); }));
    }
  }
  bool found = false;
  // The figures and signs of a menu, each with a task of its own, go with it; so does a menu without a base, as what shows how
  // they grow.
  const auto isPart = [excludeMenu](const Task* task) {
    // Climbs from the owner of the sprite to its parents. Reaching `excludeMenu` means the sprite
    // belongs to it; a menu on the way that wants a base stands for itself. Without an
    // `excludeMenu` the climb ends at null and nothing is a part.
    for (; task != nullptr && task != excludeMenu; task = task->GetParentTask()) {
      const auto* menu = dynamic_cast<const Menu*>(task);
      if (menu != nullptr && menu->f_baseWanted) return false;
    }
    return task != nullptr;
  };
  ForOthers(sprites, excludeMenu, true,
            [&](const MenuSprite& sprite) { found |= IsInFront(sprite) && !sprite.IsMarkSet() && !isPart(sprite.GetOwner()); });
  return found;
}

// The sprites of others

void Menu::EvacuateOtherMenuSprite() {
  // A second call would overwrite the saved flags with those left after `HideBaseAll`, and the
  // bases would be lost.
  if (f_otherSpriteEvacuated) return;
  f_saveShowBaseFlags = Work().baseShownFlags;
  // From `FrontSubScreen` upwards sprites that do not exist at the moment are parked too.
  EvacuateOtherMenuSprite(this, f_menuType >= MenuType::FrontSubScreen);
  f_otherSpriteEvacuated = true;
  HideBaseAll();
}

void Menu::RevertOtherMenuSprite() {
  if (!f_otherSpriteEvacuated) return;
  RevertOtherMenuSprite(this, f_menuType >= MenuType::FrontSubScreen);
  HideBaseAll();
  ShowBase(HighestOf(f_saveShowBaseFlags));
  f_otherSpriteEvacuated = false;
}

void Menu::EvacuateOtherMenuSprite(const Task* task, bool full) {
  ForOthers(Work().menuSpriteList, task, !full, [](MenuSprite& sprite) {
    const auto* found = std::ranges::find(PARKING_LAYERS, sprite.GetRenderLayer(), &std::pair<int32_t, int32_t>::first);
    // Layers missing from the table and scenery stay where they are. A sprite on the header layer
    // goes to the saved header layer, from which the way back can be read.
    if (found != std::end(PARKING_LAYERS) && !sprite.IsScenery()) sprite.SetRenderLayer(found->second);
  });
}

void Menu::RevertOtherMenuSprite(const Task* task, bool full) {
  ForOthers(Work().menuSpriteList, task, !full, [](MenuSprite& sprite) {
    const auto* found = std::ranges::find(PARKING_LAYERS, sprite.GetRenderLayer(), &std::pair<int32_t, int32_t>::second);
    if (found != std::end(PARKING_LAYERS)) sprite.SetRenderLayer(found->first);
  });
  // Whoever ended meanwhile saw no menu in front, and has brought the header back.
  bool front = false;
  // Can be asked only after the loop above: a parked dialog is on a saved layer, which `IsInFront`
  // does not accept.
  ForOthers(Work().frontMenuSpriteList, task, true, [&front](const MenuSprite& sprite) { front |= IsInFront(sprite); });
  if (front) SendHeaderAside(task, false);
}

// Works on parked sprites, so it belongs after the evacuation, and `ShowOtherMenuSprite` before
// the reversion. A sprite at y 120 goes to 5120 and back to 120.
void Menu::HideOtherMenuSprite(const Task* task) { MoveParkedSprites(task, 5000); }
void Menu::ShowOtherMenuSprite(const Task* task) { MoveParkedSprites(task, -5000); }

}  // namespace Orvane
