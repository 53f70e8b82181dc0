/*
 * Shows hint balloons that follow a point on the pitch and swing above or below it. The base class
 * owns the sprites, the open state and the clock, while the derived classes choose which sprite is
 * shown and how it moves. Data is set first and Open then shows it through OnOpen and ShowSprite;
 * from there OnUpdate advances the clock and OnAnimationUpdate moves the sprites until Close stops
 * the updates. The hook position is stored as it appears on screen, so a turned view is already
 * included.
 */
#include "match/hud/Balloons.h"

#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Vector3;

namespace {

// Indexed by MedalBalloon::GuideType, so the order has to match. The fourth entry keeps the
// indices aligned but is not shown itself: the combined type switches between the sprites of
// PassRecieve and PassCombo.
constexpr std::array MedalPrefabNames{
    "MenuPrefabs/Effects/effect_game_balloon_pass_0",       "MenuPrefabs/Effects/effect_game_balloon_pass_2",
    "MenuPrefabs/Effects/effect_game_balloon_pass_1",       "MenuPrefabs/Effects/effect_game_balloon_pass_1",
    "MenuPrefabs/Effects/effect_game_balloon_special_0",    "MenuPrefabs/Effects/effect_game_balloon_ok_0",
    "MenuPrefabs/Effects/effect_game_balloon_throwing_0",   "MenuPrefabs/Effects/effect_game_balloon_comboshoot"};
// Indexed by HookPosition: Top is "t", Bottom is "b".
constexpr std::array HookPartsNames{"t", "b"};

constexpr int32_t ANIMATION_STEP = 6, ANIMATION_STEP_SPECIAL_MOVE = 10;
constexpr float ADD_POSITION_Y = 2.0f / 3.0f, SPECIAL_MOVE_ADD_POSITION_Y = 0.4f, BASE_POSITION_Y = 18;

// Names and colours are both indexed by the special move type and must stay in the same order.
constexpr std::array SpecialMoveTextNames{"text_shoot", "text_dribble", "text_block", "text_keeper"};
const std::array SpecialMoveTextColors{Color(255, 128, 160), Color(160, 180, 255), Color(180, 255, 160), Color(255, 180, 100)};
const Color COLOR_BALLOON_GRAY(160, 160, 160);
constexpr float SPECIAL_MOVE_ALPHA_GRAY = 148.0f / 255.0f;

}  // namespace

void FieldObjectBalloon::OnStart() { DisableUpdate(); }

void FieldObjectBalloon::OnUpdate() { OnAnimationUpdate(++f_animationTime); }

void FieldObjectBalloon::OnUpdateBeforeRender() {
  if (IsExited()) return;
  // When the point has no menu position, the sprites keep their last place.
  if (const auto position = ToMenuPosition(f_rootPosition))
    for (const auto& sprite : f_sprites) sprite->SetPosition(*position);
}

void FieldObjectBalloon::Open(bool force) {
  if (force || !f_opened) {
    f_opened = true;
    OnOpen();
  }
  EnableUpdate();
}

void FieldObjectBalloon::Close() {
  if (!f_opened) return;
  f_opened = false;
  OnClose();
  DisableUpdate();
}

void FieldObjectBalloon::Rotate(bool rotated) {
  if (rotated == f_rotated) return;
  // The stored side is already the shown one, so it has to be flipped here; later data passes
  // through ToShown, which reads f_rotated. An open balloon is then forced open to show its other
  // hook.
  f_hookPosition = f_hookPosition == HookPosition::Top ? HookPosition::Bottom : HookPosition::Top;
  f_rotated = rotated;
  ShowSprite(-1);
  if (f_opened) Open(true);
}

void FieldObjectBalloon::ResetAnimationTime() {
  f_animationTime = 0;
  if (f_opened) OnOpen();
}

bool FieldObjectBalloon::Covers(const Vector3& menuPosition, const engine::Vector2& size) const {
  if (!f_opened) return false;
  const PartAddress plate{"balloon", HookPartsNames[static_cast<size_t>(+f_hookPosition)]};
  return std::ranges::any_of(f_sprites, [&](const engine::Ref<MenuSprite>& sprite) {
    if (!sprite->IsShown()) return false;
    const Vector3 way = sprite->GetPositionByAbsolute(plate) - menuPosition;
    // Two boxes overlap when their centres are closer than half the sum of their sizes on both
    // axes. A plate 100 wide and words 60 wide reach 80: 79 apart they overlap, at exactly 80 they
    // only touch and do not count.
    const engine::Vector2 reach = (sprite->GetSize(plate) + size) / 2;
    return std::abs(way.x) < reach.x && std::abs(way.y) < reach.y;
  });
}

