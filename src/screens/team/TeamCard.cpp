/*
 * Shows one team of the player as a card with a front, a back and an override balloon, and lets
 * the player turn it over, page through the teams and open details of members and staff. Setters
 * keep their value in a field and touch the sprites only once these are loaded; OnMenuSpriteSet
 * and OnOpened then apply what was kept. A change of team runs from MoveOut through OnMoveOutEnd
 * and MoveIn to OnMoveInEnd, driven by timers. While IsOccupied holds, touches and buttons are
 * dropped.
 */
#include "screens/team/TeamCard.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/GameSprite.h"
#include "player/ServerSaveData.h"
#include "player/strength/TeamParam.h"
#include "screens/items/RewardDetail.h"
#include "screens/team/CharacterDetail.h"
#include "screens/team/Overrides.h"
#include "script/tutorial/Tutorials.h"
#include "ui/UIButton.h"

namespace Orvane {

using engine::Vector2;
using engine::Vector3;
using Mode = Interpolation::Mode;

namespace {

constexpr std::string_view FRONT_LAYOUT = "MenuPrefabs/Subs/sub_team_card_main",
                           BACK_LAYOUT = "MenuPrefabs/Subs/sub_team_card_extend";
constexpr std::string_view BALLOON_LAYOUT = "MenuPrefabs/Effects/effect_guide_mini_balloon";
constexpr std::string_view OVERRIDE_LAYOUT = "MenuPrefabs/Systems/child_scroll_team_card_override";
// How many rows for overrides OnLoaded makes, each of them from the same layout.
constexpr size_t OVERRIDE_NUM = 6;

constexpr std::string_view ARROW_LEFT = "button_arrow_left", ARROW_RIGHT = "button_arrow_right",
                           FLIP_BUTTON = "button_swich_to_back";
constexpr std::string_view NAME_BUTTON = "button_team_name";
// Both are followed by a number that counts from one, while team numbers count from zero.
constexpr std::string_view PAGE_BUTTON = "button_page_", PAGE_MARK = "page_";

const Vector3 BALLOON_PLACE{-140, -24, 0};
/// A card in the lower half of the screen makes room for its back below. On a tall screen it rises a part of what that has more,
/// since a match's sheet stands higher above it there and would look out.
constexpr float EXTEND_HEIGHT = 640, USUAL_SCREEN_HEIGHT = 1136, EXTEND_SHARE = 0.45f;
/// From the screen's upper edge to its middle: higher up it would lie under a screen's title.
constexpr float HIGHEST_PLACE = 270;
/// From here on a finger that wanders over the card turns the page.
constexpr float SWIPE_DISTANCE = 100;
// How long the mark of a newly reached team takes to shrink back to its usual size.
constexpr int32_t MARK_TIME = 10;

// Team 0 has the button "button_page_1".
std::string PageButton(int32_t teamNo) { return std::string(PAGE_BUTTON) + engine::ToText(teamNo + 1); }
/// -1 for a button that is none of them.
int32_t TeamOfPageButton(std::string_view buttonName) {
  // "button_page_3" gives team 2. A rest that is no number becomes 0 and so gives -1, the same as
  // a foreign name.
  return buttonName.starts_with(PAGE_BUTTON) ? engine::ParseNumber<int32_t>(buttonName.substr(PAGE_BUTTON.size())).value_or(0) - 1
                                             : -1;
}

/// A menu's shared base lies in front of the sprite.
bool IsCovered(const MenuSprite& sprite) {
  // Either base may be absent or hidden, and then covers nothing. One of equal priority does not
  // count as lying in front.
  return std::ranges::any_of(std::array{Work().baseMenuSprite, Work().halfMenuSprite}, [&](const engine::Ref<MenuSprite>& base) {
    return base != nullptr && base->IsShown() && base->GetDrawPriorityOrder() > sprite.GetDrawPriorityOrder();
  });
}

}  // namespace

// Life

void TeamCard::OnAwake() {
  Menu::OnAwake();
  SetName("TeamCard");
  Reset();
}

// Brings the card back to its first state. It also runs from OnAwake, before there are sprites, so
// whatever it calls has to cope with a missing front.
void TeamCard::Reset() {
  DisableButtonAtOpened();
  // Done before the place is cleared below, since turning back can slide the card to the position
  // it still has.
  if (f_cardNormalSprite != nullptr) ChangeDisplayMode(DisplayMode::Normal);
  // A menu type that was set before stays; only the default is replaced by that of the running
  // task.
  if (f_targetMenuType == MenuType::Default) f_targetMenuType = GetMenuTypeOfCurrentTask();
  f_layout = Layout::Top;
  EnableTeamChange();
  EnableCharacterDetail();
  EnableButton();
  ChangeMenuType(f_targetMenuType);
  f_attachMode = AttachMode::Center;
  f_position = f_positionOffset = {};
  Place();
  HideOverrideBalloon(true);
  const TeamEntity* team = GetTeamEntity();
  f_lastOverrideCount = team != nullptr ? GetPlayableOverrideCount(*team) : 0;
  SetRenderLayer(GetDefaultRenderLayer(f_targetMenuType));
}

void TeamCard::OnLoad() {
  DisableWaitUntilAllResourcesLoaded();
  resourceLoader()->LoadRsPrefab({FRONT_LAYOUT, BACK_LAYOUT, BALLOON_LAYOUT, OVERRIDE_LAYOUT}, this, LOAD_PRIORITY_HIGH);
}

// Makes the sprites from the layouts that OnLoad has asked for. Code elsewhere tests only the
// front for null and then uses the back and the balloon too, so the three have to be made
// together.
void TeamCard::OnLoaded() {
  f_cardNormalSprite = SetData(FRONT_LAYOUT, GROUP_CARD_NORMAL);
  f_cardExtendSprite = SetData(BACK_LAYOUT, GROUP_CARD_EXTEND);
  f_balloonSprite = SetData(BALLOON_LAYOUT, GROUP_BALLOON);
  f_overrideSprites = SetData(std::vector(OVERRIDE_NUM, OVERRIDE_LAYOUT), GROUP_OVERRIDE);
  f_cardNormalSprite->Show("header_basic");
  // The header for input appears only with the back, and only if the name may be changed; see
  // Turn.
  f_cardNormalSprite->Hide("header_input");
  for (MenuSprite* sprite : {f_cardNormalSprite.get(), f_cardExtendSprite.get(), f_balloonSprite.get()})
    GameSprite::SetFixedAnimationSpeed(sprite);
  SetButtonSound();
  for (const engine::Ref<MenuSprite>& item : f_overrideSprites) {
    item->Hide();
    item->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_special");
    item->SetInvalidatedButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_special");
    GameSprite::SetFixedAnimationSpeed(item);
  }
  EnableTouch();
  // Has to follow EnableTouch, which enables the buttons of the front without exception. The name
  // can be pressed only after SetNameChangeEnabled allows it.
  f_cardNormalSprite->DisableButton(NAME_BUTTON);
  // The back hangs on a part of the front, and the balloon on the flip button, so moving the front
  // is enough to take them along.
  f_cardExtendSprite->Hook(f_cardNormalSprite->GetGameObject("null_card_extend"));
  f_balloonSprite->Hook(f_cardNormalSprite->GetGameObject(FLIP_BUTTON));
  f_balloonSprite->SetPositionOffset(BALLOON_PLACE);
}

// Exchanges the back for one of another layout. The sprites must be loaded already, as nothing is
// checked here. The old back gives up its scroll items and the rows are hidden before it is
// replaced.
void TeamCard::SetBack(std::string_view layout) {
  f_cardExtendSprite->RemoveScrollItems();
  for (const engine::Ref<MenuSprite>& item : f_overrideSprites) item->Hide();
  f_cardExtendSprite = SetData(layout, GROUP_CARD_EXTEND);
  f_backShowsTeam = layout == BACK_LAYOUT;
  f_cardExtendSprite->Hook(f_cardNormalSprite->GetGameObject("null_card_extend"));
  // The new sprite knows neither layer nor priority yet, so the kept values are applied again.
  SetRenderLayer(f_renderLayer);
  SetDrawPriority(f_baseDrawPriority);
}

void TeamCard::SetButtonSound() {
  // These buttons are silent by themselves because the handlers play a sound once they really act:
  // MoveOut and the flip play the page turn, OpenCharacterDetail the dialog. With a sound of their
  // own it would be heard twice, or for a press that does nothing.
  for (const std::string_view button : {ARROW_LEFT, ARROW_RIGHT, FLIP_BUTTON})
    f_cardNormalSprite->SetButtonSound(nullptr, ButtonStatus::Decided, button);
  for (const std::string_view button : MemberButtonNames)
    f_cardNormalSprite->SetButtonSound(nullptr, ButtonStatus::Decided, button);
  f_cardNormalSprite->SetButtonSound(nullptr, ButtonStatus::Decided, "button_page_*");
  // The buttons for coach, manager and tactics are taken for granted only on the card's usual
  // back.
  if (!f_backShowsTeam) return;
  for (const char* button : {"button_coach", "button_manager", "button_tactics"})
    f_cardExtendSprite->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, button);
}

