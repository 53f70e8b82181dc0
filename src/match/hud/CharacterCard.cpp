/*
 * Draws a card for one character, with its signs, level, GP and TP bars and current status
 * conditions. Setters store their value and pass it on only if the sprite exists, so the card can
 * be configured before loading; OnMenuSpriteSet then applies the stored values and fills in the
 * character. Assigning another character loads the card again. UpdateParam compares the parameters
 * with those last shown and either sets the bars at once or prepares a change, which OnUpdate
 * plays tick by tick. Number and gauge finish separately.
 */
#include "match/hud/CharacterCard.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Skills.h"
#include "masterdata/Stages.h"
#include "match/core/Conditions.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

namespace Orvane {

namespace {

using StatusType = CharacterCard::StatusType;

constexpr std::string_view LAYOUT = "MenuPrefabs/Systems/child_character_card",
                           KAVIR_EFFECT = "MenuPrefabs/Effects/effect_common_kavir_aura_square";
constexpr engine::EnumArray<CharacterCard::Button, std::string_view> BUTTON_NAMES{"button_member", "button_detail"};
// Two sliders lie over each other for each status. During a change they differ, and the stretch
// between FRONTS and BASES is what was lost or gained.
constexpr engine::EnumArray<StatusType, std::string_view> BASES{"slider_gp_base", "slider_tp_base"}, FRONTS{"slider_gp", "slider_tp"},
    MAXIMA{"text_gp_base", "text_tp_base"}, NUMBERS{"text_gp", "text_tp"};
constexpr std::string_view FILL = "fill", STATUS = "status";
/// Ticks of a change.
constexpr float MOVE_TIME = 60;

int32_t ValueOf(const CharacterParam& param, StatusType type) { return type == StatusType::GP ? param.GP() : param.TP(); }

}  // namespace

const engine::EnumArray<StatusType, Color> CharacterCard::GAUGE_COLORS{Color(255, 244, 0), Color(0, 200, 100)};
const engine::EnumArray<StatusType, Color> CharacterCard::GAUGE_BACK_COLORS{Color(128, 112, 0), Color(75, 130, 255)};
const Color CharacterCard::GAUGE_DAMAGE_COLOR(255, 33, 33), CharacterCard::GAUGE_RECOVERY_COLOR(255, 255, 255);

void CharacterCard::OnAwake() {
  Menu::OnAwake();
  SetName("CharacterCard");
  // -1 means that nobody has chosen a layer before the card awoke.
  if (f_renderLayer == -1) f_renderLayer = 21;
}

void CharacterCard::OnLoad() {
  resourceLoader()->LoadRsPrefab({LAYOUT, KAVIR_EFFECT}, this);
  // A card may load without a character or without a figure; then only the layouts are requested.
  const CharacterFigureInfo* figure = f_characterEntity != nullptr ? f_characterEntity->info()->figureInfo : nullptr;
  if (figure != nullptr)
    resourceLoader()->LoadRsTexture(f_characterEntity->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), this);
}

void CharacterCard::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUT, 0, 0);
  if (f_hookObject != nullptr) f_sprite->Hook(f_hookObject);
  f_sprite->SetRenderLayer(f_renderLayer);
  f_sprite->SetDrawPriority(f_drawPriority);
  // This can run again after a change of character, so an existing effect sprite is used again
  // instead of adding a second one.
  if (f_kavirEffect == nullptr) f_kavirEffect = graphic()->AddMenuSprite(this);
  f_kavirEffect->SetData(KAVIR_EFFECT);
  f_kavirEffect->SetRenderLayer(f_renderLayer);
  // One step below the card, a distance that SetDrawPriority keeps as well.
  f_kavirEffect->SetDrawPriority(f_drawPriority - 1);
  f_kavirEffect->Hook(f_sprite->GetGameObject("null_effect_kavir"));
  f_kavirEffect->Hide();
  // These calls look as if they assign fields to themselves, but their purpose is the second half
  // of each setter, which had no sprite to act on before.
  for (const Button button : {Button::Member, Button::Detail}) SetButtonEnabled(button, f_buttonEnabled[button]);
  SetParamNumberShown(f_paramNumberShowed);
  SetParamGaugeShown(f_paramGaugeShowed);
  f_showed ? Show() : Hide();
  SetRaycastTarget(f_raycastEnabled);
  if (f_characterEntity != nullptr) ShowCharacter();
}

