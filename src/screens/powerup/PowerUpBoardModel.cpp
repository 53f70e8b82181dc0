/*
 * Shows a power-up board in the world and turns touches on it into chosen gears and holes. It runs
 * in phases: loading queues files and waits, then builds the board once and places the figures; a
 * short phase gives back control; idling waits for taps; the shelf phase waits for a character.
 * Putting in a character or filling the board goes back to loading, as their textures are needed.
 * Who sits where is read from the board entity, while the chosen hole and the list of new figures
 * carry a choice from one phase to the next. Holes are numbered through the whole board: gear
 * times holes per gear, plus the hole.
 */
#include "screens/powerup/PowerUpBoardModel.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Camera.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "graphics/Model.h"
#include "graphics/Sprite.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "player/BoardEntity.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "screens/home/Header.h"
#include "screens/powerup/PowerUpBoard.h"
#include "screens/powerup/PowerUpBoardMenu.h"

namespace Orvane {

using engine::ToText;
using PositionType = TouchPanel::PositionType;

namespace {

// These prefabs are shared by the boards; the disk, its background and the gears come from the
// board's own directory.
constexpr std::string_view MODEL_FIGURE_NAME = "ModelPrefabs/Teams/Commons/object_powerupboard",
                           MODEL_GEAR_MONITOR = "ModelPrefabs/Teams/Commons/object_powerup_ability_base",
                           EFFECT_LINK_COUNT = "ModelPrefabs/Teams/Commons/effect_powerup_link_count",
                           EFFECT_SECRET_HOLE = "ModelPrefabs/Teams/Commons/effect_powerup_link_ring",
                           EFFECT_FULL_HOLE_LOOP = "ModelPrefabs/Teams/Commons/effect_powerup_link_backlight",
                           EFFECT_FULL_HOLE_SINGLE = "ModelPrefabs/Teams/Commons/effect_powerup_link_fullset",
                           EFFECT_LINK_LINE = "ModelPrefabs/Teams/Commons/effect_powerup_link_line",
                           EFFECT_CURSOR = "ModelPrefabs/Teams/Commons/effect_powerup_cursor";
// The steps of ten leave room between layers: the effect of a full gear takes PRIORITY_LIGHT + 1.
enum : int32_t { PRIORITY_BG, PRIORITY_GEAR = 10, PRIORITY_LIGHT = 20, PRIORITY_LINE = 30, PRIORITY_MONITOR = 40, PRIORITY_FIGURE = 50, PRIORITY_CURSOR = 60 };

constexpr float FIELD_OF_VIEW = 60;
constexpr engine::Vector3 ROTATION_CAMERA{80, 0, 0}, ROTATION_LIGHT{60, -25, 0}, POSITION_BG{0, -1.1f, 0};
/// Where a figure stands on its gear, whose own height is z.
constexpr engine::Vector3 POSITION_SHOW{0, 0, -0.6f}, POSITION_HIDE{0, 0, 1000}, ROTATION_FIGURE{-90, 0, 0};

constexpr int32_t GEAR_HOLE_NUM = PowerUpBoardGearInfo::HOLE_NUM;
constexpr int32_t TIME_MOVE_CAMERA = 10;
/// After somebody has come from the shelf: the camera goes back, then the panel comes.
constexpr int32_t TIME_ZOOM = 8, TIME_DETAIL = 15;
/// Figures hop from time to time, one gear after the other.
constexpr int32_t TIME_HOP = 60, TIME_HOP_GEAR = 15;
/// Layout pixels, squared, up to which a touch is a tap.
constexpr float THRESHOLD_MOVE_POSITION = 50;
constexpr float CAMERA_TARGET_RATIO = 1.5f, CAMERA_ZOOMOUT_TARGET_RATIO = 3;
/// Layout pixels for a unit of the board: a chosen hole stands above the shelf.
constexpr float SHELF_PIXELS = 50;

std::string BoardDirectory(const PowerUpBoardInfo& board) { return "ModelPrefabs/Teams/" + ToText(board.ID) + "/"; }
// Gear 2 of board 7 gives "ModelPrefabs/Teams/7/gear_02".
std::string GearName(const PowerUpBoardInfo& board, int32_t gearNo) {
  return BoardDirectory(board) + "gear_" + ToText(gearNo, "00");
}
// Takes a hole's number on the board or within its gear, since the remainder makes both name the
// same part.
std::string HolePart(std::string_view part, int32_t hole) { return std::string(part) + ToText(hole % GEAR_HOLE_NUM, "00"); }

std::string FigureTexture(const CharacterEntity& character) {
  return character.info()->figureInfo != nullptr
             ? character.info()->figureInfo->GetThumbnailTextureName(Define::TextureSize::X256)
             : std::string();
}
std::string PedestalTexture(const CharacterEntity& character) {
  // Without figure info the size counts as 0. Rarity and size stand side by side in the name: 3
  // and 1 end in "thumb_pedestal_31_256".
  const int32_t size = character.info()->figureInfo != nullptr ? +character.info()->figureInfo->sizeType : 0;
  return "Textures/Players/Thumbnails/Pedestals/0/thumb_pedestal_" + ToText(+character.rarity()) + ToText(size) + "_256";
}

/// The digit below `num` with which a name ends.
int32_t LastDigit(const engine::SceneObject* object, int32_t num) {
  // "gear_02" gives 2. A missing object, an empty name, a last letter or a digit not below `num`
  // gives -1. Only one digit is read, so this can't tell 2 from 12.
  const int32_t digit = object != nullptr && !object->name().empty() ? object->name().back() - '0' : -1;
  return digit >= 0 && digit < num ? digit : -1;
}
const engine::SceneObject* Ancestor(const engine::SceneObject* object, int generations) {
  // Climbing past the root gives null, which LastDigit takes as no number.
  for (; generations > 0 && object != nullptr; --generations) object = object->parent();
  return object;
}

}  // namespace

// Life

void PowerUpBoardModel::OnAwake() {
  Board::OnAwake();
  SetName("PowerUpBoardModel");
  GetCamera()->SetFieldOfView(FIELD_OF_VIEW);
  // This camera is shared, so OnDestroy has to take the value back.
  GetCamera()->GetEngineCamera()->leastAspect = engine::Camera::PHONE_ASPECT;
  SetRotationCamera(ROTATION_CAMERA);
  SetPositionCameraForce({});
  // The board can't be moved until _Create turns control on again.
  DisableControl();
}

void PowerUpBoardModel::OnDestroy() {
  // Home, maps and matches are seen by the same camera.
  GetCamera()->GetEngineCamera()->leastAspect = 0;
  Board::OnDestroy();
}

void PowerUpBoardModel::RefreshModelDatas(const PowerUpBoardInfo& powerUpBoardInfo) {
  // Only the address is kept, so the info has to live as long as the model shows it.
  f_boardInfo = &powerUpBoardInfo;
  // Clearing `f_created` makes _Load build the board anew and keeps AnimateFigures away from the
  // old figures until then.
  f_created = f_fromShelf = false;
  f_newFigureNos.clear();
  SetPhase(PHASE_LOAD);
}

void PowerUpBoardModel::OnUpdate() {
  // A pinch is remembered until a new touch begins. Otherwise the last finger to leave the screen
  // could count as a tap in GetTap.
  f_pinched = input()->IsPinching() || (f_pinched && input()->touchPanel()->GetTouchStatus() != TouchPanel::TouchStatus::Began);
  Board::OnUpdate();
  switch (GetPhase()) {
    case PHASE_IDLE: _Idle(); break;
    case PHASE_SHELF: _Shelf(); break;
    // Leaving here halts the figures and their clock while files are loading.
    case PHASE_LOAD: return _Load();
    case PHASE_CREATE: _Create(); break;
    default: break;
  }
  AnimateFigures();
}

// Building

void PowerUpBoardModel::LoadFiles() {
  ResourceLoader& loader = *resourceLoader();
  // The prefabs are needed once for each board. The textures of the characters below are asked for
  // on every load, as somebody new may have come.
  if (!f_created) {
    loader.LoadRsPrefab({BoardDirectory(*f_boardInfo) + "disk", BoardDirectory(*f_boardInfo) + "bg"}, this);
    for (int32_t gear = 0; gear < std::ssize(f_gears); ++gear) loader.LoadRsPrefab(GearName(*f_boardInfo, gear), this);
    loader.LoadRsPrefab({MODEL_FIGURE_NAME, MODEL_GEAR_MONITOR, EFFECT_LINK_COUNT, EFFECT_SECRET_HOLE, EFFECT_FULL_HOLE_LOOP,
                         EFFECT_FULL_HOLE_SINGLE, EFFECT_LINK_LINE, EFFECT_CURSOR},
                        this);
    for (const PowerUpBoardGearInfo* gear : f_boardInfo->gearInfos) {
      // Only a gear whose first effect gives an item needs icons, and then for two items: the
      // plain one and the one for linked gears.
      if (gear == nullptr || gear->effectInfo == nullptr ||
          gear->effectInfo->effects[0].type != Define::PowerUpBoardEffectType::ItemGet)
        continue;
      for (const int32_t item : {gear->effectValues[0][Define::Rarity::E], gear->linkEffectValues[0][Define::Rarity::E]})
        loader.LoadRsTexture(Reward::GetIconTextureFullName(item, Define::TextureSize::X128), this);
    }
  }
  const BoardEntity& board = GetPowerUpBoard(f_boardInfo->ID);
  for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole)
    if (const auto character = GetCharacterInHole(board, hole))
      loader.LoadRsTexture({FigureTexture(*character), PedestalTexture(*character)}, this);
}

