/*
 * Changes how the pitch looks: its masks, the see-through dithering, the goals, the effects on
 * lines and coats, the audience and the light. Parts are switched by name, and the names stand in
 * lists whose order matches the enums, so a change to one side needs the same change on the other.
 * The dither mask follows the camera on each update and writes to the materials only when a value
 * differs. Calls for goals run through ForGoals, which hands over the root and figure of each
 * chosen side.
 */
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/Mathf.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "match/play/Field.h"
#include "match/show/GroundEffects.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;

namespace {

// The place of a name is the place of its letter in MaskLook::parts, so both have nine entries.
constexpr std::array MaskNames{"filter_inside",           "filter_outside",    "filter_inside_penaltyarea",
                               "mask_inside_penaltyarea_0", "mask_inside_penaltyarea_1", "mask_inside_field",
                               "mask_outside_field",      "mask_t",            "mask_b"};

/// A letter for each name above: `S` shown, `H` hidden, `A` as the penalty area asks. Then how bright the goals are.
struct MaskLook {
  std::string_view parts;
  // 255 leaves the goals at full brightness, 95 dims them.
  int32_t goalGrey = 255;
};
// One row for each MaskMode in its order. KeeperMovement, the third, shows both "filter_inside"
// and "filter_outside", dims the goals and leaves "mask_t" and "mask_b" to the penalty area asked
// for. Tactics, the seventh, hides every part.
constexpr std::array<MaskLook, 8> MaskLooks{{{"HHHSHSHSS"}, {"HHHSHSHSS"}, {"SSHSHSHAA", 95}, {"HHHHSHHAA"},
                                             {"SSHHHHHHH", 95}, {"SSHHHHHSS", 95}, {"HHHHHHHHH"}, {"SSSSHSSSS"}}};

constexpr std::array LineEffectNames{"field_line_t", "field_line_b", "field_line_out", "penalty_area_line_t",
                                     "penalty_area_line_b"};
// The order is not a slip of counting: place 0 is the top coat and shows part "2", place 1 is the
// bottom coat and shows part "1".
constexpr std::array CoatNameEffectNames{"2", "1"};
constexpr std::array GoalAnimationNames{"animation_00", "animation_01", "animation_02"};
constexpr PartAddress DitherTargets[] = {{"object", "ground"}, {"shadow", "ground"}, "audience_0", {"people", "audience_0"}};

constexpr const char* DITHER_ENABLE = "_DitherMaskEnableCamera";
// How far ahead of the camera its line of sight is followed when looking for the edge of the area.
constexpr float VIEW_LENGTH = 200;

/// One part of a list, or all of it for -1.
template <class Names>
void SetShown(GraphicObject& object, const Names& names, int32_t index, bool shown) {
  // Parts that are not chosen keep their state, and an index beyond the list changes nothing.
  for (size_t i = 0; i < names.size(); ++i)
    if (index == -1 || index == static_cast<int32_t>(i)) object.SetShown(shown, names[i]);
}

}  // namespace

void Field::ShowOhajikiGroundEffect() { f_ohajikiGroundEffect->Open(); }
void Field::HideOhajikiGroundEffect() { f_ohajikiGroundEffect->Close(); }

// Masks

void Field::SetMaskMode(MaskMode maskMode, PenaltyArea penaltyArea) {
  // Stored even if it lies outside the table. In that case the return below keeps the parts and
  // goal colours as they were.
  f_maskMode = maskMode;
  if (maskMode < MaskMode::None || maskMode >= MaskMode::Num) return;
  const MaskLook& look = MaskLooks[static_cast<size_t>(+maskMode)];
  for (size_t i = 0; i < MaskNames.size(); ++i) {
    // Only `A` uses this, and only "mask_t" and "mask_b" carry that letter, so calling all the
    // others Bottom has no effect.
    const PenaltyArea area = MaskNames[i] == std::string_view("mask_t") ? PenaltyArea::Top : PenaltyArea::Bottom;
    // For KeeperMovement with Top, "mask_t" is shown and "mask_b" hidden; with `All` both are
    // shown.
    const bool shown = look.parts[i] == 'S' || (look.parts[i] == 'A' && (penaltyArea == area || penaltyArea == PenaltyArea::All));
    f_fieldMaskModel->SetShown(shown, MaskNames[i]);
  }
  SetColorOfGoal({look.goalGrey, look.goalGrey, look.goalGrey});
}

