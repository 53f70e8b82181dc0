/*
 * Runs the button bar at the bottom of the screen, with one set of bar and buttons for each place
 * in the screen stack. Calls act on the set of the task that is being called, unless SpeakFor
 * names another one. Open and Close only mark a group's status; OnLateUpdate carries out the
 * animations and the steps that follow. Screens may also put buttons to rest, and these wishes are
 * applied again whenever buttons are enabled.
 */
#include "ui/Footer.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Rankings.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "rules/Choices.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/MenuSpriteInfo.h"
#include "ui/ScreenStack.h"
#include "ui/SubScreen.h"

#include <algorithm>
#include <optional>

namespace Orvane {

namespace {

constexpr std::string_view BASE_NAME = "MenuPrefabs/Subs/sub_common_footer";

struct ButtonLook {
  std::string_view menuName;
  /// Where it hangs on the screen; nowhere when not set.
  std::optional<AttachMode> attachMode;
  Define::SE sound = Define::SE::Set;
};
// The rows follow the order of Footer::Button, and Build uses the row number as the group number
// too, so a new button needs its row at the same position. An empty attach mode means that Build
// leaves the layout's own placing alone, while AttachMode::None is set expressly. Rows without a
// third value sound as SE::Set.
constexpr engine::EnumArray<Footer::Button, ButtonLook> ButtonLooks{{{
    {"MenuPrefabs/Systems/button_box_left_back", AttachMode::Left, Define::SE::Cancel},
    {"MenuPrefabs/Systems/button_box_right_reset", AttachMode::Right, Define::SE::Decide},
    {"MenuPrefabs/Systems/button_box_left_close_ver2", AttachMode::None, Define::SE::Cancel},
    {"MenuPrefabs/Systems/button_box_center_play_ver2", AttachMode::None, Define::SE::TitleDecide},
    {"MenuPrefabs/Systems/button_box_right_scroll", AttachMode::Right},
    {"MenuPrefabs/Systems/button_box_right_team_ver2", AttachMode::None, Define::SE::TitleDecide},
    {"MenuPrefabs/Systems/button_box_left", AttachMode::Left},
    {"MenuPrefabs/Systems/button_box_right", AttachMode::Right},
    {"MenuPrefabs/Systems/button_box_right_recommend", AttachMode::Right},
    {"MenuPrefabs/Systems/button_box_right_story", AttachMode::Right},
    {"MenuPrefabs/Systems/button_box_center", AttachMode::None, Define::SE::Decide},
    {"MenuPrefabs/Systems/button_box_left_retry", AttachMode::Left, Define::SE::Decide},
    {"MenuPrefabs/Systems/button_box_right_rule", AttachMode::Right},
    {"MenuPrefabs/Systems/buttons_footer_character_2", {}},
    {"MenuPrefabs/Systems/button_box_left_auto_ver2", AttachMode::None},
    {"MenuPrefabs/Systems/button_box_right_event_mission_ver2", {}},
    {"MenuPrefabs/Systems/button_box_center", AttachMode::None},
    {"MenuPrefabs/Systems/button_box_right_balloon", AttachMode::Right},
    {"MenuPrefabs/Systems/button_box_right_history_ver2", AttachMode::Center},
    {"MenuPrefabs/Systems/button_box_right_unread_ver2", AttachMode::Center},
    {"MenuPrefabs/Systems/button_box_right_farming_ver2", AttachMode::Center},
    {"MenuPrefabs/Systems/button_box_right_team_character_talk", AttachMode::Center},
}}};

constexpr std::string_view InnerButtonNames[Footer::NUM_INNER_BUTTONS]{"button_1", "button_2", "button_3", "button_4"};
constexpr std::string_view InnerTextNames[Footer::NUM_INNER_BUTTONS]{"text_1", "text_2", "text_3", "text_4"};

// The names follow the order of PlayButtonIcon, which is their index in ChangePlayButtonIcon.
constexpr engine::EnumArray<Footer::PlayButtonIcon, std::string_view> PlayButtonIconTextureNames{
    {"Textures/Items/item_0300011", "Textures/Items/item_0300021", "Textures/Items/item_0300031",
     "Textures/Items/item_0300041", "Textures/Items/item_1210011", "Textures/Items/item_0300061",
     "Textures/Items/item_0300071", "Textures/Items/item_1500011"}};

/// The whole layout for any other index.
std::string_view InnerName(int32_t buttonIndex) {
  // Index 0 gives button_1 and index 3 gives button_4. With -1 or 4 the name is empty.
  return buttonIndex >= 0 && buttonIndex < Footer::NUM_INNER_BUTTONS ? InnerButtonNames[buttonIndex] : std::string_view();
}

/// What a notice or a position belongs to.
std::string_view ButtonName(int32_t index) { return index == -1 ? std::string_view("button_box") : InnerName(index); }

/// A screen's own bar may have fewer buttons than there are places.
bool HasButton(const MenuSprite& sprite, std::string_view name) { return !sprite.GetMenuSpriteInfo()->GetButtonList(name)->empty(); }

using Status = Footer::GroupStatus;
// Open is a wish not yet carried out, Opening runs its animation and Opened is at rest. All three
// count as open, so asking twice does not start the animation again.
bool IsOpenOrOpening(Status status) { return status == Status::Open || status == Status::Opening || status == Status::Opened; }
bool IsClosedOrClosing(Status status) { return !IsOpenOrOpening(status); }

}  // namespace

// Life

Footer::Footer() { f_sets.push_back(std::make_unique<Set>()); }

// The constructor has already made the first set. More are added until there is one more than the
// stack holds: for a stack of two, three sets.
void Footer::OnAwake() {
  Menu::OnAwake();
  SetName("Footer");
  SetPauseMask(Define::PAUSE_MASK_HOME_MENU);
  SetPriority(Define::PRIORITY_FOOTER);
  while (f_sets.size() <= ScreenStack::GetSize()) AddSet();
}

// The layouts and the icons of the play button are requested ahead, so that building a set for a
// further screen can use them.
void Footer::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  resourceLoader()->LoadRsPrefab(BASE_NAME, this);
  for (const ButtonLook& look : ButtonLooks) resourceLoader()->LoadRsPrefab(look.menuName, this);
  for (const std::string_view name : PlayButtonIconTextureNames) resourceLoader()->LoadRsTexture(name, this);
}

