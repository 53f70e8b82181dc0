#pragma once

#include "engine/Delegate.h"
#include "engine/OrderedMap.h"
#include "engine/Vector.h"
#include "framework/Color.h"
#include "framework/DefineTypes.h"
#include "framework/NameList.h"
#include "framework/Task.h"

#include <deque>
#include <limits>
#include <memory>
#include <span>

namespace engine {
class Component;
}

namespace Orvane {

class MenuSprite;
class UIButton;
class UISlider;
class UIToggle;
struct PartAddress;

namespace Network {
class ServerConnector;
enum class ErrorType : int32_t;
enum class IconType : int32_t;
}

/// The tint of the blur under a menu.
struct BaseColor {
  int32_t r = 0, g = 0, b = 0;
  float a = 0.25f;
};

/// Everything a player sees as a screen: full screens, dialogs, the bars around them. It loads its layouts, turns them
/// into menu sprites, opens and closes these in numbered groups, and hears of every touch through its hooks. Of each hook
/// a child menu also calls the form `...OfChildMenu` of its parent.
class Menu : public Task {
 public:
  using BaseColor = Orvane::BaseColor;
  using MenuSprites = std::vector<engine::Ref<MenuSprite>>;
  using CallbackMethodOpened = engine::Delegate<void()>;
  using CallbackMethodClosed = engine::Delegate<void()>;

  static constexpr int32_t LOAD_PRIORITY_LOWEST = -500, LOAD_PRIORITY_LOWER = -200, LOAD_PRIORITY_LOW = -100;
  static constexpr int32_t LOAD_PRIORITY_HIGH = 100, LOAD_PRIORITY_HIGHER = 200, LOAD_PRIORITY_HIGHEST = 500;
  static constexpr std::string_view ANIMATION_NAME_OPEN = "open", ANIMATION_NAME_CLOSE = "close";
  static constexpr std::string_view ANIMATION_NAME_WAIT = "wait", ANIMATION_NAME_IDLE = "idle";
  static constexpr int32_t ACTION_LOG_MAX = 100;
  /// Where the rows of a screen's list stand.
  static constexpr int32_t GROUP_LIST = 1;
  /// Late passes in which a menu hears of no second press of the back key.
  static constexpr int32_t BACK_KEY_DISABLE_TIME = 15;

  /// Decides the layer, and what lies under the menu. The higher, the further in front.
  enum class MenuType : int32_t {
    Default, SubScreen, Footer, Header, HeaderSubScreen, HeaderDialog, FrontSubScreen, Dialog, TopDialog, DemoScreen,
    System, Num
  };
  enum class PartsType : int32_t { Button, Slider, Toggle, Scroll, InputField, Num };
  enum class ColorMode : int32_t { Default, Invalid };

  /// Sprites that open and close as one. Group 0 is the main one.
  class GroupInfo {
   public:
    struct Animation {
      enum class Type : int32_t { Open, Close, Free, Num };

      Type type = Type::Open;
      std::string name;
      /// Steps to wait; -1 once it has started.
      int32_t delayTime = -1;
      /// False: the group has nothing to do.
      bool playing = false;
    };

    explicit GroupInfo(int32_t no) : no(no) {}
    /// Forgets what it was doing.
    void Init();
    bool IsBusy() const { return playingAnimation.playing || !animationQueue.empty(); }

    const int32_t no;
    MenuSprites menuSprites;
    std::vector<std::string> menuNames;
    bool opened = false, openAnimating = false, closeAnimating = false;
    /// The rows of a list, which come and go with it.
    bool isList = false;
    std::deque<Animation> animationQueue;
    Animation playingAnimation;
    /// Counts the requests that have become the current one.
    int32_t numPlayed = 0;
    std::string lastPlayAnimationName;
    std::string openAnimationName{ANIMATION_NAME_OPEN}, waitAnimationName{ANIMATION_NAME_WAIT};
    std::string closeAnimationName{ANIMATION_NAME_CLOSE}, idleAnimationName{ANIMATION_NAME_IDLE};
  };

  /// A button that a player has decided, for the reports about faults.
  struct ActionLog {
    std::string className, buttonName;
    int64_t entryTime = 0;
  };

  // Type and layer. Sprites that exist already keep their layer.
  void ChangeMenuType(MenuType menuType);
  MenuType GetMenuType() const { return f_menuType; }
  static int32_t GetDefaultRenderLayer(MenuType menuType);
  /// The layer of the menu that is called at the moment.
  static int32_t GetDefaultRenderLayerByCurrentTask();
  static MenuType GetMenuTypeOfCurrentTask();

