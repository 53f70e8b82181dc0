/*
 * Shows a row of pages side by side and turns them by swipe, by arrow or by call. The pages hang
 * on one hook object, and its x is the state that all the rest follows: each page has a place, and
 * the hook standing at that place brings the page into view. A turn only sets f_targetValue;
 * OnUpdate then reads the touch, works out the speed, moves the hook, derives the page number from
 * it, and updates dots, arrows and callbacks in that order. Outside Mode::NotLoop the row is a
 * ring, whose pages are shifted by a whole ring length to close the gap at its ends.
 */
#include "ui/Pager.h"

#include "assets/SoundPlayers.h"
#include "engine/Events.h"
#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"
#include "ui/UIButton.h"

namespace Orvane {

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

/// Above the pages: a finger that wipes over them lets go of the button under it, as in a list. While a page turns, no other
/// turn takes the button away from the finger.
class PageWipe final : public engine::Component, public engine::PointerHandler {
 public:
  DECLARE_CLASS()

  uint32_t pointerWants() const override { return Drag; }
};
DEFINE_CLASS(PageWipe, Component, "PageWipe")

int32_t Whole(float x) { return engine::Wrap::To<int32_t>(x); }

// Entries can be empty and are passed over.
template <class Sprites, class F>
void ForSprites(const Sprites& sprites, F f) {
  for (const auto& sprite : sprites)
    if (sprite) f(*sprite);
}

}  // namespace

// The list needs at least one page, and the first must not be null, as the render layer of the
// arrows is taken from it. A spacing of 0 or less means one screen width. A single page cannot be
// swiped.
Pager::Pager(const std::vector<MenuSprite*>& menuSprites, float spriteSpacing, float cursorY, const Vector2& offset, Mode mode,
             MoveStartCallback moveStartCallback, MoveStopCallback moveStopCallback, MoveUpdateCallback moveUpdateCallback)
    : f_menuSprites(menuSprites.begin(), menuSprites.end()),
      f_mode(mode),
      f_offset(offset),
      f_spriteSpacing(spriteSpacing > 0 ? spriteSpacing : display()->GetScreenWidth()),
      f_cursorY(cursorY),
      f_moveStartCallback(std::move(moveStartCallback)),
      f_moveStopCallback(std::move(moveStopCallback)),
      f_moveUpdateCallback(std::move(moveUpdateCallback)),
      f_touchMoveEnabled(menuSprites.size() > 1),
      f_renderLayer(menuSprites.front()->GetRenderLayer()) {}

// The hook object comes first because the pages are hung on it, and the arrows come before
// SetButtonDecidedSE, which reaches only arrows that exist.
void Pager::OnAwake() {
  SetName("Pager");
  f_hookGameObject = CreateGameObject("PagerObject", this);
  f_hookGameObject->AddComponent<PageWipe>();
  constexpr std::array<const char*, SPRITE_CURSOR_NUM> SPRITE_PREFAB_NAMES = {"MenuPrefabs/Systems/button_arrow_left",
                                                                              "MenuPrefabs/Systems/button_arrow_right"};
  constexpr std::array<AttachMode, SPRITE_CURSOR_NUM> ATTACH_MODES = {AttachMode::Left, AttachMode::Right};
  for (size_t i = 0; i < f_cursorSprites.size(); i++) {
    auto* cursor = graphic()->AddMenuSprite(this);
    f_cursorSprites[i] = cursor;
    cursor->SetPosition({0, f_cursorY, 0});
    cursor->SetData(SPRITE_PREFAB_NAMES[i]);
    cursor->SetAttachMode(ATTACH_MODES[i], AttachScreenSize::Adjust);
    cursor->PlayAnimation("open");
    cursor->SetRenderLayer(f_renderLayer);
    cursor->SetDrawPriority(1000);
    TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::PAGER, *cursor);
  }
  SetButtonDecidedSE(f_buttonSE);
  ForSprites(f_menuSprites, [&](MenuSprite& page) { page.Hook(f_hookGameObject); });
  PlacePages();
  UpdateCursor();
}