// Needs both the entity and the sprite; OnMenuSpriteSet calls it last, after creating the sprite
// and checking the entity.
void CharacterCard::ShowCharacter() {
  const CharacterInfo& info = *f_characterEntity->info();
  if (info.figureInfo != nullptr)
    f_sprite->SetTexture(f_characterEntity->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), "texture");
  SetSign(*f_sprite, Data::RarityImageNames, f_characterEntity->rarity(), "rarity");
  SetSign(*f_sprite, Data::AttributeImageNames, info.attribute, "attribute");
  SetSign(*f_sprite, Data::FieldPositionImageNames, info.fieldPosition, "position");
  // Strong enemies keep to themselves how strong they are.
  const bool unknown = f_team == GameTeam::Right && Work().gameInfo != nullptr &&
                       Work().gameInfo->stageInfo()->category == StageCategory::StrongEnemy;
  // Image numbers start at 1 while the count starts at 0: a count of 3 shows number_limit_4, and 9
  // or more shows number_limit_10.
  f_sprite->SetImage(
      unknown ? "icon_unknown" : "number_limit_" + std::to_string(std::clamp(f_characterEntity->limitBreakCount(), 0, 9) + 1),
      "limit");
  // The level has two parts, a number and a text, and exactly one of them is shown.
  f_sprite->SetShown(!unknown, "number_level");
  f_sprite->SetShown(unknown, "number_level_text");
  if (unknown) f_sprite->SetText("??", "text_level");
  else f_sprite->SetNumberVolume(f_characterEntity->level(), "number_level");
  f_sprite->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
  ShowCaptain();
  f_kavirEffect->SetShown(info.aura == Define::Aura::Incarnation);
  InitStatus();
}

void CharacterCard::ShowCaptain() {
  if (f_characterEntity == nullptr || f_sprite == nullptr) return;
  // Without a running game or a team there is no captain to compare with, and the mark is hidden.
  const TeamParam* teamParam = Playing().game ? Playing().game->GetTeamParam(f_team) : nullptr;
  f_sprite->SetShown(teamParam != nullptr && teamParam->teamEntity->captainID == f_characterEntity->ID(), "captain_mark");
}

void CharacterCard::ChangeCharacter(std::shared_ptr<CharacterEntity> characterEntity) {
  // Compares the pointers, not the characters: another entity object for the same character loads
  // the card again.
  if (f_characterEntity == characterEntity) return;
  f_characterEntity = std::move(characterEntity);
  Load();
}

void CharacterCard::Hook(engine::SceneObject* hookObject) {
  // Kept for the case that the sprite does not exist yet or is set up again later.
  f_hookObject = hookObject;
  if (f_sprite != nullptr) f_sprite->Hook(hookObject);
}

void CharacterCard::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  if (f_sprite != nullptr) f_sprite->SetRenderLayer(renderLayer);
  if (f_kavirEffect != nullptr) f_kavirEffect->SetRenderLayer(renderLayer);
}

void CharacterCard::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  if (f_sprite != nullptr) f_sprite->SetDrawPriority(drawPriority);
  if (f_kavirEffect != nullptr) f_kavirEffect->SetDrawPriority(drawPriority - 1);
}

void CharacterCard::SetRaycastTarget(bool enabled) {
  // Stored before the check for the sprite, so a call made too early still takes effect on setup.
  f_raycastEnabled = enabled;
  if (f_sprite == nullptr) return;
  for (const std::string_view part : {"mask", "base", "base_gptp"})
    enabled ? f_sprite->EnableRaycastTarget(part) : f_sprite->DisableRaycastTarget(part);
}

engine::Vector3 CharacterCard::GetTransformPosition() const {
  // Before the sprite exists the answer is the default vector, not a real place.
  return f_sprite != nullptr ? f_sprite->GetPositionByAbsolute() : engine::Vector3();
}

void CharacterCard::SetParamNumberShown(bool shown) {
  f_paramNumberShowed = shown;
  if (f_sprite != nullptr) f_sprite->SetShown(shown, "number");
}

void CharacterCard::SetParamGaugeShown(bool shown) {
  f_paramGaugeShowed = shown;
  if (f_sprite != nullptr) f_sprite->SetShown(shown, "gauge");
}

void CharacterCard::SetButtonEnabled(Button button, bool enabled) {
  f_buttonEnabled[button] = enabled;
  if (f_sprite == nullptr) return;
  enabled ? f_sprite->EnableButton(BUTTON_NAMES[button]) : f_sprite->DisableButton(BUTTON_NAMES[button]);
}

void CharacterCard::EnableButtons() {
  for (const Button button : {Button::Member, Button::Detail}) EnableButton(button);
}

