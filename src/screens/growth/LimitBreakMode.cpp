/*
 * Lets the player choose materials for a limit break, previews the stage they lead to and plays
 * the result. Each change of the selection raises the character for a moment, reads it and puts it
 * back. A decision goes to the server, then the materials are absorbed, and a LimitBreakDemo
 * counts from the stage before to the one reached. While that demo is held the mode is busy and
 * the panel copies its figures every update; its end or a skip lets go of it and builds the list
 * anew.
 */
#include "screens/growth/LimitBreakMode.h"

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
#include "screens/growth/CharacterStrengthening.h"
#include "screens/growth/LimitBreakDemo.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;
using Network::Connector::LimitBreak;

namespace {

constexpr std::string_view PANEL = "MenuPrefabs/Subs/sub_character_strengthening_limitbreak",
                           ROW = "MenuPrefabs/Systems/child_scroll_strengthening_limitbreak";
constexpr std::string_view BURST = "MenuPrefabs/Effects/effect_character_burst_limitbreak",
                           TELOP = "MenuPrefabs/Effects/effect_character_telop_limitbreak",
                           GLOW = "MenuPrefabs/Effects/effect_character_display_strengthening_limitbreak";
constexpr PartAddress GAUGE{"null_effect", "limitbreak"};
constexpr int32_t COUNT_MAX = 9;
/// Ticks from the burst to the sound of its light.
constexpr int32_t LIGHT_TIME = 5;
/// Ticks in which the last telop can be read.
constexpr int32_t TELOP_TIME = 30;

/// What is for few comes first, the small before the great.
int64_t SortKey(const ItemInfo& item) {
  // A value of -1 sets no condition, and each condition lowers the key. With an amount of 100, a
  // rarity alone gives -1900, and an owner of type CharacterBase gives -5900. For such an owner
  // the field position is not counted.
  const auto& [amount, rarity, fieldPosition, owner, unused4, unused5] = item.itemEffectTypeParam;
  const int64_t kind =
      Reward::GetType(owner) == Reward::Type::CharacterBase ? 6000 : (fieldPosition != -1 ? 4000 : 0) + (owner != -1 ? 5000 : 0);
  return amount - kind - (rarity != -1 ? 2000 : 0);
}

}  // namespace

LimitBreakMode::LimitBreakMode(CharacterStrengthening& screen) : MaterialMode(screen, PANEL) {}

// MaterialEffect opens the last three by name later, so they have to be loaded with the row.
void LimitBreakMode::OnLoad() { f_screen.resourceLoader()->LoadRsPrefab({ROW, BURST, TELOP, GLOW}, &f_screen); }

void LimitBreakMode::OnMenuSpriteSet(MenuSprite& panel) {
  MaterialMode::OnMenuSpriteSet(panel);
  panel.SetText(Data::GetText("TEAM_NO_EXIST_LIMITBREAK", false), "text_empty");
}

void LimitBreakMode::Refresh() {
  ListMaterials([this](const ItemInfo& item) { return CanBreakLimit(character(), item); });
  // Stable, so items with equal keys keep the order in which they were listed.
  std::ranges::stable_sort(f_items, {}, [](const ScrollItemInfo& item) { return SortKey(*item.itemInfo); });
  f_panel->SetShown(f_items.empty(), "guide_empty");
  f_panel->SetText(ToText(character().level()), "text_level_numer");
  f_panel->SetText("/" + ToText(character().maxLevel()), "text_level_denom");
  f_screen.ShowList(ROW, static_cast<int32_t>(f_items.size()));
  UpdateSelection();
}

// What the materials do

LimitBreakMode::Stage LimitBreakMode::GetStage() const {
  return {character().limitBreakCount(), character().limitBreakExp(), ReadGrowthValues(character())};
}

void LimitBreakMode::ShowStage(int32_t count, float exp, float expBefore) {
  f_panel->SetImage("number_limit_" + ToText(std::min(count, COUNT_MAX) + 1), {"icon_limitbreak", "status_left"});
  // The highest count has no stage to fill: the text is MAX and both sliders are empty.
  const LimitBreakExpTableInfo* stage = count < COUNT_MAX ? Data::GetLimitBreakExpTableInfo(count) : nullptr;
  const auto start = static_cast<float>(stage != nullptr ? stage->totalExp[character().rarity()] : 0);
  const int32_t required = stage != nullptr ? stage->requiredExp[character().rarity()] : 0;
  // For a stage that starts at 300 and requires 200, 350 before and 420 now give 0.25 and 0.6,
  // with the text 120/200. A value from an earlier stage is clamped to 0, so the bright part
  // vanishes once a limit is passed.
  const auto share = [&](float value) {
    return required > 0 ? std::clamp((value - start) / static_cast<float>(required), 0.0f, 1.0f) : 0;
  };
  f_panel->SetText(stage == nullptr ? "MAX" : ToText(static_cast<int32_t>(exp - start)) + "/" + ToText(required),
                   "text_limitbreak_exp");
  f_panel->SetSliderValue(share(expBefore), "slider_gp");
  f_panel->SetSliderValue(share(exp), "slider_gp_base");
}