void TeamCard::OnMenuSpriteSet() {
  // From here on the values that setters received before loading was done reach the sprites:
  // place, layer, priority and the object to hang on.
  UpdateContent();
  Place();
  SetRenderLayer(f_renderLayer);
  SetDrawPriority(f_baseDrawPriority);
  HideCursor(false);
  HideOverrideBalloon(false);
  Hook(f_hookedObject);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::TEAM_CARD, *f_cardNormalSprite);
  // Makes up for an Open that came too early. The flag is cleared in the same step, so that it
  // opens the card once only.
  if (std::exchange(f_autoOpenEnabled, false)) Open();
}

void TeamCard::Open() {
  // Without sprites the wish is only noted, and OnMenuSpriteSet opens the card later. Close
  // withdraws the wish.
  if (f_cardNormalSprite == nullptr) {
    f_autoOpenEnabled = true;
    return;
  }
  Show(-1);
  Menu::Open();
}
void TeamCard::Close() {
  f_autoOpenEnabled = false;
  Menu::Close();
}

void TeamCard::Show(int32_t groupNo) {
  // What the list on the back does not need stays hidden.
  if (groupNo != -1) return Menu::Show(groupNo);
  // Stands in for "all groups": front, back and balloon are shown one by one, and GROUP_OVERRIDE
  // is left out.
  for (const int32_t group : {GROUP_CARD_NORMAL, GROUP_CARD_EXTEND, GROUP_BALLOON}) Show(group);
}

