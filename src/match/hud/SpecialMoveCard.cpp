/*
 * Draws a card for a special move or a plain action: name, icons, cost, power and the gauge of its
 * growth. Many setters store their value and pass it on if the layout is there; OnMenuSpriteSet
 * applies what was stored and then draws the move or, failing that, the plain action.
 * ChangeSpecialMove fills in the whole card, and SetLimitBreakExp derives level, cost, power and
 * total from the experience, also at each step of the moving gauge. The kinds of card at the end
 * decide how the base, the partners and the total are shown.
 */
#include "match/hud/SpecialMoveCard.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Interpolation.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Searches.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/strength/BasePower.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

using Card = SpecialMoveCardBase;

constexpr engine::EnumArray<Define::Attribute, std::string_view, 5> ATTRIBUTE_ICONS{
    "game_special_icon_wind", "game_special_icon_wood", "game_special_icon_fire", "game_special_icon_mountain", "game_special_icon_none"};
/// Sets of button colours. A long shot has the colour of a shot.
constexpr engine::EnumArray<Card::BGColor, int32_t, 9> COLOR_SETS{0, 1, 2, 3, 0, 5, 6, 7, 8};
constexpr PartAddress TP_BEFORE{"text_tp", "tp_update"}, TP_AFTER{"text_tp_update", "tp_update"};
constexpr std::string_view CHANGING_TEXTS[] = {"text_tp", "text_power"};
const Color RESTING_TEXT(119, 238, 0), RISING_TEXT(255, 64, 64), FALLING_TEXT(119, 238, 64);
constexpr int32_t BLINK_TIME = 8;

// The images count from 1: no limit break gives number_limit_1, and 9 or more give
// number_limit_10.
std::string LevelCapImage(int32_t limitBreakCount) {
  return "number_limit_" + std::to_string(std::clamp(limitBreakCount, 0, 9) + 1);
}

}  // namespace

// The move is read through the member, as the parameter has been moved from by then. This relies
// on f_characterEntity being declared before f_specialMove.
SpecialMoveCardBase::SpecialMoveCardBase(CharacterPtr characterEntity, int32_t specialMoveIndex)
    : f_characterEntity(std::move(characterEntity)),
      f_specialMove(f_characterEntity->specialMoves().at(static_cast<size_t>(specialMoveIndex))) {}

SpecialMoveCardBase::SpecialMoveCardBase(CharacterPtr characterEntity, SpecialMovePtr specialMove)
    : f_characterEntity(std::move(characterEntity)), f_specialMove(std::move(specialMove)) {}

void SpecialMoveCardBase::OnAwake() {
  Menu::OnAwake();
  SetName("SpecialMoveCard");
}

void SpecialMoveCardBase::OnLoad() { resourceLoader()->LoadRsPrefab(GetMenuPrefab(), this); }

void SpecialMoveCardBase::OnMenuSpriteSet() {
  f_sprite = SetData(GetMenuPrefab(), 0, 0);
  TUTORIAL::BUTTON_SET(TUTORIAL::BUTTON::SPECIAL_MOVE_CARD, *f_sprite);
  f_sprite->SetName("SpecialMoveCard Sprite");
  f_sprite->SetExisted(false);
  f_sprite->SetButtonSound(+Define::SE::Dialog, ButtonStatus::Decided, "button_special");
  // From here on the stored values are handed to their own setters, which now find a sprite. The
  // content comes last, because it decides anew about parts such as the button and the gauge.
  InvalidateButton(f_buttonInvalidated);
  SetControlMask(f_controlMask);
  SetDrawPriority(f_drawPriority);
  // A layer of -1 means that none was chosen, and the layout keeps its own.
  if (f_renderLayer != -1) SetRenderLayer(f_renderLayer);
  Hook(f_hookGameObject);
  DisableButton();
  SetOverrideEffectShown(f_overrideEffectShowed);
  SetLimitBreakExpGaugeShown(f_limitBreakGaugeShowed);
  f_updateTpValueShowed ? ShowUpdateTPValue() : HideUpdateTPValue();
  SetCursorShown(f_cursorShowed);
  f_showed ? Show() : Hide();
  SetRaycastTarget(f_raycastTargetEnabled);
  // A move goes before a plain action. The -1 has its total power calculated in SetLimitBreakExp.
  if (f_characterEntity != nullptr && f_specialMove != nullptr) {
    ChangeSpecialMove(f_characterEntity, f_specialMove, -1);
  } else if (f_normal.bgColor != BGColor::None) {
    // The name is copied because ChangeNormal takes a view and assigns f_normal anew; a view into
    // f_normal itself might not outlast that.
    ChangeNormal(f_normal.bgColor, std::string(f_normal.name), f_normal.power, f_normal.totalPowerShowed);
  }
}