void PowerUpBoardModel::_Load() {
  f_boardMenu.SetIgnoreHitCount();
  // The first tick only queues the files; the ones after it wait for them.
  if (GetPhaseTime() == 0) return LoadFiles();
  // The layout has to be there too, because building the board and CheckBoardLink both call into
  // its buttons and its panel.
  if (!f_board.IsLayoutSet() || resourceLoader()->IsLoading(this)) return;
  // A load for a new character finds the board already built and only sets the figures again.
  // Building has to come first, as SetFigures uses the sprites made there.
  if (!std::exchange(f_created, true)) CreateBoardModel();
  SetFigures();
  CheckBoardLink();
  SetPhase(PHASE_CREATE);
}

void PowerUpBoardModel::_Create() {
  f_boardMenu.SetIgnoreHitCount();
  // Only a character from the shelf has the steps played: at tick 8 the camera goes back to the
  // gear, at tick 15 the panel opens. Otherwise control comes back at once.
  if (f_fromShelf) {
    if (GetPhaseTime() == TIME_ZOOM) SetCameraTarget(f_selectHole / GEAR_HOLE_NUM + 1);
    if (GetPhaseTime() < TIME_DETAIL) return;
    f_fromShelf = false;
    f_board.OpenSpriteDiskDetail();
  }
  EnableControl();
  SetPhase(PHASE_IDLE);
}