void TeamCard::OnOpen(int32_t groupNo) {
  Menu::OnOpen(groupNo);
  // It is seen for a moment only, not whenever the card comes back.
  if (groupNo == GROUP_BALLOON && f_balloonTimerEventID == -1) HideOverrideBalloon(false);
  if (groupNo != GROUP_CARD_NORMAL) return;
  UpdateLayout();
  // The mode is the present one, so nothing turns; the call only renews the arrow and the content.
  ChangeDisplayMode(f_displayMode);
}

void TeamCard::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  if (groupNo != GROUP_CARD_NORMAL) return;
  // Each setter gets the value it already holds. This carries flags that were changed meanwhile
  // over to the buttons.
  SetExtendContentEnabled(f_extendContentEnabled);
  SetNameChangeEnabled(f_nameChangeEnabled);
  UpdatePageGuide(f_currentTeamNo);
  f_cursorShown ? ShowCursor(false) : HideCursor(false);
  ChangeHitSize(f_hitSize);
  // The event of an earlier opening is cancelled first, so that it does not run beside the one
  // started now.
  CancelTimerEvent(f_animationTimerEventID);
  OnMarkAnimation();
}

void TeamCard::OnClose(int32_t groupNo) {
  Menu::OnClose(groupNo);
  if (groupNo != GROUP_CARD_NORMAL) return;
  // Comes before HideCursor, since turning back can show the arrows again.
  if (f_displayMode == DisplayMode::Extend) ChangeDisplayMode(DisplayMode::Normal);
  // They hang at the screen's edges, where no closing reaches them.
  HideCursor(false);
  CloseCharacterDetail();
  if (f_overrideTriggerDialog != nullptr) f_overrideTriggerDialog->Close(true);
  // An ID of -1 means that no timer runs. Otherwise the balloon's end is brought forward: the
  // event is cancelled and its handler called directly.
  if (f_balloonTimerEventID == -1) return;
  CancelTimerEvent(f_balloonTimerEventID);
  OnOverrideBalloonHide();
}

void TeamCard::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  if (groupNo != GROUP_CARD_NORMAL) return;
  // A timer left running would go on with the change of team on a closed card. Setting the ID to
  // -1 also keeps it from being cancelled again later.
  CancelTimerEvent(std::exchange(f_moveTimerEventID, -1));
  CancelTimerEvent(std::exchange(f_animationTimerEventID, -1));
  // A slide that the end of a screen has cut short.
  f_cardNormalSprite->CancelMovePosition("transform");
  // MoveOut may have left this part a whole screen width aside, where the card would be out of
  // sight at its next opening.
  f_cardNormalSprite->SetPosition({}, "transform");
  HideCursor(false);
}

void TeamCard::OnUpdate() {
  Menu::OnUpdate();
  if (GetPhase() == PHASE_NAME_INPUT) NameInput();
  if (IsOpened()) f_tacticsCost.Update();
}

void TeamCard::OnSignal(int32_t signalCode) {
  if (signalCode == Define::SIGNAL_DETAIL_LEVELCAP_RELEASE_END) UpdateContent();
}

// The teams

TeamEntity* TeamCard::GetTeamEntity(int32_t teamNo) const {
  // -1 stands for the present team. Any other negative number becomes a huge index, so the one
  // comparison below catches both ends of the range and gives null.
  const auto index = static_cast<size_t>(teamNo == -1 ? f_currentTeamNo : teamNo);
  return index < f_teamEntityList.size() ? f_teamEntityList[index].get() : nullptr;
}

std::string TeamCard::GetTeamName() const {
  const TeamEntity* team = GetTeamEntity();
  return team != nullptr ? team->teamName.value() : std::string();
}

std::unique_ptr<TeamParam> TeamCard::GetTeamParam() const {
  const TeamEntity* team = GetTeamEntity();
  // Without an entity in the card's list the parameters are built from the number alone.
  if (team == nullptr) return std::make_unique<TeamParam>(f_currentTeamNo);
  auto param = std::make_unique<TeamParam>(team->teamNo);
  // During a match the card shows who plays now, not who was sent into it.
  for (int32_t i = 0; i < Define::TEAM_MEMBER_NUM; ++i) param->teamEntity->memberIDs[i] = static_cast<int32_t>(team->memberIDs[i]);
  return param;
}

bool TeamCard::IsEmptyTeam(int32_t teamNo) const {
  const TeamEntity* team = GetTeamEntity(teamNo);
  // A team without an entity does not count as empty, so paging does not skip it.
  return team != nullptr && team->GetNumMainMember() == 0 && team->GetNumBenchMember() == 0;
}

int32_t TeamCard::GetMemberNo(int32_t characterID) const {
  const TeamEntity* team = GetTeamEntity();
  // A missing team and a character who is not in the team both give -1. An ID of -1 marks a free
  // place, so asking for -1 finds the first of those.
  for (int32_t member = 0; team != nullptr && member < Define::TEAM_MEMBER_NUM; ++member)
    if (team->memberIDs[member] == characterID) return member;
  return -1;
}