  // Loading. `OnLoad` asks for the layouts; `OnMenuSpriteSet` comes when they are there.
  void Load();
  bool IsLoading() const { return f_loading; }
  /// For everything that anybody loads, not only for its own.
  void EnableWaitUntilAllResourcesLoaded() { f_ownLoadsOnly = false; }
  void DisableWaitUntilAllResourcesLoaded() { f_ownLoadsOnly = true; }
  void Download();
  bool IsDownloading() const { return f_downloading; }

  // Layouts, a menu sprite for each name. A group that exists is replaced.
  MenuSprites SetData(const NameList& menuNames, int32_t groupNo = 0, uint32_t controlMask = 1);
  template <std::convertible_to<std::string_view> Name>
  MenuSprite* SetData(const Name& menuName, int32_t groupNo = 0, uint32_t controlMask = 0) {
    return SetLayout(menuName, groupNo, controlMask);
  }
  /// A list of `max` entries, whose items are copies of one layout, `rowMax` or as many as a tall phone needs: a group.
  MenuSprites SetList(MenuSprite& list, std::string_view row, int32_t rowMax, int32_t max,
                      std::string_view scrollView = "scroll_view", int32_t groupNo = GROUP_LIST);
  void ResetData(int32_t groupNo = 0);
  MenuSprites GetMenuSprites(int32_t groupNo = 0) const;
  GroupInfo* GetGroupInfo(int32_t groupNo = 0) const { return FindGroup(groupNo).get(); }

  // In all that follows, group -1 is every group, and a missing one changes nothing.
  virtual void Show(int32_t groupNo = -1);
  virtual void Hide(int32_t groupNo = -1);
  /// With the child menus, but not with theirs.
  void ShowAll();
  void HideAll();
  /// While disabled it neither opens nor closes nor plays animations.
  void Enable(bool alsoChild = false);
  void Disable(bool alsoChild = false);
  virtual void SetColorMode(ColorMode colorMode);

  /// Loads a picture, and puts it onto a part as soon as it is there. Without a name the part shows none.
  void SetPicture(MenuSprite& menuSprite, std::string_view textureName, const PartAddress& part, int32_t priority = 0);
  /// Shows a reward in an icon layout: its picture, its kind, how many, and the marks of a character.
  void SetItemIcon(MenuSprite& menuSprite, int32_t itemID, int32_t numItems = 0,
                   Define::TextureSize textureSize = Define::TextureSize::X128);

  // Child menus. `CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), CHILD_DIALOG)`.
  /// A number that is taken leaves the new menu on its own.
  template <class T>
  T* CreateChildMenu(T* menu, int32_t childMenuNo, bool parentControlEnabled = false) {
    RegisterChildMenu(menu, childMenuNo);
    return menu;
  }
  void SetParent(Menu* parent) { f_parent = parent; }
  void SetNo(int32_t no) { f_no = no; }
  int32_t GetNumChildMenus() const { return static_cast<int32_t>(f_childMenuDictionary.size()); }

  // Opening and closing. A forced one cuts short what the group does, any other waits for its end.
  virtual void Open() { Open(-1, 0, true); }
  /// The callback is called once, when the whole menu has opened.
  virtual void Open(CallbackMethodOpened callbackMethodOpened);
  virtual void Open(int32_t groupNo, int32_t delayTime = 0, bool forced = true);
  virtual bool IsOpening() const;
  bool IsOpening(int32_t groupNo) const;
  virtual bool IsOpened() const { return f_opened; }
  virtual bool IsOpened(int32_t groupNo) const;
  virtual void Close() { Close(-1, 0, true); }
  virtual void Close(CallbackMethodClosed callbackMethodClosed);
  virtual void Close(int32_t groupNo, int32_t delayTime = 0, bool forced = true);
  virtual bool IsClosing() const;
  virtual bool IsClosing(int32_t groupNo) const;
  virtual bool IsClosed() const { return f_closed; }
  virtual bool IsClosed(int32_t groupNo) const;