FieldObjectBalloon::HookPosition FieldObjectBalloon::ToShown(HookPosition hookPosition) const {
  // Unrotated, Top stays Top and Bottom stays Bottom; rotated, they change places.
  return (hookPosition == HookPosition::Top) == f_rotated ? HookPosition::Bottom : HookPosition::Top;
}

void FieldObjectBalloon::CreateSprites(std::span<const char* const> layouts) {
  for (const char* layout : layouts) {
    MenuSprite* sprite = f_sprites.emplace_back(graphic()->AddMenuSprite(this));
    sprite->SetData(layout);
    sprite->Hide();
  }
}

void FieldObjectBalloon::ShowSprite(int32_t index) {
  for (const auto& sprite : f_sprites) sprite->Hide();
  // Everything is hidden by now, so a type of None, which is -1, ends here with an empty balloon.
  if (index < 0 || index >= std::ssize(f_sprites)) return;
  MenuSprite& sprite = *f_sprites[static_cast<size_t>(index)];
  const auto hook = static_cast<size_t>(+f_hookPosition);
  // Where values are shown, what somebody can do comes before them.
  const bool values = Playing().enabledCharacterBalloon;
  sprite.SetRenderLayer(values ? Define::RENDER_LAYER_SUBSCREEN : Define::RENDER_LAYER_UI);
  sprite.SetDrawPriority(values ? Define::DRAW_PRIORITY_CHARACTER_MEDAL_DETAIL + 1
                                : Define::DRAW_PRIORITY_GUIDE_BALLOON_SPECIAL_MOVE);
  sprite.Show();
  sprite.Show(HookPartsNames[hook]);
  sprite.PlayTweenAnimation(HookPartsNames[hook]);
  sprite.Hide(HookPartsNames[1 - hook]);
}

void FieldObjectBalloon::Bob(MenuSprite& sprite, int32_t time, int32_t step, float stepHeight) {
  const int32_t k = time % step;
  // For a step of 6 the factor runs 1, 2, 3, 2, 1, 0. With a height of 2/3 the distance peaks at
  // 18 + 2 = 20 and returns to 18. Ten ticks at 0.4 peak at the same 20, only more slowly. The
  // lower hook gets the mirrored value.
  const float y = BASE_POSITION_Y + stepHeight * static_cast<float>(k < step / 2 ? k + 1 : step - 1 - k);
  sprite.SetPosition({0, y, 0}, HookPartsNames[0]);
  sprite.SetPosition({0, -y, 0}, HookPartsNames[1]);
}

// The ball

void BallBalloon::OnMenuSpriteCreate() {
  // The same layout is loaded twice, once for Pass and once for Throw, so that the guide type can
  // serve as the sprite index.
  CreateSprites(std::array{PREFAB_NAME, PREFAB_NAME});
  for (const GuideType type : {GuideType::Pass, GuideType::Throw}) {
    MenuSprite& sprite = *f_sprites[static_cast<size_t>(type)];
    sprite.SetShown(type == GuideType::Pass, "pass");
    sprite.SetShown(type == GuideType::Throw, "throwing");
  }
}

void BallBalloon::SetData(GuideType guideType, HookPosition hookPosition) {
  f_guideType = guideType;
  f_hookPosition = ToShown(hookPosition);
}

void BallBalloon::OnAnimationUpdate(int32_t animationTime) {
  for (const auto& sprite : f_sprites) Bob(*sprite, animationTime, ANIMATION_STEP, ADD_POSITION_Y);
}

// Characters

std::span<const char* const> MedalBalloon::PrefabNames() { return MedalPrefabNames; }
void MedalBalloon::OnMenuSpriteCreate() { CreateSprites(MedalPrefabNames); }