std::shared_ptr<CharacterEntity> TeamCard::GetCharacterEntity(int32_t characterID) const {
  // The card's own list goes first, so entities given to it take precedence over the save data
  // with the same ID.
  const auto found = std::ranges::find(f_characterEntityList, characterID, &CharacterEntity::ID);
  return found != f_characterEntityList.end() ? *found : Work().serverSaveData->GetCharacterEntity(characterID);
}

Vector3 TeamCard::GetMemberPosition(int32_t memberNo, std::string_view partsName) const {
  if (f_cardNormalSprite == nullptr) return {};
  // The member number has to be a valid index. GetCharacterPosition therefore sorts out -1 before
  // it calls this.
  return f_cardNormalSprite->GetPositionByAbsolute({partsName, MemberNames[static_cast<size_t>(memberNo)]});
}
Vector3 TeamCard::GetCharacterPosition(int32_t characterID, std::string_view partsName) const {
  const int32_t member = GetMemberNo(characterID);
  return member == -1 ? Vector3() : GetMemberPosition(member, partsName);
}

// What players may do

void TeamCard::SetTeamChangeEnabled(bool enabled) {
  f_teamChangeEnabled = enabled;
  // Passing false changes what is seen but not f_cursorShown, so the screen's wish for arrows
  // outlasts a ban on changing teams.
  enabled ? ShowCursor(false) : HideCursor(false);
  if (f_cardNormalSprite != nullptr) UpdatePageGuide(f_currentTeamNo);
}

void TeamCard::ShowCursor(bool statusChanged) {
  // f_cursorShown is the lasting wish, which OnOpened and Turn look up. Calls with false only show
  // the arrows for now, for instance after a slide.
  if (statusChanged) f_cursorShown = true;
  if (f_cardNormalSprite == nullptr) return;
  for (const std::string_view arrow : {ARROW_LEFT, ARROW_RIGHT}) {
    f_cardNormalSprite->Show(arrow);
    f_cardNormalSprite->InvalidateButton(!f_teamChangeEnabled, arrow);
    f_teamChangeEnabled ? f_cardNormalSprite->EnableButton(arrow) : f_cardNormalSprite->DisableButton(arrow);
  }
  UpdatePageGuide(f_currentTeamNo);
}

void TeamCard::HideCursor(bool statusChanged) {
  if (statusChanged) f_cursorShown = false;
  if (f_cardNormalSprite == nullptr) return;
  // More than looks depend on this: swipes and page marks check whether the left arrow is shown,
  // so hiding the arrows blocks them too.
  for (const std::string_view arrow : {ARROW_LEFT, ARROW_RIGHT}) f_cardNormalSprite->Hide(arrow);
}

void TeamCard::SetPageGuideShown(bool shown, bool statusChanged) {
  if (statusChanged) f_pageGuideShown = shown;
  if (f_cardNormalSprite != nullptr) UpdatePageGuide(f_currentTeamNo);
}

void TeamCard::SetExtendContentEnabled(bool enabled) {
  f_extendContentEnabled = enabled;
  if (f_cardNormalSprite == nullptr) return;
  f_cardNormalSprite->InvalidateButton(!enabled, FLIP_BUTTON);
  enabled ? f_cardNormalSprite->EnableButton(FLIP_BUTTON) : f_cardNormalSprite->DisableButton(FLIP_BUTTON);
}

void TeamCard::SetNameChangeEnabled(bool enabled) {
  f_nameChangeEnabled = enabled;
  if (f_cardNormalSprite == nullptr) return;
  enabled ? f_cardNormalSprite->EnableButton(NAME_BUTTON) : f_cardNormalSprite->DisableButton(NAME_BUTTON);
}

void TeamCard::EnableButton(int32_t groupNo) {
  Menu::EnableButton(groupNo);
  // Enabling a whole group also wakes page marks that lead nowhere; the update disables them
  // again. EnableTouch does it for the same reason.
  if (f_cardNormalSprite != nullptr) UpdatePageGuide(f_currentTeamNo);
}
void TeamCard::EnableTouch() {
  if (f_cardNormalSprite == nullptr) return;
  f_cardNormalSprite->EnableButton();
  UpdatePageGuide(f_currentTeamNo);
}
void TeamCard::DisableTouch() {
  if (f_cardNormalSprite != nullptr) f_cardNormalSprite->DisableButton();
}
void TeamCard::SetMemberTouchEnabled(bool enabled, int32_t characterID) {
  const int32_t member = GetMemberNo(characterID);
  // A character who is not in the present team is passed over silently.
  if (member == -1 || f_cardNormalSprite == nullptr) return;
  const std::string_view button = MemberButtonNames[static_cast<size_t>(member)];
  enabled ? f_cardNormalSprite->EnableButton(button) : f_cardNormalSprite->DisableButton(button);
}

void TeamCard::ChangeHitSize(HitSize hitSize) {
  f_hitSize = hitSize;
  if (f_cardNormalSprite == nullptr) return;
  // Only the height of the areas that a member can be dropped on or dragged from grows, to 2.5
  // times; the width stays.
  for (const std::string_view member : MemberNames)
    f_cardNormalSprite->SetScale({1, hitSize == HitSize::Wide ? 2.5f : 1, 1}, {"raycast_drag", member});
}

// Place