  /// Without overlap, the name that was asked for last is not played again.
  void PlayAnimation(std::string_view animationName, int32_t groupNo = -1, int32_t delayTime = 0,
                     bool overlapPlayedByGroup = true);
  void Idle(int32_t groupNo = -1, int32_t delayTime = 0);
  void Wait(int32_t groupNo = -1, int32_t delayTime = 0);
  void ResetStatus(int32_t groupNo = -1);
  bool IsAnimated(int32_t groupNo = -1) const;
  void ChangeOpenAnimationName(std::string_view name) { ChangeOpenAnimationName(-1, name); }
  void ChangeOpenAnimationName(int32_t groupNo, std::string_view name);
  void ChangeCloseAnimationName(std::string_view name) { ChangeCloseAnimationName(-1, name); }
  void ChangeCloseAnimationName(int32_t groupNo, std::string_view name);
  void ChangeWaitAnimationName(std::string_view name) { ChangeWaitAnimationName(-1, name); }
  void ChangeWaitAnimationName(int32_t groupNo, std::string_view name);
  void ChangeIdleAnimationName(std::string_view name) { ChangeIdleAnimationName(-1, name); }
  void ChangeIdleAnimationName(int32_t groupNo, std::string_view name);
  void EnableButtonAtOpened() { f_buttonEnabledAtOpened = true; }
  void DisableButtonAtOpened() { f_buttonEnabledAtOpened = false; }
  void EnableButtonAtClose() { f_buttonEnabledAtClose = true; }
  void DisableButtonAtClose() { f_buttonEnabledAtClose = false; }

  // Widgets
  virtual void EnableControl(int32_t groupNo = -1);
  /// Stored: the next `EnableControl` gives each widget back what it was.
  virtual void DisableControl(int32_t groupNo = -1, bool controlStatusStored = true);
  virtual void EnableButton(int32_t groupNo = -1);
  virtual void DisableButton(int32_t groupNo = -1);
  virtual void EnableInputField(int32_t groupNo = -1);
  virtual void DisableInputField(int32_t groupNo = -1);
  void EnableSlider(int32_t groupNo = -1);
  void DisableSlider(int32_t groupNo = -1);
  void EnableToggle(int32_t groupNo = -1);
  void DisableToggle(int32_t groupNo = -1);
  void EnableScroll(int32_t groupNo = -1);
  void DisableScroll(int32_t groupNo = -1);
  bool IsControlEnabled() const { return f_controlEnabled; }
  /// Since the last late pass.
  bool IsAnyButtonDecided() const { return f_anyButtonDecided; }
  bool IsAnyButtonDecidedEnd() const { return f_anyButtonDecidedEnd; }
  /// The widgets rest while any task holds the lock. Without an owner it is the task that is called at the moment.
  virtual void Lock(Task* owner = nullptr);
  virtual void Unlock(Task* owner = nullptr);
  void UnlockAll();
  /// The first lock has come, or the last has gone.
  virtual void OnLocked(bool locked);
  bool IsLocked() const { return !f_lockOwnerList.empty(); }
  /// The one cover in front of everything; nobody counts who has asked for it.
  static void DisableMenuTouch();
  static void EnableMenuTouch();
  /// False while something lies over it.
  virtual bool CanMenuTouch() const;

  // Timers count the menu's own updates.
  int32_t EntryTimerEvent(engine::Delegate<void()> callbackMethod, int32_t delayTime);
  void CancelTimerEvent(int32_t timerEventID);
  void CancelTimerEventAll() { f_timerEventList.clear(); }
  /// -1 outside a timer's callback.
  int32_t GetCurrentTimerEventID() const { return f_currentTimerEventID; }

  static void AddActionLog(const Task* callTask, std::string_view buttonName);
  /// The newest first.
  static std::span<const ActionLog> GetActionLogs();

  // Bases: the blur, the dark panel and the touch blocker under a menu, one set for the whole application. The highest
  // type that wants one gets it.
  void ShowBase(int32_t runTime = 0);
  static void ShowBase(MenuType menuType, int32_t runTime = 0, const BaseColor& baseColor = {});
  /// At once, whatever the time, unless another open dialog of the type has it as well.
  void HideBase(int32_t runTime = 0);
  static void HideBase(MenuType menuType, int32_t runTime = 0);
  static void HideBaseAll();
  /// Whether a menu of the type still wants one. Menus below another screen do not count: they get theirs back with their place.
  static bool IsBaseWanted(MenuType menuType);
  // For `ScreenStack`: those of the screens below go, and come back.
  static int32_t TakeBases();
  static void ReturnBases(int32_t bases);
  static void SetHitBase(MenuType menuType);
  static void ResetHitBase();
  bool ExistsBaseOverMySelf() const;
  bool ExistsMenuOnTop() const { return ExistsMenuOnTop(f_menuType); }
  static bool ExistsMenuOnTop(MenuType menuType);
  void EnableBase() { f_baseShowAtOpen = f_baseHideAtClose = true; }
  void DisableBase() { f_baseShowAtOpen = f_baseHideAtClose = false; }
  void ShowBaseAtOpen() { f_baseShowAtOpen = true; }
  void HideBaseAtOpen() { f_baseShowAtOpen = false; }
  void HideBaseAtClose() { f_baseHideAtClose = true; }
  void ShowBaseAtClose() { f_baseHideAtClose = false; }
  /// Only `ShowBase(runTime)` uses it.
  void SetBaseColor(int32_t r, int32_t g, int32_t b, float a) { f_baseColor = {r, g, b, a}; }