// Places are subtracted because the hook moves against the pages: a page whose place is -200 hangs
// at 200, and comes to the offset when the hook stands at -200.
void Pager::PlacePages() {
  for (int32_t i = 0; i < pageMax(); i++)
    if (MenuSprite* page = f_menuSprites[static_cast<size_t>(i)]) page->SetPosition({f_offset.x - PlaceOf(i), f_offset.y, 0});
}
void Pager::SetBannerPositionOffset(float x, float y) {
  f_offset = {x, y};
  PlacePages();
  PutHook(HookX() - x);
}

void Pager::Hook(SceneObject* hookObject) {
  f_hookGameObject->SetParent(hookObject);
  // Only x is kept, as it holds the scroll position.
  f_hookGameObject->SetLocalPosition({f_hookGameObject->localPosition().x, 0, 0});
}

void Pager::LieUnderMask() {
  ForSprites(f_menuSprites, [](MenuSprite& page) { page.DisableCanvasOverrideSorting(); });
}

void Pager::PutHook(float x) {
  const Vector3 now = f_hookGameObject->position();
  f_hookGameObject->SetPosition({x, now.y, now.z});
}

// Places fall from page to page, and a page reaches half a spacing to each side. With places 0,
// -100 and -200, an x of -149 is page 1 and -150 is page 2. From -250 on the answer is pageMax(),
// which is no index: callers must handle it, and in a ring it stands for page 0.
int32_t Pager::PageAt(float x) const {
  int32_t page = 0;
  while (page < pageMax() && x <= PlaceOf(page) - f_spriteSpacing / 2) page++;
  return page;
}

// Turning

void Pager::BeginTurn(bool sePlay) {
  if (sePlay) SOUND::SE().PLAY(f_turnPageSE);
  // TellMoves measures the progress of the turn from here.
  f_startValue = HookX();
}

// A call during a turn moves the target one page further, but not past the last place. Otherwise
// NotLoop takes the first place below the hook, compared in whole units so that a fraction does
// not count as a step.
void Pager::MoveToNextPage(bool force, bool sePlay) {
  if (f_mode == Mode::NotLoop && IsLastPage()) return;
  BeginTurn(sePlay);
  if (f_targetValue) {
    if (*f_targetValue > PlaceOf(pageMax() - 1)) *f_targetValue -= f_spriteSpacing;
  } else if (f_mode == Mode::NotLoop) {
    for (int32_t i = 0; i < pageMax() && !f_targetValue; i++)
      if (Whole(PlaceOf(i)) < Whole(f_startValue)) f_targetValue = PlaceOf(i);
    f_forceMove |= force && f_targetValue;
  } else {
    f_targetValue = PlaceOf((f_pageNo + 1) % pageMax());
    // Keeps the direction when the ring closes. From the last of three pages at -200, page 0 lies
    // at 0, so the target becomes -300 and the row goes on instead of running back.
    if (f_startValue < *f_targetValue) *f_targetValue -= RingLength();
    f_forceMove |= force;
  }
  // Touches are ignored until UpdateSpeed reaches the target.
  f_scrollEnabled = !f_targetValue;
}

void Pager::MoveToPrevPage(bool force, bool sePlay) {
  if (f_mode == Mode::NotLoop && IsFirstPage()) return;
  BeginTurn(sePlay);
  if (f_mode != Mode::NotLoop) {
    f_targetValue = PlaceOf((f_pageNo + pageMax() - 1) % pageMax());
    // The mirror of the step in MoveToNextPage: from page 0 to the last of three, -200 becomes
    // 100.
    if (f_startValue > *f_targetValue) *f_targetValue += RingLength();
    f_forceMove = true;
  } else if (f_targetValue) {
    if (*f_targetValue < 0) *f_targetValue += f_spriteSpacing;
    f_forceMove |= force;
  } else {
    // Runs from the last page backwards, so the first place above the hook is also the nearest.
    for (int32_t i = pageMax() - 1; i >= 0 && !f_targetValue; i--)
      if (Whole(f_startValue) < Whole(PlaceOf(i))) f_targetValue = PlaceOf(i);
    f_forceMove |= force && f_targetValue;
  }
  f_scrollEnabled = !f_targetValue;
}