void TeamCard::Place() {
  if (f_cardNormalSprite == nullptr) return;
  f_cardNormalSprite->SetAttachMode(f_attachMode);
  f_cardNormalSprite->SetPosition(f_position);
  f_cardNormalSprite->SetPositionOffset(f_positionOffset);
  // The arrows are attached to the edges of the screen on their own, not to the card's place.
  f_cardNormalSprite->SetAttachMode(AttachMode::Left, AttachScreenSize::Adjust, false, ARROW_LEFT);
  f_cardNormalSprite->SetAttachMode(AttachMode::Right, AttachScreenSize::Adjust, false, ARROW_RIGHT);
  // Reads the absolute height, so it has to follow the new position. The arrow on the flip button
  // in turn depends on its result.
  UpdateLayout();
  UpdateExtendButton();
}

void TeamCard::SetAttachMode(AttachMode attachMode) {
  f_attachMode = attachMode;
  Place();
}
void TeamCard::SetPosition(const Vector3& position) {
  f_position = position;
  Place();
}
void TeamCard::SetPositionOffset(const Vector3& offset) {
  f_positionOffset = offset;
  Place();
}
void TeamCard::SetPositionByRatio(const Vector2& ratio) {
  const Vector2 area = Display::GetInstance()->GetRangeArea();
  // 100 is the distance from the middle to the edge. With an area 1136 high, a ratio of 50 gives
  // 0.5 * 1136 / 2 = 284.
  SetPosition({ratio.x / 100 * area.x / 2, ratio.y / 100 * area.y / 2, 0});
}
void TeamCard::MovePosition(const Vector3& position, int32_t time, Mode mode) {
  // f_position is not changed by this, so the next call of Place puts the card back to where it
  // was set last.
  if (f_cardNormalSprite != nullptr) GameSprite::MovePositionFixedSpeed(f_cardNormalSprite, position, {time, mode});
}
void TeamCard::CancelMovePosition() {
  if (f_cardNormalSprite != nullptr) f_cardNormalSprite->CancelMovePosition();
}
Vector3 TeamCard::GetPosition() const { return f_cardNormalSprite != nullptr ? f_cardNormalSprite->GetPosition() : Vector3(); }

void TeamCard::Hook(engine::SceneObject* target) {
  f_hookedObject = target;
  if (f_cardNormalSprite != nullptr) f_cardNormalSprite->Hook(target);
}

void TeamCard::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  if (f_cardNormalSprite == nullptr) return;
  for (MenuSprite* sprite : {f_cardNormalSprite.get(), f_cardExtendSprite.get(), f_balloonSprite.get()})
    sprite->SetRenderLayer(renderLayer);
}

void TeamCard::SetDrawPriority(int32_t drawPriority) {
  f_baseDrawPriority = drawPriority;
  if (f_cardNormalSprite == nullptr) return;
  // The gaps of two keep the order fixed whatever the base is: the back above the front, and the
  // balloon above both.
  f_cardNormalSprite->SetDrawPriority(drawPriority);
  f_cardExtendSprite->SetDrawPriority(drawPriority + 2);
  f_balloonSprite->SetDrawPriority(drawPriority + 4);
}

// The back

void TeamCard::UpdateLayout() { f_layout = f_cardNormalSprite->GetPositionByAbsolute().y > 0 ? Layout::Top : Layout::Bottom; }

// Needs the front sprite, and f_layout and f_displayMode must be up to date. Normal at the top
// points down, and so does Extend at the bottom, where the raised card will sink again; the other
// two cases point up.
void TeamCard::UpdateExtendButton() {
  // The arrow points to where the back appears, or goes.
  const bool down = (f_displayMode == DisplayMode::Normal) == (f_layout == Layout::Top);
  f_cardNormalSprite->SetScale({1, down ? 1.0f : -1.0f, 1}, {"label", FLIP_BUTTON});
}

void TeamCard::ChangeDisplayMode(DisplayMode displayMode) {
  if (f_cardNormalSprite == nullptr) return;
  // Turn runs only on a real change, and f_displayMode still names the old side meanwhile. With
  // the same mode only the arrow and the content are renewed.
  if (displayMode != f_displayMode) Turn(displayMode == DisplayMode::Extend);
  f_displayMode = displayMode;
  UpdateExtendButton();
  UpdateContent();
}

// Returns whether the card has used the press, so that a caller can leave its own reaction out.
// That is also the case while the back is still sliding although the mode is already Normal.
bool TeamCard::CloseBack() {
  if (!IsOpened() || f_cardExtendSprite == nullptr) return false;
  // All screens hear of the same press.
  if (f_displayMode == DisplayMode::Normal) return f_cardExtendSprite->IsAnimating();
  SOUND::SE().PLAY(Define::SE::PageTurn);
  ChangeDisplayMode(DisplayMode::Normal);
  return true;
}

