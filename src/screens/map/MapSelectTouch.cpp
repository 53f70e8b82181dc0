// Fingers on the board: what they touch, and how near the camera is.
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Areas.h"
#include "masterdata/Stages.h"
#include "player/LocalSaveData.h"
#include "screens/home/HomeFooter.h"
#include "screens/map/MapSelect.h"
#include "screens/map/StageProgress.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using Define::StageType;

namespace {

// Ticks for one step of the zoom buttons, whatever the distance between the two.
constexpr int32_t MOVE_TIME_CAMERA_DISTANCE = 10;
/// Board units in a tick.
constexpr float VALUE_MOVE_CAMERA = 2.5f;
/// From there on a finger pulls the board.
constexpr float VALUE_PERMISSION_TOUCHING = 20;
/// A square's collider lies so many objects below the one that has the stage's number for a name.
constexpr int GENERATIONS = 4;

bool LeadsOn(StageType type) {
  return type == StageType::AreaMovementNext || type == StageType::AreaMovementBack || type == StageType::SecretEntrance || type == StageType::SecretExit;
}

}  // namespace

// Squares

StageInfo* MapSelect::FindTouchedStage() const {
  // A menu sprite under the finger hides the board. Otherwise the object hit is followed upwards
  // by GENERATIONS parents, and the name found there is read as the stage's number. A hit on
  // anything else ends in null, either for want of parents or because the name is no number.
  const engine::Vector3 point = input()->touchPanel()->GetTouchPosition(TouchPanel::PositionType::Screen);
  if (graphic()->IsHitMenuSprite({point.x, point.y})) return nullptr;
  const engine::SceneObject* object = f_board->GetCamera()->GetGameObjectByScreenPosition(point);
  for (int i = 0; i < GENERATIONS && object != nullptr; ++i) object = object->parent();
  const auto number = object != nullptr ? engine::ParseNumber<int32_t>(object->name()) : std::nullopt;
  return number ? StageProgress::FindStage(f_areaInfo, StageProgress::GetStageID(f_areaInfo, *number)) : nullptr;
}

// Only released stages react, and never an empty square, the start or an item already taken. In
// Series1, items and ways onward also depend on the stages that release them.
bool MapSelect::CanTouch(const StageInfo& stage) const {
  if (!StageProgress::IsReleased(stage) || stage.type == StageType::None || stage.type == StageType::Start) return false;
  if (stage.type == StageType::Item && StageProgress::IsCleared(stage)) return false;
  const bool guarded = stage.type == StageType::Item || stage.type == StageType::AreaMovementNext || stage.type == StageType::SecretEntrance;
  if (f_areaInfo.series != Define::Series::Series1 || !guarded) return true;
  const auto& conditions = stage.releaseConditionInfos;
  // One cleared stage before this one is enough. A missing or hidden one is passed over, but
  // refuses the touch if it is last in the list. So hidden then uncleared allows the touch,
  // uncleared then hidden refuses it, and no conditions at all allow it.
  for (const StageReleaseConditionInfo& condition : conditions) {
    const StageInfo* before = StageProgress::FindStage(f_areaInfo, condition.releaseStageID);
    if (before == nullptr || before->hide) {
      if (&condition == &conditions.back()) return false;
    } else if (StageProgress::IsCleared(*before)) {
      return true;
    }
  }
  return true;
}

// Only remembers the stage and where the finger came down. The choice falls in OnScreenTouchEnded,
// if the finger has not wandered off by then.
void MapSelect::OnScreenTouchBegan(const engine::Vector3& touchPosition) {
  if (!f_enabledTouch) return;
  SubScreen::OnScreenTouchBegan(touchPosition);
  const StageInfo* stage = FindTouchedStage();
  if (stage == nullptr || !CanTouch(*stage)) return;
  f_touchStage = f_board->GetStageSprite(stage->ID);
  f_touchStartPosition = touchPosition;
  f_touchStage->SetButtonStatus(ButtonStatus::Downed);
}