void Footer::OnMenuSpriteSet() {
  for (const auto& each : f_sets) Build(*each);
}

// Fills one set with its bar and buttons and brings them to their resting state. It runs inside
// SpeakFor because the helpers it calls reach their sprites through set(), which would otherwise
// be the set of the calling task.
void Footer::Build(Set& built) {
  SpeakFor(built, [&] {
    const auto add = [&](std::string_view menuName, int32_t groupNo) {
      // Group numbers count from the set's first one, so the same button has a different group in
      // each set, while its place in the sprites array stays the same.
      MenuSprite* sprite = SetData(menuName, built.firstGroupNo + groupNo, Define::CONTROL_MASK_FOOTER);
      built.sprites[static_cast<size_t>(groupNo)] = sprite;
      sprite->SetExisted(false);
      return sprite;
    };
    // The bar has to come first, since each button is hooked to its null_button part.
    MenuSprite* base = add(BASE_NAME, GROUP_BASE);
    base->SetAttachMode(AttachMode::Bottom);
    base->DisableCanvasOverrideSorting();
    base->Hide("base_1");
    base->Show("base_2");
    base->PlayAnimation(ANIMATION_NAME_IDLE);
    for (int32_t i = 0; i < +Button::Num; ++i) {
      const ButtonLook& look = ButtonLooks[Button(i)];
      MenuSprite* sprite = add(look.menuName, i);
      sprite->Hook(base->GetGameObject("null_button"));
      // The buttons are drawn as parts of the bar, so that what screens hang on it lies in front of them.
      sprite->DisableCanvasOverrideSorting();
      sprite->PlayAnimation(ANIMATION_NAME_IDLE);
      sprite->Hide("guide_balloon");
      if (look.attachMode) sprite->SetAttachMode(*look.attachMode);
    }
    // A screen may have opened the bar while it loaded.
    built.renderLayerSet ? SetRenderLayer(built.renderLayer) : ResetRenderLayer();
    ResetDrawPriority();
    SetDefaultButtonSound();
    SpriteOf(Button::Right)->Hide("text_1_count_3");
    SpriteOf(Button::Right)->Hide("text_1_count_4");
    SpriteOf(Button::Play)->Show("texture_item");
    SpriteOf(Button::Play)->Hide("icon");
    constexpr std::pair<Button, TUTORIAL::BUTTON> TAGS[] = {{Button::Back, TUTORIAL::BUTTON::FOOTER_BACK},
                                                           {Button::Close, TUTORIAL::BUTTON::FOOTER_CLOSED},
                                                           {Button::Center, TUTORIAL::BUTTON::FOOTER_CENTER},
                                                           {Button::Play, TUTORIAL::BUTTON::FOOTER_PLAY}};
    for (const auto& [button, tag] : TAGS) TUTORIAL::BUTTON_SET(tag, *SpriteOf(button));
    // All buttons start disabled, and OnOpened enables each one when it has come in.
    DisableButton(Button::Num);
  });
}

// A set for each screen that stands in front

Footer::Set& Footer::SetOf(const Task* task) const { return *f_sets[std::min(ScreenStack::PlaceOf(task), f_sets.size() - 1)]; }
// A set named by SpeakFor goes before that of the calling task. For a task, SetOf limits the place
// to the last set, so there is a result even when the stack is deeper than the list.
Footer::Set& Footer::set() const { return f_speaker != nullptr ? *f_speaker : SetOf(taskManager()->GetCalledTask()); }

// Makes set() return the given set while f runs. The former speaker is put back afterwards, so
// calls may be nested.
template <class F>
void Footer::SpeakFor(Set& speaker, F f) {
  Set* const before = std::exchange(f_speaker, &speaker);
  f();
  f_speaker = before;
}

// Takes the lowest block of group numbers that no set uses. If the blocks starting at 0 and at
// twice GROUP_NUM are taken, the new set starts at GROUP_NUM, so a block freed by RemoveSet is
// used again.
void Footer::AddSet() {
  int32_t firstGroupNo = 0;
  const auto isTaken = [&](const auto& each) { return each->firstGroupNo == firstGroupNo; };
  while (std::ranges::any_of(f_sets, isTaken)) firstGroupNo += GROUP_NUM;
  Set& added = *f_sets.emplace_back(std::make_unique<Set>());
  added.firstGroupNo = firstGroupNo;
  // Until the first bar exists the layouts are not ready, and OnMenuSpriteSet builds the waiting
  // sets later.
  if (f_sets.front()->sprites[GROUP_BASE] != nullptr) Build(added);
}

