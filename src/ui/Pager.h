#pragma once

#include "engine/Delegate.h"
#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "framework/Task.h"
#include "framework/TouchPanel.h"

#include <array>
#include <optional>

namespace Orvane {

class MenuSprite;

/// A row of menu sprites that is turned page by page: by a swipe, by the arrows beside it, or by command. All pages hang
/// under one object, whose place says which page is seen.
class Pager final : public Task {
 public:
  /// `Stadium` goes round like `Loop`, and takes swipes that begin anywhere in the height of its touch area.
  enum class Mode : int32_t { NotLoop, Loop, Stadium };
  using MoveStartCallback = engine::Delegate<void()>;
  using MoveStopCallback = engine::Delegate<void()>;
  /// How far the page has turned, from 0 to 1.
  using MoveUpdateCallback = engine::Delegate<void(float rate)>;

  /// At least one sprite. Without a spacing each page is as wide as the screen.
  Pager(const std::vector<MenuSprite*>& menuSprites, float spriteSpacing, float cursorY, const engine::Vector2& offset, Mode mode,
        MoveStartCallback moveStartCallback = {}, MoveStopCallback moveStopCallback = {},
        MoveUpdateCallback moveUpdateCallback = {});

  /// `force`: no touch stops it. Called while the page turns, it turns one more.
  void MoveToNextPage(bool force, bool sePlay);
  void MoveToPrevPage(bool force, bool sePlay);
  void MoveToPage(int32_t pageNo);
  void MoveToNearPage();
  /// At once.
  void SetCurrentPage(int32_t pageNo);
  void ResetMove();

  /// While it turns, the one that it turns to.
  int32_t GetCurrentPage() const;
  bool IsCurrentPage(int32_t pageNo) const;
  bool IsNearlyCurrentPage(int32_t pageNo) const;
  bool IsPageMoving() const { return f_move != 0; }
  bool IsFirstPage() const { return f_pageNo == 0; }
  bool IsLastPage() const { return f_pageNo == pageMax() - 1; }
  engine::Vector3 GetPositionOfHookObject() const { return f_hookGameObject->position(); }
  void SetPositionXOfHookObject(int32_t x) { PutHook(static_cast<float>(x)); }

  /// In the view positions of the touch panel.
  void SetTouchArea(const engine::Rect& touchArea);
  void SetTouchArea(float xMin, float yMin, float xMax, float yMax);
  void EnableScroll() { f_touchMoveEnabled = pageMax() > 1; }
  void DisableScroll() { f_touchMoveEnabled = false; }
  /// Those of the arrows and of the pages.
  void EnableButton();
  void DisableButton();
  void Enable() {}
  void Disable() { f_touched = f_forceMove = false; }
  /// What a tick leaves of the speed.
  void SetInertiaRate(float rate) { f_inertiaRate = rate; }
  void SetTurnPageSE(Define::SE SE) { f_turnPageSE = f_buttonSE = SE; }
  void SetButtonDecidedSE(Define::SE SE);

  // Arrows
  void ShowCursor();
  void HideCursor();
  void SetCursorDrawPriority(int32_t drawPriority);
  void SetCursorRenderLayer(int32_t renderLayer);
  void HookCursor(engine::SceneObject* leftHookObject, engine::SceneObject* rightHookObject);

  // Dots, one for each page
  void SetPageIndex(const engine::Vector3& centerPosition, int32_t renderLayer, int32_t drawPriority);
  void SetDotLight(int32_t index);
  void ShowPageDot();
  void HidePageDot();
  void KillPageIndex();

  /// The row stands at the height of that object from now on.
  void Hook(engine::SceneObject* hookObject);
  /// Hidden, it stands still.
  void Show();
  void Hide();
  void SetBannerPositionOffset(float x, float y);
  /// What stands beside the row would lie under it: a mask above the object of `Hook` cuts the pages off.
  void LieUnderMask();

  void OnAwake() override;
  void OnUpdate() override;

 private:
  static constexpr int32_t SPRITE_LEFT = 0, SPRITE_RIGHT = 1, SPRITE_CURSOR_NUM = 2;
  using Sprites = std::vector<engine::Ref<MenuSprite>>;

  int32_t pageMax() const { return static_cast<int32_t>(f_menuSprites.size()); }
  /// Where the hook stands when a page is seen.
  float PlaceOf(int32_t pageNo) const { return -f_spriteSpacing * static_cast<float>(pageNo); }
  /// One way round all pages.
  float RingLength() const { return f_spriteSpacing * static_cast<float>(pageMax()); }
  float HookX() const { return f_hookGameObject->position().x; }
  void PutHook(float x);
  /// The page whose slot holds a place; `pageMax()` beyond the last.
  int32_t PageAt(float x) const;
  void PlacePages();
  void BeginTurn(bool sePlay);

  bool IsBlocked() const;
  void UpdateTouch();
  void UpdateSpeed(float& x);
  void UpdateCursor();
  void UpdateRing(float& x);
  void TellMoves(float x);

  engine::Ref<engine::SceneObject> f_hookGameObject;
  Sprites f_menuSprites, f_dotSprites;
  std::array<engine::Ref<MenuSprite>, SPRITE_CURSOR_NUM> f_cursorSprites;
  const Mode f_mode;
  Define::SE f_turnPageSE = Define::SE::PageTurn, f_buttonSE = Define::SE::PageTurn;
  engine::Vector2 f_offset;
  engine::Vector2 f_limitMin{-10000, -10000}, f_limitMax{10000, 10000};
  int32_t f_pageNo = 0;
  int32_t f_lastX = 0;
  bool f_hidden = false;
  /// How far the hook has gone in a tick.
  float f_move = 0, f_oldMove = 0;
  std::optional<float> f_targetValue;
  /// Where the last turn began.
  float f_startValue = -1;
  float f_spriteSpacing;
  const float f_cursorY;
  float f_inertiaRate = 0.8f;
  /// False from the beginning of a turn until its end.
  bool f_scrollEnabled = true;
  /// Nothing invisible lies over it that keeps touches off.
  bool f_systemEnabled = true;
  bool f_touched = false;
  /// No touch stops the present move.
  bool f_forceMove = false;
  bool f_cursorShown = true;
  bool f_buttonEnabled = true;
  bool f_moveStartCalled = false;
  MoveStartCallback f_moveStartCallback;
  MoveStopCallback f_moveStopCallback;
  MoveUpdateCallback f_moveUpdateCallback;
  engine::Vector2 f_touchStartPosition;
  bool f_touchMoveEnabled;
  int32_t f_renderLayer;
};

}  // namespace Orvane
