/*
 * Draws a ring on the pitch and drives its name label, blinking, flashing, switching and cut-out
 * parts. SetRangeType picks a row of looks, but the sprites get their layout only when the ring is
 * open or is next opened; until then, settings and cut parts are just remembered in fields and
 * SetLayout applies them. Open enables the updates and Close disables them, so the timers run only
 * on an open ring. Blinking, flashing and switching share one visible state through ShowParts, and
 * Close cancels all three.
 */
#include "match/show/EffectRange.h"

#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "player/LocalSaveData.h"

#include <array>

namespace Orvane {

using engine::Vector3;

/// How a kind of ring looks. Sprites are those of the own side; the opponent's follow them in the list of names.
struct EffectRange::Look {
  bool showGuide;
  const char *teamAnimation, *moveAnimation, *guideAnimation;
  size_t teamSprite, moveSprite;
  int32_t drawPriority;
};

namespace {

constexpr float SCALE_RATE = 9.5f, CENTER_POSITION_OFFSET_Y = 0.05f;
constexpr int32_t BLINK_TIME = 12, SWITCH_TIME = 30, FLASH_TIME = 15, SPECIAL_MOVE_TYPE_DRAW_PRIORITY = 256;

#define RING(name) "SpritePrefabs/Effects/Games/effect_game_" name
#define BOTH(name) RING(name "_player"), RING(name "_enemy")
constexpr std::array SpriteNames{
    BOTH("circle_normal"), BOTH("circle_simple"), BOTH("circle_normal_kp"), BOTH("circle_simple_kp"), RING("circle_special"),
    BOTH("circle_normal_fp"), BOTH("circle_simple_fp"), BOTH("circle_normal_kp_penalty"), BOTH("circle_simple_kp_penalty"),
    RING("guide_ball_dribble"), RING("circle_override")};
#undef BOTH
#undef RING
// Indices into SpriteNames: 8 is "circle_special", and from 17 on one sprite serves both sides. A
// name inserted earlier in the list shifts these two and the sprite numbers in GetLook.
constexpr size_t SPRITE_NAME_LABEL = 8, FIRST_SPRITE_OF_BOTH_SIDES = 17;

constexpr std::array GuidePositionNames{"guide_top", "guide_bottom", "guide_left", "guide_right",
                                        "guide_lt", "guide_rt", "guide_lb", "guide_rb"};
// Indices into GuidePositionNames: GUIDE_LEFT_TOP is 4, which is "guide_lt".
enum GuidePosition : int32_t { GUIDE_LEFT = 2, GUIDE_RIGHT, GUIDE_LEFT_TOP, GUIDE_RIGHT_TOP, GUIDE_LEFT_BOTTOM, GUIDE_RIGHT_BOTTOM };

constexpr std::array CirclePartsNames{"circle_8_back", "circle_8_back_right", "circle_8_right", "circle_8_front_right",
                                      "circle_8_front", "circle_8_front_left", "circle_8_left", "circle_8_back_left"};
/// Which neighbours are cut away: none, the next, the previous, both.
constexpr std::array CirclePartsSpriteNames{"atlas_game_circle_cut_center", "atlas_game_circle_cut_left",
                                            "atlas_game_circle_cut_right", "atlas_game_circle_cut_both"};
// A slice is 22.5 degrees wide. Slices 15 and 0 make part 0, from 337.5 to 22.5 degrees, then 1
// and 2 make part 1, so each part is centred on a multiple of 45 degrees.
constexpr int32_t SLICE_NUM = 16;
/// Each part of the rim holds two slices; the first one lies around angle 0.
constexpr size_t PartOf(int32_t slice) { return static_cast<size_t>((slice + 1) / 2 % 8); }

}  // namespace

const EffectRange::Look& EffectRange::GetLook() const {
  // The range type is the index, so the rows must follow the order of its values.
  static constexpr std::array<Look, static_cast<size_t>(RangeType::Num)> LOOKS{{
      {true, "keeper", "shoot", "shoot", 0, 0, 7},
      {true, "dribble", "dribble", "dribble", 2, 0, 5},
      {true, "block", "block", "block", 2, 0, 6},
      {true, "keeper", "keeper", "keeper", 6, 4, 4},
      {true, "empty", "empty", "empty", 6, 4, 4},
      {false, "animation_00", "animation_00", "animation_00", 15, 13, 3},
      {false, "keeper", "keeper", "keeper", 6, 4, 4},
      {false, "animation_00", "animation_00", "animation_00", 11, 9, 3},
      {false, "open", "open", "open", 17, 17, 8},
      {false, "animation_00", "animation_00", "animation_00", 18, 18, 3},
  }};
  return LOOKS[static_cast<size_t>(+f_rangeType)];
}

const char* EffectRange::GetSpriteName() const {
  const size_t sprite = f_ringMoveColorEnabled ? GetLook().moveSprite : GetLook().teamSprite;
  // The opponent's sprite is one further on: 2 is "circle_simple_player" and 3
  // "circle_simple_enemy". Sprites from 17 on have no such partner, and adding 1 would pick a
  // different ring.
  return SpriteNames[sprite + (f_myTeam || sprite >= FIRST_SPRITE_OF_BOTH_SIDES ? 0 : 1)];
}

void EffectRange::OnAwake() {
  SetName("EffectRange");
  for (engine::Ref<Sprite>* sprite : {&f_sprite, &f_nameSprite}) {
    *sprite = graphic()->AddSprite(this);
    (*sprite)->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
    (*sprite)->Hide();
  }
  DisableUpdate();
}

void EffectRange::SetRangeType(RangeType rangeType, bool myTeam) {
  f_rangeType = rangeType;
  f_myTeam = myTeam;
  f_ringMoveColorEnabled = Work().localSaveData->config.gameSpecialMoveCircleColorEnabled;
  // A closed ring only notes that its layout is out of date, and Open makes up for it.
  f_layoutSet = false;
  if (f_opened) SetLayout();
}

void EffectRange::SetLayout() {
  // Set first, because RoundOffEdgeOfCircle does nothing while this is false.
  f_layoutSet = true;
  f_sprite->SetData(GetSpriteName());
  f_sprite->SetDrawPriority(GetLook().drawPriority);
  f_sprite->SetShown(f_ringOutColorEnabled, "outline");
  for (size_t i = 0; i < CIRCLE_PARTS_NUM; ++i) f_sprite->SetShown(!f_lackeds.test(i), CirclePartsNames[i]);
  RoundOffEdgeOfCircle();
  if (GetLook().showGuide) {
    for (const char* position : GuidePositionNames) f_sprite->Hide({"special", position});
    f_nameSprite->SetData(SpriteNames[SPRITE_NAME_LABEL]);
  }
  f_nameSprite->Hide();
}

void EffectRange::SetPositionCenter(const Vector3& position) {
  f_sprite->SetPosition({position.x, CENTER_POSITION_OFFSET_Y, position.z});
}
void EffectRange::SetPositionCenterOffset(const Vector3& offset) { f_sprite->SetPositionOffset(offset); }
void EffectRange::SetSize(float size) {
  f_size = size;
  // The scale is 1 at a size of 9.5, so a size of 19 gives 2.
  f_sprite->SetScale({size / SCALE_RATE, 0, size / SCALE_RATE});
}
void EffectRange::SetRotation(float rotationY) {
  f_rotationY = rotationY;
  f_sprite->SetRotation({0, rotationY, 0});
}

void EffectRange::Open() {
  // Set even if the ring is open already, so that the next update without a running tween places
  // the guide name again.
  f_animating = true;
  if (f_opened) return;
  f_opened = true;
  if (!f_layoutSet) SetLayout();
  f_sprite->Show();
  f_sprite->PlayAnimation(f_ringMoveColorEnabled ? GetLook().moveAnimation : GetLook().teamAnimation);
  f_sprite->PlayTweenAnimation();
  // A blink or switch may have hidden these parts before the ring was last closed.
  ShowParts(true);
  EnableUpdate();
}

void EffectRange::Close() {
  if (!f_opened) return;
  f_opened = f_blinking = f_flashing = f_switching = false;
  f_sprite->Hide();
  f_nameSprite->Hide();
  DisableUpdate();
}

// Hides the "transform" part and not the sprite itself, so blinking does not interfere with the
// Show and Hide of Open and Close.
void EffectRange::ShowParts(bool shown) {
  f_sprite->SetShown(shown, "transform");
  f_nameSprite->SetShown(shown, "transform");
}

void EffectRange::OnUpdate() {
  if (f_animating && !f_sprite->IsTweenAnimating()) {
    f_animating = false;
    if (GetLook().showGuide) ShowGuideName();
  }
  // The order matters when several are active: the last call of ShowParts in a tick wins. If the
  // flash closes the ring, switching is already off when its turn comes.
  UpdateBlink();
  UpdateFlash();
  UpdateSwitch();
}

/// On the side of the rim that looks to the middle of the pitch.
void EffectRange::ShowGuideName() {
  const Vector3& center = f_sprite->GetPosition();
  // A rotation of 180 degrees swaps both directions. At x 10, z -5 an unrotated ring takes
  // "guide_lt", a rotated one "guide_rb". Keeper rings use only left and right.
  const bool turned = f_rotationY != 0, left = (center.x >= 0) != turned;
  int32_t position = left ? GUIDE_LEFT : GUIDE_RIGHT;
  if (f_rangeType != RangeType::Keeper) {
    const bool bottom = (center.z > 0) != turned;
    position = bottom ? (left ? GUIDE_LEFT_BOTTOM : GUIDE_RIGHT_BOTTOM) : (left ? GUIDE_LEFT_TOP : GUIDE_RIGHT_TOP);
  }
  const PartAddress anchor{"null_special", GuidePositionNames[static_cast<size_t>(position)]};
  const engine::SceneObject* object = f_sprite->GetGameObject(anchor);
  if (object == nullptr) return;
  f_nameSprite->SetPosition(object->position());
  f_nameSprite->SetRotation({0, object->eulerAngles().y, 0});
  // A name already on view is just moved; its animation does not start over.
  if (f_nameSprite->IsShown()) return;
  f_nameSprite->Show();
  // Looks use priorities from 3 to 8, so the added 256 puts a name above the rings of every look.
  f_nameSprite->SetDrawPriority(GetLook().drawPriority + SPECIAL_MOVE_TYPE_DRAW_PRIORITY);
  f_nameSprite->PlayAnimation(GetLook().guideAnimation);
  f_nameSprite->PlayTweenAnimation();
}

void EffectRange::Blink(bool blinked) {
  if (blinked == f_blinking) return;
  f_blinking = blinked;
  f_blinkTime = 0;
  ShowParts(true);
}
void EffectRange::UpdateBlink() {
  if (!f_blinking) return;
  // Each round of 12 ticks starts hidden: ticks 0 to 5 are dark, 6 to 11 visible.
  if (f_blinkTime % BLINK_TIME == BLINK_TIME / 2) ShowParts(true);
  else if (f_blinkTime % BLINK_TIME == 0) ShowParts(false);
  ++f_blinkTime;
}

void EffectRange::Flash() {
  f_flashing = true;
  f_flashTime = 0;
}
void EffectRange::UpdateFlash() {
  if (!f_flashing) return;
  // Undoes a dark half of a blink; the ring then closes on the sixteenth update, when the count is
  // 15.
  if (f_flashTime == 0) ShowParts(true);
  // Whoever opens it the next time wants to see it.
  if (f_flashTime++ == FLASH_TIME) Close();
}

// Repeating the current state is ignored, so new times take effect only after switching off and
// on. Two rings with a loop of 60 and delays of 0 and 30 take turns without a gap.
void EffectRange::Switch(bool switched, int32_t loopTime, int32_t delayTime) {
  if (switched == f_switching) return;
  f_switching = switched;
  f_switchTime = 0;
  f_switchLoopTime = loopTime;
  f_switchDelayTime = delayTime;
  ShowParts(false);
}
void EffectRange::UpdateSwitch() {
  if (!f_switching) return;
  if (f_switchDelayTime > 0) {
    --f_switchDelayTime;
    return;
  }
  // Tested before the show step, so the tick that completes a loop is also the first of the next
  // one.
  if (f_switchTime == f_switchLoopTime) f_switchTime = 0;
  if (f_switchTime == 0) ShowParts(true);
  else if (f_switchTime == SWITCH_TIME) ShowParts(false);
  ++f_switchTime;
}

void EffectRange::ChangeTeamColorSetting(bool activeMoveColor) {
  // A ring without a type has no look to choose from; SetRangeType reads the setting again anyway.
  if (f_rangeType == RangeType::None || activeMoveColor == f_ringMoveColorEnabled) return;
  f_ringMoveColorEnabled = activeMoveColor;
  if (!f_layoutSet) return;
  f_sprite->SetData(GetSpriteName());
  f_sprite->PlayAnimation(activeMoveColor ? GetLook().moveAnimation : GetLook().teamAnimation);
}
void EffectRange::ChangeOutColorSetting(bool activeOutColor) {
  if (f_rangeType == RangeType::None) return;
  f_ringOutColorEnabled = activeOutColor;
  if (f_layoutSet) f_sprite->SetShown(activeOutColor, "outline");
}

// The cut ring

int32_t EffectRange::ToSlice(float angle) const {
  // The parts turn with the sprite, so the angle is brought into the ring's own frame.
  if (f_rotationY != 0) angle += 180;
  if (angle >= 360) angle -= 360;
  else if (angle < 0) angle += 360;
  // Only one turn is wrapped above, so angles must not stray further. The remainder catches a tiny
  // negative angle that rounds to 360 and would give slice 16.
  return static_cast<int32_t>(angle / (360.0f / SLICE_NUM)) % SLICE_NUM;
}

void EffectRange::LackRangeCircle(float startAngle, float endAngle, bool partsVisibleChanged) {
  const int32_t end = ToSlice(endAngle);
  // Walks upwards and includes both ends, passing from 15 to 0: from 350 to 40 degrees it visits
  // 15, 0 and 1 and cuts parts 0 and 1. Exchanged angles would cut the other way round the ring.
  // The exit test stands at the end, so equal slices still cut one part.
  for (int32_t slice = ToSlice(startAngle);; slice = (slice + 1) % SLICE_NUM) {
    f_lackeds.set(PartOf(slice));
    if (partsVisibleChanged && f_layoutSet) f_sprite->Hide(CirclePartsNames[PartOf(slice)]);
    if (slice == end) break;
  }
  if (partsVisibleChanged) RoundOffEdgeOfCircle();
}
bool EffectRange::IsRangeCircleLacked(float angle) const { return f_lackeds.test(PartOf(ToSlice(angle))); }
void EffectRange::ResetRangeCircleLacked(bool partsVisibleChanged) {
  f_lackeds.reset();
  if (!partsVisibleChanged || !f_layoutSet) return;
  for (const char* part : CirclePartsNames) f_sprite->Show(part);
  RoundOffEdgeOfCircle();
}

// Gives each remaining part an image with ends that suit its neighbours. With only part 2 cut,
// part 1 takes image 1 and part 3 image 2; a part alone between two gaps takes 1 + 2 = 3.
void EffectRange::RoundOffEdgeOfCircle() {
  if (!f_layoutSet) return;
  for (size_t i = 0; i < CIRCLE_PARTS_NUM; ++i) {
    if (f_lackeds.test(i)) continue;
    const size_t next = f_lackeds.test((i + 1) % CIRCLE_PARTS_NUM) ? 1 : 0;
    // Adding the count first keeps the unsigned index from going below zero: part 0 looks at part
    // 7.
    const size_t previous = f_lackeds.test((i + CIRCLE_PARTS_NUM - 1) % CIRCLE_PARTS_NUM) ? 2 : 0;
    f_sprite->SetImage(CirclePartsSpriteNames[next + previous], CirclePartsNames[i]);
    f_sprite->SetImage(CirclePartsSpriteNames[next + previous], {"shadow", CirclePartsNames[i]});
  }
}

}  // namespace Orvane
