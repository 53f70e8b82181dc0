/*
 * Paints one card for a special move: picture, name, signs, cost and power, limit-break gauge and
 * the skills that touch it. The record f_info is settled in the constructor, OnLoad asks for its
 * icon, and OnMenuSpriteSet fills the card part by part before it opens the dialog. ShowValues
 * writes the cost and power texts, and ShowSkills then colours those same parts. The ShowMoveSigns
 * functions need no dialog and can fill any card whose parts carry the same names.
 */
#include "screens/character/SpecialMoveDetail.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Skills.h"
#include "masterdata/SpecialMoves.h"
#include "player/strength/CharacterStatus.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <map>

namespace Orvane {

using engine::ToText;
using SpecialMove = CharacterEntity::SpecialMove;

namespace {

constinit const DialogLook LOOK{.name = "SpecialMoveDetailDialog",
                                .layout = "MenuPrefabs/Subs/sub_card_special_move_detail",
                                .drawPriority = 10,
                                .title = {},
                                .message = {},
                                .openSound = Define::SE::Dialog,
                                .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};
// ShowValues writes these two parts and ShowSkills makes them blink, so both must go by the same
// addresses.
constexpr PartAddress COST{"text_tp", "detail/tp"}, POWER{"text_tp", "detail/power"};
constexpr std::string_view SKILL_POPS[] = {"guide_buff_1", "guide_buff_2"};
// Counted from 0, as limitBreakCount is: 0 gives the values at first, 9 those in the end.
constexpr int32_t LIMIT_BREAK_MAX = 9;
/// Ticks of half a blink.
constexpr int32_t VALUE_ANIMATION_TIME = 30;

std::string IconOf(const SpecialMoveInfo& info) { return Define::DIRECTORY_TEXTURE_SPECIAL_MOVE + info.iconFileName; }

// Shots and keeper moves have two images each, told apart by longShoot and by the keeper effect.
// Any other type is an index into the table, clamped to 0..3, so a type of 7 would take entry 3
// and not read beyond it.
std::string_view KindOf(const SpecialMoveInfo& info) {
  switch (info.type) {
    case Define::SpecialMoveType::Shoot: return info.longShoot ? "special_type_longshoot" : "special_type_shoot";
    case Define::SpecialMoveType::Keeper:
      return info.keeperEffect() == Define::SpecialMoveKeeperEffect::Catch ? "special_type_catch" : "special_type_punch";
    default: return Data::SpecialMoveTypeImageNames[static_cast<size_t>(std::clamp(+info.type, 0, 3))];
  }
}

}  // namespace

void ShowMoveSigns(MenuSprite& card, const SpecialMoveInfo& info) {
  card.SetImage(KindOf(info), {"special", "name_base"});
  SetSign(card, Data::AttributeImageNames, info.attribute, "attribute");
  const StatusConditionInfo* status = Data::GetStatusConditionInfo(info.statusCondition);
  // -1 stands for "no sign", be it that the move has no status condition or that its effect has no
  // image. The part is then hidden and no image name is built from the number.
  const int32_t image = status != nullptr ? StatusConditionInfo::GetStatusConditionImageID(status->effectType) : -1;
  card.SetShown(image != -1, "status_condition");
  if (image != -1) card.SetImage("status_text_" + ToText(image), "status_condition");
}

void ShowMoveSigns(MenuSprite& card, const SpecialMoveInfo& info, const PartAddress& conditionPart) {
  ShowMoveSigns(card, info);
  // Both are asked for, since the flag alone does not prove that there is a record to read the
  // text from. If either is missing, the card says that there is no condition.
  const bool conditional = info.IsExistenceCondition() && info.specialMovePartnerConditionInfo != nullptr;
  card.SetText(
      conditional ? info.specialMovePartnerConditionInfo->GetReplacedDetail() : Data::GetText("SPECIAL_MOVE_NO_CONDITION", true),
      conditionPart);
}

// The parameters are moved from, so f_info must be worked out from the members, which are declared
// before it and therefore already set. With a character the move brings its own record; without
// one it is looked up by ID and may be null. The move itself must not be null in either case.
SpecialMoveDetailDialog::SpecialMoveDetailDialog(std::shared_ptr<SpecialMove> specialMove,
                                                 std::shared_ptr<CharacterEntity> characterEntity)
    : TopDialog(LOOK), f_specialMove(std::move(specialMove)), f_characterEntity(std::move(characterEntity)),
      f_info(f_characterEntity != nullptr ? f_specialMove->info : Data::GetSpecialMoveInfo(f_specialMove->ID())) {}

void SpecialMoveDetailDialog::OnLoad() {
  TopDialog::OnLoad();
  // The same path is handed to SetTexture later, which is why both places get it from IconOf.
  if (f_info != nullptr) resourceLoader()->LoadRsTexture(IconOf(*f_info), this);
}

void SpecialMoveDetailDialog::OnMenuSpriteSet() {
  TopDialog::OnMenuSpriteSet();
  if (f_info != nullptr) {
    MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
    card.SetTexture(IconOf(*f_info), "texture_item");
    card.SetText(f_info->name, "text_name");
    card.SetText(f_info->detail, "text_detail");
    ShowMoveSigns(card, *f_info, {"text_condition", "condition"});
    ShowValues();
    ShowLimitBreak();
    ShowSkills();
  }
  // Stands outside the check: without a record the card stays unfilled, but the dialog still
  // opens.
  Open();
}

// With a character the move works out its present cost and power itself; without one they come
// from the static calculation for its limit-break count. The values at first and in the end use
// the static calculation in both cases.
void SpecialMoveDetailDialog::ShowValues() {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  const int32_t count = f_specialMove->limitBreakCount();
  const auto show = [&](int32_t cost, int32_t power, const PartAddress& costPart, const PartAddress& powerPart) {
    card.SetText(ToText(cost), costPart);
    card.SetText(ToText(power), powerPart);
  };
  const auto showAt = [&](int32_t limitBreakCount, const PartAddress& costPart, const PartAddress& powerPart) {
    show(SpecialMove::CalcCost(f_info, limitBreakCount, 100), SpecialMove::CalcPower(f_info, limitBreakCount, 100), costPart,
         powerPart);
  };
  if (f_characterEntity != nullptr) show(f_specialMove->CalcCost(), f_specialMove->CalcPower(), COST, POWER);
  else showAt(count, COST, POWER);
  showAt(0, {"text_tp", "level_min/tp"}, {"text_tp", "level_min/power"});
  showAt(LIMIT_BREAK_MAX, {"text_tp", "level_max/tp"}, {"text_tp", "level_max/power"});
}

void SpecialMoveDetailDialog::ShowLimitBreak() {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  const int32_t count = f_specialMove->limitBreakCount(), exp = f_specialMove->limitBreakExp();
  // A move that cannot grow any more shows a full gauge.
  const SpecialMoveExpTableInfo* row =
      Data::GetSpecialMoveExpTableInfo(exp == f_specialMove->maxLimitBreakExp() ? count - 1 : count);
  // The gauge counts from the total of the chosen row. With exp 250, a total of 200 and 100
  // required, it reads 50/100 and stands at half. At the maximum the row before is taken: exp
  // 1000, total 800 and 200 required give 200/200.
  const int32_t gained = row != nullptr ? exp - row->totaldExp[f_info->rarity] : 0,
                needed = row != nullptr ? row->requiredExp[f_info->rarity] : 0;
  card.SetText(ToText(gained) + "/" + ToText(needed), "text_value_debug");
  // The images are numbered from 1 and the count from 0, so a move without any limit break shows
  // number_limit_1.
  card.SetImage("number_limit_" + ToText(count + 1), "icon_level_cap");
  // Without a row, or with nothing required, there is nothing to divide by and the gauge is full.
  card.SetSliderValue(needed > 0 ? static_cast<float>(gained) / static_cast<float>(needed) : 1, "slider");
}

/// What the character's skills have changed blinks, and the first of them say so.
void SpecialMoveDetailDialog::ShowSkills() {
  MenuSprite& card = *f_menuSprites[SPRITE_DIALOG];
  // Comes before the early returns, so no pop is left standing when there is no character or no
  // effect.
  card.Hide("guide_buff_*");
  if (f_characterEntity == nullptr) return;
  const auto [powerRate, tpCostRate, skillIDs] = f_characterEntity->status().SearchSpecialMoveSkills(*f_specialMove);
  // If neither value is changed, no skill is named either, whatever skillIDs holds.
  if (powerRate == 0 && tpCostRate == 0) return;
  for (const auto& [rate, part] : {std::pair(powerRate, POWER), std::pair(tpCostRate, COST)}) {
    if (rate == 0) continue;
    // Gives the blink its first colour; MoveColor names just the other one and swings between the
    // two.
    card.SetColor(Color(119, 238, 0), part);
    card.MoveColor(Color(255, 238, 0), {VALUE_ANIMATION_TIME, Interpolation::Mode::Linear, Interpolation::LoopType::PingPong},
                   part);
  }
  // Counts how often each skill occurs, -1 being an empty entry. The IDs 7, 5, -1, 7 become 5 once
  // and 7 twice. The map is ordered by ID, so skill 5 gets the first pop and skill 7 the second,
  // and a third skill would not be named.
  std::map<int32_t, int32_t> counts;
  for (const int32_t skillID : skillIDs)
    if (skillID != -1) ++counts[skillID];
  auto entry = counts.begin();
  for (const std::string_view pop : SKILL_POPS) {
    if (entry == counts.end()) break;
    const auto [skillID, count] = *entry++;
    const SkillInfo* skill = Data::GetSkillInfo(skillID);
    // The entry and the pop are both used up by now: this pop stays hidden and the next skill goes
    // into the next one.
    if (skill == nullptr) continue;
    const std::string text = Data::ReplaceText(
        Data::GetText(count < 2 ? "GAME_SKILL_NAME_POP_SINGLE" : "GAME_SKILL_NAME_POP_MULTI", false), 0, skill->name);
    card.SetText(Data::ReplaceText(text, 1, ToText(count)), {"text_skill", pop});
    card.Show(pop);
  }
}

}  // namespace Orvane
