/*
 * Raises a character's level and other values with materials, and its level cap for points. The
 * panel is drawn from pairs of Figures, one before and one now. A change of the selection
 * strengthens the character for a moment to read the second one and then restores it.
 * Strengthening and the cap release both read f_before ahead of the request and call CountUp after
 * the reply, and OnUpdate then moves the panel from f_before to f_after. The type filter changes
 * which rows are listed, not what is selected.
 */
#include "screens/growth/PowerMode.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/GrowthRequests.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "masterdata/Items.h"
#include "player/CharacterEntity.h"
#include "player/Reward.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "screens/growth/CharacterStrengthening.h"
#include "screens/growth/GrowthValues.h"
#include "screens/growth/LevelCapReleaseDialog.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::ToText;
using Network::Connector::CharacterStrengthen;
using Network::Connector::LevelCapRelease;

namespace {

constexpr std::string_view PANEL = "MenuPrefabs/Subs/sub_character_strengthening_power",
                           ROW = "MenuPrefabs/Systems/child_scroll_strengthening_status";
constexpr std::string_view GLOW = "MenuPrefabs/Effects/effect_character_display_strengthening_power",
                           BURST = "MenuPrefabs/Effects/effect_character_burst_normal";
/// Ticks in which the panel counts up to what the character has become.
constexpr int32_t COUNT_TIME = 40;

/// One for each figure: the type that raises it, and its button, which shows the materials of that type alone.
struct Parameter {
  StrengtheningType type;
  std::string_view button;
};
// The order is shared with the values and shares that Read fills and with f_pulsing. The level has
// to stay first, because it is treated apart at index 0.
constexpr Parameter PARAMETERS[] = {
    {StrengtheningType::CharacterExp, PowerMode::BUTTON_LEVEL}, {StrengtheningType::GP, "button_gp"}, {StrengtheningType::TP, "button_tp"},
    {StrengtheningType::Kick, "button_kick"}, {StrengtheningType::Dribble, "button_dribble"}, {StrengtheningType::Block, "button_block"},
    {StrengtheningType::Catch, "button_catch"}};

float Share(int64_t part, int64_t whole) {
  // 30 of 40 gives 0.75 and 50 of 40 gives 1. A whole of 0 gives 0 and is not divided by.
  return whole > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(whole), 0.0f, 1.0f) : 0;
}

/// What is for few comes first in each kind, the small before the great.
int64_t SortKey(const ItemInfo& item) {
  const auto& [amount, attribute, fieldPosition, owner, unused4, unused5] = item.itemEffectTypeParam;
  // The type outweighs the rest, so kinds stay together. An unbound item with an amount of 10,000
  // would already reach the next type.
  int64_t key = +item.itemEffectType * int64_t{100'000'000};
  // The first condition that is met decides the factor. An amount of 5 adds 20,000 with an
  // attribute, 10,000 with a field position, 0 with an owner alone and 50,000 with none of them.
  key += int64_t{amount} * (attribute != -1 ? 4000 : fieldPosition != -1 ? 2000 : owner == -1 ? 10000 : 0);
  if (Reward::GetType(owner) != Reward::Type::CharacterBase)
    key += Data::GetEventInfo(owner) != nullptr ? 20 : owner == -1 ? 100 : 40;
  key += (fieldPosition == -1 ? 80 : 0) + (attribute == -1 ? 10 : 0);
  // Items free of conditions are put in order by the last four digits of their ID. The others get
  // the same 500, and the stable sort keeps their order on equal keys.
  return key + (attribute == -1 && fieldPosition == -1 && owner == -1 ? item.ID % 10000 : 500);
}

/// At the highest level experience leads to the next ones.
bool LeadsOn(const ItemInfo& item, const CharacterEntity& character) {
  return GetStrengthenType(item.itemEffectType) == StrengtheningType::CharacterExp && CanReleaseLevelCap(character);
}

}  // namespace

PowerMode::PowerMode(CharacterStrengthening& screen) : MaterialMode(screen, PANEL) {}

void PowerMode::OnLoad() { f_screen.resourceLoader()->LoadRsPrefab({ROW, GLOW, BURST}, &f_screen); }

void PowerMode::OnMenuSpriteSet(MenuSprite& panel) {
  MaterialMode::OnMenuSpriteSet(panel);
  panel.SetText(Data::GetText("TEAM_NO_EXIST_STRENGTHEN", false), "text_empty");
}

