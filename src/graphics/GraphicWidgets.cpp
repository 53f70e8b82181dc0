/*
 * Holds the switches, exceptions and shared state that decide whether menu widgets may respond.
 * Each kind of widget has one switch and a map of instance IDs that are exempt from it, filled
 * from the parts of menu sprites. Beside this the code tracks which instance IDs are held down,
 * enforces a pause after a button event and stores default sounds by button status. The last
 * functions ask the event system what lies under a screen position and switch canvases by camera
 * and priority. Most of this state goes back to its defaults in ResetWidgets.
 */
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/DateTime.h"
#include "engine/Events.h"
#include "engine/Numbers.h"
#include "engine/World.h"
#include "framework/SystemConfig.h"
#include "framework/TouchPanel.h"
#include "graphics/Graphic.h"
#include "ui/MenuSprite.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/UIButton.h"

#include <algorithm>

namespace Orvane {

namespace {
/// After a button has decided, none can be pressed for so long.
constexpr int64_t BUTTON_EVENT_RELOAD_TIME = 152 * engine::TimeSpan::TICKS_PER_SECOND / 1000;

// The time is UTC from the system, so it can jump; IsButtonReloaded allows for that.
int64_t Now() { return engine::World::Current().clock().utcTicks(); }
}  // namespace

void Graphic::ResetWidgets() {
  f_widgetsEnabled.fill(true);
  for (KeepMap& map : f_notDisabledInstanceIDDictionaries) map.clear();
  f_buttonStatusInvalidated = false;
  f_allowMultiTouch = false;
  f_maxSelectableInstanceIDs = -1;
  f_selectingInstanceIDs.clear();
  f_raycastResults.clear();
  f_validatedButtonSoundInfos = {};
  f_invalidatedButtonSoundInfos = {};
  // Without a configuration the sounds stay cleared and the drag threshold is not touched.
  if (systemConfig() == nullptr) return;
  SetDragThreshold(systemConfig()->scroll.dragThreshold);
  // One reader serves both sets of files, so valid and invalid buttons match file to status alike.
  // The released file belongs to the status Canceled.
  const auto read = [](const SystemConfig::ButtonSeDefaultFile::ButtonStatus& files, auto set) {
    set(files.decided, ButtonStatus::Decided);
    set(files.touched, ButtonStatus::Touched);
    set(files.released, ButtonStatus::Canceled);
    set(files.repeatTouched, ButtonStatus::RepeatTouched);
  };
  const SystemConfig::ButtonSeDefaultFile& files = systemConfig()->buttonSeDefaultFile;
  read(files.valid,
       [this](const std::string& name, ButtonStatus status) { SetValidatedButtonSoundDefaultFileName(name, status); });
  read(files.invalid,
       [this](const std::string& name, ButtonStatus status) { SetInvalidatedButtonSoundDefaultFileName(name, status); });
}

// Switches for all of a kind

void Graphic::EnableButton() {
  f_widgetsEnabled[+WidgetType::Button] = true;
  // Enabling also clears the invalidated status, so a later DisableButton has to ask for it again.
  f_buttonStatusInvalidated = false;
}
void Graphic::DisableButton(bool statusInvalidated) {
  f_widgetsEnabled[+WidgetType::Button] = false;
  f_buttonStatusInvalidated = statusInvalidated;
}
bool Graphic::IsButtonEnabled() const { return f_widgetsEnabled[+WidgetType::Button]; }
void Graphic::EnableScroll() { f_widgetsEnabled[+WidgetType::ScrollView] = true; }
void Graphic::DisableScroll() { f_widgetsEnabled[+WidgetType::ScrollView] = false; }
bool Graphic::IsScrollEnabled() const { return f_widgetsEnabled[+WidgetType::ScrollView]; }
void Graphic::EnableSlider() { f_widgetsEnabled[+WidgetType::Slider] = true; }
void Graphic::DisableSlider() { f_widgetsEnabled[+WidgetType::Slider] = false; }
bool Graphic::IsSliderEnabled() const { return f_widgetsEnabled[+WidgetType::Slider]; }
void Graphic::EnableInputField() { f_widgetsEnabled[+WidgetType::InputField] = true; }
void Graphic::DisableInputField() { f_widgetsEnabled[+WidgetType::InputField] = false; }
bool Graphic::IsInputFieldEnabled() const { return f_widgetsEnabled[+WidgetType::InputField]; }

// Input fields are not part of this group: neither this, DisableWidget nor IsWidgetEnabled looks
// at their switch.
void Graphic::EnableWidget() {
  EnableButton();
  EnableSlider();
  EnableScroll();
}
void Graphic::DisableWidget(bool invalidate) {
  DisableButton(invalidate);
  DisableSlider();
  DisableScroll();
}
bool Graphic::IsWidgetEnabled() const { return IsButtonEnabled() && IsScrollEnabled() && IsSliderEnabled(); }

// Exceptions from them

void Graphic::Keep(WidgetType type, BaseMenuSprite* menuSprite, const PartAddress& address, bool kept) {
  const MenuSpriteInfo* info = menuSprite != nullptr ? menuSprite->GetMenuSpriteInfo() : nullptr;
  if (info == nullptr) return;
  // The exceptions are stored by the instance ID of the component, not by part name. A part that
  // is replaced under the same name has to be added again.
  KeepMap& map = f_notDisabledInstanceIDDictionaries[static_cast<size_t>(type)];
  for (const auto& entry : *info->GetList(type, address)) {
    if (!entry->component) continue;
    if (kept) {
      // An ID that is already there keeps its first entry, so adding twice does no harm and one
      // removal is enough.
      map.try_emplace(entry->component->instanceID(), menuSprite);
    } else {
      map.erase(entry->component->instanceID());
    }
  }
}

bool Graphic::IsKept(WidgetType type, int32_t instanceID) const {
  return f_notDisabledInstanceIDDictionaries[static_cast<size_t>(type)].contains(instanceID);
}

// Keep finds the IDs through the sprite's own list, so this has to run while the sprite still has
// its info. Afterwards nothing would be found and the IDs would stay in the map.
void Graphic::ForgetButtons(TransformableObject* menuSprite) {
  if (auto* sprite = engine::Cast<BaseMenuSprite>(menuSprite)) Keep(WidgetType::Button, sprite, {}, false);
}

// For each kind: AddKNotToDisable, RemoveKNotToDisable, RemoveKNotToDisableAll, IsKNotDisabled.
#define KEEP_FUNCTIONS(Kind, Type)                                                                          \
  void Graphic::Add##Kind##NotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address) {           \
    Keep(WidgetType::Type, menuSprite, address, true);                                                      \
  }                                                                                                         \
  void Graphic::Remove##Kind##NotToDisable(BaseMenuSprite* menuSprite, const PartAddress& address) {        \
    Keep(WidgetType::Type, menuSprite, address, false);                                                     \
  }                                                                                                         \
  void Graphic::Remove##Kind##NotToDisableAll() { f_notDisabledInstanceIDDictionaries[+WidgetType::Type].clear(); } \
  bool Graphic::Is##Kind##NotDisabled(int32_t instanceID) const { return IsKept(WidgetType::Type, instanceID); }
