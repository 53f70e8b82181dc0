/*
 * Plays the movie of a draw, from the boxes it shows to the ball that the player kicks. SetData
 * must come first, for loading and building read the draw through the pointers it stores.
 * CreateRootEffect then sets the stage, hooks the ball to it and hides what this draw lacks. While
 * the movie plays, labels of the timeline arrive in OnReceiveParam and start sounds, change chips
 * or skip ahead. At the loop "tap" the ball takes touches, OnUpdate follows the finger, and
 * KickBall sets the flag that turns the answers of OnLooping and OnLoopEnd around.
 */
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Model.h"
#include "masterdata/Gachas.h"
#include "match/clips/BaseClipSound.h"
#include "screens/gacha/GachaClip.h"
#include "ui/Menu.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace Orvane {

using Define::GachaShootBallType;
using GimmickType = GachaClipPlayer::GimmickType;

namespace {

constexpr std::string_view ROOT_EFFECT = "ModelPrefabs/Gachas/effect_gacha_movie_0",
                           RARITY = "ModelPrefabs/Gachas/effect_gacha_movie_rarity",
                           BALL = "ModelPrefabs/Gachas/effect_gacha_ball_";
// In the order of Box: FindBox turns an index into a Box and other methods index by Box, so a name
// put in the wrong place moves textures and lights to another chip.
constexpr std::string_view BOX_NAMES[] = {"chip_01", "chip_02", "chip_03", "chip_04", "chip_05",     "chip_06", "chip_07",
                                          "chip_08", "chip_09", "chip_10", "chip_01_hit", "chip_51", "chip_52"};
// Indexed by GimmickType, both for showing a part and for asking later whether it is shown.
constexpr std::string_view GIMMICK_NAMES[] = {"chance_tire_strap_0", "chance_tire_strap_1", "chance_ball_0"};
// Parts of the ball
constexpr std::string_view AIMED = "ball_program_rotation", SPINNING = "ball_program_transform";
// The same address enables the hit test in OnLoopStart and is asked in IsTouchedBall, so the two
// have to agree.
constexpr PartAddress TOUCHED{std::string_view("ball"), AIMED};
constexpr std::string_view LOOP_TAP = "tap";
/// In view units.
constexpr float SWIPE_MIN = 10;
// Turn added to the ball per update. Held down, it goes 0.25, 0.375, 0.5625 and so on, and meets
// the limit of 50 at the fourteenth growth.
constexpr float SPIN_START = 0.25f, SPIN_GROWTH = 1.5f, SPIN_MAX = 50;
/// The first three designs are for everyday.
constexpr int32_t PLAIN_DESIGNS = 3;

struct BallKind {
  GachaShootBallType type;
  std::string_view name;
};
constexpr BallKind BALL_KINDS[] = {{GachaShootBallType::Normal, "normal"}, {GachaShootBallType::Power, "power"}, {GachaShootBallType::Fire, "fire"},
                                   {GachaShootBallType::Ice, "ice"},       {GachaShootBallType::Thunder, "thunder"}};

// A type that the table lacks counts as normal, for the prefab as well as for the shooting sound.
std::string_view NameOf(GachaShootBallType type) {
  const auto* kind = std::ranges::find(BALL_KINDS, type, &BallKind::type);
  return kind != std::end(BALL_KINDS) ? kind->name : BALL_KINDS[0].name;
}

GachaBoxDesign DrawPlainDesign() {
  // The remainder keeps the result to the designs numbered 0, 1 and 2, provided that the random
  // number is not negative.
  return GachaBoxDesign(Random::NextInt(std::numeric_limits<int32_t>::max(), 0) % PLAIN_DESIGNS);
}

/// Degrees from the x axis toward the y axis, from 0 on.
float AngleOf(const engine::Vector3& way) {
  // atan2 gives -180 to 180, so the lower half is moved up by a full turn: straight down is -90
  // and becomes 270.
  const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  return angle < 0 ? angle + 360 : angle;
}

}  // namespace