void PowerMode::OnUpdate() {
  // Zero means that nothing is being counted.
  if (f_countTime == 0) return;
  // Not in `CountUp`: the effect that calls it would take the sound along as it ends.
  if (f_countTime == COUNT_TIME) SOUND::SE().PLAY(Define::SE::ResultGaugeup, -1);
  // A skip goes to 0 at once, so the last lines stop the sound and show the final figures in the
  // same update.
  f_countTime = IsSkipped() ? 0 : f_countTime - 1;
  if (f_countTime == 0) SOUND::SE().STOP(Define::SE::ResultGaugeup);
  // With 39 ticks left the rate is 0.025, with 20 it is 0.5, and with 0 it is 1, which gives
  // f_after itself.
  ShowFigures(f_before, f_before.Between(f_after, 1 - static_cast<float>(f_countTime) / COUNT_TIME));
}

// Figures

PowerMode::Figures PowerMode::Read(const CharacterEntity& character) {
  const StrengtheningAmounts learnt = GetStrengthening(character), limits = GetStrengtheningLimits(character);
  const CharacterParam& total = character.status().totalParam();
  Figures figures;
  // In the order of PARAMETERS.
  figures.values = {static_cast<float>(character.level()), static_cast<float>(total.GP()), static_cast<float>(total.TP()), static_cast<float>(total.stepPointKick()),
                    static_cast<float>(total.stepPointDribble()), static_cast<float>(total.stepPointBlock()), static_cast<float>(total.stepPointCatch())};
  // Starts at 1, since the level's progress lies in the fraction of its value instead.
  for (size_t i = 1; i < std::size(PARAMETERS); ++i)
    figures.shares[i] = Share(learnt[static_cast<size_t>(PARAMETERS[i].type)], limits[static_cast<size_t>(PARAMETERS[i].type)]);
  figures.power =
      static_cast<float>(TeamParam::CalcCharacterPower(&character, true, TeamParam::CharacterPowerCalcType::ExcludeAdujstMent));
  // Stays so if the experience is at its maximum or no higher level follows.
  figures.exp = "MAX";
  const int32_t reached = CharacterEntity::ToExp(character.rarity(), character.level()),
                next = CharacterEntity::ToExp(character.rarity(), character.level() + 1);
  if (character.exp() >= character.maxExp() || next <= reached) return figures;
  // Level 12 with 30 of 120 towards the next becomes 12.25. The limit of 0.999 keeps a full gauge
  // from reading as level 13.
  figures.values[0] += std::min(Share(character.exp() - reached, next - reached), 0.999f);
  figures.exp = ToText(character.exp() - reached) + "/" + ToText(next - reached);
  return figures;
}

PowerMode::Figures PowerMode::Figures::Between(const Figures& other, float rate) const {
  if (rate >= 1) return other;
  // Whatever is not mixed below comes from the target. The experience text therefore shows its
  // final state from the first tick of a count.
  Figures between = other;
  const auto mix = [rate](float from, float to) { return from + (to - from) * rate; };
  std::ranges::transform(values, other.values, between.values.begin(), mix);
  std::ranges::transform(shares, other.shares, between.shares.begin(), mix);
  between.power = mix(power, other.power);
  return between;
}

/// The bright part of a gauge is what was there before, the one behind it what comes along.
void PowerMode::ShowFigures(const Figures& before, const Figures& now) {
  const auto show = [this](float from, float to, std::string_view part, bool learnt = false) {
    // Both are cut to whole numbers before they are compared: from 12.25 to 12.9 there is no gain,
    // to 13.1 there is one of 1.
    const int32_t value = static_cast<int32_t>(to), gain = value - static_cast<int32_t>(from);
    f_panel->SetText(ToText(value), {"text_value", part});
    f_panel->SetText(gain > 0 ? "+" + ToText(gain) : learnt ? "MAX" : "", {"text_plus", part});
  };
  for (size_t i = 0; i < std::size(PARAMETERS); ++i) {
    const std::string_view button = PARAMETERS[i].button;
    show(before.values[i], now.values[i], button, now.shares[i] >= 1);
    const bool changes = static_cast<int32_t>(now.values[i]) > static_cast<int32_t>(before.values[i]);
    // This runs on every tick of a count, so the pulse is set only when its state changes.
    if (std::exchange(f_pulsing[i], changes) != changes) SetPulse(*f_panel, {"text_value", button}, changes);
    f_panel->SetSliderValue(before.shares[i], {"slider", button});
    f_panel->SetSliderValue(now.shares[i], {"slider_base", button});
  }
  const float level = std::floor(now.values[0]);
  // The loop has written to the level's sliders too, so these two lines must follow it. From 12.25
  // to 12.5 the bright part is 0.25 and the one behind it 0.5; from 12.25 to 13.5 the bright part
  // is 0, because all of the new level is gained.
  f_panel->SetSliderValue(level > before.values[0] ? 0 : before.values[0] - level, {"slider", BUTTON_LEVEL});
  // The text may say MAX while the count still runs, so the gauge is filled only when the count is
  // over.
  f_panel->SetSliderValue(now.exp == "MAX" && f_countTime == 0 ? 1 : now.values[0] - level, {"slider_base", BUTTON_LEVEL});
  f_panel->SetText("/" + ToText(character().maxLevel()), "text_level_denom");
  f_panel->SetText(now.exp, "text_value_next");
  show(before.power, now.power, "power");
}