// The first set stays for good, which keeps f_sets.front() valid. Guests are unhooked before the
// sprites go, because they hang on the bar of this set and belong to someone else.
void Footer::RemoveSet(size_t place) {
  if (place == 0 || place >= f_sets.size()) return;
  SpeakFor(*f_sets[place], [this] { RemoveHook(); });
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo) ResetData(f_sets[place]->firstGroupNo + groupNo);
  f_sets.erase(f_sets.begin() + static_cast<ptrdiff_t>(place));
}

// Compares by identity and looks through the bar and the buttons of each set. The result is empty
// for a sprite that is not the footer's own, such as a hooked guest.
std::optional<size_t> Footer::FindPlace(const MenuSprite& sprite) const {
  for (size_t place = 0; place < f_sets.size(); ++place)
    if (std::ranges::find(f_sets[place]->sprites, &sprite, [](const auto& each) { return each.get(); }) !=
        f_sets[place]->sprites.end())
      return place;
  return std::nullopt;
}

// Moves the groups of all sets on, including those of screens further back. Nothing happens until
// the first bar has been built, because UpdateGroup uses the sprites without asking whether they
// exist.
void Footer::OnLateUpdate() {
  Menu::OnLateUpdate();
  if (f_sets.front()->sprites[GROUP_BASE] == nullptr) return;
  // Whatever is disabled while a lesson has locked all buttons answers again afterwards.
  const bool unlocked = std::exchange(f_locked, !graphic()->IsButtonEnabled()) && !f_locked;
  for (const auto& each : f_sets)
    SpeakFor(*each, [&] {
      // Counts down from the bar, so that it takes its step before its buttons do. The buttons ask
      // whether the bar is open to choose between popping in and simply being there.
      for (int32_t groupNo = GROUP_BASE; groupNo >= 0; --groupNo) UpdateGroup(groupNo);
      // True only in the one update where the lock has just ended. The rests are then applied once
      // more, as the end of the lock may have woken resting buttons.
      if (unlocked) RestAgain();
    });
}

// Takes one step for each call: Open, Opening, Opened on the way in, and Close, Closing, Closed on
// the way out. The status is written before the matching On method is called, so that method
// already sees the new one.
void Footer::UpdateGroup(int32_t groupNo) {
  // The bar itself comes and goes at once; buttons pop in and out while it stays.
  const auto index = static_cast<size_t>(groupNo);
  Set& own = set();
  MenuSprite& sprite = *own.sprites[index];
  switch (own.status[index]) {
    case Status::Open:
      // Buttons still on their way out when the bar opens again are finished at once. Without this
      // they would play the rest of their exit on a bar that has just come in.
      if (groupNo == GROUP_BASE) {
        for (int32_t button = 0; button < GROUP_BASE; ++button) {
          Status& status = own.status[static_cast<size_t>(button)];
          if (status != Status::Close && status != Status::Closing) continue;
          own.sprites[static_cast<size_t>(button)]->PlayAnimation(ANIMATION_NAME_IDLE);
          status = Status::Closed;
          OnClosed(button);
        }
      }
      if (IsOpened()) sprite.PlayAnimation("zoomin");
      own.status[index] = Status::Opening;
      OnOpen(groupNo);
      break;
    case Status::Opening:
      // Without an animation there is nothing to wait for, and the group is open on the next
      // update.
      if (sprite.IsAnimating()) break;
      sprite.PlayAnimation(ANIMATION_NAME_WAIT);
      own.status[index] = Status::Opened;
      OnOpened(groupNo);
      break;
    case Status::Close:
      if (IsOpened()) sprite.PlayAnimation("zoomout");
      own.status[index] = Status::Closing;
      OnClose(groupNo);
      break;
    case Status::Closing:
      if (sprite.IsAnimating()) break;
      sprite.PlayAnimation(ANIMATION_NAME_IDLE);
      own.status[index] = Status::Closed;
      OnClosed(groupNo);
      break;
    default: break;
  }
}

void Footer::OnOpened(int32_t groupNo) {
  if (groupNo == GROUP_BASE) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::FOOTER_OPENED);
  if (groupNo == GROUP_BASE || !f_buttonEnabledAtOpened) return;
  // The list is taken out before EnableButton, which clears it. If button 1 was disabled while the
  // group came in, the whole group is enabled first and button 1 is then disabled again.
  const std::vector<int32_t> asleep = std::exchange(set().asleep[static_cast<size_t>(groupNo)], {});
  EnableButton(Button(groupNo));
  for (const int32_t buttonIndex : asleep) DisableButton(Button(groupNo), buttonIndex);
}

void Footer::OnClose(int32_t groupNo) { DisableButton(Button(groupNo)); }

// When the bar has gone, what a screen changed on it is undone: invalid and disabled buttons,
// layer, draw priority, guests and sounds. The next screen starts from the defaults. A single
// button that closes changes none of this.
void Footer::OnClosed(int32_t groupNo) {
  if (groupNo != GROUP_BASE) return;
  InvalidateAllButton(false);
  EnableAllButton();
  ResetRenderLayer();
  ResetDrawPriority();
  RemoveHook();
  SetDefaultButtonSound();
}