void SpecialMoveCardBase::OnUpdate() {
  Menu::OnUpdate();
  MoveGauge();
}

void SpecialMoveCardBase::ChangeSpecialMove(CharacterPtr characterEntity, int32_t specialMoveIndex) {
  // Looked up first, as the next line moves the character away.
  SpecialMovePtr specialMove = characterEntity->specialMoves().at(static_cast<size_t>(specialMoveIndex));
  ChangeSpecialMove(std::move(characterEntity), std::move(specialMove), -1);
}

void SpecialMoveCardBase::ChangeSpecialMove(CharacterPtr characterEntity, SpecialMovePtr specialMove, int32_t totalPower) {
  // Stored before the sprite is asked for, so a card filled too early is drawn by OnMenuSpriteSet.
  f_characterEntity = std::move(characterEntity);
  f_specialMove = std::move(specialMove);
  f_totalPower = totalPower;
  if (f_sprite == nullptr) return;
  if (f_specialMove == nullptr || f_specialMove->info == nullptr) return ShowUnset();
  const SpecialMoveInfo& info = *f_specialMove->info;
  f_sprite->SetText(info.name, "text_special_move");
  f_sprite->SetText(Data::GetText("GAME_SPECIAL_MOVE_NOT_EXISTS_CONDITION", false), "text_detail");
  // The line stays hidden until SetUsedCondition gives a reason to show it.
  f_sprite->Hide("text_detail");
  if (info.attribute != Define::Attribute::None) f_sprite->SetImage(ATTRIBUTE_ICONS[info.attribute], "icon_attribute");
  f_sprite->Show("icon_attribute");
  f_sprite->SetShown(info.category != Define::SpecialMoveCategory::Override, "level_cap");
  f_sprite->SetShown(info.IsExistenceCondition(), "icon_special_condition");
  SetStatusConditionIcon(*f_specialMove);
  SetupCategory(f_specialMove.get());
  ShowKind(info);
  // Rules exist only within a match, so the game is asked for first. Without one, no move is
  // prohibited.
  if (Playing().game && Rules::IsProhibited(Match().rules, info)) {
    f_sprite->InvalidateButton(true);
    f_sprite->DisableButton();
  } else {
    f_sprite->InvalidateButton(false);
    f_sprite->SetButtonStatus(ButtonStatus::Normal);
  }
  // This also writes cost, power and total, so it has to follow the assignment of f_totalPower
  // above.
  SetLimitBreakExp(f_specialMove->limitBreakExp());
  // An unset card or a plain action may have hidden the gauge; the stored wish brings it back.
  ShowGaugeParts(f_limitBreakGaugeShowed);
  ShowTPAndPower();
}

// Stands for a missing move as well as for a move without info. The stored wishes are left alone,
// so the next real move is drawn by them.
void SpecialMoveCardBase::ShowUnset() {
  f_sprite->SetText(Data::GetText("SPECIAL_MOVE_CARD_NOT_SET", false), "text_special_move");
  f_sprite->InvalidateButton(true);
  f_sprite->PlayAnimation("idle", "status");
  f_sprite->Hide("status_condition");
  SetupCategory(nullptr);
  HideTotalPower();
  ShowGaugeParts(false);
  HideTPAndPower();
  HideIcons();
}

