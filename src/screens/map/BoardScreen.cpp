/*
 * Turns touches, pinches and zoom buttons on a board into a chosen stage and a camera distance. A
 * finger marks a square when it comes down and loses it when it moves too far; a tap that finds it
 * still marked decides the stage. Zoom has up to three levels from the area's data: buttons step
 * between them, while after a pinch the level is read back from the board. Setup needs the zoom
 * buttons' sprite first, and leaves the board untouchable until it is enabled.
 */
#include "screens/map/BoardScreen.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "rules/Choices.h"
#include "rules/StageProgress.h"
#include "screens/map/StageBoard.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr float CAMERA_NEAR = 0.1f, CAMERA_FAR = 2000;
/// Ticks in which the covers go.
constexpr int32_t TIME_UNCOVER = 11;
constexpr int32_t MOVE_TIME_CAMERA_DISTANCE = 10;
/// Board units in a tick.
constexpr float VALUE_MOVE_CAMERA = 2.5f;
/// From there on a finger pulls the board.
constexpr float VALUE_PERMISSION_TOUCHING = 20;
/// A square's collider lies so many objects below the one that has the stage's number for a name.
constexpr int GENERATIONS = 4;

}  // namespace

// The rotation goes before the position because the camera's place depends on the tilt. The wanted
// distance is brought to a level: with 35 as normal, 20 as nearest and 50 as farthest, 30 becomes
// 35 and 18 becomes 20. A missing limit is replaced by the normal distance, so a pinch can't go
// past it on that side.
void BoardScreen::SetUpCamera(float fieldOfView, const engine::Vector3& rotation, float distance, int32_t stageID) {
  StageBoard& board = *stageBoard();
  Camera& camera = *board.GetCamera();
  camera.SetFieldOfView(fieldOfView);
  camera.SetNearClipPlane(CAMERA_NEAR);
  camera.SetFarClipPlane(CAMERA_FAR);
  f_distanceType = GetDistanceType(distance);
  board.SetDistanceCameraDefault(f_areaInfo.fieldOfView);
  board.SetDistanceCameraMin(f_areaInfo.filedOfViewMin > 0 ? f_areaInfo.filedOfViewMin : f_areaInfo.fieldOfView);
  board.SetDistanceCameraMax(f_areaInfo.filedOfViewMax > 0 ? f_areaInfo.filedOfViewMax : f_areaInfo.fieldOfView);
  board.SetRotationCamera(rotation);
  board.SetPositionCamera(board.GetPositionStage(stageID));
  board.SetDistanceCamera(GetDistance(f_distanceType));
  SetBoardControl(false);
  UpdateScaleSprite(board.GetDistanceCamera(), true);
}

void BoardScreen::Uncover() {
  for (Wipe* wipe : {Work().wipe.get(), Work().homeWipe.get()})
    if (wipe != nullptr) wipe->FadeIn(Wipe::PlayTime::LittleFast);
  // The timer is set even when neither wipe exists, so OnFadeInFinished doesn't depend on them.
  EntryTimerEvent([this] { OnFadeInFinished(); }, TIME_UNCOVER);
}

int32_t BoardScreen::GetInterruptedStageID() const {
  if (StageProgress::FindStage(f_areaInfo, Choices().interruptedStageID) == nullptr)
    Choices().interruptedStageID = Choices().interruptedAreaID = -1;
  return Choices().interruptedStageID;
}

void BoardScreen::OnOpen(int32_t groupNo) {
  // Without the hook of sub screens, which would put the buttons of the bars to rest.
  Menu::OnOpen(groupNo);
  ShareBars();
  TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::MAP_OPEN);
}

// Squares

StageInfo* BoardScreen::FindTouchedStage() const {
  const engine::Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
  if (graphic()->IsHitMenuSprite({point.x, point.y})) return nullptr;
  const engine::SceneObject* object = stageBoard()->GetCamera()->GetGameObjectByScreenPosition(point);
  // The collider lies below the square's own object. If the chain ends early or the name is no
  // number, the touch counts as beside the squares.
  for (int i = 0; i < GENERATIONS && object != nullptr; ++i) object = object->parent();
  const auto number = object != nullptr ? engine::ParseNumber<int32_t>(object->name()) : std::nullopt;
  return number ? StageProgress::FindStage(f_areaInfo, StageProgress::GetStageID(f_areaInfo, *number)) : nullptr;
}

void BoardScreen::OnScreenTouchBegan(const engine::Vector3& touchPosition) {
  // A screen that came in between has heard how the last finger ended.
  ReleaseStage();
  if (!f_enabledTouch) return;
  MatchScreen::OnScreenTouchBegan(touchPosition);
  const StageInfo* stage = FindTouchedStage();
  if (stage == nullptr || !CanTouch(*stage)) return;
  f_touchStage = stageBoard()->GetStageSprite(stage->ID);
  f_touchStartPosition = touchPosition;
  f_touchStage->SetButtonStatus(ButtonStatus::Downed);
}