// Between the two signals CanPress refuses, so code cannot press a button in place of the player.
void Footer::OnSignal(int32_t signalCode) {
  Menu::OnSignal(signalCode);
  if (signalCode == Define::SIGNAL_OVERRIDE_START) f_canSetButtonStatus = false;
  if (signalCode == Define::SIGNAL_OVERRIDE_END) f_canSetButtonStatus = true;
}

// Opening and closing

void Footer::Open(BaseType baseType, int32_t delayTime, bool forced) {
  // A layer set by a screen is kept. Otherwise the one for the current task's menu type is used,
  // with the footer's own layer in place of those for subscreens and UI.
  int32_t layer = set().renderLayer;
  if (!set().renderLayerSet) {
    layer = GetDefaultRenderLayer(GetMenuTypeOfCurrentTask());
    if (layer == Define::RENDER_LAYER_SUBSCREEN || layer == Define::RENDER_LAYER_UI) layer = Define::RENDER_LAYER_FOOTER;
  }
  SetRenderLayer(layer);
  // The layer is set before this check, so a bar that is already open still moves to the right
  // one.
  if (IsOpenOrOpening(GetGroupStatus(GROUP_BASE)) && !forced) return;
  set().baseType = baseType;
  Open(GROUP_BASE, delayTime, forced);
}

// Opens the bar too when it is closed, so a caller need not do it first. A button that is open or
// on its way in is left alone, and its layer is not touched.
void Footer::Open(Button button, int32_t delayTime, bool forced, bool) {
  if (IsClosed()) Open(set().baseType, delayTime, forced);
  if (IsOpenOrOpening(GetGroupStatus(+button))) return;
  if (MenuSprite* sprite = SpriteOf(button)) sprite->SetRenderLayer(set().renderLayer);
  // Each screen has a button of its own, and another one may have changed the mode.
  if (button == Button::Auto && Work().localSaveData) SetAutoMode(Work().localSaveData->systemSetting.playMode);
  Open(+button, delayTime, forced);
  ShowButton(button);
}

// Only marks the group, and the next OnLateUpdate starts it. The list of sleeping buttons is
// emptied, so what was disabled during an earlier opening has no effect on this one. Numbers
// outside the groups are ignored.
void Footer::Open(int32_t groupNo, int32_t delayTime, bool forced) {
  if (groupNo < 0 || groupNo >= GROUP_NUM) return;
  ResetStatus(set().firstGroupNo + groupNo);
  if (groupNo == GROUP_BASE) set().baseType = BaseType::Sub;
  set().status[static_cast<size_t>(groupNo)] = Status::Open;
  set().asleep[static_cast<size_t>(groupNo)].clear();
}

// Marks the bar and each button that is open or coming in. Groups already closing are passed over
// and finish by themselves.
void Footer::Close() {
  if (IsClosed()) return;
  for (int32_t groupNo = 0; groupNo < GROUP_NUM; ++groupNo)
    if (IsOpenOrOpening(GetGroupStatus(groupNo))) Close(groupNo);
}

void Footer::Close(Button button, int32_t delayTime, bool forced) {
  if (!IsClosedOrClosing(GetGroupStatus(+button))) Close(+button, delayTime, forced);
}

void Footer::Close(int32_t groupNo, int32_t delayTime, bool forced) {
  if (groupNo >= 0 && groupNo < GROUP_NUM) set().status[static_cast<size_t>(groupNo)] = Status::Close;
}

// Keeps only two states: Closed stays Closed and everything else becomes Opened. A group that is
// still coming in, or still going out, is therefore opened again by OpenSavedButton.
void Footer::SaveOpenedButton() {
  std::ranges::transform(set().status, set().savedStatus.begin(),
                         [](Status status) { return status == Status::Closed ? Status::Closed : Status::Opened; });
  set().savedBaseType = set().baseType;
}

// Counts down so that the bar is opened before its buttons. Groups saved as Closed are skipped,
// not closed.
void Footer::OpenSavedButton() {
  for (int32_t groupNo = GROUP_BASE; groupNo >= 0; --groupNo) {
    if (set().savedStatus[static_cast<size_t>(groupNo)] != Status::Opened) continue;
    if (groupNo == GROUP_BASE) {
      Open(set().savedBaseType);
    } else {
      Open(groupNo, 0, true);
    }
  }
}

void Footer::CloseOpenedButton() {
  for (int32_t groupNo = 0; groupNo < GROUP_BASE; ++groupNo) CloseOpenedButton(groupNo);
}

void Footer::CloseOpenedButton(int32_t groupNo) {
  if (IsOpened(groupNo)) Close(groupNo);
}

void Footer::Show(int32_t groupNo) {
  if (MenuSprite* base = set().sprites[GROUP_BASE]) base->Show();
}

void Footer::Hide(int32_t groupNo) {
  if (MenuSprite* base = set().sprites[GROUP_BASE]) base->Hide();
}

bool Footer::IsShown() const { return set().sprites[GROUP_BASE] != nullptr && set().sprites[GROUP_BASE]->IsShown(); }

// Layer and order

void Footer::SetRenderLayer(int32_t renderLayer) {
  set().renderLayer = renderLayer;
  set().renderLayerSet = true;
  // Sprites that do not exist yet are skipped. Build reads the stored layer later, so a call made
  // during loading is not lost.
  for (const auto& sprite : set().sprites)
    if (sprite != nullptr) sprite->SetRenderLayer(renderLayer);
}

