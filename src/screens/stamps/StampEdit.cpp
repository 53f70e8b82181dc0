/*
 * Shows one of two stamp decks above a list of stamps and lets a finger carry stamps between them.
 * A touch runs through three handlers: the first notes what lies under the finger, the second
 * counts down the hold and then drags the picture, the third drops it. f_held and f_holdTime give
 * the state together: null is nothing, a count above zero is waiting, zero is in the hand. Ending,
 * cancelling or switching goes through PutDown, which clears this state. While f_switching is set,
 * new touches, tabs and Back have no effect.
 */
#include "screens/stamps/StampEdit.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Input.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "match/hud/StampMenu.h"
#include "player/Reward.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Vector2;
using engine::Vector3;

namespace {

constexpr std::string_view LIST = "MenuPrefabs/Subs/sub_profile_sticker_list", ROW = "MenuPrefabs/Systems/child_scroll_profile_0",
                           HELD = "MenuPrefabs/Systems/child_stamp_held";
constexpr std::string_view LIST_BUTTONS[] = {"button_0", "button_1", "button_2", "button_3"};
constexpr int32_t COLUMNS = static_cast<int32_t>(std::size(LIST_BUTTONS)), ROW_NUM = 5;
/// One for each scene of the deck.
constexpr std::string_view TITLES[] = {"HOME_STAMP_TITLE_MATCH", "HOME_STAMP_TITLE_RESULT"}, TABS[] = {"button_tab_character", "button_tab_emblem"},
                           TAB_LABELS[] = {"HOME_STAMP_TAB_MATCH", "HOME_STAMP_TAB_RESULT"};
constexpr int32_t HOLD_TIME = 10, MOVE_TIME = 5, PRIORITY_HELD = 20;
constexpr float SWIPE_DISTANCE = 150;
/// Below the upper edge of the screen.
constexpr Vector3 DECK_POSITION{0, -298, 0};

// Stamps fill the rows from left to right: row 2, column 1 is index 2 * 4 + 1 = 9. Null for a
// negative row and past the last stamp, so callers check for null and not for bounds.
const StampInfo* StampAt(int32_t row, int32_t column) {
  const auto& stamps = Data::GetStampList();
  const auto index = static_cast<size_t>(row * COLUMNS + column);
  return row >= 0 && index < stamps.size() ? stamps[index] : nullptr;
}

std::string PictureOf(const StampInfo& info) { return IconOf(info.ID); }

}  // namespace

// Life

void StampEdit::OnAwake() {
  HeaderSubScreen::OnAwake();
  SetName("StampEdit");
  SetFooterButtons({Footer::Button::Back});
  TakeBars(Data::GetText(TITLES[+f_scene], true));
  f_decks = StampDecks::Load();
}

void StampEdit::OnLoad() {
  resourceLoader()->LoadRsPrefab({StampMenu::DECK, LIST, ROW, HELD}, this);
  // The pictures of the whole list are loaded, not just those of the first rows, as OnScrolling
  // may need any of them.
  for (const StampInfo* info : Data::GetStampList()) resourceLoader()->LoadRsTexture(PictureOf(*info), this);
}

void StampEdit::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(NameList{StampMenu::DECK, LIST, HELD});
  f_deckSprite = sprites[0];
  f_list = sprites[1];
  f_heldSprite = sprites[2];
  f_deckSprite->SetAttachMode(AttachMode::Top);
  f_deckSprite->SetPosition(DECK_POSITION);
  f_heldSprite->SetDrawPriority(PRIORITY_HELD);
  for (size_t tab = 0; tab < std::size(TABS); ++tab)
    f_list->SetText(Data::GetText(TAB_LABELS[tab], true), {"text_label", TABS[tab]});
  f_list->Hide("notice");
  // Rounded up, so that a part-filled row counts: 9 stamps make (9 + 4 - 1) / 4 = 3 rows, the last
  // with a single stamp.
  SetList(*f_list, ROW, ROW_NUM, (static_cast<int32_t>(Data::GetStampList().size()) + COLUMNS - 1) / COLUMNS);
  ShowScene();
  Open();
  f_heldSprite->Hide();
}