void MapSelect::OnScreenTouching(const engine::Vector3& touchPosition) {
  if (!f_enabledTouch || f_touchStage == nullptr) return;
  SubScreen::OnScreenTouching(touchPosition);
  const engine::Vector3 moved = touchPosition - f_touchStartPosition;
  // Beyond this distance the touch counts as pulling the board, and the stage is let go for good
  // until the next touch. Moving by 12 and 16 is exactly 20 and still holds; 15 and 20 make 25 and
  // let go.
  if (engine::Vector3{moved.x, moved.y, 0}.Length() > VALUE_PERMISSION_TOUCHING) ReleaseStage();
}

// May be called without a stage held, as OnPinchBegan does.
void MapSelect::ReleaseStage() {
  if (f_touchStage != nullptr) f_touchStage->SetButtonStatus(ButtonStatus::Normal);
  f_touchStage = nullptr;
}

void MapSelect::OnScreenTouchEnded(const engine::Vector3& touchPosition) {
  if (!f_enabledTouch || f_touchStage == nullptr) return;
  SubScreen::OnScreenTouchEnded(touchPosition);
  // Must be fetched before ReleaseStage, which sets f_touchStage to null.
  const StageInfo& stage = f_touchStage->GetStageInfo();
  ReleaseStage();
  SOUND::SE().PLAY(Define::SE::Decide);
  DecideStage(stage);
}

// Each branch either opens a child, leaves the area, or enables the map again, since the map is
// disabled first. The order of the tests matters: a timed lock comes before everything, and items
// come before the question whether the stage is unlocked.
void MapSelect::DecideStage(const StageInfo& stage) {
  DisableMap();
  Work().selectedTrekkalStageID = stage.ID;
  if (f_board->GetLockType(stage.ID) == MapBoardStageStory::LockType::TimedExpression) return OpenChild(ChildMenuType::AreaLockDialog);
  if (stage.type == StageType::Item) return ConnectStageItemGet(stage);
  if (!StageProgress::IsUnlocked(stage)) {
    // The dialog is only noted here; the timer in MoveCamera opens it when the camera has arrived.
    OpenLater(ChildMenuType::UnlockCondition);
    return MoveCamera(stage.ID);
  }
  if (LeadsOn(stage.type)) return stage.areaMovementID > 0 ? MoveArea(stage.areaMovementID) : OpenChild(ChildMenuType::AreaLockDialog);
  // A stage that is not played has nothing to open, so the board is given back at once.
  if (!StageProgress::IsPlayed(stage)) return EnableMap();
  OpenLater(ChildMenuType::StageDetail);
  // StageDetail is not among the WAYS, so this closes the panels without a timer, and MoveCamera
  // below opens the child.
  CloseButtons();
  if (HomeFooter* footer = Work().homeFooter) footer->Close();
  MoveCamera(stage.ID);
}

void MapSelect::MoveCamera(int32_t stageID) {
  const engine::Vector3 target = f_board->GetPositionStage(stageID), way = target - f_board->GetPositionCamera();
  // Height does not count, only the way across the board: 30 units take 12 ticks, 31 units take
  // 12.4 and so 13.
  const int32_t time = Mathf::CeilToInt(engine::Vector3{way.x, 0, way.z}.Length() / VALUE_MOVE_CAMERA);
  if (time > 0) f_board->MovePositionCamera(target, time, Interpolation::Mode::Sub, true);
  // At least one tick, so that a pending child opens even when the camera is already there.
  EntryTimerEvent([this] { OpenPendingChild(); }, std::max(time, 1));
}

// Zoom. In the tables the nearest distance is called the greatest.

MapSelect::DistanceType MapSelect::GetDistanceType(float distance) const {
  // A limit of 0 means that the area does not zoom that way. With normal 40, nearest 25 and
  // farthest 60, a distance of 25 is ZoomIn, 30 is Default and 60 is ZoomOut. Without a farthest
  // limit, 70 is Default as well.
  const float normal = f_areaInfo.fieldOfView, nearest = f_areaInfo.filedOfViewMax, farthest = f_areaInfo.filedOfViewMin;
  if (distance <= 0 || (distance <= normal && nearest <= 0) || (distance >= normal && farthest <= 0)) return DistanceType::Default;
  if (nearest > 0 && distance <= nearest) return DistanceType::ZoomIn;
  return farthest > 0 && distance >= farthest ? DistanceType::ZoomOut : DistanceType::Default;
}