// SetRenderLayer marks the layer as set by a screen, so the mark has to be cleared after the call.
// Open then chooses a layer again.
void Footer::ResetRenderLayer() {
  SetRenderLayer(Define::RENDER_LAYER_FOOTER);
  set().renderLayerSet = false;
}

// Moves one sprite only and does not store the layer, so the next SetRenderLayer for the set
// replaces it.
void Footer::SetDefaultRenderLayer(int32_t groupNo) {
  int32_t layer = GetDefaultRenderLayer(GetMenuTypeOfCurrentTask());
  if (layer == Define::RENDER_LAYER_SUBSCREEN || layer == Define::RENDER_LAYER_UI) layer = Define::RENDER_LAYER_FOOTER;
  if (MenuSprite* sprite = set().sprites[static_cast<size_t>(groupNo)]) sprite->SetRenderLayer(layer);
}

void Footer::ResetDrawPriority() {
  ForSprites(Button::Num, [](MenuSprite& sprite) { sprite.SetDrawPriority(DRAW_PRIORITY_BUTTON); });
  if (MenuSprite* base = set().sprites[GROUP_BASE]) base->SetDrawPriority(DRAW_PRIORITY_BASE);
}

// Buttons

template <class F>
void Footer::ForSprites(Button button, F f) const {
  // Button::Num stands for all buttons, without the bar itself. Missing sprites are skipped, so
  // the methods built on this do nothing before loading is done.
  const int32_t first = button == Button::Num ? 0 : +button, last = button == Button::Num ? GROUP_BASE - 1 : +button;
  for (int32_t i = first; i <= last; ++i)
    if (MenuSprite* sprite = set().sprites[static_cast<size_t>(i)]) f(*sprite);
}

// Also takes back a disabling that still waits in the sleeping list, or OnOpened would apply it
// later. With index -1 all waiting entries of the button go, otherwise just the one of that index.
void Footer::EnableButton(Button button, int32_t buttonIndex) {
  for (int32_t i = 0; i < GROUP_BASE; ++i)
    if (button == Button::Num || +button == i)
      std::erase_if(set().asleep[static_cast<size_t>(i)], [buttonIndex](int32_t index) { return buttonIndex == -1 || index == buttonIndex; });
  const std::string_view name = button == Button::Num ? std::string_view() : InnerName(buttonIndex);
  ForSprites(button, [name](MenuSprite& sprite) { sprite.EnableButton(name); });
  // Enabling may have woken a button that a screen keeps at rest, so the rests are applied on top.
  RestAgain();
}

// Disables at once and, for a group still coming in, also remembers the index. OnOpened enables
// the whole group at the end of its animation, and without the note this call would be undone
// there.
void Footer::DisableButton(Button button, int32_t buttonIndex) {
  const Status status = button != Button::Num ? GetGroupStatus(+button) : Status::Closed;
  if (status == Status::Open || status == Status::Opening) set().asleep[static_cast<size_t>(+button)].push_back(buttonIndex);
  const std::string_view name = button == Button::Num ? std::string_view() : InnerName(buttonIndex);
  ForSprites(button, [name](MenuSprite& sprite) { sprite.DisableButton(name); });
}

// Making buttons valid again may touch some that a screen keeps at rest, so these are made invalid
// once more. The other direction needs no such step, and RestAgain itself relies on it not coming
// back here.
void Footer::InvalidateButton(bool invalidated, Button button, int32_t buttonIndex) {
  ForSprites(button, [&](MenuSprite& sprite) { sprite.InvalidateButton(invalidated, InnerName(buttonIndex)); });
  if (!invalidated) RestAgain();
}

// Moves the screen to the end of the owners, where OwnerOf looks first, and drops owners that no
// longer exist. A screen that takes the bar has its rests applied right away; one that gives it up
// is just removed.
void Footer::SetOwner(const SubScreen& screen, bool owns) {
  Set& its = SetOf(&screen);
  std::erase_if(its.owners, [&screen](const auto& each) { return each == nullptr || each == &screen; });
  if (!owns) return;
  its.owners.emplace_back(&screen);
  SpeakFor(its, [this] { RestAgain(); });
}

// Searches from the end for the screen that took the bar last and has not exited. The result is
// null when there is none, and rests noted without an owner then apply.
const SubScreen* Footer::OwnerOf(const Set& bar) {
  const auto owner = std::find_if(bar.owners.rbegin(), bar.owners.rend(), [](const auto& each) { return each != nullptr && !each->IsExited(); });
  return owner != bar.owners.rend() ? owner->get() : nullptr;
}