// The type decides the colour. Finer traits, a long shot or a keeper's catch, change the icon
// alone.
void SpecialMoveCardBase::ShowKind(const SpecialMoveInfo& info) {
  const auto show = [this](BGColor bgColor, std::string_view image) {
    f_sprite->SetButtonColor(COLOR_SETS[bgColor]);
    f_sprite->SetImage(image, "icon_special_move_type");
  };
  using Type = Define::SpecialMoveType;
  switch (info.type) {
    case Type::Shoot: show(BGColor::Shoot, info.longShoot ? "game_special_icon_longshoot" : "game_special_icon_shoot"); break;
    case Type::Dribble: show(BGColor::Dribble, "game_special_icon_dribble"); break;
    case Type::Block: show(BGColor::Block, "game_special_icon_block"); break;
    case Type::Keeper:
      show(BGColor::Keeper,
           info.keeperEffect() == Define::SpecialMoveKeeperEffect::Catch ? "game_special_icon_catch" : "game_special_icon_punch");
      break;
    default: break;
  }
  f_sprite->Show("icon_special_move_type");
}

void SpecialMoveCardBase::ChangeNormal(BGColor bgColor, std::string_view name, int32_t power, bool totalPowerShowed) {
  f_normal = {bgColor, std::string(name), power, totalPowerShowed};
  if (f_sprite == nullptr) return;
  f_sprite->SetText(f_normal.name, "text_special_move");
  // Cost and power are fixed texts on a plain action; the power given goes into the total, which
  // is seen if totalPowerShowed asks for it.
  f_sprite->SetText("0", "text_tp");
  f_sprite->SetText("5", "text_power");
  f_sprite->SetButtonColor(COLOR_SETS[bgColor]);
  f_sprite->PlayAnimation("idle", "status");
  f_sprite->Hide("status_condition");
  SetupCategory(nullptr);
  ShowGaugeParts(false);
  ShowTPAndPower();
  HideIcons();
  if (!totalPowerShowed) return HideTotalPower();
  SetTotalPowerText(power);
  ShowTotalPower();
}

void SpecialMoveCardBase::ShowStatusCondition(const SpecialMove& specialMove, std::string_view imagePrefix) {
  const int32_t condition = specialMove.info->statusCondition;
  if (condition == -1) return f_sprite->Hide("status_condition");
  // The image goes by the effect type of the condition, not by the number of the condition itself.
  // The prefix lets the caller choose among sets of images.
  const StatusConditionInfo* info = Data::GetStatusConditionInfo(condition);
  const int32_t imageID = info != nullptr ? StatusConditionInfo::GetStatusConditionImageID(info->effectType) : -1;
  if (imageID == -1) return;
  f_sprite->Show("status_condition");
  f_sprite->SetImage(std::string(imagePrefix) + std::to_string(imageID), "status_condition");
}

void SpecialMoveCardBase::SetUsedCondition(UsedCondition usedCondition) {
  const std::string_view key = usedCondition == UsedCondition::NotExistsCondition   ? "GAME_SPECIAL_MOVE_NOT_EXISTS_CONDITION"
                               : usedCondition == UsedCondition::NotMemberCondition ? "GAME_SPECIAL_MOVE_NOT_MEMBER_CONDITION"
                               : usedCondition == UsedCondition::ShortageGP         ? "GAME_SPECIAL_MOVE_SHORTAGE_GP"
                                                                                    : "";
  // Conditions without a text leave the key empty, which hides the line, as does a card without a
  // move.
  const bool shown = !key.empty() && f_specialMove != nullptr && f_specialMove->info != nullptr;
  if (shown) f_sprite->SetText(Data::GetText(key, false), "text_detail");
  f_sprite->SetShown(shown, "text_detail");
}