// Only the addresses of the two infos are kept, so the caller's objects must outlive this player's
// use of them. The designs are copied.
void GachaClipPlayer::SetData(const GachaInfo& gachaInfo, const std::vector<GachaBoxDesign>& gachaBoxDesignList,
                              const GachaEffectInfo& gachaEffectInfo) {
  f_gachaInfo = &gachaInfo;
  f_gachaEffectInfo = &gachaEffectInfo;
  f_numOutputGachaBoxes = static_cast<int32_t>(gachaBoxDesignList.size());
  f_prefabNameRootEffect = ROOT_EFFECT;
  // One box with tricks gives "timeline_gacha_0_01_2"; several boxes without tricks give
  // "timeline_gacha_0_10_1".
  f_timelineName = engine::FormatText("Timelines/Gachas/timeline_gacha_0_{0}_{1}", f_numOutputGachaBoxes == 1 ? "01" : "10",
                                      gachaEffectInfo.trickEnabled ? 2 : 1);
  f_shownLinework = false;
  for (int32_t box = 0; box < +Box::Num; ++box) {
    GachaBoxDesign& design = f_gachaBoxDesigns[static_cast<size_t>(box)];
    // With three designs in the list, the first three boxes take them and the others get plain
    // ones by chance. The hit box copies the first, which the loop has filled by then.
    if (box < f_numOutputGachaBoxes && box <= +Box::Chip_10) design = gachaBoxDesignList[static_cast<size_t>(box)];
    else design = Box(box) == Box::Chip_01_Hit ? f_gachaBoxDesigns.front() : DrawPlainDesign();
  }
}

void GachaClipPlayer::SetWipe(Wipe* wipe) {
  constexpr int32_t DRAW_PRIORITY = 1600;
  BaseClipPlayer::SetWipe(wipe);
  // The wipe may be null, which leaves the player without one.
  if (wipe != nullptr) wipe->SetDrawPriority(DRAW_PRIORITY);
}

// The place in BOX_NAMES is the value of the box. An unknown name falls back to the first chip
// instead of failing.
GachaClipPlayer::Box GachaClipPlayer::FindBox(std::string_view partsName) {
  const auto* found = std::ranges::find(BOX_NAMES, partsName);
  return found != std::end(BOX_NAMES) ? Box(found - BOX_NAMES) : Box::Chip_01;
}

// Reads what the stage shows at this moment, so a gimmick that CreateRootEffect hid stays silent
// too. Before the stage is built the answer is no.
bool GachaClipPlayer::IsGimmickEntered(GimmickType gimmickType) const {
  return f_clipRootEffect != nullptr && f_clipRootEffect->IsShown(GIMMICK_NAMES[+gimmickType]);
}

// Building

std::string GachaClipPlayer::GetChipTextureName(GachaBoxDesign design) const {
  // Design values count from 0 and files from 1: box ID 12 with the design of value 0 gives
  // "Chips/0012/gacha_model_01".
  return engine::FormatText("Textures/Gachas/Chips/{0:D4}/gacha_model_{1:D2}", f_gachaInfo->boxID, +design + 1);
}

// The chips of every design are loaded, not just the drawn ones, because SetData also gives random
// designs to boxes beyond the list. The ball's name is put together as in CreateBall, which needs
// this very prefab.
void GachaClipPlayer::OnLoad() {
  resourceLoader()->LoadRsPrefab(std::string(BALL) + std::string(NameOf(f_gachaEffectInfo->shootBallType)), this);
  resourceLoader()->LoadRsPrefab(RARITY, this);
  for (int32_t design = 0; design < +GachaBoxDesign::Num; ++design)
    resourceLoader()->LoadRsTexture(GetChipTextureName(GachaBoxDesign(design)), this);
}

