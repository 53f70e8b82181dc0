/*
 * Shows a story's spoken text in a balloon whose shape can change from line to line. One sprite
 * per shape is made when loading ends, and GetBalloon picks the current one by f_type, so a change
 * of shape needs no loading. The page icon exists once and is moved to whichever balloon is
 * current. Opening shows the current balloon, closing empties the texts, and the sprites are
 * hidden once the closing is over.
 */
#include "script/story/BalloonWindow.h"

#include "assets/ResourceLoader.h"

#include <algorithm>

namespace Orvane {

namespace {
// The first four follow the order of Type, since f_type is the index into the balloons. The icon
// must stay last, because OnMenuSpriteSet takes it from the back.
constexpr std::string_view LAYOUTS[] = {
    "MenuPrefabs/Effects/effect_trekkal_balloon_talk_normal", "MenuPrefabs/Effects/effect_trekkal_balloon_talk_spike",
    "MenuPrefabs/Effects/effect_trekkal_balloon_talk_narration", "MenuPrefabs/Effects/effect_trekkal_balloon_talk_smoke",
    "MenuPrefabs/Effects/effect_common_feedpage_0"};
constexpr std::string_view PARTS_NAME_TEXT = "text_talk_center", PARTS_NAME_CHARACTER = "text_name_center";
constexpr PartAddress PARTS_NAME_TALE("mask_tale", "center");
// GRID_PARAM equals the puppets' grid step, and the tail reaches its limit after five steps: 5 *
// 34 = 170.
constexpr float TALE_POSITION_MAX = 170, GRID_PARAM = 34, CORRECTION_POSITION_Y = 96;
}  // namespace

BalloonWindow::BalloonWindow() : SpeechBalloon(PARTS_NAME_TEXT) {}

void BalloonWindow::OnAwake() {
  SpeechBalloon::OnAwake();
  SetName("BalloonWindow");
  SetPauseMask(Define::PAUSE_MASK_STORY_TALK);
}

void BalloonWindow::OnLoad() {
  for (const std::string_view layout : LAYOUTS) resourceLoader()->LoadRsPrefab(layout, this);
}

void BalloonWindow::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(LAYOUTS);
  for (const auto& sprite : sprites) {
    sprite->SetName("BalloonWindow");
    sprite->SetRenderLayer(Define::RENDER_LAYER_SCRIPT);
    sprite->SetDrawPriority(Define::DRAW_PRIORITY_SCRIPT_WINDOW_BALLOON);
    sprite->SetAttachMode(AttachMode::Center, AttachScreenSize::Full);
    // Added to the place the prefab gives. The icon is moved too, but hooking it sets its position
    // anew.
    sprite->SetPosition(sprite->GetPosition() + engine::Vector3(0, CORRECTION_POSITION_Y, 0));
    sprite->Hide();
  }
  // Copies four sprites, one for each Type before Num, and leaves out the icon at the end.
  std::copy_n(sprites.begin(), f_balloons.size(), f_balloons.begin());
  sprites.back()->SetName("BalloonWindowIcon");
  SetFeedPageIcon(*sprites.back());
  for (const auto& balloon : f_balloons) balloon->SetText({}, PARTS_NAME_TEXT);
  SetCharacterName({});
  // Has to come last: it needs both the balloons and the icon to be in place.
  HookFeedPageIcon();
}

void BalloonWindow::HookFeedPageIcon() {
  f_feedPageIcon->Hook(GetBalloon()->GetGameObject("null_feedpage"));
  // Zero puts the icon right on its anchor in the balloon, whatever offset it had before.
  f_feedPageIcon->SetPosition({});
}

// Shape and speaker

void BalloonWindow::SetType(Type type) {
  // None would turn into a huge index and Num lies one past the end, so both are refused. The null
  // test covers calls made before the sprites are set.
  if (type <= Type::None || type >= Type::Num || GetBalloon() == nullptr) return;
  const bool shown = GetBalloon()->IsShown();
  // Clearing and hiding come before f_type changes, as GetBalloon would otherwise return the new
  // balloon and leave the old one on the screen.
  ClearText();
  GetBalloon()->Hide();
  f_type = type;
  HookFeedPageIcon();
  // The new balloon takes over whether the old one was shown, so changing the shape neither opens
  // nor closes the window.
  GetBalloon()->SetShown(shown);
}

void BalloonWindow::SetPositionTail(int32_t grid) {
  MenuSprite* balloon = GetBalloon();
  if (balloon == nullptr) return;
  // Narration and nameless text have no speaker to point at. The name therefore has to be set
  // before the tail.
  const bool spoken = f_type != Type::Narration && !balloon->GetText(PARTS_NAME_CHARACTER).empty();
  balloon->SetShown(spoken, PARTS_NAME_TALE);
  if (!spoken) return;
  engine::Vector3 position = balloon->GetPosition(PARTS_NAME_TALE);
  // The sign is turned round: grid 3 gives -102. Grid -7 would give 238 and is held at 170.
  position.x = std::clamp(-GRID_PARAM * static_cast<float>(grid), -TALE_POSITION_MAX, TALE_POSITION_MAX);
  balloon->SetPosition(position, PARTS_NAME_TALE);
}

// Written to all shapes, so the name survives a change of type. The null test allows a call before
// the sprites are set.
void BalloonWindow::SetCharacterName(std::string_view characterName) {
  for (const auto& balloon : f_balloons)
    if (balloon != nullptr) balloon->SetText(characterName, PARTS_NAME_CHARACTER);
}

bool BalloonWindow::IsShown() const {
  return std::ranges::any_of(f_balloons, [](const auto& balloon) { return balloon != nullptr && balloon->IsShown(); });
}

// Opening. The bars around the screen do not step aside for it.

void BalloonWindow::OnOpen(int32_t groupNo) {
  GetBalloon()->Show();
  f_feedPageIcon->PlayAnimation(ANIMATION_NAME_IDLE);
  f_feedPageIcon->Hide();
}

void BalloonWindow::OnClose(int32_t groupNo) {
  // Texts go when closing begins; the speaker's name stays until OnClosed.
  for (const auto& balloon : f_balloons) balloon->SetText({}, PARTS_NAME_TEXT);
  CloseFeedPageIcon();
  ResetTyping();
}

void BalloonWindow::OnClosed(int32_t groupNo) {
  for (const auto& balloon : f_balloons) balloon->Hide();
  SetCharacterName({});
}

bool BalloonWindow::CanType() const {
  // True once the balloon has reached its waiting animation and come to rest, so no letters appear
  // while it is still opening.
  return GetBalloon()->GetAnimationName() == ANIMATION_NAME_WAIT && !GetBalloon()->IsAnimating();
}

}  // namespace Orvane
