// From where the match is seen, and what would hide or disturb it.
#include "match/play/GameView.h"

#include "framework/Device.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Effect.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "match/gimmicks/Gimmick.h"
#include "match/hud/GameFooter.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/SideGauge.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"
#include "match/show/GroundEffects.h"
#include "match/show/KizunaSpurt.h"
#include "match/show/PlayEffect.h"
#include "match/show/Telop.h"
#include "rules/GameInfo.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Orvane {

using ViewPointType = GameCamera::ViewPointType;
using Mode = Interpolation::Mode;

namespace {

/// The opening of a match: from afar into the stadium, or one of four ways round the pitch.
constexpr int32_t OPENING_NUM = 5;

}  // namespace

void GameView::CreateTelop() { f_telop = f_game.AddTask(MakeTask<Telop>()); }
void GameView::CreateKizunaSpurt() { f_kizunaSpurt = f_game.AddTask(MakeTask<KizunaSpurt>()); }

// Camera

void GameView::CreateGameCamera() {
  Playing().gameCamera = f_game.AddTask(MakeTask<GameCamera>());
  Playing().gameCamera->SetChangeViewPointCallback(GameCamera::ProcessCallback::Weak(&f_game, [this](ViewPointType type) {
    const bool far = type == ViewPointType::Top || type == ViewPointType::BirdsEye || type == ViewPointType::Place;
    far ? Playing().field->DisableFieldDitherMask() : Playing().field->EnableFieldDitherMask();
    Playing().field->SetGoalDitherMask(FieldGoal::All, !far);
    if (far) Playing().field->ShowGoal(FieldGoal::All);
  }));
}

void GameView::InitGameCameraAngle() {
  GameCamera& camera = *Playing().gameCamera;
  if (GetHalf() == Half::Second || Playing().gameRestarted) return camera.BirdsEye();
  camera.Place();
  const int32_t opening = Match().random.NextInt(std::numeric_limits<int32_t>::max(), 0) % OPENING_NUM;
  if (opening == 0) return camera.ToBirdsEye({.time = GameCamera::MOVE_TIME_PLACE_TO_BIRDS_EYE, .mode = Mode::OutQuad});
  camera.Opening(static_cast<GameCamera::OpeningType>(opening - 1));
}

void GameView::MoveToBirdsEye() {
  GameCamera& camera = *Playing().gameCamera;
  camera.StopShake();
  if (camera.IsMovingBirdsEye()) return;
  // From close by the way up would be a long sweep.
  if (!camera.IsMoving() && !camera.IsTracking() && !camera.IsBirdsEye()) return camera.CutToBirdsEye();
  camera.ToBirdsEye({.time = GameCamera::Move_TIME_TO_BIRDS_EYE, .mode = Mode::OutQuad});
}

void GameView::MoveToTop() {
  GameCamera& camera = *Playing().gameCamera;
  if (camera.IsMovingTop()) return;
  camera.ToTop({.time = GameCamera::MOVE_TIME_BIRDS_EYE_TO_TOP, .mode = Mode::OutQuad});
  if (PlayTimer* timer = playTimers[static_cast<size_t>(+Match().turn.activeTeam)].get()) timer->Hide();
}

/// Who aims sees medals from above.
void GameView::UpdateTopView() {
  if (!Playing().gameCamera->IsTop()) return;
  SetCharacterViewMode(CharacterViewMode::Medal, false);
  if (PlayTimer* timer = playTimers[static_cast<size_t>(+Match().turn.activeTeam)].get()) timer->Show();
}

void GameView::UpdateGroundSigns(bool plays) {
  Playing().autoModeEffect->SetShown(plays && Playing().autoModeEnabled);
  // Where the pitch is too small to read on, the footer tells it.
  const bool far = Playing().gameCamera->GetHeightOffset() == GameCamera::HEIGHT_OFFSET_MORE_TOP;
  Playing().materialRuleEffect->SetShown(plays && !far && Playing().enabledCharacterBalloon);
  plays && far ? Playing().gameFooter->ShowMaterialRule() : Playing().gameFooter->HideMaterialRule();
}

/// The button "Values" tells on the medals who somebody is, and above them what can be done at once.
void GameView::UpdateMedalDetail() {
  const bool shown = Playing().enabledCharacterBalloon;
  const auto viewMode = shown ? MedalDetailViewMode::All : MedalDetailViewMode::None;
  if (std::exchange(f_characterMedalDetailViewMode, viewMode) == viewMode) return;
  EachCharacter([viewMode](Character& character) { character.SetMedalDetailViewMode(viewMode); });
  if (!shown) GetActivePlayer()->HideGuideBalloon();
  GetActivePlayer()->ShowEffectGuides(!shown);
}

void GameView::FocusOnBall() {
  Playing().gameCamera->FocusVertical(Playing().ball.get(), false, 0, {.time = GameCamera::MOVE_TIME_FOCUS, .mode = Mode::OutQuad});
}