// The base has to run first, since it makes the root effect that the reference below is bound to.
void GachaClipPlayer::CreateRootEffect() {
  BaseClipPlayer::CreateRootEffect();
  Model& stage = *f_clipRootEffect;
  // Home and its figures stand in the same world.
  stage.SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  // Hidden on the stage, because the ball that is touched and kicked is a model of its own, hooked
  // on by CreateBall.
  stage.Hide(AIMED);
  stage.Show({"normal", "chip_01_hit"});
  stage.Hide({"gold", "chip_01_hit"});
  CreateBall();
  using TireStrap = GachaEffectInfo::TireStrap;
  // What is set here is also what IsGimmickEntered reads when the timeline wants to play a
  // gimmick's sound.
  const auto enter = [&stage](GimmickType type, bool shown) { stage.SetShown(shown, GIMMICK_NAMES[+type]); };
  enter(GimmickType::Ball, f_gachaEffectInfo->crossBallShowed);
  enter(GimmickType::TireStrap1, f_gachaEffectInfo->tireStrapsShowed[TireStrap::A]);
  enter(GimmickType::TireStrap2, f_gachaEffectInfo->tireStrapsShowed[TireStrap::B]);
  // A single one is hit among ten.
  for (int32_t box = 0; box <= +Box::Chip_10; ++box)
    stage.SetShown(f_numOutputGachaBoxes == 1 || box < f_numOutputGachaBoxes, BOX_NAMES[box]);
}

void GachaClipPlayer::CreateBall() {
  f_ballModel = graphic()->AddModel(this);
  f_ballModel->SetData(std::string(BALL) + std::string(NameOf(f_gachaEffectInfo->shootBallType)));
  // The ball hangs on a node of the stage, so the root effect must exist before this is called.
  f_ballModel->Hook(f_clipRootEffect->GetGameObject("null_ball"));
  f_ballModel->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  f_ballModel->PlayAnimation("wait");
}

/// Light around the boxes tells what they may hold.
void GachaClipPlayer::CreateSubSprite() {
  for (int32_t box = 0; box < +Box::Num; ++box) {
    Model* light = graphic()->AddModel(this);
    light->SetData(RARITY);
    light->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
    // All rarities go dark first, and the one of the design is lit below. The other way round
    // nothing would be left.
    light->Hide("rarity_*");
    engine::SceneObject* place = f_clipRootEffect->GetGameObject({"null_rarity", BOX_NAMES[box]});
    // A box without a node for its light keeps the model, but hidden.
    place != nullptr ? light->Hook(place) : light->Hide();
    // In a single draw just the first chip and its hit copy show their real design. The others get
    // a fresh plain one, so their light promises nothing.
    const bool drawn = f_numOutputGachaBoxes > 1 || Box(box) == Box::Chip_01 || Box(box) == Box::Chip_01_Hit;
    const GachaBoxDesign design = drawn ? f_gachaBoxDesigns[static_cast<size_t>(box)] : DrawPlainDesign();
    light->Show("rarity_" + engine::ToText(+design + 1));
    // Chips start with the look of design A whatever they hold. The label "change_gold" puts on
    // the true one.
    SetChipTexture(Box(box), GachaBoxDesign::A);
  }
}

void GachaClipPlayer::SetChipTexture(Box box, GachaBoxDesign design) {
  // Replaces the picture on the named chip only, so neighbours with the same design are untouched.
  f_clipRootEffect->SetMaterialPropertyOfTexture("_MainTex", GetChipTextureName(design), 0, {"chip", BOX_NAMES[+box]});
}

void GachaClipPlayer::BindObjects() {
  BaseClipPlayer::BindObjects();
  // The track "wipe" is bound only if there is both a wipe and a camera for the UI.
  if (f_wipe != nullptr && Work().cameras[Define::CAMERA_UI] != nullptr)
    f_timelinePlayer->Bind("wipe", f_wipe->GetGameObject(Wipe::Type::Gacha), false);
}

// What the timeline says