void BoardScreen::OnScreenTouching(const engine::Vector3& touchPosition) {
  if (!f_enabledTouch || f_touchStage == nullptr) return;
  MatchScreen::OnScreenTouching(touchPosition);
  const engine::Vector3 moved = touchPosition - f_touchStartPosition;
  // A finger 12 across and 16 up is exactly 20 away and keeps the square; beyond that it is lost
  // for the rest of the touch.
  if (engine::Vector3{moved.x, moved.y, 0}.Length() > VALUE_PERMISSION_TOUCHING) ReleaseStage();
}

void BoardScreen::ReleaseStage() {
  if (f_touchStage != nullptr) f_touchStage->SetButtonStatus(ButtonStatus::Normal);
  f_touchStage = nullptr;
}

// The tap has to arrive before OnScreenTouchEnded, which would release the square. The stage is
// read before ReleaseStage empties f_touchStage.
void BoardScreen::OnScreenTapped(const engine::Vector3& touchPosition) {
  if (f_touchStage == nullptr) return;
  const StageInfo& stage = f_touchStage->GetStageInfo();
  ReleaseStage();
  SOUND::SE().PLAY(Define::SE::Decide);
  DecideStage(stage);
}

void BoardScreen::MoveCamera(int32_t stageID) {
  const engine::Vector3 target = stageBoard()->GetPositionStage(stageID), way = target - stageBoard()->GetPositionCamera();
  // 10 board units take 4 ticks and 11 take 5; height doesn't count. When the camera is there
  // already no move is started, but OnCameraMoved is still called through a timer of one tick.
  const int32_t time = Mathf::CeilToInt(engine::Vector3{way.x, 0, way.z}.Length() / VALUE_MOVE_CAMERA);
  if (time > 0) stageBoard()->MovePositionCamera(target, time, Interpolation::Mode::Sub, true);
  EntryTimerEvent([this] { OnCameraMoved(); }, std::max(time, 1));
}

void BoardScreen::BringIntoSight(const std::vector<int32_t>& stageIDs, float right) {
  // Pixels of a layout: the head with a banner below it, the footer with the buttons above it.
  constexpr float TOP = 276, BOTTOM = 236;
  // Board units from a square's middle: to its sides, to the tip of its arrow, and to its stars.
  constexpr float SIDE = 3.8f, ABOVE = 9.5f, BELOW = 5;
  constexpr int32_t TIME = 10;
  constexpr engine::Vector3 MIDDLE{0.5f, 0.5f, 0};
  StageBoard& board = *stageBoard();
  const Camera& camera = *board.GetCamera();
  const engine::Vector2 screen = Display::GetInstance()->GetScreenSize();
  // How far a square's middle may lie from the screen's middle, as a share of the screen. With a
  // height of 1000 and 0.01 per board unit, the top leaves 0.5 - 0.276 - 0.095 = 0.129. Without
  // room it is 0, which brings the square to the middle.
  const auto room = [](float length, float taken, float square) { return std::max(0.0f, 0.5f - taken / length - square); };
  engine::Vector3 way;
  for (const int32_t stageID : stageIDs) {
    // The camera stands still during the loop. Subtracting the way found so far shows the square
    // as it would be seen after that move.
    const engine::Vector3 square = board.GetPositionStage(stageID) - way;
    const engine::Vector3 seen = camera.WorldToViewportPosition(square) - MIDDLE;
    const engine::Vector3 unit = camera.WorldToViewportPosition(square + engine::Vector3{1, 0, 1}) - MIDDLE - seen;
    const engine::Vector3 clear{
        Mathf::Clamp(seen.x, -room(screen.x, 0, SIDE * unit.x), room(screen.x, right, SIDE * unit.x)),
        Mathf::Clamp(seen.y, -room(screen.y, BOTTOM, BELOW * unit.y), room(screen.y, TOP, ABOVE * unit.y)), 0};
    // The ray through the clear spot is cut with the plane at the square's height; from that point
    // to the square is the way still to go. The ray must not run level, because its y direction is
    // the divisor.
    const engine::Ray ray = camera.ViewportPositionToRay(clear + MIDDLE);
    way += square - (ray.origin + ray.direction * ((square.y - ray.origin.y) / ray.direction.y));
  }
  if (way.Length() > 0.1f) board.MovePositionCamera(board.GetPositionCamera() + way, TIME, Interpolation::Mode::Sub, true);
}

// Zoom. In the tables the nearest distance is called the greatest.

BoardScreen::DistanceType BoardScreen::GetDistanceType(float distance) const {
  const float normal = f_areaInfo.fieldOfView, nearest = f_areaInfo.filedOfViewMax, farthest = f_areaInfo.filedOfViewMin;
  // A distance of 0 or less has to leave here, or it would pass as the nearest level below. A
  // level that the area lacks is never returned.
  if (distance <= 0 || (distance <= normal && nearest <= 0) || (distance >= normal && farthest <= 0))
    return DistanceType::Default;
  if (nearest > 0 && distance <= nearest) return DistanceType::ZoomIn;
  return farthest > 0 && distance >= farthest ? DistanceType::ZoomOut : DistanceType::Default;
}