void TeamCard::Turn(bool extended) {
  f_cardNormalSprite->SetShown(extended && f_nameChangeEnabled, "header_input");
  f_cardNormalSprite->SetShown(!extended && f_pageGuideShown, "paging");
  extended ? f_cardExtendSprite->EnableButton() : f_cardExtendSprite->DisableButton();
  // Read only on the way to the back. A raised card may lie above the middle and would count as
  // being at the top; turning back would then leave it up there instead of lowering it.
  if (extended) UpdateLayout();
  if (f_layout == Layout::Bottom) {
    const float screenHeight = Display::GetInstance()->GetRangeArea().y;
    // On a screen 1336 high the extra 200 add 90, so the card rises by 730.
    const float rise = EXTEND_HEIGHT + std::max(0.0f, screenHeight - USUAL_SCREEN_HEIGHT) * EXTEND_SHARE;
    // With the same 1336 and no offset this is 668 - 270 = 398, so a card at -300 stops at 398
    // instead of 430. The offset is taken off because it comes on top of the position.
    const float highest = screenHeight / 2 - HIGHEST_PLACE - f_positionOffset.y;
    const Vector3 raised(f_position.x, std::min(f_position.y + rise, highest), f_position.z);
    GameSprite::MovePositionFixedSpeed(f_cardNormalSprite, extended ? raised : f_position,
                                       {extended ? TIME_EXPAND : TIME_NORMAL, Mode::Sub});
  }
  f_cardExtendSprite->PlayAnimation(extended ? "slide_in" : "slide_out");
  if (extended) {
    // While somebody chooses the captain there are none, though the screen has them.
    f_turnedWithoutCursor = !f_cardNormalSprite->IsShown(ARROW_LEFT);
    HideCursor(false);
  } else if (f_cursorShown && !std::exchange(f_turnedWithoutCursor, false)) {
    ShowCursor(false);
  }
  (extended ? f_callbacks.extendOpen : f_callbacks.extendClose)();
}

// From team to team

bool TeamCard::IsTeamChanging() const {
  // Covers movement of either side, so a card that rises for its back counts as well.
  return f_cardNormalSprite != nullptr && (f_cardNormalSprite->IsPositionMoving() || f_cardExtendSprite->IsPositionMoving());
}

bool TeamCard::IsOccupied() const {
  // The missing front is tested first and counts as occupied. Callers rely on this and use the
  // sprite without a check of their own once this is false.
  return f_cardNormalSprite == nullptr || GetNumChildMenus() > 0 || f_cardExtendSprite->IsAnimating() ||
         f_cardNormalSprite->IsPositionMoving() || IsClosing(GROUP_CARD_NORMAL);
}

// Starts a change of team. The direction is the one the card leaves in: Left brings the next team
// and Right the one before, unless changeTeamNo names a team; -1 leaves the choice to
// FindNextTeam.
void TeamCard::MoveOut(MoveDirection moveDirection, int32_t changeTeamNo) {
  SOUND::SE().PLAY(Define::SE::PageTurn);
  f_callbacks.moveOutStart();
  // The balloon belongs to the team that leaves, so its time ends early.
  if (f_balloonTimerEventID != -1) {
    CancelTimerEvent(std::exchange(f_balloonTimerEventID, -1));
    HideOverrideBalloon(false);
  }
  HideCursor(false);
  f_moveDirection = moveDirection;
  f_changeTeamNo = changeTeamNo;
  const float width = Display::GetInstance()->GetRangeArea().x;
  // Only the inner part "transform" slides. The place set for the card stays untouched and needs
  // no restoring.
  GameSprite::MovePositionFixedSpeed(f_cardNormalSprite, {moveDirection == MoveDirection::Left ? -width : width, 0, 0},
                                     {TIME_CARD_MOVE, Mode::InOutQuad}, "transform");
  // Takes as long as the slide, so the content is exchanged when the card has left the screen.
  f_moveTimerEventID = EntryTimerEvent([this] { OnMoveOutEnd(); }, TIME_CARD_MOVE);
}

int32_t TeamCard::FindNextTeam(MoveDirection moveDirection) const {
  // Adding TEAM_NUM - 1 is one step back without ever going negative: with ten teams, 0 becomes (0
  // + 9) % 10 = 9.
  const int32_t step = moveDirection == MoveDirection::Left ? 1 : TEAM_NUM - 1;
  int32_t teamNo = f_currentTeamNo;
  // Steps at least once, then on over empty teams if these are skipped. It ends at the present
  // team at the latest, so it cannot run forever when the others are empty.
  do teamNo = (teamNo + step) % TEAM_NUM;
  while (f_emptyTeamSkipEnabled && teamNo != f_currentTeamNo && IsEmptyTeam(teamNo));
  return teamNo;
}

void TeamCard::OnMoveOutEnd() {
  f_callbacks.moveOutEnded();
  // The number changes before UpdateContent, which is to show the new team, and before MoveIn
  // makes it visible.
  f_currentTeamNo = f_changeTeamNo != -1 ? f_changeTeamNo : FindNextTeam(f_moveDirection);
  UpdateContent();
  MoveIn(f_moveDirection);
}

void TeamCard::MoveIn(MoveDirection moveDirection) {
  f_callbacks.moveInStart();
  HideCursor(false);
  f_moveDirection = moveDirection;
  const float width = Display::GetInstance()->GetRangeArea().x;
  // The new card starts at the side opposite to where the old one left: after a move to the left
  // it comes in from the right.
  f_cardNormalSprite->SetPosition({moveDirection == MoveDirection::Left ? width : -width, 0, 0}, "transform");
  GameSprite::MovePositionFixedSpeed(f_cardNormalSprite, {}, {TIME_CARD_MOVE, Mode::InQuad}, "transform");
  f_moveTimerEventID = EntryTimerEvent([this] { OnMoveInEnd(); }, TIME_CARD_MOVE);
}