void SpecialMoveCardBase::SetTPColor(TPColorType tpColorType) {
  const bool red = tpColorType == TPColorType::Red;
  const Color base = red ? Color(255, 68, 68) : Color(170, 255, 153);
  // Red runs from (204, 0, 0) at the top to white at the bottom, the other colour from white to
  // RESTING_TEXT. Label and number are coloured alike.
  const Color top = red ? Color(204, 0, 0) : Color(255, 255, 255), bottom = red ? Color(255, 255, 255) : RESTING_TEXT;
  for (const std::string_view part : {"label_tp", "text_tp"}) {
    f_sprite->SetColor(base, part);
    f_sprite->SetTextGradientColor(top, top, bottom, bottom, part);
  }
}

void SpecialMoveCardBase::SetTPAndPowerShown(bool shown) {
  for (const std::string_view part : {"label_tp", "text_tp", "label_power", "text_power"}) f_sprite->SetShown(shown, part);
}

void SpecialMoveCardBase::HideIcons() {
  for (const std::string_view part :
       {"icon_attribute", "icon_special_move_type", "icon_special_condition", "text_detail", "level_cap"}) {
    f_sprite->Hide(part);
  }
}

// What is set on the card and on its layout

void SpecialMoveCardBase::SetLimitBreakExpGaugeShown(bool shown) {
  f_limitBreakGaugeShowed = shown;
  if (f_sprite != nullptr) ShowGaugeParts(shown);
}

// Draws without storing, so ShowUnset and ChangeNormal can hide the gauge while
// f_limitBreakGaugeShowed keeps what the owner asked for.
void SpecialMoveCardBase::ShowGaugeParts(bool shown) {
  f_sprite->SetShown(shown, "slider");
  f_sprite->SetShown(shown, "gauge_on");
  f_sprite->SetShown(!shown, "gauge_off");
}

void SpecialMoveCardBase::SetCursorShown(bool shown) {
  f_cursorShowed = shown;
  if (f_sprite != nullptr) f_sprite->SetShown(shown, "anim_cursor");
}

void SpecialMoveCardBase::SetOverrideEffectShown(bool shown) {
  f_overrideEffectShowed = shown;
  if (f_sprite != nullptr) f_sprite->SetShown(shown, "override");
}

void SpecialMoveCardBase::InvalidateButton(bool invalidated) {
  f_buttonInvalidated = invalidated;
  if (f_sprite != nullptr) f_sprite->InvalidateButton(invalidated);
}

void SpecialMoveCardBase::SetControlMask(uint32_t controlMask) {
  f_controlMask = controlMask;
  if (f_sprite != nullptr) f_sprite->SetControlMask(controlMask);
}

void SpecialMoveCardBase::SetDrawPriority(int32_t drawPriority) {
  f_drawPriority = drawPriority;
  if (f_sprite != nullptr) f_sprite->SetDrawPriority(drawPriority);
}

void SpecialMoveCardBase::SetRenderLayer(int32_t renderLayer) {
  f_renderLayer = renderLayer;
  if (f_sprite != nullptr) f_sprite->SetRenderLayer(renderLayer);
}

// The pointer is kept without ownership and used again in OnMenuSpriteSet, so the object has to
// live at least until the layout is set.
void SpecialMoveCardBase::Hook(engine::SceneObject* hookGameObject) {
  f_hookGameObject = hookGameObject;
  if (f_sprite != nullptr) f_sprite->Hook(hookGameObject);
}

void SpecialMoveCardBase::SetRaycastTarget(bool enabled) {
  f_raycastTargetEnabled = enabled;
  if (f_sprite == nullptr) return;
  for (const std::string_view part : {"base", "addtive"})
    enabled ? f_sprite->EnableRaycastTarget(part) : f_sprite->DisableRaycastTarget(part);
}

