/*
 * Draws one square of a board and plays what happens on it when its stage opens. A single sprite
 * holds the parts for all kinds of stage; f_objectPartsName and f_squarePartsName say which of
 * them are in use, and Update exchanges them. Play or PlayEffect chooses an effect and enters
 * PHASE_PLAY, OnUpdate then runs _Play on each tick, and EndEffect leads back to the idle phase
 * with the lasting look. CreateSprite has to come before any drawing, as f_sprite is used without
 * a check.
 */
#include "screens/map/MapBoardStageBase.h"

#include "assets/SoundPlayers.h"
#include "engine/Canvas.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "masterdata/Stages.h"
#include "screens/map/StageSquareEffects.h"

#include <algorithm>

namespace Orvane {

namespace {
/// The first digit's place first.
constexpr std::array<const char*, 4> NUMBER_PARTS{"number_xxx0", "number_xx0x", "number_x0xx", "number_0xxx"};
constexpr float NUMBER_WIDTH = 0.48f;
/// Ticks from the burst until the stage stands.
constexpr int32_t OPEN_TIME = 20;
const Color COLOR_DARK(140, 146, 166);
}  // namespace

void MapBoardStageBase::OnAwake() {
  Task::OnAwake();
  SetName("MapBoardStageBase");
  f_partsNames = GetPartsNames();
}

void MapBoardStageBase::OnUpdate() {
  Task::OnUpdate();
  if (GetPhase() == PHASE_PLAY) _Play();
}

MapBoardStageBase::PartsNames MapBoardStageBase::GetPartsNames() const {
  // A type that is not in f_kinds gets empty names, which Show, Hide and InitNumber pass over.
  const auto kind = std::ranges::find(f_kinds, f_stageInfo.type, &Kind::type);
  return kind != f_kinds.end() ? kind->names : PartsNames{};
}

void MapBoardStageBase::CreateSprite(std::string_view fileName) {
  f_sprite = graphic()->AddSprite(this);
  f_sprite->SetData(fileName);
  // By this name a finger finds the stage.
  f_sprite->SetName(engine::ToText(f_stageInfo.number));
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  // The parts of all kinds start hidden, not just those of this stage; Update later shows the pair
  // that is needed.
  for (const Kind& kind : f_kinds)
    for (const std::string_view part : kind.names)
      if (!part.empty()) f_sprite->Hide(part);
}

// Effects

void MapBoardStageBase::Play(bool skipAnimation) {
  using enum Define::StageType;
  const Define::StageType type = f_stageInfo.type;
  // The lock goes before the type: a locked item plays UnlockStage, and only one that is not
  // locked plays OpenItem.
  f_effectType = f_status == Status::Lock                            ? EffectType::UnlockStage
                 : type == Item                                      ? EffectType::OpenItem
                 : type == SecretEntrance || type == SecretExit ? EffectType::OpenSecretStage
                                                                     : EffectType::OpenStage;
  skipAnimation ? SkipAnimation() : SetPhase(PHASE_PLAY, true);
}

void MapBoardStageBase::PlayEffect(EffectType effectType) {
  if (effectType == EffectType::None) return;
  f_effectType = effectType;
  SetPhase(PHASE_PLAY, true);
}

void MapBoardStageBase::EndEffect() {
  f_effectType = EffectType::None;
  // Sets status, parts and animation anew whatever step the effect had reached, which is why
  // SkipAnimation can end here too.
  Update(false);
  SetPhase(PHASE_IDLE);
}

/// It stands as it will be in the end.
void MapBoardStageBase::SkipAnimation() {
  if (f_openEffect != nullptr) f_openEffect->Exit();
  f_sprite->StopAnimation();
  EndEffect();
}

void MapBoardStageBase::PlayStageOpen(std::string_view effectName) {
  const PartsNames names = GetPartsNames();
  const std::string_view opened = names[INDEX_OBJECT_OPEN];
  if (GetPhaseTime() == 0) {
    if (Work().effect)
      f_openEffect = Work().effect->Entry(MakeTask<StageUnlockEffect>(f_sprite->GetPositionByAbsolute(), effectName));
    SOUND::SE().PLAY(Define::SE::AreaOpenThunder2);
  } else if (GetPhaseTime() == OPEN_TIME) {
    // The old parts are hidden while the fields still name them; after the exchange they would
    // stay visible beside the new ones.
    Hide(f_objectPartsName, f_squarePartsName);
    f_objectPartsName = opened;
    f_squarePartsName = names[INDEX_SQUARE_OPEN];
    Show(f_objectPartsName, f_squarePartsName);
    UpdateInfo(f_info);
    // Without an object there is nothing to wait for, and the effect ends on the tick after
    // OPEN_TIME; otherwise it ends when "open_stage" is over.
    if (!opened.empty()) f_sprite->PlayAnimation("open_stage", opened);
  } else if (GetPhaseTime() > OPEN_TIME && (opened.empty() || !f_sprite->IsAnimating(opened))) {
    EndEffect();
  }
}

void MapBoardStageBase::ShowItem(bool reached) {
  const PartsNames names = GetPartsNames();
  const std::string_view closed = names[INDEX_OBJECT_CLOSE];
  f_sprite->StopAnimation(closed);
  f_sprite->PlayAnimation("wait", closed);
  // A victory without a match leads there while the board is open.
  const PartAddress square(names[INDEX_SQUARE_OPEN]);
  // Kept once, before the square is first darkened here. Read again on a later call it could be
  // COLOR_DARK, and a reached item would stay dark.
  if (!f_itemColor) f_itemColor = f_sprite->GetColor(square);
  f_sprite->SetColor(reached ? Color::white() : COLOR_DARK, {"*", closed});
  f_sprite->SetColor(reached ? *f_itemColor : COLOR_DARK, square);
}

void MapBoardStageBase::PlayItemOpen() {
  if (GetPhaseTime() == 0) return f_sprite->PlayAnimation("open_item", f_objectPartsName);
  const int32_t report = TakeReport(f_objectPartsName);
  if (report == PARAM_SE_PLAY) {
    if (Work().effect) f_itemEffect = Work().effect->Entry(MakeTask<OpenItemEffect>(f_sprite->GetPositionByAbsolute()));
    for (const Define::SE sound : {Define::SE::TreasureBoxOpen, Define::SE::Itempop}) SOUND::SE().PLAY(sound);
  }
  if (report != PARAM_END) return;
  if (f_itemEffect != nullptr) f_itemEffect->Exit();
  EndEffect();
}

int32_t MapBoardStageBase::TakeReport(std::string_view objectName) {
  const int32_t report = f_sprite->GetAnimationReceiveParam(objectName);
  // A negative value means no report. Any other is cleared on reading, or PlayItemOpen would start
  // its effect and sounds again on the next tick.
  if (report >= 0) f_sprite->ResetAnimationReceiveParam(objectName);
  return report;
}

// Looks

void MapBoardStageBase::Update(bool setOpenEffectMode) {
  // Must come first: UpdatePartsName may change both names, and the old parts would then stay
  // visible.
  Hide(f_objectPartsName, f_squarePartsName);
  UpdateStatus(setOpenEffectMode);
  UpdateAnimation(setOpenEffectMode);
  UpdatePartsName();
  UpdateInfo(f_info);
  Show(f_objectPartsName, f_squarePartsName);
}

void MapBoardStageBase::InitNumber() {
  const std::string digits = f_stageInfo.drawNumber > 0 ? engine::ToText(f_stageInfo.drawNumber) : "";
  for (const std::string_view square : {f_partsNames[INDEX_SQUARE_OPEN], f_partsNames[INDEX_SQUARE_CLOSE]}) {
    if (square.empty()) continue;
    for (size_t i = 0; i < NUMBER_PARTS.size(); ++i) {
      const PartAddress digit{NUMBER_PARTS[i], square};
      f_sprite->SetShown(i < digits.size(), digit);
      // A drawNumber of 0 or less gives no digits: all four places are hidden, and the size() - 1
      // below is not reached with an empty string, where it would wrap around.
      if (i >= digits.size()) continue;
      f_sprite->SetImage(std::string("square_number_") + digits[i], digit);
      // Shorter numbers are centred: the digits of 12 stand at 0.48 * (0 - 0.5) = -0.24 and at
      // 0.24, a single digit at 0. Four digits keep their places.
      if (digits.size() < NUMBER_PARTS.size())
        f_sprite->SetPosition({NUMBER_WIDTH * (static_cast<float>(i) - static_cast<float>(digits.size() - 1) / 2), 0, 0}, digit);
    }
  }
}

void MapBoardStageBase::SetDrawPriority(int32_t drawPriority, const PartAddress& address) {
  // A part that has a canvas is ordered through it, any other part through the sprite.
  if (auto* canvas = f_sprite->GetComponent<engine::Canvas>(address)) canvas->sortingOrder = drawPriority;
  else f_sprite->SetDrawPriority(drawPriority, address);
}
void MapBoardStageBase::SetText(std::string_view text, const PartAddress& address) {
  if (auto* graphic = f_sprite->GetComponent<engine::TextGraphic>(address)) graphic->SetText(text);
}

void MapBoardStageBase::Show() { f_sprite->Show(); }
void MapBoardStageBase::Hide() { f_sprite->Hide(); }
void MapBoardStageBase::Show(std::string_view objectName, std::string_view squareName) {
  for (const std::string_view name : {squareName, objectName})
    if (!name.empty()) f_sprite->Show(name);
}
void MapBoardStageBase::Hide(std::string_view objectName, std::string_view squareName) {
  for (const std::string_view name : {squareName, objectName})
    if (!name.empty()) f_sprite->Hide(name);
}
void MapBoardStageBase::ShowArrow() { f_sprite->Show("arrow"); }
void MapBoardStageBase::HideArrow() { f_sprite->Hide("arrow"); }

void MapBoardStageBase::SetButtonStatus(ButtonStatus status) {
  // The animation belongs to the object in use at the moment, so a square without one does not
  // react to a finger.
  if (f_objectPartsName.empty()) return;
  const PartAddress button{"transform", f_objectPartsName};
  if (status == ButtonStatus::Normal) f_sprite->PlayAnimation("normal", button);
  if (status == ButtonStatus::Downed) f_sprite->PlayAnimation("touched", button);
  if (status == ButtonStatus::Decided) f_sprite->PlayAnimation("decided", button);
}

// Place

void MapBoardStageBase::Hook(engine::SceneObject* node) { f_sprite->Hook(node); }
void MapBoardStageBase::SetPosition(const Vector3& position) { f_sprite->SetPosition(position); }
engine::Vector3 MapBoardStageBase::GetPosition() const { return f_sprite->GetPosition(); }

}  // namespace Orvane
