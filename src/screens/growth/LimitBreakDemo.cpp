/*
 * Counts experience up on a gauge as a chain of timer events. Once the menu has opened, a stage is
 * chosen, its experience is added tick by tick, and when the stage is full a limit break plays and
 * the next stage begins. When nothing is left to count, or there was nothing from the start, a
 * closing telop may show and the owner's callback runs. The count and experience reached so far
 * drive the gauge and are also what the owner reads through the getters, so they always hold the
 * displayed state and not the final one.
 */
#include "screens/growth/LimitBreakDemo.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Growth.h"
#include "player/CharacterEntity.h"
#include "player/ServerSaveData.h"
#include "screens/team/FigureThumbnail.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;

namespace {

constexpr std::string_view GAUGE = "MenuPrefabs/Systems/child_gauge_limitbreak",
                           TELOP = "MenuPrefabs/Effects/effect_gauge_limitbreak_telop";
// Indexed by TelopType, so the order has to follow that enum.
constexpr std::string_view TelopImageNames[] = {"limitbreak", "limitbreak_exp", "rankup", "item_change"};
constexpr int32_t COUNT_MAX = 9;

// In ticks
constexpr int32_t TIME_EXP_ADD = 30, TIME_EXP_ADD_ENDED = 30, TIME_EXP_ADD_UPDATE = 1, TIME_EXP_ADD_START = 10,
                  TIME_LIMITBREAK_DEMO = 5;

/// Numbers stand in six places on either side of the stroke.
std::string Progress(float numerator, float denominator) {
  // Padding keeps the stroke in the middle: 50 of 200 becomes four blanks, "50/200" and three
  // blanks. A longer number would lose its first digits on the left and its last ones on the
  // right.
  constexpr size_t PLACES = 6;
  const std::string blanks(PLACES, ' '), left = blanks + ToText(static_cast<int32_t>(numerator)),
                                         right = ToText(static_cast<int32_t>(denominator)) + blanks;
  return left.substr(left.size() - PLACES) + "/" + right.substr(0, PLACES);
}

}  // namespace

// The total stops at what the highest count needs, but never lies below the start: 900 and 300
// more with a cap of 1000 end at 1000, while a start of 1100 stays at 1100. The cap reads
// f_rarity, which therefore has to be declared before f_totalLimitBreakExp. The character is only
// asked for its rarity and not kept.
LimitBreakDemo::LimitBreakDemo(const CharacterEntity* characterEntity, const Gain& gain, Place place, GaugeUpdateEndedCallbackMethod gaugeUpdateEndedCallbackMethod)
    : f_gain(gain), f_place(std::move(place)), f_gaugeUpdateEndedCallbackMethod(std::move(gaugeUpdateEndedCallbackMethod)),
      f_rarity(characterEntity != nullptr ? characterEntity->rarity() : gain.rarity), f_tempLimitBreakCount(gain.limitBreakCount),
      f_limitBreakExp(static_cast<float>(gain.limitBreakExp)),
      f_totalLimitBreakExp(static_cast<float>(std::max(gain.limitBreakExp, std::min(gain.limitBreakExp + gain.acquiredLimitBreakExp,
                                                                                    CharacterEntity::ToLimitBreakExp(f_rarity, COUNT_MAX))))) {}

LimitBreakDemo::LimitBreakDemo(const FigureThumbnail& figureThumbnail, const Gain& gain, GaugeUpdateEndedCallbackMethod gaugeUpdateEndedCallbackMethod)
    : LimitBreakDemo(Work().serverSaveData->GetCharacterEntity(figureThumbnail.GetCharacterID()).get(), gain,
                     {figureThumbnail.GetSceneObject("null_gauge_limitbreak"), figureThumbnail.GetRenderLayer(), figureThumbnail.GetDrawPriority()},
                     std::move(gaugeUpdateEndedCallbackMethod)) {}

void LimitBreakDemo::OnAwake() {
  Menu::OnAwake();
  SetName("LimitBreakDemo");
}