void CharacterCard::DisableButtons() {
  for (const Button button : {Button::Member, Button::Detail}) DisableButton(button);
}

bool CharacterCard::IsDecidedAnimating(Button button) const {
  return f_sprite != nullptr && f_sprite->IsButtonAnimating(ButtonStatus::Decided, BUTTON_NAMES[button]);
}

void CharacterCard::Show(int32_t groupNo) {
  // Remembered because loading again goes through OnMenuSpriteSet, which would otherwise not know
  // whether to show the card.
  f_showed = true;
  Menu::Show(groupNo);
}

void CharacterCard::Hide(int32_t groupNo) {
  f_showed = false;
  Menu::Hide(groupNo);
}

// GP and TP

void CharacterCard::InitStatus() {
  for (const StatusType type : {StatusType::GP, StatusType::TP}) {
    // The maximum comes first, since UpdateParam divides by it to get the share of the bar.
    UpdateMaxValue(type);
    UpdateParam(type, false);
  }
}

void CharacterCard::UpdateMaxValue(StatusType type) {
  if (f_characterEntity == nullptr) return;
  const int32_t max = f_statusInfos[type].maxValue = ValueOf(f_characterEntity->status().totalParam(), type);
  if (f_sprite != nullptr) f_sprite->SetText("/" + std::to_string(max), MAXIMA[type]);
}

void CharacterCard::UpdateParam(StatusType type, bool sliderMoved) {
  if (f_characterEntity == nullptr || f_sprite == nullptr) return;
  StatusInfo& info = f_statusInfos[type];
  // The exchange stores the new value and keeps the one from the previous call, which decides
  // between gain and loss.
  const int32_t before = std::exchange(info.currentValue, ValueOf(f_characterEntity->status().param(), type));
  // At least 1, so that a maximum of zero does not divide by zero.
  const int32_t max = std::max(info.maxValue, 1);
  const float share = static_cast<float>(info.currentValue) / static_cast<float>(max);
  // Without animation, or when nothing has changed, both bars and the number jump straight to the
  // present value.
  if (!sliderMoved || info.currentValue == before) {
    info.numberValue = static_cast<float>(info.currentValue);
    f_sprite->SetSliderValue(share, BASES[type]);
    f_sprite->SetSliderValue(share, FRONTS[type]);
    return ShowNumber(type, info.currentValue, max);
  }
  info.gain = info.currentValue > before;
  info.gaugeMoved = info.numberMoved = false;
  info.colorStep = ColorStep::None;
  // The number starts from what is displayed now, which may be the middle of an earlier change,
  // and still arrives after about 60 ticks.
  info.addNumberValue = std::abs(info.numberValue - static_cast<float>(info.currentValue)) / MOVE_TIME;
  // As a share of the bar for each tick: falling from 700 to 400 of 1000 gives 300 / 60 / 1000 =
  // 0.005, while the number drops by 5.
  info.addGaugeValue = static_cast<float>(std::abs(before - info.currentValue)) / MOVE_TIME / static_cast<float>(max);
  // On a loss the back bar takes the colour of the gauge, so the lost stretch still looks full
  // until it flashes.
  f_sprite->SetColor(info.gain ? GAUGE_BACK_COLORS[type] : GAUGE_COLORS[type], {FILL, BASES[type]});
  // One bar jumps to the goal and the other follows in OnUpdate. On a loss the front drops at once
  // and the back drains; on a gain the back jumps ahead and the front grows.
  f_sprite->SetSliderValue(share, info.gain ? BASES[type] : FRONTS[type]);
}

void CharacterCard::OnUpdate() {
  Menu::OnUpdate();
  if (f_sprite == nullptr) return;
  for (const StatusType type : {StatusType::GP, StatusType::TP}) {
    StatusInfo& info = f_statusInfos[type];
    // The number starts right away, while the gauge first waits for its colour changes, so the
    // number can be done earlier.
    if (!info.gaugeMoved) info.gain ? MoveGain(type, info) : MoveLoss(type, info);
    if (!info.numberMoved) MoveNumber(type, info);
  }
}