  // The header steps aside for front menus, and a full-screen overlay can park the sprites of all others.
  void EvacuateHeaderMenu(Menu* excludeMenu = nullptr, bool existsOnly = false);
  void RestoreHeaderMenu();
  bool ExistsFrontMenu(Menu* excludeMenu = nullptr);
  void EvacuateOtherMenuSprite();
  void RevertOtherMenuSprite();
  void HideOtherMenuSprite() { HideOtherMenuSprite(this); }
  void ShowOtherMenuSprite() { ShowOtherMenuSprite(this); }
  static void EvacuateOtherMenuSprite(const Task* task, bool full = false);
  static void RevertOtherMenuSprite(const Task* task, bool full = false);
  static void HideOtherMenuSprite(const Task* task);
  static void ShowOtherMenuSprite(const Task* task);

  // Requests to the backend. They run one after the other; `NetworkManager` shows the icon and answers failures.
  using CallbackMethodConnectEnded = engine::Delegate<void(bool success, Network::ErrorType errorType, int32_t connectionNumber)>;
  /// The icon's place when nobody chooses one.
  static constexpr float DEFAULT_ICON_POSITION = std::numeric_limits<float>::lowest();
  /// `pause` keeps touches away meanwhile. Keep the request to read what it found.
  void ConnectServer(const engine::Own<Network::ServerConnector>& serverConnector,
                     CallbackMethodConnectEnded callbackMethodConnectEnded, int32_t connectionNumber = -1,
                     Network::IconType iconType = {}, bool pause = true, float iconPositonByRatioY = DEFAULT_ICON_POSITION);
  /// What has changed of the player.
  void SavePlayerData(CallbackMethodConnectEnded callbackMethodConnectEnded, int32_t connectionNumber = -1,
                      Network::IconType iconType = {}, bool pause = true, float iconPositonByRatioY = DEFAULT_ICON_POSITION);

  /// A change is under way; whoever owns the menu waits for its end.
  virtual bool IsBusy() const { return false; }
  virtual bool CanOpen() const { return f_screenTouchEnabled; }
  /// How much of the screen lies right of and above the design's own area.
  static engine::Vector2 GetResolutionDifference();

  void OnAwake() override;
  void OnAwaked() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnLateDestroy() override;
  void ProcessBackKey() override;
  using Task::Exit;
  void Exit() override;

  // What the widgets report, and what the hooks of the same names are told.
  void OnButtonDowned(UIButton* button);
  void OnButtonTouched(UIButton* button);
  void OnButtonRepeatTouched(UIButton* button);
  void OnButtonDecided(UIButton* button);
  void OnButtonDecidedEnd(UIButton* button);
  void OnSliderValueChanged(UISlider* slider);
  void OnToggleDecided(UIToggle* toggle);

  // Hooks, in the order of a menu's life.
  virtual void OnDownload() {}
  virtual void OnDownloadOfChildMenu(int32_t childMenuNo) {}
  virtual void OnDownloaded() {}
  virtual void OnDownloadedOfChildMenu(int32_t childMenuNo) {}
  virtual void OnLoad() {}
  virtual void OnLoadOfChildMenu(int32_t childMenuNo) {}
  virtual void OnLoading() {}
  virtual void OnLoadingOfChildMenu(int32_t childMenuNo) {}
  virtual void OnLoaded() {}
  virtual void OnLoadedOfChildMenu(int32_t childMenuNo) {}
  virtual void OnMenuSpriteSet() {}
  virtual void OnChildMenuSpriteSet(int32_t childMenuNo) {}