/// The character is only that far while its stage is read.
void LimitBreakMode::UpdateSelection() {
  const Stage before = GetStage();
  AddLimitBreakExp(character(), GetSelectedExp());
  const Stage after = GetStage();
  // HasRoom and Decide add the selected experience to the character's own. Without this line it
  // would be counted twice.
  character().SetLimitBreakExp(before.exp);
  ShowStage(after.count, static_cast<float>(after.exp), static_cast<float>(before.exp));
  ShowGrowthValues(*f_panel, before.values, after.values);
  f_screen.ShowSelection();
}

bool LimitBreakMode::HasRoom(const ScrollItemInfo& item) const {
  // Any room left is enough, whatever the item brings: at 950 of 1000 one worth 100 can still be
  // chosen, and Decide asks about the excess.
  return character().limitBreakExp() + GetSelectedExp() < character().maxLimitBreakExp();
}

void LimitBreakMode::OnFull(const ScrollItemInfo& item) {
  // Here the chosen materials fill it, not the character's own experience. The alert below is for
  // a character that is at its maximum already.
  if (character().limitBreakExp() < character().maxLimitBreakExp()) return MaterialMode::OnFull(item);
  f_screen.Alert(Data::GetText("TEAM_ALERT_UNABLE_STRENGTHEN_3", false));
}

// Beyond the limit

void LimitBreakMode::Decide() {
  // Reaching the maximum exactly needs no question, only going beyond it.
  if (character().limitBreakExp() + GetSelectedExp() <= character().maxLimitBreakExp()) return BreakLimit();
  f_screen.Ask(Data::GetText("TEAM_ALERT_SHORTAGE_STRENGTHEN_3", false), [this] { BreakLimit(); });
}

void LimitBreakMode::BreakLimit() {
  const StrengtheningMaterials materials = GetSelection();
  // The stage is read before the request goes out, because BeginDemo measures the gain against it.
  f_screen.Send(Network::MakeRequest<LimitBreak>(character().ID(), materials), [this, materials, before = GetStage()] {
    // The panel still shows the preview, so the old stage is put back before the materials fall.
    ShowStage(before.count, static_cast<float>(before.exp), static_cast<float>(before.exp));
    ShowGrowthValues(*f_panel, before.values, before.values);
    f_screen.Absorb(*f_panel, materials, {f_panel->GetGameObject(GAUGE)}, [this, before](MaterialEffect& effect) {
      effect.Play(BURST, GAUGE);
      effect.Play(GLOW, "null_back");
      effect.Play(TELOP, {"null_effect", "figure_display"});
      BeginDemo(before);
    });
  });
}

/// The panel counts along with it, so it shows its telops alone.
void LimitBreakMode::BeginDemo(const Stage& before) {
  SOUND::SE().PLAY(Define::SE::BuildupSingle);
  f_screen.EntryTimerEvent([] { SOUND::SE().PLAY(Define::SE::LimitBreakEffect); }, LIGHT_TIME);
  ShowGrowthValues(*f_panel, before.values, ReadGrowthValues(character()));
  // The gain is the difference on the character itself, not the sum of the materials.
  const LimitBreakDemo::Gain gain{.rarity = character().rarity(), .limitBreakCount = before.count, .limitBreakExp = before.exp,
                                  .acquiredLimitBreakExp = character().limitBreakExp() - before.exp};
  f_limitBreak = f_screen.AddTask(MakeTask<LimitBreakDemo>(&character(), gain,
                                                           LimitBreakDemo::Place{f_panel->GetGameObject("null_gauge_limitbreak"), f_panel->GetRenderLayer(), f_panel->GetDrawPriority()},
                                                           LimitBreakDemo::GaugeUpdateEndedCallbackMethod::Weak(&f_screen, [this] {
    // A skip may have ended the demo by then; EndDemo returns if none is held.
    f_screen.EntryTimerEvent([this] { EndDemo(); }, TELOP_TIME);
  })));
  // Only the gauge is hidden. The demo keeps counting, and OnUpdate reads it.
  f_limitBreak->HideGauge();
}

void LimitBreakMode::OnUpdate() {
  if (f_limitBreak == nullptr) return;
  const float exp = f_limitBreak->GetLimitBreakExp();
  // The same value goes to both sliders, so they move as one during the count.
  ShowStage(f_limitBreak->GetLimitBreakCount(), exp, exp);
  if (IsSkipped()) EndDemo();
}

void LimitBreakMode::EndDemo() {
  if (f_limitBreak == nullptr) return;
  // The reference is emptied first, so the mode is no longer busy when Refresh runs. Refresh reads
  // the character itself, so after a skip the panel jumps to the final stage.
  std::exchange(f_limitBreak, nullptr)->Exit();
  Refresh();
}

}  // namespace Orvane