// Unlike the setters above, this stores nothing and goes straight to the sprite, so the layout has
// to be set first.
void SpecialMoveCardBase::SetButtonStatus(ButtonStatus buttonStatus) { f_sprite->SetButtonStatus(buttonStatus); }
void SpecialMoveCardBase::SetButtonSound(Define::SE se, ButtonStatus buttonStatus) {
  f_sprite->SetButtonSound(+se, buttonStatus);
}
bool SpecialMoveCardBase::IsButtonDecidedEnd() {
  // The flag is cleared as it is read and so answers true once; after that the sprite's own state
  // decides.
  return std::exchange(f_buttonDecided, false) || (f_sprite != nullptr && f_sprite->IsButtonDecidedEnd());
}
bool SpecialMoveCardBase::IsButtonInvalidated() const { return f_sprite->IsButtonInvalidated(); }
void SpecialMoveCardBase::ResetButtonEnable() {
  // An ID of -1 counts as no move, just like a null pointer.
  f_specialMove != nullptr && f_specialMove->ID() != -1 ? EnableButton() : DisableButton();
}
engine::SceneObject* SpecialMoveCardBase::GetEffectHookGameObject() const { return f_sprite->GetGameObject("null_effect"); }
engine::Vector3 SpecialMoveCardBase::GetTransformPosition() const { return f_sprite->GetPositionByAbsolute(); }

void SpecialMoveCardBase::Show(int32_t groupNo) {
  // Remembered because OnMenuSpriteSet shows or hides the card anew once its layout is there.
  f_showed = true;
  Menu::Show(groupNo);
}

void SpecialMoveCardBase::Hide(int32_t groupNo) {
  f_showed = false;
  Menu::Hide(groupNo);
}

// Growth

void SpecialMoveCardBase::ShowLevelCap(int32_t limitBreakCount) {
  f_limitBreakCount = limitBreakCount;
  if (f_sprite != nullptr) f_sprite->SetImage(LevelCapImage(limitBreakCount), "icon_level_cap");
}

// The experience is the source and the level follows from it by rarity, so the two cannot drift
// apart here. Both are stored even without a sprite; the rest is drawing. Experience outside 0 to
// the maximum is cut to that range.
void SpecialMoveCardBase::SetLimitBreakExp(int32_t limitBreakExp) {
  if (f_specialMove == nullptr || f_specialMove->info == nullptr) return;
  const int32_t max = f_specialMove->maxLimitBreakExp();
  f_limitBreakExp = std::clamp(limitBreakExp, 0, max);
  const Define::SpecialMoveRarity rarity = f_specialMove->info->rarity;
  f_limitBreakCount = SpecialMove::ToNumLimitBreaks(rarity, f_limitBreakExp);
  if (f_sprite == nullptr) return;
  // A move that cannot grow any more shows a full gauge.
  const SpecialMoveExpTableInfo* row = Data::GetSpecialMoveExpTableInfo(f_limitBreakCount - (f_limitBreakExp == max ? 1 : 0));
  // The row gives where the level begins and how much it needs. With a base of 100 and a need of
  // 50, an experience of 120 fills 20/50, or 0.4. At a maximum of 150 the row before is used, so
  // the gauge reads 50/50 and not the start of a further level. Without a row, the share is 1.
  const int32_t base = row != nullptr ? row->totaldExp[rarity] : 0, need = row != nullptr ? row->requiredExp[rarity] : 0;
  const auto share = [&](int32_t exp) { return need > 0 ? static_cast<float>(exp - base) / static_cast<float>(need) : 1.0f; };
  const bool risen = f_limitBreakCount != f_oldLimitBreakCount;
  // While strengthening, "slider" keeps the old share and "slider_base" shows the new one. With a
  // base of 100 and a need of 50, going from 110 to 130 gives 0.2 and 0.6. Once the level has
  // risen, the old experience lies before this gauge begins, so "slider" stands at 0.
  f_sprite->SetSliderValue(!f_strengthen ? share(f_limitBreakExp) : risen ? 0 : share(f_oldLimitBreakExp), "slider");
  f_sprite->SetSliderValue(f_strengthen ? share(f_limitBreakExp) : 0, "slider_base");
  f_sprite->SetText(std::to_string(f_limitBreakExp - base) + "/" + std::to_string(need), "text_value_debug");
  ShowLevelCap(f_limitBreakCount);
  f_sprite->SetText(std::to_string(f_specialMove->CalcCost(f_limitBreakCount)), "text_tp");
  f_sprite->SetText(std::to_string(f_specialMove->CalcPower(f_limitBreakCount)), "text_power");
  // A total of -1 asks for a calculation at the level just derived; any other total is shown as it
  // was given.
  if (f_totalPower == -1 && f_characterEntity != nullptr) {
    f_totalPower =
        Mathf::RoundToInt(CalcBasePower(*f_specialMove, *f_characterEntity, Playing().game == nullptr, f_limitBreakCount));
  }
  SetTotalPowerText(f_totalPower);
  ShowTotalPower();
}