void LimitBreakDemo::OnLoad() { resourceLoader()->LoadRsPrefab({GAUGE, TELOP}, this); }

void LimitBreakDemo::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData({GAUGE, TELOP}, 0, 1);
  f_gauge = sprites[0];
  f_telop = sprites[1];
  // Priorities follow the order of the list: the gauge gets the place's own plus 100, the telop
  // one more.
  for (int32_t priority = f_place.drawPriority + 100; const auto& sprite : sprites) {
    sprite->Hook(f_place.hook);
    sprite->DisableCanvasOverrideSorting();
    sprite->SetRenderLayer(f_place.renderLayer);
    sprite->SetDrawPriority(priority++);
    sprite->SetPosition({0, f_place.positionShiftY, 0});
  }
  f_telop->Hide();
  f_gauge->Hide("slider_gp_base");
  const bool gained = f_gain.acquiredLimitBreakExp > 0;
  f_gauge->SetText("+" + ToText(f_gain.acquiredLimitBreakExp), "text_plus");
  f_gauge->SetShown(gained && !f_gain.highRarityGet, "text_plus");
  f_gauge->SetImage(Data::RarityImageNames[static_cast<size_t>(f_rarity)], "rarity");
  // The rarity shows only if the character now has a higher one than before the gain.
  f_gauge->SetShown(gained && !f_gain.highRarityGet && f_gain.rarity < f_rarity, "rarity");
  for (const std::string_view part : {"limitbreak", "icon_limitbreak"}) f_gauge->SetShown(!f_gain.highRarityGet, part);
  // HideGauge can be called before the sprites exist. The wish is kept in f_gaugeShown and takes
  // effect here.
  SetGaugeShown(f_gaugeShown);
  UpdateGauge();
  Open();
}

void LimitBreakDemo::SetGaugeShown(bool shown) {
  f_gaugeShown = shown;
  if (f_gauge != nullptr) f_gauge->SetShown(shown);
}

// Counting, a stage at a time

void LimitBreakDemo::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  const bool counted = f_gain.acquiredLimitBreakExp > 0 && !f_gain.highRarityGet;
  // With nothing to count it goes straight to the end, so the callback still comes, a tick after
  // opening.
  EntryTimerEvent([this, counted] { counted ? OnExpAddStart() : OnExpAddEnded(); }, 1);
}

void LimitBreakDemo::OnExpAddStart() {
  // The step is still that of the stage before, so it is zero on the first call and the icon
  // shrinks back only after a limit break.
  if (f_addLimitBreakExp > 0) {
    f_gauge->SetScale({2, 2, 2}, "icon_limitbreak_base");
    f_gauge->MoveScale({1, 1, 1}, {TIME_EXP_ADD_START, Interpolation::Mode::Sub}, "icon_limitbreak_base");
  }
  const LimitBreakExpTableInfo& stage = *Data::GetLimitBreakExpTableInfo(f_tempLimitBreakCount);
  f_baseLimitBreakExp = static_cast<float>(stage.totalExp[f_rarity]);
  f_nextLimitBreakExp = f_baseLimitBreakExp + static_cast<float>(stage.requiredExp[f_rarity]);
  // This pass ends at the stage's end or at the total, whichever comes first. With 300 missing a
  // tick adds 10.01 and 30 ticks are enough; with 20 missing it adds 1.01 and takes 20. Nothing
  // missing gives a step of 0, which ends the count.
  const float missing = std::min(f_totalLimitBreakExp, f_nextLimitBreakExp) - f_limitBreakExp;
  // A little more than the part of a tick, so that no tick is spent on what rounding leaves.
  f_addLimitBreakExp = missing <= 0 ? 0 : missing < TIME_EXP_ADD ? 1.01f : missing / TIME_EXP_ADD + 0.01f;
  UpdateGauge();
  if (f_addLimitBreakExp > 0) {
    // One sound runs through all stages, so it starts only while no channel is held.
    if (f_seChannel == -1) f_seChannel = SOUND::SE().PLAY(Define::SE::ResultGaugeup, -1);
    EntryTimerEvent([this] { OnExpAddUpdate(); }, TIME_EXP_ADD_START);
  } else {
    StopLimitBreakSE();
    EntryTimerEvent([this] { OnExpAddEnded(); }, TIME_EXP_ADD_ENDED);
  }
}