// The first argument forms the function names and the second picks the widget type. They differ
// only for scrolls, whose type is ScrollView.
KEEP_FUNCTIONS(Button, Button)
KEEP_FUNCTIONS(Scroll, ScrollView)
KEEP_FUNCTIONS(Slider, Slider)
KEEP_FUNCTIONS(InputField, InputField)
#undef KEEP_FUNCTIONS

void Graphic::AddButtonNotToDisable(int32_t eventID) {
  // An event is turned into part and parent names, and the overload with an address does the rest.
  // An event ID that no button knows changes nothing.
  for (const ButtonEventInfo* info : FindMenuSpriteButtonEventInfos(eventID))
    AddButtonNotToDisable(info->menuSprite, {info->partsName, info->parentName});
}
void Graphic::RemoveButtonNotToDisable(int32_t eventID) {
  for (const ButtonEventInfo* info : FindMenuSpriteButtonEventInfos(eventID))
    RemoveButtonNotToDisable(info->menuSprite, {info->partsName, info->parentName});
}

// Searches the buttons of the menu sprites that have their info; the others are passed over. One
// event may be found on several buttons, and the vector does not own what it points to.
std::vector<ButtonEventInfo*> Graphic::FindMenuSpriteButtonEventInfos(int32_t eventID) const {
  std::vector<ButtonEventInfo*> found;
  for (const auto& entry : GetMenuSpriteList()) {
    const auto* sprite = engine::Cast<BaseMenuSprite>(entry.get());
    const MenuSpriteInfo* info = sprite != nullptr ? sprite->GetMenuSpriteInfo() : nullptr;
    if (info == nullptr) continue;
    ForWidgets<UIButton>(info->GetButtonList(), [&](const UIButton& button) {
      std::ranges::copy(button.FindEventInfoList(eventID), std::back_inserter(found));
    });
  }
  return found;
}

