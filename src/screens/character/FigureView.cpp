/*
 * Shows a figure before a camera and a light of its own, and lets fingers turn and zoom it. The
 * figure hangs by its neck on a pivot, and turning and zooming change the pivot, not the model. A
 * figure made here is loaded first and taken when it is ready, a borrowed one is taken at once in
 * OnAwake. In the main phase OnUpdate corrects the neck of a new figure, then lets touches in, and
 * from then on calls UpdateMain each tick, where drag, glide and zoom share the speeds and the
 * scale.
 */
#include "screens/character/FigureView.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"
#include "graphics/Light.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "player/CharacterEntity.h"
#include "screens/home/Header.h"
#include "ui/Footer.h"

#include <utility>

namespace Orvane {

using engine::Vector3;
using TouchStatus = TouchPanel::TouchStatus;

namespace {

constexpr float DRAG_FORCE = 0.5f, GLIDE = 0.8f, SPEED_MIN = 0.5f, SPEED_MAX = 20;
constexpr float PINCH_FORCE = 0.001f, PINCH_DECAY = 0.7f, ELASTICITY = 0.4f;
/// The strips of the bars.
constexpr float HEADER = 150, FOOTER = 100;
/// Ticks before fingers count.
constexpr int32_t START_TIME = 6;
constexpr Vector3 OUT_OF_SIGHT{10000, 0, 0}, FIELD_POSITION{0, -4, 0};
constexpr float FIELD_SCALE = 0.3f;

// Heights count from the middle of the screen. With a range 1000 high, the header is above 350 and
// the footer below -400.
bool IsOnBars(float y) {
  const float half = Services::display()->GetRangeArea().y / 2;
  return y > half - HEADER || y < FOOTER - half;
}

}  // namespace

// Its place is noted here, before HangFigure overwrites layer, offset, position and scale;
// RestoreFigure needs the old values.
FigureView::FigureView(CharacterFigure& characterFigure)
    : f_figureModel(&characterFigure), f_borrowed(PlaceOf(characterFigure)) {}
FigureView::FigureView(int32_t characterID, Define::Rarity rarity) : f_characterID(characterID), f_rarity(rarity) {}

void FigureView::OnAwake() {
  Menu::OnAwake();
  SetName("FigureView");
  Camera& camera = *Work().cameras[Define::CAMERA_FIGURE_VIEW];
  camera.Show();
  camera.SetPosition({0, 0, -55});
  camera.SetRotation({});
  // The footer is lifted to the layer of the header for as long as the view lives; OnDestroy puts
  // it back.
  if (Footer* footer = Work().footer) footer->SetRenderLayer(Define::RENDER_LAYER_HEADER);
  f_figureObject = CreateGameObject("Pivot", this);
  Light* light = graphic()->AddLight(this);
  light->ClearRenderLayer();
  light->AddRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  light->SetLightType(Light::LightType::Directional);
  light->SetRotation({50, -22, 56});
  light->SetIntensity(0.45f);
  light->SetShadowType(Light::ShadowType::None);
  if (f_figureModel == nullptr) return CreateFigure();
  TakeFigure();
}

void FigureView::CreateFigure() {
  // The phase is set before the ID is looked up. When nothing is found, the view stays in loading
  // without a figure and waits for SetCharacter.
  SetPhase(PHASE_LOAD);
  const CharacterInfo* info = Data::GetCharacterInfo(f_characterID);
  if (info == nullptr) return;
  f_figureModel = AddTask(MakeTask<CharacterFigure>());
  f_figureModel->SetTeamColor({30, 160, 255});
  f_figureModel->SetRarity(f_rarity);
  f_figureModel->SetAttribute(info->attribute);
  f_figureModel->SetData(info->figureInfo, CharacterFigure::PoseCategory::Default, 0);
  // Hidden until it is ready; HangFigure shows it.
  f_figureModel->Hide();
}

void FigureView::SetCharacter(int32_t characterID) {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  if (info == nullptr) return;
  // Has to come before f_characterID changes, because -1 is how it knows a borrowed figure. It
  // gives that one back and clears the reference, so the Exit below ends only a figure made here.
  RestoreFigure();
  if (f_figureModel != nullptr) f_figureModel->Exit();
  f_characterID = characterID;
  f_rarity = Define::Rarity(info->rarity);
  CreateFigure();
}
void FigureView::SetCharacter(const CharacterEntity& character) { SetCharacter(character.ID()); }

void FigureView::DeleteModel() {
  RestoreFigure();
  if (f_figureModel != nullptr) f_figureModel->Exit();
  f_figureModel = nullptr;
  if (f_fieldModel != nullptr) graphic()->RemoveModel(f_fieldModel.get());
  // Without the name OnUpdate does not set up a field that was still loading.
  f_fieldModelName.clear();
  SetPhase(PHASE_LOAD);
}

void FigureView::TakeFigure() {
  HangFigure();
  Reset();
  // The head of a figure that was hidden is still at its feet.
  if (f_characterID != -1) f_figureObject->SetPosition(OUT_OF_SIGHT);
  SetPhase(PHASE_MAIN);
}

/// Holds the figure by its neck, so that it turns about it.
void FigureView::HangFigure() {
  // The scale goes to one before the neck is measured. A neck at height 15 then puts the figure at
  // -15, and the neck lies in the pivot's origin.
  f_figureModel->SetScale({1, 1, 1});
  const float neck = GetNeckHeight();
  f_figureModel->GetRootModel()->Hook(f_figureObject);
  f_figureModel->SetPositionOffset({});
  f_figureModel->SetPosition({0, -neck, 0});
  f_figureModel->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  f_figureModel->Show();
}

void FigureView::ChangeFigure(CharacterFigure& characterFigure) {
  // The place must be noted before HangFigure changes it. Unlike TakeFigure this does not call
  // Reset, so the new figure takes over the turn and the size of the pivot.
  f_borrowed = PlaceOf(characterFigure);
  f_figureModel = &characterFigure;
  HangFigure();
}

void FigureView::SetField(int32_t fieldID) {
  if (f_fieldModel != nullptr) graphic()->RemoveModel(f_fieldModel.get());
  const FieldInfo* field = Data::GetFieldInfo(fieldID);
  // The name is also the sign that a field is still to be set up: OnUpdate looks for it, and
  // CreateField empties it, so that this happens once. An unknown field only removes the old one.
  f_fieldModelName = field != nullptr ? "ModelPrefabs/Games/Fields/field_" + engine::ToText(field->fileID) : std::string();
  if (field != nullptr) resourceLoader()->LoadRsPrefab(f_fieldModelName, this);
}

void FigureView::CreateField() {
  f_fieldModel = graphic()->AddModel(this);
  f_fieldModel->SetData(std::exchange(f_fieldModelName, {}));
  f_fieldModel->SetRenderLayer(Define::RENDER_LAYER_FIGUREVIEW);
  // Hung on the pivot, the field turns with the figure.
  f_fieldModel->Hook(f_figureObject);
  f_fieldModel->SetScale(Vector3::One() * FIELD_SCALE);
  f_fieldModel->SetPosition(FIELD_POSITION);
}

float FigureView::GetNeckHeight() const {
  return f_figureModel->GetPositionToRootModel(f_figureModel->GetHookObject(CharacterFigure::HookPoint::Neck)).y;
}

void FigureView::RestoreFigure() {
  // Passes over figures made here and an empty view. A borrowed figure leaves the pivot before it
  // gets its old values, which were noted before it hung there. The reference is cleared at the
  // end, so a second call does nothing.
  if (f_characterID != -1 || f_figureModel == nullptr) return;
  f_figureModel->GetRootModel()->Hook(nullptr);
  f_figureModel->SetRenderLayer(f_borrowed.renderLayer);
  f_figureModel->SetPositionOffset(f_borrowed.positionOffset);
  f_figureModel->SetPosition(f_borrowed.position);
  f_figureModel->SetRotation(f_borrowed.rotation);
  f_figureModel->SetScale(f_borrowed.scale);
  f_figureModel = nullptr;
}

FigureView::Borrowed FigureView::PlaceOf(const CharacterFigure& figure) {
  return {figure.GetRenderLayer(), figure.GetPosition(), figure.GetPositionOffset(), figure.GetRotation(), figure.GetScale()};
}

void FigureView::SetPose(CharacterFigure::PoseCategory category, int32_t pose) {
  if (f_figureModel != nullptr) f_figureModel->SetPose(category, pose);
}
void FigureView::SetRenderLayer(int32_t renderLayer) {
  if (f_figureModel != nullptr) f_figureModel->SetRenderLayer(renderLayer);
}
void FigureView::Show(int32_t) {
  if (f_figureModel != nullptr) f_figureModel->Show();
}
void FigureView::Hide(int32_t) {
  if (f_figureModel != nullptr) f_figureModel->Hide();
}
void FigureView::ShowPedestal() {
  if (f_figureModel != nullptr) f_figureModel->ShowPedestal();
}
void FigureView::HidePedestal() {
  if (f_figureModel != nullptr) f_figureModel->HidePedestal();
}

void FigureView::Reset() {
  f_figureObject->SetEulerAngles({0, 180, 0});
  f_figureObject->SetLocalScale(Vector3::One() * START_SIZE);
  f_figureScale = START_SIZE;
  f_speedX = f_speedY = f_scaleAdd = 0;
}

// Undoes what OnAwake changed outside the view. A borrowed figure is not given back here;
// RestoreFigure has to be called for that.
void FigureView::OnDestroy() {
  Work().cameras[Define::CAMERA_FIGURE_VIEW]->Hide();
  if (Footer* footer = Work().footer) footer->SetRenderLayer(Define::RENDER_LAYER_FOOTER);
}

void FigureView::OnBackKey() {
  Footer* footer = Work().footer;
  const Header* header = Work().header;
  if (footer != nullptr && footer->IsOpened() && (header == nullptr || !header->IsPlayGuideOpened()))
    footer->ChangeButtonStatusToDecided(Footer::Button::Back);
}

void FigureView::OnUpdate() {
  Menu::OnUpdate();
  if (GetPhase() == PHASE_LOAD && f_figureModel != nullptr && f_figureModel->IsReady()) TakeFigure();
  if (!f_fieldModelName.empty() && !resourceLoader()->IsLoading(this)) CreateField();
  if (GetPhase() != PHASE_MAIN) return;
  // The neck of a new figure can be measured only when it has taken up its pose. Until then the
  // pivot waits out of sight; now the figure is hung again by its true neck, and the pivot comes
  // to the middle.
  if (GetPhaseTime() == POSE_TIME && f_characterID != -1) {
    f_figureModel->SetPosition({0, -GetNeckHeight(), 0});
    f_figureObject->SetPosition({});
  }
  // Touches are let in once, at tick 5, and count from tick 6, well after the pose of tick 2.
  if (GetPhaseTime() == START_TIME - 1) {
    EnableMenuTouch();
    Work().footer->EnableAllButton();
  }
  if (GetPhaseTime() >= START_TIME) UpdateMain();
}

// Fingers

void FigureView::UpdateMain() {
  const TouchPanel& panel = *input()->touchPanel();
  const TouchStatus status = panel.GetTouchStatus();
  if (Work().footer->IsButtonDecidedEnd(Footer::Button::Reset)) {
    Reset();
    Work().footer->EnableAllButton();
  }
  UpdateZoom();
  // Once two fingers have pinched, the one that stays down must not turn the figure. The flag
  // therefore holds until no finger is left.
  if (status == TouchStatus::None) f_pinched = false;
  const bool touching = status != TouchStatus::None && status != TouchStatus::Ended;
  const Vector3 position = panel.GetTouchPosition(TouchPanel::PositionType::Screen);
  const bool elsewhere = !CanMenuTouch() || IsOnBars(panel.GetTouchPosition(TouchPanel::PositionType::View).y);
  // Decided only when the finger comes down, so a drag that begins on a bar does not seize the
  // figure when it moves off it.
  if (status == TouchStatus::Began) f_held = !elsewhere && (f_ignoreHitSprite || panel.IsFree());
  // Over the bars the position is still followed; otherwise the figure would jump when the finger
  // comes back.
  if (status == TouchStatus::Began || (touching && elsewhere)) {
    f_lastTouchPosition = position;
  } else if (touching && !f_pinched) {
    // The old position less the new one: a finger that goes from 100 to 110 gives -10, and with
    // DRAG_FORCE a turn of -5 degrees.
    const Vector3 moved = std::exchange(f_lastTouchPosition, position) - position;
    if (f_held && (f_ignoreHitSprite || !graphic()->IsHitMenuSprite({position.x, position.y}))) Drag(moved);
  } else {
    Glide();
  }
}

void FigureView::SetRotateType(RotateType rotateType) {
  f_rotateType = rotateType;
  f_axis = rotateType == RotateType::Fixed ? f_figureObject->up() : Vector3::Up();
}

void FigureView::Drag(const Vector3& moved) {
  if (f_rotateType == RotateType::VerticalOnly) return;
  f_speedX = DRAG_FORCE * moved.x;
  if (f_rotateType != RotateType::Free) return Turn();
  f_speedY = DRAG_FORCE * moved.y;
  // A free figure turns about one axis at a time, and the larger speed wins. A move of (6, 2)
  // gives speeds 3 and 1 and turns it sideways only; a move of (1, 0) gives 0.5, which is too
  // little, and both speeds become zero.
  const bool horizontal = Mathf::Abs(f_speedX) > Mathf::Abs(f_speedY) && Mathf::Abs(f_speedX) > 1;
  if (horizontal) f_speedY = 0;
  else f_speedX = 0;
  if (!horizontal && Mathf::Abs(f_speedY) <= 1) {
    f_speedY = 0;
    return;
  }
  // Angles are straightened only when the direction changes, not during a drag in one direction.
  if (std::exchange(f_isHorizon, horizontal) != horizontal) Straighten();
  Turn();
}

// Runs in ticks without a drag. A speed of 10 goes on as 8, 6.4 and 5.12 and becomes zero in the
// fourteenth tick. The limit of 20 applies only here, so a drag itself follows the finger at any
// speed.
void FigureView::Glide() {
  for (float* speed : {&f_speedX, &f_speedY}) {
    *speed *= GLIDE;
    if (Mathf::Abs(*speed) < SPEED_MIN) *speed = 0;
    *speed = Mathf::Clamp(*speed, -SPEED_MAX, SPEED_MAX);
  }
  if (f_rotateType != RotateType::Fixed) Turn();
}

void FigureView::Turn() {
  if (f_speedX != 0) f_figureObject->Rotate(f_axis, f_speedX);
  if (f_speedY != 0) f_figureObject->Rotate(Vector3::Right(), -f_speedY);
}

void FigureView::Straighten() {
  constexpr float QUARTER = 90, NEARLY = 15;
  Vector3 angles = f_figureObject->eulerAngles();
  for (float* angle : {&angles.x, &angles.y, &angles.z}) {
    // An angle of 100 is 10 away from 90 and becomes 90; one of 110 is 20 away and stays.
    const float upright = Mathf::Round(*angle / QUARTER) * QUARTER;
    if (Mathf::Abs(*angle - upright) <= NEARLY) *angle = upright;
  }
  f_figureObject->SetEulerAngles(angles);
}

void FigureView::UpdateZoom() {
  if (input()->IsPinching() && CanMenuTouch()) {
    const float distance = input()->GetPinchDistance();
    // The first tick of a pinch has nothing to compare with and only notes the distance. After
    // that, fingers that move 40 further apart add 0.04 to the scale.
    if (f_lastPinchDistance) f_scaleAdd = (distance - *f_lastPinchDistance) * PINCH_FORCE;
    f_lastPinchDistance = distance;
    f_pinched = true;
  } else {
    f_lastPinchDistance.reset();
  }
  // This part runs without a pinch too, so zooming fades out after the fingers have left. Beyond a
  // limit each tick takes back two fifths of the excess: 1.2 becomes 1.16, then 1.136.
  f_figureScale += f_scaleAdd;
  f_scaleAdd *= PINCH_DECAY;
  // The limits give a little.
  f_figureScale += (Mathf::Clamp(f_figureScale, MIN_SIZE, MAX_SIZE) - f_figureScale) * ELASTICITY;
  f_figureObject->SetLocalScale(Vector3::One() * f_figureScale);
}

}  // namespace Orvane