void LimitBreakDemo::OnExpAddUpdate() {
  f_limitBreakExp += f_addLimitBreakExp;
  // The stage's end is asked before the total. If both are the same, the limit break still plays,
  // and the next OnExpAddStart finds nothing missing and ends the count.
  if (f_limitBreakExp >= f_nextLimitBreakExp) {
    f_limitBreakExp = f_nextLimitBreakExp;
    EntryTimerEvent([this] { OnLimitBreakDemo(); }, TIME_LIMITBREAK_DEMO);
  } else if (f_limitBreakExp >= f_totalLimitBreakExp) {
    StopLimitBreakSE();
    f_limitBreakExp = f_totalLimitBreakExp;
    EntryTimerEvent([this] { OnExpAddEnded(); }, TIME_EXP_ADD_ENDED);
  } else {
    EntryTimerEvent([this] { OnExpAddUpdate(); }, TIME_EXP_ADD_UPDATE);
  }
  UpdateGauge();
}

void LimitBreakDemo::OnLimitBreakDemo() {
  SOUND::SE().PLAY(Define::SE::LimitBreak);
  EntryTelop(TelopType::LimitBreak);
  ++f_tempLimitBreakCount;
  EntryTimerEvent([this] { OnExpAddStart(); }, TIME_EXP_ADD_START);
}

// At most one telop closes the demo, and the item change goes before the rank up. Gained
// experience is named only if no limit break was reached, since each of those has shown its own
// telop.
void LimitBreakDemo::OnExpAddEnded() {
  if (f_gain.itemChanged) EntryTelop(TelopType::ItemChange);
  else if (f_gain.highRarityGet) EntryTelop(TelopType::RankUp);
  else if (f_tempLimitBreakCount == f_gain.limitBreakCount && f_gain.acquiredLimitBreakExp > 0) EntryTelop(TelopType::ExpGet);
  f_gaugeUpdateEndedCallbackMethod();
}

// What it shows

void LimitBreakDemo::UpdateGauge() {
  const bool highest = f_tempLimitBreakCount >= COUNT_MAX;
  const float required = f_nextLimitBreakExp - f_baseLimitBreakExp,
              shown = std::clamp(f_limitBreakExp - f_baseLimitBreakExp, 0.0f, required);
  // The pictures are numbered from 1: count 0 shows number_limit_1, count 9 number_limit_10.
  f_gauge->SetImage("number_limit_" + ToText(std::clamp(f_tempLimitBreakCount, 0, COUNT_MAX) + 1), "icon_limitbreak");
  f_gauge->SetText(highest ? "MAX" : Progress(shown, required), "text_limitbreak_exp");
  // Before the first stage is read both bounds are 0, so the division has to be avoided.
  f_gauge->SetSliderValue(highest || required <= 0 ? 0 : shown / required, "slider_gp");
}

void LimitBreakDemo::EntryTelop(TelopType type) {
  f_telop->SetImage(TelopImageNames[static_cast<size_t>(type)], "telop_img");
  f_telop->Show();
  f_telop->PlayAnimation("open");
}

// The end

void LimitBreakDemo::StopLimitBreakSE() {
  // The channel is cleared as it is taken, so a second call does nothing.
  if (const int32_t channel = std::exchange(f_seChannel, -1); channel != -1) SOUND::SE().STOP(channel, 0);
}

void LimitBreakDemo::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  Exit();
}

void LimitBreakDemo::OnDestroy() {
  // The owner may end the demo in the middle of a count, with the sound still running.
  StopLimitBreakSE();
  Menu::OnDestroy();
}

}  // namespace Orvane