void StampEdit::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t) {
  if (button != Footer::Button::Back || !CanMenuTouch() || f_switching) return;
  Leave(0);
}

// What is seen

void StampEdit::ShowScene() {
  for (size_t tab = 0; tab < std::size(TABS); ++tab) f_list->SetSwitchImageNo(tab == static_cast<size_t>(+f_scene), TABS[tab]);
  Refresh();
}

void StampEdit::Refresh() {
  StampMenu::ShowDeck(*f_deckSprite, deck());
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_list->GetScrollIndexOfItem(row, "scroll_view"));
}

// Fills one row sprite with the stamps of list row index. A sprite serves different rows as the
// list moves, so what is shown, marked or invalid is set anew for each stamp. Refresh calls it
// too, because the cursors depend on the deck.
void StampEdit::OnScrolling(MenuSprite* row, int32_t index) {
  for (int32_t column = 0; column < COLUMNS; ++column) {
    const std::string_view button = LIST_BUTTONS[column];
    const StampInfo* info = StampAt(index, column);
    row->SetShown(info != nullptr, button);
    if (info == nullptr) continue;
    row->SetText(info->name, {"text_name", button});
    row->SetTexture(PictureOf(*info), {"texture_sticker", button});
    // Compared by address: the decks must hold the pointers of the stamp list, not copies.
    row->SetShown(std::ranges::find(deck(), info) != deck().end(), {"cursor", button});
    row->Hide({"notice", button});
    // Those that the player has not got yet can be looked at.
    row->InvalidateButton(!StampDecks::IsOwned(*info), button);
  }
}

// The other deck

void StampEdit::OnButtonDecidedEnd(std::string_view buttonName, int32_t, int32_t) {
  // A name that is no tab gives the end of TABS and is passed over, as is the tab already open.
  const auto* tab = std::ranges::find(TABS, buttonName);
  if (tab != std::end(TABS) && tab - std::begin(TABS) != +f_scene) Switch(f_scene == Scene::Game ? -1 : 1);
}

// direction is the side by which the present deck leaves; the next one starts on the opposite
// side. On a screen 1000 wide, -1 moves the deck to x = -1000, and the other runs from 1000 to 0.
// Each run takes 5 ticks, and f_switching stays set through both.
void StampEdit::Switch(float direction) {
  if (std::exchange(f_switching, true)) return;
  // Ends the swipe that led here as well, so the rest of the same touch does nothing.
  PutDown();
  const Vector3 outside = DECK_POSITION + Vector3(direction * Display::GetInstance()->GetScreenSize().x, 0, 0);
  f_deckSprite->MovePosition(outside, {MOVE_TIME, Interpolation::Mode::InQuad});
  EntryTimerEvent([this, outside] {
    // The scene changes while the deck is off the screen, so nobody sees its stamps being
    // replaced.
    f_scene = f_scene == Scene::Game ? Scene::Result : Scene::Game;
    ShowScene();
    TakeBars(Data::GetText(TITLES[+f_scene], true));
    f_deckSprite->SetPosition({-outside.x, outside.y, outside.z});
    f_deckSprite->MovePosition(DECK_POSITION, {MOVE_TIME, Interpolation::Mode::InQuad});
    EntryTimerEvent([this] { f_switching = false; }, MOVE_TIME);
  }, MOVE_TIME);
}

// Carrying a stamp

const StampInfo* StampEdit::FindInList(const Vector2& point) const {
  if (!f_list->HitTest(point, "scroll_view")) return nullptr;
  for (const auto& row : GetMenuSprites(GROUP_LIST))
    for (int32_t column = 0; column < COLUMNS; ++column)
      if (row->IsShown() && row->HitTest(point, {"background", LIST_BUTTONS[column]})) {
        const StampInfo* info = StampAt(f_list->GetScrollIndexOfItem(row, "scroll_view"), column);
        // The search ends at the stamp that was hit: one that is not owned is shown but cannot be
        // carried.
        return info != nullptr && StampDecks::IsOwned(*info) ? info : nullptr;
      }
  return nullptr;
}