// Notes or removes a screen's wish that a button looks invalid, and with answers false also does
// not react. A screen has at most one entry for a button and index, because the old one is removed
// first. The wish is stored even when another screen owns the bar, and takes effect when its owner
// is back.
void Footer::SetRest(const SubScreen& screen, bool rests, bool answers, Button button, int32_t buttonIndex) {
  Set& its = SetOf(&screen);
  bool slept = false;
  // Removes the entry to be replaced along with those of vanished screens, and notes whether the
  // old one had put the button to sleep.
  std::erase_if(its.resting, [&](const Rest& each) {
    const bool same = each.screen == &screen && each.button == button && each.index == buttonIndex;
    slept |= same && !each.answers;
    return same || each.screen == nullptr;
  });
  const SubScreen* owner = screen.HasOwnBars() ? &screen : OwnerOf(its);
  if (rests) its.resting.push_back({&screen, owner, button, buttonIndex, answers});
  // Else the bar is told when it is this screen's.
  if (owner != OwnerOf(its)) return;
  // If a rest without answers is replaced by one with answers, slept and answers are both true:
  // the button is enabled, then RestAgain makes it look invalid but leaves it reacting. When the
  // rest ends instead, the invalid look is taken away as well.
  SpeakFor(its, [&] {
    // What slept wakes once it may answer again, and what is allowed wakes in any case.
    if (rests ? slept && answers : slept || !answers) EnableButton(button, buttonIndex);
    rests ? RestAgain() : InvalidateButton(false, button, buttonIndex);
  });
}

// Applies the stored rests to the present set. Entries count only while their screen is alive and
// the owner is the one they were noted under, so the wishes of a covered screen do not reach the
// buttons of the one in front.
void Footer::RestAgain() {
  const SubScreen* owner = OwnerOf(set());
  for (const Rest& each : set().resting) {
    if (each.screen == nullptr || each.screen->IsExited() || each.owner != owner) continue;
    InvalidateButton(true, each.button, each.index);
    if (!each.answers) DisableButton(each.button, each.index);
  }
}

// For Button::Num the back button answers on behalf of all.
bool Footer::IsButtonInvalidated(Button button, int32_t buttonIndex) const {
  const MenuSprite* sprite = SpriteOf(button == Button::Num ? Button::Back : button);
  return sprite != nullptr && sprite->IsButtonInvalidated(InnerName(buttonIndex));
}

bool Footer::IsButtonDecided(Button button, int32_t buttonIndex) const {
  const std::string_view name = InnerName(buttonIndex);
  // The order matters: an opened group has its sprite, so SpriteOf may be used after the first
  // check, and HasButton keeps the question from parts that this layout lacks.
  return IsOpened(button) && HasButton(*SpriteOf(button), name) && SpriteOf(button)->IsButtonDecided(name);
}

bool Footer::IsButtonDecidedEnd(Button button, int32_t buttonIndex) const {
  const std::string_view name = InnerName(buttonIndex);
  return IsOpened(button) && HasButton(*SpriteOf(button), name) && SpriteOf(button)->IsButtonDecidedEnd(name);
}

bool Footer::CanPress(Button button, std::string_view partsName) const {
  const MenuSprite* sprite = SpriteOf(button);
  // One that does not stand there would be heard, but nobody would be told of it.
  return f_canSetButtonStatus && IsOpened(button) && sprite != nullptr && !sprite->IsButtonInvalidated(partsName) &&
         sprite->IsButtonEnabled(partsName);
}

// Presses a button from code, and returns false without a change if CanPress refuses.
bool Footer::ChangeButtonStatusToDecided(Button button, std::string_view partsName) {
  if (!CanPress(button, partsName)) return false;
  SpriteOf(button)->SetButtonStatus(ButtonStatus::Decided, partsName);
  return true;
}

bool Footer::ChangeButtonStatusToDecidedEnd(Button button, std::string_view partsName) {
  if (!CanPress(button, partsName)) return false;
  SpriteOf(button)->SetButtonStatus(ButtonStatus::DecidedEnd, partsName);
  return true;
}

// Tests the bar and all buttons of the present set against the touch in screen coordinates.
// Without a panel or a touch the answer is false.
bool Footer::HitTest() const {
  const TouchPanel* panel = input()->touchPanel();
  if (panel == nullptr || !panel->IsTouching()) return false;
  const engine::Vector3 position = panel->GetTouchPosition(TouchPanel::PositionType::Screen);
  return std::ranges::any_of(set().sprites, [&position](const auto& sprite) {
    return sprite != nullptr && sprite->HitTest(engine::Vector2(position.x, position.y));
  });
}

void Footer::ShowButton(Button button, std::string_view partsName) {
  ForSprites(button, [partsName](MenuSprite& sprite) { sprite.Show(partsName); });
}

void Footer::HideButton(Button button, std::string_view partsName) {
  ForSprites(button, [partsName](MenuSprite& sprite) { sprite.Hide(partsName); });
}

// An empty message leaves the text as it was and just shows the balloon.
void Footer::ShowButtonGuide(Button button, std::string_view message) {
  if (!message.empty()) SetButtonText(button, message, "text_guide");
  ShowButton(button, "guide_balloon");
}

void Footer::HideButtonGuide(Button button) { HideButton(button, "guide_balloon"); }

// A number of -1 shows an exclamation mark and hides the digits; 5 empties the text and shows the
// digit 5. An index of -1 puts the notice on button_box, and 0 on button_1.
void Footer::ShowNoticeMark(Button button, int32_t index, int32_t number) {
  ForSprites(button, [index, number](MenuSprite& sprite) {
    const std::string_view parent = ButtonName(index);
    sprite.Show({"notice", parent});
    sprite.SetText(number == -1 ? "!" : "", {"text_value", parent});
    if (number == -1) return sprite.Hide({"number", parent});
    sprite.Show({"number", parent});
    sprite.SetNumberValue(number, AlignmentType::Center, false, {"number", parent});
  });
}