// Groups of controls

void Graphic::EnableControl(uint32_t controlMask) {
  ForControls([controlMask](BaseMenuSprite& sprite) { sprite.UpdateControl(controlMask, false, false); });
}
void Graphic::DisableControl(uint32_t controlMask, bool statusInvalidated) {
  ForControls([=](BaseMenuSprite& sprite) { sprite.UpdateControl(controlMask, true, statusInvalidated); });
}

template <class F>
void Graphic::ForControls(F f) {
  const List& sprites = GetMenuSpriteList();
  // UpdateControl may change the list while it is walked. The count from the start keeps sprites
  // added meanwhile out of this pass, and the second test stops the loop if the list has shrunk:
  // with 5 sprites at first and 3 left, it ends at index 3.
  for (size_t i = 0, count = sprites.size(); i < count && i < sprites.size(); ++i)
    if (auto* sprite = engine::Cast<BaseMenuSprite>(sprites[i].get()); sprite != nullptr && sprite->HasControlComponent())
      f(*sprite);
}

// What is held down

bool Graphic::CanInstanceIDAddToSelectingInstanceIDList(int32_t instanceID, uint32_t controlMask) const {
  // With multi-touch, -1 means no limit, and an ID that is already held always passes. With a
  // limit of 2 and IDs 7 and 9 held, 7 is accepted and 12 is not.
  const bool held = std::ranges::find(f_selectingInstanceIDs, instanceID) != f_selectingInstanceIDs.end();
  if (f_allowMultiTouch)
    return f_maxSelectableInstanceIDs == -1 || held ||
           f_selectingInstanceIDs.size() < static_cast<size_t>(f_maxSelectableInstanceIDs);
  // With single touch nothing else may be held, not even the same ID, and no ID may have been
  // released while f_eventInstanceIDRemoved is still set.
  if (f_touchPanel == nullptr || f_eventInstanceIDRemoved || !f_selectingInstanceIDs.empty()) return false;
  const TouchPanel::TouchStatus status = f_touchPanel->GetTouchStatus();
  return status == TouchPanel::TouchStatus::None || status == TouchPanel::TouchStatus::Began ||
         status == TouchPanel::TouchStatus::Ended;
}

void Graphic::AddInstanceIDToSelectingInstanceIDList(int32_t instanceID) {
  // An ID is listed once at most, so the size of the list can be compared with the limit.
  if (std::ranges::find(f_selectingInstanceIDs, instanceID) == f_selectingInstanceIDs.end())
    f_selectingInstanceIDs.push_back(instanceID);
}

void Graphic::RemoveInstanceIDFromSelectingInstanceIDList(int32_t instanceID) {
  // The flag is raised only when the ID was really held; removing an unknown one does not block
  // the next press.
  if (std::erase(f_selectingInstanceIDs, instanceID) > 0) f_eventInstanceIDRemoved = true;
}

void Graphic::EnableMultiTouch(int32_t maxSelectableInstanceIDs) {
  f_allowMultiTouch = true;
  f_maxSelectableInstanceIDs = maxSelectableInstanceIDs;
}

bool Graphic::IsButtonReloaded() {
  // Once the pause is over the answer is remembered, and the clock is not asked again until
  // ReloadButton starts a new pause. Exactly 152 ms after the event the buttons still wait, as the
  // comparison is strict.
  if (f_buttonReladed) return true;
  const int64_t elapsed = Now() - f_lastEventDateTime;
  // A clock that was set back does not lock the buttons.
  return f_buttonReladed = elapsed > BUTTON_EVENT_RELOAD_TIME || elapsed < 0;
}

void Graphic::ReloadButton() {
  f_buttonReladed = false;
  f_lastEventDateTime = Now();
}

void Graphic::SetDragThreshold(int32_t pixel) { f_eventSystem->pixelDragThreshold = pixel; }
int32_t Graphic::GetDragThreshold() const { return f_eventSystem->pixelDragThreshold; }

// Sounds of all buttons

void Graphic::ButtonSoundInfo::SetSoundName(std::string_view soundName) {
  f_soundName = soundName;
  // A sound may be given by number: "12" is stored as the name and also as number 12, while a name
  // that is no number gives -1.
  if (!soundName.empty()) f_soundNo = engine::ParseNumber<int32_t>(soundName).value_or(-1);
}