void TeamCard::OnMoveInEnd() {
  // The timer has done its work; without the reset OnClosed would cancel an event that is over.
  f_moveTimerEventID = -1;
  f_callbacks.moveInEnded();
  ShowCursor(false);
}

void TeamCard::UpdatePageGuide(int32_t teamNo) {
  // Needs the front sprite, so callers check for it first. The guide stays hidden while the back
  // is shown, whatever the wish.
  f_cardNormalSprite->SetShown(f_pageGuideShown && f_displayMode == DisplayMode::Normal, "paging");
  for (int32_t no = 0; f_pageGuideShown && no < TEAM_NUM; ++no) {
    const std::string mark = std::string(PAGE_MARK) + engine::ToText(no + 1), button = PageButton(no);
    const PartAddress markPart(mark, "paging"), buttonPart(button, "paging");
    const bool current = no == teamNo, empty = IsEmptyTeam(no);
    // The present team has the image with its number even if it is empty; of the others, the empty
    // ones look switched off.
    f_cardNormalSprite->SetImage(current ? "page_on_" + engine::ToText(no + 1, "D2") : empty ? "page_off" : "page_on", markPart);
    f_cardNormalSprite->SetSize(current ? Vector2(32, 32) : Vector2(16, 16), markPart);
    // The mark swells only when the team differs from the last one drawn. This method is called
    // for many other reasons, which would otherwise start the effect anew.
    if (current && teamNo != f_pageNo) {
      f_cardNormalSprite->SetScale({1.5f, 1.5f, 1}, markPart);
      f_cardNormalSprite->MoveScale(Vector3::One(), {MARK_TIME, Mode::Sub}, markPart);
    }
    // The mark of the present team leads nowhere, nor does any while the team has to stay.
    const bool leads = f_teamChangeEnabled && !current && !(empty && f_emptyTeamSkipEnabled);
    leads ? f_cardNormalSprite->EnableButton(buttonPart) : f_cardNormalSprite->DisableButton(buttonPart);
  }
  f_pageNo = teamNo;
}

// Touch

void TeamCard::OnScreenTouchBegan(const Vector3& touchPosition) {
  // Cleared before the checks, so a touch that is refused leaves no time or member from the one
  // before.
  f_touchingTime = 0;
  f_touchingMemberNo = -1;
  if (!f_cursorShown || GetPhase() != PHASE_WAIT || !CanMenuTouch() || !IsOpened() || IsOccupied()) return;
  const Vector2 point = input()->touchPanel()->GetTouchPointOnScreen();
  const bool hit = f_cardNormalSprite->HitTest(point) || f_cardExtendSprite->HitTest(point);
  if (f_displayMode == DisplayMode::Normal) {
    // Whoever slides off an arrow, or another button of its own, turns to no team.
    const UIButton* button = UIButton::Find(point);
    // A swipe may begin on the bare card, on a page mark or on a member.
    const bool free = button == nullptr || TeamOfPageButton(button->name()) != -1 ||
                      std::ranges::find(MemberButtonNames, button->name()) != MemberButtonNames.end();
    // Noted only at the beginning of a touch: a finger that comes from outside onto the card turns
    // no page.
    f_swipeStarted = hit && free && f_teamChangeEnabled && f_cardNormalSprite->IsShown(ARROW_LEFT);
    f_touchBeganPosition = touchPosition;
  } else if (!hit) {
    SOUND::SE().PLAY(Define::SE::Cancel);
    ChangeDisplayMode(DisplayMode::Normal);
  }
}

bool TeamCard::AreMembersFree() const {
  // The order matters: IsOccupied rules out a missing front before IsCovered uses it.
  return f_displayMode == DisplayMode::Normal && GetPhase() == PHASE_WAIT && CanMenuTouch() && IsOpened() && !IsOccupied() &&
         !IsCovered(*f_cardNormalSprite);
}

int32_t TeamCard::FindMember(const Vector2& screenPosition) const {
  const UIButton* button = AreMembersFree() ? UIButton::Find(screenPosition) : nullptr;
  // The button has to be one of this card's front, as other sprites can have buttons of the same
  // name.
  if (button == nullptr || button->GetMenuSprite() != f_cardNormalSprite) return -1;
  const auto member = std::ranges::find(MemberButtonNames, button->name());
  return member == MemberButtonNames.end() ? -1 : static_cast<int32_t>(member - MemberButtonNames.begin());
}

void TeamCard::OnScreenTouching(const Vector3& touchPosition) {
  if (!AreMembersFree()) return;
  const Vector2 point = input()->touchPanel()->GetTouchPointOnScreen();
  const auto touched = std::ranges::find_if(MemberButtonNames, [&](std::string_view button) {
    return f_cardNormalSprite->HitTest(point, {"*", button});
  });
  f_touchingMemberNo = touched == MemberButtonNames.end() ? -1 : static_cast<int32_t>(touched - MemberButtonNames.begin());
  // The count starts at 0 and grows with each call that finds a member under the finger. Moving to
  // another member does not restart it; only a new touch does.
  if (f_touchingMemberNo != -1) f_callbacks.memberTouching(f_touchingMemberNo, f_touchingTime++);
  // A touch that began at x = 50 and is now at -60 has gone -110, enough to leave to the left and
  // bring the next team.
  const float distance = touchPosition.x - f_touchBeganPosition.x;
  if (!f_swipeStarted || !f_cursorShown || !f_teamChangeEnabled || std::abs(distance) < SWIPE_DISTANCE) return;
  // One touch turns one page, however far the finger goes on.
  f_swipeStarted = false;
  MoveOut(distance > 0 ? MoveDirection::Right : MoveDirection::Left, -1);
}