// What was lost flashes white, turns red and drains.
void CharacterCard::MoveLoss(StatusType type, StatusInfo& info) {
  const PartAddress fill(FILL, BASES[type]);
  // One step for each colour: None starts the white flash, White waits for its end and starts red,
  // and Red waits again before draining.
  if (info.colorStep == ColorStep::None) {
    f_sprite->MoveColor(GAUGE_RECOVERY_COLOR, {5, Interpolation::Mode::Linear, Interpolation::LoopType::None, 3}, fill);
    info.colorStep = ColorStep::White;
  } else if (!f_sprite->IsColorMoving(fill)) {
    if (info.colorStep == ColorStep::White) {
      f_sprite->MoveColor(GAUGE_DAMAGE_COLOR, {15}, fill);
      info.colorStep = ColorStep::Red;
      // Leaves here so that draining begins only after the red has settled.
      return;
    }
    const float front = f_sprite->GetSliderValue(FRONTS[type]), base = f_sprite->GetSliderValue(BASES[type]) - info.addGaugeValue;
    info.gaugeMoved = front >= base;
    // The last step may go past the front bar; the larger value makes both end at the same place.
    f_sprite->SetSliderValue(std::max(front, base), BASES[type]);
  }
}

// What has come flashes white, and the bar grows over it.
void CharacterCard::MoveGain(StatusType type, StatusInfo& info) {
  const PartAddress fill(FILL, BASES[type]);
  if (info.colorStep == ColorStep::None) {
    f_sprite->MoveColor(GAUGE_RECOVERY_COLOR, {15}, fill);
    // A gain has no red step: once the white is reached, the front bar starts to grow.
    info.colorStep = ColorStep::White;
  } else if (!f_sprite->IsColorMoving(fill)) {
    const float base = f_sprite->GetSliderValue(BASES[type]), front = f_sprite->GetSliderValue(FRONTS[type]) + info.addGaugeValue;
    info.gaugeMoved = base <= front;
    // The smaller value keeps the front from growing beyond the back bar, which already stands at
    // the goal.
    f_sprite->SetSliderValue(std::min(front, base), FRONTS[type]);
  }
}

void CharacterCard::MoveNumber(StatusType type, StatusInfo& info) {
  const auto current = static_cast<float>(info.currentValue);
  info.numberValue = info.gain ? std::min(info.numberValue + info.addNumberValue, current)
                               : std::max(info.numberValue - info.addNumberValue, current);
  // Comparing floats exactly works here, because min and max return the goal itself once the step
  // reaches or passes it.
  info.numberMoved = info.numberValue == current;
  // Fractions are cut off for display, so 5.75 appears as 5 on the way.
  ShowNumber(type, static_cast<int32_t>(info.numberValue), std::max(info.maxValue, 1));
}

void CharacterCard::ShowNumber(StatusType type, int32_t value, int32_t maxValue) {
  f_sprite->SetText(std::to_string(value), NUMBERS[type]);
  f_sprite->SetColor(GetTextColorOfNumberValue(value, maxValue), NUMBERS[type]);
}

Color CharacterCard::GetTextColorOfNumberValue(int32_t value, int32_t maxValue) {
  // The percentage is cut to a whole number before it is compared: 256 of 1000 is 25.6, becomes 25
  // and is still red. Yellow likewise reaches to just below 51.
  const auto percent = static_cast<int32_t>(static_cast<float>(value) / static_cast<float>(std::max(maxValue, 1)) * 100);
  return percent <= 25 ? Color(255, 33, 33) : percent <= 50 ? Color(255, 214, 0) : Color(255, 255, 255);
}

// Shows one condition for each call and moves on to the next, so repeated calls make them take
// turns. A character that is not found in the game counts as having none.
void CharacterCard::ChangeStatusCondition() {
  if (f_sprite == nullptr) return;
  const Character* character = Playing().game ? Playing().game->SearchCharacter(f_characterEntity.get()) : nullptr;
  const int32_t count = character == nullptr ? 0 : Conditions::GetCount(character->state());
  if (count == 0) return f_sprite->PlayAnimation("idle", STATUS);
  // Checked before use, since conditions may have ended since the last call. The index runs over
  // at least two places: with one condition it goes 0, 1, 0, 1, with three it goes 0, 1, 2.
  if (f_statusConditionIndex >= std::max(count, 2)) f_statusConditionIndex = 0;
  const Define::StatusCondition type = Conditions::GetShown(character->state(), f_statusConditionIndex);
  // For None the sign and the turns from the last call stay as they are, but the index still
  // advances.
  if (type != Define::StatusCondition::None) {
    f_sprite->PlayAnimation(std::to_string(StatusConditionInfo::GetStatusConditionImageID(type)), STATUS);
    f_sprite->SetText(std::to_string(Conditions::GetTurn(character->state(), type)), "text_turn");
  }
  ++f_statusConditionIndex;
}

}  // namespace Orvane