// The sprite is owned by this model, which is how CreateBoardModel finds it for removal. Without a
// node it stands free in the world.
Sprite* PowerUpBoardModel::Place(std::string_view fileName, engine::SceneObject* node, int32_t priority) {
  Sprite* sprite = graphic()->AddSprite(this);
  sprite->SetData(fileName);
  sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  sprite->SetDrawPriority(priority);
  if (node != nullptr) sprite->Hook(node);
  return sprite;
}

void PowerUpBoardModel::CreateBoardModel() {
  // Everything from the board before goes at once. The stored turn times must go with it, or
  // TurnGear would take the new gears for turning ones and leave them still.
  graphic()->RemoveRendererTaskOwned(this);
  f_turnTimes = {};
  // The disk comes before the rest, since the gears, lines and link count are hooked to its nodes.
  SetData(BoardDirectory(*f_boardInfo) + "disk");
  model()->SetName("PowerUpBoardDisk");
  model()->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  f_light = graphic()->AddLight(this);
  f_light->SetLightType(Light::LightType::Directional);
  // With the other layers cleared, the light falls only on the layer in which Place puts its
  // sprites.
  f_light->ClearRenderLayer();
  f_light->AddRenderLayer(Define::RENDER_LAYER_OBJECT);
  f_light->SetRotation(ROTATION_LIGHT);
  f_bg = Place(BoardDirectory(*f_boardInfo) + "bg", nullptr, PRIORITY_BG);
  f_bg->SetPosition(POSITION_BG);
  f_effectLinkCount = Place(EFFECT_LINK_COUNT, model()->GetGameObject("null_link_count"), PRIORITY_MONITOR);
  f_cursor = Place(EFFECT_CURSOR, nullptr, PRIORITY_CURSOR);
  f_cursor->Hide();
  for (int32_t gear = 0; gear < std::ssize(f_gears); ++gear) CreateGear(gear);
  f_board.ShowZoomType();
  // The camera starts at the middle of the board, with no gear marked.
  SetCameraTarget(0);
}