void SpecialMoveCardBase::AddLimitBreakExp(int32_t addLimitBreakExp, int32_t time) {
  // Without a duration the sum is set at once, and SetLimitBreakExp does the cutting.
  if (time < 1) return SetLimitBreakExp(f_limitBreakExp + addLimitBreakExp);
  // A move under way is brought to its end first, so nothing of it is lost. If it was going from
  // 100 to 140 and 30 are added, the new one goes from 140 to 170.
  CancelMoveLimitBreakExpGauge();
  const int32_t max = f_specialMove->maxLimitBreakExp();
  // Nothing is left to gain, so neither movement nor sound begins.
  if (f_limitBreakExp == max) return;
  f_gaugeMove = {
      .start = f_limitBreakExp, .end = std::clamp(f_limitBreakExp + addLimitBreakExp, 0, max), .time = time, .moving = true};
}

void SpecialMoveCardBase::MoveGauge() {
  if (!f_gaugeMove.moving) return;
  // Not before: whoever has asked for it may end sooner, and take the sound along.
  if (f_gaugeMove.updateTime == 0) f_gaugeMove.soundChannel = SOUND::SE().PLAY(Define::SE::ResultGaugeup, -1);
  // Taken before the step, to tell whether it raises the level. A step across several levels is
  // heard once.
  const int32_t count = f_limitBreakCount;
  const float share = static_cast<float>(f_gaugeMove.updateTime) / static_cast<float>(f_gaugeMove.time);
  const auto way = static_cast<float>(f_gaugeMove.end - f_gaugeMove.start);
  // The value is reckoned from the start and not from the last step, so rounding does not add up.
  // From 100 to 140 in a time of 10, step 5 gives 120 and step 10 exactly 140.
  SetLimitBreakExp(static_cast<int32_t>(static_cast<float>(f_gaugeMove.start) + way * share));
  if (f_limitBreakCount > count) SOUND::SE().PLAY(Define::SE::Levelup);
  // Compared before it is counted up, so the step at the full time is still drawn before the sound
  // stops. A time of 10 takes 11 updates, from 0 to 10.
  if (f_gaugeMove.updateTime++ < f_gaugeMove.time) return;
  SOUND::SE().STOP(f_gaugeMove.soundChannel, 0);
  f_gaugeMove.moving = false;
}

// Ends the movement at its goal rather than where it stands: one last step at the full time sets
// the end value, stops the sound and clears the flag. As the time is at least 1, that step does
// not start the sound again.
void SpecialMoveCardBase::CancelMoveLimitBreakExpGauge() {
  if (!f_gaugeMove.moving) return;
  f_gaugeMove.updateTime = f_gaugeMove.time;
  MoveGauge();
}

// Keeps level and experience as they are now, for SetLimitBreakExp to compare with. It draws
// nothing itself, so it belongs before the experience is changed.
void SpecialMoveCardBase::StartStrengthenMode() {
  f_oldLimitBreakCount = f_limitBreakCount;
  f_oldLimitBreakExp = f_limitBreakExp;
  f_strengthen = true;
}

void SpecialMoveCardBase::EndStrengthenMode() {
  if (f_sprite == nullptr) return;
  // The other slider keeps its old share until SetLimitBreakExp is next called.
  f_sprite->SetSliderValue(0, "slider_base");
  f_strengthen = false;
}