void GachaClipPlayer::OnReceiveParam(Label label, int32_t value) {
  // Labels that come in any other phase are dropped, sounds included.
  if (GetPhase() != PHASE_PLAY) return;
  /// The rest of the label, if it begins like this.
  const auto after = [&label](std::string_view beginning) {
    // Empty stands for "does not begin like this" and also for "nothing follows"; the callers
    // below treat both as no match.
    return label.starts_with(beginning) ? std::string_view(label).substr(beginning.size()) : std::string_view();
  };
  const auto playIf = [this, value](bool heard) {
    if (heard) f_baseClipSound->PlaySE(value);
  };
  // Takes the number as text, so "07" asks for "chip_07". A number without a box is answered for
  // the first chip, as FindBox falls back to it.
  const auto isPlain = [this](std::string_view number) {
    return +f_gachaBoxDesigns[static_cast<size_t>(FindBox("chip_" + std::string(number)))] < +GachaBoxDesign::C;
  };
  if (label == "sound") {
    playIf(true);
  } else if (label == "scene_change") {
    f_scene = Scene(value);
    if (f_scene == Scene::ChipLineup) GatherBoxes();
  } else if (label == "skip") {
    f_skipEnabled = true;
  } else if (label == "scene_skip") {
    // A single draw ignores this label. With five boxes the value 4 is ignored too, and 5 jumps to
    // the menu.
    if (f_numOutputGachaBoxes == 1 || value < f_numOutputGachaBoxes) return;
    f_scene = Scene::MenuIn;
    Skip();
  } else if (label == "change_gold") {
    // The value 7 becomes "chip_07", and that chip changes from design A to what was drawn.
    const Box box = FindBox(engine::FormatText("chip_{0:D2}", value));
    SetChipTexture(box, f_gachaBoxDesigns[static_cast<size_t>(box)]);
    // In a single draw the hit copy has to change along with the first chip, as both stand for the
    // same box.
    if (value == 1 && f_numOutputGachaBoxes == 1) SetChipTexture(Box::Chip_01_Hit, f_gachaBoxDesigns.front());
  } else if (label == "sound_mute") {
    SOUND::SE().STOP(Define::SE(value));
  } else if (const auto ball = after("sound_shoot_"); !ball.empty()) {
    // The timeline may carry a sound for several kinds of ball; "sound_shoot_fire" is heard only
    // if the ball is the fiery one.
    playIf(ball == NameOf(f_gachaEffectInfo->shootBallType));
  } else if (label == "sound_ball_1") {
    playIf(IsGimmickEntered(GimmickType::Ball));
  } else if (label == "sound_tire_1" || label == "sound_tire_2") {
    playIf(IsGimmickEntered(label.ends_with('1') ? GimmickType::TireStrap1 : GimmickType::TireStrap2));
  } else if (const auto plain = after("sound_packing_normal_chip_"); !plain.empty()) {
    playIf(isPlain(plain));
  } else if (const auto gold = after("sound_packing_gold_chip_"); !gold.empty()) {
    // The opposite of the test above, so for one chip either the normal or the gold sound is
    // played, but not both.
    playIf(!isPlain(gold));
  }
}

/// Ten line up in two columns. Fewer stand in the middle, and so does an odd one.
void GachaClipPlayer::GatherBoxes() {
  constexpr int32_t ROWS = 5;
  constexpr float ROW_HEIGHT = 8, FROM_MIDDLE = 5;
  if (f_numOutputGachaBoxes == 1) return;
  // Rows that stay empty: seven boxes fill four of five, so one is empty and the places move by
  // -4. Ten boxes leave none and stay where they are.
  const auto emptyRows = static_cast<float>(ROWS - (f_numOutputGachaBoxes + 1) / 2);
  for (int32_t box = 1; box <= f_numOutputGachaBoxes; ++box) {
    // Only the last box of an odd number moves aside, such as the seventh of seven.
    const float aside = box == f_numOutputGachaBoxes && box % 2 == 1 ? FROM_MIDDLE : 0;
    f_clipRootEffect->SetPosition({aside, -ROW_HEIGHT * emptyRows / 2, 0}, engine::FormatText("place_{0:D2}", box));
  }
}