bool MedalBalloon::SetData(GuideType guideType, HookPosition hookPosition, Color color) {
  const HookPosition shown = ToShown(hookPosition);
  // Changes add up until Open clears the flag. Setting the same data again before opening
  // therefore does not lose an earlier change.
  f_changed = f_changed || guideType != f_guideType || shown != f_hookPosition || color != f_color;
  f_guideType = guideType;
  f_hookPosition = shown;
  f_color = color;
  return f_changed;
}

void MedalBalloon::Open(Define::SpecialMoveType specialMoveType) {
  // The base call has to come first: it picks the sprite, and ShowMove below then fills in its
  // text and colour.
  FieldObjectBalloon::Open(f_changed);
  f_changed = false;
  bool* flag = f_animationFlags.At(specialMoveType);
  if (f_guideType != GuideType::SpecialMove || flag == nullptr) return;
  *flag = true;
  // Finds the highest type that is set, not the one just added. With flags 0 and 2 set, rend -
  // last is 3, so type 2 is shown. The search cannot fail, as one flag was set just above.
  const auto last = std::find(f_animationFlags.values.rbegin(), f_animationFlags.values.rend(), true);
  ShowMove(static_cast<int32_t>(f_animationFlags.values.rend() - last) - 1);
}

void MedalBalloon::OnOpen() {
  const int32_t max = CalcAnimationTimeMax();
  const bool both = f_guideType == GuideType::PassComboAndPassRecieve;
  // With a length of 30, ticks 0 to 29 show PassRecieve and 30 to 59 show PassCombo, then it
  // starts over.
  ShowSprite(!both ? +f_guideType : +(f_animationTime % (2 * max) < max ? GuideType::PassRecieve : GuideType::PassCombo));
}

void MedalBalloon::OnClose() {
  ShowSprite(-1);
  // The gathered moves belong to one opening; the next one starts with none.
  f_animationFlags = {};
}

void MedalBalloon::OnAnimationUpdate(int32_t animationTime) {
  const int32_t max = CalcAnimationTimeMax();
  if (f_guideType == GuideType::PassComboAndPassRecieve && animationTime % max == 0) OnOpen();
  if (f_guideType == GuideType::SpecialMove && animationTime % max == 0) {
    constexpr int32_t NUM = +Define::SpecialMoveType::Num;
    // Looks for the next gathered move in a circle and leaves out the current one. From type 2 of
    // four it tries 3, 0 and 1. If no other flag is set, the present text stays.
    for (int32_t next = f_animationIndex + 1; next < f_animationIndex + NUM; ++next) {
      if (!f_animationFlags.values[static_cast<size_t>(next % NUM)]) continue;
      ShowMove(next % NUM);
      break;
    }
  }
  for (int32_t i = 0; i < +GuideType::Num; ++i) {
    MenuSprite& sprite = *f_sprites[static_cast<size_t>(i)];
    if (!sprite.IsShown()) continue;
    sprite.SetAnimationFrame(animationTime % max);
    // The types after SpecialMove get their animation frame but no bobbing.
    if (i == +GuideType::SpecialMove) Bob(sprite, animationTime, ANIMATION_STEP_SPECIAL_MOVE, SPECIAL_MOVE_ADD_POSITION_Y);
    else if (i < +GuideType::SpecialMove) Bob(sprite, animationTime, ANIMATION_STEP, ADD_POSITION_Y);
  }
}

void MedalBalloon::ShowMove(int32_t specialMoveType) {
  f_animationIndex = specialMoveType;
  const auto index = static_cast<size_t>(specialMoveType);
  const bool gray = f_color == Color::Gray;
  MenuSprite& sprite = *f_sprites[static_cast<size_t>(GuideType::SpecialMove)];
  sprite.SetImage(SpecialMoveTextNames[index], "special");
  for (const char* part : {"balloon", "tail"})
    sprite.SetColor(gray ? COLOR_BALLOON_GRAY : SpecialMoveTextColors[index], part);
  sprite.SetAlpha(gray ? SPECIAL_MOVE_ALPHA_GRAY : 1, "special");
}

// The length of the first sprite sets the rhythm for all types. At least 1, because callers take
// the remainder by it.
int32_t MedalBalloon::CalcAnimationTimeMax() const { return std::max(f_sprites[0]->GetAnimationFrameMax(), 1); }

}  // namespace Orvane
