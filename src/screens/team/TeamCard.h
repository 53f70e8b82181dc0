#pragma once

#include "engine/Vector.h"
#include "graphics/TransformableObject.h"
#include "player/TeamEntity.h"
#include "screens/items/TacticsCost.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Orvane {

class CharacterDetail;
class OverrideTriggerDialog;
class TeamParam;

/// A team as a card, and the way from one of ten teams to the next. In front: name, power, class and the six members. Behind:
/// fans, formation, tactics, coach, manager and the moves that members can play together. Subclasses say whose teams they are.
///
/// Whatever a screen sets before the card's layouts are there holds once they are. The card outlives screens, so callbacks
/// are `Weak`.
class TeamCard : public Menu {
 public:
  using AttachMode = Orvane::AttachMode;
  using Vector3 = engine::Vector3;

  /// Where the card leaves to. Left brings the next team, right the one before.
  enum class MoveDirection : int32_t { Left, Right };
  /// The half of the screen in which the card stands.
  enum class Layout : int32_t { Top, Bottom };
  /// The front alone, or the back with it.
  enum class DisplayMode : int32_t { Normal, Extend };
  enum class HitSize : int32_t { Normal, Wide };
  enum class ColorType : int32_t { Default, Selected, Hit, NoHit };
  enum class BGColorType : int32_t { MyTeam, EmTeam };

  using Callback = engine::Delegate<void()>;
  using MemberTouching = engine::Delegate<void(int32_t memberNo, int32_t touchingTime)>;
  using MemberDecided = engine::Delegate<void(int32_t memberNo)>;
  /// A change of teams calls, in this order: `moveOutStart`, `moveOutEnded` with the old team, `moveInStart` with the new one,
  /// `moveInEnded`.
  struct Callbacks {
    Callback extendOpen, extendClose, moveOutStart, moveOutEnded, moveInStart, moveInEnded;
    /// In every tick in which a finger rests on a member; the time counts from 0.
    MemberTouching memberTouching;
    MemberDecided memberDecided;
  };

  static constexpr int32_t GROUP_CARD_NORMAL = 0, GROUP_CARD_EXTEND = 1, GROUP_BALLOON = 2, GROUP_OVERRIDE = 3,
                           GROUP_TUTORIAL = 4;
  static constexpr int32_t PHASE_WAIT = 0, PHASE_NAME_INPUT = 1;
  static constexpr int32_t CHILD_MENU_CHARACTER_DETAIL = 100, CHILD_MENU_REWARD_DIALOG = 200,
                           CHILD_MENU_OVERRIDE_TRIGGER_DIALOG = 300;
  /// Ticks of a slide, out or in, and of a flip.
  static constexpr int32_t TIME_CARD_MOVE = 5, TIME_EXPAND = 5, TIME_NORMAL = 5;
  static constexpr int32_t TEAM_NUM = 10;

  /// The layout part of each member, and its button. The last is the bench.
  static constexpr std::array<std::string_view, Define::TEAM_MEMBER_NUM> MemberNames{"member_1", "member_2", "member_3",
                                                                                     "member_4", "member_5", "bench_1"};
  static constexpr std::array<std::string_view, Define::TEAM_MEMBER_NUM> MemberButtonNames{
      "button_member_1", "button_member_2", "button_member_3", "button_member_4", "button_member_5", "button_bench_1"};

  explicit TeamCard(int32_t initTeamNo) : f_currentTeamNo(initTeamNo) {}

  /// Back to the middle of the screen, with the front alone and all teams to choose from.
  virtual void Reset();
  using Menu::Open;
  void Open() override;
  using Menu::Close;
  void Close() override;
  void Show(int32_t groupNo = -1) override;