void StampEdit::OnScreenTouchBegan(const Vector3& touchPosition) {
  PutDown();
  if (!CanMenuTouch() || f_switching) return;
  const Vector2 point = input()->touchPanel()->GetTouchPointOnScreen();
  // A touch on the deck may become a swipe or a carry. Moving 150 sideways first makes it a swipe;
  // PickUp resets f_swipeStart and so rules the swipe out.
  if (f_deckSprite->HitTest(point)) f_swipeStart = touchPosition.x;
  const int32_t place = StampMenu::FindPlace(*f_deckSprite, point);
  f_fromDeck = place != -1;
  f_held = f_fromDeck ? deck()[static_cast<size_t>(place)] : FindInList(point);
  f_holdTime = HOLD_TIME;
}

// The hold lasts 10 calls: the tenth takes f_holdTime from 1 to 0 and picks the stamp up. From
// then on the picture just follows the finger.
void StampEdit::OnScreenTouching(const Vector3& touchPosition) {
  if (f_swipeStart && std::abs(touchPosition.x - *f_swipeStart) >= SWIPE_DISTANCE)
    return Switch(touchPosition.x >= *f_swipeStart ? 1.0f : -1.0f);
  if (f_held == nullptr) return;
  if (f_holdTime == 0) return f_heldSprite->SetPosition(touchPosition);
  const int32_t place = f_fromDeck ? StampMenu::FindPlace(*f_deckSprite, input()->touchPanel()->GetTouchPointOnScreen()) : -1;
  // During the hold the finger must stay on the same stamp of the deck, or the list must keep
  // still. Otherwise the stamp is let go, though a touch on the deck can still become a swipe.
  const bool lost = f_fromDeck ? place == -1 || deck()[static_cast<size_t>(place)] != f_held : f_list->IsScrolling("scroll_view");
  if (lost) f_held = nullptr;
  else if (--f_holdTime == 0) PickUp(touchPosition);
}

void StampEdit::PickUp(const Vector3& touchPosition) {
  f_swipeStart.reset();
  // The list would scroll along with the carried stamp; PutDown enables it again.
  f_list->DisableScroll("scroll_view");
  f_heldSprite->SetTexture(PictureOf(*f_held), "texture_stamp");
  f_heldSprite->SetPosition(touchPosition);
  f_heldSprite->Show();
  f_heldSprite->PlayAnimation(ANIMATION_NAME_OPEN);
  SOUND::SE().PLAY(Define::SE::Touches);
}

void StampEdit::PutDown() {
  f_swipeStart.reset();
  f_held = nullptr;
  // The sprites are null until OnMenuSpriteSet, and OnScreenTouchBegan calls this before it asks
  // whether the menu takes touches.
  if (f_heldSprite == nullptr) return;
  f_heldSprite->Hide();
  f_list->EnableScroll("scroll_view");
}

void StampEdit::OnScreenTouchEnded(const Vector3&) {
  if (f_held != nullptr && f_holdTime == 0)
    Drop(StampMenu::FindPlace(*f_deckSprite, input()->touchPanel()->GetTouchPointOnScreen()));
  PutDown();
}

// Clears or refills the old place first, so that the move does not leave the stamp in two places.
// With A, B, C in the deck, C carried to the first place gives C, B, A. C taken from the list to
// the first place gives C, B and an empty place, and A is gone. With -1, a stamp from the deck
// leaves it, and one from the list changes nothing.
void StampEdit::Drop(int32_t target) {
  if (target == -1 && !f_fromDeck) return;
  StampDecks::Deck& places = deck();
  const StampInfo* displaced = target != -1 ? places[static_cast<size_t>(target)] : nullptr;
  // From place to place the two are exchanged; what the list replaces leaves the deck.
  if (const auto source = std::ranges::find(places, f_held); source != places.end()) *source = f_fromDeck ? displaced : nullptr;
  if (target != -1) places[static_cast<size_t>(target)] = f_held;
  // Not only on the way out: a phone may end the game before.
  StampDecks::Save(f_decks);
  SOUND::SE().PLAY(target != -1 ? Define::SE::Decide : Define::SE::Cancel);
  Refresh();
}

}  // namespace Orvane
