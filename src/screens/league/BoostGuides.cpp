/*
 * Shows the boost items at work in an event, with icon and remaining time, and tells which item a
 * pressed button stands for. Show and GetItemID both search the save data anew, so nothing is
 * remembered between calls.
 */
#include "screens/league/BoostGuides.h"

#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Items.h"
#include "player/ItemEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "ui/Menu.h"
#include "ui/MenuSprite.h"

namespace Orvane::BoostGuides {

namespace {

constexpr struct {
  std::string_view button;
  Define::ItemEffectType effect;
} GUIDES[]{{"button_item_b0", Define::ItemEffectType::BoostRankingPointRate},
           {"button_item_b1", Define::ItemEffectType::BoostRankingBossBattleItemGetRate}};

// Null when the event has no entry or nothing matching is in effect. The loop runs to the end, so
// of several matches the last one counts.
const BoostItemEntity* FindWorking(int32_t eventID, Define::ItemEffectType effect) {
  const auto* uses = Work().serverSaveData->boostItemDictionary.Find(eventID);
  const BoostItemEntity* working = nullptr;
  if (uses == nullptr) return working;
  for (const auto& use : *uses)
    if (use->itemInfo() != nullptr && use->itemInfo()->itemEffectType == effect && use->IsInEffect()) working = use.get();
  return working;
}

}  // namespace

std::string ToTimeText(int64_t seconds) {
  // 3725 seconds give 01:02:05, while 125 give 02:05, as hours appear only from 3600 on.
  const int64_t hours = seconds / 3600, minutes = seconds / 60 % 60;
  return hours > 0 ? engine::FormatText("{0:D2}:{1:D2}:{2:D2}", hours, minutes, seconds % 60)
                   : engine::FormatText("{0:D2}:{1:D2}", minutes, seconds % 60);
}

void Show(Menu& menu, MenuSprite& panel, int32_t eventID) {
  for (const auto& guide : GUIDES) {
    const BoostItemEntity* boost = FindWorking(eventID, guide.effect);
    panel.SetShown(boost != nullptr, guide.button);
    if (boost == nullptr) continue;
    const std::string icon = Reward::GetIconTextureFullName(boost->itemID(), Define::TextureSize::X128);
    menu.SetPicture(panel, icon, {"texture_item", guide.button});
    // The time is written once per call, so the countdown moves only when Show is called again.
    panel.SetText(ToTimeText(boost->GetRemainingEffectTime()), {"text_time", guide.button});
  }
}

// Gives -1 for a foreign button, and also when the boost is no longer in effect at the time of the
// press.
int32_t GetItemID(std::string_view buttonName, int32_t eventID) {
  for (const auto& guide : GUIDES)
    if (const BoostItemEntity* boost = guide.button == buttonName ? FindWorking(eventID, guide.effect) : nullptr)
      return boost->itemID();
  return -1;
}

}  // namespace Orvane::BoostGuides