void PowerUpBoardModel::CreateGear(int32_t gearNo) {
  const auto i = static_cast<size_t>(gearNo);
  Sprite& gear = *(
      f_gears[i] = Place(GearName(*f_boardInfo, gearNo), model()->GetGameObject({ToText(gearNo, "00"), "gears"}), PRIORITY_GEAR));
  gear.PlayAnimation("open");
  const auto add = [&](std::string_view fileName, std::string_view part, int32_t priority) {
    return Place(fileName, gear.GetGameObject(part), priority);
  };
  f_effectFullHoleLoops[i] = add(EFFECT_FULL_HOLE_LOOP, "null_center", PRIORITY_LIGHT);
  f_effectFullHoleSingles[i] = add(EFFECT_FULL_HOLE_SINGLE, "null_center", PRIORITY_LIGHT + 1);
  // ShowLines relies on these places: hole 00 shines for the second gear of a line, hole 04 for
  // the first.
  f_effectSecretHoles2[i] = add(EFFECT_SECRET_HOLE, "null_hole_00", PRIORITY_LINE);
  f_effectSecretHoles[i] = add(EFFECT_SECRET_HOLE, "null_hole_04", PRIORITY_LINE);
  // The line hangs on the disk and not on a gear, as it joins two of them.
  f_effectLinkLines[i] = Place(EFFECT_LINK_LINE, model()->GetGameObject({"link_line_" + ToText(gearNo), "link"}), PRIORITY_LINE);
  f_gearMonitors[i] = add(MODEL_GEAR_MONITOR, "null_base_ability", PRIORITY_MONITOR);
  const PowerUpBoardGearInfo* info = f_boardInfo->gearInfos[i];
  for (int32_t hole = gearNo * GEAR_HOLE_NUM; hole < (gearNo + 1) * GEAR_HOLE_NUM; ++hole) {
    // A figure is made for each hole even if the gear has no info, because SetFigures and
    // AnimateFigures go through all holes without a check.
    f_figures[static_cast<size_t>(hole)] = add(MODEL_FIGURE_NAME, HolePart("null_character_", hole), PRIORITY_FIGURE);
    if (info == nullptr) continue;
    const auto& [type, argument] = info->holes[static_cast<size_t>(hole % GEAR_HOLE_NUM)];
    using enum Define::CharacterFeatureType;
    // Only these three kinds have an icon for each argument. The others are looked up with -1,
    // whatever their argument.
    const bool single = type == FieldPosition || type == Sex || type == Attribute;
    const PowerUpBoardIconInfo* icon = Data::GetPowerUpBoardIconInfo(type, single ? argument : -1);
    if (icon != nullptr && !icon->iconName.empty())
      gear.SetImage(std::string(icon->iconName.size() < 6 ? 6 - icon->iconName.size() : 0, '0') + icon->iconName,
                    HolePart("mark_", hole));
  }
}

// Figures

void PowerUpBoardModel::SetFigures() {
  const BoardEntity& board = GetPowerUpBoard(f_boardInfo->ID);
  // Drops still waiting from an earlier call are dropped, as the positions are set anew below.
  f_animFiguresAppearTimer = {};
  for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
    Sprite& figure = *f_figures[static_cast<size_t>(hole)];
    const auto character = GetCharacterInHole(board, hole);
    const bool isNew = std::ranges::find(f_newFigureNos, hole) != f_newFigureNos.end();
    figure.SetRotation(ROTATION_FIGURE);
    // A new figure stays out of sight until AnimateFigures lets it fall.
    figure.SetPosition(character != nullptr && !isNew ? POSITION_SHOW : POSITION_HIDE);
    if (character == nullptr) continue;
    figure.SetTexture(FigureTexture(*character), "monument_stand_0");
    figure.SetTexture(PedestalTexture(*character), "monument_base_0");
    // Gears follow each other by two ticks: the figures of gear 0 get 1, those of gear 3 get 7.
    // The added 1 matters, as 0 means that nothing is waiting.
    if (isNew) f_animFiguresAppearTimer[static_cast<size_t>(hole)] = hole / GEAR_HOLE_NUM * 2 + 1;
  }
  // Without this the next call, such as the one from ShowEmptied, would have the same figures fall
  // again.
  f_newFigureNos.clear();
}