// Takes the shorter way round a ring. With three pages 100 apart, going from page 2 to page 0 aims
// at -300 rather than 0, and from page 0 to page 2 at 100 rather than -200.
void Pager::MoveToPage(int32_t pageNo) {
  BeginTurn(true);
  f_targetValue = PlaceOf(pageNo);
  if (f_mode != Mode::NotLoop) {
    // The page has a copy one ring further on, and one ring back.
    const float ring = RingLength(), back = *f_targetValue + ring;
    if (pageNo == 0 && f_startValue <= PlaceOf(pageMax() - 1)) f_targetValue = -ring;
    else if (std::abs(back - f_startValue) < std::abs(*f_targetValue - f_startValue)) f_targetValue = back;
  }
  f_scrollEnabled = false;
  f_forceMove = true;
}

// Settles on the nearest page without a sound. Neither f_scrollEnabled nor f_forceMove is touched,
// so this turn does not lock out a finger or the arrows.
void Pager::MoveToNearPage() {
  f_startValue = HookX();
  f_targetValue = PlaceOf(PageAt(f_startValue));
}

// Jumps there at once. A target that is still set stays and would pull the row on; ResetMove drops
// it.
void Pager::SetCurrentPage(int32_t pageNo) {
  f_pageNo = pageNo;
  SetDotLight(pageNo);
  f_lastX = Whole(PlaceOf(pageNo));
  f_hidden = false;
  PutHook(PlaceOf(pageNo));
  UpdateCursor();
}

void Pager::ResetMove() {
  f_move = 0;
  f_targetValue.reset();
  // No end of a turn will do it any more.
  f_scrollEnabled = true;
}

// Questions

int32_t Pager::GetCurrentPage() const { return f_move == 0 ? f_pageNo : PageAt(f_targetValue.value_or(0)) % pageMax(); }
bool Pager::IsCurrentPage(int32_t pageNo) const { return HookX() == PlaceOf(pageNo); }
bool Pager::IsNearlyCurrentPage(int32_t pageNo) const {
  const float x = HookX();
  if (std::abs(x - PlaceOf(pageNo)) <= 0.2f * f_spriteSpacing) return true;
  // In a ring, page 0 also follows the last page. With three pages 100 apart, an x below -250 is
  // already nearer to that copy.
  return f_mode != Mode::NotLoop && pageNo == 0 && x < f_spriteSpacing / 2 - RingLength();
}

// Touches and buttons

void Pager::SetTouchArea(const engine::Rect& touchArea) {
  SetTouchArea(touchArea.x, touchArea.y, touchArea.xMax(), touchArea.yMax());
}
void Pager::SetTouchArea(float xMin, float yMin, float xMax, float yMax) {
  f_limitMin = {xMin, yMin};
  f_limitMax = {xMax, yMax};
}

void Pager::EnableButton() {
  f_buttonEnabled = true;
  const auto enable = [](MenuSprite& sprite) { sprite.EnableButton(); };
  ForSprites(f_cursorSprites, enable);
  ForSprites(f_menuSprites, enable);
}
void Pager::DisableButton() {
  // Without this flag OnUpdate would enable the arrows again in the next tick.
  f_buttonEnabled = false;
  const auto disable = [](MenuSprite& sprite) { sprite.DisableButton(); };
  ForSprites(f_cursorSprites, disable);
  ForSprites(f_menuSprites, disable);
}
void Pager::SetButtonDecidedSE(Define::SE SE) {
  SetTurnPageSE(SE);
  ForSprites(f_cursorSprites, [&](MenuSprite& cursor) { cursor.SetButtonSound(+SE, ButtonStatus::Decided, "button_box"); });
}

// Arrows