float BoardScreen::GetDistance(DistanceType type) const {
  return type == DistanceType::ZoomIn    ? f_areaInfo.filedOfViewMax
         : type == DistanceType::ZoomOut ? f_areaInfo.filedOfViewMin
                                         : f_areaInfo.fieldOfView;
}

void BoardScreen::Zoom(int32_t step) {
  if (stageBoard()->IsPositionMovingCamera()) return;
  f_distanceType = DistanceType(std::clamp(+f_distanceType + step, +DistanceType::ZoomOut, +DistanceType::ZoomIn));
  // Stepping to a missing level leads back to normal. With normal 35, no nearest level and a pinch
  // that ended at 42, plus brings the camera to 35; that is why UpdateScaleSprite keeps plus
  // usable beyond the normal distance.
  if (GetDistance(f_distanceType) <= 0) f_distanceType = DistanceType::Default;
  const float distance = GetDistance(f_distanceType);
  OnDistanceChosen(distance);
  UpdateScaleSprite(distance, true);
  stageBoard()->MoveDistanceCamera(distance, MOVE_TIME_CAMERA_DISTANCE, Interpolation::Mode::Sub);
}

void BoardScreen::UpdateScaleSprite(float distance, bool updateControl) {
  const float normal = f_areaInfo.fieldOfView;
  const auto set = [&](const char* button, bool usable) {
    f_scale->InvalidateButton(!usable, button);
    // During a pinch this is skipped: OnPinchBegan has disabled both buttons, and they stay so
    // until OnPinchEnded.
    if (updateControl) usable ? f_scale->EnableButton(button) : f_scale->DisableButton(button);
  };
  const bool between = f_distanceType == DistanceType::Default;
  set("button_plus",
      f_distanceType == DistanceType::ZoomOut || (between && (distance > normal || f_areaInfo.filedOfViewMax > 0)));
  set("button_minus",
      f_distanceType == DistanceType::ZoomIn || (between && (distance < normal || f_areaInfo.filedOfViewMin > 0)));
}

void BoardScreen::OnPinchBegan(float pinchDistance) {
  if (!f_enabledTouch) return;
  MatchScreen::OnPinchBegan(pinchDistance);
  ReleaseStage();
  for (const char* button : {"button_plus", "button_minus"}) f_scale->DisableButton(button);
}

void BoardScreen::OnPinching(float pinchDistance) {
  if (!f_enabledTouch || (f_areaInfo.filedOfViewMax <= 0 && f_areaInfo.filedOfViewMin <= 0)) return;
  MatchScreen::OnPinching(pinchDistance);
  // The board changes the distance by itself; the level and the buttons follow it here.
  f_distanceType = GetDistanceType(stageBoard()->GetDistanceCamera());
  UpdateScaleSprite(stageBoard()->GetDistanceCamera(), false);
}

void BoardScreen::OnPinchEnded(float pinchDistance) {
  if (!f_enabledTouch || (f_areaInfo.filedOfViewMax <= 0 && f_areaInfo.filedOfViewMin <= 0)) return;
  MatchScreen::OnPinchEnded(pinchDistance);
  f_distanceType = GetDistanceType(stageBoard()->GetDistanceCamera());
  UpdateScaleSprite(stageBoard()->GetDistanceCamera(), true);
  OnDistanceChosen(stageBoard()->GetDistanceCamera());
}

// Panels and bars

void BoardScreen::SetScaleSprite(MenuSprite& scale) {
  // Kept even when hidden, because the zoom methods use f_scale without a check.
  f_scale = &scale;
  if (f_areaInfo.filedOfViewMax <= 0 && f_areaInfo.filedOfViewMin <= 0) scale.Hide();
}

void BoardScreen::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  MatchScreen::OnButtonDecided(buttonName, spriteIndex, groupNo);
  if (buttonName == "button_plus") Zoom(1);
  if (buttonName == "button_minus") Zoom(-1);
}

void BoardScreen::EnableMap() {
  SetBoardControl(true);
  EnableAllButton();
  // Comes after EnableAllButton, so that a zoom button with nowhere left to go is disabled again.
  UpdateScaleSprite(stageBoard()->GetDistanceCamera(), true);
}
void BoardScreen::DisableMap() {
  SetBoardControl(false);
  DisableAllButton();
}

void BoardScreen::SetBoardControl(bool enabled) {
  f_enabledTouch = enabled;
  // A square held now would otherwise stay pressed, and a tap could still decide it, since
  // OnScreenTapped doesn't test f_enabledTouch.
  if (!enabled) ReleaseStage();
  if (stageBoard() != nullptr) enabled ? stageBoard()->EnableControl() : stageBoard()->DisableControl();
}

}  // namespace Orvane