void PowerUpBoardModel::AnimateFigures() {
  // Before the board is built there are no figures to move.
  if (!f_created) return;
  ++f_animTime;
  for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) {
    Sprite& figure = *f_figures[static_cast<size_t>(hole)];
    int32_t& appears = f_animFiguresAppearTimer[static_cast<size_t>(hole)];
    if (appears > 0) {
      // While a figure waits for its fall it does not hop either.
      if (--appears > 0) continue;
      figure.SetPosition(POSITION_SHOW);
      figure.PlayAnimation("open_gear");
      SOUND::SE().PLAY(Define::SE::FigureFall);
    } else if ((f_animTime + hole / GEAR_HOLE_NUM * TIME_HOP_GEAR) % TIME_HOP == 0 && !figure.IsAnimatingByName("open_gear")) {
      // With 60 ticks a round and 15 between gears, gear 3 hops at 15, gear 2 at 30, gear 1 at 45
      // and gear 0 at 60. A figure that is just falling is left out.
      figure.PlayAnimation("normal");
    }
  }
}

void PowerUpBoardModel::RecommendFigures() {
  // The holes that were filled are kept as new, so their figures fall once the textures are
  // loaded.
  f_newFigureNos = FillBoard(GetPowerUpBoard(f_boardInfo->ID));
  SetPhase(PHASE_LOAD);
}

void PowerUpBoardModel::ResetFigures() {
  // Holes in which nobody sits can be passed too; the false they return doesn't matter here.
  for (int32_t hole = 0; hole < BoardEntity::HOLE_NUM; ++hole) f_board.RemoveCharacter(hole);
  ShowEmptied();
}

/// Without the sound of gears.
void PowerUpBoardModel::ShowEmptied() {
  // Has to be set before CheckBoardLink, which uses the flag up.
  f_silent = true;
  SOUND::SE().PLAY(Define::SE::Cancel);
  SetFigures();
  CheckBoardLink();
}

// Camera

engine::Vector3 PowerUpBoardModel::ClampPosition(const Vector3& position) const {
  // The limits hold only while idling. With the shelf open the camera may have to go beyond them
  // to bring a hole into view.
  if (GetPhase() != PHASE_IDLE || model() == nullptr) return position;
  // Four markers on the disk give the bounds: 3 and 1 to the left and right, 2 and 0 along z.
  const auto marker = [this](int32_t i) { return model()->GetPositionByAbsolute("gameobject_" + ToText(i)); };
  const auto clamp = [this](float value, float low, float high) {
    // Markers at -2 and 2 give a middle of 0 and a half of 2, so the camera may go from -3 to 3.
    // Zoomed out the half is 6 and the range -9 to 9.
    const float middle = (low + high) / 2,
                half = (high - low) / 2 *
                       (f_board.GetZoomType() == PowerUpBoard::ZoomType::ZoomOut ? CAMERA_ZOOMOUT_TARGET_RATIO : 1);
    return Mathf::Clamp(value, (middle - half) * CAMERA_TARGET_RATIO, (middle + half) * CAMERA_TARGET_RATIO);
  };
  return {clamp(position.x, marker(3).x, marker(1).x), position.y, clamp(position.z, marker(2).z, marker(0).z)};
}

void PowerUpBoardModel::SetCenterScale(float scale) {
  if (model() != nullptr) model()->SetScale({scale, scale, scale}, "center");
}

void PowerUpBoardModel::MoveCamera(const Vector3& target) {
  // The height stays as it is, since that belongs to the zoom.
  MovePositionCamera({target.x, GetPositionCamera().y, target.z}, TIME_MOVE_CAMERA, Mode::Sub, false);
}