void SpecialMoveCardBase::SetUpdateTPValue(std::string_view beforeValue, std::string_view afterValue) {
  // This has to come first, as SetTPValueAfter compares with the text stored here.
  SetTPValueBefore(beforeValue);
  SetTPValueAfter(afterValue);
}

void SpecialMoveCardBase::SetTPValueBefore(std::string_view beforeValue) {
  f_beforeString = beforeValue;
  f_sprite->SetText(beforeValue, TP_BEFORE);
}

void SpecialMoveCardBase::SetTPValueAfter(std::string_view afterValue) {
  // Equal texts mean that nothing changes, so the blinking ends. Otherwise it starts unless a
  // timer is already set; a second start would leave two chains of timers recolouring the same
  // texts.
  if (afterValue == f_beforeString) StopBlink();
  else if (f_timerEventID == -1) Blink(true);
  f_sprite->SetText(afterValue, TP_AFTER);
}

// Runs by calling itself: a half lasts BLINK_TIME, then the timer begins the other half, so a full
// pulse takes 16. Each half stores its new timer, which keeps f_timerEventID away from -1 while it
// blinks.
void SpecialMoveCardBase::Blink(bool up) {
  for (const std::string_view part : CHANGING_TEXTS) {
    f_sprite->MoveColor(up ? RISING_TEXT : FALLING_TEXT, {BLINK_TIME, Interpolation::Mode::InOutSine}, part);
  }
  f_timerEventID = EntryTimerEvent(CallbackMethodOpened::Weak(this, [this, up] { Blink(!up); }), BLINK_TIME);
}

void SpecialMoveCardBase::StopBlink() {
  // This is not limited to the timer of the blinking, so another timer entered on this card would
  // go with it.
  CancelTimerEventAll();
  f_timerEventID = -1;
  for (const std::string_view part : CHANGING_TEXTS) {
    f_sprite->CancelMoveColor(part);
    // A colour move cut short can leave a shade in between, and the falling half ends on a colour
    // other than the resting one.
    f_sprite->SetColor(RESTING_TEXT, part);
  }
}

void SpecialMoveCardBase::ShowUpdateTPValue() {
  f_updateTpValueShowed = true;
  if (f_sprite == nullptr) return;
  f_sprite->Hide("tp");
  f_sprite->Show("tp_update");
}

void SpecialMoveCardBase::HideUpdateTPValue() {
  f_updateTpValueShowed = false;
  if (f_sprite == nullptr) return;
  f_sprite->Hide("tp_update");
  f_sprite->Show("tp");
  // The blinking also recolours text_power, which stays in view, so it may not go on after the
  // changed cost is hidden.
  StopBlink();
}

// The two kinds of cards

namespace {
// No move, or one without info, counts as an ordinary one. Unset cards and plain actions rely on
// this when they pass null to SetupCategory.
bool IsIncarnation(const Card::SpecialMove* specialMove) {
  return specialMove != nullptr && specialMove->info != nullptr &&
         specialMove->info->category == Define::SpecialMoveCategory::Incarnation;
}
}  // namespace

void SpecialMoveCard::SetupCategory(const SpecialMove* specialMove) {
  // Exactly one of the two sets of parts is shown, so a card that changes its move leaves nothing
  // of the former base behind.
  const bool incarnation = IsIncarnation(specialMove);
  for (const std::string_view part : {"base", "detail"}) f_sprite->SetShown(!incarnation, part);
  for (const std::string_view part : {"base_kavir", "detail_kavir"}) f_sprite->SetShown(incarnation, part);
}

void GameSpecialMoveCard::OnAwake() {
  SpecialMoveCardBase::OnAwake();
  SetName("GameSpecialMoveCard");
}