float MapSelect::GetDistance(DistanceType type) const {
  return type == DistanceType::ZoomIn ? f_areaInfo.filedOfViewMax : type == DistanceType::ZoomOut ? f_areaInfo.filedOfViewMin : f_areaInfo.fieldOfView;
}

void MapSelect::Zoom(int32_t step) {
  // A step during a camera movement is dropped, not stored for later.
  if (f_board->IsPositionMovingCamera()) return;
  // Relies on ZoomOut being the smallest and ZoomIn the greatest value of DistanceType.
  f_distanceType = DistanceType(std::clamp(+f_distanceType + step, +DistanceType::ZoomOut, +DistanceType::ZoomIn));
  // An area without that limit has no distance for it, and the camera goes to the normal one.
  if (GetDistance(f_distanceType) <= 0) f_distanceType = DistanceType::Default;
  const float distance = GetDistance(f_distanceType);
  Work().localSaveData->area.cameraDistance = static_cast<int32_t>(distance);
  Work().localSaveData->Save(true);
  UpdateScaleSprite(distance, true);
  f_board->MoveDistanceCamera(distance, MOVE_TIME_CAMERA_DISTANCE, Interpolation::Mode::Sub);
}

// While fingers pinch, updateControl is false: the buttons change their looks but stay switched
// off, as OnPinchBegan left them.
void MapSelect::UpdateScaleSprite(float distance, bool updateControl) {
  const float normal = f_areaInfo.fieldOfView;
  const auto set = [&](const char* button, bool usable) {
    MenuSprite& scale = *f_sprites[SPRITE_SCALE];
    scale.InvalidateButton(!usable, button);
    if (updateControl) usable ? scale.EnableButton(button) : scale.DisableButton(button);
  };
  // Between the limits a button is also usable if it only leads back to normal: at distance 50
  // with normal 40 and no nearest limit, plus still works, and Zoom falls back to 40.
  const bool between = f_distanceType == DistanceType::Default;
  set("button_plus", f_distanceType == DistanceType::ZoomOut || (between && (distance > normal || f_areaInfo.filedOfViewMax > 0)));
  set("button_minus", f_distanceType == DistanceType::ZoomIn || (between && (distance < normal || f_areaInfo.filedOfViewMin > 0)));
}

void MapSelect::OnPinchBegan(float pinchDistance) {
  if (!f_enabledTouch) return;
  SubScreen::OnPinchBegan(pinchDistance);
  // Otherwise the first finger's stage would be chosen when the pinch ends.
  ReleaseStage();
  for (const char* button : {"button_plus", "button_minus"}) f_sprites[SPRITE_SCALE]->DisableButton(button);
}

void MapSelect::OnPinching(float pinchDistance) {
  if (!f_enabledTouch || (f_areaInfo.filedOfViewMax <= 0 && f_areaInfo.filedOfViewMin <= 0)) return;
  SubScreen::OnPinching(pinchDistance);
  f_distanceType = GetDistanceType(f_board->GetDistanceCamera());
  UpdateScaleSprite(f_board->GetDistanceCamera(), false);
}

void MapSelect::OnPinchEnded(float pinchDistance) {
  if (!f_enabledTouch || (f_areaInfo.filedOfViewMax <= 0 && f_areaInfo.filedOfViewMin <= 0)) return;
  SubScreen::OnPinchEnded(pinchDistance);
  f_distanceType = GetDistanceType(f_board->GetDistanceCamera());
  UpdateScaleSprite(f_board->GetDistanceCamera(), true);
  // Saved once when the fingers leave, not on every movement as they pinch.
  Work().localSaveData->area.cameraDistance = Mathf::RoundToInt(f_board->GetDistanceCamera());
  Work().localSaveData->Save(true);
}

}  // namespace Orvane