void PowerUpBoardModel::SetCameraTarget(int32_t index) {
  f_cameraTarget = index;
  f_board.DispDetailCursor(index);
  if (model() == nullptr) return;
  // Index 0 is the middle and gears count from 1, so 3 looks for part "02". The text needs a
  // variable of its own because the view below points into it.
  const std::string gear = ToText(index - 1, "00");
  MoveCamera(model()->GetPositionByAbsolute({index == 0 ? "full_link" : std::string_view(gear), "center"}));
  f_board.SetNowZoomCamera();
}

// Touch

void PowerUpBoardModel::OnTouchBegan() {
  Board::OnTouchBegan();
  // A touch stops a camera move that is under way, so that it doesn't pull against the finger.
  CancelMovePositionCamera();
}

/// After a pull the gear in the middle of the screen is the one that is marked.
void PowerUpBoardModel::OnTouchEnded() {
  // Taps are left to _Idle; a tap on one gear would otherwise mark whichever is nearest the
  // middle.
  if (GetPhase() != PHASE_IDLE || f_boardMenu.IsShowBoardSelect() || GetTap()) return;
  Board::OnTouchEnded();
  const auto screenDistance = [this, middle = GetCamera()->WorldToScreenPosition(GetPositionCamera())](std::string_view part) {
    const Vector3 way = GetCamera()->WorldToScreenPosition(model()->GetPositionByAbsolute({part, "center"})) - middle;
    return way.x * way.x + way.y * way.y;
  };
  // The middle of the board is the first candidate, and a gear wins only if it is strictly nearer.
  // Squared distances are enough for comparing.
  float nearest = screenDistance("full_link");
  f_cameraTarget = 0;
  for (int32_t gear = 0; gear < std::ssize(f_gears); ++gear) {
    const float distance = screenDistance(ToText(gear, "00"));
    if (distance >= nearest) continue;
    nearest = distance;
    f_cameraTarget = gear + 1;
  }
  // Only the mark moves; the camera stays where the player has pulled it.
  f_board.DispDetailCursor(f_cameraTarget);
}

std::optional<engine::Vector3> PowerUpBoardModel::GetTap() const {
  const TouchPanel& panel = *input()->touchPanel();
  if (panel.GetTouchStatus() != TouchPanel::TouchStatus::Ended || f_pinched) return std::nullopt;
  const Vector3 way = panel.GetTouchPosition(PositionType::View) - panel.GetBeganTouchPosition(PositionType::View);
  const Vector3 point = panel.GetTouchPosition(PositionType::Screen);
  // The limit is for the squared way: 7 pixels to the side make 49 and still count, 8 make 64 and
  // don't. A touch that ends on a menu sprite belongs to the menu.
  if (way.x * way.x + way.y * way.y > THRESHOLD_MOVE_POSITION || graphic()->IsHitMenuSprite({point.x, point.y}))
    return std::nullopt;
  return point;
}

/// A hole's collider lies four objects below its gear, whose name ends with its number.
int32_t PowerUpBoardModel::FindHole(const engine::SceneObject* touched) const {
  const int32_t hole = LastDigit(Ancestor(touched, 1), GEAR_HOLE_NUM),
                gear = LastDigit(Ancestor(touched, 4), PowerUpBoardInfo::GEAR_NUM);
  // Both digits have to be found: gear 1 and hole 3 give GEAR_HOLE_NUM + 3.
  return hole != -1 && gear != -1 ? gear * GEAR_HOLE_NUM + hole : -1;
}

void PowerUpBoardModel::_Idle() {
  if (GetPhaseTime() == 0) f_boardMenu.SetReady();
  const std::optional<Vector3> tap = GetTap();
  // A tap is dropped, not kept for later, while a notice or the list of boards is there or a touch
  // has just been used.
  if (!tap || f_board.DialogUseCheck() || f_boardMenu.IsShowBoardSelect() || f_boardMenu.GetIgnoreHitCount() != 0) return;
  const engine::SceneObject* touched = GetCamera()->GetGameObjectByScreenPosition(*tap);
  if (touched == nullptr) return;
  if (touched->name() == "null_link_count") return SetCameraTarget(0);
  if (touched->name() == "null_center") {
    // The centre of a gear lies three objects below it, one fewer than a hole's collider.
    if (const int32_t gear = LastDigit(Ancestor(touched, 3), PowerUpBoardInfo::GEAR_NUM); gear != -1) SetCameraTarget(gear + 1);
    return;
  }
  const int32_t hole = FindHole(touched);
  if (hole == -1) return;
  FigureHoleSelect(hole);
  f_board.CloseSpriteDiskDetail();
  // From here on ClampPosition no longer holds the camera to the board.
  SetPhase(PHASE_SHELF);
}