// Materials

void PowerMode::Refresh() {
  ListMaterials([this](const ItemInfo& item) { return CanStrengthen(character(), item); });
  std::ranges::stable_sort(f_items, {}, [](const ScrollItemInfo& item) { return SortKey(*item.itemInfo); });
  ShowList(StrengtheningType::All);
  f_panel->PlayAnimation(CanReleaseLevelCap(character()) ? "wait_locked" : "wait_unlocked", "level_cap");
  UpdateSelection();
}

void PowerMode::Restock() {
  // Refresh goes back to the full list, so the filter is remembered and set again afterwards.
  const StrengtheningType type = f_strengtheningItemType;
  Refresh();
  ShowList(type);
}

void PowerMode::ShowList(StrengtheningType type) {
  f_strengtheningItemType = type;
  // For the full list no button matches, and no cursor shows.
  for (const Parameter& parameter : PARAMETERS) f_panel->SetShown(parameter.type == type, {"anim_cursor", parameter.button});
  // Counted with FindItem itself, so the number of rows always agrees with what OnScrolling can
  // find.
  int32_t count = 0;
  while (FindItem(count) != nullptr) ++count;
  f_panel->SetShown(count == 0, "guide_empty");
  f_screen.ShowList(ROW, count);
}

PowerMode::ScrollItemInfo* PowerMode::FindItem(int32_t index) {
  // The index goes down only on items that pass the filter: with Kick chosen and GP, Kick, Kick in
  // the list, index 1 is the third item. The pointer leads into f_items and must not be kept when
  // the list is built anew.
  for (ScrollItemInfo& item : f_items)
    if ((f_strengtheningItemType == StrengtheningType::All || GetStrengthenType(item.itemInfo->itemEffectType) == f_strengtheningItemType) && index-- == 0) return &item;
  return nullptr;
}

StrengtheningAmounts PowerMode::GetAdditions() const {
  StrengtheningAmounts additions{};
  // Goes through all items, also those the filter hides. Three pieces of 20 add 60 to their type.
  for (const ScrollItemInfo& item : f_items)
    additions[static_cast<size_t>(GetStrengthenType(item.itemInfo->itemEffectType))] +=
        item.numSelects * item.itemInfo->itemEffectTypeParam[0];
  return additions;
}

bool PowerMode::HasRoom(const ScrollItemInfo& item) const {
  const auto type = static_cast<size_t>(GetStrengthenType(item.itemInfo->itemEffectType));
  // Any room left in the type is enough, even if the item brings more than fits. Decide asks about
  // the excess.
  return GetStrengthening(character())[type] + GetAdditions()[type] < GetStrengtheningLimits(character())[type];
}

void PowerMode::OnScrolling(MenuSprite& row, int32_t index) {
  MaterialMode::OnScrolling(row, index);
  // Comes after the base class, so that this setting of the button is the one that stays.
  // Experience then remains selectable by touch at the highest level, where it leads to the cap
  // release.
  if (const ScrollItemInfo* item = FindItem(index); item != nullptr && LeadsOn(*item->itemInfo, character()))
    row.InvalidateButton(false, "button_plus");
}

void PowerMode::OnFull(const ScrollItemInfo& item) {
  // Asked first, because a character whose cap can be released should get that offer and not an
  // alert.
  if (LeadsOn(*item.itemInfo, character())) return ConfirmLevelCapRelease();
  const StrengtheningType type = GetStrengthenType(item.itemInfo->itemEffectType);
  const auto index = static_cast<size_t>(type);
  // The chosen ones fill it, not what it has learnt.
  if (GetStrengthening(character())[index] < GetStrengtheningLimits(character())[index]) return MaterialMode::OnFull(item);
  f_screen.Alert(Data::GetText(
      type == StrengtheningType::CharacterExp ? "TEAM_ALERT_UNABLE_STRENGTHEN_1" : "TEAM_ALERT_UNABLE_STRENGTHEN_4", false));
}