  virtual void OnOpen(int32_t groupNo);
  virtual void OnOpenOfChildMenu(int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnLateOpen(int32_t groupNo) {}
  virtual void OnOpening(int32_t groupNo) {}
  virtual void OnOpeningOfChildMenu(int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnOpened(int32_t groupNo);
  virtual void OnOpenedOfChildMenu(int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnLateOpened(int32_t groupNo);
  virtual void OnAllOpend() {}
  virtual void OnClose(int32_t groupNo);
  virtual void OnCloseOfChildMenu(int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnLateClose(int32_t groupNo);
  virtual void OnClosing(int32_t groupNo) {}
  virtual void OnClosingOfChildMenu(int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnClosed(int32_t groupNo);
  virtual void OnClosedOfChildMenu(int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnLateClosed(int32_t groupNo);
  virtual void OnAllClosed() {}
  virtual void OnAnimate(int32_t groupNo, std::string_view animationName) {}
  virtual void OnAnimateOfChildMenu(int32_t groupNo, std::string_view animationName, int32_t childMenuNo) {}
  virtual void OnAnimating(int32_t groupNo, std::string_view animationName) {}
  virtual void OnAnimatingOfChildMenu(int32_t groupNo, std::string_view animationName, int32_t childMenuNo) {}
  virtual void OnAnimated(int32_t groupNo, std::string_view animationName) {}
  virtual void OnAnimatedOfChildMenu(int32_t groupNo, std::string_view animationName, int32_t childMenuNo) {}
  virtual void OnAllAnimated() {}

  /// A finger came down and went up again, both while the menu could be touched and where no control answers: whoever goes on at a
  /// touch "anywhere", or closes at one beside him, hears of it here. Positions are in view units.
  virtual void OnScreenTapped(const engine::Vector3& touchPosition) {}
  /// For what is dragged or held, and for nothing else: the finger may have come from anywhere. All menus hear of these, whatever lies
  /// over them: see `CanMenuTouch`.
  virtual void OnScreenTouchBegan(const engine::Vector3& touchPosition) {}
  virtual void OnScreenTouching(const engine::Vector3& touchPosition) {}
  virtual void OnScreenTouchEnded(const engine::Vector3& touchPosition) {}
  virtual void OnScreenTouchCanceled(const engine::Vector3& touchPosition) {}
  virtual void OnPinchBegan(float pinchDistance) {}
  virtual void OnPinching(float pinchDistance) {}
  virtual void OnPinchEnded(float pinchDistance) {}

  virtual void OnButtonDowned(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnButtonDownedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnButtonTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t touchingTime) {}
  virtual void OnButtonTouchedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t touchingTime,
                                          int32_t childMenuNo) {}
  virtual void OnButtonRepeatTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnButtonRepeatTouchedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                                int32_t childMenuNo) {}
  virtual void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnButtonDecidedOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                          int32_t childMenuNo) {}
  virtual void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                             int32_t childMenuNo) {}
  virtual void OnSliderValueChanged(std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnSliderValueChangedOfChildMenu(std::string_view sliderName, int32_t spriteIndex, int32_t groupNo,
                                               int32_t childMenuNo) {}
  virtual void OnToggleDecided(std::string_view toggleName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnToggleDecidedOfChildMenu(std::string_view toggleName, int32_t spriteIndex, int32_t groupNo,
                                          int32_t childMenuNo) {}
  /// A list has bound an item to a new place: fill it.
  virtual void OnScrolling(MenuSprite* menuSprite, int32_t index);
  virtual void OnScrollingOfChildMenu(MenuSprite* menuSprite, int32_t index, int32_t groupNo, int32_t childMenuNo) {}

  /// Widgets on the items of a list. Sprite and group are those of the list.
  virtual void OnScrollButtonDowned(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnScrollButtonDownedOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                               int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnScrollButtonTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t touchingTime) {}
  virtual void OnScrollButtonTouchedOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                int32_t groupNo, int32_t touchingTime, int32_t childMenuNo) {}
  virtual void OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnScrollButtonRepeatTouchedOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                      int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnScrollButtonDecidedOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnScrollButtonDecidedEndOfChildMenu(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                   int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnScrollSliderValueChanged(int32_t itemIndex, std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnScrollSliderValueChangedOfChildMenu(int32_t itemIndex, std::string_view sliderName, int32_t spriteIndex,
                                                     int32_t groupNo, int32_t childMenuNo) {}
  virtual void OnScrollToggleDecided(int32_t itemIndex, std::string_view toggleName, int32_t spriteIndex, int32_t groupNo) {}
  virtual void OnScrollToggleDecidedOfChildMenu(int32_t itemIndex, std::string_view toggleName, int32_t spriteIndex,
                                                int32_t groupNo, int32_t childMenuNo) {}

  virtual void OnChildMenuCreated(int32_t childMenuNo) {}
  virtual void OnChildMenuExited(int32_t childMenuNo) {}

 protected:
  /// For a sprite of the menu that has got another layout.
  void BindWidgets(MenuSprite& menuSprite);

  int32_t f_renderLayer = -1;
  bool f_baseShowAtOpen = false, f_baseHideAtClose = false;
  bool f_buttonEnabledAtOpened = true, f_buttonEnabledAtClose = false;
  /// Nothing on the screen can be touched while the menu loads, opens and closes.
  bool f_allButtonDisableInTransition = false;
  engine::Ref<Menu> f_parent;
  /// Its number among the parent's child menus.
  int32_t f_no = -1;
  bool f_enabled = true;
  bool f_opened = false;

 private:
  using Group = std::shared_ptr<GroupInfo>;
  using Animation = GroupInfo::Animation;
  struct TimerEvent {
    engine::Delegate<void()> callbackMethod;
    int32_t ID = -1;
    int32_t delayTime = -1;
  };
  /// Where a widget stands, in the words of the hooks.
  struct WidgetPlace {
    std::string name;
    int32_t spriteIndex = -1, groupNo = -1;
    /// -1 outside lists.
    int32_t itemIndex = -1;
    bool inList = false;
  };

  Group FindGroup(int32_t groupNo) const;
  template <class F>
  void ForGroups(int32_t groupNo, F f) const;
  template <class F>
  void ForSprites(int32_t groupNo, F f) const;
  /// One hook, or a callback. What it throws is reported, and the menu goes on as if it had returned.
  template <class F>
  void Guard(F call);
  template <class Hook, class... Args>
  void Call(Hook hook, const Args&... args);
  /// The hook, and its form for the parent.
  template <class Hook, class OfChild, class... Args>
  void Tell(Hook hook, OfChild ofChild, const Args&... args);
  template <class Widget>
  WidgetPlace FindPlace(const Widget& widget) const;
  template <class Widget, class Hook, class OfChild, class ListHook, class ListOfChild, class... More>
  void Report(Widget* widget, Hook hook, OfChild ofChild, ListHook listHook, ListOfChild listOfChild, More... more);
  MenuSprite* SetLayout(std::string_view menuName, int32_t groupNo, uint32_t controlMask);
  void RegisterChildMenu(Menu* menu, int32_t childMenuNo);
  void WantBase(int32_t runTime, const BaseColor& baseColor);

  void UpdateTimerEvents();
  void UpdateLoading();
  void UpdateAnimations();
  void UpdateScreenTouch();
  bool CanScreenBeTapped() const;
  void UpdateChildMenus();

  void Place(GroupInfo& group, Animation animation);
  void StartAnimation(GroupInfo& group);
  /// True when the group has nothing left to do.
  bool UpdateAnimation(const Group& group);
  void FinishOpen(GroupInfo& group);
  void FinishClose(GroupInfo& group);
  void AddAnimatingGroup(int32_t groupNo);
  void PlayDirectly(const GroupInfo& group, std::string_view animationName) const;

  std::vector<Group> f_groupInfoList;
  engine::OrderedMap<int32_t, engine::Own<Menu>> f_childMenuDictionary;
  std::vector<int32_t> f_animatingGroupNoList;
  std::vector<std::shared_ptr<TimerEvent>> f_timerEventList, f_updateTimeEventList;
  int32_t f_lastTimerEventID = 0, f_currentTimerEventID = -1;
  bool f_downloading = false, f_loading = false;
  bool f_ownLoadsOnly = false;
  bool f_closed = true;
  bool f_screenTouchEnabled = false;
  bool f_anyButtonDecided = false, f_anyButtonDecidedEnd = false;
  /// A finger came down while it could be tapped.
  bool f_tapBegan = false;
  bool f_controlEnabled = true, f_controlStatusStored = false;
  bool f_pinchStarted = false;
  float f_lastPinchDistance = 0;
  MenuType f_menuType = MenuType::Default;
  int32_t f_backKeyDisableTime = 0;
  int32_t f_saveShowBaseFlags = 0;
  bool f_otherSpriteEvacuated = false;
  bool f_baseWanted = false;
  BaseColor f_baseColor;
  std::vector<engine::Ref<Task>> f_lockOwnerList;
  CallbackMethodOpened f_callbackMethodAtOpened;
  CallbackMethodClosed f_callbackMethodAtClosed;
};

}  // namespace Orvane
