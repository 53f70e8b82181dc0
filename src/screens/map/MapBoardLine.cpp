/*
 * Manages the pictures that lie on a board between and beside its squares, and lets them appear
 * over time. MapBoardGroup collects sprites below one object and addresses them by index;
 * MapBoardLine and MapBoardCut fill it in OnAwake and animate it in OnUpdate. Starting an
 * animation only sets the phase and its counters. The phase time then counts up to the next step
 * and is set back where a step repeats or has to wait, and IsAnimating tells the caller when it is
 * over.
 */
#include "screens/map/MapBoardLine.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"

namespace Orvane {

using engine::ToText;

namespace {
constexpr int32_t PRIORITY_BASE = 0, PRIORITY_LINE = 40, PRIORITY_CUT = 20;
/// Looks that a dot can have.
constexpr int32_t LOOKS_STORY = 2, LOOKS_TRAINING_GROUND = 9;
/// Ticks from the opening of a picture on.
constexpr int32_t WAIT_TIME = 11;
}  // namespace

// Both

template <class F>
void MapBoardGroup::ForSprites(int32_t index, F f) const {
  // A negative index reaches all sprites; one past the end reaches none, without an error.
  for (int32_t i = 0; i < std::ssize(f_sprites); ++i)
    if (index < 0 || index == i) f(*f_sprites[static_cast<size_t>(i)]);
}

engine::SceneObject* MapBoardGroup::parentObject() {
  // Made on first use, by AddSprite or SetParentObject, whichever comes first; only then is the
  // position set.
  if (f_parentObject == nullptr) {
    f_parentObject = CreateGameObject(f_objectName, this);
    f_parentObject->SetPosition(f_position);
  }
  return f_parentObject;
}
void MapBoardGroup::SetParentObject(engine::SceneObject* parent) { parentObject()->SetParent(parent, true); }

Sprite* MapBoardGroup::AddSprite(std::string_view fileName) {
  Sprite* sprite = graphic()->AddSprite(this);
  sprite->SetData(fileName);
  sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  sprite->Hook(parentObject());
  f_sprites.emplace_back(sprite);
  return sprite;
}

void MapBoardGroup::SetPosition(int32_t index, const Vector3& position) {
  ForSprites(index, [&](Sprite& sprite) { sprite.SetPosition(position); });
}
engine::Vector3 MapBoardGroup::GetPosition(int32_t index) const {
  return index >= 0 && index < std::ssize(f_sprites) ? f_sprites[static_cast<size_t>(index)]->GetPosition() : Vector3{};
}
void MapBoardGroup::SetName(int32_t index, std::string_view name) {
  ForSprites(index, [&](Sprite& sprite) { sprite.SetName(name); });
}
void MapBoardGroup::SetShown(int32_t index, bool shown) {
  ForSprites(index, [&](Sprite& sprite) { sprite.SetShown(shown); });
}

// Routes

MapBoardLine::MapType MapBoardLine::GetMapType(Type type) {
  using enum Type;
  const bool training = type == TrainingGround_offence || type == TrainingGround_defence || type == TrainingGround_physical ||
                        type == TrainingGround_specialMove;
  return training ? MapType::TrainingGround : MapType::StoryMap;
}

void MapBoardLine::OnAwake() {
  Task::OnAwake();
  Task::SetName("MapBoardLine");
  for (int32_t i = 0; i < f_num; ++i) {
    Sprite* dot = AddSprite(GetMapType(f_type) == MapType::TrainingGround ? PREFAB_NAME_TRAINING_GROUND : PREFAB_NAME_STORY);
    dot->SetDrawPriority(PRIORITY_BASE, "line_base");
    dot->SetDrawPriority(PRIORITY_LINE, "line_0");
  }
  SetType(f_type);
}

// Changes the look alone. The prefab was chosen in OnAwake by f_type, so the new type must belong
// to the same map type.
void MapBoardLine::SetType(Type type) {
  const bool training = GetMapType(type) == MapType::TrainingGround;
  // Training types count from TrainingGround_XXX_0: offence is 5 and that is 3, so the part below
  // line_2 is shown. Story types are used as they are: StoryMap_Secret gives line_1.
  const int32_t look = training ? +type - +Type::TrainingGround_XXX_0 : +type;
  for (int32_t i = 0; i < (training ? LOOKS_TRAINING_GROUND : LOOKS_STORY); ++i)
    ForSprites(-1, [&, parent = "line_" + ToText(i)](Sprite& dot) { dot.SetShown(i == look, {"line_0", parent}); });
}

void MapBoardLine::Play(WaitTime waitTime, bool skipAnimation) {
  if (skipAnimation) return Show();
  f_spriteIndex = 0;
  f_waitTime = +waitTime;
  SetPhase(PHASE_PLAY, true);
}

void MapBoardLine::OnUpdate() {
  Task::OnUpdate();
  if (GetPhase() != PHASE_PLAY || GetPhaseTime() != f_waitTime) return;
  // Comes one wait after the last dot: with 3 dots and Normal the count reaches 10 four times,
  // three times for a dot and once to end.
  if (f_spriteIndex >= f_num) return SetPhase(PHASE_IDLE);
  SOUND::SE().PLAY(Define::SE::Cancel);
  Show(f_spriteIndex++);
  SetPhaseTime(0);
}

// Pictures

void MapBoardCut::OnAwake() {
  Task::OnAwake();
  Task::SetName("MapBoardCut");
  for (const std::string& fileName : f_fileNames) AddSprite(fileName)->SetDrawPriority(PRIORITY_CUT);
}

void MapBoardCut::PlayAnimation(AnimationType animationType, int32_t index) {
  if (animationType != AnimationType::Unlock)
    return ForSprites(index,
                      [&](Sprite& picture) { picture.PlayAnimation(animationType == AnimationType::Wait ? "wait" : "lock"); });
  // Without pictures this gives -1; OnUpdate then finds none and merely lets the time pass until
  // WAIT_TIME.
  f_index = index >= 0 ? index : GetNumCut() - 1;
  SetPhase(PHASE_ANIMATION, true);
}

void MapBoardCut::OnUpdate() {
  Task::OnUpdate();
  if (GetPhase() != PHASE_ANIMATION) return;
  const auto picture = f_index >= 0 && f_index < GetNumCut() ? f_sprites[static_cast<size_t>(f_index)] : nullptr;
  if (GetPhaseTime() == 0 && picture != nullptr) {
    picture->PlayAnimation("open");
    SOUND::SE().PLAY(Define::SE::AreaOpenCut);
  } else if (GetPhaseTime() == 1 && picture != nullptr) {
    // The count stands at 1 while "open" plays, so WAIT_TIME is measured from the end of that
    // animation, not from its start.
    if (picture->IsAnimating()) return SetPhaseTime(1);
    picture->PlayAnimation("wait");
  } else if (GetPhaseTime() == WAIT_TIME) {
    f_index = -1;
    SetPhase(PHASE_IDLE);
  }
}

}  // namespace Orvane