void TeamCard::OnScreenTouchEnded(const Vector3& touchPosition) {
  f_swipeStarted = false;
  f_touchingMemberNo = -1;
}

void TeamCard::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (IsOccupied()) return;
  const auto member = std::ranges::find(MemberButtonNames, buttonName);
  // The screen hears of the member here, while the member's details open only in
  // OnButtonDecidedEnd.
  if (member != MemberButtonNames.end()) f_callbacks.memberDecided(static_cast<int32_t>(member - MemberButtonNames.begin()));
}

void TeamCard::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (IsOccupied()) return;
  if (groupNo == GROUP_CARD_EXTEND && f_displayMode == DisplayMode::Extend &&
      !f_cardExtendSprite->IsButtonInvalidated(buttonName)) {
    const TeamEntity& team = *GetTeamEntity();
    if (buttonName == "button_coach") OpenRewardDetailDialog(team.coachID);
    else if (buttonName == "button_manager") OpenRewardDetailDialog(team.managerID);
    else if (buttonName == "button_tactics") OpenRewardDetailDialog(team.tacticsID);
  }
  if (groupNo != GROUP_CARD_NORMAL) return;
  f_touchingMemberNo = -1;
  const auto member = std::ranges::find(MemberButtonNames, buttonName);
  if (const int32_t teamNo = TeamOfPageButton(buttonName); teamNo != -1) {
    // The same conditions as for a swipe: marks do nothing while the back is shown or the arrows
    // are hidden.
    const bool free = f_teamChangeEnabled && f_displayMode == DisplayMode::Normal && f_cardNormalSprite->IsShown(ARROW_LEFT);
    // A lower number comes in from the left, as with the left arrow. The present team is left out,
    // as it would slide out only to come back.
    if (free && teamNo != f_currentTeamNo) MoveOut(teamNo < f_currentTeamNo ? MoveDirection::Right : MoveDirection::Left, teamNo);
  } else if (member != MemberButtonNames.end()) {
    if (f_characterDetailEnabled) OpenCharacterDetail(static_cast<int32_t>(member - MemberButtonNames.begin()));
  } else if (buttonName == ARROW_LEFT) {
    // The left arrow leads to the team before, so the card leaves to the right.
    MoveOut(MoveDirection::Right, -1);
  } else if (buttonName == ARROW_RIGHT) {
    MoveOut(MoveDirection::Left, -1);
  } else if (buttonName == FLIP_BUTTON && f_extendContentEnabled) {
    SOUND::SE().PLAY(Define::SE::PageTurn);
    ChangeDisplayMode(f_displayMode == DisplayMode::Normal ? DisplayMode::Extend : DisplayMode::Normal);
  } else if (buttonName == NAME_BUTTON && GetPhase() != PHASE_NAME_INPUT) {
    // From the next update on, OnUpdate runs the name input for as long as this phase lasts.
    SetPhase(PHASE_NAME_INPUT);
  }
}

// All about a member

void TeamCard::OpenCharacterDetail(int32_t memberNo) {
  const TeamEntity* team = GetTeamEntity();
  // One detail at a time, and none for a free place, whose ID is -1.
  if (f_characterDetail != nullptr || team == nullptr || team->memberIDs[memberNo] == -1) return;
  CharacterDetail::CharacterEntities members;
  // Free places are included, so an index in the list is also the member number.
  for (int32_t no = 0; no < Define::TEAM_MEMBER_NUM; ++no) members.push_back(GetCharacterEntity(team->memberIDs[no]));
  // Missions look at all teams, and what the last of them gives stays on its members.
  GetTeamParam();
  const auto detail = CharacterDetail::OfTeam(members, team->memberIDs[memberNo]);
  // Without a detail nothing opens, and so no sound is played either.
  if (detail == nullptr) return;
  SOUND::SE().PLAY(Define::SE::Dialog);
  f_characterDetail = CreateChildMenu(AddTask(detail), CHILD_MENU_CHARACTER_DETAIL);
}

void TeamCard::OpenRewardDetailDialog(int32_t itemID) {
  auto* dialog = CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_MENU_REWARD_DIALOG);
  // The dialog gets parameters of its own, built from the team as the card shows it.
  dialog->SetTeamParam(GetTeamParam());
}

void TeamCard::CloseCharacterDetail() {
  if (f_characterDetail != nullptr) f_characterDetail->Close();
}

void TeamCard::OnChildMenuExited(int32_t childMenuNo) {
  // The card is drawn again because the character may have changed while the details were open.
  if (childMenuNo == CHILD_MENU_CHARACTER_DETAIL) UpdateContent();
}

}  // namespace Orvane