/// The character is only that strong while its figures are read.
void PowerMode::UpdateSelection() {
  // Ends a running count, which would otherwise draw over the preview on the next update.
  f_countTime = 0;
  const StrengtheningAmounts present = GetStrengthening(character());
  const Figures before = Read(character());
  AddStrengthening(character(), GetAdditions());
  const Figures after = Read(character());
  // Put back from the saved amounts before anything else asks. HasRoom and Decide add the
  // selection to the present state, and the level cap button below depends on the real level, not
  // on the previewed one.
  SetStrengthening(character(), present);
  ShowFigures(before, after);
  f_panel->SetShown(CanReleaseLevelCap(character()), "button_level_cap");
  f_screen.ShowSelection();
}

void PowerMode::OnButton(std::string_view buttonName) {
  if (buttonName == "button_level_cap") return ConfirmLevelCapRelease();
  // A name that is not in the table is ignored.
  const auto* parameter = std::ranges::find(PARAMETERS, buttonName, &Parameter::button);
  // A second touch brings them all back.
  if (parameter != std::end(PARAMETERS))
    ShowList(parameter->type == f_strengtheningItemType ? StrengtheningType::All : parameter->type);
}

// Growing

void PowerMode::Decide() {
  const StrengtheningAmounts reached = GetStrengthening(character()), limits = GetStrengtheningLimits(character()),
                             additions = GetAdditions();
  for (size_t type = 0; type < additions.size(); ++type) {
    // Only types that gain something are checked, and reaching a limit exactly is allowed. With 90
    // reached, 20 more and a limit of 100 it asks. The first such type asks for all of them, and a
    // yes strengthens everything at once.
    if (additions[type] == 0 || reached[type] + additions[type] <= limits[type]) continue;
    const std::string_view text = type == 0 ? "TEAM_ALERT_SHORTAGE_STRENGTHEN_1" : "TEAM_ALERT_SHORTAGE_STRENGTHEN_2";
    return f_screen.Ask(Data::GetText(text, false), [this] { Strengthen(); });
  }
  Strengthen();
}

void PowerMode::Strengthen() {
  MaterialEffect::Targets targets;
  const StrengtheningAmounts additions = GetAdditions();
  // One light flies to each value that the materials raise.
  for (const auto& [type, button] : PARAMETERS)
    if (additions[static_cast<size_t>(type)] > 0) targets.emplace_back(f_panel->GetGameObject({"null_effect", button}));
  const StrengtheningMaterials materials = GetSelection();
  // Read before the request, since CountUp needs the old state to count from.
  f_before = Read(character());
  f_screen.Send(Network::MakeRequest<CharacterStrengthen>(character().ID(), materials), [this, materials, targets] {
    // Takes the preview off the panel: with the same figures on both sides no gain is shown while
    // the materials fall.
    ShowFigures(f_before, f_before);
    f_screen.Absorb(*f_panel, materials, targets, [this](MaterialEffect& effect) {
      effect.Play(GLOW, "null_back");
      // Has to come before the loop, which compares with the f_after that is read here.
      CountUp();
      // Only a rise by a whole number bursts. Experience that takes the level from 12.25 to 12.9
      // gets a light but no burst.
      for (size_t i = 0; i < std::size(PARAMETERS); ++i)
        if (static_cast<int32_t>(f_after.values[i]) > static_cast<int32_t>(f_before.values[i]))
          effect.Play(BURST, {"null_effect", PARAMETERS[i].button});
    });
  });
}

void PowerMode::ConfirmLevelCapRelease() {
  const LevelCapInfo* step = GetLevelCapRelease(character());
  if (step == nullptr) return;
  Reset();
  f_screen.Ask(f_screen.AddTask(MakeTask<LevelCapReleaseDialog>(character().maxLevel(), step->releaseLevel, step->money)),
               [this] { ReleaseLevelCap(); });
}

void PowerMode::ReleaseLevelCap() {
  // Looked up again, because the answer comes later than the question.
  const LevelCapInfo* step = GetLevelCapRelease(character());
  if (step == nullptr) return;
  // What is lacking is checked only after the player agreed. In that case the shop is offered and
  // no request is sent.
  if (const std::string shortage = GetLevelCapShortage(*step); !shortage.empty()) return f_screen.OfferShop(shortage, GetShopPageFor(*step));
  f_before = Read(character());
  f_screen.Send(Network::MakeRequest<LevelCapRelease>(character().ID()), [this] {
    SOUND::SE().PLAY(Define::SE::LevelcapUnlock);
    f_panel->PlayAnimation("animation_unlocked", "level_cap");
    // No materials fall here, so the count begins directly with the reply.
    CountUp();
  });
}

void PowerMode::CountUp() {
  // f_before must have been read by the caller. This only sets the goal and the time; OnUpdate
  // does the counting and starts the sound.
  f_after = Read(character());
  f_countTime = COUNT_TIME;
}

}  // namespace Orvane