void Footer::HideNoticeMark(Button button, int32_t index) {
  ForSprites(button, [index](MenuSprite& sprite) { sprite.Hide({"notice", ButtonName(index)}); });
}

void Footer::SetButtonSound(Button button, Define::SE SE, ButtonColorStatus buttonColorStatus) {
  ForSprites(button, [SE, buttonColorStatus](MenuSprite& sprite) {
    if (buttonColorStatus == ButtonColorStatus::Valid) {
      sprite.SetButtonSound(+SE, ButtonStatus::Decided);
    } else {
      sprite.SetInvalidatedButtonSound(+SE, ButtonStatus::Decided);
    }
  });
}

void Footer::SetDefaultButtonSound() {
  for (int32_t i = 0; i < +Button::Num; ++i)
    // Bars of several buttons bring their own.
    if (MenuSprite* sprite = SpriteOf(Button(i)); sprite != nullptr && sprite->GetGameObject("button_box") != nullptr)
      sprite->SetButtonSound(+ButtonLooks[Button(i)].sound, ButtonStatus::Decided, "button_box");
}

// Each kind of button keeps its label in a different part, so the button decides where the text
// goes. For the play, mission and repeat buttons partsName can name another part than the usual
// one.
void Footer::SetButtonLabel(Button button, std::string_view labelText, int32_t buttonIndex, std::string_view partsName) {
  MenuSprite* sprite = SpriteOf(button);
  if (sprite == nullptr) return;
  const auto partOr = [partsName](std::string_view usual) { return partsName.empty() ? usual : partsName; };
  switch (button) {
    case Button::Play:
    case Button::Mission: sprite->SetText(labelText, partOr("text_pay")); break;
    case Button::Right: {
      // A text part for each width, the widest for all the rest.
      static constexpr std::pair<std::string_view, size_t> WIDTHS[]{
          {"text_1_count_2", 2}, {"text_1_count_3", 3}, {"text_1_count_4", 4}};
      const size_t length = engine::CountUnits(labelText);
      // Lengths of 2 and 3 have a part of their own, and any other takes the one for 4. A text of
      // 3 units shows text_1_count_3 and hides the other two, and so does one of 7 with
      // text_1_count_4.
      const size_t width = length == 2 || length == 3 ? length : 4;
      for (const auto& [name, count] : WIDTHS) {
        if (count != width) {
          sprite->Hide(name);
          continue;
        }
        sprite->Show(name);
        sprite->SetText(labelText, name);
      }
      break;
    }
    // An empty label means that repeating is off: the image changes and the count disappears. Any
    // other text switches it on and is shown as the count.
    case Button::RepeatPlay:
      sprite->SetImage(labelText.empty() ? "button_4_loop_off" : "button_4_loop_on", "target");
      if (labelText.empty()) {
        sprite->Hide("text_count");
      } else {
        sprite->SetText(labelText, partOr("text_count"));
        sprite->Show("text_count");
      }
      break;
    default:
      sprite->SetText(labelText, "text_label");
      // Layouts with several buttons have a text for each, so the label is written there too if
      // the index is valid and the part exists.
      if (buttonIndex >= 0 && buttonIndex < NUM_INNER_BUTTONS && sprite->GetGameObject(InnerTextNames[buttonIndex]) != nullptr)
        sprite->SetText(labelText, InnerTextNames[buttonIndex]);
      break;
  }
}

void Footer::SetButtonImage(Button button, int32_t imageNo) {
  ForSprites(button, [imageNo](MenuSprite& sprite) { sprite.SetSwitchImageNo(imageNo); });
}

void Footer::SetButtonImage(Button button, std::string_view imageName, std::string_view partsName, std::string_view parentName) {
  ForSprites(button, [&](MenuSprite& sprite) { sprite.SetImage(imageName, {partsName, parentName}); });
}

void Footer::SetButtonTexture(Button button, std::string_view textureName, std::string_view partsName,
                              std::string_view parentName) {
  ForSprites(button, [&](MenuSprite& sprite) { sprite.SetTexture(textureName, {partsName, parentName}); });
}

void Footer::SetButtonNumberValue(Button button, int32_t volume, AlignmentType alignmentType, bool numberDigitFixed,
                                  std::string_view partsName, std::string_view parentName) {
  ForSprites(button, [&](MenuSprite& sprite) {
    sprite.SetNumberValue(volume, alignmentType, numberDigitFixed, {partsName, parentName});
  });
}

void Footer::SetButtonText(Button button, std::string_view text, std::string_view partsName, std::string_view parentName) {
  ForSprites(button, [&](MenuSprite& sprite) { sprite.SetText(text, {partsName, parentName}); });
}

// Gives the middle of the button wherever its pivot lies. With a width of 200 and a pivot of 0 the
// position moves by 100, with 0.5 by nothing, and with 1 by -100.
engine::Vector3 Footer::GetButtonPosition(Button button, int32_t index) const {
  const MenuSprite* sprite = SpriteOf(button);
  if (sprite == nullptr) return {};
  const std::string_view part = ButtonName(index);
  const engine::Vector2 size = sprite->GetSize(part), pivot = sprite->GetPivot(part);
  return sprite->GetPositionByAbsolute(part) + engine::Vector3(size.x * (0.5f - pivot.x), size.y * (0.5f - pivot.y), 0);
}