  // What screens hear. An empty callback clears one.
  void SetExtendOpenCallback(Callback callback) { f_callbacks.extendOpen = std::move(callback); }
  void SetExtendCloseCallback(Callback callback) { f_callbacks.extendClose = std::move(callback); }
  void SetMoveOutStartCallback(Callback callback) { f_callbacks.moveOutStart = std::move(callback); }
  void SetMoveOutEndedCallback(Callback callback) { f_callbacks.moveOutEnded = std::move(callback); }
  void SetMoveInStartCallback(Callback callback) { f_callbacks.moveInStart = std::move(callback); }
  void SetMoveInEndedCallback(Callback callback) { f_callbacks.moveInEnded = std::move(callback); }
  void SetMemberTouchingCallback(MemberTouching callback) { f_callbacks.memberTouching = std::move(callback); }
  void SetMemberDecidedCallback(MemberDecided callback) { f_callbacks.memberDecided = std::move(callback); }
  /// For a screen that lends the card to another, and takes it back.
  const Callbacks& GetCallbacks() const { return f_callbacks; }
  void SetCallbacks(Callbacks callbacks) { f_callbacks = std::move(callbacks); }

  // The team that it shows. -1 is that team in all that follows.
  virtual int32_t GetTeamNo() const { return f_currentTeamNo; }
  int32_t GetCurrentTeamNo() const { return f_currentTeamNo; }
  TeamEntity* GetTeamEntity(int32_t teamNo = -1) const;
  virtual std::string GetTeamName() const;
  /// For a look at its values. Members are the player's own.
  virtual std::unique_ptr<TeamParam> GetTeamParam() const;
  bool IsEmptyTeam(int32_t teamNo = -1) const;
  /// While the card as a whole moves. The slide to another team does not count.
  bool IsTeamChanging() const;
  /// Fans of the members, and of all whom the owner has.
  virtual int32_t GetNumFan(int32_t teamNo) const;
  virtual int32_t GetTotalFan() const { return 0; }
  /// Lets places, captain and coach act on the members of all teams, or takes that back.
  void CalcTeamCorrection();
  void ResetTeamCorrection();
  /// The rule under which the power is shown; 0 for none.
  void SetFriendBattleRule(int32_t friendBattleRuleID) { f_friendBattleRuleID = friendBattleRuleID; }

  // Members
  int32_t GetMemberNo(int32_t characterID) const;
  std::shared_ptr<CharacterEntity> GetCharacterEntity(int32_t characterID) const;
  /// Where a part of the member's place is in the world.
  Vector3 GetMemberPosition(int32_t memberNo, std::string_view partsName) const;
  Vector3 GetCharacterPosition(int32_t characterID, std::string_view partsName) const;
  /// The member under the finger, wherever it comes from, or -1.
  int32_t GetTouchingMemberNo() const { return f_touchingMemberNo; }
  /// Whom a finger that comes down there presses, or -1. The arrows lie over the outer ones.
  int32_t FindMember(const engine::Vector2& screenPosition) const;
  void ResetTouchingTime() { f_touchingTime = 0; }
  void SetColor(ColorType colorType, int32_t index);
  void SetColorBackGround(BGColorType colorType, int32_t index);

  // The same on other cards. `menu` loads the pictures.
  /// Who stands at a place, with all signs of what he is; null for nobody.
  static void ShowMember(Menu& menu, MenuSprite& card, std::string_view place, const CharacterEntity* member);
  /// Where a formation puts them on the pitch; -1 hides it.
  static void ShowFieldPositions(MenuSprite& card, int32_t formationID, std::string_view part = "guide_position");

  // Drawing. A change of a team shows after `UpdateContent`; the delay, in ticks, is that of the balloon that counts the
  // moves which members can play together.
  void UpdateContent(int32_t teamNo = -1, int32_t overrideEffectDelay = 0);
  virtual void UpdateNormalContent(int32_t teamNo);
  virtual void UpdateExtendContent(int32_t teamNo);
  virtual void UpdateMember() { UpdateMember(f_currentTeamNo); }
  virtual void UpdateMember(int32_t teamNo);
  /// Below 1 the place is free.
  virtual void UpdateMember(int32_t memberNo, int32_t characterID);
  virtual void UpdateFieldPositionGuide();
  /// -1 hides it.
  void ChangeFieldPositionGuide(int32_t formationID);