// Serves the first tap on a hole as well as the change to another one while the shelf is open.
void PowerUpBoardModel::FigureHoleSelect(int32_t hole) {
  f_selectHole = hole;
  f_board.ShowCharacterShelf(hole / GEAR_HOLE_NUM, hole % GEAR_HOLE_NUM);
  ShowCursor();
  Vector3 target = f_gears[static_cast<size_t>(hole / GEAR_HOLE_NUM)]->GetPositionByAbsolute(HolePart("null_hole_", hole));
  // Moves the target along z so that the hole shows above the shelf: an icon at 300 pixels makes 6
  // units. Without a header the hole itself is the target.
  if (Work().header != nullptr) target.z -= Work().header->GetPositionOfMoneyIcon().y / SHELF_PIXELS;
  MoveCamera(target);
  f_board.SetZoomInCamera();
  SOUND::SE().PLAY(Define::SE::Decide);
}

void PowerUpBoardModel::FigureHoleSelectStep(int32_t step) {
  // The number of holes is added before the remainder so that a step back stays positive: -1 from
  // hole 0 leads to the last hole.
  if (GetPhase() == PHASE_SHELF) FigureHoleSelect((f_selectHole + step + BoardEntity::HOLE_NUM) % BoardEntity::HOLE_NUM);
}

void PowerUpBoardModel::ShowCursor() {
  // There is one cursor for the board, and it is hooked to the next hole each time.
  f_cursor->Hook(f_gears[static_cast<size_t>(f_selectHole / GEAR_HOLE_NUM)]->GetGameObject(HolePart("null_hole_", f_selectHole)));
  f_cursor->Show();
  f_cursor->PlayAnimation("single");
}

void PowerUpBoardModel::_Shelf() {
  // Waits for any loading, not just the model's own, before the shelf comes into view.
  if (resourceLoader()->IsLoading()) return;
  f_board.SetShelfShowPosition();
  if (f_boardMenu.GetIgnoreHitCount() != 0) return;
  // The shelf is asked first; a character tapped there ends the tick before the board behind it is
  // looked at.
  if (const int32_t characterID = f_board.HitCharacterShelf(); characterID != -1) return PutCharacter(characterID);
  const std::optional<Vector3> tap = GetTap();
  const int32_t hole = tap ? FindHole(GetCamera()->GetGameObjectByScreenPosition(*tap)) : -1;
  // Another hole can be chosen without closing the shelf. A tap on nothing gives -1 and changes
  // nothing.
  if (hole != -1) FigureHoleSelect(hole);
}

void PowerUpBoardModel::PutCharacter(int32_t characterID) {
  f_boardMenu.SetIgnoreHitCount();
  if (!f_board.SetCharacter(f_selectHole, characterID)) {
    // The character has left the hole instead. Nothing has to be loaded, so the figures are set at
    // once and the shelf is shown again for the same hole, still in its phase.
    ShowEmptied();
    return f_board.ShowCharacterShelf(f_selectHole / GEAR_HOLE_NUM, f_selectHole % GEAR_HOLE_NUM);
  }
  SOUND::SE().PLAY(Define::SE::Cancel);
  f_newFigureNos = {f_selectHole};
  // Makes _Create play the way back of camera and panel, which is why the shelf is told to leave
  // both alone.
  f_fromShelf = true;
  f_cursor->Hide();
  f_board.HideCharacterShelf(true);
  SetPhase(PHASE_LOAD);
}

void PowerUpBoardModel::CloseShelf() {
  f_cursor->Hide();
  // Here the shelf isn't told to skip camera and panel, because no load follows that would bring
  // them back.
  f_board.HideCharacterShelf(false);
  SetPhase(PHASE_IDLE);
  // The camera goes to the gear of the hole that was chosen, counted from 1.
  SetCameraTarget(f_selectHole / GEAR_HOLE_NUM + 1);
}

}  // namespace Orvane