void Field::WriteDitherMask(const char* property, float value) {
  for (const PartAddress& target : DitherTargets) f_fieldModel->SetMaterialPropertyOfFloat(property, value, 0, target);
}
void Field::EnableFieldDitherMask() {
  // Noted before the check, so that a call during loading is not lost: the build reads this flag
  // and calls again.
  f_fieldDitherMaskEnabled = true;
  if (!f_ditherMask) return;
  if (!f_ditherMask->enabled) WriteDitherMask(DITHER_ENABLE, 1);
  f_ditherMask->enabled = true;
  // Brings the distance up to date at once instead of on the next update, provided that the camera
  // has moved since the last calculation.
  UpdateFieldDitherMask();
}
void Field::DisableFieldDitherMask() {
  f_fieldDitherMaskEnabled = false;
  if (!f_ditherMask) return;
  f_ditherMask->enabled = false;
  // Written even if the mask was already off, because new materials may hold another value.
  WriteDitherMask(DITHER_ENABLE, 0);
}
void Field::SetFieldDitherMaskSize(float size) {
  size = std::max(size, 0.0f);
  if (!f_ditherMask || size == f_ditherMask->size) return;
  f_ditherMask->size = size;
  WriteDitherMask("_DitherMaskSize", size);
}
void Field::SetFieldDitherMaskNear(float near) {
  near = std::max(near, 0.0f);
  // Compared after clamping. UpdateFieldDitherMask comes here whenever the camera moves, and an
  // unchanged distance costs no material writes.
  if (!f_ditherMask || near == f_ditherMask->near) return;
  f_ditherMask->near = near;
  WriteDitherMask("_DitherMaskDistanceNear", near);
}

void Field::UpdateFieldDitherMask() {
  if (!f_ditherMask || !f_ditherMask->enabled) return;
  DitherMask& mask = *f_ditherMask;
  // Keeps the camera while it is shown; otherwise takes the first shown one that draws the
  // background layer.
  if (mask.camera == nullptr || !mask.camera->IsShown()) {
    const std::vector<Camera*> cameras = graphic()->GetCameraList(Define::RENDER_LAYER_BG);
    const auto shown = std::ranges::find_if(cameras, &Camera::IsShown);
    mask.camera = shown == cameras.end() ? nullptr : *shown;
  }
  // With no camera shown, the materials keep their last values.
  if (mask.camera == nullptr) return;
  const Vector3 position = mask.camera->GetPositionByAbsolute(), forward = mask.camera->GetForward();
  if (position == mask.lastCameraPosition && forward == mask.lastForward) return;
  mask.lastCameraPosition = position;
  mask.lastForward = forward;

  const engine::Rect& area = mask.area;
  float near = 0;
  // Above the area near stays 0. Outside of it, near becomes the distance to the first edge in the
  // line of sight.
  if (position.x < area.x || position.x > area.xMax() || position.z < area.y || position.z > area.yMax()) {
    // The height is dropped when crossings are sought, so a camera tilted downwards reaches less
    // far along the ground.
    const Vector3 end = position + forward * VIEW_LENGTH;
    const Vector3 leftTop{area.x, 0, area.y}, leftBottom{area.x, 0, area.yMax()};
    const Vector3 rightTop{area.xMax(), 0, area.y}, rightBottom{area.xMax(), 0, area.yMax()};
    bool found = false;
    for (const auto& [a, b] :
         {std::pair{leftTop, leftBottom}, {leftTop, rightTop}, {rightTop, rightBottom}, {leftBottom, rightBottom}}) {
      const Vector3 crossing = Mathf::CalcIntersectionLineAndLine({position.x, 0, position.z}, {end.x, 0, end.z}, a, b);
      // A zero vector is taken as no crossing.
      if (crossing == Vector3()) continue;
      // Measured from the real height of the camera. For an area from -30 to 30 and a camera at
      // (0, 10, -50) looking along +z, the edges are crossed at z = -30 and z = 30, giving 22.4
      // and 80.6, and near becomes 22.4.
      const float distance = Vector3::Distance(position, crossing);
      // The first crossing replaces the starting 0, which would otherwise win every comparison.
      near = found ? std::min(near, distance) : distance;
      found = true;
    }
  }
  // Never more than the distance from the camera to the origin. Without a crossing it is 0.
  SetFieldDitherMaskNear(std::min(near, position.Length()));
}

// Goals