void Pager::ShowCursor() {
  f_cursorShown = true;
  UpdateCursor();
}
void Pager::HideCursor() {
  f_cursorShown = false;
  ForSprites(f_cursorSprites, [](MenuSprite& cursor) { cursor.Hide(); });
}
void Pager::SetCursorDrawPriority(int32_t drawPriority) {
  ForSprites(f_cursorSprites, [&](MenuSprite& cursor) { cursor.SetDrawPriority(drawPriority); });
}
void Pager::SetCursorRenderLayer(int32_t renderLayer) {
  ForSprites(f_cursorSprites, [&](MenuSprite& cursor) { cursor.SetRenderLayer(renderLayer); });
}
void Pager::HookCursor(SceneObject* leftHookObject, SceneObject* rightHookObject) {
  ForSprites(f_cursorSprites, [&](MenuSprite& cursor) {
    cursor.SetAttachMode(AttachMode::None, AttachScreenSize::Adjust);
    cursor.Hook(&cursor == f_cursorSprites[SPRITE_LEFT] ? leftHookObject : rightHookObject);
  });
}

void Pager::UpdateCursor() {
  if (!f_cursorShown) return;
  // HideCursor also clears f_cursorShown, so the arrows of a ring with one page stay away until
  // ShowCursor is called.
  if (f_mode != Mode::NotLoop && pageMax() <= 1) return HideCursor();
  const bool shown[] = {f_mode != Mode::NotLoop || !IsFirstPage(), f_mode != Mode::NotLoop || !IsLastPage()};
  for (size_t i = 0; i < f_cursorSprites.size(); i++)
    if (MenuSprite* cursor = f_cursorSprites[i]; cursor != nullptr && cursor->IsShown() != shown[i]) cursor->SetShown(shown[i]);
}

// Dots

void Pager::SetPageIndex(const Vector3& centerPosition, int32_t renderLayer, int32_t drawPriority) {
  // Dots of an earlier call would otherwise remain beside the new ones.
  KillPageIndex();
  for (int32_t i = 0; i < pageMax(); i++) {
    auto* dot = graphic()->AddMenuSprite();
    f_dotSprites.emplace_back(dot);
    dot->SetData("MenuPrefabs/Systems/child_page");
    // Dots stand 30 apart around the centre: three of them at -30, 0 and 30, two at -15 and 15.
    dot->SetPosition({centerPosition.x + static_cast<float>(15 - 15 * pageMax() + 30 * i), centerPosition.y, 0});
    dot->SetRenderLayer(renderLayer);
    dot->SetDrawPriority(drawPriority);
  }
}
void Pager::SetDotLight(int32_t index) {
  for (size_t i = 0; i < f_dotSprites.size(); i++)
    if (f_dotSprites[i]) f_dotSprites[i]->SetImage(static_cast<int32_t>(i) == index ? "page_on" : "page_off");
}
void Pager::ShowPageDot() { ForSprites(f_dotSprites, [](MenuSprite& dot) { dot.Show("dot"); }); }
void Pager::HidePageDot() { ForSprites(f_dotSprites, [](MenuSprite& dot) { dot.Hide("dot"); }); }
void Pager::KillPageIndex() {
  ForSprites(std::exchange(f_dotSprites, {}), [](MenuSprite& dot) { graphic()->RemoveMenuSprite(&dot); });
}

// The whole

void Pager::Hide() {
  // A second Hide must not store the far position set below, or Show would put the pages there.
  if (!f_hidden) f_lastX = Whole(HookX());
  f_hidden = true;
  f_hookGameObject->SetPosition({10000, 0, 0});
  ForSprites(f_cursorSprites, [](MenuSprite& cursor) {
    cursor.Hide();
    cursor.Hide("transform");
  });
  ForSprites(f_dotSprites, [](MenuSprite& dot) { dot.Hide(); });
}
void Pager::Show() {
  f_hidden = false;
  f_hookGameObject->SetPosition({static_cast<float>(f_lastX), 0, 0});
  // Only "transform" comes back here. The arrows themselves are shown by UpdateCursor in the next
  // tick, if f_cursorShown and the page allow it.
  ForSprites(f_cursorSprites, [](MenuSprite& cursor) { cursor.Show("transform"); });
  ForSprites(f_dotSprites, [](MenuSprite& dot) { dot.Show(); });
}

// Ticks