  // What players may do. `statusChanged` keeps the wish beyond the next opening; otherwise it is for the moment.
  void EnableTeamChange() { SetTeamChangeEnabled(true); }
  void DisableTeamChange() { SetTeamChangeEnabled(false); }
  void ShowCursor(bool statusChanged);
  void HideCursor(bool statusChanged);
  void ShowPageGuide(bool statusChanged) { SetPageGuideShown(true, statusChanged); }
  void HidePageGuide(bool statusChanged) { SetPageGuideShown(false, statusChanged); }
  void EnableExtendContent() { SetExtendContentEnabled(true); }
  void DisableExtendContent() { SetExtendContentEnabled(false); }
  void EnableNameChange() { SetNameChangeEnabled(true); }
  void DisableNameChange() { SetNameChangeEnabled(false); }
  /// Paging passes over teams without members.
  void EnableEmptyTeamSkip() { f_emptyTeamSkipEnabled = true; }
  void DisableEmptyTeamSkip() { f_emptyTeamSkipEnabled = false; }
  void EnableOverrideList() { f_overrideListEnabled = true; }
  void DisableOverrideList() { f_overrideListEnabled = false; }
  /// A touched member tells all about itself.
  void EnableCharacterDetail() { f_characterDetailEnabled = true; }
  void DisableCharacterDetail() { f_characterDetailEnabled = false; }
  void EnableTouch();
  void DisableTouch();
  /// One member only.
  void EnableTouch(int32_t characterID) { SetMemberTouchEnabled(true, characterID); }
  void DisableTouch(int32_t characterID) { SetMemberTouchEnabled(false, characterID); }
  /// Wide members are easier to drop something on.
  void ChangeHitSize(HitSize hitSize);
  /// The others of the team come after the member.
  void OpenCharacterDetail(int32_t memberNo);
  void CloseCharacterDetail();
  bool IsUseCharacterDetail() const { return f_characterDetail != nullptr; }
  bool IsUseOverrideTriggerDialog() const { return f_overrideTriggerDialog != nullptr; }

  // What it shows
  virtual void ChangeDisplayMode(DisplayMode displayMode);
  DisplayMode GetDisplayMode() const { return f_displayMode; }
  /// The back key. False when its back is closed already, and the key is for the screen.
  bool CloseBack();
  /// Signs for what a member could become, from the next drawing on.
  void ShowMark() { f_markShown = true; }
  void HideMark() { f_markShown = false; }
  void ShowExtendFieldPosition();
  void HideExtendFieldPosition();
  void HideTeamNo();
  void ShowCard();
  void ShowOverrideBalloon(bool statusChanged);
  void HideOverrideBalloon(bool statusChanged);

  // Place
  void Hook(engine::SceneObject* target);
  void SetAttachMode(AttachMode attachMode);
  void SetPosition(const Vector3& position);
  void SetPositionOffset(const Vector3& offset);
  void SetPositionByRatio(const engine::Vector2& ratio);
  void MovePosition(const Vector3& position, int32_t time, Interpolation::Mode mode);
  void CancelMovePosition();
  Vector3 GetPosition() const;
  virtual void SetRenderLayer(int32_t renderLayer);
  virtual void SetDrawPriority(int32_t drawPriority);
  /// Counts from the next `Reset` on.
  void SetTargetMenuType(MenuType menuType) { f_targetMenuType = menuType; }