void GameView::RotateView() {
  if (!Work().effect->IsPlaying<RotateScreenEffect>()) PlayEffect<RotateScreenEffect>();
  Playing().cameraDirection = WorkArea::ReverseDirection(Playing().cameraDirection);
  Playing().gameCamera->Rotate(GameCamera::EventCallBack::Weak(&f_game, [this] { ReflectCameraDirectionToFieldObject(); }));
}

void GameView::ReflectCameraDirectionToFieldObject() {
  const bool turned = Playing().cameraDirection != Define::Direction::BottomToTop;
  Playing().countDownEffect->MoveRotation({0, turned ? 180.0f : 0.0f, 0}, {10, Mode::Sub});
  EachFieldObject([](FieldObject& object) { object.OnRotateCamera(Playing().cameraDirection); });
}

void GameView::HideCharactersOfFront(const Character* mainTargetCharacter, const Character* subTargetCharacter) {
  if (mainTargetCharacter == nullptr) return;
  const engine::Vector3 camera = Playing().gameCamera->GetPosition();
  const float distance = engine::Vector3::Distance(camera, mainTargetCharacter->GetPosition());
  EachCharacter([&](Character& character) {
    if (&character == mainTargetCharacter || &character == subTargetCharacter) return;
    if (Mathf::IsInRangeByCircle(character.GetPosition(), character.GetRadius(), camera, distance)) character.Hide();
  });
}

Define::Direction GameView::GetDirectionOfEnabledGoalDitherMask(float positionZ) {
  const float distance = std::abs(Playing().gameCamera->GetPosition().z);
  if (distance < Match().pitch.rect.height / 2 || distance < std::abs(positionZ)) return Define::Direction::None;
  return positionZ > 0 ? Define::Direction::TopToBottom : Define::Direction::BottomToTop;
}

void GameView::DisableGoalDitherMask(const Character* mainCharacter) {
  const auto direction = mainCharacter == nullptr ? Define::Direction::None : GetDirectionOfEnabledGoalDitherMask(mainCharacter->GetPosition().z);
  Field& field = *Playing().field;
  field.SetGoalDitherMask(FieldGoal::All, false);
  field.ShowGoal(FieldGoal::All);
  if (direction == Define::Direction::None) return;
  const FieldGoal hidden = direction == Define::Direction::TopToBottom ? FieldGoal::Top : FieldGoal::Bottom;
  field.SetGoalDitherMask(hidden, true);
  field.HideGoal(hidden);
}

// Speed

float GameView::ConvertFixedAnimationSpeed(float baseSpeed) {
  const float timeScale = Device::GetTimeScale();
  return timeScale == 0 ? 0 : baseSpeed / timeScale;
}

// Clips

void GameView::HideEffectRangeAll() {
  EachCharacter([](Character& character) {
    character.BlinkEffectRange(EffectRangeType::Block, false);
    character.HideEffectRange();
    character.HideEffectRangeOfBallKeep();
  });
  Playing().ball->HideEffectRange(EffectRangeType::None);
  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
}

void GameView::CancelEffectAll() {
  if (Work().effect) Work().effect->CancelAll();
  if (f_kizunaSpurt) f_kizunaSpurt->Hide();
  EachCharacter([](Character& character) { character.StopEffect(CharacterEffectType::Num); });
}

void GameView::HideUnnecessaryObjectsForClipPlayback(ClipType clipType) {
  HideEffectRangeAll();
  Playing().scoreBoard->Close();
  CloseSideGauge();
  Ball& ball = *Playing().ball;
  ball.SetScaleOfSpecialShootEffect(1);
  ball.PauseSpecialShootEffect(false);
  ball.Hide();
  f_game.ballPlay->ResetCorrectShootBallPosition(true);
  HideCharacters();
  Playing().gimmick->Hide();
  Field& field = *Playing().field;
  const FieldInfo* info = Data::GetFieldInfo(field.GetID());
  const bool moment = clipType == ClipType::GoalMoment && info != nullptr && info->goalClipDitherEnabled;
  const bool move = clipType == ClipType::SpecialMove;
  field.SetGoalDitherMask(FieldGoal::All, move);
  moment || move ? field.EnableFieldDitherMask() : field.DisableFieldDitherMask();
}

void GameView::ShowUnnecessaryObjectsForClipPlayback(ClipType) {
  ShowCharacters();
  Playing().ball->Show();
  Playing().gimmick->Show();
}

// Side gauges

void GameView::OpenSideGauge() {
  for (const engine::Ref<SideGauge>& gauge : sideGauges) {
    gauge->Open();
    gauge->StopBlink();
  }
}

void GameView::CloseSideGauge() {
  for (const engine::Ref<SideGauge>& gauge : sideGauges) gauge->Close();
}

bool GameView::IsSideGaugeTouching(const Vector2& touchPoint) const {
  return std::ranges::any_of(sideGauges, [&](const engine::Ref<SideGauge>& gauge) { return gauge && gauge->IsTouching(touchPoint); });
}

}  // namespace Orvane