void GachaClipPlayer::OnLoopStart(Label label) {
  if (label != LOOP_TAP) return;
  f_labelTaped = true;
  f_ballModel->EnableHitTest(TOUCHED);
}

// For the loop "tap" these two give opposite answers, and the kick swaps them. For other labels
// both say no.
bool GachaClipPlayer::OnLooping(Label label) { return label == LOOP_TAP && f_ballKicked; }
bool GachaClipPlayer::OnLoopEnd(Label label) { return label == LOOP_TAP && !f_ballKicked; }

// The kick

void GachaClipPlayer::OnUpdate() {
  BaseClipPlayer::OnUpdate();
  if (!IsKickAwaited() || f_ballModel == nullptr) return;
  // Touch comes before the turn, so a velocity changed in this update already counts in it.
  TouchBall();
  f_ballRotation = f_ballRotation + f_ballRotationVelocity;
  // The spin goes to one part and the aim of KickBall to another, so neither overwrites the other.
  f_ballModel->SetRotation(f_ballRotation, SPINNING);
}

bool GachaClipPlayer::IsTouchedBall() const {
  // The hit test takes the position on the screen, while TouchBall measures the sweep in view
  // units.
  return f_ballModel->HitTest(input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen), f_camera, TOUCHED);
}

void GachaClipPlayer::TouchBall() {
  using TouchStatus = TouchPanel::TouchStatus;
  const TouchPanel& touch = *input()->touchPanel();
  const engine::Vector3 position = touch.GetTouchPosition(TouchPanel::PositionType::View);
  switch (touch.GetTouchStatus()) {
    case TouchStatus::Began:
      // A touch that begins during a connection, under a top dialog or beside the ball is not
      // taken up, and its later moves and its end do nothing either.
      if (Work().network->IsConnecting() || Menu::ExistsMenuOnTop(Menu::MenuType::TopDialog) || !IsTouchedBall()) return;
      f_ballTapped = true;
      f_ballRotationVelocity = {0, SPIN_START, 0};
      // Filled with the starting point, so a short tap has no leftover way from an earlier touch.
      f_touchPositions.fill(position);
      return;
    case TouchStatus::Moved:
    case TouchStatus::Stationary:
      if (!f_ballTapped) return;
      f_ballRotationVelocity.y = std::min(f_ballRotationVelocity.y * SPIN_GROWTH, SPIN_MAX);
      // Moves the oldest position to the back, where the next line overwrites it. The front is
      // then the oldest of the last few updates.
      std::ranges::rotate(f_touchPositions, f_touchPositions.begin() + 1);
      f_touchPositions.back() = position;
      return;
    case TouchStatus::Ended:
    // A touch that the system breaks off kicks the ball as well, once it has begun on it.
    case TouchStatus::Canceled:
      if (f_ballTapped) KickBall();
      return;
    default: return;
  }
}

/// It flies to the side to which the finger swept it.
void GachaClipPlayer::KickBall() {
  // Only the last few positions count, so a long hold before the sweep does not bend the
  // direction.
  const engine::Vector3 way = f_touchPositions.back() - f_touchPositions.front();
  float angle = 0;
  // A shorter way is taken as a plain tap and sends the ball straight.
  if (std::hypot(way.x, way.y) >= SWIPE_MIN) {
    // Up becomes 0, left 90 and right -90. A sweep downward is folded onto the upper half: down
    // left is 225, then 135, then 45.
    angle = AngleOf(way) - 90;
    if (angle > 90) angle = 180 - angle;
    // Fully sideways would give the whole range; the clamp then holds the angle within the maximum
    // on both sides.
    angle = std::clamp(angle * BALL_SHOOT_DEGREE_RANGE / 90, -BALL_SHOOT_DEGREE_MAX, BALL_SHOOT_DEGREE_MAX);
  }
  f_ballModel->SetRotation({0, 0, angle}, AIMED);
  f_ballModel->PlayAnimation("animation_01");
  f_ballKicked = true;
}

}  // namespace Orvane