void Pager::OnUpdate() {
  // A hidden pager stands still; a turn under way goes on after Show.
  if (f_hidden) return;
  f_systemEnabled = !IsBlocked();
  if (f_scrollEnabled && f_systemEnabled) UpdateTouch();
  else f_touched = false;

  float x = HookX();
  UpdateSpeed(x);
  // Arrows cannot be pressed while the row moves by more than 1 a tick. Once it is slower they are
  // enabled again, but only if neither DisableButton nor a covering menu forbids it.
  const bool fast = std::abs(f_move) > 1;
  if (fast || (f_buttonEnabled && f_systemEnabled))
    ForSprites(f_cursorSprites, [&](MenuSprite& cursor) { fast ? cursor.DisableButton() : cursor.EnableButton(); });
  x += f_move;
  if (f_mode != Mode::NotLoop) UpdateRing(x);
  PutHook(x);

  const int32_t page = PageAt(x);
  // Past the last page by half a spacing, a ring is at page 0 again, while a row with ends keeps
  // its last valid number.
  if (page < pageMax()) f_pageNo = page;
  else if (f_mode != Mode::NotLoop) f_pageNo = 0;
  SetDotLight(f_pageNo);
  UpdateCursor();
  if (!f_forceMove && f_systemEnabled) {
    for (const int32_t side : {SPRITE_LEFT, SPRITE_RIGHT}) {
      MenuSprite* cursor = f_cursorSprites[static_cast<size_t>(side)];
      if (cursor == nullptr || !cursor->IsButtonDecided()) continue;
      cursor->DisableButton();
      // The arrow has its own sound from SetButtonDecidedSE, so the turn is silent.
      side == SPRITE_LEFT ? MoveToPrevPage(true, false) : MoveToNextPage(true, false);
      break;
    }
  }
  TellMoves(x);
}

// The over menu blocks whenever it is shown. The base and half menus block only if they are drawn
// at or above the order of the first page.
bool Pager::IsBlocked() const {
  const WorkArea& work = Work();
  if (work.overMenuSprite && work.overMenuSprite->IsShown()) return true;
  const MenuSprite* page = f_menuSprites.front();
  const auto covers = [&](const MenuSprite* blocker) {
    return blocker != nullptr && blocker->IsShown() && page != nullptr &&
           blocker->GetDrawPriorityOrder() >= page->GetDrawPriorityOrder();
  };
  return covers(work.baseMenuSprite) || covers(work.halfMenuSprite);
}

void Pager::UpdateTouch() {
  /// A finger that has moved so far turns the page.
  constexpr float SWIPE = 30;
  using Status = TouchPanel::TouchStatus;
  const TouchPanel* panel = graphic()->GetTouchPanel();
  if (panel == nullptr) return;
  const auto at = static_cast<Vector2>(panel->GetTouchPosition(TouchPanel::PositionType::View));
  const auto within = [](float value, float min, float max) { return min < value && value < max; };
  const bool inHeight = within(at.y, f_limitMin.y, f_limitMax.y);
  const Status status = f_touchMoveEnabled ? panel->GetTouchStatus() : Status::None;

  // A forced turn cannot be caught by a finger. Mode::Stadium heeds only the height of the touch
  // area, and a touch exactly on a limit lies outside.
  if (status == Status::Began && !f_forceMove && inHeight &&
      (f_mode == Mode::Stadium || within(at.x, f_limitMin.x, f_limitMax.x))) {
    f_touchStartPosition = at;
    // One that slides off a button turns nothing, unless that lies on a page.
    const UIButton* button = UIButton::Find(panel->GetTouchPointOnScreen());
    f_touched = button == nullptr || button->sceneObject()->IsChildOf(f_hookGameObject.get());
    // A finger put down stops a turn that is not forced; the row then coasts on by its inertia.
    f_targetValue.reset();
  } else if (status == Status::Moved || (status == Status::Stationary && inHeight && !f_forceMove)) {
    const float way = at.x - f_touchStartPosition.x;
    if (!f_touched || std::abs(way) <= SWIPE) return;
    // A finger going from x 200 to 165 has moved by -35 and brings the next page. The turn
    // disables scrolling, so OnUpdate clears f_touched in the next tick and one touch cannot turn
    // several pages.
    way < 0 ? MoveToNextPage(true, true) : MoveToPrevPage(true, true);
  } else if (status == Status::None || !inHeight) {
    f_touched = false;
  }
}