engine::Vector3 Footer::GetPositionOfButton(Button button) const {
  const MenuSprite* sprite = SpriteOf(button);
  return sprite != nullptr ? sprite->GetPositionByAbsolute("button_box") : engine::Vector3();
}

engine::Vector3 Footer::GetPositionOfPlayButtonIcon() const {
  const MenuSprite* sprite = SpriteOf(Button::Play);
  const engine::SceneObject* effect = sprite != nullptr ? sprite->GetGameObject("null_effect") : nullptr;
  return effect != nullptr ? effect->position() : engine::Vector3();
}

void Footer::ChangePlayButtonIcon(PlayButtonIcon icon) {
  SetButtonTexture(Button::Play, PlayButtonIconTextureNames[icon], "texture_item");
}

// Points and stamina have fixed icons. Ranking stamina takes its icon from the current event, and
// without an event the button keeps the one it has.
void Footer::SetPlayButtonIcon(Define::CostType costType) {
  if (costType == Define::CostType::Point) ChangePlayButtonIcon(PlayButtonIcon::Point);
  if (costType == Define::CostType::Stamina) ChangePlayButtonIcon(PlayButtonIcon::Stamina);
  const RankingInfo* event = Choices().rankingInfo;
  if (costType != Define::CostType::RankingStamina || event == nullptr) return;
  const std::string name = IconOf(event->staminaID);
  // The name depends on the event and is not in the fixed table, so it is requested here before it
  // is used.
  resourceLoader()->LoadRsTexture(name, this);
  SetButtonTexture(Button::Play, name, "texture_item");
}

void Footer::SetAutoMode(GamePlayMode playMode) {
  static constexpr std::string_view SPEEDS[]{"button_auto_0", "button_auto_1", "button_auto_2", "button_auto_3"};
  // The mode is the index of the speed image. A negative one becomes very large in this cast, so
  // the single check below rejects it as well.
  const auto speed = static_cast<size_t>(playMode);
  if (speed >= std::size(SPEEDS)) return;
  SetButtonImage(Button::Auto, SPEEDS[speed], "target_1");
  SetButtonImage(Button::Auto, playMode == GamePlayMode::AutoPlayOff ? "button_auto_off" : "button_auto_on", "target_0");
}

// The custom button, and guests on the bar

void Footer::SetCustomButtonPrefab(std::string_view menuName) {
  MenuSprite* sprite = SpriteOf(Button::Custom);
  if (sprite == nullptr) return;
  // The new layout replaces the old one within the same sprite, so sound, widgets and tutorial
  // tags have to be set again for its parts.
  sprite->SetData(menuName);
  sprite->SetButtonSound(+Define::SE::Set, ButtonStatus::Decided);
  BindWidgets(*sprite);
  constexpr std::pair<std::string_view, TUTORIAL::BUTTON> TAGS[] = {{"button_1", TUTORIAL::BUTTON::FOOTER_CUSTOM_1},
                                                                   {"button_2", TUTORIAL::BUTTON::FOOTER_CUSTOM_2},
                                                                   {"button_3", TUTORIAL::BUTTON::FOOTER_CUSTOM_3},
                                                                   {"button_4", TUTORIAL::BUTTON::FOOTER_CUSTOM_4}};
  // A custom layout may have fewer than four buttons, and only parts that exist are tagged.
  for (const auto& [name, tag] : TAGS)
    if (sprite->GetGameObject(name) != nullptr) TUTORIAL::BUTTON_SET(tag, *sprite, name);
}

void Footer::SetCustomButtonImage(int32_t imageNo, std::string_view partsName, std::string_view parentName) {
  if (MenuSprite* sprite = SpriteOf(Button::Custom)) sprite->SetSwitchImageNo(imageNo, {partsName, parentName});
}

int32_t Footer::GetCustomButtonImage(std::string_view partsName, std::string_view parentName) const {
  const MenuSprite* sprite = SpriteOf(Button::Custom);
  return sprite != nullptr ? sprite->GetSwitchImageNo({partsName, parentName}) : 0;
}

MenuSpriteInfo* Footer::GetMenuSpriteInfoBack() const {
  return GetBackMenuSprite() != nullptr ? GetBackMenuSprite()->GetMenuSpriteInfo() : nullptr;
}

MenuSpriteInfo* Footer::GetMenuSpriteInfoCustom() const {
  return GetCustomMenuSprite() != nullptr ? GetCustomMenuSprite()->GetMenuSpriteInfo() : nullptr;
}

// Hangs a screen's own sprite on the bar and remembers it, so that it can be released when the bar
// closes or its set is removed. Hooking it twice makes just one entry.
void Footer::Hook(MenuSprite* menuSprite) {
  MenuSprite* base = set().sprites[GROUP_BASE];
  if (base == nullptr || menuSprite == nullptr) return;
  menuSprite->Hook(base->GetGameObject("null_button"));
  if (std::find(set().hooked.begin(), set().hooked.end(), menuSprite) == set().hooked.end())
    set().hooked.emplace_back(menuSprite);
}

// A guest may have gone before the bar did, so empty references are skipped. The others lose their
// parent, and the list starts anew.
void Footer::RemoveHook() {
  for (const auto& sprite : set().hooked)
    if (sprite != nullptr) sprite->Hook(nullptr);
  set().hooked.clear();
}

}  // namespace Orvane