void GameSpecialMoveCard::ChangeSpecialMove(CharacterPtr characterEntity, SpecialMovePtr specialMove, int32_t totalPower) {
  SpecialMoveCardBase::ChangeSpecialMove(std::move(characterEntity), std::move(specialMove), totalPower);
  // The base returns early without a layout, but that does not end this method, so the sprite is
  // asked for again.
  if (f_sprite == nullptr || f_specialMove == nullptr) return;
  SetupOverrideCharacter();
  ShowLevelCap(f_specialMove->limitBreakCount());
  // The base hides the level cap of Override moves; on this card it is shown for them too.
  f_sprite->Show("level_cap");
}

void GameSpecialMoveCard::ChangeNormal(BGColor bgColor, std::string_view name, int32_t power, bool totalPowerShowed) {
  SpecialMoveCardBase::ChangeNormal(bgColor, name, power, totalPowerShowed);
  // A plain action has no partners, and those of the move shown before would otherwise stay.
  HideOverrideCharacter();
}

void GameSpecialMoveCard::SetUsedCondition(UsedCondition usedCondition) {
  SpecialMoveCardBase::SetUsedCondition(usedCondition);
  // There is one line below the name: either what the move costs, does and needs, or why it cannot be played now.
  if (!f_sprite->IsShown("text_detail")) return;
  // Cost and power come back when the card is next filled, through ChangeSpecialMove or
  // ChangeNormal.
  HideTPAndPower();
  HideOverrideCharacter();
  f_sprite->Hide("status_condition");
}

void GameSpecialMoveCard::SetupOverrideCharacter() {
  std::vector<std::shared_ptr<CharacterEntity>> partners;
  if (f_specialMove != nullptr && f_specialMove->info != nullptr &&
      f_specialMove->info->category == Define::SpecialMoveCategory::Override) {
    // Partners are searched for Override moves alone. For the others the list stays empty, and the
    // icons of an earlier move are hidden below.
    partners = f_specialMove->SearchOverridePartnerCharacters();
  }
  if (partners.empty()) return HideOverrideCharacter();
  f_sprite->Show("override_icon");
  for (int32_t i = 0; i < OVERRIDE_CHARACTER_ICON_MAX; ++i) {
    const std::string part = "player_" + std::to_string(i);
    // Slots beyond the list get null and are hidden. With 2 partners, player_0 and player_1 can be
    // filled and the later slots are cleared; partners beyond OVERRIDE_CHARACTER_ICON_MAX are not
    // drawn.
    const CharacterEntity* partner = i < std::ssize(partners) ? partners[static_cast<size_t>(i)].get() : nullptr;
    // A picture needs figure info, so a partner without it is treated like an empty slot.
    const bool shown = partner != nullptr && partner->ID() != -1 && partner->info()->figureInfo != nullptr;
    f_sprite->SetShown(shown, part);
    if (!shown) continue;
    SetPicture(*f_sprite, partner->info()->figureInfo->GetSealTextureName(Define::TextureSize::X256), {"texture_seal", part});
  }
}

void GameSpecialMoveCard::HideOverrideCharacter() {
  // ChangeNormal calls this even when the layout is not there yet.
  if (f_sprite == nullptr) return;
  f_sprite->Hide("override_icon");
  f_sprite->Hide("player_*");
}

void GameSpecialMoveCard::Setup() {
  if (f_sprite != nullptr) f_sprite->DisableCanvasOverrideSorting();
}

void GameSpecialMoveCard::SetupCategory(const SpecialMove* specialMove) {
  // Unlike SpecialMoveCard, this card exchanges the base alone and leaves the detail parts as they
  // are.
  f_sprite->SetShown(!IsIncarnation(specialMove), "base");
  f_sprite->SetShown(IsIncarnation(specialMove), "base_kavir");
}

// The base calls these three while it draws: SetLimitBreakExp writes and shows the total, while an
// unset card, or a plain action without a total, hides it.
void GameSpecialMoveCard::ShowTotalPower() { f_sprite->Show("total_power"); }
void GameSpecialMoveCard::HideTotalPower() { f_sprite->Hide("total_power"); }
void GameSpecialMoveCard::SetTotalPowerText(int32_t power) { f_sprite->SetText(std::to_string(power), "text_total_power"); }

}  // namespace Orvane