void Pager::UpdateSpeed(float& x) {
  if (f_targetValue) {
    // A quarter of what is left is covered in each tick: from 0 to -100 the steps are -25, then
    // -18.75. The distance would never quite reach 0, so below 1 the row is set on the target and
    // the locks are released.
    f_move = (*f_targetValue - x) * 0.25f;
    if (std::abs(x - *f_targetValue) >= 1) return;
    x = *f_targetValue;
    f_targetValue.reset();
    f_move = 0;
    f_forceMove = false;
    f_scrollEnabled = true;
    return;
  }
  f_move *= f_inertiaRate;
  // Less than that is no movement for anybody who waits for its end.
  if (std::abs(f_move) < 0.01f) f_move = 0;
  if (f_mode != Mode::NotLoop) return;
  // Beyond its ends the row is pulled back.
  const float end = std::clamp(x, PlaceOf(pageMax() - 1), 0.0f);
  if (x == end) return;
  f_move = (end - x) * 0.125f;
  if (std::abs(end - x) < 1) x = end, f_move = 0;
}

/// Brings the place back into the first ring, and each page to that of its places which is nearest to the view.
void Pager::UpdateRing(float& x) {
  // Afterwards x lies above -ring and at most at 0: with a ring of 300, 25 becomes -275 and -300
  // becomes 0. The target moves by the same amount, so the way left is unchanged.
  const float ring = RingLength();
  float shift = 0;
  while (x + shift > 0) shift -= ring;
  while (x + shift <= -ring) shift += ring;
  x += shift;
  if (f_targetValue) *f_targetValue += shift;
  for (int32_t i = 0; i < pageMax(); i++) {
    // This is where the page stands as seen from the view. At x -250 in a ring of 300, page 0
    // would be at -250, more than half a ring away, and is shifted to 50.
    const float fromView = x - PlaceOf(i);
    const float offset = fromView < -ring / 2 ? ring : fromView >= ring / 2 ? -ring : 0;
    if (MenuSprite* page = f_menuSprites[static_cast<size_t>(i)]) page->SetPositionOffset({offset, 0, 0});
  }
}

// Compares the speed with that of the last tick to find where a movement starts and ends, so
// f_oldMove must be stored last.
void Pager::TellMoves(float x) {
  const auto showButtons = [&](bool shown) {
    ForSprites(f_cursorSprites, [&](MenuSprite& cursor) { cursor.SetShown(shown, "button_box"); });
  };
  const bool moving = f_move != 0, moved = f_oldMove != 0;
  if (moving && !moved) {
    f_moveStartCallback();
    f_moveStartCalled = true;
    showButtons(false);
  } else if (!moving && moved) {
    // The stop is told only within 9 units past a multiple of the spacing: at a spacing of 100,
    // 205 counts and 250 does not. Each told stop uses up f_moveStartCalled, so it answers a
    // start.
    f_forceMove = false;
    // It may have been stopped between two pages.
    if (Whole(std::abs(x)) % std::max(Whole(f_spriteSpacing), 1) <= 9 && std::exchange(f_moveStartCalled, false))
      f_moveStopCallback();
    showButtons(true);
  }
  if (moving) {
    // Reduced to one spacing, the way is not disturbed when UpdateRing shifts x. At a spacing of
    // 100 and a start at 0, both -25 and its shifted value -275 in a ring of 300 report 0.25 or
    // 0.75 of a turn as they should: -25 gives 0.25, and -275 gives 0.75.
    float way = x - f_startValue;
    while (way >= 0) way -= f_spriteSpacing;
    while (way <= -f_spriteSpacing) way += f_spriteSpacing;
    const float share = std::abs(way) / f_spriteSpacing;
    f_moveUpdateCallback(f_move > 0 ? 1 - share : share);
  }
  f_oldMove = f_move;
}

}  // namespace Orvane