void Graphic::SetValidatedButtonSoundDefaultFileName(std::string_view soundName, ButtonStatus status) {
  f_validatedButtonSoundInfos[static_cast<size_t>(status)].SetSoundName(soundName);
}
const std::string& Graphic::GetValidatedButtonSoundDefaultFileName(ButtonStatus status) const {
  return f_validatedButtonSoundInfos[static_cast<size_t>(status)].GetSoundName();
}
int32_t Graphic::GetValidatedButtonSoundDefaultFileNo(ButtonStatus status) const {
  return f_validatedButtonSoundInfos[static_cast<size_t>(status)].GetSoundNo();
}
void Graphic::SetInvalidatedButtonSoundDefaultFileName(std::string_view soundName, ButtonStatus status) {
  f_invalidatedButtonSoundInfos[static_cast<size_t>(status)].SetSoundName(soundName);
}
const std::string& Graphic::GetInvalidatedButtonSoundDefaultFileName(ButtonStatus status) const {
  return f_invalidatedButtonSoundInfos[static_cast<size_t>(status)].GetSoundName();
}
int32_t Graphic::GetInvalidatedButtonSoundDefaultFileNo(ButtonStatus status) const {
  return f_invalidatedButtonSoundInfos[static_cast<size_t>(status)].GetSoundNo();
}

// Hits and layers

bool Graphic::IsHitMenuSprite(const engine::Vector2& screenPosition) {
  // The result list is a member that is used again for each query. It is emptied before returning,
  // so no hits stay behind.
  f_eventSystem->RaycastAll(screenPosition, f_raycastResults);
  const bool hit = !f_raycastResults.empty();
  f_raycastResults.clear();
  return hit;
}

bool Graphic::IsOnControl(const engine::Vector2& screenPosition) {
  constexpr uint32_t PRESSED = engine::PointerHandler::Press | engine::PointerHandler::Click,
                     WANTS = PRESSED | engine::PointerHandler::Drag;
  f_eventSystem->RaycastAll(screenPosition, f_raycastResults);
  // Only the first hit counts, as it covers the others. Its object is taken out before the list is
  // cleared.
  engine::SceneObject* touched = f_raycastResults.empty() ? nullptr : f_raycastResults.front().object.get();
  f_raycastResults.clear();
  const auto answers = [](const engine::Component* component) {
    // A control widget decides for itself, so one that is asleep does not count even if it handles
    // presses. Other handlers count only if they want a press or a click.
    if (const auto* control = dynamic_cast<const ControlWidget*>(component)) return control->AnswersTouches();
    // Pages that turn under a finger are none: whoever explains them goes on at a touch on them.
    const auto* handler = dynamic_cast<const engine::PointerHandler*>(component);
    return handler != nullptr && (handler->pointerWants() & PRESSED) != 0;
  };
  // Drag is among the wants so that the search also stops at handlers that only scroll. These do
  // not answer, and the search goes on from their parent until something does or no target is
  // left.
  while ((touched = engine::FindPointerTarget(touched, WANTS)) != nullptr) {
    if (std::ranges::any_of(touched->components(), answers)) return true;
    // A list moves under a row's button that sleeps.
    touched = touched->parent();
  }
  return false;
}

void Graphic::ShowMenuSprite(Camera* camera, int32_t minDrawPriority, int32_t maxDrawPriority) {
  SwitchCanvases(camera, minDrawPriority, maxDrawPriority, true);
}
void Graphic::HideMenuSprite(Camera* camera, int32_t minDrawPriority, int32_t maxDrawPriority) {
  SwitchCanvases(camera, minDrawPriority, maxDrawPriority, false);
}

void Graphic::SwitchCanvases(Camera* camera, int32_t minDrawPriority, int32_t maxDrawPriority, bool shown) {
  if (camera == nullptr) return;
  for (const auto& entry : GetMenuSpriteList()) {
    const auto* sprite = engine::Cast<BaseMenuSprite>(entry.get());
    if (sprite == nullptr) continue;
    for (const auto& info : *sprite->GetCanvasList()) {
      engine::Canvas* canvas = info->canvas;
      // Both ends of the range belong to it: 10 to 20 switches canvases with sorting order 10 and
      // 20 too. Canvases drawn by another camera are left alone.
      if (canvas != nullptr && canvas->worldCamera == camera->GetEngineCamera() && canvas->sortingOrder >= minDrawPriority &&
          canvas->sortingOrder <= maxDrawPriority)
        canvas->SetEnabled(shown);
    }
  }
}

}  // namespace Orvane