  /// The marks of teams that cannot be chosen stay dead.
  void EnableButton(int32_t groupNo = -1) override;
  void OnAwake() override;
  void OnLoad() override;
  void OnLoaded() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnScreenTouchBegan(const Vector3& touchPosition) override;
  void OnScreenTouching(const Vector3& touchPosition) override;
  void OnScreenTouchEnded(const Vector3& touchPosition) override;
  void OnScreenTouchCanceled(const Vector3& touchPosition) override { OnScreenTouchEnded(touchPosition); }
  using Menu::OnButtonDecided;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using Menu::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using Menu::OnScrolling;
  void OnScrolling(MenuSprite* menuSprite, int32_t index) override;
  void OnChildMenuExited(int32_t childMenuNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  virtual void SetButtonSound();
  /// Another layout behind the team, once the card is there.
  void SetBack(std::string_view layout);
  // To the next team, or to a given one.
  virtual void MoveOut(MoveDirection moveDirection, int32_t changeTeamNo);
  virtual void OnMoveOutEnd();
  virtual void MoveIn(MoveDirection moveDirection);
  virtual void OnMoveInEnd();
  void UpdatePageGuide(int32_t teamNo);
  /// What a coach, a tactic or a piece of equipment does.
  void OpenRewardDetailDialog(int32_t itemID);
  void UpdateOverrideList(int32_t startIndex);

  /// In the order of their numbers; filled by the subclass.
  std::vector<std::shared_ptr<TeamEntity>> f_teamEntityList;
  /// Asked first for a member, before the player's own.
  std::vector<std::shared_ptr<CharacterEntity>> f_characterEntityList;
  engine::Ref<MenuSprite> f_cardNormalSprite, f_cardExtendSprite;
  /// Otherwise a subclass has put something else there.
  bool f_backShowsTeam = true;
  MenuSprites f_overrideSprites;
  Callbacks f_callbacks;
  MenuType f_targetMenuType = MenuType::Default;
  int32_t f_currentTeamNo = 0;
  int32_t f_baseDrawPriority = 0;

 private:
  /// Something of its own lies over the card, or it is turning.
  bool IsOccupied() const;
  /// A finger finds them.
  bool AreMembersFree() const;
  int32_t FindNextTeam(MoveDirection moveDirection) const;
  void UpdateLayout();
  void UpdateExtendButton();
  void Place();
  void Turn(bool extended);
  void SetTeamChangeEnabled(bool enabled);
  void SetPageGuideShown(bool shown, bool statusChanged);
  void SetExtendContentEnabled(bool enabled);
  void SetNameChangeEnabled(bool enabled);
  void SetMemberTouchEnabled(bool enabled, int32_t characterID);

  void ShowPower(const TeamParam& teamParam);
  void ShowMarks(int32_t memberNo, const CharacterEntity& character);
  void ShowTactics(const TeamEntity& team);
  void ShowStaff(const TeamEntity& team);
  void OnMarkAnimation();

  void UpdateOverrideBalloon(int32_t teamNo, int32_t overrideEffectDelay);
  void EntryOverrideBalloon();
  void OnOverrideBalloonHide();

  void NameInput();
  void SetNameInput(bool typing);
  void TakeBackName(int32_t teamNo, Network::ErrorType errorType);

  engine::Ref<MenuSprite> f_balloonSprite;
  AttachMode f_attachMode = AttachMode::Center;
  DisplayMode f_displayMode = DisplayMode::Normal;
  HitSize f_hitSize = HitSize::Normal;
  Layout f_layout = Layout::Top;
  int32_t f_pageNo = -1;
  Vector3 f_position, f_positionOffset, f_touchBeganPosition;
  engine::Ref<engine::SceneObject> f_hookedObject;
  bool f_teamChangeEnabled = false, f_emptyTeamSkipEnabled = false, f_extendContentEnabled = false, f_nameChangeEnabled = false;
  bool f_overrideListEnabled = false, f_characterDetailEnabled = true;
  bool f_cursorShown = false, f_turnedWithoutCursor = false, f_markShown = true, f_pageGuideShown = true, f_overrideBalloonShown = false;
  bool f_swipeStarted = false;
  /// A screen has opened the card before it was there.
  bool f_autoOpenEnabled = false;
  int32_t f_touchingMemberNo = -1, f_touchingTime = 0;
  MoveDirection f_moveDirection = MoveDirection::Left;
  /// -1: the neighbour.
  int32_t f_changeTeamNo = -1;
  // -1 while none runs.
  int32_t f_moveTimerEventID = -1, f_animationTimerEventID = -1, f_balloonTimerEventID = -1;

  int32_t f_friendBattleRuleID = 0;
  TacticsCost f_tacticsCost;
  std::vector<int32_t> f_overrideIDList;
  int32_t f_lastOverrideCount = 0;
  engine::Ref<CharacterDetail> f_characterDetail;
  engine::Ref<OverrideTriggerDialog> f_overrideTriggerDialog;

  /// Before the player has typed another one.
  std::string f_originalTeamName;
  /// The last one could not be given, and the keyboard has opened again.
  bool f_nameTakenBack = false;
};

}  // namespace Orvane