template <class F>
void Field::ForGoals(Goal goal, F f) const {
  if (goal != Goal::Top) f(*f_goalModels[ROOT_BOTTOM], *f_goalModels[FIGURE_BOTTOM]);
  if (goal != Goal::Bottom) f(*f_goalModels[ROOT_TOP], *f_goalModels[FIGURE_TOP]);
}
void Field::ShowGoal(Goal goal) {
  // Only the root is switched, as the figure hangs on it.
  ForGoals(goal, [](Model& root, Model&) { root.Show(); });
}
void Field::HideGoal(Goal goal) {
  ForGoals(goal, [](Model& root, Model&) { root.Hide(); });
}
void Field::SetGoalDitherMask(Goal goal, bool enabled) {
  // Works on the material of the figure alone and is independent of the mask of the field.
  ForGoals(goal, [enabled](Model&, Model& figure) { figure.SetMaterialPropertyOfFloat(DITHER_ENABLE, enabled ? 1 : 0, 0); });
}
void Field::SetAlphaGoal(Goal goal, float alpha) {
  ForGoals(goal, [alpha](Model&, Model& figure) { figure.SetAlpha(std::clamp(alpha, 0.0f, 1.0f)); });
}
void Field::ShakeGoal(Goal goal, GoalShakeType type) {
  // The type is the index of the animation, so it must be one of the three values. The sounds
  // below are played once, even when both goals shake.
  ForGoals(goal, [type](Model&, Model& figure) { figure.PlayAnimation(GoalAnimationNames[static_cast<size_t>(+type)]); });
  if (type == GoalShakeType::Midium) SOUND::SE().PLAY(Define::SE::BlowOff);
  if (type == GoalShakeType::Small) SOUND::SE().PLAY(Define::SE::GoalNet);
}
void Field::SetColorOfGoal(const Color& color) {
  // Goes through roots and figures alike, always for the part "goal".
  for (const engine::Ref<Model>& goal : f_goalModels) goal->SetColor(color, "goal");
}

// Pitch

void Field::SetColorOfField(const Color& color) { f_fieldModel->SetColor(color); }
void Field::MoveColorOfField(const Color& color, const MoveTiming& timing) { f_fieldModel->MoveColor(color, timing); }
void Field::ShowLineEffect(LineEffect lineEffect) { SetShown(*f_lineEffectModel, LineEffectNames, +lineEffect, true); }
void Field::HideLineEffect(LineEffect lineEffect) { SetShown(*f_lineEffectModel, LineEffectNames, +lineEffect, false); }
void Field::ShowCoatNameEffect(Coat coat) { SetShown(*f_coatNameEffectSprite, CoatNameEffectNames, +coat, true); }
void Field::HideCoatNameEffect(Coat coat) { SetShown(*f_coatNameEffectSprite, CoatNameEffectNames, +coat, false); }

void Field::SetAudienceStatus(AudienceStatus audienceStatus) {
  // Remembered first, since the parts exist only after loading; the build calls this again with
  // the stored value.
  f_audienceStatus = audienceStatus;
  if (!f_ready) return;
  f_fieldModel->SetShown(audienceStatus != AudienceStatus::Silent, "onomatope_0");
  f_fieldModel->SetShown(audienceStatus == AudienceStatus::Excitement, "onomatope_1");
}

void Field::InitLight() {
  engine::SceneObject* node = f_fieldModel->GetGameObject("light");
  // The light is made for the first field that has the node. Later loads keep it, and without a
  // node or an earlier light there is nothing to set up.
  if (f_light == nullptr && node != nullptr) {
    f_light = graphic()->AddLight(this, node);
    f_light->SetName("light");
  }
  if (f_light == nullptr) return;
  // Cleared first, so that a repeated build ends with exactly the layers listed here.
  f_light->ClearRenderLayer();
  for (const int32_t layer : {Define::RENDER_LAYER_BG, Define::RENDER_LAYER_CHARACTER, Define::RENDER_LAYER_OBJECT,
                              Define::RENDER_LAYER_3D, Define::RENDER_LAYER_GROUND, Define::RENDER_LAYER_CHARACTER_FOCUS}) {
    f_light->AddRenderLayer(layer);
  }
}
Light* Field::GetLight() const { return f_light; }
Vector3 Field::GetLightRotation() const { return f_light == nullptr ? Vector3() : f_light->GetRotationByAbsolute(); }

}  // namespace Orvane
